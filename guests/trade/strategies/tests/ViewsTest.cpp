// Strategies as the customer meets them on the trade screen: from a card to his fills, and on to what he follows.
#include "KYSProxy/KYSProxy.h"
#include "LmProxy2/Session.h"
#include "RvProxy/Market.h"
#include "base/UserFolders.h"
#include "core/File.h"
#include "core/Xml.h"
#include "core/testing/FullDisk.h"
#include "exchange/HouseFeed.h"
#include "frame/MainFrame.h"
#include "kyStock/CurrentQuote.h"
#include "kyTrade/OrderPrices.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/TradeCenter.h"
#include "kyTrade/TradeMessages.h"
#include "resources/commands/Kchart.h"
#include "resources/dialogs/Strategies.h"
#include "resources/texts/Deal.h"
#include "resources/texts/DealTerms.h"
#include "resources/texts/OrderForms.h"
#include "resources/texts/OrderLists.h"
#include "resources/texts/Strategies.h"
#include "testing/Boxes.h"
#include "testing/Hurry.h"
#include "testing/Steps.h"
#include "trade/buckets/OrderEditor.h"
#include "trade/buckets/OrderListFile.h"
#include "trade/frame/FrameTrading.h"
#include "trade/login/TradeSvcKyw2.h"
#include "trade/login/TraderFolder.h"
#include "trade/strategies/cards/StrategyCompareDlg.h"
#include "trade/strategies/cards/StrategyGallery.h"
#include "trade/strategies/cards/ViewStrategy.h"
#include "trade/strategies/deal/LegOrders.h"
#include "trade/strategies/deal/ViewStrategyDeal.h"
#include "trade/strategies/tracking/RecordEditor.h"
#include "trade/strategies/tracking/ViewStrategyTrack.h"
#include "trade/testing/FindVisible.h"
#include "trade/testing/SlowAnswers.h"
#include "trade/testing/TestTrader.h"
#include "trade/views/TradeScreen.h"
#include "ui/OpenDialogs.h"
#include "ui/Popup.h"
#include "ui/ReportTexts.h"
#include "ui/Timer.h"

namespace
{
// Gives each test the main frame at a fixed size, so that clicks and pictures fall on the same
// places, and the helpers by which it acts as the customer would. Those that read or press
// something in a view expect it to be shown, so Open comes first.
class Strategies : public testing::Test, public CTestTrader
{
protected:
    // The numbers are the places of the views within their group, as Open passes them on: Track is
    // 5 and Wizards 6. The places that are skipped are not opened by these tests.
    enum View { Bullish, Sideways = 2, Deal = 4, Track, Wizards };

    Strategies()
    {
        GetFrame().SetWindowPlacement({.normal = {0, 0, 1440, 860}});
        GetFrame().SetForegroundWindow();
        GetKey(kIndexOptions);
        input::Settle();
    }

    void Open(int view)
    {
        constexpr int kGroup = 2;
        // A failed ASSERT leaves only this function, and the test goes on. It then mostly ends in
        // Get, which throws when the view is not shown.
        ASSERT_TRUE(CFrameTrading::Of(GetFrame())->SelectTradeView(kGroup, view));
        input::Settle();
    }
    // Throws instead of asserting, as ASSERT can only be used in functions that return nothing and
    // a reference has to be returned here. The exception ends the test as a failure.
    template <class Wanted>
    Wanted& Get()
    {
        Wanted* const found = FindVisible<Wanted>(GetFrame());
        if (!found) throw std::logic_error("it is not shown");
        return *found;
    }
    CStrategyPane& GetCard(const CString& rule)
    {
        // Searches only the cards of the view that is shown, so the right group of strategies has
        // to be opened before.
        for (const auto& card : Get<CViewStrategy>().GetCards())
            if (card->GetRuleName() == rule) return *card;
        throw std::logic_error("no such card");
    }
    // Works the button directly, without the mouse, so it does not depend on what lies above it. A
    // control that is no button makes the cast throw.
    static void Press(CWnd& parent, int id) { dynamic_cast<CButton&>(*parent.GetDlgItem(id)).Click(); }
    // Goes to whichever window is active, so the box must already be open. Its buttons have the
    // values of DialogResult as their numbers.
    static void Answer(DialogResult button) { Press(*GetActiveWindow(), static_cast<int>(button)); }

    // Legs at prices at which they trade at once.
    OrderArray PriceLegs()
    {
        auto& deal = Get<CViewStrategyDeal>();
        // The prices of the market come later than the legs. One that arrived after the loop below
        // could otherwise meet what is entered there.
        EXPECT_TRUE(
            Await([&] { return std::ranges::all_of(deal.GetLegs(), [](const auto& leg) { return leg->Price > 0; }); }));
        CRevUvezudAzev& report = deal.GetReport();
        // Row and leg are paired by their place, which holds only as long as the report is in the
        // order of the list.
        for (int row = 0; row < report.GetRowCount(); ++row) {
            const double price = GetFitPrice(*deal.GetLegs()[row]).value_or(0);
            EXPECT_TRUE(
                report.EnterText(report.GetCell(row, FindColumn(kLegColumns, OrderCell::Price)), Format("%g", price)));
        }
        // These are the legs of the list itself and not copies: a test that changes a price or a
        // side through them changes what will be sent.
        return deal.GetLegs();
    }
    // Of the near month, where it trades.
    CString GetOption(bool isCall = true)
    {
        const COptSymbolList& month = *indexoptions::GetMonth(*indexoptions::GetOptions(), StrategyMonth::Near);
        // The strike is the same for the call and the put, so the two options of a test differ
        // only in their kind.
        const double strike = FindNearestStrike(month, indexoptions::GetIndexPrice());
        return GetKey(month.GetOptSymbolInfo(strike, isCall)->symbol).GetID();
    }
    static std::size_t CountTracked() { return CStrategyHistory::Get().GetItems().size(); }
    static int CountTracked(const CString& option) // contracts; less than 0: sold
    {
        // Bought and sold lots of the same contract cancel out, also across strategies: 1 and -1
        // give 0.
        int lots = 0;
        for (const CStrategyHistoryItem& item : CStrategyHistory::Get().GetItems())
            for (const CStrategyHistoryUnit& unit : item.units)
                if (unit.ProdID == option) lots += unit.Vol;
        return lots;
    }
    // At a price at which it trades at once.
    void Trade(const CString& option, Lm_BS side, int lots)
    {
        COrder order = MakeOrder(option, side, lots, COrderUtil::GetFitPrice(GetKey(option), side));
        // The same helper opens a position and sells it again later, so it leaves to the other
        // side which of the two the order does.
        order.Offset = Lm_OFFSET::Automatic;
        ASSERT_EQ(Send(order).trouble, "");
    }
    // Asks the account itself and not what the screens remember, so a test can tell what really
    // came of an order. Sold lots count below zero.
    int CountHeld(const CString& option) const
    {
        int lots = 0;
        const RequestPtr request = LmpRequest_TFXQueryOI(*DealMgr()->GetTSObject());
        const OrderArray open = ReadOpenLegs(Ask(request, AccountKind::Futures)).value();
        for (const auto& leg : open)
            if (leg->ProdID == option) lots += leg->BS == Lm_BS::Sell ? -leg->Vol : leg->Vol;
        return lots;
    }
};

TEST_F(Strategies, ACardWithAFutureTakesTheSmallOne)
{
    Open(Bullish);
    Press(GetCard("CRule010"), CStrategyPane::kQuick.value);
    const OrderArray legs = PriceLegs();
    ASSERT_EQ(legs.size(), 2U);
    // The future stands first, as in the row of the rule. The leg names the contract that is the
    // near one today, not the name that moves on from month to month.
    EXPECT_EQ(legs[0]->ProdID, GetKey("FIMTXN*1.TF").GetReadID());
}

TEST_F(Strategies, ACardBecomesOrdersWhoseFillsAreFollowed)
{
    Open(Bullish);
    input::SavePicture(GetFrame(), "strategies-cards");
    Press(GetCard("CRule02"), CStrategyPane::kQuick.value);
    auto& deal = Get<CViewStrategyDeal>();
    const OrderArray legs = PriceLegs();
    ASSERT_EQ(legs.size(), 2U);
    // The legs come in the order of the rule's row, the sold call first. The last part of this
    // test builds on that.
    EXPECT_EQ(std::pair(legs[0]->BS, legs[1]->BS), std::pair(Lm_BS::Sell, Lm_BS::Buy));
    // The analysis is reckoned behind the legs, so its figures may not be there yet when the legs
    // have their prices.
    ASSERT_TRUE(Await([&] { return deal.GetPanes().GetAnalysis().GetModel().GetStat().has_value(); }));
    input::Settle();
    input::SavePicture(GetFrame(), "strategies-deal");

    // What he declines is neither sent nor followed.
    input::During({[&] { Press(deal, CViewStrategyDeal::Send); }, [] { Answer(DialogResult::Cancel); }}, [] {});
    EXPECT_EQ(deal.GetLegs().size(), 2U);
    EXPECT_EQ(CountTracked(), 0U);
    EXPECT_TRUE(QueryOrders(AccountKind::Futures).empty());

    // The contract of the sold leg. Turned round at the end, it has to come back as a purchase.
    const CString sent = legs[0]->ProdID;
    // The press does not return before the box is answered, so the answer has to come from a
    // second step that runs while the first one waits.
    input::During({[&] { Press(deal, CViewStrategyDeal::Send); }, [] { Answer(DialogResult::Ok); }}, [] {});
    ASSERT_TRUE(Await([&] {
        const std::vector<COrder> orders = QueryOrders(AccountKind::Futures);
        return orders.size() == 2 && orders[0].MatchVol == 1 && orders[1].MatchVol == 1;
    }));
    // Each leg is followed as an item of its own here, which is why turning round the first row
    // gives a single leg below.
    EXPECT_TRUE(Await([] { return CountTracked() == 2; }));

    Open(Track);
    auto& track = Get<CViewStrategyTrack>();
    // Adds up without signs, as the lot that was bought and the one that was sold would otherwise
    // cancel to 0.
    const auto getHeld = [&track](int column) {
        int held = 0;
        for (int row = 0; row < track.GetTotals().GetRowCount(); ++row)
            held += std::abs(ToInt(track.GetTotals().GetCellText(row, column)));
        return held;
    };
    // At least 2 and not exactly: the account may hold more than what has been traded here. What
    // the strategies hold can be counted exactly.
    EXPECT_TRUE(Await([&] { return !track.IsQuerying() && getHeld(CTrackTotalRec::Open) >= 2; }));
    EXPECT_TRUE(Await([&] { return track.CalcTotalPL().has_value(); }));
    EXPECT_EQ(getHeld(CTrackTotalRec::Strategies), 2);
    input::Settle();
    input::SavePicture(GetFrame(), "strategies-track");

    // The other way round, at the prices of now.
    const ReportCell reverse = track.GetReport().GetCell(0, CTrackDetailRec::Reverse);
    input::Click(track.GetReport(), reverse.rect.CenterPoint());
    const OrderArray again = Get<CViewStrategyDeal>().GetLegs();
    ASSERT_EQ(again.size(), 1U);
    // It was sold, so the other way round is to buy it, with the same number of lots.
    EXPECT_EQ(std::tuple(again[0]->ProdID, again[0]->BS, again[0]->Vol), std::tuple(sent, Lm_BS::Buy, 1));
}

TEST_F(Strategies, WhatChangesAllLegsIsOfferedWhereThereAreSome)
{
    using Legs = CViewStrategyDeal;
    Open(Deal);
    auto& deal = Get<CViewStrategyDeal>();
    // The buttons belong to three panes, the view itself, its analysis and its summary. Each has
    // to hear of the first leg, so all are looked at together.
    const auto expectOffered = [&deal](bool isOffered) {
        for (const int ofAllLegs :
             {Legs::StrikesUp, Legs::StrikesDown, Legs::Multiply, Legs::Terms, Legs::TickAll, Legs::Export})
            EXPECT_EQ(deal.GetDlgItem(ofAllLegs)->IsWindowEnabled(), isOffered) << ofAllLegs;
        CStrategyAnalysisPane& analysis = deal.GetPanes().GetAnalysis();
        EXPECT_EQ(analysis.GetDlgItem(dialog::StrategyAnalysis::Legs)->IsWindowEnabled(), isOffered);
        const auto* const summary = FindVisible<CStrategySummaryPane>(deal);
        EXPECT_EQ(summary->GetDlgItem(dialog::StrategySummary::Recalculate)->IsWindowEnabled(), isOffered);
    };
    expectOffered(false);
    ASSERT_TRUE(deal.SetOrder({MakeLegOrder(GetOption(), Lm_BS::Buy, 1)}));
    expectOffered(true);
}

TEST_F(Strategies, ALegStaysUnderHisMouseWhileHeStepsItsNumber)
{
    Open(Deal);
    auto& deal = Get<CViewStrategyDeal>();
    // The numbers are chosen so that stepping the first leg up would carry it past the second one.
    ASSERT_TRUE(
        deal.SetOrder({MakeLegOrder(GetOption(false), Lm_BS::Buy, 1), MakeLegOrder(GetOption(true), Lm_BS::Buy, 2)}));
    CRevUvezudAzev& report = deal.GetReport();
    const int column = FindColumn(kLegColumns, OrderCell::Volume);
    report.SetSortOrder(column, 1);
    input::Settle();
    // Read once and used for all three clicks, as his mouse does not move either. The first leg
    // goes from 1 to 4; if it were sorted anew behind each step, it would slip below the leg of 2
    // and the last clicks would hit that one.
    const ReportCell volume = report.GetCell(0, column);
    const auto& spin = dynamic_cast<CVazRecItemComboSpin&>(*volume.item);
    for (int step = 0; step < 3; ++step)
        input::Click(report, spin.GetPartRect(volume, CVazRecItemComboSpin::Up).CenterPoint());
    EXPECT_EQ(std::pair(report.GetCellText(0, column), report.GetCellText(1, column)),
              std::pair(CString("4口"), CString("2口")));
}

// He goes by heart to where 仓别 has always stood, and would hit 市.
TEST_F(Strategies, WhatActsStandsStillWhateverLegComes)
{
    Open(Deal);
    auto& deal = Get<CViewStrategyDeal>();
    // An option, the small future and one contract of each listed month: names of different
    // lengths, any of which might push the columns behind them.
    std::vector<CString> symbols{GetOption(), GetKey("FIMTXN*1.TF").GetReadID()};
    for (const COptSymbolList& month : indexoptions::GetOptions()->months)
        symbols.push_back(month.contracts.at(0)->symbol);
    // Keeps equal places only once, so a single entry at the end means that the column of the
    // price has not moved.
    std::set<int> places;
    for (const CString& symbol : symbols) {
        ASSERT_TRUE(deal.SetOrder({MakeLegOrder(symbol, Lm_BS::Buy, 1)}));
        input::Settle();
        places.insert(deal.GetReport().GetColumnRect(FindColumn(kLegColumns, OrderCell::Price)).left);
    }
    EXPECT_EQ(places.size(), 1U) << testing::PrintToString(places);
}

// The bought leg covers the sold one, which alone would need more than he has.
TEST_F(Strategies, ASpreadThatHisMoneyAllowsGoesOutWhole)
{
    // This customer has little money, unlike the one with whom the other tests begin.
    LogOut();
    LogIn("poor");
    Open(Bullish);
    Press(GetCard("CRule02"), CStrategyPane::kQuick.value);
    // The sold leg stands first in the list. Sent in that order it would be weighed alone, without
    // the bought one that covers it.
    ASSERT_EQ(PriceLegs()[0]->BS, Lm_BS::Sell);
    auto& deal = Get<CViewStrategyDeal>();
    input::During({[&] { Press(deal, CViewStrategyDeal::Send); }, [] { Answer(DialogResult::Ok); }}, [] {});
    // Both have gone out, so none is left behind as refused.
    EXPECT_TRUE(deal.GetLegs().empty());
    EXPECT_EQ(QueryOrders(AccountKind::Futures).size(), 2U);
}

TEST_F(Strategies, TheTradeScreenTurnsToTheOrdersOnceNoLegIsLeft)
{
    // From here on a press sends at once, without the box that asks first. That is why the presses
    // below need no second step.
    OrderUnasked();
    Open(Deal);
    auto& deal = Get<CViewStrategyDeal>();
    ASSERT_TRUE(
        deal.SetOrder({MakeLegOrder(GetOption(false), Lm_BS::Buy, 1), MakeLegOrder(GetOption(true), Lm_BS::Buy, 1)}));
    // Without its tick this leg stays behind at the first sending, so that the test sees both
    // cases: a leg that is left, and none.
    PriceLegs()[0]->CheckFlag = false;
    // First only the second leg goes, and the view stays for the one that is left. TickAll at the
    // end of the round brings the tick back, the second sending empties the list and the screen
    // turns away.
    for (const std::size_t left : {1, 0}) {
        deal.GetReport().SetFocus();
        Press(deal, CViewStrategyDeal::Send);
        input::Settle();
        ASSERT_EQ(deal.GetLegs().size(), left);
        EXPECT_EQ(FindVisible<CViewStrategyDeal>(GetFrame()) != nullptr, left > 0);
        Press(deal, CViewStrategyDeal::TickAll);
    }
}

TEST_F(Strategies, WhatIsSoldStaysBehindWhenWhatCoversItIsRefused)
{
    LogOut();
    LogIn("poor");
    Open(Deal);
    auto& deal = Get<CViewStrategyDeal>();
    const COptSymbolList& month = *indexoptions::GetMonth(*indexoptions::GetOptions(), StrategyMonth::Near);
    const CString farCall =
        month.GetOptSymbolInfo(month.GetStrikes().back(), true)->symbol; // for which alone his money would do
    // The purchase of nine lots is beyond his money, while the sold call alone would pass. Sent by
    // itself it would leave him with just the risk that the purchase was to cover.
    ASSERT_TRUE(deal.SetOrder({MakeLegOrder(farCall, Lm_BS::Sell, 1), MakeLegOrder(GetOption(), Lm_BS::Buy, 9)}));
    PriceLegs();
    OrderUnasked();
    Press(deal, CViewStrategyDeal::Send);
    // The box may begin with the reason for the refusal, so only its end is compared.
    EXPECT_TRUE(input::AwaitBox(DialogResult::Ok).ends_with(CString(text::OrderNotCovered)));
    EXPECT_TRUE(QueryOrders(AccountKind::Futures).empty());
    // Neither the refused leg nor the one held back is lost: both can still be changed and sent.
    EXPECT_EQ(deal.GetLegs().size(), 2U);
}

// He has money for the sold one alone, and would be left with it.
TEST_F(Strategies, WhatIsSoldStaysBehindWhenWhatCoversItFindsNoSeller)
{
    Open(Deal);
    auto& deal = Get<CViewStrategyDeal>();
    ASSERT_TRUE(
        deal.SetOrder({MakeLegOrder(GetOption(false), Lm_BS::Sell, 1), MakeLegOrder(GetOption(true), Lm_BS::Buy, 1)}));
    const std::shared_ptr<COrder> bought = PriceLegs()[1];
    // At this price nobody sells, and as IOC the order ends at once instead of waiting. The
    // exchange has taken it and yet nothing is bought.
    bought->Price = 1;
    bought->Cond = Lm_COND::IOC;
    OrderUnasked();
    Press(deal, CViewStrategyDeal::Send);
    EXPECT_TRUE(input::AwaitBox(DialogResult::Ok).ends_with(CString(text::OrderNotCovered)));
    const std::vector<COrder> orders = QueryOrders(AccountKind::Futures);
    // Unlike a refused order this one stands in the list of the account, with no lot filled. The
    // sold leg must not have followed it.
    ASSERT_EQ(orders.size(), 1U);
    EXPECT_EQ(std::pair(orders[0].BS, orders[0].MatchVol), std::pair(Lm_BS::Buy, 0));
}

TEST_F(Strategies, WhatIsSoldStaysBehindWhenHeHasCancelledAllMeanwhileAndItsLegSaysSo)
{
    Open(Deal);
    auto& deal = Get<CViewStrategyDeal>();
    ASSERT_TRUE(
        deal.SetOrder({MakeLegOrder(GetOption(false), Lm_BS::Sell, 1), MakeLegOrder(GetOption(true), Lm_BS::Buy, 1)}));
    PriceLegs()[1]->Price = 1; // at which nobody sells
    OrderUnasked();
    // Holds the answers back until Release, which opens the gap in which the purchase is on its
    // way and the screen has not heard of it.
    CSlowAnswers answers;
    const auto cancelAll = [&] {
        // Only when an answer is held back has the purchase left. Cancelled any earlier, there
        // would be nothing yet to take back.
        EXPECT_TRUE(Await([&] { return answers.IsAnyWaiting(); }));
        const OrderArray all = DealMgr()->GetTradeCenter().ListSent(GetAccount(AccountKind::Futures).tradeID, {});
        DealMgr()->SendOrder(all, AUTH_OPTION::Cancel, {.owner = &GetFrame(), .goesOn = true});
        answers.Release();
    };
    // The press comes last, as it returns only when the sending is over; cancelAll runs while it
    // waits.
    input::During({cancelAll}, [&] { Press(deal, CViewStrategyDeal::Send); });
    const std::vector<COrder> orders = QueryOrders(AccountKind::Futures);
    ASSERT_EQ(orders.size(), 1U);
    EXPECT_EQ(std::pair(orders[0].BS, orders[0].CancelVol), std::pair(Lm_BS::Buy, 1));
    // The purchase has gone out and left the list. What remains is the sold leg, which says itself
    // why it was held back, so no box is opened for it.
    ASSERT_EQ(deal.GetLegs().size(), 1U);
    EXPECT_EQ(preparedorder::DescribeOutcome(*deal.GetLegs()[0]), CString(text::OrderTakenBack));
    EXPECT_TRUE(GetOpenDialogs().empty());
}

TEST_F(Strategies, LegsAreTheSameInAllWindowsAndAfterAnAbruptEnd)
{
    constexpr int kHours = 2 * 60 * 60 * 1000;
    Open(Deal);
    auto& deal = Get<CViewStrategyDeal>();
    const CString call = GetOption(true), put = GetOption(false);
    ASSERT_TRUE(deal.SetOrder({MakeLegOrder(call, Lm_BS::Buy, 1), MakeLegOrder(put, Lm_BS::Sell, 1)}));
    ASSERT_TRUE(Await([&] { return deal.GetLegs()[0]->Price > 0 && deal.GetLegs()[1]->Price > 0; }));
    const ReportCell price = deal.GetReport().GetCell(0, FindColumn(kLegColumns, OrderCell::Price));
    // Now the first price is typed by him while the second is the market's offer. After the list
    // is read back the two are told apart again.
    ASSERT_TRUE(deal.GetReport().EnterText(price, "20"));
    const double offered = deal.GetLegs()[1]->Price;
    const auto keeps = [](CWnd& view) {
        return dynamic_cast<CButton&>(*view.GetDlgItem(CViewStrategyDeal::Keep)).GetCheck();
    };

    // What one window sends is there for no other.
    CViewStrategyDeal second;
    // A second window on the same list, next to the one the test has opened.
    ASSERT_TRUE(second.Create(GetFrame(), MakeXml("View")));
    const auto sent = MakeLegOrder(call, Lm_BS::Buy, 3);
    // At the market and as IOC it is done with at once, so only this leg leaves the list.
    sent->PT = Lm_PT::Market;
    sent->Cond = Lm_COND::IOC;
    ASSERT_TRUE(second.SetOrder({sent}));
    // The leg was handed to the second window, yet the first one shows it too, behind its own two.
    ASSERT_EQ(deal.GetReport().GetRowCount(), 3);
    // Runs while the second window still asks for confirmation. The first window has to refuse, as
    // the list is on its way already, and only then is the box of the second one answered.
    // Otherwise the same leg could go out twice.
    const auto send = [&] {
        input::During({[] { EXPECT_EQ(input::AnswerBox(DialogResult::Ok), CString(text::ListOnItsWay)); }},
                      [&] { Press(deal, CViewStrategyDeal::Send); });
        Answer(DialogResult::Ok);
    };
    input::During({[&] { Press(second, CViewStrategyDeal::Send); }, send}, [] {});
    EXPECT_EQ(QueryOrders(AccountKind::Futures).size(), 1U);
    EXPECT_EQ(deal.GetReport().GetRowCount(), 2);
    Press(second, CViewStrategyDeal::Keep);
    EXPECT_TRUE(keeps(deal));
    second.DestroyWindow();

    // Two hours on the put costs something else, so a price that was read back can be told from
    // one that was taken anew from the market.
    house::SetClock({kNow.date, kNow.millisecond + kHours}, 0);
    ASSERT_TRUE(Await([&] { return CStockMgr2::GetPriceNow(put) != offered; }));
    CBucketOrderMgr& buckets = CBucketOrderMgr::Get();
    // Writing and reading the list in place stands for a program that ends without closing its
    // windows and starts again.
    ASSERT_TRUE(buckets.Save() && buckets.Load(GetTraderFolder()));
    EXPECT_TRUE(keeps(deal));
    const OrderArray legs = deal.GetLegs();
    ASSERT_EQ(legs.size(), 2U);
    // What he typed comes back as typed. The offered price comes back as well, although the market
    // has moved meanwhile, as he may be about to act on it.
    EXPECT_EQ(std::pair(legs[0]->ProdID, legs[0]->Price), std::pair(call, 20.0));
    EXPECT_EQ(std::pair(legs[1]->ProdID, legs[1]->Price), std::pair(put, offered)) << "he has read it";
}

TEST_F(Strategies, WhatHeIsTypingInALegOutlastsTheLogin)
{
    Open(Deal);
    ASSERT_TRUE(Get<CViewStrategyDeal>().SetOrder({MakeLegOrder(GetOption(), Lm_BS::Buy, 1)}));
    CBucketOrderMgr& buckets = CBucketOrderMgr::Get();
    // Four ways in which the view can lose its cell editor: another login, a renewed one, a list
    // that is read anew, and a change to another view.
    const std::function<void()> cases[] = {
        [this] { LogOut(), LogIn("demo"); },
        [this] { RenewLogin(); },
        [&] { ASSERT_TRUE(buckets.Save() && buckets.Load(GetTraderFolder())); },
        [this] { Open(Track); },
    };
    // Counts up from case to case, so that each leaves another number. A value kept from the case
    // before could not pass for the new one.
    int typed = 3;
    for (const auto& happens : cases) {
        Open(Deal);
        CRevUvezudAzev& report = Get<CViewStrategyDeal>().GetReport();
        // The editor is opened and typed into but not confirmed. The event itself has to bring the
        // number into the leg.
        report.EditItem(report.GetCell(0, FindColumn(kLegColumns, OrderCell::Volume)));
        input::Type(std::to_string(++typed));
        happens();
        input::Settle();
        // Looks into the stored list and not into the view, which the last case has left and the
        // first ones have logged out.
        EXPECT_EQ(buckets.ShareTab(CBucketOrderMgr::kLegs).Orders.at(0)->Vol, typed);
    }
}

TEST_F(Strategies, AtAnotherStrikeNothingIsSentYet)
{
    Open(Deal);
    auto& deal = Get<CViewStrategyDeal>();
    ASSERT_TRUE(deal.SetOrder({MakeLegOrder(GetOption(), Lm_BS::Buy, 1)}));
    const std::shared_ptr<COrder> leg = deal.GetLegs()[0];
    // Sets the state of a leg that was sent and is still in the list, without sending it.
    leg->StateWord |= orderstate::Sent | orderstate::NotBack;
    leg->StatusDesc = "sent";
    Press(deal, CViewStrategyDeal::StrikesUp);
    // What happened belongs to the contract at the old strike. At another one the leg is new, and
    // the old outcome would be wrong there.
    EXPECT_EQ(preparedorder::DescribeOutcome(*leg), "");
}

// The market lists a month until the morning after its end, and weekly series that end after it.
TEST_F(Strategies, AreMadeOfMonthsThatCanBeTradedAndOfALaterOneThatEndsLater)
{
    constexpr int kMinute = 60'000, kHour = 60 * kMinute;
    struct Case {
        house::Time now;
        const char* pairs; // of the last days of a time spread: near, next and weekly
    };
    // Each pair is written as month and day, so 317-421 means 17 March and 21 April. On its last
    // day the near month still serves at 13:25 but no more at 14:00. April then becomes the near
    // one, and the next month has none behind it until June is listed.
    constexpr Case kCases[] = {{{20270311, 10 * kHour}, "317-421 421-519 324-421 "},
                               {{20270317, 13 * kHour + 25 * kMinute}, "317-421 421-519 324-421 "},
                               {{20270317, 14 * kHour}, "421-519 none 324-421 "}, // until June is listed
                               {{20270318, 10 * kHour}, "421-519 519-616 324-421 "}};
    for (const Case& one : kCases) {
        SCOPED_TRACE(Format("%d %d", one.now.date, one.now.Clock()));
        house::SetClock(one.now, 0);
        LogOut();
        LogIn("demo");
        Open(Deal);
        // A rule with one leg in the chosen month and one in a later one. Its sold leg stands
        // first, so the first number of a pair is the earlier day.
        const std::unique_ptr<CRuleBase> timeSpread = CRuleBase::Make("CRule22");
        CString pairs;
        EXPECT_TRUE(Await([&] {
            // Await asks again until the answer fits, so what the last attempt has written must go
            // first.
            pairs.clear();
            for (const StrategyMonth month : {StrategyMonth::Near, StrategyMonth::Next, StrategyMonth::Weekly}) {
                // Where no later month is listed the pack cannot be built, and the month is
                // written as "none".
                if (!timeSpread->BuildRecommendedPack(month)) {
                    pairs += "none ";
                    continue;
                }
                const std::vector<CStrategyPack::Leg>& legs = timeSpread->GetRecommendedPack().legs;
                pairs += Format(
                    "%d-%d ", legs[0].contract->lastTradingDate % 10'000, legs[1].contract->lastTradingDate % 10'000);
            }
            return pairs == one.pairs;
        })) << pairs;
        // The wizard takes its strikes from the price of the same month's future, and the days that are left from it.
        EXPECT_TRUE(Await([] { return indexoptions::GetNearestStrike(StrategyMonth::Next) != kNoReal; }));
        // Counts today and the last day both: on the 11th, 24 - 11 + 1 gives 14. Subtracting the
        // dates as numbers works only because all of them lie in March.
        const int days = 20270324 - one.now.date + 1;
        EXPECT_TRUE(Await([days] { return indexoptions::GetDaysLeft(StrategyMonth::Weekly) == days; }));
    }
}

TEST_F(Strategies, AreOfferedBeforeTheIndexHasItsFirstPriceOfTheDay)
{
    constexpr int kMinute = 60'000;
    // At ten to nine the options are already offered while the index itself still has a price of
    // 0.
    house::SetClock({20261229, (8 * 60 + 50) * kMinute}, 0);
    Open(Deal);
    // The price that the strategies are built on must not depend on the quote of the index alone,
    // else nothing could be offered now.
    EXPECT_TRUE(Await([] { return CStockMgr2::GetPriceNow(kIndexOptions) == 0 && indexoptions::GetIndexPrice() > 0; }));
}

TEST_F(Strategies, ALegWithoutAPriceOrASideHoldsAllOfThemBack)
{
    Open(Sideways);
    Press(GetCard("CRule25"), CStrategyPane::kQuick.value);
    auto& deal = Get<CViewStrategyDeal>();
    const OrderArray legs = PriceLegs();
    ASSERT_EQ(legs.size(), 4U);
    // Presses Send and gives back what the box said, so the cases below can compare the reason.
    const auto refuse = [&] {
        CString told;
        input::During(
            {[&] { Press(deal, CViewStrategyDeal::Send); }, [&] { told = input::AnswerBox(DialogResult::Ok); }}, [] {});
        return told;
    };
    // Takes the price out of one of the four legs and keeps it to put it back afterwards. One leg
    // that is not ready has to hold back all, as the others alone would be another strategy.
    const double price = std::exchange(legs[2]->Price, 0);
    EXPECT_NE(refuse().find(CString(text::StrategyEnterPrice)), CString::npos);
    legs[2]->Price = price;
    // This leg stays without a side for the rest of the test, which the analysis and the number of
    // followed strategies below rely on.
    legs[3]->BS = Lm_BS::None;
    EXPECT_NE(refuse(), "");
    EXPECT_TRUE(QueryOrders(AccountKind::Futures).empty());
    input::During({[&] { Press(deal, CViewStrategyDeal::Track); }, [] { input::AnswerBox(DialogResult::Ok); }}, [] {});
    // Following asks for the same completeness as sending, so nothing was added.
    EXPECT_EQ(CountTracked(), 0U);

    input::During({[&] { Press(deal, CViewStrategyDeal::Multiply); },
                   [] {
                       input::PressKey(VK_DOWN); // all to one
                       input::PressKey(VK_DOWN); // times two
                       input::PressKey(VK_RETURN);
                   }},
                  [] {});
    // The first choice sets all to one, the second doubles the lots, and the leg had one before.
    EXPECT_EQ(legs[0]->Vol, 2);
    EXPECT_EQ(deal.GetPanes().GetAnalysis().GetModel().GetLegs().size(), 3U); // without the one that has no side

    // A leg of no lots that somebody hands over becomes none of one.
    auto nothing = std::make_shared<COrder>(*legs[0]);
    nothing->Vol = 0;
    // The refusal also leaves the list as it was: still four legs and no empty fifth one.
    EXPECT_FALSE(deal.SetOrder({nothing}));
    EXPECT_EQ(deal.GetLegs().size(), 4U);

    // Through a file and back, also what has been sent meanwhile.
    legs[0]->StateWord |= orderstate::Sent | orderstate::NotBack;
    legs[0]->StatusDesc = "sent";
    const CString path = GetUserDataFolder() + "/legs.xml";
    ASSERT_TRUE(deal.ExportLegs(path));
    ASSERT_TRUE(deal.ImportLegs(path));
    // Reading a file adds to the list and does not replace it: four were there and four came, so
    // the first of the file is at place 4.
    ASSERT_EQ(deal.GetLegs().size(), 8U);
    EXPECT_EQ(deal.GetLegs()[4]->ProdID, legs[0]->ProdID);
}

TEST_F(Strategies, BehindAClickOnATickThatDidNotCountNoTickedLegIsSentFollowedOrDeleted)
{
    Open(Sideways);
    Press(GetCard("CRule25"), CStrategyPane::kQuick.value);
    OrderUnasked();
    auto& deal = Get<CViewStrategyDeal>();
    PriceLegs();
    // Each round deletes one leg by key, then clicks at once on a tick that has moved, and then
    // tries one of the three buttons that act on ticked legs.
    for (const int button : {CViewStrategyDeal::Send, CViewStrategyDeal::Track, CViewStrategyDeal::DeleteTicked}) {
        input::Settle();
        // Measured before the deletion. When the click comes, the rows have moved up and another
        // leg lies at this place.
        const CPoint next = deal.GetReport().GetCell(1, FindColumn(kLegColumns, OrderCell::Tick)).rect.CenterPoint();
        deal.GetReport().SetFocusedRow(0);
        deal.GetReport().SetFocus();
        // Within the round he acts faster than he can read, so a click on rows that have just
        // moved does not count.
        const input::Hurry customer;
        input::PressKey(VK_DELETE);
        input::Settle();
        input::Click(deal.GetReport(), next);
        Press(deal, button);
        // The button has to refuse too. He believes that his click has changed the tick, so what
        // is ticked is not what he means.
        ASSERT_EQ(deal.GetReport().GetRefusal(), CString(framework::RowsChanged));
    }
    // Of four legs three went by the key, one in each round. A fourth would be missing if
    // DeleteTicked had acted as well.
    EXPECT_EQ(deal.GetLegs().size(), 1U);
    EXPECT_EQ(CountTracked(), 0U);
    EXPECT_TRUE(QueryOrders(AccountKind::Futures).empty());
}

// They come with their ticks, as the analysis shows what is ticked.
TEST_F(Strategies, WhatHeHoldsIsOrderedOnceMoreOnlyIfHeSaysSo)
{
    OrderUnasked();
    Open(Deal);
    auto& deal = Get<CViewStrategyDeal>();
    Press(deal, CViewStrategyDeal::kQuery.value);
    ASSERT_TRUE(Await([&] { return !deal.GetLegs(true).empty(); }));
    const std::size_t held = deal.GetLegs().size();
    // The positions come ticked, so the analysis covers all of them at once.
    EXPECT_EQ(deal.GetPanes().GetAnalysis().GetModel().GetLegs().size(), held);
    const CString path = GetUserDataFolder() + "/legs.xml"; // they stay his positions on the way through it
    ASSERT_TRUE(deal.ExportLegs(path));
    input::During({[&] { Press(deal, CViewStrategyDeal::DeleteTicked); }, [] { input::AnswerBox(DialogResult::Yes); }},
                  [] {});
    // The list is emptied and filled from the file. If the file dropped the mark of a position,
    // the question about them below would not come.
    ASSERT_TRUE(deal.GetLegs().empty() && deal.ImportLegs(path));
    ASSERT_TRUE(deal.SetOrder({MakeLegOrder(GetOption(false), Lm_BS::Buy, 1)}));
    PriceLegs();
    const auto send = [&](DialogResult answer) {
        Press(deal, CViewStrategyDeal::TickAll);
        // The question names how many of the ticked legs are positions. The one that was prepared
        // is not among them.
        const CString question = Format(text::StrategySendHeld, held);
        input::During(
            {[&] { Press(deal, CViewStrategyDeal::Send); }, [&] { EXPECT_EQ(input::AnswerBox(answer), question); }},
            [] {});
    };
    const std::size_t before = QueryOrders(AccountKind::Futures).size();
    // Answered with no, nothing goes out at all, and the positions lose their ticks, so that the
    // next press sends the prepared leg alone.
    send(DialogResult::No);
    EXPECT_EQ(QueryOrders(AccountKind::Futures).size(), before);
    Press(deal, CViewStrategyDeal::Send); // now without them
    EXPECT_EQ(QueryOrders(AccountKind::Futures).size(), before + 1);
    EXPECT_EQ(deal.GetLegs().size(), held);
    send(DialogResult::Yes);
    // One order from the press before and one for each position. Only the clear yes has ordered
    // again what he holds.
    EXPECT_EQ(QueryOrders(AccountKind::Futures).size(), before + 1 + held);
}

// Wherever he has closed it, and also while he looked at another view or account. What is new there he asks for.
TEST_F(Strategies, WhatHeHasClosedIsNoLongerAmongWhatHeHolds)
{
    const CString option = GetOption(), put = GetOption(false);
    const CString own = GetAccount(AccountKind::Futures).tradeID, other = "F901-0000099";
    Open(Deal);
    auto& deal = Get<CViewStrategyDeal>();
    // The mark is asked for as well, since the same contract also stands in the list as a leg of
    // nine lots that he has prepared.
    const auto findHeld = [&deal](const CString& symbol) {
        const OrderArray legs = deal.GetLegs();
        const auto held = std::ranges::find_if(
            legs, [&](const auto& leg) { return leg->ProdID == symbol && (leg->StateWord & orderstate::Held); });
        return held == legs.end() ? nullptr : *held;
    };
    // With 0 it waits until the position has gone from the list, with any other number until its
    // leg shows just that many.
    const auto showsHeld = [&](int lots) {
        return Await([&] { return findHeld(option) ? findHeld(option)->Vol == lots : lots == 0; });
    };
    // A position of which the account knows nothing, as if it had been closed while the program
    // was off. The login has to remove it.
    const auto closedYesterday = MakeLegOrder(option, Lm_BS::Buy, 1);
    closedYesterday->StateWord = orderstate::Held;
    ASSERT_TRUE(deal.SetOrder({closedYesterday, MakeLegOrder(option, Lm_BS::Buy, 9)}));
    LogOut();
    LogIn("demo");
    ASSERT_TRUE(showsHeld(0));

    DealMgr()->GetTSObject()->AddAccount({.kind = AccountKind::Futures, .tradeID = other});
    DealMgr()->UpdateAccount(kService);
    Trade(option, Lm_BS::Buy, 5);
    Trade(put, Lm_BS::Buy, 1);
    input::During({[&] { Press(deal, CViewStrategyDeal::kQuery.value); }, [] { input::AnswerBox(DialogResult::Yes); }},
                  [] {});
    ASSERT_TRUE(showsHeld(5));
    // Counts the positions alone. The answer yes has let them take the place of what was prepared
    // before, and the next line prepares a new leg on top.
    const std::size_t held = deal.GetLegs().size();
    ASSERT_TRUE(deal.SetOrder({MakeLegOrder(option, Lm_BS::Buy, 9)}));
    // What happens before and behind each sale: he stays, he looks at another view, he looks at
    // another account.
    const std::pair<std::function<void()>, std::function<void()>> cases[] = {
        {[] {}, [] {}},
        {[this] { Open(Track); }, [this] { Open(Deal); }},
        {[&] { ASSERT_TRUE(deal.SelectAccount(other)); }, [&] { ASSERT_TRUE(deal.SelectAccount(own)); }},
    };
    int left = 5;
    for (const auto& [leave, comeBack] : cases) {
        leave();
        Trade(option, Lm_BS::Sell, 1);
        comeBack();
        // One lot is sold in each round, so the leg goes from 5 to 4, 3 and 2, whichever way he
        // was away.
        ASSERT_TRUE(showsHeld(--left)) << left;
        EXPECT_TRUE(Await([&deal] { return !deal.IsQuerying(); }));
        EXPECT_EQ(deal.GetDlgItem(CViewStrategyDeal::kStatus.value)->GetWindowText(), "") << "he may hold more";
    }
    LogOut();
    LogIn("demo");
    Trade(option, Lm_BS::Sell, 1);
    ASSERT_TRUE(showsHeld(--left)) << "behind a login";
    // His own number is not the account's any more. From now on the leg is his and must not follow
    // the position, not even when that is closed altogether.
    findHeld(option)->Vol = 7;
    Trade(option, Lm_BS::Sell, left);
    Trade(put, Lm_BS::Sell, 1);
    ASSERT_TRUE(Await([&] { return !findHeld(put); }));
    EXPECT_EQ(findHeld(option)->Vol, 7) << "he has entered it";
    // The number works out as before: one prepared leg was added and the leg of the put has gone
    // with its position.
    EXPECT_EQ(deal.GetLegs().size(), held) << "what he has prepared stays, and so does what he holds";
}

TEST_F(Strategies, WhatOneAccountHoldsNeverStandsUnderAnother)
{
    const AccInfo other{.kind = AccountKind::Futures, .tradeID = "F901-0000099"};
    // Gives the customer a second account for futures next to his own. The update makes the views
    // learn of it.
    DealMgr()->GetTSObject()->AddAccount(other);
    DealMgr()->UpdateAccount(kService);
    Open(Deal);
    auto& deal = Get<CViewStrategyDeal>();
    const CString own = deal.GetSelectedAccounts().at(0).tradeID;
    Press(deal, CViewStrategyDeal::kQuery.value);
    ASSERT_TRUE(Await([&] { return !deal.GetLegs().empty(); }));
    // Rows that belong to the first account alone. The leg that is prepared next belongs to no
    // account yet and may be shown under either.
    const int held = deal.GetReport().GetRowCount();
    ASSERT_TRUE(deal.SetOrder({MakeLegOrder(GetOption(), Lm_BS::Buy, 1)}));
    CViewStrategyDeal second;
    ASSERT_TRUE(second.Create(GetFrame(), MakeXml("View")));

    ASSERT_TRUE(deal.SelectAccount(other.tradeID));
    EXPECT_EQ(deal.GetReport().GetRowCount(), 1) << "what he has prepared";
    EXPECT_EQ(deal.GetDlgItem(CViewStrategyDeal::kStatus.value)->GetWindowText(), "");
    Press(deal, CViewStrategyDeal::TickAll);
    // The analysis must not reckon with hidden positions either, even though all legs have just
    // been ticked.
    EXPECT_EQ(deal.GetPanes().GetAnalysis().GetModel().GetLegs().size(), 1U);
    // The list is shared between the windows, but the choice of the account is not, so the
    // positions are hidden in one and shown in the other.
    EXPECT_EQ(second.GetReport().GetRowCount(), held + 1) << "another window stays with its own account";
    ASSERT_TRUE(deal.SelectAccount(own));
    EXPECT_EQ(deal.GetReport().GetRowCount(), held + 1);

    ASSERT_TRUE(deal.SelectAccount(other.tradeID) && Await([&] { return deal.GetLegs()[0]->Price > 0; }));
    Press(deal, CViewStrategyDeal::Track);
    // What he follows is entered under the account that is selected in the view, although it is
    // not the one in which he began.
    EXPECT_EQ(CStrategyHistory::Get().GetItems().at(0).DealAcc, other.tradeID);
}

TEST_F(Strategies, WhatOneAccountWasRefusedNeverStandsUnderAnother)
{
    OrderUnasked();
    const CString own = GetAccount(AccountKind::Futures).tradeID, other = "F901-0000099";
    DealMgr()->GetTSObject()->AddAccount({.kind = AccountKind::Futures, .tradeID = other});
    DealMgr()->UpdateAccount(kService);
    Open(Deal);
    auto& deal = Get<CViewStrategyDeal>();
    ASSERT_TRUE(deal.SelectAccount(own) && deal.SetOrder({MakeLegOrder(GetOption(), Lm_BS::Buy, 1)}));
    PriceLegs();
    // The reason stands in the line of text below the leg, which belongs to the row and not to a
    // box.
    const auto getReason = [&deal] { return deal.GetReport().GetRowRecord(0)->preview; };
    // Beyond the limit the exchange refuses the order, so the leg stays in the list together with
    // its reason.
    deal.GetLegs()[0]->Price *= 100; // more than the exchange lets it cost
    Press(deal, CViewStrategyDeal::Send);
    ASSERT_NE(input::AwaitBox(DialogResult::Ok), "");
    const CString refused = getReason();
    ASSERT_NE(refused, "");
    ASSERT_TRUE(deal.SelectAccount(other));
    // The leg itself is shown under the other account as well, but without the reason, since
    // nothing was refused there.
    EXPECT_EQ(getReason(), "");
    ASSERT_TRUE(deal.SelectAccount(own));
    // The reason was only hidden. Back in its own account it says the same as before.
    EXPECT_EQ(getReason(), refused);

    ASSERT_TRUE(deal.SelectAccount(other));
    deal.GetLegs()[0]->Price = 0; // so that it does not leave
    input::During({[&] { Press(deal, CViewStrategyDeal::Send); }, [] { input::AnswerBox(DialogResult::Ok); }}, [] {});
    Press(deal, CViewStrategyDeal::TickAll); // whereupon all rows are shown anew
    // Neither a sending that stops before it leaves nor the new drawing of all rows brings the
    // reason of the first account to light here.
    EXPECT_EQ(getReason(), "");
}

// There it would open a position.
TEST_F(Strategies, WhatClosesThePositionsOfOneAccountNeverStandsUnderAnother)
{
    const CString own = GetAccount(AccountKind::Futures).tradeID, other = "F901-0000099";
    DealMgr()->GetTSObject()->AddAccount({.kind = AccountKind::Futures, .tradeID = other});
    DealMgr()->UpdateAccount(kService);
    Open(Deal);
    auto& deal = Get<CViewStrategyDeal>();
    Press(deal, CViewStrategyDeal::kQuery.value);
    ASSERT_TRUE(Await([&] { return !deal.GetLegs().empty(); }));
    // One click on its side turns a position into an order that closes it. From then on it is
    // bound to the account that holds the position.
    for (int row = 0; row < deal.GetReport().GetRowCount(); ++row) {
        const ReportCell side = deal.GetReport().GetCell(row, FindColumn(kLegColumns, OrderCell::Side));
        const Lm_BS held = deal.GetLegs()[row]->BS;
        side.item->OnClick(side);
        EXPECT_EQ(deal.GetLegs()[row]->BS, GetOpposite(held));
    }
    const std::size_t turned = deal.GetLegs().size();

    // A followed strategy offers the second way to such an order. The account does not hold this
    // lot, so he has to say yes first.
    CStrategyHistory::Get().AddItem({.CreateDate = kNow.date, .units = {{GetOption(), 1, 100}}, .DealAcc = own});
    Open(Track);
    auto& track = Get<CViewStrategyTrack>();
    const CPoint reverse = track.GetReport().GetCell(0, CTrackDetailRec::Reverse).rect.CenterPoint();
    input::During({[&] { input::Click(track.GetReport(), reverse); }, [] { input::AnswerBox(DialogResult::Yes); }},
                  [] {});
    ASSERT_EQ(deal.GetLegs().size(), turned + 1);

    ASSERT_TRUE(deal.SelectAccount(other));
    // All of them hang on the first account, those from the positions as well as the one from the
    // strategy.
    EXPECT_EQ(deal.GetLegs().size(), 0U);
    EXPECT_EQ(deal.GetReport().GetPaintManager().noItemsText, CString(text::StrategyNoLegs))
        << "nobody has asked what it holds";
    ASSERT_TRUE(deal.SelectAccount(own));
    // Nothing was deleted by looking elsewhere.
    EXPECT_EQ(deal.GetLegs().size(), turned + 1);
}

// Else it would open the opposite one without a word.
TEST_F(Strategies, WhatClosesAPositionIsRefusedOnceHeHasClosedThatElsewhere)
{
    OrderUnasked();
    const CString option = GetOption();
    // The first of two ways to an order that closes: he queries his positions and turns the side
    // of one.
    const auto fromPositions = [&] {
        Open(Deal);
        auto& deal = Get<CViewStrategyDeal>();
        Press(deal, CViewStrategyDeal::kQuery.value);
        ASSERT_TRUE(Await([&] { return !deal.IsQuerying() && !deal.GetLegs().empty(); }));
        const OrderArray legs = deal.GetLegs();
        const auto row = std::ranges::find(legs, option, &COrder::ProdID) - legs.begin();
        const ReportCell side =
            deal.GetReport().GetCell(static_cast<int>(row), FindColumn(kLegColumns, OrderCell::Side));
        side.item->OnClick(side);
    };
    const auto fromStrategies = [&] {
        CStrategyHistory::Get().AddItem({.CreateDate = kNow.date, .units = {{option, 1, 100}}});
        Open(Track);
        auto& track = Get<CViewStrategyTrack>();
        const COrder bought = QueryOrders(AccountKind::Futures)[0];
        // Until the fill is known and the positions are up to date, turning round would ask a
        // question instead of leading straight to the order.
        ASSERT_TRUE(Await([&] {
            const SharedOrder order = DealMgr()->GetTradeCenter().FindOrder(bought);
            return order && order->MatchVol == 1 && track.IsCurrent();
        }));
        input::Settle();
        input::Click(track.GetReport(), track.GetReport().GetCell(0, CTrackDetailRec::Reverse).rect.CenterPoint());
    };
    // Both ways have to end in the same kind of leg and in the same refusal, so they share the
    // rest of the test.
    for (const std::function<void()>& turn : {std::function<void()>(fromPositions), {fromStrategies}}) {
        Trade(option, Lm_BS::Buy, 1);
        turn();
        auto& deal = Get<CViewStrategyDeal>();
        OrderArray others = deal.GetLegs();
        const auto found = std::ranges::find(others, option, &COrder::ProdID);
        ASSERT_NE(found, others.end());
        const std::shared_ptr<COrder> leg = *found;
        // All other legs are taken out of the list, so that the sending can only be about this
        // one.
        std::erase(others, leg);
        CBucketOrderMgr& buckets = CBucketOrderMgr::Get();
        buckets.RemoveOrder(buckets.ShareTab(CBucketOrderMgr::kLegs).Key, others);
        EXPECT_EQ(std::pair(leg->BS, leg->Offset), std::pair(Lm_BS::Sell, Lm_OFFSET::Close));
        PriceLegs();
        // Closes the same lot behind the back of the prepared leg, which from now on has nothing
        // left to close.
        Trade(option, Lm_BS::Sell, 1);
        Press(deal, CViewStrategyDeal::Send);
        EXPECT_NE(input::AwaitBox(DialogResult::Ok), "");
        // A result of -1 would mean that the leg went out all the same and has opened a sold
        // position.
        EXPECT_EQ(CountHeld(option), 0);
        // Empties the list for the second way, which again counts on finding its own leg.
        buckets.RemoveOrder(buckets.ShareTab(CBucketOrderMgr::kLegs).Key, deal.GetLegs());
    }
}

TEST_F(Strategies, ALegThatClosesNothingAnyMoreIsAnOrdinaryOne)
{
    const auto held = MakeLegOrder(GetOption(), Lm_BS::Buy, 1);
    held->StateWord = orderstate::Held;
    Open(Deal);
    auto& deal = Get<CViewStrategyDeal>();
    ASSERT_TRUE(deal.SetOrder({held}));
    const std::shared_ptr<COrder> leg = deal.GetLegs()[0];
    // Clicks the side of the only leg and tells which offset it has then.
    const auto turn = [&] {
        const ReportCell side = deal.GetReport().GetCell(0, FindColumn(kLegColumns, OrderCell::Side));
        side.item->OnClick(side);
        return leg->Offset;
    };
    // He holds a bought lot, so selling closes it and buying again is an ordinary order. Only the
    // mark that he holds it stays on both ways, which lets the third click close again.
    EXPECT_EQ(turn(), Lm_OFFSET::Close);
    EXPECT_EQ(turn(), Lm_OFFSET::Automatic);
    EXPECT_TRUE(leg->StateWord & orderstate::Held);
    EXPECT_EQ(turn(), Lm_OFFSET::Close);
    leg->StateWord |= orderstate::NotBack; // sent, it stays in the list, and has closed the position
    EXPECT_EQ(turn(), Lm_OFFSET::Automatic);
    EXPECT_FALSE(leg->StateWord & orderstate::Held);

    // The mark is set again to begin anew. At another strike he holds nothing, so there the leg
    // cannot close anything.
    leg->StateWord = orderstate::Held;
    EXPECT_EQ(turn(), Lm_OFFSET::Close);
    Press(deal, CViewStrategyDeal::StrikesUp);
    EXPECT_EQ(leg->Offset, Lm_OFFSET::Automatic);
}

// Else it would open a position in the other one.
TEST_F(Strategies, WhatClosesAPositionStaysInItsAccountThoughItWasRefused)
{
    LogOut();
    LogIn("poor");
    const CString other = "F901-0000099";
    DealMgr()->GetTSObject()->AddAccount({.kind = AccountKind::Futures, .tradeID = other});
    DealMgr()->UpdateAccount(kService);
    Open(Deal);
    auto& deal = Get<CViewStrategyDeal>();
    // Nine lots are beyond the money of this customer, so the order is refused and its leg stays
    // in the list.
    const std::shared_ptr<COrder> closing = MakeLegOrder(GetOption(), Lm_BS::Buy, 9);
    closing->StateWord = orderstate::Closing;
    ASSERT_TRUE(deal.SetOrder({closing}));
    PriceLegs();
    OrderUnasked();
    Press(deal, CViewStrategyDeal::Send);
    EXPECT_NE(input::AwaitBox(DialogResult::Ok), "");
    ASSERT_EQ(deal.GetLegs().size(), 1U);
    ASSERT_TRUE(deal.SelectAccount(other));
    // The refusal has left the mark in place, and with it the tie to the account in which the
    // position is.
    EXPECT_TRUE(deal.GetLegs().empty());
}

TEST_F(Strategies, WhatHeHasPreparedGivesWayToHisPositionsOnlyIfHeSaysSo)
{
    Open(Deal);
    auto& deal = Get<CViewStrategyDeal>();
    const auto prepare = [&] {
        EXPECT_TRUE(deal.SetOrder({MakeLegOrder(GetOption(), Lm_BS::Buy, 1)}));
        return deal.GetLegs().back();
    };
    const auto query = [&](DialogResult answer) {
        // The question counts only what he has prepared. His positions are not counted, as they
        // come back with the answer.
        const CString question = Format(text::StrategyReplace, 1);
        input::During({[&] { Press(deal, CViewStrategyDeal::kQuery.value); },
                       [&] { EXPECT_EQ(input::AnswerBox(answer), question); }},
                      [] {});
    };
    std::size_t held = 0;
    // The second round finds only positions in the list and has to replace them without a
    // question. A box would stay unanswered here.
    for (int time = 0; time < 2; ++time) { // positions make way for positions unasked
        Press(deal, CViewStrategyDeal::kQuery.value);
        ASSERT_TRUE(Await([&] { return !deal.IsQuerying(); }));
        held = deal.GetLegs().size();
    }
    const auto first = prepare();
    query(DialogResult::No);
    // The answer no keeps the leg and also stops the query before it has begun.
    EXPECT_FALSE(deal.IsQuerying());
    EXPECT_EQ(deal.GetLegs().back(), first);

    query(DialogResult::Yes);
    // He has agreed to lose what was there when he was asked. This leg came later and has to
    // survive the arrival of the positions.
    const auto second = prepare(); // before the answer is here
    ASSERT_TRUE(Await([&] { return !deal.IsQuerying(); }));
    // The positions and the later leg; the first one has made way. The two counts below check
    // which of the two it was.
    EXPECT_EQ(deal.GetLegs().size(), held + 1);
    EXPECT_EQ(std::ranges::count(deal.GetLegs(), first), 0);
    EXPECT_EQ(std::ranges::count(deal.GetLegs(), second), 1);
}

TEST_F(Strategies, AFileAsksForNothingThatTheListDoesNotShow)
{
    Open(Deal);
    auto& deal = Get<CViewStrategyDeal>();
    // Fills the order with fields that the list has no column for, as a file from elsewhere might.
    // Sent unseen they would make it another order than the one on the screen.
    const auto stored = MakeLegOrder(GetOption(), Lm_BS::Sell, 5000);
    stored->ProdID2 = stored->ProdID;
    stored->Price = 20;
    stored->TriggerPrice = 10;
    stored->AllocText = "1,2";
    stored->Offset = Lm_OFFSET::None;
    const CString path = GetUserDataFolder() + "/legs.xml";
    ASSERT_TRUE(ReplaceFile(path, WriteOrderFile({stored})) && deal.ImportLegs(path));
    ASSERT_EQ(deal.GetLegs(true).size(), 1U);
    const COrder& leg = *deal.GetLegs()[0];
    // Side and price are taken over, while 5000 lots are cut to the most that a leg may have.
    EXPECT_EQ(std::tuple(leg.BS, leg.Price, leg.Vol), std::tuple(Lm_BS::Sell, 20.0, kMostOfLeg));
    EXPECT_EQ(std::tuple(leg.ProdID2, leg.TriggerPrice, leg.AllocText), std::tuple(CString(), 0.0, CString()));
    // The file gave no offset, but the order will have one, so the column must not be empty.
    EXPECT_NE(Trim(deal.GetReport().GetCellText(0, FindColumn(kLegColumns, OrderCell::Offset))), "");

    // "The near month" would soon be another contract than the one he has seen.
    ASSERT_TRUE(deal.SetOrder({MakeLegOrder("FIMTXN*1.TF", Lm_BS::Buy, 1)}));
    EXPECT_EQ(deal.GetLegs()[1]->ProdID, GetKey("FIMTXN*1.TF").GetReadID());
}

TEST_F(Strategies, ALegWaitsInTheMarketOnceHeEntersAPrice)
{
    Open(Deal);
    auto& deal = Get<CViewStrategyDeal>();
    const auto atMarket = MakeLegOrder(GetOption(), Lm_BS::Buy, 1);
    atMarket->PT = Lm_PT::Market;
    atMarket->Cond = Lm_COND::FOK;
    ASSERT_TRUE(deal.SetOrder({atMarket}));
    const std::shared_ptr<COrder> leg = deal.GetLegs()[0];
    EXPECT_EQ(std::tuple(leg->PT, leg->Price, leg->Cond), std::tuple(Lm_PT::Market, 0.0, Lm_COND::FOK));
    // The first price turns the order at the market into a limit order. The second meets one that
    // is a limit order already, and IOC has to give way to ROD there too.
    for (const double price : {20, 21}) {
        leg->Cond = Lm_COND::IOC;
        const ReportCell cell = deal.GetReport().GetCell(0, FindColumn(kLegColumns, OrderCell::Price));
        EXPECT_TRUE(deal.GetReport().EnterText(cell, Format("%g", price)));
        EXPECT_EQ(std::tuple(leg->PT, leg->Price, leg->Cond), std::tuple(Lm_PT::Limit, price, Lm_COND::ROD));
    }
}

TEST_F(Strategies, WhatHeFollowsStandsInTheOrderOfItsLegs)
{
    Open(Deal);
    OrderArray legs;
    // The first leg is a call and the other two are puts, since the list is empty only when the
    // first option is asked for.
    for (const char* const strategy : {"second", "first", "second"})
        legs.emplace_back(MakeLegOrder(GetOption(legs.empty()), Lm_BS::Buy, 1))->StrategyKey = strategy;
    auto& deal = Get<CViewStrategyDeal>();
    ASSERT_TRUE(deal.SetOrder(legs));
    PriceLegs();
    Press(deal, CViewStrategyDeal::Track);
    ASSERT_EQ(CountTracked(), 2U);
    // The strategy of the first leg comes first, with the first and the third leg in it. By name
    // or by number of legs alone the order would not be settled.
    EXPECT_EQ(CStrategyHistory::Get().GetItems()[0].units.size(), 2U);
}

TEST_F(Strategies, ALegIsOfferedAtThePriceOfNow)
{
    Open(Deal);
    std::map<CString, double> earlier;
    // Notes the price of each option and then lets go of its quote, so that nothing but this note
    // knows the old price.
    for (const bool isCall : {true, false}) {
        const CString option = GetOption(isCall);
        earlier[option] = CStockMgr2::GetPriceNow(option);
        StockMgr()->DelPoolStockKey(option); // nobody looks at it any more
        ASSERT_FALSE(HasCurrentQuote(option));
    }
    constexpr int kHours = 2 * 60 * 60 * 1000;
    house::SetClock({kNow.date, kNow.millisecond + kHours}, 0);
    auto& deal = Get<CViewStrategyDeal>();
    OrderArray legs;
    // The second leg has no side, which holds the sending back further down.
    for (const auto& [option, price] : earlier)
        legs.push_back(MakeLegOrder(option, legs.empty() ? Lm_BS::Sell : Lm_BS::None, 1));
    ASSERT_TRUE(deal.SetOrder(legs));
    // Neither its price type nor a send that was held back makes an old price his own.
    legs = deal.GetLegs();
    // Changing the type touches the price field without his having typed anything into it.
    SetLegPriceType(*legs[1], Lm_PT::Limit);
    input::During({[&] { Press(deal, CViewStrategyDeal::Send); }, [] { input::AnswerBox(DialogResult::Ok); }}, [] {});
    for (const auto& leg : legs)
        EXPECT_TRUE(Await(
            [&] { return leg->Price != earlier[leg->ProdID] && leg->Price == CStockMgr2::GetPriceNow(leg->ProdID); }));

    COrder his{.Price = 250};
    // A price that he has entered himself outlasts the way to the market and back, where an
    // offered one would be fetched anew.
    for (const Lm_PT type : {Lm_PT::Market, Lm_PT::Limit})
        SetLegPriceType(his, type);
    EXPECT_EQ(his.Price, 250);
}

TEST_F(Strategies, TheAnalysisStaysAtTheLevelThatHeReads)
{
    Open(Bullish);
    Press(GetCard("CRule02"), CStrategyPane::kQuick.value);
    PriceLegs();
    CStrategyAnalysisPane& analysis = Get<CViewStrategyDeal>().GetPanes().GetAnalysis();
    ASSERT_TRUE(Await([&] { return analysis.GetModel().GetStat().has_value(); }));
    CPayOffChart& chart = analysis.GetChart();
    const CPoint middle = chart.GetClientRect().CenterPoint();
    input::Click(chart, middle);
    // The key moves the place that is read by one pixel, so he can go on from where he has
    // clicked.
    input::PressKey(VK_RIGHT);
    EXPECT_EQ(chart.GetReadPlace().value_or(CPoint()), middle + CPoint(1, 0));

    auto& table = analysis.GetTable();
    table.SetFocusedRow(10);
    const CString level = table.GetCellText(10, 0);
    // The table is reckoned with another range and gets more rows above the old ones. The focus
    // must move with the level and not stay at number 10.
    analysis.Recalculate(3);
    EXPECT_GT(table.GetFocusedRow(), 10);
    EXPECT_EQ(table.GetCellText(table.GetFocusedRow(), 0), level);
}

TEST_F(Strategies, TwoProgramsOnOneFolderFollowWhatEitherHasAdded)
{
    CStrategyHistory& history = CStrategyHistory::Get();
    const CString key = history.AddItem({.CreateDate = 20261228, .units = {{GetOption(), 1, 100}}});
    ASSERT_TRUE(history.Save());
    CStrategyHistory other;
    ASSERT_TRUE(other.Create({.parent = &GetFrame(), .style = WS_CHILD}));
    // The second program deletes what both have read and adds one of its own, while the first
    // still has the deleted one in memory.
    ASSERT_TRUE(other.RemoveByKey(key));
    const CString added = other.AddItem({.CreateDate = 20261229, .units = {{GetOption(), 2, 100}}});
    ASSERT_TRUE(other.Save());
    history.AddItem({.CreateDate = 20261229, .units = {{GetOption(), 3, 100}}});
    // The first program saves over the work of the second. It has to take in both its deletion and
    // its addition, which leaves two of the three strategies.
    ASSERT_TRUE(history.Save() && other.Load(GetTraderFolder()));
    EXPECT_EQ(CountTracked(), 2U);
    EXPECT_TRUE(history.FindByKey(added) && !history.FindByKey(key));
    EXPECT_EQ(other.GetItems(), history.GetItems());
    other.DestroyWindow();
}

TEST_F(Strategies, AreWorthMoneyAsSoonAsHeLooks)
{
    EXPECT_GT(CStockMgr2::GetMoneyPerPoint(GetOption()), 0) << "nobody has asked for the terms of contracts yet";
}

// Also what is filled once he is back; what ends without a fill was never his.
TEST_F(Strategies, WhatHeHasSentIsFollowedOnceItIsFilledAtThePricePaid)
{
    OrderUnasked();
    Open(Deal);
    auto& deal = Get<CViewStrategyDeal>();
    const CString call = GetOption(true), put = GetOption(false);
    // Sends the legs at the given prices; each price goes to the leg at the same place. PriceLegs
    // runs before, as it would overwrite them.
    const auto send = [&](const OrderArray& legs, const std::vector<double>& prices) {
        Open(Deal);
        ASSERT_TRUE(deal.SetOrder(legs));
        PriceLegs();
        for (std::size_t place = 0; place < prices.size(); ++place)
            deal.GetLegs()[place]->Price = prices[place];
        Press(deal, CViewStrategyDeal::Send);
        input::Settle();
    };
    const OrderArray legs{MakeLegOrder(call, Lm_BS::Buy, 2), MakeLegOrder(put, Lm_BS::Buy, 1)};
    for (const auto& leg : legs)
        leg->StrategyKey = "pair";
    // The first is the price at which the call is filled at once, the second one at which the
    // order for the put only waits.
    const double ask = COrderUtil::GetFitPrice(GetKey(call), Lm_BS::Buy), resting = GetRestingPrice(put, Lm_BS::Buy);
    send(legs, {ask + 50, resting});
    using Unit = CStrategyHistoryUnit;
    const auto follows = [](const std::vector<Unit>& wanted) {
        return Await([&wanted] {
            std::vector<Unit> units;
            for (const CStrategyHistoryItem& item : CStrategyHistory::Get().GetItems())
                for (const Unit& unit : item.units)
                    units.push_back({unit.ProdID, unit.Vol, unit.Price});
            return units == wanted;
        });
    };
    // The call was sent at 50 above the offer but filled at the offer, and that is the price which
    // counts. The put belongs to the same strategy and stands there with 0 until it is filled.
    EXPECT_TRUE(follows({{call, 2, ask}, {put, 0, 0}}));
    send({MakeLegOrder(call, Lm_BS::Buy, 1)}, {GetRestingPrice(call, Lm_BS::Buy)});
    // An order that stands alone and only waits adds no strategy yet.
    EXPECT_EQ(CountTracked(), 1U);

    ASSERT_TRUE(CStrategyHistory::Get().Save());
    LogOut();
    LogIn("demo");
    // Behind the new login the waiting put gets a price at which it is filled, and the waiting
    // call is cancelled.
    for (COrder order : QueryOrders(AccountKind::Futures)) {
        if (!order.IsWorking) continue;
        const bool isPut = order.ProdID == put;
        if (isPut) order.Price = COrderUtil::GetFitPrice(GetKey(put), Lm_BS::Buy);
        ASSERT_EQ(Send(order, isPut ? AUTH_OPTION::ChangePrice : AUTH_OPTION::Cancel).trouble, "");
    }
    // The put has found its way into the strategy from before the login. The cancelled call has
    // left no trace.
    EXPECT_TRUE(follows({{call, 2, ask}, {put, 1, COrderUtil::GetFitPrice(GetKey(put), Lm_BS::Buy)}}));
    // Once nothing is pending any more, the file has just the one strategy and no longer keeps the
    // numbers of the orders.
    EXPECT_TRUE(Await([] {
        CString stored;
        ReadFile(GetTraderFolder() + "/StrategyHistory.xml", stored);
        return stored.find("<V3Strategy ") == stored.rfind("<V3Strategy ") && stored.find("OID") == CString::npos;
    }));
}

// What he closes and has never followed would stand there as the opposite position, and its gain would change for good.
TEST_F(Strategies, WhatHeClosesIsFollowedAsFarAsThePositionWas)
{
    struct Case {
        std::vector<int> followed;
        int closed;
        int left;
    };
    OrderUnasked();
    const CString option = GetOption();
    CStrategyHistory& history = CStrategyHistory::Get();
    // Three followed and one sold leave 2. One followed and two sold leave 0 and not -1, as only
    // one lot was his to take off. Where he follows a sold lot, a sale closes nothing of it and -1
    // stays.
    for (const auto& [followed, closed, left] :
         {Case{{}, 2, 0}, {{1}, 2, 0}, {{3}, 1, 2}, {{1, 1}, 2, 0}, {{1, -1}, 1, 0}, {{-1}, 1, -1}}) {
        for (const int lots : followed)
            history.AddItem({.CreateDate = kNow.date, .units = {{option, lots, 100}}});
        // Bought outside the strategies, so that the account has something to close although the
        // history knows nothing of it.
        Trade(option, Lm_BS::Buy, closed);
        const auto closing = MakeLegOrder(option, Lm_BS::Sell, closed);
        closing->Offset = Lm_OFFSET::Close;
        Open(Deal); // behind the last one it has turned to the orders
        auto& deal = Get<CViewStrategyDeal>();
        ASSERT_TRUE(deal.SetOrder({closing}));
        PriceLegs();
        Press(deal, CViewStrategyDeal::Send);
        const COrder sent = QueryOrders(AccountKind::Futures)[0];
        ASSERT_EQ(std::pair(sent.BS, sent.MatchVol), std::pair(Lm_BS::Sell, closed));
        // The history learns of a fill through the list of orders, so that list has to have it
        // before Update is called.
        ASSERT_TRUE(Await([&] {
            const SharedOrder order = DealMgr()->GetTradeCenter().FindOrder(sent);
            return order && order->MatchVol == closed;
        }));
        history.Update();
        EXPECT_EQ(CountTracked(option), left) << followed.size() << " " << closed;
        // Each case begins with an empty history, as its sum is taken over everything that is
        // followed.
        for (const CStrategyHistoryItem& item : history.GetItems())
            history.RemoveByKey(item.Key);
    }
}

TEST_F(Strategies, OfSeveralOrdersThatCloseAPositionTheOneThatIsFilledFirstIsFollowed)
{
    OrderUnasked();
    const CString option = GetOption();
    CStrategyHistory& history = CStrategyHistory::Get();
    const auto close = [&](double price) {
        const auto closing = MakeLegOrder(option, Lm_BS::Sell, 1);
        closing->Offset = Lm_OFFSET::Close;
        Open(Deal);
        auto& deal = Get<CViewStrategyDeal>();
        ASSERT_TRUE(deal.SetOrder({closing}));
        PriceLegs();
        deal.GetLegs().back()->Price = price;
        Press(deal, CViewStrategyDeal::Send);
    };
    // The order that waits ends in two ways: its price is changed so that it is filled, or it is
    // cancelled. Neither may count again.
    for (const AUTH_OPTION end : {AUTH_OPTION::ChangePrice, AUTH_OPTION::Cancel}) {
        // The account holds two lots and only one of them is followed, so that both orders have
        // something to close.
        Trade(option, Lm_BS::Buy, 2);
        history.AddItem({.CreateDate = kNow.date, .units = {{option, 1, 100}}});
        const double bid = COrderUtil::GetFitPrice(GetKey(option), Lm_BS::Sell);
        close(GetRestingPrice(option, Lm_BS::Sell));
        COrder resting = QueryOrders(AccountKind::Futures)[0];
        ASSERT_TRUE(resting.IsWorking);
        close(bid);
        // The second order was filled first and has taken the followed lot, although the other one
        // was sent before it.
        EXPECT_TRUE(Await([&] { return CountTracked(option) == 0; }));
        resting.Price = bid;
        ASSERT_EQ(Send(resting, end).trouble, "");
        ASSERT_TRUE(Await([&] {
            const SharedOrder order = DealMgr()->GetTradeCenter().FindOrder(resting);
            return order && !order->IsWorking;
        }));
        history.Update();
        // With the followed lot gone the first order finds nothing to take off. A count of -1
        // would show a sold position that he does not have.
        EXPECT_EQ(CountTracked(option), 0);
        for (const CStrategyHistoryItem& item : history.GetItems())
            history.RemoveByKey(item.Key);
    }
}

// Its answer may be lost, and the program may end at any moment: he may hold what he has sent all the same.
TEST_F(Strategies, WhatHeHasSentIsFollowedFromTheMomentItLeaves)
{
    OrderUnasked();
    const CString call = GetOption();
    const double ask = COrderUtil::GetFitPrice(GetKey(call), Lm_BS::Buy);
    const auto send = [&] {
        Open(Deal);
        auto& deal = Get<CViewStrategyDeal>();
        ASSERT_TRUE(deal.SetOrder({MakeLegOrder(call, Lm_BS::Buy, 1)}));
        PriceLegs();
        Press(deal, CViewStrategyDeal::Send);
    };
    // A history made anew knows only what has been stored, just as after a crash. It writes each
    // strategy with its lots, price and status.
    const auto listAfterCrash = [this] {
        CStrategyHistory next;
        EXPECT_TRUE(next.Create({.parent = &GetFrame(), .style = WS_CHILD}));
        CString list;
        for (const CStrategyHistoryItem& item : next.GetItems()) {
            const CTrackDetailRec row(item);
            list += Format("%d at %g %s\n",
                           item.units.at(0).Vol,
                           item.units.at(0).Price,
                           row.GetItem(CTrackDetailRec::Status)->GetCaption());
        }
        next.DestroyWindow();
        return list;
    };
    // The two states of one purchase: sent without any word of its fate, and filled at the price
    // paid.
    const CString unknown = Format("0 at 0 %s\n", CString(text::TrackUnknown)),
                  filled = Format("1 at %g %s\n", ask, CString(text::TrackNoAlert));

    CSlowAnswers answers;
    // Runs while the answer is still held back. The order has to be stored already, as unknown, or
    // it would be forgotten if the program ended now.
    const auto look = [&] {
        EXPECT_TRUE(Await([&] { return answers.IsAnyWaiting(); }));
        EXPECT_EQ(listAfterCrash(), unknown);
        answers.Release();
    };
    input::During({send, look}, [] {});
    EXPECT_EQ(listAfterCrash(), filled);

    // This time the order gets through but its reply does not come back.
    GetBrokerage().Lose(house::Loss::Reply);
    send();
    input::AwaitBox(DialogResult::Ok);
    // The first purchase is known and the second one is not, which the list has to say and not
    // pass over.
    EXPECT_EQ(listAfterCrash(), filled + unknown);

    Open(Track);
    auto& track = Get<CViewStrategyTrack>();
    const auto click = [&track](int column) {
        input::Click(track.GetReport(), track.GetReport().GetCell(1, column).rect.CenterPoint());
    };
    input::SavePicture(GetFrame(), "strategies-track-unknown");
    // As long as he may or may not hold it there is nothing that could be turned round, so a box
    // tells him and the view stays.
    input::During({[&] { click(CTrackDetailRec::Reverse); },
                   [] { EXPECT_EQ(input::AnswerBox(DialogResult::Ok), CString(text::TrackUnknown)); }},
                  [] {});
    EXPECT_TRUE(track.IsWindowVisible());
    input::During({[&] { click(CTrackDetailRec::Edit); },
                   [] { Answer(DialogResult::Ok); },
                   [] { EXPECT_TRUE(input::AnswerBox(DialogResult::No).ends_with(CString(text::TrackAllZero))); }},
                  [] {});
    // The second order is found after all and the row changes by itself, without his having
    // entered anything.
    EXPECT_TRUE(Await(
        [&] { return track.GetReport().GetCellText(1, CTrackDetailRec::Status) == CString(text::TrackNoAlert); }));
}

// He may be away for hours, and the program may end meanwhile.
TEST_F(Strategies, WhatCameOfEachLegIsStoredWhileTheBoxOfARefusedOneIsOpen)
{
    constexpr int kBeyondHisMoney = 9;
    LogOut();
    LogIn("poor");
    OrderUnasked();
    Open(Deal);
    auto& deal = Get<CViewStrategyDeal>();
    const CString call = GetOption(true), put = GetOption(false);
    ASSERT_TRUE(deal.SetOrder({MakeLegOrder(call, Lm_BS::Buy, 1), MakeLegOrder(put, Lm_BS::Buy, kBeyondHisMoney)}));
    PriceLegs();
    // Reads the two files as a program that starts now would read them. The bought call has to be
    // followed and gone from the legs, and only the refused put is left.
    const auto look = [&] {
        EXPECT_TRUE(CBucketOrderMgr::Get().Save());
        CStrategyHistory history;
        CBucketOrderMgr buckets;
        for (CWnd* const next : std::initializer_list<CWnd*>{&history, &buckets})
            EXPECT_TRUE(next->Create({.parent = &GetFrame(), .style = WS_CHILD}));
        const std::vector<CStrategyHistoryItem> followed = history.GetItems();
        EXPECT_EQ(followed.size(), 1U);
        for (const CStrategyHistoryItem& item : followed)
            EXPECT_EQ(std::pair(item.units.at(0).ProdID, item.units.at(0).Vol), std::pair(call, 1));
        const OrderArray& left = buckets.ShareTab(CBucketOrderMgr::kLegs).Orders;
        EXPECT_EQ(left.size(), 1U);
        // The leg also has to say that it is surely not in the market, so that it may be sent
        // again.
        for (const auto& leg : left)
            EXPECT_EQ(std::pair(leg->ProdID, preparedorder::MayStand(*leg)), std::pair(put, false));
        history.DestroyWindow();
        buckets.DestroyWindow();
    };
    constexpr int kOften = 20;
    bool isRead = false;
    // The box opens inside the press on Send, which does not return until it is closed. A timer
    // goes on ticking meanwhile and gets its turn there.
    CTimer looking(&deal, [&] {
        const CWnd* const box = GetActiveWindow();
        // Waits for a window with an Ok button. The flag keeps a second tick out, which may come
        // while the first is still looking.
        if (isRead || !box || !dynamic_cast<CButton*>(box->GetDlgItem(static_cast<int>(DialogResult::Ok)))) return;
        isRead = true;
        look();
        input::AnswerBox(DialogResult::Ok);
    });
    looking.Start(kOften);
    Press(deal, CViewStrategyDeal::Send);
    EXPECT_TRUE(Await([&isRead] { return isRead; }));
}

TEST_F(Strategies, WhatWasFilledWhileHeWasAwayIsFollowedOnTheNextDayToo)
{
    const CString call = GetOption();
    const double ask = COrderUtil::GetFitPrice(GetKey(call), Lm_BS::Buy);
    COrder order = MakeOrder(call, Lm_BS::Buy, 2, ask);
    ASSERT_EQ(Send(order).trouble, "");
    LogOut();
    // Plain addition of one, which is a valid date only because the day is not the last of its
    // month.
    constexpr int kTomorrow = kNow.date + 1;
    house::SetClock({kTomorrow, kNow.millisecond}, 0);
    LogIn("demo");
    ASSERT_EQ(DealMgr()->GetOrderDay(GetUsualTradeType(Lm_DEAL::Futures)), kTomorrow);
    CStrategyHistory& history = CStrategyHistory::Get();
    const int day = order.TDate.GetDate();
    // While nothing is answered the orders of the day before cannot be asked for.
    GetBrokerage().Lose(house::Loss::Everything);
    // Two units of one strategy: the first with the number of the order that was filled, the
    // second with a number that the brokerage does not know. Both carry the day for which they
    // were sent, by which the right list is asked for.
    history.AddItem(
        {.CreateDate = kNow.date,
         .units = {{.ProdID = call, .OID = order.OID, .SentFor = day}, {.ProdID = call, .OID = "lost", .SentFor = day}},
         .DealAcc = order.DealAcc});
    using Units = std::vector<CStrategyHistoryUnit>;
    EXPECT_TRUE(Await([&] {
        return CountTracked() == 1 &&
               std::ranges::all_of(history.GetItems()[0].units, &CStrategyHistoryUnit::IsUnknown);
    })) << "the list of that day can't be had";
    GetBrokerage().Lose(house::Loss::None);
    LogOut();
    LogIn("demo");
    // The first unit gets its lots and price from the list of that day. The second one is not in
    // it and stays unknown, which is not the same as unfilled.
    Units wanted{{.ProdID = call, .Vol = 2, .Price = ask}, {.ProdID = call, .IsUnknown = true}};
    // The history fills in these terms on its own, so they are added to what is expected before
    // the two are compared as a whole.
    for (CStrategyHistoryUnit& unit : wanted)
        std::tie(unit.Name, unit.LastDay, unit.MoneyPerPoint) =
            std::tuple(GetKey(call).GetName(), COrderUtil::GetLastDay(call), 50);
    EXPECT_TRUE(Await([&] { return CountTracked() == 1 && history.GetItems()[0].units == wanted; }));
}

TEST_F(Strategies, AContractHasEndedOnceOrdersGoOutForTheNextDay)
{
    const std::shared_ptr<COrder> leg = MakeLegOrder(GetOption(), Lm_BS::Buy, 1);
    leg->Price = 100;
    const int lastDay = StockMgr()->arrOption.GetFutOptSymbolInfo(leg->ProdID)->lastTradingDate;
    // On the last day itself the contract can still be ordered, and from the next trading day on
    // it cannot.
    for (const int later : {0, 1}) {
        KYSSetTDate(kService, LmTradingDate::Futures, {.date = CTime::FromDate(AddDays(lastDay, later))});
        EXPECT_EQ(FindHindrance(*leg).has_value(), later == 1);
    }
}

TEST_F(Strategies, AContractIsNoMoreMissingInTheAccountOnceItsLastDayIsOver)
{
    const CString option = GetOption();
    CStrategyHistory::Get().AddItem({.CreateDate = kNow.date, .units = {{option, 1, 100}}});
    Open(Track);
    auto& track = Get<CViewStrategyTrack>();
    // Looks for the one lot that is followed. A row may stay for other reasons, so its mere
    // presence says nothing.
    const auto isCompared = [&track] {
        CRevUvezudAzev& totals = track.GetTotals();
        for (int row = 0; row < totals.GetRowCount(); ++row)
            if (totals.GetCellText(row, CTrackTotalRec::Strategies) == "1") return true;
        return false;
    };
    ASSERT_TRUE(Await([&] { return !track.IsQuerying() && isCompared(); }));
    const int lastDay = COrderUtil::GetLastDay(option);
    // Only the trading date moves on here. The clock and the list of contracts stay, so the day
    // alone has to take the contract out of the comparison.
    CTradeSvcKyw2::SetTDate(kService,
                            {LmTradingDate::Futures, AddDays(lastDay, 1), LmTradingDate::BeforeSession, lastDay});
    EXPECT_TRUE(Await([&] { return !isCompared(); }));
}

TEST_F(Strategies, AContractThatHasEndedTakesNoOtherGainWithIt)
{
    CStrategyHistory& history = CStrategyHistory::Get();
    const CString option = GetOption();
    // Three strategies: one in a contract that has ended, one without a cost and one that can be
    // reckoned.
    history.AddItem({.CreateDate = 20261201, .units = {{"TXO20000L5.TF", 1, 100}}});
    history.AddItem({.CreateDate = 20261228, .units = {{option, 1, 0}}});
    history.AddItem({.CreateDate = 20261228, .units = {{option, -2, 100}}});
    Open(Track);
    auto& track = Get<CViewStrategyTrack>();
    ASSERT_TRUE(Await([&] { return track.GetTotalPLText().find("--") == CString::npos; }));
    // Only the third one has a gain: two lots sold at 100, at 50 dollars a point. With a price of
    // 120 that makes -2000. The other two must neither count as 0 without a word nor blot out the
    // sum.
    EXPECT_DOUBLE_EQ(*track.CalcTotalPL(), -2 * 50 * (CStockMgr2::GetPriceNow(option) - 100));
    EXPECT_EQ(track.GetReport().GetCellText(0, CTrackDetailRec::Product), "TXO20000L5");
    EXPECT_EQ(track.GetReport().GetCellText(0, CTrackDetailRec::Status), CString(text::TrackEnded));
    EXPECT_EQ(track.GetReport().GetCellText(1, CTrackDetailRec::Status), CString(text::TrackNoCost));
    EXPECT_TRUE(Await([&] { return track.GetPanes().GetAnalysis().GetModel().GetStat().has_value(); }));
    input::Settle();
    input::SavePicture(GetFrame(), "strategies-track-ended");

    // He is told which one he deletes.
    const auto press = [&](DialogResult answer) {
        CString told;
        input::During({[&] {
                           const ReportCell cell = track.GetReport().GetCell(1, CTrackDetailRec::Delete);
                           input::Click(track.GetReport(), cell.rect.CenterPoint());
                       },
                       [&] { told = input::AnswerBox(answer); }},
                      [] {});
        return told;
    };
    // The box names the contract, and after a no all three are still there.
    EXPECT_NE(press(DialogResult::No).find(CStaticKey(option).GetName()), CString::npos);
    EXPECT_EQ(CountTracked(), 3U);
    press(DialogResult::Yes);
    ASSERT_EQ(CountTracked(), 2U);
    // The one in the middle was deleted, so the sold one has moved up to its place.
    EXPECT_EQ(history.GetItems()[1].units[0].Vol, -2);

    // A dead line does not look alive.
    EXPECT_NE(indexoptions::GetNearestStrike(StrategyMonth::Near), kNoReal);
    GetMarket().BreakLine(600'000);
    // The last prices are still known, but with the line broken they may be old. The sum, the
    // strike and the greeks then show that there is nothing to go by.
    EXPECT_TRUE(Await([&] { return track.GetTotalPLText().find("--") != CString::npos; }));
    EXPECT_EQ(indexoptions::GetNearestStrike(StrategyMonth::Near), kNoReal);
    const CListCtrl& figures = *Get<CStrategySummaryPane>().GetDlgItem(dialog::StrategySummary::Figures);
    constexpr int kDelta = 0, kGreeks = 3;
    EXPECT_TRUE(Await([&] { return figures.GetItemText(kDelta, kGreeks) == "--"; }));
    GetMarket().BreakLine(1);
    EXPECT_TRUE(Await([&] { return track.GetTotalPLText().find("--") == CString::npos; }));
    LogOut();
    // Without a login there are no figures, and the text must say so and not keep the last sum.
    EXPECT_FALSE(track.CalcTotalPL().has_value());
    EXPECT_NE(track.GetTotalPLText().find("--"), CString::npos);
}

// He has bought both; the near one is settled, so it is no more missing than it is held.
TEST_F(Strategies, WhatHasEndedIsNeitherMissingInTheAccountNorOrdered)
{
    const auto find = [this](StrategyMonth month) {
        const COptSymbolList& series = *indexoptions::GetMonth(*indexoptions::GetOptions(), month);
        const double strike = FindNearestStrike(series, indexoptions::GetIndexPrice());
        return GetKey(series.GetOptSymbolInfo(strike, false)->symbol).GetID();
    };
    const CString near = find(StrategyMonth::Near), next = find(StrategyMonth::Next);
    for (const CString& option : {near, next}) {
        // Two lots each really stand in the account, against which the strategies are compared.
        COrder order = MakeOrder(option, Lm_BS::Buy, 2, COrderUtil::GetFitPrice(GetKey(option), Lm_BS::Buy));
        ASSERT_EQ(Send(order).trouble, "");
    }
    const CString account = GetAccount(AccountKind::Futures).tradeID;
    using Units = std::vector<CStrategyHistoryUnit>;
    const Units turnedRound{{near, -1, 90}};
    // Three strategies in four rows: the near put alone, then the near and the next one together,
    // then the near one sold. So row 3 is the third strategy.
    for (const Units& units : {Units{{near, 1, 100}}, Units{{near, 1, 100}, {next, 2, 100}}, turnedRound})
        CStrategyHistory::Get().AddItem({.CreateDate = kNow.date, .units = units, .DealAcc = account});
    Open(Track);
    auto& track = Get<CViewStrategyTrack>();
    const auto getTotals = [&track] { // what his strategies hold
        CString totals;
        for (int row = 0; row < track.GetTotals().GetRowCount(); ++row) {
            const CString held = track.GetTotals().GetCellText(row, CTrackTotalRec::Strategies);
            if (held != "0") totals += held + "/" + track.GetTotals().GetCellText(row, CTrackTotalRec::Open) + " ";
        }
        return totals;
    };
    // Of the near put the strategies hold 1 + 1 - 1 and the account 2, of the next one both hold
    // 2.
    EXPECT_TRUE(Await([&] { return getTotals() == "1/2 2/2 "; })) << getTotals();
    const CString name = track.GetReport().GetCellText(0, CTrackDetailRec::Product);

    const ContractPtr contract = StockMgr()->arrOption.GetFutOptSymbolInfo(near);
    const int lastDay = contract->lastTradingDate;
    LogOut();
    // On the day after its last one the near contract is no longer known to the market.
    house::SetClock({AddDays(lastDay, 1), kNow.millisecond}, 0);
    ASSERT_TRUE(Await([&near] { return !CStaticKey(near).IsKnown(); }));
    LogIn("demo");
    Open(Track);
    // Only the next month is still compared. The near one would otherwise look as if the account
    // had lost it.
    EXPECT_TRUE(Await([&] { return !track.IsQuerying() && getTotals() == "2/2 "; })) << getTotals();
    const auto getGain = [&track](int row) {
        return dynamic_cast<const CTrackDetailRec&>(*track.GetReport().GetRowRecord(row)).CalcStrategyPL();
    };
    EXPECT_TRUE(Await([&] { return getGain(0) && getGain(1) && getGain(3); }));
    CStockKey index;
    index.SetupCopy(kIndexOptions);
    // What the put pays at the end: its strike less the index, cut to whole points. A strike of
    // 20000 and an index of 19950.7 give 50. The contract is still held here, though the market no
    // longer lists it.
    const double worth = contract->strike - std::floor(COrderUtil::GetPrice(index, field::ReferencePrice));
    ASSERT_GT(worth, 0);
    // One lot bought at 100. The sold one in the next line earns what the settlement lies below
    // its 90.
    EXPECT_DOUBLE_EQ(getGain(0).value_or(0), 50 * (worth - 100));
    EXPECT_DOUBLE_EQ(getGain(3).value_or(0), 50 * (90 - worth));
    EXPECT_EQ(track.GetReport().GetCellText(0, CTrackDetailRec::Status), CString(text::TrackSettled));
    EXPECT_EQ(track.GetReport().GetCellText(0, CTrackDetailRec::Product), name);
    // A strategy that has ended only in part adds up both: the settled value for the near leg and
    // the price of now for the next one.
    EXPECT_DOUBLE_EQ(getGain(1).value_or(0), 50 * (worth - 100) + 2 * 50 * (CStockMgr2::GetPriceNow(next) - 100));
    input::Settle();
    input::SavePicture(GetFrame(), "strategies-track-settled");

    const auto click = [&track](int row, int column) {
        input::Click(track.GetReport(), track.GetReport().GetCell(row, column).rect.CenterPoint());
    };
    // What has ended cannot be ordered in either direction. The last case is the mixed strategy,
    // which he would get only in part if it were bought once more.
    for (const auto& [row, column] :
         {std::pair(0, CTrackDetailRec::SameWay), {0, CTrackDetailRec::Reverse}, {1, CTrackDetailRec::SameWay}}) {
        CString told;
        input::During({[&] { click(row, column); }, [&] { told = input::AnswerBox(DialogResult::Ok); }}, [] {});
        EXPECT_TRUE(told.ends_with(CString(text::CheckEnded))) << row << " " << column << " " << told;
        ASSERT_TRUE(track.IsWindowVisible());
    }
    // Turning round the mixed strategy is another matter: only the living leg is left to close, so
    // that one alone becomes an order.
    click(1, CTrackDetailRec::Reverse);
    const OrderArray& legs = Get<CViewStrategyDeal>().GetLegs();
    ASSERT_EQ(legs.size(), 1U);
    EXPECT_EQ(std::tuple(legs[0]->ProdID, legs[0]->BS, legs[0]->Vol), std::tuple(next, Lm_BS::Sell, 2));
}

TEST_F(Strategies, WhatTheMarketHasMovedUnderTheMouseIsClickedOnlyOnceItIsSeen)
{
    const CString option = GetOption();
    ASSERT_GT(CStockMgr2::GetPriceNow(option), 100);
    // The same option bought and sold at 100. While it costs more, the sold one loses and stands
    // first when the gains are sorted upwards.
    for (const int lots : {1, -1})
        CStrategyHistory::Get().AddItem({.CreateDate = 20261228, .units = {{option, lots, 100}}});
    Open(Track);
    auto& track = Get<CViewStrategyTrack>();
    ASSERT_TRUE(Await([&] { return track.CalcTotalPL().has_value() && house::HasToldAll(); }));
    track.GetReport().SetSortOrder(CTrackDetailRec::PL, 1);
    input::Settle();
    // He aims at the sold one, whose row is the first at this moment.
    const ReportCell reverse = track.GetReport().GetCell(0, CTrackDetailRec::Reverse);
    const input::Hurry customer;
    // At 10 the bought one loses 90 points and takes the first row, right under his mouse.
    CMarket::Get().OnQuote(option, {{field::Price, 10}});
    ASSERT_TRUE(Await([&] { return track.GetReport().GetRowRecord(0) != reverse.record.get(); }));
    // The rows have been drawn anew, yet in the time of a hurried customer he cannot have seen it.
    // The click must not count.
    input::Settle();
    input::Click(track.GetReport(), reverse.rect.CenterPoint());
    EXPECT_TRUE(track.IsWindowVisible()) << "else he would be about to order the other one";
}

TEST_F(Strategies, AnAccountThatDoesNotAnswerDoesNotHoldNothing)
{
    CStrategyHistory::Get().AddItem({.CreateDate = 20261228, .units = {{GetOption(), 1, 100}}});
    GetBrokerage().Lose(house::Loss::Everything);
    Open(Track);
    auto& track = Get<CViewStrategyTrack>();
    const auto getOpen = [&track] { return track.GetTotals().GetCellText(0, CTrackTotalRec::Open); };
    EXPECT_TRUE(Await([&] { return !track.IsQuerying(); }));
    // Not "0", which would say that the account was asked and holds nothing.
    EXPECT_EQ(getOpen(), "--");
    GetBrokerage().Lose(house::Loss::None);
    // A query by hand gets the answer once the brokerage is back.
    Press(track, CViewStrategyTrack::kQuery.value);
    EXPECT_TRUE(Await([&] { return !track.IsQuerying(); }));
    EXPECT_NE(getOpen(), "--");
}

// What he has closed counts no more; what the account holds in both directions counts in each.
TEST_F(Strategies, WhatHeFollowsIsHeldAgainstWhatTheAccountHolds)
{
    const CString option = GetOption();
    // Writes each row as followed/held, with sold lots below zero, so a whole case fits into one
    // line.
    const auto sumUp = [&option](const std::vector<int>& followed, const std::vector<int>& open) {
        CStrategyHistoryItem item;
        for (const int volume : followed)
            item.units.push_back({option, volume, 100});
        OrderArray held;
        for (const int volume : open)
            held.push_back(MakeLegOrder(option, volume < 0 ? Lm_BS::Sell : Lm_BS::Buy, std::abs(volume)));
        CString sums;
        for (const TrackTotal& total : SumUp({item}, held)) {
            const CTrackTotalRec row(total);
            sums += row.GetItem(CTrackTotalRec::Strategies)->GetCaption() + "/" +
                    row.GetItem(CTrackTotalRec::Open)->GetCaption() + " ";
        }
        return sums;
    };
    // What is followed in one contract is netted first: 3 + 3 - 2 gives 4.
    EXPECT_EQ(sumUp({3, 3, -2}, {4}), "4/4 ");
    EXPECT_EQ(sumUp({2, -3}, {-1}), "-1/-1 ");
    EXPECT_EQ(sumUp({1, -1}, {}), "0/0 ");
    // The account holds both directions, so both are compared, each in a row of its own. In the
    // line before it held none, and the same two lots cancelled out.
    EXPECT_EQ(sumUp({1, -1}, {1, -1}), "1/1 -1/-1 ");
    // Six were bought and three sold. One of the sold lots stands against the one that the account
    // holds sold, and the other two close bought ones, which leaves 4.
    EXPECT_EQ(sumUp({3, 3, -3}, {4, -1}), "4/4 -1/-1 ") << "two closed, one beside them";
    EXPECT_EQ(sumUp({3, -1}, {1}), "2/1 ");
    // Opposite directions are not set off against each other: the account has a sold lot that
    // nobody follows and lacks the three that are followed.
    EXPECT_EQ(sumUp({3}, {-1}), "0/-1 3/0 ");
}

TEST_F(Strategies, WhatHisAccountDoesNotHoldIsTurnedRoundOnlyIfHeSaysSo)
{
    const CString option = GetOption();
    CStrategyHistory& history = CStrategyHistory::Get();
    history.AddItem({.CreateDate = 20261228, .units = {{option, 2, 100}}});
    // The strategy has two lots and the account gets only one, so turning it round would open a
    // sold position with the second.
    COrder order = MakeOrder(option, Lm_BS::Buy, 1, COrderUtil::GetFitPrice(GetKey(option), Lm_BS::Buy));
    ASSERT_EQ(Send(order).trouble, "");
    const AccInfo other{.kind = AccountKind::Futures, .tradeID = "F901-0000099"};
    DealMgr()->GetTSObject()->AddAccount(other);
    DealMgr()->UpdateAccount(kService);
    Open(Deal);
    Open(Track);
    auto& track = Get<CViewStrategyTrack>();
    const auto turn = [&](DialogResult answer) {
        EXPECT_TRUE(Await([&] { return !track.IsQuerying(); }));
        input::Settle();
        CString asked;
        const CPoint reverse = track.GetReport().GetCell(0, CTrackDetailRec::Reverse).rect.CenterPoint();
        // The rows are renewed between the press and the release of the mouse. The click must
        // still reach the same strategy.
        const auto click = [&] {
            input::Press(track.GetReport(), reverse);
            history.Change(history.GetItems()[0]); // as a fill does at any time
            input::Release(track.GetReport(), reverse);
        };
        input::During({click, [&] { asked = input::AnswerBox(answer); }}, [] {});
        return asked;
    };
    const CString name = MakeLegOrder(option, Lm_BS::Buy, 1)->FormatSymbolString();
    // The question names the contract that would be opened, and a no leaves him where he was.
    EXPECT_EQ(turn(DialogResult::No), Format(text::TrackReverseOpens, name + "\n"));
    EXPECT_TRUE(track.IsWindowVisible());
    ASSERT_TRUE(track.SelectAccount(other.tradeID));
    // Nothing has been learned yet of what the other account holds, which is another question than
    // the one about too few lots.
    EXPECT_EQ(turn(DialogResult::Yes), CString(text::TrackOpenUnknown));
    // He goes on under the account in which he has clicked, not under the one that the deal view
    // showed before.
    EXPECT_EQ(Get<CViewStrategyDeal>().GetSelectedAccounts().at(0).tradeID, other.tradeID);
}

TEST_F(Strategies, WhatHeMayHaveClosedByNowIsTurnedRoundOnlyIfHeSaysSo)
{
    const CString option = GetOption();
    CStrategyHistory::Get().AddItem({.CreateDate = kNow.date, .units = {{option, 1, 100}}});
    COrder bought = MakeOrder(option, Lm_BS::Buy, 1, COrderUtil::GetFitPrice(GetKey(option), Lm_BS::Buy));
    ASSERT_EQ(Send(bought).trouble, "");
    Open(Track);
    auto& track = Get<CViewStrategyTrack>();
    // Gives "turned" when the click has led straight to the orders, else the question he was
    // asked, which is answered with no.
    const auto turn = [&] {
        input::Settle();
        CString asked;
        const CPoint reverse = track.GetReport().GetCell(0, CTrackDetailRec::Reverse).rect.CenterPoint();
        input::During({[&] { input::Click(track.GetReport(), reverse); },
                       [&] {
                           // Without a question the screen has changed already, and there is no
                           // box to answer.
                           if (track.IsWindowVisible()) asked = input::AnswerBox(DialogResult::No);
                       }},
                      [] {});
        const bool hasTurned = !track.IsWindowVisible();
        Open(Track);
        return hasTurned ? CString("turned") : asked;
    };
    // The fill has to be in the list of orders and the positions have to be asked for since,
    // otherwise the view rightly does not know.
    const auto isKnown = [&track](const COrder& last) {
        return Await([&] {
            const SharedOrder order = DealMgr()->GetTradeCenter().FindOrder(last);
            return order && order->MatchVol == 1 && track.IsCurrent();
        });
    };
    ASSERT_TRUE(isKnown(bought));
    EXPECT_EQ(turn(), "turned");

    COrder sold = MakeOrder(option, Lm_BS::Sell, 1, COrderUtil::GetFitPrice(GetKey(option), Lm_BS::Sell));
    sold.Offset = Lm_OFFSET::Automatic;
    // Holds back the answers to queries only. The sale itself gets through, but the view cannot
    // yet learn what is left of the position.
    CSlowAnswers lists(CSlowAnswers::To::Questions);
    ASSERT_EQ(Send(sold).trouble, "");
    // A sale has happened behind the positions that it knows, so it must not go on as if the lot
    // were still there.
    EXPECT_EQ(turn(), CString(text::TrackOpenUnknown));
    lists.Release();
    const CString name = MakeLegOrder(option, Lm_BS::Buy, 1)->FormatSymbolString();
    ASSERT_TRUE(isKnown(sold));
    // Now it is certain that he holds nothing, so the other question comes: turning round would
    // open a position.
    EXPECT_EQ(turn(), Format(text::TrackReverseOpens, name + "\n"));
}

TEST_F(Strategies, WhatHeSeesComparesAndTurnsRoundIsOfOneAccount)
{
    const CString option = GetOption(), first = GetAccount(AccountKind::Futures).tradeID, second = "F901-0000099";
    DealMgr()->GetTSObject()->AddAccount({.kind = AccountKind::Futures, .tradeID = second});
    DealMgr()->UpdateAccount(kService);
    // The lots 1, 2 and 4 tell the three apart in any sum.
    for (const auto& [account, lots] : {std::pair(first, 1), {second, 2}, {CString(), 4}}) // of an earlier version
        CStrategyHistory::Get().AddItem({.CreateDate = kNow.date, .units = {{option, lots, 100}}, .DealAcc = account});
    Open(Track);
    auto& track = Get<CViewStrategyTrack>();
    const auto read = [&track](const CString& account) {
        EXPECT_TRUE(track.SelectAccount(account));
        CString lots;
        for (int row = 0; row < track.GetReport().GetRowCount(); ++row)
            lots += track.GetReport().GetCellText(row, CTrackDetailRec::Lots) + " ";
        return lots + "= " + track.GetTotals().GetCellText(0, CTrackTotalRec::Strategies);
    };
    // The strategy that names no account is shown under both and counts in both: 1 + 4 here and 2
    // + 4 in the next line.
    EXPECT_EQ(read(first), "1 4 = 5");
    EXPECT_EQ(read(second), "2 4 = 6");
    const auto click = [&track](int row, int column) {
        input::Click(track.GetReport(), track.GetReport().GetCell(row, column).rect.CenterPoint());
    };
    // Confirming its dialog under the second account is enough to give the strategy to that one,
    // so it disappears from the first.
    input::During({[&] { click(1, CTrackDetailRec::Edit); }, [] { Answer(DialogResult::Ok); }}, [] {});
    EXPECT_EQ(read(first), "1 = 1");
    EXPECT_EQ(read(second), "2 4 = 6") << "it is of the account for which he has seen and changed it";

    click(0, CTrackDetailRec::SameWay);
    auto& deal = Get<CViewStrategyDeal>();
    // A strategy that he orders once more brings its account along to the deal view.
    EXPECT_EQ(std::pair(deal.GetSelectedAccounts().at(0).tradeID, deal.GetLegs().at(0)->Vol), std::pair(second, 2));
    PriceLegs();
    ASSERT_TRUE(deal.SelectAccount(first));
    Press(deal, CViewStrategyDeal::Track);
    EXPECT_EQ(track.GetSelectedAccounts().at(0).tradeID, first);
    // The leg of two lots was made from a strategy of the second account, but it is followed under
    // the first, which was selected when he pressed Track.
    EXPECT_EQ(read(first), "1 2 = 3");
}

TEST_F(Strategies, LegsAndWhatHeFollowsWaitForTheirOwnCustomer)
{
    CStrategyHistory::Get().AddItem( // of an earlier version: it names no account
        {.CreateDate = 20261228, .units = {{GetOption(), 1, 100}}});
    Open(Sideways);
    Press(GetCard("CRule25"), CStrategyPane::kQuick.value);
    PriceLegs();
    Press(Get<CViewStrategyDeal>(), CViewStrategyDeal::Track);
    // The one without an account and the four legs, each followed by itself.
    EXPECT_EQ(Get<CViewStrategyTrack>().GetReport().GetRecords().GetCount(), 5);
    Open(Deal);
    ASSERT_EQ(Get<CViewStrategyDeal>().GetLegs().size(), 4U);
    // The empty status says that nothing went wrong in reading the list of this customer.
    const auto countAfterLogin = [this](const CString& customer) {
        LogOut();
        LogIn(customer);
        Open(Deal);
        auto& deal = Get<CViewStrategyDeal>();
        EXPECT_EQ(deal.GetDlgItem(CViewStrategyDeal::kStatus.value)->GetWindowText(), "") << customer;
        return deal.GetLegs().size();
    };
    EXPECT_EQ(countAfterLogin("demo"), 4U);
    // Another customer on the same computer sees neither the legs nor the strategies of the first.
    EXPECT_EQ(countAfterLogin("second"), 0U);
    Open(Track);
    EXPECT_EQ(Get<CViewStrategyTrack>().GetReport().GetRecords().GetCount(), 0);
    EXPECT_EQ(countAfterLogin("demo"), 4U);
    // The first customer finds both again unchanged, so the visit of the second has not written
    // over them.
    EXPECT_EQ(CountTracked(), 5U);
}

TEST_F(Strategies, AllStrikesOfAStrategyAreComparedAndTheChosenOnesOrdered)
{
    Open(Bullish);
    input::During({[&] { Press(GetCard("CRule02"), CStrategyPane::kCompare.value); },
                   [] {
                       auto& dialog = dynamic_cast<CStrategyCompareDlg&>(*GetActiveWindow());
                       CRevUvezudAzev& report = dialog.GetReport();
                       // Its figures come also where the market never rests.
                       ASSERT_TRUE(Await([&] {
                           // Tells the dialog by hand that prices have changed, as it would
                           // otherwise wait for the market.
                           SendMessage(dialog.GetSafeHwnd(), WM_RVNOTIFY(RvNotify(RvCode::InfoDataChange)));
                           return Trim(report.GetCellText(report.GetFocusedRow(), 5)) != "";
                       }));
                       EXPECT_GT(report.GetRowCount(), 20);
                       input::SavePicture(dialog, "strategies-compare");
                       // What he has chosen is still that when the market tells its contracts anew.
                       report.SetFocusedRow(3);
                       // Noted by its text and not by its number, since the contracts may come
                       // back in another order.
                       const CString chosen = report.GetCellText(3, 0);
                       SendMessage(dialog.GetSafeHwnd(), WM_SERIESRELOADED());
                       ASSERT_EQ(report.GetSelectedRows().size(), 1U);
                       EXPECT_EQ(report.GetCellText(report.GetSelectedRows()[0], 0), chosen);
                       Press(dialog, static_cast<int>(DialogResult::Ok));
                   }},
                  [] {});
    // The chosen candidate has both legs of the strategy.
    EXPECT_EQ(Get<CViewStrategyDeal>().GetLegs().size(), 2U);
}

TEST_F(Strategies, HeChoosesAStrategyByItsPictureWhereHeOrders)
{
    Open(Deal);
    auto& deal = Get<CViewStrategyDeal>();
    // The steps follow the windows: the press opens the gallery, the click on a picture opens the
    // comparison, and the last step confirms that one.
    input::During({[&] { Press(deal, CViewStrategyDeal::FirstStrategy); },
                   [] {
                       auto& gallery = dynamic_cast<CStrategyGallery&>(*GetActiveWindow());
                       input::Move(gallery, gallery.GetCellRect(5).CenterPoint());
                       input::SavePicture(gallery, "strategies-gallery");
                       input::Click(gallery, gallery.GetCellRect(2).CenterPoint());
                   },
                   [] {
                       const auto& dialog = dynamic_cast<CStrategyCompareDlg&>(*GetActiveWindow());
                       // The title has to name the strategy whose picture was clicked, so that a
                       // shift between pictures and rules is noticed.
                       EXPECT_NE(dialog.GetWindowText().find("买权多头价差"), CString::npos);
                       Answer(DialogResult::Ok);
                   }},
                  [] {});
    EXPECT_EQ(deal.GetLegs().size(), 2U);
}

TEST_F(Strategies, TheChartOfTheIndexShowsEachTrade)
{
    Open(Deal);
    auto& chart = Get<CStrategyKChart>();
    input::During({[&] {
                       input::Click(*chart.GetDlgItem(cmd::ChartPeriodMenu.value), {8, 8});
                   },
                   [] {
                       // The first entry of the menu, which stands for single trades and not for a
                       // length of time.
                       input::PressKey(VK_DOWN);
                       input::PressKey(VK_RETURN);
                   }},
                  [] {});
    EXPECT_EQ(chart.GetAnalysis().GetFrequency(), kTick);
    // The trades of the day are fetched only after the change, so the chart is empty at first.
    EXPECT_TRUE(Await([&] { return chart.GetAnalysis().GetBarCount() > 100; }));
    input::Settle();
    input::SavePicture(chart, "strategies-ticks");
}

TEST_F(Strategies, WhatHeFollowsOutlivesADamagedLineAndASecondLogin)
{
    CStrategyHistory& history = CStrategyHistory::Get();
    const CString folder = GetUserDataFolder() + "/history", path = folder + "/StrategyHistory.xml";
    ASSERT_TRUE(CreateDirectory(folder));
    // Moves the history to a folder of its own, so the files that are damaged below are only those
    // of this test.
    history.Load(folder);
    const CString first =
        history.AddItem({.CreateDate = 20261228, .units = {{"TXO20000A7.TF", 1, 120.5}, {"TXO20100A7.TF", -1, 80}}});
    // The name has signs that mean something in XML, and it has to survive the file as it is.
    history.AddItem({.CreateDate = 20261228, .Profit = 500, .units = {{"a'b&c", 2, 1}}});
    ASSERT_TRUE(history.Save());
    CString written;
    ASSERT_TRUE(ReadFile(path, written));
    // The layout is compared to the letter, with its double spaces and line ends. Whoever changes
    // how it is written has to change it here too.
    EXPECT_NE(DecodeXml(written).find("<V3Strategy Key='" + first +
                                      "' CreateDate='20261228' Profit='0.000' Loss='0.000' >\r\n"
                                      "<Unit ProdID='TXO20000A7.TF' Vol='1'  Price='120.500' Name='台指01买20000' "
                                      "LastDay='20270120' MoneyPerPoint='50' />\r\n"
                                      "<Unit ProdID='TXO20100A7.TF' Vol='-1'  Price='80.000' Name='台指01买20100' "
                                      "LastDay='20270120' MoneyPerPoint='50' />\r\n"
                                      "</V3Strategy>\r\n"),
              CString::npos)
        << written;

    // Cuts the second unit off in the middle of its price, as a write that broke off would.
    ASSERT_TRUE(ReplaceFile(path, Replace(written, "Vol='-1'  Price='80.000' ", "Vol='-1'  Pri")));
    EXPECT_FALSE(history.Load(folder));
    // The first strategy is dropped as a whole, as half of it would show a wrong position. The one
    // behind it is still read.
    ASSERT_EQ(history.GetItems().size(), 1U);
    EXPECT_EQ(history.GetItems()[0].units[0].ProdID, "a'b&c");
    EXPECT_EQ(ListFiles(folder + "/*.*").size(), 1U); // the damaged file, under another name

    // What cannot be written is told, and is still there after another customer.
    const std::size_t told = CPopup::GetShown().size();
    {
        const CFullDisk full;
        // With the disk full this one exists in memory only.
        history.AddItem({.CreateDate = 20261228});
        EXPECT_TRUE(Await([told] { return CPopup::GetShown().size() > told; }));
        history.Load(folder + "/other");
        EXPECT_TRUE(history.GetItems().empty());
        history.Load(folder);
        // The one that survived the damage and the one that could not be written, which was kept
        // while another folder was open.
        EXPECT_EQ(history.GetItems().size(), 2U);
    }
    LogOut();
    LogIn("demo");
    EXPECT_FALSE(history.GetItems().empty());
}

TEST_F(Strategies, AWizardLeadsFromAViewOfTheMarketToOrders)
{
    Open(Wizards);
    input::SavePicture(GetFrame(), "strategies-wizards");
    using Quick = dialog::StrategyQuickWizard;
    const auto click = [this](const CString& rule) { input::Click(GetCard(rule), {40, 100}); };
    input::During({[&] { click("CRule34"); },
                   [] {
                       CWnd& wizard = *GetActiveWindow();
                       // Without a view of the market there is no strategy yet that he could
                       // confirm.
                       EXPECT_FALSE(wizard.GetDlgItem(Quick::Ok.value)->IsWindowEnabled());
                       Press(wizard, Quick::Rises.value);
                       // The strategy needs prices from the market, so the button comes to life a
                       // little later.
                       ASSERT_TRUE(Await([&] { return wizard.GetDlgItem(Quick::Ok.value)->IsWindowEnabled(); }));
                       input::SavePicture(wizard, "strategies-quick-wizard");
                       Press(wizard, Quick::Ok.value);
                   }},
                  [] {});
    EXPECT_EQ(Get<CViewStrategyDeal>().GetLegs().size(), 2U);

    Open(Wizards);
    using Sheet = dialog::StrategyWizard;
    input::During({[&] { click("CRule33"); },
                   [] {
                       CWnd& wizard = *GetActiveWindow();
                       input::SavePicture(wizard, "strategies-wizard-1");
                       // The return key leads to the next page and does not close the wizard. That
                       // he can go back shows that he is on the second one.
                       input::PressKey(VK_RETURN);
                       EXPECT_TRUE(wizard.GetDlgItem(Sheet::Back.value)->IsWindowEnabled());
                       input::SavePicture(wizard, "strategies-wizard-2");
                       Press(wizard, Sheet::Next.value);
                       ASSERT_TRUE(Await([&] { return wizard.GetDlgItem(Sheet::Ok.value)->IsWindowEnabled(); }));
                       input::SavePicture(wizard, "strategies-wizard-3");
                       Press(wizard, Sheet::Ok.value);
                   }},
                  [] {});
    // The long way asks for more and ends here in a strategy of more than two legs.
    EXPECT_GT(Get<CViewStrategyDeal>().GetLegs().size(), 2U);
}

TEST_F(Strategies, ALegWhosePriceHasJustComeIsSentOnlyOnceHeCanHaveReadIt)
{
    OrderUnasked();
    Open(Deal);
    auto& deal = Get<CViewStrategyDeal>();
    const CString option = GetOption(false);
    // With the feed silent the leg comes into the list without a price.
    CMarket::Get().OnState(FeedState::NoResponse, {});
    ASSERT_TRUE(deal.SetOrder({MakeLegOrder(option, Lm_BS::Buy, 1)}));
    ASSERT_EQ(deal.GetLegs()[0]->Price, 0);
    // A real click of the mouse, since a press that goes straight to the button would not show
    // whether it came too soon.
    const auto send = [&deal] { input::Click(*deal.GetDlgItem(CViewStrategyDeal::Send), {5, 5}); };
    std::optional<input::Hurry> customer(std::in_place);
    // A sign of life from the feed, behind which the price arrives just before he clicks.
    CMarket::Get().OnClock(kNow.date, kNow.Clock() + 1);
    ASSERT_TRUE(Await([&] { return deal.GetLegs()[0]->Price != 0; }));
    const auto read = [] { EXPECT_TRUE(input::AnswerBox(DialogResult::Ok).ends_with(CString(text::FormPriceIsNew))); };
    input::During({read}, send);
    // From now on he has had the time to read, and the same click at the same price goes through.
    customer.reset();
    send();
    AwaitAnswers();
    // Only the second click has sent something.
    EXPECT_EQ(QueryOrders(AccountKind::Futures).size(), 1U);
}
} // namespace
