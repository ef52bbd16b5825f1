#include "KYSProxy/Inside.h"
#include "KYSProxy/KYSProxy.h"

namespace
{
struct TradingService {
    bool isConnected = false;
    std::vector<TSAccount> accounts;
    std::map<int, KYS_TDATE> dates;
};

std::mutex gate;
std::map<CString, TradingService> services;
std::map<int, KYS_TDATE> loginDates;

constexpr int kAnyMarket = -1;

std::vector<TSAccount>::iterator FindAccount(TradingService& service, int kind, const CString& account)
{
    return std::ranges::find_if(service.accounts,
                                [&](const TSAccount& known) { return known.kind == kind && known.id == account; });
}
} // namespace

void ForgetTradingServices()
{
    const std::scoped_lock guard(gate);
    services.clear();
    loginDates.clear();
}

void SetLoginTradingDates(std::map<int, KYS_TDATE> dates)
{
    const std::scoped_lock guard(gate);
    loginDates = std::move(dates);
}

void KYSAddTSAccount(const CString& service, int kind, const CString& account)
{
    const std::scoped_lock guard(gate);
    TradingService& store = services[service];
    if (FindAccount(store, kind, account) == store.accounts.end()) store.accounts.push_back({kind, account, {}});
}

void KYSClearTSAccount(const CString& service)
{
    const std::scoped_lock guard(gate);
    services[service].accounts.clear();
}

std::vector<TSAccount> KYSGetTSAccounts(const CString& service)
{
    const std::scoped_lock guard(gate);
    return services[service].accounts;
}

void KYSSetTSStatus(const CString& service, bool connected)
{
    {
        const std::scoped_lock guard(gate);
        if (std::exchange(services[service].isConnected, connected) == connected) return;
    }
    PostKYSNotify(TradingServiceState{service, connected});
}

void KYSSetAccountHolding(const CString& service, const CString& account, int kind, const CString& symbols)
{
    {
        const std::scoped_lock guard(gate);
        TradingService& store = services[service];
        const auto known = FindAccount(store, kind, account);
        if (known != store.accounts.end() && known->symbols == symbols) return;
        if (known != store.accounts.end()) known->symbols = symbols;
        else store.accounts.push_back({kind, account, symbols});
    }
    PostKYSNotify(HoldingsChange{service, account, kind});
}

void KYSSetTDate(const CString& service, int market, const KYS_TDATE& date)
{
    const std::scoped_lock guard(gate);
    services[service].dates[market] = date;
}

bool KYSGetTDate(const CString& service, int market, KYS_TDATE& date)
{
    const std::scoped_lock guard(gate);
    std::map<int, KYS_TDATE> dates = services[service].dates;
    dates.insert(loginDates.begin(), loginDates.end());
    for (const int candidate : market == kAnyMarket ? std::vector{3, 0, 100} : std::vector{market}) {
        const auto known = dates.find(candidate);
        if (known == dates.end()) continue;
        date = known->second;
        return true;
    }
    return false;
}
