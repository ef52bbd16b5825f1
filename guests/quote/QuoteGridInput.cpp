/*
 * Turns places of the mouse into symbols, menus, orders and tips. FindLink decides whether a cell
 * names a symbol and where its text lies, and HitTestLink narrows that to the text itself; most
 * handlers start from one of them. SetHover keeps what the mouse rests on, and the drawing code
 * reads it for the underline, the lit header and the line under the row. Clicks call the owner,
 * which may end the grid, so nothing of the grid may be touched after such a call without a check.
 */
#include "quote/QuoteGridWnd.h"

#include "draw/ColorSet.h"
#include "draw/Fonts.h"
#include "draw/QuoteCell.h"
#include "draw/SymbolStates.h"
#include "frame/Clicks.h"
#include "kyZelkSymbolAlertMgr/SymbolAlertMgr.h"
#include "panes/QuickOrder.h"
#include "quote/QuoteColumns.h"
#include "quote/QuoteFieldEngine.h"
#include "resources/texts/Quotes.h"
#include "ui/ToolTip.h"

namespace
{
CString GetQuoteSummary(const CStockKey& key)
{
    constexpr std::pair<TextId, int> kLines[] = {
        {text::TipCode, field::ID},
        {text::TipName, field::Name},
        {text::TipDate, field::TradingDate},
        {text::TipTime, field::Time},
        {text::TipPrice, field::Price},
        {text::TipChange, field::Change},
        {text::TipChangePercent, field::ChangeRatio},
        {text::TipHigh, field::High},
        {text::TipLow, field::Low},
        {text::TipState, field::State},
    };
    std::vector<CString> lines;
    for (const auto& [label, shown] : kLines) {
        const CString value = CalcFieldValue({key}, shown).text;
        // Only the state is left out when it has no text; the other lines stay, so the tip keeps
        // its shape when values are missing.
        if (shown != field::State || value != kNoText) lines.push_back(Format("%s ： %s", CString(label), value));
    }
    return Join(lines, "\n");
}
} // namespace

// --- Symbols that can be clicked

std::optional<CQuoteGridWnd::Link> CQuoteGridWnd::FindLink(Place place) const
{
    const int shown = GetColumnField(place.column);
    // The row's own symbol is a link only in the columns that do not scroll. The same field
    // further right is plain text.
    const bool isOwn = IsSymbolNameField(shown) && place.column < ::GetFixedColumnCount(title_);
    const CQuoteFieldItem* const item = isOwn || shown == field::Underlying ? GetItemOfLine(place.row) : nullptr;
    const QuoteFieldCell* const cell = item ? FindCell(*item, place.column) : nullptr;
    if (!cell || cell->text == kNoText) return {};

    CRect text = GetCellRoom(place.row, place.column);
    text.left += GetBadgeRect(*item, shown, text).Width();
    // Measured without marks and cut at the room, so the link never reaches into the next column.
    text.right = std::min(text.right, text.left + MeasureQuoteCell(GetFontOfField(shown), shown, cell->text, false));
    // A fixed column leads to the row's own symbol, an underlying column to the spot ID of its
    // key. The margins are taken off, because they are not text.
    return Link{place, isOwn ? item->GetSymbol() : item->GetKey().GetSpotID(), text.Inflate(-kCellTextMargin, 0)};
}

CString CQuoteGridWnd::GetUnderlyingAtMouse() const
{
    const std::optional<Link> link =
        GetColumnField(hoverLink_.column) == field::Underlying ? FindLink(hoverLink_) : std::nullopt;
    return link ? link->symbol : CString();
}

std::optional<CQuoteGridWnd::Link> CQuoteGridWnd::HitTestLink(CPoint at) const
{
    const std::optional<Link> link = FindLink(HitTestCell(at));
    // FindLink answers for the whole cell; here the point must lie on the text.
    return link && link->text.Contains(at) ? link : std::nullopt;
}

// --- The mouse

void CQuoteGridWnd::SetHover(Place link, int header, int line)
{
    if (link != hoverLink_) {
        // Both cells are painted again: the old one loses its underline and the new one gets it.
        InvalidateCell(hoverLink_.row, hoverLink_.column);
        InvalidateCell(link.row, link.column);
        hoverLink_ = link;
    }
    if (std::exchange(hoverHeader_, header) != header) InvalidateHeader();
    if (line != hoverLine_) {
        // The new line is stored before the old row is made invalid, so that the old row is
        // painted without the mark of the mouse.
        InvalidateRow(std::exchange(hoverLine_, line));
        InvalidateRow(line);
    }
}

void CQuoteGridWnd::OnMouseMove(Keys keys, CPoint at)
{
    // While a border is dragged nothing may be painted under its line.
    if (!HasCapture()) {
        const std::optional<Link> link = HitTestLink(at);
        // Without the setting the line is -1, which no line matches, so a mark left from before
        // goes away too.
        SetHover(
            link ? link->place : Place(), HitTestHeader(at), GetSysParam().hasHoverLine ? HitTestCell(at).row : -1);
    }
    CListGridWnd::OnMouseMove(keys, at);
}

void CQuoteGridWnd::OnMouseLeave() { SetHover({}, -1, -1); }

// False lets the pane and its page choose.
bool CQuoteGridWnd::OnSetCursor(CPoint at)
{
    // The border of a column comes first, as its cursor belongs to the base.
    if (HitTestColumnBorder(at) >= 0) return CListGridWnd::OnSetCursor(at);
    const Place place = HitTestCell(at);
    const CQuoteFieldItem* const item = GetItemOfLine(place.row);
    return item && QuickOrderFromQuote(*this, item->GetKey(), GetColumnField(place.column), QuickOrder::Test);
}

void CQuoteGridWnd::OnLButtonDown(Keys keys, CPoint at)
{
    // Giving the keyboard to the parent can run code that ends this window; self tells afterwards
    // whether it is still there.
    const WndPtr<CQuoteGridWnd> self(this);
    OfferKeyboard(*GetParent());
    if (!self) return;
    // The alert mark lies inside the name's cell. A click that it takes must neither select the
    // row nor link the symbol.
    if (IZelkSymbolAlertMgr* const marks = GetIZelkSymbolAlertMgr(); marks && marks->OnClick(*this, at)) return;
    const Place place = HitTestCell(at);
    const std::optional<QuoteGridRow> clicked = GetRowOfLine(place.row);
    if (clicked && clicked->item < 0) return;

    // Worked out before the base handles the click, since the parent may set another first row in
    // answer to it.
    const int row = firstRow_ + place.row;
    // Anywhere beside code and name he means that symbol.
    const bool isUnderlying = GetColumnField(place.column) == field::Underlying;
    // An underlying must be hit on its text; beside it the click is an ordinary one on the row.
    const std::optional<Link> link = isUnderlying ? HitTestLink(at) : FindLink(place);
    // A click on an underlying does not reach the base, so the row is not selected.
    if (!link || !isUnderlying) CListGridWnd::OnLButtonDown(keys, at);
    // Asked again, because the base has told the parent of the click and the grid may be gone. The
    // link holds its own symbol, so it does not depend on the row.
    if (self && link && !GetColors().IsMainFrameStyle2()) owner_.LinkRowSymbol(row, link->symbol);
}

std::function<void()> CQuoteGridWnd::MakeDoubleClick(CPoint at)
{
    if (const std::optional<Link> link = HitTestLink(at))
        return [this, symbol = link->symbol] { owner_.OpenSymbol(symbol); };
    const Place place = HitTestCell(at);
    const CQuoteFieldItem* const item = GetItemOfLine(place.row);
    // Off the text of a link a double click on an item becomes a quick order for the field under
    // the mouse; without an item there is no function at all.
    return item ? MakeQuickOrder(*this, item->GetKey(), GetColumnField(place.column)) : nullptr;
}

void CQuoteGridWnd::OnContextMenu(CPoint onScreen)
{
    // A border is being dragged, and a menu would break into that.
    if (HasCapture()) return;
    const CPoint at = ScreenToClient(onScreen);
    if (const std::optional<Link> link = HitTestLink(at)) {
        const CRect cell = GetCellRect(link->place.row, link->place.column);
        // Opens at the lower left corner of the cell, not at the mouse, so the symbol stays in
        // sight. The menu of the header opens at the mouse.
        owner_.ShowRowMenu(firstRow_ + link->place.row, link->symbol, ClientToScreen({cell.left, cell.bottom}));
    } else if (const int column = HitTestHeader(at); column >= 0) {
        owner_.ShowHeaderMenu(column, onScreen);
    } else {
        CListGridWnd::OnContextMenu(onScreen);
    }
}

// --- What the mouse rests on

std::optional<ToolTip> CQuoteGridWnd::OnToolHitTest(CPoint at)
{
    if (const int column = HitTestHeader(at); column >= 0) return GetHeaderTip(column);
    const Place place = HitTestCell(at);
    const CQuoteFieldItem* const item = GetItemOfLine(place.row);
    if (!item) return {};

    const CRect badge = GetBadgeRect(*item, GetColumnField(place.column), GetCellRoom(place.row, place.column));
    // An empty rectangle contains no point, so a hit means that there is a badge to take the
    // meaning from.
    if (badge.Contains(at)) return ToolTip{badge, FindStateBadge(item->GetKey())->meaning};

    const std::optional<Link> link = HitTestLink(at);
    CTAStockKey key;
    // A text that makes no valid key for quotes gets no tip.
    if (!link || !key.Setup(link->symbol) || !key.IsQuoteValid()) return {};
    return ToolTip{link->text, GetQuoteSummary(key)};
}

std::optional<ToolTip> CQuoteGridWnd::GetHeaderTip(int column) const
{
    const int shown = GetColumnField(column);
    CString tip = shown == field::VolatilityGap ? CString(text::TipVolatility) : GetColumn(column).title;
    // Names the direction only on the column of the sorted field.
    if (shown == sortField_ && sortState_ != SortState::None)
        tip += " " + CString(sortState_ == SortState::Ascending ? text::SortAscending : text::SortDescending);
    return ToolTip{GetHeaderCellRect(column), tip};
}
