/*
 * Checks how the import finds its way from an element to its storey, material, type, property
 * sets, openings, ports and parts. These links are relation entities in the file, so each test
 * parses its text, resolves the inverse attributes and then asks from the element's side. The
 * first test follows chains upwards, including ones that lead back to themselves. The second gives
 * a wall several candidates for each question and fixes which one counts and in what order.
 */
#include "convert/StepText.h"
#include "convert/import/IfcObjectRelations.h"
#include "ifc2x3/IfcBuildingStorey.h"
#include "ifc2x3/IfcElement.h"
#include "ifc2x3/IfcElementQuantity.h"
#include "ifc2x3/IfcMaterial.h"
#include "ifc2x3/IfcOpeningElement.h"
#include "ifc2x3/IfcPort.h"
#include "ifc2x3/IfcPropertySet.h"
#include "ifc2x3/IfcSpace.h"
#include "ifc2x3/IfcTypeObject.h"

using namespace aec::ifc;

namespace {

// Turns null into 0, which none of the texts here uses as an id, so a missing entity can be
// compared like a found one.
template <class Entity>
int idOf(const std::shared_ptr<Entity>& entity)
{
    return entity ? entity->m_entity_id : 0;
}

// Keeps the order, as the tests check that too. The pointers must not be null.
template <class Entity>
std::vector<int> idsOf(const std::vector<std::shared_ptr<Entity>>& entities)
{
    std::vector<int> ids;
    for (const auto& entity : entities)
        ids.push_back(entity->m_entity_id);
    return ids;
}
using Ids = std::vector<int>;

} // namespace

TEST(ObjectRelations, FindTheStoreyOfAnElement)
{
    StepText file("#1=IFCBUILDINGSTOREY('1',$,$,$,$,$,$,$,$,$);#2=IFCBUILDING('2',$,$,$,$,$,$,$,$,$,$,$);"
                  "#3=IFCSPACE('3',$,$,$,$,$,$,$,$,$,$);#4=IFCSPACE('4',$,$,$,$,$,$,$,$,$,$);"
                  "#5=IFCSPACE('5',$,$,$,$,$,$,$,$,$,$);"
                  "#6=IFCRELAGGREGATES('6',$,$,$,#1,(#3));#7=IFCRELAGGREGATES('7',$,$,$,#3,(#4));"
                  "#8=IFCRELAGGREGATES('8',$,$,$,#5,(#5));"
                  "#10=IFCWALL('10',$,$,$,$,$,$,$);#11=IFCOPENINGELEMENT('11',$,$,$,$,$,$,$);"
                  "#12=IFCRELVOIDSELEMENT('12',$,$,$,#10,#11);#13=IFCFURNISHINGELEMENT('13',$,$,$,$,$,$,$);"
                  "#14=IFCSTAIR('14',$,$,$,$,$,$,$,$);#15=IFCSTAIRFLIGHT('15',$,$,$,$,$,$,$,$,$,$,$);"
                  "#16=IFCRELAGGREGATES('16',$,$,$,#14,(#15));#17=IFCCOLUMN('17',$,$,$,$,$,$,$);"
                  "#18=IFCBEAM('18',$,$,$,$,$,$,$);#19=IFCRELAGGREGATES('19',$,$,$,#18,(#18));"
                  "#20=IFCMEMBER('20',$,$,$,$,$,$,$);#21=IFCOPENINGELEMENT('21',$,$,$,$,$,$,$);"
                  "#30=IFCRELCONTAINEDINSPATIALSTRUCTURE('30',$,$,$,(#10,#14),#1);"
                  "#31=IFCRELCONTAINEDINSPATIALSTRUCTURE('31',$,$,$,(#13),#4);"
                  "#32=IFCRELCONTAINEDINSPATIALSTRUCTURE('32',$,$,$,(#17),#2);"
                  "#33=IFCRELCONTAINEDINSPATIALSTRUCTURE('33',$,$,$,(#20),#5);");
    file.model.resolveInverseAttributes();
    // The way up may pass several links. The furnishing #13 is in space #4, which is part of space
    // #3, which is part of storey #1; the flight #15 gets there through its stair #14. Column #17
    // is contained in the building itself, which gives no storey. Beam #18 and space #5 are parts
    // of themselves, so a search without a guard would not end.
    const struct
    {
        const char* name;
        int element, storey;
    } cases[] = {
        {"on the storey", 10, 1},        {"an opening in it", 11, 1},      {"in a space within a space", 13, 1},
        {"a part of another", 15, 1},    {"in the building", 17, 0},       {"a part of itself", 18, 0},
        {"in a space in itself", 20, 0}, {"an opening in nothing", 21, 0},
    };
    for (const auto& test : cases)
        EXPECT_EQ(idOf(getStoreyOfElement(file.get<IfcElement>(test.element))), test.storey) << test.name;
    EXPECT_EQ(idOf(getDecomposingStorey(file.get<IfcSpace>(4))), 1);
}

TEST(ObjectRelations, GiveTheFirstAnswer)
{
    StepText file("#1=IFCWALL('1',$,$,$,$,$,$,$);#2=IFCCLASSIFICATION('a','b',$,'c');"
                  "#3=IFCRELASSOCIATESCLASSIFICATION('3',$,$,$,(#1),#2);#4=IFCMATERIAL('Oak');#5=IFCMATERIAL('Ash');"
                  "#6=IFCRELASSOCIATESMATERIAL('6',$,$,$,(#1),#4);#7=IFCRELASSOCIATESMATERIAL('7',$,$,$,(#1),#5);"
                  "#10=IFCPROPERTYSET('10',$,'pset_wall',$,());#11=IFCPROPERTYSET('11',$,'Pset_Wall',$,());"
                  "#12=IFCELEMENTQUANTITY('12',$,'Pset_Wall',$,$,());"
                  "#13=IFCRELDEFINESBYPROPERTIES('13',$,$,$,(#1),#12);"
                  "#14=IFCRELDEFINESBYPROPERTIES('14',$,$,$,(#1),#10);"
                  "#15=IFCRELDEFINESBYPROPERTIES('15',$,$,$,(#1),#11);"
                  "#16=IFCWALLTYPE('16',$,$,$,$,(#10,#12,#11),$,$,$,.STANDARD.);"
                  "#17=IFCRELDEFINESBYTYPE('17',$,$,$,(#1),#16);"
                  "#20=IFCOPENINGELEMENT('20',$,$,$,$,$,$,$);#21=IFCCHAMFEREDGEFEATURE('21',$,$,$,$,$,$,$,$,$,$);"
                  "#22=IFCRELVOIDSELEMENT('22',$,$,$,#1,#21);#23=IFCRELVOIDSELEMENT('23',$,$,$,#1,#20);"
                  "#24=IFCRELVOIDSELEMENT('24',$,$,$,#1,#20);" // once more
                  "#25=IFCDISTRIBUTIONPORT('25',$,$,$,$,$,$,$);#26=IFCRELCONNECTSPORTTOELEMENT('26',$,$,$,#25,#1);"
                  "#27=IFCRELCONNECTSPORTTOELEMENT('27',$,$,$,#25,#1);"
                  "#30=IFCPLATE('30',$,$,$,$,$,$,$);#31=IFCPLATE('31',$,$,$,$,$,$,$);#32=IFCPLATE('32',$,$,$,$,$,$,$);"
                  "#33=IFCRELAGGREGATES('33',$,$,$,#1,(#32,#31));#34=IFCRELNESTS('34',$,$,$,#1,(#1));"
                  "#35=IFCRELAGGREGATES('35',$,$,$,#1,(#30,#32));");
    file.model.resolveInverseAttributes();
    const auto& wall = file.get<IfcElement>(1);
    // Two materials are associated, through #6 and #7; the first relation decides.
    EXPECT_EQ(getAssociatedMaterial(wall)->m_entity_id, 4);
    // The quantity set #12 has the same name and comes first, and #10 differs in case; the search
    // passes over both.
    EXPECT_EQ(idOf(findPropertySetByName(wall, L"Pset_Wall")), 11);
    EXPECT_EQ(idOf(findPropertySetByName(wall, L"PSET_WALL")), 0);
    EXPECT_EQ(idsOf(getElementQuantities(wall)), Ids{12});
    EXPECT_EQ(idOf(getRelatingType(wall)), 16);
    EXPECT_EQ(idOf(findTypePropertySetByName(*getRelatingType(wall), L"pset_wall")), 10);
    // Unlike the search from the wall, this one ends at the first set of that name, #12, and
    // doesn't go on to #11.
    EXPECT_EQ(idOf(findTypePropertySetByName(*getRelatingType(wall), L"Pset_Wall")), 0); // its first is no property set
    // The chamfer #21 also voids the wall but is no opening element, and #20 is listed once
    // despite its two relations.
    EXPECT_EQ(idsOf(getOpeningElements(wall)), Ids{20});
    EXPECT_EQ(idsOf(getPorts(wall)), Ids{25});
    // The parts come in the order of the relations and of the lists within them: 32 and 31 from
    // #33, then 30 from #35, where 32 is already known. The wall, which #34 nests in itself, is
    // not among them.
    EXPECT_EQ(idsOf(getAggregatedParts(wall)), (Ids{32, 31, 30}));

    const auto& plate = file.get<IfcElement>(30);
    EXPECT_FALSE(getAssociatedMaterial(plate));
    EXPECT_FALSE(getRelatingType(plate));
    // The plate is itself a part of the wall. That link must not be mistaken for parts of its own.
    EXPECT_TRUE(getAggregatedParts(plate).empty());
}
