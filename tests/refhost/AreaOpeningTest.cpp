/*
 * Cuts openings of different heights into the same slab and reads the result back from the
 * exported file. Each case has a project of its own, in which slab and opening are added first,
 * then connected, then exported. The void relation, the type, the depth and the bottom of the
 * opening are compared with the overlap of both bodies.
 */
#include "ifc2x3/IfcCircleProfileDef.h"
#include "ifc2x3/IfcOpeningElement.h"
#include "ifc2x3/IfcRelVoidsElement.h"
#include "ifc2x3/IfcSlab.h"
#include "kernel/Arc.h"
#include "model/elements/Level.h"
#include "refhost/ExportedFile.h"
#include "refhost/ExportedProducts.h"
#include "refhost/Floors.h"
#include "refhost/IfcText.h"

#include <gmock/gmock.h>

using namespace aec;
using namespace refhost::test;
using refhost::CFloor;
using refhost::COpening;

// A slab whose top lies at 0, 200 thick.
TEST(AreaOpening, TakesOutOfASlabAsMuchAsItReaches)
{
    const SPtr<MbContour> square =
        MbContour::Polyline(std::vector<MbCartPoint>{{1000, 1000}, {2000, 1000}, {2000, 2000}, {1000, 2000}}, true);
    const SPtr<MbContour> circle = new MbContour(SPtr<MbCurve>(new MbArc({1500, 1500}, 300)));
    // Depth and bottom describe the overlap with the slab, which reaches from 0 to -200. From
    // above, the opening spans 50 to -100, so 100 is cut down to -100 and a recess remains. From
    // below it spans -120 to -620, so 80 is cut down to -200.
    const struct
    {
        const char* name;
        SPtr<MbContour> outline;
        double top, height;
        const wchar_t* type; // null when nothing is cut
        double depth, bottom;
    } cases[] = {
        {"through", square, 100, 500, L"Opening", 200, -200},   {"from above", square, 50, 150, L"Recess", 100, -100},
        {"from below", square, -120, 500, L"Recess", 80, -200}, {"round", circle, 0, 200, L"Opening", 200, -200},
        {"above the slab", square, 1000, 500, nullptr, 0, 0},
    };
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.name);
        refhost::Project project;
        const std::uint32_t level = project.add<drawing::CLevel>([](auto&) {});
        // The first argument is a null pointer that only carries the type, so that one lambda can
        // add both kinds of shape.
        const auto add = [&]<class Shape>(Shape*, const SPtr<MbContour>& outline, double top, double height) {
            return project.add<Shape>([&](Shape& shape) {
                shape.setLevelId(level);
                // The placement is at the top, and the height runs down from it.
                shape.setPlacement(MbPlacement3D(MbCartPoint3D(0, 0, top)));
                shape.setAreaShapeValue(height);
                // A duplicate, because the cases go on using the outline for the comparison at the
                // end.
                shape.setGlobalBaseline(aecmath::CElement2D(outline->Duplicate()));
            });
        };
        const std::vector<MbCartPoint> corners = {{0, 0}, {4000, 0}, {4000, 5000}, {0, 5000}};
        add((CFloor*)nullptr, MbContour::Polyline(corners, true), 0, 200);
        const std::uint32_t id = add((COpening*)nullptr, expected.outline, expected.top, expected.height);
        project.connectAreaOpenings();

        // Has to exist before the export, whose messages it collects.
        const Log log;
        const ExportedFile file(project);
        const auto voids = file.get<IfcRelVoidsElement>();
        // Stops the test here on a wrong count, since the first relation is read below.
        ASSERT_EQ(voids.size(), expected.type ? 1u : 0u);
        if (!expected.type) {
            EXPECT_THAT(log.lines, testing::Contains("Export to IFC: Opening (id=" + std::to_string(id) +
                                                     ") was skipped because it had no intersections with objects."));
            continue;
        }
        const auto slab = voids[0]->m_RelatingBuildingElement;
        EXPECT_EQ(slab, file.get<IfcSlab>().at(0));
        const auto opening = file.get<IfcOpeningElement>().at(0);
        EXPECT_EQ(opening->m_ObjectType, expected.type);
        const auto body = std::dynamic_pointer_cast<IfcExtrudedAreaSolid>(
            opening->m_Representation->m_Representations.at(0)->m_Items.at(0));
        EXPECT_NEAR(body->m_Depth->m_value, expected.depth, 1e-6);
        // Compares pointers, so a circle profile is expected in the round case and refused in the
        // others.
        EXPECT_EQ(body->m_SweptArea->m_entity_enum == IFCCIRCLEPROFILEDEF, expected.outline == circle);

        // The opening is placed relative to the slab, so only the sum of both heights gives its
        // bottom.
        EXPECT_NEAR(getLocation(*slab)[2] + getLocation(*opening)[2], expected.bottom, 1e-6);
    }
}
