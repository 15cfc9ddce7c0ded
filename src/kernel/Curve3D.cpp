#include "kernel/Curve3D.h"

#include "kernel/Arc3D.h"
#include "kernel/Contour.h"
#include "kernel/Contour3D.h"
#include "kernel/Hermit.h"
#include "kernel/Line.h"
#include "kernel/Line3D.h"
#include "kernel/Numeric.h"
#include "kernel/SurfaceCurve.h"

void MbSpaceItem::Move(const MbVector3D& v)
{
    MbMatrix3D matrix;
    matrix.Move(v);
    Transform(matrix);
}

void MbSpaceItem::Rotate(const MbAxis3D& axis, double angle)
{
    MbMatrix3D matrix;
    matrix.Rotate(axis, angle);
    Transform(matrix);
}

MbCube MbSpaceItem::GetGabarit() const
{
    MbCube cube;
    AddYourGabaritTo(cube);
    return cube;
}

MbVector3D MbCurve3D::Tangent(double t) const
{
    MbVector3D tangent = FirstDer(t);
    tangent.Normalize();
    return tangent;
}

double MbCurve3D::Curvature(double t) const
{
    const MbVector3D first = FirstDer(t);
    const double speed = first.Length();
    return speed > 0 ? (first | SecondDer(t)).Length() / (speed * speed * speed) : 0;
}

double MbCurve3D::CalculateLength(double t1, double t2) const
{
    return std::abs(numeric::Integrate([this](double t) { return FirstDer(t).Length(); }, t1, t2));
}

bool MbCurve3D::DistanceAlong(double& t, double length, int sense) const
{
    return numeric::WalkAlong(*this, t, sense > 0 ? length : -length);
}

double MbCurve3D::NearPointProjection(const MbCartPoint3D& point, bool) const
{
    return numeric::NearestParameter(*this, GetTMin(), GetTMax(), point, 64);
}

std::optional<MbPlacement3D> MbCurve3D::GetPlacement() const
{
    const auto plane = GetPlaneCurve();
    return plane ? std::optional(plane->placement) : std::nullopt;
}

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
        for (const auto& segment : static_cast<const MbContour&>(curve).GetSegments())
            segments.push_back(MakeCurve3D(*segment, placement));
        result = new MbContour3D(std::move(segments));
        break;
    }
    default: {
        // A plane has no scale; what the placement scales goes into the curve.
        const MbPlacement3D plane(placement.GetAxisX(), placement.GetAxisY(), placement.GetOrigin());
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
        const MbVector3D v = curve.FirstDer(t) * into;
        return MbHermit::Sample{{p.x, p.y}, {v.x, v.y}};
    };
    SPtr<MbCurve> result = MbHermit::Follow(at, curve.GetTMin(), curve.GetTMax());
    result->SetCurveName(curve.GetCurveName());
    return result->IsDegenerate() ? nullptr : result;
}
