#include "aecmath/Curves3D.h"
#include "convert/export/IfcUserAttributesExporter.h"
#include "convert/export/PlacementExport.h"
#include "convert/export/elements/SectionElement.h"
#include "convert/export/geometry/SectionExporter.h"
#include "hostapi/IShapeGeometrySource.h"
#include "ifc2x3/IfcBeam.h"
#include "ifc2x3/IfcLocalPlacement.h"
#include "kernel/Cube.h"
#include "kernel/Solid.h"
#include "model/elements/AltitudeGetter.h"
#include "model/elements/Beam.h"

// A beam leaves as its section goes along its axis, as long as its body is that. The faces of a body that the host has
// cut otherwise, where it meets other beams or at its ends, leave as they are.
namespace aec {

namespace {

using drawing::CBeam;
using Bodies = CIfcBodyRepresentationExporter;

// 0 and 1 cut the end at a right angle, 3 upright, others level.
bool isEndSquare(unsigned kind, const MbVector3D& tangent)
{
    if (kind <= 1)
        return true;
    return kind == 3 ? tangent.Orthogonal(MbVector3D::zAxis) : tangent.Colinear(MbVector3D::zAxis);
}

// Whether nothing is known that could have cut the body.
bool isLeftWhole(const ElementExport& run, const CBeam& beam)
{
    const MbCurve3D& axis = *beam.getBaseline3D();
    return beam.getConnections().empty() && !run.relations.hasRelatedShapes(beam.getId()) &&
           (axis.IsClosed() || (isEndSquare(beam.getFirstEndKind(), axis.GetLimitTangent(1)) &&
                                isEndSquare(beam.getSecondEndKind(), axis.GetLimitTangent(2))));
}

// A body as large as the whole section that reaches no further is the whole section.
bool isWhole(const MbSolid& body, double bodyVolume, const SweptSection& section)
{
    const double volume = section.getVolume();
    if (std::abs(volume - bodyVolume) > 1e-6 * volume)
        return false;
    const MbMatrix3D intoSection = section.frame.GetMatrixInto();
    const SPtr<MbCurve3D> way = section.way->Duplicate();
    way->Transform(intoSection);
    MbCube box;
    body.CalculateLocalGabarit(intoSection, box);
    const MbCube wholeBox = SweptSection{section.profile, {}, way}.getGabarit();
    return aecmath::isEqual(box.pmin, wholeBox.pmin, 1e-3) && aecmath::isEqual(box.pmax, wholeBox.pmax, 1e-3);
}

void exportBeam(const ElementExport& run, CSectionExporter& sections, const CBeam& beam)
{
    const auto body = beam.isDegenerate() ? nullptr : run.findBody(beam);
    if (!body)
        return ElementExport::logSkipped("Beam", beam, "it has no body");

    CProjectExportContext& context = run.context;
    const SweptSection section = beam.getSweptSection();
    // Where the axis begins, turned with the section.
    MbPlacement3D placement = section.frame;
    placement.SetOrigin(section.way->GetLimitPoint(1));
    SweptSection absolute = section;
    absolute.move({0, 0, CAltitudeGetter(run.objects).getAltitude(beam)});
    const bool isPlain = isLeftWhole(run, beam);
    const double volume = isPlain ? section.getVolume() : body->GetVolume();
    std::shared_ptr<IfcSweptAreaSolid> swept;
    if (CSectionExporter::canExport(section) && (isPlain || isWhole(*body, volume, absolute)))
        swept = sections.exportBody(section, beam.getStyleId(), placement,
                                    placeSection(*section.profile, beam.getSectionAnchor(), 0));

    const auto product = context.insertRoot<IfcBeam>();
    product->m_ObjectPlacement = ifc::createPlacementOnLevel(context, beam.getLevelId(), placement);
    product->m_Representation = Bodies::createProductShape(
        context, swept ? createSweptBody(context, beam, swept)
                       : Bodies::createBodyRepresentation(context, exportHostBody(run, beam, *body, placement)));

    ifc::CIfcQuantitiesMaker quantities(context);
    quantities.addLength(L"NominalLength", beam.getCentreAxis()->GetMetricLength());
    quantities.addArea(L"CrossSectionArea", section.profile->getArea());
    quantities.addVolume(L"NetVolume", volume);
    addSectionElement(run, product, beam, quantities);
    ifc::exportUserAttributes(product, beam, context);
}

} // namespace

void exportBeams(const ElementExport& run)
{
    CSectionExporter sections(run.context, eStyleType::eBeamStyle);
    run.forEach<CBeam>([&](const CBeam& beam) { exportBeam(run, sections, beam); });
}

} // namespace aec
