#pragma once

#include "convert/import/geometry/BodyLooks.h"
#include "model/mepstyles/AirEquipmentStyle.h"
#include "model/mepstyles/MepEquipment2Style.h"
#include "model/mepstyles/PlumbingFixtureStyle.h"
#include "model/openings/DoorStyleDesc.h"
#include "model/openings/WindowStyleDesc.h"

// What an import asks of styles that may have a body from a file, to know them again.
namespace aec {

class IAecStyleSource;

enum class Likeness
{
    None,
    AsFarAsSaid,   // files don't hold all that a project knows of its styles
    ButForNumbers, // behind the name
    Same
};

// Of styles whose bodies look alike.
template <class Style>
Likeness compareStyles(const Style& imported, const Style& known);

inline const std::wstring& getName(const CFillingStyle& style)
{
    return style.name;
}
inline const std::wstring& getName(const CNamedStyle& style)
{
    return style.getName();
}

inline void setIdentity(CFillingStyle& style, std::uint32_t id, const std::wstring& name)
{
    style.id = id;
    style.name = name;
}
inline void setIdentity(CNamedStyle& style, std::uint32_t id, const std::wstring& name)
{
    style.setId(id);
    style.setName(name);
}

// Users may give doors of two styles one name.
constexpr bool needsOwnName(const CFillingStyle&)
{
    return false;
}
constexpr bool needsOwnName(const CNamedStyle&)
{
    return true;
}

// The stored one, or that which the host makes of the parameters of equipment. Id 1 is a style that the host doesn't
// have yet.
BodyLooks::Body getBody(const CFillingStyle& style, std::uint32_t id, const IAecStyleSource& source);
BodyLooks::Body getBody(const CAirEquipmentStyle& style, std::uint32_t id, const IAecStyleSource& source);
BodyLooks::Body getBody(const CMepEquipment2Style& style, std::uint32_t id, const IAecStyleSource& source);
BodyLooks::Body getBody(const CPlumbingFixtureStyle& style, std::uint32_t id, const IAecStyleSource& source);

inline MbPlacement3D getBodyPlacement(const CFillingStyle& style)
{
    return style.modelPlacement;
}
inline MbPlacement3D getBodyPlacement(const CNamedStyle&)
{
    return {};
}

} // namespace aec
