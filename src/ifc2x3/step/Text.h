#pragma once

#include <string>
#include <string_view>

// Texts as ISO 10303-21 writes them: printable ASCII, everything else in escapes.
namespace step {

// Turns ASCII letters into capitals: keywords and names may come in small letters, against the standard.
template <class Text>
Text toCapitals(Text text)
{
    for (auto& c : text)
        c = c >= 'a' && c <= 'z' ? c - 'a' + 'A' : c;
    return text;
}

// Whether the text begins with the keyword, which is given in capitals.
inline bool beginsWith(std::string_view text, std::string_view keyword)
{
    return toCapitals(std::string(text.substr(0, keyword.size()))) == keyword;
}

// What stands between the quotes, as a text. Understands all escapes of the standard; bytes outside ASCII, which many
// programs write against it, count as UTF-8 or else as Latin-1. A backslash that begins no escape stays, a byte order
// mark doesn't.
void decodeText(std::string_view encoded, std::wstring& text);

// Appends the text with its quotes.
void encodeText(std::wstring_view text, std::string& out);

// Appends text that is in the form of a file already, such as a header, and escapes only what is not ASCII.
void encodeForeign(std::wstring_view text, std::string& out);

} // namespace step
