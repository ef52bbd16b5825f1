// What windows outside the pages get from the program.
#include "alerts/touch/AppServices.h"

#include "KYSProxy/KYSProxy.h"
#include "RvProxy/testing/TestFeed.h"
#include "alerts/touch/ColorService.h"
#include "frame/MainFrame.h"
#include "panes/PaneMessages.h"
#include "resources/commands/Frame.h"
#include "testing/Steps.h"
#include "testing/TestProgram.h"

#include <gtest/gtest.h>

namespace
{
// A real window, because colour changes come as a window message, while logins and the state of
// the line come through the interface. Both are recorded, so that a test can check their number
// and order.
class Listener : public CWnd, public IAppListener
{
public:
    Listener()
    {
        On(WM_COLORSCHANGED, &Listener::OnColors);
        Create({});
    }
    ~Listener() override { DestroyWindow(); }
    void OnColors() { ++changes; }
    void OnLoginState(bool isLoggedIn) override { told += isLoggedIn ? "in " : "out "; }
    void OnConnectionState(bool isConnected) override { told += isConnected ? "line " : "no line "; }

    int changes = 0;
    CString told;
};

class AppServices : public testing::Test
{
protected:
    // Declared before the program, which takes it in its own initializer.
    std::shared_ptr<TestFeed> feed_ = std::make_shared<TestFeed>();
    CTestProgram program_{feed_};
};

TEST_F(AppServices, ColorsFollowTheMainWindow)
{
    program_.LogIn();
    CColorService& colors = *CAlertAppServices::Get().GetColorService();
    Listener window;
    EXPECT_TRUE(colors.AddListener(window.GetSafeHwnd()));
    // A second entry for the same window is refused; otherwise one change would be told twice.
    EXPECT_FALSE(colors.AddListener(window.GetSafeHwnd()));
    // The commands for schemes lie in a row, so the first plus 2 chooses scheme 2.
    EXPECT_TRUE(program_.GetFrame().ExecuteCommand({cmd::ColorSchemes.first + 2}));
    EXPECT_EQ(std::pair(window.changes, colors.GetKind()), std::pair(1, 2));
    EXPECT_EQ(colors.GetColor(color::Ground), GetSchemeColor(color::Ground, 2));
    EXPECT_EQ(colors.GetSchemeColor(color::Ground, 0), GetSchemeColor(color::Ground, 0));
    // Count is the first slot outside the range and must give black.
    EXPECT_EQ(colors.GetSchemeColor(color::Count, 0), COLORREF());
    EXPECT_TRUE(colors.RemoveListener(window.GetSafeHwnd()));
}

TEST_F(AppServices, FontsAreHisOwnUnlessAskedOtherwise)
{
    const CFontService& fonts = CAlertAppServices::Get().GetFontService();
    const CFont own = fonts.GetFontOfKind(FontKind::Text).GetFont();
    // A negative height in a LOGFONT is that of the characters without the leading, hence the
    // sign.
    EXPECT_EQ(-own.GetLogFont().height, GetDefaultFontSizeForScreen());
    EXPECT_EQ(fonts.GetFontOfKind(FontKind::Digits, "Arial", 24).GetFont().GetLogFont().face, "Arial");
    // 16 goes up to 18; 17 is not a step of the row and 32 is its end, so both give 0.
    for (const auto& [size, next] : {std::pair(16, 18), std::pair(17, 0), std::pair(32, 0)})
        EXPECT_EQ(fonts.StepFontSize(size, true), next) << size;
}

TEST_F(AppServices, ListenersHearOfLoginsToTradeAndOfTheLine)
{
    CAlertAppServices& services = CAlertAppServices::Get();
    Listener window;
    EXPECT_TRUE(services.AddListener(window));
    EXPECT_FALSE(services.AddListener(window));
    EXPECT_EQ(services.GetLoginState(), CAlertAppServices::LoginState::LoggedOut);
    // Set before the login, which opens with this symbol.
    feed_->symbols = {MakeStock("2330.TW", "台积电")};
    program_.LogIn("2330.TW");
    EXPECT_EQ(services.GetLoginState(), CAlertAppServices::LoginState::LoggedIn);
    // Logging in to the program brings the line alone; "in" comes with the trading service, whose
    // state is set below.
    EXPECT_EQ(window.told, "line ");
    for (const bool isLoggedIn : {true, false})
        KYSSetTSStatus("TS", isLoggedIn);
    // Lets the messages under way arrive before the text is compared.
    input::Settle();
    EXPECT_EQ(window.told, "line in out ");
    EXPECT_TRUE(services.RemoveListener(window));
}
} // namespace
