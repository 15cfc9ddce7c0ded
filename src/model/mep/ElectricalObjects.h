/*
 * Electrical devices share one implementation, and the concrete classes differ only in which
 * attributes hold their values. CElectricalObject asks getElectricalAttributes() for the ids, and
 * CElectricalClass answers with the set given as its template argument. So setAnchor() on a
 * CLightFixture writes LightFixtureInsertPointPlacement, with no code of its own in that class.
 */
#pragma once

#include "model/core/PlacementBasedShape.h"
#include "model/core/ShapeClass.h"
#include "model/mep/RouteTerminal.h"
#include "model/mepstyles/SystemType.h"

namespace aec {

// Devices that are mounted on a wall, a slab, a column or a beam, and have cables connected to them. They stand on no
// level: the placement is given in the coordinates of the model. The style gives body and ports.
class CElectricalObject : public CMepStyleAspect<CRouteTerminalAspect<CPlacementBasedShape>>
{
public:
    // The attributes that ShapeTypes doesn't name.
    struct Attributes
    {
        // The sets below are filled by position. All members have one type, so two ids in the
        // wrong order would still compile.
        eAttribute anchor;
        eAttribute offsetX;
        eAttribute offsetY;
        eAttribute rotation;
        eAttribute systemType;
    };

    eSystemType getSystemType() const;
    // The carrier is the host that remountElectricalObject() stores as the only owned id. A device
    // that hangs free has an empty set.
    CItemIdSet getCarrierIds() const override { return getOwnedIds(); }

    // How the style's body stands at the placement: TerminalMatrix.h.
    std::uint32_t getAnchor() const { return getAttribute(getElectricalAttributes().anchor).asUInt(); }
    void setAnchor(std::uint32_t anchor) { setAttributeAndNotify(getElectricalAttributes().anchor, anchor); }
    double getOffsetX() const { return getAttribute(getElectricalAttributes().offsetX).asDouble(); }
    void setOffsetX(double offset) { setAttributeAndNotify(getElectricalAttributes().offsetX, offset); }
    double getOffsetY() const { return getAttribute(getElectricalAttributes().offsetY).asDouble(); }
    void setOffsetY(double offset) { setAttributeAndNotify(getElectricalAttributes().offsetY, offset); }
    double getRotation() const { return getAttribute(getElectricalAttributes().rotation).asDouble(); } // in degrees
    MbMatrix3D getMatrix() const override;

    bool isEqualData(const IModelObject& other) const override;

protected:
    using CMepStyleAspect::CMepStyleAspect;

    // Nearly all accessors go through this. It is pure here, so a constructor of this class must
    // not call them: the override exists only once CElectricalClass is being constructed.
    virtual const Attributes& getElectricalAttributes() const = 0;
};

// All that the classes differ in.
template <class Shape, const ShapeType& type, const CElectricalObject::Attributes& attributes>
class CElectricalClass : public CShapeClass<Shape, CElectricalObject, type>
{
public:
    // The style and the mark come from the ShapeType, the rest from the attribute set.
    static constexpr NewAttribute c_attributes[] = {attributes.anchor,
                                                    attributes.offsetX,
                                                    attributes.offsetY,
                                                    attributes.rotation,
                                                    type.attributes.style.attribute,
                                                    attributes.systemType,
                                                    type.attributes.mark};

    explicit CElectricalClass(const ObjectHost& host) : CShapeClass<Shape, CElectricalObject, type>(host) {}

protected:
    const CElectricalObject::Attributes& getElectricalAttributes() const override { return attributes; }
};

// These objects are template arguments by reference. Being inline, each is one object for the
// whole program, so every source file that includes this header means the same CElectricalClass.
inline constexpr CElectricalObject::Attributes c_lightFixtureAttributes{
    eAttribute::LightFixtureInsertPointPlacement, eAttribute::LightFixtureInsertPointX,
    eAttribute::LightFixtureInsertPointY, eAttribute::LightFixtureRotation, eAttribute::LightFixtureSystemType};
inline constexpr CElectricalObject::Attributes c_wiringAccessoryAttributes{
    eAttribute::WiringAccessoryInsertPointPlacement, eAttribute::WiringAccessoryInsertPointX,
    eAttribute::WiringAccessoryInsertPointY, eAttribute::WiringAccessoryRotation,
    eAttribute::WiringAccessorySystemType};
inline constexpr CElectricalObject::Attributes c_distributionBoardAttributes{
    eAttribute::DistributionBoardInsertPointPlacement, eAttribute::DistributionBoardInsertPointX,
    eAttribute::DistributionBoardInsertPointY, eAttribute::DistributionBoardRotation,
    eAttribute::DistributionBoardSystemType};

// The class passes itself as Shape. The inherited constructor stays public although the using
// declaration stands in the private part, as inherited constructors keep the access they had in
// the base.
class CLightFixture final : public CElectricalClass<CLightFixture, ShapeTypes::LightFixture, c_lightFixtureAttributes>
{
    using CElectricalClass::CElectricalClass;
};

// Sockets, switches, junction boxes.
class CWiringAccessory final
    : public CElectricalClass<CWiringAccessory, ShapeTypes::WiringAccessory, c_wiringAccessoryAttributes>
{
    using CElectricalClass::CElectricalClass;
};

// Its getSystemType() reads DistributionBoardSystemType, as the third template argument
// determines.
class CDistributionBoard final
    : public CElectricalClass<CDistributionBoard, ShapeTypes::DistributionBoard, c_distributionBoardAttributes>
{
    using CElectricalClass::CElectricalClass;
};

} // namespace aec
