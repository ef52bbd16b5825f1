/*
 * Shows the list of sectors as a table that scrolls, turns its pages by timer and marks changed
 * cells. FollowSettings builds the columns and has to run before rows are compared or laid out.
 * New data then goes through OnRowsChanged, which compares texts with those kept by symbol, and a
 * new order through OnOrderChanged. Layout settles the page size, the column widths and first_,
 * the list row on the top line, which turns screen lines into list rows throughout.
 */
#include "market/sectors/SectorGridWnd.h"

#include "core/Thread.h"
#include "draw/ColorSet.h"
#include "draw/Scrolling.h"
#include "kyStock/StockKey.h"
#include "market/sectors/SectorCells.h"
#include "market/sectors/SectorPaneWnd.h"
#include "panes/OwnerColors.h"
#include "panes/Turning.h"
#include "resources/texts/Market.h"
#include "resources/texts/Quotes.h"

namespace
{
using List = CSectorList;
using Data = CSectorModeData;

constexpr int kMarkTime = 1000; // milliseconds

// Indexed by column number, so the order must match the columns of CSectorList.
constexpr TextId kTitles[] = {text::SectorName,
                              text::SectorTime,
                              text::SectorIndex,
                              text::SectorChange,
                              text::SectorRatio,
                              text::SectorTurnover,
                              text::SectorShare,
                              text::SectorAverageShare,
                              text::SectorShareGap,
                              text::SectorRatioChart};
// Which column goes first where the room does not suffice.
const std::vector<int> kDispensable = {List::kTime,
                                       List::kChange,
                                       List::kRatio,
                                       List::kTurnover,
                                       List::kShareGap,
                                       List::kAverageShare,
                                       List::kShare,
                                       List::kIndex};

CString WriteShare(double share) { return share == kNoReal ? CString(kNoText) : Format("%.2f", share); }
} // namespace

// --- The table

CSectorGridWnd::CSectorGridWnd(CSectorPaneWnd& pane) : pane_(pane)
{
    using Me = CSectorGridWnd;
    On(kScrollBar, WM_VSCROLL, &Me::Scroll);
    On(kGrid, LGN_HEADERCLICK, &Me::OnHeaderClick);
    On(kGrid, LGN_CELLCLICK, &Me::OnCellClick);
    On(CommandId{kRotation.value}, &Me::ToggleRotation);
}

// The window goes first, while the grid, the bar and the timers that its messages may reach still
// exist.
CSectorGridWnd::~CSectorGridWnd() { DestroyWindow(); }
CListGridWnd& CSectorGridWnd::GetGrid() const { return *grid_; }

bool CSectorGridWnd::OnCreate()
{
    grid_ = std::make_unique<CSectorCells>(pane_, *this);
    rotation_.SetToolTip(text::Rotate);
    return grid_->Create(*this, {}, kGrid.value) && rotation_.Create(*this, kRotation.value) &&
           scrollBar_.Create(*this, kScrollBar.value, GetOwnerColorSet(*this).GetKind());
}

bool CSectorGridWnd::IsColumnWanted(int column) const
{
    const Data& settings = pane_.GetSectorModeData();
    if (column == List::kName) return true;
    if (column == List::kChart) return settings.showChart && settings.layout == Data::kChartInTable;
    // The name has no switch of its own, so the switches for fields begin with the column after
    // it.
    return settings.showTable && settings.GetShowField(column - 1);
}

void CSectorGridWnd::FollowSettings()
{
    const Data& settings = pane_.GetSectorModeData();
    const CColorSet& colors = GetOwnerColorSet(*this);
    grid_->ClearColumns();
    for (int column = 0; column < List::kColumns; ++column) {
        TextId title = kTitles[column];
        if (column == List::kName && settings.nationalIndex) title = text::NationalIndexName;
        // The titles of the charts have consecutive ids in the order of the types: type 1 gives
        // the ratio chart itself, type 2 the id after it.
        if (column == List::kChart) title = TextId{text::SectorRatioChart.value + settings.type - 1};
        grid_->AddColumn({.title = title, .isText = column == List::kName});
    }
    grid_->SetFixedColumnCount(List::kColumns);
    grid_->ShowHeader(settings.showHeader);
    grid_->SetFont(pane_.GetFontRef(FontKind::Text).GetFont());
    scrollBar_.ColorSetChange(colors.GetKind());
    rotation_.ColorSetChange(colors.GetKind());
    rotation_.SetState(settings.cycleMode);
    // At least one second, so that a setting of zero does not make the pages race.
    if (settings.cycleMode) turn_.Start(std::max(settings.cycleSec, 1) * 1000);
    else turn_.Stop();
    // The stored position may lie beyond the present rows; Layout, called through OnOrderChanged,
    // brings it into range.
    first_ = static_cast<int>(settings.GetScreenStart(Data::kSectors));
    OnOrderChanged();
}

CString CSectorGridWnd::GetCellText(int row, int column) const
{
    const SectorRow& sector = pane_.GetList().GetRow(row);
    switch (column) {
    case List::kName: return sector.name;
    case List::kTime: return sector.time == kNoInt ? CString(kNoText) : FormatTime(sector.time);
    case List::kIndex: return sector.index;
    case List::kChange: return sector.changeValue == 0 ? CString("0.00") : sector.change;
    case List::kRatio:
        // Ratios are kept in hundredths: 125 reads 1.25.
        return sector.changeRatio == kNoInt ? CString(kNoText) : Format("%.2f", sector.changeRatio * 0.01);
    case List::kTurnover:
        return sector.turnover == kNoInt ? CString(kNoText) : Format("%.2f", sector.turnover * 0.0001);
    case List::kShare: return WriteShare(sector.share);
    case List::kAverageShare: return WriteShare(sector.averageShare);
    case List::kShareGap:
        // Format writes a minus by itself but no plus, so the plus is put before gaps above zero.
        return sector.GetShareGap() > 0 ? "+" + WriteShare(sector.GetShareGap()) : WriteShare(sector.GetShareGap());
    default: return {};
    }
}

// Only cells that read otherwise than before are drawn again; a bar hangs on all rows.
void CSectorGridWnd::OnRowsChanged()
{
    const std::int64_t until = GetTickCount() + kMarkTime;
    bool isAnyCut = false;
    for (int row = 0; row < pane_.GetList().GetCount(); ++row) {
        // Texts are kept by symbol, not by row, so a sector that merely moves to another row does
        // not count as changed.
        const auto [known, isNew] = cells_.try_emplace(pane_.GetList().GetRow(row).symbol);
        for (int column = 0; column < List::kColumns; ++column) {
            const auto place = static_cast<std::size_t>(column);
            CString text = GetCellText(row, column);
            if (text == known->second.texts[place]) continue;
            // No mark for a sector seen for the first time, for the name or time, or for a value
            // that only now replaces the placeholder.
            if (!isNew && column > List::kTime && known->second.texts[place] != kNoText)
                known->second.marked[place] = until;
            const int needed = grid_->GetFontOf(column).GetTextExtent(text).cx + 2 * CSectorCells::kMargin;
            // A text wider than its column calls for new widths. The name is left out, since it is
            // shortened with an ellipsis instead.
            isAnyCut = isAnyCut ||
                       (column != List::kName && IsColumnWanted(column) && grid_->GetColumn(column).width < needed);
            known->second.texts[place] = std::move(text);
            // The cells are kept by list row here, the grid wants the line on the screen.
            grid_->InvalidateCell(row - first_, column);
        }
    }
    if (isAnyCut) Layout();
    if (IsColumnWanted(List::kChart)) grid_->InvalidateColumn(List::kChart);
    // Checked four times per mark, so a mark lasts its second and at most about a quarter more.
    // The timer is left running if it already does, as restarting it with each update could keep
    // it from ever firing.
    if (!fade_.IsRunning()) fade_.Start(kMarkTime / 4);
}

bool CSectorGridWnd::IsMarked(int row, int column) const
{
    const auto known = cells_.find(pane_.GetList().GetRow(row).symbol);
    // Asks whether the mark is still set, not what time it is, so a cell keeps its mark until
    // FadeMarks clears it and has it redrawn.
    return known != cells_.end() && known->second.marked[static_cast<std::size_t>(column)] > 0;
}

void CSectorGridWnd::FadeMarks()
{
    const std::int64_t now = GetTickCount();
    bool isAnyLeft = false;
    for (auto& [symbol, cells] : cells_) {
        const int row = pane_.GetList().FindRow(symbol);
        for (int column = 0; column < List::kColumns; ++column) {
            std::int64_t& marked = cells.marked[static_cast<std::size_t>(column)];
            if (marked == 0) continue;
            isAnyLeft = isAnyLeft || marked > now;
            if (marked > now) continue;
            marked = 0;
            // A sector that has left the list has no cell to redraw, but its mark is still cleared
            // so that the timer can stop.
            if (row >= 0) grid_->InvalidateCell(row - first_, column);
        }
    }
    if (!isAnyLeft) fade_.Stop();
}

void CSectorGridWnd::OnOrderChanged()
{
    const Data& settings = pane_.GetSectorModeData();
    const bool isAscending = settings.sortType == Data::kAscending;
    grid_->SetSortMark(settings.sortType == Data::kUnsorted ? -1 : settings.sortColumn,
                       isAscending ? CListGridWnd::SortOrder::Ascending : CListGridWnd::SortOrder::Descending);
    // Moved rows have unchanged texts, so the comparison alone would redraw none of them; Layout
    // afterwards redraws the whole grid.
    OnRowsChanged();
    Layout();
}

// --- Places

int CSectorGridWnd::GetMinimumHeight() const
{
    return (pane_.GetSectorModeData().showHeader ? grid_->GetHeaderHeight() : 0) + 2 * grid_->GetRowHeight();
}

int CSectorGridWnd::GetFullHeight() const
{
    // The minimum already holds two rows. With a header of 20, rows of 15 and 10 sectors that is
    // 50 + 8 * 15 = 170.
    return GetMinimumHeight() + (pane_.GetList().GetCount() - 2) * grid_->GetRowHeight();
}

void CSectorGridWnd::Layout()
{
    const CRect client = GetClientRect();
    if (!grid_ || grid_->GetColumnCount() == 0 || client.IsEmpty()) return;
    // The grid gets the full area first, because the number of visible rows, and with it the need
    // for a scroll bar, depends on its present height.
    grid_->MoveWindow(client);
    const int count = pane_.GetList().GetCount(), page = grid_->GetVisibleRowCount();
    const bool scrolls = count > page && !GetOwnerColorSet(*this).IsMainFrameStyle2();
    const int width = client.right - (scrolls ? kScrollColumn : 0);
    grid_->MoveWindow({0, 0, width, client.bottom});
    PlaceScrollColumn(client, scrollBar_, &rotation_);
    scrollBar_.ShowWindow(scrolls);
    rotation_.ShowWindow(scrolls);
    FitColumns(width);
    // Keeps the last page full: 25 rows on pages of 10 can begin at row 15 at the latest. With
    // fewer rows than a page it is 0.
    first_ = std::clamp(first_, 0, std::max(count - page, 0));
    scrollBar_.SetScrollInfo({.most = std::max(count - 1, 0), .page = page, .position = first_});
    grid_->Invalidate();
}

void CSectorGridWnd::FitColumns(int width)
{
    // Columns that are not wanted keep a width of 0.
    std::vector<int> widths(List::kColumns);
    for (int column = 0; column < List::kColumns; ++column) {
        if (!IsColumnWanted(column)) continue;
        const CFontRef& font = grid_->GetFontOf(column);
        int needed = pane_.GetFontRef(FontKind::Text).GetTextExtent(grid_->GetColumn(column).title).cx +
                     2 * CSectorCells::kMargin;
        // Measures all rows, not just the visible ones, so that columns do not change their widths
        // while scrolling.
        for (int row = 0; row < pane_.GetList().GetCount(); ++row)
            needed = std::max(needed, font.GetTextExtent(GetCellText(row, column)).cx + 2 * CSectorCells::kMargin);
        // Extra room for what is drawn beside the text: the mark of the active sector here, the
        // triangle of the change below.
        if (column == List::kName) needed += font.GetTextExtent(CSectorCells::kActiveMark).cx;
        if (column == List::kChange && pane_.GetSectorModeData().showUpDownSymbol) needed += font.GetHeight();
        if (column == List::kChart)
            needed = std::max(needed, 6 * pane_.GetFontRef(FontKind::Text).GetTextExtent("國").cx);
        widths[static_cast<std::size_t>(column)] = needed;
    }
    grid_->FitColumns({.widths = std::move(widths), .yielding = kDispensable, .room = width});
}

// --- Scrolling and turning pages

void CSectorGridWnd::SetFirstRow(int row)
{
    first_ = row;
    Layout();
    // Stored after Layout, which may have moved first_ back into range.
    pane_.GetSectorModeData().SetScreenStart(Data::kSectors, static_cast<unsigned>(first_));
}

void CSectorGridWnd::Scroll(ScrollCode code, int position)
{
    SetFirstRow(GetScrolledPosition(scrollBar_.GetScrollInfo(), code, position));
}

// The last page is full; after it comes the first.
void CSectorGridWnd::ShowNextPage()
{
    const int count = pane_.GetList().GetCount(), page = grid_->GetVisibleRowCount();
    if (!MayChangeByItself(*this) || count <= page) return;
    // With 25 rows and pages of 10 the table starts at 0, 10, then 20, which Layout turns into 15;
    // from there 15 + 10 reaches the end and it returns to 0.
    SetFirstRow(first_ + page >= count ? 0 : first_ + page);
}

void CSectorGridWnd::ToggleRotation() { pane_.SetTableRotation(!pane_.GetSectorModeData().cycleMode); }

void CSectorGridWnd::ShowActiveRow()
{
    const int row = pane_.GetList().FindRow(pane_.GetActiveSector()), page = std::max(grid_->GetVisibleRowCount(), 1);
    // Scrolls no further than needed: a row above becomes the first line, a row below the last. A
    // visible or unknown one only needs a redraw, as the mark has moved.
    if (row >= 0 && (row < first_ || row >= first_ + page)) SetFirstRow(row < first_ ? row : row - page + 1);
    else grid_->Invalidate();
}

void CSectorGridWnd::OnHeaderClick(int column) { pane_.SortBy(column); }

void CSectorGridWnd::OnCellClick(int line)
{
    pane_.ActivateFrame();
    const int row = first_ + line;
    // The symbol is copied, so that it stays valid even if the selection changes the list.
    if (line >= 0 && row < pane_.GetList().GetCount()) pane_.SelectSector(CString(pane_.GetList().GetRow(row).symbol));
}
