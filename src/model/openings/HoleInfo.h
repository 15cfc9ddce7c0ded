#pragma once

#include "aecmath/Element2D.h"
#include "aecmath/HoleForms.h"

#include <optional>
#include <vector>

class MbSolid;

namespace aec {

class IObjectProvider;

namespace drawing {

class CHole;

// A piece of an opening in plan: a line or an arc in the direction of the opening, and how far the opening reaches to
// both sides of it, in mm.
struct CSegmentCommonInfo
{
    aecmath::CElement2D baseline;
    double leftThickness = 0;
    double rightThickness = 0;
};

// Where an opening cuts straight through a wall.
struct CCleanPartInfo
{
    aecmath::CElement2D baseline;
    aecmath::CCuttedContour cuttedContour; // its part of the form; x from 0 along the baseline, y from the level up
};

// Where an opening runs round a corner: the part of the joint that belongs to one wall.
struct CButtInfo
{
    aecmath::CElement2D buttContour;
    aecmath::CElement2D buttBaseline;
    double height = 0;
    double bottom = 0; // above the level
};

struct CHoleSegmentInfo
{
    CSegmentCommonInfo commonInfo;
    std::optional<CCleanPartInfo> cleanPartInfo; // none for a wall that is so short that its joints take all of it
    std::optional<CButtInfo> firstButtInfo;      // the joint with the segment before
    std::optional<CButtInfo> secondButtInfo;     // the joint with the next segment
};

// An opening wall by wall: a record for each segment of its base data. An opening that cuts straight has one.
using HoleInfo = std::vector<CHoleSegmentInfo>;

// Through the thickness of the walls that carry the opening, and through all walls that it cuts. The offset in mm makes
// it reach further on both sides. Not for an opening that isn't coupled with walls. Throws InvalidArgException for a
// round wall that is too tight for a straight cut, and when all walls were deleted.
HoleInfo createBaseInfo(const CHole& hole, const IObjectProvider& provider, double offset = 0);
HoleInfo createHullInfo(const CHole& hole, const IObjectProvider& provider, double offset = 0);

// What the opening takes out of its walls. The elevation is that of the level. Null when that is nothing.
SPtr<MbSolid> makeHoleSolid(const HoleInfo& info, double elevation);

} // namespace drawing
} // namespace aec
