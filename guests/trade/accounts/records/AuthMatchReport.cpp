/*
 * Paints the headers of the account grids, scrolls them by key and decides what their number cells
 * say. The grid's constructor installs the paint manager, which also turns off the look of a
 * selection. A number cell shows the caption set on it, or else formats its value; a quote cell
 * refreshes both value and caption through the function it was given.
 */
#include "trade/accounts/records/AuthMatchReport.h"

#include "kyTrade/OrderUtil.h"
#include "ui/DC.h"

namespace
{
const RuntimeClass<CAuthMatchReportCtrl> record;
constexpr COLORREF kHeaderTop = RGB(0xF1, 0xF2, 0xF2), kHeaderBottom = RGB(0xF4, 0xF7, 0xDE);
} // namespace

CKyroReportPaintManager::CKyroReportPaintManager()
{
    showsSelection = false;
    colors.header = kHeaderBottom;
}

// From one color to the other. As everywhere, the mark stands above the title, which keeps its room.
void CKyroReportPaintManager::DrawColumn(CDC& dc, const CXTPReportColumn& column, const CRect& rect,
                                         int sortOrder) const
{
    constexpr int kMargin = 4, kMarkHeight = 5;
    dc.GradientFill(rect, kHeaderTop, kHeaderBottom, Gradient::Vertical);
    dc.FillSolidRect({rect.left, rect.bottom - 1, rect.right, rect.bottom}, colors.border);
    dc.FillSolidRect({rect.right - 1, rect.top, rect.right, rect.bottom}, colors.border);
    CRect title = rect.Inflate(-kMargin, 0);
    if (sortOrder != 0) {
        const CRect mark{rect.left, rect.top, rect.right, rect.top + kMarkHeight};
        DrawArrow(dc, mark, sortOrder > 0 ? Arrow::Up : Arrow::Down, colors.accent);
        // The title starts on the last pixel row of the mark. With a header from 0 to 20 the mark
        // ends at 5 and the title runs from 4 to 20, so its centre moves from 10 to 12.
        title.top = mark.bottom - 1;
    }
    const CDCFontSelector font(dc, captionFont);
    dc.SetTextColor(colors.headerText);
    dc.DrawText(column.caption, title, DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX | DT_END_ELLIPSIS | column.alignment);
}

CAuthMatchReportCtrl::CAuthMatchReportCtrl() { SetPaintManager(std::make_shared<CKyroReportPaintManager>()); }

// No row has the focus, so all of them move the rows themselves.
void CAuthMatchReportCtrl::OnKeyDown(Key key)
{
    // Only the lower bound is held here. Down, Next and End pass on rows that may lie past the
    // end, so the upper bound rests with SetTopRow.
    const int page = GetPageRowCount(), top = GetTopRow();
    switch (key.code) {
    case VK_UP: return SetTopRow(std::max(top - 1, 0));
    case VK_DOWN: return SetTopRow(top + 1);
    case VK_PRIOR: return SetTopRow(std::max(top - page, 0));
    case VK_NEXT: return SetTopRow(top + page);
    case VK_HOME: return SetTopRow(0);
    case VK_END: return SetTopRow(GetRowCount());
    default: CRevUvezudAzev::OnKeyDown(key);
    }
}

CAuthMatchReportRecordItemNumber::CAuthMatchReportRecordItemNumber(double value, Zero zero, CString suffix,
                                                                   int decimals)
    : CXTPReportRecordItemNumber(value), zero_(zero), suffix_(std::move(suffix)), decimals_(decimals)
{
    isEditable = false;
}

CString CAuthMatchReportRecordItemNumber::GetCaption() const
{
    // A set caption goes before the hidden zero, so a cell of value 0 can still carry a text.
    if (!caption_.empty()) return caption_;
    if (zero_ == Zero::Hidden && GetValue() == 0) return {};
    return COrderUtil::ConvertNumber(GetValue(), decimals_) + suffix_;
}

CAuthMatchReportRecordItemQuote::CAuthMatchReportRecordItemQuote(Read read)
    : CAuthMatchReportRecordItemNumber(0, Zero::Hidden), read_(std::move(read))
{
    // Reads once at construction, so the cell has a value before the first call from outside.
    Follow();
}

void CAuthMatchReportRecordItemQuote::Follow()
{
    const auto [value, text] = read_();
    SetValue(value);
    SetCaption(text);
}
