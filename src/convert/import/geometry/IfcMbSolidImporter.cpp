/*
 * Builds kernel solids from IFC bodies. Control enters at convert, which hands the item to
 * convertItem and turns a null or empty answer into an exception, so the single converters may
 * return null. convertItem chooses by entity type; CSG trees come back to convert for their root.
 * Swept areas and CSG primitives are built in their own coordinates first and moved by their
 * position last. The only shared state is the measure factors and the failure flag, both fixed at
 * construction.
 */
#include "convert/import/geometry/IfcMbSolidImporter.h"

#include "aecmath/Contours.h"
#include "aecmath/Solids.h"
#include "convert/core/IfcPlacementAlgo.h"
#include "convert/import/geometry/IfcCurveImporter.h"
#include "convert/import/geometry/IfcFaceSetImporter.h"
#include "convert/import/geometry/IfcProfileDefImporter.h"
#include "convert/import/geometry/RequiredAttributes.h"
#include "ifc2x3/IfcAxis2Placement3D.h"
#include "ifc2x3/IfcBlock.h"
#include "ifc2x3/IfcBooleanClippingResult.h"
#include "ifc2x3/IfcBoundingBox.h"
#include "ifc2x3/IfcClosedShell.h"
#include "ifc2x3/IfcCsgSolid.h"
#include "ifc2x3/IfcCurve.h"
#include "ifc2x3/IfcExtrudedAreaSolid.h"
#include "ifc2x3/IfcFaceBasedSurfaceModel.h"
#include "ifc2x3/IfcFacetedBrep.h"
#include "ifc2x3/IfcOpenShell.h"
#include "ifc2x3/IfcProfileDef.h"
#include "ifc2x3/IfcRectangularPyramid.h"
#include "ifc2x3/IfcRepresentation.h"
#include "ifc2x3/IfcRevolvedAreaSolid.h"
#include "ifc2x3/IfcRightCircularCone.h"
#include "ifc2x3/IfcRightCircularCylinder.h"
#include "ifc2x3/IfcShellBasedSurfaceModel.h"
#include "ifc2x3/IfcSphere.h"
#include "ifc2x3/IfcSweptDiskSolid.h"
#include "kernel/Arc.h"
#include "kernel/Contour.h"
#include "kernel/Curve3D.h"
#include "kernel/Line.h"
#include "kernel/Region.h"
#include "kernel/Solid.h"
#include "kernel/Sweep.h"

#include <numbers>

namespace aec::ifc {

namespace {

using Factors = CIfcMeasureFactorsProvider;
using Regions = std::vector<SPtr<MbRegion>>;

constexpr double fullTurn = 2 * std::numbers::pi;

// Where the parts of a profile overlap they count once.
Regions importSweptArea(const IfcSweptAreaSolid& solid, const Factors& factors)
{
    // A single region has nothing to overlap with, so the union runs only for two or more.
    auto regions = CIfcProfileDefImporter::importIfcProfileAsRegions(required(solid, solid.m_SweptArea), factors);
    return regions.size() > 1 ? BooleanRegions(regions, {}, bo_Union) : regions;
}

MbSweptData makeSweptData(const Regions& regions)
{
    // The contours of all regions go into one flat list in the global XY plane. The body is thus
    // swept in its own coordinates, and its position must be applied afterwards.
    std::vector<SPtr<MbContour>> contours;
    for (const SPtr<MbRegion>& region : regions)
        contours.insert(contours.end(), region->GetContours().begin(), region->GetContours().end());
    return {MbPlacement3D::global, std::move(contours)};
}

// Files turn a ball from its whole circle. Both halves of such a figure sweep the same space, so this gives the one
// right of the axis. Nothing for a figure that lies on one side, or whose halves differ.
std::optional<Regions> takeHalfOf(const Regions& figure, const MbAxis3D& axis)
{
    // The figure is flat, so only the part of the axis in its plane counts. In the frame the
    // distance from the axis is simply x: for an axis through (5, 0) along (0, 1), the point (7,
    // 3) becomes (2, 3).
    const MbDirection up(axis.direction.x, axis.direction.y);
    const MbPlacement frame(MbCartPoint(axis.origin.x, axis.origin.y), -up.Perpendicular()); // its Y is the axis
    const auto transformed = [](const Regions& regions, const MbMatrix& matrix) {
        Regions result;
        // Transform works in place, so each region is copied first; the caller still needs its
        // figure when no half is found.
        for (const SPtr<MbRegion>& region : regions)
            result.emplace_back(region->Duplicate())->Transform(matrix);
        return result;
    };
    const Regions whole = transformed(figure, frame.GetMatrixInto());
    MbRect box;
    for (const SPtr<MbRegion>& region : whole)
        region->AddYourGabaritTo(box);
    // The figure must reach over the axis on both sides by more than the tolerance. A box from 0
    // to 5 only touches it and is left alone, one from -2 to 3 goes on.
    if (box.left > -Math::LengthEps || box.right < Math::LengthEps)
        return std::nullopt;

    // Covers everything right of the axis, with 1 to spare on the outer sides. It must hold the
    // mirrored left half too, hence the larger reach: a box from -4 to 3 gives a width of 5.
    const SPtr<MbRegion> side =
        new MbRegion(aecmath::createRectContour({0, box.bottom - 1, std::max(-box.left, box.right) + 1, box.top + 1}));
    const MbMatrix mirror({-1, 0}, {0, 1}, {});
    // The left half is mirrored onto the right side, so that the two can be laid over each other.
    const Regions right = BooleanRegions(whole, {&side, 1}, bo_Intersect),
                  left = BooleanRegions(transformed(whole, mirror), {&side, 1}, bo_Intersect);
    const double area = aecmath::regionsArea(right),
                 common = aecmath::regionsArea(BooleanRegions(right, left, bo_Intersect));
    // Both halves must match what they share to a thousandth of the right one. One test alone
    // isn't enough: with 100 on the right, 150 on the left and 100 in common, the right half fits
    // fully, but the left one has 50 more.
    if (std::abs(area - common) > area / 1000 || std::abs(aecmath::regionsArea(left) - common) > area / 1000)
        return std::nullopt;
    // Back to the coordinates of the profile, in which the caller's axis is given.
    return transformed(right, frame.GetMatrixFrom());
}

// Moves the solid itself, not a copy. A null solid passes through for convert to report, and an
// entity without a position stays where it was built.
template <class Entity>
SPtr<MbSolid> placed(SPtr<MbSolid> solid, const Entity& entity, const Factors& factors)
{
    if (solid && entity.m_Position)
        solid->Transform(convertAxis2Placement3D(*entity.m_Position, factors).GetMatrixFrom());
    return solid;
}

SPtr<MbSolid> makeBox(const MbCartPoint3D& corner, double x, double y, double z)
{
    return new MbSolid(MbPolygonShell::Box({corner, corner + MbVector3D(x, y, z)}));
}

// A figure right of the Y axis, turned about it; Y becomes Z.
SPtr<MbSolid> turnFigure(SPtr<MbContour> figure)
{
    // The figure's point (2, 5) lands at (2, 0, 5), so its Y axis falls on the axis of the turn.
    const MbPlacement3D upright(MbVector3D::xAxis, MbVector3D::zAxis, MbCartPoint3D());
    return RevolutionSolid({upright, std::move(figure)}, {{}, MbVector3D::zAxis}, {fullTurn});
}

std::vector<std::shared_ptr<IfcConnectedFaceSet>> faceSetsOf(const IfcShellBasedSurfaceModel& model)
{
    std::vector<std::shared_ptr<IfcConnectedFaceSet>> faceSets;
    // Shells that aren't connected face sets are skipped without a message.
    for (const IfcShell& shell : model.m_SbsmBoundary)
        if (auto faceSet = std::dynamic_pointer_cast<IfcConnectedFaceSet>(shell))
            faceSets.push_back(std::move(faceSet));
    return faceSets;
}

} // namespace

bool CIfcMbSolidImporter::isBody(const IfcRepresentationItem& item)
{
    // The casts take in derived classes, the two comparisons only the exact type. True doesn't
    // promise that convert succeeds: a surface curve swept area is a solid model too, but
    // convertItem throws for it.
    return dynamic_cast<const IfcSolidModel*>(&item) || dynamic_cast<const IfcBooleanResult*>(&item) ||
           dynamic_cast<const IfcCsgPrimitive3D*>(&item) || item.m_entity_enum == IFCFACEBASEDSURFACEMODEL ||
           item.m_entity_enum == IFCSHELLBASEDSURFACEMODEL;
}

bool CIfcMbSolidImporter::hasBody(const IfcRepresentation& representation)
{
    const auto& items = representation.m_Items;
    return std::any_of(items.begin(), items.end(), [](const auto& item) { return isBody(*item); });
}

SPtr<MbSolid> CIfcMbSolidImporter::convert(const IfcRepresentationItem& item) const
{
    // Has to live until the item is converted, because CSG roots and operands of boolean results
    // lead back into this method.
    const CIfcNestingGuard guard(item);
    SPtr<MbSolid> solid = convertItem(item);
    if (!solid || solid->IsEmpty())
        IFC_IMPORT_THROW(item, L"Couldn't create solid");
    return solid;
}

SPtr<MbSolid> CIfcMbSolidImporter::convertItem(const IfcRepresentationItem& item) const
{
    switch (item.m_entity_enum) {
    case IFCEXTRUDEDAREASOLID:
        return convertExtrusion(static_cast<const IfcExtrudedAreaSolid&>(item));
    case IFCREVOLVEDAREASOLID:
        return convertRevolution(static_cast<const IfcRevolvedAreaSolid&>(item));
    case IFCSURFACECURVESWEPTAREASOLID:
        IFC_IMPORT_THROW(item, L"Not implemented");
    case IFCSWEPTDISKSOLID:
        return convertSweptDisk(static_cast<const IfcSweptDiskSolid&>(item));
    case IFCFACETEDBREP:
    case IFCFACETEDBREPWITHVOIDS:
        return importBrep(static_cast<const IfcManifoldSolidBrep&>(item), m_factors);
    case IFCFACEBASEDSURFACEMODEL:
        return importFaceSets(static_cast<const IfcFaceBasedSurfaceModel&>(item).m_FbsmFaces, m_factors);
    case IFCSHELLBASEDSURFACEMODEL:
        return importFaceSets(faceSetsOf(static_cast<const IfcShellBasedSurfaceModel&>(item)), m_factors);
    case IFCBOOLEANRESULT:
    case IFCBOOLEANCLIPPINGRESULT:
        return convertBooleanResult(static_cast<const IfcBooleanResult&>(item));
    case IFCCSGSOLID: {
        const IfcCsgSelect& root = static_cast<const IfcCsgSolid&>(item).m_TreeRootExpression;
        // Goes through convert rather than convertItem, so that the root gets its own nesting
        // guard and check for emptiness.
        return convert(required(item, std::dynamic_pointer_cast<IfcRepresentationItem>(root)));
    }
    case IFCBOUNDINGBOX: {
        const auto& box = static_cast<const IfcBoundingBox&>(item);
        return makeBox(makePoint3D(box.m_Corner, m_factors), requiredLength(box, box.m_XDim, m_factors),
                       requiredLength(box, box.m_YDim, m_factors), requiredLength(box, box.m_ZDim, m_factors));
    }
    // Primitives share one position attribute, so they are placed here once and convertPrimitive
    // needn't care about it.
    default:
        if (const auto* primitive = dynamic_cast<const IfcCsgPrimitive3D*>(&item))
            return placed(convertPrimitive(*primitive), *primitive, m_factors);
        IFC_IMPORT_THROW(item, L"Unexpected solid type");
    }
}

SPtr<MbSolid> CIfcMbSolidImporter::convertExtrusion(const IfcExtrudedAreaSolid& solid) const
{
    const double depth = requiredLength(solid, solid.m_Depth, m_factors);
    if (depth <= Math::LengthEps)
        IFC_IMPORT_THROW(solid, L"The depth of an extrusion must be positive");
    // Called only for its check, since makeVector3D takes the pointer itself.
    required(solid, solid.m_ExtrudedDirection);
    const MbVector3D direction = makeVector3D(solid.m_ExtrudedDirection);
    // The direction is in the coordinates of the solid, like the profile. Placing the finished
    // body turns both together.
    return placed(ExtrusionSolid(makeSweptData(importSweptArea(solid, m_factors)), direction, {depth}), solid,
                  m_factors);
}

SPtr<MbSolid> CIfcMbSolidImporter::convertRevolution(const IfcRevolvedAreaSolid& solid) const
{
    double angle = m_factors.getAngle(required(solid, solid.m_Angle));
    const MbAxis3D axis = convertAxis1Placement(required(solid, solid.m_Axis), m_factors);
    Regions area = importSweptArea(solid, m_factors);
    // From half a turn on, in either sense, a symmetrical figure fills the whole ring: a full
    // circle turned by 180 degrees about its diameter gives the same ball as half of it turned by
    // 360. Below that the two halves leave gaps, so the figure must stay whole. A figure on one
    // side of the axis keeps its angle.
    if (std::abs(angle) > std::numbers::pi - Math::AngleEps)
        if (const auto half = takeHalfOf(area, axis)) { // together the halves come all the way round
            area = *half;
            angle = fullTurn;
        }
    return placed(RevolutionSolid(makeSweptData(area), axis, {angle}), solid, m_factors);
}

// The whole directrix is swept: the parameters of the solid, where a file gives others, are known to be unreliable.
// Only those of a bare circle are read, since it has no other way to say which arc of it is meant.
SPtr<MbSolid> CIfcMbSolidImporter::convertSweptDisk(const IfcSweptDiskSolid& solid) const
{
    SPtr<MbCurve3D> directrix =
        CIfcCurveImporter::convert3D(required(solid, solid.m_Directrix, L"No directrix"), m_factors);
    if (solid.m_Directrix->m_entity_enum == IFCCIRCLE && solid.m_StartParam != nullptr && solid.m_EndParam != nullptr) {
        const double from = solid.m_StartParam->m_value * m_factors.getAngleFactor(),
                     to = solid.m_EndParam->m_value * m_factors.getAngleFactor();
        // In degrees, from 270 to 90 gives 90 - 270 + 360 = 180, an arc that runs through 0 and is
        // trimmed from 270 to 450. Equal parameters give a full turn.
        const double turn = 2 * std::numbers::pi, way = to > from ? to - from : to - from + turn; // past the start
        // A way of about nothing or of a full turn or more means the whole circle, which needs no
        // trimming.
        if (way > Math::AngleEps && way < turn - Math::AngleEps)
            directrix = directrix->Trimmed(from, from + way);
    }
    if (directrix->IsDegenerate())
        IFC_IMPORT_THROW(solid, L"No baseline");
    const double radius = m_factors.getLength(required(solid, solid.m_Radius, L"No radius"));
    double inner = solid.m_InnerRadius != nullptr ? m_factors.getLength(solid.m_InnerRadius) : 0;
    if (inner > radius)
        IFC_IMPORT_THROW(solid, L"Incorrect inner radius");
    // Equal radii would leave no wall, so the disk counts as full.
    if (inner == radius)
        inner = 0;
    // The second argument is the thickness of the wall, not the inner radius: radii of 50 and 45
    // pass 5. A full disk passes 0.
    return aecmath::createSweptDiskSolid(radius, inner > 0 ? radius - inner : 0, *directrix);
}

SPtr<MbSolid> CIfcMbSolidImporter::convertPrimitive(const IfcCsgPrimitive3D& primitive) const
{
    const auto length = [&](const auto& value) { return requiredLength(primitive, value, m_factors); };
    switch (primitive.m_entity_enum) {
    case IFCBLOCK: {
        const auto& block = static_cast<const IfcBlock&>(primitive);
        return makeBox({}, length(block.m_XLength), length(block.m_YLength), length(block.m_ZLength));
    }
    case IFCRECTANGULARPYRAMID: {
        const auto& pyramid = static_cast<const IfcRectangularPyramid&>(primitive);
        const double x = length(pyramid.m_XLength), y = length(pyramid.m_YLength);
        MbPolygonShell faces;
        // The base lies at height 0 with one corner at the origin, and point 4 is the apex above
        // its middle.
        faces.points = {{0, 0, 0}, {x, 0, 0}, {x, y, 0}, {0, y, 0}, {x / 2, y / 2, length(pyramid.m_Height)}};
        // The base runs backwards so that it faces down, while the sides run forwards and face
        // outwards. Each edge is thus used once in either direction; the last side is 3, 0, 4.
        faces.AddFace({3, 2, 1, 0});
        for (std::uint32_t i = 0; i < 4; ++i)
            faces.AddFace({i, (i + 1) % 4, 4});
        return new MbSolid(std::move(faces));
    }
    case IFCRIGHTCIRCULARCYLINDER: {
        const auto& cylinder = static_cast<const IfcRightCircularCylinder&>(primitive);
        const SPtr<MbContour> circle = new MbContour(new MbArc(length(cylinder.m_Radius)));
        return ExtrusionSolid({MbPlacement3D::global, circle}, MbVector3D::zAxis, {length(cylinder.m_Height)});
    }
    case IFCRIGHTCIRCULARCONE: {
        const auto& cone = static_cast<const IfcRightCircularCone&>(primitive);
        // Half of the cone's section: the foot of the axis, the rim and the apex. The closing side
        // lies on the axis.
        const MbCartPoint corners[] = {{0, 0}, {length(cone.m_BottomRadius), 0}, {0, length(cone.m_Height)}};
        return turnFigure(MbContour::Polyline(corners, true));
    }
    case IFCSPHERE: {
        const double radius = length(static_cast<const IfcSphere&>(primitive).m_Radius);
        // The arc runs from the lower pole to the upper one on the right of the axis, as
        // turnFigure needs it. The segment that closes it lies on the axis.
        const SPtr<MbContour> half = new MbContour(new MbArc(MbCartPoint(), {0, -radius}, {0, radius}, 1));
        half->CloseByLineSeg();
        return turnFigure(half);
    }
    default:
        IFC_IMPORT_THROW(primitive, L"Unexpected CSG primitive");
    }
}

} // namespace aec::ifc
