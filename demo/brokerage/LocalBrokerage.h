// The house brokerage within the program: its trading server, the source of its reports, and who verifies accounts.
// It starts when it is first used.
#pragma once

#include "LmProxy2/LocalServer.h"
#include "LmProxy2/MessageSource.h"
#include "NelmProxy/VerificationService.h"
#include "brokerage/Brokerage.h"
#include "exchange/AccountReports.h"

namespace house
{
class Market;

inline constexpr const char* kGuestTradingAccount = "9A01-0000001"; // of whoever logs in as the guest

class LocalBrokerage : public ILocalServer, public IMessageSource, public IVerificationService, public IAccountReports
{
public:
    // From any thread.
    virtual void Lose(Loss loss) = 0;
    virtual void BreakReports(int milliseconds) = 0; // 0 mends the lines
    // A line of the house's command file that asks for one of these. False for all others.
    virtual bool Obey(const CString& word, const CString& rest) = 0;
};

// The market must outlive it.
std::shared_ptr<LocalBrokerage> MakeLocalBrokerage(Market& market);
} // namespace house
