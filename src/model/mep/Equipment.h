/*
 * Equipment of three kinds shares one implementation, with the attribute ids supplied by the
 * concrete class through getEquipmentAttributes(). The placement and the angle attributes describe
 * the same thing twice: the constructor derives the placement from the angles, and setPlacement()
 * writes the angles back. The system type depends on the style, so setAttributes() adjusts it
 * whenever the map holds a style.
 */
#pragma once

#include "model/core/LevelBasedShape.h"
#include "model/core/PlacementBinding.h"
#include "model/core/ShapeClass.h"
#include "model/elements/SystemMember.h"
#include "model/mep/RouteTerminal.h"
#include "model/mepstyles/SystemType.h"

namespace aec {

// What stands on a level and has pipes or ducts connected to it. The style gives the body, the ports and the system
// types that the object may take.
class CEquipment : public CMepStyleAspect<CMepSystemMemberAspect<CRouteTerminalAspect<CLevelBasedShape>>>
{
public:
    // The attributes that ShapeTypes doesn't name.
    struct Attributes
    {
        // Filled by position in the sets below. The four ids have one type, so a wrong order would
        // go unnoticed by the compiler.
        eAttribute systemType;
        eAttribute anchor;
        eAttribute offsetX;
        eAttribute offsetY;
        // Ties three angle attributes to the placement. The rotation is therefore already in the
        // placement, and getMatrix() passes on only the anchor and the offsets.
        CPlacementBinding angles;
    };

    eSystemType getSystemType() const;
    // Stores the type without checking that the style allows it. That rule is applied in
    // updateSystemTypeFromStyle().
    void setSystemType(eSystemType type);

    // How the style's body stands at the placement: TerminalMatrix.h.
    int getAnchor() const { return getAttribute(getEquipmentAttributes().anchor).asInt(); }
    // The anchor and the offsets move the body relative to the placement through getMatrix(), and
    // leave the placement itself alone.
    void setAnchor(int anchor) { setAttributeAndNotify(getEquipmentAttributes().anchor, anchor); }
    double getOffsetX() const { return getAttribute(getEquipmentAttributes().offsetX).asDouble(); }
    void setOffsetX(double offset) { setAttributeAndNotify(getEquipmentAttributes().offsetX, offset); }
    double getOffsetY() const { return getAttribute(getEquipmentAttributes().offsetY).asDouble(); }
    void setOffsetY(double offset) { setAttributeAndNotify(getEquipmentAttributes().offsetY, offset); }
    MbMatrix3D getMatrix() const override;
    // Overridden so that the angle attributes follow. Code that changed the placement without
    // coming through here would leave them stale.
    void setPlacement(const MbPlacement3D& placement) override;

    // Keeps the system type when the style allows it, else takes the first that it does.
    void updateSystemTypeFromStyle(std::uint32_t styleId);
    // Applies the same rule to the style that is already set, for when the types it allows have
    // changed.
    void refreshSystemType() { updateSystemTypeFromStyle(getStyleId()); }

    // Angles in the map are first handled by the binding, and the base class receives the map that
    // the binding returns.
    void setAttributes(const AttributeMap& attributes) override;
    // The three sets have separate grounds: A comes from the angles, B from a style that isn't
    // parametric, and C from a system type of None. B and C can both name the system type.
    AttributeSet getConditionalAttributesA() const override;
    AttributeSet getConditionalAttributesB() const override;
    AttributeSet getConditionalAttributesC() const override;
    bool isEqualData(const IModelObject& other) const override;

protected:
    using CMepStyleAspect::CMepStyleAspect;

    // Pure here, so nothing that needs the ids may run in a constructor of this class.
    virtual const Attributes& getEquipmentAttributes() const = 0;
};

// All that the classes differ in.
template <class Shape, const ShapeType& type, const CEquipment::Attributes& attributes>
class CEquipmentClass : public CShapeClass<Shape, CEquipment, type>
{
public:
    // The style, elevation, level and mark are named by the ShapeType, the others by the attribute
    // set. The level alone is marked Initial.
    static constexpr NewAttribute c_attributes[] = {type.attributes.style.attribute,
                                                    attributes.systemType,
                                                    attributes.anchor,
                                                    attributes.offsetX,
                                                    attributes.offsetY,
                                                    type.attributes.elevation,
                                                    {type.attributes.level, NewAttribute::Initial},
                                                    type.attributes.mark};

    explicit CEquipmentClass(const ObjectHost& host) : CShapeClass<Shape, CEquipment, type>(host)
    {
        // Brings the placement into line with the angles that the attributes hold at construction.
        // It is done here and not in CEquipment, where getEquipmentAttributes() would still be
        // pure if the update came to call it.
        attributes.angles.updatePlacementFromAttributes(*this);
    }

protected:
    const CEquipment::Attributes& getEquipmentAttributes() const override { return attributes; }
};

// Inline, so that there is one object in the program for the template argument to refer to. The
// inner braces fill the CPlacementBinding with the first, second and third angle, in that order.
inline constexpr CEquipment::Attributes c_mepEquipmentAttributes{
    eAttribute::MepEquipmentSystemType,
    eAttribute::MepEquipmentInsertPointPlacement,
    eAttribute::MepEquipmentInsertPointX,
    eAttribute::MepEquipmentInsertPointY,
    {eAttribute::MepEquipmentFirstAngle, eAttribute::MepEquipmentSecondAngle, eAttribute::MepEquipmentThirdAngle}};
inline constexpr CEquipment::Attributes c_airEquipmentAttributes{
    eAttribute::AirEquipmentSystemType,
    eAttribute::AirEquipmentInsertPointPlacement,
    eAttribute::AirEquipmentInsertPointX,
    eAttribute::AirEquipmentInsertPointY,
    {eAttribute::AirEquipmentFirstAngle, eAttribute::AirEquipmentSecondAngle, eAttribute::AirEquipmentThirdAngle}};
// A new kind of equipment needs such a set, a ShapeType and a class that passes both to
// CEquipmentClass.
inline constexpr CEquipment::Attributes c_plumbingFixtureAttributes{eAttribute::PlumbingFixtureSystemType,
                                                                    eAttribute::PlumbingFixtureInsertPointPlacement,
                                                                    eAttribute::PlumbingFixtureInsertPointX,
                                                                    eAttribute::PlumbingFixtureInsertPointY,
                                                                    {eAttribute::PlumbingFixtureFirstAngle,
                                                                     eAttribute::PlumbingFixtureSecondAngle,
                                                                     eAttribute::PlumbingFixtureThirdAngle}};

// Pumps, boilers, radiators, faucets.
class CMepEquipment2 final : public CEquipmentClass<CMepEquipment2, ShapeTypes::MepEquipment2, c_mepEquipmentAttributes>
{
    using CEquipmentClass::CEquipmentClass;
};

// Air terminals, fans, range hoods, air handling units.
class CAirEquipment final : public CEquipmentClass<CAirEquipment, ShapeTypes::AirEquipment, c_airEquipmentAttributes>
{
    using CEquipmentClass::CEquipmentClass;
};

// Wash basins, baths, toilets, drains.
class CPlumbingFixture final
    : public CEquipmentClass<CPlumbingFixture, ShapeTypes::PlumbingFixture, c_plumbingFixtureAttributes>
{
    using CEquipmentClass::CEquipmentClass;
};

} // namespace aec
