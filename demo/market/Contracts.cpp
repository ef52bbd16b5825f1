// Warrants and options: their strikes lie around the prices of their underlyings.
#include "market/Model.h"

#include "clock/Calendar.h"
#include "market/Expiries.h"
#include "market/Random.h"

#include "RvProxy/RvTypes.h"

#include <cmath>

namespace house
{
// Some on every busy stock, and many on the largest companies, where there are bulls and bears too.
void Model::AddWarrants()
{
    // The first two share one run of numbers, 0 to 779, and so one set of codes. Certificates
    // count from 0 again and are told apart by their letters.
    constexpr int kUsual = 500, kOfLargest = 280, kCertificates = 72;
    constexpr int kLargest = 12;

    std::vector<int> busy;
    for (int i = 0; i < static_cast<int>(listing_.All().size()); ++i) {
        const Security& stock = listing_[i];
        if (stock.type == kTypeStock && stock.subType == 0 && stock.dayVolume > 2500 && !stock.haltedFrom)
            busy.push_back(i);
    }
    std::vector<int> largest = busy;
    // The factor 1.0 makes the product a double, since shares times price can be too large for an
    // int. Equal companies stay in the order of the listing.
    std::ranges::stable_sort(largest, std::greater(), [this](int stock) {
        return 1.0 * listing_[stock].shares * listing_[stock].firstPrice;
    });
    largest.resize(std::min<std::size_t>(largest.size(), kLargest));

    // Goes round the stocks in turn. The list must not be empty, as its size is the divisor.
    const auto pick = [](const std::vector<int>& stocks, int i) { return stocks[i % std::ssize(stocks)]; };
    // Every fifth one is a put.
    for (int i = 0; i < kUsual + kOfLargest; ++i)
        AddWarrant(i, pick(i < kUsual ? busy : largest, i), i % 5 != 4, false);
    // With twelve largest companies each run of twelve numbers visits all of them once. Two runs
    // of bulls are followed by one of bears, so the 72 give each company four bulls and two bears.
    for (int i = 0; i < kCertificates; ++i)
        AddWarrant(i, pick(largest, i), i / kLargest % 3 != 2, true);
}

// Everything about a warrant follows from its number, the seed and the day it was listed. A model
// made for a later day of its life therefore comes to the same code, first strike and first ratio.
void Model::AddWarrant(int number, int underlying, bool isCall, bool isCertificate)
{
    constexpr int kLife = 120; // trading days
    constexpr int kGenerations = 6, kNumbers = 16;
    constexpr std::array kIssuers = {"晟岳", "和昀", "岭盛", "凯澄"};

    // The two offsets keep certificates from drawing the same chances as warrants of the same
    // number.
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
    // Number 4 as a put of generation 2 becomes "05005P.TW".
    warrant.id = Format("0%d", 3 + generation) + (isCertificate ? Format(isCall ? "%03dC.TW" : "%03dB.TW", number + 1)
                                                                : Format(isCall ? "%04d.TW" : "%03dP.TW", number + 1));
    // The issuer moves on by one more after every twelve numbers. Twelve is a multiple of the four
    // issuers, so without that the largest companies would meet the same issuer each time. Number
    // / 50 stays below kNumbers, which keeps the numbers of two generations apart.
    warrant.name = stock.name + kIssuers[(number + number / 12) % kIssuers.size()] + kind +
                   Format("%02d", number / 50 + 1 + generation * kNumbers);
    // Seven days per number spread the listings over time. If StocksDay() is 1000, number 4 has
    // day 1028, which is 68 days into its life: it was listed on day 932 and ends on 1051.
    warrant.listedFrom = listing_.StocksDay() - day % kLife;
    warrant.expiry = warrant.listedFrom + kLife - 1;
    const int price = GetClose(underlying, warrant.listedFrom - 1);
    // Certificates begin well in the money: a bull's strike lies a quarter below the price, a
    // bear's a quarter above.
    const double away = isCertificate ? (isCall ? 0.75 : 1.25) : Between(Mix(chance), 0.85, 1.2);
    warrant.firstStrike = Ladder::Of(stock.ladder).Round(price * away);
    // A price of 10000 gives 0.15. One of 500000 would be rounded to nothing and gets 0.01.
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
constexpr OptionKind kKinds[] = {{"TXO", "台指", 100, 2000, 12'000}, {"TEO", "电子", 10, 100, 600}};
constexpr int kMonths = 3, kWeeks = 2; // that are traded at once
constexpr int kWeeklyVolume = 9'000;
constexpr int kLongestLife = 70; // trading days

// The comparison yields 0 for the first product and 1 for any other, so a third kind would need
// another way to look it up.
const OptionKind& KindOf(const Security& option) { return kKinds[option.product != kKinds[0].product]; }
} // namespace

// What its underlying closed at on the day before, in whole points. On the first evening of a new day the listing is
// still that of the old one, whose close is not known yet.
int Model::GetSpotBefore(const Security& option, int day) const
{
    // AddIndexOptions has to fill spots_ before this is asked. The first close kept is that of
    // kLongestLife days before the listing's day: if that day is 1000, place 0 is day 930, and
    // asking for day 1000 reads place 69, the close of 999.
    const std::vector<int>& closes = spots_.at(option.underlying);
    const int newest = static_cast<int>(closes.size()) - 1;
    return closes[std::clamp(day - 1 - (listing_.Day() - kLongestLife), 0, newest)] / 100;
}

void Model::SetTo(Security& contract, int day) const
{
    SetToDay(contract, day);
    Adjust(contract, day);
    if (contract.type != kTypeOption) return;
    // Volume falls in a straight line with the distance from the index. With a reach of 2000 and a
    // strike 500 points away, 12000 becomes 9020; beyond the reach 20 are left.
    const int reach = KindOf(contract).reach, away = std::abs(contract.strike / 100 - GetSpotBefore(contract, day));
    contract.dayVolume = 20 + contract.dayVolume * std::max(reach - away, 0) / reach;
}

// All strikes that end on one day. They lie around every close since the first of them were listed, so none is taken
// away before its end.
void Model::AddSeries(Security series)
{
    const Expiries& expiries = Expiries::Of(series.week);
    const OptionKind& kind = KindOf(series);
    const int date = TradingDayDate(series.expiry), month = date / 100 % 100, year = date / 10000 % 10;
    series.listedFrom = expiries.GetDayAt(series.week > 0 ? kWeeks : kMonths, series.expiry);
    const CString product = series.week > 0 ? Format("TX%d", series.week) : series.product;
    const CString term = series.week > 0 ? Format("%02dW%d", month, series.week) : Format("%02d", month);

    // Middles are rounded to ten steps, so small moves of the index add no strikes. With a step of
    // 100 a spot of 17480 gives 17000, and 17500 gives 18000.
    const int round = 10 * kind.step;
    const auto middleOf = [&](int day) { return (GetSpotBefore(series, day) + round / 2) / round * round; };
    int lowest = middleOf(listing_.Day()), highest = lowest;
    for (int day = series.listedFrom; day < listing_.Day(); ++day) {
        lowest = std::min(lowest, middleOf(day));
        highest = std::max(highest, middleOf(day));
    }
    // If the middle has stayed at 17000 with a step of 100 and a reach of 2000, these are 41
    // strikes from 15000 to 19000.
    for (int strike = lowest - kind.reach; strike <= highest + kind.reach; strike += kind.step) {
        for (const bool isCall : {true, false}) {
            // Calls have the letters A to L for the months, puts M to X: March is C or O.
            const char letter = static_cast<char>((isCall ? 'A' : 'M') + month - 1);
            Security option = series;
            option.id = Format("%s%05d%s%d.TF", product, strike, std::string(1, letter), year);
            option.name = Format("%s%s%s%d", kind.name, term, isCall ? "买" : "卖", strike);
            option.strike = strike * 100;
            option.isCall = isCall;
            SetTo(option, listing_.Day());
            listing_.Add(std::move(option));
        }
    }
}

void Model::AddIndexOptions()
{
    const int day = listing_.Day();
    for (const OptionKind& kind : kKinds) {
        const int index = listing_.Find(CString(kind.product) + "00.TF");
        // This has to come before AddSeries, which looks up the earlier closes to place its
        // strikes.
        spots_[index] = GetCloses(index, day - kLongestLife, day - 1);
        Security series{.exchange = kExchTF,
                        .type = kTypeOption,
                        .origin = Origin::Option,
                        .hours = HoursKind::FuturesWithNight,
                        .ladder = LadderKind::Option,
                        .underlying = index,
                        .product = kind.product,
                        .nearestVolume = kind.volume};
        for (int month = 1; month <= kMonths; ++month) {
            series.expiry = Expiries::OfMonths().Find(month, day);
            AddSeries(series);
        }
        // Only the first kind has weekly series. They come after the monthly ones because they
        // change the volume and week of the shared series, and a week above 0 makes AddSeries
        // treat it as weekly.
        if (&kind != kKinds) continue;
        series.nearestVolume = kWeeklyVolume;
        for (int place = 1; place <= kWeeks; ++place) {
            series.expiry = Expiries::OfWeeks().Find(place, day);
            series.week = Expiries::OfWeeks().GetWeek(series.expiry);
            AddSeries(series);
        }
    }
}
} // namespace house
