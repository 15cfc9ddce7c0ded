#pragma once

#include "kernel/Matrix3D.h"

#include <cstdint>

namespace aec {

class CLevelBasedShape;
class IModelObject;
class IObjectProvider;

// Heights in the building. Objects keep theirs relative to the level that they stand on; the provider finds the levels.
// All heights are in mm. An object without a level stands at 0.
class CAltitudeGetter
{
public:
    explicit CAltitudeGetter(const IObjectProvider& provider) : m_provider(provider) {}

    // The level of an object. Equipment that stands on no level itself has that of the first object it owns that does.
    // ReservedItemId::ItemNoName when there is none.
    std::uint32_t findLevelId(const IModelObject* object) const;

    double getLevelElevation(std::uint32_t levelId) const;
    double getLevelElevation(const IModelObject& object) const { return getLevelElevation(findLevelId(&object)); }

    // The height from which the placement of an object counts: that of its level, 0 for an object that is placed in the
    // coordinates of the model, and where a stairway or ramp starts for a railing that stands on it. A level answers
    // its own.
    double getAltitude(const IModelObject& object) const;

    // The height at which a shape starts.
    double getAbsoluteBaseElevation(const CLevelBasedShape& shape) const;

    // From the coordinates of an object into those of the model, elevations included.
    MbMatrix3D getMatrix(const IModelObject& object) const;

private:
    const IObjectProvider& m_provider;
};

} // namespace aec
