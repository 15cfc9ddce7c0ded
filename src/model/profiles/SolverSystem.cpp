/*
 * Translates a section into the geometric constraint engine and back. The constructor adds points
 * and curves first and records their engine numbers under the item references, then converts the
 * constraints, which look their items up there. A second map leads from engine constraints back to
 * places in the list of constraints, and that is how dependent and unsatisfied ones are reported.
 * Constraints that the system makes for itself, such as those for middle points, stay out of this
 * map. Once the engine has solved, buildSolvedContours reads the geometry out again in the order
 * of the profile.
 */
#include "model/profiles/SolverSystem.h"

#include "aecmath/Precise.h"
#include "base/Assertion.h"
#include "kernel/Arc.h"
#include "kernel/Line.h"
#include "model/profiles/ProfileItemGeometry.h"
#include "model/profiles/SectionProfileConstraintAngleCalculator.h"
#include "model/profiles/UserDefinedSectionProfile.h"

#include <algorithm>
#include <numbers>

namespace aec {

namespace {

using namespace constraint;

constexpr double c_jointEps = 0.0005; // of contours that count as closed

// An MbArc can also be an ellipse, while the engine gets a single radius, hence the second
// assertion.
const MbArc& toCircularArc(const MbCurve& curve)
{
    AEC_ASSERT(curve.IsA() == pt_Arc);
    const auto& arc = static_cast<const MbArc&>(curve);
    AEC_ASSERT(arc.IsCircle(METRIC_PRECISION));
    return arc;
}

// Makes the engine's constraint. An item that isn't there has no number, and the engine refuses it.
class CSolverConverterVisitor final : public CSectionProfileConstraintVisitor
{
public:
    explicit CSolverConverterVisitor(const CSolverSystem& system) : m_solver(system), m_system(system.get()) {}

    // Stays null when the engine refuses or when the visitor finds nothing to build;
    // convertConstraint takes both as failure.
    constraint_item getResult() const { return m_result; }

    using CSectionProfileConstraintVisitor::visit;
    void visit(CDistance& distance) override
    {
        m_result = GCE_AddDistance2P(m_system, getPoints(distance), distance.getValue());
    }
    void visit(CHorizontalDistance& distance) override
    {
        // The last argument is the direction in radians: 0 measures along x, and pi / 2 in the
        // vertical case along y.
        m_result = GCE_AddDirectedDistance(m_system, getPoints(distance), distance.getValue(), 0);
    }
    void visit(CVerticalDistance& distance) override
    {
        m_result = GCE_AddDirectedDistance(m_system, getPoints(distance), distance.getValue(), std::numbers::pi / 2);
    }
    void visit(CHorizontalAlignment& other) override { m_result = GCE_AddAlignPoints(m_system, getPoints(other), 0); }
    void visit(CVerticalAlignment& other) override
    {
        m_result = GCE_AddAlignPoints(m_system, getPoints(other), std::numbers::pi / 2);
    }
    void visit(CParallelity& other) override { m_result = GCE_AddParallel(m_system, getCurves(other)); }
    void visit(CPerpendicularity& other) override { m_result = GCE_AddPerpendicular(m_system, getCurves(other)); }
    void visit(CHorizontality& other) override
    {
        m_result = GCE_AddUnaryConstraint(m_system, GCE_HORIZONTAL, getCurve(other));
    }
    void visit(CVerticality& other) override
    {
        m_result = GCE_AddUnaryConstraint(m_system, GCE_VERTICAL, getCurve(other));
    }
    void visit(CLengthEquality& other) override { m_result = GCE_AddEqualLength(m_system, getCurves(other)); }
    void visit(CRadiusEquality& other) override { m_result = GCE_AddEqualRadius(m_system, getCurves(other)); }
    void visit(CRadiusDimension& radius) override
    {
        m_result = GCE_AddRadiusDimension(m_system, getCurve(radius), radius.getValue());
    }
    void visit(CDiameterDimension& diameter) override
    {
        m_result = GCE_AddDiameter(m_system, getCurve(diameter), diameter.getValue());
    }
    // Looks for a point, unlike the other kinds with one item, which look for a curve.
    void visit(CFixation& other) override { m_result = GCE_FixGeom(m_system, m_solver.findPointItem(other.getItem())); }
    void visit(CTangency& other) override { m_result = GCE_AddTangent(m_system, getCurves(other)); }

    void visit(CAngularDimension& dimension) override
    {
        const GCE_pair curves = getCurves(dimension);
        CSectionProfileConstraintAngleCalculator corner;
        const auto getSegment = [&](const ProfileItemRef& item) { return getItemSegment(m_solver.getProfile(), item); };
        // The engine numbers are tested first, so the corner is calculated only for two different
        // curves that exist. Its segments come from the profile, not from the engine. The
        // temporary pointers live until the whole condition is evaluated, which is long enough for
        // the raw pointers passed on.
        if (curves.first == GCE_NULL_G || curves.second == GCE_NULL_G || curves.first == curves.second ||
            !corner.calculate(getSegment(dimension.getFirstItem()).get(), getSegment(dimension.getSecondItem()).get()))
            return;
        // The stored value is in degrees; the state of the corner decides which angle between the
        // two lines it stands for.
        const double angle = angleFromDegrees(dimension.getValue(), corner.getAngleState());
        // Turns down angles at a multiple of pi, where the lines would be parallel. The remainder
        // is near 0 on both sides of pi, so values slightly below it are caught like those
        // slightly above. The result then stays null.
        if (!aecmath::AnglePrecise::equal(std::remainder(angle, std::numbers::pi), 0))
            m_result = GCE_AddAngle(m_system, curves, angle);
    }

private:
    GCE_pair getPoints(const CConstraint& constraint) const
    {
        return {m_solver.findPointItem(constraint.getFirstItem()), m_solver.findPointItem(constraint.getSecondItem())};
    }
    GCE_pair getCurves(const CConstraint& constraint) const
    {
        return {getCurve(constraint), m_solver.findCurveItem(constraint.getSecondItem())};
    }
    geom_item getCurve(const CConstraint& constraint) const { return m_solver.findCurveItem(constraint.getItem()); }

    const CSolverSystem& m_solver;
    GCE_system m_system;
    constraint_item m_result = GCE_NULL_G;
};

bool hasNoValue(const CConstraint& constraint)
{
    // Constraints without a value of their own pass as well, since the cast gives null for them.
    const auto* dimension = dynamic_cast<const CDimension*>(&constraint);
    return dimension && !std::isfinite(dimension->getValue());
}

geom_item find(const std::map<ProfileItemRef, geom_item>& items, const ProfileItemRef& item)
{
    const auto found = items.find(item);
    return found == items.end() ? GCE_NULL_G : found->second;
}

} // namespace

// Geometry has to be complete before the first constraint is converted. One refused constraint
// discards the whole engine system, which makes this object convert to false. Dimensions without a
// value are skipped but keep their place, so that indices still agree with those of the profile.
CSolverSystem::CSolverSystem(const CUserDefinedSectionProfile& profile)
    : m_profile(profile), m_constraints(profile.getConstraints()), m_system(GCE_CreateSystem())
{
    // As list numbers, false and true become 0 for outer and 1 for inner contours.
    for (const bool inner : {false, true}) {
        const auto& contours = profile.getContours(inner);
        for (std::size_t i = 0; i < contours.size(); ++i)
            buildGeometry(inner, i, *contours[i]);
    }
    // A dimension that never got a value ties nothing.
    for (std::size_t i = 0; i < m_constraints.size() && m_system; ++i)
        if (!hasNoValue(*m_constraints[i]) && convertConstraint(i) == GCE_NULL_G)
            m_system.reset();
}

void CSolverSystem::buildGeometry(std::uint64_t list, std::uint64_t index, const MbContour& contour)
{
    AEC_ASSERT(contour.IsClosedContinuousC0(c_jointEps));
    // Nothing is recorded for such a contour, so a constraint on it finds no item and is refused.
    if (contour.IsDegenerate())
        return;
    const std::size_t count = contour.GetSegmentsCount();
    std::vector<geom_item> corners; // a full circle has none
    // Neighbouring segments share one engine point, which keeps the contour closed whatever the
    // engine moves. The point is recorded as the start of the segment that begins there.
    for (std::size_t i = 0; i < count && count > 1; ++i)
        corners.push_back(addPoint({list, index, i, e_StartPoint}, contour.GetSegment(i)->GetStartPoint()));
    for (std::size_t i = 0; i < count; ++i) {
        const ProfileItemRef ref{list, index, i, e_Curve};
        // The modulo closes the contour: of 4 segments, the last one runs from corner 3 to corner
        // 0. A single segment has no ends to share.
        const GCE_pair ends =
            count > 1 ? GCE_pair(corners[i], corners[(i + 1) % count]) : GCE_pair(GCE_NULL_G, GCE_NULL_G);
        m_curveItems[ref] = addSegment(ref, *contour.GetSegment(i), ends);
    }
}

geom_item CSolverSystem::addPoint(const ProfileItemRef& ref, const MbCartPoint& point)
{
    return m_pointItems[ref] = GCE_AddPoint(get(), {point.x, point.y});
}

geom_item CSolverSystem::addSegment(const ProfileItemRef& ref, const MbCurve& curve, const GCE_pair& ends)
{
    if (curve.IsA() == pt_LineSegment) {
        const geom_item segment = GCE_AddLineSeg(get(), ends);
        // Ties the middle to both ends, so it follows the segment and, when dragged, takes the
        // segment along.
        GCE_AddMiddlePoint(get(), ends.first, ends.second,
                           addPoint(ref.with(e_LineMiddlePoint), curve.GetMiddlePoint()));
        return segment;
    }
    const MbArc& arc = toCircularArc(curve);
    const geom_item circle = GCE_AddCircle(get(), {{arc.GetCentre().x, arc.GetCentre().y}, arc.GetRadius()});
    // The centre belongs to the circle and isn't a separate point, so constraints on it act on the
    // circle directly.
    m_pointItems[ref.with(e_CentrePoint)] = GCE_CentreOf(get(), circle);
    if (!arc.IsClosed()) {
        // An arc with a negative sense runs from its second corner to its first when seen the
        // other way round, so the swapped ends describe the same piece of the circle.
        const geom_item segment =
            GCE_AddBoundedCurve(get(), circle, arc.GetSense() < 0 ? GCE_pair(ends.second, ends.first) : ends);
        const geom_item middle = addPoint(ref.with(e_ArcMiddlePoint), arc.GetMiddlePoint());
        // Lying on the arc and being equally far from both ends together hold the point in the
        // middle. One of the two alone would let it slide.
        GCE_AddCoincidence(get(), segment, middle);
        GCE_AddEqualDistance(get(), ends, middle);
        return segment;
    }
    // The four points sit at 0, 0.25, 0.5 and 0.75 of the way round and are tied there, so they
    // move with the circle and follow its radius.
    double part = 0;
    for (const eProfileItemKind kind : {e_CirclePoint0, e_CirclePoint90, e_CirclePoint180, e_CirclePoint270}) {
        GCE_AddPointOnPercent(get(), circle, addPoint(ref.with(kind), *getArcPoint(&arc, kind)), part);
        part += 0.25;
    }
    return circle;
}

geom_item CSolverSystem::findPointItem(const ProfileItemRef& item) const
{
    return find(m_pointItems, item);
}

geom_item CSolverSystem::findCurveItem(const ProfileItemRef& item) const
{
    return find(m_curveItems, item);
}

// Makes the engine's constraint for an entry that is already in the list. Only a success is
// recorded, so each number in the map belongs to a constraint that exists in the engine.
constraint_item CSolverSystem::convertConstraint(std::size_t index)
{
    CSolverConverterVisitor converter(*this);
    m_constraints[index]->accept(converter);
    if (converter.getResult() != GCE_NULL_G)
        m_gceToProfileConstraintsMap[converter.getResult()] = index;
    return converter.getResult();
}

constraint_item CSolverSystem::addConstraint(const std::shared_ptr<CConstraint>& constraint)
{
    // Added first because conversion works by index; taken out again on refusal, so that the list
    // holds no entry the engine turned down.
    m_constraints.push_back(constraint);
    const constraint_item item = convertConstraint(m_constraints.size() - 1);
    if (item == GCE_NULL_G)
        m_constraints.pop_back();
    return item;
}

void CSolverSystem::removeLastConstraint()
{
    // The map is ordered by engine number, so its last entry is the newest constraint. The
    // assertion holds only if the last one in the list was converted too, as it is right after a
    // successful addConstraint.
    const auto last = std::prev(m_gceToProfileConstraintsMap.end()); // the engine counts upwards, too
    AEC_ASSERT(last->second == m_constraints.size() - 1);
    GCE_RemoveConstraint(get(), last->first);
    m_gceToProfileConstraintsMap.erase(last);
    m_constraints.pop_back();
}

CSolverSystem::Constraints CSolverSystem::removeAllConstraints()
{
    // Walks only the recorded constraints, so the ties of middle points and of points on circles
    // stay in the engine.
    for (const auto& [item, index] : m_gceToProfileConstraintsMap)
        GCE_RemoveConstraint(get(), item);
    m_gceToProfileConstraintsMap.clear();
    // Hands over the full list, including dimensions without a value that the engine never got.
    // Later constraints are counted from 0 again.
    return std::exchange(m_constraints, {});
}

// Adds a constraint on trial and keeps it only if the geometry follows it already and it says
// something new. Because earlier finds remain in the system, the order of the trials decides which
// of several equivalent constraints stays.
void CSolverSystem::tryAddInferredConstraint(const std::shared_ptr<CConstraint>& constraint)
{
    const constraint_item item = addConstraint(constraint);
    if (item == GCE_NULL_G)
        return;
    const auto isDependent = [&] {
        const auto dependent = GCE_CollectLinearDependedConstrains(get());
        return std::find(dependent.begin(), dependent.end(), item) != dependent.end();
    };
    // The engine doesn't solve in between, so the test is against the present geometry.
    // Dependencies are collected only for a constraint that passed it.
    if (!GCE_IsSatisfied(get(), item) || isDependent())
        removeLastConstraint();
}

CSolverSystem::Indices CSolverSystem::collectLinearDependentConstraints() const
{
    Indices indices;
    // The engine may name constraints that the system made for itself. They have no index in the
    // profile and are passed over.
    for (const constraint_item item : GCE_CollectLinearDependedConstrains(get()))
        if (const auto found = m_gceToProfileConstraintsMap.find(item); found != m_gceToProfileConstraintsMap.end())
            indices.insert(found->second);
    return indices;
}

CSolverSystem::Indices CSolverSystem::collectUnsatisfiedConstraints() const
{
    Indices indices;
    // A dimension without a value isn't in the map, so it is never reported as unsatisfied.
    for (const auto& [item, index] : m_gceToProfileConstraintsMap)
        if (!GCE_IsSatisfied(get(), item))
            indices.insert(index);
    return indices;
}

MbCartPoint CSolverSystem::getPoint(geom_item item) const
{
    const GCE_point point = GCE_GetPointXY(get(), item);
    return {point.x, point.y};
}

// Builds new contours and leaves those of the profile as they are. Order and number match the
// profile, which the comparison in the solver relies on.
std::vector<SPtr<MbContour>> CSolverSystem::buildSolvedContours(bool inner) const
{
    std::vector<SPtr<MbContour>> result;
    const auto& contours = m_profile.getContours(inner);
    for (std::size_t index = 0; index < contours.size(); ++index) {
        const MbContour& contour = *contours[index];
        if (contour.IsDegenerate()) { // the engine doesn't know it
            // A plain copy keeps the place, so that later contours don't move up by one.
            result.push_back(contour.Duplicate());
            continue;
        }
        const std::size_t count = contour.GetSegmentsCount();
        // Reads the end of a segment as the start of the next. With 4 segments, corner 4 is corner
        // 0, and the solved contour closes exactly because both segments get the same point.
        const auto getCorner = [&](std::size_t i) {
            return getPoint(findPointItem({std::uint64_t(inner), index, i % count, e_StartPoint}));
        };
        SPtr<MbContour> solved = new MbContour;
        for (std::size_t i = 0; i < count; ++i) {
            const MbCurve& curve = *contour.GetSegment(i);
            SPtr<MbCurve> segment;
            if (curve.IsA() == pt_LineSegment) {
                segment = new MbLineSegment(getCorner(i), getCorner(i + 1));
            } else {
                // For an arc this is the bounded curve, for a full circle the circle itself;
                // centre and radius are asked of either in the same way.
                const geom_item item = findCurveItem({std::uint64_t(inner), index, i, e_Curve});
                const MbCartPoint centre = getPoint(GCE_CentreOf(get(), item));
                const double radius = GCE_GetRadius(get(), item);
                // The corners and the centre alone leave two arcs possible, one each way round.
                // The sense of the old arc decides, since the engine was given none. A full circle
                // needs neither corners nor sense.
                segment = count == 1 ? new MbArc(centre, radius)
                                     : new MbArc(centre, radius, getCorner(i), getCorner(i + 1),
                                                 static_cast<const MbArc&>(curve).GetSense());
            }
            solved->SegmentsAdd(segment);
        }
        // Segments are rebuilt one for one in the same order, so the old names still fit.
        solved->SetSegmentsNames(contour.GetSegmentsNames());
        result.push_back(solved);
    }
    return result;
}

} // namespace aec
