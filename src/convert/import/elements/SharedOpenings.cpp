#include "convert/import/elements/SharedOpenings.h"

#include "aecmath/Precise.h"
#include "convert/import/IfcImportContext.h"
#include "convert/import/IfcObjectRelations.h"
#include "ifc2x3/IfcOpeningElement.h"
#include "ifc2x3/IfcProductRepresentation.h"
#include "ifc2x3/IfcRepresentation.h"
#include "ifc2x3/IfcRepresentationItem.h"
#include "ifc2x3/IfcWallStandardCase.h"
#include "kernel/PointTable.h"

#include <algorithm>
#include <ranges>

namespace aec {

namespace {

using Opening = std::shared_ptr<IfcOpeningElement>;

std::vector<int> getItemIds(const IfcOpeningElement& opening)
{
    std::vector<int> ids;
    if (opening.m_Representation)
        for (const auto& representation : opening.m_Representation->m_Representations)
            for (const auto& item : representation->m_Items)
                ids.push_back(item->m_entity_id);
    return ids;
}

bool isSameWay(const MbPlacement3D& a, const MbPlacement3D& b)
{
    constexpr double slant = 1e-5;
    return (a.GetAxisX() - b.GetAxisX()).Length() <= slant && (a.GetAxisZ() - b.GetAxisZ()).Length() <= slant;
}

} // namespace

CSharedOpenings::CSharedOpenings(const CIfcImportContext& context)
{
    // By the items of their body. Files of this system cut round walls deeper than straight ones, but give no two
    // windows the same place.
    std::map<std::vector<int>, std::vector<Opening>> openings;
    for (const auto& wall : context.getEntitiesOfType<IfcWallStandardCase>())
        for (const Opening& opening : ifc::getOpeningElements(*wall))
            if (auto items = getItemIds(*opening); !items.empty())
                openings[context.isFileFromTuvel() ? std::vector<int>() : std::move(items)].push_back(opening);

    for (auto& [items, candidates] : openings) {
        if (candidates.size() < 2)
            continue;
        std::stable_partition(candidates.begin(), candidates.end(),
                              [](const Opening& opening) { return ifc::getOpeningFiller(*opening) != nullptr; });
        PointTable origins(aecmath::meetingTolerance, candidates.size());
        std::vector<std::vector<std::pair<MbPlacement3D, std::shared_ptr<Openings>>>> places; // by origin
        for (const Opening& opening : candidates) {
            MbPlacement3D place;
            try {
                place = context.getPlacementImporter().getGlobalPlacement(*opening);
            } catch (const std::exception&) { // named when its wall is read
                continue;
            }
            const PointTable::Index origin = origins.Add(place.GetOrigin());
            places.resize(origins.GetPoints().size());
            const auto known =
                std::ranges::find_if(places[origin], [&](const auto& other) { return isSameWay(other.first, place); });
            if (known == places[origin].end())
                places[origin].emplace_back(place, std::make_shared<Openings>(1, opening));
            else if (!ifc::getOpeningFiller(*opening))
                known->second->push_back(opening);
        }
        for (const auto& [place, sharing] : std::views::join(places))
            if (sharing->size() > 1)
                for (const Opening& opening : *sharing)
                    m_openings.emplace(opening->m_entity_id, sharing);
    }
}

const CSharedOpenings::Openings* CSharedOpenings::find(const IfcOpeningElement& opening) const
{
    const auto found = m_openings.find(opening.m_entity_id);
    return found == m_openings.end() ? nullptr : found->second.get();
}

} // namespace aec
