#include "panes/MsgWnd.h"
#include "frame/MainFrame.h"
#include "testing/Steps.h"
#include "testing/TestProgram.h"

namespace
{
TEST(MessageWindow, ShowsItsLineInTheMiddleInTheColorsOfItsMainWindow)
{
    const CTestProgram program(nullptr);
    CMainFrame& frame = program.GetFrame();
    frame.GetColorSet().LoadScheme(2);
    const COLORREF ground = frame.GetColorSet().GetColor(color::Ground);
    CMsgWnd window;
    ASSERT_TRUE(window.Create(frame));
    window.MoveWindow({0, 100, 300, 160});
    window.ShowMsg(true);
    input::Settle();
    EXPECT_EQ(input::PixelOf(window, {150, 30}), ground);

    window.SetText("██");
    input::Settle();
    EXPECT_EQ(input::PixelOf(window, {146, 30}), frame.GetColorSet().GetColor(color::Text));
    EXPECT_EQ(input::PixelOf(window, {100, 30}), ground);
}
} // namespace
