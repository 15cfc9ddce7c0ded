/*
 * Declares the value types, plane curves, space curves and surfaces without defining them, which
 * is enough for pointers, references and function declarations; code that uses their members or
 * size needs the full definitions.
 */
#pragma once

// The kernel's types by name, for headers that only point at them.

struct MbVector;
struct MbDirection;
struct MbCartPoint;
struct MbVector3D;
struct MbCartPoint3D;
struct MbAxis3D;
struct MbMatrix;
struct MbMatrix3D;
class MbPlacement;
class MbPlacement3D;
struct MbRect;
struct MbRect1D;
struct MbCube;
class MbColor;

class MbPlaneItem;
class MbCurve;
class MbLine;
class MbLineSegment;
class MbArc;
class MbHermit;
class MbContour;
class MbRegion;

class MbSpaceItem;
class MbCurve3D;
class MbLine3D;
class MbLineSegment3D;
class MbArc3D;
class MbSpline3D;
class MbContour3D;
class MbSurfaceCurve;
class MbContourOnSurface;
class MbSurface;
class MbPlane;
class MbCurveBoundedSurface;
