/*
 * Holds an ordered list of shared items with their names and is an item itself, so that one model
 * can stand inside another.
 */
#pragma once

#include "kernel/Item.h"
#include "kernel/Name.h"

#include <vector>

// Bodies under names, in a lasting order.
class MbModel final : public MbItem
{
public:
    MbModel() = default;
    // Duplicates each item, so that the copy can be moved alone.
    MbModel(const MbModel& other);

    SPtr<MbModel> Duplicate() const { return Clone(); }

    size_t ItemsCount() const { return m_items.size(); }
    // The index must be below ItemsCount(); it isn't checked.
    const SPtr<MbItem>& GetItem(size_t index) const { return m_items[index].item; }
    SimpleName GetItemName(size_t index) const { return m_items[index].name; }

    void AddItem(SPtr<MbItem> item, SimpleName name = UNDEFINED_SNAME); // a null item is left out
    void AddModel(const MbModel& other);                                // its items themselves, not copies

    void Transform(const MbMatrix3D& matrix) override;
    void AddYourGabaritMtr(MbCube& cube, const MbMatrix3D& matrix) const override;

protected:
    MbModel* Clone() const override { return new MbModel(*this); }

private:
    struct NamedItem
    {
        SPtr<MbItem> item;
        SimpleName name;
    };
    // Nothing here keeps names unique; the position tells items apart.
    std::vector<NamedItem> m_items;
};
