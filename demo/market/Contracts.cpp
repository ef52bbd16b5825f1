// Warrants and options: their strikes lie around the prices of the day on which they are listed.
#include "market/Model.h"

#include "clock/Calendar.h"
#include "market/Random.h"

#include "RvProxy/RvTypes.h"
#include "core/Time.h"

#include <cmath>

namespace house
{
// Some on every busy stock, and many on the largest companies, where there are bulls and bears too.
void Model::AddWarrants()
{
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
    for (int i = 0; i < kCertificates; ++i)
        AddWarrant(i, pick(largest, i), i / kLargest % 3 != 2, true);
}

void Model::AddWarrant(int number, int underlying, bool isCall, bool isCertificate)
{
    constexpr int kLife = 120; // trading days
    constexpr std::array kIssuers = {"晟岳", "和昀", "岭盛", "凯澄"};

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
    const char* const kind = isCertificate ? (isCall ? "牛" : "熊") : isCall ? "购" : "售";
    warrant.id = isCertificate ? Format(isCall ? "03%03dC.TW" : "03%03dB.TW", number + 1)
                               : Format(isCall ? "03%04d.TW" : "03%03dP.TW", number + 1);
    warrant.name =
        stock.name + kIssuers[(number + number / 12) % kIssuers.size()] + kind + Format("%02d", number / 50 + 1);
    warrant.listedFrom = listing_.Day() - (listing_.Day() + number * 7) % kLife;
    warrant.expiry = warrant.listedFrom + kLife - 1;
    const int price = GetClose(underlying, warrant.listedFrom - 1);
    const double away = isCertificate ? (isCall ? 0.75 : 1.25) : Between(Mix(chance), 0.85, 1.2);
    warrant.strike = Ladder::Of(stock.ladder).Round(price * away);
    warrant.ratio = std::max(std::round(1500.0 / price * 100) / 100, 0.01);
    listing_.Add(std::move(warrant));
}

struct Model::OptionKind {
    const char* product;
    const char* name;
    int step; // between the strikes
    int reach;
};

// All strikes that end on one day.
void Model::AddSeries(const OptionKind& kind, int expiry, int week, int dayVolume)
{
    constexpr int kLife = 63, kWeeklyLife = 10; // trading days
    const int index = listing_.Find(CString(kind.product) + "00.TF"), round = 10 * kind.step;
    const int middle = (GetClose(index, listing_.Day() - 1) / 100 + round / 2) / round * round;
    const int date = TradingDayDate(expiry), month = date / 100 % 100;
    const CString product = week > 0 ? Format("TX%d", week) : CString(kind.product);
    const CString term = week > 0 ? Format("%02dW%d", month, week) : Format("%02d", month);
    for (int strike = middle - kind.reach; strike <= middle + kind.reach; strike += kind.step) {
        for (const bool isCall : {true, false}) {
            const char letter = static_cast<char>((isCall ? 'A' : 'M') + month - 1);
            const int away = std::abs(strike - middle);
            listing_.Add(
                {.id = Format("%s%05d%s%d.TF", product, strike, std::string(1, letter), date / 10000 % 10),
                 .name = Format("%s%s%s%d", kind.name, term, isCall ? "买" : "卖", strike),
                 .exchange = kExchTF,
                 .type = kTypeOption,
                 .origin = Origin::Option,
                 .hours = HoursKind::Futures,
                 .ladder = LadderKind::Option,
                 .dayVolume = 20 + static_cast<int>(1.0 * dayVolume * (kind.reach + kind.step - away) / kind.reach),
                 .underlying = index,
                 .product = kind.product,
                 .strike = strike * 100,
                 .isCall = isCall,
                 .listedFrom = expiry - (week > 0 ? kWeeklyLife : kLife),
                 .expiry = expiry,
                 .week = week});
        }
    }
}

// Three months of each product, and the next two Wednesdays that end no month.
void Model::AddIndexOptions()
{
    constexpr int kMonths = 3, kWeeks = 2, kWednesday = 3, kMonthly = 3;
    constexpr OptionKind kKinds[] = {{"TXO", "台指", 100, 2000}, {"TEO", "电子", 10, 100}};
    for (const OptionKind& kind : kKinds) {
        for (int month = 1; month <= kMonths; ++month)
            AddSeries(kind, ExpiryOf(month, listing_.Day()), 0, (kind.step == 100 ? 12'000 : 600) / month / month);
    }
    int date = TradingDayDate(listing_.Day());
    for (int found = 0; found < kWeeks; date = AddDays(date, 1)) {
        const int week = (date % 100 + 6) / 7;
        if (Weekday(date) != kWednesday || week == kMonthly) continue;
        AddSeries(kKinds[0], ToTradingDay(date) + (IsTradingDay(date) ? 0 : 1), week, 9'000 / (found + 1));
        ++found;
    }
}
} // namespace house
