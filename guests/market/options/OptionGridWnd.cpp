/*
 * Draws one table of option quotes and turns double clicks on its prices into orders. Cell
 * contents, fonts and the question whether a line exists go to the owner again on every pass, so
 * no row data is kept that could grow stale. What the grid does keep is lit_, the light that each
 * cell was last drawn with: DrawCell writes it, and RedrawChangedCells compares it with the
 * present to find cells that need drawing. Cursor and double click both start from FindPricedCell,
 * so they agree on which cells hold a price.
 */
#include "market/options/OptionGridWnd.h"

#include "base/SysParam.h"
#include "core/Thread.h"
#include "draw/ColorSet.h"
#include "draw/Fonts.h"
#include "draw/QuoteCell.h"
#include "panes/QuickOrder.h"
#include "quote/QuoteFieldEngine.h"
#include "symbols/StockMgr.h"
#include "ui/DC.h"

namespace
{
constexpr int kCueTime = 1000; // milliseconds

bool IsLit(const OptionCell& cell)
{
    // A time of 0 means that the value never changed, and must not count as a very old change. A
    // cell that changed at tick 5000 is lit up to 5999 and dark from 6000 on.
    const std::int64_t since = cell.GetCueTime();
    return since != 0 && GetTickCount() - since < kCueTime;
}

const CStockKey& GetNoKey()
{
    // Static, because callers hold a reference to it after the function has returned.
    static const CTAStockKey kNone;
    return kNone;
}
} // namespace

// A quote takes precedence: while one is set, the cell's own text and changedAt are ignored.
const CString& OptionCell::GetText() const { return quote ? quote->text : text; }
std::int64_t OptionCell::GetCueTime() const { return quote ? quote->cueTime : changedAt; }

COLORREF GetOptionRowGround(const CColorSet& colors, int line)
{
    return colors.GetColor(line % 2 == 0 ? color::EvenRow : color::Ground);
}

COptionGridWnd::COptionGridWnd(IOptionGridOwner& owner, const CColorSet& colors) : CListGridWnd(colors), owner_(owner)
{
}
// The window goes while this class's members and overrides still exist; in the base's destructor,
// virtual calls would no longer reach them.
COptionGridWnd::~COptionGridWnd() { DestroyWindow(); }

// --- Columns

void COptionGridWnd::SetGridColumns(const std::vector<CString>& titles, const std::vector<int>& widths)
{
    ClearColumns();
    // Marks are kept by column number, so old ones would be taken for those of the new columns.
    lit_.clear();
    // The shorter list decides: six titles with four widths make four columns.
    for (std::size_t column = 0; column < titles.size() && column < widths.size(); ++column)
        AddColumn({.title = titles[column], .width = widths[column]});
}

std::vector<int> COptionGridWnd::GetCurrentWidths() const
{
    std::vector<int> widths;
    for (int column = 0; column < GetColumnCount(); ++column)
        widths.push_back(GetColumn(column).width);
    return widths;
}

int COptionGridWnd::GetColumnsWidth() const
{
    int sum = 0;
    for (const int width : GetCurrentWidths())
        sum += width;
    return sum;
}

CString COptionGridWnd::GetCellText(int line, int column) const
{
    // The line is checked before the cell is asked for. The text is returned as a copy, since the
    // OptionCell that may own it is gone after this statement.
    return owner_.HasOptionLine(line) ? owner_.GetOptionCell(*this, line, column).GetText() : CString();
}

// --- Drawing

int COptionGridWnd::GetTextHeight() const
{
    const CModeFontSet& fonts = owner_.GetOptionFonts();
    // Titles are drawn in the text font and cells in that for digits, so a row takes the height of
    // the taller one.
    return std::max(fonts.GetFont(FontKind::Text).GetHeight(), fonts.GetFont(FontKind::Digits).GetHeight());
}

// Line and column make one key, which is unique only while column stays below kMaxColumns. Looking
// up a cell that was never drawn adds a mark that says unlit.
bool& COptionGridWnd::GetLitMark(int line, int column) { return lit_[line * kMaxColumns + column]; }

// Has to be called repeatedly even when no quote arrives, because a light also ends by time alone.
// A cell drawn lit at tick 5000 still has its mark at 6000, while IsLit now says no; it is
// invalidated, and DrawCell then brings the mark up to date.
void COptionGridWnd::RedrawChangedCells()
{
    // Stops at the first line that the owner doesn't have, so its lines must follow each other
    // from 0 without gaps.
    for (int line = 0; line < GetVisibleRowCount() && owner_.HasOptionLine(line); ++line) {
        for (int column = 0; column < GetColumnCount(); ++column) {
            const OptionCell cell = owner_.GetOptionCell(*this, line, column);
            const bool isChanged = cell.quote ? cell.quote->isChanged : cell.isChanged;
            if (isChanged || GetLitMark(line, column) != IsLit(cell)) InvalidateCell(line, column);
        }
    }
}

void COptionGridWnd::DrawBackground(CDC& dc, const CRect& clip)
{
    CListGridWnd::DrawBackground(dc, clip);
    const bool hasLines = GetSysParam().gridLines == GridLines::Both;
    for (int line = 0; line < GetVisibleRowCount() && owner_.HasOptionLine(line); ++line) {
        const CRect row = GetRowRect(line);
        if (!dc.RectVisible(row)) continue;
        dc.FillSolidRect(row, GetOptionRowGround(GetColors(), line));
        // The line takes the lowest pixel of the row, which DrawCell leaves out of the cell's
        // rectangle.
        if (hasLines)
            dc.FillSolidRect({row.left, row.bottom - 1, row.right, row.bottom}, GetColors().GetColor(color::GridLine));
    }
}

void COptionGridWnd::DrawHeaderCell(CDC& dc, int column, const CRect& cell)
{
    // Filled before the base draws, or the ground would cover the title.
    if (column == hoveredTitle_) dc.FillSolidRect(cell, GetColors().GetColor(color::HeaderPressed));
    const CDCFontSelector font(dc, owner_.GetOptionFonts().GetFont(FontKind::Text).GetFont());
    CListGridWnd::DrawHeaderCell(dc, column, cell);
}

void COptionGridWnd::DrawCell(CDC& dc, int line, int column, const CRect& cell)
{
    if (!owner_.HasOptionLine(line)) return;
    const OptionCell shown = owner_.GetOptionCell(*this, line, column);
    const CColorSet& colors = GetColors();
    const bool hasBorder = GetSysParam().gridLines != GridLines::None;
    if (hasBorder)
        dc.FillSolidRect({cell.right - 1, cell.top, cell.right, cell.bottom}, colors.GetColor(color::GridLine));
    // Assigns the mark and keeps its value for drawing. This must come before the return for empty
    // cells; otherwise a cell that lost its text while lit would keep its old mark and be
    // invalidated again on each pass.
    const bool isLit = GetLitMark(line, column) = IsLit(shown);
    if (shown.IsEmpty()) return;

    const CStockKey& key = shown.item ? shown.item->GetKeyOf(shown.field) : GetNoKey();
    // A text of the chain's own brings its colour with it; for a quote, text, number and colour
    // are all replaced below.
    QuoteValue value{.text = shown.text, .value = 0, .color = colors.GetColor(shown.color)};
    if (shown.quote) {
        CStockMgr* const stocks = GetStockMgr();
        value = {.text = shown.quote->text, .value = shown.quote->value, .color = {}};
        value.color = GetQuoteFieldColor(colors, key, *shown.quote, stocks ? stocks->GetSymbolTableMgr() : nullptr);
    }
    DrawQuoteCell(dc,
                  colors,
                  owner_.GetOptionFonts().GetFont(FontKind::Digits),
                  key,
                  {.field = shown.field,
                   .rect = {cell.left, cell.top, cell.right - (hasBorder ? 1 : 0), cell.bottom - 1},
                   .shown = value,
                   .isNew = isLit,
                   .newLook = GetSysParam().valueChange});
}

// --- The mouse

void COptionGridWnd::SetHoveredTitle(int column)
{
    if (std::exchange(hoveredTitle_, column) != column) InvalidateHeader();
}

void COptionGridWnd::OnMouseMove(Keys keys, CPoint at)
{
    // While the left button is down no title is highlighted; -1 stands for none.
    SetHoveredTitle(keys.leftButton ? -1 : HitTestHeader(at));
    CListGridWnd::OnMouseMove(keys, at);
}

// What the customer sees is what he orders: a cell without a price begins nothing.
OptionCell COptionGridWnd::FindPricedCell(Place place) const
{
    if (place.row < 0 || !owner_.HasOptionLine(place.row)) return {};
    OptionCell cell = owner_.GetOptionCell(*this, place.row, place.column);
    // TakesQuoteOrders only bars cells with a quote; prices that the chain has reckoned pass
    // regardless.
    const bool isPriced = !cell.IsEmpty() && cell.GetText() != kNoText && (!cell.quote || TakesQuoteOrders());
    return isPriced ? std::move(cell) : OptionCell();
}

std::function<void()> COptionGridWnd::MakeDoubleClick(CPoint at)
{
    const Place place = HitTestCell(at);
    const OptionCell cell = FindPricedCell(place);
    if (cell.IsEmpty()) return nullptr;
    // A cell with a quote must have its item too, as the order takes its key from there. Other
    // prices are left to the owner, which gets the place rather than the text and may return null.
    return cell.quote ? MakeQuickOrder(*this, cell.item->GetKey(), cell.field)
                      : owner_.MakeOwnOrder(*this, place.row, place.column);
}

bool COptionGridWnd::OnSetCursor(CPoint at)
{
    const Place place = HitTestCell(at);
    const OptionCell cell = FindPricedCell(place);
    // Quotes are only tested here. For the chain's own prices the order is made but not run, and
    // counts if it isn't null; MakeOwnOrder is thus called for mere cursor moves and must not
    // start anything itself.
    const bool takesOrders = cell.quote ? QuickOrderFromQuote(*this, cell.item->GetKey(), cell.field, QuickOrder::Test)
                                        : !cell.IsEmpty() && owner_.MakeOwnOrder(*this, place.row, place.column);
    return takesOrders || CListGridWnd::OnSetCursor(at);
}
