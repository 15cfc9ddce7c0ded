/*
 * Cuts the form of an opening into pieces for its walls and makes a solid of them. For an opening
 * along its walls, makePieces first separates clean parts from joints, and distributeForm then
 * fills in contours and heights; before that, the pieces have no usable form. A straight opening
 * skips both steps and carries its whole form on one band. makeHoleSolid takes the finished
 * pieces, extrudes clean parts across the wall and joints upwards, and unites the results.
 */
#include "model/openings/HoleInfo.h"

#include "aecmath/Contours.h"
#include "aecmath/Precise.h"
#include "aecmath/Solids.h"
#include "model/openings/Hole.h"
#include "model/openings/HoleBands.h"

namespace aec::drawing {

using aecmath::eEndPoints;

// An opening that runs round corners has no straight outline. Its form is laid over the clean parts of its walls, one
// after the other, as if they stood in one line, and squeezed to their length. Each wall gets the piece that lies over
// its clean part; the joint between two walls is as high as the form is at the place where they meet.
namespace {

// The range of the baseline in which the band has its full width. The outer ends of the opening have no joints.
MbRect1D getCleanParams(const aecmath::CSides& side, const aecmath::CElement2D& baseline, bool isFirst, bool isLast)
{
    MbRect1D clean(baseline.tBegin(), baseline.tEnd());
    // The joint takes up the start of the baseline, so the clean part begins where the joint ends.
    // With joints over 0 to 0.1 and 0.8 to 1 of the parameters, 0.1 to 0.8 is left.
    if (!isFirst)
        clean.min = aecmath::CSidesButt(side, eEndPoints::Begin).getParamsOnBaseline(baseline).max;
    if (!isLast)
        clean.max = aecmath::CSidesButt(side, eEndPoints::End).getParamsOnBaseline(baseline).min;
    return clean;
}

std::optional<CButtInfo> makeButt(const aecmath::CSides& side, eEndPoints end, const aecmath::CElement2D& baseline)
{
    const aecmath::CSidesButt butt(side, end);
    SPtr<MbContour> contour = butt.getContour();
    // Without segments there is no area to extrude, so the piece gets no joint at this end.
    if (contour->GetSegmentsCount() == 0)
        return std::nullopt;
    return CButtInfo{aecmath::CElement2D(contour), butt.getButtBaseline(baseline)};
}

HoleInfo makePieces(const std::vector<CSegmentCommonInfo>& bands)
{
    const std::vector<aecmath::CSides> sides = connectHoleSides(bands);
    HoleInfo info;
    for (std::size_t i = 0; i < bands.size(); ++i) {
        const aecmath::CElement2D& baseline = bands[i].baseline;
        const bool isFirst = i == 0, isLast = i + 1 == bands.size();
        CHoleSegmentInfo& piece = info.emplace_back(CHoleSegmentInfo{bands[i], {}, {}, {}});
        if (!isFirst)
            piece.firstButtInfo = makeButt(sides[i], eEndPoints::Begin, baseline);
        if (!isLast)
            piece.secondButtInfo = makeButt(sides[i], eEndPoints::End, baseline);
        // On a short wall the joints can use up the whole baseline. The piece then has no clean
        // part but stays in the list with its joints.
        if (const MbRect1D clean = getCleanParams(sides[i], baseline, isFirst, isLast); !clean.IsDegenert()) {
            piece.cleanPartInfo.emplace(baseline, aecmath::CCuttedContour());
            // Trims the copy in the clean part; the band keeps its full baseline.
            piece.cleanPartInfo->baseline.trimm(clean.min, clean.max, 1);
        }
    }
    return info;
}

void distributeForm(const CHole& hole, HoleInfo& info)
{
    const auto getCleanLength = [](const CHoleSegmentInfo& piece) {
        // A piece without a clean part takes no share of the form.
        return piece.cleanPartInfo ? piece.cleanPartInfo->baseline.length() : 0;
    };
    double total = 0;
    for (const CHoleSegmentInfo& piece : info)
        total += getCleanLength(piece);
    const SPtr<MbContour> form = hole.getFormContour();
    // With no form or no clean length there is nothing to lay out. The contours stay empty, and
    // makeHoleSolid passes over them.
    if (!form || aecmath::MetricPrecise::equal(total, 0))
        return;
    MbMatrix squeeze;
    // A form 2000 wide over clean parts of 700 and 900 is scaled by 1600 / 2000 = 0.8. The first
    // wall gets 0 to 700, the second 700 to 1600, and the joint between them takes its height at
    // 700. Heights aren't scaled.
    squeeze.ScaleX(total / hole.getFormWidth());
    form->Transform(squeeze);

    const auto setHeights = [&](std::optional<CButtInfo>& butt, double x) {
        const MbRect1D range = butt ? aecmath::verticallyLinePartInContour(*form, x) : MbRect1D();
        // Where the form has no height at this place, the joint's values are left alone.
        if (!range.IsDegenert()) {
            butt->bottom = range.min;
            butt->height = range.GetScale();
        }
    };
    double from = 0;
    for (CHoleSegmentInfo& piece : info) {
        const double to = from + getCleanLength(piece);
        if (piece.cleanPartInfo)
            piece.cleanPartInfo->cuttedContour = aecmath::verticallyCutContourPart(*form, from, to, true);
        // The start of this piece is the end of the one before, so both halves of a joint are
        // measured at the same x and get equal heights. In a piece without a clean part, both of
        // its joints use one x.
        setHeights(piece.firstButtInfo, from);
        setHeights(piece.secondButtInfo, to);
        from = to;
    }
}

HoleInfo createInfo(const CHole& hole, const IObjectProvider& provider, eHoleWalls walls, double offset)
{
    if (hole.getCuttingMode() == eCuttingMode::Straight) {
        // Middle makes the band reach the outermost point of a round wall. With Ends, the bulge of
        // the face between the sides would remain.
        const CSegmentCommonInfo band = makeStraightBand(hole, provider, walls, eOuterLimit::Middle, offset);
        return {{band, CCleanPartInfo{band.baseline, aecmath::CCuttedContour(hole.getFormContour())}, {}, {}}};
    }
    HoleInfo info = makePieces(makeHoleBands(hole, provider, walls, offset));
    distributeForm(hole, info);
    return info;
}

} // namespace

HoleInfo createBaseInfo(const CHole& hole, const IObjectProvider& provider, double offset)
{
    return createInfo(hole, provider, eHoleWalls::Base, offset);
}

HoleInfo createHullInfo(const CHole& hole, const IObjectProvider& provider, double offset)
{
    return createInfo(hole, provider, eHoleWalls::Hull, offset);
}

SPtr<MbSolid> makeHoleSolid(const HoleInfo& info, double elevation)
{
    constexpr SimpleName name = 90004;
    std::vector<SPtr<MbSolid>> solids;
    const auto addButt = [&](const std::optional<CButtInfo>& butt) {
        // Leaves out joints to which distributeForm gave no height, as they have nothing to
        // extrude.
        if (butt && butt->height > 0)
            solids.push_back(
                aecmath::createExtrusionSolid(*butt->buttContour.asContour(), butt->height, butt->bottom, name));
    };
    for (const CHoleSegmentInfo& piece : info) {
        // The contour stands upright on the baseline and is extruded to both sides by the
        // thicknesses of the band, unlike a joint, whose plan contour is extruded upwards.
        if (piece.cleanPartInfo && !piece.cleanPartInfo->cuttedContour.empty())
            solids.push_back(aecmath::createExtrusionSolid(
                *piece.cleanPartInfo->cuttedContour.getContour(), *piece.cleanPartInfo->baseline.curve(),
                piece.commonInfo.leftThickness, piece.commonInfo.rightThickness, name));
        addButt(piece.firstButtInfo);
        addButt(piece.secondButtInfo);
    }
    const SPtr<MbSolid> solid = aecmath::uniteSolids(solids);
    // The pieces are measured from the level, so the elevation is added once to the united solid.
    // If no piece yielded a body, there may be none to move.
    if (solid)
        solid->Move({0, 0, elevation});
    return solid;
}

} // namespace aec::drawing
