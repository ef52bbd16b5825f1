// What the order forms begin with, and how prices get into them.
#include "kyTrade/OrderFields.h"
#include "trade/settings/TradeSettingSheet.h"

#include "kyTrade/DealMgr.h"
#include "kyTrade/OrderUtil.h"
#include "resources/dialogs/OrderEntry.h"
#include "resources/texts/Frame.h"
#include "resources/texts/OrderEntry.h"
#include "resources/texts/OrderForms.h"
#include "trade/frame/FrameTrading.h"

namespace
{
using enum Lm_DEAL;
using Flag = CTradePriceSetting::OrderFlag;

// Markets without a row of their own, and whose they share.
constexpr std::pair<Lm_DEAL, Lm_DEAL> kFollowers[] = {{Emerging, Stock}, {OddLot, Stock}, {OptionM, Option}};

// A page with a list of markets, whose controls show the chosen one.
class CMarketTab : public CTradeSettingTabBase
{
protected:
    // Only ties the list to its control. The rows are added at the first exchange, when the window
    // exists.
    CMarketTab(DialogId id, CTradePriceSetting& setting) : CTradeSettingTabBase(id, setting), markets_(this, kMarkets)
    {
        On(kMarkets, CBN_SELCHANGE, &CMarketTab::OnMarket);
    }
    // Moves one market's values between controls and setting. While saving it can run several
    // times in a row for different markets, so it must write to the market it is given and not
    // assume the shown one.
    virtual void Exchange(CDataExchange& dx, CTPSettingType& market) = 0;

    void DoDataExchange(CDataExchange& dx) final
    {
        // Has to come before the exchange, because filling the list also settles which market is
        // shown.
        if (markets_.GetCount() == 0) FillMarkets();
        Exchange(dx, setting_.GetTPSettingType(shown_));
        // While saving, the same controls are read once more for each follower: with Stock shown,
        // Emerging and OddLot receive the same values. When showing, this is skipped, or a
        // follower's values would replace the leader's in the controls.
        for (const auto& [follower, leader] : kFollowers)
            if (dx.IsSaving() && leader == shown_) Exchange(dx, setting_.GetTPSettingType(follower));
    }

private:
    static constexpr ControlId<CComboBox> kMarkets{1322};

    void FillMarkets()
    {
        // Markets that are not supported get no row, so a row number does not identify a market.
        // Each row carries its Lm_DEAL as item data instead.
        for (const Lm_DEAL deal : {Stock, Futures, FuturesM, Option, Overseas}) {
            const CString name = CTradeFormatUtil::GetTradeTypeString(GetUsualTradeType(deal));
            if (DealKindToMarketMask(deal) & DealMgr()->GetSupportTrade())
                markets_.AddString(deal == Stock ? text::FormStocks : name, static_cast<int>(deal));
        }
        markets_.SetCurSel(0);
        // Taken from the first row and not assumed to be Stock, which may have been left out.
        shown_ = static_cast<Lm_DEAL>(markets_.GetItemData(0));
    }

    // The order matters. The controls still hold the former market's values, so they are stored
    // while shown_ names that market. Changing shown_ first would write them into the newly chosen
    // one.
    void OnMarket()
    {
        FromControls();
        shown_ = static_cast<Lm_DEAL>(markets_.GetItemData(markets_.GetCurSel()));
        ToControls();
    }

    CComboBox markets_;
    // The market whose values stand in the controls. Right after a new choice it differs from the
    // selected row, until OnMarket catches up.
    Lm_DEAL shown_ = Stock;
};

class CTradeSettingTab : public CMarketTab
{
    using Item = dialog::ClickSidePage;

public:
    explicit CTradeSettingTab(CTradePriceSetting& setting) : CMarketTab(Item::Id, setting) {}

    void Exchange(CDataExchange& dx, CTPSettingType& market) override
    {
        ExchangeChoice(dx, Item::BidBuys, market.RTBSType, {0, 1, 2});
    }
};

class CTradeBarSettingTab : public CMarketTab
{
    using Item = dialog::BarPricePage;

public:
    explicit CTradeBarSettingTab(CTradePriceSetting& setting) : CMarketTab(Item::Id, setting) {}

    void Exchange(CDataExchange& dx, CTPSettingType& market) override
    {
        using enum CTPSettingType::BarPrice;
        dx(Item::OffersPrice, market.ShowBarRTPrice);
        ExchangeChoice(dx, Item::Last, market.BarPriceType, {Last, OwnSide, OtherSide});
        // Another market can have the box set differently, so the buttons are adjusted after each
        // exchange.
        EnableRows();
    }
    void EnableRows() override
    {
        EnableWith(Item::OffersPrice, {Item::Last.value, Item::Own.value, Item::Other.value});
    }
};

class CTradeToBarSettingTab : public CTradeSettingTabBase
{
    using Item = dialog::OrderTargetPage;

public:
    explicit CTradeToBarSettingTab(CTradePriceSetting& setting) : CTradeSettingTabBase(Item::Id, setting) {}

    void DoDataExchange(CDataExchange& dx) override
    {
        // Takes Companion as the last target. A target added after it also needs a control and a
        // place in the list of choices below.
        constexpr int kTargets = static_cast<int>(OrderTarget::Companion) + 1;
        const auto isThere = [](int target) {
            return CFrameTrading::IsTargetAvailable(static_cast<OrderTarget>(target));
        };
        // The controls are numbered in the order of the targets, starting at TradePane: target 2
        // is the control TradePane + 2.
        for (int target = 0; target < kTargets; ++target)
            CWnd::GetDlgItem(Item::TradePane.value + target)->EnableWindow(isThere(target));
        // The remembered target may not be available now. Falling back to 0 before the exchange
        // avoids showing a disabled button as the chosen one.
        if (!isThere(setting_.m_nClickTarget)) setting_.m_nClickTarget = 0;
        ExchangeChoice(dx, Item::TradePane, setting_.m_nClickTarget, {0, 1, 2, 3, 4, 5});
        ExchangeChoice(dx, Item::NormalBar, setting_.m_nTradeBarPaneType, {0, 1});
        ExchangeFlag(dx, Item::FollowsSymbol, setting_.m_dwPriceToOrder, 1);
    }
};

class CTradeAftDefSettingTab : public CTradeSettingTabBase
{
    using Item = dialog::OrderDefaultsPage;

public:
    explicit CTradeAftDefSettingTab(CTradePriceSetting& setting) : CTradeSettingTabBase(Item::Id, setting) {}

    void DoDataExchange(CDataExchange& dx) override
    {
        constexpr int kUsualPiece = 99;
        CTPSettingType& stocks = setting_.GetTPSettingType(Stock);
        ExchangeDefault(dx, Item::Lots, stocks.DefPieces, kMostLots, text::DefaultLotsRange);
        ExchangeDefault(dx, Item::Shares, stocks.DefShares, 999, text::DefaultSharesRange);
        ExchangeDefault(
            dx, Item::Futures, setting_.GetTPSettingType(Futures).DefPieces, kMostFutures, text::DefaultFuturesRange);
        ExchangeDefault(
            dx, Item::Options, setting_.GetTPSettingType(Option).DefPieces, kMostOptions, text::DefaultOptionsRange);
        ExchangeDefault(dx, Item::SplitLots, setting_.m_nSplitVol, kMostLots, text::SplitLotsRange);
        // An emptied field arrives here as 0 from ExchangeDefault and is stored as 99.
        if (setting_.m_nSplitVol == 0) setting_.m_nSplitVol = kUsualPiece; // or large orders would stay whole
        dx(Item::Splits, setting_.m_bSplit);
        ExchangeChoice(dx, Item::Buy, stocks.DefBuySell, {Lm_BS::Buy, Lm_BS::Sell, Lm_BS::None});
        ExchangeChoice(dx, Item::Rod, stocks.DefCond, {Lm_COND::ROD, Lm_COND::IOC, Lm_COND::FOK});
        ExchangeChoice(dx, Item::Small, setting_.m_nQueryFontSize, {-13, -15, -18});
        // The stock flags speak for all three sets, since Spread writes the same answer to each of
        // them.
        bool clears = setting_.m_dwStockOrderFlags & Flag::ClearPrice;
        ExchangeChoice(dx, Item::Clears, clears, {true, false});
        // Must follow the exchanges above, because it copies what they have just stored for Stock,
        // Futures and Option.
        if (dx.IsSaving()) Spread(clears);
        EnableRows();
    }
    void EnableRows() override { EnableWith(Item::Splits, {Item::SplitLots.value}); }

private:
    // An empty field is no default.
    void ExchangeDefault(CDataExchange& dx, ControlId<CEdit> edit, int& count, int most, TextId range)
    {
        // Empty is stored as 0 without passing the range check. Anything else goes through
        // ExchangeCount, where one text serves for both too many and too few.
        if (dx.IsSaving() && Trim(GetDlgItem(edit)->GetWindowText()).empty()) count = 0;
        else ExchangeCount(dx, edit, count, {most, range, range});
    }

    void Spread(bool clears)
    {
        constexpr unsigned kClearing = CTradePriceSetting::kClearing;
        // Sets or clears the kClearing bits together and leaves the other bits of each set alone.
        for (unsigned* const flags :
             {&setting_.m_dwStockOrderFlags, &setting_.m_dwFutOptOrderFlags, &setting_.m_dwForeignOrderFlags})
            *flags = clears ? *flags | kClearing : *flags & ~kClearing;
        // A copy, so that the loop does not read from an entry that it is writing to.
        const CTPSettingType stocks = setting_.GetTPSettingType(Stock);
        for (CTPSettingType& market : setting_.m_Types) {
            market.DefBuySell = stocks.DefBuySell;
            market.DefCond = stocks.DefCond;
            market.DefShares = stocks.DefShares;
        }
        // Lots differ by market, so they follow the leader and not Stock throughout. With 5 for
        // stocks and 3 for options, Emerging and OddLot get 5 and OptionM gets 3.
        for (const auto& [follower, leader] : kFollowers)
            setting_.GetTPSettingType(follower).DefPieces = setting_.GetTPSettingType(leader).DefPieces;
        // FuturesM has its own row in the list of markets and so is not among kFollowers, but this
        // page has one field for both kinds of futures.
        setting_.GetTPSettingType(FuturesM).DefPieces = setting_.GetTPSettingType(Futures).DefPieces;
    }
};

class CTradeSettingDlg : public CTradeSettingSheet
{
public:
    explicit CTradeSettingDlg(CWnd& owner) : CTradeSettingSheet(owner, text::TradeSettings)
    {
        AddPage<CTradeSettingTab>();
        AddPage<CTradeBarSettingTab>();
        AddPage<CTradeToBarSettingTab>();
        AddPage<CTradeAftDefSettingTab>();
    }

private:
    // His limits, and whether he confirms, are the other dialog's.
    void RestoreDefaults() override
    {
        // Replaces the whole setting, so a member that is to outlast a reset has to be put back
        // here by name.
        const CTradePriceSetting former = std::exchange(setting_, {});
        setting_.m_SafeSetting = former.m_SafeSetting;
        setting_.unconfirmed = former.unconfirmed;
    }
};
} // namespace

void EditTradeSettings(CWnd& owner) { CTradeSettingDlg(owner).Edit(); }
