/*
 * Writes doors as IfcDoor products that fill hole openings. For an opening, exportFilling finds
 * the placeholder body, derives a frame from the side contour, gets the style and a body map, and
 * only then inserts the product and ties it to opening and type through addFilling. The style
 * exporter and the store of bodies are kept in the export context rather than in the exporter, so
 * later doors can use what earlier ones wrote. createBodyMap runs only as a callback of that
 * store.
 */
#include "convert/core/IfcPlacementAlgo.h"
#include "convert/export/elements/FillingExport.h"
#include "convert/export/geometry/IfcBodyRepresentationExporter.h"
#include "convert/export/geometry/IfcMbMeshExporter.h"
#include "convert/export/geometry/IfcMbSolidExporter.h"
#include "convert/export/materials/IfcDoorStyleExporter.h"
#include "convert/export/materials/IfcStyledItemExporter.h"
#include "hostapi/IAecStyleSource.h"
#include "ifc2x3/IfcDoor.h"
#include "ifc2x3/IfcMappedItem.h"
#include "ifc2x3/IfcProductDefinitionShape.h"
#include "ifc2x3/IfcRelDefinesByType.h"
#include "ifc2x3/IfcRepresentationItem.h"
#include "ifc2x3/IfcRepresentationMap.h"
#include "ifc2x3/IfcShapeRepresentation.h"
#include "kernel/Solid.h"
#include "model/openings/Door.h"
#include "model/openings/DoorPlaceholderConstruction.h"

namespace aec {

namespace {

using drawing::CDoor;
using drawing::CDoorPlaceholderConstruction;
using Bodies = CIfcBodyRepresentationExporter;

// One coloured face is enough: a box with five plain faces and a red one counts as coloured, as
// does a plain box whose solid has a colour. createBodyMap then adds no colour to any part of that
// solid.
bool hasColors(const MbSolid& solid)
{
    for (std::size_t i = 0; i < solid.GetFacesCount(); ++i)
        if (solid.GetShell()->GetTag(i).color)
            return true;
    return solid.GetColor().has_value();
}

// A door without a style is the opening alone. The host builds the body of any other.
class CIfcDoorExporter
{
public:
    explicit CIfcDoorExporter(const ElementExport& run)
        : m_run(run),
          m_context(run.context),
          m_styles(run.context.keep<CIfcDoorStyleExporter>(run.context)),
          m_placeholders(run.context.keep<Placeholders>())
    {}

    void exportDoor(const CDoor& door)
    {
        exportFilledHole(m_run, door, "Door", [&](const IfcHoleOpening& opening) { exportFilling(door, opening); });
    }

private:
    using Placeholders = FillingBodies<drawing::CDoorPlaceholderDescriptor>;

    void exportFilling(const CDoor& door, const IfcHoleOpening& opening);
    Bodies::Map createBodyMap(const PlaceholderGeometry& geometry,
                              const drawing::CDoorPlaceholderDescriptor& descriptor, const MbMatrix3D& matrix);

    // Held by reference, like the members below, so the run and its context must outlive the
    // exporter.
    const ElementExport& m_run;
    CProjectExportContext& m_context;
    CIfcDoorStyleExporter& m_styles;
    Placeholders& m_placeholders;
};

void CIfcDoorExporter::exportFilling(const CDoor& door, const IfcHoleOpening& opening)
{
    const PlacedPlaceholder placeholder = findPlaceholder(m_run, door, "Door");
    // Leaves before anything is inserted, so a door without a placeholder body adds no IfcDoor and
    // no style.
    if (!placeholder.geometry)
        return;
    const IAecStyleSource& styles = m_context.getProjectStyles();
    const CDoorStyleDesc style = styles.getDoorStyle(door.getStyleId());
    // The key under which a body is looked up, and also the source of the colours in
    // createBodyMap. Whatever changes the look of the body there has to be part of it, or doors
    // that differ would share one map.
    const auto descriptor = createDescriptor(door, style, m_run.objects, styles);
    const auto leafKind = style.getCommonLeafKind();
    const CDoorPlaceholderConstruction construction(door, m_run.objects);
    const SPtr<MbContour>& side = construction.getSideContour(leafKind);
    const MbPlacement plan = CDoorPlaceholderConstruction::makeCurveEndPlacement(*side, leafKind);
    const FillingPlace place{ifc::makePlacement3DFrom2D(plan, door.getVerticalExtent().min), side, side};
    // Points are multiplied by matrices from the left, so this takes the start of the offset
    // contour into the plan frame. Its Y there is the distance across the side contour: a point 40
    // to the left of the X axis gives 40, one on the axis 0.
    const double faceOffset = (construction.getOffsetContour()->GetStartPoint() * plan.GetMatrixInto()).y;

    const auto type = m_styles.exportDoorStyle(door, descriptor, faceOffset);
    // The matrices apply from left to right: first from the placeholder into the model, then from
    // the model into the frame of the filling. The callback gets the matrix to build with as an
    // argument and must use that one, since the result has a placement of its own for the mapped
    // item.
    const auto body = m_placeholders.find(
        descriptor, placeholder.matrix * place.getMatrixFromModel(m_run, door),
        [&](const MbMatrix3D& matrix) { return createBodyMap(*placeholder.geometry, descriptor, matrix); });
    const auto product = m_context.insertRoot<IfcDoor>();
    product->m_OverallHeight = door.getFormHeight();
    product->m_OverallWidth = door.getFormWidth();
    // Without a map the door still gets its shape and product, only with no mapped body in it.
    product->m_Representation = createFillingShape(
        m_run, door, place, body.map ? Bodies::createMappedItem(m_context, body.map, body.placement) : nullptr);
    addFilling(m_run, product, door, place, opening, type);
}

// Solids with colours of their own keep them.
Bodies::Map CIfcDoorExporter::createBodyMap(const PlaceholderGeometry& geometry,
                                            const drawing::CDoorPlaceholderDescriptor& descriptor,
                                            const MbMatrix3D& matrix)
{
    const CIfcStyledItemExporter colors(m_context);
    ifc::CIfcMbSolidExporter::Items items;
    const auto add = [&](const PlaceholderGeometry::Solids& solids, const auto& paint) {
        for (const SPtr<const MbSolid>& solid : solids) {
            if (!solid)
                continue;
            const auto parts = ifc::exportItem(m_context, *solid, matrix);
            // One solid may leave as several items, and each of them needs the style.
            if (!hasColors(*solid))
                for (const auto& part : parts)
                    paint(part);
            items.insert(items.end(), parts.begin(), parts.end());
        }
    };
    const auto paint = [&](const auto& item) { colors.createStyledItem(descriptor.color, item); };
    for (const PlaceholderGeometry::Leaf& leaf : geometry.leaves)
        add(leaf.body, paint);
    for (const PlaceholderGeometry::Solids& group : geometry.groups)
        add(group, paint);
    // A style that sets no glass colour gets the default one. Glazing is added last and with a
    // styled item of its own kind, while leaves and groups share the colour of the descriptor.
    const MbColor glass = descriptor.style.glassColor.value_or(c_clearGlass);
    for (const PlaceholderGeometry::Leaf& leaf : geometry.leaves)
        add(leaf.glazing, [&](const auto& item) { colors.createGlazingStyledItem(glass, item); });
    return Bodies::createRepresentationMap(m_context, Bodies::createBodyRepresentation(m_context, std::move(items)));
}

} // namespace

void exportDoors(const ElementExport& run)
{
    CIfcDoorExporter exporter(run);
    run.forEach<CDoor>([&](const CDoor& door) { exporter.exportDoor(door); });
}

} // namespace aec
