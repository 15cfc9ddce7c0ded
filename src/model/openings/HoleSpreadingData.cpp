/*
 * Keeps the course of an opening as an ordered row of segments, each a stretch of a wall's centre
 * line between two parameters. A segment may run against its centre line; getElement turns it into
 * the direction of the opening, and the full baseline and the search by point build on that. Order
 * and directions must fit together, so reverse changes both.
 */
#include "model/openings/HoleSpreadingData.h"

#include "base/Exceptions.h"
#include "kernel/Contour.h"

#include <algorithm>

namespace aec::drawing {

using CSegment = CHoleSpreadingData::CSegment;

aecmath::CElement2D CSegment::getElement() const
{
    aecmath::CElement2D element = centerline;
    if (isReversed)
        element.trimm(endParam, startParam, -1);
    else
        element.trimm(startParam, endParam, 1);
    return element;
}

void CSegment::extendEnd(aecmath::eEndPoints end, double length)
{
    // The end is meant in the direction of the opening. Extending the beginning of a reversed
    // segment by 50 therefore moves its end parameter 50 outwards.
    if (isReversed)
        end = aecmath::invertEndPointType(end);
    double& param = end == aecmath::eEndPoints::Begin ? startParam : endParam;
    centerline.curve()->DistanceAlong(param, length, aecmath::outsideDirectionByTip(end));
}

CItemIdSet CHoleSpreadingData::getWallIds() const
{
    CItemIdSet ids;
    for (const CSegment& segment : m_segments)
        ids.insert(segment.wallId);
    return ids;
}

CItemIdSet CHoleSpreadingData::getUpperShapeIds() const
{
    CItemIdSet ids;
    for (const CSegment& segment : m_segments)
        ids |= segment.upperShapeIds;
    return ids;
}

CItemIdSet CHoleSpreadingData::getAllShapeIds() const
{
    return getWallIds() | getUpperShapeIds() | m_buttWallIds;
}

std::vector<CSegment> CHoleSpreadingData::getSegmentsForWall(std::uint32_t wallId) const
{
    std::vector<CSegment> segments;
    std::copy_if(m_segments.begin(), m_segments.end(), std::back_inserter(segments),
                 [&](const CSegment& segment) { return segment.wallId == wallId && !segment.isExtension; });
    return segments;
}

bool CHoleSpreadingData::hasSegmentForWall(std::uint32_t wallId) const
{
    return std::any_of(m_segments.begin(), m_segments.end(),
                       [&](const CSegment& segment) { return segment.wallId == wallId && !segment.isExtension; });
}

const CSegment* CHoleSpreadingData::findSegmentAt(const MbCartPoint& point) const
{
    const auto segment = std::find_if(m_segments.begin(), m_segments.end(), [&](const CSegment& candidate) {
        return candidate.getElement().isPointOn(point);
    });
    // Where two segments meet, the earlier one is found. The pointer leads into the stored row and
    // holds only while that isn't changed.
    return segment == m_segments.end() ? nullptr : &*segment;
}

SPtr<MbContour> CHoleSpreadingData::createFullBaseline() const
{
    SPtr<MbContour> baseline = new MbContour;
    // Segments are added in the order of the opening, each already turned its way. Without
    // segments the contour stays empty.
    for (const CSegment& segment : m_segments)
        if (!baseline->AddSegment(segment.getElement().curve()))
            AEC_THROW(BadCurveException, L"Error while inserting segment in hole contour");
    return baseline;
}

void CHoleSpreadingData::reverse()
{
    // The parameters stay, as they belong to the centre line. Doing this twice restores the old
    // state.
    std::reverse(m_segments.begin(), m_segments.end());
    for (CSegment& segment : m_segments)
        segment.isReversed = !segment.isReversed;
}

void CHoleSpreadingData::move(const MbVector& by)
{
    // Moving the curve doesn't change its parameters, so the start and the end stay valid.
    for (CSegment& segment : m_segments)
        segment.centerline.move(by);
}

void CHoleSpreadingData::remapIds(const IdMap& ids)
{
    for (CSegment& segment : m_segments) {
        segment.wallId = ids(segment.wallId);
        segment.upperShapeIds = mapIds(segment.upperShapeIds, ids);
        // A segment whose wall has no counterpart becomes an extension: it keeps its stretch of
        // the baseline but is no longer found as part of a wall. A flag that was already set
        // stays.
        segment.isExtension |= segment.wallId == ReservedItemId::ItemNoName;
    }
    m_buttWallIds = mapIds(m_buttWallIds, ids);
}

} // namespace aec::drawing
