// What a user changes in a building, new or from a file, is changed in its next file, and nothing else is.
#include "refhost/ExportedFile.h"
#include "refhost/RandomEdits.h"
#include "refhost/house/House.h"

#include <gtest/gtest.h>

using namespace refhost::test;

TEST(RandomEdits, ChangeNothingElse)
{
    refhost::Project project, copy;
    const refhost::House house = addShell(project);
    for (const auto add : {refhost::addOpenings, refhost::addFloors, refhost::addFrames, refhost::addFurniture})
        add(house);
    copy.importFromIfc(std::make_shared<std::istringstream>(ExportedFile(project).text));
    for (refhost::Project* edited : {&project, &copy}) {
        RandomEdits edits(*edited, 1);
        for (int i = 0; i < 4; ++i)
            EXPECT_EQ(edits.run(), "");
    }
}
