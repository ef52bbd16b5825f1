/*
 * Ties the settings, the rows of statistics and the split view of chart and table to one market
 * symbol. Subscribe puts the symbol into the pool and BeginRows starts the rows; after that OnNews
 * lets them follow the symbol's data and tells the views whether to reload or just to add. The
 * pane itself draws nothing but the title, above the split view. Settings are read anew through
 * GetBidAskModeData, so a change must be stored there before rows, views or layout are refreshed.
 */
#include "market/bidask/BidAskPaneWnd.h"

#include "RvProxy/Notify.h"
#include "draw/ColorSet.h"
#include "kyStock/StockKey.h"
#include "market/pane/Markets.h"
#include "resources/menus/Statistics.h"
#include "resources/texts/Market.h"
#include "ui/DC.h"

namespace
{
const RuntimeClass<CBidAskPaneWnd> record;

constexpr int kSplitId = 1;
constexpr int kLarger = 1;

// A market that is neither listed nor OTC gets the emerging patterns, and a period other than one
// or five minutes the pattern without a number.
TextId GetTitlePattern(const CString& market, int frequency)
{
    using Data = CBidAskModeData;
    const bool isFive = frequency == Data::kFiveMinutes, isOne = frequency == Data::kMinute;
    if (market == kListedMarket)
        return isFive ? text::BidAskTitleListed5 : isOne ? text::BidAskTitleListed1 : text::BidAskTitleListed;
    if (market == kOtcMarket)
        return isFive ? text::BidAskTitleOtc5 : isOne ? text::BidAskTitleOtc1 : text::BidAskTitleOtc;
    return isFive ? text::BidAskTitleEmerging5 : isOne ? text::BidAskTitleEmerging1 : text::BidAskTitleEmerging;
}
} // namespace

// The split view is handed the pane while that is still being built; its window follows in
// OnCreate.
CBidAskPaneWnd::CBidAskPaneWnd() : COverviewPaneWnd(menu::BidAskPane), split_(*this)
{
    On(WM_SETSYMBOL, &CBidAskPaneWnd::OnSetSymbol);
    HandleCommands();
}

CBidAskPaneWnd::~CBidAskPaneWnd() = default;

CBidAskModeData& CBidAskPaneWnd::GetBidAskModeData() const
{
    return static_cast<CBidAskModeData&>(*GetCurrentModeData());
}
bool CBidAskPaneWnd::CountsSingly() const { return GetBidAskModeData().id == kEmergingMarket; }

// Lots and orders of a period have texts of their own for a small market. The other names are
// found by number, type 5 at BidAskAverages + 4.
CString CBidAskPaneWnd::GetStatisticName(int type) const
{
    if (CountsSingly() && type == kPeriodLots) return text::BidAskSingleLots;
    if (CountsSingly() && type == kPeriodOrders) return text::BidAskSingleOrders;
    return TextId{text::BidAskAverages.value + type - 1};
}

bool CBidAskPaneWnd::OnCreate()
{
    // The base class goes first, since the split window needs this one as its parent; if it fails,
    // no split window is created.
    return COverviewPaneWnd::OnCreate() &&
           split_.Create({.parent = this, .id = kSplitId, .style = WS_CHILD | WS_VISIBLE});
}

CString CBidAskPaneWnd::GetTitle(Title) const
{
    const CString market = GetMarketName(GetBidAskModeData().id);
    return market.empty() ? GetKindName() : market + " " + GetKindName();
}

CToolWnd* CBidAskPaneWnd::GetToolWindow() const { return GetBidAskModeData().showChart ? &split_.GetChart() : nullptr; }

// --- Its data

void CBidAskPaneWnd::Subscribe()
{
    const CString& market = GetBidAskModeData().id;
    // True is taken to mean that the key now exists, as it is used without a check.
    if (pool_.AddPoolStockKey(market)) GetStockKey()->UpdateQuote();
    BeginRows();
}

void CBidAskPaneWnd::Unsubscribe() { pool_.ClearPoolStockKey(); }

void CBidAskPaneWnd::BeginRows()
{
    const CBidAskModeData& settings = GetBidAskModeData();
    // Begin comes first because GetSeries is asked afterwards for the series that this choice
    // needs.
    rows_.Begin({CBidAskRows::GetCategories(settings.dataType), settings.upDownLimit, settings.freq});
    if (CStockKey* const key = GetStockKey()) {
        for (const int series : rows_.GetSeries())
            key->UpdateTick(series);
        rows_.Follow(*key);
    }
    // Runs without a key too, so that the views let go of the rows they had.
    split_.ReloadViews();
}

void CBidAskPaneWnd::OnNews(const RvNotify& notify)
{
    if (!pool_.DoRvSDataNotify(notify) || !GetStockKey()) return;
    // Both codes start from nothing, including new requests for the series.
    if (notify.code == RvCode::Sunrise || notify.code == RvCode::ExchSymbolChange) return BeginRows();
    const bool isConcerned =
        std::ranges::any_of(rows_.GetSeries(), [&](int kind) { return notify.ConcernsKind(kind); });
    if (!isConcerned) return;
    const bool isOtherSeries = notify.code == RvCode::SymbolTickListChange;
    // The list of ticks has changed, so rows built from the old one are dropped and built again
    // with the same choice. BeginRows is not used, so the series are not requested again.
    if (isOtherSeries) rows_.Begin(rows_.GetChoice());
    if (!rows_.Follow(*GetStockKey())) return;
    isOtherSeries ? split_.ReloadViews() : split_.OnNewRows();
}

// Only a whole market has such statistics.
bool CBidAskPaneWnd::OnSetSymbol(const CString& symbol)
{
    CBidAskModeData& settings = GetBidAskModeData();
    if (symbol == settings.id || !settings.IsMarketSymbol(symbol)) return false;
    // Must be stored before Resubscribe, since Subscribe takes the symbol from the settings.
    settings.id = symbol;
    SetPageModified(PageChange::View);
    Resubscribe();
    RefreshFrameTitles();
    return true;
}

void CBidAskPaneWnd::ApplyModeSetting(const CModeData& changed)
{
    COverviewPaneWnd::ApplyModeSetting(changed);
    CBidAskModeData& settings = GetBidAskModeData();
    settings.ApplyDefaultFonts(); // he may have taken chart and table away
    const std::vector<unsigned>& offered = settings.GetOfferedChartIds();
    // The shown statistic must be among those offered. With {2, 6} offered, type 5 is chart 4 and
    // not among them, so the type becomes 3.
    if (!std::ranges::count(offered, static_cast<unsigned>(settings.type - 1)))
        settings.type = static_cast<int>(offered.front()) + 1;
    split_.FollowSettings();
    Layout();
}

// --- Its look

int CBidAskPaneWnd::GetTitleHeight() const
{
    // One and a half lines of the font that DrawBody uses, so both must change together. Without a
    // title it is 0 and the split view takes the full height.
    return GetBidAskModeData().showTitle ? GetFontRef(FontKind::Text, kLarger).GetHeight() * 3 / 2 : 0;
}

void CBidAskPaneWnd::Layout()
{
    if (!IsReady()) return;
    const CRect client = GetClientRect();
    // In a window lower than the title the top stops at the bottom edge, so the height does not go
    // negative.
    split_.MoveWindow({0, std::min(GetTitleHeight(), client.bottom), client.right, client.bottom});
    split_.FollowSettings();
    Invalidate();
}

void CBidAskPaneWnd::KeepSplitSizes(int top, int down)
{
    CBidAskModeData& settings = GetBidAskModeData();
    // The same lower bound as in ApplyDefaultFonts, so a view pulled shut is not stored with size
    // 0.
    settings.topSize = std::max(top, 1);
    settings.downSize = std::max(down, 1);
    SetPageModified(PageChange::Content);
}

void CBidAskPaneWnd::DrawBody(CDC& dc)
{
    const CBidAskModeData& settings = GetBidAskModeData();
    if (!settings.showTitle) return;
    const CDCFontSelector font(dc, GetFontRef(FontKind::Text, kLarger).GetFont());
    const CBkMode transparent(dc, TRANSPARENT);
    const CColorText ink(dc, GetRightsColor(settings.id));
    dc.DrawText(Format(GetTitlePattern(settings.id, settings.freq), GetStatisticName(settings.type)),
                {2, 0, GetClientRect().right, GetTitleHeight()},
                DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX | DT_END_ELLIPSIS);
}
