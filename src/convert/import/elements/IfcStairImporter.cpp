#include "aecmath/Solids.h"
#include "convert/core/IfcCommonAlgo.h"
#include "convert/core/IfcObjectRelations.h"
#include "convert/core/MeshShapeImport.h"
#include "ifc2x3/IfcFooting.h"
#include "ifc2x3/IfcPropertySet.h"
#include "ifc2x3/IfcPropertySingleValue.h"
#include "ifc2x3/IfcRailing.h"
#include "ifc2x3/IfcRelDecomposes.h"
#include "ifc2x3/IfcStair.h"

// Stairs, railings and footings keep their bodies as they came, and what the file says of their sizes. A stair is its
// flights and landings; its railings are objects of their own.
namespace aec {

namespace {

using drawing::MeshValue;
using Values = drawing::CIfcMeshShape::Values;

// Null for a property that the object hasn't, or that has no single value.
IfcValue findValue(const IfcObject& object, std::wstring_view setName, std::wstring_view propertyName)
{
    const auto set = ifc::findPropertySetByName(object, setName);
    const auto property = std::dynamic_pointer_cast<IfcPropertySingleValue>(
        set ? ifc::findPropertyByName(set->m_HasProperties, propertyName) : nullptr);
    return property ? property->m_NominalValue : nullptr;
}

void readLength(const ElementImport& run, const IfcValue& value, MeshValue key, Values& values)
{
    if (const auto length = std::dynamic_pointer_cast<IfcLengthMeasure>(value))
        values.emplace(int(key), run.context.getMeasureFactors().toMillimetres(*length));
}

// Some programs write counts as plain integers.
void readCount(const IfcValue& value, MeshValue key, Values& values)
{
    constexpr double maxCount = 1e6;
    double count = 0;
    if (const auto measure = std::dynamic_pointer_cast<IfcCountMeasure>(value))
        count = *measure;
    else if (const auto integer = std::dynamic_pointer_cast<IfcInteger>(value))
        count = *integer;
    if (count >= 1 && count < maxCount)
        values.emplace(int(key), unsigned(count));
}

Values measure(const MbModel& body)
{
    return {{int(MeshValue::Volume), aecmath::calculateVolume(body)}};
}

void importStair(ElementImport& run, const std::shared_ptr<IfcStair>& stair)
{
    ifc::MeshShapeRules rules;
    rules.excludedParts = {IFCRAILING};
    rules.readValues = [&](const MbModel& body) {
        constexpr wchar_t set[] = L"Pset_StairCommon";
        Values values = measure(body);
        readCount(findValue(*stair, set, L"NumberOfRiser"), MeshValue::RiserCount, values);
        readCount(findValue(*stair, set, L"NumberOfTreads"), MeshValue::TreadCount, values);
        readLength(run, findValue(*stair, set, L"TreadLength"), MeshValue::TreadLength, values);
        readLength(run, findValue(*stair, set, L"RiserHeight"), MeshValue::RiserHeight, values);
        return values;
    };
    ifc::importAsMeshShape(run, stair, rules);
}

// The stair or ramp to which a railing belongs, or null.
std::shared_ptr<IfcObjectDefinition> findHost(const IfcRailing& railing)
{
    const auto relation = railing.m_Decomposes.first();
    const auto whole = relation ? relation->m_RelatingObject : nullptr;
    return whole && (whole->m_entity_enum == IFCRAMP || whole->m_entity_enum == IFCSTAIR) ? whole : nullptr;
}

// One whose stair or ramp failed has failed with it.
void importRailing(ElementImport& run, const std::shared_ptr<IfcRailing>& railing)
{
    const auto host = findHost(*railing);
    if (host && !run.context.isImported(host->m_entity_id))
        return;
    ifc::MeshShapeRules rules;
    rules.readValues = [&](const MbModel&) {
        const wchar_t* kind = !host ? L"NoParent" : host->m_entity_enum == IFCRAMP ? L"RampParent" : L"StairwayParent";
        Values values{{int(MeshValue::RailingHost), kind}};
        readLength(run, findValue(*railing, L"Pset_RailingCommon", L"Height"), MeshValue::Height, values);
        return values;
    };
    ifc::importAsMeshShape(run, railing, rules);
}

void importFooting(ElementImport& run, const std::shared_ptr<IfcFooting>& footing)
{
    ifc::MeshShapeRules rules;
    rules.readValues = [&](const MbModel& body) {
        Values values = measure(body);
        if (footing->m_PredefinedType != nullptr)
            values.emplace(int(MeshValue::PredefinedType), unsigned(footing->m_PredefinedType->m_enum));
        return values;
    };
    ifc::importAsMeshShape(run, footing, rules);
}

} // namespace

void importStairs(ElementImport& run)
{
    run.forEach<IfcStair>([&](const auto& stair) { importStair(run, stair); });
}

void importRailings(ElementImport& run)
{
    run.forEach<IfcRailing>([&](const auto& railing) { importRailing(run, railing); });
}

void importFootings(ElementImport& run)
{
    run.forEach<IfcFooting>([&](const auto& footing) { importFooting(run, footing); });
}

} // namespace aec
