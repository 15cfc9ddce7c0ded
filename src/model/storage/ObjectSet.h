#pragma once

#include "model/core/ItemIdSet.h"
#include "model/core/ShapeTypes.h"

#include <iterator>

namespace aec {

class IModelObject;
class IObjectProvider;

// Item ids with the provider that knows their objects; the provider must outlive the set.
class CObjectSet
{
public:
    enum class Content
    {
        Empty,
        All
    };

    // Walks the objects in the order of their ids; an id that the provider doesn't know gives null.
    class const_iterator
    {
    public:
        using iterator_category = std::input_iterator_tag;
        using value_type = const IModelObject*;
        using difference_type = std::ptrdiff_t;
        using pointer = void;
        using reference = value_type;

        const_iterator(const IObjectProvider& provider, CItemIdSet::const_iterator id) : m_provider(&provider), m_id(id)
        {}
        const IModelObject* operator*() const;
        const_iterator& operator++() { return ++m_id, *this; }
        bool operator==(const const_iterator& other) const { return m_id == other.m_id; }

    private:
        const IObjectProvider* m_provider;
        CItemIdSet::const_iterator m_id;
    };

    CObjectSet(const IObjectProvider& provider, Content content);
    CObjectSet(const IObjectProvider& provider, Content content, const std::vector<TypeCode>& types);

    // Keeps those that the provider holds.
    CObjectSet(const IObjectProvider& provider, const CItemIdSet& ids);

    const IObjectProvider& getProvider() const { return *m_provider; }
    const CItemIdSet& getIds() const& { return m_ids; }
    CItemIdSet getIds() && { return std::move(m_ids); }
    bool isEmpty() const { return m_ids.empty(); }
    std::size_t size() const { return m_ids.size(); }
    bool has(std::uint32_t id) const { return m_ids.has(id); }
    const_iterator begin() const { return {*m_provider, m_ids.begin()}; }
    const_iterator end() const { return {*m_provider, m_ids.end()}; }

    // The ids in the order in which their objects were created. Unknown ids are left out.
    std::vector<std::uint32_t> getIdsOrderedByOrdinal() const;

    // These take ids as they are.
    CObjectSet& insert(std::uint32_t id);
    CObjectSet& erase(std::uint32_t id);
    CObjectSet& operator|=(const CItemIdSet& ids);
    CObjectSet& operator-=(const CItemIdSet& ids);

    // These keep what the provider holds.
    friend CObjectSet operator|(const CObjectSet& set, const CItemIdSet& ids);
    friend CObjectSet operator-(const CObjectSet& set, const CItemIdSet& ids);

private:
    CItemIdSet m_ids;
    const IObjectProvider* m_provider;
};

// The candidates whose type list holds one of the codes; the code of a base finds all derived classes.
CObjectSet filterByTypes(const IObjectProvider& provider, const CItemIdSet& candidates,
                         const std::vector<TypeCode>& types);

} // namespace aec
