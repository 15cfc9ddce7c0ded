/*
 * Reinforcement is put into a project either as single bars or through elements that carry a
 * reinforcement style, and is then looked at from two sides. Some tests export the project and
 * read the bars and their swept bodies back, in part through a second import. The others ask the
 * project's geometry for the bars, or have them numbered, without any file. Lengths are in
 * millimetres and the shared level lies at 3000, so heights taken from the model have to be
 * lowered by that much before they are compared with an element's own.
 */
#include "aecmath/Contours.h"
#include "ifc2x3/IfcFooting.h"
#include "ifc2x3/IfcMaterial.h"
#include "ifc2x3/IfcReinforcingBar.h"
#include "ifc2x3/IfcSweptDiskSolid.h"
#include "kernel/Arc.h"
#include "kernel/Contour3D.h"
#include "kernel/Line3D.h"
#include "model/activities/GabaritCalculator.h"
#include "model/core/StyleTypes.h"
#include "model/elements/Beam.h"
#include "model/elements/Column.h"
#include "model/elements/Level.h"
#include "model/elements/Roof.h"
#include "model/elements/SingleFooting.h"
#include "model/elements/Wall.h"
#include "model/elements/WallFooting.h"
#include "model/profiles/ParameterizedSectionProfile.h"
#include "model/profiles/SectionStyleDescription.h"
#include "model/reinforcement/Rebar.h"
#include "model/reinforcement/RebarGeometrySource.h"
#include "model/reinforcement/ReinforcementUnit.h"
#include "model/reinforcement/ReinforcementUnitStyle.h"
#include "model/reinforcement/ReinforcementUtils.h"
#include "refhost/ExportedFile.h"

#include <gtest/gtest.h>

#include <numbers>

using namespace aec;
using namespace aec::drawing;
using refhost::Project;
using namespace refhost::test;

namespace {

// GoogleTest makes a new one for each test, so a test starts with a project to which nothing but
// the level has been added.
struct Bars : testing::Test
{
    // Has to stay before the level, whose initializer already adds to the project; members are
    // initialized in the order of their declaration.
    Project project;
    std::uint32_t level = project.add<CLevel>([](CLevel& l) { l.setElevation(3000); });

    // Joins n points by n - 1 straight segments. The bend is given to both vertices of a segment,
    // so neighbours agree about the corner they share, and 0 leaves the corners sharp. Fewer than
    // two points give a path without segments.
    std::uint32_t addBar(const std::vector<MbCartPoint3D>& points, double diameter, double bend = 0)
    {
        return project.add<CRebar>([&](CRebar& rebar) {
            rebar.setLevelId(level);
            rebar.setStyleId(eStyleType::eReinforcementUnitStyle,
                             project.styles().getReinforcementUnitStyleId(diameter, 1, 1));
            CRebarBaselineData way;
            for (size_t i = 1; i < points.size(); ++i)
                way.append(RebarSegment(RebarVertex{points[i - 1], bend}, RebarVertex{points[i], bend}));
            CRebarGeometrySource(*project.getServices().rebarGeometryProvider, way).applyTo(rebar);
        });
    }
};

} // namespace

TEST_F(Bars, LeaveWithTheirAxisAndDiameter)
{
    // Three bars go in, and two are expected to come out: the one of negative diameter is left out
    // and doesn't stop the export of the others.
    addBar({{0, 0, 0}, {3000, 0, 0}}, 12);
    addBar({{0, 0, 0}, {1000, 0, 0}, {1000, 500, 0}}, 16, 20);
    addBar({{0, 0, 0}, {1000, 0, 0}}, -12); // out of a broken file
    const ExportedFile file(project);
    const auto bars = file.get<IfcReinforcingBar>();
    const auto disks = file.get<IfcSweptDiskSolid>();
    // Fatal, as the lines below take the first two entries by index.
    ASSERT_EQ(bars.size(), 2u);
    ASSERT_EQ(disks.size(), 2u);
    // The solid holds the radius, half of the 12 that the bar itself gives as its diameter. The
    // cross section follows from the same 6: 6 * 6 * pi = 36 pi, about 113.1.
    EXPECT_EQ(disks[0]->m_Radius->m_value, 6);
    EXPECT_EQ(bars[0]->m_NominalDiameter->m_value, 12);
    EXPECT_EQ(bars[0]->m_BarLength->m_value, 3000);
    EXPECT_NEAR(bars[0]->m_CrossSectionArea->m_value, 36 * std::numbers::pi, 1e-9);
    EXPECT_EQ(textOf(bars[0]->m_SteelGrade), L"B500");
    EXPECT_EQ(textOf(bars[0]->m_ObjectType), L"Rebar 12");
    // The axis is measured along its rounded corner: 1000 + 500, less 20 on each side of the
    // corner, plus a quarter circle of radius 20, which is 31.416. That makes 1491.416.
    EXPECT_NEAR(bars[1]->m_BarLength->m_value, 1491.416, 1e-3);
    EXPECT_EQ(file.findUnsetAttributes(), std::set<std::string>());
}

TEST_F(Bars, ShareTheBodyOfTheirShape)
{
    // A leg of 500 and a hook of 100 at a right angle to it. The directions decide only how the
    // shape lies in space, so hooks of one diameter are congruent.
    const auto addHook = [&](const MbCartPoint3D& at, const MbVector3D& along, const MbVector3D& up, double diameter) {
        addBar({at, at + along * 500, at + along * 500 + up * 100}, diameter, 20);
    };
    const MbVector3D x = MbVector3D::xAxis, y = MbVector3D::yAxis, z = MbVector3D::zAxis;
    // Three hooks of diameter 12 differ in place and direction alone and share one body. The
    // fourth lies exactly like the first but is thinner, so it needs another. Hence four bars and
    // two solids.
    addHook({0, 0, 0}, x, z, 12);
    addHook({900, 50, 70}, y, -z, 12);
    addHook({0, 0, 0}, -z, x, 12);
    addHook({0, 0, 0}, x, z, 10);
    const ExportedFile file(project);
    EXPECT_EQ(file.get<IfcReinforcingBar>().size(), 4u);
    EXPECT_EQ(file.get<IfcSweptDiskSolid>().size(), 2u);

    Project copy;
    importText(copy, file.text);
    // The boxes come in the order of getAll, and the loop below pairs them by index. The
    // comparison therefore also needs the import to keep the order of the bars.
    const auto boxes = [](const Project& from) {
        std::vector<MbCube> result;
        for (const CRebar* bar : from.getAll<CRebar>())
            result.push_back(calculateGabarit(*bar, from.objects()));
        return result;
    };
    const auto before = boxes(project), after = boxes(copy);
    ASSERT_EQ(after.size(), before.size());
    // Taken from the first bar, whose lower corner thus fits by construction. Its upper corner and
    // the other three bars show whether a shared body was put back in the right place and
    // direction.
    const MbVector3D shift = after[0].pmin - before[0].pmin; // imports move to the origin
    for (size_t i = 0; i < before.size(); ++i) {
        EXPECT_TRUE(aecmath::isEqual(after[i].pmin, before[i].pmin + shift, 1e-3)) << i;
        EXPECT_TRUE(aecmath::isEqual(after[i].pmax, before[i].pmax + shift, 1e-3)) << i;
    }
}

TEST_F(Bars, LieInTheElementsThatTheyReinforce)
{
    // The five elements stand apart along x, from the round wall near 0 to the beam at 18000, so
    // that a bar can be found in no more than one of them further down.
    const std::uint32_t wall = project.add<CWall>([&](CWall& w) {
        w.setLevelId(level);
        w.setGlobalBaseline(aecmath::ArcByCenter({0, 0}, {0, 5000}, {5000, 5000}, true));
        w.setReinforcementStyleId(2);
    });
    const std::uint32_t strip = project.add<CWallFooting>([&](CWallFooting& f) {
        f.setLevelId(level);
        f.setElevationOffset(-400);
        f.setGlobalBaseline(aecmath::LineSegment({8000, 0}, {9000, 2000}));
        f.setReinforcementStyleId(2);
    });
    const std::uint32_t pad = project.add<CSingleFooting>([&](CSingleFooting& f) {
        f.setLevelId(level);
        f.setPlacement(MbPlacement3D(MbCartPoint3D(12000, 0, 100)));
        f.setAttributes({{eAttribute::SingleFootingAngle, 90.}, {eAttribute::SingleFootingLowerWidth, 2000.}});
        f.setReinforcementStyleId(2);
    });
    // Registers a rectangular concrete section and hands back its id, which the column and the
    // beam take as their style.
    const auto section = [&](eStyleType type, double width, double height) {
        return project.styles().getSectionStyles(type).registerStyle(
            {getStyleTypeGuid(type), 0, L"Concrete",
             CParametrizedSectionProfile(aecmath::ProfileRectangleDesc{width, height})});
    };
    const std::uint32_t column = project.add<CColumn>([&](CColumn& c) {
        c.setLevelId(level);
        c.setStyleId(section(eStyleType::eColumnStyle, 300, 500));
        c.setPlacement(MbPlacement3D(MbCartPoint3D(15000, 0, 200)));
        c.setReinforcementStyleId(2);
    });
    const std::uint32_t beam = project.add<CBeam>([&](CBeam& b) {
        b.setLevelId(level);
        b.setStyleId(section(eStyleType::eBeamStyle, 200, 400));
        b.setBaseline3D(new MbLineSegment3D({18000, 0, 2000}, {18000, 4000, 2000}));
        b.setReinforcementStyleId(2);
    });
    const auto getBody = [&] { return project.geometry().findShapeGeometry(wall)->getPrimarySolid(); };
    // Holding the pointer keeps the solid alive during the export. Otherwise a new one might be
    // made at the same address and the comparison below would still succeed.
    const SPtr<const MbSolid> body = getBody();
    const ExportedFile file(project);
    EXPECT_EQ(getBody(), body); // the next export needn't make it again
    EXPECT_EQ(file.findUnsetAttributes(), std::set<std::string>());
    const auto footings = file.get<IfcFooting>();
    // The strip footing was added before the pad, and the file is expected to keep that order.
    ASSERT_EQ(footings.size(), 2u);
    EXPECT_TRUE(footings[0]->m_PredefinedType == IfcFootingTypeEnum::STRIP_FOOTING);
    EXPECT_TRUE(footings[1]->m_PredefinedType == IfcFootingTypeEnum::PAD_FOOTING);
    // The end of the test finds more than 10 bars in each of five elements, so 55 or more bars
    // make do with fewer than 20 bodies.
    EXPECT_LT(file.get<IfcSweptDiskSolid>().size(), 20u);

    // Every bar lies in one element, about 25 mm below its surface.
    Project copy;
    importText(copy, file.text);
    MbCube all, original;
    for (const std::uint32_t id : copy.objects().getAllIds())
        all |= calculateGabarit(*copy.objects().get(id), copy.objects());
    std::vector<std::pair<MbCube, int>> elements;
    // Keeps the box of each element with a count of its bars, starting at 0, and widens the common
    // box by it in the same step.
    for (const std::uint32_t id : {wall, strip, pad, column, beam})
        original |= elements.emplace_back(calculateGabarit(*project.objects().get(id), project.objects()), 0).first;
    // The import has moved everything, so the lower corners of both common boxes give the way
    // back. This works because the bars lie within the elements and don't widen the box.
    const MbVector3D back = original.pmin - all.pmin;
    for (const CRebar* rebar : copy.getAll<CRebar>()) {
        MbCube bar = calculateGabarit(*rebar, copy.objects());
        bar.Move(back);
        // A negative tolerance narrows the element's box by 24 on each side, slightly less than
        // the cover of 25. If both corners of the bar's box lie in there, so does the whole bar.
        const auto element = std::find_if(elements.begin(), elements.end(), [&](const auto& e) {
            return e.first.Contains(bar.pmin, -24) && e.first.Contains(bar.pmax, -24);
        });
        // Fatal, because the count below is reached through this iterator.
        ASSERT_NE(element, elements.end()) << bar.pmin.x << " " << bar.pmin.y << " " << bar.pmin.z << " to "
                                           << bar.pmax.x << " " << bar.pmax.y << " " << bar.pmax.z;
        ++element->second;
    }
    for (const auto& element : elements)
        EXPECT_GT(element.second, 10);
}

// Two metres from the start of a straight wall and of a round one, where the bars of both faces differ in length, and
// across the start of a full circle, which is measured from two metres before it.
TEST_F(Bars, KeepClearOfOpenings)
{
    const aecmath::CElement2D line = aecmath::LineSegment({0, 0}, {4000, 0});
    const aecmath::CElement2D arc = aecmath::ArcByCenter({2000, 0}, {0, 0}, {0, 2000}, true);
    const aecmath::CElement2D circle(new MbArc(2000));
    // Begins one radian earlier, which is 2000 along a circle of that radius. Its own start thus
    // lies away from the opening, and the distance along it doesn't jump from the full length to 0
    // there.
    const aecmath::CElement2D turnedCircle(new MbArc({0, 0}, 2000, -1, 2 * std::numbers::pi - 1, 1));
    for (const auto& [baseline, measure] : {std::pair(line, line), {arc, arc}, {circle, turnedCircle}}) {
        const MbCurve& way = *measure.curve();
        double middle = way.GetTMin();
        // Turns a length of 2000 into a parameter of the curve, which for an arc is an angle and
        // not a length.
        way.DistanceAlong(middle, 2000);
        const MbCartPoint place = way.PointOn(middle);
        const std::uint32_t wall = project.add<CWall>([&](CWall& w) {
            w.setLevelId(level);
            w.setThickness(400);
            w.setGlobalBaseline(baseline);
            w.setReinforcementStyleId(2);
        });
        project.addOpening({.point = {place.x, place.y, 0}, .supportWallId = wall},
                           {{.height = 2100, .width = 900}, eCuttingMode::Along});
        MbMatrix3D matrix;
        const auto units = project.geometry().getReinforcement(wall, matrix);
        ASSERT_EQ(units.size(), 1u);
        std::size_t besideIt = 0;
        for (const auto& item : units[0]->getItems(eReinforcementItemType::Bars))
            for (const auto& bar : item->getPlacedCurves())
                for (int i = 0; i <= 50; ++i) {
                    const double t = std::lerp(bar->GetTMin(), bar->GetTMax(), i / 50.);
                    const MbCartPoint3D point = bar->PointOn(t) * matrix;
                    const double along = way.CalculateLength(way.GetTMin(), way.PointProjection({point.x, point.y}));
                    // How far the point is from the opening, beside it or above it; the greater
                    // one counts, as being clear in one direction is enough. At 2600 along and
                    // 1000 above the level it is max(600 - 450, 1000 - 2100) = 150. Within the
                    // opening both are negative.
                    const double away = std::max(std::abs(along - 2000) - 450, point.z - 3000 - 2100);
                    EXPECT_GT(away, 25) << along << " " << point.z;
                    // Counts the sampled points between 25 and 45 from the opening, so that a wall
                    // whose bars stop much too early fails as well.
                    besideIt += away < 45;
                }
        EXPECT_GT(besideIt, 20u); // nor do they end far from it
    }
}

// A pyramid over 4 by 4 metres, through which both elements reach.
TEST_F(Bars, EndUnderRoofs)
{
    project.add<CRoof>([&](CRoof& roof) {
        roof.setLevelId(level);
        roof.setGlobalBaseline(aecmath::CElement2D(aecmath::createRectContour({0, 0, 4000, 4000})));
        roof.setSlopesInfo(std::vector(4, SlopeInfo{.oAngle = 45}));
    });
    const std::uint32_t wall = project.add<CWall>([&](CWall& w) {
        w.setLevelId(level);
        // Higher than the roof leaves room for: its top is 2000 above the level over the middle,
        // and 1000 over the centre of the column.
        w.setHeight(3000);
        w.setGlobalBaseline(aecmath::LineSegment({0, 2000}, {4000, 2000}));
        w.setReinforcementStyleId(2);
    });
    const std::uint32_t column = project.add<CColumn>([&](CColumn& c) {
        c.setLevelId(level);
        c.setPlacement(MbPlacement3D(MbCartPoint3D(2000, 1000, 0)));
        c.setReinforcementStyleId(2);
    });
    for (const std::uint32_t id : {wall, column}) {
        MbMatrix3D matrix;
        const auto units = project.geometry().getReinforcement(id, matrix);
        ASSERT_EQ(units.size(), 1u);
        double top = 0;
        for (const auto& bar : units[0]->getPlacedCurves(eReinforcementItemType::Bars))
            for (const int end : {1, 2}) {
                // The first placement brings the curve into the unit and the matrix brings the
                // unit into the model; the order matters.
                const MbCartPoint3D point = bar->GetLimitPoint(end) * units[0]->getPlacements()[0] * matrix;
                // With slopes of 45 degrees the roof rises by as much as the distance to the
                // nearest edge. Over (2000, 1000) that is 1000, so bars must end below 4000 there.
                const double roof = std::min({point.x, 4000 - point.x, point.y, 4000 - point.y});
                EXPECT_LT(point.z, 3000 + roof) << id << " " << point.x;
                top = std::max(top, point.z - 3000);
            }
        EXPECT_GT(top, id == wall ? 1600 : 700); // nor do they end far below
    }
}

// Styles are ordered by name without regard to case and with numbers read as numbers: a1, B2, B10.
// Within a style the longer bar comes first, so the two of a1 get 1 and 2, the one of B2 gets 3,
// and those of B10 get 4 and 5. Lengths that differ by 0.0000001 share a number.
TEST_F(Bars, AreNumberedByStyleAndLength)
{
    auto& styles = project.styles().getStyles<CReinforcementUnitStyle>();
    styles.addStyles({{12, CReinforcementUnitStyle(ReinforcementUnitType::Rebar, 12, L"B10")},
                      {13, CReinforcementUnitStyle(ReinforcementUnitType::Rebar, 13, L"B2")},
                      {14, CReinforcementUnitStyle(ReinforcementUnitType::Rebar, 14, L"a1")}});
    const auto makeItem = [&](std::uint32_t styleId, double length) {
        auto item = std::make_shared<CReinforcementUnitItem>(styles.getStyle(styleId));
        const MbLineSegment3D axis({0, 0, 0}, {length, 0, 0});
        item->setCurve(&axis);
        return item;
    };
    const struct
    {
        std::uint32_t styleId;
        double length;
        std::uint64_t number;
    } bars[] = {{12, 1200, 5}, {12, 1500, 4}, {13, 900, 3}, {14, 900, 1}, {14, 800, 2}, {12, 1500.0000001, 4}};
    const auto unit = std::make_shared<CReinforcementUnit>();
    const auto cage = std::make_shared<CReinforcementUnit>(0, ReinforcementUnitType::Cage);
    for (const auto& bar : bars)
        unit->addItem(eReinforcementItemType::Bars, makeItem(bar.styleId, bar.length));
    // Longer than the other bars of the first style, it would get number 1 if cages took part. It
    // is expected to keep 0 and to leave the others' numbers as they are.
    cage->addItem(eReinforcementItemType::Bars, makeItem(14, 5000));

    const std::shared_ptr<CReinforcementUnit> units[] = {unit, cage};
    numberBars(units, project.styles(), true);
    for (size_t i = 0; i < std::size(bars); ++i)
        EXPECT_EQ(unit->getItems(eReinforcementItemType::Bars)[i]->getNumber(), bars[i].number) << i;
    EXPECT_EQ(cage->getItems(eReinforcementItemType::Bars)[0]->getNumber(), 0u);
}
