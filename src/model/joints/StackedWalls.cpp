/*
 * Finds walls whose top is at the bottom of another and records the common pieces of their
 * baselines on both. findStacks searches without changing anything, then connect writes a pair
 * into the transaction. updateStackedWalls also compares the pairs found with those recorded, to
 * remove the ones that have parted. The last function measures how wide a stack is about the
 * centre line of its base.
 */
#include "model/joints/StackedWalls.h"

#include "aecmath/Curves.h"
#include "base/Assertion.h"
#include "model/elements/AltitudeGetter.h"
#include "model/elements/Wall.h"
#include "model/storage/ITransaction.h"
#include "model/storage/ObjectSet.h"

#include <set>

namespace aec {
namespace drawing {

namespace {

struct WallRange
{
    const CWall* wall;
    MbRect box;     // of the baseline
    MbRect1D range; // absolute heights
    bool isFirst;
};

// One wall on another, with the common pieces of their baselines.
struct Stack
{
    std::uint32_t lowerId, upperId;
    std::vector<aecmath::CElement2D> curves;

    std::pair<std::uint32_t, std::uint32_t> getIds() const { return {lowerId, upperId}; }
};

std::vector<Stack> findStacks(const CObjectSet& first, const CObjectSet& second, const ITransaction& transaction)
{
    MbRect area; // a change of one wall in a large building is about few others
    for (const IModelObject* object : first)
        if (const auto* wall = shapeCast<CWall>(object))
            area |= wall->getGlobalBaseline().getGabarit();
    std::vector<WallRange> walls;
    for (const IModelObject* object : first | second.getIds()) {
        const auto* wall = shapeCast<CWall>(object);
        if (!wall)
            continue;
        const MbRect box = wall->getGlobalBaseline().getGabarit();
        // A wall that is not valid makes no stack, so updateStackedWalls finds its old pairs
        // unmatched and removes them.
        if (!box.IsIntersect(area, aecmath::wallMeetingTolerance) || !transaction.isValid(wall->getId()))
            continue;
        MbRect1D range = wall->getVerticalExtent();
        range.Move(CAltitudeGetter(transaction).getAltitude(*wall));
        walls.push_back({wall, box, range, first.has(wall->getId())});
    }
    // From left to right, each is compared only with those that begin before it ends.
    std::ranges::stable_sort(walls, {}, [](const WallRange& wall) { return wall.box.left; });

    std::vector<Stack> stacks;
    const auto addIfStacked = [&](const WallRange& lower, const WallRange& upper) {
        // Only heights decide here: walls from 0 to 2800 and from 2800 to 5600 make a stack even
        // if their baselines share no piece. So curves may be empty, and callers have to check.
        if (aecmath::MetricPrecise(lower.range.max) == upper.range.min)
            stacks.push_back({lower.wall->getId(), upper.wall->getId(),
                              aecmath::getCommonParts(lower.wall->getGlobalBaseline(), upper.wall->getGlobalBaseline(),
                                                      aecmath::wallMeetingTolerance)});
    };
    // If a ends at 5000, a b that begins at 6000 ends the inner loop, since those after it begin
    // no further left. Two walls of the second set are not compared, so nothing between them
    // changes.
    for (auto a = walls.begin(); a != walls.end(); ++a)
        for (auto b = a + 1; b != walls.end() && b->box.left <= a->box.right + aecmath::wallMeetingTolerance; ++b)
            if ((a->isFirst || b->isFirst) && a->box.IsIntersect(b->box, aecmath::wallMeetingTolerance)) {
                // The sort says nothing about heights, so either may be the lower one.
                addIfStacked(*a, *b);
                addIfStacked(*b, *a);
            }
    return stacks;
}

void connect(const Stack& stack, ITransaction& transaction)
{
    if (stack.curves.empty())
        return;
    CWall &lower = *shapeCast<CWall>(transaction.getForModify(stack.lowerId)),
          &upper = *shapeCast<CWall>(transaction.getForModify(stack.upperId));
    lower.removeCurveConnectionsWith(stack.upperId); // they may have been joined before
    upper.removeCurveConnectionsWith(stack.lowerId);
    for (const aecmath::CElement2D& curve : stack.curves) {
        lower.addCurveConnection(curve, stack.upperId, eCurveConnectionType::e_ShapeAbove);
        upper.addCurveConnection(curve, stack.lowerId, eCurveConnectionType::e_ShapeBelow);
    }
}

} // namespace

void connectStackedWalls(const CObjectSet& first, const CObjectSet& second, ITransaction& transaction)
{
    for (const Stack& stack : findStacks(first, second, transaction))
        connect(stack, transaction);
}

CItemIdSet updateStackedWalls(const CItemIdSet& walls, ITransaction& transaction)
{
    std::set<std::pair<std::uint32_t, std::uint32_t>> before;
    const CObjectSet changed = filterByTypes(transaction, walls, {CWall::c_typeCode});
    if (changed.isEmpty())
        return {};
    // Pairs have the lower wall first, as in getIds. The set merges those that come from several
    // pieces or from both walls.
    for (const IModelObject* wall : changed)
        for (const CurveConnection& connection : shapeCast<CWall>(wall)->getCurveConnections())
            before.insert(connection.type == eCurveConnectionType::e_ShapeAbove
                              ? std::pair<std::uint32_t, std::uint32_t>(wall->getId(), connection.shapeId)
                              : std::pair<std::uint32_t, std::uint32_t>(connection.shapeId, wall->getId()));

    CItemIdSet updated;
    const CItemIdSet others = transaction.getIdsByType(CWall::c_typeCode) - changed.getIds();
    // A match is also erased, so what is left in the set has parted. Empty curves are tested
    // first, because walls that still fit in height but no longer share a piece have to stay in
    // it.
    for (const Stack& stack : findStacks(changed, {transaction, others}, transaction))
        if (!stack.curves.empty() && before.erase(stack.getIds()) == 0) {
            connect(stack, transaction);
            // If the set has (7, 9) and the stack is now (9, 7), connect has already replaced the
            // old connections. Were the old pair kept, the loop below would remove the new ones.
            before.erase({stack.upperId, stack.lowerId}); // they have changed places
            updated |= {stack.lowerId, stack.upperId};
        }
    for (const auto& [lowerId, upperId] : before) { // they have parted
        for (const auto& [id, partnerId] : {std::pair(lowerId, upperId), std::pair(upperId, lowerId)})
            if (auto* wall = shapeCast<CWall>(transaction.getForModify(id)))
                wall->removeCurveConnectionsWith(partnerId);
        updated |= {lowerId, upperId};
    }
    return updated;
}

} // namespace drawing

LinearShapesInterval getUpperLinearShapesInterval(std::uint32_t baseShapeId, const CItemIdSet& upperShapeIds,
                                                  const IObjectProvider& provider)
{
    AEC_ASSERT(!upperShapeIds.has(baseShapeId));
    // Offsets from the baseline of the base.
    const auto getRange = [](const drawing::CLinearShape& shape, double sense) {
        const double middle = sense * shape.getCenterlineOffset(), halfWidth = shape.getThickness() / 2;
        return MbRect1D(middle - halfWidth, middle + halfWidth, true);
    };
    const auto* found = shapeCast<drawing::CLinearShape>(provider.get(baseShapeId));
    AEC_ASSERT(found);
    const drawing::CLinearShape& base = *found;
    MbRect1D range = getRange(base, 1);
    for (const std::uint32_t id : upperShapeIds) {
        const auto* upper = shapeCast<drawing::CLinearShape>(provider.get(id));
        if (!upper) // deleted meanwhile
            continue;
        // For a baseline that runs the other way, left and right change places, so the offset
        // changes its sign.
        const bool isSame =
            aecmath::isSameDirection(*base.getGlobalBaseline().curve(), *upper->getGlobalBaseline().curve());
        range.Include(getRange(*upper, isSame ? 1 : -1));
    }
    // Offsets to the left are positive. A base 200 thick with offset 30 covers -70 to 130, and an
    // opposite upper shape 300 thick with offset 30 covers -180 to 120. Together they cover -180
    // to 130, so left is 100 and right is 210.
    return {range.max - base.getCenterlineOffset(), base.getCenterlineOffset() - range.min};
}

} // namespace aec
