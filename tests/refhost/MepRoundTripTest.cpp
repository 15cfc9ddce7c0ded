/*
 * Checks that building services elements keep their class, type, place, systems, ports and joints
 * on the way between IFC text and a project. A test starts from a short hand-written IFC text or
 * from elements added to a Project directly, exports the result, and looks at it as entities
 * through ExportedFile or imports it into a second project. Some repeat the trip, because a loss
 * may show only when an export is read again. The IFC snippets lean on entities such as #5, #7 and
 * #9 from the text they are joined with, so new ids must not collide with those.
 */
#include "convert/core/IfcPredefinedType.h"
#include "ifc2x3/IfcDistributionPort.h"
#include "ifc2x3/IfcElementType.h"
#include "ifc2x3/IfcFlowFitting.h"
#include "ifc2x3/IfcFlowMovingDevice.h"
#include "ifc2x3/IfcFlowSegment.h"
#include "ifc2x3/IfcFlowTerminal.h"
#include "ifc2x3/IfcRelAssignsToGroup.h"
#include "ifc2x3/IfcRelConnectsPortToElement.h"
#include "ifc2x3/IfcRelConnectsPorts.h"
#include "ifc2x3/IfcRelDefinesByType.h"
#include "ifc2x3/IfcSystem.h"
#include "ifc2x3/IfcTypeProduct.h"
#include "kernel/Solid.h"
#include "model/elements/IfcMeshShape.h"
#include "model/elements/Level.h"
#include "model/elements/Wall.h"
#include "model/mep/CircuitStyleDescriptions.h"
#include "model/mep/Equipment.h"
#include "model/mep/MepSystemStyleDescription.h"
#include "model/mepstyles/AirAccessoryStyle.h"
#include "model/mepstyles/AirEquipmentStyle.h"
#include "model/mepstyles/PipeAccessoryStyle.h"
#include "model/mepstyles/PipeComponentStyle.h"
#include "refhost/ExportedFile.h"
#include "refhost/Measure.h"
#include "refhost/Network.h"
#include "refhost/WallText.h"
#include "refhost/house/Lines.h"

#include <boost/algorithm/string/case_conv.hpp>
#include <gmock/gmock.h>

using namespace aec;
using namespace refhost::test;
using refhost::Network;
using refhost::Project;
using testing::UnorderedElementsAre;

namespace {

// Stops at the first type relation it meets. The result is null if there is none, or if the type
// it names isn't an IfcTypeProduct, so a caller that dereferences it relies on the type being
// there.
std::shared_ptr<IfcTypeProduct> getType(const IfcObject& object)
{
    // Relations that assign property sets stand in the same list, so the cast picks out the ones
    // that name a type.
    for (const auto& relation : object.m_IsDefinedBy)
        if (const auto byType = std::dynamic_pointer_cast<IfcRelDefinesByType>(relation))
            return std::dynamic_pointer_cast<IfcTypeProduct>(byType->m_RelatingType);
    return nullptr;
}

// Keeps the order of the assignments and any duplicates. An object put into W1 twice yields W1
// twice, which fails a test that expects exactly W1 and W2. Groups without a name still add an
// entry, and each relation must have its group set, as it is dereferenced unchecked.
std::vector<std::wstring> getSystems(const IfcObject& object)
{
    std::vector<std::wstring> names;
    for (const auto& relation : object.m_HasAssignments)
        if (const auto toGroup = std::dynamic_pointer_cast<IfcRelAssignsToGroup>(relation))
            names.push_back(textOf(toGroup->m_RelatingGroup->m_Name));
    return names;
}

// Where the bodies of all but the one wall begin and end, seen from its corner.
MbCube findBody(const Project& project)
{
    // Two boxes are gathered in one pass over all objects. Mesh shapes give their own box, other
    // objects that of their primary solid, and an object with neither adds nothing.
    MbCube wall, others;
    for (const std::uint32_t id : project.objects().getAllIds()) {
        const IModelObject* object = project.objects().get(id);
        const IShapeGeometry* geometry = project.geometry().findShapeGeometry(id);
        // This has to come before the look at the geometry, so that a mesh shape is measured by
        // its own box and counted once.
        if (const auto* mesh = shapeCast<drawing::CIfcMeshShape>(object))
            others |= mesh->getLocalGabarit();
        else if (geometry)
            (shapeCast<drawing::CWall>(object) ? wall : others) |= geometry->getPrimarySolid()->GetGabarit();
    }
    // Subtracting the wall's lower corner makes the result independent of where the import puts
    // the building. With the wall's corner at (10, 20, 0), a body that begins at (860, 2120, 500)
    // is reported from (850, 2100, 500).
    others.Move(MbCartPoint3D() - wall.pmin);
    return others;
}

// With all coordinates of points as multiples of a step.
std::string roundPoints(const std::string& text, double step)
{
    std::string rounded;
    std::istringstream lines(text);
    // The loop's last clause appends the line whether it was changed or not, so whatever isn't a
    // point passes through as it was.
    for (std::string line; std::getline(lines, line); rounded += line + "\n")
        if (const std::size_t start = line.find("IFCCARTESIANPOINT(("); start != std::string::npos) {
            // 19 is the length of the text searched for, with both brackets, so the numbers start
            // right behind it. The whole point has to stand on one line, as the rest of the line
            // is dropped and closed anew.
            std::istringstream numbers(line.substr(start + 19));
            line.resize(start + 19);
            // After each number one character is skipped, a comma or the closing bracket, and the
            // next bracket ends the loop. With a step of 0.1, 12.34 becomes round(123.4) * 0.1,
            // written as 12.300000. std::to_string writes six decimals, so a finer step such as
            // 1e-9 still leaves points rounded to 1e-6.
            for (double number; numbers >> number; numbers.ignore())
                line += (line.back() == '(' ? "" : ",") + std::to_string(std::round(number / step) * step);
            line += "));";
        }
    return rounded;
}

// Beside a wall: a product of some class and type, turned, with a body of 400 x 300 x 200 beside its origin.
std::string makeProduct(const std::string& product, const std::string& type)
{
    // The profile spans 100 to 500 along its own x and -150 to 150 along its y. Direction #215
    // turns that x to the y of the building, so from the origin (1000, 2000, 500) the body reaches
    // from (850, 2100, 500) to (1150, 2500, 700). The port shares the product's placement #201.
    // System W1 is assigned to the product and its type, W2 to the product alone. The ids start at
    // 200, and JointsStayAtTheirPorts refers to #200 and #213 by number.
    return makeWall(0, 250, 24) + "#200=" + product + "('t1',$,'Thing',$,$,#201,#204,$);\n" +
           "#201=IFCLOCALPLACEMENT(#7,#202);\n"
           "#202=IFCAXIS2PLACEMENT3D(#203,#12,#215);\n"
           "#203=IFCCARTESIANPOINT((1000.,2000.,500.));\n"
           "#204=IFCPRODUCTDEFINITIONSHAPE($,$,(#205));\n"
           "#205=IFCSHAPEREPRESENTATION($,'Body','SweptSolid',(#206));\n"
           "#206=IFCEXTRUDEDAREASOLID(#207,#5,#12,200.);\n"
           "#207=IFCRECTANGLEPROFILEDEF(.AREA.,$,#208,400.,300.);\n"
           "#208=IFCAXIS2PLACEMENT2D(#209,$);\n"
           "#209=IFCCARTESIANPOINT((300.,0.));\n"
           "#210=IFCRELCONTAINEDINSPATIALSTRUCTURE('t2',$,$,$,(#200),#6);\n"
           "#211=" +
           type +
           ";\n"
           "#212=IFCRELDEFINESBYTYPE('t4',$,$,$,(#200),#211);\n"
           "#213=IFCDISTRIBUTIONPORT('t5',$,'Port',$,$,#201,$,.SOURCE.);\n"
           "#214=IFCRELCONNECTSPORTTOELEMENT('t6',$,$,$,#213,#200);\n"
           "#215=IFCDIRECTION((0.,1.,0.));\n"
           "#216=IFCSYSTEM('t7',$,'W1',$,$);\n"
           "#217=IFCRELASSIGNSTOGROUP('t8',$,$,$,(#200,#211),$,#216);\n"
           "#218=IFCSYSTEM('t9',$,'W2',$,$);\n"
           "#219=IFCRELASSIGNSTOGROUP('t10',$,$,$,(#200),$,#218);\n";
}

} // namespace

// Each case goes through import and export, where class, type, kind, label and systems are
// compared, and then through a second import, where the place of the body is measured.
TEST(MepRoundTrip, EquipmentStaysWhatAndWhereItIs)
{
    const struct
    {
        // Product and type are what goes in, typeClass is the class the type must have in the
        // export. They differ where the type that goes in is of an abstract class.
        const char *product, *type, *typeClass;
        // The kind expected after the export, which needn't be the one that went in: a boiler type
        // with $ comes out as .WATER., and a window style's $ as .NOTDEFINED.
        const wchar_t* kind;
        // The free text in front of the kind, such as 'Roof' for the fan. Cases that leave it out
        // expect it to be empty.
        const wchar_t* label = L"";
    } cases[] = {
        {"IFCFLOWTERMINAL", "IFCSANITARYTERMINALTYPE('x',$,'T',$,$,$,$,$,$,.WASHHANDBASIN.)", "IfcSanitaryTerminalType",
         L".WASHHANDBASIN."},
        {"IFCFLOWTERMINAL", "IFCSANITARYTERMINALTYPE('x',$,'T',$,$,$,$,$,$,.CISTERN.)", "IfcSanitaryTerminalType",
         L".CISTERN."},
        {"IFCFLOWMOVINGDEVICE", "IFCFANTYPE('x',$,'T',$,$,$,$,$,'Roof',.USERDEFINED.)", "IfcFanType", L".USERDEFINED.",
         L"Roof"},
        {"IFCFLOWMOVINGDEVICE", "IFCPUMPTYPE('x',$,'T',$,$,$,$,$,'3.9 l/s',.CIRCULATOR.)", "IfcPumpType",
         L".CIRCULATOR.", L"3.9 l/s"},
        {"IFCFLOWMOVINGDEVICE", "IFCPUMPTYPE('x',$,'T',$,$,$,$,$,$,.NOTDEFINED.)", "IfcPumpType", L".NOTDEFINED."},
        {"IFCENERGYCONVERSIONDEVICE", "IFCBOILERTYPE('x',$,'T',$,$,$,$,$,$,$)", "IfcBoilerType", L".WATER."},
        {"IFCFLOWTERMINAL", "IFCOUTLETTYPE('x',$,'T',$,$,$,$,$,$,.POWEROUTLET.)", "IfcOutletType", L".POWEROUTLET."},
        {"IFCFURNISHINGELEMENT", "IFCFURNITURETYPE('x',$,'T',$,$,$,$,$,$,.SITE.)", "IfcFurnitureType", L".SITE."},
        {"IFCWINDOW", "IFCWINDOWSTYLE('x',$,'T',$,$,$,$,$,.WOOD.,$,.F.,.T.)", "IfcWindowStyle",
         L".WOOD.,.NOTDEFINED.,.F.,.T."},
        // Careless files use abstract classes.
        {"IFCFLOWSEGMENT", "IFCFLOWSEGMENTTYPE('x',$,'T',$,$,$,$,$,$)", "IfcDistributionElementType", L""},
        {"IFCFLOWTERMINAL", "IFCFLOWTERMINALTYPE('x',$,'T',$,$,$,$,$,$)", "IfcDistributionElementType", L""},
        {"IFCBUILDINGELEMENT", "IFCBUILDINGELEMENTTYPE('x',$,'T',$,$,$,$,$,$)", "IfcTypeProduct", L""},
    };
    for (const auto& c : cases) {
        // Names the type in any failure message, as the cases share all their checks.
        SCOPED_TRACE(c.type);
        Project project, copy;
        project.importFromIfc(makeFile(c_building + makeProduct(c.product, c.type)));
        const ExportedFile file(project);
        // Several types go in with $ for their kind, so this also shows that the export fills in
        // what it mustn't leave open.
        EXPECT_THAT(file.findUnsetAttributes(), testing::IsEmpty());
        std::vector<std::shared_ptr<IfcElement>> elements;
        // The file holds the wall as well. Asking for a type leaves just the product, and the
        // count below fails if the wall gained a type or the product lost its own.
        for (const auto& [id, entity] : file.model.getMapIfcEntities())
            if (const auto element = std::dynamic_pointer_cast<IfcElement>(entity); element && getType(*element))
                elements.push_back(element);
        ASSERT_EQ(elements.size(), 1u);
        const std::string product = boost::algorithm::to_upper_copy(std::string(elements[0]->className()));
        // IfcBuildingElement is abstract and can't be written as such, so that one product is
        // expected as a proxy. The others have to keep their class.
        EXPECT_EQ(product, c.product == std::string("IFCBUILDINGELEMENT") ? "IFCBUILDINGELEMENTPROXY" : c.product);
        // The string_view makes this a comparison of characters. Two plain char pointers would be
        // compared as addresses.
        EXPECT_EQ(getType(*elements[0])->className(), std::string_view(c.typeClass));
        EXPECT_EQ(textOf(getType(*elements[0])->m_Name), L"T");
        EXPECT_EQ(ifc::getTypeKindText(*getType(*elements[0])), c.kind);
        // Window styles and bare type products aren't element types and have no such label. The
        // cast then gives null, and the empty text stands in for it.
        const auto elementType = std::dynamic_pointer_cast<IfcElementType>(getType(*elements[0]));
        EXPECT_EQ(elementType ? textOf(elementType->m_ElementType) : L"", c.label);
        EXPECT_THAT(getSystems(*elements[0]), UnorderedElementsAre(L"W1", L"W2"));

        // Only the exported text goes into the second project, so whatever the export lost can't
        // be made up from the first one.
        importText(copy, file.text);
        // The turned body measured from the wall's corner: x is 1000 ± 150, y is 2000 + 100 to
        // 2000 + 500, z is 500 to 500 + 200.
        expectBox(findBody(copy), {850, 2100, 500}, {1150, 2500, 700}, 1e-3);
    }
}

// A fitting and a basin have a placement but no shape, and the basin's port has not even a
// placement. All must come out again with just as much as they had, and nothing made up.
TEST(MepRoundTrip, ProductsWithoutBodyStay)
{
    Project project;
    project.importFromIfc(makeFile(c_building + "#50=IFCFLOWFITTING('50',$,'T-piece',$,$,#9,$,$);\n"
                                                "#51=IFCPIPEFITTINGTYPE('51',$,'T',$,$,$,$,$,$,.JUNCTION.);\n"
                                                "#52=IFCRELDEFINESBYTYPE('52',$,$,$,(#50),#51);\n"
                                                "#60=IFCFLOWTERMINAL('60',$,'Basin',$,$,#9,$,$);\n"
                                                "#61=IFCSANITARYTERMINALTYPE('61',$,'B',$,$,$,$,$,$,.WASHHANDBASIN.);\n"
                                                "#62=IFCRELDEFINESBYTYPE('62',$,$,$,(#60),#61);\n"
                                                "#63=IFCDISTRIBUTIONPORT('63',$,'Port',$,$,$,$,.SOURCE.);\n"
                                                "#64=IFCRELCONNECTSPORTTOELEMENT('64',$,$,$,#63,#60);\n"));
    const ExportedFile file(project);
    const auto fittings = file.get<IfcFlowFitting>();
    const auto terminals = file.get<IfcFlowTerminal>();
    ASSERT_EQ(fittings.size(), 1u);
    ASSERT_EQ(terminals.size(), 1u);
    EXPECT_EQ(textOf(fittings[0]->m_Name), L"T-piece");
    EXPECT_EQ(textOf(getType(*fittings[0])->m_Name), L"T");
    // One port for both products: the basin keeps its own and the fitting, which came without,
    // isn't given any.
    ASSERT_EQ(file.get<IfcDistributionPort>().size(), 1u);
    EXPECT_FALSE(file.get<IfcDistributionPort>()[0]->m_ObjectPlacement);
    // The casts bring both to one pointer type, which the braced list needs. The vectors above
    // keep the objects alive meanwhile.
    for (const IfcProduct* product : {(IfcProduct*)fittings[0].get(), (IfcProduct*)terminals[0].get()}) {
        EXPECT_TRUE(product->m_ObjectPlacement);
        EXPECT_FALSE(product->m_Representation);
    }
}

// The other port stands on a placement that can't be read.
TEST(MepRoundTrip, PortsStayWhateverTheyAreJoinedTo)
{
    Project project;
    // Placement #61 is relative to itself, so following it never reaches an origin. Port #62 uses
    // it, while its partner #51 stands on the sound #9.
    project.importFromIfc(makeFile(c_building + "#50=IFCFLOWFITTING('50',$,'Bend',$,$,#7,$,$);\n"
                                                "#51=IFCDISTRIBUTIONPORT('51',$,'Port',$,$,#9,$,.SINK.);\n"
                                                "#52=IFCRELCONNECTSPORTTOELEMENT('52',$,$,$,#51,#50);\n"
                                                "#60=IFCFLOWTERMINAL('60',$,'Basin',$,$,#7,$,$);\n"
                                                "#61=IFCLOCALPLACEMENT(#61,#5);\n"
                                                "#62=IFCDISTRIBUTIONPORT('62',$,'Port',$,$,#61,$,.SOURCE.);\n"
                                                "#63=IFCRELCONNECTSPORTTOELEMENT('63',$,$,$,#62,#60);\n"
                                                "#64=IFCRELCONNECTSPORTS('64',$,$,$,#51,#62,$);\n"));
    const ExportedFile file(project);
    // Exactly one port may have a placement. Two would mean that a place was made up for the
    // unreadable one, none that the readable one was lost along with it.
    EXPECT_EQ(std::ranges::count_if(file.get<IfcDistributionPort>(),
                                    [](const auto& port) { return bool(port->m_ObjectPlacement); }),
              1);
}

// Between two basins, whose ports needn't meet. Stating it twice doesn't count, nor does a joint within a basin.
TEST(MepRoundTrip, StatedJointsStay)
{
    const struct
    {
        // Placements of the two ports that are joined, one on each basin, where $ stands for none.
        const char *name, *first, *second;
        const char* others;   // each basin has one more port
        std::size_t left = 0; // joints, when the file came in twice and lost another basin each time
    } cases[] = {
        {"nowhere", "$", "$", "$"},
        {"all at one placement", "#9", "#9", "#9"},
        {"3 mm apart", "#71", "#72", "$"},
        {"at one place", "#71", "#73", "$", 1},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(row.name);
        // #71 and #73 are separate placements at the same point, x = 1000, while #72 lies at x =
        // 1003. So ports can meet without sharing a placement entity.
        std::string text = "#71=IFCLOCALPLACEMENT(#9,#74);\n#72=IFCLOCALPLACEMENT(#9,#75);\n"
                           "#73=IFCLOCALPLACEMENT(#9,#74);\n#74=IFCAXIS2PLACEMENT3D(#76,$,$);\n"
                           "#75=IFCAXIS2PLACEMENT3D(#77,$,$);\n#76=IFCCARTESIANPOINT((1000.,0.,0.));\n"
                           "#77=IFCCARTESIANPOINT((1003.,0.,0.));\n";
        // Ids are handed out in a fixed order that the joints below count on. The first basin is
        // #80 with ports #81 and #83, the second #85 with ports #86 and #88, and each port is
        // followed by its relation. The last id used is 89, so the joints can start at 90.
        for (int id = 80; const char* place : {row.first, row.second}) {
            const std::string basin = std::to_string(id++);
            text += "#" + basin + "=IFCFLOWTERMINAL('" + basin + "',$,'Basin',$,$,#9,$,$);\n";
            for (const char* port : {place, row.others}) {
                const std::string number = std::to_string(id++), relation = std::to_string(id++);
                text += "#" + number + "=IFCDISTRIBUTIONPORT('" + number + "',$,'Port',$,$," + port +
                        ",$,.SOURCE.);\n#" + relation + "=IFCRELCONNECTSPORTTOELEMENT('" + relation + "',$,$,$,#" +
                        number + ",#" + basin + ");\n";
            }
        }
        // #90 and #91 state the same joint between the basins, and #92 joins two ports of the
        // first basin. One joint is to be left of the three.
        text = c_building + text +
               "#90=IFCRELCONNECTSPORTS('90',$,$,$,#81,#86,$);\n"
               "#91=IFCRELCONNECTSPORTS('91',$,$,$,#81,#86,$);\n"
               "#92=IFCRELCONNECTSPORTS('92',$,$,$,#83,#81,$);\n";
        Project project;
        project.importFromIfc(makeFile(text));
        EXPECT_EQ(ExportedFile(project).get<IfcRelConnectsPorts>().size(), 1u);
        // The same text once more, into the same project, so that there are two pairs of basins at
        // the same places.
        project.importFromIfc(makeFile(text));
        const auto basins = project.getAll<drawing::CIfcMeshShape>();
        ASSERT_EQ(basins.size(), 4u);
        // If the basins are listed as they came in, this leaves the second of the first pair and
        // the first of the second pair, which no file ever joined. In the last case their ports
        // are both at x = 1000, so one joint is expected. At 3 mm apart, without a place or with
        // all ports at one placement, none is.
        project.remove({basins[0]->getId(), basins[3]->getId()});
        EXPECT_EQ(ExportedFile(project).get<IfcRelConnectsPorts>().size(), row.left);
    }
}

// The basin has another port, which the file puts nowhere.
TEST(MepRoundTrip, JointsStayAtTheirPorts)
{
    Project project;
    // The three ports have different flow directions: SOURCE for #213, SINK for #190 and
    // SOURCEANDSINK for #193. The direction therefore tells which port a joint has ended up at.
    project.importFromIfc(
        makeFile(c_building + makeProduct("IFCFLOWTERMINAL", "IFCSANITARYTERMINALTYPE('x',$,'T',$,$,$,$,$,$,.SINK.)") +
                 "#190=IFCDISTRIBUTIONPORT('190',$,'Port',$,$,$,$,.SINK.);\n"
                 "#191=IFCRELCONNECTSPORTTOELEMENT('191',$,$,$,#190,#200);\n"
                 "#192=IFCFLOWFITTING('192',$,'Bend',$,$,#7,$,$);\n"
                 "#193=IFCDISTRIBUTIONPORT('193',$,'Port',$,$,$,$,.SOURCEANDSINK.);\n"
                 "#194=IFCRELCONNECTSPORTTOELEMENT('194',$,$,$,#193,#192);\n"
                 "#195=IFCRELCONNECTSPORTS('195',$,$,$,#213,#193,$);\n"));
    const ExportedFile file(project);
    const auto joints = file.get<IfcRelConnectsPorts>();
    ASSERT_EQ(joints.size(), 1u);
    const auto port = std::dynamic_pointer_cast<IfcDistributionPort>(joints[0]->m_RelatingPort);
    // The joint was stated from #213. SINK here would mean that it had moved to the basin's other
    // port.
    EXPECT_TRUE(port->m_FlowDirection == IfcFlowDirectionEnum::SOURCE);
}

// Where pipes meet valves and fittings, whatever each of them comes back as, and however the file rounds its points.
TEST(MepRoundTrip, NetworksStayJoined)
{
    Project project;
    const Network water(project, eSystemType::ColdWater);
    const auto& styles = project.styles();
    // A direction askew to all axes gives the points uneven coordinates, so that rounding really
    // shifts them.
    MbVector3D along(3, 1, 0.2);
    along.Normalize();
    const auto pointAt = [&](double distance) { return MbCartPoint3D() + along * distance; };
    const auto route = water.addRoute({pointAt(0), pointAt(3000)});
    const auto valve = water.add<CPipeAccessory>(route, pointAt(1500),
                                                 styles.add(CPipeAccessoryStyle(ePipeAccessoryCategory::Valve)), along);
    const auto tee = water.add<CPipeComponent>(route, pointAt(2500),
                                               styles.add(CPipeComponentStyle(ePipeComponentCategory::Tee)), along);
    // Three pipes fill the route: from its start to the valve, on to the tee, and from there to
    // its end. Valve and tee each touch two of them, which makes the four joints expected below.
    water.addSegment<CMepPipe>(route, Network::c_end, valve);
    water.addSegment<CMepPipe>(route, valve, tee);
    water.addSegment<CMepPipe>(route, tee, Network::c_end);

    // Describes each joint by the classes of the two elements it connects, as the entities
    // themselves differ from file to file. The set makes it indifferent which side is the relating
    // one, and the multiset keeps count of equal joints. A port without an owner shows up as an
    // empty name.
    const auto getJoints = [](const ExportedFile& file) {
        std::map<std::shared_ptr<IfcPort>, std::string> owners;
        for (const auto& relation : file.get<IfcRelConnectsPortToElement>())
            owners[relation->m_RelatingPort] = relation->m_RelatedElement->className();
        std::multiset<std::set<std::string>> joints;
        for (const auto& joint : file.get<IfcRelConnectsPorts>())
            joints.insert({owners[joint->m_RelatingPort], owners[joint->m_RelatedPort]});
        return joints;
    };
    const ExportedFile file(project);
    EXPECT_EQ(getJoints(file).size(), 4u);
    // From hardly any rounding to whole units. Each step starts from the first export, so the
    // errors don't add up.
    for (const double step : {1e-9, 0.001, 0.1, 1.}) {
        SCOPED_TRACE(step);
        Project copy;
        importText(copy, roundPoints(file.text, step));
        const ExportedFile again(copy);
        EXPECT_EQ(getJoints(again), getJoints(file));
        EXPECT_EQ(again.get<IfcDistributionPort>().size(), file.get<IfcDistributionPort>().size());

        // Turns the y axis round, which makes each placement left-handed. The joints have to
        // survive that as well.
        const MbMatrix3D mirror({1, 0, 0}, {0, -1, 0}, {0, 0, 1}, {});
        for (const std::uint32_t id : copy.objects().getIdsByType(drawing::CIfcMeshShape::c_typeCode))
            copy.change<drawing::CIfcMeshShape>(id, [&](drawing::CIfcMeshShape& shape) {
                shape.setPlacement(MbPlacement3D(shape.getPlacement().GetMatrixFrom() * mirror));
            });
        EXPECT_EQ(getJoints(ExportedFile(copy)), getJoints(file));
    }
}

TEST(MepRoundTrip, FansStayInTheirDucts)
{
    Project project;
    const Network air(project, eSystemType::SupplyAir);
    air.add<CAirAccessory>(air.addRoute({{0, 0, 0}, {2000, 0, 0}}), {1000, 0, 0},
                           project.styles().add(CAirAccessoryStyle(eAirAccessoryCategory::InLineFan)));
    std::string text = exportText(project);
    // The second trip reads what the first one wrote, so a fan that is recognised once but
    // exported as something else is caught too.
    for (int trip = 0; trip < 2; ++trip) {
        Project copy;
        importText(copy, text);
        const auto fans = copy.getAll<drawing::CIfcMeshShape>();
        ASSERT_EQ(fans.size(), 1u);
        EXPECT_EQ(fans[0]->getTypeGuid(), ShapeTypes::AirAccessory.guid);
        text = exportText(copy);
    }
}

// A cowl comes back as an air terminal whose port takes air, as those do that supply it, and a fan without a type.
TEST(MepRoundTrip, ExhaustAirStaysThat)
{
    const std::pair<eAirEquipmentCategory, const char*> cases[] = {
        {eAirEquipmentCategory::VentCowlCap, "IFCLABEL('EXHAUSTAIR')"},
        {eAirEquipmentCategory::Fan, "IFCLABEL('EXHAUST')"}};
    // The mark for exhaust air must be in the export of the original and again in that of the
    // copy, where only the file can have told it.
    for (const auto& [category, text] : cases) {
        Project project, copy;
        const auto level = project.add<drawing::CLevel>([](drawing::CLevel&) {});
        const auto style = project.styles().add(CAirEquipmentStyle(category));
        const auto id =
            refhost::addTerminal<CAirEquipment>(project, level, {0, 0, 1000}, style, eSystemType::ExhaustAir);
        const Network air(project, eSystemType::ExhaustAir);
        // The route ends at (0, 0, 1000), just where the terminal stands, and is joined to it
        // there as its target.
        air.join(air.addRoute({{}, {0, 0, 1000}}), &RouteTerminals::target, id);
        const std::string file = exportText(project);
        EXPECT_THAT(file, testing::HasSubstr(text));
        importText(copy, file);
        EXPECT_THAT(exportText(copy), testing::HasSubstr(text));
    }
}

// A cable of two conductors leaves as those with their cores, and comes back as one body.
TEST(MepRoundTrip, CablesComeBackWhole)
{
    Project project;
    CMepSystemStyleDescription garden;
    garden.setName(L"Garden");
    const Network light(project, project.styles().add(garden));
    light.addSegment<CLineElectricalCircuit>(
        light.addRoute({{0, 0, 0}, {1000, 0, 0}}), Network::c_end, Network::c_end,
        project.styles().add(CLineElectricalCircuitStyleDescription(0, L"2 x NYM", {2, 1})));
    std::string text = exportText(project);
    // The nine segments are those of the first export. Each import below has to gather them into a
    // single mesh shape.
    EXPECT_EQ(ExportedFile(text).get<IfcFlowSegment>().size(), 9u);
    for (int trip = 0; trip < 2; ++trip) {
        Project copy;
        // Has to exist before the import, whose messages it collects for the check on unsupported
        // objects.
        const Log log;
        importText(copy, text);
        EXPECT_EQ(copy.getAll<drawing::CIfcMeshShape>().size(), 1u);
        EXPECT_THAT(log.lines, testing::Contains("Unsupported objects count: 0"));
        // Looks the style up by a fixed id, so the test depends on the id the import gives it in a
        // new project. Only the name was set on the original, and the type expected is the one for
        // other electrical systems.
        const auto system = copy.styles().getMepSystemStyle(10001);
        EXPECT_EQ(system.getName(), L"Garden");
        EXPECT_EQ(system.getSystemParameters().systemType, eSystemType::OtherElectrical);
        text = exportText(copy);
    }
}
