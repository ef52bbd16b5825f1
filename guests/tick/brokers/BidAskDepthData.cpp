/*
 * Turns a flat row of numbers into the levels of a bid and an ask side, each level with its queue.
 * Load collects the row from a key's ticks; Parse empties the old levels and picks one of two
 * layouts by the kind. Both layouts consume the row through one Reader, so the order of the reads
 * is the format itself. After a failure nothing half read remains.
 */
#include "tick/brokers/BidAskDepthData.h"

#include "kyStock/StockKey.h"

#include <algorithm>

namespace
{
constexpr int kDetailedLevels = 5;
constexpr int kMostLevels = 1000; // more is no book, but damage
} // namespace

// A cursor over the row. With nothing left a single Take gives kNoInt, and Take(count) gives what
// remains.
class CBidAskDepthData::Reader
{
public:
    explicit Reader(std::span<const int> values) : rest_(values) {}

    int GetLeft() const { return static_cast<int>(rest_.size()); }
    int Take() { return rest_.empty() ? kNoInt : Take(1).front(); }
    int TakeCount() { return std::max(Take(), 0); }

    // As many of them as there are.
    std::vector<int> Take(int count)
    {
        // count must not be negative, as first() would see a huge size. Callers pass constants or
        // counts raised to 0.
        const auto taken = rest_.first(std::min(count, GetLeft()));
        rest_ = rest_.subspan(taken.size());
        return {taken.begin(), taken.end()};
    }

private:
    std::span<const int> rest_;
};

bool CBidAskDepthData::Load(const CStockKey& key, int kind)
{
    std::vector<int> values;
    // For another exchange the loop never starts, and Parse refuses the empty row.
    for (int entry = 0; key.GetExchID() == kExchHK && entry < key.GetTickCurrentIndex(kind); ++entry)
        values.push_back(key.GetTickField(kind, entry, field::Price));
    return Parse(key, kind, values);
}

bool CBidAskDepthData::Parse(const CStockAttr& symbol, int kind, std::span<const int> values)
{
    Clear();
    Reader reader(values);
    if (!values.empty() && (kind == tick::Brokers ? ParseWithPrices(reader) : ParseByLadder(symbol, reader)))
        return true;
    Clear();
    return false;
}

// Levels of each side; price, number and queue length of each level; the queues; five further values for each side.
bool CBidAskDepthData::ParseWithPrices(Reader& values)
{
    // Initializers in braces run from left to right, so the bids' count is read first. Price
    // before number below rests on the same rule.
    const std::array counts = {values.TakeCount(), values.TakeCount()};
    std::vector<int> lengths;
    for (const Side side : {Bid, Ask}) {
        for (int level = 0; level < counts[side] && values.GetLeft() >= 3; ++level) {
            levels_[side].push_back({.price = values.Take(), .number = values.Take()});
            lengths.push_back(values.TakeCount());
        }
    }
    // Each level pushed one length, bids first, so this walks in step with the levels and cannot
    // pass the end.
    auto length = lengths.begin();
    for (auto& levels : levels_) {
        for (CBidAskDepthLevel& level : levels) {
            // A queue said to have 3 entries with only 2 numbers left means the row is cut off.
            if (*length > values.GetLeft()) return false;
            level.queue = values.Take(*length++);
        }
    }
    for (auto& levels : levels_) {
        // All five are taken even when a side has 3 levels; otherwise the asks would start with
        // the bids' last two.
        const std::vector<int> extras = values.Take(kDetailedLevels);
        for (std::size_t level = 0; level < std::min(extras.size(), levels.size()); ++level)
            levels[level].extra = extras[level];
    }
    return true;
}

// A head; levels of each side; their best prices, from which the others follow step by step; number and orders of the
// first five levels; the length of each queue; the queues.
bool CBidAskDepthData::ParseByLadder(const CStockAttr& symbol, Reader& values)
{
    values.Take();
    const std::array counts = {values.TakeCount(), values.TakeCount()};
    if (std::ranges::max(counts) > kMostLevels) return false;
    for (const Side side : {Bid, Ask}) {
        int price = counts[side] > 0 ? values.Take() : kNoInt;
        for (int level = 0; level < counts[side]; ++level) {
            levels_[side].push_back({.price = price});
            // Bids step down and asks up: from a best bid of 100, with price steps of 5, come 100,
            // 95 and 90. Once no price is known, the levels that follow have none either.
            if (price != kNoInt) price = side == Bid ? symbol.FindLowerPrice(price) : symbol.FindUpperPrice(price);
        }
    }
    for (auto& levels : levels_) {
        for (CBidAskDepthLevel& level :
             std::span(levels).first(std::min<std::size_t>(levels.size(), kDetailedLevels))) {
            level.number = values.Take();
            level.extra = values.TakeCount();
        }
    }
    // The lengths of both sides stand together before the first queue: 2 bids and 3 asks take five
    // numbers here.
    const std::vector<int> lengths = values.Take(counts[Bid] + counts[Ask]);
    auto length = lengths.begin();
    for (auto& levels : levels_) {
        for (CBidAskDepthLevel& level : levels) {
            if (length != lengths.end()) level.queue = values.Take(std::max(*length++, 0));
        }
    }
    return true;
}

const CBidAskDepthLevel& CBidAskDepthData::GetLevel(int level, Side side) const
{
    // Static, because a reference to it is returned.
    static const CBidAskDepthLevel none;
    return level >= 0 && level < std::ssize(levels_[side]) ? levels_[side][level] : none;
}

int CBidAskDepthData::GetQueueCount(int level, Side side) const
{
    return static_cast<int>(GetLevel(level, side).queue.size());
}

int CBidAskDepthData::GetQueueEntry(int level, Side side, int index) const
{
    return index >= 0 && index < GetQueueCount(level, side) ? GetLevel(level, side).queue[index] : kNoInt;
}

CString FormatBrokerNumber(int broker) { return Format("%04d", broker); }

// A firm has all numbers from its first to its last.
CString FindBrokerName(const DataTable& brokers, const CString& number)
{
    // Texts compare like numbers only at equal width: "0012" sorts before "0100", but "12" after
    // it. Where the last number is empty or smaller than the first, max lets the row stand for its
    // first number alone.
    const auto row = std::ranges::find_if(brokers.rows, [&number](const DataRow& each) {
        return each.texts.size() > 2 && each.texts[0] <= number && number <= std::max(each.texts[0], each.texts[1]);
    });
    return row == brokers.rows.end() ? CString() : row->texts[2];
}
