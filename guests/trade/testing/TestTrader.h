// A running program on the house market, whose customer trades at the house brokerage. The clock stands still in the
// middle of a trading day, and so do all prices, until a test moves it.
#pragma once

#include "LmProxy2/Queries.h"
#include "brokerage/LocalBrokerage.h"
#include "clock/Clock.h"
#include "exchange/Market.h"
#include "kyTrade/DealMgr.h"
#include "kyTrade/StockMgr2.h"
#include "testing/TestProgram.h"

class CTestTrader
{
public:
    static constexpr house::Time kNow{20261228, 10 * 60 * 60 * 1000};
    static constexpr const char* kService = "BRUX";

    // One of demo/directory/Customers.xml; with none only the market data flow.
    explicit CTestTrader(const CString& customer = "demo");
    ~CTestTrader();

    // Without dialogs. It returns when the service is ready and its reports can come.
    void LogIn(const CString& customer);
    void LogOut();
    // As with a new password: the login ends, and begins at once with the same accounts.
    void RenewLogin(const std::function<void()>& meanwhile = {});
    // The next program finds what its owners are still to be told as it is at this moment. Nobody trades in it yet.
    void Crash();
    static std::size_t CountUnread(); // reports that it would find

    CTestProgram& GetProgram() { return *program_; }
    CWnd& GetFrame() const;
    house::Market& GetMarket() { return market_; }
    house::LocalBrokerage& GetBrokerage() { return *brokerage_; }
    AccInfo GetAccount(AccountKind market) const;

    // It waits for the quote, which stays subscribed.
    const CStockKey& GetKey(const CString& symbol);
    double GetRestingPrice(const CString& symbol, Lm_BS side); // some steps away from where it would trade

    // A limit order of his account for that market. Without a price it rests.
    COrder MakeOrder(const CString& symbol, Lm_BS side, int volume, double price = 0);
    // Without a window of any kind. The order gets the answer.
    static SendResult Send(COrder& order, AUTH_OPTION option = AUTH_OPTION::New);

    // He confirms nothing in his forms, and these keep what they hold.
    static void OrderUnasked();
    // Who orders in a form or a ladder does not wait for the answer.
    static void AwaitAnswers();
    // As the server has them, once all answers are there.
    std::vector<COrder> QueryOrders(AccountKind market) const;
    COrder QueryOrder(const COrder& sent) const;
    ResultPtr Ask(const RequestPtr& request, AccountKind market) const;

private:
    house::Market market_;
    std::shared_ptr<house::LocalBrokerage> brokerage_;
    std::optional<CTestProgram> program_;
};
