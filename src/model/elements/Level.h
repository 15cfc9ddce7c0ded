#pragma once

#include "model/core/NamedObject.h"
#include "model/core/ShapeClass.h"

namespace aec::drawing {

// A storey: a named height that the objects of the building stand on.
class CLevel final : public CShapeClass<CLevel, CModelObject, ShapeTypes::Level>, public INamedObject
{
public:
    static constexpr NewAttribute c_attributes[] = {{eAttribute::LevelName, NewAttribute::Initial}};

    explicit CLevel(const ObjectHost& host) : CShapeClass(host) {}

    double getElevation() const { return m_elevation; } // mm above the project's zero
    void setElevation(double elevation) { m_elevation = elevation; }

    std::wstring getName() const override;
    void setName(const std::wstring& name) override;

    // Signed, in metres with three decimals: "+3,000", "-1,500", "±0,000".
    std::wstring formatElevation() const;

    bool isEqualData(const IModelObject& other) const override;
    void copyDataTo(CLevel& target) const;

private:
    double m_elevation = 0;
};

} // namespace aec::drawing
