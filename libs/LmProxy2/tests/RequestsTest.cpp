/*
 * Tests how requests to a trading server are written, sent, shared, ended and read. Most tests use
 * the Requests fixture, whose small HTTP server runs within the test program: Open writes a
 * configuration that points to it, the test puts an answer into reply, and the handler notes what
 * was asked. The event mayAnswer is a gate that holds answers back, so that a test can log out,
 * cancel or ask again while a question is on its way. Two tests need no server: one drives the
 * pace of list questions with a clock of its own, the other parses field texts.
 */
#include "LmProxy2/FieldText.h"
#include "LmProxy2/ListLine.h"
#include "LmProxy2/LmProxy.h"
#include "LmProxy2/Orders.h"
#include "LmProxy2/Queries.h"
#include "LmProxy2/Session.h"
#include "core/File.h"
#include "core/HttpServer.h"
#include "core/UrlText.h"
#include "core/testing/TestFolder.h"

#include <deque>

namespace
{
constexpr HWND kWindow{1}; // which there is not

// A server that answers what the test wants, when it wants.
class Requests : public testing::Test
{
protected:
    ~Requests() override
    {
        // A test may end with the gate still closed. It has to open first, as a handler that waits
        // there would hold up the end of its request and of the server.
        mayAnswer.SetEvent();
        LmFini();
    }

    ITSObject& Open(const CString& address)
    {
        ReplaceFile(
            "Config\\A.xml",
            "<TradeService TSID='A' Plugin='tsPellam' Markets='31'><TSInitData><Encrypt>0</Encrypt><StockServer>" +
                address + "</StockServer><HKStockServer>" + address + "</HKStockServer></TSInitData></TradeService>");
        LmInitData("TW");
        // No login is sent for this, so questions counts only what the test itself asks.
        LmpGetTSObject("A")->SetState(TradeState::Ready);
        return *LmpGetTSObject("A");
    }

    // Declared first and so destroyed last: the folder outlasts the server.
    CTestFolder folder;
    // Open from the start and until a test calls ResetEvent; once set again, it lets all waiting
    // handlers pass.
    CEvent mayAnswer{CEvent::Reset::ByHand, true};
    CEvent arrived;
    std::atomic<int> questions = 0;
    CString target, form;
    WebReply reply{.body = "<Result><Data><Row OID='1' StockID='2330' BS='B' Qoriginal='1000'/></Data></Result>"};
    // Declared last, because its handler uses the members above: they exist before the first
    // question and are destroyed after the server.
    CHttpServer server{[this](const WebRequest& request) {
        target = request.target;
        form = request.body;
        ++questions;
        // Set before the wait at the gate, so a test can learn that a question has left while its
        // answer is still held back.
        arrived.SetEvent();
        mayAnswer.Wait();
        return reply;
    }};
};

TEST_F(Requests, OnlyARefusalOfTheServerIsOne)
{
    using enum LmOrderAnswer::Outcome;
    ITSObject& object = Open(server.GetAddress());
    // Unknown is for replies that leave open whether the order stands. Accepted takes a row with
    // an OID and no error code; a row with an OID and Code 7 is refused.
    const std::tuple<int, const char*, LmOrderAnswer::Outcome> cases[] = {
        {200, "<Result><Data><Row OID='1'/></Data></Result>", Accepted},
        {200, "<Result><Error Code='E104' Msg='no'/></Result>", Refused},
        {200, "<Result><Error Code='8200' Msg='no'/></Result>", Refused}, // the code that unreadable replies have
        {200, "<Result><Data><Row OID='1' Code='7' CodeMsg='no'/></Data></Result>", Refused},
        {200, "<Result><Data/></Result>", Unknown},
        {200, "<Result><Data><Row/></Data></Result>", Unknown},
        {200, "<Result><Data><Row OID=", Unknown},
        {200, "<html>Please log in to this network</html>", Unknown},
        {502, "", Unknown},
    };
    for (const auto& [status, body, outcome] : cases) {
        reply = {.status = status, .body = body};
        const RequestPtr request = LmpRequest_Order(object, {}, LmOrderAction::New, {{.TT = Lm_TT::Regular}});
        // The first answer is read without a look at the size, so even the empty reply with status
        // 502 must yield one for the order.
        EXPECT_EQ(LmpResult_Order(request->CallAndWait(kForever), 1)[0].outcome, outcome) << body;
    }
}

TEST_F(Requests, WhatHeOrdersLeavesThoughTheProgramEndsAtOnce)
{
    // The only pointer to the request that the test has is gone after this statement, so the proxy
    // itself must keep the request until it has left.
    LmpRequest_Order(Open(server.GetAddress()), {}, LmOrderAction::New, {{.TT = Lm_TT::Regular}})->Call();
    LmFini();
    // Nothing waits here, so LmFini may return only when the question has reached the server. One
    // also means that it was not sent twice.
    EXPECT_EQ(questions, 1);
}

TEST_F(Requests, TellWhatHasFailedInTheScriptOfTheProgram)
{
    ITSObject& object = Open(server.GetAddress());
    reply = {.status = 500};
    for (const auto& [region, text] : {std::pair("TW", "伺服器回傳錯誤"), std::pair("CN", "伺服器回传错误")}) {
        // Called again while object is in use: the reference from Open has to stay good across a
        // change of region.
        LmInitData(region);
        const ResultPtr result =
            LmpRequest_Order(object, {}, LmOrderAction::New, {{.TT = Lm_TT::Regular}})->CallAndWait(kForever);
        EXPECT_GE(Find(result->GetErrorText(), text), 0) << result->GetErrorText();
    }
}

// As its endpoint reads them, by their places.
TEST_F(Requests, TellEachTermOfAnOrderInItsPlace)
{
    using enum LmOrderAction;
    using enum Lm_TT;
    using Order = LMP_ORDER;
    constexpr auto asIs = [](Order&) {};
    // Each case changes the common order made below and lists the values expected. With 1000
    // shares to the lot, 5000 shares go out as 5 for Regular but as 5000 for a new OddLot or
    // Emerging order. Reducing an Emerging order mixes both: 5, 4 and 1 in lots, then 2000 in
    // shares. A SellFirst sale keeps 0 in the third place and is told by the 7 in the fifteenth.
    const std::tuple<const char*, LmOrderAction, Lm_TT, void (*)(Order&), const char*> cases[] = {
        {"eOrder", New, Regular, asIs, "20261228|0|0|B|2330|5|0|600||||||0||"},
        {"eOrder",
         New,
         Regular,
         [](Order& order) { order.OT = Lm_OT::Margin, order.PT = Lm_PT::LimitUp, order.Cond = Lm_COND::IOC; },
         "20261228|0|5|B|2330|5|1|600||||||3||"},
        {"eOrder",
         New,
         Regular,
         [](Order& order) { order.OT = Lm_OT::SellFirst, order.BS = Lm_BS::Sell; },
         "20261228|0|0|S|2330|5|0|600||||||0|7|"},
        {"eOrder", New, OddLot, asIs, "20261228|13|0|B|2330|5000|0|600||||||0||"},
        {"eOrder",
         New,
         Emerging,
         [](Order& order) { order.broker = "9A00"; },
         "20261228|5|0|B|2330|5000|0|600|||9A00|||0||"},
        {"eModifyOrder", Reduce, Regular, asIs, "1|20261228|0|0|ID|A1|2330|B|5|4|1|0|2|0|600|||0|"},
        {"eModifyOrder", Reprice, OddLot, asIs, "2|20261228|13|0|ID|A1|2330|B|5000|4000|1000|0||0|600|||0|"},
        {"eModifyOrder", Reduce, Emerging, asIs, "1|20261228|5|0|ID|A1|2330|B|5|4|1|0|2000|0|600|||0|"},
        {"eMultiCancelOrder", Cancel, Regular, asIs, "1|A|20261228|0|0|ID|A1|2330|B|0"},
        {"efOrder",
         New,
         Futures,
         [](Order& order) { order.Offset = Lm_OFFSET::DayTrade, order.Cond = Lm_COND::FOK; },
         "20261228|0|2330|B|0|600|5000|3|F||||"},
        {"efOrder",
         New,
         OptionCombination,
         [](Order& order) { order.code2 = "2", order.BS2 = Lm_BS::Sell; },
         "20261228|2|2330|B|0|600|5000|0|R|2|S||"},
        {"efModifyOrder", Reprice, Options, asIs, "2|20261228|ID|A1|5000|1|4000|1000|0|||0|600|R|B|"},
        {"efMultiCancelOrder", Cancel, Futures, asIs, "1|A|20261228|ID|A1||0|0"},
        {"eHKOrder",
         New,
         Overseas,
         [](Order& order) { order.PT = Lm_PT::LongLasting, order.endDate = 20270115, order.currency = "MUT"; },
         "20261228|0|0|B|2330|5000|5|600|MUT|20270115|"},
        {"eHKModifyOrder", Reduce, Overseas, asIs, "1|20261228|0|ID|A1|2330|B|2000|600"},
        {"eHKMultiCancelOrder", Cancel, Overseas, asIs, "1|A|20261228|0|ID|A1|2330|B"},
    };
    ITSObject& object = Open(server.GetAddress());
    LMP_ACCOUNT_INFO account;
    account.tradeID = "A";
    for (const auto& [endpoint, action, type, change, terms] : cases) {
        Order order{.TT = type, .code = "2330", .BS = Lm_BS::Buy, .price = "600", .lot = 1000, .date = 20261228};
        std::tie(order.OID, order.orderNo) = std::pair("ID", "A1");
        // Four different amounts, so that two of them in exchanged places are noticed.
        std::tie(order.volume, order.current, order.matched, order.takenOff) = std::tuple(5000, 4000, 1000, 2000);
        change(order);
        LmpRequest_Order(object, account, action, {order})->CallAndWait(kForever);
        std::vector<CString> values;
        // Only fields whose names begin with p count, in the order sent. Their names are not
        // compared, and empty values are kept, as dropping one would shift all places after it.
        for (const CString& field : Split(form, "&"))
            if (field.starts_with('p')) values.push_back(UrlDecode(field.substr(field.find('=') + 1)));
        EXPECT_EQ(std::pair(target, Join(values, "|")), std::pair(Format("/%s.aspx", endpoint), CString(terms)));
    }
}

TEST_F(Requests, GiveNoListBeforeTheAnswerNorAfterALogoutOrCancel)
{
    ITSObject& object = Open(server.GetAddress());
    const auto make = [&object] { return LmpRequest_QueryAll(object, AccountKind::Securities); };
    const ResultPtr good = make()->CallAndWait(kForever);
    EXPECT_EQ(LmpResult_QueryAll(good)->size(), 1U);
    // A good answer to one query must not be read as the answer to another.
    EXPECT_FALSE(LmpResult_QueryMatch(good));

    mayAnswer.ResetEvent();
    const RequestPtr late = make(), cancelled = make();
    late->Call();
    // The gate is closed, so the time runs out and no result comes back.
    EXPECT_FALSE(cancelled->CallAndWait(1));
    EXPECT_FALSE(LmpResult_QueryAll(late->GetResult()));
    object.SetState(TradeState::Disconnected);
    // By the time the answer comes the state is Ready again, as it was when the question left.
    // Comparing states would therefore not do: the logout in between must be remembered, or one
    // customer would see the list of another.
    object.SetState(TradeState::Ready); // the next customer
    mayAnswer.SetEvent();
    // Gives the outcome of the first call; a new question would get a good answer now that the
    // gate is open.
    EXPECT_EQ(late->CallAndWait(kForever)->code, ITSResult::LoggedOut);
    EXPECT_FALSE(LmpResult_QueryAll(late->GetResult()));
    EXPECT_FALSE(cancelled->GetResult());
}

// A report makes all of them ask. Who asks once the question has left may know of something that its answer lacks.
TEST_F(Requests, WindowsThatWantOneListTogetherShareItsAnswerAndALaterOneGetsTheNext)
{
    ITSObject& object = Open(server.GetAddress());
    const auto ask = [&object](AccountKind market) {
        const RequestPtr request = LmpRequest_QueryAll(object, market);
        request->Call(kWindow);
        return request;
    };
    mayAnswer.ResetEvent();
    const RequestPtr first = ask(AccountKind::Securities), second = ask(AccountKind::Securities);
    // Only after this has a question surely left, so that later comes too late to share it.
    arrived.Wait();
    const RequestPtr later = ask(AccountKind::Securities), other = ask(AccountKind::Futures);
    mayAnswer.SetEvent();
    for (const RequestPtr& request : {first, second, later, other})
        request->GetDone().Wait();
    EXPECT_TRUE(LmpResult_QueryAll(first->GetResult()));
    EXPECT_EQ(first->GetResult(), second->GetResult());
    EXPECT_NE(first->GetResult(), later->GetResult());
    // Four requests make three questions: one for first and second, one for later, and one for the
    // other market.
    EXPECT_EQ(questions, 3);
}

// A server that answers one after the other, each in three seconds, while something is reported all the time. Questions
// that piled up before it would have every list end without an answer.
TEST(ListPace, ASlowServerIsAskedNoMoreThanItCanAnswer)
{
    using namespace std::chrono_literals;
    constexpr auto kAnswer = 3s;
    CListPace pace;
    // Both start at the clock's zero and move only by the loop, so ten minutes pass in 60,000
    // steps without any waiting.
    CListPace::Clock::time_point now, free;
    std::deque<CListPace::Clock::time_point> answers; // of the questions on their way
    const auto end = now + 10min;
    for (; now < end; now += 10ms) {
        if (!answers.empty() && answers.front() <= now) {
            answers.pop_front();
            pace.OnAnswer(now, 100ms);
        }
        if (pace.GetNext() > now) continue;
        // The server starts on a question when it is done with those before: asked at 0 s and 1 s,
        // two questions are answered at 3 s and 6 s.
        free = std::max(free, now) + kAnswer;
        answers.push_back(free);
        pace.OnLeave(now);
        // With three on their way, the last is answered after nine seconds at most.
        ASSERT_LE(answers.size(), 3U);
    }
}

TEST_F(Requests, AnOddLotThatHasGrownWasOrderedAsItIsNow)
{
    reply.body = "<Result><Data><Row OID='1' StockID='2330' TT='1' Qoriginal='300' Qcurrent='500'/></Data></Result>";
    const auto orders = LmpResult_QueryAll(
        LmpRequest_QueryAll(Open(server.GetAddress()), AccountKind::Securities)->CallAndWait(kForever));
    ASSERT_EQ(orders->size(), 1U);
    // The volume is the current 500, not the original 300, and nothing counts as cancelled; 300 -
    // 500 would give -200.
    EXPECT_EQ(std::tuple(orders->front().TT, orders->front().Vol, orders->front().CancelVol),
              std::tuple(Lm_TT::OddLotAfterHours, 500, 0));
}

// The evening and the night belong to the trading day after them: here to a Monday.
TEST_F(Requests, FillsOfFuturesComeNewestFirstWithTheNightBeforeTheirDay)
{
    reply.body = "<Result><Data>";
    for (const char* const time : {"200000", "100000", "020000"})
        reply.body += Format("<Row TDate='20261228' MatchTime='%s' CommID='FITX' BS='B' Qty='1'/>", time);
    reply.body += "</Data></Result>";
    const auto fills = LmpResult_QueryMatch(
        LmpRequest_QueryMatch(Open(server.GetAddress()), AccountKind::Futures)->CallAndWait(kForever));
    std::vector<CString> times;
    for (const LMP_QUERYMATCH_RECORD& fill : fills)
        times.push_back(fill.Time.Format("%m/%d %H:%M"));
    // All three rows carry Monday the 28th. 20:00 belongs to Friday the 25th and 02:00 to Saturday
    // the 26th, so sorting by the time of day alone would wrongly put 20:00 first.
    EXPECT_EQ(times, (std::vector<CString>{"12/28 10:00", "12/26 02:00", "12/25 20:00"}));
}

// A login names servers for its user alone: they may refuse whoever else trades, or be gone when the next one comes.
TEST_F(Requests, GoToTheServersOfTheLoginOnlyWhileItsUserTrades)
{
    reply.body = "<Result><Data Code='0'><Servers Stock='http://127.0.0.1:1/'/></Data></Result>";
    ITSObject& object = Open(server.GetAddress());
    const auto isAnswered = [&object] {
        return LmpRequest_QueryAll(object, AccountKind::Securities)->CallAndWait(kForever)->IsGood();
    };
    // The second round shows that a logout drops the servers of the customer before; otherwise his
    // dead address would still be asked.
    for (int customer = 0; customer < 2; ++customer) {
        object.SetState(TradeState::Disconnected);
        const auto login = LmpResult_Login(LmpRequest_Login(object, {})->CallAndWait(kForever));
        ASSERT_TRUE(login);
        // The login's answer alone redirects nothing; that takes LmpUseServers.
        EXPECT_TRUE(isAnswered());
        LmpUseServers(object, login->servers);
        EXPECT_FALSE(isAnswered());
    }
}

TEST_F(Requests, GoThroughTheCustomersProxy)
{
    LmSetProxy(server.GetAddress());
    LmpRequest_QueryAll(Open("http://brokerage.invalid/"), AccountKind::Securities)->CallAndWait(kForever);
    // The name under .invalid never resolves, so only a proxy can be reached. It gets the whole
    // address as target instead of the path alone.
    EXPECT_EQ(target, "http://brokerage.invalid/eQueryAll.aspx");
}

TEST(FieldTexts, KeepWhatIsWellFormed)
{
    const auto text = [](const char* printable) {
        return Replace(Replace(Replace(printable, "^", "\x05"), ";", "\x07"), "=", "\x06");
    };
    using Fields = std::optional<FieldNumberMap>;
    // In the first case the value is trimmed, the first of two entries for 1 wins, entries with no
    // or two equals signs are dropped, and the key x counts as 0. Without a ^, or with nothing
    // before it, neither part is read; a second ^ costs only the body.
    const std::tuple<const char*, Fields, Fields> cases[] = {
        {"1= A ;1=B;2;3=C=D;x=E^5=F", FieldNumberMap{{0, "E"}, {1, "A"}}, FieldNumberMap{{5, "F"}}},
        {"^1=A", {}, {}},
        {"1=A", {}, {}},
        {"1=A^", FieldNumberMap{{1, "A"}}, {}},
        {"1=A^2=B^3=C", FieldNumberMap{{1, "A"}}, {}},
    };
    for (const auto& [printable, head, body] : cases) {
        EXPECT_EQ(ParseFieldHead(text(printable)), head) << printable;
        EXPECT_EQ(ParseFieldBody(text(printable)), body) << printable;
    }
}
} // namespace
