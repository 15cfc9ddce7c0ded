#pragma once

#include "kernel/Placement3D.h"
#include "kernel/Solid.h"

#include <map>
#include <vector>

namespace aec {

// Numbers bodies by how they look. Programs and trips through files divide them into other faces, and each import
// stores its own, so that only corners, surfaces and colours tell.
class BodyLooks
{
public:
    using Body = std::vector<SPtr<const MbSolid>>;

    // The same for all bodies that look alike where these placements put them; 0 for one without solids.
    std::size_t getNumber(const Body& body, const MbPlacement3D& placement = {});

private:
    struct Placed
    {
        Body body;
        MbPlacement3D placement;
        MbCube box;
        std::size_t number;
    };

    std::multimap<const MbSolid*, Placed> m_answers; // by the first solid
    std::multimap<double, Placed> m_bySurface;       // the first one of each look
};

} // namespace aec
