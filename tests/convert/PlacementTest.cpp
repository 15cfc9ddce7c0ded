/*
 * Checks placements on their way in and out. The importer tests build chains of IfcLocalPlacement,
 * hang them on products and ask for the resulting frame, which depends on the site and building
 * set before. The other tests look at the conversion between plane and space, at the parent and
 * position of a written placement and at the frames that are refused.
 */
#include "base/Exceptions.h"
#include "convert/ExportFixture.h"
#include "convert/core/IfcPlacementAlgo.h"
#include "convert/export/PlacementExport.h"
#include "convert/import/IfcPlacementImporter.h"
#include "ifc2x3/IfcAxis2Placement2D.h"
#include "ifc2x3/IfcBuilding.h"
#include "ifc2x3/IfcCartesianPoint.h"
#include "ifc2x3/IfcDirection.h"
#include "ifc2x3/IfcGridPlacement.h"
#include "ifc2x3/IfcSite.h"
#include "ifc2x3/IfcWall.h"
#include "model/storage/ShapeContainer.h"

using namespace aec;
using namespace aec::ifc;

namespace {

std::shared_ptr<IfcCartesianPoint> point(std::initializer_list<IfcLengthMeasure> coordinates)
{
    auto result = std::make_shared<IfcCartesianPoint>();
    result->m_Coordinates = coordinates;
    return result;
}

MbPlacement3D frame(const MbVector3D& x, const MbVector3D& y, const MbCartPoint3D& origin)
{
    return {x, y, origin};
}

// Relative to another placement, moved, and perhaps turned so that X looks along the reference.
std::shared_ptr<IfcLocalPlacement> place(const std::shared_ptr<IfcObjectPlacement>& parent,
                                         std::initializer_list<IfcLengthMeasure> origin,
                                         std::initializer_list<double> reference = {})
{
    auto relative = std::make_shared<IfcAxis2Placement3D>();
    relative->m_Location = point(origin);
    if (reference.size() > 0) {
        relative->m_RefDirection = std::make_shared<IfcDirection>();
        for (const double ratio : reference)
            relative->m_RefDirection->m_DirectionRatios.push_back(ratio);
    }
    auto placement = std::make_shared<IfcLocalPlacement>();
    placement->m_PlacementRelTo = parent;
    placement->m_RelativePlacement = relative;
    return placement;
}

} // namespace

TEST(PlacementImporter, FollowsTheChainAndCountsFromTheSite)
{
    CIfcMeasureFactorsProvider metres;
    metres.setFactors(1, 1000);
    CIfcPlacementImporter importer(metres);

    IfcSite site;
    site.m_ObjectPlacement = place(nullptr, {10., 0., 1.}, {0., 1., 0.});
    const auto storey = place(site.m_ObjectPlacement, {0., 0., 3.});
    IfcWall wall, loose;
    wall.m_ObjectPlacement = place(storey, {2., 0., 0.}, {0., 2., 0.});

    // The site turns X to the file's Y, so the wall's 2 along X end up in Y: (10, 0, 1) + (0, 0,
    // 3) + (0, 2, 0) = (10, 2, 4), times 1000. The wall's reference is the storey's Y, which is
    // the file's -X; its length of 2 does not matter.
    EXPECT_EQ(importer.getGlobalPlacement(wall), frame({-1, 0, 0}, {0, -1, 0}, {10000, 2000, 4000}));
    importer.setSite(site);
    // The site's frame is the origin now, so its own offset and turn drop out: 2 along X and 3 up
    // remain.
    EXPECT_EQ(importer.getGlobalPlacement(wall), frame({0, 1, 0}, {-1, 0, 0}, {2000, 0, 3000}));
    EXPECT_EQ(importer.getRelativePlacement(wall, site), importer.getGlobalPlacement(wall));
    // Without a placement of its own a product stands at the file's origin.
    EXPECT_EQ(importer.getGlobalPlacement(loose).GetOrigin(), MbCartPoint3D(0, 10000, -1000));
}

// Coordinates of thousands of kilometres have no digit left for a millionth of a millimetre.
TEST(PlacementImporter, LosesNothingInNationalCoordinates)
{
    const CIfcMeasureFactorsProvider factors;
    CIfcPlacementImporter importer(factors);
    IfcSite site;
    site.m_ObjectPlacement = place(nullptr, {3.4e9, 5.7e9, 100.});
    IfcBuilding building;
    building.m_ObjectPlacement = place(site.m_ObjectPlacement, {1.2345678e9, 2.3456789e9, 50.}, {0., 1., 0.});
    IfcWall wall;
    wall.m_ObjectPlacement = place(building.m_ObjectPlacement, {0.123456789, 0., 3.});
    importer.setSite(site);
    importer.setBuilding(IfcBuilding()); // without a placement it changes nothing
    EXPECT_EQ(importer.getGlobalPlacement(site), MbPlacement3D());
    // The building moves the origin in plan but leaves the site's height and axes: the wall is at
    // 50 + 3 = 53 and still turned, while the site now lies at minus the building's offset.
    importer.setBuilding(building);
    const MbPlacement3D placement = importer.getGlobalPlacement(wall);
    // This tolerance is out of reach once offsets of 1e9 have been added to 0.123456789 and taken
    // away again, so the small number has to be kept apart from them.
    EXPECT_TRUE(placement.GetOrigin().IsSame({0, 0.123456789, 53}, 1e-12));
    EXPECT_EQ(placement.GetAxisX(), MbVector3D(0, 1, 0));
    EXPECT_TRUE(importer.getGlobalPlacement(site).GetOrigin().IsSame({-1.2345678e9, -2.3456789e9, 0}, 1e-3));
}

TEST(PlacementImporter, NamesThePlacementThatCannotBeRead)
{
    const CIfcMeasureFactorsProvider factors;
    const CIfcPlacementImporter importer(factors);
    const auto ring = place(nullptr, {0., 0., 0.});
    // Two placements that are each other's parent; a walk up the chain without a check would never
    // end.
    ring->m_PlacementRelTo = place(ring, {0., 0., 0.});
    const auto flat = place(nullptr, {0., 0., 0.});
    flat->m_RelativePlacement = std::make_shared<IfcAxis2Placement2D>();

    const std::pair<const char*, std::shared_ptr<IfcObjectPlacement>> cases[] = {
        {"ring", ring},
        {"2D", flat},
        {"grid", place(std::make_shared<IfcGridPlacement>(), {0., 0., 0.})},
        {"one coordinate", place(nullptr, {0.})},
        {"no location", std::make_shared<IfcLocalPlacement>()},
    };
    for (const auto& [name, placement] : cases) {
        // The id is on the placement that the wall refers to, so the error has to name this one
        // even when the trouble is in its parent, as with the grid.
        placement->m_entity_id = 7;
        IfcWall wall;
        wall.m_ObjectPlacement = placement;
        try {
            importer.getGlobalPlacement(wall);
            ADD_FAILURE() << name;
        } catch (const IfcImportException& error) {
            EXPECT_EQ(messageOf(error), L"Not supported placement type") << name;
            EXPECT_EQ(error.getClassName(), "IfcLocalPlacement") << name;
            EXPECT_EQ(error.getEntityId(), 7) << name;
        }
    }
    // Breaks the cycle of shared pointers, which would otherwise keep both placements alive.
    ring->m_PlacementRelTo.reset();
}

TEST(Placement, GoesBetweenPlaneAndSpace)
{
    const MbPlacement3D turned = frame({0, 1, 0}, {-1, 0, 0}, {5, 6, 7});
    EXPECT_EQ(makePlacement2D(turned), MbPlacement({5, 6}, MbDirection(0, 1)));
    EXPECT_EQ(makePlacement3DFrom2D(*makePlacement2D(turned), 7), turned);

    // Here Z points down, which a placement in the plane can express only by being left-handed.
    // The frame after it stands upright, so it has no counterpart in the plane at all.
    const auto fromBelow = makePlacement2D(frame({1, 0, 0}, {0, -1, 0}, {}));
    ASSERT_TRUE(fromBelow);
    EXPECT_TRUE(fromBelow->IsLeft());
    EXPECT_EQ(makePlacement2D(frame({0, 1, 0}, {0, 0, 1}, {})), std::nullopt);
}

struct PlacementExport : testing::Test, test::ExportFixture
{};

TEST_F(PlacementExport, CarriesObjectsToTheirAssemblyInstance)
{
    MbMatrix3D instance;
    instance.Move({5000, 0, 100});
    const drawing::CShapesPtrContainer content;
    context.setAssemblyPlace({{&content, 0, 100001, instance}});
    // The instance's move is added to the object's own place: (1, 2, 3) + (5000, 0, 100) = (5001,
    // 2, 103).
    const auto placement = createPlacementOnLevel(context, 100001, MbPlacement3D(MbCartPoint3D(1, 2, 3)));
    EXPECT_EQ(placement->m_PlacementRelTo, context.getBuilding()->m_ObjectPlacement);
    EXPECT_EQ(calculateGlobalPlacement(*placement, {}), MbPlacement3D(MbCartPoint3D(5001, 2, 103)));
}

TEST_F(PlacementExport, RefusesFramesThatFilesDoNotKnow)
{
    // The first frame is left-handed, since X cross Y is -Z, and the second has an X axis of
    // length 2. The equal count afterwards shows that the refusal leaves nothing behind in the
    // model.
    const size_t before = model->getMapIfcEntities().size();
    EXPECT_THROW(createIfcAxis2Placement3D(context, MbPlacement3D(MbMatrix3D({1, 0, 0}, {0, -1, 0}, {0, 0, 1}, {}))),
                 std::runtime_error);
    EXPECT_THROW(createIfcAxis2Placement3D(context, MbPlacement3D(MbMatrix3D({2, 0, 0}, {0, 1, 0}, {0, 0, 1}, {}))),
                 std::runtime_error);
    EXPECT_EQ(model->getMapIfcEntities().size(), before);
}
