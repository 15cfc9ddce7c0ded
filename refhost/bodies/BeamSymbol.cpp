/*
 * Supplies the symbolic lines of a beam. The axis and the placed section are fetched once, when
 * the symbol is made, and later queries work from these two members without asking the object
 * provider again.
 */
#include "aecmath/Curves3D.h"
#include "model/activities/AltitudeGetter.h"
#include "model/elements/Beam.h"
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
    void getSectionAt(double t, std::vector<SPtr<const MbCurve>>& section, MbPlacement3D& placement) const override
    {
        const auto contours = getContours(m_section.regions);
        section.assign(contours.begin(), contours.end());
        // The section keeps its flat contours; what changes along the beam is the placement,
        // worked out from the axis at parameter t. The axis is dereferenced here, so the beam must
        // have one.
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

} // namespace refhost
