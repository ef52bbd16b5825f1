/*
 * Adapts a few views of the usual pages to the narrower modules of the Hong Kong page by
 * overriding single steps of their base classes. The quote view paints its own bar and share
 * figures, the trades list filters columns and texts and then paints a trend cell over the top row
 * of its list, and the chart passes on a selection of the base's options. The other classes need
 * no code here beyond their records.
 */
#include "tick/hongkong/HKModules.h"

#include "draw/ColorSet.h"
#include "kyStock/StockKey.h"
#include "resources/texts/Hongkong.h"
#include "resources/texts/Tick.h"
#include "tick/pane/TickModeData.h"
#include "tick/views/Cells.h"
#include "ui/DC.h"

#include <algorithm>

namespace
{
// No code here uses these objects again: they exist for what constructing them does, which lets a
// view be made from its class name.
const RuntimeClass<CTickBATableHKModuleWnd> depthRecord;
const RuntimeClass<CTickRSInfoHKModuleWnd> levelsRecord;
const RuntimeClass<CTickHKModulePVHTableWnd1> volumesRecord;
const RuntimeClass<CTickNewsHKModuleWnd> newsRecord;
const RuntimeClass<CTickQuoteHKModuleWnd> sidesRecord;
const RuntimeClass<CTickTSHKModuleWnd> tradesRecord;
const RuntimeClass<CTickChartHKModuleWnd> chartRecord;
} // namespace

void CTickQuoteHKModuleWnd::DrawAll(CDC& dc, const CRect& area, CStockKey& key)
{
    const InOutValues values = GetInOutValues(key);
    const int height = GetRowHeight(), spare = area.Height() - 1 - height; // a low bar leaves room for the figures
    // With rows of 20 and an area 35 high, spare is 14, so the bar gets 14 and the figures end
    // exactly at the bottom. At 25 the bar keeps its minimum of 10, the figures would end at 31,
    // and the test below leaves them out.
    CRect row{area.left, area.top + 1, area.right, area.top + 1 + std::clamp(spare, height / 2, height)};
    if (GetQuoteLayout(key).hasBar && row.bottom <= area.bottom) {
        DrawInOutRatio(dc, GetColorSet(), row.Inflate(0, -2), values);
        row = {row.left, row.bottom, row.right, row.bottom + height};
    }
    const auto [inside, outside] = FormatInOutShares(values.total);
    const CString inner(text::InnerMark), outer(text::OuterMark);
    const int gap = GetModeFont(FontKind::Digits).GetDigitWidth() / 2;
    const int left = GetTextWidth(FontKind::Text, inner) + gap, right = GetTextWidth(FontKind::Digits, outside) + gap;
    // Both marks and both figures fit side by side or none is drawn. Marks of 12, a gap of 4 and
    // figures of 40 and 50 need 16 + 40 + 54 + 12 = 122.
    const bool hasRoom =
        left + GetTextWidth(FontKind::Digits, inside) + right + GetTextWidth(FontKind::Text, outer) <= row.Width();
    if (!hasRoom || row.bottom > area.bottom) return;
    const COLORREF fall = GetColor(color::Fall), rise = GetColor(color::Rise);
    DrawCellText(dc, GetModeFont(FontKind::Text), inner, row, fall);
    DrawCellText(dc, GetModeFont(FontKind::Digits), inside, {row.left + left, row.top, row.right, row.bottom}, fall);
    DrawCellText(dc, GetModeFont(FontKind::Digits), outside, row, rise, DT_RIGHT);
    DrawCellText(
        dc, GetModeFont(FontKind::Text), outer, {row.left, row.top, row.right - right, row.bottom}, rise, DT_RIGHT);
}

// --- Trades

std::vector<int> CTickTSHKModuleWnd::GetColumns() const
{
    std::vector<int> columns = DUDBaseWnd::GetColumns();
    if (GetCurrentStockAttr()->GetSymbolType() == kTypeOtherStock)
        std::erase_if(columns, [](int field) { return field == field::BestBid || field == field::BestAsk; });
    return columns;
}

CString CTickTSHKModuleWnd::GetTickText(int row, int field) const
{
    constexpr std::size_t kMinutes = 5, kSeconds = 8; // "09:30" of "09:30:15"
    CString text = DUDBaseWnd::GetTickText(row, field);
    // A text of another length, an empty one included, stays as the base gives it.
    if (field == field::Time && text.size() == kSeconds) text.resize(kMinutes);
    return text;
}

void CTickTSHKModuleWnd::DrawList(CDC& dc)
{
    constexpr int kGap = 3;
    // The base paints first, because the label and the trend go on top of its first row, which
    // GetColumnTitle keeps free of titles.
    CHKModuleOf::DrawList(dc);
    const CStockKey* const key = GetCurrentStockAttr();
    if (!key) return;
    const CRect list = GetListRect();
    const CRect title{list.left + kGap, list.top, list.right, list.top + GetRowHeight()};
    DrawCellText(dc, GetModeFont(FontKind::Text), CString(text::TrendLabel), title, GetColor(color::Text));
    const QuoteValue trend = ResolveQuoteFieldText(GetColorSet(), *key, field::Trend);
    const CFontRef& digits = GetModeFont(FontKind::Digits);
    const int left = title.left + GetTextWidth(FontKind::Text, CString(text::TrendLabel)) + kGap;
    const int right = left + MeasureQuoteCell(digits, field::Trend, trend.text, false);
    DrawValueCell(dc,
                  GetColorSet(),
                  digits,
                  *key,
                  field::Trend,
                  {left, title.top, std::min(right, title.right), title.bottom},
                  trend,
                  Marks::None);
}

// --- The chart

TickChartOptions CTickChartHKModuleWnd::GetOptions() const
{
    constexpr int kMergedSeconds = 5;
    const TickChartOptions all = CTickChartWnd::GetOptions();
    // An option not named here gets the default of TickChartOptions, not the base's choice, so a
    // new one must be added to this list to reach the chart.
    return {.chart = kMergedSeconds,
            .yScale = all.yScale,
            .percent = all.percent,
            .yLabel = all.yLabel,
            .lineColor = all.lineColor,
            .lineWidth = all.lineWidth,
            .volume = all.volume,
            .volumeScale = all.volumeScale,
            .showBenchmark = all.showBenchmark};
}
