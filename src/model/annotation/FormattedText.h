#pragma once

#include <cmath>
#include <cstdint>
#include <string>
#include <vector>

// Text as an editor of the host keeps it. Fields without a meaning here are stored for the editor.
namespace aec {

struct FormattedTextRun
{
    std::wstring text{};
    std::wstring fontName{};
    float size = 0;
    std::uint32_t color = 0; // ARGB
    std::uint16_t styleFlags = 0;
    std::uint8_t furtherFlag = 0;

    friend bool operator==(const FormattedTextRun& a, const FormattedTextRun& b)
    {
        return a.text == b.text && a.fontName == b.fontName && std::abs(a.size - b.size) <= 0.0001f &&
               a.color == b.color && a.styleFlags == b.styleFlags && a.furtherFlag == b.furtherFlag;
    }
};

struct FormattedTextParagraph
{
    std::vector<FormattedTextRun> runs{};
    std::uint32_t firstProperty = 0;
    std::uint32_t secondProperty = 0;

    friend bool operator==(const FormattedTextParagraph& a, const FormattedTextParagraph& b)
    {
        return a.runs == b.runs && a.firstProperty == b.firstProperty;
    }
};

struct FormattedText
{
    static constexpr float c_defaultHeight = 40;

    std::wstring plainText{};
    std::uint64_t firstValue = 0;
    std::uint64_t secondValue = 0;
    std::vector<FormattedTextParagraph> paragraphs{};
    float height = c_defaultHeight;

    void resetFormatting()
    {
        paragraphs.clear();
        height = c_defaultHeight;
    }

    // The paragraphs say it all; the plain text only repeats them.
    friend bool operator==(const FormattedText& a, const FormattedText& b) { return a.paragraphs == b.paragraphs; }
};

} // namespace aec
