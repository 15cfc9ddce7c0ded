/*
 * Builds the representation entities of products. Items are gathered into a representation whose
 * type follows from their kinds, and this goes either straight into a product's shape or into a
 * map that mapped items can place many times. Every representation is made by createRepresentation
 * in the end. Mirroring waits until createShapeOffLayer, so the steps before it build bodies as if
 * there were no mirror, and createProductShape adds only the presentation layer to that.
 */
#include "convert/export/geometry/IfcBodyRepresentationExporter.h"

#include "base/Exceptions.h"
#include "convert/export/PlacementExport.h"
#include "convert/export/ProjectExportContext.h"
#include "ifc2x3/IfcAxis2Placement3D.h"
#include "ifc2x3/IfcBooleanClippingResult.h"
#include "ifc2x3/IfcCartesianTransformationOperator2DnonUniform.h"
#include "ifc2x3/IfcCartesianTransformationOperator3DnonUniform.h"
#include "ifc2x3/IfcGeometricRepresentationContext.h"
#include "ifc2x3/IfcMappedItem.h"
#include "ifc2x3/IfcProductDefinitionShape.h"
#include "ifc2x3/IfcRepresentationMap.h"
#include "ifc2x3/IfcShapeRepresentation.h"
#include "ifc2x3/IfcSweptAreaSolid.h"

namespace aec {

namespace {

constexpr const wchar_t *c_surface = L"SurfaceModel", *c_swept = L"SweptSolid", *c_sweptDisk = L"AdvancedSweptSolid";

// Of a representation that holds such items.
std::wstring getType(const IfcRepresentationItem& item)
{
    // The tag names the exact entity, so a clipping result, though it derives from a boolean
    // result, has a type of its own. Mapped items have no case here and would throw; they go
    // through createMappedRepresentation instead.
    switch (item.m_entity_enum) {
    case IFCSHELLBASEDSURFACEMODEL:
    case IFCFACEBASEDSURFACEMODEL:
        return c_surface;
    case IFCFACETEDBREP:
    case IFCFACETEDBREPWITHVOIDS:
        return L"Brep";
    case IFCEXTRUDEDAREASOLID:
        return c_swept;
    case IFCSWEPTDISKSOLID:
        return c_sweptDisk;
    case IFCBOOLEANCLIPPINGRESULT:
        return L"Clipping";
    case IFCBOOLEANRESULT:
        return L"CSG";
    default:
        AEC_THROW(IfcExporterException, L"Incorrect argument type.");
    }
}

template <class Item>
std::shared_ptr<IfcShapeRepresentation> createBody(CProjectExportContext& context, const std::wstring& type,
                                                   const std::vector<std::shared_ptr<Item>>& items)
{
    // The iterator pair turns pointers to the derived item into pointers to the base, which one
    // vector does not do for another by itself.
    return CIfcBodyRepresentationExporter::createRepresentation(context, context.getGeometricContext(), L"Body", type,
                                                                {items.begin(), items.end()});
}

std::shared_ptr<IfcMappedItem> createItem(CProjectExportContext& context,
                                          const std::shared_ptr<IfcRepresentationMap>& map,
                                          const std::shared_ptr<IfcCartesianTransformationOperator>& target)
{
    auto item = context.insertEntity<IfcMappedItem>();
    item->m_MappingSource = map;
    item->m_MappingTarget = target;
    return item;
}

} // namespace

CIfcBodyRepresentationExporter::Representation CIfcBodyRepresentationExporter::createRepresentation(
    Context& context, const std::shared_ptr<IfcRepresentationContext>& place, const std::wstring& identifier,
    const std::wstring& type, std::vector<std::shared_ptr<IfcRepresentationItem>> items)
{
    auto representation = context.insertEntity<IfcShapeRepresentation>();
    representation->m_ContextOfItems = place;
    representation->m_RepresentationIdentifier = identifier;
    representation->m_RepresentationType = type;
    representation->m_Items = std::move(items);
    return representation;
}

CIfcBodyRepresentationExporter::Representation
CIfcBodyRepresentationExporter::createBodyRepresentation(Context& context,
                                                         std::vector<std::shared_ptr<IfcRepresentationItem>> items)
{
    if (items.empty())
        return nullptr;
    const auto isSwept = [](const auto& item) { return getType(*item) == c_swept || getType(*item) == c_sweptDisk; };
    const auto isSurface = [](const auto& item) { return getType(*item) == c_surface; };
    // Stands for the whole list unless a branch below finds a surface or a mixture.
    std::wstring type = getType(*items.front());
    if (std::any_of(items.begin(), items.end(), isSurface)) {
        type = c_surface;
        // Surfaces may stand beside faceted solids only.
        const auto swept = std::stable_partition(items.begin(), items.end(), std::not_fn(isSwept));
        // Each half passes through this method once more and no deeper, as one has no surfaces and
        // the other no swept solids. A Brep, a SweptSolid and a SurfaceModel item end as a
        // SurfaceModel of two items and a SweptSolid of one, both mapped into one representation.
        if (swept != items.end()) {
            // Copied out before the erase, which destroys these items and makes the iterator
            // invalid.
            const auto sweptBody = createBodyRepresentation(context, {swept, items.end()});
            items.erase(swept, items.end());
            const auto facetedBody = createBodyRepresentation(context, std::move(items));
            return createMappedRepresentation(
                context, {makeIdentityMappedItem(context, createRepresentationMap(context, facetedBody)),
                          makeIdentityMappedItem(context, createRepresentationMap(context, sweptBody))});
        }
    } else if (std::any_of(items.begin(), items.end(), [&](const auto& item) { return getType(*item) != type; })) {
        // Names are compared, not families, so SweptSolid beside AdvancedSweptSolid ends here just
        // as Brep beside SweptSolid does.
        type = L"SolidModel"; // solids of several kinds
    }
    return createBody(context, type, items);
}

CIfcBodyRepresentationExporter::Representation
CIfcBodyRepresentationExporter::createBodyRepresentation(Context& context,
                                                         const std::shared_ptr<IfcSweptAreaSolid>& solid)
{
    return createBody(context, L"SweptSolid", std::vector{solid});
}

CIfcBodyRepresentationExporter::Representation
CIfcBodyRepresentationExporter::createBodyRepresentation(Context& context,
                                                         const std::shared_ptr<IfcBooleanClippingResult>& solid)
{
    return createBody(context, L"Clipping", std::vector{solid});
}

CIfcBodyRepresentationExporter::Representation
CIfcBodyRepresentationExporter::createBodyRepresentation(Context& context,
                                                         const std::shared_ptr<IfcBooleanResult>& solid)
{
    // The declared type of the pointer picks the overload. A clipping result held as a pointer to
    // IfcBooleanResult is named CSG here, while in a list of items its tag would make it Clipping.
    return createBody(context, L"CSG", std::vector{solid});
}

CIfcBodyRepresentationExporter::Map
CIfcBodyRepresentationExporter::createRepresentationMap(Context& context,
                                                        const std::shared_ptr<IfcRepresentation>& representation)
{
    // Null passes through, so an empty body gets no map instead of a map of nothing.
    if (!representation)
        return nullptr;
    const auto origin = ifc::createIfcAxis2Placement3D(context);
    auto map = context.insertEntity<IfcRepresentationMap>();
    map->m_MappingOrigin = origin;
    map->m_MappedRepresentation = representation;
    return map;
}

std::shared_ptr<IfcMappedItem> CIfcBodyRepresentationExporter::makeMappedItem(Context& context, const Map& map,
                                                                              const MbPlacement3D& placement,
                                                                              double scale)
{
    // One scale cannot express axes of different lengths, so each length goes into the scale of
    // its own direction. Lengths 2, 1 and 1 with scale 3 give 6, 3 and 3.
    if (!placement.IsNormal())
        return makeNonUniformMappedItem(context, map, placement, scale * placement.GetAxisX().Length(),
                                        scale * placement.GetAxisY().Length(), scale * placement.GetAxisZ().Length());
    return createItem(context, map, ifc::createIfcCartesianTransformationOperator3D(context, placement, scale));
}

std::shared_ptr<IfcMappedItem> CIfcBodyRepresentationExporter::makeNonUniformMappedItem(
    Context& context, const Map& map, const MbPlacement3D& placement, double scaleX, double scaleY, double scaleZ)
{
    // The scales are used as they come. Lengths of stretched axes have to be multiplied in
    // beforehand, as makeMappedItem does.
    return createItem(
        context, map,
        ifc::createIfcCartesianTransformationOperator3DnonUniform(context, placement, scaleX, scaleY, scaleZ));
}

CIfcBodyRepresentationExporter::Representation
CIfcBodyRepresentationExporter::createMappedRepresentation(Context& context,
                                                           std::vector<std::shared_ptr<IfcMappedItem>> items)
{
    // createBody puts this into the model's body context, which is why mirror, having to keep
    // other contexts, calls createRepresentation itself.
    return items.empty() ? nullptr : createBody(context, L"MappedRepresentation", items);
}

namespace {

// As the same representation, seen in a mirror at the YZ plane.
std::shared_ptr<IfcShapeRepresentation> mirror(CProjectExportContext& context,
                                               const std::shared_ptr<IfcShapeRepresentation>& original)
{
    // Any context but the body's is taken for a plane one, which needs a 2D operator.
    const bool isFlat = original->m_ContextOfItems != context.getGeometricContext();
    // X changes its sign: (5, 2, 1) goes to (-5, 2, 1).
    const MbPlacement3D mirrored(MbMatrix3D({-1, 0, 0}, {0, 1, 0}, {0, 0, 1}, {}));
    // The original stays unchanged as the source of the map, so it may itself consist of mapped
    // items.
    const auto map = CIfcBodyRepresentationExporter::createRepresentationMap(context, original);
    const auto item = isFlat ? createItem(context, map,
                                          ifc::createIfcCartesianTransformationOperator2DnonUniform(
                                              context, MbPlacement({0, 0}, MbDirection(-1, 0), true), 1, 1))
                             : CIfcBodyRepresentationExporter::makeMappedItem(context, map, mirrored);
    // Context and identifier are those of the original, so an axis is still found as an axis; only
    // the type tells of the mapping.
    return CIfcBodyRepresentationExporter::createRepresentation(context, original->m_ContextOfItems,
                                                                textOf(original->m_RepresentationIdentifier),
                                                                L"MappedRepresentation", {item});
}

} // namespace

std::shared_ptr<IfcProductDefinitionShape>
CIfcBodyRepresentationExporter::createShapeOffLayer(Context& context, std::vector<Representation> representations)
{
    // Has to come first: mirror reads the context of what it is given, and the test for an empty
    // list must count only real representations.
    std::erase(representations, nullptr);
    if (context.isMirrored())
        for (Representation& representation : representations)
            representation = mirror(context, representation);
    // Leaving before the insertion keeps a shape without content out of the file.
    if (representations.empty())
        return nullptr;
    auto shape = context.insertEntity<IfcProductDefinitionShape>();
    shape->m_Representations.assign(representations.begin(), representations.end());
    return shape;
}

std::shared_ptr<IfcProductDefinitionShape>
CIfcBodyRepresentationExporter::createProductShape(Context& context, std::vector<Representation> representations)
{
    const auto shape = createShapeOffLayer(context, std::move(representations));
    // The layer takes the finished shape, so mirrored representations are already in place when it
    // is added.
    if (shape)
        context.addToPresentationLayer(*shape);
    return shape;
}

} // namespace aec
