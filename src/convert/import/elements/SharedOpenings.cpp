#include "convert/import/elements/SharedOpenings.h"

#include "convert/import/IfcImportContext.h"
#include "convert/import/IfcObjectRelations.h"
#include "ifc2x3/IfcOpeningElement.h"
#include "ifc2x3/IfcProductRepresentation.h"
#include "ifc2x3/IfcRepresentation.h"
#include "ifc2x3/IfcRepresentationItem.h"
#include "ifc2x3/IfcWallStandardCase.h"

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

bool isSamePlace(const MbPlacement3D& a, const MbPlacement3D& b)
{
    constexpr double rounding = 0.01, slant = 1e-5;
    return (a.GetOrigin() - b.GetOrigin()).Length() <= rounding && (a.GetAxisX() - b.GetAxisX()).Length() <= slant &&
           (a.GetAxisZ() - b.GetAxisZ()).Length() <= slant;
}

} // namespace

CSharedOpenings::CSharedOpenings(const CIfcImportContext& context)
{
    std::map<std::vector<int>, std::vector<Opening>> openings; // by the items of their body
    for (const auto& wall : context.getEntitiesOfType<IfcWallStandardCase>())
        for (const Opening& opening : ifc::getOpeningElements(*wall))
            if (auto items = getItemIds(*opening); !items.empty())
                openings[std::move(items)].push_back(opening);

    for (auto& [items, sharing] : openings) {
        if (sharing.size() < 2)
            continue;
        std::stable_partition(sharing.begin(), sharing.end(),
                              [](const Opening& opening) { return ifc::getOpeningFiller(*opening) != nullptr; });
        std::vector<std::pair<MbPlacement3D, Opening>> mains;
        for (const Opening& opening : sharing) {
            const MbPlacement3D place = context.getPlacementImporter().getGlobalPlacement(*opening);
            const auto main = std::find_if(mains.begin(), mains.end(),
                                           [&](const auto& other) { return isSamePlace(other.first, place); });
            if (main == mains.end())
                mains.emplace_back(place, opening);
            else if (!ifc::getOpeningFiller(*opening))
                m_mains.emplace(opening->m_entity_id, main->second);
        }
    }
}

Opening CSharedOpenings::findMain(const IfcOpeningElement& opening) const
{
    const auto main = m_mains.find(opening.m_entity_id);
    return main == m_mains.end() ? nullptr : main->second;
}

} // namespace aec
