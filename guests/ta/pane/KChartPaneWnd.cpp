// The K chart pane's life, its symbol, and what it hears.
#include "ta/pane/KChartPaneWnd.h"

#include "KYLog/KYLog.h"
#include "RvProxy/Market.h"
#include "base/AppSettings.h"
#include "core/Thread.h"
#include "kyUtil/ExchAuth.h"
#include "model/PaneDescriptor.h"
#include "panes/PaneFrame.h"
#include "panes/QuickOrder.h"
#include "panes/SymbolCause.h"
#include "panes/ToolKinds.h"
#include "panes/Turning.h"
#include "resources/commands/Symbols.h"
#include "symbols/ListSteps.h"
#include "symbols/StockMgr.h"
#include "symbols/SymbolResolution.h"
#include "ta/analysis/TAPlot.h"
#include "ta/charts/TABaseWnd.h"
#include "ta/indicators/IndicatorCatalog.h"

namespace
{
const RuntimeClass<CKChartPaneWnd> record;

// CreateObject finds the class by this name. CreateChartWindow also compares the names, so types
// that share CTAChartWnd can change without a new window.
std::string_view GetChartClass(ChartType type)
{
    switch (type) {
    case ChartType::OX: return "COXChartWnd";
    case ChartType::Duel: return "CDuelChartWnd";
    case ChartType::LineBreak: return "CTLBChartWnd";
    default: return "CTAChartWnd";
    }
}

// What is drawn on an indicator stays with it when it gets other parameters, unless another sub-chart has the former
// ones still.
void CarryDrawings(CToolData& drawings, int frequency, const KChartPeriod& before, const KChartPeriod& after)
{
    // The name is taken from the mended setting for this frequency, so that raw settings which
    // come to the same indicator count as equal.
    const auto name = [&](const CKChartSubSetting& sub) {
        return CTAPlot::GetIndicatorName(MendSubChartSetting(sub.indicator, frequency));
    };
    std::map<CString, CString> renamed;
    for (int slot = 0; slot < kSubChartCount; ++slot) {
        const CKChartSubSetting &former = before.subs[slot], &now = after.subs[slot];
        const bool stays = former.isShown && now.isShown && former.indicator.id == now.indicator.id;
        if (stays && name(former) != name(now)) renamed.emplace(name(former), name(now));
    }
    // This has to wait until the renames of all slots are known. If two sub-charts swap
    // parameters, A becomes B and B becomes A, both names are still shown, both renames go, and
    // the drawings stay with their names.
    for (int slot = 0; slot < kSubChartCount; ++slot) {
        if (after.subs[slot].isShown) renamed.erase(name(after.subs[slot]));
    }
    if (renamed.empty()) return;
    drawings.ChangeAll([&](ToolDataItem& item) {
        const auto found = renamed.find(item.subChart);
        if (item.frequency == frequency && found != renamed.end()) item.subChart = found->second;
    });
}
} // namespace

CKChartPaneWnd::CKChartPaneWnd()
{
    using Me = CKChartPaneWnd;
    On(WM_RVNOTIFY, &Me::OnRvDataNotify);
    On(WM_KYSNEWS, &Me::OnLoginNotify);
    On(WM_SETSYMBOL, &Me::SetSymbolFromLink);
    On(WM_SETSYMBOLLIST, &Me::OnListChanged);
    On(WM_TOOLKIND, &Me::OnShowCrossLine);
    On(WM_RELOAD, &Me::OnReloadData);
    // The condition also protects GetNeighbour, which uses list_ without a test.
    On(cmd::PreviousSymbol, [this] { StepSymbol(-1); }).When(&Me::CanStepSymbol);
    On(cmd::NextSymbol, [this] { StepSymbol(1); }).When(&Me::CanStepSymbol);
    HandleLayout();
    HandleCommands();
    HandleDialogs();
    HandleInput();
}

CKChartPaneWnd::~CKChartPaneWnd() = default;

// The cast relies on OnCreate, which refuses a pane whose data are of another type. The data must
// exist: GetSymbolId and CanTakeSymbol test that first because they may be asked without them.
CKChartModeData& CKChartPaneWnd::GetKChartModeData() const
{
    return static_cast<CKChartModeData&>(*GetCurrentModeData());
}

CToolWnd* CKChartPaneWnd::GetToolWindow() const { return chart_; }

int CKChartPaneWnd::GetEffectivePeriod() const { return CTABaseWnd::CheckFreqData(key_, GetKChartModeData()); }

// True where the symbol's authorisation is end-of-day only while the settings ask for ticks or
// minutes. The inspector, the scroll bars and the buttons are hidden then, and the context menu is
// another one.
bool CKChartPaneWnd::IsEODIntraday() const
{
    const int frequency = GetKChartModeData().GetFreq();
    return CExchAuthUtil::IsEOD(key_.GetField(field::Authorisation)) &&
           (frequency == kTick || CFrequencyUtility::IsMin(frequency));
}

CString CKChartPaneWnd::GetSymbolId() const
{
    return GetCurrentModeData() ? GetKChartModeData().GetSymbolID() : CString();
}

CString CKChartPaneWnd::GetTitle(Title) const
{
    return GetSymbolId().empty() ? GetKindName() : ConvertSymbolID(GetSymbolId()) + " " + GetKindName();
}

// --- Its life

bool CKChartPaneWnd::OnCreate()
{
    return GetStockMgr() && dynamic_cast<CKChartModeData*>(GetCurrentModeData()) && CreateChildren() &&
           CPaneWnd::OnCreate();
}

void CKChartPaneWnd::OnDestroy()
{
    if (list_) list_->SetActive(false);
    // The pointer does not own the window. It is cleared first, so that whatever runs during the
    // base class's part finds no chart.
    chart_ = nullptr;
    CPaneWnd::OnDestroy();
}

void CKChartPaneWnd::OnInitialUpdate()
{
    CPaneWnd::OnInitialUpdate();
    CKChartModeData& settings = GetKChartModeData();
    // The list must be open before the next step, which gives a pane without a symbol the first
    // one of the list.
    OpenStockList();
    if (Trim(settings.GetSymbolID()).empty() && list_)
        settings.SetSymbol(list_->GetSymbolID(0), CModeData::Symbol::Check);
    OnColorsChanged();
    Reload();
}

void CKChartPaneWnd::Activate(bool active)
{
    const bool wasShown = IsShown();
    CPaneWnd::Activate(active);
    if (IsShown() != wasShown) Reload();
}

// What the base class knows and isCovered_ both bear on IsShown, so this and Activate compare it
// before and after. They reload only if it really changed.
void CKChartPaneWnd::OnViewShown(bool shown)
{
    const bool wasShown = IsShown();
    isCovered_ = !shown;
    if (IsShown() != wasShown) Reload();
}

// Makes everything as the settings say. A pane that nobody sees subscribes nothing.
void CKChartPaneWnd::Reload()
{
    if (!IsReady()) return;
    const CKChartModeData& settings = GetKChartModeData();
    if (list_) list_->SetActive(IsShown());
    if (!IsShown()) {
        rotation_.Stop();
        key_.Setup({});
        if (chart_) chart_->OnHidden();
        return;
    }
    if (!key_.IsMyID(settings.GetSymbolID())) key_.Setup(settings.GetSymbolID());
    key_.UpdateQuote();
    // This and the next value are kept so that OnRvDataNotify can see when new data call for
    // another period or another state of authorisation.
    shownPeriod_ = GetEffectivePeriod();
    wasEODIntraday_ = IsEODIntraday();
    fonts_.SetFontSize(settings.fontSize);
    fonts_.SetFontFaces(settings.textFont, settings.digitFont);

    // The order matters: Relayout does nothing without a chart, and the chart should have its
    // place before it loads.
    CreateChartWindow();
    Relayout();
    if (chart_) chart_->Reload();
    key_.IsAdjustDataAvailable(); // asks for them, so that the menu of periods knows
    // The setting is in seconds and the timer in milliseconds, so 5 gives 5000.
    if (settings.symbolRotate && !settings.lockSymbol) rotation_.Start(settings.symbolCycleTime * 1000);
    else rotation_.Stop();
}

// What is on the screen serves until the new answers have come.
void CKChartPaneWnd::OnReloadData()
{
    if (IsShown()) CMarket::Get().GetArchive().AskAgain();
    Reload();
}

void CKChartPaneWnd::CreateChartWindow()
{
    constexpr int kFirstId = 100;
    const ChartType type = GetKChartModeData().GetChartType();
    const std::string_view name = GetChartClass(type);
    if (chart_ && chartClass_ == name) return;

    // Asked before the old window goes, since the focus is lost with it.
    const bool hadFocus = HasFocus() || (chart_ && chart_->HasFocus());
    // chart_ is already null while the old window is being destroyed, so messages that arrive
    // meanwhile do not reach it.
    if (chart_) std::exchange(chart_, nullptr)->DestroyWindow();
    auto chart = CreateObject<CTABaseWnd>(name);
    // On failure chart_ stays null, which its users test for, and the next Reload of a shown pane
    // tries again.
    if (!chart->Create(*this, kFirstId + static_cast<int>(type))) return chart->DestroyWindow();
    chart_ = &GiveToWindow(std::move(chart));
    chartClass_ = name;
    if (hadFocus) chart_->SetFocus();
    if (IsActivePane()) ShowToolWindow(true);
}

void CKChartPaneWnd::ApplySettings(const CKChartModeData& changed)
{
    CKChartModeData& settings = GetKChartModeData();
    // The comparisons and CarryDrawings need the former settings, so they must come before
    // CopyFrom.
    const bool hasOtherSymbol = changed.GetSymbolID() != settings.GetSymbolID();
    const bool hasOtherList = *changed.GetListID() != *settings.GetListID();
    const bool hasOtherCharts = changed.GetFreq() != settings.GetFreq() || changed.GetCharts() != settings.GetCharts();
    // The settings hold a period for each frequency, and those not on the screen may have changed
    // as well.
    for (const int frequency : CFrequencyUtility::GetAll()) {
        CarryDrawings(
            GetPaneDescriptor()->toolData, frequency, settings.GetPeriod(frequency), changed.GetPeriod(frequency));
    }
    settings.CopyFrom(changed);
    if (hasOtherCharts) settings.RestoreCharts();
    SetPageModified(PageChange::Content);
    // Opened before Reload, which activates the list. The other panes hear of a new list or symbol
    // only after this one has been reloaded.
    if (hasOtherList) OpenStockList();
    Reload();
    if (hasOtherList) {
        SyncActiveFrame();
        LinkSymbolList();
    }
    if (hasOtherSymbol) ShareSymbol();
}

// Changes the look without loading data again. A hidden pane can skip it, as Reload sets the fonts
// when it is shown.
void CKChartPaneWnd::OnFontChanged()
{
    if (!IsShown()) return;
    fonts_.SetFontSize(GetKChartModeData().fontSize);
    fonts_.SetFontFaces(GetKChartModeData().textFont, GetKChartModeData().digitFont);
    Relayout();
    if (chart_) chart_->RecalcLayout();
}

// --- Symbol and list

void CKChartPaneWnd::OpenStockList()
{
    CKChartModeData& settings = GetKChartModeData();
    CListID found = *settings.GetListID();
    list_ = GetStockMgr()->CreateList(found);
    if (list_) list_->SetActive(IsShown());
    settings.SetListID(found);
    settings.NameWatchList();
}

// A locked pane accepts only the symbol that it already has, whatever the case of its letters.
bool CKChartPaneWnd::CanTakeSymbol(const CString& symbol) const
{
    return GetCurrentModeData() && (!GetKChartModeData().lockSymbol || CompareNoCase(symbol, GetSymbolId()) == 0);
}

// True only if the symbol really changed. Nothing is shared from here, so a symbol that came
// through a link is not sent round again. ChooseSymbol does the sharing for a choice made in this
// pane. An empty symbol is accepted only with a list of type kListSymbols.
bool CKChartPaneWnd::SetSymbolFromLink(const CString& symbol)
{
    CKChartModeData& settings = GetKChartModeData();
    if (settings.lockSymbol || (symbol.empty() && settings.GetListID()->GetType() != kListSymbols)) return false;
    if (CompareNoCase(symbol, settings.GetSymbolID()) == 0) return false;
    settings.SetSymbol(symbol, CModeData::Symbol::TakeAsIs);
    SetPageModified(PageChange::View);
    Reload();
    RefreshFrameTitles();
    if (IsShown() && settings.syncTradeBar) SendMessage(GetTopLevel()->GetSafeHwnd(), WM_OFFERSYMBOL(GetSymbolId()));
    return true;
}

void CKChartPaneWnd::ChooseSymbol(const CString& symbol)
{
    if (SetSymbolFromLink(symbol)) ShareSymbol();
}

// The symbol stays as it is. The result says whether the new list has any symbols.
bool CKChartPaneWnd::OnListChanged(const CListID& list)
{
    GetKChartModeData().SetListID(list);
    OpenStockList();
    SetPageModified(PageChange::View);
    return list_ && list_->GetCount() > 0;
}

bool CKChartPaneWnd::CanStepSymbol() const
{
    return IsReady() && !GetKChartModeData().lockSymbol && list_ && list_->GetCount() > 0;
}

CString CKChartPaneWnd::GetNeighbour(int step) const { return GetListNeighbour(*list_, GetSymbolId(), step); }

// The page may have to show it on another one of its kind.
void CKChartPaneWnd::StepSymbol(int step)
{
    // Taken before ChooseSymbol, because the neighbour is counted from the current symbol and
    // would be one further on afterwards.
    const CString symbol = GetNeighbour(step);
    // Sharing the symbol can close this pane, so it is tested before its members are used again.
    const WndPtr<CKChartPaneWnd> self(this);
    ChooseSymbol(symbol);
    if (self && IsReady()) SelectSymbol(symbol, GetKChartModeData().GetListID());
}

// A drawing with three anchors awaits the last one with the button up.
void CKChartPaneWnd::RotateSymbol()
{
    // Must stay a named local, so that it lives until ChooseSymbol below has returned.
    const CSymbolChange change(SymbolCause::Automatic);
    const bool isDrawing = chart_ && chart_->IsToolDragging();
    if (CanStepSymbol() && MayChangeByItself(*this) && !isDrawing) ChooseSymbol(GetNeighbour(1));
}

// --- What it hears

int CKChartPaneWnd::OnRvDataNotify(const RvNotify& notify)
{
    // What a hidden pane misses is made up by Reload when it is shown again.
    if (!IsShown()) return 0;
    const bool bringsGroups = notify.code == RvCode::GroupChange || notify.code == RvCode::GroupTypeChange;
    if (list_ && list_->GetListID().GetType() == kListSpecial) list_->OnDataNotify(notify);
    // A list that is still up to date is kept, so the many notices about symbols do not each open
    // it anew.
    if ((notify.ConcernsSymbols() || bringsGroups) && (!list_ || !list_->IsUpToDate())) OpenStockList();

    // The symbol was not known when the key was set up and is now, so everything is loaded again
    // and the titles can show it.
    if (notify.ConcernsSymbols() && !key_.IsKnown() && IsKnownSymbol(GetSymbolId())) {
        Reload();
        RefreshFrameTitles();
        return 1;
    }
    // Comes before the comparison below, because IsEODIntraday reads the authorisation from key_,
    // which this call may bring up to date.
    const bool isMine = key_.OnRvSDataNotify(notify);
    const bool hasOtherPeriod = notify.code == RvCode::HistDataChange && GetEffectivePeriod() != shownPeriod_;
    // A reload already covers the chart, so it gets the notice itself only when there is none.
    if (hasOtherPeriod || (isMine && IsEODIntraday() != wasEODIntraday_)) Reload();
    else if (chart_) TellChart(notify);
    return isMine;
}

void CKChartPaneWnd::TellChart(const RvNotify& notify)
{
    constexpr int kSlow = 5; // milliseconds
    const std::int64_t start = GetTickCount();
    chart_->OnDataNotify(notify);
    const auto elapsed = static_cast<int>(GetTickCount() - start);
    // Exactly 5 milliseconds still counts as quick; 6 are logged, if the settings ask for it.
    if (elapsed <= kSlow || !GetAppSettings().logsPerformance) return;
    MainLog.Info("KChartPaneWnd Child OnRvSDataNotify over elapse([%d]millisecs, message=[%d])!",
                 elapsed,
                 static_cast<int>(notify.code));
}

void CKChartPaneWnd::OnLoginNotify(const KYSNotify& notify)
{
    if (!IsReady()) return;
    const auto* const command = std::get_if<KYSCommand>(&notify);
    // News of any other kind than a KYSCommand is treated like a change of the symbol lists.
    switch (command ? command->event : ProgramEvent::SymbolListsChanged) {
    case ProgramEvent::SymbolListsChanged:
    case ProgramEvent::SymbolListCountChanged:
        if (!list_ || !list_->IsUpToDate()) OpenStockList();
        break;
    case ProgramEvent::SystemParametersChanged:
    case ProgramEvent::Repaint:
    case ProgramEvent::LayoutChanged:
    case ProgramEvent::ChartsChanged: OnFontChanged(); break;
    default: break;
    }
}

// Only the inspector tool matters when switched on: it is bound to the chart and its values are
// filled in at once. Switching off any kind clears the values.
void CKChartPaneWnd::OnShowCrossLine(int kind, bool on)
{
    if (!chart_) return;
    if (kind == kInspectorTool && on) {
        chart_->BindTool();
        chart_->RefreshToolValue();
    } else if (!on) {
        chart_->ShowToolValue({});
    }
}
