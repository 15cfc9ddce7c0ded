/*
 * Tests the names that objects get and the list that shows them. One test compares the names of
 * newly created objects with fixed texts and checks how sizes are rounded. The other fills a
 * project with an object of each type that can be created and expects one line for each in the
 * list.
 */
#include "model/activities/FabricatedObjectNameCreator.h"
#include "model/core/ModelObject.h"
#include "model/elements/IfcMeshShape.h"
#include "model/elements/Wall.h"
#include "model/reinforcement/Rebar.h"
#include "refhost/ObjectList.h"
#include "refhost/Project.h"
#include "values/Locale.h"

#include <gtest/gtest.h>

using namespace aec;

// Of new objects, as the host's settings make them.
TEST(ObjectNames, SayWhatAnObjectIs)
{
    refhost::Project project;
    const ProjectServices services = project.getServices();
    const CFabricatedObjectNameCreator names(*services.texts, *services.styleSource);
    const struct
    {
        const ShapeType& type;
        const wchar_t* name;
    } cases[] = {
        {ShapeTypes::Level, L"±0,000 - Level"},
        {ShapeTypes::Wall, L"Wall 200"},
        {ShapeTypes::Floor, L"Slab 200"},
        {ShapeTypes::Roof, L"Roof 200"},
        {ShapeTypes::Room, L" - "},
        {ShapeTypes::SingleFooting, L"Footing 1200x1200-1200x1200"},
        {ShapeTypes::BuildingElementShape, L"Element : 0 mm x 0 mm x 0 mm"},
        {ShapeTypes::AssemblyShape, L"Assembly - "},
        {ShapeTypes::RoutePoint, L"Route point - "},
        {ShapeTypes::SheetMark, L"Sheet mark"},
        {ShapeTypes::SheetCallout, L"Sheet callout"},
        {ShapeTypes::SheetElevationMark, L"Sheet elevation mark"},
        {ShapeTypes::EmbeddedView, L"Embedded view"},
    };
    // The objects are named without being added to the project. Missing parts leave their
    // separators, as in the bare dash of a room.
    for (const auto& [type, name] : cases)
        EXPECT_EQ(names.createName(*project.createObject(type.code)), name);

    const auto wall = project.createObject(ShapeTypes::Wall.code);
    shapeCast<drawing::CWall>(wall.get())->setThickness(182.456789);
    // Sizes are rounded to one decimal, 182.456789 to 182.5. The expected text goes through the
    // same locale, so the test does not depend on the decimal sign of the machine.
    EXPECT_EQ(names.createName(*wall), L"Wall " + CLocale::system().format(182.5));
    const auto bar = project.createObject(ShapeTypes::Rebar.code);
    shapeCast<drawing::CRebar>(bar.get())->setStyleId(eStyleType::eReinforcementUnitStyle,
                                                      project.styles().getReinforcementUnitStyleId(9.525, 1, 1));
    EXPECT_EQ(names.createName(*bar), L"Rebar " + CLocale::system().format(9.5));
}

// Whatever a project holds can be listed, also what has no name.
TEST(ObjectNames, DoNotKeepAnythingOutOfTheList)
{
    refhost::Project project;
    std::ptrdiff_t count = 0;
    // Tries the codes from 0 to 199; those for which nothing can be created give null and are
    // skipped.
    for (TypeCode type = 0; type < 200; ++type)
        if (auto object = project.createObject(type)) {
            if (auto* imported = shapeCast<drawing::CIfcMeshShape>(object.get()))
                imported->init({}, L"IfcCovering", {});
            project.edit([&](ITransaction& model) { model.create(std::move(object)); });
            ++count;
        }
    const std::string list = listObjects(project);
    // Keeps the comparison below from passing on an almost empty project.
    EXPECT_GT(count, 50);
    EXPECT_EQ(std::count(list.begin(), list.end(), '\n'), count);
}
