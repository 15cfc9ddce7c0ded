#pragma once

#include "base/Guid.h"
#include "model/core/CopyOnWrite.h"
#include "model/core/ParamDefinition.h"

#include <map>

namespace aec {

class IUserAttributeRegistry;

// Under the ids of their definitions, in the order of the ids' bytes.
using UserAttributeMap = std::map<Guid, UserAttributeValue>;

// The attributes that a user hangs on an object or a style. What isn't set reads as the default of its definition when
// it is an enumeration, a boolean or a code; the other kinds have a value only when they are set.
class IUserAttributeContainer
{
public:
    virtual ~IUserAttributeContainer() = default;

    // The type GUID of the object or the style.
    virtual Guid getAttributedEntityId() const = 0;

    virtual void setUserAttributes(const UserAttributeMap& attributes) = 0;
    virtual UserAttributeMap getUserAttributes() const = 0;
    virtual bool hasUserAttribute(const Guid& id, const IUserAttributeRegistry& registry) const = 0;
    virtual UserAttributeValue getUserAttribute(const Guid& id, const IUserAttributeRegistry& registry) const = 0;
    virtual void setUserAttribute(const Guid& id, const UserAttributeValue& value) = 0;
    virtual bool removeUserAttribute(const Guid& id) = 0; // whether there was one
};

class CUserAttributeContainer : public IUserAttributeContainer
{
public:
    CUserAttributeContainer() = default;
    explicit CUserAttributeContainer(const Guid& attributedEntityId) : m_attributedEntityId(attributedEntityId) {}

    void setAttributedEntityId(const Guid& id) { m_attributedEntityId = id; }

    Guid getAttributedEntityId() const override { return m_attributedEntityId; }
    void setUserAttributes(const UserAttributeMap& attributes) override;
    UserAttributeMap getUserAttributes() const override { return *m_attributes; }
    bool hasUserAttribute(const Guid& id, const IUserAttributeRegistry& registry) const override;
    UserAttributeValue getUserAttribute(const Guid& id, const IUserAttributeRegistry& registry) const override;
    void setUserAttribute(const Guid& id, const UserAttributeValue& value) override;
    bool removeUserAttribute(const Guid& id) override;

    friend bool operator==(const CUserAttributeContainer& a, const CUserAttributeContainer& b)
    {
        return a.m_attributedEntityId == b.m_attributedEntityId && *a.m_attributes == *b.m_attributes;
    }

private:
    Guid m_attributedEntityId;
    CopyOnWrite<UserAttributeMap> m_attributes;
};

} // namespace aec
