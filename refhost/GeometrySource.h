#pragma once

#include "hostapi/IShapeGeometrySource.h"
#include "model/core/ItemIdSet.h"

namespace refhost {

// The bodies of the project's objects.
class GeometrySource final : public aec::IShapeGeometrySource, public aec::IRelationsSource
{
public:
    const aec::IShapeGeometry* findShapeGeometry(std::uint32_t) const override { return nullptr; }
    const aec::IShapeGeometry* getShapeGeometry(std::uint32_t, MbMatrix3D&) const override { return nullptr; }
    std::unique_ptr<aec::PlaceholderGeometry> getPlaceholderGeometry(std::uint32_t, MbMatrix3D&) const override
    {
        return nullptr;
    }
    std::vector<std::shared_ptr<const aec::drawing::CReinforcementUnit>> getReinforcement(std::uint32_t,
                                                                                          MbMatrix3D&) const override
    {
        return {};
    }
    const aec::IBeamSymbolicGeometry* getBeamSymbolicGeometry(std::uint32_t) const override { return nullptr; }
    SPtr<MbSolid> cutByRoofs(const MbSolid&, const CItemIdSet&) const override;

    const aec::IRelationsSource& getRelationsSource() const override { return *this; }
    const aec::ISegmentOffsetSource* getSegmentOffsetSource() const override { return nullptr; }

    bool hasRelatedShapes(std::uint32_t) const override { return false; }
    CItemIdSet getRelatedShapeIds(std::uint32_t) const override { return {}; }
};

} // namespace refhost
