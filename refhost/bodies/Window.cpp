#include "model/openings/Window.h"
#include "aecmath/Solids.h"
#include "hostapi/IAecStyleSource.h"
#include "kernel/Line.h"
#include "kernel/Solid.h"
#include "model/openings/WindowPlaceholderConstruction.h"
#include "model/openings/WindowStyleDesc.h"
#include "refhost/bodies/Bodies.h"
#include "refhost/bodies/Joinery.h"

namespace refhost {

using namespace aec;

namespace {

// The lining with its mullions and transoms, and in each of its holes a pane, or the sashes that open.
void build(const CWindowStyleDesc& style, const Joinery& joinery, MbColor color, PlaceholderGeometry& window)
{
    constexpr double paneDepth = 20;
    const double depth = style.liningDepth.value_or(50), lining = style.liningThickness.value_or(50);
    const SPtr<MbContour> outside = joinery.makeOutline(0, 0), inside = joinery.makeOutline(lining, lining);
    if (!outside || !inside)
        return;
    PlaceholderGeometry::Solids &frames = window.groups[0], &panes = window.groups[1];
    const MbColor glass = style.glassColor.value_or(c_glass);

    const MbRect box = outside->GetGabarit();
    const double mullion = style.mullionThickness.value_or(0), transom = style.transomThickness.value_or(0);
    Joinery::Outlines imposts;
    const auto addImpost = [&](const MbRect& rect) { imposts.push_back(joinery.makePart(rect, *outside)); };
    for (const auto& [position, start, end] : style.verticalImposts)
        addImpost({position - mullion / 2 / box.Width(), start, position + mullion / 2 / box.Width(), end});
    for (const auto& [position, start, end] : style.horizontalImposts)
        addImpost({start, position - transom / 2 / box.Height(), end, position + transom / 2 / box.Height()});
    const Joinery::Outlines lights = Joinery::subtract({inside}, imposts);
    joinery.addFrame(frames, outside, lights, 0, depth, color);

    // A sash stands out of the lining by half its depth, and there covers its edge.
    const double sashDepth = std::min(style.frameDepth.value_or(50), depth),
                 sashWidth = style.frameThickness.value_or(50);
    double lip = std::min(sashWidth / 2, lining);
    if (!style.verticalImposts.empty())
        lip = std::min(lip, mullion / 2);
    if (!style.horizontalImposts.empty())
        lip = std::min(lip, transom / 2);
    for (const SPtr<MbContour>& light : lights) {
        Joinery::Outlines movable;
        for (const SashDesc& sash : style.sashes)
            if (const SPtr<MbContour> outline = sash.opens() ? joinery.makePart(sash.rect, *light) : nullptr) {
                movable.push_back(outline);
                const SPtr<MbContour> pane = drawing::offsetContour(*outline, sashWidth - lip);
                if (!pane)
                    continue;
                joinery.addFrame(frames, outline, {pane}, depth - sashDepth / 2, depth, color);
                joinery.addFrame(frames, drawing::offsetContour(*outline, -lip), {pane}, depth, depth + sashDepth / 2,
                                 color);
                joinery.addBoard(panes, pane, depth - paneDepth / 2, depth + paneDepth / 2, glass);
            }
        for (const SPtr<MbContour>& fixed : Joinery::subtract({light}, movable))
            joinery.addBoard(panes, fixed, (depth - paneDepth) / 2, (depth + paneDepth) / 2, glass);
    }
}

void addSills(const drawing::CWindow& window, const drawing::CWindowPlaceholderConstruction& construction,
              PlaceholderGeometry& geometry)
{
    constexpr double thickness = 30;
    const double bottom = window.getVerticalExtent().min;
    if (const auto sill = window.getFirstPlaceholderFlag() ? construction.getSillContours() : std::nullopt) {
        geometry.groups[2].push_back(aecmath::createExtrusionSolid(*sill->full, thickness, bottom, 0));
        geometry.groups[2].push_back(
            aecmath::createExtrusionSolid(*sill->crease, 2 * thickness, bottom - thickness, 0));
    }
    if (window.getSecondPlaceholderFlag()) {
        const SPtr<MbContour> edge = construction.getFullOutwardSillBaseline(),
                              front = drawing::offsetContour(*edge, -construction.getOutwardSillLength());
        if (front) {
            const SPtr<MbContour> plan = edge->Duplicate();
            const SPtr<MbCurve> back = front->InverseDuplicate();
            plan->SegmentsAdd(new MbLineSegment(edge->GetEndPoint(), back->GetStartPoint()));
            plan->SegmentsAdd(back);
            plan->CloseByLineSeg();
            geometry.groups[3].push_back(aecmath::createExtrusionSolid(*plan, thickness, bottom, 0));
        }
    }
}

} // namespace

std::unique_ptr<PlaceholderGeometry> makePlaceholder(const drawing::CWindow& window, const CWindowStyleDesc& style,
                                                     const IObjectProvider& objects, const IAecStyleSource& styles)
{
    const drawing::CWindowPlaceholderConstruction construction(style.liningDepth, window, objects);
    auto geometry = std::make_unique<PlaceholderGeometry>();
    if (style.isParametric()) {
        constexpr int mirrored = 2;
        const SPtr<MbContour> line = construction.getNearFaceContour();
        line->Move(construction.getExcessShift());
        const std::uint32_t color = getPlaceholderColor(style.materialId, styles, 0xFFFFFFFF);
        build(window.getOpeningSide() == mirrored ? style.makeMirroredStyle() : style, Joinery(window, line),
              MbColor(std::uint8_t(color >> 16), std::uint8_t(color >> 8), std::uint8_t(color)), *geometry);
    }
    addSills(window, construction, *geometry);
    moveInto(getPlaceholderPlacement(window, style, objects), *geometry);
    return geometry;
}

MbPlacement3D getPlaceholderPlacement(const drawing::CWindow& window, const CWindowStyleDesc& style,
                                      const IObjectProvider& objects)
{
    return drawing::CWindowPlaceholderConstruction(style.liningDepth, window, objects)
        .makeLiningPlacement(window.getVerticalExtent().min);
}

} // namespace refhost
