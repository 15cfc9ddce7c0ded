/*
 * Reads the levels once, sorts them by height and answers searches from that copy, so a level
 * added or moved later shows only in a new index.
 */
#include "model/elements/LevelIndex.h"

#include "model/elements/Level.h"
#include "model/storage/ObjectSet.h"

#include <algorithm>

namespace aec {

CLevelIndex::CLevelIndex(const IObjectProvider& objects)
{
    for (const IModelObject* object : CObjectSet(objects, CObjectSet::Content::All, {drawing::CLevel::c_typeCode}))
        m_levels.push_back({object->getId(), static_cast<const drawing::CLevel*>(object)->getElevation()});
    // The binary search in findLevel needs this order; levels at one height keep the order in
    // which they were read.
    std::ranges::stable_sort(m_levels, {}, &Level::elevation);
}

CLevelIndex::Level CLevelIndex::findLevel(double height) const
{
    // With levels at 0, 3000 and 6000, a height of 3000 finds 3000, 2999 finds 0, and -500 falls
    // back to the lowest.
    const auto above = std::ranges::upper_bound(m_levels, height, {}, &Level::elevation);
    return above == m_levels.begin() ? getLowestLevel() : *std::prev(above);
}

CLevelIndex::Level CLevelIndex::getLowestLevel() const
{
    return m_levels.empty() ? Level{ReservedItemId::ItemNoName, 0} : m_levels.front();
}

std::vector<CLevelIndex::Level> CLevelIndex::getLevelsBetween(double bottom, double top) const
{
    std::vector<Level> levels;
    // From 0 to 6000 those same levels give 3000 and 6000, without the one at 0.
    std::ranges::copy_if(m_levels, std::back_inserter(levels),
                         [&](const Level& level) { return level.elevation > bottom && level.elevation <= top; });
    return levels;
}

} // namespace aec
