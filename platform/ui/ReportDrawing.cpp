/*
 * Paints the report into its window and settles how each cell looks. OnPaint lets OnDraw lay down
 * the ground, then the rows, header, footer and refusal, so that what comes later lies on top, and
 * then notes the picture. Rows and cells come from lines_, places_ and inner_, which the layout
 * must have filled before. GetMetrics decides text and colours for drawing and for GetCellText
 * alike, so the program reads the text that the user sees.
 */
#include "ui/ControlColors.h"
#include "ui/DC.h"
#include "ui/ReportControl.h"
#include "ui/Topmost.h"

void CXTPReportControl::SetBarColors()
{
    const ReportColors& colors = painter_->colors;
    for (CScrollBar* const bar : {&vertical_, &horizontal_})
        SetControlColors(*bar, {.ground = colors.band, .text = colors.grey, .border = colors.border});
}

// Later steps win: default colours, then the record, then the item's own colours, then the item's
// GetItemMetrics, and last the grey of a removed record. The cell must have an item. Some callers
// drop the result and want only OnBeforeDraw, which readies the item for this row.
ReportMetrics CXTPReportControl::GetMetrics(const ReportCell& cell)
{
    OnBeforeDraw(cell);
    CXTPReportRecordItem& item = *cell.item;
    const ReportColors& colors = painter_->colors;
    ReportMetrics metrics{.text = item.GetCaption(),
                          .color = !item.isEnabled ? colors.grey
                                   : item.isLink   ? colors.link
                                                   : colors.text,
                          .alignment = cell.column->alignment};
    // A record may color its item here, so what the item holds is read afterwards.
    cell.record->GetItemMetrics(cell, metrics);
    if (item.textColor) metrics.color = *item.textColor;
    if (item.backgroundColor) metrics.background = item.backgroundColor;
    // Bold is only added here: an item that is not bold leaves a bold record as it is.
    metrics.isBold |= item.isBold;
    item.GetItemMetrics(cell, metrics);
    if (cell.record->IsRemoved()) metrics.color = colors.grey;
    return metrics;
}

CString CXTPReportControl::GetCellText(int row, int itemIndex)
{
    const ReportCell cell = GetCell(row, itemIndex);
    return cell.item ? GetMetrics(cell).text : CString();
}

void CXTPReportControl::OnPaint()
{
    CPaintDC dc(*this);
    dc.SetBkMode(TRANSPARENT);
    OnDraw(dc);
    // Noted after drawing, so that later questions about what he has seen are answered from what
    // was really painted.
    NotePicture();
}

void CXTPReportControl::OnDraw(CDC& dc)
{
    const ReportColors& colors = painter_->colors;
    const CRect clip = dc.GetClipBox();
    // A last row from 190 to 210 that is cut at 200 ends at 200, and the ground begins there.
    // Without rows it begins at 0.
    const int end = lines_.empty() ? 0 : std::min(lines_.back().bottom, lines_.back().cutAt);
    CRect rest = GetClientRect();
    dc.FillSolidRect({inner_.right, rest.top, rest.right, rest.bottom}, colors.band);
    rest.top = end;
    dc.FillSolidRect(rest, colors.ground);
    dc.FrameRect(GetClientRect(), CBrush{colors.border});

    const CDCClipSelector inside(dc, inner_);
    // Goes through a copy, as drawing calls OnBeforeDraw and the items, which may lay out the rows
    // anew. The check against GetRowCount leaves out lines whose rows have gone by then.
    for (const Line& line : std::vector(lines_)) {
        if (line.bottom > clip.top && line.top < clip.bottom && line.row < GetRowCount()) DrawRow(dc, line, clip);
    }
    if (GetRowCount() == 0) {
        const CRect area = GetReportRect();
        const CRect room{area.left, area.top, area.right, area.top + 2 * painter_->GetRowHeight()};
        painter_->DrawItemCaption(
            dc, room, {.text = painter_->noItemsText, .color = colors.grey, .alignment = DT_CENTER});
    }
    if (options_.showsHeader && dc.RectVisible(GetHeaderRect())) DrawHeader(dc);
    if (options_.showsFooter) DrawFooter(dc);
    if (!GetRefusalRect().IsEmpty()) DrawRefusal(dc);
}

void CXTPReportControl::DrawHeader(CDC& dc) const
{
    const CRect header = GetHeaderRect();
    const int middle = header.top + painter_->GetHeaderHeight();
    painter_->DrawTitle(dc, {}, header.Inflate(1, 0), DT_LEFT);
    // A column without a group takes the full height of the header, one with a group only the part
    // below the middle. The group's title is drawn once, at the first column of its run: captions
    // A, A, B give a title over the first two and another over the third.
    for (auto place = places_.begin(); place != places_.end(); ++place) {
        const CXTPReportColumn& column = *place->column;
        const CString& group = column.groupCaption;
        const int order = column.itemIndex == sortItem_ ? sortOrder_ : 0;
        painter_->DrawColumn(
            dc, column, {place->left, group.empty() ? header.top : middle, place->right, header.bottom}, order);
        // The test for the first column must come before place[-1] is read.
        if (group.empty() || (place != places_.begin() && place[-1].column->groupCaption == group)) continue;
        const auto end =
            std::find_if(place, places_.end(), [&](const Place& each) { return each.column->groupCaption != group; });
        painter_->DrawTitle(dc, group, {place->left, header.top, end[-1].right, middle}, DT_CENTER);
    }
}

void CXTPReportControl::DrawFooter(CDC& dc) const
{
    const int top = GetReportRect().bottom;
    painter_->DrawTitle(dc, {}, {inner_.left, top, inner_.right + 1, inner_.bottom + 1}, DT_LEFT);
    for (const auto& [column, left, right] : places_)
        painter_->DrawTitle(dc, column->footer, {left, top, right, inner_.bottom + 1}, column->alignment);
    // Drawn last, else the titles would cover this line.
    dc.FillSolidRect({inner_.left, top, inner_.right, top + 1}, painter_->colors.border);
}

void CXTPReportControl::DrawRow(CDC& dc, const Line& line, const CRect& clip)
{
    using Arrow = CXTPReportPaintManager::Arrow;
    const ReportColors& colors = painter_->colors;
    const CRect rect{inner_.left, line.top, inner_.right, line.bottom};
    std::optional<CDCClipSelector> cut;
    // A row from 190 to 210 that is cut at 200 shows its upper 10 pixels, and the pinned rows
    // below stay free of it.
    if (line.bottom > line.cutAt) cut.emplace(dc, CRect{rect.left, rect.top, rect.right, line.cutAt});

    const CXTPReportRecord* const record = GetRowRecord(line.row);
    const bool isSelected = painter_->showsSelection && selected_.contains(line.row);
    const COLORREF selection = HoldsFocus(*this) ? colors.selection : colors.leftSelection;
    // The record's own colour goes before the painter's, and a selection covers both. The row of a
    // group has no record and looks like the header.
    const COLORREF ground =
        record ? record->GetRowColor(*this, line.row).value_or(painter_->GetRowColor(line.row)) : colors.header;
    dc.FillSolidRect(rect, isSelected ? selection : ground);
    const CRect branch = GetBranchRect(line.row);
    // IsExpanded is read without a check, so GetBranchRect must be empty for a row that has no
    // branch.
    if (!branch.IsEmpty())
        painter_->DrawArrow(dc, branch, *IsExpanded(line.row) ? Arrow::Down : Arrow::Right, colors.grey);
    if (painter_->showsGrid) dc.FillSolidRect({rect.left, rect.bottom - 1, rect.right, rect.bottom}, colors.grid);
    if (!record) {
        const ReportMetrics title{.text = rows_[line.row].group, .color = colors.headerText, .isBold = true};
        painter_->DrawItemCaption(dc, {branch.right, rect.top, rect.right, rect.bottom}, title);
        return;
    }

    // The preview takes the lowest part of the row, and the lines between the columns end above
    // it.
    const int endOfCells = rect.bottom - GetPreviewHeight(line.row);
    const ReportMetrics preview{.text = record->preview, .color = colors.grey};
    if (record->hasPreview)
        painter_->DrawItemCaption(dc, {rect.left + 12, endOfCells, rect.right, rect.bottom}, preview);
    const bool hasFocus = painter_->showsSelection && line.row == focusedRow_ && HasFocus();
    for (const Place& place : places_) {
        if (place.right <= clip.left || place.left >= std::min(clip.right, inner_.right)) continue;
        ReportCell cell = MakeCell(line.row, place, rect);
        // Only the cell under the mouse gets a point, by which its item can tell that it is meant.
        if (hover_ && cell.rect.Contains(*hover_)) cell.point = hover_;
        if (painter_->showsGrid) dc.FillSolidRect({place.right - 1, rect.top, place.right, endOfCells}, colors.grid);
        if (!cell.item) continue;
        // Must come before the item is measured or drawn: in virtual mode one record serves all
        // rows, and OnBeforeDraw can fill it for this one.
        const ReportMetrics metrics = GetMetrics(cell);
        if (metrics.background) dc.FillSolidRect(cell.rect, *metrics.background);
        std::optional<CDCClipSelector> narrow; // a text keeps to its room by itself
        if (cell.item->GetExtraWidth(cell) > cell.rect.Width()) narrow.emplace(dc, cell.rect);
        cell.item->Draw(dc, cell, metrics);
        if (hasFocus && cell.GetItemIndex() == focusedItem_) dc.FrameRect(cell.rect, CBrush{colors.accent});
    }
}

// Behind the last cell, or before its own: the buttons of other rows stay free. Only a long one lies on these.
CRect CXTPReportControl::GetRefusalRect() const
{
    // The rectangle is empty while the cell is out of sight, so the refusal is not drawn then,
    // though its text is kept.
    const CRect& cell = refused_.rect;
    if (refusal_.empty() || cell.IsEmpty()) return {};
    const int width = std::min(painter_->MeasureCaption({.text = refusal_}), inner_.Width());
    const int height = painter_->GetRowHeight();
    // With room from 0 to 400, the last column ending at 300 and a width of 120, the right side
    // fails as 420 is too far. A cell that begins at 200 then has the box before it, from 80 to
    // 200.
    for (const int left : {places_.back().right, cell.left - width})
        if (left >= inner_.left && left + width <= inner_.right) return {left, cell.top, left + width, cell.bottom};
    // Neither side has room: the box goes below the cell, or above it at the lower end, and is
    // moved left as far as it must be to fit.
    const int left = std::max(inner_.left, std::min(cell.left, inner_.right - width));
    const int top = std::max(inner_.top, cell.bottom + height <= inner_.bottom ? cell.bottom : cell.top - height);
    return {left, top, left + width, top + height};
}

void CXTPReportControl::DrawRefusal(CDC& dc)
{
    // These colours are fixed, and so is the black text: the painter's own text colour need not be
    // readable on this ground.
    constexpr COLORREF kGround = RGB(255, 244, 214), kEdge = RGB(210, 75, 69);
    const CRect box = GetRefusalRect();
    dc.FrameRect(refused_.rect, CBrush{kEdge});
    dc.FillSolidRect(box, kGround);
    dc.FrameRect(box, CBrush{kEdge});
    painter_->DrawItemCaption(dc, box, {.text = refusal_, .color = RGB(0, 0, 0)});
}
