/*
 * Feeds the pane from two stock keys, that of the index and that of its indicator. Subscribing
 * puts them into the pool, asks for their quotes and series, loads the index and lays out the
 * charts. Later news passes through the pool first; then index news reloads the whole series,
 * while indicator news appends one record. The records live in a history found by the indicator's
 * id, not in the pane, so resets and appends act on that history.
 */
#include "market/leading/AdvPaneWnd.h"

#include "kyStock/StockKey.h"
#include "resources/menus/Statistics.h"

namespace
{
const RuntimeClass<CAdvPaneWnd> record;

constexpr int kTail = 5; // minutes after the close
} // namespace

CAdvPaneWnd::CAdvPaneWnd() : COverviewPaneWnd(menu::LeadingPane) {}

// The cast is unchecked: the current mode data must exist and be of this type.
CAdvModeData& CAdvPaneWnd::GetAdvModeData() const { return static_cast<CAdvModeData&>(*GetCurrentModeData()); }
const CStockKey* CAdvPaneWnd::GetIndexKey() const { return pool_.GetPoolStockKey(GetChoice().index); }

// Some choices have no indicator symbol; callers have to expect null.
const CStockKey* CAdvPaneWnd::GetIndicatorKey() const
{
    return GetChoice().indicator ? pool_.GetPoolStockKey(GetChoice().indicator) : nullptr;
}

// The setting for the type has no say over a minute chart, which has nothing but the index to
// show.
bool CAdvPaneWnd::ShowsIndex() const
{
    return GetChoice().IsMinuteChart() || GetAdvModeData().type == CAdvModeData::kUsualType;
}

CString CAdvPaneWnd::GetTitle(Title) const { return CString(GetChoice().name) + " " + GetKindName(); }

// --- Its data

void CAdvPaneWnd::Subscribe()
{
    const auto subscribe = [this](const char* symbol, const std::array<int, 2>& series) {
        // A choice without an indicator passes null here, and a symbol the pool does not take is
        // skipped.
        if (!symbol || !pool_.AddPoolStockKey(symbol)) return;
        CStockKey& key = *pool_.GetPoolStockKey(symbol);
        key.UpdateQuote();
        for (const int kind : series)
            key.UpdateTick(kind);
    };
    subscribe(GetChoice().index, GetChoice().indexSeries);
    subscribe(GetChoice().indicator, GetChoice().indicatorSeries);
    // Loading comes first, because the layout calculates its scales from the series and the
    // records.
    LoadIndex();
    Layout();
}

void CAdvPaneWnd::Unsubscribe() { pool_.ClearPoolStockKey(); }

void CAdvPaneWnd::LoadIndex()
{
    const CStockKey* const key = GetIndexKey();
    series_ = key ? LoadAdvSeries(*key, GetChoice()) : AdvSeries();
    axis_ = key ? CTimeAxis(BuildTradeSessions(*key), GetChoice().IsMinuteChart() ? 0 : kTail) : CTimeAxis();
    if (!key || !GetIndicatorKey()) return;
    CAdvHistory& history = CAdvHistory::Of(GetAdvModeData().advID);
    // The order matters: old records go before the day is set, and seeding comes last so that its
    // records are not thrown away.
    if (HasEnded()) history.Reset();
    history.BeginDay(GetIndicatorKey()->GetTradingDate()); // the pane may have been out of sight since yesterday
    history.Seed(*key, GetChoice());
}

// Then nothing leads any more: the index's last value is all there is.
bool CAdvPaneWnd::HasEnded() const
{
    constexpr int kEnded = '1';
    return GetIndexKey() && GetIndexKey()->GetField(field::State) == kEnded;
}

void CAdvPaneWnd::OnNews(const RvNotify& notify)
{
    // The pool has to take in the news before anything is read from the keys below.
    if (!pool_.DoRvSDataNotify(notify)) return;
    if (notify.code == RvCode::ExchSymbolChange) return Resubscribe();
    const auto concerns = [&notify](const CStockKey* key, const std::array<int, 2>& series) {
        // A sunrise counts for a matching symbol whatever its series; other news must also concern
        // one of the series listed.
        return key && key->IsMyID(notify.GetSymbol()) &&
               (notify.code == RvCode::Sunrise ||
                std::ranges::any_of(series, [&](int kind) { return notify.ConcernsKind(kind); }));
    };
    const bool isIndex = concerns(GetIndexKey(), GetChoice().indexSeries);
    const bool isIndicator = !isIndex && concerns(GetIndicatorKey(), GetChoice().indicatorSeries);
    if (!isIndex && !isIndicator) return;

    CAdvHistory& history = CAdvHistory::Of(GetAdvModeData().advID);
    // Must precede LoadIndex, which seeds the history again.
    if (notify.code == RvCode::Sunrise) history.Reset();
    if (isIndex) LoadIndex();
    else if (HasEnded()) return;
    else
        history.Append(
            ReadIndicator(*GetIndicatorKey(), GetChoice()), GetIndicatorKey()->GetTradingDate(), GetChoice().window);
    // While the splitter is dragged the layout is put off; the data is already up to date.
    if (IsSplitterTracking()) return SetDeferredUpdate();
    Layout();
}
