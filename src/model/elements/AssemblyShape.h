#pragma once

#include "kernel/Cube.h"
#include "model/core/LevelBasedShape.h"
#include "model/core/ShapeClass.h"
#include "model/elements/AnchoredAspect.h"
#include "model/elements/ElementAspects.h"

namespace aec {

class IAssemblySource;

namespace drawing {

inline constexpr CPlacementBinding c_assemblyAngles(eAttribute::AssemblyShapeFirstAngle,
                                                    eAttribute::AssemblyShapeSecondAngle,
                                                    eAttribute::AssemblyShapeThirdAngle);

// One place of an assembly, a group of objects that is defined once and shown wherever an instance refers to it. Name,
// mark and content belong to the assembly. An instance whose assembly is gone is empty.
class CAssemblyShape final
    : public CShapeClass<CAssemblyShape,
                         CAnchoredAspect<CMarkAspect<CLevelBasedShape>, c_assemblyAngles, unsigned,
                                         eAttribute::AssemblyShapeInsertPointPlacement,
                                         eAttribute::AssemblyShapeInsertPointX, eAttribute::AssemblyShapeInsertPointY>,
                         ShapeTypes::AssemblyShape>
{
public:
    static constexpr NewAttribute c_attributes[] = {
        eAttribute::AssemblyShapeAssemblyId,   {eAttribute::AssemblyShapeLevelId, NewAttribute::Initial},
        eAttribute::AssemblyShapeElevation,    eAttribute::AssemblyShapeInsertPointPlacement,
        eAttribute::AssemblyShapeInsertPointX, eAttribute::AssemblyShapeInsertPointY,
        eAttribute::AssemblyShapeMark};

    // The source isn't owned and may be null.
    CAssemblyShape(const ObjectHost& host, const IAssemblySource* assemblies);

    Guid getAssemblyId() const;
    void setAssemblyId(const Guid& id);
    Guid getResolvedAssemblyId() const; // nil when the project doesn't hold the assembly
    std::wstring getAssemblyName() const;
    MbCube getAssemblyBox() const; // in the assembly's own coordinates; empty without one
    bool isEmpty() const;
    bool isUpright() const;

    // From the coordinates of the assembly into those of the level, less the elevation offset.
    MbMatrix3D getMatrix() const override { return makeMatrix(getAssemblyBox()); }

    // The mark is that of the assembly and can't be set here, so it isn't among the attributes that others take over.
    AttributeMap getAttributes() const override;
    CValue getAttribute(CEnumAttribute attribute) const override;
    void setAttributes(const AttributeMap& attributes) override;
    void setAttributeAndNotify(CEnumAttribute attribute, const CValue& value) override;
    void setAttributeWithoutNotification(CEnumAttribute attribute, const CValue& value) override;
    AttributeSet getConditionalAttributesA() const override;
    AttributeSet getConditionalAttributesB() const override;

    bool isSameType(const IModelObject& other) const override;
    bool isEqualIds(const IModelObject& other) const override;
    std::unique_ptr<CAssemblyShape> makeNew() const;

private:
    const IAssemblySource* m_assemblies;
};

} // namespace drawing
} // namespace aec
