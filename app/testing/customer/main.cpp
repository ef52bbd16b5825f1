// The real program with a customer who opens a busy desk and leaves it alone. With a date and a speed, the desk lives
// through that trading day and those behind it so many times as fast, and each end is told in the log. With "change" he
// goes on changing what is stored.
#include "KYLog/KYLog.h"
#include "app/App.h"
#include "clock/Calendar.h"
#include "clock/Clock.h"
#include "customer/Customer.h"
#include "program/FrameMgr.h"
#include "testing/Steps.h"
#include "ui/Timer.h"

namespace
{
class CFastDays : public CCmdTarget
{
public:
    void Begin(int date, double speed)
    {
        date_ = date;
        speed_ = speed;
        house::SetClock({date, kBegin}, speed);
        look_.Start(1'000);
    }

private:
    static constexpr int kBegin = (8 * 60 + 55) * 60'000, kEnd = (13 * 60 + 35) * 60'000;

    void Look()
    {
        if (house::Now().date == date_ && house::Now().millisecond < kEnd) return;
        MainLog.Info("The customer's day is over");
        Begin(house::TradingDayDate(house::ToTradingDay(date_) + 1), speed_);
    }

    int date_ = 0;
    double speed_ = 1;
    CTimer look_{this, &CFastDays::Look};
};

class CChanges : public CCmdTarget
{
public:
    void Begin() { clock_.Start(5); }

private:
    void Change() // until somebody ends the program
    {
        if (GetFrameMgr() && GetFrameMgr()->GetMainFrameCount() > 0) customer::ChangeSomething(turn_++);
    }

    int turn_ = 0;
    CTimer clock_{this, &CChanges::Change};
};
} // namespace

int main(int argc, char** argv)
{
    CkyApp app;
    CFastDays days;
    CChanges changes;
    const auto live = [&] {
        customer::AwaitMarket();
        customer::OpenDesk();
        MainLog.Info("The customer's desk is open");
        if (argc == 2) changes.Begin();
        if (argc > 2) days.Begin(ToInt(argv[1]), ToDouble(argv[2]));
    };
    return input::Run(app, {customer::LogIn, live});
}
