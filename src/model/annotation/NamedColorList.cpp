/*
 * Keeps a list of named colours behind one mutex. What comes in through addColor, addColors or
 * addEntries ends in addEntry, which compares ARGB values and takes no lock itself, so its caller
 * has to hold the lock or be alone with the list.
 */
#include "model/annotation/NamedColorList.h"

#include "hostapi/IMui.h"

#include <algorithm>

namespace aec {

void CNamedColorList::addBasicColors()
{
    static constexpr struct
    {
        std::uint32_t color;
        std::uint32_t textId;
    } basics[] = {{0xFF000000, 41}, {0xFF808080, 42}, {0xFFFF0000, 43}, {0xFF00FF00, 44}, {0xFF0000FF, 45}};
    for (const auto& [color, textId] : basics)
        m_colors.emplace_back(color, m_texts.getText(textId));
}

std::list<NamedColor> CNamedColorList::getColors() const
{
    const std::lock_guard lock(m_mutex);
    // The copy is made while the lock is still held, so the caller can walk through it without
    // one.
    return m_colors;
}

void CNamedColorList::setColors(const std::list<NamedColor>& colors)
{
    const std::lock_guard lock(m_mutex);
    m_colors = colors;
}

void CNamedColorList::clear()
{
    // Takes no lock here: setColors does, and a std::mutex must not be locked twice by one thread.
    setColors({});
}

bool CNamedColorList::addColor(std::uint32_t color)
{
    return addColors({color});
}

bool CNamedColorList::addColors(const std::vector<std::uint32_t>& colors)
{
    std::vector<NamedColor> entries;
    for (const std::uint32_t color : colors)
        entries.emplace_back(color);
    return addEntries(entries);
}

bool CNamedColorList::addEntries(const std::vector<NamedColor>& entries)
{
    const std::lock_guard lock(m_mutex);
    bool isAnyNew = false;
    // |= does not short-circuit, so entries after the first new one are tried too. With {red, red}
    // and an empty list, the first goes in, the second is found there and dropped, and the answer
    // is true.
    for (const NamedColor& entry : entries)
        isAnyNew |= addEntry(entry);
    return isAnyNew;
}

bool CNamedColorList::addEntry(const NamedColor& entry)
{
    if (std::any_of(m_colors.begin(), m_colors.end(), [&](const auto& color) { return color.color == entry.color; }))
        return false;
    m_colors.push_back(entry);
    return true;
}

} // namespace aec
