/*
 * Turns the boundary loop of a face into a flat list of corner points. The points of a polygon go
 * in as they stand. An edge loop is walked edge by edge: addEdge takes the two vertices, samples
 * the curve between them if it is bent, and turns the run round for an edge that is used
 * backwards. Every point passes through addPoint, which looks only at the one before it, so the
 * edges must come in loop order. A loop of any other kind gives an empty list.
 */
#include "convert/import/geometry/IfcLoopImporter.h"

#include "convert/core/IfcPlacementAlgo.h"
#include "convert/import/geometry/IfcCurveImporter.h"
#include "convert/import/geometry/RequiredAttributes.h"
#include "ifc2x3/IfcAxis2Placement2D.h"
#include "ifc2x3/IfcCartesianPoint.h"
#include "ifc2x3/IfcConic.h"
#include "ifc2x3/IfcEdgeCurve.h"
#include "ifc2x3/IfcEdgeLoop.h"
#include "ifc2x3/IfcOrientedEdge.h"
#include "ifc2x3/IfcPolyLoop.h"
#include "ifc2x3/IfcVertexPoint.h"
#include "kernel/Curve.h"
#include "kernel/Curve3D.h"

namespace aec::ifc {

namespace {

using Factors = CIfcMeasureFactorsProvider;
using Points = std::vector<MbCartPoint3D>;

void addPoint(const MbCartPoint3D& point, Points& points)
{
    // The end of one edge is the start of the next, so without this test a shared vertex would
    // come twice.
    if (points.empty() || !points.back().IsSame(point))
        points.push_back(point);
}

MbCartPoint3D pointOf(const IfcEdge& edge, const std::shared_ptr<IfcVertex>& vertex, const Factors& factors)
{
    const auto& point = required(edge, std::dynamic_pointer_cast<IfcVertexPoint>(vertex));
    return makePoint3D(std::dynamic_pointer_cast<IfcCartesianPoint>(point.m_VertexGeometry), factors);
}

// The curve from one vertex to the other; a circle that was given in the plane lies at height 0.
SPtr<MbCurve3D> importEdgeCurve(const IfcEdgeCurve& edge, const MbCartPoint3D& from, const MbCartPoint3D& to,
                                const Factors& factors)
{
    const IfcCurve& geometry = required(edge, edge.m_EdgeGeometry);
    const auto* conic = dynamic_cast<const IfcConic*>(&geometry);
    const bool isPlane = conic && std::dynamic_pointer_cast<IfcAxis2Placement2D>(conic->m_Position);
    const SPtr<MbCurve3D> curve = isPlane ? MakeCurve3D(*CIfcCurveImporter::convert(geometry, factors), MbPlacement3D())
                                          : CIfcCurveImporter::convert3D(geometry, factors);
    const int sense = edge.m_SameSense == false ? -1 : 1;
    return curve->Trimmed(curve->NearPointProjection(from, true), curve->NearPointProjection(to, true), sense);
}

void addEdge(const IfcOrientedEdge& oriented, const Factors& factors, Points& points)
{
    const IfcEdge& edge = required(oriented, oriented.m_EdgeElement);
    const MbCartPoint3D from = pointOf(edge, edge.m_EdgeStart, factors), to = pointOf(edge, edge.m_EdgeEnd, factors);
    Points corners{from};
    // A bent curve gets 23 points inside its range, which makes 24 chords; a straight one needs
    // only its ends. The ends are the vertices themselves, not points of the curve, so that
    // neighbouring edges meet.
    if (const auto* edgeCurve = dynamic_cast<const IfcEdgeCurve*>(&edge))
        if (const SPtr<MbCurve3D> curve = importEdgeCurve(*edgeCurve, from, to, factors); curve && !curve->IsStraight())
            for (int i = 1; i < 24; ++i)
                corners.push_back(curve->PointOn(std::lerp(curve->GetTMin(), curve->GetTMax(), i / 24.)));
    corners.push_back(to);
    // Vertices and samples follow the underlying edge, so the run can be turned round only once
    // its last corner is in.
    if (oriented.m_Orientation == false)
        std::reverse(corners.begin(), corners.end());
    for (const MbCartPoint3D& corner : corners)
        addPoint(corner, points);
}

} // namespace

std::vector<MbCartPoint3D> importLoop(const IfcLoop& loop, const Factors& factors)
{
    Points points;
    if (const auto* polygon = dynamic_cast<const IfcPolyLoop*>(&loop)) {
        points.reserve(polygon->m_Polygon.size());
        for (const auto& point : polygon->m_Polygon)
            addPoint(makePoint3D(point, factors), points);
    } else if (const auto* edges = dynamic_cast<const IfcEdgeLoop*>(&loop)) {
        for (const auto& edge : edges->m_EdgeList)
            addEdge(*edge, factors, points);
    }
    // addPoint can't see that the last point repeats the first: A, B, C, A becomes A, B, C here.
    // At least one point stays.
    while (points.size() > 1 && points.back().IsSame(points.front()))
        points.pop_back();
    return points;
}

} // namespace aec::ifc
