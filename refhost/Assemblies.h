#pragma once

#include "hostapi/IAssemblySource.h"
#include "kernel/Cube.h"
#include "model/storage/Scene.h"

#include <map>

namespace refhost {

// Groups of objects that stand in the model wherever an instance refers to them.
class Assemblies final : public aec::IAssemblySource
{
public:
    // Copies these objects and the levels on which they stand.
    aec::Guid add(const std::wstring& name, const std::wstring& mark, const aec::IObjectProvider& objects,
                  const CItemIdSet& ids);

    bool contains(const aec::Guid& assembly) const override { return m_assemblies.contains(assembly); }
    const aec::IAssemblyDefinition& get(const aec::Guid& assembly) const override;

private:
    struct Assembly final : aec::IAssemblyDefinition
    {
        std::wstring getName() const override { return name; }
        std::wstring getMark() const override { return mark; }
        MbCube getBox() const override { return box; }
        bool isEmpty() const override { return box.IsEmpty(); }
        const aec::IObjectProvider& getObjects() const override { return scene.getStorageObjectProvider(); }

        std::wstring name, mark;
        MbCube box; // above the lowest level
        aec::drawing::CScene scene;
    };
    std::map<aec::Guid, Assembly> m_assemblies;
};

} // namespace refhost
