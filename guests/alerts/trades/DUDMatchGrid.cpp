/*
 * Shows a list's trades in tables side by side that all read one ring of rows. A posted message
 * leads to TakeTrades, which empties the inbox, passes each trade through Add into the ring and
 * repaints just the places that may have changed. Create has to come first, since it sets the pane
 * that the other methods ask; Setup then makes the inbox, without which no trades are taken.
 * Layout deals the ring's places out to the tables, so the ring's capacity follows the window's
 * size.
 */
#include "alerts/trades/DUDMatchGrid.h"

#include "alerts/pane/DUDPaneWnd.h"
#include "alerts/pane/NowColumns.h"
#include "draw/ColorSet.h"
#include "resources/commands/Panes.h"
#include "ui/DC.h"

namespace
{
constexpr int kWindowId = 9030, kFirstColumnId = 9032;
constexpr int kGap = 1, kMargin = 2;
} // namespace

DUDMatchGrid::DUDMatchGrid()
{
    On(WM_TRADESWAIT, &DUDMatchGrid::TakeTrades);
    On(cmd::ShiftColumnsLeft, [this] { ScrollColumns(CListGridWnd::Page::Left); });
    On(cmd::ShiftColumnsRight, [this] { ScrollColumns(CListGridWnd::Page::Right); });
}

DUDMatchGrid::~DUDMatchGrid() = default;

bool DUDMatchGrid::Create(DUDPaneWnd& pane)
{
    // Set before the window is made, because OnCreate already asks the pane how many tables there
    // are.
    pane_ = &pane;
    return CWnd::Create({.parent = &pane, .id = kWindowId, .style = WS_CHILD | WS_VISIBLE});
}

bool DUDMatchGrid::OnCreate()
{
    for (int index = 0; index < pane_->GetTSModeData().GetTableCount(); ++index) {
        columns_.push_back(std::make_unique<CTradeListColumnWnd>(*pane_, ring_));
        if (!columns_.back()->Create(*this, {}, kFirstColumnId + index)) return false;
    }
    return true;
}

void DUDMatchGrid::Setup()
{
    SetColumns();
    const std::shared_ptr<CStockList>& list = pane_->GetSymbolList();
    // With no list there is no inbox either, and SetActive and TakeTrades then return at once.
    if (!list) return;
    inbox_ = std::make_unique<CTradeInbox>(GetSafeHwnd(), list);
    ring_.SetCapacity(static_cast<int>(CTradeInbox::kMost)); // until the window has its size
}

void DUDMatchGrid::SetColumns()
{
    const DUDModeData& settings = pane_->GetTSModeData();
    for (const auto& table : columns_) {
        table->ShowHeader(settings.showHeader);
        table->SetColumns(GetColumnFields(settings), settings.showUpDownSymbol);
        table->SetFixedColumnCount(GetFixedColumnCount(settings));
        table->SetFirstScrollColumn(settings.firstCol);
    }
}

void DUDMatchGrid::ScrollColumns(CListGridWnd::Page page)
{
    for (const auto& table : columns_)
        table->ScrollColumns(page);
    pane_->KeepFirstColumn(columns_.front()->GetFirstScrollColumn());
}

// Nobody has told the trades that were made while it was hidden.
void DUDMatchGrid::SetActive(bool active)
{
    // The flag is stored in any case, but only the step from hidden to shown goes on. The trades
    // come oldest first, and Add turns away those that the ring has already.
    if (std::exchange(isActive_, active) || !active || !inbox_) return;
    for (const AlertTrade& trade : ListLastTrades(*pane_->GetSymbolList(), CTradeInbox::kMost))
        Add(trade);
    OnColorChanged();
}

// Without a total the symbol's day has only begun. One that has fallen is that of a day that is told anew.
int DUDMatchGrid::Add(const AlertTrade& trade)
{
    // A message without a total gets a row without a key, which serves for comparing only and is
    // never stored. Its total is below that of each listed row, so RemoveOutdated drops all rows
    // of the symbol.
    const bool isTrade = trade.totalVolume > 0;
    const CTradeRow row = isTrade ? maker_.Make(trade) : CTradeRow{.trade = trade};
    if (ring_.Has(row)) return 0; // it was listed, and told as well
    const bool isNewDay = ring_.RemoveOutdated(row);
    int changed = 0;
    if (isTrade) {
        WidenColumns(row);
        changed = ring_.Add(row);
    }
    // Removing rows that were shown moves the others to new places, so the whole ring counts as
    // changed.
    return isNewDay ? ring_.GetCapacity() : changed;
}

void DUDMatchGrid::TakeTrades()
{
    if (!inbox_ || isFrozen_) return;
    // Each further trade can push the rows changed so far one place back, hence the + 1 in the
    // loop.
    int changed = 1; // the newest one so far loses its ground
    for (const AlertTrade& trade : inbox_->Take())
        changed = std::max(changed + 1, Add(trade));
    // Repaints from the empty place after the newest row backwards. With 10 places and the newest
    // moving from 4 to 5, changed is 2 and places 6, 5 and 4 are redrawn: the gap, the new row and
    // the one that was newest. Adding places before the remainder keeps the index from going below
    // 0.
    const int places = ring_.GetCapacity(), gap = ring_.GetNewest() + 1;
    for (const auto& column : columns_)
        for (int i = 0; i < std::min(changed + 1, places); ++i)
            column->InvalidatePlace((gap + places - i) % places);
}

// In all tables alike; none ever becomes narrower by a trade.
void DUDMatchGrid::WidenColumns(const CTradeRow& row)
{
    if (columns_.empty()) return;
    for (int column = 0; column < columns_.front()->GetColumnCount(); ++column) {
        const int width = columns_.front()->MeasureCell(row, column);
        // The tables have the same columns and widths, so measuring in the first one is enough.
        if (width <= columns_.front()->GetColumn(column).width) continue;
        for (const auto& table : columns_)
            table->SetColumnWidth(column, width);
    }
}

bool DUDMatchGrid::SetFrozen(bool frozen)
{
    // While frozen, trades stay in the inbox, which posts no second message until it is emptied.
    // Thawing therefore has to take them itself, and the flag must be cleared before that, or
    // TakeTrades would return at once.
    const bool was = std::exchange(isFrozen_, frozen);
    if (!isFrozen_) TakeTrades();
    return was;
}

void DUDMatchGrid::OnDataNotify(const RvNotify& notify)
{
    // Rows already in the ring keep the key they were made with; only later ones get a new one.
    if (notify.code == RvCode::SpreadTableChange || notify.code == RvCode::ExchChange) maker_.Forget();
}

std::vector<CString> DUDMatchGrid::GetSymbols() const
{
    std::vector<CString> symbols;
    for (const CTradeRow& row : ring_.GetRows())
        if (std::ranges::count(symbols, row.trade.symbol) == 0) symbols.push_back(row.trade.symbol);
    return symbols;
}

// --- How it looks

void DUDMatchGrid::Move(const CRect& client, int titleHeight)
{
    MoveWindow({client.left, client.top + titleHeight, client.right, client.bottom});
}

void DUDMatchGrid::Layout()
{
    const CRect client = GetClientRect();
    const int count = static_cast<int>(columns_.size());
    // An empty client area leaves the ring's capacity and its rows as they were.
    if (count == 0 || client.IsEmpty()) return;
    // Three tables in a width of 400 get (400 - 4 - 2) / 3 = 131 each and start at 2, 134 and 266.
    const int width = (client.Width() - 2 * kMargin - (count - 1) * kGap) / count;
    int places = 0;
    for (int index = 0; index < count; ++index) {
        const int left = kMargin + index * (width + kGap);
        CTradeListColumnWnd& column = *columns_[static_cast<std::size_t>(index)];
        column.MoveWindow({left, 0, left + width, client.bottom});
        column.SetFirstPlace(places);
        // With 20 visible rows each, the tables begin at places 0, 20 and 40. A table too low for
        // a row still counts as one place, since a ring with no places takes no trades.
        places += std::max(column.GetVisibleRowCount(), 1);
    }
    ring_.SetCapacity(places);
    // A larger capacity can bring back older rows whose texts were not measured for the present
    // widths.
    for (const CTradeRow& row : ring_.GetRows())
        WidenColumns(row);
    Invalidate();
    for (const auto& column : columns_)
        column->Invalidate();
}

void DUDMatchGrid::OnFontChanged()
{
    // SetColumns puts the widths back to those of the titles, so Layout must follow to widen them
    // for the rows.
    SetColumns();
    Layout();
}

void DUDMatchGrid::OnColorChanged()
{
    Invalidate();
    for (const auto& column : columns_)
        column->Invalidate();
}

void DUDMatchGrid::OnPaint()
{
    CPaintDC dc(*this);
    dc.FillSolidRect(GetClientRect(), pane_->GetColorSet().GetColor(color::Ground));
}

void DUDMatchGrid::DrawHeader(CDC& dc, const CRect& title)
{
    dc.DrawText(pane_->GetListTitle(), title, DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX | DT_END_ELLIPSIS);
}
