#pragma once

#include "kernel/Contour.h"

// A piece of the plane: contour 0 is its outline, the others are holes.
class MbRegion final : public MbPlaneItem
{
public:
    MbRegion() = default;
    explicit MbRegion(SPtr<MbContour> outline, bool same = true); // same: the contour itself, else a copy
    explicit MbRegion(std::vector<SPtr<MbContour>> contours, bool same = true);
    MbRegion(const MbRegion& other);

    SPtr<MbRegion> Duplicate() const { return Clone(); }

    size_t GetContoursCount() const { return m_contours.size(); }
    const SPtr<MbContour>& GetContour(size_t index) const { return m_contours[index]; }
    const std::vector<SPtr<MbContour>>& GetContours() const { return m_contours; }
    SPtr<MbContour> GetOutContour() const { return m_contours.empty() ? nullptr : m_contours.front(); }

    // The outline less the holes, whichever way they run.
    double GetArea() const;
    MbCartPoint GetWeightCentre() const;
    MbeLocation PointLocation(const MbCartPoint& point, double eps = Math::LengthEps) const;

    // Turns the outline counter-clockwise and the holes clockwise.
    void SetCorrect();

    MbePlaneType IsA() const override { return pt_Region; }
    void Transform(const MbMatrix& matrix) override;
    bool IsSame(const MbPlaneItem& other, double accuracy = Math::LengthEps) const override;
    void AddYourGabaritMtr(MbRect& rect, const MbMatrix& matrix) const override;

protected:
    MbRegion* Clone() const override { return new MbRegion(*this); }

private:
    std::vector<SPtr<MbContour>> m_contours;
};

// Union, difference or intersection of two sets of regions. The parts of each set may overlap. Arcs stay arcs, segments
// keep their names. The answer is a set of separate regions, outlines counter-clockwise and holes clockwise; it is
// empty when nothing is left.
std::vector<SPtr<MbRegion>> BooleanRegions(std::span<const SPtr<MbRegion>> first,
                                           std::span<const SPtr<MbRegion>> second, OperationType operation);
