#include "aecmath/Curves.h"
#include "convert/import/ImportedStyleRegistry.h"
#include "convert/import/elements/FillingImport.h"
#include "convert/import/materials/IfcWindowStyleImporter.h"
#include "ifc2x3/IfcWindow.h"
#include "model/openings/Window.h"
#include "model/openings/WindowPlaceholderConstruction.h"

namespace aec {

namespace {

using drawing::CWindow;

// How far the window stands behind the right face of its wall. Only files of this system are known to mean the other
// side when it stands in front of it.
double measureOffset(const ElementImport& run, const std::shared_ptr<IfcWindow>& source, const CWindow& window,
                     const MbContour& face)
{
    const MbCartPoint3D origin = getFillingPlacement(run, *source, window).GetOrigin();
    const double offset = aecmath::getOffsetFromCurve(face, {origin.x, origin.y});
    return run.context.isFileFromTuvel() ? offset : std::abs(offset);
}

// Sashes that open stand out of the lining by half their depth.
double getSashProtrusion(const CWindowStyleDesc& style)
{
    return std::ranges::any_of(style.sashes, &SashDesc::opens) ? *style.frameDepth / 2 : 0;
}

} // namespace

void importWindows(ElementImport& run)
{
    const auto styles = std::make_shared<CImportedStyleRegistry<CWindowStyleDesc>>(*run.services.styleSource);
    importFillings<CWindow, IfcWindow>(run, [&](const std::shared_ptr<IfcWindow>& source, CWindow& window) {
        CWindowStyleDesc style =
            importWindowStyle(run, source, turnsCorner(window) ? eParameters::All : eParameters::WithPrecedence);
        window.setPlaceholderOffset(0);
        const drawing::CWindowPlaceholderConstruction construction(style.liningDepth, window, run.target);
        const MbPlacement3D place = construction.makeLiningPlacement(window.getVerticalExtent().min);
        FillingModel model;
        double offset = 0;
        if (style.isParametric()) {
            offset = measureOffset(run, source, window, *construction.getFaces().right);
            const double depth = *style.liningDepth + getSashProtrusion(style);
            const MbCube box = getBandBox(construction, offset, offset + depth, window.getFormHeight(), place);
            CHoleParametricForm form = window.getRepresentation().form;
            if (const auto middle = drawing::offsetContour(*construction.getFaces().right, offset + depth / 2))
                form.width = middle->GetMetricLength(); // round a corner
            if (!showsItsParameters(run, source, window, place, box, drawing::makeBoards(style, form), style))
                style = importWindowStyle(run, source, eParameters::None);
        }
        if (!style.isParametric()) {
            // A body that begins behind the face is moved onto it, so that equal windows share a style.
            model = importFillingModel(run, source, window, place, style);
            measureAcrossWalls(run, window, *construction.getFaces().right, place, style, model);
            if (!model.box.IsEmpty())
                offset = std::max(model.box.pmin.y, 0.0);
            style.modelPlacement.Move({0, -offset, 0});
        }
        window.setPlaceholderOffset(offset);
        window.setOpeningSide(1);
        window.setStyleId(styles->add(std::move(style)));
        run.addEntity(*source, window.getId(), model.importedParts, model.failedParts);
    });
    run.commitAtEnd([styles] { styles->commit(); });
}

} // namespace aec
