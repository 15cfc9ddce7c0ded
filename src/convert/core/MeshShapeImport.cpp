/*
 * Makes the mesh shape that represents an imported product, and reads an object's quantities by
 * name. importBuildingElement initializes the shape first and then sets its level and its
 * placement on that level; sandwich, name and mark follow only where they apply. The getters of
 * CIfcQuantitiesReader share findQuantity and differ in the quantity class they accept and the
 * factor they apply.
 */
#include "convert/core/MeshShapeImport.h"

#include "base/Text.h"
#include "convert/core/IfcCommonAlgo.h"
#include "convert/core/IfcImportError.h"
#include "convert/core/IfcObjectRelations.h"
#include "convert/core/IfcShapeTraits.h"
#include "hostapi/IModelObjectFactory.h"
#include "ifc2x3/IfcElementQuantity.h"
#include "ifc2x3/IfcProduct.h"
#include "ifc2x3/IfcQuantityArea.h"
#include "ifc2x3/IfcQuantityLength.h"
#include "ifc2x3/IfcQuantityVolume.h"
#include "model/elements/Level.h"

namespace aec::ifc {

std::unique_ptr<drawing::CIfcMeshShape>
importBuildingElement(const ElementImport& run, const std::shared_ptr<IfcProduct>& product, const Guid& modelId,
                      drawing::CIfcMeshShape::Values values, std::uint32_t sandwichUse, const drawing::CLevel& level)
{
    auto shape = run.createObject<drawing::CIfcMeshShape>();
    shape->init(getRepresentedShapeType(*product), common::toWide(product->className()), std::move(values));
    shape->setModelId(modelId);
    shape->setLevelId(level.getId());
    // The placement set next already holds the height above the level.
    shape->setElevationOffset(0);
    shape->setPlacement(run.context.getPlacementImporter().getPlacementOnLevel(*product, level));
    if (run.materials && sandwichUse != SandwichUse::None)
        shape->setSandwichId(run.materials->getSandwichId(sandwichUse, product));
    // An unnamed product leaves the name that the shape was created with.
    if (const std::wstring& name = textOf(product->m_Name); !name.empty())
        shape->setName(name);
    if (run.context.isFileFromTuvel())
        shape->setMark(importMark(*product));
    return shape;
}

// Names must match exactly. The first match in the order of the sets is returned whatever its
// class, and the getters then check the kind.
std::shared_ptr<IfcPhysicalQuantity> CIfcQuantitiesReader::findQuantity(std::wstring_view name) const
{
    for (const auto& set : getElementQuantities(m_object))
        for (const auto& quantity : set->m_Quantities)
            if (textOf(quantity->m_Name) == name)
                return quantity;
    return nullptr;
}

std::optional<double> CIfcQuantitiesReader::getLength(std::wstring_view name) const
{
    const auto quantity = std::dynamic_pointer_cast<IfcQuantityLength>(findQuantity(name));
    // The cast gives null both for no quantity and for one of another kind. A quantity may also be
    // there without a value.
    if (!quantity || quantity->m_LengthValue == nullptr)
        return std::nullopt;
    return m_factors.getLength(quantity->m_LengthValue);
}

std::optional<double> CIfcQuantitiesReader::getArea(std::wstring_view name) const
{
    const auto quantity = std::dynamic_pointer_cast<IfcQuantityArea>(findQuantity(name));
    if (!quantity || quantity->m_AreaValue == nullptr)
        return std::nullopt;
    // Areas have their own factor: 2 square metres become 2000000.
    return m_factors.getArea(quantity->m_AreaValue);
}

std::optional<double> CIfcQuantitiesReader::getVolume(std::wstring_view name) const
{
    const auto quantity = std::dynamic_pointer_cast<IfcQuantityVolume>(findQuantity(name));
    if (!quantity || quantity->m_VolumeValue == nullptr)
        return std::nullopt;
    // One cubic metre becomes 1000000000.
    return m_factors.getVolume(quantity->m_VolumeValue);
}

} // namespace aec::ifc
