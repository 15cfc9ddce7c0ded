#pragma once

#include "kernel/Matrix3D.h"
#include "kernel/RefItem.h"
#include "kernel/Types.h"

#include <span>
#include <vector>

class MbCurve3D;
class MbFace;
class MbSolid;
class MbSurface;

// How a boolean ended, with the numbers that callers know.
enum MbeBooleanCode
{
    bc_Success = 0,
    bc_NothingLeft = 1, // the answer is the empty body: no solid
    bc_Failure = 2,     // there is no sound answer: no solid
    bc_Unchanged = 9,   // of a difference: the tools don't touch the solid, which is returned as a copy
};

// The solid together with, without, or shared with all that the tools fill. The operands stay as they are; tools may
// overlap each other, and null tools are skipped. Faces keep their names and colours. Neighbours of one plane, name and
// colour come out as one face.
//
// Where the modelling engine finds no sound answer for curved faces, or would take minutes, they come out as flat
// pieces within 0.2 mm. Flat-faced bodies never go to the modelling engine, so thousands of openings are cheap; cut
// with all at once.
SPtr<MbSolid> UnionResult(const MbSolid& solid, std::span<const SPtr<MbSolid>> tools, OperationType operation,
                          MbeBooleanCode* code = nullptr);
SPtr<MbSolid> UnionResult(const MbSolid& solid, const MbSolid& tool, OperationType operation,
                          MbeBooleanCode* code = nullptr);

// The part of a solid on one side of a plane surface: side 1 where the normal points to, -1 behind it. A plane that
// misses the solid leaves all of it or nothing. Curved surfaces don't cut: that is a failure.
SPtr<MbSolid> CutSolid(const MbSolid& solid, const MbSurface& surface, int side, MbeBooleanCode* code = nullptr);

// The solids, each moved by its matrix, fill some space together. Touching doesn't count. Where the engine can't tell,
// solids whose boxes overlap count as filling some.
bool IsSolidsIntersection(const MbSolid& solid1, const MbMatrix3D& matrix1, const MbSolid& solid2,
                          const MbMatrix3D& matrix2);

// The curves in which two faces meet; none when they only lie in one plane or miss each other.
std::vector<SPtr<MbCurve3D>> IntersectionCurve(const MbFace& face1, const MbFace& face2);
