#pragma once

#include "model/core/Attribute.h"
#include "model/core/CopyOnWrite.h"
#include "model/core/IdMap.h"
#include "model/core/ItemIdSet.h"
#include "model/core/ObjectIdentity.h"
#include "model/core/ShapeTypes.h"
#include "model/core/UserAttributeContainer.h"

#include <cstddef>
#include <memory>
#include <typeinfo>

namespace aec {

class IAecStyleSource;
class IAttributeDescriptionMap;
class IConstShapeVisitor;
class IShapeVisitor;

// What a host gives to each object that it makes. Nothing of it is owned, all of it outlives the object.
struct ObjectHost
{
    IAecStyleSource* styleSource = nullptr;
    IAttributeDescriptionMap* attributeDescriptionMap = nullptr; // that of the object's class
    IUserAttributeRegistry* userAttributeRegistry = nullptr;     // may be null
};

class ITuvelTypedEntity
{
public:
    virtual ~ITuvelTypedEntity() = default;
    virtual TypeCode getTypeCode() const = 0;
};

class IAttributeContainer
{
public:
    virtual ~IAttributeContainer() = default;

    virtual AttributeMap getAttributes() const = 0;
    virtual bool attributeExists(CEnumAttribute attribute) const = 0;
    virtual CValue getAttribute(CEnumAttribute attribute) const = 0; // throws AecException when there is none

    // For attributes that the host describes. Resetting takes the host's initial or default value.
    virtual void setAttribute(CEnumAttribute attribute, const CValue& value) = 0;
    virtual void resetAttribute(CEnumAttribute attribute) = 0;
    virtual void resetAttributeToDefault(CEnumAttribute attribute) = 0;

    // Any attribute. The object may recompute what depends on it.
    virtual void setAttributeAndNotify(CEnumAttribute attribute, const CValue& value) = 0;
    virtual void setAttributeWithoutNotification(CEnumAttribute attribute, const CValue& value) = 0;
};

// An object of the building model. The model changes only through transactions: an object that a provider hands out is
// never changed in place.
class IModelObject : public ITuvelTypedEntity, public IUserAttributeContainer, public IAttributeContainer
{
public:
    virtual Guid getTypeGuid() const = 0;
    virtual const TypeList& getTypeList() const = 0;
    // The object when its type list holds the code, otherwise null. See shapeCast.
    const IModelObject* castTo(TypeCode code) const { return getTypeList().has(code) ? this : nullptr; }
    IModelObject* castTo(TypeCode code) { return getTypeList().has(code) ? this : nullptr; }

    // Equal in what they are, and in their ids: level, styles, owned objects. Neither compares the identities.
    virtual bool isEqual(const IModelObject& other) const = 0;
    virtual bool isEqualIgnoringIds(const IModelObject& other) const = 0;
    virtual bool isSameType(const IModelObject& other) const = 0;

    // Copies go on asking the host of the original for styles and attributes, so none may get into another project.
    virtual std::unique_ptr<IModelObject> clone() const = 0;     // with its identity
    virtual std::unique_ptr<IModelObject> cloneData() const = 0; // a new object without identity
    virtual void assign(const IModelObject& source) = 0;         // std::bad_cast for another class

    virtual void accept(IConstShapeVisitor& visitor) const = 0;
    virtual void accept(IShapeVisitor& visitor) = 0;

    // Whether the object has no sound geometry in its present state.
    virtual bool isDegenerate() const = 0;

    // Sets those that the object has and leaves out the others.
    virtual void setAttributes(const AttributeMap& attributes) = 0;
    virtual bool canSetAttributes(const AttributeMap& attributes) const = 0;
    virtual void resetAttributes(const AttributeSet& attributes) = 0;

    // Attributes that, as the object stands, can't be edited (A), have no effect (B) or aren't shown (C).
    virtual AttributeSet getConditionalAttributesA() const = 0;
    virtual AttributeSet getConditionalAttributesB() const = 0;
    virtual AttributeSet getConditionalAttributesC() const = 0;

    virtual IAecStyleSource* getStyleSource() const = 0;

    virtual const ObjectIdentity& getId() const = 0;
    virtual void setIdentity(std::uint32_t itemId, const common::COrdinalId& ordinalId, const Guid& guid) = 0;
    Guid getGuid() const { return getId().getGuid(); }
    const common::COrdinalId& getOrdinalId() const { return getId().getOrdinalId(); }

    // The objects that belong to this one, never itself.
    virtual const CItemIdSet& getOwnedIds() const = 0;
    virtual void addOwnedId(std::uint32_t id) = 0;
    virtual void setOwnedIds(const CItemIdSet& ids) = 0;
    virtual void removeOwnedId(std::uint32_t id) = 0;

    // What the object hangs on, as a pipe on its route and a window in its wall: it goes where they go, and can't be
    // without them. Nothing for one that stands by itself. Providers find it through them.
    virtual CItemIdSet getCarrierIds() const = 0;
    // Names others where the object names those of the map, and forgets all that the map doesn't name: so copies know
    // each other. A class that names objects adds them here, and those that it hangs on above; copying, moving and
    // removing need no more.
    virtual void remapIds(const IdMap& ids) = 0;

    // What a host's own class offers beyond this interface. Null for every class of this library.
    virtual void* getExtension() const = 0;
};

// The base of all object classes. Copies are cheap: they share their attributes until one of them is changed.
//
// An object class says only what is its own; CShapeClass of ShapeClass.h does the rest:
//
//     class CColumn final : public CShapeClass<CColumn, CLevelBasedShape, ShapeTypes::Column>
//     {
//     public:
//         // What a new column takes from the host, in this order.
//         static constexpr NewAttribute c_attributes[] = {
//             eAttribute::ColumnHeight, {eAttribute::ColumnLevelId, NewAttribute::Initial}};
//
//         explicit CColumn(const ObjectHost& host) : CShapeClass(host) {}
//         double getHeight() const { return getAttribute(eAttribute::ColumnHeight).asDouble(); }
//     };
class CModelObject : public IModelObject
{
public:
    ~CModelObject() override;

    TypeCode getTypeCode() const override { return getShapeType().code; }
    Guid getTypeGuid() const override { return getShapeType().guid; }
    const TypeList& getTypeList() const override { return getShapeType().list; }

    bool isEqual(const IModelObject& other) const override;
    bool isEqualIgnoringIds(const IModelObject& other) const override;
    bool isSameType(const IModelObject& other) const override;
    void accept(IConstShapeVisitor&) const override {}
    void accept(IShapeVisitor&) override {}
    bool isDegenerate() const override { return false; }

    void setAttributes(const AttributeMap& attributes) override;
    bool canSetAttributes(const AttributeMap& attributes) const override;
    void resetAttributes(const AttributeSet& attributes) override;
    AttributeSet getConditionalAttributesA() const override { return {}; }
    AttributeSet getConditionalAttributesB() const override { return {}; }
    AttributeSet getConditionalAttributesC() const override { return {}; }

    ObjectHost getHost() const { return {m_pStyleSource, m_pAttributeDescriptionMap, m_pUserAttributeRegistry}; }
    IAecStyleSource* getStyleSource() const override { return m_pStyleSource; }

    const ObjectIdentity& getId() const override { return m_id; }
    void setIdentity(std::uint32_t itemId, const common::COrdinalId& ordinalId, const Guid& guid) override;

    const CItemIdSet& getOwnedIds() const override { return m_ownedIds; }
    void addOwnedId(std::uint32_t id) override;
    void setOwnedIds(const CItemIdSet& ids) override;
    void removeOwnedId(std::uint32_t id) override;
    CItemIdSet getCarrierIds() const override { return {}; }
    void remapIds(const IdMap& ids) override { m_ownedIds = mapIds(m_ownedIds, ids); }
    void* getExtension() const override { return nullptr; }

    AttributeMap getAttributes() const override;
    bool attributeExists(CEnumAttribute attribute) const override;
    CValue getAttribute(CEnumAttribute attribute) const override;
    void setAttribute(CEnumAttribute attr, const CValue& value) override;
    void resetAttribute(CEnumAttribute attr) override;
    void resetAttributeToDefault(CEnumAttribute attr) override;
    void setAttributeAndNotify(CEnumAttribute attribute, const CValue& value) override;
    void setAttributeWithoutNotification(CEnumAttribute attribute, const CValue& value) override;

    Guid getAttributedEntityId() const override { return getTypeGuid(); }
    void setUserAttributes(const UserAttributeMap& attributes) override;
    UserAttributeMap getUserAttributes() const override;
    bool hasUserAttribute(const Guid& id, const IUserAttributeRegistry& registry) const override;
    UserAttributeValue getUserAttribute(const Guid& id, const IUserAttributeRegistry& registry) const override;
    void setUserAttribute(const Guid& id, const UserAttributeValue& value) override;
    bool removeUserAttribute(const Guid& id) override;

    // The row of ShapeTypes that describes the class.
    virtual const ShapeType& getShapeType() const = 0;

    // The two halves of isEqual. A class adds its own data and ids to those of its base.
    virtual bool isEqualData(const IModelObject& other) const;
    virtual bool isEqualIds(const IModelObject& other) const;

    // Whether the other object, which must have these attributes too, has the same values; real ones may differ by
    // 1e-6.
    bool hasSameValues(const IModelObject& other, std::initializer_list<eAttribute> attributes) const;

    // For attributes that only some objects of a class have.
    void removeAttribute(CEnumAttribute attribute);

    // Called after an attribute was set with notification.
    virtual void onAttributeChanged(CEnumAttribute) {}

    // Gives the target all data of this object and none of its ids. A class with data of its own hides this function by
    // one for its own type, which calls that of its base first.
    void copyDataTo(CModelObject& target) const;

protected:
    explicit CModelObject(const ObjectHost& host);
    CModelObject(const CModelObject& other);
    CModelObject& operator=(const CModelObject& other); // the target keeps its style source and its registration

    IAecStyleSource* m_pStyleSource;
    IAttributeDescriptionMap* m_pAttributeDescriptionMap;

private:
    IUserAttributeRegistry* m_pUserAttributeRegistry;
    CopyOnWrite<AttributeMap> m_attributes;
    CUserAttributeContainer m_userAttributes;
    ObjectIdentity m_id;
    CItemIdSet m_ownedIds;
};

// The object as the given class, or null when it is null or its type list doesn't hold the class's code.
template <class Shape>
const Shape* shapeCast(const IModelObject* object)
{
    return object ? static_cast<const Shape*>(object->castTo(Shape::c_typeCode)) : nullptr;
}
template <class Shape>
Shape* shapeCast(IModelObject* object)
{
    return object ? static_cast<Shape*>(object->castTo(Shape::c_typeCode)) : nullptr;
}

// What objects of some classes are besides, such as IStyledObject, or null. This is dynamic_cast, which looks through
// all bases of a class, but looks only once for objects of one class that follow each other.
template <class Aspect>
const Aspect* findAspect(const IModelObject* object)
{
    thread_local const std::type_info* lastClass = nullptr;
    thread_local std::ptrdiff_t offset = 0; // of the aspect in objects of that class; 0 for none
    if (!object)
        return nullptr;
    const char* const place = reinterpret_cast<const char*>(object);
    if (const std::type_info& objectClass = typeid(*object); &objectClass != lastClass) {
        const auto* aspect = dynamic_cast<const Aspect*>(object);
        offset = aspect ? reinterpret_cast<const char*>(aspect) - place : 0;
        lastClass = &objectClass;
    }
    return offset == 0 ? nullptr : reinterpret_cast<const Aspect*>(place + offset);
}

} // namespace aec
