/*
 * Turns the ports of an element into connectors, and the joints that a file states between ports
 * into entries on the objects they connect. Both paths go through readPorts, which reads the ports
 * one by one, drops places that tell nothing, and puts the ports in order. A port's index in that
 * order matches it with a connector of the type and names it in a joint, so a change to the order
 * touches both. Joints need elements that already have objects, and share one cache of the ports
 * read for them.
 */
#include "convert/import/mep/IfcDistributionPortImporter.h"

#include "aecmath/Precise.h"
#include "convert/core/IfcImportError.h"
#include "convert/core/MepPropertyNames.h"
#include "convert/import/ElementImport.h"
#include "convert/import/IfcImportLogger.h"
#include "convert/import/IfcObjectRelations.h"
#include "convert/import/mep/PropertySetReader.h"
#include "ifc2x3/IfcDistributionPort.h"
#include "ifc2x3/IfcElement.h"
#include "ifc2x3/IfcPropertySet.h"
#include "ifc2x3/IfcRelConnectsPorts.h"
#include "model/elements/SystemMember.h"
#include "model/storage/ITransaction.h"

#include <algorithm>
#include <tuple>

namespace aec::ifc {

namespace {

struct Port
{
    // Also tells ports apart: a joint finds its port by this pointer.
    std::shared_ptr<IfcDistributionPort> source;
    Connector connector;
    // Empty without a property set or a readable number in it; order() then chooses the place.
    std::optional<std::int64_t> number{};
};

eFlowDirection convertFlowDirection(IfcFlowDirectionEnum direction)
{
    // Whatever is neither a source nor a sink, an undefined direction too, counts as both.
    switch (direction) {
    case IfcFlowDirectionEnum::SOURCE:
        return eFlowDirection::Source;
    case IfcFlowDirectionEnum::SINK:
        return eFlowDirection::Sink;
    default:
        return eFlowDirection::SourceAndSink;
    }
}

// Parameters of the kind that the set is for. False without such a set.
template <class Parameters, class Joint, std::size_t count>
bool readSet(const CIfcImportContext& context, const wchar_t* setName, const mep::JointText<Joint> (&joints)[count],
             Port& port)
{
    const auto set = findPropertySetByName(*port.source, setName);
    if (!set)
        return false;
    const CPropertySetReader properties(set, context.getMeasureFactors());
    Parameters parameters;
    if (const auto text = properties.getText(mep::c_joint)) {
        // A text that the table doesn't have becomes Other, while a missing text leaves the type
        // untouched.
        const auto row = std::ranges::find(joints, *text, &mep::JointText<Joint>::text);
        parameters.oConnectorType = row == std::end(joints) ? Joint::Other : row->joint;
    }
    port.number = properties.getInteger(mep::c_portNumber);
    // Replaces the parameters of the default as a whole, their kind included, so whatever is to be
    // added to them must come after this.
    port.connector.portParameters = parameters;
    return true;
}

// Between ports that a file joins, in mm: more than rounding to whole ones leaves.
constexpr double c_greatestGap = 5;

// Which of two joined ports moves to the other one: those of pipes to those of fittings, and both to all else.
std::pair<int, int> getMobility(const IfcPort& port)
{
    // Pairs compare by rank first, then by id, so of two joined ports at most one moves and they
    // can't swap places. A pipe's port with id 50 gives (2, 50) and a fitting's with id 80 gives
    // (1, 80): the pipe's moves. Between ports 50 and 80 of two pipes, 80 moves.
    const auto element = getElementOfPort(port);
    const auto isOfKind = [&](auto kind) { return element && element->m_entity_enum == kind; };
    return {isOfKind(IFCFLOWSEGMENT) ? 2 : isOfKind(IFCFLOWFITTING) ? 1 : 0, port.m_entity_id};
}

// Files round their coordinates, so that ports which they join lie a little apart.
void moveToJoined(const CIfcImportContext& context, const IfcElement& element, const IfcDistributionPort& port,
                  MbPlacement3D& placement)
{
    // A port of rank 0 stays, even when the other one has rank 0, too. The other port's place is
    // taken as the file has it, without any move of its own.
    const auto moveTo = [&](const std::shared_ptr<IfcPort>& other) {
        if (!other || !other->m_ObjectPlacement || getMobility(port).first == 0 ||
            getMobility(port) < getMobility(*other))
            return;
        const MbCartPoint3D place = context.getPlacementImporter().getRelativePlacement(*other, element).GetOrigin();
        // Just the origin changes, the direction stays. A gap of 4.9 mm is closed, one of 5 mm
        // stays open.
        if (place.DistanceToPoint(placement.GetOrigin()) < c_greatestGap)
            placement.SetOrigin(place);
    };
    // A port may stand on either side of a joint, so both lists are needed.
    for (const auto& joint : port.m_ConnectedTo)
        moveTo(joint->m_RelatedPort);
    for (const auto& joint : port.m_ConnectedFrom)
        moveTo(joint->m_RelatingPort);
}

Port readPort(const CIfcImportContext& context, const IfcElement& element,
              const std::shared_ptr<IfcDistributionPort>& source, const Connector& byDefault)
{
    Port port{source, byDefault};
    // The default's place stays in the connector as a fallback, but doesn't count as read.
    port.connector.hasPlace = false;
    // The duct set is looked up just when there is no pipe set, so with both the pipe's wins. With
    // neither, the parameters of the default stay.
    readSet<PipePortParameters>(context, mep::c_pipePortSet, mep::c_pipeJoints, port) ||
        readSet<AirPortParameters>(context, mep::c_ductPortSet, mep::c_ductJoints, port);
    // Must follow the sets, as they replace the parameters and would wipe the direction.
    if (source->m_FlowDirection)
        std::visit([&](auto& known) { known.oFlowDirection = convertFlowDirection(*source->m_FlowDirection); },
                   port.connector.portParameters);
    if (source->m_ObjectPlacement)
        try {
            port.connector.placement = context.getPlacementImporter().getRelativePlacement(*source, element);
            port.connector.hasPlace = true; // also when that of a joined port can't be read
            moveToJoined(context, element, *source, port.connector.placement);
        } catch (const std::exception& error) {
            // The port stays in the list, at the default place if its own couldn't be read, so a
            // failure here doesn't shift the indexes of the others.
            CIfcImportLogger::logImportError(error, *source);
        }
    return port;
}

// A port whose number is the index of a free place gets that, each of the others the first place that is left. Those
// that the file puts nowhere come last, wherever their connectors are.
std::vector<Port> order(std::vector<Port> ports)
{
    // Null marks a free place. Numbers 2, none and 0 give the third port, then the second, then
    // the first. A negative number, one past the end or one already taken counts as none.
    std::vector<Port*> places(ports.size());
    std::vector<Port*> others;
    for (Port& port : ports)
        if (port.number && *port.number >= 0 && *port.number < std::ssize(places) && !places[*port.number])
            places[*port.number] = &port;
        else
            others.push_back(&port);
    // Places decide just when no number could be used; otherwise the rest keep the order in which
    // they were read. False sorts before true, so ports with a place lead, and ports with equal
    // keys keep their order.
    if (others.size() == ports.size())
        std::ranges::stable_sort(others, {}, [](const Port* port) {
            const bool hasPlace = port->connector.hasPlace;
            const MbCartPoint3D origin = hasPlace ? port->connector.placement.GetOrigin() : MbCartPoint3D();
            return std::tuple(!hasPlace, origin.x, origin.y, origin.z);
        });

    std::vector<Port> ordered;
    auto next = others.begin();
    // A port is either in a place or among the others, so there are as many free places as others
    // and next can't run past the end.
    for (const Port* port : places)
        ordered.push_back(*(port ? port : *next++));
    return ordered;
}

std::vector<Port> readPorts(const CIfcImportContext& context, const IfcElement& element, const Connector& byDefault)
{
    std::vector<Port> ports;
    // Ports of another class are left out here and so take no index.
    for (const auto& port : getPorts(element))
        if (const auto source = std::dynamic_pointer_cast<IfcDistributionPort>(port))
            ports.push_back(readPort(context, element, source, byDefault));
    // Some files put all ports of an element at one placement, or those of an element without a body at its origin.
    const bool isNowhere = !element.m_Representation && std::ranges::all_of(ports, [](const Port& port) {
        return aecmath::isEqual(port.connector.placement.GetOrigin(), MbCartPoint3D());
    });
    // Compares the placement objects, not their coordinates. The place itself stays in the
    // connector, just the flag falls. This must come before order(), which sorts by the flag.
    for (Port& port : ports)
        if (isNowhere || std::ranges::count(ports, port.source->m_ObjectPlacement,
                                            [](const Port& other) { return other.source->m_ObjectPlacement; }) > 1)
            port.connector.hasPlace = false;
    return order(std::move(ports));
}

// What the port says holds, whatever else is known of the connector stays.
void merge(const IfcElement& element, const Connector& port, Connector& connector)
{
    // Taken even when the port has no place of its own; then it is that of the default.
    connector.placement = port.placement;
    connector.hasPlace = port.hasPlace;
    // Both variants are visited together, so that a pair of different kinds reaches the throw. A
    // port without a property set has the kind of the default, so that kind must fit the known
    // connector, too.
    std::visit(
        [&]<class Known, class Read>(Known& known, const Read& read) {
            if constexpr (std::is_same_v<Known, Read>) {
                if (read.oFlowDirection)
                    known.oFlowDirection = read.oFlowDirection;
                // Lets kinds of parameters without this field compile.
                if constexpr (requires { read.oConnectorType; })
                    if (read.oConnectorType)
                        known.oConnectorType = read.oConnectorType;
            } else {
                IFC_IMPORT_THROW(element, L"Types of ports readed from object and from style don't coincide");
            }
        },
        connector.portParameters, port.portParameters);
}

// One end of a joint that a file states.
struct JointEnd
{
    // The references stay valid while KnownPorts lives: a map doesn't move its entries when it
    // grows, and the ports of an element aren't changed once read.
    const IfcElement& element;
    std::uint32_t objectId;
    std::size_t index; // of the port
    const Port& port;
};

// By element.
using KnownPorts = std::map<std::shared_ptr<IfcElement>, std::vector<Port>>;

std::optional<JointEnd> findJointEnd(const CIfcImportContext& context, const std::shared_ptr<IfcPort>& port,
                                     KnownPorts& knownPorts)
{
    const auto element = port ? getElementOfPort(*port) : nullptr;
    if (!element || !context.isImported(element->m_entity_id))
        return std::nullopt;
    const std::uint32_t objectId = context.getObjectId(element->m_entity_id);
    if (const auto whole = getWhole(*element); whole && context.getObjectId(whole->m_entity_id) == objectId)
        return std::nullopt; // went into the mesh of the whole, which has its own ports only
    // Entered before the reading, so an element is read once however many joints it has. If the
    // reading throws, the list stays empty and later joints don't find the port.
    const auto [known, isNew] = knownPorts.try_emplace(element);
    if (isNew)
        known->second = readPorts(context, *element, {});
    const std::vector<Port>& ports = known->second;
    const auto own = std::ranges::find(ports, port, &Port::source);
    return own == ports.end() ? std::nullopt
                              : std::optional(JointEnd{*element, objectId, std::size_t(own - ports.begin()), *own});
}

bool meet(const CIfcImportContext& context, const JointEnd& first, const JointEnd& second)
{
    const Connector &one = first.port.connector, &other = second.port.connector;
    // Each place is relative to its own element, so the second port is first taken into the
    // coordinates of the first element. A pipe end that lay 3 mm off a fitting's port was already
    // moved there by readPort, so that the two can meet here.
    return one.hasPlace && other.hasPlace &&
           context.getPlacementImporter()
               .getRelativePlacement(second.element, first.element)
               .GetPointFrom(other.placement.GetOrigin())
               .IsSame(one.placement.GetOrigin(), aecmath::meetingTolerance);
}

} // namespace

Connector makeDefaultPort(const MbCube& body, const PortParameters& parameters)
{
    // A body from (0, 0, 10) to (200, 100, 60) gives (100, 50, 10). An empty one has no corners to
    // use and gives the origin.
    const MbCartPoint3D middle = body.IsEmpty() ? MbCartPoint3D() : body.Centre();
    return {{{middle.x, middle.y, body.IsEmpty() ? 0 : body.pmin.z}, -MbVector3D::zAxis}, parameters, false};
}

std::vector<std::shared_ptr<IfcDistributionPort>> getOrderedPorts(const CIfcImportContext& context,
                                                                  const IfcElement& element)
{
    std::vector<std::shared_ptr<IfcDistributionPort>> sources;
    for (const Port& port : readPorts(context, element, {}))
        sources.push_back(port.source);
    return sources;
}

std::vector<Connector> importDistributionPorts(const CIfcImportContext& context, const IfcElement& element,
                                               const std::vector<Connector>& known, const Connector& byDefault)
{
    std::vector<Connector> connectors;
    for (const Port& port : readPorts(context, element, byDefault))
        connectors.push_back(port.connector);
    // Ports and known connectors match by index. With two ports and three known connectors, two
    // are merged and the third is appended as the type has it; with three ports and two known, the
    // third port stays as read.
    for (std::size_t i = 0; i < known.size(); ++i) {
        Connector connector = known[i];
        if (i < connectors.size())
            merge(element, connectors[i], connector);
        else
            connectors.emplace_back();
        connectors[i] = connector;
    }
    return connectors;
}

} // namespace aec::ifc

namespace aec {

// An export joins the ports that meet. Others, such as those that the file puts nowhere, keep the joints that it
// states.
void importJoints(ElementImport& run)
{
    // Must outlive the joint ends found below, which refer to its entries.
    ifc::KnownPorts ports;
    std::map<std::uint32_t, std::vector<StatedJoint>> joints; // by object
    std::set<std::set<std::shared_ptr<IfcPort>>> known;       // some files state a joint twice
    for (const auto& joint : run.context.getEntitiesOfType<IfcRelConnectsPorts>())
        run.attempt(*joint, [&] {
            const auto first = ifc::findJointEnd(run.context, joint->m_RelatingPort, ports),
                       second = ifc::findJointEnd(run.context, joint->m_RelatedPort, ports);
            // The insertion comes last, so that just joints which pass the other checks are
            // recorded. A set of two ports has no direction, so A to B and B to A count as one.
            if (!first || !second || first->objectId == second->objectId || ifc::meet(run.context, *first, *second) ||
                !known.insert({joint->m_RelatingPort, joint->m_RelatedPort}).second)
                return;
            // Each object gets the joint from its own side: its index, the other object, the index
            // there, and whether it is the relating end.
            joints[first->objectId].push_back({first->index, second->objectId, second->index, true});
            joints[second->objectId].push_back({second->index, first->objectId, first->index, false});
        });
    // One call per object, with all its joints at once. Objects that can't be members of a system
    // are skipped.
    for (const auto& [id, stated] : joints)
        if (auto* member = dynamic_cast<IMepSystemMember*>(run.target.getForModify(id)))
            member->setStatedJoints(stated);
}

} // namespace aec
