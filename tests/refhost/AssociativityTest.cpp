/*
 * Checks how lines on a sheet follow lines of the model through a view, and when that link ends.
 * The fixture builds a model with a view and two linked sheet lines, then opens a transaction on
 * which the manager works. The transaction is read to see the manager's changes. Where a test adds
 * views or lines to the project later, it opens a new transaction and makes another manager,
 * because the one of the fixture refers to the first transaction.
 */
#include "aecmath/Views.h"
#include "hostapi/IDisplayBufferManager.h"
#include "kernel/Contour.h"
#include "model/annotation/AssociativityManager.h"
#include "model/annotation/EmbeddedShapes.h"
#include "model/annotation/SheetAxes.h"
#include "model/annotation/WorkplaneShapes.h"
#include "model/elements/Level.h"
#include "model/storage/ShapesCopyResult.h"
#include "refhost/Project.h"

#include <gtest/gtest.h>

using namespace aec;
using aecmath::e_1_100;
using aecmath::LineSegment;
using drawing::CAxis;
using drawing::CSection;
using drawing::CSheetAxis;
using drawing::CSheetSection;

namespace {

// A plan of a level at 1:100 with an axis and a section on it, and what stands for them on the sheet.
struct Associativity : testing::Test
{
    struct : IDisplayBufferManager
    {
        // Stands for the drawn content of a view. Only its height of 3000 matters, for the axis on
        // a section.
        MbCube getContentBox(std::uint32_t) const override { return MbCube({0, 0, 0}, {0, 0, 3000}); }
    } buffers;

    refhost::Project project;
    // The members are initialized in the order of their declaration. Model lines must come before
    // the view and the sheet lines, which take their ids, and the transaction after them all.
    std::uint32_t level = project.add<drawing::CLevel>([](auto&) {});
    std::uint32_t axis = project.add<CAxis>([](CAxis& line) {
        line.setElement(LineSegment({0, 0}, {5000, 0}));
        line.setAttributeFromString(L"A");
    });
    std::uint32_t section = project.add<CSection>([](CSection& line) {
        const MbCartPoint points[] = {{1000, -1000}, {1000, 4000}};
        line.setElement(aecmath::CElement2D(MbContour::Polyline(points, false)));
        line.setName(L"Section 1");
    });
    std::uint32_t view = addView(level);
    std::uint32_t sheetAxis = addLine<CSheetAxis>(axis);
    std::uint32_t sheetSection = addLine<CSheetSection>(section);
    std::shared_ptr<ITransaction> sheets = project.scene().createTransaction();
    CAssociativityManager manager{*sheets};

    std::uint32_t addView(std::uint32_t viewedId)
    {
        // The viewed object may be a level or a section, or none at all for the whole building.
        return project.add<CEmbeddedView>([&](CEmbeddedView& frame) {
            frame.setViewedObjectId(viewedId);
            frame.setViewScale(e_1_100);
        });
    }
    template <class Line>
    std::uint32_t addLine(std::uint32_t followed)
    {
        // Links to the view that the member names at this moment. Tests that want another view
        // have to assign it first.
        return project.add<Line>([&](Line& line) { line.setAssociation(ViewAssociation{followed, 0, view}); });
    }
    template <class Shape>
    const Shape& get(std::uint32_t id) const
    {
        // Reads the transaction and not the project, so changes show before any commit. The id
        // must be that of a Shape, since the result of the cast is used unchecked.
        return *shapeCast<Shape>(sheets->get(id));
    }
    bool isAxisAssociated() const { return get<CSheetAxis>(sheetAxis).getAssociation().has_value(); }
};

} // namespace

TEST_F(Associativity, FollowsTheModel)
{
    // True means that something changed. The same call further down gives false because the line
    // is up to date by then, and the id of a view gives false because it is no axis.
    EXPECT_TRUE(manager.updateSheetAxis(sheetAxis, project.objects(), buffers));
    EXPECT_EQ(get<CSheetAxis>(sheetAxis).getLabel(), L"A");
    aecmath::CElement2D expected = LineSegment({0, 0}, {5000, 0});
    expected.transform(get<CEmbeddedView>(view).getTransformation());
    EXPECT_EQ(get<CSheetAxis>(sheetAxis).getElement(), expected);
    // At 1:100 the 5000 of the model become 50 on the sheet.
    EXPECT_NEAR(expected.length(), 50, 1e-9);
    EXPECT_FALSE(manager.updateSheetAxis(sheetAxis, project.objects(), buffers));
    EXPECT_FALSE(manager.updateSheetAxis(view, project.objects(), buffers));

    EXPECT_TRUE(manager.updateSheetSection(sheetSection, project.objects(), buffers));
    EXPECT_EQ(get<CSheetSection>(sheetSection).getName(), L"Section 1");

    // On a view of the section the axis is an upright line.
    view = addView(section);
    const std::uint32_t onSection = addLine<CSheetAxis>(axis);
    // The view and the line came into the project after the first transaction had been opened.
    sheets = project.scene().createTransaction();
    EXPECT_TRUE(CAssociativityManager(*sheets).updateSheetAxis(onSection, project.objects(), buffers));
    // The length is the height of the content box, 3000, at 1:100.
    EXPECT_NEAR(get<CSheetAxis>(onSection).getElement().length(), 30, 1e-9);
}

TEST_F(Associativity, EndsWhenLinesMoveWithoutTheirView)
{
    // The moves go through the project and add up, so the order of the three checks matters: the
    // one that ends the association has to be last.
    const auto isAssociatedAfterMoveOf = [&](const CItemIdSet& ids) {
        project.move(ids, {10, 0, 0});
        return project.get<CSheetAxis>(sheetAxis).getAssociation().has_value();
    };
    EXPECT_TRUE(isAssociatedAfterMoveOf({view, sheetAxis}));
    // A view may leave its line behind; it is the line moving without its view that breaks the
    // link.
    EXPECT_TRUE(isAssociatedAfterMoveOf({view}));
    EXPECT_FALSE(isAssociatedAfterMoveOf({sheetAxis}));
}

TEST_F(Associativity, EndsWithAnotherText)
{
    // The line hasn't been updated from the model yet, so it gets its text here. Setting the same
    // text again then counts as no change.
    shapeCast<CSheetAxis>(sheets->getForModify(sheetAxis))->setLabel(L"A");
    // The view among the ids has no such label and is passed over.
    manager.breakAssociationsOnTextChange({sheetAxis, view}, {{eAttribute::SheetAxisLabel, L"A"}});
    EXPECT_TRUE(isAxisAssociated());
    manager.breakAssociationsOnTextChange({sheetAxis, view}, {{eAttribute::SheetAxisLabel, L"B"}});
    EXPECT_FALSE(isAxisAssociated());
}

TEST_F(Associativity, EndsWithWhatItFollows)
{
    manager.removeInvalidAssociations(project.objects());
    EXPECT_TRUE(isAxisAssociated());
    // The removal stays in this transaction and is never committed. The manager goes by the
    // objects it is given, so it sees the axis as gone.
    const auto model = project.scene().createTransaction();
    model->remove(axis);
    manager.removeInvalidAssociations(*model);
    EXPECT_FALSE(isAxisAssociated());
    // The section still exists, so its line keeps the link.
    EXPECT_TRUE(get<CSheetSection>(sheetSection).getAssociation());
}

TEST_F(Associativity, StaysOnViewsOfTheWholeBuilding)
{
    // A view of the whole building names no viewed object, and that mustn't be taken for one that
    // is gone.
    view = addView(CEmbeddedView::c_noObject);
    const std::uint32_t onBuilding = addLine<CSheetAxis>(axis);
    sheets = project.scene().createTransaction();
    CAssociativityManager(*sheets).removeInvalidAssociations(project.objects());
    EXPECT_TRUE(get<CSheetAxis>(onBuilding).getAssociation());
}

TEST_F(Associativity, GoesOnToCopiesOfTheView)
{
    // Creating the clone in the transaction gives it an id of its own.
    const auto copy = [&](std::uint32_t id) { return sheets->create(sheets->get(id)->cloneData()); };
    CShapesCopyResult copies;
    const std::uint32_t axisCopy = copy(sheetAxis);
    copies.addCopy(sheetAxis, axisCopy);
    // The view wasn't copied, so the copy of the line loses its link.
    manager.remapAssociationsOfCopies(copies, project.objects());
    EXPECT_FALSE(get<CSheetAxis>(axisCopy).getAssociation());
    const std::uint32_t viewCopy = copy(view);
    copies.addCopy(view, viewCopy);
    // The copy had no association left after the first call, so the new one comes from the
    // original, with the view replaced by its copy.
    manager.remapAssociationsOfCopies(copies, project.objects());
    EXPECT_EQ(get<CSheetAxis>(axisCopy).getAssociation(), ViewAssociation({axis, 0, viewCopy}));

    // The same by the project's own copying: a line copied with its view is linked to the new
    // view, and one copied alone is free.
    const CShapesCopyResult whole = project.copy({sheetAxis, view}, {1, 0, 0}),
                            alone = project.copy({sheetSection}, {});
    EXPECT_EQ(project.get<CSheetAxis>(whole.getCopyId(sheetAxis)).getAssociation(),
              ViewAssociation({axis, 0, whole.getCopyId(view)}));
    EXPECT_FALSE(project.get<CSheetSection>(alone.getCopyId(sheetSection)).getAssociation());
}
