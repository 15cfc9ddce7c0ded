#include "convert/core/ElementImport.h"
#include "hostapi/IAecStyleSource.h"
#include "hostapi/IMui.h"
#include "ifc2x3/IfcRelAssignsToGroup.h"
#include "ifc2x3/IfcSystem.h"
#include "model/mep/Equipment.h"
#include "model/mep/MepSystemStyleDescription.h"
#include "model/storage/ITransaction.h"

namespace aec {

namespace {

// The systems of a project, while an import adds those of its file. Systems of the same name are one.
class CIfcSystemImporter
{
public:
    CIfcSystemImporter(IStyles<CMepSystemStyleDescription>& project, const IMui& texts)
        : m_project(project), m_texts(texts)
    {
        for (const auto& [id, system] : project.getStyles())
            if (system.getSystemParameters().label.empty())
                m_ids.try_emplace(system.getName(), id);
    }

    void registerElementSystem(IModelObject& object, const IfcSystem& system)
    {
        auto* member = dynamic_cast<IMepSystemMember*>(&object);
        if (!member)
            return;
        const bool isAir = shapeCast<CAirEquipment>(&object) != nullptr;
        const std::wstring name = textOf(system.m_Name);
        const std::uint32_t id =
            add(name.empty() ? m_texts.getText(243) : name, isAir ? eSystemType::OtherAir : eSystemType::OtherPipes);
        std::vector<std::uint32_t> ids = member->getOwnSystemStyleIds();
        if (std::ranges::find(ids, id) == ids.end()) {
            ids.push_back(id);
            member->setOwnSystemStyleIds(ids);
        }
    }

    void commit() { m_project.addStyles(m_added); }

private:
    std::uint32_t add(const std::wstring& name, eSystemType type)
    {
        const auto [place, isNew] = m_ids.try_emplace(name);
        if (isNew) {
            m_nextId = std::max(m_nextId, m_project.takeNextId());
            place->second = m_nextId++;
            m_added.try_emplace(place->second, place->second, Guid(), name, SystemParameters(type));
        }
        return place->second;
    }

    IStyles<CMepSystemStyleDescription>& m_project;
    const IMui& m_texts;
    std::map<std::wstring, std::uint32_t> m_ids; // by name
    std::map<std::uint32_t, CMepSystemStyleDescription> m_added;
    std::uint32_t m_nextId = CMepSystemStyleDescription::getFirstNonDefaultStyleId();
};

} // namespace

// Runs when all else is imported.
void importSystems(ElementImport& run)
{
    std::multimap<std::uint32_t, std::shared_ptr<IfcSystem>> systems; // by object
    for (const auto& relation : run.context.getEntitiesOfType<IfcRelAssignsToGroup>())
        if (const auto system = std::dynamic_pointer_cast<IfcSystem>(relation->m_RelatingGroup))
            for (const auto& member : relation->m_RelatedObjects)
                if (member && run.context.isImported(member->m_entity_id))
                    systems.emplace(run.context.getObjectId(member->m_entity_id), system);

    const auto importer = std::make_shared<CIfcSystemImporter>(
        run.services.styleSource->getStyles<CMepSystemStyleDescription>(), *run.services.texts);
    for (const auto& [id, system] : systems)
        if (IModelObject* object = run.target.getForModify(id))
            importer->registerElementSystem(*object, *system);
    run.commitAtEnd([importer] { importer->commit(); });
}

} // namespace aec
