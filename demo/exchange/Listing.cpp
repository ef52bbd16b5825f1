/*
 * Builds the list of securities for one trading day in a single vector, where a position serves as
 * the link: a fund, a future or an average rate keeps the place of what it is derived from. The
 * constructor's order matters, because indices are made from stocks already in the vector, and
 * funds and futures look their index up by name. Entries are only appended, so a place stays good,
 * while a reference may dangle after the next Add. First prices and sizes of stocks and funds come
 * from hashes of their codes, so they don't depend on the day.
 */
#include "exchange/Listing.h"

#include "clock/Calendar.h"
#include "exchange/Expiries.h"
#include "exchange/Indices.h"
#include "exchange/Industries.h"
#include "exchange/Names.h"
#include "exchange/Random.h"
#include "exchange/Rates.h"

#include "RvProxy/RvTypes.h"
#include "core/Time.h"

#include <algorithm>
#include <cmath>
#include <functional>

namespace house
{
namespace
{
// Stocks whose codes follow one another.
struct Block {
    int firstCode;
    int count;
    char board;
    const char* trade; // ends the names
};
// Company names are numbered through the blocks in this order, so a block put in the middle gives
// new names to the stocks after it. Their figures hang on seed and code and stay as they were.
constexpr Block kBlocks[] = {
    {1101, 9, 'T', "泥"},  {1201, 25, 'T', "食"}, {1301, 28, 'T', "塑"}, {1401, 45, 'T', "纺"}, {1501, 45, 'T', "机"},
    {1601, 18, 'T', "缆"}, {1701, 45, 'T', "化"}, {1801, 8, 'T', "玻"},  {1901, 9, 'T', "纸"},  {2001, 35, 'T', "钢"},
    {2101, 12, 'T', "胶"}, {2201, 12, 'T', "车"}, {2301, 95, 'T', "电"}, {2401, 90, 'T', "科"}, {2501, 50, 'T', "建"},
    {2601, 18, 'T', "航"}, {2701, 15, 'T', "旅"}, {2851, 38, 'T', "金"}, {2901, 15, 'T', "百"}, {3001, 80, 'T', "光"},
    {3501, 60, 'T', "晶"}, {6101, 60, 'T', "讯"}, {8001, 40, 'T', "通"}, {9901, 35, 'T', "业"}, {3101, 45, 'O', "网"},
    {3201, 50, 'O', "微"}, {4101, 60, 'O', "医"}, {4701, 35, 'O', "材"}, {5301, 50, 'O', "创"}, {5401, 45, 'O', "电"},
    {6401, 60, 'O', "智"}, {6501, 45, 'O', "生"}, {8201, 35, 'O', "精"}, {8401, 35, 'O', "文"},
};

// Those that everybody knows by heart.
struct Heavyweight {
    // Has to fall into one of the blocks: a row here replaces figures that AddTaiwanStocks has
    // drawn, and adds no stock by itself.
    int code;
    int firstPrice;
    int lots; // shares in 1000
    int dayVolume;
};
constexpr Heavyweight kHeavyweights[] = {
    {2330, 310'00, 25'930'000, 32'000},
    {2317, 85'00, 13'860'000, 42'000},
    {2303, 28'00, 12'500'000, 55'000},
    {2308, 170'00, 2'600'000, 6'000},
    {2382, 90'00, 3'860'000, 24'000},
    {2412, 98'00, 7'750'000, 9'000},
    {2454, 330'00, 1'600'000, 7'000},
    {2881, 45'00, 13'000'000, 21'000},
    {2882, 40'00, 14'600'000, 26'000},
    {2886, 26'00, 14'800'000, 30'000},
    {1301, 62'00, 6'360'000, 14'000},
    {2002, 21'00, 15'700'000, 38'000},
    {2603, 75'00, 2'160'000, 31'000},
    {1101, 28'00, 7'500'000, 19'000},
};

constexpr int kHaltedStock = 2323;
constexpr int kDelayedStock = 1216;
// Added to FirstDay(), so these are trading days and not calendar days.
constexpr int kHaltedFrom = 2400; // days after the first

struct Fund {
    const char* code;
    const char* name;
    const char* index; // that it follows; none: bonds
};
constexpr Fund kFunds[] = {
    {"0050", "屿衡台湾50", "TW50.TW"},
    {"0051", "屿衡中型100", "TSE.TW"},
    {"0052", "屿衡科技", "TSE23.TW"},
    {"0053", "屿衡电子", "TSE23.TW"},
    {"0055", "屿衡金融", "TSE28.TW"},
    {"0056", "屿衡高息", "TSE.TW"},
    {"0057", "穹原摩台", "TSE.TW"},
    {"006203", "穹原台湾", "TSE.TW"},
};
struct FundTheme {
    const char* name;
    const char* index;
};
constexpr FundTheme kFundThemes[] = {
    {"高息", "TW50.TW"},
    {"半导体", "TSE23.TW"},
    {"美债20年", ""},
    {"电动车", "TSE22.TW"},
    {"永续", "TSE.TW"},
    {"低波动", "TSE.TW"},
    {"公司债", ""},
    {"科技50", "TSE23.TW"},
    {"生技", "TSE17.TW"},
    {"柜买精选", "OTC.TW"},
};

struct FutureProduct {
    const char* product;  // its near months are "FITX*1", "FITX*2" ...
    const char* contract; // "TXF01" is the January
    const char* name;
    const char* underlying;
    LadderKind ladder;
    HoursKind hours;
    int dayVolume;
    const char* daytime = nullptr; // the same contracts without their nights
};
// A row with a daytime product must stand below that product's own row, because AddFutures looks
// up the other's near months while it adds this one.
constexpr FutureProduct kFutures[] = {
    {"FITX", "TXF", "台股期", "TSE.TW", LadderKind::IndexFuture, HoursKind::Futures, 90'000},
    {"FIMTX", "MXF", "小型台指", "TSE.TW", LadderKind::IndexFuture, HoursKind::Futures, 140'000},
    {"FITE", "EXF", "电子期", "TSE23.TW", LadderKind::SectorFuture, HoursKind::Futures, 1'500},
    {"FITF", "FXF", "金融期", "TSE28.TW", LadderKind::SectorFuture, HoursKind::Futures, 1'800},
    {"FITXN", "TXFN", "台股期全", "TSE.TW", LadderKind::IndexFuture, HoursKind::FuturesWithNight, 90'000, "FITX"},
    {"FIMTXN", "MXFN", "小型台指全", "TSE.TW", LadderKind::IndexFuture, HoursKind::FuturesWithNight, 140'000, "FIMTX"},
};
constexpr int kContracts = 5;

// Both Add and Find pass ids through here, which is what makes the lookup blind to case. Only the
// letters a to z change; bytes of other characters stay as they are.
std::string ToKey(std::string_view id)
{
    std::string key(id);
    std::ranges::transform(key, key.begin(), [](char letter) {
        return letter >= 'a' && letter <= 'z' ? static_cast<char>(letter - 'a' + 'A') : letter;
    });
    return key;
}

std::uint64_t HashOf(std::string_view text)
{
    std::uint64_t hash = 0;
    // The cast gives bytes above 127 the same value whether or not the platform's char is signed,
    // and so the same hash.
    for (const char letter : text)
        hash = Mix(hash, static_cast<unsigned char>(letter));
    return hash;
}
} // namespace

int FirstDay()
{
    static const int day = ToTradingDay(20160104);
    return day;
}

// Reads the expiry, week, chain and nearestVolume; writes the place, the volume and, for futures,
// key and stray as well. It reads back nothing that it wrote, so it can be called again for
// another day. Securities without a product are left alone.
void SetToDay(Security& contract, int day)
{
    if (contract.product.empty()) return;
    // Whoever asks on the evening after its last day has the nearest one before him.
    const int place = contract.contract = std::max(Expiries::Of(contract.week).PlaceOf(contract.expiry, day), 1);
    if (contract.origin == Origin::Option) {
        // Monthly options thin out faster than weekly ones: of 900 lots in the nearest, the third
        // month keeps 900 / 9 = 100 and the third week 900 / 3 = 300.
        contract.dayVolume = contract.nearestVolume / (contract.week > 0 ? place : place * place);
        return;
    }
    // Chain and last day alone make the key, so a dated contract, its rolling name and its twin
    // with nights share one, and it doesn't change as the contract comes nearer.
    contract.key = Mix(contract.chain, static_cast<std::uint64_t>(contract.expiry));
    // Falls with the fourth power of the place: 90'000 gives 90'020 for the first month, 5'645 for
    // the second and 164 for the fifth. The 20 keeps far months of small products from rounding
    // down to nothing.
    contract.dayVolume = contract.nearestVolume / (place * place * place * place) + 20;
    contract.stray = 0.0006 * place;
}

// Moves only the expiry, to whatever month has the same place on the new day. SetToDay has to come
// after it, since key and volume follow from the expiry; called before, it could change the place
// that is read here.
void Roll(Security& contract, int day)
{
    if (contract.isRolling) contract.expiry = Expiries::OfMonths().Find(contract.contract, day);
}

Listing::Listing(std::uint64_t seed, int tradingDay, int stocksDay)
    : seed_(seed), day_(tradingDay), stocksDay_(stocksDay)
{
    AddTaiwanStocks();
    AddHongKongStocks();
    AddIndices();
    AddTaiwanFunds();
    AddRates();
    AddFutures();
    AddEmergingStocks();
    AddSubIndustries();
}

int Listing::Find(std::string_view id) const
{
    const auto place = places_.find(ToKey(id));
    return place == places_.end() ? -1 : place->second;
}

// Any board other than H and O, the emerging one included, falls back to the main market.
int Listing::FindMarket(char board) const { return Find(board == 'H' ? "HSI.HK" : board == 'O' ? "OTC.TW" : "TSE.TW"); }

// The id is hashed as written and not through ToKey, so here its case counts.
std::uint64_t Listing::GetKey(std::string_view id) const { return Mix(seed_, HashOf(id)); }

// Takes the security by value, so an entry of the list itself can be passed in. Growing the vector
// may move all entries, and callers therefore index anew by place afterwards.
int Listing::Add(Security security)
{
    const int place = static_cast<int>(all_.size());
    // A key that is already set is kept. Copies of a listed security thus carry the key of the
    // original under their new name.
    if (security.key == 0) security.key = GetKey(security.id);
    // An id that is already known keeps its first place: emplace doesn't overwrite, and the later
    // entry can be reached by place alone.
    places_.emplace(ToKey(security.id), place);
    all_.push_back(std::move(security));
    return place;
}

void Listing::AddTaiwanStocks()
{
    int number = 0;
    for (const Block& block : kBlocks) {
        for (int code = block.firstCode; code < block.firstCode + block.count; ++code) {
            Security stock{.id = std::to_string(code) + ".TW",
                           .name = TaiwanCompany(number++, block.trade),
                           .exchange = kExchTW,
                           .type = kTypeStock};
            // The root of all draws for this stock. Each figure below mixes it differently, so
            // that price, volume, volatility and beta don't move in step.
            const std::uint64_t chance = Mix(seed_, static_cast<std::uint64_t>(code));
            // Goes into both shares and volume, so big companies trade more. Where Bell gives 0
            // the size is 1, which makes 180'000 lots of shares and 705 lots a day.
            const double size = std::exp(1.1 * Bell(chance));
            stock.firstPrice = static_cast<int>(2600 * std::exp(0.7 * Bell(Mix(chance))));
            stock.shares = static_cast<int>(180'000 * size);
            // The 5 keeps even the smallest company from having no volume at all.
            stock.dayVolume = static_cast<int>(700 * size * std::exp(0.8 * Bell(Mix(chance, 1)))) + 5;
            stock.volatility = Between(Mix(chance, 2), 0.009, 0.022);
            stock.beta = Between(Mix(chance, 3), 0.5, 1.4);
            // 2330 / 100 = 23, the first two digits.
            stock.sector = code / 100;
            stock.board = block.board;
            // Comes after the draws, because it overrides them; beta and sector stay as set above.
            if (const auto heavy = std::ranges::find(kHeavyweights, code, &Heavyweight::code);
                heavy != std::end(kHeavyweights)) {
                stock.firstPrice = heavy->firstPrice;
                stock.shares = heavy->lots;
                stock.dayVolume = heavy->dayVolume;
                stock.volatility = 0.009;
            }
            if (code == kHaltedStock) stock.haltedFrom = FirstDay() + kHaltedFrom;
            stock.isDelayed = code == kDelayedStock;
            Add(std::move(stock));
        }
    }
}

// Small companies on their way to a listing: thinly traded, without limits, in no index but their own.
void Listing::AddEmergingStocks()
{
    for (int code = 7501; code <= 7520; ++code) {
        const std::uint64_t chance = Mix(seed_, static_cast<std::uint64_t>(code));
        Add({.id = std::to_string(code) + ".TW",
             .name = TaiwanCompany(code - 7501, "兴"),
             .exchange = kExchTW,
             .type = kTypeEmergingStock,
             .hours = HoursKind::Emerging,
             .dayVolume = static_cast<int>(Between(chance, 150, 900)),
             .firstPrice = static_cast<int>(Between(Mix(chance), 15'00, 90'00)),
             .sector = code / 100,
             .volatility = 0.025,
             .shares = 40'000,
             .board = 'E'});
    }
    const auto isEmerging = [](const Security& member) { return member.type == kTypeEmergingStock; };
    // Has to follow the loop, as the index is made from the list as it stands. Members are told by
    // type, and not by board as in the market indices.
    Add(MakeIndex(all_, "EMG.TW", "兴柜指数", kTypeEmergingIndex, 100'00, isEmerging));
}

void Listing::AddTaiwanFunds()
{
    const auto add = [&](const CString& code, const CString& name, std::string_view index) {
        Security fund{.id = code + ".TW",
                      .name = name,
                      .exchange = kExchTW,
                      .type = kTypeStock,
                      .subType = kSubFund,
                      .ladder = LadderKind::TaiwanFund};
        // Drawn without the seed, so first price and volume of a fund are the same in every
        // listing. Its key still depends on the seed, through Add.
        const std::uint64_t chance = HashOf(code);
        fund.firstPrice = static_cast<int>(Between(chance, 12'00, 60'00));
        fund.shares = 500'000;
        fund.dayVolume = static_cast<int>(2500 * std::exp(1.2 * Bell(Mix(chance))));
        fund.volatility = 0.003;
        fund.beta = 0;
        fund.underlying = Find(index);
        // A fund whose index isn't listed keeps the default origin and walks by itself, with the
        // small volatility and no beta from above.
        if (fund.underlying >= 0) {
            fund.origin = Origin::Future;
            // Scales the index down to the price of a share: a fund at 30.00 on an index at
            // 9'400.00 gets 3'000 / 940'000, about 0.0032.
            fund.firstRatio = static_cast<double>(fund.firstPrice) / (*this)[fund.underlying].firstPrice;
        }
        AddNetValue(Add(std::move(fund)));
    };
    for (const auto& [code, name, index] : kFunds)
        add(code, name, index);
    // Ten themes in turn, and a new company for each ten funds, so no company has a theme twice.
    // For i = 23 that is code 00709, company number 10 and the fourth theme.
    for (int i = 0; i < 80; ++i) {
        const auto& [theme, index] = kFundThemes[static_cast<std::size_t>(i) % std::size(kFundThemes)];
        add("00" + std::to_string(640 + i * 3), TaiwanCompany(i / 10 * 5, theme), index);
    }
}

// Nobody trades it, and the price of the fund strays around it.
void Listing::AddNetValue(int fund)
{
    // Read only while the argument for Add is put together; after that the vector may have moved,
    // and the fund is indexed again below.
    const Security& of = (*this)[fund];
    // In the reckoning the value hangs on the fund, its underlying, and not the other way round.
    // The blank board belongs to no market, and the volume stays 0.
    const int place = Add({.id = CString(of.Code()) + "NAV.TW",
                           .name = of.name + "净值",
                           .exchange = kExchTW,
                           .type = kTypeStock,
                           .subType = kSubDerivedSide,
                           .origin = Origin::Future,
                           .ladder = LadderKind::Free,
                           .board = ' ',
                           .underlying = fund,
                           .stray = 0.0015});
    all_[static_cast<std::size_t>(fund)].netValue = place;
}

void Listing::AddHongKongStocks()
{
    constexpr std::array kLots = {100, 200, 400, 500, 1000, 2000};
    for (int code = 1; code <= 200; ++code) {
        Security stock{.id = Format("%05d.HK", code),
                       .name = HongKongCompany(code),
                       .exchange = kExchHK,
                       .type = kTypeOtherStock,
                       .subType = kSubHongKongStock,
                       .hours = HoursKind::HongKong,
                       .ladder = LadderKind::HongKong};
        // The offset keeps these draws apart from those of Taiwan's codes, which are far below
        // 100'000.
        const std::uint64_t chance = Mix(seed_, static_cast<std::uint64_t>(code) + 100'000);
        // Lower codes tend to be bigger companies: the second term alone shrinks code 200 to about
        // 0.14 of the size of one near 0.
        const double size = std::exp(1.2 * Bell(chance) - code / 100.0);
        stock.firstPrice = static_cast<int>(9'000 * std::exp(1.3 * Bell(Mix(chance))));
        stock.lotSize = kLots[Mix(chance, 1) % kLots.size()];
        // Counted in lots of this stock's own size: 8e9 shares in lots of 500 are 16'000'000.
        stock.shares = static_cast<int>(8e9 * size / stock.lotSize);
        stock.dayVolume = static_cast<int>(1.5e7 * size / stock.lotSize) + 3;
        stock.volatility = Between(Mix(chance, 2), 0.01, 0.025);
        // From 100 to 109, clear of Taiwan's sectors, which have two digits.
        stock.sector = 100 + code % 10;
        stock.board = 'H';
        Add(std::move(stock));
    }
}

void Listing::AddIndices()
{
    const auto add = [&](const CString& id, const CString& name, int type, int firstPrice, auto isMember) {
        return Add(MakeIndex(all_, id, name, type, firstPrice, isMember));
    };
    const auto isListed = [](const Security& member) { return member.board == 'T'; };

    const auto addMarket = [&](const CString& id, const CString& name, char board, int firstPrice) {
        // The board and the mark are set by place once the index is in the list, because Add
        // stores a copy.
        const int place = add(
            id, name, kTypeMarketIndex, firstPrice, [board](const Security& member) { return member.board == board; });
        all_[static_cast<std::size_t>(place)].board = board;
        all_[static_cast<std::size_t>(place)].isWholeMarket = true;
        return place;
    };
    // A copy, with the key and members of the market index, so it is the same index under a second
    // name.
    Security digest = (*this)[addMarket("TSE.TW", "加权指数", 'T', 11'800'00)];
    digest.id = "TSEADV.TW";
    digest.name = "大盘指标";
    Add(digest);
    addMarket("OTC.TW", "柜买指数", 'O', 130'00);
    for (const Industry& industry : ListIndustries()) {
        if (industry.board != 'T') continue;
        // Funds and futures ask for these ids by number, such as TSE23.TW and TSE28.TW, so those
        // industries have to be in the list.
        add(Format("TSE%d.TW", industry.Number()),
            industry.name + CString("类指数"),
            kTypeSectorIndex,
            industry.Number() == 23 ? 520'00 : 640'00,
            [&](const Security& member) { return industry.Has(member); });
    }
    for (const Industry& industry : ListIndustries()) {
        if (industry.board != 'O') continue;
        all_[static_cast<std::size_t>(add(Format("OTC%d.TW", industry.Number()),
                                          Format("柜买%s类指数", industry.name),
                                          kTypeSectorIndex,
                                          100'00,
                                          [&](const Security& member) { return industry.Has(member); }))]
            .board = 'O';
    }

    std::vector<double> worths;
    // In double, since the product is far too large for an int: 25'930'000 lots at 310'00 make
    // about 8e11.
    const auto worthOf = [](const Security& member) { return static_cast<double>(member.shares) * member.firstPrice; };
    for (const Security& member : all_) {
        // By now the list holds indices as well, and the board alone wouldn't keep them out.
        if (member.type == kTypeStock && member.subType == kSubStock && isListed(member))
            worths.push_back(worthOf(member));
    }
    // Puts the fiftieth largest worth at position 49 without sorting the rest, and needs at least
    // fifty stocks to do so. Stocks that tie with it get in as well. Worth is taken at first
    // prices, so the choice doesn't change from day to day.
    std::ranges::nth_element(worths, worths.begin() + 49, std::greater());
    const double fiftieth = worths[49];
    add("TW50.TW", "台湾50指数", kTypeSectorIndex, 9'400'00, [&](const Security& member) {
        return isListed(member) && worthOf(member) >= fiftieth;
    });

    const auto addHongKong = [&](const CString& id, const CString& name, int firstPrice, auto isMember) {
        Security& index = all_[static_cast<std::size_t>(add(id, name, kTypeIndex, firstPrice, isMember))];
        index.exchange = kExchHK;
        index.subType = 2;
        index.board = 'H';
    };
    addHongKong("HSI.HK", "恒生指数", 22'000'00, [](const Security& member) { return member.board == 'H'; });
    for (const Industry& industry : ListIndustries()) {
        if (industry.board != 'H') continue;
        addHongKong(Format("HSI%d.HK", industry.Number()),
                    Format("港股%s类指数", industry.name),
                    3'000'00,
                    [&](const Security& member) { return industry.Has(member); });
    }
}

void Listing::AddRates()
{
    for (Security& rate : ListRates())
        Add(std::move(rate));
    for (const char* const tenor : {"01", "03", "06", "09", "12"}) {
        // ListRates has to supply each of these tenors, for the place is used as an index right
        // away.
        const int deals = Find(Format("RIT%s.TW", tenor));
        // Copied before Add, with name, key and hours; the origin and the place of the deals then
        // turn it into their average.
        Security average = (*this)[deals];
        average.id = Format("RI%s.TW", tenor);
        average.name = Replace(average.name, "票券", "累计");
        average.subType = 1;
        average.origin = Origin::Average;
        average.deals = deals;
        Add(std::move(average));
    }
}

void Listing::AddFutures()
{
    for (const FutureProduct& product : kFutures) {
        // Looks for the row that names this product as its daytime twin. For FITX that is FITXN,
        // so TXF01 is ordered as TXFN01; FITE finds none and is ordered under its own code.
        const auto* const withNights = std::ranges::find_if(kFutures, [&](const FutureProduct& other) {
            return other.daytime && CString(other.daytime) == product.product;
        });
        const FutureProduct& ordered = withNights != std::end(kFutures) ? *withNights : product;
        // FITX and FITXN both come to FITX here, which gives them one chain and thus the same
        // keys.
        const char* const daytime = product.daytime ? product.daytime : product.product;
        for (int place = 1; place <= kContracts; ++place) {
            // The month is cut out of the date: 20240117 / 100 = 202401, and % 100 leaves 1, for
            // TXF01.
            const int expiry = Expiries::OfMonths().Find(place, day_), month = TradingDayDate(expiry) / 100 % 100;
            Security future{.id = Format("%s%02d.TF", product.contract, month),
                            .name = Format("%s%02d", product.name, month),
                            .exchange = kExchTF,
                            .type = kTypeFuture,
                            .origin = Origin::Future,
                            .hours = product.hours,
                            .ladder = product.ladder,
                            .underlying = Find(product.underlying),
                            .product = product.product,
                            .orderedAs = Format("%s%02d", ordered.contract, month),
                            .nearestVolume = product.dayVolume,
                            .chain = Mix(seed_, HashOf(daytime)),
                            .daytime = product.daytime ? Find(Format("%s*%d.TF", daytime, place)) : -1,
                            .listedFrom = Expiries::OfMonths().GetDayAt(kContracts, expiry),
                            .expiry = expiry};
            // Before the first Add, so that the dated contract and the rolling copy made from it
            // below get the same key, volume and stray.
            SetToDay(future, day_);
            Add(future);
            future.id = Format("%s*%d.TF", product.product, place);
            future.name = product.name + CString(place == 1 ? "近月" : place == 2 ? "次月" : Format("%d", place));
            future.isRolling = true;
            // A rolling name has no first day of its own, as it stands for one contract after
            // another.
            future.listedFrom = 0;
            Add(future);
        }
    }
    // Needs the near month from the loop above. The copy is rolling, too, and keeps its key.
    Security near = all_[static_cast<std::size_t>(Find("FITX*1.TF"))];
    near.id = "TY.TF";
    Add(near);

    // What futures and options are derived from is listed beside them under names of its own.
    Security spot = all_[static_cast<std::size_t>(Find("TSE.TW"))];
    // The changes add up: the second entry made from this copy keeps the futures exchange set
    // here, while id and type are replaced.
    spot.exchange = kExchTF;
    spot.id = "FIMTX00.TF";
    spot.type = kTypeFutureSpot;
    Add(spot);
    spot.id = "TXO00.TF";
    spot.type = kTypeOptionSpot;
    Add(spot);
    spot = all_[static_cast<std::size_t>(Find("TSE23.TW"))];
    spot.exchange = kExchTF;
    spot.id = "TEO00.TF";
    spot.type = kTypeOptionSpot;
    Add(spot);
}
} // namespace house
