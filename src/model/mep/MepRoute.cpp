/*
 * Keeps the path of a route, the items at its two ends and its system type, and carries them
 * through comparing, copying and renumbering. Each of these steps also calls the base class for
 * what is held there. Equality comes in two halves: path and system type count as data, the ends
 * as ids.
 */
#include "model/mep/MepRoute.h"

#include "aecmath/Curves3D.h"
#include "hostapi/IAecStyleSource.h"
#include "model/mep/MepSystemStyleDescription.h"

#include <numeric>

namespace aec {

RoutePath::RoutePath(const SPtr<const MbContour3D>& contour) : RoutePath(contour, {})
{
    if (contour) {
        // A path has one point more than it has segments, so three segments get the ids 0 to 3.
        // Without a contour there are no ids.
        pointIds.resize(contour->GetSegmentsCount() + 1);
        std::iota(pointIds.begin(), pointIds.end(), 0);
    }
}

RoutePath::RoutePath(const SPtr<const MbContour3D>& contour, std::vector<std::uint32_t> ids) : pointIds(std::move(ids))
{
    if (contour)
        curve = contour->Duplicate(); // the caller may go on working with his
}

bool operator==(const RoutePath& a, const RoutePath& b)
{
    // The first test also makes two paths without a curve equal. The ids of the points don't
    // count.
    return a.curve == b.curve || aecmath::areEqualCurves(a.curve.get(), b.curve.get());
}

std::int32_t CMepRoute::getItemPatch() const
{
    switch (getSystemTypeGroup()) {
    case eSystemTypeGroup::Pipes:
        return ItemPatch::PipeRoute;
    case eSystemTypeGroup::Ducts:
        return ItemPatch::DuctRoute;
    case eSystemTypeGroup::Electrical:
        return ItemPatch::CableRoute;
    default:
        AEC_FAIL("Unexpected eSystemTypeGroup");
    }
}

void CMepRoute::onAttributeChanged(CEnumAttribute attribute)
{
    // Only a type that is still unset is taken from the style. Once set, it stays when the route
    // gets another style.
    if (attribute == eAttribute::MepRouteSystemStyleId && m_systemType == eSystemType::None && getStyleSource())
        m_systemType = getStyleSource()->getMepSystemStyle(getSystemStyleId()).getSystemParameters().systemType;
}

bool CMepRoute::isSameType(const IModelObject& other) const
{
    const auto* route = shapeCast<CMepRoute>(&other);
    return route && getSystemStyleId() == route->getSystemStyleId();
}

bool CMepRoute::isEqualData(const IModelObject& other) const
{
    const auto* route = shapeCast<CMepRoute>(&other);
    // Of the route ids only the number is compared here, not which they are.
    return route && m_path == route->m_path && m_systemType == route->m_systemType &&
           getRouteIds().size() == route->getRouteIds().size() && CShapeClass::isEqualData(other);
}

bool CMepRoute::isEqualIds(const IModelObject& other) const
{
    const auto* route = shapeCast<CMepRoute>(&other);
    return route && m_terminals == route->m_terminals && CShapeClass::isEqualIds(other);
}

void CMepRoute::remapIds(const IdMap& ids)
{
    CShapeClass::remapIds(ids);
    for (RouteTerminal* end : {&m_terminals.source, &m_terminals.target}) {
        // An end whose item has no new id is reset as a whole, port included, so that no index is
        // left without its item. Otherwise the port stays the same.
        const std::uint32_t id = ids(end->itemId);
        *end = id == ReservedItemId::ItemNoName ? RouteTerminal() : RouteTerminal{id, end->pointIndex};
    }
}

void CMepRoute::copyDataTo(CMepRoute& target) const
{
    CShapeClass::copyDataTo(target);
    target.m_path = m_path;
    target.m_terminals = m_terminals;
    target.m_systemType = m_systemType;
}

} // namespace aec
