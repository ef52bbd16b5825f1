/*
 * Checks what the rest of the trading code relies on in an order: its unit of volume, its stored
 * form, its wording, and the arithmetic of its numbers and fills. The tests are independent of
 * each other, and those with a table run the same steps on each row. The wording test needs a
 * resource library loaded first.
 */
#include "core/Resource.h"
#include "kyTrade/OrderUtil.h"

namespace
{
TEST(Orders, GoldIsCountedByItsWeightAndNotInLots)
{
    // DealType and TT say Emerging, so ProdID alone can tell that this is gold. With a unit of 1,
    // a volume of 2 is valid.
    const COrder gold{.DealType = Lm_DEAL::Emerging, .TT = Lm_TT::Emerging, .ProdID = "AU9901.TE", .Vol = 2};
    EXPECT_EQ(gold.GetVolUnit(), 1);
    EXPECT_EQ(gold.CheckVolValid(), OrderCheck::Valid);
}

TEST(Orders, AreReadBackAsTheyWereStored)
{
    COrder order{.DealType = Lm_DEAL::OptionM,
                 .TT = Lm_TT::OptionCombination,
                 .ProdID = "A.TF",
                 .ProdName = "<甲> & \"乙\"",
                 .ProdID2 = "B.TF",
                 .BS1 = Lm_BS::Sell,
                 .BS2 = Lm_BS::Buy,
                 .Cond = Lm_COND::FOK,
                 .Price = -1234.5678,
                 .Vol = 3,
                 .DealAcc = "F901-1",
                 .StateWord = orderstate::Sent | orderstate::Unknown,
                 .FromQuote = true,
                 .SubOrders = {{.Vol = 7}}};
    // It starts with an OID that the stored order lacks, to show that Load clears what it does not
    // find.
    COrder read{.OID = "of an earlier one"};
    read.Load(ParseXml(order.GetXML()));
    // The name holds characters that XML has to escape. The second leg has no name, so its code
    // stands alone.
    EXPECT_EQ(std::tuple(read.TT, read.FormatSymbolString(), read.BS1, read.BS2, read.Price),
              std::tuple(order.TT, "<甲> & \"乙\"(A)/B", order.BS1, order.BS2, order.Price));
    EXPECT_EQ(std::tuple(read.Cond, read.DealAcc, read.StateWord, read.OID, read.SubOrders.at(0).Vol),
              std::tuple(order.Cond, order.DealAcc, order.StateWord, "", 7));
    EXPECT_TRUE(read.FromQuote) << "it still waits for its price";

    read.Load(ParseXml("<Order ID='' DealType='4' TT='9' BS='S'/>"));
    EXPECT_EQ(std::pair(read.TT, read.BS), std::pair(Lm_TT::Overseas, Lm_BS::Sell));
}

TEST(Orders, AreToldWithTheirCreditAndTheUnitOfTheirPrice)
{
    // The expected words come from this library; without it every row would fail, so the test
    // stops here.
    ASSERT_TRUE(SetResourceHandle(LoadLibrary(GetProgramFolder() + "/kyVersionTWCN.so")));
    const struct {
        Lm_DEAL deal;
        Lm_TT type;
        Lm_PT price;
        int volume;
        CString told;
        // It comes last and has a default, so that rows of cash orders can leave it out.
        Lm_OT credit = Lm_OT::Cash;
    } kCases[] = {{Lm_DEAL::Stock, Lm_TT::Regular, Lm_PT::Limit, 2'000, "买进 甲(1) 2张 700元"},
                  {Lm_DEAL::Stock, Lm_TT::Regular, Lm_PT::Limit, 2'000, "买进 融券 甲(1) 2张 700元", Lm_OT::Short},
                  {Lm_DEAL::Stock, Lm_TT::Regular, Lm_PT::Market, 2'000, "买进 甲(1) 2张 市价"},
                  {Lm_DEAL::Futures, Lm_TT::Futures, Lm_PT::Limit, 3, "买进 甲(1) 3口 700点"},
                  {Lm_DEAL::Overseas, Lm_TT::Overseas, Lm_PT::Limit, 400, "买进 甲(1) 400股 700 HKD"}};
    for (const auto& [deal, type, price, volume, told, credit] : kCases) {
        // Price and CurrencyID are set in every row, which shows that a market order leaves out
        // its price and that only the overseas one names the currency.
        const COrder order{.DealType = deal,
                           .TT = type,
                           .ProdID = "1.TW",
                           .ProdName = "甲",
                           .BS = Lm_BS::Buy,
                           .OT = credit,
                           .PT = price,
                           .Price = 700,
                           .Vol = volume,
                           .CurrencyID = "HKD"};
        EXPECT_EQ(CTradeFormatUtil::FormatOrderString(order), told);
    }
}

TEST(Orders, HaveNumbersRoundedAsPeopleDo)
{
    // In binary 1.005 lies just below its decimal value, and 0.29 * 100 gives 28.999..., so plain
    // rounding and truncating would yield 1.00 and -0.28.
    EXPECT_EQ(CTradeUtility::Rounding(1.005, 2), 1.01);
    EXPECT_EQ(CTradeUtility::Truncing(-0.29, 2), -0.29);
    EXPECT_EQ(COrderUtil::Double2Long(12.34 * 100), 1234);
    EXPECT_EQ(COrderUtil::ConvertNumber(-1234567.005, 2), "-1,234,567.01");
    EXPECT_EQ(COrderUtil::ConvertNumber(999.5), "1,000");
    // What rounds to zero must lose its minus sign too.
    EXPECT_EQ(COrderUtil::ConvertNumber(-0.001, 2), "0.00");
}

TEST(Orders, HaveFillsSummedAsTheyArePaid)
{
    const struct {
        Lm_TT type;
        CString currency;
        double amount;
    } kCases[] = {{Lm_TT::OddLot, "TWD", 116 + 171}, {Lm_TT::OddLot, "CNY", 288.3}, {Lm_TT::Overseas, "", 288.3}};
    for (const auto& [type, currency, amount] : kCases) {
        // Only the fill is given a currency, so the rule for cutting amounts has to follow the
        // fill.
        LMP_QUERYMATCH_RECORD sum, fill;
        fill.TT = sum.TT = type;
        fill.Currency = currency;
        // The fill of no volume comes first, when there is no total yet to divide by. The others
        // pay 116.7 and 171.6; odd lots in TWD drop the fraction of each, 116 + 171, not of the
        // sum.
        for (const auto& [volume, price] : {std::pair(0, 38.9), {3, 38.9}, {4, 42.9}}) {
            fill.Vol = volume;
            fill.Price = price;
            fill.Amount = volume * price;
            COrderUtil::AddFill(sum, fill);
        }
        EXPECT_NEAR(sum.Amount, amount, 1e-6) << currency;
        // The average comes from the uncut amounts: 288.3 / 7 = 41.1857, where 287 / 7 would be
        // 41.
        EXPECT_EQ(CTradeFormatUtil::FormatAverage(sum.Price), "41.1857");
    }
}
} // namespace
