#pragma once

#include "base/Guid.h"
#include "values/Locale.h"

#include <map>
#include <vector>

namespace aec {

// A text in several languages, under the names of their locales. No text in it is empty.
class CLocalizedString
{
public:
    CLocalizedString() = default;
    explicit CLocalizedString(const std::wstring& text) : CLocalizedString(CLocale::ui(), text) {}
    CLocalizedString(const CLocale& locale, const std::wstring& text) { set(locale, text); }

    // In the language asked for, else in the system's, else without a language, else empty. Good until a text is set.
    const std::wstring& get(const CLocale& locale = CLocale::ui()) const;

    void set(const std::wstring& text) { set(CLocale::ui(), text); }
    void set(const CLocale& locale, const std::wstring& text); // an empty text takes the language out
    bool contains(const CLocale& locale) const { return m_texts.contains(locale.name()); }
    bool empty() const { return m_texts.empty(); }

    friend bool operator==(const CLocalizedString&, const CLocalizedString&) = default;

private:
    std::map<std::wstring, std::wstring> m_texts;
};

// Items under a caption.
class CLocalizedItemList
{
public:
    CLocalizedItemList(std::vector<Guid> items, CLocalizedString text)
        : m_items(std::move(items)), m_text(std::move(text))
    {}

    const std::vector<Guid>& getItems() const { return m_items; }
    const CLocalizedString& getText() const { return m_text; }

private:
    std::vector<Guid> m_items;
    CLocalizedString m_text;
};

} // namespace aec
