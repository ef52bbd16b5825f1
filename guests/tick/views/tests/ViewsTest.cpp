/*
 * Tests the trade list, the book, the quote view and their cell helpers on pages with a simulated
 * feed. TickTrades tells its own trades and waits until the key has them, so that each check sees
 * a known count. Order tests set COrderTaker::onOrder, act on a view or call the order function,
 * and clear it again. Layout tests resize a view, let it settle and look up its cells by field, as
 * the rectangles are new after each layout.
 */
#include "RvProxy/testing/TestFeed.h"
#include "frame/FramePart.h"
#include "frame/MainFrame.h"
#include "kyStock/StockKey.h"
#include "panes/QuickOrder.h"
#include "testing/Steps.h"
#include "tick/testing/LoneView.h"
#include "tick/testing/TickPage.h"
#include "tick/views/Cells.h"
#include "tick/views/TickBestBuySellWnd.h"
#include "tick/views/TickQuoteWnd.h"
#include "tick/views/TickTSWnd.h"
#include "ui/Bitmap.h"
#include "ui/DC.h"

#include <gtest/gtest.h>

namespace
{
// Takes prices as an order window does, which may ask him something first.
class COrderTaker : public CFramePart
{
public:
    explicit COrderTaker(CMainFrame&) { On(WM_QUICKORDER, &COrderTaker::Take); }

    // Shared by all the tests. The functions put here refer to locals of a test, so each test must
    // empty it before it ends.
    static inline std::function<void(const QuoteOffer&)> onOrder;

private:
    bool Take(const QuoteOffer& offer)
    {
        // Only offers to fill in an order are passed on, but while a function is set every offer
        // is answered as taken.
        if (onOrder && offer.use == QuickOrder::Fill) onOrder(offer);
        return onOrder != nullptr;
    }
};
const FramePart<COrderTaker> record;

constexpr int kOpening = 9 * 3600;

// A stock whose trades the test tells.
class TickTrades : public testing::Test
{
protected:
    TickTrades()
    {
        // The symbol and its reference price have to be in the feed before the page opens it.
        feed_->symbols = {MakeStock("1101.TW", "台磐")};
        feed_->SetQuote("1101.TW", {{field::ReferencePrice, 10'000}});
        page_.Open("1101.TW");
    }

    void Tell(const Ticks& trades)
    {
        // New trades go in at count_, right behind those already told, so the count has to be
        // raised with each batch before the wait compares it.
        feed_->GetReceiver().OnTicks("1101.TW", tick::Trades, count_, trades);
        count_ += trades.GetCount();
        ASSERT_TRUE(Await([this] { return page_.GetKey().GetTickCurrentIndex(tick::Trades) == count_; }));
    }
    void AddTrades(int count)
    {
        Ticks trades;
        // Ten trades share each second, so times never fall and many are equal: trade 25 is 2
        // seconds after the opening.
        for (int index = count_; index < count_ + count; ++index)
            trades.Add({{field::Time, kOpening + index / 10}, {field::Price, 10'000}, {field::Volume, 1}});
        Tell(trades);
    }

    // Declared before the page, which is built with it.
    const std::shared_ptr<TestFeed> feed_ = std::make_shared<TestFeed>();
    CTickPage page_{CTickPage::kMorning, feed_};
    int count_ = 0;
};

TEST_F(TickTrades, TheListFollowsTheNewestOnlyForWhoeverLooksAtIt)
{
    CTickTSWnd& list = page_.Choose<CTickTSWnd>(tickview::Trades);
    AddTrades(100'000);
    // The first round expects the newest at the bottom, as the pane starts; the click at its end
    // turns the order for the second.
    for (const bool isNewestAtTop : {false, true}) {
        const auto newest = [&] {
            return isNewestAtTop ? list.GetVisibleTicks().front() : list.GetVisibleTicks().back();
        };
        // The wheel has to turn towards the older trades, which lie above in the first round and
        // below in the second.
        const int away = isNewestAtTop ? -1 : 1;
        AddTrades(3);
        EXPECT_EQ(newest(), count_ - 1);
        EXPECT_EQ(std::ssize(list.GetVisibleTicks()), list.GetVisibleRowCount());

        input::Wheel(list, {10, 10}, away);
        const std::vector<int> seen = list.GetVisibleTicks();
        EXPECT_LT(newest(), count_ - 1);
        AddTrades(3);
        // The indexes are compared, so the same trades must still be in sight although three more
        // have come.
        EXPECT_EQ(list.GetVisibleTicks(), seen);

        SendMessage(list.GetSafeHwnd(), WM_VSCROLL(isNewestAtTop ? SB_BOTTOM : SB_TOP, 0));
        EXPECT_EQ(std::ranges::min(list.GetVisibleTicks()), 0);
        // Going back to the end of the newest must make the list follow again, which the next
        // trade shows.
        SendMessage(list.GetSafeHwnd(), WM_VSCROLL(isNewestAtTop ? SB_TOP : SB_BOTTOM, 0));
        AddTrades(1);
        EXPECT_EQ(newest(), count_ - 1);

        const CWnd& button = *list.GetDlgItem(CTickTSWnd::kSortButton.value);
        input::Click(button, button.GetClientRect().CenterPoint());
        EXPECT_NE(page_.GetPane().GetModeData()->latestAtTop, isNewestAtTop);
    }

    list.OnInspectIndex(500);
    EXPECT_EQ(std::ranges::count(list.GetVisibleTicks(), 500), 1);
}

// The volumes double from step to step, so each sum tells which trades are in it. At minute 16 the
// 1 of the opening has gone and the 2 of minute 1 remains, which gives 2 + 8 = 10 outside. The 4
// has no side and counts in neither sum. By minute 90 only the last 32 is left.
TEST_F(TickTrades, InsideAndOutsideVolumeIsOfTheLastSixteenMinutes)
{
    struct Step {
        int minute; // after the opening
        int side;
        int volume;
        InOut rolling;
    };
    constexpr Step kSteps[] = {
        {0, '1', 1, {1, 0}},
        {1, '2', 2, {1, 2}},
        {15, '0', 4, {1, 2}},
        {16, '2', 8, {0, 10}},
        {16, '1', 16, {16, 10}},
        {90, '1', 32, {32, 0}},
    };
    CInOutVolumes volumes;
    for (const auto& [minute, side, volume, rolling] : kSteps) {
        Ticks trade;
        trade.Add({{field::Time, kOpening + minute * 60},
                   {field::Price, 10'000},
                   {field::Volume, volume},
                   {field::Side, side}});
        Tell(trade);
        EXPECT_EQ(volumes.GetInOutValues(page_.GetKey()).rolling, rolling) << minute;
    }
}

TEST_F(TickTrades, ADoubleClickOrdersAtThePriceThatHeSeesAtItsFirstPress)
{
    const auto quote = [this](int price) {
        feed_->SetQuote("1101.TW", {{field::AskPrice, price}});
        EXPECT_TRUE(Await([&] { return page_.GetKey().GetField(field::AskPrice) == price; }));
    };
    auto& book = page_.Choose<CTickBestBuySellExWnd2>(tickview::BestFive);
    quote(10'050);
    book.Invalidate();
    // Paints at once, so that 100.50 is the price last seen.
    book.UpdateWindow();
    const CRect cell = std::ranges::find(book.GetCells(), int{field::AskPrice}, &CTickFieldWnd::Cell::field)->rect;
    std::vector<double> prices;
    COrderTaker::onOrder = [&](const QuoteOffer& offer) { prices.push_back(offer.price); };
    book.ShowWindow(false); // nothing is painted any more
    quote(10'100);
    // The price is already 101 here and 101.50 at the second press, but neither was painted. The
    // one order expected is at 100.5.
    SendMessage(book.GetSafeHwnd(), WM_LBUTTONDOWN(Keys{}, cell.CenterPoint()));
    quote(10'150);
    SendMessage(book.GetSafeHwnd(), WM_LBUTTONDBLCLK(Keys{}, cell.CenterPoint()));
    COrderTaker::onOrder = {};
    EXPECT_EQ(prices, std::vector{100.5});
}

// The last price is 10000 and the trial price 10500; in this state an offer for the price field
// must carry the second.
TEST_F(TickTrades, AnOrderInAnAuctionGetsThePriceOfTheTrialMatch)
{
    const Fields quote = {
        {field::State, '4'}, {field::Price, 10'000}, {field::TrialTime, kOpening - 60}, {field::TrialPrice, 10'500}};
    feed_->GetReceiver().OnQuote("1101.TW", quote);
    const CStockKey& key = page_.GetKey();
    ASSERT_TRUE(Await([&] { return key.GetField(field::TrialPrice) == 10'500; }));
    double price = 0;
    COrderTaker::onOrder = [&](const QuoteOffer& offer) { price = offer.price; };
    EXPECT_TRUE(QuickOrderFromQuote(page_.GetPane(), key, field::Price, QuickOrder::Fill));
    COrderTaker::onOrder = {};
    EXPECT_EQ(price, ToDouble(key.GetPriceString(10'500)));
}

TEST(TickBestFive, AButtonPutsTheAsksAboveOrBesideTheBids)
{
    CTickPage page;
    page.Open("2330.TW");
    auto& book = page.Choose<CTickBestBuySellExWnd2>(tickview::BestFive);
    const auto find = [&](int field) {
        return std::ranges::find(book.GetCells(), field, &CTickFieldWnd::Cell::field)->rect;
    };
    // The asks end where the bids begin or higher; after the click both start at the same height,
    // with the bids at the left.
    EXPECT_LE(find(field::AskPrice).bottom, find(field::BidPrice).top);
    EXPECT_EQ(book.HitTest(find(field::AskPrice).CenterPoint())->field, field::AskPrice);

    const CWnd& button = *book.GetDlgItem(CTickBestBuySellExWnd2::kArrangement.value);
    input::Click(button, button.GetClientRect().CenterPoint());
    // Paints before the cells are looked up again.
    book.UpdateWindow();
    EXPECT_EQ(find(field::AskPrice).top, find(field::BidPrice).top);
    EXPECT_LE(find(field::BidPrice).right, find(field::AskPrice).left);
}

TEST(TickQuote, AMarketIsCountedWithOrWithoutWarrants)
{
    CTickPage page;
    page.Open("TSE.TW");
    auto& quote = page.Choose<CTickQuoteWnd>(tickview::Quote);
    // Chooses a scope by its button and waits for a figure above 0, as the numbers of a scope may
    // come later than the click.
    const auto getVolume = [&](ControlId<CKYTwoStateTextBtn> scope) {
        const CWnd& button = *quote.GetDlgItem(scope.value);
        input::Click(button, button.GetClientRect().CenterPoint());
        CString text;
        EXPECT_TRUE(Await([&] { return quote.GetFieldValueText(field::BidOrderVolume, text) > 0; }));
        return quote.GetFieldValueText(field::BidOrderVolume, text);
    };
    const int whole = getVolume(CScopeButtons::kWholeMarket);
    EXPECT_EQ(whole, page.GetKey().GetField(field::BidOrderVolume));
    // The whole market was read first, and leaving out the warrants must make the figure smaller.
    EXPECT_LT(getVolume(CScopeButtons::kNoWarrants), whole);
    CString traded;
    EXPECT_LT(quote.GetFieldValueText(field::TradedVolume, traded), page.GetKey().GetField(field::TradedVolume));
    EXPECT_NE(traded, kNoText);
}

TEST(TickQuote, KeepsThePriceWholeWhereTwoColumnsHaveNoRoom)
{
    constexpr int kRoomForAnIndex = 110;
    CTickPage page;
    page.Open("TSE.TW");
    auto& quote = page.Choose<CTickQuoteWnd>(tickview::Quote);
    for (const auto& [width, columns] : {std::pair{500, 2}, {200, 1}}) {
        quote.MoveWindow({0, 0, width, 400});
        input::Settle();
        const std::vector<CTickFieldWnd::Cell>& cells = quote.GetCells();
        const auto price = std::ranges::find(cells, int{field::Price}, &CTickFieldWnd::Cell::field);
        ASSERT_NE(price, cells.end());
        EXPECT_GT(price->rect.Width(), kRoomForAnIndex);
        // Cells with the same top as the price are the columns of its row: two at a width of 500,
        // one at 200.
        EXPECT_EQ(std::ranges::count(cells, price->rect.top, [](const auto& cell) { return cell.rect.top; }), columns);
    }
}

TEST(TickQuote, TheBestPricesHaveRoomBeforeTheFiguresAboveThem)
{
    CTickPage page;
    page.Open("2330.TW");
    auto& quote = page.Choose<CTickQuoteWnd>(tickview::Quote);
    const int row = quote.GetRowHeight(), least = 3 * row + 4; // the price, the heading of the best ones, and these
    // Lowers the view by half a row each time. With rows of 20 the least is 64, so a height of 70
    // must still show the best prices and one of 60 must not, while the price itself is there at
    // both.
    for (int height = 25 * row; height > row; height -= row / 2) {
        quote.MoveWindow({0, 0, 400, height});
        input::Settle();
        const auto count = [&](int field) {
            return std::ranges::count(quote.GetCells(), field, &CTickFieldWnd::Cell::field);
        };
        EXPECT_EQ(count(field::Price), 1) << height;
        for (const int field : {field::BidPrice, field::AskPrice, field::TotalBidVolume}) // the sum is in the heading
            EXPECT_EQ(count(field), height >= least) << field << " in " << height;
    }
}

TEST(TickQuote, TheBestPricesFollowTheFiguresWhereABarHasNoRoom)
{
    CTickPage page;
    page.Open("2330.TW");
    auto& quote = page.Choose<CTickQuoteWnd>(tickview::Quote);
    const int row = quote.GetRowHeight();
    for (const auto& [width, between] : {std::pair{400, 2}, {100, 1}}) { // the bar and the heading
        quote.MoveWindow({0, 0, width, 25 * row});
        input::Settle();
        const auto getTop = [&](int field) {
            const auto cell = std::ranges::find(quote.GetCells(), field, &CTickFieldWnd::Cell::field);
            return cell == quote.GetCells().end() ? -1 : cell->rect.top;
        };
        // Gives the rows between the two cells: tops of 100 and 160 with rows of 20 give 60 / 20 -
        // 1 = 2. The narrow view has only the heading there.
        EXPECT_EQ((getTop(field::BidPrice) - getTop(field::EstimatedVolume)) / row - 1, between) << width;
    }
}

TEST(TickQuote, ShowsTheCountsOfAMarketWhereTheOtherColumnCanSpareTheRoom)
{
    constexpr int kRoomForCounts = 55; // "1234/5"
    CTickPage page;
    page.Open("TSE.TW");
    auto& quote = page.Choose<CTickQuoteWnd>(tickview::Quote);
    quote.MoveWindow({0, 0, 305, 400});
    input::Settle();
    const auto find = [&](int field) {
        const auto cell = std::ranges::find(quote.GetCells(), field, &CTickFieldWnd::Cell::field);
        // A missing cell gives an empty rectangle, whose width of 0 fails the checks below.
        return cell == quote.GetCells().end() ? CRect() : cell->rect;
    };
    EXPECT_GT(find(field::RisingIssues).Width(), kRoomForCounts);
    EXPECT_GT(find(field::TradedVolume).Width(), 0) << "at its right";
}

TEST(TickQuote, ABookHasRoomForItsSumsAfterThatOfAnotherSymbolHadNone)
{
    CLoneView<CTickQuoteWnd> view({MakeStock("1101.TW", "台磐"), MakeStock("2330.TW", "台積電")}, {220, 600});
    // The same view shows both books in turn. The huge volume of the first leaves no room for the
    // sums, and the small one of the second must bring them back, so nothing of the first fit may
    // linger.
    for (const auto& [symbol, volume, hasSums] : {std::tuple{"2330.TW", 123'456'789, 0}, {"1101.TW", 12, 1}}) {
        view.market.feed.SetQuote(symbol,
                                  {{field::BidPrice, 10'000},
                                   {field::BidVolume, volume},
                                   {field::TotalBidVolume, volume},
                                   {field::TotalAskVolume, 0}});
        view.Show(symbol);
        EXPECT_EQ(std::ranges::count(view.GetCells(), int{field::TotalBidVolume}, &CTickFieldWnd::Cell::field),
                  hasSums);
    }
}

TEST(TickQuote, APriceBecomesAnOrderAlsoWhenItsSymbolGoesMeanwhile)
{
    CTickPage page;
    page.Open("2330.TW");
    auto& book = page.Choose<CTickBestBuySellExWnd2>(tickview::BestFive);
    const CRect price = std::ranges::find(book.GetCells(), int{field::AskPrice}, &CTickFieldWnd::Cell::field)->rect;
    int orders = 0;
    COrderTaker::onOrder = [&](const QuoteOffer&) {
        ++orders;
        // The symbol goes while the view is still handling the double click, so its key is gone
        // before the call returns.
        page.GetPane().SetSymbol("NONE.TW");
        EXPECT_FALSE(page.GetPane().GetStockKey());
    };
    input::DoubleClick(book, price.CenterPoint());
    COrderTaker::onOrder = {};
    EXPECT_EQ(orders, 1);
}

TEST(TickCells, ColumnsBecomeAsAlikeAsTheRoomAllows)
{
    // The widths start at 10, 60 and 20 with a least gap of 10. They need 110 with their gaps, so
    // a room of 100 leaves them as they are. In 140 the narrow ones grow to 30, as 120 and two
    // gaps of 10 fill it. In 240 all reach 60, and the 60 left over widen the gaps to 30.
    const std::tuple<int, std::vector<int>, int> cases[] = {
        {100, {10, 60, 20}, 10},
        {140, {30, 60, 30}, 10},
        {240, {60, 60, 60}, 30},
    };
    for (const auto& [room, fitted, gap] : cases) {
        std::vector<int> widths = {10, 60, 20};
        EXPECT_EQ(FitColumns(room, widths, 10), gap) << room;
        EXPECT_EQ(widths, fitted) << room;
    }
}

// Compares the pictures as files. In a place 40 wide these numbers, also with a sign, a percent or
// brackets, must look just like three dots, while a symbol's id may be shown in part.
TEST(TickCells, PartOfANumberIsNeverShown)
{
    const CFontRef font(CFont({.face = "Verdana", .height = -14}));
    const auto draw = [&font](std::string_view text) {
        constexpr CRect kPlace{0, 0, 40, 20};
        CMemDC dc(kPlace.Size());
        DrawCellText(dc, font, text, kPlace, RGB(255, 0, 0));
        return CBitmap(dc, kPlace).ToFile("BMP");
    };
    for (const char* const number : {"20.400", "-10.25%", "(12345)"})
        EXPECT_EQ(draw(number), draw("...")) << number;
    EXPECT_NE(draw("00005.HK"), draw("..."));
}
} // namespace
