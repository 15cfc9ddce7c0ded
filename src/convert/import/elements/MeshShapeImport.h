#pragma once

#include "convert/import/ElementImport.h"
#include "model/elements/IfcMeshShape.h"

#include <optional>

namespace aec::drawing {
class CHole;
}

namespace aec::ifc {

// How a product becomes a mesh shape, where kinds of products differ.
struct MeshShapeRules
{
    std::vector<IfcPPEntityEnum> excludedParts; // classes of parts that are imported on their own, such as railings
    bool isProductOnly = false;                 // whether the product's parts are never looked at
    const drawing::CLevel* level = nullptr;     // in place of the one that the product stands on
    std::uint32_t hostId = ReservedItemId::ItemNoName; // of the object with which it moves and goes
    // What else to keep of the product; gets the finished body.
    std::function<drawing::CIfcMeshShape::Values(const MbModel& body)> readValues;
};

// Where a door or a window stands; null when the opening is only cut out of a mesh.
const drawing::CHole* findFilledHole(const ElementImport& run, const IfcProduct& product);

// Keeps the product as it is: one mesh shape with its body, or those of its parts. One that a file describes without
// any body stays without. Throws when a body can't be read.
void importAsMeshShape(ElementImport& run, const std::shared_ptr<IfcProduct>& product,
                       const MeshShapeRules& rules = {});

// The element's quantity of this name, in mm, mm2 or mm3. Nothing when there is none of this kind.
class CIfcQuantitiesReader
{
public:
    CIfcQuantitiesReader(const IfcObject& object, const CIfcMeasureFactorsProvider& factors)
        : m_object(object), m_factors(factors)
    {}

    std::optional<double> getLength(std::wstring_view name) const;
    std::optional<double> getArea(std::wstring_view name) const;
    std::optional<double> getVolume(std::wstring_view name) const;

private:
    std::shared_ptr<IfcPhysicalQuantity> findQuantity(std::wstring_view name) const;

    const IfcObject& m_object;
    const CIfcMeasureFactorsProvider& m_factors;
};

} // namespace aec::ifc
