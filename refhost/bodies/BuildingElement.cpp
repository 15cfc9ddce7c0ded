/*
 * Builds the body of an element from the model it carries: solids are taken as they are, meshes
 * are turned into solids first, and all are gathered into one. An element without a model gets
 * empty bodies.
 */
#include "aecmath/Solids.h"
#include "kernel/Model.h"
#include "model/elements/AltitudeGetter.h"
#include "model/elements/BuildingElementShape.h"
#include "refhost/bodies/Bodies.h"

namespace refhost {

using namespace aec;

Bodies makeBodies(const drawing::CBuildingElementShape& element, const IObjectProvider& objects)
{
    const CBuildingElementProxyModel model = element.getModel();
    if (!model.getModel())
        return {};
    std::vector<SPtr<MbSolid>> solids = aecmath::getModelSolids(*model.getModel());
    for (const SPtr<MbMesh>& mesh : aecmath::getModelMeshes(*model.getModel()))
        solids.push_back(aecmath::createMeshSolid(*mesh));
    const SPtr<MbSolid> body = AggregateSolids(solids);
    // The model's own matrix acts first, then the one that puts the element at its altitude.
    if (body)
        body->Transform(model.getModelMatrix() * CAltitudeGetter(objects).getMatrix(element));
    return {body, body};
}

} // namespace refhost
