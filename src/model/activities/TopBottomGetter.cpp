/*
 * Works out how high an object reaches, first above its level and then in the building, where the
 * object's altitude is added to both ends. Nothing is kept here between calls, so getBottom and
 * getTop each work out the whole range.
 */
#include "model/activities/TopBottomGetter.h"

#include "aecmath/Precise.h"
#include "model/activities/GabaritCalculator.h"
#include "model/openings/Hole.h"

namespace aec::activity {

MbRect1D CElevationRelativeTopBottomGetter::getRange(const IModelObject& object) const
{
    if (const auto* hole = shapeCast<drawing::CHole>(&object))
        return hole->getVerticalExtent(); // also while its walls are missing
    if (const MbCube box = getGabaritOnLevel(object, m_objects); !box.IsEmpty())
        return {box.pmin.z, box.pmax.z};
    const auto* placed = shapeCast<CPlacementBasedShape>(&object);
    const auto* shape = shapeCast<CLevelBasedShape>(&object);
    // A part that the object lacks counts as 0: a placement at 2 with an offset of 0.5 gives 2.5
    // for both ends.
    const double height = (placed ? placed->getPlacementZ() : 0) + (shape ? shape->getElevationOffset() : 0);
    return {height, height};
}

MbRect1D CAbsoluteTopBottomGetter::getRange(const IModelObject& object) const
{
    const MbRect1D range = m_relative.getRange(object);
    const double altitude = m_altitudes.getAltitude(object);
    return {range.min + altitude, range.max + altitude};
}

bool CAbsoluteTopBottomGetter::areOverlapped(const IModelObject& first, const IModelObject& second) const
{
    return aecmath::areRectsOverlapped(getRange(first), getRange(second));
}

} // namespace aec::activity
