#include "convert/core/ElementImport.h"

#include <initializer_list>

namespace aec {

// Each is a function in a file of its own in convert/import/elements.
ElementImporter importLevels;

namespace {

// An entity belongs to the first importer that takes it: the parts of a stair to the stair, an opening to its window.
const std::initializer_list<ElementImporter*> c_elementImporters = {
    importLevels,
};

} // namespace

void importElements(ElementImport& run)
{
    for (ElementImporter* importAll : c_elementImporters)
        importAll(run);
}

} // namespace aec
