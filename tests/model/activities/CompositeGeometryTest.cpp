/*
 * Checks how geometry nested in composites is flattened, measured, grouped and rewritten. The
 * helpers build tiny definitions, which the tests place with matrices and pass to the algorithms,
 * comparing the results with positions and lengths worked out by hand. Matrices apply from the
 * leaf outwards: leaf, part, root, then object.
 */
#include "kernel/Line3D.h"
#include "kernel/Placement3D.h"
#include "kernel/Solid.h"
#include "model/activities/CompositeGeometryAlgo.h"
#include "model/activities/SymbolicGeometryAlgo.h"

#include <gtest/gtest.h>

#include <numbers>

using namespace aec;

namespace {

MbMatrix3D move(double x, double y, double z = 0)
{
    MbMatrix3D matrix;
    matrix.Move({x, y, z});
    return matrix;
}

// Sets just the first byte of the id and leaves the solid itself null. Two calls with one id give
// different pointers, so a match between them can come only from the id.
std::shared_ptr<const SolidDefinition> makeSolid(std::uint8_t id)
{
    auto definition = std::make_shared<SolidDefinition>();
    definition->id.bytes[0] = id;
    return definition;
}

std::shared_ptr<const WireframeDefinition> makeLine(const MbVector3D& vector)
{
    const SPtr<const MbCurve3D> line = new MbLineSegment3D({}, MbCartPoint3D() + vector);
    return std::make_shared<WireframeDefinition>(WireframeDefinition{aecmath::CWireframe({line}), {}});
}

} // namespace

// A leaf moved by 100 along x, in a root moved by 200 along y, in an object that is turned to the left and moved.
TEST(CompositeGeometry, GoesUpFromTheLeaves)
{
    MbMatrix3D object;
    // The turn comes before the move, so the object's origin lands at x = 1000 and is not swung
    // round by the rotation.
    object.Rotate(MbAxis3D::zAxis, std::numbers::pi / 2);
    object.Move({1000, 0, 0});

    CompositeGeometry inner;
    inner.solids.emplace_back(makeSolid(1), move(0, 0, 7));
    inner.wireframes.emplace_back(makeLine({0, 10, 0}), move(100, 0));
    CompositeGeometry outer;
    outer.solids.emplace_back(makeSolid(2), move(100, 0));
    outer.parts.emplace_back(std::make_shared<CompositeGeometry>(inner), move(50, 0));
    const CompositeInstance root(std::make_shared<CompositeGeometry>(outer), move(0, 200));

    const SolidInstances solids = collectSolidInstances(root, object);
    ASSERT_EQ(solids.size(), 2);
    // The leaf at (100, 0, 0) goes to (100, 200, 0) in the root, turns to (-200, 100, 0) and moves
    // to (800, 100, 0).
    EXPECT_EQ(solids[0].matrix.origin, MbCartPoint3D(800, 100, 0)); // its own leaves come first
    EXPECT_EQ(solids[1].matrix.origin, MbCartPoint3D(800, 50, 7));

    MbCube box; // the solids are null
    calculateCompositeBoundingBox(root, object, box);
    // Only the line counts. Its ends reach (150, 200, 0) and (150, 210, 0) in the root, then (800,
    // 150, 0) and (790, 150, 0) after the turn and the move.
    EXPECT_EQ(box.pmin, MbCartPoint3D(790, 150, 0));
    EXPECT_EQ(box.pmax, MbCartPoint3D(800, 150, 0));
}

TEST(CompositeGeometry, SharesDefinitionsWithEqualIds)
{
    const SolidInstances instances = {
        GeometryInstance(makeSolid(9), move(1, 0)),
        GeometryInstance(makeSolid(3), move(2, 0)),
        GeometryInstance(makeSolid(9), move(3, 0)),
    };
    const auto records = makeConstSolidDuplicatedData(instances);
    ASSERT_EQ(records.size(), 2);
    // Records follow the first appearance of an id, so 9 stands before 3 and gathers the matrices
    // of the first and third instances.
    ASSERT_EQ(records[0].matrices.size(), 2);
    EXPECT_EQ(records[0].matrices[1].origin.x, 3);
    EXPECT_EQ(records[1].matrices.at(0).origin.x, 2);
    EXPECT_THROW(GeometryInstance<SolidDefinition>(nullptr), std::runtime_error);
}

TEST(CompositeGeometry, MeasuresLinesWhereTheyStand)
{
    const auto line = makeLine({100, 0, 0});
    MbMatrix3D twice, flat;
    twice.Scale(2);
    flat.Scale(3, 1, 1);
    // 100 for the line as it is plus 200 for the doubled one.
    EXPECT_NEAR(calculateWireframesLength({GeometryInstance(line), GeometryInstance(line, twice)}), 300, 1e-9);
    // Uneven scaling counts along the line's own direction: 3 times 100 along x.
    EXPECT_NEAR(calculateWireframeLength(GeometryInstance(line, flat)), 300, 1e-9);
    EXPECT_EQ(getTransformedCurves(GeometryInstance(line)), line->wireframe.curves());
    EXPECT_EQ(getTransformedCurves(GeometryInstance(line, twice)).at(0)->GetLimitPoint(2), MbCartPoint3D(200, 0, 0));
}

TEST(CompositeGeometry, ReplacesTheLinesOfARecord)
{
    const SymbolCurves curves = makeLine({1, 0, 0})->wireframe.curves();
    GeometryRecord record;
    record.name = L"Beam";
    record.wireframes.resize(2);
    // With no curves given, both existing wireframes stay.
    EXPECT_EQ(makeGeometryWithWireframe(record, {})->wireframes.size(), 2);
    const auto copy = makeGeometryWithWireframe(record, curves);
    EXPECT_EQ(copy->name, L"Beam");
    ASSERT_EQ(copy->wireframes.size(), 1);
    EXPECT_EQ(copy->wireframes[0].wireframe.curves(), curves);
    // The new curves replace both old wireframes by a single one, placed once with the identity
    // matrix.
    EXPECT_TRUE(copy->wireframes[0].matrices.at(0).IsSingle());
}

TEST(CompositeGeometry, ComparesAxesWithTheFirst)
{
    const SymbolCurves axis = makeLine({0, 0, 5})->wireframe.curves();
    // An opposite direction still counts as along, whatever its length, while one crossing vector
    // or a zero vector fails the whole list.
    const MbVector3D along[] = {{0, 0, 1}, {0, 0, -3}}, across[] = {{0, 0, 1}, {1, 0, 0}}, none[] = {{0, 0, 0}};
    EXPECT_TRUE(areAxesAlongFirstCurve(axis, {}));
    EXPECT_TRUE(areAxesAlongFirstCurve(axis, along));
    EXPECT_FALSE(areAxesAlongFirstCurve(axis, across));
    EXPECT_FALSE(areAxesAlongFirstCurve(axis, none));
    // Without a first curve there is nothing to compare with, so even an empty list of directions
    // fails.
    EXPECT_FALSE(areAxesAlongFirstCurve({}, {}));
}
