#include "trade/reports/match/MatchReportListWnd.h"

#include "draw/ColorSet.h"
#include "resources/texts/TradeReports.h"
#include "trade/reports/match/MatchReportColor.h"
#include "ui/DC.h"

namespace
{
constexpr int kScrollWidth = 16;
constexpr int kMargin = 4;

struct ColumnInfo {
    TextId title;
    const char* widest;
    FontKind font;
    unsigned alignment;
    bool isOfEachLeg;
};
constexpr ColumnInfo kColumns[] = {
    {text::MatchAction, "查询", FontKind::Text, DT_LEFT, false},
    {text::MatchTime, "99:99:99", FontKind::Digits, DT_LEFT, false},
    {text::MatchOrderNo, "99999", FontKind::Digits, DT_LEFT, false},
    {text::MatchAccount, "9999999", FontKind::Digits, DT_RIGHT, false},
    {text::MatchEvent, "国", FontKind::Text, DT_LEFT, true},
    {text::MatchProduct, "股票名.(8888)", FontKind::Text, DT_LEFT, true},
    {text::MatchKind, "委卖(平 ROD)", FontKind::Text, DT_LEFT, true},
    {text::MatchPrice, "9999.99", FontKind::Digits, DT_RIGHT, true},
    {text::MatchQuantity, "99999999", FontKind::Digits, DT_RIGHT, true},
};

// Those that give way first in a narrow window.
const std::vector<int> kYielding = {CMatchReportListWnd::Quantity,
                                    CMatchReportListWnd::Price,
                                    CMatchReportListWnd::Kind,
                                    CMatchReportListWnd::Product,
                                    CMatchReportListWnd::Event,
                                    CMatchReportListWnd::Account};

CString GetText(const CMatchReportRec& report, int column)
{
    switch (column) {
    case CMatchReportListWnd::Query: return text::MatchQuery;
    case CMatchReportListWnd::Time: return report.timeText;
    case CMatchReportListWnd::OrderNo: return report.orderNo;
    case CMatchReportListWnd::Account: return report.account;
    case CMatchReportListWnd::Event: return report.GetEventText();
    case CMatchReportListWnd::Product: return report.name;
    case CMatchReportListWnd::Kind: return report.sideText;
    case CMatchReportListWnd::Price: return report.priceText;
    default: return report.quantityText;
    }
}

CString Identify(const CMatchReportRec& report)
{
    return Format("%d %d %s", report.time, report.isSecondLeg, report.BuildDuplicateKey());
}
} // namespace

CMatchReportListWnd::CMatchReportListWnd(const CColorSet& colors, const CModeFontSet& fonts)
    : CListGridWnd(colors), fonts_(fonts)
{
    On(kScroll, WM_VSCROLL, &CMatchReportListWnd::OnScroll);
    SetColumnResizable(false);
}

CMatchReportListWnd::~CMatchReportListWnd() = default;

bool CMatchReportListWnd::OnCreate()
{
    for (const ColumnInfo& column : kColumns)
        AddColumn({.title = column.title, .isText = column.alignment == DT_LEFT});
    return CListGridWnd::OnCreate() && scroll_.Create(*this, kScroll.value);
}

int CMatchReportListWnd::GetTextHeight() const { return fonts_.GetFont(FontKind::Text).GetHeight(); }

// New reports come in above what he reads.
void CMatchReportListWnd::ShowRows()
{
    int top = topReport_.empty() ? store_.GetCount() : 0;
    while (top < store_.GetCount() && Identify(*store_.GetAt(top)) != topReport_)
        ++top;
    FitColumns();
    ScrollTo(top < store_.GetCount() ? top : topRow_);
    Invalidate();
}

void CMatchReportListWnd::OnSize(CSize size)
{
    CListGridWnd::OnSize(size);
    ShowRows();
}

// --- Columns

int CMatchReportListWnd::MeasureColumn(int column) const
{
    const int title =
        MeasureHeaderCell(fonts_.GetFont(FontKind::Text).GetTextExtent(CString(kColumns[column].title)).cx);
    const int widest = fonts_.GetFont(kColumns[column].font).GetTextExtent(kColumns[column].widest).cx;
    return std::max(title, widest + 2 * kMargin);
}

void CMatchReportListWnd::FitColumns()
{
    std::vector<int> widths;
    for (int column = 0; column < GetColumnCount(); ++column)
        widths.push_back(column == Query && !offersQuery_ ? 0 : MeasureColumn(column));
    const int room = GetClientRect().right - (NeedsScrollBar() ? kScrollWidth : 0);
    CListGridWnd::FitColumns({.widths = std::move(widths), .yielding = kYielding, .room = room, .leading = Time});
}

// --- Rows

void CMatchReportListWnd::ScrollTo(int row)
{
    const int top = std::clamp(row, 0, std::max(store_.GetCount() - GetPage(), 0));
    if (std::exchange(topRow_, top) != top) Invalidate();
    topReport_ = top > 0 ? Identify(*store_.GetAt(top)) : CString();
    const CRect client = GetClientRect();
    scroll_.ShowWindow(NeedsScrollBar());
    scroll_.MoveWindow({client.right - kScrollWidth, client.top, client.right, client.bottom});
    scroll_.SetScrollInfo({.most = store_.GetCount() - 1, .page = GetPage(), .position = top});
}

bool CMatchReportListWnd::OnMouseWheel(Keys, int steps, CPoint)
{
    ScrollTo(topRow_ - steps * GetVisibleRowCount());
    return true;
}

void CMatchReportListWnd::OnKeyDown(Key key)
{
    switch (key.code) {
    case VK_UP: return ScrollTo(topRow_ - 1);
    case VK_DOWN: return ScrollTo(topRow_ + 1);
    case VK_PRIOR: return ScrollTo(topRow_ - GetPage());
    case VK_NEXT: return ScrollTo(topRow_ + GetPage());
    case VK_HOME: return ScrollTo(0);
    case VK_END: return ScrollTo(store_.GetCount());
    default: CListGridWnd::OnKeyDown(key);
    }
}

// --- Drawing

void CMatchReportListWnd::DrawCell(CDC& dc, int row, int column, const CRect& cell)
{
    const CColorSet& colors = GetColors();
    const CMatchReportRec* const report = GetReport(row);
    dc.FillSolidRect(cell, colors.GetColor(row % 2 == 0 ? color::EvenRow : color::EvenRow + 1));
    if (!report || (report->isSecondLeg && !kColumns[column].isOfEachLeg)) return;
    CMatchReportColor scheme;
    scheme.SetColorSetKind(colors.GetKind());
    COLORREF ink = column == Query ? colors.GetColor(color::Text) : scheme.GetCellColor(column, report->side);
    if (column == Price && (report->IsAtLimit(true) || report->IsAtLimit(false))) {
        dc.FillSolidRect(cell,
                         colors.GetColor(report->IsAtLimit(true) ? color::LimitUpGround : color::LimitDownGround));
        ink = colors.GetColor(color::LimitUpText);
    }
    const CRect room = cell.Inflate(-kMargin, 0);
    const CDCFontSelector font(dc, fonts_.GetFont(kColumns[column].font).GetFont());
    dc.SetTextColor(ink);
    dc.SetBkMode(TRANSPARENT);
    dc.DrawText(
        GetText(*report, column), room, kColumns[column].alignment | DT_VCENTER | DT_SINGLELINE | DT_END_ELLIPSIS);
    if (column != Query || row != hoverRow_) return;
    const int width = fonts_.GetFont(FontKind::Text).GetTextExtent(CString(text::MatchQuery)).cx;
    dc.FillSolidRect({room.left, cell.bottom - 2, room.left + width, cell.bottom - 1}, ink);
}

// --- The link to an account

void CMatchReportListWnd::SetHoverRow(int row)
{
    for (const int changed : {std::exchange(hoverRow_, row), row})
        InvalidateCell(changed, Query);
}

void CMatchReportListWnd::OnMouseMove(Keys keys, CPoint at)
{
    CListGridWnd::OnMouseMove(keys, at);
    const Place place = HitTestCell(at);
    SetHoverRow(place.column == Query && GetReport(place.row) ? place.row : -1);
}

std::function<void()> CMatchReportListWnd::MakeDoubleClick(CPoint at)
{
    const Place place = HitTestCell(at);
    const CMatchReportRec* const report = place.row >= 0 ? GetReport(place.row) : nullptr;
    if (place.column != Query || !report || report->isSecondLeg) return {};
    return [this, asked = *report] { NotifyParent(MRN_QUERY(asked)); };
}
