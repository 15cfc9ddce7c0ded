#include "refhost/bodies/Joinery.h"

#include "aecmath/Contours.h"
#include "aecmath/Curves.h"
#include "aecmath/Solids.h"
#include "kernel/Boolean.h"
#include "kernel/Solid.h"
#include "model/openings/HolePlaceholder.h"

namespace refhost {

using namespace aec;
using drawing::Board;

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

namespace {

// Round a corner it has a piece on each side, and no holes.
SPtr<MbSolid> makeSolid(const Board& board, double width, const MbContour& line)
{
    const double middleDepth = (board.from + board.to) / 2, half = (board.to - board.from) / 2;
    const SPtr<MbContour> middle = drawing::offsetContour(line, middleDepth);
    if (!middle)
        return nullptr;
    const SPtr<MbContour> unrolled = board.outline->Duplicate();
    MbMatrix stretch;
    stretch.ScaleX(middle->GetMetricLength() / width);
    unrolled->Transform(stretch);
    std::vector<SPtr<MbContour>> unrolledHoles;
    for (const SPtr<MbContour>& hole : board.holes)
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
                pieces.push_back(
                    aecmath::createExtrusionSolid(*cut.getContour(), *guide, half, half, 0, unrolledHoles));
        }
        start = end;
    }
    return pieces.empty() ? nullptr : aecmath::uniteSolids(pieces);
}

SPtr<MbSolid> makeFrame(const Board& board, double width, const MbContour& line)
{
    if (line.GetSegmentsCount() == 1) // much faster than to cut one board out of the other
        if (const auto figures = drawing::getFigures(board); figures.size() == 1) {
            const auto& contours = figures[0]->GetContours();
            return makeSolid({board.part, contours[0], {contours.begin() + 1, contours.end()}, board.from, board.to},
                             width, line);
        }
    SPtr<MbSolid> frame = makeSolid({board.part, board.outline, {}, board.from, board.to}, width, line);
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
    if (color)
        solid->SetColor(*color);
    solids.push_back(solid);
}

} // namespace refhost
