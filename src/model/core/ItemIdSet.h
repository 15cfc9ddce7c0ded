#pragma once

#include <cstdint>
#include <initializer_list>
#include <utility>
#include <vector>

// Ids of model objects, ascending and without doubles, in one piece of memory.
class CItemIdSet
{
public:
    using value_type = std::uint32_t;
    using const_iterator = std::vector<std::uint32_t>::const_iterator;

    CItemIdSet() = default;
    CItemIdSet(std::initializer_list<std::uint32_t> ids) : CItemIdSet(ids.begin(), ids.end()) {}

    // Ids in any order, doubles allowed.
    template <class Iterator>
    CItemIdSet(Iterator first, Iterator last) : m_ids(first, last)
    {
        sortUnique();
    }

    std::pair<const_iterator, bool> insert(std::uint32_t id);
    const_iterator insert(const_iterator hint, std::uint32_t id); // std::inserter calls it; cheap at the end
    std::size_t erase(std::uint32_t id);
    void clear() { m_ids.clear(); }
    void reserve(std::size_t count) { m_ids.reserve(count); }

    // Replaces the content by ids that are ascending and without doubles.
    template <class Iterator>
    void assign(Iterator first, Iterator last)
    {
        m_ids.assign(first, last);
    }

    bool has(std::uint32_t id) const;
    bool includes(const CItemIdSet& other) const;
    bool intersects(const CItemIdSet& other) const;
    std::size_t size() const { return m_ids.size(); }
    bool empty() const { return m_ids.empty(); }
    const_iterator begin() const { return m_ids.begin(); }
    const_iterator end() const { return m_ids.end(); }
    const std::vector<std::uint32_t>& toVector() const& { return m_ids; }
    std::vector<std::uint32_t> toVector() && { return std::move(m_ids); }

    CItemIdSet intersection(const CItemIdSet& other) const;
    CItemIdSet& operator|=(const CItemIdSet& other);
    CItemIdSet& operator-=(const CItemIdSet& other);
    friend CItemIdSet operator|(const CItemIdSet& a, const CItemIdSet& b);
    friend CItemIdSet operator-(const CItemIdSet& a, const CItemIdSet& b);
    friend bool operator==(const CItemIdSet& a, const CItemIdSet& b) = default;

private:
    void sortUnique();

    std::vector<std::uint32_t> m_ids;
};
