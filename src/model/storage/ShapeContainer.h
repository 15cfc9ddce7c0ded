#pragma once

#include "model/storage/PlainObjectProvider.h"

#include <unordered_map>

namespace aec::drawing {

// A provider of objects that somebody else owns and that stay as they are meanwhile.
class CShapesPtrContainer final : public CPlainObjectProvider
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

    const IModelObject* get(std::uint32_t id) const override;

private:
    std::unordered_map<std::uint32_t, const IModelObject*> m_objects;
};

} // namespace aec::drawing
