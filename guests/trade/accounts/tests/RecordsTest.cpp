// The rows of account reports, without their lists.
#include "RvProxy/Fields.h"
#include "RvProxy/Market.h"
#include "kyReport/StockTradeRec.h"
#include "kyTrade/OrderUtil.h"
#include "resources/texts/Accounts.h"
#include "resources/texts/OrderEntry.h"
#include "resources/texts/Reports.h"
#include "testing/Steps.h"
#include "trade/accounts/AuthReportView.h"
#include "trade/accounts/Position.h"
#include "trade/accounts/PositionViews.h"
#include "trade/accounts/RecordView.h"
#include "trade/accounts/records/AuthMatchReport.h"
#include "trade/accounts/records/AuthReportKinds.h"
#include "trade/accounts/records/ReportValues.h"
#include "trade/testing/TestTrader.h"
#include "ui/DC.h"

namespace
{
// The tests compare the texts that end up in cells, and the two helpers get them in different
// ways. Write builds a single record straight from a kind and a row and returns all its captions.
// ReadColumn hands a server answer to a real record view and returns one column of its list. The
// expected strings therefore cover parsing, rounding and wording together.
class Records : public testing::Test, public CTestTrader
{
protected:
    // The row is copied into the record, so a caller may change its own row and write it again. An
    // index into the returned cells is the item index of that kind of record, and the same index
    // means something else in another kind.
    static std::vector<CString> Write(const AuthReportKind& kind, const CAuthDataRow& row, const CStockKey* key)
    {
        const CAuthMatchReportRec record(
            kind, std::make_shared<CAuthDataRow>(row), key, std::make_shared<ReportScheme>(ReportScheme::Light));
        std::vector<CString> cells;
        // The number of cells read so far is the index of the next item, and the first null item
        // ends the loop. A kind with fewer items gives a shorter vector, so the fixed indexes used
        // by the tests have to exist in the kind they ask for.
        while (const auto* const item = record.GetItem(static_cast<int>(cells.size())))
            cells.push_back(Trim(item->GetCaption()));
        return cells;
    }

    // The rows are plain Record elements, and one text comes back for each row of the list. The
    // view's class name must be in the table that its prefix selects, and the title must be one of
    // its columns, since both are looked up without a check.
    std::vector<CString> ReadColumn(const char* view, const CString& rows, TextId title)
    {
        // The using declarations make the inherited constructor and HandleResult usable from here,
        // so an answer can be handed over without a server request.
        struct View : CRecordView {
            using CRecordView::CRecordView;
            using CRecordView::HandleResult;
        };
        const bool isOverseas = std::string_view(view).starts_with("CViewBruxHK");
        const std::span<const RecordViewInfo> views = isOverseas ? GetOverseasRecords() : GetContractRecords();
        const RecordViewInfo& info = *std::ranges::find(views, std::string_view(view), &RecordViewInfo::className);
        // Titles are compared by their id. The position in info.columns later serves as the cell
        // index, which holds as long as the list has its columns in the order of the table.
        const auto column =
            std::ranges::find(info.columns, title.value, [](const RecordColumn& each) { return each.title.value; });
        View window(info);
        EXPECT_TRUE(window.Create(GetFrame(), {}));
        const auto result = std::make_shared<ITSResult>();
        result->text = "<Result><Data><Records>" + rows + "</Records></Data></Result>";
        // The answer is labelled with an account of the view's own market, because the same helper
        // serves overseas and contract views.
        window.HandleResult({{GetAccount(info.market), result}});
        std::vector<CString> cells;
        for (int row = 0; row < window.GetReport().GetRowCount(); ++row)
            cells.push_back(window.GetReport().GetCellText(row, static_cast<int>(column - info.columns.begin())));
        return cells;
    }
};

TEST_F(Records, PricesAreRoundedToTheSymbolsDecimalsAndKnowTheirLimits)
{
    const CStockKey& key = GetKey("2330.TW");
    // With a key, the symbol's decimals win over the format: "%.1f" alone would give 12.3, but two
    // decimals are expected. The negative case rounds by its size, so -12.3451 becomes -12.35.
    // Only without a key does the format decide.
    EXPECT_EQ(FormatReportPrice(12.3449, &key, "%.1f"), "12.34");
    EXPECT_EQ(FormatReportPrice(-12.3451, &key, "%.1f"), "-12.35");
    EXPECT_EQ(FormatReportPrice(12.3451, nullptr, "%.1f"), "12.3");
    const double up = COrderUtil::GetPrice(key, field::LimitUp), down = COrderUtil::GetPrice(key, field::LimitDown);
    EXPECT_TRUE(IsLimitUpPrice(&key, up) && IsLimitDownPrice(&key, down));
    // A price of 0 must not pass for the lower limit, and a missing key is at no limit.
    // IsAtLimitUp gets no price of its own, so it is also expected to be false for the stock as
    // the test market quotes it.
    EXPECT_FALSE(IsLimitUpPrice(&key, down) || IsLimitDownPrice(&key, 0) || IsAtLimitUp(&key) || IsAtLimitUp(nullptr));
    EXPECT_EQ(GetTickPriceValue(nullptr).text, "--");
}

TEST_F(Records, NumbersOfTheServerAreWrittenAsWhatTheyAre)
{
    using Cells = std::vector<CString>;
    // The currency in F7 decides the decimals: 1234.56 becomes 1,235 in TWD and 1,234.56 in USD.
    // Text that is no number stays as it came, and a missing attribute leaves the cell empty
    // instead of showing a zero.
    EXPECT_EQ(ReadColumn("CViewBruxFutOptClosePL",
                         "<Record F7='TWD' F11='1234.56'/><Record F7='USD' F11='1234.56'/>"
                         "<Record F7='TWD' F11='N/A'/><Record F7='TWD'/>",
                         text::AccountGain),
              (Cells{"1,235", "1,234.56", "N/A", ""}));
    // F5 and F10 share one cell with a slash between them. Without F10 the slash has to go as
    // well.
    EXPECT_EQ(
        ReadColumn("CViewBruxTFXHisMatch", "<Record F5='177' F10='85.5'/><Record F5='20097'/>", text::QueryFillPrice),
        (Cells{"177/85.5", "20097"}));
}

TEST_F(Records, APastOrderSaysThatItWentOutAtTheMarket)
{
    // Code 4 in F5 replaces the price by the word for a market order, so the 0 in F6 is not shown.
    // With the other two codes F6 appears with the decimals it was sent with, 0.125 included.
    const char* const rows = "<Record F5='4' F6='0'/><Record F5='0' F6='41.55'/><Record F5='5' F6='0.125'/>";
    for (const char* const view : {"CViewBruxHKHisOrder", "CViewBruxTFXHisOrder"})
        EXPECT_EQ(ReadColumn(view, rows, text::QueryPrice), (std::vector<CString>{"市价", "41.55", "0.125"})) << view;
}

TEST_F(Records, WhatWasDoneBeforeItsTradingDayHasItsDate)
{
    // F0 is the trading day. Orders bring their own date, and it is shown only where it differs
    // from F0. The TFX fills bring only a time, so their date is worked out: 16:10:44 belongs to
    // the evening before the 29th, while 01:30 falls on the 29th itself. For Monday the 21st,
    // 01:30 is the end of Friday's night, which is Saturday the 19th. Without a time the cell
    // stays empty.
    const std::tuple<const char*, const char*, const char*> rows[] = {
        {"CViewBruxTFXHisOrder", "F0='20261229' F17='20261228' F18='161044'", "12/28 16:10:44"},
        {"CViewBruxTFXHisOrder", "F0='20261229' F17='20261229' F18='093000'", "09:30:00"},
        {"CViewBruxTFXHisMatch", "F0='20261229' F13='161044'", "12/28 16:10:44"},
        {"CViewBruxTFXHisMatch", "F0='20261229' F13='013000'", "01:30:00"},
        {"CViewBruxTFXHisMatch", "F0='20261221' F13='013000'", "12/19 01:30:00"}, // behind a weekend
        {"CViewBruxTFXHisMatch", "F0='20261229'", ""},
        {"CViewBruxHKHisOrder", "F0='20261229' F12='20261228' F13='201500'", "12/28 20:15:00"}};
    for (const auto& [view, row, time] : rows)
        EXPECT_EQ(ReadColumn(view, Format("<Record %s/>", row), text::QueryMoment), std::vector<CString>{time}) << row;
}

TEST_F(Records, OfSeveralAccountsSayWhoseTheyAre)
{
    // No View is ever created. Naming HandleResult through it gives a pointer to the member of
    // CAuthReportView, which can then be called on the object that the factory made.
    struct View : CAuthReportView {
        using CAuthReportView::HandleResult;
    };
    const std::unique_ptr<CViewBase> made = MakeAuthReportView("CBruxViewStockMarginHoldingDetail", 0);
    auto& view = dynamic_cast<CAuthReportView&>(*made);
    ASSERT_TRUE(view.Create(GetFrame(), {}));
    const auto loans = std::make_shared<ITSResult>();
    loans->text = "<Result><Data><Records><Record F0='5' F1='20261201' F2='2330' F6='1000'/></Records></Data></Result>";
    const AccInfo first = GetAccount(AccountKind::Securities);
    AccInfo second = first;
    second.tradeID = "9A01-0000101";
    // The account column is the last one. The reference is taken before any result arrives and
    // read again after each, so the view has to keep its column objects when new rows come in.
    const CXTPReportColumn& account = *view.GetReport().GetColumns().GetAll().back();
    (view.*&View::HandleResult)({{first, loans}, {second, loans}});
    EXPECT_TRUE(account.isVisible);
    // The next lines read rows 0 and 1, so the test has to stop here if they are not there.
    ASSERT_EQ(view.GetReport().GetRowCount(), 2);
    EXPECT_EQ(view.GetReport().GetCellText(0, account.itemIndex), first.tradeID);
    EXPECT_EQ(view.GetReport().GetCellText(1, account.itemIndex), second.tradeID);
    (view.*&View::HandleResult)({{second, loans}});
    // An answer from one account alone hides the column again, so its visibility follows the
    // latest result and does not stick once it was needed.
    EXPECT_FALSE(account.isVisible);
}

TEST_F(Records, NewPricesMakeNoNewRowsAndWaitWhileTheListIsHidden)
{
    struct View : CAuthReportView {
        using CAuthReportView::HandleResult;
    };
    const std::unique_ptr<CViewBase> made = MakeAuthReportView("CBruxViewStockMarginHoldingDetail", 0);
    auto& view = dynamic_cast<CAuthReportView&>(*made);
    ASSERT_TRUE(view.Create(GetFrame(), {}));
    // The list gets a size and is shown before the first price, because a hidden one is expected
    // to keep its old texts, as the second half of the test checks.
    view.MoveWindow({0, 0, 900, 300});
    view.ShowWindow(true);
    const auto loans = std::make_shared<ITSResult>();
    loans->text = "<Result><Data><Records><Record F0='5' F1='20261201' F2='2330' F6='1000'/></Records></Data></Result>";
    const CStockKey& key = GetKey("2330.TW");
    (view.*&View::HandleResult)({{GetAccount(AccountKind::Securities), loans}});
    CRevUvezudAzev& list = view.GetReport();
    const auto& columns = list.GetColumns().GetAll();
    const int price =
        (*std::ranges::find(columns, CString(text::PositionPrice), &CXTPReportColumn::caption))->itemIndex;
    const CXTPReportRecords::Ptr row = list.GetRecords().GetAll().front();
    // The cell is compared with what the formatter says at this moment, not with a fixed number,
    // so the test does not depend on the prices that the simulated market produces.
    const auto isNow = [&] { return list.GetCellText(0, price) == GetTickPriceValue(&key).text; };
    int minute = 0;
    // The clock moves another 30 minutes with each call, so the second call stands 60 minutes
    // after kNow. It waits for the formatted text to change, not just the price. Otherwise isNow
    // could hold although the list had never been updated.
    const auto awaitPrice = [&] {
        const CString before = GetTickPriceValue(&key).text;
        house::SetClock({kNow.date, kNow.millisecond + (minute += 30) * 60'000}, 0);
        EXPECT_TRUE(Await([&] { return GetTickPriceValue(&key).text != before; }));
    };
    awaitPrice();
    EXPECT_TRUE(Await(isNow));
    // The record was fetched before the price changed. If the view had rebuilt its rows, this one
    // would have been taken out of the list.
    EXPECT_FALSE(row->IsRemoved());

    view.ShowWindow(false);
    awaitPrice();
    // Without this pause the next check could pass merely because an update was still on its way.
    input::Settle();
    EXPECT_FALSE(isNow());
    view.ShowWindow(true);
    EXPECT_TRUE(Await(isNow));
}

// A minus is narrower than a digit, and the list was made anew while its numbers were short.
TEST_F(Records, ANumberThatGrowsWithTheMarketGetsItsRoom)
{
    // Static, so that the reading function below can use it without a capture. The tests change
    // the text here and let the list read it again.
    static CString shown;
    static const QueryColumn columns[] = {{.title = text::PositionGain,
                                           .read = [](const COrder&) { return QueryCell{shown}; },
                                           .price = QueryColumn::Follows}};
    // The reader ignores the answer and always returns one row for 2330.TW, which is why an empty
    // result is enough to fill the list. The symbol ties the row to a stock whose price moves.
    static const QueryViewInfo info{.className = "",
                                    .read =
                                        [](const ResultPtr&, const COrder& blank) {
                                            std::vector<COrder> rows{blank};
                                            rows[0].SetSymbol("2330.TW");
                                            return rows;
                                        },
                                    .columns = columns};
    struct View : CQueryView {
        using CQueryView::CQueryView;
        using CQueryView::HandleResult;
    };
    View view(info);
    ASSERT_TRUE(view.Create(GetFrame(), {}));
    view.MoveWindow({0, 0, 600, 300});
    view.ShowWindow(true);
    const CXTPReportColumn& column = *view.GetReport().GetColumns().GetAll().back();
    int minute = 0;
    // Fills the list anew with the text and fits the columns tightly, which gives the width that
    // this text needs by itself.
    const auto fit = [&](const char* text) {
        shown = text;
        view.HandleResult({{GetAccount(AccountKind::Securities), std::make_shared<ITSResult>()}});
        view.GetReport().FitColumns(CXTPReportControl::Fit::Tight);
        return column.width;
    };
    // Changes the text without a new result. Only the price that moves with the clock makes the
    // list read the column again, so the width returned is what the view made of a market update.
    // The minute counter is shared by all calls, so the clock never goes back.
    const auto follow = [&](const char* text) {
        shown = text;
        house::SetClock({kNow.date, kNow.millisecond + ++minute * 60'000}, 0);
        EXPECT_TRUE(Await([&] { return view.GetReport().GetCellText(0, column.itemIndex) == text; }));
        return column.width;
    };
    const int needed = fit("10.55%");
    // "-9.55%" has as many characters as "10.55%" and still needs less room, so counting
    // characters would not find that the column has to grow. Each round starts from a narrow fit
    // and reaches the longer text through the market alone.
    for (const char* const before : {"9.55%", "-9.55%"}) {
        EXPECT_LT(fit(before), needed);
        follow(before);
        EXPECT_GE(follow("10.55%"), needed) << before;
    }
}

TEST_F(Records, MoneyHasItsCentsUnlessItIsTaiwans)
{
    const auto positions =
        std::ranges::find(GetPositionViews(), std::string_view("CViewBruxTFXQueryOI"), &QueryViewInfo::className);
    const auto deposit = std::ranges::find(
        positions->columns, text::PositionDeposit.value, [](const QueryColumn& column) { return column.title.value; });
    for (const auto& [currency, shown] : {std::pair("TWD", "1,235"), std::pair("USD", "1,234.56")}) {
        COrder position = MakeOrder("FITXN*1.TF", Lm_BS::Buy, 1);
        position.CurrencyID = currency;
        position.Position.Deposit = 1234.56;
        EXPECT_EQ(deposit->read(position).text, shown);
    }
}

TEST(Holdings, HaveNoRowForWhatIsOnlyOrdered)
{
    LMP_HOLDING_RECORD holding;
    holding.TT = Lm_TT::Regular;
    holding.StockID = "2330.TW";
    // Here 1,000 shares are only ordered and none are held, so the average price alone must not
    // produce a row. The 2,000 sold short today are a position and give the single row that is
    // expected.
    holding.Cash = {.buyOrdered = 1000, .averagePrice = 500};
    holding.Short = {.sold = 2000, .today = 2000};
    const std::vector<COrder> rows = SplitHolding(holding, {});
    ASSERT_EQ(rows.size(), 1U);
    EXPECT_EQ(rows[0].OT, Lm_OT::Short);
}

// The next sale would be one of his old shares.
TEST(Holdings, WhatHeHasBoughtTodayIsSoldOnce)
{
    for (const auto& [ordered, sold, left] : {std::tuple(0, 0, 2'000), {1'000, 0, 1'000}, {2'000, 2'000, 0}}) {
        COrder order{.DealType = Lm_DEAL::Stock, .BS = Lm_BS::Buy};
        // With 2,000 bought today and 1,000 of them already in a sell order, 1,000 are left to
        // close. The 5,000 closable shares are always more than that, so the limit has to come
        // from today's purchase. When nothing is left the call returns false, and the volume is
        // not looked at.
        order.Holding.Cash = {.bought = 2'000, .sellOrdered = ordered, .sold = sold, .closable = 5'000};
        EXPECT_EQ(CloseTodaysPosition(order), left > 0) << ordered;
        EXPECT_TRUE(left == 0 || order.Vol == left) << order.Vol;
    }
}

// It has not cost nothing, so not all that it is worth is gained.
TEST_F(Records, WhatCameWithoutItsPriceHasNoGain)
{
    const auto holdings =
        std::ranges::find(GetPositionViews(), std::string_view("CViewBruxStockHolding"), &QueryViewInfo::className);
    const auto gain = std::ranges::find(
        holdings->columns, text::PositionGain.value, [](const QueryColumn& column) { return column.title.value; });
    COrder row = MakeOrder("2330.TW", Lm_BS::Buy, 1000);
    row.Holding.LastPrice = 500;
    // An average of 0 means that the cost is unknown and leaves the cell empty. With 400 the gain
    // is (500 - 400) * 1000 = 100,000.
    for (const auto& [average, shown] : {std::pair(0.0, ""), {400.0, "100,000"}}) {
        row.MatchAvgPrice = average;
        EXPECT_EQ(gain->read(row).text, shown);
    }
}

// "..." would not tell him by what the rows are sorted.
TEST(AccountReport, TheTitleOfTheSortedColumnIsWhole)
{
    const CKyroReportPaintManager painter;
    CXTPReportColumn column{0, "维持率", 0};
    column.alignment = DT_RIGHT;
    column.width = painter.MeasureColumn(column);
    // Draws the title and returns the leftmost and rightmost columns with a dark pixel. Only rows
    // 13 to 24 of the 26 are searched, and a pixel is dark when its red part is below 80. If none
    // is found, both edges are 0.
    const auto findEdges = [&](int sortOrder) {
        constexpr int kMiddle = 13, kDark = 80;
        CMemDC dc({column.width, 2 * kMiddle});
        dc.SetBkMode(TRANSPARENT);
        painter.DrawColumn(dc, column, {0, 0, column.width, 2 * kMiddle}, sortOrder);
        std::set<int> dark;
        for (int x = 0; x < column.width; ++x)
            for (int y = kMiddle; y < 2 * kMiddle - 1; ++y)
                if (GetGValue(dc.GetPixel({x, y})) < kDark) dark.insert(x);
        return dark.empty() ? std::pair(0, 0) : std::pair(*dark.begin(), *dark.rbegin());
    };
    // This shows that the unsorted title was drawn at all. Two empty pictures would also have
    // equal edges and satisfy the next check.
    EXPECT_GT(findEdges(0).second, findEdges(0).first);
    EXPECT_EQ(findEdges(1), findEdges(0));
}

// What is not known must not be closed as if it had been paid for.
TEST(PositionKinds, AreReadFromCodesAndWords)
{
    // Digits, words and a letter may name the same kind, as "s" and "16" do. An empty or unknown
    // code gives no value and must not fall back to Cash, which has a code of its own.
    const std::pair<const char*, std::optional<Lm_OT>> cases[] = {{"0", Lm_OT::Cash},
                                                                  {"1", Lm_OT::Margin},
                                                                  {"融资", Lm_OT::Margin},
                                                                  {"4", Lm_OT::Short},
                                                                  {"s", Lm_OT::SellFirst},
                                                                  {"16", Lm_OT::SellFirst},
                                                                  {"20", Lm_OT::DayTrade},
                                                                  {"", std::nullopt},
                                                                  {"?", std::nullopt}};
    for (const auto& [code, kind] : cases)
        EXPECT_EQ(ReadCredit(code), kind) << code;
}

TEST_F(Records, ALoanIsCoveredByWhatTheStockIsWorthNow)
{
    const CStockKey& key = GetKey("2330.TW");
    const double worth = COrderUtil::GetPrice(key, field::Price) * 1000;
    CAuthDataRow row;
    row.Vol = 1000;
    row.Financed = worth / 2;
    row.Deposit = worth;
    row.OT = Lm_OT::Margin;
    // For a margin loan the ratio is the worth over the financed half, 1 / 0.5 = 200 percent. For
    // a short sale the financed amount and the deposit together cover the stock, (0.5 + 1) / 1 =
    // 150 percent. Both use the current price, so worth is computed from the quote as well.
    EXPECT_NEAR(GetMaintenanceRatio(row, &key), 200, 1e-6);
    row.OT = Lm_OT::Short;
    EXPECT_NEAR(GetMaintenanceRatio(row, &key), 150, 1e-6);
    EXPECT_EQ(GetMaintenanceRatio(row, nullptr), 0); // without a price nobody knows
    GetMarket().BreakLine(600'000);
    // The ratio may only be read once the market has noticed that the line is down. Until then the
    // last price would still count as a current one.
    ASSERT_TRUE(Await([] { return !CMarket::Get().IsAlive(); }));
    EXPECT_EQ(GetMaintenanceRatio(row, &key), 0); // nor with an old one
    EXPECT_EQ(GetTickPriceValue(&key).text, "--");
}

TEST_F(Records, EachKindOfRowSaysWhatTheOrderIsAndWhatIsLeftOfIt)
{
    const CStockKey& key = GetKey("2330.TW");
    CAuthDataRow stock;
    stock.SetSymbol("2330.TW");
    stock.TT = Lm_TT::OddLot;
    stock.BS = Lm_BS::Sell;
    stock.Price = 560;
    stock.Vol = 500;
    stock.MatchVol = 200;
    stock.OrderNo = "A0001";
    // In this kind, cell 6 is the ordered quantity, 9 the filled one and 10 the rest, 500 - 200 =
    // 300. The @ marks a number of shares as opposed to lots.
    const std::vector<CString> byTime = Write(CMatchSortRec, stock, &key);
    EXPECT_EQ(std::tuple(byTime[1], byTime[3], byTime[6], byTime[9], byTime[10]),
              std::tuple("A0001", "现股卖出", "@500", "@200", "@300"));
    EXPECT_EQ(Write(CMatchTradeMergerRec, stock, &key)[7], "@300");
    // Cell 7 held the remaining quantity in the kind above and holds the current price here, so
    // indexes cannot be carried over from one kind to another.
    EXPECT_EQ(Write(CMatchQueryRec, stock, &key)[7], GetTickPriceValue(&key).text);

    CAuthDataRow future;
    future.SetSymbol("FIMTXN*1.TF");
    future.BS = Lm_BS::Buy;
    future.PT = Lm_PT::Market;
    future.Offset = Lm_OFFSET::Close;
    future.Vol = 3;
    // There is no key for this row, so the cell for the current price shows "--". The order's own
    // price cell still has its word, because that comes from the price type and not from a quote.
    const std::vector<CString> contract = Write(CMatchFutOptQueryRec, future, nullptr);
    EXPECT_EQ(std::tuple(contract[3], contract[4], contract[6], contract[11], contract[12]),
              std::tuple("买进", "平仓", "市价", "3", "--"));

    // The 4,000 shares on margin are shown as 4, since LotShares makes 1,000 shares a lot. The two
    // holding kinds differ in cell 2: one shows the change as an amount, the other as a ratio.
    stock.Holding = {.LotShares = 1000};
    stock.Holding.Margin.today = 4000;
    EXPECT_EQ(Write(CStoreQueryBruxRec, stock, &key)[2], GetQuoteFieldValue(&key, field::Change).text);
    EXPECT_EQ(Write(CStoreQueryOtherRec, stock, &key)[2], GetQuoteFieldValue(&key, field::ChangeRatio).text);
    EXPECT_EQ(Write(CStoreQueryOtherRec, stock, &key)[11], "4");
}

TEST(Quantities, OfEmergingStocksAreToldInLotsWhereTheyHaveWholeOnes)
{
    // Lots are used only if both the order and the volume are whole lots of 1,000. Of an order for
    // 2,000, a volume of 500 is told in shares. Zero takes its unit from the order: 0张 for 2,000,
    // but 0股 for 300.
    const struct {
        int ordered, volume;
        CString told;
    } kCases[] = {{2000, 2000, "2张"},
                  {2000, 500, "500股"},
                  {2000, 0, "0张"},
                  {1500, 1500, "1,500股"},
                  {300, 300, "300股"},
                  {300, 0, "0股"}};
    for (const auto& [ordered, volume, told] : kCases) {
        const COrder order{.DealType = Lm_DEAL::Emerging,
                           .TT = Lm_TT::Emerging,
                           .ProdID = "7501.TW",
                           .Vol = ordered,
                           .ETT = true,
                           .OrderNo = "A0007"};
        EXPECT_EQ(CTradeFormatUtil::FormatVolString(order, volume), told);
    }
}

TEST_F(Records, QuantitiesAreSortedByLotsHoweverTheyAreTold)
{
    constexpr int kOrdered = 6, kFilled = 9;
    // The cases have to stay in rising order of volume, because each one is compared with the one
    // before. Sorted by the digits shown, 300 shares would come after 5 lots.
    const struct {
        const char* symbol;
        Lm_DEAL deal;
        Lm_TT type;
        int volume;
        CString told;
    } kCases[] = {{"7501.TW", Lm_DEAL::Emerging, Lm_TT::Emerging, 300, "@300"},
                  {"2330.TW", Lm_DEAL::Stock, Lm_TT::OddLot, 500, "@500"},
                  {"7501.TW", Lm_DEAL::Emerging, Lm_TT::Emerging, 1000, "1"},
                  {"7501.TW", Lm_DEAL::Emerging, Lm_TT::Emerging, 1500, "@1,500"},
                  {"2330.TW", Lm_DEAL::Stock, Lm_TT::Regular, 2000, "2"},
                  {"7501.TW", Lm_DEAL::Emerging, Lm_TT::Emerging, 5000, "5"}};
    double before = 0;
    for (const auto& [symbol, deal, type, volume, told] : kCases) {
        CAuthDataRow order;
        std::tie(order.ProdID, order.DealType, order.TT, order.Vol) = std::tuple(symbol, deal, type, volume);
        // Built here and not through Write, because the number behind the caption is needed and
        // Write returns only texts.
        const CAuthMatchReportRec row(CMatchSortRec,
                                      std::make_shared<CAuthDataRow>(order),
                                      nullptr,
                                      std::make_shared<ReportScheme>(ReportScheme::Light));
        EXPECT_EQ(row.GetItem(kOrdered)->GetCaption(), told);
        const double lots = row.GetItem(kOrdered)->GetNumber().value();
        // The exchange hands over the previous number and stores the current one for the next
        // round. The starting value of 0 makes the first case prove that its number is positive.
        EXPECT_GT(lots, std::exchange(before, lots)) << told;
        EXPECT_EQ(row.GetItem(kFilled)->GetCaption(), "");
    }
}

TEST_F(Records, AnOrderIsCancelledOnlyWhenNothingOfItWorksAnyMore)
{
    CAuthDataRow order;
    order.TT = Lm_TT::Emerging;
    order.DealType = Lm_DEAL::Emerging;
    order.ProdID = "7501.TW";
    order.ETT = true;
    order.OrderNo = "A0001";
    order.Vol = 5000;
    const CString expired = "未成交，已失效", settled = "到期结算";
    // What is left is 5,000 less the filled and the cancelled shares, so 1,000 and 2,000 leave 2
    // lots, and a cancelled 2,500 leaves "@2,500". While the order still works, the server's words
    // about expiry are not shown as its state. Once it is done they are, and the settlement text
    // even replaces the word for a filled order. A cancelled part counts as a changed quantity
    // while the order works and as a deletion afterwards.
    const std::tuple<int, int, bool, CString, CString, CString, CString> cases[] = {
        {0, 0, true, expired, "", CString(text::QueryWorking), "5"},
        {0, 2000, true, expired, CString(text::ChangeQuantity), CString(text::QueryWorking), "3"},
        {0, 2500, true, expired, CString(text::ChangeQuantity), CString(text::QueryWorking), "@2,500"},
        {1000, 2000, true, expired, CString(text::ChangeQuantity), CString(text::PartlyFilled), "2"},
        {1000, 4000, false, "", CString(text::DeleteOrder), CString(text::QueryRestCancelled), "0"},
        {0, 5000, false, expired, CString(text::DeleteOrder), expired, "0"},
        {5000, 0, false, "", "", CString(text::Filled), "0"},
        {5000, 0, false, settled, "", settled, "0"}};
    for (const auto& [filled, cancelled, isWorking, told, action, state, left] : cases) {
        order.MatchVol = filled;
        order.CancelVol = cancelled;
        order.IsWorking = isWorking;
        order.StatusDesc = told;
        const std::vector<CString> cells = Write(CMatchSortRec, order, nullptr);
        EXPECT_EQ(std::tuple(cells[4], cells[7], cells[10]), std::tuple(action, state, left));
    }
}

// A new issue before its first trade, or what nobody quotes.
TEST_F(Records, WhatHasNoPriceIsNotShownAsLost)
{
    COrder held;
    held.BS = Lm_BS::Buy;
    held.Vol = 1000;
    held.MatchAvgPrice = 50;
    for (const QueryViewInfo& view : GetPositionViews()) {
        held.TT = view.market == AccountKind::Futures ? Lm_TT::Futures : Lm_TT::Regular;
        for (const QueryColumn& column : view.columns) {
            // Only columns that depend on a price are checked. If a missing price were taken as 0,
            // these 1,000 shares bought at 50 would show a loss of 50,000.
            if (column.price == QueryColumn::Still) continue;
            EXPECT_EQ(column.read(held).text, "") << view.className << " " << CString(column.title);
        }
    }
}

TEST_F(Records, ASpreadGainsOnBothLegsAndHasTheSecondBelowIt)
{
    const CString near = "FITXN*1.TF", far = "FITXN*2.TF";
    const CStockKey& key = GetKey(near);
    GetKey(far);
    std::vector<COrder> positions(2);
    // The price is declared in the loop head and lives through both rounds, so the first legs cost
    // 20000 and 20020 and the second ones 20050 and 20070.
    for (int price = 20000; COrder & position : positions) {
        LMP_TFX_QUERYOI_REC record{
            {.TT = Lm_TT::FuturesSpread, .StockID = near, .BS = Lm_BS::Buy, .StockID2 = far, .BS2 = Lm_BS::Sell}};
        record.Qty = record.Qty2 = 1;
        record.Price = price;
        record.Price2 = price + 50;
        position.ImportFutOptQueryOIData(record);
        price += 20;
    }
    // Two positions in the same spread become one row with a volume of 2 and averages of 20010 and
    // 20060. The second leg is not a row of its own but a sub-order of the first.
    const std::vector<COrder> merged = MergePositions(positions);
    ASSERT_EQ(merged.size(), 1U);
    COrder row = merged.front();
    ASSERT_EQ(row.SubOrders.size(), 1U);
    COrder leg = row.SubOrders.front();
    EXPECT_EQ(std::tuple(row.Vol, row.MatchAvgPrice, leg.ProdID, leg.BS, leg.MatchAvgPrice),
              std::tuple(2, 20010, far, Lm_BS::Sell, 20060));
    EXPECT_FALSE(ClosePosition(leg)); // one leg alone would leave the other one open

    // The value of a point has to be known before a gain can be worked out in money. The expected
    // numbers below take it as 200.
    ASSERT_TRUE(Await([&] { return CStockMgr2::GetMoneyPerPoint(near) > 0; }));
    row.LivePrice = 20015;
    row.LivePrice2 = 20050;
    // The near leg was bought at 20010 and stands at 20015, a gain of 5. The far leg was sold at
    // 20060 and stands at 20050, a gain of 10. With 2 contracts at 200 a point that makes 6,000.
    EXPECT_EQ(GetGain(row), (5 + 10) * 2 * 200);
    row.LivePrice2 = 0; // and the server has no price for it either
    row.Position.Gain = 70;
    // With one leg unpriced, the gain of the other alone would mislead, so the gain that came with
    // the position is used.
    EXPECT_EQ(GetGain(row), 70);

    // After the close the settlement price counts, not the last one that somebody has paid.
    house::SetClock({kNow.date, (13 * 60 + 50) * 60'000}, 0);
    ASSERT_TRUE(Await(
        [&] { return COrderUtil::GetPrice(key, field::SettlementPrice) > 0 && key.GetField(field::State) == '1'; }));
    row.LivePrice2 = 0;
    // The reference price of the far leg is set to its own entry price, so that leg adds nothing.
    // What remains is the near leg at its settlement price, although LivePrice still says 20015.
    row.Position.RefPrice2 = row.Position.Price2;
    EXPECT_EQ(GetGain(row), (COrderUtil::GetPrice(key, field::SettlementPrice) - 20010) * 2 * 200);
}

TEST_F(Records, ASpreadHasTheColorOfTheSideThatItsNoticesName)
{
    // The sides go through an imported order record, as a server answer would, so the test also
    // covers how the second side of a spread reaches the order.
    const auto getColor = [](Lm_TT type, Lm_BS side, Lm_BS second) {
        LMP_QUERYORDER_RECORD record;
        record.TT = type;
        record.BS = side;
        record.BS2 = second;
        COrder order;
        order.ImportQueryResData(record);
        CXTPReportRecordItemText item("");
        CStockTradeRec::SetBSTextColor(item, order);
        return item.textColor.value();
    };
    const COLORREF bought = getColor(Lm_TT::Futures, Lm_BS::Buy, Lm_BS::None);
    // Buying and selling must have different colors, or the comparison below would prove nothing.
    // There a spread that sells its first leg and buys its second is expected in the color of a
    // purchase, so the second side decides.
    EXPECT_NE(getColor(Lm_TT::Futures, Lm_BS::Sell, Lm_BS::None), bought);
    EXPECT_EQ(getColor(Lm_TT::FuturesSpread, Lm_BS::Sell, Lm_BS::Buy), bought);
}
} // namespace
