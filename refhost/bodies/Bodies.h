#pragma once

#include "hostapi/IShapeGeometrySource.h"

class MbSolid;

namespace aec {
class IModelObject;
class IObjectProvider;
namespace drawing {
class CBeam;
class CColumn;
class CHole;
class CRebar;
class CSingleFooting;
class CPlate;
class CWall;
class CWallFooting;
} // namespace drawing
} // namespace aec

namespace refhost {

class CFloor;
class COpening;

// What an object looks like, in model coordinates.
struct Bodies
{
    SPtr<const MbSolid> uncut;    // without the cuts of doors, windows and roofs
    SPtr<const MbSolid> finished; // with them
};

// A function for each class that has a body, in a file of its own. They are called for sound objects only.
Bodies makeBodies(const CFloor& floor, const aec::IObjectProvider& objects);
Bodies makeBodies(const COpening& opening, const aec::IObjectProvider& objects);
Bodies makeBodies(const aec::drawing::CBeam& beam, const aec::IObjectProvider& objects);
Bodies makeBodies(const aec::drawing::CColumn& column, const aec::IObjectProvider& objects);
Bodies makeBodies(const aec::drawing::CPlate& plate, const aec::IObjectProvider& objects);
Bodies makeBodies(const aec::drawing::CHole& hole, const aec::IObjectProvider& objects);
Bodies makeBodies(const aec::drawing::CRebar& rebar, const aec::IObjectProvider& objects);
Bodies makeBodies(const aec::drawing::CSingleFooting& footing, const aec::IObjectProvider& objects);
Bodies makeBodies(const aec::drawing::CWall& wall, const aec::IObjectProvider& objects);
Bodies makeBodies(const aec::drawing::CWallFooting& footing, const aec::IObjectProvider& objects);

// The lines that stand for a beam in drawings.
std::unique_ptr<const aec::IBeamSymbolicGeometry> makeBeamSymbol(const aec::drawing::CBeam& beam,
                                                                 const aec::IObjectProvider& objects);

// What an opening takes out of its walls, and as much more as the offset in mm on both sides. Null when it has no body.
SPtr<MbSolid> makeHoleBody(const aec::drawing::CHole& hole, const aec::IObjectProvider& objects, double offset);

// What the openings that a slab or roof owns leave of its body.
SPtr<MbSolid> cutByOpenings(const SPtr<MbSolid>& body, const aec::IModelObject& owner,
                            const aec::IObjectProvider& objects);

} // namespace refhost
