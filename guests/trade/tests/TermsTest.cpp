// What the brokerage grants and demands, beside orders.
#include "kyTrade/BrokerTerms.h"
#include "kyTradeView/QuotaDetail.h"
#include "resources/dialogs/QuotaDetail.h"
#include "resources/texts/Deal.h"
#include "testing/Steps.h"
#include "trade/testing/TestTrader.h"

namespace
{
using enum Lm_BS;

class Terms : public testing::Test, public CTestTrader
{
};

struct CSymbols : CTradeServiceInterface {
    std::optional<Symbol> LookupSymbol(const CString& typed) const override
    {
        return COrderUtil::IsValidSymbol(typed + ".TW") ? std::optional(Symbol{typed + ".TW", typed}) : std::nullopt;
    }
};

TEST_F(Terms, MarginsAreWhatTheBrokerageBindsAndEndWithTheLogin)
{
    CBrokerTerms& terms = DealMgr()->GetBrokerTerms();
    const double spot = COrderUtil::GetFitPrice(GetKey("TXO00.TF"), None);
    const COptSymbolList month = StockMgr()->arrOption.LookupFromTargetID("TXO00.TF")->months.at(0);
    const std::vector<double> strikes = month.GetStrikes();
    const auto above = std::ranges::upper_bound(strikes, spot);
    const OrderLeg sold{month.GetOptSymbolInfo(above[0], true)->symbol, Sell};
    const OrderLeg bought{month.GetOptSymbolInfo(above[1], true)->symbol, Buy};
    GetKey(sold.symbol);
    GetKey(bought.symbol);
    EXPECT_TRUE(StockMgr()->arrOption.IsInGroup(sold.symbol, "TXO"));
    EXPECT_FALSE(StockMgr()->arrFutures.IsInGroup("FITXN*1.TF", "FIMTX"));
    EXPECT_FALSE(terms.CalcGuaranteeMoneyFutures("FIMTXN*1.TF", 3));

    terms.AddNotifyWnd(GetFrame().GetSafeHwnd());
    ASSERT_TRUE(Await([&] { return terms.CalcGuaranteeMoneyOption(sold, Lm_OFFSET::New, 1).has_value(); }));
    EXPECT_EQ(terms.CalcGuaranteeMoneyFutures("FIMTXN*1.TF", 3), 138'000);
    EXPECT_EQ(terms.CalcGuaranteeMoneyFuturesM("FITXN*1.TF", "FITXN*2.TF", 2), 368'000);
    EXPECT_EQ(terms.CalcGuaranteeMoneyOption(bought, Lm_OFFSET::New, 2, 100), 10'000);
    EXPECT_EQ(terms.CalcGuaranteeMoneyOption(sold, Lm_OFFSET::Close, 2), 0);
    EXPECT_NEAR(*terms.CalcGuaranteeMoneyOption(sold, Lm_OFFSET::New, 1, 100), 53'000 - (above[0] - spot) * 50, 1);
    EXPECT_EQ(terms.CalcGuaranteeMoneyOptionM(bought, sold, 2), (above[1] - above[0]) * 100);

    EXPECT_TRUE(Await([&] { return terms.CheckDisposalStock2("1216.TW").has_value(); }));
    EXPECT_FALSE(terms.CheckDisposalStock2("2330.TW"));
    LogOut();
    EXPECT_TRUE(Await([&] { return !terms.CalcGuaranteeMoneyFutures("FIMTXN*1.TF", 3); }));
}

TEST_F(Terms, AWorkingOrderUsesUpCredit)
{
    CServiceCenter& center = DealMgr()->GetServiceCenter();
    const CString account = GetAccount(AccountKind::Securities).tradeID;
    center.QueryCreditAmount(account);
    ASSERT_TRUE(Await([&] { return center.GetCreditAmount(account).has_value(); }));
    const double before = center.GetCreditAmount(account)->available;
    COrder order = MakeOrder("2317.TW", Buy, 1000);
    Send(order);
    center.QueryCreditAmount(account);
    EXPECT_TRUE(Await([&] { return center.GetCreditAmount(account)->available < before - order.Price * 1000; }));
}

TEST_F(Terms, WhetherAProductCanBeTradedNowFollowsTheHoursOfItsMarket)
{
    constexpr int kHour = 3'600'000;
    const COrder stock = MakeOrder("2330.TW", Buy, 1000), future = MakeOrder("FIMTXN*1.TF", Buy, 1);
    for (const auto& [hour, stocks, futures] : {std::tuple(10, "0", "0"), {16, "1", "0"}, {7, "1", "1"}}) {
        LogOut();
        house::SetClock({kNow.date, hour * kHour}, 0);
        LogIn("demo");
        EXPECT_EQ(DealMgr()->IsNowTrade(stock), stocks) << hour;
        EXPECT_EQ(DealMgr()->IsNowTrade(future), futures) << hour;
    }
    COrder elsewhere = stock;
    elsewhere.TSID = "OTHER";
    EXPECT_EQ(DealMgr()->IsNowTrade(elsewhere), "2");
}

TEST_F(Terms, SmallContractsAreThoseOfTheServicesFile)
{
    const CString option = StockMgr()->arrOption.LookupFromTargetID("TXO00.TF")->months.at(0).contracts.at(0)->symbol;
    for (const auto& [deal, symbol, isSmall] : {std::tuple(Lm_DEAL::Futures, CString("FIMTXN*1.TF"), true),
                                                {Lm_DEAL::Futures, "FITXN*1.TF", false},
                                                {Lm_DEAL::Option, option, false},
                                                {Lm_DEAL::Futures, "2330.TW", false}})
        EXPECT_EQ(DealMgr()->CheckSpecilFutOpt(deal, {.ProdID = symbol}), isSmall) << symbol;
}

TEST_F(Terms, TheQuotaIsThatOfTheStockWhichItNames)
{
    const CSymbols symbols;
    CQuotaDetailDlg quota(&GetFrame(), MakeOrder("2317.TW", Buy, 1000), symbols);
    const auto look = [&] {
        const CListCtrl& rows = *quota.GetDlgItem(dialog::QuotaDetail::Terms);
        const CWnd& status = *quota.GetDlgItem(dialog::QuotaDetail::Status);
        const auto ask = [&](const char* code) {
            quota.GetDlgItem(dialog::QuotaDetail::Symbol)->SetWindowText(code);
            input::PressKey(VK_RETURN);
        };
        EXPECT_TRUE(Await([&] { return rows.GetItemCount() == 2; }));
        EXPECT_EQ(rows.GetItemText(0, 1), "可以委托");
        input::SavePicture(quota, "quota-detail");
        ask("nothing");
        EXPECT_EQ(std::pair(rows.GetItemCount(), status.GetWindowText()),
                  std::pair(0, CString(text::CheckUnknownSymbol)));
        ask("7501");
        EXPECT_TRUE(Await([&] { return rows.GetItemCount() == 2; }));
        EXPECT_EQ(rows.GetItemText(1, 1), "暂停");
        input::Close(quota);
    };
    input::Run(quota, {look});
}

TEST_F(Terms, ASubscriptionIsSignedTakenOnceAndCanBeCalledOff)
{
    for (const auto& [option, name] :
         {std::pair(AUTH_OPTION::Subscribe, "申购"), {AUTH_OPTION::Unsubscribe, "取消申购"}}) {
        COrder wish = MakeOrder("7502.TW", Buy, 1000);
        const SendResult first = Send(wish, option);
        EXPECT_EQ(first.accepted, 1) << first.trouble;
        const CString refused = Send(wish, option).trouble;
        EXPECT_TRUE(refused.starts_with(CString(name) + "失败")) << refused;
        GetBrokerage().Lose(house::Loss::Reply);
        const CString lost = Send(wish, option).trouble;
        EXPECT_TRUE(lost.starts_with(CString(name) + "状态不明")) << lost;
        EXPECT_TRUE(lost.ends_with("请先查看申购清单。")) << "no other list has it: " << lost;
    }
    EXPECT_TRUE(QueryOrders(AccountKind::Securities).empty());
}
} // namespace
