/*
 * Gives elements with a section their common data and wraps a swept solid as a body
 * representation. The caller fills the quantities before addSectionElement, which registers the
 * product and then hangs material and quantities on it. createSweptBody works apart from that and
 * touches no product.
 */
#pragma once

#include "convert/export/ElementExport.h"
#include "convert/export/IfcPropertiesMaker.h"
#include "convert/export/elements/HostBody.h"
#include "convert/export/geometry/IfcBodyRepresentationExporter.h"
#include "convert/export/materials/IfcStyledItemExporter.h"
#include "ifc2x3/IfcMaterial.h"
#include "ifc2x3/IfcProduct.h"
#include "ifc2x3/IfcProductDefinitionShape.h"
#include "ifc2x3/IfcShapeRepresentation.h"
#include "ifc2x3/IfcSweptAreaSolid.h"
#include "kernel/Solid.h"

namespace aec {

// What columns, beams and plates have in common beside their bodies. The product has its placement already.
template <class Shape>
void addSectionElement(const ElementExport& run, const std::shared_ptr<IfcProduct>& product, const Shape& shape,
                       ifc::CIfcQuantitiesMaker& quantities)
{
    run.addElement(product, shape);
    // Reads the name, so addElement has to come first.
    product->m_ObjectType = product->m_Name;
    run.exportMaterial(product, shape.getMaterialId());
    quantities.exportTo(product, L"BaseQuantities");
}

template <class Shape>
std::shared_ptr<IfcShapeRepresentation> createSweptBody(CProjectExportContext& context, const Shape& shape,
                                                        const std::shared_ptr<IfcSweptAreaSolid>& body)
{
    // The colour is tied to the solid itself, not to the representation around it.
    exportColor(context, shape.getBodyColor(), {body});
    return CIfcBodyRepresentationExporter::createBodyRepresentation(context, body);
}

} // namespace aec
