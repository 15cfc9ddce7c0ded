#pragma once

#include "hostapi/IShapeGeometrySource.h"
#include "hostapi/StyleType.h"
#include "kernel/Matrix3D.h"
#include "model/core/ItemIdSet.h"

#include <map>

namespace aec {
class IAecStyleSource;
}

namespace refhost {

// The bodies of a model's objects as they are now, each made when it is asked for and then kept. GeometrySource.cpp has
// a row for each class that has a body.
class GeometrySource final : public aec::IShapeGeometrySource, public aec::IRelationsSource
{
public:
    GeometrySource(const aec::IObjectProvider& objects, const aec::IAecStyleSource& styles);
    ~GeometrySource() override;

    const aec::IShapeGeometry* findShapeGeometry(std::uint32_t id) const override;
    // All objects of an MEP style share one geometry.
    const aec::IShapeGeometry* getShapeGeometry(std::uint32_t id, MbMatrix3D& matrix) const override;
    std::unique_ptr<aec::PlaceholderGeometry> getPlaceholderGeometry(std::uint32_t id,
                                                                     MbMatrix3D& matrix) const override;
    std::vector<std::shared_ptr<const aec::drawing::CReinforcementUnit>>
    getReinforcement(std::uint32_t id, MbMatrix3D& matrix) const override;
    const aec::IBeamSymbolicGeometry* getBeamSymbolicGeometry(std::uint32_t id) const override;
    SPtr<MbSolid> cutByRoofs(const MbSolid&, const CItemIdSet&) const override;

    const aec::IRelationsSource& getRelationsSource() const override { return *this; }
    const aec::ISegmentOffsetSource* getSegmentOffsetSource() const override;

    bool hasRelatedShapes(std::uint32_t id) const override { return !getRelatedShapeIds(id).empty(); }
    CItemIdSet getRelatedShapeIds(std::uint32_t id) const override; // what an opening cuts

private:
    const aec::IObjectProvider& m_objects;
    const aec::IAecStyleSource& m_styles;
    mutable std::map<std::uint32_t, std::unique_ptr<const aec::IShapeGeometry>> m_geometry; // null for no body
    mutable std::map<std::uint32_t, std::unique_ptr<const aec::IBeamSymbolicGeometry>> m_beamSymbols;
    mutable std::map<std::pair<aec::eStyleType, std::uint32_t>, std::unique_ptr<const aec::IShapeGeometry>>
        m_styleGeometry;
    struct Placeholders; // what stands in openings
    std::unique_ptr<Placeholders> m_placeholders;
    std::unique_ptr<const aec::ISegmentOffsetSource> m_segmentOffsets;
};

} // namespace refhost
