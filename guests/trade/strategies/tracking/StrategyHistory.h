// The strategies that a trader follows, in a file of his. Each change is stored at once.
#pragma once

#include "LmProxy2/History.h"
#include "core/WaitingFiles.h"
#include "kyUtil/NotifyWndList.h"
#include "ui/Wnd.h"

struct CStrategyHistoryUnit {
    const CString& GetName() const { return Name.empty() ? ProdID : Name; }
    void EndOrder() // no later fill changes what he holds
    {
        OID.clear();
        SentFor = Beside = 0;
        Closes = false;
    }

    CString ProdID;
    int Vol = 0; // less than 0: sold
    double Price = 0;
    // Of the order by which he gets it, while more of that may be filled: what the server calls it, and its day.
    CString OID{};
    int SentFor = 0;
    bool Closes = false;    // a position
    int Beside = 0;         // contracts filled that have closed what he does not follow
    bool IsUnknown = false; // what has become of that order, and so what he holds
    // Of its contract, which the market forgets once it has ended. The brokerage tells at which price it was settled.
    CString Name{};
    int LastDay = 0;
    double MoneyPerPoint = 0;
    std::optional<double> FinalPrice{};

    friend bool operator==(const CStrategyHistoryUnit&, const CStrategyHistoryUnit&) = default;
};

struct CStrategyHistoryItem {
    CString Key;
    int CreateDate = 0;
    double Profit = 0; // at which he wants to be told; 0: he doesn't
    double Loss = 0;
    std::vector<CStrategyHistoryUnit> units;
    CString DealAcc; // whose it is; empty: of an earlier version, until he changes it

    friend bool operator==(const CStrategyHistoryItem&, const CStrategyHistoryItem&) = default;
};

// To the windows of the history, after any change.
inline constexpr Message<void()> WM_STRATEGIESCHANGED{0x562};

class CStrategyHistory : public CWnd
{
public:
    static CStrategyHistory& Get(); // a child of the frame manager
    CStrategyHistory();
    ~CStrategyHistory() override;

    // False: a part of the file could not be read. The rest is there, and the whole file was kept under another name.
    bool Load(const CString& folder);
    bool Save(const FileStorer& store = WriteWaitingFile); // false: the file waits until it can be written

    CString AddItem(CStrategyHistoryItem item); // the key that it gets
    // Of orders that leave in the next moment. They are on the disk then, and are told once they have changed.
    void Expect(const std::vector<CStrategyHistoryItem>& items);
    bool RemoveByKey(const CString& key);
    void Change(const CStrategyHistoryItem& item);      // the one with its key
    void Update();                                      // with what has been filled or settled
    std::vector<CStrategyHistoryItem> GetItems() const; // of who trades now, once something of them is filled
    const CStrategyHistoryItem* FindByKey(const CString& key) const; // null: there is none

    bool AddNotifyWnd(HWND window) { return windows_.Add(window); }
    static void RemoveNotifyWnd(HWND window); // also after its end

protected:
    bool OnCreate() override;
    void OnDestroy() override;

private:
    void OnDealChanged();
    void OnPastOrders(int) { Update(); }
    void TakeOthersEdits();
    bool TakeFills();
    void Follow(CStrategyHistoryUnit& unit, const CString& account);
    void TakeFill(CStrategyHistoryUnit& unit, const CString& account, const LMP_QUERYORDER_RECORD& order) const;
    void TakeEnd(CStrategyHistoryUnit& unit, const CString& account);
    ResultPtr AskForPast(const CString& account, int day);
    void Touch();

    CString path_;
    CString login_;                                      // whose strategies these are
    std::vector<CStrategyHistoryItem> items_;            // as they were added
    std::vector<CStrategyHistoryItem> stored_;           // as they were last read or saved
    std::map<std::pair<CString, int>, RequestPtr> past_; // the orders of an account on an earlier day
    CNotifyWndList windows_;
};
