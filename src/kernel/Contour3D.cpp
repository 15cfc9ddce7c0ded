/*
 * Keeps a chain of space curves and answers for it as for a single curve, with parameters, lengths
 * and projections of points left to a CurveChain built for each call. It also turns the chain into
 * a plane contour, either exactly, when GetPlaneCurve finds a plane that holds all of it, or
 * flattened onto a given placement by GetProjection. Transform and Inverse change the segments
 * themselves and so reach everyone who shares them, while the copy constructor duplicates them.
 */
#include "kernel/Contour3D.h"

#include "kernel/Contour.h"
#include "kernel/CurveChain.h"
#include "kernel/Line.h"

// Contours in the list stay nested here, while AddSegment takes them apart. No entry may be null.
MbContour3D::MbContour3D(std::vector<SPtr<MbCurve3D>> segments) : m_segments(std::move(segments)) {}

MbContour3D::MbContour3D(const MbContour3D& other) : MbCurve3D(other)
{
    m_segments.reserve(other.m_segments.size());
    for (const auto& segment : other.m_segments)
        m_segments.push_back(segment->Duplicate());
}

void MbContour3D::AddSegment(SPtr<MbCurve3D> curve)
{
    if (!curve)
        return;
    if (curve->IsA() != st_Contour3D) {
        m_segments.push_back(std::move(curve));
        return;
    }
    // Copied first, as the curve may be this contour itself and a vector can't insert a range of
    // its own elements.
    const std::vector<SPtr<MbCurve3D>> others = static_cast<const MbContour3D&>(*curve).m_segments;
    m_segments.insert(m_segments.end(), others.begin(), others.end());
}

CurveChain<MbCurve3D> MbContour3D::Chain() const
{
    return {m_segments, IsClosed()};
}

std::pair<size_t, double> MbContour3D::FindSegment(double t) const
{
    return Chain().Find(t);
}

double MbContour3D::GetContourParameter(size_t index, double segmentParameter) const
{
    return Chain().Parameter(index, segmentParameter);
}

bool MbContour3D::IsSmoothConnected(double angle) const
{
    // The last segment that has a direction, so a corner hidden behind a piece without length is
    // still measured. The joint from the last segment back to the first isn't looked at, even when
    // the contour is closed.
    const MbCurve3D* before = nullptr;
    for (const auto& segment : m_segments) {
        if (segment->IsDegenerate())
            continue; // has no direction
        if (before && before->GetLimitTangent(2).Angle(segment->GetLimitTangent(1)) > angle)
            return false;
        before = segment.get();
    }
    return true;
}

void MbContour3D::Transform(const MbMatrix3D& matrix)
{
    for (const auto& segment : m_segments)
        segment->Transform(matrix);
}

bool MbContour3D::IsSame(const MbCurve3D& other, double accuracy) const
{
    if (other.IsA() != st_Contour3D)
        return false;
    const auto& segments = static_cast<const MbContour3D&>(other).m_segments;
    return std::equal(m_segments.begin(), m_segments.end(), segments.begin(), segments.end(),
                      [&](const auto& a, const auto& b) { return a->IsSame(*b, accuracy); });
}

void MbContour3D::AddYourGabaritMtr(MbCube& cube, const MbMatrix3D& matrix) const
{
    for (const auto& segment : m_segments)
        segment->AddYourGabaritMtr(cube, matrix);
}

bool MbContour3D::IsClosed() const
{
    // A single segment answers for itself, so a short one isn't taken for closed because its ends
    // are near each other.
    if (m_segments.size() == 1)
        return m_segments.front()->IsClosed();
    return !m_segments.empty() && m_segments.front()->GetLimitPoint(1).IsSame(m_segments.back()->GetLimitPoint(2));
}

bool MbContour3D::IsStraight() const
{
    // Stays zero until a segment has a direction. Later ones are compared with this first
    // direction and not with their neighbour, so many small bends can't add up unnoticed.
    MbVector3D along;
    for (const auto& segment : m_segments) {
        if (!segment->IsStraight())
            return false;
        const MbVector3D tangent = segment->GetLimitTangent(1);
        if (along.IsZero())
            along = tangent;
        else if (!tangent.IsZero() && along.Angle(tangent) > Math::angleRegion)
            return false;
    }
    return !m_segments.empty();
}

MbCartPoint3D MbContour3D::PointOn(double t) const
{
    return Chain().PointOn(t);
}
MbVector3D MbContour3D::FirstDer(double t) const
{
    return Chain().FirstDer(t);
}
MbVector3D MbContour3D::SecondDer(double t) const
{
    return Chain().SecondDer(t);
}

double MbContour3D::CalculateLength(double t1, double t2) const
{
    return std::abs(Chain().LengthTo(t2) - Chain().LengthTo(t1));
}

bool MbContour3D::DistanceAlong(double& t, double length, int sense) const
{
    // The sign of the length carries the direction; a sense of 0 goes backwards.
    return Chain().DistanceAlong(t, sense > 0 ? length : -length);
}

double MbContour3D::NearPointProjection(const MbCartPoint3D& point, bool extended) const
{
    const auto project = [&](const MbCurve3D& segment, bool prolonged) {
        return segment.NearPointProjection(point, prolonged);
    };
    return Chain().Nearest(point, extended, project);
}

// The plane through the first bend: an arc's own, or that of two straight pieces at a corner.
std::optional<MbPlaneCurve> MbContour3D::GetPlaneCurve() const
{
    std::optional<MbPlacement3D> placement;
    MbVector3D along;
    // Stops at the first bend. Straight pieces before it needn't be checked here, since the loop
    // below tests every segment against the plane. A chain that is straight throughout fixes no
    // plane and gives nothing.
    for (const auto& segment : m_segments) {
        if (placement)
            break;
        const MbVector3D tangent = segment->GetLimitTangent(1);
        if (!segment->IsStraight())
            placement = segment->GetPlacement();
        else if (along.IsZero())
            along = tangent;
        else if (!tangent.IsZero() && !along.Colinear(tangent))
            placement = MbPlacement3D(along, tangent, GetLimitPoint(1));
    }
    if (!placement)
        return std::nullopt;

    std::vector<SPtr<MbCurve>> segments;
    for (const auto& segment : m_segments) {
        // Samples at quarters of the range: with parameters 0 to 8 a curved segment is tested at
        // 0, 2, 4 and 6, a straight one also at its end, 8. One point off the plane rejects the
        // whole contour, as its projection would no longer be the same curve.
        const double from = segment->GetTMin(), step = (segment->GetTMax() - from) / 4;
        for (int i = 0; i <= (segment->IsStraight() ? 4 : 3); ++i)
            if (placement->PointRelative(segment->PointOn(from + i * step)) != 0)
                return std::nullopt;
        SPtr<MbCurve> flat = segment->GetProjection(*placement);
        if (!flat) { // without length
            const MbCartPoint3D p = placement->GetPointInto(segment->PointOn(from));
            flat = new MbLineSegment({p.x, p.y}, {p.x, p.y});
        }
        segments.push_back(std::move(flat));
    }
    SPtr<MbCurve> contour = new MbContour(std::move(segments));
    contour->SetCurveName(GetCurveName());
    return MbPlaneCurve{std::move(contour), *placement};
}

SPtr<MbCurve> MbContour3D::GetProjection(const MbPlacement3D& placement) const
{
    std::vector<SPtr<MbCurve>> segments;
    // Segments that project to nothing are left out, so unlike in GetPlaneCurve the indices and
    // parameters of the result may differ from those of this contour. Even a single remaining
    // segment is wrapped in a contour.
    for (const auto& segment : m_segments)
        if (SPtr<MbCurve> flat = segment->GetProjection(placement))
            segments.push_back(std::move(flat));
    if (segments.empty())
        return nullptr;
    SPtr<MbCurve> contour = new MbContour(std::move(segments));
    contour->SetCurveName(GetCurveName());
    return contour;
}

void MbContour3D::Inverse()
{
    // The order and each segment have to be turned together, or the ends of neighbours would no
    // longer meet.
    std::reverse(m_segments.begin(), m_segments.end());
    for (const auto& segment : m_segments)
        segment->Inverse();
}

SPtr<MbCurve3D> MbContour3D::Trimmed(double t1, double t2, int sense) const
{
    std::vector<SPtr<MbCurve3D>> pieces = Chain().Trimmed(t1, t2, sense);
    // One piece is returned bare and keeps its own name; only a new contour made of several takes
    // the name of this one. Null when nothing is left.
    if (pieces.size() <= 1)
        return pieces.empty() ? nullptr : pieces.front();
    SPtr<MbCurve3D> result = new MbContour3D(std::move(pieces));
    result->SetCurveName(GetCurveName());
    return result;
}
