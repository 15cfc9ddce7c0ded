/*
 * Describes a straight ramp as one extruded solid together with the frame that the solid's
 * coordinates refer to, so the two belong together. The centre line, set at the ramp's level,
 * yields both the frame and the profile length, which keeps them in step. A thickened ramp sweeps
 * its sloped top face downwards; a solid one sweeps its side view across the width.
 */
#include "convert/export/geometry/IfcRampRepresentationExporter.h"

#include "aecmath/Precise.h"
#include "convert/export/geometry/IfcMbSolidExporter.h"
#include "convert/export/geometry/IfcProfileDefExporter.h"
#include "ifc2x3/IfcExtrudedAreaSolid.h"
#include "ifc2x3/IfcProfileDef.h"
#include "kernel/Contour.h"
#include "model/elements/Ramp.h"

namespace aec {

using drawing::CRamp;
using drawing::eRampFormType;

namespace {

// The centre line as it rises by a height, on the level.
struct Line
{
    MbCartPoint3D begin, end;
};

Line getLine(const CRamp& ramp, double rise)
{
    const SPtr<MbCurve> centreLine = ramp.getGlobalCentreCurve();
    // Callers must have a straight centre line; exportStraightRamp tests this before it gets here.
    AEC_ASSERT(centreLine && centreLine->IsA() == pt_LineSegment);
    const MbCartPoint begin = centreLine->GetStartPoint(), end = centreLine->GetEndPoint();
    const double bottom = ramp.getPlacementZ() + ramp.getElevationOffset();
    return {{begin.x, begin.y, bottom}, {end.x, end.y, bottom + rise}};
}

double getLength(const Line& line)
{
    return line.begin.DistanceToPoint(line.end);
}

} // namespace

MbPlacement3D CIfcRampRepresentationExporter::getThickenedRampPlacement(const CRamp& ramp)
{
    const Line line = getLine(ramp, ramp.getHeight());
    const MbVector3D along = line.end - line.begin;
    // The second axis is level and points to the right of the way up, which makes Z, the product
    // of the two, look down.
    return {along, along | MbVector3D::zAxis, line.begin};
}

MbPlacement3D CIfcRampRepresentationExporter::getSolidRampPlacement(const CRamp& ramp)
{
    const Line line = getLine(ramp, 0);
    MbPlacement3D placement(line.end - line.begin, MbVector3D::zAxis, line.begin);
    // Z points to the right here, so going back by half the width puts the origin on the left edge
    // and the sweep ends on the right one.
    placement.Move(placement.GetAxisZ() * -ramp.getHalfWidth());
    return placement;
}

std::optional<RampBody> CIfcRampRepresentationExporter::exportStraightRamp(CProjectExportContext& context,
                                                                           const CRamp& ramp)
{
    const SPtr<MbCurve> centreLine = ramp.getGlobalCentreCurve();
    const double height = ramp.getHeight();
    // A solid ramp has no thickness of its own to test, so its height takes that place in the
    // check below.
    const double thickness = ramp.getStyle() == eRampFormType::RampThickened ? ramp.getThickness() : height;
    if (!centreLine || centreLine->IsA() != pt_LineSegment ||
        aecmath::MetricPrecise(std::min({height, ramp.getWidth(), thickness})) <= 0)
        return std::nullopt;
    switch (ramp.getStyle()) {
    case eRampFormType::RampThickened: {
        const MbPlacement3D placement = getThickenedRampPlacement(ramp);
        const double length = getLength(getLine(ramp, height));
        // A rectangle lies centred on its placement, hence the shift by half its length. With a
        // run of 4 and a rise of 3, length is 5, the centre is at 2.5, and straight down is (-0.6,
        // 0, 0.8) in this frame, so the thickness is measured vertically.
        const auto profile = CIfcProfileDefExporter::exportRectangleProfile(context, {length, ramp.getWidth()},
                                                                            MbPlacement(MbCartPoint(length / 2, 0)));
        return RampBody{placement,
                        ifc::CIfcMbSolidExporter::createExtrudedAreaSolid(
                            context, profile, ramp.getThickness(), placement.GetVectorInto(MbVector3D::zAxis * -1))};
    }
    case eRampFormType::RampSolid: {
        // The length in plan, since the triangle's last corner brings in the height itself.
        const double length = getLength(getLine(ramp, 0));
        const MbCartPoint corners[] = {{0, 0}, {length, 0}, {length, height}};
        const auto profile =
            CIfcProfileDefExporter::exportArbitraryClosedProfile(context, *MbContour::Polyline(corners, true));
        return RampBody{getSolidRampPlacement(ramp),
                        ifc::CIfcMbSolidExporter::createExtrudedAreaSolid(context, profile, ramp.getWidth())};
    }
    }
    return std::nullopt;
}

} // namespace aec
