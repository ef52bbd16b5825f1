// Warrants and options: their strikes lie around the prices of their underlyings.
#include "exchange/Model.h"

#include "clock/Calendar.h"
#include "exchange/Expiries.h"
#include "exchange/Random.h"

#include "RvProxy/RvTypes.h"

#include <cmath>

namespace house
{
// Some on every busy stock, and many on the largest companies, where there are bulls and bears too.
void Model::AddWarrants()
{
    // Numbers below 500 go round the busy stocks, the next 280 round the largest; certificates
    // count anew from 0.
    constexpr int kUsual = 500, kOfLargest = 280, kCertificates = 72;
    constexpr int kLargest = 12;

    std::vector<int> busy;
    for (int i = 0; i < static_cast<int>(listing_.All().size()); ++i) {
        const Security& stock = listing_[i];
        if (stock.type == kTypeStock && stock.subType == 0 && stock.dayVolume > 2500 && !stock.haltedFrom)
            busy.push_back(i);
    }
    std::vector<int> largest = busy;
    std::ranges::stable_sort(largest, std::greater(), [this](int stock) {
        return 1.0 * listing_[stock].shares * listing_[stock].firstPrice;
    });
    largest.resize(std::min<std::size_t>(largest.size(), kLargest));

    const auto pick = [](const std::vector<int>& stocks, int i) { return stocks[i % std::ssize(stocks)]; };
    for (int i = 0; i < kUsual + kOfLargest; ++i)
        AddWarrant(i, pick(i < kUsual ? busy : largest, i), i % 5 != 4, false);
    // After each round of twelve the kind may change: two rounds of bulls, then one of bears. The
    // 72 make six rounds, so each of twelve stocks gets four bulls and two bears.
    for (int i = 0; i < kCertificates; ++i)
        AddWarrant(i, pick(largest, i), i / kLargest % 3 != 2, true);
}

void Model::AddWarrant(int number, int underlying, bool isCall, bool isCertificate)
{
    constexpr int kLife = 120; // trading days
    constexpr int kGenerations = 6, kNumbers = 16;
    constexpr std::array kIssuers = {"晟岳", "和昀", "岭盛", "凯澄"};

    // The two offsets give a warrant and a certificate of the same number different draws.
    const std::uint64_t chance = Mix(seed_, static_cast<std::uint64_t>(number) + (isCertificate ? 300'000 : 200'000));
    const Security& stock = listing_[underlying];
    Security warrant{.exchange = kExchTW,
                     .type = kTypeStock,
                     .subType = 2,
                     .origin = Origin::Option,
                     .ladder = LadderKind::TaiwanWarrant,
                     .dayVolume = static_cast<int>(Between(chance, 5, 900)),
                     .underlying = underlying,
                     .isCall = isCall,
                     .isCertificate = isCertificate};
    // The next one in its place has another code and number, which come back after some years.
    const int day = listing_.StocksDay() + number * 7, generation = day / kLife % kGenerations;
    const char* const kind = isCertificate ? (isCall ? "牛" : "熊") : isCall ? "购" : "售";
    // Generation 2 makes "05", so number 4 as a put is "05005P.TW".
    warrant.id = Format("0%d", 3 + generation) + (isCertificate ? Format(isCall ? "%03dC.TW" : "%03dB.TW", number + 1)
                                                                : Format(isCall ? "%04d.TW" : "%03dP.TW", number + 1));
    // Twelve is a multiple of the four issuers, so without number / 12 each of the twelve largest
    // stocks would stay with one issuer. Numbers reach 779, which takes 16 to a generation, so the
    // next one starts at 17.
    warrant.name = stock.name + kIssuers[(number + number / 12) % kIssuers.size()] + kind +
                   Format("%02d", number / 50 + 1 + generation * kNumbers);
    // number * 7 staggers the lives, so they do not all end together. On day 1000, number 3 has
    // day 1021: listed from 939, 61 days ago, until 1058; on day 1059 its successor begins.
    warrant.listedFrom = listing_.StocksDay() - day % kLife;
    warrant.expiry = warrant.listedFrom + kLife - 1;
    const int price = GetClose(underlying, warrant.listedFrom - 1);
    // Bulls start with the strike a quarter below the price, bears a quarter above. The others
    // draw from Mix(chance), as chance itself has already set the volume.
    const double away = isCertificate ? (isCall ? 0.75 : 1.25) : Between(Mix(chance), 0.85, 1.2);
    warrant.firstStrike = Ladder::Of(stock.ladder).Round(price * away);
    // A price of 5000 gives 0.3; very high prices would round to 0, so 0.01 is the least.
    warrant.firstRatio = std::max(std::round(1500.0 / price * 100) / 100, 0.01);
    SetTo(warrant, listing_.StocksDay());
    listing_.Add(std::move(warrant));
}

namespace
{
struct OptionKind {
    const char* product;
    const char* name;
    int step;  // between the strikes
    int reach; // from the index
    int volume;
};
// The order counts: KindOf knows the first kind by its prefix and takes the second for everything
// else, and ListSeries gives weeks to the first alone.
constexpr OptionKind kKinds[] = {{"TXO", "台指", 100, 2000, 12'000}, {"TEO", "电子", 10, 100, 600}};
constexpr int kMonths = 3, kWeeks = 2; // that are traded at once
constexpr int kWeeklyVolume = 9'000;
// GetSpots reaches back this far, so no series may live longer, or the closes of its first days
// would be missing.
constexpr int kLongestLife = 70; // trading days

const OptionKind& KindOf(const CString& id) { return kKinds[id.starts_with(kKinds[0].product) ? 0 : 1]; }

// Of contracts on an index that live on some of these days: what those that end together have in common.
std::vector<Security> ListSeries(const OptionKind& kind, int index, int from, int until)
{
    std::vector<Security> all;
    for (const bool isWeekly : {false, true}) {
        // Compares addresses, so kind has to be an entry of kKinds itself and not a copy.
        if (isWeekly && &kind != kKinds) break;
        const Expiries& expiries = isWeekly ? Expiries::OfWeeks() : Expiries::OfMonths();
        const int places = isWeekly ? kWeeks : kMonths;
        // Goes from one expiry to the next and ends at the first series that is listed only after
        // until.
        for (int expiry = expiries.Find(1, from); expiries.GetDayAt(places, expiry) <= until;
             expiry = expiries.Find(2, expiry)) {
            all.push_back({.exchange = kExchTF,
                           .type = kTypeOption,
                           .origin = Origin::Option,
                           .hours = HoursKind::FuturesWithNight,
                           .ladder = LadderKind::Option,
                           .underlying = index,
                           .product = kind.product,
                           .nearestVolume = isWeekly ? kWeeklyVolume : kind.volume,
                           .listedFrom = expiries.GetDayAt(places, expiry),
                           .expiry = expiry,
                           .week = isWeekly ? expiries.GetWeek(expiry) : 0});
        }
    }
    return all;
}

Security MakeOption(const Listing& listing, const Security& series, int strike, bool isCall)
{
    const int date = TradingDayDate(series.expiry), month = date / 100 % 100, year = date / 10000 % 10;
    const CString product = series.week > 0 ? Format("TX%d", series.week) : series.product;
    const CString term = series.week > 0 ? Format("%02dW%d", month, series.week) : Format("%02d", month);
    // Calls run from A to L, puts from M to X: a March put has 'O', and a March 2025 call at 23000
    // is "TXO23000C5.TF".
    const char letter = static_cast<char>((isCall ? 'A' : 'M') + month - 1);
    Security option = series;
    option.id = Format("%s%05d%s%d.TF", product, strike, std::string(1, letter), year);
    option.name = Format("%s%s%s%d", KindOf(series.product).name, term, isCall ? "买" : "卖", strike);
    option.key = listing.GetKey(option.id);
    // In hundredths, as the closes of Spots are; SetTo and GetBefore divide by 100 again.
    option.strike = strike * 100;
    option.isCall = isCall;
    return option;
}
} // namespace

// On the first evening of a new day the listing is still that of the old one, whose close is not known yet.
int Model::Spots::GetBefore(int day) const
{
    // Place 0 is the close of the day first; the clamp takes the nearest known close for a day
    // outside.
    return closes[std::clamp(day - 1 - first, 0, static_cast<int>(closes.size()) - 1)] / 100;
}

void Model::Spots::SetTo(Security& option, int day) const
{
    SetToDay(option, day);
    const int reach = KindOf(option.product).reach, away = std::abs(option.strike / 100 - GetBefore(day));
    // Trade is busiest at the index. With a volume of 12'000, a reach of 2000 and a strike 500
    // away it is 20 + 12'000 * 1500 / 2000 = 9020; beyond the reach, 20 is left.
    option.dayVolume = 20 + option.dayVolume * std::max(reach - away, 0) / reach;
}

Model::Spots Model::GetSpots(int index, int from, int until) const
{
    Spots spots{.first = std::max(from - kLongestLife, FirstDay())};
    int first = 0;
    const auto days = GetBasketDays(index, spots.first, until - 1, first);
    for (int day = spots.first; day < until; ++day)
        spots.closes.push_back(Ladder::Of(listing_[index].ladder).Round((*days)[day - first].after));
    return spots;
}

void Model::SetTo(Security& contract, int day) const
{
    // AddIndexOptions must have filled spots_ for this index before, since at throws when there is
    // no entry.
    if (contract.type == kTypeOption) return spots_.at(contract.underlying).SetTo(contract, day);
    SetToDay(contract, day);
    Adjust(contract, day);
}

// Strikes lie around every close since the first of a series were listed, so none is taken away before its end.
void Model::ForOptions(int index, const Spots& spots, int from, int until, const OptionVisitor& show) const
{
    const OptionKind& kind = KindOf(listing_[index].id);
    // Middles are rounded to ten steps: for TXO, 23456 gives 23000 and strikes from 21000 to
    // 25000.
    const int round = 10 * kind.step;
    for (const Security& series : ListSeries(kind, index, from, until)) {
        std::map<int, std::array<Security, 2>> contracts;
        // Starts at the listing day even if from is later, to gather the strikes that older closes
        // brought; the check below shows only days since from.
        for (int day = series.listedFrom; day <= std::min(series.expiry, until); ++day) {
            const int middle = (spots.GetBefore(day) + round / 2) / round * round;
            for (int strike = middle - kind.reach; strike <= middle + kind.reach; strike += kind.step) {
                if (contracts.contains(strike)) continue;
                contracts[strike] = {MakeOption(listing_, series, strike, true),
                                     MakeOption(listing_, series, strike, false)};
            }
            if (day < from) continue;
            for (auto& [strike, both] : contracts) {
                for (Security& option : both) {
                    // The same option is set anew for each day, so a visitor must copy what it
                    // wants to keep.
                    spots.SetTo(option, day);
                    show(option, day);
                }
            }
        }
    }
}

void Model::ForOptions(int index, int from, int until, const OptionVisitor& show) const
{
    ForOptions(index, GetSpots(index, from, until), from, until, show);
}

void Model::AddIndexOptions()
{
    const int day = listing_.Day();
    for (const OptionKind& kind : kKinds) {
        const int index = listing_.Find(CString(kind.product) + "00.TF");
        // Kept in the model because SetTo looks the spots up again when it sets an option to a
        // day.
        const Spots& spots = spots_[index] = GetSpots(index, day, day);
        ForOptions(index, spots, day, day, [this](const Security& option, int) { listing_.Add(option); });
    }
}
} // namespace house
