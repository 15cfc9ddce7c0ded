/*
 * Keeps the attributes in two maps: one finds a definition by attribute id, the other lists the
 * ids of an entity type in the order in which they were defined. Both are filled by define, which
 * has to run before a lookup can find the attribute.
 */
#pragma once

#include "base/Guid.h"
#include "hostapi/IUserAttributeRegistry.h"
#include "model/core/ParamDefinition.h"

#include <map>

namespace refhost {

// The project's user attributes. Each is defined for one type of objects or styles and goes into files.
class UserAttributes final : public aec::IUserAttributeRegistry
{
public:
    void define(const aec::Guid& entityType, const aec::Guid& id, aec::ParamDefinition definition)
    {
        m_definitions.insert_or_assign(id, std::move(definition));
        m_ids[entityType].push_back(id);
    }

    void registerContainer(aec::IUserAttributeContainer*) override {}
    void unregisterContainer(aec::IUserAttributeContainer*) override {}
    const aec::ParamDefinition& getParamDefinition(const aec::Guid& attribute) const override
    {
        // Throws std::out_of_range for an id that was never defined.
        return m_definitions.at(attribute);
    }
    Flags getAttributeFlags(const aec::Guid&, const aec::Guid&) const override { return {true, true}; }
    std::vector<aec::Guid> getAttributeIds(const aec::Guid& entityType) const override
    {
        const auto found = m_ids.find(entityType);
        // A type without attributes gives an empty list, and the lookup adds no entry for it.
        return found == m_ids.end() ? std::vector<aec::Guid>() : found->second;
    }

private:
    std::map<aec::Guid, aec::ParamDefinition> m_definitions;
    std::map<aec::Guid, std::vector<aec::Guid>> m_ids;
};

} // namespace refhost
