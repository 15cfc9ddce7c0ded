#include "convert/import/geometry/ShellGaps.h"

#include "kernel/EdgeTable.h"

#include <map>

namespace aec {

namespace {

using Index = MbPolygonShell::Index;

// The edges that the missing faces have to have, by their start.
using Rim = std::multimap<Index, Index>;

Rim findRim(const MbPolygonShell& shell)
{
    Rim rim;
    const EdgeTable edges(shell);
    for (Index corner = 0; corner < shell.corners.size(); ++corner)
        if (edges.isOpen(corner))
            rim.emplace(edges.toOf(corner), edges.fromOf(corner));
    return rim;
}

// The shortest way along the rim that begins with its first edge and comes back: where several gaps meet in a corner,
// each is found by itself. Empty when there is no way back.
std::vector<Index> findGap(const Rim& rim)
{
    const auto [start, next] = *rim.begin();
    std::map<Index, Index> cameFrom{{next, start}};
    std::vector<Index> reached{next};
    for (size_t i = 0; i < reached.size() && !cameFrom.count(start); ++i)
        for (auto [edge, end] = rim.equal_range(reached[i]); edge != end; ++edge)
            if (cameFrom.emplace(edge->second, reached[i]).second)
                reached.push_back(edge->second);
    std::vector<Index> gap;
    if (cameFrom.count(start))
        for (Index corner = start; gap.empty() || corner != start; corner = cameFrom[corner])
            gap.push_back(corner);
    std::reverse(gap.begin(), gap.end());
    return gap;
}

bool isFlat(const MbPolygonShell& shell, const MbPolygonShell::Face& face)
{
    MbVector3D normal = shell.GetAreaVector(face);
    normal.Normalize();
    const auto outline = shell.GetOutline(face);
    return std::all_of(outline.begin(), outline.end(), [&](Index corner) {
        return std::abs((shell.points[corner] - shell.points[outline[0]]) * normal) < 0.01;
    });
}

} // namespace

void fillGaps(MbPolygonShell& shell, double greatestPart)
{
    MbPolygonShell filled = shell;
    for (Rim rim = findRim(shell); !rim.empty();) {
        const std::vector<Index> gap = findGap(rim);
        if (gap.size() < 3 || !isFlat(filled, filled.AddFace(gap)))
            return;
        for (size_t i = 0; i < gap.size(); ++i)
            for (auto [edge, end] = rim.equal_range(gap[i]); edge != end; ++edge)
                if (edge->second == gap[(i + 1) % gap.size()]) {
                    rim.erase(edge);
                    break;
                }
    }
    // A single sheet would get a back.
    const double area = filled.GetArea();
    if (filled.IsClosed() && std::abs(filled.GetVolume()) > 0.01 * area &&
        area - shell.GetArea() <= greatestPart * area)
        shell = std::move(filled);
}

} // namespace aec
