/*
 * Finds the constraints that a section profile already fulfils and adds them to its solver system.
 * The segments are collected once, then tried kind by kind: level lines, parallels with
 * perpendiculars, tangents, and last equal lengths, equal radii and alignments. The order matters,
 * because what was added earlier decides which later constraints are redundant. Kinds that can
 * hold for many items at once are handled as groups, which keeps the number of added constraints
 * low.
 */
#include "kernel/Line.h"
#include "model/profiles/SolverSystem.h"
#include "model/profiles/UserDefinedSectionProfileIterator.h"

// Constraints are tried on the section as it is solved: one that holds stays, unless it follows from those before it.
namespace aec {

namespace {

using namespace constraint;

using Segment = std::pair<const MbCurve*, ProfileItemRef>;
using Group = std::vector<ProfileItemRef>; // of items that are parallel, equal or in line

// The kinds that hold for whole groups, and what they group.
struct GroupedKind
{
    std::uint32_t type;
    std::vector<eProfileItemKind> items;
    std::optional<MbePlaneType> curve; // all when there is none
};

// Kept apart from the other kinds because its groups are used again to find perpendiculars.
const GroupedKind c_parallelity{CParallelity::c_type, {e_Curve}, pt_LineSegment};
const GroupedKind c_otherKinds[] = {
    {CLengthEquality::c_type, {e_Curve}, pt_LineSegment},
    {CRadiusEquality::c_type, {e_Curve}, pt_Arc},
    {CHorizontalAlignment::c_type, {e_StartPoint, e_CentrePoint, e_LineMiddlePoint}, std::nullopt},
    {CVerticalAlignment::c_type, {e_StartPoint, e_CentrePoint, e_LineMiddlePoint}, std::nullopt},
};

std::shared_ptr<CConstraint> make(std::uint32_t type, const ProfileItemRef& first, const ProfileItemRef& second)
{
    auto constraint = createConstraint(type);
    constraint->setItems(first, second);
    return constraint;
}

// Asks the solver by adding the constraint for a moment. It must be taken out again before
// anything else is added, since removal always hits the last one. When the solver refuses it,
// there is nothing to remove.
bool isSatisfiedBetween(CSolverSystem& system, const ProfileItemRef& a, const ProfileItemRef& b, std::uint32_t type)
{
    const constraint_item item = system.addConstraint(make(type, a, b));
    if (item == GCE_NULL_G)
        return false;
    const bool isSatisfied = GCE_IsSatisfied(system.get(), item);
    system.removeLastConstraint();
    return isSatisfied;
}

// Sorts items into groups first and adds constraints afterwards. An item is compared with the
// front of each group and joins the first that fits, so the front speaks for its whole group.
std::vector<Group> inferGroups(CSolverSystem& system, const std::vector<Segment>& segments, const GroupedKind& kind)
{
    std::vector<Group> groups;
    for (const auto& [curve, segment] : segments) {
        if (kind.curve && curve->IsA() != *kind.curve)
            continue;
        for (const eProfileItemKind itemKind : kind.items) {
            const ProfileItemRef item = segment.with(itemKind);
            const auto group = std::find_if(groups.begin(), groups.end(), [&](const Group& known) {
                return isSatisfiedBetween(system, item, known.front(), kind.type);
            });
            if (group == groups.end())
                groups.push_back({item});
            else
                group->push_back(item);
        }
    }
    // Neighbours are chained: a group of a, b and c gives a-b and b-c, and a-c follows from these.
    // A group of one gives nothing.
    for (const Group& group : groups)
        for (std::size_t i = 1; i < group.size(); ++i)
            system.tryAddInferredConstraint(make(kind.type, group[i - 1], group[i]));
    return groups;
}

void inferLevelSegments(CSolverSystem& system, const std::vector<Segment>& segments,
                        const std::set<std::int32_t>& kinds)
{
    for (const auto& [curve, item] : segments) {
        if (curve->IsA() != pt_LineSegment)
            continue;
        const auto& line = static_cast<const MbLineSegment&>(*curve);
        // This looks at the drawn line instead of asking the solver.
        if (kinds.count(CHorizontality::c_type) && line.IsHorizontal())
            system.tryAddInferredConstraint(std::make_shared<CHorizontality>(item));
        if (kinds.count(CVerticality::c_type) && line.IsVertical())
            system.tryAddInferredConstraint(std::make_shared<CVerticality>(item));
    }
}

} // namespace

void inferConstraints(CSolverSystem& system, const ConstraintInferenceOptions& options)
{
    std::vector<Segment> segments;
    for (CUserDefinedSectionProfileIterator i(system.getProfile(), options.contours); !i.isAtEnd(); ++i)
        segments.push_back(*i);

    // Level lines come first: two horizontal lines are parallel already, so that no parallelity
    // needs to be added for them.
    inferLevelSegments(system, segments, options.kinds);
    if (options.kinds.count(c_parallelity.type)) {
        const std::vector<Group> groups = inferGroups(system, segments, c_parallelity);
        // One line per group is enough, since the others are parallel to it. Three directions make
        // three pairs, however many lines there are.
        for (std::size_t i = 0; i < groups.size(); ++i)
            for (std::size_t j = i + 1; j < groups.size(); ++j)
                system.tryAddInferredConstraint(
                    std::make_shared<CPerpendicularity>(groups[i].front(), groups[j].front()));
    }
    // Every pair is tried, not just neighbours: four segments make six tries.
    if (options.kinds.count(CTangency::c_type))
        for (std::size_t i = 0; i < segments.size(); ++i)
            for (std::size_t j = i + 1; j < segments.size(); ++j)
                system.tryAddInferredConstraint(std::make_shared<CTangency>(segments[i].second, segments[j].second));
    for (const GroupedKind& kind : c_otherKinds)
        if (options.kinds.count(kind.type))
            inferGroups(system, segments, kind);
}

} // namespace aec
