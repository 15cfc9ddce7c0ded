#pragma once

#include "kernel/Cube.h"

#include <numeric>
#include <vector>

namespace aecmath {

// Finds those of many boxes that touch another one, or hold a point, without a look at all of them. Answers with their
// places in the list from which the tree was made.
//
// The places are kept in one row, halved again and again at the median of the longest side of what lies there. Each
// node knows the box round its part of the row; its children are 2n + 1 and 2n + 2.
class BoxTree
{
public:
    BoxTree() = default;
    explicit BoxTree(std::vector<MbCube> boxes) : m_boxes(std::move(boxes)), m_order(m_boxes.size())
    {
        std::iota(m_order.begin(), m_order.end(), std::size_t(0));
        build(0, 0, m_order.size());
    }

    template <class Visit>
    void forEachTouching(const MbCube& box, double eps, const Visit& visit) const
    {
        visitNode(0, 0, m_order.size(), box, eps, visit);
    }
    template <class Visit>
    void forEachAt(const MbCartPoint3D& point, double eps, const Visit& visit) const
    {
        forEachTouching({point, point}, eps, visit);
    }

private:
    static constexpr std::size_t c_leafSize = 4;

    void build(std::size_t node, std::size_t begin, std::size_t end)
    {
        if (node >= m_nodes.size())
            m_nodes.resize(node + 1);
        MbCube around, centres;
        for (std::size_t i = begin; i < end; ++i) {
            around |= m_boxes[m_order[i]];
            centres |= m_boxes[m_order[i]].Centre();
        }
        m_nodes[node] = around;
        if (end - begin <= c_leafSize)
            return;
        const double x = centres.GetLengthX(), y = centres.GetLengthY(), z = centres.GetLengthZ();
        const auto side = x >= y && x >= z ? &MbCartPoint3D::x : y >= z ? &MbCartPoint3D::y : &MbCartPoint3D::z;
        const std::size_t middle = (begin + end) / 2;
        std::nth_element(
            m_order.begin() + begin, m_order.begin() + middle, m_order.begin() + end,
            [&](std::size_t a, std::size_t b) { return m_boxes[a].Centre().*side < m_boxes[b].Centre().*side; });
        build(2 * node + 1, begin, middle);
        build(2 * node + 2, middle, end);
    }

    template <class Visit>
    void visitNode(std::size_t node, std::size_t begin, std::size_t end, const MbCube& box, double eps,
                   const Visit& visit) const
    {
        if (begin == end || !m_nodes[node].IsIntersect(box, eps))
            return;
        if (end - begin <= c_leafSize) {
            for (std::size_t i = begin; i < end; ++i)
                if (m_boxes[m_order[i]].IsIntersect(box, eps))
                    visit(m_order[i]);
            return;
        }
        const std::size_t middle = (begin + end) / 2;
        visitNode(2 * node + 1, begin, middle, box, eps, visit);
        visitNode(2 * node + 2, middle, end, box, eps, visit);
    }

    std::vector<MbCube> m_boxes;
    std::vector<std::size_t> m_order;
    std::vector<MbCube> m_nodes;
};

} // namespace aecmath
