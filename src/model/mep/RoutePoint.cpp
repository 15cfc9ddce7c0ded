/*
 * Keeps the system type and its group consistent and carries the connection point along with the
 * placement. Changes of type or group end in setSystemType, which writes both attributes; changes
 * of position end in setPlacement.
 */
#include "model/mep/RoutePoint.h"

#include "aecmath/Precise.h"
#include "hostapi/IAttributeDescriptionMap.h"

namespace aec {

eSystemType CRoutePoint::getSystemType() const
{
    return static_cast<eSystemType>(getAttribute(eAttribute::RoutePointSystemType).asInt());
}

void CRoutePoint::setSystemType(eSystemType type)
{
    // The group is derived from the type, so callers can't store a pair that disagrees.
    const eSystemTypeGroup group = getGroupOfSystemType(type);
    setAttributeAndNotify(eAttribute::RoutePointSystemType, static_cast<int>(type));
    setAttributeAndNotify(eAttribute::RoutePointSystemTypeGroup, static_cast<int>(group));
}

eSystemTypeGroup CRoutePoint::getSystemTypeGroup() const
{
    return static_cast<eSystemTypeGroup>(getAttribute(eAttribute::RoutePointSystemTypeGroup).asInt());
}

void CRoutePoint::setSystemTypeGroup(eSystemTypeGroup group)
{
    // The group must have at least one type. The first one is taken even if the current type
    // already belongs to the group.
    const std::vector<eSystemType> types = getSystemTypesOfGroup(group);
    AEC_ASSERT(!types.empty());
    setSystemType(types.front());
}

void CRoutePoint::setPosition(const MbCartPoint3D& point)
{
    MbPlacement3D placement = getPlacement();
    placement.SetOrigin(point);
    setPlacement(placement);
}

void CRoutePoint::setPlacement(const MbPlacement3D& placement)
{
    // Must run before the base class stores the new placement, as it reads the old one. The local
    // coordinates stay: with unchanged axes, a move from x = 0 to x = 500 takes a connection point
    // at 100 to 600.
    m_connectionPoint = placement.GetPointFrom(getPlacement().GetPointInto(m_connectionPoint));
    CShapeClass::setPlacement(placement);
}

void CRoutePoint::setAttributes(const AttributeMap& attributes)
{
    CShapeClass::setAttributes(attributes);
    // The group goes first because it resets the type. A type given as well then wins, and brings
    // its own group.
    if (const auto group = findAttributeValue(attributes, eAttribute::RoutePointSystemTypeGroup))
        setSystemTypeGroup(static_cast<eSystemTypeGroup>(group->asInt()));
    if (const auto type = findAttributeValue(attributes, eAttribute::RoutePointSystemType))
        setSystemType(static_cast<eSystemType>(type->asInt()));
    for (const eAttribute code : {eAttribute::RoutePointSystemType, eAttribute::RoutePointSystemTypeGroup})
        m_pAttributeDescriptionMap->setDefaultValue(code, getAttribute(code));
}

bool CRoutePoint::isSameType(const IModelObject& other) const
{
    // Points with different system types still count as the same type if their group agrees.
    return CShapeClass::isSameType(other) && hasSameValues(other, {eAttribute::RoutePointSystemTypeGroup});
}

bool CRoutePoint::isEqualData(const IModelObject& other) const
{
    const auto* point = shapeCast<CRoutePoint>(&other);
    return point && aecmath::isEqual(m_connectionPoint, point->m_connectionPoint) &&
           hasSameValues(other, {eAttribute::RoutePointSystemType, eAttribute::RoutePointSystemTypeGroup,
                                 eAttribute::RoutePointName}) &&
           CShapeClass::isEqualData(other);
}

void CRoutePoint::copyDataTo(CRoutePoint& target) const
{
    CShapeClass::copyDataTo(target);
    target.m_connectionPoint = m_connectionPoint;
}

} // namespace aec
