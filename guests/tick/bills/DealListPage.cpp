/*
 * Stacks the HTML page of choices above the list of deals and keeps the two in step. A timer looks
 * every three seconds whether the page has a fault: if so, a plain strip of filters appears
 * between them, and it goes when the page is back. The workspace around the pane saves the list's
 * filter as its view state and takes the kind of deal from it at the next start.
 */
#include "tick/bills/DealListPage.h"

#include "pages/Doc.h"
#include "tick/bills/RateCharts.h"
#include "tick/bills/TickTSModuleWnd.h"
#include "tick/pane/TickModeData.h"

namespace
{
const RuntimeClass<CTickTSBaseModuleWnd> record;

constexpr int kPaneId = 9290, kChoicesId = 1000;
constexpr const char* kMarket = "SIRQ.TW";
} // namespace

// --- The pane

std::string_view CTickPaneTSModuleWnd::GetChildViewClass(int kind) const
{
    return kind == tickview::Chart ? "CTickTSModuleWnd" : "";
}

// Works only once the view exists, and throws if it is of another class.
CTickTSModuleWnd& CTickPaneTSModuleWnd::GetList() const
{
    return dynamic_cast<CTickTSModuleWnd&>(*GetView(tickview::Chart));
}

bool CTickPaneTSModuleWnd::OnCreate()
{
    // The strip is created without WS_VISIBLE, so it stays hidden until FollowPage needs it.
    return CModulePaneWnd::OnCreate() &&
           choices_.Create({.parent = this, .id = kChoicesId, .style = WS_CHILD | WS_VISIBLE}) &&
           filters_.Create({.parent = this, .style = WS_CHILD});
}

void CTickPaneTSModuleWnd::OnInitialUpdate()
{
    constexpr int kPeriod = 3000;
    // The base class comes first, since the lines below need the list and its window. The clock
    // starts last, when all that FollowPage touches is ready.
    CModulePaneWnd::OnInitialUpdate();
    choices_.SetOwnerWnd(GetList().GetSafeHwnd());
    filters_.SetNotifyWnd(GetList().GetSafeHwnd());
    choices_.ApplyModeFonts(*GetModeData());
    // With no former choices the page opens with its own and sends none to the list.
    choices_.ShowChoices({});
    RefreshDataDate();
    clock_.Start(kPeriod);
}

void CTickPaneTSModuleWnd::ChooseDealKind(int kind)
{
    // The page hears of the kind only if the list has taken it, so the two do not differ.
    if (GetList().SetTradeCategoryFilter(kind)) choices_.SetDealKind(kind);
}

void CTickPaneTSModuleWnd::OnFontChanged()
{
    choices_.ApplyModeFonts(*GetModeData());
    CModulePaneWnd::OnFontChanged();
}

// The page may have been loaded anew meanwhile.
void CTickPaneTSModuleWnd::RefreshDataDate() { choices_.SetTradeDate(WriteDataDate(GetStockKey())); }

// The filters know neither terms nor what was cancelled: none of that may hide deals unseen.
void CTickPaneTSModuleWnd::FollowPage()
{
    const bool isLost = !choices_.GetHtmlCtrl().GetFaultText().empty();
    // The strip's visibility remembers the last state, so the list is reset only when the state
    // changes and not at each tick.
    if (isLost != filters_.IsWindowVisible()) {
        if (isLost) {
            GetList().ShowAllBills();
            filters_.ShowChoice(0);
            // The kind of deal stays as it was, so the strip takes it over from the list.
            filters_.ShowChoice(GetList().GetDealKind(), 1);
        }
        // Must come before Layout, which gives the strip room only if it is visible.
        filters_.ShowWindow(isLost);
        Layout();
    }
    RefreshDataDate();
}

void CTickPaneTSModuleWnd::Layout()
{
    constexpr int kRows = 8, kLeastRow = 12;
    const CRect all = GetClientRect();
    const int row = std::max(GetList().GetFontHeight(FontKind::Text), kLeastRow);
    // A font height of 16 gives the page 8 * 16 + 12 = 140. In a low window it ends at the bottom
    // edge.
    const int top = std::min(all.top + kRows * row + kLeastRow, all.bottom);
    // The strip's Layout places its buttons and also tells the height they need at this width.
    const int listTop = filters_.IsWindowVisible() ? std::min(top + filters_.Layout(all.Width()), all.bottom) : top;
    choices_.MoveWindow({all.left, all.top, all.right, top});
    filters_.MoveWindow({all.left, top, all.right, listTop});
    GetList().MoveWindow({all.left, listTop, all.right, all.bottom});
}

// --- The workspace

CTickTSBaseModuleWnd::CTickTSBaseModuleWnd() : CPaneModuleWnd(kPaneId) {}

// What he had chosen before; the kinds of bills begin anew.
void CTickTSBaseModuleWnd::InitialUpdate()
{
    const CString symbol = GetLinkSymbol();
    pane_.SetSymbol(symbol.empty() ? kMarket : symbol, CTickPaneWnd::Lock::Ignore);
    CPaneModuleWnd::InitialUpdate();
    const CString& former = GetDocument()->GetLink().GetViewState();
    // The number after the "&" is the kind of deal, so "&2" restores kind 2. Without the mark
    // nothing is restored. The base class must have run before, as this reaches the list.
    if (const int mark = Find(former, "&"); mark >= 0) pane_.ChooseDealKind(ToInt(Mid(former, mark + 1)));
}

CString CTickTSBaseModuleWnd::GetViewState() const { return pane_.GetList().GetFilterText(); }
