// The option chain's life, its product and its rows.
#include "market/options/OptionPaneWnd.h"

#include "RvProxy/Attributes.h"
#include "RvProxy/DataSets.h"
#include "RvProxy/RvProxy.h"
#include "core/Thread.h"
#include "market/options/OptionProducts.h"
#include "symbols/MarketTables.h"
#include "symbols/StockMgr.h"

namespace
{
// Creates the pane's windows and keeps product, references and rows in step. Reload is the full
// pass: it makes the quote windows, chooses the product, pools its symbols, builds the chain and
// selects a group. A hidden pane only notes that a reload is due, and FollowVisibility makes up
// for it. SelectGroup hands the rows to the table and restores the remembered row; from then on
// isCentred_, keptGroup_ and unplaced_ decide whether rows may still move by themselves.
const RuntimeClass<COptionPaneWnd> record;

// The arrangement is part of the name, so a group remembered by strike is not taken for one by
// month.
CString NameGroup(const COptionModeData& settings, const CString& group)
{
    const int arrangement = settings.IsByStrike() ? COptionModeData::ByStrike : COptionModeData::ByMonth;
    return Format("%d,%s", arrangement, group);
}

// The ids of futures tell no year: once December has settled, its last weeks would get the future of the next one.
CString FindFuture(const CString& future, const OptionRow& row)
{
    const CString found = DeriveSelectedProduct(future, row.month);
    const std::vector<BaseAttr> known = RvGetBaseAttrs(found);
    const int year = known.empty() ? 0 : known.front().lastTradingDate / 10'000;
    // A date of 20241218 gives 2024, which has to match the first four characters of the row's
    // label. A future without known attributes is accepted, as there is no year to compare.
    return year == 0 || year == ToInt(Left(row.label, 4)) ? found : CString();
}
} // namespace

COptionPaneWnd::COptionPaneWnd()
{
    HandleNews();
    HandleInput();
    HandleCommands();
}

// Destroyed here, while the members that OnDestroy uses still exist. In the base destructor a
// virtual call would no longer reach this class.
COptionPaneWnd::~COptionPaneWnd() { DestroyWindow(); }

COptionModeData& COptionPaneWnd::GetOptionModeData() const
{
    // The cast checks nothing: it relies on OnCreate having refused any other kind of mode data.
    // Callers get the settings themselves and can change them.
    return static_cast<COptionModeData&>(*GetCurrentModeData());
}

bool COptionPaneWnd::OnCreate()
{
    if (!GetStockMgr() || !GetFrameMgr() || !dynamic_cast<COptionModeData*>(GetCurrentModeData())) return false;
    const CColorSet& colors = GetColors();
    table_.emplace(GetOptionModeData(), references_, view_);
    strip_.emplace(GetOptionModeData(), references_, fonts_);
    IOptionGridOwner& owner = *this;
    callGrid_ = std::make_unique<COptionGridWnd>(owner, colors);
    putGrid_ = std::make_unique<COptionGridWnd>(owner, colors);
    spreadGrid_ = std::make_unique<CSpreadQuoteGridWnd>(owner, colors);
    scroll_ = std::make_unique<CQuoteScrollWnd>(colors);
    if (!callGrid_->Create(*this, {}, kCallGrid.value) || !putGrid_->Create(*this, {}, kPutGrid.value) ||
        !spreadGrid_->Create(*this, {}, kSpreadGrid.value) || !scroll_->Create(*this) ||
        !groupBox_.Create(*this, kGroupBox.value) || !sideBox_.Create(*this, kSideBox.value) || !strip_->Create(*this))
        return false;
    // The ids run on from the first one, in the order of the places that PlaceScrollButtons
    // reckons with.
    for (int place = 0; place < std::ssize(scrollButtons_); ++place)
        if (!scrollButtons_[place].Create(*this, kFirstScrollButton + place)) return false;
    // Only now are all child windows there for news to reach; a pane that failed above is never
    // registered.
    GetFrameMgr()->RegisterNotifyWnd(*this);
    return CPaneWnd::OnCreate();
}

void COptionPaneWnd::OnDestroy()
{
    // First of all, so that no more news is passed on to a pane whose table is being cleared.
    if (GetFrameMgr()) GetFrameMgr()->UnregisterNotifyWnd(*this);
    // The table is missing if OnCreate gave up at its first check.
    if (table_) table_->Clear();
    references_ = {};
    CPaneWnd::OnDestroy();
}

void COptionPaneWnd::OnInitialUpdate()
{
    CPaneWnd::OnInitialUpdate();
    ApplyColors();
    Reload();
}

// --- A chain that nobody sees subscribes nothing.

void COptionPaneWnd::Activate(bool active)
{
    CPaneWnd::Activate(active);
    FollowVisibility();
}

void COptionPaneWnd::OnViewShown(bool shown)
{
    isCovered_ = !shown;
    FollowVisibility();
}

void COptionPaneWnd::FollowVisibility()
{
    if (!IsReady()) return;
    for (CTickPaneWnd* const quote :
         {static_cast<CTickPaneWnd*>(callQuote_.get()), static_cast<CTickPaneWnd*>(putQuote_.get())})
        if (quote) quote->Activate(IsShown());
    // The flag is cleared before the reload and is left alone while the pane is hidden, so several
    // missed reloads become one.
    if (IsShown() && std::exchange(dirtyWhileHidden_, false)) return Reload();
    if (IsShown()) PoolProduct();
    else references_.pool = {};
    SubscribeVisibleRows();
}

void COptionPaneWnd::Reload()
{
    // This pass does what a waiting reload would do.
    reload_.Stop();
    if (!IsReady()) return;
    if (!IsShown()) return void(dirtyWhileHidden_ = true);
    ApplyFonts();
    CreateQuoteWindows();
    ChooseProduct();
    // SelectGroup pools once more, since the futures of the months depend on rows that only the
    // new chain provides.
    PoolProduct();
    ReloadChain();
    StartRotation();
    RefreshFrameTitles();
}

// --- Its product

bool COptionPaneWnd::CanTakeSymbol(const CString& symbol) const { return !ProductOfSymbol(symbol).empty(); }

CString COptionPaneWnd::GetTitle(Title) const
{
    const std::optional<OptionProduct> product = FindOptionProductByName(product_);
    return product ? product->name + " " + GetKindName() : GetKindName();
}

// An option product that has a price of its own is its own spot.
void COptionPaneWnd::PoolProduct()
{
    // Gathered apart and moved into references_ only at the end, so the members never hold a
    // half-filled set.
    OptionReferences now{.spot = product_};
    if (now.pool.AddPoolStockKey(product_)) {
        const CStockKey& key = *now.pool.GetPoolStockKey(product_);
        if (!key.GetSpotID().empty()) now.spot = key.GetSpotID();
        key.GetExtAttrField(attribute::ProductFuture, "V1", now.future);
    }
    strip_->FillUnderlyingCombo(product_);
    // A choice in the strip takes precedence over the future that the product names.
    if (const CString chosen = strip_->GetUnderlying(); !chosen.empty()) {
        now.future = chosen;
        CStockKey::GetInfoData(infoset::Contracts); // what it is worth: known before an order
    }
    // Without own columns the count is 0, and neither futures by month nor a selected one are
    // looked up.
    const int rows = GetOptionModeData().ShowsOwnColumns() ? GetRows().GetCount() : 0;
    for (int place = 0; place < rows; ++place) {
        const OptionRow& row = GetRows()[place];
        // Rows with the same label share one future. An empty result is kept too and so is not
        // looked up again.
        if (!now.futures.contains(row.label)) now.futures[row.label] = FindFuture(now.future, row);
    }
    if (rows > 0) now.selected = now.GetFuture(GetRows()[0]);
    for (const CString& symbol : {now.spot, now.future})
        if (!symbol.empty()) now.pool.AddPoolStockKey(symbol);
    for (const auto& [label, symbol] : now.futures)
        if (!symbol.empty()) now.pool.AddPoolStockKey(symbol);
    references_ = std::move(now);
}

// --- Its rows

void COptionPaneWnd::ReloadChain()
{
    chain_.BuildChain(product_.empty() ? std::vector<CString>() : GatherSymbols(product_));
    const COptionModeData& settings = GetOptionModeData();
    const bool isByStrike = settings.IsByStrike();
    const int comma = Find(settings.activeItem, ",");
    // The name is put together anew with the current arrangement; if it differs from the stored
    // one, the group was chosen under the other arrangement and the default applies.
    const bool isOfArrangement = NameGroup(settings, Mid(settings.activeItem, comma + 1)) == settings.activeItem;
    const int remembered = isOfArrangement ? chain_.FindGroup(isByStrike, Mid(settings.activeItem, comma + 1)) : -1;
    // The combo needs its entries before SelectGroup selects one of them.
    FillGroupCombo();
    SelectGroup(remembered >= 0 ? remembered : chain_.GetDefaultGroup(isByStrike));
}

void COptionPaneWnd::SelectGroup(int group)
{
    const COptionModeData& settings = GetOptionModeData();
    group_ = group;
    // The rows come first: RememberGroup counts them and PoolProduct reads their months. A
    // negative group empties the table.
    table_->SetRows(group < 0 ? std::vector<OptionRow>() : chain_.GetGroups(settings.IsByStrike())[group].rows);
    groupBox_.SetCurSel(group);
    RememberGroup();
    PoolProduct();
    // A place the customer chose counts only for its own group. In any other one the rows may be
    // centred again.
    if (keptGroup_ != NameShownGroup()) keptGroup_.clear();
    isCentred_ = !keptGroup_.empty();
    // RedrawChanges sorts again when fewer quotes are missing than this number; no count falls
    // below 0, so unsorted rows stay put.
    unplaced_ = settings.IsSorted() ? kNotSorted : 0;
    ArrangeGridColumns();
    SelectFirstSeries();
}

// And the row at which the customer left it.
void COptionPaneWnd::RememberGroup()
{
    COptionModeData& settings = GetOptionModeData();
    // An empty chain leaves the settings alone, so the remembered group is found again when the
    // series arrive.
    if (group_ < 0) return;
    settings.activeItem = NameGroup(settings, chain_.GetGroups(settings.IsByStrike())[group_].name);
    // The comma at the end keeps a group from matching one whose name merely begins the same way.
    const CString prefix = settings.activeItem + ",";
    const bool isKnown = settings.scrollPosInfo.starts_with(prefix);
    // The view must know the new number of rows before it restores one.
    view_.SetSize(table_->GetLineCount(), view_.GetPage());
    view_.Restore(isKnown ? ToInt(Mid(settings.scrollPosInfo, static_cast<int>(prefix.size()))) : 0);
}

void COptionPaneWnd::SubscribeVisibleRows()
{
    if (!IsShown()) return table_->Unsubscribe();
    table_->SubscribeVisibleRows();
    // Kept for RedrawChanges, which redraws the strikes when the number differs.
    daysLeft_ = table_->FindDaysLeft();
}

OptionCell COptionPaneWnd::GetOptionCell(const COptionGridWnd& grid, int line, int column) const
{
    // Grids are told apart by address; whatever is neither the spread grid nor the call grid
    // counts as the puts.
    if (&grid == spreadGrid_.get()) return table_->GetSpreadCell(line, column);
    return table_->GetOptionCell(&grid == callGrid_.get(), line, column);
}

// Where the customer has put the rows they stay, also when the market lists its series anew.
void COptionPaneWnd::KeepPlace()
{
    isCentred_ = true;
    // SelectGroup compares this name after a rebuild and then does not centre again.
    keptGroup_ = NameShownGroup();
}

// Once for each month. While the rows turn by themselves nobody looks for a place of his own. True: they have moved.
bool COptionPaneWnd::CentreOnAtTheMoney()
{
    if (isCentred_ || GetOptionModeData().cycleMode || !view_.Overflows()) return false;
    const int row = table_->FindAtTheMoneyRow();
    // isCentred_ stays false as long as no such row is found, so RedrawChanges tries again with
    // later prices.
    if (row < 0) return false;
    isCentred_ = true;
    return view_.CentreOn(row);
}

void COptionPaneWnd::FollowTheMoney()
{
    if (!table_->FollowTheMoney()) return;
    // The strikes belong to the pane, not to a grid, so they are invalidated on their own.
    InvalidateRect(places_.strikes);
    if (GetOptionModeData().GetView() == View::Spreads) spreadGrid_->Invalidate();
}

// Rows that were out of sight have their values only after a while. Once all have, no row moves by itself.
void COptionPaneWnd::SortAgain()
{
    table_->SortByColumn();
    // With 5 quotes missing, the arrival of 2 leads to another sort and leaves 3 here. At 0 the
    // sorting ends.
    unplaced_ = GetOptionModeData().IsSorted() ? table_->CountMissingQuotes() : 0;
    // Whole rows have changed places, so redrawing only the changed cells would not do.
    callGrid_->Invalidate();
    putGrid_->Invalidate();
    InvalidateRect(places_.strikes);
}
