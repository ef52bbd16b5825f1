// Small sums and words around orders. From any thread.
#pragma once

#include "kyTrade/Order.h"

class CStockKey;

struct OrderLeg {
    CString symbol;
    Lm_BS side = Lm_BS::None;
};

struct COrderUtil {
    // --- Symbols
    static bool IsValidSymbol(const CString& symbol); // it can be traded
    static int GetLastDay(const CString& symbol);     // on which a contract is traded
    // That day is over. The market lists it a little longer, and orders would go out for the next one.
    static bool HasEnded(const CString& symbol);
    // What he has typed or a table has brought: a code with or without its exchange, or a name. Empty: it is no product
    // of that kind. On the windows' thread.
    static CString FindSymbol(const CString& typed, Lm_DEAL deal);
    // A future has several names, with the month or without, with its nights or without. This is the one that the
    // brokerage's lists have.
    static CString GetOrderedSymbol(const CString& symbol);
    static bool IsGoldSymbol(const CString& symbol); // it is counted by weight, and has no lots
    static int GetLotSize(const CString& symbol);    // at least 1
    static int GetVolUnit(Lm_DEAL deal, Lm_TT type, const CString& symbol);
    static CString FormatSymbolString(const CString& symbol, const CString& name); // "晨曜電(2330)"
    static bool IsStockTWD(const CString& currencyOrSymbol);
    static bool BuysDerivative(const COrder& order); // in Hong Kong, where he has to be warned of it

    // A spread of "TXF01.TF" and "TXF02.TF" is "TXF01/TXF02.TF". Empty, and none, for what is no such pair.
    static CString MakeFutureMProdID(const CString& first, const CString& second);
    static std::optional<std::pair<CString, CString>> FutureMID2TwoID(const CString& spread);
    static std::pair<OrderLeg, OrderLeg> GetLegs(const COrder& order); // the second is empty where it has one
    static bool HasLeg(const COrder& order, const CString& symbol);
    static bool IsSameProduct(const COrder& first, const COrder& second); // in whatever session

    // --- Prices
    static double GetPrice(const CStockKey& key, int field); // 0 without one
    // What trades at once: the other side's best, else the last price. In an auction that is the likely one; without
    // any it is a best one, else yesterday's. Odd lots without prices of their own follow the whole ones.
    static double GetFitPrice(const CStockKey& key, Lm_BS side);                          // 0: there is none
    static std::optional<int> FindFitPrice(const CStockKey& key, Lm_BS side, Lm_TT type); // in the symbol's decimals
    struct PriceFields {
        int last, bid, ask;
    };
    // In which the market of these orders tells its prices now, as tables show them.
    static PriceFields GetPriceFields(const CStockKey& key, Lm_TT type);

    // --- Fills. Taiwan dollars are paid whole.
    static double GetPaid(double amount, Lm_TT type, const CString& currency);
    static void AddFill(LMP_QUERYMATCH_RECORD& sum, const LMP_QUERYMATCH_RECORD& fill); // at their average price

    // --- Numbers and words
    static CString ConvertNumber(double value, int decimals = 0); // "1,234.50"
    static int Double2Long(double value);                         // rounds
    static CString OrderCheckErrorString(OrderCheck check, const COrder& order);
};

struct ToldVolume {
    int count = 0;
    CString unit; // "张", "股" or "口"
    bool isInShares = false;
};

struct CTradeFormatUtil {
    static CString GetSideString(Lm_BS side);
    static CString GetCondString(Lm_COND condition);
    static CString GetOffserString(Lm_OFFSET offset);
    static CString GetCreditString(Lm_OT credit);
    static CString GetTradeTypeString(Lm_TT type);
    static CString GetPriceTypeString(Lm_PT type);
    static CString GetCurrencyString(const CString& code);
    static CString FormatPrice(double price);   // with the decimals that it needs
    static CString FormatAverage(double price); // it may lie between two prices

    // Of an order.
    static CString FormatSideString(const COrder& order);            // "买进", with two legs "卖出/买进"
    static CString FormatTypeString(const COrder& order);            // "整股 融资", "期货 新仓"
    static CString FormatPriceString(const COrder& order);           // "580.5", "市价"
    static CString GetPriceUnit(const COrder& order);                // "元", "点" or a currency
    static CString FormatTermString(const COrder& order);            // "ROD", "长效单 至 2026/12/25"
    static CString FormatConditionString(const COrder& order);       // the same, with all else that it stands under
    static CString FormatVolString(const COrder& order, int volume); // "2张", "1,500股"
    static CString FormatMoney(const COrder& order, double amount);  // "1,234", abroad "1,234.50"
    static CString FormatOrderString(const COrder& order);           // all of it in a line

    // Whole lots are told as such, anything else in shares: no part of a lot looks like none.
    static ToldVolume TellVol(const COrder& order, int volume);
};

struct CTradeUtility {
    static double Rounding(double value, int digits); // halves away from 0
    static double Truncing(double value, int digits);
};
