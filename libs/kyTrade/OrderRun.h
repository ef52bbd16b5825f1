// One passage through the gate, for the deal manager alone. It works on copies, which nothing changes between the
// check, the confirmation and the wire, and needs no window to outlive it.
//
// The orders leave in the press that confirms them. What follows runs on a thread of its own, which borrows that of the
// windows for single steps: any dialog that is open there carries them out, and holds nothing up.
#pragma once

#include "LmProxy2/Orders.h"
#include "LmProxy2/Queries.h"
#include "kyTrade/DealMgr.h"
#include "kyTrade/ServerName.h"
#include "kyTrade/TradeCenter.h"

#include <functional>
#include <map>

// To the deal manager: does this on the windows' thread.
inline constexpr Message<void(std::function<void()> step)> WM_ORDERSTEP{0x535};

class COrderRun
{
public:
    COrderRun(HWND manager, const OrderArray& orders, AUTH_OPTION option, const SendWay& way, bool isOnWindowsThread);

    SendResult Run();
    bool IsAnswered() const { return answered_.IsSet(); }
    AUTH_OPTION GetOption() const { return option_; }
    bool IsOverdue() const { return isOverdue_; }
    bool HasAny(const std::function<bool(const COrder& order)>& isMeant) const
    {
        return std::ranges::any_of(items_, isMeant, &Item::order);
    }
    CString FindObstacle(); // in place of Run, for a single order

private:
    struct Item {
        std::shared_ptr<COrder> callers;
        COrder order;
        LMP_ORDER wire;
        std::optional<COrder> successor; // that replaces it
        LMP_ORDER successorWire;
        std::shared_ptr<SentOrder> sent; // what it sends, or cancels as soon as that has a name
        bool isMoot = false;             // nothing is left to cancel, and nothing to tell
        bool wasHandedOver = false;      // to the proxy, by this run
        LmOrderAnswer answer{.outcome = LmOrderAnswer::Outcome::NotSent};
    };
    using OrderAccount = std::pair<CString, AccountKind>;
    using Orders = std::map<OrderAccount, LmList<ITSResultQueryOrder>>;
    struct Parcel {
        RequestPtr request;
        std::vector<Item*> items;
    };

    static OrderAccount GetOrderAccount(const COrder& order) { return {order.DealAcc, GetAccountKind(order.TT)}; }
    void OnWindowsThread(std::function<void()> step) const;
    CWnd* GetOwner() const;
    void TakeLogin();
    void HoldQuotes();
    void AwaitQuotes();
    void ReleaseQuotes();
    void TellSent();
    void Begin();
    void DropTakenBack();
    bool IsTakenBack(Item& item) const;
    bool Admit();
    CString FindLoginFault(const COrder& order) const;
    CString FindFault(const Item& item) const;
    CString FindAccountFault(const COrder& order) const;
    bool MayHaveBoughtBack(const COrder& order) const;
    CString FindChangeFault(const COrder& order) const;
    bool MustAsk() const;
    bool IsUnawares(const COrder& order) const;
    void Ask();
    void TellDeclined() const;
    void Leave();
    CString Prepare(Parcel& parcel, LmOrderAction action) const;
    bool Send(LmOrderAction action, const std::vector<Item*>& items);
    void TellLeaving(const std::vector<Item*>& items);
    void Follow();
    void OnSilence();
    void CancelOnceNamed();
    std::int64_t GetPatience(const Parcel& parcel) const;
    void Await();
    int WaitFor(const std::vector<CEvent>& events, int ms) const;
    bool Wait(const ITSRequest& request, std::int64_t until) const;
    Orders AskForOrders() const;
    void TakeBackReserved();
    bool IsCovered() const;
    void SendCovered();
    void SendSuccessors();
    void Report();
    void ShowTrouble(const CString& trouble) const;
    void WriteAnswer(const Item& item, COrder& order) const;
    CString DescribeTroubles() const;
    bool IsNew() const { return option_ == AUTH_OPTION::New || option_ == AUTH_OPTION::OrderAgain; }
    bool IsNew(const Item& item) const; // also what replaces an order, once that is gone
    bool PlacesNew() const { return IsNew() || option_ == AUTH_OPTION::Replace; }
    bool AwaitsName(const Item& item) const
    {
        return option_ == AUTH_OPTION::Cancel && item.sent && GetServerName(item.order).empty();
    }
    CString NameChange(const Item& item) const;
    CString DescribeSilence(const Item& item) const;

    const HWND manager_;
    const int number_;
    const AUTH_OPTION option_;
    const WndPtr<CWnd> owner_;
    const HWND view_;
    const SendWay::Confirm confirm_;
    const bool isForNow_;
    const bool goesOn_;
    const bool coversSales_;
    const bool isOnWindowsThread_;
    const std::function<bool()> handOver_;
    const std::function<CString()> onLeave_;
    bool hasBegun_ = false; // to send
    int unanswered_ = 0;    // as the deal manager counts them

    std::vector<Item> items_;
    std::vector<CString> quoted_; // symbols whose prices his limits need
    int pressDelay_ = 0;          // before them, of a new price
    bool isLate_ = false;         // they have taken too long
    bool mustAsk_ = false;
    std::shared_ptr<ITSObject> object_;
    int session_ = 0;
    int customer_ = 0;
    bool isDeclined_ = false;
    std::vector<Item*> covered_;  // leave when all others have been accepted
    std::vector<Item*> unnamed_;  // to be cancelled
    std::vector<Parcel> parcels_; // on their way
    const CEvent answered_{CEvent::Reset::ByHand};
    CTimer silence_{DealMgr(), [this] { OnSilence(); }};
    bool isOverdue_ = false;
    CEvent stop_;             // of the thread: the program ends
    CWorkerThread following_; // ends before all that it uses
};
