/*
 * Converts curves for the plane and for space with the same templates, which take their types and
 * the few calls that differ from Plane or Space. The entity type picks the conversion. A trimmed
 * curve first builds its whole basis curve, turns both trims into parameters of that curve and
 * then cuts the piece out, so the parameters have to match how the basis was built: steps along a
 * line, angles on a conic, segments of a polyline. Composite curves in space call back into the
 * importer for each parent curve and then join the pieces.
 */
#include "convert/import/geometry/IfcCurveImporter.h"

#include "aecmath/Precise.h"
#include "convert/core/IfcPlacementAlgo.h"
#include "convert/import/geometry/RequiredAttributes.h"
#include "ifc2x3/IfcAxis2Placement2D.h"
#include "ifc2x3/IfcAxis2Placement3D.h"
#include "ifc2x3/IfcCartesianPoint.h"
#include "ifc2x3/IfcCircle.h"
#include "ifc2x3/IfcCompositeCurve.h"
#include "ifc2x3/IfcCompositeCurveSegment.h"
#include "ifc2x3/IfcEllipse.h"
#include "ifc2x3/IfcLine.h"
#include "ifc2x3/IfcPolyline.h"
#include "ifc2x3/IfcTrimmedCurve.h"
#include "ifc2x3/IfcVector.h"
#include "kernel/Arc3D.h"
#include "kernel/Contour.h"
#include "kernel/Contour3D.h"
#include "kernel/Line.h"
#include "kernel/Line3D.h"

#include <numbers>

namespace aec::ifc {

namespace {

using Factors = CIfcMeasureFactorsProvider;

constexpr double fullTurn = 2 * std::numbers::pi;

// What differs between the plane and space.
struct Plane
{
    using Curve = MbCurve;
    using Segment = MbLineSegment;
    using Contour = MbContour;
    using Placement = IfcAxis2Placement2D;

    static MbCartPoint point(const std::shared_ptr<IfcCartesianPoint>& p, const Factors& f)
    {
        return makePoint2D(p, f);
    }
    static MbVector vector(const IfcVector& v, const Factors& f) { return convertVector2D(v, f); }
    static double project(const MbCurve& curve, const MbCartPoint& p) { return curve.PointProjection(p, true); }
    static SPtr<MbCurve> ellipse(const IfcAxis2Placement2D& position, double a, double b, const Factors& f)
    {
        return new MbArc(a, b, convertAxis2Placement2D(position, f));
    }
};

struct Space
{
    using Curve = MbCurve3D;
    using Segment = MbLineSegment3D;
    using Contour = MbContour3D;
    using Placement = IfcAxis2Placement3D;

    static MbCartPoint3D point(const std::shared_ptr<IfcCartesianPoint>& p, const Factors& f)
    {
        return makePoint3D(p, f);
    }
    static MbVector3D vector(const IfcVector& v, const Factors& f) { return convertVector3D(v, f); }
    static double project(const MbCurve3D& curve, const MbCartPoint3D& p) { return curve.NearPointProjection(p, true); }
    static SPtr<MbCurve3D> ellipse(const IfcAxis2Placement3D& position, double a, double b, const Factors& f)
    {
        return new MbArc3D(convertAxis2Placement3D(position, f), a, b, fullTurn);
    }
};

template <class Dim>
SPtr<typename Dim::Curve> convertPolyline(const IfcPolyline& polyline, const Factors& factors)
{
    // Two points give a segment even when they coincide. With more points, repeated ones are
    // skipped: A, A, B becomes a contour with the single side A to B, and a contour of nothing but
    // equal points stays empty.
    const auto& points = polyline.m_Points;
    if (points.size() < 2)
        IFC_IMPORT_THROW(polyline, L"Invalid points count");
    auto last = Dim::point(points[0], factors);
    if (points.size() == 2)
        return new typename Dim::Segment(last, Dim::point(points[1], factors));

    const SPtr<typename Dim::Contour> contour = new typename Dim::Contour;
    for (size_t i = 1; i < points.size(); ++i)
        if (const auto next = Dim::point(points[i], factors); !next.IsSame(last)) {
            // Compared is the last corner that was kept, not simply the point before, so a row of
            // tiny steps still gives a side once they add up.
            contour->AddSegment(new typename Dim::Segment(last, next));
            last = next;
        }
    return contour;
}

// Whole circles and ellipses; their parameter is the angle from the X axis of their position.
template <class Dim>
SPtr<typename Dim::Curve> convertConic(const IfcConic& conic, const Factors& factors)
{
    // The position may be of either dimension; one that doesn't suit Dim is refused here rather
    // than projected.
    const auto position = std::dynamic_pointer_cast<typename Dim::Placement>(conic.m_Position);
    if (!position)
        IFC_IMPORT_THROW(conic, L"Unexpected curve position");
    if (const auto* ellipse = dynamic_cast<const IfcEllipse*>(&conic))
        return Dim::ellipse(*position, requiredLength(conic, ellipse->m_SemiAxis1, factors),
                            requiredLength(conic, ellipse->m_SemiAxis2, factors), factors);
    // A conic that is neither an ellipse nor a circle makes this cast throw.
    const double radius = requiredLength(conic, dynamic_cast<const IfcCircle&>(conic).m_Radius, factors);
    return Dim::ellipse(*position, radius, radius, factors);
}

// One step of the line's vector; parameters count such steps.
template <class Dim>
SPtr<typename Dim::Curve> convertLine(const IfcLine& line, const Factors& factors)
{
    const auto start = Dim::point(line.m_Pnt, factors);
    return new typename Dim::Segment(start, start + Dim::vector(required(line, line.m_Dir), factors));
}

template <class Value>
std::shared_ptr<Value> findOf(const std::vector<IfcTrimmingSelect>& trim)
{
    // A trim may give the same place both as a point and as a parameter; the first value of the
    // wanted kind counts, and null means that there is none.
    for (const IfcTrimmingSelect& select : trim)
        if (auto value = std::dynamic_pointer_cast<Value>(select))
            return value;
    return nullptr;
}

// Parameters count the sides of a polyline, but some programs write lengths: then one lies beyond its last side.
bool isTrimmedByLength(const IfcTrimmedCurve& curve, const IfcPolyline& polyline)
{
    // Four points make three sides, so 3 is still a count, while 2500 can only be a length. One
    // such trim decides for both, because the other may be a 0 that tells nothing. The small
    // allowance keeps a rounded 3 a count.
    const auto isBeyond = [&](const std::vector<IfcTrimmingSelect>& trim) {
        const auto parameter = findOf<IfcParameterValue>(trim);
        return parameter && parameter->m_value > double(polyline.m_Points.size()) - 1 + 1e-6;
    };
    return isBeyond(curve.m_Trim1) || isBeyond(curve.m_Trim2);
}

// Points that are given twice count as sides, but have no segment here.
template <class Dim>
double convertParameter(const IfcPolyline& polyline, double parameter, bool isLength, const Factors& factors)
{
    const auto& points = polyline.m_Points;
    // The result counts the segments that convertPolyline makes. With sides of 1000 and 500 mm, a
    // length of 1250 uses up the first side and half of the second: 1.5. With points A, A, B and a
    // count of 1.5, the first side adds nothing and the second adds 0.5. Values below zero give
    // the start, and those past the end give the number of segments.
    double result = 0, rest = isLength ? factors.toMillimetres(parameter) : parameter;
    for (size_t i = 0; i + 1 < points.size() && rest > 0; ++i) {
        const auto from = Dim::point(points[i], factors), to = Dim::point(points[i + 1], factors);
        const double side = isLength ? (to - from).Length() : 1;
        // This also keeps a side without length out of the division.
        if (!from.IsSame(to))
            result += std::min(rest / side, 1.);
        rest -= side;
    }
    return result;
}

// By the kind of value that the curve prefers, or by the other when that is all there is.
template <class Dim>
double convertTrim(const IfcTrimmedCurve& curve, const std::vector<IfcTrimmingSelect>& trim,
                   const typename Dim::Curve& basis, const Factors& factors)
{
    if (trim.empty())
        IFC_IMPORT_THROW(curve, L"Unexpected trim parameters.");
    const auto parameter = findOf<IfcParameterValue>(trim);
    const auto point = findOf<IfcCartesianPoint>(trim);
    // An unset preference takes the point, too.
    if (point && (!parameter || curve.m_MasterRepresentation != IfcTrimmingPreference::PARAMETER))
        return Dim::project(basis, Dim::point(point, factors));
    if (parameter) {
        // Written as a negated comparison so that NaN is refused as well.
        if (!(std::abs(parameter->m_value) < 1e15))
            IFC_IMPORT_THROW(curve, L"A parameter is out of range");
        if (const auto* polyline = dynamic_cast<const IfcPolyline*>(curve.m_BasisCurve.get()))
            return convertParameter<Dim>(*polyline, parameter->m_value, isTrimmedByLength(curve, *polyline), factors);
        // Only angles have a unit to convert; on a line the value already counts steps.
        return parameter->m_value * (basis.IsStraight() ? 1 : factors.getAngleFactor());
    }
    IFC_IMPORT_THROW(curve, L"Empty trim params");
}

template <class Dim>
SPtr<typename Dim::Curve> convertTrimmedCurve(const IfcTrimmedCurve& curve, const Factors& factors)
{
    // An endless line is accepted only here, where the trims give it ends; convertCurve refuses
    // one that stands alone.
    const IfcCurve& basisCurve = required(curve, curve.m_BasisCurve);
    SPtr<typename Dim::Curve> basis;
    if (const auto* line = dynamic_cast<const IfcLine*>(&basisCurve))
        basis = convertLine<Dim>(*line, factors);
    else if (const auto* conic = dynamic_cast<const IfcConic*>(&basisCurve))
        basis = convertConic<Dim>(*conic, factors);
    else if (const auto* polyline = dynamic_cast<const IfcPolyline*>(&basisCurve))
        basis = convertPolyline<Dim>(*polyline, factors);
    else
        IFC_IMPORT_THROW(curve, L"Base curve type is not supported");

    // A missing sense counts as agreement.
    const int sense = curve.m_SenseAgreement == false ? -1 : 1;
    const double t1 = convertTrim<Dim>(curve, curve.m_Trim1, *basis, factors);
    double t2 = convertTrim<Dim>(curve, curve.m_Trim2, *basis, factors);
    const auto from = basis->PointOn(t1), to = basis->PointOn(t2);

    // From a point to itself is the whole way round. Angles in rounded units miss that a little.
    const double period = basis->GetTMax() - basis->GetTMin();
    // On a circle, trims of 0 and 0 against its sense give t2 = -2 pi, a whole turn backwards.
    // Without this the piece would have no length. An open basis is left alone, since there equal
    // trims really are a single point.
    if (basis->IsClosed() && (from.IsSame(to) || std::abs(sense * (t2 - t1) - period) <= Math::AngleEps))
        t2 = t1 + sense * period;
    const SPtr<typename Dim::Curve> piece = basis->Trimmed(t1, t2, sense);
    // When there is nothing to cut out, the segment between the two points keeps the result from
    // being null; it may have no length.
    return piece ? piece : new typename Dim::Segment(from, to);
}

// The rounded centre of a flat arc puts its ends a little beside the lines that it joins, or into them. These lines end
// where the arc does.
SPtr<MbContour3D> closeGaps(std::vector<SPtr<MbCurve3D>> pieces)
{
    // Beyond the tolerance the line keeps its own end, so real gaps stay as they are.
    const auto meet = [](const MbCartPoint3D& own, const MbCartPoint3D& other) {
        return own.IsSame(other, aecmath::meetingTolerance) ? other : own;
    };
    // Arcs stay unchanged and lines give way. Lines are replaced in order, so the second of two
    // lines already sees the moved end of the first and they meet in one point. The start of the
    // first piece and the end of the last are not matched with each other.
    for (size_t i = 0; i < pieces.size(); ++i) {
        if (!pieces[i]->IsStraight())
            continue;
        MbCartPoint3D from = pieces[i]->GetLimitPoint(1), to = pieces[i]->GetLimitPoint(2);
        if (i > 0)
            from = meet(from, pieces[i - 1]->GetLimitPoint(2));
        if (i + 1 < pieces.size())
            to = meet(to, pieces[i + 1]->GetLimitPoint(1));
        pieces[i] = new MbLineSegment3D(from, to);
    }
    return new MbContour3D(std::move(pieces));
}

SPtr<MbCurve3D> convertCompositeCurve3D(const IfcCompositeCurve& composite, const Factors& factors)
{
    const CIfcNestingGuard guard(composite);
    const SPtr<MbContour3D> contour = new MbContour3D;
    for (const auto& segment : composite.m_Segments) {
        const SPtr<MbCurve3D> piece = CIfcCurveImporter::convert3D(required(*segment, segment->m_ParentCurve), factors);
        if (piece->IsDegenerate())
            continue;
        // The direction has to be right before the pieces are joined, because closeGaps matches
        // the second limit point of a piece with the first one of the next.
        if (segment->m_SameSense == false)
            piece->Inverse();
        contour->AddSegment(piece);
    }
    return closeGaps(contour->GetSegments());
}

template <class Dim>
SPtr<typename Dim::Curve> convertCurve(const IfcCurve& curve, const Factors& factors)
{
    switch (curve.m_entity_enum) {
    case IFCCIRCLE:
    case IFCELLIPSE:
        return convertConic<Dim>(static_cast<const IfcConic&>(curve), factors);
    case IFCPOLYLINE:
        return convertPolyline<Dim>(static_cast<const IfcPolyline&>(curve), factors);
    case IFCTRIMMEDCURVE:
        return convertTrimmedCurve<Dim>(static_cast<const IfcTrimmedCurve&>(curve), factors);
    default:
        IFC_IMPORT_THROW(curve, L"This type of curve is not supported");
    }
}

} // namespace

SPtr<MbCurve> CIfcCurveImporter::convert(const IfcCurve& curve, const Factors& factors)
{
    return convertCurve<Plane>(curve, factors);
}

SPtr<MbCurve3D> CIfcCurveImporter::convert3D(const IfcCurve& curve, const Factors& factors)
{
    // Tested by class instead of entity type, so kinds derived from a composite curve are taken as
    // well. In the plane, composite curves belong to the contour importer.
    if (const auto* composite = dynamic_cast<const IfcCompositeCurve*>(&curve))
        return convertCompositeCurve3D(*composite, factors);
    return convertCurve<Space>(curve, factors);
}

} // namespace aec::ifc
