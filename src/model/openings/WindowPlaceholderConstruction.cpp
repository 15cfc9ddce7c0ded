/*
 * Works out where the lining of a window stands in its wall and draws the sills on both sides of
 * it. Either constructor hands the wall faces to the base class, found from the window or built
 * for a plain piece of wall, and the queries then offset those faces by the clamped offset, the
 * lining depth and the sill extras. Positive offsets lead to the left of the baseline, the inner
 * side, and negative ones to the right. The extras are settled during construction; the queries
 * leave them alone.
 */
#include "model/openings/WindowPlaceholderConstruction.h"

#include "aecmath/Curves.h"
#include "base/Assertion.h"
#include "base/Exceptions.h"
#include "kernel/Arc.h"
#include "kernel/Line.h"
#include "model/elements/LinearShape.h"
#include "model/openings/Window.h"
#include "model/storage/IObjectProvider.h"

namespace aec::drawing {

namespace {

// The baseline is the middle of the wall: a thickness of 200 puts the left face at +100 and the
// right one at -100. Least and greatest thickness of a side agree, as a plain wall has the same
// thickness all along. The extra thicknesses are left out and keep their defaults.
CHolePlaceholder::Faces makePlainFaces(const aecmath::CElement2D& baseline, double thickness)
{
    const double half = thickness / 2;
    const SPtr<MbContour> line = new MbContour(baseline.curve()->Duplicate());
    return {.left = offsetContour(*line, half),
            .right = offsetContour(*line, -half),
            .minLeftThickness = half,
            .minRightThickness = half,
            .maxLeftThickness = half,
            .maxRightThickness = half,
            .normal = MbDirection(baseline.beginPoint(), baseline.endPoint()).Perpendicular()};
}

// Of equally long pieces the first one wins, because max_element moves on only to a greater one.
SPtr<MbContour> getLongestSegment(const MbContour& contour)
{
    const auto& segments = contour.GetSegments();
    const auto longest = std::max_element(segments.begin(), segments.end(), [](const auto& a, const auto& b) {
        return aecmath::MetricPrecise(a->GetMetricLength()) < b->GetMetricLength();
    });
    // An empty contour yields the end iterator, which must not be dereferenced.
    AEC_ASSERT(longest != segments.end());
    return new MbContour(*longest, false);
}

// Round the strip between two lines that run the same way.
SPtr<MbContour> makeStrip(const MbContour& one, const MbContour& other)
{
    // With lines from (0,0) to (10,0) and from (0,5) to (10,5) the outline runs along the first,
    // across to (10,5), back to (0,5) and down to the start. If the lines ran opposite ways, the
    // two connecting pieces would cross.
    SPtr<MbContour> strip = one.Duplicate();
    const SPtr<MbCurve> back = other.InverseDuplicate();
    strip->SegmentsAdd(new MbLineSegment(one.GetEndPoint(), back->GetStartPoint()));
    strip->SegmentsAdd(back);
    strip->CloseByLineSeg();
    return strip;
}

} // namespace

CWindowPlaceholderConstruction::CWindowPlaceholderConstruction(std::optional<double> liningDepth, const CWindow& window,
                                                               const IObjectProvider& provider)
    : CHolePlaceholder(findFaces(window, provider), window.getPlaceholderOffset()),
      m_liningDepth(liningDepth.value_or(0))
{
    // This reads the wall thickness and the excess offset, so it has to wait until the base class
    // is built.
    if (window.getCuttingMode() == eCuttingMode::Straight)
        correctForRoundWall(window, provider);
}

CWindowPlaceholderConstruction::CWindowPlaceholderConstruction(std::optional<double> liningDepth,
                                                               const aecmath::CElement2D& wallBaseline,
                                                               double wallThickness, double placeholderOffset)
    : CHolePlaceholder(makePlainFaces(wallBaseline, wallThickness), placeholderOffset),
      m_liningDepth(liningDepth.value_or(0))
{}

// The face of a round wall bulges over a straight cut: the sill on that side reaches further.
void CWindowPlaceholderConstruction::correctForRoundWall(const CWindow& window, const IObjectProvider& provider)
{
    // The first segment stands for the whole hole, so there must be one. Without a linear wall or
    // with a centreline that is no arc, the extras keep their initial values.
    const CHoleSpreadingData::CSegment& segment = window.getBaseData().getSegments().front();
    const auto* wall = shapeCast<CLinearShape>(provider.get(segment.wallId));
    if (!wall || !segment.centerline.asArc())
        return;
    const double radius = segment.centerline.curve()->GetRadius() + wall->getThickness() / 2,
                 halfWidth = window.getFormWidth() / 2;
    // The height of the outer face's arc over a chord as wide as the window. A radius of 2500 and
    // a half width of 700 give 2500 - 2400 = 100. The clamp keeps the root real when the window is
    // wider than the circle.
    const double sagitta = radius - std::sqrt(std::max(radius * radius - halfWidth * halfWidth, 0.0));
    const aecmath::CElement2D way = segment.getElement();
    const bool bulgesRight = way.curve()->Curvature(way.tBegin()) > 0; // the centre lies on the left
    // The bulge goes to the sill on the convex side. The inner sill gets only what exceeds the
    // excess offset: a sagitta of 100 and an offset of 30 add 70, and an offset above 100 adds
    // nothing.
    if (bulgesRight)
        m_outwardSillExtra += sagitta;
    else
        m_innerSillExtra += std::max(sagitta - getExcessOffset(), 0.0);
}

SPtr<MbContour> CWindowPlaceholderConstruction::getShiftedOffsetContour() const
{
    SPtr<MbContour> contour = getOffsetContour();
    if (contour)
        contour->Move(getExcessShift());
    return contour;
}

// On a curved face X follows the tangent at its start, not the chord.
MbPlacement3D CWindowPlaceholderConstruction::makeLiningPlacement(double z) const
{
    const SPtr<MbContour> face = getNearFaceContour();
    if (!face)
        AEC_THROW(AecException, L"The wall is too tight for the window");
    const MbCartPoint origin = face->GetStartPoint() + getExcessShift();
    const MbVector along = face->Tangent(face->GetTMin());
    return {MbCartPoint3D(origin.x, origin.y, z), MbVector3D::zAxis, MbVector3D(along.x, along.y, 0)};
}

bool CWindowPlaceholderConstruction::isLiningProtruding() const
{
    // Twice the thinner side is the least thickness counted evenly about the baseline: sides of
    // 100 and 80 give 160, so a lining that ends at 170 protrudes.
    return aecmath::MetricPrecise(getLiningFar()) >
           2 * std::min(getFaces().minLeftThickness, getFaces().minRightThickness);
}

// What is left of the wall behind the lining at its thickest. Sides of 100 and 100 without extras
// and a lining that ends at 120 leave 80. A lining that ends beyond the wall gives 0, and the sill
// is then just its overhang.
double CWindowPlaceholderConstruction::getInnerSillReach() const
{
    const Faces& faces = getFaces();
    return std::max(faces.maxRightThickness + faces.maxLeftThickness - faces.extraRightThickness - getLiningFar() +
                        m_innerSillExtra,
                    0.0);
}

double CWindowPlaceholderConstruction::getOutwardSillLength() const
{
    return getClampedOffset() + getFaces().extraRightThickness + m_outwardSillExtra;
}

std::optional<CWindowPlaceholderConstruction::SillContours> CWindowPlaceholderConstruction::getSillContours() const
{
    SPtr<MbContour> lining = offsetRightSide(getLiningFar());
    if (!lining)
        return std::nullopt;
    // A protruding lining has left the wall face behind, so the edge is measured from the lining
    // itself; otherwise it follows the left face.
    SPtr<MbContour> edge =
        isLiningProtruding()
            ? offsetContour(*lining, getInnerSillWidth())
            : offsetContour(*getFaces().left, getFaces().extraLeftThickness + m_innerSillExtra + c_innerOverhang);
    if (!edge) { // round a tight corner only the longest piece has one
        const SPtr<MbContour> middle = getOffsetContour();
        // The middle line plus half the depth is the far side of the lining again, now for one
        // piece. Both lining and edge are replaced, so that the strip joins lines of the same
        // extent.
        lining = middle ? offsetContour(*getLongestSegment(*middle), m_liningDepth / 2) : nullptr;
        edge = lining ? offsetContour(*lining, getInnerSillWidth()) : nullptr;
    }
    // The crease line lies back towards the lining: for a sill 180 wide it runs 160 from it.
    const SPtr<MbContour> crease = edge ? offsetContour(*edge, -getSillCreaseWidth()) : nullptr;
    if (!crease)
        return std::nullopt;
    SillContours sill{makeStrip(*lining, *edge), makeStrip(*edge, *crease)};
    // Offsets round a tight curve can fold over themselves, and such an outline bounds no usable
    // area.
    if (sill.full->IsSelfIntersect() || sill.crease->IsSelfIntersect())
        return std::nullopt;
    return sill;
}

SPtr<MbContour> CWindowPlaceholderConstruction::getFullOutwardSillBaseline() const
{
    SPtr<MbContour> baseline = getNearFaceContour();
    AEC_ASSERT(baseline);
    return baseline;
}

SPtr<MbContour> CWindowPlaceholderConstruction::getOutwardSillLongestSegment() const
{
    // The piece is chosen on the wall face and offset afterwards, so no corner has to be offset
    // with it.
    SPtr<MbContour> segment = offsetContour(*getLongestSegment(*getFaces().right), getClampedOffset());
    AEC_ASSERT(segment);
    return segment;
}

SPtr<MbContour> CWindowPlaceholderConstruction::getOutwardSillProfile() const
{
    const double length = getOutwardSillLength();
    // A slanted plate, 5 high, that falls by 30 over its length whatever that is: a length of 100
    // gives (0,30), (-100,0), (-100,5) and (0,35).
    const MbCartPoint corners[] = {{0, 30}, {-length, 0}, {-length, 5}, {0, 35}};
    return MbContour::Polyline(corners, true);
}

} // namespace aec::drawing
