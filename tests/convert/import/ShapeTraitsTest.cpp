/*
 * Checks which shape type a product gets from its IFC class, its predefined type and the type
 * object assigned to it. Each case is a small file of its own, with the product as #1 and, if
 * needed, a type and the relation between them.
 */
#include "convert/StepText.h"
#include "convert/import/IfcShapeTraits.h"
#include "ifc2x3/IfcProduct.h"

using namespace aec;

// What a product stands for when it is kept as it came.
TEST(ShapeTraits, FollowClassAndType)
{
    // Whatever can't be told more closely becomes a BuildingElementShape, such as a landing or a
    // flow segment without a type object. A missing predefined type isn't treated alike
    // everywhere: a slab falls back to the general shape, a footing to WallFooting. For valves and
    // fans the class of the type object isn't enough: an isolating valve is a pipe accessory, a
    // mixing one is not.
    const struct
    {
        const char* product;
        const char* type; // of the type object, if any
        const ShapeType& kind;
    } cases[] = {
        {"IFCWALLSTANDARDCASE('',$,$,$,$,$,$,$)", "", ShapeTypes::Wall},
        {"IFCSLAB('',$,$,$,$,$,$,$,.ROOF.)", "", ShapeTypes::Roof},
        {"IFCSLAB('',$,$,$,$,$,$,$,.BASESLAB.)", "", ShapeTypes::Floor},
        {"IFCSLAB('',$,$,$,$,$,$,$,.LANDING.)", "", ShapeTypes::BuildingElementShape},
        {"IFCSLAB('',$,$,$,$,$,$,$,$)", "", ShapeTypes::BuildingElementShape},
        {"IFCFOOTING('',$,$,$,$,$,$,$,.STRIP_FOOTING.)", "", ShapeTypes::WallFooting},
        {"IFCFOOTING('',$,$,$,$,$,$,$,.PAD_FOOTING.)", "", ShapeTypes::SingleFooting},
        {"IFCFOOTING('',$,$,$,$,$,$,$,$)", "", ShapeTypes::WallFooting},
        {"IFCBUILDINGELEMENTPROXY('',$,$,$,$,$,$,$,$)", "", ShapeTypes::BuildingElementShape},
        {"IFCFLOWSEGMENT('',$,$,$,$,$,$,$)", "", ShapeTypes::BuildingElementShape},
        {"IFCFLOWSEGMENT('',$,$,$,$,$,$,$)", "IFCPIPESEGMENTTYPE('',$,$,$,$,$,$,$,$,$)", ShapeTypes::MepPipe},
        {"IFCFLOWSEGMENT('',$,$,$,$,$,$,$)", "IFCDUCTSEGMENTTYPE('',$,$,$,$,$,$,$,$,$)", ShapeTypes::AirDuct},
        {"IFCFLOWFITTING('',$,$,$,$,$,$,$)", "IFCDUCTFITTINGTYPE('',$,$,$,$,$,$,$,$,$)", ShapeTypes::AirComponent},
        {"IFCFLOWFITTING('',$,$,$,$,$,$,$)", "IFCJUNCTIONBOXTYPE('',$,$,$,$,$,$,$,$,$)", ShapeTypes::WiringAccessory},
        {"IFCFLOWTERMINAL('',$,$,$,$,$,$,$)", "IFCLIGHTFIXTURETYPE('',$,$,$,$,$,$,$,$,$)", ShapeTypes::LightFixture},
        {"IFCFLOWCONTROLLER('',$,$,$,$,$,$,$)", "IFCVALVETYPE('',$,$,$,$,$,$,$,$,.ISOLATING.)",
         ShapeTypes::PipeAccessory},
        {"IFCFLOWCONTROLLER('',$,$,$,$,$,$,$)", "IFCVALVETYPE('',$,$,$,$,$,$,$,$,.MIXING.)",
         ShapeTypes::BuildingElementShape},
        {"IFCFLOWCONTROLLER('',$,$,$,$,$,$,$)", "IFCDAMPERTYPE('',$,$,$,$,$,$,$,$,$)", ShapeTypes::AirAccessory},
        {"IFCFLOWTREATMENTDEVICE('',$,$,$,$,$,$,$)", "IFCFILTERTYPE('',$,$,$,$,$,$,$,$,.STRAINER.)",
         ShapeTypes::PipeAccessory},
        {"IFCFLOWMOVINGDEVICE('',$,$,$,$,$,$,$)", "IFCFANTYPE('',$,$,$,$,$,$,$,$,.TUBEAXIAL.)",
         ShapeTypes::AirAccessory},
        {"IFCFLOWMOVINGDEVICE('',$,$,$,$,$,$,$)", "IFCFANTYPE('',$,$,$,$,$,$,$,$,.CENTRIFUGALRADIAL.)",
         ShapeTypes::BuildingElementShape},
    };
    for (const auto& [product, type, kind] : cases) {
        // An empty type leaves out both #2 and #3, so the product stands alone.
        StepText file(std::string("#1=") + product + ";\n" +
                      (*type ? std::string("#2=") + type + ";\n#3=IFCRELDEFINESBYTYPE('',$,$,$,(#1),#2);" : ""));
        // The relation refers to the product, so the type can be reached from the product only
        // after this.
        file.model.resolveInverseAttributes();
        EXPECT_EQ(ifc::getRepresentedShapeType(file.get<IfcProduct>(1)).code, kind.code) << product << " " << type;
    }
}
