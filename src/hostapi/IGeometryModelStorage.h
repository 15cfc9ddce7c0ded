#pragma once

#include "kernel/RefItem.h"

class MbModel;

namespace aec {

struct Guid;

// Bodies by id: those of styles, and those of imported objects.
class IGeometryModelStorage
{
public:
    virtual ~IGeometryModelStorage() = default;
    // Keeps the model under a new id.
    virtual Guid addModel(const SPtr<const MbModel>& model) = 0;
    // Null when none is stored under the id.
    virtual SPtr<const MbModel> getModel(const Guid& id) const = 0;
};

} // namespace aec
