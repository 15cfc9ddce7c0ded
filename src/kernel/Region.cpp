#include "kernel/Region.h"

#include "kernel/Arrangement.h"

#include <map>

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

namespace {

// The regions of both sets, outlines counter-clockwise, and the curves that bound them.
struct Operands
{
    struct Item
    {
        SPtr<MbRegion> region;
        MbRect rect;
        bool second;
    };
    std::vector<Item> items;
    std::vector<SPtr<MbCurve>> curves;
    std::vector<size_t> owners; // the item of each curve

    void Add(const MbRegion& source, bool second)
    {
        const SPtr<MbRegion> region = source.Duplicate();
        region->SetCorrect();
        for (const auto& contour : region->GetContours())
            curves.insert(curves.end(), contour->GetSegments().begin(), contour->GetSegments().end());
        owners.resize(curves.size(), items.size());
        items.push_back({region, region->GetGabarit(), second});
    }
};

// Whether the first set and the second lie on a side of an edge.
struct Cover
{
    bool sets[2] = {};

    bool IsKept(OperationType operation) const
    {
        switch (operation) {
        case bo_Union:
            return sets[0] || sets[1];
        case bo_Difference:
            return sets[0] && !sets[1];
        default:
            return sets[0] && sets[1];
        }
    }
};

std::pair<Cover, Cover> coverOf(const MbArrangement::Edge& edge, const Operands& operands)
{
    Cover left, right;
    std::map<size_t, int> runs; // how often a region's boundary runs along the edge, less how often against it
    for (const auto& use : edge.uses)
        runs[operands.owners[use.source]] += use.sameSense ? 1 : -1;
    for (const auto& [item, sense] : runs) {
        left.sets[operands.items[item].second] |= sense > 0;
        right.sets[operands.items[item].second] |= sense < 0;
    }
    const MbCartPoint middle = edge.Middle();
    for (size_t i = 0; i < operands.items.size(); ++i) {
        const auto& [region, rect, second] = operands.items[i];
        if (rect.Contains(middle) && !(left.sets[second] && right.sets[second]) && !runs.contains(i) &&
            region->PointLocation(middle) == loc_InItem)
            left.sets[second] = right.sets[second] = true;
    }
    return {left, right};
}

} // namespace

std::vector<SPtr<MbRegion>> BooleanRegions(std::span<const SPtr<MbRegion>> first,
                                           std::span<const SPtr<MbRegion>> second, OperationType operation)
{
    Operands operands;
    for (const auto& region : first)
        operands.Add(*region, false);
    for (const auto& region : second)
        operands.Add(*region, true);

    const MbArrangement arrangement(operands.curves, Math::LengthEps);
    std::vector<MbArrangement::Half> boundary;
    for (size_t i = 0; i < arrangement.GetEdges().size(); ++i) {
        const auto [left, right] = coverOf(arrangement.GetEdges()[i], operands);
        if (left.IsKept(operation) != right.IsKept(operation))
            boundary.push_back({i, left.IsKept(operation)});
    }
    std::vector<SPtr<MbContour>> contours;
    for (const auto& loop : arrangement.Link(boundary))
        if (SPtr<MbContour> contour = arrangement.ToContour(loop); contour->IsClosed() && contour->GetSense() != 0)
            contours.push_back(std::move(contour));
    return GroupIntoRegions(contours);
}
