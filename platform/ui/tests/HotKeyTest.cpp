#include "ui/HotKey.h"
#include "testing/Steps.h"
#include "ui/Wnd.h"

namespace
{
class Window : public CWnd
{
public:
    Window()
    {
        On(WM_HOTKEY, &Window::OnHotKey);
        Create({.rect = {0, 0, 100, 100}, .style = WS_VISIBLE});
    }
    ~Window() override { DestroyWindow(); }

    CString told;

private:
    void OnHotKey(int key) { told += Format("hot %d;", key); }
    void OnKeyDown(Key key) override
    {
        if (key.code != VK_CONTROL) told += Format("key %d;", key.code);
    }
};

TEST(HotKey, ReachesItsWindowInPlaceOfTheOneWithTheFocus)
{
    Window target;
    Window active;
    input::Settle();
    active.SetFocus();
    RegisterHotKey(target.GetSafeHwnd(), VK_F1);
    input::PressKey(VK_F1, {.control = true});
    input::PressKey(VK_F1);
    input::PressKey(VK_F1 + 1, {.control = true});
    UnregisterHotKey(VK_F1);
    input::PressKey(VK_F1, {.control = true});
    input::Settle();
    EXPECT_EQ(target.told, "hot 112;");
    EXPECT_EQ(active.told, "key 112;key 113;key 112;");
}
} // namespace
