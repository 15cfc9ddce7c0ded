// Imports files of thousands of products whose bodies take work: none is like another.

#include "tests/refhost/IfcText.h"

#include <benchmark/benchmark.h>

#include <cmath>
#include <numbers>

namespace {

// Writes entities one after the other; the text of each begins behind its id.
class Entities
{
public:
    // Ids count up from #1. Where calls are nested, the inner one runs first, so an entity stands
    // in the text behind those it refers to.
    std::string add(const std::string& entity)
    {
        const std::string id = "#" + std::to_string(++m_count);
        m_text += id + "=" + entity + ";\n";
        return id;
    }
    // to_string writes six decimals, 1200 as 1200.000000, and so supplies the decimal point that
    // STEP demands of a real number.
    std::string addPoint(double x, double y, double z)
    {
        return add("IFCCARTESIANPOINT((" + std::to_string(x) + "," + std::to_string(y) + "," + std::to_string(z) +
                   "))");
    }
    std::string addPosition(double x, double y, double z)
    {
        return add("IFCAXIS2PLACEMENT3D(" + addPoint(x, y, z) + ",$,$)");
    }
    // IFC centres a rectangle profile on its position, so x is the middle of the box while z is
    // its underside: a length of 6000 at x = 0 reaches from -3000 to 3000. In the other direction
    // the box lies centred on 0.
    std::string addBox(double x, double z, double length, double width, double height)
    {
        const std::string profile =
            add("IFCRECTANGLEPROFILEDEF(.AREA.,$," + add("IFCAXIS2PLACEMENT2D(" + addPoint(0, 0, 0) + ",$)") + "," +
                std::to_string(length) + "," + std::to_string(width) + ")");
        const std::string position = addPosition(x, 0, z), up = add("IFCDIRECTION((0.,0.,1.))");
        return add("IFCEXTRUDEDAREASOLID(" + profile + "," + position + "," + up + "," + std::to_string(height) + ")");
    }
    // Fits classes with the eight attributes of an IFC element, the body's shape being the
    // seventh. The product has no placement of its own, so the coordinates of the body alone say
    // where it is. All products carry the same id text.
    std::string addProduct(const char* ifcClass, const std::string& body)
    {
        const std::string shape = add("IFCPRODUCTDEFINITIONSHAPE($,$,(" +
                                      add("IFCSHAPEREPRESENTATION($,'Body','SolidModel',(" + body + "))") + "))");
        return add(std::string(ifcClass) + "('0',$,$,$,$,$," + shape + ",$)");
    }
    const std::string& getText() const { return m_text; }

private:
    std::string m_text;
    int m_count = 0;
};

// A barrel of 300 faces.
void addFaceted(Entities& file, int number)
{
    constexpr int rows = 10, columns = 30;
    std::vector<std::string> points;
    for (int i = 0; i <= rows; ++i)
        for (int k = 0; k < columns; ++k) {
            // Widest in the middle: for number 0 the radius is 500 at both ends and 1250 at row 5.
            // The number is added to it, so that no two barrels are equal.
            const double angle = 2 * std::numbers::pi * k / columns, radius = 500 + number + 30 * i * (rows - i);
            points.push_back(file.addPoint(radius * std::cos(angle), radius * std::sin(angle), i * 100));
        }
    std::string faces;
    // Takes the ids of the corners, separated by commas, and collects the ids of the faces in the
    // same form, ready for the shell.
    const auto addFace = [&](const std::string& corners) {
        const std::string loop = file.add("IFCPOLYLOOP((" + corners + "))");
        faces +=
            (faces.empty() ? "" : ",") + file.add("IFCFACE((" + file.add("IFCFACEOUTERBOUND(" + loop + ",.T.)") + "))");
    };
    for (int i = 0; i < rows; ++i)
        for (int k = 0; k < columns; ++k) {
            // The last column joins the first again: for i = 0 and k = 29 the corners are points
            // 29, 0, 30 and 59.
            const int next = (k + 1) % columns;
            addFace(points[i * columns + k] + "," + points[i * columns + next] + "," +
                    points[(i + 1) * columns + next] + "," + points[(i + 1) * columns + k]);
        }
    // Two lids of 30 corners each close the barrel, at the first and the last ring. They come on
    // top of the 300 faces of the side.
    for (const int row : {0, rows}) {
        std::string corners = points[row * columns];
        for (int k = 1; k < columns; ++k)
            corners += "," + points[row * columns + k];
        addFace(corners);
    }
    file.addProduct("IFCFURNISHINGELEMENT",
                    file.add("IFCFACETEDBREP(" + file.add("IFCCLOSEDSHELL((" + faces + "))") + ")"));
}

// A wall with three windows.
void addOpenings(Entities& file, int number)
{
    // The length grows with the number, which makes each wall a body of its own.
    const std::string wall = file.addProduct("IFCWALL", file.addBox(0, 0, 6000 + number, 300, 3000));
    for (const double x : {-2000, 0, 2000}) {
        // The box is 500 deep and the wall 300, both centred, so the opening reaches 100 beyond
        // each face and cuts right through.
        const std::string opening = file.addProduct("IFCOPENINGELEMENT", file.addBox(x, 900, 1200, 500, 1500));
        file.add("IFCRELVOIDSELEMENT('0',$,$,$," + wall + "," + opening + ")");
    }
}

// One wall with a grid of openings, a hundred in a row.
std::string makePerforatedWall(int count)
{
    Entities file;
    // The height allows one row more than full hundreds need, so a last row that is not full fits
    // as well: 1000 openings give 11 rows and a height of 22000.
    const std::string wall = file.addProduct("IFCWALL", file.addBox(0, 0, 200000, 300, 2000 * (count / 100 + 1)));
    for (int i = 0; i < count; ++i) {
        // The wall reaches from -100000 to 100000, and the openings have their middles from -99000
        // to 99000. Opening 999 is at x = 99000 and z = 18500, so its top is at 20000, below that
        // of the wall.
        const double x = 2000 * (i % 100) - 99000, z = 2000 * (i / 100) + 500;
        const std::string opening = file.addProduct("IFCOPENINGELEMENT", file.addBox(x, z, 1200, 500, 1500));
        file.add("IFCRELVOIDSELEMENT('0',$,$,$," + wall + "," + opening + ")");
    }
    return file.getText();
}

// Posts that are all one body, each with its place in the mapping.
std::string makeMappedPosts(int count)
{
    Entities file;
    // The box is written once; the products reach it through the map.
    const std::string post =
        file.add("IFCSHAPEREPRESENTATION($,'Body','SolidModel',(" + file.addBox(0, 0, 100, 100, 2000) + "))");
    const std::string map = file.add("IFCREPRESENTATIONMAP(" + file.addPosition(0, 0, 0) + "," + post + ")");
    for (int i = 0; i < count; ++i) {
        // A hundred posts in a row, a metre apart: post 250 stands at (50000, 2000, 0). The
        // division is of whole numbers and drops the rest.
        const std::string place = file.addPoint(i % 100 * 1000, i / 100 * 1000, 0);
        // Leaves out the axes and has a scale of 1, so the mapping only shifts the post.
        const std::string target = file.add("IFCCARTESIANTRANSFORMATIONOPERATOR3D($,$," + place + ",1.,$)");
        file.addProduct("IFCMEMBER", file.add("IFCMAPPEDITEM(" + map + "," + target + ")"));
    }
    return file.getText();
}

// A wall below a roof of two slopes.
void addClippings(Entities& file, int number)
{
    std::string body = file.addBox(0, 0, 6000 + number, 300, 3000);
    // Normals of two planes through the ridge at (0, 0, 2900). What lies above them is cut off,
    // which leaves a top at 2900 - 0.5 * |x|: 1400 at x = 3000.
    for (const char* slope : {"(0.5,0.,1.)", "(-0.5,0.,1.)"}) {
        const std::string position = file.add("IFCAXIS2PLACEMENT3D(" + file.addPoint(0, 0, 2900) + "," +
                                              file.add(std::string("IFCDIRECTION(") + slope + ")") + "," +
                                              file.add("IFCDIRECTION((0.,1.,0.))") + ")");
        const std::string halfSpace = file.add("IFCHALFSPACESOLID(" + file.add("IFCPLANE(" + position + ")") + ",.F.)");
        // Each result becomes the operand of the next cut, so the second slope is cut from a wall
        // that already has the first. The product must take the last id, not that of the box.
        body = file.add("IFCBOOLEANCLIPPINGRESULT(.DIFFERENCE.," + body + "," + halfSpace + ")");
    }
    file.addProduct("IFCWALL", body);
}

// Each needs a style of its own, since no two have one body.
void addEquipment(Entities& file, int number)
{
    // The height, 100 + number, is what sets one basin apart from the next.
    const std::string basin = file.addProduct("IFCFLOWTERMINAL", file.addBox(0, 0, 400, 300, 100 + number));
    const std::string type = file.add("IFCSANITARYTERMINALTYPE('0',$,'Basin',$,$,$,$,$,$,.WASHHANDBASIN.)");
    file.add("IFCRELDEFINESBYTYPE('0',$,$,$,(" + basin + ")," + type + ")");
}

// The text is composed before the timing, but makeFile, the building of the project and its end
// all fall within the timed loop.
void importProducts(benchmark::State& state, void (*addProduct)(Entities&, int))
{
    FLAGS_minloglevel = google::GLOG_ERROR;
    const auto count = static_cast<int>(state.range(0));
    Entities file;
    for (int i = 0; i < count; ++i)
        addProduct(file, i);
    for (auto _ : state) {
        refhost::Project project;
        project.importFromIfc(refhost::test::makeFile(file.getText()));
        // Each call of addProduct has to end up as exactly one object. Openings must therefore not
        // count as objects of their own: 1000 walls with three openings each are to give 1001. A
        // new generator has to keep to this, or its run is reported as failed.
        if (project.objects().getAllIds().size() != count + 1u) // and a level
            state.SkipWithError("not all products arrived");
    }
    state.SetItemsProcessed(state.iterations() * count);
}

// For texts whose count of objects does not follow from the argument in one way: the number is
// shown beside the time and not checked.
void importText(benchmark::State& state, std::string (*makeText)(int))
{
    FLAGS_minloglevel = google::GLOG_ERROR;
    const std::string text = makeText(int(state.range(0)));
    for (auto _ : state) {
        refhost::Project project;
        project.importFromIfc(refhost::test::makeFile(text));
        state.counters["objects"] = double(project.objects().getAllIds().size());
    }
}

} // namespace

// The arguments are ten times apart. If the time grows much more than tenfold, the import does not
// scale with the number of openings.
BENCHMARK_CAPTURE(importText, perforatedWall, makePerforatedWall)->Arg(1000)->Arg(10000)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(importText, mappedPosts, makeMappedPosts)->Arg(2000)->Arg(20000)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(importProducts, faceted, addFaceted)->Arg(1000)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(importProducts, openings, addOpenings)->Arg(1000)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(importProducts, clippings, addClippings)->Arg(1000)->Unit(benchmark::kMillisecond);
// The larger run shows whether types that cannot be shared get dearer as their number grows.
BENCHMARK_CAPTURE(importProducts, equipment, addEquipment)->Arg(1000)->Arg(5000)->Unit(benchmark::kMillisecond);
