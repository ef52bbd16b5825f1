/*
 * Turns the day's list of bill trades into minutes with amount, average rate and running total.
 * CDealChanges first collects corrections and cancellations by deal number. SumDeals then walks
 * the list again, drops what CDealFilter or a cancellation excludes and takes corrected figures
 * where there are some. ParseDealChoices reads the customer's choices from text, and
 * CDealFilter::Apply turns them into limits and switches.
 */
#include "tick/bills/BillDeals.h"

#include "RvProxy/Ticks.h"
#include "kyStock/StockKey.h"
#include "kyStock/ValidValues.h"

namespace
{
int Read(const CStockKey& key, int entry, int field) { return key.GetTickField(tick::Trades, entry, field); }

// What is neither a correction nor a cancellation is a deal.
DealStatus ReadState(const CStockKey& key, int entry)
{
    const int state = Read(key, entry, field::DealState);
    return state == 1 || state == 2 ? DealStatus{state} : DealStatus::Made;
}

std::vector<int> ReadNumbers(const CString& list)
{
    std::vector<int> numbers;
    for (const CString& number : Split(list, ","))
        if (!number.empty()) numbers.push_back(ToInt(number));
    return numbers;
}

// Numbers count from 1 and those outside the array are passed over: 1, 3 and 9 for four places
// switch on the first and third. An empty list switches everything off.
template <std::size_t count>
void Choose(std::array<bool, count>& all, const std::vector<int>& numbers)
{
    all.fill(false);
    for (const int number : numbers)
        if (number >= 1 && number <= std::ssize(all)) all[number - 1] = true;
}
} // namespace

CDealChanges::CDealChanges(const CStockKey& key)
{
    for (int entry = 0; entry < key.GetTickCurrentIndex(tick::Trades); ++entry) {
        const DealStatus state = ReadState(key, entry);
        if (state == DealStatus::Made) continue;
        Change& change = changes_[Read(key, entry, field::DealNumber)];
        // A later correction replaces an earlier one, but a cancellation is final: a correction
        // after it changes nothing.
        if (change.state != DealStatus::Cancelled) change = {state, entry};
    }
}

const CDealChanges::Change* CDealChanges::Find(int dealNumber) const
{
    const auto found = changes_.find(dealNumber);
    return found != changes_.end() ? &found->second : nullptr;
}

// --- The customer's choices

std::optional<DealChoices> ParseDealChoices(const CString& text)
{
    std::vector<CString> lists = Split(text, "-");
    // Empty parts go, so extra dashes do no harm, but a list left empty is missing from the three
    // and the whole text is refused.
    std::erase(lists, CString());
    if (lists.size() != 3) return std::nullopt;
    return DealChoices{ReadNumbers(lists[0]), ReadNumbers(lists[1]), ReadNumbers(lists[2])};
}

void CDealFilter::Apply(const DealChoices& choices)
{
    // The second number is the shortest term and the third the longest: 0,30,90 lets 30 to 90 days
    // through. A missing number leaves its side open.
    const std::vector<int>& term = choices.term;
    minDays_ = term.size() > 1 ? term[1] : kUnlimited;
    maxDays_ = term.size() > 2 ? term[2] : kUnlimited;
    Choose(bills_, choices.bills);
    Choose(kinds_, choices.kinds);
}

bool CDealFilter::IsTenorInRange(int days) const
{
    // minDays_ is compared even when unlimited, so kUnlimited has to lie below every real term.
    return days >= minDays_ && (maxDays_ == kUnlimited || days <= maxDays_);
}

// --- The day

DealDay SumDeals(const CStockKey& key, const CDealFilter& filter)
{
    // Collected over the whole list beforehand, because a change may stand after the deal it
    // concerns.
    const CDealChanges changes(key);
    DealDay day;
    double worth = 0; // of the running minute: rates times amounts
    for (int entry = 0; entry < key.GetTickCurrentIndex(tick::Trades); ++entry) {
        const int number = Read(key, entry, field::DealNumber);
        if (ReadState(key, entry) != DealStatus::Made || number <= 0) continue;
        // The filter looks at the original entry, not its correction. Kinds count from 1 in the
        // data and from 0 in the filter.
        if (!filter.IsTenorInRange(Read(key, entry, field::Tenor)) ||
            !filter.IsUnderlyingShown(Read(key, entry, field::BillKind) - 1) ||
            !filter.IsCategoryShown(Read(key, entry, field::DealKind) - 1))
            continue;
        const CDealChanges::Change* const change = changes.Find(number);
        if (change && change->state == DealStatus::Cancelled) continue;

        // A correction supplies amount and rate, while the time stays that of the original, so the
        // deal keeps its minute.
        const int source = change ? change->entry : entry;
        const int time = Read(key, entry, field::Time);
        const int amount = Read(key, source, field::Volume), rate = Read(key, source, field::Price);
        if (!IsValidSeconds(time) || amount <= 0 || rate <= 0) continue;

        // Rates here are above 0, so an open of 0 means that no deal has counted yet. The low must
        // start with it, or it would stay 0.
        if (day.open == 0) day.open = day.low = rate;
        day.high = std::max(day.high, rate);
        day.low = std::min(day.low, rate);
        // Seconds cut to the full minute: 34265 becomes 34260. Only the last minute is compared,
        // so the entries are expected in order of time.
        const int begin = time / 60 * 60;
        if (day.minutes.empty() || day.minutes.back().time != begin) {
            day.minutes.push_back({.time = begin, .total = day.minutes.empty() ? 0 : day.minutes.back().total});
            worth = 0;
        }
        DealMinute& minute = day.minutes.back();
        // The rate is weighted by amount and cut to a whole number: 100 at 150 and 300 at 158 give
        // 62400 / 400 = 156. The amount is raised before the division, so the divisor includes
        // this deal and is above 0.
        worth += double(rate) * amount;
        minute.amount += amount;
        minute.rate = static_cast<int>(worth / minute.amount);
        minute.total += amount;
    }
    return day;
}
