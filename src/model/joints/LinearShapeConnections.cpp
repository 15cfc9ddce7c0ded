#include "model/joints/LinearShapeConnections.h"

#include "aecmath/Curves.h"
#include "base/Assertion.h"
#include "model/elements/AltitudeGetter.h"
#include "model/elements/Wall.h"
#include "model/joints/LinearShapeConnectionSolver.h"
#include "model/joints/LinearShapeConnector.h"
#include "model/storage/ITransaction.h"
#include "model/storage/ObjectSet.h"

namespace aec {
namespace drawing {

namespace {

CLinearShape* getForModify(ITransaction& transaction, std::uint32_t id)
{
    return shapeCast<CLinearShape>(transaction.getForModify(id));
}

void applyJoints(const std::vector<LinearShapesJoint>& joints, ITransaction& transaction)
{
    std::vector<std::vector<CLinearShape*>> shapes(joints.size());
    for (std::size_t i = 0; i < joints.size(); ++i) {
        for (const std::uint32_t id : joints[i].shapes)
            shapes[i].push_back(getForModify(transaction, id));
        prolongEnds(shapes[i], joints[i].point);
    }
    for (std::size_t i = 0; i < joints.size(); ++i)
        connectSides(shapes[i], joints[i].point);
    for (std::size_t i = 0; i < joints.size(); ++i)
        connectCenterlines(shapes[i], joints[i].point);
}

struct WallRange
{
    const CWall* wall;
    MbRect box;     // of the baseline
    MbRect1D range; // absolute heights
    bool isFirst;
};

// Records each common piece of the baselines of two walls that stand on each other.
void connectVertically(const CObjectSet& first, const CObjectSet& second, ITransaction& transaction)
{
    std::vector<WallRange> walls;
    for (const IModelObject* object : first | second.getIds()) {
        const auto* wall = shapeCast<CWall>(object);
        if (!wall || wall->getGlobalBaseline().isEmpty() || !transaction.isValid(wall->getId()))
            continue;
        MbRect box;
        wall->getGlobalBaseline().curve()->AddYourGabaritMtr(box, MbMatrix());
        MbRect1D range = wall->getVerticalExtent();
        range.Move(CAltitudeGetter(transaction).getAltitude(*wall));
        walls.push_back({wall, box, range, first.has(wall->getId())});
    }
    // From left to right, each is compared only with those that begin before it ends.
    std::ranges::stable_sort(walls, {}, [](const WallRange& wall) { return wall.box.left; });

    struct Connection
    {
        std::uint32_t lowerId, upperId;
        std::vector<aecmath::CElement2D> curves;
    };
    std::vector<Connection> connections;
    const auto connectIfStacked = [&](const WallRange& lower, const WallRange& upper) {
        if (aecmath::MetricPrecise(lower.range.max) == upper.range.min)
            connections.push_back(
                {lower.wall->getId(), upper.wall->getId(),
                 aecmath::getCommonParts(lower.wall->getGlobalBaseline(), upper.wall->getGlobalBaseline())});
    };
    for (auto a = walls.begin(); a != walls.end(); ++a)
        for (auto b = a + 1; b != walls.end() && b->box.left <= a->box.right + aecmath::defaultTolerance; ++b)
            if ((a->isFirst || b->isFirst) && a->box.IsIntersect(b->box, aecmath::defaultTolerance)) {
                connectIfStacked(*a, *b);
                connectIfStacked(*b, *a);
            }
    for (const Connection& connection : connections) {
        for (const aecmath::CElement2D& curve : connection.curves) {
            getForModify(transaction, connection.lowerId)
                ->addCurveConnection(curve, connection.upperId, eCurveConnectionType::e_ShapeAbove);
            getForModify(transaction, connection.upperId)
                ->addCurveConnection(curve, connection.lowerId, eCurveConnectionType::e_ShapeBelow);
        }
    }
}

} // namespace

void connectLinearShapes(const CObjectSet& first, const CObjectSet& second, ITransaction& transaction)
{
    applyJoints(solveConnections(first, second), transaction);
    connectVertically(first, second, transaction);
}

void disconnectLinearShapes(const CObjectSet& shapes, ITransaction& transaction)
{
    const std::vector<LinearShapesJoint> joints = solveDisconnections(shapes);
    for (const std::uint32_t id : shapes.getIds()) {
        if (!shapeCast<CLinearShape>(transaction.get(id)))
            continue;
        CLinearShape& shape = *getForModify(transaction, id);
        for (const std::uint32_t partnerId : shape.getConnectedShapeIds())
            if (CLinearShape* partner = getForModify(transaction, partnerId))
                partner->removeConnectionsWith(id);
        shape.clearConnections();
        shape.updateCenterlineAndSides();
    }
    applyJoints(joints, transaction);
}

void connect(CLinearShape& a, CLinearShape& b, const MbCartPoint& point, ePointConnectionType type)
{
    a.addPointConnection(point, b.getId(), type);
    b.addPointConnection(point, a.getId(), type);
}

bool hasConnection(const CLinearShape& shape, const CLinearShape& other, const std::optional<MbCartPoint>& point,
                   std::optional<ePointConnectionType> type)
{
    const auto& connections = shape.getPointConnections();
    return std::any_of(connections.begin(), connections.end(), [&](const PointConnection& connection) {
        return connection.shapeId == other.getId() && (!point || connection.point == *point) &&
               (!type || connection.type == *type);
    });
}

CItemIdSet getPointConnectedShapeIds(const CLinearShape& shape)
{
    CItemIdSet ids;
    for (const PointConnection& connection : shape.getPointConnections())
        ids.insert(connection.shapeId);
    return ids;
}

CItemIdSet getPointConnectedShapeIdsAt(const CLinearShape& shape, const MbCartPoint& point, ePointConnectionType type)
{
    CItemIdSet ids;
    for (const PointConnection& connection : shape.getPointConnections())
        if (connection.point == point && connection.type == type)
            ids.insert(connection.shapeId);
    return ids;
}

CItemIdSet getCurveConnectedShapeIds(const CLinearShape& shape)
{
    CItemIdSet ids;
    for (const CurveConnection& connection : shape.getCurveConnections())
        ids.insert(connection.shapeId);
    return ids;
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
        const bool isSame =
            aecmath::isSameDirection(*base.getGlobalBaseline().curve(), *upper->getGlobalBaseline().curve());
        range.Include(getRange(*upper, isSame ? 1 : -1));
    }
    return {range.max - base.getCenterlineOffset(), base.getCenterlineOffset() - range.min};
}

} // namespace aec
