#include "RvProxy/testing/TestFeed.h"
#include "program/FrameMgr.h"
#include "testing/TestProgram.h"

namespace
{
TEST(Restart, BeginsLoggedOutAndLetsTheCustomerInAgain)
{
    const auto feed = std::make_shared<TestFeed>();
    feed->symbols = {MakeStock("2330.TW", "晶圆")};
    CTestProgram program(feed);
    program.LogIn("2330.TW");
    program.Restart();
    EXPECT_EQ(program.GetFrames().GetConnectionState(), ConnectState::LoggedOut);
    program.LogIn("2330.TW");
}
} // namespace
