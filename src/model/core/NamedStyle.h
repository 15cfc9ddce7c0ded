#pragma once

#include "base/Guid.h"

#include <cstdint>
#include <string>

namespace aec {

// What styles of every kind have. The host keeps them by id, and objects name them by it.
class CNamedStyle
{
public:
    explicit CNamedStyle(std::uint32_t id = 1, std::wstring name = {}, const Guid& guid = {})
        : m_id(id), m_guid(guid), m_name(std::move(name))
    {}

    std::uint32_t getId() const { return m_id; }
    void setId(std::uint32_t id) { m_id = id; }
    const Guid& getGuid() const { return m_guid; }
    void setGuid(const Guid& guid) { m_guid = guid; }
    const std::wstring& getName() const { return m_name; }
    void setName(std::wstring name) { m_name = std::move(name); }

    // Styles are equal when they say the same under the same name, whatever their ids and GUIDs are.
    friend bool operator==(const CNamedStyle& a, const CNamedStyle& b) { return a.m_name == b.m_name; }

private:
    std::uint32_t m_id;
    Guid m_guid;
    std::wstring m_name;
};

} // namespace aec
