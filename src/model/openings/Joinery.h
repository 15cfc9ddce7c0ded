#pragma once

#include "kernel/Region.h"
#include "model/openings/DoorStyleDesc.h"
#include "model/openings/HoleRepresentation.h"
#include "model/openings/WindowStyleDesc.h"

namespace aec::drawing {

// A board of a parametric door or window, or a frame. It is drawn as one sees the opening: x from 0 to its width, y
// from the bottom that the caller names. How deep it stands counts from the side of the body that is nearer to the
// right face of the wall, in mm.
struct Board
{
    enum ePart
    {
        Lining, // with its mullions and transoms
        Casing,
        Transom, // the bar over the leaves of a door
        Light,   // the pane above that
        Leaf,    // or the frame of a sash
        Pane,    // of the leaf before it
    };
    ePart part;
    SPtr<MbContour> outline;
    std::vector<SPtr<MbContour>> holes;
    double from = 0, to = 0;
};

// What the parameters of a style say; nothing where there is no room. Hosts may build finer bodies, but of about this
// surface: by that an import tells whether the parameters give what a file shows.
std::vector<Board> makeBoards(const CWindowStyleDesc& style, const CHoleParametricForm& form, double bottom = 0);
// Leaves are flush with the side of the lining towards which they open: the right one, or the left one when they fold
// or slide.
std::vector<Board> makeBoards(const CDoorStyleDesc& style, const CHoleParametricForm& form, double wallThickness,
                              double bottom = 0, bool isFlipped = false);

// What a board is as seen in front of it, without its holes.
std::vector<SPtr<MbRegion>> getFigures(const Board& board);
double measureSurface(const std::vector<Board>& boards);

} // namespace aec::drawing
