/*
 * Turns the model's listing into tables for the feed: exchanges, spread rules and symbols.
 * ListSymbols walks the listing for one exchange, and ToFeedSymbol makes a symbol of each place:
 * it sets what many kinds share, takes the named facts from FactsOf, and then lets one branch add
 * what belongs to a single kind. Securities refer to one another by their place in the listing, so
 * such a number has a meaning only with the same Listing. Alert lists and text pages are appended
 * afterwards, and NameRelatives runs last over the whole list.
 */
#include "exchange/Symbols.h"

#include "clock/Calendar.h"
#include "exchange/Alerts.h"
#include "exchange/Auctions.h"
#include "exchange/FixPages.h"
#include "exchange/HongKong.h"
#include "exchange/Market.h"
#include "exchange/Names.h"
#include "exchange/OptionProducts.h"
#include "exchange/Relatives.h"

#include "RvProxy/Attributes.h"
#include "RvProxy/SymbolGroups.h"

namespace house
{
namespace
{
struct Exchange {
    int id;
    const char* name;
};
constexpr Exchange kExchanges[] = {
    {kExchTW, "台股"}, {kExchTF, "期权"}, {kExchFX, "外汇"}, {kExchHK, "港股"}, {kExchSH, "沪股"}, {kExchSZ, "深股"}};

constexpr const char* kNearFuture = "FITXN*1.TF";

CString CurrencyOf(const Security& security)
{
    // Whatever is not listed in Hong Kong, Shanghai or Shenzhen falls through to TWD, kExchFX
    // included.
    return security.exchange == kExchHK                                   ? "HKD"
           : security.exchange == kExchSH || security.exchange == kExchSZ ? "CNY"
                                                                          : "TWD";
}

Fields FactsOf(const Model& model, int place)
{
    const Listing& listing = model.GetListing();
    const Security& security = listing[place];
    Fields facts{{field::Currency, CurrencyOf(security)},
                 {field::Board, security.board},
                 {field::VolumeUnit, VolumeUnitOf(security)},
                 {field::FullName, security.name},
                 {field::ShortName, security.name},
                 {field::Authorisation, 0},
                 {field::NameGroup, security.exchange}};
    if (security.type == kTypeStock || security.type == kTypeOtherStock) facts.Set({field::LotSize, security.lotSize});
    // The usual volume is asked for the stocks' day, and only where prices come from a walk and
    // something is traded.
    if (security.origin == Origin::Walk && security.dayVolume > 0)
        facts.Set({field::AverageVolume, model.GetUsualVolume(place, listing.StocksDay())});
    if (security.type == kTypeEmergingStock) facts.Set({field::OddLotUnit, security.lotSize});
    if (IsCompany(security)) facts.Set({field::WebArea, GetExchangeSuffix(security.exchange)});
    // The name is looked up for every security, but told only of companies that have one.
    if (const CString english = EnglishName(security.name); IsCompany(security) && !english.empty())
        facts.Set({{field::EnglishName, english}, {field::EnglishFullName, english + " Co., Ltd."}});
    if (!security.product.empty()) facts.Set({field::ProductCode, security.product});
    if (security.expiry) facts.Set({field::LastTradingDate, TradingDayDate(security.expiry)});
    // A warrant's expiry is told twice, as its last trading date and as its exercise date.
    if (security.IsWarrant()) facts.Set({field::ExerciseDate, TradingDayDate(security.expiry)});
    if (security.origin == Origin::Option) {
        // The first letter is for a call, the second for a put: a certificate with isCall gives U,
        // a put that is no certificate gives P.
        const char* const kinds = security.isCertificate ? "UB" : "CP";
        facts.Set({field::WarrantKind, kinds[security.isCall ? 0 : 1]});
        facts.Set({field::Underlying, listing[security.underlying].id});
        facts.Set({field::ExerciseRatio, security.ratio});
        facts.Set({field::StrikePrice, security.strike});
    }
    return facts;
}

// An id that other symbols have too: "FITX*1.TF" is the contract of the nearest month.
CString ContractOf(const Listing& listing, const Security& security)
{
    if (security.contract == 0 || security.id.find('*') == CString::npos) return {};
    for (const Security& contract : listing.All()) {
        // The hours must agree as well as the key, or a contract of other trading hours could be
        // taken. The first match in the order of the listing wins.
        if (contract.key == security.key && contract.hours == security.hours && contract.id.find('*') == CString::npos)
            return contract.id;
    }
    return {};
}

// A series that ends within its month tells its week; its last trading day tells the rest.
void AddOptionFacts(FeedSymbol& symbol, const Listing& listing, const Security& security)
{
    // The date is one number with the year in front: dividing by 10000 leaves the year, dividing
    // by 100 and taking the rest modulo 100 leaves the month.
    const int date = TradingDayDate(security.expiry);
    const CString term = security.week > 0 ? Format(R"(V5="W" V6="%d" V7="W%d")", security.week, security.week)
                                           : Format(R"(V1="%d" V2="%02d")", date / 10000, date / 100 % 100);
    // The strike is written in whole units: 1800000 becomes 18000, and what is below 100 is
    // dropped. FactsOf tells the same strike undivided.
    symbol.attributes.push_back(
        {attribute::Series, Format(R"(%s V3="%d" V4="%s")", term, security.strike / 100, security.isCall ? "C" : "P")});
    symbol.relations.push_back({Relation::Products, listing[security.underlying].id});
}

void AddProductFacts(FeedSymbol& symbol, const Listing& listing)
{
    // Each option spot needs its entry in kOptionProducts, for the result of the search is used at
    // once. It must stay a reference, since isFirst compares its address with that of the first
    // entry.
    const OptionProduct& product = *std::ranges::find(kOptionProducts, symbol.id, &OptionProduct::id);
    const bool isFirst = &product == kOptionProducts;
    symbol.attributes.push_back(
        {attribute::ProductFuture, R"(V1=")" + ContractOf(listing, listing[listing.Find(product.future)]) + '"'});
    symbol.relations.push_back({Relation::Products, isFirst ? kNearFuture : product.future});
    const int place = listing.Find(symbol.id);
    // Options know their product by its place, not its id. The series are told in the order of the
    // listing.
    for (const Security& security : listing.All()) {
        if (security.type == kTypeOption && security.underlying == place)
            symbol.relations.push_back({Relation::Series, security.id});
    }
}

void AddIndexFacts(FeedSymbol& symbol)
{
    if (symbol.type != kTypeMarketIndex)
        symbol.attributes.push_back({attribute::BookLevels, R"(V1="0")"}); // nobody orders it
    if (symbol.type == kTypeSectorIndex || symbol.type == kTypeSubIndex)
        symbol.attributes.push_back({attribute::Markets, R"(V1="TSE.TW")"});
    for (const char* id : {"TSE.TW", "OTC.TW", kNearFuture, "TSE23.TW", "TSE28.TW"})
        symbol.relations.push_back({Relation::Strip, id});
    // These are appended, so benchmarks that ToFeedSymbol has already set stay in front.
    if (symbol.id == "TSE.TW") {
        symbol.relations.push_back({Relation::Reference, kNearFuture});
        symbol.benchmarks.push_back({kNearFuture, true});
    }
}

FeedSymbol ToFeedSymbol(const Model& model, int place)
{
    const Listing& listing = model.GetListing();
    const Security& security = listing[place];
    const Hours& hours = Hours::Of(security.hours);
    FeedSymbol symbol{.id = security.id,
                      .name = security.name,
                      .readID = ContractOf(listing, security),
                      .exchange = security.exchange,
                      .type = security.type,
                      .subType = security.subType,
                      .decimals = Ladder::Of(security.ladder).Decimals(),
                      .spreadRule = static_cast<int>(security.ladder),
                      .tradeTimes = hours.sessions,
                      .facts = FactsOf(model, place)};
    // For a fund the origin is the place of its net value, for others that of the underlying. A
    // negative place means there is none, while 0 is a valid one.
    if (const int origin = IsFund(security) ? security.netValue : security.underlying; origin >= 0)
        symbol.underlying = listing[origin].id;
    // Without volume, or as a plain index, a security gets no tradeID, no odd-lot times and no
    // market benchmarks.
    const bool isTraded = security.dayVolume > 0 && security.type != kTypeIndex;
    const CString& market = listing[listing.FindMarket(security.board)].id;
    if (isTraded) symbol.tradeID = security.orderedAs.empty() ? CString(security.Code()) : security.orderedAs;
    if (isTraded && security.type == kTypeStock && !security.IsWarrant()) {
        symbol.oddTradeTimes[0] = 9101330;
        symbol.attributes.push_back({attribute::Markets, Format(R"(V1="%s")", market)});
    }
    symbol.relations.push_back({Relation::News, security.id});
    // This assignment replaces the whole list, so it has to come before the lines that append
    // benchmarks.
    if (isTraded && security.exchange == kExchTW && !security.IsWarrant())
        symbol.benchmarks = {{market, false}, {kNearFuture, false}};
    if (security.type == kTypeFuture && !symbol.underlying.empty()) {
        symbol.benchmarks.push_back({symbol.underlying, false});
        symbol.relations.push_back({Relation::Reference, symbol.underlying});
    }
    AddFixPageAttribute(symbol);
    AddHongKongFacts(symbol);
    if (security.exchange == kExchTF && isTraded)
        symbol.attributes.push_back({attribute::TrialHours, WriteTrialHours(hours)});

    // The first branch that fits wins, so a symbol gets the facts of one kind at most. Of the
    // warrants, a certificate writes V6 and the others V4: a put that is no certificate ends up
    // with V4="P".
    if (security.type == kTypeOptionSpot) AddProductFacts(symbol, listing);
    else if (security.origin == Origin::Basket) AddIndexFacts(symbol);
    else if (security.type == kTypeOption) AddOptionFacts(symbol, listing, security);
    else if (security.IsWarrant())
        symbol.attributes.push_back({attribute::Warrant,
                                     Format(R"(V1="%s" %s V8="E")",
                                            listing[security.underlying].id,
                                            security.isCertificate ? (security.isCall ? R"(V6="U")" : R"(V6="B")")
                                            : security.isCall      ? R"(V4="C")"
                                                                   : R"(V4="P")")});
    return symbol;
}

} // namespace

int UnitsOf(const Security& security)
{
    return security.exchange == kExchTF ? MultiplierOf(security.product) : security.lotSize;
}

std::vector<ExchangeInfo> ListExchanges()
{
    std::vector<ExchangeInfo> exchanges;
    for (const auto& [id, name] : kExchanges)
        exchanges.push_back({id, name, Market::TradingDateOf(id)});
    return exchanges;
}

std::vector<SpreadRule> ListSpreadRules()
{
    std::vector<SpreadRule> rules;
    for (const Ladder& ladder : Ladder::All()) {
        SpreadRule rule{.rule = static_cast<int>(ladder.Kind()), .decimals = ladder.Decimals()};
        for (const auto& [lower, step] : ladder.Ranges()) {
            // A ladder tells only where each range begins, so the next beginning closes the range
            // before it. With beginnings 0, 1000 and 5000 the first two end at 1000 and 5000, and
            // the last keeps its default upper end. The ranges must therefore come in rising
            // order.
            if (!rule.ranges.empty()) rule.ranges.back().upper = lower;
            rule.ranges.push_back({.lower = lower, .step = step});
        }
        rules.push_back(std::move(rule));
    }
    return rules;
}

std::vector<FeedSymbol> ListSymbols(const Model& model, int exchange)
{
    const Listing& listing = model.GetListing();
    std::vector<FeedSymbol> symbols;
    for (int place = 0; place < std::ssize(listing.All()); ++place) {
        if (listing[place].exchange == exchange) symbols.push_back(ToFeedSymbol(model, place));
    }
    // Alert lists have no place in the listing, so they get no facts, relations or trade times
    // here; the mood serves as their subtype.
    for (const AlertList& list : ListAlertLists()) {
        if (list.exchange != exchange) continue;
        symbols.push_back({.id = list.id,
                           .name = list.name,
                           .exchange = exchange,
                           .type = kTypeAlertList,
                           .subType = static_cast<int>(list.mood)});
    }
    if (exchange == kExchHK) std::ranges::move(ListTextPageSymbols(), std::back_inserter(symbols));
    // It is given the finished list; a symbol appended after this call would be left out of it.
    NameRelatives(listing, symbols);
    return symbols;
}

int VolumeUnitOf(const Security& security)
{
    constexpr int kOfAmounts = 10'000; // of Taiwan's indices everybody knows it
    constexpr int kOfBills = 10'000'000;
    // The ladder is asked first, so a bill keeps its unit whatever its type or exchange.
    if (security.ladder == LadderKind::Bill) return kOfBills;
    if (security.type == kTypeIndex && (security.origin == Origin::Basket || security.dayVolume > 0)) return kOfAmounts;
    // A Hong Kong security with a walk and a lot of 500 gives 500; what is left elsewhere gives 1.
    // An index that is no basket and has no volume comes down to here, too.
    return security.exchange == kExchHK && security.origin == Origin::Walk ? security.lotSize : 1;
}

} // namespace house
