/*
 * Drives a quote grid from a scripted feed and checks what it paints, reads back and reports to
 * its host. The fixture logs a test program in on that feed. Show() then builds a host with the
 * wanted lines and fields, waits for the first quotes and empties the record of painted cells.
 * After that a test pushes quotes through feed_ or input into the grid. Effects of quotes arrive
 * later, so they are awaited, while effects of input are read once the windows have settled.
 */
#include "RvProxy/testing/TestFeed.h"
#include "base/SysParam.h"
#include "frame/MainFrame.h"
#include "kyZelkSymbolAlertMgr/SymbolAlertMgr.h"
#include "pages/Doc.h"
#include "quote/BackProcDlg.h"
#include "quote/tests/GridHost.h"
#include "resources/dialogs/Program.h"
#include "testing/Steps.h"
#include "testing/TestProgram.h"

#include <set>

namespace
{
// Prices are whole numbers in hundredths, so 10100 is shown as "101.00". All symbols start from
// the same quote, and a difference between two rows therefore comes from what a test has sent.
std::shared_ptr<TestFeed> MakeFeed()
{
    const auto feed = std::make_shared<TestFeed>();
    feed->symbols = {MakeStock("1101.TW", "台磐"),
                     MakeStock("2330.TW", "晨曜電"),
                     MakeStock("2603.TW", "長岳"),
                     MakeStock("030001.TW", "晨曜購01")};
    // back() means the warrant, so it has to stay the last in the list. Its strike of 90.00
    // against an underlying at 101.00 gives the 11.00 that a later test expects.
    feed->symbols.back().subType = kSubWarrant;
    feed->symbols.back().underlying = "2330.TW";
    feed->symbols.back().facts = {
        {field::WarrantKind, 'C'}, {field::StrikePrice, 9000}, {field::LastTradingDate, 20271231}};
    for (const FeedSymbol& symbol : feed->symbols) {
        feed->SetQuote(symbol.id,
                       {{field::ReferencePrice, 10000},
                        {field::LimitUp, 11000},
                        {field::LimitDown, 9000},
                        {field::Open, 10000},
                        {field::High, 10500},
                        {field::Low, 9800},
                        {field::Price, 10100},
                        {field::PriceBefore, 10050},
                        {field::TotalVolume, 500},
                        {field::State, '0'}});
    }
    return feed;
}

class QuoteGrid : public testing::Test
{
protected:
    using Cells = std::set<std::pair<int, int>>;

    QuoteGrid()
    {
        program_.LogIn("2330.TW");
        program_.GetFrame().OpenLink(kModuleStartLink); // the home page has subscriptions of its own
    }

    // With the quote of its last line, and painted.
    GridHost& Show(const std::vector<CString>& lines, const CString& fields)
    {
        // A second call replaces the former host, which makes references from an earlier Show()
        // invalid.
        host_.emplace(lines, fields);
        const int last = static_cast<int>(lines.size()) - 1;
        // Only the last line is awaited. Its symbol must therefore be one that the feed quotes,
        // and a test that needs another line's value, or an underlying's, has to wait for that
        // itself.
        EXPECT_TRUE(Await([&] {
            const CQuoteFieldItem& item = *host_->engine.FindItem(last);
            return item.GetKey().IsQuoteValid() && host_->engine.GetFieldString(last, field::Price) != kNoText &&
                   !item.IsChanged();
        }));
        host_->FitColumns();
        input::Settle();
        // Emptied only after the columns are fitted and painted, so that the record holds nothing
        // but what the test causes.
        host_->grid.drawn.clear();
        return *host_;
    }
    // The set drops repeats and order: a cell painted five times counts once.
    Cells GetDrawn() const { return {host_->grid.drawn.begin(), host_->grid.drawn.end()}; }
    COLORREF GetGround(int line, int column) const
    {
        // Two pixels from the right edge and one below the top, a spot meant to show the cell's
        // ground and not its text.
        const CRect cell = host_->grid.GetCellRect(line, column);
        return input::PixelOf(host_->grid, {cell.right - 2, cell.top + 1});
    }

    // Members are built in this order and destroyed in reverse. The feed must exist before the
    // program that takes it, and the host goes before the program it runs in.
    const std::shared_ptr<TestFeed> feed_ = MakeFeed();
    CTestProgram program_{feed_};
    std::optional<GridHost> host_;
};

TEST_F(QuoteGrid, DrawsOnlyWhatChangedLightsItUpAndPutsItOut)
{
    GridHost& host = Show({"1101.TW", "2330.TW", "2603.TW"}, "2,48,78,7,52");
    const COLORREF ground = host.colors.GetColor(color::Ground);
    EXPECT_EQ(host.engine.FindCell(1, field::Price)->cueTime, 0) << "a first quote is no change";

    // A slow machine may miss a short light, so the price goes on until one was seen.
    const auto awaitLight = [&](int first, int step) {
        int price = first;
        COLORREF seen = ground;
        EXPECT_TRUE(Await([&] {
            // True while the price sent has not arrived or its light is already out. In the first
            // case the same price is sent again, in the second the next one, because an equal
            // price would light nothing.
            if (host.engine.FindCell(1, field::Price)->value != price || !host.engine.FindItem(1)->IsChanged()) {
                if (host.engine.FindCell(1, field::Price)->value == price) price += step;
                feed_->SetQuote("2330.TW", {{field::Price, price}});
            }
            // The pixel is kept in the same step that tests it, since a second reading could find
            // the light already out.
            return (seen = GetGround(1, 1)) != ground;
        }));
        // The next light must start from a dark cell, or its color could be mistaken for what is
        // left of this one.
        EXPECT_TRUE(Await([&] { return GetGround(1, 1) == ground && !host.engine.FindItem(1)->IsChanged(); }));
        return seen;
    };
    const COLORREF up = awaitLight(10200, 1);
    EXPECT_GT(GetRValue(up), GetGValue(up));
    // 100.90 is still above the reference price of 100.00, yet the light must be green: it follows
    // the step from the last price and not the day's change.
    const COLORREF down = awaitLight(10090, -1);
    EXPECT_GT(GetGValue(down), GetRValue(down));
    // Holds everything painted since Show(), over all the lights. The other rows and the other
    // three columns of this row must not appear.
    EXPECT_EQ(GetDrawn(), (Cells{{1, field::Price}, {1, field::Change}}));
}

TEST_F(QuoteGrid, LightsNoColumnThatIsTooNarrowForItsValue)
{
    GridHost& host = Show({"1101.TW", "2330.TW", "2603.TW"}, "2,48");
    // Twelve pixels cannot hold "102.00".
    host.grid.SetColumnWidth(1, 12);
    input::Settle();
    host.grid.drawn.clear();
    feed_->SetQuote("2330.TW", {{field::Price, 10200}});
    // The painting has to be awaited first. Without it the ground would also be found unlit
    // because the quote had not yet come.
    EXPECT_TRUE(Await([&] { return GetDrawn().contains({1, field::Price}); }));
    EXPECT_EQ(GetGround(1, 1), host.colors.GetColor(color::Ground));
}

TEST_F(QuoteGrid, DrawsAgainWhatHangsOnAnotherValue)
{
    GridHost& host = Show({"1101.TW", "030001.TW"}, "2,48,268,161,7");
    // Show() waited for the warrant's own price, but this value comes from the quote of 2330.TW,
    // which has no row here and may arrive later.
    ASSERT_TRUE(Await([&] { return host.engine.GetFieldString(1, field::UnderlyingPrice) == "101.00"; }));
    // Returns whether the cell was painted after the quote was sent. The record is emptied first,
    // or an earlier painting would satisfy the wait.
    const auto awaitDrawn = [&](const CString& symbol, const Fields& changed, int line, int field) {
        host.grid.drawn.clear();
        feed_->SetQuote(symbol, changed);
        return Await([&] { return GetDrawn().contains({line, field}); });
    };
    EXPECT_TRUE(awaitDrawn("2330.TW", {{field::Price, 10400}}, 1, field::UnderlyingPrice));
    EXPECT_TRUE(awaitDrawn("1101.TW", {{field::Price, 10900}}, 1, field::ChangeBar)) << "the bars' scale grew";
    EXPECT_TRUE(awaitDrawn("1101.TW", {{field::State, '2'}}, 0, field::Name)) << "its badge";
    EXPECT_TRUE(awaitDrawn("1101.TW", {{field::ReferencePrice, 9900}}, 0, field::Open)) << "its color";
    // Open was painted again for its color alone. Its value stayed the same, so it must not count
    // as changed and light up.
    EXPECT_EQ(host.engine.FindCell(0, field::Open)->cueTime, 0);
    EXPECT_EQ(host.engine.GetChangeSet().Lookup(field::Price), "101.00");

    // 2330.TW is subscribed without a row of its own, for the warrant's sake.
    EXPECT_EQ(Join(feed_->GetSubscribed(), " "), "030001.TW 1101.TW 2330.TW");
    // Clearing must give up the underlying's subscription as well as those of the rows.
    host.engine.Clear();
    EXPECT_TRUE(Await([&] { return feed_->GetSubscribed().empty(); }));
}

TEST_F(QuoteGrid, ReckonsAWarrantInEachOfItsRows)
{
    GridHost& host = Show({"030001.TW", "1101.TW", "030001.TW"}, "2,48,114");
    const auto reads = [&](const char* value) {
        return Await([&] {
            return host.engine.GetFieldString(0, field::IntrinsicValue) == value &&
                   host.engine.GetFieldString(2, field::IntrinsicValue) == value;
        });
    };
    EXPECT_TRUE(reads("11.00"));
    feed_->SetQuote("2330.TW", {{field::Price, 10400}});
    // 104.00 less the strike of 90.00.
    EXPECT_TRUE(reads("14.00"));
}

TEST_F(QuoteGrid, FollowsSymbolsThatComeAndGoAndANewDay)
{
    GridHost& host = Show({"7777.TW", "1101.TW", "2330.TW"}, "2,48");
    const auto reads = [&](int item, const char* name, const char* price) {
        return Await([&] {
            return host.engine.GetFieldString(item, field::Name) == name &&
                   host.engine.GetFieldString(item, field::Price) == price;
        });
    };
    // A symbol that the feed does not know shows its id as its name and no price.
    EXPECT_TRUE(reads(0, "7777.TW", "--"));
    // The quote is sent before the symbol is announced. Once the symbol is known, both its name
    // and the price of 25.00 must show.
    feed_->SetQuote("7777.TW", {{field::Price, 2500}});
    feed_->GetReceiver().OnSymbol(MakeStock("7777.TW", "新股"));
    EXPECT_TRUE(reads(0, "新股", "25.00"));
    feed_->GetReceiver().OnSymbolRemoved("1101.TW");
    EXPECT_TRUE(reads(1, "1101.TW", "--")) << "a dead price must not look alive";
    feed_->BeginDay(kExchTW, 20261225);
    // A new day takes away the price but leaves the name, unlike the removal above, which takes
    // both.
    EXPECT_TRUE(reads(2, "晨曜電", "--"));
}

TEST_F(QuoteGrid, AnAlertsMarkTakesClicksOnlyWhereItStands)
{
    GridHost& host = Show({"1101.TW", "2330.TW"}, "2,48");
    const CRect name = host.grid.GetCellRect(1, 0);
    // Gathers every x at the middle of the row where the mark answers a hit, so the result gives
    // both its place and its width.
    const auto findMark = [&] {
        std::vector<int> places;
        for (int x = 0; x < host.grid.GetClientRect().right; ++x)
            if (GetIZelkSymbolAlertMgr()->HitTest(host.grid.GetSafeHwnd(), {x, name.CenterPoint().y}))
                places.push_back(x);
        return places;
    };
    auto alert = std::make_shared<ZelkSymbolAlertCenterDataItem>();
    alert->SensorName = "突破";
    alert->Symbol = "2330.TW";
    ASSERT_TRUE(GetIZelkSymbolAlertData()->Add(alert));
    std::vector<int> mark = findMark();
    ASSERT_FALSE(mark.empty());

    constexpr int kWider = 50;
    host.grid.SetColumnWidth(0, name.Width() + kWider);
    input::Settle();
    // The mark keeps to the right edge of its column: 50 pixels more width must move each of its
    // places by exactly 50.
    for (int& x : mark)
        x += kWider;
    EXPECT_EQ(findMark(), mark);

    int room = 0; // of the name beside it
    // Narrows the column by 4 pixels a round until the mark is gone. What stays in room is the
    // space left for the name in the last round that still had a mark.
    for (int width = name.Width(); !mark.empty(); mark = findMark()) {
        room = mark.front() - name.left - host.grid.GetCursorMarkWidth(0);
        host.grid.SetColumnWidth(0, width -= 4);
        input::Settle();
    }
    // The mark must give way before the name is squeezed further: in a row 20 pixels high the name
    // still had more than 30.
    EXPECT_GT(room, 3 * name.Height() / 2) << "two letters";
}

TEST_F(QuoteGrid, TellsWhatTheMouseDoes)
{
    GridHost& host = Show({":權證", "1101.TW", "030001.TW"}, "2,48,208");
    const auto click = [&](CPoint at, input::Button button = input::Button::Left) {
        input::Click(host.grid, at, button);
        // Takes the report and empties it, so each check sees its own click alone.
        return std::exchange(host.told, {});
    };
    const CPoint price = host.grid.GetCellRect(1, 1).CenterPoint();
    EXPECT_EQ(click(host.GetTextPoint(0, 0)), "") << "a heading";
    EXPECT_EQ(click(price), "click 1;");
    EXPECT_EQ(click(host.GetTextPoint(2, 0)), "click 2;link 2 030001.TW;");
    // The text of an underlying links to that symbol and does not count as a click on the row,
    // unlike the name above, which does both.
    EXPECT_EQ(click(host.GetTextPoint(2, 2)), "link 2 2330.TW;");
    EXPECT_EQ(click(host.GetTextPoint(1, 2)), "click 1;") << "it has no underlying";
    EXPECT_EQ(click(host.GetTextPoint(2, 2), input::Button::Right), "menu 2 2330.TW;");
    EXPECT_EQ(click(price, input::Button::Right), "menu;");
    EXPECT_EQ(click(host.grid.GetHeaderCellRect(1).CenterPoint(), input::Button::Right), "header menu 1;");
    host.grid.SetFirstRow(1);
    input::DoubleClick(host.grid, host.GetTextPoint(0, 0));
    EXPECT_EQ(host.told, "click 0;link 1 1101.TW;open 1101.TW;");
}

TEST_F(QuoteGrid, ExplainsTitlesBadgesAndSymbols)
{
    // Set before Show(), so that the very first quotes of these rows carry the states.
    feed_->SetQuote("1101.TW", {{field::State, '2'}});
    // Price and high both stand at the limit up of 110.00.
    feed_->SetQuote("2603.TW", {{field::MatchDelayed, '2'}, {field::Price, 11000}, {field::High, 11000}});
    feed_->SetQuote("030001.TW", {{field::State, 11}, {field::Price, 9800}});
    GridHost& host =
        Show({":水泥", "1101.TW", ":電子", "2330.TW", "9999.TW", "030001.TW", "2603.TW"}, "2,48,78/79,253,52,271");
    host.grid.SetSortField(field::ChangeRatio, SortState::Descending);
    host.grid.SetTitleKind(1);
    host.grid.SetCursorRow(3);

    EXPECT_EQ(input::Rest(host.grid, host.grid.GetHeaderCellRect(2).CenterPoint()), "涨跌幅% 递减排序");
    EXPECT_EQ(input::Rest(host.grid, host.GetTextPoint(1, 0)), "暂停交易");
    EXPECT_EQ(input::Rest(host.grid, host.GetTextPoint(6, 0)), "暂缓撮合且瞬间趋涨");
    // 9999.TW is not in the feed, so there is nothing to explain.
    EXPECT_EQ(input::Rest(host.grid, host.GetTextPoint(4, 0)), "");
    const std::vector<CString> summary = Split(input::Rest(host.grid, host.GetTextPoint(3, 0)), "\n");
    ASSERT_EQ(summary.size(), 9);
    EXPECT_EQ(summary[4], "现价　　 ： 101.00");
    input::SavePicture(host, "quote-grid-marks");
}

TEST_F(QuoteGrid, LinesBetweenRowsBeginAboveTheFirst)
{
    GridHost& host = Show({"1101.TW"}, "2,48");
    const CRect title = host.grid.GetHeaderCellRect(1);
    input::Move(host.grid, title.CenterPoint()); // its light must not cover the line
    for (const GridLines lines : {GridLines::Both, GridLines::None}) {
        GetSysParam().gridLines = lines;
        host.grid.Invalidate();
        input::Settle();
        // One point inside the last column and one beyond it: the line must run on past the
        // columns.
        for (const int x : {title.left + 2, title.right + 2}) {
            // The line lies in the lowest pixel row of the header, not in the first row of the
            // table.
            const COLORREF pixel = input::PixelOf(host.grid, {x, title.bottom - 1});
            EXPECT_EQ(pixel == host.colors.GetColor(color::GridLine), lines == GridLines::Both) << x;
        }
    }
}

TEST_F(QuoteGrid, AFieldsNameHasTheColorThatHeHasChosenForIt)
{
    // An unlikely color, so that finding this exact value in the header can only come from the
    // rule.
    constexpr COLORREF kChosen = RGB(1, 200, 3);
    GridHost& host = Show({"1101.TW"}, "2,48,11");
    const auto getInk = [&](int column) {
        const CRect title = host.grid.GetHeaderCellRect(column);
        std::set<unsigned> ink;
        for (int y = title.top; y < title.bottom; ++y)
            for (int x = title.left; x < title.right; ++x)
                ink.insert(input::PixelOf(host.grid, {x, y}).value);
        // First whether the chosen color occurs in the title, then whether the usual text color
        // does.
        return std::pair(ink.contains(kChosen.value), ink.contains(host.colors.GetColor(color::HeaderText).value));
    };
    std::vector<unsigned>& rules = GetSysParam().fieldColors;
    rules.assign(std::size_t{kQuoteFieldCount} * kSchemeCount, kColorByPrice);
    // The table holds kSchemeCount entries for each field, and fields count from 1, so a field's
    // entries begin at (field - 1) * kSchemeCount. Only the first scheme is given the color.
    rules[(field::Price - 1) * kSchemeCount] = kChosen.value;
    host.grid.Invalidate();
    input::Settle();
    EXPECT_EQ(getInk(1), std::pair(true, false));
    EXPECT_EQ(getInk(2), std::pair(false, true));
    // The rules belong to the whole process and would color the headers of later tests.
    rules.clear();
}

TEST_F(QuoteGrid, ProgressEndsByItselfOrByTheCustomer)
{
    struct Owner : CWnd {
        Owner() { On(WM_PROGRESSEND, &Owner::OnEnd); }
        void OnEnd(ProgressEnd end) { ends.push_back(end); }
        std::vector<ProgressEnd> ends;
    } owner;
    owner.Create({.rect = {0, 0, 400, 300}, .style = WS_POPUP | WS_VISIBLE});
    CProgressDlg dialog(&owner);
    dialog.ShowProgress(370, 1000);
    const auto finish = [&] {
        // 370 of 1000. The value was given before the dialog ran and must still be on its control
        // here.
        EXPECT_EQ(dialog.GetDlgItem(dialog::ProgressBox::State)->GetWindowText(), "目前进度: 37%");
        input::SavePicture(dialog, "quote-progress");
        // Nothing out of nothing must not pass for the end: the owner is told of Reached once, for
        // 1000 of 1000.
        dialog.ShowProgress(0, 0);
        dialog.ShowProgress(1000, 1000);
    };
    EXPECT_EQ(input::Run(dialog, {finish}), DialogResult::Ok);
    // The same dialog runs a second time, so the end of the first run must not carry over.
    EXPECT_EQ(input::Run(dialog, {[] { input::PressKey(VK_ESCAPE); }}), DialogResult::Cancel);
    EXPECT_EQ(owner.ends, (std::vector{ProgressEnd::Reached, ProgressEnd::Cancelled}));

    owner.SetForegroundWindow();
    input::Settle();
    dialog.CreateModeless();
    dialog.SetForegroundWindow();
    dialog.ShowProgress(1000, 1000);
    input::Settle();
    EXPECT_EQ(GetActiveWindow(), &owner) << "it ended before it had the keyboard, and took it away all the same";

    EXPECT_TRUE(CBackProcDlg(&owner).Fetch("1101.TW,2330.TW"));
    CTAStockKey key;
    key.Setup("2330.TW");
    // No waiting here: once Fetch() has returned true, the quotes must be at hand.
    EXPECT_EQ(key.GetField(field::Price), 10100);
    owner.DestroyWindow();
}
} // namespace
