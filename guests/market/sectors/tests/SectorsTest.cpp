/*
 * Runs the sectors pane inside the whole program on a simulated market, and checks its table,
 * sub-industries, stocks and bubbles by clicks, keys and changed settings. The fixture opens the
 * page and waits until it is filled, so that a test starts with figures. Members and bubbles
 * arrive some time after the input that asks for them, hence the Await around such expectations;
 * what must happen at once is checked without it. One test drives the list alone with a feed of
 * its own, and another the settings sheets of four kinds of pane.
 */
#include "market/sectors/SectorPaneWnd.h"

#include "RvProxy/DataSets.h"
#include "RvProxy/testing/MarketHost.h"
#include "clock/Calendar.h"
#include "frame/Workspaces.h"
#include "kyStock/StockKey.h"
#include "market/testing/MarketPage.h"
#include "panes/ModePropertySheet.h"
#include "panes/PaneKinds.h"
#include "resources/commands/Panes.h"
#include "resources/dialogs/Panes.h"
#include "testing/FindWindow.h"
#include "testing/SettingsSheet.h"
#include "testing/Steps.h"

#include <gtest/gtest.h>

#include <cmath>

namespace
{
using Data = CSectorModeData;

// The page is made anew for each test, so settings, sorting and selection that one test changes do
// not reach the next.
class Sectors : public testing::Test
{
protected:
    Sectors()
    {
        // Symbols, shares, sub-industries and stocks come one after another, so all four are
        // waited for. The count stands first because IsEachTold is true of an empty list.
        EXPECT_TRUE(Await([&] {
            return List().GetCount() > 15 && IsEachTold() && !SubIndustries().GetMembers().empty() &&
                   !Stocks().GetMembers().empty();
        }));
        input::Settle();
    }

    const CSectorList& List() const { return pane_.GetList(); }
    // kNoReal marks a figure that has not come yet. One row without its share or average share is
    // enough for false.
    bool IsEachTold() const
    {
        for (int row = 0; row < List().GetCount(); ++row) {
            if (List().GetRow(row).share == kNoReal || List().GetRow(row).averageShare == kNoReal) return false;
        }
        return true;
    }
    CSectorIdxInfo& SubIndustries() const { return pane_.GetSplit().GetSubIndustries(); }
    CSectorIdxInfo& Stocks() const { return pane_.GetSplit().GetStocks(); }
    CSectorGridWnd& Table() const { return pane_.GetSplit().GetBoard().GetTable(); }
    // The column is found by where its title is now, so it has to be in sight. Settle lets the
    // click take effect before the caller reads the rows.
    void ClickHeader(int column) const
    {
        input::Click(Table().GetGrid(), Table().GetGrid().GetHeaderCellRect(column).CenterPoint());
        input::Settle();
    }

    // Must stay before pane_, which is looked up in it when the fixture is made.
    CMarketPage page_;
    CSectorPaneWnd& pane_ = page_.Find<CSectorPaneWnd>();
};

// Of the market's turnover, which has its funds, too.
TEST_F(Sectors, HaveSharesThatAddUpAndAgreeWithTheirStocks)
{
    const auto model = page_.GetMarket().GetModel();
    const house::Listing& listing = model->GetListing();
    // Adds up what an index's members have turned over until the time at which the house clock
    // stands. The tape counts in lots, so each amount is multiplied by its stock's lot size.
    const auto sumOf = [&](const CString& index) {
        double amount = 0;
        for (const int member : listing[listing.Find(index)].members) {
            const house::DaySoFar day = model->GetTape(member, house::ToTradingDay(CMarketPage::kMorning.date))
                                            ->Until(CMarketPage::kMorning.millisecond);
            amount += day.amount * listing[member].lotSize;
        }
        return amount;
    };
    constexpr double kAmountUnit = 10'000 * 100.0; // in cents
    // The index's volume serves as the market's turnover in units of 10,000. One unit is 1,000,000
    // cents, so a volume of 5 is 5,000,000, in the same measure as sumOf.
    const double market =
        kAmountUnit * model->GetTape(listing.Find("TSE.TW"), house::ToTradingDay(CMarketPage::kMorning.date))
                          ->Until(CMarketPage::kMorning.millisecond)
                          .bar.volume;
    double whole = 0;
    for (int row = 0; row < List().GetCount(); ++row)
        whole += List().GetRow(row).share;
    // The shares need not reach 100, as the market's turnover has more in it than the members of
    // the index. If these made 90 of each 100, the rows would have to add up to between 89 and 91.
    EXPECT_NEAR(whole, 100 * sumOf("TSE.TW") / market, 1);
    for (const char* sector : {"TSE23.TW", "TSE28.TW", "TSE11.TW"})
        EXPECT_NEAR(List().GetRow(List().FindRow(sector)).share, 100 * sumOf(sector) / market, 1.5) << sector;

    // Its sub-industries have all of a sector's stocks, each once.
    pane_.SelectSector("TSE28.TW");
    ASSERT_TRUE(Await([&] { return SubIndustries().GetMembers().size() == 3; }));
    std::set<CString> stocks;
    // Goes through a copy, because SelectSymbol works on the very list that the members come from.
    for (const CString& part : std::vector(SubIndustries().GetMembers())) {
        SubIndustries().SelectSymbol(part);
        // Until the new stocks come, those of the former sub-industry may still be listed. A first
        // stock that is not in the set yet shows that the list has changed; this relies on no
        // stock being in two sub-industries.
        EXPECT_TRUE(
            Await([&] { return !Stocks().GetMembers().empty() && !stocks.contains(Stocks().GetMembers().front()); }));
        stocks.insert(Stocks().GetMembers().begin(), Stocks().GetMembers().end());
    }
    // A set counts a stock once, so one that no sub-industry lists would leave it smaller than the
    // sector.
    EXPECT_EQ(stocks.size(), listing[listing.Find("TSE28.TW")].members.size());
}

TEST_F(Sectors, LeadDownToTheirStocks)
{
    page_.SavePicture("market-page");
    const int row = List().FindRow("TSE23.TW");
    // The grid counts its rows from the first one in sight: with the table scrolled to row 5, row
    // 12 is asked for as 7. An empty rectangle means that the row is out of sight and cannot be
    // clicked, so the sector is then selected directly.
    const CRect cell = Table().GetGrid().GetCellRect(row - Table().GetFirstRow(), CSectorList::kName);
    if (cell.IsEmpty()) pane_.SelectSector("TSE23.TW");
    else input::Click(Table().GetGrid(), {cell.left + 30, cell.CenterPoint().y});
    EXPECT_EQ(pane_.GetActiveSector(), "TSE23.TW");
    EXPECT_TRUE(Await([&] { return SubIndustries().GetMembers().size() == 8; }));
    SubIndustries().SelectSymbol(SubIndustries().GetMembers().at(4));
    EXPECT_TRUE(Await([&] { return std::ranges::count(Stocks().GetMembers(), "3001.TW") > 0; }));

    // A bubble is one of the sub-industries, and leads there too.
    const CSectorScatterWnd& bubbles = pane_.GetSplit().GetBubbles();
    ASSERT_TRUE(Await([&] { return bubbles.GetBubbles().size() > 4; }));
    const Bubble& bubble = bubbles.GetBubbles().back();
    // A bubble has no symbol itself, just the index of its point. The symbol is copied before the
    // click, to be compared with what is selected afterwards.
    const CString symbol = bubbles.GetPoints()[bubble.point].symbol;
    input::Click(bubbles, bubble.center);
    EXPECT_EQ(SubIndustries().GetActiveItem(), symbol);
    EXPECT_EQ(bubbles.GetSelected(), symbol);
    EXPECT_TRUE(Await([&] { return bubbles.GetPath().size() > 50; }));
    page_.SavePicture("market-page-electronics");

    // Where he has scrolled to, the customer finds himself again.
    SubIndustries().SelectSymbol(SubIndustries().GetMembers().at(4));
    // There must be enough stocks to scroll through before the fourth can be put at the top.
    ASSERT_TRUE(Await([&] { return Stocks().GetMembers().size() > 15; }));
    Stocks().GetGrid().SetTopRow(3);
    // Which setting changes does not matter here. Applying one sets the pane up again, and the
    // stocks must keep their top row through that.
    page_.Change<Data>(pane_, [](Data& settings) { settings.showTitle = false; });
    EXPECT_TRUE(Await([&] { return Stocks().GetGrid().GetTopRow() == 3; }));
}

// The second time their stocks are known before the table has a column.
TEST_F(Sectors, AreThereAgainWhenHeComesBack)
{
    for (const char* const page : {"HOME", "MARKET"})
        page_.GetFrame().OpenLink(CString("page://[Kyro.RCFILE]\\") + page);
    // Looked up anew, since pane_ was found before the page was left.
    const CSectorSplitWnd& split = page_.Find<CSectorPaneWnd>().GetSplit();
    EXPECT_TRUE(Await([&] { return !split.GetStocks().GetMembers().empty(); }));
}

TEST_F(Sectors, FollowTheKeys)
{
    // Row 0 is made the active one, so that the rows expected below can be reckoned from it.
    pane_.SelectSector(CString(List().GetRow(0).symbol));
    pane_.ActivateFrame();
    pane_.SetFocus();
    const int page = Table().GetGrid().GetVisibleRowCount();
    input::PressKey(VK_NEXT);
    // A page down moves by as many rows as are in sight, but not past the end. With 34 sectors and
    // 20 in sight it leads from row 0 to 20; with 40 in sight, to row 33.
    EXPECT_EQ(List().FindRow(pane_.GetActiveSector()), std::min(page, List().GetCount() - 1));
    input::PressKey(VK_UP);
    EXPECT_EQ(List().FindRow(pane_.GetActiveSector()), std::min(page, List().GetCount() - 1) - 1);
    input::PressKey(VK_PRIOR);
    EXPECT_EQ(List().FindRow(pane_.GetActiveSector()), 0);
    // With small letters the whole list could fit, and End would then have no reason to scroll.
    // The larger font makes sure that the first row in sight is no longer row 0.
    page_.Change<Data>(pane_, [](Data& settings) { settings.fontSize = 24; }); // more of them than have room
    input::PressKey(VK_END);
    EXPECT_EQ(List().FindRow(pane_.GetActiveSector()), List().GetCount() - 1);
    EXPECT_GT(Table().GetFirstRow(), 0);
    ClickHeader(CSectorList::kRatio);
    EXPECT_EQ(Table().GetFirstRow(), 0) << "the highest one is in sight";
    input::PressKey(VK_HOME);
    EXPECT_EQ(List().FindRow(pane_.GetActiveSector()), 0);
    // Kept from before the key, as the test asks for a change and not for a certain state.
    const bool turned = pane_.GetSectorModeData().cycleMode;
    input::PressKey(VK_SCROLL);
    EXPECT_NE(pane_.GetSectorModeData().cycleMode, turned);
    // The titles are shown until now, so the command hides them, and a header without height is
    // the sign of it.
    pane_.ExecuteCommand(cmd::ShowColumnTitles);
    EXPECT_EQ(Table().GetGrid().GetHeaderHeight(), 0);
}

TEST_F(Sectors, LargeLettersLeaveNoNumberOutOfReach)
{
    page_.Change<Data>(pane_, [](Data& settings) { settings.fontSize = 32; });
    pane_.ActivateFrame();
    pane_.SetFocus();
    const std::vector<CListGridWnd*> tables = FindWindows<CListGridWnd>(pane_);
    ASSERT_EQ(tables.size(), 3u);
    // For each table, the columns that were seen in full at one step or another. They need not be
    // in sight together, but after ten steps none may be missing.
    std::vector<std::set<int>> whole(tables.size());
    for (int page = 0; page < 10; ++page) {
        for (std::size_t index = 0; index < tables.size(); ++index) {
            const CListGridWnd& table = *tables[index];
            EXPECT_FALSE(table.GetHeaderCellRect(0).IsEmpty()) << "whose row it is";
            // A title that is cut off at the edge, or scrolled out, has a narrower rectangle than
            // its column, so equal widths mean that all of it can be read.
            for (int column = 0; column < table.GetColumnCount(); ++column)
                if (table.GetHeaderCellRect(column).Width() == table.GetColumn(column).width)
                    whole[index].insert(column);
        }
        if (page == 1) page_.SavePicture("market-page-large");
        input::PressKey(VK_RIGHT, {.control = true});
    }
    for (std::size_t index = 0; index < tables.size(); ++index)
        EXPECT_EQ(std::ssize(whole[index]), tables[index]->GetColumnCount()) << index;
}

TEST_F(Sectors, AreSortedByTheirTitles)
{
    // The order before any sorting, to which the third click has to return.
    const std::vector<CString> told = Split(List().GetSymbols(), ",");
    // These are the change ratios of the rows from top to bottom, in spite of the name; it is the
    // column that the clicks below sort by.
    const auto shares = [&] {
        std::vector<double> values;
        for (int row = 0; row < List().GetCount(); ++row)
            values.push_back(List().GetRow(row).GetCompared(Data::kChangeRatio));
        return values;
    };
    page_.Change<Data>(pane_, [](Data& settings) {
        settings.showIdxInfo = settings.showScatter = false;
        settings.layout = Data::kChartInTable;
    });
    // Clicks on one title go round in three steps: highest first, lowest first, then the list's
    // own order again.
    ClickHeader(CSectorList::kRatio);
    EXPECT_TRUE(std::ranges::is_sorted(shares(), std::greater()));
    ClickHeader(CSectorList::kRatio);
    EXPECT_TRUE(std::ranges::is_sorted(shares()));
    ClickHeader(CSectorList::kRatio);
    EXPECT_EQ(List().GetRow(0).symbol, told.front());
    page_.SavePictures(pane_, {900, 500}, "sectors-table");
    page_.SavePictures(pane_, {300, 300}, "sectors-table-small");
}

// They are listed before their quotes come, as at each start of the program.
TEST(SectorList, IsInOrderAsSoonAsItHasFigures)
{
    const auto feed = std::make_shared<TestFeed>();
    for (const char* const id : {"A.TW", "B.TW", "C.TW"}) {
        feed->symbols.push_back(MakeStock(id, id));
        // Without a row here the list would not learn of the symbol; the quotes are left out on
        // purpose and follow below.
        feed->infoSets[infoset::MoneyFlow].rows.push_back({{"台股", "4", "0", id, id}});
    }
    MarketHost host(feed);
    CSectorModeData settings;
    settings.sortColumn = CSectorList::kRatio;
    settings.sortType = Data::kDescending;
    CSectorList list;
    // The list does not load itself again. When it reports that its members have changed, its
    // owner has to call Load, as the pane would.
    host.onNotify = [&](const RvNotify& notify) {
        if (list.OnDataNotify(notify) == CSectorList::News::List) list.Load(settings);
    };
    list.Load(settings);
    ASSERT_TRUE(host.WaitFor([&] { return list.GetCount() == 3; }));
    // Gives the order as the first letters of the symbols, "ABC" for A.TW, B.TW, C.TW. It settles
    // first, so that a quote just set has reached the list.
    const auto getOrder = [&] {
        host.Settle();
        CString order;
        for (int row = 0; row < list.GetCount(); ++row)
            order += list.GetRow(row).symbol[0];
        return order;
    };
    // 10,100 against a reference of 10,000 is a rise of 1%. B is the only one with a figure and
    // goes to the top, while A and C keep their order behind it.
    feed->SetQuote("B.TW", {{field::ReferencePrice, 10'000}, {field::Price, 10'100}});
    EXPECT_EQ(getOrder(), "BAC");
    // C rises by 3% and passes B with its 1%; A still has nothing to be compared by.
    feed->SetQuote("C.TW", {{field::ReferencePrice, 10'000}, {field::Price, 10'300}});
    EXPECT_EQ(getOrder(), "CBA");
    // Upwards, 1% comes before 3%. If a missing figure counted as lowest, A would be first here.
    list.Sort({CSectorList::kRatio, Data::kAscending});
    EXPECT_EQ(getOrder(), "BCA") << "what has no figure stands last either way";
}

TEST_F(Sectors, AreComparedInEachWay)
{
    // Saves a picture of each type for the eye. The figures are checked further down.
    for (const int type : {Data::kChangeRatio, Data::kTurnoverShare, Data::kShareGap}) {
        pane_.SetType(type);
        page_.SavePictures(pane_, {900, 800}, Format("sectors-%d", type));
    }
    // Read anew at each call, since the scale depends on the type that is set.
    const auto getHighest = [&] { return pane_.GetSplit().GetBoard().GetChart().GetScale().high; };
    EXPECT_LT(getHighest(), 100);
    page_.Change<Data>(pane_, [](Data& settings) { settings.type = Data::kTurnoverShare; });
    EXPECT_EQ(getHighest(), 100); // at once, and not with the next quote
    page_.Change<Data>(pane_, [](Data& settings) { settings.type = Data::kShareGap; });
    // This choice draws bubbles for the stocks of the whole market and not for one sector's parts,
    // hence the count of more than 1000.
    page_.Change<Data>(pane_, [](Data& settings) { settings.dynamic = CSectorScatterWnd::kMarketShares; });
    const CSectorScatterWnd& bubbles = pane_.GetSplit().GetBubbles();
    EXPECT_TRUE(Await([&] { return bubbles.GetBubbles().size() > 1000; }));
    page_.Change<Data>(pane_, [](Data& settings) { settings.showIdxInfo = false; });
    page_.SavePictures(pane_, {1300, 800}, "sectors-market-bubbles");
}

TEST(MarketSettings, SurviveALookAndAreAllLegible)
{
    CMarketPage page;
    for (const int kind : {pane::Bar, pane::Adv, pane::BidAsk, pane::Sector}) {
        const std::unique_ptr<CModeData> settings = MakeModeData(kind);
        settings->ApplyDefaultFonts();
        // Just the sector settings have a category to choose. It is set to one that exists, or the
        // sheet might put another in its place and the comparison at the end would fail.
        if (auto* const sectors = dynamic_cast<Data*>(settings.get())) {
            sectors->groupIdx = ListSectorCategories().front().group;
            sectors->groupSubIdx = ListSectorCategories().front().key;
        }
        const std::unique_ptr<CModePropertySheet> sheet = MakeSettingsSheet(kind);
        // Two settings count as equal when they are saved as the same text, so this covers what
        // Save writes.
        const auto toText = [](const CModeData& data) {
            CAttrSet element(MakeXml("Mode"), CAttrSet::Use::Write);
            data.Save(element, kPageVersion);
            return element.GetNode().ToText();
        };
        // Edit does not return while the sheet is open, so the work on it is prepared as steps
        // that run meanwhile. Each takes its own copy of tab, because the loop is over by the time
        // it runs.
        std::vector<std::function<void()>> steps;
        for (int tab = 0; tab < std::ssize(sheet->GetPages()); ++tab) {
            steps.push_back([&, tab] { OpenSettingsPage(*sheet, tab); });
            steps.push_back([&, tab] {
                EXPECT_EQ(input::FindCutTexts(*sheet), std::vector<CString>()) << kind;
                input::SavePicture(*sheet, Format("market-settings-%d-%d", kind, tab));
            });
        }
        // Must be the last step: it closes the sheet, and Edit returns the settings.
        steps.push_back([&] { sheet->GetDlgItem(dialog::PaneSettings::Ok)->Click(); });
        std::unique_ptr<CModeData> changed;
        input::During(std::move(steps), [&] { changed = sheet->Edit(page.GetFrame(), *settings); });
        ASSERT_TRUE(changed);
        // Nothing was altered in the sheet, so opening each tab and pressing Ok must give back
        // what went in.
        EXPECT_EQ(toText(*changed), toText(*settings)) << kind;
    }
}

// By then the market has told their members, so that these are there before the page has its size.
TEST_F(Sectors, AreThereAgainWhenHeComesBackToTheirPage)
{
    CMainFrame& frame = page_.GetFrame();
    // Counted before the page is left, as the measure for each return.
    const std::size_t parts = SubIndustries().GetMembers().size(), stocks = Stocks().GetMembers().size();
    // Goes away and back twice, so that a return is also tried from a page that was itself come
    // back to.
    for (int visit = 0; visit < 2; ++visit) {
        ASSERT_TRUE(frame.OpenLink("page://[Kyro.RCFILE]\\HOME"));
        input::Settle();
        ASSERT_TRUE(frame.OpenLink("page://[Kyro.RCFILE]\\MARKET"));
        const CSectorSplitWnd& shown = page_.Find<CSectorPaneWnd>().GetSplit();
        EXPECT_TRUE(Await([&] {
            return shown.GetSubIndustries().GetMembers().size() == parts &&
                   shown.GetStocks().GetMembers().size() == stocks;
        }));
    }
}

// While he looks at another workspace it has no sectors, and moves with the window.
TEST_F(Sectors, AreSafeInAWindowThatChangesItsSizeWhileTheyAreOutOfSight)
{
    CMainFrame& frame = page_.GetFrame();
    ASSERT_TRUE(frame.GetWorkspaces().ActivateChildFrame(1));
    // Waits until the list is really empty, as the change of size is meant to meet the pane in
    // that state.
    ASSERT_TRUE(Await([this] { return List().GetCount() == 0; }));
    // Smaller than the 1500 by 950 that the page starts with, so the parts have to be placed anew
    // without any rows.
    frame.SetWindowPlacement({.normal = {0, 0, 900, 600}});
    input::Settle();
    ASSERT_TRUE(frame.GetWorkspaces().ActivateChildFrame(0));
    // The pane has to fill itself again, by the same measure as in the fixture.
    EXPECT_TRUE(Await([this] { return List().GetCount() > 15 && IsEachTold(); }));
}
} // namespace
