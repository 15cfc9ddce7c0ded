#pragma once

#include "base/Assertion.h"
#include "model/core/StyleTypes.h"
#include "model/core/UserAttributeContainer.h"

#include <vector>

// What the styles of pipes, ducts, circuits and conductors have in common. `Parameters` is the record of their sizes.
namespace aec {

template <class Parameters>
class CSegmentStyle
{
public:
    CSegmentStyle() = default;
    CSegmentStyle(std::uint32_t id, const std::wstring& name, const Parameters& parameters)
        : m_parameters(parameters), m_id(id), m_name(name)
    {}

    std::uint32_t getId() const { return m_id; }
    void setId(std::uint32_t id) { m_id = id; }
    const Guid& getGuid() const { return m_guid; }
    void setGuid(const Guid& guid) { m_guid = guid; }
    const std::wstring& getName() const { return m_name; }

    // The same style, whatever its id and GUID are.
    friend bool operator==(const CSegmentStyle& a, const CSegmentStyle& b)
    {
        return a.m_name == b.m_name && a.m_parameters == b.m_parameters;
    }

protected:
    Parameters m_parameters;

private:
    std::uint32_t m_id = 1;
    Guid m_guid{};
    std::wstring m_name;
};

template <class Parameters, eStyleType type>
class CAttributedSegmentStyle : public CSegmentStyle<Parameters>
{
public:
    CAttributedSegmentStyle() = default;
    CAttributedSegmentStyle(std::uint32_t id, const std::wstring& name, const Parameters& parameters)
        : CSegmentStyle<Parameters>(id, name, parameters), m_userAttributes(getStyleTypeGuid(type))
    {}

    CUserAttributeContainer& getUserAttributes() { return m_userAttributes; }
    const CUserAttributeContainer& getUserAttributes() const { return m_userAttributes; }

    friend bool operator==(const CAttributedSegmentStyle&, const CAttributedSegmentStyle&) = default;

private:
    CUserAttributeContainer m_userAttributes;
};

// A pipe or a duct: two ports, one material.
template <class Parameters, eStyleType type>
class CChannelStyle : public CAttributedSegmentStyle<Parameters, type>
{
public:
    using Ports = decltype(Parameters::ports);

    using CAttributedSegmentStyle<Parameters, type>::CAttributedSegmentStyle;

    const Ports& getPorts() const { return this->m_parameters.ports; }
    void setPorts(const Ports& ports)
    {
        AEC_ASSERT(ports.size() == 2);
        this->m_parameters.ports = ports;
    }

    std::uint32_t getMaterialId() const { return this->m_parameters.materialId; }
    // Takes the material away when it is this one, and tells whether it was.
    bool resetMaterial(std::uint32_t materialId)
    {
        if (this->m_parameters.materialId != materialId)
            return false;
        this->m_parameters.materialId = 1;
        return true;
    }
};

} // namespace aec
