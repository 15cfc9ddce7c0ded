/*
 * Builds the boards of a window or a door as flat outlines with a depth range, using boolean
 * operations on regions. Both makeBoards take the full outline of the opening and one made smaller
 * by the lining, cut bars, leaves and panes out of them with a Joiner, and hand over the boards it
 * has gathered. Positions in a style are fractions of the opening while thicknesses are in mm, so
 * bars are converted before they are cut. getFigures takes the holes out of a board, and
 * measureSurface adds up faces and edges on top of that.
 */
#include "model/openings/Joinery.h"

#include "aecmath/Contours.h"
#include "model/openings/HolePlaceholder.h"

namespace aec::drawing {

namespace {

using aecmath::ePrimitiveForm;
using Outlines = std::vector<SPtr<MbContour>>;

// Null outlines are skipped, so results of makePart can be passed on unchecked. Each region gets a
// duplicate, which leaves the outline with the board that holds it.
std::vector<SPtr<MbRegion>> makeRegions(const Outlines& outlines)
{
    std::vector<SPtr<MbRegion>> regions;
    for (const SPtr<MbContour>& outline : outlines)
        if (outline)
            regions.emplace_back(new MbRegion(outline->Duplicate()));
    return regions;
}

// What the others leave of some outlines.
Outlines subtract(const Outlines& from, const Outlines& others)
{
    // One outline may fall into several pieces, as when a mullion splits a window into two lights.
    // Each piece comes back as its outer contour.
    Outlines rest;
    for (const SPtr<MbRegion>& region : BooleanRegions(makeRegions(from), makeRegions(others), bo_Difference))
        rest.push_back(region->GetOutContour()->Duplicate());
    return rest;
}

// Draws boards into an opening.
class Joiner
{
public:
    Joiner(const CHoleParametricForm& form, double bottom) : m_form(form), m_bottom(bottom) {}

    // The outline of the opening, made smaller on all sides but the lower one, and there.
    SPtr<MbContour> makeOutline(double inset, double lowerInset) const
    {
        CHoleParametricForm form = m_form;
        // These shrink by their measures alone. A rectangle of 1000 by 2000 with both insets 50
        // becomes 900 by 1900, made 50 higher and then moved 50 to the right.
        if (form.kind == ePrimitiveForm::Rectangle || form.kind == ePrimitiveForm::Ellipse) {
            form.width -= 2 * inset;
            form.height -= inset + lowerInset;
            const SPtr<MbContour> outline = form.createContour(m_bottom + lowerInset);
            if (outline)
                outline->Move({inset, 0});
            return outline;
        }
        // Other forms are offset as a whole, which would raise the lower side by the inset too, so
        // that side is first put lower. With height 2000, inset 50 and lower inset 20 the form
        // runs from -30 to 2000, and after the offset from 20 to 1950.
        form.height += inset - lowerInset;
        const SPtr<MbContour> outline = form.createContour(m_bottom + lowerInset - inset);
        return outline && inset != 0 ? offsetContour(*outline, inset) : outline;
    }
    // A part of it, in fractions of the opening's width and height, within another outline.
    SPtr<MbContour> makePart(const MbRect& part, const MbContour& within) const
    {
        const SPtr<MbContour> rect =
            aecmath::createRectContour({part.left * m_form.width, m_bottom + part.bottom * m_form.height,
                                        part.right * m_form.width, m_bottom + part.top * m_form.height});
        // The intersection fits a rectangular part to an arched or round outline. The result is
        // null where the two don't overlap, and callers rely on that.
        const auto common = BooleanRegions(makeRegions({rect}), makeRegions({within.Duplicate()}), bo_Intersect);
        return common.empty() ? nullptr : common.front()->GetOutContour()->Duplicate();
    }

    // Nothing without an outline. Holes may be null, which cut nothing.
    void add(Board::ePart part, const SPtr<MbContour>& outline, double from, double to, Outlines holes = {})
    {
        // Dropped here so that the holes of a stored board can be read without a check for null.
        std::erase(holes, nullptr);
        if (outline)
            boards.push_back({part, outline, std::move(holes), from, to});
    }

    std::vector<Board> boards;

private:
    CHoleParametricForm m_form;
    double m_bottom;
};

} // namespace

// The lining with its mullions and transoms, and in each of its holes a pane, or the sashes that open.
std::vector<Board> makeBoards(const CWindowStyleDesc& style, const CHoleParametricForm& form, double bottom)
{
    constexpr double paneDepth = 20;
    Joiner joiner(form, bottom);
    const double depth = style.liningDepth.value_or(50), lining = style.liningThickness.value_or(50);
    const SPtr<MbContour> outside = joiner.makeOutline(0, 0), inside = joiner.makeOutline(lining, lining);
    if (!outside || !inside)
        return {};

    const MbRect box = outside->GetGabarit();
    const double mullion = style.mullionThickness.value_or(0), transom = style.transomThickness.value_or(0);
    Outlines imposts;
    // Cut to the outside, not the inside: imposts are only subtracted from the inside, so it does
    // no harm that they run into the lining.
    const auto addImpost = [&](const MbRect& rect) { imposts.push_back(joiner.makePart(rect, *outside)); };
    // Half the thickness in mm goes to each side as a fraction: a mullion of 60 at 0.5 in a width
    // of 1200 runs from 0.475 to 0.525.
    for (const auto& [position, start, end] : style.verticalImposts)
        addImpost({position - mullion / 2 / box.Width(), start, position + mullion / 2 / box.Width(), end});
    for (const auto& [position, start, end] : style.horizontalImposts)
        addImpost({start, position - transom / 2 / box.Height(), end, position + transom / 2 / box.Height()});
    // The holes of the lining. What is left between them is the lining together with its mullions
    // and transoms, in one board.
    const Outlines lights = subtract({inside}, imposts);
    joiner.add(Board::Lining, outside, 0, depth, lights);

    // A sash stands out of the lining by half its depth, and there covers its edge, but no other sash.
    const double sashDepth = std::min(style.frameDepth.value_or(50), depth),
                 sashWidth = style.frameThickness.value_or(50);
    // How far a sash covers the lining. Half a mullion or transom is the limit, so that sashes on
    // both sides of it meet in its middle at most: a sash width of 50 gives 25, but only 15 beside
    // a mullion of 30.
    double lip = std::min(sashWidth / 2, lining);
    if (!style.verticalImposts.empty())
        lip = std::min(lip, mullion / 2);
    if (!style.horizontalImposts.empty())
        lip = std::min(lip, transom / 2);
    for (const SPtr<MbContour>& light : lights) {
        // A negative offset makes the light larger. If that fails, the sash covers nothing beyond
        // the light.
        SPtr<MbContour> covered = offsetContour(*light, -lip);
        if (!covered)
            covered = light;
        Outlines movable;
        for (const SashDesc& sash : style.sashes)
            if (const SPtr<MbContour> outline = sash.opens() ? joiner.makePart(sash.rect, *light) : nullptr) {
                movable.push_back(outline);
                // Measured from the light, which the front of the sash covers by the lip. With
                // width 50 and lip 25 the pane begins 25 within the light, and the front of the
                // frame is 50 wide.
                const SPtr<MbContour> pane = offsetContour(*outline, sashWidth - lip);
                if (!pane)
                    continue;
                // The sash has two boards, as its rear half must fit into the light and its front
                // half is larger by the lip. With lining and sash 50 deep they take 25 to 50 and
                // 50 to 75, and the pane 40 to 60.
                joiner.add(Board::Leaf, outline, depth - sashDepth / 2, depth, {pane});
                joiner.add(Board::Leaf, joiner.makePart(sash.rect, *covered), depth, depth + sashDepth / 2, {pane});
                joiner.add(Board::Pane, pane, depth - paneDepth / 2, depth + paneDepth / 2);
            }
        // What the opening sashes leave of the light is glazed in the middle of the lining, from
        // 15 to 35 for a depth of 50.
        for (const SPtr<MbContour>& fixed : subtract({light}, movable))
            joiner.add(Board::Pane, fixed, (depth - paneDepth) / 2, (depth + paneDepth) / 2);
    }
    // A member isn't moved by a plain return, hence the explicit move.
    return std::move(joiner.boards);
}

std::vector<Board> makeBoards(const CDoorStyleDesc& style, const CHoleParametricForm& form, double wallThickness,
                              double bottom, bool isFlipped)
{
    constexpr double rail = 110; // of the frame round the pane of a leaf
    // Works like the one for windows, but the leaves are cut out of the inside by their fractions
    // of the width. The depth is never less than that of the leaf, so a leaf stays within it even
    // without a lining.
    Joiner joiner(form, bottom);
    const double lining = style.lining.isPresent ? style.lining.thickness.value_or(0) : 0,
                 leafDepth = style.leaf.depth.value_or(40),
                 depth = std::max(style.lining.isPresent ? style.lining.depth.value_or(0) : 0, leafDepth),
                 threshold = style.threshold.isPresent ? style.threshold.thickness.value_or(0) : 0;
    const SPtr<MbContour> outside = joiner.makeOutline(0, 0), inside = joiner.makeOutline(lining, threshold);
    if (!outside || !inside)
        return {};
    const MbRect box = outside->GetGabarit();
    // Without a threshold the hole goes 10 mm below the opening, so that the lining is open at the
    // bottom and nothing depends on two edges that coincide.
    if (style.lining.isPresent)
        joiner.add(Board::Lining, outside, 0, depth, {joiner.makeOutline(lining, threshold > 0 ? threshold : -10)});
    else if (threshold > 0)
        joiner.add(Board::Lining, joiner.makePart({0, 0, 1, threshold / box.Height()}, *outside), 0, depth);
    if (style.casing.kind == CDoorStyleDesc::Casing::Described) {
        const double width = style.casing.thickness.value_or(0), thickness = style.casing.depth.value_or(0);
        // One casing on each face of the wall: with thickness 15 on a wall of 200 they take -15 to
        // 0 and 200 to 215. The hole again goes below the bottom, so no strip is left there.
        for (const double face : {-thickness, wallThickness})
            joiner.add(Board::Casing, joiner.makeOutline(-width, 0), face, face + thickness,
                       {joiner.makeOutline(0, -10)});
    }

    double top = 1;
    if (style.transom.kind != CDoorStyleDesc::Transom::None && style.transom.offset) {
        // The offset counts down from the top. With height 2500, offset 400 and a bar of 50,
        // leaves end at 0.84, the bar at 0.86, and the light fills the rest.
        top = 1 - *style.transom.offset / box.Height();
        const double bar = style.transom.thickness.value_or(0) / box.Height();
        joiner.add(Board::Transom, joiner.makePart({0, top, 1, top + bar}, *inside), 0, depth);
        joiner.add(Board::Light, joiner.makePart({0, top + bar, 1, 1}, *inside), depth / 2 - 4, depth / 2 + 4);
    }
    for (const DoorLeafDesc& leaf : style.getLeafs()) {
        // Mirrored, start and end change places, so that start stays the smaller: 0 to 0.3 becomes
        // 0.7 to 1.
        const double start = isFlipped ? 1 - leaf.end : leaf.start, end = isFlipped ? 1 - leaf.start : leaf.end;
        const SPtr<MbContour> outline = joiner.makePart({start, 0, end, top}, *inside);
        if (!outline)
            continue;
        const bool isGlazed = leaf.kind == eDoorLeafKind::Sliding || leaf.kind == eDoorLeafKind::Folding;
        // Null for other kinds of leaf, and where the rails leave no room. Then the leaf has no
        // hole and add leaves the pane out.
        const SPtr<MbContour> pane = isGlazed ? offsetContour(*outline, rail) : nullptr;
        // In a depth of 100 a sliding leaf of 40 takes 60 to 100 with its pane at 76 to 84, and a
        // swinging one 0 to 40.
        const double near = isGlazed ? depth - leafDepth : 0, middle = near + leafDepth / 2;
        joiner.add(Board::Leaf, outline, near, near + leafDepth, {pane});
        joiner.add(Board::Pane, pane, middle - 4, middle + 4);
    }
    return std::move(joiner.boards);
}

std::vector<SPtr<MbRegion>> getFigures(const Board& board)
{
    // A hole that runs out over the edge opens the board there, as at the foot of a lining without
    // threshold.
    return BooleanRegions(makeRegions({board.outline}), makeRegions(board.holes), bo_Difference);
}

double measureSurface(const std::vector<Board>& boards)
{
    // Two faces for each figure, and its contours times the depth. A plain board of 1000 by 2000
    // by 40 gives 4,000,000 + 6000 * 40 = 4,240,000. Where boards touch, both count.
    double surface = 0;
    for (const Board& board : boards)
        for (const SPtr<MbRegion>& figure : getFigures(board)) {
            surface += 2 * figure->GetArea();
            for (const SPtr<MbContour>& edge : figure->GetContours())
                surface += edge->GetMetricLength() * (board.to - board.from);
        }
    return surface;
}

} // namespace aec::drawing
