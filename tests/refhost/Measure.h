#pragma once

#include "kernel/Solid.h"
#include "refhost/Project.h"

#include <gtest/gtest.h>

// What tests measure of the bodies that the host makes.
namespace refhost::test {

// With all openings, and good until the project changes.
inline const MbSolid& getBody(const Project& project, std::uint32_t id)
{
    return *project.geometry().findShapeGeometry(id)->getPrimarySolid();
}

inline void expectBox(const MbCube& box, const MbCartPoint3D& low, const MbCartPoint3D& high, double eps = 1e-6)
{
    EXPECT_TRUE(box.pmin.IsSame(low, eps) && box.pmax.IsSame(high, eps))
        << box.pmin.x << " " << box.pmin.y << " " << box.pmin.z << " to " << box.pmax.x << " " << box.pmax.y << " "
        << box.pmax.z;
}

} // namespace refhost::test
