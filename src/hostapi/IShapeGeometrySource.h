#pragma once

#include "kernel/RefItem.h"

#include <cstdint>
#include <memory>
#include <vector>

class CItemIdSet;
class MbCurve;
class MbCurve3D;
class MbItem;
class MbPlacement3D;
class MbSolid;
struct CompositeGeometry;
struct GeometryPartId;
struct MbMatrix3D;
struct MbVector3D;
template <class Definition>
struct GeometryInstance;

namespace aec {

class IObjectProvider;

namespace drawing {
class CReinforcementUnit;
}

// The name of the lower faces of a roof's body.
constexpr std::uint32_t c_lowerRoofFaceName = 90006;

// The geometry that the host has computed for one object. Lives as long as its source.
class IShapeGeometry
{
public:
    virtual ~IShapeGeometry() = default;

    // The finished body, or null.
    virtual SPtr<const MbSolid> getPrimarySolid() const = 0;
    // The body without the cuts of doors, windows and roofs, or null.
    virtual SPtr<const MbSolid> getSolid() const = 0;
    // What the object looks like, whether solid, mesh or several of them, or null.
    virtual SPtr<const MbItem> getItem() const = 0;
    // One part of the object's geometry tree, such as the posts of a railing, or null. It leads into the same
    // coordinates as the bodies.
    virtual const GeometryInstance<CompositeGeometry>* getPart(const GeometryPartId& part) const = 0;
};

// The axis and the cross-sections of a beam, in model coordinates.
class IBeamSymbolicGeometry
{
public:
    virtual ~IBeamSymbolicGeometry() = default;
    virtual std::vector<SPtr<const MbCurve3D>> getAxisGeometry() const = 0;
    // The cross-section at a parameter of the axis, and the placement whose XY plane holds it.
    virtual void getSectionAt(double t, std::vector<SPtr<const MbCurve>>& section, MbPlacement3D& placement) const = 0;
};

// The bodies that stand for a door or window in its hole. Equal descriptors of doors or windows give equal solids.
struct PlaceholderGeometry
{
    using Solids = std::vector<SPtr<const MbSolid>>; // null for parts without a body

    struct Leaf
    {
        Solids body;
        Solids glazing; // may be empty
    };

    enum eDoorGroup
    {
        Lining,
        Casing,
        Transom, // the bar over the leaves, and what is above it
    };
    enum eWindowGroup
    {
        Frames, // these and the panes only for parametric styles
        Panes,
        InnerSill,
        OuterSill,
    };

    std::vector<Leaf> leaves; // of doors
    Solids groups[4];
};

// Which objects cut which: the roofs over a wall or column, the slabs and roofs that an opening goes through, whatever
// cuts a beam.
class IRelationsSource
{
public:
    virtual ~IRelationsSource() = default;
    virtual bool hasRelatedShapes(std::uint32_t id) const = 0;
    virtual CItemIdSet getRelatedShapeIds(std::uint32_t id) const = 0;
};

// Moves of the axis points of pipes, ducts and circuits, which else lie on their routes: behind an eccentric reducer,
// or where several lie side by side.
class ISegmentOffsetSource
{
public:
    virtual ~ISegmentOffsetSource() = default;
    // One vector for each point of the axis, or one for all; empty for no move.
    virtual std::vector<MbVector3D> getOffsets(std::uint32_t segmentId) const = 0;
};

// The bodies of a model's objects. Model coordinates are those in which the elevations of the levels are included.
//
// A body in coordinates of its own comes with a matrix into model coordinates: all objects of one MEP style share the
// body of the style, and a stairway may have a body in its own placement.
//
// An export writes what it can by the attributes of the objects, whatever bodies these have, and asks the host for the
// rest:
//
//     the shape in the file         roofs, footings, stairways, curved ramps, railings, angular ducts, equipment,
//                                   fittings, the parts of doors and windows, reinforcement, beams with cut ends
//     what roofs leave of them      walls, columns
//     which walls an opening cuts   walls: one without a body loses its doors, windows and openings
//     volumes and areas             walls, slabs, columns, beams
//     whether they exist at all     columns, beams, plates, pipes, ducts, circuits: without a body they are left out
class IShapeGeometrySource
{
public:
    virtual ~IShapeGeometrySource() = default;

    // In model coordinates. Null for an object without geometry.
    virtual const IShapeGeometry* findShapeGeometry(std::uint32_t id) const = 0;
    // In coordinates of its own; the matrix stays as it is when these are the model's. Null as above.
    virtual const IShapeGeometry* getShapeGeometry(std::uint32_t id, MbMatrix3D& matrix) const = 0;

    // In coordinates of the door or window, never the model's: equal ones share the body of the first. Null, or an
    // AecException, when it has none.
    virtual std::unique_ptr<PlaceholderGeometry> getPlaceholderGeometry(std::uint32_t id, MbMatrix3D& matrix) const = 0;
    // The reinforcement of a wall, column, beam, footing or connection. The matrix leads from its coordinates into
    // those of the model, as above.
    virtual std::vector<std::shared_ptr<const drawing::CReinforcementUnit>>
    getReinforcement(std::uint32_t id, MbMatrix3D& matrix) const = 0;
    // Null when the object is no beam.
    virtual const IBeamSymbolicGeometry* getBeamSymbolicGeometry(std::uint32_t id) const = 0;

    // The solid, in model coordinates, without what lies above these roofs. May throw an AecException, or give null
    // when nothing is left.
    virtual SPtr<MbSolid> cutByRoofs(const MbSolid& solid, const CItemIdSet& roofs) const = 0;

    virtual const IRelationsSource& getRelationsSource() const = 0;
    virtual const ISegmentOffsetSource* getSegmentOffsetSource() const = 0; // null for no moves
};

// For hosts whose sources can be stopped. An export only hands it on: it neither cancels it nor asks.
class ICancelable
{
public:
    virtual ~ICancelable() = default;
    virtual void cancel() = 0;
    virtual bool isCancelled() const = 0;
};

// Makes geometry sources for models that don't belong to the project, such as the content of one assembly.
class IShapeGeometrySourceFactory
{
public:
    virtual ~IShapeGeometrySourceFactory() = default;
    // For these objects of the provider, which keeps them unchanged while the source lives.
    virtual std::unique_ptr<IShapeGeometrySource> createSource(const IObjectProvider& provider, const CItemIdSet& ids,
                                                               ICancelable& cancelable) const = 0;
};

} // namespace aec
