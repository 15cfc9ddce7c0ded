/*
 * Calculates the regions, box, centre of mass and area of a profile together on first request and
 * keeps them for later ones. The results sit in an immutable block behind a shared pointer, so
 * copies of a profile can share it and a change merely replaces the pointer. One mutex guards this
 * block and the last prism.
 */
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

CAbstractSectionProfile::CAbstractSectionProfile(const CAbstractSectionProfile& other)
{
    const std::lock_guard lock(other.m_mutex);
    m_geometry = other.m_geometry;
    m_prism = other.m_prism;
    m_prismLength = other.m_prismLength;
}

CAbstractSectionProfile::~CAbstractSectionProfile() = default;

std::shared_ptr<const CAbstractSectionProfile::Geometry>
CAbstractSectionProfile::makeGeometry(const std::vector<SPtr<MbRegion>>& regions)
{
    const MbRect box = aecmath::getRegionsGabarit(regions);
    return std::make_shared<const Geometry>(
        Geometry{{regions.begin(), regions.end()},
                 box.IsEmpty() ? SectionSize() : SectionSize{box.Width(), box.Height()},
                 aecmath::calculateRegionsCenterOfMass(regions),
                 aecmath::regionsArea(regions)});
}

std::shared_ptr<const CAbstractSectionProfile::Geometry> CAbstractSectionProfile::getGeometry() const
{
    const std::lock_guard lock(m_mutex);
    // makeRegions runs under the lock, which isn't recursive: an override that asked this profile
    // for its size or regions would hang.
    if (!m_geometry)
        m_geometry = makeGeometry(makeRegions());
    return m_geometry;
}

void CAbstractSectionProfile::setRegions(const std::vector<SPtr<MbRegion>>& regions)
{
    // The kept prism stays, so a new shape must have gone through changeShape first, and this call
    // must come after it, not inside its callback.
    const std::lock_guard lock(m_mutex);
    m_geometry = makeGeometry(regions);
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
    // This takes the same mutex, so it has to come before the lock below.
    const auto geometry = getGeometry();
    const std::lock_guard lock(m_mutex);
    // changeShape zeroes the length but leaves the old solid, hence the test for 0. With 3000
    // kept, 3000.5 makes a new prism; a null result is kept too.
    if (m_prismLength == 0 || std::abs(length - m_prismLength) > 1e-9) {
        m_prism = ExtrusionSolid({{}, getContours(geometry->regions)}, MbVector3D::zAxis, {length});
        m_prismLength = length;
    }
    return m_prism;
}

std::vector<SPtr<MbContour>> getContours(const std::vector<SPtr<const MbRegion>>& regions)
{
    std::vector<SPtr<MbContour>> contours;
    // Only pointers are gathered, so the contours are still those of the regions.
    for (const SPtr<const MbRegion>& region : regions)
        contours.insert(contours.end(), region->GetContours().begin(), region->GetContours().end());
    return contours;
}

} // namespace aec
