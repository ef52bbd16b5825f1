/*
 * Turns the quotes of a sector's members, or of a market's stocks, into bubbles placed by share of
 * turnover and change of price. Subscribe fills one pool with the stocks and another with the
 * market's indices, then Layout fixes the chart's area and Recompute derives points, scale,
 * bubbles and path, in that order. Quotes that arrive later merely set a flag, and a timer
 * recomputes when it finds it set. Bubbles refer to their points by index, so the two are rebuilt
 * together. A change of view or sector drops the selected stock before subscribing again.
 */
#include "market/sectors/SectorScatterWnd.h"

#include "RvProxy/DataSets.h"
#include "RvProxy/RvProxy.h"
#include "draw/ColorSet.h"
#include "draw/QuoteFields.h"
#include "frame/MainFrame.h"
#include "kyGraphic/DrawFunc.h"
#include "kyStock/StockKey.h"
#include "kyUtil/Frequency.h"
#include "market/pane/Markets.h"
#include "market/sectors/SectorPaneWnd.h"
#include "panes/OwnerColors.h"
#include "resources/colors/Schemes.h"
#include "resources/texts/Market.h"
#include "symbols/StockMgr.h"
#include "ui/DC.h"
#include "ui/ToolTip.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace
{
// However many quotes come in between, the chart is computed anew at most once in this time.
constexpr int kRefresh = 1000; // milliseconds
constexpr int kSmaller = -1;

struct MarketKind {
    const char* group; // of sectors
    std::vector<CString> indices;
    const char* list; // of all stocks
};
// A group that is not in the table gets the first market. The table is static, so the reference
// stays good after the return.
const MarketKind& FindMarket(const CString& group)
{
    static const std::vector<MarketKind> markets = {{"1", {kListedMarket, kOtcMarket}, "G00010,G10010050"},
                                                    {"2", {"000001.SH", "399001.SZ"}, "G02040,G12M10050"},
                                                    {"3", {"HSI.HK"}, "G02040,G12M20050"}};
    const auto found = std::ranges::find_if(markets, [&](const MarketKind& each) { return each.group == group; });
    return found == markets.end() ? markets.front() : *found;
}
} // namespace

CSectorScatterWnd::CSectorScatterWnd(CSectorPaneWnd& pane) : pane_(pane)
{
    On(kTabs, KTN_SELCHANGE, &CSectorScatterWnd::SetView);
}
// The window goes while the members still exist, so that messages sent during its end still find
// them.
CSectorScatterWnd::~CSectorScatterWnd() { DestroyWindow(); }

bool CSectorScatterWnd::OnCreate()
{
    if (!tabs_.Create(*this, kTabs.value)) return false;
    // The order has to be that of View, because a tab's index is stored and used as the view.
    for (const TextId name :
         {text::SectorShareChart, text::SectorShareGapChart, text::BubbleMarketShare, text::BubbleMarketShareGap})
        tabs_.InsertTab(-1, name);
    return true;
}

// --- What it shows

int CSectorScatterWnd::GetView() const { return std::clamp<int>(pane_.GetSectorModeData().dynamic, 0, kViews - 1); }

void CSectorScatterWnd::SetView(int view)
{
    pane_.GetSectorModeData().dynamic = view;
    pane_.SetPageModified(PageChange::View);
    // Needed when the keys change the view, as the tab has not moved then.
    tabs_.SetCurSel(view);
    // Cleared before Subscribe, which computes the path of the selected stock on its way.
    selected_.clear();
    Subscribe();
}

void CSectorScatterWnd::SetActive(bool active)
{
    const CColorSet& colors = GetOwnerColorSet(*this);
    tabs_.SetBKColor(colors.GetKind(), colors.GetColor(color::Ground));
    tabs_.SetTabFont(pane_.GetFontRef(FontKind::Text).GetFont());
    tabs_.SetCurSel(GetView());
    // Also called when a setting has changed. Subscribe runs only if the state turns, and ends in
    // Layout itself; otherwise the quotes are kept and the chart is just laid out again.
    if (std::exchange(isActive_, active) != active) Subscribe();
    else Layout();
    if (active) refresh_.Start(kRefresh);
    else refresh_.Stop();
}

void CSectorScatterWnd::OnActiveSectorChanged()
{
    // The market's views do not depend on the sector, so their quotes and selection stay.
    if (!isActive_ || ShowsMarket()) return;
    selected_.clear();
    Subscribe();
}

// Gives the symbols joined by commas, as "A,B" for two members. The text is empty while there is
// no stock manager, no usable sector or no member data yet.
CString CSectorScatterWnd::ListSymbols()
{
    if (ShowsMarket()) {
        CListID list(kListGroup, FindMarket(pane_.GetSectorModeData().groupIdx).list);
        const auto stocks = GetStockMgr() ? GetStockMgr()->CreateList(list) : nullptr;
        return stocks ? stocks->BuildIDText() : CString();
    }
    CTAStockKey sector;
    if (!sector.Setup(pane_.GetActiveSector())) return {};
    const CStockKey::Table table = sector.GetDBData(dataset::SectorMembers);
    if (table->rows.empty() || table->rows.front().texts.empty()) return {}; // its arrival is told
    CString ids;
    for (const BaseAttr& member : RvGetBaseAttrs(table->rows.front().texts.front()))
        ids += (ids.empty() ? "" : ",") + member.id;
    return ids;
}

void CSectorScatterWnd::Subscribe()
{
    // The handle is set to 0 as it is given back, so the same list is not removed twice. This
    // comes before the pool's keys are cleared.
    if (handle_ > 0) pool_.RemoveQuoteListWithData(std::exchange(handle_, 0));
    pool_.ClearPoolStockKey();
    marketPool_.ClearPoolStockKey();
    symbols_.clear();
    markets_.clear();
    // An inactive chart stops here with both pools empty, which is how it unsubscribes.
    if (isActive_) {
        const CString ids = ListSymbols();
        symbols_ = Split(ids, ",");
        if (!ids.empty()) handle_ = pool_.AddQuoteListWithData(ids);
        for (const CString& index : FindMarket(pane_.GetSectorModeData().groupIdx).indices) {
            // An index that the pool does not take is left out of markets_ as well, so later
            // lookups go through accepted ones.
            if (!marketPool_.AddPoolStockKey(index)) continue;
            markets_.push_back(index);
            marketPool_.GetPoolStockKey(index)->UpdateQuote();
            // FindPath needs the minutes of the indices as the whole of which a stock's turnover
            // is a part.
            marketPool_.GetPoolStockKey(index)->UpdateTick(tick::Minutes);
        }
    }
    // Empties what was drawn for the old symbols, even if no new quote has come.
    Layout();
}

// Indices without a valid quote are passed over; the others keep the order of the table. The
// pointers belong to marketPool_ and last until Subscribe clears it.
std::vector<const CStockKey*> CSectorScatterWnd::GetMarkets() const
{
    std::vector<const CStockKey*> keys;
    for (const CString& index : markets_) {
        const CStockKey* const key = marketPool_.GetPoolStockKey(index);
        if (key && key->IsQuoteValid()) keys.push_back(key);
    }
    return keys;
}

void CSectorScatterWnd::Recompute()
{
    points_.clear();
    bubbles_.clear();
    path_.clear();
    const std::vector<const CStockKey*> markets = GetMarkets();
    for (const CString& symbol : symbols_) {
        // With no valid index there is nothing to take a share of, so no stock is looked up and no
        // points result.
        const CStockKey* const key = markets.empty() ? nullptr : pool_.GetPoolStockKey(symbol);
        const int ratio = key && key->IsQuoteValid() ? key->GetField(field::ChangeRatio) : kNoInt;
        if (ratio == kNoInt) continue;
        const QuoteKeys keys{.key = *key, .markets = markets};
        const double share = CalcFieldValue(keys, field::TurnoverShare).number;
        const double gap = ShowsGaps() ? CalcFieldValue(keys, field::ShareGap).number : 0;
        if (share == kNoReal) continue;
        // In the views of gaps an unknown gap counts as 0, so the stock is still shown, whereas an
        // unknown share leaves it out. The ratio comes in hundredths of a percent: 250 becomes
        // 2.5.
        points_.push_back({.symbol = symbol,
                           .name = key->GetName(),
                           .share = share,
                           .x = !ShowsGaps()     ? share
                                : gap == kNoReal ? 0
                                                 : gap,
                           .change = ratio * 0.01});
    }
    // Layout leaves the chart empty if the window is too small. The points are kept, but there is
    // no place for bubbles or a path.
    if (scale_.GetChart().IsEmpty()) return;
    const int labelWidth = pane_.GetFontRef(FontKind::Digits, kSmaller).GetTextExtent("-00.00%-").cx;
    // The scale is fitted to the points first; bubbles and path are put into pixels by it and
    // would be off if made earlier.
    scale_ = CBubbleScale(scale_.GetChart(), points_, ShowsGaps(), labelWidth);
    bubbles_ = PlaceBubbles(scale_, points_, ShowsGaps(), ShowsMarket());
    path_ = FindPath();
}

// Minute by minute: its turnover so far as a part of the market's, and how its price had changed.
std::vector<CPoint> CSectorScatterWnd::FindPath() const
{
    const CStockKey* const key = selected_.empty() ? nullptr : pool_.GetPoolStockKey(selected_);
    const int reference = key ? key->GetField(field::ReferencePrice) : kNoInt;
    // Also ends the case of no selection or no key, where the price is kNoInt: the code below uses
    // key without another test and counts on that value not being positive.
    if (reference <= 0) return {};
    const std::vector<const CStockKey*> markets = GetMarkets();
    std::map<int, double> market;
    for (const CStockKey* const index : markets) {
        // The inner sum is done first, so each minute gets the turnover up to then. An index with
        // 5 and 3 gives 5 and 8; a second with 2 and 4 adds 2 and 6, which makes 7 and 14. The
        // running total starts at 0 for each index.
        for (double total = 0; const KYMinTick& minute : index->GetMinTickData(kMinute1))
            market[minute.time] += total += minute.volume;
    }
    const bool isIndex = CStockKey::IsShowStockValueFieldAsVol(key->GetSymbolType());
    const bool tellsUnit = key->GetSymbolType() == kTypeOtherStock && !markets.empty(); // Taiwan's is always the same
    // For kTypeOtherStock the unit is that of the last valid index, held at 1 or more because it
    // is divided by; otherwise it is 10,000.
    const int marketUnit = tellsUnit ? std::max(markets.back()->GetField(field::VolumeUnit), 1) : 10'000;
    // Brings volume times price into the market's unit. A lot of 1000, two decimals and a unit of
    // 10,000 give 0.001, so 50 lots at 6000, that is 60.00, are 300.
    const double unit = key->GetLotSize() * std::pow(10, -key->GetDecimalPt()) / marketUnit;
    CString text;
    const double usual = key->GetDoubleFieldString(field::AverageShare, text);
    std::vector<CPoint> path;
    for (double total = 0; const KYMinTick& minute : key->GetMinTickData(kMinute1)) {
        // Added before the tests below, so a minute that is not drawn still counts in those after
        // it.
        total += isIndex ? minute.volume : minute.volume * minute.close * unit;
        const auto whole = market.find(minute.time);
        if (whole == market.end() || whole->second <= 0) continue;
        const double share = 100 * total / whole->second;
        // The usual share is a fraction and the other a percentage: 1.5 against 0.012 leaves a gap
        // of 0.3.
        const double x = !ShowsGaps() ? share : usual == kNoReal ? 0 : share - 100 * usual;
        const CPoint at = scale_.ToPixel(x, 100.0 * (minute.close - reference) / reference);
        if (scale_.GetChart().Contains(at)) path.push_back(at);
    }
    const auto now = std::ranges::find(points_, selected_, &BubblePoint::symbol);
    // The path ends in the bubble as it stands now, not at the last full minute.
    if (now != points_.end()) path.push_back(scale_.ToPixel(now->x, now->change));
    return path;
}

// --- News

void CSectorScatterWnd::OnDataNotify(const RvNotify& notify)
{
    if (!isActive_) return;
    // The members asked for in ListSymbols have come, so the list can be built at last. News for
    // another sector does not lead here.
    const bool hasMembers = notify.code == RvCode::DBDataChange && notify.GetDataSet() == dataset::SectorMembers &&
                            !ShowsMarket() && CompareNoCase(notify.GetSymbol(), pane_.GetActiveSector()) == 0;
    if (hasMembers) return Subscribe();
    const bool isOfStock = pool_.DoRvSDataNotify(notify);
    // Both pools have to see the news. The call stands before the flags, because || would skip it
    // once one of them is true.
    hasNews_ = marketPool_.DoRvSDataNotify(notify) || isOfStock || hasNews_;
}

void CSectorScatterWnd::RefreshIfChanged()
{
    // Visibility is tested first, so a hidden window keeps its flag and catches up when it is seen
    // again.
    if (!IsWindowVisible() || !std::exchange(hasNews_, false)) return;
    Recompute();
    Invalidate();
}

// --- Painting

void CSectorScatterWnd::Layout()
{
    constexpr int kMargin = 10, kLeastWidth = 200, kLeastHeight = 100;
    const CRect client = GetClientRect();
    // In a window lower than the tabs the chart's end is held at 0.
    const int end = std::max(client.bottom - CPaneTabCtrl::kHeight, 0);
    tabs_.MoveWindow({0, end, client.right, client.bottom});
    tabs_.ShowWindow(true);
    const CRect chart = CRect{0, 0, client.right, end}.Inflate(-kMargin, -kMargin);
    // The margins count: a window 210 wide leaves 190, which is below the least width, and the
    // chart stays empty. The scale made here has the area but no points yet; Recompute fits it.
    scale_ = chart.Width() < kLeastWidth || chart.Height() < kLeastHeight ? CBubbleScale()
                                                                          : CBubbleScale(chart, {}, false, 0);
    Recompute();
    Invalidate();
}

void CSectorScatterWnd::OnPaint()
{
    CPaintDC dc(*this);
    const CColorSet& colors = GetOwnerColorSet(*this);
    // Covers the whole window, as the background is not erased beforehand.
    dc.FillSolidRect(GetClientRect(), colors.GetColor(color::ChartGround));
    const CRect& chart = scale_.GetChart();
    CDrawFunc::DrawChartBorder(dc, chart.IsEmpty() ? GetClientRect() : chart, colors.GetColor(color::ChartFrame));
    if (chart.IsEmpty()) return;
    const CDCClipSelector inside(dc, chart);
    DrawGrid(dc);
    const CDCPenSelector pen(dc, CPen{PS_SOLID, 1, RGB(0, 0, 0)});
    for (const Bubble& bubble : bubbles_) {
        const CDCBrushSelector brush(dc, CBrush{bubble.color});
        const int size = bubble.radius;
        // The right and bottom edges of an ellipse's rectangle are not drawn, hence the 1: a
        // radius of 3 round 10 covers 7 to 13.
        dc.Ellipse(
            {bubble.center.x - size, bubble.center.y - size, bubble.center.x + size + 1, bubble.center.y + size + 1});
    }
    DrawPath(dc);
}

void CSectorScatterWnd::DrawGrid(CDC& dc) const
{
    constexpr int kTick = 5;
    const CColorSet& colors = GetOwnerColorSet(*this);
    const CFontRef& font = pane_.GetFontRef(FontKind::Digits, kSmaller);
    const CRect& chart = scale_.GetChart();
    const CPoint origin = scale_.GetOrigin();
    const CDCFontSelector selected(dc, font.GetFont());
    const CBkMode transparent(dc, TRANSPARENT);
    const CColorText ink(dc, colors.GetColor(color::Text));

    const ValueScale rows{
        .low = scale_.GetLeastChange(), .high = scale_.GetMostChange(), .top = chart.top, .bottom = chart.bottom};
    for (const double change : rows.GetRoundValues(2 * font.GetHeight(), 1)) {
        const int y = scale_.ToPixel(0, change).y;
        CDrawFunc::DrawArtLine(
            dc, {chart.left, y}, {chart.right, y}, CDrawFunc::kDotted, colors.GetColor(color::ChartGrid));
        const CString text = Format("%.0f%%", change);
        // Set above its line and ending 5 pixels left of the upright axis.
        dc.DrawText(text,
                    {chart.left, y - font.GetHeight(), origin.x - kTick, y},
                    DT_RIGHT | DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX);
    }
    // Here top and bottom carry the left and right edges. The scale is used just to find round
    // values; their pixels come from ToPixel.
    const ValueScale columns{
        .low = scale_.GetLeastX(), .high = scale_.GetMostX(), .top = chart.left, .bottom = chart.right};
    for (const double x : columns.GetRoundValues(font.GetTextExtent("--00.00%").cx, 1)) {
        const int at = scale_.ToPixel(x, 0).x;
        // Zero gets neither a tick nor a label.
        if (x == 0) continue;
        dc.FillSolidRect({at, origin.y, at + 1, origin.y + kTick}, colors.GetColor(color::Text));
        const CString text = Format("%.0f%%", x);
        // Centres the label under its tick: 20 wide at 100 starts at 90.
        const int left = at - font.GetTextExtent(text).cx / 2;
        dc.DrawText(text,
                    {left, origin.y + kTick, chart.right, origin.y + kTick + font.GetHeight()},
                    DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX);
    }
    // The axes come last, so the dotted lines do not cut them.
    dc.FillSolidRect({chart.left, origin.y, chart.right, origin.y + 1}, colors.GetColor(color::Text));
    dc.FillSolidRect({origin.x, chart.top, origin.x + 1, chart.bottom}, colors.GetColor(color::Text));
}

// Its beginning has a square.
void CSectorScatterWnd::DrawPath(CDC& dc) const
{
    constexpr int kSquare = 4;
    constexpr COLORREF kRed = RGB(255, 0, 0);
    // A single point makes no line, so no square is drawn either.
    if (path_.size() < 2) return;
    const CDCPenSelector pen(dc, CPen{PS_SOLID, 2, kRed});
    dc.Polyline(path_);
    const CRect square = CRect{-kSquare, -kSquare, kSquare, kSquare}.Offset(path_.front());
    dc.FillSolidRect(square, kRed);
    // Shrunk by 2 on all sides, the square of 8 pixels leaves a hole of 4, which makes it a frame
    // over the line's start.
    dc.FillSolidRect(square.Inflate(-kSquare / 2, -kSquare / 2), GetOwnerColorSet(*this).GetColor(color::ChartGround));
}

// --- Mouse and keys

const Bubble* CSectorScatterWnd::FindBubble(CPoint at) const
{
    // Searched from the last to the first, because later bubbles are painted over earlier ones and
    // the one seen on top has to be found. The pointer holds until the next Recompute.
    for (auto bubble = bubbles_.rbegin(); bubble != bubbles_.rend(); ++bubble) {
        if (bubble->Contains(at)) return &*bubble;
    }
    return nullptr;
}

// The first number is the one the bubble is placed by, a share or a gap, so an unknown gap reads
// 0.00%.
CString CSectorScatterWnd::Describe(const BubblePoint& point, const CString& separator) const
{
    return CString(ShowsGaps() ? text::BubbleShareGap : text::BubbleShare) + Format(":%.2f%%", point.x) + separator +
           CString(text::MemberRatios) + Format(":%.2f%%", point.change);
}

std::optional<ToolTip> CSectorScatterWnd::OnToolHitTest(CPoint at)
{
    const Bubble* const bubble = FindBubble(at);
    if (!bubble) return {};
    const BubblePoint& point = points_[bubble->point];
    const int size = bubble->radius;
    // The tip belongs to the square round the bubble, though the bubble itself was found by its
    // own test.
    return ToolTip{CRect{-size, -size, size, size}.Offset(bubble->center), point.name + "\n" + Describe(point, "\n")};
}

void CSectorScatterWnd::OnMouseMove(Keys, CPoint at)
{
    const Bubble* const bubble = FindBubble(at);
    CMainFrame* const frame = GetOwnerFrame(*this);
    if (!frame) return;
    const BubblePoint* const point = bubble ? &points_[bubble->point] : nullptr;
    // Off the bubbles the text is empty, which wipes the last description.
    frame->GetStatusBar().SetWindowText(point ? point->name + " " + point->symbol + " " + Describe(*point, "  ")
                                              : CString());
}

void CSectorScatterWnd::OnMouseLeave()
{
    if (CMainFrame* const frame = GetOwnerFrame(*this)) frame->GetStatusBar().SetWindowText({});
}

void CSectorScatterWnd::OnLButtonDown(Keys, CPoint at)
{
    const Bubble* const bubble = FindBubble(at);
    // Copied before the frame and the focus change, so that nothing below depends on the bubble or
    // its point.
    const CString symbol = bubble ? points_[bubble->point].symbol : CString();
    pane_.ActivateFrame();
    SetFocus();
    if (!symbol.empty()) Select(symbol);
}

// Once more: its way goes again.
void CSectorScatterWnd::Select(const CString& symbol)
{
    selected_ = symbol == selected_ ? CString() : symbol;
    // A stock's minutes are asked for when it is selected, not for all of them. The path may be
    // short at first and grows when they arrive and the timer recomputes.
    if (CTAStockKey* const key = pool_.GetPoolStockKey(selected_)) key->UpdateTick(tick::Minutes);
    Recompute();
    Invalidate();
    // Called when the selection is taken back too, so the table goes to that stock either way.
    pane_.ShowStock(symbol);
}

void CSectorScatterWnd::OnKeyDown(Key key)
{
    if (key.code == VK_SPACE) SetView((GetView() + 1) % kViews);
    else if (key.code == VK_BACK) SetView((GetView() + kViews - 1) % kViews);
    else CWnd::OnKeyDown(key);
}
