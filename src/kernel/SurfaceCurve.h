#pragma once

#include "kernel/Curve3D.h"
#include "kernel/Surface.h"

class MbContour;

// A plane curve in the parameters of a surface, seen as a curve in space with the same parameters.
class MbSurfaceCurve : public MbCurve3D
{
public:
    MbSurfaceCurve(SPtr<MbCurve> curve, SPtr<MbSurface> surface);
    MbSurfaceCurve(const MbSurfaceCurve& other);

    SPtr<MbSurfaceCurve> Duplicate() const { return Clone(); }

    const SPtr<MbCurve>& GetCurve() const { return m_curve; }
    const SPtr<MbSurface>& GetSurface() const { return m_surface; }

    MbeSpaceType IsA() const override { return st_SurfaceCurve; }
    void Transform(const MbMatrix3D& matrix) override;
    bool IsSame(const MbCurve3D& other, double accuracy = Math::LengthEps) const override;
    void AddYourGabaritMtr(MbCube& cube, const MbMatrix3D& matrix) const override;
    double GetTMin() const override { return m_curve->GetTMin(); }
    double GetTMax() const override { return m_curve->GetTMax(); }
    bool IsClosed() const override;
    bool IsStraight() const override;
    MbCartPoint3D PointOn(double t) const override { return m_surface->PointOn(m_curve->PointOn(t)); }
    MbVector3D FirstDer(double t) const override;
    MbVector3D SecondDer(double t) const override;
    double CalculateLength(double t1, double t2) const override;
    bool DistanceAlong(double& t, double length, int sense = 1) const override;
    double NearPointProjection(const MbCartPoint3D& point, bool extended = false) const override;
    std::optional<MbPlaneCurve> GetPlaneCurve() const override; // of a curve on a plane
    SPtr<MbCurve> GetProjection(const MbPlacement3D& placement) const override;
    void Inverse() override { m_curve->Inverse(); }
    SPtr<MbCurve3D> Trimmed(double t1, double t2, int sense = 1) const override;

protected:
    MbSurfaceCurve* Clone() const override { return new MbSurfaceCurve(*this); }

private:
    SPtr<MbCurve> m_curve;
    SPtr<MbSurface> m_surface;
};

// A whole contour on a surface: the boundary of a face.
class MbContourOnSurface final : public MbSurfaceCurve
{
public:
    MbContourOnSurface(SPtr<MbContour> contour, SPtr<MbSurface> surface);

    SPtr<MbContourOnSurface> Duplicate() const { return Clone(); }

    const MbContour& GetContour() const;

    // The corners of a boundary with straight edges, the first again at the end when it is closed. Curved edges are
    // split so that no chord leaves them by more than the sag.
    std::vector<MbCartPoint3D> CalculatePolygon(double sag = 1.0) const;

    MbeSpaceType IsA() const override { return st_ContourOnSurface; }

protected:
    MbContourOnSurface* Clone() const override { return new MbContourOnSurface(*this); }
};

// Carries a space curve along a direction onto a flat surface, which counts as unbounded. Null when the surface is
// curved, when its plane holds the direction, or when only a point arrives.
SPtr<MbSurfaceCurve> ProjectionCurve(const MbSurface& surface, const MbCurve3D& curve, const MbVector3D& direction);
