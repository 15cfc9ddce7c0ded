/*
 * Turns swept elements into sections with a placement and registers styles for their profiles, or
 * keeps an element as a mesh with its measured values. What is read from a profile is stored under
 * its entity id, with the section it shares and its style, so the order of calls matters: a common
 * section can be asked for only once the profile is known to have a description. Sections that
 * differ by quarter turns are brought together, with the turn moved into the placement.
 */
#include "convert/import/elements/SectionImporter.h"

#include "aecmath/Contours.h"
#include "aecmath/Solids.h"
#include "convert/core/IfcPlacementAlgo.h"
#include "convert/import/IfcCommonAlgo.h"
#include "convert/import/IfcObjectRelations.h"
#include "convert/import/elements/MeshShapeImport.h"
#include "convert/import/geometry/RequiredAttributes.h"
#include "hostapi/IAecStyleSource.h"
#include "ifc2x3/IfcBooleanResult.h"
#include "ifc2x3/IfcExtrudedAreaSolid.h"
#include "ifc2x3/IfcOpeningElement.h"
#include "ifc2x3/IfcProfileDef.h"
#include "ifc2x3/IfcRepresentation.h"
#include "kernel/Model.h"
#include "model/core/StyleTypes.h"
#include "model/elements/SectionAspect.h"
#include "model/profiles/UserDefinedSectionProfile.h"
#include "model/storage/ITransaction.h"

#include <numbers>

namespace aec {

namespace {

bool areSame(const SPtr<const MbRegion>& a, const SPtr<const MbRegion>& b)
{
    // Contours are compared pair by pair in their order, and a different number of them makes the
    // regions differ.
    return std::equal(a->GetContours().begin(), a->GetContours().end(), b->GetContours().begin(),
                      b->GetContours().end(),
                      [](const auto& x, const auto& y) { return aecmath::areSameOutlines(*x, *y); });
}

constexpr double c_spreadTolerance = 1e-4;

// A length that quarter turns leave as it is, and that hardly two different sections share.
double getSpread(const CAbstractSectionProfile& section)
{
    // Sums the distances of the segments' box centres from the origin. A rectangle of 200 by 100
    // around the origin gives 50 + 100 + 50 + 100 = 300, and the same after a quarter turn, which
    // turns a box into a box. It only narrows the search; findQuarterTurns decides.
    double spread = 0;
    for (const SPtr<MbContour>& contour : getContours(section.getRegions()))
        for (const SPtr<MbCurve>& segment : contour->GetSegments())
            spread += (segment->GetGabarit().GetCenter() - MbCartPoint()).Length();
    return spread;
}

// How many quarter turns make the first section the second; nothing when none do, or when they are of different kinds.
std::optional<int> findQuarterTurns(const CAbstractSectionProfile& from, const CAbstractSectionProfile& to)
{
    if (from.getProfileType() != to.getProfileType())
        return std::nullopt;
    const auto regions = from.getRegions(), wanted = to.getRegions();
    // Begins with no turn, so equal sections give 0, and a symmetrical one gets the smallest turn
    // that fits.
    for (int quarters = 0; quarters < 4; ++quarters) {
        const MbMatrix turn = MbPlacement({}, quarters * std::numbers::pi / 2).GetMatrixFrom();
        const auto isTurned = [&](const SPtr<const MbRegion>& region, const SPtr<const MbRegion>& other) {
            const SPtr<MbRegion> turned = region->Duplicate();
            turned->Transform(turn);
            return areSame(turned, other);
        };
        if (std::equal(regions.begin(), regions.end(), wanted.begin(), wanted.end(), isTurned))
            return quarters;
    }
    return std::nullopt;
}

// Strips and tapered beams are often extruded by their width: the profile is what one sees from the side. That of a
// stub may also be longer than the beam, but no I or L is a side.
bool isSideView(const CAbstractSectionProfile& profile, double size, double length)
{
    using enum eSectionProfileType;
    constexpr eSectionProfileType sides[] = {Rectangle, Trapezium, Triangle, UserDefined};
    return size > length && std::ranges::find(sides, profile.getProfileType()) != std::end(sides);
}

} // namespace

MbVector3D ImportedSection::getWay(const ifc::CIfcMeasureFactorsProvider& factors) const
{
    // The solid must be an extrusion, as it is used without a test. The placement keeps any
    // stretch given by the file, which so enters the length of the way.
    const IfcExtrudedAreaSolid& extruded = *solid.getExtrudedAreaSolid();
    return solid.getExtrusionDirection(placement) * ifc::requiredLength(extruded, extruded.m_Depth, factors);
}

std::optional<ImportedSection> CSectionImporter::readSection(const IfcElement& element)
{
    const auto solid = CIfcRepresentationGetter(element, m_run.context).getSweptBody();
    if (!solid || !ifc::getOpeningElements(element).empty())
        return std::nullopt;
    // getCommonSection, called below, uses the description without asking, so profiles that have
    // none must leave here.
    if (!getProfile(*solid->getSweptArea()).description)
        return std::nullopt;

    const drawing::CLevel& level = ifc::getTuvelLevel(element, m_run.context, m_run.target);
    const MbPlacement3D placement = solid->getSolidPlacement(m_run.context.getMeasureFactors()) *
                                    m_run.context.getPlacementImporter().getPlacementOnLevel(element, level);
    // Some files stretch a body of length 1 to that of the element.
    MbPlacement3D plane = placement;
    // With a normal of length 1 in place of the Z axis, a stretch along the extrusion alone passes
    // the test. Distortion in the plane of the profile and mirrored placements are still refused.
    if (solid->getExtrudedAreaSolid())
        plane.SetAxisZ(placement.Normal());
    if (!plane.IsNormal() || placement.IsLeft())
        return std::nullopt;
    // The placement of the solid is kept with its stretch, for getWay. Beside it goes that of the
    // common section, which holds the quarter turns.
    return ImportedSection{*solid, level, placement,
                           ifc::placement2DOn3D(getCommonSection(*solid->getSweptArea()).placement, placement)};
}

bool CSectionImporter::isDrawnFromItsSide(const ImportedSection& section, double length)
{
    // Needs a profile with a description, which readSection has made sure of for its sections.
    const CAbstractSectionProfile& profile = *getProfile(*section.solid.getSweptArea()).description->sectionProfile;
    return isSideView(profile, std::max(profile.getSize().width, profile.getSize().height), length);
}

CSectionImporter::Profile& CSectionImporter::getProfile(const IfcProfileDef& profile)
{
    const auto [place, isNew] = m_profiles.try_emplace(profile.m_entity_id);
    // A profile that can't be read keeps its empty description and isn't tried again.
    if (isNew)
        place->second.description = importParametrizedProfileKind(profile, m_run.context.getMeasureFactors());
    return place->second;
}

// Files draw equal sections turned by quarters against each other, with the placement turned back. Here they are one,
// so that they change together.
const ParametrizedProfileDescription& CSectionImporter::getCommonSection(const IfcProfileDef& source)
{
    Profile& profile = getProfile(source);
    if (profile.common)
        return *profile.common;
    // Starts as a copy, so that the section and placement can change while the description stays
    // as it was read.
    profile.common = profile.description;
    const auto& section = profile.description->sectionProfile;
    const double spread = getSpread(*section);
    const std::wstring& name = textOf(source.m_ProfileName);
    // Sections are sorted by name and then by spread, so this window holds those of the same name
    // with nearly the same spread: for 300, from 299.9999 to 300.0001.
    const auto last = m_sections.upper_bound({name, spread + c_spreadTolerance});
    for (auto known = m_sections.lower_bound({name, spread - c_spreadTolerance}); known != last; ++known)
        if (const auto quarters = findQuarterTurns(*known->second, *section)) {
            profile.common->sectionProfile = known->second;
            // The known section needs these turns to become the new one, so the placement takes
            // them over. With 200 by 100 known and 100 by 200 read, that is one quarter, and the
            // element stays as it was in space.
            profile.common->placement.Rotate(profile.common->placement.GetOrigin(), *quarters * std::numbers::pi / 2);
            return *profile.common;
        }
    // No known section fits, so this one becomes the pattern for later ones.
    m_sections.emplace(std::pair(name, spread), section);
    return *profile.common;
}

std::uint32_t CSectionImporter::getStyleId(const IfcProfileDef& source)
{
    Profile& profile = getProfile(source);
    // Zero stands for a style that hasn't been registered yet. Afterwards the stored id is
    // returned.
    if (profile.styleId == 0) {
        IAecStyleSource& styles = *m_run.services.styleSource;
        std::shared_ptr<CAbstractSectionProfile> section = getCommonSection(source).sectionProfile;
        // Drawn sections go to the style source first, and the style is made from the section that
        // it hands back.
        if (const auto drawn = std::dynamic_pointer_cast<CUserDefinedSectionProfile>(section))
            section = styles.adoptSectionProfile(drawn);
        profile.styleId = styles.getSectionStyles(m_styleType)
                              .registerStyle(m_styleMaker.makeSectionStyleDescription(getStyleTypeGuid(m_styleType),
                                                                                      *section, source));
    }
    return profile.styleId;
}

void CSectionImporter::keepAsMesh(const std::shared_ptr<IfcElement>& element, const ValueKeys& keys)
{
    ifc::MeshShapeRules rules;
    // The function refers to the element and the keys of this call, so the rules mustn't outlive
    // it.
    rules.readValues = [&](const MbModel& body) {
        drawing::CIfcMeshShape::Values values;
        try {
            readSizes(*element, keys, values);
        } catch (const std::exception&) {
            // Then the file's quantities are all that is known.
        }
        const ifc::CIfcQuantitiesReader quantities(*element, m_run.context.getMeasureFactors());
        // Length and area stated by the file replace those that readSizes took from the geometry.
        if (const auto length = quantities.getLength(L"NominalLength"))
            values.insert_or_assign(int(keys.length), *length);
        if (const auto area = quantities.getArea(L"CrossSectionArea"))
            values.insert_or_assign(int(drawing::MeshValue::Area), *area);
        // The stated net volume goes before that of the body. Zero or less is left out, so that no
        // value stands for an unknown volume.
        const double volume = quantities.getVolume(L"NetVolume").value_or(aecmath::calculateVolume(body));
        if (volume > 0)
            values.emplace(int(drawing::MeshValue::Volume), volume);
        return values;
    };
    ifc::importAsMeshShape(m_run, element, rules);
}

void CSectionImporter::readSizes(const IfcElement& element, const ValueKeys& keys,
                                 drawing::CIfcMeshShape::Values& values)
{
    const CIfcRepresentationGetter representations(element, m_run.context);
    auto solid = representations.getSweptBody();
    const bool isWhole = solid.has_value();
    // A body that is one boolean result still shows its section through the first swept solid in
    // it. Its length isn't read then, because the cut may have shortened it.
    if (!isWhole && representations.getBodyRepresentations().size() == 1) {
        const auto& [representation, location, color] = representations.getBodyRepresentations().front();
        if (representation->m_Items.size() == 1)
            if (const auto cut = std::dynamic_pointer_cast<IfcBooleanResult>(representation->m_Items.front()))
                solid = makeMappedSweptSolid(ifc::getFirstSweptAreaSolid(*cut), location);
    }
    if (!solid)
        return;

    const ifc::CIfcMeasureFactorsProvider& factors = m_run.context.getMeasureFactors();
    const MbPlacement3D placement = solid->getSolidPlacement(factors);
    const auto extruded = solid->getExtrudedAreaSolid();
    double length = 0;
    // The depth times the stretch of the direction: a body of depth 1 with a direction of length
    // 3000 is 3000 long.
    if (isWhole && extruded)
        length = ifc::requiredLength(*extruded, extruded->m_Depth, factors) *
                 solid->getExtrusionDirection(placement).Length();
    if (const auto& description = getProfile(*solid->getSweptArea()).description) {
        const MbVector scale = solid->getProfileScale(factors, {});
        auto [width, height] = description->sectionProfile->getSize();
        width *= scale.x;
        height *= scale.y;
        double area = description->sectionProfile->getArea() * scale.x * scale.y;
        // A reference, so that the swap below changes the width or the height itself.
        double& longest = width > height ? width : height;
        if (m_styleType == eStyleType::eBeamStyle && length > 0 &&
            isSideView(*description->sectionProfile, longest, length)) {
            // The true section has the extrusion as one side, in place of the longest. A profile
            // of 3000 by 200, extruded by 50, has an area of 600000; times 50 / 3000 that is
            // 10000, or 200 by 50. This must come before the swap, which leaves 3000 as the
            // length.
            area *= length / longest;
            std::swap(length, longest);
        }
        values.emplace(int(keys.width), width);
        values.emplace(int(keys.height), height);
        values.emplace(int(drawing::MeshValue::Area), area);
    }
    // A length that couldn't be read stays out instead of showing as zero; keepAsMesh may still
    // add the one stated by the file.
    if (length > 0)
        values.emplace(int(keys.length), length);
}

} // namespace aec
