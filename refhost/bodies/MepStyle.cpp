#include "aecmath/Contours.h"
#include "aecmath/Solids.h"
#include "hostapi/IGeometryModelStorage.h"
#include "kernel/Contour.h"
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

// Hangs from its origin.
MbCube below(MbCube box)
{
    box.Move({0, 0, -box.pmax.z});
    return box;
}

// The sizes that a record names. Empty for one that doesn't.
template <class Record>
MbCube boxOf(const Record& record)
{
    using R = Record;
    if constexpr (std::is_same_v<R, MepEquipment2RadiatorParametrics> ||
                  std::is_same_v<R, MepEquipment2TowelRadiatorParametrics> ||
                  std::is_same_v<R, MepEquipment2BoilerParametrics>)
        return makeBox(0, 0, record.width, record.depth, record.height);
    else if constexpr (std::is_same_v<R, PlumbingFixtureToiletPanParametrics>)
        return makeBox(-record.dimension2 / 2, -record.dimension1, record.dimension2, record.dimension1,
                       record.spilloverLevel);
    else if constexpr (std::is_same_v<R, PlumbingFixtureSinkParametrics>)
        return below(makeBox(-record.width / 2, -record.dimension1, record.width, record.dimension1, record.depth));
    else if constexpr (std::is_same_v<R, PlumbingFixtureWashBasinParametrics>)
        return below(makeBox(-record.width / 2, -record.depth, record.width, record.depth, record.height));
    else if constexpr (std::is_same_v<R, MepEquipment2WashingMachineParametrics>)
        return makeBox(-record.width / 2, -record.depth / 2, record.width, record.depth, record.height);
    else if constexpr (requires { record.sizeX, record.sizeY, record.height; })
        return makeBox(-record.sizeX / 2, -record.sizeY / 2, record.sizeX, record.sizeY, record.height);
    else if constexpr (requires { record.width, record.depth, record.height; })
        return makeBox(-record.width / 2, -record.depth, record.width, record.depth, record.height);
    else if constexpr (requires { record.width, record.length, record.height; })
        return makeBox(-record.width / 2, -record.length, record.width, record.length, record.height);
    else
        return {};
}

SPtr<MbContour> sectionOf(const PortParameters& port)
{
    if (const auto* duct = std::get_if<AirPortParameters>(&port))
        return createSectionContour(duct->channelGeometry);
    const auto* pipe = std::get_if<PipePortParameters>(&port);
    return aecmath::createCircleContour(pipe ? pipe->getNominalDiameter().value_or(20) : 10);
}

// From a port back to the box, or to its middle when it is empty. A port that lies in the body has none.
SPtr<MbSolid> makeStub(const Connector& port, const MbCube& box, double leastLength)
{
    const MbPlacement3D& placement = port.placement;
    const MbVector3D axis = placement.GetAxisZ();
    const MbCartPoint3D middle = box.IsEmpty() ? MbCartPoint3D() : box.Centre();
    const double depth =
        std::abs(axis.x) * box.GetLengthX() + std::abs(axis.y) * box.GetLengthY() + std::abs(axis.z) * box.GetLengthZ();
    const double length = std::max((placement.GetOrigin() - middle) * axis - depth / 2, leastLength);
    const SPtr<MbContour> section = sectionOf(port.portParameters);
    return section && length > 1 ? ExtrusionSolid({placement, section}, -axis, {length}) : nullptr;
}

SPtr<MbSolid> makeBody(const MbCube& box, const std::vector<Connector>& ports)
{
    std::vector<SPtr<MbSolid>> parts;
    if (!box.IsEmpty()) {
        const MbRect plan(box.pmin.x, box.pmin.y, box.pmax.x, box.pmax.y);
        parts.push_back(
            aecmath::createExtrusionSolid(*aecmath::createRectContour(plan), box.GetLengthZ(), box.pmin.z, 0));
    }
    // What is nothing but ports, like a cap, is at least as long as a finger.
    const double leastLength = box.IsEmpty() ? 50 : 0;
    for (const Connector& port : ports)
        if (const auto stub = makeStub(port, box, leastLength))
            parts.push_back(stub);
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
