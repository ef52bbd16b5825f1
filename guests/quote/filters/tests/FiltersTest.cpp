// Tables of contracts that a web server finds.
#include "resources/texts/Filters.h"
#include "RvProxy/DataSets.h"
#include "RvProxy/testing/MarketHost.h"
#include "core/testing/AnswerServer.h"
#include "frame/MainFrame.h"
#include "pages/Doc.h"
#include "quote/filters/QuoteFilter.h"
#include "quote/testing/TablePage.h"
#include "server/WebServer.h"
#include "testing/FindWindow.h"
#include "testing/Steps.h"

namespace
{
using Filter = CQuoteModeData::Filter;

// One query object runs through all the cases in turn, so the parts kept from an earlier case are
// tested as well. Reordering the cases changes what they must give.
TEST(FilterQuery, SaysWhatTheFiltersChoose)
{
    const auto feed = std::make_shared<TestFeed>();
    // Code 1 has two names, and the last row lacks its code. Reload must list code 1 once, keep
    // the second name for lookups and skip the short row.
    feed->infoSets[infoset::FilterBrokers].rows = {
        {{"豐", "2"}, 0}, {{"遠", "1"}, 0}, {{"遠的別名", "1"}, 0}, {{"壞"}, 0}};
    MarketHost market(feed);
    CBrokerTable brokers;
    // The rows may reach the program later, so Reload is repeated until it finds some.
    ASSERT_TRUE(market.WaitFor([&] { return brokers.Reload(), !brokers.GetNames().empty(); }));
    // The feed tells these two the other way round, so the order comes from the sorting.
    EXPECT_EQ(brokers.GetNames(), (std::vector<CString>{"遠", "豐"})) << "each broker once, by strokes";
    EXPECT_EQ(brokers.LookUpCode("遠的別名"), "1");

    struct Case {
        Filter filter;
        CString broker;
        CString query;
    };
    // The fourth case names a broker that the table lacks and so keeps Broker=2 from the third;
    // the last one clears broker, side and date. From 20240115, choice 4 adds 30 days and choice 6
    // adds 90, which ends on 20240414 as February has 29 days.
    const Case kCases[] = {
        {{.showType = 0}, text::AllBrokers, "ST=6&SST=2"},
        {{.showType = 0, .buySell = 2}, "遠", "ST=6&SST=2&Broker=1"}, // futures have no side
        {{.showType = 1, .contractDate = 4, .buySell = 1}, "豐", "ST=9&SST=7&EndDateE=20240214&Broker=2&CP=C"},
        {{.showType = 1, .contractDate = 6, .buySell = 2}, "無", "ST=9&SST=7&EndDateE=20240414&Broker=2&CP=P"},
        {{.showType = 1}, text::AllBrokers, "ST=9&SST=7"},
    };
    CFilterQuery query;
    for (const Case& each : kCases) {
        query.SetBroker(each.broker, brokers);
        query.SetCallPut(each.filter);
        // A fixed day in place of the market's keeps the expected end dates constant.
        query.SetContractDate(each.filter, 20240115);
        query.SetQueryKind(each.filter);
        EXPECT_EQ(query.GetQueryText(), each.query);
    }
}

TEST(FilterAnswer, TakesOnlyWhatAServiceMaySay)
{
    const auto read = [](const char* expires, const char* rows) {
        return FilterAnswer::Read(Format("<Result ExpireTime='%s'>%s</Result>", expires, rows));
    };
    // Only the first row counts: the second has no market, and the ID of the third has a comma in
    // it.
    const auto good = read("2024/05/31 13:30:00", "<Row ID='A' Market='TF'/><Row ID='B'/><Row ID='C,D' Market='TF'/>");
    ASSERT_TRUE(good);
    EXPECT_EQ(good->symbols, std::vector<CString>{"A.TF"});
    EXPECT_EQ(good->expireTime, CTime(2024, 5, 31, 13, 30, 0));
    // These fail at different checks: the number of parts, the calendar for month 13 and 30
    // February, the range of hours and minutes. The answer itself stays valid and only has no
    // time.
    for (const char* const never : {"", "2024/13/01 10:00:00", "2024/05/31 24:60:00", "2024/02/30 10:00:00", "soon"})
        EXPECT_EQ(read(never, "")->expireTime, CTime()) << never;
    // The root is not a complete Result in any of these, so there is no answer at all, unlike a
    // Result without rows.
    for (const char* const nonsense : {"", "<html><body>Sorry</body></html>", "{}", "<Result"})
        EXPECT_FALSE(FilterAnswer::Read(nonsense)) << nonsense;
}

class FilterPages : public testing::Test
{
protected:
    // Must be called before the page opens, since the first query goes out then.
    void UseService(const CString& address)
    {
        page_.GetLoginData().userValues["FlexSymbolSearchUrl"] = R"({"Query":")" + address + R"("})";
    }
    // The focus is set anew for each step because every choice gives it back to the table. Each
    // step also sends a query of its own, so three steps ask three times.
    void Choose(ControlId<CKYCustomizeComboBox> box, int steps)
    {
        for (int step = 0; step < steps; ++step) {
            FindWindow<CFilterBarWnd>(page_.GetTable())->GetDlgItem(box.value)->SetFocus();
            input::PressKey(VK_DOWN);
            EXPECT_TRUE(page_.GetTable().HasFocus()) << "the next digits are no choice";
        }
    }
    std::vector<CString> Rows() const { return page_.GetTable().GetRows().GetSymbols(); }
    CString Note() const { return FindWindow<CFilterBarWnd>(page_.GetTable())->GetNote(); }

    CTablePage page_;
};

TEST_F(FilterPages, TheHouseFindsOptionsByBrokerEndAndSide)
{
    house::WebServer server(page_.GetMarket());
    UseService("https://" + server.GetHost() + "/contracts/search");
    page_.Open("FILTER_OPTIONS");
    ASSERT_TRUE(Await([&] { return Rows().size() > 100; })) << Note();
    // The full count is taken before any filter is set. The later checks are fractions of it, so
    // they do not depend on how many contracts the house lists.
    const std::size_t all = Rows().size();

    Choose(CFilterBarWnd::kSides, 2);
    // Two steps lead from entry 0 to the puts, which are expected to be exactly half of the
    // options.
    ASSERT_TRUE(Await([&] { return !Rows().empty() && Rows().size() == all / 2; }));
    Choose(CFilterBarWnd::kBrokers, 3);
    // The note is empty only after the newest query has found something; while it runs the note
    // says so. This keeps the rows of an earlier step from passing.
    ASSERT_TRUE(Await([&] { return Note().empty() && Rows().size() < all / 4; }));
    Choose(CFilterBarWnd::kDates, 1);
    ASSERT_TRUE(Await([&] { return Note().empty() && Rows().size() < all / 10; }));
    ASSERT_TRUE(page_.AwaitPrices());
    for (const CString& symbol : Rows())
        EXPECT_EQ(CStaticKey(symbol).GetSymbolType(), kTypeOption);
    input::SavePicture(page_.GetFrame(), "FilterOptions");
    // Three steps down from entry 0 must have reached the table's own settings.
    EXPECT_EQ(page_.GetTable().GetSettings().filter.broker, 3);
}

// The first answer is held back until the second one is there.
TEST_F(FilterPages, OnlyTheNewestQuestionCountsAndAFailureKeepsTheList)
{
    // Reset by hand, the event stays set once it is signalled, so no later request without a date
    // is held up.
    CEvent isSecondAnswered(CEvent::Reset::ByHand);
    // Atomic, because the server answers on another thread: the test goes on while an answer waits
    // for the event.
    std::atomic<bool> isDown = false;
    const auto answer = [&](const CString& request) -> std::optional<CString> {
        // The status is 200, so only the content shows that this is no answer of the service.
        if (isDown) return "HTTP/1.1 200 OK\r\n\r\n<html>Maintenance</html>";
        // The page opens without a choice of date, so its query has no EndDateE. The one after the
        // first choice has it, and this tells the two apart.
        const bool isFirst = Find(request, "EndDateE") < 0;
        // The wait has a limit of a minute, so a test that fails before the signal does not hang
        // for good.
        if (isFirst) isSecondAnswered.Wait(60'000);
        return OkReply(Format("<Result><Row ID='%s' Market='TW'/></Result>", isFirst ? "2317" : "2330"));
    };
    CAnswerServer server(answer);
    UseService(server.GetAddress() + "find");
    page_.Open("FILTER_FUTURES");
    EXPECT_EQ(Note(), CString(text::FilterRunning));
    Choose(CFilterBarWnd::kDates, 1);
    ASSERT_TRUE(Await([&] { return Rows() == std::vector<CString>{"2330.TW"}; }));
    // Now the held answer may go out. If it counted, 2317.TW would replace the row, which the last
    // check of the rows would show.
    isSecondAnswered.SetEvent();
    input::Settle();

    isDown = true;
    constexpr int kUnnamed = 99; // a broker whom the market does not name yet
    page_.GetTable().GetSettings().filter.broker = kUnnamed;
    CkyDoc& document = *page_.GetFrame().GetActiveChildDocument();
    // Cleared first, so that the level seen below can come only from the next choice.
    document.SetModifiedLevel(ModifiedLevel::None);
    Choose(CFilterBarWnd::kDates, 1);
    // The broker box shows entry 0 for want of an entry 99, but choosing a date writes the date
    // alone.
    EXPECT_EQ(page_.GetTable().GetSettings().filter.broker, kUnnamed);
    EXPECT_EQ(document.GetModifiedLevel(), ModifiedLevel::Minor) << "what he chose is kept with the page";
    ASSERT_TRUE(Await([&] { return Note() == CString(text::FilterFailed); }));
    // The failed query must leave the row of the last good answer.
    EXPECT_EQ(Rows(), std::vector<CString>{"2330.TW"});
    input::SavePicture(page_.GetFrame(), "FilterFailed");
}
} // namespace
