#pragma once

#include "kernel/Placement3D.h"
#include "model/core/ShapeClass.h"
#include "model/elements/PlacedInModel.h"
#include "model/mep/RouteTerminal.h"
#include "model/mepstyles/SystemType.h"

namespace aec {

enum class eRoutePlacement : std::uint32_t
{
    None = 0,     // on no route
    Attached = 1, // its routes pass through its origin
    Free = 2,     // the host's own
    Detached = 3  // it was moved off its routes, and still knows them
};

// What sits on MEP routes instead of standing on a level: fittings and accessories. The placement is given in the
// coordinates of the model.
class CRouteBasedShape : public CModelObject, public IPlacedInModel
{
public:
    static constexpr TypeCode c_typeCode = BaseTypes::RouteBasedShape;

    // A shape without routes has the placement None.
    void setRoutes(const CItemIdSet& routeIds, eRoutePlacement routePlacement);
    const CItemIdSet& getRouteIds() const { return m_routeIds; }
    CItemIdSet getCarrierIds() const override { return m_routeIds; }
    eRoutePlacement getRoutePlacement() const { return m_routePlacement; }

    const MbPlacement3D& getPlacement() const { return m_placement; }
    void setPlacement(const MbPlacement3D& placement) { m_placement = placement; }
    bool hasValidPlacement() const { return !m_placement.IsDegenerate(); }

    // Which of the ways to sit where the routes meet was chosen.
    std::uint64_t getPlacementIndex() const { return m_placementIndex; }
    void setPlacementIndex(std::uint64_t index) { m_placementIndex = index; }

    virtual eSystemTypeGroup getSystemTypeGroup() const = 0;

    // In degrees, about the axis that the style names. Shapes of some styles can't be turned.
    double getRotation() const { return getAttribute(getRotationAttribute()).asDouble(); }
    void setRotation(double angle);
    MbMatrix3D getMatrix() const override; // of the style's body, rotation included

    AttributeSet getConditionalAttributesC() const override;
    bool isEqualData(const IModelObject& other) const override;
    bool isEqualIds(const IModelObject& other) const override;
    void remapIds(const IdMap& ids) override;
    void copyDataTo(CRouteBasedShape& target) const;

protected:
    using CModelObject::CModelObject;

    virtual eAttribute getRotationAttribute() const = 0;

private:
    CItemIdSet m_routeIds;
    eRoutePlacement m_routePlacement = eRoutePlacement::None;
    MbPlacement3D m_placement;
    std::uint64_t m_placementIndex = 0;
};

// Valves, dampers, filters.
class CAccessory : public CRouteBasedShape
{
public:
    static constexpr TypeCode c_typeCode = BaseTypes::Accessory;

protected:
    using CRouteBasedShape::CRouteBasedShape;
};

// Fittings: bends, tees, reducers.
class CFlowComponent : public CRouteBasedShape
{
public:
    static constexpr TypeCode c_typeCode = BaseTypes::FlowComponent;

protected:
    using CRouteBasedShape::CRouteBasedShape;
};

// All that the classes differ in.
template <class Shape, class Base, const ShapeType& type, eAttribute rotation, eSystemTypeGroup group>
class CRouteComponent : public CShapeClass<Shape, CMepStyleAspect<Base>, type>
{
public:
    static constexpr NewAttribute c_attributes[] = {type.attributes.style.attribute, rotation, type.attributes.mark};

    explicit CRouteComponent(const ObjectHost& host) : CShapeClass<Shape, CMepStyleAspect<Base>, type>(host) {}
    eSystemTypeGroup getSystemTypeGroup() const override { return group; }

protected:
    eAttribute getRotationAttribute() const override { return rotation; }
};

class CPipeAccessory final : public CRouteComponent<CPipeAccessory, CAccessory, ShapeTypes::PipeAccessory,
                                                    eAttribute::PipeAccessoryRotation, eSystemTypeGroup::Pipes>
{
    using CRouteComponent::CRouteComponent;
};

class CAirAccessory final : public CRouteComponent<CAirAccessory, CAccessory, ShapeTypes::AirAccessory,
                                                   eAttribute::AirAccessoryRotation, eSystemTypeGroup::Ducts>
{
    using CRouteComponent::CRouteComponent;
};

class CPipeComponent final : public CRouteComponent<CPipeComponent, CFlowComponent, ShapeTypes::PipeComponent,
                                                    eAttribute::PipeComponentRotation, eSystemTypeGroup::Pipes>
{
    using CRouteComponent::CRouteComponent;
};

class CAirComponent final : public CRouteComponent<CAirComponent, CFlowComponent, ShapeTypes::AirComponent,
                                                   eAttribute::AirComponentRotation, eSystemTypeGroup::Ducts>
{
    using CRouteComponent::CRouteComponent;
};

// Where the routes enter a fitting or an accessory: the placements of its style's connectors, in the coordinates of the
// style's body and in their order, but for a tee of pipes, whose first and last change places. What is eccentric has
// its ports on the axis. Empty for other objects.
std::vector<MbPlacement3D> getConnectorPlacements(const IModelObject* object);

} // namespace aec
