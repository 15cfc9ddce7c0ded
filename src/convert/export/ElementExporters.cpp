#include "convert/export/ElementExport.h"

#include <initializer_list>

namespace aec {

// Each is a function in a file of its own in convert/export/elements.
ElementExporter exportBeams;
ElementExporter exportBuildingElements;
ElementExporter exportColumns;
ElementExporter exportDoors;
ElementExporter exportFootings;
ElementExporter exportMepElements;
ElementExporter exportMeshShapes;
ElementExporter exportOpenings; // in slabs and roofs
ElementExporter exportPlates;
ElementExporter exportRailings; // after what they stand on
ElementExporter exportRamps;
ElementExporter exportRebars;
ElementExporter exportReinforcement; // of the elements above
ElementExporter exportRoofs;
ElementExporter exportSlabs;
ElementExporter exportSpaces;
ElementExporter exportStairways;
ElementExporter exportWalls;
ElementExporter exportWindows;

namespace {

// The order is that of the entities in the file. Walls come before what stands in them, building elements before MEP.
const std::initializer_list<ElementExporter*> c_elementExporters = {
    exportWalls,       exportDoors,    exportWindows, exportColumns,       exportSlabs,      exportRoofs,
    exportOpenings,    exportBeams,    exportPlates,  exportStairways,     exportRamps,      exportRailings,
    exportSpaces,      exportFootings, exportRebars,  exportReinforcement, exportMeshShapes, exportBuildingElements,
    exportMepElements,
};

} // namespace

void exportElements(const ElementExport& run)
{
    for (ElementExporter* exportAll : c_elementExporters)
        exportAll(run);
}

} // namespace aec
