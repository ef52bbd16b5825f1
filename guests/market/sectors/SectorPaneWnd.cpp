/*
 * Keeps the sector list and the page's settings, and stands between them and the views in the
 * split window. A view asks the pane for a change; the pane writes it into the mode data, marks
 * the page as modified, sorts the list if needed, and then tells the split, which passes it on.
 * News runs the other way: the parts of the split hear it first, then the list, whose answer
 * decides how much is shown anew. The list has to be loaded and a sector chosen before the split
 * becomes active, since its parts read both.
 */
#include "market/sectors/SectorPaneWnd.h"

#include "draw/ColorSet.h"
#include "draw/Scrolling.h"
#include "frame/MainFrame.h"
#include "kyStock/StockKey.h"
#include "menus/SymbolMenu.h"
#include "resources/commands/Panes.h"
#include "resources/commands/Symbols.h"
#include "resources/menus/Statistics.h"
#include "symbols/StockMgr.h"
#include "ui/DC.h"

namespace
{
const RuntimeClass<CSectorPaneWnd> record;

using Data = CSectorModeData;
constexpr int kSplitId = 1;
// The title's height is measured with this step of the text font and the title is drawn with it,
// so both places have to use the same one.
constexpr int kLarger = 1;
} // namespace

// The flag is a template argument, so one pair of functions serves all three switches, and the
// check mark reads the very flag that the command flips.
template <bool Data::*Value>
void CSectorPaneWnd::OnToggle(CommandId command)
{
    On(command, &CSectorPaneWnd::Toggle<Value>).Checked([this] { return GetSectorModeData().*Value; });
}

template <bool Data::*Value>
void CSectorPaneWnd::Toggle()
{
    GetSectorModeData().*Value = !(GetSectorModeData().*Value);
    SetPageModified(PageChange::Content);
    split_.FollowSettings();
}

CSectorPaneWnd::CSectorPaneWnd() : COverviewPaneWnd(menu::SectorPane), split_(*this)
{
    OnToggle<&Data::showHeader>(cmd::ShowColumnTitles);
    OnToggle<&Data::showUpDownSymbol>(cmd::ShowRiseMarks);
    OnToggle<&Data::showSuttle>(cmd::ShowShuttleMarks);
    // The symbol is read when the command runs, not here, so it is the one that ShowSymbolMenu
    // stored last.
    On(cmd::AddMenuSymbolToList, [this] { AddToSymbolList(*this, menuSymbol_); });
}

CSectorPaneWnd::~CSectorPaneWnd() = default;

// The cast is unchecked: the current mode data has to be a CSectorModeData. It is fetched anew on
// each call, so callers see the data that is current then.
CSectorModeData& CSectorPaneWnd::GetSectorModeData() const
{
    return static_cast<CSectorModeData&>(*GetCurrentModeData());
}

bool CSectorPaneWnd::OnCreate()
{
    // The base goes first; if it fails, the split is not created and the failure is passed on.
    return COverviewPaneWnd::OnCreate() &&
           split_.Create({.parent = this, .id = kSplitId, .style = WS_CHILD | WS_VISIBLE});
}

CString CSectorPaneWnd::GetTitle(Title) const
{
    // A list without a title gives the kind's name alone, without a leading blank.
    return list_.GetTitle().empty() ? GetKindName() : list_.GetTitle() + " " + GetKindName();
}

// --- Its data

void CSectorPaneWnd::Subscribe()
{
    list_.Load(GetSectorModeData());
    // Until the sectors are told, the one of last time stays chosen.
    if (list_.GetCount() > 0 && list_.FindRow(GetActiveSector()) < 0)
        GetSectorModeData().SetActiveSymbol(Data::kSectors, list_.GetRow(0).symbol);
    // Comes after the choice above, because the bubbles list the members of the active sector as
    // soon as they are activated.
    split_.SetActive(true);
    RefreshFrameTitles();
}

void CSectorPaneWnd::Unsubscribe()
{
    split_.SetActive(false);
    list_.Clear();
}

void CSectorPaneWnd::OnNews(const RvNotify& notify)
{
    split_.OnDataNotify(notify);
    // The list sorts the news by its effect, and one reaction follows at most: a new list
    // subscribes everything again, a new order or changed rows go to the board alone.
    const CSectorList::News news = list_.OnDataNotify(notify);
    if (news == CSectorList::News::List) Resubscribe();
    else if (news == CSectorList::News::Order) split_.OnOrderChanged();
    else if (news == CSectorList::News::Rows) split_.OnRowsChanged();
}

void CSectorPaneWnd::ApplyModeSetting(const CModeData& changed)
{
    // A copy, taken before the base applies the change, as there would be nothing to compare with
    // afterwards.
    const CString category = GetSectorModeData().groupSubIdx;
    COverviewPaneWnd::ApplyModeSetting(changed);
    CSectorModeData& settings = GetSectorModeData();
    // With the same category the sort order stays and no new subscription is made.
    if (settings.groupSubIdx == category) return;
    settings.sortType = Data::kUnsorted;
    settings.sortColumn = -1;
    Resubscribe();
}

// --- What its views ask for

void CSectorPaneWnd::SelectSector(const CString& symbol)
{
    if (symbol.empty()) return;
    // Case does not count here, so the same sector written otherwise does not reload the members.
    if (CompareNoCase(symbol, GetActiveSector()) != 0) {
        GetSectorModeData().SetActiveSymbol(Data::kSectors, symbol);
        SetPageModified(PageChange::View);
        split_.OnActiveSectorChanged();
    }
    // Done for the sector that is already active too, so a second click still links the symbol.
    LinkSymbol({.symbol = symbol});
}

void CSectorPaneWnd::ShowStock(const CString& symbol) { split_.ShowMember(symbol); }

void CSectorPaneWnd::SetType(int type)
{
    CSectorModeData& settings = GetSectorModeData();
    if (settings.type == type) return;
    settings.type = type;
    SetPageModified(PageChange::View);
    // The list is sorted before the split hears of the type, so the board finds the rows in their
    // new order.
    list_.Sort({settings.sortColumn, settings.sortType, settings.type});
    split_.OnTypeChanged();
}

// The state goes on whichever column is clicked.
void CSectorPaneWnd::SortBy(int column)
{
    CSectorModeData& settings = GetSectorModeData();
    // Counts up to kAscending and then starts again at 0.
    settings.sortType = (settings.sortType + 1) % (Data::kAscending + 1);
    settings.SetSortColumn(column);
    SetPageModified(PageChange::View);
    list_.Sort({settings.sortColumn, settings.sortType, settings.type});
    split_.OnOrderChanged();
    split_.GetBoard().GetTable().Scroll(SB_TOP); // what he asks for stands there
}

void CSectorPaneWnd::SetTableRotation(bool rotates)
{
    GetSectorModeData().cycleMode = rotates;
    SetPageModified(PageChange::Content);
    split_.FollowSettings();
}

void CSectorPaneWnd::SetChartRotation(bool rotates)
{
    GetSectorModeData().chartRotate = rotates;
    SetPageModified(PageChange::Content);
    split_.FollowSettings();
}

void CSectorPaneWnd::KeepSeparateRate(std::vector<unsigned> rates)
{
    // The split calls this once its bars have moved and has noted the rates itself, so it is not
    // told to follow the settings.
    GetSectorModeData().separateRate = std::move(rates);
    SetPageModified(PageChange::Content);
}

COLORREF CSectorPaneWnd::GetNameColor(const CString& symbol) const
{
    // Without the stock manager there is no symbol table to ask, and the general colour for names
    // is used.
    return GetStockMgr() ? GetColors().GetSymbolTextColor(symbol, *GetStockMgr()->GetSymbolTableMgr())
                         : GetColors().GetColor(color::SymbolName);
}

void CSectorPaneWnd::ShowSymbolMenu(const CString& symbol, CPoint onScreen)
{
    CMainFrame* const frame = GetOwnerFrame(*this);
    if (!frame || symbol.empty() || !IsReady()) return;
    ActivateFrame();
    // Stored before the menu opens, because the command that adds the symbol to a list reads it
    // from here.
    menuSymbol_ = symbol;
    frame->SetMenuSymbol(symbol);
    TrackSymbolMenu(*this, symbol, onScreen);
}

// --- Its look

int CSectorPaneWnd::GetTitleHeight() const
{
    // One and a half lines: a font 16 high gives 24. A hidden title gives 0, and the split then
    // starts at the top edge.
    return GetSectorModeData().showTitle ? GetFontRef(FontKind::Text, kLarger).GetHeight() * 3 / 2 : 0;
}

void CSectorPaneWnd::Layout()
{
    if (!IsReady()) return;
    const CRect client = GetClientRect();
    // In a pane lower than its title the top is held at the bottom edge: with 24 for the title and
    // 20 for the pane, the split gets no height, not a negative one.
    split_.MoveWindow({0, std::min(GetTitleHeight(), client.bottom), client.right, client.bottom});
    split_.FollowSettings();
    Invalidate();
}

void CSectorPaneWnd::DrawBody(CDC& dc)
{
    if (!GetSectorModeData().showTitle) return;
    const CDCFontSelector font(dc, GetFontRef(FontKind::Text, kLarger).GetFont());
    const CBkMode transparent(dc, TRANSPARENT);
    const CColorText ink(dc, GetColors().GetColor(color::Text));
    dc.DrawText(
        list_.GetTitle(), {2, 0, GetClientRect().right, GetTitleHeight()}, DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX);
}

// --- Keys and wheel

bool CSectorPaneWnd::WantsKeyMessage(const Msg& msg) const
{
    // A typed space is claimed here even if the base would leave it to others.
    const auto* const typed = msg.Get(WM_CHAR);
    return (typed && std::get<CString>(*typed) == " ") || COverviewPaneWnd::WantsKeyMessage(msg);
}

void CSectorPaneWnd::OnKeyDown(Key key)
{
    const int type = GetSectorModeData().type;
    CListGridWnd* const tables[] = {&split_.GetBoard().GetTable().GetGrid(),
                                    &split_.GetSubIndustries().GetGrid().GetGrid(),
                                    &split_.GetStocks().GetGrid().GetGrid()};
    // Counts instead of stopping at the first hit, so all three tables get the key.
    if (std::ranges::count_if(tables, [&key](auto* table) { return ShiftColumnsByKey(*table, key); }) > 0) return;
    // Runs from 1 to kShareGap and round again: at kShareGap the remainder is 0, and 1 follows.
    // Backspace goes the other way, from kChangeRatio to kShareGap.
    if (key.code == VK_SPACE) return SetType(type % Data::kShareGap + 1);
    if (key.code == VK_BACK) return SetType(type > Data::kChangeRatio ? type - 1 : int{Data::kShareGap});
    if (key.code == VK_SCROLL) return SetTableRotation(!GetSectorModeData().cycleMode);
    const std::optional<ScrollCode> code = GetScrollCode(key);
    if (!code) return COverviewPaneWnd::OnKeyDown(key);
    const int page = split_.GetBoard().GetTable().GetGrid().GetVisibleRowCount();
    // What is no key of this pane's own steps through the sectors, a page being as many rows as
    // the board's table shows. At an end, or in an empty list, nothing is selected.
    const int row = list_.FindRow(GetActiveSector()), next = GetSteppedRow(row, *code, page, list_.GetCount());
    if (next >= 0 && next != row) SelectSector(CString(list_.GetRow(next).symbol));
}

bool CSectorPaneWnd::OnMouseWheel(Keys, int steps, CPoint)
{
    // One page for a message, however many steps it tells; the direction is all that counts.
    if (steps != 0) split_.GetBoard().GetTable().Scroll(steps > 0 ? SB_PAGEUP : SB_PAGEDOWN);
    return true;
}
