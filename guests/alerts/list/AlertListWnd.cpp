/*
 * Joins the title with its filter, the grid, its scroll bar and the tabs into one list of alerts.
 * What the customer chooses is mostly written to the pane's mode data, and ShowRows then builds
 * the rows from it: ListWanted picks from the history, GetView gathers the settings,
 * BuildAlertRows arranges, the grid shows. Refresh only posts a request for this. While the list
 * is inactive or frozen, isDue_ remembers that rows are owed, and SetActive or SetFrozen pays the
 * debt. Create comes first, then Setup to apply the settings.
 */
#include "alerts/list/AlertListWnd.h"

#include "alerts/list/AlertKinds.h"
#include "alerts/pane/DUDPaneWnd.h"
#include "alerts/pane/NowColumns.h"
#include "draw/ColorSet.h"
#include "kyUI/CheckListSelectDlg.h"
#include "kyUtil/DialogGuard.h"
#include "resources/commands/Panes.h"
#include "resources/texts/Alerts.h"
#include "symbols/StockList.h"
#include "ui/DC.h"
#include "ui/MessageBox.h"

namespace
{
constexpr int kWindowId = 9036;
constexpr ControlId<CPaneTabCtrl> kTabs{8426};

inline constexpr Message<void()> WM_SHOWALERTROWS{1658};
} // namespace

CAlertListWnd::CAlertListWnd()
{
    using Me = CAlertListWnd;
    On(WM_SHOWALERTROWS, &Me::ShowRows);
    On(kTabs, KTN_SELCHANGE, &Me::OnTab);
    On(CTableSides::kScrollBar, WM_VSCROLL, &Me::OnVScroll);
    On(CAlertGrid::kId, LGN_HEADERCLICK, &Me::SortBy);
    On(CAlertGrid::kId, LGN_COLUMNRESIZED, &Me::OnColumnResized);
    On(CAlertGrid::kId, LGN_BORDERDBLCLK, &Me::FitColumn);
    On(CAlertGrid::kId, AGN_FILTER, &Me::SetFilter);
    On(CAlertTitleWnd::kId, AFN_CHANGED, &Me::OnFilter);
    On(CAlertTitleWnd::kId, ATN_ORDER, &Me::SetOrder);
    On(CAlertTitleWnd::kId, ATN_SOURCES, &Me::ChooseSources);
    On(cmd::ShiftColumnsLeft, [this] { ScrollColumns(CListGridWnd::Page::Left); });
    On(cmd::ShiftColumnsRight, [this] { ScrollColumns(CListGridWnd::Page::Right); });
    On(cmd::FitColumns, &Me::FitColumns);
}

CAlertListWnd::~CAlertListWnd() = default;

bool CAlertListWnd::Create(DUDPaneWnd& pane)
{
    // The pane, grid and title must exist before the window is created, because OnCreate runs
    // inside that call and uses them.
    pane_ = &pane;
    grid_ = std::make_unique<CAlertGrid>(pane);
    title_ = std::make_unique<CAlertTitleWnd>(pane);
    return CWnd::Create({.parent = &pane, .id = kWindowId, .style = WS_CHILD | WS_VISIBLE});
}

bool CAlertListWnd::OnCreate()
{
    if (!title_->Create(*this) || !grid_->Create(*this, {}, CAlertGrid::kId.value) ||
        !tabs_.Create(*this, kTabs.value) || !sides_.Create(*this, pane_->GetColorSet()))
        return false;
    // GetView casts the index of the chosen tab to AlertSide, so the tabs have to stand in the
    // order of that enum.
    for (const TextId tab : {text::AllAlerts, text::LongAlerts, text::ShortAlerts})
        tabs_.InsertTab(-1, tab);
    tabs_.SetTabBitmap(CKYTabCtrl::Place::Above);
    tabs_.SetCurSel(0);
    OnColorChanged();
    // Comes last, when the children that show the alerts have been created.
    if (IZelkSymbolAlertData* const data = GetIZelkSymbolAlertData()) data->AddSink(*this);
    return true;
}

void CAlertListWnd::OnDestroy()
{
    // The data would otherwise keep a sink whose window is gone.
    if (IZelkSymbolAlertData* const data = GetIZelkSymbolAlertData()) data->RemoveSink(*this);
}

void CAlertListWnd::Setup()
{
    const DUDModeData& settings = pane_->GetTSModeData();
    title_->ShowOrder(settings.sortField == DUDModeData::kBySymbol);
    // The filter reports back at once. OnFilter finds the settings already equal and returns, so
    // the rows are not built before the columns are ready.
    title_->GetFilter().SetFilter(static_cast<AlertView::Filter>(settings.filterKind), settings.filterText);
    grid_->ShowHeader(settings.showHeader);
    grid_->SetFixedColumnCount(GetFixedColumnCount(settings));
    grid_->SetColumns(GetColumnFields(settings));
    // Only after SetColumns, which clears the columns and builds them anew.
    if (settings.firstCol > 0) grid_->SetFirstScrollColumn(settings.firstCol);
    ShowRows();
}

// --- What is shown

void CAlertListWnd::SetActive(bool active)
{
    isActive_ = active;
    if (isActive_ && isDue_) ShowRows();
}

bool CAlertListWnd::SetFrozen(bool frozen)
{
    const bool was = std::exchange(isFrozen_, frozen);
    if (!isFrozen_ && isDue_) ShowRows();
    // The earlier state lets a caller put it back afterwards, so that nested freezes do not end
    // too soon.
    return was;
}

void CAlertListWnd::Refresh()
{
    // Only the call that turns isDue_ on posts a message. Fifty alerts in one burst thus cost one
    // rebuild, and while rows are owed by a hidden or frozen list nothing more is posted.
    if (!std::exchange(isDue_, true)) PostMessage(GetSafeHwnd(), WM_SHOWALERTROWS());
}

std::vector<SymbolAlert> CAlertListWnd::ListWanted() const
{
    std::vector<SymbolAlert> wanted;
    const IZelkSymbolAlertData* const data = GetIZelkSymbolAlertData();
    if (!data) return wanted;
    const DUDModeData& settings = pane_->GetTSModeData();
    const std::vector<int> sources = settings.GetAvailableSources();
    // With the filter by list on, a missing list lets nothing through, while an empty one lets
    // every symbol through.
    const CStockList* const list = settings.filterProd ? pane_->GetSymbolList().get() : nullptr;
    std::ranges::copy_if(data->GetHistory(), std::back_inserter(wanted), [&](const SymbolAlert& item) {
        const bool isOfList =
            !settings.filterProd || (list && (list->GetCount() == 0 || list->ContainsID(item->Symbol)));
        return isOfList && std::ranges::count(sources, static_cast<int>(item->RecordKind)) > 0;
    });
    return wanted;
}

AlertView CAlertListWnd::GetView() const
{
    const DUDModeData& settings = pane_->GetTSModeData();
    const bool isSorted = settings.sortState != DUDModeData::SortState::None;
    // No chosen tab, -1, counts as the first. Without a sort state the sort field stays empty,
    // whatever column is stored.
    return {.isBySymbol = settings.sortField == DUDModeData::kBySymbol,
            .side = static_cast<AlertSide>(std::max(tabs_.GetCurSel(), 0)),
            .filter = static_cast<AlertView::Filter>(settings.filterKind),
            .filterText = settings.filterText,
            .nameField = GetNameFieldID(settings),
            .sortField = isSorted ? std::optional(settings.sortColumn) : std::nullopt,
            .isAscending = settings.sortState == DUDModeData::SortState::Ascending};
}

// New alerts come in above; the rows that he reads stay where they are.
void CAlertListWnd::ShowRows()
{
    // Settled before the rows are built, so a Refresh that arrives meanwhile can post again. If
    // the list is hidden or frozen, the flag stays on and the work waits.
    isDue_ = !isActive_ || isFrozen_;
    if (isDue_) return;
    const AlertView view = GetView();
    // Before the rows are built, since the Count cells depend on this side.
    grid_->GetCells().CountSide(view.side);
    const int top = grid_->GetTopRow();
    // Remembered only when he has scrolled. At the very top nothing is held, so new alerts come
    // into view.
    const SymbolAlert first = top > 0 ? grid_->GetRows()[static_cast<std::size_t>(top)] : nullptr;
    if (view.isBySymbol) grid_->ShowMarks(view.side);
    else grid_->HideMarks();
    grid_->SetRows(BuildAlertRows(ListWanted(), view, grid_->GetCells()));
    // Finds the same alert, not an equal one. If row 10 was on top and three alerts came in above,
    // it is now at 13 and the list moves there. If it is gone, the old row number stays, as far as
    // SetRows allows.
    const auto kept = std::ranges::find(grid_->GetRows(), first);
    if (first && kept != grid_->GetRows().end()) grid_->SetTopRow(static_cast<int>(kept - grid_->GetRows().begin()));

    const auto order = view.isAscending ? CListGridWnd::SortOrder::Ascending : CListGridWnd::SortOrder::Descending;
    // No column gets the mark, -1, when the list goes by time, is unsorted, or does not show the
    // sorted field.
    grid_->SetSortMark(view.isBySymbol && view.sortField ? grid_->FindColumn(*view.sortField) : -1, order);
    // The number of rows may have changed, and the scroll bar is arranged by it.
    Layout();
}

void CAlertListWnd::OnDataNotify(const RvNotify& notify)
{
    switch (notify.code) {
    case RvCode::ExchChange:
    case RvCode::ExchSymbolChange:
    case RvCode::DirectoryChange:
    // The cached decimals, lot sizes and names may be out of date, so they go before the rows are
    // built again.
    case RvCode::SpreadTableChange: grid_->GetCells().Forget(); return Refresh();
    default: return;
    }
}

std::vector<CString> CAlertListWnd::GetSymbols() const
{
    std::vector<CString> symbols;
    // Each symbol once, in the order of its first row.
    for (const SymbolAlert& item : grid_->GetRows())
        if (std::ranges::count(symbols, item->Symbol) == 0) symbols.push_back(item->Symbol);
    return symbols;
}

// --- How it looks

void CAlertListWnd::Move(const CRect& client, int titleHeight)
{
    // Set before Layout reads it; a height of 0 hides the title.
    titleHeight_ = titleHeight;
    MoveWindow(client);
    Layout();
    // Without its box nobody would know why alerts are missing.
    if (!pane_->GetTSModeData().showTitle) title_->GetFilter().Clear();
}

void CAlertListWnd::Layout()
{
    const CRect client = GetClientRect();
    const int tabs = std::max(CPaneTabCtrl::kHeight, pane_->GetFontRef(FontKind::Text).GetHeight() + 2);
    // In a client 300 high with a title of 24 and tabs of 22, the grid runs from 24 to 278. In a
    // very low window the bottom stops at the title, so the grid becomes empty rather than
    // negative in height.
    const int bottom = std::max(client.bottom - tabs, titleHeight_);
    title_->MoveWindow({0, 0, client.right, titleHeight_});
    title_->ShowWindow(titleHeight_ > 0);
    tabs_.MoveWindow({0, bottom, client.right, client.bottom});

    sides_.Arrange(*grid_, {0, titleHeight_, client.right, bottom}, static_cast<int>(std::ssize(grid_->GetRows())));
    ShowScrollBar();
    Invalidate();
}

void CAlertListWnd::OnPaint()
{
    CPaintDC dc(*this);
    dc.FillSolidRect(GetClientRect(), pane_->GetColorSet().GetColor(color::Ground));
}

void CAlertListWnd::OnFontChanged()
{
    title_->OnFontChanged();
    tabs_.SetTabFont(pane_->GetFontRef(FontKind::Text).GetFont());
    // Building the columns again sets the grid's font and measures the fitted widths with it.
    grid_->SetColumns(GetColumnFields(pane_->GetTSModeData()));
    Layout();
}

void CAlertListWnd::OnColorChanged()
{
    const CColorSet& colors = pane_->GetColorSet();
    title_->OnColorChanged();
    tabs_.SetBKColor(colors.GetKind(), colors.GetColor(color::Ground));
    sides_.ApplyColors(colors);
    grid_->Invalidate();
}

// --- Rows and columns

void CAlertListWnd::ShowScrollBar()
{
    sides_.ShowPosition(*grid_, static_cast<int>(std::ssize(grid_->GetRows())), grid_->GetTopRow());
}

void CAlertListWnd::ScrollTo(int row)
{
    grid_->SetTopRow(row);
    ShowScrollBar();
}

void CAlertListWnd::OnVScroll(ScrollCode, int position) { ScrollTo(position); }

bool CAlertListWnd::ScrollByKey(const Key& key)
{
    const std::optional<int> row = sides_.GetRowByKey(key);
    // A key that does not scroll gives no row, and the false returned tells the caller it was not
    // used.
    if (row) ScrollTo(*row);
    return row.has_value();
}

bool CAlertListWnd::OnMouseWheel(Keys, int steps, CPoint)
{
    // One step moves a full page: from row 40 with 20 visible, one step up leads to 20. SetTopRow
    // keeps the result within the list.
    ScrollTo(grid_->GetTopRow() - steps * grid_->GetVisibleRowCount());
    return true;
}

void CAlertListWnd::ScrollColumns(CListGridWnd::Page page)
{
    // The pane stores the first column only if the columns really moved.
    if (grid_->ScrollColumns(page)) pane_->KeepFirstColumn(grid_->GetFirstScrollColumn());
}

void CAlertListWnd::OnColumnResized(int column, int width)
{
    std::vector<int>& widths = pane_->GetTSModeData().columnWidth;
    if (column >= std::ssize(widths)) return;
    // Kept at kMinWidth or more, since a stored 0 would mean a fitted column.
    widths[static_cast<std::size_t>(column)] = std::max(width, CListGridWnd::kMinWidth);
    pane_->SetPageModified(PageChange::View);
    grid_->SetColumnWidth(column, width);
    Layout();
}

void CAlertListWnd::FitColumn(int column)
{
    std::vector<int>& widths = pane_->GetTSModeData().columnWidth;
    // 0 gives up the customer's own width, so the column is fitted again whenever FitColumns runs.
    if (column < std::ssize(widths)) widths[static_cast<std::size_t>(column)] = 0;
    pane_->SetPageModified(PageChange::View);
    grid_->FitColumn(column);
    Layout();
}

void CAlertListWnd::FitColumns()
{
    for (int column = 0; column < grid_->GetColumnCount(); ++column)
        FitColumn(column);
}

// --- What he chooses

void CAlertListWnd::OnTab(int)
{
    // Goes to the top before ShowRows, which would otherwise look for the alert last on top and
    // scroll to it. SetOrder and OnFilter do the same.
    grid_->SetTopRow(0);
    ShowRows();
}

void CAlertListWnd::SetOrder(bool bySymbol)
{
    const int order = bySymbol ? DUDModeData::kBySymbol : DUDModeData::kByTime;
    // Stores the new order and compares it with the old in one step; choosing the current order
    // again changes nothing.
    if (std::exchange(pane_->GetTSModeData().sortField, order) == order) return;
    pane_->SetPageModified(PageChange::Content);
    title_->ShowOrder(bySymbol);
    grid_->SetTopRow(0);
    ShowRows();
}

// Down, up, and back to the order of the symbols. By time there is nothing to sort.
void CAlertListWnd::SortBy(int column)
{
    using State = DUDModeData::SortState;
    DUDModeData& settings = pane_->GetTSModeData();
    if (settings.sortField != DUDModeData::kBySymbol) return;
    const int field = grid_->GetField(column);
    const bool isSame = settings.sortColumn == field;
    // Another column starts with Descending. Clicks on the same one go from Descending to
    // Ascending to None, and the next click starts over.
    settings.sortState = !isSame || settings.sortState == State::None ? State::Descending
                         : settings.sortState == State::Descending    ? State::Ascending
                                                                      : State::None;
    settings.sortColumn = settings.sortState == State::None ? DUDModeData::kNoColumn : field;
    pane_->SetPageModified(PageChange::View);
    ShowRows();
}

void CAlertListWnd::SetFilter(AlertView::Filter kind, const CString& text)
{
    // The title has to be visible first, because Move clears the filter while showTitle is off.
    pane_->ShowTitleOnDoubleClick();
    title_->GetFilter().SetFilter(kind, text);
}

void CAlertListWnd::OnFilter(AlertView::Filter kind, const CString& text)
{
    DUDModeData& settings = pane_->GetTSModeData();
    // The filter also reports when nothing has changed, as when the box loses the focus. Returning
    // here keeps his place in the list.
    if (settings.filterText == text && settings.filterKind == static_cast<int>(kind)) return;
    settings.filterKind = static_cast<int>(kind);
    settings.filterText = text;
    grid_->SetTopRow(0);
    ShowRows();
}

// A source that is not there at the moment keeps his choice.
void CAlertListWnd::ChooseSources()
{
    using State = CCheckListSelectDlg::State;
    DUDModeData& settings = pane_->GetTSModeData();
    CSingleDBChecker guard;
    if (!guard.Check(pane_)) return;
    const auto isChosen = [&settings](int kind) { return std::ranges::count(settings.triggerSource, kind) > 0; };
    std::vector<std::pair<CString, State>> items;
    for (const int kind : {kStrategyAlerts, kOrdinaryAlerts}) {
        // An unavailable source is listed but disabled, even if it was chosen before.
        const State state = !IsAlertKindAvailable(kind) ? State::Disabled
                            : isChosen(kind)            ? State::Checked
                                                        : State::Unchecked;
        items.emplace_back(GetAlertKindName(kind), state);
    }
    CCheckListSelectDlg dialog(pane_);
    dialog.SetItems(std::move(items));
    dialog.SetEmptyChoiceHandler([&dialog] { ShowMessage(&dialog, text::ChooseAlertSource); });
    // The dialog runs its own message loop, in which this window can be destroyed. self is
    // therefore tested before pane_ or another member is touched.
    const WndPtr<CAlertListWnd> self(this);
    if (dialog.DoModal() != DialogResult::Ok || !self || !pane_->IsReady()) return;

    std::vector<int> chosen;
    const auto results = dialog.GetResults();
    for (const int kind : {kStrategyAlerts, kOrdinaryAlerts}) {
        // Results are matched by name and tick together, so the names of the kinds must differ.
        const bool isTicked = std::ranges::count(results, std::pair(GetAlertKindName(kind), true)) > 0;
        // An available source follows its tick, an unavailable one its earlier choice. If strategy
        // alerts were chosen but are unavailable now and ordinary ones are ticked, both are
        // stored.
        if (IsAlertKindAvailable(kind) ? isTicked : isChosen(kind)) chosen.push_back(kind);
    }
    settings.triggerSource = chosen;
    pane_->SetPageModified(PageChange::Content);
    ShowRows();
}
