#pragma once

#include "kernel/Matrix3D.h"
#include "model/core/ItemIdSet.h"

#include <map>

namespace aec {
class IShapeEvents;

namespace drawing {

// The events of one change, collected so that listeners can be told before and after it.
class CEventsBuffer
{
public:
    explicit CEventsBuffer(IShapeEvents& target) : m_target(target) {}

    void recordCreated(std::uint32_t id) { m_created.insert(id); }
    void recordModified(std::uint32_t id) { m_modified.insert(id); }
    // The last word on an object, whatever else happened to it.
    void recordRemoved(std::uint32_t id);
    // Another object took the place of the removed one: to a listener the object has changed.
    void recordReplaced(std::uint32_t id);
    // The first matrix of an object stays.
    void recordMoved(std::uint32_t id, const MbMatrix3D& move) { m_moved.emplace(id, move); }
    void recordPhantomState(const CItemIdSet& ids, bool isPhantom);

    void fireBefore() const;
    void fireAfter(); // and forgets them
    void clear();

private:
    IShapeEvents& m_target;
    CItemIdSet m_modified;
    CItemIdSet m_removed;
    CItemIdSet m_created;
    CItemIdSet m_toPhantom;
    CItemIdSet m_fromPhantom;
    std::map<std::uint32_t, MbMatrix3D> m_moved;
};

} // namespace drawing
} // namespace aec
