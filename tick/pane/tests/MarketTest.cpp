// What the page shows, held against the house market.
#include "clock/Calendar.h"
#include "frame/LinkOpener.h"
#include "frame/MainFrame.h"
#include "kyStock/StockKey.h"
#include "resources/texts/Tick.h"
#include "testing/Steps.h"
#include "tick/pane/GroupStripWnd.h"
#include "tick/pane/TickTitleWnd.h"
#include "tick/testing/TickPage.h"
#include "tick/views/TickBestBuySellWnd.h"
#include "tick/views/TickQuoteWnd.h"
#include "tick/views/TickTSWnd.h"

#include <gtest/gtest.h>

namespace
{
using namespace house;

// Returns the text of the first cell with this field. The word "missing" keeps a cell that is not
// there apart from one that is there without a number.
CString FindText(const auto& cells, int field)
{
    const auto found = std::ranges::find(cells, field, [](const auto& cell) { return cell.field; });
    return found != cells.end() ? found->text : "missing";
}

// The expected numbers are worked out from the tape of the house market, the shown ones are read
// from the cells of the windows. Both depend on the same clock, which the tests set.
class TickPageOnMarket : public testing::Test
{
protected:
    CString InTitle(int field) const { return FindText(page_.GetPane().GetTitleWnd().GetCells(), field); }
    // A field window fills its cells while it paints, so it is made to paint at once. Otherwise
    // the cells could be those of an earlier state.
    CString InView(int kind, int field)
    {
        CTickFieldWnd& view = page_.Choose<CTickFieldWnd>(kind);
        view.Invalidate();
        view.UpdateWindow();
        return FindText(view.GetCells(), field);
    }
    CTickTSWnd& GetTrades() { return page_.Choose<CTickTSWnd>(tickview::Trades); }

    // The one of its kind that is traded most.
    CString FindSymbol(int type, int subType)
    {
        const auto model = page_.GetMarket().GetModel();
        // Pairs compare by the number of trades first and by the symbol next, so among equals the
        // greater symbol wins. If nothing matches, the symbol stays empty.
        std::pair<int, CString> best;
        for (const Security& each : model->GetListing().All()) {
            if (each.type == type && each.subType == subType)
                best = std::max(best, {GetDay(each.id).bar.trades, each.id});
        }
        return best.second;
    }

    // Cuts the tape of the present trading day at the present clock time. A symbol without a tape
    // gives a default DaySoFar.
    DaySoFar GetDay(const CString& symbol)
    {
        const auto model = page_.GetMarket().GetModel();
        const auto tape = model->GetTape(model->GetListing().Find(symbol), ToTradingDay(Now().date));
        return tape ? tape->Until(tape->hours->Place(Now().date, Now())) : DaySoFar();
    }

    // The expected day is taken once at the start, and the waits then run until the page has
    // caught up with it. A failed assertion leaves only this helper, not the test that called it.
    void ExpectDayOf(const CString& symbol)
    {
        const DaySoFar day = GetDay(symbol);
        ASSERT_GT(day.bar.trades, 0);
        const CTickTSWnd& trades = GetTrades();
        // The number of trades must match exactly: a lost trade and a doubled one both fail here.
        // Only after this wait can the newest row be compared.
        ASSERT_TRUE(Await([&] { return trades.GetTickCount() == day.bar.trades; })) << trades.GetTickCount();
        ASSERT_TRUE(Await([&] { return page_.GetKey().GetField(field::TotalVolume) == day.last.total; }));
        const int newest = trades.GetVisibleTicks().back();
        EXPECT_EQ(newest, day.bar.trades - 1);
        EXPECT_EQ(trades.GetCell(newest, field::Price).text, page_.GetKey().GetPriceString(day.last.price));
        EXPECT_EQ(trades.GetCell(newest, field::TotalVolume).value, day.last.total);
        // The title, the list and the quote must show the very same text for these fields, so a
        // difference in format counts as well.
        for (const int shared : std::initializer_list<int>{field::Time, field::Price, field::TotalVolume}) {
            EXPECT_EQ(InTitle(shared), trades.GetCell(newest, shared).text) << shared;
            EXPECT_EQ(InView(tickview::Quote, shared), InTitle(shared)) << shared;
        }
        EXPECT_EQ(InView(tickview::Quote, field::High), page_.GetKey().GetPriceString(day.bar.high));
        EXPECT_EQ(InView(tickview::Quote, field::Low), page_.GetKey().GetPriceString(day.bar.low));
    }

    CTickPage page_;
};

TEST_F(TickPageOnMarket, AllViewsTellTheMarketsDayForEachKindOfSymbol)
{
    // Indices and sectors have no bid and ask prices, so for them the loop ends before the order
    // book is compared.
    struct Kind {
        const char* name;
        CString symbol;
        bool hasBook;
    };
    // Warrants, emerging stocks and options are picked from the listing as the most traded of
    // their kind, which makes it likely that they have trades to compare.
    const Kind kinds[] = {
        {"stock", "2330.TW", true},
        {"fund", "0050.TW", true},
        {"warrant", FindSymbol(kTypeStock, kSubWarrant), true},
        {"emerging", FindSymbol(kTypeEmergingStock, 0), true},
        {"future", "FITX*1.TF", true},
        {"option", FindSymbol(kTypeOption, 0), true},
        {"market", "TSE.TW", false},
        {"sector", "TSE23.TW", false},
        {"hongkong", "00005.HK", true},
    };
    page_.GetProgram().LogIn("00005.HK");
    for (const auto& [name, symbol, hasBook] : kinds) {
        SCOPED_TRACE(symbol);
        page_.Open(symbol);
        // The pane is awaited too, because the symbol before may have been shown on a page of
        // another kind.
        ASSERT_TRUE(Await([&] { return page_.FindPane() && page_.GetPane().GetSymbolId() == symbol; }));
        page_.AwaitData();
        ExpectDayOf(symbol);
        page_.SavePicture(CString("tick_") + name);
        if (!hasBook) continue;
        for (const int best : std::initializer_list<int>{field::BidPrice, field::AskPrice}) {
            const CString price = page_.GetKey().GetPriceString(page_.GetKey().GetField(best));
            EXPECT_NE(price, kNoText);
            EXPECT_EQ(InView(tickview::Quote, best), price);
            EXPECT_EQ(InView(tickview::BestFive, best), price);
        }
    }
}

TEST_F(TickPageOnMarket, WhatWasTradedDuringABreakOfTheLineIsThereAfterwards)
{
    page_.Open("2330.TW");
    ExpectDayOf("2330.TW");
    page_.GetMarket().BreakLine(200);
    // Ten minutes pass on the clock right after the line is broken. Since the number of trades
    // must match afterwards, those missed meanwhile have to be fetched later.
    SetClock({CTickPage::kMorning.date, CTickPage::kMorning.millisecond + 600'000}, 0);
    ExpectDayOf("2330.TW");
}

TEST_F(TickPageOnMarket, ANewDayLeavesNothingOfTheFormer)
{
    page_.Open("2330.TW");
    ExpectDayOf("2330.TW");
    // Goes by trading days and not by dates: the day's number is raised by one and turned back
    // into a date, which passes over days without trading.
    const int tomorrow = TradingDayDate(ToTradingDay(CTickPage::kMorning.date) + 1);
    // At 8:31 the new day has begun but has no trades yet, so the list must be empty and the price
    // without a number.
    SetClock({tomorrow, (8 * 60 + 31) * 60'000}, 0);
    ASSERT_TRUE(Await([this] { return GetTrades().GetTickCount() == 0 && InTitle(field::Price) == kNoText; }));
    EXPECT_EQ(InView(tickview::Quote, field::High), kNoText);
    // The cell itself must still be in the title: it is the numbers that go, not the symbol.
    EXPECT_NE(InTitle(0), "missing");
    page_.SavePicture("tick_new_day");

    // At 9:05 there are trades again. The exact count would also show if some of the former day
    // had stayed.
    SetClock({tomorrow, (9 * 60 + 5) * 60'000}, 0);
    ExpectDayOf("2330.TW");
}

TEST_F(TickPageOnMarket, ItSaysWhyASymbolHasNoNumbers)
{
    CTickPaneWnd& pane = page_.Open("2330.TW");
    for (const auto& [symbol, notice] :
         {std::pair("9999.TW", text::SymbolUnknown), std::pair("600000.SH", text::SymbolWithoutRight)}) {
        // Goes back to a good symbol each time, so the notice and the hidden views have to come
        // from the symbol under test and not from the one before it.
        page_.Show("2330.TW");
        page_.Show(symbol);
        EXPECT_EQ(pane.GetNotice(), Format(notice, symbol));
        EXPECT_TRUE(pane.GetTitleWnd().GetCells().empty());
        EXPECT_FALSE(pane.GetView(tickview::Quote)->IsWindowVisible());
        EXPECT_FALSE(pane.GetView(tickview::Trades)->IsWindowVisible());
    }
    page_.SavePicture("tick_no_right");

    page_.Show("2323.TW"); // halted
    // A halted stock is known and permitted, so there is no notice. The title tells the reason,
    // and the fields stay in place without numbers.
    EXPECT_EQ(pane.GetNotice(), "");
    EXPECT_EQ(InTitle(field::Price), kNoText);
    EXPECT_EQ(InTitle(0), "暂停交易");
    EXPECT_EQ(InView(tickview::Quote, field::Price), kNoText);
    EXPECT_TRUE(GetTrades().GetVisibleTicks().empty());
    page_.SavePicture("tick_halted");
}

TEST_F(TickPageOnMarket, AGroupUnderTheTitleLeadsToItsSymbols)
{
    CGroupStripWnd& strip = page_.Open("2330.TW").GetGroupStrip();
    ASSERT_TRUE(Await([&] { return !strip.GetGroups().empty() && strip.IsWindowVisible(); }));
    // The key is read before the click, because the click leads away from this page.
    const CString group = strip.GetGroups().front().items.front().key;
    input::Click(strip, strip.GetGroupRect(0).CenterPoint());
    ASSERT_TRUE(Await([this] { return !page_.FindPane(); }));
    // The page that was opened must carry the key of the group at the end of its context.
    EXPECT_TRUE(page_.GetFrame().GetLinks().AppendPageContext("page://x").ends_with(group));
}
} // namespace
