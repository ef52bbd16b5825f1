// What a customer does with his orders. Each act begins and ends while the program is at rest; what cannot be done just
// then comes to nothing.
#include "frame/MainFrame.h"
#include "kyReport/Items.h"
#include "lives/Life.h"
#include "pages/ChildViewWnd.h"
#include "pages/Doc.h"
#include "quote/QuotePaneWnd.h"
#include "resources/commands/Pages.h"
#include "resources/commands/QuickTrade.h"
#include "testing/FindWindow.h"
#include "testing/Steps.h"
#include "testing/TestProgram.h"
#include "trade/book/TradeWindows.h"
#include "trade/frame/FrameTrading.h"
#include "trade/quick/QuickTradeDlg.h"
#include "trade/reports/TradeReportPane.h"

namespace
{
using life::CChance;
using life::CLife;

constexpr int kSecond = 1'000, kMinute = 60 * kSecond, kHour = 60 * kMinute;

CMiniTradeBase* FindForm()
{
    const CTradeBar* const bar = CFrameTrading::Of(CLife::GetFrame())->GetVisibleTradeBar();
    return bar ? bar->GetActiveTradeDlg() : nullptr;
}

void ClickMiddle(const CWnd& window)
{
    const CSize size = window.GetClientRect().Size();
    input::Click(window, {size.cx / 2, size.cy / 2});
}

void Press(CMiniTradeBase& form, CMiniTradeBase::Control control)
{
    const CWnd* const button = form.GetDlgItem(control);
    if (button && button->IsWindowVisible() && button->IsWindowEnabled()) ClickMiddle(*button);
}

// --- New orders

// A price of his list fills the bar; he finishes the order by keys.
void OrderFromTheList(CLife& life, CChance& chance)
{
    life.GetFrame().ExecuteCommand(cmd::GoHome);
    input::Settle();
    auto* const list = FindWindow<CQuotePaneWnd>(*life.GetFrame().GetActiveChildDocument()->GetContentWindow());
    if (!list || !list->IsReady()) return;
    CQuoteGridWnd& grid = list->GetGrid(0);
    const int wanted = chance.OneIn(2) ? field::BestBid : field::BestAsk;
    for (int column = 0; column < grid.GetColumnCount(); ++column) {
        if (grid.GetColumnField(column) != wanted) continue;
        const int row = chance.Below(std::max(std::min(list->GetRows().GetCount(), 15), 1));
        input::DoubleClick(grid, grid.GetCellRect(row, column).CenterPoint());
    }
    input::Type(std::to_string(1 + chance.Below(4)));
    input::PressKey(VK_RETURN);
}

// What stands in the form from the last time, with another side, price or volume.
void OrderFromTheForm(CLife&, CChance& chance)
{
    using Form = CMiniTradeBase;
    Form* const form = FindForm();
    if (!form) return;
    Press(*form, chance.OneIn(2) ? Form::Buy : Form::Sell);
    const Form::Control step = chance.OneIn(2) ? Form::PriceUp : Form::PriceDown;
    for (int steps = chance.Below(5); steps > 0; --steps)
        Press(*form, step);
    if (chance.OneIn(3)) Press(*form, chance.OneIn(2) ? Form::VolumeUp : Form::VolumeDown);
    Press(*form, Form::Send);
}

CQuickTradeWnd* FindLadder()
{
    auto* const window = dynamic_cast<CQuickTradeDlg*>(CTradeWindows::Get().Find(TradeWindow::QuickTrade5));
    return window && window->IsWindowVisible() ? &window->GetWindow() : nullptr;
}

void OpenTheLadder(CLife& life, CChance& chance)
{
    constexpr const char* kSymbols[] = {"2330.TW", "2317.TW", "2454.TW", "2603.TW"};
    if (!FindLadder()) life.GetFrame().ExecuteCommand(cmd::OpenTouchTrade);
    if (CQuickTradeWnd* const ladder = FindLadder()) ladder->SetSymbol(kSymbols[chance.Below(std::size(kSymbols))]);
}

// A click on a cell of the ladder, some rows from the last price.
void ClickTheLadder(LadderCell cell, CChance& chance, void (*click)(const CWnd& window, CPoint at))
{
    CQuickTradeWnd* const window = FindLadder();
    if (!window || window->GetLadder().GetRows().GetCount() < 4) return;
    CQTPriceWnd& ladder = window->GetLadder();
    window->GetParent()->SetForegroundWindow();
    input::Settle();
    const int row = ladder.GetRows().GetCentre() + chance.Below(13) - 6;
    const int column = kLadder5.Find(cell, chance.OneIn(2) ? Lm_BS::Buy : Lm_BS::Sell);
    if (row < 0 || row >= ladder.GetGrid().GetRowCount() || column < 0) return;
    click(ladder.GetGrid(), ladder.GetGrid().GetCell(row, column).rect.CenterPoint());
}

void OrderFromTheLadder(CLife& life, CChance& chance)
{
    if (!FindLadder()) OpenTheLadder(life, chance);
    ClickTheLadder(LadderCell::Depth, chance, input::DoubleClick);
}
void CancelInTheLadder(CLife&, CChance& chance)
{
    ClickTheLadder(LadderCell::Cancel, chance, [](const CWnd& window, CPoint at) { input::Click(window, at); });
}

// --- Orders that stand

// One of the row's buttons: cancel, change the volume, change the price.
void ChangeInTheReport(CLife& life, CChance& chance)
{
    CTradeReportPane& reports = life.GetReports();
    CRevUvezudAzev& report = reports.GetOrdersReport();
    if (report.GetRowCount() == 0) return;
    const int row = chance.Below(report.GetRowCount());
    report.EnsureVisible(row);
    input::Settle();
    const ReportCell cell = report.GetCell(row, reports.GetOrders().GetQuery().Find(QuickColumn::Role::Buttons));
    const auto* const buttons = dynamic_cast<CVazRecItemButton*>(cell.item);
    if (!buttons || buttons->actions.empty()) return;
    const int button = chance.Below(static_cast<int>(buttons->actions.size()));
    input::Click(report, buttons->GetButtonRect(cell, button).CenterPoint());
}

// --- Time

void WaitSeconds(CLife& life, CChance& chance) { life.PassTime((1 + chance.Below(90)) * kSecond); }
void WaitMinutes(CLife& life, CChance& chance) { life.PassTime((2 + chance.Below(50)) * kMinute); }

// He switches the machine off in the evening.
void ComeBackTomorrow(CLife& life, CChance& chance)
{
    life.Restart();
    life.PassTime(24 * kHour - house::Now().millisecond + 9 * kHour + chance.Below(4 * 60) * kMinute);
}

void StartAgain(CLife& life, CChance&) { life.Restart(); }

constexpr life::Act kActs[] = {
    {"orders from the list", 20, OrderFromTheList},
    {"orders from the form", 20, OrderFromTheForm},
    {"opens the ladder", 4, OpenTheLadder},
    {"orders from the ladder", 16, OrderFromTheLadder},
    {"cancels in the ladder", 8, CancelInTheLadder},
    {"changes an order in the report", 16, ChangeInTheReport},
    {"waits for seconds", 10, WaitSeconds},
    {"waits for minutes", 8, WaitMinutes},
    {"comes back tomorrow", 2, ComeBackTomorrow},
    {"starts the program again", 2, StartAgain},
};
} // namespace

std::span<const life::Act> life::GetActs() { return kActs; }
