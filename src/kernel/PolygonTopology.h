#pragma once

#include "kernel/PolygonShell.h"

// Repairs and rearranges the faces of flat-faced bodies. Tolerances are distances.

// How much of the view a loop of a plane face takes up, of 4 pi in all; negative when one looks at its back, 0 from its
// own plane. The normal may have any length.
double getSolidAngle(std::span<const MbCartPoint3D> points, std::span<const MbPolygonShell::Index> loop,
                     const MbVector3D& normal, const MbCartPoint3D& eye);

// Adds a face of one shell to another that has the same points.
void copyFace(const MbPolygonShell& from, const MbPolygonShell::Face& face, MbPolygonShell& to);

// Joins points that are closer than the tolerance, and drops what collapses.
void weldPoints(MbPolygonShell& shell, double tolerance);

// Splits edges on which neighbours have corners, so that neighbours share whole edges, and drops faces without width.
// False: edges without a neighbour remain.
bool closeSeams(MbPolygonShell& shell, double tolerance);

// The length of all edges without a neighbour.
double getOpenLength(const MbPolygonShell& shell);

// Makes the greatest loop of each face its outline and lets the holes run against it.
void arrangeLoops(MbPolygonShell& shell);

// Turns faces round until neighbours agree. Closed parts look outwards, except for the voids inside others.
void orientFaces(MbPolygonShell& shell);

// Joins neighbours that lie in one plane and have the same name and colour. False: there were none.
bool joinCoplanarFaces(MbPolygonShell& shell, double tolerance);

// Drops corners at which only two edges meet, one going straight on from the other.
void removeStraightCorners(MbPolygonShell& shell, double tolerance);

// The parts that hang together by edges, in the order of their first faces. A void stays with the part around it,
// unless it is to be a part of its own.
std::vector<MbPolygonShell> splitParts(const MbPolygonShell& shell, bool keepVoids = true);
