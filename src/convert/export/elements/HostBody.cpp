/*
 * Exports a host's body in the coordinates of its product, whose place is either given or taken
 * from the centre of the body's box.
 */
#include "convert/export/elements/HostBody.h"

#include "convert/export/ElementExport.h"
#include "convert/export/geometry/IfcMbMeshExporter.h"
#include "kernel/Item.h"
#include "model/elements/AltitudeGetter.h"

namespace aec {

std::vector<std::shared_ptr<IfcRepresentationItem>> exportHostBody(const ElementExport& run, const IModelObject& object,
                                                                   const MbItem& body, const MbPlacement3D& onLevel)
{
    return ifc::exportItem(run.context, body, run.getPlacementInModel(object, onLevel).GetMatrixInto());
}

PlacedItems exportCentredHostBody(const ElementExport& run, const IModelObject& object, const MbItem& body)
{
    MbPlacement3D onLevel(body.GetGabarit().Centre());
    // The box lies in the model, the placement on the level: a centre at 4500 with an altitude of
    // 3000 gives 1500.
    onLevel.Move({0, 0, -CAltitudeGetter(run.objects).getAltitude(object)});
    return {onLevel, exportHostBody(run, object, body, onLevel)};
}

} // namespace aec
