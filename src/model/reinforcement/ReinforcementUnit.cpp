/*
 * Holds the bars of a reinforcement unit as items, each one shape with many placements, and gives
 * their axes and extents in the unit or the element. Matrices multiply from left to right: the
 * item's local matrix, the item's placement, the unit's placement, then the caller's matrix. A
 * unit widens its stored box when a bar is added, so an item needs its curve and placements before
 * that. The placed axes are cached in the item, and a change of the curve or of existing
 * placements empties that cache.
 */
#include "model/reinforcement/ReinforcementUnit.h"

#include "base/Assertion.h"
#include "base/Exceptions.h"
#include "model/reinforcement/ReinforcementUnitStyle.h"
#include "model/reinforcement/ReinforcementUtils.h"

#include <algorithm>

namespace aec::drawing {

// --- Items

CReinforcementUnitItem::CReinforcementUnitItem(const CReinforcementUnitStyle& style)
    : m_styleId(style.getId()),
      m_diameter(style.getParameter(RebarParameter::Diameter).asDouble()),
      m_sandwichId(style.getParameter(RebarParameter::Sandwich).asUInt()),
      m_reinforcementClassId(style.getParameter(RebarParameter::ReinforcementClass).asUInt())
{
    // The parameters have been read by now, so a style that lacks one of them has already thrown
    // std::out_of_range.
    AEC_ASSERT(style.getType() == ReinforcementUnitType::Rebar);
}

void CReinforcementUnitItem::setBaseline(std::shared_ptr<const CRebarBaselineData> baselineData,
                                         const MbMatrix3D& localMatrix)
{
    m_baselineData = std::move(baselineData);
    m_localMatrix = localMatrix;
}

void CReinforcementUnitItem::setCurve(const MbCurve3D* curve)
{
    // The placed curves were made from the old axis.
    m_placedCurves.clear();
    // The item keeps its own duplicate, so the caller may change or release the curve afterwards.
    m_curve = curve ? curve->Duplicate() : nullptr;
}

double CReinforcementUnitItem::getLength() const
{
    return m_curve ? m_curve->GetMetricLength() : 0;
}

bool CReinforcementUnitItem::isEmpty() const
{
    return !m_baselineData || m_baselineData->empty() || m_placements.empty();
}

void CReinforcementUnitItem::addPlacement(const MbMatrix3D& placement)
{
    m_placements.push_back(m_localMatrix * placement);
}

void CReinforcementUnitItem::setPlacements(const Matrices& placements)
{
    // Passing an empty list empties the cache as well. Each placement then goes through
    // addPlacement, which puts the local matrix before it.
    resetPlacements({});
    for (const MbMatrix3D& placement : placements)
        addPlacement(placement);
}

void CReinforcementUnitItem::resetPlacements(Matrices placements)
{
    m_placedCurves.clear();
    m_placements = std::move(placements);
}

void CReinforcementUnitItem::appendPlacements(std::span<const MbMatrix3D> placements)
{
    // These placements must already contain the local matrix. The cache may stay, because it still
    // matches the placements in front of the new ones.
    m_placements.insert(m_placements.end(), placements.begin(), placements.end());
}

void CReinforcementUnitItem::transformPlacements(const MbMatrix3D& matrix)
{
    m_placedCurves.clear();
    for (MbMatrix3D& placement : m_placements)
        placement.Multiply(matrix);
}

const std::vector<SPtr<const MbCurve3D>>& CReinforcementUnitItem::getPlacedCurves() const
{
    // The cache covers the first placements, and only the missing axes are made: with 3 cached and
    // 5 placements the loop runs for the indices 3 and 4. This holds because whatever alters an
    // existing placement empties the cache.
    if (!m_curve)
        m_placedCurves.clear();
    else
        for (size_t i = m_placedCurves.size(); i < m_placements.size(); ++i) {
            const SPtr<MbCurve3D> placed = m_curve->Duplicate();
            placed->Transform(m_placements[i]);
            m_placedCurves.push_back(placed);
        }
    return m_placedCurves;
}

void CReinforcementUnitItem::addYourGabaritMtr(MbCube& box, const MbMatrix3D& matrix) const
{
    if (m_curve)
        for (const MbMatrix3D& placement : m_placements)
            m_curve->AddYourGabaritMtr(box, placement * matrix);
}

std::shared_ptr<CReinforcementUnitItem>
CReinforcementUnitItem::derive(const std::shared_ptr<const CReinforcementUnitItem>& source)
{
    auto item = std::make_shared<CReinforcementUnitItem>(*source);
    // The copy constructor also took over the source's own m_source, so the link is set anew, to
    // the item that was copied.
    item->m_source = source;
    return item;
}

std::shared_ptr<CReinforcementUnitItem>
CReinforcementUnitItem::derive(const std::shared_ptr<const CReinforcementUnitItem>& source, Matrices placements)
{
    auto item = derive(source);
    // This also drops the cached axes copied from the source, which lie at the source's
    // placements.
    item->resetPlacements(std::move(placements));
    return item;
}

std::uint64_t CReinforcementUnitItem::getNumber() const
{
    const auto source = m_source.lock();
    // The call goes on through a chain of derived items to the first one. While the source lives,
    // a number set on this item doesn't show; after that its own m_number counts, which is the one
    // copied from the source unless it was set since.
    return source ? source->getNumber() : m_number;
}

// --- Units

size_t CReinforcementUnit::indexOf(eReinforcementItemType type)
{
    const auto index = static_cast<size_t>(type);
    if (index >= std::extent_v<decltype(m_items)>)
        AEC_FAIL("Wrong eReinforcementItemType value");
    return index;
}

void CReinforcementUnit::measure(eReinforcementItemType type, const CReinforcementUnitItem& item)
{
    // The box can only grow here. Thinned items repeat places that the bars already cover, and the
    // host's own items don't count.
    if (type == eReinforcementItemType::Bars)
        item.addYourGabaritMtr(m_localExtents, MbMatrix3D::identity);
}

bool CReinforcementUnit::isEmpty() const
{
    return std::all_of(std::begin(m_items), std::end(m_items), [](const Items& list) { return list.empty(); });
}

std::vector<SPtr<const MbCurve3D>> CReinforcementUnit::getPlacedCurves(eReinforcementItemType type) const
{
    std::vector<SPtr<const MbCurve3D>> curves;
    // Whichever of the two calls runs first completes the cache; the other adds nothing, so both
    // iterators belong to one unchanged list.
    for (const Item& item : getItems(type))
        curves.insert(curves.end(), item->getPlacedCurves().begin(), item->getPlacedCurves().end());
    return curves;
}

void CReinforcementUnit::setItems(eReinforcementItemType type, Items newItems)
{
    // The list came by value, so it survives this even if it was copied from the unit's own items.
    items(type).clear();
    if (type == eReinforcementItemType::Bars)
        m_localExtents = {};
    addItems(type, newItems);
}

void CReinforcementUnit::addItem(eReinforcementItemType type, Item item)
{
    // The item is measured through the stored pointer, since the argument has been moved from.
    measure(type, *items(type).emplace_back(std::move(item)));
}

void CReinforcementUnit::addItems(eReinforcementItemType type, const Items& newItems)
{
    for (const Item& item : newItems)
        addItem(type, item);
}

CReinforcementUnit::Item CReinforcementUnit::addOrMergeItem(eReinforcementItemType type, const Item& item)
{
    // Baselines are compared by address: two equal ones in separate objects stay two items, and
    // two null ones of one style are the same. The curve isn't compared.
    const auto isSameBar = [&](const Item& known) {
        return known->getStyleId() == item->getStyleId() && known->getBaselineData() == item->getBaselineData();
    };
    const Items& list = items(type);
    const auto known = std::find_if(list.begin(), list.end(), isSameBar);
    if (known == list.end()) {
        addItem(type, item);
        return item;
    }
    (*known)->appendPlacements(item->getPlacements());
    // Only the new placements need measuring. If the known item had 3 and this one 2, the known
    // item now has 5, and the first 3 are in the box already.
    measure(type, *item);
    return *known;
}

void CReinforcementUnit::clear()
{
    for (Items& list : m_items)
        list.clear();
    m_localExtents = {};
}

void CReinforcementUnit::buildThinnedItems()
{
    // Adding to the thinned list while walking the bars is possible because they are separate
    // vectors. The derived copies follow the numbers of their bars, even when numberBars runs
    // later.
    for (const Item& item : getItems(eReinforcementItemType::Bars)) {
        Matrices placements = item->getPlacements();
        thinPlacements(placements);
        addItem(eReinforcementItemType::Thinned, CReinforcementUnitItem::derive(item, std::move(placements)));
    }
}

void CReinforcementUnit::appendPlacements(std::span<const MbMatrix3D> placements)
{
    m_placements.insert(m_placements.end(), placements.begin(), placements.end());
}

void CReinforcementUnit::transform(const MbMatrix3D& matrix)
{
    if (m_placements.empty())
        AEC_THROW(InternalErrorException, L"We don't expect empty matrices array. Transform cannot be done.");
    for (MbMatrix3D& placement : m_placements)
        placement.Multiply(matrix);
}

MbCube CReinforcementUnit::getExtents(const MbMatrix3D& matrix) const
{
    MbCube extents;
    for (const MbMatrix3D& placement : m_placements) {
        // Every axis is measured at its final place. For a bar from (0, 0) to (1, 1) turned by 45
        // degrees that gives a box without width, whereas turning its 1 by 1 box gives about 1.41
        // by 1.41.
        if (m_tag == 0) {
            for (const Item& item : getItems(eReinforcementItemType::Bars))
                item->addYourGabaritMtr(extents, placement * matrix);
        } else {
            MbCube box = m_localExtents;
            box.Transform(placement * matrix);
            extents |= box;
        }
    }
    return extents;
}

} // namespace aec::drawing
