/*
 * Works out where ducts join the accessories, in the accessory's own axes. A placement is given by
 * its origin, the direction it faces and a second axis, and connectors face out of the body, the
 * inlet towards -X. The inlet comes first in the lists. A silencer's outlet is first found on the
 * body and then moved out by its nipple.
 */
#include "model/mepstyles/AirAccessoryParametrics.h"

#include "base/Assertion.h"

namespace aec {

static const MbVector3D X = MbVector3D::xAxis, Y = MbVector3D::yAxis, Z = MbVector3D::zAxis;

MbPlacement3D AirAccessorySilencerParametrics::getOutletNipplePlacement() const
{
    if (!oNippleShift)
        return {{length / 2, 0, 0}, X, Y};

    AEC_ASSERT(oNipplePosition);
    const auto* body = std::get_if<RectSides>(&bodySection);
    AEC_ASSERT(body && "an outlet on top or at the side needs a flat face");
    switch (*oNipplePosition) {
    case eNipplePosition::Top:
        return {{0, 0, body->height / 2}, Z, Y};
    case eNipplePosition::End:
        AEC_FAIL("oNippleShift should not be initialized");
    case eNipplePosition::Side:
        return {{0, -body->width / 2, 0}, -Y, X};
    }
    AEC_FAIL("Unknown nipple position");
}

Placements AirAccessorySilencerParametrics::getConnectorPlacements() const
{
    // With a shift the origin is level with the outlet, so the inlet lies the whole shift back.
    // Without one the origin is mid-body: the defaults put the ends at -(300 + 50) = -350 and at
    // 350.
    const double inlet = oNippleShift ? double(*oNippleShift) : length / 2 + inletNippleLength;
    MbPlacement3D outlet = getOutletNipplePlacement();
    outlet.Move(outlet.GetAxisZ() * outletNippleLength);
    return {{{-inlet, 0, 0}, -X}, outlet};
}

Placements AirAccessoryInLineFanParametrics::getConnectorPlacements() const
{
    Placements placements{{{-length / 2 - inletParameters.length, 0, 0}, -X}};
    if (!oOutletParameters)
        return placements;

    MbCartPoint3D outlet(length / 2 + oOutletParameters->length, 0, 0);
    // The run goes through the inlet, so only the difference counts: with y = 10 at the inlet and
    // 30 at the outlet, the outlet is placed at y = 20.
    if (const auto& inletShifts = inletParameters.oShifts) {
        AEC_ASSERT(oOutletParameters->oShifts);
        outlet.y = oOutletParameters->oShifts->y - inletShifts->y;
        outlet.z = oOutletParameters->oShifts->z - inletShifts->z;
    }
    placements.emplace_back(outlet, X);
    return placements;
}

bool hasOutletParameters(const AirAccessoryInLineFanParametrics& fan)
{
    AEC_ASSERT(fan.oPlateParameters.has_value() != fan.oOutletParameters.has_value());
    return fan.oOutletParameters.has_value();
}

double AirAccessoryDuctHeaterParametrics::getBodyWidthOrDiameter() const
{
    // The form and the kind of section have to agree, as every form but Round is read as
    // rectangular.
    if (bodyForm == eBodyForm::Round) {
        const auto* pBodyDiameter = std::get_if<Diameter>(&bodySection);
        AEC_ASSERT(pBodyDiameter);
        return pBodyDiameter->diameter;
    }
    const auto* pBodyRectSides = std::get_if<RectSides>(&bodySection);
    AEC_ASSERT(pBodyRectSides);
    return pBodyRectSides->width;
}

Placements AirAccessoryDuctHeaterParametrics::getConnectorPlacements() const
{
    return placeInRun(length / 2 + inletNippleLength.value, length / 2 + outletNippleLength.value);
}

Placements AirAccessoryDuctCoolerParametrics::getConnectorPlacements() const
{
    return placeInRun(length / 2 + inletNippleLength.value, length / 2 + outletNippleLength.value);
}

MbPlacement3D AirAccessoryDuctCoolerParametrics::getConnectorPlacement(int index) const
{
    // With the defaults the outlet is at 50 + 250 + 50 = 350. Any index but 0 gives the outlet.
    return placeInRun(0, inletNippleLength.value + length + outletNippleLength.value)[index == 0 ? 0 : 1];
}

} // namespace aec
