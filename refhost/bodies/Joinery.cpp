/*
 * Turns the flat boards of doors and windows into solids that follow a line in plan. The outline
 * of a board is treated as unrolled: its x is the distance along the line and its y the height. It
 * is stretched to the length of the line, cut up at the corners, extruded piece by piece and
 * mitred. Boards with holes go through makeFrame, the others straight to makeSolid. When all are
 * added, moveInto can bring them into other coordinates.
 */
#include "refhost/bodies/Joinery.h"

#include "aecmath/Contours.h"
#include "aecmath/Curves.h"
#include "aecmath/Solids.h"
#include "kernel/Boolean.h"
#include "kernel/Solid.h"
#include "kernel/Surface.h"
#include "model/openings/HolePlaceholder.h"

namespace refhost {

using namespace aec;
using drawing::Board;

void moveInto(const MbPlacement3D& place, PlaceholderGeometry& geometry)
{
    const auto move = [&](PlaceholderGeometry::Solids& solids) {
        for (SPtr<const MbSolid>& solid : solids) {
            // The stored solids are const, so each is replaced by a moved copy.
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

namespace {

// How far two straight pieces of a board run on beyond their corner to meet in a mitre, in half depths of the board.
double getMitre(const MbCurve& before, const MbCurve& after)
{
    const MbVector from = before.GetLimitTangent(2), to = after.GetLimitTangent(1);
    constexpr double longest = 10;
    // This is the tangent of half the turn. A right angle gives 1 / (1 + 0) = 1, so the outer edge
    // runs on by one half depth; a turn of 60 degrees gives 0.866 / 1.5 = 0.58. The limit keeps a
    // very sharp turn from growing a spike. Beside an arc the result is 0, and no mitre is cut.
    return before.IsStraight() && after.IsStraight() ? std::min(std::abs(from | to) / (1 + from * to), longest) : 0;
}

SPtr<MbSolid> cutAtMitre(const MbSolid& piece, const MbCurve& before, const MbCurve& after, int side)
{
    // The sum of both directions is the normal of the mitre plane: (1, 0) and (0, 1) give (1, 1),
    // an upright plane at 45 degrees through the corner.
    const MbVector onward = MbVector(before.GetLimitTangent(2)) + MbVector(after.GetLimitTangent(1));
    const MbCartPoint corner = after.GetStartPoint();
    return CutSolid(piece, MbPlane(MbPlacement3D({corner.x, corner.y, 0}, {onward.x, onward.y, 0})), side);
}

// Round a corner it has a piece on each side, and no holes.
SPtr<MbSolid> makeSolid(const Board& board, double width, const MbContour& line)
{
    // A board from 10 to 50 has its middle line at 30 and is extruded by 20 to both sides of it.
    const double half = (board.to - board.from) / 2;
    const SPtr<MbContour> middle = drawing::offsetContour(line, board.from + half);
    if (!middle)
        return nullptr;
    const SPtr<MbContour> unrolled = board.outline->Duplicate();
    MbMatrix stretch;
    // The outline was drawn for the width of the opening, but the middle line may be longer or
    // shorter. A width of 1000 and a length of 1050 stretch x by 1.05; heights stay. The holes
    // take the same stretch to remain in place.
    stretch.ScaleX(middle->GetMetricLength() / width);
    unrolled->Transform(stretch);
    std::vector<SPtr<MbContour>> unrolledHoles;
    for (const SPtr<MbContour>& hole : board.holes)
        unrolledHoles.emplace_back(hole->Duplicate())->Transform(stretch);

    const auto& ways = middle->GetSegments();
    std::vector<SPtr<MbSolid>> pieces;
    double start = 0;
    for (std::size_t i = 0; i < ways.size(); ++i) {
        const MbCurve& way = *ways[i];
        const double end = start + way.GetMetricLength(), before = i > 0 ? getMitre(*ways[i - 1], way) : 0,
                     after = i + 1 < ways.size() ? getMitre(way, *ways[i + 1]) : 0;
        // With half at 20 and a right angle after a first piece of 600, that piece takes the
        // outline from 0 to 620 and the next one starts at 580. The overlap is what the mitre cuts
        // trim.
        const aecmath::CCuttedContour cut =
            ways.size() == 1
                ? aecmath::CCuttedContour(unrolled)
                : aecmath::verticallyCutContourPart(*unrolled, start - before * half, end + after * half, false);
        if (!cut.empty()) {
            // The board may cover just a part of this piece of the line, so the guide follows the
            // box of the cut and not the whole piece.
            const MbRect box = cut.getContour()->GetGabarit();
            // A straight piece must be extended to run past its corners. An arc has no mitre at
            // either end and needs no extension.
            const SPtr<MbCurve> whole = way.IsStraight() ? aecmath::createExtendedCurve(way) : way.Duplicate();
            // Both parameters set out from the start of the piece and are then moved by true
            // lengths, since curve parameters needn't be lengths.
            double t1 = whole->PointProjection(way.GetStartPoint()), t2 = t1;
            whole->DistanceAlong(t1, box.left - start);
            whole->DistanceAlong(t2, box.right - start);
            if (const SPtr<MbCurve> guide = whole->Trimmed(t1, t2)) {
                SPtr<MbSolid> piece =
                    aecmath::createExtrusionSolid(*cut.getContour(), *guide, half, half, 0, unrolledHoles);
                // The start keeps the side ahead of the plane, the end the side behind it.
                if (before > 0)
                    piece = cutAtMitre(*piece, *ways[i - 1], way, 1);
                if (after > 0 && piece)
                    piece = cutAtMitre(*piece, way, *ways[i + 1], -1);
                pieces.push_back(piece);
            }
        }
        // Counts on even where the board has no part on this piece, so that x goes on matching the
        // line.
        start = end;
    }
    return pieces.empty() ? nullptr : aecmath::uniteSolids(pieces);
}

SPtr<MbSolid> makeFrame(const Board& board, double width, const MbContour& line)
{
    // On a single piece the holes can go into the extrusion itself, provided that the board is one
    // figure: its first contour is the outline, the rest are holes.
    if (line.GetSegmentsCount() == 1) // much faster than to cut one board out of the other
        if (const auto figures = drawing::getFigures(board); figures.size() == 1) {
            const auto& contours = figures[0]->GetContours();
            return makeSolid({board.part, contours[0], {contours.begin() + 1, contours.end()}, board.from, board.to},
                             width, line);
        }
    SPtr<MbSolid> frame = makeSolid({board.part, board.outline, {}, board.from, board.to}, width, line);
    // Each hole becomes a board of its own that is cut out. It is deeper by 1 on both sides, so no
    // skin stays at the faces: 10 to 50 is cut from 9 to 51. As the middle remains at 30, hole and
    // outline are stretched alike.
    for (const SPtr<MbContour>& outline : board.holes)
        if (const SPtr<MbSolid> hole =
                frame ? makeSolid({board.part, outline, {}, board.from - 1, board.to + 1}, width, line) : nullptr)
            frame = UnionResult(*frame, *hole, bo_Difference);
    return frame;
}

} // namespace

void addBoard(std::vector<SPtr<const MbSolid>>& solids, const Board& board, double width, const MbContour& line,
              const std::optional<MbColor>& color)
{
    const SPtr<MbSolid> solid = board.holes.empty() ? makeSolid(board, width, line) : makeFrame(board, width, line);
    if (!solid)
        return;
    // Without a colour the solid is left uncoloured, as the panes of door leaves are.
    if (color)
        solid->SetColor(*color);
    solids.push_back(solid);
}

} // namespace refhost
