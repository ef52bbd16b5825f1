/*
 * Turns a trading notification into the refresh that a window needs. Connection changes and
 * reports without an account concern every window of the service that has an account; the rest
 * must match account and kind.
 */
#include "trade/TradeNotices.h"

#include "kyTrade/DealMgr.h"

TradeRefresh MatchOrderCondition(const LmTradeNotify& notify, unsigned shown, const CString& service, AccountKind kind,
                                 const CString& account)
{
    using enum LmTradeNotify::Kind;
    if (account.empty() || kind == AccountKind::None || notify.service != service) return TradeRefresh::None;
    if (notify.kind == Connection || (notify.kind == Report && notify.account.empty())) return TradeRefresh::All;
    const bool isOfKind = notify.accountKind == kind || notify.accountKind == AccountKind::Any;
    if (notify.account != account || !isOfKind) return TradeRefresh::None;
    if (notify.kind == Order) return TradeRefresh::OneOrder;
    // With shown at 3, a report configured as 2 gives 3 & 2 = 2 and refreshes all; one configured
    // as 4, or not at all, gives 0 and is ignored.
    const bool isShown = notify.kind == Lists || shown & IsServiceConfigFlagSet(service, kind, notify.number);
    return isShown ? TradeRefresh::All : TradeRefresh::None;
}

unsigned IsServiceConfigFlagSet(const CString& service, AccountKind kind, const CString& number)
{
    const std::optional<ITSConfig> config = DealMgr() ? DealMgr()->GetConfigObject(service) : std::nullopt;
    for (const CXmlNode& entry : config ? config->GetList("Refreshes") : std::vector<CXmlNode>())
        if (entry.GetInt("Kind") == static_cast<int>(kind) && entry.GetInt("Number") == ToInt(number))
            return entry.GetInt("Shown");
    return 0;
}
