/*
 * Translates a kind of style into its GUID through a fixed table in which the position is the key.
 * Table and enumeration have to change together, since a GUID inserted or removed in the middle
 * would shift the meaning of those after it.
 */
#include "model/core/StyleTypes.h"

#include "base/Assertion.h"

#include <iterator>

namespace aec {

// The reference points into a static table, so it stays valid after the call and the caller may
// keep it.
const Guid& getStyleTypeGuid(eStyleType type)
{
    // In the order of eStyleType.
    static constexpr Guid guids[] = {
        StyleTypes::UndefinedStyle,
        guidFromString("0f0adba0-5c06-46c0-9c8a-b9d69ef1251f"),
        guidFromString("19d0649f-582a-488e-a52b-585c1151a5e4"),
        guidFromString("fac43446-031c-413e-9993-6e9cf9f2306a"),
        guidFromString("f22ba8c7-a75d-43f4-bdce-6967aeac6118"),
        guidFromString("b50f63fa-7f3a-4762-8ad9-324afc7fe2e8"),
        guidFromString("03a52558-573f-46c9-bea5-4760eb7fa485"),
        guidFromString("7ee13bd6-7c0a-47d3-adce-35b8e0dae28a"),
        guidFromString("514a3ae7-f551-4d0f-b5ba-5d4f0ecf4e7a"),
        guidFromString("cf2b8b04-f595-4432-98f4-8234c95adbdd"),
        guidFromString("be49a354-19b7-435a-8957-9ef8782630c2"),
        guidFromString("edae3ec8-2f1d-4d76-9aab-1c5c12dfda7d"),
        guidFromString("e65c5fad-d4d3-4f43-bd01-b28d0eb95571"),
        guidFromString("9d6dffb9-4828-40d8-8529-bf5cd2b58c4e"),
        guidFromString("43f26eac-02b0-4639-8447-deee54fa1ff6"),
        guidFromString("344299f5-7d7f-43e2-b0a2-1db8e06e8ac8"),
        guidFromString("a369ad70-c1fe-41dd-af3d-bd659ea5b360"),
        guidFromString("d43c7509-a92c-4e32-bd2d-ba6dd8f5b7a1"),
        guidFromString("a31cf7ca-f17b-422a-886a-7a8c362cd49a"),
        guidFromString("9b60d6ad-3468-478e-94df-a535c5aeaa3e"),
        guidFromString("b1359bdc-f7ff-43a4-bca0-8d09bc974537"),
        guidFromString("a999f05a-d730-42e7-bfc8-e4433ebace78"),
        guidFromString("6c671391-bfea-4e92-9753-8855c05640a0"),
        guidFromString("6c6821a0-ebb9-445b-84a2-ed9eb0938e4f"),
        guidFromString("fa7f1ae9-f4f4-4f95-b108-feea4d7efeb7"),
        guidFromString("33fb4b37-83f9-422a-81d4-640a152c619e"),
        guidFromString("1f85f676-bb99-4a6f-9f72-1789f2f7b362"),
        guidFromString("a6e0ba72-acbd-4423-9afc-04d84a09211a"),
        guidFromString("861c0037-7797-43a9-96e7-833a7a2c6ea4"),
        guidFromString("cb825bf3-15ae-4190-821c-8ad314951ada"),
    };
    const auto index = static_cast<std::size_t>(type);
    // One comparison covers both ends, because a negative number becomes a very large one in the
    // cast: -1 gives the largest std::size_t. With 30 entries, 29 is the last index that passes.
    AEC_ASSERT(index < std::size(guids));
    return guids[index];
}

} // namespace aec
