/*
 * Exports each stairway as an IfcStair, which holds the position and properties, with a flight
 * that holds the shape and the material. A body is written once per distinct descriptor and mapped
 * into the flight of each equal stairway. These bodies are kept in the context, so they outlive
 * the exporter. The matrices must match: what is taken out of the shared body is put back by the
 * mapped item and the stair's placement.
 */
#include "aecmath/Rotation.h"
#include "convert/export/ElementExport.h"
#include "convert/export/IfcUserAttributesExporter.h"
#include "convert/export/PlacementExport.h"
#include "convert/export/elements/StairsAndRailings.h"
#include "convert/export/geometry/IfcBodyRepresentationExporter.h"
#include "convert/export/geometry/IfcMbMeshExporter.h"
#include "hostapi/IShapeGeometrySource.h"
#include "ifc2x3/IfcLocalPlacement.h"
#include "ifc2x3/IfcMaterial.h"
#include "ifc2x3/IfcProductDefinitionShape.h"
#include "ifc2x3/IfcShapeRepresentation.h"
#include "ifc2x3/IfcStair.h"
#include "kernel/Solid.h"
#include "model/elements/AltitudeGetter.h"
#include "model/elements/Stairway.h"
#include "model/elements/StairwayDescriptor.h"

// Equal stairways share one body, in the frame where the baseline starts.
namespace aec {

namespace {

using drawing::CStairway;
using drawing::CStairwayDescriptor;
using Bodies = CIfcBodyRepresentationExporter;

// Searched from front to back, since the descriptors are only compared for equality. Each distinct
// one that has a body adds one entry.
struct StairwayBodies : std::vector<std::pair<std::shared_ptr<const CStairwayDescriptor>, Bodies::Map>>
{};

class CIfcStairwayExporter
{
public:
    explicit CIfcStairwayExporter(const ElementExport& run)
        : m_run(run), m_context(run.context), m_bodies(run.context.keep<StairwayBodies>())
    {}

    void exportStairway(const CStairway& stairway);

private:
    // The frame leads into the model. Null without a body.
    Bodies::Map getBody(std::uint32_t id, const std::shared_ptr<const CStairwayDescriptor>& descriptor,
                        const MbMatrix3D& frame);

    const ElementExport& m_run;
    CProjectExportContext& m_context;
    StairwayBodies& m_bodies;
};

// Gives the known map for an equal descriptor, otherwise exports the solid of this stairway and
// remembers it. A missing body isn't remembered, so the next equal stairway asks the host again.
Bodies::Map CIfcStairwayExporter::getBody(std::uint32_t id,
                                          const std::shared_ptr<const CStairwayDescriptor>& descriptor,
                                          const MbMatrix3D& frame)
{
    // Compares what the pointers refer to, since equal stairways needn't share a descriptor
    // object.
    for (const auto& [known, map] : m_bodies)
        if (*known == *descriptor)
            return map;
    MbMatrix3D inModel;
    const IShapeGeometry* geometry = m_run.geometry.getShapeGeometry(id, inModel);
    const SPtr<const MbSolid> solid = geometry ? geometry->getPrimarySolid() : nullptr;
    if (!solid)
        return nullptr;
    // The first matrix takes the solid into the model, the inverse of the second takes it back to
    // the start of the baseline. Only there do equal stairways have the same coordinates.
    const auto items = ifc::exportItem(m_context, *solid, inModel * frame.Div());
    const Bodies::Map map =
        Bodies::createRepresentationMap(m_context, Bodies::createBodyRepresentation(m_context, items));
    return m_bodies.emplace_back(descriptor, map).second;
}

void CIfcStairwayExporter::exportStairway(const CStairway& stairway)
{
    if (stairway.isDegenerate())
        return ElementExport::logSkipped("Stairway", stairway, "it has no sound baseline");
    const auto descriptor = drawing::createDescriptor(stairway.getId(), m_run.objects);
    const CAltitudeGetter altitudes(m_run.objects);
    const MbMatrix3D inModel = altitudes.getMatrix(stairway);
    const MbMatrix3D frame = aecmath::toMatrix3D(descriptor->placement.GetMatrixFrom());
    // Read from left to right: from the start of the baseline into the stairway's own frame, and
    // from there into the model.
    const Bodies::Map body = getBody(stairway.getId(), descriptor, frame * inModel);
    if (!body)
        return ElementExport::logSkipped("Stairway", stairway, "it has no body");

    MbPlacement3D onLevel(inModel);
    // The placement counts from the level, so the altitude is taken off: a height of 3200 in the
    // model with an altitude of 3000 leaves 200.
    onLevel.Move({0, 0, -altitudes.getAltitude(stairway)});
    const auto stair = m_context.insertRoot<IfcStair>();
    stair->m_ObjectPlacement = ifc::createPlacementOnLevel(m_context, stairway.getLevelId(), onLevel);
    stair->m_ShapeType = IfcStairTypeEnum::USERDEFINED;
    m_run.addElement(stair, stairway);
    // Has to follow addElement, as nothing here sets m_Name before. With a USERDEFINED shape type,
    // the object type is where a reader finds the kind.
    stair->m_ObjectType = stair->m_Name;
    const auto count = unsigned(stairway.getStepCount());
    // Made once, so that the stair and its flight carry the same figures.
    const StairFlightParameters steps{count, count, stairway.getStepHeight(), stairway.getStepLength()};
    exportStairProperties(m_context, stair, steps);
    ifc::exportUserAttributes(stair, stairway, m_context);

    const auto flight = exportFlight(m_context, stair, steps);
    // The frame puts back what getBody took out, but only as far as the stairway's own frame; the
    // stair's placement does the rest.
    flight->m_Representation =
        Bodies::createProductShape(m_context, Bodies::createMappedItem(m_context, body, MbPlacement3D(frame)));
    m_run.exportMaterial(flight, stairway.getMaterialId());
}

} // namespace

void exportStairways(const ElementExport& run)
{
    CIfcStairwayExporter exporter(run);
    run.forEach<CStairway>([&](const CStairway& stairway) { exporter.exportStairway(stairway); });
}

} // namespace aec
