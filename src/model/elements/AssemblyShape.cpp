/*
 * Shows an assembly by an id that is kept as an attribute, and asks the assembly source for its
 * name, box, content and mark. These reads go through getResolvedAssemblyId, which turns a null
 * source or an unknown id into nil, so that they fall back to empty results. The attribute
 * overrides divert the mark: it is read from the assembly, and an attempt to set it fails.
 */
#include "model/elements/AssemblyShape.h"

#include "aecmath/Precise.h"
#include "hostapi/IAssemblySource.h"

namespace aec::drawing {

namespace {

void checkThatNoMarkIsSet(bool isMark)
{
    if (isMark)
        AEC_FAIL("Can't assign marks directly through the shape.");
}

} // namespace

CAssemblyShape::CAssemblyShape(const ObjectHost& host, const IAssemblySource* assemblies)
    : CShapeClass(host), m_assemblies(assemblies)
{
    // The placement has to agree with the angle attributes from the start, and the base that holds
    // both is complete only now.
    c_assemblyAngles.updatePlacementFromAttributes(*this);
}

std::unique_ptr<CAssemblyShape> CAssemblyShape::makeNew() const
{
    // The new shape shares the host and the source but takes over none of this one's attributes.
    return std::make_unique<CAssemblyShape>(getHost(), m_assemblies);
}

// --- The assembly

Guid CAssemblyShape::getAssemblyId() const
{
    return guidFromWString(getAttribute(eAttribute::AssemblyShapeAssemblyId).asString());
}

void CAssemblyShape::setAssemblyId(const Guid& id)
{
    setAttributeAndNotify(eAttribute::AssemblyShapeAssemblyId, guidToWString(id));
}

Guid CAssemblyShape::getResolvedAssemblyId() const
{
    const Guid id = getAssemblyId();
    // The id is looked up on each call, so an instance whose assembly enters the source later
    // resolves from then on without being touched.
    return m_assemblies && m_assemblies->contains(id) ? id : Guid();
}

std::wstring CAssemblyShape::getAssemblyName() const
{
    const Guid id = getResolvedAssemblyId();
    // An id that isn't nil implies a source, so m_assemblies needs no test of its own here or in
    // the methods below.
    return isNilGuid(id) ? std::wstring() : m_assemblies->get(id).getName();
}

MbCube CAssemblyShape::getAssemblyBox() const
{
    const Guid id = getResolvedAssemblyId();
    return isNilGuid(id) ? MbCube() : m_assemblies->get(id).getBox();
}

bool CAssemblyShape::isEmpty() const
{
    const Guid id = getResolvedAssemblyId();
    return isNilGuid(id) || m_assemblies->get(id).isEmpty();
}

bool CAssemblyShape::isUpright() const
{
    // The first angle may have any value; only the other two tilt the assembly. An empty instance
    // doesn't count as upright.
    const auto isZero = [&](eAttribute angle) { return aecmath::isEqual(getAttribute(angle).asDouble(), 0); };
    return !isEmpty() && isZero(eAttribute::AssemblyShapeSecondAngle) && isZero(eAttribute::AssemblyShapeThirdAngle);
}

// --- Attributes

AttributeMap CAssemblyShape::getAttributes() const
{
    AttributeMap attributes = CShapeClass::getAttributes();
    // With the mark left in, passing this map to setAttributes of another instance would fail.
    attributes.erase(getAttrTypeMark());
    return attributes;
}

CValue CAssemblyShape::getAttribute(CEnumAttribute attribute) const
{
    if (attribute != getAttrTypeMark())
        return CShapeClass::getAttribute(attribute);
    const Guid id = getResolvedAssemblyId();
    return isNilGuid(id) ? std::wstring() : m_assemblies->get(id).getMark();
}

void CAssemblyShape::setAttributes(const AttributeMap& attributes)
{
    checkThatNoMarkIsSet(attributes.contains(getAttrTypeMark())); // before anything changes
    CShapeClass::setAttributes(attributes);
}

void CAssemblyShape::setAttributeAndNotify(CEnumAttribute attribute, const CValue& value)
{
    checkThatNoMarkIsSet(attribute == getAttrTypeMark());
    CShapeClass::setAttributeAndNotify(attribute, value);
}

void CAssemblyShape::setAttributeWithoutNotification(CEnumAttribute attribute, const CValue& value)
{
    checkThatNoMarkIsSet(attribute == getAttrTypeMark());
    CShapeClass::setAttributeWithoutNotification(attribute, value);
}

AttributeSet CAssemblyShape::getConditionalAttributesA() const
{
    AttributeSet attributes = CShapeClass::getConditionalAttributesA();
    attributes.insert(getAttrTypeMark());
    return attributes;
}

AttributeSet CAssemblyShape::getConditionalAttributesB() const
{
    // The mark is in this set only while no assembly is found, when getAttribute has just an empty
    // text for it.
    return isNilGuid(getResolvedAssemblyId()) ? AttributeSet{getAttrTypeMark()} : AttributeSet();
}

// --- Comparing

bool CAssemblyShape::isSameType(const IModelObject& other) const
{
    const auto* instance = shapeCast<CAssemblyShape>(&other);
    // Two instances whose assemblies are both missing count as the same type, even if their stored
    // ids differ, since both resolve to nil.
    return instance && getResolvedAssemblyId() == instance->getResolvedAssemblyId();
}

bool CAssemblyShape::isEqualIds(const IModelObject& other) const
{
    return isSameType(other) && CShapeClass::isEqualIds(other);
}

} // namespace aec::drawing
