/*
 * Turns the style with the given type and id into one solid, in the style's own coordinates. A
 * record that refers to stored geometry gets that, merged. For any other, the type of the record
 * selects its boxes by overload, and makeBody joins them with what leads in from the ports. With
 * boxes, a port reaches for the nearest one before it; without, a lone port gets a straight piece,
 * and several get halves that meet in the middle. A port's Z axis points out of the body, which
 * all the stubs rely on.
 */
#include "aecmath/Solids.h"
#include "kernel/Boolean.h"
#include "kernel/Contour.h"
#include "kernel/Model.h"
#include "kernel/Solid.h"
#include "kernel/Surface.h"
#include "kernel/Sweep.h"
#include "model/mep/StyleReader.h"
#include "model/mep/StyledShapeTraits.h"
#include "refhost/bodies/Bodies.h"

// The bodies of fittings, accessories and equipment are plain: boxes of the style's sizes, where it has such, and a
// stub for each port.
namespace refhost {

namespace {

using namespace aec;

using Boxes = std::vector<MbCube>;

// left and front are the least x and y, and the box stands on z = 0: makeBox(-300, -500, 600, 500,
// 400) reaches from -300 to 300, from -500 to 0 and from 0 to 400.
MbCube makeBox(double left, double front, double width, double depth, double height)
{
    return {{left, front, 0}, {left + width, front + depth, height}};
}

// Along the X axis and about it.
MbCube makeBoxInRun(double length, double width, double height)
{
    return {{-length / 2, -width / 2, -height / 2}, {length / 2, width / 2, height / 2}};
}

MbCube makeBoxInRun(double length, const ChannelGeometry& section)
{
    const MbRect rect = getSectionRect(section);
    return makeBoxInRun(length, rect.Width(), rect.Height());
}

ChannelGeometry toChannel(const BodySection& section)
{
    return std::visit([](const auto& sizes) { return ChannelGeometry(sizes); }, section);
}

// Hangs from its origin.
MbCube below(MbCube box)
{
    box.Move({0, 0, -box.pmax.z});
    return box;
}

// The sizes that a record names.
MbCube boxOf(const PlumbingFixtureToiletPanParametrics& pan)
{
    return makeBox(-pan.width / 2, -pan.length, pan.width, pan.length, pan.spilloverLevel);
}

MbCube boxOf(const PlumbingFixtureWashBasinParametrics& basin)
{
    return below(makeBox(-basin.width / 2, -basin.depth, basin.width, basin.depth, basin.height));
}

MbCube boxOf(const PlumbingFixtureBathParametrics& bath)
{
    return makeBox(-bath.width / 2, -bath.length, bath.width, bath.length, bath.height);
}

MbCube boxOf(const PlumbingFixtureSinkParametrics& sink)
{
    return below(makeBox(-sink.width / 2, -sink.length, sink.width, sink.length, sink.depth));
}

MbCube boxOf(const PlumbingFixtureShowerParametrics& shower)
{
    const double top = std::max(shower.height, shower.rise);
    return makeBox(-shower.width / 2, -shower.length, shower.width, shower.length, top);
}

MbCube boxOf(const PlumbingFixtureFloorDrainParametrics& drain)
{
    return below(makeBox(-drain.bodySize / 2, -drain.bodySize / 2, drain.bodySize, drain.bodySize,
                         drain.bodyDepth + drain.coverThickness));
}

MbCube boxOf(const PlumbingFixtureRoofDrainParametrics& drain)
{
    return below(makeBox(-drain.bodyDiameter / 2, -drain.bodyDiameter / 2, drain.bodyDiameter, drain.bodyDiameter,
                         drain.bodyDepth));
}

MbCube boxOf(const PlumbingFixtureBidetParametrics& bidet)
{
    return makeBox(-bidet.width / 2, -bidet.length, bidet.width, bidet.length, bidet.height);
}

// Its back is where the supply comes in.
MbCube boxOf(const PlumbingFixtureUrinalParametrics& urinal)
{
    // The last placement counts as the supply, so there must be one. At y = 20 and with a depth of
    // 350 the box lies between -330 and 20.
    const double back = urinal.getConnectorPlacements().back().GetOrigin().y;
    return makeBox(-urinal.width / 2, back - urinal.depth, urinal.width, urinal.depth, urinal.height);
}

// Over both inlets, and with the spout, which reaches forward over a basin.
MbCube boxOf(const MepEquipment2FaucetParametrics& tap)
{
    const std::vector<Connector> inlets = tap.getConnectors();
    // Needs two inlets, the left one first, since the width is right - left. Inlets at -75 and 75
    // give a box from -87.5 to 87.5.
    const double left = inlets[0].placement.GetOrigin().x - 12.5, right = inlets[1].placement.GetOrigin().x + 12.5;
    return makeBox(left, -tap.dimensions[3], right - left, tap.dimensions[3] + 10, 50);
}

MbCube boxOf(const MepEquipment2ManifoldParametrics& bar)
{
    // There is one space less than outlets: 4 of them 50 apart, with 30 at either end, make 3 * 50
    // + 60 = 210.
    const double size = bar.dimension1, length = (bar.outletNumber - 1.) * bar.outletSpacing + 2 * bar.endOffset;
    return {{-size / 2, 0, -size / 2}, {size / 2, length, size / 2}};
}

MbCube boxOf(const MepEquipment2PumpParametrics& pump)
{
    const bool stands = pump.orientation == MepEquipment2PumpParametrics::ePumpOrientation::Vertical;
    // The length of the body goes to the height when it stands and to the depth when it lies. The
    // box begins at z = 0 either way: standing, 300 long and with an elevation of 250, it ends at
    // 250 + 150 = 400.
    const double depth = stands ? pump.bodyDiameter : pump.bodyLength,
                 height = stands ? pump.bodyLength : pump.bodyDiameter;
    return makeBox(-pump.bodyDiameter / 2, -depth / 2, pump.bodyDiameter, depth, pump.getElevation() + height / 2);
}

MbCube boxOf(const MepEquipment2WashingMachineParametrics& machine)
{
    return makeBox(-machine.width / 2, -machine.depth / 2, machine.width, machine.depth, machine.height);
}

MbCube boxOf(const MepEquipment2RadiatorParametrics& radiator)
{
    return makeBox(0, 0, radiator.width, radiator.depth, radiator.height);
}

MbCube boxOf(const MepEquipment2TowelRadiatorParametrics& radiator)
{
    return makeBox(0, 0, radiator.width, radiator.depth, radiator.height);
}

MbCube boxOf(const MepEquipment2ExpansionVesselParametrics& vessel)
{
    return makeBox(-vessel.diameter / 2, -vessel.diameter / 2, vessel.diameter, vessel.diameter, vessel.height);
}

MbCube boxOf(const MepEquipment2PlateHeatExchangerParametrics& exchanger)
{
    return makeBox(0, 0, exchanger.faceX, exchanger.width, exchanger.height);
}

MbCube boxOf(const MepEquipment2BoilerParametrics& boiler)
{
    return makeBox(0, 0, boiler.width, boiler.depth, boiler.height);
}

MbCube boxOf(const AirEquipmentRangehoodParametrics& hood)
{
    const bool isPair = hood.mountType == AirEquipmentRangehoodParametrics::eMountType::TwoSided;
    return makeBox(isPair ? -hood.length / 2 : 0, -hood.depth / 2, hood.length, hood.depth, hood.height);
}

// Up to its outlet, however far that is turned.
MbCube boxOf(const VoluteFanParametrics& fan)
{
    MbCube box = makeBox(-fan.dimension1 / 2, -fan.inletOffsetY, fan.dimension1, 2 * fan.inletOffsetY,
                         fan.axisHeight + fan.outletHeight);
    return box |= fan.getConnectors().back().placement.GetOrigin();
}

// With its base.
MbCube boxOf(const RoofFanParametrics& fan)
{
    const MbRect plan = getSectionRect(toChannel(fan.bodySection));
    const double base = fan.oBase ? double(fan.oBase->height) : 0;
    return makeBox(plan.left, plan.bottom, plan.Width(), plan.Height(), base + fan.bodyHeight);
}

MbCube boxOf(const AirEquipmentFanParametrics& fan)
{
    // Each kind needs a boxOf declared above this one, as the lambda does not find an overload
    // that stands further down.
    return std::visit([](const auto& kind) { return boxOf(kind); }, fan.kind);
}

MbCube boxOf(const PipeComponentCapParametrics& cap)
{
    MbCube box = makeBoxInRun(cap.dimension2, cap.diameter, cap.diameter);
    box.Move({cap.dimension2 / 2, 0, 0}); // from its port
    return box;
}

MbCube boxOf(const AirAccessoryFilterParametrics& filter)
{
    return makeBoxInRun(filter.length, toChannel(filter.bodySection));
}

MbCube boxOf(const AirAccessorySilencerParametrics& silencer)
{
    MbCube box = makeBoxInRun(silencer.length, toChannel(silencer.bodySection));
    // Moved, the box reaches from -shift to length - shift: with a length of 1000 and a shift of
    // 300, from -300 to 700 instead of -500 to 500.
    if (silencer.oNippleShift) // from the inlet to the outlet, which is at the origin
        box.Move({silencer.length / 2 - *silencer.oNippleShift, 0, 0});
    return box;
}

MbCube boxOf(const AirAccessoryInLineFanParametrics& fan)
{
    return makeBoxInRun(fan.length, toChannel(fan.bodySection));
}

MbCube boxOf(const AirAccessoryDuctHeaterParametrics& heater)
{
    return makeBoxInRun(heater.length, heater.bodySection);
}

MbCube boxOf(const AirAccessoryDuctCoolerParametrics& cooler)
{
    return makeBoxInRun(cooler.length, cooler.width, cooler.height);
}

// What is nothing but pipes has none.
template <class Record>
Boxes boxesOf(const Record& record)
{
    // Asked at compile time. A boxOf has to be declared above this template: an overload further
    // down is passed over without an error, and its record gets no box.
    if constexpr (requires { boxOf(record); })
        return {boxOf(record)};
    else
        return {};
}

Boxes boxesOf(const AirEquipmentAirTerminalParametrics& terminal)
{
    Boxes boxes{makeBox(-terminal.sizeX / 2, -terminal.sizeY / 2, terminal.sizeX, terminal.sizeY, terminal.height)};
    // makeBox sets the plenum on z = 0 too, so it is lifted to its elevation afterwards.
    if (const auto& plenum = terminal.oPlenum) {
        boxes.push_back(makeBox(plenum->centerX - plenum->sizeX / 2, plenum->centerY - plenum->sizeY / 2, plenum->sizeX,
                                plenum->sizeY, plenum->sizeZ));
        boxes.back().Move({0, 0, plenum->elevation});
    }
    return boxes;
}

// The upper section stands on the lower one.
Boxes boxesOf(const AirEquipmentAirHandlingUnitParametrics& unit)
{
    // The lower box includes the base. With a base of 100, a height of 600 and a length of 2000,
    // front is -1000 and top 700; an upper section with an offset of 500 begins at y = -500 and z
    // = 700.
    const double front = -unit.sectionParams1.length / 2, top = unit.baseHeight + unit.sectionParams1.height;
    Boxes boxes{makeBox(-unit.width / 2, front, unit.width, unit.sectionParams1.length, top)};
    if (unit.isTwoSections()) {
        const auto& upper = unit.getSectionParams2();
        boxes.push_back(
            makeBox(-unit.width / 2, front + unit.getSecondSectionOffset(), unit.width, upper.length, upper.height));
        boxes.back().Move({0, 0, top});
    }
    return boxes;
}

// How far what has a single port and no box reaches from there.
template <class Record>
double lengthOf(const Record&)
{
    return 50;
}

double lengthOf(const AirComponentCapParametrics& cap)
{
    return cap.length;
}

ChannelGeometry sectionOf(const Connector& port)
{
    // A duct port brings its own geometry. A pipe port without a nominal diameter counts as 20
    // wide, a port of another kind as 10.
    if (const auto* duct = std::get_if<AirPortParameters>(&port.portParameters))
        return duct->channelGeometry;
    const auto* pipe = std::get_if<PipePortParameters>(&port.portParameters);
    return Diameter{pipe ? pipe->getNominalDiameter().value_or(20) : 10};
}

// What leads into the body from a port. Null for no way, and for a port without section.
SPtr<MbSolid> makeStub(const Connector& port, const MbVector3D& way)
{
    const SPtr<MbContour> section = createSectionContour(sectionOf(port));
    // The port looks outwards, so a way in has a negative product with its axis. It must go in by
    // more than 1: a way of 0.5 straight in gives -0.5 and no stub, one of 50 gives -50.
    const bool leadsIn = way * port.placement.GetAxisZ() < -1;
    return section && leadsIn ? ExtrusionSolid({port.placement, section}, way, {way.Length()}) : nullptr;
}

// To the nearest of the boxes that lie before the port, be it beside its middle.
SPtr<MbSolid> makeStub(const Connector& port, const Boxes& boxes)
{
    const MbVector3D out = port.placement.GetAxisZ();
    const MbRect section = getSectionRect(sectionOf(port));
    const double beside = std::max(section.Width(), section.Height()) / 2 + 1;
    double nearest = MB_MAXDOUBLE;
    for (const MbCube& box : boxes) {
        const double depth = std::abs(out.x) * box.GetLengthX() + std::abs(out.y) * box.GetLengthY() +
                             std::abs(out.z) * box.GetLengthZ();
        // From the port to the near side of the box: a port at x = 400 that looks along X is 400 -
        // 300 = 100 away from a box between -300 and 300. At 0 or less the port touches the box or
        // does not lie before it, and the box is passed over.
        const double length = (port.placement.GetOrigin() - box.Centre()) * out - depth / 2;
        if (length > 0 && box.Contains(port.placement.GetOrigin() - out * length, beside))
            nearest = std::min(nearest, length);
    }
    return nearest < MB_MAXDOUBLE ? makeStub(port, out * -nearest) : nullptr;
}

// The port that looks away from another one the most; that one itself when there is none.
const Connector& findOpposite(const Connector& port, const std::vector<Connector>& ports)
{
    // The least product of the axes wins, -1 when they are exactly opposite, and the first of
    // equals. The result refers into ports and is compared by address, so port must be an element
    // of that same vector.
    return *std::ranges::min_element(
        ports, {}, [&](const Connector& other) { return other.placement.GetAxisZ() * port.placement.GetAxisZ(); });
}

// Fittings are runs from port to port, which meet at the origin. This is the half of a run at one of its ports, or a
// branch, which ends in the middle of the run.
SPtr<MbSolid> makeHalfRun(const Connector& port, const std::vector<Connector>& ports)
{
    const MbPlacement3D& own = port.placement;
    const double toMiddle = (own.GetOrigin() - MbCartPoint3D()) * own.GetAxisZ();
    const Connector& opposite = findOpposite(port, ports);
    // Two ports make a run only when each is the other's opposite. In a tee that looks to X, -X
    // and Y, the last one finds X, but X finds -X, so the last is a branch and gets a stub to the
    // middle.
    if (&opposite == &port || &findOpposite(opposite, ports) != &port)
        return makeStub(port, own.GetAxisZ() * -toMiddle);
    const MbPlacement3D& other = opposite.placement;
    // Both halves end midway between the ports: for (100, 0, 0) and (-100, 20, 0) that is (0, 10,
    // 0).
    if (own.GetAxisZ().Colinear(other.GetAxisZ()))
        return makeStub(port, (other.GetOrigin() - own.GetOrigin()) * 0.5); // aslant when the axis has a step
    // The halves of a bend meet in a mitre, which gets the longer the further the run turns back.
    const MbRect section = getSectionRect(sectionOf(port));
    // For axes at an angle a, mitre is cot(a / 2): 1 at a right angle, so that a section 200 wide
    // goes 100 past the middle. Equal axes, which would make the divisor 0, have returned above;
    // the limit of 10 bounds the leg for nearly equal ones.
    const double mitre = (own.GetAxisZ() | other.GetAxisZ()).Length() / (1 - own.GetAxisZ() * other.GetAxisZ()),
                 pastMiddle = std::max(section.Width(), section.Height()) / 2 * std::min(mitre, 10.);
    const SPtr<MbSolid> leg = makeStub(port, own.GetAxisZ() * -(toMiddle + pastMiddle));
    // The normal points to this port's side. The other port gets the same plane with the normal
    // turned round, so the two legs meet in it.
    return leg ? CutSolid(*leg, MbPlane({{}, own.GetAxisZ() - other.GetAxisZ()}), 1) : nullptr;
}

SPtr<MbSolid> makeBody(const Boxes& boxes, const std::vector<Connector>& ports, double length)
{
    std::vector<SPtr<MbSolid>> parts;
    for (const MbCube& box : boxes)
        if (box.GetLengthX() > 0 && box.GetLengthY() > 0 && box.GetLengthZ() > 0) // not every style has all sizes
            parts.emplace_back(new MbSolid(MbPolygonShell::Box(box)));
    // The boxes decide even when none had all its sizes and became a solid. length matters to a
    // lone port only. A stub may be null and goes into the list as such.
    for (const Connector& port : ports)
        parts.push_back(!boxes.empty()      ? makeStub(port, boxes)
                        : ports.size() == 1 ? makeStub(port, port.placement.GetAxisZ() * -length)
                                            : makeHalfRun(port, ports));
    return AggregateSolids(parts);
}

// True for a record with a member of just this name. Without it the record goes on to boxes and
// stubs, and no compile error tells of it.
template <class Record>
constexpr bool hasStoredBody = requires(Record record)
{
    record.geometryId;
};

} // namespace

SPtr<const MbSolid> makeStyleBody(const aec::IAecStyleSource& styles, aec::eStyleType type, std::uint32_t id)
{
    return readMepStyle(styles, type, id, [&]<class Style>(const Style& style) -> SPtr<const MbSolid> {
        if constexpr (requires { style.getParametrics(); }) {
            const bool isStored =
                std::visit([]<class Record>(const Record&) { return hasStoredBody<Record>; }, style.getParametrics());
            if (isStored) {
                // Without a stored body the result is null; the ports are not tried.
                const SPtr<const MbModel> body = findStoredBody(styles, type, id);
                return body ? AggregateSolids(aecmath::getModelSolids(*body)) : nullptr;
            }
            std::vector<Connector> ports;
            // The style's own ports come first; equipment without them has them worked out from
            // its record. Any other style goes on with an empty list.
            if (style.hasConnectors())
                ports = style.getConnectors();
            else if constexpr (std::is_same_v<Style, CMepEquipment2Style>)
                ports = getConnectors(style.getParametrics());
            return std::visit([&](const auto& record) { return makeBody(boxesOf(record), ports, lengthOf(record)); },
                              style.getParametrics());
        } else if constexpr (std::is_same_v<Style, CTemplatedStyle>) {
            return makeBody({makeBox(-50, -50, 100, 100, 50)}, {}, 0);
        } else {
            return nullptr; // each pipe, duct and circuit has a body of its own
        }
    });
}

} // namespace refhost
