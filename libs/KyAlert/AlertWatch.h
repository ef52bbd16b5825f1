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
        int value = 0;                       // that has met it
        const CStockKey* key = nullptr;
        std::optional<int> trade; // that has met it, in the key's list of trades, if that is at hand
        int second = kNoInt;      // of the day, when it was traded; none: it is met now
    };
    // The conditions that the symbol's newest values meet. They are off from now on. Missing and old values meet none.
    std::vector<Hit> Look(std::string_view symbol);
    // To be asked once a second. What was met while the line was broken waits for its trades, and these symbols' have
    // not come in time: the next look takes the quote alone.
    std::vector<CString> TakeOverdue();
    // Whether looks have told since the last question from which side an alert is met. Its file needs that.
    bool TakeNewSides() { return std::exchange(hasNewSides_, false); }

private:
    struct Armed {
        AlertCondition* condition;
        int limit;
    };
    struct Watched {
        std::unique_ptr<CStockKey> key;
        std::vector<Armed> armed;
        int date = 0; // the trading day on which it was looked at last
        bool followsTrades = false;
        int patience = 0; // seconds, with the trades of a break; 0: the line has stood since the last look
    };
    // Between two looks the price may have been further away than it is now.
    struct Reach {
        int least = kNoInt;
        int most = kNoInt;
        void Join(int value);
    };
    static bool NeedsTrades(const Watched& watched, const Armed& armed);
    static Reach GetReach(const CStockKey& key, const AlertCondition& condition);
    static void JoinTrades(const CStockKey& key, const AlertCondition& condition, Reach& reach);
    static std::optional<int> FindTrade(const CStockKey& key, const Armed& armed);
    static void FollowDay(Watched& watched);
    static void FollowTrades(Watched& watched);
    void FindSide(const Armed& armed, int value, int date);
    static bool IsFromAbove(const AlertCondition& condition);
    static bool IsMet(const Armed& armed, Reach reach);
    static Hit MakeHit(const CStockKey& key, const Armed& armed, Reach reach);

    SymbolMap<Watched> watched_;
    bool isWaiting_ = false;
    bool hasNewSides_ = false;
};
