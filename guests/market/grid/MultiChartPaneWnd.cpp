/*
 * Ties one grid of charts to the page: it passes news, keys, the wheel and symbol messages on to
 * the grid and keeps the frame's title in step with the list. The grid does the subscribing and
 * scrolling, while the list and the first chart's position live in the mode data. Whoever changes
 * the list therefore also sets screenStart back to 0 and subscribes anew, in that order.
 */
#include "market/grid/MultiChartPaneWnd.h"

#include "frame/MainFrame.h"
#include "kyZelkSymbolAlertMgr/SymbolAlertMgr.h"
#include "menus/SymbolMenu.h"
#include "resources/menus/Statistics.h"

namespace
{
const RuntimeClass<CMultiChartPaneWnd> record;

constexpr int kGridId = 7850;
} // namespace

CMultiChartPaneWnd::CMultiChartPaneWnd() : COverviewPaneWnd(menu::MultiChartPane), grid_(*this)
{
    using Me = CMultiChartPaneWnd;
    On(WM_KYSNEWS, &Me::OnKysNews);
    On(WM_SETSYMBOL, &Me::OnSetSymbol);
    On(WM_SETSYMBOLLIST, &Me::OnSetSymbolList);
}

CMultiChartPaneWnd::~CMultiChartPaneWnd() = default;

CMultiChartModeData& CMultiChartPaneWnd::GetMultiChartModeData() const
{
    return static_cast<CMultiChartModeData&>(*GetCurrentModeData());
}

bool CMultiChartPaneWnd::OnCreate()
{
    // The grid is created only after the base class has succeeded, since it needs this window as
    // its parent.
    return COverviewPaneWnd::OnCreate() &&
           grid_.Create({.parent = this, .id = kGridId, .style = WS_CHILD | WS_VISIBLE, .doubleClicks = true});
}

CString CMultiChartPaneWnd::GetTitle(Title) const
{
    const CString list = grid_.GetList() ? grid_.GetList()->GetName() : CString();
    return list.empty() ? GetKindName() : list + " " + GetKindName();
}

void CMultiChartPaneWnd::Layout()
{
    // A size can arrive before the pane is ready; nothing is laid out then.
    if (!IsReady()) return;
    grid_.MoveWindow(GetClientRect());
    grid_.OnColourSetChanged();
    grid_.ComputeLayout();
}

void CMultiChartPaneWnd::InvalidateOrDefer(CWnd& view, const CRect& rect)
{
    // While a splitter is dragged, painting is put off and the whole pane is marked instead of the
    // rectangle.
    if (IsSplitterTracking()) SetDeferredUpdate();
    else view.InvalidateRect(rect);
}

// --- Symbols and list

void CMultiChartPaneWnd::OnNews(const RvNotify& notify)
{
    CStockList* const list = grid_.GetList();
    // Ticks skip the list, as they concern single symbols. The test for IsUpToDate comes last
    // because OnDataNotify has to take in the news first. The grid gets the notice below in either
    // case.
    if (list && notify.code != RvCode::SymbolTick && list->OnDataNotify(notify) && !list->IsUpToDate()) {
        grid_.FollowList();
        RefreshFrameTitles();
    }
    grid_.OnDataNotify(notify);
}

void CMultiChartPaneWnd::OnKysNews(const KYSNotify& notify)
{
    const auto* const command = std::get_if<KYSCommand>(&notify);
    // The variant may hold something other than a command; get_if then gives null and the notice
    // is dropped.
    if (!IsReady() || !IsFollowing() || !command) return;
    switch (command->event) {
    case ProgramEvent::SymbolListsChanged:
    case ProgramEvent::SymbolListCountChanged: grid_.FollowList(); return RefreshFrameTitles();
    case ProgramEvent::Repaint:
    case ProgramEvent::DerivedCellsChanged: return grid_.Invalidate();
    default: return;
    }
}

bool CMultiChartPaneWnd::CanTakeSymbol(const CString& symbol) const
{
    // FindSymbol gives a position, so 0 is a hit too and the comparison must include it.
    return !symbol.empty() && grid_.GetList() && grid_.GetList()->FindSymbol(symbol) >= 0;
}

bool CMultiChartPaneWnd::OnSetSymbol(const CString& symbol)
{
    if (!IsReady() || symbol.empty()) return false;
    grid_.ShowSymbol(symbol);
    return true;
}

bool CMultiChartPaneWnd::OnSetSymbolList(const CListID& list)
{
    CMultiChartModeData& settings = GetMultiChartModeData();
    // A refusal leaves everything untouched, the open list of alerts included.
    if (settings.lockSymbol || !settings.AcceptsListType(list.GetType())) return false;
    // This comes before the comparison of lists, so the inspector closes even when the same list
    // is set again.
    if (IZelkSymbolAlertMgr* const marks = GetIZelkSymbolAlertMgr()) marks->CloseInspector(*this);
    if (settings.listID == list) return true;
    settings.SetListID(list);
    // The old position counts symbols of the former list and means nothing in the new one;
    // Resubscribe must see the 0.
    settings.screenStart = 0;
    SetPageModified(PageChange::View);
    Resubscribe();
    RefreshFrameTitles();
    return true;
}

void CMultiChartPaneWnd::ApplyModeSetting(const CModeData& changed)
{
    CMultiChartModeData& settings = GetMultiChartModeData();
    // Both old values are copied before the base class applies the change, because settings is a
    // reference and shows the new ones afterwards.
    const CListID former = settings.listID;
    const int cells = settings.GetCellCount();
    COverviewPaneWnd::ApplyModeSetting(changed);
    const bool hasOtherList = settings.listID != former;
    // The number of cells is compared, not the shape: going from 2 by 3 to 3 by 2 keeps the
    // position, while 3 by 3 to 5 by 5 goes back to the start.
    if ((hasOtherList || settings.GetCellCount() != cells) && settings.screenStart != 0) {
        settings.screenStart = 0;
        Resubscribe();
    }
    if (!hasOtherList) return;
    RefreshFrameTitles();
    LinkSymbolList();
}

// --- Keys and wheel

void CMultiChartPaneWnd::OnKeyDown(Key key)
{
    if (key.code == VK_SCROLL) return grid_.ToggleCycle();
    // Keys that the pages do not know as a scroll step go on to the base class.
    const std::optional<ScrollCode> step = grid_.GetPages().GetStep(key);
    if (step) grid_.ScrollBy(*step);
    else COverviewPaneWnd::OnKeyDown(key);
}

bool CMultiChartPaneWnd::OnMouseWheel(Keys, int steps, CPoint)
{
    // One message turns one page however many steps it holds; wheel up means the page before.
    if (steps != 0) grid_.ScrollBy(steps > 0 ? SB_PAGEUP : SB_PAGEDOWN);
    return true;
}

// --- Menus

void CMultiChartPaneWnd::OnContextMenu(CPoint onScreen)
{
    if (const std::optional<int> cell = grid_.FindCell(grid_.ScreenToClient(onScreen))) ShowSymbolMenu(*cell);
    else COverviewPaneWnd::OnContextMenu(onScreen);
}

void CMultiChartPaneWnd::ShowSymbolMenu(int cell)
{
    const CString symbol = grid_.GetCellSymbol(cell);
    const CRect name = grid_.GetNameRect(cell);
    // The frame has to know the symbol before the menu opens, as the menu's commands ask it there.
    if (CMainFrame* const main = GetOwnerFrame(*this)) main->SetMenuSymbol(JoinSymbolText(symbol, GetListText()));
    TrackSymbolMenu(*this, symbol, grid_.ClientToScreen({name.left, name.bottom}));
}
