/*
 * Describes the style of a section by its profile. The name in the file is used if there is one;
 * otherwise it is put together from a text for the kind of profile and the size of the section.
 */
#include "convert/import/elements/IfcSectionStyleMaker.h"

#include "aecmath/Precise.h"
#include "hostapi/IMui.h"
#include "ifc2x3/IfcProfileDef.h"
#include "model/elements/Sandwich.h"
#include "values/Locale.h"

namespace aec {

namespace {

constexpr struct
{
    IfcPPEntityEnum profile;
    std::uint32_t text;
} c_kinds[] = {
    {IFCRECTANGLEPROFILEDEF, 202},    {IFCCIRCLEPROFILEDEF, 203},           {IFCELLIPSEPROFILEDEF, 203},
    {IFCTSHAPEPROFILEDEF, 204},       {IFCISHAPEPROFILEDEF, 205},           {IFCLSHAPEPROFILEDEF, 206},
    {IFCUSHAPEPROFILEDEF, 207},       {IFCASYMMETRICISHAPEPROFILEDEF, 214}, {IFCCSHAPEPROFILEDEF, 215},
    {IFCZSHAPEPROFILEDEF, 216},       {IFCCRANERAILFSHAPEPROFILEDEF, 217},  {IFCCRANERAILASHAPEPROFILEDEF, 218},
    {IFCCIRCLEHOLLOWPROFILEDEF, 219}, {IFCROUNDEDRECTANGLEPROFILEDEF, 220}, {IFCRECTANGLEHOLLOWPROFILEDEF, 221},
    {IFCTRAPEZIUMPROFILEDEF, 222},    {IFCARBITRARYCLOSEDPROFILEDEF, 223},  {IFCCOMPOSITEPROFILEDEF, 224},
};
// For profiles that the table doesn't list.
constexpr std::uint32_t c_otherKind = 213;

// Compares the exact class, not its bases, so a rounded rectangle gets text 220 and not the 202 of
// a plain one.
std::uint32_t getKindText(const IfcProfileDef& profile)
{
    for (const auto& kind : c_kinds)
        if (kind.profile == profile.m_entity_enum)
            return kind.text;
    return c_otherKind;
}

} // namespace

SectionStyleDescription CIfcSectionStyleMaker::makeSectionStyleDescription(const Guid& styleType,
                                                                           const CAbstractSectionProfile& section,
                                                                           const IfcProfileDef& profile) const
{
    std::wstring name = textOf(profile.m_ProfileName);
    // A nameless rectangle is called by text 202, followed by its width, an x and its height.
    // Profiles of the same kind and rounded size thus share a name.
    if (name.empty()) {
        const auto [width, height] = section.getSize();
        const auto format = [](double size) { return CLocale::system().format(aecmath::roundValue(size, 1)); };
        name = m_texts.getText(getKindText(profile)) + L" " + format(width) + L"x" + format(height);
    }
    return {styleType, c_emptyStyleId, std::move(name), section};
}

} // namespace aec
