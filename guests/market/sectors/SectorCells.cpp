/*
 * Paints the rows of the sector table and answers the mouse on them. The grid counts lines on the
 * screen; GetRow adds the table's first row to find the sector, and both painting and mouse
 * handling go through it. Values, texts and marks are not kept here but asked of the pane and the
 * table at each drawing. The only state is the hovered line, which FindName finds and DrawName
 * underlines.
 */
#include "market/sectors/SectorCells.h"

#include "base/SysParam.h"
#include "draw/ColorSet.h"
#include "draw/Marks.h"
#include "market/sectors/SectorPaneWnd.h"
#include "panes/OwnerColors.h"
#include "resources/colors/Schemes.h"
#include "ui/DC.h"

#include <cmath>

namespace
{
using List = CSectorList;
using Data = CSectorModeData;
} // namespace

CSectorCells::CSectorCells(CSectorPaneWnd& pane, const CSectorGridWnd& table)
    : CListGridWnd(GetOwnerColorSet(table)), pane_(pane), table_(table)
{
    SetColumnResizable(false);
}

const CFontRef& CSectorCells::GetFontOf(int column) const
{
    return pane_.GetFontRef(column == List::kName ? FontKind::Text : FontKind::Digits);
}

// --- Painting

const SectorRow* CSectorCells::GetRow(int line) const
{
    // Null for a negative line and for one past the last sector, so callers may pass -1 from
    // FindName straight in.
    const CSectorList& list = pane_.GetList();
    const int row = table_.GetFirstRow() + line;
    return line >= 0 && row < list.GetCount() ? &list.GetRow(row) : nullptr;
}

void CSectorCells::DrawBackground(CDC& dc, const CRect& clip)
{
    CListGridWnd::DrawBackground(dc, clip);
    // The count is included, not excluded, so that a row cut off at the bottom gets its ground
    // too. The stripes go by screen line and therefore stay in place while the rows scroll.
    for (int line = 0; GetRow(line) && line <= GetVisibleRowCount(); ++line)
        dc.FillSolidRect(Intersect(clip, GetRowRect(line)), GetColors().GetColor(color::EvenRow + line % 2));
}

COLORREF CSectorCells::GetInk(const SectorRow& row, int column) const
{
    // Compares with zero only, so the callers must sort out kNoInt and kNoReal first; otherwise
    // the placeholder would be colored as if it were a real value.
    const auto bySign = [this](double value, color::Slot even) {
        return GetColors().GetColor(value > 0 ? color::Rise : value < 0 ? color::Fall : even);
    };
    switch (column) {
    case List::kIndex:
    case List::kChange:
        // The index has no sign of its own and takes the color of its change.
        return row.changeValue == kNoInt ? GetColors().GetColor(color::Text) : bySign(row.changeValue, color::Even);
    case List::kRatio:
        return row.changeRatio == kNoInt ? GetColors().GetColor(color::Text) : bySign(row.changeRatio, color::Even);
    case List::kShareGap:
        return row.GetShareGap() == kNoReal ? GetColors().GetColor(color::Text)
                                            : bySign(row.GetShareGap(), color::Text);
    default: return GetColors().GetColor(color::Text);
    }
}

void CSectorCells::DrawCell(CDC& dc, int line, int column, const CRect& cell)
{
    const SectorRow* const row = GetRow(line);
    if (!row) return;
    if (column == List::kName) return DrawName(dc, *row, cell, line == hovered_);
    if (column == List::kChart) return DrawBar(dc, *row, cell);
    // The look decides when a mark is painted: a ground has to come before the text, a frame or a
    // line after it, or one would cover the other.
    const ValueChange look = GetSysParam().valueChange;
    const bool isMarked = table_.IsMarked(table_.GetFirstRow() + line, column);
    if (isMarked && look == ValueChange::Background)
        dc.FillSolidRect(cell.Inflate(-1, -1), GetColors().GetColor(color::NewValueGround));

    const CFontRef& font = GetFontOf(column);
    const CDCFontSelector selected(dc, font.GetFont());
    const CBkMode transparent(dc, TRANSPARENT);
    const CColorText ink(dc, GetInk(*row, column));
    const CRect room = cell.Inflate(-kMargin, 0);
    const CString text = table_.GetCellText(table_.GetFirstRow() + line, column);
    const int width = font.GetTextExtent(text).cx;
    // A number without enough room is replaced as a whole, since one cut off at the edge could be
    // read as another value.
    dc.DrawText(
        width > room.Width() ? CString("...") : text, room, DT_RIGHT | DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX);

    const bool hasMark = column == List::kChange && pane_.GetSectorModeData().showUpDownSymbol;
    // The triangle stands at the left edge and is dropped where it would touch the right-aligned
    // text. A font 12 high gives a size of 8; in a room of 60 with a text of 40 it fits, as 8 <
    // 20.
    const int size = font.GetHeight() * 2 / 3;
    if (hasMark && row->changeValue != kNoInt && row->changeValue != 0 && room.left + size < room.right - width)
        DrawTriangle(dc,
                     {room.left, cell.top, room.left + size, cell.bottom},
                     GetDirection(row->changeValue),
                     GetInk(*row, column));
    if (isMarked && look == ValueChange::Frame)
        dc.FrameRect(cell.Inflate(-1, -1), CBrush{GetColors().GetColor(color::NewValueLine)});
    if (isMarked && look == ValueChange::Line)
        dc.FillSolidRect({cell.left, cell.bottom - 1, cell.right, cell.bottom},
                         GetColors().GetColor(color::NewValueLine));
}

void CSectorCells::DrawName(CDC& dc, const SectorRow& row, const CRect& cell, bool isHovered)
{
    const CFontRef& font = GetFontOf(List::kName);
    const CDCFontSelector selected(dc, font.GetFont());
    const CBkMode transparent(dc, TRANSPARENT);
    CRect room = cell.Inflate(-kMargin, 0);
    if (CompareNoCase(row.symbol, pane_.GetActiveSector()) == 0) {
        const CColorText ink(dc, GetColors().GetColor(color::RowCursor));
        dc.DrawText(kActiveMark, room, DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX);
    }
    // The room of the mark is left free for inactive sectors as well, so that names stay aligned
    // and do not jump when another sector is selected.
    room.left += font.GetTextExtent(kActiveMark).cx;
    const COLORREF color = pane_.GetNameColor(row.symbol);
    const CColorText ink(dc, color);
    const CRect text = dc.DrawText(row.name, room, DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX | DT_END_ELLIPSIS);
    // The underline ends with the name or with the cell, whichever comes first.
    if (isHovered) dc.FillSolidRect({text.left, text.bottom - 1, std::min(text.right, room.right), text.bottom}, color);
}

// From the middle to both sides; shares are never below zero and begin at the left.
void CSectorCells::DrawBar(CDC& dc, const SectorRow& row, const CRect& cell)
{
    constexpr int kEdge = 5;
    const int type = pane_.GetSectorModeData().type;
    const CSectorList& list = pane_.GetList();
    // The longest bar is sought among all sectors, not just the visible ones, so that bars keep
    // their lengths while the table scrolls.
    double most = 0;
    for (int each = 0; each < list.GetCount(); ++each)
        most = std::max(most, std::abs(list.GetRow(each).GetCompared(type)));
    const bool isShare = type == Data::kTurnoverShare;
    const int axis = isShare ? cell.left + kEdge : (cell.left + cell.right) / 2;
    dc.FillSolidRect({axis, cell.top, axis + 1, cell.bottom}, GetColors().GetColor(color::ChartGrid));
    const double value = row.GetCompared(type);
    // Without any value above zero there is nothing to divide by, and only the axis remains.
    if (most <= 0 || value == 0) return;
    const int reach = (isShare ? cell.Width() - 2 * kEdge : cell.Width() / 2 - kEdge);
    // In a cell 100 wide a share can reach 90 pixels, other values 45 to each side. With a most of
    // 4, a value of -2 is then a bar of 23 pixels to the left.
    const int length = static_cast<int>(std::lround(std::abs(value) / most * reach)), quarter = cell.Height() / 4;
    const color::Slot slot = isShare ? color::Volume : value > 0 ? color::Rise : color::Fall;
    const CRect bar = value > 0 ? CRect{axis + 1, cell.top + quarter, axis + 1 + length, cell.bottom - quarter}
                                : CRect{axis - length, cell.top + quarter, axis, cell.bottom - quarter};
    dc.FillSolidRect(bar, GetColors().GetColor(slot));
}

// --- The mouse

int CSectorCells::FindName(CPoint at) const
{
    const Place place = HitTestCell(at);
    const SectorRow* const row = place.column == List::kName ? GetRow(place.row) : nullptr;
    if (!row) return -1;
    const CFontRef& font = GetFontOf(List::kName);
    // Has to measure what DrawName paints: margin, room of the mark, then the name. The empty rest
    // of the cell does not count as the name.
    const int end = GetCellRect(place.row, List::kName).left + kMargin + font.GetTextExtent(kActiveMark + row->name).cx;
    return at.x < end ? place.row : -1;
}

void CSectorCells::SetHovered(int line)
{
    if (line == hovered_) return;
    // The exchange stores the new line and hands back the old one, so the underline is removed
    // there and drawn on the next line.
    InvalidateRow(std::exchange(hovered_, line));
    InvalidateRow(hovered_);
}

bool CSectorCells::OnSetCursor(CPoint at)
{
    const Place place = HitTestCell(at);
    // The hand shows over the whole row, while the underline, the double click and the menu need
    // the name itself.
    SetCursor(GetRow(place.row) ? Cursor::Hand : Cursor::Arrow);
    return true;
}

std::function<void()> CSectorCells::MakeDoubleClick(CPoint at)
{
    const SectorRow* const row = GetRow(FindName(at));
    if (!row) return {};
    // The symbol is copied because the action runs later, when the list may have changed and the
    // row may be gone.
    return [this, symbol = CString(row->symbol)] { pane_.LinkSymbol({.symbol = symbol, .opens = true}); };
}

void CSectorCells::OnContextMenu(CPoint onScreen)
{
    const int line = FindName(ScreenToClient(onScreen));
    const SectorRow* const row = GetRow(line);
    if (!row) return CListGridWnd::OnContextMenu(onScreen);
    // The menu opens below the name's cell, not at the pointer. A point off the names is left to
    // the base class.
    const CRect cell = GetCellRect(line, List::kName);
    pane_.ShowSymbolMenu(CString(row->symbol), ClientToScreen({cell.left, cell.bottom}));
}
