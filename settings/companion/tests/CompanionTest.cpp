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

struct Companion : FrameFixture {
    // A program that listens as the companion does.
    void StartPeer()
    {
        ReplaceFile("ky.ini", "[Companion]\nName=TestCompanion\n");
        ASSERT_TRUE(peer.Acquire("TestCompanion"));
        peer.Listen([this](const CString& text) {
            const std::scoped_lock guard(gate);
            told += text + " ";
        });
        program.Restart();
        LogIn();
    }
    bool Hears(const CString& text)
    {
        return Await([&] {
            const std::scoped_lock guard(gate);
            return Find(told, text) >= 0;
        });
    }
    ~Companion() override { peer.StopListening(); }

    std::mutex gate;
    CString told;
    CSingleInstance peer;
};

TEST_F(Companion, IsOfferedNowhereWithoutASetting)
{
    LogIn();
    EXPECT_FALSE(Frame().GetCommandFace(cmd::ShowInCompanionTrend).isHandled);
    EXPECT_FALSE(program.GetFrames().FindPart<CZelkUSNamedPipeMgr>()->ExecTick("2330.TW"));
}

TEST_F(Companion, IsToldTheSymbolOfTheMenuAndTheEndOfTheLogin)
{
    StartPeer();
    Frame().SetMenuSymbol("2330.TW|list");
    Run(cmd::ShowInCompanionTrend);
    EXPECT_TRUE(Hears("exectick?2330.TW "));
    Run(cmd::ShowInCompanionChart);
    EXPECT_TRUE(Hears("execk?2330.TW "));
    LogOut();
    EXPECT_TRUE(Hears("close? "));
}
} // namespace
