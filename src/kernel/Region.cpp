/*
 * Builds regions from contours, measures them, and joins, subtracts or intersects sets of them.
 * The first contour is the outline and the rest are holes, and the measuring methods go by that
 * place in the list, not by which way a contour runs. Direction starts to matter in
 * BooleanRegions: each region is copied and set right, its curves go into one list, and counts of
 * turns decide which places belong to the answer. The contours that come back are told apart by
 * the sign of their area and grouped into regions again.
 */
#include "kernel/Region.h"

#include "kernel/Arrangement.h"
#include "kernel/Line.h"
#include "kernel/PlaneRegion.h"
#include "kernel/Triangulation.h"

// A null outline gives a region without contours instead of a list that holds a null, which the
// other methods would follow.
MbRegion::MbRegion(SPtr<MbContour> outline, bool same)
    : MbRegion(outline ? std::vector{std::move(outline)} : std::vector<SPtr<MbContour>>(), same)
{}

MbRegion::MbRegion(std::vector<SPtr<MbContour>> contours, bool same) : m_contours(std::move(contours))
{
    // With same, the region shares its contours with the caller, so Transform and SetCorrect
    // change them for both.
    if (!same)
        for (auto& contour : m_contours)
            contour = contour->Duplicate();
}

MbRegion::MbRegion(const MbRegion& other) : MbRegion(other.m_contours, false) {}

double MbRegion::GetArea() const
{
    double area = 0;
    // An outline of 100 with holes of 10 and 5 gives 85, whatever the signs of the contours' own
    // areas.
    for (size_t i = 0; i < m_contours.size(); ++i)
        area += i == 0 ? std::abs(m_contours[i]->GetArea()) : -std::abs(m_contours[i]->GetArea());
    return area;
}

MbCartPoint MbRegion::GetWeightCentre() const
{
    if (m_contours.empty())
        return {};
    // Moments are taken about the outline's own centre, so the outline adds nothing and the loop
    // can begin at the first hole. An outline of area 100 centred at (5, 5) with a hole of 20 at
    // (7, 5) has the moment (-40, 0), which over 80 moves the centre to (4.5, 5).
    const MbCartPoint origin = m_contours.front()->GetWeightCentre();
    MbVector moment;
    for (size_t i = 1; i < m_contours.size(); ++i)
        moment -= (m_contours[i]->GetWeightCentre() - origin) * std::abs(m_contours[i]->GetArea());
    const double area = GetArea();
    // When the holes leave no area there is nothing to divide by, and the outline's centre stands
    // in.
    return area > 0 ? origin + moment / area : origin;
}

MbeLocation MbRegion::PointLocation(const MbCartPoint& point, double eps) const
{
    MbeLocation location = m_contours.empty() ? loc_OutOfItem : m_contours.front()->PointLocation(point, eps);
    // A hole turns the answer round, which needs the values for inside and outside to be opposite
    // numbers. The search ends at the first hole that has the point in it or on its edge.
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
    // The order of the holes counts, and lists of different length are never the same.
    return std::equal(m_contours.begin(), m_contours.end(), contours.begin(), contours.end(),
                      [&](const auto& a, const auto& b) { return a->IsSame(*b, accuracy); });
}

void MbRegion::AddYourGabaritMtr(MbRect& rect, const MbMatrix& matrix) const
{
    if (!m_contours.empty())
        m_contours.front()->AddYourGabaritMtr(rect, matrix);
}

namespace {

// Adds the boundary of a region, the outline counter-clockwise and the holes clockwise, without gaps.
void addBoundary(const MbRegion& region, std::vector<SPtr<MbCurve>>& curves)
{
    // SetCorrect may reverse contours, so it works on a copy and the caller's region stays as it
    // was.
    const SPtr<MbRegion> copy = region.Duplicate();
    copy->SetCorrect();
    for (const auto& contour : copy->GetContours())
        for (size_t i = 0; i < contour->GetSegmentsCount(); ++i) {
            const SPtr<MbCurve>& segment = contour->GetSegment(i);
            // The remainder leads from the last segment back to the first; a contour of one
            // segment is compared with its own start.
            const MbCartPoint end = segment->GetEndPoint(),
                              next = contour->GetSegment((i + 1) % contour->GetSegmentsCount())->GetStartPoint();
            curves.push_back(segment);
            if (!(end == next)) {
                curves.push_back(new MbLineSegment(end, next));
                curves.back()->SetCurveName(segment->GetCurveName());
            }
        }
}

// Sorts closed contours into regions: counter-clockwise ones are outlines, clockwise ones holes.
std::vector<SPtr<MbRegion>> groupIntoRegions(const std::vector<SPtr<MbContour>>& contours)
{
    struct Outline : PlaneLoop
    {
        std::vector<SPtr<MbContour>> contours;
    };
    // A contour with an area of 0 lands among the holes, so it can't become a region.
    std::vector<Outline> outlines, holes;
    for (const auto& contour : contours) {
        const double area = contour->GetArea();
        (area > 0 ? outlines : holes).push_back({{CalculatePolygon(*contour), area}, {contour}});
    }
    // Holes are added behind the outline, which keeps contour 0 the outline. A hole with no
    // outline around it is dropped.
    for (const Outline& hole : holes)
        if (const Outline* around = findAround(hole, std::span<const Outline>(outlines)))
            outlines[around - outlines.data()].contours.push_back(hole.contours.front());
    std::vector<SPtr<MbRegion>> regions;
    for (Outline& outline : outlines)
        regions.push_back(new MbRegion(std::move(outline.contours)));
    return regions;
}

} // namespace

std::vector<SPtr<MbRegion>> BooleanRegions(std::span<const SPtr<MbRegion>> first,
                                           std::span<const SPtr<MbRegion>> second, OperationType operation)
{
    std::vector<SPtr<MbCurve>> curves;
    for (const auto& region : first)
        addBoundary(*region, curves);
    // Curves before this index belong to the first set, the rest to the second.
    const size_t firstCount = curves.size();
    for (const auto& region : second)
        addBoundary(*region, curves);

    // The boundary of a region runs once round each of its places.
    return groupIntoRegions(OutlinePlaces(curves, firstCount, [&](const MbArrangement::Turns& turns) {
        // Where two regions of a set overlap the count is 2, still inside; in a hole the outline's
        // 1 and the hole's -1 give 0.
        const bool inFirst = turns[0] > 0, inSecond = turns[1] > 0;
        return operation == bo_Union        ? inFirst || inSecond
               : operation == bo_Difference ? inFirst && !inSecond
                                            : inFirst && inSecond;
    }));
}
