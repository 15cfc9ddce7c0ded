/*
 * Compares area shapes by the room they take up in the model. Each usable shape is first turned
 * into an Area with its region, plan rectangle and absolute heights, and then the areas are
 * compared pair by pair, with cheap interval or rectangle tests ahead of the exact ones on the
 * contours. Openings and hosts are matched by shared space, solitary shapes are found by nesting.
 */
#include "model/openings/AreaRelations.h"

#include "aecmath/Contours.h"
#include "aecmath/Precise.h"
#include "model/elements/AltitudeGetter.h"
#include "model/elements/AreaShape.h"

#include <optional>

namespace aec::drawing {

namespace {

// The room that an area shape takes up in the model.
struct Area
{
    std::uint32_t id;
    SPtr<MbRegion> region;
    MbRect plan;
    MbRect1D heights;

    // The plan is read from the region, so region must stay declared before plan: members are
    // initialised in the order of their declaration.
    Area(const CAreaShape& shape, const IObjectProvider& provider)
        : id(shape.getId()),
          region(new MbRegion(shape.getOutlineForExtents()->Duplicate())),
          plan(region->GetOutContour()->GetGabarit()),
          heights(shape.getZRange())
    {
        // Makes shapes on different levels comparable: a range from 0 to 200 at an altitude of
        // 3000 becomes 3000 to 3200.
        heights.Move(CAltitudeGetter(provider).getAltitude(shape));
    }

    bool sharesSpaceWith(const Area& other) const
    {
        const auto overlap = aecmath::areRectsOverlapped;
        return overlap(heights, other.heights) &&
               overlap({plan.left, plan.right}, {other.plan.left, other.plan.right}) &&
               overlap({plan.bottom, plan.top}, {other.plan.bottom, other.plan.top}) &&
               aecmath::areRegionsIntersected(std::array{region, other.region});
    }
    bool isNestedWith(const Area& other) const
    {
        if (!plan.IsIntersect(other.plan, Math::LengthEps) || !aecmath::areRectsOverlapped(heights, other.heights))
            return false;
        // Outer contours alone count here, so a shape that lies within a hole of the other one is
        // nested, too. Outlines that merely cross are not.
        const MbContour &outline = *region->GetOutContour(), &otherOutline = *other.region->GetOutContour();
        return aecmath::isCurveInContour(outline, otherOutline) || aecmath::isCurveInContour(otherOutline, outline);
    }
};

// The constructor of Area uses the outline unchecked, so unsound shapes have to be dropped before
// it.
std::vector<Area> getAreas(const CObjectSet& shapes)
{
    std::vector<Area> areas;
    for (const IModelObject* object : shapes)
        if (const auto* shape = shapeCast<CAreaShape>(object); shape && !shape->isDegenerate() && shape->getContour())
            areas.emplace_back(*shape, shapes.getProvider());
    return areas;
}

} // namespace

OpeningHostRelations relateOpenings(const CObjectSet& openings, const CObjectSet& hosts)
{
    OpeningHostRelations relations;
    const std::vector<Area> hostAreas = getAreas(hosts);
    if (hostAreas.empty())
        return relations;
    for (const Area& opening : getAreas(openings))
        for (const Area& host : hostAreas)
            if (opening.sharesSpaceWith(host)) {
                relations.openings.insert(opening.id);
                relations.hosts.insert(host.id);
                relations.pairs.emplace_back(opening.id, host.id);
            }
    return relations;
}

CObjectSet findHostedOpenings(const CObjectSet& openings, const CObjectSet& floors, const CObjectSet& roofs)
{
    return {openings.getProvider(), relateOpenings(openings, floors | roofs.getIds()).openings};
}

CObjectSet findSolitaryAreaShapes(const CObjectSet& areas, const CObjectSet& others, bool includeAreas)
{
    const std::vector<Area> candidates = getAreas(includeAreas ? areas | others.getIds() : others);
    // Starts with all ids and removes those with a nested partner, so an area that getAreas drops
    // stays in the result as solitary.
    CItemIdSet solitary = areas.getIds();
    // The id test keeps an area from matching itself when it is a candidate, too. If 1 encloses 2
    // and both are areas, both go with includeAreas; without it and with no others, both stay.
    for (const Area& area : getAreas(areas))
        if (std::any_of(candidates.begin(), candidates.end(),
                        [&](const Area& other) { return other.id != area.id && area.isNestedWith(other); }))
            solitary.erase(area.id);
    return {areas.getProvider(), solitary};
}

} // namespace aec::drawing
