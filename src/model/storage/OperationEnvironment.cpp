/*
 * Pairs the objects of an operation with the others around them. With a provider, the environment
 * of kind All stays unset until getEnvironment is first called and is then kept, while other kinds
 * are resolved in the constructor. The environment leaves out the operation's own objects.
 */
#include "model/storage/OperationEnvironment.h"

#include "base/Exceptions.h"
#include "model/storage/IObjectProvider.h"

namespace aec {

COperationEnvironment::COperationEnvironment(CItemIdSet objects, eRelationsEnvironment kind,
                                             const IObjectProvider& provider)
    : m_objects(std::move(objects)), m_provider(&provider)
{
    if (kind != eRelationsEnvironment::All)
        m_environment = getAllObjectsEnvironment(kind, provider);
}

// Subtracts m_objects and not the parameter, which has been moved from by then; m_objects has to
// stay declared before m_environment for this.
COperationEnvironment::COperationEnvironment(CItemIdSet objects, CItemIdSet environment)
    : m_objects(std::move(objects)), m_environment(environment - m_objects)
{}

const CItemIdSet& COperationEnvironment::getEnvironment() const
{
    if (!m_environment)
        m_environment = getAllObjectsEnvironment(eRelationsEnvironment::All, *m_provider) - m_objects;
    return *m_environment;
}

CItemIdSet COperationEnvironment::getAllObjectsEnvironment(eRelationsEnvironment kind, const IObjectProvider& provider)
{
    switch (kind) {
    case eRelationsEnvironment::None:
        return {};
    case eRelationsEnvironment::All: {
        CItemIdSet ids = provider.getAllIds(), invalid;
        // Invalid ids are gathered apart, so that the set isn't changed while the loop walks it.
        for (const std::uint32_t id : ids) {
            if (!provider.isValid(id))
                invalid.insert(id);
        }
        return ids -= invalid;
    }
    }
    AEC_THROW(AecException, L"Invalid environment type");
}

} // namespace aec
