/*
 * Searches for warrants by underlying or in one of the customer's lists, and passes what the
 * chosen tab holds to the table. The settings say what is searched for: the handlers write them,
 * then fill found_ with one string for each tab, then notify the parent. CWarrantSearch turns
 * these notices into focus, a modified page and a new list in the table. ApplyState repeats the
 * stored search without the notice of a choice, so news from the market neither takes the focus
 * nor marks the page.
 */
#include "quote/warrants/WarrantSearchBar.h"

#include "draw/ColorSet.h"
#include "frame/MainFrame.h"
#include "kyStock/StockKey.h"
#include "kySymbol/WatchListBox.h"
#include "panes/OwnerColors.h"
#include "quote/ListChoices.h"
#include "quote/QuotePaneWnd.h"
#include "resources/commands/Symbols.h"
#include "resources/texts/Quotes.h"
#include "resources/texts/Warrants.h"
#include "symbols/StockMgr.h"
#include "ui/CommandBars.h"
#include "ui/ControlColors.h"
#include "ui/MessageBox.h"

namespace
{
constexpr int kSymbolBar = 8162;
constexpr int kListWidth = 134;
// The order has to be that of WarrantTabs, since the index of the selected tab picks the entry of
// found_.
constexpr TextId kTabNames[kWarrantTabs] = {
    text::AllWarrants, text::CallWarrant, text::PutWarrant, text::BullCertificates, text::BearCertificates};
} // namespace

CWarrantSearchBar::CWarrantSearchBar(CQuoteModeData::Warrants& settings, const CColorSet& colors)
    : CQuoteStripWnd(colors), settings_(settings)
{
    using Me = CWarrantSearchBar;
    On(ControlId<CWnd>{cmd::SymbolBarBox.value}, NC_EXECUTE, &Me::OnSymbolEntered);
    On(kLists, CBN_SELENDOK, &Me::OnListSelected);
    On(kTabs, KTN_SELCHANGE, &Me::OnTabChanged);
}

CWarrantSearchBar::~CWarrantSearchBar() = default;

bool CWarrantSearchBar::Create(CWnd& parent)
{
    return CWnd::Create({.parent = &parent, .id = kId.value, .style = WS_CHILD});
}

bool CWarrantSearchBar::OnCreate()
{
    if (!symbolBar_.Create(*this, kSymbolBar, kSymbolWidth) || !lists_.Create(*this, kLists.value) ||
        !tabs_.Create(*this, kTabs.value))
        return false;
    symbolBar_.GetBox().SetAllowedExchanges({"TW"});
    for (const TextId name : kTabNames)
        tabs_.InsertTab(-1, name);
    tabs_.SetTabBitmap(CKYTabCtrl::Place::Below);
    return true;
}

CKYSymbolListMgr& CWarrantSearchBar::GetLists() const { return *GetStockMgr()->GetSymbolListMgr(); }

// --- How it looks

int CWarrantSearchBar::GetBarHeight() const { return symbolBar_.GetComboHeight() + 2 * kGap + CPaneTabCtrl::kHeight; }

void CWarrantSearchBar::SetFonts(const CFont& font)
{
    SetFont(font);
    symbolBar_.SetFont(font);
    lists_.SetFont(font);
    tabs_.SetTabFont(font);
    // Last, because the layout measures the height of the combo box.
    RecalcLayout();
}

void CWarrantSearchBar::ApplyColours()
{
    const ControlColors colors = GetBoxColors();
    symbolBar_.SetColors(colors.ground, colors.text);
    SetControlColors(lists_, colors);
    tabs_.SetBKColor(colors_.GetKind(), colors_.GetColor(color::Ground));
    Invalidate();
}

void CWarrantSearchBar::RecalcLayout()
{
    // The tabs stand at the bottom and the row at the top. GetBarHeight adds up the same parts, so
    // a change to one needs a change to the other.
    const int tabsTop = GetClientRect().bottom - CPaneTabCtrl::kHeight;
    ClearPlaces();
    BeginRow(kGap, kGap + symbolBar_.GetComboHeight());
    AddCaption(text::Underlying);
    symbolBar_.MoveWindow(TakeRoomForSymbol());
    lists_.MoveWindow(TakeRoom(kListWidth));
    AddColumnsLink();
    tabs_.MoveWindow({0, tabsTop, GetClientRect().right, GetClientRect().bottom});
}

// --- The search

void CWarrantSearchBar::Refresh()
{
    // After a search in a list the box stays empty, even if the settings still hold a symbol from
    // earlier.
    symbolBar_.SetEditText(settings_.searchUpdateType == FromUnderlying ? settings_.searchSymbolID : CString());
    FillListCombo();
    ApplyState();
}

void CWarrantSearchBar::FillListCombo()
{
    listIds_ = FillWatchListBox(lists_, GetLists(), settings_.searchListID);
    // If the stored list is gone, the first one takes its place, and SelectList then writes it to
    // the settings.
    if (lists_.GetCurSel() < 0 && !listIds_.empty()) lists_.SetCurSel(0);
}

void CWarrantSearchBar::ApplyState()
{
    // The result is not used here: a search repeated from the settings gives no message when
    // nothing is found.
    if (settings_.searchUpdateType == FromUnderlying) LoadByUnderlying();
    else SelectList();
    // The number comes from a stored page and later indexes found_: 7 becomes 4, and -1 becomes 0.
    tabs_.SetCurSel(std::clamp(settings_.searchTab, 0, kWarrantTabs - 1));
    SendSelection();
}

void CWarrantSearchBar::SelectList()
{
    const int chosen = lists_.GetCurSel();
    // Without a selected list, the settings and found_ stay as they are.
    if (chosen < 0) return;
    settings_.searchListID = listIds_[chosen];
    CString symbols;
    GetLists().GetSymoblIDList(listIds_[chosen], symbols, kListUser);
    found_ = SortWarrants(Split(symbols, ","));
}

// False: there are no warrants on it.
bool CWarrantSearchBar::LoadByUnderlying()
{
    // Emptied first, so that an underlying without warrants doesn't leave those of the one before.
    found_ = {};
    const std::optional<CListID> list = FindWarrantList(GetLists(), CStaticKey(settings_.searchSymbolID));
    if (!list) return false;
    std::vector<CString> symbols;
    for (const SymbolInfo& warrant : GetLists().GetGroupSymbols({GetGroupTypeOfList(kListGroup), list->GetID()}))
        symbols.push_back(warrant.id);
    found_ = SortWarrants(symbols);
    return true;
}

void CWarrantSearchBar::SendSelection() { NotifyParent(WSN_FOUND(found_[tabs_.GetCurSel()])); }

void CWarrantSearchBar::SendChoice()
{
    // Goes first, so that the table has the focus and the page is marked before the new rows come.
    NotifyParent(WSN_CHOSEN());
    SendSelection();
}

void CWarrantSearchBar::OnListSelected()
{
    // Stored as the source from now on, so that a later ApplyState repeats this search and not
    // that of the underlying.
    settings_.searchUpdateType = FromList;
    symbolBar_.SetEditText({}); // what is found has other underlyings
    SelectList();
    SendChoice();
}

void CWarrantSearchBar::SearchList(const CListID& list)
{
    // A group of warrants is searched by its underlying. Other lists are taken if they are the
    // customer's own and stand in the box; the rest change nothing.
    if (const CString underlying = FindUnderlyingOfList(GetLists(), list); !underlying.empty())
        return SearchUnderlying(underlying);
    const auto place = std::ranges::find(listIds_, list.GetID());
    if (list.GetType() != kListUser || place == listIds_.end()) return;
    // OnListSelected reads the selection, so it has to be set before; listIds_ and the box have
    // the same order.
    lists_.SetCurSel(static_cast<int>(place - listIds_.begin()));
    OnListSelected();
}

void CWarrantSearchBar::OnTabChanged(int tab)
{
    settings_.searchTab = tab;
    SendChoice();
}

bool CWarrantSearchBar::OnSymbolEntered()
{
    CMainFrame* const frame = GetOwnerFrame(*this);
    const CString typed = Trim(symbolBar_.GetEditText());
    if (!frame || typed.empty()) return true;
    // Resolving the input may outlast this window, so it is asked for again before the search.
    const WndPtr<CWarrantSearchBar> self(this);
    const std::optional<CString> symbol = frame->GetSymbolInput().ResolveSymbolInput(typed);
    if (symbol && self) SearchUnderlying(*symbol);
    return true;
}

void CWarrantSearchBar::SearchUnderlying(const CString& symbol)
{
    symbolBar_.SetEditText(symbol);
    const bool isSame = CompareNoCase(symbol, settings_.searchSymbolID) == 0;
    // The same symbol again, in capitals or not, does nothing. After a search in a list it does
    // search, though the stored symbol is equal.
    if (isSame && settings_.searchUpdateType == FromUnderlying) return;
    settings_.searchSymbolID = symbol;
    settings_.searchUpdateType = FromUnderlying;
    const WndPtr<CWarrantSearchBar> self(this);
    const bool hasWarrants = LoadByUnderlying();
    SendChoice();
    // The table has already been emptied when the message appears, and the window may be gone
    // after the notices.
    if (self && !hasWarrants) ShowMessage(this, text::NoWarrants);
}

// --- In its table

CWarrantSearch::CWarrantSearch(CQuotePaneWnd& table)
    : CQuoteCompanion(table), bar_(table.GetSettings().warrants, GetOwnerColorSet(table))
{
    On(CWarrantSearchBar::kId, WSN_CHOSEN, &CWarrantSearch::OnChosen);
    On(CWarrantSearchBar::kId, WSN_FOUND, &CWarrantSearch::ShowFound);
    On(CWarrantSearchBar::kId, QTN_EDITCOLUMNS, &CWarrantSearch::EditColumns);
}

CWarrantSearch::~CWarrantSearch() = default;

// Not in the header, which doesn't itself include QuotePaneWnd.h: turning the table into a CWnd&
// needs the full class.
CWnd& CWarrantSearch::GetWindow() const { return table_; }

void CWarrantSearch::OnChosen()
{
    table_.SetFocus();
    table_.SetPageModified(PageChange::View);
}

void CWarrantSearch::ShowFound(const CString& symbols)
{
    // An empty string is shown as well and clears the table.
    const CListID found(kListSymbols, symbols);
    table_.ShowList(found);
}

void CWarrantSearch::OnListsChanged()
{
    // The box is filled first because ApplyState reads its selection and ids.
    bar_.FillListCombo();
    bar_.ApplyState();
}

void CWarrantSearch::OnDataNotify(const RvNotify& notify)
{
    // Lists may arrive after the page has opened; the stored search is then repeated with them.
    if (MayChangeLists(notify.code)) bar_.ApplyState();
}
