// What code that stands below the trading windows may ask of trading. It keeps nothing: all is as the active service
// has it now. On the windows' thread, unless said otherwise.
#pragma once

#include "kyTrade/DealMgr.h"

class CAppTradeServices
{
public:
    bool IsLoggedIn() const { return DealMgr() && DealMgr()->IsLoggedIn(); }
    unsigned GetSupportedTrades() const; // bits of markets; overseas only where an account may trade there
    // Those for which the brokerage allows this function; 0: all.
    std::vector<AccInfo> ListAccounts(int function = 0) const;
    int GetAccountStatus(const AccInfo& account, int function) const; // 1: allowed; -1: nothing is known
    std::optional<TradeBarSetting> GetTradeBarSetting(Lm_DEAL deal, const CString& service = {}) const
    {
        return DealMgr() ? DealMgr()->GetTradeBarSetting(deal, service) : std::nullopt;
    }
    COLORREF GetColor(ColorIndexVaz color) const { return ::GetColor(color); }

    // His choice of a single leg. Empty: he has chosen none.
    CString SearchSymbol(CWnd* owner, Lm_DEAL deal, const CString& symbol = {}) const;
    // Margins and warnings. The first use asks for them.
    const CBrokerTerms& GetBrokerTerms() const;
    // What an order for futures or options binds. None while the brokerage's figures are not known.
    std::optional<double> GetGuaranteeMoney(const COrder& order) const;

    // --- Orders, from any thread. All go, or none.
    bool SetTradeDate(COrder& order) const; // false: nobody knows for which day it would be
    SendResult SendOrders(const OrderArray& orders, AUTH_OPTION option, const SendWay& way) const;
};
