#pragma once

#include "base/Guid.h"
#include "kernel/Region.h"
#include "kernel/Solid.h"

#include <cstdint>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

namespace aec {

// Named numbers of an object, lengths in mm, that a host can list, read and, where the object allows it, write. All
// answer false for a parameter that the object doesn't have.
class IParameterContainer
{
public:
    virtual ~IParameterContainer() = default;

    virtual std::vector<Guid> getParameterIds() const = 0;
    virtual bool hasParameter(const Guid& id) const = 0;
    virtual bool getParameterName(const Guid& id, std::wstring& name) const = 0;
    virtual bool getParameterValue(const Guid& id, double& value) const = 0;
    virtual bool setParameterValue(const Guid& id, double value) = 0;

    // What a host's editor asks besides. These are the answers of section profiles.
    virtual int getContainerCode() const { return 3; }
    virtual int getParameterTypeCode(const Guid& id) const = 0;
    virtual bool reservedQueryA() const { return false; }
    virtual bool reservedQueryB() const { return false; }
    virtual bool reservedQueryC() const { return false; }
    virtual bool reservedQueryD() const { return false; }
    virtual bool reservedQueryE() const { return false; }
    virtual bool reservedTextQuery(const Guid&, std::wstring& text) const
    {
        text.clear();
        return false;
    }
    virtual bool reservedFlag() const { return true; }
};

// Shared with hosts and their files.
enum class eSectionProfileType : std::uint32_t
{
    Rectangle = 0,
    Ellipse = 1,
    TShape = 2,
    IShape = 3,
    LShape = 4,
    UShape = 5,
    Trapezium = 6,
    Triangle = 7,
    OneBevelGussetPlate = 8,
    TwoBevelGussetPlate = 9,
    FourBevelGussetPlate = 10,
    UserDefined = 11,
};

struct SectionSize
{
    double width = 0;
    double height = 0;
};

// The cross-section of a beam or column, or the outline of a plate, in coordinates of its own. Any number of threads
// may ask while none changes it.
class CAbstractSectionProfile : public IParameterContainer
{
public:
    CAbstractSectionProfile() = default;
    CAbstractSectionProfile(const CAbstractSectionProfile& other); // shares what is known of the shape
    CAbstractSectionProfile& operator=(const CAbstractSectionProfile&) = delete;
    ~CAbstractSectionProfile() override;

    virtual eSectionProfileType getProfileType() const = 0;
    virtual std::uint32_t getProfileTypeNameId() const = 0; // of the host's text
    virtual std::uint32_t getProfileId() const = 0;
    virtual Guid getProfileGuid() const = 0;

    // The same kind of profile with the same shape, whatever the ids are.
    virtual bool isEqual(const CAbstractSectionProfile& other) const = 0;
    virtual std::shared_ptr<CAbstractSectionProfile> clone() const = 0;
    virtual std::shared_ptr<CAbstractSectionProfile> copy() const = 0; // without an identity of its own

    // The shape and what follows from it, calculated once.
    std::vector<SPtr<const MbRegion>> getRegions() const;
    SectionSize getSize() const;   // of the box
    MbCartPoint getCenter() const; // of mass
    double getArea() const;        // in mm2
    // The body that the shape makes along Z, or null. The last one is kept, as most elements of a section are as long
    // as others.
    SPtr<const MbSolid> getPrism(double length) const;

    virtual std::vector<SPtr<const MbCurve>> getSectionCurves() const = 0; // the lines that stand for it in drawings

protected:
    virtual std::vector<SPtr<MbRegion>> makeRegions() const = 0;

    // Every change of the shape goes through here.
    template <class Change>
    void changeShape(Change change)
    {
        const std::lock_guard lock(m_mutex);
        m_geometry.reset();
        m_prismLength = 0;
        change();
    }
    void setRegions(const std::vector<SPtr<MbRegion>>& regions); // those that makeRegions would give

private:
    struct Geometry;
    static std::shared_ptr<const Geometry> makeGeometry(const std::vector<SPtr<MbRegion>>& regions);
    std::shared_ptr<const Geometry> getGeometry() const;

    mutable std::mutex m_mutex;
    mutable std::shared_ptr<const Geometry> m_geometry;
    mutable SPtr<const MbSolid> m_prism;
    mutable double m_prismLength = 0; // 0 for none
};

// The outlines and holes of all regions.
std::vector<SPtr<MbContour>> getContours(const std::vector<SPtr<const MbRegion>>& regions);

} // namespace aec
