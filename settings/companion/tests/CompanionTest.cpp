#include "core/Instance.h"
#include "resources/commands/Symbols.h"
#include "settings/companion/CompanionLink.h"
#include "services/MgrAlert.h"
#include "testing/FrameFixture.h"
#include "ui/Menu.h"

#include <mutex>

namespace
{
TEST(CompanionOffer, IsWholeOrNothing)
{
    const auto offer = ReadCompanionOffer("quote2trade?2330.TW,S,610.5");
    ASSERT_TRUE(offer);
    EXPECT_EQ(offer->symbol, "2330.TW");
    EXPECT_FALSE(offer->isBuy);
    EXPECT_EQ(offer->price, 610.5);
    for (const char* bad : {"quote2trade?2330.TW,X,1", "quote2trade?,B,1", "quote2trade?2330.TW,B", "quote2trade?2330.TW,B,-1",
                            "close?", ""})
        EXPECT_FALSE(ReadCompanionOffer(bad)) << bad;
}
} // namespace
