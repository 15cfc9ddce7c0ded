/*
 * Groups openings of different walls that belong to one window, in two independent ways.
 * findSharedOpenings starts from the entities: it collects the openings of the standard walls by
 * body or by name, then splits each collection by global place. findOpeningsInCorners starts from
 * holes already imported and compares their levels, heights and plans. Both answer only groups of
 * two or more.
 */
#include "convert/import/elements/SharedOpenings.h"

#include "aecmath/Contours.h"
#include "aecmath/Precise.h"
#include "convert/import/IfcImportContext.h"
#include "convert/import/IfcObjectRelations.h"
#include "convert/import/elements/IfcHoleImporter.h"
#include "ifc2x3/IfcOpeningElement.h"
#include "ifc2x3/IfcProductRepresentation.h"
#include "ifc2x3/IfcRepresentation.h"
#include "ifc2x3/IfcRepresentationItem.h"
#include "ifc2x3/IfcWallStandardCase.h"
#include "kernel/PointTable.h"

#include <algorithm>
#include <map>
#include <ranges>

namespace aec {

namespace {

// Two openings match only if they refer to the same item entities in the same order; equal shapes
// under other ids don't count.
std::vector<int> getItemIds(const IfcOpeningElement& opening)
{
    std::vector<int> ids;
    if (opening.m_Representation)
        for (const auto& representation : opening.m_Representation->m_Representations)
            for (const auto& item : representation->m_Items)
                ids.push_back(item->m_entity_id);
    return ids;
}

// For unit axes the length of the difference is about the angle in radians, so 1e-5 allows 0.01 mm
// per metre. Origins aren't compared here; the caller has sorted by them.
bool isSameWay(const MbPlacement3D& a, const MbPlacement3D& b)
{
    constexpr double slant = 1e-5;
    return (a.GetAxisX() - b.GetAxisX()).Length() <= slant && (a.GetAxisZ() - b.GetAxisZ()).Length() <= slant;
}

} // namespace

std::vector<SharedOpening> findSharedOpenings(const CIfcImportContext& context)
{
    // By the items of their body. Files of this system cut round walls deeper than straight ones, but give no two
    // windows of one size the same place: there the name counts, which says the size.
    std::map<std::pair<std::vector<int>, std::wstring>, SharedOpening> openings;
    for (const auto& wall : context.getEntitiesOfType<IfcWallStandardCase>())
        for (const auto& opening : ifc::getOpeningElements(*wall))
            if (const auto items = getItemIds(*opening); !items.empty())
                openings[context.isFileFromTuvel() ? std::pair(std::vector<int>(), textOf(opening->m_Name))
                                                   : std::pair(items, std::wstring())]
                    .push_back({opening, wall->m_entity_id});

    std::vector<SharedOpening> shared;
    for (auto& [items, candidates] : openings) {
        if (candidates.size() < 2)
            continue;
        const auto isFilled = [](const OpeningInWall& hole) { return ifc::getOpeningFiller(*hole.opening) != nullptr; };
        // Filled ones go first, so that a place which has a filled opening also begins with it.
        // The choice below relies on this.
        std::ranges::stable_partition(candidates, isFilled);
        PointTable origins(aecmath::meetingTolerance, candidates.size());
        std::vector<std::vector<std::pair<MbPlacement3D, SharedOpening>>> places; // by origin
        for (const OpeningInWall& hole : candidates) {
            MbPlacement3D place;
            try {
                place = context.getPlacementImporter().getGlobalPlacement(*hole.opening);
            } catch (const std::exception&) { // named when its wall is read
                continue;
            }
            // Points within the tolerance get one index. A new point needs a new row in places
            // before it is used.
            const PointTable::Index origin = origins.Add(place.GetOrigin());
            places.resize(origins.GetPoints().size());
            const auto known =
                std::ranges::find_if(places[origin], [&](const auto& other) { return isSameWay(other.first, place); });
            // A second filled opening at a known place is another window and doesn't join, unless
            // it is the same entity met again.
            if (known == places[origin].end())
                places[origin].emplace_back(place, SharedOpening{hole});
            else if (!isFilled(hole) || hole.opening == known->second.front().opening)
                known->second.push_back(hole);
        }
        for (auto& [place, sharing] : std::views::join(places))
            if (sharing.size() > 1)
                shared.push_back(std::move(sharing));
    }
    return shared;
}

std::vector<SharedOpening> findOpeningsInCorners(const std::vector<std::pair<int, const ImportedHole*>>& holes)
{
    struct Place
    {
        OpeningInWall opening;
        std::uint32_t level;
        MbRect box;
        MbRect1D heights;
        bool isTaken = false;
    };
    std::vector<Place> filled, empty;
    for (const auto& [wall, hole] : holes)
        (ifc::getOpeningFiller(*hole->source) ? filled : empty)
            .push_back({{hole->source, wall, hole->plan},
                        hole->hole->getLevelId(),
                        hole->plan->GetGabarit(),
                        hole->hole->getVerticalExtent()});
    // The box test is cheap and spares most pairs the Boolean of the regions. Boxes may meet where
    // the plans merely touch, so the plans must also have more than a sliver in common.
    const auto isOne = [](const Place& a, const Place& b) {
        if (a.opening.wall == b.opening.wall || a.level != b.level || !a.box.IsIntersect(b.box) ||
            !aecmath::isEqual(a.heights.min, b.heights.min, aecmath::meetingTolerance) ||
            !aecmath::isEqual(a.heights.max, b.heights.max, aecmath::meetingTolerance))
            return false;
        const auto common = BooleanRegions({&a.opening.plan, 1}, {&b.opening.plan, 1}, bo_Intersect);
        return aecmath::regionsArea(common) > 1;
    };

    // From left to right, each is compared only with those that may reach it.
    const auto getLeft = [](const Place& place) { return place.box.left; };
    std::ranges::stable_sort(empty, {}, getLeft);
    double widest = 0;
    for (const Place& hole : empty)
        widest = std::max(widest, hole.box.Width());

    std::vector<SharedOpening> shared;
    for (const Place& window : filled) {
        SharedOpening sharing{window.opening};
        // A hole that begins further left than this ends before the window does begin. With a
        // window from 1000 to 2000 and a widest hole of 900, only left edges from 100 to 2000 are
        // looked at.
        for (auto hole = std::ranges::lower_bound(empty, window.box.left - widest, {}, getLeft);
             hole != empty.end() && hole->box.left <= window.box.right; ++hole)
            if (!hole->isTaken && isOne(window, *hole)) {
                // An empty hole goes to the first window that claims it, so it can't land in two
                // groups.
                hole->isTaken = true;
                sharing.push_back(hole->opening);
            }
        if (sharing.size() > 1)
            shared.push_back(std::move(sharing));
    }
    return shared;
}

} // namespace aec
