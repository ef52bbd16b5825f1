/*
 * Drives the house directory as a login library would: the fixture's Login sends a request and
 * keeps the whole answer, so that a test can check first the status and then the data. What
 * happens after a login comes through Receiver, whose event a test reads once told has been set.
 * Several tests also go behind the interface, through the files in the Demo folder and the clock.
 */
#include "KYSProxy/KYSProxy.h"
#include "clock/Clock.h"
#include "core/File.h"
#include "core/testing/TestFolder.h"
#include "directory/HouseDirectory.h"

namespace
{
struct Receiver final : IDirectoryReceiver {
    void OnEvent(LoginEvent newEvent) override
    {
        // Written before told is set, for the test reads event as soon as its wait ends.
        event = newEvent;
        told.SetEvent();
    }
    LoginEvent event{};
    CEvent told;
};

class HouseDirectory : public testing::Test
{
protected:
    LoginStatus Login(const CString& account, const CString& password = "demo", const CString& path = "kyssvr")
    {
        const LoginRequest request{.account = account, .password = password, .host = "demo", .path = path};
        // The cancel event is set from the start: "slow" is thereby ended at once, and the others
        // must be answered all the same.
        answer = directory->Login(request, receiver, CEvent(CEvent::Reset::ByHand, true));
        return answer.status;
    }

    const CTestFolder folder;
    // Declared before the directory, so it is destroyed after it and outlives its calls.
    Receiver receiver;
    const std::shared_ptr<IDirectory> directory = house::MakeDirectory();
    LoginAnswer answer;
};

TEST_F(HouseDirectory, EachAccountShowsAnotherCourseOfALogin)
{
    EXPECT_EQ(Login("demo"), LoginStatus::Accepted);
    // The extra parentheses keep the macro from splitting its arguments at the comma within the
    // braces.
    EXPECT_NE((answer.data.values[{LoginValue::Exchanges, ""}]), "");
    EXPECT_NE((answer.data.values[{LoginValue::PushedExchanges, ""}]), "");
    EXPECT_NE((answer.data.values[{LoginValue::RealTimeKey, ""}]), "");
    EXPECT_EQ(Login("demo", "Demo"), LoginStatus::WrongPassword);
    EXPECT_EQ(Login("nobody"), LoginStatus::WrongPassword);
    EXPECT_EQ(Login("expired"), LoginStatus::Expired);
    EXPECT_EQ(Login("twice"), LoginStatus::LoggedInTwice);
    EXPECT_EQ(Login("norights"), LoginStatus::NoRights);
    EXPECT_EQ(Login("moved"), LoginStatus::ServerError);
    EXPECT_EQ(Login("moved", "demo", "backup"), LoginStatus::Accepted);
    EXPECT_NE(Login("slow"), LoginStatus::Accepted); // cancelled
}

TEST_F(HouseDirectory, TellsTheTradingDateThatOrdersAreFor)
{
    // Today, the date that orders are for, and the trading day before that. On Saturday the 19th
    // orders are for Monday the 21st, and the last day is Friday the 18th.
    const std::array<int, 3> cases[] = {
        {20261215, 20261215, 20261214},
        {20261219, 20261221, 20261218}, // a Saturday
        {20261221, 20261221, 20261218},
    };
    for (const auto& [today, date, lastDate] : cases) {
        // Set before the login, whose answer carries the dates. The checks in this loop are
        // EXPECT, so a failed one still lets the test get to ResetClock.
        house::SetClock({today, 0}, 0);
        Login("demo");
        EXPECT_EQ(answer.data.tradingDates[0].date.GetDate(), date);
        EXPECT_EQ(answer.data.tradingDates[0].lastDate.GetDate(), lastDate);
    }
    house::ResetClock();
}

TEST_F(HouseDirectory, AChangedPasswordHoldsFromNowOn)
{
    CString reason;
    // ChangePassword takes no account, it works on the one that is logged in, so the test has to
    // stop if this fails.
    ASSERT_EQ(Login("demo"), LoginStatus::Accepted);
    EXPECT_TRUE(directory->ChangePassword("新的", reason)) << reason;
    EXPECT_EQ(Login("demo"), LoginStatus::WrongPassword);
    EXPECT_EQ(Login("demo", "新的"), LoginStatus::Accepted);
    CString file;
    ReadFile("Demo\\Customers.xml", file);
    // -1 is "not found": the new password must not stand readable in the file.
    EXPECT_EQ(Find(file, "新的"), -1);
}

TEST_F(HouseDirectory, ObeysCommandsWhileItRuns)
{
    ASSERT_EQ(Login("demo"), LoginStatus::Accepted);
    ReplaceFile("Demo\\Commands.txt", "notice 今日 休市\n");
    ASSERT_TRUE(receiver.told.Wait(60'000));
    EXPECT_EQ(receiver.event, LoginEvent::NewMessages);
    // The event tells only its kind, the message itself has to be fetched.
    const std::vector<UpdateItem> items = directory->GetUpdates({.kind = LoginEvent::NewMessages});
    ASSERT_EQ(items.size(), 1);
    EXPECT_EQ(items[0].entries.at(0).name, "今日 休市");
    // Two commands, parted by CRLF and the last without a line end. One shows as the event, the
    // other in the status of the next login.
    ReplaceFile("Demo\\Commands.txt", "answer 99\r\ndouble");
    ASSERT_TRUE(receiver.told.Wait(60'000));
    EXPECT_EQ(receiver.event, LoginEvent::LoggedInElsewhere);
    EXPECT_EQ(Login("demo"), LoginStatus::ServerError);
}
} // namespace
