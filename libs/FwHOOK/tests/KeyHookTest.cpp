#include "FwHOOK/KeyHook.h"
#include "testing/Steps.h"
#include "ui/HotKey.h"

namespace
{
constexpr int kF2 = VK_F1 + 1;

class Target : public CWnd
{
public:
    Target()
    {
        On(WM_HOTKEY, &Target::OnHotKey);
        Create({.rect = {0, 0, 100, 100}, .style = WS_VISIBLE});
        SetForegroundWindow();
    }
    ~Target() override { DestroyWindow(); }

    std::vector<int> Press(std::initializer_list<int> keys)
    {
        input::Settle();
        for (const int key : keys)
            input::PressKey(key, {.control = true});
        input::Settle();
        return std::exchange(heard_, {});
    }

private:
    void OnHotKey(int key) { heard_.push_back(key); }
    std::vector<int> heard_;
};

TEST(KeyHook, HoldsItsNewestKeysAndOnlyWhileItRuns)
{
    Target target;
    CKeyHook hook;
    hook.SetKeys({VK_F1});
    EXPECT_TRUE(target.Press({VK_F1}).empty());
    hook.Start(target.GetSafeHwnd());
    EXPECT_EQ(target.Press({VK_F1, kF2}), std::vector{VK_F1});
    hook.SetKeys({kF2});
    EXPECT_EQ(target.Press({VK_F1, kF2}), std::vector{kF2});
    hook.Stop();
    EXPECT_TRUE(target.Press({VK_F1, kF2}).empty());
}
} // namespace
