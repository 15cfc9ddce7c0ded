#include "base/Text.h"
#include "model/elements/IfcMeshShape.h"
#include "model/elements/Sandwich.h"
#include "refhost/IfcText.h"

#include <gmock/gmock.h>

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
                                "#27=IFCMATERIALLAYERSETUSAGE(#25,.AXIS2.,.NEGATIVE.,0.);\n"
                                "#28=IFCMATERIALLIST((#21,#20));\n";

// A product of this class, made of these entities in their order of preference.
std::string makeProduct(int id, const std::string& ifcClass, int material)
{
    const std::string number = std::to_string(id), relation = std::to_string(id + 1);
    std::string text = "#" + number + "=" + ifcClass + "('" + number + "',$,'" + number + "',$,$,#6,#13,$" +
                       (ifcClass == "IFCSLAB"       ? ",$);\n"
                        : ifcClass == "IFCCOVERING" ? ",$);\n"
                                                    : ");\n");
    if (material)
        text += "#" + relation + "=IFCRELASSOCIATESMATERIAL('" + relation + "',$,$,$,(#" + number + "),#" +
                std::to_string(material) + ");\n";
    return text;
}

// "Cavity wall [1]: Brick * | Wool 50" for each product, by name.
std::map<std::wstring, std::string> getSandwiches(Project& project)
{
    std::map<std::wstring, std::string> result;
    for (const std::uint32_t id : project.objects().getIdsByType(drawing::CIfcMeshShape::c_typeCode)) {
        const auto* shape = shapeCast<drawing::CIfcMeshShape>(project.objects().get(id));
        std::ostringstream out;
        if (shape->getSandwichId() != c_emptyStyleId) {
            const auto sandwich = project.styles().getSandwich(shape->getSandwichId());
            out << common::toUtf8(sandwich.name) << " [" << sandwich.sandwichType << "]:";
            for (const SandwichLayer& layer : sandwich._layers) {
                out << " " << common::toUtf8(project.styles().getMaterial(layer.materialId).name);
                if (layer.thickness)
                    out << " " << *layer.thickness;
            }
        }
        result[shape->getName()] = out.str();
    }
    return result;
}

} // namespace

TEST(MaterialImport, FindsTheSandwichOfEveryProduct)
{
    const std::string file = c_materials + makeProduct(100, "IFCWALL", 26) + makeProduct(110, "IFCWALL", 27) +
                             makeProduct(120, "IFCSLAB", 25) + makeProduct(130, "IFCWALL", 20) +
                             makeProduct(140, "IFCCOLUMN", 20) + makeProduct(150, "IFCCOVERING", 26) +
                             makeProduct(160, "IFCCOLUMN", 28) + makeProduct(170, "IFCWALL", 0);
    Project project;
    project.importFromIfc(makeFile(file));
    EXPECT_THAT(getSandwiches(project),
                testing::ElementsAre(testing::Pair(L"100", "Cavity wall [1]: Brick Wool 50  12.5"),
                                     testing::Pair(L"110", "Cavity wall [1]: Brick Wool 50  12.5"),
                                     testing::Pair(L"120", "Cavity wall [4]: Brick Wool 50  12.5"),
                                     testing::Pair(L"130", "Brick [1]: Brick"),
                                     testing::Pair(L"140", "Brick [114]: Brick"),
                                     testing::Pair(L"150", "Brick [114]: Brick"),
                                     testing::Pair(L"160", "Wool [114]: Wool"), testing::Pair(L"170", "")));

    // The same file again finds everything there.
    const auto materials = project.styles().getStyles<Material>().getStyles();
    const auto sandwiches = project.styles().getStyles<Sandwich>().getStyles();
    EXPECT_EQ(materials.size(), 2u);
    EXPECT_EQ(sandwiches.size(), 5u);
    project.importFromIfc(makeFile(file));
    EXPECT_EQ(project.styles().getStyles<Material>().getStyles(), materials);
    EXPECT_EQ(project.styles().getStyles<Sandwich>().getStyles(), sandwiches);
}
