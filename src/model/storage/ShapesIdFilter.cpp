/*
 * Narrows id sets by looking each object up in the provider and testing it. The public selections
 * all end in select, differing in the condition they pass, and an id for which the provider has no
 * object is dropped there whatever the condition.
 */
#include "model/storage/ShapesIdFilter.h"

#include "model/core/LevelBasedShape.h"
#include "model/storage/IObjectProvider.h"

namespace aec {

namespace {

bool isOneOf(const IModelObject& object, const std::vector<TypeCode>& types)
{
    return std::any_of(types.begin(), types.end(), [&](TypeCode type) { return object.hasType(type); });
}

bool standsOn(const IModelObject* object, const CItemIdSet& levelIds)
{
    // An object that isn't level based gives a null cast and so stands on no level.
    const auto* shape = shapeCast<CLevelBasedShape>(object);
    return shape && levelIds.has(shape->getLevelId());
}

bool belongsToEveryLevel(const IModelObject& object)
{
    return isOneOf(object,
                   {BaseTypes::WorkplaneShape, ShapeTypes::LinearDimension.code, ShapeTypes::RadialDimension.code,
                    ShapeTypes::DiametralDimension.code, ShapeTypes::AngularDimension.code});
}

} // namespace

CItemIdSet CShapesIdFilter::select(const CItemIdSet& ids,
                                   const std::function<bool(const IModelObject&)>& isSelected) const
{
    CItemIdSet result;
    for (const uint32_t id : ids) {
        const IModelObject* object = m_provider.get(id);
        if (object && isSelected(*object))
            result.insert(id);
    }
    return result;
}

CItemIdSet CShapesIdFilter::selectOfTypes(const CItemIdSet& ids, const std::vector<TypeCode>& types) const
{
    return select(ids, [&](const IModelObject& object) { return isOneOf(object, types); });
}

CItemIdSet CShapesIdFilter::selectNotOfTypes(const CItemIdSet& ids, const std::vector<TypeCode>& types) const
{
    // An unknown id is missing here as well as in selectOfTypes, so the two results together
    // needn't give back all the ids. An empty type list selects every object that the provider
    // has.
    return select(ids, [&](const IModelObject& object) { return !isOneOf(object, types); });
}

bool CShapesIdFilter::allOfType(TypeCode type, const CItemIdSet& ids) const
{
    // An id without an object makes this false, since the selection lacks it; an empty set gives
    // true.
    return selectOfTypes(ids, {type}) == ids;
}

CItemIdSet CShapesIdFilter::selectOnLevel(uint32_t levelId, const CItemIdSet& ids) const
{
    const CItemIdSet level{levelId};
    // For these three types it is enough that one owned object stands on the level. A light
    // fixture 8 that isn't on level 1 is still selected for it when it owns 9, which is.
    const auto ownsOneThere = [&](const IModelObject& object) {
        const CItemIdSet& owned = object.getOwnedIds();
        return isOneOf(object, {ShapeTypes::LightFixture.code, ShapeTypes::WiringAccessory.code,
                                ShapeTypes::DistributionBoard.code}) &&
               std::any_of(owned.begin(), owned.end(),
                           [&](uint32_t id) { return standsOn(m_provider.get(id), level); });
    };
    return selectOnLevels(level, ids) | select(ids, ownsOneThere);
}

CItemIdSet CShapesIdFilter::selectOnLevels(const CItemIdSet& levelIds, const CItemIdSet& ids) const
{
    // Workplanes and the four dimension types pass for whatever levels are asked, even for an
    // empty set of levels.
    return select(
        ids, [&](const IModelObject& object) { return standsOn(&object, levelIds) || belongsToEveryLevel(object); });
}

} // namespace aec
