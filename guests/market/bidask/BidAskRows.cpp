/*
 * Reads the cumulated tick series of the chosen categories and condenses them into rows, one for a
 * period. Begin sets the choice and drops what was read. Each Follow then reads only the entries
 * from told_ on: ReadEntry adds up the categories, and Merge either opens a row or replaces the
 * newest one.
 */
#include "market/bidask/BidAskRows.h"

#include "kyStock/StockKey.h"
#include "market/bidask/BidAskModeData.h"

#include <algorithm>

namespace
{
constexpr int kKinds[] = {tick::OrdersAll,
                          tick::OrdersStocks,
                          tick::OrdersCalls,
                          tick::OrdersPuts,
                          tick::OrdersFunds,
                          tick::OrdersBoard,
                          tick::OrdersBoard};

struct Source {
    int field;
    int atLimit; // 0: there is no such part
};
constexpr Source kLots[] = {{field::BidOrderVolume, field::LimitBidVolume},
                            {field::AskOrderVolume, field::LimitAskVolume},
                            {field::TradedVolume, 0}};
constexpr Source kOrders[] = {
    {field::BidOrders, field::LimitBids}, {field::AskOrders, field::LimitAsks}, {field::TradeCount, 0}};

void Add(std::int64_t& sum, std::int64_t value)
{
    // kNoCount means nothing told yet, so the first value replaces it: 5 and 7 after it give 12,
    // not 11.
    if (value != kNoCount) sum = sum == kNoCount ? value : sum + value;
}
} // namespace

std::int64_t GetPeriodValue(const BidAskRow* before, const BidAskRow& row,
                            std::array<std::int64_t, 3> BidAskRow::*values, int side)
{
    const std::int64_t now = (row.*values)[static_cast<std::size_t>(side)];
    const std::int64_t then = before ? (before->*values)[static_cast<std::size_t>(side)] : kNoCount;
    return now == kNoCount || then == kNoCount ? now : now - then;
}

std::vector<int> CBidAskRows::GetCategories(int dataType)
{
    if (dataType == 0) return {0};
    std::vector<int> categories;
    // The last digit is the last category: 100100 gives {4, 1}. Digits other than 0 all count the
    // same.
    for (int category = CBidAskModeData::kCategories; category > 0; --category, dataType /= 10) {
        if (dataType % 10 != 0) categories.push_back(category);
    }
    return categories;
}

int CBidAskRows::GetTickKind(int category) { return kKinds[category]; }

bool CBidAskRows::Choice::HasCategory(int category) const { return std::ranges::count(categories, category) > 0; }

void CBidAskRows::Begin(Choice choice)
{
    choice_ = std::move(choice);
    rows_.clear();
    told_ = 0;
    usesOrders_ = false;
}

std::vector<int> CBidAskRows::GetSeries() const
{
    std::vector<int> series{tick::Orders};
    for (const int category : choice_.categories)
        series.push_back(GetTickKind(category));
    return series;
}

int CBidAskRows::CountEntries(const CStockKey& key) const
{
    int count = std::numeric_limits<int>::max();
    // ReadEntry takes the same index from each series, so the shortest one sets the limit: with 6
    // and 4 entries, 4 can be read.
    for (const int category : choice_.categories)
        count = std::min(count, key.GetTickCurrentIndex(GetTickKind(category)));
    return choice_.categories.empty() ? 0 : count;
}

bool CBidAskRows::Follow(const CStockKey& key)
{
    int count = CountEntries(key);
    const bool usesOrders = count < 1 && choice_.HasCategory(0);
    if (usesOrders) count = key.GetTickCurrentIndex(tick::Orders);
    // std::exchange comes first, so usesOrders_ is up to date for ReadEntry even if the other test
    // is skipped. Another source or fewer entries than already read mean that the rows must be
    // built from the first entry again.
    const bool beginsAnew = std::exchange(usesOrders_, usesOrders) != usesOrders || count < told_;
    if (beginsAnew) {
        rows_.clear();
        told_ = 0;
    }
    const int before = told_;
    for (; told_ < count; ++told_) {
        const BidAskRow row = ReadEntry(key, told_);
        if (row.time > 0) Merge(row);
    }
    return beginsAnew || told_ != before;
}

BidAskRow CBidAskRows::ReadEntry(const CStockKey& key, int entry) const
{
    const int first = usesOrders_ ? tick::Orders : GetTickKind(choice_.categories.front());
    BidAskRow row{.time = key.GetTickField(first, entry, field::Time)};
    const auto add = [&](int kind, const Source& source, std::int64_t& sum) {
        const int value = key.GetTickField(kind, entry, source.field);
        if (value == kNoInt) return;
        const int atLimit = source.atLimit && !choice_.withLimits ? key.GetTickField(kind, entry, source.atLimit) : 0;
        // In 64 bits, since categories add up beyond an int. Without the limit orders, 2000000000
        // less 10 adds 1999999990.
        Add(sum, std::max<std::int64_t>(std::int64_t{value} - std::max(atLimit, 0), 0));
    };
    const auto addAll = [&](int kind) {
        for (std::size_t side = 0; side < row.lots.size(); ++side) {
            add(kind, kLots[side], row.lots[side]);
            add(kind, kOrders[side], row.orders[side]);
        }
    };
    if (usesOrders_) addAll(tick::Orders);
    for (const int category : choice_.categories) {
        if (!usesOrders_) addAll(GetTickKind(category));
    }
    return row;
}

// A row holds the newest entry of its period, which ends with the entry on the full minute.
bool CBidAskRows::BeginsRow(int time) const
{
    if (rows_.empty()) return true;
    const int before = rows_.back().time;
    if (choice_.frequency == CBidAskModeData::kEachEntry) return time != before;
    const int period = choice_.frequency == CBidAskModeData::kFiveMinutes ? 300 : 60;
    // With 300 seconds, 9:00:00 ends its row, so 9:00:05 opens the next; 9:00:10 and 9:05:00
    // replace it, and 9:05:05 opens another. An earlier time opens a row too, an equal one does
    // not.
    return time < before || (time > before && before % period == 0);
}

void CBidAskRows::Merge(const BidAskRow& row)
{
    // Replacing loses nothing, as each entry holds all of the day so far.
    if (BeginsRow(row.time)) rows_.push_back(row);
    else rows_.back() = row;
}
