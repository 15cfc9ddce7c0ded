#pragma once

#include "model/core/ShapeClass.h"
#include "model/elements/ElementAspects.h"
#include "model/elements/LinearShape.h"

namespace aec::drawing {

// A railing along a line of its own: a rail on posts.
class CRailing final : public CShapeClass<CRailing, CMarkAspect<CLinearShape>, ShapeTypes::Railing>
{
public:
    static constexpr NewAttribute c_attributes[] = {eAttribute::RailingHeight,
                                                    eAttribute::RailingSpacing,
                                                    eAttribute::RailingElevation,
                                                    eAttribute::RailingMark,
                                                    {eAttribute::RailingLevelId, NewAttribute::Initial}};

    explicit CRailing(const ObjectHost& host) : CShapeClass(host) {}

    // In mm.
    double getHeight() const override { return getAttribute(eAttribute::RailingHeight).asDouble(); }
    void setHeight(double height) { setAttributeAndNotify(eAttribute::RailingHeight, height); }
    double getSpacing() const { return getAttribute(eAttribute::RailingSpacing).asDouble(); } // of the posts
    void setSpacing(double spacing) { setAttributeAndNotify(eAttribute::RailingSpacing, spacing); }
    static double getRailHeight() { return 50; }
    static double getRailWidth() { return 70; }

    double getThickness() const override { return getRailWidth(); }
    double getCenterlineOffset() const override { return 0; }
    MbPlacement getSectionPlacement() const override { return {}; }
    MbRect1D getVerticalExtent() const override; // of the rail alone

    bool isDegenerate() const override;
    bool isPostCountAcceptable() const;
    bool canSetAttributes(const AttributeMap& attributes) const override; // posts need some room between them
    bool isSameType(const IModelObject& other) const override;
    bool isEqualData(const IModelObject& other) const override;
};

// Where the posts stand, as parameters of the line: at its ends and every `spacing` mm from its begin, as long as there
// is room before the last one.
std::vector<double> calculatePostParameters(const aecmath::CElement2D& baseline, double spacing);

} // namespace aec::drawing
