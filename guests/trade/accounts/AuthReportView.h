// Views whose rows are those of account reports: orders with their fills, holdings as the day has moved them, loans.
#pragma once

#include "kyStock/StockkeyPool.h"
#include "trade/accounts/records/AuthReportKinds.h"
#include "trade/views/TitleViews.h"

#include <set>

struct AuthViewInfo;

class CAuthReportView : public CViewStrategyTitleReport
{
public:
    explicit CAuthReportView(const AuthViewInfo& info);
    ~CAuthReportView() override;

protected:
    bool OnCreate() override;
    RequestPtr MakeRequest(ITSObject& object) override;
    void HandleResult(const std::vector<Answer>& answers) override;
    void ResetView() override;
    CString IdentifyRecord(const CXTPReportRecord& record) const override;
    void FollowMarket() override;

private:
    int OnRvNotify(const RvNotify& notify);
    void NoteFolded();

    const AuthViewInfo& info_;
    const std::shared_ptr<ReportScheme> scheme_ = std::make_shared<ReportScheme>(ReportScheme::Light);
    std::set<CString> folded_; // orders whose fills he has put away
    CStockkeyPoolMgr quotes_;  // of their products
    int list_ = 0;
    CTimer following_{this, &CAuthReportView::FollowMarket};
};

// Without a window. Null: no such view has that name.
std::unique_ptr<CViewBase> MakeAuthReportView(const CString& className, int viewData);
