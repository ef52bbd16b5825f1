/*
 * Turns commands, messages and market news into changes of the settings, and the settings into a
 * loaded comparison. A change of symbol, period, range or compared symbols is written to the
 * settings first, the page is marked as modified, and Reload then loads the comparison, hands its
 * range to the bar and ends in Layout, which tells the chart. News take the shorter way through
 * OnNews, which loads nothing. Stepping and rotating need the list that OpenStockList fetches when
 * Subscribe runs, and list_ may be null before and after that.
 */
#include "market/performance/EffectPaneWnd.h"

#include "RvProxy/Archive.h"
#include "RvProxy/Market.h"
#include "base/SysParam.h"
#include "draw/ColorSet.h"
#include "frame/MainFrame.h"
#include "kyUtil/DialogGuard.h"
#include "kyZelkSymbolAlertMgr/SymbolAlertMgr.h"
#include "menus/SymbolMenu.h"
#include "panes/PaneFrame.h"
#include "panes/SymbolCause.h"
#include "panes/ToolKinds.h"
#include "panes/Turning.h"
#include "resources/commands/Kchart.h"
#include "resources/commands/Panes.h"
#include "resources/commands/Performance.h"
#include "resources/commands/Symbols.h"
#include "resources/commands/Tools.h"
#include "resources/menus/Performance.h"
#include "resources/texts/Performance.h"
#include "symbols/ListSteps.h"
#include "symbols/StockMgr.h"
#include "symbols/SymbolResolution.h"
#include "ui/DC.h"
#include "ui/MessageBox.h"

namespace
{
const RuntimeClass<CEffectPaneWnd> record;

constexpr int kChartId = 9206;
constexpr int kRangeId = 9207;
// The place within this range is written to freqType unchanged, so the order of the commands has
// to agree with the numbers that freqType holds.
constexpr CommandRange kPeriods{cmd::Daily.value, cmd::MonthlyAdjusted.value};
// The pane posts it to itself, so that the message box opens from the message loop and not in the
// middle of ApplyModeSetting.
constexpr Message<void()> WM_COMPAREDTWICE{0x691};
} // namespace

CEffectPaneWnd::CEffectPaneWnd() : COverviewPaneWnd(menu::EffectPane) { HandleCommands(); }
CEffectPaneWnd::~CEffectPaneWnd() = default;

void CEffectPaneWnd::HandleCommands()
{
    using Me = CEffectPaneWnd;
    On(WM_SETSYMBOL, &Me::OnSetSymbol);
    On(WM_SETSYMBOLLIST, &Me::OnListChanged);
    On(WM_TOOLKIND, &Me::OnToolState);
    On(WM_COMPAREDTWICE, &Me::TellOfDuplicates);
    On(WM_RELOAD, &Me::OnReloadData);
    // StepSymbol dereferences list_ without asking whether there is one; the condition given here
    // is what it relies on.
    On(cmd::PreviousSymbol, [this] { StepSymbol(-1); }).When(&Me::CanStepSymbol);
    On(cmd::NextSymbol, [this] { StepSymbol(1); }).When(&Me::CanStepSymbol);
    On(cmd::AddToList, [this] { AddToSymbolList(*this, GetSymbolId()); }).When([this] {
        return !GetSymbolId().empty();
    });
    On(cmd::InsertSymbol, &Me::AddCompared);
    On(cmd::RemoveCompared, &Me::RemoveCompared);
    On(kPeriods, &Me::ChoosePeriod).Checked(&Me::IsPeriodChosen);
    On(cmd::SetRange, &Me::ChooseRange).Checked(&Me::IsRangeChosen);
    On(cmd::ShowReturnsTitle, [this] { ExecuteCommand(cmd::ShowPaneTitle); }).Checked([this] {
        return GetSettings().drawTitle;
    });
    // Neither the symbols nor the range change with this, so the chart is told directly and
    // nothing is loaded again.
    On(cmd::HideComparedPrices, [this] {
        GetSettings().hidePrice = !GetSettings().hidePrice;
        SetPageModified(PageChange::Content);
        chart_->OnReturnsChanged();
    }).Checked([this] { return GetSettings().hidePrice; });
    On(cmd::InspectChart, [this] {
        if (CPaneFrame* const frame = GetPaneFrame()) frame->ExecuteCommand(cmd::Inspector);
    });
}

// Needs mode data: the pointer is dereferenced as it is. Where there may be none yet,
// GetCurrentModeData is asked first, as in GetSymbolId and CanTakeSymbol.
CEffectModeData& CEffectPaneWnd::GetSettings() const { return static_cast<CEffectModeData&>(*GetCurrentModeData()); }

bool CEffectPaneWnd::OnCreate()
{
    // The base goes first, and a step that fails keeps the ones behind it from being tried.
    return COverviewPaneWnd::OnCreate() &&
           chart_->Create({.parent = this, .id = kChartId, .style = WS_CHILD | WS_VISIBLE, .doubleClicks = true}) &&
           range_.Create(*this, kRangeId);
}

CString CEffectPaneWnd::GetSymbolId() const { return GetCurrentModeData() ? GetSettings().GetSymbolID() : CString(); }

CString CEffectPaneWnd::GetTitle(Title) const
{
    return GetSymbolId().empty() ? GetKindName() : ConvertSymbolID(GetSymbolId()) + " " + GetKindName();
}

// --- Its data

void CEffectPaneWnd::Subscribe()
{
    CEffectModeData& settings = GetSettings();
    OpenStockList();
    // The list has to be open by now, because a pane without a symbol takes the first one of its
    // list.
    if (Trim(settings.GetSymbolID()).empty() && list_)
        settings.SetSymbol(list_->GetSymbolID(0), CModeData::Symbol::Check);
    Reload();
    // cycleTime counts seconds and the timer milliseconds: 3 becomes 3000. The lock is looked at
    // again on each tick, through CanStepSymbol, as it may be set while the timer runs.
    if (settings.rotate && !settings.lockSymbol) rotation_.Start(settings.cycleTime * 1000);
}

void CEffectPaneWnd::Unsubscribe()
{
    rotation_.Stop();
    // The list is only put to rest, not released; Subscribe fetches one anew through
    // OpenStockList.
    if (list_) list_->SetActive(false);
    comparison_.Clear();
}

// What the market has not answered is asked for once more.
void CEffectPaneWnd::OnReloadData()
{
    if (IsFollowing()) CMarket::Get().GetArchive().AskAgain();
    Resubscribe();
}

void CEffectPaneWnd::Reload()
{
    // The load comes first, since the bar is given the range of what was just loaded. Layout
    // passes the new returns on to the chart, but only in a pane that is ready.
    comparison_.Load(GetSettings());
    range_.SetRange(comparison_.GetRange());
    chart_->SetAtLatest(true);
    Layout(); // the title has another name too
}

void CEffectPaneWnd::OnNews(const RvNotify& notify)
{
    if (list_) list_->OnDataNotify(notify);
    // The list has had the news already, whether or not they concern the comparison. A chart with
    // an old badge is told even if its returns stay the same.
    if (!comparison_.OnRvDataNotify(notify) && !chart_->HasOldBadge()) return;
    range_.SetRange(comparison_.GetRange());
    // While a splitter is dragged the drawing is put off; the range bar is up to date by then.
    if (IsSplitterTracking()) return SetDeferredUpdate();
    chart_->OnReturnsChanged();
    InvalidateRect(title_.GetRect());
}

void CEffectPaneWnd::ApplyModeSetting(const CModeData& changed)
{
    // Symbol and list are copied before the base applies the settings, since afterwards there
    // would be nothing left to compare with. Other panes hear only of what has really changed.
    const CString before = GetSymbolId();
    const CListID list = *GetSettings().GetListID();
    // Duplicates are taken out of a copy, as the caller's settings are const, and the copy is what
    // gets applied.
    CEffectModeData settings = static_cast<const CEffectModeData&>(changed);
    if (settings.RemoveDuplicates() > 0) PostMessage(GetSafeHwnd(), WM_COMPAREDTWICE());
    COverviewPaneWnd::ApplyModeSetting(settings);
    if (*GetSettings().GetListID() != list) LinkSymbolList();
    if (GetSymbolId() != before) ShareSymbol();
}

void CEffectPaneWnd::TellOfDuplicates()
{
    // The message arrives some time after it was posted, and the pane may no longer be ready then.
    if (IsReady()) ShowMessage(this, text::ComparedTwice, MB_ICONINFORMATION);
}

// --- Symbol and list

void CEffectPaneWnd::OpenStockList()
{
    CListID found = *GetSettings().GetListID();
    list_ = GetStockMgr()->CreateList(found);
    if (list_) list_->SetActive(true);
    // Whatever CreateList leaves in the local ID is what the settings keep, even if no list came
    // of it.
    GetSettings().SetListID(found);
}

bool CEffectPaneWnd::CanTakeSymbol(const CString& symbol) const
{
    // A locked pane still accepts the symbol that it shows already.
    return GetCurrentModeData() && (!GetSettings().lockSymbol || symbol == GetSymbolId());
}

bool CEffectPaneWnd::OnSetSymbol(const CString& symbol)
{
    CEffectModeData& settings = GetSettings();
    // Case does not count: 2330.tw is no change for a pane with 2330.TW. False also keeps
    // StepSymbol and RotateSymbol from telling others about a symbol that stayed.
    if (symbol.empty() || settings.lockSymbol || CompareNoCase(symbol, settings.GetSymbolID()) == 0) return false;
    settings.SetSymbol(symbol, CModeData::Symbol::TakeAsIs);
    CloseAlertInspector();
    SetPageModified(PageChange::View);
    // A pane that is not following keeps the symbol in its settings, and loads it when Subscribe
    // calls Reload.
    if (IsFollowing()) Reload();
    RefreshFrameTitles();
    return true;
}

bool CEffectPaneWnd::OnListChanged(const CListID& list)
{
    // A list of a type that the settings do not accept is turned away before anything is changed.
    if (!GetSettings().AcceptsListType(list.GetType())) return false;
    GetSettings().SetListID(list);
    OpenStockList();
    SetPageModified(PageChange::View);
    if (!list_ || list_->GetCount() == 0) return false;
    CloseAlertInspector();
    return true;
}

void CEffectPaneWnd::CloseAlertInspector()
{
    if (IZelkSymbolAlertMgr* const marks = GetIZelkSymbolAlertMgr()) marks->CloseInspector(*this);
}

bool CEffectPaneWnd::CanStepSymbol() const
{
    return IsReady() && !GetSettings().lockSymbol && list_ && list_->GetCount() > 0;
}

void CEffectPaneWnd::StepSymbol(int step)
{
    if (!OnSetSymbol(GetListNeighbour(*list_, GetSymbolId(), step))) return;
    ShareSymbol();
    // Only a step by hand links the symbol as well; RotateSymbol just shares it.
    LinkSymbol({.symbol = GetSymbolId()});
}

void CEffectPaneWnd::RotateSymbol()
{
    // Has to live until the method ends, so that the change of symbol below happens under this
    // cause.
    const CSymbolChange change(SymbolCause::Automatic);
    if (CanStepSymbol() && MayChangeByItself(*this) && OnSetSymbol(GetListNeighbour(*list_, GetSymbolId(), 1)))
        ShareSymbol();
}

// --- Period, range and the others

bool CEffectPaneWnd::IsPeriodChosen(int place) const { return GetSettings().freqType == place; }

bool CEffectPaneWnd::IsRangeChosen(int place) const
{
    // Between two fixed dates no range command is checked, whatever rangeType still holds.
    return GetSettings().rangeMode == CEffectModeData::UpToToday && GetSettings().rangeType == place;
}

void CEffectPaneWnd::ChoosePeriod(int place)
{
    if (GetSettings().freqType == place) return;
    GetSettings().freqType = place;
    SetPageModified(PageChange::Content);
    Reload();
}

void CEffectPaneWnd::ChooseRange(int place)
{
    // The mode is set along with the type, which leads back from fixed dates to a range that ends
    // today.
    GetSettings().rangeMode = CEffectModeData::UpToToday;
    GetSettings().rangeType = place;
    SetPageModified(PageChange::Content);
    Reload();
}

std::optional<CString> CEffectPaneWnd::AskForCompared()
{
    const WndPtr<CEffectPaneWnd> self(this);
    CMainFrame* const frame = GetOwnerFrame(*this);
    const CString typed = frame ? Trim(frame->GetSymbolInput().GetSymbolText()) : CString();
    CSingleDBChecker guard;
    if (!guard.Check(this)) return {};
    const std::optional<CString> symbol = FindSymbolInList(this, typed);
    // The search may run for a while, so the pane is checked for being alive before its own method
    // is called. An empty answer counts as none; RemoveCompared would otherwise find a free place
    // with it.
    return symbol && !symbol->empty() && self && IsReady() ? symbol : std::nullopt;
}

void CEffectPaneWnd::AddCompared()
{
    const std::optional<CString> symbol = AskForCompared();
    if (!symbol) return;
    std::vector<CString>& others = GetSettings().others;
    // An empty entry is a free place, and the first one is filled. The vector does not grow here,
    // so a full one refuses the symbol.
    const auto free = std::ranges::find(others, CString());
    std::optional<TextId> refusal;
    // The order decides what the user is told: a symbol that is there already is reported as such
    // even when no place is free.
    if (*symbol == GetSymbolId()) refusal = text::ComparesWithItself;
    else if (std::ranges::count(others, *symbol) > 0) refusal = text::ComparedAlready;
    else if (free == others.end()) refusal = text::TooManyCompared;
    if (refusal) {
        ShowMessage(this, *refusal, MB_ICONEXCLAMATION);
        return;
    }
    *free = *symbol;
    OnOthersChanged();
}

void CEffectPaneWnd::RemoveCompared()
{
    if (!GetSettings().HasOthers()) {
        ShowMessage(this, text::NothingCompared, MB_ICONEXCLAMATION);
        return;
    }
    const std::optional<CString> symbol = AskForCompared();
    if (!symbol) return;
    std::vector<CString>& others = GetSettings().others;
    const auto found = std::ranges::find(others, *symbol);
    // The pane's own symbol can stand among the others while the pane merely looks at it. It is
    // not compared then, so it is not removed either.
    if (found == others.end() || *symbol == GetSymbolId()) {
        ShowMessage(this, text::NotCompared, MB_ICONEXCLAMATION);
        return;
    }
    // Cleared and not erased, so that the symbols behind it keep their places.
    found->clear();
    OnOthersChanged();
}

void CEffectPaneWnd::OnOthersChanged()
{
    SetPageModified(PageChange::Content);
    Reload();
}

// --- Its look

void CEffectPaneWnd::Layout()
{
    if (!IsReady()) return;
    CRect room = GetClientRect();
    // The bar takes its height off the bottom, and a pane lower than the bar leaves a room of
    // height 0. The bar stands at the right: with a best width of 200 in a pane 900 wide it begins
    // at 700.
    room.bottom = std::max(room.bottom - CDateRangeBar::kHeight, 0);
    range_.MoveWindow(
        {std::max(room.right - range_.GetBestWidth(), 0), room.bottom, room.right, GetClientRect().bottom});
    range_.OnColorsChanged();
    // Hidden first, because DrawBody goes by the rectangle alone and would go on drawing a title
    // that was switched off.
    title_.Hide();
    // The places of the marks belong to the former layout, and a click must not find them there
    // any more.
    if (IZelkSymbolAlertMgr* const marks = GetIZelkSymbolAlertMgr()) marks->Forget(GetSafeHwnd());
    if (GetSettings().drawTitle) {
        const SymbolNaming naming = GetSettings().showSymbolID ? SymbolNaming::NameAndCode : SymbolNaming::Name;
        title_.Layout(room, GetFonts(), ConvertSymbolID(GetSymbolId(), naming));
    }
    chart_->MoveWindow(room);
    chart_->OnReturnsChanged();
    Invalidate();
}

void CEffectPaneWnd::DrawBody(CDC& dc)
{
    if (!title_.GetRect().IsEmpty()) DrawTitleRow(dc);
}

void CEffectPaneWnd::OnToolState(int kind, bool on)
{
    // Only the inspector is bound to the chart here. Any tool that goes off clears the value
    // shown, while another one that comes on changes nothing.
    if (kind == kInspectorTool && on) {
        chart_->BindTool();
        chart_->InspectNewest();
    } else if (!on) {
        chart_->ShowToolValue({});
    }
}

// Blanks are for the tools.
bool CEffectPaneWnd::WantsKeyMessage(const Msg& msg) const
{
    const auto* const typed = msg.Get(WM_CHAR);
    // Where the slash keys are in use, the asterisk takes the part of the blank.
    const char* const wanted = GetSysParam().hasSlashKeys ? "*" : " ";
    return (typed && std::get<CString>(*typed) == wanted) || COverviewPaneWnd::WantsKeyMessage(msg);
}

void CEffectPaneWnd::OnKeyDown(Key key)
{
    const WndPtr<CEffectPaneWnd> self(this);
    // The tool goes first and may close the pane, so self is asked before any member is touched
    // again.
    if (chart_->OnToolKeyDown(key) || !self) return;
    if (key.code != VK_DELETE) return COverviewPaneWnd::OnKeyDown(key);
    // A Delete key held down removes one symbol only, and does not open the next message box by
    // itself.
    if (!key.isRepeated) RemoveCompared();
}
