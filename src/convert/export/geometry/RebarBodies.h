#pragma once

#include "ifc2x3/Forward.h"
#include "kernel/Color.h"
#include "kernel/Curve3D.h"

#include <map>
#include <memory>
#include <optional>

namespace aec {

class CProjectExportContext;

// The bodies of bars: disks swept along their axes. Bars of one shape share one body, wherever and however they lie, so
// that a cage of thousands of equal bars is one body in many places.
class CRebarBodies
{
public:
    explicit CRebarBodies(CProjectExportContext& context) : m_context(context) {}

    // The axis must be of lines and arcs.
    std::shared_ptr<IfcProductDefinitionShape> createShape(const MbCurve3D& axis, double diameter,
                                                           const std::optional<MbColor>& color);

private:
    struct Body
    {
        SPtr<const MbCurve3D> axis; // in the frame
        MbPlacement3D frame;
        double diameter;
        std::optional<MbColor> color;
        std::shared_ptr<IfcShapeRepresentation> representation; // of the first bar
        std::shared_ptr<IfcRepresentationMap> map;              // as soon as there is a second one
    };

    Body* findBody(const MbCurve3D& axis, double length, double diameter, const std::optional<MbColor>& color);
    void share(Body& body);

    CProjectExportContext& m_context;
    std::multimap<double, Body> m_bodies; // by the length of the axis
};

} // namespace aec
