// The life of a symbol's page, and what it is told by the market and the program.
#include "tick/pane/TickPaneWnd.h"

#include "KYLog/KYLog.h"
#include "base/AppSettings.h"
#include "core/Thread.h"
#include "draw/ColorSet.h"
#include "frame/MainFrame.h"
#include "kyStock/StockKey.h"
#include "panes/SymbolCause.h"
#include "panes/Turning.h"
#include "resources/texts/Tick.h"
#include "symbols/StockList.h"
#include "symbols/SymbolResolution.h"
#include "tick/pane/GroupStripWnd.h"
#include "tick/pane/TickModeData.h"
#include "tick/pane/TickTitleWnd.h"
#include "tick/pane/TickViewTabCtrl.h"
#include "ui/DC.h"

namespace
{
const RuntimeClass<CTickPaneWnd> record;

constexpr int kTitleId = 9113;
constexpr int kGroupsId = 9114;
constexpr ControlId<CTickViewTabCtrl> kTabs{9115};

// A market that is listed anew may have what it lacked before; else the symbol itself has to come. A name may be that
// of any.
bool MayBring(const RvNotify& notify, const CString& symbol)
{
    // With '2330.TW' as the symbol, only a notice about '2330.TW' or a change of exchange passes;
    // with a name that has no dot, every notice does.
    return notify.code == RvCode::ExchChange || symbol.find('.') == CString::npos || notify.GetSymbol() == symbol;
}

// A notice that takes 16 ms is not logged, one of 17 ms is. The view gets it exactly as without
// timing, so the setting that leads here changes nothing but the log.
void TellTimed(CTickChildWnd& view, const RvNotify& notify, bool concernsSymbol)
{
    constexpr int kSlow = 16; // milliseconds
    const std::int64_t start = GetTickCount();
    view.OnRvDataNotify(notify, concernsSymbol);
    if (const auto elapsed = static_cast<int>(GetTickCount() - start); elapsed > kSlow) {
        MainLog.Info("TickPaneWnd Child(%d) OnRvDataNotify over elapse([%d]millisecs, message=[%d])!",
                     view.GetViewKind(),
                     elapsed,
                     static_cast<int>(notify.code));
    }
}
} // namespace

// The three children exist from here on, but have no windows before OnCreate. The handlers may
// therefore be entered by a message that comes too early, which is why they ask IsReady first.
CTickPaneWnd::CTickPaneWnd()
    : title_(std::make_unique<CTickTitleWnd>()), groups_(std::make_unique<CGroupStripWnd>()),
      tabs_(std::make_unique<CTickViewTabCtrl>())
{
    using Me = CTickPaneWnd;
    On(WM_RVNOTIFY, &Me::OnRvDataNotify);
    On(WM_KYSNEWS, &Me::OnKysNews);
    On(WM_COLORSCHANGED, &Me::OnColorsChanged);
    On(WM_RELOAD, &Me::OnReload);
    On(kTabs, KTN_SELCHANGE, &Me::OnTabChosen);
    On(kTabs, KTN_ROTATE, &Me::OnTabRotation);
    HandleSymbols();
    HandleCommands();
    HandleBenchmarks();
    HandleInput();
}

// The window goes while this object is still whole: a destructor further down would no longer
// reach this class's OnDestroy, and the members it uses would be gone.
CTickPaneWnd::~CTickPaneWnd() { DestroyWindow(); }

bool CTickPaneWnd::OnCreate()
{
    title_->SetOwner(this, kTitleId);
    groups_->SetOwner(this, kGroupsId);
    CreateChildViews();
    // If the base, the tabs, the title or the groups cannot be created, the whole page fails. The
    // tabs start hidden.
    if (!CPaneWnd::OnCreate() || !tabs_->Create(*this, kTabs.value)) return false;
    tabs_->ShowWindow(false);
    return title_->EnsureChildViewCreated(*this) && groups_->EnsureChildViewCreated(*this);
}

void CTickPaneWnd::OnDestroy()
{
    CPaneWnd::OnDestroy();
    Suspend();
    // The list is shared, so a page whose window has gone must not keep it alive until the object
    // itself is deleted.
    list_.reset();
}

void CTickPaneWnd::OnInitialUpdate()
{
    CPaneWnd::OnInitialUpdate();
    // The list comes before the symbol, as in Activate. The timers come last.
    LoadList();
    BindSymbol();
    UpdateTimers();
}

// The key lives only while the page is active. Before the page is ready, only the base learns of
// the change, and OnInitialUpdate does the rest.
void CTickPaneWnd::Activate(bool active)
{
    if (active == IsActive()) return;
    CPaneWnd::Activate(active);
    if (!IsReady()) return;
    if (active) {
        // An inactive page drops all market news, so both the list and the symbol are caught up
        // with before any view is told that it is active.
        FollowList();
        BindSymbol();
    }
    for (CTickChildWnd* const window : GetShownWindows())
        window->OnPaneActivate(active);
    // The views were told first, so they could still reach the key while they put their work away.
    if (!active) key_.reset();
    if (list_) list_->SetActive(active);
    UpdateTimers();
}

CTickModeData* CTickPaneWnd::GetModeData() const { return static_cast<CTickModeData*>(GetCurrentModeData()); }

CString CTickPaneWnd::GetTitle(Title) const
{
    const CString symbol = GetSymbolId();
    return symbol.empty() ? GetKindName() : ConvertSymbolID(symbol) + " " + GetKindName();
}

// The vector is a copy made at each call, so a window that changes shown_ while it is being told
// does not upset the loop of the caller. The pointers do not own.
std::vector<CTickChildWnd*> CTickPaneWnd::GetShownWindows() const
{
    std::vector<CTickChildWnd*> windows = {title_.get(), groups_.get()};
    windows.insert(windows.end(), shown_.begin(), shown_.end());
    return windows;
}

// --- News

// Every price of the program comes through here.
int CTickPaneWnd::OnRvDataNotify(const RvNotify& notify)
{
    if (!IsReady() || !IsActive()) return 0;
    if (notify.code == RvCode::GroupTypeChange || notify.code == RvCode::GroupChange) {
        FollowList();
        if (groups_->ReloadGroups()) Layout();
    }
    if (list_ && list_->GetListID().GetType() == kListSpecial) list_->OnDataNotify(notify);

    // The key takes the notice before the title and the views do. The answer is also what this
    // method returns: 1 if the notice concerned the symbol, else 0.
    const bool concernsSymbol = key_ && key_->OnRvSDataNotify(notify);
    // The key is bound again when the notice concerns it, or when there is none and this notice
    // may bring it. A key gained here leaves concernsSymbol false, so the title is not told of
    // this notice and the views get it as one about something else.
    if (notify.ConcernsSymbols() && (concernsSymbol || (!key_ && MayBring(notify, GetSettings().symbolID))))
        BindSymbol();
    // Asked only now, because binding may have brought a key or taken it away.
    if (!key_) return 0;

    if (concernsSymbol) title_->OnRvDataNotify(notify, true);
    for (CTickChildWnd* const view : shown_) {
        if (GetAppSettings().logsPerformance) TellTimed(*view, notify, concernsSymbol);
        else view->OnRvDataNotify(notify, concernsSymbol);
    }
    return concernsSymbol;
}

void CTickPaneWnd::OnKysNews(const KYSNotify& notify)
{
    if (!IsReady() || !IsActive()) return;
    if (const auto* const command = std::get_if<KYSCommand>(&notify)) OnProgramEvent(*command);
    else FollowList(); // another customer has other lists; a trading service brings what accounts hold
    // The views get the news itself after the page has dealt with it, also those commands that
    // OnProgramEvent ignores. SendMessage waits for each view.
    for (const CTickChildWnd* const view : shown_)
        SendMessage(view->GetSafeHwnd(), WM_KYSNEWS(notify));
}

void CTickPaneWnd::OnProgramEvent(const KYSCommand& command)
{
    switch (command.event) {
    case ProgramEvent::SymbolListsChanged:
    case ProgramEvent::SymbolListCountChanged: return FollowList();
    case ProgramEvent::SystemParametersChanged: return OnFontChanged();
    case ProgramEvent::ConnectionState: return ShowChildViews(); // the customer's rights may be others
    case ProgramEvent::TextToViews:
        for (const CTickChildWnd* const view : shown_)
            SendMessage(view->GetSafeHwnd(), WM_TOOLDATACHANGED(command.text, HWND()));
        return;
    case ProgramEvent::Repaint:
    case ProgramEvent::DerivedCellsChanged:
        for (CTickChildWnd* const window : GetShownWindows())
            window->Invalidate();
        return;
    default: return;
    }
}

void CTickPaneWnd::OnColorsChanged()
{
    if (!IsReady()) return;
    // Hidden views are told as well, since they would otherwise come back in the old colours. A
    // kind without a view, or a view without a window, is passed over.
    for (const auto& view : views_) {
        if (view && view->GetSafeHwnd()) view->OnColorSetChanged();
    }
    title_->OnColorSetChanged();
    groups_->OnColorSetChanged();
    UpdateTabCtrl();
    Invalidate();
}

void CTickPaneWnd::OnFontChanged()
{
    if (!IsReady()) return;
    for (CTickChildWnd* const window : GetShownWindows())
        window->OnSettingsChanged();
    // Fonts change the room that things need, so the views are laid out again once they all know
    // the new settings.
    ShowChildViews();
}

// The market tells everything anew to whoever subscribes anew.
void CTickPaneWnd::OnReload()
{
    if (!IsReady() || !IsActive()) return;
    // The key is emptied but kept, so that binding the same symbol counts as subscribing anew.
    if (key_) key_->Setup({});
    BindSymbol();
    for (CTickChildWnd* const view : shown_)
        view->OnDataReload();
}

void CTickPaneWnd::OnSplitterTracking(bool tracking)
{
    CPaneWnd::OnSplitterTracking(tracking);
    // Only the end of the dragging counts: until then IsUpdateSuspended holds, and now the windows
    // make up for what they put off.
    if (tracking || !IsReady()) return;
    for (CTickChildWnd* const window : GetShownWindows())
        window->OnResumeUpdate();
}

// --- Rotation

void CTickPaneWnd::UpdateTimers()
{
    constexpr int kSecond = 1000;
    // Each timer follows its own setting, and neither runs on an inactive page. A cycle of 5
    // seconds starts the timer with 5000. Call this again whenever the settings or the activity
    // change.
    const auto run = [this](CTimer& timer, bool rotates, int seconds) {
        if (rotates && IsActive()) timer.Start(seconds * kSecond);
        else timer.Stop();
    };
    const CTickModeData& settings = GetSettings();
    run(viewRotation_, settings.rotate, settings.cycleTime);
    run(symbolRotation_, settings.symbolRotate, settings.symbolCycleTime);
}

// Asked at each tick, not when the timer starts: a tick that comes at a bad moment is skipped and
// the next one tries again. An open symbol box holds the page still while someone types.
bool CTickPaneWnd::MayRotate() { return IsReady() && MayChangeByItself(*this) && !title_->IsSymbolBarShown(); }

// A double click on a price means the symbol that stood there at its first half.
bool CTickPaneWnd::PreTranslateMessage(const Msg& msg)
{
    if (msg.Get(WM_LBUTTONDOWN)) UpdateTimers();
    return CPaneWnd::PreTranslateMessage(msg);
}

void CTickPaneWnd::RotateView()
{
    if (MayRotate()) StepView(1);
}

void CTickPaneWnd::RotateSymbol()
{
    // It has to live to the end of the method, so that both the change and the sharing count as
    // automatic.
    const CSymbolChange change(SymbolCause::Automatic);
    // SetSymbol tells nobody, and returns false when the symbol stays. Only a real change is
    // shared with others.
    if (MayRotate() && CanStepSymbol() && SetSymbol(GetNeighbour(1))) ShareSymbol();
}

// --- The window

void CTickPaneWnd::OnSize(CSize)
{
    if (IsReady()) Layout();
}

void CTickPaneWnd::DrawBody(CDC& dc)
{
    if (!IsReady()) return;
    const CString notice = GetNotice();
    // A notice takes the whole page, since no views are shown then. Without one, only the place of
    // a view that needs real-time rights is written on, and nothing is drawn if there is no such
    // place.
    const CRect place = notice.empty() ? vacant_ : GetClientRect();
    if (place.IsEmpty()) return;
    const CDCFontSelector font(dc, GetSettings().GetFont(FontKind::Text).GetFont());
    const CColorText ink(dc, GetColors().GetColor(color::Text));
    dc.DrawText(notice.empty() ? CString(text::ViewNeedsRealTime) : notice,
                place,
                DT_CENTER | DT_VCENTER | DT_WORDBREAK | DT_NOPREFIX);
}
