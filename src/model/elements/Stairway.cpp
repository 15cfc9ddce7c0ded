/*
 * Keeps the tread, the riser and the slope of a stairway in step with its height, width, step
 * count and baseline. Single attributes come in through onAttributeChanged, whole maps through
 * setAttributes and baselines through their two setters; these lead to updateStepHeight,
 * updateStepLength or both, and the setters behind them end in updateFlightAngle. The tread is
 * measured on a linked chain of sides, the same kind of chain from which buildLineContour takes
 * the edges and the centre line. The checks and comparisons further down read these derived
 * values, so they count on them being up to date.
 */
#include "model/elements/Stairway.h"

#include "aecmath/Precise.h"

#include <numbers>

namespace aec::drawing {

using aecmath::Element2DType;
using aecmath::MetricPrecise;

namespace {

constexpr double c_degree = std::numbers::pi / 180;

void requireContour(const aecmath::CElement2D& baseline)
{
    AEC_ASSERT(baseline.type() == aecmath::Element2DType::Contour);
}

} // namespace

CStairway::CStairway(const ObjectHost& host) : CShapeClass(host)
{
    // The tread starts at 0, to be measured once a baseline is set. With it, updateStepHeight ends
    // in a slope of 90.
    setStepLength(0);
    updateStepHeight();
}

void CStairway::setAlignmentWithoutUpdate(int alignment)
{
    // Leaves the tread as it was, though the centre line may have moved. The caller has to bring
    // about the next measuring, for instance by setting the baseline afterwards.
    setAttributeWithoutNotification(eAttribute::StairwayAlignment, alignment);
}

void CStairway::setBaselineOffsetWithoutUpdate(double offset)
{
    setAttributeWithoutNotification(eAttribute::StairwayBaselineOffset, offset);
}

double CStairway::getBaselinePosition() const
{
    const int alignment = getAlignment();
    // With a width of 1000 and an offset of 100, alignment 0 gives 600, alignment 1 gives 100 and
    // alignment 2 gives -400. Other values count as the middle.
    return getBaselineOffset() + (alignment == 0 ? getWidth() / 2 : alignment == 2 ? -getWidth() / 2 : 0);
}

// --- What follows from the rest

void CStairway::setStepLength(double length)
{
    setAttributeAndNotify(eAttribute::StairwayStepLength, length);
    updateFlightAngle();
}

void CStairway::setStepHeight(double height)
{
    setAttributeAndNotify(eAttribute::StairwayStepHeight, height);
    updateFlightAngle();
}

void CStairway::updateFlightAngle()
{
    // While the object is being built, one of the two may not be there yet; the setter of the
    // second one comes back here.
    if (!attributeExists(eAttribute::StairwayStepLength) || !attributeExists(eAttribute::StairwayStepHeight))
        return;
    const double tread = getStepLength();
    // A tread of 0 would be a division by zero and stands for a vertical flight. A riser of 175 on
    // a tread of 280 gives about 32 degrees.
    setFlightAngle(MetricPrecise::equal(tread, 0) ? 90 : std::atan(getStepHeight() / tread) / c_degree);
}

void CStairway::updateStepHeight()
{
    // A height of 3000 in 20 steps gives risers of 150; without steps the riser is 0.
    setStepHeight(getStepCount() > 0 ? getHeight() / getStepCount() : 0);
}

void CStairway::updateStepLength()
{
    aecmath::CSidesChain chain = getSidesChain();
    // The chain has to be linked before its centre line, at position 0, is measured, as
    // getSidesChain leaves the flights unjoined. A line of 5600 in 20 steps gives treads of 280;
    // without a usable chain or steps the tread is 0.
    chain.link();
    setStepLength(chain.initialized() && getStepCount() > 0 ? chain.getLineLength(0) / getStepCount() : 0);
}

// Those of another stairway hold the steps of that one.
void CStairway::setAttributes(const AttributeMap& attributes)
{
    CShapeClass::setAttributes(attributes);
    // Both must follow the base's call, since they read the height, width and count that it has
    // just stored, and they overwrite the riser and tread from the map.
    updateStepHeight();
    updateStepLength();
}

void CStairway::onAttributeChanged(CEnumAttribute attribute)
{
    // The step count is in both lists, as riser and tread depend on it. The derived attributes are
    // in neither: the updates set them with notification, and listing them here would make the
    // updates call themselves.
    if (attribute == eAttribute::StairwayHeight || attribute == eAttribute::StairwayStepCount)
        updateStepHeight();
    if (attribute == eAttribute::StairwayWidth || attribute == eAttribute::StairwayAlignment ||
        attribute == eAttribute::StairwayStepCount || attribute == eAttribute::StairwayBaselineOffset)
        updateStepLength();
}

void CStairway::setGlobalBaseline(const aecmath::CElement2D& baseline)
{
    requireContour(baseline);
    CShapeClass::setGlobalBaseline(baseline);
    // Only now does getLocalBaseline give the new run, so the tread cannot be measured earlier.
    updateStepLength();
}

void CStairway::setLocalBaseline(const aecmath::CElement2D& baseline)
{
    requireContour(baseline);
    CShapeClass::setLocalBaseline(baseline);
    updateStepLength();
}

// --- Lines along the run

aecmath::CSidesChain CStairway::getSidesChain() const
{
    return {getLocalBaseline(), {getBaselinePosition(), getWidth()}};
}

SPtr<MbContour> CStairway::buildLineContour(int side) const
{
    // For a width of 1000 the sides 0, 1 and 2 lie at 500, 0 and -500. The line is added before
    // linking, so that it is there when the flights are joined.
    const double position = (1 - side) * getWidth() / 2;
    aecmath::CSidesChain chain = getSidesChain();
    chain.addLine(position);
    chain.link();
    SPtr<MbContour> contour(new MbContour);
    // Flights without a line at this position are skipped, so the contour can have fewer segments
    // than the baseline. Each curve is duplicated, which keeps later changes to the contour away
    // from the chain.
    for (const aecmath::CSidesChainItem& item : chain.getSegments())
        if (const aecmath::CElement2D& line = item.getLine(position); !line.isEmpty())
            contour->SegmentsAdd(line.curve()->Duplicate());
    return contour;
}

MbCartPoint CStairway::getCentreLineStartPoint() const
{
    const SPtr<MbContour> line = getCentreLineContour();
    // Without a centre line the start of the baseline is moved sideways as for a run along X: a
    // position of 500 turns (0, 0) into (0, -500).
    return line->GetSegmentsCount() ? line->GetStartPoint()
                                    : getLocalBaseline().beginPoint() + MbVector(0, -getBaselinePosition());
}

std::optional<size_t> CStairway::getSegmentIndexByName(std::uint32_t name) const
{
    const SPtr<MbContour> contour = getLocalBaseline().asContour();
    AEC_ASSERT(contour);
    const std::vector<std::uint32_t> names = contour->GetSegmentsNames();
    // The position of a name in the list serves as the index of its segment. Where a name occurs
    // twice, the first one wins.
    const auto found = std::find(names.begin(), names.end(), name);
    return found == names.end() ? std::nullopt : std::optional<size_t>(found - names.begin());
}

// --- The body

bool CStairway::isSolidStair() const
{
    const MetricPrecise thickness = getThickness();
    // With a tread of 280 and a riser of 150, a slab of 150 already makes the stair solid, while
    // one of 149 does not. Reaching the riser is enough, but the tread must be exceeded.
    return getForm() == Solid || (getForm() == OnSlab && (thickness > getStepLength() || thickness >= getStepHeight()));
}

double CStairway::getThicknessExcess() const
{
    // The thickness is measured square to the slope, so its vertical extent is larger. One step
    // with a riser of 210 and a tread of 280 has a cosine of 0.8: a slab of 200 is 250 high and
    // reaches 40 below the foot. The result is capped at the thickness.
    const double vertical = getThickness() / std::cos(std::atan(getStepHeight() / getStepLength()));
    return MetricPrecise(getHeight()) < vertical ? std::min(getThickness(), vertical - getHeight()) : 0;
}

bool CStairway::isDegenerate() const
{
    return CShapeClass::isDegenerate() || isGeometryDegenerate();
}

bool CStairway::isGeometryDegenerate() const
{
    constexpr double maxRadius = 1e6;
    const SPtr<MbContour> contour = getLocalBaseline().asContour();
    // The tests for a missing or empty contour stand first, as the later ones work on its
    // segments.
    if (getStepCount() < 1 || !contour || contour->GetSegmentsCount() == 0 || contour->IsDegenerate() ||
        !getSidesChain().areAllSegmentsInitialized())
        return true;
    const auto& segments = contour->GetSegments();
    return std::any_of(segments.begin(), segments.end(), [&](const SPtr<MbCurve>& segment) {
        // Arcs with a radius above 1 km are refused; segments of other kinds are not measured.
        return segment->IsA() == pt_Arc && MetricPrecise(segment->GetRadius()) > maxRadius;
    });
}

AttributeSet CStairway::getConditionalAttributesA() const
{
    return {eAttribute::StairwayStepLength, eAttribute::StairwayStepHeight, eAttribute::StairwayFlightAngle};
}

AttributeSet CStairway::getConditionalAttributesB() const
{
    return getForm() == TreadsOnly ? AttributeSet{eAttribute::StairwayThickness} : AttributeSet();
}

// --- Comparing

bool CStairway::isSameType(const IModelObject& other) const
{
    const auto* stairway = shapeCast<CStairway>(&other);
    if (!stairway ||
        !hasSameValues(other, {eAttribute::StairwayHeight, eAttribute::StairwayWidth, eAttribute::StairwayStepCount,
                               eAttribute::StairwayStepLength, eAttribute::StairwayStepHeight, eAttribute::StairwayForm,
                               eAttribute::StairwayMaterial}) ||
        (getForm() != TreadsOnly && !hasSameValues(other, {eAttribute::StairwayThickness})))
        return false;
    const SPtr<MbContour> contour = getLocalBaseline().asContour(), theirs = stairway->getLocalBaseline().asContour();
    // Two stairways without a contour match, but one with and one without do not.
    if (!contour || !theirs)
        return !contour && !theirs;
    const auto isSameKind = [](const SPtr<MbCurve>& a, const SPtr<MbCurve>& b) { return a->IsA() == b->IsA(); };
    const auto &a = contour->GetSegments(), &b = theirs->GetSegments();
    // Compares the number of segments and their kinds in order, not their single lengths or
    // angles. The whole length has already entered through tread and step count.
    return std::equal(a.begin(), a.end(), b.begin(), b.end(), isSameKind);
}

bool CStairway::isEqualData(const IModelObject& other) const
{
    // Unlike isSameType, this compares the thickness even for TreadsOnly, and it includes
    // alignment, offset and elevation.
    return shapeCast<CStairway>(&other) &&
           hasSameValues(other,
                         {eAttribute::StairwayAlignment, eAttribute::StairwayHeight, eAttribute::StairwayWidth,
                          eAttribute::StairwayStepCount, eAttribute::StairwayForm, eAttribute::StairwayThickness,
                          eAttribute::StairwayStepLength, eAttribute::StairwayStepHeight, eAttribute::StairwayElevation,
                          eAttribute::StairwayFlightAngle, eAttribute::StairwayBaselineOffset}) &&
           CShapeClass::isEqualData(other);
}

} // namespace aec::drawing
