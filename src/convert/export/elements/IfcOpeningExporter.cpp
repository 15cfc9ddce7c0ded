/*
 * Cuts openings into the slabs and roofs related to them, with one opening entity for each shape
 * that is really cut. exportOpeningInShapes rejects bad outlines and picks the related area
 * shapes, then exportOpeningInShape extrudes the outline over the height that both have in common.
 * Shapes are looked up among the building elements already exported under the same parent, so they
 * have to be written before the openings.
 */
#include "aecmath/Precise.h"
#include "convert/core/IfcPlacementAlgo.h"
#include "convert/export/ElementExport.h"
#include "convert/export/IfcUserAttributesExporter.h"
#include "convert/export/PlacementExport.h"
#include "convert/export/elements/OpeningExport.h"
#include "convert/export/geometry/IfcMbSolidExporter.h"
#include "hostapi/IShapeGeometrySource.h"
#include "ifc2x3/IfcBuildingElement.h"
#include "ifc2x3/IfcExtrudedAreaSolid.h"
#include "ifc2x3/IfcOpeningElement.h"
#include "kernel/Region.h"
#include "model/activities/FabricatedObjectNameCreator.h"
#include "model/activities/GabaritCalculator.h"
#include "model/core/Aspects.h"
#include "model/elements/AltitudeGetter.h"
#include "model/elements/AreaShape.h"
#include "model/storage/ObjectSet.h"

#include <glog/logging.h>

// Openings in slabs and roofs: an outline, carried upwards through as much of the element as the opening is high.
namespace aec {

namespace {

using drawing::CAreaShape;

// Heights in the model, not on the level, so that shapes of different levels can be compared.
MbRect1D getHeights(const CAreaShape& shape, const IObjectProvider& objects)
{
    const MbCube box = calculateGabarit(shape, objects);
    return {box.pmin.z, box.pmax.z};
}

void exportOpeningInShape(const ElementExport& run, const CAreaShape& opening, const CAreaShape& shape)
{
    // An opening from 2900 to 3200 in a slab from 2800 to 3000 shares 2900 to 3000 with it, so the
    // depth is 100.
    const MbRect1D common = getHeights(opening, run.objects).Intersection(getHeights(shape, run.objects));
    const double depth = common.GetScale();
    // Shapes that only touch the opening, or lie wholly above or below it, have no height in
    // common and stay uncut.
    if (!(aecmath::MetricPrecise(depth) > 0))
        return;
    const MbPlacement plan = ifc::makeBaselinePlacement(opening);
    // Back from model height to height on the level of the opening: with the level at 3000, a
    // common bottom of 2900 becomes -100.
    const double bottom = common.min - CAltitudeGetter(run.objects).getAltitude(opening);
    // The region gets a copy of the contour, so the model keeps its own. The type depends on how
    // much of the shape is cut: a depth of 100 in a slab of 200 makes a recess, the full 200 an
    // opening.
    const auto entity = exportOpening(
        run, shape.getId(),
        {.levelId = opening.getLevelId(),
         .placement = ifc::makePlacement3DFrom2D(plan, bottom),
         .items = {ifc::CIfcMbSolidExporter::createExtrudedAreaSolid(
             run.context, MbRegion(opening.getContour()->Duplicate()), plan, depth)},
         .name = CFabricatedObjectNameCreator(run.context.getNameProvider(), run.context.getProjectStyles())
                     .createName(opening),
         .type = aecmath::MetricPrecise(shape.getAreaShapeValue()) > depth ? L"Recess" : L"Opening"});
    // An opening through several shapes has several entities, but try_emplace keeps the first one
    // under its key.
    run.context.keep<ExportedOpenings>().try_emplace({run.parentId, opening.getId()}, entity);
    run.exportMark(entity, opening);
    ifc::exportUserAttributes(entity, opening, run.context);
}

void exportOpeningInShapes(const ElementExport& run, const CAreaShape& opening)
{
    // The test for a degenerate shape comes first, so its contour isn't touched.
    if (opening.isDegenerate() || !opening.getContour()->IsClosed())
        return run.logSkipped("Opening", opening, "it has no sound outline");
    if (opening.isContourSelfIntersecting())
        return run.logSkipped("Opening", opening, "of self-intersection.");
    // Keeps area shapes only, on which the static_cast in the loop below relies.
    const CObjectSet shapes =
        filterByTypes(run.objects, run.relations.getRelatedShapeIds(opening.getId()), {CAreaShape::c_typeCode});
    if (shapes.getIds().empty())
        return run.logSkipped("Opening", opening, "it had no intersections with objects.");
    for (const IModelObject* shape : shapes) {
        if (run.context.getBuildingElement(run.parentId, shape->getId()))
            exportOpeningInShape(run, opening, static_cast<const CAreaShape&>(*shape));
        else
            LOG(INFO) << "Export to IFC: Opening (id=" << opening.getId().getItemId()
                      << ") was not exported in shape (id=" << shape->getId().getItemId()
                      << ") because the shape had been skipped.";
    }
}

} // namespace

void exportOpenings(const ElementExport& run)
{
    // The type code is needed because slabs and roofs are CAreaShape objects too.
    run.forEach<CAreaShape>(ShapeTypes::Opening.code,
                            [&](const CAreaShape& opening) { exportOpeningInShapes(run, opening); });
}

} // namespace aec
