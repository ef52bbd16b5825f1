// The deal manager: which service is traded with, its accounts, the customer's trade settings, and the one gate through
// which every order, change and cancellation leaves the program. On the windows' thread, unless said otherwise. An
// empty service id is the active service.
#pragma once

#include "LmProxy2/Request.h"
#include "core/Damage.h"
#include "core/Thread.h"
#include "kyTrade/Order.h"
#include "kyTrade/TradeColor.h"
#include "kyTrade/TradeMessages.h"
#include "kyTrade/TradeSetting.h"
#include "kyUtil/NotifyWndList.h"
#include "kyUtil/SharedFile.h"
#include "ui/Timer.h"
#include "ui/Wnd.h"

#include <functional>
#include <set>

class CBrokerTerms;
class COrderRun;
class CServiceCenter;
class CStockAttr;
class CTradeCenter;

struct SendWay {
    enum class Confirm { AsSet, Always, Never }; // AsSet: unless he has switched it off

    // Of the confirmation, and of the box that says what went wrong. Without one no window opens, so nothing goes out
    // that needs a confirmation; the program tells of troubles in a notice.
    CWnd* owner = nullptr;
    HWND view; // gets WM_ORDERRESULTS
    Confirm confirm = Confirm::AsSet;
    // The call returns once they have left, and the view hears what came of them.
    bool goesOn = false;
    bool isForNow = false;    // one that would wait for its session does not go out
    bool coversSales = false; // what he sells leaves only once all that he buys is there to cover it
    // New ones belong to their keeper until this call, on the windows' thread, in the step that checks them and sends
    // them. False: he has ended them meanwhile, so that nothing leaves, and nothing is told.
    std::function<bool()> handOver{};
    // On the windows' thread, in the moment before they leave. What it returns is told to him, and holds them back.
    std::function<CString()> onLeave{};
};

struct SendResult {
    // Set once he has been told what came of them: of a way that goes on, all else here is unknown until then.
    CEvent answered{CEvent::Reset::ByHand, true};
    int accepted = 0;
    int unknown = 0; // their answers were lost
    CString trouble; // as the customer is told it; empty when all went well, or he declined

    // Something may stand at the server, or is on its way there.
    explicit operator bool() const { return accepted + unknown > 0 || !answered.IsSet(); }
};

struct HtmlTextMessage {
    CString url; // goes before the text
    CString html;
    CSize size;
    bool IsEmpty() const { return url.empty() && html.empty(); }
};

struct TradeDefaultSetting {
    bool allowsLongLasting = false;
    bool leavesOffsetOpen = false; // of a new futures leg
    bool showsDayTradeBox = false;
    bool showsDayTradeRatio = false;
    bool logsInAfterNewPassword = false;
};

// Of the order bar of a deal type: which conditions an order leaves when it is given a limit price.
struct TradeBarSetting {
    bool dropsFOK = true;
    bool dropsIOC = true;
};

class CDealMgr : public CWnd, public ILmLotSize
{
public:
    CDealMgr();
    ~CDealMgr() override;

    bool Init(CWnd& program); // after CStockMgr2. Its parent gets all WM_ORDERRESULTS
    void Term();

    // They get WM_DEALCHANGED, WM_LIMITSCHANGED, WM_DEALSETTLED, WM_ORDERDAY, WM_ORDERING, WM_ORDERSUNTOLD,
    // WM_UNTOLDENDED and WM_ORDERSOVERDUE.
    bool AddNotifyWnd(HWND window) { return windows_.Add(window); }
    bool RemoveNotifyWnd(HWND window) { return windows_.Remove(window); }
    bool HasNotifyWnd(HWND window) const { return windows_.Has(window); }

    // --- The gate
    // Checks the orders, their accounts and his safety limits; one refusal refuses all. Then it shows them, signs them
    // and sends exactly what it has shown, once. It returns with the answers written into the orders, unless its way
    // goes on.
    //
    // Messages go on while he looks and while the server answers: the caller's window may be gone afterwards. Another
    // thread may call it too, without an owner.
    SendResult SendOrder(const OrderArray& orders, AUTH_OPTION option, const SendWay& way);

    // Orders, changes and cancellations that have left, while he has not been told what came of them.
    int GetUnanswered() const { return unanswered_; }
    void AddUnanswered(int count) { unanswered_ += count; } // for the gate
    void DropAnswered();                                    // for the gate, once for each that has gone on
    // What has been done last with such orders, in any window or none, without an answer yet, or for a second.
    enum class Awaited { All, Overdue };
    std::optional<AUTH_OPTION> FindAwaited(Awaited which,
                                           const std::function<bool(const COrder& order)>& isMeant) const;
    void BeginAwaiting(const COrderRun& run) { awaited_.push_back(&run); } // for the gate, as the next four
    void TellUntold(int run, std::vector<COrder> reports) { windows_.Send(WM_ORDERSUNTOLD(run, std::move(reports))); }
    void EndUntold(int run, bool isRead) { windows_.Send(WM_UNTOLDENDED(run, isRead)); }
    void TellOverdue() { windows_.Send(WM_ORDERSOVERDUE()); }
    void EndAwaiting(const COrderRun& run);

    // Another one each time that somebody else takes the program over: what was ordered before is not told to him.
    int GetCustomer() const { return customer_; }
    void BeginCustomer();

    // Whether he has ordered since that market's session ended: before that he may not know that the next one has to
    // come first.
    bool OrdersAhead(const COrder& order) const { return ahead_.contains(ConvertTT2TDateType(order.TT)); }
    void BeginOrderingAhead(const COrder& order) { ahead_.insert(ConvertTT2TDateType(order.TT)); }
    void EndOrderingAhead(int market) { ahead_.erase(market); } // it trades again

    // What speaks against his account, its rights and its certificate, for a new order that goes out by itself later.
    // Empty: nothing.
    CString FindObstacle(const COrder& order) const;

    // Fills the trading date, and whether the market is suspended or the order waits for its session. Any thread.
    bool GetOrderTDate(COrder& order) const;
    // For which an order would go out now, yyyymmdd; 0: nobody knows. Any thread.
    int GetOrderDay(Lm_TT type, const CString& service = {}) const;
    int GetOrderDay(const CStockAttr& product) const;
    void TellOrderDay() { windows_.Send(WM_ORDERDAY()); } // for whoever learns of another one
    // "0": it could be traded now, "1": in its next session, "2": not, or nobody knows. Any thread.
    CString IsNowTrade(COrder order) const;
    static int ConvertTT2TDateType(Lm_TT type);            // the market of KYSGetTDate
    static CString XferErrorCode(const ITSResult& result); // why it has failed, in words for him

    // --- Services. None is loaded by a question here.
    CString GetActServiceTSID() const; // any thread; empty: there is none
    bool SetActService(const CString& service);
    CString Index2TSID(int index) const;
    TradeState TradeConnState(const CString& service = {}) const;
    bool IsLoggedIn(const CString& service = {}) const { return TradeConnState(service) == TradeState::Ready; }
    std::shared_ptr<ITSObject> GetTSObject(const CString& service = {}) const; // null before its first login

    // --- Accounts
    std::vector<AccInfo> GetAccounts(AccountKind market = AccountKind::Any, const CString& service = {}) const;
    // That he has chosen since the program began, or else his usual one, or else the one that he has used last in
    // a form before, or else the first. Lists follow his forms, but to look at an account in a list chooses none to
    // order for.
    enum class ChosenIn { Forms, Lists };
    std::optional<AccInfo> GetLastAccount(AccountKind market, ChosenIn where = ChosenIn::Forms) const;
    void SetLastAccount(AccountKind market, const CString& tradeID, ChosenIn where = ChosenIn::Forms);
    void StoreUsedAccount(AccountKind market, const CString& tradeID); // for the next start, also behind a crash
    // What stands in a page is made anew whenever he comes back to that, and goes on with the account that he has used
    // there. Empty: it is in no page, or he has used none.
    CString GetAccountOf(const CString& place, AccountKind market) const;
    void KeepAccountOf(const CString& place, AccountKind market, const CString& tradeID);
    // So do the terms of its order form: 100 shares would be 100 lots.
    std::optional<COrder> GetTermsOf(const CString& place, Lm_DEAL deal) const;
    void KeepTermsOf(const CString& place, const COrder& terms);
    void SetUsualAccount(AccountKind market, const CString& tradeID) { usualAccounts_[market] = tradeID; }
    std::optional<LMP_ACCOUNT_INFO> BuildRequestAccInfo(AccountKind market, const CString& tradeID,
                                                        const CString& service = {}) const;
    void UpdateAccount(const CString& service); // after its login, its logout, or a change of its accounts
    CTradeCenter& GetTradeCenter() const { return *tradeCenter_; }
    CServiceCenter& GetServiceCenter() const { return *serviceCenter_; }
    CBrokerTerms& GetBrokerTerms() const { return *brokerTerms_; }

    // --- The customer's settings
    // After a trouble his limits may be gone: he must be told.
    FileTrouble LoadSetting(const CString& folder, const CString& customer);
    CTradePriceSetting& GetTradeSetting() { return setting_; }
    CTradePriceSetting& RefreshTradeSetting(); // as another program on his folder has left it: for each order
    bool SaveTradeSetting();                   // and tells the windows. False: they wait until they can be stored
    bool SaveTradeSetting(const CTradePriceSetting& edited, const CTradePriceSetting& before); // of a dialog
    // Several customers may share the folder, or take turns within one login to the program.
    CString GetTrader() const;                  // who trades now, or would
    CString DescribeTrader() const;             // and with which service
    bool Confirms(const CString& ladders = {}); // whether he does, as CTradePriceSetting has it
    const CString& GetWatchGroupName() const { return watchGroup_; }
    void SetWatchGroupName(CString name) { watchGroup_ = std::move(name); }

    // --- What a service's file says; an unknown service says nothing.
    std::optional<ITSConfig> GetConfigObject(const CString& service = {}) const;
    unsigned GetSupportTrade(const CString& service = {}) const;
    unsigned GetAccountSupportTrade(const CString& service = {}) const;     // before the login all of the service
    std::vector<Lm_DEAL> GetTradeBarSeq(const CString& service = {}) const; // those that it supports
    std::optional<TradeBarSetting> GetTradeBarSetting(Lm_DEAL deal, const CString& service = {}) const;
    // What the condition of futures and options becomes with another price type: no market order can wait.
    Lm_COND ConditionForPriceKind(const COrder& order) const;
    // Whether it is a small contract, of which many are ordered at once. The deal is Futures or Option.
    bool CheckSpecilFutOpt(Lm_DEAL deal, const COrder& order) const;
    TradeDefaultSetting GetTradeDefaultSetting(const CString& service = {}) const;
    static std::vector<Lm_OFFSET> GetOffSetAry(Lm_DEAL deal);
    HtmlTextMessage GetHtmlTextMessage(const CString& key, const CString& service = {}) const; // "ExitMessage"
    HtmlTextMessage GetFooter(int id, const CString& service = {}) const;
    CXmlNode GetHomeLayout(const CString& service = {}) const; // a group of trade views of its own; mostly none
    CString GetTradeExe(const CString& service = {}) const;    // a companion that learns of orders, or empty
    int GetCASetting(const CString& service = {}) const;       // days before a certificate ends in which he is warned

    int GetLotSize(const std::string& stockId) override;

    CTradeColor oColor;
    bool bDelayQuery = false; // from a login until the program has shown its dialogs: lists ask nothing

private:
    CString Resolve(const CString& service) const { return service.empty() ? GetActServiceTSID() : service; }
    CXmlNode GetSetting(const CString& name, const CString& service) const;
    void OnOrderStep(const std::function<void()>& step);
    void OnMinute();
    void TellLogin();
    void ReadSetting(const CXmlNode& root);
    void TellLimits(const CTradeSafeSetting& before);

    const pthread_t thread_ = pthread_self();
    const std::unique_ptr<CTradeCenter> tradeCenter_;
    const std::unique_ptr<CServiceCenter> serviceCenter_;
    const std::unique_ptr<CBrokerTerms> brokerTerms_;
    CTimer minute_{this, &CDealMgr::OnMinute};
    CTimer settling_{this, [this] { windows_.Send(WM_DEALSETTLED()); }};
    CNotifyWndList windows_;
    int unanswered_ = 0;
    int customer_ = 0;
    std::set<int> ahead_;                             // markets of KYSGetTDate
    std::vector<std::unique_ptr<COrderRun>> goingOn_; // after their calls have returned
    std::vector<const COrderRun*> awaited_;           // from all threads, as they have left
    mutable std::mutex gate_;                         // guards the next
    CString active_;
    std::map<AccountKind, CString> usualAccounts_;                               // of who trades now
    std::map<std::tuple<CString, AccountKind, ChosenIn>, CString> lastAccounts_; // by customers who may come back
    std::map<std::tuple<CString, AccountKind, CString>, CString> placeAccounts_; // as well
    std::map<std::tuple<CString, Lm_DEAL, CString>, COrder> placeTerms_;
    CTradePriceSetting setting_;
    CString settingPath_;
    CString programUser_;
    CSharedFile settingFile_{{.flags = "Flags", .lists = "Prod", .version = 1}};
    CString watchGroup_;
};

CDealMgr* DealMgr(); // null before the program has one, and after its end
