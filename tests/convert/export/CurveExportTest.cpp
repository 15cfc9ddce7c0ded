/*
 * Writes curves, contours and profiles of the kernel into the fixture's context and reads the
 * entities back with the importers, without a STEP file in between. Geometry is compared after the
 * round trip, by points, boxes, lengths or areas, while the entity class is checked on the written
 * side, because a shape can also survive in a class that says less about it. Further tests look at
 * the transition codes between segments and at outlines that are refused.
 */
#include "convert/ExportFixture.h"
#include "convert/Outlines.h"
#include "convert/export/geometry/IfcContourExporter.h"
#include "convert/export/geometry/IfcCurveExporter.h"
#include "convert/export/geometry/IfcProfileDefExporter.h"
#include "convert/import/geometry/IfcContourImporter.h"
#include "convert/import/geometry/IfcCurveImporter.h"
#include "convert/import/geometry/IfcProfileDefImporter.h"
#include "ifc2x3/IfcArbitraryProfileDefWithVoids.h"
#include "ifc2x3/IfcCartesianTransformationOperator2DnonUniform.h"
#include "ifc2x3/IfcCompositeCurve.h"
#include "ifc2x3/IfcCompositeCurveSegment.h"
#include "ifc2x3/IfcCompositeProfileDef.h"
#include "ifc2x3/IfcParameterizedProfileDef.h"
#include "kernel/Contour3D.h"
#include "kernel/Hermit.h"
#include "kernel/Region.h"
#include "kernel/SurfaceCurve.h"

using namespace aec;
using namespace aec::test;

namespace {

struct CurveExport : testing::Test, ExportFixture
{
    // Composite curves have an importer of their own; the others go to the general one. Curves in
    // space do not come through here but use convert3D directly.
    SPtr<MbCurve> readCurve(const IfcCurve& curve) const
    {
        if (curve.m_entity_enum == IFCCOMPOSITECURVE)
            return CIfcContourImporter::convert(curve, context.getMeasureFactors());
        return ifc::CIfcCurveImporter::convert(curve, context.getMeasureFactors());
    }
};

} // namespace

// What is written reads back as the same curve, in the plane and in a plane of space.
TEST_F(CurveExport, KeepsCurves)
{
    const MbPlacement turned({300, -200}, 2.0), mirrored({5, 5}, MbDirection(1.0), true);
    // The arc over the seam runs from 6 to 8 and passes 2 pi, about 6.28. Reduced to one turn, its
    // end would be 1.72 and lie before its start, so the ends alone do not say which part of the
    // circle is meant.
    const struct
    {
        const char* name;
        SPtr<MbCurve> curve;
        IfcPPEntityEnum ifcClass;
    } cases[] = {
        {"segment", new MbLineSegment({1, 2}, {3, 4}), IFCPOLYLINE},
        {"circle", new MbArc({10, 20}, 30), IFCCIRCLE},
        {"ellipse", new MbArc(30, 20, turned), IFCELLIPSE},
        {"arc", new MbArc({10, 20}, 30, 0.5, 1.5, 1), IFCTRIMMEDCURVE},
        {"clockwise arc", new MbArc({10, 20}, 30, 0.5, -1.5, -1), IFCTRIMMEDCURVE},
        {"arc over the seam", new MbArc({10, 20}, 30, 6, 8, 1), IFCTRIMMEDCURVE},
        {"piece of an ellipse", new MbArc(30, 20, turned, 0.5, 4, 1), IFCTRIMMEDCURVE},
        {"mirrored piece of an ellipse", new MbArc(30, 20, mirrored, 0.5, 4, 1), IFCTRIMMEDCURVE},
        {"contour of one circle", makeCircle(10, 30), IFCCIRCLE},
        {"contour", makeHook(), IFCCOMPOSITECURVE},
    };
    // The axes are perpendicular, as 1 * 2 + 1 * 0 + 2 * (-1) = 0, and their plane is tilted
    // against all three coordinate planes, so a mixed-up coordinate shows.
    const MbPlacement3D slope(MbCartPoint3D(10, 20, 30), MbVector3D(1, 1, 2), MbVector3D(2, 0, -1));
    for (const auto& [name, curve, ifcClass] : cases) {
        const auto written = ifc::CIfcCurveExporter::convert(context, *curve);
        const SPtr<MbCurve> read = readCurve(*written);
        const SPtr<MbCurve3D> inSpace = MakeCurve3D(*curve, slope);
        const auto written3D = ifc::CIfcCurveExporter::convert(context, *inSpace);
        const SPtr<MbCurve3D> read3D = ifc::CIfcCurveImporter::convert3D(*written3D, context.getMeasureFactors());
        EXPECT_EQ(written->m_entity_enum, ifcClass) << name;
        EXPECT_EQ(written3D->m_entity_enum, ifcClass) << name;
        for (const double part : {0.0, 0.1, 0.5, 0.9, 1.0}) {
            // Takes a fraction of each curve's own range, since the read curve may count its
            // parameter differently. Start and direction still have to agree: a reversed arc would
            // already be off at 0.0.
            const auto at = [part](const auto& c) {
                return c.PointOn(c.GetTMin() + part * (c.GetTMax() - c.GetTMin()));
            };
            EXPECT_LT(at(*read).DistanceToPoint(at(*curve)), 1e-5) << name << " at " << part;
            EXPECT_LT(at(*read3D).DistanceToPoint(at(*inSpace)), 1e-5) << name << " in space at " << part;
        }
    }
}

// Files have no free curves. A corrugated edge crosses its middle line at regular places.
TEST_F(CurveExport, FollowsWaves)
{
    // The wave is zero at each multiple of pi, and samples at equal steps can hit just these
    // places: 8 steps over 4 waves see sin(0), sin(pi), sin(2 pi) and so on, which would make a
    // straight line. The box of the read curve shows whether the crests are still there.
    for (const int waves : {1, 2, 3, 4, 8, 16}) {
        const SPtr<MbCurve> wave = MbHermit::Follow(
            [](double t) {
                return MbHermit::Sample{{100 * t, 35 * std::sin(t)}, {100, 35 * std::cos(t)}};
            },
            0, 2 * pi * waves);
        const MbRect box = readCurve(*ifc::CIfcCurveExporter::convert(context, *wave))->GetGabarit();
        EXPECT_NEAR(box.bottom, -35, 0.1) << waves;
        EXPECT_NEAR(box.top, 35, 0.1) << waves;
    }
}

TEST_F(CurveExport, SaysHowSegmentsJoin)
{
    using Code = IfcTransitionCode;
    // Each code tells how a segment meets the next. The hook's lines and half circle share their
    // direction where they touch but not their curvature, 0 against 1/50, and its last segment has
    // no next one. The rectangle's last side meets the first, so its four corners count alike. A
    // circle takes two segments, which agree in direction and curvature at both joins.
    const struct
    {
        const char* name;
        SPtr<MbContour> contour;
        std::vector<Code::Value> transitions;
    } cases[] = {
        {"open", makeHook(), {Code::CONTSAMEGRADIENT, Code::CONTSAMEGRADIENT, Code::DISCONTINUOUS}},
        {"closed", makeRectangle(0, 0, 10, 20), std::vector(4, Code::CONTINUOUS)},
        {"circle", makeCircle(0, 10), std::vector(2, Code::CONTSAMEGRADIENTSAMECURVATURE)},
    };
    for (const auto& [name, contour, transitions] : cases) {
        std::vector<Code::Value> written;
        for (const auto& segment : ifc::CIfcContourExporter::exportCompositeCurve(context, *contour)->m_Segments)
            written.push_back(segment->m_Transition->m_enum);
        EXPECT_EQ(written, transitions) << name;
    }
    // An empty contour gives null rather than a curve without segments.
    EXPECT_EQ(ifc::CIfcContourExporter::exportCompositeCurve(context, MbContour()), nullptr);
}

// A circle round a cylinder that lies on its side.
TEST_F(CurveExport, FollowsCylinders)
{
    const MbPlacement3D lying(MbCartPoint3D(0, 0, 500), MbVector3D::xAxis);
    const SPtr<MbSurface> cylinder = MbCurvedSurface::Cylinder(lying, 100);
    // In the cylinder's parameters this line goes once round at 70 along the axis. In space it is
    // a circle of radius 100 at x = 70, with a length of 200 pi and its top at z = 500 + 100.
    const SPtr<MbContour> round = new MbContour(SPtr<MbCurve>(new MbLineSegment({0, 70}, {2 * pi, 70})));
    const auto written = ifc::CIfcCurveExporter::convert(context, MbContourOnSurface(round, cylinder));
    const auto read = ifc::CIfcCurveImporter::convert3D(*written, context.getMeasureFactors());
    EXPECT_NEAR(read->GetMetricLength(), 200 * pi, 1e-4);
    EXPECT_NEAR(read->GetGabarit().pmin.x, 70, 1e-6);
    EXPECT_NEAR(read->GetGabarit().pmax.x, 70, 1e-6);
    EXPECT_NEAR(read->GetGabarit().pmax.z, 600, 1e-6);
}

TEST_F(CurveExport, KeepsProfiles)
{
    using Exporter = CIfcProfileDefExporter;
    const MbPlacement turned({300, -200}, 2.0);
    const SPtr<const MbRegion> hollow = new MbRegion({makeRectangle(0, 0, 100, 50), makeRectangle(10, 10, 20, 20)});
    const SPtr<const MbRegion> disk = new MbRegion(makeCircle(500, 10));
    const SPtr<const MbRegion> both[] = {hollow, disk};
    const auto twice = ifc::createIfcCartesianTransformationOperator2DnonUniform(context, turned, 2, 2);
    const auto areaOf = [](const SPtr<MbContour>& outline) { return std::abs(outline->GetArea()); };
    // The areas follow from the dimensions. The rounded rectangle loses a square of 100 less a
    // circle of radius 50, or 2500 * (4 - pi). Ellipses are given by their full widths, so 300 by
    // 200 is pi * 150 * 100. The polygon consists of 40 triangles of 10 * 10 * sin(2 pi / 40) / 2,
    // the enlarged 4 by 2 is 8 by 4, and the hollow region is 100 * 50 - 20 * 20.
    const struct
    {
        const char* name;
        std::shared_ptr<IfcProfileDef> profile;
        IfcPPEntityEnum ifcClass;
        double area;
    } cases[] = {
        {"rectangle", Exporter::exportRectangleProfile(context, {400, 200}, turned), IFCRECTANGLEPROFILEDEF, 80000},
        {"rounded rectangle", Exporter::exportRoundedRectangleProfile(context, {100, 200}, 50, turned),
         IFCROUNDEDRECTANGLEPROFILEDEF, 20000 - 2500 * (4 - pi)},
        {"round ellipse", Exporter::exportEllipseProfile(context, {300, 300}, turned), IFCCIRCLEPROFILEDEF, 22500 * pi},
        {"ellipse", Exporter::exportEllipseProfile(context, {300, 200}, turned), IFCELLIPSEPROFILEDEF, 15000 * pi},
        {"T", Exporter::exportTShapeProfile(context, {}, turned), IFCTSHAPEPROFILEDEF,
         areaOf(aecmath::createTShapeContour({}))},
        {"I", Exporter::exportIShapeProfile(context, {}, turned), IFCISHAPEPROFILEDEF,
         areaOf(aecmath::createIShapeContour({}))},
        {"L", Exporter::exportLShapeProfile(context, {}, turned), IFCLSHAPEPROFILEDEF,
         areaOf(aecmath::createLShapeContour({}))},
        {"U", Exporter::exportUShapeProfile(context, {}, turned), IFCUSHAPEPROFILEDEF,
         areaOf(aecmath::createUShapeContour({}))},
        {"trapezium", Exporter::exportTrapeziumProfile(context, {}, turned), IFCTRAPEZIUMPROFILEDEF, 75000},
        {"outline", Exporter::exportContourProfile(context, *makeRectangle(0, 0, 7, 5)), IFCARBITRARYCLOSEDPROFILEDEF,
         35},
        {"long outline", Exporter::exportContourProfile(context, *makePolygon(40, 10)), IFCARBITRARYCLOSEDPROFILEDEF,
         20 * 100 * std::sin(2 * pi / 40)},
        {"enlarged", Exporter::exportDerivedProfile(context, Exporter::exportRectangleProfile(context, {4, 2}), twice),
         IFCDERIVEDPROFILEDEF, 32},
        {"circle", Exporter::exportContourProfile(context, *makeCircle(7, 5)), IFCCIRCLEPROFILEDEF, 25 * pi},
        {"region with a hole", Exporter::exportRegionsProfile(context, {&hollow, 1}), IFCARBITRARYPROFILEDEFWITHVOIDS,
         4600},
        {"two regions", Exporter::exportRegionsProfile(context, both), IFCCOMPOSITEPROFILEDEF, 4600 + 100 * pi},
    };
    for (const auto& [name, profile, ifcClass, area] : cases) {
        // Two regions are written as one profile, so the areas of what is read are added up. An
        // area says nothing of where a profile lies; the trapezium below is compared by its
        // centre.
        double readArea = 0;
        for (const auto& region :
             CIfcProfileDefImporter::importIfcProfileAsRegions(*profile, context.getMeasureFactors()))
            readArea += region->GetArea();
        EXPECT_EQ(profile->m_entity_enum, ifcClass) << name;
        EXPECT_NEAR(readArea, area, 1e-3) << name;
    }

    // Files have the origin of a trapezium elsewhere.
    const auto trapezium = Exporter::exportTrapeziumProfile(context, {300, 200, 100, -50}, MbPlacement({300, -200}, 0));
    const auto read = CIfcProfileDefImporter::importIfcProfileAsContour(*trapezium, context.getMeasureFactors());
    // The shift between the two origins has to be undone on reading, which puts the centre back on
    // the placement's origin.
    EXPECT_EQ(read->GetGabarit().GetCenter(), MbCartPoint(300, -200));
}

TEST_F(CurveExport, RefusesOutlinesThatEncloseNoArea)
{
    // The sides of the bow cross at (5, 5), and its two lobes of area 25 run in opposite
    // directions, so they cancel. The hook is not closed.
    const MbCartPoint bow[] = {{0, 0}, {10, 10}, {10, 0}, {0, 10}};
    for (const SPtr<MbContour>& contour : {makeHook(), MbContour::Polyline(bow, true)})
        EXPECT_THROW(CIfcProfileDefExporter::exportContourProfile(context, *contour), std::runtime_error);
    // A radius of 60 is more than half the shorter side, whichever side comes first; the 50 in
    // KeepsProfiles is exactly half and passes.
    for (const aecmath::ProfileRectangleDesc& desc : {aecmath::ProfileRectangleDesc{100, 200}, {200, 100}})
        EXPECT_THROW(CIfcProfileDefExporter::exportRoundedRectangleProfile(context, desc, 60), std::runtime_error);
}
