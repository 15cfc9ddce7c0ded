/*
 * Translates the view settings of a sheet into numbers and frames: a scale factor, the viewer's
 * axes and an extra turn of the drawing. The functions are independent and keep no state.
 */
#include "aecmath/Views.h"

#include <iterator>
#include <numbers>

namespace aecmath {

double getViewScaleFactor(int scale)
{
    // The order must match eViewScale, whose values are the indices: 8 gives 1 / 100. e_NoScale is
    // 13, just past the end, and yields 1.
    static constexpr double denominators[] = {1, 2, 5, 10, 20, 25, 50, 75, 100, 200, 500, 1000, 2000};
    return scale >= 0 && scale < int(std::size(denominators)) ? 1 / denominators[scale] : 1;
}

MbPlacement3D getCameraDir(eProjectionType, eOrientation orientation, eViewDirection direction)
{
    const MbVector3D x = MbVector3D::xAxis, y = MbVector3D::yAxis, z = MbVector3D::zAxis;
    // Z follows as X cross Y: for the front, X cross Z is -Y, where the viewer stands. Isometry
    // looks from +X, -Y and above.
    const auto frame = [&]() -> MbPlacement3D {
        switch (orientation) {
        case e_Front:
            return {x, z, MbCartPoint3D()};
        case e_Back:
            return {-x, z, MbCartPoint3D()};
        case e_Left:
            return {-y, z, MbCartPoint3D()};
        case e_Right:
            return {y, z, MbCartPoint3D()};
        case e_Isometry:
            return {x + y, y - x + z * 2, MbCartPoint3D()};
        default:
            return {x, y, MbCartPoint3D()};
        }
    }();
    // From the other side, what is up stays up.
    return direction == e_Reverse ? MbPlacement3D(-frame.GetAxisX(), frame.GetAxisY(), MbCartPoint3D()) : frame;
}

MbMatrix getObliqueTransform(eProjectionType projection, eOrientation orientation)
{
    MbMatrix result;
    if (projection == e_Oblique && orientation == e_Plan)
        result.Rotate(std::numbers::pi / 4);
    return result;
}

} // namespace aecmath
