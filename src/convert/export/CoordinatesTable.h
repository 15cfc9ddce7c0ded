#pragma once

#include "ifc2x3/Forward.h"
#include "ifc2x3/IfcPPEntity.h"

#include <array>
#include <cstring>
#include <memory>
#include <unordered_map>

namespace aec {

// The points and directions of a file, so that each is written once: corners that bodies share, and the few directions
// that nearly all placements have.
class CCoordinatesTable
{
public:
    struct Key
    {
        std::array<double, 3> numbers; // never a negative zero
        IfcPPEntityEnum ifcClass;
        std::size_t dimension;

        friend bool operator==(const Key&, const Key&) = default;
    };

    // Where the entity of these numbers stands, null at first.
    std::shared_ptr<IfcPPEntity>& operator[](const Key& key) { return m_entities[key]; }

private:
    struct Hash
    {
        std::size_t operator()(const Key& key) const
        {
            std::uint64_t hash = key.ifcClass * 4 + key.dimension;
            for (const double number : key.numbers) {
                std::uint64_t bits;
                std::memcpy(&bits, &number, sizeof bits);
                hash = (hash ^ bits) * 0x9E3779B97F4A7C15;
                hash ^= hash >> 32;
            }
            return hash;
        }
    };
    std::unordered_map<Key, std::shared_ptr<IfcPPEntity>, Hash> m_entities;
};

} // namespace aec
