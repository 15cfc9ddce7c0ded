/*
 * Writes the frame that the rest of the model hangs on: who made it, its units, the contexts for
 * geometry, the project with its building, and the storeys. exportProjectData gathers the shared
 * entities in a local struct and hands them to the context. exportLevels takes the building back
 * from the context, so it has to run second. Storeys are placed relative to the building, and the
 * building stands at the world origin.
 */
#include "convert/export/IfcProjectExporter.h"

#include "convert/core/IfcPlacementAlgo.h"
#include "convert/export/IfcPropertiesMaker.h"
#include "convert/export/IfcRelationsMaker.h"
#include "convert/export/IfcUserAttributesExporter.h"
#include "convert/export/PlacementExport.h"
#include "convert/export/ProjectExportContext.h"
#include "hostapi/IfcExportSettings.h"
#include "ifc2x3/IfcApplication.h"
#include "ifc2x3/IfcAxis2Placement3D.h"
#include "ifc2x3/IfcBuilding.h"
#include "ifc2x3/IfcBuildingStorey.h"
#include "ifc2x3/IfcGeometricRepresentationSubContext.h"
#include "ifc2x3/IfcLocalPlacement.h"
#include "ifc2x3/IfcOrganization.h"
#include "ifc2x3/IfcOwnerHistory.h"
#include "ifc2x3/IfcPerson.h"
#include "ifc2x3/IfcPersonAndOrganization.h"
#include "ifc2x3/IfcPresentationLayerAssignment.h"
#include "ifc2x3/IfcProject.h"
#include "ifc2x3/IfcSIUnit.h"
#include "ifc2x3/IfcUnitAssignment.h"
#include "model/elements/Level.h"
#include "model/storage/IObjectProvider.h"
#include "model/storage/ObjectSet.h"

#include <chrono>

namespace aec {

namespace {

// The one organization entity serves twice, as the user's organization and as the developer of the
// application.
std::shared_ptr<IfcOwnerHistory> exportOwnerHistory(const CIfcExportSettings& settings, CProjectExportContext& context)
{
    const auto person = context.insertEntity<IfcPerson>();
    person->m_FamilyName = settings.authorFamilyName;
    person->m_GivenName = L"";

    const auto organization = context.insertEntity<IfcOrganization>();
    organization->m_Name = settings.organisationName;

    const auto user = context.insertEntity<IfcPersonAndOrganization>();
    user->m_ThePerson = person;
    user->m_TheOrganization = organization;

    const auto application = context.insertEntity<IfcApplication>();
    application->m_ApplicationDeveloper = organization;
    application->m_Version = settings.applicationVersion;
    application->m_ApplicationFullName = settings.applicationFullName;
    application->m_ApplicationIdentifier = L"";

    using namespace std::chrono;
    auto history = context.insertEntity<IfcOwnerHistory>();
    history->m_OwningUser = user;
    history->m_OwningApplication = application;
    history->m_ChangeAction = IfcChangeActionEnum::ADDED;
    // IFC time stamps count whole seconds since 1970; the cast drops the fraction, so 1.9 s
    // becomes 1.
    history->m_CreationDate = duration_cast<seconds>(system_clock::now().time_since_epoch()).count();
    return history;
}

// These units tell a reader how to take each number in the model, and nothing is converted here.
// Changing a prefix therefore rescales the whole model unless the exported values change with it.
std::shared_ptr<IfcUnitAssignment> exportUnits(CProjectExportContext& context)
{
    auto units = context.insertEntity<IfcUnitAssignment>();
    const auto add = [&](IfcUnitEnum::Value type, IfcPPOptional<IfcSIPrefix> prefix, IfcSIUnitName::Value name) {
        const auto unit = context.insertEntity<IfcSIUnit>();
        unit->m_UnitType = type;
        unit->m_Prefix = prefix;
        unit->m_Name = name;
        units->m_Units.push_back(unit);
    };
    add(IfcUnitEnum::LENGTHUNIT, IfcSIPrefix::MILLI, IfcSIUnitName::METRE);
    // In IFC the prefix belongs to the metre before it is squared or cubed: this is mm2, so 1 m2
    // is written as 1000000, and 1 m3 as 1000000000 in the unit below.
    add(IfcUnitEnum::AREAUNIT, IfcSIPrefix::MILLI, IfcSIUnitName::SQUARE_METRE);
    add(IfcUnitEnum::VOLUMEUNIT, IfcSIPrefix::MILLI, IfcSIUnitName::CUBIC_METRE);
    // The SI names in IFC have the gram and no kilogram, hence the prefix.
    add(IfcUnitEnum::MASSUNIT, IfcSIPrefix::KILO, IfcSIUnitName::GRAM);
    add(IfcUnitEnum::PLANEANGLEUNIT, nullptr, IfcSIUnitName::RADIAN);
    return units;
}

// A subcontext takes its dimension, precision and coordinate system from the parent in IFC, so
// only what differs is set.
std::shared_ptr<IfcGeometricRepresentationSubContext>
exportSubContext(const std::shared_ptr<IfcGeometricRepresentationContext>& parent, const wchar_t* identifier,
                 IfcGeometricProjectionEnum view, CProjectExportContext& context)
{
    auto subContext = context.insertEntity<IfcGeometricRepresentationSubContext>();
    subContext->m_ContextIdentifier = identifier;
    subContext->m_ContextType = L"Model";
    subContext->m_ParentContext = parent;
    subContext->m_TargetView = view;
    return subContext;
}

} // namespace

void exportProjectData(const IProject& project, const CIfcExportSettings& settings, CProjectExportContext& context)
{
    CProjectExportContext::ProjectEntities entities;
    entities.ownerHistory = exportOwnerHistory(settings, context);
    // IfcRoot needs an owner history in IFC2x3, and the code below sets none by hand. The context
    // must have it before the first insertRoot, though the other entities don't exist yet.
    context.setProjectEntities(entities);

    const auto units = exportUnits(context);
    // Shared by the model context and the building's placement.
    const auto world = ifc::createIfcAxis2Placement3D(context);

    const auto model = context.insertEntity<IfcGeometricRepresentationContext>();
    model->m_ContextIdentifier = L"Model";
    model->m_ContextType = L"Model";
    model->m_CoordinateSpaceDimension = 3;
    model->m_Precision = 1e-8;
    model->m_WorldCoordinateSystem = world;
    entities.geometricContext = model;
    // The result isn't kept: the entities hold the parent context, and the subcontexts for Axis
    // and FootPrint.
    exportSubContext(model, L"Body", IfcGeometricProjectionEnum::MODEL_VIEW, context);
    entities.axisContext = exportSubContext(model, L"Axis", IfcGeometricProjectionEnum::GRAPH_VIEW, context);
    entities.footPrintContext = exportSubContext(model, L"FootPrint", IfcGeometricProjectionEnum::MODEL_VIEW, context);

    entities.project = context.insertRoot<IfcProject>();
    entities.project->m_Name = project.getName();
    // Only the parent is listed; the subcontexts are reached through their own link to it.
    entities.project->m_RepresentationContexts = {model};
    entities.project->m_UnitsInContext = units;

    // Without a placement to relate to, this one is absolute, in world coordinates.
    const auto placement = context.insertEntity<IfcLocalPlacement>();
    placement->m_RelativePlacement = world;

    entities.building = context.insertRoot<IfcBuilding>();
    entities.building->m_Name = L"";
    entities.building->m_Description = L"";
    entities.building->m_ObjectPlacement = placement;
    entities.building->m_CompositionType = IfcElementCompositionEnum::ELEMENT;

    // Made but not inserted, unlike the entities above: a layer needs at least one assigned item
    // in IFC, and it has none yet.
    entities.presentationLayer = std::make_shared<IfcPresentationLayerAssignment>();
    entities.presentationLayer->m_Name = L"Tuvel objects";

    // Replaces the first, partial set; from here on the context can give out the building.
    context.setProjectEntities(entities);
    ifc::CIfcRelationsMaker(context).createRelAggregates(entities.project, entities.building);
}

void exportLevels(const IObjectProvider& objects, CProjectExportContext& context)
{
    const auto& building = context.getBuilding();
    const ifc::CIfcRelationsMaker relations(context);
    // The filter lets through nothing but levels, which is what makes the static_cast in the loop
    // valid.
    const CObjectSet levels = filterByTypes(objects, objects.getNonPhantomIds(), {drawing::CLevel::c_typeCode});
    ifc::CIfcPropertiesMaker properties(context);
    // Written even without levels, as 0; the relation at the end is then left out, since
    // createRelAggregates skips an empty list.
    properties.addInteger(L"NumberOfStoreys", static_cast<int>(levels.size()));
    properties.exportTo(building, L"Pset_BuildingCommon");

    std::vector<std::shared_ptr<IfcObjectDefinition>> storeys;
    for (const IModelObject* object : levels) {
        const auto& level = static_cast<const drawing::CLevel&>(*object);
        const auto storey = context.insertRoot<IfcBuildingStorey>();
        storey->m_Name = level.getName();
        storey->m_Description = L"";
        // The elevation repeats what the placement below also takes from the level, so the two
        // have to change together.
        storey->m_Elevation = level.getElevation();
        storey->m_CompositionType = IfcElementCompositionEnum::ELEMENT;
        storey->m_ObjectPlacement =
            ifc::createIfcLocalPlacement(context, building->m_ObjectPlacement, ifc::makeLevelPlacement(level));
        ifc::exportUserAttributes(storey, level, context);
        context.addObjectEntity(ReservedItemId::ItemNoName, level.getId(), storey);
        storeys.push_back(storey);
    }
    // One relation holds all storeys, so it's made after the loop.
    relations.createRelAggregates(building, std::move(storeys));
}

} // namespace aec
