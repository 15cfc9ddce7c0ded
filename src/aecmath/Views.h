#pragma once

#include "kernel/Matrix.h"
#include "kernel/Placement3D.h"

// How views on sheets look at the building.
namespace aecmath {

enum eProjectionType : int
{
    e_Orthogonal = 0,
    e_Oblique = 1,
};

// The side of the building that a view shows.
enum eOrientation : int
{
    e_Plan = 0,
    e_Front = 1,
    e_Back = 2,
    e_Left = 3,
    e_Right = 4,
    e_Isometry = 5,
};

enum eViewDirection : int
{
    e_Direct = 0,
    e_Reverse = 1,
};

enum eViewScale : int
{
    e_1_1 = 0,
    e_1_2 = 1,
    e_1_5 = 2,
    e_1_10 = 3,
    e_1_20 = 4,
    e_1_25 = 5,
    e_1_50 = 6,
    e_1_75 = 7,
    e_1_100 = 8,
    e_1_200 = 9,
    e_1_500 = 10,
    e_1_1000 = 11,
    e_1_2000 = 12,
    e_NoScale = 13, // of a dimension that doesn't follow its view
};

// Length on the sheet for a length of the building: 0.01 for 1:100. An unknown scale counts as 1:1.
double getViewScaleFactor(int scale);

// The frame of a view: X points to the right on the sheet and Y up, Z at the viewer.
MbPlacement3D getCameraDir(eProjectionType projection, eOrientation orientation, eViewDirection direction);

// What an oblique view does to the sheet after projecting. The identity for all others.
MbMatrix getObliqueTransform(eProjectionType projection, eOrientation orientation);

} // namespace aecmath
