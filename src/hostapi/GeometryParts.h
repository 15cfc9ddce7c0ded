#pragma once

#include "base/Guid.h"

// Names a part of an object's geometry tree; see IShapeGeometry::getPart. Hosts keep these ids.
struct GeometryPartId
{
    aec::Guid guid;
    bool flag = false; // false for all parts that are known here

    friend bool operator==(const GeometryPartId&, const GeometryPartId&) = default;
};

namespace aec::GeometryParts {

// The two parts of a railing that leave with it.
inline constexpr GeometryPartId Railing[] = {{guidFromString("D1AF81D1-B51B-4405-B8C6-467468713A8F")},
                                             {guidFromString("C4C220BC-7D14-49D1-A84C-76EE7D1A4C8C")}};
// What stands for a beam or column in drawings.
inline constexpr GeometryPartId Symbol{guidFromString("AEE378F6-E4F8-4F12-9E46-C8C907932693")};

} // namespace aec::GeometryParts
