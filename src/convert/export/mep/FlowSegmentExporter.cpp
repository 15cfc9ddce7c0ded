/*
 * Exports pipes, ducts and line circuits as IFC flow segments. exportFlowSegments finds the axis
 * and the host body of each object, and skips with a log entry those that lack either.
 * exportSegment then builds the shape, places the element on a level and adds its quantities, in
 * that order. After that the ways part: a circuit is broken down into conductors and cores, while
 * a pipe or duct gets its type, its material and two ports. Shape, placement and ports all count
 * from the same point, the start of the axis, and must change together.
 */
#include "base/Exceptions.h"
#include "convert/export/IfcPropertiesMaker.h"
#include "convert/export/IfcRelationsMaker.h"
#include "convert/export/IfcSpatialReferenceCollector.h"
#include "convert/export/PlacementExport.h"
#include "convert/export/geometry/IfcBodyRepresentationExporter.h"
#include "convert/export/geometry/IfcMbMeshExporter.h"
#include "convert/export/geometry/IfcMbSolidExporter.h"
#include "convert/export/materials/IfcStyledItemExporter.h"
#include "convert/export/mep/MepExport.h"
#include "convert/export/mep/MepSegmentTypeExporter.h"
#include "hostapi/IAecStyleSource.h"
#include "hostapi/IConnectorsProvider.h"
#include "hostapi/IMui.h"
#include "hostapi/IShapeGeometrySource.h"
#include "ifc2x3/IfcBuildingStorey.h"
#include "ifc2x3/IfcFlowSegment.h"
#include "ifc2x3/IfcLocalPlacement.h"
#include "ifc2x3/IfcMaterial.h"
#include "ifc2x3/IfcProductDefinitionShape.h"
#include "ifc2x3/IfcShapeRepresentation.h"
#include "ifc2x3/IfcSweptDiskSolid.h"
#include "kernel/Solid.h"
#include "model/mep/AirDuctStyleDescription.h"
#include "model/mep/CircuitStyleDescriptions.h"
#include "model/mep/FlowSegmentAxis.h"
#include "model/mep/MepPipeStyleDescription.h"
#include "model/mep/StyledObjectMaterialGetter.h"

#include <numbers>

// Pipes, ducts and circuits stand at the start of their axis, with the axes of the world, and are swept from there.
namespace aec {

namespace {

using Bodies = CIfcBodyRepresentationExporter;
using Item = std::shared_ptr<IfcRepresentationItem>;

// Outer sizes of a cross-section. The perimeter is kept with them because it can't be told from
// width and height alone: 100 by 100 has 314.16 if round and 400 if rectangular.
struct SectionSizes
{
    double width;
    double height;
    double perimeter;

    static SectionSizes round(double diameter) { return {diameter, diameter, std::numbers::pi * diameter}; }
};

// One exporter serves all segments of a run. It holds only references, so the MepExport must
// outlive it.
class CFlowSegmentExporter
{
public:
    explicit CFlowSegmentExporter(MepExport& mep)
        : m_mep(mep),
          m_run(mep.run),
          m_context(mep.run.context),
          m_types(m_context.keep<CMepSegmentTypeExporter>(m_context))
    {}

    void exportSegment(const CFlowSegment& segment, const SPtr<const MbCurve3D>& axis, const MbItem& hostBody);

private:
    using Segment = std::shared_ptr<IfcFlowSegment>;

    std::vector<Item> exportBody(const CFlowSegment& segment, const MbCurve3D& axis, const MbItem& hostBody) const;
    SectionSizes getSizes(const CFlowSegment& segment) const;
    void place(const Segment& element, const CFlowSegment& segment, const MbCurve3D& axis);
    void exportSizes(const Segment& element, const CFlowSegment& segment, double length) const;
    void exportPorts(const Segment& element, const CFlowSegment& segment, const MbCurve3D& axis);

    void exportConductors(const Segment& circuit, const CLineElectricalCircuit& object, const Item& body,
                          double length);
    Segment exportPart(const Segment& whole, const std::wstring& name, const Item& body) const;

    MepExport& m_mep;
    const ElementExport& m_run;
    CProjectExportContext& m_context;
    CMepSegmentTypeExporter& m_types;
};

// A disk for a circuit, a tube for a pipe or a round duct, and for other ducts the body that the host has made.
std::vector<Item> CFlowSegmentExporter::exportBody(const CFlowSegment& segment, const MbCurve3D& axis,
                                                   const MbItem& hostBody) const
{
    const IAecStyleSource& styles = m_context.getProjectStyles();
    // Takes the start of the axis to the origin, since the placement of the element carries the
    // position. An axis that starts at (5, 2, 3) is moved by (-5, -2, -3); without this the
    // position would count twice.
    const MbVector3D toOrigin = MbCartPoint3D() - axis.GetLimitPoint(1);
    // Stays 0 for a circuit, which makes its disk solid.
    double inner = 0;
    if (const auto* pipe = shapeCast<CMepPipe>(&segment))
        inner = styles.getMepPipeStyle(pipe->getStyleId()).getParameters().innerDiameter;
    if (const auto* duct = shapeCast<CAirDuct>(&segment)) {
        const DuctSectionParameters section = styles.getAirDuctStyle(duct->getStyleId()).getSectionParameters();
        // The host body is in world coordinates like the axis, so it gets the same move.
        if (section.section != eDuctSection::Circular) {
            MbMatrix3D matrix;
            matrix.Move(toOrigin);
            return ifc::exportItem(m_context, hostBody, matrix);
        }
        // The wall is there on both sides of the diameter: 160 with a wall of 1 leaves 158.
        inner = section.diameter - 2 * section.wallThickness;
    }
    // The axis is const and is still needed at its real position for the placement and the ports,
    // so a copy is moved.
    const SPtr<MbCurve3D> way = axis.Duplicate();
    way->Move(toOrigin);
    // The solid takes radii, hence the halves: sizes of 160 and 158 give 80 and 79.
    return {
        ifc::CIfcMbSolidExporter::createSweptDiskSolid(m_context, *way, getSegmentOuterSize(segment) / 2, inner / 2)};
}

SectionSizes CFlowSegmentExporter::getSizes(const CFlowSegment& segment) const
{
    if (const auto* duct = shapeCast<CAirDuct>(&segment)) {
        const auto section = m_context.getProjectStyles().getAirDuctStyle(duct->getStyleId()).getSectionParameters();
        // Any duct that isn't circular is measured as a rectangle: 300 by 200 has a perimeter of
        // 1000.
        if (section.section != eDuctSection::Circular)
            return {section.width, section.height, 2 * (section.width + section.height)};
    }
    return SectionSizes::round(getSegmentOuterSize(segment));
}

// Belongs to the storey of its lower end, and runs through all up to that of the other end.
void CFlowSegmentExporter::place(const Segment& element, const CFlowSegment& segment, const MbCurve3D& axis)
{
    const MbCartPoint3D start = axis.GetLimitPoint(1);
    // The braces matter. With a list, std::minmax returns values, while with two arguments it
    // would return references to temporaries that are gone after this line.
    const auto [bottom, top] = std::minmax({start.z, axis.GetLimitPoint(2).z});
    const CLevelIndex::Level level = m_mep.levels.findLevel(bottom);
    // The level follows from the lower end, but the origin is the start of the axis, which may be
    // the upper one. A riser that runs down from 6500 to 3200 on a level at 3000 is placed at a
    // height of 3500 above that level.
    element->m_ObjectPlacement =
        ifc::createPlacementOnLevel(m_context, level.id, MbPlacement3D({start.x, start.y, start.z - level.elevation}));
    m_context.insertRoot(element);
    m_mep.addElement(element, segment, level.id);
    // Copied only after addElement, as nothing in this class gives the element a name before that
    // call.
    element->m_ObjectType = element->m_Name;
    for (const CLevelIndex::Level& passed : m_mep.levels.getLevelsBetween(level.elevation, top))
        if (const auto storey = m_context.getBuildingStorey(passed.id))
            m_context.keep<CIfcSpatialReferenceCollector>(m_context).addElement(storey, element);
}

void CFlowSegmentExporter::exportSizes(const Segment& element, const CFlowSegment& segment, double length) const
{
    const SectionSizes sizes = getSizes(segment);
    ifc::CIfcQuantitiesMaker quantities(m_context);
    quantities.addLength(L"NominalLength", length);
    quantities.addLength(L"CrossSectionHeight", sizes.height);
    quantities.addLength(L"CrossSectionWidth", sizes.width);
    // The side of the sweep only, without the faces at its ends.
    quantities.addArea(L"OuterSurfaceArea", length * sizes.perimeter);
    quantities.exportTo(element, L"TuvelQuantities");
}

// One at each end, both looking along the axis. The style has them in the order in which the segment runs.
void CFlowSegmentExporter::exportPorts(const Segment& element, const CFlowSegment& segment, const MbCurve3D& axis)
{
    // A copy, because the connectors are turned and placed below for this one segment.
    std::vector<Connector> connectors = m_run.connectors->getConnectors(segment);
    // The loop below writes to exactly two connectors, so any other count has to stop here.
    if (connectors.size() != 2)
        AEC_THROW(IfcExporterException, L"Connector count mismatch");
    // After this the first connector belongs to the start of the axis. CDistributionPortsAssigner
    // turns the flow directions of a reversed segment in the same way, so the two reversals must
    // be kept in step.
    if (segment.isReversed())
        std::ranges::reverse(connectors);
    const MbCartPoint3D start = axis.GetLimitPoint(1);
    // Places are relative to the start, as the element is. For an axis from (1000, 0, 0) to (4000,
    // 0, 0) the ports lie at (0, 0, 0) and (3000, 0, 0), which is why assign needs no matrix here.
    for (const int end : {1, 2})
        connectors[end - 1].placement = {MbCartPoint3D() + (axis.GetLimitPoint(end) - start),
                                         axis.GetLimitTangent(end)};
    m_mep.ports.assign(element, segment, connectors);
}

void CFlowSegmentExporter::exportSegment(const CFlowSegment& segment, const SPtr<const MbCurve3D>& axis,
                                         const MbItem& hostBody)
{
    const std::vector<Item> body = exportBody(segment, *axis, hostBody);
    const double length = axis->GetMetricLength();
    // Made without being inserted, unlike the parts of a circuit, because place inserts it into
    // the context.
    const auto element = std::make_shared<IfcFlowSegment>();
    element->m_Representation =
        Bodies::createProductShape(m_context, Bodies::createBodyRepresentation(m_context, body));
    place(element, segment, *axis);
    exportSizes(element, segment, length);
    if (const auto* circuit = shapeCast<CLineElectricalCircuit>(&segment)) {
        // The conductors and cores reuse this very body item, so it is styled once for all of
        // them. exportBody returns exactly one item for a circuit, so front is valid.
        if (const auto color = m_mep.systemGetter.getSystemColor(segment))
            CIfcStyledItemExporter(m_context).createStyledItem(*color, body.front());
        // A circuit ends here and gets neither a material nor ports. Its types are given to its
        // conductors and cores instead.
        return exportConductors(element, *circuit, body.front(), length);
    }

    const bool isStraight = axis->IsStraight();
    if (const auto* pipe = shapeCast<CMepPipe>(&segment))
        m_types.addPipe(pipe->getStyleId(), isStraight, element);
    if (const auto* duct = shapeCast<CAirDuct>(&segment))
        m_types.addDuct(duct->getStyleId(), isStraight, element);
    const CStyledObjectMaterialGetter materials(m_context.getProjectStyles());
    // The empty style id means that the object has no material to export.
    if (const std::uint32_t material = materials.getMaterialId(&segment); material != c_emptyStyleId)
        m_run.exportMaterial(element, material);
    exportPorts(element, segment, *axis);
}

// Conductors and cores lie within the circuit, whose body stands for theirs.
CFlowSegmentExporter::Segment CFlowSegmentExporter::exportPart(const Segment& whole, const std::wstring& name,
                                                               const Item& body) const
{
    const auto part = m_context.insertRoot<IfcFlowSegment>();
    part->m_Name = name;
    part->m_ObjectType = part->m_Name;
    // Relative to the whole and with no offset, so that the part coincides with it.
    part->m_ObjectPlacement = ifc::createIfcLocalPlacement(m_context, whole->m_ObjectPlacement);
    // Each part has a shape and a representation of its own, but the item in them is the one that
    // was passed in.
    part->m_Representation =
        Bodies::createProductShape(m_context, Bodies::createBodyRepresentation(m_context, std::vector{body}));
    return part;
}

void CFlowSegmentExporter::exportConductors(const Segment& circuit, const CLineElectricalCircuit& object,
                                            const Item& body, double length)
{
    const IAecStyleSource& styles = m_context.getProjectStyles();
    const CircuitParameters parameters = styles.getLineElectricalCircuitStyle(object.getStyleId()).getParameters();
    const CConductorStyleDescription style = styles.getConductorStyle(parameters.conductorStyleId);
    const std::wstring coreName = m_context.getNameProvider().getText(280);

    const ifc::CIfcRelationsMaker relations(m_context);
    std::vector<std::shared_ptr<IfcObjectDefinition>> conductors;
    // Every conductor is a separate element with its own cores. Three conductors of four cores
    // make 3 + 12 = 15 parts, tied by one aggregate for each conductor and one for the circuit.
    for (std::uint32_t i = 0; i < parameters.conductorCount; ++i) {
        const Segment conductor = exportPart(circuit, style.getName(), body);
        // The type of a conductor is found by the style of the circuit, that of a core by the
        // style of the conductor.
        m_types.addCable(object.getStyleId(), length, conductor);
        conductors.push_back(conductor);
        std::vector<std::shared_ptr<IfcObjectDefinition>> cores;
        for (std::uint32_t k = 0; k < style.getParameters().coreCount; ++k) {
            const Segment core = exportPart(conductor, coreName, body);
            m_types.addCore(parameters.conductorStyleId, core);
            cores.push_back(core);
        }
        relations.createRelAggregates(conductor, std::move(cores));
    }
    relations.createRelAggregates(circuit, std::move(conductors));
}

} // namespace

void exportFlowSegments(MepExport& mep)
{
    CFlowSegmentExporter exporter(mep);
    for (const TypeCode type :
         {ShapeTypes::MepPipe.code, ShapeTypes::AirDuct.code, ShapeTypes::LineElectricalCircuit.code})
        mep.run.forEach<IModelObject>(type, [&](const IModelObject& object) {
            // The cast checks nothing at run time, so the list of codes above may hold only kinds
            // that derive from CFlowSegment.
            const auto& segment = static_cast<const CFlowSegment&>(object);
            const SPtr<MbCurve3D> axis =
                getFlowSegmentAxis(segment, mep.run.objects, mep.run.geometry.getSegmentOffsetSource());
            // The null test has to come first, as the axis is absent for some objects.
            if (!axis || axis->IsDegenerate())
                return ElementExport::logSkipped("Segment", object, "it has no length on a route");
            const IShapeGeometry* geometry = mep.run.geometry.findShapeGeometry(object.getId());
            const auto body = geometry ? geometry->getItem() : nullptr;
            // Asked of every segment, although round ones and circuits are swept from the axis and
            // don't use the host body: an object without a body isn't exported at all.
            if (!body)
                return ElementExport::logSkipped("Segment", object, "it has no body");
            exporter.exportSegment(segment, axis, *body);
        });
}

} // namespace aec
