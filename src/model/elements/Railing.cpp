/*
 * Spaces the posts of a railing along its baseline and takes their number as a test of the railing
 * itself. calculatePostParameters does the spacing, isPostCountAcceptable counts its result, and
 * isDegenerate rejects a railing with 900 posts or more.
 */
#include "model/elements/Railing.h"

#include "aecmath/Precise.h"

namespace aec::drawing {

using aecmath::MetricPrecise;

namespace {

constexpr double c_postWidth = 40; // posts stand further apart than this
constexpr size_t c_tooManyPosts = 900;

} // namespace

MbRect1D CRailing::getVerticalExtent() const
{
    const double top = CLinearShape::getVerticalExtent().max;
    return {top - getRailHeight(), top};
}

bool CRailing::isDegenerate() const
{
    return CShapeClass::isDegenerate() || !isPostCountAcceptable();
}

bool CRailing::isPostCountAcceptable() const
{
    return calculatePostParameters(getGlobalBaseline(), getSpacing()).size() < c_tooManyPosts;
}

bool CRailing::canSetAttributes(const AttributeMap& attributes) const
{
    // An unchanged spacing passes even when it is 40 mm or less, so that it doesn't block a change
    // of other attributes.
    const auto spacing = attributes.find(eAttribute::RailingSpacing);
    return spacing == attributes.end() || MetricPrecise::equal(spacing->second.asDouble(), getSpacing()) ||
           MetricPrecise(spacing->second.asDouble()) > c_postWidth;
}

bool CRailing::isSameType(const IModelObject& other) const
{
    return shapeCast<CRailing>(&other) && hasSameValues(other, {eAttribute::RailingHeight, eAttribute::RailingSpacing});
}

bool CRailing::isEqualData(const IModelObject& other) const
{
    return shapeCast<CRailing>(&other) &&
           hasSameValues(other,
                         {eAttribute::RailingHeight, eAttribute::RailingSpacing, eAttribute::RailingElevation}) &&
           CShapeClass::isEqualData(other);
}

std::vector<double> calculatePostParameters(const aecmath::CElement2D& baseline, double spacing)
{
    if (baseline.isEmpty())
        return {};
    std::vector<double> posts{baseline.tBegin()};
    const MbCurve& line = *baseline.curve();
    if (line.IsDegenerate())
        return posts;
    const double length = line.GetMetricLength();
    // A spacing of 40 mm or less gives no posts between the ends. This also keeps the loop from
    // running forever at zero.
    if (MetricPrecise(spacing) > c_postWidth)
        for (double way = spacing; MetricPrecise(way) < length; way += spacing) {
            // With 1000 mm on a line of 2500 mm, the post at 1000 stays. At 2000 just 500 mm are
            // left, less than 500 + 40, so that post is dropped.
            if (MetricPrecise(length - way) < spacing / 2 + c_postWidth)
                break;
            double t = posts.back();
            line.DistanceAlong(t, spacing);
            posts.push_back(t);
        }
    posts.push_back(baseline.tEnd());
    return posts;
}

} // namespace aec::drawing
