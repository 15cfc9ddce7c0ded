/*
 * Builds the plan outline of an opening from linked side curves. The two create functions choose
 * the bands by cutting mode and by the walls to include, and CHoleContour strings their sides
 * together or unites their areas. Throughout, left curves run against the direction of the opening
 * and right curves along it, which the joining and the search for gaps rely on.
 */
#include "model/openings/HoleContour.h"

#include "aecmath/Contours.h"
#include "aecmath/Curves.h"
#include "kernel/Contour.h"
#include "kernel/Line.h"
#include "model/openings/Hole.h"
#include "model/openings/HoleBands.h"

namespace aec::drawing {

namespace {

void addWithBridge(MbContour& contour, SPtr<MbCurve> curve)
{
    // The first curve has nothing before it to be joined to; later ones get a line just where the
    // end points differ.
    if (contour.GetSegmentsCount() > 0 && contour.GetEndPoint() != curve->GetStartPoint())
        contour.SegmentsAdd(new MbLineSegment(contour.GetEndPoint(), curve->GetStartPoint()));
    contour.SegmentsAdd(std::move(curve));
}

} // namespace

SPtr<MbContour> CHoleContour::getFullLeftSide() const
{
    SPtr<MbContour> side = new MbContour;
    // Turned round, so that the left side runs from the first band to the last like the right one.
    for (const aecmath::CSides& band : m_sides)
        addWithBridge(*side, band.getLeftCurve()->InverseDuplicate());
    return side;
}

SPtr<MbContour> CHoleContour::getFullRightSide() const
{
    SPtr<MbContour> side = new MbContour;
    for (const aecmath::CSides& band : m_sides)
        addWithBridge(*side, band.getRightCurve()->Duplicate());
    return side;
}

bool CHoleContour::hasGaps() const
{
    // Starts at the second band, as one band alone can't have a gap. Since left curves run
    // backwards, the end of this one has to meet the start of the one before.
    for (std::size_t i = 1; i < m_sides.size(); ++i)
        if (m_sides[i].getLeftCurve()->GetEndPoint() != m_sides[i - 1].getLeftCurve()->GetStartPoint() ||
            m_sides[i].getRightCurve()->GetStartPoint() != m_sides[i - 1].getRightCurve()->GetEndPoint())
            return true;
    return false;
}

SPtr<MbContour> CHoleContour::getRegionContour() const
{
    std::vector<SPtr<MbRegion>> regions;
    for (const aecmath::CSides& band : m_sides)
        if (band.isValid())
            regions.push_back(band.getRegion());
    // Uniting removes the borders between bands. Only the outer contour is taken from the result,
    // so for a ring the space inside isn't cut out.
    if (regions.size() > 1)
        regions = aecmath::unionRegions(regions);
    return regions.empty() ? nullptr : regions.front()->GetOutContour()->Duplicate();
}

CHoleContour createBaseContour(const CHole& hole, const IObjectProvider& provider)
{
    if (hole.getCuttingMode() == eCuttingMode::Along)
        return CHoleContour(connectHoleSides(makeHoleBands(hole, provider, eHoleWalls::Base, 0)));
    return CHoleContour(connectHoleSides({makeStraightBand(hole, provider, eHoleWalls::Base, eOuterLimit::Ends, 0)}));
}

CHoleContour createHullContour(const CHole& hole, const IObjectProvider& provider, double extension)
{
    // An extension of 10 adds 5 on each side. The bands follow the centre lines even for a
    // straight cut.
    std::vector<aecmath::CSides> sides =
        connectHoleSides(makeHoleBands(hole, provider, eHoleWalls::Hull, extension / 2));
    if (hole.getCuttingMode() == eCuttingMode::Straight) {
        // It follows a round wall, but its ends stand square on the chord.
        const SPtr<MbContour> chord = hole.getCuttingBaseline();
        for (const auto end : {aecmath::eEndPoints::Begin, aecmath::eEndPoints::End}) {
            const MbCartPoint point = aecmath::getLimitPoint(*chord, end);
            // The chord is one straight segment, so its normal at the start serves for both ends.
            const MbLine line(point, chord->Normal(chord->GetTMin()));
            aecmath::CSidesLinker::linkToLine(sides.front(), end, line, point);
        }
    }
    return CHoleContour(std::move(sides));
}

} // namespace aec::drawing
