#include "model/mepstyles/PumpParametrics.h"

#include "base/Assertion.h"

namespace aec {

namespace {

MbVector3D getDirection(MepEquipment2PumpParametrics::eNippleFace face)
{
    static constexpr MbVector3D directions[] = {{-1, 0, 0}, {0, 0, 1}, {1, 0, 0}, {0, 0, -1}, {0, -1, 0}, {0, 1, 0}};
    const auto index = static_cast<std::size_t>(face);
    AEC_ASSERT(index < std::size(directions));
    return directions[index];
}

// On the unit circle about the body's axis, which comes towards the reader.
MbVector3D getAnchorDirection(std::uint32_t anchor)
{
    AEC_ASSERT(anchor < 9);
    MbVector3D direction(int(anchor % 3) - 1, 0, 1 - int(anchor / 3));
    if (direction.x != 0 && direction.z != 0)
        direction = direction * std::sqrt(0.5);
    return direction;
}

} // namespace

double MepEquipment2PumpParametrics::getElevation() const
{
    if (orientation == ePumpOrientation::Horizontal)
        return frameParams.height;
    return hasBase == 1 ? double(baseParams.height) : 0;
}

MbPlacement3D MepEquipment2PumpParametrics::getNipplePlacement(const PumpNipple& nipple) const
{
    // All is measured on the lying body. A standing one is that body, turned up about X.
    const bool stands = orientation == ePumpOrientation::Vertical;
    MbVector3D direction = getDirection(nipple.face);
    if (stands)
        direction = {direction.x, direction.z, -direction.y};

    MbVector3D end = getAnchorDirection(nipple.anchor);
    if (direction.y == 0) { // at the side: begins in the middle of the body
        end = end * (bodyDiameter / 2);
        end = end - direction * (end * direction);
        end.y = nipple.axialOffset;
        end = end + direction * nipple.lateralLength;
    } else {
        end = end * nipple.radialOffset;
        end.y = direction.y * (bodyLength / 2 + nipple.endLength);
    }

    if (stands) {
        end = {end.x, -end.z, end.y};
        direction = getDirection(nipple.face);
    }
    return {{end.x, end.y, end.z + getElevation()}, direction};
}

std::vector<Connector> MepEquipment2PumpParametrics::getConnectors() const
{
    return {{getNipplePlacement(nipple1), port1}, {getNipplePlacement(nipple2), port2}};
}

} // namespace aec
