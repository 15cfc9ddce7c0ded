#pragma once

#include "model/storage/EventsBuffer.h"
#include "model/storage/ShapesChangesContainer.h"

namespace aec {

class IObjectProvider;

// What the commits into the storage and into an operation have in common: the changes wait here, with their events,
// until flush.
class CChangesCollector : public IShapesChangesContainer
{
public:
    ~CChangesCollector() override;

    void add(std::unique_ptr<IModelObject> object) override;
    void modify(std::uint32_t id, const IModelObject& content) override;
    void remove(std::uint32_t id) override;
    void transform(std::uint32_t id, const IModelObject& content, const MbMatrix3D& move) override;
    // An object that is removed and added again counts as modified.
    CItemIdSet getCreatedIds() const override;
    CItemIdSet getModifiedIds() const override;
    CItemIdSet getRemovedIds() const override;

    void fireBefore() const { m_events.fireBefore(); }
    void fireAfter() { m_events.fireAfter(); }

protected:
    // The provider has the objects as they were before.
    CChangesCollector(IShapeEvents& events, const IObjectProvider& provider);

    using Objects = std::map<std::uint32_t, std::unique_ptr<IModelObject>>;

    const IObjectProvider& m_provider;
    Objects m_created;
    Objects m_modified;
    CItemIdSet m_removed;
    drawing::CEventsBuffer m_events;

private:
    bool collect(std::uint32_t id, const IModelObject& content);
    CItemIdSet replacedIds() const;
};

} // namespace aec
