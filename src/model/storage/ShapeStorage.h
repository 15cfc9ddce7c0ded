#pragma once

#include "model/core/OrdinalId.h"
#include "model/storage/PlainObjectProvider.h"

#include <map>
#include <memory>
#include <unordered_map>

namespace aec {

// Where commits write.
class IShapeStorage
{
public:
    virtual void add(std::unique_ptr<IModelObject> object) = 0;
    // The stored object takes the content and stays where it is.
    virtual void replace(std::uint32_t id, const IModelObject* pShape) = 0;
    virtual void remove(std::uint32_t id) = 0;

    // Throws when these objects can't be added after the removal of those ids.
    virtual void check(const std::map<std::uint32_t, std::unique_ptr<IModelObject>>&, const CItemIdSet&) const {}

protected:
    ~IShapeStorage() = default;
};

namespace drawing {

// The committed objects of a scene. An object keeps its address until it is removed.
class CShapeStorage final : public IShapeStorage, public CPlainObjectProvider
{
public:
    CShapeStorage();
    ~CShapeStorage() override;

    void add(std::unique_ptr<IModelObject> object) override;
    void replace(std::uint32_t id, const IModelObject* pShape) override;
    void remove(std::uint32_t id) override;
    void check(const std::map<std::uint32_t, std::unique_ptr<IModelObject>>& created,
               const CItemIdSet& removed) const override;

    const IModelObject* get(std::uint32_t id) const override;

    // The largest ever added; new objects come after it.
    const common::COrdinalId& getLargestOrdinalId() const { return m_largestOrdinalId; }

private:
    std::unordered_map<std::uint32_t, std::unique_ptr<IModelObject>> m_shapes;
    common::COrdinalId m_largestOrdinalId;
    std::map<common::COrdinalId, std::uint32_t> m_ordinalIds;
};

} // namespace drawing
} // namespace aec
