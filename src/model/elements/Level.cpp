#include "model/elements/Level.h"

#include "aecmath/Precise.h"
#include "values/Value.h"

namespace aec::drawing {

std::wstring CLevel::getName() const
{
    return getAttribute(eAttribute::LevelName).asString();
}

void CLevel::setName(const std::wstring& name)
{
    setAttributeAndNotify(eAttribute::LevelName, name);
}

std::wstring CLevel::formatElevation() const
{
    const double metres = aecmath::roundValue(m_elevation / 1000, 3);
    const CLocale locale = CLocale::system();
    std::wstring text = locale.format(std::abs(metres), {.notation = 'f', .precision = 3});
    const std::wstring separator = locale.decimalSeparator();
    if (const size_t point = text.find(separator); point != std::wstring::npos)
        text.replace(point, separator.size(), L",");
    return (metres > 0 ? L"+" : metres < 0 ? L"-" : L"\u00B1") + text;
}

bool CLevel::isEqualData(const IModelObject& other) const
{
    const CLevel* level = shapeCast<CLevel>(&other);
    return level && aecmath::MetricPrecise::equal(m_elevation, level->m_elevation) && getName() == level->getName() &&
           CModelObject::isEqualData(other);
}

void CLevel::copyDataTo(CLevel& target) const
{
    CModelObject::copyDataTo(target);
    target.m_elevation = m_elevation;
}

} // namespace aec::drawing
