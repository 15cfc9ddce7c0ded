#include "kernel/Region.h"

#include "kernel/Arrangement.h"

MbRegion::MbRegion(SPtr<MbContour> outline, bool same)
    : MbRegion(outline ? std::vector{std::move(outline)} : std::vector<SPtr<MbContour>>(), same)
{}

MbRegion::MbRegion(std::vector<SPtr<MbContour>> contours, bool same) : m_contours(std::move(contours))
{
    if (!same)
        for (auto& contour : m_contours)
            contour = contour->Duplicate();
}

MbRegion::MbRegion(const MbRegion& other) : MbRegion(other.m_contours, false) {}

double MbRegion::GetArea() const
{
    double area = 0;
    for (size_t i = 0; i < m_contours.size(); ++i)
        area += i == 0 ? std::abs(m_contours[i]->GetArea()) : -std::abs(m_contours[i]->GetArea());
    return area;
}

MbCartPoint MbRegion::GetWeightCentre() const
{
    if (m_contours.empty())
        return {};
    const MbCartPoint origin = m_contours.front()->GetWeightCentre();
    MbVector moment;
    for (size_t i = 1; i < m_contours.size(); ++i)
        moment -= (m_contours[i]->GetWeightCentre() - origin) * std::abs(m_contours[i]->GetArea());
    const double area = GetArea();
    return area > 0 ? origin + moment / area : origin;
}

MbeLocation MbRegion::PointLocation(const MbCartPoint& point, double eps) const
{
    MbeLocation location = m_contours.empty() ? loc_OutOfItem : m_contours.front()->PointLocation(point, eps);
    for (size_t i = 1; i < m_contours.size() && location == loc_InItem; ++i)
        location = MbeLocation(-m_contours[i]->PointLocation(point, eps));
    return location;
}

void MbRegion::SetCorrect()
{
    for (size_t i = 0; i < m_contours.size(); ++i)
        if (m_contours[i]->GetSense() == (i == 0 ? -1 : 1))
            m_contours[i]->Inverse();
}

void MbRegion::Transform(const MbMatrix& matrix)
{
    for (const auto& contour : m_contours)
        contour->Transform(matrix);
}

bool MbRegion::IsSame(const MbPlaneItem& other, double accuracy) const
{
    if (other.IsA() != pt_Region)
        return false;
    const auto& contours = static_cast<const MbRegion&>(other).m_contours;
    return std::equal(m_contours.begin(), m_contours.end(), contours.begin(), contours.end(),
                      [&](const auto& a, const auto& b) { return a->IsSame(*b, accuracy); });
}

void MbRegion::AddYourGabaritMtr(MbRect& rect, const MbMatrix& matrix) const
{
    if (!m_contours.empty())
        m_contours.front()->AddYourGabaritMtr(rect, matrix);
}

// All boundaries are cut where they meet. An edge belongs to the boundary of the answer when the answer has area on its
// one side only. Which side of an edge a region lies on follows from the way its own boundary runs there; a region
// whose boundary doesn't run there has both sides or neither.
std::vector<SPtr<MbRegion>> BooleanRegions(std::span<const SPtr<MbRegion>> first,
                                           std::span<const SPtr<MbRegion>> second, OperationType operation)
{
    std::vector<SPtr<MbRegion>> regions;
    std::vector<SPtr<MbCurve>> curves;
    std::vector<size_t> owners; // the region of each curve
    for (const auto set : {first, second})
        for (const auto& region : set) {
            regions.push_back(region->Duplicate());
            regions.back()->SetCorrect();
            for (const auto& contour : regions.back()->GetContours())
                for (const auto& segment : contour->GetSegments()) {
                    curves.push_back(segment);
                    owners.push_back(regions.size() - 1);
                }
        }

    const MbArrangement arrangement(curves, Math::LengthEps);
    std::vector<MbArrangement::Half> boundary;
    std::vector<int> sides(regions.size()); // how often a region's boundary runs along the edge, less how often against
    std::vector<bool> touched(regions.size());
    for (size_t i = 0; i < arrangement.GetEdges().size(); ++i) {
        const MbArrangement::Edge& edge = arrangement.GetEdges()[i];
        std::fill(sides.begin(), sides.end(), 0);
        std::fill(touched.begin(), touched.end(), false);
        for (const auto& use : edge.uses) {
            sides[owners[use.source]] += use.sameSense ? 1 : -1;
            touched[owners[use.source]] = true;
        }
        const MbCartPoint middle = edge.Middle();
        bool left[2] = {}, right[2] = {};
        for (size_t r = 0; r < regions.size(); ++r) {
            const int set = r < first.size() ? 0 : 1;
            const bool inside = !touched[r] && regions[r]->PointLocation(middle) == loc_InItem;
            left[set] |= inside || sides[r] > 0;
            right[set] |= inside || sides[r] < 0;
        }
        const auto kept = [&](const bool* in) {
            return operation == bo_Union        ? in[0] || in[1]
                   : operation == bo_Difference ? in[0] && !in[1]
                                                : in[0] && in[1];
        };
        if (kept(left) != kept(right))
            boundary.push_back({i, kept(left)});
    }

    std::vector<SPtr<MbContour>> contours;
    for (const auto& loop : arrangement.Link(boundary))
        if (SPtr<MbContour> contour = arrangement.ToContour(loop); contour->IsClosed() && contour->GetSense() != 0)
            contours.push_back(std::move(contour));
    return GroupIntoRegions(contours);
}
