#pragma once

#include "kernel/PolygonShell.h"

// A plane seen against its normal, without turning anything: the coordinate along which the normal is steepest is left
// out. Counter-clockwise in (u, v) is counter-clockwise seen from outside, and points keep their exact numbers.
class PlaneView
{
public:
    explicit PlaneView(const MbVector3D& normal);

    MbCartPoint operator()(const MbCartPoint3D& p) const { return {p.*m_u, p.*m_v}; }

private:
    double MbCartPoint3D::*m_u;
    double MbCartPoint3D::*m_v;
};

// Positive counter-clockwise.
double getSignedArea(std::span<const MbCartPoint> loop);

// On which side a point of the loop itself counts is open.
template <class Points>
bool isInside(const MbCartPoint& p, const Points& loop)
{
    bool inside = false;
    MbCartPoint a = loop.back();
    for (const MbCartPoint& b : loop) {
        if ((a.y <= p.y) != (b.y <= p.y) && a.x + (p.y - a.y) / (b.y - a.y) * (b.x - a.x) > p.x)
            inside = !inside;
        a = b;
    }
    return inside;
}

// A closed polygon.
struct PlaneLoop
{
    std::vector<MbCartPoint> points;
    double area = 0; // negative clockwise
};

// Some spot that a loop encloses, well away from it where it isn't thin.
MbCartPoint findSpotInside(const PlaneLoop& loop);

// Which of the outlines a hole, or an island, lies in: the smallest around it, or null. They may touch but not cross.
template <class Outline>
const Outline* findAround(const PlaneLoop& hole, std::span<const Outline> outlines)
{
    const MbCartPoint spot = findSpotInside(hole);
    const Outline* smallest = nullptr;
    for (const Outline& outline : outlines)
        if (std::abs(outline.area) > std::abs(hole.area) && (!smallest || outline.area < smallest->area) &&
            isInside(spot, outline.points))
            smallest = &outline;
    return smallest;
}

struct DirectedEdge
{
    MbPolygonShell::Index from, to;
};

// Adds the faces that the edges enclose, each with the holes that lie in it; the shell's own points aren't used. The
// edges have the region on their left in the view; `away` makes faces that look the other way. False: some edge leads
// nowhere.
bool addPlaneFaces(MbPolygonShell& shell, const std::vector<MbCartPoint3D>& points, std::span<DirectedEdge> edges,
                   const PlaneView& view, bool away, const MbFaceTag& tag);
