#pragma once

#include "kernel/Cube.h"
#include "model/reinforcement/RebarBaselineData.h"
#include "model/reinforcement/ReinforcementParameters.h"

#include <span>

namespace aec {

class CReinforcementUnitStyle;

namespace drawing {

using Matrices = std::vector<MbMatrix3D>;

// One shape of bar, and every place where it lies in its unit. Copies share the curves.
class CReinforcementUnitItem
{
public:
    explicit CReinforcementUnitItem(const CReinforcementUnitStyle& style); // of a bar

    std::uint32_t getStyleId() const { return m_styleId; }
    double getDiameter() const { return m_diameter; } // in mm
    std::uint32_t getSandwichId() const { return m_sandwichId; }
    std::uint32_t getReinforcementClassId() const { return m_reinforcementClassId; }

    const std::shared_ptr<const CRebarBaselineData>& getBaselineData() const { return m_baselineData; }
    // The matrix goes before all placements that are added or set from then on.
    void setBaseline(std::shared_ptr<const CRebarBaselineData> baselineData, const MbMatrix3D& localMatrix);

    // The bent axis in the item's own coordinates; may be null.
    const SPtr<const MbCurve3D>& getCurve() const { return m_curve; }
    void setCurve(const MbCurve3D* curve);
    double getLength() const;

    bool isEmpty() const; // no baseline or no placements

    // From the item's coordinates into those of the unit.
    const Matrices& getPlacements() const { return m_placements; }
    void addPlacement(const MbMatrix3D& placement);
    void setPlacements(const Matrices& placements);
    void resetPlacements(Matrices placements); // without the local matrix
    void appendPlacements(std::span<const MbMatrix3D> placements);
    void transformPlacements(const MbMatrix3D& matrix);

    // The axis at every placement, made when it is asked for.
    const std::vector<SPtr<const MbCurve3D>>& getPlacedCurves() const;
    void addYourGabaritMtr(MbCube& box, const MbMatrix3D& matrix) const; // that of all of them

    // A copy that has the number of its source as long as that lives.
    static std::shared_ptr<CReinforcementUnitItem> derive(const std::shared_ptr<const CReinforcementUnitItem>& source);
    static std::shared_ptr<CReinforcementUnitItem> derive(const std::shared_ptr<const CReinforcementUnitItem>& source,
                                                          Matrices placements);

    // The position on the bar schedule; 0 before numberBars.
    std::uint64_t getNumber() const;
    void setNumber(std::uint64_t number) { m_number = number; }

private:
    std::uint32_t m_styleId;
    double m_diameter;
    std::uint32_t m_sandwichId;
    std::uint32_t m_reinforcementClassId;
    std::shared_ptr<const CRebarBaselineData> m_baselineData;
    MbMatrix3D m_localMatrix;
    SPtr<const MbCurve3D> m_curve;
    Matrices m_placements;
    mutable std::vector<SPtr<const MbCurve3D>> m_placedCurves; // of the first placements, or of all
    std::uint64_t m_number = 0;
    std::weak_ptr<const CReinforcementUnitItem> m_source;
};

enum class eReinforcementItemType : std::uint32_t
{
    Bars = 0,    // what is really there; only these are exported, numbered and measured
    Thinned = 1, // of long rows only the first and the last
    Other = 2,   // the host's own
};

// A placed group of bars: the reinforcement that a host lays into an element is a list of them. A bar's way into the
// model leads through the matrix of its item, that of the unit and that of the element.
class CReinforcementUnit
{
public:
    using Item = std::shared_ptr<CReinforcementUnitItem>;
    using Items = std::vector<Item>;

    // The extents are exact for tag 0, otherwise those of the unit's turned box, which are quicker.
    explicit CReinforcementUnit(std::uint32_t tag = 0, ReinforcementUnitType type = ReinforcementUnitType::None)
        : m_tag(tag), m_type(type)
    {}

    ReinforcementUnitType getType() const { return m_type; }
    void setType(ReinforcementUnitType type) { m_type = type; }
    const std::wstring& getName() const { return m_name; }
    void setName(std::wstring name) { m_name = std::move(name); }

    bool isEmpty() const;
    const Items& getItems(eReinforcementItemType type) const { return m_items[indexOf(type)]; }
    std::vector<SPtr<const MbCurve3D>> getPlacedCurves(eReinforcementItemType type) const;
    void setItems(eReinforcementItemType type, Items newItems);
    void addItem(eReinforcementItemType type, Item item);
    void addItems(eReinforcementItemType type, const Items& newItems);
    // Gives the placements to an item of the same style and the very same baseline, if there is one. Returns the item
    // that has them now.
    Item addOrMergeItem(eReinforcementItemType type, const Item& item);
    void clearThinnedItems() { items(eReinforcementItemType::Thinned).clear(); }
    void clear(); // the items

    // Adds to the thinned items a copy of every bar; of rows of five and more it keeps the first and the last.
    void buildThinnedItems();

    // From the unit's coordinates into those of the element.
    const Matrices& getPlacements() const { return m_placements; }
    void setPlacements(Matrices placements) { m_placements = std::move(placements); }
    void addPlacement(const MbMatrix3D& placement) { m_placements.push_back(placement); }
    void appendPlacements(std::span<const MbMatrix3D> placements);
    void transform(const MbMatrix3D& matrix); // throws an InternalErrorException when there are none

    // Lines that the host draws with the unit.
    const std::vector<std::vector<MbCartPoint3D>>& getPolylines() const { return m_polylines; }
    void addPolyline(std::vector<MbCartPoint3D> polyline) { m_polylines.push_back(std::move(polyline)); }

    // Of the axes of all bars, in the coordinates to which the matrix leads from the element's.
    MbCube getExtents(const MbMatrix3D& matrix = {}) const;

private:
    static size_t indexOf(eReinforcementItemType type);
    Items& items(eReinforcementItemType type) { return m_items[indexOf(type)]; }
    void measure(eReinforcementItemType type, const CReinforcementUnitItem& item);

    std::uint32_t m_tag;
    ReinforcementUnitType m_type;
    std::wstring m_name;
    Items m_items[3];
    Matrices m_placements;
    std::vector<std::vector<MbCartPoint3D>> m_polylines;
    MbCube m_localExtents; // of the bars, in the unit's coordinates
};

} // namespace drawing
} // namespace aec
