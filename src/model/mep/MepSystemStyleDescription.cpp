/*
 * Ties system types to their built-in styles through one table: a type's number is the index of
 * its GUID, and the index plus 1 is the style's id. The lookups go from type to style and back, by
 * id or by GUID, and the constructor uses them to fill in a missing id. The table and eSystemType
 * must therefore keep the same order.
 */
#include "model/mep/MepSystemStyleDescription.h"

#include "base/Assertion.h"

namespace aec {

namespace {

// The built-in systems, in the order of their types.
constexpr Guid c_defaultStyles[] = {
    guidFromString("0d49cc1a-1955-4efc-a14c-69e64559e3bb"), guidFromString("bae40b9d-d30f-4c3e-91ec-ee96385a7a16"),
    guidFromString("f6d4218c-0c1d-4a3b-89ba-6b21c7f54349"), guidFromString("5be3fbcc-2e00-49e3-933b-5ef320844ce8"),
    guidFromString("d6454604-30cc-4026-98cc-871c78ad5241"), guidFromString("26b8cf6d-024b-4037-8f58-0fe6b6fab7de"),
    guidFromString("07dd4a82-8954-4c8c-88f5-2b8365b97476"), guidFromString("29476486-aebc-4ef6-aefb-efeb728a08aa"),
    guidFromString("21c53565-8513-4bad-a914-2ea74bb464f7"), guidFromString("87dad4b2-fe3c-469e-886c-a4a7f5b3d0a3"),
    guidFromString("9d273cdb-5b26-4367-8bfc-2c315286fc2b"), guidFromString("dfb0538d-e106-4fa2-b71f-74f830335eb3"),
    guidFromString("95dbb0ab-cefb-4c5e-8297-9ad41af6b5db"), guidFromString("1818c64d-1067-46cc-b233-ceb9f8d44f0d"),
    guidFromString("9550e67a-1633-4225-9714-3a71cedf44b2"), guidFromString("2ab5879b-1c76-48cd-b666-3e241e50fdd3"),
    guidFromString("41f3f25a-a780-42c6-b8f0-55a156865989"), guidFromString("9a501cc6-89c6-42f7-a572-5cca96df443a"),
    guidFromString("9260a055-ee09-4076-a864-b302d40c08b1"), guidFromString("5fae7b60-0e68-4bf6-8c1b-b93e9201d9c8"),
    guidFromString("660c33a7-547d-4de3-ae28-c99df6b5482a"),
};
// None follows the types that have a built-in style, so its number is their count, 21. A type
// added before it without a GUID stops the build; a wrong order goes unnoticed.
static_assert(std::size(c_defaultStyles) == static_cast<std::size_t>(eSystemType::None));

} // namespace

// Just the id is filled in; the GUID is used as given. With id 0 the type must not be None, which
// has no built-in style.
CMepSystemStyleDescription::CMepSystemStyleDescription(std::uint32_t id, const Guid& guid, const std::wstring& name,
                                                       const SystemParameters& parameters)
    : CNamedStyle(id ? id : getDefaultStyle(parameters.systemType).second, name, guid), m_parameters(parameters)
{}

std::pair<Guid, std::uint32_t> CMepSystemStyleDescription::getDefaultStyle(eSystemType type)
{
    const auto index = static_cast<std::uint32_t>(type);
    // None equals the table's size and so fails here. Type 4 passes and gives entry 4 with id 5.
    AEC_ASSERT(index < std::size(c_defaultStyles));
    return {c_defaultStyles[index], index + 1};
}

bool CMepSystemStyleDescription::isDefaultStyleId(std::uint32_t styleId)
{
    return styleId >= 1 && styleId <= std::size(c_defaultStyles);
}

bool CMepSystemStyleDescription::isDefaultStyleId(const Guid& styleId)
{
    return std::ranges::find(c_defaultStyles, styleId) != std::end(c_defaultStyles);
}

eSystemType CMepSystemStyleDescription::getSystemTypeOfDefaultStyle(std::uint32_t styleId)
{
    // The check has to precede the subtraction, as id 0 would wrap round to the largest unsigned
    // number.
    AEC_ASSERT(isDefaultStyleId(styleId));
    return static_cast<eSystemType>(styleId - 1);
}

eSystemType CMepSystemStyleDescription::getSystemTypeOfDefaultStyle(const Guid& styleId)
{
    AEC_ASSERT(isDefaultStyleId(styleId));
    // The distance from the start of the table is the type's number. For a GUID that isn't in it,
    // this would be 21, the number of None, hence the check.
    return static_cast<eSystemType>(std::ranges::find(c_defaultStyles, styleId) - c_defaultStyles);
}

} // namespace aec
