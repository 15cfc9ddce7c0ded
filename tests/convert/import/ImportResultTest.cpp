/*
 * Checks the record of what became of each entity of a file: imported as an object, or skipped
 * because of an error or by validation. An entity moves between these states, where an import
 * outweighs a skip until its object is refused.
 */
#include "convert/import/IfcImportResult.h"
#include "model/core/ObjectIdentity.h"

using Ids = std::set<int>;

TEST(ImportResult, LetsImportedBeatSkipped)
{
    aec::CIfcImportResult all;
    all.addErrorSkipped(1);
    all.addValidationSkipped(1);
    all.add(1, 100001);
    all.addErrorSkipped(1);
    all.addValidationSkipped(2);
    // An entity that already stands for an object can't be given a second one.
    EXPECT_THROW(all.add(1, 100002), std::runtime_error);

    aec::CIfcImportResult more;
    more.addErrorSkipped(1);
    more.addErrorSkipped(3);
    more.add(2, 100001); // several entities may become one object
    // Here 2 was skipped on one side and imported on the other; the import wins.
    all.merge(more);
    EXPECT_EQ(all.getImported(), (std::map<int, std::uint32_t>{{1, 100001}, {2, 100001}}));
    EXPECT_EQ(all.getErrorSkipped(), Ids{3});
    EXPECT_EQ(all.getValidationSkipped(), Ids{});
    EXPECT_TRUE(all.isSkipped(3));
    EXPECT_EQ(all.getObjectId(3), aec::ReservedItemId::ItemNoName);
}

TEST(ImportResult, CountsWhatARefusedObjectStoodFor)
{
    aec::CIfcImportResult result;
    for (const int part : {1, 3})
        result.add(part, 100001);
    result.add(2, 100002);
    EXPECT_TRUE(result.refuseObject(100001));
    // Nothing refers to the object any more.
    EXPECT_FALSE(result.refuseObject(100001));
    EXPECT_EQ(result.getValidationSkipped(), (Ids{1, 3}));
    result.add(1, 100003); // in another form
    EXPECT_EQ(result.getImported(), (std::map<int, std::uint32_t>{{1, 100003}, {2, 100002}}));
    EXPECT_EQ(result.getValidationSkipped(), Ids{3});
}
