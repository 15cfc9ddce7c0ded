/*
 * Reads the state common to electrical devices through the attribute set that the concrete class
 * supplies.
 */
#include "model/mep/ElectricalObjects.h"

#include "model/mep/TerminalMatrix.h"

namespace aec {

eSystemType CElectricalObject::getSystemType() const
{
    return static_cast<eSystemType>(getAttribute(getElectricalAttributes().systemType).asUInt());
}

MbMatrix3D CElectricalObject::getMatrix() const
{
    // The anchor is stored unsigned, hence the cast.
    return makeTerminalMatrix(*this, {static_cast<int>(getAnchor()), getOffsetX(), getOffsetY(), getRotation()});
}

bool CElectricalObject::isEqualData(const IModelObject& other) const
{
    if (getTypeCode() != other.getTypeCode())
        return false;
    const Attributes& own = getElectricalAttributes();
    // Cables are compared by number only, not by id. The check of the type above makes the cast
    // valid.
    return hasSameValues(other, {own.anchor, own.offsetX, own.offsetY, own.rotation, own.systemType}) &&
           getRouteIds().size() == static_cast<const CElectricalObject&>(other).getRouteIds().size() &&
           CMepStyleAspect::isEqualData(other);
}

} // namespace aec
