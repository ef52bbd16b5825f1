#include "trade/reports/match/MatchReportLink.h"

#include "base/AppSettings.h"
#include "symbols/StockMgr.h"
#include "trade/reports/match/MatchReportModeData.h"

CMatchReportLink::~CMatchReportLink() { Disconnect(); }

bool CMatchReportLink::Connect(const CMatchReportModeData& settings)
{
    CStockMgr* const stocks = GetStockMgr();
    if (!stocks || !IsModuleEnabled(kMatchReportModule)) return false;
    std::map<MsgTopic, int> wanted;
    for (const int channel : settings.GetChannels()) {
        const CString id = GetNelmAccountInfo(channel);
        for (const CString& account : settings.GetAccounts())
            if (!id.empty() && stocks->GetSalesRights().IsTradeSymbol(account)) wanted[{id, account}] = channel;
    }
    const std::map<MsgTopic, int> former = std::exchange(topics_, wanted);
    if (former == wanted) return false;
    for (const auto& [topic, channel] : former)
        if (!wanted.contains(topic)) stocks->GetSalesRights().UpdateSalesSubscriptions({}, {topic.key}, channel);
    for (const auto& [topic, channel] : wanted)
        if (!former.contains(topic)) stocks->GetSalesRights().UpdateSalesSubscriptions({topic.key}, {}, channel);
    return true;
}

void CMatchReportLink::Disconnect()
{
    CStockMgr* const stocks = GetStockMgr();
    for (const auto& [topic, channel] : std::exchange(topics_, {}))
        if (stocks) stocks->GetSalesRights().UpdateSalesSubscriptions({}, {topic.key}, channel);
}

void CMatchReportLink::Refresh() const
{
    for (const auto& [topic, channel] : topics_)
        GetStockMgr()->GetSalesRights().RefreshSalesItem(topic.id, topic.key);
}
