#pragma once

#include <atomic>
#include <cstdint>

namespace aec {

// Where new objects take their item ids from. There is one for the whole process, so that ids of different scenes
// never meet.
class CItemIdCounter
{
public:
    static constexpr uint32_t s_first = 100001;

    static CItemIdCounter& instance()
    {
        static CItemIdCounter counter;
        return counter;
    }

    uint32_t takeNext() { return m_next++; }
    uint32_t get() const { return m_next; }
    void set(uint32_t next) { m_next = next; }
    void reset() { m_next = s_first; }

private:
    std::atomic<uint32_t> m_next = s_first;
};

} // namespace aec
