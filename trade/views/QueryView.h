// A list of what the server knows of an account. What it asks and shows is data (QueryViews.cpp).
#pragma once

#include "trade/views/TitleViews.h"

#include <span>

struct QueryCell {
    CString text;
    std::optional<double> number; // by which it sorts
};

struct QueryColumn {
    TextId title;
    QueryCell (*read)(const COrder& row);
    unsigned markets = ~0U; // of the namespace support: in whose lists it stands
    bool isNumber = false;
    bool showsSide = false; // in the color of buying or selling
};

struct QueryViewInfo {
    const char* className;
    int viewData = -1; // -1: any
    AccountKind market = AccountKind::Securities;
    bool hasDates = false; // then it does not follow the day's reports
    RequestPtr (*ask)(ITSObject& object, AccountKind market, int firstDate, int lastDate);
    // Each begins as a copy of the blank row, which has the account. Its SubOrders stand below it.
    std::vector<COrder> (*read)(const ResultPtr& result, const COrder& blank);
    std::span<const QueryColumn> columns;
    bool changesOrders = false; // each row has the buttons for what may still be done to it
};

class CQueryView : public CViewStrategyTitleReport
{
public:
    static constexpr int kButtons = 0; // the item of these; the columns follow

    explicit CQueryView(const QueryViewInfo& info);
    ~CQueryView() override;

    const COrder* GetRowOrder(int row); // null beyond its rows

protected:
    bool OnCreate() override;
    RequestPtr MakeRequest(ITSObject& object) override;
    void HandleResult(const std::vector<Answer>& answers) override;

private:
    std::shared_ptr<CXTPReportRecord> MakeRecord(COrder row, bool hasButtons) const;
    void OnButton(const ReportCell& cell);
    void OnDoubleClick(const ReportCell& cell);
    bool OnKey(const ReportCell& cell, Key key);
    void Change(COrder order, AUTH_OPTION option);

    const QueryViewInfo& info_;
    std::vector<QueryColumn> columns_; // those of its market
    bool isChanging_ = false;
};
