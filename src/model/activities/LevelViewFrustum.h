#pragma once

#include "base/Observable.h"
#include "kernel/Placement3D.h"
#include "model/core/ItemIdSet.h"
#include "model/core/ObjectIdentity.h"
#include "model/storage/ShapeEvents.h"

#include <memory>
#include <optional>
#include <utility>

namespace aec {

class IScene;

class IViewSettingsObserver
{
public:
    virtual ~IViewSettingsObserver() = default;
    virtual void onViewSettingsChanged() = 0;
};

// How far the plan of a storey looks: from a height above the storey down to a height above another one, or the same.
// Who changes them tells their observers: settings.notify(&IViewSettingsObserver::onViewSettingsChanged).
class CLevelViewSettings : public common::CObservable<IViewSettingsObserver>
{
public:
    CLevelViewSettings() = default;
    CLevelViewSettings(double cutPlaneOffset, std::uint32_t viewDepthLevelId, double viewDepthOffset)
        : m_cutPlaneOffset(cutPlaneOffset), m_viewDepthLevelId(viewDepthLevelId), m_viewDepthOffset(viewDepthOffset)
    {}

    double getCutPlaneOffset() const { return m_cutPlaneOffset; }
    std::uint32_t getViewDepthLevelId() const { return m_viewDepthLevelId; }
    double getViewDepthOffset() const { return m_viewDepthOffset; }

    friend bool operator==(const CLevelViewSettings& a, const CLevelViewSettings& b);

private:
    double m_cutPlaneOffset = 1500;
    std::uint32_t m_viewDepthLevelId = ReservedItemId::ItemNoName;
    double m_viewDepthOffset = 0;
};

class IViewFrustumObserver
{
public:
    virtual ~IViewFrustumObserver() = default;
    virtual void onFrustumChanged(double upper, double lower) = 0;
};

class ILevelViewFrustum : public common::IListenable<IViewFrustumObserver>
{
public:
    // Of the cut plane and of the lowest that is seen, in mm in the building. Nothing when a level is missing.
    virtual std::optional<std::pair<double, double>> getAltitudes() const = 0;
    virtual std::optional<std::pair<MbPlacement3D, MbPlacement3D>> getPlanes() const = 0;
};

// Keeps the heights of a view true while its levels and settings change. It goes before the scene; the settings may go
// before it, and then it has no heights any more.
class CLevelViewFrustum final : public ILevelViewFrustum, private IShapeEvents, private IViewSettingsObserver
{
public:
    CLevelViewFrustum(std::uint32_t baseLevelId, IScene* scene, std::weak_ptr<CLevelViewSettings> settings);
    CLevelViewFrustum(const CLevelViewFrustum&) = delete;
    CLevelViewFrustum& operator=(const CLevelViewFrustum&) = delete;
    ~CLevelViewFrustum() override;

    std::optional<std::pair<double, double>> getAltitudes() const override;
    std::optional<std::pair<MbPlacement3D, MbPlacement3D>> getPlanes() const override;
    void addListener(IViewFrustumObserver* observer) override { m_observers.addObserver(observer); }
    void removeListener(IViewFrustumObserver* observer) override { m_observers.removeObserver(observer); }

private:
    void onShapesModified(const CItemIdSet& ids) override;
    void onPhantomStateChanged(const CItemIdSet& ids, bool isPhantom) override;
    void onViewSettingsChanged() override;
    void onBeforeShapesAdded(const CItemIdSet&) override {}
    void onShapesAdded(const CItemIdSet&) override {}
    void onBeforeShapesModified(const CItemIdSet&) override {}
    void onBeforeShapesRemoved(const CItemIdSet&) override {}
    void onShapesRemoved(const CItemIdSet&) override {}
    void onBeforeShapesMoved(const std::map<std::uint32_t, MbMatrix3D>&) override {}
    void onShapesMoved(const std::map<std::uint32_t, MbMatrix3D>&) override {}
    void onBeforePhantomStateChanged(const CItemIdSet&, bool) override {}

    CItemIdSet getLevelIds() const;
    void notify() const;

    std::uint32_t m_baseLevelId;
    IScene* m_pScene;
    std::weak_ptr<CLevelViewSettings> m_viewSettings;
    common::CObservable<IViewFrustumObserver> m_observers;
};

} // namespace aec
