#pragma once

#include "aecmath/Sides.h"
#include "model/openings/HoleInfo.h"

// The bands that an opening covers in plan, from which its outlines, its pieces and its body are made. For the .cpp
// files of this folder.
namespace aec::drawing {

enum class eHoleWalls
{
    Base, // those that carry the opening
    Hull, // those above and below that it cuts, too
};

// One for each segment of the base data, along the centre line. Walls that were deleted since are left out; throws
// InvalidArgException when none is left.
std::vector<CSegmentCommonInfo> makeHoleBands(const CHole& hole, const IObjectProvider& provider, eHoleWalls walls,
                                              double extension);

// Up to where a straight opening goes through a round wall on the outside.
enum class eOuterLimit
{
    Ends,   // to where its sides meet the face
    Middle, // to the outermost point of the face between them
};

// The one band of an opening that cuts straight, along the chord of its centre line. Throws in the same case.
CSegmentCommonInfo makeStraightBand(const CHole& hole, const IObjectProvider& provider, eHoleWalls walls,
                                    eOuterLimit outerLimit, double extension);

// The bands with ends that fit each other. Those of a ring are also joined where it closes.
std::vector<aecmath::CSides> connectHoleSides(const std::vector<CSegmentCommonInfo>& bands);

} // namespace aec::drawing
