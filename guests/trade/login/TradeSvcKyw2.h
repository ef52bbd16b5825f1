// Keeps what the whole program reads of a trading service in step with its server, as long as a customer is logged in
// there: the trading dates of its markets, and the symbols that his accounts hold.
#pragma once

#include "LmProxy2/Session.h"
#include "trade/login/RequestWnd.h"

#include <set>

inline constexpr Message<void()> WM_TRADELINE{0x5B2}; // to the parent: IsAnswering has changed

class CTradeSvcKyw2 : public CWnd
{
public:
    CTradeSvcKyw2();
    ~CTradeSvcKyw2() override;

    void StartProcTradeData(std::shared_ptr<ITSObject> service);
    void StopProcTradeData();

    void MarkHoldingPending(AccountKind kind, const CString& account); // Any and empty: all of them
    void WakeTradeData() { nextDates_ = 0; }                           // the dates are asked for within a second
    void AskForListsAgain();                                           // the day's orders and fills, within some
    bool IsAnswering() const { return silent_.empty(); }               // each market, as far as its last request tells
    void NoteAnswer(AccountKind market, const ResultPtr& result);      // Any: until one of them answers

    // True: it is another one, or its session has begun, and the lists are those of before.
    static bool SetTDate(const CString& service, const LmTradingDate& day);

protected:
    bool OnCreate() override { return requests_.Create(*this); }

private:
    void OnSecond();
    void CheckNextTDate();
    void UpdateTDates();
    void UpdateHolding(const AccInfo& account);

    std::shared_ptr<ITSObject> service_;
    CRequestWnd requests_;
    std::map<int, std::pair<LmTradingDate, std::int64_t>> days_; // by market, each with the tick of its next change
    std::set<std::pair<AccountKind, CString>> pendingHoldings_;
    bool areListsOld_ = false;   // they are asked for once the dates were answered
    std::int64_t nextDates_ = 0; // by GetTickCount, as the next one
    std::int64_t nextHoldings_ = 0;
    std::set<AccountKind> silent_;
    CTimer clock_{this, &CTradeSvcKyw2::OnSecond};
};
