#pragma once

#include "kernel/Placement3D.h"
#include "kernel/RefItem.h"

#include <cstdint>

class MbModel;
class MbSolid;

// What an object has from its style.
namespace aec {

class IAecStyleSource;
class IModelObject;
enum class eStyleType : std::uint32_t;

// These fail for an object without an MEP style, or whose style says nothing of it.
std::uint32_t getStyledShapeMaterialId(const IModelObject& object);
SPtr<const MbSolid> getStyledShapeGeometry(const IModelObject& object); // null for a style without a body
bool isStyledShapeRotatable(const IModelObject& object);                // fittings and accessories only
MbPlacement3D getStyledShapeRotationPlacement(const IModelObject& object);

// The stored body of a style, in the colours that show now: BodyMaterial.h. Null for a style without one.
SPtr<const MbModel> findStoredBody(const IAecStyleSource& styles, eStyleType type, std::uint32_t id);

} // namespace aec
