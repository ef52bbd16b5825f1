// The house brokerage: a trading server that speaks the protocol of the trading plug-in from the other side. Its own
// threads run it on a free port of this machine, and watch the market for its orders.
#pragma once

#include "exchange/AccountReports.h"

#include <memory>

class IMessageSource;

namespace house
{
enum class Loss {
    None,
    Request,    // the next order, change or cancellation does not arrive
    Reply,      // it is carried out, but its reply does not come back
    Everything, // the server is down
};
}

class CBrokerage
{
public:
    // Its book and the keys that it shares with its customers' programs lie in the folder.
    CBrokerage(const CString& folder, house::IPrices& prices);
    ~CBrokerage();

    CString GetAddress() const; // ends with "/"

    // The settings with which the trading plug-in reaches it.
    CString GetConfiguration() const;

    IMessageSource& GetReports();
    void Watch(int customerNumber, bool isWanted); // his reports go out on the bus too
    std::vector<house::IAccountReports::Row> ListWatchedReports(house::Venue venue, int customerNumber);

    // What can go wrong. From any thread.
    void Lose(house::Loss loss);
    void BreakReports(int milliseconds);
    void AnswerLate(int milliseconds); // whatever is asked

private:
    class Inside;
    std::unique_ptr<Inside> inside_;
};
