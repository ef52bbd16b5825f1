// What plug-ins, and orders that wait for a price, need of the market; some of it plug-ins alone. From any thread,
// unless said otherwise.
#pragma once

#include "core/Text.h"

class CStockKey;
class CWnd;
enum class Lm_BS : char;
enum class Lm_DEAL;
enum class Lm_TT;
struct SymbolInfo;

// Prices that were reckoned in different ways are one when they differ by less than any market's step.
bool IsEqual(double a, double b);
bool IsGreaterOrEqual(double a, double b);
bool IsLessOrEqual(double a, double b);

struct CAlertQuoteUtil {
    // The next valid price, within the limits of the day; 0 when nobody knows the symbol. The spread between two
    // symbols goes by whole points.
    static double StepPrice(const CString& symbol, const CString& second, bool up, double price);

    // A trade counts only while it is fresh by the market's own clock. The note says what was odd about its time.
    static bool AcceptTick(int second, CString& note);

    static CString GetFieldText(const CString& symbol, int field); // "--" without one
    static CString GetTickText(const CStockKey& key, int kind, int entry, int field);
    static CString GetSpotID(const CStockKey& key);
    // With which price an order form begins, as he has set it; and its decimals.
    static CString GetBarPriceText(const CStockKey& key, Lm_DEAL deal, Lm_BS side, int& decimals);
    static CString TrimPriceText(double price); // "12.5"
    static bool IsNumberText(std::string_view text);

    static CString GetTradeLoginUserID(); // of the active service
    // Whether the brokerage has a newer version of the trading plug-in than this. The customer is told, and once is
    // enough unless he must install it. True: he must.
    static void SetPluginVersion(double version);
    static bool CheckPluginUpdate(CWnd* owner);
    // An HTML message, or the page at an address. False: he has not agreed to it.
    static bool ShowMessage(const CString& address, const CString& html, CWnd* owner);
};

struct CAlertTradeUtil {
    static int GetMaxVolume(Lm_DEAL deal, Lm_TT type, const CString& symbol, const CString& second);
    // The brokerage warns of it. On the windows' thread.
    static bool CheckDisposal(const CString& symbol, CString& reason);
};
