// The boolean results of a file, and the half spaces that cut its bodies.
#include "convert/core/IfcPlacementAlgo.h"
#include "convert/import/IfcImportLogger.h"
#include "convert/import/geometry/BodyBooleans.h"
#include "convert/import/geometry/IfcContourImporter.h"
#include "convert/import/geometry/IfcMbSolidImporter.h"
#include "convert/import/geometry/IfcSurfaceImporter.h"
#include "convert/import/geometry/RequiredAttributes.h"
#include "ifc2x3/IfcAxis2Placement3D.h"
#include "ifc2x3/IfcBooleanClippingResult.h"
#include "ifc2x3/IfcBoundedCurve.h"
#include "ifc2x3/IfcPolygonalBoundedHalfSpace.h"
#include "ifc2x3/IfcSurface.h"
#include "kernel/Contour.h"
#include "kernel/Solid.h"
#include "kernel/Surface.h"
#include "kernel/Sweep.h"

namespace aec::ifc {

namespace {

const IfcRepresentationItem& operandOf(const IfcBooleanResult& result, const IfcBooleanOperand& operand)
{
    return required(result, std::dynamic_pointer_cast<IfcRepresentationItem>(operand));
}

OperationType operationOf(const IfcBooleanResult& result)
{
    if (result.m_entity_enum == IFCBOOLEANCLIPPINGRESULT)
        return bo_Difference;
    switch (required(result, result.m_Operator).m_enum) {
    case IfcBooleanOperator::UNION:
        return bo_Union;
    case IfcBooleanOperator::INTERSECTION:
        return bo_Intersect;
    default:
        return bo_Difference;
    }
}

// The results of a chain, each of which is the first operand of the next one.
void listChain(const IfcBooleanResult& last, std::vector<const IfcBooleanResult*>& chain)
{
    const CIfcNestingGuard guard(last);
    if (const auto* before = dynamic_cast<const IfcBooleanResult*>(&operandOf(last, last.m_FirstOperand)))
        listChain(*before, chain);
    chain.push_back(&last);
}

// What a result of a chain does to the body that the one before it leaves.
struct Step
{
    const IfcBooleanResult& result;
    OperationType operation;
    SPtr<MbSolid> tool; // null for a half space
    MbCube cube;        // of the tool
};

// Whether both give the same body in either order, and at once. A hole that ends just before another one is drawn out
// to it, so holes must lie apart.
bool areIndependent(const Step& a, const Step& b)
{
    return a.tool && b.tool && a.operation == b.operation &&
           (a.operation == bo_Union || (a.operation == bo_Difference && !a.cube.IsIntersect(b.cube, 1)));
}

using StepGroup = std::vector<Step>; // of independent steps

// Joins the earliest group that it can go back to.
void addStep(std::vector<StepGroup>& groups, Step step)
{
    const auto isIndependent = [&](const Step& other) { return areIndependent(other, step); };
    size_t group = groups.size();
    while (group > 0 && std::ranges::all_of(groups[group - 1], isIndependent))
        --group;
    if (group == groups.size())
        groups.emplace_back();
    groups[group].push_back(std::move(step));
}

// Null for a single step, and when one of them fails.
SPtr<MbSolid> combineAtOnce(const MbSolid& solid, const StepGroup& steps)
try {
    std::vector<SPtr<MbSolid>> tools;
    for (const Step& step : steps)
        tools.push_back(step.tool);
    return tools.size() > 1 ? combineBodies(solid, tools, steps[0].operation) : nullptr;
} catch (const std::exception&) {
    return nullptr;
}

// The part of a prism behind a plane that goes through all its upright edges: one end moves onto the plane. Null for
// any other plane, and for a prism with round sides.
SPtr<MbSolid> cutUprightEdges(const MbSolid& prism, const MbVector3D& up, const MbAxis3D& plane)
{
    const MbPolygonShell* polygons = prism.GetShell()->GetPolygons();
    if (!polygons)
        return nullptr;
    MbPolygonShell faces = *polygons;
    const double slope = plane.direction * up;
    const auto isLower = [&](const MbCartPoint3D& a, const MbCartPoint3D& b) { return (a - b) * up < 0; };
    const auto [lowest, highest] = std::ranges::minmax_element(polygons->points, isLower);
    const double length = (*highest - *lowest) * up;
    for (MbCartPoint3D& point : faces.points) {
        if (((point - *lowest) * up > length / 2) != (slope > 0)) // of the other end
            continue;
        const double way = (plane.origin - point) * plane.direction / slope;
        if (!(way * slope < 0 && std::abs(way) < length))
            return nullptr;
        point += up * way;
    }
    return new MbSolid(std::move(faces));
}

} // namespace

// Every operation goes through the whole body. So steps that don't depend on each other are done at once, such as the
// hundreds of holes of a plate.
SPtr<MbSolid> CIfcMbSolidImporter::convertBooleanResult(const IfcBooleanResult& last) const
{
    std::vector<const IfcBooleanResult*> chain;
    listChain(last, chain);
    SPtr<MbSolid> solid = convert(operandOf(*chain[0], chain[0]->m_FirstOperand));
    const auto attempt = [&](const IfcBooleanResult& result, const auto& action) {
        try {
            action();
        } catch (const std::exception& error) {
            if (!m_keepFirstOperandOnFailure)
                throw;
            CIfcImportLogger::logImportError(error, result);
        }
    };

    std::vector<StepGroup> groups;
    for (const IfcBooleanResult* result : chain)
        attempt(*result, [&] {
            Step step{*result, operationOf(*result), nullptr, {}};
            const IfcRepresentationItem& operand = operandOf(*result, result->m_SecondOperand);
            if (!dynamic_cast<const IfcHalfSpaceSolid*>(&operand)) {
                step.tool = convert(operand);
                step.cube = step.tool->GetGabarit();
            }
            addStep(groups, std::move(step));
        });

    for (const StepGroup& group : groups) {
        if (SPtr<MbSolid> combined = combineAtOnce(*solid, group)) {
            solid = std::move(combined);
            continue;
        }
        for (const Step& step : group)
            attempt(step.result, [&] {
                SPtr<MbSolid> combined = step.tool ? combineBodies(*solid, {&step.tool, 1}, step.operation)
                                                   : combineWithHalfSpace(*solid, step.result);
                if (!combined)
                    IFC_IMPORT_THROW(step.result, L"The boolean operation leaves no body");
                solid = std::move(combined);
            });
    }
    return solid;
}

SPtr<MbSolid> CIfcMbSolidImporter::combineWithHalfSpace(const MbSolid& solid, const IfcBooleanResult& result) const
{
    const OperationType operation = operationOf(result);
    if (operation == bo_Union)
        IFC_IMPORT_THROW(result, L"A half space can't be added to a body");
    const auto& halfSpace = static_cast<const IfcHalfSpaceSolid&>(operandOf(result, result.m_SecondOperand));
    if (halfSpace.m_entity_enum != IFCPOLYGONALBOUNDEDHALFSPACE)
        return clip(solid, halfSpace, operation == bo_Intersect);
    const SPtr<MbSolid> tools[] = {
        makeBoundedHalfSpace(solid, static_cast<const IfcPolygonalBoundedHalfSpace&>(halfSpace))};
    return tools[0] ? combineBodies(solid, tools, operation) : operation == bo_Difference ? solid.Duplicate() : nullptr;
}

// The agreement flag says that the normal points away from the half space. The box around a boxed one only hints at
// how much of it is needed.
SPtr<MbSolid> CIfcMbSolidImporter::clip(const MbSolid& solid, const IfcHalfSpaceSolid& halfSpace,
                                        bool keepsHalfSpace) const
{
    const SPtr<MbSurface> surface = CIfcSurfaceImporter(m_factors).import(required(halfSpace, halfSpace.m_BaseSurface));
    if (!surface)
        IFC_IMPORT_THROW(halfSpace, L"Only planes can bound a half space");
    const bool isBehind = required(halfSpace, halfSpace.m_AgreementFlag);
    return cutBody(solid, *surface, isBehind == keepsHalfSpace ? -1 : 1);
}

// As much of the half space as the solid can reach: the prism over the polygon, which has no ends, as long as the
// solid and cut by the plane. Null when none of it reaches there.
SPtr<MbSolid> CIfcMbSolidImporter::makeBoundedHalfSpace(const MbSolid& solid,
                                                        const IfcPolygonalBoundedHalfSpace& halfSpace) const
{
    MbPlacement3D position = convertAxis2Placement3D(required(halfSpace, halfSpace.m_Position), m_factors);
    const SPtr<MbContour> boundary =
        CIfcContourImporter::convert(required(halfSpace, halfSpace.m_PolygonalBoundary), m_factors);
    MbCube cube;
    solid.CalculateLocalGabarit(position.GetMatrixInto(), cube);
    const double margin = 1 + 0.2 * cube.GetLengthZ();
    const SPtr<MbSolid> prism =
        ExtrusionSolid({position, boundary}, position.GetAxisZ(), {cube.pmax.z + margin, margin - cube.pmin.z});
    if (!prism)
        IFC_IMPORT_THROW(halfSpace, L"The boundary of the half space has no area");
    const SPtr<MbSurface> surface = CIfcSurfaceImporter(m_factors).import(required(halfSpace, halfSpace.m_BaseSurface));
    if (const auto plane = surface ? surface->GetPlanePlacement() : std::nullopt) {
        const int side = required(halfSpace, halfSpace.m_AgreementFlag) ? 1 : -1;
        const MbAxis3D outwards(plane->GetOrigin(), plane->GetAxisZ() * side);
        if (SPtr<MbSolid> cut = cutUprightEdges(*prism, position.GetAxisZ(), outwards))
            return cut;
    }
    return clip(*prism, halfSpace, true);
}

} // namespace aec::ifc
