/*
 * Turns beams that are one swept section into model beams and leaves the others as meshes. A
 * section is read first, its sweep gives a line or an arc as baseline, and the place of the
 * section is then told as offsets and a turn against that baseline. Connections come last, as they
 * need the beams in the model.
 */
#include "aecmath/Curves3D.h"
#include "convert/core/IfcImportError.h"
#include "convert/core/IfcPlacementAlgo.h"
#include "convert/import/elements/SectionImporter.h"
#include "convert/import/geometry/RequiredAttributes.h"
#include "ifc2x3/IfcAxis1Placement.h"
#include "ifc2x3/IfcBeam.h"
#include "ifc2x3/IfcRevolvedAreaSolid.h"
#include "kernel/Arc3D.h"
#include "kernel/Line3D.h"
#include "model/elements/Beam.h"
#include "model/joints/BeamConnectionsProcessor.h"
#include "model/storage/ITransaction.h"
#include "model/storage/ObjectSet.h"

namespace aec {

namespace {

using drawing::CBeam;
using drawing::MeshValue;

// From the plane of the section on.
SPtr<MbCurve3D> makeLineBaseline(const IfcBeam& beam, const ImportedSection& section,
                                 const ifc::CIfcMeasureFactorsProvider& factors)
{
    const MbVector3D way = section.getWay(factors);
    // The way may run with or against the normal of the section; a slanted one would make an end
    // that isn't square to the beam.
    if (!way.Colinear(section.placement.GetAxisZ()))
        IFC_IMPORT_THROW(beam, L"Unsupported direction of extrusion.");
    const MbCartPoint3D& begin = section.placement.GetOrigin();
    return new MbLineSegment3D(begin, begin + way);
}

SPtr<MbCurve3D> makeArcBaseline(const IfcBeam& beam, const ImportedSection& section,
                                const ifc::CIfcMeasureFactorsProvider& factors)
{
    const IfcRevolvedAreaSolid& solid = *section.solid.getRevolvedAreaSolid();
    const double angle = factors.getAngle(ifc::required(solid, solid.m_Angle));
    const MbAxis3D own = ifc::convertAxis1Placement(ifc::required(solid, solid.m_Axis), factors);
    // The axis is given in the coordinates of the section. A negative angle turns the axis round,
    // so that the rotation by the absolute angle below goes the same way: -90 degrees about +z is
    // 90 about -z.
    const MbAxis3D axis(section.placement.GetPointFrom(own.origin),
                        section.placement.GetVectorFrom(own.direction) * (angle < 0 ? -1 : 1));
    if (!axis.direction.Colinear(MbVector3D::zAxis))
        IFC_IMPORT_THROW(beam, L"Unsupported orientation of revolution axis.");

    // A solid that stands on the axis has its section beside it.
    MbCartPoint3D begin = section.placement.GetOrigin();
    // A start on the axis would give an arc without a radius.
    if (aecmath::isEqual(begin, axis.PointProjection(begin), 1))
        begin = section.frame.GetOrigin();
    MbCartPoint3D end = begin;
    end.Rotate(axis, std::abs(angle));
    // After a full turn the end falls on the start, so the points alone can't tell a circle from
    // an empty arc.
    const bool isCircle = aecmath::AnglePrecise(std::abs(angle)) >= 2 * std::numbers::pi;
    return new MbArc3D(axis.PointProjection(begin), begin, end, axis.direction, isCircle ? 0 : 1);
}

// Nothing for a beam that isn't one swept section.
std::unique_ptr<CBeam> makeBeam(ElementImport& run, CSectionImporter& sections, const std::shared_ptr<IfcBeam>& source)
{
    const auto section = sections.readSection(*source);
    if (!section)
        return nullptr;
    const ifc::CIfcMeasureFactorsProvider& factors = run.context.getMeasureFactors();
    const SPtr<MbCurve3D> baseline = section->solid.getExtrudedAreaSolid()
                                         ? makeLineBaseline(*source, *section, factors)
                                         : makeArcBaseline(*source, *section, factors);
    if (sections.isDrawnFromItsSide(*section, baseline->GetMetricLength()))
        return nullptr;
    const MbPlacement3D& frame = section->frame;
    const MbVector3D tangent = baseline->GetLimitTangent(1);
    if (!tangent.Colinear(frame.GetAxisZ()))
        IFC_IMPORT_THROW(*source, L"Unsupported placement orientation.");

    // Sections look against the axis of their beam, so it ends where a section stands that looks along it.
    const MbCartPoint3D begin = baseline->GetLimitPoint(1);
    // With a line from x = 0 to 5000 and a section that looks along +x, the product is positive:
    // the baseline then runs from 5000 to 0, and its frame is taken at the maximum parameter,
    // which is again x = 0. The start was read before the reversal and still is where the section
    // stands.
    const bool endsHere = tangent * frame.GetAxisZ() > 0;
    if (endsHere)
        baseline->Inverse();
    const MbPlacement3D upright =
        aecmath::calculatePlacementOnBaseline(*baseline, endsHere ? baseline->GetTMax() : baseline->GetTMin());
    const MbVector x = upright.VectorProjection(frame.GetAxisX());
    const MbCartPoint3D beginInSection = frame.GetPointInto(begin);

    auto beam = run.createObject<CBeam>();
    sections.describe(*beam, source, *section);
    beam->setBaseline3D(baseline);
    beam->setInsertPointPlacement(1);
    // Where the baseline meets the section at (0, 150), the section has to shift by -150 in y.
    beam->setOffsetX(-beginInSection.x);
    beam->setOffsetY(-beginInSection.y);
    beam->setRotationAngle(aecmath::gradNormalize(std::atan2(x.y, x.x) * 180 / std::numbers::pi));
    beam->setFirstEndKind(1);
    beam->setSecondEndKind(1);
    return beam->isDegenerate() ? nullptr : std::move(beam);
}

} // namespace

void importBeams(ElementImport& run)
{
    CSectionImporter sections(run, eStyleType::eBeamStyle);
    CItemIdSet ids;
    run.forEach<IfcBeam>([&](const std::shared_ptr<IfcBeam>& source) {
        // A null beam, such as a degenerate one, goes on as a mesh; its id stays out of the set
        // for the connections.
        if (auto beam = run.tryToMake(*source, [&] { return makeBeam(run, sections, source); }))
            ids.insert(run.addObject(*source, std::move(beam)));
        else
            sections.keepAsMesh(source, {MeshValue::Length, MeshValue::Width, MeshValue::Height});
    });
    run.attempt("Imported beams can't be connected", [&] {
        drawing::processBeamConnections(
            drawing::collectBeamIntersections({run.target, ids}, {run.target, CItemIdSet()}), run.target);
    });
}

} // namespace aec
