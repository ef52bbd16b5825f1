/*
 * Runs the odd-lot views of the tick page against a made feed and checks what their cells, lists
 * and pixels show. Some tests open a whole page and choose a view on it. Others hold one window
 * alone, set quote fields on its feed, and call Show so that the window takes up the symbol with
 * them. Expectations read either the cells a window has laid out or the values it gives for a
 * field, and most tests also save a picture. The last test checks digit grouping without a window.
 */
#include "draw/ColorSet.h"
#include "frame/MainFrame.h"
#include "kyStock/StockKey.h"
#include "pages/Doc.h"
#include "testing/Steps.h"
#include "tick/oddlots/TickOddQuoteWnd.h"
#include "tick/oddlots/TickTSOddWnd.h"
#include "tick/testing/LoneView.h"
#include "tick/testing/TickPage.h"
#include "ui/DC.h"

#include <gtest/gtest.h>

namespace
{
TEST(OddLots, HaveAQuoteAndABookOfTheirOwn)
{
    CTickPage page;
    page.Open("2330.TW");
    auto& quote = page.Choose<CTickOddQuoteWnd>(tickview::OddLotQuote);
    const auto getText = [&](int field) {
        CString text;
        quote.GetFieldValueText(field, text);
        return text;
    };
    // Each of these must have a text other than the one for a missing value, so the odd-lot fields
    // really arrive on the page.
    for (const IntField field : {field::OddPrice, field::OddTotalVolume, field::OddBidPrice, field::OddAskVolume})
        EXPECT_NE(getText(field), kNoText) << int{field};
    // The cell is looked up by its field, not its place, so a new layout does not break the test.
    // Its text must equal what the window gives for the same field.
    const auto price = std::ranges::find(quote.GetCells(), int{field::OddAskPrice}, &CTickFieldWnd::Cell::field);
    ASSERT_NE(price, quote.GetCells().end());
    EXPECT_EQ(price->text, getText(field::OddAskPrice));
    page.SavePicture("odd-lot-quote");
}

TEST(OddLots, KeepTheirFieldsWholeWhereTwoColumnsHaveNoRoom)
{
    FeedSymbol stock = MakeStock("2330.TW", "台積電");
    stock.oddTradeTimes = {9101330, -1, -1, -1};
    CLoneView<CTickOddQuoteWnd> view({std::move(stock)});
    view.market.feed.SetQuote("2330.TW", {{field::TradingDate, 20261228}, {field::OddPrice, 100'050}});
    view.Show("2330.TW");
    // Pairs of window width and expected columns: 300 pixels hold two, 180 only one.
    for (const auto& [width, columns] : {std::pair{300, 2}, {180, 1}}) {
        view.MoveWindow({0, 0, width, 600});
        view.UpdateWindow();
        input::SavePicture(view, "odd-lot-quote-" + std::to_string(width));
        const std::vector<CTickFieldWnd::Cell>& cells = view.GetCells();
        ASSERT_FALSE(cells.empty());
        const int top = cells.front().rect.top;
        // Cells in one row share their top edge, so counting those level with the first cell gives
        // the number of columns.
        EXPECT_EQ(std::ranges::count(cells, top, [](const auto& cell) { return cell.rect.top; }), columns) << width;
    }
}

TEST(OddLots, AreListedWithTheirTrialMatches)
{
    // The time is in milliseconds: 14 hours 40 minutes are 880 minutes, times 60,000 is
    // 52,800,000.
    CTickPage page({CTickPage::kMorning.date, (14 * 60 + 40) * 60'000});
    page.Open("2330.TW");
    auto& list = page.Choose<CTickTSOddWnd>(tickview::OddLotTrades);
    EXPECT_TRUE(Await([&] { return list.GetTickCount() > 100; }));
    EXPECT_EQ(list.GetColumns().size(), 7U);
    // Listed times are in seconds. The last tick must come before 50,400, which is 14:00, while
    // the index one past it answers 52,200, which is 14:30.
    EXPECT_LT(list.GetTickValue(list.GetTickCount() - 1, field::Time), 14 * 3600);
    EXPECT_EQ(list.GetTickValue(list.GetTickCount(), field::Time), 14 * 3600 + 30 * 60); // stands below the list
    page.SavePicture("odd-lot-trades");

    CkyDoc& document = *page.GetFrame().GetActiveChildDocument();
    // Cleared first, so that any level found after the click comes from the click.
    document.SetModifiedLevel(ModifiedLevel::None);
    const CWnd& button = *list.GetDlgItem(CTickTSOddWnd::kTrials.value);
    input::Click(button, button.GetClientRect().CenterPoint());
    EXPECT_TRUE(page.GetPane().GetModeData()->oddTSSimulate);
    EXPECT_NE(document.GetModifiedLevel(), ModifiedLevel::None) << "the page keeps his choice";
    EXPECT_EQ(list.GetColumns().size(), 6U);
    // The trial list fills only after the switch, so the test waits instead of reading the count
    // at once.
    EXPECT_TRUE(Await([&] { return list.GetTickCount() > 0; }));
    page.SavePicture("odd-lot-trials");
}

TEST(OddLots, StandBesideWhatWasTradedAfterTheClose)
{
    CLoneView<CTickOddLotTradeWnd> view({MakeStock("2330.TW", "台積電")}, {300, 200});
    view.market.feed.SetQuote("2330.TW",
                              {{field::OddPrice, 10'050},
                               {field::OddReferencePrice, 10'000},
                               {field::OddShares, 1234},
                               {field::AfterHoursVolume, 56}});
    view.Show("2330.TW");
    // Reads the text from the laid out cells. A field without a cell gives an empty string, so the
    // lookup never reads past the end.
    const auto getText = [&](int field) {
        const auto cell = std::ranges::find(view.GetCells(), field, &CTickFieldWnd::Cell::field);
        return cell == view.GetCells().end() ? CString() : cell->text;
    };
    // Prices are fed in hundredths: 10,050 shows as 100.50.
    EXPECT_EQ(getText(field::OddPrice), "100.50");
    EXPECT_EQ(getText(field::OddShares), "1,234");
    EXPECT_EQ(getText(field::AfterHoursVolume), "56");
    EXPECT_EQ(getText(field::OddBid), kNoText);
    input::SavePicture(view, "odd-lot-last-trade");
}

// The price itself lies below the reference.
TEST(OddLots, AnArrowTellsWhereADelayedMatchWouldGo)
{
    FeedSymbol stock = MakeStock("2330.TW", "台積電");
    stock.oddTradeTimes = {9101330, -1, -1, -1};
    CLoneView<CTickOddQuoteWnd> view({std::move(stock)}, {500, 600});
    // Feeds one trial price, shows the symbol again and searches every pixel of that price's cell
    // for the rise colour. A missing cell counts as no arrow.
    const auto hasArrow = [&view](int price) {
        view.market.feed.SetQuote("2330.TW",
                                  {{field::OddTrialPrice, price},
                                   {field::OddReferencePrice, 10'000},
                                   {field::OddState, '0'},
                                   {field::OddMatchDelayed, '2'}});
        view.Show("2330.TW");
        const auto cell = std::ranges::find(view.GetCells(), int{field::OddTrialPrice}, &CTickFieldWnd::Cell::field);
        if (cell == view.GetCells().end()) return false;
        const CClientDC dc(view);
        for (int x = cell->rect.left; x < cell->rect.right; ++x)
            for (int y = cell->rect.top; y < cell->rect.bottom; ++y)
                if (dc.GetPixel({x, y}) == view.GetColor(color::Rise)) return true;
        return false;
    };
    EXPECT_FALSE(hasArrow(kNoInt));
    // 9,900 is under the reference of 10,000, so a pixel in the rise colour is taken for the arrow
    // and not for the digits.
    EXPECT_TRUE(hasArrow(9'900));
}

TEST(OddLots, GroupTheirDigitsByThree)
{
    // The sign takes no part in the grouping, so -123456 gets one comma and none after the minus.
    // Digits behind the decimal point stay as they are.
    for (const auto& [plain, grouped] : {std::pair{"123", "123"},
                                         {"1234", "1,234"},
                                         {"1234567", "1,234,567"},
                                         {"-123456", "-123,456"},
                                         {"1234567.5", "1,234,567.5"}})
        EXPECT_EQ(GroupDigits(plain), grouped);
}
} // namespace
