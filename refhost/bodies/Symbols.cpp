/*
 * Supplies the axis and the section outlines by which beams and columns are drawn as symbols. A
 * beam keeps its axis and section and works out the placement of the section on request, for
 * whatever point of the axis is asked for. A column is settled at once: its curves are moved into
 * place and packed into a composite.
 */
#include "aecmath/Curves3D.h"
#include "model/elements/AltitudeGetter.h"
#include "model/elements/Beam.h"
#include "model/elements/Column.h"
#include "refhost/bodies/Bodies.h"

namespace refhost {

using namespace aec;

namespace {

// The axis as it runs through the model, and the outlines of the section on it.
class BeamSymbol final : public IBeamSymbolicGeometry
{
public:
    BeamSymbol(const drawing::CBeam& beam, const IObjectProvider& objects)
        : m_axis(beam.getAbsoluteBaseline3D(objects)), m_section(beam.getPlacedSection())
    {}

    std::vector<SPtr<const MbCurve3D>> getAxisGeometry() const override { return {m_axis}; }
    // The outlines stay in the section's own plane and are the same for each t; only the placement
    // follows the axis. What the caller had in the vector is replaced.
    void getSectionAt(double t, std::vector<SPtr<const MbCurve>>& section, MbPlacement3D& placement) const override
    {
        const auto contours = getContours(m_section.regions);
        section.assign(contours.begin(), contours.end());
        placement = aecmath::calculateShapeSectionProfilePlacement(*m_axis, t, m_section.placement);
    }

private:
    SPtr<const MbCurve3D> m_axis;
    PlacedSection m_section;
};

} // namespace

std::unique_ptr<const IBeamSymbolicGeometry> makeBeamSymbol(const drawing::CBeam& beam, const IObjectProvider& objects)
{
    return std::make_unique<BeamSymbol>(beam, objects);
}

BodyPart makeColumnSymbol(const drawing::CColumn& column, const IObjectProvider& objects)
{
    auto symbol = std::make_shared<SymbolicGeometry>();
    const SPtr<MbCurve3D> axis = column.getAxis();
    // Move changes the curve itself, so the axis must be raised before it goes into the symbol.
    axis->Move({0, 0, CAltitudeGetter(objects).getAltitude(column) + column.getElevationOffset()});
    symbol->axisCurves.push_back(axis);
    const PlacedSection section = column.getPlacedSection();
    for (const SPtr<MbContour>& contour : getContours(section.regions)) {
        // The transform works in place; on a copy it leaves the contour of the section's region as
        // it was.
        const SPtr<MbContour> placed = contour->Duplicate();
        placed->Transform(section.placement.GetMatrixFrom());
        symbol->sectionCurves.push_back(placed);
    }
    auto composite = std::make_shared<CompositeGeometry>();
    composite->symbolics.emplace_back(std::move(symbol));
    return {GeometryParts::Symbol, CompositeInstance(std::move(composite))};
}

} // namespace refhost
