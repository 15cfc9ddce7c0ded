#pragma once

#include "kernel/Placement3D.h"
#include "kernel/RefItem.h"

#include <map>
#include <span>
#include <vector>

class MbSolid;

namespace aec::ifc {

// A body, and the placements that carry it to all places where it stands; the first one is its own.
struct EqualBodies
{
    SPtr<const MbSolid> body;
    std::vector<MbPlacement3D> places{MbPlacement3D()};
};

// Finds bodies that are one another moved or turned, such as the bars of a mat, in the order of their first ones. Only
// those of many flat faces are compared, for which it pays to write them once.
std::vector<EqualBodies> findEqualBodies(std::span<const SPtr<MbSolid>> solids);

// Knows bodies of flat solids again that are others moved or turned.
class KnownBodies
{
public:
    using Body = std::vector<SPtr<MbSolid>>;

    struct Place
    {
        std::size_t number; // of the body in the order in which they came, those that were known left out
        MbPlacement3D placement;
    };

    // What carries a known body on to this one. One that is new gets the next number, and its own place.
    Place find(const Body& body);

private:
    std::vector<Body> m_bodies;
    std::multimap<double, std::size_t> m_bySpread;
};

} // namespace aec::ifc
