// What the customer's rights allow of a symbol's data. `authorisation` is the quote field of that name.
#pragma once

#include "core/Text.h"

class CExchAuthUtil
{
public:
    static bool IsDelay(int authorisation) { return authorisation == 1; }
    static bool IsEOD(int authorisation) { return authorisation == 2; }     // the finished day alone
    static bool IsTWClose(int authorisation) { return authorisation == 3; } // today's data after the close
    static int GetDelayMinutes(int exchange);

    static bool IsInTradingTime(int state); // the quote field State, or OddState for odd lots
};

class CDirectoryExchAuthUtil
{
public:
    static bool IsRT(int exchange); // in real time

    // The exchanges that the customer has in real time, some of them as another one that replaces them.
    static std::vector<int> GetRealTimeExchanges();

    // The login library tells here how its values are read.
    using ReadValue = CString (*)(int number, const CString& key);
    static void SetReader(ReadValue read);
};
