/*
 * Keeps a storey's name as an attribute but its height as a plain field, which is why comparing
 * and copying handle the height here, beside the base class.
 */
#include "model/elements/Level.h"

#include "aecmath/Precise.h"
#include "model/core/ElevationText.h"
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
    // Millimetres become metres: 3000 goes in as 3 and reads "+3,000".
    return aec::formatElevation(m_elevation / 1000, L"\u00B1");
}

bool CLevel::isEqualData(const IModelObject& other) const
{
    const CLevel* level = shapeCast<CLevel>(&other);
    // Heights match within a tolerance, names only exactly.
    return level && aecmath::MetricPrecise::equal(m_elevation, level->m_elevation) && getName() == level->getName() &&
           CModelObject::isEqualData(other);
}

void CLevel::copyDataTo(CLevel& target) const
{
    CModelObject::copyDataTo(target);
    target.m_elevation = m_elevation;
}

} // namespace aec::drawing
