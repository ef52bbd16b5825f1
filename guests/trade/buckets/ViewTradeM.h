// A list of orders that the customer prepares cell by cell, ticks and sends together. They are those of a bucket, which
// outlasts it. The classes of the family differ by a row of data (ViewTradeM.cpp).
#pragma once

#include "kyTrade/DealMgr.h"
#include "kyTrade/DoublePress.h"
#include "trade/buckets/BucketOrderMgr.h"
#include "trade/buckets/OrderColumns.h"
#include "trade/views/ViewTrade.h"

#include <unordered_map>

struct OrderList;

struct OrderListInfo {
    Lm_DEAL deal;
    OrderColumns columns;
    // What "at market" means for a buyer and a seller; none: it has no such button.
    std::optional<std::pair<Lm_PT, Lm_PT>> atMarket;
    bool isBrokerage = false;     // the newest on top, and only those of one account if he likes
    bool takesQuotes = false;     // with buttons that fill all ticked rows
    bool hasTables = false;       // it reads and writes what a spreadsheet does
    bool alwaysAsks = false;      // before it sends, whatever he has set
    bool takesTheRest = false;    // of orders that are handed to it, when he does not want the faulty ones
    Lm_BS warrants = Lm_BS::None; // else it holds only warrants, to be bought or to be sold
};

class CViewTradeM : public CViewTrade
{
public:
    enum Control {
        TickAll = 750,
        TickNone = 751,
        AllAtMarket = 752,
        SendTicked = 753,
        DeleteTicked = 754,
        Import = 758,
        Export = 759,
        KeepOrders = 730,
        Accounts = 670,
        VolumeText = 1121,
        SetVolumes = 760,
        QuotePrices = 761,
        QuoteVolumes = 762,
        Help = 763,
    };
    static constexpr ControlId<CRevUvezudAzev> kReport{6947};

    CViewTradeM();
    ~CViewTradeM() override;

    // The list of this bucket from now on. Without it, it is a page and shows that of its market. Where the window has
    // no bar of its own, odd lots wait for the day's end.
    void ShowBucket(const CString& key, bool hasBar);
    const CString& GetBucketKey() const { return bucketKey_; }
    void OnBucketChange(const BucketSyncInfo& info);

    // True: it has taken all of them. He is asked once about those that are not complete.
    bool SetOrder(const OrderArray& orders) override;
    OrderArray GetOrders() const; // as they were added
    bool OffersOrders() const override { return report_.GetRecords().GetCount() > 0; }
    CRevUvezudAzev& GetReport() { return report_; }
    bool Takes(const COrder& order) const; // it is of its market

    void SendCheckedOrders();
    // False: the file is none, he keeps what he has, or orders are on their way. The list stays as it was.
    bool ImportOrderList(const CString& path);
    bool ExportOrderList(const CString& path);

    void OnInitialUpdate() override;
    void EnableDeal(const CString& service, bool enable) override;
    void DoPropExchange(CXTPPropExchangeXMLNode& px) override;
    bool PreTranslateMessage(const Msg& msg) override; // Enter behind a volume presses the button beside that

protected:
    explicit CViewTradeM(const OrderListInfo& info);

    bool OnCreate() override;
    void OnDestroy() override;
    void OnSetFocus() override { report_.SetFocus(); }
    void Layout(const CRect& content) override;
    bool OnOrderWish(OrderWish wish, COrder order) override;

private:
    // --- Rows
    bool CreateTools();
    void FillRows();
    std::shared_ptr<CStockTradeRec> MakeRow(const std::shared_ptr<COrder>& order);
    void UpdateRows(const OrderArray& orders);
    void ClearRows();
    void Subscribe(CStockTradeRec& row);
    void Unsubscribe(const CStockTradeRec& row);
    CStockTradeRec* FindRow(const CString& key) const;
    void ShowRows(); // after the records have changed
    void FitColumns(CXTPReportControl::Fit fit);
    bool IsOrderOfAccount(const COrder& order) const;
    void FillAccountCombo();
    void OnAccountChosen() { ClearRows(), FillRows(); }
    void OfferSessions(bool hasBar);
    CXTPReportColumn* GetColumn(OrderCell cell) const; // null: the list has none
    int OnRvNotify(const RvNotify& notify);

    // --- To its bucket, and back to every list that shows it
    void ShareBucket();
    void OnBucketSync(const BucketSyncInfo& info);
    void OnSorted(const ReportCell& title);
    void Change(BucketSyncInfo::Change kind, const OrderArray& orders);
    bool KeepsOrders() const { return keep_.GetCheck(); }

    // --- ViewTradeMEditing.cpp
    void HandleEditing();
    CString OnCheckEdit(const ReportCell& cell, const CString& text);
    void OnEdited(const ReportCell& cell);
    void OnControlChanged(const ReportCell& cell);
    void OnTitleClick(const ReportCell& cell);
    bool OnKey(const ReportCell& cell, Key key);
    void TickRows(bool ticked);
    void PriceAtMarket();
    void SetTickedVolumes();
    void TakeQuotedPrices();
    void TakeQuotedVolumes();
    template <class Edit>
    void EditOrders(OrderArray orders, Edit edit);
    template <class Edit>
    void EditTicked(Edit edit); // or he is told that none is
    void ChooseProduct(const std::shared_ptr<COrder>& order);

    // --- ViewTradeMSending.cpp
    void OnRowButton(const ReportCell& cell);
    void DeleteChecked();
    void DeleteOrders(const OrderArray& orders);
    OrderArray CollectChecked() const;
    bool CheckOrders(const OrderArray& orders);
    bool IsOneSending(const OrderArray& orders);
    void Send(const OrderArray& orders, SendWay::Confirm confirm);

    // --- ViewTradeMFiles.cpp
    void ChooseImport();
    void ChooseExport();
    bool ImportTable(const CString& text);
    bool ReplaceOrders(const OrderArray& orders); // false: he wants to keep them, or one is on its way
    void DropForeign(OrderList& list) const;
    std::optional<AccInfo> GetSelectedAccount() const;

    const OrderListInfo& info_;
    CString bucketKey_;
    CString pageOwner_; // whose orders it shows as a page; empty: it is none
    CRevUvezudAzev report_;
    std::vector<std::unique_ptr<CButton>> buttons_;
    std::vector<CControl*> tools_; // above the list, from the left
    CButton keep_;
    CComboBox accountBox_;
    CEdit volume_;
    std::vector<AccInfo> accounts_;
    CString account_; // that he had chosen before the box was last filled; empty: all
    std::unordered_multimap<CString, CStockTradeRec*> quoted_; // the rows by the symbols whose quotes they hold
    CTimer widening_{this, [this] { FitColumns(CXTPReportControl::Fit::Later); }};
    CDoublePress press_;
};

class CViewTradeMEmerge : public CViewTradeM
{
public:
    CViewTradeMEmerge();
};
class CViewTradeMFutOpt : public CViewTradeM
{
public:
    CViewTradeMFutOpt();
};
class CViewTradeMHK : public CViewTradeM
{
public:
    CViewTradeMHK();
};

class CViewBruxTradeM : public CViewTradeM
{
public:
    CViewBruxTradeM();

protected:
    using CViewTradeM::CViewTradeM;
};
class CViewBruxTradeMFutOpt : public CViewBruxTradeM
{
public:
    CViewBruxTradeMFutOpt();
};
class CViewBruxHKTradeM : public CViewBruxTradeM
{
public:
    CViewBruxHKTradeM();
};

class CViewBruxWarrExpertBuy : public CViewBruxTradeM
{
public:
    CViewBruxWarrExpertBuy();
};
class CViewBruxWarrExpertSell : public CViewBruxTradeM
{
public:
    CViewBruxWarrExpertSell();
};
