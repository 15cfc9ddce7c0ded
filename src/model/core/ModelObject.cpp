/*
 * Holds the attributes, user attributes, identity and owned ids of a model object. Copies share
 * the attribute map until one of them changes it through write(). setAttribute and the single
 * resets check the code against the host's description map and notify nobody, while
 * setAttributeAndNotify skips that check and calls onAttributeChanged. With a user attribute
 * registry, the object enters itself there when it is built and leaves in the destructor.
 */
#include "model/core/ModelObject.h"

#include "base/Assertion.h"
#include "hostapi/IAttributeDescriptionMap.h"
#include "hostapi/IUserAttributeRegistry.h"
#include "values/Value.h"

namespace aec {

namespace {

// Names the attribute that the host's map lacks.
void assertHas(const IAttributeDescriptionMap& attributes, CEnumAttribute attribute)
{
    // Calls the failure function directly so that the message can carry the code: for code 12 it
    // ends in "has(attr): 12".
    if (!attributes.has(attribute))
        detail::assertionFailed(
            ("m_pAttributeDescriptionMap->has(attr): " + std::to_string(attribute.getCode())).c_str(), AEC_SOURCE_NAME,
            __LINE__);
}

} // namespace

CModelObject::CModelObject(const ObjectHost& host)
    : m_pStyleSource(host.styleSource),
      m_pAttributeDescriptionMap(host.attributeDescriptionMap),
      m_pUserAttributeRegistry(host.userAttributeRegistry)
{
    // A host may come without a registry. Derived parts of the object don't exist yet at this
    // point, so during the call virtual functions resolve to this class.
    if (m_pUserAttributeRegistry)
        m_pUserAttributeRegistry->registerContainer(this);
}

CModelObject::CModelObject(const CModelObject& other)
    : IModelObject(other),
      m_pStyleSource(other.m_pStyleSource),
      m_pAttributeDescriptionMap(other.m_pAttributeDescriptionMap),
      m_pUserAttributeRegistry(other.m_pUserAttributeRegistry),
      m_attributes(other.m_attributes),
      m_userAttributes(other.m_userAttributes),
      m_id(other.m_id),
      m_ownedIds(other.m_ownedIds)
{
    // The copy is an object of its own at another address, and its destructor will unregister it,
    // so it must register too.
    if (m_pUserAttributeRegistry)
        m_pUserAttributeRegistry->registerContainer(this);
}

CModelObject& CModelObject::operator=(const CModelObject& other)
{
    // The registry pointer isn't taken over: this object is entered in its own registry and must
    // leave that same one in the destructor.
    m_pAttributeDescriptionMap = other.m_pAttributeDescriptionMap;
    m_attributes = other.m_attributes;
    m_userAttributes = other.m_userAttributes;
    m_id = other.m_id;
    m_ownedIds = other.m_ownedIds;
    return *this;
}

CModelObject::~CModelObject()
{
    if (m_pUserAttributeRegistry)
        m_pUserAttributeRegistry->unregisterContainer(this);
}

void CModelObject::copyDataTo(CModelObject& target) const
{
    // Identity and owned ids stay those of the target, and onAttributeChanged isn't called.
    target.m_attributes = m_attributes;
    target.m_userAttributes = m_userAttributes;
}

bool CModelObject::isEqual(const IModelObject& other) const
{
    // Derived classes extend the two halves, as CLevelBasedShape does, and this comparison
    // follows.
    return isEqualData(other) && isEqualIds(other);
}

bool CModelObject::isEqualIgnoringIds(const IModelObject& other) const
{
    return isEqualData(other);
}

bool CModelObject::isEqualData(const IModelObject& other) const
{
    // Owned ids count only by their number here: {5, 6} and {8, 9} agree, and isEqualIds tells
    // them apart. m_attributes takes no part, so a derived class has to compare the values that
    // matter to it.
    const auto* object = dynamic_cast<const CModelObject*>(&other);
    return object && getTypeCode() == other.getTypeCode() && m_userAttributes == object->m_userAttributes &&
           m_ownedIds.size() == object->m_ownedIds.size();
}

bool CModelObject::isEqualIds(const IModelObject& other) const
{
    return getTypeCode() == other.getTypeCode() && m_ownedIds == other.getOwnedIds();
}

bool CModelObject::hasSameValues(const IModelObject& other, std::initializer_list<eAttribute> attributes) const
{
    // Stops at the first difference. Both objects should hold the codes, since getAttribute of
    // this class throws for an absent one.
    return std::all_of(attributes.begin(), attributes.end(),
                       [&](eAttribute code) { return getAttribute(code) == other.getAttribute(code); });
}

bool CModelObject::isSameType(const IModelObject& other) const
{
    return getTypeCode() == other.getTypeCode();
}

void CModelObject::setAttributes(const AttributeMap& attributes)
{
    // Codes that the object lacks are passed over, not added: on {1: a, 2: b} the map {2: c, 9: d}
    // changes 2 and notifies once.
    for (const auto& [code, value] : attributes)
        if (attributeExists(code) && getAttribute(code) != value) // a wall would lose its joints
            setAttributeAndNotify(code, value);
}

bool CModelObject::canSetAttributes(const AttributeMap&) const
{
    // setAttributes doesn't ask this, so a caller who wants the answer has to ask first.
    return true;
}

void CModelObject::resetAttributes(const AttributeSet& attributes)
{
    // Collected first and set in one call, so that overrides of setAttributes take part and values
    // that are already initial cause no notification.
    AttributeMap initialValues;
    for (const CEnumAttribute code : attributes)
        if (m_attributes->contains(code) && m_pAttributeDescriptionMap->has(code)) // others follow from the style
            initialValues.emplace(code, m_pAttributeDescriptionMap->getInitialValue(code));
    if (!initialValues.empty())
        setAttributes(initialValues);
}

void CModelObject::setIdentity(std::uint32_t itemId, const common::COrdinalId& ordinalId, const Guid& guid)
{
    // The constructor takes the guid before the ordinal id, the other way round from this
    // function.
    m_id = ObjectIdentity(itemId, guid, ordinalId);
}

void CModelObject::addOwnedId(std::uint32_t id)
{
    AEC_ASSERT(id != ReservedItemId::ItemNoName);
    // Compares with the present identity, so an id given later by setIdentity isn't checked
    // against the ids already owned.
    AEC_ASSERT(id != m_id);
    m_ownedIds.insert(id);
}

void CModelObject::setOwnedIds(const CItemIdSet& ids)
{
    AEC_ASSERT(!ids.has(m_id));
    m_ownedIds = ids;
}

void CModelObject::removeOwnedId(std::uint32_t id)
{
    AEC_ASSERT(id != ReservedItemId::ItemNoName);
    // An id that isn't owned changes nothing.
    m_ownedIds.erase(id);
}

AttributeMap CModelObject::getAttributes() const
{
    // A copy of the whole map, which later changes to the object don't touch.
    return *m_attributes;
}

bool CModelObject::attributeExists(CEnumAttribute attribute) const
{
    return m_attributes->contains(attribute);
}

CValue CModelObject::getAttribute(CEnumAttribute attribute) const
{
    return getAttributeValueFromMap(*m_attributes, attribute);
}

void CModelObject::setAttribute(CEnumAttribute attr, const CValue& value)
{
    assertHas(*m_pAttributeDescriptionMap, attr);
    // Adds the code if the object lacks it, unlike setAttributes.
    m_attributes.write().insert_or_assign(attr, value);
}

void CModelObject::resetAttribute(CEnumAttribute attr)
{
    assertHas(*m_pAttributeDescriptionMap, attr);
    // Takes the initial value, which the description map keeps apart from the default value that
    // resetAttributeToDefault takes.
    m_attributes.write().insert_or_assign(attr, m_pAttributeDescriptionMap->getInitialValue(attr));
}

void CModelObject::resetAttributeToDefault(CEnumAttribute attr)
{
    assertHas(*m_pAttributeDescriptionMap, attr);
    m_attributes.write().insert_or_assign(attr, m_pAttributeDescriptionMap->getDefaultValue(attr));
}

void CModelObject::setAttributeAndNotify(CEnumAttribute attribute, const CValue& value)
{
    // Stored before the call, so that onAttributeChanged reads the new value. It is called even
    // when the value is the same as before; setAttributes filters those out.
    m_attributes.write().insert_or_assign(attribute, value);
    onAttributeChanged(attribute);
}

void CModelObject::setAttributeWithoutNotification(CEnumAttribute attribute, const CValue& value)
{
    m_attributes.write().insert_or_assign(attribute, value);
}

void CModelObject::removeAttribute(CEnumAttribute attribute)
{
    // Asked first because write() would copy a shared map even if there were nothing to erase.
    if (attributeExists(attribute))
        m_attributes.write().erase(attribute);
}

void CModelObject::setUserAttributes(const UserAttributeMap& attributes)
{
    // User attributes go by guid and live apart from m_attributes, so this doesn't call
    // onAttributeChanged.
    m_userAttributes.setUserAttributes(attributes);
}

UserAttributeMap CModelObject::getUserAttributes() const
{
    return m_userAttributes.getUserAttributes();
}

bool CModelObject::hasUserAttribute(const Guid& id, const IUserAttributeRegistry& registry) const
{
    // Uses the registry that the caller passes, not the one in m_pUserAttributeRegistry.
    return m_userAttributes.hasUserAttribute(id, registry);
}

UserAttributeValue CModelObject::getUserAttribute(const Guid& id, const IUserAttributeRegistry& registry) const
{
    return m_userAttributes.getUserAttribute(id, registry);
}

void CModelObject::setUserAttribute(const Guid& id, const UserAttributeValue& value)
{
    m_userAttributes.setUserAttribute(id, value);
}

bool CModelObject::removeUserAttribute(const Guid& id)
{
    return m_userAttributes.removeUserAttribute(id);
}

} // namespace aec
