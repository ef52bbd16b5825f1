/*
 * Fetches the quote table over HTTP, as a spreadsheet does, from the program running in this same
 * process. The tests cover its contents, the key in its address, a port that somebody else holds
 * and the formulas that the dialog copies.
 */
#include "RvProxy/testing/TestFeed.h"
#include "core/Http.h"
#include "core/HttpServer.h"
#include "frame/MainFrame.h"
#include "kyDDE/QuoteLink.h"
#include "program/FrameMgr.h"
#include "resources/dialogs/Spreadsheets.h"
#include "testing/Steps.h"
#include "testing/TestProgram.h"
#include "ui/Clipboard.h"
#include "ui/Popup.h"
#include "ui/Wait.h"

#include <unistd.h>

namespace
{
class Spreadsheet : public testing::Test
{
protected:
    Spreadsheet()
    {
        // Names and symbols that need care: a quotation mark, a leading equals sign, and
        // characters with a meaning of their own in an address.
        feed->symbols = {MakeStock("2330.TW", "晨\"曜"), MakeStock("A#%1.TW", "=1+1")};
        // Prices are in hundredths: 58000 reads 580.00 and 1050 reads 10.50.
        feed->SetQuote("2330.TW", {{field::Price, 58000}});
        feed->SetQuote("A#%1.TW", {{field::Price, 1050}});
        program.LogIn("2330.TW");
    }

    static HttpReply Fetch(const CString& address)
    {
        HttpReply reply;
        // The request waits on a thread of its own while this one goes on handling messages. The
        // reply is filled by reference, so the thread must have ended before it is returned.
        const CWorkerThread client([&](const CEvent&) { reply = CHttpClient().Send({.address = address}); });
        WaitWithMessages({client.GetEnded()}, kForever);
        return reply;
    }
    // A machine that is very busy may answer before the first quote has come.
    static bool Shows(const CString& address, const CString& text)
    {
        return Await([&] { return Fetch(address).body == text; });
    }

    const std::shared_ptr<TestFeed> feed = std::make_shared<TestFeed>();
    CTestProgram program{feed};
};

TEST_F(Spreadsheet, ReadsLivingQuotesThatNoPaneShowsAndNoneFromADeadLine)
{
    const CString address = GetQuoteTableAddress({"2330.TW", "A#%1.TW", "none.TW"}, {field::Name, field::Price});
    // A quotation mark inside a name is doubled, and a name that starts with an equals sign gets
    // an apostrophe, so a spreadsheet does not calculate it. An unknown symbol keeps its row,
    // filled with dashes.
    const auto table = [](const char* first, const char* second) {
        return Format(
            "\"商品名称\",\"成交\"\r\n\"晨\"\"曜\",\"%s\"\r\n\"'=1+1\",\"%s\"\r\n\"--\",\"--\"\r\n", first, second);
    };
    EXPECT_TRUE(Shows(address, table("580.00", "10.50"))) << Fetch(address).body;
    feed->SetQuote("2330.TW", {{field::Price, 58100}});
    EXPECT_TRUE(Shows(address, table("581.00", "10.50")));
    feed->GetReceiver().OnState(FeedState::NoResponse);
    EXPECT_EQ(Fetch(address).body, table("--", "--")) << "the line stands, but its server is silent";
    feed->Break();
    EXPECT_EQ(Fetch(address).body, table("--", "--"));
}

TEST_F(Spreadsheet, NeedsTheKeyWhichOutlivesARestart)
{
    const CString address = GetQuoteTableAddress({"2330.TW"}, {field::Price});
    // The key starts behind the first slash after the host, which is looked for past the "//".
    const int key = Find(address, "/", Find(address, "//") + 2) + 1;
    // One changed character is enough to be refused, and so is an address that stops before the
    // key.
    EXPECT_EQ(Fetch(Left(address, key) + "x" + Mid(address, key + 1)).status, 404);
    EXPECT_EQ(Fetch(Left(address, key)).status, 404);
    program.Restart();
    EXPECT_TRUE(GetQuoteTableAddress({"2330.TW"}, {field::Price}).ends_with(Mid(address, key)));
}

// Whoever listens there gets the key with the next saved table, and can answer what he likes.
TEST_F(Spreadsheet, ThatMayBeAnsweredByAStrangerIsToldOf)
{
    // Depends on the user's number: 1001 gives port 21001.
    const int port = 20'000 + static_cast<int>(::getuid() % 10'000);
    const CHttpServer stranger([](const WebRequest&) { return WebReply(); }, port);
    GetQuoteTableAddress({"2330.TW"}, {field::Price});
    // The stranger is listening by now, so the program finds the port taken when it starts again.
    program.Restart();
    program.LogIn("2330.TW");
    EXPECT_TRUE(Await([] { return CPopup::GetShown().size() == 1; }));
}

TEST_F(Spreadsheet, GetsAFormulaForEachCellFromTheDialog)
{
    const auto copy = [] {
        auto& dialog = dynamic_cast<CDialog&>(*GetActiveWindow());
        dialog.GetDlgItem(dialog::SheetLink::CopyFormulas)->Click();
        input::SavePicture(dialog, "sheet-link");
        EXPECT_EQ(input::FindCutTexts(dialog), std::vector<CString>());
        input::PressKey(VK_ESCAPE);
    };
    // The steps run while the dialog is open, and Escape at their end closes it.
    input::During({copy}, [&] { ddeQuoteSeltitle(&program.GetFrame(), ":半导体,2330.TW,,", "2,,48,"); });
    const std::vector<CString> rows = Split(TrimRight(GetClipboardText()), "\n");
    ASSERT_EQ(rows.size(), 2u);
    EXPECT_EQ(Trim(rows[0]), "商品名称\t成交");
    // The second cell's formula holds the address as its first quoted text, so splitting at the
    // quotation marks gives it as part 1. Fetching it proves that the formula works.
    EXPECT_TRUE(Shows(Split(Split(rows[1], "\t").at(1), "\"").at(1), "580.00"));
}
} // namespace
