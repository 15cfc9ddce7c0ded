/*
 * Collects changes over a base without touching it. A read looks first at m_changes, then at
 * m_removed, and last at m_view, which shows the base or the copies kept by preserveObjects.
 * m_types follows additions and removals, so the id sets agree with what get shows. commit replays
 * everything into a container and then empties the transaction, which can go on being used over
 * the same base.
 */
#include "model/storage/Transaction.h"

#include "base/Assertion.h"
#include "kernel/Matrix3D.h"
#include "model/core/ModelObject.h"
#include "model/storage/CarrierIndex.h"
#include "model/storage/ItemIdCounter.h"
#include "model/storage/ObjectSet.h"
#include "model/storage/ShapesChangesContainer.h"

namespace aec {

CTransaction::CTransaction(const IObjectProvider& base, const common::COrdinalId& largestOrdinalId)
    : m_view(base), m_largestOrdinalId(largestOrdinalId)
{
    m_types.assignFrom(base);
    if (const CItemIdSet& ids = m_types.getIds(0); !ids.empty())
        CItemIdCounter::instance().skip(ids.toVector().back()); // the base may have its ids from another counter
}

CTransaction::~CTransaction() = default;

const IModelObject* CTransaction::get(std::uint32_t id) const
{
    if (const auto it = m_changes.find(id); it != m_changes.end())
        return it->second.object.get();
    return m_removed.has(id) ? nullptr : m_view.get(id);
}

CItemIdSet CTransaction::getCarriedIds(const CItemIdSet& carrierIds) const
{
    // The base's answer may be out of date for objects changed here or kept as copies, so these
    // are added to the candidates and tested again as the transaction shows them. For all other
    // ids the base's word is taken.
    const CItemIdSet own = selectChanges([](const Change&) { return true; }) | m_view.getCopiedIds();
    std::vector<std::uint32_t> ids;
    const CItemIdSet& shown = m_types.getIds(0); // the base may have got others since
    for (const std::uint32_t id : m_view.getBase().getCarriedIds(carrierIds) | own)
        if (shown.has(id) && (!own.has(id) || isCarriedByAny(get(id), carrierIds)))
            ids.push_back(id);
    return {ids.begin(), ids.end()};
}

CItemIdSet CTransaction::getNonPhantomIds() const
{
    const CItemIdSet& all = m_types.getIds(0);
    if (!hasPhantoms())
        return all;
    std::vector<std::uint32_t> ids;
    std::copy_if(all.begin(), all.end(), std::back_inserter(ids), [this](std::uint32_t id) { return !isPhantom(id); });
    CItemIdSet result;
    result.assign(ids.begin(), ids.end());
    return result;
}

bool CTransaction::hasPhantoms() const
{
    return std::any_of(m_phantoms.begin(), m_phantoms.end(), [](const auto& state) { return state.second; }) ||
           m_view.hasPhantoms();
}

bool CTransaction::isPhantom(std::uint32_t id) const
{
    if (const auto it = m_phantoms.find(id); it != m_phantoms.end())
        return it->second;
    const auto change = m_changes.find(id);
    // A created object starts as no phantom, even if the base still has a phantom under the same
    // id that it replaces. isValid treats created objects likewise, as valid from the start.
    return !(change != m_changes.end() && change->second.isCreated) && m_view.isPhantom(id);
}

bool CTransaction::isValid(std::uint32_t id) const
{
    if (const auto it = m_validity.find(id); it != m_validity.end())
        return it->second;
    const auto change = m_changes.find(id);
    return (change != m_changes.end() && change->second.isCreated) || m_view.isValid(id);
}

void CTransaction::add(std::unique_ptr<IModelObject> object)
{
    const std::uint32_t id = object->getId();
    const common::COrdinalId ordinalId = object->getOrdinalId();
    AEC_ASSERT(ordinalId != common::COrdinalId());

    const auto [it, isNew] = m_changes.try_emplace(id);
    if (!isNew) {
        AEC_ASSERT(it->second.isCreated);
        return; // the one that came first stays
    }
    Change& change = it->second;
    change.object = std::move(object);
    change.isCreated = true;
    // Taking the id out of m_removed turns removal and creation into a replacement. The flag
    // remembers that the base still has the old object, so that replayInto removes it before
    // adding the new one.
    change.replacesBaseObject = m_removed.erase(id) > 0;
    m_types.add(change.object.get());
    m_largestOrdinalId = std::max(m_largestOrdinalId, ordinalId);
    // Moves the counter past an id that came from elsewhere, so that create doesn't hand it out
    // again.
    CItemIdCounter::instance().skip(id);
}

std::uint32_t CTransaction::create(std::unique_ptr<IModelObject> object)
{
    const std::uint32_t id = CItemIdCounter::instance().takeNext();
    m_largestOrdinalId.next();
    // The identity must be set before add, which files the object under its id and asserts that it
    // has an ordinal id.
    object->setIdentity(id, m_largestOrdinalId, createGuid());
    add(std::move(object));
    return id;
}

void CTransaction::importObjects(const IObjectProvider& source)
{
    // Going through the source by ordinal keeps the relative order of its objects while they get
    // new ordinal ids behind the present ones. Ids and guids stay the same.
    for (const std::uint32_t id : CObjectSet(source, CObjectSet::Content::All).getIdsOrderedByOrdinal()) {
        std::unique_ptr<IModelObject> copy = source.get(id)->clone();
        m_largestOrdinalId.next();
        copy->setIdentity(id, m_largestOrdinalId, copy->getGuid());
        add(std::move(copy));
    }
}

void CTransaction::modify(std::uint32_t id, const IModelObject& content)
{
    IModelObject* pShape = getForModify(id);
    AEC_ASSERT(pShape);
    // The content may carry another identity, so the object's own ordinal id and guid are saved
    // before assign and put back after it.
    const common::COrdinalId ordinalId = pShape->getOrdinalId();
    const Guid guid = pShape->getGuid();
    pShape->assign(content);
    pShape->setIdentity(id, ordinalId, guid);
}

IModelObject* CTransaction::getForModify(std::uint32_t id)
{
    if (const auto it = m_changes.find(id); it != m_changes.end()) {
        // The caller may now edit the object freely, so it no longer counts as merely moved and
        // will be replayed as a modification.
        it->second.move.reset();
        return it->second.object.get();
    }
    const IModelObject* shown = get(id);
    if (!shown)
        return nullptr;
    Change change;
    change.object = shown->clone();
    return m_changes.emplace(id, std::move(change)).first->second.object.get();
}

void CTransaction::remove(std::uint32_t id)
{
    // Has to come first: the index needs the object's type list, and get returns null once the id
    // is removed.
    m_types.remove(get(id));
    const auto it = m_changes.find(id);
    // An object that was created here and replaces nothing vanishes without a trace. If 7 of the
    // base was removed, created again and is now removed again, it goes back into m_removed.
    const bool isOnlyHere = it != m_changes.end() && it->second.isCreated && !it->second.replacesBaseObject;
    if (!isOnlyHere)
        m_removed.insert(id);
    if (it != m_changes.end())
        m_changes.erase(it);
    m_validity.erase(id);
    m_phantoms.erase(id);
}

void CTransaction::transform(const IModelObject& moved, const MbMatrix3D& move)
{
    const std::uint32_t id = moved.getId();
    const IModelObject* pShape = get(id);
    AEC_ASSERT(pShape);
    const auto it = m_changes.find(id);
    if (it == m_changes.end()) {
        // The first change to this object is a move, so the matrix is kept beside the moved
        // content and replayInto can report it as a move.
        Change change;
        change.object = moved.clone();
        change.move = std::make_unique<MbMatrix3D>(move);
        m_changes.emplace(id, std::move(change));
    } else if (it->second.move) {
        it->second.object->assign(moved);
        // A further move is combined with the earlier one, so that a single matrix leads from the
        // base's object to the present content.
        it->second.move->Multiply(move);
    } else {
        // The object was created or edited here, so no matrix alone describes its change; just the
        // new content is taken over.
        modify(id, moved);
    }
}

void CTransaction::commit(IShapesChangesContainer& changes)
{
    replayInto(changes);
    // May throw, which is why nothing is cleared before it: the transaction then still has all its
    // changes. Calling flush on the container is left to the caller.
    changes.check();
    m_changes.clear();
    m_removed.clear();
    m_validity.clear();
    m_phantoms.clear();
    m_types.assignFrom(m_view.getBase());
}

template <class Condition>
CItemIdSet CTransaction::selectChanges(Condition condition) const
{
    std::vector<std::uint32_t> ids;
    for (const auto& [id, change] : m_changes) {
        if (condition(change))
            ids.push_back(id);
    }
    return {ids.begin(), ids.end()};
}

CItemIdSet CTransaction::getCreatedIds() const
{
    return selectChanges([](const Change& change) { return change.isCreated; });
}

CItemIdSet CTransaction::getModifiedIds() const
{
    // An object is created, modified or moved, but never two of these at once, since a move is
    // only recorded for objects of the base.
    return selectChanges([](const Change& change) { return !change.isCreated && !change.move; });
}

CItemIdSet CTransaction::getMovedIds() const
{
    return selectChanges([](const Change& change) { return change.move != nullptr; });
}

void CTransaction::setPhantom(const CItemIdSet& ids, bool isPhantom)
{
    // Removed objects can't get a state, as remove has dropped theirs and replayInto would report
    // it for an id that is gone.
    AEC_ASSERT(m_removed.intersection(ids).empty());
    for (const std::uint32_t id : ids)
        m_phantoms[id] = isPhantom;
}

void CTransaction::replayInto(IShapesChangesContainer& changes) const
{
    // Collecting the ids in a set first gives a replay in ascending order instead of the hash
    // map's.
    for (const std::uint32_t id : selectChanges([](const Change&) { return true; })) {
        const Change& change = m_changes.at(id);
        if (change.isCreated) {
            if (change.replacesBaseObject)
                changes.remove(id);
            // A clone, since the transaction keeps its own object and can be replayed again.
            changes.add(change.object->clone());
        } else if (m_view.isOnlyCopy(id)) {
            continue; // removed from the base meanwhile, and that stands
        } else if (change.move) {
            changes.transform(id, *change.object, *change.move);
        } else {
            changes.modify(id, *change.object);
        }
    }
    for (const std::uint32_t id : m_removed)
        changes.remove(id);

    const auto idsWith = [](const std::unordered_map<std::uint32_t, bool>& states, bool state) {
        std::vector<std::uint32_t> ids;
        for (const auto& [id, value] : states) {
            if (value == state)
                ids.push_back(id);
        }
        return CItemIdSet(ids.begin(), ids.end());
    };
    const CItemIdSet invalid = idsWith(m_validity, false);
    // Created objects are reported as valid even if no state was set. With 8 and 9 created and 9
    // set invalid, 8 is reported valid and 9 invalid.
    if (const CItemIdSet valid = (getCreatedIds() | idsWith(m_validity, true)) - invalid; !valid.empty())
        changes.setValidState(valid, true);
    if (!invalid.empty())
        changes.setValidState(invalid, false);
    for (const bool isPhantom : {true, false}) {
        if (const CItemIdSet ids = idsWith(m_phantoms, isPhantom); !ids.empty())
            changes.setPhantomState(ids, isPhantom);
    }
}

void CTransaction::preserveObjects(const CItemIdSet& modified, const CItemIdSet& removed)
{
    // Both steps must run while the base is still unchanged: detach copies its id sets and
    // getForModify its objects. From then on, objects that the base gains don't show up in the
    // transaction's sets.
    m_types.detach();
    m_view.getForModify(modified | removed);
}

} // namespace aec
