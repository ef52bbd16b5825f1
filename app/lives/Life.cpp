#include "lives/Life.h"

#include "app/App.h"
#include "core/File.h"
#include "core/Time.h"
#include "customer/Customer.h"
#include "frame/MainFrame.h"
#include "kyTrade/OrderConfirmDlg.h"
#include "market/HouseFeed.h"
#include "market/Random.h"
#include "program/FrameMgr.h"
#include "resources/dialogs/Deal.h"
#include "testing/Steps.h"
#include "testing/TestProgram.h"
#include "trade/frame/FrameTrading.h"
#include "trade/login/MgrLm2.h"
#include "trade/reports/TradeReportPane.h"
#include "ui/inside/MessageQueue.h"

#include <cmath>
#include <cstdio>
#include <gtest/gtest.h>

namespace
{
using life::CChance;
using life::Promise;

constexpr int kMinute = 60'000;
constexpr int kLook = 2;

std::vector<Promise> ReadQuestion(const CDialog& question)
{
    const CListCtrl& list = *question.GetDlgItem(dialog::ConfirmOrders::Orders);
    std::vector<Promise> rows;
    for (int row = 0; row < list.GetItemCount(); ++row) {
        const auto read = [&](int column) { return list.GetItemText(row, column); };
        rows.push_back({read(0), read(1), read(2), read(3), read(4), read(5), read(6), read(7)});
    }
    return rows;
}

CString ReadBox(const CWnd& box)
{
    CString text;
    for (CWnd* const child : box.GetChildren())
        if (const auto* const label = dynamic_cast<const CStatic*>(child)) text += label->GetWindowText() + " ";
    return text;
}

// An order of a list as one can compare it.
CString Describe(const CString& number, int volume, int filled, int takenOff, double price)
{
    return Format("%s: %d at %.2f, filled %d, taken off %d", number, volume, price, filled, takenOff);
}
} // namespace

int CChance::Below(int limit)
{
    key_ = house::Mix(key_);
    return static_cast<int>(key_ % static_cast<unsigned>(limit));
}

life::CLife::CLife(std::uint64_t seed) : seed_(house::Mix(seed)) {}

CMainFrame& life::CLife::GetFrame() { return customer::GetFrame(); }

CTradeReportPane& life::CLife::GetReports()
{
    CTradePaneManager& panes = CFrameTrading::Of(GetFrame())->GetTradePaneManager();
    return dynamic_cast<CTradeReportPane&>(*panes.GetPane(CTradePaneManager::Bar::Report)->GetChild());
}

void life::CLife::Live(int acts, const std::vector<int>& chosen)
{
    waiting_ = chosen;
    for (int number = 0; chosen.empty() && number < acts; ++number)
        waiting_.push_back(number);
    CChance chance(seed_);
    house::Time begin{20261221 + chance.Below(4), (9 * 60 + chance.Below(4 * 60)) * kMinute};
    do {
        ReplaceFile("ky.ini", Format("[Demo]\nTime=%d-%06d\nSpeed=0\n", begin.date, begin.Clock()));
        CkyApp app;
        EXPECT_EQ(input::Run(app,
                             {customer::LogIn,
                              [&] {
                                  LiveOnce();
                                  begin = house::Now();
                                  GetFrameMgr()->CloseAllMainFrames();
                              }}),
                  0);
    } while (!waiting_.empty() && faults_.empty());
}

void life::CLife::LiveOnce()
{
    customer::AwaitMarket();
    GetFrame().SetWindowPlacement({.normal = {0, 0, 1600, 900}});
    GetFrame().SetForegroundWindow();
    look_.StartOnce(kLook);
    AwaitRest();
    if (!std::exchange(hasBooks_, true)) ledger_.Open();
    Check("the start");
    while (!waiting_.empty() && faults_.empty() && !std::exchange(isLeaving_, false)) {
        const int number = waiting_.front();
        waiting_.erase(waiting_.begin());
        Do(number);
    }
    look_.Stop();
}

void life::CLife::Do(int number)
{
    const std::span<const Act> acts = GetActs();
    CChance chance(house::Mix(seed_, number));
    int place = chance.Below(
        std::accumulate(acts.begin(), acts.end(), 0, [](int sum, const Act& act) { return sum + act.weight; }));
    const Act* act = acts.data();
    while (place >= act->weight)
        place -= act++->weight;
    std::printf("%3d %06d %s\n", number, house::Now().Clock(), act->name);
    std::fflush(stdout);
    GetFrame().SetForegroundWindow();
    act->perform(*this, chance);
    AwaitRest();
    if (!isLeaving_) Check(act->name);
}

// What the program would ask in the course of this time by itself, it asks now.
void life::CLife::PassTime(int milliseconds)
{
    constexpr int kDay = 24 * 60 * kMinute;
    house::Time now = house::Now();
    now.millisecond += milliseconds;
    now.date = AddDays(now.date, now.millisecond / kDay);
    now.millisecond %= kDay;
    house::SetClock(now, 0);
    GetMgrLm2()->GetTradeData(0).WakeTradeData();
}

// --- What stands before him

// Whatever opens waits for his answer, whoever has opened it. A question that he lets stand does not keep others
// waiting.
void life::CLife::Look()
{
    look_.StartOnce(kLook);
    if (AreMessagesWaiting()) return;
    auto* const dialog = dynamic_cast<CDialog*>(GetActiveWindow());
    CWnd* const owner = dialog ? dialog->GetParent() : nullptr;
    const bool isWaiting = owner && !owner->GetTopLevel()->IsWindowEnabled();
    const HWND front = isWaiting ? dialog->GetSafeHwnd() : HWND();
    if (std::exchange(front_, front) == front && isWaiting) Answer(*dialog);
}

void life::CLife::Answer(CDialog& dialog)
{
    if (dialog.GetSafeHwnd() != answered_) {
        answered_ = dialog.GetSafeHwnd();
        CChance chance(house::Mix(seed_, 1'000'000 + answers_++));
        declines_ = chance.OneIn(6);
        if (auto* const question = dynamic_cast<COrderConfirmDlg*>(&dialog)) {
            const std::vector<Promise> rows = ReadQuestion(*question);
            for (const Promise& row : rows)
                std::printf("      %s: %s\n", declines_ ? "declines" : "agrees", row.ToText().c_str());
            if (chance.OneIn(4)) PassTime(chance.Below(90'000));
            if (!declines_) ledger_.Agree(rows.front().orderNo.empty() ? Wish::Order : Wish::Change, rows);
        } else {
            const CString text = ReadBox(dialog);
            std::printf("      reads: %s\n", text.c_str());
            ledger_.Tell(text);
        }
        std::fflush(stdout);
    }
    input::PressKey(declines_ ? VK_ESCAPE : VK_RETURN);
}

// --- His books

void life::CLife::AwaitRest()
{
    EXPECT_TRUE(
        Await([] { return GetFrame().IsWindowEnabled() && house::HasToldAll() && !GetReports().IsQuerying(); }));
}

void life::CLife::Check(const CString& after)
{
    for (const CString& fault : ledger_.FindFaults())
        faults_.push_back("After " + after + ": " + fault);
    CheckLists();
    if (!faults_.empty()) input::SavePicture(GetFrame(), "life");
}

void life::CLife::CheckLists()
{
    const std::optional<AccInfo> account = GetReports().GetSelectedAccount();
    if (!account) return;
    std::vector<CString> listed, known;
    const bool agree = Await([&] {
        listed.clear(), known.clear();
        const CQuickQueryList& rows = GetReports().GetOrders();
        for (int row = 0; row < rows.GetRowCount(); ++row)
            if (const auto order = rows.GetOrder(row))
                listed.push_back(Describe(order->OrderNo, order->Vol, order->MatchVol, order->CancelVol, order->Price));
        brokerage::CBook book = CLedger::ReadBook();
        if (const brokerage::Account* const own = book.FindAccount(account->tradeID))
            for (const brokerage::Order* const order : own->orders)
                known.push_back(Describe(order->GetOrderNo(),
                                         order->quantity,
                                         order->filled,
                                         order->takenOff,
                                         static_cast<double>(order->price.shown) / brokerage::kDollar));
        std::ranges::sort(listed);
        std::ranges::sort(known);
        return listed == known;
    });
    if (!agree)
        faults_.push_back("The report of orders has\n  " + Join(listed, "\n  ") + "\nand the brokerage\n  " +
                          Join(known, "\n  "));
}
