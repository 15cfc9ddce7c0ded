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

SPtr<MbRegion> MpGraph::GetRegion() const
{
    if (m_loops.empty())
        return nullptr;
    std::vector<SPtr<MbContour>> contours;
    for (const MpLoop& loop : m_loops)
        contours.push_back(loop.GetContour());
    return new MbRegion(std::move(contours), false);
}

// The curves are cut where they meet, and the space left of every edge is followed round. Edges with the same space on
// both sides (overrunning ends, bridges between islands) bound nothing and are left out. Of the loops that remain,
// those that run counter-clockwise enclose a space, and those that run clockwise go round an island.
MbEnclosures::MbEnclosures(std::span<const SPtr<MbCurve>> curves, double eps) : m_eps(eps)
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

    const auto toLoop = [&](const MbArrangement::Loop& loop, const SPtr<MbContour>& contour) {
        std::vector<MpLoop::Edge> senses;
        for (const auto& half : loop) {
            const auto& uses = edges[half.edge].uses;
            senses.push_back({std::all_of(uses.begin(), uses.end(),
                                          [&](const auto& use) { return use.sameSense == half.forward; })});
        }
        return MpLoop(contour, std::move(senses));
    };
    std::vector<std::pair<MbCartPoint, MpLoop>> islands; // with a point on each
    for (const auto& loop : arrangement.Link(halves)) {
        const SPtr<MbContour> contour = arrangement.ToContour(loop);
        contour->RemoveGaps(MB_MAXDOUBLE, true); // which the tolerance has left
        const double area = contour->GetArea();
        if (area > 0)
            m_spaces.push_back({toLoop(loop, contour), contour->GetGabarit(), area, {}});
        else
            islands.emplace_back(edges[loop.front().edge].Middle(), toLoop(loop, contour));
    }
    std::sort(m_spaces.begin(), m_spaces.end(), [](const Space& a, const Space& b) { return a.area < b.area; });
    for (auto& [point, island] : islands)
        if (const Space* space = FindSpace(point, -island.GetContour()->GetArea()))
            m_spaces[space - m_spaces.data()].islands.push_back(std::move(island));
}

const MbEnclosures::Space* MbEnclosures::FindSpace(const MbCartPoint& point, double islandArea) const
{
    const auto found = std::find_if(m_spaces.begin(), m_spaces.end(), [&](const Space& space) {
        return space.area > islandArea && space.rect.Contains(point) &&
               space.outline.GetContour()->PointLocation(point, m_eps) == loc_InItem;
    });
    return found == m_spaces.end() ? nullptr : &*found;
}

MpGraph MbEnclosures::Find(const MbCartPoint& point) const
{
    const Space* space = FindSpace(point);
    if (!space)
        return MpGraph();
    std::vector<MpLoop> loops{space->outline};
    loops.insert(loops.end(), space->islands.begin(), space->islands.end());
    return MpGraph(std::move(loops));
}

MpGraph EncloseContoursBuilder(std::span<const SPtr<MbCurve>> curves, const MbCartPoint& point, double eps)
{
    return MbEnclosures(curves, eps).Find(point);
}
