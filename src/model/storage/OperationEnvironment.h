#pragma once

#include "model/core/ItemIdSet.h"

#include <optional>

namespace aec {

class IObjectProvider;

enum class eRelationsEnvironment
{
    None = 0,
    // All valid objects, phantoms included.
    All = 1,
};

// The objects that an operation acts on, and the others that it may affect.
class COperationEnvironment
{
public:
    // The provider must outlive the environment, which is read when somebody first asks for it: most checks of a few
    // objects in a large model don't.
    COperationEnvironment(CItemIdSet objects, eRelationsEnvironment kind, const IObjectProvider& provider);
    COperationEnvironment(CItemIdSet objects, CItemIdSet environment);

    const CItemIdSet& getObjects() const { return m_objects; }
    const CItemIdSet& getEnvironment() const;

    static CItemIdSet getAllObjectsEnvironment(eRelationsEnvironment kind, const IObjectProvider& provider);

private:
    CItemIdSet m_objects;
    mutable std::optional<CItemIdSet> m_environment;
    const IObjectProvider* m_provider = nullptr;
};

} // namespace aec
