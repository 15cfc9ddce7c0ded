/*
 * Carries curves from a plane into space and back. On the way out, the curve's type picks a
 * matching space curve, or a plane surface with the curve on it when there is none. On the way
 * back, the projection is rebuilt from sampled points and derivatives.
 */
#include "kernel/Arc3D.h"
#include "kernel/Contour.h"
#include "kernel/Contour3D.h"
#include "kernel/Hermit.h"
#include "kernel/Line.h"
#include "kernel/Line3D.h"
#include "kernel/SurfaceCurve.h"

SPtr<MbCurve3D> MakeCurve3D(const MbCurve& curve, const MbPlacement3D& placement)
{
    SPtr<MbCurve3D> result;
    switch (curve.IsA()) {
    case pt_Line: {
        const auto& line = static_cast<const MbLine&>(curve);
        result = new MbLine3D(placement.PointOn(line.GetOrigin()), placement.VectorOn(line.GetDirection()));
        break;
    }
    case pt_LineSegment:
        result = new MbLineSegment3D(static_cast<const MbLineSegment&>(curve), placement);
        break;
    case pt_Arc:
        result = new MbArc3D(static_cast<const MbArc&>(curve), placement);
        break;
    case pt_Contour: {
        std::vector<SPtr<MbCurve3D>> segments;
        // Each segment goes through this function again, so it keeps its own name and may be of
        // any type.
        for (const auto& segment : static_cast<const MbContour&>(curve).GetSegments())
            segments.push_back(MakeCurve3D(*segment, placement));
        result = new MbContour3D(std::move(segments));
        break;
    }
    default: {
        // A plane has no scale; what the placement scales goes into the curve.
        const MbPlacement3D plane(placement.GetAxisX(), placement.GetAxisY(), placement.GetOrigin());
        // Both placements share an origin, so only the scale is left in the axes and the shift can
        // be zero.
        const MbMatrix3D local = placement.GetMatrixToPlace(plane);
        SPtr<MbCurve> copy = curve.Duplicate();
        copy->Transform(MbMatrix({local.axisX.x, local.axisX.y}, {local.axisY.x, local.axisY.y}, {}));
        result = new MbSurfaceCurve(std::move(copy), new MbPlane(plane));
        break;
    }
    }
    result->SetCurveName(curve.GetCurveName());
    return result;
}

SPtr<MbCurve> FollowProjection(const MbCurve3D& curve, const MbPlacement3D& placement)
{
    const MbMatrix3D into = placement.GetMatrixInto();
    const auto at = [&](double t) {
        const MbCartPoint3D p = curve.PointOn(t) * into;
        // The matrix is linear, so the turned derivative is also the derivative of the projected
        // point.
        const MbVector3D v = curve.FirstDer(t) * into;
        return MbHermit::Sample{{p.x, p.y}, {v.x, v.y}};
    };
    SPtr<MbCurve> result = MbHermit::Follow(at, curve.GetTMin(), curve.GetTMax());
    result->SetCurveName(curve.GetCurveName());
    // A curve seen end on shrinks to nothing, which gives null.
    return result->IsDegenerate() ? nullptr : result;
}
