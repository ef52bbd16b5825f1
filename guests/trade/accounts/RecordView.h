// A list of what the server has on record: payments, gains, quotas. Each row is one of its records, each column a field
// of that. What it asks and shows is data.
#pragma once

#include "KYSProxy/KYSTypes.h"
#include "kyTrade/Order.h"
#include "trade/views/TitleViews.h"

#include <span>

enum class FieldKind {
    Text,
    State,       // a text that changes while the row stays what it is
    Product,     // fields in pairs, each a name and an id: one for each leg
    Side,        // a field for each leg
    Credit,      // cash, margin or short
    ProductType, // of futures and options
    Day,
    Clock,
    Moment, // its time and its trading day, and its date where the record tells it
    Count,
    Money,      // of several fields the sum
    Price,      // a field for each leg
    OrderPrice, // the second field tells the kind of price, which may be the market's
    Percent,
    Share, // 0.6 is 60%
    Ratio, // of the first field to the second
    YesNo,
    Stopped,      // Y or N
    Button,       // has the column's title, and makes an order
    Subscription, // to new shares: whether he may still subscribe, and whether he may call that off
};

// To its parent: he has marked another row, or clicked on this one once more.
inline constexpr Message<void()> WM_ROWMARKED{0x576};

// From a row, whose account it has already. False: there is nothing to order.
using MakeOrder = bool (*)(const CXmlNode& record, COrder& order);

// Of a position: a digit or a word, or "S" where it was sold before it was bought. None when nobody knows the code.
std::optional<Lm_OT> ReadCredit(const CString& code);

struct RecordColumn {
    TextId title;
    const char* fields; // attributes of the record, between blanks
    FieldKind kind = FieldKind::Text;
    TextId group{0}; // a title that it shares with its neighbours
    MakeOrder makeOrder = nullptr;
};

struct RecordViewInfo {
    const char* className;
    AccountKind market;
    TSCommandID command; // that asks, and changes nothing
    std::span<const RecordColumn> columns;
    enum Span { Now, Past } span = Now; // Past: on the days that he chooses
    const char* sumBy = "";             // records that agree in these fields are one row
    const char* only = "";              // "F5=5": others are left out
    const char* endpoint = "";          // asked by its name, in place of a command
    bool hasTotals = false;
    MakeOrder makeOrder = nullptr; // of a whole row, which it closes
};

class CRecordView : public CViewStrategyTitleReport
{
public:
    explicit CRecordView(const RecordViewInfo& info);
    ~CRecordView() override;

    bool OffersOrders() const override { return std::ranges::any_of(info_.columns, &RecordColumn::makeOrder); }
    // Of the focused row, or none.
    std::optional<COrder> GetRowOrder() { return MakeRowOrder(GetReport().GetFocusedRow(), info_.makeOrder); }

protected:
    void ClearRows(); // he asks for other rows
    const RecordViewInfo& GetInfo() const { return info_; }

    bool OnCreate() override;
    RequestPtr MakeRequest(ITSObject& object) override;
    void HandleResult(const std::vector<Answer>& answers) override;
    CString IdentifyRecord(const CXTPReportRecord& record) const override;
    void ResetView() override;

private:
    void AddRecord(const CXmlNode& row, const AccInfo& account);
    void ShowTotals(const std::vector<CXmlNode>& rows);
    std::optional<COrder> MakeRowOrder(int row, MakeOrder make);
    void OnMarked(const ReportCell& cell);
    void OnClick(const ReportCell& cell);
    void OnButton(const ReportCell& cell);
    void Subscribe(const COrder& issue, AUTH_OPTION option);
    void OnOrderResults(const OrderResults&) { Requery(); }

    const RecordViewInfo& info_;
};

// It asks about the stocks that he names, or else those of one of his lists.
class CNamedStocksView : public CRecordView
{
public:
    static constexpr ControlId<CComboBox> kLists{671};
    static constexpr ControlId<CEdit> kStocks{1121};

    enum class Stocks { Named, OfList };
    CNamedStocksView(const RecordViewInfo& info, Stocks stocks);
    ~CNamedStocksView() override;

    void NameNone();
    bool PreTranslateMessage(const Msg& msg) override;

protected:
    bool OnCreate() override;
    CString FindObstacle() override;
    RequestPtr MakeRequest(ITSObject& object) override;
    std::vector<std::pair<CWnd*, int>> GetTitleControls() override;

private:
    CString GetListID() const;
    CString GetListedStocks() const;
    CString GetStocks() const;
    void OnKysNews(const KYSNotify& notify);

    const Stocks stocks_;
    std::vector<CString> listIDs_; // of the box's rows
    CComboBox lists_;
    CStatic caption_;
    CEdit named_;
};

std::span<const RecordViewInfo> GetStockRecords();
std::span<const RecordViewInfo> GetContractRecords();
std::span<const RecordViewInfo> GetOverseasRecords();
