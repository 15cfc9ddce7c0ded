#pragma once

#include "model/core/ShapeClass.h"
#include "model/elements/ElementAspects.h"
#include "model/reinforcement/Curve3DBasedShape.h"

#include <mutex>

namespace aec {

class IMui;
class IRebarGeometryProvider;

namespace drawing {

// One reinforcing bar. Its diameter, reinforcement class and material are those of its reinforcement unit style. It
// goes where the wall or slab goes that it owns; one that was drawn by itself owns none.
class CRebar final : public CShapeClass<CRebar, CLayeredMaterialAspect<CCurve3DBasedShape>, ShapeTypes::Rebar>
{
public:
    static constexpr NewAttribute c_attributes[] = {eAttribute::RebarStyleId,     eAttribute::RebarElevation,
                                                    eAttribute::RebarLevelId,     eAttribute::RebarMark,
                                                    eAttribute::RebarFirstOfPair, eAttribute::RebarSecondOfPair};

    explicit CRebar(const ObjectHost& host) : CShapeClass(host) {}

    CItemIdSet getCarrierIds() const override { return getOwnedIds(); }

    CValue getStyleParameter(int key) const;
    double getDiameter() const; // in mm
    std::uint32_t getReinforcementClassId() const { return getStyleId(eStyleType::eReinforcementClass); }
    std::wstring createName(const IMui& texts) const;

    // The axis with its bends, in the coordinates of the level or in its own: once computed, or set, it stays. Null for
    // a bar that can't be bent that way. The first one may ask for it on any thread.
    SPtr<const MbCurve3D> getFilletCurve() const { return placed(getLocalFilletCurve()); }
    SPtr<const MbCurve3D> getLocalFilletCurve() const;
    double getFilletCurveLength() const;
    void setFilletCurve(SPtr<const MbCurve3D> curve) { m_filletCurve.curve = std::move(curve); }
    void setRebarGeometryProvider(const IRebarGeometryProvider* provider) { m_pGeometryProvider = provider; }

    // Two lengths of the host's. Imported bars have none.
    std::optional<std::pair<double, double>> getAttributePair() const;
    void setAttributePair(const std::pair<double, double>& pair);
    void removeAttributePair();

    // Also of the class and the material, which can only be set on the unit style.
    std::uint32_t getStyleId(eStyleType styleType) const override;
    std::map<eStyleType, std::uint32_t> getStyles() const override;

    bool isDegenerate() const override;
    bool isSameType(const IModelObject& other) const override;
    bool isEqualData(const IModelObject& other) const override;
    void copyDataTo(CRebar& target) const;

private:
    struct FilletCurve
    {
        FilletCurve() = default;
        FilletCurve(const FilletCurve& other) : curve(other.curve) {}
        FilletCurve& operator=(const FilletCurve& other)
        {
            curve = other.curve;
            return *this;
        }

        SPtr<const MbCurve3D> curve;
        std::mutex mutex;
    };

    mutable FilletCurve m_filletCurve;
    const IRebarGeometryProvider* m_pGeometryProvider = nullptr;
};

} // namespace drawing
} // namespace aec
