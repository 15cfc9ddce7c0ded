/*
 * Reads and changes the parameter values of electrical styles with the help of their templates. A
 * style holds its values by parameter id; which of them name other styles, and of what type,
 * stands in the template. Both sub-style functions therefore collect the matching ids through
 * getStyleParamIds first and then look up the values in the style.
 */
#include "model/mepstyles/TemplatedStyle.h"

#include "hostapi/IAecStyleSource.h"
#include "hostapi/IStyleTemplateSource.h"
#include "model/core/Aspects.h"
#include "model/core/ModelObject.h"

#include <stdexcept>

namespace aec {

namespace {

// The result refers into the map and lasts only as long as its entry.
template <class Value>
const Value& find(const std::map<Guid, Value>& values, const Guid& id, const char* what)
{
    const auto found = values.find(id);
    if (found == values.end())
        throw std::out_of_range(std::string(what) + " " + guidToString(id));
    return found->second;
}

// The parameters that name styles of a type.
std::vector<Guid> getStyleParamIds(const IStyleTemplateSource& templates, eStyleType type, const CTemplatedStyle& style)
{
    std::vector<Guid> ids;
    // Without a template there are no definitions and so no sub-styles. A failing lookup of a
    // template that is named goes on to the caller, unlike in getTemplateKindId.
    if (isNilGuid(style.getTemplateId()))
        return ids;
    const CStyleTemplate& definitions = templates.getStyleTemplate(style.getTemplateId());
    for (const Guid& id : definitions.getParamIds()) {
        // Null for other kinds of definitions. A plain integer parameter is passed over too,
        // though StyleParamDefinition derives from its type.
        const auto* definition = std::get_if<StyleParamDefinition>(&definitions.getParamDefinition(id));
        if (definition && definition->styleType == type)
            ids.push_back(id);
    }
    return ids;
}

std::int32_t getStyleIdParam(const CTemplatedStyle& style, const Guid& paramId)
{
    // Throws std::out_of_range when the style has no value for the parameter, and
    // std::bad_variant_access when the value is of another kind.
    return std::get<StyleIdValue>(style.getParamValue(paramId));
}

} // namespace

std::vector<Guid> CStyleTemplate::getParamIds() const
{
    std::vector<Guid> ids;
    for (const auto& [id, definition] : m_definitions)
        ids.push_back(id);
    return ids;
}

const ParamDefinitionVariant& CStyleTemplate::getParamDefinition(const Guid& id) const
{
    return find(m_definitions, id, "The template doesn't define the parameter");
}

void CStyleTemplate::setParamDefinition(const Guid& id, ParamDefinitionVariant definition)
{
    m_definitions.insert_or_assign(id, std::move(definition));
}

const ParamValueVariant& CTemplatedStyle::getParamValue(const Guid& paramId) const
{
    return find(m_params, paramId, "The style has no value for the parameter");
}

void CTemplatedStyle::setParamValue(const Guid& paramId, ParamValueVariant value)
{
    m_params.insert_or_assign(paramId, std::move(value));
}

eStyleType getElectricalObjectStyleType(const IModelObject& object)
{
    for (const ShapeType* type :
         {&ShapeTypes::LightFixture, &ShapeTypes::WiringAccessory, &ShapeTypes::DistributionBoard})
        if (object.getTypeCode() == type->code)
            return type->attributes.style.type;
    AEC_FAIL("The object isn't electrical");
}

CTemplatedStyle getTemplatedStyleOfObject(const IAecStyleSource& styles, const IModelObject& object)
{
    const eStyleType type = getElectricalObjectStyleType(object);
    // The cast throws std::bad_cast for an object that isn't an IStyledObject.
    return styles.getTemplatedStyle(type, dynamic_cast<const IStyledObject&>(object).getStyleId(type));
}

std::vector<std::int32_t> getSubStyleIds(const SubStyleContext& context, eStyleType type, const CTemplatedStyle& style)
{
    std::vector<std::int32_t> ids;
    for (const Guid& paramId : getStyleParamIds(context.templates, type, style))
        ids.push_back(getStyleIdParam(style, paramId));
    return ids;
}

void replaceSubStyleIds(const SubStyleContext& context, CTemplatedStyle& style, eStyleType type,
                        const std::map<std::int32_t, std::int32_t>& newIds)
{
    // Changes go to a copy, so a failure halfway leaves the style untouched. Each parameter is
    // read once, from the old style; a mapping of 5 to 8 and 8 to 5 thus swaps the two.
    CTemplatedStyle changed = style;
    for (const Guid& paramId : getStyleParamIds(context.templates, type, style)) {
        const auto newId = newIds.find(getStyleIdParam(style, paramId));
        // An id that is to stay needs an entry as well, such as 7 to 7.
        AEC_ASSERT(newId != newIds.end());
        changed.setParamValue(paramId, StyleIdValue(newId->second));
    }
    style = changed;
}

Guid getTemplateKindId(const IStyleTemplateSource& templates, eStyleType type, const CTemplatedStyle& style)
{
    // A nil id, or std::out_of_range from the lookup, leads to the default kind of the type; other
    // exceptions pass through.
    if (!isNilGuid(style.getTemplateId()))
        try {
            return templates.getStyleTemplate(style.getTemplateId()).getTemplateKindId();
        } catch (const std::out_of_range&) {
        }
    return getDefaultTemplateKindId(type);
}

} // namespace aec
