#pragma once

#include "aecmath/Element2D.h"
#include "model/core/IdMap.h"

#include <vector>

namespace aec::drawing {

// Where the base of an opening runs: through one wall, on into the walls that are joined to it, past a free end. One
// segment for each wall, or for each leg of a wall that has corners of its own, in order along the opening.
// WallHoleCoupling.h makes it; everything is in the coordinates of the level.
class CHoleSpreadingData
{
public:
    struct CSegment
    {
        std::uint32_t wallId = ReservedItemId::ItemNoName;
        CItemIdSet upperShapeIds;       // walls above, below and in line that the opening cuts too
        std::size_t leg = 0;            // the line or arc of the wall's centre line on which it runs
        aecmath::CElement2D centerline; // the whole leg, as it is without joints
        double startParam = 0;          // on the centre line, below endParam; both may lie beyond its ends
        double endParam = 0;
        bool isReversed = false;  // the opening runs against the centre line
        bool isExtension = false; // past the end of the wall, where there is none

        aecmath::CElement2D getElement() const; // the piece of centre line, in the direction of the opening
        int getSense() const { return isReversed ? -1 : 1; }

        // Prolongs the piece by a length in mm. The end is that of the opening's direction.
        void extendEnd(aecmath::eEndPoints end, double length);
    };

    CHoleSpreadingData() = default;
    CHoleSpreadingData(std::vector<CSegment> segments, CItemIdSet buttWallIds)
        : m_segments(std::move(segments)), m_buttWallIds(std::move(buttWallIds))
    {}

    bool empty() const { return m_segments.empty(); }
    std::size_t size() const { return m_segments.size(); }
    const std::vector<CSegment>& getSegments() const { return m_segments; }

    CItemIdSet getWallIds() const; // of the segments
    CItemIdSet getUpperShapeIds() const;
    const CItemIdSet& getButtWallIds() const { return m_buttWallIds; } // joined where the opening ends in a joint
    CItemIdSet getAllShapeIds() const;

    // These don't look at extensions.
    bool hasSegmentForWall(std::uint32_t wallId) const;
    std::vector<CSegment> getSegmentsForWall(std::uint32_t wallId) const;

    // The first segment that holds the point, or null.
    const CSegment* findSegmentAt(const MbCartPoint& point) const;

    // A contour with one segment for each of ours.
    SPtr<MbContour> createFullBaseline() const;

    void reverse();
    void move(const MbVector& by);
    void remapIds(const IdMap& ids); // it ends where it ran on into walls that the map doesn't name

private:
    std::vector<CSegment> m_segments;
    CItemIdSet m_buttWallIds;
};

} // namespace aec::drawing
