// The day's orders and fills of one account, up to date by themselves, and what the customer does with them. Which
// lists, columns and buttons there are is the derived window's.
#pragma once

#include "kyReport/ReportCtrl.h"
#include "kyTrade/DealMgr.h"
#include "kyTrade/DoublePress.h"
#include "kyTrade/TradeMessages.h"
#include "trade/login/RequestWnd.h"
#include "trade/reports/QuickQueryRec.h"
#include "ui/Controls.h"
#include "ui/Seen.h"

#include <set>

class CMenu;
struct LmTradeNotify;
struct RvNotify;

struct ReportLayout {
    enum class Split { SideBySide, Stacked };

    std::span<const int> orders; // columns from left to right; none: there is no such list
    std::span<const int> fills;
    Split split = Split::SideBySide;
    CQuickQueryRec::Decimals prices = CQuickQueryRec::Decimals::AsNeeded;
};

class CTradeReportCore : public CWnd
{
public:
    static constexpr ControlId<CComboBox> kAccounts{1322};
    static constexpr ControlId<CButton> kQuery{6677};
    static constexpr ControlId<CButton> kSelect{742};
    static constexpr ControlId<CButton> kDelete{740};
    static constexpr ControlId<CButton> kStyle{741};
    static constexpr ControlId<CButton> kPending{652};
    static constexpr ControlId<CButton> kFirstMarket{1211};
    static constexpr ControlId<CStatic> kStatus{1102};
    static constexpr ControlId<CRevUvezudAzev> kOrders{6947};
    static constexpr ControlId<CRevUvezudAzev> kFills{6948};

    bool SelectAccount(AccountKind market, const CString& tradeID); // empty: his last one of that market
    std::optional<AccInfo> GetSelectedAccount() const;
    AccountKind GetMarket() const { return market_; }
    bool IsQuerying() const { return requests_.IsPending(); }
    bool HasPendingAccount() const { return !pending_.empty(); }

    CRevUvezudAzev& GetOrdersReport() { return orders_.report; }
    CRevUvezudAzev& GetFillsReport() { return fills_.report; }
    const CQuickQueryList& GetOrders() const { return orders_.rows; }
    const CQuickQueryList& GetFills() const { return fills_.rows; }

    void Reload(); // after a login, a logout or a change of accounts
    void StartQuery();
    void Relayout(); // the derived window has another layout now

protected:
    CTradeReportCore();
    ~CTradeReportCore() override;

    void SetPlace(CString place) { place_ = std::move(place); } // in a page: see CDealMgr::GetAccountOf

    // --- What differs
    virtual ReportLayout GetReportLayout() const = 0; // of GetMarket
    virtual void SwitchStyle() = 0;
    virtual void OnMarketChanged() {} // another one than before is shown
    virtual void OnAccountChosen();
    virtual void OnQueryButton();
    virtual void PrepareRows(CQuickQueryList& /*orders*/, CQuickQueryList& /*fills*/) {} // of an account or a layout
    virtual void ShowSelectMenu();
    virtual double GetSplitRatio() const { return 0; } // 0: in the middle
    virtual void SetSplitRatio(double) {}
    struct BarItem {
        CWnd* control;
        int width;
    };
    virtual std::vector<BarItem> BuildControlRows() = 0; // from left to right, as far as they are to be seen

    void SetMarket(AccountKind market) { market_ = market; } // Reload then begins with an account of it
    void Rearrange();                                        // PrepareRows has others now
    void SetStatus(const CString& text) { status_.SetWindowText(text); }
    bool HasMarket(int place) const; // an account for that of markets_
    bool HasSeveralMarkets() const { return HasMarket(0) + HasMarket(1) + HasMarket(2) > 1; }
    bool CreateButton(CButton& button, int id, const CString& text, ControlStyle style = {});
    void CheckOrders(CQuickQueryList::Ticks ticks);
    void DeleteChecked();
    OrderArray CollectCheckedOrders(); // he is told when there are none
    CString DescribeNothingOpen();
    // The orders of this account, when he pressed. They may have changed since.
    bool HasReadOrders() const { return orders_.rows.IsKnown() && HasBeenRead(knownSince_); }
    // Shows them and sends exactly these; a new price or volume he enters first.
    void ChangeOrders(OrderArray orders, AUTH_OPTION option, SendWay::Confirm confirm = SendWay::Confirm::AsSet);
    void DropMenu(CMenu menu, const CButton& button);
    void Layout();

    bool OnCreate() override;
    void OnDestroy() override;
    void OnSize(CSize) override { Layout(); }
    void OnEraseBkgnd(CDC& dc) override;
    void OnMouseMove(Keys keys, CPoint at) override;
    void OnLButtonDown(Keys keys, CPoint at) override;
    void OnLButtonUp(Keys, CPoint) override { ReleaseCapture(); }
    bool OnSetCursor(CPoint at) override;
    void OnSetFocus() override { GetFrontReport().SetFocus(); }
    bool PreTranslateMessage(const Msg& msg) override;

    CComboBox accountBox_;
    std::array<CButton, 3> markets_;
    CButton query_;
    CButton select_;
    CButton delete_;
    CButton style_;
    CButton pendingMark_;
    CStatic status_;
    CDoublePress press_; // of a button that cancels

private:
    struct List {
        CRevUvezudAzev report;
        CQuickQueryList rows;
        std::shared_ptr<CQuickQueryRec> record;
        CString failure; // of the last query
        CString GetFocusedID() const { return rows.GetRowID(report.GetFocusedRow()); }
    };

    // TradeReportCore.cpp
    CRevUvezudAzev& GetFrontReport() { return IsShown(orders_) ? orders_.report : fills_.report; }
    bool IsShown(const List& list) const;
    bool HasTitles() const;
    void BuildLists();
    int PlaceControls();
    CRect GetSplitterRect() const;

    // TradeReportQueries.cpp
    void ShowAccount(int place);
    void OnMarketButton(int place);
    void OnDealChanged();
    void Ask(ITSObject& object, List& list);
    void OnQueryResult(List& list, const ResultPtr& result);
    void ShowRows(List& list, const CString& focusedID);
    void OnTradeNotify(const LmTradeNotify& notify);
    void OnRefreshQuery(HWND sender, AccountKind market);
    int OnRvNotify(const RvNotify& notify);
    void SwitchToPendingAccount();
    void OnBlink();
    void ShowPendingMark();
    void ClearMarks();

    // TradeReportActions.cpp
    void OnOrderResults(const OrderResults& results);
    void OnOrdersOverdue() { orders_.report.RedrawControl(); } // whose rows say so
    List& GetList(const ReportCell& cell);
    void OnBeforeDraw(const ReportCell& cell);
    void OnSort(const ReportCell& title);
    void OnClick(const ReportCell& cell);
    void OnRowButton(const ReportCell& cell);
    void OnStateLink(const ReportCell& cell);
    void OnDoubleClick(const ReportCell& cell);
    bool OnKey(const ReportCell& cell, Key key);
    void SelectOrders(int place);

    List orders_;
    List fills_;
    AccountKind market_ = AccountKind::Securities;
    std::vector<AccInfo> accounts_; // as they stand in the box
    CString login_;
    struct Account {
        AccountKind market = AccountKind::None;
        CString tradeID;
        friend bool operator==(const Account&, const Account&) = default;
    };
    Account shown_;
    CString place_;
    std::int64_t knownSince_ = 0;              // its orders
    std::map<AccountKind, CString> lastShown_; // also before a logout
    std::vector<Account> pending_;             // they have reports that he has not seen; the oldest first
    CRequestWnd requests_;
    bool isOutdated_ = true;
    int barHeight_ = 0;
    CTimer delay_{this, &CTradeReportCore::StartQuery};
    CTimer blink_{this, &CTradeReportCore::OnBlink};
    CTimer marksEnd_{this, &CTradeReportCore::ClearMarks};
};
