#include "kernel/Arrangement.h"

#include "kernel/Arc.h"
#include "kernel/Contacts.h"
#include "kernel/Line.h"
#include "kernel/PointTable.h"

#include <map>
#include <numbers>

MbArrangement::MbArrangement(std::span<const SPtr<MbCurve>> curves, double eps) : m_eps(eps)
{
    const size_t count = curves.size();
    std::vector<MbRect> rects(count);
    std::vector<std::vector<double>> cuts(count); // parameters at which a curve is cut, its ends included
    for (size_t i = 0; i < count; ++i)
        if (!curves[i]->IsDegenerate(2 * eps)) {
            rects[i] = curves[i]->GetGabarit();
            cuts[i] = {curves[i]->GetTMin(), curves[i]->GetTMax()};
        }

    // Curves sorted by their left side meet only those that begin before they end.
    std::vector<size_t> order;
    for (size_t i = 0; i < count; ++i)
        if (!cuts[i].empty())
            order.push_back(i);
    std::sort(order.begin(), order.end(), [&](size_t a, size_t b) { return rects[a].left < rects[b].left; });
    std::vector<MbContact> contacts;
    for (size_t i = 0; i < order.size(); ++i)
        for (size_t k = i + 1; k < order.size(); ++k) {
            const size_t a = std::min(order[i], order[k]), b = std::max(order[i], order[k]);
            if (rects[order[k]].left > rects[order[i]].right + eps)
                break;
            if (!rects[a].IsIntersect(rects[b], eps))
                continue;
            contacts.clear();
            FindContacts(*curves[a], *curves[b], eps, contacts);
            for (const MbContact& contact : contacts) {
                cuts[a].push_back(contact.t1);
                cuts[b].push_back(contact.t2);
            }
        }

    PointTable vertices(4 * eps, 2 * count);
    const auto vertexAt = [&](const MbCartPoint& p) -> size_t { return vertices.Add({p.x, p.y, 0}); };
    const auto placeOf = [&](size_t vertex) -> MbCartPoint {
        return {vertices.GetPoints()[vertex].x, vertices.GetPoints()[vertex].y};
    };
    // The given ends come first, so that they and not computed crossings place the vertices.
    for (const size_t i : order)
        for (const MbCartPoint& end : {curves[i]->GetStartPoint(), curves[i]->GetEndPoint()})
            vertexAt(end);

    std::map<std::pair<size_t, size_t>, std::vector<size_t>> between;
    for (size_t i = 0; i < count; ++i) {
        std::sort(cuts[i].begin(), cuts[i].end());
        for (size_t k = 0; k + 1 < cuts[i].size();) {
            const double t1 = cuts[i][k], last = cuts[i].back();
            size_t from = vertexAt(curves[i]->PointOn(t1)), to = from;
            // A cut within the tolerance of the one before it is the same vertex, unless the curve has gone round.
            while (++k < cuts[i].size()) {
                to = vertexAt(curves[i]->PointOn(cuts[i][k]));
                if (to != from || curves[i]->CalculateLength(t1, cuts[i][k]) > 8 * eps)
                    break;
            }
            if (k == cuts[i].size())
                break;
            const double t2 = cuts[i][k];
            const bool whole = t1 == curves[i]->GetTMin() && t2 == last;
            SPtr<MbCurve> piece;
            if (whole)
                piece = curves[i]->Duplicate();
            else if (curves[i]->IsA() == pt_LineSegment)
                piece = new MbLineSegment(placeOf(from), placeOf(to));
            else
                piece = curves[i]->Trimmed(t1, t2);
            if (!piece)
                continue;
            piece->SetCurveName(curves[i]->GetCurveName());

            Edge edge{piece, from, to, {{i, true}}};
            const MbCartPoint middle = edge.Middle();
            auto& same = between[std::minmax(from, to)];
            const auto twin = std::find_if(same.begin(), same.end(), [&](size_t other) {
                return m_edges[other].curve->IsPointOn(middle, 8 * eps);
            });
            if (twin == same.end()) {
                same.push_back(m_edges.size());
                m_edges.push_back(std::move(edge));
                continue;
            }
            const MbCurve& other = *m_edges[*twin].curve;
            const bool sameSense = other.Tangent(other.PointProjection(middle)) * piece->Tangent(piece->GetTMid()) > 0;
            m_edges[*twin].uses.push_back({i, sameSense});
        }
    }
    m_verticesCount = vertices.GetPoints().size();
}

// The direction in which a half leaves its start, taken a little way off so that curves that touch there differ.
double MbArrangement::LeavingAngle(const Half& half, double distance) const
{
    const MbCurve& curve = *m_edges[half.edge].curve;
    if (curve.IsStraight())
        return (half.forward ? curve.Tangent(0) : -curve.Tangent(0)).DirectionAngle();
    const double start = half.forward ? curve.GetTMin() : curve.GetTMax();
    double t = start;
    curve.DistanceAlong(t, distance, half.forward ? 1 : -1);
    return (curve.PointOn(t) - curve.PointOn(start)).DirectionAngle();
}

std::vector<MbArrangement::Loop> MbArrangement::Link(const std::vector<Half>& halves) const
{
    std::vector<std::vector<size_t>> leaving(m_verticesCount);
    std::vector<int> arriving(m_verticesCount);
    for (size_t i = 0; i < halves.size(); ++i) {
        leaving[Start(halves[i])].push_back(i);
        ++arriving[End(halves[i])];
    }

    const auto next = [&](const Half& half) {
        auto& choices = leaving[End(half)];
        if (choices.size() <= 1)
            return choices.begin();
        double shortest = m_edges[half.edge].curve->GetMetricLength();
        for (const size_t i : choices)
            shortest = std::min(shortest, m_edges[halves[i].edge].curve->GetMetricLength());
        const double back = LeavingAngle({half.edge, !half.forward}, shortest / 4);
        const auto turn = [&](size_t i) { // clockwise from where we came
            if (halves[i].edge == half.edge && halves[i].forward != half.forward)
                return 2 * std::numbers::pi;
            const double angle = back - LeavingAngle(halves[i], shortest / 4);
            return angle > 0 ? angle : angle + 2 * std::numbers::pi;
        };
        auto best = choices.begin();
        double least = turn(*best);
        for (auto choice = best + 1; choice != choices.end(); ++choice)
            if (const double angle = turn(*choice); angle < least) {
                least = angle;
                best = choice;
            }
        return best;
    };

    std::vector<Loop> loops;
    std::vector<bool> used(halves.size());
    const auto follow = [&](size_t first) {
        Loop loop;
        size_t i = first;
        while (true) {
            used[i] = true;
            loop.push_back(halves[i]);
            auto& choices = leaving[End(halves[i])];
            const auto choice = next(halves[i]);
            if (choice == choices.end())
                break;
            i = *choice;
            choices.erase(choice);
            if (i == first)
                break;
        }
        loops.push_back(std::move(loop));
    };
    for (size_t vertex = 0; vertex < leaving.size(); ++vertex)
        while (arriving[vertex] == 0 && !leaving[vertex].empty()) {
            const size_t first = leaving[vertex].back();
            leaving[vertex].pop_back();
            follow(first);
        }
    for (size_t i = 0; i < halves.size(); ++i)
        if (!used[i])
            follow(i);
    return loops;
}

namespace {

// The one curve that two neighbouring pieces of a line or of a circle make, or null.
SPtr<MbCurve> joined(const MbCurve& a, const MbCurve& b, double eps)
{
    if (a.IsA() != b.IsA() || a.GetCurveName() != b.GetCurveName())
        return nullptr;
    SPtr<MbCurve> result;
    if (a.IsA() == pt_LineSegment) {
        const MbLine line(a.GetStartPoint(), b.GetEndPoint());
        if (line.PointRelative(a.GetEndPoint(), eps) == 0 && a.Tangent(0) * b.Tangent(0) > 0)
            result = new MbLineSegment(a.GetStartPoint(), b.GetEndPoint());
    } else if (a.IsA() == pt_Arc) {
        const auto &arcA = static_cast<const MbArc&>(a), &arcB = static_cast<const MbArc&>(b);
        const double sweep = arcA.GetAngle() + arcB.GetAngle(), radius = arcA.GetRadiusA();
        if (arcA.GetSense() == arcB.GetSense() && arcA.GetCentre().IsSame(arcB.GetCentre(), eps) &&
            std::abs(radius - arcB.GetRadiusA()) <= eps && std::abs(arcA.GetRadiusB() - arcB.GetRadiusB()) <= eps &&
            (arcA.IsCircle() || arcA.PointOn(arcA.GetTMax() + 1).IsSame(arcB.PointOn(arcB.GetTMin() + 1), eps)) &&
            sweep <= 2 * std::numbers::pi + eps / radius)
            result = new MbArc(radius, arcA.GetRadiusB(), arcA.GetPlacement(), arcA.GetTrim1(),
                               a.GetStartPoint().IsSame(b.GetEndPoint(), 4 * eps)
                                   ? arcA.GetTrim1()
                                   : arcA.GetTrim1() + arcA.GetSense() * sweep,
                               arcA.GetSense());
    }
    if (result)
        result->SetCurveName(a.GetCurveName());
    return result;
}

} // namespace

SPtr<MbContour> MbArrangement::ToContour(const Loop& loop) const
{
    std::vector<SPtr<MbCurve>> segments;
    for (const Half& half : loop) {
        SPtr<MbCurve> curve = m_edges[half.edge].curve->Duplicate();
        if (!half.forward)
            curve->Inverse();
        if (const SPtr<MbCurve> both = segments.empty() ? nullptr : joined(*segments.back(), *curve, m_eps))
            segments.back() = both;
        else
            segments.push_back(std::move(curve));
    }
    if (segments.size() > 1 && End(loop.back()) == Start(loop.front()))
        if (const SPtr<MbCurve> both = joined(*segments.back(), *segments.front(), m_eps)) {
            segments.front() = both;
            segments.pop_back();
        }
    return new MbContour(std::move(segments));
}

std::vector<SPtr<MbRegion>> GroupIntoRegions(const std::vector<SPtr<MbContour>>& contours)
{
    struct Outline
    {
        double area;
        std::vector<SPtr<MbContour>> contours;
    };
    std::vector<Outline> outlines;
    for (const auto& contour : contours)
        if (const double area = contour->GetArea(); area > 0)
            outlines.push_back({area, {contour}});
    for (const auto& contour : contours) {
        if (contour->GetArea() >= 0)
            continue;
        Outline* owner = nullptr;
        for (Outline& outline : outlines) {
            if (owner && outline.area >= owner->area)
                continue;
            // Holes may touch the outline; a point of theirs that doesn't decides.
            for (const auto& segment : contour->GetSegments()) {
                const MbeLocation location =
                    outline.contours.front()->PointLocation(segment->PointOn(segment->GetTMid()));
                if (location == loc_InItem)
                    owner = &outline;
                if (location != loc_OnItem)
                    break;
            }
        }
        if (owner)
            owner->contours.push_back(contour);
    }
    std::vector<SPtr<MbRegion>> regions;
    for (Outline& outline : outlines)
        regions.push_back(new MbRegion(std::move(outline.contours)));
    return regions;
}
