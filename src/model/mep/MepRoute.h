#pragma once

#include "kernel/Contour3D.h"
#include "model/core/ItemPatches.h"
#include "model/core/ShapeClass.h"
#include "model/mep/RouteTerminal.h"
#include "model/mepstyles/SystemType.h"

namespace aec {

// The centre line of a route: straight pieces, never changed once they are here, so that copies share them.
struct RoutePath
{
    SPtr<const MbContour3D> curve; // may be null
    // One for each corner, the ends included. Corners keep their ids while the route is edited.
    std::vector<std::uint32_t> pointIds;

    RoutePath() = default;
    explicit RoutePath(const SPtr<const MbContour3D>& contour); // numbers the corners
    RoutePath(const SPtr<const MbContour3D>& contour,
              std::vector<std::uint32_t> pointIds); // the ids of an edited route

    friend bool operator==(const RoutePath& a, const RoutePath& b); // the same way, whatever the ids are
};

// What a route is joined to at one of its ends.
struct RouteTerminal
{
    std::uint32_t itemId = ReservedItemId::ItemNoName; // nothing: the end is free
    std::optional<std::uint64_t> pointIndex{};         // which of its ports; for a route, which corner

    friend bool operator==(const RouteTerminal&, const RouteTerminal&) = default;
};

struct RouteTerminals
{
    RouteTerminal source;
    RouteTerminal target;

    friend bool operator==(const RouteTerminals&, const RouteTerminals&) = default;
};

// The way of pipes, ducts or cables through the building, in the coordinates of the model. Segments, fittings and
// accessories lie on it; other routes branch off it, as they do from a terminal.
class CMepRoute final
    : public CShapeClass<CMepRoute, CRouteTerminalAspect<CStylesAspect<CModelObject>>, ShapeTypes::MepRoute>,
      public IItemPatchOwner
{
public:
    static constexpr NewAttribute c_attributes[] = {eAttribute::MepRouteSystemStyleId};

    explicit CMepRoute(const ObjectHost& host) : CShapeClass(host) {}

    const SPtr<const MbContour3D>& getPath() const { return m_path.curve; }
    void setPath(const SPtr<const MbContour3D>& contour) { m_path = RoutePath(contour); }
    const RoutePath& getRoutePath() const { return m_path; }
    void setRoutePath(const RoutePath& path) { m_path = path; }

    const RouteTerminals& getTerminals() const { return m_terminals; }
    void setTerminals(const RouteTerminals& terminals) { m_terminals = terminals; }
    std::uint32_t getSourceId() const { return m_terminals.source.itemId; }
    std::uint32_t getTargetId() const { return m_terminals.target.itemId; }

    // A route without a type takes that of the first system that it is given.
    std::uint32_t getSystemStyleId() const { return getStyleId(eStyleType::eMepSystemStyle); }
    void setSystemStyleId(std::uint32_t id) { setStyleId(eStyleType::eMepSystemStyle, id); }
    eSystemType getSystemType() const { return m_systemType; }
    void setSystemType(eSystemType type) { m_systemType = type; }
    eSystemTypeGroup getSystemTypeGroup() const { return getGroupOfSystemType(m_systemType); }

    CItemIdSet getRelatedObjectIds() const override { return {getSourceId(), getTargetId()}; }
    std::int32_t getItemPatch() const override; // fails for a route without a type

    bool isSameType(const IModelObject& other) const override;
    bool isEqualData(const IModelObject& other) const override;
    bool isEqualIds(const IModelObject& other) const override;
    void remapIds(const IdMap& ids) override;
    void onAttributeChanged(CEnumAttribute attribute) override;
    void copyDataTo(CMepRoute& target) const;

private:
    RoutePath m_path;
    RouteTerminals m_terminals;
    eSystemType m_systemType = eSystemType::None;
};

} // namespace aec
