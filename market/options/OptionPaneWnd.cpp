// The option chain's life, its product and its rows.
#include "market/options/OptionPaneWnd.h"

#include "RvProxy/DataSets.h"
#include "core/Thread.h"
#include "market/options/OptionProducts.h"
#include "symbols/MarketTables.h"
#include "symbols/StockMgr.h"

namespace
{
const RuntimeClass<COptionPaneWnd> record;

constexpr int kFutureAttribute = 17;

// The form in which activeItem is kept: the number of the arrangement, a comma, the name of the
// group. ReloadChain builds it again to compare, so both must use this one function.
CString NameGroup(const COptionModeData& settings, const CString& group)
{
    const int arrangement = settings.IsByStrike() ? COptionModeData::ByStrike : COptionModeData::ByMonth;
    return Format("%d,%s", arrangement, group);
}
} // namespace

COptionPaneWnd::COptionPaneWnd()
{
    HandleNews();
    HandleInput();
    HandleCommands();
}

// Done here, while the members still live and virtual calls still reach this class; in the base's
// destructor both would be over.
COptionPaneWnd::~COptionPaneWnd() { DestroyWindow(); }

COptionModeData& COptionPaneWnd::GetOptionModeData() const
{
    // Not checked here: OnCreate refuses a window whose settings are of another type. The object
    // is shared with the program, so changes made through it are changes of the settings.
    return static_cast<COptionModeData&>(*GetCurrentModeData());
}

bool COptionPaneWnd::OnCreate()
{
    // Later code uses these without asking again.
    if (!GetStockMgr() || !GetFrameMgr() || !dynamic_cast<COptionModeData*>(GetCurrentModeData())) return false;
    const CColorSet& colors = GetColors();
    IOptionGridOwner& owner = *this;
    callGrid_ = std::make_unique<COptionGridWnd>(owner, colors);
    putGrid_ = std::make_unique<COptionGridWnd>(owner, colors);
    spreadGrid_ = std::make_unique<CSpreadQuoteGridWnd>(owner, colors);
    scroll_ = std::make_unique<CQuoteScrollWnd>(colors);
    if (!callGrid_->Create(*this, {}, kCallGrid.value) || !putGrid_->Create(*this, {}, kPutGrid.value) ||
        !spreadGrid_->Create(*this, {}, kSpreadGrid.value) || !scroll_->Create(*this))
        return false;
    // The first pair is written out because the type of the list is deduced from it; the others
    // are converted to it.
    for (const auto& [box, id] : {std::pair(&groupBox_, kGroupBox),
                                  {&sideBox_, kSideBox},
                                  {&productBox_, kProductBox},
                                  {&underlyingBox_, kUnderlyingBox},
                                  {&gapBox_, kGapBox}})
        if (!box->Create(*this, id.value)) return false;
    // Both arrays have four buttons, so one loop serves them. The scroll buttons take 1102 to 1105
    // and the strategies follow at 1106: a fifth scroll button would need other numbers.
    for (int place = 0; place < std::ssize(scrollButtons_); ++place) {
        if (!scrollButtons_[place].Create(*this, kFirstScrollButton + place)) return false;
        if (!strategyButtons_[place].Create(*this, kFirstStrategyButton + place)) return false;
    }
    // Registered once all controls exist, because the handlers of news work on them.
    GetFrameMgr()->RegisterNotifyWnd(*this);
    return CPaneWnd::OnCreate();
}

void COptionPaneWnd::OnDestroy()
{
    // First of all, so that no news arrives while the engines and the pool are being emptied.
    if (GetFrameMgr()) GetFrameMgr()->UnregisterNotifyWnd(*this);
    callEngine_.Clear();
    putEngine_.Clear();
    pool_ = {};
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
    // One of three conditions of IsShown, beside being ready and being active; hence both events
    // end in FollowVisibility.
    isCovered_ = !shown;
    FollowVisibility();
}

void COptionPaneWnd::FollowVisibility()
{
    if (!IsReady()) return;
    // The two windows are of different classes, so they are cast to their common base to stand in
    // one list. They exist only while quotes are shown.
    for (CTickPaneWnd* const quote :
         {static_cast<CTickPaneWnd*>(callQuote_.get()), static_cast<CTickPaneWnd*>(putQuote_.get())})
        if (quote) quote->Activate(IsShown());
    // The flag is asked and cleared only when the chain is in view; while hidden it must survive.
    // Reload then pools and subscribes by itself.
    if (IsShown() && std::exchange(dirtyWhileHidden_, false)) return Reload();
    // The pool comes before the subscription, which reckons at once and takes the price of the
    // future from it.
    if (IsShown()) PoolProduct();
    else pool_ = {};
    SubscribeVisibleRows();
}

void COptionPaneWnd::Reload()
{
    // The timer of that name leads here too; one still running would load everything a second
    // time.
    reload_.Stop();
    if (!IsReady()) return;
    // A hidden chain only notes that it is out of date, and FollowVisibility makes up for it when
    // it is seen again.
    if (!IsShown()) return void(dirtyWhileHidden_ = true);
    ApplyFonts();
    CreateQuoteWindows();
    FillProductCombo();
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
    // Without a known product the title is the kind of the window alone.
    return product ? product->name + " " + GetKindName() : GetKindName();
}

// An option product that has a price of its own is its own spot.
void COptionPaneWnd::PoolProduct()
{
    // Filled on the side and put in place at the end; until then pool_ keeps the old keys.
    CStockkeyPoolMgr pool;
    // Cleared first, so that a product without a key does not keep the future of the one before.
    underlying_.clear();
    spot_ = product_;
    if (pool.AddPoolStockKey(product_)) {
        const CStockKey& key = *pool.GetPoolStockKey(product_);
        if (!key.GetSpotID().empty()) spot_ = key.GetSpotID();
        key.GetExtAttrField(kFutureAttribute, "V1", underlying_);
    }
    // Before the next line, which asks whether there are any underlyings.
    FillUnderlyingCombo();
    if (!underlyings_.empty()) CStockKey::GetInfoData(infoset::Contracts); // what they are worth: known before an order
    const CString month = rows_.GetCount() > 0 ? rows_[0].month : CString();
    // The first row gives the month. Only the chain's own columns compare with this future, so
    // without them it is not subscribed.
    selectedProduct_ = GetOptionModeData().ShowsOwnColumns() ? DeriveSelectedProduct(underlying_, month) : CString();
    for (const CString& symbol : {spot_, underlying_, selectedProduct_})
        if (!symbol.empty()) pool.AddPoolStockKey(symbol);
    pool_ = pool;
}

// --- Its rows

void COptionPaneWnd::ReloadChain()
{
    // Without a product the chain is built from nothing, which also removes the groups of the last
    // one.
    chain_.BuildChain(product_.empty() ? std::vector<CString>() : GatherSymbols(product_));
    const COptionModeData& settings = GetOptionModeData();
    const bool isByStrike = settings.IsByStrike();
    const int comma = Find(settings.activeItem, ",");
    // Built again under the present arrangement and compared: if months were 0 and strikes 1,
    // "1,9000" would become "0,9000" in a chain by month and not match. A strike is thus not taken
    // for a month. A text without a comma does not match either.
    const bool isOfArrangement = NameGroup(settings, Mid(settings.activeItem, comma + 1)) == settings.activeItem;
    const int remembered = isOfArrangement ? chain_.FindGroup(isByStrike, Mid(settings.activeItem, comma + 1)) : -1;
    // Before SelectGroup, which chooses an item of this box by its number.
    FillGroupCombo();
    // A remembered group that has left the chain, such as a month that has expired, gives way to
    // the default.
    SelectGroup(remembered >= 0 ? remembered : chain_.GetDefaultGroup(isByStrike));
}

void COptionPaneWnd::SelectGroup(int group)
{
    const COptionModeData& settings = GetOptionModeData();
    const View view = settings.GetView();
    group_ = group;
    // A copy, because rows are removed and turned round below while chain_ must stay complete for
    // the next choice.
    std::vector<OptionRow> rows =
        group < 0 ? std::vector<OptionRow>() : chain_.GetGroups(settings.IsByStrike())[group].rows;
    // In a view of one side, strikes that have no series there would be empty lines. With both
    // sides in view they stay.
    if (settings.IsTFXCustGroup() && (view == View::Calls || view == View::Puts))
        std::erase_if(rows, [&](const OptionRow& row) { return row.GetSymbol(view == View::Calls).empty(); });
    // Made before the rows are moved away below, and from rising strikes, since the rows of
    // spreads are not turned round.
    spreads_ = view == View::Spreads ? MakeSpreadRows(rows, settings.GetStrikeGap(), settings.GetStrategy())
                                     : std::vector<SpreadRow>();
    if (settings.priceSortType == COptionModeData::Falling && !settings.IsByStrike() && view != View::Spreads)
        std::ranges::reverse(rows);
    rows_.SetRows(std::move(rows));
    groupBox_.SetCurSel(group);
    // Needs the new group_, rows_ and spreads_, from which it counts the lines.
    RememberGroup();
    // Again, though Reload has done it: the month of the new rows decides which future the
    // synthetic prices are compared with.
    PoolProduct();
    isCentred_ = false;
    // For kSortWait from now the order may still change as values arrive.
    sortsUntil_ = settings.IsSorted() ? GetTickCount() + kSortWait : 0;
    ArrangeGridColumns();
    SelectFirstSeries();
}

// And the row at which the customer left it.
void COptionPaneWnd::RememberGroup()
{
    COptionModeData& settings = GetOptionModeData();
    if (group_ < 0) return;
    settings.activeItem = NameGroup(settings, chain_.GetGroups(settings.IsByStrike())[group_].name);
    // With activeItem "1,9000" and a stored "1,9000,12" the view goes to row 12; another group
    // starts at 0. The comma at the end keeps "1,900" from matching a position stored for
    // "1,9000".
    const CString prefix = settings.activeItem + ",";
    const bool isKnown = settings.scrollPosInfo.starts_with(prefix);
    // The size comes before the scrolling, so that the row is measured against the new group and
    // not the last one.
    view_.SetSize(GetLineCount(), view_.GetPage());
    view_.ScrollTo(isKnown ? ToInt(Mid(settings.scrollPosInfo, static_cast<int>(prefix.size()))) : 0);
}

int COptionPaneWnd::GetLineCount() const
{
    const COptionModeData& settings = GetOptionModeData();
    if (settings.GetView() == View::Spreads) return static_cast<int>(spreads_.size());
    if (!settings.IsOnItsSide()) return rows_.GetCount();
    // On its side each field is a line. The puts are asked because their list is the longer one
    // when the own columns are shown.
    return rows_.GetCount() > 0 ? static_cast<int>(GetColumnFields(false).size()) : 0;
}

// The chain's own columns stand behind the puts.
std::vector<int> COptionPaneWnd::GetColumnFields(bool isCall) const
{
    const COptionModeData& settings = GetOptionModeData();
    std::vector<int> fields = settings.GetFields();
    // They are added after GetFields has thrown out numbers from 1000 on, so a stored setting
    // cannot bring them in, and the calls do not have them.
    if (!isCall && settings.ShowsOwnColumns())
        fields.insert(fields.end(), owncolumn::kAll.begin(), owncolumn::kAll.end());
    return fields;
}
