/*
 * Keeps the data of a constraint between objects in plan: renumbers the objects it refers to,
 * compares and copies it, and finds constraints by their objects. Items and positions are separate
 * lists that belong together by index, so comparison first joins them into pairs.
 */
#include "model/profiles/LogicConstraintShape.h"

#include "base/Assertion.h"
#include "model/storage/IObjectProvider.h"

#include <algorithm>

namespace aec::drawing {

namespace {

using PlacedItem = std::pair<ConstraintShapeItem, MbCartPoint>;

std::vector<PlacedItem> getPlacedItems(const CLogicConstraintShape& shape)
{
    const auto items = shape.getItems();
    std::vector<MbCartPoint> positions = shape.getPositions();
    AEC_ASSERT(items.size() >= positions.size());
    // Three items with one position all get that position; with two positions the third item gets
    // the origin. More positions than items would be cut off here, hence the assertion.
    positions.resize(items.size(), positions.size() == 1 ? positions[0] : MbCartPoint());
    std::vector<PlacedItem> placed;
    for (std::size_t i = 0; i < items.size(); ++i)
        placed.emplace_back(items[i], positions[i]);
    return placed;
}

} // namespace

void CLogicConstraintShape::remapIds(const std::map<std::uint32_t, std::uint32_t>& ids)
{
    // Each item is looked up once by its old id, so a map that swaps 1 and 2 works without one
    // change undoing the other.
    for (ConstraintShapeItem& item : m_items)
        if (const auto found = ids.find(item.objectId); found != ids.end())
            item.objectId = found->second;
}

void CLogicConstraintShape::remapIds(const IdMap& ids)
{
    CModelObject::remapIds(ids);
    // ItemNoName is the answer for an id without a replacement; writing it would lose the
    // reference.
    for (ConstraintShapeItem& item : m_items)
        if (const std::uint32_t id = ids(item.objectId); id != ReservedItemId::ItemNoName)
            item.objectId = id;
}

bool CLogicConstraintShape::isSameType(const IModelObject& other) const
{
    const auto* shape = shapeCast<CLogicConstraintShape>(&other);
    return shape && m_kind == shape->m_kind;
}

bool CLogicConstraintShape::isEqualData(const IModelObject& other) const
{
    const auto* shape = shapeCast<CLogicConstraintShape>(&other);
    if (!shape || m_optionalItem != shape->m_optionalItem || m_flag != shape->m_flag || m_kind != shape->m_kind)
        return false;
    // Comparing the filled-up pairs makes one shared position equal to the same position given for
    // each item.
    const auto mine = getPlacedItems(*this), others = getPlacedItems(*shape);
    return std::is_permutation(mine.begin(), mine.end(), others.begin(), others.end()) &&
           CModelObject::isEqualData(other);
}

void CLogicConstraintShape::copyDataTo(CLogicConstraintShape& target) const
{
    CModelObject::copyDataTo(target);
    target.m_kind = m_kind;
    target.m_positions = m_positions;
    target.m_items = m_items;
    target.m_optionalItem = m_optionalItem;
    target.m_flag = m_flag;
}

CItemIdSet findConstraintShapes(const IObjectProvider& provider, const CItemIdSet& objects, bool all)
{
    CItemIdSet found;
    for (const std::uint32_t id : provider.getIdsByType(CLogicConstraintShape::c_typeCode)) {
        const auto items = shapeCast<CLogicConstraintShape>(provider.get(id))->getItems();
        const auto isGiven = [&](const ConstraintShapeItem& item) { return objects.has(item.objectId); };
        // Without the check for emptiness a constraint with no items would count as found when all
        // is set, because all_of holds for an empty range. The optional item plays no part.
        if (!items.empty() &&
            (all ? std::all_of(items.begin(), items.end(), isGiven) : std::any_of(items.begin(), items.end(), isGiven)))
            found.insert(id);
    }
    return found;
}

} // namespace aec::drawing
