/*
 * Puts single quote tables on a test page and checks quotes, sorting, lists, cursor, columns,
 * turning and editing. The feed is made by hand: stock n costs n, so an order of rows can be read
 * off as numbers. A test opens a table with attributes as a stored page would hold them, works it
 * with mouse, keys, commands and messages, and compares its rows with a short text. The helpers
 * work on the table opened last. What the page is told gathers until a test takes it, so tests
 * empty it before the part that they check.
 */
#include "KYSProxy/KYSProxy.h"
#include "RvProxy/LoadPatience.h"
#include "RvProxy/RvProxy.h"
#include "RvProxy/testing/TestFeed.h"
#include "base/UserFolders.h"
#include "kyCommon/ProgressDlg.h"
#include "kyTrade/DealMgr.h"
#include "pages/PageFiles.h"
#include "panes/ListSort.h"
#include "panes/QuickOrder.h"
#include "quote/EditSymbolsDlg.h"
#include "quote/QuotePaneWnd.h"
#include "quote/QuoteScrollWnd.h"
#include "quote/QuoteTitleWnd.h"
#include "resources/commands/Panes.h"
#include "resources/dialogs/Panes.h"
#include "resources/texts/Symbols.h"
#include "symbols/StockMgr.h"
#include "testing/Steps.h"
#include "testing/TestPage.h"
#include "testing/TestProgram.h"
#include "ui/Pointer.h"

#include <limits>
#include <set>

namespace
{
using Texts = std::vector<CString>;

constexpr int kStocks = 90;
// The third column of "T", whose fields are "1,2,48,52,78". A test with "48/52" below shows that
// 48 is the price and 52 the volume.
constexpr int kPriceColumn = 2;
// Ends with a blank, so that further attributes can be put right behind it.
const CString kAll = "ListID='2,TOP,ALL' ";

CString ID(int number) { return Format("%d.TW", number); }

// Takes the orders that begin on it.
class COrderPage : public CTestPage
{
public:
    explicit COrderPage(CSize size) : CTestPage(size) { On(WM_QUICKORDER, &COrderPage::OnOffer); }

    std::function<void(double price)> onOrder;

private:
    // Accepts whatever is offered, but passes on only an offer that is to fill an order, and only
    // while a test listens.
    bool OnOffer(const QuoteOffer& offer)
    {
        if (onOrder && offer.use == QuickOrder::Fill) onOrder(offer.price);
        return true;
    }
};

// The stocks 1 to kStocks, each at a price of its number. The watch list "MINE" and the columns "T" are the test's.
class QuotePane : public testing::Test
{
protected:
    static std::shared_ptr<TestFeed> MakeFeed()
    {
        const auto feed = std::make_shared<TestFeed>();
        // Tests reach these groups by index: 1 is ALL, which the loop below fills, and 2 is FEW.
        feed->groups = {{.info = {1, "TOP", "台股", true}},
                        {.info = {1, "ALL", "全部"}, .parent = "TOP"},
                        {.info = {1, "FEW", "少数"}, .parent = "TOP", .symbols = {ID(7), ID(8), ID(9)}}};
        for (int number = 1; number <= kStocks; ++number) {
            feed->symbols.push_back(MakeStock(ID(number), Format("股票%d", number)));
            feed->groups[1].symbols.push_back(ID(number));
            // Prices are sent in hundredths: stock 3 sends 300 and shows 3.00.
            feed->SetQuote(ID(number), {{field::Price, number * 100}, {field::TotalVolume, 5}});
        }
        // It never gets a quote by itself and belongs to no group, so a test must name it to have
        // a row that keeps a sort waiting.
        feed->symbols.push_back(MakeStock("MUTE.TW", "没有报价"));
        return feed;
    }

    QuotePane()
    {
        program_.LogIn(ID(1));
        // Groups arrive after the login. A table opened earlier would find its list empty.
        EXPECT_TRUE(Await([] { return Lists().GetGroupCount(1) > 0; }));
        Titles().AddNewTitle("T", "T", 10, "1,2,48,52,78");
        SetMine("3 1 2");
        page_.emplace(CSize{600, 300});
    }

    static CKYSymbolListMgr& Lists() { return *GetStockMgr()->GetSymbolListMgr(); }
    static CKYTitleMgr& Titles() { return *GetStockMgr()->GetTitleMgr(); }

    // Numbers of stocks, and headings that begin with ":".
    static void SetMine(const CString& words)
    {
        CKYSymbolList mine{{"MINE", "我的"}, {}};
        for (const CString& word : Split(words, " "))
            mine.lines.push_back(IsHeading(word) ? word : word + ".TW");
        std::vector<CKYSymbolList> lists = Lists().GetSymbolLists();
        // The old list is taken out and the new one put at the end, so there is one "MINE" and it
        // comes last. DeleteMine relies on that place.
        std::erase_if(lists, [](const CKYSymbolList& list) { return list.id == "MINE"; });
        lists.push_back(mine);
        ASSERT_TRUE(Lists().SetSymbolLists(lists));
        // Storing the lists does not tell the tables. This event does, and settling lets them take
        // it in before the test goes on.
        KYSCall(ProgramEvent::SymbolListsChanged);
        input::Settle();
    }

    static void DeleteMine()
    {
        std::vector<CKYSymbolList> lists = Lists().GetSymbolLists();
        lists.pop_back();
        Lists().SetSymbolLists(lists);
        KYSCall(ProgramEvent::SymbolListCountChanged);
        input::Settle();
    }

    // As it is stored.
    static CString GetMine()
    {
        // A manager of its own reads the user's folder again, so the answer comes from what was
        // stored and not from what the program holds in memory.
        CKYSymbolListMgr stored;
        stored.Init(GetUserDataFolder());
        CString lines;
        stored.GetSymbolListIDs(kListUser, "MINE", lines);
        return Replace(Replace(lines, ".TW", ""), ",", " ");
    }

    // With these attributes of its settings, as a page holds them.
    static Owned<CPaneDescriptor> MakeTab(const CString& attributes = {})
    {
        // These attributes are the usual case. Those of the caller are parsed as attributes of a
        // second element and written over them, so a test names just what differs.
        CXmlNode stored = ParseXml("<Mode ListID='1,MINE' TitleListID='T' ShowTitle='1' LockSymbol='0' LockGroup='0' "
                                   "Column='1' CycleMode='0' SortColumn='-1' Ascending='0' CycleTime='10'/>");
        for (const auto& [name, value] : ParseXml("<Mode " + attributes + "/>").GetAttributes())
            stored.SetAttribute(name, value);
        auto tab = std::make_unique<CPaneDescriptor>();
        tab->mode = pane::Quote;
        tab->syncID = 0;
        CAttrSet element(stored, CAttrSet::Use::Read);
        // The settings go through the same loading as those of a page, with the present page
        // version.
        EXPECT_TRUE(tab->NeedModeData(pane::Quote)->Load(element, kPageVersion));
        tab->GetCurrentModeData()->ApplyDefaultFonts();
        return tab;
    }

    CQuotePaneWnd& Open(const CString& attributes = {})
    {
        // Each call adds a further place to the page, and from then on the helpers mean this
        // table. A test with two tables keeps its own reference to the first.
        pane_ = dynamic_cast<CQuotePaneWnd*>(page_->AddPlace(MakeTab(attributes)).GetCurrentPaneWnd());
        input::Settle();
        page_->TakeTold(); // the symbol that it begins with
        return *pane_;
    }

    // Writes the rows as the tests name them: a heading A with stocks 3 and 1 gives ":A 3 1". A
    // smaller count keeps long lists short.
    CString Shown(int count = kStocks) const
    {
        const CQuoteRows& rows = pane_->GetRows();
        Texts words;
        for (int row = 0; row < std::min(rows.GetCount(), count); ++row)
            words.push_back(rows[row].IsSymbol() ? Replace(rows[row].symbol, ".TW", "") : ":" + rows[row].caption);
        return Join(words, " ");
    }

    CString Cell(int row, int field) const
    {
        return pane_->GetFieldEngine().GetFieldString(pane_->GetRows()[row].listIndex, field);
    }

    // Every row in view shows the quote of its own symbol.
    [[nodiscard]] bool AwaitPrices() const
    {
        // "3.00" and "3.TW" both read as 3, so a quote under the wrong symbol is noticed. Headings
        // are passed over. Three grids of 10 lines make 30 rows to check, and an empty list passes
        // at once.
        return Await([this] {
            const CQuoteRows& rows = pane_->GetRows();
            const int end = Grid().GetFirstRow() + Grid().GetVisibleRowCount() * pane_->GetGridCount();
            for (int row = Grid().GetFirstRow(); row < std::min(end, rows.GetCount()); ++row) {
                if (rows.IsSymbolRow(row) && ToInt(Cell(row, field::Price)) != ToInt(rows[row].symbol)) return false;
            }
            return true;
        });
    }

    CQuoteGridWnd& Grid(int index = 0) const { return pane_->GetGrid(index); }
    void ClickTitle(int column) const { input::Click(Grid(), Grid().GetHeaderCellRect(column).CenterPoint()); }
    // Counts lines from the top of the view, so after scrolling it is not the number of the row.
    void ClickLine(int line, int grid = 0) const
    {
        input::Click(Grid(grid), Grid(grid).GetCellRect(line, kPriceColumn).CenterPoint());
    }
    void Drag(CPoint from, CPoint to) const
    {
        input::Press(Grid(), from);
        input::Move(Grid(), to);
        input::Release(Grid(), to);
        input::Settle();
    }
    void ClickButton(CommandId command) const
    {
        const CRect button = pane_->GetScrollWnd().GetButtonRect(command);
        // An empty rectangle means that the button is not shown; a click on its middle would land
        // somewhere else.
        ASSERT_FALSE(button.IsEmpty());
        input::Click(pane_->GetScrollWnd(), button.CenterPoint());
    }
    CComboBox& Box(ControlId<CComboBox> id) const
    {
        return dynamic_cast<CComboBox&>(*pane_->GetTitleWnd().GetDlgItem(id.value));
    }
    // Focus and Down choose the next entry as a customer would, so the box reports the change
    // itself.
    void ChooseNext(ControlId<CComboBox> id) const
    {
        Box(id).SetFocus();
        input::PressKey(VK_DOWN);
    }

    // The order of these members counts. The feed exists before the program that is built on it,
    // and the page with its tables goes before the program does.
    const std::shared_ptr<TestFeed> feed_ = MakeFeed();
    CTestProgram program_{feed_};
    std::optional<COrderPage> page_;
    CQuotePaneWnd* pane_ = nullptr;
};

// --- Quotes

TEST_F(QuotePane, TradingHearsWhichListOfHisTheActiveTableShows)
{
    const std::vector<CKYSymbolList> before = Lists().GetSymbolLists();
    std::vector<CKYSymbolList> lists = before;
    lists.push_back({{"OTHER", "其他"}, {ID(4)}});
    ASSERT_TRUE(Lists().SetSymbolLists(lists));
    input::Settle();
    // Emptied, so that the name found below can only have come from the table that gets the focus.
    DealMgr()->SetWatchGroupName({});

    CQuotePaneWnd& active = Open();
    active.SetFocus();
    EXPECT_EQ(DealMgr()->GetWatchGroupName(), "我的");
    const CQuotePaneWnd& other = Open("ListID='1,OTHER'");
    // A table that is merely opened does not count. The name changes once a click gives it the
    // focus.
    EXPECT_EQ(DealMgr()->GetWatchGroupName(), "我的");
    ClickLine(0);
    EXPECT_TRUE(other.HasFocus());
    EXPECT_EQ(DealMgr()->GetWatchGroupName(), "其他");
    // ClickLine would go to the table opened last, so the first one is clicked through its own
    // grid.
    input::Click(active.GetGrid(0), active.GetGrid(0).GetCellRect(0, kPriceColumn).CenterPoint());
    EXPECT_EQ(DealMgr()->GetWatchGroupName(), "我的");
    SendMessage(active.GetSafeHwnd(), WM_SETSYMBOLLIST(CListID(kListUser, "OTHER")));
    EXPECT_EQ(DealMgr()->GetWatchGroupName(), "其他");
    Lists().SetSymbolLists(before);
}

TEST_F(QuotePane, SubscribesTheRowsAroundItsViewAndNothingWhileHidden)
{
    CQuotePaneWnd& pane = Open(kAll);
    const int screen = Grid().GetVisibleRowCount();
    const auto isSubscribed = [&](int number) { return std::ranges::count(feed_->GetSubscribed(), ID(number)) > 0; };
    ASSERT_TRUE(AwaitPrices());
    // At the top, three screens are subscribed: with 10 lines the stocks 1 to 30.
    EXPECT_EQ(std::ssize(feed_->GetSubscribed()), 3 * screen);

    input::Wheel(Grid(), {5, 60}, -3);
    EXPECT_EQ(Grid().GetFirstRow(), 3 * screen);
    ASSERT_TRUE(AwaitPrices());
    // The wheel went three screens down. With 10 lines the view holds the stocks 31 to 40, and one
    // screen on either side is kept ready: 20 is out, 21 and 50 are in.
    EXPECT_TRUE(!isSubscribed(2 * screen) && isSubscribed(2 * screen + 1) && isSubscribed(5 * screen));

    pane.OnViewShown(false);
    EXPECT_EQ(feed_->GetSubscribed(), Texts());
    // Sent while nothing is subscribed, so the table can only learn of it by asking again when it
    // is shown.
    feed_->SetQuote(ID(3 * screen + 1), {{field::TotalVolume, 77}});
    pane.OnViewShown(true);
    EXPECT_TRUE(Await([&] { return Cell(3 * screen, field::TotalVolume) == "77"; }));
}

TEST_F(QuotePane, AColumnGrowsWithItsTextsUntilTheCustomerSizesOne)
{
    constexpr int kVolumeColumn = 3;
    Open();
    ASSERT_TRUE(AwaitPrices());
    const int narrow = Grid().GetColumn(kVolumeColumn).width;
    feed_->SetQuote(ID(1), {{field::TotalVolume, 123'456'789}});
    ASSERT_TRUE(Await([&] { return Grid().GetColumn(kVolumeColumn).width > narrow; }));
    EXPECT_FALSE(page_->change) << "he has done nothing";

    const CRect title = Grid().GetHeaderCellRect(kVolumeColumn);
    // Pulls the right edge to 30 pixels from the left one. A width that the customer has set must
    // then survive paging and a command that touches the cells.
    Drag({title.right, 5}, {title.left + 30, 5});
    input::PressKey(VK_NEXT);
    pane_->ExecuteCommand(cmd::ShowRiseMarks);
    EXPECT_EQ(Grid().GetColumn(kVolumeColumn).width, 30);
    EXPECT_FALSE(pane_->GetSettings().autoWidthPending);

    // A double click on the edge measures the column again, which gives the width that it had
    // grown to before.
    input::DoubleClick(Grid(), {title.left + 30, 5});
    EXPECT_EQ(Grid().GetColumn(kVolumeColumn).width, title.Width());
}

// Whoever follows the table reads and asks for a symbol once.
TEST_F(QuotePane, APriceThatBecomesAnOrderHandsItsSymbolOnOnce)
{
    Open();
    ASSERT_TRUE(AwaitPrices());
    const CPoint price = Grid().GetCellRect(1, kPriceColumn).CenterPoint();
    // Taking what the page was told also empties it, so each count covers just what came since the
    // last one.
    const auto countLinks = [this] { return std::ranges::count(page_->TakeTold(), "link " + ID(1)); };
    input::Click(Grid(), price);
    countLinks();
    // The first click may have moved the cursor. The second one, on the same row, shows what a
    // click costs when nothing moves, and the double click may add one link to that.
    input::Click(Grid(), price);
    const auto byClick = countLinks();
    input::DoubleClick(Grid(), price);
    EXPECT_EQ(countLinks(), byClick + 1);
}

TEST_F(QuotePane, ADoubleClickOrdersAtThePriceThatItsFirstPressHits)
{
    Open();
    ASSERT_TRUE(AwaitPrices());
    const CPoint cell = Grid().GetCellRect(1, kPriceColumn).CenterPoint();
    std::vector<double> prices;
    page_->onOrder = [&prices](double price) { prices.push_back(price); };
    input::Click(Grid(), cell);
    feed_->SetQuote(ID(1), {{field::Price, 105}});
    ASSERT_TRUE(Await([this] { return Cell(1, field::Price) == "1.05"; }));
    // Sent directly, since a double click by the mouse would begin with a new press, and that
    // press would meet the price 1.05. The order must keep 1.00.
    SendMessage(Grid().GetSafeHwnd(), WM_LBUTTONDBLCLK(Keys{}, cell));
    EXPECT_EQ(prices, std::vector{1.0});
}

// The window that takes the order may ask him something first.
TEST_F(QuotePane, APriceBecomesAnOrderAlsoWhenItsListChangesMeanwhile)
{
    Open();
    ASSERT_TRUE(AwaitPrices());
    // The order itself replaces the list, so the row that was clicked is gone when the table goes
    // on. Its symbol must still be handed on once.
    page_->onOrder = [](double) { SetMine("20 21"); };
    input::DoubleClick(Grid(), Grid().GetCellRect(1, kPriceColumn).CenterPoint());
    EXPECT_EQ(Shown(), "20 21");
    const std::vector<CString> told = page_->TakeTold();
    EXPECT_EQ(std::ranges::count(told, "link " + ID(1)), 1);
}

// --- Sorting

// A wait for the symbol without a quote ends by nothing but the test, however slowly it runs.
struct EndlessPatience {
    ~EndlessPatience() { RvSetLoadPatience(usual); }
    // Setting the patience returns the former value, which the destructor puts back even when a
    // test ends early.
    const int usual = RvSetLoadPatience(std::numeric_limits<int>::max());
};

TEST_F(QuotePane, SortsDownUpAndBackWithTheCursorOnItsSymbol)
{
    Open();
    ASSERT_TRUE(AwaitPrices());
    ClickLine(1);
    // The three clicks sort down, then up, then return to the order of the list. Row 1 holds stock
    // 1 at first, and the cursor must go along with it.
    for (const char* const order : {"3 2 1", "1 2 3", "3 1 2"}) {
        ClickTitle(kPriceColumn);
        EXPECT_EQ(Shown(), order);
        EXPECT_EQ(pane_->GetSymbolId(), ID(1));
        EXPECT_EQ(pane_->GetRows()[Grid().GetCursorRow()].symbol, ID(1));
        EXPECT_TRUE(AwaitPrices());
    }
    EXPECT_EQ(pane_->GetSettings().sortColumn, kNoSortField);
}

TEST_F(QuotePane, SortsRowsOutOfViewByTheirNewestQuotes)
{
    Open(kAll);
    // Clicked without waiting for prices. Most rows have never been in view, so the sort has to
    // fetch their quotes first.
    ClickTitle(kPriceColumn);
    ASSERT_TRUE(Await([&] { return Shown(3) == "90 89 88"; }));
    EXPECT_EQ(pane_->GetRows()[Grid().GetFirstRow() + Grid().GetCursorRow()].symbol, ID(1));
    EXPECT_TRUE(AwaitPrices());

    // A price of 0.50 lies below the 1.00 of stock 1, so upwards stock 85 must come first,
    // provided that its quote is fetched anew.
    feed_->SetQuote(ID(85), {{field::Price, 50}}); // while nobody listens
    ClickTitle(kPriceColumn);
    EXPECT_TRUE(Await([&] { return Shown(3) == "85 1 2"; })) << Shown();
}

TEST_F(QuotePane, SortsByVolatilityOnceTheDaysOfAllRowsHaveCome)
{
    for (int number = 1; number <= kStocks; ++number)
        for (const int day : {21, 22, 23, 24})
            feed_->days[ID(number)].push_back(
                {.tradeDate = 20261200 + day, .volume = 1, .close = 1000 + day % 2 * number});
    // The closes swing between 1000 and 1000 plus the number: 1090 and 1000 for stock 90, 1001 and
    // 1000 for stock 1. The higher number is the more volatile one.
    Open(kAll);
    pane_->SortByField(field::HistoricalVolatility);
    EXPECT_TRUE(Await([&] { return Shown(3) == "90 89 88"; })) << Shown(3);
}

TEST_F(QuotePane, ASortThatIsGivenUpChangesNothingAndCanBeAskedForAgain)
{
    const EndlessPatience patience;
    Open("ListID='5," + Join(feed_->groups[1].symbols, ",") + ",MUTE.TW'");
    const auto awaitProgress = [&] {
        CProgressDlg* dialog = nullptr;
        // The assignment is meant: the wait ends once the window in front is the progress dialog,
        // and its pointer is kept.
        EXPECT_TRUE(Await([&] { return dialog = dynamic_cast<CProgressDlg*>(GetActiveWindow()); }));
        return dialog;
    };
    ClickTitle(kPriceColumn);
    // Giving up leaves neither a state of sorting nor a new order, so the same click can start
    // again below.
    input::Close(*awaitProgress());
    input::Settle();
    EXPECT_EQ(pane_->GetSettings().sortState, SortState::None);
    EXPECT_EQ(Shown(3), "1 2 3");

    ClickTitle(kPriceColumn);
    awaitProgress();
    pane_->ExecuteCommand(cmd::TwoColumns); // makes the rows anew
    // The handle is kept and not the pointer, because the dialog object may be gone when the sort
    // ends. FromHandle then finds nothing.
    const HWND dialog = awaitProgress()->GetSafeHwnd();
    feed_->SetQuote("MUTE.TW", {{field::Price, 100'000}});
    ASSERT_TRUE(Await([&] { return !FromHandle(dialog); }));
    EXPECT_EQ(Shown(2), "MUTE 90");
    EXPECT_TRUE(Await([&] { return pane_->HasFocus(); }));
}

TEST_F(QuotePane, ARowWhosePriceCameAfterTheClickTakesItsPlace)
{
    const EndlessPatience patience;
    Open("ListID='5," + ID(1) + "," + ID(2) + ",MUTE.TW'");
    ASSERT_TRUE(AwaitPrices());
    ClickTitle(kPriceColumn);
    // All rows are in view here, so the sort does not wait. The stock without a price goes to the
    // end and rises when its price of 1000.00 comes.
    EXPECT_EQ(Shown(), "2 1 MUTE");
    feed_->SetQuote("MUTE.TW", {{field::Price, 100'000}});
    EXPECT_TRUE(Await([&] { return Shown() == "MUTE 2 1"; })) << Shown();
}

TEST_F(QuotePane, SortsEachSectionOrAllOfThem)
{
    SetMine(":甲 1 3 :乙 2 4");
    Open();
    ASSERT_TRUE(AwaitPrices());
    // Headings stay where they are and their stocks are sorted below them. Sorting all puts the
    // headings behind the stocks, and hiding them then leaves the stocks alone.
    ClickTitle(kPriceColumn);
    EXPECT_EQ(Shown(), ":甲 3 1 :乙 4 2");
    input::SavePicture(*page_, "QuoteSections");
    pane_->ExecuteCommand(cmd::SortAll);
    EXPECT_EQ(Shown(), "4 3 2 1 :甲 :乙");
    pane_->ExecuteCommand(cmd::ShowSectionTitles);
    EXPECT_EQ(Shown(), "4 3 2 1");
    EXPECT_EQ(pane_->GetSymbolId(), ID(1));
}

TEST_F(QuotePane, BearsAPageWithImpossibleSettings)
{
    // The list reads 3 1 2. Stored positions 1,2,0 make it 1 2 3. Positions 0,0,7 are no order of
    // three rows, and stored symbols that are not those of the list do not fit it; in both cases
    // it is sorted anew, which gives 3 2 1. An unknown field leaves the order of the list.
    const struct {
        const char* attributes;
        const char* shown;
    } cases[] = {
        {"Row='0' Column='99' ScreenStart='5000' FirstCol='800' ColumnWidth='1,2' GridAlign='2'", "3 1 2"},
        {"TitleListID='gone' ActiveSymbolID='none' SelectedGroup='4,-1' GroupType='1' GroupID='a'", "3 1 2"},
        {"SortColumn='48' Ascending='1' SortIdxInList='1,2,0'", "1 2 3"},
        {"SortColumn='48' Ascending='1' SortIdxInList='0,0,7'", "3 2 1"},
        {"SortColumn='48' Ascending='1' SortIdxInList='1,2,0' SortedSymbols='1.TW,2.TW,4.TW'", "3 2 1"},
        {"SortColumn='777' Ascending='1' SortIdxInList='2,1,0'", "3 1 2"},
        {"ListID='2,TOP,gone' ScreenStart='4' SortColumn='48' Ascending='2'", ""},
        {"ListID='2,TOP,FEW' GroupType='2' GroupID='TOP' SelectedGroup='0' ColumnWidth='9,0,0,4000,0'", "7 8 9"},
    };
    for (const auto& [attributes, shown] : cases) {
        page_.emplace(CSize{600, 300});
        Open(attributes);
        EXPECT_TRUE(Await([&] { return Shown() == shown; })) << attributes;
        EXPECT_TRUE(AwaitPrices()) << attributes;
        // Page down, a page of 10 by 10 pixels and a key on top: a view without room for a row
        // must be borne as well.
        input::PressKey(VK_NEXT);
        page_->MoveWindow({0, 0, 10, 10});
        input::PressKey(VK_DOWN);
        input::Settle();
    }
}

// --- Lists

TEST_F(QuotePane, TheBoxesSwitchGroupAndListAndTellThePage)
{
    Open("GroupType='6,2,1,2' GroupID='a,gone,b,TOP' SelectedGroup='0,1,2,3' SortColumn='1' Ascending='1'");
    // Of the four stored groups two make it into the box; "gone" names a group that the feed does
    // not have.
    EXPECT_EQ(Box(CQuoteTitleWnd::kGroupBox).GetCount(), 2);
    EXPECT_EQ(Box(CQuoteTitleWnd::kGroupBox).GetWindowText(), CString(text::MyLists));
    EXPECT_EQ(Box(CQuoteTitleWnd::kListBox).GetWindowText(), "我的");

    ChooseNext(CQuoteTitleWnd::kGroupBox);
    EXPECT_EQ(Shown(3), "1 2 3");
    // A change of list is told first, then the symbol that the cursor begins with in it.
    EXPECT_EQ(page_->TakeTold(), (Texts{"list 2,TOP,ALL", "publish 1.TW"}));
    input::PressKey(VK_NEXT); // the table has the keyboard again
    EXPECT_GT(Grid().GetFirstRow(), 0);

    ChooseNext(CQuoteTitleWnd::kListBox);
    EXPECT_EQ(Shown(), "7 8 9");
    EXPECT_EQ(pane_->GetSymbolId(), ID(7));
    EXPECT_EQ(pane_->GetTitle(CPaneWnd::Title::Current), "少数 报价组合");
    EXPECT_TRUE(AwaitPrices());
}

TEST_F(QuotePane, TheLinksAboveItOpenTheEditorsAndOnlyAWatchListHasOne)
{
    using Link = CQuoteTitleWnd::Link;
    const CQuoteTitleWnd& title = Open().GetTitleWnd();
    // A set of their ids: two entries prove that the links open different dialogs.
    std::set<int> dialogs;
    const auto lookAndLeave = [&] {
        dialogs.insert(GetActiveWindow()->GetDlgCtrlID());
        input::PressKey(VK_ESCAPE);
    };
    for (const Link link : {Link::List, Link::Columns})
        input::During({lookAndLeave}, [&] { input::Click(title, title.GetLinkRect(link).CenterPoint()); });
    EXPECT_EQ(dialogs.size(), 2u);

    SendMessage(pane_->GetSafeHwnd(), WM_SETSYMBOLLIST(CListID(kListGroup, "TOP,FEW")));
    EXPECT_TRUE(title.GetLinkRect(Link::List).IsEmpty());
}

TEST_F(QuotePane, FollowsThePagesListUnlessItIsHeld)
{
    // One list is a group of the market, the other names its stocks singly. A held group refuses
    // another group but still takes single stocks, as the fourth case shows.
    const CListID few(kListGroup, "TOP,FEW"), single(kListSymbols, "5.TW,4.TW");
    const struct {
        CString attributes;
        CListID list;
        const char* shown;
    } cases[] = {
        {"", few, "7 8 9"},
        {"LockSymbol='1'", few, "3 1 2"},
        {"LockGroup='1'", few, "3 1 2"},
        {"LockGroup='1'", single, "5 4"},
        {kAll + "LockGroup='1'", few, "7 8 9"},
        {"GroupType='1' GroupID='a' SelectedGroup='0'", few, "3 1 2"},
    };
    for (const auto& [attributes, list, shown] : cases) {
        const bool isTaken = SendMessage(Open(attributes).GetSafeHwnd(), WM_SETSYMBOLLIST(list));
        EXPECT_EQ(Shown(), shown) << attributes;
        // "3 1 2" is the table's own list, so any other text means that the message was taken, and
        // its result has to say the same.
        EXPECT_EQ(isTaken, CString(shown) != "3 1 2") << attributes;
    }
}

TEST_F(QuotePane, FollowsAListThatIsChangedOrDeletedElsewhere)
{
    Open();
    ASSERT_TRUE(AwaitPrices());
    ClickTitle(kPriceColumn);
    ClickLine(1);
    // The same list comes once more, so the table keeps the sort of the click. With other stocks
    // it falls back to the order of the list, and the cursor stays on stock 2, which is in both.
    SetMine("3 1 2");
    EXPECT_EQ(Shown(), "3 2 1") << "nothing is new";
    SetMine("5 4 2 6");
    EXPECT_EQ(Shown(), "5 4 2 6");
    EXPECT_EQ(pane_->GetSymbolId(), ID(2));
    EXPECT_TRUE(AwaitPrices());

    // The table may not stay on a list that is gone, so it turns to another and takes the cursor
    // to that list's first symbol.
    DeleteMine();
    EXPECT_EQ(pane_->GetListText(), "1,ZELKSYSLIST1");
    EXPECT_EQ(pane_->GetSymbolId(), "TSE.TW");
}

TEST_F(QuotePane, ThePageOfSomebodyElseBringsItsListAndColumnsAlong)
{
    CPageArea whole;
    whole.SetSingle(1000, 1000);
    PageModel pages;
    pages.InsertPage(0, std::make_unique<PageData>());
    pages.GetPage(0)->SetFromArea(whole);
    Owned<CPaneDescriptor> tab = MakeTab();
    tab->rect = pages.GetPage(0)->GetPagePaneInfo(0)->rect;
    // The page model is built by hand, so the tab needs the rectangle of the place that it is put
    // into.
    pages.GetPage(0)->GetPane(0)->tabs[0] = std::move(tab);
    const std::optional<CString> file = WritePageFile(pages, PagePlace::User);
    ASSERT_TRUE(file);

    // Both managers start again in another folder, as on the machine of somebody else. What they
    // know of "MINE" and "T" afterwards has come out of the page file.
    const CString otherFolder = GetUserDataFolder() + "\\Other";
    Lists().Init(otherFolder);
    Titles().Init(otherFolder);
    const std::unique_ptr<PageModel> read = ReadPages(*file, PagePlace::User);
    ASSERT_TRUE(read);
    const auto& settings =
        dynamic_cast<const CQuoteModeData&>(*read->GetPage(0)->GetPagePaneInfo(0)->GetCurrentModeData());
    EXPECT_EQ(*settings.GetListID(), CListID(kListUser, "MINE"));
    CString columns;
    settings.GetTitleID(columns);
    EXPECT_EQ(columns, "T");
    EXPECT_TRUE(Titles().GetTitle("T"));
}

TEST_F(QuotePane, AHiddenTabWhoseListIsDeletedComesBackWithAnother)
{
    constexpr int kSeenBefore = 0, kInFront = 1, kNeverSeen = 2;
    CPaneFrame::Tabs tabs;
    for (const CString& attributes : {CString(), kAll, CString()})
        tabs.push_back(MakeTab(attributes));
    CPaneFrame& place = page_->AddPlace(std::move(tabs));
    // The first tab is shown once and then hidden, the third never. They may differ in what they
    // hold when the list goes, so both are tried.
    place.SwitchToIndex(kSeenBefore);
    place.SwitchToIndex(kInFront);
    DeleteMine();

    for (const int tab : {kSeenBefore, kNeverSeen}) {
        SCOPED_TRACE(tab);
        place.SwitchToIndex(tab);
        input::Settle();
        pane_ = dynamic_cast<CQuotePaneWnd*>(place.GetCurrentPaneWnd());
        EXPECT_EQ(pane_->GetListText(), "1,ZELKSYSLIST1");
        EXPECT_EQ(pane_->GetSymbolId(), "TSE.TW");
    }
}

TEST_F(QuotePane, StaysSortedWhenASymbolLeavesTheMarket)
{
    Open("ListID='2,TOP,FEW'");
    ASSERT_TRUE(AwaitPrices());
    ClickTitle(kPriceColumn);
    ClickLine(1);
    feed_->GetReceiver().OnSymbolRemoved(ID(8));
    // The row stays until the group itself changes, but its price is emptied.
    EXPECT_TRUE(Await([&] { return Cell(1, field::Price) == kNoText; })) << "its last price must not look alive";
    EXPECT_EQ(Shown(), "9 8 7");

    std::erase(feed_->groups[2].symbols, ID(8));
    feed_->GetReceiver().OnGroupsChanged(1);
    // The sort holds without the lost stock: 9 8 7 becomes 9 7. The cursor stood on 8 and goes to
    // 7, which moves into its row.
    EXPECT_TRUE(Await([&] { return Shown() == "9 7"; })) << Shown();
    EXPECT_EQ(pane_->GetSettings().GetActiveSymbolID(), ID(7));
    EXPECT_EQ(page_->TakeTold().back(), "publish " + ID(7));
    EXPECT_TRUE(AwaitPrices());
}

TEST_F(QuotePane, WhatHeHoldsStaysSortedWhenAFillJoinsIt)
{
    const auto hold = [](const CString& symbols) {
        KYSSetAccountHolding("TS", "1001", 1, symbols);
        input::Settle();
    };
    hold("3.TW,1.TW,2.TW");
    Open("ListID='6,'");
    ASSERT_TRUE(AwaitPrices());
    ClickTitle(kPriceColumn);
    EXPECT_EQ(Shown(), "3 2 1");
    // Cleared here, so that a change found at the end can only come from the new holding and not
    // from the click that sorted.
    page_->change.reset();
    hold("3.TW,1.TW,2.TW,4.TW");
    EXPECT_EQ(Shown(), "3 2 1") << "the mouse is over them";
    // While the pointer is over the rows they keep still, so that none slips away under it. Once
    // it is gone the new stock takes its place.
    SetCursorPos({});
    EXPECT_TRUE(Await([&] { return Shown() == "4 3 2 1"; })) << Shown();
    EXPECT_FALSE(page_->change) << "he has done nothing";
}

TEST_F(QuotePane, TakesOverTheOrderOfAnotherTableOfTheSameSearch)
{
    const CString found = Join(Texts{ID(1), ID(2), ID(3)}, ",");
    const HWND table = Open("ListID='5," + found + "'").GetSafeHwnd();
    ListSort sort{.list = ID(4), .field = field::Price, .direction = 1, .positions = {2, 0, 1}, .symbol = ID(2)};
    SendMessage(table, WM_SORTCOLUMN(sort));
    // The order came from a table with another list, so its positions mean nothing here and are
    // passed over.
    EXPECT_EQ(Shown(), "1 2 3");
    sort.list = found;
    SendMessage(table, WM_SORTCOLUMN(sort));
    // Positions 2, 0, 1 of the list 1 2 3 give 3 1 2, and the cursor goes to the symbol that was
    // sent along.
    EXPECT_EQ(Shown(), "3 1 2");
    EXPECT_EQ(pane_->GetSymbolId(), ID(2));
}

TEST_F(QuotePane, MeasuresANewFontOnlyWhenItHasTextsAgain)
{
    Open();
    feed_->SetQuote(ID(1), {{field::TotalVolume, 1'234'567'890}});
    ASSERT_TRUE(Await([&] { return Cell(1, field::TotalVolume) == "1234567890"; }));
    pane_->ExecuteCommand(cmd::FitColumns);
    const std::vector<int> widths = pane_->GetSettings().GetColumnWidths();
    pane_->OnViewShown(false);
    pane_->OnFontChanged();
    // While hidden the table has no texts to measure, so the widths of the long volume have to
    // stay.
    EXPECT_EQ(pane_->GetSettings().GetColumnWidths(), widths);
}

TEST_F(QuotePane, ItsEditorEndsWithIt)
{
    Open();
    // The step destroys the table while the command is still waiting for its editor. The command
    // must come back and leave the list unchanged.
    input::During({[this] { pane_->DestroyWindow(); }}, [this] { pane_->ExecuteCommand(cmd::EditSymbols); });
    EXPECT_EQ(GetMine(), "3 1 2");
}

// --- Cursor and grids

TEST_F(QuotePane, OneListGoesOnThroughSeveralGridsAndTheCursorTellsThePage)
{
    page_.emplace(CSize{1200, 300});
    CQuotePaneWnd& pane = Open(kAll);
    pane.ExecuteCommand(cmd::ThreeColumns);
    const int lines = Grid().GetVisibleRowCount();
    ASSERT_EQ(pane.GetGridCount(), 3);
    EXPECT_EQ(Grid(2).GetFirstRow(), 2 * lines);
    ASSERT_TRUE(AwaitPrices());

    ClickLine(lines - 1, 1);
    // With 10 lines, the last line of the middle grid is row 19 and holds stock 20.
    EXPECT_EQ(page_->TakeTold(), Texts{"publish " + ID(2 * lines)});
    input::PressKey(VK_DOWN);
    EXPECT_EQ(std::pair(Grid(1).GetCursorRow(), Grid(2).GetCursorRow()), std::pair(-1, 0));
    page_->TakeTold();
    input::PressKey(VK_LEFT);
    // Left leads to the same line of the grid before it: with 10 lines, from stock 21 to stock 11.
    EXPECT_EQ(page_->TakeTold(), (Texts{"publish " + ID(lines + 1), "link " + ID(lines + 1)}));
    input::SavePicture(*page_, "QuoteThreeGrids");

    EXPECT_TRUE(SendMessage(pane.GetSafeHwnd(), WM_SETSYMBOL(ID(kStocks))));
    EXPECT_EQ(Grid(2).GetFirstRow() + Grid(2).GetCursorRow(), kStocks - 1);
    EXPECT_FALSE(SendMessage(pane.GetSafeHwnd(), WM_SETSYMBOL("none.TW")));
    EXPECT_EQ(page_->TakeTold(), Texts());
}

// --- Columns

TEST_F(QuotePane, MovedInsertedAndDeletedColumnsLeaveTheOthersAsTheyWere)
{
    CQuotePaneWnd& other = Open();
    page_->MoveWindow({0, 0, 1200, 300});
    Open("ColumnWidth='70,71,72,73,74' SortColumn='1' Ascending='2'");
    const auto middleOf = [&](int column) { return Grid().GetHeaderCellRect(column).CenterPoint(); };
    // Column 4 cannot be dropped among those that stay at the left, so this drag changes nothing.
    // The next one puts it before column 2, and its width of 74 goes with it.
    Drag(middleOf(4), middleOf(0)); // not among those that stay
    Drag(middleOf(4), middleOf(2));
    EXPECT_EQ(pane_->GetSettings().GetColumnWidths(), (std::vector{70, 71, 74, 72, 73}));
    EXPECT_EQ(Shown(), "1 2 3");
    // Both tables use the column set "T", so the other one must show the moved column too.
    EXPECT_EQ(other.GetGrid(0).GetColumnField(2), field::Change);

    const auto chooseAt = [&](int column, std::vector<int> keys) {
        const auto press = [&] {
            for (const int key : keys)
                input::PressKey(key);
        };
        const auto confirm = [&] {
            // Two keys delete a column, which asks for a yes. Three keys insert one, which asks
            // nothing.
            if (keys.size() == 2) input::AnswerBox(DialogResult::Yes);
        };
        input::During({press, confirm}, [&] { input::Click(Grid(), middleOf(column), input::Button::Right); });
        input::Settle();
    };
    chooseAt(3, {VK_DOWN, VK_RETURN});
    chooseAt(2, {VK_UP, VK_RIGHT, VK_RETURN});
    Titles().Update();
    // After the move the fields are 1,2,78,48,52. Deleting column 3 takes out 48, and the new
    // field 1 comes in behind column 2.
    EXPECT_EQ(Titles().GetTitle("T")->GetFieldList(), "1,2,78,1,52");
    EXPECT_EQ(Grid().GetColumn(4).width, 73);
    EXPECT_GT(Grid().GetColumn(3).width, 40);
    // The rows were sorted by a column that no longer exists, and they still keep their order.
    EXPECT_EQ(Shown(), "1 2 3");
}

TEST_F(QuotePane, ColumnsThatDoNotFitAreShiftedIntoView)
{
    Open("ColumnWidth='100,100,200,200,200'");
    EXPECT_FALSE(pane_->GetCommandFace(cmd::ShiftColumnsLeft).IsEnabled());
    ClickButton(cmd::ShiftColumnsRight);
    // The columns need 800 pixels and the page has 600. The button shifts once and the key a
    // second time, until the last one is whole.
    input::PressKey(VK_RIGHT, {.control = true});
    EXPECT_EQ(Grid().GetHeaderCellRect(4).Width(), 200);
    EXPECT_EQ(Grid().GetHeaderCellRect(1).right, 200);
    EXPECT_FALSE(pane_->GetCommandFace(cmd::ShiftColumnsRight).IsEnabled());
    EXPECT_EQ(page_->change, PageChange::View) << "he is asked to save a page that he has only read";

    page_->MoveWindow({0, 0, 900, 300});
    input::Settle();
    // In 900 pixels all 800 have room, so the shift is undone and the third column begins behind
    // the first two, at 200.
    EXPECT_EQ(Grid().GetHeaderCellRect(kPriceColumn).left, 200);
    EXPECT_FALSE(pane_->GetScrollWnd().IsWindowVisible());
}

// With large letters code and name would leave room for none of them.
TEST_F(QuotePane, EachNumberCanBeSeenWholeBesideTheCode)
{
    constexpr int kWidth = 180;
    Open("ColumnWidth='100,150,180,180,180'");
    const auto shift = [&](CommandId command) {
        return pane_->GetCommandFace(command).IsEnabled() && pane_->ExecuteCommand(command);
    };
    for (const int width : {310, 500, 650}) {
        page_->MoveWindow({0, 0, width, 300});
        input::Settle();
        // Each width begins at the left end, so the shifts below pass through all positions.
        while (shift(cmd::ShiftColumnsLeft)) {
        }
        std::set<int> seen;
        do {
            EXPECT_EQ(Grid().GetHeaderCellRect(0).Width(), 100);
            for (int column = kPriceColumn; column < Grid().GetColumnCount(); ++column) {
                if (Grid().GetHeaderCellRect(column).IsEmpty()) continue;
                // A column that is cut would be narrower than 180. Those out of view are skipped
                // above, and the set must still hold all three numbers in the end.
                EXPECT_EQ(Grid().GetHeaderCellRect(column).Width(), kWidth) << column << " within " << width;
                seen.insert(column);
            }
        } while (shift(cmd::ShiftColumnsRight));
        EXPECT_EQ(std::ssize(seen), Grid().GetColumnCount() - kPriceColumn) << width;
    }
}

TEST_F(QuotePane, ItComesBackWithTheColumnsThatHeHasShiftedIntoView)
{
    Open("ColumnWidth='250,250,250,250,250'");
    const auto resize = [this](int width) {
        page_->MoveWindow({0, 0, width, 300});
        input::Settle();
    };
    resize(670);
    const auto getPlaces = [this] {
        std::vector<CRect> places;
        for (int column = 0; column < Grid().GetColumnCount(); ++column)
            places.push_back(Grid().GetHeaderCellRect(column));
        return places;
    };
    ASSERT_TRUE(pane_->ExecuteCommand(cmd::ShiftColumnsLeft)); // to the whole name
    // The columns need 1250 pixels. In 1500 nothing is shifted, yet back in 670 the former shift
    // must return, after one step to the right as well as after two.
    for (int step = 0; step < 2; ++step) {
        ASSERT_TRUE(pane_->ExecuteCommand(cmd::ShiftColumnsRight));
        const std::vector<CRect> before = getPlaces();
        resize(1500);
        resize(670);
        EXPECT_EQ(getPlaces(), before);
    }
}

TEST_F(QuotePane, MeasuredColumnsBeginAtTheLeftAgain)
{
    Open("ColumnWidth='100,100,200,200,200'");
    ClickButton(cmd::ShiftColumnsRight);
    ASSERT_EQ(pane_->GetSettings().gridAlign, GridAlign::Right);
    page_->MoveWindow({0, 0, 300, 300});
    pane_->ExecuteCommand(cmd::FitColumns);
    // The new widths no longer belong to the shift, so the view starts again at the left, with its
    // first column whole.
    EXPECT_EQ(pane_->GetSettings().gridAlign, GridAlign::Left);
    const int first = Grid().GetFirstScrollColumn();
    EXPECT_EQ(Grid().GetHeaderCellRect(first).Width(), Grid().GetColumn(first).width);
}

// --- Turning by itself

TEST_F(QuotePane, TurnsItsPagesByItselfWithoutTellingThePage)
{
    Open(kAll + "CycleMode='1' CycleTime='3'");
    // A full view further, and by itself. The cursor has stayed on stock 1, the page has heard
    // nothing, and nothing is there to be saved.
    ASSERT_TRUE(Await([&] { return Grid().GetFirstRow() == Grid().GetVisibleRowCount(); }));
    EXPECT_TRUE(AwaitPrices());
    EXPECT_EQ(pane_->GetSymbolId(), ID(1));
    EXPECT_EQ(page_->TakeTold(), Texts());
    EXPECT_FALSE(page_->change);
}

TEST_F(QuotePane, TheFieldsOfAColumnTakeTurns)
{
    ASSERT_TRUE(Titles().AddNewTitle("U", "U", 1, "1,2,48/52,78"));
    Open("TitleListID='U'");
    // Two fields share the third column and come in turn: the price, the volume, and the price
    // again. The column beside it has one field and stays.
    ASSERT_TRUE(Await([&] { return Grid().GetColumnField(kPriceColumn) == field::TotalVolume; }));
    EXPECT_EQ(Grid().GetColumnField(kPriceColumn + 1), field::Change);
    EXPECT_TRUE(Await([&] { return Cell(0, field::TotalVolume) == "5"; }));
    EXPECT_TRUE(Await([&] { return Grid().GetColumnField(kPriceColumn) == field::Price; }));
}

// --- Settings

TEST_F(QuotePane, NewSettingsKeepTheOrderUnlessColumnsOrListAreOthers)
{
    // The tables begin sorted upwards. A cursor or a font keeps that order, other columns bring
    // back the order of the list, and only another list is told to the page.
    const struct {
        void (*change)(CQuoteModeData&);
        const char* shown;
        Texts told;
    } cases[] = {
        {[](CQuoteModeData& settings) { settings.SetRow(2); }, "1 2 3", {}},
        {[](CQuoteModeData& settings) { settings.fontSize = 24; }, "1 2 3", {}},
        {[](CQuoteModeData& settings) { settings.titleListID = "_1"; }, "3 1 2", {}},
        {[](CQuoteModeData& settings) {
             settings.SetListID({kListGroup, "TOP,FEW"});
         },
         "7 8 9",
         {"list 2,TOP,FEW", "publish 7.TW"}},
    };
    for (const auto& [change, shown, told] : cases) {
        page_.emplace(CSize{600, 300});
        // A copy, so the table still has its old settings to compare with when the changed ones
        // are applied.
        CQuoteModeData settings = Open("SortColumn='1' Ascending='2'").GetSettings();
        change(settings);
        pane_->ApplyModeSetting(settings);
        EXPECT_EQ(Shown(), shown);
        EXPECT_EQ(page_->TakeTold(), told);
        EXPECT_EQ(page_->change, PageChange::Content);
        EXPECT_TRUE(AwaitPrices());
        EXPECT_GE(Grid().GetColumn(kPriceColumn).width, Grid().GetHeaderCaptionWidth(field::Price));
    }
}

// --- Editing

TEST_F(QuotePane, ATableThatTurnsItsPagesIsEditedOnlyOnceItStops)
{
    SetMine(Replace(Join(feed_->groups[1].symbols, " "), ".TW", ""));
    Open();
    ClickButton(cmd::RotateSymbols);
    const auto edit = [&] { pane_->ExecuteCommand(cmd::EditSymbols); };
    // No leaves the table turning and opens no editor. Yes stops it, and the second step then
    // closes the editor that follows.
    input::During({[] { input::AnswerBox(DialogResult::No); }}, edit);
    EXPECT_TRUE(pane_->GetSettings().cycleMode);
    input::During({[] { input::AnswerBox(DialogResult::Yes); }, [] { input::PressKey(VK_ESCAPE); }}, edit);
    EXPECT_FALSE(pane_->GetSettings().cycleMode);
}

TEST_F(QuotePane, EditsTheRightLinesOfASortedList)
{
    using Item = dialog::EditSymbols;
    SetMine(":甲 1 3 2 :乙 9");
    Open();
    ASSERT_TRUE(AwaitPrices());
    ClickTitle(kPriceColumn);
    ASSERT_EQ(Shown(), ":甲 3 2 1 :乙 9");
    ClickLine(1);

    const auto press = [](ControlId<CButton> id) {
        dynamic_cast<CButton&>(*GetActiveWindow()->GetDlgItem(id.value)).Click();
    };
    const auto add = [](const CString& code) {
        input::Type(code);
        input::PressKey(VK_RETURN);
    };
    const auto isToldThatItExists = [] { EXPECT_EQ(input::AnswerBox(DialogResult::Ok), CString(text::SymbolExists)); };
    // The steps run one by one while the editor is open. Stock 5 goes in below stock 3 and then
    // moves down behind 2. Adding 1 again is refused, but it brings the cursor there, so replacing
    // turns 1 into 6.
    input::During({[&] { add("5"); },
                   [&] { EXPECT_EQ(Shown(), ":甲 3 5 2 1 :乙 9"); },
                   [&] { press(Item::MoveDown); },
                   [&] { input::SavePicture(*GetActiveWindow(), "QuoteEditSymbols"); },
                   [&] { add("1"); },
                   isToldThatItExists,
                   [&] {
                       input::DoubleClick(*GetActiveWindow()->GetDlgItem(Item::Typed.value), {5, 5});
                   },
                   [&] { input::Type("股票6"); },
                   [&] { press(Item::Replace); },
                   [&] { press(Item::Ok); }},
                  [&] { pane_->ExecuteCommand(cmd::EditSymbols); });
    input::Settle();
    EXPECT_EQ(Shown(), ":甲 3 2 5 6 :乙 9");
    // The stored list keeps its own order: 1 3 2 became 1 3 5 2, then 1 3 2 5, then 6 3 2 5. What
    // the table shows is the sorted view with those edits applied.
    EXPECT_EQ(GetMine(), ":甲 6 3 2 5 :乙 9");
    EXPECT_TRUE(AwaitPrices());

    ClickLine(2);
    // Three presses without a release between them count as one held key, so just stock 2 goes and
    // the cursor lands on 5.
    for (const bool isDown : {true, true, true, false}) // held, it takes out one
        input::HoldKey(VK_DELETE, isDown);
    input::Settle();
    EXPECT_EQ(Shown(), ":甲 3 5 6 :乙 9");
    EXPECT_EQ(GetMine(), ":甲 6 3 5 :乙 9");
    EXPECT_EQ(pane_->GetSettings().GetActiveSymbolID(), ID(5));
    EXPECT_TRUE(AwaitPrices());
}

TEST_F(QuotePane, ItsEditorShowsWhatItWouldDeleteAlsoWhenTheListChangesElsewhere)
{
    using Item = dialog::EditSymbols;
    Open();
    ClickLine(0);
    const auto getSymbol = [] { return Left(GetActiveWindow()->GetDlgItem(Item::Cursor.value)->GetWindowText(), 1); };
    input::During({[&] { EXPECT_EQ(getSymbol(), "3"); },
                   [] { SetMine("1 2"); },
                   [&] { EXPECT_EQ(getSymbol(), "1"); },
                   [] { input::PressKey(VK_ESCAPE); }},
                  [&] { pane_->ExecuteCommand(cmd::EditSymbols); });
}

TEST_F(QuotePane, AListCanBeEmptiedAndFilledAgainButAGroupStays)
{
    SetMine(":甲 1");
    Open();
    input::PressKey(VK_DELETE);
    // The first key took out the only stock. The second finds just the heading, which stays, and
    // the table has no active symbol.
    input::PressKey(VK_DELETE);
    EXPECT_EQ(GetMine(), ":甲");
    EXPECT_EQ(pane_->GetSettings().GetActiveSymbolID(), "");
    input::During({[] { input::Type("4"); }, [] { input::PressKey(VK_RETURN); }, [] { input::PressKey(VK_ESCAPE); }},
                  [&] { pane_->ExecuteCommand(cmd::EditSymbols); });
    EXPECT_EQ(Shown(), ":甲 4");
    EXPECT_EQ(GetMine(), ":甲 4");

    SendMessage(pane_->GetSafeHwnd(), WM_SETSYMBOLLIST(CListID(kListGroup, "TOP,FEW")));
    // A group belongs to the market and not to the customer, so the key does nothing and the
    // editor is not offered.
    input::PressKey(VK_DELETE);
    EXPECT_EQ(Shown(), "7 8 9");
    EXPECT_FALSE(pane_->GetCommandFace(cmd::EditSymbols).IsEnabled());
}
} // namespace
