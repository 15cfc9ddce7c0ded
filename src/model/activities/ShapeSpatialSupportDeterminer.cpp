/*
 * Answers whether objects can change height and whether they stand freely in space, for one object
 * or a whole set of ids. Both answers rest on two lists of type codes: the free kinds pass both
 * tests, while the storey-bound kinds pass only the one for height, save for automatic rooms. The
 * set functions put the test for a single id to each member and sum the results up as None, Some
 * or All. Nothing is kept between calls.
 */
#include "model/activities/ShapeSpatialSupportDeterminer.h"

#include "base/Assertion.h"
#include "kernel/Contour.h"
#include "model/core/ItemIdSet.h"
#include "model/elements/Room.h"
#include "model/storage/IObjectProvider.h"

namespace aec::activity {

namespace {

// A kind listed here passes both tests, so adding one also makes hasSpatialSupport true for it.
constexpr TypeCode c_free[] = {
    ShapeTypes::Beam.code,
    ShapeTypes::Rebar.code,
    ShapeTypes::Line3D.code,
    ShapeTypes::BuildingElementShape.code,
    ShapeTypes::IfcMeshShape.code,
    ShapeTypes::MepEquipment2.code,
    ShapeTypes::PlumbingFixture.code,
    ShapeTypes::AirEquipment.code,
    ShapeTypes::RoutePoint.code,
    ShapeTypes::MepRoute.code,
    ShapeTypes::PipeAccessory.code,
    ShapeTypes::AirAccessory.code,
    ShapeTypes::PipeComponent.code,
    ShapeTypes::AirComponent.code,
    ShapeTypes::MepPipe.code,
    ShapeTypes::AirDuct.code,
    ShapeTypes::Connection.code,
    ShapeTypes::Plate.code,
    ShapeTypes::Column.code,
    ShapeTypes::SingleFooting.code,
    ShapeTypes::AssemblyShape.code,
    ShapeTypes::Door.code,
    ShapeTypes::Window.code,
    ShapeTypes::LineElectricalCircuit.code,
    ShapeTypes::DistributionBoard.code,
    ShapeTypes::LightFixture.code,
    ShapeTypes::WiringAccessory.code,
};

constexpr TypeCode c_onStoreys[] = {
    ShapeTypes::Floor.code,
    ShapeTypes::Opening.code,
    ShapeTypes::Roof.code,
    ShapeTypes::Room.code,
    ShapeTypes::TextShape.code,
    ShapeTypes::Wall.code,
    ShapeTypes::WallFooting.code,
    ShapeTypes::Ramp.code,
    ShapeTypes::Hatch.code,
    ShapeTypes::Railing.code,
    ShapeTypes::Stairway.code,
    ShapeTypes::LinearDimension.code,
    ShapeTypes::RadialDimension.code,
    ShapeTypes::DiametralDimension.code,
    ShapeTypes::AngularDimension.code,
    7,
    8, // kinds of the host
};

// Compares the exact type code, so a base kind in a list would not cover the kinds derived from
// it.
bool isOneOf(const IModelObject& object, std::span<const TypeCode> types)
{
    return std::ranges::find(types, object.getTypeCode()) != types.end();
}

template <class Test>
eSupportState getState(const CItemIdSet& ids, Test supports)
{
    const auto count = std::ranges::count_if(ids, supports);
    // Zero is tested first, so that an empty set, where 0 of 0 pass, gives None and not All. Of 3
    // ids, 2 that pass give Some and 3 give All.
    return count == 0                            ? eSupportState::None
           : count == std::ranges::distance(ids) ? eSupportState::All
                                                 : eSupportState::Some;
}

} // namespace

bool supports3dMove(const IModelObject& object)
{
    return isOneOf(object, c_free) || isOneOf(object, c_onStoreys);
}

bool supports3dMove(std::uint32_t id, const IObjectProvider& provider)
{
    const IModelObject* pShape = provider.get(id);
    AEC_ASSERT(pShape);
    return supports3dMove(*pShape);
}

bool hasSpatialSupport(std::uint32_t id, const IObjectProvider& provider)
{
    const IModelObject* pShape = provider.get(id);
    AEC_ASSERT(pShape);
    // An automatic room counts as free although its kind is listed as storey-bound; other rooms
    // don't.
    const auto* room = shapeCast<drawing::CRoom>(pShape);
    return isOneOf(*pShape, c_free) || (room && room->isAutomaticRoom());
}

eSupportState getSpatialSupportState(const CItemIdSet& ids, const IObjectProvider& provider)
{
    return getState(ids, [&](std::uint32_t id) { return hasSpatialSupport(id, provider); });
}

eSupportState get3dMoveSupportState(const CItemIdSet& ids, const IObjectProvider& provider)
{
    return getState(ids, [&](std::uint32_t id) { return supports3dMove(id, provider); });
}

} // namespace aec::activity
