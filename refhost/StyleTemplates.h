/*
 * Keeps style templates by GUID: adding one under a known GUID replaces it, and asking for an
 * unknown GUID throws std::out_of_range.
 */
#pragma once

#include "hostapi/IStyleTemplateSource.h"
#include "model/mepstyles/StyleTemplate.h"

namespace refhost {

// The templates of electrical styles, by GUID.
class StyleTemplates final : public aec::IStyleTemplateSource
{
public:
    void add(const aec::Guid& id, const aec::CStyleTemplate& styleTemplate)
    {
        m_templates.insert_or_assign(id, styleTemplate);
    }
    // The reference stays valid when other templates are added.
    const aec::CStyleTemplate& getStyleTemplate(const aec::Guid& id) const override { return m_templates.at(id); }

private:
    std::map<aec::Guid, aec::CStyleTemplate> m_templates;
};

} // namespace refhost
