#include "kernel/Graph.h"

#include "kernel/Arrangement.h"

namespace {

// A contour stands for its segments, which take its name.
void addSimple(const SPtr<MbCurve>& curve, std::vector<SPtr<MbCurve>>& simple)
{
    if (curve->IsA() != pt_Contour) {
        simple.push_back(curve);
        return;
    }
    for (const auto& segment : static_cast<const MbContour&>(*curve).GetSegments()) {
        SPtr<MbCurve> copy = segment->Duplicate();
        copy->SetCurveName(curve->GetCurveName());
        addSimple(copy, simple);
    }
}

} // namespace

// The curves are cut where they meet, and the space left of every edge is followed round. Edges with the same space on
// both sides (overrunning ends, bridges between islands) bound nothing and are left out. Of the loops that remain,
// those that run counter-clockwise enclose a space, and those that run clockwise go round an island.
MpGraph EncloseContoursBuilder(std::span<const SPtr<MbCurve>> curves, const MbCartPoint& point, double eps)
{
    std::vector<SPtr<MbCurve>> simple;
    simple.reserve(curves.size());
    for (const auto& curve : curves)
        addSimple(curve, simple);
    const MbArrangement arrangement(simple, eps);
    const auto& edges = arrangement.GetEdges();

    std::vector<MbArrangement::Half> halves;
    for (size_t i = 0; i < edges.size(); ++i)
        for (const bool forward : {true, false})
            halves.push_back({i, forward});
    constexpr size_t none = -1;
    std::vector<size_t> loopOf[2] = {std::vector(edges.size(), none), std::vector(edges.size(), none)};
    const auto all = arrangement.Link(halves);
    for (size_t i = 0; i < all.size(); ++i)
        for (const auto& half : all[i])
            loopOf[half.forward][half.edge] = i;
    std::erase_if(halves, [&](const auto& half) { return loopOf[0][half.edge] == loopOf[1][half.edge]; });

    struct Found
    {
        MbArrangement::Loop loop;
        SPtr<MbContour> contour;
        double area;
        MbRect rect;
    };
    std::vector<Found> spaces, islands;
    for (auto& loop : arrangement.Link(halves)) {
        SPtr<MbContour> contour = arrangement.ToContour(loop);
        const double area = contour->GetArea();
        const MbRect rect = contour->GetGabarit();
        (area > 0 ? spaces : islands).push_back({std::move(loop), std::move(contour), area, rect});
    }
    std::sort(spaces.begin(), spaces.end(), [](const Found& a, const Found& b) { return a.area < b.area; });
    const auto spaceAround = [&](const MbCartPoint& p) {
        return std::find_if(spaces.begin(), spaces.end(), [&](const Found& space) {
            return space.rect.Contains(p) && space.contour->PointLocation(p, eps) == loc_InItem;
        });
    };
    const auto own = spaceAround(point);
    if (own == spaces.end())
        return MpGraph();

    const auto toLoop = [&](const Found& found) {
        std::vector<MpLoop::Edge> senses;
        for (const auto& half : found.loop) {
            const auto& uses = edges[half.edge].uses;
            senses.push_back({std::all_of(uses.begin(), uses.end(),
                                          [&](const auto& use) { return use.sameSense == half.forward; })});
        }
        return MpLoop(found.contour, std::move(senses));
    };
    std::vector<MpLoop> loops{toLoop(*own)};
    for (const Found& island : islands)
        if (const MbCartPoint p = edges[island.loop.front().edge].Middle();
            own->rect.Contains(p) && spaceAround(p) == own)
            loops.push_back(toLoop(island));
    return MpGraph(std::move(loops));
}
