/*
 * Gives an opening a style and two sill flags, and extends the comparisons of its base classes to
 * these flags. The flags are stored as attributes and read through one helper that copes with
 * their absence, so that the getters and both comparisons agree on what a missing flag means.
 */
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
                                                    eAttribute::WindowPlaceholderOffset,
                                                    eAttribute::WindowFirstPlaceholderFlag,
                                                    eAttribute::WindowSecondPlaceholderFlag,
                                                    eAttribute::WindowOpeningSide,
                                                    eAttribute::WindowMark,
                                                    {eAttribute::WindowLevelId, NewAttribute::Initial},
                                                    eAttribute::WindowReinforcementStyleId,
                                                    eAttribute::WindowStyleId};

    using CHole::getStyleId;
    using CHole::setStyleId;
    using CShapeClass::CShapeClass;
    using CStyleAspect::getStyleId;
    using CStyleAspect::setStyleId;

    // Whether the host adds an inner and an outward sill.
    bool getFirstPlaceholderFlag() const { return getFlag(eAttribute::WindowFirstPlaceholderFlag); }
    void setFirstPlaceholderFlag(bool flag) { setAttributeAndNotify(eAttribute::WindowFirstPlaceholderFlag, flag); }
    bool getSecondPlaceholderFlag() const { return getFlag(eAttribute::WindowSecondPlaceholderFlag); }
    void setSecondPlaceholderFlag(bool flag) { setAttributeAndNotify(eAttribute::WindowSecondPlaceholderFlag, flag); }

    // Taken from the place and not from the owner links, so a window that waits without owners
    // still names the walls it was laid on.
    CItemIdSet getRelatedObjectIds() const override { return getBaseData().getAllShapeIds(); }

    AttributeSet getConditionalAttributesC() const override
    {
        // The set of the base class is extended, not replaced. The flags are only reported as
        // unused while there is no placeholder; their stored values stay as they are.
        AttributeSet unused = CShapeClass::getConditionalAttributesC();
        if (!hasPlaceholder())
            unused.insert({eAttribute::WindowFirstPlaceholderFlag, eAttribute::WindowSecondPlaceholderFlag});
        return unused;
    }

    bool isSameType(const IModelObject& other) const override
    {
        // The base comparison must stay first: the static cast is valid only once objects of
        // another class have been refused.
        return CShapeClass::isSameType(other) && hasSameSills(static_cast<const CWindow&>(other));
    }
    // settleWallOpenings relies on this comparison, so switching a sill flag is enough to have the
    // window laid anew.
    bool isEqualData(const IModelObject& other) const override
    {
        return CShapeClass::isEqualData(other) && hasSameSills(static_cast<const CWindow&>(other));
    }

private:
    // A missing attribute reads as false and is never fetched. For the sills, a window without the
    // flag thus equals one that stores false.
    bool getFlag(eAttribute code) const { return attributeExists(code) && getAttribute(code).asBool(); }
    bool hasSameSills(const CWindow& other) const
    {
        return getFirstPlaceholderFlag() == other.getFirstPlaceholderFlag() &&
               getSecondPlaceholderFlag() == other.getSecondPlaceholderFlag();
    }
};

} // namespace aec::drawing
