// The strategies that the customer holds in one account, with their gains as they live, beside what that holds. He
// corrects them here, and orders them once more or the other way round.
#pragma once

#include "kyStock/StockkeyPool.h"
#include "trade/strategies/analysis/StrategyPanes.h"
#include "trade/strategies/rules/RuleBase.h"
#include "trade/strategies/tracking/TrackRows.h"
#include "trade/views/TitleViews.h"

class CViewStrategyTrack : public CViewStrategyTitleReport
{
public:
    static constexpr ControlId<CRevUvezudAzev> kTotals{6948};

    CViewStrategyTrack();
    ~CViewStrategyTrack() override;

    void OnInitialUpdate() override;
    bool OffersOrders() const override { return true; }
    bool SetOrder(const OrderArray& added) override { return SelectAccount(added.front()->DealAcc); } // he sees them
    CRevUvezudAzev& GetTotals() { return totals_; }
    CStrategyPanes& GetPanes() { return panes_; }
    CString GetTotalPLText() const { return totalPL_.GetWindowText(); }
    // Of all that can have a gain. None while there is nothing, or a price is missing.
    std::optional<double> CalcTotalPL();

protected:
    bool OnCreate() override;
    void OnDestroy() override;
    void LayoutBody(const CRect& body) override;

    RequestPtr MakeRequest(ITSObject& object) override;
    void HandleResult(const std::vector<Answer>& answers) override;
    void OnAnswered() override {}
    void ResetView() override;
    CString IdentifyRecord(const CXTPReportRecord& record) const override;

private:
    std::vector<CStrategyHistoryItem> GetStrategies() const; // of the chosen account
    void FollowStrategies();
    void Reload();
    void PurgeUnsupported();
    void ShowTotals();
    void ShowTotalPL();
    void ShowAnalysis();
    int OnRvNotify(const RvNotify& notify);
    void UpdateQuotes();
    void OnTicked(const ReportCell& cell);
    void OnRowButton(const ReportCell& cell);
    void DeleteStrategy(const CStrategyHistoryItem& item, TextId question);
    void EditStrategy(CStrategyHistoryItem item);
    // Where the account does not hold what these orders would close. Once he agrees, they may open it.
    bool AskForOpening(const CStrategyHistoryItem& item, const OrderArray& closing);
    void SendToDeal(const CTrackDetailRec& row, bool reverse);

    CStatic title_;
    CStatic totalPL_;
    CStatic totalsTitle_;
    CRevUvezudAzev totals_;
    CStrategyPanes panes_;
    indexoptions::CQuotes index_;
    CStockkeyPoolMgr quotes_;
    int subscription_ = 0;
    CTimer following_{this, &CViewStrategyTrack::FollowStrategies};
    CTimer update_{this, &CViewStrategyTrack::UpdateQuotes};
    std::set<CString> unticked_;     // by their keys
    std::optional<OrderArray> open_; // what the account holds; none until it has told that
};
