/*
 * Shows the trial matches as a list or as a chart, two child windows of which at most one is
 * visible. The choice is kept in the settings of the pane, and ShowViews is the one place that
 * brings buttons and children in line with it. Calls about symbol, data and resumed updates go
 * only to a visible child, while settings and colours go to both. A child that becomes visible is
 * told its settings first and then that it is shown.
 */
#include "tick/trials/TickPreMarketSimWnd.h"

#include "draw/ColorSet.h"
#include "resources/pictures/Tick.h"
#include "tick/pane/TickModeData.h"

namespace
{
const RuntimeClass<CTickPreMarketSimWnd> record;

// These values are stored in preMarketSim, so changing them would change the meaning of settings
// that are already kept.
constexpr int kListView = 1, kChartView = 2;
constexpr int kMargin = 2, kStrip = 20;
constexpr CSize kButton{32, 16};
} // namespace

std::vector<int> CTickPMSTSWnd::GetColumns() const
{
    using namespace field;
    return {Time, BestBid, BestAsk, Price, Volume};
}

CTickPreMarketSimWnd::CTickPreMarketSimWnd()
{
    using Me = CTickPreMarketSimWnd;
    On(WM_KEYDOWN, &Me::OnKeyOfPane);
    On(WM_VSCROLL, &Me::OnScroll);
    On(kListButton, [this] { SetPreMarketView(kListView); });
    On(kChartButton, [this] { SetPreMarketView(kChartView); });
}

// The window is destroyed here while the buttons and both children still exist, since members are
// destroyed only after this body.
CTickPreMarketSimWnd::~CTickPreMarketSimWnd() { DestroyWindow(); }

bool CTickPreMarketSimWnd::OnCreate()
{
    // Stops at the first control that cannot be created and reports failure.
    if (!CTickChildWnd::OnCreate() || !listButton_.Create(*this, kListButton.value) ||
        !chartButton_.Create(*this, kChartButton.value))
        return false;
    listButton_.InitBitmap(bitmap::TrialLists, kButton, 0);
    chartButton_.InitBitmap(bitmap::TrialCharts, kButton, 0);
    // Both children get their owner and id before their windows are created.
    list_.SetOwner(this, kList.value);
    chart_.SetOwner(this, kChart.value);
    return list_.EnsureChildViewCreated(*this) && chart_.EnsureChildViewCreated(*this);
}

// Options of this exchange always qualify, futures only if their subtype is not 1. Without a
// symbol there is nothing to show.
bool CTickPreMarketSimWnd::IsViewAvailable() const
{
    const CStockKey* const key = GetCurrentStockAttr();
    if (!key || key->GetExchID() != kExchTF) return false;
    return key->GetSymbolType() == kTypeOption || (key->GetSymbolType() == kTypeFuture && key->GetSubType() != 1);
}

// --- What its pane tells it

void CTickPreMarketSimWnd::OnShowView(bool shown)
{
    // Remembered for later calls: a change of view or the activation of the pane must not show a
    // child while this window is hidden.
    isShown_ = shown;
    if (shown) {
        OnColorSetChanged();
        Layout();
    }
    ShowViews(shown);
}

int CTickPreMarketSimWnd::GetPreMarketView() const
{
    const CTickModeData* const settings = GetPaneModeData();
    // Any stored value other than that of the chart counts as the list, and so do missing
    // settings.
    return settings && settings->preMarketSim == kChartView ? kChartView : kListView;
}

void CTickPreMarketSimWnd::SetPreMarketView(int view)
{
    CTickModeData* const settings = GetPaneModeData();
    // Choosing the present view again ends here, so the owner is not marked as modified without a
    // change.
    if (!settings || view == GetPreMarketView()) return;
    settings->preMarketSim = view;
    SetOwnerModified();
    ShowViews(isShown_);
}

void CTickPreMarketSimWnd::ShowViews(bool shown)
{
    const bool hasChart = GetPreMarketView() == kChartView;
    listButton_.SetCheck(!hasChart);
    chartButton_.SetCheck(hasChart);
    for (CTickChildWnd* const view : GetViews()) {
        // True for the chart when the chart is chosen, and for the list when it is not. With shown
        // false, neither is chosen and both are hidden.
        const bool isChosen = shown && (view == &chart_) == hasChart;
        view->ShowWindow(isChosen);
        if (isChosen) view->OnSettingsChanged();
        view->OnShowView(isChosen);
    }
}

void CTickPreMarketSimWnd::OnSymbolChanged()
{
    for (CTickChildWnd* const view : GetViews())
        if (view->IsWindowVisible()) view->OnSymbolChanged();
}

void CTickPreMarketSimWnd::OnRvDataNotify(const RvNotify& notify, bool concernsSymbol)
{
    for (CTickChildWnd* const view : GetViews())
        if (view->IsWindowVisible()) view->OnRvDataNotify(notify, concernsSymbol);
}

void CTickPreMarketSimWnd::OnDataReload()
{
    for (CTickChildWnd* const view : GetViews())
        if (view->IsWindowVisible()) view->OnDataReload();
}

void CTickPreMarketSimWnd::OnSettingsChanged()
{
    // Reaches the hidden child too, unlike the calls about data.
    for (CTickChildWnd* const view : GetViews())
        view->OnSettingsChanged();
}

void CTickPreMarketSimWnd::OnColorSetChanged()
{
    listButton_.ColorSetChange(GetColorSet().GetKind());
    chartButton_.ColorSetChange(GetColorSet().GetKind());
    for (CTickChildWnd* const view : GetViews())
        view->OnColorSetChanged();
    Invalidate();
}

void CTickPreMarketSimWnd::OnResumeUpdate()
{
    for (CTickChildWnd* const view : GetViews())
        if (view->IsWindowVisible()) view->OnResumeUpdate();
}

void CTickPreMarketSimWnd::Layout()
{
    const CRect all = GetClientRect();
    int left = all.left;
    for (CKYTwoStateBtn* const button : {&listButton_, &chartButton_}) {
        // Centres the button in the strip: its top is 2 + (20 - 16) / 2 = 4. In a client area that
        // begins at 0, the buttons start at 0 and 36.
        button->MoveWindow(CRect{0, 0, kButton.cx, kButton.cy}.Offset({left, kMargin + (kStrip - kButton.cy) / 2}));
        button->ShowWindow(true);
        left += kButton.cx + 4;
    }
    // The children begin below the strip at 22. In a lower window they begin at its bottom edge,
    // so their height does not become negative.
    for (CTickChildWnd* const view : GetViews())
        view->MoveWindow({all.left, std::min(kMargin + kStrip, all.bottom), all.right, all.bottom});
}

// Those that the pane has passed on.
void CTickPreMarketSimWnd::OnKeyOfPane(Key key) { SendMessage(list_.GetSafeHwnd(), WM_KEYDOWN(key)); }

void CTickPreMarketSimWnd::OnScroll(ScrollCode code, int position)
{
    // Goes to the list whichever view is chosen.
    SendMessage(list_.GetSafeHwnd(), WM_VSCROLL(code, position));
}
