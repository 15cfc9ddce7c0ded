#pragma once

#include <atomic>
#include <cstdint>

namespace aec {

// Where new objects take their item ids from. All scenes of the host share one, so that their ids never meet. The
// library has its own for the scenes that it makes, since hosts see nothing of it but its entry points; objects that
// come into a scene with an id move it on.
class CItemIdCounter
{
public:
    static constexpr std::uint32_t s_first = 100001;

    static CItemIdCounter& instance()
    {
        static CItemIdCounter counter;
        return counter;
    }

    std::uint32_t takeNext() { return m_next++; }
    std::uint32_t get() const { return m_next; }
    void set(std::uint32_t next) { m_next = next; }
    // No later id is this one.
    void skip(std::uint32_t id)
    {
        std::uint32_t next = m_next;
        while (id + 1 > next && !m_next.compare_exchange_weak(next, id + 1)) {
        }
    }
    void reset() { m_next = s_first; }

private:
    std::atomic<std::uint32_t> m_next = s_first;
};

} // namespace aec
