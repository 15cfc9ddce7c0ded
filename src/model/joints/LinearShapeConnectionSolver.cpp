#include "model/joints/LinearShapeConnectionSolver.h"

#include "aecmath/Curves.h"
#include "kernel/PointTable.h"
#include "model/elements/LinearShape.h"
#include "model/joints/LinearShapeConnections.h"
#include "model/storage/IObjectProvider.h"
#include "model/storage/ObjectSet.h"

#include <algorithm>
#include <map>
#include <numeric>
#include <tuple>

namespace aec::drawing {

namespace {

struct Candidate
{
    const CLinearShape* shape;
    MbRect1D heights;
    MbRect box;
    bool isFirst;
};

// Those of the others that may meet the shapes, and what is joined to them, as steps take that along. A change of one
// wall in a large building is about few others.
CItemIdSet selectNear(const CObjectSet& shapes, const CObjectSet& others)
{
    const auto getBox = [](const IModelObject* object) {
        const auto* shape = shapeCast<CLinearShape>(object);
        return shape ? shape->getGlobalBaseline().getGabarit() : MbRect();
    };
    MbRect area;
    for (const IModelObject* shape : shapes)
        area |= getBox(shape);
    CItemIdSet neighbours, joined;
    for (const IModelObject* other : others)
        if (getBox(other).IsIntersect(area, aecmath::wallMeetingTolerance)) {
            neighbours.insert(other->getId());
            joined |= getPointConnectedShapeIds(*shapeCast<CLinearShape>(other));
        }
    return neighbours | joined.intersection(others.getIds());
}

// Storey by storey, each in the order of creation.
std::vector<Candidate> collectCandidates(const CObjectSet& first, const CItemIdSet& second)
{
    const IObjectProvider& provider = first.getProvider();
    std::vector<Candidate> candidates;
    for (const std::uint32_t id : (first | second).getIdsOrderedByOrdinal()) {
        const auto* shape = shapeCast<CLinearShape>(provider.get(id));
        if (!shape || shape->getGlobalBaseline().isEmpty())
            continue;
        candidates.push_back(
            {shape, shape->getVerticalExtent(), shape->getGlobalBaseline().getGabarit(), first.has(id)});
    }
    std::stable_sort(candidates.begin(), candidates.end(), [](const Candidate& a, const Candidate& b) {
        return a.shape->getLevelId() < b.shape->getLevelId();
    });
    return candidates;
}

// Pairs of one storey that may meet, at least one of them of the first set, in their order. Sorted from left to right,
// each is compared only with those that begin before it ends.
std::vector<std::pair<std::size_t, std::size_t>> findNeighbours(const std::vector<Candidate>& candidates)
{
    std::vector<std::size_t> order(candidates.size());
    std::iota(order.begin(), order.end(), std::size_t(0));
    const auto getPlace = [&](std::size_t i) {
        return std::pair(candidates[i].shape->getLevelId(), candidates[i].box.left);
    };
    std::ranges::sort(order, {}, getPlace);

    std::vector<std::pair<std::size_t, std::size_t>> pairs;
    for (auto i = order.begin(); i != order.end(); ++i) {
        const Candidate& a = candidates[*i];
        const auto end = std::pair(a.shape->getLevelId(), a.box.right + aecmath::wallMeetingTolerance);
        for (auto j = i + 1; j != order.end() && getPlace(*j) <= end; ++j) {
            const Candidate& b = candidates[*j];
            if ((a.isFirst || b.isFirst) && a.box.IsIntersect(b.box, aecmath::wallMeetingTolerance) &&
                aecmath::areRectsOverlapped(a.heights, b.heights))
                pairs.emplace_back(std::minmax(*i, *j));
        }
    }
    std::ranges::sort(pairs);
    return pairs;
}

struct Place
{
    std::vector<std::size_t> members; // indices of candidates
    bool isSolved = false;            // whether it is to be joined anew
};

// Equal points of two storeys are two places.
class Places
{
public:
    Place& at(const MbCartPoint& point, std::uint32_t levelId)
    {
        const double storey = 10 * aecmath::wallMeetingTolerance * levelId;
        const PointTable::Index index = m_points.Add({point.x, point.y, storey});
        if (index == m_places.size())
            m_places.emplace_back();
        return m_places[index];
    }

    // What is joined above or below the shapes of a place decides their ends, too. And where a short wall steps a
    // facade back, its joints share one place: when one is made anew, so is the other.
    void addPartners(const std::vector<Candidate>& candidates)
    {
        std::map<std::uint32_t, std::size_t> indices;
        for (std::size_t i = 0; i < candidates.size(); ++i)
            indices.emplace(candidates[i].shape->getId(), i);
        std::vector<std::size_t> steps;
        for (const Place& place : m_places)
            if (place.isSolved)
                steps.insert(steps.end(), place.members.begin(), place.members.end());
        for (const std::size_t step : steps) {
            const CLinearShape& shape = *candidates[step].shape;
            std::vector<std::pair<MbCartPoint, std::size_t>> partners;
            for (const PointConnection& connection : shape.getPointConnections())
                if (const auto other = indices.find(connection.shapeId);
                    other != indices.end() && !candidates[other->second].isFirst)
                    partners.emplace_back(connection.point, other->second);
            for (const auto& [point, partner] : partners) {
                // One thick wall is enough: a thin one in the same corner is joined anew with it.
                const auto isStepBeside = [&, &end = point](const auto& other) {
                    return other.first.IsSame(end, aecmath::wallMeetingTolerance) &&
                           shape.getGlobalBaseline().length() <= 2 * candidates[other.second].shape->getThickness();
                };
                Place& place = at(point, shape.getLevelId());
                if (!place.isSolved && std::ranges::none_of(partners, isStepBeside))
                    continue;
                place.members.insert(place.members.end(), {step, partner});
                place.isSolved = true;
            }
        }
    }

    std::vector<LinearShapesJoint> makeJoints(const std::vector<Candidate>& candidates) const
    {
        // The same order whatever was changed, and however the building is turned. Where a facade steps back, a joint
        // may leave the next one no room, so those of high and wide shapes come first.
        struct Group
        {
            std::tuple<double, double, double, double> order;
            LinearShapesJoint joint;
        };
        std::vector<Group> groups;
        for (std::size_t i = 0; i < m_places.size(); ++i)
            if (const MbCartPoint3D& point = m_points.GetPoints()[i]; m_places[i].isSolved)
                for (const std::vector<std::size_t>& members : splitWhereNoneStands(m_places[i].members, candidates)) {
                    double height = 0, thickness = 0;
                    LinearShapesJoint joint{{point.x, point.y}, {}};
                    for (const std::size_t member : members) {
                        height += candidates[member].heights.GetScale();
                        thickness += candidates[member].shape->getThickness();
                        joint.shapes.push_back(candidates[member].shape->getId());
                    }
                    groups.push_back(
                        {{-std::round(height), -std::round(thickness), point.x, point.y}, std::move(joint)});
                }
        std::ranges::stable_sort(groups, {}, &Group::order);

        std::vector<LinearShapesJoint> joints;
        for (Group& group : groups)
            joints.push_back(std::move(group.joint));
        return joints;
    }

private:
    // Each group goes from its bottom to its top without a gap.
    static std::vector<std::vector<std::size_t>> splitWhereNoneStands(std::vector<std::size_t> members,
                                                                      const std::vector<Candidate>& candidates)
    {
        std::ranges::sort(members, {}, [&](std::size_t i) { return std::pair(candidates[i].heights.min, i); });
        members.erase(std::unique(members.begin(), members.end()), members.end());
        std::vector<std::vector<std::size_t>> groups;
        MbRect1D heights;
        for (const std::size_t i : members) {
            if (!aecmath::areRectsOverlapped(heights, candidates[i].heights)) {
                groups.emplace_back();
                heights = {};
            }
            groups.back().push_back(i);
            heights.Include(candidates[i].heights);
        }
        for (std::vector<std::size_t>& group : groups)
            std::ranges::sort(group);
        return groups;
    }

    PointTable m_points{aecmath::wallMeetingTolerance};
    std::vector<Place> m_places;
};

} // namespace

std::vector<LinearShapesJoint> solveConnections(const CObjectSet& first, const CObjectSet& second)
{
    const std::vector<Candidate> candidates = collectCandidates(first, selectNear(first, second));
    Places places;
    for (const auto& [i, j] : findNeighbours(candidates)) {
        const Candidate &a = candidates[i], &b = candidates[j];
        for (const MbCartPoint& point : aecmath::getElement2DIntersections(
                 a.shape->getGlobalBaseline(), b.shape->getGlobalBaseline(), aecmath::wallMeetingTolerance)) {
            Place& place = places.at(point, a.shape->getLevelId());
            place.members.insert(place.members.end(), {i, j});
            place.isSolved = true;
        }
    }
    places.addPartners(candidates);
    return places.makeJoints(candidates);
}

std::vector<LinearShapesJoint> solveDisconnections(const CObjectSet& shapes, CItemIdSet partners)
{
    for (const IModelObject* object : CObjectSet(shapes.getProvider(), partners)) // whom they are joined with
        if (const auto* shape = shapeCast<CLinearShape>(object))
            partners |= getPointConnectedShapeIds(*shape);

    const std::vector<Candidate> candidates = collectCandidates(shapes, partners);
    Places places;
    for (std::size_t i = 0; i < candidates.size(); ++i) {
        if (candidates[i].isFirst)
            continue;
        for (const PointConnection& connection : candidates[i].shape->getPointConnections()) {
            Place& place = places.at(connection.point, candidates[i].shape->getLevelId());
            place.members.push_back(i);
            place.isSolved |= shapes.has(connection.shapeId);
        }
    }
    places.addPartners(candidates);
    return places.makeJoints(candidates);
}

} // namespace aec::drawing
