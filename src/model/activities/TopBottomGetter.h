#pragma once

#include "kernel/Rect.h"
#include "model/elements/AltitudeGetter.h"

namespace aec::activity {

// From the bottom of an object to its top, above the level on which it stands. Without extents both are the height of
// its placement.
class CElevationRelativeTopBottomGetter
{
public:
    explicit CElevationRelativeTopBottomGetter(const IObjectProvider& objects) : m_objects(objects) {}

    MbRect1D getRange(const IModelObject& object) const;
    double getBottom(const IModelObject& object) const { return getRange(object).min; }

private:
    const IObjectProvider& m_objects;
};

// The same in the building.
class CAbsoluteTopBottomGetter
{
public:
    explicit CAbsoluteTopBottomGetter(const IObjectProvider& objects) : m_altitudes(objects), m_relative(objects) {}

    MbRect1D getRange(const IModelObject& object) const;
    double getBottom(const IModelObject& object) const { return getRange(object).min; }
    double getTop(const IModelObject& object) const { return getRange(object).max; }
    bool areOverlapped(const IModelObject& first, const IModelObject& second) const; // more than touching

private:
    CAltitudeGetter m_altitudes;
    CElevationRelativeTopBottomGetter m_relative;
};

} // namespace aec::activity
