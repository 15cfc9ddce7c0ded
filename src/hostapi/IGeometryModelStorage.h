#pragma once

#include "kernel/RefItem.h"

class MbModel;

namespace aec {

struct Guid;

// Bodies by id: those of styles, and those of imported objects. An import stores them before it knows that it will
// succeed, so the host may drop those that no object or style names.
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
