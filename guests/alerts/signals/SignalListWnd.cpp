/*
 * Shows the signals of the chosen tab as a grid in which row 0 is the newest, though the vector
 * holds the oldest first. ShowSignals takes the data manager's current vector and finds the place
 * for top_ again; ScrollTo then clamps it, and ReadRows builds rows_ for just the rows in view.
 * Cells, tips and GetRow work from rows_, so whatever changes top_ or the signals has to pass
 * through ReadRows. SetColumns rebuilds the columns from the settings, and those without a stored
 * width follow their contents.
 */
#include "alerts/signals/SignalListWnd.h"

#include "alerts/pane/NowColumns.h"
#include "alerts/signals/SignalPaneWnd.h"
#include "draw/ColorSet.h"
#include "resources/texts/Quotes.h"
#include "resources/texts/Signals.h"
#include "ui/DC.h"
#include "ui/ToolTip.h"

namespace
{
struct Column {
    int field;
    TextId title;
};
// By signalcolumn::Kind.
constexpr Column kColumns[signalcolumn::kCount] = {
    {field::Time, text::SignalTime},
    {field::Name, text::SignalSymbol},
    {field::Price, text::SignalPrice},
    {field::Change, text::SignalChange},
    {field::ChangeRatio, text::SignalRatio},
    {field::Volume, text::SignalVolume},
    {field::TotalVolume, text::SignalTotalVolume},
    {alertfield::Message, text::MessageColumn},
};
} // namespace

CSignalListWnd::CSignalListWnd(CSignalPaneWnd& pane) : CTradeGridWnd(pane), signalPane_(pane) {}
CSignalListWnd::~CSignalListWnd() = default;

// --- Columns

void CSignalListWnd::SetColumns()
{
    const CSignalModeData& settings = signalPane_.GetSignalModeData();
    const int tab = signalPane_.GetDataManager().GetTab();
    const std::vector<int>& widths = settings.GetColumnWidths(tab);
    ClearColumns();
    SetFont(pane_.GetFontRef(FontKind::Text).GetFont());
    std::vector<int> fields;
    for (const int kind : settings.GetAllFieldSort())
        fields.push_back(kColumns[kind].field);
    SetFields(fields);
    // Widths are stored for a whole tab or not at all, so at first either all columns fit
    // themselves or none does; FitColumn can add single ones later.
    fits_.assign(fields.size(), widths.empty());
    for (int position = 0; position < signalcolumn::kCount; ++position) {
        const Column& column = kColumns[settings.GetAllFieldSort()[static_cast<std::size_t>(position)]];
        AddColumn(
            {.title = column.title,
             .width = widths.empty() ? kMinWidth : std::max(widths[static_cast<std::size_t>(position)], kMinWidth),
             .isShown = settings.IsColumnShown(position, tab),
             .isText = IsNowTextField(column.field),
             .isNumber = !IsNowTextField(column.field)});
    }
    SetFixedColumnCount(signalcolumn::kFixed);
    SetLastColumnStays(true); // what the signal says
    SetFirstScrollColumn(settings.GetStartColumn(tab));
    // Measuring needs the titles and fields of the columns, so it waits until all have been added.
    for (int column = 0; column < GetColumnCount(); ++column)
        if (fits_[static_cast<std::size_t>(column)]) FitColumn(column);
}

int CSignalListWnd::MeasureColumn(int column) const
{
    int width = MeasureHeaderCell(pane_.GetFontRef(FontKind::Text).GetTextExtent(GetColumn(column).title).cx);
    // Only rows in view count, so the width found depends on where he has scrolled.
    for (const Row& row : rows_)
        width = std::max(width, MeasureCell(row, column));
    return width;
}

void CSignalListWnd::FitColumn(int column)
{
    // From here on the column also widens with its contents, even if it had a stored width.
    fits_[static_cast<std::size_t>(column)] = true;
    SetColumnWidth(column, MeasureColumn(column));
}

// None becomes narrower while he reads.
void CSignalListWnd::WidenColumns()
{
    for (int column = 0; column < GetColumnCount(); ++column) {
        if (!GetColumn(column).isShown || !fits_[static_cast<std::size_t>(column)]) continue;
        const int width = MeasureColumn(column);
        if (width > GetColumn(column).width) SetColumnWidth(column, width);
    }
}

// --- Rows

bool CSignalListWnd::ShowSignals()
{
    // Shared vectors are not changed once they are out, so the same pointer means the same
    // signals.
    const SharedSignals before = std::exchange(signals_, signalPane_.GetDataManager().GetItems());
    if (before == signals_) return false;
    if (top_ > 0) {
        // The signal on top keeps its place: with 10 signals and top_ 2 it has index 7, and after
        // 3 newer ones it is found at row 5. If it is gone, the view returns to the newest.
        const SignalPtr& read = (*before)[before->size() - 1 - static_cast<std::size_t>(top_)];
        const auto kept = std::find(signals_->rbegin(), signals_->rend(), read);
        top_ = kept == signals_->rend() ? 0 : static_cast<int>(kept - signals_->rbegin());
    }
    ScrollTo(top_);
    return true;
}

void CSignalListWnd::ScrollTo(int row)
{
    // The last page stays full: 30 signals and 10 visible rows allow 20 at most. Counting at least
    // one visible row keeps top_ on a signal while the window has no height.
    top_ = std::clamp(row, 0, std::max(GetSignalCount() - std::max(GetVisibleRowCount(), 1), 0));
    ForgetHovered();
    ReadRows();
    WidenColumns();
    Invalidate();
}

void CSignalListWnd::ReadRows()
{
    rows_.clear();
    const int end = std::min(top_ + GetVisibleRowCount(), GetSignalCount());
    for (int place = top_; place < end; ++place) {
        const SignalPtr& signal = (*signals_)[signals_->size() - 1 - static_cast<std::size_t>(place)];
        rows_.push_back({maker_.Make(*signal), signal});
    }
    maker_.LoadQuotes();
}

void CSignalListWnd::RefreshSymbols()
{
    maker_.Forget();
    ReadRows();
    Invalidate();
}

// The pointer lasts until the next ReadRows, which refills rows_.
const CTradeRow* CSignalListWnd::GetRow(int row) const
{
    return row >= 0 && row < std::ssize(rows_) ? &rows_[static_cast<std::size_t>(row)] : nullptr;
}

// --- Cells

CString CSignalListWnd::GetText(const CTradeRow& row, int column) const
{
    if (GetField(column) != alertfield::Message) return CTradeGridWnd::GetText(row, column);
    // The cast holds for rows that come from GetRow, since the elements of rows_ are of type Row.
    return signalPane_.GetDataManager().GetCaption(*static_cast<const Row&>(row).signal);
}

NowCell CSignalListWnd::GetCell(const CTradeRow& row, int column) const
{
    if (GetField(column) != alertfield::Message) return CTradeGridWnd::GetCell(row, column);
    const CSignalItem& signal = *static_cast<const Row&>(row).signal;
    return {.text = GetText(row, column),
            .look = {.ink = GetColors().GetColor(GetSignalColor(signal.list))},
            .isText = true};
}

CString CSignalListWnd::GetCellText(int row, int column) const
{
    const CTradeRow* const shown = GetRow(row);
    return shown ? GetText(*shown, column) : CString();
}

void CSignalListWnd::DrawBackground(CDC& dc, const CRect& clip)
{
    CListGridWnd::DrawBackground(dc, clip);
    // Stripes go by the place in view, so they stay still while signals scroll through them.
    for (int row = 1; row < std::ssize(rows_); row += 2)
        dc.FillSolidRect(Intersect(clip, GetRowRect(row)), GetColors().GetColor(color::EvenRow));
}

std::optional<ToolTip> CSignalListWnd::OnToolHitTest(CPoint at)
{
    const Place place = HitTestCell(at);
    if (!GetRow(place.row) || place.column < 0) return {};
    std::vector<CString> lines;
    // The tip repeats the whole row, including shown columns that are scrolled out of sight.
    for (int column = 0; column < GetColumnCount(); ++column)
        if (GetColumn(column).isShown)
            lines.push_back(GetColumn(column).title + " :  " + GetCellText(place.row, column));
    return ToolTip{GetCellRect(place.row, place.column), Join(lines, "\n")};
}
