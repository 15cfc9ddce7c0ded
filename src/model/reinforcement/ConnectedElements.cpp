/*
 * Does the set arithmetic on element ids that tells whether a record still joins anything. One
 * group needs at least two ids, and two groups need an id on both sides. removeIds and merge don't
 * check this themselves, so a caller asks isDegenerate after a removal and canMerge before a
 * merge.
 */
#include "model/reinforcement/ConnectedElements.h"

#include "base/Assertion.h"
#include "model/core/ObjectIdentity.h"

namespace aec {

namespace {

void checkIds(const CItemIdSet& ids)
{
    for (const std::uint32_t id : ids)
        AEC_ASSERT(id != ReservedItemId::ItemNoName);
}

// As the two kinds of elements, whichever is named first.
std::pair<TypeCode, TypeCode> getTypeCodes(const ConnectedElements& elements)
{
    // A lone group counts as both, so walls alone give the same pair as walls joined with walls.
    // That is why canMerge compares getKind as well.
    const TypeCode first = elements.first.typeCode, second = elements.second ? elements.second->typeCode : first;
    return std::minmax(first, second);
}

} // namespace

ElementGroup::ElementGroup(TypeCode code, CItemIdSet elementIds) : typeCode(code), ids(std::move(elementIds))
{
    checkIds(ids);
}

bool ConnectedElements::contains(std::uint32_t id) const
{
    return first.ids.has(id) || (second && second->ids.has(id));
}

CItemIdSet ConnectedElements::getAllIds() const
{
    return second ? first.ids | second->ids : first.ids;
}

void ConnectedElements::removeIds(const CItemIdSet& ids)
{
    first.ids -= ids;
    if (second)
        second->ids -= ids;
}

void ConnectedElements::addIds(TypeCode typeCode, const CItemIdSet& ids)
{
    checkIds(ids);
    if (first.typeCode == typeCode)
        first.ids |= ids;
    // Not an else: when both groups are of this kind, both get the ids. Ids of a kind that neither
    // group has are dropped.
    if (second && second->typeCode == typeCode)
        second->ids |= ids;
}

void ConnectedElements::merge(const ConnectedElements& other)
{
    addIds(other.first.typeCode, other.first.ids);
    if (other.second)
        addIds(other.second->typeCode, other.second->ids);
}

bool ConnectedElements::isDegenerate() const
{
    return second ? first.ids.empty() || second->ids.empty() : first.ids.size() < 2;
}

ConnectionKind ConnectedElements::getKind() const
{
    if (second)
        return ConnectionKind::TwoGroups;
    return first.typeCode == ShapeTypes::Column.code ? ConnectionKind::Columns
           : first.typeCode == ShapeTypes::Wall.code ? ConnectionKind::Walls
           : first.typeCode == ShapeTypes::Beam.code ? ConnectionKind::Beams
                                                     : ConnectionKind::Other;
}

bool ConnectedElements::isSameKind(const ConnectedElements& other) const
{
    // Single groups of kind Other match here whatever their type codes, while canMerge compares
    // the codes too.
    return getKind() == other.getKind() && (!second || getTypeCodes(*this) == getTypeCodes(other));
}

bool ConnectedElements::canMerge(const ConnectedElements& other) const
{
    const auto [low, high] = getTypeCodes(*this);
    // With two groups of one kind, addIds would put the new ids on both sides, so such records are
    // not merged.
    return getKind() == other.getKind() && getTypeCodes(*this) == getTypeCodes(other) && (!second || low != high);
}

bool ConnectedElements::wouldLoseMeaning(const CItemIdSet& ids) const
{
    // Of walls {1, 2, 3}, losing {1, 2} leaves one wall without a partner, so true; losing {1}
    // leaves two, so false.
    return second ? ids.includes(first.ids) || ids.includes(second->ids) : (first.ids - ids).size() <= 1;
}

bool ConnectedElements::connects(const CItemIdSet& ids) const
{
    return second ? ids.intersects(first.ids) && ids.intersects(second->ids) : ids.intersection(first.ids).size() >= 2;
}

bool operator==(const ConnectedElements& a, const ConnectedElements& b)
{
    return (a.first == b.first && a.second == b.second) ||
           (a.second && b.second && a.first == *b.second && *a.second == b.first);
}

} // namespace aec
