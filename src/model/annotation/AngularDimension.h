#pragma once

#include "aecmath/Element2D.h"
#include "model/annotation/Dimension.h"

#include <array>
#include <optional>

namespace aec::drawing {

// The angle between two rays, 0 and 1, written on an arc from one to the other. The arc side says which of the two arcs
// is meant: with 0 it runs counter-clockwise from ray 1 to ray 0, with any other number from ray 0 to ray 1. Without it
// there is no angle.
class CAngularDimension final
    : public CAnnotationClass<CAngularDimension, CTextStyleAspect<CLevelBasedShape>, ShapeTypes::AngularDimension>
{
public:
    static constexpr NewAttribute c_attributes[] = {eAttribute::DimensionTextMode, eAttribute::DimensionText,
                                                    eAttribute::DimensionTextStyleId};
    static constexpr eAttribute c_typeAttributes[] = {eAttribute::DimensionTextStyleId};
    static auto members(auto& dimension)
    {
        return std::tie(dimension.m_oCenter, dimension.m_directions, dimension.m_radius, dimension.m_oArcSide,
                        dimension.m_textPosition, dimension.m_scale);
    }

    explicit CAngularDimension(const ObjectHost& host) : CAnnotationClass(host) {}

    std::optional<MbCartPoint> getCenter() const;
    void setCenter(const MbCartPoint& centre);
    void resetCenter();
    std::optional<MbVector> getDirection(std::size_t index) const { return m_directions.at(index); } // of length 1
    void setDirection(std::size_t index, const MbVector& direction);
    void removeDirection(std::size_t index);
    double getRadius() const { return m_radius; } // of the arc
    void setRadius(double radius);
    std::optional<int> getArcSide() const { return m_oArcSide; }
    void setArcSide(int side);
    void resetArcSide();

    // Where the arc meets a ray. This, the text's place and the extents fail without a centre.
    std::optional<MbCartPoint> getBasePoint(std::size_t index) const;
    MbCartPoint getTextPosition() const;
    void setTextPosition(const MbCartPoint& point);
    void resetTextPosition(); // to the middle of the arc
    bool isTextOnArc() const;

    int getTextMode() const { return getAttribute(eAttribute::DimensionTextMode).asInt(); }
    void setTextMode(int mode) { setAttributeAndNotify(eAttribute::DimensionTextMode, mode); }
    std::wstring getAngleText() const;   // whole degrees, without the sign
    std::wstring getDisplayText() const; // with it, or what the user typed
    void updateText();

    double getScale() const { return m_scale; } // see CDimension
    void setScale(double scale) { m_scale = scale; }
    TextStyleDescription getTextStyle() const { return scaleTextStyle(CTextStyleAspect::getTextStyle(), m_scale); }

    MbCube getGabarit() const;
    MbCube getGabarit(const MbMatrix3D& matrix) const;

    bool isDegenerate() const override;
    AttributeSet getConditionalAttributesA() const override;
    void onAttributeChanged(CEnumAttribute attribute) override;

private:
    bool isReversed() const { return m_oArcSide == 0; }
    aecmath::CElement2D getArc() const;

    std::optional<MbCartPoint> m_oCenter;
    std::array<std::optional<MbVector>, 2> m_directions;
    double m_radius = 0;
    std::optional<int> m_oArcSide;
    MbCartPoint m_textPosition;
    double m_scale = 1;
};

} // namespace aec::drawing
