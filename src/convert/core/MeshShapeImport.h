#pragma once

#include "convert/core/ElementImport.h"
#include "model/elements/IfcMeshShape.h"

#include <optional>

namespace aec::ifc {

// A mesh shape that stands for the product on this level, with the given body, its name, material and mark. The caller
// hands it to ElementImport::addObject.
std::unique_ptr<drawing::CIfcMeshShape>
importBuildingElement(const ElementImport& run, const std::shared_ptr<IfcProduct>& product, const Guid& modelId,
                      drawing::CIfcMeshShape::Values values, std::uint32_t sandwichUse, const drawing::CLevel& level);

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
