// A ladder with all that belongs to it: the strip above it, which knows account, product and volume, and the panels
// beside it. It sends and cancels; orders and positions come from the program's own queries, which all windows share.
#pragma once

#include "KYSProxy/KYSTypes.h"
#include "kyTrade/DealMgr.h"
#include "trade/ladder/PriceWnd.h"
#include "trade/quick/QuickBar.h"
#include "trade/quick/SideBar.h"

class CMsgSymbol;
enum class MsgKind;
struct LmTradeNotify;

struct LadderProduct { // whose orders a ladder shows
    CString account;
    CString symbol;
    auto operator<=>(const LadderProduct&) const = default;
};

// To its parent: the window's own settings are others now.
inline constexpr Message<void()> QTN_SETTINGSCHANGED{1514};
inline constexpr Message<void()> QTN_COLUMNSCHANGED{1515};                  // with the product, or its orders
inline constexpr Message<void(const LadderProduct& left)> QTN_TURNED{1517}; // to another one
inline constexpr Message<void()> QTN_LOCKED{1522};                          // or unlocked

class CQuickTradeWnd : public CWnd, protected IQuickTradeHost
{
public:
    static constexpr int kLadder = 6632, kQuickBar = 6633, kStockPanel = 1, kFuturesPanel = 2, kSettings = 1101;
    ~CQuickTradeWnd() override;

    bool Create(CWnd& parent, int id);
    void Init(const CQTModeData& settings);                   // begins with the last product
    virtual void TurnToCustomer(const CQTModeData& settings); // his, for the product that stands there
    void ResetSettings(const CQTModeData& settings);          // others of its windows have changed what they share
    void SaveLastOrder() { quickBar_->SaveLastOrder(*settings_); }
    CQTModeData& GetSettings() { return *settings_; }
    const CQTModeData& GetSettings() const { return *settings_; }

    bool SetSymbol(const CString& symbol) override;
    bool SetSymbolFromOrder(const COrder& order);
    const CString& GetSymbol() const { return symbol_; }
    LadderProduct GetProduct() const { return {account_ ? account_->tradeID : CString(), symbol_}; }
    void FocusLadder() override; // or the field for its product, while it has none
    void EditSettings();
    int GetTextHeight() const;
    int GetBestHeight(int width);                                         // in which both panels are seen whole
    double GetSideRatio() const { return ShowsMITOrders() ? 0.25 : 0.3; } // beside more columns
    int GetSideWidth(double all) const;                                   // in a window that is so wide

    CQTPriceWnd& GetLadder() { return *ladder_; }
    CLadderOrders::Sum GetOrderSum(Lm_BS side, int price) const { return orders_.GetSum(side, price); }
    CQuickBarWnd& GetQuickBar() { return *quickBar_; }
    CQTSidePanel& GetPanel() const { return deal_ == Lm_DEAL::Stock ? *stockPanel_ : *futuresPanel_; }

protected:
    struct Parts {
        std::unique_ptr<CQTPriceWnd> ladder;
        std::unique_ptr<CQuickBarWnd> quickBar;
        std::unique_ptr<CQTSidePanel> stocks;
        std::unique_ptr<CQTSidePanel> futures;
        std::unique_ptr<CQTModeData> settings;
    };
    explicit CQuickTradeWnd(Parts parts);

    bool OnCreate() override;
    void OnDestroy() override;
    void OnSize(CSize size) override;
    void OnPaint() override;
    bool PreTranslateMessage(const Msg& msg) override;

    // --- What the versions do in their own way
    virtual bool RunSettingsDialog() = 0;                                  // true: the settings have changed
    virtual OrderArray PrepareOrders(OrderArray orders) { return orders; } // before they are sent
    virtual void OnOrdersChanged(const SharedOrders& /*all*/) {}
    virtual void OnHoldings(AccountKind market, const CString& account, bool isKnown);
    virtual void OnFill() = 0; // of futures or options: what he holds is others now

    // --- IQuickTradeHost (QuickTradeOrders.cpp, QuickTradeQueries.cpp)
    CQTModeData& GetModeData() override { return *settings_; }
    const CLadderOrders& GetOrders() const override { return orders_; }
    bool DoTradePrice(Lm_BS side, Lm_PT type, int price) override;
    bool DoTradePrices(Lm_BS side, const std::vector<int>& prices) override;
    bool CancelOne(int price, Lm_BS side) override;
    bool CancelAll(std::optional<Lm_BS> side) override;
    void RequeryOrders() override;
    void RequeryPositions() override;
    std::vector<CString> GetProductLists() const override;
    bool TakeFigures(const CString& typed) override;
    bool OnSpecialKey(int key) override;
    void OnPress() override;
    void OnEarlyPress() override;

    std::optional<COrder> MakeOrder(Lm_BS side, Lm_PT type, int price); // none: the form says why
    bool IsSureOf(const COrder& order, int price);
    CString DescribeStillTouched(std::optional<Lm_BS> side) const; // empty: nothing is
    bool DoTrade(OrderArray orders);
    // He is asked as he has set, unless he has agreed already.
    bool DoCancel(OrderArray orders, AUTH_OPTION option = AUTH_OPTION::Cancel);
    bool Confirms() const { return DealMgr()->Confirms(settings_->GetFileName()); }
    static void Tell(TextId kind, const CString& text); // the answer to a key or a button, beside the ladder
    int GetClosable() const;                            // of what he sees, on the terms that he has chosen
    bool IsClosableKnown();                             // else it may be less by now
    void SetHoldings();
    void UpdateOrders();
    const std::optional<AccInfo>& GetAccount() const { return account_; }

    CLadderOrders orders_;

private:
    SendResult Send(const OrderArray& orders, AUTH_OPTION option);
    void OnCancelsSoon();
    std::optional<AUTH_OPTION> FindAwaited(CDealMgr::Awaited which, std::optional<Lm_BS> side) const;
    CQTPriceWnd::OrderState GetOrderState(Lm_BS side) const;
    void TakeSettings();
    bool IsAtNumber() const; // in a box for one
    bool TakeKeyInBox(Key pressed);
    bool BeginProduct(const CString& typed);
    void ShowPanels();
    void ToggleSidePanel();
    void OnProduct(const COrder& order);
    void ClearSymbol(Lm_DEAL deal);
    void TakeAccount();
    void OnAccount();

    // QuickTradeQueries.cpp
    int OnRvNotify(const RvNotify& notify);
    void OnKysNews(const KYSNotify& notify);
    void OnRefreshQuery(HWND sender, AccountKind market);
    void OnSeriesReloaded();
    void OnDealChanged();
    void OnMsgNews(MsgKind kind, const CMsgSymbol& connection);
    bool IsStale() const;
    bool AreOrdersKnown() const; // as they are now
    void ShowOrderStates();
    void OnRequestDone(int cookie);
    void FollowFills(const SharedOrders& all, bool isKnown);
    void ForgetPositions();
    enum class Held { Old, Failed, Known }; // Failed: due with the next list of orders
    void OutdatePositions(Held why = Held::Old);

    const std::unique_ptr<CQTPriceWnd> ladder_;
    const std::unique_ptr<CQuickBarWnd> quickBar_;
    const std::unique_ptr<CQTSidePanel> stockPanel_;
    const std::unique_ptr<CQTSidePanel> futuresPanel_;
    const std::unique_ptr<CQTModeData> settings_;
    CString symbol_;
    Lm_DEAL deal_ = Lm_DEAL::Stock;
    bool isOnPad_ = false; // the key that he presses
    std::int64_t typedM_ = 0;
    int volumeBefore_ = 0;           // he began to type one
    std::optional<AccInfo> account_; // that the strip shows
    RequestPtr positions_;
    int positionsAsked_ = 0;
    std::int64_t positionsAskedAt_ = 0;
    bool isAskedAgain_ = false;            // while the answer was on its way, which may be out of date
    Held held_ = Held::Old;                // his positions in a contract
    std::optional<SharedOrders> followed_; // all its orders; none until the day's list is known
};
