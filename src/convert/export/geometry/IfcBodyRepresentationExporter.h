#pragma once

#include "ifc2x3/Forward.h"
#include "kernel/Placement3D.h"

#include <memory>
#include <vector>

namespace aec {

class CProjectExportContext;

// What becomes of the items of a body: "Body" representations in the model's context, and the maps through which one
// body stands in many places. All entities are inserted.
//
//     auto items = ifc::CIfcMbSolidExporter::exportSolid(context, *solid);
//     column->m_Representation = CIfcBodyRepresentationExporter::createProductShape(
//         context, CIfcBodyRepresentationExporter::createBodyRepresentation(context, std::move(items)));
class CIfcBodyRepresentationExporter
{
public:
    using Context = CProjectExportContext;
    using Representation = std::shared_ptr<IfcShapeRepresentation>;
    using Map = std::shared_ptr<IfcRepresentationMap>;

    // Whatever a product shows, such as its axis, in the context that is for it.
    static Representation createRepresentation(Context&, const std::shared_ptr<IfcRepresentationContext>& place,
                                               const std::wstring& identifier, const std::wstring& type,
                                               std::vector<std::shared_ptr<IfcRepresentationItem>> items);

    // Of the items that CIfcMbSolidExporter::exportSolid gives. Null for none. Kinds that no representation may hold
    // together are mapped into it.
    static Representation createBodyRepresentation(Context&, std::vector<std::shared_ptr<IfcRepresentationItem>> items);
    static Representation createBodyRepresentation(Context&, const std::shared_ptr<IfcSweptAreaSolid>& solid);
    static Representation createBodyRepresentation(Context&, const std::shared_ptr<IfcBooleanClippingResult>& solid);
    static Representation createBodyRepresentation(Context&, const std::shared_ptr<IfcBooleanResult>& solid);

    // The body's own coordinates are those of the map. Null for null.
    static Map createRepresentationMap(Context&, const std::shared_ptr<IfcRepresentation>& representation);

    // The mapped body at a placement, made larger by the scale and stretched as the axes of the placement are.
    static std::shared_ptr<IfcMappedItem> makeMappedItem(Context&, const Map&, const MbPlacement3D&, double scale = 1);
    static std::shared_ptr<IfcMappedItem> makeNonUniformMappedItem(Context&, const Map&, const MbPlacement3D&,
                                                                   double scaleX, double scaleY, double scaleZ);
    static std::shared_ptr<IfcMappedItem> makeIdentityMappedItem(Context& context, const Map& map)
    {
        return makeMappedItem(context, map, {});
    }
    // Null for no items.
    static Representation createMappedRepresentation(Context&, std::vector<std::shared_ptr<IfcMappedItem>> items);
    // Of one such item.
    static Representation createMappedItem(Context& context, const Map& map, const MbPlacement3D& placement,
                                           double scale = 1)
    {
        return createMappedRepresentation(context, {makeMappedItem(context, map, placement, scale)});
    }
    static Representation createNonUniformMappedItem(Context& context, const Map& map, const MbPlacement3D& placement,
                                                     double scaleX, double scaleY, double scaleZ)
    {
        return createMappedRepresentation(context,
                                          {makeNonUniformMappedItem(context, map, placement, scaleX, scaleY, scaleZ)});
    }

    // The shape of a product, which goes into the presentation layer. Null representations are left out; null when none
    // is left.
    static std::shared_ptr<IfcProductDefinitionShape> createProductShape(Context&, std::vector<Representation>);
    static std::shared_ptr<IfcProductDefinitionShape> createProductShape(Context& context, const Representation& body)
    {
        return createProductShape(context, std::vector{body});
    }
    // The same outside the presentation layer.
    static std::shared_ptr<IfcProductDefinitionShape> createShapeOffLayer(Context&, std::vector<Representation>);
};

} // namespace aec
