// Whatever a project holds, it leaves as a valid file with all that is sound in it, comes in again and leaves once
// more.
#include "refhost/RandomProject.h"
#include "ifc2x3/IfcElement.h"
#include "ifc2x3/IfcRelDecomposes.h"
#include "refhost/ExportedFile.h"
#include "refhost/IfcText.h"

#include <gmock/gmock.h>

using refhost::test::CRandomProject;
using refhost::test::ExportedFile;

namespace {

// Without openings and parts, which may come back within what they belong to.
std::ptrdiff_t countElements(const ExportedFile& file)
{
    const auto& entities = file.model.getMapIfcEntities();
    return std::count_if(entities.begin(), entities.end(), [](const auto& entity) {
        const auto* element = dynamic_cast<const IfcElement*>(entity.second.get());
        return element && element->m_entity_enum != IFCOPENINGELEMENT && !element->m_Decomposes.first();
    });
}

void exportAndImport(const refhost::Project& project)
{
    // These lists may be empty.
    const auto priorities = testing::IsSubsetOf(
        {"IfcRelConnectsPathElements.RelatedPriorities", "IfcRelConnectsPathElements.RelatingPriorities"});

    const ExportedFile file(project);
    EXPECT_THAT(file.findUnsetAttributes(), priorities);
    EXPECT_GE(countElements(file), 2); // the two sound walls

    refhost::Project copy;
    const refhost::test::Log log;
    refhost::test::importText(copy, file.text);
    const ExportedFile again(copy);
    EXPECT_THAT(again.findUnsetAttributes(), priorities);
    EXPECT_GE(countElements(again) + std::ssize(log.errors), countElements(file)) << "something got lost in silence";
}

} // namespace

// --gtest_random_seed=N makes others.
TEST(RandomProject, LeavesAndComesBack)
{
    constexpr unsigned count = 50;
    const unsigned first = count * unsigned(GTEST_FLAG_GET(random_seed));
    for (unsigned seed = first; seed < first + count; ++seed) {
        SCOPED_TRACE(testing::Message() << "seed " << seed);
        EXPECT_NO_THROW(exportAndImport(CRandomProject(seed).project));
    }
}
