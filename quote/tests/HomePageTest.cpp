/*
 * Runs the whole program against a simulated market and drives its home page by mouse and
 * keyboard. The fixture sets the clock, starts the program and logs in, then waits until the table
 * shows its prices; the tests check the layout, inserting a symbol, the menus and what survives a
 * restart. As data arrives over time, they wait for a state instead of reading it at once.
 */
#include "clock/Clock.h"
#include "frame/MainFrame.h"
#include "market/HouseFeed.h"
#include "quote/QuotePaneWnd.h"
#include "quote/QuoteScrollWnd.h"
#include "quote/QuoteTitleWnd.h"
#include "resources/Commands.h"
#include "testing/Steps.h"
#include "testing/TestProgram.h"

namespace
{
// Searches depth first and stops at the first table that is ready and visible. One that isn't
// gives null, so the search goes on with its siblings.
CQuotePaneWnd* FindTable(CWnd& window)
{
    auto* table = dynamic_cast<CQuotePaneWnd*>(&window);
    for (CWnd* const child : window.GetChildren())
        table = table ? table : FindTable(*child);
    return table && table->IsReady() && table->IsWindowVisible() ? table : nullptr;
}

// The program on the house market, in the middle of a trading day.
class HomePage : public testing::Test
{
protected:
    HomePage()
    {
        // The clock is set before the feed and program exist, so both start at 10:30, which is 630
        // minutes or 37,800,000 milliseconds into the day.
        house::SetClock({.date = 20261224, .millisecond = (10 * 60 + 30) * 60'000});
        program_.emplace(house::MakeFeed(market_));
        LogIn();
    }

    ~HomePage() override
    {
        // The program goes first, so that it never runs on the clock that is put back.
        program_.reset();
        house::ResetClock();
    }

    void LogIn()
    {
        CMainFrame& frame = program_->GetFrame();
        frame.SetWindowPlacement({.normal = {0, 0, 1920, 1020}});
        program_->LogIn("2330.TW");
        // The table is looked up anew at each try. A failed assertion leaves only this function,
        // which is why the tests check table_ before using it.
        ASSERT_TRUE(Await([&] { return (table_ = FindTable(frame)) && HasAllPrices(); }));
    }

    bool HasAllPrices() const
    {
        const CQuoteRows& rows = table_->GetRows();
        // Stops at the last row in view or in the list: from row 10 with 40 visible and 30 in all,
        // rows 10 to 29 are checked.
        const int end = std::min(Grid().GetFirstRow() + Grid().GetVisibleRowCount(), rows.GetCount());
        for (int row = Grid().GetFirstRow(); row < end; ++row) {
            if (Cell(row, field::ReferencePrice) == kNoText) return false;
        }
        // An empty table would pass the loop untouched, so it is turned down here.
        return end > 0;
    }

    CQuoteGridWnd& Grid() const { return table_->GetGrid(0); }
    CString Cell(int row, int field) const
    {
        return table_->GetFieldEngine().GetFieldString(table_->GetRows()[row].listIndex, field);
    }

    house::Market market_;
    std::optional<CTestProgram> program_;
    CQuotePaneWnd* table_ = nullptr;
};

TEST_F(HomePage, FillsTheScreenWithLivingPricesAndCutsNothing)
{
    ASSERT_TRUE(table_);
    ASSERT_TRUE(Await([&] { return !table_->GetFieldEngine().GetChangeSet().HasChanges(); }));
    const int lines = std::min(Grid().GetVisibleRowCount(), table_->GetRows().GetCount());
    // Up to two lines may stay blank at the bottom.
    EXPECT_GE(lines, Grid().GetVisibleRowCount() - 2);
    EXPECT_FALSE(table_->GetCommandFace(cmd::ShiftColumnsRight).IsEnabled());
    for (int column = 0; column < Grid().GetColumnCount(); ++column) {
        const int field = Grid().GetColumnField(column);
        for (int row = 0; row < lines; ++row)
            EXPECT_LE(Grid().MeasureCell(field, Cell(row, field)), Grid().GetColumn(column).width) << field;
    }

    const int row = table_->GetRows().FindRowOfSymbol("2330.TW");
    const CString volume = Cell(row, field::TotalVolume);
    house::SetClockSpeed(20);
    EXPECT_TRUE(Await([&] { return ToInt(Cell(row, field::TotalVolume)) > ToInt(volume); }));
    input::SavePicture(program_->GetFrame(), "HomePage");
}

TEST_F(HomePage, InsertTakesTheTypedSymbolIntoTheListAndItsMenusLeadSomewhere)
{
    ASSERT_TRUE(table_);
    program_->GetFrame().SetForegroundWindow();
    input::Click(Grid(), Grid().GetCellRect(2, 3).CenterPoint());
    input::Type("2501");
    input::PressKey(VK_INSERT);
    // The row clicked was index 2, and the typed number is expected there with its market suffix.
    ASSERT_TRUE(Await([&] { return table_->GetRows()[2].symbol == "2501.TW" && HasAllPrices(); }));
    EXPECT_EQ(table_->GetSymbolId(), "2501.TW");

    const CRect name = Grid().GetCellRect(4, 1);
    const std::pair<const char*, CPoint> places[] = {{"QuoteRowMenu", {name.left + 15, name.CenterPoint().y}},
                                                     {"QuotePaneMenu", Grid().GetCellRect(4, 3).CenterPoint()}};
    for (const auto& [picture, at] : places) {
        const auto look = [&] { input::SavePicture(program_->GetFrame(), picture); };
        input::Move(Grid(), at);
        // Escape comes after the picture, so the menu is closed before the next place is tried.
        input::During({look, [] { input::PressKey(VK_ESCAPE); }},
                      [&] { input::Click(Grid(), at, input::Button::Right); });
    }
    EXPECT_EQ(table_->GetSymbolId(), table_->GetRows()[4].symbol);
}

TEST_F(HomePage, LooksTheSameAfterARestart)
{
    ASSERT_TRUE(table_);
    const auto describe = [this] {
        const CQuoteModeData& settings = table_->GetSettings();
        return std::tuple(table_->GetListText(),
                          table_->GetRows().GetSymbols(),
                          table_->GetSymbolId(),
                          settings.GetSortColumn(),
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
    // The settings take the new field only when the sort is finished, so this also waits for the
    // quotes that the sort fetches.
    ASSERT_TRUE(Await([&] { return table_->GetSettings().GetSortColumn() == field::ChangeRatio && HasAllPrices(); }));
    // The right edge of column 1's header is dragged 20 pixels, and describe includes that
    // column's width.
    const CPoint border{Grid().GetHeaderCellRect(1).right, 5};
    input::Press(Grid(), border);
    input::Move(Grid(), border + CPoint{20, 0});
    input::Release(Grid(), border + CPoint{20, 0});
    input::PressKey(VK_NEXT);
    input::PressKey(VK_DOWN);
    input::PressKey(VK_RIGHT, {.control = true});
    input::PressKey(VK_RIGHT, {.control = true});
    const auto before = describe();

    program_->Restart();
    // The old table went with the old program. LogIn finds the new one, and describe reads it
    // through the same member.
    LogIn();
    ASSERT_TRUE(table_);
    EXPECT_EQ(describe(), before);
    const int item = table_->GetRows()[Grid().GetFirstRow()].listIndex;
    EXPECT_TRUE(Await([&] { return !table_->GetFieldEngine().FindItem(item)->IsChanged(); })) << "it is never drawn";
    input::SavePicture(program_->GetFrame(), "HomePageRearranged");
}
} // namespace
