#pragma once

#include "hostapi/CompositeGeometry.h"
#include "hostapi/GeometryParts.h"
#include "hostapi/IShapeGeometrySource.h"
#include "hostapi/StyleType.h"

#include "kernel/RefItem.h"
#include "model/core/ItemIdSet.h"

#include <memory>

class MbCurve;
class MbSolid;
struct MbCube;
struct MbRect1D;

namespace aec {
class CDoorStyleDesc;
class CFlowSegment;
class CWindowStyleDesc;
class IAecStyleSource;
class IModelObject;
class IObjectProvider;
namespace drawing {
class CBeam;
class CBuildingElementShape;
class CColumn;
class CDoor;
class CHole;
class CRebar;
class CSingleFooting;
class CPlate;
class CRailing;
class CRailingByObject;
class CRamp;
class CRoof;
class CRoom;
class CStairway;
class CWall;
class CWallFooting;
class CWindow;
} // namespace drawing
struct PlaceholderGeometry;
} // namespace aec

namespace refhost {

class CFlatShape;
class CFloor;
class COpening;

struct BodyPart
{
    GeometryPartId id;
    CompositeInstance root;
};

// What an object looks like, in model coordinates.
struct Bodies
{
    SPtr<const MbSolid> uncut;    // without the cuts of doors, windows and roofs
    SPtr<const MbSolid> finished; // with them
    CItemIdSet roofs = {};        // that cut it
    std::vector<BodyPart> parts = {};
};

// A function for each class that has a body, in a file of its own. They are called for sound objects only.
Bodies makeBodies(const CFloor& floor, const aec::IObjectProvider& objects);
Bodies makeBodies(const COpening& opening, const aec::IObjectProvider& objects);
Bodies makeBodies(const aec::drawing::CBeam& beam, const aec::IObjectProvider& objects);
Bodies makeBodies(const aec::drawing::CBuildingElementShape& element, const aec::IObjectProvider& objects);
Bodies makeBodies(const aec::drawing::CColumn& column, const aec::IObjectProvider& objects);
Bodies makeBodies(const aec::drawing::CPlate& plate, const aec::IObjectProvider& objects);
Bodies makeBodies(const aec::drawing::CHole& hole, const aec::IObjectProvider& objects);
Bodies makeBodies(const aec::drawing::CRailing& railing, const aec::IObjectProvider& objects);
Bodies makeBodies(const aec::drawing::CRailingByObject& railing, const aec::IObjectProvider& objects);
Bodies makeBodies(const aec::drawing::CRamp& ramp, const aec::IObjectProvider& objects);
Bodies makeBodies(const aec::drawing::CRebar& rebar, const aec::IObjectProvider& objects);
Bodies makeBodies(const aec::drawing::CSingleFooting& footing, const aec::IObjectProvider& objects);
Bodies makeBodies(const aec::drawing::CRoof& roof, const aec::IObjectProvider& objects);
Bodies makeBodies(const aec::CFlowSegment& segment, const aec::IObjectProvider& objects);
Bodies makeBodies(const aec::drawing::CRoom& room, const aec::IObjectProvider& objects);
Bodies makeBodies(const aec::drawing::CStairway& stairway, const aec::IObjectProvider& objects);
Bodies makeBodies(const aec::drawing::CWall& wall, const aec::IObjectProvider& objects);
Bodies makeBodies(const aec::drawing::CWallFooting& footing, const aec::IObjectProvider& objects);

// The normals of the cuts at the ends of a beam, and how much of its length they take. A cut that would take a quarter
// of it or more is made at a right angle.
struct EndCuts
{
    MbVector3D first, second;
    double depth = 0;
};
EndCuts getEndCuts(const aec::drawing::CBeam& beam);

// Pipes and ducts lead to the ports of eccentric fittings, which lie beside the route.
class SegmentOffsets final : public aec::ISegmentOffsetSource
{
public:
    explicit SegmentOffsets(const aec::IObjectProvider& objects) : m_objects(objects) {}
    std::vector<MbVector3D> getOffsets(std::uint32_t segmentId) const override;

private:
    const aec::IObjectProvider& m_objects;
};

// The lines that stand for a column or a beam in drawings.
BodyPart makeColumnSymbol(const aec::drawing::CColumn& column, const aec::IObjectProvider& objects);
std::unique_ptr<const aec::IBeamSymbolicGeometry> makeBeamSymbol(const aec::drawing::CBeam& beam,
                                                                 const aec::IObjectProvider& objects);

// The body that all objects of an MEP style share, in the coordinates of the style. Null for pipes, ducts and circuits.
SPtr<const MbSolid> makeStyleBody(const aec::IAecStyleSource& styles, aec::eStyleType type, std::uint32_t id);

// What an opening takes out of its walls, and as much more as the offset in mm on both sides. Null when it has no body.
SPtr<MbSolid> makeHoleBody(const aec::drawing::CHole& hole, const aec::IObjectProvider& objects, double offset);

// What stands in the opening of a door or a window with a style, in coordinates of its own, so that equal ones have
// equal bodies, and where these coordinates lie on the level. Both throw an AecException when the wall is too tight.
std::unique_ptr<aec::PlaceholderGeometry> makePlaceholder(const aec::drawing::CDoor& door,
                                                          const aec::CDoorStyleDesc& style,
                                                          const aec::IObjectProvider& objects,
                                                          const aec::IAecStyleSource& styles);
std::unique_ptr<aec::PlaceholderGeometry> makePlaceholder(const aec::drawing::CWindow& window,
                                                          const aec::CWindowStyleDesc& style,
                                                          const aec::IObjectProvider& objects,
                                                          const aec::IAecStyleSource& styles);
MbPlacement3D getPlaceholderPlacement(const aec::drawing::CDoor& door, const aec::CDoorStyleDesc& style,
                                      const aec::IObjectProvider& objects);
MbPlacement3D getPlaceholderPlacement(const aec::drawing::CWindow& window, const aec::CWindowStyleDesc& style,
                                      const aec::IObjectProvider& objects);

// Over the outline of a slab or an opening, between two heights in the building. Null when the outline crosses itself.
SPtr<MbSolid> makeFlatBody(const CFlatShape& shape, const MbRect1D& heights);

// What the openings that a slab or roof owns leave of its body.
SPtr<MbSolid> cutByOpenings(const SPtr<MbSolid>& body, const aec::IModelObject& owner,
                            const aec::IObjectProvider& objects);

// What lies above the undersides of some roofs and may meet the body of a wall or column. Openings that come out of a
// roof let through what stands in them: chimneys, the walls of dormers. Where rounding has put a corner a hair beyond
// the edge of a roof, its space goes on that far.
std::vector<SPtr<MbSolid>> makeSpacesAbove(const CItemIdSet& roofs, const aec::IObjectProvider& objects,
                                           const MbSolid& body);

// Adds the space above each roof that passes through the body of a wall or column to what is cut out of it. Answers
// these roofs. One that doesn't reach under all of the given sides, such as that of a garage, only ends on the wall,
// unless a roof of the same height goes on there.
CItemIdSet addRoofCuts(const MbSolid& body, const aec::IObjectProvider& objects, std::vector<SPtr<MbSolid>>& cuts,
                       const std::vector<SPtr<MbCurve>>& sides = {});

} // namespace refhost
