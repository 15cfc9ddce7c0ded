/*
 * Checks union, difference and intersection of closed bodies by volume, number of faces and number
 * of separate parts. All tests go through combine, which applies several tools to one body in a
 * single call. The first test uses boxes with known results, the second checks that volumes add up
 * for random bodies, and the third compares with a count of grid cells. Many bodies are also
 * turned, so that nothing depends on faces parallel to the axes.
 */
#include "kernel/PolygonBoolean.h"

#include "kernel/Bodies.h"
#include "kernel/PolygonTopology.h"

namespace {

// The shell is taken by value, so the caller's body stays as it was and can be turned again by
// another angle.
MbPolygonShell turned(MbPolygonShell shell, const MbAxis3D& axis, double angle)
{
    MbMatrix3D matrix;
    matrix.Rotate(axis, angle);
    shell.Transform(matrix);
    return shell;
}

// The pointers refer to the elements of tools, which has to stay unchanged until the call is done.
// A failed operation is reported here and gives an empty shell, so the caller can go on to its own
// checks without reading an empty optional.
MbPolygonShell combine(const MbPolygonShell& first, const std::vector<MbPolygonShell>& tools, OperationType type)
{
    std::vector<const MbPolygonShell*> pointers;
    for (const MbPolygonShell& tool : tools)
        pointers.push_back(&tool);
    auto result = combinePolygons(first, pointers, type, 1e-3);
    EXPECT_TRUE(result.has_value());
    return result ? std::move(*result) : MbPolygonShell();
}

TEST(PolygonBoolean, Boxes)
{
    const MbPolygonShell wall = makeBox({0, 0, 0}, {4000, 200, 3000});
    // The first factor has to be a double: 2.4e9 does not fit into a 32-bit int.
    const double whole = 4000. * 200 * 3000;
    const struct
    {
        const char* name;
        OperationType type;
        std::vector<MbPolygonShell> tools;
        double volume;
        // An opening through the wall adds four faces to its six, which makes 10. A door down to
        // the floor adds only three but splits the bottom face in two, so it makes 10 as well. A
        // void adds all six of its faces and still belongs to the same part.
        size_t faces, parts;
    } cases[] = {
        {"opening through the wall",
         bo_Difference,
         {makeBox({1000, -10, 1000}, {2000, 210, 2000})},
         whole - 2e8,
         10,
         1},
        {"opening flush with both faces",
         bo_Difference,
         {makeBox({1000, 0, 1000}, {2000, 200, 2000})},
         whole - 2e8,
         10,
         1},
        {"door down to the floor", bo_Difference, {makeBox({1000, 0, 0}, {2000, 200, 2000})}, whole - 4e8, 10, 1},
        {"niche flush with one face", bo_Difference, {makeBox({1000, 0, 1000}, {2000, 50, 2000})}, whole - 5e7, 11, 1},
        {"cut in two", bo_Difference, {makeBox({1000, -1, -1}, {2000, 201, 3001})}, whole - 6e8, 12, 2},
        {"end cut off", bo_Difference, {makeBox({3000, 0, 0}, {4000, 200, 3000})}, whole - 6e8, 6, 1},
        {"nothing left", bo_Difference, {makeBox({-1, -1, -1}, {4001, 201, 3001})}, 0, 0, 0},
        {"taken away as a whole", bo_Difference, {wall}, 0, 0, 0},
        {"only touched", bo_Difference, {makeBox({0, 200, 0}, {4000, 400, 3000})}, whole, 6, 1},
        {"void inside", bo_Difference, {makeBox({1000, 50, 1000}, {2000, 150, 2000})}, whole - 1e8, 12, 1},
        {"two openings that overlap",
         bo_Difference,
         {makeBox({1000, -10, 1000}, {2000, 210, 2000}), makeBox({1500, -10, 1500}, {2500, 210, 2500})},
         whole - 3.5e8,
         14,
         1},
        {"openings that touch along an edge",
         bo_Difference,
         {makeBox({1000, -10, 1000}, {2000, 210, 2000}), makeBox({2000, -10, 2000}, {2500, 210, 2500})},
         whole - 2.5e8,
         14,
         1},
        {"openings side by side become one",
         bo_Difference,
         {makeBox({1000, -10, 1000}, {2000, 210, 2000}), makeBox({2000, -10, 1000}, {3000, 210, 2000})},
         whole - 4e8,
         10,
         1},
        {"wall set on top", bo_Union, {makeBox({0, 0, 3000}, {4000, 200, 4000})}, whole + 8e8, 6, 1},
        {"corner of two walls", bo_Union, {makeBox({0, 0, 0}, {200, 4000, 3000})}, 2 * whole - 1.2e8, 8, 1},
        {"apart", bo_Union, {makeBox({5000, 0, 0}, {6000, 200, 3000})}, whole + 6e8, 12, 2},
        {"three at once",
         bo_Union,
         {makeBox({0, 0, 0}, {200, 4000, 3000}), makeBox({3800, 0, 0}, {4000, 4000, 3000})},
         3 * whole - 2.4e8,
         10,
         1},
        {"shared part", bo_Intersect, {makeBox({3000, -100, -100}, {5000, 100, 500})}, 1000. * 100 * 500, 6, 1},
        {"touching shares nothing", bo_Intersect, {makeBox({0, 200, 0}, {4000, 400, 3000})}, 0, 0, 0},
    };
    for (const auto& [name, type, tools, volume, faces, parts] : cases) {
        SCOPED_TRACE(name);
        // The same along the axes, and turned away from them and far from the origin.
        for (const double angle : {0.0, 0.7}) {
            // With the axis this far away, turning by 0.7 also carries the bodies about 200,000
            // units off. An angle of 0 leaves them in place.
            const MbAxis3D axis({-1e5, 3e5, 0}, MbVector3D(1, 2, 3));
            std::vector<MbPolygonShell> turnedTools;
            for (const MbPolygonShell& tool : tools)
                turnedTools.push_back(turned(tool, axis, angle));
            const MbPolygonShell result = combine(turned(wall, axis, angle), turnedTools, type);
            EXPECT_NEAR(result.GetVolume(), volume, 1);
            EXPECT_EQ(result.faces.size(), faces);
            EXPECT_EQ(splitParts(result).size(), parts);
            // A result without faces is right when nothing is left, so only the others have to be
            // closed.
            EXPECT_TRUE(result.IsClosed() || faces == 0);
        }
    }
}

TEST(PolygonBoolean, RandomBodies)
{
    // Whatever two bodies do to each other, the parts add up.
    std::srand(7);
    // The product with the range is formed first and is a double, so the division by RAND_MAX does
    // not cut the fraction off.
    const auto random = [](double from, double to) { return from + (to - from) * std::rand() / RAND_MAX; };
    for (int i = 0; i < 300; ++i) {
        SCOPED_TRACE(i);
        MbPolygonShell one = makeBox({0, 0, 0}, {1000, 1000, 1000}), two = one;
        two.Transform(MbMatrix3D({random(0.2, 2), 0, 0}, {0, random(0.2, 2), 0}, {0, 0, random(0.2, 2)},
                                 {random(-900, 900), random(-900, 900), random(-900, 900)}));
        if (i % 2)
            two = turned(two, MbAxis3D({500, 500, 500}, MbVector3D(random(-1, 1), random(-1, 1), random(-1, 1))),
                         random(0, 6));
        // A body with holes and inner corners against a plain one.
        one = combine(one, {makeBox({200, 300, -1}, {500, 800, 1001}), makeBox({600, -1, 500}, {800, 1001, 1001})},
                      bo_Difference);
        const double less = combine(one, {two}, bo_Difference).GetVolume();
        const double shared = combine(one, {two}, bo_Intersect).GetVolume();
        const double both = combine(one, {two}, bo_Union).GetVolume();
        // The first body is what the second leaves of it plus what they share. Likewise the union
        // is that remainder plus the whole second body, so no volume has to be known beforehand.
        EXPECT_NEAR(less + shared, one.GetVolume(), 10);
        EXPECT_NEAR(both, less + two.GetVolume(), 10);
    }
}

// Boxes on a coarse grid touch, lie flush and share edges in every way there is. Counting the cells of the grid gives
// the volume.
TEST(PolygonBoolean, AgreesWithCountedCells)
{
    std::srand(5);
    constexpr int size = 5;
    using Cells = std::array<int, 6>;
    // The upper bounds are exclusive, so two boxes that share a side never both claim the cells
    // along it.
    const auto holds = [](const Cells& c, int x, int y, int z) {
        return x >= c[0] && x < c[3] && y >= c[1] && y < c[4] && z >= c[2] && z < c[5];
    };
    for (int i = 0; i < 600; ++i) {
        SCOPED_TRACE(i);
        const double angle = i % 2 ? 0.3 * i : 0;
        std::vector<Cells> boxes(2 + i % 5);
        std::vector<MbPolygonShell> shells;
        for (Cells& c : boxes) {
            for (int axis = 0; axis < 3; ++axis) {
                c[axis] = std::rand() % size;
                // The upper bound is at least one above the lower and at most 5, so no box is
                // flat. From a lower bound of 3 it becomes 3 + 1 + (0 or 1), which is 4 or 5.
                c[axis + 3] = c[axis] + 1 + std::rand() % (size - c[axis]);
            }
            shells.push_back(
                turned(makeBox({c[0] * 100., c[1] * 100., c[2] * 100.}, {c[3] * 100., c[4] * 100., c[5] * 100.}),
                       MbAxis3D({1e4, 0, 0}, MbVector3D(1, 2, 3)), angle));
        }
        // The operation changes with a period of three and the turning with a period of two, so
        // within six rounds each operation meets both turned and straight boxes.
        const OperationType type = i % 3 == 0 ? bo_Union : i % 3 == 1 ? bo_Difference : bo_Intersect;
        int cells = 0;
        for (int cell = 0; cell < size * size * size; ++cell) {
            const auto isIn = [&](const Cells& c) {
                // One number stands for all three places in the grid: cell 37 lies at x = 37 % 5 =
                // 2, y = 7 % 5 = 2 and z = 7 / 5 = 1.
                return holds(c, cell % size, cell / size % size, cell / size / size);
            };
            const bool first = isIn(boxes[0]), other = std::any_of(boxes.begin() + 1, boxes.end(), isIn);
            // The first box is the body and the others are the tools, as in the call below. An
            // intersection keeps what the body shares with at least one tool, not with all of
            // them.
            cells += type == bo_Union ? first || other : type == bo_Difference ? first && !other : first && other;
        }
        const MbPolygonShell result = combine(shells[0], {shells.begin() + 1, shells.end()}, type);
        // A cell measures 100 each way and so holds 1e6.
        EXPECT_NEAR(result.GetVolume(), cells * 1e6, 1);
    }
}

} // namespace
