/*
 * Runs each operation on a temporary CSolverSystem built from the profile. Most operations
 * evaluate the expressions first, because the system takes the dimension values when it is built;
 * dragItem works with the values as they are. After the engine has moved the geometry, writeBack
 * rebuilds the contours, turns down a torn result and only then changes the profile. Checks and
 * inference leave the contours alone.
 */
#include "model/profiles/SectionProfileSolver.h"

#include "model/profiles/SectionProfileExpressionsCalculator.h"
#include "model/profiles/SolverSystem.h"
#include "model/profiles/UserDefinedSectionProfile.h"

#include <algorithm>

namespace aec {

namespace {

// Writes into the dimensions themselves, so it has to run before a CSolverSystem is constructed,
// or the engine would get the old values.
bool evaluateExpressions(CUserDefinedSectionProfile& profile)
{
    return SectionProfileExpressionsCalculator(profile).calculate(true);
}

using Contours = CUserDefinedSectionProfile::Contours;

// Whether an outline crosses itself or is turned inside out, and didn't before.
bool isTorn(const Contours& before, const Contours& now)
{
    // Contours are compared pair by pair, and a different number of them counts as torn too. An
    // outline that crossed itself before is let through, so that such a section can still be
    // edited.
    return !std::equal(before.begin(), before.end(), now.begin(), now.end(), [](const auto& a, const auto& b) {
        return a->GetSense() == b->GetSense() && (!b->IsSelfIntersect() || a->IsSelfIntersect());
    });
}

bool writeBack(const CSolverSystem& system, CUserDefinedSectionProfile& profile)
{
    // Both lists are built and tested before the profile changes: the system reads the profile's
    // contours as a pattern, and a refusal has to leave them untouched.
    Contours outer = system.buildSolvedContours(false), inner = system.buildSolvedContours(true);
    if ((outer.empty() && inner.empty()) || isTorn(profile.getContours(false), outer) ||
        isTorn(profile.getContours(true), inner))
        return false;
    profile.setContours(std::move(outer), std::move(inner));
    profile.setDependentConstraintIndices(system.collectLinearDependentConstraints());
    return true;
}

// While it exists, a segment keeps its length and its direction: that of a fixed guide beside it.
class SegmentHolder
{
public:
    SegmentHolder(const CSolverSystem& system, const ProfileItemRef& middle, const MbVector& way)
        : m_system(system.get()), m_line(system.findCurveItem(middle.with(e_Curve)))
    {
        // Adds a free point beside an existing one, shifted by the given way from where the engine
        // has it now.
        const auto addPoint = [&](geom_item point) {
            const GCE_point place = GCE_GetPointXY(m_system, point);
            return GCE_AddPoint(m_system, {place.x + way.x, place.y + way.y});
        };
        m_from = addPoint(system.findPointItem(middle.with(e_StartPoint)));
        // The guide ends at the shifted middle, so it is half as long as the segment. Only its
        // direction matters, as the length is held by a constraint on the segment itself.
        m_to = addPoint(system.findPointItem(middle));
        m_guide = GCE_AddLineSeg(m_system, {m_from, m_to});
        m_constraints = {GCE_FixGeom(m_system, m_guide), GCE_FixLength(m_system, m_line),
                         GCE_AddParallel(m_system, {m_line, m_guide})};
    }
    // A copy would remove the same engine items a second time.
    SegmentHolder(const SegmentHolder&) = delete;
    ~SegmentHolder()
    {
        // Constraints go before the geometry that they refer to, and the guide before its end
        // points. The system isn't owned here, so the holder has to be gone before the system is.
        for (const constraint_item constraint : m_constraints)
            GCE_RemoveConstraint(m_system, constraint);
        for (const geom_item item : {m_guide, m_from, m_to})
            GCE_RemoveGeom(m_system, item);
    }

private:
    GCE_system m_system;
    geom_item m_line, m_from, m_to, m_guide;
    std::vector<constraint_item> m_constraints;
};

} // namespace

bool CSectionProfileSolver::solve()
{
    if (!evaluateExpressions(m_profile))
        return false;
    const CSolverSystem system(m_profile);
    // A system that couldn't take one of the constraints converts to false, and the engine isn't
    // asked at all.
    return system && GCE_Evaluate(system.get()) == GCE_RESULT_Ok && writeBack(system, m_profile);
}

bool CSectionProfileSolver::solveWithFixedItem(const ProfileItemRef& item)
{
    if (!evaluateExpressions(m_profile))
        return false;
    const CSolverSystem system(m_profile);
    const geom_item point = system.findPointItem(item);
    if (!system || point == GCE_NULL_G)
        return false;
    // Holds the point where it is drawn now, so that the rest has to give way.
    GCE_FreezeGeom(system.get(), point);
    return GCE_Evaluate(system.get()) == GCE_RESULT_Ok && writeBack(system, m_profile);
}

bool CSectionProfileSolver::dragItem(const ProfileItemRef& item, const MbCartPoint& target)
{
    const CSolverSystem system(m_profile);
    // Null for a curve, for an unknown item and for a point of a degenerate contour, as none of
    // these is among the system's points.
    const geom_item point = system.findPointItem(item);
    if (!system || point == GCE_NULL_G)
        return false;
    std::optional<SegmentHolder> holder;
    if (item.itemKind == e_LineMiddlePoint) {
        const GCE_point now = GCE_GetPointXY(system.get(), point);
        // The guide is put twice as far away as the middle has to go. For a drag by (3, 0) it lies
        // (6, 0) from the old place, and a segment that reaches the target is still (3, 0) away
        // from it.
        holder.emplace(system, item, (target - MbCartPoint(now.x, now.y)) * 2);
    }
    if (GCE_MovePoint(system.get(), point, {target.x, target.y}) != GCE_RESULT_Ok)
        return false;
    // The helper constraints have to go before writeBack, or they would take part when it collects
    // the constraints that depend on others.
    holder.reset();
    return writeBack(system, m_profile);
}

bool CSectionProfileSolver::updateLinearDependentConstraints()
{
    if (!evaluateExpressions(m_profile))
        return false;
    const CSolverSystem system(m_profile);
    if (!system)
        return false;
    m_profile.setDependentConstraintIndices(system.collectLinearDependentConstraints());
    return true;
}

std::optional<CSectionProfileSolver::Indices> CSectionProfileSolver::getUnsatisfiedConstraints()
{
    if (!evaluateExpressions(m_profile))
        return std::nullopt;
    const CSolverSystem system(m_profile);
    // The engine isn't asked to solve first, so the answer is about the geometry as it is drawn.
    return system ? std::optional(system.collectUnsatisfiedConstraints()) : std::nullopt;
}

CSectionProfileSolver::Indices CSectionProfileSolver::inferConstraints(const ConstraintInferenceOptions& options)
{
    if (!evaluateExpressions(m_profile))
        return {};
    // Not const, unlike in the other operations, because inference adds constraints to the system.
    CSolverSystem system(m_profile);
    if (!system || GCE_Evaluate(system.get()) != GCE_RESULT_Ok)
        return {};
    // With the old constraints taken out, a found one isn't dropped merely because it follows from
    // them. They are kept aside and stay in the profile.
    const auto existing =
        options.ignoreExistingConstraints ? system.removeAllConstraints() : CSolverSystem::Constraints();
    // Qualified because the member function of the same name would hide the free one.
    aec::inferConstraints(system, options);

    CSolverSystem::Constraints all = existing;
    all.insert(all.end(), system.getConstraints().begin(), system.getConstraints().end());
    Indices added;
    // The old constraints come first in either case, from the list kept aside or from the system
    // itself. With 4 of them and 2 found, the new indices are 4 and 5. The old count is read
    // before setConstraints replaces the list.
    for (std::size_t i = m_profile.getConstraints().size(); i < all.size(); ++i)
        added.insert(i);
    m_profile.setConstraints(all);
    return added;
}

} // namespace aec
