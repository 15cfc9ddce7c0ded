#pragma once

#include "model/core/ItemIdSet.h"
#include "model/core/ShapeTypes.h"

#include <optional>

namespace aec {

// Elements of one kind.
struct ElementGroup
{
    TypeCode typeCode;
    CItemIdSet ids;

    ElementGroup(TypeCode code, CItemIdSet elementIds);
    friend bool operator==(const ElementGroup&, const ElementGroup&) = default;
};

enum class ConnectionKind : std::uint32_t
{
    Other = 0,
    TwoGroups = 1,
    Walls = 2,
    Beams = 3,
    Columns = 4,
};

// Elements that are joined: those of one group with each other, or all of them with those of a second group.
struct ConnectedElements
{
    ElementGroup first;
    std::optional<ElementGroup> second;

    bool contains(std::uint32_t id) const;
    CItemIdSet getAllIds() const;
    void removeIds(const CItemIdSet& ids);
    void addIds(TypeCode typeCode, const CItemIdSet& ids); // to the groups of this kind
    void merge(const ConnectedElements& other);

    bool isDegenerate() const; // connects nothing
    ConnectionKind getKind() const;
    bool isSameKind(const ConnectedElements& other) const;
    // Merging keeps who is joined with whom: the same kinds of elements, and each of them in one group only.
    bool canMerge(const ConnectedElements& other) const;

    bool wouldLoseMeaning(const CItemIdSet& ids) const; // without these
    bool connects(const CItemIdSet& ids) const;         // some of these

    friend bool operator==(const ConnectedElements& a, const ConnectedElements& b); // in either order of the groups
};

} // namespace aec
