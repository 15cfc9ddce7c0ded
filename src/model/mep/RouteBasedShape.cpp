/*
 * Holds what ties a shape to its routes and turns it into geometry. The placement and the rotation
 * attribute are stored apart and combined on demand in getMatrix, so turning a shape leaves its
 * placement alone. Connector placements are read from the style and don't depend on where the
 * shape sits.
 */
#include "model/mep/RouteBasedShape.h"

#include "aecmath/Precise.h"
#include "model/mep/StyleReader.h"
#include "model/mep/StyledShapeTraits.h"
#include "model/mepstyles/ConnectorArray.h"

#include <numbers>

namespace aec {

void CRouteBasedShape::setRoutes(const CItemIdSet& routeIds, eRoutePlacement routePlacement)
{
    // Checked one way only: no routes demand None, but routes may come together with None.
    AEC_ASSERT(!routeIds.empty() || routePlacement == eRoutePlacement::None);
    m_routeIds = routeIds;
    m_routePlacement = routePlacement;
}

void CRouteBasedShape::setRotation(double angle)
{
    setAttributeAndNotify(getRotationAttribute(), aecmath::gradNormalize(angle));
}

MbMatrix3D CRouteBasedShape::getMatrix() const
{
    MbMatrix3D matrix = m_placement.GetMatrixFrom();
    const double rotation = getRotation();
    if (rotation != 0 && isStyledShapeRotatable(*this)) {
        // The axis is first taken from the body's coordinates into the model's. The turn goes
        // about the matrix origin, which therefore stays in place, and against the sign of the
        // angle: 90 degrees become -pi/2.
        const MbVector3D axis = getStyledShapeRotationPlacement(*this).GetAxisX() * matrix;
        matrix.Rotate(MbAxis3D(matrix.origin, axis), -rotation * std::numbers::pi / 180);
    }
    return matrix;
}

AttributeSet CRouteBasedShape::getConditionalAttributesC() const
{
    return isStyledShapeRotatable(*this) ? AttributeSet() : AttributeSet{getRotationAttribute()};
}

bool CRouteBasedShape::isEqualData(const IModelObject& other) const
{
    const auto* shape = shapeCast<CRouteBasedShape>(&other);
    // Route ids are compared by their number alone, since isEqualIds compares the ids themselves.
    // Shapes on different routes can thus have equal data.
    return shape && aecmath::isEqual(m_placement, shape->m_placement) && m_placementIndex == shape->m_placementIndex &&
           m_routePlacement == shape->m_routePlacement && m_routeIds.size() == shape->m_routeIds.size() &&
           aecmath::AnglePrecise::equal(getRotation(), shape->getRotation()) && CModelObject::isEqualData(other);
}

bool CRouteBasedShape::isEqualIds(const IModelObject& other) const
{
    const auto* shape = shapeCast<CRouteBasedShape>(&other);
    return shape && m_routeIds == shape->m_routeIds && CModelObject::isEqualIds(other);
}

void CRouteBasedShape::remapIds(const IdMap& ids)
{
    CModelObject::remapIds(ids);
    m_routeIds = mapIds(m_routeIds, ids);
    // Keeps the rule that setRoutes asserts when the mapping leaves no id.
    if (m_routeIds.empty())
        m_routePlacement = eRoutePlacement::None;
}

void CRouteBasedShape::copyDataTo(CRouteBasedShape& target) const
{
    CModelObject::copyDataTo(target);
    target.m_routeIds = m_routeIds;
    target.m_routePlacement = m_routePlacement;
    target.m_placement = m_placement;
    target.m_placementIndex = m_placementIndex;
}

std::vector<MbPlacement3D> getConnectorPlacements(const IModelObject* object)
{
    if (!shapeCast<CRouteBasedShape>(object))
        return {};
    return readMepStyle(*object, [](const auto& style) {
        std::vector<MbPlacement3D> placements;
        // Decided at compile time: a style type without isRotatable gives an empty list.
        if constexpr (requires { style.isRotatable(); }) {
            placements = connectorsToPlacements(style.getConnectors());
            const auto adjust = [&]<class Record>(const Record&) {
                if constexpr (std::is_same_v<Record, PipeComponentTeeParametrics>) {
                    // Ports A, B, C become C, B, A.
                    if (!placements.empty())
                        std::swap(placements.front(), placements.back());
                } else if constexpr (std::is_same_v<Record, AirAccessoryInLineFanParametrics> ||
                                     std::is_same_v<Record, PipeComponentReducerParametrics> ||
                                     std::is_same_v<Record, AirComponentTransitionParametrics>) {
                    // Only the origin changes: a port at (40, 0, 15) comes to (40, 0, 0) and keeps
                    // its axes.
                    for (MbPlacement3D& placement : placements)
                        placement.SetOrigin({placement.GetOrigin().x, 0, 0});
                }
            };
            std::visit(adjust, style.getParametrics());
        }
        return placements;
    });
}

} // namespace aec
