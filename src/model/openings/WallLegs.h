#pragma once

#include "aecmath/Element2D.h"

#include <vector>

// For the .cpp files of this folder.
namespace aec::drawing {

class CLinearShape;

// The lines and arcs that the centre line of a wall is made of, in order: one for nearly all walls, several for a wall
// that has corners of its own. Neighbours that go on in one line or one arc are one leg.
struct WallLegs
{
    std::vector<aecmath::CElement2D> original; // without joints
    std::vector<aecmath::CElement2D> actual;   // the same ones, up to where the joints end them

    explicit WallLegs(const CLinearShape& wall);
};

} // namespace aec::drawing
