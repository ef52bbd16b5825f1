/*
 * Works out delays and real-time rights from login values, which come through the one function
 * given to SetReader; before that, they read as empty text. GetRealTimeExchanges builds its list
 * anew at each call, and IsRT searches that list.
 */
#include "kyUtil/ExchAuth.h"

#include <limits>

namespace
{
constexpr int kHongKong = 7;
constexpr int kUsualDelay = 15;
constexpr int kClosed = '1';
constexpr int kNoState = std::numeric_limits<int>::min();

constexpr int kExchanges = 0; // numbers of login values
constexpr int kReplacement = 28;

CDirectoryExchAuthUtil::ReadValue readValue = nullptr;

CString Read(int number, const CString& key = {}) { return readValue ? readValue(number, key) : CString(); }
int GetReplacement(int exchange) { return ToInt(Read(kReplacement, std::to_string(exchange))); }

// These are had in real time only as another exchange; all others only as themselves.
bool NeedsReplacement(int exchange) { return exchange >= 10 && exchange <= 12; }
} // namespace

int CExchAuthUtil::GetDelayMinutes(int exchange)
{
    // Exchange 7 alone looks up its minutes; zero or less there falls back to 15.
    const int minutes = exchange == kHongKong ? GetReplacement(exchange) : 0;
    return minutes > 0 ? minutes : kUsualDelay;
}

bool CExchAuthUtil::IsInTradingTime(int state) { return state != kClosed && state != kNoState; }

void CDirectoryExchAuthUtil::SetReader(ReadValue read) { readValue = read; }

std::vector<int> CDirectoryExchAuthUtil::GetRealTimeExchanges()
{
    std::vector<int> exchanges;
    for (const CString& id : Split(Read(kExchanges), ",")) {
        const int exchange = ToInt(id);
        const int replacement = GetReplacement(exchange);
        // The need for a replacement and its presence must agree: 11 with 20 enters as 20, 11
        // without one is left out, and so is 5 with 20.
        if (NeedsReplacement(exchange) != (replacement != 0)) continue;
        exchanges.push_back(replacement != 0 ? replacement : exchange);
    }
    return exchanges;
}

bool CDirectoryExchAuthUtil::IsRT(int exchange) { return std::ranges::count(GetRealTimeExchanges(), exchange) > 0; }
