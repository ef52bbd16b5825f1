/*
 * Tests when MayChangeByItself lets a page be replaced without the user's doing. The test brings
 * about one busy state after another, expects a no, ends the state and expects a yes again, so a
 * state that lingers shows up at the step that caused it. The fixture first logs in and opens a
 * page for all this.
 */
#include "panes/Turning.h"
#include "frame/SymbolInput.h"
#include "resources/commands/Pages.h"
#include "symbols/SymbolComboBox.h"
#include "testing/FrameFixture.h"
#include "ui/Menu.h"
#include "ui/MessageBox.h"

namespace
{
class Turning : public FrameFixture
{
protected:
    Turning()
    {
        LogIn();
        Open("A");
        input::Settle();
    }
    CChildViewWnd& Page() const { return *Doc().GetContentWindow(); }
    bool MayTurn() const { return MayChangeByItself(Page()); }
};

// A command of the menu, and what he types, would reach the page that has come meanwhile.
TEST_F(Turning, WaitsWhileHeWorksWithWhatHeSees)
{
    EXPECT_TRUE(MayTurn());
    // The menu and the message box hold up their calls until they close, so the check and the
    // Escape that ends them have to run from inside, in this order.
    const std::function<void()> check = [this] { EXPECT_FALSE(MayTurn()); };
    const std::function<void()> leave = [] { input::PressKey(VK_ESCAPE); };
    CMenu menu;
    menu.Append("A", cmd::NewPage);
    input::During({check, leave}, [&] { menu.TrackPopupMenu(Page().ClientToScreen({20, 20}), Page()); });
    EXPECT_TRUE(MayTurn());
    input::During({check, leave}, [this] { ShowMessage(&Frame(), "A"); });
    EXPECT_TRUE(MayTurn());

    input::Press(Page(), {20, 20});
    EXPECT_FALSE(MayTurn());
    input::Release(Page(), {20, 20});
    EXPECT_TRUE(MayTurn());

    input::Type("2");
    EXPECT_FALSE(MayTurn());
    input::PressKey(VK_ESCAPE);
    EXPECT_TRUE(MayTurn());
    Frame().GetSymbolInput().FindSymbolEdit()->SetFocus();
    EXPECT_TRUE(MayTurn()) << "the box has the keyboard, but he has typed nothing";

    static constexpr std::string_view kItems[] = {"A", "B"};
    CComboBox box;
    ASSERT_TRUE(
        box.Create(Page(), {.kind = ControlKind::DropDownList, .id = 1, .rect = {0, 0, 100, 22}, .items = kItems}));
    input::Click(box, {50, 11});
    EXPECT_FALSE(MayTurn()) << "he chooses from its list";
    input::PressKey(VK_ESCAPE);
    EXPECT_TRUE(MayTurn());
    box.DestroyWindow();

    // The first page still exists after this, but is no longer in front.
    SwitchTo(1);
    CWnd& former = *Frame().GetWorkspaces().GetDocument(0)->GetContentWindow();
    EXPECT_FALSE(MayChangeByItself(former)) << "nobody sees it";
}
} // namespace
