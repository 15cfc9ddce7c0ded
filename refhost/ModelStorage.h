/*
 * Keeps bodies in a map, under a new GUID from addModel or one that the caller brings to setModel.
 */
#pragma once

#include "base/Guid.h"
#include "hostapi/IGeometryModelStorage.h"
#include "kernel/Model.h"

#include <map>

namespace refhost {

// Bodies that styles and imported shapes name by their GUIDs.
class ModelStorage final : public aec::IGeometryModelStorage
{
public:
    aec::Guid addModel(const SPtr<const MbModel>& model) override
    {
        const aec::Guid id = aec::createGuid();
        m_models.emplace(id, model);
        return id;
    }
    SPtr<const MbModel> getModel(const aec::Guid& id) const override
    {
        // An unknown GUID gives null, not an exception.
        const auto found = m_models.find(id);
        return found == m_models.end() ? nullptr : found->second;
    }
    // A GUID that is already there gets the new body; emplace would keep the old one.
    void setModel(const aec::Guid& id, const SPtr<const MbModel>& model) { m_models.insert_or_assign(id, model); }

private:
    std::map<aec::Guid, SPtr<const MbModel>> m_models;
};

} // namespace refhost
