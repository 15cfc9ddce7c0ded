/*
 * Picks out of a set of ids those whose objects meet a condition on their type, their level or
 * their height. The member queries all go through one loop that fetches each object from the
 * provider and asks the condition, so a result is a subset of the ids given. The queries for
 * touching and crossing start from what is on the level and add objects of other levels by the
 * bottom and top of their bounding boxes. The filter stores no results, so each call reads the
 * provider anew.
 */
#include "model/activities/ShapesIdFilter.h"

#include "aecmath/Precise.h"
#include "kernel/Cube.h"
#include "model/activities/GabaritCalculator.h"
#include "model/core/LevelBasedShape.h"
#include "model/elements/Level.h"
#include "model/storage/IObjectProvider.h"
#include "model/storage/ObjectSet.h"

namespace aec {

namespace {

using aecmath::MetricPrecise;

// Kinds that can reach other levels than their own.
const std::vector<TypeCode> c_verticalTypes = {BaseTypes::LinearShape,
                                               ShapeTypes::Column.code,
                                               BaseTypes::AreaShape,
                                               ShapeTypes::Stairway.code,
                                               ShapeTypes::Ramp.code,
                                               ShapeTypes::IfcMeshShape.code,
                                               ShapeTypes::BuildingElementShape.code,
                                               ShapeTypes::SingleFooting.code,
                                               ShapeTypes::Beam.code,
                                               ShapeTypes::PlumbingFixture.code,
                                               ShapeTypes::MepEquipment2.code,
                                               ShapeTypes::AirEquipment.code,
                                               ShapeTypes::RoutePoint.code,
                                               ShapeTypes::AssemblyShape.code,
                                               ShapeTypes::Line3D.code,
                                               ShapeTypes::Hatch.code,
                                               ShapeTypes::Rebar.code,
                                               ShapeTypes::Plate.code,
                                               ShapeTypes::LightFixture.code,
                                               ShapeTypes::WiringAccessory.code,
                                               ShapeTypes::DistributionBoard.code};

// Goes by castTo and not by equal codes, which lets a list name base kinds such as
// BaseTypes::LinearShape beside single kinds.
bool isOneOf(const IModelObject& object, const std::vector<TypeCode>& types)
{
    return std::any_of(types.begin(), types.end(), [&](TypeCode type) { return object.castTo(type); });
}

bool standsOn(const IModelObject* object, const CItemIdSet& levelIds)
{
    const auto* shape = shapeCast<CLevelBasedShape>(object);
    return shape && levelIds.has(shape->getLevelId());
}

// The level ids have no say in this, so selectOnLevels returns these kinds even for an empty set
// of levels.
bool belongsToEveryLevel(const IModelObject& object)
{
    return isOneOf(object,
                   {BaseTypes::WorkplaneShape, ShapeTypes::LinearDimension.code, ShapeTypes::RadialDimension.code,
                    ShapeTypes::DiametralDimension.code, ShapeTypes::AngularDimension.code});
}

} // namespace

CItemIdSet CShapesIdFilter::select(const CItemIdSet& ids, const Condition& isSelected) const
{
    CItemIdSet result;
    for (const std::uint32_t id : ids) {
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
    // Not the exact complement of selectOfTypes: of ids 1, 2 and 9, where 9 has no object, 9 is in
    // neither result.
    return select(ids, [&](const IModelObject& object) { return !isOneOf(object, types); });
}

bool CShapesIdFilter::allOfType(TypeCode type, const CItemIdSet& ids) const
{
    // True for an empty set. One id without an object makes it false, since the selection then
    // lacks that id.
    return selectOfTypes(ids, {type}) == ids;
}

CItemIdSet CShapesIdFilter::selectOnLevel(std::uint32_t levelId, const CItemIdSet& ids) const
{
    const CItemIdSet level{levelId};
    // Ownership counts for these three electrical kinds only. One owned object on the level is
    // enough, wherever the owner itself stands.
    const auto ownsOneThere = [&](const IModelObject& object) {
        const CItemIdSet& owned = object.getOwnedIds();
        return isOneOf(object, {ShapeTypes::LightFixture.code, ShapeTypes::WiringAccessory.code,
                                ShapeTypes::DistributionBoard.code}) &&
               std::any_of(owned.begin(), owned.end(),
                           [&](std::uint32_t id) { return standsOn(m_provider.get(id), level); });
    };
    return selectOnLevels(level, ids) | select(ids, ownsOneThere);
}

CItemIdSet CShapesIdFilter::selectOnLevels(const CItemIdSet& levelIds, const CItemIdSet& ids) const
{
    return select(
        ids, [&](const IModelObject& object) { return standsOn(&object, levelIds) || belongsToEveryLevel(object); });
}

std::vector<double> CShapesIdFilter::getLevelElevations() const
{
    std::vector<double> elevations;
    for (const std::uint32_t id : m_provider.getIdsByType(drawing::CLevel::c_typeCode))
        elevations.push_back(shapeCast<drawing::CLevel>(m_provider.get(id))->getElevation());
    // The binary search in selectCrossingLevel needs this order.
    std::sort(elevations.begin(), elevations.end());
    return elevations;
}

CItemIdSet CShapesIdFilter::selectTouchingLevel(std::uint32_t levelId, const CItemIdSet& ids) const
{
    const auto* level = shapeCast<drawing::CLevel>(m_provider.get(levelId));
    // An id that is no level ends here, before selectOnLevel could add the kinds that belong to
    // every level.
    if (!level)
        return {};
    // Held as MetricPrecise so that the comparisons with the box use the operators of that type
    // and not plain equality of doubles.
    const MetricPrecise height = level->getElevation();
    return selectOnLevel(levelId, ids) | select(ids, [&](const IModelObject& object) {
               if (!isOneOf(object, c_verticalTypes))
                   return false;
               const MbCube box = calculateGabarit(object, m_provider);
               // Only the ends count. For a level at 3, a column from 0 to 3 touches it, but a
               // beam from 2.8 to 3.2 does not, though it crosses it.
               return !box.IsEmpty() && (height == box.pmin.z || height == box.pmax.z);
           });
}

CItemIdSet CShapesIdFilter::selectCrossingLevel(std::uint32_t levelId, const CItemIdSet& ids) const
{
    const auto* level = shapeCast<drawing::CLevel>(m_provider.get(levelId));
    if (!level)
        return {};
    const MetricPrecise height = level->getElevation();
    const std::vector<double> elevations = getLevelElevations();
    // Elevation of the highest level not above z; the epsilon lets a level that lies at z itself
    // count as below it. With levels at 0, 3 and 6, both z = 4 and z = 3 give 3. A z under all
    // levels gives the lowest one, here 0. The list can't be empty, because the level asked about
    // is in it.
    const auto levelBelow = [&](double z) {
        const auto above = std::upper_bound(elevations.begin(), elevations.end(), z + MetricPrecise::epsilon());
        return above == elevations.begin() ? *above : above[-1];
    };
    return selectOnLevel(levelId, ids) | select(ids, [&](const IModelObject& object) {
               const bool isRoute = object.castTo(ShapeTypes::MepRoute.code);
               if (!isRoute && !isOneOf(object, c_verticalTypes))
                   return false;
               const MbCube box = calculateGabarit(object, m_provider);
               if (box.IsEmpty())
                   return false;
               // With levels at 0, 3 and 6, a route from 1 to 4 passes the levels at 0 and 3, as
               // its ends are rounded down to those. A column from 1 to 4 crosses only the level
               // at 3, as its own ends are compared.
               return isRoute ? height >= levelBelow(box.pmin.z) && height <= levelBelow(box.pmax.z)
                              : height >= box.pmin.z && height <= box.pmax.z;
           });
}

CItemIdSet findObjectsOnLevel(std::uint32_t levelId, const IObjectProvider& objects)
{
    // Goes strictly by the object's own level id, so unlike selectOnLevel it adds neither
    // dimensions nor the owners of objects that stand there.
    CItemIdSet found;
    for (const IModelObject* object : filterByTypes(objects, objects.getAllIds(), {CLevelBasedShape::c_typeCode}))
        if (shapeCast<CLevelBasedShape>(object)->getLevelId() == levelId)
            found.insert(object->getId());
    return found;
}

} // namespace aec
