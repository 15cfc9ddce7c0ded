/*
 * Reads the connectors of an object from its style. readMepStyle passes the style in its own type,
 * and the overloads of connectorsOf choose by that type at compile time, so a new kind of style
 * needs an overload that accepts it.
 */
#include "refhost/Connectors.h"

#include "model/mep/StyleReader.h"

namespace refhost {

namespace {

using namespace aec;

std::vector<Connector> connectorsOf(const CMepPipeStyleDescription& style)
{
    return pipePortsToConnectors(style.getPorts());
}

std::vector<Connector> connectorsOf(const CAirDuctStyleDescription& style)
{
    return airPortsToConnectors(style.getPorts());
}

std::vector<Connector> connectorsOf(const CLineElectricalCircuitStyleDescription&)
{
    // Two equal connectors, both at the default placement.
    return {2, {{}, ElectricalPortParameters()}};
}

// A device has one, where its cable comes out of the wall.
std::vector<Connector> connectorsOf(const CTemplatedStyle&)
{
    return {{MbPlacement3D({}, -MbVector3D::zAxis), ElectricalPortParameters()}};
}

std::vector<Connector> connectorsOf(const CMepEquipment2Style& style)
{
    // Connectors stored in the style come first; only without them are they derived from its
    // parametrics.
    return style.hasConnectors() ? style.getConnectors() : getConnectors(style.getParametrics());
}

template <class Category, class Parametrics>
std::vector<Connector> connectorsOf(const CComponentStyle<Category, Parametrics>& style)
{
    return style.getConnectors();
}

} // namespace

std::vector<aec::Connector> Connectors::getConnectors(const aec::IModelObject& object) const
{
    return readMepStyle(object, [](const auto& style) { return connectorsOf(style); });
}

} // namespace refhost
