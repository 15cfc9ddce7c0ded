#include "convert/core/ElementExport.h"

#include <initializer_list>

namespace aec {

namespace {

// Each is a function in a file of its own in convert/export/elements:
//
//     ElementExporter exportWalls, exportDoors;

// The order is that of the entities in the file. Walls come before what stands in them, building elements before MEP.
const std::initializer_list<ElementExporter*> c_elementExporters = {};

} // namespace

void exportElements(const ElementExport& run)
{
    for (ElementExporter* exportAll : c_elementExporters)
        exportAll(run);
}

} // namespace aec
