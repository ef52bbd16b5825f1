/*
 * Runs the whole program against the simulated market and drives its home page with mouse and
 * keys. The fixture stops the clock, logs in, opens the page and waits until the first table has
 * its prices; tests then read the table's rows, cells and settings. Pages of the tests' own are
 * saved as system files and opened by link. The pointer to the table belongs to one page, so it is
 * fetched again whenever a test opens another page or restarts the program.
 */
#include "base/SysParam.h"
#include "clock/Clock.h"
#include "core/File.h"
#include "exchange/HouseFeed.h"
#include "frame/MainFrame.h"
#include "kyRcFile/RcFile.h"
#include "printing/PreviewView.h"
#include "quote/QuotePaneWnd.h"
#include "quote/QuoteScrollWnd.h"
#include "quote/QuoteTitleWnd.h"
#include "resources/commands/Frame.h"
#include "resources/commands/Pages.h"
#include "resources/commands/Panes.h"
#include "resources/dialogs/Printing.h"
#include "testing/FindWindow.h"
#include "testing/Steps.h"
#include "testing/TestProgram.h"
#include "ui/Printing.h"

namespace
{
std::vector<CQuotePaneWnd*> FindTables(CWnd& within) { return FindShownPanes<CQuotePaneWnd>(within); }

// They are linked, and show one group.
CString MakePageOfTwoTables()
{
    // Takes three values in this order: index, rectangle and column set. Both places get the same
    // SyncID, and they begin with the same list.
    constexpr const char* kPlace = R"(<Pane Index="%d" ModeNo="1" Active="0" RotateTime="3"><Modes Index="0">
        <Param Rect="%s" Mode="4" SyncID="0"/>
        <Mode Index="4" Init="1" ListID="2,G00010,G10010028" TitleListID="%s" ShowTitle="1" LockSymbol="0" LockGroup="0"
              Column="1" CycleMode="0" SortColumn="-1" Ascending="0" CycleTime="10"/></Modes></Pane>)";
    // The page measures 1000 by 1000, so the first table fills the upper half, 1 to 499, and the
    // second the lower half, 501 to 999.
    return R"(<Page Version="115" PageNo="1" Active="0" RotateTimer="3"><Pages Index="0">
        <Param Size="1000,1000" Active="0" PaneNo="2" Name="two"/>)" +
           Format(kPlace, 0, "1,1,999,499", "_1") + Format(kPlace, 1, "1,501,999,999", "_3") + "</Pages></Page>";
}

// The program on the house market, in the middle of a trading day.
class HomePage : public testing::Test
{
protected:
    HomePage()
    {
        // The same moment as 37'800'000 milliseconds after midnight. It stands still, so prices
        // stay put until a test lets the clock run.
        house::SetClock({.date = 20261224, .millisecond = (10 * 60 + 30) * 60'000}, 0);
        program_.emplace(house::MakeFeed(market_));
        LogIn();
    }

    ~HomePage() override
    {
        program_.reset();
        house::ResetClock();
    }

    // A method of its own because the test of a restart needs it a second time. An ASSERT that
    // fails leaves this method but not the test, so tests check the table before they use it.
    void LogIn()
    {
        CMainFrame& frame = program_->GetFrame();
        frame.SetWindowPlacement({.normal = {0, 0, 1920, 1020}});
        program_->LogIn("2330.TW");
        frame.OpenLink("page://[Kyro.RCFILE]\\HOME");
        // After a restart the old pointer would lead to a window that is gone. Null also tells a
        // test that no table came.
        table_ = nullptr;
        ASSERT_TRUE(Await([&] { return !FindTables(frame).empty(); }));
        table_ = FindTables(frame).front();
        // The order matters: the table must exist before its cells can be read, and the market
        // must have said everything before the rows are judged.
        ASSERT_TRUE(Await(house::HasToldAll));
        ASSERT_TRUE(Await([&] { return HasAllPrices(); }));
        input::Settle();
    }

    bool HasAllPrices() const
    {
        const CQuoteRows& rows = table_->GetRows();
        // The end is cut at the last row. With first row 0, 30 lines and 12 symbols, rows 0 to 11
        // are read.
        const int end = std::min(Grid().GetFirstRow() + Grid().GetVisibleRowCount(), rows.GetCount());
        for (int row = Grid().GetFirstRow(); row < end; ++row) {
            // The reference price is asked for and not the last price, since a symbol that has not
            // traded yet has no last price and the wait would not end.
            if (Cell(row, field::ReferencePrice) == kNoText) return false;
        }
        return end > 0;
    }

    CQuoteGridWnd& Grid() const { return table_->GetGrid(0); }
    CString Cell(int row, int field) const
    {
        // Rows may be sorted, while the engine keeps its items in the order of the list. The
        // listIndex leads from the one to the other.
        return table_->GetFieldEngine().GetFieldString(table_->GetRows()[row].listIndex, field);
    }

    house::Market market_;
    std::optional<CTestProgram> program_;
    CQuotePaneWnd* table_ = nullptr;
};

TEST_F(HomePage, FillsTheScreenWithLivingPricesAndCutsNothing)
{
    ASSERT_TRUE(table_);
    // Changes that still wait could make a text longer after it was measured, so the widths are
    // compared only once none is left.
    ASSERT_TRUE(Await([&] { return !table_->GetFieldEngine().GetChangeSet().HasChanges(); }));
    const int lines = std::min(Grid().GetVisibleRowCount(), table_->GetRows().GetCount());
    EXPECT_GE(lines, Grid().GetVisibleRowCount() - 2);
    // Nothing to shift to means that the columns all fit beside each other.
    EXPECT_FALSE(table_->GetCommandFace(cmd::ShiftColumnsRight).IsEnabled());
    for (int column = 0; column < Grid().GetColumnCount(); ++column) {
        const int field = Grid().GetColumnField(column);
        for (int row = 0; row < lines; ++row)
            EXPECT_LE(Grid().MeasureCell(field, Cell(row, field)), Grid().GetColumn(column).width) << field;
    }

    const int row = table_->GetRows().FindRowOfSymbol("2330.TW");
    const CString volume = Cell(row, field::TotalVolume);
    // The clock now runs, so trades go on and the volume of this symbol must rise above the one
    // read before.
    house::SetClockSpeed(20);
    EXPECT_TRUE(Await([&] { return ToInt(Cell(row, field::TotalVolume)) > ToInt(volume); }));
    input::SavePicture(program_->GetFrame(), "HomePage");
}

TEST_F(HomePage, InsertTakesTheTypedSymbolIntoTheListAndARowsMenuMovesTheCursor)
{
    ASSERT_TRUE(table_);
    program_->GetFrame().SetForegroundWindow();
    input::Click(Grid(), Grid().GetCellRect(2, 3).CenterPoint());
    input::Type("2501");
    input::PressKey(VK_INSERT);
    ASSERT_TRUE(Await([&] { return table_->GetRows()[2].symbol == "2501.TW" && HasAllPrices(); }));
    EXPECT_EQ(table_->GetSymbolId(), "2501.TW");

    // A list that he cannot change leaves it to one that he can.
    ASSERT_TRUE(program_->GetFrame().GetSymbolInput().SetListOnPage(CListID(kListGroup, "G00010,G10010023")));
    input::Type("00005");
    CString offered;
    // The step runs while the dialog is open. It notes what the box with the focus holds and
    // leaves by Escape, so no list is changed.
    const auto read = [&offered] {
        offered = GetFocus()->GetWindowText();
        input::PressKey(VK_ESCAPE);
    };
    input::During({read}, [] { input::PressKey(VK_INSERT); });
    EXPECT_EQ(offered, "00005.HK");
    ASSERT_TRUE(Await([this] { return HasAllPrices(); }));

    // Where the click lands decides which menu comes: 15 pixels into the name gives that of the
    // row, a price that of the pane.
    const CRect name = Grid().GetCellRect(4, 1);
    const std::pair<const char*, CPoint> places[] = {{"QuoteRowMenu", {name.left + 15, name.CenterPoint().y}},
                                                     {"QuotePaneMenu", Grid().GetCellRect(4, 3).CenterPoint()}};
    for (const auto& [picture, at] : places) {
        const auto look = [&] { input::SavePicture(program_->GetFrame(), picture); };
        input::Move(Grid(), at);
        input::During({look, [] { input::PressKey(VK_ESCAPE); }},
                      [&] { input::Click(Grid(), at, input::Button::Right); });
    }
    // Neither menu was used, so the right click alone has moved the cursor to row 4.
    EXPECT_EQ(table_->GetSymbolId(), table_->GetRows()[4].symbol);
}

TEST_F(HomePage, TheSymbolBoxNamesWhatThePageShowsWhicheverWayHeTakes)
{
    ASSERT_TRUE(table_);
    CMainFrame& frame = program_->GetFrame();
    frame.SetForegroundWindow();
    const auto expectSame = [&](const char* way) {
        EXPECT_EQ(frame.GetSymbolInput().GetSymbolText(), table_->GetSymbolId()) << way;
    };
    input::Click(Grid(), Grid().GetCellRect(2, 3).CenterPoint());
    EXPECT_EQ(table_->GetSymbolId(), table_->GetRows()[2].symbol);
    expectSame("a price");
    // From row 2, where the click has put the cursor, Down leads to row 3.
    input::PressKey(VK_DOWN);
    EXPECT_EQ(table_->GetSymbolId(), table_->GetRows()[3].symbol);
    expectSame("an arrow key");

    const CString list = table_->GetListText();
    // The list is refused, so table, cursor and symbol box must all stand as before.
    EXPECT_FALSE(frame.GetSymbolInput().SetListOnPage(CListID(kListGroup, "none,none")));
    EXPECT_EQ(table_->GetListText(), list);
    EXPECT_EQ(table_->GetSymbolId(), table_->GetRows()[3].symbol);
    expectSame("a list that it is not for");
}

TEST_F(HomePage, ALinkedTableFollowsListAndCursor)
{
    CString error;
    ASSERT_TRUE(kyRcSaveSysFile("QUOTE_TW", MakePageOfTwoTables(), error));
    CMainFrame& frame = program_->GetFrame();
    frame.OpenLink("page://[Kyro.RCFILE]\\QUOTE_TW");
    frame.ExecuteCommand(cmd::WhiteScheme);
    ASSERT_TRUE(Await([&] { return FindTables(frame).size() == 2; }));
    // The page was replaced, so both pointers are taken anew. Only the first table is operated;
    // the second must follow by itself.
    table_ = FindTables(frame).front();
    const CQuotePaneWnd& other = *FindTables(frame).back();

    table_->GetTitleWnd().GetDlgItem(CQuoteTitleWnd::kListBox.value)->SetFocus();
    // Up takes the entry above the present one, which changes the list from G10010028 to
    // G10010023.
    input::PressKey(VK_UP);
    EXPECT_EQ(other.GetListText(), "2,G00010,G10010023");
    input::PressKey(VK_NEXT);
    input::Click(Grid(), Grid().GetCellRect(5, 3).CenterPoint());
    EXPECT_GT(other.GetGrid(0).GetFirstRow(), 0);
    EXPECT_EQ(other.GetSymbolId(), table_->GetRows()[Grid().GetFirstRow() + 5].symbol);
    ASSERT_TRUE(Await([&] { return HasAllPrices(); })); // no more news need come for what was painted as a whole
    input::Settle();
    input::SavePicture(frame, "QuoteLinked");
}

TEST_F(HomePage, ReturnOpensTheCustomersOwnPageWithTheList)
{
    ASSERT_TRUE(table_);
    CString error;
    ASSERT_TRUE(kyRcSaveSysFile("OWN", MakePageOfTwoTables(), error));
    GetSysParam().trendPage = "[Kyro.RCFILE]\\OWN";
    CMainFrame& frame = program_->GetFrame();
    frame.SetForegroundWindow();
    input::Click(Grid(), Grid().GetCellRect(4, 3).CenterPoint());
    // Read before Return, because the page with this table is replaced by the other one.
    const CString list = table_->GetListText();

    input::PressKey(VK_RETURN);
    ASSERT_TRUE(Await([&] { return FindTables(frame).size() == 2; }));
    input::Settle();
    EXPECT_EQ(FindTables(frame).front()->GetListText(), list);
}

TEST_F(HomePage, AloneOnTheScreenItHasNeitherLinksNorScrollColumn)
{
    ASSERT_TRUE(table_);
    // The next group holds more symbols than fit, so the scroll column has a reason to be there
    // when the table is not alone.
    table_->GetTitleWnd().GetDlgItem(CQuoteTitleWnd::kGroupBox.value)->SetFocus();
    input::PressKey(VK_DOWN); // a long list
    // The command switches back and forth, so the first turn leaves the table alone and the second
    // restores it.
    for (const bool isAlone : {true, false}) {
        program_->GetFrame().ExecuteCommand(cmd::FullScreenAlone);
        input::Settle();
        EXPECT_EQ(table_->GetScrollWnd().IsWindowVisible(), !isAlone);
        EXPECT_EQ(table_->GetTitleWnd().GetLinkRect(CQuoteTitleWnd::Link::Columns).IsEmpty(), isAlone);
        if (isAlone) input::SavePicture(program_->GetFrame(), "QuoteAlone");
    }
}

TEST_F(HomePage, PrintedAloneItHoldsEverySymbolOnceWithItsPrices)
{
    ASSERT_TRUE(table_);
    CMainFrame& frame = program_->GetFrame();
    frame.SetForegroundWindow();
    CString error;
    ASSERT_TRUE(kyRcSaveSysFile("OWN", Replace(MakePageOfTwoTables(), "G10010028", "G10010020"), error));
    frame.OpenLink("page://[Kyro.RCFILE]\\OWN");
    ASSERT_TRUE(Await([&] { return FindTables(frame).size() == 2; }));
    table_ = FindTables(frame).front();
    ASSERT_TRUE(Await([&] { return HasAllPrices(); }));
    const CQuoteRows& rows = table_->GetRows();
    ASSERT_GE(rows.GetSymbolCount(), 200);

    const CString pdf = CString(std::getenv("TEST_PICTURES")) + "/QuoteTable.pdf";
    // A file of an earlier run would otherwise be read below as if it had just been printed.
    DeleteFile(pdf);
    GetPrinterSettings().printer = kFilePrinter;
    const auto choosePane = [] {
        dynamic_cast<CDialog&>(*GetActiveWindow()).GetDlgItem(dialog::Print::Selection)->Click();
        input::PressKey(VK_RETURN);
    };
    const auto namePdf = [&pdf] {
        input::Type(pdf);
        input::PressKey(VK_RETURN);
    };
    // The two steps answer two dialogs in turn: the first picks the selection instead of the whole
    // page, the second asks for the name of the file.
    input::During({choosePane, namePdf}, [&] { frame.ExecuteCommand(cmd::PrintPage); });
    GetPrinterSettings() = {};
    // Printing has let go of its layout, so the one read below comes from the preview.
    EXPECT_FALSE(table_->GetPrint());

    frame.ExecuteCommand(cmd::PrintPreview);
    const CQuotePrint* const print = table_->GetPrint();
    ASSERT_TRUE(print);
    input::SavePicture(frame, "QuotePreview");
    CString bytes;
    ASSERT_TRUE(ReadFile(pdf, bytes));
    // Splitting gives one part more than there are marks: 3 pages give 4 parts. The line break in
    // the mark keeps "/Type /Pages" from being counted.
    EXPECT_EQ(std::ssize(Split(bytes, "/Type /Page\n")) - 1, print->GetPageCount());

    int priceColumn = 0;
    while (Grid().GetColumnField(priceColumn) != field::Price)
        ++priceColumn;
    std::vector<CString> printed;
    int priced = 0;
    // Sheets run through all rows with the first columns before they turn to further ones.
    // Stopping at the first sheet with another first column therefore meets each row once.
    for (int page = 1; page <= print->GetPageCount() && print->GetSheet(page).firstColumn == 0; ++page) {
        for (int row = print->GetSheet(page).firstRow; row < print->GetSheet(page).endRow; ++row) {
            printed.push_back(rows[row].symbol);
            priced += print->GetText(row, priceColumn) != kNoText;
        }
    }
    EXPECT_EQ(printed, rows.GetSymbols());
    // With 200 symbols, 200 * 9 / 10 = 180, so at least 181 must have a price.
    EXPECT_GT(priced, rows.GetSymbolCount() * 9 / 10); // some have not traded yet

    // Whatever columns a sheet holds, it says whose they are.
    constexpr CSize kNarrow{400, 600};
    ASSERT_GT(table_->GetPrintPageCount(kNarrow), 0);
    const auto drawSymbols = [this, kNarrow](int page) {
        CMemDC dc(kNarrow);
        // The ground is painted first, so that pixels which the print leaves alone are the same in
        // both pictures.
        dc.FillSolidRect({0, 0, kNarrow.cx, kNarrow.cy}, RGB(255, 255, 255));
        table_->PrintDraw(dc, page);
        return CBitmap(dc, {0, 0, 100, kNarrow.cy}).ToFile("BMP");
    };
    // Searches for the first sheet that begins with a later column. Its left 100 pixels must equal
    // those of sheet 1, as both start with the same rows.
    int further = 1;
    while (table_->GetPrint()->GetSheet(further).firstColumn == 0)
        ++further;
    EXPECT_TRUE(drawSymbols(further) == drawSymbols(1));

    // Paper that is smaller than a cell still gets every cell, and no empty sheet.
    ASSERT_EQ(table_->GetPrintPageCount({5, 5}), rows.GetCount() * Grid().GetColumnCount());
}

TEST_F(HomePage, LooksTheSameAfterARestart)
{
    ASSERT_TRUE(table_);
    // Reads table_ when it is called, so the same function describes the old table before the
    // restart and the new one after it.
    const auto describe = [this] {
        const CQuoteModeData& settings = table_->GetSettings();
        return std::tuple(table_->GetListText(),
                          table_->GetRows().GetSymbols(),
                          table_->GetSymbolId(),
                          settings.sortColumn,
                          table_->GetGridCount(),
                          Grid().GetFirstRow(),
                          Grid().GetFirstScrollColumn(),
                          Grid().GetColumn(1).width);
    };
    table_->GetTitleWnd().GetDlgItem(CQuoteTitleWnd::kGroupBox.value)->SetFocus();
    input::PressKey(VK_DOWN);
    ASSERT_GT(table_->GetRows().GetCount(), 1000);
    table_->ExecuteCommand(cmd::TwoColumns);
    table_->SortByField(field::ChangeRatio);
    // The field is set and the rows have their prices before anything else is done, since keys
    // pressed during a sort could go to its dialog.
    ASSERT_TRUE(Await([&] { return table_->GetSettings().sortColumn == field::ChangeRatio && HasAllPrices(); }));
    ASSERT_TRUE(Await([this] { return GetActiveWindow() == &program_->GetFrame(); })); // a long sort has a dialog
    // The right edge of column 1 in the header. Dragging it by 20 pixels gives that column a width
    // of its own, which must come back too.
    const CPoint border{Grid().GetHeaderCellRect(1).right, 5};
    input::Press(Grid(), border);
    input::Move(Grid(), border + CPoint{20, 0});
    input::Release(Grid(), border + CPoint{20, 0});
    input::PressKey(VK_NEXT);
    input::PressKey(VK_DOWN);
    input::PressKey(VK_RIGHT, {.control = true});
    input::PressKey(VK_RIGHT, {.control = true});
    // Plain values, not references, so they outlast the windows that the restart destroys.
    const auto before = describe();

    program_->Restart();
    LogIn();
    ASSERT_TRUE(table_);
    EXPECT_EQ(describe(), before);
    input::SavePicture(program_->GetFrame(), "HomePageRearranged");
}
} // namespace
