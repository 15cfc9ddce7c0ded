#include "model/openings/AreaOpenings.h"

#include "aecmath/Contours.h"
#include "aecmath/Precise.h"
#include "model/activities/AltitudeGetter.h"
#include "model/activities/GabaritCalculator.h"
#include "model/core/ObjectSet.h"
#include "model/elements/AreaShape.h"
#include "model/openings/OwnerLinks.h"
#include "model/storage/ValidationResult.h"

namespace aec::drawing {

namespace {

// The ground that an area shape covers, and its box in the model.
struct Area
{
    std::uint32_t id;
    MbCube box;
    SPtr<MbRegion> region;

    Area(const CAreaShape& shape, const IObjectProvider& provider)
        : id(shape.getId()),
          box(calculateGabarit(shape, provider)),
          region(new MbRegion(shape.getContour()->Duplicate()))
    {}

    bool sharesSpaceWith(const Area& other) const
    {
        const auto overlap = [&](double MbCartPoint3D::*axis) {
            return aecmath::areRectsOverlapped({box.pmin.*axis, box.pmax.*axis},
                                               {other.box.pmin.*axis, other.box.pmax.*axis});
        };
        return overlap(&MbCartPoint3D::x) && overlap(&MbCartPoint3D::y) && overlap(&MbCartPoint3D::z) &&
               aecmath::areRegionsIntersected(std::array{region, other.region});
    }
};

CItemIdSet selectOpenings(const IObjectProvider& provider, const CItemIdSet& ids)
{
    return filterByTypes(provider, ids, {ShapeTypes::Opening.code}).getIds();
}

std::vector<Area> findHosts(const IObjectProvider& provider, const CItemIdSet& ids)
{
    std::vector<Area> hosts;
    for (const IModelObject* object : filterByTypes(provider, ids, {ShapeTypes::Floor.code, ShapeTypes::Roof.code}))
        if (!object->isDegenerate())
            hosts.emplace_back(*shapeCast<CAreaShape>(object), provider);
    return hosts;
}

CItemIdSet findOwners(std::uint32_t openingId, const std::vector<Area>& hosts, const IObjectProvider& provider)
{
    const auto& opening = *shapeCast<CAreaShape>(provider.get(openingId));
    CItemIdSet owners;
    if (opening.isDegenerate())
        return owners;
    const Area area(opening, provider);
    for (const Area& host : hosts)
        if (area.sharesSpaceWith(host))
            owners.insert(host.id);
    return owners;
}

void adoptOwnerLevel(std::uint32_t openingId, ITransaction& transaction)
{
    const CItemIdSet& owners = transaction.get(openingId)->getOwnedIds();
    const auto* owner = owners.size() == 1 ? shapeCast<CLevelBasedShape>(transaction.get(*owners.begin())) : nullptr;
    if (!owner || owner->getLevelId() == shapeCast<CAreaShape>(transaction.get(openingId))->getLevelId())
        return;
    auto& opening = *shapeCast<CAreaShape>(transaction.getForModify(openingId));
    const CAltitudeGetter heights(transaction);
    opening.setPlacementZ(opening.getPlacementZ() + heights.getAltitude(opening) - heights.getAltitude(*owner));
    opening.setLevelId(owner->getLevelId());
}

} // namespace

std::shared_ptr<IValidationResult> validateOpenings(const CItemIdSet& objects, const CItemIdSet& environment,
                                                    ITransaction& transaction)
{
    const std::vector<Area> changedHosts = findHosts(transaction, objects),
                            hosts = findHosts(transaction, objects | environment);
    const CItemIdSet openings = selectOpenings(transaction, objects);
    CItemIdSet valid, degenerate;
    for (const std::uint32_t id : openings) {
        const CItemIdSet owners = findOwners(id, hosts, transaction);
        setOwners(id, owners, transaction);
        if (!owners.empty())
            valid.insert(id);
        else if (transaction.get(id)->isDegenerate())
            degenerate.insert(id);
    }

    // Others may have come into a changed floor, or out of it.
    CItemIdSet others = environment;
    for (const IModelObject* object : CObjectSet(transaction, objects))
        others |= object->getOwnedIds();
    others = selectOpenings(transaction, others) - openings;
    for (const std::uint32_t id : others)
        setOwners(id, (transaction.get(id)->getOwnedIds() - objects) | findOwners(id, changedHosts, transaction),
                  transaction);

    for (const std::uint32_t id : openings | others)
        adoptOwnerLevel(id, transaction);
    return std::make_shared<CValidationSingleResult>(valid, openings - valid, degenerate);
}

} // namespace aec::drawing
