// The kinds of lists of the day's fills.
#include "LmProxy2/Queries.h"
#include "resources/texts/Accounts.h"
#include "resources/texts/Reports.h"
#include "trade/accounts/AccountQueryView.h"
#include "trade/views/QueryColumns.h"

#include <ranges>

namespace
{
using Row = const COrder&;

// The sums stand in the row's holding, where each way to hold a stock has its purchases and sales; those of sales
// before their purchases are the odd lots'. The averages are the two prices of its fills.
using Sums = LMP_HOLDING_RECORD;

QueryCell Number(int number) { return {number != 0 ? COrderUtil::ConvertNumber(number) : CString(), number}; }
QueryCell Average(double price)
{
    constexpr int kDecimals = 2;
    return {price > 0 ? Format("%.2f", CTradeUtility::Rounding(price, kDecimals)) : CString(), price};
}

template <LmHeld Sums::*way, int LmHeld::*side>
constexpr QueryColumn Sum(TextId title, TextId group)
{
    return {.title = title,
            .read = [](Row row) { return Number(row.Holding.*way.*side); },
            .isNumber = true,
            .group = group};
}

int CountBought(const Sums& sums) { return sums.Cash.bought + sums.Margin.bought + sums.Short.bought; }
int CountSold(const Sums& sums) { return sums.Cash.sold + sums.Margin.sold + sums.Short.sold + sums.OddLot.sold; }

// clang-format off
constexpr QueryColumn kColumns[] = {
    {.title = text::PositionProduct, .read = querycolumn::kProduct.read},
    Sum<&Sums::Cash, &LmHeld::bought>(text::Buy, text::FillsCash),
    Sum<&Sums::Cash, &LmHeld::sold>(text::Sell, text::FillsCash),
    Sum<&Sums::OddLot, &LmHeld::sold>(text::FillsSoldFirst, text::FillsCash),
    Sum<&Sums::Margin, &LmHeld::bought>(text::Buy, text::FillsMargin),
    Sum<&Sums::Margin, &LmHeld::sold>(text::Sell, text::FillsMargin),
    Sum<&Sums::Short, &LmHeld::bought>(text::Buy, text::FillsShort),
    Sum<&Sums::Short, &LmHeld::sold>(text::Sell, text::FillsShort),
    {.title = text::Buy, .read = [](Row row) { return Number(CountBought(row.Holding)); }, .isNumber = true, .group = text::FillsTotal},
    {.title = text::Sell, .read = [](Row row) { return Number(CountSold(row.Holding)); }, .isNumber = true, .group = text::FillsTotal},
    {.title = text::Buy, .read = [](Row row) { return Average(row.MatchAvgPrice); }, .isNumber = true, .group = text::FillsAverage},
    {.title = text::Sell, .read = [](Row row) { return Average(row.MatchPrice2); }, .isNumber = true, .group = text::FillsAverage},
};
// clang-format on

RequestPtr Ask(ITSObject& object, AccountKind market, int, int) { return LmpRequest_QueryMatch(object, market); }

LmHeld& FindWay(Sums& sums, Lm_OT credit)
{
    if (IsMargin(credit)) return sums.Margin;
    if (IsShort(credit)) return sums.Short;
    return credit == Lm_OT::SellFirst ? sums.OddLot : sums.Cash;
}

void Add(COrder& sum, Row fill, int volume)
{
    const bool isPurchase = fill.BS == Lm_BS::Buy;
    const int before = isPurchase ? CountBought(sum.Holding) : CountSold(sum.Holding);
    double& average = isPurchase ? sum.MatchAvgPrice : sum.MatchPrice2;
    average = (average * before + fill.Price * volume) / (before + volume);
    LmHeld& way = FindWay(sum.Holding, fill.OT);
    (isPurchase ? way.bought : way.sold) += volume;
}

// A row for each product, or else for each fill. Emerging stocks and odd lots are counted in shares.
template <bool isWanted(Lm_TT), bool isSummed = true>
std::vector<COrder> Read(const ResultPtr& result, Row blank)
{
    std::map<std::pair<CString, int>, COrder> sums;
    for (const LMP_QUERYMATCH_RECORD& record : LmpResult_QueryMatch(result)) {
        COrder fill = blank;
        fill.ImportMatchResData(record);
        const int volume = fill.FillVol / (IsInLots(fill.TT) ? fill.GetVolUnit() : 1);
        if (!isWanted(fill.TT) || volume <= 0) continue;
        const int place = isSummed ? 0 : static_cast<int>(sums.size());
        const auto [known, isNew] = sums.try_emplace({fill.ProdID, place}, fill);
        if (isNew) known->second.MatchAvgPrice = known->second.MatchPrice2 = 0;
        Add(known->second, fill, volume);
    }
    const auto rows = std::views::values(sums);
    return {rows.begin(), rows.end()};
}

constexpr bool IsEmerging(Lm_TT type) { return type == Lm_TT::Emerging; }
constexpr bool IsAny(Lm_TT) { return true; }

constexpr AccountQueryKind Make(TextId name, AccountKind market, std::vector<COrder> (*read)(const ResultPtr&, Row))
{
    return {name, {.className = "", .market = market, .ask = Ask, .read = read, .columns = kColumns}};
}

constexpr AccountQueryKind kKinds[] = {
    Make(text::BoardLotOrder, AccountKind::Securities, Read<IsInLots>),
    Make(text::FillsOddLot, AccountKind::Securities, Read<IsOddLot>),
    Make(text::EmergingOrder, AccountKind::Securities, Read<IsEmerging>),
    Make(text::OverseasOrder, AccountKind::HongKong, Read<IsAny, false>),
};
} // namespace

CModeViewQueryMatch::CModeViewQueryMatch() : CAccountQueryView(kKinds) {}
