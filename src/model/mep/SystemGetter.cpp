/*
 * Gathers the systems of an object from the routes it is tied to and from those it holds itself,
 * then derives names, labels, types and a colour from them. The list of style ids is the base: it
 * may repeat a system, and the texts and the colour use it as a set. System types go another way,
 * from the object's ports, with the object's own type filling in where a port has none. Lookups go
 * through the objects, styles and connectors given to the constructor.
 */
#include "model/mep/SystemGetter.h"

#include "base/Assertion.h"
#include "base/NaturalOrder.h"
#include "hostapi/IAecStyleSource.h"
#include "hostapi/IConnectorsProvider.h"
#include "model/elements/SystemMember.h"
#include "model/mep/ElectricalObjects.h"
#include "model/mep/Equipment.h"
#include "model/mep/FlowSegment.h"
#include "model/mep/MepComponentAlgorithms.h"
#include "model/mep/MepRoute.h"
#include "model/mep/MepSystemStyleDescription.h"
#include "model/mep/RouteBasedShape.h"
#include "model/mep/RouteEnds.h"
#include "model/mep/RoutePoint.h"
#include "model/storage/IObjectProvider.h"

#include <ranges>

namespace aec {

namespace {

CItemIdSet getRouteIds(const IModelObject* object)
{
    // Null fails each of these casts and so ends with an empty set.
    if (const auto* terminal = dynamic_cast<const IRouteTerminal*>(object))
        return terminal->getRouteIds();
    if (const auto* shape = shapeCast<CRouteBasedShape>(object))
        return shape->getRouteIds();
    // A segment may exist without a route, so its route id is read only once isRouted() holds.
    if (const auto* segment = shapeCast<CFlowSegment>(object); segment && segment->isRouted())
        return {segment->getRouteId()};
    return {};
}

std::wstring join(std::vector<std::wstring> texts, const std::wstring& separator)
{
    // Natural order puts "V2" before "V10", so with ", " the result is "V2, V10".
    std::ranges::stable_sort(
        texts, [](const std::wstring& a, const std::wstring& b) { return common::compareNaturally(a, b) < 0; });
    std::wstring joined;
    // The first text is known by its address, not its value, so a second equal text still gets its
    // separator.
    for (const std::wstring& text : texts)
        joined += (&text == &texts.front() ? L"" : separator) + text;
    return joined;
}

bool isTerminal(const IModelObject& object)
{
    return dynamic_cast<const CEquipment*>(&object) || dynamic_cast<const CElectricalObject*>(&object);
}

// The one whose path passes nearest to a point.
const CMepRoute* findNearestRoute(const IObjectProvider& objects, const CItemIdSet& routeIds,
                                  const MbCartPoint3D& point)
{
    const CMepRoute* nearest = nullptr;
    // With this start, the first route found wins against nothing. On equal distances the one met
    // first stays, and without any route the result is null.
    double least = std::numeric_limits<double>::max();
    for (const std::uint32_t id : routeIds)
        if (const CMepRoute* route = findRoute(objects, id))
            if (const double distance = route->getPath()->DistanceToPoint(point); distance < least) {
                least = distance;
                nearest = route;
            }
    return nearest;
}

eSystemType getPortSystemType(const Connector& connector)
{
    // Each kind of port parameters must have a systemType, or this does not compile.
    return std::visit([](const auto& port) { return port.systemType; }, connector.portParameters);
}

} // namespace

std::vector<std::uint32_t> CSystemGetter::getSystemStyleIds(const IModelObject* object) const
{
    if (const auto* route = shapeCast<CMepRoute>(object))
        return {route->getSystemStyleId()};
    std::vector<std::uint32_t> systems;
    // Two routes of one system add it twice. Callers that want it once use getSystemStyleIdSet.
    for (const std::uint32_t id : getRouteIds(object))
        if (const auto* route = shapeCast<CMepRoute>(m_objects.get(id)))
            systems.push_back(route->getSystemStyleId());
    // The own systems go last on purpose of the port lookup below, which takes the last entry as
    // its default.
    if (const auto* member = dynamic_cast<const IMepSystemMember*>(object))
        systems.insert(systems.end(), member->getOwnSystemStyleIds().begin(), member->getOwnSystemStyleIds().end());
    return systems;
}

std::vector<std::uint32_t> CSystemGetter::getPortSystemStyleIds(const IModelObject& object, std::size_t portCount) const
{
    const std::vector<std::uint32_t> all = getSystemStyleIds(&object);
    if (all.empty())
        return {};
    // Each port starts with the last system, and better matches replace it below.
    std::vector<std::uint32_t> systems(portCount, all.back());
    // With one system throughout, as in 5, 5, 5, there is nothing to tell apart, and the search
    // through connectors and routes is spared.
    if (std::ranges::count(all, all.front()) == std::ssize(all))
        return systems;

    const CItemIdSet routeIds = getRouteIds(&object);
    if (const auto* shape = shapeCast<CRouteBasedShape>(&object)) {
        const std::vector<Connector> connectors = m_connectors.getConnectors(object);
        const MbMatrix3D matrix = shape->getMatrix();
        // Connectors lie in the shape's own coordinates, so the matrix takes them to where the
        // route paths are. The smaller of the two counts keeps both lists within their bounds if
        // they differ.
        for (std::size_t i = 0; i < std::min(portCount, connectors.size()); ++i)
            if (const auto* route = findNearestRoute(m_objects, routeIds, connectors[i].placement.GetOrigin() * matrix))
                systems[i] = route->getSystemStyleId();
        return systems;
    }
    // take() keeps a longer list of own systems from writing past the ports. Routes come after
    // this and win: with 3 ports, own systems 4 and 6, and a route of system 9 ending at port 1,
    // the list goes from 6, 6, 6 to 4, 6, 6 and then to 4, 9, 6.
    if (const auto* member = dynamic_cast<const IMepSystemMember*>(&object))
        std::ranges::copy(member->getOwnSystemStyleIds() | std::views::take(portCount), systems.begin());
    for (std::size_t i = 0; i < portCount; ++i)
        if (const auto id = findRouteByEnd(object.getId().getItemId(), i, routeIds, m_objects))
            systems[i] = shapeCast<CMepRoute>(m_objects.get(*id))->getSystemStyleId();
    return systems;
}

std::set<std::uint32_t> CSystemGetter::getSystemStyleIdSet(const IModelObject* object) const
{
    const std::vector<std::uint32_t> ids = getSystemStyleIds(object);
    return {ids.begin(), ids.end()};
}

std::vector<eSystemType> CSystemGetter::getSystemTypes(const IModelObject* object) const
{
    if (shapeCast<CMepRoute>(object) || shapeCast<CRoutePoint>(object))
        return {getObjectSystemType(*object)};
    // Null and objects that are no terminals give an empty list, so getObjectSystemType is not
    // reached with a kind it fails for.
    return object && isTerminal(*object)
               ? getConnectorSystemTypes(m_connectors.getConnectors(*object), getObjectSystemType(*object))
               : std::vector<eSystemType>();
}

std::set<eSystemType> CSystemGetter::getCommonSystemTypes(const CItemIdSet& ids) const
{
    std::set<eSystemType> common;
    for (const std::uint32_t id : ids) {
        const std::vector<eSystemType> types = getSystemTypes(m_objects.get(id));
        // The first object fills the set and later ones can only strike types out. Types 1 and 2,
        // then 2 and 3, leave 2; an object without types empties the set.
        if (id == *ids.begin())
            common.insert(types.begin(), types.end());
        else
            std::erase_if(common, [&](eSystemType type) { return std::ranges::find(types, type) == types.end(); });
    }
    return common;
}

std::vector<eSystemType> CSystemGetter::getConnectorSystemTypes(const std::vector<Connector>& connectors,
                                                                eSystemType byDefault)
{
    std::vector<eSystemType> types;
    for (const Connector& connector : connectors) {
        const eSystemType type = getPortSystemType(connector);
        // The result keeps the order and number of the connectors, so an index still names the
        // same port.
        types.push_back(type == eSystemType::None ? byDefault : type);
    }
    return types;
}

std::wstring CSystemGetter::getSystemNames(const IModelObject* object, const std::wstring& separator) const
{
    std::vector<std::wstring> names;
    for (const std::uint32_t id : getSystemStyleIdSet(object))
        names.push_back(m_styles.getMepSystemStyle(id).getName());
    return join(std::move(names), separator);
}

std::wstring CSystemGetter::getSystemLabels(const IModelObject* object, const std::wstring& separator) const
{
    std::vector<std::wstring> labels;
    // Systems without a label are left out, so no separators stand around empty texts.
    for (const std::uint32_t id : getSystemStyleIdSet(object))
        if (const auto style = m_styles.getMepSystemStyle(id); !style.getSystemParameters().label.empty())
            labels.push_back(style.getSystemParameters().label);
    return join(std::move(labels), separator);
}

std::wstring CSystemGetter::getSystemTypeNames(const IModelObject* object, const std::wstring& separator) const
{
    // Several systems may share a type, so types are gathered in a set of their own to be named
    // once.
    std::set<eSystemType> types;
    for (const std::uint32_t id : getSystemStyleIdSet(object))
        types.insert(m_styles.getMepSystemStyle(id).getSystemParameters().systemType);
    // The constructor allows null texts, so this method needs an instance that was given them.
    AEC_ASSERT(m_texts);
    return join(CSystemTypeFactory(*m_texts).getSystemTypeNames({types.begin(), types.end()}), separator);
}

std::optional<std::uint32_t> CSystemGetter::getSystemColor(const IModelObject& object) const
{
    const std::set<std::uint32_t> ids = getSystemStyleIdSet(&object);
    // No system and several systems both mean no colour, which also makes begin() valid below.
    if (ids.size() != 1)
        return std::nullopt;
    return m_styles.getMepSystemStyle(*ids.begin()).getSystemParameters().colour;
}

eSystemType getObjectSystemType(const IModelObject& object)
{
    // A route stores no type here but takes it from its system style; the kinds below are asked
    // directly.
    if (const auto* route = shapeCast<CMepRoute>(&object))
        return route->getStyleSource()->getMepSystemStyle(route->getSystemStyleId()).getSystemParameters().systemType;
    if (const auto* point = shapeCast<CRoutePoint>(&object))
        return point->getSystemType();
    if (const auto* equipment = dynamic_cast<const CEquipment*>(&object))
        return equipment->getSystemType();
    if (const auto* device = dynamic_cast<const CElectricalObject*>(&object))
        return device->getSystemType();
    AEC_FAIL("Unsupported object");
}

void assignSystemTypeToConnectors(std::vector<Connector>& connectors, eSystemType type)
{
    // Ports with a type of their own keep it, so a second call with another type changes nothing
    // once the first has filled the gaps.
    for (Connector& connector : connectors)
        if (getPortSystemType(connector) == eSystemType::None)
            std::visit([&](auto& port) { port.systemType = type; }, connector.portParameters);
}

std::vector<std::uint32_t> getCommonIds(const std::vector<std::vector<std::uint32_t>>& lists)
{
    std::map<std::uint32_t, std::size_t> counts;
    for (const auto& list : lists)
        for (const std::uint32_t id : list)
            ++counts[id];
    std::vector<std::uint32_t> common;
    // An id is common if its count equals the number of lists: in 1, 2 and 2, 3 the id 2 is
    // counted twice for two lists. This needs lists without repeated ids. The map yields the
    // result in ascending order.
    for (const auto& [id, count] : counts)
        if (count == lists.size())
            common.push_back(id);
    return common;
}

CItemIdSet getTerminalRouteIds(const IModelObject& object)
{
    const auto* pRouteTerminal = dynamic_cast<const IRouteTerminal*>(&object);
    AEC_ASSERT(pRouteTerminal);
    return pRouteTerminal->getRouteIds();
}

} // namespace aec
