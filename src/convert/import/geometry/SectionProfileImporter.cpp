/*
 * Turns a profile definition into a section of the model and the placement that belongs to it. The
 * switch on the entity's kind picks the template importAs, which reads dimensions and position.
 * Other kinds, and trapeziums for which no trapezium contour can be made, go through
 * importUserDefinedSectionProfile, which works from regions and may return nothing.
 */
#include "convert/import/geometry/SectionProfileImporter.h"

#include "aecmath/Contours.h"
#include "base/Exceptions.h"
#include "convert/core/IfcPlacementAlgo.h"
#include "convert/import/geometry/IfcProfileDefImporter.h"
#include "ifc2x3/IfcAxis2Placement2D.h"
#include "ifc2x3/IfcCircleProfileDef.h"
#include "ifc2x3/IfcEllipseProfileDef.h"
#include "ifc2x3/IfcIShapeProfileDef.h"
#include "ifc2x3/IfcLShapeProfileDef.h"
#include "ifc2x3/IfcRectangleProfileDef.h"
#include "ifc2x3/IfcTShapeProfileDef.h"
#include "ifc2x3/IfcTrapeziumProfileDef.h"
#include "ifc2x3/IfcUShapeProfileDef.h"
#include "model/profiles/ParameterizedSectionProfile.h"
#include "model/profiles/UserDefinedSectionProfile.h"

namespace aec {

namespace {

using Factors = ifc::CIfcMeasureFactorsProvider;

std::optional<ParametrizedProfileDescription> importUserDefinedSectionProfile(const IfcProfileDef& profile,
                                                                              const Factors& factors)
{
    std::vector<SPtr<MbRegion>> regions;
    // Only an import error becomes an empty result here; other exceptions reach the caller, as do
    // those that importAs meets while reading dimensions.
    try {
        regions = CIfcProfileDefImporter::importIfcProfileAsRegions(profile, factors);
    } catch (const IfcImportException&) {
        return std::nullopt;
    }
    const auto isValid = [](const SPtr<MbRegion>& region) {
        return CIfcProfileDefImporter::isRegionValid(region.get());
    };
    // An empty list passes all_of, so this test alone doesn't turn away a profile without regions.
    if (!std::all_of(regions.begin(), regions.end(), isValid) || aecmath::areRegionsIntersected(regions))
        return std::nullopt;

    // The contours have to be set before centerProfile, which works on them and fills the
    // placement that is returned with the section.
    const auto section = std::make_shared<CUserDefinedSectionProfile>();
    section->setContoursFromRegions(regions);
    MbPlacement placement;
    if (!section->centerProfile(&placement))
        return std::nullopt;
    return ParametrizedProfileDescription{section, placement};
}

template <class Profile>
std::optional<ParametrizedProfileDescription> importAs(const IfcProfileDef& source, const Factors& factors)
{
    // The cast isn't checked: the caller must have matched m_entity_enum to Profile.
    const auto& profile = static_cast<const Profile&>(source);
    const auto desc = CIfcProfileDefImporter::readProfileDesc(profile, factors);
    MbPlacement placement;
    // Without a position the placement keeps its default.
    if (profile.m_Position)
        placement = ifc::convertAxis2Placement2D(*profile.m_Position, factors);
    if constexpr (std::is_same_v<Profile, IfcTrapeziumProfileDef>) {
        if (!aecmath::createTrapeziumShapeContour(desc)) // a triangle
            return importUserDefinedSectionProfile(source, factors);
        // Moves the origin along the profile's own X axis, so it has to follow the reading of the
        // position. With a bottom middle of 30 the origin goes 30 against that axis, whichever way
        // it is turned.
        placement.Move(placement.GetAxisX() * -aecmath::getTrapeziumBottomMiddle(desc));
    }
    // desc is const, and the section's template argument has to be the plain type.
    return ParametrizedProfileDescription{
        std::make_shared<CParametrizedSectionProfile<std::remove_const_t<decltype(desc)>>>(desc), placement};
}

} // namespace

std::optional<ParametrizedProfileDescription> importParametrizedProfileKind(const IfcProfileDef& profile,
                                                                            const Factors& factors)
{
    // The entity's own kind counts, not its base class: a hollow rectangle derives from the
    // rectangle but ends in the default branch, which keeps its outlines.
    switch (profile.m_entity_enum) {
    case IFCRECTANGLEPROFILEDEF:
        return importAs<IfcRectangleProfileDef>(profile, factors);
    case IFCCIRCLEPROFILEDEF:
        return importAs<IfcCircleProfileDef>(profile, factors);
    case IFCELLIPSEPROFILEDEF:
        return importAs<IfcEllipseProfileDef>(profile, factors);
    case IFCTSHAPEPROFILEDEF:
        return importAs<IfcTShapeProfileDef>(profile, factors);
    case IFCISHAPEPROFILEDEF:
        return importAs<IfcIShapeProfileDef>(profile, factors);
    case IFCLSHAPEPROFILEDEF:
        return importAs<IfcLShapeProfileDef>(profile, factors);
    case IFCUSHAPEPROFILEDEF:
        return importAs<IfcUShapeProfileDef>(profile, factors);
    case IFCTRAPEZIUMPROFILEDEF:
        return importAs<IfcTrapeziumProfileDef>(profile, factors);
    default:
        return importUserDefinedSectionProfile(profile, factors);
    }
}

} // namespace aec
