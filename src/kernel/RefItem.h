#pragma once

#include <boost/smart_ptr/intrusive_ptr.hpp>

#include <atomic>

// Base of all kernel objects that are shared: curves, contours, regions, surfaces, solids, meshes. The count lives in
// the object, so a plain pointer can be turned into an owning one at any time. A copy starts with a count of its own.
class MbRefItem
{
public:
    void AddRef() const noexcept { m_useCount.fetch_add(1, std::memory_order_relaxed); }

    // Deletes the object with its last owner.
    void Release() const noexcept
    {
        if (m_useCount.fetch_sub(1, std::memory_order_acq_rel) == 1)
            delete this;
    }

protected:
    MbRefItem() noexcept = default;
    MbRefItem(const MbRefItem&) noexcept {}
    MbRefItem& operator=(const MbRefItem&) noexcept { return *this; }
    virtual ~MbRefItem() = default;

private:
    mutable std::atomic<int> m_useCount{0};
};

inline void intrusive_ptr_add_ref(const MbRefItem* item) noexcept
{
    item->AddRef();
}
inline void intrusive_ptr_release(const MbRefItem* item) noexcept
{
    item->Release();
}

// An owner of a kernel object.
template <class Item>
using SPtr = boost::intrusive_ptr<Item>;
