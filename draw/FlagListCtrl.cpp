#include "draw/FlagListCtrl.h"

#include "draw/ColorTexts.h"

class CFlagListCtrl::Item : public CXTPReportRecordItem
{
public:
    explicit Item(CFlagListCtrl& list) : list_(list) {}

    void Draw(CDC& dc, const ReportCell& cell, const ReportMetrics& metrics) override
    {
        constexpr int kArrowWidth = 16;
        if (!list_.IsColumnFlagged(cell.GetItemIndex())) return CXTPReportRecordItem::Draw(dc, cell, metrics);
        const CXTPReportPaintManager& painter = list_.GetPaintManager();
        const CRect arrow{cell.rect.right - kArrowWidth, cell.rect.top, cell.rect.right, cell.rect.bottom};
        DrawSwatch(
            dc, {cell.rect.left + 4, arrow.top + 3, arrow.left, arrow.bottom - 3}, list_.ParseValue(GetCaption()));
        painter.DrawArrow(dc, arrow, CXTPReportPaintManager::Arrow::Down, painter.colors.text);
    }
    void OnClick(const ReportCell& cell) override { list_.OpenColorPopup(cell.row, cell.GetItemIndex()); }

private:
    CFlagListCtrl& list_;
};

CFlagListCtrl::CFlagListCtrl()
{
    On(CPN_SELENDOK, &CFlagListCtrl::OnColorChosen);
    On(CPN_SELENDCANCEL, &CFlagListCtrl::OnDismissed);
}

void CFlagListCtrl::InsertColumn(const CString& title, int width, unsigned alignment)
{
    CXTPReportColumn& column = GetColumns().Add(GetColumns().GetCount(), title, width);
    column.alignment = alignment;
    column.isSortable = false;
    for (const CXTPReportRecords::Ptr& record : GetRecords().GetAll())
        record->AddItem<Item>(*this);
    Populate();
}

bool CFlagListCtrl::SetColumnFlag(int column)
{
    if (!GetColumns().Find(column)) return false;
    flagged_.insert(column);
    RedrawControl();
    return true;
}

bool CFlagListCtrl::SetPopupColors(std::vector<COLORREF> palette, COLORREF standard)
{
    if (palette.empty()) return false;
    offer_ = {.palette = std::move(palette), .standard = standard};
    return true;
}

int CFlagListCtrl::InsertItem(const CString& text)
{
    CXTPReportRecord& record = GetRecords().Add(std::make_shared<CXTPReportRecord>());
    for (int column = 0; column < GetColumns().GetCount(); ++column)
        record.AddItem<Item>(*this).SetCaption(column == 0 ? text : CString());
    Populate();
    return GetRowCount() - 1;
}

void CFlagListCtrl::DeleteAllItems()
{
    GetRecords().RemoveAll();
    ResetCells();
    Populate();
}

CXTPReportRecordItem* CFlagListCtrl::FindItem(int row, int column) const
{
    return GetRowRecord(row) ? GetRowRecord(row)->GetItem(column) : nullptr;
}

void CFlagListCtrl::SetItemText(int row, int column, const CString& text)
{
    if (CXTPReportRecordItem* const item = FindItem(row, column)) item->SetCaption(text);
    RedrawRow(row);
}

CString CFlagListCtrl::GetItemText(int row, int column) const
{
    const CXTPReportRecordItem* const item = FindItem(row, column);
    return item ? item->GetCaption() : CString();
}

bool CFlagListCtrl::SetItemNumber(int row, int column, COLORREF color)
{
    if (!IsColumnFlagged(column) || !FindItem(row, column)) return false;
    SetItemText(row, column, FormatValue(color));
    return true;
}

std::optional<COLORREF> CFlagListCtrl::GetItemNumber(int row, int column) const
{
    const CString text = IsColumnFlagged(column) ? GetItemText(row, column) : CString();
    return text.empty() || ParseValue(text) == kWhiteOrBlack ? std::nullopt : std::optional(ParseValue(text));
}

CString CFlagListCtrl::FormatValue(COLORREF color) const { return ColorToHexText(color); }

COLORREF CFlagListCtrl::ParseValue(const CString& text) const { return HexTextToColor(text); }

void CFlagListCtrl::ResetCells()
{
    editCell_.reset();
    SetFocusedRow(-1);
}

void CFlagListCtrl::OpenColorPopup(int row, int column)
{
    std::optional<ColorOffer> offer = IsColumnFlagged(column) ? GetPopupColors(row, column) : std::nullopt;
    if (!offer) return;
    offer->current = ParseValue(GetItemText(row, column));
    if (CMyXTColorPopup::Show(GetCell(row, column).rect.Offset(ClientToScreen({})), *this, *offer))
        editCell_ = {row, column};
}

void CFlagListCtrl::OnColorChosen(COLORREF color)
{
    const WndPtr<CWnd> self(this);
    if (editCell_ && SetItemNumber(editCell_->row, editCell_->column, color)) NotifyParent(FLN_COLORCHOSEN());
    if (self) editCell_.reset();
}
