#pragma once

#include "kernel/Solid.h"

// A box between two corners.
inline MbPolygonShell makeBox(const MbCartPoint3D& from, const MbCartPoint3D& to)
{
    const MbCube cube(from, to);
    MbPolygonShell shell;
    for (int i = 0; i < 8; ++i)
        shell.points.push_back(cube.GetVertex(i));
    shell.AddFace({3, 2, 1, 0});
    shell.AddFace({4, 5, 6, 7});
    for (std::uint32_t i = 0; i < 4; ++i)
        shell.AddFace({i, (i + 1) % 4, (i + 1) % 4 + 4, i + 4});
    return shell;
}

inline SPtr<MbSolid> makeBoxSolid(const MbCartPoint3D& from, const MbCartPoint3D& to)
{
    return new MbSolid(makeBox(from, to));
}
