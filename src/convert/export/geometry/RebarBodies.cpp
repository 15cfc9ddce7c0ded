/*
 * Writes each bar as a swept disk the first time its shape occurs and as a mapped copy after that.
 * Every axis is brought into a frame derived from its own start and first bend, so equal bars
 * compare equal wherever they lie. The first bar is written plainly, and only a second one like it
 * turns that body into a shared map, so single bars carry no mapping.
 */
#include "convert/export/geometry/RebarBodies.h"

#include "convert/export/ProjectExportContext.h"
#include "convert/export/geometry/IfcBodyRepresentationExporter.h"
#include "convert/export/geometry/IfcMbSolidExporter.h"
#include "convert/export/materials/IfcStyledItemExporter.h"
#include "ifc2x3/IfcMappedItem.h"
#include "ifc2x3/IfcProductDefinitionShape.h"
#include "ifc2x3/IfcRepresentationMap.h"
#include "ifc2x3/IfcShapeRepresentation.h"
#include "ifc2x3/IfcSweptDiskSolid.h"
#include "kernel/Contour3D.h"

namespace aec {

namespace {

using Bodies = CIfcBodyRepresentationExporter;

constexpr double c_accuracy = 1e-4; // mm

// Moved bars have the same frame on them: Z along the start, X towards the first bend.
MbPlacement3D getFrame(const MbCurve3D& axis)
{
    const MbCartPoint3D start = axis.GetLimitPoint(1);
    const MbVector3D along = axis.GetLimitTangent(1);
    const auto* contour = dynamic_cast<const MbContour3D*>(&axis);
    // The tangent has unit length, so the product's length is the distance of the point from the
    // line through the start.
    const auto isAside = [&](const MbCartPoint3D& p) { return (along | (p - start)).Length() > 0.01; };
    for (size_t i = 0; contour && i < contour->GetSegmentsCount(); ++i) {
        const MbCurve3D& segment = *contour->GetSegment(i);
        // The middle counts as well as the end, because an arc can bend away and come back to that
        // line.
        for (const MbCartPoint3D& p : {segment.PointOn(segment.GetTMid()), segment.GetLimitPoint(2)})
            if (isAside(p))
                return {start, along, p - start};
    }
    // Without a bend there is no direction to prefer, and a turn about its own axis leaves a
    // straight round bar unchanged.
    return {start, along};
}

} // namespace

CRebarBodies::Body* CRebarBodies::findBody(const MbCurve3D& axis, double length, double diameter,
                                           const std::optional<MbColor>& color)
{
    // Length only narrows the search: bars bent differently can be equally long, so the axes are
    // compared too. Colour must match because it is attached to the solid that the copies share.
    for (auto known = m_bodies.lower_bound(length - c_accuracy);
         known != m_bodies.end() && known->first <= length + c_accuracy; ++known) {
        Body& body = known->second;
        if (body.diameter == diameter && body.color == color && body.axis->IsSame(axis, c_accuracy))
            return &body;
    }
    return nullptr;
}

// Turns the body of the first bar into one that is mapped there.
void CRebarBodies::share(Body& body)
{
    // The items must move into the map before they are replaced below. The representation object
    // itself stays, so the first bar's product shape remains valid.
    body.map = Bodies::createRepresentationMap(
        m_context, Bodies::createBodyRepresentation(m_context, body.representation->m_Items));
    body.representation->m_RepresentationType = L"MappedRepresentation";
    body.representation->m_Items = {Bodies::makeIdentityMappedItem(m_context, body.map)};
}

std::shared_ptr<IfcProductDefinitionShape> CRebarBodies::createShape(const MbCurve3D& axis, double diameter,
                                                                     const std::optional<MbColor>& color)
{
    const MbPlacement3D frame = getFrame(axis);
    const SPtr<MbCurve3D> local = axis.Duplicate();
    local->Transform(frame.GetMatrixInto());
    const double length = axis.GetMetricLength();
    if (Body* known = findBody(*local, length, diameter, color)) {
        if (!known->map)
            share(*known);
        // The shared solid lies where the first bar is, so a point goes into that bar's frame and
        // out of the new one's. For two parallel bars 1000 apart this is a plain shift by 1000.
        const MbPlacement3D move(known->frame.GetMatrixInto() * frame.GetMatrixFrom());
        return Bodies::createProductShape(m_context, Bodies::createMappedItem(m_context, known->map, move));
    }
    const auto solid = ifc::CIfcMbSolidExporter::createSweptDiskSolid(m_context, axis, diameter / 2, 0);
    exportColor(m_context, color, {solid});
    const auto representation = Bodies::createBodyRepresentation(m_context, {solid});
    m_bodies.emplace(length, Body{local, frame, diameter, color, representation, nullptr});
    return Bodies::createProductShape(m_context, representation);
}

} // namespace aec
