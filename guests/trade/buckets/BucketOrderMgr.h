// The order buckets of the customer who is logged in: named tabs of orders that he prepares and sends later. Lists
// share the orders themselves with their bucket. Whoever changes one says so here; then every bucket window, his own
// included, shows it before that returns.
#pragma once

#include "RvProxy/Notify.h"
#include "kyTrade/Order.h"
#include "kyUtil/NotifyWndList.h"
#include "kyUtil/SharedFile.h"
#include "ui/Timer.h"
#include "ui/Wnd.h"

struct SendWay;

struct CBucketTab {
    static constexpr int kMostOrders = 500; // while others hand it more
    struct Sorting {
        int item = -1;
        int order = 0; // as CXTPReportControl::SetSortOrder takes it
    };

    CString Inst; // "X" for the floating windows, else the number of the main window that shows it; or see ShareTab
    int Type = 0; // of its orders: stocks, contracts, emerging stocks, overseas
    CString Name;
    CString Key;
    bool ActiveTab = false; // where its window was left
    bool KeepOrder = false; // what was sent stays
    Sorting ListSorting;    // as he has left its list
    OrderArray Orders;      // each has a BucketKey
    // Orders whose account or product is unknown for now, as they were stored, by their numbers. They go back into the
    // file, and once they are known to their places in the list.
    std::map<std::int64_t, CXmlNode> Parked;
    std::int64_t counter = 0; // the highest number that an order of it has had
    // Orders at the gate, by their keys, as the file has them: until they leave, as they were before.
    std::map<CString, COrder> sending;
};

struct BucketSyncInfo {
    enum class Change {
        TabAdded,
        TabChanged, // its name, or whether it keeps orders
        TabRemoved,
        TabsReordered,
        OrdersAdded,
        OrdersUpdated,
        OrdersRemoved,
        Reloaded, // all buckets are others now
    };
    Change Kind;
    CString Inst;
    int Type = 0;
    CBucketTab* Tab{nullptr}; // as long as the message lasts; none when the tabs have another order
    OrderArray Orders;
};
inline constexpr Message<void(const BucketSyncInfo& info)> WM_BUCKETSYNC{0x5FE};

class CBucketOrderMgr : public CWnd
{
public:
    static constexpr int kMostTabs = 30; // of a window and type
    static constexpr int kLegs = 100;    // in place of a market: the legs of strategies, which all their views share

    static CBucketOrderMgr& Get(); // a child of the frame manager
    CBucketOrderMgr();
    ~CBucketOrderMgr() override;

    bool Load(const CString& folder); // false: the file is damaged, and was kept aside with what could not be read
    bool Save(const FileStorer& store = WriteWaitingFile); // false: the file waits until it can be written
    // Another program on the same folder has sent or changed some since they were read. He is told, and sees them as
    // they are now, before he sends any; the caller's window may be gone then.
    bool RefuseOld(CWnd* owner);

    // --- Tabs
    CBucketTab* AddTab(const CString& inst, int type, const CString& name); // behind its group; null: too many
    void RemoveTab(const CString& key);
    bool RenameTab(const CString& key, const CString& name);
    bool ReorderTabs(const CString& inst, int type, const std::vector<CBucketTab*>& tabs);
    void SetActiveTab(const CString& key);
    void SetKeepOrder(const CString& key, bool keeps);
    void SetSorting(const CString& key, CBucketTab::Sorting sorting); // other windows stay as they are
    // The one of all pages that show this market. At first it takes the orders that were stored with a page.
    CBucketTab& ShareTab(int market, const CXmlNode& page = {});

    CBucketTab* FindTab(const CString& key) const;
    std::vector<CBucketTab*> CollectTabs(const CString& inst, int type) const;
    bool NameExists(const CString& name, int type, const CString& inst) const;

    // --- Orders. Each call is told once, however many they are.
    std::shared_ptr<COrder> FindOrder(const CString& key, const CString& orderKey) const; // null: it is gone
    OrderArray AddOrder(const CString& key, const OrderArray& orders);                    // its own copies
    bool UpdateOrder(const CString& key, const OrderArray& orders);
    bool RemoveOrder(const CString& key, const OrderArray& orders);
    // Through the gate. Meanwhile, while he confirms them too, no window changes or deletes them. Returns those with an
    // answer; what he declines is as it was.
    static OrderArray Send(const CString& key, const OrderArray& orders, const SendWay& way);
    bool IsSending(const CString& key, const OrderArray& orders) const; // one of them

    bool AddListener(HWND window) { return listeners_.Add(window); }
    static void RemoveListener(HWND window); // also after its end

protected:
    bool OnCreate() override;
    void OnDestroy() override;

private:
    void OnDealChanged();
    int OnRvNotify(const RvNotify& notify);
    bool Read();
    void Reload();
    void ReloadMeanwhile();
    bool ReadTab(const CXmlNode& section);
    static OrderArray TakeParked(CBucketTab& tab, bool settles = true);
    void BeginDay();
    static std::shared_ptr<COrder> Keep(CBucketTab& tab, const COrder& order, std::int64_t number);
    void BeginSending(const CString& key, const OrderArray& orders);
    CString MarkSent(const CString& key, const OrderArray& orders);
    void EndSending(const CString& key, const OrderArray& orders);
    void Tell(BucketSyncInfo::Change kind, CBucketTab& tab, OrderArray orders = {});
    void Touch(int calm = 2000);
    void SaveChanges(const FileStorer& store = WriteWaitingFile);
    void SaveMeanwhile();

    CString path_;
    CSharedFile file_;
    CString login_; // whose buckets these are
    bool isChanged_ = false;
    std::vector<std::unique_ptr<CBucketTab>> tabs_; // those of one window and type stand together
    CNotifyWndList listeners_;
    CTimer saving_{this, &CBucketOrderMgr::SaveMeanwhile}, reading_{this, &CBucketOrderMgr::ReloadMeanwhile};
};

CString NewGuidText();
