// Warrants and options: their strikes lie around the prices of the day on which they are listed.
#include "market/Model.h"

#include "clock/Calendar.h"
#include "market/Random.h"

#include "RvProxy/RvTypes.h"
#include "core/Time.h"

#include <cmath>

namespace house
{
void Model::AddWarrants()
{
    constexpr int kWarrants = 500;
    constexpr int kLife = 120; // trading days
    constexpr std::array kIssuers = {"晟岳", "和昀", "嶺盛", "凱澄"};

    std::vector<int> busy;
    for (int i = 0; i < static_cast<int>(listing_.All().size()); ++i) {
        const Security& stock = listing_[i];
        if (stock.type == kTypeStock && stock.subType == 0 && stock.dayVolume > 2500 && !stock.haltedFrom)
            busy.push_back(i);
    }
    for (int i = 0; i < kWarrants; ++i) {
        const std::uint64_t chance = Mix(seed_, static_cast<std::uint64_t>(i) + 200'000);
        const int underlying = busy[static_cast<std::size_t>(i) % busy.size()];
        const Security& stock = listing_[underlying];
        const bool isCall = i % 5 != 4;
        Security warrant{.exchange = kExchTW,
                         .type = kTypeStock,
                         .subType = 2,
                         .origin = Origin::Option,
                         .ladder = LadderKind::TaiwanWarrant,
                         .dayVolume = static_cast<int>(Between(chance, 5, 900)),
                         .underlying = underlying,
                         .isCall = isCall};
        warrant.id = Format(isCall ? "03%04d.TW" : "03%03dP.TW", i + 1);
        warrant.name = stock.name + kIssuers[i % kIssuers.size()] + (isCall ? "購" : "售") + Format("%02d", i / 50 + 1);
        warrant.listedFrom = listing_.Day() - (listing_.Day() + i * 7) % kLife;
        warrant.expiry = warrant.listedFrom + kLife - 1;
        const int price = GetClose(underlying, warrant.listedFrom - 1);
        warrant.strike = Ladder::Of(stock.ladder).Round(price * Between(Mix(chance), 0.85, 1.2));
        warrant.ratio = std::max(std::round(1500.0 / price * 100) / 100, 0.01);
        listing_.Add(std::move(warrant));
    }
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
                 .name = Format("%s%s%s%d", kind.name, term, isCall ? "買" : "賣", strike),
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
    constexpr OptionKind kKinds[] = {{"TXO", "臺指", 100, 2000}, {"TEO", "電子", 10, 100}};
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
