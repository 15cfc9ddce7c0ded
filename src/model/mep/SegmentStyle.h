#pragma once

#include "base/Assertion.h"
#include "model/core/NamedStyle.h"
#include "model/core/StyleTypes.h"
#include "model/core/UserAttributeContainer.h"

#include <vector>

// What the styles of pipes, ducts, circuits and conductors have in common. `Parameters` is the record of their sizes.
namespace aec {

template <class Parameters>
class CSegmentStyle : public CNamedStyle
{
public:
    CSegmentStyle() = default;
    CSegmentStyle(std::uint32_t id, const std::wstring& name, const Parameters& parameters)
        : CNamedStyle(id, name), m_parameters(parameters)
    {}

    friend bool operator==(const CSegmentStyle&, const CSegmentStyle&) = default;

protected:
    Parameters m_parameters;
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
