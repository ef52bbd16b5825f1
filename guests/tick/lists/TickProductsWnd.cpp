/*
 * Shows the products that belong to the page's symbol in a grid and keeps them up to date.
 * LoadProducts asks the derived class for the list and gives the grid new symbols only when that
 * list differs from products_. The sort order lives in the pane's mode data under the view's kind:
 * OnSymbolChanged restores it before the rows are loaded, and KeepOrder writes it back when the
 * grid reports a sort. Keys and scrolling that reach the view are sent on to the grid, whose key
 * handler passes the selected symbol to the pane.
 */
#include "tick/lists/TickProductsWnd.h"

#include "draw/Scrolling.h"
#include "kyStock/StockKey.h"
#include "panes/PaneWnd.h"
#include "tick/pane/TickModeData.h"
#include "tick/pane/TickPaneWnd.h"
#include "ui/DC.h"

// --- Keys

void CProductGridWnd::OnKeyDown(Key key)
{
    // With Control held no key counts as scrolling, so such a key goes to the base class unless it
    // is Enter.
    const std::optional<ScrollCode> code = key.held.control ? std::nullopt : GetScrollCode(key);
    const bool opens = key.code == VK_RETURN;
    if (!code && !opens) return CSymbolGridWnd::OnKeyDown(key);

    const int rows = static_cast<int>(GetSortedSymbols().size());
    if (code) SelectRow(GetSteppedRow(GetSelRow(), *code, GetGrid().GetVisibleRowCount(), rows));

    auto* const view = dynamic_cast<CTickChildWnd*>(GetParent());
    CTickPaneWnd* const pane = view ? view->GetEnclosingTickPane() : nullptr;
    // The cursor has moved by now, so a scroll key links the symbol of the new row, while Enter
    // alone takes the row as it was.
    if (pane && rows > 0) pane->LinkSymbol({.symbol = GetSelectedSymbol(), .opens = opens});
}

// --- The view

CTickProductsWnd::CTickProductsWnd()
{
    On(WM_KEYDOWN, &CTickProductsWnd::OnKeyOfPane);
    On(WM_VSCROLL, &CTickProductsWnd::OnScroll);
    On(kGrid, SGN_SORTED, &CTickProductsWnd::KeepOrder);
}

// The window has to go while grid_ still exists, since members are destroyed after this body.
CTickProductsWnd::~CTickProductsWnd() { DestroyWindow(); }

bool CTickProductsWnd::OnCreate() { return CTickChildWnd::OnCreate() && grid_.Create(*this, kGrid.value); }

void CTickProductsWnd::OnShowView(bool shown)
{
    isShown_ = shown;
    if (shown) {
        grid_.SetupColumns(GetColumns());
        OnColorSetChanged();
        OnSettingsChanged();
    }
    // Runs for a hidden view too: LoadProducts then finds no key, and the grid stays empty and
    // hidden.
    OnSymbolChanged();
}

void CTickProductsWnd::OnSymbolChanged()
{
    RestoreOrder();
    grid_.FollowTop();
    // With both emptied, the former symbol's rows vanish at once, and any list that isn't empty
    // counts as a change in LoadProducts.
    products_.clear();
    grid_.SetSymbolIds({});
    LoadProducts();
}

void CTickProductsWnd::RestoreOrder()
{
    const CTickModeData* const settings = GetPaneModeData();
    const CTickModeData::GridSort sort =
        settings ? settings->GetGridSortState(GetViewKind()) : CTickModeData::GridSort();
    grid_.SetSortState(sort.column, static_cast<SortState>(sort.state));
}

void CTickProductsWnd::KeepOrder()
{
    CTickModeData* const settings = GetPaneModeData();
    if (!settings) return;
    settings->SetGridSortState(GetViewKind(), {grid_.GetSortColumn(), static_cast<int>(grid_.GetSortState())});
    SetOwnerModified();
}

void CTickProductsWnd::LoadProducts()
{
    const CStockKey* const key = isShown_ ? GetCurrentStockAttr() : nullptr;
    std::vector<CString> products = key ? FindProducts(*key) : std::vector<CString>();
    if (products != products_) {
        products_ = std::move(products);
        grid_.SetSymbolIds(products_);
    }
    grid_.ShowWindow(key && GetNotice(*key).empty());
    Invalidate();
}

void CTickProductsWnd::OnRvDataNotify(const RvNotify& notify, bool /*concernsSymbol*/)
{
    if (!isShown_) return;
    // New products are loaded first, so that the grid already has their rows when it gets the same
    // notification.
    if (HasNewProducts(notify)) LoadProducts();
    grid_.OnDataNotify(notify);
}

void CTickProductsWnd::OnDataReload()
{
    LoadProducts();
    // LoadProducts leaves the grid alone when the list is the same, but a reload has to set the
    // symbols in any case.
    grid_.SetSymbolIds(products_);
}

void CTickProductsWnd::OnSettingsChanged()
{
    if (const CTickModeData* const settings = GetPaneModeData()) grid_.SetFonts(*settings);
    Invalidate();
}

void CTickProductsWnd::OnColorSetChanged()
{
    grid_.OnColorSetChanged();
    Invalidate();
}

void CTickProductsWnd::Layout()
{
    CRect rect = GetClientRect();
    // In a window lower than the strip the rectangle becomes empty instead of turning upside down.
    rect.top = std::min(rect.top + GetStripHeight(), rect.bottom);
    grid_.MoveWindow(rect);
}

void CTickProductsWnd::OnPaintDraw(CDC& dc)
{
    const CStockKey* const key = GetCurrentStockAttr();
    const CString notice = key ? GetNotice(*key) : CString();
    if (!notice.empty()) DrawNotice(dc, notice);
}

// Those that the pane has passed on.
void CTickProductsWnd::OnKeyOfPane(Key key) { SendMessage(grid_.GetSafeHwnd(), WM_KEYDOWN(key)); }

void CTickProductsWnd::OnScroll(ScrollCode code, int position)
{
    SendMessage(grid_.GetSafeHwnd(), WM_VSCROLL(code, position));
}
