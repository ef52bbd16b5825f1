/*
 * Runs the application inside the test process, by steps that stand in for a user. One run looks
 * at the window and closes it; the other loses its window before the loop begins. Both have to
 * return 0.
 */
#include "start/App.h"
#include "testing/Steps.h"

namespace
{
TEST(Program, StartsShowsItsWindowAndEndsWhenItIsClosed)
{
    CkyApp app;
    const int result = input::Run(app,
                                  {
                                      [&] { EXPECT_TRUE(app.GetMainFrame().IsWindowVisible()); },
                                      [&] { EXPECT_EQ(app.GetMainFrame().GetWindowText(), "ZelkOrvane控制台"); },
                                      [&] { input::SavePicture(app.GetMainFrame(), "start"); },
                                      [&] { input::Close(app.GetMainFrame()); },
                                  });
    EXPECT_EQ(result, 0);
    EXPECT_FALSE(app.GetMainFrame().GetSafeHwnd());
}

// A window that is closed while the program still starts must not leave it running without one.
TEST(Program, EndsWhenItsWindowIsGoneBeforeTheLoopBegins)
{
    class HastyApp : public CkyApp
    {
        bool InitInstance() override
        {
            const bool started = CkyApp::InitInstance();
            // OnDestroy posts the quit message here, before there is a loop, and the loop must
            // still find it. Returning the true result of the start lets the run get that far.
            GetMainFrame().DestroyWindow();
            return started;
        }
    };
    HastyApp app;
    EXPECT_EQ(input::Run(app, {}), 0);
}
} // namespace
