/*
 * Works out how an opening looks from its wall: kind of form, width, height, bottom, middle on the
 * centre line and plan. The extrusions of the opening decide the path: a single horizontal one is
 * projected onto the wall's face, while upright ones are joined into one plan that the centre line
 * then crosses. The axis of the filler, turned round for some doors, settles the direction in
 * both. Whatever fits neither path gives nothing.
 */
#include "convert/import/elements/OpeningForm.h"

#include "aecmath/Contours.h"
#include "aecmath/Rotation.h"
#include "convert/import/ElementImport.h"
#include "convert/import/elements/OpeningExtrusion.h"
#include "convert/import/materials/IfcDoorStyleImporter.h"
#include "ifc2x3/IfcDoor.h"
#include "ifc2x3/IfcOpeningElement.h"
#include "model/elements/Wall.h"

// Files extrude their openings in two ways. Through the wall: the profile is the form that one sees on the wall. Or
// upwards: the profile is a plan, and the opening is a rectangle as wide as the centre line of the wall runs through
// it.
namespace aec {

namespace {

using drawing::CWall;

std::optional<OpeningForm> readThroughWall(const OpeningExtrusion& extrusion, const CWall& wall,
                                           const std::optional<MbVector>& fillerAxis)
{
    // X runs along the opening, with the extrusion to its left unless what fills it looks the other way.
    const MbDirection across(extrusion.way.x, extrusion.way.y);
    // The sign of the cross product tells on which side of the extrusion the filler's axis lies.
    // With a way along (0, 1), X is (1, 0); a filler axis of (-1, 0) gives a product of 1, and X
    // becomes (-1, 0).
    const bool isTurned = fillerAxis && (across | *fillerAxis) > 0;
    const MbPlacement plan(MbCartPoint(), isTurned ? across.Perpendicular() : -across.Perpendicular());
    const MbVector& along = plan.GetAxisX();
    // The origin is that of the level and Y points up, so in this frame the bottom of the
    // outline's box is the height above the level.
    const MbPlacement3D face({along.x, along.y, 0}, MbVector3D::zAxis, MbCartPoint3D());
    const SPtr<MbContour> outline = extrusion.profile->Duplicate();
    outline->Transform(aecmath::toMatrix2D(extrusion.placement.GetMatrixToPlace(face)));

    const auto forms = aecmath::tryToFindPrimitiveForm(*outline);
    const auto form = std::find_if(forms.begin(), forms.end(), [](const aecmath::FormAnalysisResult& candidate) {
        // The model gets no angle with the form, so only candidates that stand unturned will do.
        // The remainder lets a full turn pass as zero, while half a turn is refused.
        return std::abs(std::remainder(candidate.angle, 2 * std::numbers::pi)) <= Math::AngleEps;
    });
    if (form == forms.end())
        return std::nullopt;
    const MbRect box = outline->GetGabarit();
    const MbCartPoint3D& origin = extrusion.placement.GetOrigin();
    // Start and end of the extrusion, measured across the opening. When X is turned, so is Y, and
    // the end comes before the start: 100 to 340 becomes -100 to -340. That is why the rectangle
    // below sorts them.
    const double from = MbVector(origin.x, origin.y) * plan.GetAxisY(),
                 to = from + MbVector(extrusion.way.x, extrusion.way.y) * plan.GetAxisY();
    // From the middle of the opening, at the start of the extrusion, straight across to the centre
    // line. The line is extended so that an opening past the end of the wall still meets it.
    const auto middle = DirectPointProjection(*aecmath::createExtendedCurve(*wall.getCenterline().curve()),
                                              MbCartPoint(box.GetCenter().x, from) * plan.GetMatrixFrom(), across);
    const SPtr<MbContour> cut =
        aecmath::createRectContour({box.left, std::min(from, to), box.right, std::max(from, to)});
    if (!middle || !cut)
        return std::nullopt;

    SPtr<MbRegion> region = new MbRegion(cut);
    region->Transform(plan.GetMatrixFrom());
    return OpeningForm{{{form->kind, box.Height(), box.Width(), form->parameter, form->parameter}},
                       box.bottom,
                       *middle,
                       along,
                       region};
}

// Bodies extruded downwards count as well. The test for an empty list is needed because all_of
// holds for one, and readPlan takes the first extrusion without asking.
bool isUpright(const std::vector<OpeningExtrusion>& extrusions)
{
    return !extrusions.empty() && std::all_of(extrusions.begin(), extrusions.end(), [](const auto& extrusion) {
        return extrusion.way.Colinear(MbVector3D::zAxis);
    });
}

std::optional<OpeningPlan> readPlan(const std::vector<OpeningExtrusion>& extrusions)
{
    // A downward way has a negative z: from 3000 with -2100 the other end lies at 900.
    const auto getHeights = [](const OpeningExtrusion& extrusion) {
        const double z = extrusion.placement.GetOrigin().z;
        return MbRect1D(z, z + extrusion.way.z, true);
    };
    const MbRect1D heights = getHeights(extrusions[0]);
    std::vector<SPtr<MbContour>> outlines;
    for (const OpeningExtrusion& extrusion : extrusions) {
        const MbRect1D other = getHeights(extrusion);
        // One plan has one pair of heights, so bodies that begin or end at different levels can't
        // be joined.
        if (!aecmath::isEqual(other.min, heights.min, aecmath::meetingTolerance) ||
            !aecmath::isEqual(other.max, heights.max, aecmath::meetingTolerance))
            return std::nullopt;
        // The profile is shared with the extrusion, so a copy is moved.
        outlines.push_back(extrusion.profile->Duplicate());
        outlines.back()->Transform(aecmath::toMatrix2D(extrusion.placement.GetMatrixFrom()));
    }
    const SPtr<MbContour> outline = aecmath::createUnionContour(outlines);
    return outline ? std::optional(OpeningPlan{outline, heights}) : std::nullopt;
}

std::optional<OpeningForm> readUpwards(const std::vector<OpeningExtrusion>& extrusions, const CWall& wall,
                                       const std::optional<MbVector>& fillerAxis)
{
    const auto plan = readPlan(extrusions);
    if (!plan)
        return std::nullopt;
    const auto& [outline, heights] = *plan;
    const SPtr<MbCurve> line = aecmath::createExtendedCurve(*wall.getCenterline().curve());
    const std::vector<MbCrossPoint> ends = IntersectTwoCurves(*line, *outline);
    // Exactly one way in and one way out; otherwise there is no single width to measure.
    if (ends.size() != 2)
        return std::nullopt;
    SPtr<MbCurve> piece = line->Trimmed(ends[0].t1, ends[1].t1);
    // Two points split a closed line into two pieces, and the trimmed one may be the piece outside
    // the opening. Its middle shows that, and then the other piece is taken.
    if (line->IsClosed() && outline->PointLocation(piece->GetMiddlePoint()) != loc_InItem)
        piece = line->Trimmed(ends[1].t1, ends[0].t1);
    // Parallel sides cut straight, and the width is the distance between the ends; otherwise it is
    // measured along the line. With ends 60 degrees apart on a radius of 1000 that is 1000 against
    // about 1047.
    const bool isStraight = outline->Tangent(ends[0].t2).Colinear(outline->Tangent(ends[1].t2));
    const double width =
        isStraight ? piece->GetStartPoint().DistanceToPoint(piece->GetEndPoint()) : piece->GetMetricLength();
    return OpeningForm{{{aecmath::ePrimitiveForm::Rectangle, heights.GetScale(), width},
                        isStraight ? eCuttingMode::Straight : eCuttingMode::Along},
                       heights.min,
                       piece->GetMiddlePoint(),
                       fillerAxis.value_or(piece->Tangent(piece->GetTMid())),
                       new MbRegion(outline)};
}

} // namespace

bool looksBack(const ElementImport& run, const std::shared_ptr<IfcElement>& filler)
{
    // Without a filler, or with one that isn't a door, the cast gives null and the answer is no.
    const auto door = std::dynamic_pointer_cast<IfcDoor>(filler);
    return door && !hasLeafKind0or3(importDoorStyle(run, door).style.getCommonLeafKind());
}

std::optional<OpeningPlan> readOpeningPlan(const ElementImport& run, const IfcOpeningElement& source,
                                           const drawing::CLevel& level)
{
    const auto extrusions = readOpeningExtrusions(source, level, run.context);
    return isUpright(extrusions) ? readPlan(extrusions) : std::nullopt;
}

std::optional<OpeningForm> readOpeningForm(const ElementImport& run, const IfcOpeningElement& source,
                                           const std::shared_ptr<IfcElement>& filler, const CWall& wall,
                                           const drawing::CLevel& level)
{
    const CIfcImportContext& context = run.context;
    const ifc::CIfcPlacementImporter& placements = context.getPlacementImporter();
    const auto extrusions = readOpeningExtrusions(source, level, context);
    std::optional<MbVector> fillerAxis;
    if (filler) {
        const MbVector3D axis = placements.getPlacementOnLevel(*filler, level).GetAxisX();
        fillerAxis = MbVector(axis.x, axis.y) * (looksBack(run, filler) ? -1 : 1);
    }
    // A slanted extrusion is neither orthogonal nor colinear to the vertical and ends with
    // nothing, as do several horizontal ones.
    if (extrusions.size() == 1 && extrusions[0].way.Orthogonal(MbVector3D::zAxis))
        return readThroughWall(extrusions[0], wall, fillerAxis);
    return isUpright(extrusions) ? readUpwards(extrusions, wall, fillerAxis) : std::nullopt;
}

} // namespace aec
