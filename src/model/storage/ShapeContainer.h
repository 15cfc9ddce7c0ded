#pragma once

#include "model/storage/IObjectProvider.h"
#include "model/storage/ShapeTypeIndex.h"

#include <unordered_map>

namespace aec::drawing {

// A provider of objects that somebody else owns and that stay as they are meanwhile.
class CShapesPtrContainer final : public IObjectProvider
{
public:
    // An id that is there already throws InvalidArgException.
    void add(const IModelObject* object);

    // Any sequence of pointers to objects, owning or not. What stands before a refused object stays added.
    template <class Objects>
    void addAll(const Objects& objects)
    {
        for (const auto& object : objects)
            add(&*object);
    }

    // An id that isn't there throws InvalidArgException, with the ids before it removed.
    void remove(const CItemIdSet& ids);

    const IModelObject* get(uint32_t id) const override;
    const CItemIdSet& getIdsByType(uint64_t typeCode) const override { return m_types.getIds(typeCode); }
    std::vector<uint64_t> getTypeCodes() const override { return m_types.getTypeCodes(); }
    CItemIdSet getAllIds() const override { return m_types.getIds(0); }
    CItemIdSet getNonPhantomIds() const override { return getAllIds(); }
    bool hasPhantoms() const override { return false; }
    bool isPhantom(uint32_t) const override { return false; }
    bool isValid(uint32_t) const override { return true; }

private:
    std::unordered_map<uint32_t, const IModelObject*> m_objects;
    CShapeTypeIndex m_types;
};

} // namespace aec::drawing
