/*
 * Writes what is special to stairs, ramps and railings: step data, property sets, and the split of
 * a stair or ramp into a whole and its flight. exportFlight makes the flight, gives that of a
 * stair its steps through exportStairProperties and joins it to the whole by addPart. The relation
 * for each whole is kept in the export context, so parts added later land in the same one.
 */
#include "convert/export/elements/StairsAndRailings.h"

#include "convert/export/IfcPropertiesMaker.h"
#include "convert/export/PlacementExport.h"
#include "convert/export/ProjectExportContext.h"
#include "ifc2x3/IfcLocalPlacement.h"
#include "ifc2x3/IfcRampFlight.h"
#include "ifc2x3/IfcRelAggregates.h"
#include "ifc2x3/IfcStairFlight.h"

namespace aec {

namespace {

// Without lengths of 0, like the property sets.
void setSteps(IfcStairFlight& flight, const StairFlightParameters& steps)
{
    if (steps.riserCount)
        flight.m_NumberOfRiser = *steps.riserCount;
    if (steps.treadCount)
        flight.m_NumberOfTreads = *steps.treadCount;
    // The schema wants these lengths positive, so a riser height of 0 leaves the attribute unset,
    // while a count is taken over as it is.
    if (steps.riserHeight && *steps.riserHeight > 0)
        flight.m_RiserHeight = *steps.riserHeight;
    if (steps.treadLength && *steps.treadLength > 0)
        flight.m_TreadLength = *steps.treadLength;
}

struct PartsOfWholes : std::map<std::shared_ptr<IfcProduct>, std::shared_ptr<IfcRelAggregates>>
{};

} // namespace

void addPart(CProjectExportContext& context, const std::shared_ptr<IfcProduct>& whole,
             const std::shared_ptr<IfcProduct>& part)
{
    // Looking up a new whole puts an empty entry in the map, and through the reference the
    // relation made below fills it. The next part of that whole finds it there.
    std::shared_ptr<IfcRelAggregates>& parts = context.keep<PartsOfWholes>()[whole];
    if (!parts) {
        parts = context.insertOwnRoot<IfcRelAggregates>();
        parts->m_RelatingObject = whole;
    }
    parts->m_RelatedObjects.push_back(part);
}

void exportStairProperties(CProjectExportContext& context, const std::shared_ptr<IfcProduct>& object,
                           const StairFlightParameters& steps)
{
    // A stair as a whole has no such attributes in the schema, so it gets the property set alone.
    if (auto* flight = dynamic_cast<IfcStairFlight*>(object.get()))
        setSteps(*flight, steps);
    ifc::CIfcPropertiesMaker properties(context);
    if (steps.riserCount)
        properties.addCount(L"NumberOfRiser", int(*steps.riserCount));
    if (steps.treadCount)
        properties.addCount(L"NumberOfTreads", int(*steps.treadCount));
    if (steps.riserHeight)
        properties.addPositiveLength(L"RiserHeight", *steps.riserHeight);
    if (steps.treadLength)
        properties.addPositiveLength(L"TreadLength", *steps.treadLength);
    const wchar_t* name = object->m_entity_enum == IFCSTAIR ? L"Pset_StairCommon" : L"Pset_StairFlightCommon";
    properties.exportTo(object, name);
}

std::shared_ptr<IfcProduct> exportFlight(CProjectExportContext& context, const std::shared_ptr<IfcProduct>& whole,
                                         const StairFlightParameters& steps)
{
    const bool isStair = whole->m_entity_enum == IFCSTAIR;
    if (!isStair && whole->m_entity_enum != IFCRAMP)
        return nullptr;
    std::shared_ptr<IfcProduct> flight;
    if (isStair)
        flight = context.insertRoot<IfcStairFlight>();
    else
        flight = context.insertRoot<IfcRampFlight>();
    flight->m_Name = whole->m_Name;
    // The flight hangs on the whole's placement, so it moves with it.
    flight->m_ObjectPlacement = ifc::createIfcLocalPlacement(context, whole->m_ObjectPlacement);
    // The steps are ignored for a ramp, whose flight has no attributes for them.
    if (isStair)
        exportStairProperties(context, flight, steps);
    addPart(context, whole, flight);
    return flight;
}

void exportRailingProperties(CProjectExportContext& context, const std::shared_ptr<IfcProduct>& railing,
                             const std::optional<double>& height)
{
    ifc::CIfcPropertiesMaker properties(context);
    if (height)
        properties.addPositiveLength(L"Height", *height);
    properties.exportTo(railing, L"Pset_RailingCommon");
}

} // namespace aec
