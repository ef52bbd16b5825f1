/*
 * Answers requests for data sets, each with a table. GetDataSet finds the symbol's current day and
 * picks the function for the set; a set it does not know gives an empty table. The functions here
 * that read earlier days stop at the day before `today`. Prices are whole numbers until PriceText
 * writes them into a cell, and several symbols share one cell as a list of ids with commas between
 * them.
 */
#include "exchange/Symbols.h"

#include "clock/Calendar.h"
#include "exchange/Companies.h"
#include "exchange/DailyFigures.h"
#include "exchange/HongKong.h"
#include "exchange/Indices.h"
#include "exchange/Relatives.h"

#include "RvProxy/DataSets.h"

#include <cmath>

namespace house
{
namespace
{
CString Join(const Listing& listing, const std::vector<int>& places)
{
    CString ids;
    for (const int place : places)
        ids += (ids.empty() ? "" : ",") + listing[place].id;
    return ids;
}

DataTable ListMembers(const Listing& listing, const std::vector<int>& places)
{
    // Without places the table has no row at all, rather than one with an empty cell.
    if (places.empty()) return {};
    return {.rows = {{{Join(listing, places)}, 0}}};
}

CString PriceText(const Model& model, int security, int price)
{
    const int decimals = Ladder::Of(model.GetListing()[security].ladder).Decimals();
    // With two decimals the format becomes "%.2f", and 1234 is written as 12.34.
    return Format("%." + std::to_string(decimals) + "f", price * std::pow(10, -decimals));
}

// Two above and two below the middle of yesterday's prices.
DataTable FindLevels(const Model& model, int security, int today)
{
    // Looks back up to five days and uses the latest bar, in case the day before has none.
    const auto days = model.GetDays(security, today - 5, today - 1);
    if (days.empty()) return {};
    const Bar& last = days.back().bar;
    // Whole numbers, so the mean is cut off. High 110, low 100 and close 105 give a middle of 105
    // and a range of 10, hence 115, 110, 100 and 95, which `add` then rounds to prices of the
    // ladder.
    const int middle = (last.high + last.low + last.close) / 3, range = last.high - last.low;
    DataTable table;
    const auto add = [&](const char* code, int price) {
        price = Ladder::Of(model.GetListing()[security].ladder).Round(std::max(price, 1));
        table.rows.push_back({{code, PriceText(model, security, price)}, 0});
    };
    add("SR0018", middle + range);
    add("SR0019", 2 * middle - last.low);
    add("SR0020", 2 * middle - last.high);
    add("SR0021", middle - range);
    return table;
}

// The trading days of some months, "202612" or "202610,202612", the newest first.
DataTable ListHistoryDays(const CString& months, int today)
{
    const int from = std::atoi(months.c_str());
    const auto comma = months.find(',');
    // Without a comma the range is a single month. atoi stops at the comma, so `from` is right
    // either way.
    const int until = comma == CString::npos ? from : std::atoi(months.c_str() + comma + 1);
    CString days;
    // A date without its last two digits is its month: 20261214 becomes 202612. Going back in
    // time, the loop can end at the first day before `from`, while days after `until` are only
    // skipped.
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
    // GetDays runs from old to new, and the table starts with the newest close.
    std::ranges::reverse(table.rows);
    return table;
}

// What was traded at each price in the last ten days.
DataTable SumByPrice(const Model& model, int security, int today)
{
    constexpr int kDays = 10;
    std::map<int, double> volumes;
    for (const auto& tape : model.GetTapes(security, today - kDays, today - 1)) {
        std::vector<Trade> trades;
        // ListTrades has to add to the vector, since the trades are counted only after the last
        // slot.
        for (int slot = 0; slot < tape->hours->CountSlots(); ++slot)
            tape->ListTrades(slot, trades);
        for (const Trade& trade : trades)
            volumes[trade.price] += trade.volume;
    }
    const Security& stock = model.GetListing()[security];
    DataTable table{.date = TradingDayDate(today - 1)};
    for (const auto& [price, volume] : volumes) {
        if (volume > 0)
            table.rows.push_back({{PriceText(model, security, price), Format("%.0f", volume * VolumeUnitOf(stock))}});
    }
    return table;
}
} // namespace

DataTable GetDataSet(const Model& model, int security, int set, const CString& key)
{
    const Listing& listing = model.GetListing();
    const int today = GetToday(listing[security]);
    switch (set) {
    case dataset::PriceVolumes:
    case dataset::DatedPriceVolumes: return SumByPrice(model, security, today);
    case dataset::CreditRatings: return ListRatings(model, security, today);
    case dataset::Dividends: return ListDividends(model, security, today);
    case dataset::Levels: return FindLevels(model, security, today);
    case dataset::BasicAnalysis: return {.block = WriteBasicAnalysis(model, security)};
    case dataset::DailyRecords: return ListCloses(model, security, today);
    case dataset::HistoryDays: return ListHistoryDays(key, today);
    case dataset::Products: return ListProducts(listing, security);
    case dataset::RelatedFutures: return ListRelatedFutures(listing, security);
    case dataset::SectorMembers: {
        const std::vector<int> parts = ListSubIndustries(listing, listing[security]);
        // A sector divided into industries lists those, and one without them its own members.
        return ListMembers(listing, parts.empty() ? listing[security].members : parts);
    }
    case dataset::SubSectorMembers: return ListMembers(listing, listing[security].members);
    default: return {};
    }
}
} // namespace house
