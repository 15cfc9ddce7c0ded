/*
 * Keeps a baseline in two forms, one in the shape's own coordinates and one on the level. The
 * local one is the source; the global one is computed from it and the matrix, so each change of
 * curve or placement has to renew it before anyone reads it.
 */
#include "model/elements/BaselineBasedShape.h"

#include "aecmath/Curves.h"
#include "aecmath/Rotation.h"
#include "kernel/Contour.h"

#include <algorithm>
#include <functional>

namespace aec::drawing {

namespace {

// The edges of an outline that is drawn anew keep their names when there are as many: by them roofs know their slopes,
// and railings their flight.
aecmath::CElement2D keepNames(const aecmath::CElement2D& before, const aecmath::CElement2D& now)
{
    if (before.type() != aecmath::Element2DType::Contour || now.type() != aecmath::Element2DType::Contour)
        return now;
    const SPtr<MbContour> outline = now.asContour();
    const std::vector<std::uint32_t> names = before.asContour()->GetSegmentsNames(),
                                     given = outline->GetSegmentsNames();
    // Any name other than 0 in the new outline means that it brings its own, and these win. Old
    // names 5, 6, 7 go onto 0, 0, 0, but 0, 8, 0 stays as it is, and so does an outline of four
    // edges.
    if (names.size() != given.size() || names == given || std::ranges::any_of(given, std::identity()))
        return now;
    // The names go onto a duplicate, so the outline that the caller passed in keeps its own.
    const SPtr<MbContour> named = outline->Duplicate();
    named->SetSegmentsNames(names);
    return aecmath::CElement2D(named);
}

} // namespace

void CBaselineBasedShape::updateGlobalBaseline()
{
    aecmath::CElement2D baseline = getLocalBaseline();
    baseline.transform(aecmath::toMatrix2D(getMatrix()));
    m_globalBaseline.write() = std::move(baseline);
}

void CBaselineBasedShape::setGlobalBaseline(const aecmath::CElement2D& baseline)
{
    // Once the placement is straight, local and level coordinates agree in plan, and one curve can
    // serve as both baselines.
    resetPlacementKeepingZ();
    m_localBaseline.write() = keepNames(getLocalBaseline(), baseline);
    m_globalBaseline = m_localBaseline;
}

void CBaselineBasedShape::setLocalBaseline(const aecmath::CElement2D& baseline)
{
    m_localBaseline.write() = keepNames(getLocalBaseline(), baseline);
    updateGlobalBaseline();
}

void CBaselineBasedShape::setPlacement(const MbPlacement3D& placement)
{
    // The base class goes first, because updateGlobalBaseline reads the matrix of the new
    // placement.
    CLevelBasedShape::setPlacement(placement);
    updateGlobalBaseline();
}

SPtr<const MbContour> CBaselineBasedShape::getContour() const
{
    const aecmath::CElement2D& baseline = getGlobalBaseline();
    if (baseline.isEmpty() || baseline.type() == aecmath::Element2DType::Contour)
        return baseline.asContour();
    SPtr<MbContour> contour(new MbContour);
    // The contour gets a duplicate, so it doesn't share its segment with the baseline.
    contour->AddSegment(baseline.curve()->Duplicate());
    return contour;
}

MbCartPoint CBaselineBasedShape::getLimitPoint(aecmath::eEndPoints end) const
{
    return getGlobalBaseline().limitPoint(end);
}

aecmath::eEndPoints CBaselineBasedShape::getEndByPoint(const MbCartPoint& point) const
{
    return aecmath::getEndByPoint(*getGlobalBaseline().curve(), point);
}

bool CBaselineBasedShape::isEqualData(const IModelObject& other) const
{
    const auto* shape = shapeCast<CBaselineBasedShape>(&other);
    return shape && getLocalBaseline() == shape->getLocalBaseline() && CLevelBasedShape::isEqualData(other);
}

void CBaselineBasedShape::copyDataTo(CBaselineBasedShape& target) const
{
    CLevelBasedShape::copyDataTo(target);
    // Assigning directly bypasses keepNames, so the target gets this shape's edge names and not
    // its own former ones.
    target.m_localBaseline = m_localBaseline;
    target.m_globalBaseline = m_globalBaseline;
}

} // namespace aec::drawing
