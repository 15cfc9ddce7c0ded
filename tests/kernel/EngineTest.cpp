/*
 * Sends curves and surfaces to Open CASCADE and back and checks that they still lie in the same
 * place. Curves are compared at equal shares of their length, so their parameters are free to run
 * differently. Surfaces are compared at equal parameters, so there the parameters have to survive
 * as well.
 */
#include "kernel/Engine.h"

#include "kernel/Arc3D.h"
#include "kernel/Hermit.h"
#include "kernel/Line3D.h"
#include "kernel/Surface.h"

#include <Geom_Curve.hxx>
#include <Geom_Surface.hxx>
#include <gtest/gtest.h>

#include <numbers>

using std::numbers::pi;

// What goes to the engine and comes back is the same curve, and the engine sees it where we do.
TEST(Engine, UnderstandsOurCurves)
{
    // The two vectors are neither of unit length nor at right angles, so a mix-up of axes can't
    // hide.
    const MbPlacement3D tilted(MbVector3D(1, 2, 0), MbVector3D(0, 1, 5), MbCartPoint3D(7, 8, 9));
    const SPtr<MbHermit> wave = MbHermit::Create({0, 100}, {{0, 0}, {100, 0}}, {{1, 1}, {1, -2}});
    const struct
    {
        const char* what;
        SPtr<MbCurve3D> curve;
    } cases[] = {
        {"a segment", new MbLineSegment3D({1, 2, 3}, {4, 6, 3})},
        {"an arc", new MbArc3D(MbArc({0, 0}, {10, 0}, {0, 10}, -1), tilted)},
        {"a wide ellipse", new MbArc3D(MbArc(30, 10, MbPlacement(), 1, 4, 1), tilted)},
        {"a high ellipse", new MbArc3D(MbArc(10, 30, MbPlacement(), 1, 4, 1), tilted)},
        {"a spline", MakeCurve3D(*wave, tilted)},
    };
    for (const auto& c : cases) {
        double first = 0, last = 0;
        // ToEngine also sets first and last, the range that FromEngine needs to cut the curve out
        // again. Open CASCADE wants an ellipse's major radius first, which the high ellipse, 10 by
        // 30, doesn't offer.
        const Handle(Geom_Curve) sent = engine::ToEngine(*c.curve, first, last);
        ASSERT_FALSE(sent.IsNull()) << c.what;
        for (const bool reversed : {false, true}) {
            const SPtr<MbCurve3D> back = engine::FromEngine(sent, first, last, reversed);
            const SPtr<MbCurve3D> own = c.curve->Duplicate();
            if (reversed)
                own->Inverse();
            EXPECT_NEAR(back->GetMetricLength(), own->GetMetricLength(), 1e-3) << c.what;
            // The share 0.3 isn't symmetrical, so a curve returned in the wrong direction shows up
            // there.
            for (const double part : {0.0, 0.3, 1.0}) {
                double t1 = back->GetTMin(), t2 = own->GetTMin();
                back->DistanceAlong(t1, part * back->GetMetricLength());
                own->DistanceAlong(t2, part * own->GetMetricLength());
                EXPECT_TRUE(back->PointOn(t1).IsSame(own->PointOn(t2), 1e-3))
                    << c.what << ' ' << reversed << ' ' << part;
            }
        }
    }
}

TEST(Engine, UnderstandsOurSurfaces)
{
    const MbPlacement3D tilted(MbVector3D(1, 2, 0), MbVector3D(0, 1, 5), MbCartPoint3D(7, 8, 9));
    const SPtr<MbSurface> surfaces[] = {new MbPlane(tilted), MbCurvedSurface::Cylinder(tilted, 25)};
    for (const auto& surface : surfaces) {
        const SPtr<MbSurface> back = engine::FromEngine(engine::ToEngine(*surface));
        EXPECT_EQ(back->IsA(), surface->IsA());
        EXPECT_TRUE(back->PointOn({1, 20}) == surface->PointOn({1, 20}));
        // Equal normals show that the surface hasn't been turned inside out.
        EXPECT_TRUE(back->Normal({1, 20}) == surface->Normal({1, 20}));
        EXPECT_NEAR(back->PointProjection(surface->PointOn({1, 20})).y, 20, 1e-7);
    }
}
