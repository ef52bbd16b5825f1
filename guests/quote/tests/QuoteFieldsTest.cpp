/*
 * Checks the values a quote grid shows for stocks, futures, options, warrants and other symbols:
 * their text, their number and what they sort by. The first test runs a simulated house market
 * through a real grid and compares its cells with a list of expected fields, with the sort
 * functions, with the spreadsheet table and with a contract's own tick data. The other two feed
 * small hand-made quotes through a test feed and compare results with a table of cases. Data
 * arrives asynchronously, so each test awaits it before it reads a value.
 */
#include "RvProxy/RvProxy.h"
#include "RvProxy/testing/TestFeed.h"
#include "clock/Clock.h"
#include "draw/FieldColors.h"
#include "exchange/HouseFeed.h"
#include "kyDDE/QuoteLink.h"
#include "kyUtil/ExchAuth.h"
#include "quote/tests/GridHost.h"
#include "symbols/StockMgr.h"
#include "testing/SheetReader.h"
#include "testing/Steps.h"
#include "testing/TestProgram.h"

#include <cmath>
#include <set>

namespace
{
// "6-11 47" are seven fields.
std::set<int> ReadFields(const CString& runs)
{
    std::set<int> fields;
    for (const CString& run : Split(runs, " ")) {
        // A run without a dash has a single end, which is then both front and back: "47" loops
        // once, from 47 to 47.
        const std::vector<CString> ends = Split(run, "-");
        for (int field = ToInt(ends.front()); field <= ToInt(ends.back()); ++field)
            fields.insert(field);
    }
    return fields;
}

// All that the customer can choose.
std::vector<int> GetOfferedFields()
{
    const CKYTitleMgr& titles = *GetStockMgr()->GetTitleMgr();
    std::vector<CString> names;
    std::vector<int> groups;
    titles.GetFieldGroupNames(names, groups);
    // Group 0 is not taken from the named groups but added by hand. The order of groups and fields
    // is kept, and a field found in two groups appears twice.
    groups.push_back(0);
    std::vector<int> all;
    for (const int group : groups) {
        std::vector<int> fields;
        titles.GetFieldGroupContent(group, fields);
        all.insert(all.end(), fields.begin(), fields.end());
    }
    return all;
}

// Among those on this underlying, the one whose strike is nearest to that price.
CString FindDerivative(int exchange, const CString& underlying, int price)
{
    // The map is sorted by distance, so its first entry is the nearest strike. Of two strikes
    // equally far away, emplace keeps the one met first. The price has to be in the unit of the
    // strike field, here hundredths: 20'200'00 stands for 20200.00.
    std::map<int, CString> byDistance;
    for (const BaseAttr& symbol : RvGetExchSymbols(exchange)) {
        CString text;
        const CStaticKey key(symbol.id);
        if (key.GetSpotID() == underlying)
            byDistance.emplace(std::abs(key.GetFieldString(field::StrikePrice, text) - price), symbol.id);
    }
    // At least one symbol of the exchange must have this underlying, so callers wait until the
    // symbols are known.
    return byDistance.begin()->second;
}

// Volumes and amounts stand there in full: "1.73M" is no number for a spreadsheet.
void ExpectTheSameInASpreadsheet(CQuoteFieldEngine& engine, const std::vector<CString>& symbols)
{
    // The engine must already have loaded these symbols and fields in this order, because cells
    // are looked up by the symbol's position and dereferenced at once.
    const std::vector<int> fields = GetOfferedFields();
    const std::vector<std::vector<CString>> rows = ReadSheetRows(GetQuoteTableAddress(symbols, fields));
    // The first row holds the column titles, so symbol 0 is in row 1.
    ASSERT_EQ(rows.size(), symbols.size() + 1);
    for (int item = 0; item < std::ssize(symbols); ++item) {
        for (std::size_t column = 0; column < fields.size(); ++column) {
            const QuoteFieldCell& cell = *engine.FindCell(item, fields[column]);
            const CString& text = rows[item + 1].at(column);
            const bool isNumber = text.find_first_not_of("+-.0123456789") == CString::npos;
            // Equal text is enough for most fields, but a volume must also be made of number
            // characters. "1.73M" in both places therefore goes on to the comparison below and
            // fails there. "--" passes, since it consists of allowed characters.
            const bool isSame = text == cell.text && (isNumber || !IsVolumeField(fields[column]));
            if (isSame) continue;
            // Text that is no number is compared as kNoReal, so it cannot match a cell that has a
            // number.
            EXPECT_NEAR(isNumber ? ToDouble(text) : kNoReal, cell.number, 0.001)
                << rows[0][column] << " of " << symbols[item] << ": " << text << ", " << cell.text;
        }
    }
}

TEST(QuoteFields, AreAllRightForEachKindOfSymbolOfTheHouseMarket)
{
    // The time of day is in milliseconds: 11 * 3'600'000 is eleven o'clock.
    house::SetClock({20261224, 11 * 3'600'000}, 0);
    house::Market market;
    CTestProgram program(house::MakeFeed(market));
    program.LogIn("00005.HK");
    // FindDerivative below searches the symbols of both exchanges for these two underlyings, so
    // they have to be there first.
    ASSERT_TRUE(Await([] { return CStaticKey("2330.TW").IsKnown() && CStaticKey("TXO00.TF").IsKnown(); }));

    const CString traded =
        "1-2 6-9 13-15 17-36 44 47-52 77-81 96 101-102 106-107 126 141 155 158 161 163-164 217 225 253";
    // The lists that get appended start with a space, which keeps the last run of one apart from
    // the first run of the next.
    const CString share = " 132 186 199-204", company = share + " 130 156-157 178 188-190 302";
    const CString taiwan = " 10-11 159-160 226-229 832 842 851-852 857 860-864";
    const CString derived = " 10-11 208 211 254 268-270";
    const CString orders = " 37-38 40-43 97-98 115-119";
    const CString option = " 114 137-140 142-144 151 209-210 213 271 320";
    // The position in this table is the item number in the engine and the index in symbols. The
    // waits below and the chart check of item 2, the option, depend on this order.
    const std::pair<CString, CString> kinds[] = {
        {"2330.TW", traded + company + taiwan},
        {"FITX*1.TF", traded + derived + orders + " 66"},
        {FindDerivative(kExchTF, "TXO00.TF", 20'200'00), traded + derived + option + orders + " 145"},
        {FindDerivative(kExchTW, "2330.TW", 560'00), traded + derived + option + " 186 207"},
        {"00005.HK", traded + company},
        {"0050.TW", traded + share + taiwan + " 208 268-270 381 383 485-486"},
    };
    std::vector<CString> symbols;
    for (const auto& [symbol, fields] : kinds)
        symbols.push_back(symbol);
    const std::vector<int> fields = GetOfferedFields();
    GridHost host(symbols, "2,48,78,79,161,253,126,80,51,52,158,159,210,268,269,142,137,207,47", {1900, 160});
    CQuoteFieldEngine& engine = host.engine;
    // The grid itself was given only a few columns. Loading every offered field gives each one a
    // cell, which the loop below dereferences.
    engine.LoadFieldItems(symbols, fields);
    // These fields are awaited by name for the kinds of symbol that have them. The loop below
    // takes "no text" as a final answer, so a value that is merely late would look like a missing
    // one.
    ASSERT_TRUE(Await([&] {
        const auto has = [&](int item, int field) { return engine.GetFieldNumber(item, field) != kNoReal; };
        return has(0, 159) && has(0, 141) && has(1, 141) && has(2, 143) && has(3, 143) && has(4, 141) && has(5, 141) &&
               has(5, 159) && has(5, 486);
    }));
    ASSERT_TRUE(Await(house::HasToldAll));

    for (int item = 0; const auto& [symbol, runs] : kinds) {
        const std::set<int> expected = ReadFields(runs);
        for (const int field : fields) {
            SCOPED_TRACE(Format("field %d of %s", field, symbol));
            const QuoteFieldCell& cell = *engine.FindCell(item, field);
            const CStockKey& key = engine.FindItem(item)->GetKey();
            // Both directions are checked: an expected field without text fails, and so does a
            // field with text that is not in the list.
            EXPECT_EQ(cell.text != kNoText, expected.contains(field)) << cell.text;
            if (IsTextField(field)) EXPECT_EQ(GetSortText(key, field), cell.text);
            else EXPECT_EQ(GetSortNumber(key, field), cell.number);
            // What sorts is what is read, unless that is a time, a date or has a unit.
            const bool isPlain = cell.text.find_first_not_of("+-.0123456789%") == CString::npos;
            if (isPlain && cell.number != kNoReal) {
                // Half of the second decimal is allowed, as the text may be rounded where the
                // number is not: 1.234 may read "1.23".
                EXPECT_NEAR(ToDouble(cell.text), cell.number, 0.005) << cell.text;
            }
        }
        const auto number = [&](int field) { return engine.GetFieldNumber(item, field); };
        EXPECT_NEAR(number(field::Change), number(field::Price) - number(field::ReferencePrice), 1e-6) << symbol;
        if (expected.contains(field::StrikePrice)) {
            // The derivatives were chosen by a strike near a given price, so the ratio to the
            // underlying should be close to 1. A strike and an underlying price read with
            // different decimals would be off by a factor of ten or more and fail.
            EXPECT_NEAR(number(field::StrikePrice) / number(field::UnderlyingPrice), 1, 0.3) << symbol;
            EXPECT_NEAR(number(field::VolatilityGap),
                        number(field::HistoricalVolatility) - number(field::ImpliedVolatility),
                        1e-6)
                << symbol;
        }
        ++item;
    }
    ExpectTheSameInASpreadsheet(engine, symbols);
    CStockKey contract;
    contract.Setup(symbols[2]);
    contract.UpdateTick(tick::OptionValues);
    // The index must be above 0 before the row in front of it is read, or last would be -1.
    ASSERT_TRUE(Await([&] { return contract.GetTickCurrentIndex(tick::OptionValues) > 0; }));
    const int last = contract.GetTickCurrentIndex(tick::OptionValues) - 1;
    // Tick fields are integers scaled by the contract's decimals, while the engine gives real
    // numbers: with two decimals, 12345 becomes 123.45.
    EXPECT_NEAR(contract.GetTickField(tick::OptionValues, last, field::TheoryPrice) /
                    std::pow(10, contract.GetDecimalPt()),
                engine.GetFieldNumber(2, field::TheoryPrice),
                0.1)
        << "its chart says the same";
    host.FitColumns();
    input::Settle();
    // The picture is only saved, not compared with anything.
    input::SavePicture(host, "quote-grid-fields");
    // The clock outlives this test, so it is put back for those that run after it.
    house::ResetClock();
}

TEST(QuoteFields, ReadAsATraderExpects)
{
    // The symbols below are copies that differ from this stock in a few members. A copy takes what
    // its source holds at that moment, so the spread is a future with another subtype.
    const FeedSymbol stock = MakeStock("1000.TW", "股票");
    FeedSymbol fund = stock;
    fund.subType = kSubFund;
    FeedSymbol warrant = stock;
    warrant.subType = kSubWarrant;
    warrant.facts = {{field::WarrantKind, 'P'}, {field::ExerciseRatio, 0.0045}};
    warrant.attributes = {{101, R"(V8="U")"}};
    FeedSymbol hongKong = stock;
    hongKong.exchange = kExchHK;
    hongKong.type = kTypeOtherStock;
    hongKong.subType = kSubHongKongStock;
    FeedSymbol index = stock;
    index.type = kTypeIndex;
    index.subType = 0;
    FeedSymbol future = stock;
    future.type = kTypeFuture;
    FeedSymbol spread = future;
    spread.subType = 1;
    FeedSymbol optionSpot = stock;
    optionSpot.type = kTypeOptionSpot;

    FeedSymbol emerging = stock;
    emerging.type = kTypeEmergingStock;
    emerging.facts = {{field::VolumeUnit, 1000}, {field::OddLotUnit, 1000}};
    // During a trial the trial price replaces the last one: the case below expects 1.15, not 1.00.
    // With a trial price of 0 it expects "--".
    const Fields trial = {
        {field::State, '4'}, {field::Price, 100}, {field::TrialTime, 32000}, {field::TrialPrice, 115}};
    // No price is quoted, so the reference price stands in: 2.30 - 1.15 is a premium of 1.15,
    // which is 100% of the net asset value.
    const Fields premium = {{field::ReferencePrice, 230}, {field::NetAssetValue, 1.15}};
    // Quoted prices are in hundredths, and value is an integer scaled by the decimals shown: 1050
    // against 1000 gives "+0.50" and 50, and a ratio of "0.0045" gives 45. Some fields have text
    // but no value, and a state's value is its character code.
    const struct {
        // A reference is enough, because the symbols above live as long as the table.
        const FeedSymbol& symbol;
        Fields quote;
        int field;
        const char* text;
        int value;
    } kCases[] = {
        {stock, {{field::Price, 1050}, {field::ReferencePrice, 1000}}, field::Change, "+0.50", 50},
        {stock, {{field::Price, 950}, {field::ReferencePrice, 1000}}, field::ChangeRatio, "-5.00%", -500},
        {stock, {{field::BestAsk, 0}}, field::BestAsk, "--", kNoInt},
        {stock, {{field::State, '4'}, {field::TrialTime, 32000}, {field::TrialPrice, 0}}, field::Price, "--", kNoInt},
        {spread, {{field::BestAsk, 0}}, field::BestAsk, "0.00", 0},
        {stock, {{field::BestBid, 1100}, {field::BestAsk, 0}}, field::Spread, "--", kNoInt},
        {future, {{field::BestBid, 1100}, {field::BestAsk, 1101}}, field::Spread, "--", kNoInt}, // its spot is unknown
        {stock, {{field::BestBid, kAtMarket}}, field::BestBid, "市价", kAtMarket},
        {stock, {{field::InnerVolume, 1}, {field::OuterVolume, 3}}, field::OuterShare, "--", kNoInt},
        {stock, {{field::Basis, -0.001}}, field::Basis, "0.00", 0},
        {stock, {{field::State, '3'}}, field::ClosingDelayed, "暂缓收盘", kNoInt},
        {stock, {{field::State, '2'}}, field::State, "暂停交易", '2'},
        {stock, trial, field::Price, "1.15", 115},
        {stock, {{field::Price, 1}}, field::WarrantKind, "--", kNoInt},
        {warrant, {}, field::WarrantKind, "美式认售", kNoInt},
        {warrant, {}, field::ExerciseRatio, "0.0045", 45},
        {warrant, {{field::Price, 1}}, field::TheoryPrice, "--", kNoInt},
        {fund, premium, field::Premium, "1.15", 115},
        {fund, premium, field::PremiumRatio, "100.000", 100'000},
        {fund, {{field::ReferencePrice, 230}, {field::NetAssetValue, 0}}, field::Premium, "--", kNoInt},
        {stock, {{field::PremiumRatio, 1.5}}, field::PremiumRatio, "1.500", 1'500},
        {warrant, {{RealField{261}, 2.5}}, 261, "2.50", 250},
        {emerging, {{field::TotalVolume, 7}}, field::TotalVolume, "7", 7},
        {emerging, {{field::TotalVolume, 7}, {field::TotalRest, 250}}, field::TotalVolume, "7.250", 7},
        {stock, {{field::InnerVolume, 7}}, field::InnerVolume, "7", 7},
        {index, {{field::InnerVolume, 7}}, field::InnerVolume, "--", kNoInt},
        {stock, {{field::BidOrders, 7}}, field::BidOrders, "7", 7},
        {optionSpot, {{field::BidOrders, 7}}, field::BidOrders, "--", kNoInt},
        {hongKong, {{field::BidPrice, 500}, {field::BidVolume, 7}}, field::BidPrice, "5.00", 500},
        {hongKong, {{field::BidPrice, 500}, {field::BidVolume, 7}}, field::BidVolume, "--", kNoInt},
    };

    const auto feed = std::make_shared<TestFeed>();
    feed->exchanges.push_back({kExchHK, "港股", 20261224});
    std::vector<CString> ids;
    for (const auto& each : kCases) {
        // Each case gets a symbol of its own, numbered from 1000, so quotes of different cases
        // cannot mix even where they share a base symbol.
        ids.push_back(Format("%d.%s", 1000 + ids.size(), GetExchangeSuffix(each.symbol.exchange)));
        feed->symbols.emplace_back(each.symbol).id = ids.back();
        // Some cases have an empty quote or expect "--", so their own fields cannot show that the
        // quote has arrived. Yesterday's volume, which no case tests, serves as the sign that is
        // awaited below.
        feed->SetQuote(ids.back(), {{field::YesterdayVolume, 1}});
        feed->SetQuote(ids.back(), each.quote);
    }
    CTestProgram program(feed);
    program.LogIn(ids.back());
    GridHost host(ids, "13");
    for (int item = 0; item < std::ssize(ids); ++item)
        ASSERT_TRUE(Await([&] { return host.engine.GetFieldString(item, field::YesterdayVolume) != kNoText; })) << item;

    CDirectoryExchAuthUtil::SetReader([](int, const CString&) { return CString(); }); // nothing in real time
    for (int item = 0; const auto& each : kCases) {
        // The value is calculated directly from the item's key, as the grid has no column for most
        // of these fields. The item is advanced here already, so "case 1" in a message means the
        // first row of the table.
        const CQuoteFieldValue read = CalcFieldValue({host.engine.FindItem(item++)->GetKey()}, each.field);
        EXPECT_EQ(read.text, each.text) << "case " << item;
        EXPECT_EQ(read.value, each.value) << "case " << item;
    }
}

TEST(QuoteFields, SortByWhatTheyMeanWhateverUnitTheirMarketCountsIn)
{
    const auto make = [](const char* id, int type, Fields facts = {}) {
        FeedSymbol symbol = MakeStock(id, id);
        symbol.type = type;
        symbol.facts = std::move(facts);
        return symbol;
    };
    // A lot is 1000 shares, so the rest counts as a fraction of one: 3 lots and 250 are 3.25, and
    // 3 lots and 7 are 3.007.
    const Fields lots = {{field::OddLotUnit, 1000}};
    // The number is what the field sorts by, after its unit is applied. The market index counts
    // turnover in ten thousands, so 3 becomes 30'000, while a volume unit of 10'000 leaves a trade
    // count of 3 as it is.
    const struct {
        // Held by value, unlike in the test above, because make returns temporaries.
        FeedSymbol symbol;
        Fields quote;
        int field;
        double number;
    } kCases[] = {
        {make("A.TW", kTypeMarketIndex), {{field::TotalVolume, 3}}, field::Turnover, 30'000},
        {make("B.TW", kTypeEmergingStock, lots),
         {{field::TotalVolume, 3}, {field::TotalRest, 250}},
         field::TotalVolume,
         3.25},
        {make("C.TW", kTypeEmergingStock, lots), {{field::BidVolume, 3}, {field::BidRest, 7}}, field::BidVolume, 3.007},
        {make("D.TW", kTypeForex), {{field::BestBid, 3150}}, field::Rate, 31.5},
        {make("E.TW", kTypeShortBill), {{field::VolumeGap, -3}}, field::VolumeGap, kNoReal}, // "--"
        {make("F.TW", kTypeIndex, {{field::VolumeUnit, 10'000}}), {{field::TradeCount, 3}}, field::TradeCount, 3},
    };
    const auto feed = std::make_shared<TestFeed>();
    for (const auto& each : kCases) {
        feed->symbols.push_back(each.symbol);
        feed->SetQuote(each.symbol.id, each.quote);
    }
    CTestProgram program(feed);
    program.LogIn("D.TW");
    for (const auto& each : kCases) {
        CStockKey key;
        key.Setup(each.symbol.id);
        key.UpdateQuote();
        ASSERT_TRUE(Await([&] { return key.IsQuoteValid(); }));
        // The comparison is exact, so a calculation that rounds differently in the last bit, for
        // 3.007 say, would fail.
        EXPECT_EQ(GetSortNumber(key, each.field), each.number) << each.symbol.id;
    }
}
} // namespace
