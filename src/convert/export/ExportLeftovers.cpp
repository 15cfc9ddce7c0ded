/*
 * Clears a model of what failed attempts have left, by giving each instance number a state and
 * spreading Stays along the references. Relations first let go of lost products, so that following
 * references from a relation doesn't lead to them. Then what staying entities refer to is kept,
 * then what describes something kept, and the rest is removed. Lost is final: the later steps only
 * change entities that are in doubt.
 */
#include "convert/export/ExportLeftovers.h"

#include "ifc2x3/IfcMaterial.h"
#include "ifc2x3/IfcMaterialDefinitionRepresentation.h"
#include "ifc2x3/IfcMaterialProperties.h"
#include "ifc2x3/IfcPPModel.h"
#include "ifc2x3/IfcRepresentationItem.h"
#include "ifc2x3/IfcStyledItem.h"
#include "ifc2x3/step/Schema.h"

#include <algorithm>

// All entities of failed attempts are in doubt, but for products, which are lost at once. Those in doubt stay when
// something that stays refers to them, or when they are about something that stays, as the colour of a body is.
namespace aec {

namespace {

enum class State : unsigned char
{
    // Has to be the first value: m_states starts out zeroed, so whatever no failed attempt has
    // written stays.
    Stays,
    InDoubt,
    Lost
};

class CLeftovers
{
public:
    CLeftovers(IfcPPModel& model, const std::vector<AttemptedEntities>& failed)
        : m_model(model), m_states(std::size_t(model.getLastId()) + 1)
    {
        // Both ends belong to the attempt: 5 and 7 mark 5, 6 and 7. If last is one below first,
        // nothing is marked.
        for (const auto& [first, last] : failed)
            std::fill(m_states.begin() + first, m_states.begin() + last + 1, State::InDoubt);
        for (const auto& [id, entity] : model.getMapIfcEntities())
            if (isInDoubt(*entity) && step::isKindOf(entity->m_entity_enum, IFCPRODUCT))
                stateOf(*entity) = State::Lost;
    }

    void remove()
    {
        leaveRelations();
        for (const auto& [id, entity] : m_model.getMapIfcEntities())
            if (stateOf(*entity) == State::Stays)
                keepReferences(*entity);
        // Repeated because an entity kept in one pass can be what another one is about. It ends
        // because each pass that returns true has taken at least one entity out of doubt.
        while (keepCompanions())
            ;
        m_model.removeEntities([&](const IfcPPEntity& entity) { return stateOf(entity) != State::Stays; });
    }

private:
    State& stateOf(const IfcPPEntity& entity) { return m_states[std::size_t(entity.m_entity_id)]; }
    bool isInDoubt(const IfcPPEntity& entity) { return stateOf(entity) == State::InDoubt; }

    // A relation lets go of lost products, and is lost when one of its ends is.
    void leaveRelations()
    {
        const auto isLost = [&](const IfcPPEntity& entity) { return stateOf(entity) == State::Lost; };
        for (const auto& [id, entity] : m_model.getMapIfcEntities()) {
            if (!step::isKindOf(entity->m_entity_enum, IFCRELATIONSHIP))
                continue;
            // The call of drop has to come before the test of isOptional, since optional
            // attributes must let go of lost products too. Only a required attribute for which
            // drop returns true costs the relation itself, even one that was written outside the
            // failed attempts.
            for (const step::Attribute& attribute : step::classOf(*entity).attributes)
                if (attribute.type && attribute.type->drop &&
                    attribute.type->drop(step::memberAt(*entity, attribute.offset), isLost) && !attribute.isOptional)
                    stateOf(*entity) = State::Lost;
        }
    }

    template <class Visitor>
    static void visitReferences(const IfcPPEntity& entity, Visitor visitor)
    {
        const auto visit = [](void* context, IfcPPEntity& other) { (*static_cast<Visitor*>(context))(other); };
        for (const step::Attribute& attribute : step::classOf(entity).attributes)
            if (attribute.type && attribute.type->visit)
                attribute.type->visit(step::memberAt(entity, attribute.offset), visit, &visitor);
    }

    void keepReferences(const IfcPPEntity& entity)
    {
        std::vector<const IfcPPEntity*> open{&entity};
        while (!open.empty()) {
            const IfcPPEntity& next = *open.back();
            open.pop_back();
            visitReferences(next, [&](const IfcPPEntity& other) {
                // The state changes before the entity is pushed, so each is opened once at most
                // and cycles come to an end. The list takes the place of recursion, so long chains
                // of references don't use up the call stack.
                if (isInDoubt(other)) {
                    stateOf(other) = State::Stays;
                    open.push_back(&other);
                }
            });
        }
    }

    // True when there were some.
    bool keepCompanions()
    {
        bool isChanged = false;
        for (const auto& [id, entity] : m_model.getMapIfcEntities())
            if (isInDoubt(*entity) && isAboutWhatStays(*entity)) {
                stateOf(*entity) = State::Stays;
                keepReferences(*entity);
                isChanged = true;
            }
        return isChanged;
    }

    bool isAboutWhatStays(const IfcPPEntity& entity)
    {
        const auto stays = [&](const auto& subject) { return subject && stateOf(*subject) == State::Stays; };
        if (const auto* styled = dynamic_cast<const IfcStyledItem*>(&entity))
            return stays(styled->m_Item);
        if (const auto* properties = dynamic_cast<const IfcMaterialProperties*>(&entity))
            return stays(properties->m_Material);
        if (const auto* look = dynamic_cast<const IfcMaterialDefinitionRepresentation*>(&entity))
            return stays(look->m_RepresentedMaterial);
        if (entity.m_entity_enum == IFCRELASSIGNSTOGROUP) // the group is there for its members
            return true;
        // Only ends that are objects or types have to stay. A relation between a wall that stays
        // and a material still in doubt is kept, and keepReferences then keeps the material as
        // well.
        bool isRelation = step::isKindOf(entity.m_entity_enum, IFCRELATIONSHIP);
        visitReferences(entity, [&](const IfcPPEntity& end) {
            if (step::isKindOf(end.m_entity_enum, IFCOBJECTDEFINITION) && stateOf(end) != State::Stays)
                isRelation = false;
        });
        return isRelation;
    }

    IfcPPModel& m_model;
    std::vector<State> m_states; // by instance number
};

} // namespace

void removeLeftovers(IfcPPModel& model, const std::vector<AttemptedEntities>& failed)
{
    CLeftovers(model, failed).remove();
}

} // namespace aec
