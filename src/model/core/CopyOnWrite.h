#pragma once

#include <atomic>
#include <memory>

namespace aec {

// A value that copies share until one of them changes it. Copying costs one count, an empty value no memory.
template <class Value>
class CopyOnWrite
{
public:
    const Value& operator*() const
    {
        static const Value empty;
        return m_value ? *m_value : empty;
    }
    const Value* operator->() const { return &**this; }

    // The value for changing, no longer shared. Valid until the next copy is made.
    Value& write()
    {
        if (!m_value)
            m_value = std::make_shared<Value>();
        else if (m_value.use_count() > 1)
            m_value = std::make_shared<Value>(*m_value);
        else
            std::atomic_thread_fence(std::memory_order_acquire); // the last other owner may have been another thread
        return *m_value;
    }

private:
    std::shared_ptr<Value> m_value;
};

} // namespace aec
