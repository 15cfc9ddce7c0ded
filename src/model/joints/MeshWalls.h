#pragma once

#include "aecmath/BoxTree.h"
#include "kernel/Placement.h"
#include "kernel/Rect.h"

#include <memory>
#include <vector>

class CItemIdSet;

namespace aec {

class IObjectProvider;

namespace drawing {

class CIfcMeshShape;
class CWall;

// Walls that an import has kept as meshes, those that end under a roof for instance. Their own ends stay, but the walls
// that they met in the file are to fit them, now and whenever they change. So in each joint a wall of the model stands
// in for a mesh; it belongs to no model.
class CMeshWalls
{
public:
    // Those of the meshes that are walls of the levels and touch the area.
    CMeshWalls(const IObjectProvider& model, const CItemIdSet& meshes, const CItemIdSet& levels, const MbRect& area);

    // For those that such a wall meets in a joint at the point. They have the ids of the meshes.
    std::vector<std::unique_ptr<CWall>> makeStandIns(const MbCartPoint& point, const CWall& member) const;

    // Whether one stands there or has its face there.
    bool touch(const MbCartPoint& point, std::uint32_t levelId) const;

private:
    // Straight and as wide as its layers from end to end.
    struct Band
    {
        const CIfcMeshShape* mesh;
        MbPlacement placement; // at a corner, with the band on the left of X
        double length;
        double thickness;
        MbRect1D heights;
    };
    std::vector<Band> m_bands;
    aecmath::BoxTree m_boxes;
};

} // namespace drawing
} // namespace aec
