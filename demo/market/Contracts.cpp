// Warrants and options: their strikes lie around the prices of the day on which they are listed.
#include "market/Model.h"

#include "clock/Calendar.h"
#include "market/Random.h"

#include "RvProxy/RvTypes.h"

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

void Model::AddIndexOptions()
{
    constexpr int kMonths = 3;
    constexpr int kLife = 63; // trading days
    constexpr int kReach = 2000;
    constexpr int kStep = 100;

    const int index = listing_.Find("TXO00.TF");
    const int middle = (GetClose(index, listing_.Day() - 1) / 100 + 500) / 1000 * 1000;
    for (int month = 1; month <= kMonths; ++month) {
        const int expiry = ExpiryOf(month, listing_.Day());
        const int date = TradingDayDate(expiry);
        for (int strike = middle - kReach; strike <= middle + kReach; strike += kStep) {
            for (const bool isCall : {true, false}) {
                const char letter = static_cast<char>((isCall ? 'A' : 'M') + date / 100 % 100 - 1);
                const int away = std::abs(strike - middle);
                listing_.Add({.id = Format("TXO%05d", strike) + letter + std::to_string(date / 10000 % 10) + ".TF",
                              .name = Format("臺指%02d%s%d", date / 100 % 100, isCall ? "買" : "賣", strike),
                              .exchange = kExchTF,
                              .type = kTypeOption,
                              .origin = Origin::Option,
                              .hours = HoursKind::Futures,
                              .ladder = LadderKind::Option,
                              .dayVolume = 20 + 12'000 / month / month * (kReach + 100 - away) / kReach,
                              .underlying = index,
                              .product = "TXO",
                              .strike = strike * 100,
                              .isCall = isCall,
                              .listedFrom = expiry - kLife,
                              .expiry = expiry});
            }
        }
    }
}
} // namespace house
