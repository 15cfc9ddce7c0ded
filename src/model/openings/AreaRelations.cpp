#include "model/openings/AreaRelations.h"

#include "aecmath/Contours.h"
#include "aecmath/Precise.h"
#include "model/activities/GabaritCalculator.h"
#include "model/elements/Roof.h"

#include <optional>

namespace aec::drawing {

namespace {

// Roofs reach as far as their overhangs.
SPtr<const MbContour> getOutline(const CAreaShape& shape)
{
    const auto* roof = shapeCast<CRoof>(&shape);
    return roof ? roof->getOutlineForExtents() : shape.getContour();
}

// The ground that an area shape covers, and its box in the model.
struct Area
{
    std::uint32_t id;
    MbCube box;
    SPtr<MbRegion> region;

    Area(const CAreaShape& shape, const IObjectProvider& provider)
        : id(shape.getId()),
          box(calculateGabarit(shape, provider)),
          region(new MbRegion(getOutline(shape)->Duplicate()))
    {}

    bool overlaps(const Area& other, double MbCartPoint3D::*axis) const
    {
        return aecmath::areRectsOverlapped({box.pmin.*axis, box.pmax.*axis},
                                           {other.box.pmin.*axis, other.box.pmax.*axis});
    }
    bool sharesSpaceWith(const Area& other) const
    {
        return overlaps(other, &MbCartPoint3D::x) && overlaps(other, &MbCartPoint3D::y) &&
               overlaps(other, &MbCartPoint3D::z) && aecmath::areRegionsIntersected(std::array{region, other.region});
    }
    bool isNestedWith(const Area& other) const
    {
        const MbContour &outline = *region->GetOutContour(), &otherOutline = *other.region->GetOutContour();
        return overlaps(other, &MbCartPoint3D::z) &&
               (aecmath::isCurveInContour(outline, otherOutline) || aecmath::isCurveInContour(otherOutline, outline));
    }
};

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
    CItemIdSet solitary = areas.getIds();
    for (const Area& area : getAreas(areas))
        if (std::any_of(candidates.begin(), candidates.end(),
                        [&](const Area& other) { return other.id != area.id && area.isNestedWith(other); }))
            solitary.erase(area.id);
    return {areas.getProvider(), solitary};
}

} // namespace aec::drawing
