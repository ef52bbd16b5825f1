// The reports of all watched accounts: as a list, and one after the other for a ticker.
#pragma once

#include "trade/reports/match/MatchReportRec.h"

#include <deque>

class CMsgSymbol;
struct MsgTopic;

// The newest first, each once.
class CMatchReportStore
{
public:
    static constexpr int kMost = 300;

    bool ImportMessage(const CMsgSymbol& subscription); // what its last update brought. False: it was cut short
    void Add(CMatchReportRec report);
    void RemoveSubscription(const MsgTopic& topic);
    void Clear() { reports_.clear(); }

    int GetCount() const { return static_cast<int>(reports_.size()); }
    const CMatchReportRec* GetAt(int index) const; // null beyond them

private:
    std::deque<CMatchReportRec> reports_;
};

// What a ticker shows next. The last reports pass again and again.
class CMatchReportFeed
{
public:
    bool ImportMessage(const CMsgSymbol& subscription);
    CMatchReportRec Next(); // never none: it says so when there is nothing
    void Clear();

private:
    static constexpr std::size_t kMost = 10;
    static void Push(std::deque<CMatchReportRec>& reports, CMatchReportRec report);

    std::deque<CMatchReportRec> recent_;
    std::deque<CMatchReportRec> queue_;
};
