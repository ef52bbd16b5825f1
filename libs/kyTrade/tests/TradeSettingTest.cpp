/*
 * Checks that trade settings survive being shared, by two running programs in one test and by
 * several customers of one folder in the other. Each CDealMgr stands for a program with its own
 * copy in memory, and TradeSetting.xml is what they have in common. LoadSetting comes first,
 * RefreshTradeSetting takes over what others have saved, and SaveTradeSetting writes.
 */
#include "core/File.h"
#include "core/testing/TestFolder.h"
#include "kyTrade/DealMgr.h"
#include "kyUtil/RescuedFiles.h"

namespace
{
using Safe = CTradeSafeSetting;

// Both have begun before he sets anything, and the dialog of the first one is open while he uses the second.
TEST(TradeSetting, ALimitThatHeSetsInOneProgramHoldsInTheOther)
{
    const CTestFolder folder;
    CDealMgr first, second;
    for (CDealMgr* const program : {&first, &second})
        program->LoadSetting("User\\Data", "demo");
    // A copy, not a reference: the save below needs the values as they were when the dialog
    // opened.
    const CTradePriceSetting before = first.GetTradeSetting();
    CTradePriceSetting edited = before;
    edited.m_SafeSetting.stockLimits = Safe::MostAmount;
    edited.m_SafeSetting.mostAmount = 300;
    edited.m_SafeSetting.barredProducts = {"2412.TW"};

    second.GetTradeSetting().m_SafeSetting.stockLimits = Safe::MostLots;
    second.GetTradeSetting().m_SafeSetting.mostLots = 5;
    second.GetTradeSetting().m_SafeSetting.barredProducts = {"2330.TW"};
    ASSERT_TRUE(second.SaveTradeSetting());
    EXPECT_EQ(first.RefreshTradeSetting().m_SafeSetting.stockLimits, Safe::MostLots);

    // Only what differs between the two arguments is his edit, and it is merged into what the
    // other program has saved. The edited copy never had the 5 lots, yet they stay, and both flags
    // and both barred products hold.
    ASSERT_TRUE(first.SaveTradeSetting(edited, before));
    for (CDealMgr* const program : {&first, &second}) {
        const Safe& limits = program->RefreshTradeSetting().m_SafeSetting;
        EXPECT_EQ(limits.stockLimits, Safe::MostLots | Safe::MostAmount);
        EXPECT_EQ(std::pair(limits.mostLots, limits.mostAmount), std::pair(5, 300));
        EXPECT_EQ(limits.barredProducts, (std::vector<CString>{"2412.TW", "2330.TW"}));
    }

    // The text breaks off inside a tag, so it cannot be read; the limits in memory must outlast
    // it.
    ASSERT_TRUE(ReplaceFile("User\\Data\\TradeSetting.xml", "<TradeSetting SafeStock"));
    EXPECT_EQ(first.RefreshTradeSetting().m_SafeSetting.mostLots, 5);
    EXPECT_EQ(TakeRescued(), std::vector<CString>{"User\\Data\\TradeSetting.xml"}) << "he is told";
    CDealMgr next;
    EXPECT_EQ(next.LoadSetting("User\\Data", "demo"), FileTrouble::None);
    EXPECT_EQ(next.GetTradeSetting().m_SafeSetting.mostLots, 5) << "a program that runs restores what was damaged";
}

TEST(TradeSetting, EachCustomerOfAFolderHasConfirmationsUntilHeSwitchesThemOffHimself)
{
    const CTestFolder folder;
    ASSERT_TRUE(CreateDirectory("User\\Data"));
    ASSERT_TRUE(ReplaceFile("User\\Data\\TradeSetting.xml", R"(<TradeSetting Version="1" StockOrderFlags="1024"/>)"));
    const struct {
        const char* customer;
        bool confirms;
        // What he chooses after the check; the next row of the same customer expects it.
        bool confirmsFromNowOn;
    } logins[] = {
        {"demo", false, false}, // as he had it before the file named anybody
        {"second", true, true},
        {"Demo", false, false},
        {"third", true, false},
        {"demo", false, true},
        {"third", false, false},
        {"demo", true, true},
    };
    // One manager serves all the logins, so each LoadSetting must replace the choice of the
    // customer before.
    CDealMgr program;
    for (const auto& [customer, confirms, confirmsFromNowOn] : logins) {
        program.LoadSetting("User\\Data", customer);
        EXPECT_EQ(program.Confirms(), confirms) << customer;
        // This name keeps its confirmations even where the customer has switched off the general
        // ones.
        EXPECT_TRUE(program.Confirms("Ladders.xml"));
        program.GetTradeSetting().SetConfirmation(confirmsFromNowOn, customer);
        EXPECT_TRUE(program.SaveTradeSetting());
    }
}
} // namespace
