/*
 * Turns news about a symbol into a repainted intraday chart. Notices and changed settings either
 * mark the chart stale, so that the next paint refreshes it, or go through RefreshSoon, which
 * spaces refreshes out in a flood. Both end in Refresh: it follows the pane's symbol, puts the
 * days on a common time axis, plans the scales, sketches, and invalidates what differs from the
 * last sketch. GetKey and GetAxis read through day_, so a day must exist before they are called.
 */
#include "tick/intraday/TickChartWnd.h"

#include "KYLog/KYLog.h"
#include "RvProxy/DataSets.h"
#include "base/AppSettings.h"
#include "chart/AlertPrices.h"
#include "kyStock/SymbolKinds.h"
#include "kyTrade/TradeCenter.h"
#include "tick/pane/TickModeData.h"
#include "ui/DC.h"
#include "ui/Screen.h"

namespace
{
const RuntimeClass<CTickChartWnd> record;

constexpr int kPause = 50; // milliseconds between two refreshes in a flood of news
constexpr int kTickByTick = 3;
constexpr int kMergedSeconds = 5;

int GetWidestScreen()
{
    // The primary screen is the starting value, so there is a width even if the list of monitors
    // is empty.
    int width = GetSystemMetrics(SM_CXSCREEN);
    for (const Monitor& monitor : GetMonitors())
        width = std::max(width, monitor.rect.Width());
    return width;
}

// What was read of this symbol before is void.
bool ReplacesSeries(const RvNotify& notify)
{
    constexpr int kRead[] = {tick::Trades,
                             tick::Minutes,
                             tick::Marks,
                             tick::MinuteStatistics,
                             tick::OddTrades,
                             tick::OddMinutes,
                             tick::OddPriceDifference};
    // Codes other than a changed tick list void the series, except for SymbolTick and
    // SymbolChange. A changed list does so just when it concerns a kind listed above.
    if (notify.code != RvCode::SymbolTickListChange)
        return notify.code != RvCode::SymbolTick && notify.code != RvCode::SymbolChange;
    return std::ranges::any_of(kRead, [&notify](int kind) { return notify.ConcernsKind(kind); });
}

bool HaveSameScales(const CTickChartWnd::Plan& a, const CTickChartWnd::Plan& b)
{
    return a.layout == b.layout && a.slots.firstSlot == b.slots.firstSlot && a.prices == b.prices;
}
} // namespace

// A start of 0 means that logging is off, and the destructor then measures nothing. The key is
// held by reference and must outlive the stopwatch.
CChartStopwatch::CChartStopwatch(const CStockKey& key, CString step, const char* part)
    : key_(key), part_(part), step_(std::move(step)), began_(GetAppSettings().logsPerformance ? GetTickCount() : 0)
{
}

CChartStopwatch::~CChartStopwatch()
{
    constexpr int kTooLong = 10;
    const int taken = began_ != 0 ? static_cast<int>(GetTickCount() - began_) : 0;
    if (taken > kTooLong) MainLog.Info("[%s]%s %s over elapse([%d]millisecs)!", key_.GetID(), part_, step_, taken);
}

CTickChartWnd::CTickChartWnd()
{
    using Me = CTickChartWnd;
    On(WM_BUCKETJOBDONE, &Me::RefreshSoon);
    On(WM_DEALSCHANGED, &Me::OnCustomerMarks);
    On(WM_KYSNEWS, &Me::OnKysNews);
}

CTickChartWnd::~CTickChartWnd() = default;

void CTickChartWnd::OnDestroy()
{
    // Hiding gives up the deals by window handle, so it has to run while the window still has one.
    OnShowView(false);
    CTickChildWnd::OnDestroy();
}

TickChartOptions CTickChartWnd::GetOptions() const
{
    const CTickModeData* const settings = GetPaneModeData();
    return settings ? TickChartOptions(*settings) : TickChartOptions{};
}

bool CTickChartWnd::IsTickByTickChart() const { return GetOptions().chart == kTickByTick; }

bool CTickChartWnd::IsSecsMode() const
{
    return GetOptions().chart == kMergedSeconds && day_->GetBuckets().GetMergeSecs() < kNoMergedSecs;
}

bool CTickChartWnd::HidesTrades() const { return IsTickByTickChart() && LacksRealTime(GetKey()); }

// --- Its symbol

void CTickChartWnd::OnShowView(bool shown)
{
    if (shown) {
        Redraw();
        return ResumeInspector();
    }
    SubscribeDeals(GetSafeHwnd(), false);
    Release();
}

void CTickChartWnd::OnSymbolChanged()
{
    if (!GetSafeHwnd()) return;
    const std::unique_ptr<CTickDay> before = std::move(day_); // the same symbol stays subscribed meanwhile
    Release();
    SetAtLatest(true);
    Invalidate();
    Refresh();
    ResumeInspector();
}

void CTickChartWnd::OnChartOptionsChanged()
{
    if (day_) ApplySettings();
    Redraw();
    ResumeInspector();
}

void CTickChartWnd::Release()
{
    ShowToolValue({});
    balloon_.DestroyWindow();
    plan_.reset();
    sketch_.Clear();
    // The indicator was built on indicatorSource_, so it goes first.
    indicator_.reset();
    indicatorSource_ = nullptr;
    related_.clear();
    day_ = nullptr;
    isStale_ = true;
}

// False: there is none to show.
bool CTickChartWnd::FollowSymbol()
{
    const CStockKey* const key = GetPaneModeData() ? GetCurrentStockAttr() : nullptr;
    if (key && day_ && key->GetID() == GetKey().GetID()) return true;
    Release();
    std::shared_ptr<CTickSource> source = key ? CreateSource(key->GetID()) : nullptr;
    if (!source) return false;
    day_ = std::make_unique<CTickDay>(std::move(source), CTickDay::Role::Own, GetSafeHwnd());
    screenWidth_ = GetWidestScreen();
    ApplySettings();
    return true;
}

std::shared_ptr<CTickSource> CTickChartWnd::CreateSource(const CString& symbol) const
{
    auto key = std::make_shared<CTAStockKey>();
    if (!key->Setup(symbol)) return nullptr;
    key->UpdateQuote();
    return std::make_shared<CTickSource>(std::move(key));
}

// Runs for a new day and after changed options alike, so each step replaces or clears what an
// earlier call left behind.
void CTickChartWnd::ApplySettings()
{
    SubscribeStreams(day_->GetSource().GetKey());
    LoadRelatedSymbols();
    CreateIndicatorSeries();
    levels_ = GetOptions().showCDP ? LoadSRLabels(GetKey()) : Levels{};
    SubscribeDeals(GetSafeHwnd(), GetOptions().showMOPrice);
    LoadCustomerMarks();
}

void CTickChartWnd::SubscribeStreams(CStockKey& key) const
{
    // Unwanted streams are listed too, with false, so that switching an option off gives its
    // stream up. The minute statistics serve two options and stay while either is on.
    const TickChartOptions options = GetOptions();
    const std::pair<int, bool> streams[] = {{tick::Minutes, true},
                                            {tick::Trades, true},
                                            {tick::Marks, true},
                                            {tick::MinuteStatistics, options.showAvgLine || options.showPriceDiff},
                                            {tick::OddMinutes, options.oddPrice},
                                            {tick::OddPriceDifference, options.oddPriceDif}};
    Subscribe(key, streams);
}

void CTickChartWnd::Subscribe(CStockKey& key, std::span<const std::pair<int, bool>> streams)
{
    for (const auto& [kind, isWanted] : streams) {
        if (isWanted) key.UpdateTick(kind);
        else key.RemoveTickID(kind);
    }
}

void CTickChartWnd::LoadRelatedSymbols()
{
    // The old days live until the method returns, so a symbol chosen again is subscribed anew
    // before its old key goes.
    const std::vector<std::unique_ptr<CTickDay>> before = std::exchange(related_, {});
    const CTickModeData* const settings = GetPaneModeData();
    if (!settings || !GetOptions().showBenchmark) return;
    for (const auto& [symbol, isShown] : settings->GetRelatedChoice().GetItems()) {
        std::shared_ptr<CTickSource> source = isShown ? CreateSource(symbol) : nullptr;
        if (!source) continue;
        for (const int kind : {tick::Minutes, tick::Trades, tick::Marks})
            source->GetKey().UpdateTick(kind);
        related_.push_back(std::make_unique<CTickDay>(std::move(source), CTickDay::Role::Related, GetSafeHwnd()));
    }
}

void CTickChartWnd::CreateIndicatorSeries()
{
    indicator_.reset();
    // Moving the source out leaves null for the early returns below, while the old one lives on
    // until the new one has subscribed.
    const std::shared_ptr<CTickSource> before = std::move(indicatorSource_);
    const CTickModeData* const settings = GetPaneModeData();
    if (!settings || !GetOptions().showInd) return;
    const Indicator* const shown = FindIndicator(GetShownIndicator(GetKey(), settings->ind));
    if (!shown) return;
    indicatorSource_ = CreateSource(GetKey().GetID());
    if (indicatorSource_) indicator_.emplace(*shown, *indicatorSource_).SubscribeIndicatorStreams();
}

void CTickChartWnd::LoadCustomerMarks()
{
    deals_.clear();
    alertPrices_.clear();
    if (GetOptions().showMOPrice) deals_ = LoadDealMarks();
    if (GetOptions().showAlertPrice && listAlertPrices) alertPrices_ = listAlertPrices(GetKey().GetID());
}

int CTickChartWnd::GetSessionTailMinutes() const
{
    const bool isIndex = IsSymbolTypeGroup1(GetKey()) || GetKey().GetSymbolType() == kTypeEmergingIndex;
    // The condition is the whole "or": an index, or a chart with benchmarks, gets 10 minutes,
    // others get 7.
    return isIndex || GetOptions().showBenchmark ? 10 : 7;
}

std::vector<SessionHours> CTickChartWnd::InitSessions() const
{
    const auto sessionsOf = [](const CStockKey& key) { return CTimeAxis(BuildTradeSessions(key)).GetSessions(); };
    std::vector<SessionHours> sessions = sessionsOf(GetKey());
    if (indicator_) indicator_->FitSessionsToIndicator(sessions);
    // Refresh comes here after FollowSymbol has found settings, hence no test for null. The
    // sessions of compared symbols are worked in just for kRelations; otherwise those symbols have
    // to fit the axis of this one.
    if (GetPaneModeData()->relatedChoiceIndex != CRelatedSymbolChoice::kRelations) return sessions;
    for (const auto& related : related_)
        AdjustTradeSessions(sessions, sessionsOf(related->GetSource().GetKey()));
    return sessions;
}

// --- News

void CTickChartWnd::OnRvDataNotify(const RvNotify& notify, bool)
{
    if (!day_) return;
    // The key decides whether a notice concerns its day, and takes it in before the series are
    // voided. If it declines, the day is left alone.
    const auto tell = [&notify](CTickDay& day) {
        if (!day.GetSource().GetKey().OnRvSDataNotify(notify)) return false;
        if (ReplacesSeries(notify)) day.Restart();
        return true;
    };
    bool isNews = tell(*day_);
    if (indicator_ && (isNews || indicator_->Concerns(notify.GetSymbol()))) {
        indicator_->OnRvDataNotify(notify);
        isNews = true;
    }
    // With |= each related day is told even when there is news already; a short-circuiting ||
    // would skip their keys.
    for (const auto& related : related_)
        isNews |= tell(*related);

    // InfoDataChange reloads the levels whatever its symbol; the other two codes must name this
    // one.
    const bool isOfSymbol = notify.code == RvCode::DBDataChange || notify.code == RvCode::Sunrise;
    if (GetOptions().showCDP &&
        (notify.code == RvCode::InfoDataChange || (isOfSymbol && GetKey().IsMyID(notify.GetSymbol())))) {
        levels_ = LoadSRLabels(GetKey());
        isNews = true;
    }
    if (isNews) RefreshSoon();
}

void CTickChartWnd::OnKysNews(const KYSNotify& notify)
{
    const auto* const command = std::get_if<KYSCommand>(&notify);
    if (std::holds_alternative<LoginStatus>(notify) || (command && command->event == ProgramEvent::AlertsChanged))
        OnCustomerMarks();
}

void CTickChartWnd::OnCustomerMarks()
{
    if (!day_) return;
    LoadCustomerMarks();
    RefreshSoon();
}

// The first news refreshes at once, later news waits for the timer. With news at 0, 10 and 30 ms
// the chart refreshes at 0 and once more at 50; at 100 the timer finds nothing and stops. While
// the symbol is arriving there is no waiting.
void CTickChartWnd::RefreshSoon()
{
    hasNews_ = true;
    if (!pause_.IsRunning() || IsSymbolArriving()) OnPauseOver();
}

void CTickChartWnd::OnPauseOver()
{
    if (!std::exchange(hasNews_, false) || !day_) return pause_.Stop();
    pause_.Start(kPause);
    // hasNews_ is cleared by now, so a suspended owner must be told of the update here or it would
    // be lost.
    if (IsOwnerUpdateSuspended()) SetOwnerDeferredUpdate();
    else Refresh();
}

// --- From data to pixels

void CTickChartWnd::Redraw()
{
    // Several changes before the next paint thus cost a single refresh, in OnPaint.
    isStale_ = true;
    PlaceLink();
    Invalidate();
}

void CTickChartWnd::UpdateDays()
{
    if (indicator_) indicator_->Calculate();
    const CTimeAxis axis(InitSessions(), GetSessionTailMinutes());
    // The width of the screen counts, not that of the window: otherwise resizing could change the
    // merging, and the days would be read anew.
    const int mergeSecs = GetMergeSecs(axis.GetLength(), screenWidth_);
    // The day still has its former axis here, so this must come before its Update.
    if (axis != GetAxis())
        MainLog.Info(
            "[%s]TickChart InitChartDrawSecs MaxRes:%d MergeSecs:%d", GetKey().GetID(), screenWidth_, mergeSecs);
    day_->Update(axis, mergeSecs);
    for (const auto& related : related_)
        related->Update(axis, mergeSecs);
}

void CTickChartWnd::Refresh()
{
    const std::optional<Plan> before = std::exchange(plan_, {});
    if (FollowSymbol()) {
        UpdateDays();
        plan_ = CalcChartScales();
    }
    // Cleared after FollowSymbol, which may call Release and so set the flag again.
    isStale_ = false;
    // The former sketch is kept for comparison, while DrawChart works on the other one.
    std::swap(sketch_, lastSketch_);
    DrawChart();

    // The inspector's hair moves with the scales, and is no part of the sketch.
    if (!before || !plan_ || !HaveSameScales(*before, *plan_)) {
        Invalidate();
    } else {
        for (const CRect& change : sketch_.FindChanges(lastSketch_))
            InvalidateRect(change);
        // DrawHeader paints straight to the screen, so comparing sketches cannot show whether the
        // header has changed.
        if (const CRect header = GetHeaderRect(); !header.IsEmpty()) InvalidateRect(header);
    }
    if (plan_ && IsInspecting()) FollowWithTool();
    PlaceLink();
}

void CTickChartWnd::OnPaint()
{
    if (isStale_ && IsOwnerReady()) Refresh();
    CTickChildWnd::OnPaint();
}

void CTickChartWnd::OnPaintDraw(CDC& dc)
{
    if (DrawUnsupportedNotice(dc) || (day_ && DrawDataNotice(dc, GetKey()))) return;
    if (!day_) return CTickChildWnd::OnPaintPrepare(dc);
    // Times the rest of the method, header and tool included, but not the notices above.
    const CChartStopwatch watch(GetKey(), "Paint");
    if (plan_) sketch_.Draw(dc);
    else CTickChildWnd::OnPaintPrepare(dc);
    DrawHeader(dc);
    if (plan_ && !dc.IsPrinting()) DrawActiveTool(dc);
}
