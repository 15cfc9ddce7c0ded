#pragma once

#include "kernel/Point3D.h"
#include "model/core/ObjectIdentity.h"

#include <compare>
#include <memory>

// What on a sheet or in a dimension follows which object of the model. Only values: who keeps them true reads and
// writes them.
namespace aec {

// One of the lines that an object makes, in the order in which they are calculated.
struct ObjectLineKey
{
    std::uint32_t objectId = ReservedItemId::ItemNoName;
    std::uint64_t index = 0;

    friend auto operator<=>(const ObjectLineKey&, const ObjectLineKey&) = default;
};

// One of the lines that an axis or a section of the model makes in a view on a sheet.
struct ViewAssociation
{
    std::uint32_t objectId = ReservedItemId::ItemNoName;
    std::uint64_t index = 0;
    std::uint32_t viewId = ReservedItemId::ItemNoName;

    friend auto operator<=>(const ViewAssociation&, const ViewAssociation&) = default;
};

// A point of an object that stands on such a line.
struct AssociatedPoint
{
    std::uint32_t objectId = ReservedItemId::ItemNoName;
    MbCartPoint3D point{};
    ViewAssociation association{};

    friend bool operator==(const AssociatedPoint&, const AssociatedPoint&) = default;
};

// A point of an object that several hold and move together.
class SharedObjectPoint
{
public:
    SharedObjectPoint() = default;
    SharedObjectPoint(std::uint32_t objectId, const MbCartPoint3D& point) : m_objectId(objectId) { setPoint(point); }
    SharedObjectPoint(std::uint32_t objectId, std::shared_ptr<MbCartPoint3D> point)
        : m_objectId(objectId), m_point(std::move(point))
    {}

    std::uint32_t getObjectId() const { return m_objectId; }
    const std::shared_ptr<MbCartPoint3D>& getPoint() const { return m_point; }
    void setPoint(const MbCartPoint3D& point) // for all who hold it
    {
        if (m_point)
            *m_point = point;
        else
            m_point = std::make_shared<MbCartPoint3D>(point);
    }

    // Without points nothing is equal.
    friend bool operator==(const SharedObjectPoint& a, const SharedObjectPoint& b)
    {
        return a.m_objectId == b.m_objectId && a.m_point && b.m_point && *a.m_point == *b.m_point;
    }

private:
    std::uint32_t m_objectId = ReservedItemId::ItemNoName;
    std::shared_ptr<MbCartPoint3D> m_point;
};

// A shared point that stands on such a line. Equal means the very same point; the order leaves the point out.
struct AssociatedSharedPoint
{
    std::uint32_t objectId = ReservedItemId::ItemNoName;
    std::shared_ptr<MbCartPoint3D> point{};
    ViewAssociation association{};

    AssociatedSharedPoint() = default;
    AssociatedSharedPoint(const SharedObjectPoint& shared, const ViewAssociation& on)
        : objectId(shared.getObjectId()), point(shared.getPoint()), association(on)
    {}

    friend bool operator==(const AssociatedSharedPoint&, const AssociatedSharedPoint&) = default;
    friend bool operator<(const AssociatedSharedPoint& a, const AssociatedSharedPoint& b)
    {
        return a.objectId != b.objectId ? a.objectId < b.objectId : a.association < b.association;
    }
};

} // namespace aec
