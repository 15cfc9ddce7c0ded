#pragma once

#include "kernel/Surface.h"

#include <vector>

class MbContour;
class MbContourOnSurface;

// A piece of a surface: curve 0 is its outline, the others are holes, all given in the parameters of the surface. They
// keep their sense, as seen against the normal, when the surface is mirrored.
class MbCurveBoundedSurface final : public MbSurface
{
public:
    MbCurveBoundedSurface(SPtr<MbSurface> surface, std::vector<SPtr<MbContour>> contours);
    MbCurveBoundedSurface(const MbCurveBoundedSurface& other);
    ~MbCurveBoundedSurface() override;

    SPtr<MbCurveBoundedSurface> Duplicate() const { return Clone(); }

    const SPtr<MbSurface>& GetSurface() const { return m_surface; }
    size_t GetCurvesCount() const { return m_contours.size(); }
    SPtr<MbContourOnSurface> GetCurve(size_t index) const;
    const std::vector<SPtr<MbContour>>& GetContours() const { return m_contours; }

    MbeSpaceType IsA() const override { return st_CurveBoundedSurface; }
    MbMatrix TransformParameters(const MbMatrix3D& matrix) override;
    bool IsSame(const MbSurface& other, double accuracy = Math::LengthEps) const override;
    void AddYourGabaritMtr(MbCube& cube, const MbMatrix3D& matrix) const override;
    MbCartPoint3D PointOn(const MbCartPoint& uv) const override { return m_surface->PointOn(uv); }
    std::pair<MbVector3D, MbVector3D> FirstDer(const MbCartPoint& uv) const override { return m_surface->FirstDer(uv); }
    MbCartPoint PointProjection(const MbCartPoint3D& p) const override { return m_surface->PointProjection(p); }
    std::optional<MbPlacement3D> GetPlanePlacement() const override { return m_surface->GetPlanePlacement(); }

protected:
    MbCurveBoundedSurface* Clone() const override { return new MbCurveBoundedSurface(*this); }

private:
    SPtr<MbSurface> m_surface;
    std::vector<SPtr<MbContour>> m_contours;
};
