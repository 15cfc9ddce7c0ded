#pragma once

#include <cstdint>
#include <vector>

namespace aec {

class IObjectProvider;

// The levels of a project by their height, for objects that know only where they are.
class CLevelIndex
{
public:
    struct Level
    {
        std::uint32_t id;
        double elevation;
    };

    explicit CLevelIndex(const IObjectProvider& objects);

    // The highest level that doesn't lie above the height, or else the lowest one. In a project without levels it is
    // ReservedItemId::ItemNoName at 0.
    Level findLevel(double height) const;
    Level getLowestLevel() const;

    // Those above the first height, up to the second one.
    std::vector<Level> getLevelsBetween(double bottom, double top) const;

private:
    std::vector<Level> m_levels; // upwards
};

} // namespace aec
