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

// The lining, mullions and transoms, the sashes that open, and one pane behind all of them.
void build(const CWindowStyleDesc& style, const Joinery& joinery, MbColor color, PlaceholderGeometry& window)
{
    const double depth = style.liningDepth.value_or(50), lining = style.liningThickness.value_or(50);
    const SPtr<MbContour> outside = joinery.makeOutline(0, 0), inside = joinery.makeOutline(lining, lining);
    if (!outside || !inside)
        return;
    PlaceholderGeometry::Solids &frames = window.groups[0], &panes = window.groups[1];
    joinery.addFrame(frames, outside, inside, 0, depth, color);

    const MbRect box = outside->GetGabarit();
    const double halfMullion = style.mullionThickness.value_or(0) / 2 / box.Width(),
                 halfTransom = style.transomThickness.value_or(0) / 2 / box.Height();
    for (const ImpostDesc& mullion : style.verticalImposts)
        joinery.addBoard(
            frames,
            joinery.makePart(
                {mullion.position - halfMullion, mullion.start, mullion.position + halfMullion, mullion.end}, *inside),
            0, depth, color);
    for (const ImpostDesc& transom : style.horizontalImposts)
        joinery.addBoard(
            frames,
            joinery.makePart(
                {transom.start, transom.position - halfTransom, transom.end, transom.position + halfTransom}, *inside),
            0, depth, color);

    const double sashDepth = std::min(style.frameDepth.value_or(50), depth);
    for (const SashDesc& sash : style.sashes) {
        if (sash.type == eSashType::Fixed || sash.type == eSashType::Undefined)
            continue;
        const SPtr<MbContour> outline = joinery.makePart(sash.rect, *inside);
        const SPtr<MbContour> pane =
            outline ? drawing::offsetContour(*outline, style.frameThickness.value_or(50)) : nullptr;
        if (pane)
            joinery.addFrame(frames, outline, pane, depth - sashDepth / 2, depth + sashDepth / 2, color);
    }
    joinery.addBoard(panes, inside, depth / 2 - 4, depth / 2 + 4, c_glass);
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
