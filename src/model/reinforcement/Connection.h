#pragma once

#include "model/core/Aspects.h"
#include "model/core/ShapeClass.h"
#include "model/reinforcement/ConnectedElements.h"

#include "kernel/Curve3D.h"

#include <variant>

namespace aec {

// Where a connection is: at a point or along a curve, in model coordinates.
class CConnectionBase
{
public:
    explicit CConnectionBase(const MbCartPoint3D& point) : m_place(point) {}
    explicit CConnectionBase(SPtr<const MbCurve3D> curve) : m_place(std::move(curve)) {}

    bool isCurve() const { return m_place.index() == 1; }
    const MbCartPoint3D& getPoint() const { return std::get<0>(m_place); } // std::bad_variant_access on a curve
    const SPtr<const MbCurve3D>& getCurve() const { return std::get<1>(m_place); }

    bool isEqual(const CConnectionBase& other) const;    // a curve also in the other direction
    double distance(const CConnectionBase& other) const; // between points squared. Both must be of one kind
    void transform(const MbMatrix3D& matrix);

private:
    std::variant<MbCartPoint3D, SPtr<const MbCurve3D>> m_place;
};

// A joint of building elements that has reinforcement of its own.
class CConnection final : public CShapeClass<CConnection, CModelObject, ShapeTypes::Connection>,
                          public IStyledObject,
                          public IReinforcedShape
{
public:
    explicit CConnection(const ObjectHost& host);
    CConnection(const CConnection& other);
    CConnection& operator=(const CConnection&) = default;
    ~CConnection() override;

    const std::optional<CConnectionBase>& getBase() const { return m_base; }
    void setBase(const CConnectionBase& base) { m_base = base; }
    bool isCurve() const { return m_base && m_base->isCurve(); }

    const std::vector<ConnectedElements>& getConnectedElements() const { return m_records; }
    void setConnectedElements(std::vector<ConnectedElements> records); // the elements of before stay parents
    void mergeConnectedElements(const CConnection& other);

    // The elements that it connects. There must be some.
    const CItemIdSet& getParentIds() const;
    bool hasParents() const { return !m_parentIds.empty(); }
    bool isParent(std::uint32_t id) const { return m_parentIds.has(id); }
    bool haveSameParents(const CConnection& other) const { return getParentIds() == other.getParentIds(); }
    void removeParentIds(const CItemIdSet& ids); // and the records that have nothing left to connect

    // Some record connects elements of these; or, for all, none would be left without them.
    bool isAffectedBy(const CItemIdSet& ids, bool all) const;

    // TwoGroups when the records are of different kinds. There must be some.
    ConnectionKind getConnectionKind() const;

    // The style is that of a point or of a curve connection; 1 stands for no reinforcement.
    std::uint32_t getReinforcementStyleId() const override;
    void setReinforcementStyleId(std::uint32_t id) override;
    bool isReinforced(const IObjectProvider& provider) const override;
    void resetReinforcementAttributes();

    std::optional<double> getCurveConnectionLength() const;
    void setCurveConnectionLength(double length);
    // Those of the host and those of users, in place of its own.
    void copyAttributesFrom(const IModelObject& source);

    void setStyleId(eStyleType, std::uint32_t id) override { setReinforcementStyleId(id); }
    std::uint32_t getStyleId(eStyleType) const override { return getReinforcementStyleId(); }
    std::map<eStyleType, std::uint32_t> getStyles() const override;
    CItemIdSet getRelatedObjectIds() const override { return {}; }

    bool isDegenerate() const override { return m_records.empty(); }
    bool isSameType(const IModelObject& other) const override;
    bool isEqualData(const IModelObject& other) const override;
    bool isEqualIds(const IModelObject& other) const override;
    CItemIdSet getCarrierIds() const override { return m_parentIds; }
    void remapIds(const IdMap& ids) override;
    void copyDataTo(CConnection& target) const;

private:
    eAttribute getStyleAttribute() const;

    std::vector<ConnectedElements> m_records;
    std::optional<CConnectionBase> m_base;
    CItemIdSet m_parentIds;
};

} // namespace aec
