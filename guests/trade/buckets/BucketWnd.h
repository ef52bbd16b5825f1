// The order buckets of one market as tabs, each with a list. All windows of the same instance show the same ones. A
// floating one has an order bar of its own; within a trade view it uses that one's.
#pragma once

#include "kyUI/Buttons.h"
#include "panes/ViewTabCtrl.h"
#include "trade/buckets/ViewTradeM.h"
#include "ui/Menu.h"

// With a button before the tabs, which drops the menu about them.
class CBucketTabCtrl : public CRarEvarEva
{
public:
    void SetMenu(MenuId menu, CWnd& receiver);

protected:
    bool OnCreate() override;
    void OnPaint() override;
    void OnLButtonDown(Keys, CPoint at) override;
    std::optional<ToolTip> OnToolHitTest(CPoint at) override;

private:
    CRect GetButtonRect() const;

    MenuId menu_{0};
    CWnd* receiver_ = nullptr;
};

class CVazBucketWnd : public CWnd, public CVazViewInterface
{
public:
    // The ids of their sets of views.
    enum Kind { Stocks = 21, Contracts = 22, Emerging = 23, Overseas = 24 };
    enum class Bar { Own, OfContainer };
    static constexpr int kFirstKindButton = 6711, kBarButton = 6717;
    static constexpr ControlId<CBucketTabCtrl> kTabs{6945};

    CVazBucketWnd();
    ~CVazBucketWnd() override;

    bool Create(CWnd& parent, CString inst, Bar bar);
    void SetKind(Kind kind);
    Kind GetKind() const { return kind_; }

    void OfferMarkets(unsigned markets); // of the namespace support; at first all that he has

    // Into the shown bucket, after it has turned to their market. False: they are not taken.
    bool TakeOrders(const OrderArray& orders);
    CViewTradeM* GetActiveList() const; // null before a login to trade
    bool OffersOrders() const;          // in that one
    CBucketTabCtrl& GetTabs() { return tabs_; }

    CTradeBar* GetTradeBar() const override;
    CViewTabs* GetTabControl() const override { return nullptr; }
    unsigned GetMarkets() const override;
    void ShowSent(const OrderArray& orders) override;
    bool ForwardOrderToView(ViewKind, const OrderArray&) override { return false; }

protected:
    bool OnCreate() override;
    void OnDestroy() override;
    void OnSize(CSize) override { Layout(); }
    void OnSetFocus() override;
    void OnPaint() override;

private:
    struct Page {
        CString key;
        std::unique_ptr<CViewBase> list; // once it was in front
    };

    int GetType() const { return kind_ == Overseas ? 3 : kind_ == Emerging ? 2 : kind_ - Stocks; }
    std::vector<CBucketTab*> GetBuckets() const { return CBucketOrderMgr::Get().CollectTabs(inst_, GetType()); }
    void OnKindButton(int place);
    bool HasBar() const; // which he may hide
    void ShowBar();
    void BuildTabs();
    void ClearTabs();
    void AddPage(const CBucketTab& tab);
    void ShowPage(int place);
    void Arrange();
    void Layout();
    bool HasKindButtons() const; // where he has a choice
    void ShowKindButtons();
    void ToggleBar();

    void OnDealChanged();
    void OnSyncData(const BucketSyncInfo& info);
    void OnTabMoved(int from, int to);
    bool OnOrderWish(OrderWish wish, COrder order);
    void NewBucket();
    void DeleteBucket();
    void RenameBucket();
    void ReorderBuckets();
    CBucketTab* GetActiveBucket() const;
    void OnContextMenu(CPoint onScreen) override;

    CString inst_;
    Bar barPlace_ = Bar::Own;
    unsigned markets_ = ~0U;
    Kind kind_ = Stocks;
    std::optional<CTradeBarConfig> set_; // none: he cannot trade there
    std::array<CKYTwoStateTextBtn, 4> kinds_;
    CKYIconButton barButton_;
    std::unique_ptr<CTradeBar> bar_;
    bool showsBar_ = true;
    CBucketTabCtrl tabs_;
    std::vector<Page> pages_; // one for each tab
};

// What the order bar of such a window wants and the window does not do itself.
bool PassOrderOn(CWnd& window, OrderWish wish, COrder order);
