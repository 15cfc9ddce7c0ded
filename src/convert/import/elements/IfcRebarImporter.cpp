/*
 * Turns each reinforcing bar into a bar of the model if its body is a single full disk swept along
 * straight and circular pieces. The axis is brought from the solid's coordinates into those of the
 * level, and the finished bar is measured against it. A bar that doesn't fit is kept as a mesh
 * shape, which carries the diameter, length, grade, role and surface that the file names.
 */
#include "aecmath/Curves3D.h"
#include "convert/import/ElementImport.h"
#include "convert/import/IfcCommonAlgo.h"
#include "convert/import/elements/MeshShapeImport.h"
#include "convert/import/geometry/IfcCurveImporter.h"
#include "convert/import/geometry/IfcRepresentationGetter.h"
#include "convert/import/geometry/ItemColor.h"
#include "convert/import/geometry/RequiredAttributes.h"
#include "hostapi/IAecStyleSource.h"
#include "ifc2x3/IfcCurve.h"
#include "ifc2x3/IfcReinforcingBar.h"
#include "ifc2x3/IfcRepresentation.h"
#include "ifc2x3/IfcSweptDiskSolid.h"
#include "kernel/Arc3D.h"
#include "kernel/Contour3D.h"
#include "model/elements/Level.h"
#include "model/reinforcement/Rebar.h"
#include "model/reinforcement/RebarGeometrySource.h"
#include "model/storage/ITransaction.h"

namespace aec {

namespace {

using drawing::CRebar;

// The one disk that makes up the body, in the coordinates of the product.
struct BarBody
{
    std::shared_ptr<IfcSweptDiskSolid> solid;
    MbMatrix3D mapping;
    // How much the mapping enlarges the solid. The axis gets this from the transformation, but the
    // radius has to be multiplied by it.
    double scale = 1;
    std::optional<MbColor> color;
};

// Nothing for other bodies, several disks among them: a bar is one piece.
std::optional<BarBody> findBody(const IfcReinforcingBar& source, const CIfcImportContext& context)
{
    const CIfcRepresentationGetter representations(source, context);
    const auto& bodies = representations.getBodyRepresentations();
    if (bodies.size() != 1 || bodies.front().representation->m_Items.size() != 1)
        return std::nullopt;
    BarBody body;
    body.solid = std::dynamic_pointer_cast<IfcSweptDiskSolid>(bodies.front().representation->m_Items.front());
    if (const auto& location = bodies.front().location)
        body.mapping = location->GetMatrixFrom();
    // Hollow disks are out, and so are mappings that scale unevenly, since these would make the
    // round section oval. The same call fills in the scale.
    if (!body.solid || body.solid->m_InnerRadius != nullptr || !body.mapping.IsIsotropic(body.scale))
        return std::nullopt;
    // The colour of the disk itself goes before that of its representation.
    body.color = ifc::getItemColor(*body.solid);
    if (!body.color)
        body.color = bodies.front().color;
    return body;
}

// Arcs of ellipses are refused, and so are splines and other curves.
bool isStraightOrRound(const SPtr<MbCurve3D>& piece)
{
    const auto* arc = dynamic_cast<const MbArc3D*>(piece.get());
    return arc ? arc->IsCircle() : piece->IsA() == st_LineSegment3D;
}

// Null for a bar that the model can't hold as it is.
std::unique_ptr<CRebar> makeRebar(ElementImport& run, const std::shared_ptr<IfcReinforcingBar>& source)
{
    const auto body = findBody(*source, run.context);
    if (!body)
        return nullptr;
    const ifc::CIfcMeasureFactorsProvider& factors = run.context.getMeasureFactors();
    const drawing::CLevel& level = ifc::getTuvelLevel(*source, run.context, run.target);
    const SPtr<MbCurve3D> axis = ifc::CIfcCurveImporter::convert3D(
        ifc::required(*body->solid, body->solid->m_Directrix, L"No directrix"), factors);
    // A bar without a usable axis is an error of the source, unlike the shapes that just return
    // null.
    if (axis->IsDegenerate())
        IFC_IMPORT_THROW(*source, L"No baseline for rebar");
    // The order matters: first from the solid to the product, then from the product to the level.
    axis->Transform(body->mapping *
                    run.context.getPlacementImporter().getPlacementOnLevel(*source, level).GetMatrixFrom());
    if (!std::ranges::all_of(aecmath::getSimpleCurves(axis), isStraightOrRound))
        return nullptr;
    const double radius = factors.getLength(ifc::required(*body->solid, body->solid->m_Radius, L"No radius"));

    auto rebar = run.createObject<CRebar>();
    IAecStyleSource& styles = *run.services.styleSource;
    // The grade gives the class, and class, material and diameter together give the style, so
    // these ids are needed first.
    const std::uint32_t classId = styles.getReinforcementClassId(textOf(source->m_SteelGrade)),
                        materialId = run.materials.getSandwichId(SandwichUse::OneLayer, source);
    rebar->setLevelId(level.getId());
    rebar->setElevationOffset(0);
    // The scale belongs here: a radius of 6 in a mapping that doubles gives a diameter of 2 * 6 *
    // 2 = 24.
    rebar->setStyleId(eStyleType::eReinforcementUnitStyle,
                      styles.getReinforcementUnitStyleId(2 * radius * body->scale, classId, materialId));
    rebar->setBodyColor(body->color, run.materials.getColor(materialId));
    CRebarGeometrySource(*run.services.rebarGeometryProvider, axis).applyTo(*rebar);
    rebar->removeAttributePair();
    run.importMark(*source, *rebar);
    // The bar may not have taken over the axis in full, so the lengths are compared. If an axis of
    // 1000 comes back as 990, the bar is dropped and the mesh shape keeps the true form.
    const bool isWhole =
        !rebar->isDegenerate() && aecmath::isEqual(rebar->getFilletCurveLength(), axis->GetMetricLength(), 1e-3);
    return isWhole ? std::move(rebar) : nullptr;
}

void keepAsMesh(ElementImport& run, const std::shared_ptr<IfcReinforcingBar>& source)
{
    ifc::MeshShapeRules rules;
    // The values come from the attributes of the source, not from measuring the body.
    rules.readValues = [&](const MbModel&) {
        using drawing::MeshValue;
        drawing::CIfcMeshShape::Values values;
        // Missing, zero and negative lengths leave no entry.
        const auto addLength = [&](const IfcPPOptional<IfcPositiveLengthMeasure>& length, MeshValue key) {
            if (const double mm = length ? run.context.getMeasureFactors().getLength(length) : 0; mm > 0)
                values.emplace(int(key), mm);
        };
        addLength(source->m_NominalDiameter, MeshValue::BarDiameter);
        addLength(source->m_BarLength, MeshValue::BarLength);
        if (const std::wstring& grade = textOf(source->m_SteelGrade); !grade.empty())
            values.emplace(int(MeshValue::SteelGrade), grade);
        // Role and surface are stored as the numbers of their enum values, and only if the file
        // gives them.
        if (source->m_BarRole)
            values.emplace(int(MeshValue::BarRole), unsigned(source->m_BarRole->m_enum));
        if (source->m_BarSurface)
            values.emplace(int(MeshValue::BarSurface), unsigned(source->m_BarSurface->m_enum));
        return values;
    };
    ifc::importAsMeshShape(run, source, rules);
}

} // namespace

void importRebars(ElementImport& run)
{
    run.forEach<IfcReinforcingBar>([&](const std::shared_ptr<IfcReinforcingBar>& source) {
        if (auto rebar = run.tryToMake(*source, [&] { return makeRebar(run, source); }))
            run.addObject(*source, std::move(rebar));
        else
            keepAsMesh(run, source);
    });
}

} // namespace aec
