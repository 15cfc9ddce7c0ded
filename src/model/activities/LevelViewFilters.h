#pragma once

#include "model/annotation/DisplayState.h"
#include "model/core/ItemIdSet.h"
#include "model/core/ShapeTypes.h"

#include <memory>
#include <optional>
#include <utility>

// What the plan of a storey shows: what its cut plane goes through, and what lies between that and the depth of the
// view. Heights are mm in the building.
namespace aec {

class CConnection;
class CLevelViewSettings;
class IModelObject;
class IObjectProvider;
class IScene;

// Of the cut plane, and of the lowest that is seen.
using ViewAltitudes = std::pair<double, double>;

// An object that only touches the height isn't cut.
bool isObjectCutAtAltitude(const IModelObject& object, const IObjectProvider& provider, double altitude);

// An object that only touches the lower height is in the range, one that only touches the upper isn't. Nothing is in a
// range that is empty or upside down.
bool isObjectInAltitudeRange(const IModelObject& object, const IObjectProvider& provider, double upper, double lower);
bool isExtentInRange(double top, double bottom, double upper, double lower);

// Whether the object takes part in the view, as one that is cut and as one that is seen; what the two mean for the
// drawing depends on the kind. With `useDisplayState` ghosts and selected objects show wherever they are. Workplane
// shapes show in every view.
std::pair<bool, bool> getLevelViewVisibility(const IModelObject* object, const DisplayState& state,
                                             const IObjectProvider& provider,
                                             const std::optional<ViewAltitudes>& altitudes, bool useDisplayState);

// A connection shows as the first of its elements that does.
std::pair<bool, bool> getConnectionVisibility(const CConnection& connection, const DisplayState& state,
                                              const IObjectProvider& provider, const ViewAltitudes& altitudes,
                                              bool useDisplayState);

// Whether an object is seen in the plan of a storey. Fails when the settings are gone.
bool isShownInLevelView(std::uint32_t id, std::uint32_t levelId, IScene& scene,
                        const std::weak_ptr<CLevelViewSettings>& settings);

// Those whose objects are of one of the classes or bases.
CItemIdSet filterIdsByTypeCodes(const CItemIdSet& ids, const IObjectProvider& provider,
                                const std::vector<TypeCode>& types);
// Those that take part in either way.
CItemIdSet filterIdsByAltitudes(const CItemIdSet& ids, const IObjectProvider& provider, double upper, double lower);

} // namespace aec
