// Watches the symbols for which alerts are armed, whether anybody shows them or not. Windows' thread.
#pragma once

#include "KyAlert/AlertList.h"
#include "kyStock/StockKey.h"

class CAlertWatch
{
public:
    ~CAlertWatch();

    // Follows a changed list, which must stay as it is until the next call. Symbols that the market does not know yet
    // wait for a later one.
    void Arm(AlertMap& alerts);
    bool IsWaiting() const { return isWaiting_; } // for symbols
    void Disarm() { watched_.clear(); }

    struct Hit {
        CString symbol;
        AlertCondition* condition = nullptr; // in the list
        int value = 0;                       // the field's newest; of single trades that of the one that has met it
        const CStockKey* key = nullptr;
    };
    // The conditions that the symbol's newest values meet. They are off from now on. Missing and old values meet none.
    std::vector<Hit> Look(std::string_view symbol);
    // Whether looks have told since the last question from which side an alert is met. Its file needs that.
    bool TakeNewSides() { return std::exchange(hasNewSides_, false); }
    const CStockKey* FindKey(std::string_view symbol) const;

private:
    struct Armed {
        AlertCondition* condition;
        int limit;
    };
    struct Watched {
        std::unique_ptr<CStockKey> key;
        std::vector<Armed> armed;
        int date = 0; // the trading day on which it was looked at last
        // Of the day, when it was looked at last: a price beyond them has been traded since. At first none is.
        int high = std::numeric_limits<int>::max();
        int low = std::numeric_limits<int>::min();
        bool needsTrades = false;
        int trades = kNoInt; // that were there then; missing until the series has come
    };
    // Between two looks the price may have been further away than it is now.
    struct Reach {
        int least;
        int most;
    };
    static Reach GetReach(const Watched& watched, int field);
    static Reach GetTrades(const Watched& watched);
    static void FollowDay(Watched& watched);
    static void RememberRange(Watched& watched);
    void FindSide(const Armed& armed, int value, int date);
    static bool IsMet(const Armed& armed, Reach reach);

    SymbolMap<Watched> watched_;
    bool isWaiting_ = false;
    bool hasNewSides_ = false;
};
