// Where strategies are ordered: their legs as rows, which he adjusts, ticks and sends in one go.
#pragma once

#include "RvProxy/Notify.h"
#include "trade/buckets/BucketOrderMgr.h"
#include "trade/buckets/OrderColumns.h"
#include "trade/strategies/analysis/StrategyPanes.h"
#include "trade/strategies/rules/RuleBase.h"
#include "trade/views/TitleViews.h"

class CViewStrategyDeal : public CViewStrategyTitleReport
{
public:
    enum Control {
        AddOption = 740,
        AddFuture = 741,
        StrikesUp = 742,
        StrikesDown = 743,
        Multiply = 744,
        TickAll = 750,
        DeleteTicked = 751,
        Send = 752,
        Terms = 753,
        Track = 755,
        Import = 758,
        Export = 759,
        Keep = 730,
        TrackSent = 731,
        FirstStrategy = 760, // a button for each view of strategies
        LastStrategy = 769,
    };

    CViewStrategyDeal();
    ~CViewStrategyDeal() override;

    void OnInitialUpdate() override;
    void EnableDeal(const CString& service, bool enable) override;
    void DoPropExchange(CXTPPropExchangeXMLNode& px) override;
    // Adds them, with the legs below them, and takes the ticks from those that are there. A leg without a volume is
    // left out.
    bool SetOrder(const OrderArray& orders) override;
    bool OffersOrders() const override { return !GetLegs().empty(); }

    OrderArray GetLegs(bool tickedOnly = false) const;
    CStrategyPanes& GetPanes() { return panes_; }
    bool ImportLegs(const CString& path);
    bool ExportLegs(const CString& path);

protected:
    bool OnCreate() override;
    void OnDestroy() override;
    void LayoutBody(const CRect& body) override;

    bool HasQuestion() const override;
    void OnQueryButton() override;
    RequestPtr MakeRequest(ITSObject& object) override;
    void HandleResult(const std::vector<Answer>& answers) override;
    void OnQueryFailed() override { replaced_.reset(); }
    void ResetView() override;
    CString IdentifyRecord(const CXTPReportRecord& record) const override;

private:
    bool CreateTools();
    void CreateStrategyButtons(const CXmlNode& section);

    // --- The legs, which all views of strategies share. What is on its way to the server stays as it is.
    void ShareLegs();
    void AddLegs(const OrderArray& orders);
    void RemoveLegs(const OrderArray& orders);
    void UpdateLegs(const OrderArray& orders); // after any change
    bool IsSending(const OrderArray& orders) const { return CBucketOrderMgr::Get().IsSending(bucketKey_, orders); }
    OrderArray GetIdle(OrderArray orders) const;
    void ReplaceLegs(const OrderArray& replaced, const OrderArray& open);
    void TakeClosed(const OrderArray& open);
    void ClaimNothing();

    // --- Rows
    void OnBucketSync(const BucketSyncInfo& info);
    void ShowLegs();
    void Subscribe(const CString& symbol);
    void OnSeriesReloaded();
    int OnRvNotify(const RvNotify& notify);
    std::shared_ptr<COrder> GetOrder(const ReportCell& cell) const; // null: the cell is of no leg

    // --- ViewStrategyDealEditing.cpp
    void HandleEditing();
    void OnEdited(const ReportCell& cell);
    void OnControlChanged(const ReportCell& cell);
    void OnTitleClick(const ReportCell& cell);
    void OnRowButton(const ReportCell& cell);
    bool OnKey(const ReportCell& cell, Key key);
    void TickLegs(bool ticked);
    void DeleteLegs(const OrderArray& orders);
    void AddContract(Lm_DEAL deal);
    void ChooseProduct(const std::shared_ptr<COrder>& order);
    void Shift(bool up);
    void ChooseTimes();
    void ChooseTerms();
    void ChooseStrategy(int button);
    void OnStrategyChosen(const CXmlNode& strategy);

    // --- ViewStrategyDealSending.cpp
    void SendLegs();
    bool RefuseLeg(const std::shared_ptr<COrder>& leg, const CString& reason); // he sees which one it is
    bool AskForHeld(OrderArray held);
    bool CheckLegs(const OrderArray& orders);
    void TrackTicked();
    void ChooseImport();
    void ChooseExport();

    std::vector<std::unique_ptr<CButton>> buttons_; // above the list, from the left
    CStrategyPanes panes_;
    indexoptions::CQuotes quotes_;
    CButton keep_;
    CButton trackSent_;
    std::vector<CXmlNode> strategies_; // the views of the layout that its buttons offer
    std::set<CString> subscribed_;
    CString bucketKey_; // of the legs; empty without a login
    OrderArray parked_; // of contracts that are not known yet
    // By his positions, once these are here. None: he has not asked for them.
    std::optional<OrderArray> replaced_;
};

extern const OrderColumns kLegColumns;

// A limit gets the last price with its quote; an order at the market has none.
void SetLegPriceType(COrder& order, Lm_PT type);
