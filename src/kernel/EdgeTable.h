#pragma once

#include "kernel/PolygonShell.h"

// Finds the faces that meet along an edge. Every corner stands for the edge that leaves it in its loop; the corners
// that leave one point are chained.
class EdgeTable
{
public:
    using Index = MbPolygonShell::Index;
    static constexpr Index None = 0xFFFFFFFF;

    explicit EdgeTable(const MbPolygonShell& shell)
        : m_shell(shell), m_heads(shell.points.size(), None), m_edges(shell.corners.size(), {None, None, None})
    {
        for (Index i = 0; i < shell.faces.size(); ++i)
            forEachLoop(i, [&](Index begin, Index end) {
                for (Index corner = begin; corner < end; ++corner) {
                    Index& head = m_heads[shell.corners[corner]];
                    m_edges[corner] = {shell.corners[corner + 1 == end ? begin : corner + 1], i, head};
                    head = corner;
                }
            });
    }

    Index fromOf(Index corner) const { return m_shell.corners[corner]; }
    Index toOf(Index corner) const { return m_edges[corner].to; }
    Index faceOf(Index corner) const { return m_edges[corner].face; }

    template <class Visit>
    void forEachCorner(Index face, Visit visit) const
    {
        forEachLoop(face, [&](Index begin, Index end) {
            for (Index corner = begin; corner < end; ++corner)
                visit(corner);
        });
    }

    // More faces run along the edge this way than the other way. Corners that no face uses are not open.
    bool isOpen(Index corner) const
    {
        const Index from = fromOf(corner), to = toOf(corner);
        return to != None && find(from, to).count > find(to, from).count;
    }
    bool isClosed() const
    {
        for (Index corner = 0; corner < m_edges.size(); ++corner) {
            const Index from = fromOf(corner), to = toOf(corner);
            if (to != None && find(from, to).count != find(to, from).count)
                return false;
        }
        return true;
    }

    // The other edge, where exactly two faces meet and agree on what is outside.
    Index findNeighbour(Index corner) const
    {
        const Found same = find(fromOf(corner), toOf(corner)), other = find(toOf(corner), fromOf(corner));
        return same.count == 1 && other.count == 1 ? other.corner : None;
    }

    // The other edge, where exactly two faces meet, whichever way they run.
    Index findEitherNeighbour(Index corner) const
    {
        const Found same = find(fromOf(corner), toOf(corner), corner), other = find(toOf(corner), fromOf(corner));
        return same.count + other.count != 1 ? None : same.count == 1 ? same.corner : other.corner;
    }

private:
    struct Edge
    {
        Index to, face, next;
    };
    struct Found
    {
        Index corner = None;
        int count = 0;
    };

    Found find(Index from, Index to, Index except = None) const
    {
        Found found;
        for (Index corner = m_heads[from]; corner != None; corner = m_edges[corner].next)
            if (m_edges[corner].to == to && corner != except) {
                found.corner = corner;
                ++found.count;
            }
        return found;
    }

    template <class Visit>
    void forEachLoop(Index face, Visit visit) const
    {
        const auto& [firstLoop, loopsCount, tag] = m_shell.faces[face];
        Index begin = firstLoop == 0 ? 0 : m_shell.loopEnds[firstLoop - 1];
        for (Index loop = firstLoop; loop < firstLoop + loopsCount; ++loop) {
            visit(begin, m_shell.loopEnds[loop]);
            begin = m_shell.loopEnds[loop];
        }
    }

    const MbPolygonShell& m_shell;
    std::vector<Index> m_heads;
    std::vector<Edge> m_edges;
};
