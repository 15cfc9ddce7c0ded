#pragma once

#include <cstdint>
#include <map>

class CItemIdSet;
struct MbMatrix3D;

namespace aec {

// Follows the model as the scene's actual-object provider shows it, an open operation included. Every change is told
// twice: before, while the provider shows the old state, and after. A listener doesn't change the model; an exception
// from it reaches whoever made the change, after the change is complete and everybody has been told.
class IShapeEvents
{
public:
    virtual ~IShapeEvents() = default;

    virtual void onBeforeShapesAdded(const CItemIdSet& ids) = 0;
    virtual void onShapesAdded(const CItemIdSet& ids) = 0;
    virtual void onBeforeShapesModified(const CItemIdSet& ids) = 0;
    virtual void onShapesModified(const CItemIdSet& ids) = 0;
    virtual void onBeforeShapesRemoved(const CItemIdSet& ids) = 0;
    virtual void onShapesRemoved(const CItemIdSet& ids) = 0;
    // Rigid moves, each object by its matrix.
    virtual void onBeforeShapesMoved(const std::map<std::uint32_t, MbMatrix3D>& moves) = 0;
    virtual void onShapesMoved(const std::map<std::uint32_t, MbMatrix3D>& moves) = 0;
    virtual void onBeforePhantomStateChanged(const CItemIdSet& ids, bool isPhantom) = 0;
    virtual void onPhantomStateChanged(const CItemIdSet& ids, bool isPhantom) = 0;
};

// Follows the stored model, without the open operation. Exceptions are treated as above.
class ISceneObserver
{
public:
    virtual ~ISceneObserver() = default;

    virtual void onBeforeStorageChanged(const CItemIdSet& created, const CItemIdSet& modified,
                                        const CItemIdSet& removed) = 0;
    virtual void onStorageChanged(const CItemIdSet& created, const CItemIdSet& modified, const CItemIdSet& removed) = 0;
    // Something that these objects show has changed outside of the model.
    virtual void onShapesRefreshed(const CItemIdSet& ids) = 0;
};

} // namespace aec
