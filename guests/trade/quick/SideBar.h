// The panels beside a ladder: products to switch to, what has become of the day's orders, and what the customer holds.
// One serves stocks, the other one futures and options.
#pragma once

#include "kyUI/GridButtonCtrl.h"
#include "trade/ladder/LadderHost.h"
#include "trade/ladder/WarningButton.h"
#include "trade/quick/ProductList.h"
#include "trade/quick/SideTable.h"
#include "ui/Font.h"

struct CreditAmount;

class CQTSidePanel : public CWnd
{
public:
    ~CQTSidePanel() override;

    bool Create(CWnd& parent, int id);
    void SetHost(IQuickTradeHost* host) { host_ = host; }
    void SetSymbol(const CString& symbol); // empty: none
    void ApplyFont(LOGFONT form);
    int GetBestHeight(); // in which nothing is cut off
    void SetOrders(const CLadderOrders& orders, bool areKnown);
    void ShowOrdersStale(bool isStale);
    void ReloadProducts(); // those of the settings, else the usual ones
    void FollowLists();    // the customer's own, which have changed
    void FollowAccount();  // another one is shown
    void FollowHoldings(); // what it holds may be known now
    const CProductList& GetProducts() const { return products_; }

    virtual void SetPositions(const std::optional<std::vector<COrder>>&) {} // none: they are not known
    virtual void SetHolding(const std::optional<LMP_HOLDING_RECORD>&) {}
    virtual void SetCreditAmount(const std::optional<CreditAmount>&) {}
    virtual void ShowMoney(bool /*shows*/) {}
    virtual void ShowOIStale(bool /*isStale*/) {}
    // In lots or contracts, without what he has ordered already. Below zero: he has sold them first.
    virtual int GetClosable(Lm_OT /*credit*/, const CLadderOrders& /*orders*/) const { return 0; }
    virtual void OnPrice() {}                           // the symbol trades at another one
    virtual void OnNews(std::string_view /*symbol*/) {} // of any

    enum Control {
        HeldProducts = 1102,
        Lists = 671,
        Products = 1266,
        Update = 1109,
        UpdatePositions = 1111,
        Orders = 11062
    };

protected:
    CQTSidePanel(CProductList::Kind kind, int mostProducts, std::vector<CString> CQTModeData::*stored);

    virtual std::vector<CString> GetUsualProducts() { return {CQTModeData::kHeldProducts}; }
    virtual std::vector<CWnd*> GetTables() = 0; // from above, below those that all panels have
    virtual bool CreateTables() = 0;
    virtual bool Shows(const CWnd& /*table*/) const { return true; }

    bool OnCreate() override;
    void OnSize(CSize size) override;
    void OnPaint() override;

    double GetCurrentPrice() const; // 0 while nobody knows the market's

    IQuickTradeHost* host_ = nullptr;
    CString symbol_;
    int unit_ = 1;

private:
    void Refresh(void (IQuickTradeHost::*query)());
    void OnList();
    void OnListClosed();
    void LoadHeldProducts();
    void OnProduct(int index);
    void ShowProducts();
    void StoreProducts();
    std::vector<CString> NameHeld(std::vector<CString> symbols);

    CProductList products_;
    std::vector<CString> CQTModeData::*const stored_;
    bool isLoaded_ = false;
    std::optional<std::vector<CString>> heldSymbols_; // listed because the account has them; none: the list is his own
    std::vector<CString> lists_;                      // ids of the box's items
    CButton held_;
    CComboBox listBox_;
    CGridButtonCtrl grid_;
    CCustomButton5 update_;
    CSideTable orders_;
};

class CQTSideBar5 : public CQTSidePanel
{
public:
    CQTSideBar5();

    void SetPositions(const std::optional<std::vector<COrder>>& positions) override;
    void ShowOIStale(bool isStale) override;
    int GetClosable(Lm_OT credit, const CLadderOrders& orders) const override;
    void OnPrice() override;
    void OnNews(std::string_view symbol) override;
    CSideTable& GetPositionTable() { return table_; }

private:
    void OnDestroy() override { Await({}); }
    void Await(const CString& symbol);
    std::vector<CString> GetUsualProducts() override;
    std::vector<CWnd*> GetTables() override { return {&table_, &updatePositions_}; }
    bool CreateTables() override;
    std::vector<COrder> GetPositions(Lm_BS side) const;

    std::vector<COrder> positions_;
    CString awaited_; // whose price is still to come; it chooses the usual option
    CSideTable table_;
    CCustomButton5 updatePositions_;
};

class CQTSideBarStk5 : public CQTSidePanel
{
public:
    CQTSideBarStk5();

    void SetHolding(const std::optional<LMP_HOLDING_RECORD>& holding) override;
    void ShowOIStale(bool isStale) override;
    int GetClosable(Lm_OT credit, const CLadderOrders& orders) const override;

protected:
    std::optional<LMP_HOLDING_RECORD> holding_;

    std::vector<CWnd*> GetTables() override { return {&table_, &updateHoldings_}; }
    bool CreateTables() override;

private:
    CSideTable table_;
    CCustomButton5 updateHoldings_;
};
