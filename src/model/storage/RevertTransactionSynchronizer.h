#pragma once

#include "model/storage/EventsBuffer.h"
#include "model/storage/ShapesChangesContainer.h"

namespace aec {

class IObjectProvider;

// Turns the changes of a cancelled operation into the events of their undoing. Changes nothing itself.
class CRevertTransactionSynchronizer final : public IShapesChangesContainer
{
public:
    // The provider shows what the model returns to.
    CRevertTransactionSynchronizer(IShapeEvents& events, const IObjectProvider& provider)
        : m_provider(provider), m_events(events)
    {}

    void add(std::unique_ptr<IModelObject> object) override;
    void modify(std::uint32_t id, const IModelObject& content) override;
    void remove(std::uint32_t id) override;
    void transform(std::uint32_t id, const IModelObject& content, const MbMatrix3D& move) override;
    void setPhantomState(const CItemIdSet& ids, bool isPhantom) override;
    void setValidState(const CItemIdSet&, bool) override {}
    void flush() override {}
    CItemIdSet getCreatedIds() const override { return {}; }
    CItemIdSet getModifiedIds() const override { return m_modified; }
    CItemIdSet getRemovedIds() const override { return {}; }

    drawing::CEventsBuffer& events() { return m_events; }

private:
    const IObjectProvider& m_provider;
    drawing::CEventsBuffer m_events;
    CItemIdSet m_modified;
};

} // namespace aec
