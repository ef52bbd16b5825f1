// The quote table's life, its list and its rows.
#include "quote/QuotePaneWnd.h"

#include "panes/SymbolCause.h"
#include "quote/EditSymbolsDlg.h"
#include "quote/QuoteCompanion.h"
#include "quote/QuoteScrollWnd.h"
#include "quote/QuoteTitleWnd.h"
#include "symbols/StockMgr.h"

namespace
{
const RuntimeClass<CQuotePaneWnd> record;

// partialSort counts only while headings are shown: with showSubTitle off the answer is Hidden,
// whatever partialSort says.
CQuoteRows::Headings GetHeadings(const CQuoteModeData& settings)
{
    if (!settings.showSubTitle) return CQuoteRows::Headings::Hidden;
    return settings.partialSort ? CQuoteRows::Headings::InPlace : CQuoteRows::Headings::AtEnd;
}
} // namespace

CQuotePaneWnd::CQuotePaneWnd()
{
    HandleLists();
    HandleLayout();
    HandleColumns();
    HandleSorting();
    HandleNews();
    HandleSignals();
    HandleInput();
    HandleCommands();
    HandleEditing();
}

CQuotePaneWnd::~CQuotePaneWnd() = default;

// The cast is unchecked. It holds because OnCreate refuses the window when the mode data is of
// another type.
CQuoteModeData& CQuotePaneWnd::GetSettings() const { return static_cast<CQuoteModeData&>(*GetCurrentModeData()); }

bool CQuotePaneWnd::OnCreate()
{
    if (!GetStockMgr() || !dynamic_cast<CQuoteModeData*>(GetCurrentModeData())) return false;
    // An empty list stands in until Reload opens the chosen one, so list_ can be used without a
    // null test from here on.
    list_ = std::make_shared<CStockList>(GetLists());
    titleWnd_ = std::make_unique<CQuoteTitleWnd>(GetColors());
    scrollWnd_ = std::make_unique<CQuoteScrollWnd>(GetColors());
    if (!titleWnd_->Create(*this) || !scrollWnd_->Create(*this)) return false;
    CreateGridWindows();
    return CPaneWnd::OnCreate();
}

void CQuotePaneWnd::OnDestroy()
{
    // The dialog works on this table's rows, so it goes before the rest is taken down.
    if (editDialog_) editDialog_->DestroyWindow();
    sortJob_.Abort();
    signals_.SetActive(false);
    engine_.Clear();
    if (list_) list_->SetActive(false);
    CPaneWnd::OnDestroy();
}

void CQuotePaneWnd::OnInitialUpdate()
{
    CPaneWnd::OnInitialUpdate();
    companion_ = MakeQuoteCompanion(*this);
    // A companion that cannot be created is dropped, which leaves a plain table; hence the null
    // tests wherever companion_ is used.
    if (companion_ && !companion_->Create()) companion_.reset();
    OnColorSetChanged();
    // Asked before Reload, because RebuildRows stores the cursor's symbol in the settings and the
    // answer would then be lost.
    const bool hadSymbol = !GetSettings().GetActiveSymbolID().empty();
    Reload();
    if (companion_) companion_->Start();
    if (hadSymbol) return;
    const CSymbolChange change(SymbolCause::Automatic);
    PublishCursor(); // on a page that is new to him the linked panes begin with the first of his list
}

void CQuotePaneWnd::Reload()
{
    CreateFonts();
    CreateGridWindows();
    LoadTitle();
    GetSettings().SyncBuiltInAlertIDs();
    signals_.SetModeData(GetSettings().signals);
    KeepListAmongGroups();
    OpenStockList();
    RebuildRows();
    // RebuildRows may just have set this. Left standing, it would make the next FollowRows publish
    // the cursor.
    hasLostCursor_ = false;
    FillListCombos();
    if (IsShown() && IsActivePane()) TellTrading();
    ResetGridColumns();
    Relayout();
    StartCycleTimers();
    FollowSignals();
}

// --- A table that nobody sees subscribes nothing.

void CQuotePaneWnd::Activate(bool active)
{
    CPaneWnd::Activate(active);
    OnShownChanged();
}

void CQuotePaneWnd::OnViewShown(bool shown)
{
    isCovered_ = !shown;
    OnShownChanged();
}

void CQuotePaneWnd::OnShownChanged()
{
    if (!IsReady()) return;
    list_->SetActive(IsShown());
    FollowSignals();
    // FollowList can tell others, and one of them may close this table. No member may be touched
    // after it until self has been tested.
    const WndPtr<CQuotePaneWnd> self(this);
    if (IsShown()) FollowList();
    if (!self || !IsReady()) return;
    ShowRows();
    if (isFitDue_ && IsShown()) OnFontChanged();
}

// --- List and rows

void CQuotePaneWnd::OpenStockList()
{
    CQuoteModeData& settings = GetSettings();
    // A copy, since SetListID below overwrites the setting and the comparison at the end needs the
    // former list.
    const CListID wanted = *settings.GetListID();
    CListID found = settings.ResolveListID();
    list_ = GetStockMgr()->CreateList(found);
    if (!list_) list_ = std::make_shared<CStockList>(GetLists());
    list_->SetActive(IsShown());
    settings.SetListID(found);
    // On the first opening there are no rows yet, so the place stored with the page is kept even
    // if another list was found.
    if (found != wanted && rows_.GetCount() > 0) ForgetPlaceInList();
}

// The cursor stays on its symbol, or where it was when that has left the list.
void CQuotePaneWnd::RebuildRows()
{
    CQuoteModeData& settings = GetSettings();
    // Read before the rows are replaced. If the cursor was on row 5 and its symbol is gone,
    // FindRowOfSymbol gives a negative row and the cursor is set to 5 again; with no stored symbol
    // it starts at row 0.
    const int formerRow = settings.GetActiveSymbolID().empty() ? 0 : paging_.GetCursor();
    rows_.SetHeadings(GetHeadings(settings));
    BuildRows(rows_, *list_);
    settings.subTitleCnt = rows_.GetSectionCount();
    paging_.ScrollTo(settings.screenStart);
    RestoreSortOrder();

    // Looked up only after RestoreSortOrder, which may have moved the symbol to another row.
    const int row = rows_.FindRowOfSymbol(settings.GetActiveSymbolID());
    paging_.SetCursor(row >= 0 ? row : formerRow);
    // Must come before StoreCursor, which can replace the lost symbol in the settings with the one
    // now under the cursor.
    hasLostCursor_ = row < 0 && HasSymbols() && !settings.GetActiveSymbolID().empty();
    StoreCursor();
    if (editDialog_) editDialog_->UpdateButtons();
}

// Builds a second set of rows to compare, so rows_, the cursor and the sort order stay as they
// are.
bool CQuotePaneWnd::RowsMatchList() const
{
    CQuoteRows now;
    BuildRows(now, *list_);
    return now.HasSameLines(rows_);
}

// False: the settings have its symbol already. They keep theirs while the market has yet to send the list.
bool CQuotePaneWnd::StoreCursor()
{
    CQuoteModeData& settings = GetSettings();
    const CString symbol = GetSymbolId();
    // An empty symbol is stored only for an editable list, which the customer may really have
    // emptied.
    if (symbol == settings.GetActiveSymbolID() || (symbol.empty() && !list_->IsEditable())) return false;
    settings.SetSymbol(symbol, CModeData::Symbol::TakeAsIs);
    if (companion_) companion_->OnCursorMoved(symbol);
    return true;
}

// After the list has changed under it. Last of all: whoever is told may close this table.
void CQuotePaneWnd::FollowRows()
{
    FillListCombos();
    if (HasFocus()) TellTrading();
    Relayout();
    RefreshFrameTitles();
    const CSymbolChange change(SymbolCause::Automatic);
    // The flag is cleared before anyone is told, so the loss is published once and no member is
    // touched after the call.
    if (std::exchange(hasLostCursor_, false)) PublishCursor();
}

// A move that ends on the symbol already stored neither marks the page as modified nor reaches the
// linked panes.
void CQuotePaneWnd::AnnounceCursor()
{
    if (!StoreCursor()) return;
    SetPageModified(PageChange::View);
    PublishCursor();
}

void CQuotePaneWnd::PublishCursor()
{
    if (!GetSettings().isCursorHidden) PublishSymbol();
}

CString CQuotePaneWnd::GetTitle(Title) const
{
    const CString list = GetListName(GetLists(), *GetSettings().GetListID());
    return list.empty() ? GetKindName() : list + " " + GetKindName();
}
