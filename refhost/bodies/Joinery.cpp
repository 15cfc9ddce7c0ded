#include "refhost/bodies/Joinery.h"

#include "aecmath/Contours.h"
#include "aecmath/Curves.h"
#include "aecmath/Solids.h"
#include "kernel/Boolean.h"
#include "kernel/Solid.h"
#include "model/openings/Hole.h"
#include "model/openings/HolePlaceholder.h"

namespace refhost {

using namespace aec;
using aecmath::ePrimitiveForm;

namespace {

std::vector<SPtr<MbRegion>> makeRegions(const Joinery::Outlines& outlines)
{
    std::vector<SPtr<MbRegion>> regions;
    for (const SPtr<MbContour>& outline : outlines)
        if (outline)
            regions.emplace_back(new MbRegion(outline->Duplicate()));
    return regions;
}

} // namespace

void moveInto(const MbPlacement3D& place, PlaceholderGeometry& geometry)
{
    const auto move = [&](PlaceholderGeometry::Solids& solids) {
        for (SPtr<const MbSolid>& solid : solids) {
            const SPtr<MbSolid> moved = solid->Duplicate();
            moved->Transform(place.GetMatrixInto());
            solid = moved;
        }
    };
    for (PlaceholderGeometry::Leaf& leaf : geometry.leaves) {
        move(leaf.body);
        move(leaf.glazing);
    }
    for (PlaceholderGeometry::Solids& group : geometry.groups)
        move(group);
}

Joinery::Joinery(const drawing::CHole& hole, SPtr<const MbContour> line)
    : m_form(hole.getRepresentation().form), m_bottom(hole.getVerticalExtent().min), m_line(std::move(line))
{}

SPtr<MbContour> Joinery::makeOutline(double inset, double lowerInset) const
{
    CHoleParametricForm form = m_form;
    if (form.kind == ePrimitiveForm::Rectangle || form.kind == ePrimitiveForm::Ellipse) {
        form.width -= 2 * inset;
        form.height -= inset + lowerInset;
        const SPtr<MbContour> outline = form.createContour(m_bottom + lowerInset);
        if (outline)
            outline->Move({inset, 0});
        return outline;
    }
    form.height += inset - lowerInset;
    const SPtr<MbContour> outline = form.createContour(m_bottom + lowerInset - inset);
    return outline && inset != 0 ? drawing::offsetContour(*outline, inset) : outline;
}

SPtr<MbContour> Joinery::makePart(const MbRect& part, const MbContour& within) const
{
    const SPtr<MbContour> rect =
        aecmath::createRectContour({part.left * m_form.width, m_bottom + part.bottom * m_form.height,
                                    part.right * m_form.width, m_bottom + part.top * m_form.height});
    const auto common = BooleanRegions(makeRegions({rect}), makeRegions({within.Duplicate()}), bo_Intersect);
    return common.empty() ? nullptr : common.front()->GetOutContour()->Duplicate();
}

Joinery::Outlines Joinery::subtract(const Outlines& from, const Outlines& others)
{
    Outlines rest;
    for (const SPtr<MbRegion>& region : BooleanRegions(makeRegions(from), makeRegions(others), bo_Difference))
        rest.push_back(region->GetOutContour()->Duplicate());
    return rest;
}

// Round a corner a board has a piece on each side, and no holes.
SPtr<MbSolid> Joinery::makeBoard(const MbContour& outline, double from, double to,
                                 std::span<const SPtr<MbContour>> holes) const
{
    const SPtr<MbContour> middle = drawing::offsetContour(*m_line, (from + to) / 2);
    if (!middle)
        return nullptr;
    const SPtr<MbContour> unrolled = outline.Duplicate();
    MbMatrix stretch;
    stretch.ScaleX(middle->GetMetricLength() / m_form.width);
    unrolled->Transform(stretch);
    std::vector<SPtr<MbContour>> unrolledHoles;
    for (const SPtr<MbContour>& hole : holes)
        unrolledHoles.emplace_back(hole->Duplicate())->Transform(stretch);

    std::vector<SPtr<MbSolid>> pieces;
    double start = 0;
    for (const SPtr<MbCurve>& way : middle->GetSegments()) {
        const double end = start + way->GetMetricLength();
        const aecmath::CCuttedContour cut = middle->GetSegmentsCount() == 1
                                                ? aecmath::CCuttedContour(unrolled)
                                                : aecmath::verticallyCutContourPart(*unrolled, start, end, false);
        if (!cut.empty()) {
            const MbRect box = cut.getContour()->GetGabarit();
            double t1 = way->GetTMin(), t2 = way->GetTMin();
            way->DistanceAlong(t1, box.left - start);
            way->DistanceAlong(t2, box.right - start);
            if (const SPtr<MbCurve> guide = way->Trimmed(t1, t2))
                pieces.push_back(aecmath::createExtrusionSolid(*cut.getContour(), *guide, (to - from) / 2,
                                                               (to - from) / 2, 0, unrolledHoles));
        }
        start = end;
    }
    return pieces.empty() ? nullptr : aecmath::uniteSolids(pieces);
}

void Joinery::addBoard(std::vector<SPtr<const MbSolid>>& solids, const SPtr<MbContour>& outline, double from, double to,
                       std::optional<MbColor> color) const
{
    const SPtr<MbSolid> board = outline ? makeBoard(*outline, from, to) : nullptr;
    if (!board)
        return;
    if (color)
        board->SetColor(*color);
    solids.push_back(board);
}

void Joinery::addFrame(std::vector<SPtr<const MbSolid>>& solids, const SPtr<MbContour>& outer, const Outlines& holes,
                       double from, double to, std::optional<MbColor> color) const
{
    std::vector<SPtr<MbRegion>> figures;
    if (outer && m_line->GetSegmentsCount() == 1)
        figures = BooleanRegions(makeRegions({outer}), makeRegions(holes), bo_Difference);
    SPtr<MbSolid> frame;
    if (figures.size() == 1) { // much faster than to cut one board out of the other
        const auto& contours = figures[0]->GetContours();
        frame = makeBoard(*contours[0], from, to, std::span(contours).subspan(1));
    } else {
        frame = outer ? makeBoard(*outer, from, to) : nullptr;
        for (const SPtr<MbContour>& outline : holes)
            if (const SPtr<MbSolid> hole = frame && outline ? makeBoard(*outline, from - 1, to + 1) : nullptr)
                frame = UnionResult(*frame, *hole, bo_Difference);
    }
    if (!frame)
        return;
    if (color)
        frame->SetColor(*color);
    solids.push_back(frame);
}

} // namespace refhost
