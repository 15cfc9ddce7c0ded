#pragma once

#include "base/Guid.h"
#include "convert/export/geometry/EqualBodies.h"
#include "ifc2x3/Forward.h"
#include "kernel/Placement3D.h"

#include <map>
#include <memory>

class MbModel;

namespace aec {

class CProjectExportContext;

namespace drawing {
class CIfcMeshShape;
}

// The bodies that the host keeps under one id, in their own coordinates. Equal solids are one map within that of the
// model. Null without bodies.
std::shared_ptr<IfcRepresentationMap> exportModelMap(CProjectExportContext& context, const MbModel* model);

// Places mesh shapes and writes their bodies. Shapes with the same body share one map, wherever it stands in them, as
// long as they come through the same exporter.
class CIfcMeshShapeRepresentationExporter
{
public:
    struct Result
    {
        std::shared_ptr<IfcLocalPlacement> placement;     // under the storey of the shape's level
        std::shared_ptr<IfcProductDefinitionShape> shape; // null when the shape has no body
    };

    Result exportRepresentation(CProjectExportContext& context, const drawing::CIfcMeshShape& shape);

    // For a product that stands at the origin of the model. The altitude is that of the shape's level. Null when the
    // shape has no body.
    std::shared_ptr<IfcMappedItem> exportAbsoluteBody(CProjectExportContext& context,
                                                      const drawing::CIfcMeshShape& shape, double altitude);

private:
    // The map that gives the shape: made larger by the scale and moved inside the shape, which stands at the placement.
    struct MappedBody
    {
        std::shared_ptr<IfcRepresentationMap> map; // null when the shape has no body
        MbPlacement3D inside;
        MbPlacement3D placement; // orthonormal, on the shape's level
        double scale = 1;
    };
    MappedBody exportBody(CProjectExportContext& context, const drawing::CIfcMeshShape& shape);

    struct PlacedMap
    {
        std::shared_ptr<IfcRepresentationMap> map; // null for an empty model
        MbPlacement3D placement;
    };
    PlacedMap placeMap(CProjectExportContext& context, const SPtr<const MbModel>& model);

    std::map<std::pair<Guid, bool>, PlacedMap> m_maps; // by the id of the model and whether it has its colours
    ifc::KnownBodies m_knownBodies;
    std::map<std::size_t, std::shared_ptr<IfcRepresentationMap>> m_mapsOfKnown;
};

} // namespace aec
