#pragma once

#include "model/elements/BaselineBasedShape.h"

namespace aec::drawing {

// An element whose baseline is a closed outline: a floor, a roof, a room.
class CAreaShape : public CBaselineBasedShape
{
public:
    static constexpr TypeCode c_typeCode = BaseTypes::AreaShape;

    // The thickness of a floor or roof in mm; a room has none.
    virtual double getAreaShapeValue() const = 0;
    virtual void setAreaShapeValue(double value) = 0;

    // The room that it takes up. The heights are measured from the level, the outline is null when there is none. The
    // placement of slabs and of the openings in them lies at their top.
    virtual MbRect1D getZRange() const;
    virtual SPtr<const MbContour> getOutlineForExtents() const;

    bool isContourSelfIntersecting() const;
    bool isDegenerate() const override; // no outline, or one with a segment without length

    // Of an opening: the floor or roof that had it alone last, or ReservedItemId::ItemNoName. It goes where that goes,
    // and cuts others only as long as it lies in them.
    std::uint32_t getHostId() const { return m_hostId; }
    void setHostId(std::uint32_t id) { m_hostId = id; }

    bool isEqualIds(const IModelObject& other) const override;
    CItemIdSet getCarrierIds() const override;
    void remapIds(const IdMap& ids) override;

protected:
    using CBaselineBasedShape::CBaselineBasedShape;

private:
    std::uint32_t m_hostId = ReservedItemId::ItemNoName;
};

} // namespace aec::drawing
