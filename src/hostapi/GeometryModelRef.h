#pragma once

#include "aecmath/Solids.h"
#include "kernel/Model.h"

namespace aec {

// What a stored body is made of. Meshes can be drawn, but neither measured nor cut. Hosts store the numbers.
enum class eModelKind : std::uint32_t
{
    Empty = 0,
    Solids = 1, // perhaps with meshes
    Meshes = 2,
};

inline eModelKind computeModelKind(const MbModel* model)
{
    if (!model)
        return eModelKind::Empty;
    if (!aecmath::getModelSolids(*model).empty())
        return eModelKind::Solids;
    return aecmath::getModelMeshes(*model).empty() ? eModelKind::Empty : eModelKind::Meshes;
}

// A body of an IGeometryModelStorage with its kind.
class GeometryModelRef
{
public:
    GeometryModelRef() = default;
    explicit GeometryModelRef(SPtr<const MbModel> model) { setModel(std::move(model)); }

    const SPtr<const MbModel>& getModel() const { return m_model; } // may be null
    void setModel(SPtr<const MbModel> model)
    {
        m_kind = computeModelKind(model.get());
        m_model = std::move(model);
    }
    eModelKind getKind() const { return m_kind; }

    friend bool operator==(const GeometryModelRef& a, const GeometryModelRef& b)
    {
        return aecmath::isEqualModels(a.m_model.get(), b.m_model.get());
    }

private:
    SPtr<const MbModel> m_model;
    eModelKind m_kind = eModelKind::Empty;
};

} // namespace aec
