/*
 * Checks when the cache calls an input unchanged: an entry must exist, be valid, and find all its
 * values again.
 */
#include "quote/CalcInputCache.h"

#include <gtest/gtest.h>

namespace
{
TEST(CalcInputCache, KnowsWhetherAnythingRememberedChanged)
{
    const CCalcInputCache::Key key{"1.TW", 0};
    CCalcInputCache cache;
    EXPECT_FALSE(cache.IsUnchanged(key, {}));
    cache.Set(key, {.isValid = true, .values = {{3, 1.5}}});
    // Field 27 was never remembered, so it does not count. Without field 3 the answer is no.
    EXPECT_TRUE(cache.IsUnchanged(key, {.values = {{3, 1.5}, {27, 2}}}));
    EXPECT_FALSE(cache.IsUnchanged(key, {.values = {{3, 1.6}}}));
    EXPECT_FALSE(cache.IsUnchanged(key, {.values = {{27, 2}}}));
    cache.Set(key, {.isValid = false, .values = {{3, 1.5}}});
    EXPECT_FALSE(cache.IsUnchanged(key, {.values = {{3, 1.5}}}));
}
} // namespace
