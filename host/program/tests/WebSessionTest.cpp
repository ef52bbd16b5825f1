/*
 * Sends the commands of a web page to a running program and checks whose commands may change its
 * session, then tests how a timer that comes late is noticed. The command steps share one program
 * and build on each other, so their order matters. The timer test needs no program: it passes
 * made-up times to Beat and counts the lines that come back.
 */
#include "program/WebSession.h"
#include "RvProxy/testing/TestFeed.h"
#include "base/LoginInfo.h"
#include "program/Customer.h"
#include "program/FrameMgr.h"
#include "testing/Steps.h"
#include "testing/TestProgram.h"

namespace
{
TEST(WebSession, OnlyItsOwnUserRenewsOrEndsIt)
{
    // The first command is percent-encoded and reads a=A123&c=one. It makes A123 the user, so the
    // commands with B456 are answered but change neither the token nor the login.
    constexpr struct {
        const char* command;
        const char* token; // afterwards
        bool isLoggedIn;
    } kSteps[] = {
        {"reloadTovy,,a%3dA123%26c%3done", "one", true},
        {"reloginTovy,a=B456&c=two", "one", true},
        {"reloginTovy,a=A123&c=three", "three", true},
        {"logoutTovy,a=B456", "three", true},
        {"logoutTovy,a=A123", "three", false},
    };
    CTestProgram program(std::make_shared<TestFeed>());
    program.LogIn();
    // Names are matched with their case: the capital L makes this an unknown command, which is
    // left to others.
    EXPECT_FALSE(HandleWebSessionCommand(program.GetFrames(), "LogoutTovy"));
    for (const auto& step : kSteps) {
        CString told;
        // The command shows a box and waits for it, so the answer has to be given while the
        // command is still running.
        input::During({[&told] { told = input::AnswerBox(DialogResult::Ok); }},
                      [&] { EXPECT_TRUE(HandleWebSessionCommand(program.GetFrames(), step.command)); });
        EXPECT_EQ(told, Split(step.command, ",").front()); // and none of its values
        EXPECT_EQ(GetLoginInfo().webToken, step.token) << step.command;
        EXPECT_EQ(program.GetFrames().GetConnectionState() != ConnectState::LoggedOut, step.isLoggedIn) << step.command;
    }
    EXPECT_FALSE(GetLoginInfo().isWebLogin) << "whoever logs in next does so as this user";
    // Makes A123 the present user, so that B456 is a change of customer, which must clear the
    // token left over from the steps, "three", and the two other web values.
    GetLoginInfo().userName = "A123";
    TakeCustomer("B456", {});
    EXPECT_EQ(GetLoginInfo().webToken + GetLoginInfo().webSession + GetLoginInfo().webUserID, "");
}

TEST(TimerShift, TellsOfAFreezeOnceAndOfABusyFiveMinutes)
{
    constexpr int kFiveMinutes = 300'000;
    // Beats 200 apart are in order and give no line in five minutes, while beats 300 apart give
    // one in all. Both periods divide 300000, so the last beat falls exactly on it.
    for (const auto& [period, lines] : {std::pair{200, 0}, {300, 1}}) {
        CTimerShift shift;
        std::size_t told = 0;
        for (int now = 0; now <= kFiveMinutes; now += period)
            told += shift.Beat(now).size();
        EXPECT_EQ(told, lines) << period;
        // A gap of 2500 since the last beat is told at once, and the beat 200 later must not tell
        // of it again.
        EXPECT_EQ(shift.Beat(kFiveMinutes + 2'500).size(), 1u);
        EXPECT_TRUE(shift.Beat(kFiveMinutes + 2'700).empty());
    }
}
} // namespace
