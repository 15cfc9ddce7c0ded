/*
 * Computes where the nipples of an air handling unit sit and makes connectors of them. A nipple's
 * number leads to its parameters, from there to a point on a face of its box, and then to the
 * nipple's end, where the connector goes. Flow direction and system aren't stored, but follow from
 * the number and the unit type. What concerns the upper box goes through one checked accessor,
 * since that part of the record is optional.
 */
#include "model/mepstyles/AirHandlingUnitParametrics.h"

#include "base/Assertion.h"

namespace aec {

namespace {

using Unit = AirEquipmentAirHandlingUnitParametrics;
using Position = Unit::eNipplePosition;

void checkNumber(int numNipple)
{
    AEC_ASSERT(numNipple >= 0 && numNipple < 4);
}

// Fails both for a number out of range and for one without an entry: in a unit with nipples 0 and
// 1, number 2 passes the first check and fails the second. The reference points into the caller's
// map.
template <class Value>
const Value& find(const std::map<int, Value>& items, int numNipple)
{
    checkNumber(numNipple);
    const auto it = items.find(numNipple);
    AEC_ASSERT(it != items.end());
    return it->second;
}

// A template so that getters and setters share the checks: the result is const when the unit is.
// The fields are public and can disagree, so type and layout are checked as well as the optional
// itself.
template <class AnyUnit>
auto& getSecondSection(AnyUnit& unit)
{
    AEC_ASSERT(unit.isTwoSections());
    AEC_ASSERT(unit.oSectionParams2);
    return *unit.oSectionParams2;
}

// The 400 is the offset along Y, which doesn't count on the front. It takes effect once the nipple
// moves to the top, the bottom or a side; the 2100 of onBack does likewise.
Unit::NippleParams onFront(double offsetZ)
{
    return {30, Position::Front, 400, 500, offsetZ};
}

Unit::NippleParams onBack(double offsetZ)
{
    return {30, Position::Back, 2100, 500, offsetZ};
}

} // namespace

std::optional<Length> Unit::NippleParams::getOffsetY() const
{
    // Relies on the order of the enumeration: Top, Bottom, Left and Right come before Front.
    // getOffsetZ relies on it in the same way, with Top and Bottom first.
    return position < Position::Front ? std::optional(offsetY) : std::nullopt;
}

std::optional<Length> Unit::NippleParams::getOffsetX() const
{
    return position != Position::Left && position != Position::Right ? std::optional(offsetX) : std::nullopt;
}

std::optional<Length> Unit::NippleParams::getOffsetZ() const
{
    return position > Position::Bottom ? std::optional(offsetZ) : std::nullopt;
}

// Compares only the offsets that count on the face, so two front nipples that differ in offsetY
// alone are equal.
bool Unit::NippleParams::operator==(const NippleParams& other) const
{
    return position == other.position && getOffsetY() == other.getOffsetY() && getOffsetX() == other.getOffsetX() &&
           getOffsetZ() == other.getOffsetZ() && length == other.length;
}

// Each air stream changes boxes: supply air enters at the lower front (0) and leaves at the upper
// back (1), exhaust air enters at the lower back (2) and leaves at the upper front (3).
AirEquipmentAirHandlingUnitParametrics::AirEquipmentAirHandlingUnitParametrics()
    : nipples{{0, onFront(500)}, {1, onBack(500)}, {2, onBack(500)}, {3, onFront(500)}},
      oSectionParams2(SectionParams2{{}, {{0, 0}, {1, 1}, {2, 0}, {3, 1}}})
{}

bool Unit::isTwoSections() const
{
    return unitType == eUnitType::SupplyHeatRecovery && layout == eSectionLayout::TwoSections;
}

const Unit::SectionParams& Unit::getSectionParams2() const
{
    return getSecondSection(*this).size;
}

void Unit::setSectionParams2(const SectionParams& size)
{
    getSecondSection(*this).size = size;
}

double Unit::getSecondSectionOffset() const
{
    return getSecondSection(*this).offset;
}

void Unit::setSecondSectionOffset(double offset)
{
    getSecondSection(*this).offset = offset;
}

const Unit::NippleParams& Unit::getNipple(int numNipple) const
{
    return find(nipples, numNipple);
}

// Adds the nipple when its number has no entry yet, where getNipple would fail.
void Unit::setNipple(int numNipple, const NippleParams& nipple)
{
    checkNumber(numNipple);
    nipples[numNipple] = nipple;
}

std::uint32_t Unit::getNippleSection(int numNipple) const
{
    return find(getSecondSection(*this).nippleSections, numNipple);
}

void Unit::setNippleSection(int numNipple, std::uint32_t section)
{
    auto& sections = getSecondSection(*this).nippleSections;
    checkNumber(numNipple);
    sections[numNipple] = section;
}

MbPlacement3D Unit::getNipplePlacement(int numNipple) const
{
    const NippleParams& nipple = getNipple(numNipple);
    // isTwoSections() has to come first, as getNippleSection fails for other units.
    const bool isUpper = isTwoSections() && getNippleSection(numNipple) == 1;
    const SectionParams& section = isUpper ? oSectionParams2->size : sectionParams1;

    // Starts at the front left lower edge of the lower box. An offset that doesn't count adds 0,
    // which leaves the point on the left, front or lower face; the switch below moves it to the
    // opposite face where needed. Default nipple 1: (-500 + 500, -1250, 150 + 500), raised by 1000
    // for the upper box and moved back by 2500, ends at (0, 1250, 1650).
    MbCartPoint3D point(-width / 2 + nipple.getOffsetX().value_or(0),
                        -sectionParams1.length / 2 + nipple.getOffsetY().value_or(0),
                        baseHeight + nipple.getOffsetZ().value_or(0));
    if (isUpper) {
        point.y += oSectionParams2->offset;
        point.z += sectionParams1.height;
    }

    const MbVector3D X = MbVector3D::xAxis, Y = MbVector3D::yAxis, Z = MbVector3D::zAxis;
    // The two axes are chosen so that their cross product, the Z axis of the placement, points out
    // of the face: X x Z = -Y at the front, X x -Z = Y at the back. getNippleConnectorPlacement
    // moves along it.
    switch (nipple.position) {
    case Position::Top:
        point.z += section.height;
        return {X, Y, point};
    case Position::Bottom:
        return {-X, Y, point};
    case Position::Left:
        return {-Y, Z, point};
    case Position::Right:
        point.x += width;
        return {Y, Z, point};
    case Position::Front:
        return {X, Z, point};
    case Position::Back:
        point.y += section.length;
        return {X, -Z, point};
    }
    AEC_FAIL("Unknown nipple position");
}

MbPlacement3D Unit::getNippleConnectorPlacement(int numNipple) const
{
    MbPlacement3D placement = getNipplePlacement(numNipple);
    placement.Move(placement.GetAxisZ() * getNipple(numNipple).length);
    return placement;
}

eSystemType Unit::getNippleSystemType(int numNipple) const
{
    const bool isExhaust = unitType == eUnitType::Exhaust || (hasFourNipples() && numNipple >= 2);
    return isExhaust ? eSystemType::ExhaustAir : eSystemType::SupplyAir;
}

eFlowDirection Unit::getNippleFlowDirection(int numNipple)
{
    return numNipple % 2 == 0 ? eFlowDirection::Sink : eFlowDirection::Source;
}

// Direction and system together tell the four nipples apart: even numbers are sinks and odd ones
// sources, while 0 and 1 differ from 2 and 3 in the system.
std::optional<Connector> Unit::findNippleConnector(int numNipple, const std::vector<AirPort>& ports) const
{
    for (const auto& [placement, port] : ports)
        if (port.oFlowDirection == getNippleFlowDirection(numNipple) &&
            port.systemType == getNippleSystemType(numNipple))
            return Connector{placement, port};
    return std::nullopt;
}

std::vector<Connector> Unit::getConnectors() const
{
    std::map<int, AirPortParameters> ports;
    // Ports for all four numbers do no harm to a unit with two nipples, and the system type None
    // is replaced in the overload.
    for (int nipple = 0; nipple < 4; ++nipple)
        ports[nipple] = {eAirConnectorType::DriveSlip, 800, 400, getNippleFlowDirection(nipple), eSystemType::None};
    return getConnectors(ports);
}

std::vector<Connector> Unit::getConnectors(const std::map<int, AirPortParameters>& ports) const
{
    std::vector<Connector> connectors;
    for (int nipple = 0; nipple < (hasFourNipples() ? 4 : 2); ++nipple) {
        // A copy, so that the caller's ports keep their system types.
        AirPortParameters port = find(ports, nipple);
        port.systemType = getNippleSystemType(nipple);
        connectors.push_back({getNippleConnectorPlacement(nipple), port});
    }
    return connectors;
}

bool operator==(const AirEquipmentAirHandlingUnitParametrics& a, const AirEquipmentAirHandlingUnitParametrics& b)
{
    return a.sectionParams1 == b.sectionParams1 && a.nipples == b.nipples && a.width == b.width &&
           a.baseHeight == b.baseHeight && (!a.isTwoSections() || a.oSectionParams2 == b.oSectionParams2);
}

AirEquipmentAirHandlingUnitParametrics constructOneSection(Unit::eUnitType type)
{
    // Heat recovery calls for four nipples, and getConnectors would fail at number 2 with the two
    // set here.
    AEC_ASSERT(type != Unit::eUnitType::SupplyHeatRecovery);
    Unit unit;
    unit.unitType = type;
    unit.layout = Unit::eSectionLayout::OneSection;
    unit.nipples = {{0, onFront(500)}, {1, onBack(500)}};
    unit.oSectionParams2.reset();
    return unit;
}

AirEquipmentAirHandlingUnitParametrics constructOneSectionHeatRecovery()
{
    Unit unit;
    unit.layout = Unit::eSectionLayout::OneSectionHeatRecovery;
    // Both streams share one box, so the two nipples on each face sit at different heights, 250
    // and 750 of 1000. The unit type stays SupplyHeatRecovery from the constructor.
    unit.nipples = {{0, onFront(250)}, {1, onBack(750)}, {2, onBack(250)}, {3, onFront(750)}};
    unit.oSectionParams2.reset();
    return unit;
}

} // namespace aec
