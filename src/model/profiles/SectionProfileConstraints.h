#pragma once

#include "base/Guid.h"

#include <memory>

namespace aec::constraint {

// What ties pieces of a drawn section together: two of them are parallel, one is 120 long.
class CConstraint
{
public:
    virtual ~CConstraint() = default;

    const Guid& getId() const { return m_id; }
    void setId(const Guid& id) { m_id = id; }

    virtual std::shared_ptr<CConstraint> clone() const = 0;
    std::shared_ptr<CConstraint> copyWithNewId() const
    {
        auto copy = clone();
        copy->setId(createGuid());
        return copy;
    }
    virtual bool isEqual(const CConstraint& other) const = 0; // whatever the ids are

protected:
    CConstraint() = default;
    explicit CConstraint(const Guid& id) : m_id(id) {}

private:
    Guid m_id;
};

} // namespace aec::constraint
