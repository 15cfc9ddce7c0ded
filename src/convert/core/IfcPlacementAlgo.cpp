/*
 * Turns points, directions and placements of IFC files into kernel geometry, and relates such
 * placements to each other. Two small readers refuse null and fewer than two numbers, so the
 * converters after them may take the first two unasked. The placement converters build on those
 * for points and directions, and calculateGlobalPlacement climbs a chain of local placements with
 * them. Nothing is kept between calls.
 */
#include "convert/core/IfcPlacementAlgo.h"

#include "convert/core/IfcImportError.h"
#include "convert/core/IfcMeasureFactorsProvider.h"
#include "ifc2x3/IfcAxis1Placement.h"
#include "ifc2x3/IfcAxis2Placement2D.h"
#include "ifc2x3/IfcAxis2Placement3D.h"
#include "ifc2x3/IfcCartesianPoint.h"
#include "ifc2x3/IfcDirection.h"
#include "ifc2x3/IfcLocalPlacement.h"
#include "ifc2x3/IfcVector.h"
#include "model/elements/Level.h"

#include <set>

namespace aec::ifc {

namespace {

// The numbers of a point or direction. Files mix up plane and space: a third number may be missing or too much.
const auto& getCoordinates(const std::shared_ptr<IfcCartesianPoint>& point)
{
    if (!point)
        AEC_THROW(IfcImportException, L"Point is missing");
    if (point->m_Coordinates.size() < 2)
        IFC_IMPORT_THROW(*point, L"Wrong point dimension");
    return point->m_Coordinates;
}

// The reference leads into the entity itself, so it holds only while the caller's pointer keeps
// that alive.
const auto& getRatios(const std::shared_ptr<IfcDirection>& direction)
{
    if (!direction)
        AEC_THROW(IfcImportException, L"Direction is missing");
    if (direction->m_DirectionRatios.size() < 2)
        IFC_IMPORT_THROW(*direction, L"Wrong direction dimension");
    return direction->m_DirectionRatios;
}

} // namespace

MbCartPoint3D makePoint3D(const std::shared_ptr<IfcCartesianPoint>& point, const CIfcMeasureFactorsProvider& factors)
{
    const auto& p = getCoordinates(point);
    // A plane point lands on Z = 0: in a file in metres (1, 2) becomes (1000, 2000, 0).
    return {factors.toMillimetres(p[0]), factors.toMillimetres(p[1]), p.size() > 2 ? factors.toMillimetres(p[2]) : 0};
}

MbCartPoint makePoint2D(const std::shared_ptr<IfcCartesianPoint>& point, const CIfcMeasureFactorsProvider& factors)
{
    const auto& p = getCoordinates(point);
    return {factors.toMillimetres(p[0]), factors.toMillimetres(p[1])};
}

MbVector3D makeVector3D(const std::shared_ptr<IfcDirection>& direction)
{
    const auto& ratios = getRatios(direction);
    MbVector3D vector(ratios[0], ratios[1], ratios.size() > 2 ? ratios[2] : 0);
    // Ratios give a direction, not a length: (3, 4) becomes (0.6, 0.8, 0).
    vector.Normalize();
    return vector;
}

MbVector makeVector2D(const std::shared_ptr<IfcDirection>& direction)
{
    const auto& ratios = getRatios(direction);
    MbVector vector(ratios[0], ratios[1]);
    vector.Normalize();
    return vector;
}

MbDirection makeDirection2D(const std::shared_ptr<IfcDirection>& direction)
{
    const auto& ratios = getRatios(direction);
    return MbDirection(ratios[0], ratios[1]);
}

MbVector3D convertVector3D(const IfcVector& vector, const CIfcMeasureFactorsProvider& factors)
{
    // The length comes from the magnitude alone: ratios (0, 5) with magnitude 2 in metres give (0,
    // 2000, 0).
    return makeVector3D(vector.m_Orientation) * factors.getLength(vector.m_Magnitude);
}

MbVector convertVector2D(const IfcVector& vector, const CIfcMeasureFactorsProvider& factors)
{
    return makeVector2D(vector.m_Orientation) * factors.getLength(vector.m_Magnitude);
}

MbAxis3D convertAxis1Placement(const IfcAxis1Placement& placement, const CIfcMeasureFactorsProvider& factors)
{
    return {makePoint3D(placement.m_Location, factors),
            placement.m_Axis ? makeVector3D(placement.m_Axis) : MbVector3D::zAxis};
}

MbPlacement3D convertAxis2Placement3D(const IfcAxis2Placement3D& placement, const CIfcMeasureFactorsProvider& factors)
{
    return {makePoint3D(placement.m_Location, factors),
            placement.m_Axis ? makeVector3D(placement.m_Axis) : MbVector3D::zAxis,
            placement.m_RefDirection ? makeVector3D(placement.m_RefDirection) : MbVector3D::xAxis};
}

MbPlacement convertAxis2Placement2D(const IfcAxis2Placement2D& placement, const CIfcMeasureFactorsProvider& factors)
{
    return MbPlacement(makePoint2D(placement.m_Location, factors),
                       placement.m_RefDirection ? makeDirection2D(placement.m_RefDirection) : MbDirection());
}

MbPlacement3D convertAxis2Placement2DTo3D(const IfcAxis2Placement2D& placement,
                                          const CIfcMeasureFactorsProvider& factors)
{
    return makePlacement3DFrom2D(convertAxis2Placement2D(placement, factors), 0);
}

// Climbs from the placement to its parents and multiplies each one in on the right, which takes
// the result so far one frame further out. Without rotations, (1000, 0, 0) in a parent at (0, 0,
// 3000) gives (1000, 0, 3000).
MbPlacement3D calculateGlobalPlacement(const IfcLocalPlacement& placement, const CIfcMeasureFactorsProvider& factors,
                                       const IfcObjectPlacement* frame)
{
    MbPlacement3D global;
    std::set<const IfcLocalPlacement*> visited;
    for (const IfcLocalPlacement* local = &placement; local;) {
        const auto relative = std::dynamic_pointer_cast<IfcAxis2Placement3D>(local->m_RelativePlacement);
        if (!relative)
            AEC_THROW(InvalidArgException, L"Relative placement is invalid");
        // Without this a ring would never end: with A relative to B and B to A, the second visit
        // to A finds it in the set.
        if (!visited.insert(local).second)
            AEC_THROW(InvalidArgException, L"Placement is relative to itself");
        global = global * convertAxis2Placement3D(*relative, factors);

        const IfcObjectPlacement* parent = local->m_PlacementRelTo.get();
        // Tested before the parent is multiplied in, so the result is relative to the frame, and
        // before the cast, so the frame may be of another class. Null matches at the root. A frame
        // that isn't on the chain is never met, and the climb then ends in world coordinates.
        if (parent == frame)
            break;
        local = dynamic_cast<const IfcLocalPlacement*>(parent);
        if (parent && !local)
            AEC_THROW(InvalidArgException, L"Not supported placement type");
    }
    return global;
}

MbPlacement3D calculateRelativePlacement(const MbPlacement3D& a, const MbPlacement3D& b)
{
    // Unrotated, A at height 3500 and B at 3000 give a height of 500.
    return MbPlacement3D(a.GetMatrixToPlace(b));
}

MbPlacement3D makeLevelPlacement(const drawing::CLevel& level)
{
    return MbPlacement3D(MbCartPoint3D(0, 0, level.getElevation()));
}

std::optional<MbPlacement> makePlacement2D(const MbPlacement3D& placement)
{
    if (!placement.GetAxisZ().Colinear(MbVector3D::zAxis))
        return std::nullopt;
    const MbCartPoint3D& origin = placement.GetOrigin();
    const MbVector3D& x = placement.GetAxisX();
    // Z may also point straight down here. For X (1, 0, 0) and Z (0, 0, -1) a right-handed Y is
    // (0, -1, 0), mirrored when seen from above; hence the flag. The origin's height is dropped.
    return MbPlacement({origin.x, origin.y}, MbDirection(x.x, x.y), placement.GetAxisZ().z < 0);
}

MbPlacement3D makePlacement3DFrom2D(const MbPlacement& placement, double height)
{
    return placement2DOn3D(placement, MbPlacement3D(MbCartPoint3D(0, 0, height)));
}

MbPlacement3D placement2DOn3D(const MbPlacement& placement, const MbPlacement3D& plane)
{
    // Both axes are passed on, so a left-handed 2D placement keeps its mirrored Y.
    return {plane.VectorOn(placement.GetAxisX()), plane.VectorOn(placement.GetAxisY()),
            plane.PointOn(placement.GetOrigin())};
}

} // namespace aec::ifc
