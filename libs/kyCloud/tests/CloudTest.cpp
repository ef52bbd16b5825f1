/*
 * Runs ChooseCloudStep through combinations of own file and copy, measured against one memory:
 * stamp 1 and the digest of "old".
 */
#include "kyCloud/KYCloud.h"

namespace
{
TEST(Cloud, WhoeverHasChangedGoesFirstAndAnotherDeviceBeforeThisOne)
{
    const CloudMemory memory{"1", GetCloudDigest("old")};
    const std::optional<CloudCopy> none, same = CloudCopy{"1", "old"}, newer = CloudCopy{"2", "new"};
    const struct {
        const char* own;
        std::optional<CloudCopy> copy;
        CloudStep step;
    } kCases[] = {
        {"old", none, CloudStep::Send},
        {"", none, CloudStep::Nothing},
        {"old", same, CloudStep::Nothing},
        {"mine", same, CloudStep::Send},
        {"old", newer, CloudStep::Take},
        {"mine", newer, CloudStep::Take},
        {"new", newer, CloudStep::Nothing},
        {"", same, CloudStep::Take},
    };
    for (const auto& each : kCases)
        EXPECT_EQ(ChooseCloudStep(memory, each.own, each.copy), each.step)
            << each.own << ", " << (each.copy ? each.copy->contents : "none");
}
} // namespace
