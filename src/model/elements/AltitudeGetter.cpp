/*
 * Works out heights and matrices in the model for objects that know their place only relative to a
 * level or a host. An object is resolved to a level id by findLevelId, the id to a height by
 * getLevelElevation, and getAltitude chooses between that height, 0 and the base of a railing's
 * host. The matrices from getMatrix build on the same choice. A railing on a host sends
 * getAltitude and getMatrix round once more, with the host as the object.
 */
#include "model/elements/AltitudeGetter.h"

#include "model/core/LevelBasedShape.h"
#include "model/elements/Level.h"
#include "model/elements/PlacedInModel.h"
#include "model/elements/RailingByObject.h"
#include "model/storage/IObjectProvider.h"

namespace aec {

namespace {

// Devices stand on a level only through what they are mounted on.
constexpr TypeCode c_ownerTypes[] = {ShapeTypes::LightFixture.code, ShapeTypes::WiringAccessory.code,
                                     ShapeTypes::DistributionBoard.code};

// Objects that are placed in the coordinates of the model.
constexpr TypeCode c_absoluteTypes[] = {BaseTypes::WorkplaneShape,        ShapeTypes::Connection.code,
                                        ShapeTypes::MepRoute.code,        BaseTypes::RouteBasedShape,
                                        BaseTypes::FlowSegment,           ShapeTypes::LightFixture.code,
                                        ShapeTypes::WiringAccessory.code, ShapeTypes::DistributionBoard.code};

template <std::size_t size>
bool hasAnyType(const IModelObject& object, const TypeCode (&types)[size])
{
    return std::any_of(std::begin(types), std::end(types), [&](TypeCode type) { return object.castTo(type); });
}

// The stairway or ramp on which a railing stands, or null.
const CLevelBasedShape* findRailingHost(const IObjectProvider& provider, const IModelObject& object)
{
    const auto* railing = shapeCast<drawing::CRailingByObject>(&object);
    const auto* host =
        railing ? shapeCast<CLevelBasedShape>(provider.get(railing->getHostReference().hostId)) : nullptr;
    // A host that is itself a railing is refused, and the railing then counts from its own level.
    // This keeps the recursion in getAltitude and getMatrix one step deep, even if two railings
    // name each other.
    return shapeCast<drawing::CRailingByObject>(host) ? nullptr : host;
}

std::uint32_t findLevelId(const IObjectProvider& provider, const IModelObject* object, CItemIdSet& visited)
{
    if (const auto* shape = shapeCast<CLevelBasedShape>(object))
        return shape->getLevelId();
    // An object that is met a second time isn't searched again, so owners that own each other in a
    // circle can't recurse forever. A fixture that owns 7, without a level, and 9, on level 3,
    // yields 3.
    if (object && hasAnyType(*object, c_ownerTypes) && visited.insert(object->getId()).second) {
        for (const std::uint32_t id : object->getOwnedIds()) {
            const std::uint32_t levelId = findLevelId(provider, provider.get(id), visited);
            if (levelId != ReservedItemId::ItemNoName)
                return levelId;
        }
    }
    return ReservedItemId::ItemNoName;
}

} // namespace

std::uint32_t CAltitudeGetter::findLevelId(const IModelObject* object) const
{
    CItemIdSet visited;
    // The qualifier picks the free function above; the bare name would find this member.
    return aec::findLevelId(m_provider, object, visited);
}

double CAltitudeGetter::getLevelElevation(std::uint32_t levelId) const
{
    const auto* level = shapeCast<drawing::CLevel>(m_provider.get(levelId));
    return level ? level->getElevation() : 0;
}

double CAltitudeGetter::getAltitude(const IModelObject& object) const
{
    if (const auto* level = shapeCast<drawing::CLevel>(&object))
        return level->getElevation();
    if (const CLevelBasedShape* host = findRailingHost(m_provider, object))
        return getAbsoluteBaseElevation(*host);
    // A shape that is level based counts from its level even if its type is in the list.
    if (!object.castTo(BaseTypes::LevelBasedShape) && hasAnyType(object, c_absoluteTypes))
        return 0;
    return getLevelElevation(object);
}

double CAltitudeGetter::getAbsoluteBaseElevation(const CLevelBasedShape& shape) const
{
    // With a level at 3000, a placement at 200 and an offset of -50, the shape starts at 3150.
    return getAltitude(shape) + shape.getPlacementZ() + shape.getElevationOffset();
}

MbMatrix3D CAltitudeGetter::getMatrix(const IModelObject& object) const
{
    if (const auto* component = dynamic_cast<const IPlacedInModel*>(&object))
        return component->getMatrix();
    const auto* placed = shapeCast<CPlacementBasedShape>(&object);
    MbMatrix3D matrix = placed ? placed->getMatrix() : MbMatrix3D::identity;
    // The host's matrix already holds the heights of its level and its offset, so they aren't
    // added again here.
    if (const CLevelBasedShape* host = findRailingHost(m_provider, object))
        return matrix * getMatrix(*host);
    const auto* shape = shapeCast<CLevelBasedShape>(&object);
    // The height of the placement is already in the matrix. Adding getAbsoluteBaseElevation
    // instead would count it twice.
    matrix.Move({0, 0, getAltitude(object) + (shape ? shape->getElevationOffset() : 0)});
    return matrix;
}

} // namespace aec
