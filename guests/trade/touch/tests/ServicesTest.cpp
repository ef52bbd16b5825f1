// What alerts and plug-ins may ask of trading, at the house brokerage.
#include "alerts/touch/AppTradeServices.h"
#include "alerts/touch/QuoteUtil.h"
#include "kyTrade/OrderUtil.h"
#include "resources/texts/Alerts.h"
#include "resources/texts/Pages.h"
#include "testing/Steps.h"
#include "trade/testing/TestTrader.h"

namespace
{
using enum Lm_BS;

class TradeServices : public testing::Test, public CTestTrader
{
protected:
    const CAppTradeServices services_{};
};

TEST_F(TradeServices, KnowTheAccountsAndWhatAnOrderNeeds)
{
    EXPECT_TRUE(services_.IsLoggedIn());
    EXPECT_EQ(services_.ListAccounts().size(), DealMgr()->GetAccounts().size());
    // An account that exists still has the status -1 under the number 9'999, and the list for that
    // number is empty instead of falling back on the accounts of the house.
    EXPECT_EQ(services_.GetAccountStatus(GetAccount(AccountKind::Securities), 9'999), -1);
    EXPECT_TRUE(services_.ListAccounts(9'999).empty());
    EXPECT_NE(services_.GetSupportedTrades(), 0U);
    EXPECT_TRUE(services_.GetTradeBarSetting(Lm_DEAL::FuturesM).has_value());

    COrder order = MakeOrder("FIMTXN*1.TF", Buy, 3);
    EXPECT_TRUE(services_.SetTradeDate(order));
    // The sum is empty until it is known, hence the wait. For three contracts it is 138'000, thus
    // 46'000 for each.
    EXPECT_TRUE(Await([&] { return services_.GetGuaranteeMoney(order).has_value(); }));
    EXPECT_EQ(services_.GetGuaranteeMoney(order), 138'000);
    LogOut();
    EXPECT_FALSE(services_.IsLoggedIn());
}

TEST_F(TradeServices, TellWithWhichPriceAFormBeginsAndWhatTheBrokerageWarnsOf)
{
    const CStockKey& key = GetKey("2330.TW");
    int decimals = 0;
    CString last;
    key.GetFieldString(field::Price, last);
    EXPECT_EQ(CAlertQuoteUtil::GetBarPriceText(key, Lm_DEAL::Stock, Buy, decimals), last);
    EXPECT_EQ(decimals, key.GetDecimalPt());
    EXPECT_EQ(CAlertTradeUtil::GetMaxVolume(Lm_DEAL::Stock, Lm_TT::Regular, "2330.TW", {}),
              MakeOrder("2330.TW", Buy, 1000).GetMaxVol());
    CString reason;
    // Asked again until it is true, as the answer need not be there at the first call. 2330.TW
    // comes after it, so that its false is not read before anything has been learned.
    EXPECT_TRUE(Await([&] { return CAlertTradeUtil::CheckDisposal("1216.TW", reason); }));
    EXPECT_FALSE(reason.empty());
    EXPECT_FALSE(CAlertTradeUtil::CheckDisposal("2330.TW", reason));
}

TEST_F(TradeServices, ANewerPluginIsToldOnceUnlessHeMustHaveIt)
{
    CXmlNode settings = DealMgr()->GetConfigObject()->GetSetting("Views").GetParent();
    settings.AppendCopy(
        ReadXml(R"(<Footers><Footer ID="10123" Version="2.5">新版本&lt;b&gt;2.5&lt;/b&gt;</Footer></Footers>)"));
    int told = 0;
    // The step runs while the call is busy with its box: it counts the box, takes its picture and
    // closes it with Return. Without a window it counts nothing, and the last check of the test
    // fails.
    const auto check = [&] {
        bool must = false;
        input::During({[&] {
                          if (!GetActiveWindow()) return;
                          ++told;
                          input::SavePicture(*GetActiveWindow(), "plugin-update");
                          input::PressKey(VK_RETURN);
                      }},
                      [&] { must = CAlertQuoteUtil::CheckPluginUpdate(&GetFrame()); });
        return must;
    };
    // The settings now name 2.5 as the newest version. An equal one brings no box; 2.4 brings one,
    // but lets him go on.
    CAlertQuoteUtil::SetPluginVersion(2.5);
    EXPECT_FALSE(CAlertQuoteUtil::CheckPluginUpdate(&GetFrame()));
    CAlertQuoteUtil::SetPluginVersion(2.4);
    EXPECT_FALSE(check());
    // No step stands ready to answer a box here, so this second call for 2.4 has to return by
    // itself.
    EXPECT_FALSE(CAlertQuoteUtil::CheckPluginUpdate(&GetFrame()));
    EXPECT_EQ(told, 1);
}
} // namespace
