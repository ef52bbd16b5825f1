/*
 * Shows a symbol's bars as O/X columns in a grid of square cells and keeps view, scroll bars and
 * inspector in step with them. Reload and larger data changes go through Load, which rebuilds the
 * columns, and then RecalcLayout, which needs them to size the scale. RecalcLayout and sideways
 * scrolling lead to TakeColumns, which fits the range of levels to the visible columns and ends in
 * OnViewChanged. Smaller live changes skip the layout and repaint only what they touch. Across the
 * chart data_ decides what is visible, up and down grid_ does.
 */
#include "ta/ox/OXChartWnd.h"

#include "draw/ColorSet.h"
#include "kyGraphic/DrawFunc.h"
#include "resources/colors/Schemes.h"
#include "resources/commands/Kchart.h"
#include "resources/texts/Kchart.h"
#include "ta/charts/ChartNotices.h"
#include "ta/pane/KChartPaneWnd.h"
#include "ui/DC.h"

namespace
{
const RuntimeClass<COXChartWnd> record;

constexpr std::array kCells = {1, 2, 4, 8, 12}; // by zoom
constexpr int kSmallestMark = 4;                // smaller cells are strokes
constexpr int kMargin = 4;
} // namespace

// --- What changes

void COXChartWnd::Reload()
{
    const CString& symbol = GetHostModeData().GetSymbolID();
    const int frequency = GetHostPane().GetEffectivePeriod();
    if (!analysis_.GetKey().IsMyID(symbol) || analysis_.GetFrequency() != frequency) {
        StopTool();
        // Only for another symbol or frequency. Otherwise the old columns stay until Load has used
        // them to find the same view again.
        data_ = {};
        grid_ = {};
        SetAtLatest(true);
    }
    analysis_.LoadHistory(GetHostPane().IsEODIntraday() ? CString() : symbol, frequency);
    SetToolDataSymbol(symbol);
    Load();
    RecalcLayout();
}

void COXChartWnd::Load()
{
    // Without bars there are no columns, and OnPaint writes a message instead.
    const bool hasBoxes = !COXChartData::IsUnsupported(analysis_.GetKey());
    data_.Load(hasBoxes ? analysis_.GetBars() : KBars(),
               COXChartData::ReadRules(GetHostModeData(), analysis_.GetKey(), analysis_.GetFrequency()));
    // Levels of another box size mean nothing in the new one, so the grid starts afresh. That also
    // drops its cell and its rectangle, which is why RecalcLayout has to follow.
    if (grid_.boxSize != data_.GetRules().boxSize) grid_ = {.boxSize = data_.GetRules().boxSize};
}

void COXChartWnd::RecalcLayout()
{
    CRect room = GetClientRect();
    LayoutTitle(room);
    room = room.Inflate(-kMargin, -kMargin);
    // An empty strip at the right edge. It stays empty when the scale is switched off, and
    // DrawScale then leaves out the labels.
    scale_ = {room.right, room.top, room.right, room.bottom};
    if (GetHostModeData().titleExtra) {
        // The strip is made as wide as the label of the highest level among all columns, not just
        // the visible ones, so scrolling sideways does not change the layout.
        int highest = data_.GetFirstRecordInfo().value_or(COXColumn()).top;
        for (const COXColumn& column : data_.GetColumns())
            highest = std::max(highest, column.top);
        scale_.left -= GetFonts().GetFont(FontKind::Digits).GetTextExtent(FormatLevel(highest)).cx;
        room.right = std::max(scale_.left - kMargin, room.left);
    }
    grid_.cell = kCells[zoom_];
    // Only whole cells fit: with a height of 403 and cells of 8 the top moves down by 3, which
    // leaves 50 rows.
    room.top += room.Height() % grid_.cell;
    room.right -= room.Width() % grid_.cell;
    grid_.chart = room;
    // The capacity follows from the cell and the rectangle set above, and TakeColumns reads the
    // columns that it lets into view.
    data_.SetCapacity(grid_.GetColumns());
    TakeColumns();
}

// The levels in view stay, as long as there is a mark among them.
void COXChartWnd::TakeColumns()
{
    const auto columns = data_.GetVisibleColumns();
    // Before the first column exists, the range comes from the first bar alone, so that the dash
    // has a level to stand on.
    if (const auto first = data_.GetFirstRecordInfo()) {
        grid_.top = first->top;
        grid_.bottom = first->bottom;
        grid_.ScrollRows(0);
    } else if (!columns.empty()) {
        const int highest = std::ranges::max(columns, {}, &COXColumn::top).top;
        const int lowest = std::ranges::min(columns, {}, &COXColumn::bottom).bottom;
        // A top of 0 marks a fresh grid. Its range starts at the highest visible box, so that
        // Widen does not stretch it from zero.
        if (grid_.top == 0) grid_.top = grid_.bottom = highest;
        grid_.Widen(highest, lowest);
        grid_.ScrollRows(0);
        const COXColumn& newest = columns.back();
        // Only a newest visible column that lies wholly above or below the rows moves them. One
        // that is partly in view leaves them where the customer put them.
        if (newest.bottom > grid_.GetLevel(0) || newest.top < grid_.GetLowest()) grid_.ShowLevel(newest.GetEnd());
    }
    OnViewChanged();
}

void COXChartWnd::OnViewChanged()
{
    Invalidate();
    GetHostPane().SetScrollInfo({.most = std::max(data_.GetCount() - 1, 0),
                                 .page = data_.GetVisibleCount(),
                                 .position = data_.GetFirstVisible()});
    // firstRow can be negative, and the scroll bar then shows 0.
    GetHostPane().SetVScrollInfo({.most = grid_.CountLevels() - 1,
                                  .page = std::min(grid_.GetRows(), grid_.CountLevels()),
                                  .position = std::max(grid_.firstRow, 0)});
    if (!IsInspecting()) return;
    // At the latest column the inspector goes along with it. Elsewhere the tool's point is asked
    // for again, because another column may have come under it.
    if (IsAtLatest()) InspectLastColumn();
    else if (const auto at = QueryToolPoint()) NotifyToolValue(*at);
    RefreshInspector();
}

// A trade that changes no column changes the title alone. The newest column takes the view along, if it was in it.
void COXChartWnd::OnDataNotify(const RvNotify& notify)
{
    const CTAObj::Change change = analysis_.OnRvDataNotify(notify);
    // Comes before the test for a change, as the badge can be out of date although no bar has
    // changed.
    if (title_.HasOldBadge(analysis_.GetKey())) InvalidateRect(title_.GetRect());
    if (change == CTAObj::Change::None) return;
    // Without columns the notification may bring the first one, and the scale then needs a new
    // width.
    if (change == CTAObj::Change::Reloaded || data_.GetCount() == 0) {
        Load();
        return RecalcLayout();
    }

    // A copy, because ApplyLive rewrites the columns and a reference would not survive it.
    const COXColumn before = data_.GetColumns().back();
    const int count = data_.GetCount();
    // Has to be settled before ApplyLive, while count, view and grid still describe what the
    // customer sees.
    const bool follows = data_.GetNewerCount() == 0 && IsAtLatest() && grid_.Shows(before.GetEnd());
    data_.ApplyLive(analysis_.GetBars());
    if (data_.GetCount() == 0) return RecalcLayout(); // the newest bar had opened the first one, and was corrected
    InvalidateRect(title_.GetRect());
    const COXColumn& newest = data_.GetColumns().back();
    // The comparison covers every field, so a further bar that merely raises recordCount is a
    // change too.
    if (data_.GetCount() == count && newest == before) return;
    TakeColumns();
    // TakeColumns is content with any part of the column in view. If its end was visible before,
    // the rows move on until it is visible again.
    if (!follows || grid_.Shows(newest.GetEnd())) return;
    grid_.ShowLevel(newest.GetEnd());
    OnViewChanged();
}

// --- Zooming and scrolling

void COXChartWnd::OnZoomCommand(Zoom zoom)
{
    const int wanted = zoom == Zoom::Usual ? kUsualZoom : zoom_ + (zoom == Zoom::Wider ? 1 : -1);
    const int place = std::clamp(wanted, 0, static_cast<int>(kCells.size()) - 1);
    if (std::exchange(zoom_, place) != place) RecalcLayout();
}

bool COXChartWnd::ScrollBars(int columns)
{
    // Positive goes to newer columns, negative to older ones. At either end nothing moves, and the
    // false spares a repaint.
    if (columns > 0 ? !data_.ScrollNewer(columns) : !data_.ScrollOlder(-columns)) return false;
    TakeColumns();
    return true;
}

void COXChartWnd::OnHScroll(ScrollCode code, int position)
{
    ScrollBars(
        GetScrollStep(code, position, {.most = data_.GetCount(), .page = kPage, .position = data_.GetFirstVisible()}));
}

void COXChartWnd::OnVScroll(ScrollCode code, int position)
{
    const SCROLLINFO view{.most = grid_.CountLevels(), .page = kPage, .position = grid_.firstRow};
    if (grid_.ScrollRows(GetScrollStep(code, position, view))) OnViewChanged();
}

bool COXChartWnd::OnKey(Key key)
{
    // The keys borrow the codes of the scroll bars and so share their steps and limits.
    switch (key.code) {
    case VK_LEFT: OnHScroll(SB_LINEUP, 0); break;
    case VK_RIGHT: OnHScroll(SB_LINEDOWN, 0); break;
    case VK_PRIOR: OnHScroll(SB_PAGEUP, 0); break;
    case VK_NEXT: OnHScroll(SB_PAGEDOWN, 0); break;
    case VK_END: OnHScroll(SB_BOTTOM, 0); break;
    case VK_UP: OnVScroll(SB_LINEUP, 0); break;
    case VK_DOWN: OnVScroll(SB_LINEDOWN, 0); break;
    default: return false;
    }
    return true;
}

void COXChartWnd::OnLButtonDblClk(Keys keys, CPoint at)
{
    OnChartDblClk(keys, at, grid_.chart.Contains(at) ? std::optional(cmd::InspectChart) : std::nullopt);
}

// --- Painting

void COXChartWnd::OnPaint()
{
    CPaintDC dc(*this);
    const CRect client = GetClientRect();
    dc.FillSolidRect(client, GetColors().GetColor(color::Ground));
    if (!GetHostPane().IsReady()) return;
    const COLORREF nameColor = GetColors().GetColor(color::SymbolName);
    title_.Draw(*this, dc, GetColors(), nameColor, analysis_, analysis_.GetBarCount() - 1);
    if (DrawAccessMessage(dc, client)) return;
    if (COXChartData::IsUnsupported(analysis_.GetKey())) return DrawMessage(dc, client, text::ChartHasNoBoxes);
    if (const CString notice = GetBarsNotice(analysis_); !notice.empty()) return DrawMessage(dc, client, notice);

    const COLORREF frame = GetColors().GetColor(color::ChartFrame);
    // What is drawn here lies beneath frame, scale and columns; the tools drawn at the end lie on
    // top of them.
    DrawToolDataFor(dc, 0);
    dc.Draw3dRect(grid_.chart.Inflate(2, 2), frame, frame);
    if (grid_.IsTooSmall()) return;
    DrawScale(dc);
    if (data_.GetCount() > 0) DrawColumns(dc);
    else DrawFirstPriceDash(dc);
    UpdateToolData(dc, 0);
    DrawToolData(dc);
    DrawActiveTool(dc);
}

CString COXChartWnd::FormatLevel(int level) const
{
    // One price unit is 10000. If the box is a multiple of it, so are the levels, and the decimals
    // can go: boxes of 10000 read 12, boxes of 5000 read 12.5000.
    const int whole = static_cast<int>(std::lround(1 / COXChartData::kUnit));
    return Format(grid_.boxSize % whole == 0 ? "%.0f" : "%.4f", level * COXChartData::kUnit);
}

// A line stands only where its label has room.
void COXChartWnd::DrawScale(CDC& dc) const
{
    const CColorSet& colors = GetColors();
    const CFontRef& font = GetFonts().GetFont(FontKind::Digits);
    const CDCFontSelector selected(dc, font.GetFont());
    const CBkMode mode(dc, TRANSPARENT);
    dc.SetTextColor(colors.GetColor(color::Text));
    int free = grid_.chart.top;
    for (int row = 1; row < grid_.GetRows() && grid_.GetLevel(row) > 0; ++row) {
        const int y = grid_.chart.top + row * grid_.cell;
        const int top = y - 1 - font.GetHeight() / 2;
        // free is the lower edge of the last label. With cells of 4 and a font height of 12, row 1
        // would begin above the chart and is skipped; rows 2, 6 and 10 get a label. At the bottom
        // a label may overhang by 2 pixels.
        if (top <= free || top + font.GetHeight() > grid_.chart.bottom + 2) continue;
        free = top + font.GetHeight();
        if (GetHostModeData().showGrid)
            CDrawFunc::DrawArtLine(dc,
                                   {grid_.chart.left, y},
                                   {grid_.chart.right, y},
                                   CDrawFunc::kDotted,
                                   colors.GetColor(color::ChartGrid));
        if (!scale_.IsEmpty()) dc.TextOut({scale_.left, top}, FormatLevel(grid_.GetLevel(row)));
    }
}

void COXChartWnd::DrawColumns(CDC& dc) const
{
    int x = grid_.chart.left;
    for (const COXColumn& column : data_.GetVisibleColumns()) {
        const int highest = std::min(column.top, grid_.GetLevel(0));
        // Rows outside the grid are not drawn, and the 1 keeps out a box at level zero. A column
        // from 1200 to 1400 in boxes of 100 gets three marks; one wholly out of view gets none but
        // still takes its width.
        const int lowest = std::max({column.bottom, grid_.GetLowest(), 1});
        for (int level = highest; level >= lowest; level -= grid_.boxSize) {
            const int y = grid_.LevelToY(level);
            DrawMark(dc, {x, y, x + grid_.cell, y + grid_.cell}, column.rising);
        }
        x += grid_.cell;
    }
}

void COXChartWnd::DrawMark(CDC& dc, const CRect& box, bool rising) const
{
    const COLORREF color = GetColors().GetColor(rising ? color::Rise : color::Fall);
    if (grid_.cell < kSmallestMark) {
        // In cells of 1 or 2 pixels a cross or circle could not be told apart. The strokes fill
        // the height of the cell and join into one line, and the color alone tells the direction.
        const int x = box.left + grid_.cell / 2;
        return dc.FillSolidRect({x, box.top, x + 1, box.bottom}, color);
    }
    const CDCPenSelector pen(dc, CPen{PS_SOLID, std::min(GetHostModeData().lineWidth, 2), color});
    const CDCBrushSelector brush(dc, kNullBrush);
    // The pixel left free at the left and top separates neighboring marks. The lines below aim at
    // right and bottom themselves, because GDI does not draw the last point of a line.
    if (!rising) return dc.Ellipse({box.left + 1, box.top + 1, box.right, box.bottom});
    dc.MoveTo({box.left + 1, box.top + 1});
    dc.LineTo({box.right, box.bottom});
    dc.MoveTo({box.left + 1, box.bottom - 1});
    dc.LineTo({box.right, box.top});
}

void COXChartWnd::DrawFirstPriceDash(CDC& dc) const
{
    const std::optional<COXColumn> first = data_.GetFirstRecordInfo();
    if (!first) return;
    const int y = grid_.LevelToY(first->top) + grid_.cell / 2;
    // At the smallest cell the maximum of 2 still leaves a dash of one pixel, which would
    // otherwise have no width.
    dc.FillSolidRect({grid_.chart.left + 1, y, grid_.chart.left + std::max(grid_.cell, 2), y + 1},
                     GetColors().GetColor(color::Text));
}
