// Bars in the customer's spreadsheets.
#include "frame/MainFrame.h"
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

// Trimming comes before splitting, so a line end behind the last row doesn't add an empty one and
// back() is the newest bar.
std::vector<CString> Fetch(const CString& address)
{
    return Split(Trim(Replace(ReadSheet(address).body, "\"", "")), "\r\n");
}

// What the dialog of that command puts on the clipboard for these symbols.
CString GetLink(CMainFrame& frame, CommandId command, const CString& symbols)
{
    // Runs while the command has its dialog open. Escape has to come last, as it closes the dialog
    // whose controls are used above it; the clipboard is read after that.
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
    // Counts from the end: 1 is the newest bar, 3 the oldest of the three that GetLink asks for.
    const auto getNewest = [&](int back) {
        return analysis.GetBarCells(analysis.GetBars()[analysis.GetBarCount() - back]);
    };

    const CString bars = GetLink(page.GetFrame(), cmd::LinkCandles, "2330");
    EXPECT_EQ(Fetch(bars),
              std::vector({Join(CTAObj::GetBarTitles(), ","),
                           Join(getNewest(3), ","),
                           Join(getNewest(2), ","),
                           Join(getNewest(1), ",")}));

    const std::vector<CString> closes = Fetch(GetLink(page.GetFrame(), cmd::LinkHistory, "2317,2330"));
    // One row of titles and three bars. It has to be an ASSERT, because closes[3] is read next.
    ASSERT_EQ(closes.size(), 4U);
    // 2330 is named last in the link, so its cell 5 must end the row, while cell 0 of the same bar
    // begins it.
    EXPECT_TRUE(closes[3].starts_with(getNewest(1)[0] + ",") && closes[3].ends_with("," + getNewest(1)[5]))
        << closes[3];

    // The address is the one fetched before; with the feed lost, the same link must end one bar
    // earlier.
    CMarket::Get().OnState(FeedState::Lost, {});
    EXPECT_EQ(Fetch(bars).back(), Join(getNewest(2), ",")) << "today's prices are not living ones";
}
} // namespace
