/*
 * Looks up and stores the texts of a string by the names of their locales.
 */
#include "model/mepstyles/LocalizedString.h"

namespace aec {

const std::wstring& CLocalizedString::get(const CLocale& locale) const
{
    for (const CLocale& candidate : {locale, CLocale::system(), CLocale::invariant()})
        if (const auto text = m_texts.find(candidate.name()); text != m_texts.end())
            return text->second;
    // Static because the caller gets a reference, which must outlive the call.
    static const std::wstring none;
    return none;
}

void CLocalizedString::set(const CLocale& locale, const std::wstring& text)
{
    if (text.empty())
        m_texts.erase(locale.name());
    else
        m_texts.insert_or_assign(locale.name(), text);
}

} // namespace aec
