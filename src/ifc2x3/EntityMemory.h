#pragma once

#include <memory>
#include <memory_resource>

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
    using Blocks = std::shared_ptr<std::pmr::monotonic_buffer_resource>;

    template <class T>
    struct Allocator
    {
        using value_type = T;

        explicit Allocator(Blocks memory) : blocks(std::move(memory)) {}
        template <class Other>
        Allocator(const Allocator<Other>& other) : blocks(other.blocks)
        {}
        T* allocate(std::size_t count) { return static_cast<T*>(blocks->allocate(count * sizeof(T), alignof(T))); }
        void deallocate(T*, std::size_t) {}
        template <class Other>
        bool operator==(const Allocator<Other>& other) const
        {
            return blocks == other.blocks;
        }

        Blocks blocks;
    };

    Blocks m_blocks = std::make_shared<std::pmr::monotonic_buffer_resource>();
};
