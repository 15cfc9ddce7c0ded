#pragma once

#include "ifc2x3/Forward.h"
#include "ifc2x3/IfcPPAttributes.h"

#include <memory>
#include <string_view>
#include <vector>

// Questions about the relations of a file's objects. Without an answer they give null or an empty list, and where
// several relations would answer, the first one does. Rings of decompositions end without an answer.
namespace aec::ifc {

std::shared_ptr<IfcRelAssociatesMaterial> findMaterialAssociation(const IfcObjectDefinition& object);
IfcMaterialSelect getAssociatedMaterial(const IfcObjectDefinition& object);

std::shared_ptr<IfcPropertySet> findPropertySetByName(const IfcObject& object, std::wstring_view name);
std::shared_ptr<IfcPropertySet> findTypePropertySetByName(const IfcTypeObject& type, std::wstring_view name);
std::vector<std::shared_ptr<IfcElementQuantity>> getElementQuantities(const IfcObject& object);
// Of a circuit that has none, that of its conductors.
std::shared_ptr<IfcTypeObject> getRelatingType(const IfcObject& object);

std::vector<std::shared_ptr<IfcOpeningElement>> getOpeningElements(const IfcElement& element);
// A door or a window, and the opening in which it stands.
std::shared_ptr<IfcElement> getOpeningFiller(const IfcOpeningElement& opening);
std::shared_ptr<IfcOpeningElement> getFilledOpening(const IfcElement& element);
std::vector<std::shared_ptr<IfcObjectDefinition>> getAggregatedParts(const IfcObjectDefinition& object);
// Of a pilaster or a cornice, the element out of which it stands.
std::shared_ptr<IfcObjectDefinition> getWhole(const IfcObjectDefinition& part);
std::vector<std::shared_ptr<IfcPort>> getPorts(const IfcElement& element);
std::shared_ptr<IfcElement> getElementOfPort(const IfcPort& port);

// Where the element stands, found also through the element that it is a part of or an opening in.
std::shared_ptr<IfcBuildingStorey> getStoreyOfElement(const IfcElement& element);
// The storey that a space belongs to, found also through the spaces around it.
std::shared_ptr<IfcBuildingStorey> getDecomposingStorey(const IfcObjectDefinition& object);

} // namespace aec::ifc
