/*
 * Keeps the leaves of a door style in order, derives their common kind and compares styles. The
 * common kind depends on the order that setLeafs establishes, because it looks at leaves by
 * position.
 */
#include "model/openings/DoorStyleDesc.h"

#include "aecmath/Precise.h"
#include "hostapi/IMui.h"

#include <algorithm>

namespace aec {

using aecmath::isEqual;

std::wstring getLeafKindName(const IMui& texts, eDoorLeafKind kind)
{
    // Sliding, with the value 3, gives text 960; UserDefined lies beyond Undefined and gives 717.
    constexpr std::uint32_t folding = 957, other = 717; // the other kinds follow the first one
    return texts.getText(kind <= eDoorLeafKind::Undefined ? folding + std::uint32_t(kind) : other);
}

bool operator==(const DoorLeafDesc& a, const DoorLeafDesc& b)
{
    return isEqual(a.start, b.start, Math::paramAccuracy) && isEqual(a.end, b.end, Math::paramAccuracy) &&
           a.side == b.side && a.flag == b.flag && a.kind == b.kind;
}

// Duplicates are dropped before sorting, so the order of the input decides which leaf stays: of
// starts 0.5, 0 and 0.5 the first and second remain, ordered as 0, 0.5.
void CDoorStyleDesc::setLeafs(const std::vector<DoorLeafDesc>& leafs)
{
    std::vector<DoorLeafDesc> ordered;
    for (const DoorLeafDesc& leaf : leafs) {
        const auto isAtStart = [&](const DoorLeafDesc& o) { return isEqual(o.start, leaf.start, Math::paramAccuracy); };
        if (std::none_of(ordered.begin(), ordered.end(), isAtStart))
            ordered.push_back(leaf);
    }
    std::sort(ordered.begin(), ordered.end(),
              [](const DoorLeafDesc& a, const DoorLeafDesc& b) { return a.start < b.start; });
    m_leafs = std::move(ordered);
}

std::optional<eDoorLeafKind> CDoorStyleDesc::getCommonLeafKind() const
{
    if (m_leafs.size() == 1)
        return m_leafs[0].kind;
    // The leaf that starts first must have side 0 and the next another side; sides 1 and 0 give
    // nothing. With three leaves, the kind of the third isn't considered.
    const bool isPair = (m_leafs.size() == 2 || m_leafs.size() == 3) && m_leafs[0].side == 0 && m_leafs[1].side != 0 &&
                        m_leafs[0].kind == m_leafs[1].kind;
    return isPair ? std::optional(m_leafs[0].kind) : std::nullopt;
}

bool operator==(const CDoorStyleDesc& a, const CDoorStyleDesc& b)
{
    // Starts are compared with a tolerance, so leaves that count as equal may still be sorted
    // differently; hence a permutation is enough. Different numbers of leaves are unequal.
    return a.isSame(b) && std::is_permutation(a.m_leafs.begin(), a.m_leafs.end(), b.m_leafs.begin(), b.m_leafs.end()) &&
           isEqual(a.leaf.depth, b.leaf.depth) && isEqual(a.leaf.depthAddition, b.leaf.depthAddition) &&
           a.lining.isPresent == b.lining.isPresent && isEqual(a.lining.thickness, b.lining.thickness) &&
           isEqual(a.lining.depth, b.lining.depth) && a.threshold.isPresent == b.threshold.isPresent &&
           isEqual(a.threshold.thickness, b.threshold.thickness) && a.casing.kind == b.casing.kind &&
           isEqual(a.casing.depth, b.casing.depth) && isEqual(a.casing.thickness, b.casing.thickness) &&
           a.transom.kind == b.transom.kind && isEqual(a.transom.offset, b.transom.offset) &&
           isEqual(a.transom.thickness, b.transom.thickness);
}

} // namespace aec
