// The base of views that ask the server: an account, perhaps two dates, a button, and a line that says how things
// stand. A view asks only while it is in front; what happened meanwhile is asked for when it comes back.
#pragma once

#include "LmProxy2/Request.h"
#include "kyReport/ReportCtrl.h"
#include "trade/views/ViewBase.h"
#include "ui/Edits.h"

struct LmTradeNotify;
class RvNotify;

class CViewStrategyTitleBase : public CViewStrategyBaseFooter
{
public:
    static constexpr ControlId<CComboBox> kAccounts{670};
    static constexpr ControlId<CDateTimeCtrl> kFrom{1353};
    static constexpr ControlId<CDateTimeCtrl> kTo{1354};
    static constexpr ControlId<CButton> kQuery{1101};
    static constexpr ControlId<CStatic> kStatus{1102};

    bool SelectAccount(const CString& tradeID);
    std::vector<AccInfo> GetSelectedAccounts() const; // one, or all
    bool IsQuerying() const { return !requests_.empty(); }
    bool IsCurrent() const { return !isOutdated_ && !IsQuerying(); } // nothing has called for another answer
    void Reload() { Requery(); }

    void OnInitialUpdate() override;
    void ResetQuest() override;
    void EnableDeal(const CString& service, bool enable) override;
    bool PreTranslateMessage(const Msg& msg) override;

protected:
    struct Traits {
        AccountKind market = AccountKind::Securities;
        unsigned shown = 0; // of the namespace shows: it asks again when these change
        bool hasAllAccountsItem = false;
        bool hasDates = false;
        bool hasServerPrices = false; // or what the server reckons with them; these don't follow the market
    };
    struct Answer {
        AccInfo account;
        ResultPtr result; // a good one
    };
    explicit CViewStrategyTitleBase(const Traits& traits);

    virtual bool HasQuestion() const { return true; }      // before it asks by itself
    virtual CString FindObstacle();                        // why there is nothing to ask; it stands in the line
    virtual RequestPtr MakeRequest(ITSObject& object) = 0; // once for each selected account
    virtual void HandleResult(const std::vector<Answer>& answers) = 0;
    virtual void OnAsked() {}
    virtual void OnAnswered() {}
    virtual void OnQueryFailed() {} // it still shows the former result
    virtual void ResetView() = 0;   // what it shows is another account's, or nobody's
    virtual void LayoutBody(const CRect& body) = 0;

    virtual AccountKind GetFirstMarket() const { return traits_.market; } // whose account it begins with
    virtual std::vector<AccInfo> FindAccounts() const;
    virtual void OnAccountSelected() {} // before it asks for that account; none may be selected
    virtual void OnQueryButton();

    virtual std::vector<std::pair<CWnd*, int>> GetTitleControls() { return {}; } // of its own, with their widths

    void Requery(); // now if it is in front; never two at a time
    void StopQuery();
    int OnRvNotify(const RvNotify& notify);
    void ShowStatus(const CString& text) { status_.SetWindowText(text); }
    std::pair<int, int> GetDates() const { return {from_.GetDate(), to_.GetDate()}; }
    bool MayBeClosed(const COrder& position) const; // since its list was asked for; only who follows orders knows
    void FollowOrders();
    std::int64_t GetAskedAt() const { return askedAt_; } // for what it shows, in ticks

    bool OnCreate() override;
    void OnDestroy() override;
    void Layout(const CRect& content) override;

private:
    void InitDateRange();
    void FindToday();
    void FollowToday();
    bool HasToday() const { return !traits_.hasDates || to_.GetDate() >= today_; }
    void StartQuery();
    void Fail(const CString& reason);
    void OnAccountChosen();
    void OnAccountChange();
    bool IsHeld() const;
    void OnRequestDone(int) { TakeAnswers(); }
    void TakeAnswers();
    void OnTimeOut();
    void OnTradeNotify(const LmTradeNotify& notify);
    void OnRefreshQuery(HWND sender, AccountKind market);

    const Traits traits_;
    CComboBox accountBox_;
    CDateTimeCtrl from_;
    CDateTimeCtrl to_;
    CButton query_;
    CStatic status_;
    CString service_;
    std::vector<AccInfo> accounts_;
    bool showsAll_ = false;
    CString shownID_;
    std::vector<std::pair<AccInfo, RequestPtr>> requests_;
    CTimer timeOut_{this, &CViewStrategyTitleBase::OnTimeOut};
    CTimer delay_{this, &CViewStrategyTitleBase::Requery};
    CTimer release_{this, &CViewStrategyTitleBase::TakeAnswers};
    CTimer renewal_{this, &CViewStrategyTitleBase::Requery};
    int earliestDate_ = 0;
    int today_ = 0; // for orders; after the close it may be the next day
    bool isInFront_ = false;
    bool isOutdated_ = true;
    std::int64_t askedAt_ = 0;
};

// With one report below its title line.
class CViewStrategyTitleReport : public CViewStrategyTitleBase
{
public:
    static constexpr ControlId<CRevUvezudAzev> kReport{6947};
    CRevUvezudAzev& GetReport() { return *report_; }

    void DoPropExchange(CXTPPropExchangeXMLNode& px) override;

protected:
    explicit CViewStrategyTitleReport(const Traits& traits,
                                      std::unique_ptr<CRevUvezudAzev> report = std::make_unique<CRevUvezudAzev>());

    bool OnCreate() override;
    void OnSetFocus() override { report_->SetFocus(); }
    void OnTradeSettingChanged() override;
    void OnAsked() override;
    void OnAnswered() override;
    void ResetView() override;
    void LayoutBody(const CRect& body) override { report_->MoveWindow(body); }

    // The same in the next answer; empty: nobody can tell.
    virtual CString IdentifyRecord(const CXTPReportRecord& record) const = 0;
    CString IdentifyRow(int row) const;
    void MakeRowsAnew(const std::function<void()>& makeRecords);

    virtual void FollowMarket() {} // with all rows
    void FollowOnceSeen() { isBehind_ = true; }

private:
    void OnEraseBkgnd(CDC& dc) override;

    const std::unique_ptr<CRevUvezudAzev> report_;
    bool isBehind_ = false; // the market, as nobody has seen it since
};
