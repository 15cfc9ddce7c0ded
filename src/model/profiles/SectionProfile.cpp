#include "model/profiles/SectionProfile.h"

#include "aecmath/Contours.h"
#include "kernel/Sweep.h"

namespace aec {

struct CAbstractSectionProfile::Geometry
{
    std::vector<SPtr<const MbRegion>> regions;
    SectionSize size;
    MbCartPoint center;
    double area;
};

CAbstractSectionProfile::~CAbstractSectionProfile() = default;

std::shared_ptr<const CAbstractSectionProfile::Geometry> CAbstractSectionProfile::getGeometry() const
{
    const std::lock_guard lock(m_mutex);
    if (!m_geometry) {
        const std::vector<SPtr<MbRegion>> regions = makeRegions();
        const MbRect box = aecmath::getRegionsGabarit(regions);
        m_geometry = std::make_shared<const Geometry>(
            Geometry{{regions.begin(), regions.end()},
                     box.IsEmpty() ? SectionSize() : SectionSize{box.Width(), box.Height()},
                     aecmath::calculateRegionsCenterOfMass(regions),
                     aecmath::regionsArea(regions)});
    }
    return m_geometry;
}

std::vector<SPtr<const MbRegion>> CAbstractSectionProfile::getRegions() const
{
    return getGeometry()->regions;
}
SectionSize CAbstractSectionProfile::getSize() const
{
    return getGeometry()->size;
}
MbCartPoint CAbstractSectionProfile::getCenter() const
{
    return getGeometry()->center;
}
double CAbstractSectionProfile::getArea() const
{
    return getGeometry()->area;
}

SPtr<const MbSolid> CAbstractSectionProfile::getPrism(double length) const
{
    const auto geometry = getGeometry();
    const std::lock_guard lock(m_mutex);
    if (m_prismLength == 0 || std::abs(length - m_prismLength) > 1e-9) {
        m_prism = ExtrusionSolid({{}, getContours(geometry->regions)}, MbVector3D::zAxis, {length});
        m_prismLength = length;
    }
    return m_prism;
}

std::vector<SPtr<MbContour>> getContours(const std::vector<SPtr<const MbRegion>>& regions)
{
    std::vector<SPtr<MbContour>> contours;
    for (const SPtr<const MbRegion>& region : regions)
        contours.insert(contours.end(), region->GetContours().begin(), region->GetContours().end());
    return contours;
}

} // namespace aec
