#pragma once

#include "convert/core/ElementExport.h"
#include "convert/core/IIfcMaterialSource.h"
#include "convert/core/IfcPropertiesMaker.h"
#include "convert/core/IfcRelationsMaker.h"
#include "convert/export/geometry/IfcBodyRepresentationExporter.h"
#include "convert/export/materials/IfcStyledItemExporter.h"
#include "ifc2x3/IfcElementQuantity.h"
#include "ifc2x3/IfcMaterial.h"
#include "ifc2x3/IfcProduct.h"
#include "ifc2x3/IfcProductDefinitionShape.h"
#include "ifc2x3/IfcShapeRepresentation.h"
#include "ifc2x3/IfcSweptAreaSolid.h"

namespace aec {

// What columns, beams and plates have in common beside their bodies. The product has its placement already.
template <class Shape>
void addSectionElement(const ElementExport& run, const std::shared_ptr<IfcProduct>& product, const Shape& shape,
                       ifc::CIfcQuantitiesMaker& quantities)
{
    run.addElement(product, shape);
    product->m_ObjectType = product->m_Name;
    const ifc::CIfcRelationsMaker relations(run.context);
    relations.createRelAssociatesMaterial(
        product, run.context.getStylesExporter().exportOneLayerMaterial(shape.getMaterialId()));
    relations.createRelDefinesByProperties(product, quantities.makeElementQuantity(L"BaseQuantities"));
}

template <class Shape>
std::shared_ptr<IfcShapeRepresentation> createSweptBody(CProjectExportContext& context, const Shape& shape,
                                                        const std::shared_ptr<IfcSweptAreaSolid>& body)
{
    if (shape.getBodyColor())
        CIfcStyledItemExporter(context).createStyledItem(*shape.getBodyColor(), body);
    return CIfcBodyRepresentationExporter::createBodyRepresentation(context, body);
}

} // namespace aec
