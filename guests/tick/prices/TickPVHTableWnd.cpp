/*
 * Lays the rows of the base out in groups of a price and a volume column, filled downwards and
 * then to the right. CalcTableMetrics measures the texts and derives groups, rows and gaps;
 * CountVisibleRows and DrawSessions both use it, so that the count and the painting agree.
 * DrawSessions turns a place on screen into an index of GetSessions() by GetPlaceOf, which the two
 * classes answer differently, and DrawTableRow paints one row and registers its tip.
 */
#include "tick/prices/TickPVHTableWnd.h"

#include "draw/ColorSet.h"
#include "kyStock/StockKey.h"
#include "resources/texts/Quotes.h"
#include "tick/views/Cells.h"
#include "ui/DC.h"

#include <algorithm>

namespace
{
const RuntimeClass<CTickPVHTableWnd> record;
const RuntimeClass<CTickPVHTableWnd1> volumeRecord;
} // namespace

CTickPVHTableWnd::Metrics CTickPVHTableWnd::CalcTableMetrics() const
{
    constexpr int kLeastSpace = 44; // beside the two columns of a group
    const CRect rect = GetRowsRect();
    // One line of the height goes to the titles; a view lower than that gets 0 rows, not -1.
    Metrics metrics{.price = GetTextWidth(FontKind::Text, CString(text::FillColumn)),
                    .volume = GetTextWidth(FontKind::Text, CString(text::VolumeColumn)),
                    .rows = std::max(rect.Height() / GetRowHeight() - 1, 0)};
    for (const CSession& row : GetSessions()) {
        // The key is there, as GetSessions() is empty without one.
        metrics.price =
            std::max(metrics.price, GetTextWidth(FontKind::Digits, GetCurrentStockAttr()->GetPriceString(row.price)));
        metrics.volume = std::max(metrics.volume, GetTextWidth(FontKind::Digits, GetVolumeText(row.volume)));
    }
    const int both = metrics.price + metrics.volume;
    // A view of 400 with columns of 50 and 60 gives 400 / (110 + 44) = 2 groups and a gap of (400
    // - 220) / 4 = 45 before each column. One group stays even where it does not fit, which also
    // keeps the next line from dividing by zero.
    metrics.groups = std::max(rect.Width() / (both + kLeastSpace), 1);
    metrics.gap = std::max((rect.Width() - both * metrics.groups) / (2 * metrics.groups), 0);
    return metrics;
}

int CTickPVHTableWnd::CountVisibleRows() const
{
    if (GetSessions().empty()) return 0;
    const Metrics metrics = CalcTableMetrics();
    return metrics.groups * metrics.rows;
}

void CTickPVHTableWnd::DrawSessions(CDC& dc, CStockKey& key)
{
    const Metrics metrics = CalcTableMetrics();
    const CRect rect = GetRowsRect();
    const int height = GetRowHeight(), width = metrics.price + metrics.volume + 2 * metrics.gap;
    const CFontRef& words = GetModeFont(FontKind::Text);
    for (int group = 0; group < metrics.groups; ++group) {
        // Group 0 draws its titles even without rows; a later group without rows draws none.
        if (group > 0 && GetFirstRow() + group * metrics.rows >= CountRows()) return;
        // Groups are set from the right edge: two of width 200 in a view of 400 end at 200 and
        // 400.
        const int end = std::min(rect.right - width * (metrics.groups - 1 - group), rect.right);
        CRect volume{std::max(end - metrics.volume, rect.left), rect.top, end, rect.top + height};
        CRect price{std::max(volume.left - metrics.gap - metrics.price, rect.left),
                    rect.top,
                    std::max(volume.left - metrics.gap, rect.left),
                    volume.bottom};
        DrawCellText(dc, words, CString(text::FillColumn), price, GetColor(color::PriceListTitle), DT_RIGHT);
        DrawCellText(dc, words, CString(text::VolumeColumn), volume, GetColor(color::PriceListTitle), DT_RIGHT);
        for (int row = 0; row < metrics.rows; ++row) {
            const int place = GetFirstRow() + group * metrics.rows + row;
            if (place >= CountRows()) return;
            price = price.Offset({0, height});
            volume = volume.Offset({0, height});
            DrawTableRow(dc, price, volume, key, GetSessions()[GetPlaceOf(place)]); // places mirror each other
        }
    }
}

void CTickPVHTableWnd::DrawTableRow(CDC& dc, const CRect& price, const CRect& volume, const CStockKey& key,
                                    const CSession& row)
{
    // A joined row stands for a range of prices, so the last price may lie in it without being
    // row.price.
    const bool isCurrent = Covers(row, GetLastPrice());
    const CFontRef& digits = GetModeFont(FontKind::Digits);
    const COLORREF usual = GetTradeColor(GetColorSet(), key, row.price);
    DrawValueCell(dc,
                  GetColorSet(),
                  digits,
                  key,
                  field::Price,
                  price,
                  {key.GetPriceString(row.price), row.price, isCurrent ? GetColor(color::CurrentPrice) : usual},
                  Marks::None);
    DrawValueCell(dc,
                  GetColorSet(),
                  digits,
                  key,
                  field::Volume,
                  volume,
                  {GetVolumeText(row.volume), 0, isCurrent ? GetColor(color::CurrentVolume) : usual},
                  Marks::None);
    AddRowTip({price.left, price.top, volume.right, volume.bottom}, row);
}
