/*
 * Exports windows as fillings of their holes. The body of a window is put together from up to two
 * mapped items, whose representation maps are stored in the context and shared by windows that
 * agree in what shapes them. Control goes from exportWindow through the shared code for holes,
 * which supplies the opening, to exportFilling, which writes the style and the window and finally
 * joins them with the opening.
 */
#include "convert/export/elements/FillingExport.h"
#include "convert/export/geometry/IfcBodyRepresentationExporter.h"
#include "convert/export/geometry/IfcMbMeshExporter.h"
#include "convert/export/geometry/IfcMbSolidExporter.h"
#include "convert/export/geometry/IfcMeshShapeRepresentationExporter.h"
#include "convert/export/materials/IfcWindowStyleExporter.h"
#include "hostapi/IAecStyleSource.h"
#include "hostapi/IGeometryModelStorage.h"
#include "ifc2x3/IfcMappedItem.h"
#include "ifc2x3/IfcProductDefinitionShape.h"
#include "ifc2x3/IfcRelDefinesByType.h"
#include "ifc2x3/IfcRepresentationMap.h"
#include "ifc2x3/IfcShapeRepresentation.h"
#include "ifc2x3/IfcWindow.h"
#include "kernel/Model.h"
#include "kernel/Solid.h"
#include "model/openings/Window.h"
#include "model/openings/WindowPlaceholderConstruction.h"

namespace aec {

namespace {

using drawing::CWindow;
using drawing::CWindowPlaceholderConstruction;
using Bodies = CIfcBodyRepresentationExporter;

// A window without a style is the opening alone. The body of any other is the stored one of its style, if that has one,
// and what the host builds for it.
class CIfcWindowExporter
{
public:
    // All three stores belong to the context and are only referred to here, so what one exporter
    // adds is there for the next one on the same context.
    explicit CIfcWindowExporter(const ElementExport& run)
        : m_run(run),
          m_context(run.context),
          m_styles(run.context.keep<CIfcWindowStyleExporter>(run.context)),
          m_placeholders(run.context.keep<Placeholders>()),
          m_models(run.context.keep<Models>())
    {}

    void exportWindow(const CWindow& window)
    {
        // The filling is a callback because it needs the opening, which exportFilledHole supplies.
        exportFilledHole(m_run, window, "Window",
                         [&](const IfcHoleOpening& opening) { exportFilling(window, opening); });
    }

private:
    using Placeholders = FillingBodies<drawing::CWindowPlaceholderDescriptor>;
    // The same stored body in two sizes or two materials takes two entries; windows that agree in
    // all three parts share one.
    struct Models : std::map<std::tuple<Guid, std::uint32_t, Stretch>, Bodies::Map> // by body, material and size
    {};

    void exportFilling(const CWindow& window, const IfcHoleOpening& opening);
    std::shared_ptr<IfcShapeRepresentation> createBody(const CWindow& window,
                                                       const drawing::CWindowPlaceholderDescriptor& descriptor,
                                                       const PlaceholderGeometry& geometry,
                                                       const MbMatrix3D& intoWindow);
    Bodies::Map findModelMap(const CWindowStyleDesc& style, const CWindow& window);

    const ElementExport& m_run;
    CProjectExportContext& m_context;
    CIfcWindowStyleExporter& m_styles;
    Placeholders& m_placeholders;
    Models& m_models;
};

// Builds one place from the lining, at the lower end of the window's extent, and uses it for the
// body, the shape and the filling. They have to share it, or the window would stand apart from its
// opening.
void CIfcWindowExporter::exportFilling(const CWindow& window, const IfcHoleOpening& opening)
{
    // Without geometry from the host, the window is left out before its style or entity is
    // written; the opening was handed in already.
    const PlacedPlaceholder placeholder = findPlaceholder(m_run, window, "Window");
    if (!placeholder.geometry)
        return;
    const IAecStyleSource& styles = m_context.getProjectStyles();
    const CWindowStyleDesc style = styles.getWindowStyle(window.getStyleId());
    // Serves twice: the style is exported from it, and it is the key under which the host's bodies
    // are shared.
    const auto descriptor = createDescriptor(window, style, m_run.objects, styles);
    const CWindowPlaceholderConstruction construction(style.liningDepth, window, m_run.objects);
    const SPtr<const MbContour> line = construction.getShiftedOffsetContour();
    const FillingPlace place{construction.makeLiningPlacement(window.getVerticalExtent().min), line,
                             construction.getOffsetContour()};

    const auto type = m_styles.exportWindowStyle(window, descriptor);
    const auto product = m_context.insertRoot<IfcWindow>();
    product->m_OverallHeight = window.getFormHeight();
    product->m_OverallWidth = window.getFormWidth();
    // The placeholder's matrix leads into the model and the next one from there into the window's
    // frame, so the product takes the host's solids straight into the window.
    product->m_Representation =
        createFillingShape(m_run, window, place,
                           createBody(window, descriptor, *placeholder.geometry,
                                      placeholder.matrix * place.getMatrixFromModel(m_run, window)));
    // Comes last, since it ties the finished window to its opening and its style.
    addFilling(m_run, product, window, place, opening, type);
}

std::shared_ptr<IfcShapeRepresentation>
CIfcWindowExporter::createBody(const CWindow& window, const drawing::CWindowPlaceholderDescriptor& descriptor,
                               const PlaceholderGeometry& geometry, const MbMatrix3D& intoWindow)
{
    const CWindowStyleDesc& style = descriptor.style;
    std::vector<std::shared_ptr<IfcMappedItem>> items;
    // A parametric style isn't looked up among the stored bodies. For any other, a null map just
    // leaves this item out.
    if (const auto map = style.isParametric() ? nullptr : findModelMap(style, window))
        items.push_back(Bodies::makeMappedItem(m_context, map, style.modelPlacement));

    // The solids are exported with the matrix that find passes in, not with intoWindow, and the
    // mapped item uses the placement that find returns. The two belong together, as the map may be
    // shared with other windows.
    const auto placeholder = m_placeholders.find(descriptor, intoWindow, [&](const MbMatrix3D& matrix) {
        ifc::CIfcMbSolidExporter::Items solids;
        // A parametric style takes the host's groups from Frames on. Any other takes them from
        // InnerSill on, as its main body is the stored one. This relies on the order of the groups
        // in the enumeration.
        const std::size_t first = style.isParametric() ? PlaceholderGeometry::Frames : PlaceholderGeometry::InnerSill;
        // Null solids in a group are passed over, and one solid may add several items.
        for (std::size_t group = first; group < std::size(geometry.groups); ++group)
            for (const SPtr<const MbSolid>& solid : geometry.groups[group])
                if (solid)
                    std::ranges::copy(ifc::exportItem(m_context, *solid, matrix), std::back_inserter(solids));
        return Bodies::createRepresentationMap(m_context,
                                               Bodies::createBodyRepresentation(m_context, std::move(solids)));
    });
    if (placeholder.map)
        items.push_back(Bodies::makeMappedItem(m_context, placeholder.map, placeholder.placement));
    // By now the list holds the stored body, the host's solids, both or neither.
    return Bodies::createMappedRepresentation(m_context, std::move(items));
}

Bodies::Map CIfcWindowExporter::findModelMap(const CWindowStyleDesc& style, const CWindow& window)
{
    // The window isn't part of the key, so the model may depend on it only through the stretch.
    // Anything else taken from the window would have to join the key, or later windows would get
    // the body of an earlier one.
    return getOrMake(m_models, {style.getModelId(), style.materialId, getStretch(style, window)}, [&] {
        return exportModelMap(m_context, findModel(style, window, m_context.getProjectStyles()).get());
    });
}

} // namespace

void exportWindows(const ElementExport& run)
{
    CIfcWindowExporter exporter(run);
    run.forEach<CWindow>([&](const CWindow& window) { exporter.exportWindow(window); });
}

} // namespace aec
