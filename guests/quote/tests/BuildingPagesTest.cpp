// A customer makes a page of his own out of quote tables.
#include "clock/Clock.h"
#include "exchange/HouseFeed.h"
#include "frame/MainFrame.h"
#include "model/Page.h"
#include "pages/Doc.h"
#include "pages/PageTabBar.h"
#include "pages/PageViewWnd.h"
#include "panes/PaneFrame.h"
#include "quote/QuotePaneWnd.h"
#include "resources/commands/Frame.h"
#include "resources/commands/Pages.h"
#include "resources/dialogs/Panes.h"
#include "testing/Steps.h"
#include "testing/TestProgram.h"

namespace
{
using Steps = std::vector<std::function<void()>>;

const auto kEnter = [] { input::PressKey(VK_RETURN); };
const auto kDown = [] { input::PressKey(VK_DOWN); };
// The cast to a reference throws when the window in front is no dialog, so a wizard that did not
// open ends the step there.
const auto kFinish = [] { dynamic_cast<CDialog&>(*GetActiveWindow()).GetDlgItem(dialog::PaneWizard::Finish)->Click(); };

class BuildingPages : public testing::Test
{
protected:
    BuildingPages()
    {
        // Half past ten as milliseconds of the day: (10 * 60 + 30) * 60'000 = 37'800'000. It is
        // set before the program is built, so that nothing starts on another time.
        house::SetClock({.date = 20261224, .millisecond = (10 * 60 + 30) * 60'000}, 0);
        program_.emplace(house::MakeFeed(market_));
        Frame().SetWindowPlacement({.normal = {0, 0, 1280, 720}});
        program_->LogIn("2330.TW");
        // EXPECT and not ASSERT, since an ASSERT returns a value of type void, which a constructor
        // may not do.
        EXPECT_TRUE(Await([this] { return Page() != nullptr; }));
        Frame().SetForegroundWindow();
        Run(cmd::NewPage, {kEnter});
    }

    ~BuildingPages() override
    {
        // The program goes first, while its clock is still set and the market that its feed was
        // made from still lives.
        program_.reset();
        house::ResetClock();
    }

    CMainFrame& Frame() const { return program_->GetFrame(); }
    CPageViewWnd* Page() const
    {
        // Null while no document is active or while something other than a page is in front. The
        // constructor waits on just this.
        const CkyDoc* const document = Frame().GetActiveChildDocument();
        return document ? dynamic_cast<CPageViewWnd*>(document->GetContentWindow()) : nullptr;
    }
    CPaneFrame& Place(int index) const { return *Page()->GetPaneFrame(index); }

    static void During(Steps steps, const std::function<void()>& action)
    {
        // Settling belongs to the action, so what it leaves in the queue is handled while the
        // steps are still accompanied by it.
        input::During(std::move(steps), [&] {
            action();
            input::Settle();
        });
    }
    void Run(CommandId command, Steps steps = {}) const
    {
        During(std::move(steps), [&] { EXPECT_TRUE(Frame().ExecuteCommand(command)) << command.value; });
    }
    std::function<void()> Look(const CString& name) const
    {
        // The name is copied, because the step runs after this method has returned.
        return [name] { input::SavePicture(*GetActiveWindow(), name); };
    }

    // Of the rows in view, and none of them cut.
    static bool HasPrices(CQuotePaneWnd& table)
    {
        const CQuoteGridWnd& grid = table.GetGrid(0);
        // With 12 lines and 5 symbols, 5 rows are checked. Rows count from 0 and not from the
        // first row in view, which suits a new table that nobody has scrolled.
        const int rows = std::min(grid.GetVisibleRowCount(), table.GetRows().GetCount());
        int column = 0;
        while (column < grid.GetColumnCount() && grid.GetColumnField(column) != field::Price)
            ++column;
        for (int row = 0; row < rows; ++row) {
            const CString price = table.GetFieldEngine().GetFieldString(table.GetRows()[row].listIndex, field::Price);
            if (price == kNoText || grid.MeasureCell(field::Price, price) > grid.GetColumn(column).width) return false;
        }
        // An empty table has shown nothing yet, so it keeps the wait going instead of passing.
        return rows > 0;
    }

    static bool ShowsPrices(const CPaneFrame& place)
    {
        // A place that is empty or holds another kind of pane fails at once; waiting would not
        // turn it into a table.
        auto* const table = dynamic_cast<CQuotePaneWnd*>(place.GetCurrentPaneWnd());
        return table && Await([table] { return HasPrices(*table); });
    }

    house::Market market_;
    std::optional<CTestProgram> program_;
};

TEST_F(BuildingPages, EmptyPlacesGetTablesByMenuDoubleClickAndWizard)
{
    Run(cmd::SplitTwoRows);
    Run(cmd::SplitTwoColumns);
    ASSERT_EQ(Page()->GetPaneCount(), 3);
    constexpr CPoint kInside{60, 40};

    // The menu is pictured before a key is pressed. Down and Return then take its first entry, and
    // the wizard that follows is finished as it stands.
    During({Look("building-empty-menu"), kDown, kEnter, kFinish},
           [&] { input::Click(Place(0), kInside, input::Button::Right); });
    EXPECT_TRUE(ShowsPrices(Place(0)));

    During({Look("building-wizard"), kFinish}, [&] { input::DoubleClick(Place(1), kInside); });
    EXPECT_TRUE(ShowsPrices(Place(1)));

    // The command names no place, so the click first makes the third one the active one.
    input::Click(Place(2), kInside);
    Run(cmd::SetupWizard, {kFinish});
    EXPECT_TRUE(ShowsPrices(Place(2)));
    // Command buttons are usually brought up to date when the program is idle. Sending the message
    // by hand lets the picture show their present state.
    SendMessageToDescendants(Frame().GetSafeHwnd(), WM_IDLEUPDATECMDUI());
    input::SavePicture(Frame(), "building-tables");
}

TEST_F(BuildingPages, TabsOfTablesAreAddedRenamedAndRemoved)
{
    Run(cmd::QuotePaneWizard, {kFinish});
    Run(cmd::SplitTwoColumns);
    CPaneFrame& place = Place(0);
    place.ActivateFrame();
    Run(cmd::AddTab, {kFinish});
    ASSERT_EQ(place.GetTabCount(), 2);
    EXPECT_TRUE(ShowsPrices(place));
    Run(cmd::RenameTab, {[] { input::Type("电子股"); }, Look("building-rename"), kEnter});
    CPageTabBar& strip = place.GetTabBar();
    // Tabs count from 0, so 1 is the one just added, which is also the one in front.
    EXPECT_EQ(strip.GetTabText(1), "电子股");

    const auto escape = [] { input::PressKey(VK_ESCAPE); };
    During({Look("building-table-menu"), escape}, [&] { input::Click(place, {300, 100}, input::Button::Right); });
    During({Look("building-tab-menu"), escape},
           [&] { input::Click(strip, strip.GetButtonRect(CPageTabBar::Button::Menu).CenterPoint()); });

    // The command switches back and forth. Alone, the pane covers the whole place and leaves no
    // room for the tab strip; the second call brings the strip back.
    Run(cmd::FullScreenAlone);
    EXPECT_EQ(place.GetCurrentPaneWnd()->GetClientRect(), place.GetClientRect());
    Run(cmd::FullScreenAlone);
    EXPECT_TRUE(strip.IsWindowVisible());

    Run(cmd::DeleteTab, {[] { input::AnswerBox(DialogResult::Ok); }});
    EXPECT_EQ(place.GetTabCount(), 1);
    EXPECT_TRUE(ShowsPrices(place));
}
} // namespace
