// Orders on their whole way: gate, proxy, plug-in, house brokerage, and back.
#include "LmProxy2/LmProxy.h"
#include "LmProxy2/Orders.h"
#include "LmProxy2/ReportLines.h"
#include "LmProxy2/Session.h"
#include "RvProxy/RvProxy.h"
#include "core/Thread.h"
#include "core/testing/FullDisk.h"
#include "exchange/MarketPrices.h"
#include "kyTrade/OrderFields.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/TradeCenter.h"
#include "program/Customer.h"
#include "program/FrameMgr.h"
#include "program/TradingWnd.h"
#include "resources/commands/Notices.h"
#include "resources/texts/Deal.h"
#include "resources/texts/DealTerms.h"
#include "resources/texts/Reports.h"
#include "testing/Steps.h"
#include "trade/TradeNotices.h"
#include "trade/notices/UnreadReports.h"
#include "trade/testing/SlowAnswers.h"
#include "trade/testing/TestTrader.h"
#include "ui/OpenDialogs.h"
#include "ui/Popup.h"

namespace
{
using enum AUTH_OPTION;
using enum Lm_BS;
constexpr AccountKind kStocks = AccountKind::Securities;

// A window that records the notices of the trade layer. It keeps only what arrives after it was
// registered, so a test makes it before the step whose notice it waits for.
class CListener : public CWnd
{
public:
    CListener()
    {
        On(WM_LMNEWS, &CListener::OnTradeNotify);
        On(WM_REQUESTDONE, &CListener::OnRequestDone);
        On(WM_DEALSCHANGED, &CListener::OnDealsChanged);
        // The window has to exist before its handle can be registered, and the handlers stand
        // before either, so that no early notice goes unheard.
        Create({});
        StockMgr()->AddNotifyWnd(GetSafeHwnd());
    }
    // The window goes while the handlers and the vectors they write to are still alive. The base
    // class's destructor would run only after these are gone.
    ~CListener() override { DestroyWindow(); }

    // The whole record is searched, so a notice that came before this call counts too. To tell two
    // steps apart a test needs a new listener for each.
    bool HasHeard(const std::function<bool(const LmTradeNotify&)>& isIt) const
    {
        return Await([&] { return std::ranges::any_of(heard_, isIt); });
    }
    std::vector<int> cookies;
    // Starts as a function that does nothing, since WM_DEALSCHANGED may arrive before a test sets
    // its own, and calling an empty std::function throws.
    std::function<void()> onDeals = [] {};

private:
    void OnTradeNotify(const LmTradeNotify& notify) { heard_.push_back(notify); }
    void OnRequestDone(int cookie) { cookies.push_back(cookie); }
    void OnDealsChanged() { onDeals(); }
    std::vector<LmTradeNotify> heard_;
};

// Joins the test trader, who sends, queries and logs in, with helpers that ask the brokerage's own
// market and holdings, so that results are checked against a second source.
class Road : public testing::Test, public CTestTrader
{
protected:
    static ITSObject& GetObject() { return *DealMgr()->GetTSObject(); }

    // Picks from the first month by position, counted from the middle strike: of 11 strikes, 0
    // takes index 5 and 1 takes index 6. strikesUp has to stay within the list.
    static CString GetOption(int strikesUp = 0)
    {
        // The lookup gives null until the option list has come, and the next line dereferences it.
        EXPECT_TRUE(Await([] { return StockMgr()->arrOption.LookupFromTargetID("TXO00.TF") != nullptr; }));
        const COptSymbolList month = StockMgr()->arrOption.LookupFromTargetID("TXO00.TF")->months[0];
        const std::vector<double> strikes = month.GetStrikes();
        return month.GetOptSymbolInfo(strikes[strikes.size() / 2 + strikesUp], true)->symbol;
    }

    // Their titles.
    static std::vector<CString> ListReports()
    {
        std::vector<CString> titles;
        for (const CPopup* const popup : CPopup::GetShown())
            for (const PopupItem& item : popup->GetItems())
                if (item.id == cmd::OpenOrderReport.value) titles.push_back(item.text);
        return titles;
    }

    // Sends an order whose request never reaches the brokerage, and runs atBox while the box about
    // it is open. What atBox does to the box decides whether the report counts as read.
    void LoseAnswer(const std::function<void()>& atBox)
    {
        const auto lose = [this] {
            const auto order = std::make_shared<COrder>(MakeOrder("2317.TW", Buy, 1000));
            GetBrokerage().Lose(house::Loss::Request);
            // With goesOn the call returns before the answer is known, so the wait for answers
            // below is what keeps the loss within this function.
            const SendWay way{.owner = &GetFrame(), .confirm = SendWay::Confirm::Never, .goesOn = true};
            DealMgr()->SendOrder({order}, New, way);
            AwaitAnswers();
            input::Settle();
        };
        input::During({atBox}, lose);
    }
    static void EndBox() { GetOpenDialogs().back()->EndDialog(DialogResult::Cancel); } // as the end of his login does

    // Shares or contracts, at the brokerage's best price.
    int GetOffered(const CString& symbol)
    {
        using enum house::Venue;
        // Every symbol that ends in neither .TF nor .HK is taken for a Taiwanese one.
        const house::Venue venue = symbol.ends_with(".TF") ? Futures : symbol.ends_with(".HK") ? HongKong : Taiwan;
        const auto quotation =
            house::MarketPrices(GetMarket()).GetQuotation({venue, RvGetTradeID(symbol), kNow.date}, kNow);
        // No quotation and no sellers both give 0, which FindThinSymbol passes over.
        return quotation && !quotation->asks.empty() ? quotation->asks[0].volume : 0;
    }

    // One of which he can afford to buy more than is offered at the best price.
    CString FindThinSymbol(int exchange, int type)
    {
        // Both limits keep the test's order affordable: it buys everything at the best price and a
        // few lots more, so that part of it stays open.
        constexpr int kFewLots = 15;
        constexpr double kLittleMoney = 1e6;
        for (const BaseAttr& symbol : RvGetExchSymbols(exchange)) {
            // Hong Kong has a subtype of its own for ordinary stocks; for the other exchanges
            // kSubStock is the one wanted.
            if (symbol.type != type || symbol.subType != (exchange == kExchHK ? kSubHongKongStock : kSubStock))
                continue;
            const int offered = GetOffered(symbol.id);
            // With a lot of 1000 the limit is 15000 shares: 15000 offered still passes, 16000 does
            // not. A symbol without an offer could not give a partial fill.
            if (offered == 0 || offered > kFewLots * COrderUtil::GetLotSize(symbol.id)) continue;
            // 15000 shares at 50 cost 750000 and pass; at 100 they cost 1500000 and do not. The
            // first symbol that fits is taken.
            if (COrderUtil::GetFitPrice(GetKey(symbol.id), Buy) * offered < kLittleMoney) return symbol.id;
        }
        // An empty symbol means that the market has none thin enough; the tests go on with
        // whatever is returned.
        return {};
    }

    // Asks the server anew at each call, so that two calls around a fill show its effect.
    int GetHeld(const COrder& order) const
    {
        const AccountKind market = GetAccountKind(order.TT);
        const ResultPtr result = Ask(LmpRequest_QueryHolding(GetObject(), market), market);
        int held = 0;
        if (market == AccountKind::Futures) {
            // Futures count net: 3 bought and 1 sold give 2, and a short position gives a negative
            // number.
            for (const LMP_TFX_QUERYOI_REC& position : LmpResult_TFXQueryOI(result))
                if (position.StockID == order.ProdID) held += position.BS == Buy ? position.Qty : -position.Qty;
        } else {
            // Stocks are the sum of whole lots and odd lots held for cash; other kinds of holding
            // are not counted.
            for (const LMP_HOLDING_RECORD& holding : LmpResult_QueryHolding(result))
                if (holding.StockID == order.ProdID) held += holding.Cash.today + holding.OddLot.today;
        }
        return held;
    }
};

// One order goes through its whole life in each market. With 5000 offered and a lot of 1000 it
// starts at 8000, is cut to 7000, fills 5000 at the best price, and has its last 2000 cancelled.
TEST_F(Road, InEachMarketAnOrderIsPlacedChangedPartlyFilledAndCancelled)
{
    const CListener listener;
    for (const CString& symbol : {FindThinSymbol(kExchTW, kTypeStock),
                                  FindThinSymbol(kExchTW, kTypeEmergingStock),
                                  FindThinSymbol(kExchTF, kTypeFuture),
                                  FindThinSymbol(kExchTF, kTypeOption),
                                  FindThinSymbol(kExchHK, kTypeOtherStock)}) {
        SCOPED_TRACE(symbol);
        const CStockKey& key = GetKey(symbol);
        const int unit = COrderUtil::GetLotSize(symbol);
        const int offered = GetOffered(symbol);
        // Three lots above the offer: one for the change of volume, two that remain open after the
        // fill. No price is given, and the order has to rest unfilled at first.
        COrder sent = MakeOrder(symbol, Buy, offered + 3 * unit);
        const AccountKind market = GetAccountKind(sent.TT);
        ASSERT_EQ(Send(sent).trouble, "");
        COrder order = QueryOrder(sent);
        // He may hold some of the symbol already, so the end is compared with this and not with
        // zero.
        const int before = GetHeld(order);
        EXPECT_EQ(std::tuple(order.ProdID, order.TT, order.BS, order.Vol, order.Price, order.MatchVol, order.IsWorking),
                  std::tuple(key.GetReadID(), sent.TT, Buy, sent.Vol, sent.Price, 0, true));

        // ChangeVol is the amount to take off, not the new volume, as the cancelled volume shows
        // below.
        order.ChangeVol = unit;
        ASSERT_EQ(Send(order, ChangeVolume).trouble, "");
        order = QueryOrder(sent);
        EXPECT_EQ(order.CancelVol, unit);

        // Moving the resting order to the best selling price is what makes it trade. The price is
        // kept, because order is read anew before the comparison.
        const double ask = order.Price = COrderUtil::GetFitPrice(key, Buy);
        ASSERT_EQ(Send(order, ChangePrice).trouble, "");
        // The report must carry the fill and also be recognised as concerning a single order of
        // this market and account, so that a list need refresh only that one.
        EXPECT_TRUE(listener.HasHeard([&](const LmTradeNotify& notify) {
            return notify.OID == sent.OID && notify.hasFill && notify.symbol == order.ProdID &&
                   MatchOrderCondition(notify, shows::Orders, kService, market, sent.DealAcc) == TradeRefresh::OneOrder;
        }));
        order = QueryOrder(sent);
        // Only the offer at the best price is taken: of 8000 less the 1000 cut, 5000 fill and 2000
        // stay open.
        EXPECT_EQ(std::tuple(order.Price, order.MatchVol, order.MatchAvgPrice, order.GetOpenVol()),
                  std::tuple(ask, offered, ask, 2 * unit));

        ASSERT_EQ(Send(order, Cancel).trouble, "");
        order = QueryOrder(sent);
        // The cancelled volume adds up over both steps: one lot from the change and two from the
        // cancellation. An order ended this way is neither working nor failed.
        EXPECT_EQ(std::tuple(order.MatchVol, order.CancelVol, order.IsWorking, order.IsFailed, order.ActionFlag),
                  std::tuple(offered, 3 * unit, false, false, 0U));
        const auto fills = LmpResult_QueryMatch(Ask(LmpRequest_QueryMatch(GetObject(), market), market));
        // Exactly one fill must be there, which also makes it sound to dereference what find
        // returns on the next line.
        ASSERT_EQ(std::ranges::count(*fills, order.ProdID, &LMP_QUERYMATCH_RECORD::StockID), 1);
        const LMP_QUERYMATCH_RECORD& fill = *std::ranges::find(*fills, order.ProdID, &LMP_QUERYMATCH_RECORD::StockID);
        EXPECT_EQ(std::tuple(fill.OID, fill.BS, fill.Vol, fill.Price, fill.Time),
                  std::tuple(sent.OID, Buy, offered, ask, CTime(2026, 12, 28, 10)));
        EXPECT_EQ(GetHeld(order), before + offered);
    }
}

// Each order departs from a plain one in a few terms. They go out together, and each is then read
// back from the server and compared with what was sent.
TEST_F(Road, EveryTermArrivesAsItWasSent)
{
    // Takes the order by value, so the shared stock, sale and future stay as they were for the
    // next entry.
    const auto with = [](COrder order, const auto& change) {
        change(order);
        return std::make_shared<COrder>(order);
    };
    // Turns an order into one of two legs: its own symbol is sold, second is bought, and price is
    // that of the pair, which may be negative, as the spread at -500 shows.
    const auto combine = [](const CString& second, Lm_TT type, double price) {
        return [=](COrder& order) {
            order.DealType = GetDealType(order.TT = type);
            order.ProdID2 = second;
            order.BS1 = Sell;
            order.BS2 = Buy;
            order.Price = price;
            order.Cond = Lm_COND::IOC;
        };
    };
    const COrder stock = MakeOrder("2317.TW", Buy, 2000), sale = MakeOrder("2317.TW", Sell, 1000);
    const COrder future = MakeOrder(GetKey("FIMTXN*1.TF").GetReadID(), Sell, 2);
    const OrderArray orders{
        with(stock, [](COrder& order) { order.OT = Lm_OT::Margin; }),
        with(sale, [](COrder& order) { order.OT = Lm_OT::Short; }),
        with(sale, [](COrder& order) { order.OT = Lm_OT::SellFirst; }),
        with(stock, [](COrder& order) { order.Cond = Lm_COND::FOK; }),
        with(stock, [](COrder& order) { order.PT = Lm_PT::LimitDown; }),
        with(stock, [](COrder& order) { order.TT = Lm_TT::OddLot, order.Vol = 37; }),
        with(future, [](COrder& order) { order.Offset = Lm_OFFSET::DayTrade; }),
        with(future, [](COrder& order) { order.PT = Lm_PT::Market, order.Cond = Lm_COND::IOC; }),
        with(future, combine(GetKey("FIMTXN*2.TF").GetReadID(), Lm_TT::FuturesSpread, -500)),
        with(MakeOrder(GetOption(1), Sell, 1), combine(GetOption(), Lm_TT::OptionCombination, 1)),
        with(MakeOrder("00005.HK", Buy, COrderUtil::GetLotSize("00005.HK")),
             [](COrder& order) {
                 order.PT = Lm_PT::LongLasting;
                 order.GTDEndDate = 20270115;
                 order.SettleCurrency = kAnyCurrency;
             }),
    };
    const SendResult result = DealMgr()->SendOrder(orders, New, {.confirm = SendWay::Confirm::Never});
    ASSERT_EQ(result.trouble, "");
    EXPECT_EQ(result.accepted, std::ssize(orders));
    for (const auto& sent : orders) {
        const COrder order = QueryOrder(*sent);
        // Both orders pass through the same formatters, so a term that was lost or altered on the
        // way shows as a difference in the text a customer reads.
        const auto describe = [](const COrder& one) {
            return CTradeFormatUtil::FormatSideString(one) + one.ProdID + one.ProdID2 + std::to_string(one.Vol) +
                   CTradeFormatUtil::FormatTypeString(one) + CTradeFormatUtil::FormatPriceString(one);
        };
        EXPECT_EQ(describe(order), describe(*sent));
        // An order sent without a condition comes back as ROD; every other condition has to return
        // unchanged.
        EXPECT_EQ(order.Cond, sent->Cond == Lm_COND::None ? Lm_COND::ROD : sent->Cond) << describe(order);
        EXPECT_EQ(std::pair(order.GTDEndDate, order.SettleCurrency), std::pair(sent->GTDEndDate, sent->SettleCurrency));
    }
    EXPECT_TRUE(Await([] { return CountUnread() == 0; })) << "the rows name each as its answer does";
}

// A stop that the market touches is sent by another thread, and may not wait until a page is stored.
TEST_F(Road, AnOrderLeavesWhileTheWindowsThreadWaitsForTheDisk)
{
    // Send runs beside the window's thread, so it must not need that thread for its answer. The
    // result is looked at only once RunBeside has returned.
    COrder order = MakeOrder("2317.TW", Buy, 1000);
    SendResult result;
    RunBeside([&] { result = Send(order); });
    EXPECT_EQ(result.accepted, 1) << result.trouble;
}

// The second order is refused with E105 while the first is accepted, so the batch reports both a
// count of one and a trouble.
TEST_F(Road, OneRefusalOfTheServerLeavesTheOthersStanding)
{
    const OrderArray orders{std::make_shared<COrder>(MakeOrder("2317.TW", Buy, 1000)),
                            std::make_shared<COrder>(MakeOrder("2317.TW", Sell, 400'000))};
    const SendResult result = DealMgr()->SendOrder(orders, New, {.confirm = SendWay::Confirm::Never});
    EXPECT_EQ(result.accepted, 1);
    EXPECT_NE(result.trouble.find("E105"), CString::npos) << result.trouble;
    // SendOrder works on the shared orders themselves, so the outcome of each can be read here
    // from its own flags.
    EXPECT_FALSE(orders[0]->ReportFlags & orderreport::Failure);
    EXPECT_TRUE(orders[1]->ReportFlags & orderreport::Failure);
    EXPECT_TRUE(QueryOrder(*orders[0]).IsWorking);
}

// Whether the request or the reply was lost, the sender sees the same: nothing accepted, one
// unknown. Only the brokerage differs, with no order standing in the first case and one in the
// second.
TEST_F(Road, ALostAnswerIsNeitherFailureNorSuccessAndNothingIsSentAgain)
{
    // The case that leaves nothing standing comes first, so the count in the second is that of its
    // own order.
    for (const auto& [loss, standing] : {std::pair(house::Loss::Request, 0U), {house::Loss::Reply, 1U}}) {
        const CListener listener;
        COrder order = MakeOrder("2317.TW", Buy, 1000);
        GetBrokerage().Lose(loss);
        const SendResult result = Send(order);
        EXPECT_EQ(std::pair(result.accepted, result.unknown), std::pair(0, 1));
        EXPECT_TRUE(result.trouble.starts_with(CString(text::OrderStateUnknown)));
        EXPECT_TRUE(order.StateWord & orderstate::Unknown);
        EXPECT_FALSE(order.ReportFlags & orderreport::Failure);
        // Since the answer cannot tell what stands, the lists have to be asked for again.
        EXPECT_TRUE(
            listener.HasHeard([](const LmTradeNotify& notify) { return notify.kind == LmTradeNotify::Kind::Lists; }));

        // The mark in StateWord is what holds the order back. It has to outlast a logout and a new
        // login, or a second try could place the order twice.
        EXPECT_TRUE(Send(order).trouble.ends_with(CString(text::CheckSentBefore)));
        LogOut();
        EXPECT_FALSE(Send(order));
        LogIn("demo");
        EXPECT_FALSE(Send(order));
        EXPECT_TRUE(order.StateWord & orderstate::Unknown);
        // After three more tries the count is still that of the first sending, so none of them
        // reached the server.
        EXPECT_EQ(QueryOrders(kStocks).size(), standing);
    }
}

// The steps build a race: a list is asked for and its answer held back, then an order loses its
// reply, and only then does the old list arrive. It must not pass for a current one.
TEST_F(Road, AListThatWasAskedForBeforeAnAnswerWasLostDoesNotTellWhatStands)
{
    CListener listener;
    CTradeCenter& deals = DealMgr()->GetTradeCenter();
    const AccInfo account = GetAccount(kStocks);
    deals.AddNotifyWnd(listener.GetSafeHwnd());
    // The center's first list has to be in, so that the question held back below is the one this
    // test causes.
    ASSERT_TRUE(Await([&] { return deals.HasQueryData(account); }));
    CSlowAnswers lists(CSlowAnswers::To::Questions);
    // The notice makes the center ask for its list. The order may go out only once that answer is
    // waiting, or the list would not be older than the order.
    LmpPostNotify({LmTradeNotify::Kind::Lists, kService, kStocks, account.tradeID});
    ASSERT_TRUE(Await([&] { return lists.IsAnyWaiting(); }));

    COrder order = MakeOrder("2317.TW", Buy, 1000);
    GetBrokerage().Lose(house::Loss::Reply);
    ASSERT_EQ(Send(order).unknown, 1);
    EXPECT_TRUE(deals.IsOutdated(account));
    bool isListed = false;
    // Runs at each change of the center. As long as the order is not listed, the account must
    // still count as outdated, so the old list may arrive but not clear the mark.
    listener.onDeals = [&] {
        isListed = !deals.GetOrders("2317.TW").empty();
        EXPECT_TRUE(isListed || deals.IsOutdated(account));
    };
    lists.Release();
    EXPECT_TRUE(Await([&] { return isListed; }));
    EXPECT_FALSE(deals.IsOutdated(account));
}

TEST_F(Road, AnOrderThatEndsAfterItWasGivenUpHasTheListsAskedAgain)
{
    const CListener listener;
    // The answer may come before the cancellation does. Then the request has a result and the try
    // is repeated, until one was given up in time.
    for (bool wasInTime = false; !wasInTime;) {
        const RequestPtr request =
            LmpRequest_Order(GetObject(), GetAccount(kStocks), LmOrderAction::New, {{.TT = Lm_TT::Regular}});
        request->Call();
        request->Cancel();
        wasInTime = !request->GetResult();
    }
    EXPECT_TRUE(listener.HasHeard([this](const LmTradeNotify& notify) {
        return notify.kind == LmTradeNotify::Kind::Lists && notify.account == GetAccount(kStocks).tradeID;
    }));
}

TEST_F(Road, AnOrderThatFindsNoServerIsNotSentAndMayBeTriedAgain)
{
    COrder order = MakeOrder("2317.TW", Buy, 1000);
    // Points the plug-in at a port where nothing listens, sends, and then connects it to the
    // brokerage again, so that the lines after each call find a working server.
    const auto sendNowhere = [&](AUTH_OPTION option) {
        GetObject().GetPlugin().SetServers("http://127.0.0.1:1/", "http://127.0.0.1:1/", "", "");
        const SendResult result = Send(order, option);
        EXPECT_FALSE(result);
        EXPECT_TRUE(result.trouble.ends_with(CString(text::TradeServerSilent))) << result.trouble;
        EXPECT_TRUE(GetObject().GetPlugin().Init(GetBrokerage().Start()));
        return result.trouble;
    };
    EXPECT_TRUE(sendNowhere(New).starts_with(CString(text::OrderNotSent)));
    // The same object is accepted now: a request that found no server leaves no mark of having
    // been sent, unlike one whose answer was lost.
    EXPECT_EQ(Send(order).accepted, 1);
    // It is still there.
    EXPECT_TRUE(sendNowhere(Replace).starts_with(Format(text::ChangeNotSent, CString(text::DeleteOrder))));

    // When it goes after its reply, the list is not taken for empty, and the order stands when it is back.
    GetBrokerage().Lose(house::Loss::Everything);
    // A query without an answer must give a false result and not an empty list, which would read
    // as if he had no orders.
    EXPECT_FALSE(LmpResult_QueryAll(Ask(LmpRequest_QueryAll(GetObject(), kStocks), kStocks)));
    GetBrokerage().Lose(house::Loss::None);
    const auto orders = LmpResult_QueryAll(Ask(LmpRequest_QueryAll(GetObject(), kStocks), kStocks));
    const auto found = std::ranges::find(orders, order.OrderNo, &LMP_QUERYORDER_RECORD::OrderNo);
    // Ends the test before found is dereferenced, should the order be missing.
    ASSERT_NE(found, orders.end());
    EXPECT_TRUE(found->IsWorking);
}

TEST_F(Road, NothingGoesOutWithACertificateThatHasEnded)
{
    LogOut();
    LogIn("certended");
    COrder order = MakeOrder("2317.TW", Buy, 1000);
    const SendResult result = Send(order);
    EXPECT_FALSE(result);
    EXPECT_NE(result.trouble.find("无法签章"), CString::npos) << result.trouble;
    // The signature fails before anything leaves, so the order must not count as sent, and the
    // server's list confirms it.
    EXPECT_FALSE(order.StateWord & orderstate::Sent);
    EXPECT_TRUE(QueryOrders(kStocks).empty());
}

// An order under way still gets its answer when he logs out, whereas the data of a query is
// dropped, though its window is told that the request is over.
TEST_F(Road, AfterALogoutQueriesBringNothingAndOrdersStillTheirAnswer)
{
    CListener listener;
    COrder order = MakeOrder("2317.TW", Buy, 1000);
    SendResult result;
    // The logout happens while Send is waiting, and the order must come back accepted all the
    // same.
    input::During({[this] { LogOut(); }}, [&] { result = Send(order); });
    EXPECT_EQ(result.accepted, 1);
    COrder late = order;
    // Clears what the first sending left in the copy, so that the refusal is for the missing login
    // alone.
    late.ResetNewOrderResData();
    EXPECT_TRUE(Send(late).trouble.ends_with(CString(text::CheckNotLoggedIn)));

    LogIn("demo");
    const RequestPtr query = LmpRequest_QueryAll(GetObject(), kStocks),
                     dropped = LmpRequest_QueryAll(GetObject(), kStocks);
    query->SetAccountInfo(GetAccount(kStocks));
    // Cancelled before it is called, this request must refuse to start and send no message. The
    // cookies 1 and 2 tell the two apart.
    dropped->Cancel();
    EXPECT_FALSE(dropped->Call(listener.GetSafeHwnd(), 1));
    query->Call(listener.GetSafeHwnd(), 2);
    LogOut();
    ASSERT_TRUE(Await([&] { return !listener.cookies.empty(); }));
    // Exactly one message, from the query that was really under way when he logged out.
    EXPECT_EQ(listener.cookies, std::vector{2});
}

// A replacement cancels the old order and places a new one, so it may go out only if what the
// customer saw open is still what is open.
TEST_F(Road, AReplacementGoesOutOnlyForWhatHeSawOpen)
{
    COrder sent = MakeOrder("2317.TW", Buy, 3000);
    Send(sent);
    COrder order = QueryOrder(sent);
    order.Price = GetRestingPrice("2317.TW", Buy);
    ASSERT_EQ(Send(order, Replace).trouble, "");
    // Sent still names the old order, while order has taken on the new one, so each query finds
    // its own.
    EXPECT_FALSE(QueryOrder(sent).IsWorking);
    EXPECT_EQ(QueryOrder(order).GetOpenVol(), 3000);

    // His list is from before a fill.
    const CStockKey& key = GetKey(FindThinSymbol(kExchTW, kTypeStock));
    // At the best price all that is offered fills at once and 1000 stay open, but large still says
    // that nothing has filled.
    COrder large = MakeOrder(key.GetID(), Buy, GetOffered(key.GetID()) + 1000, COrderUtil::GetFitPrice(key, Buy));
    ASSERT_EQ(Send(large).trouble, "");
    EXPECT_TRUE(Send(large, Replace).trouble.ends_with(CString(text::OrderNotReplaced)));
    // The first order, its replacement and the large one. A fourth would mean that the volume
    // already filled had been bought again.
    EXPECT_EQ(QueryOrders(kStocks).size(), 3U);

    // When the server refuses the new one, he learns that the old one is gone.
    order = QueryOrder(order);
    // A price that the server refuses. By then the old order is cancelled, so he is left with
    // neither and has to be told.
    order.Price = 1;
    EXPECT_TRUE(Send(order, Replace).trouble.ends_with(CString(text::OrderOldOneCancelled)));
}

// Without reports nothing else tells his lists what the server knows of the order by now.
TEST_F(Road, AChangeThatFailsForAnOldListHasItAskedAgain)
{
    const auto isList = [](const LmTradeNotify& notify) { return notify.kind == LmTradeNotify::Kind::Lists; };
    GetBrokerage().BreakReports(600'000);
    // The client has to notice first that reports have stopped; until then it may count on them in
    // place of asking for lists.
    ASSERT_TRUE(Await([] { return !LmHearsReports(GetObject().GetConfig().GetID()); }));
    const CStockKey& key = GetKey(FindThinSymbol(kExchTW, kTypeStock));
    COrder order = MakeOrder(key.GetID(), Buy, GetOffered(key.GetID()) + 1000, COrderUtil::GetFitPrice(key, Buy));
    {
        // The inner block ends this listener, so the notice caused by the accepted order cannot
        // satisfy the checks of the failed changes.
        const CListener listener;
        ASSERT_EQ(Send(order).trouble, "");
        ASSERT_TRUE(listener.HasHeard(isList));
    }
    // The order is deliberately not read again: it still shows the state before its fill, so both
    // changes start from an old picture.
    for (const auto& [option, reason] : {std::pair(Replace, CString(text::OrderNotReplaced)), {Cancel, "(E005)"}}) {
        const CListener listener;
        const CString trouble = Send(order, option).trouble;
        EXPECT_TRUE(trouble.ends_with(reason)) << trouble;
        EXPECT_TRUE(listener.HasHeard(isList)) << trouble;
    }
}

TEST_F(Road, WhoseCancellationGotNoAnswerLearnsThatNothingHasReplacedIt)
{
    COrder order = MakeOrder("2317.TW", Buy, 1000);
    Send(order);
    // Kept before the price type changes below, because the message has to describe the order as
    // it stands and not as he wished it.
    const CString asItStands = CTradeFormatUtil::FormatOrderString(order);
    CTradeCenter& center = DealMgr()->GetTradeCenter();
    center.AddNotifyWnd(GetFrame().GetSafeHwnd());
    // The order handed to Send will already carry the new terms, so its old wording has to be
    // found in the center, which must know it by then.
    ASSERT_TRUE(Await([&] { return center.FindOrder(order) != nullptr; }));
    GetBrokerage().Lose(house::Loss::Reply);
    order.PT = Lm_PT::LimitDown;
    const CString trouble = Send(order, Replace).trouble;
    EXPECT_TRUE(trouble.ends_with(CString(text::ChangeNotReplaced)));
    EXPECT_GE(Find(trouble, asItStands), 0) << trouble;
    // Still a single order: with the cancellation in doubt, the new one was not sent.
    EXPECT_EQ(QueryOrders(kStocks).size(), 1U);
}

TEST_F(Road, WhoLeavesWhileAnOrderHasNoAnswerReadsSoFirst)
{
    const auto order = std::make_shared<COrder>(MakeOrder("2317.TW", Buy, 1000));
    CString losses;
    // Called by SendOrder as the order leaves, when there is no answer yet. That is the moment at
    // which leaving the program would have to warn of one unanswered order.
    const auto look = [&losses] {
        losses = DescribeLosses();
        return CString();
    };
    const SendResult result = DealMgr()->SendOrder({order}, New, {.confirm = SendWay::Confirm::Never, .onLeave = look});
    EXPECT_EQ(result.accepted, 1);
    EXPECT_EQ(losses, Format(text::LeavesUnanswered, 1));
    EXPECT_EQ(DescribeLosses(), "");
}

// By the time onLeave runs, the report must already be stored. Otherwise a crash between the
// keeper's forgetting and the answer would lose all trace of the order.
TEST_F(Road, WhatLeavesIsOnTheDiskBeforeItsKeeperForgetsIt)
{
    const std::pair<const char*, std::vector<CString>> kCases[] = {{"", {}}, {"His list has changed", {"委托失败"}}};
    for (const auto& [fault, told] : kCases) {
        std::size_t stored = 0;
        // Counts at the very moment of leaving. The text it returns stands for the keeper's
        // objection, and with one the order is reported as failed.
        const auto forget = [&stored, fault] {
            stored = CountUnread();
            return CString(fault);
        };
        const auto order = std::make_shared<COrder>(MakeOrder("2317.TW", Buy, 1000));
        DealMgr()->SendOrder({order}, New, {.confirm = SendWay::Confirm::Never, .onLeave = forget});
        // One is stored in both cases, whatever the keeper says afterwards.
        EXPECT_EQ(stored, 1U) << fault;
        EXPECT_EQ(ListReports(), told);
        // After the accepted order nothing stays unread; after the failed one its report does.
        // That is why the failing case comes last: its leftover would spoil the other count.
        EXPECT_TRUE(Await([&told] { return CountUnread() == told.size(); })) << "its row has told him";
    }
}

// Each case sends something, ends the program while the answer is held back, and then logs in two
// customers in turn. Only the one who sent it may see the report.
TEST_F(Road, WhatHadNoAnswerAtTheProgramsEndIsToldToItsOwnerAloneAfterTheNextLogin)
{
    const std::function<void()> crash = [this] { Crash(); }, close = [this] {
        GetProgram().Restart();
        GetProgram().LogIn("2330.TW");
    };
    const CString cancellation = Format(text::ChangeStateUnknown, CString(text::DeleteOrder));
    const std::tuple<const char*, AUTH_OPTION, const char*, std::function<void()>, CString> kCases[] = {
        {"an order, after a crash", New, "", crash, text::OrderStateUnknown},
        {"an order, after he has closed the program", New, "", close, text::OrderStateUnknown},
        {"a cancellation", Cancel, "", crash, cancellation},
        {"an order of a list that he may not open", New, "X_0_1", crash, text::OrderStateUnknown},
    };
    for (const auto& [what, option, list, end, told] : kCases) {
        SCOPED_TRACE(what);
        COrder order = MakeOrder("2317.TW", Buy, 1000);
        // A cancellation needs an order that stands, so one is placed first. For a new order the
        // condition is already true and nothing is sent here.
        EXPECT_TRUE(option == New || Send(order).accepted == 1);
        order.BucketKey = list;
        const SendWay way{.owner = &GetFrame(), .confirm = SendWay::Confirm::Never, .goesOn = true};
        // Made only after the order above has its answer, which would otherwise be held back too.
        CSlowAnswers answers;
        DealMgr()->SendOrder({std::make_shared<COrder>(order)}, option, way);
        // The program may end only once the request is really at the server, or it would not be
        // one without an answer.
        EXPECT_TRUE(Await([&answers] { return answers.IsAnyWaiting(); }));
        // Declared after answers, so it is destroyed first and never outlives what it releases.
        const CWorkerThread server = answers.ReleaseAtEnd();
        end();
        // The stranger comes first: if the report were shown to him or used up by his login, the
        // check for its owner would find it out.
        for (const char* const user : {"second", "demo"}) {
            LogIn(user);
            DealMgr()->UpdateAccount(kService);
            input::Settle();
            const bool isOwner = user == std::string_view("demo");
            EXPECT_EQ(ListReports(), isOwner ? std::vector{told} : std::vector<CString>()) << user;
            if (!isOwner) LogOut();
        }
        // Reports still open would be counted in the next case, so each one is closed and its
        // disappearance awaited.
        for (CPopup* const popup : CPopup::GetShown())
            popup->Close();
        EXPECT_TRUE(Await([] { return ListReports().empty(); }));
    }
}

TEST_F(Road, WhoHasNotClosedTheBoxOfALostAnswerIsToldAgain)
{
    std::size_t unread = 0;
    // Counts while the box is still open, then confirms it: one report is unread until he presses
    // OK, and none after.
    const auto read = [&unread] {
        unread = CountUnread();
        input::AnswerBox(DialogResult::Ok);
    };
    LoseAnswer(read);
    EXPECT_EQ(unread, 1U);
    EXPECT_EQ(CountUnread(), 0U);

    // A box that is ended for him, not by him, proves nothing about his having read it, so the
    // report must come up again.
    LoseAnswer(EndBox);
    EXPECT_EQ(ListReports(), std::vector<CString>{text::OrderStateUnknown});
}

TEST_F(Road, WhatSomebodyHasNotReadHereIsToldInTheProgramThatHeLogsInTo)
{
    const std::pair<const char*, std::function<void()>> kWaysAway[] = {{"a crash", [this] { Crash(); }},
                                                                       {"a logout", [this] { LogOut(); }}};
    // The login, the update of the account and the settling belong together: only then have the
    // reports due to this customer had time to appear.
    const auto comes = [this](const char* customer) {
        LogIn(customer);
        DealMgr()->UpdateAccount(kService);
        input::Settle();
    };
    for (const auto& [way, leave] : kWaysAway) {
        SCOPED_TRACE(way);
        comes("demo");
        LoseAnswer(EndBox);
        EXPECT_EQ(ListReports().size(), 1U);
        leave();
        comes("second");
        EXPECT_TRUE(ListReports().empty());
        // Plays the other program, in which the same customer has logged in. It takes the one
        // report that was left, and from then on the report is its to tell.
        CUnreadReports there;
        EXPECT_EQ(there.TakeLeft([](const COrder&) { return true; }).size(), 1U);
        LogOut();
        comes("demo");
        EXPECT_TRUE(ListReports().empty()) << "he is told there";
        // Stores an empty set, so that nothing is left over for the second way of leaving.
        there.Store({});
        LogOut();
    }
}

TEST_F(Road, WhatAFullDiskDoesNotKeepForHisReturnTheProgramDoes)
{
    LoseAnswer(EndBox);
    {
        // While the disk is full the report cannot be stored as the customers change, yet it must
        // vanish from the screen. Only memory can keep it until there is room again.
        const CFullDisk full;
        SendMessage(GetFrameMgr()->GetSafeHwnd(), WM_ANOTHERCUSTOMER());
        input::Settle();
        EXPECT_TRUE(ListReports().empty());
    }
    DealMgr()->UpdateAccount(kService);
    EXPECT_EQ(ListReports().size(), 1U);
    // Once there is room, the report is both shown and stored.
    EXPECT_EQ(CountUnread(), 1U);
}

TEST_F(Road, AWorkerSendsThroughTheSameGate)
{
    COrder order = MakeOrder("2317.TW", Buy, 1000), empty = MakeOrder("2317.TW", Buy, 0);
    std::vector<int> accepted;
    // Braces are evaluated from left to right, so the good order is sent before the one with
    // volume 0, which the gate has to refuse on this thread as well.
    const CWorkerThread worker([&](const CEvent&) { accepted = {Send(order).accepted, Send(empty).accepted}; });
    // The vector is read only after the worker has ended, so it needs no lock.
    ASSERT_TRUE(Await([&] { return !worker.IsRunning(); }));
    EXPECT_EQ(accepted, (std::vector{1, 0}));
}

TEST_F(Road, TheCentersAskAgainForWhatASilentServerHasNotTold)
{
    COrder order = MakeOrder("2317.TW", Buy, 1000);
    Send(order);
    // Set before the center gets its window, so that its first questions go unanswered.
    GetBrokerage().Lose(house::Loss::Everything);
    const CListener listener;
    CTradeCenter& deals = DealMgr()->GetTradeCenter();
    deals.AddNotifyWnd(listener.GetSafeHwnd());
    input::Settle();
    GetBrokerage().Lose(house::Loss::None);
    // Stands for the regular refresh: the center must use it to ask again for what it never got.
    SendMessage(StockMgr()->GetSafeHwnd(), WM_REFRESHQUERY(HWND(), AccountKind::Any));
    EXPECT_TRUE(Await([&] { return deals.GetOrders().size() == 1; }));
}

// Queries that count how often they ask and how often they fail, for the stock accounts alone.
class CCountedQueries : public CAccountQueries
{
public:
    ~CCountedQueries() override { DestroyWindow(); }
    // Mutable because MakeRequest is const and yet has to count.
    mutable int asked = 0;
    int failed = 0;

private:
    RequestPtr MakeRequest(ITSObject& object, AccountKind market) const override
    {
        // Without a request for the other markets, asked is the number of questions about stocks.
        if (market != kStocks) return nullptr;
        ++asked;
        return LmpRequest_QueryAll(object, market);
    }
    // Anything that cannot be read as a list of orders counts as a failure, a missing result
    // included.
    void TakeResult(const AccInfo&, const ResultPtr& result) override { failed += !LmpResult_QueryAll(result); }
    void Forget() override {}
};

TEST_F(Road, AQueryThatFailsIsAskedOnceMore)
{
    const CListener listener;
    CCountedQueries queries;
    ASSERT_TRUE(queries.Init(GetFrame(), CAccountQueries::Asked::AtEachLogin));
    GetBrokerage().Lose(house::Loss::Everything);
    queries.AddNotifyWnd(listener.GetSafeHwnd());
    // Read straight after the window was added, before an answer can be handled, so it holds the
    // first round alone. With two such accounts, four failures are expected in the end.
    const int accounts = queries.asked;
    EXPECT_TRUE(Await([&] { return queries.failed == 2 * accounts; }));
    // Gives a third round the chance to start, which the unchanged count then rules out.
    input::Settle();
    EXPECT_EQ(queries.asked, 2 * accounts);
    GetBrokerage().Lose(house::Loss::None);
}

TEST_F(Road, TheCentersFollowReportsAndForgetAtTheLogout)
{
    const CListener listener;
    CTradeCenter& deals = DealMgr()->GetTradeCenter();
    CServiceCenter& holdings = DealMgr()->GetServiceCenter();
    deals.AddNotifyWnd(listener.GetSafeHwnd());
    holdings.AddNotifyWnd(listener.GetSafeHwnd());
    const AccInfo account = GetAccount(kStocks);
    // At the best selling price the order fills at once, so both the fills and the holdings have
    // something to follow.
    COrder order = MakeOrder("2317.TW", Buy, 1000, COrderUtil::GetFitPrice(GetKey("2317.TW"), Buy));
    Send(order);
    EXPECT_TRUE(Await([&] {
        const SharedOrders known = deals.GetOrders("2317.TW");
        return !known.empty() && ListFills(*known[0]).size() == 1;
    }));
    // Until the holdings are known an empty record takes their place, so the condition is simply
    // not met yet and the wait goes on.
    EXPECT_TRUE(Await(
        [&] { return holdings.GetQueryData(account, "2317.TW").value_or(LMP_HOLDING_RECORD()).Cash.bought == 1000; }));
    LogOut();
    // Checked without waiting: both centers must have forgotten by the time the logout returns.
    EXPECT_TRUE(deals.GetOrders().empty());
    EXPECT_FALSE(holdings.GetQueryData(account, "2317.TW"));
}

// Its futures orders were asked for among the stocks.
TEST_F(Road, AnAccountForAllMarketsIsAskedForEach)
{
    AccInfo account = GetAccount(AccountKind::Futures);
    // Account and certificate are copies, taken before the accounts are reset. Both get the same
    // new kind, because a certificate is looked up by kind and trade ID.
    CAInfo certificate = GetObject().GetCAInfo(account.kind, account.tradeID).value();
    account.kind = certificate.kind = AccountKind::Any;
    GetObject().ResetAccounts();
    GetObject().AddAccount(account);
    GetObject().AddCAInfo(certificate);

    const CListener listener;
    CTradeCenter& deals = DealMgr()->GetTradeCenter();
    deals.AddNotifyWnd(listener.GetSafeHwnd());
    COrder order = MakeOrder("FIMTXN*1.TF", Buy, 1);
    // One account now serves all markets, so a futures order must find it, and the center must ask
    // for its futures orders too.
    EXPECT_EQ(Send(order).accepted, 1);
    EXPECT_TRUE(Await([&] { return deals.GetOrders().size() == 1; }));
}

TEST_F(Road, TheRequestsOfASessionAreUnderstood)
{
    const auto dates = LmpResult_TDate(Ask(LmpRequest_TDate(GetObject(), kStocks), kStocks));
    ASSERT_FALSE(dates.value().dates.empty());
    EXPECT_EQ(std::tuple(dates->serverTime, dates->dates[0].date, dates->dates[0].state),
              std::tuple(CTime(2026, 12, 28, 10), kNow.date, int{LmTradingDate::Trading}));

    // Built and signed by hand: the account is set first, then the certificate for that same
    // account signs.
    const RequestPtr check = LmpRequest_CASignCheck(GetObject(), "签章");
    check->SetAccountInfo(GetAccount(kStocks));
    ASSERT_TRUE(check->Sign(GetObject().GetCAInfo(kStocks, GetAccount(kStocks).tradeID).value()));
    EXPECT_EQ(LmpResult_CASignCheck(Ask(check, kStocks)).value().code, 0);

    const auto change =
        LmpRequest_ChangePwd(GetObject(), {.userID = "demo", .oldPassword = "demo", .newPassword = "other123"});
    EXPECT_EQ(LmpResult_ChangePwd(change->CallAndWait(kForever)).value().code, 0);
    LogOut();
    // The password has just been changed, so the old one must fail, either without a result or
    // with a code other than 0, and leave the session disconnected.
    const auto login =
        LmpResult_Login(LmpRequest_Login(GetObject(), {.account = "demo", .password = "demo"})->CallAndWait(kForever));
    EXPECT_TRUE(!login || login->code != 0);
    EXPECT_EQ(GetObject().GetState(), TradeState::Disconnected);
}
} // namespace
