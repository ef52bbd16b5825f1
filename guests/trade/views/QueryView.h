// A list of what the server knows of an account. What it asks and shows is data (QueryViews.cpp).
#pragma once

#include "trade/views/PricedRows.h"
#include "trade/views/QueryItem.h"
#include "trade/views/TitleViews.h"

#include <set>
#include <span>

struct QueryColumn {
    TextId title;
    QueryCell (*read)(const COrder& row);
    unsigned markets = ~0U; // of the namespace support: in whose lists it stands
    bool isNumber = false;
    bool showsSide = false;                            // in the color of buying or selling
    enum Price { Still, Follows, Gain } price = Still; // Follows: read anew with each price of its product
    // Makes a copy of the row the order that closes it, but for the price. False: there is nothing to close here, so
    // the number is no link.
    bool (*close)(COrder& order) = nullptr;
    bool leavesPrice = false; // to the form
    TextId group{0};          // a title that it shares with its neighbours
    bool isMinor = false;     // the short style leaves it out
    bool hidesEmpty = false;  // it is there only while a row has something for it
};

struct QueryViewInfo {
    const char* className;
    int viewData = -1; // -1: any
    AccountKind market = AccountKind::Securities;
    bool hasDates = false;
    RequestPtr (*ask)(ITSObject& object, AccountKind market, int firstDate, int lastDate);
    // Each begins as a copy of the blank row, which has the account. Its SubOrders stand below it.
    std::vector<COrder> (*read)(const ResultPtr& result, const COrder& blank);
    std::span<const QueryColumn> columns;
    // In place of `read`: which of the day's orders are its rows. They have buttons for what may still be done to them.
    bool (*picks)(const LMP_QUERYORDER_RECORD& order) = nullptr;
};

class CQueryView : public CViewStrategyTitleReport
{
public:
    static constexpr int kButtons = 0; // the item of these; the columns follow

    explicit CQueryView(const QueryViewInfo& info);
    ~CQueryView() override;

    const COrder* GetRowOrder(int row); // null beyond its rows

    bool SetOrder(const OrderArray& orders) override; // that he has just sent: the list begins with them
    bool OffersOrders() const override { return std::ranges::any_of(columns_, &QueryColumn::close); }

protected:
    CQueryView(const QueryViewInfo& info, const Traits& traits);

    const QueryViewInfo& GetInfo() const { return *info_; }
    const std::vector<QueryColumn>& GetQueryColumns() const { return columns_; } // from kButtons + 1 on
    static COrder* GetOrder(CXTPReportRecord* record);                           // null: it is none of its rows
    void SetInfo(const QueryViewInfo& info); // its columns are others now, without rows

    bool OnCreate() override;
    RequestPtr MakeRequest(ITSObject& object) override;
    void HandleResult(const std::vector<Answer>& answers) override;
    CString IdentifyRecord(const CXTPReportRecord& record) const override;
    void ResetView() override;
    void FollowMarket() override;

private:
    class CRow;
    void BuildColumns();
    std::shared_ptr<CRow> MakeRow(COrder order);
    bool MakeItem(CXTPReportRecord& record, const COrder& row, int index);
    void ShowPrices(CXTPReportRecord& record);
    int OnRvNotify(const RvNotify& notify);
    void OnLink(const ReportCell& cell);
    void OnButton(const ReportCell& cell);
    void OnDoubleClick(const ReportCell& cell);
    bool OnKey(const ReportCell& cell, Key key);
    void Change(COrder order, AUTH_OPTION option);
    void BeginWithSent();
    void OnOrderResults(const OrderResults& results);
    void OnQueryFailed() override;
    void ReadAnew(const COrder& told, bool hasChanged = false); // the row of one of the day's orders
    void ReadAllAnew();
    void ReadCells(CXTPReportRecord& record);

    const QueryViewInfo* info_;
    std::vector<QueryColumn> columns_; // those of its market
    CPricedRows priced_;
    std::map<int, std::size_t> longest_; // of the texts that change with the market, by their columns
    bool isTooNarrow_ = false;
    std::set<CString> sent_; // that are not in the list yet
};
