/*
 * Chooses the axes of a device from the kind of its host and the normal of the face. Z is the
 * normal throughout, and only the choice of X differs.
 */
#include "model/mep/ElectricalObjectPlacementCalculator.h"

#include "base/Assertion.h"
#include "kernel/Curve3D.h"
#include "model/elements/Beam.h"
#include "model/elements/Column.h"
#include "model/elements/Wall.h"
#include "model/storage/IObjectProvider.h"

namespace aec {

namespace {

// Along the beam, so that Y points upwards.
MbVector3D getAxisAlong(const MbCurve3D& beam, const MbCartPoint3D& point, const MbVector3D& normal)
{
    // For a face with normal -Y and a beam along +X or -X, up becomes +Z after the flip and the
    // result is +X, whichever way the beam was drawn. On a top face up.z is 0, so there X follows
    // the beam's direction.
    MbVector3D up = normal | beam.FirstDer(beam.NearPointProjection(point));
    if (up.z < 0)
        up = -up;
    return up | normal;
}

} // namespace

MbPlacement3D CElectricalObjectPlacementCalculator::calculate(const MbCartPoint3D& point, std::uint32_t hostId,
                                                              const MbVector3D& normal) const
{
    if (hostId == ReservedItemId::ItemNoName)
        return MbPlacement3D(point);
    const IModelObject* pParent = m_provider.get(hostId);
    AEC_ASSERT(pParent);
    if (pParent->castTo(drawing::CWall::c_typeCode) || pParent->castTo(drawing::CColumn::c_typeCode))
        return {point, normal, MbVector3D::zAxis | normal};
    // With a vertical normal the product used for walls would be zero, so X is taken from the
    // world.
    if (pParent->castTo(ShapeTypes::Floor.code))
        return {point, normal, MbVector3D::xAxis};
    if (const auto* beam = shapeCast<drawing::CBeam>(pParent))
        return {point, normal, getAxisAlong(*beam->getAbsoluteBaseline3D(m_provider), point, normal)};
    AEC_FAIL("Nothing can be mounted on such an object");
}

} // namespace aec
