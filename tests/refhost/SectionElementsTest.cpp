/*
 * Checks that beams, columns and plates with a section have the same shape in the model, in
 * exported IFC text and after import, and that cuts, types, quantities, symbolic lines and beam
 * joints agree with that shape. The fixture registers a style for a profile, adds an element with
 * it on a raised level and lets the test fill in the rest. For comparison, bodies are reduced to
 * volume, centre and box, sorted from south to north and matched up to a common shift. Beam joints
 * are expected after an import and have to follow later edits.
 */
#include "aecmath/Contours.h"
#include "aecmath/Solids.h"
#include "ifc2x3/IfcBeam.h"
#include "ifc2x3/IfcColumn.h"
#include "ifc2x3/IfcColumnType.h"
#include "ifc2x3/IfcIShapeProfileDef.h"
#include "ifc2x3/IfcPlate.h"
#include "ifc2x3/IfcQuantityArea.h"
#include "ifc2x3/IfcRelDefinesByType.h"
#include "kernel/Arc3D.h"
#include "kernel/Line3D.h"
#include "kernel/Model.h"
#include "kernel/Solid.h"
#include "model/activities/SymbolicGeometryAlgo.h"
#include "model/core/StyleTypes.h"
#include "model/elements/AssemblyShape.h"
#include "model/elements/Beam.h"
#include "model/elements/Column.h"
#include "model/elements/IfcMeshShape.h"
#include "model/elements/Level.h"
#include "model/elements/Plate.h"
#include "model/elements/Roof.h"
#include "model/joints/BeamConnectionsProcessor.h"
#include "model/profiles/ParameterizedSectionProfile.h"
#include "model/profiles/SectionStyleDescription.h"
#include "model/profiles/UserDefinedSectionProfile.h"
#include "refhost/ExportedFile.h"
#include "refhost/ExportedProducts.h"
#include "refhost/Measure.h"
#include "refhost/WallText.h"
#include "refhost/house/House.h"

#include <gmock/gmock.h>

#include <numbers>
#include <regex>

using namespace aec;
using namespace refhost::test;
using drawing::CBeam;
using drawing::CColumn;
using drawing::CPlate;

namespace {

template <class Desc>
std::shared_ptr<CAbstractSectionProfile> section(const Desc& desc)
{
    return std::make_shared<CParametrizedSectionProfile<Desc>>(desc);
}

// All twelve kinds. None but the first three looks the same when it is mirrored or turned by half a turn.
std::vector<std::shared_ptr<CAbstractSectionProfile>> makeSections()
{
    // The cut corner and the hole off the middle leave this outline no symmetry, so a turned or
    // mirrored copy has another centre of mass.
    const SPtr<MbContour> outline =
        MbContour::Polyline(std::vector<MbCartPoint>{{-60, -90}, {60, -90}, {60, 20}, {-20, 90}, {-60, 90}}, true);
    // The order counts: the import test compares the first seven with the beams by index.
    return {
        section(aecmath::ProfileRectangleDesc{120, 240}),
        section(aecmath::ProfileEllipseDesc{150, 150}),
        section(aecmath::ProfileIShapeDesc{100, 200, 6, 9, 12}),
        section(
            aecmath::ProfileTShapeDesc{.Depth = 180, .FlangeWidth = 120, .WebThickness = 10, .FlangeThickness = 14}),
        section(aecmath::ProfileLShapeDesc{.Depth = 150, .Width = 90, .Thickness = 10, .FilletRadius = 8}),
        section(aecmath::ProfileUShapeDesc{.Depth = 200, .FlangeWidth = 75, .WebThickness = 8, .FlangeThickness = 11}),
        section(aecmath::ProfileTrapeziumShapeDesc{200, 90, 130, 20}),
        section(aecmath::ProfileTriangleShapeDesc{100, 100}),
        section(aecmath::ProfileOneBevelGussetPlateDesc{80, 200, 60, 150}),
        section(aecmath::ProfileTwoBevelGussetPlateDesc{80, 200, 40, 150}),
        section(aecmath::ProfileFourBevelGussetPlateDesc{50, 200, 40, 150}),
        std::make_shared<CUserDefinedSectionProfile>(
            std::vector<SPtr<MbContour>>{outline},
            std::vector<SPtr<MbContour>>{aecmath::createRectContour({-40, -70, 10, -20})}),
    };
}

struct SectionElements : testing::Test
{
    // The name holds the kind of the profile only, not its size; a rectangle becomes "Section 0",
    // which a test below expects in the file.
    std::uint32_t addStyle(eStyleType type, const CAbstractSectionProfile& profile)
    {
        const std::wstring name = L"Section " + std::to_wstring(int(profile.getProfileType()));
        return project.styles().getSectionStyles(type).registerStyle({getStyleTypeGuid(type), 0, name, profile});
    }
    // Level and style are set before `fill` runs, so `fill` can rely on them or replace them.
    // Bodies stand on `level`, so their heights are 3000 above those that a test passes in.
    template <class Shape, class Fill>
    std::uint32_t add(eStyleType type, const CAbstractSectionProfile& profile, Fill fill)
    {
        const std::uint32_t style = addStyle(type, profile);
        return project.add<Shape>([&](Shape& shape) {
            shape.setLevelId(level);
            shape.setStyleId(style);
            fill(shape);
        });
    }

    // Every kind of section in every kind of element: along a slanting and a round axis, turned and off its middle, in
    // a turned column and in a plate that leans.
    void addAllKinds()
    {
        // Kinds lie 10000 apart in y, more than an element reaches, so sorting by the centre's y
        // keeps the kinds in order even when objects are numbered otherwise.
        double y = 0;
        for (const auto& profile : makeSections()) {
            y += 10000;
            add<CBeam>(eStyleType::eBeamStyle, *profile, [&](CBeam& beam) {
                beam.setBaseline3D(new MbLineSegment3D({1000, y, 500}, {4000, y + 2000, 1500}));
                beam.setInsertPointPlacement(8);
                beam.setOffsetX(30);
                beam.setRotationAngle(45);
                beam.setElevationOffset(200);
            });
            add<CBeam>(eStyleType::eBeamStyle, *profile, [&](CBeam& beam) {
                beam.setBaseline3D(new MbArc3D({5000, y, 0}, {7000, y, 0}, {5000, y + 2000, 0}, MbVector3D::zAxis, 1));
                beam.setInsertPointPlacement(4);
                beam.setRotationAngle(200);
            });
            add<CColumn>(eStyleType::eColumnStyle, *profile, [&](CColumn& column) {
                column.setPlacement(MbPlacement3D(MbCartPoint3D(9000, y, 100)));
                column.setAttributes({{eAttribute::ColumnAngle, 30.}, {eAttribute::ColumnHeight, 2800.}});
                column.setInsertPointPlacement(6);
                column.setOffsetY(15);
            });
            add<CPlate>(eStyleType::ePlateStyle, *profile, [&](CPlate& plate) {
                plate.setPlacement(
                    MbPlacement3D(MbCartPoint3D(11000, y, 300), MbVector3D(1, 2, 3), MbVector3D(3, 0, -1)));
                plate.setThickness(12);
                plate.setBaselinePlacement(6);
                plate.setOffsetX(100);
            });
        }
    }

    // Stays the first of these members: both levels are added to it while they are initialised.
    refhost::Project project;
    std::uint32_t level = project.add<drawing::CLevel>([](auto& upper) { upper.setElevation(3000); });
    std::uint32_t roofLevel = project.add<drawing::CLevel>([](auto& roof) { roof.setElevation(9000); });
};

// What can be seen of a body. The centre of mass tells a mirrored or turned one from another.
struct Look
{
    double volume = 0;
    MbCartPoint3D centre;
    MbCube box;
};

Look lookAt(const MbSolid& solid)
{
    Look look{solid.GetVolume(), solid.GetCentre(), {}};
    solid.CalculateLocalGabarit(MbMatrix3D(), look.box);
    return look;
}

// All elements with a section, and imported ones that stayed meshes, from south to north.
std::vector<Look> getLooks(const refhost::Project& project)
{
    std::vector<Look> looks;
    // Levels have neither a mesh nor section geometry and fall through both branches, so they
    // don't count.
    for (const std::uint32_t id : project.objects().getAllIds()) {
        const IModelObject* object = project.objects().get(id);
        if (const auto* mesh = shapeCast<drawing::CIfcMeshShape>(object)) {
            // Works on a copy, as `Transform` changes the solid itself and the mesh's own must
            // stay as it is.
            SPtr<MbSolid> solid = aecmath::getModelSolids(*mesh->getModel()).at(0)->Duplicate();
            MbMatrix3D matrix = mesh->getMatrix();
            // The mesh's matrix counts from its level, while the other bodies are already placed
            // in the world, so the elevation is added.
            matrix.Move({0, 0, project.get<drawing::CLevel>(mesh->getLevelId()).getElevation()});
            solid->Transform(matrix);
            looks.push_back(lookAt(*solid));
        } else if (const auto* geometry = project.geometry().findShapeGeometry(id)) {
            looks.push_back(lookAt(*geometry->getPrimarySolid()));
        }
    }
    // Pairs elements up by place, since an imported project may hold them in another order.
    std::sort(looks.begin(), looks.end(), [](const Look& a, const Look& b) { return a.centre.y < b.centre.y; });
    return looks;
}

// An import moves all objects together.
void expectSameLooks(const std::vector<Look>& before, const std::vector<Look>& after, double eps)
{
    // Leaves this function only, not the calling test, and has to come first because the loop
    // reads both lists by the same index.
    ASSERT_EQ(before.size(), after.size());
    // Taken from the first pair, so that pair's centres match by themselves; an element that moved
    // differently shows up in the later ones.
    const MbVector3D shift = after.at(0).centre - before[0].centre;
    for (size_t i = 0; i < before.size(); ++i) {
        EXPECT_NEAR(after[i].volume, before[i].volume, 1e-6 * before[i].volume) << i;
        EXPECT_TRUE(after[i].centre.IsSame(before[i].centre + shift, eps)) << i;
        EXPECT_TRUE(after[i].box.pmin.IsSame(before[i].box.pmin + shift, eps)) << i;
        EXPECT_TRUE(after[i].box.pmax.IsSame(before[i].box.pmax + shift, eps)) << i;
    }
}

} // namespace

// The host's bodies, those of the file, read by an importer that knows nothing of sections, and those of imported
// elements are the same.
TEST_F(SectionElements, HaveOneShapeEverywhere)
{
    addAllKinds();
    const std::vector<Look> looks = getLooks(project);
    // Twelve kinds, each in two beams, a column and a plate.
    ASSERT_EQ(looks.size(), 48);
    for (const CBeam* beam : project.getAll<CBeam>()) {
        const double volume = getBody(project, beam->getId()).GetVolume();
        // The volume computed from the swept section must agree with that of the solid to one part
        // in a million.
        EXPECT_NEAR(beam->getSweptSection().getVolume(), volume, 1e-6 * volume);
    }
    const ExportedFile file(project);
    EXPECT_THAT(file.findUnsetAttributes(), testing::IsEmpty());

    refhost::Project asMeshes;
    // As members the elements have the same attributes but are imported as meshes, so the file's
    // geometry is read without the sections. The bracket in the pattern keeps names such as
    // IFCCOLUMNTYPE as they are.
    importText(asMeshes, std::regex_replace(file.text, std::regex("=IFC(BEAM|COLUMN|PLATE)\\("), "=IFCMEMBER("));
    EXPECT_EQ(asMeshes.objects().getIdsByType(drawing::CIfcMeshShape::c_typeCode).size(), 48);
    expectSameLooks(looks, getLooks(asMeshes), 1e-3);

    // Once more out and in: the sections are still what they were.
    refhost::Project first, second;
    // The second copy is made from the text that the first one writes, so losses of a round trip
    // would add up there.
    importText(first, file.text);
    importText(second, exportText(first));
    for (const refhost::Project* copy : {&first, &second}) {
        EXPECT_EQ(copy->objects().getIdsByType(drawing::CIfcMeshShape::c_typeCode).size(), 0);
        expectSameLooks(looks, getLooks(*copy), 1e-3);
    }
    const auto sections = makeSections();
    const auto beams = second.getAll<CBeam>();
    ASSERT_EQ(beams.size(), 24);
    // Beams were added in pairs, straight then round, so 2 * i is the straight one of kind i. The
    // last five kinds are compared by their looks alone.
    for (size_t i = 0; i < 7; ++i)
        EXPECT_TRUE(beams[2 * i]->getSectionProfile()->isEqual(*sections[i])) << i;
}

TEST_F(SectionElements, EndUnderRoofs)
{
    const auto column = section(aecmath::ProfileRectangleDesc{400, 600});
    const std::uint32_t id = add<CColumn>(eStyleType::eColumnStyle, *column, [](CColumn& shape) {
        shape.setPlacement(MbPlacement3D(MbCartPoint3D(1000, 2000, 0)));
        shape.setHeight(3000);
    });
    project.add<drawing::CRoof>([&](drawing::CRoof& roof) {
        const MbCartPoint corners[] = {{0, 0}, {9000, 0}, {9000, 4000}, {0, 4000}};
        roof.setLevelId(level);
        roof.setElevationOffset(500);
        roof.setGlobalBaseline(aecmath::CElement2D(MbContour::Polyline(corners, true)));
        roof.setSlopesInfo(std::vector<drawing::SlopeInfo>(4, {45, 0, 0}));
    });
    // The column covers x from 800 to 1200. There the western slope is the lowest, 500 + x high,
    // so the column ends at 1500 on average instead of 3000.
    EXPECT_NEAR(getBody(project, id).GetVolume(), 400. * 600 * 1500, 1);
    const ExportedFile file(project);
    const auto& body = *file.get<IfcColumn>().at(0)->m_Representation->m_Representations.at(0);
    EXPECT_EQ(textOf(body.m_RepresentationType), L"Clipping");
}

TEST_F(SectionElements, StandOnTheirAnchorPoint)
{
    const auto column = section(aecmath::ProfileRectangleDesc{400, 600});
    add<CColumn>(eStyleType::eColumnStyle, *column, [](CColumn& shape) {
        shape.setPlacement(MbPlacement3D(MbCartPoint3D(1000, 2000, 0)));
        shape.setInsertPointPlacement(4);
    });
    add<CColumn>(eStyleType::eColumnStyle, *column, [](CColumn& shape) {
        shape.setPlacement(MbPlacement3D(MbCartPoint3D(1000, 9000, 0)));
        shape.setOffsetX(100);
        shape.setAttributes({{eAttribute::ColumnAngle, 90.}});
    });
    add<CPlate>(eStyleType::ePlateStyle, *section(aecmath::ProfileRectangleDesc{1000, 500}), [](CPlate& shape) {
        shape.setPlacement(MbPlacement3D(MbCartPoint3D(0, 20000, 0)));
        shape.setBaselinePlacement(6);
        shape.setOffsetX(100);
        shape.setOffsetY(200);
        shape.setThickness(20);
    });
    const std::vector<Look> looks = getLooks(project);
    // With the insert point 4 the anchor is in the middle of the northern side: the 400 are
    // centred on x = 1000 and the 600 end at y = 2000. Heights run from the level's 3000 to 6000.
    expectBox(looks[0].box, {800, 1400, 3000}, {1200, 2000, 6000});
    EXPECT_NEAR(looks[0].volume, 7.2e8, 1);
    // The angle of 90 turns the offset as well: 100 along X becomes 100 along Y, from 9000 to
    // 9100.
    EXPECT_TRUE(looks[1].centre.IsSame({1000, 9100, 4500}, 1e-6));
    // Position 6 puts the plate's lower left corner on the anchor, and the offsets of 100 and 200
    // are added to it.
    EXPECT_TRUE(looks[2].box.pmin.IsSame({100, 20200, 3000}, 1e-6));
    EXPECT_NEAR(looks[2].volume, 1e7, 1e-3);
}

// A rafter between two walls.
TEST_F(SectionElements, AreCutUprightAtTheirEnds)
{
    const auto id = add<CBeam>(eStyleType::eBeamStyle, *section(aecmath::ProfileRectangleDesc{100, 200}), [](CBeam& b) {
        b.setBaseline3D(new MbLineSegment3D({0, 0, 0}, {3000, 0, 3000}));
        b.setFirstEndKind(3);
        b.setSecondEndKind(3);
    });
    // The beam rises at 45 degrees, so an upright cut through its depth of 200 is 200 * sqrt(2)
    // high, half of it on either side of the axis. Ends cut square would reach about 71 beyond 0
    // and 3000 in x.
    const double half = 100 * std::numbers::sqrt2;
    expectBox(getBody(project, id).GetGabarit(), {0, -50, 3000 - half}, {3000, 50, 6000 + half});
}

TEST_F(SectionElements, LeaveWithTypesAndQuantities)
{
    const auto column = section(aecmath::ProfileRectangleDesc{400, 600});
    // Two alike, which have to share one type in the file.
    for (const double x : {0., 5000.})
        add<CColumn>(eStyleType::eColumnStyle, *column,
                     [&](CColumn& shape) { shape.setPlacement(MbPlacement3D(MbCartPoint3D(x, 0, 0))); });
    add<CBeam>(eStyleType::eBeamStyle, *column, [](CBeam& shape) {
        shape.setBaseline3D(new MbLineSegment3D({0, 5000, 0}, {4000, 5000, 0}));
        shape.setMark(L"B-1");
    });
    const std::uint32_t steel = refhost::addMaterial(project.styles(), L"Steel", 0xFF808890, 7850);
    // The density of a default `Material` stands for one that isn't known, and the plate then gets
    // no weight.
    const std::uint32_t unknown =
        refhost::addMaterial(project.styles(), L"Something", 0xFF808890, Material().massDensity);
    for (const std::uint32_t material : {steel, unknown})
        add<CPlate>(eStyleType::ePlateStyle, *column, [&](CPlate& shape) {
            shape.setThickness(20);
            shape.setMaterialId(material);
        });

    const ExportedFile file(project);
    ASSERT_EQ(file.get<IfcColumnType>().size(), 1);
    EXPECT_EQ(file.get<IfcColumnType>()[0]->m_ElementType, L"Section 0");
    EXPECT_EQ(file.get<IfcRelDefinesByType>().at(0)->m_RelatedObjects.size(), 2);
    EXPECT_EQ(file.get<IfcColumn>().at(0)->m_Name, L"Column Section 0");
    EXPECT_EQ(file.get<IfcBeam>().at(0)->m_ObjectType, L"Beam Section 0");

    using Numbers = std::map<std::wstring, double>;
    // Whole maps are compared, so a number too many fails as well. The column holds 400 * 600 *
    // 3000 = 7.2e8, the beam of 4000 holds 9.6e8.
    EXPECT_EQ(getNumbers(*file.get<IfcColumn>()[0]), (Numbers{{L"NominalLength", 3000}, {L"NetVolume", 7.2e8}}));
    EXPECT_EQ(getNumbers(*file.get<IfcBeam>()[0]), (Numbers{{L"NominalLength", 4000}, {L"NetVolume", 9.6e8}}));
    const Numbers plate = getNumbers(*file.get<IfcPlate>().at(0));
    EXPECT_EQ(plate.at(L"NetVolume"), 4.8e6);
    // 4.8e6 mm3 are 0.0048 m3, and times 7850 this gives 37.68.
    EXPECT_NEAR(plate.at(L"NetWeight"), 37.68, 1e-9); // kg
    EXPECT_FALSE(getNumbers(*file.get<IfcPlate>().at(1)).contains(L"NetWeight"));
    // One cross-section area, 400 * 600, for each of the two columns, the beam and the two plates.
    EXPECT_EQ(file.get<IfcQuantityArea>().size(), 5);
    for (const auto& area : file.get<IfcQuantityArea>())
        EXPECT_EQ(area->m_AreaValue, 240000.);
}

TEST_F(SectionElements, ShareTheirProfilesAmongInstancesOfAnAssembly)
{
    const auto steel = section(aecmath::ProfileIShapeDesc{100, 200, 6, 9, 12});
    add<CColumn>(eStyleType::eColumnStyle, *steel, [](CColumn&) {});
    add<CBeam>(eStyleType::eBeamStyle, *steel, [](CBeam& beam) {
        beam.setBaseline3D(new MbLineSegment3D({0, 0, 3000}, {3000, 0, 3000}));
    });
    // Levels stay out of the assembly, since its instances have to be put on one of them.
    const CItemIdSet levels(project.objects().getIdsByType(drawing::CLevel::c_typeCode));
    const Guid frame = project.makeAssembly(L"Frame", project.objects().getAllIds() - levels);
    for (const double y : {0., 4000., 8000.})
        project.add<drawing::CAssemblyShape>([&](drawing::CAssemblyShape& instance) {
            instance.setAssemblyId(frame);
            instance.setLevelId(*levels.begin());
            instance.setPlacement(MbPlacement3D(MbCartPoint3D(0, y, 0)));
        });
    const ExportedFile file(project);
    EXPECT_GE(file.get<IfcColumn>().size(), 3u);
    // One profile for the column's style and one for the beam's. Written anew for each of the
    // three instances, there would be six or more.
    EXPECT_EQ(file.get<IfcIShapeProfileDef>().size(), 2u);
}

TEST_F(SectionElements, AreDrawnAsLines)
{
    const std::uint32_t id =
        add<CBeam>(eStyleType::eBeamStyle, *section(aecmath::ProfileRectangleDesc{100, 200}), [](CBeam& beam) {
            beam.setBaseline3D(new MbLineSegment3D({0, 0, 500}, {4000, 0, 500}));
            beam.setInsertPointPlacement(4);
        });
    const refhost::GeometrySource& source = project.geometry();
    const SymbolCurves axis = getBeamAxisCurves(id, source);
    ASSERT_EQ(axis.size(), 1);
    // Ends count from 1, so this is the end at x = 4000; the level's 3000 is added to 500.
    EXPECT_EQ(axis[0]->GetLimitPoint(2), MbCartPoint3D(4000, 0, 3500));
    // The beam runs along X, which is the normal of the first plane; the second has Z for its
    // normal.
    EXPECT_TRUE(isAxisAlongNormal(axis, MbPlacement3D({}, MbVector3D::xAxis)));
    EXPECT_FALSE(isAxisAlongNormal(axis, MbPlacement3D()));

    MbCube box;
    // A quarter of 4000 is x = 1000. With insert point 4 the axis runs along the middle of the
    // upper side, so the section of 200 hangs from 3500 down to 3300. The box grows with each
    // curve.
    for (const auto& curve : getBeamSectionCurvesAt(id, source, 0.25))
        curve->AddYourGabaritMtr(box, MbMatrix3D());
    expectBox(box, {1000, -50, 3300}, {1000, 50, 3500});
    // A level is no beam: the answer is empty and not an error.
    EXPECT_TRUE(getBeamAxisCurves(level, source).empty());
    EXPECT_TRUE(getBeamSectionCurvesAt(level, source, 0).empty());

    const std::uint32_t columnId =
        add<CColumn>(eStyleType::eColumnStyle, *section(aecmath::ProfileRectangleDesc{100, 200}), [](CColumn& column) {
            column.setPlacement(MbPlacement3D(MbCartPoint3D(1000, 0, 0)));
            column.setInsertPointPlacement(0);
            column.setHeight(3000);
        });
    const auto getColumnCurves = [&](double t) {
        return getSectionCurvesAt(columnId, project.objects(), project.geometry(), t);
    };
    // Insert point 0 is the middle of the left side, so the section extends from 1000 to 1100 in
    // x; t = 1 is the top, 3000 above the level.
    expectBox(getColumnCurves(1).at(0)->GetGabarit(), {1000, -100, 6000}, {1100, 100, 6000});
    const SymbolCurves columnAxis = getAxisCurves(columnId, project.objects(), project.geometry());
    // The axis starts at the anchor point, not in the middle of the section.
    EXPECT_EQ(columnAxis.at(0)->GetLimitPoint(1), MbCartPoint3D(1000, 0, 3000));
    EXPECT_TRUE(getAxisCurves(level, project.objects(), project.geometry()).empty());
}

// A host that mitres beams where they meet writes their faces; one that leaves them whole writes their sections.
TEST_F(SectionElements, KnowTheBeamsThatTheyMeet)
{
    const auto addBeam = [&](const MbCartPoint3D& from, const MbCartPoint3D& to) {
        return add<CBeam>(eStyleType::eBeamStyle, *section(aecmath::ProfileRectangleDesc{100, 200}),
                          [&](CBeam& beam) { beam.setBaseline3D(new MbLineSegment3D(from, to)); });
    };
    // Beams that miss each other by this much still count as meeting.
    const double rounding = 0.01;
    addBeam({0, 0, 0}, {4000, 0, 0});
    addBeam({-rounding, -2000, 0}, {-rounding, 2000, 0});
    addBeam({4000 + rounding, -2000, rounding}, {4000 + rounding, 2000, rounding});
    addBeam({1000, rounding, 0}, {3000, 0, 0}); // runs on top of the first
    addBeam({0, 0, 5000}, {4000, 0, 5000});     // above all

    refhost::Project copy;
    importText(copy, exportText(project));
    std::vector<size_t> counts;
    for (const CBeam* beam : copy.getAll<CBeam>())
        counts.push_back(beam->getConnections().size());
    // The first beam meets the second at its start and the third at its end, and a joint is kept
    // by both partners. Beams along the same line or 5000 above don't join.
    EXPECT_EQ(counts, (std::vector<size_t>{2, 1, 1, 0, 0}));
    EXPECT_EQ(ExportedFile(copy).get<IfcExtrudedAreaSolid>().size(), 5);

    // And forget those that they leave, or that are gone.
    const auto ids = copy.objects().getIdsByType(CBeam::c_typeCode).toVector();
    // Reads the connections anew with every call, as the steps below change them.
    const auto getPartners = [&](std::size_t beam) {
        CItemIdSet partners;
        for (const drawing::BeamConnection& connection : copy.get<CBeam>(ids[beam]).getConnections())
            partners.insert(connection.id);
        return partners;
    };
    EXPECT_TRUE(copy.move({ids[0]}, {0, 0, 5000})); // now the one above runs on top of it
    // The partners that stayed in place must forget the moved beam too.
    EXPECT_TRUE(getPartners(0).empty() && getPartners(1).empty() && getPartners(2).empty());
    // Crosses the two beams at height 5000 in their middle, which counts as meeting too.
    copy.change<CBeam>(ids[1], [](CBeam& beam) {
        beam.setBaseline3D(new MbLineSegment3D(MbCartPoint3D(2000, -2000, 5000), MbCartPoint3D(2000, 2000, 5000)));
    });
    EXPECT_EQ(getPartners(1), (CItemIdSet{ids[0], ids[4]}));
    copy.remove({ids[0]});
    EXPECT_EQ(getPartners(1), CItemIdSet{ids[4]});

    // New ones can be joined in the step that makes them.
    copy.edit([&](ITransaction& model) {
        const std::uint32_t above = model.create(model.get(ids[4])->cloneData());
        drawing::reconnectBeams({above}, model);
        // The clone lies on its original, which doesn't count as meeting, so its one connection is
        // with the beam that crosses at x = 2000.
        EXPECT_EQ(shapeCast<CBeam>(model.get(above))->getConnections().size(), 1u);
    });
}
