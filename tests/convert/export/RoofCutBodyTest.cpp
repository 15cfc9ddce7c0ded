/*
 * Checks which IFC form the body of a wall takes once roofs have cut it, and that its volume is
 * right in that form. A small host hands out fixed boxes for wall and roof and makes the cut
 * itself, so each case sets what the roof looks like and what it removes independently. The
 * extrusion of the wall goes in, and the item that comes out is imported again and measured. The
 * extrusion is expected back where nothing was cut.
 */
#include "convert/export/geometry/RoofCutBody.h"

#include "aecmath/Contours.h"
#include "base/Exceptions.h"
#include "convert/ExportFixture.h"
#include "convert/core/IfcMeasureFactorsProvider.h"
#include "convert/core/IfcPlacementAlgo.h"
#include "convert/export/ElementExport.h"
#include "convert/export/geometry/IfcMbSolidExporter.h"
#include "convert/import/geometry/IfcMbSolidImporter.h"
#include "hostapi/IShapeGeometrySource.h"
#include "ifc2x3/IfcExtrudedAreaSolid.h"
#include "kernel/Boolean.h"
#include "kernel/Solid.h"
#include "kernel/Sweep.h"
#include "model/BuildingTest.h"
#include "model/elements/Roof.h"

using namespace aec;

namespace {

// Extrudes the rectangle of the plan from low.z upwards, so high must lie above low in z.
SPtr<MbSolid> makeBox(const MbCartPoint3D& low, const MbCartPoint3D& high)
{
    const MbRect plan(low.x, low.y, high.x, high.y);
    return ExtrusionSolid({MbPlacement3D(MbCartPoint3D(0, 0, low.z)), aecmath::createRectContour(plan)},
                          MbVector3D::zAxis, {high.z - low.z});
}

struct Body final : IShapeGeometry
{
    explicit Body(SPtr<const MbSolid> body) : solid(std::move(body)) {}
    SPtr<const MbSolid> getPrimarySolid() const override { return solid; }
    SPtr<const MbSolid> getSolid() const override { return solid; }
    SPtr<const MbItem> getItem() const override { return solid; }
    const GeometryInstance<CompositeGeometry>* getPart(const GeometryPartId&) const override { return nullptr; }

    SPtr<const MbSolid> solid;
};

// Takes from the wall what the test says, whatever the roof looks like.
struct Host final : IShapeGeometrySource, IRelationsSource
{
    // Whatever is not the wall counts as the roof, so no other id needs to be registered.
    const IShapeGeometry* findShapeGeometry(std::uint32_t id) const override { return id == wallId ? &wall : &roof; }
    const IShapeGeometry* getShapeGeometry(std::uint32_t id, MbMatrix3D&) const override
    {
        return findShapeGeometry(id);
    }
    std::unique_ptr<PlaceholderGeometry> getPlaceholderGeometry(std::uint32_t, MbMatrix3D&) const override
    {
        return nullptr;
    }
    std::vector<std::shared_ptr<const drawing::CReinforcementUnit>> getReinforcement(std::uint32_t,
                                                                                     MbMatrix3D&) const override
    {
        return {};
    }
    const IBeamSymbolicGeometry* getBeamSymbolicGeometry(std::uint32_t) const override { return nullptr; }
    SPtr<MbSolid> cutByRoofs(const MbSolid& solid, const CItemIdSet&) const override
    {
        // Throws when there is nothing to take away. The case "no cut" relies on this and expects
        // the uncut extrusion with its full volume.
        if (cuts.empty())
            AEC_THROW(MathException, L"no cut");
        return UnionResult(solid, cuts, bo_Difference);
    }
    const IRelationsSource& getRelationsSource() const override { return *this; }
    const ISegmentOffsetSource* getSegmentOffsetSource() const override { return nullptr; }
    bool hasRelatedShapes(std::uint32_t) const override { return true; }
    CItemIdSet getRelatedShapeIds(std::uint32_t) const override { return related; }

    std::uint32_t wallId = 0;
    CItemIdSet related;
    // 1000 by 200 by 3000, which is 6e8.
    Body wall{makeBox({1000, 500, 3000}, {2000, 700, 6000})};
    Body roof{nullptr};
    std::vector<SPtr<MbSolid>> cuts;
};

struct RoofCutBody : test::BuildingTest
{
    test::ExportFixture file;
};

} // namespace

TEST_F(RoofCutBody, TakesTheFirstFormThatIsExact)
{
    // The wall in the model is only 1 long; its real body comes from the host.
    const std::uint32_t wallId = addWall(aecmath::LineSegment({0, 0}, {1, 0})),
                        roofId = model.create(std::make_unique<drawing::CRoof>(host));
    // The first box covers the wall from 5000 to 6000 and takes 1000 * 200 * 1000 = 2e8, which
    // leaves 4e8. Each of the others overlaps it by 200 and takes 4e7, so one leaves 5.6e8 and
    // both leave 5.2e8.
    const SPtr<MbSolid> above = makeBox({0, 0, 5000}, {3000, 3000, 7000}),
                        left = makeBox({900, 0, 5000}, {1200, 3000, 7000}),
                        right = makeBox({1800, 0, 5000}, {2100, 3000, 7000});
    const struct
    {
        const char* name;
        bool hasLowerFaces;
        std::vector<SPtr<MbSolid>> cuts;
        CItemIdSet related;
        IfcPPEntityEnum form;
        double volume;
    } cases[] = {
        {"cut at the underside", true, {above}, {roofId}, IFCBOOLEANCLIPPINGRESULT, 4e8},
        {"faces unknown", false, {above}, {roofId}, IFCBOOLEANRESULT, 4e8},
        {"less than the underside says", true, {left}, {roofId}, IFCBOOLEANRESULT, 5.6e8},
        {"two pieces gone", false, {left, right}, {roofId}, IFCFACETEDBREP, 5.2e8},
        {"no cut", true, {}, {roofId}, IFCEXTRUDEDAREASOLID, 6e8},
        {"no roof", true, {above}, {wallId}, IFCEXTRUDEDAREASOLID, 6e8},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(test.name);
        Host source;
        source.wallId = wallId;
        source.related = test.related;
        source.cuts = test.cuts;
        // A copy, because its faces get names below and the original also serves as a cut and as
        // the roof of the next case.
        const SPtr<MbSolid> roof = above->Duplicate();
        // Of a box only the bottom face points down. Naming it marks the underside; without the
        // name the roof has no known lower faces and clipping is not expected.
        for (std::size_t i = 0; i < roof->GetFacesCount(); ++i)
            if (test.hasLowerFaces && roof->GetFace(i)->GetNormal().z < -0.5)
                roof->GetFace(i)->SetName(MbName(c_lowerRoofFaceName));
        source.roof = Body(roof);

        const ElementExport run{file.context, model, source, source, nullptr, nullptr, 0};
        // The extrusion has its own axes here, so a cut left in the coordinates of the model would
        // miss it and give another volume.
        const MbPlacement place({2000, 500}, MbDirection(0, 1)); // turned by a quarter
        const MbRegion plan(aecmath::createRectContour({1000, 500, 2000, 700}));
        const auto items =
            cutByRoofs(run, wall(wallId), ifc::makePlacement3DFrom2D(place, 3000),
                       ifc::CIfcMbSolidExporter::createExtrudedAreaSolid(file.context, plan, place, 3000));
        ASSERT_EQ(items.size(), 1);
        EXPECT_EQ(items[0]->m_entity_enum, test.form);
        const ifc::CIfcMeasureFactorsProvider millimetres;
        // The form alone would not show a cut in the wrong place or on the wrong side, so the item
        // is turned back into a solid and its volume compared to within 1.
        EXPECT_NEAR(ifc::CIfcMbSolidImporter(millimetres, false).convert(*items[0])->GetVolume(), test.volume, 1);
    }
}
