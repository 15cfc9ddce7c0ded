#pragma once

#include "model/core/LevelBasedShape.h"
#include "model/core/NamedObject.h"
#include "model/core/ShapeClass.h"
#include "model/mep/RouteTerminal.h"
#include "model/mepstyles/SystemType.h"

namespace aec {

// A named point where routes end or meet: a house connection, a riser that goes on elsewhere.
class CRoutePoint final
    : public CShapeClass<CRoutePoint, CRouteTerminalAspect<CLevelBasedShape>, ShapeTypes::RoutePoint>,
      public INamedObject
{
public:
    static constexpr NewAttribute c_attributes[] = {eAttribute::RoutePointSystemType,
                                                    eAttribute::RoutePointSystemTypeGroup,
                                                    {eAttribute::RoutePointLevelId, NewAttribute::Initial},
                                                    {eAttribute::RoutePointName, NewAttribute::Initial},
                                                    eAttribute::RoutePointElevation};

    explicit CRoutePoint(const ObjectHost& host) : CShapeClass(host) {}

    std::wstring getName() const override { return getAttribute(eAttribute::RoutePointName).asString(); }
    void setName(const std::wstring& name) override { setAttributeAndNotify(eAttribute::RoutePointName, name); }

    // Type and group follow each other: a new group brings its first type.
    eSystemType getSystemType() const;
    void setSystemType(eSystemType type);
    eSystemTypeGroup getSystemTypeGroup() const;
    void setSystemTypeGroup(eSystemTypeGroup group);

    MbCartPoint3D getPosition() const { return getPlacement().GetOrigin(); }
    void setPosition(const MbCartPoint3D& point);
    // Where the routes meet. It moves with the placement.
    const MbCartPoint3D& getConnectionPoint() const { return m_connectionPoint; }
    void setPlacement(const MbPlacement3D& placement) override;

    // The host remembers type and group for the next route point.
    void setAttributes(const AttributeMap& attributes) override;

    bool isSameType(const IModelObject& other) const override;
    bool isEqualData(const IModelObject& other) const override;
    void copyDataTo(CRoutePoint& target) const;

private:
    MbCartPoint3D m_connectionPoint;
};

} // namespace aec
