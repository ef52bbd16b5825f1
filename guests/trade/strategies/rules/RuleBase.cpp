/*
 * Joins the strategy rules to the contracts and prices of the moment. CRuleBase gathers the chosen
 * series, a later one and a future into a StrategySeries, from which the rule functions build or
 * list packs. The functions of indexoptions answer what the market says about months, strikes,
 * days and volatility, and CQuotes keeps the quotes behind them subscribed and tells its parent of
 * news. Months are handed around as pointers into the options, so a caller holds on to the result
 * of GetOptions while it uses them.
 */
#include "trade/strategies/rules/RuleBase.h"

#include "RvProxy/DataSets.h"
#include "RvProxy/Market.h"
#include "kyStock/OptionValues.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/StockMgr2.h"

#include <cmath>

using namespace indexoptions;

namespace
{
constexpr const char* kFutures = "FITXN*%d.TF"; // the nearest month is 1
constexpr const char* kSmallFutures = "FIMTXN00.TF";

// The first contract speaks for the whole month, so the month must not be empty. SelectMonths sees
// to that.
int GetLastDay(const COptSymbolList& month) { return month.contracts[0]->lastTradingDate; }

bool HasEnded(const COptSymbolList& month) { return COrderUtil::HasEnded(month.contracts[0]->symbol); }

// Those that end with a month, or those that end within one, as far as an order for them could still go out.
std::vector<const COptSymbolList*> SelectMonths(const CStrikeMonth& product, bool weekly)
{
    std::vector<const COptSymbolList*> months;
    // The test for emptiness has to stand before HasEnded, which reads the first contract. The
    // order of the product is kept, and At counts places in it.
    for (const COptSymbolList& month : product.months)
        if (month.week.empty() != weekly && !month.contracts.empty() && !HasEnded(month)) months.push_back(&month);
    return months;
}

// A place past the end gives null, as when Next is asked for and one month is left.
const COptSymbolList* At(const std::vector<const COptSymbolList*>& months, int place)
{
    return place < std::ssize(months) ? months[place] : nullptr;
}

// The first whole one that ends after the chosen series.
const COptSymbolList* GetLaterMonth(const CStrikeMonth& options, StrategyMonth month)
{
    const COptSymbolList* const chosen = indexoptions::GetMonth(options, month);
    // Compares the last days strictly, so the chosen month itself is passed over. For a weekly
    // series this may be the month that is otherwise the near one.
    for (const COptSymbolList* const later : SelectMonths(options, false))
        if (chosen && GetLastDay(*later) > GetLastDay(*chosen)) return later;
    return nullptr;
}

// By whose price the strikes of that month are chosen.
CString GetFuture(const CStrikeMonth& options, StrategyMonth month)
{
    const auto hasEnded = [](const COptSymbolList& each) {
        return each.week.empty() && !each.contracts.empty() && HasEnded(each);
    };
    // A month that has ended still takes a place in the count of the futures. With one such month
    // the near one is number 2 and the next one number 3; a weekly series goes by the near one.
    const auto ended = std::ranges::count_if(options.months, hasEnded);
    return Format(kFutures, ended + (month == StrategyMonth::Next ? 2 : 1));
}

// The small one, which is as large as an option.
ContractPtr FindFuture(StrategyMonth month)
{
    // Uses StockMgr() unchecked: the callers here get this far only after GetOptions has found the
    // options.
    const CFutOptSymbolArray::Product futures = StockMgr()->arrFutures.LookupFromTargetID(kSmallFutures);
    if (!futures) return nullptr;
    const COptSymbolList* found =
        At(SelectMonths(*futures, month == StrategyMonth::Weekly), month == StrategyMonth::Next ? 1 : 0);
    // Where no weekly future is left, the nearest whole month takes its place.
    if (!found && month == StrategyMonth::Weekly) found = At(SelectMonths(*futures, false), 0);
    return found ? found->contracts[0] : nullptr;
}

// It holds pointers into the options.
StrategySeries GetSeries(const CStrikeMonth& options, StrategyMonth month)
{
    return {indexoptions::GetMonth(options, month), GetLaterMonth(options, month), FindFuture(month)};
}
} // namespace

// --- Rules

std::unique_ptr<CRuleBase> CRuleBase::Make(const CString& name)
{
    // A name without a class of its own gets the plain base, which works from the rule found under
    // that name. If there is no rule either, both pack methods return false.
    std::unique_ptr<CRuleBase> rule = CreateObject<CRuleBase>(name);
    if (!rule) rule = std::make_unique<CRuleBase>();
    rule->rule_ = FindStrategyRule(name);
    return rule;
}

bool CRuleBase::BuildRecommendedPack(StrategyMonth month)
{
    // The series built below points into these options, so they must stay in a local until the
    // pack is made.
    const CFutOptSymbolArray::Product options = GetOptions();
    if (!rule_ || !options) return false;
    std::optional<CStrategyPack> pack = BuildPack(*rule_, GetSeries(*options, month), GetIndexPrice());
    if (pack) recommended_ = std::move(*pack);
    // Moving the pack out leaves the optional filled, so this still tells whether one was built.
    return pack.has_value();
}

bool CRuleBase::ListCandidates(double spacing, CStrategyPackVector& packs, StrategyMonth month) const
{
    const CFutOptSymbolArray::Product options = GetOptions();
    if (!rule_ || !options) return false;
    const StrategySeries series = GetSeries(*options, month);
    // Comes before packs is assigned, so the caller's list stays as it was when contracts are
    // missing.
    if (!IsComplete(*rule_, series)) return false;
    packs = ListPacks(*rule_, series, spacing);
    // Built afresh from the same series as the list, not taken from recommended_, which may be for
    // another month. Without one the list is still good, but nothing gets marked.
    const std::optional<CStrategyPack> recommended = BuildPack(*rule_, series, GetIndexPrice());
    const auto same = std::ranges::find_if(
        packs, [&](const CStrategyPack& pack) { return recommended && HasSameLegs(pack, *recommended); });
    if (same != packs.end()) same->recommended = true;
    return true;
}

// --- The market

CQuotes::CQuotes() { On(WM_RVNOTIFY, &CQuotes::OnRvNotify); }

// Subscribes first, then asks to be notified. Symbols that are refused now are tried again in
// OnRvNotify.
bool CQuotes::OnCreate()
{
    Subscribe();
    return StockMgr()->AddNotifyWnd(GetSafeHwnd());
}

// The manager may be gone before this window. Otherwise the window leaves its list first, then
// gives back the keys it added.
void CQuotes::OnDestroy()
{
    if (!StockMgr()) return;
    StockMgr()->RemoveNotifyWnd(GetSafeHwnd());
    for (const CString& symbol : subscribed_)
        StockMgr()->DelPoolStockKey(symbol);
}

void CQuotes::Subscribe()
{
    // GetFuture can ask for number 3: the next month when one has ended.
    constexpr int kNeighbours = 3; // one of them may have ended today
    std::vector<CString> symbols{kIndexOptions};
    for (int place = 1; place <= kNeighbours; ++place)
        symbols.push_back(Format(kFutures, place));
    // A symbol is noted only when it was accepted, so a refused one gets another try and an
    // accepted one is not added twice.
    for (const CString& symbol : symbols)
        if (!subscribed_.contains(symbol) && StockMgr()->AddPoolStockKey(symbol)) subscribed_.insert(symbol);
}

// They may become known later.
int CQuotes::OnRvNotify(const RvNotify& notify)
{
    // Stands before the comparison so that a symbol accepted just now already counts as ours.
    if (notify.ConcernsSymbols()) Subscribe();
    const bool isOurs = std::ranges::any_of(
        subscribed_, [&notify](const CString& symbol) { return CStaticKey(symbol).IsMyID(notify.GetSymbol()); });
    // SendMessage waits, so the parent has dealt with the news before this returns.
    if (isOurs || ConcernsFigures(notify)) SendMessage(GetParent()->GetSafeHwnd(), WM_INDEXNEWS());
    return 1;
}

bool indexoptions::ConcernsFigures(const RvNotify& notify)
{
    return notify.code == RvCode::InfoDataChange || notify.code == RvCode::SystemStatus ||
           CStaticKey(kIndexOptions).IsMyID(notify.GetSymbol());
}

double indexoptions::GetLivePrice(const CString& symbol, CString* text)
{
    if (CMarket::Get().IsAlive()) return CStockMgr2::GetPriceNow(symbol, text);
    if (text) *text = "--";
    return 0;
}

// Options trade before the index has its first price of the day. Until then it stands where it closed.
double indexoptions::GetIndexPrice()
{
    const double price = GetLivePrice(kIndexOptions);
    // On a dead line the 0 is passed on, since the closing price would look like a live one.
    if (price != 0 || !CMarket::Get().IsAlive()) return price;
    CStockKey index;
    index.SetupCopy(kIndexOptions);
    return COrderUtil::GetPrice(index, field::ReferencePrice);
}

CFutOptSymbolArray::Product indexoptions::GetOptions()
{
    return StockMgr() ? StockMgr()->arrOption.LookupFromTargetID(kIndexOptions) : nullptr;
}

// Near and Weekly both take the first place, each in its own list; Next takes the second whole
// month.
const COptSymbolList* indexoptions::GetMonth(const CStrikeMonth& options, StrategyMonth month)
{
    return At(SelectMonths(options, month == StrategyMonth::Weekly), month == StrategyMonth::Next ? 1 : 0);
}

// Without both sides of the book the future has a price only where its limit stops it.
double indexoptions::GetNearestStrike(StrategyMonth month)
{
    const CFutOptSymbolArray::Product options = GetOptions();
    if (!CMarket::Get().IsAlive() || !options) return kNoReal;
    CStockKey future;
    future.SetupCopy(GetFuture(*options, month));
    const auto read = [&future](int field) { return COrderUtil::GetPrice(future, field); };
    const double bid = read(field::BidPrice), ask = read(field::AskPrice);
    // A bid of 20000 and an ask of 20010 give 20005. With one side missing, the other counts only
    // when it stands at its limit: a bid at the upper one, an ask at the lower one.
    const double price = bid > 0 && ask > 0                         ? (bid + ask) / 2
                         : bid > 0 && bid == read(field::LimitUp)   ? bid
                         : ask > 0 && ask == read(field::LimitDown) ? ask
                                                                    : 0;
    const COptSymbolList* const list = GetMonth(*options, month);
    if (price == 0 || !list) return kNoReal;
    return FindNearestStrike(*list, price);
}

CString indexoptions::GetUsualContract(bool isOption)
{
    const CFutOptSymbolArray::Product options = GetOptions();
    const COptSymbolList* const month = options ? GetMonth(*options, StrategyMonth::Near) : nullptr;
    if (!month) return {};
    // The option is the call at the strike nearest to the index.
    const ContractPtr contract = isOption ? month->GetOptSymbolInfo(FindNearestStrike(*month, GetIndexPrice()), true)
                                          : FindFuture(StrategyMonth::Near);
    return contract ? contract->symbol : CString();
}

int indexoptions::GetDaysLeft(StrategyMonth month)
{
    const CFutOptSymbolArray::Product options = GetOptions();
    const COptSymbolList* const list = options ? GetMonth(*options, month) : nullptr;
    const int today = CMarket::Get().GetTradingDate(kExchTF);
    // The trading date is checked too, since without a valid one the count would mean nothing.
    return list && IsValidDate(today) ? CountDaysLeft(today, GetLastDay(*list)) : kNoInt;
}

ExpiryClass indexoptions::GetExpiryClass(StrategyMonth month)
{
    const int days = GetDaysLeft(month);
    // kNoInt must be caught before the comparisons, or it would be taken for a number of days. 11
    // days fall in the first class, 10 and 6 in the second, 5 in the third.
    return days == kNoInt ? ExpiryClass::Unknown
           : days > 10    ? ExpiryClass::MoreThanTenDays
           : days >= 6    ? ExpiryClass::UpToTenDays
                          : ExpiryClass::LessThanSixDays;
}

VolatilityView indexoptions::GetVolatilityView()
{
    constexpr int kPlace = 2;
    const CStockKey::Table table = CStockKey::GetInfoData(infoset::Volatility);
    // The third text must exist before it is read; a shorter row or an empty table gives Unknown.
    if (table->rows.empty() || table->rows[0].texts.size() <= kPlace) return VolatilityView::Unknown;
    return ToInt(table->rows[0].texts[kPlace]) == 0 ? VolatilityView::Rises : VolatilityView::Falls;
}

// As far as the strikes of the index lie apart. Each step is measured where it begins.
double indexoptions::StepStrike(double price, int steps)
{
    // Counts towards zero from either side, so zero steps give the price back unchanged.
    for (; steps != 0; steps -= steps > 0 ? 1 : -1) {
        // Going up and down need not cancel out: from 8000 one step down is 200 and gives 7800,
        // but one step up from there is 100 and gives 7900.
        const double step = price < 3000 ? 50 : price < 8000 ? 100 : price < 12'000 ? 200 : 400;
        price += steps > 0 ? step : -step;
    }
    return price;
}

Belongs indexoptions::IsIndexContract(const CString& symbol)
{
    if (!StockMgr()) return Belongs::Unknown;
    const CFutOptSymbolArray &options = StockMgr()->arrOption, &futures = StockMgr()->arrFutures;
    const auto isIn = [&symbol](const CFutOptSymbolArray& array, std::initializer_list<const char*> products) {
        return std::ranges::any_of(products, [&](const char* product) { return array.IsInGroup(symbol, product); });
    };
    // Options are searched first, and which list had the contract decides which products it is
    // compared with below.
    const ContractPtr option = options.GetFutOptSymbolInfo(symbol);
    const ContractPtr contract = option ? option : futures.GetFutOptSymbolInfo(symbol);
    // Once the options are known, a symbol found in neither list counts as ended. Before that
    // nothing can be said.
    if (!contract) return GetOptions() ? Belongs::Ended : Belongs::Unknown;
    // Asked before the end is checked, so a contract of another product is No even when it has
    // ended.
    if (!(option ? isIn(options, {"TXO", "TXON"}) : isIn(futures, {"FITXN", "FIMTXN"}))) return Belongs::No;
    return COrderUtil::HasEnded(contract->symbol) ? Belongs::Ended : Belongs::Yes;
}
