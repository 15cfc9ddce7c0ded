#pragma once

#include "model/core/NamedStyle.h"
#include "model/mepstyles/SystemType.h"

#include <utility>

namespace aec {

struct SystemParameters
{
    eSystemType systemType = eSystemType::None;
    std::wstring label{};
    std::uint32_t colour = 0xFF808080; // alpha in the highest byte, then red, green, blue

    SystemParameters() = default;
    explicit SystemParameters(eSystemType type) : systemType(type) {}

    // They look alike, whatever flows in them.
    friend bool operator==(const SystemParameters& a, const SystemParameters& b)
    {
        return a.label == b.label && a.colour == b.colour;
    }
};

// One MEP system of a project: "Cold water, block A". Routes name it by id, and through them all that sits on them.
//
// Each type has a built-in system, whose id is the type's number plus 1.
class CMepSystemStyleDescription : public CNamedStyle
{
public:
    CMepSystemStyleDescription() : CNamedStyle(0) {}
    // Id 0 stands for the built-in system of the type.
    CMepSystemStyleDescription(std::uint32_t id, const Guid& guid, const std::wstring& name,
                               const SystemParameters& parameters);

    const SystemParameters& getSystemParameters() const { return m_parameters; }
    void setSystemParameters(const SystemParameters& parameters) { m_parameters = parameters; }
    std::wstring getNameInFiles() const
    {
        return m_parameters.label.empty() ? getName() : getName() + L" - " + m_parameters.label;
    }

    friend bool operator==(const CMepSystemStyleDescription&, const CMepSystemStyleDescription&) = default;

    // Both fail for a type, an id or a GUID that has no built-in system.
    static std::pair<Guid, std::uint32_t> getDefaultStyle(eSystemType type);
    static eSystemType getSystemTypeOfDefaultStyle(std::uint32_t styleId);
    static eSystemType getSystemTypeOfDefaultStyle(const Guid& styleId);

    static bool isDefaultStyleId(std::uint32_t styleId);
    static bool isDefaultStyleId(const Guid& styleId);

    // Where the ids of imported systems begin.
    static constexpr std::uint32_t getFirstNonDefaultStyleId() { return 10001; }

private:
    SystemParameters m_parameters;
};

} // namespace aec
