// The subscriptions of one window to the reports of the accounts that it shows.
#pragma once

#include "services/MsgSymbol.h"

class CMatchReportModeData;

class CMatchReportLink
{
public:
    CMatchReportLink() = default;
    ~CMatchReportLink();
    CMatchReportLink(const CMatchReportLink&) = delete;
    CMatchReportLink& operator=(const CMatchReportLink&) = delete;

    // From now on to these, as far as he may watch them; what stays is not asked for again. True: others than before.
    bool Connect(const CMatchReportModeData& settings);
    void Disconnect();
    void Refresh() const; // everything is told once more

    bool IsMyID(const MsgTopic& topic) const { return topics_.contains(topic); }

private:
    std::map<MsgTopic, int> topics_; // each with its channel
};
