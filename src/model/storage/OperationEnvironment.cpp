#include "model/storage/OperationEnvironment.h"

#include "base/Exceptions.h"
#include "model/storage/IObjectProvider.h"

namespace aec {

COperationEnvironment::COperationEnvironment(CItemIdSet objects, eRelationsEnvironment kind,
                                             const IObjectProvider& provider)
    : COperationEnvironment(std::move(objects), getAllObjectsEnvironment(kind, provider))
{}

COperationEnvironment::COperationEnvironment(CItemIdSet objects, CItemIdSet environment)
    : m_objects(std::move(objects)), m_environment(std::move(environment))
{
    m_environment -= m_objects;
}

CItemIdSet COperationEnvironment::getAllObjectsEnvironment(eRelationsEnvironment kind, const IObjectProvider& provider)
{
    switch (kind) {
    case eRelationsEnvironment::None:
        return {};
    case eRelationsEnvironment::All: {
        CItemIdSet ids = provider.getAllIds(), invalid;
        for (const uint32_t id : ids) {
            if (!provider.isValid(id))
                invalid.insert(id);
        }
        return ids -= invalid;
    }
    }
    AEC_THROW(AecException, L"Invalid environment type");
}

} // namespace aec
