#include "LmProxy2/FieldText.h"
#include "LmProxy2/LmProxy.h"
#include "LmProxy2/Orders.h"
#include "LmProxy2/Queries.h"
#include "LmProxy2/Session.h"
#include "core/File.h"
#include "core/HttpServer.h"
#include "core/testing/TestFolder.h"

namespace
{
// A server that answers what the test wants, when it wants.
class Requests : public testing::Test
{
protected:
    ~Requests() override
    {
        mayAnswer.SetEvent();
        LmFini();
    }

    ITSObject& Open(const CString& address)
    {
        ReplaceFile(
            "Config\\A.xml",
            "<TradeService TSID='A' Plugin='tsPellam' Markets='31'><TSInitData><Encrypt>0</Encrypt><StockServer>" +
                address + "</StockServer></TSInitData></TradeService>");
        LmInitData("TW");
        LmpGetTSObject("A")->SetState(TradeState::Ready);
        return *LmpGetTSObject("A");
    }

    CTestFolder folder;
    CEvent mayAnswer{CEvent::Reset::ByHand, true};
    CString target;
    WebReply reply{.body = "<Result><Data><Row OID='1' StockID='2330' BS='B' Qoriginal='1000'/></Data></Result>"};
    CHttpServer server{[this](const WebRequest& request) {
        target = request.target;
        mayAnswer.Wait();
        return reply;
    }};
};

TEST_F(Requests, OnlyARefusalOfTheServerIsOne)
{
    using enum LmOrderAnswer::Outcome;
    ITSObject& object = Open(server.GetAddress());
    const std::tuple<int, const char*, LmOrderAnswer::Outcome> cases[] = {
        {200, "<Result><Data><Row OID='1'/></Data></Result>", Accepted},
        {200, "<Result><Error Code='E104' Msg='no'/></Result>", Refused},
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
        EXPECT_EQ(LmpResult_Order(request->CallAndWait(kForever), 1)[0].outcome, outcome) << body;
    }
}

TEST_F(Requests, GiveNoListBeforeTheAnswerNorAfterALogoutOrCancel)
{
    ITSObject& object = Open(server.GetAddress());
    const auto make = [&object] { return LmpRequest_QueryAll(object, AccountKind::Securities); };
    const ResultPtr good = make()->CallAndWait(kForever);
    EXPECT_EQ(LmpResult_QueryAll(good).value().size(), 1U);
    EXPECT_FALSE(LmpResult_QueryMatch(good));

    mayAnswer.ResetEvent();
    const RequestPtr late = make(), cancelled = make();
    late->Call();
    EXPECT_FALSE(cancelled->CallAndWait(1));
    EXPECT_FALSE(LmpResult_QueryAll(late->GetResult()));
    object.SetState(TradeState::Disconnected);
    object.SetState(TradeState::Ready); // the next customer
    mayAnswer.SetEvent();
    EXPECT_EQ(late->CallAndWait(kForever)->code, ITSResult::LoggedOut);
    EXPECT_FALSE(LmpResult_QueryAll(late->GetResult()));
    EXPECT_FALSE(cancelled->GetResult());
}

TEST_F(Requests, AnOddLotThatHasGrownWasOrderedAsItIsNow)
{
    reply.body = "<Result><Data><Row OID='1' StockID='2330' TT='1' Qoriginal='300' Qcurrent='500'/></Data></Result>";
    const auto orders = LmpResult_QueryAll(
        LmpRequest_QueryAll(Open(server.GetAddress()), AccountKind::Securities)->CallAndWait(kForever));
    ASSERT_EQ(orders.value().size(), 1U);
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
    for (const LMP_QUERYMATCH_RECORD& fill : fills.value())
        times.push_back(fill.Time.Format("%m/%d %H:%M"));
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
    for (int customer = 0; customer < 2; ++customer) {
        object.SetState(TradeState::Disconnected);
        const auto login = LmpResult_Login(LmpRequest_Login(object, {})->CallAndWait(kForever));
        ASSERT_TRUE(login);
        EXPECT_TRUE(isAnswered());
        LmpUseServers(object, login->servers);
        EXPECT_FALSE(isAnswered());
    }
}

TEST_F(Requests, GoThroughTheCustomersProxy)
{
    LmSetProxy(server.GetAddress());
    LmpRequest_QueryAll(Open("http://brokerage.invalid/"), AccountKind::Securities)->CallAndWait(kForever);
    EXPECT_EQ(target, "http://brokerage.invalid/eQueryAll.aspx");
}

TEST(FieldTexts, KeepWhatIsWellFormed)
{
    const auto text = [](const char* printable) {
        return Replace(Replace(Replace(printable, "^", "\x05"), ";", "\x07"), "=", "\x06");
    };
    using Fields = std::optional<FieldNumberMap>;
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
