#include "aecmath/Contours.h"
#include "aecmath/Solids.h"
#include "hostapi/IGeometryModelStorage.h"
#include "kernel/Contour.h"
#include "kernel/Contour3D.h"
#include "kernel/Line3D.h"
#include "kernel/Model.h"
#include "kernel/Sweep.h"
#include "model/mep/StyleReader.h"
#include "refhost/bodies/Bodies.h"

// The bodies of fittings, accessories and equipment are plain: a box of the style's sizes, where it has such, and a
// stub for each port.
namespace refhost {

namespace {

using namespace aec;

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

// The sizes that a record names. What is nothing but pipes has none.
template <class Record>
MbCube boxOf(const Record&)
{
    return {};
}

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
    const double back = urinal.getConnectorPlacements().back().GetOrigin().y;
    return makeBox(-urinal.width / 2, back - urinal.depth, urinal.width, urinal.depth, urinal.height);
}

// Over both inlets, and with the spout, which reaches forward over a basin.
MbCube boxOf(const MepEquipment2FaucetParametrics& tap)
{
    const std::vector<Connector> inlets = tap.getConnectors();
    const double left = inlets[0].placement.GetOrigin().x - 12.5, right = inlets[1].placement.GetOrigin().x + 12.5;
    return makeBox(left, -tap.dimensions[3], right - left, tap.dimensions[3] + 10, 50);
}

MbCube boxOf(const MepEquipment2ManifoldParametrics& bar)
{
    const double size = bar.dimension1, length = (bar.outletNumber - 1.) * bar.outletSpacing + 2 * bar.endOffset;
    return {{-size / 2, 0, -size / 2}, {size / 2, length, size / 2}};
}

MbCube boxOf(const MepEquipment2PumpParametrics& pump)
{
    const bool stands = pump.orientation == MepEquipment2PumpParametrics::ePumpOrientation::Vertical;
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

MbCube boxOf(const AirEquipmentAirTerminalParametrics& terminal)
{
    MbCube box = makeBox(-terminal.sizeX / 2, -terminal.sizeY / 2, terminal.sizeX, terminal.sizeY, terminal.height);
    if (const auto& plenum = terminal.oPlenum)
        box |= makeBox(plenum->centerX - plenum->sizeX / 2, plenum->centerY - plenum->sizeY / 2, plenum->sizeX,
                       plenum->sizeY, plenum->elevation + plenum->sizeZ);
    return box;
}

MbCube boxOf(const AirEquipmentRangehoodParametrics& hood)
{
    const bool isPair = hood.mountType == AirEquipmentRangehoodParametrics::eMountType::TwoSided;
    return makeBox(isPair ? -hood.length / 2 : 0, -hood.depth / 2, hood.length, hood.depth, hood.height);
}

MbCube boxOf(const VoluteFanParametrics& fan)
{
    return makeBox(-fan.dimension1 / 2, -fan.inletOffsetY, fan.dimension1, 2 * fan.inletOffsetY,
                   fan.axisHeight + fan.outletHeight);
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
    return std::visit([](const auto& kind) { return boxOf(kind); }, fan.kind);
}

MbCube boxOf(const AirEquipmentAirHandlingUnitParametrics& unit)
{
    const double width = unit.width, length = unit.sectionParams1.length,
                 height = unit.baseHeight + unit.sectionParams1.height;
    MbCube box = makeBox(-width / 2, -length / 2, width, length, height);
    if (unit.isTwoSections()) {
        const auto& upper = unit.getSectionParams2();
        box |=
            makeBox(-width / 2, unit.getSecondSectionOffset() - length / 2, width, upper.length, height + upper.height);
    }
    return box;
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

SPtr<MbContour> sectionOf(const PortParameters& port)
{
    if (const auto* duct = std::get_if<AirPortParameters>(&port))
        return createSectionContour(duct->channelGeometry);
    const auto* pipe = std::get_if<PipePortParameters>(&port);
    return aecmath::createCircleContour(pipe ? pipe->getNominalDiameter().value_or(20) : 10);
}

// Half of what a port takes across its axis.
double getHalfSize(const Connector& port, const MbVector3D& direction)
{
    const SPtr<MbContour> section = sectionOf(port.portParameters);
    const MbRect rect = section ? section->GetGabarit() : MbRect(0, 0, 0, 0);
    const MbPlacement3D& placement = port.placement;
    return (std::abs(placement.GetAxisX() * direction) * rect.Width() +
            std::abs(placement.GetAxisY() * direction) * rect.Height()) /
           2;
}

// Whether two of the ports look away from each other.
bool hasStraightRun(const std::vector<Connector>& ports)
{
    return std::ranges::any_of(ports, [&](const Connector& port) {
        return std::ranges::any_of(ports, [&](const Connector& other) {
            const MbVector3D &axis = port.placement.GetAxisZ(), &opposite = other.placement.GetAxisZ();
            return axis.Colinear(opposite) && axis * opposite < 0;
        });
    });
}

// Into the body, where nothing but ports makes it.
MbVector3D getWayToMiddle(std::size_t index, const std::vector<Connector>& ports)
{
    const MbPlacement3D& own = ports[index].placement;
    if (ports.size() == 1)
        return own.GetAxisZ() * -50;
    const MbPlacement3D& other = ports[1 - std::min<std::size_t>(index, 1)].placement;
    if (ports.size() == 2 && own.GetAxisZ().Colinear(other.GetAxisZ()))
        return (other.GetOrigin() - own.GetOrigin()) * 0.5; // aslant when the axis has a step
    // The axes meet at the origin. Past it by half of what the others take, so that no corner is open; a run that goes
    // on there has none, and the stub of its branch would stick out behind it.
    double length = 0;
    if (!hasStraightRun(ports))
        for (const Connector& port : ports)
            length = std::max(length, getHalfSize(port, own.GetAxisZ()));
    return own.GetAxisZ() * -(length + (own.GetOrigin() - MbCartPoint3D()) * own.GetAxisZ());
}

// Less than 0 for a port that lies in the box.
double getLengthToBox(const MbPlacement3D& port, const MbCube& box)
{
    const MbVector3D axis = port.GetAxisZ();
    const double depth =
        std::abs(axis.x) * box.GetLengthX() + std::abs(axis.y) * box.GetLengthY() + std::abs(axis.z) * box.GetLengthZ();
    return (port.GetOrigin() - box.Centre()) * axis - depth / 2;
}

// A bend: two ports of one size whose axes meet at the origin. Null for anything else, and for more than a right angle,
// where the mitre would be a spike.
SPtr<MbSolid> makeBend(const std::vector<Connector>& ports)
{
    if (ports.size() != 2)
        return nullptr;
    const MbVector3D &first = ports[0].placement.GetAxisZ(), &second = ports[1].placement.GetAxisZ();
    if (first.Colinear(second) || first * second > Math::LengthEps)
        return nullptr;
    const SPtr<MbContour> section = sectionOf(ports[0].portParameters), other = sectionOf(ports[1].portParameters);
    if (!section || !other)
        return nullptr;
    const MbRect size = section->GetGabarit(), otherSize = other->GetGabarit();
    if (std::abs(size.Width() - otherSize.Width()) > 1 || std::abs(size.Height() - otherSize.Height()) > 1)
        return nullptr;
    const MbCartPoint3D corner;
    return EvolutionSolid({ports[0].placement, section},
                          MbContour3D({new MbLineSegment3D(ports[0].placement.GetOrigin(), corner),
                                       new MbLineSegment3D(corner, ports[1].placement.GetOrigin())}));
}

SPtr<MbSolid> makeBody(const MbCube& box, const std::vector<Connector>& ports)
{
    if (const SPtr<MbSolid> bend = box.IsEmpty() ? makeBend(ports) : nullptr)
        return bend;
    std::vector<SPtr<MbSolid>> parts;
    if (!box.IsEmpty()) {
        const MbRect plan(box.pmin.x, box.pmin.y, box.pmax.x, box.pmax.y);
        parts.push_back(
            aecmath::createExtrusionSolid(*aecmath::createRectContour(plan), box.GetLengthZ(), box.pmin.z, 0));
    }
    for (std::size_t i = 0; i < ports.size(); ++i) {
        const MbPlacement3D& placement = ports[i].placement;
        const SPtr<MbContour> section = sectionOf(ports[i].portParameters);
        const MbVector3D way =
            box.IsEmpty() ? getWayToMiddle(i, ports) : placement.GetAxisZ() * -getLengthToBox(placement, box);
        if (section && way * placement.GetAxisZ() < -1)
            parts.push_back(ExtrusionSolid({placement, section}, way, {way.Length()}));
    }
    return parts.empty() ? nullptr : AggregateSolids(parts);
}

template <class Record>
constexpr bool hasStoredBody = requires(Record record)
{
    record.geometryId;
};

SPtr<const MbSolid> findStoredBody(const IAecStyleSource& styles, const Guid& geometryId)
{
    const SPtr<const MbModel> model = styles.getModelStorage().getModel(geometryId);
    return model ? AggregateSolids(aecmath::getModelSolids(*model)) : nullptr;
}

} // namespace

SPtr<const MbSolid> makeStyleBody(const aec::IAecStyleSource& styles, aec::eStyleType type, std::uint32_t id)
{
    return readMepStyle(styles, type, id, [&]<class Style>(const Style& style) -> SPtr<const MbSolid> {
        if constexpr (requires { style.getParametrics(); }) {
            const bool isStored =
                std::visit([]<class Record>(const Record&) { return hasStoredBody<Record>; }, style.getParametrics());
            if (isStored)
                return findStoredBody(styles, style.getGeometryId());
            const MbCube box = std::visit([](const auto& record) { return boxOf(record); }, style.getParametrics());
            std::vector<Connector> ports;
            if (style.hasConnectors())
                ports = style.getConnectors();
            else if constexpr (std::is_same_v<Style, CMepEquipment2Style>)
                ports = getConnectors(style.getParametrics());
            return makeBody(box, ports);
        } else if constexpr (std::is_same_v<Style, CTemplatedStyle>) {
            return makeBody(makeBox(-50, -50, 100, 100, 50), {});
        } else {
            return nullptr; // each pipe, duct and circuit has a body of its own
        }
    });
}

} // namespace refhost
