// What several windows want to know of the customer's accounts, asked once for all of them and kept up to date as long
// as one of them listens. All is of the active service, and gone at its logout. On the windows' thread.
#pragma once

#include "LmProxy2/Queries.h"
#include "LmProxy2/TradeNotify.h"
#include "kyTrade/Order.h"
#include "kyUtil/NotifyWndList.h"
#include "ui/Wnd.h"

// One query for each account. While one runs, wishes for another wait and become one. One that fails is asked once
// more: without it a fill would stay unseen until the next report.
class CAccountQueries : public CWnd
{
public:
    enum class Asked { AtEachLogin, AtEachReport };
    bool Init(CWnd& parent, Asked when);

    bool AddNotifyWnd(HWND window);
    bool RemoveNotifyWnd(HWND window);
    void SetQueryData();                                   // asks again for all accounts
    void AskIfFailed(const AccInfo& account);              // last time, so that nobody knows when it is asked again
    std::int64_t GetAskedAt(const AccInfo& account) const; // for the last good answer, in ticks; 0: there is none

protected:
    CAccountQueries();

    void Ask(AccountKind market, const CString& account);
    void DropAnswer(AccountKind market, const CString& account); // that is on its way: it was asked for too early
    virtual bool IsWanted() const { return listeners_ > 0; }
    virtual RequestPtr MakeRequest(ITSObject& object, AccountKind market) const = 0; // null: nothing of this market
    virtual void TakeResult(const AccInfo& account, const ResultPtr& result) = 0;
    virtual void Forget() = 0;
    virtual void OnReport(const LmTradeNotify& /*notify*/) {} // before it asks for another answer

    CNotifyWndList windows_;

private:
    struct Query {
        AccInfo account;
        RequestPtr request;
        bool isWantedAgain = false;
        bool hasFailed = false; // the last time
        std::int64_t askedAt = 0;
    };
    int Find(const AccInfo& account) const; // its place, or their number
    void Start(int place);
    void OnDone(int place);
    void OnDealChanged();
    void OnTradeNotify(const LmTradeNotify& notify);
    void OnRefreshQuery(HWND sender, AccountKind market);

    std::vector<Query> queries_;
    std::pair<const ITSObject*, int> session_; // in which they were asked
    int listeners_ = 0;
};

inline constexpr Message<void()> WM_DEALSCHANGED{0x538};

// A new order, from the press that sends it.
struct SentOrder {
    std::shared_ptr<COrder> order;          // gets its name with the answer
    HWND view;                              // that has ordered it
    bool hasLeft = false;                   // else it awaits its quote, or the answer to another order
    bool isUnwanted = false;                // will be cancelled with the answer, or not leave
    CEvent answered{CEvent::Reset::ByHand}; // or nothing has left
    std::int64_t answeredAt = 0;
    bool hasEnded = false; // filled or cancelled, as a list has told
    CString replaced;      // by it, as the server names that one; empty: none
};

// The day's orders and fills. Its windows get WM_DEALSCHANGED, also when these could not be had.
class CTradeCenter : public CAccountQueries
{
public:
    bool HasQueryData(const AccInfo& account) const { return days_.contains({account.kind, account.tradeID}); }
    // The last query has failed, or an answer was lost since: there may be orders that nobody sees.
    bool IsOutdated(const AccInfo& account) const { return outdated_.contains({account.kind, account.tradeID}); }
    SharedOrders GetOrders(const CString& symbol = {}, const CString& account = {}) const; // empty: of all
    SharedOrder FindOrder(const COrder& order) const; // as it stands now; null: not there
    bool Renew(COrder& order) const;                  // what he still looks at becomes so; false: not there

    // --- On their way, from whichever window. Who cancels all his orders also means those that no list has yet: the
    // gate cancels these very ones as soon as the brokerage has named them.
    // Lately, without those that have ended, that it is too late to cancel or that stand in the caller's list. One
    // that has no name yet may stand there too: nothing else tells it from another order on the same terms.
    OrderArray ListSent(const CString& account, const std::set<CString>& listed) const;
    void NoteEnded(AccountKind market, const CString& account, const ResultPtr& list); // whoever has asked for it
    OrderArray ListUnlisted(const CString& account, const CString& symbol) const;      // that the day's own list lacks
    // Whether some of a position may have gone since its list was asked for, at these ticks. 0 or less: nobody knows
    // when. Only who listens here knows. Orders with this number or a later one do not count.
    static constexpr int kAll = std::numeric_limits<int>::max();
    bool MayBeClosed(const CString& account, const CString& symbol, std::int64_t askedAt, int number = kAll) const;
    bool TakeBack(HWND view); // what has not left there; false: nothing
    // What is left to cancel of them: not what is being cancelled, but what is on its way to replace it.
    OrderArray ListToCancel(OrderArray orders) const;
    // One of a list is being cancelled until a list comes that was asked for after the answer.
    bool IsCancelling(const COrder& order) const;
    bool IsChanging(const COrder& order) const;        // or cancelling it
    CString DescribeChange(const COrder& order) const; // what is on its way, in a list's words; empty: nothing

    // --- For the gate
    void Doubt(const COrder& order); // whose answer was lost: its account's list counts once it has been asked for anew
    bool HasBeenCancelled(const COrder& order) const; // lately, by its name: whoever did that tells what came of it
    std::shared_ptr<SentOrder> AddSent(const COrder& order, HWND view = {});
    std::shared_ptr<SentOrder> FindSent(const COrder& order) const; // of one from the list above
    void BeginCancelling(const COrder& order);
    void EndCancelling(const COrder& order, bool isAccepted);
    bool HasBeenReduced(const COrder& order) const; // lately, or is being so
    void BeginChanging(const COrder& order);
    void EndChanging(const COrder& order);

private:
    using OrderKey = std::tuple<AccountKind, CString, CString>;
    static constexpr auto kNever = std::numeric_limits<std::int64_t>::min();
    static constexpr auto kUnanswered = std::numeric_limits<std::int64_t>::max();
    struct Cancellation {
        std::int64_t until = kNever; // the ticks from which it may be repeated
        bool isAccepted = false;
        std::int64_t acceptedAt = kNever; // a list that was asked for before does not know of it
    };
    static OrderKey GetKey(const COrder& order);
    OrderArray CollectSent(const CString& account, const std::set<CString>& listed) const;
    bool CanTakeBack(const COrder& order) const;
    Cancellation GetCancellation(const COrder& order) const;
    bool MissesCancellation(const COrder& order) const; // its list was asked for before the answer
    bool IsPast(const SentOrder& sent) const;
    void ForgetOld();
    void NoteMissed(const AccInfo& account, const ResultPtr& former, const ResultPtr& day);
    bool IsWanted() const override { return isAlone_ || CAccountQueries::IsWanted(); }
    RequestPtr MakeRequest(ITSObject& object, AccountKind market) const override;
    void TakeResult(const AccInfo& account, const ResultPtr& result) override;
    void Forget() override;
    void OnReport(const LmTradeNotify& notify) override;

    std::map<std::pair<AccountKind, CString>, ResultPtr> days_;
    std::set<std::pair<AccountKind, CString>> outdated_;
    std::map<int, std::shared_ptr<SentOrder>> sent_; // by their numbers, which rise
    int lastNumber_ = 0;
    std::map<OrderKey, Cancellation> cancelling_; // lately
    std::set<OrderKey> changing_;
    std::map<OrderKey, std::int64_t> reduced_;                       // lately, at these ticks
    std::map<std::pair<CString, CString>, std::int64_t> reportedAt_; // of an account and a product; empty: of all
    // Nobody else tells of orders. A form may hold what he has taken from a list that is closed by now.
    bool isAlone_ = false;
    std::int64_t forgotAt_ = 0;
};

bool CanCancel(const LMP_QUERYORDER_RECORD& order);
bool CanRest(const COrder& order); // else it is filled at once or not at all, and leaves nothing to cancel

// One whose fills are not told one by one has them as one, at its average price.
std::vector<LMP_QUERYMATCH_RECORD> ListFills(const LMP_QUERYORDER_RECORD& order);

// False: the query has failed, and what was known stays.
inline constexpr Message<void(AccountKind market, const CString& account, bool isKnown)> WM_HOLDINGSREADY{0x53C};

inline constexpr Message<void(const CString& account, bool isKnown)> WM_CREDITREADY{0x53D};

// For how much an account may buy in Taiwan, in dollars.
struct CreditAmount {
    double granted = 0;
    double used = 0; // by positions and working orders
    double available = 0;
};

// The holdings of stocks, in Taiwan and Hong Kong. Its windows get WM_HOLDINGSREADY.
class CServiceCenter : public CAccountQueries
{
public:
    CServiceCenter();
    ~CServiceCenter() override;

    void QueryStockHolding(const CString& account) { Ask(AccountKind::Any, account); }
    // None before the first answer; all is 0 when the account holds none of it.
    std::optional<LMP_HOLDING_RECORD> GetQueryData(const AccInfo& account, const CString& symbol) const;

    void QueryCreditAmount(const CString& account);                            // WM_CREDITREADY follows
    std::optional<CreditAmount> GetCreditAmount(const CString& account) const; // none before the first answer

private:
    class CCredits;

    RequestPtr MakeRequest(ITSObject& object, AccountKind market) const override;
    void TakeResult(const AccInfo& account, const ResultPtr& result) override;
    void Forget() override;

    std::map<std::pair<AccountKind, CString>, LmList<ITSResultHolding>> holdings_; // both markets may know the same id
    std::unique_ptr<CCredits> credits_;                                            // from the first question on
};
