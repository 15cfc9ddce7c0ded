/*
 * Writes the openings that a hole makes in walls, and the product that fills one of them.
 * exportFilledHole controls the order: openings first, then the caller's callback with the chosen
 * opening, then attributes and marks. The other functions are the pieces from which such a
 * callback can build its product: the host's geometry, a shape of footprint, body and profile, and
 * a placement relative to the opening.
 */
#include "convert/export/elements/FillingExport.h"

#include "base/Exceptions.h"
#include "convert/core/IfcPlacementAlgo.h"
#include "convert/export/IfcRelationsMaker.h"
#include "convert/export/IfcUserAttributesExporter.h"
#include "convert/export/PlacementExport.h"
#include "convert/export/elements/OpeningExport.h"
#include "convert/export/geometry/IfcBodyRepresentationExporter.h"
#include "convert/export/geometry/IfcContourExporter.h"
#include "convert/export/geometry/IfcCurveExporter.h"
#include "ifc2x3/IfcCurve.h"
#include "ifc2x3/IfcGeometricCurveSet.h"
#include "ifc2x3/IfcGeometricRepresentationContext.h"
#include "ifc2x3/IfcLocalPlacement.h"
#include "ifc2x3/IfcOpeningElement.h"
#include "ifc2x3/IfcPolyline.h"
#include "ifc2x3/IfcProductDefinitionShape.h"
#include "ifc2x3/IfcRelDefinesByType.h"
#include "ifc2x3/IfcShapeRepresentation.h"
#include "kernel/Contour3D.h"
#include "kernel/Solid.h"
#include "model/core/Aspects.h"
#include "model/openings/Hole.h"
#include "model/openings/HolePlaceholderActualForm.h"

#include <boost/algorithm/string/case_conv.hpp>
#include <glog/logging.h>

namespace aec {

using drawing::CHole;

void exportFilledHole(const ElementExport& run, const CHole& hole, const char* kind,
                      const std::function<void(const IfcHoleOpening&)>& exportFilling)
{
    if (hole.isDegenerate())
        return run.logSkipped(kind, hole, "it has no place in a wall");
    const std::vector<IfcHoleOpening> openings = exportHole(run, hole);
    if (openings.empty())
        return run.logSkipped(kind, hole, "no exported wall has a body that it cuts");

    // A hole with three openings still gets one filling at most, in the first that lies in a host
    // wall. base may be end() from here on, so it is tested before each use.
    const auto base = std::find_if(openings.begin(), openings.end(), [](const auto& o) { return o.isInHostWall; });
    if (hole.hasPlaceholder() && base == openings.end())
        LOG(INFO) << "Export to IFC: " << kind << " (id=" << hole.getId().getItemId()
                  << "): Could not find proper base opening for " << boost::to_lower_copy(std::string(kind)) << '.';
    else if (hole.hasPlaceholder())
        run.write(hole, [&] { exportFilling(*base); }); // without it the wall keeps its opening
    // Attributes and marks go to each opening, whether it was filled or not.
    for (const IfcHoleOpening& cut : openings) {
        ifc::exportUserAttributes(cut.opening, hole, run.context);
        run.exportMark(cut.opening, hole);
    }
    // Kept for a hole without a placeholder too, since base asks only for a host wall. The key
    // joins the parent with the hole, so a hole met under two parents has two keys.
    if (base != openings.end())
        run.context.keep<ExportedOpenings>().emplace(std::pair(run.parentId, hole.getId()), base->opening);
}

PlacedPlaceholder findPlaceholder(const ElementExport& run, const CHole& hole, const char* kind)
{
    // An AecException from the host counts as having no geometry and ends in the log, while other
    // exceptions go on to the caller. The matrix is of use only beside a geometry that isn't null.
    PlacedPlaceholder placeholder;
    try {
        placeholder.geometry = run.geometry.getPlaceholderGeometry(hole.getId(), placeholder.matrix);
    } catch (const AecException&) {
        placeholder.geometry = nullptr;
    }
    if (!placeholder.geometry)
        LOG(INFO) << "Export to IFC: " << kind << " placeholder (id=" << hole.getId().getItemId()
                  << ") was skipped: invalid geometry.";
    return placeholder;
}

MbMatrix3D FillingPlace::getMatrixFromModel(const ElementExport& run, const CHole& hole) const
{
    // This leads from the model into the product, while the matrix of PlacedPlaceholder leads into
    // the model. To bring a placeholder into the product, apply that one first and this one
    // second.
    return run.getPlacementInModel(hole, onLevel).GetMatrixInto();
}

namespace {

std::shared_ptr<IfcShapeRepresentation> createCurveSet(CProjectExportContext& context, const wchar_t* identifier,
                                                       const std::shared_ptr<IfcCurve>& curve)
{
    const auto set = context.insertEntity<IfcGeometricCurveSet>();
    set->m_Elements = {curve};
    return CIfcBodyRepresentationExporter::createRepresentation(context, context.getGeometricContext(), identifier,
                                                                L"GeometricCurveSet", {set});
}

// The line in plan, in the product's XY plane.
std::shared_ptr<IfcShapeRepresentation> createFootPrint(CProjectExportContext& context, const FillingPlace& place)
{
    // Transform changes the curve in place, and the line of the place is const and shared, so a
    // copy is moved.
    const SPtr<MbContour> line = place.line->Duplicate();
    line->Transform(ifc::makePlacement2D(place.onLevel)->GetMatrixInto());
    return createCurveSet(context, L"FootPrint", ifc::CIfcCurveExporter::convert(context, *line));
}

// The outline of the opening from its lower left corner, in the product's XZ plane.
std::shared_ptr<IfcShapeRepresentation> createProfile(const ElementExport& run, const CHole& hole,
                                                      const FillingPlace& place)
{
    const SPtr<MbContour> outline = drawing::CHolePlaceholderActualForm(hole, run.objects).getActualForm(*place.side);
    if (!outline)
        return nullptr;
    // The outline is shifted by the corner of its box: one from (300, 900) to (1200, 2100) then
    // runs from (0, 0) to (900, 1200). The next step stands it up, so that its far corner lies at
    // (900, 0, 1200).
    const MbRect box = outline->GetGabarit();
    outline->Move({-box.left, -box.bottom});
    const SPtr<MbCurve3D> upright = MakeCurve3D(*outline, {MbVector3D::xAxis, MbVector3D::zAxis, MbCartPoint3D()});
    // Straight segments fit into a polyline, arcs need the general conversion. The cast holds only
    // as long as MakeCurve3D turns a contour into an MbContour3D.
    if (!outline->IsAnyCurvilinear())
        return createCurveSet(
            run.context, L"Profile",
            ifc::CIfcContourExporter::exportPolyline(run.context, static_cast<const MbContour3D&>(*upright)));
    return createCurveSet(run.context, L"Profile", ifc::CIfcCurveExporter::convert(run.context, *upright));
}

} // namespace

std::shared_ptr<IfcProductDefinitionShape> createFillingShape(const ElementExport& run, const CHole& hole,
                                                              const FillingPlace& place,
                                                              const std::shared_ptr<IfcShapeRepresentation>& body)
{
    return CIfcBodyRepresentationExporter::createShapeOffLayer(
        run.context, {createFootPrint(run.context, place), body, createProfile(run, hole, place)});
}

void addFilling(const ElementExport& run, const std::shared_ptr<IfcElement>& product, const CHole& hole,
                const FillingPlace& place, const IfcHoleOpening& opening,
                const std::shared_ptr<IfcRelDefinesByType>& type)
{
    // Both placements have to be in the same coordinates, those of the level. With equal axes, a
    // product at x = 1200 in an opening at x = 1000 gets x = 200, and it follows when the opening
    // is moved.
    product->m_ObjectPlacement =
        ifc::createIfcLocalPlacement(run.context, opening.opening->m_ObjectPlacement,
                                     ifc::calculateRelativePlacement(place.onLevel, opening.placement));
    run.addElement(product, hole);
    ifc::CIfcRelationsMaker(run.context).createRelFillsElement(product, opening.opening);
    // The relation is shared by the products of a type, so the product is appended to those
    // already there.
    type->m_RelatedObjects.push_back(product);
}

} // namespace aec
