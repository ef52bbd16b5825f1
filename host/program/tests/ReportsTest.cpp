/*
 * Follows reports of trades from the message source to the windows that show them, and checks
 * which accounts they are asked for. Source writes down each connection and subscription and keeps
 * the program's receiver, through which a test sends rows back; Verifier answers with the rights a
 * test has set. Reader is a window that registers for the news and turns it into a line of text. A
 * service asks for reports once its accounts are added and its state is set to Ready, so a test
 * has to call MakeReady before it uses the receiver. The last tests read markets, words and view
 * settings from the service's XML.
 */
#include "KYSProxy/KYSProxy.h"
#include "core/File.h"
#include "kyTrade/Order.h"
#include "kyUtil/ServerTime.h"
#include "program/tests/Served.h"
#include "resources/texts/Login.h"
#include "services/TradeSvcConfig.h"
#include "ui/Controls.h"

namespace
{
class Source : public IMessageSource
{
public:
    void Connect(const MsgConnection& connection, IMessageReceiver& to) override
    {
        // Known only after the first Connect, so a test must have a connection before it sends
        // anything.
        receiver = &to;
        // In this record a connection is "+id/secret" and a subscription "+id:key"; a minus marks
        // the end of either.
        asked += Format("+%s/%s ", connection.id, connection.secret);
    }
    void Disconnect(const CString& id) override { asked += "-" + id + " "; }
    void Subscribe(const CString& id, const CString& key) override { asked += "+" + id + ":" + key + " "; }
    void Unsubscribe(const CString& id, const CString& key) override { asked += "-" + id + ":" + key + " "; }

    IMessageReceiver* receiver = nullptr;
    CString asked;
};

class Verifier : public IVerificationService
{
public:
    SalesAuth GetSalesAuth(const NelmCall& call) override
    {
        // Shared with the test, which takes the same lock to set the rights and to read the time.
        const std::scoped_lock guard(gate);
        server = call.server.host + " " + call.server.path;
        time = call.time;
        return rights;
    }
    VerifyResult Verify(const NelmCall&, const NelmParamVerify&) override { return VerifyResult::Accepted; }
    void Register(const NelmCall&, const CString&, bool) override {}

    std::mutex gate;
    SalesAuth rights;
    CString server;
    CTime time;
};

// Writes down the rows of each update, with "*" before those that replace another, and all else by its number.
class Reader : public CWnd
{
public:
    explicit Reader(CKywMgr& services)
    {
        On(WM_MSGNEWS, &Reader::OnRows);
        On(WM_LMNEWS, &Reader::OnTrade);
        On(WM_NELMNEWS, &Reader::OnAnswer);
        Create({});
        services.GetStocks().AddNotifyWnd(GetSafeHwnd());
        services.GetMgrLm().RegisterNotifyWnd(GetSafeHwnd());
    }
    ~Reader() override { DestroyWindow(); }

    CString Take()
    {
        // Lets the news under way arrive first, then empties the record, so each call returns only
        // what is new since the last.
        input::Settle();
        return std::exchange(heard_, {});
    }
    bool AwaitAnswer()
    {
        // Takes the answer away while noticing it, so the next call waits for another one.
        return Await([this] { return std::exchange(isAnswered_, false); });
    }

private:
    void OnRows(MsgKind kind, const CMsgSymbol& symbol)
    {
        if (kind != MsgKind::Row && kind != MsgKind::Rows) {
            heard_ += Format("(%d)", static_cast<int>(kind));
            return;
        }
        // Only the updated part is written, from its first row up to but not including start plus
        // count: start 1 and count 2 give rows 1 and 2.
        for (int row = symbol.GetUpdateStart(); row < symbol.GetUpdateStart() + symbol.GetUpdateCount(); ++row)
            heard_ += (symbol.IsChangedRow(row) ? "*" : "") + symbol.GetRows()[row] + " ";
    }
    void OnTrade(const LmTradeNotify& notify) { heard_ += "[" + notify.account + " " + notify.number + "]"; }
    void OnAnswer(const NelmAnswer&) { isAnswered_ = true; }

    CString heard_;
    bool isAnswered_ = false;
};

// The tests below rest on these values: TE belongs to the market TW, HK has a trade type 8 called
// SH, and keys for the special messages have 4 characters.
constexpr const char* kService = R"(
<TradeService TSID="A" Name="甲" Plugin="tsPellam">
  <TSInitData><StockServer>http://a/</StockServer></TSInitData>
  <SpecialMessages ID="S" KeyLength="4"/>
  <Markets>
    <Market ID="TW" Name="台股" Code="1" SubIDs="TE" Values="1,2,3,4,5"/>
    <Market ID="HK" Name="港股" Code="7"><SubTradeType Code="8" Name="SH"/></Market>
  </Markets>
  <Exchanges><Exchange ID="TE" Name="上柜"/></Exchanges>
  <Reports><Report Kind="1" ID="88" Text="成交"/></Reports>
  <Views><View ID="9000019" V1="3" V2="7 days"/></Views>
</TradeService>)";

class Reports : public Served
{
protected:
    Reports()
    {
        // Written before the restart, as the program has to find the service when it starts.
        ReplaceFile("Config\\A.xml", kService);
        program.Restart();
        LmSetMessageSource(source);
        NelmSetService(verifier);
        // Created last, because the restart has replaced the services that it registers with; this
        // is why reader is optional.
        reader.emplace(*GetServices());
    }
    ~Reports() override
    {
        // The source and the service are set for the whole program and would otherwise still be in
        // place after the test.
        LmSetMessageSource(nullptr);
        NelmSetService(nullptr);
    }

    CMgrLm& Trading() { return GetServices()->GetMgrLm(); }
    CMgrMsg& Messages() { return GetServices()->GetMgrMsg(); }
    static AccInfo Account(const char* id, const char* user, const char* messages)
    {
        return {
            .kind = AccountKind::Securities, .tradeID = id, .userID = user, .password = "pw", .messageID = messages};
    }
    void MakeReady(const std::vector<AccInfo>& accounts)
    {
        ASSERT_TRUE(Trading().InitTSObject(0));
        // The accounts must be there before the state turns to Ready, because that change asks for
        // their reports.
        for (const AccInfo& account : accounts)
            Trading().GetTSObject(0)->AddAccount(account);
        Trading().SetTradeConnState(0, TradeState::Ready);
    }

    const std::shared_ptr<Source> source = std::make_shared<Source>();
    const std::shared_ptr<Verifier> verifier = std::make_shared<Verifier>();
    std::optional<Reader> reader;
};

TEST_F(Reports, ComeForTheAccountsOfAServiceAsLongAsItIsReady)
{
    MakeReady({Account("1", "U", "M"), Account("2", "U", "M"), Account("3", "LONGER", "M"), Account("4", "U", "")});
    // U is filled up to U000 to make the key of 4 characters, while LONGER is too long and gets
    // none. The second account shares U000 with the first and adds only its own key, and the
    // fourth has no message id and asks for nothing.
    EXPECT_EQ(std::exchange(source->asked, {}), "+M/pw +M:1 +S/pw +S:U000 +M:2 +M/pw +M:3 ");
    EXPECT_EQ(KYSGetTSAccounts("A").size(), 4u);
    Trading().SetTradeConnState(0, TradeState::Disconnected);
    // Each key is given up once, although two accounts use U000, and the connections are closed
    // after their keys.
    EXPECT_EQ(source->asked, "-M:1 -M:2 -M:3 -S:U000 -M -S ");
    EXPECT_TRUE(KYSGetTSAccounts("A").empty() && Trading().GetTSObject(0)->GetAccounts().empty());
}

TEST_F(Reports, AreToldOnlyWhenTheyAreSoundAndNew)
{
    MakeReady({Account("1", "U", "M")});
    // Rows are counted from 1. In the third case row 2 changes from 10b to 10c and gets a star,
    // and row 3 is new. The trade notices name the account and the number at the start of the row,
    // once for each number. A first row of 0, below it or far beyond the end is refused, and so is
    // a key that nobody asked for.
    const std::tuple<const char*, int, std::vector<CString>, const char*> cases[] = {
        {"1", 1, {"10a", "10b"}, "10a 10b [1 10]"},
        {"1", 1, {"10a", "10b"}, ""}, // again, after the line was mended
        {"1", 1, {"10a", "10c", "11d"}, "*10c 11d [1 10][1 11]"},
        {"1", 0, {"10x"}, ""},
        {"1", -5, {"10x"}, ""},
        {"1", 2'000'000'000, {"10x"}, ""},
        {"9", 1, {"10x"}, ""},
    };
    for (const auto& [key, first, rows, heard] : cases) {
        source->receiver->OnRows("M", key, first, rows);
        EXPECT_EQ(reader->Take(), heard) << first;
    }
    // The literals are split because a hex escape takes in every hex digit that follows: \x05body
    // would not begin with the byte 5.
    source->receiver->OnDynamicData("3\x06M\x07"
                                    "4\x06"
                                    "1\x05"
                                    "body");
    source->receiver->OnDynamicData("3\x06M\x05"
                                    "4\x06"
                                    "1");
    source->receiver->OnReset("M", "1");
    source->receiver->OnStatus("M", MsgStatus::Reconnected);
    EXPECT_EQ(reader->Take(), "(10)(1)(0)(7)[ ]");
}

TEST_F(Reports, WithoutAServerSayThatTheyHaveNone)
{
    LmSetMessageSource(nullptr);
    Messages().ConnectBus({{.name = "BUS"}});
    // Succeeds without a source, too; the window is told by notifications, as no rows can come.
    EXPECT_TRUE(Messages().AddMsgRef({"BUS", "1"}));
    EXPECT_EQ(reader->Take(), "(7)(0)(7)");
}

TEST_F(Reports, OfOneServiceGoOnWhenAnotherIsClosed)
{
    MakeReady({Account("1", "U", "M")});
    ITSObject other(ITSConfig(ParseXml("<TradeService TSID='B'/>")), Trading().GetTSObject(0)->GetPlugin());
    other.AddAccount(Account("1", "V", "M")); // the same reports
    other.AddAccount(Account("5", "V", "N"));
    Messages().ConnectService(other);
    source->asked.clear();
    // Sent before the service is closed but not yet read by the window, so it has to be dropped on
    // the way.
    source->receiver->OnRows("N", "5", 1, {"10late"});
    Messages().DisconnectService("B");
    // Only N was used by this service alone. M and its key 1 stay, because the first service still
    // needs them.
    EXPECT_EQ(source->asked, "-N:5 -N ");
    source->receiver->OnRows("M", "1", 1, {"10a"});
    EXPECT_EQ(reader->Take(), "(7)10a [1 10]");
}

TEST_F(Reports, OnTheirWayAtTheEndReachNobody)
{
    program.GetLoginData().verification = {.branch = "9A01", .mode = 1};
    program.LogIn();
    MakeReady({Account("1", "U", "M")});
    // Throws away what the preparation has caused, so the last check sees only what came
    // afterwards.
    reader->Take();
    source->receiver->OnRows("M", "1", 1, {"10a"});
    source->receiver->OnStatus("M", MsgStatus::Lost);
    NelmVerify({.account = "1"});
    // Ends the services while a row, a status and an answer are still under way. The source may
    // even call the receiver afterwards, and that must do no harm.
    GetServices()->Term();
    source->receiver->OnRows("M", "1", 2, {"10b"});
    EXPECT_EQ(reader->Take(), "");
}

TEST_F(Reports, AreAskedForByTheServersClockAlsoWhenItLeavesThisComputers)
{
    program.GetLoginData().verification = {.branch = "9A01", .mode = 1, .server = "host/a/b"};
    program.LogIn();
    // Each try sends a clock one second later, from 9:00:00 on, and asks again. The time that the
    // verifier receives must fall into that hour of 24 December 2026, whatever this computer's
    // clock says.
    EXPECT_TRUE(Await([this, clock = 90000]() mutable {
        feed->GetReceiver().OnClock(20261224, clock++);
        NelmGetSalesAuth();
        const std::scoped_lock guard(verifier->gate);
        return FormatServerTime(verifier->time).starts_with("2026122409");
    }));
}

TEST_F(Reports, OfASalesRepresentativeFollowHisList)
{
    CSalesRights& sales = GetServices()->GetStocks().GetSalesRights();
    const auto setRights = [this](SalesAuth rights) {
        const std::scoped_lock guard(verifier->gate);
        verifier->rights = std::move(rights);
    };
    program.GetLoginData().values[{LoginValue::RealTimeKey, ""}] = "key";
    program.GetLoginData().verification = {
        .branch = "9A01", .mode = 1, .tradeList = "123,12345678", .server = "host/a/b", .channels = {{"BUS", 1}}};
    program.LogIn();
    ASSERT_TRUE(reader->AwaitAnswer());
    // The address is divided at its first slash into the host and the path.
    EXPECT_EQ(verifier->server, "host a/b");
    // A short number is filled with zeros to seven digits, so 123 allows 0000123, while one of
    // eight digits is compared as it stands.
    EXPECT_TRUE(sales.IsTradeSymbol("0000123") && sales.IsTradeSymbol("12345678") && !sales.IsTradeSymbol("0000124"));

    // The only channel has the number 1, so a subscription for 2 is refused.
    EXPECT_FALSE(sales.UpdateSalesSubscriptions({"1"}, {}, 2));
    // The key 2 is added and removed in one call and the empty one is skipped, so only key 1 is
    // asked for. The secret is the key from the login.
    EXPECT_TRUE(sales.UpdateSalesSubscriptions({"1", "2", ""}, {"2"}, 1));
    EXPECT_EQ(source->asked, "+BUS/key +BUS:1 ");
    source->receiver->OnRows("BUS", "1", 1, {"10a"});
    EXPECT_EQ(reader->Take(), "(7)10a ") << "the line matters from now on";

    setRights({SalesAuth::Status::NoList});
    // This row makes the program ask for the rights again, and it does not appear among the rows
    // read below.
    source->receiver->OnRows("BUS", "1", 2, {"12ticket"});
    ASSERT_TRUE(reader->AwaitAnswer());
    EXPECT_FALSE(sales.IsTradeSymbol("0000123"));
    LogOut();
    EXPECT_EQ(reader->Take(), "(4)(7)");

    // Without verification data nothing is restricted, and the list of the customer before must
    // not remain in force.
    program.GetLoginData().verification = {};
    program.LogIn();
    EXPECT_TRUE(sales.IsTradeSymbol("0000124")) << "the next customer is not bound by it";
}

using TradingServices = Reports;

TEST_F(TradingServices, ThatCannotBeUsedSayWhyAndDoNoHarm)
{
    const int house = Trading().FindServiceIndex("BRUX"); // whose server this program does not have
    EXPECT_FALSE(Trading().InitTSObject(house));
    EXPECT_EQ(Trading().GetLastErrorText(), CString(text::NoTradingAddress));
    // A service that could not be opened and two indices outside the list behave alike: setting a
    // state has no effect on them.
    for (const int index : {house, -1, 99}) {
        EXPECT_FALSE(Trading().InitTSObject(index));
        Trading().SetTradeConnState(index, TradeState::Ready);
        EXPECT_EQ(Trading().TradeConnState(index), TradeState::Disconnected);
    }
}

TEST_F(TradingServices, KnowTheMarketsAndWordsOfTheirOrders)
{
    const CTradeSvcConfig& config = *Trading().GetTradeSvcConfig("A");
    // TE leads to TW as one of its sub-ids. An exchange that is given outweighs the suffix, as
    // with BRK.B.US and HK, and code 8 finds the trade type SH. A symbol without a suffix finds no
    // market, even when exchange and code would fit.
    const std::tuple<const char*, const char*, int, const char*> cases[] = {
        {"6488.TE", "", 0, "TW"},
        {"BRK.B.US", "HK", 0, "HK"},
        {"600000.XX", "", 8, "SH"},
        {"600000.XX", "", 9, "none"},
        {"2330", "TW", 1, "none"},
    };
    for (const auto& [symbol, exchange, code, market] : cases)
        EXPECT_EQ(config.FindMarketInfo(symbol, exchange, code).value_or(CMarketInfo{"none"}).id, market) << symbol;
    COrder order{.ProdID = "600000.XX", .MarketCode = 8};
    EXPECT_TRUE(config.FindMarketInfo(order, CTradeSvcConfig::WithCode::Yes));
    EXPECT_EQ(order.MarketCode, 8);
    order.MarketCode = 9;
    // Even when no market is found the order is changed: its name becomes the suffix of the symbol
    // and its values become -1.
    EXPECT_FALSE(config.FindMarketInfo(order, CTradeSvcConfig::WithCode::Yes));
    EXPECT_EQ(std::pair(order.MarketName, order.MarketVal[1]), std::pair(CString("XX"), -1));
    // An exchange that is not listed is named by its suffix; in the same way a report without a
    // text is given its number.
    EXPECT_EQ(config.GetExchangeName("6488.TE", "") + config.GetExchangeName("1.XX", ""), "上柜XX");
    EXPECT_EQ(config.GetReportInfo(1, 88).text + config.GetReportInfo(2, 88).text, "成交88");
    EXPECT_EQ(config.GetViewSettingValue(9000019, 1), 3);
    // "7 days" is not a number, so its value is -1 and only the formatted setting returns the
    // text.
    EXPECT_EQ(config.GetViewSettingValue(9000019, 2), -1);
    EXPECT_EQ(config.FormatViewSetting(9000019, 2), "7 days");
    // The id must be compared in full: cut to 16 bits it is 21587, and no view has that number.
    EXPECT_EQ(config.GetViewSettingValue(9000019 & 0xFFFF, 1), -1);
}
} // namespace
