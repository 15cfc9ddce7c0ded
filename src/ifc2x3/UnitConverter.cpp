#include "ifc2x3/UnitConverter.h"

#include "ifc2x3/IfcConversionBasedUnit.h"
#include "ifc2x3/IfcMeasureWithUnit.h"
#include "ifc2x3/IfcPPModel.h"
#include "ifc2x3/IfcProject.h"
#include "ifc2x3/IfcSIUnit.h"
#include "ifc2x3/IfcUnitAssignment.h"
#include "ifc2x3/step/Text.h"

#include <cmath>
#include <numbers>
#include <optional>

namespace {

// The power of a length that the kind of unit measures.
int dimensionOf(const IfcNamedUnit& unit)
{
    if (unit.m_UnitType == IfcUnitEnum::AREAUNIT)
        return 2;
    return unit.m_UnitType == IfcUnitEnum::VOLUMEUNIT ? 3 : 1;
}

// The prefix belongs to the metre: a thousand million cubic millimetres are a cubic metre.
double prefixFactor(const IfcSIUnit& unit)
{
    static constexpr int exponents[] = {18, 15, 12, 9, 6, 3, 2, 1, -1, -2, -3, -6, -9, -12, -15, -18};
    return unit.m_Prefix ? std::pow(10.0, exponents[*unit.m_Prefix] * dimensionOf(unit)) : 1.0;
}

double numberOf(const IfcValue& value)
{
    if (const auto number = std::dynamic_pointer_cast<IfcPPReal>(value))
        return number->m_value;
    const auto integer = std::dynamic_pointer_cast<IfcPPInteger>(value);
    return integer ? double(integer->m_value) : 0.0;
}

// Files exist whose conversion factor is missing or zero; the names are fixed by the standard.
double factorByName(const IfcNamedUnit& unit, const std::wstring& name)
{
    std::wstring upper = step::toCapitals(name);
    for (const std::wstring power : {L"SQUARE ", L"CUBIC "})
        if (upper.starts_with(power))
            upper.erase(0, power.size());
    const struct
    {
        const wchar_t* name;
        double factor;
    } known[] = {
        {L"INCH", 0.0254}, {L"FOOT", 0.3048},   {L"FEET", 0.3048},
        {L"YARD", 0.9144}, {L"MILE", 1609.344}, {L"DEGREE", std::numbers::pi / 180},
    };
    for (const auto& row : known)
        if (upper == row.name)
            return std::pow(row.factor, dimensionOf(unit));
    return 0;
}

// In metres and their powers, or radians; 0 when the unit can't be understood. The depth guards against units defined
// by each other.
double factorOf(const IfcPPObject* object, int depth = 0)
{
    if (const auto* unit = dynamic_cast<const IfcSIUnit*>(object))
        return prefixFactor(*unit);
    const auto* unit = dynamic_cast<const IfcConversionBasedUnit*>(object);
    if (!unit || depth == 8)
        return 0;
    const auto& measure = unit->m_ConversionFactor;
    const double factor =
        measure ? numberOf(measure->m_ValueComponent) * factorOf(measure->m_UnitComponent.get(), depth + 1) : 0;
    return factor > 0 && std::isfinite(factor) ? factor : factorByName(*unit, textOf(unit->m_Name));
}

} // namespace

void UnitConverter::readUnits(const IfcPPModel& model)
{
    *this = {};
    // The project's own assignment counts; files without a project may still hold one.
    std::shared_ptr<IfcUnitAssignment> units;
    for (const auto& project : model.getEntities<IfcProject>())
        if (!units)
            units = project->m_UnitsInContext;
    if (const auto all = model.getEntities<IfcUnitAssignment>(); !units && !all.empty())
        units = all.front();
    if (!units)
        return;
    std::optional<double> area, volume;
    for (const IfcUnit& select : units->m_Units) {
        const auto unit = std::dynamic_pointer_cast<IfcNamedUnit>(select);
        const double factor = unit ? factorOf(unit.get()) : 0;
        if (factor > 0 && unit->m_UnitType == IfcUnitEnum::LENGTHUNIT)
            m_length = factor;
        if (factor > 0 && unit->m_UnitType == IfcUnitEnum::PLANEANGLEUNIT)
            m_angle = factor;
        if (factor > 0 && unit->m_UnitType == IfcUnitEnum::AREAUNIT)
            area = factor;
        if (factor > 0 && unit->m_UnitType == IfcUnitEnum::VOLUMEUNIT)
            volume = factor;
    }
    m_area = area.value_or(std::pow(m_length, 2));
    m_volume = volume.value_or(std::pow(m_length, 3));
}
