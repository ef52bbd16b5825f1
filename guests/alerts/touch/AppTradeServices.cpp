/*
 * Answers questions about accounts, rights and margins and passes orders on, asking the deal
 * manager anew at each call, so that a change of service shows at once. Markets, accounts, the
 * trade date and sending fall back to an empty answer while there is no manager. The margin path
 * is different: it goes through the brokerage's terms, which need a manager to be there.
 */
#include "alerts/touch/AppTradeServices.h"

#include "kyTrade/BrokerTerms.h"
#include "kyTrade/ContractDlg.h"
#include "program/FrameMgr.h"
#include "services/KywMgr.h"

unsigned CAppTradeServices::GetSupportedTrades() const
{
    if (!DealMgr()) return 0;
    const bool tradesOverseas = (DealMgr()->GetAccountSupportTrade() & support::Overseas) != 0;
    // Without the account's right just the Overseas bit is cleared; the other bits stay as the
    // service has them, whatever the account's own mask says.
    return DealMgr()->GetSupportTrade() & (tradesOverseas ? ~0U : ~support::Overseas);
}

std::vector<AccInfo> CAppTradeServices::ListAccounts(int function) const
{
    std::vector<AccInfo> accounts = DealMgr() ? DealMgr()->GetAccounts() : std::vector<AccInfo>();
    // A status of -1, nothing known, drops the account just as a refusal does. With 0 no status is
    // asked at all.
    if (function != 0)
        std::erase_if(accounts, [&](const AccInfo& account) { return GetAccountStatus(account, function) != 1; });
    return accounts;
}

int CAppTradeServices::GetAccountStatus(const AccInfo& account, int function) const
{
    const CAccountMgr& accounts = GetServices()->GetMgrLm().GetAccountMgr();
    return accounts.GetStatus(account.userID,
                              {.branch = account.secondID,
                               .account = account.tradeID,
                               .kind = static_cast<int>(account.kind),
                               .code = function});
}

CString CAppTradeServices::SearchSymbol(CWnd* owner, Lm_DEAL deal, const CString& symbol) const
{
    return CallSymbolDlgSearch(owner, deal, symbol);
}

const CBrokerTerms& CAppTradeServices::GetBrokerTerms() const
{
    CBrokerTerms& terms = DealMgr()->GetBrokerTerms();
    terms.AddNotifyWnd(GetFrameMgr()->GetSafeHwnd()); // nobody is asked as long as nobody listens
    return terms;
}

std::optional<double> CAppTradeServices::GetGuaranteeMoney(const COrder& order) const
{
    const CBrokerTerms& terms = GetBrokerTerms();
    const auto [first, second] = COrderUtil::GetLegs(order);
    const bool isOption = order.DealType == Lm_DEAL::Option || order.DealType == Lm_DEAL::OptionM;
    // Two legs are reckoned without offset and price. Of single legs, an option needs both, while
    // a future needs its symbol and volume alone.
    if (HasTwoLegs(order.TT))
        return isOption ? terms.CalcGuaranteeMoneyOptionM(first, second, order.Vol)
                        : terms.CalcGuaranteeMoneyFuturesM(first.symbol, second.symbol, order.Vol);
    return isOption ? terms.CalcGuaranteeMoneyOption(first, order.Offset, order.Vol, order.Price)
                    : terms.CalcGuaranteeMoneyFutures(first.symbol, order.Vol);
}

bool CAppTradeServices::SetTradeDate(COrder& order) const { return DealMgr() && DealMgr()->GetOrderTDate(order); }

SendResult CAppTradeServices::SendOrders(const OrderArray& orders, AUTH_OPTION option, const SendWay& way) const
{
    // An empty list never reaches the manager; the caller gets a default SendResult, as he does
    // without a manager.
    return DealMgr() && !orders.empty() ? DealMgr()->SendOrder(orders, option, way) : SendResult();
}
