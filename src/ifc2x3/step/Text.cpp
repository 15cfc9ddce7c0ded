/*
 * Turns the strings of a STEP file into wide text and back. decodeText copies the plain beginning
 * in one go and then works through the rest, giving escapes to takeEscape and runs of bytes from
 * 128 on to common::toWide. encodeText goes the other way and hands each run outside printable
 * ASCII to encodeOthers, which encodeForeign shares. The helpers take what they have handled off
 * the front of the view passed to them, and the loops end when it is empty, so each round must
 * remove something. decodeText replaces what its output held, while the encoders append.
 */
#include "ifc2x3/step/Text.h"

#include "base/Text.h"

#include <algorithm>
#include <cstdint>

namespace step {

namespace {

// ISO 8859-2 to 8859-9, the characters 160 to 255 of the pages that \PB\ to \PI\ choose for \S\.
constexpr const char16_t* pages[] = {
    // 2
    u"\u00A0\u0104\u02D8\u0141\u00A4\u013D\u015A\u00A7\u00A8\u0160\u015E\u0164\u0179\u00AD\u017D\u017B"
    u"\u00B0\u0105\u02DB\u0142\u00B4\u013E\u015B\u02C7\u00B8\u0161\u015F\u0165\u017A\u02DD\u017E\u017C"
    u"\u0154\u00C1\u00C2\u0102\u00C4\u0139\u0106\u00C7\u010C\u00C9\u0118\u00CB\u011A\u00CD\u00CE\u010E"
    u"\u0110\u0143\u0147\u00D3\u00D4\u0150\u00D6\u00D7\u0158\u016E\u00DA\u0170\u00DC\u00DD\u0162\u00DF"
    u"\u0155\u00E1\u00E2\u0103\u00E4\u013A\u0107\u00E7\u010D\u00E9\u0119\u00EB\u011B\u00ED\u00EE\u010F"
    u"\u0111\u0144\u0148\u00F3\u00F4\u0151\u00F6\u00F7\u0159\u016F\u00FA\u0171\u00FC\u00FD\u0163\u02D9",
    // 3
    u"\u00A0\u0126\u02D8\u00A3\u00A4\uFFFD\u0124\u00A7\u00A8\u0130\u015E\u011E\u0134\u00AD\uFFFD\u017B"
    u"\u00B0\u0127\u00B2\u00B3\u00B4\u00B5\u0125\u00B7\u00B8\u0131\u015F\u011F\u0135\u00BD\uFFFD\u017C"
    u"\u00C0\u00C1\u00C2\uFFFD\u00C4\u010A\u0108\u00C7\u00C8\u00C9\u00CA\u00CB\u00CC\u00CD\u00CE\u00CF"
    u"\uFFFD\u00D1\u00D2\u00D3\u00D4\u0120\u00D6\u00D7\u011C\u00D9\u00DA\u00DB\u00DC\u016C\u015C\u00DF"
    u"\u00E0\u00E1\u00E2\uFFFD\u00E4\u010B\u0109\u00E7\u00E8\u00E9\u00EA\u00EB\u00EC\u00ED\u00EE\u00EF"
    u"\uFFFD\u00F1\u00F2\u00F3\u00F4\u0121\u00F6\u00F7\u011D\u00F9\u00FA\u00FB\u00FC\u016D\u015D\u02D9",
    // 4
    u"\u00A0\u0104\u0138\u0156\u00A4\u0128\u013B\u00A7\u00A8\u0160\u0112\u0122\u0166\u00AD\u017D\u00AF"
    u"\u00B0\u0105\u02DB\u0157\u00B4\u0129\u013C\u02C7\u00B8\u0161\u0113\u0123\u0167\u014A\u017E\u014B"
    u"\u0100\u00C1\u00C2\u00C3\u00C4\u00C5\u00C6\u012E\u010C\u00C9\u0118\u00CB\u0116\u00CD\u00CE\u012A"
    u"\u0110\u0145\u014C\u0136\u00D4\u00D5\u00D6\u00D7\u00D8\u0172\u00DA\u00DB\u00DC\u0168\u016A\u00DF"
    u"\u0101\u00E1\u00E2\u00E3\u00E4\u00E5\u00E6\u012F\u010D\u00E9\u0119\u00EB\u0117\u00ED\u00EE\u012B"
    u"\u0111\u0146\u014D\u0137\u00F4\u00F5\u00F6\u00F7\u00F8\u0173\u00FA\u00FB\u00FC\u0169\u016B\u02D9",
    // 5
    u"\u00A0\u0401\u0402\u0403\u0404\u0405\u0406\u0407\u0408\u0409\u040A\u040B\u040C\u00AD\u040E\u040F"
    u"\u0410\u0411\u0412\u0413\u0414\u0415\u0416\u0417\u0418\u0419\u041A\u041B\u041C\u041D\u041E\u041F"
    u"\u0420\u0421\u0422\u0423\u0424\u0425\u0426\u0427\u0428\u0429\u042A\u042B\u042C\u042D\u042E\u042F"
    u"\u0430\u0431\u0432\u0433\u0434\u0435\u0436\u0437\u0438\u0439\u043A\u043B\u043C\u043D\u043E\u043F"
    u"\u0440\u0441\u0442\u0443\u0444\u0445\u0446\u0447\u0448\u0449\u044A\u044B\u044C\u044D\u044E\u044F"
    u"\u2116\u0451\u0452\u0453\u0454\u0455\u0456\u0457\u0458\u0459\u045A\u045B\u045C\u00A7\u045E\u045F",
    // 6
    u"\u00A0\uFFFD\uFFFD\uFFFD\u00A4\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD\u060C\u00AD\uFFFD\uFFFD"
    u"\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD\u061B\uFFFD\uFFFD\uFFFD\u061F"
    u"\uFFFD\u0621\u0622\u0623\u0624\u0625\u0626\u0627\u0628\u0629\u062A\u062B\u062C\u062D\u062E\u062F"
    u"\u0630\u0631\u0632\u0633\u0634\u0635\u0636\u0637\u0638\u0639\u063A\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD"
    u"\u0640\u0641\u0642\u0643\u0644\u0645\u0646\u0647\u0648\u0649\u064A\u064B\u064C\u064D\u064E\u064F"
    u"\u0650\u0651\u0652\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD",
    // 7
    u"\u00A0\u2018\u2019\u00A3\u20AC\u20AF\u00A6\u00A7\u00A8\u00A9\u037A\u00AB\u00AC\u00AD\uFFFD\u2015"
    u"\u00B0\u00B1\u00B2\u00B3\u0384\u0385\u0386\u00B7\u0388\u0389\u038A\u00BB\u038C\u00BD\u038E\u038F"
    u"\u0390\u0391\u0392\u0393\u0394\u0395\u0396\u0397\u0398\u0399\u039A\u039B\u039C\u039D\u039E\u039F"
    u"\u03A0\u03A1\uFFFD\u03A3\u03A4\u03A5\u03A6\u03A7\u03A8\u03A9\u03AA\u03AB\u03AC\u03AD\u03AE\u03AF"
    u"\u03B0\u03B1\u03B2\u03B3\u03B4\u03B5\u03B6\u03B7\u03B8\u03B9\u03BA\u03BB\u03BC\u03BD\u03BE\u03BF"
    u"\u03C0\u03C1\u03C2\u03C3\u03C4\u03C5\u03C6\u03C7\u03C8\u03C9\u03CA\u03CB\u03CC\u03CD\u03CE\uFFFD",
    // 8
    u"\u00A0\uFFFD\u00A2\u00A3\u00A4\u00A5\u00A6\u00A7\u00A8\u00A9\u00D7\u00AB\u00AC\u00AD\u00AE\u00AF"
    u"\u00B0\u00B1\u00B2\u00B3\u00B4\u00B5\u00B6\u00B7\u00B8\u00B9\u00F7\u00BB\u00BC\u00BD\u00BE\uFFFD"
    u"\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD"
    u"\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD\u2017"
    u"\u05D0\u05D1\u05D2\u05D3\u05D4\u05D5\u05D6\u05D7\u05D8\u05D9\u05DA\u05DB\u05DC\u05DD\u05DE\u05DF"
    u"\u05E0\u05E1\u05E2\u05E3\u05E4\u05E5\u05E6\u05E7\u05E8\u05E9\u05EA\uFFFD\uFFFD\u200E\u200F\uFFFD",
    // 9
    u"\u00A0\u00A1\u00A2\u00A3\u00A4\u00A5\u00A6\u00A7\u00A8\u00A9\u00AA\u00AB\u00AC\u00AD\u00AE\u00AF"
    u"\u00B0\u00B1\u00B2\u00B3\u00B4\u00B5\u00B6\u00B7\u00B8\u00B9\u00BA\u00BB\u00BC\u00BD\u00BE\u00BF"
    u"\u00C0\u00C1\u00C2\u00C3\u00C4\u00C5\u00C6\u00C7\u00C8\u00C9\u00CA\u00CB\u00CC\u00CD\u00CE\u00CF"
    u"\u011E\u00D1\u00D2\u00D3\u00D4\u00D5\u00D6\u00D7\u00D8\u00D9\u00DA\u00DB\u00DC\u0130\u015E\u00DF"
    u"\u00E0\u00E1\u00E2\u00E3\u00E4\u00E5\u00E6\u00E7\u00E8\u00E9\u00EA\u00EB\u00EC\u00ED\u00EE\u00EF"
    u"\u011F\u00F1\u00F2\u00F3\u00F4\u00F5\u00F6\u00F7\u00F8\u00F9\u00FA\u00FB\u00FC\u0131\u015F\u00FF",
};

int hexDigit(char c)
{
    return c >= '0' && c <= '9'   ? c - '0'
           : c >= 'A' && c <= 'F' ? c - 'A' + 10
           : c >= 'a' && c <= 'f' ? c - 'a' + 10
                                  : -1;
}

// Takes `count` hexadecimal digits off the front; -1, and no change, when others stand there.
std::int64_t takeHex(std::string_view& text, std::size_t count)
{
    if (text.size() < count)
        return -1;
    // Eight digits fit with room to spare, so a code is never negative and can't be mistaken for
    // the -1.
    std::int64_t code = 0;
    for (std::size_t i = 0; i < count; ++i) {
        const int digit = hexDigit(text[i]);
        if (digit < 0)
            return -1;
        code = code * 16 + digit;
    }
    // Only now, so that a failure halfway leaves the text as it was.
    text.remove_prefix(count);
    return code;
}

// The halves D83D and DE00 make 0x10000 + (0x3D << 10) + 0x200 = 0x1F600, which needs a wchar_t of
// more than 16 bits. The first half is looked for at the end of the text, so the two may come from
// separate escapes. A half without its partner stays as it is.
void append(std::wstring& text, std::int64_t code)
{
    // A character beyond the first 65536 comes as two halves.
    if (code >= 0xDC00 && code < 0xE000 && !text.empty() && text.back() >= 0xD800 && text.back() < 0xDC00)
        text.back() = wchar_t(0x10000 + ((text.back() - 0xD800) << 10) + (code - 0xDC00));
    else
        text += code > 0x10FFFF ? L'\uFFFD' : wchar_t(code);
}

// Reads the escape at the front, if there is one.
bool takeEscape(std::string_view& text, std::wstring& out, char& page)
{
    // Removes the escape only when it is there, so the tests after a miss see the same text.
    const auto begins = [&](std::string_view escape) {
        const bool found = text.starts_with(escape);
        text.remove_prefix(found ? escape.size() : 0);
        return found;
    };
    if (begins("\\\\")) {
        out += L'\\';
    } else if (begins("\\N\\")) { // for printers only, says the standard, but programs mean a new line
        out += L'\n';
    } else if (text.size() > 3 && text.starts_with("\\S\\")) {
        // The escape stands for the character 128 places higher: on page A, d is 100 | 128 = 228,
        // or U+00E4. Other pages are looked up by code - 32, so d is entry 68 of its page.
        const auto code = static_cast<unsigned char>(text[3]);
        // An apostrophe is doubled here too, so that the escape takes five characters instead of
        // four.
        text.remove_prefix(text.substr(3).starts_with("''") ? 5 : 4);
        // A page has 96 entries, for the codes 32 to 127; any other code would read outside it and
        // is treated as on page A.
        out += page == 'A' || code < 32 || code > 127 ? wchar_t(code | 128) : wchar_t(pages[page - 'B'][code - 32]);
    } else if (text.size() > 3 && text[1] == 'P' && text[3] == '\\' && text[2] >= 'A' && text[2] <= 'I') {
        page = text[2];
        text.remove_prefix(4);
    } else if (text.starts_with("\\X\\") && text.size() > 4 && hexDigit(text[3]) >= 0 && hexDigit(text[4]) >= 0) {
        text.remove_prefix(3);
        // Both digits were tested above, so takeHex can't fail. The codes up to 255 are the same
        // in ISO 8859-1 and Unicode.
        out += wchar_t(takeHex(text, 2));
    } else if (text.starts_with("\\X2\\") || text.starts_with("\\X4\\")) {
        const std::size_t digits = text[2] == '2' ? 4 : 8;
        text.remove_prefix(4);
        // Some programs begin each escape with a byte order mark and end it in the middle of a character.
        for (std::int64_t code = takeHex(text, digits); code >= 0; code = takeHex(text, digits))
            if (code != 0xFEFF)
                append(out, code);
        if (const std::size_t end = text.substr(0, digits + 3).find("\\X0\\"); end != text.npos)
            text.remove_prefix(end + 4);
    } else {
        // Nothing has been removed here, and decodeText then keeps the backslash as a character.
        return false;
    }
    return true;
}

// Takes the characters up to the next printable ASCII one off the front, and escapes them together.
void encodeOthers(std::wstring_view& text, std::string& out)
{
    // The first character must not be printable ASCII. The run would be empty otherwise, and the
    // caller's loop would not advance.
    const auto* stop = std::find_if(text.begin(), text.end(), [](wchar_t c) { return c >= L' ' && c <= L'~'; });
    const std::wstring_view others(text.begin(), std::size_t(stop - text.begin()));
    // One character beyond FFFF puts the whole run in the long form: U+00E4 and U+1F600 together
    // give \X4\000000E40001F600\X0\.
    const int digits = std::any_of(others.begin(), others.end(), [](wchar_t c) { return c > 0xFFFF; }) ? 8 : 4;
    out += digits == 8 ? "\\X4\\" : "\\X2\\";
    for (const wchar_t c : others) {
        // Halves of characters and numbers beyond Unicode can't be written as characters, and
        // become U+FFFD. The test for negative ones is there because wchar_t may be signed.
        const bool isCharacter = c >= 0 && c <= 0x10FFFF && !(c >= 0xD800 && c < 0xE000);
        const std::uint32_t code = isCharacter ? std::uint32_t(c) : 0xFFFD;
        // From the highest digit down: with four digits the shifts are 12, 8, 4 and 0, and U+00E4
        // gives 00E4.
        for (int shift = 4 * (digits - 1); shift >= 0; shift -= 4)
            out += "0123456789ABCDEF"[code >> shift & 15];
    }
    out += "\\X0\\";
    text.remove_prefix(others.size());
}

} // namespace

void decodeText(std::string_view encoded, std::wstring& text)
{
    // Line ends are not plain, so they stop the quick copy below and get to the step that removes
    // them. Bytes from 128 on aren't either, being negative in a signed char, which the search for
    // the end of their run relies on too.
    const auto isPlain = [](char c) { return c >= ' ' && c != '\'' && c != '\\'; };
    // Sized for the case that all is plain, where each byte gives one character and the loop
    // needn't grow the text.
    text.resize(encoded.size());
    std::size_t plain = 0;
    for (; plain < encoded.size() && isPlain(encoded[plain]); ++plain)
        text[plain] = wchar_t(encoded[plain]);
    if (plain == encoded.size())
        return;

    // Cuts off the places that weren't filled, since the rest is appended.
    text.resize(plain);
    encoded.remove_prefix(plain);
    // Line ends inside a text only keep the lines of the file short, and may stand within an escape.
    std::string joined;
    if (encoded.find_first_of("\r\n") != std::string_view::npos) {
        joined = encoded;
        std::erase_if(joined, [](char c) { return c == '\r' || c == '\n'; });
        // The view now points into joined, which is declared outside this block to outlive the
        // loop.
        encoded = joined;
    }
    // Each text begins on page A again, whatever the one before it chose.
    char page = 'A';
    while (!encoded.empty()) {
        const char c = encoded.front();
        if (c == '\\' && takeEscape(encoded, text, page))
            continue;
        if (static_cast<unsigned char>(c) >= 128) {
            // A character may take several bytes, so the run is converted as a whole.
            const auto* stop = std::find_if(encoded.begin(), encoded.end(), [](char b) { return b >= 0; });
            const std::string_view bytes(encoded.begin(), std::size_t(stop - encoded.begin()));
            std::wstring wide = common::toWide(bytes);
            std::erase(wide, L'\uFEFF');
            // U+FFFD is taken as the sign that the bytes didn't convert. Each byte of the run then
            // becomes the character of its own number, as in ISO 8859-1: E4 becomes U+00E4.
            if (wide.find(L'\uFFFD') == std::wstring::npos)
                text += wide;
            else
                std::transform(bytes.begin(), bytes.end(), std::back_inserter(text),
                               [](char b) { return wchar_t(static_cast<unsigned char>(b)); });
            encoded.remove_prefix(bytes.size());
            continue;
        }
        text += wchar_t(c);
        // Of a doubled apostrophe one has just been added and both go; a single one is kept as it
        // is.
        encoded.remove_prefix(encoded.starts_with("''") ? 2 : 1);
    }
}

void encodeText(std::wstring_view text, std::string& out)
{
    const auto isPlain = [](wchar_t c) { return c >= L' ' && c <= L'~' && c != L'\'' && c != L'\\'; };
    out += '\'';
    // The output may hold earlier text, so the quick copy counts from here.
    const std::size_t begin = out.size();
    out.resize(begin + text.size());
    std::size_t plain = 0;
    for (; plain < text.size() && isPlain(text[plain]); ++plain)
        out[begin + plain] = char(text[plain]);
    // Drops the unused places before anything is appended, or they would stay in the output as
    // zero bytes.
    out.resize(begin + plain);
    text.remove_prefix(plain);
    while (!text.empty()) {
        const wchar_t c = text.front();
        if (c < L' ' || c > L'~') {
            encodeOthers(text, out);
            continue;
        }
        // Doubled, as decodeText expects: a'b is written as 'a''b'.
        if (c == L'\'' || c == L'\\')
            out += char(c);
        out += char(c);
        text.remove_prefix(1);
    }
    out += '\'';
}

// Adds no quotes and doubles nothing, so apostrophes and backslashes come out as they went in.
void encodeForeign(std::wstring_view text, std::string& out)
{
    while (!text.empty()) {
        if (text.front() > L'~') {
            encodeOthers(text, out);
            continue;
        }
        out += char(text.front());
        text.remove_prefix(1);
    }
}

} // namespace step
