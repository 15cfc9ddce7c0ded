#pragma once

#include <cstdint>
#include <memory>
#include <unordered_map>

class CItemIdSet;

namespace aec {

class IModelObject;
class IObjectProvider;

// Shows the objects of a provider, except those that it was asked to keep: of these it shows its own copy, with the
// phantom and validity state of the moment when it was made.
class CShapeStorageCopyOnWrite
{
public:
    explicit CShapeStorageCopyOnWrite(const IObjectProvider& base);
    ~CShapeStorageCopyOnWrite();

    const IModelObject* get(std::uint32_t id) const;
    // The copy, made by the first call. The provider must have the object.
    IModelObject* getForModify(std::uint32_t id);
    void getForModify(const CItemIdSet& ids);
    CItemIdSet getCopiedIds() const;
    // Whether only the copy is left: the provider has lost the object since.
    bool isOnlyCopy(std::uint32_t id) const;

    const IObjectProvider& getBase() const { return *m_pObjectProvider; }
    bool hasPhantoms() const;
    bool isPhantom(std::uint32_t id) const;
    bool isValid(std::uint32_t id) const;

private:
    struct Copy
    {
        std::unique_ptr<IModelObject> object;
        bool isPhantom;
        bool isValid;
    };

    const IObjectProvider* m_pObjectProvider;
    std::unordered_map<std::uint32_t, Copy> m_copies;
};

} // namespace aec
