#include "model/joints/LinearShapeConnector.h"

#include "aecmath/Curves.h"
#include "kernel/Region.h"
#include "model/joints/LinearShapeConnections.h"

#include <algorithm>
#include <cmath>

namespace aec::drawing {

using aecmath::CSidesLinker;
using aecmath::eEndPoints;

namespace {

using Shapes = std::vector<CLinearShape*>;

bool endsAt(const CLinearShape& shape, const MbCartPoint& point)
{
    const aecmath::CElement2D& baseline = shape.getGlobalBaseline();
    return !baseline.curve()->IsClosed() && aecmath::isEndPoint(baseline, point, aecmath::wallMeetingTolerance);
}

// Changes the sides of a shape by an operation of the linker, which says whether it could.
template <class Link>
bool changeSides(CLinearShape& shape, Link link)
{
    aecmath::CSides sides = shape.getSides();
    if (!link(sides))
        return false;
    shape.setSides(sides);
    return true;
}

void resetEnd(CLinearShape& shape, const MbCartPoint& point)
{
    if (!endsAt(shape, point))
        return;
    const eEndPoints end = shape.getEndByPoint(point);
    const auto cutAt = [&](const MbCartPoint& place) {
        return changeSides(shape,
                           [&](aecmath::CSides& sides) { return CSidesLinker::resetSidesEnd(sides, end, place); });
    };
    if (cutAt(point) || !shape.getSides().isComplited())
        return;
    // The joint at the other end of a step may have cut a side beyond this one. The end is as near as that allows.
    const aecmath::CSides& sides = shape.getSides();
    const MbCurve& farCut = end == eEndPoints::Begin ? *sides.getEndCurve() : *sides.getBeginCurve();
    const MbVector outwards =
        aecmath::getLimitTangent(*shape.getGlobalBaseline().curve(), end) * double(aecmath::outsideDirectionByTip(end));
    const double distance =
        std::max({0., (farCut.GetStartPoint() - point) * outwards, (farCut.GetEndPoint() - point) * outwards});
    cutAt(point + outwards * (distance + 0.01));
}

void connectAll(const Shapes& shapes, const MbCartPoint& point, ePointConnectionType type)
{
    for (std::size_t i = 0; i < shapes.size(); ++i)
        for (std::size_t j = i + 1; j < shapes.size(); ++j)
            connect(*shapes[i], *shapes[j], point, type);
}

// Where several shapes end side by side, each leaves room for those before it.
void makeRoom(const Shapes& shapes)
{
    if (shapes.size() < 2)
        return;
    std::vector<SPtr<MbRegion>> taken;
    for (CLinearShape* shape : shapes) {
        if (!taken.empty())
            changeSides(*shape, [&](aecmath::CSides& sides) { return CSidesLinker::giveWay(sides, taken); });
        taken.push_back(shape->getSides().getRegion());
    }
}

void endOnThroughShape(const Shapes& ending, CLinearShape& through, const MbCartPoint& point)
{
    Shapes linked;
    for (CLinearShape* shape : ending) {
        const bool isLinked = changeSides(*shape, [&](aecmath::CSides& sides) {
            return CSidesLinker::linkToSides(sides, shape->getEndByPoint(point), through.getSides(), point);
        });
        if (isLinked) {
            connect(through, *shape, point, ePointConnectionType::e_Tee);
            linked.push_back(shape);
        }
    }
    makeRoom(linked);
    connectAll(ending, point, ePointConnectionType::e_Indirect);
}

// Brings the two shapes to the front that leave the point in the most opposite directions, at the far end of a step.
void sortMainPairFirst(Shapes& shapes, const MbCartPoint& point, const GetNextShapes& getNext)
{
    struct Way
    {
        const CLinearShape* shape;
        eEndPoints end;
    };
    std::vector<std::vector<Way>> ways;
    for (const CLinearShape* shape : shapes) {
        const eEndPoints end = shape->getEndByPoint(point);
        ways.emplace_back();
        const MbCartPoint farEnd = shape->getGlobalBaseline().limitPoint(aecmath::invertEndPointType(end));
        for (const CLinearShape* next : getNext(*shape))
            ways.back().push_back({next, next->getEndByPoint(farEnd)});
        if (ways.back().empty())
            ways.back().push_back({shape, end});
    }

    std::size_t first = 0, second = 1;
    aecmath::AnglePrecise largest = 0;
    for (std::size_t i = 0; i < shapes.size(); ++i)
        for (std::size_t j = i + 1; j < shapes.size(); ++j)
            for (const Way& a : ways[i])
                for (const Way& b : ways[j]) {
                    const aecmath::AnglePrecise angle = aecmath::getCurvesAngle(
                        *a.shape->getGlobalBaseline().curve(), a.end, *b.shape->getGlobalBaseline().curve(), b.end);
                    if (angle > largest) {
                        largest = angle;
                        first = i;
                        second = j;
                    }
                }
    std::rotate(shapes.begin(), shapes.begin() + first, shapes.begin() + first + 1);
    std::rotate(shapes.begin() + 1, shapes.begin() + second, shapes.begin() + second + 1);
}

void makeCorner(Shapes shapes, const MbCartPoint& point, const GetNextShapes& getNext)
{
    if (shapes.size() > 2)
        sortMainPairFirst(shapes, point, getNext);
    CLinearShape &first = *shapes[0], &second = *shapes[1];
    const eEndPoints firstEnd = first.getEndByPoint(point), secondEnd = second.getEndByPoint(point);
    aecmath::CSides firstSides = first.getSides(), secondSides = second.getSides();
    if (!CSidesLinker::linkSides(firstSides, firstEnd, secondSides, secondEnd, point))
        return connectAll(shapes, point, ePointConnectionType::e_Indirect); // it may fit when one of them changes
    first.setSides(firstSides);
    second.setSides(secondSides);
    connect(first, second, point, ePointConnectionType::e_Corner);

    const Shapes others(shapes.begin() + 2, shapes.end());
    Shapes linked;
    for (CLinearShape* shape : others) {
        const bool isLinked = changeSides(*shape, [&](aecmath::CSides& sides) {
            return CSidesLinker::linkToSides(sides, shape->getEndByPoint(point), firstSides, firstEnd, secondSides,
                                             secondEnd, point);
        });
        if (isLinked) {
            connect(first, *shape, point, ePointConnectionType::e_Tee);
            connect(second, *shape, point, ePointConnectionType::e_Tee);
            linked.push_back(shape);
        } else { // it lies on one of them, and takes its place when that leaves
            connect(first, *shape, point, ePointConnectionType::e_Indirect);
            connect(second, *shape, point, ePointConnectionType::e_Indirect);
        }
    }
    makeRoom(linked);
    connectAll(others, point, ePointConnectionType::e_Indirect);
}

void joinSides(const Shapes& shapes, const MbCartPoint& point, const GetNextShapes& getNext)
{
    if (shapes.size() < 2)
        return;
    Shapes ending, through;
    for (CLinearShape* shape : shapes)
        (endsAt(*shape, point) ? ending : through).push_back(shape);
    if (through.empty())
        return makeCorner(ending, point, getNext);
    endOnThroughShape(ending, *through.front(), point);
    connectAll(through, point, ePointConnectionType::e_Cross);
}

bool isJoinedAt(const CLinearShape& shape, const MbCartPoint& point)
{
    const auto& connections = shape.getPointConnections();
    return std::any_of(connections.begin(), connections.end(), [&](const PointConnection& connection) {
        return connection.isAt(point) &&
               (connection.type == ePointConnectionType::e_Corner || connection.type == ePointConnectionType::e_Tee);
    });
}

} // namespace

void prolongEnds(const Shapes& shapes, const MbCartPoint& point)
{
    double reach = 0; // no joint cuts a side further from the point
    for (const CLinearShape* shape : shapes)
        reach += 2 * shape->getThickness();
    for (CLinearShape* shape : shapes) {
        for (const CLinearShape* other : shapes)
            shape->removePointConnection(point, other->getId());
        resetEnd(*shape, point);
        const MbCurve& baseline = *shape->getGlobalBaseline().curve();
        if (shapes.size() < 2 || !endsAt(*shape, point) || !baseline.IsStraight())
            continue;
        const eEndPoints end = shape->getEndByPoint(point);
        const MbVector outwards = baseline.GetLimitTangent(1) * (end == eEndPoints::Begin ? -reach : reach);
        changeSides(*shape,
                    [&](aecmath::CSides& sides) { return CSidesLinker::resetSidesEnd(sides, end, point + outwards); });
    }
}

void connectSides(const Shapes& shapes, const MbCartPoint& point, const GetNextShapes& getNext)
{
    joinSides(shapes, point, getNext);
    for (CLinearShape* shape : shapes)
        if (!isJoinedAt(*shape, point))
            resetEnd(*shape, point);
}

void partOverlaps(const Shapes& shapes, const MbCartPoint& point, const GetNextShapes& getNext)
{
    std::vector<SPtr<MbRegion>> taken;
    Shapes apart;
    for (CLinearShape* shape : shapes) {
        if (!shape->getSides().isComplited())
            continue;
        if (endsAt(*shape, point) && !isJoinedAt(*shape, point))
            apart.push_back(shape);
        else
            taken.push_back(shape->getSides().getRegion());
    }
    if (apart.empty() || apart.size() + taken.size() < 2)
        return;
    for (const CLinearShape* shape : shapes)
        for (const CLinearShape* next : getNext(*shape))
            if (next->getSides().isComplited())
                taken.push_back(next->getSides().getRegion());
    // Of a short one nothing might be left.
    std::ranges::stable_sort(apart, {}, [](const CLinearShape* shape) { return shape->getGlobalBaseline().length(); });
    for (CLinearShape* shape : apart) {
        const double area = shape->getSides().getRegion()->GetArea();
        const bool isFitted = changeSides(*shape, [&](aecmath::CSides& sides) {
            if (!CSidesLinker::giveWay(sides, taken))
                return false;
            // An end, which is long where the angle is sharp, but not what lies on another shape.
            const double lost = area - sides.getRegion()->GetArea();
            return lost > 1 && lost < std::max(4 * std::pow(shape->getThickness(), 2), area / 2);
        });
        taken.push_back(shape->getSides().getRegion());
        if (!isFitted)
            continue;
        // It comes back to its whole length when one of them leaves.
        for (CLinearShape* other : shapes)
            if (other != shape && !hasConnection(*shape, *other, point))
                connect(*shape, *other, point, ePointConnectionType::e_Indirect);
    }
}

// --- Centre lines

namespace {

bool isInside(const MbCartPoint& point, const SPtr<const MbContour>& contour)
{
    return contour && contour->GetSegmentsCount() > 0 && contour->PointLocation(point) != loc_OutOfItem;
}

// Another joint may have cut a centre line short.
SPtr<MbCurve> getCenterlineWithOriginalEnd(const CLinearShape& shape, eEndPoints end)
{
    const MbCurve& now = *shape.getCenterline().curve();
    const aecmath::CElement2D original = shape.createOriginalCenterline();
    if (!now.IsStraight() || !original.curve()->IsStraight())
        return now.Duplicate();
    const MbCurve& whole = *original.curve();
    return end == eEndPoints::Begin ? whole.Trimmed(whole.GetTMin(), whole.PointProjection(now.GetEndPoint()))
                                    : whole.Trimmed(whole.PointProjection(now.GetStartPoint()), whole.GetTMax());
}

// Prolongs or trims the centre lines to their common corner, unless it lies outside the walls.
void cornerCenterlines(CLinearShape& a, CLinearShape& b, const MbCartPoint& point)
{
    constexpr double maxGap = 100;
    const eEndPoints endA = a.getEndByPoint(point), endB = b.getEndByPoint(point);
    const MbCartPoint tipA = a.getCenterline().limitPoint(endA), tipB = b.getCenterline().limitPoint(endB);
    if (tipA.DistanceToPoint2(tipB) >= maxGap * maxGap)
        return;
    SPtr<MbCurve> curveA = a.getCenterline().curve()->Duplicate(), curveB = b.getCenterline().curve()->Duplicate();
    if (!Corner(curveA, curveB, tipA, tipB))
        return;

    const auto isSound = [](const MbCurve& curve, const CLinearShape& own, eEndPoints end, const CLinearShape& other,
                            eEndPoints otherEnd) {
        const MbCartPoint tip = aecmath::getLimitPoint(curve, end);
        return aecmath::isSameDirection(curve, *own.getGlobalBaseline().curve()) &&
               (isInside(tip, own.getContour()) ||
                isInside(tip, aecmath::CSidesButt(other.getSides(), otherEnd).getContour()));
    };
    if (isSound(*curveA, a, endA, b, endB) && isSound(*curveB, b, endB, a, endA)) {
        a.setCenterline(aecmath::CElement2D(curveA));
        b.setCenterline(aecmath::CElement2D(curveB));
    }
}

} // namespace

void connectCenterlines(const Shapes& shapes, const MbCartPoint& point)
{
    for (CLinearShape* shape : shapes) {
        const SPtr<const MbContour> contour = shape->getContour();
        if (!contour || shape->getCenterline().isEmpty() || !endsAt(*shape, point))
            continue;
        const eEndPoints end = shape->getEndByPoint(point);
        if (const auto line = getCenterlineWithOriginalEnd(*shape, end))
            shape->setCenterline(aecmath::CElement2D(aecmath::pullCurveToSidesContour(*line, end, *contour)));
    }
    for (std::size_t i = 0; i < shapes.size(); ++i)
        for (std::size_t j = i + 1; j < shapes.size(); ++j)
            if (hasConnection(*shapes[i], *shapes[j], point, ePointConnectionType::e_Corner))
                cornerCenterlines(*shapes[i], *shapes[j], point);
}

} // namespace aec::drawing
