#pragma once

#include "kernel/Matrix3D.h"
#include "model/core/ItemIdSet.h"

#include <memory>
#include <vector>

namespace aec {
class IModelObject;
class IObjectProvider;
namespace drawing {
class CReinforcementUnit;
}
} // namespace aec

namespace refhost {

using ReinforcementUnits = std::vector<std::shared_ptr<const aec::drawing::CReinforcementUnit>>;

// Lays bars into an element that has a reinforcement style: a grid on either face of a wall, a cage along a wall
// footing, a column or a beam, a mat at the bottom of a single footing. They end under the roofs that cut the element.
// The matrix leads into model coordinates.
ReinforcementUnits layBars(const aec::IModelObject& element, const CItemIdSet& roofs,
                           const aec::IObjectProvider& objects, MbMatrix3D& matrix);

} // namespace refhost
