#include "trade/book/TradeWindows.h"

#include "frame/ColorNews.h"
#include "frame/MainFrame.h"
#include "kyTrade/DealMgr.h"
#include "kyTrade/OrderForm.h"
#include "program/Customer.h"
#include "program/FrameMgr.h"
#include "program/MiniMode.h"
#include "program/ProgramWnd.h"
#include "resources/texts/QuickTrade.h"
#include "trade/ladder/QTModeData.h"
#include "ui/MessageBox.h"
#include "ui/Screen.h"
#include "ui/Seen.h"

namespace
{
struct Kind {
    const char* className;
    CSize percent;         // of the monitor; empty: as its template is
    bool isLadder = false; // there may be several, and they trade single stocks, futures and options only
};
constexpr Kind kKinds[] = {
    {"CTradeBookDlg", {80, 60}},
    {"CMiniTradeDlg"},
    {"CMiniTradeOddDlg"},
    {"CBucketFloatDlg", {92, 60}},
    {"CWarrBucketFloatDlg", {64, 60}},
    {.className = "CQuickTradeDlg3", .isLadder = true},
    {.className = "CQuickTradeDlg5", .isLadder = true},
    {"CBruxQuotaTradeDlg", {50, 50}},
    {"CBruxSPStockDlg", {50, 50}},
};

const Kind& Describe(TradeWindow kind) { return kKinds[static_cast<std::size_t>(kind)]; }

void Place(CWnd& window, CSize percent, const CRect& over)
{
    const CRect monitor = MonitorFromRect(over).workArea;
    const CSize size = percent.cx > 0 ? CSize{monitor.Width() * percent.cx / 100, monitor.Height() * percent.cy / 100}
                                      : window.GetWindowRect().Size();
    const CPoint center = percent.cx > 0 ? monitor.CenterPoint() : over.CenterPoint();
    const CPoint corner{center.x - size.cx / 2, center.y - size.cy / 2};
    window.MoveWindow({corner.x, corner.y, corner.x + size.cx, corner.y + size.cy});
}
} // namespace

CTradeWindows& CTradeWindows::Get()
{
    static WndPtr<CTradeWindows> windows;
    return GetProgramWnd(windows);
}

bool CTradeWindows::Has(TradeWindow kind) { return runtime::HasClass(Describe(kind).className); }

CTradeWindows::CTradeWindows()
{
    On(WM_DEALSETTLED, &CTradeWindows::FollowLogin);
    On(WM_ANOTHERCUSTOMER, &CTradeWindows::EndAll);
}

bool CTradeWindows::OnCreate() { return DealMgr() && DealMgr()->AddNotifyWnd(GetSafeHwnd()); }

// What the hidden mode has put away would come back open.
void CTradeWindows::FollowLogin()
{
    if (DealMgr()->IsLoggedIn()) return;
    GetFrameMgr()->FindPart<CMiniMode>()->WhenSeen([self = WndPtr<CTradeWindows>(this)] {
        if (self) self->CloseAll();
    });
}

void CTradeWindows::CloseAll()
{
    if (DealMgr()->IsLoggedIn()) return;
    for (const auto& [key, window] : windows_) {
        if (!window || !window->IsWindowVisible()) continue;
        TellOfLoss(); // his trading may have ended alone
        if (window->IsWindowEnabled()) SendMessage(window->GetSafeHwnd(), WM_CLOSE());
        else window->ShowWindow(false); // a question stands over it
    }
}

// Also those that were only hidden, with what he has entered there.
void CTradeWindows::EndAll()
{
    for (const auto& [key, window] : windows_)
        if (window) window->DestroyWindow();
}

void CTradeWindows::OnDestroy()
{
    if (DealMgr()) DealMgr()->RemoveNotifyWnd(GetSafeHwnd());
    EndAll();
}

void CTradeWindows::OnColorsChanged()
{
    for (const auto& [key, window] : windows_)
        if (window) TellColorsChanged(*window);
}

CDialog* CTradeWindows::Find(TradeWindow kind, int slot) const
{
    const auto found = windows_.find({kind, slot});
    return found != windows_.end() && found->second && found->second->GetSafeHwnd() ? found->second.get() : nullptr;
}

CDialog* CTradeWindows::Open(TradeWindow kind, CMainFrame& frame, const COrder* order)
{
    const Kind& info = Describe(kind);
    int slot = 0;
    while (info.isLadder && Find(kind, slot) && Find(kind, slot)->IsWindowVisible())
        ++slot;
    if (!Has(kind)) return nullptr;
    if (slot == CQTModeData::kBars) {
        ShowMessage(&frame, Format(text::LaddersFull, slot), MB_ICONINFORMATION);
        return nullptr;
    }
    if (!Find(kind, slot)) {
        const std::unique_ptr<CDialog>& made = windows_[{kind, slot}] = CreateObject<CDialog>(info.className);
        if (made) made->SetOwner(GetFrameMgr());
        if (!made || !made->CreateModeless(false)) return nullptr;
        Place(*made, info.percent, frame.GetWindowRect());
    }
    const WndPtr<CDialog> window(Find(kind, slot));
    window->SetFocus(); // he begins anew each time, wherever he has left it
    if (SendMessage(window->GetSafeHwnd(), WM_OPENINGTRADEWINDOW(slot))) {
        if (window) window->DestroyWindow(); // it would open later with the account of now
        return nullptr;
    }
    if (!window) return nullptr;
    if (!window->IsWindowVisible())
        for (const HWND each : message::GetDescendants(window->GetSafeHwnd()))
            if (auto* const form = dynamic_cast<CMiniTradeBase*>(FromHandle(each))) form->OpenOnLastAccount();
    if (order) SendMessage(window->GetSafeHwnd(), WM_ORDERWISH(OrderWish::TakeSymbol, *order));
    window->ShowWindow(true);
    BringForward(*window);
    return window.get();
}

void CTradeWindows::Toggle(TradeWindow kind, CMainFrame& frame)
{
    buttons_[kind].Press(Find(kind), [&](bool show) {
        if (show) Open(kind, frame);
        else if (CDialog* const window = Find(kind)) window->ShowWindow(false);
    });
}

bool CTradeWindows::HandOrder(TradeWindow kind, CMainFrame& frame, OrderWish wish, const COrder& order)
{
    using enum Lm_DEAL;
    const bool isSingle = order.DealType == Stock || order.DealType == Futures || order.DealType == Option;
    if (Describe(kind).isLadder && !isSingle) return false;
    CDialog* const window = Find(kind) && Find(kind)->IsWindowVisible() ? Find(kind) : Open(kind, frame);
    if (!window) return false;
    // Behind its question: that would come forward, and be answered by what he types for this order.
    if (window->IsWindowEnabled()) TellOfTurn(*window), BringForward(*window);
    else if (wish == OrderWish::FillIn) return false;
    return SendMessage(window->GetSafeHwnd(), WM_ORDERWISH(wish, order));
}
