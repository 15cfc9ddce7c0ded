#include "model/elements/StairwayGabaritCalculator.h"

#include "aecmath/Precise.h"
#include "aecmath/SidesChain.h"
#include "kernel/Arc.h"
#include "kernel/Hermit.h"
#include "model/elements/Stairway.h"

namespace aec {

namespace {

using aecmath::CSides;
using aecmath::MetricPrecise;

// What turns take of a flight's centre line, from one parameter to another.
using Trims = std::vector<MbRect1D>;

struct Turn
{
    SPtr<MbArc> arc;
    size_t flight; // that it leaves; it leads into the next one
};

// The foot of a corner on a centre line, when it lies half the width away.
std::optional<double> findFoot(const MbCurve& line, const MbCartPoint& corner, double halfWidth)
{
    const auto t = line.SmallestPerpendicular(corner);
    return t && MetricPrecise::equal(line.PointOn(*t).DistanceToPoint(corner), halfWidth) ? t : std::nullopt;
}

// The turns between a flight and the next one: round the corner that both have on their left side, and on their right.
void addTurns(const std::vector<aecmath::CSidesChainItem>& flights, size_t i, double halfWidth,
              std::vector<Turn>& turns, std::vector<Trims>& trims)
{
    const aecmath::CElement2D outline = flights[i].getContour(), nextOutline = flights[i + 1].getContour();
    const SPtr<MbCurve>& line = flights[i].getLine(0).curve();
    const SPtr<MbCurve>& nextLine = flights[i + 1].getLine(0).curve();
    if (!line || !nextLine)
        return;
    const bool isBroken = !(line->GetEndPoint() == nextLine->GetStartPoint());
    for (int side = 0; side <= 1; ++side) {
        const SPtr<MbCurve> edge = outline.getContourSegment(CSides::toSimpleName(side));
        const SPtr<MbCurve> nextEdge = nextOutline.getContourSegment(CSides::toSimpleName(side));
        if (!edge || !nextEdge)
            continue;
        // The left side of an outline runs back.
        const MbCartPoint corner = side == 0 ? nextEdge->GetEndPoint() : nextEdge->GetStartPoint();
        if (!(corner == (side == 0 ? edge->GetStartPoint() : edge->GetEndPoint())))
            continue;
        const auto t1 = findFoot(*line, corner, halfWidth), t2 = findFoot(*nextLine, corner, halfWidth);
        if (!t1 || !t2)
            continue;
        const MbCartPoint from = line->PointOn(*t1), to = nextLine->PointOn(*t2);
        if (from == to)
            continue;
        trims[i].push_back({*t1, line->GetTMax()});
        trims[i + 1].push_back({nextLine->GetTMin(), *t2});
        int sense = ((corner - to) | (corner - from)) < 0 ? 1 : -1;
        if (isBroken)
            sense = side == 0 ? 1 : -1;
        turns.push_back({new MbArc(corner, from, to, sense), i});
    }
}

// One curve from the start of the first turn to the end of the last one, half way between the others' ends.
SPtr<MbCurve> blend(std::span<const Turn> turns)
{
    std::vector<double> params;
    std::vector<MbCartPoint> points;
    std::vector<MbVector> tangents;
    const auto add = [&](const MbCartPoint& point, const MbVector& tangent) {
        params.push_back(points.empty() ? 0 : params.back() + points.back().DistanceToPoint(point));
        points.push_back(point);
        tangents.push_back(tangent);
    };
    add(turns.front().arc->GetStartPoint(), turns.front().arc->GetLimitTangent(1));
    for (size_t i = 1; i < turns.size(); ++i) {
        const MbCartPoint end = turns[i - 1].arc->GetEndPoint(), start = turns[i].arc->GetStartPoint();
        MbVector tangent = end - start;
        tangent.Normalize();
        add((end + start) * 0.5, tangent);
    }
    add(turns.back().arc->GetEndPoint(), turns.back().arc->GetLimitTangent(2));
    return MbHermit::Create(params, points, tangents);
}

} // namespace

RoundedCenterline createRoundedCenterline(const aecmath::CSidesChain& chain, double width)
{
    const auto& flights = chain.getSegments();
    std::vector<Turn> turns;
    std::vector<Trims> trims(flights.size());
    for (size_t i = 0; i + 1 < flights.size(); ++i)
        addTurns(flights, i, width / 2, turns, trims);

    // Whether a turn ends on its second flight behind where the next one starts.
    const auto overlapsNext = [&](const Turn& turn) {
        const Trims& taken = trims[turn.flight + 1];
        return taken.size() == 2 && taken[0].max > taken[1].min;
    };
    RoundedCenterline result;
    for (size_t i = 0; i < turns.size(); ++i) {
        const size_t first = i;
        while (i < turns.size() && overlapsNext(turns[i]))
            ++i;
        if (i == turns.size())
            break;
        if (i > first)
            result.linkedTurns.push_back(blend(std::span(turns).subspan(first, i - first + 1)));
        else
            (chain.getLinkState()[turns[i].flight] ? result.linkedTurns : result.unlinkedTurns).push_back(turns[i].arc);
    }

    for (size_t i = 0; i < flights.size(); ++i) {
        const SPtr<MbCurve>& line = flights[i].getLine(0).curve();
        if (!line)
            continue;
        const auto addPiece = [&](double from, double to) {
            if (from + aecmath::ParametricPrecise::epsilon() < to)
                result.pieces.push_back(line->Trimmed(from, to));
        };
        double t = line->GetTMin();
        for (const MbRect1D& taken : trims[i]) {
            addPiece(t, taken.min);
            t = taken.max;
        }
        addPiece(t, line->GetTMax());
    }
    return result;
}

StairwayGabarit calculateStairwayGabarit(const drawing::CStairway& stairway, const MbMatrix& matrix)
{
    aecmath::CSidesChain chain(stairway.getGlobalBaseline(), {stairway.getBaselinePosition(), stairway.getWidth()});
    chain.link();
    StairwayGabarit gabarit;
    for (const aecmath::CSidesChainItem& flight : chain.getSegments())
        for (const int side : {0, 1})
            if (const SPtr<MbCurve> edge = flight.getContour().getContourSegment(CSides::toSimpleName(side)))
                edge->AddYourGabaritMtr(gabarit.outline, matrix);
    gabarit.full = gabarit.outline;
    for (const SPtr<MbCurve>& turn : createRoundedCenterline(chain, stairway.getWidth()).unlinkedTurns)
        turn->AddYourGabaritMtr(gabarit.full, matrix);
    return gabarit;
}

} // namespace aec
