/*
 * Holds what the conversions share: points and directions, property values and the choice of a
 * level. On export, makeCoordinates rounds the numbers and looks them up in a table of the
 * context, so that equal points are one entity in the file. On import, getCoordinates and
 * getRatios check an entity before its numbers are used; lengths then go through the measure
 * factors, while directions have no unit. The level of a product is sought from its own storey
 * down to the lowest level that the provider has.
 */
#include "convert/core/IfcCommonAlgo.h"

#include "aecmath/Precise.h"
#include "base/Assertion.h"
#include "convert/core/IfcImportContext.h"
#include "convert/core/IfcImportError.h"
#include "convert/core/IfcObjectRelations.h"
#include "convert/core/ProjectExportContext.h"
#include "ifc2x3/IfcAxis1Placement.h"
#include "ifc2x3/IfcBooleanResult.h"
#include "ifc2x3/IfcBuildingStorey.h"
#include "ifc2x3/IfcCartesianPoint.h"
#include "ifc2x3/IfcDirection.h"
#include "ifc2x3/IfcElement.h"
#include "ifc2x3/IfcProperty.h"
#include "ifc2x3/IfcPropertyEnumeratedValue.h"
#include "ifc2x3/IfcPropertySet.h"
#include "ifc2x3/IfcPropertySingleValue.h"
#include "ifc2x3/IfcRepresentation.h"
#include "ifc2x3/IfcSweptAreaSolid.h"
#include "ifc2x3/IfcVector.h"
#include "model/core/ObjectSet.h"
#include "model/elements/Level.h"
#include "model/storage/IObjectProvider.h"

#include <cmath>
#include <set>

namespace aec::ifc {

namespace {

// Noise in the last digits makes files large and equal points different. But the ends of walls that meet have to be
// found equal again, within a millionth of a millimetre: points are rounded to a hundredth of that, and directions so
// finely that they lead no farther astray within a building.
constexpr double c_pointSteps = 1e8, c_directionSteps = 1e12;

double roundTo(double value, double steps)
{
    // With the steps of points, 0.30000000000000004 becomes 30000000 steps and then 0.3. From 1e15
    // steps on, which is 1e7 for a point and 1000 for a direction, the value stays as it is. So do
    // infinity and NaN, for which the comparison is false.
    const double scaled = value * steps;
    return std::abs(scaled) < 1e15 ? std::round(scaled) / steps + 0.0 : value; // + 0.0 makes -0 a plain 0
}

// Gives the one entity that stands for these numbers and creates it at first use. Callers share
// the result and must not change it, or every other place that refers to it would change as well.
template <class Entity, class Numbers>
std::shared_ptr<Entity> makeCoordinates(CProjectExportContext& context, Numbers Entity::*member, double steps,
                                        std::initializer_list<double> values)
{
    // The count is part of the key, and numbers that aren't given stay 0. Without the count, the
    // plane point (1, 2) and the space point (1, 2, 0) would be taken for the same entity.
    CCoordinatesTable::Key key{{}, Entity::s_class, values.size()};
    std::transform(values.begin(), values.end(), key.numbers.begin(),
                   [steps](double value) { return roundTo(value, steps); });
    // This is a reference into the table, so the assignment below is what records a new entity.
    // The cast at the end relies on the class in the key: an entry found under it was made as the
    // same type.
    std::shared_ptr<IfcPPEntity>& place = context.getCoordinates()[key];
    if (!place) {
        auto entity = context.insertEntity<Entity>();
        for (size_t i = 0; i < values.size(); ++i)
            ((*entity).*member).push_back(key.numbers[i]);
        place = std::move(entity);
    }
    return std::static_pointer_cast<Entity>(place);
}

} // namespace

// The numbers are written as they come, without a factor for units.
std::shared_ptr<IfcCartesianPoint> makeIfcCartesianPoint3D(CProjectExportContext& context, const MbCartPoint3D& point)
{
    return makeCoordinates(context, &IfcCartesianPoint::m_Coordinates, c_pointSteps, {point.x, point.y, point.z});
}

std::shared_ptr<IfcCartesianPoint> makeIfcCartesianPoint2D(CProjectExportContext& context, const MbCartPoint& point)
{
    return makeCoordinates(context, &IfcCartesianPoint::m_Coordinates, c_pointSteps, {point.x, point.y});
}

// Ratios are rounded but not brought to unit length: (3, 4, 0) is written like that and is another
// entity than (0.6, 0.8, 0).
std::shared_ptr<IfcDirection> makeIfcDirection3D(CProjectExportContext& context, const MbVector3D& direction)
{
    return makeCoordinates(context, &IfcDirection::m_DirectionRatios, c_directionSteps,
                           {direction.x, direction.y, direction.z});
}

std::shared_ptr<IfcDirection> makeIfcDirection2D(CProjectExportContext& context, const MbVector& direction)
{
    return makeCoordinates(context, &IfcDirection::m_DirectionRatios, c_directionSteps, {direction.x, direction.y});
}

namespace {

// The numbers of a point or direction. Files mix up plane and space: a third number may be missing or too much.
const auto& getCoordinates(const std::shared_ptr<IfcCartesianPoint>& point)
{
    // Without an entity there is no class name or number for the log, hence the plain exception
    // here and the macro below. The result is a reference into the point and lasts no longer than
    // it.
    if (!point)
        AEC_THROW(IfcImportException, L"Point is missing");
    if (point->m_Coordinates.size() < 2)
        IFC_IMPORT_THROW(*point, L"Wrong point dimension");
    return point->m_Coordinates;
}

const auto& getRatios(const std::shared_ptr<IfcDirection>& direction)
{
    if (!direction)
        AEC_THROW(IfcImportException, L"Direction is missing");
    if (direction->m_DirectionRatios.size() < 2)
        IFC_IMPORT_THROW(*direction, L"Wrong direction dimension");
    return direction->m_DirectionRatios;
}

} // namespace

// A plane point gets a height of 0. A coordinate that is out of range in millimetres makes the
// factors throw.
MbCartPoint3D makePoint3D(const std::shared_ptr<IfcCartesianPoint>& point, const CIfcMeasureFactorsProvider& factors)
{
    const auto& p = getCoordinates(point);
    return {factors.toMillimetres(p[0]), factors.toMillimetres(p[1]), p.size() > 2 ? factors.toMillimetres(p[2]) : 0};
}

MbCartPoint makePoint2D(const std::shared_ptr<IfcCartesianPoint>& point, const CIfcMeasureFactorsProvider& factors)
{
    const auto& p = getCoordinates(point);
    return {factors.toMillimetres(p[0]), factors.toMillimetres(p[1])};
}

// Only the way counts, not the length of the ratios: (0, 3, 4) gives (0, 0.6, 0.8).
MbVector3D makeVector3D(const std::shared_ptr<IfcDirection>& direction)
{
    const auto& ratios = getRatios(direction);
    MbVector3D vector(ratios[0], ratios[1], ratios.size() > 2 ? ratios[2] : 0);
    vector.Normalize();
    return vector;
}

MbVector makeVector2D(const std::shared_ptr<IfcDirection>& direction)
{
    const auto& ratios = getRatios(direction);
    MbVector vector(ratios[0], ratios[1]);
    vector.Normalize();
    return vector;
}

MbDirection makeDirection2D(const std::shared_ptr<IfcDirection>& direction)
{
    const auto& ratios = getRatios(direction);
    return MbDirection(ratios[0], ratios[1]);
}

// The length comes from the magnitude alone. With metres in the file, an orientation of (0, 0, 2)
// and a magnitude of 3 give (0, 0, 3000), not twice that.
MbVector3D convertVector3D(const IfcVector& vector, const CIfcMeasureFactorsProvider& factors)
{
    return makeVector3D(vector.m_Orientation) * factors.getLength(vector.m_Magnitude);
}

MbVector convertVector2D(const IfcVector& vector, const CIfcMeasureFactorsProvider& factors)
{
    return makeVector2D(vector.m_Orientation) * factors.getLength(vector.m_Magnitude);
}

MbAxis3D convertAxis1Placement(const IfcAxis1Placement& placement, const CIfcMeasureFactorsProvider& factors)
{
    return {makePoint3D(placement.m_Location, factors),
            placement.m_Axis ? makeVector3D(placement.m_Axis) : MbVector3D::zAxis};
}

// Of several properties with the name the first is taken. Those without a name are skipped, and
// null means that none matches.
std::shared_ptr<IfcProperty> findPropertyByName(const std::vector<std::shared_ptr<IfcProperty>>& properties,
                                                std::wstring_view name)
{
    for (const auto& property : properties)
        if (property->m_Name != nullptr && textOf(property->m_Name) == name)
            return property;
    return nullptr;
}

// Throws unless the property holds a single value that is set, so callers may dereference the
// result. It refers to the pointer within the property and must not outlive it.
const IfcValue& getIfcPropertySingleValue(const IfcProperty& property)
{
    const auto* single = dynamic_cast<const IfcPropertySingleValue*>(&property);
    if (!single)
        IFC_IMPORT_THROW(property, L"Unexpected property type");
    if (!single->m_NominalValue)
        IFC_IMPORT_THROW(property, L"Invalid nominal value");
    return single->m_NominalValue;
}

// The class has to be exactly the given one, as the enum values are compared: a type derived from
// it is refused too.
const IfcPPObject& getPropertyObject(const IfcProperty& property, IfcPPEntityEnum valueClass)
{
    const IfcValue& value = getIfcPropertySingleValue(property);
    if (value->m_entity_enum != valueClass)
        IFC_IMPORT_THROW(property, L"Unexpected property type");
    return *value;
}

// An enumeration gives its labels that aren't empty and silently drops other values, so the list
// may be empty. Any other property is read as one label.
std::vector<std::wstring> getPropertyTexts(const IfcProperty& property)
{
    const auto* enumerated = dynamic_cast<const IfcPropertyEnumeratedValue*>(&property);
    if (!enumerated)
        return {getPropertyValue<IfcLabel>(property).m_value};
    std::vector<std::wstring> texts;
    for (const IfcValue& value : enumerated->m_EnumerationValues)
        if (const auto label = std::dynamic_pointer_cast<IfcLabel>(value); label && !label->m_value.empty())
            texts.push_back(label->m_value);
    return texts;
}

// A missing set, a missing property and a value that is neither label nor text all give an empty
// mark, the same as a mark that is empty in the file.
std::wstring importMark(const IfcObject& object)
{
    const auto set = findPropertySetByName(object, L"Identity Data");
    const auto mark = set ? findPropertyByName(set->m_HasProperties, L"Mark") : nullptr;
    const auto single = std::dynamic_pointer_cast<IfcPropertySingleValue>(mark);
    if (!single)
        return {};
    if (const auto label = std::dynamic_pointer_cast<IfcLabel>(single->m_NominalValue))
        return label->m_value;
    if (const auto text = std::dynamic_pointer_cast<IfcText>(single->m_NominalValue))
        return text->m_value;
    return {};
}

// Follows the first operands down to the solid that everything else is combined with: for (A - B)
// - C it passes A - B and arrives at A. Null when the chain ends in something else.
std::shared_ptr<IfcSweptAreaSolid> getFirstSweptAreaSolid(const IfcBooleanResult& result)
{
    std::set<const IfcBooleanResult*> visited;
    // A broken file may have a result that is its own operand at some depth. The set ends the loop
    // when one comes up again.
    for (const IfcBooleanResult* boolean = &result; boolean && visited.insert(boolean).second;) {
        const IfcBooleanOperand& operand = boolean->m_FirstOperand;
        if (auto solid = std::dynamic_pointer_cast<IfcSweptAreaSolid>(operand))
            return solid;
        boolean = dynamic_cast<const IfcBooleanResult*>(operand.get());
    }
    return nullptr;
}

bool isSweptSolidBody(const IfcRepresentation& representation)
{
    return representation.m_Items.size() == 1 && textOf(representation.m_RepresentationIdentifier) == L"Body" &&
           textOf(representation.m_RepresentationType) == L"SweptSolid";
}

// The objects are filtered by type code, which is why the cast isn't checked. Throws when there is
// no level, so callers always get one.
const drawing::CLevel& getLevelWithMinimumHeight(const IObjectProvider& provider)
{
    const drawing::CLevel* lowest = nullptr;
    for (const IModelObject* object : CObjectSet(provider, CObjectSet::Content::All, {drawing::CLevel::c_typeCode})) {
        const auto* level = shapeCast<drawing::CLevel>(object);
        if (!lowest || aecmath::MetricPrecise(level->getElevation()) < lowest->getElevation())
            lowest = level;
    }
    if (!lowest)
        AEC_THROW(IfcImportException, L"There is no any levels in the source");
    return *lowest;
}

const drawing::CLevel& getLowestImportedLevel(const CIfcImportContext& context, const IObjectProvider& provider)
{
    // The level noted in the context may not be found in this provider; then the lowest that it
    // has takes its place.
    const auto* level = shapeCast<drawing::CLevel>(provider.get(context.getLowestLevelId()));
    return level ? *level : getLevelWithMinimumHeight(provider);
}

// An element is asked for the storey it belongs to, any other product for the storey it is a part
// of. Without a storey, or when no level was imported for it, the lowest level serves, so this
// throws only if there is none at all.
const drawing::CLevel& getTuvelLevel(const IfcProduct& product, const CIfcImportContext& context,
                                     const IObjectProvider& provider)
{
    const auto* element = dynamic_cast<const IfcElement*>(&product);
    const auto storey = element ? getStoreyOfElement(*element) : getDecomposingStorey(product);
    const auto* level =
        storey ? shapeCast<drawing::CLevel>(provider.get(context.getObjectId(storey->m_entity_id))) : nullptr;
    return level ? *level : getLowestImportedLevel(context, provider);
}

} // namespace aec::ifc
