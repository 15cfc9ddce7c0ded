#include "convert/import/mep/IfcSystemImporter.h"

#include "hostapi/IMui.h"
#include "ifc2x3/IfcObject.h"
#include "ifc2x3/IfcRelAssignsToGroup.h"
#include "ifc2x3/IfcSystem.h"

#include <algorithm>

namespace aec {

namespace {

std::shared_ptr<IfcSystem> findSystem(const IfcObject& element)
{
    std::shared_ptr<IfcSystem> system;
    for (const auto& relation : element.m_HasAssignments)
        if (const auto toGroup = std::dynamic_pointer_cast<IfcRelAssignsToGroup>(relation))
            if (auto found = std::dynamic_pointer_cast<IfcSystem>(toGroup->m_RelatingGroup))
                system = std::move(found);
    return system;
}

} // namespace

void CIfcSystemImporter::registerElementSystem(const IfcObject& element, eSystemType type)
{
    const auto system = findSystem(element);
    if (!system)
        return;
    const std::wstring name = textOf(system->m_Name);
    const CMepSystemStyleDescription style(CMepSystemStyleDescription::getFirstNonDefaultStyleId(), Guid(),
                                           name.empty() ? m_texts.getText(243) : name, SystemParameters(type));
    if (std::ranges::find(m_systems, style) == m_systems.end())
        m_systems.push_back(style);
}

void CIfcSystemImporter::commit(IStyles<CMepSystemStyleDescription>& project) const
{
    const auto present = project.getStyles();
    for (CMepSystemStyleDescription style : m_systems) {
        if (std::ranges::any_of(present, [&](const auto& other) { return other.second == style; }))
            continue;
        style.setId(std::max(style.getId(), project.takeNextId()));
        project.addStyles({{style.getId(), style}});
    }
}

} // namespace aec
