/*
 * Shows the brokers waiting on both sides, either as a grid of numbers in several columns or as a
 * list with names. RebuildRows turns the loaded book into one list per side, and CountRows,
 * GetColumnCount and GetLineHeight decide which part of it is visible. Painting records the cells
 * it draws, and the tool tip looks the pointer up in them, so the tips match what was last
 * painted.
 */
#include "tick/hongkong/TickHKBrokerWnd.h"

#include "RvProxy/DataSets.h"
#include "draw/ColorSet.h"
#include "kyStock/StockKey.h"
#include "resources/commands/Hongkong.h"
#include "resources/menus/Hongkong.h"
#include "resources/pictures/Strips.h"
#include "resources/texts/Hongkong.h"
#include "tick/views/Cells.h"
#include "ui/DC.h"
#include "ui/Menu.h"
#include "ui/ToolTip.h"

#include <algorithm>

namespace
{
const RuntimeClass<CTickHKBrokerWnd> record;

constexpr int kMostRows = 10;
constexpr int kMostColumns = 4;
constexpr int kMenuImage = 10;
constexpr int kGap = 3;
} // namespace

// How far apart the columns start in the list, which is also the number of rows to scroll through.
// For 45 rows, 10 visible and 2 columns a page is 20, giving 10 * 2 + min(5, 10) = 25: the columns
// begin at 0 and 25. 12 rows give 10, so they fit without scrolling. Neither visible nor columns
// may be 0.
int CountRowsOfColumn(int rows, int visible, int columns)
{
    const int page = visible * columns;
    return visible * (rows / page) + std::min(rows % page, visible);
}

CTickHKBrokerWnd::CTickHKBrokerWnd()
{
    On(kLayout, &CTickHKBrokerWnd::ShowMenu);
    On(cmd::ShowBrokerGrid, [this] { SetLayoutMode(LayoutMode::Grid); }).Checked([this] {
        return mode_ == LayoutMode::Grid;
    });
    On(cmd::ShowBrokerList, [this] { SetLayoutMode(LayoutMode::List); }).Checked([this] {
        return mode_ == LayoutMode::List;
    });
}

bool CTickHKBrokerWnd::OnCreate()
{
    if (!CTickBATableHKDataWnd::OnCreate() || !button_.Create(*this, kLayout.value)) return false;
    button_.SetBitmap(bitmap::ViewButtons, kMenuImage);
    button_.SetToolTip(text::BrokerLayoutTip);
    AddButton(button_);
    OnColorSetChanged();
    return true;
}

void CTickHKBrokerWnd::SetLayoutMode(LayoutMode mode)
{
    mode_ = mode;
    // The mode changes CountRows, so the rows have to be counted again.
    UpdateRows();
}

void CTickHKBrokerWnd::ShowMenu() { CMenu(menu::BrokerQueue).TrackPopupMenu(button_.GetWindowRect().TopLeft(), *this); }

void CTickHKBrokerWnd::RebuildRows()
{
    // The base loads the depth that the lists are made from. It also updates the rows, but with
    // the old lists, so that is repeated once the new ones are there.
    CTickBATableHKDataWnd::RebuildRows();
    const CStockKey::Table brokers = CStockKey::GetInfoData(infoset::HongKongBrokers);
    for (const auto side : {CBidAskDepthData::Bid, CBidAskDepthData::Ask})
        rows_[side] = ListBrokerRows(GetDepth(), side, *brokers);
    UpdateRows();
}

// --- Where the rows stand

// Ten rows share the height, unless they need more.
int CTickHKBrokerWnd::GetLineHeight() const
{
    // The title row is taken off first. A height of 420 with rows of 20 leaves 400, so lines are
    // 40 high; at 140 a tenth would be 12, so they stay at 20 and 6 are visible.
    const int room = GetRowsRect().Height() - GetRowHeight();
    return std::max(GetRowHeight(), room / kMostRows);
}

int CTickHKBrokerWnd::CountVisibleRows() const
{
    // At least 1, even without room, because CountRowsOfColumn divides by it.
    return std::clamp((GetRowsRect().Height() - GetRowHeight()) / GetLineHeight(), 1, kMostRows);
}

int CTickHKBrokerWnd::GetColumnCount() const
{
    if (mode_ == LayoutMode::List) return 1;
    const int width = GetTextWidth(FontKind::Digits, "0000") + 2 * kGap;
    // Half of the width belongs to one side. If a number with its gaps takes 34, a width of 200
    // gives 100 / 34 = 2 columns.
    return std::clamp(GetRowsRect().Width() / 2 / width, 1, kMostColumns);
}

int CTickHKBrokerWnd::CountRows() const
{
    // The longer side decides, since both scroll together.
    const int rows = static_cast<int>(std::max(rows_[0].size(), rows_[1].size()));
    return mode_ == LayoutMode::List ? rows : CountRowsOfColumn(rows, CountVisibleRows(), GetColumnCount());
}

// --- Painting

void CTickHKBrokerWnd::OnPaintDraw(CDC& dc)
{
    // Cells of the previous painting would give tips for brokers that have moved.
    cells_.clear();
    const CRect area = GetRowsRect();
    const int middle = area.left + area.Width() / 2;
    const std::array sides = {CRect{area.left, area.top, middle - kGap, area.bottom},
                              CRect{middle + kGap, area.top, area.right, area.bottom}};
    const std::array titles = {text::BuyingBrokers, text::SellingBrokers};
    for (std::size_t side = 0; side < sides.size(); ++side) {
        CRect title = sides[side];
        title.bottom = title.top + GetRowHeight();
        // Adding the side to the bid's color slot relies on the ask's slot coming right after it.
        DrawTitle(dc, FontKind::Text, titles[side], title, color::BidSideTitle + side);
        CRect below = sides[side];
        below.top = title.bottom;
        DrawSide(dc, below, rows_[side], color::BidSideTitle + side);
    }
}

void CTickHKBrokerWnd::DrawSide(CDC& dc, const CRect& side, const std::vector<BrokerRow>& rows, color::Slot ground)
{
    const int columns = GetColumnCount(), width = side.Width() / columns, height = GetLineHeight();
    const int perColumn = CountRows();
    for (int column = 0; column < columns; ++column) {
        for (int line = 0; line < CountVisibleRows(); ++line) {
            // With 25 rows per column and scrolled by 3, the second column starts at 25 + 3 = 28.
            const int index = column * perColumn + GetFirstRow() + line;
            // Ends this column only; a later one starts further on in the list and stops at once
            // as well.
            if (index >= std::ssize(rows)) break;
            const BrokerRow& row = rows[index];
            CRect cell{side.left + column * width + kGap,
                       side.top + line * height,
                       side.left + (column + 1) * width,
                       side.top + (line + 1) * height};
            const COLORREF ink = GetColor(row.isStep ? ground : color::Text);
            DrawCellText(dc, GetModeFont(FontKind::Digits), row.text, cell, ink);
            // Kept before the left edge moves for the name, so the tip answers over the number
            // too.
            cells_.push_back({cell, row});
            if (mode_ == LayoutMode::Grid || row.isStep) continue;
            cell.left += GetTextWidth(FontKind::Digits, "0000") + 2 * kGap;
            DrawCellText(dc, GetModeFont(FontKind::Text), row.name, cell, ink);
        }
    }
}

std::optional<ToolTip> CTickHKBrokerWnd::OnToolHitTest(CPoint at)
{
    const auto cell = std::ranges::find_if(cells_, [at](const Cell& each) { return each.rect.Contains(at); });
    // Step marks, empty levels and unknown brokers have no name to show.
    if (cell == cells_.end() || cell->row.isStep || cell->row.name.empty()) return {};
    return ToolTip{cell->rect, cell->row.name};
}
