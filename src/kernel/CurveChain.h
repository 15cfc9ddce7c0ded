/*
 * Maps one running parameter onto a list of segments and back, so that several curves can be
 * evaluated, measured, searched and cut like a single one. The whole part of the parameter picks
 * the segment, and the fraction runs over that segment's own range. Find makes this step and
 * Parameter undoes it; evaluation, lengths and the nearest point rest on these two. No geometry is
 * kept here: the segments are read from the caller's list, and only the pieces that Trimmed hands
 * out are ever turned round.
 */
#pragma once

#include "kernel/RefItem.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>
#include <vector>

// What plane and space contours have in common: the segments seen as one curve with the parameters 0..n. Parameters
// outside go on round a closed chain and along the end segments of an open one.
template <class Curve>
class CurveChain
{
public:
    CurveChain(const std::vector<SPtr<Curve>>& segments, bool closed) : m_segments(segments), m_closed(closed) {}

    // The segment that holds t, and the parameter on it.
    std::pair<size_t, double> Find(double t) const
    {
        // Index 0 names no segment here, so callers must test for an empty chain before they use
        // it.
        if (m_segments.empty())
            return {0, 0};
        const double count = double(m_segments.size());
        // With 4 segments, -0.5 becomes 3.5, halfway along the last one. A t equal to the count is
        // not wrapped: it stays the end of the last segment instead of becoming the start of the
        // first.
        if (m_closed && (t < 0 || t > count))
            t -= std::floor(t / count) * count;
        const size_t index = t <= 0 ? 0 : size_t(std::min(std::floor(t), count - 1));
        const Curve& segment = *m_segments[index];
        const double part = t - double(index), from = segment.GetTMin(), to = segment.GetTMax();
        // The part leaves 0..1 only on the end segments of an open chain. At exactly 1 the end
        // itself is returned, so that rounding can't shift it.
        return {index, part == 1 ? to : from + part * (to - from)};
    }

    double Parameter(size_t index, double own) const
    {
        const Curve& segment = *m_segments[index];
        return double(index) + (own - segment.GetTMin()) / Range(segment);
    }

    auto PointOn(double t) const
    {
        using Point = decltype(m_segments.front()->PointOn(0));
        const auto [index, own] = Find(t);
        return m_segments.empty() ? Point() : m_segments[index]->PointOn(own);
    }
    auto FirstDer(double t) const
    {
        using Vector = decltype(m_segments.front()->FirstDer(0));
        const auto [index, own] = Find(t);
        // A step of 1 in t crosses the segment's whole range, so the derivative grows by that
        // range, and the second one by its square.
        return m_segments.empty() ? Vector() : m_segments[index]->FirstDer(own) * Range(*m_segments[index]);
    }
    auto SecondDer(double t) const
    {
        using Vector = decltype(m_segments.front()->SecondDer(0));
        const auto [index, own] = Find(t);
        return m_segments.empty() ? Vector()
                                  : m_segments[index]->SecondDer(own) * std::pow(Range(*m_segments[index]), 2);
    }

    // From the start; negative before it.
    double LengthTo(double t) const
    {
        if (m_segments.empty())
            return 0;
        const double count = double(m_segments.size());
        double length = 0;
        // In a closed chain of 4, t = -0.5 counts as -1 turn plus the length up to 3.5. The inner
        // call gets exactly the count, which doesn't enter this branch again.
        if (m_closed && (t < 0 || t > count)) {
            const double turns = std::floor(t / count);
            length = turns * LengthTo(count);
            t -= turns * count;
        }
        const auto [index, own] = Find(t);
        for (size_t i = 0; i < index; ++i)
            length += m_segments[i]->GetMetricLength();
        const double start = m_segments[index]->GetTMin(), part = m_segments[index]->CalculateLength(start, own);
        return own < start ? length - part : length + part;
    }

    // Moves t by a length, which may be negative. Returns false and leaves t alone if the chain is
    // empty or has no length.
    bool DistanceAlong(double& t, double length) const
    {
        const double count = double(m_segments.size()), whole = LengthTo(count);
        if (!(whole > 0))
            return false;
        double rest = LengthTo(t) + length, turns = 0;
        // Whole turns are set aside and added to t again at the end. With segments of 3 and 5,
        // going 10 from the start leaves 1 turn and a rest of 2, on the first segment.
        if (m_closed && (rest < 0 || rest > whole)) {
            turns = std::floor(rest / whole);
            rest -= turns * whole;
        }
        size_t last = m_segments.size() - 1, index = 0; // the last one with a length takes what lies beyond
        // Ends in time, because a positive whole length means that some segment has one.
        while (m_segments[last]->GetMetricLength() == 0)
            --last;
        // Segments without length are passed over, since no distance could be covered on them. A
        // negative rest stops at the first one that has length and runs backwards from its start.
        for (; index < last; ++index) {
            const double own = m_segments[index]->GetMetricLength();
            if (own > 0 && rest < own)
                break;
            rest -= own;
        }
        double own = m_segments[index]->GetTMin();
        m_segments[index]->DistanceAlong(own, rest, 1);
        t = Parameter(index, own) + turns * count;
        return true;
    }

    // `project` gives the parameter of the nearest point on one segment, which may be taken prolonged.
    template <class Point, class Project>
    double Nearest(const Point& point, bool extended, const Project& project) const
    {
        double best = 0, least = std::numeric_limits<double>::max();
        const bool open = extended && !m_closed;
        for (size_t i = 0; i < m_segments.size(); ++i) {
            const Curve& segment = *m_segments[i];
            const bool first = open && i == 0, last = open && i + 1 == m_segments.size();
            // Only the outer ends of an open chain may be prolonged. A result beyond an inner end
            // is sought again within the segment.
            double own = project(segment, first || last);
            if ((own < segment.GetTMin() && !first) || (own > segment.GetTMax() && !last))
                own = project(segment, false);
            // Of equally near segments the first one wins, as the comparison is strict.
            if (const double distance = segment.PointOn(own).DistanceToPoint2(point); distance < least) {
                least = distance;
                best = Parameter(i, own);
            }
        }
        return best;
    }

    // The pieces from t1 to t2 in order.
    std::vector<SPtr<Curve>> Trimmed(double t1, double t2, int sense) const
    {
        std::vector<SPtr<Curve>> pieces;
        if (m_segments.empty() || t1 == t2)
            return pieces;
        const double count = double(m_segments.size());
        if (m_segments.size() == 1) {
            const Curve& only = *m_segments.front();
            const double from = only.GetTMin();
            if (SPtr<Curve> piece = only.Trimmed(from + t1 * Range(only), from + t2 * Range(only), sense))
                pieces.push_back(std::move(piece));
            return pieces;
        }
        // The sense counts only for a closed chain; in an open one the order of t1 and t2 decides.
        // Going backwards means cutting forwards, then reversing both the order and each piece.
        if (m_closed ? sense < 0 : t2 < t1) {
            pieces = Trimmed(t2, t1, 1);
            std::reverse(pieces.begin(), pieces.end());
            for (const auto& piece : pieces)
                piece->Inverse();
            return pieces;
        }
        if (m_closed) {
            const bool whole = std::abs(t2 - t1) >= count;
            // Brings t1 into the first turn and t2 to less than one turn after it, unless a whole
            // turn was asked for. With 4 segments, 3.5 to 0.5 becomes 3.5 to 4.5.
            t1 -= std::floor(t1 / count) * count;
            t2 = whole ? t1 + count : t2 - std::floor((t2 - t1) / count) * count;
        }
        // Each round ends at the next joint or at t2. In an open chain the first and last segments
        // also take what lies before 0 and beyond the count, in one piece.
        for (double from = t1, to; from < t2; from = to) {
            if (m_closed)
                to = std::min(t2, std::floor(from) + 1);
            else
                to = from >= count - 1 ? t2 : std::min(t2, std::max(std::floor(from) + 1, 1.0));
            // Find would take the count for the end of the last segment, but here the first one
            // begins.
            const auto [index, own] = Find(m_closed && from >= count ? from - count : from);
            const Curve& segment = *m_segments[index];
            if (SPtr<Curve> piece = segment.Trimmed(own, own + (to - from) * Range(segment), 1))
                pieces.push_back(std::move(piece));
        }
        return pieces;
    }

private:
    static double Range(const Curve& segment) { return segment.GetTMax() - segment.GetTMin(); }

    // A reference, so the list must outlive the chain.
    const std::vector<SPtr<Curve>>& m_segments;
    bool m_closed;
};
