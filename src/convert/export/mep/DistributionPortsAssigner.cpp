/*
 * Gives each connector of an element an IFC port, ties it to the element and, where known, to a
 * system and a place. Directions and system ids are worked out for the whole object first and then
 * read by connector index, so these lists must keep the order of the connectors. A direction comes
 * from the routes of an electrical device, from the ports of a mesh shape, or from a computer
 * whose failure doesn't stop the export. Joints go to a maker that the whole export shares.
 */
#include "convert/export/mep/DistributionPortsAssigner.h"

#include "base/Exceptions.h"
#include "base/Text.h"
#include "convert/export/ElementExport.h"
#include "convert/export/IfcRelationsMaker.h"
#include "convert/export/PlacementExport.h"
#include "convert/export/mep/IfcDistributionPortExporter.h"
#include "convert/export/mep/IfcSystemExporter.h"
#include "ifc2x3/IfcDistributionPort.h"
#include "ifc2x3/IfcElement.h"
#include "ifc2x3/IfcLocalPlacement.h"
#include "model/elements/IfcMeshShape.h"
#include "model/mep/ElectricalObjects.h"
#include "model/mep/FlowDirectionComputer.h"
#include "model/mep/FlowSegment.h"
#include "model/mep/MepComponentAlgorithms.h"
#include "model/mep/MepRoute.h"
#include "model/mep/SystemGetter.h"

#include <glog/logging.h>

namespace aec {

namespace {

// Current leaves a device through a port that says nothing of it, unless a route ends there.
std::vector<std::optional<eFlowDirection>> getElectricalDirections(const CElectricalObject& device,
                                                                   const std::vector<Connector>& connectors,
                                                                   const IObjectProvider& objects)
{
    std::map<std::uint64_t, eFlowDirection> directions; // by port
    const std::uint32_t id = device.getId();
    for (const std::uint32_t routeId : device.getRouteIds()) {
        const auto* route = shapeCast<CMepRoute>(objects.get(routeId));
        if (!route)
            continue;
        // A device can be at either end of a route, or at both. A terminal without a point index
        // names no port and is passed over. Where several routes meet at one port, the last one
        // written decides.
        const auto& [source, target] = route->getTerminals();
        if (source.itemId == id && source.pointIndex)
            directions[*source.pointIndex] = eFlowDirection::Source;
        if (target.itemId == id && target.pointIndex)
            directions[*target.pointIndex] = eFlowDirection::Sink;
    }

    std::vector<std::optional<eFlowDirection>> result;
    for (std::size_t i = 0; i < connectors.size(); ++i) {
        auto direction = std::visit([](const auto& port) { return port.oFlowDirection; }, connectors[i].portParameters);
        // Only ports that leave the choice to the instance look at the routes; any other value
        // stays as it is. try_emplace keeps what a route has set and falls back to Source: with
        // three such ports and one route ending at port 1, the result is Source, Sink, Source.
        if (direction == eFlowDirection::DeterminedByInstance)
            direction = directions.try_emplace(i, eFlowDirection::Source).first->second;
        result.push_back(direction);
    }
    return result;
}

// As a file told them.
std::vector<std::optional<eFlowDirection>> getOwnDirections(const std::vector<Connector>& connectors)
{
    std::vector<std::optional<eFlowDirection>> directions;
    for (const Connector& connector : connectors)
        directions.push_back(
            std::visit([](const auto& port) { return port.oFlowDirection; }, connector.portParameters));
    return directions;
}

} // namespace

// Only references are kept, so the run, the getter and the systems must outlive the assigner.
CDistributionPortsAssigner::CDistributionPortsAssigner(const ElementExport& run, const CSystemGetter& systemGetter,
                                                       CIfcSystemExporter& systems)
    : m_run(run),
      m_systemGetter(systemGetter),
      m_systems(systems),
      m_joints(run.context.keep<CIfcPortsRelationMaker>(run.context))
{}

std::vector<std::optional<eFlowDirection>>
CDistributionPortsAssigner::getFlowDirections(const IModelObject& object,
                                              const std::vector<Connector>& connectors) const
{
    if (const auto* device = dynamic_cast<const CElectricalObject*>(&object))
        return getElectricalDirections(*device, connectors, m_run.objects);
    if (shapeCast<drawing::CIfcMeshShape>(&object))
        return getOwnDirections(connectors);

    std::vector<std::optional<eFlowDirection>> directions;
    // A system that can't be computed costs the object its directions, not its ports: the list
    // stays empty here and is filled up with empty values below.
    try {
        directions =
            CFlowDirectionComputer(m_run.context.getProjectStyles(), *m_run.connectors).computeFlowDirections(object);
    } catch (const std::exception& error) {
        LOG(INFO) << "Export to IFC: the ports of the object with id=" << object.getId().getItemId()
                  << " have no flow direction: " << common::toUtf8(messageOf(error));
    }
    // The caller reads this list by connector index without a check, so it must be as long as the
    // connectors even after a failure.
    directions.resize(connectors.size());
    // The connectors of a reversed segment arrive already turned round, so the directions have to
    // turn with them: Sink, Source becomes Source, Sink.
    if (const auto* segment = shapeCast<CFlowSegment>(&object); segment && segment->isReversed())
        std::ranges::reverse(directions);
    return directions;
}

void CDistributionPortsAssigner::assign(const std::shared_ptr<IfcElement>& element, const IModelObject& object,
                                        const std::vector<Connector>& connectors, const MbMatrix3D& toElement)
{
    if (connectors.empty())
        return;
    const std::vector<std::optional<eFlowDirection>> directions = getFlowDirections(object, connectors);
    const std::vector<std::uint32_t> systems = m_systemGetter.getPortSystemStyleIds(object, connectors.size());
    const std::uint32_t id = object.getId().getItemId();
    // Gathered once for the object, so that the search for a route at each port goes through these
    // routes only.
    const CItemIdSet routeIds = collectTerminalRouteIds({id}, m_run.objects);
    const auto* member = dynamic_cast<const IMepSystemMember*>(&object);
    const ifc::CIfcRelationsMaker relations(m_run.context);
    for (std::size_t i = 0; i < connectors.size(); ++i) {
        const Connector& connector = connectors[i];
        std::shared_ptr<IfcObjectPlacement> place;
        // A port with no place of its own still gets one if a route ends there. Otherwise the
        // placement stays null and the port is exported without it.
        if (connector.hasPlace || findRouteByEnd(id, i, routeIds, m_run.objects))
            place = ifc::createIfcLocalPlacement(
                m_run.context, element->m_ObjectPlacement,
                ifc::makeRigid(MbPlacement3D(connector.placement.GetMatrixFrom() * toElement)));
        const auto port = exportDistributionPort(m_run.context, i, connector.portParameters, directions[i], place);
        // The list is either empty or has to hold an id for each connector, as it is read by the
        // same index.
        if (!systems.empty())
            m_systems.addElementToSystem(port, systems[i]);
        relations.createRelConnectsPortToElement(port, element);
        m_joints.add(port, element);
        // One port can have several stated joints, and each of them is passed on with the port
        // just made.
        if (member)
            for (const StatedJoint& joint : member->getStatedJoints())
                if (joint.port == i)
                    m_joints.addJoint(id, joint, port);
    }
}

} // namespace aec
