// Bars in the customer's spreadsheets.
#include "frame/MainFrame.h"
#include "kyExcelAp/ExcelServer.h"
#include "resources/commands/Trading.h"
#include "resources/dialogs/Spreadsheets.h"
#include "ta/testing/KChartPage.h"
#include "testing/SheetReader.h"
#include "testing/Steps.h"
#include "ui/Clipboard.h"
#include "ui/Dialog.h"

namespace
{
using Item = dialog::SheetBars;

// Gives the rows of the answer without quotation marks. Trimming first keeps a closing line break
// from adding an empty row.
std::vector<CString> Fetch(const CString& address)
{
    return Split(Trim(Replace(ReadSheet(address).body, "\"", "")), "\r\n");
}

// What the dialog of that command puts on the clipboard for these symbols.
CString GetLink(CMainFrame& frame, CommandId command, const CString& symbols)
{
    // ExecuteCommand does not return while its dialog is open, so these steps are handed to During
    // beforehand and run meanwhile. Escape ends the dialog and lets the command return.
    const auto copy = [&] {
        auto& dialog = dynamic_cast<CDialog&>(*GetActiveWindow());
        dialog.GetDlgItem(Item::Symbols)->SetWindowText(symbols);
        dialog.GetDlgItem(Item::Count)->SetWindowText("3");
        dialog.GetDlgItem(Item::CopyAddress)->Click();
        input::SavePicture(dialog, "sheet-bars");
        EXPECT_EQ(input::FindCutTexts(dialog), std::vector<CString>());
        input::PressKey(VK_ESCAPE);
    };
    input::During({copy}, [&] { frame.ExecuteCommand(command); });
    return GetClipboardText();
}

TEST(SheetLinks, GiveTheBarsOfAChartAndTheClosesOfSeveralSymbols)
{
    CKChartPage page;
    page.Open("2330.TW");
    const CTAObj& analysis = page.GetAnalysis();
    // Counts back from 1, the newest bar; 0 would lie past the end.
    const auto getNewest = [&](int back) {
        return analysis.GetBarCells(analysis.GetBars()[analysis.GetBarCount() - back]);
    };

    const CString bars = GetLink(page.GetFrame(), cmd::LinkCandles, "2330");
    EXPECT_EQ(Fetch(bars),
              std::vector({Join(CTAObj::GetBarTitles(), ","),
                           Join(getNewest(3), ","),
                           Join(getNewest(2), ","),
                           Join(getNewest(1), ",")}));

    // One title row and three days. Each row starts with the date and has one column per symbol in
    // the order asked, so 2330 comes last.
    const std::vector<CString> closes = Fetch(GetLink(page.GetFrame(), cmd::LinkHistory, "2317,2330"));
    ASSERT_EQ(closes.size(), 4U);
    EXPECT_TRUE(closes[3].starts_with(getNewest(1)[0] + ",") && closes[3].ends_with("," + getNewest(1)[5]))
        << closes[3];

    // The address stays the same, but its last row is now the bar before the newest.
    CMarket::Get().OnState(FeedState::Lost, {});
    EXPECT_EQ(Fetch(bars).back(), Join(getNewest(2), ",")) << "today's prices are not living ones";
}

// A history is there before the windows are told of it.
TEST(SheetLinks, AnswerWithAllBarsAtOnce)
{
    CKChartPage page;
    page.Open("2330.TW");
    const CString bars = GetLink(page.GetFrame(), cmd::LinkCandles, "2330");
    // Waking the sheet every millisecond makes it likely to look in the short time between the
    // history's arrival and the windows' notice. The thread is declared after the page, so it is
    // stopped and joined before the page goes.
    const std::jthread looksAgain([](const std::stop_token& stop) {
        for (; !stop.stop_requested(); std::this_thread::sleep_for(std::chrono::milliseconds(1)))
            TellSheetQuoteCame();
    });
    // Symbols other than the page's own, each fetched once; 4 rows are the titles and the three
    // bars asked for.
    for (const char* const unknown : {"1101", "1301", "2002", "2303", "2308", "2317", "2382", "2454", "2603", "2881"})
        EXPECT_EQ(Fetch(Replace(bars, "2330", unknown)).size(), 4U) << unknown;
}

// The program has run through the night, and the history that it has ends a day too early.
TEST(SheetLinks, HaveYesterdayInTheMorning)
{
    CKChartPage page;
    page.Open("2330.TW");
    const CString bars = GetLink(page.GetFrame(), cmd::LinkCandles, "2317");
    ASSERT_TRUE(Fetch(bars).back().starts_with("2026/12/24"));
    constexpr house::Time kNextMorning{.date = 20261225, .millisecond = (8 * 60 + 40) * 60'000};
    house::SetClock(kNextMorning, 0);
    // The new trading day must have reached the page first, or the answer could still be that of
    // the evening before.
    ASSERT_TRUE(Await([&] { return page.GetAnalysis().GetKey().GetTradingDate() == kNextMorning.date; }));
    EXPECT_TRUE(Fetch(bars).back().starts_with("2026/12/24"));
}
} // namespace
