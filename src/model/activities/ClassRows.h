#pragma once

#include "model/core/ModelObject.h"

#include <iterator>

namespace aec {

// For tables with a row for each class, named by the type code `type`: the row of the object's own class, or else of
// the nearest base that has one. Null when none has.
template <class Row, std::size_t size>
const Row* findClassRow(const Row (&rows)[size], const IModelObject& object)
{
    const TypeList& types = object.getTypeList();
    for (const TypeCode* type = types.end(); type != types.begin();) {
        --type;
        for (const Row& row : rows)
            if (row.type == *type)
                return &row;
    }
    return nullptr;
}

} // namespace aec
