#pragma once

#include "kernel/Point.h"
#include "model/core/ShapeClass.h"
#include "model/profiles/ProfileItems.h"

#include <map>
#include <optional>
#include <vector>

namespace aec {

class IObjectProvider;

namespace drawing {

// Something that ties pieces of objects together.
class IConstraintShape
{
public:
    virtual ~IConstraintShape() = default;

    virtual std::vector<ConstraintShapeItem> getItems() const = 0;
    virtual void setItems(const std::vector<ConstraintShapeItem>& items) = 0;
    // Gives the items of objects that the map names the new ids. The optional item keeps its own.
    virtual void remapIds(const std::map<std::uint32_t, std::uint32_t>& ids) = 0;
    virtual const std::optional<ConstraintShapeItem>& getOptionalItem() const = 0;
    virtual void setOptionalItem(const std::optional<ConstraintShapeItem>& item) = 0;
    virtual void setFlag(bool flag) = 0;
    virtual bool getFlag() const = 0;
};

// A constraint between objects in plan, with the places of its marks.
class CLogicConstraintShape final
    : public CShapeClass<CLogicConstraintShape, CModelObject, ShapeTypes::LogicConstraintShape>,
      public IConstraintShape
{
public:
    using CShapeClass::CShapeClass;

    std::uint32_t getKind() const { return m_kind; }
    void setKind(std::uint32_t kind) { m_kind = kind; }

    // One for each item, one for all, or fewer; those that are missing lie on the origin.
    const std::vector<MbCartPoint>& getPositions() const { return m_positions; }
    void setPositions(std::vector<MbCartPoint> positions) { m_positions = std::move(positions); }

    std::vector<ConstraintShapeItem> getItems() const override { return m_items; }
    void setItems(const std::vector<ConstraintShapeItem>& items) override { m_items = items; }
    void remapIds(const std::map<std::uint32_t, std::uint32_t>& ids) override;
    void remapIds(const IdMap& ids) override; // items of others stay
    const std::optional<ConstraintShapeItem>& getOptionalItem() const override { return m_optionalItem; }
    void setOptionalItem(const std::optional<ConstraintShapeItem>& item) override { m_optionalItem = item; }
    void setFlag(bool flag) override { m_flag = flag; }
    bool getFlag() const override { return m_flag; }

    bool isSameType(const IModelObject& other) const override;
    // The same items at the same positions, in any order.
    bool isEqualData(const IModelObject& other) const override;
    void copyDataTo(CLogicConstraintShape& target) const;

private:
    std::uint32_t m_kind = 16;
    std::vector<MbCartPoint> m_positions;
    std::vector<ConstraintShapeItem> m_items;
    std::optional<ConstraintShapeItem> m_optionalItem;
    bool m_flag = false;
};

// The constraints all of whose items, or any of them, lie on the given objects.
CItemIdSet findConstraintShapes(const IObjectProvider& provider, const CItemIdSet& objects, bool all);

} // namespace drawing
} // namespace aec
