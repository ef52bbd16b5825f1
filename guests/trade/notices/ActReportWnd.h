// Tells the customer what becomes of his orders, once: by a sound, and by a popup or a row in a list. Never seen
// itself.
#pragma once

#include "kyTrade/TradeMessages.h"
#include "services/MsgSymbol.h"
#include "trade/login/RequestWnd.h"
#include "trade/notices/ReportRows.h"
#include "trade/notices/UnreadReports.h"
#include "ui/Timer.h"

class CPopup;
class CWinActReportDlg;

// To the main window in which he works, when he clicks on a report: the text of BuildReportOpenCommand. False: nobody
// shows it.
inline constexpr Message<bool(const CString& command)> WM_OPENREPORT{0x5CB};

// To its parent.
inline constexpr Message<void()> WM_REPORTSETTINGS{0x5CA}; // he has changed them
inline constexpr Message<void(const COrder& fill)> WM_FILLREPORT{0x5CC};

class CActReportWnd : public CWnd
{
public:
    CActReportWnd();
    ~CActReportWnd() override;

    void FilterOrderReport(const COrder& report);  // as far as he wants to know
    void TellResults(const OrderResults& results); // what went well waits for its pushed rows
    // Whatever his switches say: at once to who trades now or has just left, and to others once they are back.
    void TellOwners(std::vector<COrder> reports);
    void Forget(const CString& service); // its user has gone

    static void OpenReportNotification(const COrder& report);

protected:
    bool OnCreate() override;
    void OnDestroy() override;

private:
    struct Account {
        AccInfo whose;
        CReportRows rows;
        std::vector<ReportRow> waiting; // for the list of its orders
        bool isAsking = false;
    };
    using AccountKey = std::tuple<CString, AccountKind, CString>; // service, kind and id
    struct Popup {
        WndPtr<CPopup> window;
        COrder report;          // that it leads to
        std::int64_t since = 0; // of the newest that has gone wrong, where it counts several
    };
    using OrderKey = std::tuple<CString, CString, CString>; // service, account and id
    struct Untold {
        std::vector<COrder> reports;
        std::map<OrderKey, unsigned> told; // by rows that were quicker than the answer, and the kinds of change
    };
    using AccountName = std::pair<CString, CString>; // service and id
    struct Known {                                   // to him who is here
        RowPlace last;
        RowPlace newsBegin; // the last one before this login
        bool isDeaf = true; // until its line of reports stands
    };

    void OnMsgNews(MsgKind kind, const CMsgSymbol& subscription);
    bool MayMissRows(const AccountName& name, const Known& known) const;
    void AskForOrders(const AccountKey& key);
    void NoteTold(const COrder& report);
    void OnDealChanged();
    void BeginLogins();
    void LeaveCustomer();
    void KeepUntold(int run, std::vector<COrder> reports);
    void EndUntold(int run, bool isRead);
    void Withdraw(const std::function<bool(const COrder& report)>& isMeant);
    void ShowList(bool show);
    void KeepUnread(const CPopup& popup);
    void StoreUnread();
    void StoreMeanwhile(bool& isStored);
    void ShowActWarnning(const COrder& report);
    void ShowPopup(const COrder& report);
    void CountReport(const COrder& report, std::int64_t since);
    void ListCounted();
    std::vector<Popup> ListPopups() const;
    void OnPopupNotify(CPopup& popup, int item);
    void EditSettings();

    std::map<AccountKey, Account> accounts_;
    std::map<AccountName, Known> known_;
    std::map<OrderKey, std::vector<COrder>> accepted_; // the answers, until rows have told of them
    CRequestWnd requests_;
    std::vector<COrder> waiting_; // for the next login of their owner, until the disk has taken them
    std::vector<Popup> popups_;   // the oldest first
    struct {
        Popup popup;
        std::vector<std::pair<COrder, bool>> reports; // and whether he had read them before
        int failures = 0;
    } more_; // for which there was no room
    const std::unique_ptr<CWinActReportDlg> list_;
    std::map<int, Untold> untold_; // by run of the gate: on its way, or in a box that he has yet to close
    CUnreadReports unread_;
    CTimer storing_{this, &CActReportWnd::StoreUnread};
};
