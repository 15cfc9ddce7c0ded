#include "base/Exceptions.h"
#include "convert/core/ElementExport.h"
#include "convert/core/IfcUserAttributesExporter.h"
#include "convert/export/elements/IfcHoleExporter.h"
#include "ifc2x3/IfcOpeningElement.h"
#include "model/openings/Window.h"

namespace aec {

namespace {

// A window without a style is the opening alone, which has the mark and the user attributes.
void exportWindow(const ElementExport& run, const drawing::CWindow& window)
{
    if (window.isDegenerate())
        return run.logSkipped("Window", window, "it has no place in a wall");
    std::vector<IfcHoleOpening> openings;
    try {
        openings = exportHole(run, window);
    } catch (const AecException&) {
        return run.logSkipped("Window", window, "its form doesn't fit its wall");
    }
    if (openings.empty())
        return run.logSkipped("Window", window, "it cuts no exported wall");
    for (const IfcHoleOpening& cut : openings) {
        ifc::exportUserAttributes(cut.opening, window, run.context);
        run.context.exportMark(cut.opening, window.getMark());
        if (cut.isInHostWall && !run.context.hasObjectEntity(run.parentId, window.getId()))
            run.context.addObjectEntity(run.parentId, window.getId(), cut.opening); // for what fills it
    }
}

} // namespace

void exportWindows(const ElementExport& run)
{
    run.forEach<drawing::CWindow>([&](const drawing::CWindow& window) { exportWindow(run, window); });
}

} // namespace aec
