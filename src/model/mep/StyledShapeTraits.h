#pragma once

#include "kernel/Placement3D.h"
#include "kernel/RefItem.h"

#include <cstdint>

class MbSolid;

// What an object has from its style.
namespace aec {

class IAecStyleSource;
class IModelObject;

// These fail for an object without an MEP style, or whose style says nothing of it.
std::uint32_t getStyledShapeMaterialId(const IModelObject& object);
SPtr<const MbSolid> getStyledShapeGeometry(const IModelObject& object); // null for a style without a body
bool isStyledShapeRotatable(const IModelObject& object);                // fittings and accessories only
MbPlacement3D getStyledShapeRotationPlacement(const IModelObject& object);

// The material of any object that has it from its style: of doors and windows, too.
class CStyledObjectMaterialGetter
{
public:
    explicit CStyledObjectMaterialGetter(const IAecStyleSource& styles) : m_styles(styles) {}

    std::uint32_t getMaterialId(const IModelObject& object) const;
    static bool isSupported(const IModelObject& object);

private:
    const IAecStyleSource& m_styles;
};

} // namespace aec
