#include "kernel/Boolean.h"
#include "kernel/Solid.h"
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

Bodies makeBodies(const drawing::CBeam& beam, const IObjectProvider& objects)
{
    return sweep(beam, objects);
}
Bodies makeBodies(const drawing::CColumn& column, const IObjectProvider& objects)
{
    Bodies bodies = sweep(column, objects);
    std::vector<SPtr<MbSolid>> cuts;
    if (bodies.uncut)
        bodies.roofs = addRoofCuts(*bodies.uncut, objects, cuts);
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
