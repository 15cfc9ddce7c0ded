/*
 * Reads products of an exported file back into plain values that tests can compare with what they
 * built: a place, a kernel solid and a map of numbers by name. The functions don't depend on each
 * other and only follow links between entities. The model must have its inverse attributes
 * resolved, as m_IsDefinedBy is one of them, and shapes and placements must be of the kinds that
 * are cast to here.
 */
#pragma once

#include "ifc2x3/IfcArbitraryClosedProfileDef.h"
#include "ifc2x3/IfcAxis2Placement3D.h"
#include "ifc2x3/IfcCartesianPoint.h"
#include "ifc2x3/IfcCompositeCurve.h"
#include "ifc2x3/IfcCompositeCurveSegment.h"
#include "ifc2x3/IfcDirection.h"
#include "ifc2x3/IfcElementQuantity.h"
#include "ifc2x3/IfcExtrudedAreaSolid.h"
#include "ifc2x3/IfcLocalPlacement.h"
#include "ifc2x3/IfcPolyline.h"
#include "ifc2x3/IfcProduct.h"
#include "ifc2x3/IfcProductRepresentation.h"
#include "ifc2x3/IfcPropertySet.h"
#include "ifc2x3/IfcPropertySingleValue.h"
#include "ifc2x3/IfcQuantityLength.h"
#include "ifc2x3/IfcQuantityVolume.h"
#include "ifc2x3/IfcQuantityWeight.h"
#include "ifc2x3/IfcRelDefinesByProperties.h"
#include "ifc2x3/IfcRepresentation.h"
#include "kernel/Contour.h"
#include "kernel/Solid.h"
#include "kernel/Sweep.h"

#include <map>

// What an exported file says of its products.
namespace refhost::test {

// On its storey, or in the product that it belongs to.
inline std::vector<double> getLocation(const IfcProduct& product)
{
    // Takes only the last step of the placement and doesn't follow m_PlacementRelTo, hence the
    // place is relative to the storey or the owning product.
    const auto local = std::dynamic_pointer_cast<IfcLocalPlacement>(product.m_ObjectPlacement);
    const auto place = std::dynamic_pointer_cast<IfcAxis2Placement3D>(local->m_RelativePlacement);
    const auto& coordinates = place->m_Location->m_Coordinates;
    return {coordinates[0], coordinates[1], coordinates[2]};
}

// A body that was extruded upwards from an outline of straight lines, on the storey of its product.
inline SPtr<MbSolid> getExtrusion(const IfcProduct& product)
{
    const auto local = std::dynamic_pointer_cast<IfcLocalPlacement>(product.m_ObjectPlacement);
    const auto place = std::dynamic_pointer_cast<IfcAxis2Placement3D>(local->m_RelativePlacement);
    const auto toVector = [](const auto& numbers) { return MbVector3D(numbers[0], numbers[1], numbers[2]); };
    // Axis and reference direction have no default here, so the file must write both of them out.
    const MbPlacement3D placement(MbCartPoint3D() + toVector(place->m_Location->m_Coordinates),
                                  toVector(place->m_Axis->m_DirectionRatios),
                                  toVector(place->m_RefDirection->m_DirectionRatios));

    // The body is taken to be the last of the representations, and only its first item is read.
    const auto item = product.m_Representation->m_Representations.back()->m_Items.at(0);
    const auto solid = std::dynamic_pointer_cast<IfcExtrudedAreaSolid>(item);
    const auto profile = std::dynamic_pointer_cast<IfcArbitraryClosedProfileDef>(solid->m_SweptArea);
    std::vector<MbCartPoint> corners;
    // Each segment gives only its first point: its end is the start of the next one, and the flag
    // below closes the contour. Four segments thus make four corners.
    for (const auto& segment : std::dynamic_pointer_cast<IfcCompositeCurve>(profile->m_OuterCurve)->m_Segments) {
        const auto line = std::dynamic_pointer_cast<IfcPolyline>(segment->m_ParentCurve);
        const auto& start = line->m_Points.at(0)->m_Coordinates;
        corners.emplace_back(start[0], start[1]);
    }
    // The depth goes to one side only; the other side gets 0.
    return ExtrusionSolid({placement, MbContour::Polyline(corners, true)}, MbVector3D::zAxis,
                          {solid->m_Depth->m_value, 0});
}

// Lengths and volumes among a product's quantities, and its properties that are whole numbers.
inline std::map<std::wstring, double> getNumbers(const IfcObject& object)
{
    // Names from all sets share one map, so a later entry replaces an earlier one of the same
    // name.
    std::map<std::wstring, double> numbers;
    for (const std::shared_ptr<IfcRelDefines>& relation : object.m_IsDefinedBy) {
        const auto byProperties = std::dynamic_pointer_cast<IfcRelDefinesByProperties>(relation);
        if (!byProperties)
            continue; // a type
        const auto set = byProperties->m_RelatingPropertyDefinition;
        if (const auto quantities = std::dynamic_pointer_cast<IfcElementQuantity>(set))
            for (const auto& quantity : quantities->m_Quantities) {
                // A quantity is of one kind, so at most one of these casts succeeds; areas and
                // counts are left out.
                if (const auto length = std::dynamic_pointer_cast<IfcQuantityLength>(quantity))
                    numbers[textOf(quantity->m_Name)] = length->m_LengthValue->m_value;
                if (const auto volume = std::dynamic_pointer_cast<IfcQuantityVolume>(quantity))
                    numbers[textOf(quantity->m_Name)] = volume->m_VolumeValue->m_value;
                if (const auto weight = std::dynamic_pointer_cast<IfcQuantityWeight>(quantity))
                    numbers[textOf(quantity->m_Name)] = weight->m_WeightValue->m_value;
            }
        if (const auto properties = std::dynamic_pointer_cast<IfcPropertySet>(set))
            for (const auto& property : properties->m_HasProperties)
                if (const auto single = std::dynamic_pointer_cast<IfcPropertySingleValue>(property))
                    if (const auto number = std::dynamic_pointer_cast<IfcInteger>(single->m_NominalValue))
                        numbers[textOf(property->m_Name)] = number->m_value;
    }
    return numbers;
}

} // namespace refhost::test
