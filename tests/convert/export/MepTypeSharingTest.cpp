/*
 * Checks how many type objects are written for a number of occurrences, and what these types say.
 * Occurrences are added to a type exporter under their style, the context is finished, and the
 * types are read from the relations in the model and from the STEP text. Sharing is tested by
 * style, by template kind, by rigidity and by length. Ports are exported directly and looked up in
 * the same text. Each test has its own model, but within a test the text grows with each export,
 * so later checks also see earlier entities.
 */
#include "base/Text.h"
#include "convert/ExportFixture.h"
#include "convert/TestStyles.h"
#include "convert/export/mep/IfcDistributionPortExporter.h"
#include "convert/export/mep/MepSegmentTypeExporter.h"
#include "convert/export/mep/MepTypeExporter.h"
#include "ifc2x3/IfcDistributionElement.h"
#include "ifc2x3/IfcDistributionPort.h"
#include "ifc2x3/IfcFlowSegment.h"
#include "ifc2x3/IfcMaterial.h"
#include "ifc2x3/IfcPPWriterSTEP.h"
#include "ifc2x3/IfcRelDefinesByType.h"
#include "ifc2x3/IfcTypeObject.h"
#include "model/mep/AirDuctStyleDescription.h"
#include "model/mep/CircuitStyleDescriptions.h"
#include "model/mep/MepPipeStyleDescription.h"
#include "model/mepstyles/MepEquipment2Style.h"
#include "model/mepstyles/PipeAccessoryStyle.h"

#include <gmock/gmock.h>

#include <sstream>

using namespace aec;

namespace {

struct MepTypes : testing::Test
{
    // Each call puts a new segment into the model, so the number of objects of a type equals the
    // number of calls made for it.
    std::shared_ptr<IfcObject> addSegment() { return context.insertRoot<IfcFlowSegment>(); }

    // "IFCPIPESEGMENTTYPE 'Pipe' .RIGIDSEGMENT. 2" for each type with its number of objects.
    std::vector<std::string> getTypes()
    {
        // Has to come before the relations are read. A test may call this method twice, so
        // finishing again must not add the types a second time.
        context.finish();
        const std::string file = getText();
        std::vector<std::string> types;
        for (const auto& relation : fixture.model->getEntities<IfcRelDefinesByType>()) {
            const auto& type = *relation->m_RelatingType;
            // The equals sign makes this the line that defines the entity: "#12=" matches neither
            // "#123=" nor a mere reference to #12.
            const std::size_t start = file.find("#" + std::to_string(type.m_entity_id) + "=");
            const std::string line = file.substr(start, file.find('\n', start) - start);
            // The enumeration is the last one on the line, between ",." and the final dot. A type
            // without one gives an empty text here.
            const std::size_t kind = line.rfind(",.");
            types.push_back(std::string(type.className()) + " " + common::toUtf8(textOf(type.m_Name)) + " " +
                            (kind == line.npos ? "" : line.substr(kind + 2, line.rfind('.') - kind - 2)) + " " +
                            std::to_string(relation->m_RelatedObjects.size()));
        }
        return types;
    }

    std::string getText() const
    {
        std::ostringstream file;
        IfcPPWriterSTEP().writeModelToStream(file, *fixture.model);
        return file.str();
    }

    // The order of these members matters. The fixture keeps pointers to the host, so the host must
    // be built before it and destroyed after it, and the context is a reference into the fixture.
    test::TestStyles host;
    test::ExportFixture fixture{{.styleSource = &host, .texts = &host, .userAttributeRegistry = &host}};
    CProjectExportContext& context = fixture.context;
};

using testing::ElementsAre;
using testing::HasSubstr;

} // namespace

TEST_F(MepTypes, AreSharedByTheObjectsOfAStyle)
{
    CPipeAccessoryStyle valve(ePipeAccessoryCategory::CheckValve);
    valve.setName(L"Valve");
    CMepEquipment2Style pump(eMepEquipment2Category::Pump);
    pump.setName(L"Pump");
    host.add(7, valve);
    host.add(8, valve); // the same name, but another style
    // The id 7 is used for an accessory and for equipment at once; only together with the style
    // type does it name a style.
    host.add(7, pump);

    CMepTypeExporter types(context, &host);
    using enum eStyleType;
    for (const auto& [type, id] : {std::pair(ePipeAccessoryStyle, 7u),
                                   {ePipeAccessoryStyle, 7u},
                                   {ePipeAccessoryStyle, 8u},
                                   {eMepEquipmentStyle, 7u}}) {
        const auto occurrence = types.makeOccurrence(type, id);
        ASSERT_TRUE(occurrence);
        // The exporter only makes the occurrence. The caller inserts it into the model and then
        // adds it to its type.
        context.insertRoot(occurrence);
        types.addOccurrence(type, id, occurrence);
    }
    EXPECT_THAT(getTypes(), ElementsAre("IfcValveType Valve CHECK 2", "IfcValveType Valve CHECK 1",
                                        "IfcPumpType Pump USERDEFINED 1"));
}

TEST_F(MepTypes, OfDevicesFollowTheKindOfTheirTemplates)
{
    CTemplatedStyle device(Guid{}, L"Device");
    device.setTemplateId(createGuid());
    host.add(2, device);
    CMepTypeExporter types(context, &host);
    // The device always has id 2 and only the kind of its template changes, so the exporter must
    // look up the kind on each call and not remember it for the style.
    const auto classOf = [&](eStyleType type, const Guid& kind) -> std::string {
        host.styleTemplate.setTemplateKindId(kind);
        const auto occurrence = types.makeOccurrence(type, 2);
        return occurrence ? occurrence->className() : "";
    };

    std::map<std::string, int> accessories;
    for (std::size_t kind = 0; kind < 22; ++kind)
        ++accessories[classOf(eStyleType::eWiringAccessoryStyle, getWiringAccessoryKindId(kind))];
    // 13, 7 and 2 make up all 22 kinds, so there is no kind without an occurrence.
    EXPECT_EQ(accessories,
              (std::map<std::string, int>{{"IfcFlowTerminal", 13}, {"IfcFlowController", 7}, {"IfcFlowFitting", 2}}));
    EXPECT_EQ(classOf(eStyleType::eLightFixtureStyle, getLightFixtureKindId(2)), "IfcFlowTerminal");
    EXPECT_EQ(classOf(eStyleType::eLightFixtureStyle, getLightFixtureKindId(4)), "IfcFlowTerminal");

    // A plain segment will do as the object, since the type is chosen by the template kind and not
    // by the class of what is added.
    const auto outlet = addSegment();
    host.styleTemplate.setTemplateKindId(getWiringAccessoryKindId(2));
    types.addOccurrence(eStyleType::eWiringAccessoryStyle, 2, outlet);
    EXPECT_THAT(getTypes(), ElementsAre("IfcOutletType Device AUDIOVISUALOUTLET 1"));

    // Boards have no type; they say themselves what they are for.
    host.styleTemplate.setTemplateKindId(getDistributionBoardKindId(10));
    const auto board = types.makeOccurrence(eStyleType::eDistributionBoardStyle, 2);
    context.insertRoot(board);
    types.addOccurrence(eStyleType::eDistributionBoardStyle, 2, board);
    // The one type is still that of the outlet above.
    EXPECT_EQ(getTypes().size(), 1u);
    EXPECT_THAT(getText(), HasSubstr(".USERDEFINED.,'Device')"));
}

TEST_F(MepTypes, OfPipesAndDuctsAreRigidUntilOneBends)
{
    host.add(1, CMepPipeStyleDescription(1, L"Pipe", {}));
    host.add(2, CMepPipeStyleDescription(2, L"Bent", {.innerDiameter = 0})); // nobody measured it
    host.add(1, CAirDuctStyleDescription(1, L"Duct", {.section = eDuctSection::Rectangular}));
    CMepSegmentTypeExporter types(context);
    // The flag says whether the piece is rigid. One bent piece makes the whole type flexible, and
    // the rigid one added after it does not turn it back, so all three pieces of style 2 share one
    // flexible type.
    types.addPipe(1, true, addSegment());
    types.addPipe(2, true, addSegment());
    types.addPipe(2, false, addSegment());
    types.addPipe(2, true, addSegment());
    types.addDuct(1, true, addSegment());
    EXPECT_THAT(getTypes(),
                ElementsAre("IfcPipeSegmentType Pipe RIGIDSEGMENT 1", "IfcPipeSegmentType Bent FLEXIBLESEGMENT 3",
                            "IfcDuctSegmentType Duct RIGIDSEGMENT 1"));
    for (const char* property :
         {"'OuterDiameter',$,IFCPOSITIVELENGTHMEASURE(20.)", "'InnerDiameter',$,IFCPOSITIVELENGTHMEASURE(15.6)",
          "'Shape',$,(IFCLABEL('RECTANGULAR'))", "'NominalDiameterOrWidth',$,IFCPOSITIVELENGTHMEASURE(300.)",
          "'NominalHeight',$,IFCPOSITIVELENGTHMEASURE(150.)"})
        EXPECT_THAT(getText(), HasSubstr(property));
    // The inner diameter of 0 is left out and not written, because a positive length measure must
    // be greater than zero.
    EXPECT_THAT(getText(), testing::Not(HasSubstr("IFCPOSITIVELENGTHMEASURE(0.)")));
}

TEST_F(MepTypes, OfCablesDifferByLength)
{
    host.add(3, CLineElectricalCircuitStyleDescription(3, L"Circuit", {.conductorCount = 2, .conductorStyleId = 5}));
    host.add(5, CConductorStyleDescription(5, L"Cable", {.insulationMaterial = 2}));
    CMepSegmentTypeExporter types(context);
    // Lengths are compared with a tolerance: 5000 and 5000 + 1e-8 share a type, while 5000.1 gets
    // another one. Cores are added without a length, so both of them share one.
    types.addCable(3, 5000, addSegment());
    types.addCable(3, 5000 + 1e-8, addSegment());
    types.addCable(3, 5000.1, addSegment());
    types.addCore(5, addSegment());
    types.addCore(5, addSegment());
    EXPECT_THAT(getTypes(),
                ElementsAre("IfcCableSegmentType Circuit CABLESEGMENT 2", "IfcCableSegmentType Circuit CABLESEGMENT 1",
                            "IfcCableSegmentType Cable CONDUCTORSEGMENT 2"));
    for (const char* text : {"'NominalLength',$,IFCPOSITIVELENGTHMEASURE(5000.)", "IFCMATERIAL('T285')",
                             "'CableInsulationMaterial',$,'T285',#", "'MaterialId',$,IFCINTEGER(2)",
                             "'CrossSectionalArea',$,IFCAREAMEASURE(2.5)"})
        EXPECT_THAT(getText(), HasSubstr(text));
    EXPECT_EQ(fixture.model->getEntities<IfcMaterial>().size(), 2u); // of all insulations and all cores
}

TEST_F(MepTypes, PortsSayHowTheyAreJoined)
{
    const PipePortParameters pipe(eConnectorType::Flanged, 50, {}, eFlowDirection::Sink, eSystemType::None);
    const auto place = context.getBuilding()->m_ObjectPlacement;
    // The parameters say Sink but the argument says Source, and the argument wins.
    const auto port = exportDistributionPort(context, 12, pipe, eFlowDirection::Source, place);
    EXPECT_EQ(port->m_Name, L"12");
    EXPECT_EQ(port->m_ObjectPlacement, place);
    EXPECT_THAT(getText(), HasSubstr(".SOURCE.)"));
    EXPECT_THAT(getText(), HasSubstr("'PortNumber',$,IFCINTEGER(12)"));
    EXPECT_THAT(getText(), HasSubstr("'ConnectionType',$,(IFCLABEL('FLANGED'))"));
    EXPECT_THAT(getText(), HasSubstr("Pset_DistributionPortPipe"));

    exportDistributionPort(context, 0, getDefaultRoundAirPortParameters(), {}, place);
    EXPECT_THAT(getText(), HasSubstr("'ConnectionType',$,(IFCLABEL('SLIPON'))"));
    exportDistributionPort(context, 0, ElectricalPortParameters(), {}, place);
    EXPECT_THAT(getText(), HasSubstr("Pset_DistributionPortElectrical"));

    // A port without parameters adds exactly one entity, the port itself, with no property set
    // beside it.
    const std::size_t before = fixture.model->getMapIfcEntities().size();
    exportDistributionPort(context, 0, {}, {}, place);
    EXPECT_EQ(fixture.model->getMapIfcEntities().size(), before + 1);
    // This direction cannot be written. The exception must come before anything is inserted, so
    // the count stays the same.
    EXPECT_THROW(exportDistributionPort(context, 0, {}, eFlowDirection::DeterminedByInstance, place), std::exception);
    EXPECT_EQ(fixture.model->getMapIfcEntities().size(), before + 1);
}
