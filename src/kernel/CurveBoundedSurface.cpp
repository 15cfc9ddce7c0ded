/*
 * Handles a surface cut to a region by contours drawn in its parameter plane. The contours only
 * mean something together with the surface's parameters, so a copy duplicates both and a
 * transformation changes both. Comparison and bounding box work in space, on the contours laid
 * onto the surface by GetCurve.
 */
#include "kernel/CurveBoundedSurface.h"

#include "kernel/Contour.h"
#include "kernel/SurfaceCurve.h"

MbCurveBoundedSurface::MbCurveBoundedSurface(SPtr<MbSurface> surface, std::vector<SPtr<MbContour>> contours)
    : m_surface(std::move(surface)), m_contours(std::move(contours))
{}

MbCurveBoundedSurface::MbCurveBoundedSurface(const MbCurveBoundedSurface& other)
    : MbSurface(other), m_surface(other.m_surface->Duplicate()), m_contours(other.m_contours)
{
    // The copied vector still points to the other surface's contours, which TransformParameters
    // changes in place; without duplicates, moving one surface would disturb the other.
    for (auto& contour : m_contours)
        contour = contour->Duplicate();
}

MbCurveBoundedSurface::~MbCurveBoundedSurface() = default;

SPtr<MbContourOnSurface> MbCurveBoundedSurface::GetCurve(size_t index) const
{
    return new MbContourOnSurface(m_contours[index], m_surface);
}

MbMatrix MbCurveBoundedSurface::TransformParameters(const MbMatrix3D& matrix)
{
    const MbMatrix change = m_surface->TransformParameters(matrix);
    for (const auto& contour : m_contours) {
        contour->Transform(change);
        // A mirrored parameter plane turns counter-clockwise contours clockwise; reversing them
        // keeps their sense.
        if (change.Determinant() < 0)
            contour->Inverse();
    }
    return change;
}

bool MbCurveBoundedSurface::IsSame(const MbSurface& other, double accuracy) const
{
    if (other.IsA() != st_CurveBoundedSurface)
        return false;
    const auto& bounded = static_cast<const MbCurveBoundedSurface&>(other);
    if (!m_surface->IsSame(*bounded.m_surface, accuracy) || m_contours.size() != bounded.m_contours.size())
        return false;
    for (size_t i = 0; i < m_contours.size(); ++i) {
        const SPtr<MbContourOnSurface> own = GetCurve(i), theirs = bounded.GetCurve(i);
        const double end = own->GetTMax();
        if (end != theirs->GetTMax())
            return false;
        // Half steps meet each joint and the middle parameter of each segment: three segments give
        // the seven values 0, 0.5 up to 3.
        for (double t = 0; t <= end; t += 0.5)
            if (!own->PointOn(t).IsSame(theirs->PointOn(t), accuracy))
                return false;
    }
    return true;
}

void MbCurveBoundedSurface::AddYourGabaritMtr(MbCube& cube, const MbMatrix3D& matrix) const
{
    if (m_contours.empty())
        return;
    GetCurve(0)->AddYourGabaritMtr(cube, matrix);
    if (GetPlanePlacement())
        return;
    // A curved face can bulge out between its edges.
    constexpr int steps = 32;
    const MbRect rect = m_contours.front()->GetGabarit();
    for (int i = 0; i <= steps; ++i)
        for (int k = 0; k <= steps; ++k) {
            const MbCartPoint uv(rect.left + rect.Width() * i / steps, rect.bottom + rect.Height() * k / steps);
            // Points on the contour can be left out here, as the edge is already in the box.
            if (m_contours.front()->PointLocation(uv) == loc_InItem)
                cube |= PointOn(uv) * matrix;
        }
}
