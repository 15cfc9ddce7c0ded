/*
 * Keeps user attributes by id and supplies defaults for kinds that count as present even without
 * an entry. A stored value goes before the default, which is made from the definition in the
 * registry.
 */
#include "model/core/UserAttributeContainer.h"

#include "hostapi/IUserAttributeRegistry.h"

namespace aec {

namespace {

bool hasImplicitValue(const ParamDefinition& definition)
{
    const ParamKind kind = definition.getKind();
    return kind == ParamKind::Enumeration || kind == ParamKind::Boolean || kind == ParamKind::Code;
}

} // namespace

void CUserAttributeContainer::setUserAttributes(const UserAttributeMap& attributes)
{
    if (!attributes.empty() || !m_attributes->empty())
        m_attributes.write() = attributes;
}

bool CUserAttributeContainer::hasUserAttribute(const Guid& id, const IUserAttributeRegistry& registry) const
{
    // True doesn't mean that an entry is stored: a Boolean still counts as present after
    // removeUserAttribute.
    return hasImplicitValue(registry.getParamDefinition(id)) || m_attributes->contains(id);
}

UserAttributeValue CUserAttributeContainer::getUserAttribute(const Guid& id,
                                                             const IUserAttributeRegistry& registry) const
{
    if (const auto entry = m_attributes->find(id); entry != m_attributes->end())
        return entry->second;

    const ParamDefinition& definition = registry.getParamDefinition(id);
    // The same test as in hasUserAttribute, so an id for which that gives true doesn't fail here.
    if (!hasImplicitValue(definition))
        AEC_FAIL(L"Tried to get a nonexistent attribute!");
    return makeDefaultValue(definition);
}

void CUserAttributeContainer::setUserAttribute(const Guid& id, const UserAttributeValue& value)
{
    m_attributes.write()[id] = value;
}

bool CUserAttributeContainer::removeUserAttribute(const Guid& id)
{
    // Looks first, so that write() isn't called for an id without an entry.
    return m_attributes->contains(id) && m_attributes.write().erase(id);
}

} // namespace aec
