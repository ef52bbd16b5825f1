/*
 * Keeps scrolling rows, their scroll bar and a column of buttons in step. Derived views supply the
 * row counts, while the bar itself holds the first visible row, so UpdateRows has to run whenever
 * the rows or their room change. Scrolling by the customer goes through OnVScroll instead, which
 * also calls OnScrolled. CCenteredRowsWnd builds on that difference: while its flag is set,
 * updates aim at GetCentralRow, and a scroll by the customer clears the flag.
 */
#include "tick/rows/TickRowsWnd.h"

#include "RvProxy/Fields.h"
#include "draw/ColorSet.h"
#include "draw/Scrolling.h"
#include "kyStock/StockKey.h"
#include "kyUtil/ExchAuth.h"
#include "resources/pictures/Strips.h"
#include "resources/texts/Dayviews.h"

#include <algorithm>

namespace
{
constexpr int kLeastBar = 20;
constexpr int kKeepCenteredImage = 8;
} // namespace

CTickRowsWnd::CTickRowsWnd()
{
    using Me = CTickRowsWnd;
    On(kScrollBar, WM_VSCROLL, &Me::OnVScroll);
    On(WM_VSCROLL, &Me::OnVScroll);
}

bool CTickRowsWnd::OnCreate()
{
    return CTickChildWnd::OnCreate() && scrollBar_.Create(*this, kScrollBar.value, GetColorSet().GetKind());
}

void CTickRowsWnd::OnShowView(bool shown)
{
    if (shown) OnSymbolChanged();
}

void CTickRowsWnd::OnColorSetChanged()
{
    scrollBar_.ColorSetChange(GetColorSet().GetKind());
    for (CKYIconButton* const button : buttons_)
        button->ColorSetChange(GetColorSet().GetKind());
    PlaceLink();
    Invalidate();
}

CString CTickRowsWnd::GetDataNotice(const CStockKey& key) const
{
    // Outside trading time the notice is empty and the base is not asked.
    return CExchAuthUtil::IsInTradingTime(key.GetField(field::State)) ? CTickChildWnd::GetDataNotice(key) : CString();
}

CRect CTickRowsWnd::GetRowsRect() const
{
    const CRect client = GetClientRect();
    const int column = scrolls_ || !buttons_.empty() ? kScrollColumn : 0;
    return {2, 1, client.right - column - 2, client.bottom - 1};
}

void CTickRowsWnd::LayoutControls()
{
    const CRect client = GetClientRect();
    const int left = client.right - kScrollColumn;
    int end = client.bottom;
    for (CKYIconButton* const button : buttons_) {
        // All buttons are equally high and end moves only past those shown, so once one lacks room
        // the later ones are hidden too.
        const bool hasRoom = end - client.top >= kScrollColumn;
        button->MoveWindow({left, end - kScrollColumn, client.right, end});
        button->ShowWindow(hasRoom);
        if (hasRoom) end -= kScrollColumn;
    }
    scrollBar_.MoveWindow({left, client.top, client.right, std::max(end, client.top)});
    scrollBar_.ShowWindow(scrolls_ && end - client.top >= kLeastBar && !GetColorSet().IsMainFrameStyle2());
}

void CTickRowsWnd::OnSize(CSize)
{
    LayoutControls();
    UpdateRows();
}

void CTickRowsWnd::UpdateRows(Scroll scroll)
{
    const int rows = CountRows(), page = std::max(CountVisibleRows(), 1);
    if (std::exchange(scrolls_, page < rows) != scrolls_) LayoutControls();
    // With 50 rows, a page of 10 and central row 48, wanted is 43; the clamp makes it 40, the last
    // position that still fills the page.
    const int wanted = scroll == Scroll::Center ? GetCentralRow() - page / 2 : GetFirstRow();
    const int first = std::clamp(wanted, 0, std::max(rows - page, 0));
    const SCROLLINFO info = page < rows ? SCROLLINFO{.most = rows - 1, .page = page, .position = first} : SCROLLINFO{};
    if (info != scrollBar_.GetScrollInfo()) scrollBar_.SetScrollInfo(info);
    PlaceLink();
    Invalidate();
}

void CTickRowsWnd::OnVScroll(ScrollCode code, int position)
{
    const SCROLLINFO& info = scrollBar_.GetScrollInfo();
    const int wanted = info.page > 0 ? GetScrolledPosition(info, code, position) : 0;
    if (wanted == info.position) return;
    scrollBar_.SetScrollPos(wanted);
    // UpdateRows moves the position without this call, so centering a row does not switch
    // centering off.
    OnScrolled();
    Invalidate();
}

void CTickRowsWnd::OnKeyDown(Key key)
{
    if (const std::optional<ScrollCode> code = GetScrollCode(key)) OnVScroll(*code, 0);
}

// --- With a row in the middle

CCenteredRowsWnd::CCenteredRowsWnd()
{
    On(kKeepCentered, [this] {
        SetCentered(!isCentered_);
        // Switching on centers at once; switching off keeps the present first row.
        UpdateCenteredRows();
    });
}

bool CCenteredRowsWnd::OnCreate()
{
    if (!CTickRowsWnd::OnCreate() || !button_.Create(*this, kKeepCentered.value)) return false;
    button_.SetBitmap(bitmap::ViewButtons, kKeepCenteredImage);
    button_.SetToolTip(text::KeepCenteredTip);
    button_.SetState(isCentered_);
    AddButton(button_);
    // Comes after AddButton, so that the new button gets the color set as well.
    OnColorSetChanged();
    return true;
}

void CCenteredRowsWnd::SetCentered(bool centered)
{
    isCentered_ = centered;
    button_.SetState(centered);
}
