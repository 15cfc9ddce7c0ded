/*
 * Gives each object to the mesh import together with a readValues callback that fills a map of
 * sizes. Values enter by emplace, which leaves a key that is already there, so the order of calls
 * is the order of precedence: property sets first, then the attributes of the flights. Stairs,
 * flights and footings begin with the measured volume, railings with the kind of their host.
 * Stairs and ramps have to be imported before railings, which look up their host in the context.
 */
#include "aecmath/Solids.h"
#include "convert/import/IfcCommonAlgo.h"
#include "convert/import/IfcObjectRelations.h"
#include "convert/import/elements/MeshShapeImport.h"
#include "ifc2x3/IfcFooting.h"
#include "ifc2x3/IfcPropertySet.h"
#include "ifc2x3/IfcPropertySingleValue.h"
#include "ifc2x3/IfcRailing.h"
#include "ifc2x3/IfcStair.h"
#include "ifc2x3/IfcStairFlight.h"

// Stairs, railings and footings keep their bodies as they came, and what the file says of their sizes. A stair is its
// flights and landings; its railings are objects of their own.
namespace aec {

namespace {

using drawing::MeshValue;
using Values = drawing::CIfcMeshShape::Values;

// Null for a property that the object hasn't, or that has no single value.
IfcValue findValue(const IfcObject& object, std::wstring_view setName, std::wstring_view propertyName)
{
    const auto property =
        std::dynamic_pointer_cast<IfcPropertySingleValue>(ifc::findProperty(object, setName, propertyName));
    return property ? property->m_NominalValue : nullptr;
}

// Adds nothing for null or for a value of another type, so callers needn't check what findValue
// returns.
void readLength(const ElementImport& run, const IfcValue& value, MeshValue key, Values& values)
{
    if (const auto length = std::dynamic_pointer_cast<IfcLengthMeasure>(value))
        values.emplace(int(key), run.context.getMeasureFactors().toMillimetres(*length));
}

void addCount(double count, MeshValue key, Values& values)
{
    // Keeps the conversion to unsigned within range, as negative and huge numbers fail the
    // comparison. A count of 0 stands for nothing found and is left out; 17.0 becomes 17.
    constexpr double maxCount = 1e6;
    if (count >= 1 && count < maxCount)
        values.emplace(int(key), unsigned(count));
}

// Some programs write counts as plain integers.
void readCount(const IfcValue& value, MeshValue key, Values& values)
{
    // Stays 0 for null and for other types, and addCount drops that.
    double count = 0;
    if (const auto measure = std::dynamic_pointer_cast<IfcCountMeasure>(value))
        count = *measure;
    else if (const auto integer = std::dynamic_pointer_cast<IfcInteger>(value))
        count = *integer;
    addCount(count, key, values);
}

Values measure(const MbModel& body)
{
    return {{int(MeshValue::Volume), aecmath::calculateVolume(body)}};
}

// As the properties say, otherwise the flights themselves.
void readSteps(const ElementImport& run, const IfcObject& object, std::wstring_view set,
               const std::vector<std::shared_ptr<IfcStairFlight>>& flights, Values& values)
{
    // These four go first: what they store can't be replaced by the flights below.
    readCount(findValue(object, set, L"NumberOfRiser"), MeshValue::RiserCount, values);
    readCount(findValue(object, set, L"NumberOfTreads"), MeshValue::TreadCount, values);
    readLength(run, findValue(object, set, L"TreadLength"), MeshValue::TreadLength, values);
    readLength(run, findValue(object, set, L"RiserHeight"), MeshValue::RiserHeight, values);
    double risers = 0, treads = 0;
    // Unlike the counts, lengths aren't summed. The first flight that states one sets it, and
    // later flights change nothing.
    const auto addLength = [&](const IfcPPOptional<IfcPositiveLengthMeasure>& length, MeshValue key) {
        if (length)
            values.emplace(int(key), run.context.getMeasureFactors().getLength(length));
    };
    for (const auto& flight : flights) {
        // Flights of 9 and 8 risers make 17 for the stair. A flight without a number adds 0.
        risers += flight->m_NumberOfRiser ? double(*flight->m_NumberOfRiser) : 0;
        treads += flight->m_NumberOfTreads ? double(*flight->m_NumberOfTreads) : 0;
        addLength(flight->m_TreadLength, MeshValue::TreadLength);
        addLength(flight->m_RiserHeight, MeshValue::RiserHeight);
    }
    addCount(risers, MeshValue::RiserCount, values);
    addCount(treads, MeshValue::TreadCount, values);
}

void importStair(ElementImport& run, const std::shared_ptr<IfcStair>& stair)
{
    ifc::MeshShapeRules rules;
    // importRailing makes them objects of their own, so their bodies would otherwise be there
    // twice.
    rules.excludedParts = {IFCRAILING};
    rules.readValues = [&](const MbModel& body) {
        // Just the direct parts that are flights; others, such as landings, have no steps to
        // count.
        std::vector<std::shared_ptr<IfcStairFlight>> flights;
        for (const auto& part : ifc::getAggregatedParts(*stair))
            if (auto flight = std::dynamic_pointer_cast<IfcStairFlight>(part))
                flights.push_back(std::move(flight));
        Values values = measure(body);
        readSteps(run, *stair, L"Pset_StairCommon", flights, values);
        return values;
    };
    ifc::importAsMeshShape(run, stair, rules);
}

// The flight is its own only source of steps: its property set first, then its attributes, through
// the same readSteps as for a stair.
void importFlight(ElementImport& run, const std::shared_ptr<IfcStairFlight>& flight)
{
    ifc::MeshShapeRules rules;
    rules.readValues = [&](const MbModel& body) {
        Values values = measure(body);
        readSteps(run, *flight, L"Pset_StairFlightCommon", {flight}, values);
        return values;
    };
    ifc::importAsMeshShape(run, flight, rules);
}

// The stair or ramp to which a railing belongs, or null.
std::shared_ptr<IfcObjectDefinition> findHost(const IfcRailing& railing)
{
    // A railing on any other whole, such as a slab, counts as one without a host.
    const auto whole = ifc::getWhole(railing);
    return whole && (whole->m_entity_enum == IFCRAMP || whole->m_entity_enum == IFCSTAIR) ? whole : nullptr;
}

// One whose stair or ramp failed has failed with it.
void importRailing(ElementImport& run, const std::shared_ptr<IfcRailing>& railing)
{
    const auto host = findHost(*railing);
    // Relies on stairs and ramps having been imported before. Called earlier, this would drop
    // every railing that has one as its host.
    if (host && !run.context.isImported(host->m_entity_id))
        return;
    ifc::MeshShapeRules rules;
    if (host)
        rules.hostId = run.context.getObjectId(host->m_entity_id);
    // No volume is measured here, unlike for the others, so the body goes unused.
    rules.readValues = [&](const MbModel&) {
        const wchar_t* kind = !host ? L"NoParent" : host->m_entity_enum == IFCRAMP ? L"RampParent" : L"StairwayParent";
        Values values{{int(MeshValue::RailingHost), kind}};
        readLength(run, findValue(*railing, L"Pset_RailingCommon", L"Height"), MeshValue::Height, values);
        return values;
    };
    ifc::importAsMeshShape(run, railing, rules);
}

void importFooting(ElementImport& run, const std::shared_ptr<IfcFooting>& footing)
{
    ifc::MeshShapeRules rules;
    rules.readValues = [&](const MbModel& body) {
        Values values = measure(body);
        // The type is optional; without it the key is missing, which differs from any stored
        // number.
        if (footing->m_PredefinedType != nullptr)
            values.emplace(int(MeshValue::PredefinedType), unsigned(footing->m_PredefinedType->m_enum));
        return values;
    };
    ifc::importAsMeshShape(run, footing, rules);
}

} // namespace

void importStairs(ElementImport& run)
{
    run.forEach<IfcStair>([&](const auto& stair) { importStair(run, stair); });
}

// Those that aren't parts of a stair.
void importStairFlights(ElementImport& run)
{
    run.forEach<IfcStairFlight>([&](const auto& flight) { importFlight(run, flight); });
}

void importRailings(ElementImport& run)
{
    run.forEach<IfcRailing>([&](const auto& railing) { importRailing(run, railing); });
}

void importFootings(ElementImport& run)
{
    run.forEach<IfcFooting>([&](const auto& footing) { importFooting(run, footing); });
}

} // namespace aec
