/*
 * Checks how GUIDs are read, written, offset, combined and created. Text that can't be read gives
 * the nil GUID instead of an exception. Creation draws from a device for the whole process once a
 * seed is set, so the order of the steps in that test matters.
 */
#include "base/Guid.h"

#include "base/RandomDevice.h"

#include <gtest/gtest.h>

#include <set>
#include <thread>

using namespace aec;

namespace {
constexpr Guid Sample = guidFromString("56D25FE6-E5A8-4FD5-A4B3-95707E577406");
// The first three groups are stored with the low byte first, 56D25FE6 as E6 5F D2 56; the last
// eight bytes follow the order of the text.
static_assert(Sample.bytes[0] == 0xE6 && Sample.bytes[4] == 0xA8 && Sample.bytes[8] == 0xA4 && Sample.bytes[15] == 6);
} // namespace

TEST(Guid, GoesToTextAndBack)
{
    EXPECT_EQ(guidToString(Sample), "56d25fe6-e5a8-4fd5-a4b3-95707e577406");
    EXPECT_EQ(guidToWString(Sample), L"56d25fe6-e5a8-4fd5-a4b3-95707e577406");
    // Either brace may be missing, but doubled ones are refused below.
    for (const char* text : {"56d25fe6-e5a8-4fd5-a4b3-95707e577406", "{56D25FE6-E5A8-4FD5-A4B3-95707E577406}",
                             "56D25FE6-E5A8-4FD5-A4B3-95707E577406}"})
        EXPECT_EQ(guidFromString(text), Sample) << text;
    EXPECT_EQ(guidFromWString(L"{56D25FE6-E5A8-4FD5-A4B3-95707E577406"), Sample);

    for (const char* text :
         {"", "{", "}", "wall", "56D25FE6-E5A8-4FD5-A4B3-95707E57740", "56D25FE6+E5A8-4FD5-A4B3-95707E577406",
          "56D25FE6-E5A8-4FD5-A4B3-95707E57740G", "{{56D25FE6-E5A8-4FD5-A4B3-95707E577406}}"})
        EXPECT_TRUE(isNilGuid(guidFromString(text))) << text;
    EXPECT_TRUE(isNilGuid(guidFromWString(L"56D25FE6-E5A8-4FD5-A4B3-95707E57740\u0136"))); // its low byte is a digit
}

TEST(Guid, HasItsArithmetic)
{
    // Only the first group is added to, as a 32-bit number: it wraps to 0 and carries nothing into
    // the next group.
    EXPECT_EQ(guidToString(offsetGuid(guidFromString("ffffffff-0000-0001-0000-000000000002"), 1)),
              "00000000-0000-0001-0000-000000000002");
    EXPECT_EQ(guidToString(offsetGuid(guidFromString("00ff00ff-0000-0000-0000-000000000000"), 0x01010101)),
              "02000200-0000-0000-0000-000000000000");
    EXPECT_TRUE(isNilGuid(xorGuids(Sample, Sample)));
    EXPECT_EQ(xorGuids(Sample, Guid{}), Sample);
}

// First of all while no device is installed: installing one lasts to the end of the process.
TEST(Guid, IsCreatedAtRandomOrFromASeed)
{
    std::set<Guid> guids;
    for (int i = 0; i < 1000; ++i) {
        const std::string text = guidToString(*guids.insert(createGuid()).first);
        // Character 14 opens the third group and holds the version; character 19 opens the fourth
        // and holds the variant.
        ASSERT_EQ(text[14], '4') << text;
        ASSERT_NE(std::string("89ab").find(text[19]), std::string::npos) << text;
    }
    EXPECT_EQ(guids.size(), 1000u);

    setGuidRandomDevice(Guid{});
    const Guid first = createGuid(), second = createGuid();
    EXPECT_NE(first, second);
    setGuidRandomDevice(Sample);
    EXPECT_NE(createGuid(), first);
    // Setting the same seed again starts the sequence anew.
    setGuidRandomDevice(Guid{});
    EXPECT_EQ(createGuid(), first);
    EXPECT_EQ(createGuid(), second);

    // Byte k is the low byte of draw k.
    common::CDeterministicRandomDevice device{Guid{}};
    // All sixteen bytes must match, so no version or variant may be stamped over the draws.
    for (const std::uint8_t byte : first.bytes)
        EXPECT_EQ(byte, static_cast<std::uint8_t>(device.draw()));
}

TEST(RandomDevice, IsNotSharedByThreads)
{
    const common::IRandomDevice *own = &common::getRandomDevice(), *other = nullptr;
    std::thread([&] { other = &common::getRandomDevice(); }).join();
    // The other thread has ended, so its pointer may be compared but not followed.
    EXPECT_NE(own, other);
}
