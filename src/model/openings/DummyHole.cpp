/*
 * Holds a private copy of a hole together with the place where it would lie, and derives its base
 * line from both. initFromHole supplies the copy, the anchor and the placement; the base element
 * then takes its width from the copy and its position from the placement. Copies of the dummy
 * clone the hole again, so no two share one.
 */
#include "model/openings/DummyHole.h"

#include "aecmath/Element2D.h"
#include "base/Assertion.h"

#include <numbers>

namespace aec::drawing {

namespace {

std::unique_ptr<CHole> cloneHole(const IModelObject* object)
{
    // The type is checked before cloning, because release gives up ownership and a failed cast
    // after it would lose the clone.
    if (!shapeCast<CHole>(object))
        return nullptr;
    return std::unique_ptr<CHole>(shapeCast<CHole>(object->clone().release()));
}

} // namespace

CDummyHole::CDummyHole(const CDummyHole& other)
    : CShapeClass(other),
      m_anchor(other.m_anchor),
      m_hole(cloneHole(other.m_hole.get())),
      m_positionIndex(other.m_positionIndex),
      m_positionVector(other.m_positionVector)
{}

CDummyHole& CDummyHole::operator=(const CDummyHole& other)
{
    CShapeClass::operator=(other);
    m_anchor = other.m_anchor;
    m_hole = cloneHole(other.m_hole.get());
    return *this;
}

void CDummyHole::initFromHole(const IModelObject& hole, std::uint32_t levelId, const Position& position)
{
    setLevelId(levelId);
    m_anchor = position.anchor;
    m_positionIndex = position.index;
    m_positionVector = position.vector;
    const MbDirection& across = position.direction;
    // The direction across the wall becomes the X axis, from which getDirection reads it back; the
    // direction itself is not stored elsewhere.
    setPlacement(MbPlacement3D(position.origin, MbVector3D::zAxis, MbVector3D(across.x, across.y, 0)));
    m_hole = cloneHole(&hole);
}

aecmath::CElement2D CDummyHole::getBaseElement() const
{
    AEC_ASSERT(m_hole);
    const double width = m_hole->getFormWidth();
    double start = 0;
    // Places the anchor at 0 on the X axis. For a width of 900, Start gives 0 to 900, Middle -450
    // to 450 and End -900 to 0.
    switch (m_anchor) {
    case eAnchor::None:
        return aecmath::Empty;
    case eAnchor::Start:
        break;
    case eAnchor::Middle:
        start = -width / 2;
        break;
    case eAnchor::End:
        start = -width;
        break;
    }
    aecmath::CElement2D base = aecmath::LineSegment({start, 0}, {start + width, 0});
    // Turns the base at right angles to the direction, and has to come before the move so that it
    // turns about the anchor. With the direction (1, 0) the angle is -90 degrees, and -450 to 450
    // on X becomes (0, 450) to (0, -450).
    base.rotate(getDirection().DirectionAngle() - std::numbers::pi / 2, MbCartPoint());
    base.move(getOrigin() - MbCartPoint());
    return base;
}

MbCartPoint CDummyHole::getOrigin() const
{
    const MbCartPoint3D& origin = getPlacement().GetOrigin();
    return {origin.x, origin.y};
}

MbDirection CDummyHole::getDirection() const
{
    const MbVector3D& across = getPlacement().GetAxisX();
    return {across.x, across.y};
}

double CDummyHole::getElevationOffset() const
{
    const CLevelBasedShape* pShape = m_hole.get();
    AEC_ASSERT(pShape);
    return pShape->getElevationOffset();
}

void CDummyHole::setElevationOffset(double)
{
    AEC_FAIL("a hole that is being moved keeps its elevation");
}

std::unique_ptr<IModelObject> CDummyHole::cloneData() const
{
    AEC_FAIL("a hole that is being moved has no data of its own");
}

bool CDummyHole::isEqualData(const IModelObject& other) const
{
    const auto* dummy = shapeCast<CDummyHole>(&other);
    // Both must hold a hole or both none before the holes are compared, which keeps the
    // dereference valid. The mover's index and vector don't count.
    return dummy && m_anchor == dummy->m_anchor && !m_hole == !dummy->m_hole &&
           (!m_hole || m_hole->isEqualData(*dummy->m_hole)) && CShapeClass::isEqualData(other);
}

bool CDummyHole::isEqualIds(const IModelObject& other) const
{
    const auto* dummy = shapeCast<CDummyHole>(&other);
    return dummy && !m_hole == !dummy->m_hole && (!m_hole || m_hole->isEqualIds(*dummy->m_hole)) &&
           CShapeClass::isEqualIds(other);
}

} // namespace aec::drawing
