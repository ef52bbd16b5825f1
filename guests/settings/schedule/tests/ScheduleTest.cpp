/*
 * Tests the choice of windows, the scheduler against a test market, its dialogs and the part
 * inside the program. The Scheduler fixture is itself the window that jobs post to, and it gives a
 * time of its own to Tick and OnProgress, so its results do not hang on the real clock. A test
 * sets that time, calls Tick or StartJob and waits until the jobs are gone; loading the
 * configuration again stands for a restart.
 */
#include "KYSProxy/KYSProxy.h"
#include "RvProxy/testing/MarketHost.h"
#include "core/Xml.h"
#include "core/testing/TestFolder.h"
#include "edition/Language.h"
#include "resources/commands/Connection.h"
#include "settings/schedule/SchedulePart.h"
#include "testing/FrameFixture.h"
#include "testing/Steps.h"
#include "ui/Edits.h"

#include <gtest/gtest.h>

namespace
{
CTime At(int date, int hour, int minute) { return CTime::FromDate(date, (hour * 60 + minute) * 60); }

TEST(Schedule, AWindowIsTheNextOneOnADayWithTrading)
{
    const CHistSchExch exchange{.weekDays = {1, 7}, .holidays = {20261228}};
    struct Case {
        const char* hours;
        CTime now;
        CTime start;
        int length;
    };
    constexpr int kThursday = 20261224, kFriday = 20261225, kTuesday = 20261229;
    // At 16:00 the window that is already open is returned, at 17:00 the one of the next day.
    // Friday evening skips Saturday, Sunday and the holiday on Monday, and so lands on Tuesday.
    // Text with one end or with an hour above 23 gives no window.
    const Case cases[] = {
        {"15:00-16:30", At(kThursday, 10, 0), At(kThursday, 15, 0), 5400},
        {"15:00-16:30", At(kThursday, 16, 0), At(kThursday, 15, 0), 5400},
        {"15:00-16:30", At(kThursday, 17, 0), At(kFriday, 15, 0), 5400},
        {"22:00-02:00", At(kThursday, 23, 0), At(kThursday, 22, 0), 14400},
        {"15:00-16:30", At(kFriday, 17, 0), At(kTuesday, 15, 0), 5400}, // over a weekend and a holiday
        {"15:00", At(kThursday, 10, 0), CTime(), 0},
        {"25:00-26:00", At(kThursday, 10, 0), CTime(), 0},
    };
    for (const Case& each : cases) {
        const HistWindow window = exchange.FindWindow(each.hours, each.now);
        EXPECT_EQ(window.start, each.start) << each.hours << " at " << each.now.Format("%Y%m%d %H:%M");
        EXPECT_EQ(window.length, each.length) << each.hours;
    }
    // With all seven weekdays closed the search for a next day has to end, and without a result.
    const CHistSchExch closed{.weekDays = {1, 2, 3, 4, 5, 6, 7}};
    EXPECT_EQ(closed.FindWindow("15:00-16:00", At(kThursday, 10, 0)).start, CTime());
}

// Number 2 comes twice: the first, "Minutes", must win, which leaves two groups. Their hours cross
// midnight and last 28800 - 54000 + 86400 = 61200 seconds.
constexpr const char* kConfiguration = R"(<C><HistData><Exch ID="1" WeekDay="1,7"><Symbol Type="1" Name="Stocks">
    <SchGroup ID="1" Name="Days" Default="1" Time="15:00-08:00"><TA ID="1" FreqType="8"/></SchGroup>
    <SchGroup ID="2" Name="Minutes" Time="15:00-08:00"><TA ID="2" FreqType="2"/></SchGroup>
    <SchGroup ID="2" Name="Again"/></Symbol></Exch></HistData></C>)";

class Scheduler : public CWnd, public testing::Test
{
protected:
    Scheduler()
    {
        On(WM_HIST_PROGRESS, &Scheduler::OnProgress);
        LoadLanguageLibrary(0);
        Create({.style = WS_POPUP});
        // No listener is needed here; Tell passes over an empty one.
        scheduler.SetOwner(GetSafeHwnd(), {});
        Load();
    }
    ~Scheduler() override
    {
        // Jobs post to this window, so they have to stop before it is destroyed.
        scheduler.Stop();
        DestroyWindow();
    }
    void OnProgress(HistProgress progress) { scheduler.OnProgress(progress, now); }
    void Load() { scheduler.LoadConfig(ParseXml(kConfiguration), now); }
    // Looked up at each call, because Load replaces the groups and a reference kept across it
    // would dangle.
    CHistSchGroup& Group(int number) { return *scheduler.GetGroups()[static_cast<std::size_t>(number)]; }
    HistStatus GetStatus(int number) { return scheduler.GetStatus(Group(number)); }

    CTestFolder folder;
    MarketHost market{{MakeStock("2330.TW", "台曜电"), MakeStock("2317.TW", "磐弦电")}};
    // An hour before the groups' hours begin, on a Thursday. OnProgress takes it as the time of a
    // last run.
    CTime now = At(20261224, 14, 0);
    CHistScheduler scheduler;
};

TEST_F(Scheduler, GroupsRunOneAfterTheOtherInTheirHoursAndOnceADay)
{
    ASSERT_EQ(scheduler.GetGroups().size(), 2U);
    Group(0).SetPolicy(true);
    Group(1).SetPolicy(true);
    scheduler.Tick(now);
    EXPECT_EQ(GetStatus(0), HistStatus::Scheduled);
    // The first second of the window already belongs to it.
    now = At(20261224, 15, 0);
    scheduler.Tick(now);
    EXPECT_EQ(GetStatus(0), HistStatus::Running);
    EXPECT_EQ(GetStatus(1), HistStatus::Waiting);
    // A finished run moves the window to the next day, so the status is Scheduled again and not
    // Done.
    const auto isOver = [this] {
        return GetStatus(0) == HistStatus::Scheduled && GetStatus(1) == HistStatus::Scheduled;
    };
    ASSERT_TRUE(market.WaitFor(isOver));
    for (const char* const question : {"days 2330.TW", "days 2317.TW", "minutes 2330.TW", "minutes 2317.TW"})
        EXPECT_EQ(market.feed.GetAsked(question), 1) << question;
    EXPECT_EQ(Group(0).GetLastDuty(), now);
    EXPECT_EQ(Group(1).GetWindow().start, At(20261225, 15, 0));
    // Still 15:00 on Thursday, but the windows now begin on Friday, so nothing may start a second
    // time.
    scheduler.Tick(now);
    EXPECT_TRUE(isOver());

    // The new groups first find Thursday's window again. The stored last run, 15:00 on Thursday,
    // makes the constructor skip it.
    Load(); // the program starts again
    EXPECT_TRUE(Group(0).IsScheduled());
    EXPECT_EQ(Group(0).GetLastDuty(), now);
    scheduler.Tick(now);
    EXPECT_EQ(GetStatus(0), HistStatus::Scheduled);
}

TEST_F(Scheduler, TheCustomerChoosesHoursWithinThoseThatAreAllowed)
{
    using Time = dialog::HistoryTime;
    // Opens the dialog for the first group, fills in whole hours as minutes of the day and presses
    // Ok; the further steps answer what comes after that.
    const auto choose = [this](int from, int to, std::vector<std::function<void()>> then) {
        CHistScheduleTimeDlg time(this, Group(0), true);
        then.insert(then.begin(), [&] {
            time.GetDlgItem(Time::From)->SetTime(from * 60);
            time.GetDlgItem(Time::To)->SetTime(to * 60);
            input::SavePicture(time, "schedule-time");
            time.GetDlgItem(Time::Ok)->Click();
        });
        return input::Run(time, then);
    };
    // 10:00-12:00 lies outside the allowed 15:00-08:00. The dialog reports it and stays open, so
    // Escape ends it and the group remains unscheduled.
    EXPECT_EQ(choose(10, 12, {[] { input::AnswerBox(DialogResult::Ok); }, [] { input::PressKey(VK_ESCAPE); }}),
              DialogResult::Cancel);
    EXPECT_FALSE(Group(0).IsScheduled());
    // Both ends lie after midnight or before it, yet within the allowed hours, so the window is
    // taken as it is.
    EXPECT_EQ(choose(23, 2, {}), DialogResult::Ok);
    EXPECT_TRUE(Group(0).IsScheduled());
    EXPECT_EQ(Group(0).GetWindow().ToText(), "23:00-02:00");

    CHistDefaultSchDlg defaults(this, scheduler);
    using Default = dialog::HistoryDefaults;
    // No hours are set here, so the group gets those that the dialog opens with.
    input::Run(defaults, {[&] {
                   defaults.GetDlgItem(Default::All)->Click();
                   input::SavePicture(defaults, "schedule-defaults");
                   defaults.GetDlgItem(Default::Ok)->Click();
               }});
    EXPECT_TRUE(Group(1).IsScheduled());
    EXPECT_EQ(Group(1).GetWindow().ToText(), "23:00-06:00");

    CHistScheduleDlg schedule(scheduler);
    scheduler.SetOwner(GetSafeHwnd(), [&](const CHistSchGroup& group) { schedule.RefreshGroup(group); });
    schedule.Show(this);
    scheduler.StartJob(Group(1), true);
    // The job disappears only when its last message has reached OnProgress, which the waiting lets
    // through.
    ASSERT_TRUE(market.WaitFor([this] { return !scheduler.FindJob(Group(1)); }));
    input::SavePicture(schedule, "schedule");
    // The listener refers to the local dialog, while the scheduler lives on until the fixture
    // ends.
    scheduler.SetOwner(GetSafeHwnd(), {});
}

TEST_F(Scheduler, WhatHeStartsByHandRunsAtAnyHourAndStopsWhenHeSaysSo)
{
    // It is 14:00 and the group has no policy; a run by hand asks for neither hours nor policy.
    scheduler.StartJob(Group(0), true);
    EXPECT_EQ(GetStatus(0), HistStatus::Running);
    ASSERT_TRUE(market.WaitFor([this] { return !scheduler.FindJob(Group(0)); }));
    EXPECT_EQ(Group(0).GetLastDuty(), now);
    EXPECT_EQ(GetStatus(0), HistStatus::NotScheduled);

    scheduler.StartJob(Group(1), true);
    // Stopped before any message could be handled. Those already posted arrive in Settle, where
    // their job number is no longer known, so no last run may appear.
    scheduler.StopJob(Group(1));
    market.Settle();
    EXPECT_EQ(Group(1).GetLastDuty(), CTime());
}

// It would skip every other night.
TEST_F(Scheduler, TheHoursAfterMidnightBelongToTheDayBefore)
{
    constexpr int kThursday = 20261224, kFriday = 20261225;
    Group(0).SetPolicy(true);
    now = At(kThursday, 23, 59);
    scheduler.Tick(now);
    ASSERT_EQ(GetStatus(0), HistStatus::Running);
    // Set before the messages are handled, so the last run is stored as 00:30 on Friday.
    now = At(kFriday, 0, 30);
    ASSERT_TRUE(market.WaitFor([this] { return !scheduler.FindJob(Group(0)); }));
    Load(); // the program starts again
    // The hours reach 28800 seconds into the next day and 00:30 is 1800, so the run counts for
    // Thursday. Counted for Friday, it would push the window on to Monday.
    EXPECT_EQ(Group(0).GetWindow().start, At(kFriday, 15, 0));
    now = At(kFriday, 15, 0);
    scheduler.Tick(now);
    EXPECT_EQ(GetStatus(0), HistStatus::Running);
}

TEST_F(Scheduler, OtherHoursOfADayThatIsDoneBeginTomorrow)
{
    scheduler.StartJob(Group(0), true);
    ASSERT_TRUE(market.WaitFor([this] { return !scheduler.FindJob(Group(0)); }));
    // The new hours still lie ahead on Thursday, but that day's run is done, so SetWindow moves
    // them to Friday.
    ASSERT_TRUE(Group(0).SetWindow("16:00-17:00", now));
    EXPECT_EQ(Group(0).GetWindow().start, At(20261225, 16, 0));
}

struct ScheduleOfTheProgram : FrameFixture {
};

TEST_F(ScheduleOfTheProgram, FollowsARenewedConfiguration)
{
    LogIn();
    CHistScheduler& scheduler = program.GetFrames().FindPart<CSchedulePart>()->GetScheduler();
    ASSERT_TRUE(Await([this] { return program.GetFrames().GetConnectionState() == ConnectState::DataConnected; }));
    // The configuration has no history groups yet; they come with the renewed one below.
    EXPECT_EQ(scheduler.GetGroups().size(), 0u);
    Configure({}, ParseXml(kConfiguration).SelectSingleNode("HistData").ToText());
    KYSCall(ProgramEvent::FileRenewed, CString(kEdition.id) + ",file");
    EXPECT_TRUE(Await([&] { return scheduler.GetGroups().size() == 2; }));

    program.GetFrames().ExecuteCommand(cmd::HistorySchedule);
    input::Settle();
    auto& schedule = dynamic_cast<CHistScheduleDlg&>(*GetActiveWindow());
    // The steps run while the dialog opened by the click is up. The empty configuration arrives in
    // that time and must not take away the groups it is working on.
    input::During({[&] {
                      Configure({}, "");
                      KYSCall(ProgramEvent::FileRenewed, CString(kEdition.id) + ",file");
                      input::Settle();
                      EXPECT_EQ(scheduler.GetGroups().size(), 2U) << "he is choosing among them";
                      input::PressKey(VK_ESCAPE);
                  }},
                  [&] { schedule.GetDlgItem(dialog::HistorySchedule::Defaults)->Click(); });
}
} // namespace
