#pragma once

#include "model/core/ItemIdSet.h"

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
    COperationEnvironment(CItemIdSet objects, eRelationsEnvironment kind, const IObjectProvider& provider);
    COperationEnvironment(CItemIdSet objects, CItemIdSet environment);

    const CItemIdSet& getObjects() const { return m_objects; }
    const CItemIdSet& getEnvironment() const { return m_environment; }

    static CItemIdSet getAllObjectsEnvironment(eRelationsEnvironment kind, const IObjectProvider& provider);

private:
    CItemIdSet m_objects;
    CItemIdSet m_environment;
};

} // namespace aec
