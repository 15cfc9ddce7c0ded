#include "convert/import/elements/FillingImport.h"

#include "convert/core/IfcPlacementAlgo.h"
#include "convert/import/geometry/IfcMeshShapeGeometryImporter.h"
#include "ifc2x3/IfcProduct.h"
#include "kernel/Model.h"
#include "model/elements/Level.h"
#include "model/openings/FillingStyle.h"

namespace aec {

MbPlacement3D getFillingPlacement(const ElementImport& run, const IfcProduct& product, const drawing::CHole& hole)
{
    const auto& level = *shapeCast<drawing::CLevel>(run.target.get(hole.getLevelId()));
    return run.context.getPlacementImporter().getPlacementOnLevel(product, level);
}

FillingModel importFillingModel(ElementImport& run, const std::shared_ptr<IfcProduct>& product,
                                const drawing::CHole& hole, const MbPlacement3D& onLevel, CFillingStyle& style)
{
    const auto geometry = CIfcMeshShapeGeometryImporter(run.context, run.bodies).importGeometry(product);
    if (geometry.modelId == NoModelId)
        return {};
    style.setModelId(geometry.modelId);
    style.modelPlacement = ifc::calculateRelativePlacement(getFillingPlacement(run, *product, hole), onLevel);
    FillingModel model{{}, geometry.importedParts, geometry.failedParts};
    run.bodies.getModel(geometry.modelId)->AddYourGabaritMtr(model.box, style.modelPlacement.GetMatrixFrom());
    return model;
}

} // namespace aec
