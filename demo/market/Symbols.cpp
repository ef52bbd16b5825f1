/*
 * Turns the listing of securities into what the feed hands out: symbols with their facts and
 * relations, groups, price steps and small tables asked for by number. A security travels through
 * the helpers as its place, the index into the listing. ListSymbols hands the places of one
 * exchange to ToFeedSymbol, which takes common facts from FactsOf and then adds those of its kind.
 * ListGroups runs the tests of a constant table over the same listing. GetInfoSet needs no
 * security, while GetDataSet reads the days and tapes of one from the model. Nothing is kept
 * between calls.
 */
#include "market/Symbols.h"

#include "clock/Calendar.h"
#include "market/Alerts.h"
#include "market/Auctions.h"
#include "market/Brokers.h"
#include "market/Companies.h"
#include "market/DailyFigures.h"
#include "market/FixPages.h"
#include "market/HongKong.h"
#include "market/Indices.h"
#include "market/Industries.h"
#include "market/Market.h"
#include "market/Names.h"
#include "market/Relatives.h"

#include "RvProxy/Attributes.h"
#include "RvProxy/DataSets.h"
#include "RvProxy/SymbolGroups.h"

#include <cmath>

namespace house
{
namespace
{
struct Exchange {
    int id;
    const char* name;
};
// ListExchanges and the SymbolGroups set of GetInfoSet both read this table, so a new row shows up
// in both.
constexpr Exchange kExchanges[] = {
    {kExchTW, "台股"}, {kExchTF, "期权"}, {kExchFX, "外汇"}, {kExchHK, "港股"}, {kExchSH, "沪股"}, {kExchSZ, "深股"}};

struct Contract {
    const char* product;
    // Kept as text because GetInfoSet sends it as it stands; MultiplierOf turns it into a number.
    const char* multiplier;
};
// Products are matched by their whole name, so "FITX" and "FITXN" each need a row. A product
// without one counts with a multiplier of 1.
constexpr Contract kContracts[] = {{"FITX", "200"},
                                   {"FITXN", "200"},
                                   {"FIMTX", "50"},
                                   {"FIMTXN", "50"},
                                   {"FITE", "4000"},
                                   {"FITF", "1000"},
                                   {"TXO", "50"},
                                   {"TXON", "50"},
                                   {"TEO", "1000"}};

// The products of options, with the futures on the same index; the first one names the product's own.
struct OptionProduct {
    // Has to equal the id of the option spot in the listing: AddProductFacts looks it up here and
    // does not expect to miss.
    const char* id;
    const char* name;
    // One id, looked up in the listing by AddProductFacts, so it has to be listed.
    const char* future;
    // A list with commas, sent as it is by the OptionFutures set.
    const char* futures;
};
constexpr OptionProduct kOptionProducts[] = {{"TXO00.TF", "台指选择权", "FITXN*1.TF", "FITXN*1.TF,FIMTXN*1.TF"},
                                             {"TEO00.TF", "电子选择权", "FITE*1.TF", "FITE*1.TF"}};
// Where the sectors of a market are compared, and the indices that stand for them.
struct MoneyFlow {
    // The key of the row: GetInfoSet finds it by the board of an industry, so each board that has
    // industries needs a row.
    char board;
    const char* group;
    const char* key;
    const char* category;
    const char* number;
    // A format that takes the industry's number: 23 on board 'T' gives "TSE23.TW".
    const char* index;
};
constexpr MoneyFlow kMoneyFlows[] = {{'T', "台股", "1", "上市类股", "1", "TSE%d.TW"},
                                     {'O', "台股", "1", "上柜类股", "2", "OTC%d.TW"},
                                     {'H', "港股", "3", "类股", "1", "HSI%d.HK"}};
constexpr const char* kNearFuture = "FITXN*1.TF";

CString CurrencyOf(const Security& security)
{
    // Whatever is not traded in Hong Kong, Shanghai or Shenzhen falls through to TWD, foreign
    // exchange included.
    return security.exchange == kExchHK                                   ? "HKD"
           : security.exchange == kExchSH || security.exchange == kExchSZ ? "CNY"
                                                                          : "TWD";
}

// Starts with the facts that each security has and adds the others only where they apply, so that
// a missing fact means "does not apply" and not zero.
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
    // The usual volume is asked of the model only for a security whose prices are walked and that
    // trades at all.
    if (security.origin == Origin::Walk && security.dayVolume > 0)
        facts.Set({field::AverageVolume, model.GetUsualVolume(place, listing.StocksDay())});
    if (security.type == kTypeEmergingStock) facts.Set({field::OddLotUnit, security.lotSize});
    if (IsCompany(security)) facts.Set({field::WebArea, GetExchangeSuffix(security.exchange)});
    // The English name is looked up first, but used only for a company that has one; the full name
    // is built from it.
    if (const CString english = EnglishName(security.name); IsCompany(security) && !english.empty())
        facts.Set({{field::EnglishName, english}, {field::EnglishFullName, english + " Co., Ltd."}});
    if (!security.product.empty()) facts.Set({field::ProductCode, security.product});
    if (security.expiry) facts.Set({field::LastTradingDate, TradingDayDate(security.expiry)});
    // A warrant with an expiry gets the same day twice, as last trading day above and as exercise
    // day here.
    if (security.IsWarrant()) facts.Set({field::ExerciseDate, TradingDayDate(security.expiry)});
    if (security.origin == Origin::Option) {
        // The first letter stands for a call and the second for a put: an ordinary put gives 'P',
        // a certificate that is a call gives 'U'. ToFeedSymbol writes the same letters into the
        // warrant attribute.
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
    // A security that is no numbered contract, or whose id has no star, stands for itself and gets
    // an empty answer, which leaves readID empty.
    if (security.contract == 0 || security.id.find('*') == CString::npos) return {};
    for (const Security& contract : listing.All()) {
        // The hours have to match too, or a contract with the same key but other trading hours
        // could be returned. The star is excluded so that the search does not find the id it
        // started from.
        if (contract.key == security.key && contract.hours == security.hours && contract.id.find('*') == CString::npos)
            return contract.id;
    }
    return {};
}

// A series that ends within its month tells its week; its last trading day tells the rest.
void AddOptionFacts(FeedSymbol& symbol, const Listing& listing, const Security& security)
{
    // The expiry is a trading day's number; here it becomes a date such as 20261216, from which
    // the year (date / 10000 = 2026) and the month (date / 100 % 100 = 12) are cut.
    const int date = TradingDayDate(security.expiry);
    const CString term = security.week > 0 ? Format(R"(V5="W" V6="%d" V7="W%d")", security.week, security.week)
                                           : Format(R"(V1="%d" V2="%02d")", date / 10000, date / 100 % 100);
    // The strike is divided by 100 for the text, so 2300000 is written as "23000"; FactsOf passes
    // it on undivided.
    symbol.attributes.push_back(
        {attribute::Series, Format(R"(%s V3="%d" V4="%s")", term, security.strike / 100, security.isCall ? "C" : "P")});
    symbol.relations.push_back({Relation::Products, listing[security.underlying].id});
}

// Expects a symbol whose id is in kOptionProducts, as the result of the search is used without a
// test. It links the product to its future and to each of its options.
void AddProductFacts(FeedSymbol& symbol, const Listing& listing)
{
    const OptionProduct& product = *std::ranges::find(kOptionProducts, symbol.id, &OptionProduct::id);
    // The product is a reference into the table, so comparing addresses tells whether it is the
    // first row.
    const bool isFirst = &product == kOptionProducts;
    // The starred id is replaced by the contract it stands for now; if none is found, V1 is
    // written empty.
    symbol.attributes.push_back(
        {attribute::ProductFuture, R"(V1=")" + ContractOf(listing, listing[listing.Find(product.future)]) + '"'});
    symbol.relations.push_back({Relation::Products, isFirst ? kNearFuture : product.future});
    const int place = listing.Find(symbol.id);
    // An option belongs here if its underlying is the place of this product, not by its name. The
    // series keep the order of the listing.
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
    // Each index gets the same strip in this order, itself included if it is one of the five.
    for (const char* id : {"TSE.TW", "OTC.TW", kNearFuture, "TSE23.TW", "TSE28.TW"})
        symbol.relations.push_back({Relation::Strip, id});
    if (symbol.id == "TSE.TW") {
        symbol.relations.push_back({Relation::Reference, kNearFuture});
        symbol.benchmarks.push_back({kNearFuture, true});
    }
}

// Fills the common fields first, then relations and benchmarks, and last what belongs to one kind.
// The helpers add to the lists of the symbol, so their order here is the order in the feed.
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
    // A fund points to the security of its net value, anything else to its underlying. A negative
    // place means there is none, and the field stays empty.
    if (const int origin = IsFund(security) ? security.netValue : security.underlying; origin >= 0)
        symbol.underlying = listing[origin].id;
    // An index can have a volume and still not be tradable, so its type is tested as well.
    const bool isTraded = security.dayVolume > 0 && security.type != kTypeIndex;
    // The place of the market is used as an index at once, for untraded securities too, so each
    // board in the listing needs a market.
    const CString& market = listing[listing.FindMarket(security.board)].id;
    // An id given for orders goes before the code. What is not traded has no tradeID.
    if (isTraded) symbol.tradeID = security.orderedAs.empty() ? CString(security.Code()) : security.orderedAs;
    if (isTraded && security.type == kTypeStock && !security.IsWarrant()) {
        symbol.oddTradeTimes[0] = 9101330;
        symbol.attributes.push_back({attribute::Markets, Format(R"(V1="%s")", market)});
    }
    symbol.relations.push_back({Relation::News, security.id});
    // This assignment replaces the list, so it has to stay ahead of the places below that append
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

    // The first match wins. An option spot is tested before the origin, so it gets the facts of a
    // product even if it is a basket, and the warrant comes last. A call certificate gives V1,
    // V6="U" and V8="E"; an ordinary put gives V1, V4="P" and V8="E".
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

// A sub-group and what belongs to it.
struct Group {
    // Has to be a key of kTopGroups, from which KindOf takes the kind of the sub-group.
    const char* parent;
    const char* key;
    const char* name;
    // A plain function pointer, so that the table can be constant; its lambdas must not capture
    // anything.
    bool (*isMember)(const Security& security);
    const char* last = "";                                // beside its members
    void (*arrange)(std::vector<CString>& ids) = nullptr; // null: they are listed as the market does
};
bool IsStock(const Security& security) { return security.type == kTypeStock && security.subType == kSubStock; }
bool IsOfIndustry(const Security& security, int number)
{
    // Null for a security without an industry, which then belongs to none. The number alone is
    // compared, not the board.
    const Industry* const own = FindIndustry(security);
    return own && own->Number() == number;
}

// Two strips above Hong Kong's stocks begin with the first index and with the one at this place: those are the
// market's and the first of its sectors.
void ArrangeIndices(std::vector<CString>& ids)
{
    // The place counts from zero. After the partition Hong Kong's ids come first; the rotation
    // puts 18 of the others behind the first of them. The result is one Hong Kong index at 0,
    // others at 1 to 18, and the second Hong Kong index at 19. It needs at least one Hong Kong id
    // and 18 others, or the iterators leave the list.
    constexpr int kSectors = 19;
    // Stable, because the strips count on the market's index staying ahead of its sectors.
    const auto others = std::ranges::stable_partition(ids, [](const CString& id) { return id.ends_with(".HK"); });
    std::rotate(ids.begin() + 1, others.begin(), others.begin() + kSectors - 1);
}

constexpr int kMarketGroups = 4;
constexpr int kOptionGroups = 5;
constexpr int kAlertGroups = 12;

struct TopGroup {
    int kind;
    const char* key;
    const char* name;
};
// ListGroups sends these before the sub-groups of kGroups, which name them by key as their parent.
constexpr TopGroup kTopGroups[] = {
    {kSystemGroups, "G00010", "台股"},
    {kSystemGroups, "G01010", "期权"},
    {kSystemGroups, "G02040", "港股"},
    {kSystemGroups, "G03010", "指数"},
    {kMarketGroups, "M00010", "台股市场"},
    {kOptionGroups, "O00010", "指数选择权"},
    // Markets of alert lists: these three in this order.
    {kAlertGroups, "A00010", "台股"},
    {kAlertGroups, "A00070", "港股"},
    {kAlertGroups, "A00080", "陆股"},
};

// The tests are independent, so a security can be in several groups: a stock on board 'T' in
// industry 23 is in "全部股票", "上市股票" and "电子股", and again in the market group "上市".
constexpr Group kGroups[] = {
    {"G00010", "G10010050", "全部股票", IsStock},
    {"G00010", "G10010010", "上市股票", [](const Security& s) { return IsStock(s) && s.board == 'T'; }},
    {"G00010", "G10010020", "上柜股票", [](const Security& s) { return IsStock(s) && s.board == 'O'; }},
    {"G00010", "G10010023", "电子股", [](const Security& s) { return IsOfIndustry(s, 23); }},
    {"G00010", "G10010028", "金融股", [](const Security& s) { return IsOfIndustry(s, 28); }},
    {"G00010", "G10010026", "航运股", [](const Security& s) { return IsOfIndustry(s, 26); }},
    {"G00010", "G10010060", "基金", IsFund},
    {"G00010", "G10010070", "认购权证", [](const Security& s) { return s.IsWarrant() && s.isCall; }},
    {"G00010", "G10010080", "认售权证", [](const Security& s) { return s.IsWarrant() && !s.isCall; }},
    {"G00010", "G10010090", "兴柜股票", [](const Security& s) { return s.type == kTypeEmergingStock; }},
    {"G01010",
     "G11010010",
     "台湾期货",
     [](const Security& s) { return s.type == kTypeFuture && s.id.find('*') != CString::npos; }},
    {"G01010", "G11010110", "台指选择权", [](const Security& s) { return s.product == "TXO"; }},
    {"G02040", "G12M20050", "全部港股", [](const Security& s) { return s.type == kTypeOtherStock; }},
    {"G03010",
     "G13010010",
     "指数",
     [](const Security& s) { return s.type == kTypeMarketIndex || s.type == kTypeSectorIndex || s.type == kTypeIndex; },
     "",
     ArrangeIndices},
    {"G03010",
     "G13010020",
     "台股指数",
     [](const Security& s) { return s.type == kTypeMarketIndex || s.type == kTypeSectorIndex; }},
    {"G03010", "G13010015", "指数期货", [](const Security& s) { return s.type == kTypeFuture && s.contract == 1; }},
    {"M00010", "M10010010", "上市", [](const Security& s) { return IsStock(s) && s.board == 'T'; }, "TSE.TW"},
    {"M00010", "M10010020", "上柜", [](const Security& s) { return IsStock(s) && s.board == 'O'; }, "OTC.TW"},
    {"M00010", "M10010030", "兴柜", [](const Security& s) { return s.type == kTypeEmergingStock; }, "EMG.TW"},
    {"O00010", "O10010010", "台指选择权", [](const Security& s) { return s.type == kTypeOptionSpot; }},
};

// Expects a known key: the result is used without a test for the end of the table.
int KindOf(std::string_view parent) { return std::ranges::find(kTopGroups, parent, &TopGroup::key)->kind; }

CString Join(const Listing& listing, const std::vector<int>& places)
{
    CString ids;
    for (const int place : places)
        ids += (ids.empty() ? "" : ",") + listing[place].id;
    return ids;
}

// The members share one row as a single text, such as "A,B". Without members the table has no row
// at all, instead of a row with an empty text.
DataTable ListMembers(const Listing& listing, const std::vector<int>& places)
{
    if (places.empty()) return {};
    return {.rows = {{{Join(listing, places)}, 0}}};
}

CString PriceText(const Model& model, int security, int price)
{
    const int decimals = Ladder::Of(model.GetListing()[security].ladder).Decimals();
    // Prices are whole numbers of the smallest decimal: with 2 decimals 10050 becomes "100.50".
    return Format("%." + std::to_string(decimals) + "f", price * std::pow(10, -decimals));
}

// Two above and two below the middle of yesterday's prices.
DataTable FindLevels(const Model& model, int security, int today)
{
    // Looks back up to five trading days and uses the last entry found; today is left out. Without
    // any the table stays empty.
    const auto days = model.GetDays(security, today - 5, today - 1);
    if (days.empty()) return {};
    const Bar& last = days.back().bar;
    // In whole price units, with the remainder dropped. High 110, low 100 and close 105 give a
    // middle of 105 and a range of 10, and so the levels 115, 110, 100 and 95.
    const int middle = (last.high + last.low + last.close) / 3, range = last.high - last.low;
    DataTable table;
    const auto add = [&](const char* code, int price) {
        // A wide range can push the lowest level to zero or below: high 100, low 10 and close 10
        // give 40 - 90 = -50. It is raised to 1 before it is rounded to a valid price step.
        price = Ladder::Of(model.GetListing()[security].ladder).Round(std::max(price, 1));
        table.rows.push_back({{code, PriceText(model, security, price)}, 0});
    };
    // The codes are the ones that the LevelNames set gives names to; both have to change together.
    add("SR0018", middle + range);
    add("SR0019", 2 * middle - last.low);
    add("SR0020", 2 * middle - last.high);
    add("SR0021", middle - range);
    return table;
}

// The trading days of some months, "202612" or "202610,202612", the newest first.
DataTable ListHistoryDays(const CString& months, int today)
{
    // The conversion stops at the comma, so "202610,202612" gives 202610 here and 202612 below. A
    // single month is both start and end.
    const int from = std::atoi(months.c_str());
    const auto comma = months.find(',');
    const int until = comma == CString::npos ? from : std::atoi(months.c_str() + comma + 1);
    CString days;
    // Goes back from yesterday and ends at the first day before the starting month, or at the
    // first day there is. Days after the last month are skipped without ending the loop.
    for (int day = today - 1; day >= FirstDay() && TradingDayDate(day) / 100 >= from; --day) {
        if (TradingDayDate(day) / 100 <= until) days += (days.empty() ? "" : ",") + std::to_string(TradingDayDate(day));
    }
    return days.empty() ? DataTable{} : DataTable{.rows = {{{days}, 0}}};
}

DataTable ListCloses(const Model& model, int security, int today)
{
    DataTable table;
    for (const auto& [date, bar, reference] : model.GetDays(security, today - 250, today - 1))
        table.rows.push_back({{PriceText(model, security, bar.close)}, date});
    // FindLevels takes the last entry of GetDays as the latest, so turning the rows round puts the
    // newest close first.
    std::ranges::reverse(table.rows);
    return table;
}

// What was traded at each price in the last ten days.
DataTable SumByPrice(const Model& model, int security, int today)
{
    constexpr int kDays = 10;
    // A sorted map, so the rows come out from the lowest price to the highest.
    std::map<int, double> volumes;
    for (const auto& tape : model.GetTapes(security, today - kDays, today - 1)) {
        std::vector<Trade> trades;
        // The trades of all slots of a tape are gathered before they are summed; this counts on
        // ListTrades adding to the vector and not replacing it.
        for (int slot = 0; slot < tape->hours->CountSlots(); ++slot)
            tape->ListTrades(slot, trades);
        for (const Trade& trade : trades)
            volumes[trade.price] += trade.volume;
    }
    const Security& stock = model.GetListing()[security];
    // Dated with yesterday, the last day that is counted.
    DataTable table{.date = TradingDayDate(today - 1)};
    for (const auto& [price, volume] : volumes) {
        // Volumes are turned from the unit of the security into single ones: 35 with a unit of 500
        // is written as "17500". Prices without volume are left out.
        if (volume > 0)
            table.rows.push_back({{PriceText(model, security, price), Format("%.0f", volume * VolumeUnitOf(stock))}});
    }
    return table;
}
} // namespace

// How many units one lot or contract stands for: a "TXO" option gives 50 through its product,
// while other exchanges use the lot size.
int UnitsOf(const Security& security)
{
    return security.exchange == kExchTF ? MultiplierOf(security.product) : security.lotSize;
}

int MultiplierOf(std::string_view product)
{
    const auto contract = std::ranges::find(kContracts, product, &Contract::product);
    // An unknown or empty product gives 1, so that multiplying by it changes nothing.
    return contract == std::end(kContracts) ? 1 : ToInt(contract->multiplier);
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
        // The number of a rule is the kind of its ladder, the same value that ToFeedSymbol writes
        // into spreadRule.
        SpreadRule rule{.rule = static_cast<int>(ladder.Kind()), .decimals = ladder.Decimals()};
        for (const auto& [lower, step] : ladder.Ranges()) {
            // A ladder tells only where a range begins, so each range is closed when the next one
            // is met: lower bounds 0 and 1000 make the first range end at 1000. The last one keeps
            // the default upper bound.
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
    // Alert lists are no securities of the listing, but the feed shows them as symbols; they carry
    // no facts.
    for (const AlertList& list : ListAlertLists()) {
        if (list.exchange != exchange) continue;
        symbols.push_back({.id = list.id,
                           .name = list.name,
                           .exchange = exchange,
                           .type = kTypeAlertList,
                           .subType = static_cast<int>(list.mood)});
    }
    if (exchange == kExchHK) std::ranges::move(ListTextPageSymbols(), std::back_inserter(symbols));
    // Takes the whole list, so it has to run after the last symbol was added.
    NameRelatives(listing, symbols);
    return symbols;
}

int VolumeUnitOf(const Security& security)
{
    constexpr int kOfAmounts = 10'000; // of Taiwan's indices everybody knows it
    constexpr int kOfBills = 10'000'000;
    // The ladder of bills decides before type and exchange do.
    if (security.ladder == LadderKind::Bill) return kOfBills;
    if (security.type == kTypeIndex && (security.origin == Origin::Basket || security.dayVolume > 0)) return kOfAmounts;
    // A lot counts as the unit only for Hong Kong's walked securities; the rest are counted
    // singly.
    return security.exchange == kExchHK && security.origin == Origin::Walk ? security.lotSize : 1;
}

std::vector<FeedGroup> ListGroups(const Listing& listing)
{
    std::vector<FeedGroup> groups = ListTextPageGroups();
    for (const auto& [kind, key, name] : kTopGroups)
        groups.push_back({.info = {kind, key, name, true}});
    for (const auto& [parent, key, name, isMember, last, arrange] : kGroups) {
        // A group is sent even if nothing belongs to it.
        FeedGroup group{.info = {KindOf(parent), key, name, false}, .parent = parent};
        for (const Security& security : listing.All()) {
            if (isMember(security)) group.symbols.push_back(security.id);
        }
        // Comes before the arranging, so that a function that orders the ids sees the complete
        // list.
        if (*last) group.symbols.push_back(last);
        if (arrange) arrange(group.symbols);
        groups.push_back(std::move(group));
    }
    std::ranges::move(ListIndustryGroups(listing), std::back_inserter(groups));
    std::ranges::move(ListWarrantGroups(listing), std::back_inserter(groups));
    std::ranges::move(ListFuturesGroups(listing), std::back_inserter(groups));
    return groups;
}

DataTable GetInfoSet(const Listing& listing, int set)
{
    // This one is written as a whole elsewhere, so it is answered before any rows are built.
    if (set == kOverviewTemplate) return WriteOverviewTemplate(listing);
    DataTable table;
    const auto add = [&](std::vector<CString> texts) { table.rows.push_back({std::move(texts), 0}); };
    switch (set) {
    case infoset::LevelNames:
        add({"SR0018", "压力二"});
        add({"SR0019", "压力一"});
        add({"SR0020", "支撑一"});
        add({"SR0021", "支撑二"});
        break;
    case infoset::Contracts:
        for (const auto& [product, multiplier] : kContracts)
            add({product, "", multiplier});
        break;
    case infoset::Volatility: add({"", "", "0"}); break;
    case infoset::EmergingBrokers:
        for (const auto& [first, last, name] : kBrokers)
            add({first, name, name, Format("(02)2700-%s", first)});
        break;
    case infoset::HongKongBrokers:
        for (const auto& [first, last, name] : kBrokers)
            add({first, last, name});
        break;
    case infoset::FilterBrokers:
        for (const auto& [first, last, name] : kBrokers)
            add({name, first});
        break;
    case infoset::SymbolGroups: // whose names may have colours of their own
        for (const auto& [id, name] : kExchanges)
            add({std::to_string(id), name});
        break;
    case infoset::MoneyFlow:
        // A row for each industry, with the texts of its board and the id of the index that stands
        // for it.
        for (const Industry& industry : ListIndustries()) {
            const auto& [board, group, key, category, number, index] =
                *std::ranges::find(kMoneyFlows, industry.board, &MoneyFlow::board);
            add({group, key, "1", category, number, Format(index, industry.Number()), industry.name});
        }
        break;
    case infoset::OptionProducts:
        for (const OptionProduct& product : kOptionProducts)
            add({"期权", "指数", "指数选择权", product.name, product.id, "0"});
        break;
    case infoset::OptionFutures:
        for (const OptionProduct& product : kOptionProducts)
            add({product.id, product.futures});
        break;
    // Sets without a case here are left to the names of the daily figures.
    default: return ListFigureNames(set);
    }
    return table;
}

DataTable GetDataSet(const Model& model, int security, int set, const CString& key)
{
    const Listing& listing = model.GetListing();
    // The day depends on the security. It is read before the set is known, so even a set that
    // needs no security, such as HistoryDays, has to come with a valid place.
    const int today = GetToday(listing[security]);
    switch (set) {
    case dataset::PriceVolumes:
    case dataset::DatedPriceVolumes: return SumByPrice(model, security, today);
    case dataset::CreditRatings: return ListRatings(model, security, today);
    case dataset::Dividends: return ListDividends(model, security, today);
    case dataset::Levels: return FindLevels(model, security, today);
    case dataset::BasicAnalysis: return {.block = WriteBasicAnalysis(model, security)};
    case dataset::DailyRecords: return ListCloses(model, security, today);
    // The only set that uses the key, as one month or as a first and last month.
    case dataset::HistoryDays: return ListHistoryDays(key, today);
    case dataset::Products: return ListProducts(listing, security);
    case dataset::RelatedFutures: return ListRelatedFutures(listing, security);
    case dataset::SectorMembers: {
        // A sector with sub-industries shows those; one without shows its own members.
        // SubSectorMembers below goes to the members directly.
        const std::vector<int> parts = ListSubIndustries(listing, listing[security]);
        return ListMembers(listing, parts.empty() ? listing[security].members : parts);
    }
    case dataset::SubSectorMembers: return ListMembers(listing, listing[security].members);
    default: return {};
    }
}
} // namespace house
