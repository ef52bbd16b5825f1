// The rows of account reports, without their lists.
#include "kyTrade/OrderUtil.h"
#include "testing/Steps.h"
#include "trade/accounts/records/AuthReportKinds.h"
#include "trade/accounts/records/ReportValues.h"
#include "trade/testing/TestTrader.h"

namespace
{
// Writes single rows as the reports would and compares their cells, so a column moved in a report
// breaks the indexes used here.
class Records : public testing::Test, public CTestTrader
{
protected:
    // The key may be null, as for a row whose quote is not at hand. Captions are trimmed, so
    // padding does not count in the comparisons.
    static std::vector<CString> Write(const AuthReportKind& kind, const CAuthDataRow& row, const CStockKey* key)
    {
        const CAuthMatchReportRec record(kind, row, key, std::make_shared<ReportScheme>(ReportScheme::Light));
        std::vector<CString> cells;
        for (int item = 0; item < record.GetItemCount(); ++item)
            cells.push_back(Trim(record.GetItem(item)->GetCaption()));
        return cells;
    }
};

TEST_F(Records, PricesAreRoundedToTheSymbolsDecimalsAndKnowTheirLimits)
{
    const CStockKey& key = GetKey("2330.TW");
    // With a key its two decimals win over the format passed in: 12.3449 gives 12.34, not 12.3.
    // Without a key the format decides.
    EXPECT_EQ(FormatReportPrice(12.3449, &key, "%.1f"), "12.34");
    EXPECT_EQ(FormatReportPrice(-12.3451, &key, "%.1f"), "-12.35");
    EXPECT_EQ(FormatReportPrice(12.3451, nullptr, "%.1f"), "12.3");
    const double up = COrderUtil::GetPrice(key, field::LimitUp), down = COrderUtil::GetPrice(key, field::LimitDown);
    EXPECT_TRUE(IsLimitUpPrice(&key, up) && IsLimitDownPrice(&key, down));
    // A price of 0 is no limit, and a missing key is never at one. The page's quote must not stand
    // at its upper limit for this to hold.
    EXPECT_FALSE(IsLimitUpPrice(&key, down) || IsLimitDownPrice(&key, 0) || IsAtLimitUp(&key) || IsAtLimitUp(nullptr));
    EXPECT_EQ(GetTickPriceValue(nullptr).text, "--");
}

TEST_F(Records, ALoanIsCoveredByWhatTheStockIsWorthNow)
{
    const CStockKey& key = GetKey("2330.TW");
    const double worth = COrderUtil::GetPrice(key, field::Price) * 1000;
    CAuthDataRow row;
    row.Vol = 1000;
    row.Financed = worth / 2;
    row.Deposit = worth;
    row.OT = Lm_OT::Margin;
    // On margin the stock is measured against the loan: worth / (worth / 2) is 200 percent, and
    // the deposit does not count.
    EXPECT_NEAR(GetMaintenanceRatio(row, &key), 200, 1e-6);
    row.OT = Lm_OT::Short;
    // Sold short, the loan and the deposit together are measured against the stock: (worth / 2 +
    // worth) / worth is 150 percent.
    EXPECT_NEAR(GetMaintenanceRatio(row, &key), 150, 1e-6);
    EXPECT_EQ(GetMaintenanceRatio(row, nullptr), 0); // without a price nobody knows
}

TEST_F(Records, EachKindOfRowSaysWhatTheOrderIsAndWhatIsLeftOfIt)
{
    const CStockKey& key = GetKey("2330.TW");
    CAuthDataRow stock;
    stock.SetSymbol("2330.TW");
    stock.TT = Lm_TT::OddLot;
    stock.BS = Lm_BS::Sell;
    stock.Price = 560;
    stock.Vol = 500;
    stock.MatchVol = 200;
    stock.OrderNo = "A0001";
    const std::vector<CString> byTime = Write(CMatchSortRec, stock, &key);
    // Of 500 shares 200 are matched, so 300 are left. The odd lot's volumes carry an @, unlike the
    // contract's plain 3 below.
    EXPECT_EQ(std::tuple(byTime[1], byTime[3], byTime[6], byTime[9], byTime[10]),
              std::tuple("A0001", "现股卖出", "@500", "@200", "@300"));
    EXPECT_EQ(Write(CMatchTradeMergerRec, stock, &key)[7], "@300");
    // The same index means something else in another kind: here column 7 is the current price,
    // above it was the volume left.
    EXPECT_EQ(Write(CMatchQueryRec, stock, &key)[7], GetTickPriceValue(&key).text);

    CAuthDataRow future;
    future.SetSymbol("FIMTX*1.TF");
    future.BS = Lm_BS::Buy;
    future.PT = Lm_PT::Market;
    future.Offset = Lm_OFFSET::Close;
    future.Vol = 3;
    // Without a key the current price becomes "--", while the order's own price cell still names
    // the market order.
    const std::vector<CString> contract = Write(CMatchFutOptQueryRec, future, nullptr);
    EXPECT_EQ(std::tuple(contract[3], contract[4], contract[6], contract[11], contract[12]),
              std::tuple("买进", "平仓", "市价", "3", "--"));

    // 4000 shares held at 1000 to the lot must show as 4.
    stock.Holding = {.LotShares = 1000};
    stock.Holding.Margin.today = 4000;
    EXPECT_EQ(Write(CStoreQueryBruxRec, stock, &key)[2], GetQuoteFieldValue(&key, field::Change).text);
    EXPECT_EQ(Write(CStoreQueryOtherRec, stock, &key)[2], GetQuoteFieldValue(&key, field::ChangeRatio).text);
    EXPECT_EQ(Write(CStoreQueryOtherRec, stock, &key)[11], "4");
}
} // namespace
