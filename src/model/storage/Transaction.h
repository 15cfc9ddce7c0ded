#pragma once

#include "model/core/ItemIdSet.h"
#include "model/core/OrdinalId.h"
#include "model/storage/ITransaction.h"
#include "model/storage/ShapeStorageCopyOnWrite.h"
#include "model/storage/ShapeTypeIndex.h"

#include <unordered_map>

namespace aec {

// Copy on write: the transaction has its own copies of the objects that it changed and reads all others from its base.
// Making one costs nothing, whatever the base holds.
class CTransaction final : public ITransaction
{
public:
    // New objects get ordinal ids after the given one. The base must outlive the transaction.
    CTransaction(const IObjectProvider& base, const common::COrdinalId& largestOrdinalId);
    ~CTransaction() override;

    const IModelObject* get(std::uint32_t id) const override;
    const CItemIdSet& getIdsByType(std::uint64_t typeCode) const override { return m_types.getIds(typeCode); }
    std::vector<std::uint64_t> getTypeCodes() const override { return m_types.getTypeCodes(); }
    CItemIdSet getAllIds() const override { return m_types.getIds(0); }
    CItemIdSet getCarriedIds(const CItemIdSet& carrierIds) const override;
    CItemIdSet getNonPhantomIds() const override;
    bool hasPhantoms() const override;
    bool isPhantom(std::uint32_t id) const override;
    bool isValid(std::uint32_t id) const override;

    void add(std::unique_ptr<IModelObject> object) override;
    std::uint32_t create(std::unique_ptr<IModelObject> object) override;
    void importObjects(const IObjectProvider& source) override;
    void modify(std::uint32_t id, const IModelObject& content) override;
    IModelObject* getForModify(std::uint32_t id) override;
    void remove(std::uint32_t id) override;
    void transform(const IModelObject& moved, const MbMatrix3D& move) override;
    void commit(IShapesChangesContainer& changes) override;

    const IObjectProvider& getBase() const override { return m_view; }
    const IModelObject* getBaseObject(std::uint32_t id) const override { return m_view.get(id); }
    CItemIdSet getCreatedIds() const override;
    CItemIdSet getModifiedIds() const override;
    CItemIdSet getMovedIds() const override;
    CItemIdSet getRemovedIds() const override { return m_removed; }

    void setValid(std::uint32_t id, bool isValid) override { m_validity[id] = isValid; }
    void setPhantom(const CItemIdSet& ids, bool isPhantom) override;

    const common::COrdinalId& getLargestOrdinalId() const { return m_largestOrdinalId; }

    // Hands all changes to the container and keeps them.
    void replayInto(IShapesChangesContainer& changes) const;

    // Called before others change these objects of the base: the transaction goes on showing them as they are now.
    void preserveObjects(const CItemIdSet& modified, const CItemIdSet& removed);

private:
    // What the transaction did to an object that it shows.
    struct Change
    {
        std::unique_ptr<IModelObject> object;
        std::unique_ptr<MbMatrix3D> move; // set when the object of the base was only moved
        bool isCreated = false;
        bool replacesBaseObject = false; // created after the object of this id was removed
    };

    template <class Condition>
    CItemIdSet selectChanges(Condition condition) const;

    CShapeStorageCopyOnWrite m_view;
    std::unordered_map<std::uint32_t, Change> m_changes;
    CItemIdSet m_removed;
    std::unordered_map<std::uint32_t, bool> m_validity; // the states set here
    std::unordered_map<std::uint32_t, bool> m_phantoms;
    CShapeTypeIndex m_types;
    common::COrdinalId m_largestOrdinalId;
};

} // namespace aec
