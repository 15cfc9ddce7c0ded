#pragma once

// The kinds of plane and space items, the answers of IsA.
enum MbePlaneType
{
    pt_Line = 201,
    pt_LineSegment = 203,
    pt_Arc = 204, // circles and ellipses, whole or in part
    pt_Hermit = 207,
    pt_Contour = 301,
    pt_Region = 401,
};

enum MbeSpaceType
{
    st_Line3D = 201,
    st_LineSegment3D = 203,
    st_Arc3D = 204,
    st_Spline3D = 210,
    st_Contour3D = 221,
    st_SurfaceCurve = 223,
    st_ContourOnSurface = 224,
    st_Plane = 303,
    st_CylinderSurface = 305,
    st_ConeSurface = 306,
    st_SphereSurface = 307,
    st_TorusSurface = 308,
    st_SplineSurface = 320,
    st_CurveBoundedSurface = 340,
};

// Where a point lies against a closed figure.
enum MbeLocation
{
    loc_OutOfItem = -1,
    loc_OnItem = 0,
    loc_InItem = 1,
    loc_Undefined = 2, // the curve isn't closed
};

// What a boolean operation on regions or solids makes of the first and the second.
enum OperationType
{
    bo_Intersect = -2,
    bo_Difference = -1,
    bo_Union = 1,
};
