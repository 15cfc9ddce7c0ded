/*
 * Turns the edges of a roof's outline into its geometry, or into a sentence that says why there is
 * none: calculateRoofData catches the MathException with which a step gives up. The steps build on
 * each other. The gables get their overhangs first and the eaves theirs next, while the skeleton
 * is calculated without the overhangs of the eaves and its faces are then carried on to the full
 * outline. The outline is checked after each move, before anything is built on it.
 */
#include "model/roofs/RoofData.h"

#include "aecmath/Contours.h"
#include "aecmath/Precise.h"
#include "base/Exceptions.h"
#include "kernel/Contour.h"
#include "kernel/Cube.h"
#include "kernel/Line.h"
#include "model/roofs/RoofMath.h"
#include "model/roofs/RoofOverhangAlgorithm.h"

namespace aec {

MbRect1D CRoofData::getZRange() const
{
    MbCube box;
    for (const auto& face : faces)
        face->AddYourGabaritTo(box);
    return {box.pmin.z, box.pmax.z};
}

namespace drawing {

namespace {

void checkOutline(const MbContour& outline, const wchar_t* fault)
{
    if (outline.GetSegmentsCount() < 3 || !outline.IsClosed() || outline.IsSelfIntersect())
        AEC_THROW(MathException, fault);
}

// Corners at which the roof would have to break off.
void checkCorners(const std::vector<Slope>& slopes)
{
    const auto fail = [](const wchar_t* fault, const Slope& slope) {
        AEC_THROW(MathException, fault + (L", after edge " + std::to_wstring(slope.index)) + L" of its outline.");
    };
    for (std::size_t i = 0; i < slopes.size(); ++i) {
        const Slope &slope = slopes[i], &next = slopes[(i + 1) % slopes.size()];
        const MbDirection edge(slope.curve->GetStartPoint(), slope.curve->GetEndPoint()),
            nextEdge(next.curve->GetStartPoint(), next.curve->GetEndPoint());
        const bool isStraight = edge.Colinear(nextEdge);
        // Along a counter-clockwise outline a negative cross product is a right turn, an inner
        // corner. An eave and a gable may meet in an outer corner or in one line.
        if (slope.isGable() != next.isGable()) {
            if (!isStraight && (edge | nextEdge) < 0)
                fail(L"An eave and a gable meet in an inner corner", slope);
        } else if (!slope.isGable() && isStraight) {
            // A missing height counts as 0, so it agrees with an explicit 0.
            if (!aecmath::isEqual(slope.oElevationRelativeToLevel.value_or(0),
                                  next.oElevationRelativeToLevel.value_or(0)))
                fail(L"Eaves of two heights meet in one line", slope);
            if (!aecmath::isEqual(slope.oAngle, next.oAngle))
                fail(L"Eaves of two slopes meet in one line", slope);
        }
    }
}

bool isSamePlane(const Slope& a, const Slope& b)
{
    return makeSlopePlane(a).GetPlacement().Complanar(makeSlopePlane(b).GetPlacement());
}

std::vector<SPtr<const MbCurve>> findPlanLines(const MbContour& outline, const std::vector<Slope>& slopes,
                                               const Skeleton& skeleton)
{
    std::vector<SPtr<const MbCurve>> lines(outline.GetSegments().begin(), outline.GetSegments().end());
    // Two eaves in one line, with one height and one angle, still have a skeleton line between
    // them, but it lies within a single plane and there is no crease to show.
    for (const auto& [begin, end, left, right] : skeleton.arcs)
        if (!slopes[left].isGable() && !slopes[right].isGable() && !isSamePlane(slopes[left], slopes[right]))
            lines.emplace_back(new MbLineSegment(skeleton.points[begin], skeleton.points[end]));
    return lines;
}

void calculate(const std::vector<Slope>& edges, CRoofData& data)
{
    const std::vector<Slope> slopes = prepareSlopes(edges);
    checkOutline(*joinEdges(slopes), L"Its outline isn't closed, or crosses itself.");
    // Results are stored as they come, so a fault in a later step leaves the earlier ones filled.
    // Whoever reads them has to ask isValid() first.
    data.slopes = applyGableOverhangs(slopes);
    checkOutline(*joinEdges(data.slopes), L"Its outline crosses itself with the overhangs of the gables.");
    const SPtr<MbContour> outline = buildOverhangContour(data.slopes);
    checkOutline(*outline, L"Its outline crosses itself with the overhangs.");
    data.outline = outline;
    if (isFlatRoof(data.slopes)) {
        data.faces = {aecmath::createBoundedPlane(outline, MbPlane())};
        return;
    }
    checkCorners(data.slopes);
    const Skeleton skeleton = calculateSkeleton(data.slopes);
    const auto faces = buildRoofFaces(data.slopes, skeleton, *outline);
    data.faces.assign(faces.begin(), faces.end());
    data.planLines = findPlanLines(*outline, data.slopes, skeleton);
}

} // namespace

CRoofData calculateRoofData(const std::vector<Slope>& outline)
{
    CRoofData data;
    try {
        calculate(outline, data);
        // The fault starts out as a sentence and is cleared only here, after the last step has
        // passed.
        data.fault.clear();
    } catch (const MathException& error) {
        data.fault = messageOf(error);
    }
    return data;
}

} // namespace drawing
} // namespace aec
