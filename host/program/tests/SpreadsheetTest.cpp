/*
 * Reads the quote tables that the program serves over HTTP, as a spreadsheet would, and compares
 * them to the letter. Quotes go from the test feed into the program, GetQuoteTableAddress gives
 * the address for a choice of symbols and fields, and ReadSheet or ReadSheetRows fetches it. A
 * changed quote takes a moment to arrive, so such reads are repeated until the expected text is
 * there. Other tests cover the key in the address, which must live through a restart, and the
 * formulas that the dialog puts on the clipboard.
 */
#include "RvProxy/testing/TestFeed.h"
#include "core/HttpServer.h"
#include "frame/MainFrame.h"
#include "kyDDE/QuoteLink.h"
#include "program/FrameMgr.h"
#include "resources/dialogs/Spreadsheets.h"
#include "testing/SheetReader.h"
#include "testing/Steps.h"
#include "testing/TestProgram.h"
#include "ui/Clipboard.h"
#include "ui/Popup.h"

#include <unistd.h>

namespace
{
class Spreadsheet : public testing::Test
{
protected:
    Spreadsheet()
    {
        // Names and codes that need care on their way: a quotation mark inside a name, a name that
        // looks like a formula, and # and %, which have a meaning of their own in an address.
        feed->symbols = {MakeStock("2330.TW", "晨\"曜"), MakeStock("A#%1.TW", "=1+1")};
        // Prices are in hundredths, so 58000 is read as 580.00.
        feed->SetQuote("2330.TW", {{field::Price, 58000}});
        feed->SetQuote("A#%1.TW", {{field::Price, 1050}});
        FeedSymbol& index = feed->symbols.emplace_back(MakeStock("TSE.TW", "加权指数"));
        index.type = kTypeMarketIndex;
        feed->SetQuote("TSE.TW", {{field::TotalVolume, 13'571'234}, {field::BidOrders, 3'456'789}});
        // Comes last, so that the feed has all its symbols and quotes before the program asks for
        // them.
        program.LogIn("2330.TW");
    }

    // A machine that is very busy may answer before the first quote has come.
    static bool Shows(const CString& address, const CString& text)
    {
        return Await([&] { return ReadSheet(address).body == text; });
    }

    // Declared before the program, which is built with it and is destroyed first.
    const std::shared_ptr<TestFeed> feed = std::make_shared<TestFeed>();
    CTestProgram program{feed};
};

TEST_F(Spreadsheet, ReadsLivingQuotesThatNoPaneShowsAndNoneFromADeadLine)
{
    const CString address = GetQuoteTableAddress({"2330.TW", "A#%1.TW", "none.TW"}, {field::Name, field::Price});
    const auto table = [](const char* first, const char* second) {
        // A quotation mark inside a cell is doubled, and =1+1 gets an apostrophe in front so that
        // a spreadsheet takes it for text. The symbol that nobody knows keeps its row, filled with
        // dashes.
        return Format(
            "\"商品名称\",\"成交\"\r\n\"晨\"\"曜\",\"%s\"\r\n\"'=1+1\",\"%s\"\r\n\"--\",\"--\"\r\n", first, second);
    };
    EXPECT_TRUE(Shows(address, table("580.00", "10.50"))) << ReadSheet(address).body;
    feed->SetQuote("2330.TW", {{field::Price, 58100}});
    EXPECT_TRUE(Shows(address, table("581.00", "10.50")));
    feed->GetReceiver().OnState(FeedState::NoResponse);
    // Read once, without waiting: the old prices must be gone as soon as the server is known to be
    // silent.
    EXPECT_EQ(ReadSheet(address).body, table("--", "--")) << "the line stands, but its server is silent";
    feed->Break();
    EXPECT_EQ(ReadSheet(address).body, table("--", "--"));
}

// A quote table marks the match of a trial.
TEST_F(Spreadsheet, TakesNoTrialMatchForATrade)
{
    const CString address = GetQuoteTableAddress({"2330.TW"}, {field::Price, field::TrialPrice});
    for (const auto& [state, price] : {std::pair('4', 59800), std::pair('6', 59900)}) { // at the open, at the close
        feed->SetQuote("2330.TW", {{field::State, state}, {field::TrialTime, 32000}, {field::TrialPrice, price}});
        // The price column must stay at the last trade, 580.00, while the trial column follows:
        // 59800 gives 598.00.
        const std::vector<CString> figures = {"580.00", Format("%d.00", price / 100)};
        EXPECT_TRUE(Await([&] { return ReadSheetRows(address).at(1) == figures; })) << ReadSheet(address).body;
    }
}

// An index counts its turnover in ten thousands, but not its orders.
TEST_F(Spreadsheet, GetsAmountsInDollarsAndOrdersAsTheyAre)
{
    const CString address = GetQuoteTableAddress({"TSE.TW"}, {field::TotalVolume, field::Turnover, field::BidOrders});
    // The feed was given only the total volume, 13571234, and both amount columns show it times
    // 10000. The bid orders pass unchanged.
    const std::vector<CString> figures = {"135712340000", "135712340000", "3456789"};
    EXPECT_TRUE(Await([&] { return ReadSheetRows(address).at(1) == figures; })) << ReadSheet(address).body;
}

TEST_F(Spreadsheet, HoldsAListOfAnyLength)
{
    constexpr int kSymbols = 5000;
    const std::vector<CString> symbols(kSymbols, "2330.TW");
    // The same symbol 5000 times must give 5000 rows and the heading, so repeated symbols are not
    // merged.
    EXPECT_EQ(ReadSheetRows(GetQuoteTableAddress(symbols, {field::Price})).size(), 1U + kSymbols);
}

TEST_F(Spreadsheet, NeedsTheKeyWhichOutlivesARestart)
{
    const CString address = GetQuoteTableAddress({"2330.TW"}, {field::Price});
    // The place of the first character after the host. With "//" at 5, the search for the next
    // slash starts at 7, past both of them.
    const int key = Find(address, "/", Find(address, "//") + 2) + 1;
    EXPECT_EQ(ReadSheet(Left(address, key) + "x" + Mid(address, key + 1)).status, 404);
    EXPECT_EQ(ReadSheet(Left(address, key)).status, 404);
    program.Restart();
    // Compared from the key onwards only, since the part before it holds the port, which may be
    // another one after a restart.
    EXPECT_TRUE(GetQuoteTableAddress({"2330.TW"}, {field::Price}).ends_with(Mid(address, key)));
}

// Whoever listens there gets the key with the next saved table, and can answer what he likes.
TEST_F(Spreadsheet, ThatMayBeAnsweredByAStrangerIsToldOf)
{
    // Between 20000 and 29999 and tied to the user: user 1000 gets 21000.
    const int port = 20'000 + static_cast<int>(::getuid() % 10'000);
    std::optional<CHttpServer> stranger;
    const bool hasPort = Await([&] { // another test may have it for a moment, and a program that is open for long
        // Each attempt first destroys the server of the one before, so the test never holds two.
        // Whether the port was free is seen from the address that the new server reports.
        stranger.emplace([](const WebRequest&) { return WebReply(); }, port);
        return Find(stranger->GetAddress(), Format(":%d/", port)) >= 0;
    });
    GetQuoteTableAddress({"2330.TW"}, {field::Price});
    program.Restart();
    program.LogIn("2330.TW");
    // Expected even when this test could not get the port, as somebody else is listening there
    // then. That is why hasPort only goes into the message.
    EXPECT_TRUE(Await([] { return CPopup::GetShown().size() == 1; })) << hasPort;
}

TEST_F(Spreadsheet, GetsAFormulaForEachCellFromTheDialog)
{
    // Runs while the dialog is open. The Escape at its end closes the dialog, without which the
    // call below would not return.
    const auto copy = [] {
        auto& dialog = dynamic_cast<CDialog&>(*GetActiveWindow());
        dialog.GetDlgItem(dialog::SheetLink::CopyFormulas)->Click();
        input::SavePicture(dialog, "sheet-link");
        EXPECT_EQ(input::FindCutTexts(dialog), std::vector<CString>());
        input::PressKey(VK_ESCAPE);
    };
    // The heading with the colon and the empty pieces of both lists are dropped, which leaves one
    // symbol and two columns.
    input::During({copy}, [&] { ddeQuoteSeltitle(&program.GetFrame(), ":半导体,2330.TW,,", "2,,48,"); });
    const std::vector<CString> rows = Split(TrimRight(GetClipboardText()), "\n");
    ASSERT_EQ(rows.size(), 2u);
    EXPECT_EQ(Trim(rows[0]), "商品名称\t成交");
    const std::vector<CString> cells = Split(Trim(rows[1]), "\t");
    EXPECT_TRUE(cells.at(0).starts_with("=WEBSERVICE(\"")) << "a code such as 0050 is no number: " << cells[0];
    const CString address = Split(cells.at(1), "\"").at(1);
    // The address of a single cell answers with the bare figure, without a heading or quotation
    // marks.
    EXPECT_TRUE(Shows(address, "580.00"));
    // A price is turned into a number with the point as its decimal sign, whatever the
    // spreadsheet's own is. Where that fails, as with dashes, the text itself is shown.
    EXPECT_EQ(cells[1], Format("=IFERROR(NUMBERVALUE(WEBSERVICE(\"%s\");\".\");WEBSERVICE(\"%s\"))", address, address));
}
} // namespace
