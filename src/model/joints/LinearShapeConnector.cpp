#include "model/joints/LinearShapeConnector.h"

#include "aecmath/Curves.h"
#include "kernel/Region.h"
#include "model/joints/JointHeights.h"
#include "model/joints/LinearShapeConnections.h"

#include <algorithm>
#include <cmath>
#include <map>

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
    double distance = 0;
    for (const SPtr<MbCurve>& piece : aecmath::getSimpleCurves(farCut))
        distance = std::max(
            {distance, (piece->GetStartPoint() - point) * outwards, (piece->GetEndPoint() - point) * outwards});
    cutAt(point + outwards * (distance + 0.01));
}

// Shapes that meet at several heights are connected once.
void connectOnce(CLinearShape& a, CLinearShape& b, const MbCartPoint& point, ePointConnectionType type)
{
    if (!hasConnection(a, b, point))
        connect(a, b, point, type);
}

void connectAll(const Shapes& shapes, const MbCartPoint& point, ePointConnectionType type)
{
    for (std::size_t i = 0; i < shapes.size(); ++i)
        for (std::size_t j = i + 1; j < shapes.size(); ++j)
            connectOnce(*shapes[i], *shapes[j], point, type);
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
            connectOnce(through, *shape, point, ePointConnectionType::e_Tee);
            linked.push_back(shape);
        }
    }
    makeRoom(linked);
    connectAll(ending, point, ePointConnectionType::e_Indirect);
}

struct MainPair
{
    CLinearShape *first, *second;
    double angle;
};

// The two that leave the point in the most opposite directions, at the far end of a step. The highest is one of them,
// unless it ends on two that run straight on.
MainPair findMainPair(const Shapes& shapes, const MbCartPoint& point, const GetNextShapes& getNext)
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

    constexpr double nearlyStraight = 3;
    MainPair pair{shapes[0], shapes[1], 0};
    for (std::size_t i = 0; i < shapes.size(); ++i)
        for (std::size_t j = i + 1; j < shapes.size(); ++j)
            for (const Way& a : ways[i])
                for (const Way& b : ways[j]) {
                    const double angle = aecmath::getCurvesAngle(*a.shape->getGlobalBaseline().curve(), a.end,
                                                                 *b.shape->getGlobalBaseline().curve(), b.end);
                    if (aecmath::AnglePrecise(angle) > pair.angle &&
                        (angle > nearlyStraight || !isHigher(*shapes[0], *shapes[i])))
                        pair = {shapes[i], shapes[j], angle};
                }
    return pair;
}

// Brings the two shapes to the front that make the corner. The others end on these, so that it is complete at each
// height.
void sortMainPairFirst(Shapes& shapes, const MbCartPoint& point, const GetNextShapes& getNext)
{
    const auto isLower = [&](const CLinearShape* shape) { return isHigher(*shapes[0], *shape); };
    const Shapes highest(shapes.begin(), std::ranges::find_if(shapes, isLower));
    constexpr double clearlySharper = 0.01;
    MainPair pair{nullptr, nullptr, 4};
    for (const Shapes& band : highest.size() > 1 ? std::vector<Shapes>{highest} : splitIntoBands(shapes))
        if (const MainPair found = findMainPair(band, point, getNext); found.angle < pair.angle - clearlySharper)
            pair = found;
    std::ranges::stable_partition(
        shapes, [&](const CLinearShape* shape) { return shape == pair.first || shape == pair.second; });
}

bool makeCorner(Shapes shapes, const MbCartPoint& point, const GetNextShapes& getNext)
{
    if (shapes.size() > 2)
        sortMainPairFirst(shapes, point, getNext);
    CLinearShape &first = *shapes[0], &second = *shapes[1];
    const eEndPoints firstEnd = first.getEndByPoint(point), secondEnd = second.getEndByPoint(point);
    aecmath::CSides firstSides = first.getSides(), secondSides = second.getSides();
    const auto link = isHigher(first, second) ? CSidesLinker::linkPast : CSidesLinker::linkSides;
    if (!link(firstSides, firstEnd, secondSides, secondEnd, point))
        return false;
    first.setSides(firstSides);
    second.setSides(secondSides);
    connectOnce(first, second, point, ePointConnectionType::e_Corner);

    const Shapes others(shapes.begin() + 2, shapes.end());
    Shapes linked;
    for (CLinearShape* shape : others) {
        const bool isLinked = changeSides(*shape, [&](aecmath::CSides& sides) {
            return CSidesLinker::linkToSides(sides, shape->getEndByPoint(point), firstSides, firstEnd, secondSides,
                                             secondEnd, point);
        });
        if (isLinked) {
            connectOnce(first, *shape, point, ePointConnectionType::e_Tee);
            connectOnce(second, *shape, point, ePointConnectionType::e_Tee);
            linked.push_back(shape);
        } else { // it lies on one of them, and takes its place when that leaves
            connectOnce(first, *shape, point, ePointConnectionType::e_Indirect);
            connectOnce(second, *shape, point, ePointConnectionType::e_Indirect);
        }
    }
    makeRoom(linked);
    connectAll(others, point, ePointConnectionType::e_Indirect);
    return true;
}

void joinSides(const Shapes& shapes, const MbCartPoint& point, const GetNextShapes& getNext)
{
    if (shapes.size() < 2)
        return;
    Shapes ending, through;
    for (CLinearShape* shape : shapes)
        (endsAt(*shape, point) ? ending : through).push_back(shape);
    if (through.empty()) {
        if (!makeCorner(ending, point, getNext))
            connectAll(ending, point, ePointConnectionType::e_Indirect); // it may fit when one of them changes
        return;
    }
    // Above what goes on there would be a gap between those that are clearly higher. So they meet over it.
    const auto isOver = [&](const CLinearShape* shape) {
        return std::ranges::all_of(through, [&](const CLinearShape* other) {
            return shape->getVerticalExtent().GetScale() >
                   other->getVerticalExtent().GetScale() + other->getThickness();
        });
    };
    Shapes over;
    std::ranges::copy_if(ending, std::back_inserter(over), isOver);
    if (over.size() > 1 && makeCorner(over, point, getNext)) {
        std::erase_if(ending, isOver);
        for (CLinearShape* shape : over) {
            connectOnce(*through.front(), *shape, point, ePointConnectionType::e_Tee);
            for (CLinearShape* other : ending)
                connectOnce(*shape, *other, point, ePointConnectionType::e_Indirect);
        }
    }
    endOnThroughShape(ending, *through.front(), point);
    connectAll(through, point, ePointConnectionType::e_Cross);
}

// A shape that meets others above each other runs on as far as any of them asks for, and lower ones give way.
void joinAtEachHeight(const std::vector<Shapes>& bands, const MbCartPoint& point, const GetNextShapes& getNext)
{
    std::map<const CLinearShape*, aecmath::CSides> longest;
    const auto getArea = [](const aecmath::CSides& sides) {
        return sides.isComplited() ? sides.getContour()->GetArea() : 0;
    };
    for (const Shapes& band : bands) {
        joinSides(band, point, getNext);
        for (CLinearShape* shape : band) {
            aecmath::CSides& known = longest[shape];
            if (getArea(known) > getArea(shape->getSides()))
                shape->setSides(known);
            else
                known = shape->getSides();
        }
    }
    for (Shapes band : bands) {
        std::erase_if(band, [&](const CLinearShape* shape) {
            return !endsAt(*shape, point) || !shape->getSides().isComplited();
        });
        makeRoom(band);
    }
}

bool isJoinedAt(const CLinearShape& shape, const MbCartPoint& point)
{
    const auto& connections = shape.getPointConnections();
    return std::any_of(connections.begin(), connections.end(), [&](const PointConnection& connection) {
        return connection.isAt(point) &&
               (connection.type == ePointConnectionType::e_Corner || connection.type == ePointConnectionType::e_Tee);
    });
}

// No joint fits the end of the shape that is nearest to the point.
bool isApart(const CLinearShape& shape, const MbCartPoint& point)
{
    return shape.getSides().isComplited() &&
           !isJoinedAt(shape, shape.getGlobalBaseline().limitPoint(shape.getEndByPoint(point)));
}

// Higher shapes stay whole, or there would be gaps over the lower ones. What is joined fits its neighbours already, and
// leaves room only for what is apart above it.
bool givesWay(const CLinearShape& shape, const CLinearShape& other, const MbCartPoint& point)
{
    return aecmath::areRectsOverlapped(shape.getVerticalExtent(), other.getVerticalExtent()) &&
           (isApart(shape, point) ? !isHigher(shape, other) : isApart(other, point) && isHigher(other, shape));
}

void partOverlapsOf(const Shapes& shapes, const MbCartPoint& point, const GetNextShapes& getNext)
{
    Shapes ending;
    std::vector<const CLinearShape*> placed;
    for (CLinearShape* shape : shapes)
        if (endsAt(*shape, point))
            ending.push_back(shape);
        else
            placed.push_back(shape);
    for (const CLinearShape* shape : shapes)
        std::ranges::copy(getNext(*shape), std::back_inserter(placed));
    // Of equally high ones those that are joined come first, and then the short ones, of which nothing might be left.
    std::ranges::stable_sort(ending, {}, [&](const CLinearShape* shape) {
        return isApart(*shape, point) ? shape->getGlobalBaseline().length() : 0;
    });
    sortByHeight(ending);
    for (CLinearShape* shape : ending) {
        if (!shape->getSides().isComplited())
            continue;
        std::vector<SPtr<MbRegion>> taken;
        for (const CLinearShape* other : placed)
            if (other->getSides().isComplited() && givesWay(*shape, *other, point))
                taken.push_back(other->getSides().getRegion());
        const double area = shape->getSides().getRegion()->GetArea();
        const bool isFitted = changeSides(*shape, [&](aecmath::CSides& sides) {
            if (!CSidesLinker::giveWay(sides, taken))
                return false;
            // An end, which is long where the angle is sharp, but not what lies on another shape.
            const double lost = area - sides.getRegion()->GetArea(), thickness = shape->getThickness();
            return lost > 1 && lost < thickness * std::max(4 * thickness, shape->getGlobalBaseline().length() / 2);
        });
        placed.push_back(shape);
        if (!isFitted)
            continue;
        // It comes back to its whole length when one of them leaves.
        for (CLinearShape* other : shapes)
            if (other != shape && !hasConnection(*shape, *other, point))
                connect(*shape, *other, point, ePointConnectionType::e_Indirect);
    }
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
    Shapes sorted = shapes;
    sortByHeight(sorted);
    const std::vector<Shapes> bands = findLargestBands(sorted);
    if (bands.size() == 1)
        joinSides(bands[0], point, getNext);
    else
        joinAtEachHeight(bands, point, getNext);
    for (CLinearShape* shape : shapes)
        if (!isJoinedAt(*shape, point))
            resetEnd(*shape, point);
}

void partOverlaps(const Shapes& shapes, const MbCartPoint& point, const GetNextShapes& getNext)
{
    const auto mayOverlap = [&](const CLinearShape* shape) {
        return (endsAt(*shape, point) && isApart(*shape, point)) ||
               std::ranges::any_of(getNext(*shape), [&](const CLinearShape* next) { return isApart(*next, point); });
    };
    if (std::ranges::any_of(shapes, mayOverlap))
        for (const Shapes& band : findLargestBands(shapes))
            partOverlapsOf(band, point, getNext);
}

// --- Centre lines

namespace {

bool isInside(const MbCartPoint& point, const SPtr<const MbContour>& contour)
{
    return contour && contour->GetSegmentsCount() > 0 && contour->PointLocation(point) != loc_OutOfItem;
}

// Ends a centre line at the cut there. Its other end stays as its own joint has made it. In a short step that joint may
// be still to come, and this cut lie beyond the other end: then both ends are at their cuts.
SPtr<MbCurve> endCenterline(const CLinearShape& shape, eEndPoints end)
{
    const auto getCut = [&](eEndPoints at) {
        const aecmath::CSides& sides = shape.getSides();
        return MbContour(
            aecmath::getSimpleCurves(at == eEndPoints::Begin ? *sides.getBeginCurve() : *sides.getEndCurve()));
    };
    const MbCurve& now = *shape.getCenterline().curve();
    const aecmath::CElement2D original = shape.createOriginalCenterline();
    const MbCurve& whole = *original.curve();
    if (!now.IsStraight() || !whole.IsStraight())
        return aecmath::pullCurveToSidesContour(now, end, getCut(end));

    const auto findEnd = [&](eEndPoints at) {
        const auto place = aecmath::findEndAtSidesContour(whole, at, getCut(at));
        return whole.PointProjection(place ? *place : aecmath::getLimitPoint(whole, at), true);
    };
    double from = end == eEndPoints::Begin ? findEnd(end) : whole.PointProjection(now.GetStartPoint(), true),
           to = end == eEndPoints::End ? findEnd(end) : whole.PointProjection(now.GetEndPoint(), true);
    const auto isTooShort = [&] { return (to - from) * whole.GetMetricLength() <= 1; };
    if (isTooShort()) {
        from = findEnd(eEndPoints::Begin);
        to = findEnd(eEndPoints::End);
    }
    return isTooShort() ? whole.Duplicate() : whole.Trimmed(from, to);
}

// Prolongs or trims the centre lines to their common corner, unless it lies outside the walls.
void cornerCenterlines(CLinearShape& a, CLinearShape& b, const MbCartPoint& point)
{
    const bool isMitre = !isHigher(a, b) && !isHigher(b, a); // or else one ends on the other
    const double maxGap = isMitre ? 100 : a.getThickness() + b.getThickness();
    const eEndPoints endA = a.getEndByPoint(point), endB = b.getEndByPoint(point);
    const MbCartPoint tipA = a.getCenterline().limitPoint(endA), tipB = b.getCenterline().limitPoint(endB);
    if (tipA.DistanceToPoint2(tipB) >= maxGap * maxGap)
        return;
    SPtr<MbCurve> curveA = a.getCenterline().curve()->Duplicate(), curveB = b.getCenterline().curve()->Duplicate();
    if (!Corner(curveA, curveB, tipA, tipB))
        return;

    const auto isSound = [&](const MbCurve& curve, const CLinearShape& own, eEndPoints end, const CLinearShape& other,
                             eEndPoints otherEnd) {
        const MbCartPoint tip = aecmath::getLimitPoint(curve, end);
        return aecmath::isSameDirection(curve, *own.getGlobalBaseline().curve()) &&
               (isInside(tip, own.getContour()) ||
                isInside(tip,
                         isMitre ? aecmath::CSidesButt(other.getSides(), otherEnd).getContour() : other.getContour()));
    };
    if (isSound(*curveA, a, endA, b, endB) && isSound(*curveB, b, endB, a, endA)) {
        a.setCenterline(aecmath::CElement2D(curveA));
        b.setCenterline(aecmath::CElement2D(curveB));
    }
}

} // namespace

void connectCenterlines(const Shapes& shapes, const MbCartPoint& point)
{
    for (CLinearShape* shape : shapes)
        if (shape->getSides().isComplited() && !shape->getCenterline().isEmpty() && endsAt(*shape, point))
            shape->setCenterline(aecmath::CElement2D(endCenterline(*shape, shape->getEndByPoint(point))));
    for (std::size_t i = 0; i < shapes.size(); ++i)
        for (std::size_t j = i + 1; j < shapes.size(); ++j)
            if (hasConnection(*shapes[i], *shapes[j], point, ePointConnectionType::e_Corner))
                cornerCenterlines(*shapes[i], *shapes[j], point);
}

} // namespace aec::drawing
