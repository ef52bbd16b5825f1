// An indicator's values through the day: one record for each entry of its series, and one for each trading minute.
// An update reads only what is new.
#pragma once

#include "chart/TimeAxis.h"
#include "core/Missing.h"
#include "tick/intraday/Indicators.h"

class CTickSource;
class RvNotify;

struct IndicatorRecord {
    int time = 0; // 0: there is nothing
    std::array<double, 3> lines = {kNoReal, kNoReal, kNoReal};
    friend bool operator==(const IndicatorRecord&, const IndicatorRecord&) = default;
};

class CRealTimeIndicator
{
public:
    CRealTimeIndicator(const Indicator& indicator, const CTickSource& source);

    void SubscribeIndicatorStreams() const;       // on the source's key, and on those that it is derived from
    bool Concerns(std::string_view symbol) const; // it reads that one beside its own
    void OnRvDataNotify(const RvNotify& notify);  // of one of these symbols
    void Restart();
    void Calculate();
    // Net buying may be that of another symbol, which opens earlier or closes later: the sessions make room for it.
    void FitSessionsToIndicator(std::vector<SessionHours>& sessions) const;

    const Indicator& GetIndicator() const { return indicator_; }
    std::span<const int> GetLines() const; // those of a record that are drawn
    std::span<const IndicatorRecord> GetTickRecords() const { return ticks_; }
    std::span<const IndicatorRecord> GetMinuteRecords() const { return minutes_; } // the last record of each
    const IndicatorRecord* FindRecord(std::span<const IndicatorRecord> records, int time) const; // the last up to then

    // The lowest and the highest value of the drawn lines; none without any.
    std::optional<std::pair<double, double>> GetRange(std::span<const IndicatorRecord> records) const;

private:
    const CStockKey* FindOtherKey() const;
    int CountEntries() const;
    IndicatorRecord Load(int entry) const;
    double ReadField(int entry, int field) const;
    std::array<double, 3> Reckon(int entry, int time) const;
    double ReadTradedVolume(int time) const;
    std::array<double, 3> ReckonOrderSizes(int entry) const;
    std::array<double, 3> ReckonOrderFlow(int entry, int time) const;
    IndicatorRecord LoadInnerValue(int entry) const;
    void AggregateMinute(const IndicatorRecord& record);

    const Indicator& indicator_;
    const CTickSource& source_;
    const int series_;
    CTimeAxis sessions_;
    std::vector<IndicatorRecord> ticks_;
    std::vector<IndicatorRecord> minutes_;
};
