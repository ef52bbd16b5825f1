/*
 * Hands raw messages to the feed's receiver, as a server would send them, and checks what the
 * program makes of them: a text for the alert engine, a notice, a logout or a change of servers.
 * The alert engine defined here writes down what it hears in one string, which the tests read and
 * empty. The fixture logs in with a fixed server time and user, and the dates and addressees in
 * the messages are chosen around these two. Push delivers a message and lets the program finish
 * with it, while a direct call to OnMessage leaves it under way. The last tests use the same
 * fixture for prices and for the orders made from alerts.
 */
#include "KYSProxy/KYSProxy.h"
#include "RvProxy/RvProxy.h"
#include "core/CodePage.h"
#include "frame/MainFrame.h"
#include "program/tests/Served.h"
#include "services/Pushes.h"

namespace
{
using namespace std::string_literals;

class CKyAlertMgr : public IAlertEngine
{
public:
    bool Init(CMgrAlert&, CWnd&) override { return true; }
    void ResetFolder(const CString&, const CString&) override {}
    void OnRvSDataNotify(const RvNotify& notify) override
    {
        // Other notifications are left out, as they would disturb the comparison of the whole
        // string.
        if (notify.code == RvCode::SymbolTick) heard += "alerts ";
    }
    void OnPush(const StrategyPush& message) override { heard += Format("%d:%s ", message.kind, message.text); }
    void OnPush(const SensorPush& item) override { heard += Format("%d:%s ", item.kind, item.text); }

    CString heard;
};
// Constructed before any test runs, so that the program can create this engine by its class;
// GetHeard throws if it finds another one.
const RuntimeClass<CKyAlertMgr> record;

class Pushes : public Served
{
protected:
    Pushes()
    {
        // Must be set before LogIn. Times in the messages are measured against 09:00:00 of this
        // day: 085959 is older than the login, 090001 is newer.
        program.GetLoginData().values[{LoginValue::ServerTime, ""}] = "20300110-090000";
        program.GetLoginData().values[{LoginValue::UserID, ""}] = "AB123";
        GetServices()->GetMgrRv().GetOrders().SetSpread(1);
        program.LogIn(kStock);
    }

    static CString Message(const char* root, int order, const CString& body, const char* target = "<ID Type='1'/>")
    {
        return Format("<%s Type='%d' Lang='CN'><AppID>KYROBRUXAP</AppID>%s%s</%s>", root, order, target, body, root);
    }
    static CString Text(const CString& text, const char* date = "20300110-080000")
    {
        // The sequence number is the code of the first character: "a 休市" gets 97 and "b" gets 98.
        // Tests choose a new first letter for a new message and the same one for a repeat. The
        // text must not be empty. The blanks around it have to be gone when it is shown.
        return Format("<Date>%s</Date><SeqNo>%d</SeqNo><Title>公告</Title><Text> %s </Text>", date, text[0], text);
    }
    void Push(const CString& bytes, MsgEvent kind = MsgEvent::Xml)
    {
        feed->GetReceiver().OnMessage(kind, bytes);
        input::Settle();
    }
    CString& GetHeard() { return dynamic_cast<CKyAlertMgr&>(*GetServices()->GetMgrAlert().GetEngine()).heard; }
};

TEST_F(Pushes, NeverReadBeyondTheirBytes)
{
    // An item is a kind of two digits, 36 characters and then the text. With nothing after the 36
    // characters it is dropped.
    const CString sensor(36, 's');
    // A text is a kind of three digits, a length of four bytes with the lowest first, as many
    // bytes to skip, and then the words up to a zero byte or the end. "002", 2, "xx", "body" gives
    // "2:body ". A length of 3 with two bytes left, or of 0xFFFFFFFF, points beyond the end and
    // the message is dropped. The suffix s is needed, as a plain literal would end at its first
    // zero byte.
    const std::tuple<MsgEvent, CString, const char*> cases[] = {
        {MsgEvent::Text, "002\2\0\0\0xxbody\0rest"s, "2:body "},
        {MsgEvent::Text, "002\0\0\0\0no end"s, "2:no end "},
        {MsgEvent::Text, "003\2\0\0\0xx"s, "3: "},
        {MsgEvent::Text, "002\3\0\0\0xx"s, ""},
        {MsgEvent::Text, "002\xff\xff\xff\xffxx"s, ""},
        {MsgEvent::Text, "002\0\0"s, ""},
        {MsgEvent::Item, "02" + sensor + "item", "2:item "},
        {MsgEvent::Item, "02" + sensor, ""},
        {MsgEvent::Item, "0", ""},
        {MsgEvent::Xml, "<RTMsg2 Type='1'><AppID>KYRO", ""},
        {MsgEvent::Xml, "", ""},
        {MsgEvent{7}, "02" + sensor + "item", ""},
    };
    for (const auto& [kind, bytes, heard] : cases) {
        Push(bytes, kind);
        // Empties the record as well, so each case is judged by its own message.
        EXPECT_EQ(std::exchange(GetHeard(), {}), heard) << bytes;
    }
    EXPECT_EQ(GetState(), ConnectState::DataConnected);
}

TEST_F(Pushes, ATextReachesOnlyThoseWhomItIsForAndOnlyOnce)
{
    // Shown are a first text, one for the user's name in any case ("ab123") and one for a
    // beginning of it ("ab"). Silent are the repeat, the root Msg, a text without a language or
    // for another application, one dated six days before the login, one with an unreadable date,
    // and one for "AB12", since type 2 needs the whole name.
    const std::pair<CString, const char*> cases[] = {
        {Message("RTMsg2", 3, Text("a 休市")), "a 休市"},
        {Message("RTMsg2", 3, Text("a 休市")), ""},
        {Message("Msg", 3, Text("b")), ""},
        {Replace(Message("RTMsg2", 3, Text("c")), " Lang='CN'", ""), ""},
        {Replace(Message("RTMsg2", 3, Text("d")), "KYROBRUXAP", "OTHER"), ""},
        {Message("RTMsg2", 3, Text("e", "20300104-080000")), ""},
        {Message("RTMsg2", 3, Text("f", "soon")), ""},
        {Message("RTMsg2", 3, Text("g"), "<ID Type='2'>ab123</ID>"), "g"},
        {Message("RTMsg2", 3, Text("h"), "<ID Type='2'>AB12</ID>"), ""},
        {Message("RTMsg2", 3, Text("i"), "<ID Type='3'>ab</ID>"), "i"},
        {Message("RTMsg2", 3, Text("j"), "<ID Type='4'>1,AB123</ID>"), ""},
    };
    for (const auto& [message, shown] : cases) {
        Push(message);
        EXPECT_EQ(TakeNotices(), shown) << message;
    }
    // What has been shown is remembered beyond the end of the program, so the first text stays
    // silent after a restart too.
    program.Restart();
    program.LogIn();
    Push(cases[0].first);
    EXPECT_EQ(TakeNotices(), "");
}

TEST_F(Pushes, ALogoutIsObeyedOnceAndOnlyByAnOlderLogin)
{
    const auto order = [](const char* time, const char* text) {
        // Converted to gb2312, so the reason in the notice is only readable if the program decodes
        // it from that code page.
        return ToCodePage(Message("Msg", 1, Format("<FrameTime>%s</FrameTime><Text>%s</Text>", time, text)), "gb2312");
    };
    Push(order("20300110-085959", "too old"));
    // A date without a time of day cannot be compared with the login and is not obeyed.
    Push(order("20300111", "no time"));
    Push(order("20300110-090001", "系统维护"));
    EXPECT_EQ(AwaitNotices(), "系统维护");
    EXPECT_EQ(GetState(), ConnectState::LoggedOut);

    program.LogIn();
    // Still newer than the login's 09:00:00, so it is only ignored because an order with this time
    // was already obeyed.
    Push(order("20300110-090001", "repeated"));
    Push(order("20300110-090002", "newer"));
    EXPECT_EQ(AwaitNotices(), "newer");
}

TEST_F(Pushes, ALogoutThatIsDueOutlastsARenewalOfTheLogin)
{
    CMgrKys& login = GetServices()->GetMgrKys();
    login.EndLoginLater("系统维护", 1);
    // Renewing the login must not cancel the logout that is already due.
    login.DoReLogin();
    EXPECT_EQ(AwaitNotices(), "系统维护");
    EXPECT_EQ(GetState(), ConnectState::LoggedOut);
}

TEST_F(Pushes, WhatWasOnItsWayToOneLoginLeavesTheNextAlone)
{
    CMgrKys& login = GetServices()->GetMgrKys();
    // Not followed by Settle, so the text is still on its way when he logs out.
    feed->GetReceiver().OnMessage(MsgEvent::Xml, Message("RTMsg2", 3, Text("late")));
    // Due long after the test, so this logout is still pending when the next login begins and has
    // to be dropped with the old one.
    login.EndLoginLater("late", 60'000);
    LogOut();
    program.LogIn();
    EXPECT_EQ(TakeNotices(), "");
    login.EndLoginLater("系统维护", 1);
    EXPECT_EQ(AwaitNotices(), "系统维护");
}

TEST_F(Pushes, SendTheProgramToOtherServersOrThroughANewLogin)
{
    const auto move = [](const char* time, const char* group) {
        return Message("Msg", 4, Format("<FrameTime>%s</FrameTime><ServerGroup>%s</ServerGroup>", time, group));
    };
    Push(move("20300110-090001", "2"));
    // Has the same time as the move before it and is ignored. Three messages therefore add only
    // two servers to the list: south for group 2, and north again for the empty group.
    Push(move("20300110-090001", "2"));
    Push(move("20300110-090002", ""));
    EXPECT_EQ(feed->tried, "north:1 south:2 north:1 ");
    Push(Message("Msg", 2, "<FrameTime>20300110-090003</FrameTime>"));
    EXPECT_TRUE(Await([this] { return feed->tried == "north:1 south:2 north:1 north:1 "; }));
    EXPECT_TRUE(Reaches(ConnectState::DataConnected));
}

class Listener : public CWnd
{
public:
    explicit Listener(CString& heard) : heard_(heard)
    {
        On(WM_RVNOTIFY, &Listener::OnNotify);
        Create({});
        GetStockMgr()->AddNotifyWnd(GetSafeHwnd());
    }
    // Destroyed while the object is still whole, because OnNotify writes to heard_.
    ~Listener() override { DestroyWindow(); }

private:
    int OnNotify(const RvNotify& notify)
    {
        if (notify.code == RvCode::SymbolTick) heard_ += "window ";
        return 0;
    }
    CString& heard_;
};

using Alerts = Pushes;

TEST_F(Alerts, HearOfAPriceBeforeAnyWindow)
{
    const Listener window(GetHeard());
    const int list = RvAddQuote(kStock);
    // Subscribing may already have brought a tick, so only what follows the new price counts.
    GetHeard().clear();
    feed->SetQuote(kStock, {{field::Price, 58000}});
    EXPECT_TRUE(Await([this] { return !GetHeard().empty(); }));
    EXPECT_TRUE(GetHeard().starts_with("alerts window ")) << GetHeard();
    RvRemoveQuote(list);
}

TEST_F(Alerts, AskForOrdersWithNoPriceButTheirOwn)
{
    FeedSymbol option = MakeStock("TXO1.TF", "選擇權");
    option.type = kTypeOption;
    option.exchange = kExchTF;
    feed->GetReceiver().OnSymbol(option);
    // An order can only be made for a symbol that is known, and the feed's news of it needs a
    // moment.
    ASSERT_TRUE(Await([] { return !RvGetSymbolInfos("TXO1.TF").empty(); }));
    // Writes the trade type and the price, with -1.0 where the order has none, and "market" for an
    // order at the market price.
    const auto describe = [](const CString& symbol, int field, std::optional<double> value) -> CString {
        const std::optional<AlertOrder> order = MakeAlertOrder(symbol, field, value, OrderSide::Sell);
        if (!order) return "none";
        return Format("%d %.1f%s", order->tradeType, order->price.value_or(-1), order->isAtMarket ? " market" : "");
    };
    EXPECT_EQ(describe(kStock, field::Price, 580.5), "0 580.5");
    // 9000 is a volume, so it must not end up as the price of the order.
    EXPECT_EQ(describe(kStock, field::TotalVolume, 9000), "0 -1.0");
    EXPECT_EQ(describe(kStock, field::Price, std::nullopt), "0 -1.0");
    // Without a price the option is ordered at the market, while the stock above is merely left
    // without one.
    EXPECT_EQ(describe("TXO1.TF", field::Price, std::nullopt), "6 -1.0 market");
    EXPECT_EQ(describe("none.TW", field::Price, 1), "none");
}
} // namespace
