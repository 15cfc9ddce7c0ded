/*
 * Works out the heights of the cut plane and of the view depth from two levels and the view
 * settings, and tells observers when they may have changed. No height is stored: getAltitudes
 * reads the scene and the settings anew each time. The object listens to both from construction to
 * destruction, and its three handlers end in notify, which stays silent while a height can't be
 * found.
 */
#include "model/activities/LevelViewFrustum.h"

#include "aecmath/Precise.h"
#include "model/elements/Level.h"
#include "model/storage/IObjectProvider.h"
#include "model/storage/IScene.h"

namespace aec {

bool operator==(const CLevelViewSettings& a, const CLevelViewSettings& b)
{
    return a.m_viewDepthLevelId == b.m_viewDepthLevelId && aecmath::isEqual(a.m_cutPlaneOffset, b.m_cutPlaneOffset) &&
           aecmath::isEqual(a.m_viewDepthOffset, b.m_viewDepthOffset);
}

CLevelViewFrustum::CLevelViewFrustum(std::uint32_t baseLevelId, IScene* scene,
                                     std::weak_ptr<CLevelViewSettings> settings)
    : m_baseLevelId(baseLevelId), m_pScene(scene), m_viewSettings(std::move(settings))
{
    AEC_ASSERT(m_pScene);
    AEC_ASSERT(m_baseLevelId != aec::ReservedItemId::ItemNoName);
    // The settings are held weakly, so they may go later, but they must exist now to be observed.
    const auto pViewSettings = m_viewSettings.lock();
    AEC_ASSERT(pViewSettings);
    m_pScene->getShapeEvents().addListener(this);
    pViewSettings->addObserver(this);
}

CLevelViewFrustum::~CLevelViewFrustum()
{
    // The scene is used here without a test, so it must outlive this object. The settings need
    // not.
    m_pScene->getShapeEvents().removeListener(this);
    if (const auto settings = m_viewSettings.lock())
        settings->removeObserver(this);
}

std::optional<std::pair<double, double>> CLevelViewFrustum::getAltitudes() const
{
    const auto settings = m_viewSettings.lock();
    if (!settings)
        return std::nullopt;
    const IObjectProvider& objects = m_pScene->getActualObjectProvider();
    const auto* base = shapeCast<drawing::CLevel>(objects.get(m_baseLevelId));
    const auto* depth = shapeCast<drawing::CLevel>(objects.get(settings->getViewDepthLevelId()));
    if (!base || !depth)
        return std::nullopt;
    // Each offset counts from its own level. With the base at 3000, a cut offset of 1200, and a
    // depth level at 0 with an offset of -100, the pair is 4200 and -100.
    return std::pair(settings->getCutPlaneOffset() + base->getElevation(),
                     settings->getViewDepthOffset() + depth->getElevation());
}

std::optional<std::pair<MbPlacement3D, MbPlacement3D>> CLevelViewFrustum::getPlanes() const
{
    const auto altitudes = getAltitudes();
    if (!altitudes)
        return std::nullopt;
    return std::pair(MbPlacement3D({0, 0, altitudes->first}), MbPlacement3D({0, 0, altitudes->second}));
}

CItemIdSet CLevelViewFrustum::getLevelIds() const
{
    CItemIdSet ids{m_baseLevelId};
    // The depth level may be the base itself; the set then holds one id.
    if (const auto settings = m_viewSettings.lock())
        ids.insert(settings->getViewDepthLevelId());
    return ids;
}

void CLevelViewFrustum::notify() const
{
    if (const auto altitudes = getAltitudes())
        m_observers.notify(&IViewFrustumObserver::onFrustumChanged, altitudes->first, altitudes->second);
}

// A level that is hidden by the open operation counts again when it comes back.
void CLevelViewFrustum::onShapesModified(const CItemIdSet& ids)
{
    const CItemIdSet levels = getLevelIds().intersection(ids);
    // One hidden level among those changed is enough to hold the message back.
    if (!levels.empty() && std::none_of(levels.begin(), levels.end(), [&](auto id) { return m_pScene->isPhantom(id); }))
        notify();
}

void CLevelViewFrustum::onPhantomStateChanged(const CItemIdSet& ids, bool isPhantom)
{
    // Only the return is reported, which also makes up for changes held back while the level was
    // hidden.
    if (!isPhantom && getLevelIds().intersects(ids))
        notify();
}

void CLevelViewFrustum::onViewSettingsChanged()
{
    notify();
}

} // namespace aec
