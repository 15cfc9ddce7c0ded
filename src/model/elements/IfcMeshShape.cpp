/*
 * Lets one class stand for many kinds of element by turning the attribute codes of the represented
 * kind into codes of its own before the base class sees them. That translation and the choice of
 * the sandwich attribute hang on m_representedType, which init sets first. The body is found by
 * its id in the host's storage, and the boxes and the footprint are worked out from it on each
 * call. Of styles it knows just the sandwich, kept as an attribute. Comparison is split: measured
 * values and ports count as data, the kind and the model as ids.
 */
#include "model/elements/IfcMeshShape.h"

#include "aecmath/Precise.h"
#include "base/Assertion.h"
#include "hostapi/IAecStyleSource.h"
#include "hostapi/IGeometryModelStorage.h"
#include "kernel/Contour.h"
#include "kernel/Model.h"

namespace aec::drawing {

namespace {

// The kinds that a mesh shape can stand for.
constexpr const ShapeType* c_kinds[] = {
    &ShapeTypes::Wall,          &ShapeTypes::Floor,           &ShapeTypes::Roof,
    &ShapeTypes::Beam,          &ShapeTypes::Column,          &ShapeTypes::BuildingElementShape,
    &ShapeTypes::Door,          &ShapeTypes::Window,          &ShapeTypes::SingleFooting,
    &ShapeTypes::WallFooting,   &ShapeTypes::Plate,           &ShapeTypes::Railing,
    &ShapeTypes::Ramp,          &ShapeTypes::Stairway,        &ShapeTypes::AirAccessory,
    &ShapeTypes::AirComponent,  &ShapeTypes::AirDuct,         &ShapeTypes::DistributionBoard,
    &ShapeTypes::LightFixture,  &ShapeTypes::MepPipe,         &ShapeTypes::PipeAccessory,
    &ShapeTypes::PipeComponent, &ShapeTypes::WiringAccessory,
};

// Walls, floors and roofs keep their sandwich under codes of their own, and the other kinds share
// the last one. A shape whose kind changed would therefore look for its material under another
// code.
eAttribute sandwichAttributeOf(const Guid& representedType)
{
    return representedType == ShapeTypes::Wall    ? eAttribute::IFCMeshShapeWallSandwich
           : representedType == ShapeTypes::Floor ? eAttribute::IFCMeshShapeFloorSandwich
           : representedType == ShapeTypes::Roof  ? eAttribute::IFCMeshShapeRoofSandwich
                                                  : eAttribute::IFCMeshShapeSandwich;
}

} // namespace

CEnumAttribute translateAttribute(const Guid& representedType, CEnumAttribute attribute)
{
    const auto kind = std::find_if(std::begin(c_kinds), std::end(c_kinds),
                                   [&](const ShapeType* type) { return type->guid == representedType; });
    // None has to be stopped here: a row can hold None for an attribute that its kind lacks, and
    // the comparisons below would take that for a match.
    if (kind == std::end(c_kinds) || attribute == eAttribute::None)
        return attribute;
    const CommonAttributes& own = (*kind)->attributes;
    // A code that matches none of the four passes unchanged, which is how the mesh shape's own
    // codes, such as IFCMeshShapeName, get through. For a wall, the wall's material code becomes
    // IFCMeshShapeWallSandwich, while its mark code becomes IFCMeshShapeMark.
    return attribute == own.level       ? eAttribute::IFCMeshShapeLevelId
           : attribute == own.elevation ? eAttribute::IFCMeshShapeElevation
           : attribute == own.mark      ? eAttribute::IFCMeshShapeMark
           : attribute == own.material  ? sandwichAttributeOf(representedType)
                                        : attribute;
}

void CIfcMeshShape::init(const Guid& representedType, const std::wstring& className, Values values)
{
    m_representedType = representedType;
    m_values = std::move(values);
    resetAttributeToDefault(eAttribute::IFCMeshShapeName);
    // Works only after m_representedType is set above, as the code to reset comes from it: for a
    // roof it is IFCMeshShapeRoofSandwich.
    resetAttribute(getSandwichAttribute());
    setAttribute(eAttribute::IFCMeshShapeClassName, className);
}

eAttribute CIfcMeshShape::getSandwichAttribute() const
{
    return sandwichAttributeOf(m_representedType);
}

std::wstring CIfcMeshShape::getClassName() const
{
    return getAttribute(eAttribute::IFCMeshShapeClassName).asString();
}

std::wstring CIfcMeshShape::getName() const
{
    return getAttribute(eAttribute::IFCMeshShapeName).asString();
}

void CIfcMeshShape::setName(const std::wstring& name)
{
    setAttributeWithoutNotification(eAttribute::IFCMeshShapeName, name);
}

std::uint32_t CIfcMeshShape::getSandwichId() const
{
    // Asks the base class on purpose. The override in this class says yes to the sandwich codes
    // even when no value is held.
    if (!CLevelBasedShape::attributeExists(getSandwichAttribute())) // new, and stands for nothing yet
        return c_emptyStyleId;
    return static_cast<std::uint32_t>(getAttribute(getSandwichAttribute()).asInt());
}

void CIfcMeshShape::setSandwichId(std::uint32_t id)
{
    // The id is stored as an int and cast back in getSandwichId, so 4294967295 is kept as -1 and
    // comes back whole. Nobody is notified, unlike with CStylesAspect::setStyleId.
    setAttributeWithoutNotification(getSandwichAttribute(), static_cast<int>(id));
}

bool CIfcMeshShape::hasColorsOfBody() const
{
    // Without a recorded BodyMaterial there is nothing to compare, and the body counts as showing
    // its own colours. With one, the current sandwich must still be that material, and a style
    // source is needed to tell.
    const std::optional<unsigned> materialId = getUIntValue(MeshValue::BodyMaterial);
    return !materialId || BodyMaterial{*materialId, getUIntValue(MeshValue::BodyMaterialColor)}.isStill(
                              getSandwichId(), *getStyleSource());
}

std::optional<double> CIfcMeshShape::getValue(MeshValue key) const
{
    // A missing key gives nullopt, so callers can tell "not imported" from a value of 0. The
    // caller picks the getter that suits the type stored under the key.
    const auto found = m_values.find(static_cast<int>(key));
    return found == m_values.end() ? std::nullopt : std::optional(found->second.asDouble());
}

std::optional<unsigned> CIfcMeshShape::getUIntValue(MeshValue key) const
{
    const auto found = m_values.find(static_cast<int>(key));
    return found == m_values.end() ? std::nullopt : std::optional(found->second.asUInt());
}

std::optional<std::wstring> CIfcMeshShape::getStringValue(MeshValue key) const
{
    const auto found = m_values.find(static_cast<int>(key));
    return found == m_values.end() ? std::nullopt : std::optional(found->second.asString());
}

SPtr<const MbModel> CIfcMeshShape::findModel() const
{
    // A shape without a style source has no storage to ask, so it answers null instead of failing.
    return getStyleSource() ? getStyleSource()->getModelStorage().getModel(m_modelId) : nullptr;
}

SPtr<const MbModel> CIfcMeshShape::getModel() const
{
    SPtr<const MbModel> model = findModel();
    AEC_ASSERT(model);
    return model;
}

MbCube CIfcMeshShape::getLocalGabarit() const
{
    MbCube box;
    getModel()->AddYourGabaritMtr(box, getMatrix());
    return box;
}

SPtr<MbContour> CIfcMeshShape::getFootprintContour() const
{
    // The corners of the sides that a box can stand on. The rounding errors of a turned placement don't change a side.
    static constexpr std::array<int, 4> sides[] = {{0, 1, 2, 3}, {4, 5, 6, 7}, {0, 1, 5, 4},
                                                   {1, 2, 6, 5}, {2, 3, 7, 6}, {3, 0, 4, 7}};
    // The box is taken in the body's own coordinates and its corners are turned afterwards, so the
    // footprint turns with the placement instead of growing to an upright box round it.
    const MbCube box = getModel()->GetGabarit();
    const auto cornerOf = [&](int index) { return box.GetVertex(index) * getMatrix(); };
    // Corners 0 and 2 of a side lie opposite each other, so their sum is twice the height of its
    // middle. With vertices 0 to 3 at z 0 and 4 to 7 at 3000, the sums are 0, 6000 and 3000 for
    // each upright side, and the first side wins.
    const auto heightOf = [&](const auto& side) { return cornerOf(side[0]).z + cornerOf(side[2]).z; };
    const auto bottom = std::min_element(std::begin(sides), std::end(sides),
                                         [&](const auto& a, const auto& b) { return heightOf(a) < heightOf(b); });

    // Each row of the table goes round its side, which keeps the outline from crossing itself.
    // Dropping z gives the projection on the plan when the side is tilted.
    std::vector<MbCartPoint> corners;
    for (const int index : *bottom)
        corners.emplace_back(cornerOf(index).x, cornerOf(index).y);
    return MbContour::Polyline(corners, true);
}

bool CIfcMeshShape::isSameType(const IModelObject& other) const
{
    // The stored model alone decides. Kind, class name and values may differ, and two shapes that
    // both hold NoModelId match as well.
    const auto* shape = shapeCast<CIfcMeshShape>(&other);
    return shape && m_modelId == shape->m_modelId;
}

void CIfcMeshShape::setAttributes(const AttributeMap& attributes)
{
    AttributeMap own; // without the materials of other kinds
    // The base class is asked whether it knows the translated code, because the override would
    // also let through the sandwich codes of other kinds. If the kind's code and the mesh shape's
    // own code for one attribute both come in, the later one in the map wins.
    for (const auto& [code, value] : attributes)
        if (const CEnumAttribute known = translateAttribute(m_representedType, code);
            CLevelBasedShape::attributeExists(known))
            own.insert_or_assign(known, value);
    CLevelBasedShape::setAttributes(own);
}

bool CIfcMeshShape::attributeExists(CEnumAttribute attribute) const
{
    const CEnumAttribute own = translateAttribute(m_representedType, attribute);
    // The range relies on the order of eAttribute: the wall's code must stay first and the common
    // one last, with the other sandwich codes between them. These exist for callers even when the
    // base class holds no value.
    return CLevelBasedShape::attributeExists(own) ||
           (own >= eAttribute::IFCMeshShapeWallSandwich && own <= eAttribute::IFCMeshShapeSandwich);
}

CValue CIfcMeshShape::getAttribute(CEnumAttribute attribute) const
{
    return CLevelBasedShape::getAttribute(translateAttribute(m_representedType, attribute));
}

void CIfcMeshShape::setAttributeAndNotify(CEnumAttribute attribute, const CValue& value)
{
    CLevelBasedShape::setAttributeAndNotify(translateAttribute(m_representedType, attribute), value);
}

void CIfcMeshShape::setAttributeWithoutNotification(CEnumAttribute attribute, const CValue& value)
{
    CLevelBasedShape::setAttributeWithoutNotification(translateAttribute(m_representedType, attribute), value);
}

bool CIfcMeshShape::isEqualData(const IModelObject& other) const
{
    const auto isSameValue = [](const Values::value_type& a, const Values::value_type& b) {
        // Values must agree in type as well as key, so an integer 3 and a real 3.0 differ. Only
        // reals get a tolerance: volumes of 12.50 and 12.55 are equal, areas with the same
        // difference are not.
        if (a.first != b.first || a.second.getTypeId() != b.second.getTypeId())
            return false;
        if (a.second.getTypeId() != eValueType::Real)
            return a.second == b.second;
        const double tolerance = a.first == int(MeshValue::Volume) ? 0.1
                                 : a.first == int(MeshValue::Area) ? 0.001
                                                                   : 1e-5;
        return aecmath::isEqual(a.second.asDouble(), b.second.asDouble(), tolerance);
    };
    const auto* shape = shapeCast<CIfcMeshShape>(&other);
    // With both end iterators given, std::equal also fails when one map has more entries than the
    // other.
    return shape &&
           std::equal(m_values.begin(), m_values.end(), shape->m_values.begin(), shape->m_values.end(), isSameValue) &&
           m_ports == shape->m_ports && CStyleAspect::isEqualData(other);
}

bool CIfcMeshShape::isEqualIds(const IModelObject& other) const
{
    const auto* shape = shapeCast<CIfcMeshShape>(&other);
    // The kind and the model are compared here and not among the values in isEqualData, so a
    // caller who wants full equality needs both methods.
    return shape && m_representedType == shape->m_representedType && m_modelId == shape->m_modelId &&
           CStyleAspect::isEqualIds(other);
}

void CIfcMeshShape::copyDataTo(CIfcMeshShape& target) const
{
    target.m_values = m_values;
    target.m_ports = m_ports;
    // Set before the bases copy, so that an attribute they set through the target's overrides is
    // translated for the right kind. The body isn't duplicated: both objects refer to one stored
    // model.
    target.m_representedType = m_representedType;
    target.m_modelId = m_modelId;
    CStyleAspect::copyDataTo(target);
}

void CIfcMeshShape::setStyleId(eStyleType styleType, std::uint32_t id)
{
    // A mesh shape has no other style, so asking for one is an error of the caller.
    AEC_ASSERT(styleType == eStyleType::eSandwiches);
    setSandwichId(id);
}

std::uint32_t CIfcMeshShape::getStyleId(eStyleType styleType) const
{
    AEC_ASSERT(styleType == eStyleType::eSandwiches);
    return getSandwichId();
}

std::map<eStyleType, std::uint32_t> CIfcMeshShape::getStyles() const
{
    // There is one entry even when no sandwich is set; it then holds c_emptyStyleId.
    // CStylesAspect::isEqualIds compares this map, which makes the sandwich count as an id.
    return {{eStyleType::eSandwiches, getSandwichId()}};
}

} // namespace aec::drawing
