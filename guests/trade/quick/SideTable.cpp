/*
 * Draws small tables whose shape is fixed once: the constructor creates all columns and rows, with
 * kNoText in each cell for a value. Afterwards SetValue only replaces texts and redraws the row
 * concerned. Colors are not stored: an item derives its own from its kind and, for a gain, from
 * the text it shows. OnSize divides the width anew each time.
 */
#include "trade/quick/SideTable.h"

#include "core/Missing.h"
#include "kyTrade/TradeColor.h"
#include "ui/ClickAside.h"
#include "ui/DC.h"

namespace
{
constexpr COLORREF kTop = RGB(221, 236, 254), kBottom = RGB(129, 169, 226);
constexpr int kBorder = 2;
} // namespace

CCustomRecordItem5::CCustomRecordItem5(CString text, Kind kind, bool isLarge)
    : CXTPReportRecordItemText(std::move(text)), kind_(kind), isLarge_(isLarge)
{
    isEditable = false;
}

void CCustomRecordItem5::GetItemMetrics(const ReportCell&, ReportMetrics& metrics)
{
    using enum ColorIndexVaz;
    // The sign is read back from the shown text, so whoever writes a gain has nothing else to set.
    // For other kinds it is 0, and neither comparison below gives them a color.
    const double gain = kind_ == Kind::Gain ? ToDouble(GetValue()) : 0;
    const bool isRed = kind_ == Kind::Buy || gain > 0, isGreen = kind_ == Kind::Sell || gain < 0;
    metrics.color = GetColor(isRed ? QuotePriceUp : isGreen ? QuotePriceDown : LabelText);
    metrics.isBold = isLarge_;
    metrics.alignment = DT_CENTER;
}

void CCustomRecordItem5::Draw(CDC& dc, const ReportCell& cell, const ReportMetrics& metrics)
{
    // The ground goes first, as the base draws the text over it.
    if (kind_ == Kind::Caption) dc.GradientFill(cell.rect, kTop, kBottom, Gradient::Vertical);
    CXTPReportRecordItemText::Draw(dc, cell, metrics);
}

CSideTable::CSideTable(std::vector<Column> columns, std::vector<Row> rows) : columns_(static_cast<int>(columns.size()))
{
    using Kind = CCustomRecordItem5::Kind;
    On(WM_CLICKEDASIDE, &CSideTable::OnClickedAside);
    bool hasTitles = false;
    for (int index = 0; index < columns_; ++index) {
        const TextId title = columns[index].title;
        CXTPReportColumn& column = GetColumns().Add(index, title.value ? CString(title) : CString(), 40);
        column.alignment = DT_CENTER;
        column.isSortable = column.isSizable = false;
        // A single title is enough for a header; columns without one then have an empty heading.
        hasTitles |= title.value != 0;
    }
    for (const Row& row : rows) {
        CXTPReportRecord& record = GetRecords().Add(std::make_shared<CXTPReportRecord>());
        record.AddItem<CCustomRecordItem5>(row.caption, Kind::Caption, row.isLarge);
        // From 1, since the caption has just become cell 0. The kind of a row, where it has one,
        // goes before that of the column.
        for (int index = 1; index < columns_; ++index)
            record.AddItem<CCustomRecordItem5>(kNoText, row.kind.value_or(columns[index].kind), row.isLarge);
    }
    GetPaintManager().showsSelection = false;
    SetOptions({.showsHeader = hasTitles, .showsScrollBars = false});
}

bool CSideTable::Create(CWnd& parent, int id) { return CRevUvezudAzev::Create(parent, id); }

void CSideTable::SetValue(int row, int column, const CString& text)
{
    const CXTPReportRecord* const record = GetRecords().GetAt(row);
    auto* const item = record ? record->GetItem<CCustomRecordItem5>(column) : nullptr;
    // A row or column that does not exist is passed over, and an unchanged text costs no
    // redrawing, so panels may write the same values again and again.
    if (!item || item->GetValue() == text) return;
    item->SetValue(text);
    RedrawRow(row);
}

void CSideTable::ClearValues()
{
    for (int row = 0; row < GetRecords().GetCount(); ++row)
        for (int column = 1; column < columns_; ++column)
            SetValue(row, column, kNoText);
}

int CSideTable::GetBestHeight() const
{
    const CXTPReportPaintManager& painter = GetPaintManager();
    // The header counts only where the constructor has found a title; kBorder is the same
    // allowance that OnSize takes off the width.
    return GetRecords().GetCount() * painter.GetRowHeight() +
           (GetOptions().showsHeader ? painter.GetHeaderHeight() : 0) + kBorder;
}

void CSideTable::OnSize(CSize size)
{
    // Captions have what they need; where there are many columns, the last one has prices.
    constexpr int kMargins = 10, kMany = 4;
    int captions = 0, left = size.cx - kBorder;
    for (int row = 0; row < GetRecords().GetCount(); ++row)
        captions =
            std::max(captions, GetTextExtent(GetPaintManager().GetTextFont(), GetCellText(row, 0)).cx + kMargins);
    // With 300 left beside the captions, two columns give the only value all 300. Four columns
    // give 300 * 9 / 30 = 90 to each of the first two values, and the last takes the remaining
    // 120, with whatever the division has dropped.
    const int each = (left - captions) * (columns_ < kMany ? 10 : 9) / ((columns_ - 1) * 10);
    left -= GetColumns().Find(0)->width = captions;
    for (int index = 1; index < columns_; ++index)
        left -= GetColumns().Find(index)->width = index < columns_ - 1 ? each : left;
    // The base comes last, so that it finds the new widths.
    CRevUvezudAzev::OnSize(size);
}
