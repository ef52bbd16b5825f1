/*
 * Paints the grid in layers. DrawBackground lays headings, row grounds and lines, and DrawCell
 * puts border, cursor mark, badge, alert mark and value on top; RedrawCell does both for a single
 * cell when the sweep finds it changed. DrawCell also notes in drawnCues_ how it lit the cell,
 * which the sweep compares later. GetCellRoom and GetBadgeRect give the places for drawing and for
 * the hit tests of the mouse alike, so a change there moves both.
 */
#include "quote/QuoteGridWnd.h"

#include "core/Thread.h"
#include "draw/ColorSet.h"
#include "draw/FieldColors.h"
#include "draw/Fonts.h"
#include "draw/Marks.h"
#include "draw/QuoteCell.h"
#include "draw/SymbolStates.h"
#include "kyZelkSymbolAlertMgr/SymbolAlertMgr.h"
#include "quote/QuoteFieldEngine.h"
#include "symbols/StockMgr.h"
#include "ui/DC.h"

namespace
{
constexpr const char* kCursorMark = ">>";
constexpr int kCursorMarkSteps = -4; // its size, against that of the digits
constexpr int kBadgeSteps = -2;
// Odd, so that DrawDayBar has five pixels on either side of the middle one.
constexpr int kCandleWidth = 11;
constexpr unsigned kLine = DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX;

// Percent of the color of rise or fall in a lit ground: texts of both stay readable.
constexpr int GetCueShare(COLORREF ground)
{
    // The three parts are summed against 381: white gives 765 and a share of 15, black gives 0 and
    // a share of 30.
    const bool isLight = GetRValue(ground) + GetGValue(ground) + GetBValue(ground) > 3 * 127;
    return isLight ? 15 : 30;
}

// At the end of the name, unless that needs the room itself. What is left for it.
CRect DrawAlertMark(CWnd& grid, CDC& dc, const CString& symbol, const CRect& room)
{
    constexpr int kLeastRoom = 3; // in heights of the row: two letters and the mark
    IZelkSymbolAlertMgr* const marks = GetIZelkSymbolAlertMgr();
    // With rows 20 pixels high a room of 60 gives its last 20 to the mark and keeps 40; a room of
    // 59 stays whole and gets no mark. The room also stays whole when Draw returns false, so the
    // name never loses space to a mark that is not there.
    if (!marks || room.Width() < kLeastRoom * room.Height()) return room;
    const int left = room.right - room.Height();
    if (!marks->Draw(grid, dc, {symbol, {left, room.top, room.right, room.bottom}})) return room;
    return {room.left, room.top, left, room.bottom};
}

// Weighs each part of the color in whole numbers, with percent from 0 to 100: 30 percent of 200
// over 0 gives 60. At 0 the ground comes back unchanged, at 100 the color.
COLORREF Mix(COLORREF color, COLORREF ground, int percent)
{
    const auto mix = [&](int (*part)(COLORREF)) {
        return (part(color) * percent + part(ground) * (100 - percent)) / 100;
    };
    return RGB(mix(GetRValue), mix(GetGValue), mix(GetBValue));
}
} // namespace

// --- Measures

bool CQuoteGridWnd::HasMarks(int field) const
{
    // Both MeasureCell and DrawValue ask here, so a column is measured with the same marks that
    // are drawn in it.
    const CQuoteModeData& settings = owner_.GetQuoteSettings();
    return IsChangeField(field) ? settings.showUpDownSymbol : settings.showSuttle;
}

int CQuoteGridWnd::MeasureCell(int field, const CString& text) const
{
    // A day bar has no text to measure; its width is fixed by the candle.
    if (field == field::DayBar) return kCandleWidth + 2 * kCellTextMargin;
    const CFontRef& font = GetFontOfField(field);
    const int spare =
        IsSymbolNameField(field) ? GetRowHeight() : font.GetDigitWidth(); // for a badge, or one more digit
    const int width = MeasureQuoteCell(font, field, text, HasMarks(field));
    if (field != field::ID && field != field::Name && field != field::Underlying) return width + spare;
    constexpr int kLongestName = 6; // Chinese characters: one long name must not take the room of the prices
    // The spare is added after the limit, so that a name cut to the limit still has room for its
    // badge.
    return std::min(width, 2 * kLongestName * font.GetChineseWidth() + 2 * kCellTextMargin) + spare;
}

int CQuoteGridWnd::GetCursorMarkWidth(int column) const
{
    if (owner_.GetQuoteSettings().isCursorHidden || GetColors().IsMainFrameStyle2()) return 0;
    // Any shown column to the left already holds the mark. With columns 0 and 1 hidden, column 2
    // gets the width; with either of them shown it gets 0.
    while (--column >= 0)
        if (column >= GetColumnCount() || GetColumn(column).isShown) return 0; // it may be measured before it is there
    // The extra pixel is the one by which DrawCursorMark moves in from the left edge.
    return owner_.GetQuoteFonts().GetFont(FontKind::BoldDigits, kCursorMarkSteps).GetTextExtent(kCursorMark).cx + 1;
}

// The last row of pixels is for the lines under rows.
CRect CQuoteGridWnd::GetCellRoom(int line, int column) const
{
    CRect room = GetCellRect(line, column);
    room.bottom -= 1;
    // This is the column of pixels that DrawCellBorder fills, under the same setting.
    if (GetSysParam().gridLines != GridLines::None) room.right -= 1;
    room.left += GetCursorMarkWidth(column);
    return room;
}

// Empty: there is none, or no room for it.
CRect CQuoteGridWnd::GetBadgeRect(const CQuoteFieldItem& item, int field, const CRect& room) const
{
    // A square at the left end, as wide as the room is high. Callers use the result of
    // FindStateBadge without a test once this rectangle is not empty, so the search must stay
    // among these conditions.
    if (!IsSymbolNameField(field) || room.Width() < room.Height() || !FindStateBadge(item.GetKey())) return {};
    return {room.left, room.top, room.left + room.Height(), room.bottom};
}

// --- Grounds and lines

void CQuoteGridWnd::DrawBackground(CDC& dc, const CRect& clip)
{
    CListGridWnd::DrawBackground(dc, clip);
    // Done only with the whole background; RedrawCell paints a single cell without it.
    if (IZelkSymbolAlertMgr* const marks = GetIZelkSymbolAlertMgr()) marks->Forget(GetSafeHwnd(), dc);
    DrawLineAboveRows(dc, GetClientRect());
    for (int line = 0, count = GetVisibleRowCount(); line < count; ++line) {
        const CRect place = GetRowRect(line);
        const std::optional<QuoteGridRow> row = GetRowOfLine(line);
        // Lines past the owner's last row have no row to draw, and rows outside the clip region
        // are passed over to save work.
        if (!row || !dc.RectVisible(place)) continue;
        if (row->item < 0) DrawHeading(dc, row->caption, place);
        else DrawRowGround(dc, line, place);
    }
}

// In the header's last row of pixels, as wide as this part.
void CQuoteGridWnd::DrawLineAboveRows(CDC& dc, const CRect& part)
{
    if (GetSysParam().gridLines != GridLines::Both) return;
    const int top = GetHeaderHeight();
    dc.FillSolidRect({part.left, top - 1, part.right, top}, GetColors().GetColor(color::GridLine));
}

void CQuoteGridWnd::DrawHeading(CDC& dc, std::string_view caption, const CRect& row)
{
    const CBkMode transparent(dc, TRANSPARENT);
    const CDCFontSelector font(dc, owner_.GetQuoteFonts().GetFont(FontKind::Text).GetFont());
    const CColorText ink(dc, GetColors().GetColor(color::HeadingText));
    // Fills the full height, so that a heading has no line under it, unlike the rows of
    // DrawRowGround.
    dc.FillSolidRect(row, GetColors().GetColor(color::HeadingGround));
    dc.DrawText(caption, row.Inflate(-kCellTextMargin, 0), kLine | DT_END_ELLIPSIS);
}

void CQuoteGridWnd::DrawRowGround(CDC& dc, int line, const CRect& part)
{
    // Counts places in the grid and not rows of the owner, so the stripes stand still while the
    // rows move through them.
    const color::Slot ground = line % 2 == 0 ? color::EvenRow : color::Ground;
    // Each later choice overrides the earlier: the line under the mouse wins over the cursor, the
    // cursor over the grid line, and that over the plain ground.
    color::Slot below = GetSysParam().gridLines == GridLines::Both ? color::GridLine : ground;
    // Nothing can stand left of column 0, so its width is above 0 whenever the cursor's mark is
    // drawn at all. The test thus serves for the whole row, even if column 0 is hidden.
    if (line == GetCursorRow() && GetCursorMarkWidth(0) > 0) below = color::RowCursor;
    if (line == hoverLine_) below = color::Text;
    dc.FillSolidRect({part.left, part.top, part.right, part.bottom - 1}, GetColors().GetColor(ground));
    dc.FillSolidRect({part.left, part.bottom - 1, part.right, part.bottom}, GetColors().GetColor(below));
}

void CQuoteGridWnd::DrawCellBorder(CDC& dc, const CRect& cell)
{
    if (GetSysParam().gridLines == GridLines::None) return;
    // Stops one pixel above the bottom, so as not to cut the line under the row, which may have
    // the color of the cursor or the mouse.
    dc.FillSolidRect({cell.right - 1, cell.top, cell.right, cell.bottom - 1}, GetColors().GetColor(color::GridLine));
}

void CQuoteGridWnd::DrawCursorMark(CDC& dc, const CRect& cell)
{
    const CBkMode transparent(dc, TRANSPARENT);
    const CDCFontSelector font(dc, owner_.GetQuoteFonts().GetFont(FontKind::BoldDigits, kCursorMarkSteps).GetFont());
    const CColorText ink(dc, GetColors().GetColor(color::RowCursor));
    dc.DrawText(kCursorMark, cell.Inflate(-1, 0), kLine);
}

void CQuoteGridWnd::DrawHeaderCell(CDC& dc, int column, const CRect& cell)
{
    constexpr int kHoverShare = 40;
    const CColorSet& colors = GetColors();
    if (column == hoverHeader_)
        dc.FillSolidRect(cell,
                         Mix(colors.GetColor(color::HeaderPressed), colors.GetColor(color::HeaderGround), kHoverShare));
    const CDCFontSelector font(dc, owner_.GetQuoteFonts().GetFont(FontKind::Text).GetFont());
    // Only the caption moves aside for the cursor's mark; the lit ground and the line keep the
    // full width of the cell.
    CRect room = cell;
    room.left += GetCursorMarkWidth(column);
    CListGridWnd::DrawHeaderCell(dc, column, room);
    // Last, because the ground under the mouse fills the whole cell and would cover the line.
    DrawLineAboveRows(dc, cell);
}

// --- Cells

void CQuoteGridWnd::RedrawCell(CDC& dc, int line, int column)
{
    const CRect cell = GetCellRect(line, column);
    if (cell.IsEmpty()) return;
    // The ground must come first: it wipes the old content and restores this cell's part of the
    // line under the row.
    DrawRowGround(dc, line, cell);
    DrawCell(dc, line, column, cell);
}

void CQuoteGridWnd::DrawCell(CDC& dc, int line, int column, const CRect& cell)
{
    const CQuoteFieldItem* const item = GetItemOfLine(line);
    const QuoteFieldCell* const value = item ? FindCell(*item, column) : nullptr;
    // Nothing is drawn for a line without an item, or for a column whose field the engine does not
    // hold.
    if (!value) return;
    DrawCellBorder(dc, cell);
    if (line == GetCursorRow() && GetCursorMarkWidth(column) > 0) DrawCursorMark(dc, cell);

    const Cue cue = GetCue(*item, *value, GetTickCount());
    // Noted before the returns below. Otherwise a cell without room for its value would look
    // changed to SweepLine at every tick.
    GetDrawnCue(line, column) = cue;
    // Without another look the cell would stay lit after its time, until something else redrew it.
    if (cue != Cue::None) CheckCuesLater();

    CRect room = GetCellRoom(line, column);
    if (const CRect badge = GetBadgeRect(*item, value->field, room); !badge.IsEmpty()) {
        const CFontRef& font = owner_.GetQuoteFonts().GetFont(FontKind::Text, kBadgeSteps);
        DrawStateBadge(dc, GetColors(), font, *FindStateBadge(item->GetKey()), badge.Inflate(-1, -1));
        // The value starts where the badge ends. FindLink makes the same shift, so that the text
        // that can be clicked lies where it is drawn.
        room.left = badge.right;
    }
    if (room.IsEmpty()) return;
    if (value->field == field::Name && !GetColors().IsMainFrameStyle2())
        room = DrawAlertMark(*this, dc, item->GetSymbol(), room);
    // Leaves before DrawValue, so a day bar gets neither a lit ground nor the line of a link.
    if (value->field == field::DayBar) return DrawDayBar(dc, GetColors(), item->GetKey(), room);
    DrawValue(dc, *item, *value, cue, room);

    if (line != hoverLink_.row || column != hoverLink_.column) return;
    // Underlines the symbol under the mouse in its own color, only as wide as its text, in the
    // last row of pixels of the room.
    if (const std::optional<Link> link = FindLink(hoverLink_))
        dc.FillSolidRect({link->text.left, room.bottom - 1, link->text.right, room.bottom},
                         GetTextColor(*item, *value));
}

// None: the cell is not lit, or as the customer chose for all new values.
std::optional<COLORREF> CQuoteGridWnd::GetCueGround(Cue cue, int field) const
{
    // The cues of a name always light the ground; those of a price do so only if the customer
    // chose backgrounds for new values.
    const bool isOfName = cue == Cue::AboveOpen || cue == Cue::BelowOpen;
    const bool isOfPrice = (cue == Cue::Up || cue == Cue::Down) && GetSysParam().valueChange == ValueChange::Background;
    if (!isOfName && !isOfPrice) return {};
    const CColorSet& colors = GetColors();
    const COLORREF ground = colors.GetColor(color::Ground);
    const bool isUp = cue == Cue::Up || cue == Cue::AboveOpen;
    // Names get twice the share. A rise color of 255, 0, 0 on black gives a red of 76 for a price
    // (30 percent) and of 153 for a name (60 percent).
    return Mix(isUp ? colors.GetRiseColor(field) : colors.GetFallColor(field),
               ground,
               isOfName ? 2 * GetCueShare(ground) : GetCueShare(ground));
}

COLORREF CQuoteGridWnd::GetTextColor(const CQuoteFieldItem& item, const QuoteFieldCell& cell) const
{
    // The value of a message is itself the number of a color slot; kNoInt stands for the usual
    // text color.
    if (cell.field == field::Message)
        return GetColors().GetColor(cell.value == kNoInt ? color::Text : color::Slot{cell.value});
    const bool isName = IsSymbolNameField(cell.field);
    // The owner's color goes before the rules of the field, but never for the code, which keeps
    // its own.
    if (const auto color = isName && cell.field != field::ID ? owner_.GetNameColor(item.GetSymbol()) : std::nullopt)
        return *color;
    CStockMgr* const stocks = isName ? GetStockMgr() : nullptr;
    return GetQuoteFieldColor(
        GetColors(), item.GetKeyOf(cell.field), cell, stocks ? stocks->GetSymbolTableMgr() : nullptr);
}

// The one that he has chosen for the field, whose values have it too.
COLORREF CQuoteGridWnd::GetTitleColor(int column) const
{
    const std::optional<COLORREF> chosen = GetColors().GetChosenColor(GetColumnField(column));
    return chosen ? *chosen : CListGridWnd::GetTitleColor(column);
}

COLORREF CQuoteGridWnd::GetSortMarkColor() const
{
    const bool standsOut = GetSysParam().showsSortMark && IsChangeField(sortField_);
    return standsOut ? GetColors().GetColor(color::SortMark) : CListGridWnd::GetSortMarkColor();
}

void CQuoteGridWnd::DrawValue(CDC& dc, const CQuoteFieldItem& item, const QuoteFieldCell& cell, Cue cue,
                              const CRect& room)
{
    const bool hasMarks = HasMarks(cell.field);
    const QuoteValue shown{.text = cell.text, .value = cell.value, .color = GetTextColor(item, cell)};

    const CQuoteFieldEngine::Range range = owner_.GetFieldEngine().GetRange(cell.field);
    // Every cue counts as new here, but newGround is filled only where GetCueGround gives a color;
    // newLook carries the customer's choice for the others.
    DrawQuoteCell(dc,
                  GetColors(),
                  GetFontOfField(cell.field),
                  item.GetKeyOf(cell.field),
                  {.field = cell.field,
                   .rect = room,
                   .shown = shown,
                   .isNew = cue != Cue::None,
                   .newLook = GetSysParam().valueChange,
                   .newGround = GetCueGround(cue, cell.field),
                   .hasMarks = hasMarks,
                   .lowest = double(range.lowest),
                   .highest = double(range.highest)});
}

// Between the limits of the day; without limits it fills the cell.
void DrawDayBar(CDC& dc, const CColorSet& colors, const CStockKey& key, const CRect& room)
{
    const Candle day{.open = key.GetField(field::Open),
                     .high = key.GetField(field::High),
                     .low = key.GetField(field::Low),
                     .close = key.GetField(field::Price)};
    // One missing price is enough to leave the cell without a candle.
    if (day.open == kNoInt || day.high == kNoInt || day.low == kNoInt || day.close == kNoInt) return;
    const int limitUp = key.GetField(field::LimitUp);
    const int limitDown = key.GetField(field::LimitDown);
    // Both limits are needed. With high 105, low 98 and limits 110 and 90 the scale runs from 90
    // to 110; if one limit is missing it runs from 98 to 105.
    const bool hasLimits = IsValidPositive(limitUp) && IsValidPositive(limitDown);

    const int left = room.CenterPoint().x - kCandleWidth / 2;
    // With the middle at 50 the candle takes 45 up to 56, without the last. The intersection keeps
    // it inside a column that is narrower than that.
    const CRect place = Intersect({left, room.top + 1, left + kCandleWidth, room.bottom - 1}, room);
    const color::Slot slot = day.close > day.open ? color::Rise : day.close < day.open ? color::Fall : color::Text;
    DrawCandle(dc, place, day, hasLimits ? limitUp : day.high, hasLimits ? limitDown : day.low, colors.GetColor(slot));
}
