/*
 * Turns a section swept along a way into an IFC solid: a revolution where the way is an arc, an
 * extrusion otherwise. exportBody first gets the outline from exportProfile, then picks the solid.
 * Outlines are kept in a map that the project context holds, with one branch for each style type,
 * and are reused for the same style and position. Ask canExport first, because exportBody treats a
 * way without an arc as straight.
 */
#include "convert/export/geometry/SectionExporter.h"

#include "base/Exceptions.h"
#include "base/Text.h"
#include "convert/export/ProjectExportContext.h"
#include "convert/export/geometry/IfcMbSolidExporter.h"
#include "convert/export/geometry/IfcProfileDefExporter.h"
#include "hostapi/IAecStyleSource.h"
#include "ifc2x3/IfcExtrudedAreaSolid.h"
#include "ifc2x3/IfcRevolvedAreaSolid.h"
#include "kernel/Arc3D.h"
#include "model/elements/Sandwich.h"
#include "model/profiles/SectionStyleDescription.h"
#include "model/profiles/SweptSection.h"

#include <glog/logging.h>

#include <tuple>

namespace aec {

// The reference points into a std::map, so it stays valid when branches for other style types are
// added.
CSectionExporter::CSectionExporter(CProjectExportContext& context, eStyleType styleType)
    : m_context(context), m_styleType(styleType), m_profiles(context.keep<Profiles>()[styleType])
{}

bool CSectionExporter::canExport(const SweptSection& section)
{
    return section.way->IsStraight() || section.findArc();
}

std::shared_ptr<IfcSweptAreaSolid> CSectionExporter::exportBody(const SweptSection& section, std::uint32_t styleId,
                                                                const MbPlacement3D& placement,
                                                                const MbPlacement& position)
{
    using Solids = ifc::CIfcMbSolidExporter;
    std::shared_ptr<IfcProfileDef> profile;
    try {
        m_context.attempt([&] { profile = exportProfile(section, styleId, position); });
    } catch (const std::exception& error) {
        LOG(INFO) << "Export to IFC: the section with the style id=" << styleId
                  << " leaves as faces: " << common::toUtf8(messageOf(error));
        return nullptr;
    }
    // The solid is described in the coordinates of the placement, so the axis and the centre of
    // the arc are converted into them.
    if (const MbArc3D* arc = section.findArc())
        return Solids::createRevolvedAreaSolid(m_context, profile,
                                               placement.GetVectorInto(arc->GetPlacement().GetAxisZ()),
                                               placement.GetPointInto(arc->GetCentre()), arc->GetAngle());
    // The length has no sign, so the direction carries it: a way of 3000 that starts against the Z
    // axis becomes a depth of 3000 along -Z.
    const bool isAlongZ = section.way->GetLimitTangent(1) * placement.GetAxisZ() > 0;
    return Solids::createExtrudedAreaSolid(m_context, profile, section.way->GetMetricLength(),
                                           isAlongZ ? MbVector3D::zAxis : -MbVector3D::zAxis);
}

std::shared_ptr<IfcProfileDef> CSectionExporter::exportProfile(const SweptSection& section, std::uint32_t styleId,
                                                               const MbPlacement& position)
{
    // The lookup adds an empty entry, which is filled through the reference. If writing throws,
    // the entry stays null and the next call tries again.
    std::shared_ptr<IfcProfileDef>& profile = m_profiles[styleId][position];
    if (!profile) {
        const SectionStyleDescription style =
            m_context.getProjectStyles().getSectionStyles(m_styleType).getStyleDescription(styleId);
        profile = CIfcProfileDefExporter::exportProfile(
            m_context, *section.profile, position,
            style.getId() == c_emptyStyleId ? std::nullopt : std::optional(style.getName()));
    }
    return profile;
}

bool CSectionExporter::Less::operator()(const MbPlacement& a, const MbPlacement& b) const
{
    // Numbers are compared exactly, so places that differ by a rounding error get profiles of
    // their own.
    const auto key = [](const MbPlacement& p) {
        return std::tuple(p.GetOrigin().x, p.GetOrigin().y, p.GetAxisX().x, p.GetAxisX().y);
    };
    return key(a) < key(b);
}

} // namespace aec
