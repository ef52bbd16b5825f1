// What the brokerage demands for futures and options, and of which stocks it warns. It is asked once in a login, as
// soon as a window is interested (AddNotifyWnd).
#pragma once

#include "kyTrade/OrderUtil.h"
#include "kyTrade/TradeCenter.h"

class CBrokerTerms : public CAccountQueries
{
public:
    // The money that an order binds by itself, without fees and whatever he holds. None while the brokerage's figures
    // or a needed price are not known. An option without a price of its own is taken at its last one.
    std::optional<double> CalcGuaranteeMoneyFutures(const CString& symbol, int volume) const;
    std::optional<double> CalcGuaranteeMoneyFuturesM(const CString& first, const CString& second, int volume) const;
    std::optional<double> CalcGuaranteeMoneyOption(const OrderLeg& leg, Lm_OFFSET offset, int volume,
                                                   double price = 0) const;
    std::optional<double> CalcGuaranteeMoneyOptionM(const OrderLeg& first, const OrderLeg& second, int volume) const;

    std::optional<CString> CheckDisposalStock2(const CString& symbol) const; // why it warns of it

private:
    RequestPtr MakeRequest(ITSObject& object, AccountKind market) const override;
    void TakeResult(const AccInfo& account, const ResultPtr& result) override;
    void Forget() override;
    std::optional<double> FindMargin(const CString& symbol) const;

    std::map<CString, double> margins_;   // by the code of a contract, or of its product
    std::map<CString, CString> warnings_; // by the code of a stock
};
