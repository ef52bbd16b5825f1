// The chain without its window: what the series are, how they stand, and what is reckoned from their prices.
#include "market/options/OptionOrders.h"
#include "market/options/OptionProducts.h"

#include <gtest/gtest.h>

namespace
{
// A symbol is the letter of its side and the strike as it is written, so "9.0" gives P9.0. All
// calls come before all puts, which leaves the pairing to the chain.
std::vector<OptionSeries> MakeSeries(const CString& month, const std::vector<CString>& calls,
                                     const std::vector<CString>& puts)
{
    std::vector<OptionSeries> series;
    for (const CString& strike : calls)
        series.push_back({"C" + strike, "01", month, strike, true, true});
    for (const CString& strike : puts)
        series.push_back({"P" + strike, "01", month, strike, true, false});
    return series;
}

// Goes through a real chain, so the rows have the order and symbols that it gives them. There is
// only one month, hence front().
std::vector<OptionRow> MakeRows(const std::vector<CString>& strikes)
{
    COptionChain chain;
    chain.BuildChain(MakeSeries("2027/01", strikes, strikes));
    return chain.GetMonths().front().rows;
}

// A missing side leaves its place empty, as in "10.5:C10.5/ ", and each row ends with a space, the
// last one too.
CString JoinRows(const COptionRows& rows)
{
    CString text;
    for (int place = 0; place < rows.GetCount(); ++place)
        text += rows[place].strike + ":" + rows[place].call + "/" + rows[place].put + " ";
    return text;
}
} // namespace

TEST(OptionChain, ASeriesIsWhatItsAttributesTell)
{
    struct Case {
        const char* attributes;
        int endDate;
        const char* expected; // label, strike and side; empty: no series
    };
    // V1 and V2 name the month; without them the label comes from the end date, as 20270106 gives
    // 2027/0106. A week adds W and its number and is not regular. The last three lack a date, a
    // strike and a side in turn, and each lack alone is enough for there to be no series.
    const Case cases[] = {
        {R"(V1="2027" V2="01" V3="23000" V4="C")", 0, "2027/01 23000 C regular"},
        {R"(V1="2027" V2="01" V3="95.5" V4="P" V5="W" V6="2")", 0, "2027/01W2 95.5 P"},
        {R"(V3="23000" V4="c" V5="W" V6="1")", 20270106, "2027/0106W1 23000 C"},
        {R"(V3="23000" V4="C")", 20270117, "2027/0117 23000 C regular"},
        {R"(V3="23000" V4="C")", 0, ""},
        {R"(V1="2027" V2="01" V4="C")", 0, ""},
        {R"(V1="2027" V2="01" V3="23000")", 0, ""},
    };
    for (const auto& [attributes, endDate, expected] : cases) {
        const std::optional<OptionSeries> series = ParseOptionSeries("X.TF", attributes, endDate);
        // All parts go into one text, so that a failure shows the whole series and not just the
        // part that differs.
        const CString found = series ? series->label + " " + series->strike + (series->isCall ? " C" : " P") +
                                           (series->isRegular ? " regular" : "")
                                     : CString();
        EXPECT_EQ(found, expected) << attributes;
    }
}

TEST(OptionChain, PairsCallsAndPutsByStrikeWhateverIsMissing)
{
    COptionChain chain;
    // 9 and 9.0 are one strike written in two ways and must share a row. As text, 100 would stand
    // before 9, so the expected order also shows that strikes are compared as numbers.
    std::vector<OptionSeries> series = MakeSeries("2027/01", {"10.5", "9", "100"}, {"10.25", "9.0", "100"});
    // Added last, yet it becomes the first group, which is why the month is found at 1 below.
    series.push_back({"W9", "01", "2027/0106W1", "9", false, true});
    chain.BuildChain(series);
    COptionRows rows;
    rows.SetRows(chain.GetMonths().at(1).rows);
    EXPECT_EQ(JoinRows(rows), "9:C9/P9.0 10.25:/P10.25 10.5:C10.5/ 100:C100/P100 ");
    EXPECT_EQ(chain.GetDefaultGroup(false), 1) << "a month, not the week before it";
    // The small w is meant: a label is found whatever its case.
    EXPECT_EQ(chain.FindGroup(false, "2027/0106w1"), 0);
    EXPECT_EQ(chain.FindGroup(false, "2026/12"), -1) << "it has expired";
    // They are 9, 10.25, 10.5 and 100; the week's 9 adds a row to a strike that is there already.
    ASSERT_EQ(chain.GetStrikes().size(), 4u);
    EXPECT_EQ(chain.GetStrikes().front().rows.size(), 2u) << "the month and the week of strike 9";
}

TEST(OptionChain, SortsPairsTogetherAndMissingValuesLast)
{
    COptionChain chain;
    // Strike 3 has no call.
    chain.BuildChain(MakeSeries("2027/01", {"1", "2", "4"}, {"1", "2", "3", "4"}));
    COptionRows rows;
    rows.SetRows(chain.GetMonths().front().rows);
    // The values belong to strikes 1 to 4 in turn, so only 2 and 4 have one. Strikes 1 and 3 must
    // come last in both directions.
    rows.SortBy({kNoReal, 5, kNoReal, 7}, COptionRows::Order::Descending, true);
    EXPECT_EQ(JoinRows(rows), "4:C4/P4 2:C2/P2 1:C1/P1 3:/P3 ");
    // Strike 4 now stands first but keeps the id of its unsorted place.
    EXPECT_EQ(rows.GetId(0), 3);
    // The rows are already sorted here, yet the values still count by the original places: 7
    // belongs to strike 4, though that row is now the first.
    rows.SortBy({kNoReal, 5, kNoReal, 7}, COptionRows::Order::Ascending, true);
    EXPECT_EQ(JoinRows(rows), "2:C2/P2 4:C4/P4 1:C1/P1 3:/P3 ");
    rows.RestoreOrder();
    EXPECT_EQ(JoinRows(rows), "1:C1/P1 2:C2/P2 3:/P3 4:C4/P4 ");

    // The strikes are 1, 2, 3 and 4 again, so place 1 is strike 2.
    EXPECT_EQ(rows.FindAtTheMoneyRow(2.4), 1);
    EXPECT_EQ(rows.FindAtTheMoneyRow(2.5), 1) << "the first of two";
    EXPECT_EQ(rows.FindAtTheMoneyRow(2.6), 2) << "also where strikes lie close together";
    EXPECT_EQ(rows.FindAtTheMoneyRow(kNoReal), -1);
}

TEST(OptionChain, PagesAndCentresWithFullPages)
{
    CRowView view;
    view.SetSize(25, 10);
    std::vector<int> tops;
    for (int turn = 0; turn < 4; ++turn) {
        tops.push_back(view.GetTop());
        view.TurnPage();
    }
    // A third page from 20 would be half empty, so it starts at 25 - 10 = 15; the turn after it
    // goes back to the start.
    EXPECT_EQ(tops, (std::vector<int>{0, 10, 15, 0}));
    view.SetSize(20, 7);
    view.CentreOn(18);
    // Row 18 in the middle of seven would put the top at 15 and leave two lines empty; the last
    // full page starts at 20 - 7 = 13.
    EXPECT_EQ(view.GetTop(), 13);
    view.SetSize(5, 7);
    EXPECT_EQ(view.GetTop(), 0);
    EXPECT_FALSE(view.Overflows());
    view.SetSize(20, 7); // as he left it, now that it fits again
    EXPECT_EQ(view.GetTop(), 13);
}

TEST(OptionSpreads, CostWinAndLoseWhatTheirStrategyMeans)
{
    using Data = COptionModeData;
    // These are 100 with 120 and 110 with 130; the two upper strikes have no partner.
    EXPECT_EQ(MakeSpreadRows(MakeRows({"100", "110", "120", "130"}), 2, Data::BullCalls).size(), 2u);
    EXPECT_TRUE(MakeSpreadRows(MakeRows({"100", "110", "120", "130"}), 5, Data::BullCalls).empty());

    const SpreadRow row = MakeSpreadRows(MakeRows({"100", "110"}), 1, Data::BullCalls).front();
    struct Case {
        Data::Strategy strategy;
        SpreadPrices first;
        SpreadPrices second;
        SpreadValues expected; // loss, profit, reward, break-even, closing, price
    };
    constexpr double kNone = kNoReal;
    // The first leg is strike 100, whose call is the dearer one and whose put the cheaper, so the
    // prices change places between calls and puts. Bear calls sell at 6 and buy at 2.5: they bring
    // in 3.5, lose at most 3.5 - 10 = -6.5 and break even at 103.5. In the last case the sold leg
    // has no bid, so only closing, 6 - 2.5, can be reckoned.
    const Case cases[] = {
        {Data::BullCalls, {6, 6.5}, {2, 2.5}, {-4.5, 5.5, 5.5 / 4.5, 104.5, 3.5, -4.5}},
        {Data::BearCalls, {6, 6.5}, {2, 2.5}, {-6.5, 3.5, 3.5 / 6.5, 103.5, -4.5, 3.5}},
        {Data::BullPuts, {2, 2.5}, {6, 6.5}, {-6.5, 3.5, 3.5 / 6.5, 106.5, -4.5, 3.5}},
        {Data::BearPuts, {2, 2.5}, {6, 6.5}, {-4.5, 5.5, 5.5 / 4.5, 105.5, 3.5, -4.5}},
        {Data::BullCalls, {6, 6.5}, {kNone, 2.5}, {kNone, kNone, kNone, kNone, 3.5, kNone}},
    };
    for (const auto& [strategy, first, second, expected] : cases) {
        const SpreadValues values = ReckonSpread(strategy, row, first, second);
        for (int column = 0; column < std::ssize(expected); ++column)
            EXPECT_NEAR(values[column], expected[column], 1e-9) << strategy << " column " << column;
    }
}

TEST(SyntheticPrices, AreAFutureMadeOfTwoOptions)
{
    // Strike, then bid and ask of call, put and future. Buying costs 17000 + 250 - 180 = 17070,
    // which is 20 below the future's bid. Selling brings 17000 + 240 - 190 = 17050, which is 42
    // below its ask.
    const StrikePrices prices{17000, {240, 250}, {180, 190}, {17090, 17092}};
    EXPECT_EQ(OwnColumnValue(prices, owncolumn::SyntheticLong), 17070);
    EXPECT_EQ(OwnColumnValue(prices, owncolumn::LongSpread), 20);
    EXPECT_EQ(OwnColumnValue(prices, owncolumn::SyntheticShort), 17050);
    EXPECT_EQ(OwnColumnValue(prices, owncolumn::ShortSpread), -42);
    StrikePrices without = prices;
    // Only the long columns use the put's bid, so the short ones must keep their values.
    without.put.bid = kNoReal;
    EXPECT_EQ(OwnColumnValue(without, owncolumn::LongSpread), kNoReal);
    EXPECT_EQ(OwnColumnValue(without, owncolumn::SyntheticShort), 17050);

    // The month digits give way to the chosen ones and the ending stays. Without a month, or in a
    // symbol too short to hold one, the answer is empty.
    EXPECT_EQ(DeriveSelectedProduct("TXF03.TF", "12"), "TXF12.TF");
    EXPECT_EQ(DeriveSelectedProduct("TXF03.TF", ""), "");
    EXPECT_EQ(DeriveSelectedProduct("X.TF", "12"), "");
}

TEST(OptionSettings, KeepWhatPagesStoreAndBearWhatIsImpossible)
{
    // Loading must succeed for each list of attributes, however odd its values are.
    const auto load = [](const CString& attributes) {
        COptionModeData settings;
        CAttrSet element(ParseXml("<Mode " + attributes + "/>"), CAttrSet::Use::Read);
        EXPECT_TRUE(settings.Load(element, kPageVersion)) << attributes;
        return settings;
    };
    // Only the symbol is given, so the fields and the view are the defaults.
    const COptionModeData usual = load("SymbolID='TXO00.TF'");
    EXPECT_EQ(usual.GetFields(), (std::vector<int>{49, 50, 48, 78, 51, 52}));
    EXPECT_EQ(usual.GetView(), COptionModeData::TForm);

    // Of the fields only 48 and 137 come through, and the repeated 48 counts once. The unusable
    // view, strategy and gap give way to usable ones, and a cycle of 181 ends as 3.
    COptionModeData odd = load("SymbolID='TXO00.TF' TitleID='48,-5,1001,48,99999,137' ShowType='9' SpreadQuoteType='0' "
                               "PriceGapInfo='x' CycleSec='181' Type='2' FieldType='2'");
    EXPECT_EQ(odd.GetFields(), (std::vector<int>{48, 137}));
    EXPECT_EQ(odd.GetView(), COptionModeData::TForm);
    EXPECT_EQ(odd.GetStrategy(), COptionModeData::BullCalls);
    EXPECT_EQ(odd.GetStrikeGap(), 1);
    EXPECT_TRUE(odd.IsOnItsSide());
    odd.ApplyDefaultFonts();
    EXPECT_EQ(odd.cycleSec, 3);

    // The element starts empty, so what is found in it afterwards was written by Save. It must be
    // the text as loaded and not the two fields that were left of it, which means the settings
    // have to keep both.
    CXmlNode stored = MakeXml("Mode");
    CAttrSet element(stored, CAttrSet::Use::Write);
    EXPECT_TRUE(odd.Save(element, kPageVersion));
    EXPECT_EQ(stored.GetAttribute("TitleID"), "48,-5,1001,48,99999,137") << "a page that is only shown stays as it was";
    EXPECT_EQ(stored.GetAttribute("ShowType"), "9");
}
