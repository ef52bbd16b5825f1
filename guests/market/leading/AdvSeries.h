// The values that the leading indicators draw: the day of an index, and the newest values ahead of it.
#pragma once

#include "core/Missing.h"
#include "market/leading/AdvChoices.h"

#include <vector>

class CStockKey;

struct AdvPoint {
    int time = 0; // seconds since midnight
    double value = kNoReal;
    friend bool operator==(const AdvPoint&, const AdvPoint&) = default;
};
using AdvLine = std::vector<AdvPoint>;

struct AdvSeries {
    std::array<AdvLine, 2> lines;
    AdvLine volumes; // in hundred millions
};
AdvSeries LoadAdvSeries(const CStockKey& key, const AdvChoice& choice);

// The values of one moment; a second one is that of the second line, or the volume.
struct AdvRecord {
    int time = 0;
    std::array<double, 2> values{kNoReal, kNoReal};
    friend bool operator==(const AdvRecord&, const AdvRecord&) = default;
};
// The newest one of the index, at most as late as that time; of the indicator, whose series hold but one.
AdvRecord ReadNewestOfIndex(const CStockKey& index, const AdvChoice& choice, int until);
AdvRecord ReadIndicator(const CStockKey& indicator, const AdvChoice& choice);

// What the indicator told since the newest entry of the index, which stands first. All panes with the same choice
// share it, so one that opens shows at once what the others know.
class CAdvHistory
{
public:
    static CAdvHistory& Of(int choice);

    const std::vector<AdvRecord>& GetRecords() const { return records_; }
    void BeginDay(int date);                                    // forgets those of another one
    void Append(const AdvRecord& record, int date, int window); // one of the same time is replaced
    void Seed(const CStockKey& index, const AdvChoice& choice); // begins with the index's minute
    void Reset() { records_.clear(); }

private:
    void DropOldest(std::size_t count)
    {
        records_.erase(records_.begin(), records_.begin() + static_cast<std::ptrdiff_t>(count));
    }

    std::vector<AdvRecord> records_;
    int date_ = 0;
};
