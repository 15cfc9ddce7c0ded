/*
 * Holds what the attribute types need outside their templates: the refusal of numbers, the search
 * for enumeration items and the growth of inverse lists.
 */
#include "ifc2x3/IfcPPAttributes.h"

#include "base/Exceptions.h"
#include "base/Text.h"
#include "ifc2x3/step/Text.h"

double refuseNumber()
{
    AEC_THROW(aec::InternalErrorException, L"A number is not finite");
}

int IfcPPItems::find(std::string_view name) const
{
    const char* const* found = std::find(m_names, m_names + m_size, name);
    if (found == m_names + m_size)
        found = std::find(m_names, m_names + m_size, step::toCapitals(std::string(name)));
    return found == m_names + m_size ? -1 : int(found - m_names);
}

int IfcPPItems::find(std::wstring_view text) const
{
    // Needs something between the points: ".FLOOR." becomes "FLOOR", but ".." stays as it is.
    if (text.size() > 2 && text.front() == L'.' && text.back() == L'.')
        text = text.substr(1, text.size() - 2);
    return find(common::toUtf8(text));
}

std::string IfcPPItems::stepText(int item) const
{
    return std::string(1, '.').append(m_names[item]).append(1, '.');
}

void IfcPPInverseBase::push_back(const std::shared_ptr<IfcPPEntity>& entity)
{
    if (!m_entities)
        m_entities = std::make_unique<std::vector<std::weak_ptr<IfcPPEntity>>>();
    // Kept as a weak pointer, so an entity doesn't keep alive the relations that point to it.
    m_entities->push_back(entity);
}
