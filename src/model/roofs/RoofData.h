#pragma once

#include "kernel/Contour.h"
#include "kernel/CurveBoundedSurface.h"
#include "kernel/Rect.h"
#include "model/roofs/Slopes.h"

#include <string>

namespace aec {

// The geometry of one roof, in its own coordinates: heights count from the roof's base. The faces are the lower side of
// its body.
struct CRoofData
{
    SPtr<const MbContour> outline;              // with the overhangs
    std::vector<drawing::Slope> slopes;         // of the outline with the overhangs of gables only
    std::vector<SPtr<const MbCurve>> planLines; // eaves, gables, ridges, hips and valleys; none for a flat roof
    std::vector<SPtr<const MbCurveBoundedSurface>> faces;   // over each edge that isn't a gable; one for a flat roof
    std::wstring fault = L"It has no outline with slopes."; // a sentence for the log; empty for a sound roof

    bool isValid() const { return fault.empty(); }
    MbRect1D getZRange() const; // of the faces
};

namespace drawing {

// Makes the roof over the edges of a closed outline. Never throws for a shape that can't be: the fault tells.
CRoofData calculateRoofData(const std::vector<Slope>& outline);

} // namespace drawing
} // namespace aec
