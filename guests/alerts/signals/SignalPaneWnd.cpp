/*
 * Shows the signals that signals_ gathers, either in a list with tabs or in a running ticker; both
 * exist from OnCreate on, and Layout shows one of them. Changed settings go through Configure,
 * which hands them to signals_ first and then brings tabs, ticker and list into line. New signals
 * go through ShowSignals, which holds still while the pane is frozen. Becoming visible or hidden
 * ends in FollowVisibility, where changes put off in the meantime are caught up.
 */
#include "alerts/signals/SignalPaneWnd.h"

#include "alerts/signals/SignalRun.h"
#include "draw/ColorSet.h"
#include "resources/commands/Signals.h"
#include "resources/menus/Signals.h"
#include "resources/texts/Signals.h"
#include "ui/DC.h"

namespace
{
const RuntimeClass<CSignalPaneWnd> record;
} // namespace

// Messages are connected before the child windows exist, which is why ShowSignals, Layout and
// several handlers first ask IsReady.
CSignalPaneWnd::CSignalPaneWnd() : CNowPaneWnd(menu::SignalPane)
{
    using Me = CSignalPaneWnd;
    On(WM_SIGNALSCHANGED, &Me::ShowSignals);
    On(WM_RVNOTIFY, &Me::OnRvDataNotify);
    On(WM_KYSNEWS, &Me::OnKysNews);
    On(WM_SETSYMBOLLIST, &Me::OnSetSymbolList);
    On(WM_COLORSCHANGED, &Me::OnColorSetChanged);
    On(WM_RELOAD, &Me::OnReload);
    HandleCommands();
}

CSignalPaneWnd::~CSignalPaneWnd() = default;

// The cast relies on OnCreate, which refuses settings of another kind. The result is writable even
// from const methods, and changing it doesn't mark the page as modified; callers do that
// themselves.
CSignalModeData& CSignalPaneWnd::GetSignalModeData() const
{
    return static_cast<CSignalModeData&>(*GetCurrentModeData());
}

bool CSignalPaneWnd::OnCreate()
{
    // Settings that are missing or of another kind end the creation here, before a child window is
    // made.
    if (!dynamic_cast<CSignalModeData*>(GetCurrentModeData()) || !CNowPaneWnd::OnCreate()) return false;
    list_ = std::make_unique<CSignalListWnd>(*this);
    ticker_ = std::make_unique<CSignalMarqueeWnd>(*this);
    signals_.SetObserver(GetSafeHwnd());
    // The chain stops at the first window that cannot be created, and the pane then fails as a
    // whole.
    if (!list_->Create(*this, {}, CSignalListWnd::kId.value) || !ticker_->Create() ||
        !tabs_.Create(*this, CSignalTabCtrl::kId.value) || !sides_.Create(*this, GetColors()) ||
        !sides_.AddTopButton(*this, cmd::ShowNewestSignal, text::NewestSignal))
        return false;
    tabs_.SetTabBitmap(CKYTabCtrl::Place::Above);
    tabs_.SetShowRotationBtn(true);
    // The ticker waits until Configure knows whether it is wanted and seen.
    ticker_->Pause(true);
    return true;
}

void CSignalPaneWnd::OnDestroy()
{
    // The data manager holds this window's handle as its observer, so it is ended before the base
    // does its part.
    signals_.Term();
    CNowPaneWnd::OnDestroy();
}

void CSignalPaneWnd::OnInitialUpdate()
{
    CNowPaneWnd::OnInitialUpdate();
    OnColorSetChanged();
    Configure();
    FollowVisibility();
}

// --- Settings

void CSignalPaneWnd::Configure()
{
    // The order matters: signals_ must know the settings before it is asked for its tab, and the
    // tabs must be filled before one can be selected. Signals and layout come last, when columns
    // and fonts are settled.
    const CSignalModeData& settings = GetSignalModeData();
    FollowFonts();
    signals_.ApplySettings(settings);
    const int tab = signals_.GetTab();
    tabs_.FillTabs(settings.GetTabCount());
    tabs_.SetCurSel(tab);
    tabs_.SetTabFont(GetFontRef(FontKind::Text).GetFont());
    tabs_.SetTabRotate(settings.rotate);
    StartRotation();
    ticker_->ApplySpeed();
    ticker_->Reset();
    ticker_->SetMode(settings.ShowsList() ? CMarqueeWnd::Mode::Stopped : CMarqueeWnd::Mode::AutoStart);
    ticker_->Pause(settings.ShowsList() || !IsShown());
    list_->SetColumns();
    ShowSignals();
    Layout();
}

void CSignalPaneWnd::FollowSettings()
{
    if (!IsReady()) return;
    Configure();
    RefreshFrameTitles();
}

void CSignalPaneWnd::ApplyModeSetting(const CModeData& changed)
{
    const auto* const settings = dynamic_cast<const CSignalModeData*>(&changed);
    if (!settings) return;
    // Has to be compared before CopyFrom; afterwards both lists would be equal and the new one
    // would never be linked.
    const bool hasOtherList = settings->choice.symbolList != GetSignalModeData().choice.symbolList;
    GetSignalModeData().CopyFrom(*settings);
    SetPageModified(PageChange::Content);
    FollowSettings();
    if (hasOtherList) LinkSymbolList();
}

void CSignalPaneWnd::OnFontChanged()
{
    // Other fonts change sizes, not signals, so measuring and laying out again is enough and
    // Configure isn't needed.
    if (!IsReady()) return;
    FollowFonts();
    ticker_->ApplySpeed();
    ticker_->MeasureSegment();
    list_->SetColumns();
    Layout();
}

// --- While it is seen

void CSignalPaneWnd::Activate(bool active)
{
    CNowPaneWnd::Activate(active);
    FollowVisibility();
}

void CSignalPaneWnd::OnViewShown(bool shown)
{
    isCovered_ = !shown;
    FollowVisibility();
}

void CSignalPaneWnd::FollowVisibility()
{
    if (!IsReady()) return;
    // The flag is taken and cleared only if the pane is shown, as the first condition guards the
    // second. While hidden it stays set for later.
    if (IsShown() && std::exchange(dirtyWhileHidden_, false)) Configure();
    signals_.Activate(IsShown());
    ticker_->Pause(GetSignalModeData().ShowsList() || !IsShown());
    ShowSignals();
}

void CSignalPaneWnd::OnSplitterTracking(bool tracking)
{
    ticker_->SetHold(tracking);
    CNowPaneWnd::OnSplitterTracking(tracking);
}

// Nothing moves under an open menu; what comes meanwhile is shown afterwards.
bool CSignalPaneWnd::SetFrozen(bool frozen)
{
    // The former state is returned so that a caller can restore it.
    const bool was = std::exchange(isFrozen_, frozen);
    ticker_->SetHold(frozen);
    if (!frozen) ShowSignals();
    return was;
}

void CSignalPaneWnd::ShowSignals()
{
    if (!IsReady() || isFrozen_) return;
    signals_.SetSeen();
    ticker_->ShowSignals();
    // The list tells by its result that the room must be divided anew. Layout doesn't call back
    // here, so this cannot go round in circles.
    if (list_->ShowSignals()) Layout();
}

// --- News

int CSignalPaneWnd::OnRvDataNotify(const RvNotify& notify)
{
    if (!IsReady()) return 0;
    switch (notify.code) {
    // Progress reports are passed over; once finished, the answer is treated like a change of the
    // symbols, and both views refresh.
    case RvCode::BackProcStatus: // the quotes of symbols in view
        if (!notify.IsFinished()) return 0;
        [[fallthrough]];
    case RvCode::SpreadTableChange:
    case RvCode::ExchSymbolChange:
        list_->RefreshSymbols();
        ticker_->RefreshSymbols();
        return 1;
    case RvCode::ExchChange: FollowChange(); return 1;
    default: return 0;
    }
}

// A hidden pane takes it over when it is shown again.
void CSignalPaneWnd::FollowChange()
{
    if (IsShown()) FollowSettings();
    else dirtyWhileHidden_ = true;
}

void CSignalPaneWnd::OnKysNews(const KYSNotify& notify)
{
    // A changed symbol list matters just while the signals are limited to one.
    if (IsReady() && IsOfSymbolLists(notify) && GetSignalModeData().choice.bySymbolList) FollowChange();
}

bool CSignalPaneWnd::OnSetSymbolList(const CListID& list)
{
    SignalChoice& choice = GetSignalModeData().choice;
    // False means the list is not taken: the pane isn't limited to a list, or the list is a
    // special one. A list that is already set counts as taken, but changes nothing.
    if (!choice.bySymbolList || list.GetType() == kListSpecial) return false;
    if (choice.symbolList == list) return true;
    choice.symbolList = list;
    SetPageModified(PageChange::View);
    FollowChange();
    return true;
}

// --- How it looks

void CSignalPaneWnd::OnColorSetChanged()
{
    const CColorSet& colors = GetColors();
    tabs_.SetBKColor(colors.GetKind(), colors.GetColor(color::Ground));
    sides_.ApplyColors(colors);
    list_->Invalidate();
    ticker_->Invalidate();
    Invalidate();
}

bool CSignalPaneWnd::ShowsTabs() const
{
    const CSignalModeData& settings = GetSignalModeData();
    return settings.showTab && settings.GetTabCount() > 1 && !GetColors().IsMainFrameStyle2();
}

// The column of conditions is there only when all of them are shown.
CString CSignalPaneWnd::GetHeader() const
{
    const CSignalModeData& settings = GetSignalModeData();
    const bool isAll = signals_.GetTab() == 0 && settings.GetAlertIDs().size() > 1;
    // When tab 0 is selected with a single condition, the larger of 0 and 1 leads to tab 1, so the
    // header names that condition.
    return !settings.ShowsList() || isAll ? CString() : signals_.GetTabCaption(std::max(signals_.GetTab(), 1));
}

int CSignalPaneWnd::GetHeaderHeight() const
{
    // One and a half times the font's height: 16 gives 24.
    return GetHeader().empty() ? 0 : GetFontRef(FontKind::Text, 1).GetHeight() * 3 / 2;
}

void CSignalPaneWnd::Layout()
{
    if (!IsReady()) return;
    const CRect client = GetClientRect();
    const bool showsList = GetSignalModeData().ShowsList();
    list_->ShowWindow(showsList);
    ticker_->ShowWindow(!showsList);
    tabs_.ShowWindow(showsList && ShowsTabs());
    if (showsList) {
        // Both edges are kept within a small pane. With a height of 10 and a header of 24, top and
        // bottom both become 10 and the list gets no height, rather than a negative one.
        const int top = std::min(GetHeaderHeight(), client.bottom);
        const int bottom = std::max(client.bottom - (ShowsTabs() ? CPaneTabCtrl::kHeight : 0), top);
        tabs_.MoveWindow({0, bottom, client.right, client.bottom});
        sides_.Arrange(*list_, {0, top, client.right, bottom}, list_->GetSignalCount());
        // Asking for the row that is already on top brings the scroll position up to date after a
        // change of size or count.
        ScrollTo(list_->GetTopRow());
    } else {
        ticker_->MoveWindow(client);
        sides_.Hide();
    }
    Invalidate();
}

// Paints the header alone; the rest belongs to child windows. With no header the text is empty and
// so is its height.
void CSignalPaneWnd::DrawBody(CDC& dc)
{
    const CDCFontSelector font(dc, GetFontRef(FontKind::Text, 1).GetFont());
    const CBkMode transparent(dc, TRANSPARENT);
    const CColorText ink(dc, GetColors().GetColor(color::Text));
    dc.DrawText(GetHeader(),
                {2, 0, GetClientRect().right, GetHeaderHeight()},
                DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX | DT_END_ELLIPSIS);
}
