/*
 * Defines the door as a hole with a style aspect, registered under the door's shape type. Both
 * CHole and the aspect have functions for the style id; the using declarations put them into one
 * overload set, since otherwise those of the nearer base would hide the others.
 */
#pragma once

#include "model/core/ShapeClass.h"
#include "model/elements/ElementAspects.h"
#include "model/openings/Hole.h"

namespace aec::drawing {

// A door, or an opening for one that has no style yet.
class CDoor final : public CShapeClass<CDoor, CStyleAspect<CHole>, ShapeTypes::Door>
{
public:
    // The level id is the one entry that carries NewAttribute::Initial; the others are converted
    // from the bare attribute.
    static constexpr NewAttribute c_attributes[] = {eAttribute::DoorForm,
                                                    eAttribute::DoorCuttingMode,
                                                    eAttribute::DoorFirstFormParameter,
                                                    eAttribute::DoorSecondFormParameter,
                                                    eAttribute::DoorThirdFormParameter,
                                                    eAttribute::DoorFourthFormParameter,
                                                    eAttribute::DoorElevation,
                                                    eAttribute::DoorPlaceholderOffset,
                                                    eAttribute::DoorOpeningSide,
                                                    eAttribute::DoorMark,
                                                    {eAttribute::DoorLevelId, NewAttribute::Initial},
                                                    eAttribute::DoorStyleId,
                                                    eAttribute::DoorReinforcementStyleId};

    using CHole::getStyleId;
    using CHole::setStyleId;
    using CShapeClass::CShapeClass;
    using CStyleAspect::getStyleId;
    using CStyleAspect::setStyleId;

    // A door keeps no list of its own here: the answer is whatever shape ids its base data holds.
    CItemIdSet getRelatedObjectIds() const override { return getBaseData().getAllShapeIds(); }
};

} // namespace aec::drawing
