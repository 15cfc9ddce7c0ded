#pragma once

#include "model/core/ItemIdSet.h"
#include "model/core/ShapeTypes.h"

#include <functional>
#include <vector>

namespace aec {

class IModelObject;
class IObjectProvider;

// Selects from a set of ids by what their objects are and where they stand. Ids without an object are never selected.
class IShapesIdFilter
{
public:
    virtual ~IShapesIdFilter() = default;

    // Objects of at least one of the types, or of none of them.
    virtual CItemIdSet selectOfTypes(const CItemIdSet& ids, const std::vector<TypeCode>& types) const = 0;
    virtual CItemIdSet selectNotOfTypes(const CItemIdSet& ids, const std::vector<TypeCode>& types) const = 0;

    // Objects that stand on the level, electrical ones that own such an object, and those that belong to every level:
    // axes, sections, facades and dimensions.
    virtual CItemIdSet selectOnLevel(std::uint32_t levelId, const CItemIdSet& ids) const = 0;
    // Objects on the level, and those of other levels that begin or end at its height; or that its height runs through,
    // their ends included. Nothing when there is no such level.
    virtual CItemIdSet selectTouchingLevel(std::uint32_t levelId, const CItemIdSet& ids) const = 0;
    // A route passes every level from the one below its lowest point to the one below its highest.
    virtual CItemIdSet selectCrossingLevel(std::uint32_t levelId, const CItemIdSet& ids) const = 0;

    virtual bool allOfType(TypeCode type, const CItemIdSet& ids) const = 0;
};

// The provider must outlive the filter.
class CShapesIdFilter final : public IShapesIdFilter
{
public:
    explicit CShapesIdFilter(const IObjectProvider& provider) : m_provider(provider) {}

    CItemIdSet selectOfTypes(const CItemIdSet& ids, const std::vector<TypeCode>& types) const override;
    CItemIdSet selectNotOfTypes(const CItemIdSet& ids, const std::vector<TypeCode>& types) const override;
    CItemIdSet selectOnLevel(std::uint32_t levelId, const CItemIdSet& ids) const override;
    CItemIdSet selectTouchingLevel(std::uint32_t levelId, const CItemIdSet& ids) const override;
    CItemIdSet selectCrossingLevel(std::uint32_t levelId, const CItemIdSet& ids) const override;
    bool allOfType(TypeCode type, const CItemIdSet& ids) const override;

    // As selectOnLevel for several levels, without what only owns an object there.
    CItemIdSet selectOnLevels(const CItemIdSet& levelIds, const CItemIdSet& ids) const;

private:
    using Condition = std::function<bool(const IModelObject&)>;

    CItemIdSet select(const CItemIdSet& ids, const Condition& isSelected) const;
    std::vector<double> getLevelElevations() const; // ascending

    const IObjectProvider& m_provider;
};

// All that is lost without the level.
CItemIdSet findObjectsOnLevel(std::uint32_t levelId, const IObjectProvider& objects);

} // namespace aec
