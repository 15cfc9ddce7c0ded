/*
 * Puts imported objects into the systems that the file assigns them to. importSystems gathers the
 * systems of each object from the group relations, orders them by the object's ports where there
 * are several, and registers them one by one, where the name decides between a system at hand and
 * a new one. Members get the ids of new systems at once, while the project gets the systems
 * themselves when the function passed to commitAtEnd runs. The objects must exist before all this.
 */
#include "convert/import/ElementImport.h"
#include "convert/import/IfcObjectRelations.h"
#include "convert/import/IfcShapeTraits.h"
#include "convert/import/ImportedStyles.h"
#include "convert/import/mep/IfcDistributionPortImporter.h"
#include "hostapi/IAecStyleSource.h"
#include "hostapi/IMui.h"
#include "ifc2x3/IfcDistributionPort.h"
#include "ifc2x3/IfcElement.h"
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
        // If several systems of the project have one name in files, the first keeps it.
        for (const auto& [id, system] : project.getStyles())
            m_ids.try_emplace(system.getNameInFiles(), id);
    }

    void registerElementSystem(IModelObject& object, const IfcSystem& system, eSystemType newType)
    {
        // Checked before add(), so that an object which can't have systems doesn't create one.
        auto* member = dynamic_cast<IMepSystemMember*>(&object);
        if (!member)
            return;
        const std::wstring name = textOf(system.m_Name);
        // Systems without a name all become the one with this text as its name.
        const std::uint32_t id = add(name.empty() ? m_texts.getText(243) : name, newType);
        // Appends without looking for the id, as the place in the list counts: an id may stand
        // there twice, for two ports in one system.
        std::vector<std::uint32_t> ids = member->getOwnSystemStyleIds();
        ids.push_back(id);
        member->setOwnSystemStyleIds(ids);
    }

    void commit() { m_project.addStyles(m_added); }

private:
    std::uint32_t add(const std::wstring& name, eSystemType type)
    {
        // A new name starts with id 0 and gets its real one below. For a known name the type is
        // ignored, so that of the project's system or of the first member stays.
        const auto [place, isNew] = m_ids.try_emplace(name);
        if (isNew) {
            // New systems stay out of the range of the default ones, even when the next id would
            // fall into it.
            place->second =
                std::max(CMepSystemStyleDescription::getFirstNonDefaultStyleId(), takeNextId(m_project, m_added));
            m_added.try_emplace(place->second, place->second, Guid(), name, SystemParameters(type));
        }
        return place->second;
    }

    IStyles<CMepSystemStyleDescription>& m_project;
    const IMui& m_texts;
    std::map<std::wstring, std::uint32_t> m_ids; // by name
    std::map<std::uint32_t, CMepSystemStyleDescription> m_added;
};

using Systems = std::vector<std::shared_ptr<IfcSystem>>;

bool isMember(const IfcObject& object, const IfcSystem& system)
{
    // Assignments of other kinds cast to null and don't count. Systems are compared by identity,
    // not by name.
    return std::ranges::any_of(object.m_HasAssignments, [&](const auto& relation) {
        const auto toGroup = std::dynamic_pointer_cast<IfcRelAssignsToGroup>(relation);
        return toGroup && toGroup->m_RelatingGroup.get() == &system;
    });
}

// Each port of an element belongs to the system in its place, so those of the ports come first. A file that doesn't
// tell one for each port leaves the order as it is.
Systems orderByPorts(const CIfcImportContext& context, const IfcElement& element, const Systems& systems)
{
    Systems ordered;
    // With ports in B and A and the systems A, B, C, the result is B, A, C; with both ports in A
    // it is A, A, B, C. For a port in several systems the first in the list counts.
    for (const auto& port : ifc::getOrderedPorts(context, element)) {
        const auto own = std::ranges::find_if(systems, [&](const auto& system) { return isMember(*port, *system); });
        if (own == systems.end())
            return systems;
        ordered.push_back(*own);
    }
    // Adds the systems that no port took. An element without ports gets its list back in the same
    // order.
    std::ranges::copy_if(systems, std::back_inserter(ordered),
                         [&](const auto& system) { return std::ranges::find(ordered, system) == ordered.end(); });
    return ordered;
}

// Of a system that the project doesn't have yet.
eSystemType getSystemType(const IModelObject& object, const IfcElement* element)
{
    // Air equipment counts as ducts whatever the element says, and an object that comes from
    // something other than an element counts as piping.
    const eSystemTypeGroup group = shapeCast<CAirEquipment>(&object) ? eSystemTypeGroup::Ducts
                                   : element                         ? ifc::getSystemTypeGroup(*element)
                                                                     : eSystemTypeGroup::Pipes;
    return group == eSystemTypeGroup::Ducts        ? eSystemType::OtherAir
           : group == eSystemTypeGroup::Electrical ? eSystemType::OtherElectrical
                                                   : eSystemType::OtherPipes;
}

struct Member
{
    // The last entity that led to the object, as several may have become one. Its ports give the
    // order of the systems.
    std::shared_ptr<IfcObjectDefinition> source;
    Systems systems{};
};

} // namespace

// Runs when all else is imported.
void importSystems(ElementImport& run)
{
    std::map<std::uint32_t, Member> members; // by object
    for (const auto& relation : run.context.getEntitiesOfType<IfcRelAssignsToGroup>())
        if (const auto system = std::dynamic_pointer_cast<IfcSystem>(relation->m_RelatingGroup))
            for (std::shared_ptr<IfcObjectDefinition> object : relation->m_RelatedObjects) {
                if (const auto port = std::dynamic_pointer_cast<IfcPort>(object))
                    object = ifc::getElementOfPort(*port); // so that a system of ports alone is one of elements, too
                if (object && run.context.isImported(object->m_entity_id)) {
                    // Keyed by object rather than by entity, so that entities which share an
                    // object pool their systems.
                    Member& member = members[run.context.getObjectId(object->m_entity_id)];
                    member.source = object;
                    // A group may hold an element and its ports, which all lead here with the same
                    // system.
                    if (std::ranges::find(member.systems, system) == member.systems.end())
                        member.systems.push_back(system);
                }
            }

    // Shared, so that the function passed to commitAtEnd keeps it alive until the commit.
    const auto importer = std::make_shared<CIfcSystemImporter>(
        run.services.styleSource->getStyles<CMepSystemStyleDescription>(), *run.services.texts);
    for (auto& [id, member] : members)
        run.attempt(*member.source, [&] {
            IModelObject* object = run.target.getForModify(id);
            if (!object)
                return;
            const auto* element = dynamic_cast<const IfcElement*>(member.source.get());
            // With one system there is nothing to order, which spares reading the ports again.
            if (element && member.systems.size() > 1)
                member.systems = orderByPorts(run.context, *element, member.systems);
            // The order of these calls becomes that of the ids in the member.
            for (const auto& system : member.systems)
                importer->registerElementSystem(*object, *system, getSystemType(*object, element));
        });
    run.commitAtEnd([importer] { importer->commit(); });
}

} // namespace aec
