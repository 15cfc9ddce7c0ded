/*
 * Hashes points into cubic cells and chains those of one slot through arrays of indices. Add
 * searches the cells around a point and returns the first match it meets, not the nearest, or else
 * appends the point. Nothing is removed or reordered, so indices stay valid when the slots grow.
 */
#pragma once

#include "kernel/Point3D.h"

#include <cstdint>
#include <vector>

// Gives equal numbers to points that lie within a tolerance of each other. The first point of a place stays as it is.
class PointTable
{
public:
    using Index = std::uint32_t;

    explicit PointTable(double tolerance, size_t expected = 0) : m_tolerance(tolerance), m_cell(1000 * tolerance)
    {
        m_points.reserve(expected);
        m_next.reserve(expected);
        size_t size = 64;
        // Stays a power of two, as the mask in slotOf needs: 100 expected points give 256 slots.
        while (size < 2 * expected)
            size *= 2;
        m_heads.assign(size, None);
    }

    Index Add(const MbCartPoint3D& point)
    {
        // A point near the wall of its cell may have its equal in the next one.
        const auto low = cellOf(point - MbVector3D(m_tolerance, m_tolerance, m_tolerance));
        const auto high = cellOf(point + MbVector3D(m_tolerance, m_tolerance, m_tolerance));
        for (auto x = low.x; x <= high.x; ++x)
            for (auto y = low.y; y <= high.y; ++y)
                for (auto z = low.z; z <= high.z; ++z)
                    for (Index i = m_heads[slotOf({x, y, z})]; i != None; i = m_next[i])
                        if (m_points[i].DistanceToPoint2(point) <= m_tolerance * m_tolerance)
                            return i;

        // Must come before head is taken, because growing replaces the slots it refers to.
        if (m_points.size() >= m_heads.size())
            grow();
        const auto index = Index(m_points.size());
        Index& head = m_heads[slotOf(cellOf(point))];
        m_points.push_back(point);
        m_next.push_back(head);
        return head = index;
    }

    // Add may move the points in memory, so references to single ones last only until the next
    // call.
    const std::vector<MbCartPoint3D>& GetPoints() const { return m_points; }

private:
    static constexpr Index None = 0xFFFFFFFF;
    struct Cell
    {
        std::int64_t x, y, z;
    };

    Cell cellOf(const MbCartPoint3D& p) const
    {
        const auto cell = [this](double value) {
            // The clamp keeps the value within 64 bits, beyond which the conversion is undefined.
            return std::int64_t(std::floor(std::clamp(value / m_cell, -9e18, 9e18)));
        };
        return {cell(p.x), cell(p.y), cell(p.z)};
    }
    size_t slotOf(const Cell& cell) const
    {
        std::uint64_t hash = std::uint64_t(cell.x) * 0x9E3779B97F4A7C15 ^ std::uint64_t(cell.y) * 0xC2B2AE3D27D4EB4F ^
                             std::uint64_t(cell.z) * 0x165667B19E3779F9;
        // The mask keeps only low bits, so the high ones are mixed in first.
        hash ^= hash >> 32;
        return hash & (m_heads.size() - 1);
    }
    void grow()
    {
        m_heads.assign(2 * m_heads.size(), None);
        // Relinks every point from scratch; the old links are overwritten unread.
        for (Index i = 0; i < m_points.size(); ++i) {
            Index& head = m_heads[slotOf(cellOf(m_points[i]))];
            m_next[i] = head;
            head = i;
        }
    }

    double m_tolerance;
    // With a tolerance of 0.001 a cell is 1 wide and the search box 0.002, so mostly one cell is
    // searched, and eight near a corner.
    double m_cell;
    std::vector<MbCartPoint3D> m_points;
    std::vector<Index> m_next;
    std::vector<Index> m_heads;
};
