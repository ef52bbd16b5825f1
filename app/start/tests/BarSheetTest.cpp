/*
 * Builds a main window with a menu, three tool bars and a status bar at two screen sizes, saves a
 * picture of each and checks that no tool bar is cut off. The frame's constructor does all the
 * building and settles, so the test only reads finished bars. The language library has to be
 * loaded before a frame is made, since titles and captions come from it.
 */
#include "program/Language.h"
#include "resources/Commands.h"
#include "resources/Menus.h"
#include "resources/Texts.h"
#include "testing/Steps.h"
#include "ui/CommandBars.h"
#include "ui/Lists.h"
#include "ui/StatusBar.h"

namespace
{
// The main window's bars as a customer sees them, with every command at hand.
class Frame : public CFrameWnd
{
public:
    explicit Frame(CSize size)
    {
        // Stands before the tool bars are loaded, so that a request for a control during loading
        // finds its handler.
        On(WM_CREATECONTROL, &Frame::OnCreateControl);
        Create({.title = text::ApplicationTitle, .rect = {0, 0, size.cx, size.cy}});
        LoadAccelerators({16});
        menu_.Create(*this, 1);
        menu_.SetMenu(CMenu(menu::MainFrame));
        AddBar(menu_, CControlBar::Side::Top);
        for (std::size_t i = 0; i < bars.size(); ++i) {
            constexpr ToolBarId kBars[] = {toolbar::Standard, toolbar::Edit, toolbar::Analysis};
            bars[i].Create(*this, kBars[i].value);
            AddBar(bars[i], CControlBar::Side::Top);
            bars[i].LoadToolBar(kBars[i]);
        }
        status_.Create(*this);
        tabs_.Create(status_, {.kind = ControlKind::TabControl, .id = 5061});
        tabs_.HangDown();
        for (const char* const title : {"报价 1", "报价 2", "报价 3", "报价 4"})
            tabs_.InsertItem(title);
        status_.InsertPane({.id = 5061, .hasBorder = false, .window = &tabs_});
        status_.InsertPane({.isStretched = true, .hasBorder = false});
        account_.Create(status_, {.kind = ControlKind::Button, .id = 5077, .text = "帐务"});
        status_.InsertPane({.id = 5077, .width = 60, .window = &account_});
        status_.InsertPane({.text = "登入:", .picture = CBitmap(IconId{7025})});
        status_.InsertPane({.text = "报价:", .picture = CBitmap(IconId{7027}), .isDisabled = true});
        status_.InsertPane({.text = "13:30:00"});
        AddBar(status_, CControlBar::Side::Bottom);
        ShowWindow(true);
        input::Settle();
    }
    // The window goes while the bars, which are members, still exist: they are destroyed only
    // after this body.
    ~Frame() override { DestroyWindow(); }

    CommandFace GetCommandFace(CommandId id) override
    {
        // GoForward alone is unhandled and NoTool alone is checked, so one picture shows these
        // states beside the ordinary one.
        return {.isHandled = id.value != cmd::GoForward.value, .checked = id.value == cmd::NoTool.value};
    }

    std::array<CToolBar, 3> bars;

protected:
    bool OnCreateControl(CToolBar& bar, BarItem& item)
    {
        // False says that no control was made here for this item.
        if (item.command.value != cmd::SymbolEntryGroup.value) return false;
        symbol_.Create(bar, {.kind = ControlKind::ComboBox, .id = 5013, .rect = {0, 0, 110, 22}});
        bar.Add({.caption = LoadString(5012), .window = &symbol_});
        return true;
    }
    void OnLayout(const CRect&) override {}

private:
    CMenuBar menu_;
    CStatusBar status_;
    CTabCtrl tabs_;
    CButton account_;
    CBarComboBox symbol_;
};

TEST(Bars, FitTheScreen)
{
    ASSERT_FALSE(LoadLanguageLibrary(0).empty());
    for (const CSize size : {CSize{1280, 720}, CSize{1920, 1080}}) {
        Frame frame(size);
        input::SavePicture(frame, Format("bars %d", size.cx));
        // A client area narrower than the bar's own layout would hide items; the bar's title tells
        // which one failed.
        for (const CToolBar& bar : frame.bars)
            EXPECT_GE(bar.GetClientRect().Width(), bar.CalcFixedLayout(true).cx) << bar.GetWindowText();
    }
}
} // namespace
