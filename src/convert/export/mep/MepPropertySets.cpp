/*
 * Builds property sets one after the other. The add methods put their properties into a maker that
 * getMaker creates on demand; finishSet stores what the maker yields and drops it, so that the
 * next property starts a new set. Properties added after the last finishSet end up in no set.
 */
#include "convert/export/mep/MepPropertySets.h"

#include "aecmath/Precise.h"
#include "convert/core/MepPropertyNames.h"
#include "ifc2x3/IfcPropertySet.h"

namespace aec {

ifc::CIfcPropertiesMaker& CMepPropertySets::getMaker()
{
    if (!m_maker)
        m_maker.emplace(m_context);
    return *m_maker;
}

void CMepPropertySets::addText(const std::wstring& name, const std::wstring& value)
{
    getMaker().addEnumeratedValue(name, value);
}

// With two texts, code 1 gives the second text and code 2 the other one. A null text within the
// list writes nothing, even if there is another, which stands in just for codes past the end.
void CMepPropertySets::addCode(const std::wstring& name, std::optional<std::uint32_t> code, Texts texts,
                               const wchar_t* other)
{
    if (!code)
        return;
    if (const wchar_t* text = *code < texts.size() ? texts.begin()[*code] : other)
        addText(name, text);
}

// Here a code past the end is dropped without a substitute.
void CMepPropertySets::addCode(const mep::CodedProperty& property, std::optional<std::uint32_t> code)
{
    if (code && *code < property.texts.size() && property.texts[*code])
        addText(property.name, property.texts[*code]);
}

// Values that aren't above zero within the metric tolerance are left out, as the measure has to be
// positive: 100, 0, 50 becomes 100, 50.
void CMepPropertySets::addLengths(const std::wstring& name, const std::vector<double>& values)
{
    std::vector<IfcValue> measures;
    for (const double value : values)
        if (aecmath::MetricPrecise(value) > 0)
            measures.push_back(IfcPositiveLengthMeasure(value));
    if (!measures.empty())
        getMaker().addListValue(name, measures);
}

void CMepPropertySets::addTexts(const std::wstring& name, const std::vector<std::wstring>& values)
{
    std::vector<IfcValue> labels;
    for (const std::wstring& value : values)
        labels.push_back(IfcLabel(value));
    if (!labels.empty())
        getMaker().addListValue(name, labels);
}

// Width lies along X here, but along Y in addBodySizes. A box of 600 by 400 gives the length 400
// here and the body length 600 there.
void CMepPropertySets::addNominalSizes(const std::wstring& heightName)
{
    addLength(L"NominalLength", m_body.GetLengthY());
    addLength(L"NominalWidth", m_body.GetLengthX());
    addLength(heightName, m_body.GetLengthZ());
}

void CMepPropertySets::addBodySizes()
{
    addLength(L"NominalBodyLength", m_body.GetLengthX());
    addLength(L"NominalBodyWidth", m_body.GetLengthY());
    addLength(L"NominalBodyDepth", m_body.GetLengthZ());
}

void CMepPropertySets::finishSet(const std::wstring& name)
{
    if (auto set = getMaker().makePropertySet(name))
        m_sets.push_back(set);
    m_maker.reset();
}

} // namespace aec
