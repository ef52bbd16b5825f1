/*
 * Reads figures of the real machine, and so checks ranges and form instead of fixed values.
 */
#include "core/Machine.h"

namespace
{
TEST(Machine, MemoryInUseIsSeen)
{
    const MemoryStatus before = GetMemoryStatus();
    // Filling the 64 MB touches the pages, without which they would not count as used. The 60
    // below leaves room for memory given back meanwhile.
    const CString block(64 << 20, 'x');
    const MemoryStatus after = GetMemoryStatus();
    EXPECT_GE(after.ownUse, before.ownUse + 60) << block.size();
    EXPECT_GT(after.total, after.ownUse);
    EXPECT_GE(after.load, 0);
    EXPECT_LE(after.load, 100);
}

TEST(Machine, AdaptersHaveSixDecimalBytes)
{
    EXPECT_FALSE(GetSystemName().empty());
    for (const NetworkAdapter& adapter : GetNetworkAdapters()) {
        const auto bytes = Split(adapter.address, "-");
        EXPECT_EQ(bytes.size(), 6u) << adapter.address;
        // Each part has three digits, as in 007.
        for (const CString& byte : bytes)
            EXPECT_TRUE(byte.size() == 3 && ToInt(byte) < 256) << adapter.address;
    }
}
} // namespace
