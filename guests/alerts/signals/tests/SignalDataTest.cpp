// What panes make of the signals that a market tells on threads of its own.
#include "alerts/testing/SignalFeed.h"

#include "alerts/signals/SignalAdapter.h"
#include "alerts/signals/SignalFilter.h"
#include "alerts/signals/SignalRowMaker.h"
#include "alerts/signals/SignalUIDataManager.h"
#include "core/Thread.h"
#include "frame/MainFrame.h"
#include "testing/TestProgram.h"

#include <gtest/gtest.h>

namespace
{
constexpr int kDate = 20261224;
// The filter test gives kLarge to a single signal, which is how it tells the effect of a
// customer's condition from that of other limits.
constexpr const char *kFirst = "AL000001.TW", *kSecond = "AL000002.TW", *kLarge = "AL000134.TW";

FeedSymbol MakeSymbol(const CString& id, int exchange, int board, int subType, int decimals, int averageVolume)
{
    FeedSymbol symbol = MakeStock(id, id);
    symbol.exchange = exchange;
    symbol.type = exchange == kExchTW ? kTypeStock : kTypeOtherStock;
    symbol.subType = subType;
    symbol.decimals = decimals;
    symbol.facts.Set({field::Board, board});
    symbol.facts.Set({field::AverageVolume, averageVolume});
    return symbol;
}

// Logs a test program in to a feed with three stocks and three alert lists. The stocks differ in
// exchange, board, decimals and average volume, so that each filter lets another group of them
// through.
class SignalData : public testing::Test
{
protected:
    SignalData()
    {
        feed_->exchanges = {{kExchTW, "上市", kDate}, {kExchHK, "港股", kDate}};
        feed_->symbols = {MakeSymbol("2330.TW", kExchTW, 'T', kSubStock, 2, 5000),
                          MakeSymbol("5347.TW", kExchTW, 'O', kSubStock, 2, 50),
                          MakeSymbol("0700.HK", kExchHK, 'H', kSubHongKongStock, 3, 900)};
        for (const char* list : {kFirst, kSecond, kLarge})
            feed_->symbols.push_back({.id = list, .name = list, .exchange = kExchTW, .type = 21});
        program_.LogIn("2330.TW");
    }

    // In hundredths, or in thousandths for Hong Kong.
    static SignalPtr MakeSignal(const CString& symbol, int price, int reference, int volume, const char* list = kFirst)
    {
        // The trade date is left at its default; a test that depends on the day sets it on a copy.
        return std::make_shared<CSignalItem>(
            CSignalItem{.trade = {.symbol = symbol, .price = price, .volume = volume, .referencePrice = reference},
                        .baseVolume = 10,
                        .list = list});
    }

    // Declared before program_, whose initializer takes it.
    const std::shared_ptr<SignalFeed> feed_ = std::make_shared<SignalFeed>();
    CTestProgram program_{feed_};
};
} // namespace

TEST_F(SignalData, FiltersByMarketPriceVolumeAndChange)
{
    // The changes are +3.45 % (600.00 after 580.00), -3.23 % (90.00 after 93.00) and none (400.000
    // both times). The limits below are chosen close to these numbers.
    const Signals signals = {MakeSignal("2330.TW", 60'000, 58'000, 200, kLarge),
                             MakeSignal("5347.TW", 9'000, 9'300, 20),
                             MakeSignal("0700.HK", 400'000, 400'000, 5)};
    // Each call starts from a fresh choice, so no limit leaks into the next expectation. The
    // result names those that passed, in the order of the signals.
    const auto pass = [&signals](auto change) {
        SignalChoice choice;
        change(choice);
        std::vector<CString> passed;
        for (const SignalPtr& signal : CSignalFilter(choice).FilterSignals(signals))
            passed.push_back(signal->trade.symbol.substr(0, 4));
        return Join(passed, " ");
    };
    EXPECT_EQ(pass([](SignalChoice&) {}), "2330 5347 0700");
    // The exchange drops 0700, and the switch for the counter drops 5347, whose board is 'O'.
    EXPECT_EQ(pass([](SignalChoice& choice) {
                  choice.byExchange = true;
                  choice.exchanges = {kExchTW};
                  choice.overTheCounter = false;
              }),
              "2330");
    const auto limit = [&pass](SignalMarket market, auto change) {
        return pass([&](SignalChoice& choice) { change(choice.limits[market]); });
    };
    // Limits belong to one market: 90.00 fails the Taiwanese 100.00, while 0700 passes without
    // being measured against it.
    EXPECT_EQ(limit(kTaiwan, [](SignalLimits& of) { of.byPrice = true, of.price = 100'00; }), "2330 0700");
    // The limit is in hundredths and the price in thousandths: 400.000 misses 400.01 by a cent.
    // Comparing the bare numbers, 400'000 with 40'001, would let it pass.
    EXPECT_EQ(limit(kHongKong, [](SignalLimits& of) { of.byPrice = true, of.price = 400'01; }), "2330 5347");
    // 5347 has an average of 50, one short of the limit.
    EXPECT_EQ(limit(kTaiwan, [](SignalLimits& of) { of.byAverageVolume = true, of.averageVolume = 51; }), "2330 0700");
    EXPECT_EQ(limit(kTaiwan, [](SignalLimits& of) { of.rise = {true, 5, 2}; }), "2330 0700") << "in any order";
    EXPECT_EQ(limit(kTaiwan, [](SignalLimits& of) { of.fall = {true, 2, 5}; }), "5347 0700");
    // With both directions on, one is enough: 2330 passes by its rise and 5347 by its fall.
    // Raising the lower bound to 3.3 then drops the fall of 3.23 but not the rise of 3.45.
    EXPECT_EQ(limit(kTaiwan, [](SignalLimits& of) { of.rise = of.fall = {true, 2, 5}; }), "2330 5347 0700");
    EXPECT_EQ(limit(kTaiwan, [](SignalLimits& of) { of.rise = of.fall = {true, 3.3, 5}; }), "2330 0700");
    const auto condition = [&pass](int kind, int value) {
        return pass([=](SignalChoice& choice) { choice.conditions = {{kExchTW, kind, true, {value}}}; });
    };
    // The volume of 200 must exceed the condition's number: it passes 199 and fails 200. 5347 has
    // just 20 and passes both times, because its signal comes from another list.
    EXPECT_EQ(condition(kVolumeCondition, 199), "2330 5347 0700");
    EXPECT_EQ(condition(kVolumeCondition, 200), "5347 0700");
    EXPECT_EQ(pass([](SignalChoice& choice) {
                  choice.bySymbolList = true;
                  choice.symbolList = CListID(kListSymbols, "0700.HK,2330.TW");
              }),
              "2330 0700");
}

// Signals don't tell the limits; the quotes that do may already be those of the next day.
TEST_F(SignalData, APriceMeetsTheLimitsOfItsOwnDayAlone)
{
    feed_->SetQuote("2330.TW", {{field::LimitUp, 63'800}, {field::LimitDown, 52'200}});
    CSignalRowMaker maker;
    const auto getLimit = [&maker](int date) {
        CSignalItem signal = *MakeSignal("2330.TW", 63'800, 58'000, 1);
        signal.tradeDate = date;
        maker.Forget();
        return maker.Make(signal).trade.limitUp;
    };
    getLimit(kDate);
    maker.LoadQuotes();
    // Quotes arrive in their own time, so the row is made again on each try.
    EXPECT_TRUE(Await([&getLimit] { return getLimit(kDate) == 63'800; }));
    // Asked last on purpose: the quote is known by now, so a missing limit can only come from the
    // other date.
    EXPECT_EQ(getLimit(kDate - 1), kNoInt);
}

// Batches come in late, twice and while two panes change all that they can; in the end each has every signal once.
TEST_F(SignalData, TwoPanesLoseNothingWhileTheirSettingsChange)
{
    // Five times kMostSignals, so the counts at the end are reached only if the shown list is kept
    // whole.
    constexpr int kCount = 50'000, kBatch = 100;
    AlertListNews day{.list = kFirst, .date = kDate};
    // Prices alternate between 500.00 and 600.00, so a limit of 550.00 passes exactly half. Four
    // signals in a row share a time, which puts the order among equals to use as well.
    for (int i = 0; i < kCount; ++i)
        day.items.push_back(
            {.time = 32'400 + i / 4, .price = i % 2 ? 60'000 : 50'000, .volume = 1, .symbol = "2330.TW"});
    feed_->SetDay(day);
    CWorkerThread market([this](const CEvent&) {
        // Batches go out in swapped pairs: first 101 to 200, then 1 to 100, and in every third
        // pair the second batch twice. The last pair ends at 50,000, so nothing is left out.
        for (int batch = 0; batch + 1 < kCount / kBatch; batch += 2) {
            feed_->Tell(kFirst, (batch + 1) * kBatch + 1, kBatch);
            feed_->Tell(kFirst, batch * kBatch + 1, kBatch);
            if (batch % 6 == 0) feed_->Tell(kFirst, batch * kBatch + 1, kBatch);
        }
    });

    CSignalUIDataManager panes[2];
    CSignalModeData settings;
    // The remainders mix the cases: panes take turns, one list or two, price limit on or off,
    // hidden in every seventh round. Tab 2 comes up only in rounds with two lists.
    for (int round = 0; round < 60; ++round) {
        CSignalUIDataManager& pane = panes[round % 2];
        settings.SetAlertIDs(round % 3 == 0 ? std::vector<CString>{kFirst} : std::vector<CString>{kFirst, kSecond});
        settings.choice.limits[kTaiwan] = {.byPrice = round % 4 < 2, .price = 550'00};
        pane.ApplySettings(settings);
        pane.Activate(round % 7 != 0);
        pane.SelectTab(round % 3);
        if (round % 20 == 19) pane.Refresh();
        pane.NextTickerItem();
        // The pointer holds this state of the signals while the loop runs, whatever the worker
        // puts in its place meanwhile.
        const SharedSignals shown = pane.GetItems();
        for (const SignalPtr& signal : *shown)
            ASSERT_EQ(signal->list, kFirst);
    }
    // The counts below need a market that has told everything.
    market.Stop(kForever);

    settings.SetAlertIDs({kFirst});
    for (CSignalUIDataManager& pane : panes) {
        // The first pane gets no price limit and must reach 50,000; the second keeps the 550.00 of
        // the rounds and must reach 25,000.
        settings.choice.limits[kTaiwan].byPrice = &pane == &panes[1];
        // Shown first and then given its settings, so a running pane has to change over once more.
        pane.Activate(true);
        pane.ApplySettings(settings);
    }
    EXPECT_TRUE(Await([&panes] { return std::ssize(*panes[0].GetItems()) == kCount; })) << panes[0].GetItems()->size();
    EXPECT_TRUE(Await([&panes] { return std::ssize(*panes[1].GetItems()) == kCount / 2; }));
    // kSecond must be gone: in all those rounds each following was matched by a release.
    EXPECT_EQ(feed_->GetFollowed(), std::set<CString>{kFirst});

    panes[0].Term();
    EXPECT_EQ(feed_->GetFollowed().size(), 1u) << "the other pane still shows it";
    panes[1].Term();
    EXPECT_TRUE(feed_->GetFollowed().empty());
    EXPECT_TRUE(CSignalCallBackDataAdapter::GetInstance().IsIdle());
}

TEST(SignalSettings, SurviveAPage)
{
    const auto load = [](const CString& element) {
        CSignalModeData settings;
        CAttrSet attributes(ParseXml(element), CAttrSet::Use::Read);
        settings.Load(attributes, kPageVersion);
        return settings;
    };
    // The comma at the end of AlertID must not yield an empty list. The third list expected below
    // isn't named there; it belongs to the condition.
    CSignalModeData settings = load("<Mode AlertID='A.TW,B.HK,' ExchID='7' AllFieldSort='0,1' Condition='1,1,1,500' "
                                    "FilterBySHBPriceDwn='1' SHBPriceDownMax='2.5' HKPrice='300'/>");
    EXPECT_FALSE(settings.choice.hongKongStocks) << "a new pane has them, a page must name them";
    EXPECT_EQ(Join(settings.GetAlertIDs(), " "), "A.TW B.HK AL000135.TW");
    // Three lists and the tab for all of them.
    EXPECT_EQ(settings.GetTabCount(), 4);
    EXPECT_EQ(settings.GetSelectField().size(), 5u) << "the order of its columns is unusable";
    EXPECT_TRUE(settings.choice.limits[kShanghaiB].fall.isOn);
    // This call touches the choice too: Hong Kong's stocks were off after loading and are on now.
    settings.ApplyDefaultFonts();
    EXPECT_TRUE(settings.choice.hongKongStocks && settings.choice.byExchange);

    // Set for index 2 alone; at the end index 1 must still be without widths, which shows that
    // they are stored apart.
    settings.SetColumnWidths(2, {60, 60, 60, 60, 60, 60, 60, 60});
    settings.SetStartColumn(2, 4);
    CXmlNode saved = MakeXml("Mode");
    CAttrSet attributes(saved, CAttrSet::Use::Write);
    settings.Save(attributes, kPageVersion);
    EXPECT_EQ(saved.GetAttribute("Condition"), "1,1,1,500");
    // A fresh object, so whatever equals the old settings below can only have come through the
    // saved element.
    CSignalModeData again;
    CAttrSet stored(saved, CAttrSet::Use::Read);
    EXPECT_TRUE(again.Load(stored, kPageVersion));
    EXPECT_EQ(again.choice, settings.choice);
    EXPECT_EQ(again.GetColumnWidths(2), settings.GetColumnWidths(2));
    EXPECT_EQ(again.GetStartColumn(2), 4);
    EXPECT_TRUE(again.GetColumnWidths(1).empty());
}
