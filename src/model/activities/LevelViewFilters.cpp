/*
 * Decides whether an object takes part in the plan of a storey, as cut and as seen.
 * getLevelViewVisibility gathers the reasons that hold for the object, from its heights, the two
 * altitudes of the view and its display state, and compares them with the two masks in the row of
 * its class. Connections have no row and borrow the answer of an element they join, which leads
 * back into the same function. The id functions at the end pass a default display state and switch
 * its use off, so there only heights and class count.
 */
#include "model/activities/LevelViewFilters.h"

#include "aecmath/Precise.h"
#include "model/activities/ClassRows.h"
#include "model/activities/LevelViewFrustum.h"
#include "model/activities/ShapesIdFilter.h"
#include "model/activities/TopBottomGetter.h"
#include "model/reinforcement/Connection.h"
#include "model/storage/IObjectProvider.h"
#include "model/storage/IScene.h"

namespace aec {

namespace {

using aecmath::MetricPrecise;

// What can make an object show.
enum Reason : unsigned
{
    // Each reason is a bit of its own, so a row can accept several at once. This one has no bit:
    // in a row it matches nothing, and among the gathered reasons it stands for a test that
    // failed.
    e_Never = 0,
    e_Range = 1,
    e_Cut = 2,
    e_IsGhost = 4,
    e_IsSelected = 8,
    e_AnyReason = e_Range | e_Cut | e_IsGhost | e_IsSelected,
};

// The masks are independent, and a reason may be in one and not in the other. A room has e_Never
// for cut and every reason for seen, so it can be seen but never counts as cut.
struct Row
{
    TypeCode type;
    unsigned cut; // reasons, any of which is enough
    unsigned seen;
};

// A row for each class or base; what has none never shows.
constexpr Row c_rows[] = {
    {ShapeTypes::Level.code, e_Never, e_Never},
    {ShapeTypes::DummyHole.code, e_Never, e_Never},
    {ShapeTypes::LinearDimension.code, e_Never, e_Range},
    {ShapeTypes::RadialDimension.code, e_Never, e_Range},
    {ShapeTypes::DiametralDimension.code, e_Never, e_Range},
    {ShapeTypes::AngularDimension.code, e_Never, e_Range},

    {ShapeTypes::MepRoute.code, e_Range | e_Cut, e_IsGhost | e_Range},
    {BaseTypes::FlowSegment, e_Range | e_Cut, e_IsGhost | e_Range},
    {BaseTypes::RouteBasedShape, e_Range | e_Cut, e_IsGhost | e_Range},
    {ShapeTypes::PlumbingFixture.code, e_Range | e_Cut, e_IsGhost | e_Range},
    {ShapeTypes::MepEquipment2.code, e_Range | e_Cut, e_IsGhost | e_Range},
    {ShapeTypes::AirEquipment.code, e_Range | e_Cut, e_IsGhost | e_Range},
    {ShapeTypes::LightFixture.code, e_Range | e_Cut, e_IsGhost | e_Range},
    {ShapeTypes::WiringAccessory.code, e_Range | e_Cut, e_IsGhost | e_Range},
    {ShapeTypes::DistributionBoard.code, e_Range | e_Cut, e_IsGhost | e_Range},

    {ShapeTypes::RoutePoint.code, e_Never, e_IsGhost | e_Range},
    {ShapeTypes::Line3D.code, e_Never, e_IsGhost | e_Range},
    {ShapeTypes::Hatch.code, e_Never, e_IsGhost | e_Range},
    {ShapeTypes::TextShape.code, e_Never, e_IsGhost | e_Range},

    {ShapeTypes::Wall.code, e_AnyReason, e_IsGhost | e_Range},
    {ShapeTypes::Floor.code, e_AnyReason, e_IsGhost | e_Range},
    {ShapeTypes::IfcMeshShape.code, e_AnyReason, e_IsGhost | e_Range},
    {ShapeTypes::Column.code, e_AnyReason, e_IsGhost | e_Range},
    {ShapeTypes::SingleFooting.code, e_AnyReason, e_IsGhost | e_Range},
    {ShapeTypes::WallFooting.code, e_AnyReason, e_IsGhost | e_Range},
    {ShapeTypes::Roof.code, e_AnyReason, e_IsGhost | e_Range},
    {ShapeTypes::BuildingElementShape.code, e_AnyReason, e_IsGhost | e_Range},
    {ShapeTypes::Plate.code, e_AnyReason, e_IsGhost | e_Range},
    {ShapeTypes::Stairway.code, e_AnyReason, e_IsGhost | e_Range},
    {ShapeTypes::Beam.code, e_AnyReason, e_IsGhost | e_Range},
    {ShapeTypes::Railing.code, e_AnyReason, e_IsGhost | e_Range},
    {ShapeTypes::RailingByObject.code, e_AnyReason, e_IsGhost | e_Range},
    {ShapeTypes::Ramp.code, e_AnyReason, e_IsGhost | e_Range},
    {ShapeTypes::Rebar.code, e_AnyReason, e_IsGhost | e_Range},
    {ShapeTypes::AssemblyShape.code, e_AnyReason, e_IsGhost | e_Range},

    {ShapeTypes::Opening.code, e_Never, e_AnyReason},
    {ShapeTypes::Room.code, e_Never, e_AnyReason},
    {ShapeTypes::Window.code, e_Range | e_Cut, e_IsGhost | e_Range | e_Cut},
    {ShapeTypes::Door.code, e_Range | e_Cut, e_IsGhost | e_Range | e_Cut},
    {BaseTypes::Hole, e_IsGhost | e_IsSelected | e_Cut, e_Never},
    {BaseTypes::LevelBasedShape, e_IsGhost | e_IsSelected, e_Never},
};

MbRect1D getRange(const IModelObject& object, const IObjectProvider& provider)
{
    return activity::CAbsoluteTopBottomGetter(provider).getRange(object);
}

bool isCut(const MbRect1D& range, double altitude)
{
    // Both comparisons are strict: a range from 0 to 3000 is cut at 1200 but not at 0 or 3000, and
    // an object without height is never cut.
    return MetricPrecise(altitude) > range.min && MetricPrecise(altitude) < range.max;
}

} // namespace

bool isObjectCutAtAltitude(const IModelObject& object, const IObjectProvider& provider, double altitude)
{
    return isCut(getRange(object, provider), altitude);
}

bool isObjectInAltitudeRange(const IModelObject& object, const IObjectProvider& provider, double upper, double lower)
{
    const MbRect1D range = getRange(object, provider);
    // The top goes first, though the range holds its minimum first. All four arguments are plain
    // numbers, so a mix-up would compile.
    return isExtentInRange(range.max, range.min, upper, lower);
}

bool isExtentInRange(double top, double bottom, double upper, double lower)
{
    // With a view from 1200 down to 0, a slab from -200 to 0 is in, a wall from 0 to 3000 is in,
    // and a lintel from 1200 to 1500 is out. The first test turns away a view whose lower height
    // isn't below its upper one.
    return MetricPrecise(lower) < upper && MetricPrecise(upper) > bottom && MetricPrecise(lower) <= top;
}

std::pair<bool, bool> getLevelViewVisibility(const IModelObject* object, const DisplayState& state,
                                             const IObjectProvider& provider,
                                             const std::optional<ViewAltitudes>& altitudes, bool useDisplayState)
{
    constexpr std::pair hidden(false, false);
    if (!object)
        return hidden;
    // This must come before the test of the altitudes, as these shapes show even when the view has
    // none.
    if (object->castTo(BaseTypes::WorkplaneShape))
        return {false, true};
    if (!altitudes)
        return hidden;
    // Must come before the search for a row: the table has none for connections, and they would be
    // hidden.
    if (const auto* connection = shapeCast<CConnection>(object))
        return getConnectionVisibility(*connection, state, provider, *altitudes, useDisplayState);
    const Row* row = findClassRow(c_rows, *object);
    if (!row)
        return hidden;
    const auto [upper, lower] = *altitudes;
    const MbRect1D range = getRange(*object, provider);
    const unsigned reasons =
        (isExtentInRange(range.max, range.min, upper, lower) ? e_Range : e_Never) |
        (isCut(range, upper) ? e_Cut : e_Never) |
        (useDisplayState && hasDisplayStateFlag(state, DisplayState::Ghost) ? e_IsGhost : e_Never) |
        (useDisplayState && hasDisplayStateFlag(state, DisplayState::Selected) ? e_IsSelected : e_Never);
    // One common bit is enough. In a view from 1200 to 0, a beam from 2700 to 3000 has no reason
    // and is hidden. If it is selected and the state is used, it counts as cut but not as seen,
    // since e_IsSelected is only in its first mask. A floor from -200 to 0 has e_Range and counts
    // as both.
    return {(row->cut & reasons) != 0, (row->seen & reasons) != 0};
}

std::pair<bool, bool> getConnectionVisibility(const CConnection& connection, const DisplayState& state,
                                              const IObjectProvider& provider, const ViewAltitudes& altitudes,
                                              bool useDisplayState)
{
    std::pair visibility(false, false);
    // Without elements there is nothing to borrow from, and the connection is hidden.
    if (!connection.hasParents())
        return visibility;
    for (const std::uint32_t id : connection.getParentIds()) {
        const IModelObject* element = provider.get(id);
        // Elements that are connections themselves are passed over, so connections that refer to
        // each other can't call back and forth without end. The state handed on is that of the
        // connection, not the element's own.
        if (!shapeCast<CConnection>(element))
            visibility = getLevelViewVisibility(element, state, provider, altitudes, useDisplayState);
        // The pair is overwritten in each round, so the result is that of one element and never a
        // mix of several. The order of the parent ids decides which.
        if (visibility.first || visibility.second)
            break;
    }
    return visibility;
}

bool isShownInLevelView(std::uint32_t id, std::uint32_t levelId, IScene& scene,
                        const std::weak_ptr<CLevelViewSettings>& settings)
{
    // The frustum lives only for this line. It signs on with the scene and the settings and off
    // again, so the settings must still exist.
    const auto altitudes = CLevelViewFrustum(levelId, &scene, settings).getAltitudes();
    const IObjectProvider& provider = scene.getActualObjectProvider();
    // Only the second value counts: a hole that the plane cuts gives false here, because its row
    // is never seen. An id without an object gives false too.
    return getLevelViewVisibility(provider.get(id), DisplayState(), provider, altitudes, false).second;
}

CItemIdSet filterIdsByTypeCodes(const CItemIdSet& ids, const IObjectProvider& provider,
                                const std::vector<TypeCode>& types)
{
    return CShapesIdFilter(provider).selectOfTypes(ids, types);
}

CItemIdSet filterIdsByAltitudes(const CItemIdSet& ids, const IObjectProvider& provider, double upper, double lower)
{
    CItemIdSet visible;
    for (const std::uint32_t id : ids) {
        const auto [isCut, isSeen] =
            getLevelViewVisibility(provider.get(id), DisplayState(), provider, ViewAltitudes(upper, lower), false);
        // Either way is enough, so a cut hole is kept here although isShownInLevelView denies it.
        // Ids without an object drop out.
        if (isCut || isSeen)
            visible.insert(id);
    }
    return visible;
}

} // namespace aec
