/*
 * Makes boxes for tests, as a polygon shell or as a solid built from that shell.
 */
#pragma once

#include "kernel/Solid.h"

// A box between two corners.
inline MbPolygonShell makeBox(const MbCartPoint3D& from, const MbCartPoint3D& to)
{
    return MbPolygonShell::Box({from, to});
}

inline SPtr<MbSolid> makeBoxSolid(const MbCartPoint3D& from, const MbCartPoint3D& to)
{
    return new MbSolid(makeBox(from, to));
}
