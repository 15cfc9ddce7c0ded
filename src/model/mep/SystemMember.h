#pragma once

#include "model/core/ModelObject.h"

#include <cstdint>

namespace aec {

// An object that belongs to an MEP system by itself. Files tell the system of each product, but no routes that others
// have theirs from.
class IMepSystemMember
{
public:
    virtual ~IMepSystemMember() = default;
    virtual std::uint32_t getOwnSystemStyleId() const = 0; // 0 for none
    virtual void setOwnSystemStyleId(std::uint32_t id) = 0;
};

template <class Base>
class CMepSystemMemberAspect : public Base, public IMepSystemMember
{
public:
    std::uint32_t getOwnSystemStyleId() const override { return m_systemStyleId; }
    void setOwnSystemStyleId(std::uint32_t id) override { m_systemStyleId = id; }

    bool isEqualIds(const IModelObject& other) const override
    {
        const auto* member = dynamic_cast<const IMepSystemMember*>(&other);
        return member && m_systemStyleId == member->getOwnSystemStyleId() && Base::isEqualIds(other);
    }
    void copyDataTo(CMepSystemMemberAspect& target) const
    {
        Base::copyDataTo(target);
        target.m_systemStyleId = m_systemStyleId;
    }

protected:
    using Base::Base;

private:
    std::uint32_t m_systemStyleId = 0;
};

} // namespace aec
