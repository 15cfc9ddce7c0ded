#pragma once

#include "model/core/NamedColor.h"

#include <list>
#include <mutex>
#include <vector>

namespace aec {

class IMui;

// The colours that a user chooses from: five basic ones, and those that were mixed. Colours differ by their ARGB value,
// whatever their names; one that is there already keeps its name. May be used from several threads, unless it says
// otherwise.
class CNamedColorList
{
public:
    explicit CNamedColorList(const IMui& texts) : m_texts(texts) {} // must outlive the list

    // Black, grey, red, green and blue, once more at each call. Only for who has the list to himself.
    void addBasicColors();

    std::list<NamedColor> getColors() const; // in the order in which they came
    void setColors(const std::list<NamedColor>& colors);
    void clear();

    // These answer whether something new came in.
    bool addColor(std::uint32_t color);
    bool addColors(const std::vector<std::uint32_t>& colors);
    bool addEntries(const std::vector<NamedColor>& entries);
    bool addEntry(const NamedColor& entry); // only for who has the list to himself

private:
    mutable std::mutex m_mutex;
    const IMui& m_texts;
    std::list<NamedColor> m_colors;
};

} // namespace aec
