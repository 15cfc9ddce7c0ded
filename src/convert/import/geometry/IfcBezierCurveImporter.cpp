#include "convert/import/geometry/IfcBezierCurveImporter.h"

#include "convert/core/IfcPlacementAlgo.h"
#include "convert/import/geometry/RequiredAttributes.h"
#include "ifc2x3/IfcCartesianPoint.h"
#include "ifc2x3/IfcRationalBezierCurve.h"
#include "kernel/Contour.h"
#include "kernel/Hermit.h"

// The curve is a chain of arcs of one degree d: arc k has the control points k * d to k * d + d and shares its last one
// with the next. A rational arc is a plain one in (x w, y w, w), w being the weights, seen from the origin.
namespace aec::ifc {

namespace {

struct Pole
{
    MbVector scaled; // the point times its weight
    double weight;
};

// De Casteljau's construction, stopped at the last two points: they give the point and the tangent.
MbHermit::Sample sampleArc(std::vector<Pole> poles, double t)
{
    const double degree = double(poles.size()) - 1;
    const auto between = [t](const Pole& a, const Pole& b) {
        return Pole{a.scaled * (1 - t) + b.scaled * t, a.weight * (1 - t) + b.weight * t};
    };
    for (; poles.size() > 2; poles.pop_back())
        for (size_t i = 0; i + 1 < poles.size(); ++i)
            poles[i] = between(poles[i], poles[i + 1]);
    const Pole at = between(poles[0], poles[1]);
    const MbVector point = at.scaled / at.weight;
    const MbVector tangent =
        (poles[1].scaled - poles[0].scaled - point * (poles[1].weight - poles[0].weight)) * (degree / at.weight);
    return {MbCartPoint(point.x, point.y), tangent};
}

} // namespace

SPtr<MbContour> importBezierCurve(const IfcBezierCurve& curve, const CIfcMeasureFactorsProvider& factors)
{
    const auto* rational = dynamic_cast<const IfcRationalBezierCurve*>(&curve);
    const auto& points = curve.m_ControlPointsList;
    const std::int64_t degree = required(curve, curve.m_Degree);
    if (degree < 1 || points.size() < 2 || (points.size() - 1) % degree != 0 ||
        (rational && rational->m_WeightsData.size() != points.size()))
        IFC_IMPORT_THROW(curve, L"Invalid points count");

    std::vector<Pole> poles;
    for (size_t i = 0; i < points.size(); ++i) {
        const MbCartPoint point = makePoint2D(points[i], factors);
        const double weight = rational ? rational->m_WeightsData[i] : 1;
        poles.push_back({MbVector(point.x, point.y) * weight, weight});
    }
    const SPtr<MbContour> contour = new MbContour;
    for (auto first = poles.begin(); first + 1 != poles.end(); first += degree) {
        const std::vector<Pole> arc(first, first + degree + 1);
        contour->SegmentsAdd(MbHermit::Follow([&](double t) { return sampleArc(arc, t); }, 0, 1));
    }
    return contour;
}

} // namespace aec::ifc
