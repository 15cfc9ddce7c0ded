/*
 * Turns kernel solids and meshes into IFC entities and checks which class each shape ends up as,
 * how many faces, points and styles it costs, and whether its volume survives. A test builds a
 * shape, hands it to an exporter together with the fixture's context, then looks at the returned
 * items or counts entities in the model. Several tests also read the items back through the
 * importer, so a wrong volume or colour may come from either direction. The exports of one test
 * add to one model, which makes the order of exports and counts matter.
 */
#include "convert/ExportFixture.h"
#include "convert/Outlines.h"
#include "convert/core/IfcPlacementAlgo.h"
#include "convert/export/geometry/IfcBodyRepresentationExporter.h"
#include "convert/export/geometry/IfcMbMeshExporter.h"
#include "convert/export/geometry/IfcMbSolidExporter.h"
#include "convert/import/geometry/IfcMbSolidImporter.h"
#include "ifc2x3/IfcCartesianPoint.h"
#include "ifc2x3/IfcCartesianTransformationOperator3DnonUniform.h"
#include "ifc2x3/IfcClosedShell.h"
#include "ifc2x3/IfcColourRgb.h"
#include "ifc2x3/IfcConnectedFaceSet.h"
#include "ifc2x3/IfcExtrudedAreaSolid.h"
#include "ifc2x3/IfcFace.h"
#include "ifc2x3/IfcFaceBasedSurfaceModel.h"
#include "ifc2x3/IfcFaceBound.h"
#include "ifc2x3/IfcFaceOuterBound.h"
#include "ifc2x3/IfcFacetedBrep.h"
#include "ifc2x3/IfcFacetedBrepWithVoids.h"
#include "ifc2x3/IfcMappedItem.h"
#include "ifc2x3/IfcPolyLoop.h"
#include "ifc2x3/IfcShapeRepresentation.h"
#include "ifc2x3/IfcStyledItem.h"
#include "ifc2x3/IfcSweptDiskSolid.h"
#include "kernel/Arc3D.h"
#include "kernel/Boolean.h"
#include "kernel/Contour3D.h"
#include "kernel/Line3D.h"
#include "kernel/Solid.h"
#include "kernel/Sweep.h"
#include "kernel/Triangulation.h"

using namespace aec;
using namespace aec::test;

namespace {

// GoogleTest builds a new fixture for each test, so counts start afresh there; within a test they
// cover everything exported so far.
struct SolidExport : testing::Test, ExportFixture
{
    // Converts each item back into a solid and adds up the volumes. The importer gets the measure
    // factors of the export, so the sum is in kernel units and can be compared with
    // MbSolid::GetVolume. An empty list gives 0.
    double volumeOf(const ifc::CIfcMbSolidExporter::Items& items) const
    {
        double volume = 0;
        for (const auto& item : items)
            volume += ifc::CIfcMbSolidImporter(context.getMeasureFactors()).convert(*item)->GetVolume();
        return volume;
    }
};

// Extrudes from z = 0 to z = 100. The tests rely on how contours combine: one inside another cuts
// a hole, one beside it makes a separate part.
SPtr<MbSolid> extrude(std::vector<SPtr<MbContour>> contours)
{
    return ExtrusionSolid({MbPlacement3D(), std::move(contours)}, MbVector3D::zAxis, {100, 0});
}

} // namespace

TEST_F(SolidExport, KeepsFlatFacesAsPolygons)
{
    // A box with a hole through it.
    const SPtr<MbSolid> solid = extrude({makeRectangle(0, 0, 100, 100), makeRectangle(20, 20, 50, 50)});
    const auto items = ifc::CIfcMbSolidExporter::exportSolid(context, *solid);
    ASSERT_EQ(items.size(), 1u);
    EXPECT_EQ(items[0]->m_entity_enum, IFCFACETEDBREP);
    // Four outer sides, four sides of the hole and two caps.
    EXPECT_EQ(count<IfcFace>(), 10u);
    EXPECT_EQ(count<IfcFaceOuterBound>(), 10u);
    // IfcFaceOuterBound is a subtype of IfcFaceBound, so 2 instead of 12 holds because count goes
    // by the exact class.
    EXPECT_EQ(count<IfcFaceBound>(), 2u);       // only the holes are plain bounds
    // Faces share their corner points: 8 corners outside and 8 in the hole. Written face by face,
    // there would be 8 * 4 + 2 * 8 = 48.
    EXPECT_EQ(count<IfcCartesianPoint>(), 16u); // one is the origin, which the placements share
    // (100 * 100 - 50 * 50) * 100 = 750000.
    EXPECT_NEAR(volumeOf(items), 750000, 1e-3);
    EXPECT_EQ(count<IfcStyledItem>(), 0u);
}

TEST_F(SolidExport, WritesAnItemForEachPart)
{
    // The second rectangle starts at x = 200, a gap of 100 after the first, so a single MbSolid
    // holds two bodies that don't touch.
    const SPtr<MbSolid> boxes = extrude({makeRectangle(0, 0, 100, 100), makeRectangle(200, 0, 100, 100)});
    // A lone square encloses no volume, so it can't become a brep and has to go out as a surface.
    MbPolygonShell sheet;
    sheet.points = {{0, 0, 0}, {100, 0, 0}, {100, 100, 0}, {0, 100, 0}};
    sheet.AddFace({0, 1, 2, 3});
    auto items = ifc::CIfcMbSolidExporter::exportSolid(context, *boxes);
    EXPECT_EQ(items.size(), 2u);
    using Body = CIfcBodyRepresentationExporter;
    EXPECT_EQ(Body::createBodyRepresentation(context, items)->m_RepresentationType, L"Brep");

    items.push_back(ifc::CIfcMbSolidExporter::exportSolid(context, MbSolid(sheet)).at(0));
    EXPECT_EQ(items[2]->m_entity_enum, IFCFACEBASEDSURFACEMODEL);
    // One surface among the breps is enough to change the type of the whole representation.
    EXPECT_EQ(Body::createBodyRepresentation(context, items)->m_RepresentationType, L"SurfaceModel");

    // No representation may hold surfaces beside swept solids.
    items.push_back(ifc::CIfcMbSolidExporter::exportSolid(context, *extrude({makePolygon(100, 50)})).at(0));
    const auto mixed = Body::createBodyRepresentation(context, items);
    EXPECT_EQ(mixed->m_RepresentationType, L"MappedRepresentation");
    // Two breps, a surface and a swept solid come back as two mapped items, so what may stand
    // together is mapped as a group and not one by one.
    EXPECT_EQ(mixed->m_Items.size(), 2u);
    // Without items there is no representation at all, and callers have to expect null.
    EXPECT_EQ(Body::createBodyRepresentation(context, ifc::CIfcMbSolidExporter::Items()), nullptr);
}

// As a host may make every rail of one body.
TEST_F(SolidExport, StretchesMappedBodies)
{
    using Body = CIfcBodyRepresentationExporter;
    const auto rail = ifc::CIfcMbSolidExporter::exportSolid(context, *extrude({makeRectangle(0, 0, 10, 10)}));
    // The rail, 10 x 10 x 100, is written once and placed through the map. The matrix leaves x and
    // y alone and stretches z, so this use of it is 450 long.
    const auto item = Body::makeMappedItem(
        context, Body::createRepresentationMap(context, Body::createBodyRepresentation(context, rail)),
        MbPlacement3D(MbMatrix3D({1, 0, 0}, {0, 1, 0}, {0, 0, 4.5}, {})));
    // The plain 3D operator has one scale for all axes. A null here would mean that the stretch
    // along z had no place to go.
    const auto place = std::dynamic_pointer_cast<IfcCartesianTransformationOperator3DnonUniform>(item->m_MappingTarget);
    ASSERT_TRUE(place);
    EXPECT_EQ(place->m_Scale, 1.0);
    EXPECT_EQ(place->m_Scale3, 4.5);
}

// A closed shell of a file hangs together, so a void is a shell of its own, whose faces look into it.
TEST_F(SolidExport, SeparatesVoid)
{
    // Makes a cube that reaches from near to far on x, y and z alike: the placement lifts it to
    // near, the rectangle and the depth span far - near.
    const auto makeBox = [](double near, double far) {
        return ExtrusionSolid({MbPlacement3D({0, 0, near}), makeRectangle(near, near, far - near, far - near)},
                              {0, 0, 1}, {far - near, 0});
    };
    // The cube from 50 to 90 lies wholly inside the one from 0 to 100, so the difference has two
    // sets of six faces with no edge in common.
    const SPtr<MbSolid> block = UnionResult(*makeBox(0, 100), *makeBox(50, 90), bo_Difference);
    block->GetFace(block->GetFacesCount() - 1)->SetColor(MbColor(255, 0, 0));
    const auto items = ifc::CIfcMbSolidExporter::exportSolid(context, *block);
    ASSERT_EQ(items.size(), 1u);
    const auto brep = std::dynamic_pointer_cast<IfcFacetedBrepWithVoids>(items[0]);
    ASSERT_TRUE(brep);
    EXPECT_EQ(brep->m_Outer->m_CfsFaces.size(), 6u);
    ASSERT_EQ(brep->m_Voids.size(), 1u);
    for (const auto& face : brep->m_Voids[0]->m_CfsFaces) {
        const auto polygon = std::static_pointer_cast<IfcPolyLoop>(face->m_Bounds.at(0)->m_Bound)->m_Polygon;
        const auto at = [&](int i) { return ifc::makePoint3D(polygon.at(i), context.getMeasureFactors()); };
        // The vector product of the first two edges gives the normal by the order of the corners,
        // and (70, 70, 70) is the centre of the void. For the face at z = 50, seen from corner
        // (50, 50, 50), the normal must be (0, 0, 1600); times (20, 20, 20) that is 32000. The
        // opposite order of corners would give -32000.
        EXPECT_GT(((at(1) - at(0)) | (at(2) - at(1))) * (MbCartPoint3D(70, 70, 70) - at(0)), 0);
    }
    // The void takes 40 * 40 * 40 = 64000 away.
    EXPECT_NEAR(volumeOf(items), 1e6 - 64e3, 1e-6);
    EXPECT_EQ(count<IfcStyledItem>(), 1u);
}

TEST_F(SolidExport, WritesMeshesAsSurfaces)
{
    const SPtr<MbSolid> box = extrude({makeRectangle(0, 0, 100, 100)});
    box->GetFace(2)->SetColor(MbColor(255, 0, 0));
    const SPtr<MbMesh> mesh = CalculateMesh(*box);
    const auto closed = ifc::CIfcMbMeshExporter::exportMesh(context, *mesh);
    ASSERT_TRUE(closed);
    // Every edge of the box belongs to two faces, so its mesh has no border and the shell counts
    // as closed.
    EXPECT_EQ(closed->m_FbsmFaces.at(0)->m_entity_enum, IFCCLOSEDSHELL);
    // Six squares of two triangles each. They name 36 corners but share 8 points, which has to be
    // counted before the next mesh adds its own.
    EXPECT_EQ(closed->m_FbsmFaces[0]->m_CfsFaces.size(), 12u);
    EXPECT_EQ(count<IfcCartesianPoint>(), 8u);
    EXPECT_EQ(count<IfcStyledItem>(), 2u); // the triangles of the red face

    // A single triangle has free edges on all sides, so its shell must be open.
    const SPtr<MbMesh> triangle = new MbMesh;
    const SPtr<MbGrid> grid = new MbGrid;
    grid->points = {{0, 0, 0}, {100, 0, 0}, {0, 100, 0}};
    grid->AddTriangle({0, 1, 2});
    triangle->AddGrid(grid);
    const auto open = ifc::CIfcMbMeshExporter::exportMesh(context, *triangle);
    EXPECT_EQ(open->m_FbsmFaces.at(0)->m_entity_enum, IFCOPENSHELL);
    // A mesh without grids gives null, not an empty surface model.
    EXPECT_EQ(ifc::CIfcMbMeshExporter::exportMesh(context, MbMesh()), nullptr);
}

// Two blocks that share an edge only along a point's height, seen from above: the top face touches itself.
TEST_F(SolidExport, NamesNoPointTwiceInAPolygon)
{
    MbPolygonShell sheet;
    // Corners 2 and 5 lie 1e-9 apart, so the outline pinches in the middle. Looked up by position
    // alone, both could get the same shared point.
    sheet.points = {{0, 0, 0}, {100, 0, 0}, {50, 50, 0}, {100, 100, 0}, {0, 100, 0}, {50, 50 + 1e-9, 0}};
    sheet.AddFace({0, 1, 2, 3, 4, 5});
    ifc::CIfcMbSolidExporter::exportSolid(context, MbSolid(sheet));
    const auto polygon = model->getEntities<IfcPolyLoop>().at(0)->m_Polygon;
    EXPECT_EQ(polygon.size(), 6u);
    // The set compares pointers, so this asks for six separate entities even where two have almost
    // the same coordinates.
    EXPECT_EQ(std::set(polygon.begin(), polygon.end()).size(), 6u);
}

TEST_F(SolidExport, ColoursBodiesAndSingleFaces)
{
    const MbColor red(255, 0, 0), blue(0, 0, 128);
    // Expected are the new styled items and the faces that read back blue. A face coloured like
    // its body needs no style of its own, hence 1 and not 2 in the last case.
    const struct
    {
        const char* name;
        std::optional<MbColor> body, face;
        size_t styledItems, coloredFaces;
    } cases[] = {
        {"none", std::nullopt, std::nullopt, 0, 0}, {"the body", red, std::nullopt, 1, 0},
        {"one face", std::nullopt, blue, 1, 1},     {"both", red, blue, 2, 1},
        {"a face like its body", red, red, 1, 0},
    };
    for (const auto& [name, body, face, styledItems, coloredFaces] : cases) {
        // The model keeps the styles of earlier cases, so only the increase belongs to this one.
        const size_t before = count<IfcStyledItem>();
        const SPtr<MbSolid> box = extrude({makeRectangle(0, 0, 100, 100)});
        box->SetColor(body);
        box->GetFace(3)->SetColor(face);
        const auto items = ifc::CIfcMbSolidExporter::exportSolid(context, *box);
        EXPECT_EQ(count<IfcStyledItem>() - before, styledItems) << name;

        // A styled item points to its geometry, not the other way round. The importer starts from
        // the geometry, so the links back must be resolved after each export and before reading.
        model->resolveInverseAttributes();
        const auto read = ifc::CIfcMbSolidImporter(context.getMeasureFactors()).convert(*items.at(0));
        size_t readFaces = 0;
        for (size_t i = 0; i < read->GetFacesCount(); ++i)
            readFaces += read->GetFace(i)->GetColor() == blue;
        EXPECT_EQ(readFaces, coloredFaces) << name;
    }
    // Equal colours are written once.
    const auto colors = model->getEntities<IfcColourRgb>();
    // Red comes first because "the body" uses it before "one face" brings in blue; the later cases
    // add no colour. Components are written as fractions of 255.
    ASSERT_EQ(colors.size(), 2u);
    EXPECT_EQ(colors[0]->m_Red->m_value, 1.0);
    EXPECT_EQ(colors[1]->m_Blue->m_value, 128 / 255.0);
}

// Nearly an extrusion is none.
TEST_F(SolidExport, KeepsBodiesOfManyFacesShort)
{
    const SPtr<MbSolid> plate = extrude({makeRectangle(-100, -100, 200, 200), makePolygon(30, 50)});
    // The dent takes 0.5 out of a plate of less than 4e6, a share of over 1e-7. The tolerance of
    // 1e-8 below would notice if it were dropped.
    const SPtr<MbSolid> dented = UnionResult(
        *plate, *ExtrusionSolid({MbPlacement3D(), makeRectangle(60, 60, 1, 1)}, {0, 0, 1}, {0.5, 0}), bo_Difference);
    // Leans by 0.001 per unit of height, about 0.1 at the top.
    const SPtr<MbSolid> leaning =
        ExtrusionSolid({MbPlacement3D(), makePolygon(30, 50)}, MbVector3D(0.001, 0, 1), {100, 0});
    // An extruded solid has no entity for a single face that a style could refer to, so one
    // coloured face forces a brep. The copy keeps the plate of the first case uncoloured.
    const SPtr<MbSolid> spotted = plate->Duplicate();
    spotted->GetFace(3)->SetColor(MbColor(255, 0, 0));
    const struct
    {
        const char* name;
        SPtr<MbSolid> solid;
        IfcPPEntityEnum ifcClass;
    } cases[] = {
        {"plate", plate, IFCEXTRUDEDAREASOLID},
        {"dented plate", dented, IFCFACETEDBREP},
        {"leaning column", leaning, IFCFACETEDBREP},
        {"one red face", spotted, IFCFACETEDBREP},
    };
    for (const auto& [name, solid, ifcClass] : cases) {
        const auto items = ifc::CIfcMbSolidExporter::exportSolid(context, *solid);
        ASSERT_EQ(items.size(), 1u) << name;
        EXPECT_EQ(items[0]->m_entity_enum, ifcClass) << name;
        EXPECT_NEAR(volumeOf(items) / solid->GetVolume(), 1, 1e-8) << name;
    }
}

// Round things stay round, as long as a file has a word for them.
TEST_F(SolidExport, KeepsSweptBodies)
{
    // The centre lies at (200, 0): in the middle of the rectangle from x = 100 to 300 used below,
    // and far enough from the y axis to be turned into a ring.
    const auto circle = [](double radius) { return makeCircle(200, radius); };
    const SPtr<MbContour> slot = makeHook();
    slot->CloseByLineSeg();

    // Forth, up round a quarter, and back to the side round a half.
    const SPtr<MbContour3D> way = new MbContour3D;
    way->AddSegment(new MbLineSegment3D({0, 0, 0}, {300, 0, 0}));
    way->AddSegment(new MbArc3D({300, 0, 50}, {300, 0, 0}, {350, 0, 50}, {0, -1, 0}, 1));
    way->AddSegment(new MbLineSegment3D({350, 0, 50}, {350, 0, 200}));
    // Start and end lie opposite each other, so only the axis tells which half is meant: with (-1,
    // 0, 0) it goes over the top, through z = 240.
    way->AddSegment(new MbArc3D({350, 40, 200}, {350, 0, 200}, {350, 80, 200}, {-1, 0, 0}, 1));
    way->AddSegment(new MbLineSegment3D({350, 80, 200}, {350, 80, 100}));

    const MbPlacement3D slope(MbCartPoint3D(5, 6, 7), MbVector3D(1, 2, 2));
    // Extruding along (1, 2, 2), the normal of the slope, stays an extrusion; along z it leans
    // against the profile and becomes a brep.
    const auto onSlope = [&](SPtr<MbContour> contour, const MbVector3D& direction) {
        return ExtrusionSolid({slope, std::move(contour)}, direction, {100, 0});
    };
    // Both copies are taken before the transformation below, so they start from the bar as it was
    // swept.
    const SPtr<MbSolid> turnedBar = SweptDiskSolid(8, 0, *way), flatBar = turnedBar->Duplicate(),
                        paintedBar = turnedBar->Duplicate();
    paintedBar->GetFace(0)->SetColor(MbColor(255, 0, 0));
    // A quarter turn about z with the same factor 2 on each axis: the section stays a circle, now
    // of radius 16.
    turnedBar->Transform(MbMatrix3D({0, 2, 0}, {-2, 0, 0}, {0, 0, 2}, {10, 20, 30}));
    // Halving z alone makes ellipses of the circles in the level stretch, which a swept disk can't
    // express.
    flatBar->Transform(MbMatrix3D({1, 0, 0}, {0, 1, 0}, {0, 0, 0.5}, {}));
    const struct
    {
        const char* name;
        SPtr<MbSolid> solid;
        IfcPPEntityEnum ifcClass;
    } cases[] = {
        {"column", extrude({circle(50)}), IFCEXTRUDEDAREASOLID},
        {"tube", extrude({circle(50), circle(40)}), IFCEXTRUDEDAREASOLID},
        {"rounded plate on a slope", onSlope(slot, {1, 2, 2}), IFCEXTRUDEDAREASOLID},
        {"plate with a round hole", extrude({makeRectangle(100, -100, 200, 200), circle(50)}), IFCEXTRUDEDAREASOLID},
        {"leaning column", onSlope(circle(50), {0, 0, 1}), IFCFACETEDBREP},
        {"bent bar", SweptDiskSolid(8, 0, *way), IFCSWEPTDISKSOLID},
        {"bent tube", SweptDiskSolid(8, 5, *way), IFCSWEPTDISKSOLID},
        {"turned and enlarged bar", turnedBar, IFCSWEPTDISKSOLID},
        {"flattened bar", flatBar, IFCFACETEDBREP},
        {"bar with a red end", paintedBar, IFCFACETEDBREP},
        {"ring", RevolutionSolid({MbPlacement3D(), circle(50)}, MbAxis3D::yAxis, {2 * pi, 0}), IFCFACETEDBREP},
    };
    for (const auto& [name, solid, ifcClass] : cases) {
        const auto items = ifc::CIfcMbSolidExporter::exportSolid(context, *solid);
        ASSERT_EQ(items.size(), 1u) << name;
        EXPECT_EQ(items[0]->m_entity_enum, ifcClass) << name;
        // Facets cut into round shapes, so breps get 5 percent. The same number sets how far the
        // centre may move: 5 for a brep, 0.02 for a swept disk, 0.001 for an extrusion.
        const double tolerance = ifcClass == IFCFACETEDBREP ? 0.05 : ifcClass == IFCSWEPTDISKSOLID ? 2e-4 : 1e-5;
        EXPECT_NEAR(volumeOf(items) / solid->GetVolume(), 1, tolerance) << name;
        const auto read = ifc::CIfcMbSolidImporter(context.getMeasureFactors()).convert(*items[0]);
        EXPECT_LT(read->GetCentre().DistanceToPoint(solid->GetCentre()), 100 * tolerance) << name;
        // An import must not make them flat for good: bars that it gives flat faces keep their MbSolid::GetDiskSweep.
        EXPECT_EQ(ifc::CIfcMbSolidExporter::exportSolid(context, *read).at(0)->m_entity_enum, ifcClass) << name;
    }
    // Three lines and the angles of two arcs.
    EXPECT_NEAR(model->getEntities<IfcSweptDiskSolid>().at(0)->m_EndParam->m_value, 3 + pi / 2 + pi, 1e-9);
}
