#pragma once

#include "model/core/NamedStyle.h"
#include "model/core/UserAttributeContainer.h"
#include "model/mepstyles/StyleTemplate.h"

#include <set>

namespace aec {

class IAecStyleSource;
class IModelObject;
class IStyleTemplateSource;

// The style of light fixtures, wiring accessories or distribution boards. Only the host makes and changes them.
class CTemplatedStyle : public CNamedStyle
{
public:
    explicit CTemplatedStyle(const Guid& styleTypeId, std::wstring name = {})
        : CNamedStyle(1, std::move(name)), m_userAttributes(styleTypeId)
    {}

    const Guid& getTemplateId() const { return m_templateId; } // nil for a style without a template
    void setTemplateId(const Guid& id) { m_templateId = id; }

    bool hasParamValue(const Guid& paramId) const { return m_params.contains(paramId); }
    const ParamValueVariant& getParamValue(const Guid& paramId) const; // std::out_of_range when there is none
    void setParamValue(const Guid& paramId, ParamValueVariant value);

    const CUserAttributeContainer& getUserAttributeContainer() const { return m_userAttributes; }
    CUserAttributeContainer& getUserAttributeContainer() { return m_userAttributes; }

    friend bool operator==(const CTemplatedStyle&, const CTemplatedStyle&) = default;

private:
    Guid m_templateId{};
    std::map<Guid, ParamValueVariant> m_params;
    CUserAttributeContainer m_userAttributes;
};

// Both fail for an object that isn't electrical.
eStyleType getElectricalObjectStyleType(const IModelObject& object);
CTemplatedStyle getTemplatedStyleOfObject(const IAecStyleSource& styles, const IModelObject& object);

// Where the questions for sub-styles find the templates.
struct SubStyleContext
{
    const IStyleTemplateSource& templates;
};
inline SubStyleContext getSubStyleContext(const IStyleTemplateSource& templates)
{
    return {templates};
}

// The styles of a type to which a style refers by its parameters, in the order of the template; an id may come twice.
std::vector<std::int32_t> getSubStyleIds(const SubStyleContext& context, eStyleType type, const CTemplatedStyle& style);
// Gives them new ids. Fails for an id that isn't in the mapping, and then leaves the style as it was.
void replaceSubStyleIds(const SubStyleContext& context, CTemplatedStyle& style, eStyleType type,
                        const std::map<std::int32_t, std::int32_t>& newIds);

// The kind of devices that a style is for: its template's, or the usual one of its type.
Guid getTemplateKindId(const IStyleTemplateSource& templates, eStyleType type, const CTemplatedStyle& style);

// The kinds of devices that hosts have templates for, by number. Files have no type for those without a name.
namespace LightFixtureKind {
enum : std::size_t
{
    Other = 0,
    PointSource = 1,
    DirectionSource = 2,
    UserDefined = 3
};
}
namespace WiringAccessoryKind {
enum : std::size_t
{
    Outlet = 0,
    PowerOutlet = 1,
    AudiovisualOutlet = 2,
    CommunicationsOutlet = 3,
    UserDefinedOutlet = 4,
    SwitchingDevice = 7,
    Contactor = 8,
    EmergencyStop = 9,
    Starter = 10,
    SwitchDisconnector = 11,
    ToggleSwitch = 12,
    UserDefinedSwitchingDevice = 13,
    JunctionBox = 18,
    UserDefinedJunctionBox = 19
};
}
namespace DistributionBoardKind {
enum : std::size_t
{
    Other = 0,
    AlarmPanel = 1,
    ConsumerUnit = 2,
    ControlPanel = 3,
    DistributionBoard = 4,
    GasDetectorPanel = 5,
    IndicatorPanel = 6,
    MimicPanel = 7,
    MotorControlCentre = 8,
    Switchboard = 9,
    UserDefined = 10
};
}

// Their ids; std::out_of_range for other numbers.
const Guid& getLightFixtureKindId(std::size_t index);      // 0 to 4
const Guid& getWiringAccessoryKindId(std::size_t index);   // 0 to 21
const Guid& getDistributionBoardKindId(std::size_t index); // 0 to 10

Guid getDefaultTemplateKindId(eStyleType type); // nil for a style type without templates
std::set<Guid> getPermittedTemplateKindIds(eStyleType type);

} // namespace aec
