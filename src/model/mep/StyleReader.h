/*
 * Turns a style type known at run time into a call with the matching style class. The switch picks
 * the getter of the style source, and the function it is given is compiled once for each style
 * class. For an object, its single style is looked up first and then read from the object's own
 * style source.
 */
#pragma once

#include "base/Assertion.h"
#include "hostapi/IAecStyleSource.h"
#include "model/core/Aspects.h"
#include "model/core/ModelObject.h"
#include "model/mep/AirDuctStyleDescription.h"
#include "model/mep/CircuitStyleDescriptions.h"
#include "model/mep/MepPipeStyleDescription.h"
#include "model/mepstyles/AirAccessoryStyle.h"
#include "model/mepstyles/AirComponentStyle.h"
#include "model/mepstyles/AirEquipmentStyle.h"
#include "model/mepstyles/MepEquipment2Style.h"
#include "model/mepstyles/PipeAccessoryStyle.h"
#include "model/mepstyles/PipeComponentStyle.h"
#include "model/mepstyles/PlumbingFixtureStyle.h"
#include "model/mepstyles/TemplatedStyle.h"

// Needs all MEP styles: for source files only.
namespace aec {

// Calls the function with an MEP style, whichever class that has, and gives back its answer. Fails for other styles.
template <class Read>
auto readMepStyle(const IAecStyleSource& source, eStyleType type, std::uint32_t id, Read read)
{
    // The function must compile for each class below and return the same type for them, or auto
    // cannot be deduced. Callers therefore state the return type of their lambda and test with if
    // constexpr for what a style offers.
    switch (type) {
    case eStyleType::eMepPipeStyle:
        return read(source.getMepPipeStyle(id));
    case eStyleType::eAirDuctStyle:
        return read(source.getAirDuctStyle(id));
    case eStyleType::eLineElectricalCircuitStyle:
        return read(source.getLineElectricalCircuitStyle(id));
    case eStyleType::ePipeAccessoryStyle:
        return read(source.getPipeAccessoryStyle(id));
    case eStyleType::eAirAccessoryStyle:
        return read(source.getAirAccessoryStyle(id));
    case eStyleType::ePipeComponentStyle:
        return read(source.getPipeComponentStyle(id));
    case eStyleType::eAirComponentStyle:
        return read(source.getAirComponentStyle(id));
    case eStyleType::ePlumbingFixtureStyle:
        return read(source.getPlumbingFixtureStyle(id));
    case eStyleType::eMepEquipmentStyle:
        return read(source.getMepEquipmentStyle(id));
    case eStyleType::eAirEquipmentStyle:
        return read(source.getAirEquipmentStyle(id));
    // These three share one style class, so the type has to go along with the id.
    case eStyleType::eLightFixtureStyle:
    case eStyleType::eWiringAccessoryStyle:
    case eStyleType::eDistributionBoardStyle:
        return read(source.getTemplatedStyle(type, id));
    // A type newly added to the enumeration fails here until it gets a case.
    default:
        AEC_FAIL("Unexpected shapeType");
    }
}

// The one style that an MEP object has. Fails for other objects.
inline std::pair<eStyleType, std::uint32_t> getOnlyStyle(const IModelObject& object)
{
    const auto* styled = dynamic_cast<const IStyledObject*>(&object);
    const std::map<eStyleType, std::uint32_t> styles =
        styled ? styled->getStyles() : std::map<eStyleType, std::uint32_t>();
    // An object that is not styled arrives here with an empty map, so it fails just as one with
    // several styles does. After this check begin() can be read.
    if (styles.size() != 1)
        AEC_FAIL("Unexpected shapeType");
    return *styles.begin();
}

// Calls the function with that style.
template <class Read>
auto readMepStyle(const IModelObject& object, Read read)
{
    const auto [type, id] = getOnlyStyle(object);
    return readMepStyle(*object.getStyleSource(), type, id, read);
}

} // namespace aec
