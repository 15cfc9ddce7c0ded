/*
 * Gives the element exporters their common steps: finding a body, lifting a placement from its
 * level into the model, and tying a product into the file. An exporter builds a product and passes
 * it to addElement, which registers it under a name and an id, adds its mark and puts it into a
 * storey. The methods are const because what they change lies in the context, which the runs of a
 * project and of its assemblies share.
 */
#include "convert/export/ElementExport.h"

#include "base/Text.h"
#include "convert/export/IfcRelationsMaker.h"
#include "convert/export/materials/IIfcMaterialSource.h"
#include "hostapi/IShapeGeometrySource.h"
#include "ifc2x3/IfcMaterial.h"
#include "ifc2x3/IfcProduct.h"
#include "kernel/Solid.h"
#include "model/activities/FabricatedObjectNameCreator.h"
#include "model/core/Aspects.h"
#include "model/core/LevelBasedShape.h"
#include "model/elements/AltitudeGetter.h"

#include <boost/core/demangle.hpp>
#include <glog/logging.h>

namespace aec {

namespace {

// "Wall" for a CWall.
std::string getKind(const IModelObject& object)
{
    const std::string name = boost::core::demangle(typeid(object).name());
    // For "aec::CWall" the last colon is at 4, so start is 5 and the name from 6 on is "Wall".
    // Without a colon, npos + 1 wraps to 0 and the whole name is used.
    const std::size_t start = name.rfind(':') + 1;
    return name.substr(name[start] == 'C' ? start + 1 : start);
}

} // namespace

SPtr<const MbSolid> ElementExport::findBody(const IModelObject& object) const
{
    const IShapeGeometry* shape = geometry.findShapeGeometry(object.getId());
    return shape ? shape->getPrimarySolid() : nullptr;
}

MbPlacement3D ElementExport::getPlacementInModel(const IModelObject& object, MbPlacement3D onLevel) const
{
    // The altitude is worked out among the objects of this run, so inside an assembly it comes
    // from the assembly's own content.
    onLevel.Move({0, 0, CAltitudeGetter(objects).getAltitude(object)});
    return onLevel;
}

void ElementExport::exportMark(const std::shared_ptr<IfcObject>& product, const IModelObject& object) const
{
    if (const auto* marked = findAspect<drawing::IShapeForMarking>(&object))
        context.exportMark(product, marked->getMark());
}

void ElementExport::exportMaterial(const std::shared_ptr<IfcProduct>& product, std::uint32_t sandwichId) const
{
    ifc::CIfcRelationsMaker(context).createRelAssociatesMaterial(
        product, context.getStylesExporter().exportOneLayerMaterial(sandwichId));
}

void ElementExport::addElement(const std::shared_ptr<IfcProduct>& product, const CLevelBasedShape& shape) const
{
    addElement(product, shape, shape.getLevelId());
}

void ElementExport::registerElement(const std::shared_ptr<IfcProduct>& product, const IModelObject& object) const
{
    product->m_Name = context.keep<CFabricatedObjectNameCreator>(context.getNameProvider(), context.getProjectStyles())
                          .createName(object);
    // The content of an assembly is written once for each instance, with the same object ids each
    // time. The parentId tells these entities apart.
    context.addObjectEntity(parentId, object.getId(), product);
    exportMark(product, object);
}

void ElementExport::addElement(const std::shared_ptr<IfcProduct>& product, const IModelObject& object,
                               std::uint32_t levelId) const
{
    registerElement(product, object);
    ifc::CIfcRelationsMaker(context).createRelContainedInSpatialStructure(product, context.getContainer(levelId));
}

void ElementExport::logSkipped(const char* kind, const IModelObject& object, const char* reason)
{
    LOG(INFO) << "Export to IFC: " << kind << " (id=" << object.getId().getItemId() << ") was skipped because "
              << reason;
}

void ElementExport::logFailed(const IModelObject& object, const char* part, const std::exception& error)
{
    // A null part means that the object itself failed, and its class then gives the name.
    LOG(ERROR) << "Export to IFC: " << (part ? part : getKind(object)) << " (id=" << object.getId().getItemId()
               << ") can't be written: " << common::toUtf8(messageOf(error));
}

} // namespace aec
