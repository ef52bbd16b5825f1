// Who may do what: logins, passwords, signatures, and who gets which reports.
#include "Client.h"

#include "LmProxy2/MessageSource.h"
#include "brokerage/LocalBrokerage.h"
#include "core/Certificate.h"
#include "core/CodePage.h"
#include "core/File.h"
#include "core/Http.h"
#include "core/Thread.h"
#include "exchange/Market.h"

namespace
{
// Buys one lot at 570, below the 581 that sellers ask, so an accepted order stays open and no
// trade disturbs the test.
constexpr const char* kOrder = ",0,0,B,2330,1,0,570";

class Session : public CustomerTest
{
};

TEST_F(Session, EachCustomerHasHisCourse)
{
    // Login and order are judged apart: a lost or ended certificate lets its owner in but not
    // trade, and "newpassword" may log in but not order before he changes his password (E011).
    const struct {
        const char* id;
        const char* login; // its error
        const char* order;
    } kCases[] = {{"9a010000002", "", ""}, // by his account
                  {"nobody", "E000", "E000"},
                  {"sales", "E012", "E010"},
                  {"nocert", "-9100", "E010"},
                  {"certlost", "", "E010"},
                  {"certended", "", "E010"},
                  {"certending", "", ""},
                  {"unsigned", "", ""},
                  {"newpassword", "", "E011"},
                  {"poor", "", "E104"}};
    for (const auto& [id, error, order] : kCases) {
        EXPECT_EQ(LogIn(id).GetAttribute("ErrCode"), error) << id;
        // A login by account number answers with the user's ID, which the order then uses. If the
        // answer has none, the order is tried under the name given.
        user = login.GetAttribute("UserID", id);
        EXPECT_EQ(Send(Stocks, 1, kOrder).error, order) << id;
    }
    EXPECT_EQ(LogIn("second", "guess").GetAttribute("ErrCode"), "E000");
    EXPECT_EQ(Ask(Stocks, 41).error, "E000");

    const int today = CTime::GetCurrentTime().GetDate();
    EXPECT_LT(LogIn("certending").SelectSingleNode("CA").GetInt("WarnDate"), today);
    EXPECT_LT(LogIn("certended").SelectSingleNode("CA").GetInt("EndDate"), today);
    EXPECT_EQ(LogIn("notice").GetChildren("Msg").size(), 1u);
}

TEST_F(Session, OneLoginTradesForSeveralAccountsEachWithItsOwnMoney)
{
    LogIn("several");
    user = "several";
    // Finds the first account still marked as kind 1. Marking it 0 after its order lets the next
    // call find the next account, until none is left after three.
    const auto find = [this] { return login.SelectSingleNode("Acc[@Kind=1]"); };
    for (const char* const error : {"", "", "E104"}) {
        EXPECT_EQ(Buy("1", "570").error, error) << find().GetAttribute("ID");
        find().SetAttribute("Kind", 0);
    }
    EXPECT_FALSE(find());
}

TEST_F(Session, NobodySeesOrTouchesAnothersAccount)
{
    const CString id = Send(Stocks, 1, kOrder).Get("F3");
    const CXmlNode others = login;
    LogIn("unsigned");
    // Another's order is answered like one that does not exist (E004). The user "unsigned" needs
    // no signature, so the request gets as far as the lookup.
    EXPECT_EQ(Ask(Stocks, 2, "0,,0,0," + id).error, "E004");
    // His session now names accounts from the other login, and both the query and the order are
    // refused.
    login = others;
    EXPECT_EQ(Ask(Stocks, 3).error, "E002");
    EXPECT_EQ(Ask(Stocks, 1, kOrder).error, "E002");
}

TEST_F(Session, AnOrderMustBeTheOneThatItsOwnerSigned)
{
    // One signature is tried with rows that differ in a single field: side, quantity, price, or
    // credit (5) instead of cash.
    const DUDSignature signature = Sign(Stocks, kOrder);
    for (const char* other :
         {",0,0,S,2330,1,0,570", ",0,0,B,2330,2,0,570", ",0,0,B,2330,1,0,571", ",0,5,B,2330,1,0,570"})
        EXPECT_EQ(Send(Stocks, 1, other, signature).error, "E009") << other;
    // Two equal rows come with a signature for one, so the second is not covered.
    const CString row = "9A01-0000002," + CString(kOrder);
    EXPECT_EQ(Send(Stocks, 10, row + ";" + row, Sign(Stocks, row)).error, "E009");

    // Here the signed text agrees with the order, but the signature no longer agrees with the
    // text: E007 instead of the E009 above.
    DUDSignature forged = signature;
    forged.signedText = Replace(signature.signedText, ",B,", ",S,");
    EXPECT_EQ(Send(Stocks, 1, ",0,0,S,2330,1,0,570", forged).error, "E007");
    EXPECT_EQ(Ask(Stocks, 1, kOrder).error, "E010");
    // Has a signature judged by itself: 1 for the genuine one and 0 for the forged, which joined
    // give "10".
    const auto check = [&](const DUDSignature& one) {
        return ReadXml(Send(1, 8, "", one).result).SelectSingleNode("//Info/Data");
    };
    EXPECT_EQ(check(signature).GetAttribute("OK") + check(forged).GetAttribute("OK"), "10");
    EXPECT_EQ(Ask(Stocks, 3).List("F8"), "");
    EXPECT_TRUE(Send(Stocks, 1, kOrder + CString(",,甲")).isGood); // signed as the bytes of its code page
}

TEST_F(Session, TakesOnlyTheCustomersOwnValidCertificate)
{
    // Days count from today. The first certificate runs from yesterday to tomorrow; the others
    // name another person, have ended, or have not yet begun.
    const struct {
        const char* person;
        int firstDay, lastDay;
        const char* error;
    } kCases[] = {
        {"second", -1, 1, ""}, {"second2", -1, 1, "E007"}, {"second", -9, -2, "E007"}, {"second", 2, 9, "E007"}};
    for (const auto& [person, firstDay, lastDay, error] : kCases) {
        CString certificate, key;
        CertificateInfo info;
        MakeCertificate({person, "Brux", "key", firstDay, lastDay}, certificate, key);
        ReadCertificate(certificate, info);
        // A signature carries the serial number and not the certificate, so the file must be in
        // place under that number before the order arrives.
        ReplaceFile(Format("User/Certificates/%s-%s.cer", person, info.serial), certificate);
        const CString text = "9A01-0000002|" + CString(kOrder);
        const DUDSignature signature{
            .signature = SignBytes(key, "key", text, SignatureForm::Plain), .signedText = text, .serial = info.serial};
        EXPECT_EQ(Send(Stocks, 1, kOrder, signature).error, error) << person << " from day " << firstDay;
    }
}

TEST_F(Session, ANewPasswordHoldsFromThenOnInEitherCodePage)
{
    const auto change = [&](const CString& old, const CString& wanted) {
        const Answer answer = AskByName(Stocks, "eChangePwd", {"0", "", user, old, wanted});
        return ReadXml(answer.result).SelectSingleNode("//Info/Data").GetAttribute("ErrCode");
    };
    EXPECT_EQ(LogIn("newpassword").SelectSingleNode("Acc").GetInt("MustChangePwd"), 1);
    EXPECT_EQ(change("guess", "pw平安"), "E000");
    EXPECT_EQ(change("demo", "demo"), "E013");
    EXPECT_EQ(change("demo", "pw平安"), "");
    // The session still sends the old password, which has stopped working at once.
    EXPECT_EQ(Ask(Stocks, 41).error, "E000");

    // From here on the other code page is used. The two Chinese characters have other bytes in it,
    // and the password must match nevertheless.
    plugin->SetEncoding("", false);
    Open();
    // The default of -1 tells a missing attribute from a 0.
    EXPECT_EQ(LogIn("newpassword", "pw平安").SelectSingleNode("Acc").GetInt("MustChangePwd", -1), 0);
    EXPECT_TRUE(Send(Stocks, 1, kOrder).isGood);

    const CString page = AskByName(Stocks, "eChangPwdTrust").GetPage();
    // Posts the form with the old password as percent-encoded UTF-8. An altered page address gets
    // 403 and changes nothing, or the second post could not succeed with the same old password.
    const auto post = [](const CString& address) {
        return CHttpClient()
            .Send({.address = address, .body = "old=pw%E5%B9%B3%E5%AE%89&new=other", .post = true})
            .status;
    };
    EXPECT_EQ(post(Replace(page, "/pages/", "/pages/0")), 403);
    EXPECT_EQ(post(page), 200);
    EXPECT_EQ(LogIn("newpassword", "other").GetAttribute("Code"), "0");
}

TEST_F(Session, WhatIsSignedIsNotAskedAgain)
{
    // Joins two flags. The first signing clears the left one and the futures agreement the right
    // one, and both stay cleared after Open.
    const auto due = [&] {
        const CXmlNode account = LogIn("agreement").SelectSingleNode("Acc[@Kind=2]");
        return account.GetAttribute("Agreement") + account.GetAttribute("OrderAmountFlag");
    };
    EXPECT_EQ(due(), "11");
    AskByName(Futures, "eSignCenterTrust");
    EXPECT_EQ(due(), "01");
    EXPECT_EQ(AskByName(Futures, "eSignFutureAgreement").ListRows("ErrCode RStatus"), "0000 D000");
    Open();
    EXPECT_EQ(due(), "00");
}

// Writes down what it is told, a row as its bytes.
class Listener final : public IMessageReceiver
{
public:
    // All since the last call, once it is so many.
    std::vector<CString> Take(std::size_t count)
    {
        // Polls up to 3,000 times, then returns what there is, which may be too little or more
        // than asked for. Count locks the gate itself, so the lock may not be held yet: the mutex
        // is not recursive.
        for (int i = 0; i < 3000 && Count() < count; ++i)
            CEvent().Wait(10);
        const std::scoped_lock guard(gate_);
        return std::exchange(told_, {});
    }

    void OnStatus(const CString&, MsgStatus status) override { Add(std::to_string(static_cast<int>(status))); }
    void OnReset(const CString&, const CString&) override { Add("reset"); }
    // Counts the rows on from the first number, so a gap or a repeat shows in the text. The
    // control characters are made visible after the bytes are decoded.
    void OnRows(const CString&, const CString&, int first, const std::vector<CString>& rows) override
    {
        for (const CString& row : rows)
            Add(Format("%d:%s",
                       first++,
                       Replace(Replace(Replace(FromCodePage(row, "gb2312"), "\x05", "^"), "\x06", "="), "\x07", ";")));
    }
    void OnInstance(const CString&, const CString&, const CString&) override {}
    void OnDynamicData(const CString&) override {}
    void OnReport(const CString&) override {}

private:
    std::size_t Count()
    {
        const std::scoped_lock guard(gate_);
        return told_.size();
    }
    void Add(CString text)
    {
        const std::scoped_lock guard(gate_);
        told_.push_back(std::move(text));
    }

    std::mutex gate_;
    std::vector<CString> told_;
};

class Reports : public CustomerTest
{
protected:
    // The base class holds the brokerage and would destroy it after this class's listener, which
    // it could then still call.
    ~Reports() override { brokerage.reset(); } // before its listener

    void Listen(const MsgConnection& connection, const CString& key)
    {
        brokerage->GetReports().Connect(connection, listener);
        brokerage->GetReports().Subscribe(connection.id, key);
    }

    using Told = std::vector<CString>;
    Listener listener;
};

TEST_F(Reports, ComeUnaskedAndNoneIsLostOrDoubledByABrokenLine)
{
    // Each trade fills one of the three lots: the first while the line stands, the second just
    // before it breaks and the third during the break.
    for (const house::Time time : {At(10, 30), At(11, 10), At(11, 30)})
        prices.Trade("2330", 570, 1000, time);
    Buy("3", "570");
    // The order is older than the connection, yet its report follows as number 1 after status 100.
    Listen({.id = "STK", .user = "second", .secret = "demo"}, "9A01-0000002");
    EXPECT_EQ(listener.Take(2),
              (Told{"100",
                    "1:1=1;3=STK;4=9A01-0000002;5=1^1=9A01-0000002;2=20261228-1;3=A0001;4=0;5=2330;6=;7=B;8=3000;"
                    "9=委托成功;10=570;11=;12=20261228 100000000"}));
    house::SetClock(At(11, 0), 0);
    EXPECT_TRUE(listener.Take(1).at(0).ends_with("8=1000;9=成交;10=570;11=M0000002;12=20261228 103000000"));

    house::SetClock(At(11, 20), 0);
    brokerage->BreakReports(1'000'000);
    const Told broken = listener.Take(2);
    EXPECT_EQ(Left(broken.at(0), 2) + " " + broken.at(1), "3: 201");
    // The trade of 11:30 falls into the break. Its report comes after status 101 with the next
    // number, 4, so none is skipped or repeated.
    house::SetClock(At(12, 0), 0);
    Ask(Stocks, 3);
    brokerage->BreakReports(0);
    const Told mended = listener.Take(2);
    EXPECT_EQ(mended.at(0) + " " + Left(mended.at(1), 2), "101 4:");

    house::SetClock(At(9, 0, 20261229), 0);
    EXPECT_EQ(listener.Take(1), Told{"reset"});
}

TEST_F(Reports, TellOfASettlementOnce)
{
    Send(Futures, 1, ",0,TXFN01,B,0,23001,1,0,R");
    Listen({.id = "FUT", .user = "second", .secret = "demo"}, "F901-0000002");
    listener.Take(3);
    house::SetClock(At(9, 0, 20270120), 0);
    EXPECT_EQ(listener.Take(1), Told{"reset"});
    house::SetClock(At(13, 50, 20270120), 0);
    // Numbers begin again at 1 after the reset, which makes the settlement the first report of its
    // day.
    const CString first = listener.Take(1).at(0);
    EXPECT_TRUE(first.starts_with("1:") && Find(first, "9=到期结算;10=23100;11=M") > 0) << first;
}

TEST_F(Reports, GoToTheOwnerAndToWhoeverWasLetWatch)
{
    Buy("1", "581");
    Send(Futures, 1, ",2,C23200,S,0,102,2,0,I,C23000,B");
    Listen({.id = "FUT", .user = "second", .secret = "guess"}, "F901-0000002");
    EXPECT_EQ(listener.Take(1), Told{"202"});
    // With another customer's key the connection succeeds, but no rows follow.
    Listen({.id = "STK", .user = "poor", .secret = "demo"}, "9A01-0000002");
    EXPECT_EQ(listener.Take(1), Told{"100"});
    // This connection names the customer without his branch, and the rows wait until he is
    // watched.
    Listen({.id = "HouseSTK", .mode = MsgDataMode::Bus}, "0000002");
    EXPECT_EQ(listener.Take(1), Told{"100"});

    brokerage->Watch(2, true);
    EXPECT_EQ(listener.Take(2).at(1),
              "2:10880000002A000100B2330  0005810000000001              2026122810000000000002");
    // The watch holds for the customer, so his futures reports need no second call: status 100,
    // then the order and its fill.
    Listen({.id = "HouseFUT", .mode = MsgDataMode::Bus}, "0000002");
    EXPECT_EQ(listener.Take(3).at(2),
              "2:11O880000002A0002BLI0C23200    S0000200000C23000    B00003020000002     2026122810000000000004");
}

TEST(Verification, LetsARepresentativeWatchHisOwnCustomersWithTheirPasswords)
{
    // Declared before the brokerage, the folder and the market are destroyed after it.
    const CTestFolder folder;
    house::Market market;
    const auto brokerage = house::MakeLocalBrokerage(market);
    using enum VerifyResult;
    // "2x" must not be read as customer 2, and "demo" may not ask even with a right account and
    // password.
    const struct {
        const char* asks;
        const char* account;
        const char* password;
        VerifyResult result;
    } kCases[] = {{"sales", "0000002", "demo", Accepted},
                  {"sales", "0000002", "guess", WrongPassword},
                  {"sales", "0000003", "demo", NoRightToAccount},
                  {"sales", "0000099", "demo", NoSuchAccount},
                  {"sales", "2x", "demo", NoSuchAccount},
                  {"demo", "0000002", "demo", NoRightToAsk}};
    for (const auto& [asks, account, password, result] : kCases)
        EXPECT_EQ(brokerage->Verify({.server = {.id = asks}, .cancelled = CEvent()}, {account, asks, password}), result)
            << asks << account;
}
} // namespace
