#pragma once

#include "kernel/Cube.h"
#include "kernel/RefItem.h"
#include "model/core/LevelBasedShape.h"
#include "model/core/ShapeClass.h"
#include "model/core/StyleTypes.h"
#include "model/elements/ElementAspects.h"
#include "model/elements/SystemMember.h"
#include "model/mepstyles/Connector.h"
#include "values/Value.h"

#include <map>
#include <optional>

class MbContour;
class MbModel;

namespace aec {

namespace drawing {

// What an import read with a product and an export writes again. Hosts keep these numbers.
enum class MeshValue : int
{
    Volume = 0,
    Length = 1,
    Width = 2,
    Height = 3,
    Area = 4,               // of the cross-section, or of a slab or roof
    Perimeter = 5,          // of a slab
    PredefinedTypeText = 6, // in the form of a file: ".ROOF."
    SlabThickness = 7,
    RoofThickness = 8,
    RiserCount = 9,
    TreadCount = 10,
    TreadLength = 11,
    RiserHeight = 12,
    RailingHost = 14,    // whether it belongs to a stair, a ramp or neither
    PredefinedType = 15, // the number in the enumeration, of footings
    BarDiameter = 16,
    LayersOffset = 17, // where the layers begin, and whether they run along the axis (1) or against it (-1)
    LayersSense = 18,
    TypeClass = 19, // of the type object: "IfcOutletType"
    TypeName = 20,
    TypeKind = 21,     // its enumeration, in the form of a file: ".POWEROUTLET."
    TypeLabel = 22,    // what a kind of the user's own is called
    BodyMaterial = 23, // the id of the sandwich that came with the colours of the body
    SteelGrade = 24,
    BarLength = 25,
    BarRole = 26, // the numbers in the enumerations
    BarSurface = 27,
    BodyMaterialColor = 28, // what BodyMaterial.h keeps of that sandwich besides
    IsPart = 29,            // 1 for a part of what it owns, which otherwise has an opening for it
};

// An imported product whose body stays as it came: a model in the host's storage. The object knows the IFC class that
// it was and answers as the kind of element that it stands for, under that kind's type GUID and attribute codes.
//
// It lies on what it owns: a door on the opening in which it stands, or on the mesh shape from which that was cut, a
// railing on its stair, a part on its whole.
class CIfcMeshShape final : public CShapeClass<CIfcMeshShape, CStyleAspect<CMepSystemMemberAspect<CLevelBasedShape>>,
                                               ShapeTypes::IfcMeshShape>
{
public:
    using Values = std::map<int, CValue>;

    static constexpr NewAttribute c_attributes[] = {eAttribute::IFCMeshShapeElevation,
                                                    {eAttribute::IFCMeshShapeLevelId, NewAttribute::Initial},
                                                    eAttribute::IFCMeshShapeMark};

    explicit CIfcMeshShape(const ObjectHost& host) : CShapeClass(host) {}

    // Makes a new object stand for a kind of element, by its type GUID. Comes before the setters below.
    void init(const Guid& representedType, const std::wstring& className, Values values);

    std::wstring getClassName() const; // "IfcCovering"
    std::wstring getName() const;
    void setName(const std::wstring& name);
    std::uint32_t getSandwichId() const;
    void setSandwichId(std::uint32_t id);
    // Whether the body shows the colours that it came with, as BodyMaterial.h says.
    bool hasColorsOfBody() const;

    const Values& getValues() const { return m_values; }
    void setValue(MeshValue key, const CValue& value) { m_values.insert_or_assign(int(key), value); }
    std::optional<double> getValue(MeshValue key) const;
    std::optional<unsigned> getUIntValue(MeshValue key) const;
    std::optional<std::wstring> getStringValue(MeshValue key) const;

    // Where pipes, ducts and cables join the product, in its own coordinates.
    const std::vector<Connector>& getPorts() const { return m_ports; }
    void setPorts(std::vector<Connector> ports) { m_ports = std::move(ports); }

    const Guid& getModelId() const { return m_modelId; }
    void setModelId(const Guid& id) { m_modelId = id; }
    // The body in the shape's coordinates. The first gives null when there is none, the second fails.
    SPtr<const MbModel> findModel() const;
    SPtr<const MbModel> getModel() const;
    // In the coordinates of the level.
    MbCube getLocalGabarit() const;
    SPtr<MbContour> getFootprintContour() const; // the bottom of the body's box

    CItemIdSet getCarrierIds() const override { return getOwnedIds(); }

    Guid getTypeGuid() const override { return m_representedType; }
    bool isSameType(const IModelObject& other) const override;
    void setAttributes(const AttributeMap& attributes) override;
    bool attributeExists(CEnumAttribute attribute) const override;
    CValue getAttribute(CEnumAttribute attribute) const override;
    void setAttributeAndNotify(CEnumAttribute attribute, const CValue& value) override;
    void setAttributeWithoutNotification(CEnumAttribute attribute, const CValue& value) override;
    bool isEqualData(const IModelObject& other) const override;
    bool isEqualIds(const IModelObject& other) const override;
    void copyDataTo(CIfcMeshShape& target) const;

    void setStyleId(eStyleType type, std::uint32_t id) override;
    std::uint32_t getStyleId(eStyleType type) const override;
    std::map<eStyleType, std::uint32_t> getStyles() const override;

private:
    eAttribute getSandwichAttribute() const;

    Values m_values;
    std::vector<Connector> m_ports;
    Guid m_representedType;
    Guid m_modelId = NoModelId;
};

// The code under which a mesh shape keeps an attribute of the kind that it stands for; other codes stay.
CEnumAttribute translateAttribute(const Guid& representedType, CEnumAttribute attribute);

} // namespace drawing
} // namespace aec
