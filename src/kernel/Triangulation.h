#pragma once

#include "kernel/FaceShell.h"
#include "kernel/Mesh.h"

class MbContour;
class MbRegion;
class MbSolid;

// The triangles of one face are added to the grid, whose colour is set to that of the face. Corners on shared edges are
// the same numbers on both sides.
void CalculateGrid(const MbFace& face, const MbStepData& step, MbGrid& grid);

// Triangles that cover a region without its holes.
void CalculateGrid(const MbRegion& region, const MbStepData& step, MbPlanarGrid& grid);

// The corners of a contour, and as many points between as its curved segments need. The first point isn't repeated.
std::vector<MbCartPoint> CalculatePolygon(const MbContour& contour, const MbStepData& step = {});

// One grid for each face; the mesh names the solid's shell as its source.
SPtr<MbMesh> CalculateMesh(const MbSolid& solid, const MbStepData& step = {});
