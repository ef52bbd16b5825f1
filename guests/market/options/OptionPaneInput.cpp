// Keyboard, mouse and menus of an option chain, and the orders that begin in it.
#include "market/options/OptionPaneWnd.h"

#include "core/Thread.h"
#include "draw/Scrolling.h"
#include "frame/MainFrame.h"
#include "kyStock/CurrentQuote.h"
#include "kyTrade/CollectOrders.h"
#include "kyTrade/TradeMessages.h"
#include "market/options/OptionOrders.h"
#include "menus/SymbolMenu.h"
#include "panes/QuickOrder.h"
#include "resources/commands/Options.h"
#include "resources/commands/Panes.h"
#include "resources/commands/Symbols.h"
#include "resources/menus/Series.h"
#include "resources/texts/Options.h"
#include "ui/Menu.h"
#include "ui/ToolTip.h"

namespace
{
constexpr int kWhile = 15'000; // milliseconds
}

// Joins the messages of the pane and its grids to their methods. Scrolling arrives both from the
// scroll window and as the pane's own message, and one method serves both.
void COptionPaneWnd::HandleInput()
{
    using Me = COptionPaneWnd;
    On(CQuoteScrollWnd::kId, WM_VSCROLL, &Me::OnVScroll);
    On(WM_VSCROLL, &Me::OnVScroll);
    On(kCallGrid, LGN_HEADERCLICK, &Me::SortCalls);
    On(kPutGrid, LGN_HEADERCLICK, &Me::SortPuts);
    On(kCallGrid, LGN_COLUMNRESIZED, &Me::OnCallColumnResized);
    On(kPutGrid, LGN_COLUMNRESIZED, &Me::OnPutColumnResized);
    On(kSpreadGrid, LGN_COLUMNRESIZED, &Me::OnSpreadColumnResized);
    for (const auto grid : {kCallGrid, kPutGrid, kSpreadGrid})
        On(grid, LGN_RESIZETRACK, &Me::OnResizeTrack);
    for (const auto grid : {kCallGrid, kPutGrid})
        On(grid, LGN_CELLCLICK, &Me::OnCellClick);
    On(kSpreadGrid, LGN_CELLCLICK, &Me::OnSpreadClick);
}

// --- Rows

void COptionPaneWnd::ScrollTo(int row)
{
    // Comes before the test, so the place is kept even if the view is already at its end and does
    // not move.
    KeepPlace();
    // Without a move nothing is drawn and the page does not count as changed.
    if (!view_.ScrollTo(row)) return;
    ShowRows();
    SetPageModified(PageChange::View);
}

void COptionPaneWnd::OnVScroll(ScrollCode code, int position)
{
    // The last position is the index of the last row: 30 rows give 29.
    const SCROLLINFO bar{.most = view_.GetCount() - 1, .page = view_.GetPage(), .position = view_.GetTop()};
    ScrollTo(GetScrolledPosition(bar, code, position));
}

bool COptionPaneWnd::OnMouseWheel(Keys, int steps, CPoint)
{
    // One message moves by one page, however many steps it reports; only their direction counts.
    // With row 20 at the top and 10 to a page, a turn upwards asks for row 10.
    ScrollTo(view_.GetTop() - (steps > 0 ? 1 : -1) * view_.GetPage());
    return true;
}

void COptionPaneWnd::OnKeyDown(Key key)
{
    if (!IsReady()) return CPaneWnd::OnKeyDown(key);
    // A key has no position of a scroll box to tell, so 0 is passed.
    if (const std::optional<ScrollCode> code = GetScrollCode(key)) return OnVScroll(*code, 0);
    switch (key.code) {
    case VK_SCROLL: return OnCommand(cmd::RotateSymbols);
    // The arrows name the calls, but ShiftColumns takes the puts along unless each side has
    // columns of its own.
    case VK_LEFT: return ShiftColumns(true, CListGridWnd::Page::Left);
    case VK_RIGHT: return ShiftColumns(true, CListGridWnd::Page::Right);
    default: return CPaneWnd::OnKeyDown(key);
    }
}

// --- Places under the mouse

int COptionPaneWnd::FindStrikeAt(CPoint at) const
{
    // A chain on its side has names of fields in this place, and no strikes to find.
    if (GetOptionModeData().IsOnItsSide()) return -1;
    for (int line = 0; HasOptionLine(line) && line < view_.GetPage(); ++line)
        if (GetStrikeRect(line).Contains(at)) return view_.GetTop() + line;
    return -1;
}

CString COptionPaneWnd::FindSymbolAt(CPoint at) const
{
    if (const Name name = strip_->FindNameAt(at); name != Name::None) return strip_->GetNameSymbol(name);
    const int place = FindStrikeAt(at);
    if (place < 0) return {};
    // GetStrikeRect takes lines on the screen, so the top row is subtracted again.
    const CRect strike = GetStrikeRect(place - view_.GetTop());
    for (const bool isCall : {true, false})
        if (GetMarkRect(strike, isCall).Contains(at)) return GetRows()[place].GetSymbol(isCall);
    // Between the marks a strike stands for two series, so no single symbol can be named. The
    // result may also be empty on a mark whose series does not exist.
    return {};
}

// A mark chooses its series, and a strike both, for the quotes below.
CRect COptionPaneWnd::FindButtonAt(CPoint at) const
{
    // Without the contract below, SelectRow has nothing to do, so nothing may look like a button
    // either.
    const int place = contract_ ? FindStrikeAt(at) : -1;
    if (place < 0) return {};
    const CRect strike = GetStrikeRect(place - view_.GetTop());
    for (const bool isCall : {true, false})
        if (const CRect mark = GetMarkRect(strike, isCall); mark.Contains(at)) return mark;
    return strike;
}

void COptionPaneWnd::SetHot(Name name, const CRect& button)
{
    if (strip_->SetHot(name)) InvalidateRect(strip_->GetRect());
    if (hotButton_ == button) return;
    // The old place must be painted to lose its frame and the new one to get it; the exchange
    // hands over the old rectangle while it stores the new one.
    InvalidateRect(std::exchange(hotButton_, button));
    InvalidateRect(button);
}

void COptionPaneWnd::OnMouseMove(Keys keys, CPoint at)
{
    SetHot(strip_->FindNameAt(at), FindButtonAt(at));
    if (!isDraggingSeparator_ || !keys.leftButton) return;
    // The top edge follows the mouse, and the separator is 4 pixels high. It is stored in the
    // settings before Layout is called to move the windows.
    GetOptionModeData().separator = CRect{places_.separator.left, at.y, places_.separator.right, at.y + 4};
    Layout();
}

void COptionPaneWnd::OnLButtonDown(Keys, CPoint at)
{
    SetFocus();
    // Tested first, as a press here begins a drag. The capture keeps the moves coming when the
    // mouse leaves the pane.
    if (places_.separator.Contains(at)) {
        isDraggingSeparator_ = true;
        return SetCapture();
    }
    if (const Name name = strip_->FindNameAt(at); name != Name::None)
        return LinkSymbol({.symbol = strip_->GetNameSymbol(name)});
    const int place = FindStrikeAt(at);
    if (place < 0) return;
    // Holds the rows before one is selected, so that a second press finds the same strike under
    // the mouse.
    HoldRows();
    SelectRow(place);
}

void COptionPaneWnd::OnLButtonUp(Keys, CPoint)
{
    // Takes and clears the flag in one step; a release that ends no drag does nothing. The page is
    // marked here once and not at each move.
    if (!std::exchange(isDraggingSeparator_, false)) return;
    ReleaseCapture();
    SetPageModified(PageChange::View);
}

// On its own page.
void COptionPaneWnd::OnLButtonDblClk(Keys, CPoint at)
{
    // An empty symbol means the middle of a strike or a free place, where a double click opens
    // nothing.
    if (const CString symbol = FindSymbolAt(at); !symbol.empty()) LinkSymbol({.symbol = symbol, .opens = true});
}

bool COptionPaneWnd::OnSetCursor(CPoint at)
{
    if (places_.separator.Contains(at)) SetCursor(Cursor::SizeHeight);
    else SetCursor(FindSymbolAt(at).empty() ? Cursor::Arrow : Cursor::Hand);
    return true;
}

std::optional<ToolTip> COptionPaneWnd::OnToolHitTest(CPoint at)
{
    // The box tells its rectangle in its own coordinates; its origin goes by way of the screen
    // into those of the pane, where the mouse position is.
    if (const CRect box = groupBox_.GetClientRect().Offset(ScreenToClient(groupBox_.ClientToScreen({})));
        groupBox_.IsWindowVisible() && box.Contains(at))
        return ToolTip{box, GetOptionModeData().IsByStrike() ? text::ChooseStrike : text::ChooseMonth};
    // FindSymbolAt also finds the names in the strip, so the strike is asked first to keep this
    // hint to the marks.
    const CString symbol = FindStrikeAt(at) < 0 ? CString() : FindSymbolAt(at);
    if (symbol.empty()) return {};
    // The area is 1 + 2 * 4 = 9 pixels wide and high around the mouse.
    return ToolTip{CRect{at.x, at.y, at.x + 1, at.y + 1}.Inflate(4, 4), symbol + ", " + CStaticKey(symbol).GetName()};
}

// --- Which series the quotes below are of

// A press may be the first half of a double click: the rows must not move before the second.
void COptionPaneWnd::HoldRows()
{
    KeepPlace();
    unplaced_ = 0;
    // Starts the period afresh, so a turn that was just due does not come between two presses;
    // with turning switched off it stays off.
    StartRotation();
}

void COptionPaneWnd::OnCellClick(int line)
{
    SetFocus();
    HoldRows();
    // A click outside the rows still takes the focus and holds the chain. On its side a line is a
    // field, so it selects no row.
    if (line >= 0 && !GetOptionModeData().IsOnItsSide()) SelectRow(view_.GetTop() + line);
}

void COptionPaneWnd::SelectRow(int place)
{
    // The grid may have lines below the last row, and a click there must not reach into GetRows().
    if (!contract_ || place >= GetRows().GetCount()) return;
    SelectSeries(GetRows()[place].call, GetRows()[place].put);
    SetPageModified(PageChange::View);
}

// Stores both series and then shows them wherever there is a window. The contract gets an empty
// symbol for a side whose quote is not shown, though the settings still remember that series.
void COptionPaneWnd::SelectSeries(const CString& call, const CString& put)
{
    COptionModeData& settings = GetOptionModeData();
    settings.callProdID = call;
    settings.putProdID = put;
    if (callQuote_) callQuote_->ShowSeries(call);
    if (putQuote_) putQuote_->ShowSeries(put);
    if (contract_) contract_->SetSeries(callQuote_ ? call : CString(), putQuote_ ? put : CString());
}

// Those that were shown before, as long as they are in the chain.
void COptionPaneWnd::SelectFirstSeries()
{
    if (!contract_ || GetRows().GetCount() == 0) return;
    const COptionModeData& settings = GetOptionModeData();
    const CString call = settings.callProdID, put = settings.putProdID; // a strike may have only one of them
    const auto isThere = [this](const CString& series) { return series.empty() || GetRows().FindPlace(series) >= 0; };
    // One empty symbol is accepted, but two mean that nothing was stored, and then the first row
    // is taken. The same happens if either stored series has left the chain.
    if (!(call.empty() && put.empty()) && isThere(call) && isThere(put)) return SelectSeries(call, put);
    SelectSeries(GetRows()[0].call, GetRows()[0].put);
}

// --- Columns

// The greatest first, then the least, then as the chain stands by itself.
void COptionPaneWnd::SortByHeader(bool isCall, int column)
{
    COptionModeData& settings = GetOptionModeData();
    const std::vector<int>& fields = table_->GetFields(isCall);
    // On its side a header stands for a row of the chain, so a click on it selects and does not
    // sort.
    if (settings.IsOnItsSide()) return SelectRow(column);
    if (column >= std::ssize(fields)) return;
    // Side and field must both match to go on in the cycle; any other header begins again with the
    // greatest first. Three clicks on one header give descending, ascending and unsorted.
    const bool isSame = settings.IsSorted() && settings.call == isCall && settings.sortColumn == fields[column];
    const auto next = !isSame                                             ? COptionModeData::Descending
                      : settings.ascending == COptionModeData::Descending ? COptionModeData::Ascending
                                                                          : COptionModeData::Unsorted;
    settings.SetSort(isCall, fields[column], next);
    // Both grids are set, so the mark on the other side vanishes when the sorting moves over.
    for (const bool isCallGrid : {true, false})
        GetGrid(isCallGrid)
            .SetSortMark(isCallGrid == isCall && settings.IsSorted() ? column : -1,
                         next == COptionModeData::Ascending ? CListGridWnd::SortOrder::Ascending
                                                            : CListGridWnd::SortOrder::Descending);
    SubscribeVisibleRows();
    SortAgain();
    ShowRows();
    SetPageModified(PageChange::View);
}

// While a column is being dragged, OnContextMenu opens no menu.
void COptionPaneWnd::OnResizeTrack(bool begins) { isResizing_ = begins; }

void COptionPaneWnd::OnColumnResized(COptionGridWnd& grid, int column, int width)
{
    // The grid has to take the width first, because StoreColumnWidths reads the widths back from
    // the grids.
    grid.SetColumnWidth(column, width);
    StoreColumnWidths();
    Layout();
}

void COptionPaneWnd::ShiftColumns(bool isCall, CListGridWnd::Page page)
{
    COptionModeData& settings = GetOptionModeData();
    const bool isSpread = settings.GetView() == View::Spreads;
    if (isSpread) spreadGrid_->ScrollColumns(page);
    else GetGrid(isCall).ScrollColumns(page);
    // Without columns of its own, each side shows the same fields.
    if (!isSpread && !settings.ShowsOwnColumns()) {
        GetGrid(!isCall).ScrollColumns(page);
        // One stored position serves both sides, so it is kept only while they show the same
        // fields. ArrangeGridColumns reads it together with the alignment when it sets up the
        // columns again.
        settings.firstCol = GetLeadingGrid().GetFirstScrollColumn();
        settings.gridAlign =
            page == CListGridWnd::Page::Right ? COptionModeData::AlignedRight : COptionModeData::AlignedLeft;
    }
    SetPageModified(PageChange::View);
}

// --- Menus

// A strike stands for its series where only one side is shown, and so does a cell of a chain that lies on its side.
CString COptionPaneWnd::FindMenuSymbol(CPoint onScreen) const
{
    const COptionModeData& settings = GetOptionModeData();
    const CPoint at = ScreenToClient(onScreen);
    // In the T form a strike belongs to a call and a put alike, so it gives no symbol for a menu;
    // its marks still do.
    const int strike = settings.GetView() == View::TForm ? -1 : FindStrikeAt(at);
    // Names in the strip and marks are exact, so they go before the strike as a whole.
    if (CString symbol = FindSymbolAt(at); !symbol.empty()) return symbol;
    if (strike >= 0) return GetRows()[strike].GetSymbol(settings.GetView() == View::Calls);
    for (const bool isCall : {true, false}) {
        const COptionGridWnd& grid = GetGrid(isCall);
        // On its side, a column of the grid is a row of the chain and serves as the index into it;
        // the column can lie beyond the last row, hence the test below.
        const int column = settings.IsOnItsSide() ? grid.HitTestCell(grid.ScreenToClient(onScreen)).column : -1;
        if (column >= 0 && column < GetRows().GetCount()) return GetRows()[column].GetSymbol(isCall);
    }
    return {};
}

void COptionPaneWnd::OnContextMenu(CPoint onScreen)
{
    if (!IsReady() || isResizing_) return;
    // A series under the mouse gets its own menu; elsewhere the menu of the pane opens.
    if (const CString symbol = FindMenuSymbol(onScreen); !symbol.empty()) return ShowSeriesMenu(symbol, onScreen);
    CMenu menu(menu::OptionPane);
    if (GetOptionModeData().IsTFXCustGroup())
        for (const CommandId command : {cmd::OptionsByStrike, cmd::OptionSpreadQuotes})
            menu.Remove(command);
    ShowContextMenu(std::move(menu), onScreen);
}

void COptionPaneWnd::ShowSeriesMenu(const CString& symbol, CPoint onScreen)
{
    CMainFrame* const frame = GetOwnerFrame(*this);
    if (!frame) return;
    // Activating the frame and selecting the symbol can run other code that closes this pane, so
    // the pointer is asked before the pane is used for the menu.
    const WndPtr<COptionPaneWnd> self(this);
    ActivateFrame();
    // Must be set before the menu opens, as the command that adds a symbol to a list reads it.
    menuSymbol_ = symbol;
    SelectSymbol(symbol, nullptr);
    if (self && IsReady()) TrackSymbolMenu(*this, symbol, onScreen);
}

// --- Orders with several legs

// It is for the legs and the price that he sees now, though the rows may have turned by the second press. Whether
// somebody takes orders is asked as for every quote.
std::function<void()> COptionPaneWnd::MakeOwnOrder(const COptionGridWnd& grid, int line, int column)
{
    const int field = GetOptionCell(grid, line, column).field;
    if (!owncolumn::IsSpread(field)) return nullptr;
    const bool isSpread = &grid == spreadGrid_.get();
    // On its side the column of the cell tells the row of the chain, otherwise its line does,
    // counted from the top row.
    const int row = GetOptionModeData().IsOnItsSide() ? column : view_.GetTop() + line;
    const CString& symbol = isSpread ? table_->GetSpreads()[row].first.symbol : GetRows()[row].call;
    const CStockKey* const key = table_->GetSeriesKey(symbol);
    // Only a test with one leg, the call for a synthetic order; it decides whether the cell offers
    // an order at all.
    if (!key || !QuickOrderFromQuote(*this, *key, field::Price, QuickOrder::Test)) return nullptr;
    if (!isSpread) return MakeSyntheticOrder(GetRows()[row], field);
    const std::optional<COrder> order =
        MakeSpreadOrder(GetOptionModeData().GetStrategy(), table_->GetSpreads()[row], table_->GetSpreadPrice(row));
    if (!order) return nullptr;
    // The order is copied into the function and keeps the legs and price of this moment. Both
    // quotes are asked for again when it runs, and if either is no longer current nothing is sent
    // to the form.
    return [this, order = *order] {
        if (HasCurrentQuote(order.ProdID) && HasCurrentQuote(order.ProdID2))
            SendMessage(GetTopLevel()->GetSafeHwnd(), WM_ORDERWISH(OrderWish::FillIn, order));
    };
}

// All legs go into the list from which the customer sends them, or none.
std::function<void()> COptionPaneWnd::MakeSyntheticOrder(const OptionRow& row, int field)
{
    const CString future = references_.GetFuture(row);
    const OrderArray orders = BuildSyntheticOrder(field,
                                                  {.call = row.call,
                                                   .put = row.put,
                                                   .future = future,
                                                   .prices = table_->GetStrikePrices(row),
                                                   .ratio = GetSyntheticRatio(future, row.put)});
    // Returned even when no orders could be built, unlike for a spread: the press then gets an
    // answer in the status bar instead of none.
    return [this, orders, shown = row.put] { // whose cell it is
        const auto isCurrent = [](const auto& order) { return HasCurrentQuote(order->ProdID); };
        const WndPtr<COptionPaneWnd> self(this);
        // The test for an empty list is needed, because all_of is true for one. The message is
        // sent only if each leg still has a current quote, and its answer tells whether the orders
        // were taken.
        const bool isListed = !orders.empty() && std::ranges::all_of(orders, isCurrent) &&
                              SendMessage(GetTopLevel()->GetSafeHwnd(), WM_COLLECTORDERS(orders));
        // Whoever handles the message may close the pane, so no member may be touched before this
        // test.
        if (!self) return;
        // Only a listed order links the put to the other panes; otherwise the notice stays for 15
        // seconds.
        if (isListed) LinkSymbol({.symbol = shown});
        else if (CMainFrame* const frame = GetOwnerFrame(*this))
            frame->GetStatusBar().ShowTimedText(text::NoSyntheticOrder, kWhile);
    };
}
