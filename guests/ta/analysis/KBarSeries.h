// The bars of one symbol in one period: its history, and today as it is traded.
#pragma once

#include "formulas/Formula.h"

#include <optional>

class CStockKey;

class CKBarSeries
{
public:
    static constexpr int kBlanks = 32;

    // With what is at hand. The key must want its trades.
    void Load(const CStockKey& key, int frequency);
    // Takes in what was traded since. Answers with the first bar that changed or is new; none when nothing did.
    std::optional<int> Update(const CStockKey& key);

    void Clear();
    void Truncate(int count);
    void Append(const CKBar& bar);

    int GetCount() const { return count_; }
    KBars GetBars() const { return KBars(places_).first(count_); }
    KBars GetPlaces() const { return places_; } // with blank ones behind the bars, for lines that run ahead
    int GetFirstOfToday() const { return firstOfToday_; }

    // The bar in which that moment lies, or the next one where nothing was traded; the count when all are earlier.
    int Find(int date, int time) const;

private:
    std::optional<int> UpdateDay(const CStockKey& key);
    std::optional<int> TakeTrades(const CStockKey& key);
    int GetDateOfTrade(const CStockKey& key, int time) const;

    std::vector<CKBar> places_;
    int count_ = 0;
    int frequency_ = 0;
    int historyEnd_ = 0; // its last trading day
    int dayBefore_ = 0;  // the market's; 0 when only the history tells it
    int firstOfToday_ = 0;
    std::optional<CKBar> begun_; // the days before today of a week or a longer period
    int takenTrades_ = 0;
};

// The market was asked for the bars of its earlier days, and has not answered yet.
bool IsHistoryComing(const CStockKey& key, int frequency);
// The end of the bar to which a trade at that second of the day belongs, as hhmmss.
int GetBarEnd(const CStockKey& key, int frequency, int second);
// Puts times (hhmmss) of a trading day in order: one with a night session begins in the afternoon before.
int GetDayOrder(const CStockKey& key, int time);
