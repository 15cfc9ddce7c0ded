#pragma once

#include <algorithm>
#include <cstddef>
#include <memory>
#include <utility>
#include <vector>

// Where the entities of one model lie side by side: a file has hundreds of thousands, and to find a place for each and
// to give it back takes longer than to fill it. The memory ends as a whole, with the last of them.
class EntityMemory
{
public:
    template <class Entity, class... Arguments>
    std::shared_ptr<Entity> make(Arguments&&... arguments) const
    {
        return std::allocate_shared<Entity>(Allocator<Entity>{m_blocks}, std::forward<Arguments>(arguments)...);
    }

private:
    // The first block holds one entity, for those that are made by themselves. The others grow up to a size that the
    // heap keeps for the next model; greater ones would go back to the system and cost a page fault every 4 kB.
    class Blocks
    {
    public:
        void* take(std::size_t size)
        {
            size = (size + 15) / 16 * 16;
            if (size > m_left) {
                const std::size_t room = std::max(size, std::min<std::size_t>(m_blocks.size() * 4096, 65536));
                m_next = m_blocks.emplace_back(std::make_unique_for_overwrite<std::byte[]>(room)).get();
                m_left = room; // not before: without memory for a block, the next entity has to ask again
            }
            m_left -= size;
            return std::exchange(m_next, m_next + size);
        }

    private:
        std::vector<std::unique_ptr<std::byte[]>> m_blocks;
        std::byte* m_next = nullptr;
        std::size_t m_left = 0;
    };

    template <class T>
    struct Allocator
    {
        using value_type = T;

        explicit Allocator(std::shared_ptr<Blocks> memory) : blocks(std::move(memory)) {}
        template <class Other>
        Allocator(const Allocator<Other>& other) : blocks(other.blocks)
        {}
        T* allocate(std::size_t count) { return static_cast<T*>(blocks->take(count * sizeof(T))); }
        void deallocate(T*, std::size_t) {}
        template <class Other>
        bool operator==(const Allocator<Other>& other) const
        {
            return blocks == other.blocks;
        }

        std::shared_ptr<Blocks> blocks;
    };

    std::shared_ptr<Blocks> m_blocks = std::make_shared<Blocks>();
};
