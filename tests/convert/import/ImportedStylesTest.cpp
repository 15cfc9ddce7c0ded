#include "convert/import/ImportedStyles.h"

#include "convert/TestStyles.h"
#include "model/elements/Sandwich.h"

#include <gtest/gtest.h>

using namespace aec;

// The next id of this host grows only when it gets the styles, at the end.
TEST(ImportedStyles, HaveIdsOfTheirOwn)
{
    test::TestStyles project;
    project.add(5, Material{.id = 5, .name = L"Brick"});
    CImportedStyles<Material> materials(project.getStyles<Material>());
    const auto no = [](const Material&, const Material&) { return false; };
    EXPECT_EQ(materials.add({.name = L"Oak"}, no, no), 6u);
    EXPECT_EQ(materials.add({.name = L"Pine"}, no, no), 7u);
}
