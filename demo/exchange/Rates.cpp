/*
 * Builds the listing's entries for currencies, bills and indices. Three constant tables hold what
 * differs from symbol to symbol, and ListRates turns each row into a Security, adding what its
 * table has in common, such as the type or the price ladder. One shared step then sets what holds
 * for all three tables before the entry is stored. The result keeps the order of the tables:
 * currencies, bills, indices.
 */
#include "exchange/Rates.h"

#include "RvProxy/RvTypes.h"

namespace house
{
namespace
{
// By one dollar of America, or the other way round as the market is used to.
struct Currency {
    const char* id;
    const char* name;
    int subType;
    // In ten-thousandths: 32'5000 reads as 32.5000 and 7300 as 0.7300.
    int firstPrice;
    double volatility;
};
constexpr Currency kCurrencies[] = {
    {"TWD.FX", "新台币", 1, 32'5000, 0.002},
    {"EUR.FX", "欧元", 0, 1'1000, 0.004},
    {"JPY.FX", "日圆", 0, 118'0000, 0.005},
    {"HKD.FX", "港元", 0, 7'7800, 0.0005},
    {"CNY.FX", "人民币", 0, 6'5000, 0.0015},
    {"GBP.FX", "英镑", 0, 1'4300, 0.005},
    {"AUD.FX", "澳元", 0, 7300, 0.005},
    {"CAD.FX", "加拿大元", 0, 1'3800, 0.004},
    {"CHF.FX", "瑞士法郎", 0, 9900, 0.004},
    {"SGD.FX", "新加坡元", 0, 1'4100, 0.002},
};

// Prices are shares of a hundred percent: 0.012000 is a rate of 1.2 percent.
struct Bill {
    const char* id;
    const char* name;
    int type;
    // In millionths: 1'1200 is 0.011200, a rate of 1.12 percent.
    int firstPrice;
    int dayVolume; // in units of ten million
};
constexpr double kBillVolatility = 0.0015; // so little that the longer terms cost more nearly every day
constexpr Bill kBills[] = {
    {"SIRQ.TW", "票券成交利率", kTypeShortBill, 1'1200, 3000},
    {"RIT01.TW", "一个月期票券利率", kTypeBill, 1'1000, 600},
    {"RIT03.TW", "三个月期票券利率", kTypeBill, 1'2000, 500},
    {"RIT06.TW", "六个月期票券利率", kTypeBill, 1'3000, 300},
    {"RIT09.TW", "九个月期票券利率", kTypeBill, 1'3500, 200},
    {"RIT12.TW", "一年期票券利率", kTypeBill, 1'4000, 200},
};

struct Index {
    const char* id;
    const char* name;
    int exchange;
    int subType;
    HoursKind hours;
    // In hundredths: 3'200'00 reads as 3200.00 points.
    int firstPrice;
    double volatility;
    int dayVolume; // of a stock market: its turnover, in units of 10,000
};
constexpr Index kIndices[] = {
    {"TPFI.TW", "台湾公债指数", kExchTW, 6, HoursKind::Taiwan, 11'200, 0.001, 0},
    {"000001.SH", "上海综合指数", kExchSH, 1, HoursKind::China, 3'200'00, 0.01, 40'000'000},
    {"399001.SZ", "深圳成分指数", kExchSZ, 1, HoursKind::China, 10'500'00, 0.012, 45'000'000},
    {"399106.SZ", "深圳综合指数", kExchSZ, 1, HoursKind::China, 1'900'00, 0.012, 45'000'000},
};
} // namespace

std::vector<Security> ListRates()
{
    std::vector<Security> rates;
    const auto add = [&rates](Security rate) {
        // Set here and not in the rows, so that an entry of any table is tied to no market: a beta
        // of 0 and a blank board.
        rate.beta = 0;
        rate.board = ' ';
        rates.push_back(std::move(rate));
    };
    for (const Currency& currency : kCurrencies) {
        // Named fields must follow the order in which Security declares them. Those left out, such
        // as dayVolume here, keep their defaults.
        add({.id = currency.id,
             .name = currency.name,
             .exchange = kExchFX,
             .type = kTypeForex,
             .subType = currency.subType,
             .hours = HoursKind::Forex,
             .ladder = LadderKind::Rate,
             .firstPrice = currency.firstPrice,
             .volatility = currency.volatility});
    }
    for (const Bill& bill : kBills) {
        // No hours are given, so bills keep the default ones of Security, and all of them share
        // one volatility.
        add({.id = bill.id,
             .name = bill.name,
             .exchange = kExchTW,
             .type = bill.type,
             .ladder = LadderKind::Bill,
             .dayVolume = bill.dayVolume,
             .firstPrice = bill.firstPrice,
             .volatility = kBillVolatility});
    }
    for (const Index& index : kIndices) {
        add({.id = index.id,
             .name = index.name,
             .exchange = index.exchange,
             .type = kTypeIndex,
             .subType = index.subType,
             .hours = index.hours,
             .ladder = LadderKind::Free,
             .dayVolume = index.dayVolume,
             .firstPrice = index.firstPrice,
             .volatility = index.volatility});
    }
    return rates;
}
} // namespace house
