/*
 * Makes the bodies of beams, columns and plates by sweeping a section along a way, lifted to the
 * altitude of the element. A beam with slanted ends is swept too long and then trimmed by a plane
 * at either end. A column also loses the space above the roofs that cut it.
 */
#include "kernel/Boolean.h"
#include "kernel/Line3D.h"
#include "kernel/Solid.h"
#include "kernel/Surface.h"
#include "model/elements/AltitudeGetter.h"
#include "model/elements/Beam.h"
#include "model/elements/Column.h"
#include "model/elements/Plate.h"
#include "refhost/bodies/Bodies.h"

namespace refhost {

using namespace aec;

namespace {

template <class Shape>
SweptSection getAbsoluteSection(const Shape& shape, const IObjectProvider& objects)
{
    SweptSection section = shape.getSweptSection();
    section.move({0, 0, CAltitudeGetter(objects).getAltitude(shape)});
    return section;
}

template <class Shape>
Bodies sweep(const Shape& shape, const IObjectProvider& objects)
{
    const SPtr<MbSolid> body = getAbsoluteSection(shape, objects).makeBody();
    return {body, body};
}

} // namespace

EndCuts getEndCuts(const drawing::CBeam& beam)
{
    const MbCurve3D& way = *beam.getBaseline3D();
    const MbVector3D axis = way.GetLimitPoint(2) - way.GetLimitPoint(1);
    const MbRect section = beam.getSectionRect();
    const double size = std::hypot(std::max(-section.left, section.right), std::max(-section.bottom, section.top));
    EndCuts cuts{axis, axis};
    const auto cut = [&](MbVector3D& across, unsigned kind) {
        constexpr unsigned upright = 3;
        const MbVector3D normal = kind == upright ? MbVector3D(axis.x, axis.y, 0) : MbVector3D(0, 0, axis.z);
        // Size times the tangent of the angle between the normal and the axis, which is how far
        // the cut reaches along the beam: a size of 200 at 45 degrees gives 200. If the normal is
        // zero, as for an upright cut on a plumb beam, this is not a number, the test below fails
        // and the end stays square.
        const double depth = size * (normal | axis).Length() / (normal * axis);
        if (kind > 1 && way.IsStraight() && depth < axis.Length() / 4) {
            across = normal;
            cuts.depth = std::max(cuts.depth, depth);
        }
    };
    cut(cuts.first, beam.getFirstEndKind());
    cut(cuts.second, beam.getSecondEndKind());
    return cuts;
}

Bodies makeBodies(const drawing::CBeam& beam, const IObjectProvider& objects)
{
    const EndCuts cuts = getEndCuts(beam);
    if (!(cuts.depth > 0))
        return sweep(beam, objects);
    SweptSection section = getAbsoluteSection(beam, objects);
    const MbCartPoint3D from = section.way->GetLimitPoint(1), to = section.way->GetLimitPoint(2);
    // A quarter of the length is enough at each end because getEndCuts accepts only cuts less deep
    // than that, so the two limits must change together.
    const MbVector3D beyond = (to - from) * 0.25;
    section.frame.Move(-beyond);
    section.way = new MbLineSegment3D(from - beyond, to + beyond);
    SPtr<MbSolid> body = section.makeBody();
    if (body)
        body = CutSolid(*body, MbPlane(MbPlacement3D(from, cuts.first)), 1);
    // Both normals point along the beam, so this cut keeps the opposite side to the first.
    if (body)
        body = CutSolid(*body, MbPlane(MbPlacement3D(to, cuts.second)), -1);
    return {body, body};
}
Bodies makeBodies(const drawing::CColumn& column, const IObjectProvider& objects)
{
    Bodies bodies = sweep(column, objects);
    std::vector<SPtr<MbSolid>> cuts;
    if (bodies.uncut)
        bodies.roofs = addRoofCuts(*bodies.uncut, objects, cuts);
    // Cuts are gathered only when there is an uncut body, so there is one to subtract from here.
    if (!cuts.empty())
        bodies.finished = UnionResult(*bodies.uncut, cuts, bo_Difference);
    bodies.parts.push_back(makeColumnSymbol(column, objects));
    return bodies;
}
Bodies makeBodies(const drawing::CPlate& plate, const IObjectProvider& objects)
{
    return sweep(plate, objects);
}

} // namespace refhost
