#pragma once

#include "model/core/ShapeClass.h"
#include "model/elements/ElementAspects.h"
#include "model/openings/Hole.h"

namespace aec::drawing {

// A window, or an opening that nothing fills: that one has no style.
class CWindow final : public CShapeClass<CWindow, CStyleAspect<CHole>, ShapeTypes::Window>
{
public:
    static constexpr NewAttribute c_attributes[] = {eAttribute::WindowForm,
                                                    eAttribute::WindowCuttingMode,
                                                    eAttribute::WindowFirstFormParameter,
                                                    eAttribute::WindowSecondFormParameter,
                                                    eAttribute::WindowThirdFormParameter,
                                                    eAttribute::WindowFourthFormParameter,
                                                    eAttribute::WindowElevation,
                                                    eAttribute::WindowMark,
                                                    {eAttribute::WindowLevelId, NewAttribute::Initial},
                                                    eAttribute::WindowReinforcementStyleId,
                                                    eAttribute::WindowStyleId};

    using CShapeClass::CShapeClass;

    CItemIdSet getRelatedObjectIds() const override { return getBaseData().getAllShapeIds(); }
};

} // namespace aec::drawing
