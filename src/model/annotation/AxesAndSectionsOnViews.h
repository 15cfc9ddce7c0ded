#pragma once

#include "kernel/Cube.h"
#include "kernel/Curve.h"

#include <vector>

namespace aec {

class CEmbeddedView;

namespace drawing {

class CAxis;
class CFacade;
class CSection;

// The lines that grid axes and section lines of the model make on views, in the coordinates of the view: x to the right
// and y up, both mm of the building.
//
// On a section or a facade only what crosses at a right angle shows, as an upright line from the bottom to the top of
// the box; nothing else of the box counts. A line that stands for a section is reversed when the section looks the
// other way. On a section x runs along the section line, laid out straight and without the pieces that a stepped one
// doesn't cut.
using ViewLines = std::vector<SPtr<MbCurve>>;

// Line segments.
ViewLines calculateAxisOnSectionView(const CAxis* pAxisToCalc, const CSection* pSectionView, const MbCube& box);
ViewLines calculateAxisOnFacadeView(const CAxis* pAxisToCalc, const CFacade* pFacadeView, const MbCube& box);
ViewLines calculateAxisOnProjectionView(const CAxis& axis, const CEmbeddedView& view);

// Contours. Of a section that crosses several times, or not at all, the pieces nearest to the view's line show.
ViewLines calculateSectionOnSectionView(const CSection* pSectionToCalc, const CSection* pSectionView,
                                        const MbCube& box);
ViewLines calculateSectionOnFacadeView(const CSection* pSectionToCalc, const CFacade* pFacadeView, const MbCube& box);
ViewLines calculateSectionOnProjectionView(const CSection& section, const CEmbeddedView& view);

} // namespace drawing
} // namespace aec
