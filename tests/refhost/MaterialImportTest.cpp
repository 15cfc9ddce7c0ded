/*
 * Imports IFC 2x3 texts into projects and checks which materials, sandwiches and body colours come
 * out, and what a later export makes of them. The texts start from a common head with units, a box
 * and materials, or from a building with one wall, and small helpers append products, associations
 * and colours under ids that the caller picks. Results are read from the mesh shapes, the styles,
 * the colours of solids or a second export. The lines of a text refer to each other by number, so
 * the ranges of ids that the helpers take must not overlap.
 */
#include "aecmath/Solids.h"
#include "base/Text.h"
#include "ifc2x3/IfcColourRgb.h"
#include "ifc2x3/IfcMaterial.h"
#include "ifc2x3/IfcMaterialLayer.h"
#include "ifc2x3/IfcMaterialLayerSet.h"
#include "ifc2x3/IfcMaterialLayerSetUsage.h"
#include "ifc2x3/IfcMaterialList.h"
#include "ifc2x3/IfcRelAssociatesMaterial.h"
#include "ifc2x3/IfcStyledItem.h"
#include "ifc2x3/IfcSurfaceStyleRendering.h"
#include "kernel/Model.h"
#include "kernel/Solid.h"
#include "model/core/Aspects.h"
#include "model/elements/IfcMeshShape.h"
#include "model/elements/Sandwich.h"
#include "refhost/ExportedFile.h"
#include "refhost/WallText.h"

#include <gmock/gmock.h>

#include <regex>

using namespace aec;
using namespace refhost::test;
using refhost::Project;

namespace {

// In metres: a box that products share as their body, and materials.
const std::string c_materials = "#1=IFCSIUNIT(*,.LENGTHUNIT.,$,.METRE.);\n"
                                "#2=IFCUNITASSIGNMENT((#1));\n"
                                "#3=IFCPROJECT('0000000000000000000001',$,$,$,$,$,$,$,#2);\n"
                                "#4=IFCCARTESIANPOINT((0.,0.,0.));\n"
                                "#5=IFCAXIS2PLACEMENT3D(#4,$,$);\n"
                                "#6=IFCLOCALPLACEMENT($,#5);\n"
                                "#7=IFCCARTESIANPOINT((0.,0.));\n"
                                "#8=IFCAXIS2PLACEMENT2D(#7,$);\n"
                                "#9=IFCRECTANGLEPROFILEDEF(.AREA.,$,#8,1.,2.);\n"
                                "#10=IFCDIRECTION((0.,0.,1.));\n"
                                "#11=IFCEXTRUDEDAREASOLID(#9,#5,#10,0.5);\n"
                                "#12=IFCSHAPEREPRESENTATION($,'Body','SweptSolid',(#11));\n"
                                "#13=IFCPRODUCTDEFINITIONSHAPE($,$,(#12));\n"
                                "#20=IFCMATERIAL('Brick');\n"
                                "#21=IFCMATERIAL('Wool');\n"
                                "#22=IFCMATERIALLAYER(#20,0.1,$);\n"
                                "#23=IFCMATERIALLAYER(#21,0.05,$);\n"
                                "#24=IFCMATERIALLAYER($,0.0125,$);\n"
                                "#25=IFCMATERIALLAYERSET((#22,#23,#24),'Cavity wall');\n"
                                "#26=IFCMATERIALLAYERSETUSAGE(#25,.AXIS2.,.POSITIVE.,0.);\n"
                                "#27=IFCMATERIALLAYERSETUSAGE(#25,.AXIS2.,.NEGATIVE.,0.08);\n"
                                "#28=IFCMATERIALLIST((#21,#20));\n"
                                "#30=IFCMATERIALLAYERSETUSAGE($,.AXIS2.,.POSITIVE.,0.);\n"
                                "#31=IFCMATERIALLAYERSET((),'Empty');\n"
                                "#32=IFCMATERIALLAYER(#21,$,$);\n";

std::string makeAssociation(int id, int object, int material)
{
    // In numbered(), @ is the id itself and @1 the one after it, so a text takes as many ids as it
    // has lines.
    return numbered(id, "@=IFCRELASSOCIATESMATERIAL('@',$,$,$,(#" + std::to_string(object) + "),#" +
                            std::to_string(material) + ");\n");
}

// A product of this class with its id as its name, made of the material.
std::string makeProduct(int id, const std::string& ifcClass, int material = 0)
{
    const std::string name = "'" + std::to_string(id) + "'";
    // What follows the eight attributes that these products have in common: two values for a door,
    // one for a stair, a railing or a slab.
    const char* last = ifcClass == "IFCDOOR"                                ? ",$,$"
                       : ifcClass == "IFCSTAIR" || ifcClass == "IFCRAILING" ? ",$"
                       : ifcClass == "IFCSLAB"                              ? ",.LANDING." // stays a mesh shape
                                                                            : "";
    // The association takes the id after the product's, so the next product can start at id + 2.
    // Material 0 stands for none, and then id + 1 stays unused.
    return "#" + std::to_string(id) + "=" + ifcClass + "(" + name + ",$," + name + ",$,$,#6,#13,$" + last + ");\n" +
           (material ? makeAssociation(id + 1, id, material) : "");
}

// Takes the ids from id to id + 4. The item is a reference such as "#11" to the geometry that gets
// the colour, or "$" where the styled item belongs to a material and not to a body.
std::string makeColor(int id, const std::string& item, const std::string& rgb)
{
    return numbered(id, "@=IFCSTYLEDITEM(" + item +
                            ",(@1),$);\n"
                            "@1=IFCPRESENTATIONSTYLEASSIGNMENT((@2));\n"
                            "@2=IFCSURFACESTYLE($,.BOTH.,(@3));\n"
                            "@3=IFCSURFACESTYLESHADING(@4);\n"
                            "@4=IFCCOLOURRGB($," +
                            rgb + ");\n");
}

// Takes seven ids: two for the way from the material to its styled item, and the five of
// makeColor(), whose first line is the @2 referred to here. A call with 50 fills 50 to 56.
std::string makeMaterialColor(int id, int material, const std::string& rgb)
{
    return numbered(id, "@=IFCMATERIALDEFINITIONREPRESENTATION($,$,(@1),#" + std::to_string(material) +
                            ");\n"
                            "@1=IFCSTYLEDREPRESENTATION($,$,$,(@2));\n") +
           makeColor(id + 2, "$", rgb);
}

// "Cavity wall [1]: Brick, Wool 50" for each product, by name.
std::map<std::wstring, std::string> getSandwiches(Project& project)
{
    std::map<std::wstring, std::string> result;
    for (const auto* shape : project.getAll<drawing::CIfcMeshShape>()) {
        std::ostringstream out;
        // A shape without a sandwich still gets an entry, with an empty text.
        if (shape->getSandwichId() != c_emptyStyleId) {
            const Sandwich sandwich = project.styles().getSandwich(shape->getSandwichId());
            out << common::toUtf8(sandwich.name) << " [" << sandwich.sandwichType << "]";
            for (const SandwichLayer& layer : sandwich._layers) {
                const std::wstring name = project.styles().getMaterial(layer.materialId).name;
                out << ", " << (layer.materialId == c_emptyMaterialId ? "default" : common::toUtf8(name));
                if (layer.thickness)
                    out << " " << *layer.thickness;
            }
        }
        // The name is the id that makeProduct() was given, so product #100 is found under L"100".
        // Of two shapes with the same name, the later one would replace the other.
        result[shape->getName()] = out.str();
    }
    return result;
}

} // namespace

TEST(MaterialImport, FindsTheSandwichOfEveryProduct)
{
    // Gives the member a type, so that a material can be associated with the type instead of the
    // member. Takes id for the type and id + 1 for the relation.
    const auto makeMemberType = [](int id, int member) {
        return numbered(id, "@=IFCMEMBERTYPE('@',$,$,$,$,$,$,$,$,.MEMBER.);\n"
                            "@1=IFCRELDEFINESBYTYPE('@1',$,$,$,(#" +
                                std::to_string(member) + "),@);\n");
    };
    const std::string typed = makeProduct(100, "IFCMEMBER") + makeMemberType(110, 100);
    // The stair has no material itself and takes Brick from its parts, as a part without a
    // material doesn't stand in the way. Once the second part is of Wool, by itself or through its
    // type, the parts disagree and the stair gets nothing. A railing of Wool, however, leaves it
    // at Brick.
    const std::string stair = makeProduct(100, "IFCSTAIR") + makeProduct(110, "IFCMEMBER", 20) +
                              makeProduct(120, "IFCMEMBER") + "#130=IFCRELAGGREGATES('130',$,$,$,#100,(#110,#120));\n";
    // Each text is what product 100 should end up with. The number in brackets depends on the
    // class, with 1 for a wall, 4 for a slab, 8 for a roof and 114 for a member, but a material
    // list gives 0 for door and wall alike. The name is that of the layer set or the single
    // material, and "Layered material" where a layer or a list comes without one. Metres become
    // millimetres, 0.05 giving 50, and Brick, the thickest layer, loses its fixed thickness.
    const std::pair<std::string, std::string> cases[] = {
        {makeProduct(100, "IFCWALL", 26), "Cavity wall [1], Brick, Wool 50, default 12.5"},
        {makeProduct(100, "IFCSLAB", 25), "Cavity wall [4], Brick, Wool 50, default 12.5"},
        {makeProduct(100, "IFCROOF", 25), "Cavity wall [8], Brick, Wool 50, default 12.5"},
        {makeProduct(100, "IFCWALL", 23), "Layered material [1], Wool"},
        {makeProduct(100, "IFCWALL", 20), "Brick [1], Brick"},
        {makeProduct(100, "IFCMEMBER", 20), "Brick [114], Brick"},
        {makeProduct(100, "IFCDOOR", 28), "Layered material [0], Wool, Brick"},
        {makeProduct(100, "IFCWALL", 28), "Layered material [0], Wool, Brick"},
        {typed + makeAssociation(112, 110, 21), "Wool [114], Wool"},
        {stair, "Brick [114], Brick"},
        {stair + makeAssociation(131, 120, 20), "Brick [114], Brick"},
        {stair + makeAssociation(131, 120, 21), ""},
        {stair + makeMemberType(140, 120) + makeAssociation(142, 140, 21), ""},
        {stair + makeProduct(140, "IFCRAILING", 21) + "#142=IFCRELAGGREGATES('142',$,$,$,#100,(#140));\n",
         "Brick [114], Brick"},
        // Nothing to read
        {makeProduct(100, "IFCWALL"), ""},
        {makeProduct(100, "IFCWALL", 30), ""},
        {makeProduct(100, "IFCWALL", 31), ""},
        {makeProduct(100, "IFCWALL", 32), "Layered material [1], Wool"},
    };
    for (const auto& [products, sandwich] : cases) {
        // Each case needs a new project, as a sandwich left by an earlier case would be found
        // again instead of being made.
        Project project;
        project.importFromIfc(makeFile(c_materials + products));
        EXPECT_EQ(getSandwiches(project)[L"100"], sandwich) << products;
    }
}

TEST(MaterialImport, AddsWhatTheProjectDoesNotHave)
{
    // Different ones of the same name.
    const std::string file = c_materials +
                             "#40=IFCMATERIAL('Brick');\n"
                             "#41=IFCGENERALMATERIALPROPERTIES(#40,$,$,1800.);\n"
                             "#42=IFCMATERIALLAYER(#40,0.1,$);\n"
                             "#43=IFCMATERIALLAYERSET((#42),'Cavity wall');\n"
                             "#44=IFCMATERIALLAYERSET((#22,#23,#24),'Cavity wall');\n"
                             "#45=IFCMATERIAL('Nobody uses it');\n"
                             "#46=IFCMATERIAL('Paint');\n"
                             "#47=IFCMATERIAL('Paint');\n" +
                             makeMaterialColor(50, 46, "1.,0.,0.") + makeMaterialColor(60, 47, "0.,0.,1.") +
                             makeProduct(150, "IFCMEMBER", 46) + makeProduct(160, "IFCMEMBER", 47) +
                             makeProduct(100, "IFCWALL", 25) + makeProduct(110, "IFCWALL", 43) +
                             makeProduct(120, "IFCWALL", 44) + makeProduct(130, "IFCSLAB", 43) +
                             makeProduct(140, "IFCMEMBER", 40);
    Project project;
    project.importFromIfc(makeFile(file));
    // #40 differs from #20 in its density, so it becomes "Brick (1)", and the wall's set of it
    // "Cavity wall (1)". #44 equals #25 in name and layers and ends up as the same sandwich. The
    // slab's sandwich keeps the plain name, although a wall's has it too, since their types
    // differ.
    const std::map<std::wstring, std::string> expected = {
        {L"100", "Cavity wall [1], Brick, Wool 50, default 12.5"},
        {L"110", "Cavity wall (1) [1], Brick (1)"},
        {L"120", "Cavity wall [1], Brick, Wool 50, default 12.5"},
        {L"130", "Cavity wall [4], Brick (1)"},
        {L"140", "Brick (1) [114], Brick (1)"},
        {L"150", "Paint [114], Paint"},
        {L"160", "Paint (1) [114], Paint (1)"}, // of another colour
    };
    EXPECT_EQ(getSandwiches(project), expected);

    // The same file again finds everything there.
    const auto materials = project.styles().getStyles<Material>().getStyles();
    // Both are copies from before the second import, so the comparisons below cover ids and
    // contents and not just the number of styles.
    const auto sandwiches = project.styles().getStyles<Sandwich>().getStyles();
    // Brick, Wool, Brick (1), Paint and Paint (1). The material that no product uses isn't added,
    // and the default one isn't counted.
    EXPECT_EQ(materials.size(), 5u);
    project.importFromIfc(makeFile(file));
    EXPECT_EQ(project.styles().getStyles<Material>().getStyles(), materials);
    EXPECT_EQ(project.styles().getStyles<Sandwich>().getStyles(), sandwiches);
    EXPECT_EQ(getSandwiches(project), expected);
}

TEST(MaterialImport, TakesTheFirstOfSeveralSandwichesOfAMaterial)
{
    Project project;
    project.styles().getStyles<Material>().addStyles({{5, {.id = 5, .name = L"Brick"}}});
    // Both sandwiches consist of Brick alone. The member gets the one with the lower id, although
    // the other has the very name and type that the import would give to a new one.
    project.styles().getStyles<Sandwich>().addStyles(
        {{7, {.id = 7, ._layers = {{5, std::nullopt}}, .name = L"Posts", .sandwichType = 2}},
         {8, {.id = 8, ._layers = {{5, std::nullopt}}, .name = L"Brick", .sandwichType = 114}}});
    project.importFromIfc(makeFile(c_materials + makeProduct(100, "IFCMEMBER", 20)));
    EXPECT_EQ(getSandwiches(project)[L"100"], "Posts [2], Brick");
    EXPECT_EQ(project.styles().getStyles<Sandwich>().getStyles().size(), 2u);
}

TEST(MaterialImport, ReadsWhatMaterialsAreLike)
{
    // The way from a material to its colour: representation, styled item, style assignment,
    // surface style and rendering. Unlike the shading in makeColor(), the rendering also has a
    // transparency, here 0.2.
    const std::string color = "#40=IFCMATERIALDEFINITIONREPRESENTATION($,$,(#41),#20);\n"
                              "#41=IFCSTYLEDREPRESENTATION($,$,$,(#42));\n"
                              "#42=IFCSTYLEDITEM($,(#43),$);\n"
                              "#43=IFCPRESENTATIONSTYLEASSIGNMENT((#44));\n"
                              "#44=IFCSURFACESTYLE($,.BOTH.,(#45));\n"
                              "#45=IFCSURFACESTYLERENDERING(#46,0.2,$,$,$,$,$,$,.NOTDEFINED.);\n"
                              "#46=IFCCOLOURRGB($,1.,0.5,0.);\n";
    const std::string values = "#50=IFCGENERALMATERIALPROPERTIES(#20,$,$,1800.);\n"
                               "#51=IFCTHERMALMATERIALPROPERTIES(#20,$,$,$,0.5);\n"
                               "#52=IFCEXTENDEDMATERIALPROPERTIES(#20,(#53,#54,#55),$,'Pset_ExtendedMaterial');\n"
                               "#53=IFCPROPERTYSINGLEVALUE('MaterialHachingStyle',$,IFCIDENTIFIER('DashDot'),$);\n"
                               "#54=IFCPROPERTYSINGLEVALUE('MaterialHachingScale',$,IFCREAL(20.),$);\n"
                               "#55=IFCPROPERTYSINGLEVALUE('MaterialHachingAngle',$,IFCREAL(45.),$);\n";
    // Things that the import has to pass over: a density that belongs to no material, an empty
    // list of representations, and a hatching scale given as a label. The last one is also for
    // Brick, so the 20 read from #54 has to survive it.
    const std::string broken = "#60=IFCGENERALMATERIALPROPERTIES($,$,$,1.);\n"
                               "#61=IFCMATERIALDEFINITIONREPRESENTATION($,$,(),#20);\n"
                               "#62=IFCEXTENDEDMATERIALPROPERTIES(#20,(#63),$,'Pset_ExtendedMaterial');\n"
                               "#63=IFCPROPERTYSINGLEVALUE('MaterialHachingScale',$,IFCLABEL('wide'),$);\n";
    Project project;
    project.importFromIfc(makeFile(c_materials + color + values + broken + makeProduct(100, "IFCMEMBER", 20)));
    // A transparency of 0.2 leaves an alpha of 0.8 * 255 = 204, which is 0xCC. Green is 0.5 * 255
    // = 127.5, rounded up to 128, which is 0x80.
    const Material expected{.name = L"Brick",
                            .color = 0xCCFF8000,
                            .hatchingStyle = 6,
                            .hatchingScale = 20,
                            .hatchingAngle = 45,
                            .massDensity = 1800,
                            .thermalConductivity = 0.5};
    // Brick is the only material in use here, and as the first one added it gets id 2.
    EXPECT_EQ(project.styles().getMaterial(2), expected);

    const ExportedFile file(project);
    ASSERT_EQ(file.get<IfcSurfaceStyleRendering>().size(), 1u);
    // The alpha is turned back into a transparency: (255 - 204) / 255 = 0.2.
    EXPECT_NEAR(file.get<IfcSurfaceStyleRendering>()[0]->m_Transparency->m_value, 0.2, 1e-9);
    // Not the 0.5 of the file but about 0.502, because the colour was rounded to whole bytes on
    // import.
    EXPECT_NEAR(file.get<IfcColourRgb>()[0]->m_Green->m_value, 128 / 255.0, 1e-9);
}

TEST(MaterialImport, ColoursBodiesWithoutAColourOfTheirOwn)
{
    Project project;
    // The roof has no body and takes in those of its two slabs, so each solid needs the colour of
    // its own slab's material. Both members reach the body #12 through the map #60, and their
    // colours are set on the mapped items. Colouring the shared body itself would make the two
    // members look the same.
    project.importFromIfc(makeFile(c_materials + makeMaterialColor(40, 20, "1.,0.,0.") +
                                   makeMaterialColor(50, 21, "0.,1.,0.") +
                                   "#100=IFCROOF('100',$,'100',$,$,#6,$,$,$);\n" + makeProduct(110, "IFCSLAB", 20) +
                                   makeProduct(120, "IFCSLAB", 21) +
                                   "#130=IFCRELAGGREGATES('130',$,$,$,#100,(#110,#120));\n"
                                   // Two members of one body in different colours
                                   "#60=IFCREPRESENTATIONMAP(#5,#12);\n"
                                   "#61=IFCCARTESIANTRANSFORMATIONOPERATOR3D($,$,#4,$,$);\n"
                                   "#62=IFCMAPPEDITEM(#60,#61);\n"
                                   "#63=IFCMAPPEDITEM(#60,#61);\n"
                                   "#64=IFCSHAPEREPRESENTATION($,'Body','MappedRepresentation',(#62));\n"
                                   "#65=IFCSHAPEREPRESENTATION($,'Body','MappedRepresentation',(#63));\n"
                                   "#66=IFCPRODUCTDEFINITIONSHAPE($,$,(#64));\n"
                                   "#67=IFCPRODUCTDEFINITIONSHAPE($,$,(#65));\n" +
                                   makeColor(70, "#62", "0.,0.,1.") + makeColor(80, "#63", "1.,1.,0.") +
                                   "#140=IFCMEMBER('140',$,'140',$,$,#6,#66,$);\n"
                                   "#150=IFCMEMBER('150',$,'150',$,$,#6,#67,$);\n"));

    // The colours are optional, so a solid that got none is in the list as an empty value and
    // fails the comparison.
    std::map<std::wstring, std::vector<std::optional<MbColor>>> colors;
    for (const auto* shape : project.getAll<drawing::CIfcMeshShape>())
        for (const auto& solid : aecmath::getModelSolids(*shape->getModel()))
            colors[shape->getName()].push_back(solid->GetColor());
    const MbColor red(255, 0, 0), green(0, 255, 0), blue(0, 0, 255), yellow(255, 255, 0);
    // The parentheses around the expected value keep the commas in its braces from splitting the
    // macro's arguments. There must be no entries for 110 and 120, as the slabs have become part
    // of the roof.
    EXPECT_EQ(colors, (decltype(colors){{L"100", {red, green}}, {L"140", {blue}}, {L"150", {yellow}}}));
}

TEST(MaterialImport, GivesNativeElementsTheColourOfTheirMappedItem)
{
    // In the second form the body #109 no longer has the solid #110 as its item but gets to it
    // through the mapped item #130, the map #131 and the representation #133. The colour is set on
    // #130 alone, so it is lost if the import looks just at the solid.
    const std::string body = "#109=IFCSHAPEREPRESENTATION($,'Body','SweptSolid',(#110));\n",
                      mapped = "#109=IFCSHAPEREPRESENTATION($,'Body','MappedRepresentation',(#130));\n"
                               "#130=IFCMAPPEDITEM(#131,#132);\n#131=IFCREPRESENTATIONMAP(#5,#133);\n"
                               "#132=IFCCARTESIANTRANSFORMATIONOPERATOR3D($,$,#4,$,$);\n"
                               "#133=IFCSHAPEREPRESENTATION($,'Body','SweptSolid',(#110));\n";
    for (const char* ifcClass : {"IFCWALLSTANDARDCASE", "IFCSLAB", "IFCCOLUMN", "IFCBEAM", "IFCPLATE"}) {
        SCOPED_TRACE(ifcClass);
        const std::string higher = replaced(makeWall(0, 250, 24), "3000.", "6000."), // than wide, as beams have to be
            element = replaced(higher, "IFCWALLSTANDARDCASE", ifcClass);
        Project project;
        project.importFromIfc(
            makeFile(c_building + replaced(element, body, mapped) + makeColor(140, "#130", "0.,0.,1.")));
        // Goes through all objects, so that no layered object, or more than one, fails the
        // comparison as well.
        std::vector<std::optional<MbColor>> colors;
        for (const std::uint32_t id : project.objects().getAllIds())
            if (const auto* layered = dynamic_cast<const ILayeredMaterialObject*>(project.objects().get(id)))
                colors.push_back(layered->getBodyColor());
        EXPECT_EQ(colors, std::vector<std::optional<MbColor>>{MbColor(0, 0, 255)});
    }
}

// The colour of a body goes with the material that it came with, and with the colour of that, however they are changed.
TEST(MaterialImport, ShowsTheMaterialThatAnObjectIsGiven)
{
    Project project;
    // All five products have the box #11, which is red by itself. 100, 130 and 140 are mesh
    // shapes, while 110, a slab without LANDING, and the column 120 become native elements. 110
    // and 140 have no material.
    project.importFromIfc(makeFile(c_materials + makeColor(40, "#11", "1.,0.,0.") + makeProduct(100, "IFCSLAB", 20) +
                                   "#110=IFCSLAB('110',$,'110',$,$,#6,#13,$,$);\n" + makeProduct(120, "IFCCOLUMN", 20) +
                                   makeProduct(130, "IFCMEMBER", 20) + makeProduct(140, "IFCMEMBER")));
    // Exports the project anew on each call and counts the styled items that belong to a body.
    // Those that hold the colour of a material have no item and must not be counted.
    const auto countColoredBodies = [&] {
        const ExportedFile file(project);
        const auto items = file.get<IfcStyledItem>();
        return std::count_if(items.begin(), items.end(), [](const auto& styled) { return styled->m_Item != nullptr; });
    };
    // One for the three mesh shapes together, one for the slab 110 and one for the column 120.
    EXPECT_EQ(countColoredBodies(), 3); // the mesh shapes share theirs

    auto& materials = project.styles().getStyles<Material>();
    const std::map<std::uint32_t, Material> imported = materials.getStyles();
    std::map<std::uint32_t, Material> recoloured = imported;
    for (auto& [id, material] : recoloured)
        material.color = 0xFF0000FF;
    // Replaces the materials that have these ids. Brick no longer has the colour it was imported
    // with, so its products show the new one and not the red of their bodies.
    materials.addStyles(recoloured);
    EXPECT_EQ(countColoredBodies(), 2); // a slab and a member without a material
    // The red was set aside and not dropped, so it has to come back along with the old materials.
    materials.addStyles(imported);
    EXPECT_EQ(countColoredBodies(), 3);

    // The inner add() returns the id of the new material, which the layer needs, and the outer one
    // the id of the sandwich.
    const std::uint32_t green = project.styles().add(
        Sandwich{._layers = {{project.styles().add(Material{.name = L"Copper", .color = 0xFF00FF00}), std::nullopt}},
                 .name = L"Copper",
                 .sandwichType = Sandwich::c_oneLayerTypes});
    std::map<std::uint32_t, std::uint32_t> before;
    // Calls setMaterial for each object that has styles, all in one transaction. The object is
    // passed twice, once for each of the interfaces that the callers need.
    const auto change = [&](auto&& setMaterial) {
        project.edit([&](ITransaction& model) {
            for (const std::uint32_t id : model.getAllIds())
                if (auto* object = dynamic_cast<IStyledObject*>(model.getForModify(id)))
                    setMaterial(id, *object, *model.getForModify(id));
        });
    };
    change([&](std::uint32_t id, IStyledObject& styled, IModelObject& object) {
        // Has to be read before the new sandwich is set, as the second change below puts it back.
        before[id] = styled.getStyleId(eStyleType::eSandwiches);
        // A floor is given its sandwich through an attribute and the others through their style
        // id. The way back uses the style id for all of them, floors included.
        if (object.castTo(ShapeTypes::Floor.code))
            object.setAttributes({{eAttribute::FloorMaterial, int(green)}});
        else
            styled.setStyleId(eStyleType::eSandwiches, green);
    });
    // The slab and the member that came without a material lose their red too, as having been
    // given one is a change as well.
    EXPECT_EQ(countColoredBodies(), 0);
    change([&](std::uint32_t id, IStyledObject& styled, IModelObject&) {
        styled.setStyleId(eStyleType::eSandwiches, before[id]);
    });
    EXPECT_EQ(countColoredBodies(), 3);
}

TEST(MaterialImport, ColoursTheGroundAsTheMaterialThatItIsGiven)
{
    Project project, copy;
    project.importFromIfc(makeFile(c_materials + makeColor(40, "#11", "1.,0.,0.") +
                                   "#110=IFCSITE('110',$,'110',$,$,#6,#13,$,.ELEMENT.,$,$,$,$,$);\n"));
    // The material has to be added first, because the layer refers to it by the id that add()
    // returns.
    const std::uint32_t grass = project.styles().add(Material{.name = L"Grass", .color = 0xFF00FF00}),
                        layers = project.styles().add(Sandwich{._layers = {{grass, std::nullopt}}, .name = L"Grass"});
    project.change<drawing::CIfcMeshShape>(project.getAll<drawing::CIfcMeshShape>().at(0)->getId(),
                                           [&](auto& ground) { ground.setSandwichId(layers); });
    // Goes through the text of a file into an empty project, so the colour has to survive both the
    // export and the import. Red in the copy would mean that the site's old colour was kept in
    // spite of its new sandwich.
    importText(copy, exportText(project));
    const auto solids = aecmath::getModelSolids(*copy.getAll<drawing::CIfcMeshShape>().at(0)->getModel());
    ASSERT_EQ(solids.size(), 1u);
    EXPECT_EQ(solids[0]->GetColor(), MbColor(0, 255, 0));
}

TEST(MaterialImport, LeavesAsItCame)
{
    Project project;
    // Four products with four kinds of material: layers with a direction and an offset, none at
    // all, a list, and a single one. The associations are expected in this order, so index 1 is
    // the wall without a material.
    project.importFromIfc(makeFile(c_materials + makeProduct(100, "IFCWALL", 27) + makeProduct(110, "IFCWALL") +
                                   makeProduct(120, "IFCDOOR", 28) + makeProduct(130, "IFCMEMBER", 21)));
    const ExportedFile file(project);
    std::vector<IfcMaterialSelect> materials;
    for (const auto& association : file.get<IfcRelAssociatesMaterial>())
        materials.push_back(association->m_RelatingMaterial);
    ASSERT_EQ(materials.size(), 4u);

    const auto usage = std::dynamic_pointer_cast<IfcMaterialLayerSetUsage>(materials[0]);
    ASSERT_TRUE(usage);
    EXPECT_EQ(usage->m_DirectionSense, IfcDirectionSenseEnum::NEGATIVE);
    // The 0.08 of #27 is in metres, and the export is in millimetres.
    EXPECT_EQ(usage->m_OffsetFromReferenceLine, 80.0);
    EXPECT_EQ(usage->m_ForLayerSet->m_LayerSetName, L"Cavity wall");
    ASSERT_EQ(usage->m_ForLayerSet->m_MaterialLayers.size(), 3u);
    // Brick has no fixed thickness in the project, yet its 0.1 m has to come back as 100. That is
    // what the 162.5 of the whole set leave beside 50 and 12.5.
    EXPECT_EQ(usage->m_ForLayerSet->m_MaterialLayers[0]->m_LayerThickness, 100.0);

    const auto list = std::dynamic_pointer_cast<IfcMaterialList>(materials[2]);
    ASSERT_TRUE(list);
    ASSERT_EQ(list->m_Materials.size(), 2u);
    // Wool comes first in the door's list and is also what the member is made of, and both have to
    // refer to the same entity.
    EXPECT_EQ(list->m_Materials[0], std::dynamic_pointer_cast<IfcMaterial>(materials[3]));

    // What was exported finds its materials again, and the wall without layers stays one.
    const auto sandwiches = project.styles().getStyles<Sandwich>().getStyles();
    const auto translate = [&](const char* name, const char* translation) {
        return std::regex_replace(file.text, std::regex(name), translation);
    };
    // The first text is the export as it is, the second has another name for the wall without
    // layers, and in the third neither this name nor the word NameWithoutLayers is left.
    for (const std::string& text : {file.text, translate("Without layers", "Ohne Schichten"),
                                    // as older files have it
                                    translate("Without layers|NameWithoutLayers", "Layered default material")}) {
        importText(project, text);
        // The texts go into the project that they came from, so a sandwich that isn't recognised
        // would be added and make the styles differ.
        EXPECT_EQ(project.styles().getStyles<Sandwich>().getStyles(), sandwiches);
    }
}
