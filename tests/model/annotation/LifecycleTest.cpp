/*
 * Takes one object of each class listed in c_cases through a life in a scene: it is built, filled,
 * copied, stored by a transaction, moved within an operation, restored by cancelling, and then
 * changed attribute by attribute. One test does this for all rows, with the class-specific parts
 * held as function pointers in Case. The attribute map made first decides what values the objects
 * start with, and the last loop depends on those values and their types. A class joins the test by
 * getting a row in c_cases and its attribute codes in makeAttributes.
 */
#include "kernel/Line3D.h"
#include "kernel/Region.h"
#include "model/AllowingValidator.h"
#include "model/TestAttributes.h"
#include "model/activities/BaselineGetter.h"
#include "model/activities/GabaritCalculator.h"
#include "model/activities/ShapesMover.h"
#include "model/annotation/AngularDimension.h"
#include "model/annotation/DrawnShapes.h"
#include "model/annotation/EmbeddedShapes.h"
#include "model/annotation/LinearDimension.h"
#include "model/annotation/RoundDimensions.h"
#include "model/annotation/SheetAxes.h"
#include "model/annotation/SheetElevationMark.h"
#include "model/annotation/SheetLayerObjects.h"
#include "model/annotation/SheetMarks.h"
#include "model/annotation/WorkplaneShapes.h"
#include "model/storage/ITransaction.h"
#include "model/storage/Scene.h"

#include <gtest/gtest.h>

using namespace aec;
using namespace aec::drawing;
using aecmath::CElement2D;

namespace {

// Every attribute of the classes below, with a value of its type.
AttributeMap makeAttributes()
{
    AttributeMap values;
    // The type of the value matters as much as the number: 1, 1u and 0. give different CValue
    // types, and the test later picks a replacement by type. The starting values must also stay
    // different from the replacements "B" and 7, or a changed attribute would look unchanged.
    const auto add = [&](const CValue& value, std::initializer_list<int> codes) {
        for (const int code : codes)
            values.insert_or_assign(CEnumAttribute(code), value);
    };
    add(L"A", {1, 66, 181, 184, 68, 125, 132, 188, 192, 261, 266});
    add(0., {2, 67, 122, 135, 136, 189, 193, 297, 300, 302});
    add(1, {120, 123, 124, 126, 127, 128, 129, 130, 131, 190, 191, 194, 262, 263, 264, 265});
    add(2, {180, 186}); // typed texts
    add(1, {182, 183, 185, 187, 267, 268, 269, 270, 271, 272, 273, 274, 275, 276, 301});
    add(1u, {121, 133, 134, 298, 299, 303});
    return values;
}

// These shapes are shared by the rows below. The outline is closed, as a hatch or region needs an
// area, while the chain is an open polyline.
const CElement2D c_line = aecmath::LineSegment({0, 0}, {100, 50});
const CElement2D c_outline(MbContour::Polyline(std::array{MbCartPoint(0, 0), MbCartPoint(100, 0), MbCartPoint(100, 50)},
                                               true));
const CElement2D c_chain(MbContour::Polyline(std::array{MbCartPoint(0, 0), MbCartPoint(100, 50)}, false));

// One row of the test. The members are plain function pointers, so the lambdas given for them
// can't capture anything; whatever they need has to be global or come in as an argument.
struct Case
{
    std::unique_ptr<IModelObject> (*make)(const ObjectHost&);
    void (*fill)(IModelObject&);
    // True if a move's Z part shifts the object's box too; false if the box follows in X and Y
    // only.
    bool risesWhenMoved;
};

// Binds the class at compile time: the lambda names Shape itself, captures nothing and so converts
// to the function pointer that Case holds.
template <class Shape>
Case makeCase(void (*fill)(IModelObject&), bool risesWhenMoved = false)
{
    return {[](const ObjectHost& host) -> std::unique_ptr<IModelObject> { return std::make_unique<Shape>(host); }, fill,
            risesWhenMoved};
}

template <class Shape>
Shape& as(IModelObject& object)
{
    // The result is dereferenced without a check, so the object must be a Shape. The rows ensure
    // this by naming the same class in makeCase and in the filling lambda.
    return *shapeCast<Shape>(&object);
}

// Each filling has to give enough geometry for the object to differ from a blank one and not be
// degenerate, which the test checks before it stores anything. The rows that end in true follow a
// move in Z; for the others the Z part must have no effect on the box.
const Case c_cases[] = {
    makeCase<CAxis>([](IModelObject& o) { as<CAxis>(o).setElement(c_line); }),
    makeCase<CSection>([](IModelObject& o) { as<CSection>(o).setElement(c_chain); }),
    makeCase<CFacade>([](IModelObject& o) {
        as<CFacade>(o).setPoint({10, 20});
    }),
    makeCase<CSheetHatch>([](IModelObject& o) { as<CSheetHatch>(o).setElement(c_outline); }),
    makeCase<CSheetLine>([](IModelObject& o) { as<CSheetLine>(o).setElement(c_line); }),
    makeCase<CSheetText>([](IModelObject& o) {
        as<CSheetText>(o).setRectangle({{1, 2}, 30, 5, 0});
    }),
    makeCase<CSheetMark>([](IModelObject& o) {
        as<CSheetMark>(o).setSecondCorner({100, 50});
    }),
    makeCase<CSheetCallout>([](IModelObject& o) {
        as<CSheetCallout>(o).setSecondPoint({100, 50});
    }),
    makeCase<CSheetAxis>([](IModelObject& o) { as<CSheetAxis>(o).setElement(c_line); }),
    makeCase<CSheetSection>([](IModelObject& o) { as<CSheetSection>(o).setElement(c_chain); }),
    makeCase<CEmbeddedShape>([](IModelObject& o) {
        as<CEmbeddedShape>(o).setSheetRect({0, 0, 100, 50});
    }),
    makeCase<CEmbeddedTabularShape>([](IModelObject& o) {
        as<CEmbeddedTabularShape>(o).setSheetRect({0, 0, 9, 9});
    }),
    makeCase<CEmbeddedView>([](IModelObject& o) {
        as<CEmbeddedView>(o).setSheetRect({0, 0, 100, 50});
    }),
    makeCase<CRegionShape>([](IModelObject& o) { as<CRegionShape>(o).setRegion(new MbRegion(c_outline.asContour())); }),
    makeCase<CSectionProfileShape>([](IModelObject& o) { as<CSectionProfileShape>(o).setElement(c_line); }),
    makeCase<CLine3D>(
        [](IModelObject& o) {
            // The line climbs from Z 0 to 50, so its box has a real extent in Z that must move as
            // a whole.
            as<CLine3D>(o).setCurve(new MbLineSegment3D({0, 0, 0}, {100, 0, 50}));
        },
        true),
    makeCase<CTextShape>(
        [](IModelObject& o) {
            as<CTextShape>(o).setRectangle({{1, 2}, 30, 5, 0});
        },
        true),
    makeCase<CLinearDimension>(
        [](IModelObject& o) {
            as<CLinearDimension>(o).setBasePoints({0, 0}, {100, 0});
        },
        true),
    makeCase<CRadialDimension>(
        [](IModelObject& o) {
            auto& dimension = as<CRadialDimension>(o);
            dimension.setCenter({0, 0});
            dimension.setRadiusVector({50, 0});
            dimension.setLeaderDirection({1, 0});
        },
        true),
    makeCase<CDiametralDimension>(
        [](IModelObject& o) {
            as<CDiametralDimension>(o).setCenter({0, 0});
            // The radius vectors are set by index; number 0 alone is enough for this test.
            as<CDiametralDimension>(o).setRadiusVector(0, {50, 0});
        },
        true),
    makeCase<CAngularDimension>(
        [](IModelObject& o) {
            auto& dimension = as<CAngularDimension>(o);
            dimension.setCenter({0, 0});
            dimension.setRadius(500);
            // The two directions are the X and Y axes, so the sides of the angle are
            // perpendicular.
            dimension.setDirection(0, {1, 0});
            dimension.setDirection(1, {0, 1});
        },
        true),
    makeCase<CSheetElevationMark>([](IModelObject& o) {
        as<CSheetElevationMark>(o).setSecondPoint({5, 30});
    }),
};

// The box is taken by value, so the caller's box keeps its place and can be compared again after
// the move is cancelled.
MbCube moved(MbCube box, const MbVector3D& by)
{
    box.Move(by);
    return box;
}

} // namespace

// Created, copied, stored, changed, moved, and all of that taken back.
TEST(Annotation, EveryClassLivesInTheModel)
{
    // The host holds the address of these attributes, and the objects are made from the host, so
    // both are declared outside the loop and outlive every scene and object in it.
    test::TestAttributes attributes(makeAttributes());
    const ObjectHost host{.attributeDescriptionMap = &attributes};
    const test::AllowingValidator validator;
    for (const Case& row : c_cases) {
        // A new scene for each row keeps the stored object and the open operation of one class
        // away from the next.
        CScene scene;
        const IObjectProvider& objects = scene.getActualObjectProvider();
        const std::unique_ptr<IModelObject> blank = row.make(host), object = row.make(host);
        SCOPED_TRACE("type " + std::to_string(object->getTypeCode()));
        row.fill(*object);
        // Two untouched objects must be equal, otherwise the comparison with the filled one would
        // prove nothing.
        EXPECT_TRUE(blank->isEqual(*row.make(host)));
        EXPECT_FALSE(blank->isEqual(*object));
        EXPECT_FALSE(object->isDegenerate());

        const auto transaction = scene.createTransaction();
        // The scene gets a clone, so object stays outside it as the unchanged reference for the
        // comparisons that follow.
        const std::uint32_t id = transaction->create(object->clone());
        scene.commitTransaction(nullptr, *transaction);
        const IModelObject& stored = *objects.get(id);
        // stored has received an id from the scene and object has none, so isEqual must leave the
        // object's own id out.
        EXPECT_TRUE(stored.isEqual(*object) && stored.isSameType(*object));
        EXPECT_TRUE(stored.cloneData()->isEqual(*object));
        // cloneData copies the content but not the id, unlike clone.
        EXPECT_TRUE(stored.cloneData()->getId().isNoName());
        const std::unique_ptr<IModelObject> assigned = row.make(host);
        assigned->assign(stored);
        EXPECT_TRUE(assigned->isEqual(*object));
        const MbCube box = calculateGabarit(stored, objects);
        EXPECT_FALSE(box.IsEmpty());
        // Both sides are bool: the baseline must be empty for a region and present for every other
        // class.
        EXPECT_EQ(getBaseline(stored).isEmpty(), stored.getTypeCode() == CRegionShape::c_typeCode);

        // The move goes into an open operation so that cancelOperation can take it back. The
        // operation therefore has to be started before commitToOperation.
        scene.startOperation();
        const auto move = scene.createTransaction();
        CShapesMover(validator, nullptr).move({id}, {1000, 200, 30}, *move);
        scene.commitToOperation(*move);
        // A sheet line, for example, ends up 1000 further in X and 200 in Y with its Z unchanged,
        // while a 3D line also rises by 30.
        const MbCube expected = moved(box, {1000, 200, row.risesWhenMoved ? 30. : 0.});
        EXPECT_EQ(calculateGabarit(*objects.get(id), objects).pmin, expected.pmin);
        EXPECT_EQ(calculateGabarit(*objects.get(id), objects).pmax, expected.pmax);
        scene.cancelOperation();
        // The id is looked up again, so this compares what the scene holds after the cancel and
        // not an earlier result.
        EXPECT_TRUE(objects.get(id)->isEqual(*object));
        EXPECT_EQ(calculateGabarit(*objects.get(id), objects).pmin, box.pmin);

        // Each attribute counts, for the data or for the ids.
        for (const auto& [code, value] : object->getAttributes()) {
            // Each attribute is changed on a clone of its own, so a failure points to one code and
            // earlier changes can't hide it.
            const std::unique_ptr<IModelObject> other = stored.clone();
            // The type ids are compared with those of sample values, so no list of types per
            // attribute code is needed.
            const bool isText = value.getTypeId() == CValue(L"").getTypeId();
            const bool isReal = value.getTypeId() == CValue(0.).getTypeId();
            const bool isUnsigned = value.getTypeId() == CValue(0u).getTypeId();
            // The new value keeps the type of the old one and differs from the starting values:
            // "A" becomes "B" and numbers become 7. What is neither text, real nor unsigned is
            // taken for an int.
            other->setAttributes({{code, isText       ? CValue(L"B")
                                         : isReal     ? CValue(7.)
                                         : isUnsigned ? CValue(7u)
                                                      : CValue(7)}});
            // Equality here means that isEqual overlooks this attribute, so a change to it would
            // go unnoticed wherever objects are compared that way.
            EXPECT_FALSE(other->isEqual(stored)) << "attribute " << code.getCode();
        }
    }
}
