/*
 * Lists the members of a group in a grid with tabs that choose the columns. The base view shows
 * the stocks of the active sub-industry, CSectorIdxInfoFI the sub-industries of the active sector,
 * and a new active item there reloads the stocks. Reload is the central path: it reads the
 * members, sets up the columns, fills the grid and restores selection and scrolling from the
 * settings. What the customer selects, sorts or scrolls is written back to the same settings,
 * under the table number of the view.
 */
#include "market/sectors/SectorIdxInfo.h"

#include "RvProxy/DataSets.h"
#include "RvProxy/RvProxy.h"
#include "draw/ColorSet.h"
#include "draw/Scrolling.h"
#include "market/sectors/SectorPaneWnd.h"
#include "panes/OwnerColors.h"
#include "resources/texts/Market.h"

namespace
{
using Data = CSectorModeData;
using Column = CSymbolGridWnd::Column;

const Column kSymbol{.field = field::Name, .title = text::MemberSymbol};
const Column kRatio{.field = field::ChangeRatio, .title = text::MemberRatio};
} // namespace

// --- The grid

void CSectorIdxGrid::OnKeyDown(Key key)
{
    // The parent is the view that created this grid; Space and Backspace step through its tabs.
    auto* const view = dynamic_cast<CSectorIdxInfo*>(GetParent());
    if (key.code == VK_SPACE) return view->StepTab(1);
    if (key.code == VK_BACK) return view->StepTab(-1);
    if (key.code == VK_RETURN) return pane_.LinkSymbol({.symbol = GetSelectedSymbol(), .opens = true});
    // With Control held no key moves the selection here; it goes on to the base class.
    const std::optional<ScrollCode> code = key.held.control ? std::nullopt : GetScrollCode(key);
    if (!code) return CSymbolGridWnd::OnKeyDown(key);
    const std::vector<CString> rows = GetSortedSymbols();
    const int count = static_cast<int>(rows.size());
    // Searched in the sorted order, as that is what the customer sees. A selection not among the
    // rows gives the row after the last.
    const int row = static_cast<int>(std::ranges::find(rows, GetSelectedSymbol()) - rows.begin());
    SelectRow(GetSteppedRow(row, *code, GetGrid().GetVisibleRowCount(), count));
    // Moving only links the new symbol, while Enter above also asks for it to be opened.
    if (count > 0) pane_.LinkSymbol({.symbol = GetSelectedSymbol()});
}

void CSectorIdxGrid::ShowRowMenu(int row, const CString& symbol, CPoint onScreen)
{
    SelectRow(row);
    pane_.ShowSymbolMenu(CString(symbol), onScreen);
}

// --- The view

CSectorIdxInfo::CSectorIdxInfo(CSectorPaneWnd& pane) : pane_(pane), grid_(pane)
{
    using Me = CSectorIdxInfo;
    On(kTabs, KTN_SELCHANGE, &Me::OnTabSelected);
    On(kGrid, SGN_SELECTED, &Me::OnSelected);
    On(kGrid, SGN_SORTED, &Me::OnSorted);
    On(kGrid, SGN_SCROLLED, &Me::OnScrolled);
}

CSectorIdxInfo::~CSectorIdxInfo() { DestroyWindow(); }

bool CSectorIdxInfo::OnCreate()
{
    if (!grid_.Create(*this, kGrid.value) || !tabs_.Create(*this, kTabs.value)) return false;
    // Tabs are added in the order of GetTabs, so a tab's number is also its index there.
    for (const Tab& tab : GetTabs())
        tabs_.InsertTab(-1, tab.name);
    return true;
}

void CSectorIdxInfo::SetActive(bool active)
{
    const CColorSet& colors = GetOwnerColorSet(*this);
    tabs_.SetBKColor(colors.GetKind(), colors.GetColor(color::Ground));
    tabs_.SetTabFont(pane_.GetFontRef(FontKind::Text).GetFont());
    tabs_.SetCurSel(GetTab());
    grid_.SetFonts(pane_.GetSectorModeData());
    grid_.OnColorSetChanged();
    // Fonts and colors are refreshed on each call, members only when the state changes. isActive_
    // must be set before Reload, since LoadMembers reads it and leaves the list of an inactive
    // view empty.
    if (std::exchange(isActive_, active) != active) Reload();
}

void CSectorIdxInfo::LoadMembers()
{
    // Cleared first, so that each early return below leaves an empty list and not the members of
    // the source before.
    members_.clear();
    if (!isActive_ || !source_.Setup(GetSource())) return;
    const CStockKey::Table table = source_.GetDBData(GetMemberSet());
    if (table->rows.empty() || table->rows.front().texts.empty()) return;
    // The members come packed into the first text of the first row; entries without an id are
    // passed over.
    for (const BaseAttr& member : RvGetBaseAttrs(table->rows.front().texts.front())) {
        if (!member.id.empty()) members_.push_back(member.id);
    }
}

// The same members stand where the customer had scrolled to.
void CSectorIdxInfo::Reload()
{
    // Both are read before LoadMembers, which can point source_ at another group; they are
    // compared with the new state below.
    const CString before = GetActiveItem(), source = source_.GetID();
    // While the grid is being filled, OnScrolled must not overwrite the stored position, which is
    // still needed further down.
    isLoading_ = true;
    LoadMembers();
    ShowTab();
    grid_.SetSymbolIds(members_);
    SelectSymbol(pane_.GetSectorModeData().GetActiveSymbol(GetTable()));
    // The first load has no source yet and counts as the same one, so the position from the
    // settings is restored then too.
    const bool isSame = source.empty() || CompareNoCase(source, source_.GetID()) == 0;
    if (isSame) grid_.SetTopRow(static_cast<int>(pane_.GetSectorModeData().GetScreenStart(GetTable())));
    isLoading_ = false;
    // Stores where the grid really stands now. An empty list is left out, so that members arriving
    // late still find the old position.
    if (!members_.empty()) OnScrolled();
    if (GetActiveItem() != before) OnActiveMemberChanged();
}

void CSectorIdxInfo::ShowTab()
{
    const Data& settings = pane_.GetSectorModeData();
    // A copy, because the columns are changed below and the tabs are shared.
    std::vector<Column> columns = GetTabs()[static_cast<std::size_t>(GetTab())].columns;
    // The first two columns stay as defined; the later ones get their number as the order in which
    // they give way.
    for (int column = 2; column < std::ssize(columns); ++column)
        columns[static_cast<std::size_t>(column)].dispensable = column; // from the right on
    grid_.SetupColumns(columns);
    // The sort is kept by field, not by column, since the same field moves between tabs: the
    // change ratio is column 5 among the prices and column 1 among the ratios.
    const auto sorted = std::ranges::find(columns, static_cast<int>(settings.GetSortField(GetTable())), &Column::field);
    const unsigned state = settings.GetSortState(GetTable());
    if (sorted != columns.end())
        grid_.SetSortState(static_cast<int>(sorted - columns.begin()),
                           state == 1   ? SortState::Descending
                           : state == 2 ? SortState::Ascending
                                        : SortState::None);
}

void CSectorIdxInfo::OnDataNotify(const RvNotify& notify)
{
    if (!isActive_) return;
    // Only a change to the member list of this very group calls for a reload; other notices
    // concern values and go to the grid.
    const bool isOfSource = notify.code == RvCode::DBDataChange && notify.GetDataSet() == GetMemberSet() &&
                            source_.IsMyID(notify.GetSymbol());
    if (isOfSource) Reload();
    else grid_.OnDataNotify(notify);
}

// --- What the customer does

void CSectorIdxInfo::SelectSymbol(const CString& symbol)
{
    const std::vector<CString> rows = grid_.GetSortedSymbols();
    const auto row = std::ranges::find(rows, symbol);
    // A symbol that is no longer a member leaves the selection as it is.
    if (row != rows.end()) grid_.SelectRow(static_cast<int>(row - rows.begin()));
}

void CSectorIdxInfo::OnSelected()
{
    pane_.GetSectorModeData().SetActiveSymbol(GetTable(), GetActiveItem());
    pane_.SetPageModified(PageChange::View);
    OnActiveMemberChanged();
}

void CSectorIdxInfo::OnSorted()
{
    const int column = grid_.GetSortColumn();
    // Without a sort column the field is stored as 0. The numbers for the direction, 1 for
    // descending and 2 for ascending, are those ShowTab reads back.
    const int field =
        column < 0 ? 0 : GetTabs()[static_cast<std::size_t>(GetTab())].columns[static_cast<std::size_t>(column)].field;
    const SortState state = grid_.GetSortState();
    pane_.GetSectorModeData().SetSort(GetTable(),
                                      static_cast<unsigned>(field),
                                      state == SortState::Descending  ? 1
                                      : state == SortState::Ascending ? 2
                                                                      : 0);
    pane_.SetPageModified(PageChange::View);
}

void CSectorIdxInfo::OnScrolled()
{
    if (!isLoading_) pane_.GetSectorModeData().SetScreenStart(GetTable(), static_cast<unsigned>(grid_.GetTopRow()));
}

void CSectorIdxInfo::OnTabSelected(int tab)
{
    // Has to be stored first, since ShowTab takes the tab from the settings.
    SetTab(tab);
    ShowTab();
    pane_.SetPageModified(PageChange::View);
}

void CSectorIdxInfo::StepTab(int steps)
{
    const int count = tabs_.GetTabCount();
    // The count is added so that the remainder is not negative: one step back from tab 0 of 3
    // gives (0 - 1 + 3) % 3 = 2. The notice makes OnTabSelected store the tab and change the
    // columns.
    tabs_.SetCurSel((tabs_.GetCurSel() + steps + count) % count, CKYTabCtrl::Notify::Yes);
}

void CSectorIdxInfo::Layout()
{
    const CRect client = GetClientRect();
    // The tabs keep their height at the bottom; in a window lower than that the grid shrinks to
    // nothing.
    const int end = std::max(client.bottom - CPaneTabCtrl::kHeight, 0);
    grid_.MoveWindow({0, 0, client.right, end});
    tabs_.MoveWindow({0, end, client.right, client.bottom});
    grid_.ShowWindow(true);
    tabs_.ShowWindow(true);
}

// --- Stocks

const std::vector<CSectorIdxInfo::Tab>& CSectorIdxInfo::GetTabs() const
{
    // Built once and handed out by reference. ShowTab and OnSorted index into it by tab and
    // column, so the order here is the order on the screen.
    static const std::vector<Tab> tabs = {
        {text::MemberPrices,
         {kSymbol,
          {.field = field::BestBid},
          {.field = field::BestAsk},
          {.field = field::Price},
          {.field = field::Change},
          {.field = field::ChangeRatio, .title = text::MemberRatio},
          {.field = field::TotalVolume},
          {.field = field::YesterdayVolume}}},
        {text::MemberOrders,
         {kSymbol,
          {.field = field::BestBid},
          {.field = field::BestAsk},
          {.field = field::Price},
          {.field = field::BestBidVolume},
          {.field = field::BestAskVolume},
          {.field = field::Volume},
          {.field = field::TotalVolume}}},
        {text::MemberRatios,
         {kSymbol,
          kRatio,
          {.field = field::Amplitude, .title = text::SectorAmplitude},
          {.field = field::WeekChangeRatio, .title = text::MemberWeek},
          {.field = field::MonthChangeRatio, .title = text::MemberMonth},
          {.field = field::QuarterChangeRatio, .title = text::SectorQuarter}}},
    };
    return tabs;
}

int CSectorIdxInfo::GetTable() const { return Data::kStocks; }
CString CSectorIdxInfo::GetSource() const { return pane_.GetSplit().GetSubIndustries().GetActiveItem(); }
int CSectorIdxInfo::GetMemberSet() const { return dataset::SubSectorMembers; }
// The setting counts from 1, the tabs from 0: 3 is the last tab, and values outside 1 to 3 fall on
// the nearest one.
int CSectorIdxInfo::GetTab() const { return std::clamp<int>(pane_.GetSectorModeData().csTabType - 1, 0, 2); }
void CSectorIdxInfo::SetTab(int tab) { pane_.GetSectorModeData().csTabType = tab + 1; }

// --- Sub-industries

CSectorIdxInfoFI::~CSectorIdxInfoFI() = default;

const std::vector<CSectorIdxInfo::Tab>& CSectorIdxInfoFI::GetTabs() const
{
    static const std::vector<Tab> tabs = {
        {text::MemberRatios,
         {kSymbol,
          kRatio,
          {.field = field::WeekChangeRatio, .title = text::MemberWeek},
          {.field = field::MonthChangeRatio, .title = text::MemberMonth}}},
        {text::MemberMoneyFlow,
         {kSymbol,
          {.field = field::Turnover, .title = text::SectorTurnover},
          {.field = field::TurnoverShare, .title = text::SectorShare},
          {.field = field::ShareGap, .title = text::SectorShareGap}}},
    };
    return tabs;
}

int CSectorIdxInfoFI::GetTable() const { return Data::kSubIndustries; }
CString CSectorIdxInfoFI::GetSource() const { return pane_.GetActiveSector(); }
int CSectorIdxInfoFI::GetMemberSet() const { return dataset::SectorMembers; }
// Unlike the setting for the stocks, this one counts from 0 and needs no shift. The upper limit
// must follow the number of tabs above.
int CSectorIdxInfoFI::GetTab() const { return std::clamp(pane_.GetSectorModeData().fiTabType, 0, 1); }
void CSectorIdxInfoFI::SetTab(int tab) { pane_.GetSectorModeData().fiTabType = tab; }
// The stocks take their source from the active item here, so they have to be read anew when it
// changes.
void CSectorIdxInfoFI::OnActiveMemberChanged() { pane_.GetSplit().GetStocks().Reload(); }
