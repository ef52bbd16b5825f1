#include "KYSProxy/KYSProxy.h"
#include "core/Certificate.h"
#include "core/HttpServer.h"
#include "core/Instance.h"
#include "kyStock/StockKey.h"
#include "kyUtil/SignedProgram.h"
#include "menus/SymbolMenu.h"
#include "program/InstallImage.h"
#include "resources/commands/Symbols.h"
#include "resources/texts/Program.h"
#include "services/MgrAlert.h"
#include "settings/companion/CompanionLink.h"
#include "symbols/StockMgr.h"
#include "testing/FrameFixture.h"
#include "tick/views/LinkStatic.h"
#include "trade/testing/FindVisible.h"
#include "ui/Menu.h"
#include "ui/Timer.h"

#include <mutex>

namespace
{
CString makersKey;

TEST(CompanionOffer, IsWholeOrNothing)
{
    const auto offer = ReadCompanionOffer("quote2trade?2330.TW,S,610.5");
    ASSERT_TRUE(offer);
    EXPECT_EQ(offer->symbol, "2330.TW");
    EXPECT_FALSE(offer->isBuy);
    EXPECT_EQ(offer->price, 610.5);
    for (const char* bad : {"quote2trade?2330.TW,X,1",
                            "quote2trade?,B,1",
                            "quote2trade?2330.TW,B",
                            "quote2trade?2330.TW,B,-1",
                            "quote2trade?2330.TW,B,1e9",
                            "quote2trade?2330.TW,B,any",
                            "quote2trade?2330.TW,B,6.10.5",
                            "close?",
                            ""})
        EXPECT_FALSE(ReadCompanionOffer(bad)) << bad;
}

struct Companion : FrameFixture {
    // The customer has today's data of the United States there, and only there.
    Companion()
    {
        feed->exchanges.push_back({kExchUS, "美国", 20261224});
        feed->symbols.push_back({.id = "ACME.US", .name = "Acme", .exchange = kExchUS, .type = 1});
        LoginData& login = program.GetLoginData();
        login.values[{LoginValue::Exchanges, ""}] = "1,2,3,7,12";
        login.rights[RightsKind::Exchanges] = {{.id = "12", .endDate = "20271231"}};
    }

    // A program that listens as the companion does.
    void StartPeer(const char* more = "")
    {
        ReplaceFile("ky.ini", "[Companion]\nName=TestCompanion\n" + CString(more));
        ASSERT_TRUE(peer.Acquire("TestCompanion"));
        peer.Listen([this](const CString& text) {
            const std::scoped_lock guard(gate);
            told += text + " ";
        });
        program.Restart();
        LogIn();
    }
    bool Hears(const CString& text)
    {
        return Await([&] {
            const std::scoped_lock guard(gate);
            return Find(told, text) >= 0;
        });
    }
    ~Companion() override { peer.StopListening(); }

    std::mutex gate;
    CString told;
    CSingleInstance peer;
};

TEST_F(Companion, IsOfferedNowhereWithoutASetting)
{
    LogIn();
    EXPECT_FALSE(Frame().GetCommandFace(cmd::ShowInCompanionTrend).isHandled);
    EXPECT_FALSE(program.GetFrames().FindPart<CZelkUSNamedPipeMgr>()->ExecTick("2330.TW"));
}

TEST_F(Companion, IsToldTheSymbolOfTheMenuAndTheEndOfTheLogin)
{
    StartPeer();
    Frame().SetMenuSymbol("2330.TW|list");
    Run(cmd::ShowInCompanionTrend);
    EXPECT_TRUE(Hears("exectick?2330.TW "));
    Run(cmd::ShowInCompanionChart);
    EXPECT_TRUE(Hears("execk?2330.TW "));
    LogOut();
    EXPECT_TRUE(Hears("close? "));
}

TEST_F(Companion, IsOfferedForSymbolsOfWhichItShowsMore)
{
    StartPeer();
    std::shared_ptr<CStockKey> shown;
    ASSERT_TRUE(GetStockMgr()->CreateStockKey("ACME.US", shown));
    shown->UpdateQuote();
    const auto isOffered = [&](int right, const char* symbol = "ACME.US") {
        feed->SetQuote("ACME.US", {{field::Authorisation, right}});
        EXPECT_TRUE(Await([&] { return shown->GetField(field::Authorisation) == right; }));
        const CMenu menu = Frame().GetSymbolMenu().CreateSymbolMenuForStock(CStaticKey(symbol));
        return std::ranges::count(menu.GetItems(), cmd::ShowInCompanionTrend.value, [](const CMenu::Item& item) {
                   return item.command.value;
               }) > 0;
    };
    EXPECT_FALSE(isOffered(0));
    EXPECT_TRUE(isOffered(2));
    EXPECT_FALSE(isOffered(2, "2330.TW"));
    program.GetLoginData().rights.clear();
    LogOut();
    LogIn();
    EXPECT_FALSE(isOffered(2));
}

TEST_F(Companion, ShowsTheDayThatIsWithheldHere)
{
    StartPeer();
    feed->SetQuote("ACME.US", {{field::Authorisation, 2}, {field::Price, 1000}});
    EXPECT_TRUE(Frame().OpenLink("page://[Kyro.RCFILE]\\TREND?ACME.US"));
    const auto findLink = [this] { return FindVisible<CLinkStatic>(Frame()); };
    ASSERT_TRUE(Await([&] { return findLink() != nullptr; }));
    input::SavePicture(Frame(), "companion-link");
    input::Click(*findLink(), {5, 5});
    EXPECT_TRUE(Hears("exectick?ACME.US "));

    peer.StopListening();
    CString failure;
    input::During({[&] { failure = input::AnswerBox(DialogResult::Ok); }}, [&] {
        input::Click(*findLink(), {5, 5});
        input::Settle();
    });
    EXPECT_GE(Find(failure, "Ustrane"), 0);

    Frame().GetSymbolInput().SetSymbolOnPage("2330.TW");
    EXPECT_TRUE(Await([&] { return !findLink(); }));
}

TEST_F(Companion, ShowsThePagesThatTheMenusNameWhileItRuns)
{
    Configure(Format(R"(<MenuItem Text="C" Url="%s" ZelkUSTag="news"/>)", GetLink("C")));
    StartPeer();
    const CString before = GetSymbol();
    Open("C");
    EXPECT_TRUE(Hears("openpage?news "));
    EXPECT_EQ(GetSymbol(), before);
    peer.StopListening();
    Open("C");
    EXPECT_EQ(GetSymbol(), "C");
}

TEST_F(Companion, LearnsOfTheLoginToTradeAndOfTheStocksAbroad)
{
    StartPeer();
    KYSSetTSStatus("TS", true);
    EXPECT_TRUE(Hears("tradelogin?1 "));
    for (const auto& [kind, account] : {std::pair(1, "9A01"), {3, "H901"}}) {
        KYSAddTSAccount("TS", kind, account);
        KYSSetAccountHolding("TS", account, kind, "00005.HK,ACME.US");
    }
    EXPECT_TRUE(Hears("synclist?6,3H901,H901,00005.HK,ACME.US "));
    {
        const std::scoped_lock guard(gate);
        EXPECT_LT(Find(told, "9A01"), 0);
    }
    KYSSetTSStatus("TS", false);
    EXPECT_TRUE(Hears("tradelogin?0 "));
    KYSClearTSAccount("TS");
}

// --- For a customer who lacks it

const CString& GetCertificate()
{
    static const CString certificate = [] {
        CString made;
        MakeCertificate({.person = "maker", .issuer = "maker", .password = "p"}, made, makersKey);
        return made;
    }();
    return certificate;
}

// Says yes to the question, whenever it comes.
struct Agreement : CCmdTarget {
    explicit Agreement(const CMainFrame& window) : frame(window) { clock.Start(10); }
    void Look()
    {
        if (!frame.IsWindowEnabled() && GetActiveWindow() != &frame) question = input::AnswerBox(DialogResult::Ok);
    }
    const CMainFrame& frame;
    CString question;
    CTimer clock{this, &Agreement::Look};
};

TEST_F(Companion, IsFetchedAndRunOnceHeAgrees)
{
    constexpr const char* kRan = "Download\\ran.txt";
    TrustMaker(GetCertificate);
    GetCertificate();
    CHttpServer server([](const WebRequest&) {
        return WebReply{.body = SignProgram("#!/bin/sh\necho ran > \"${0%/*}/ran.txt\"\nexit 0\n", makersKey, "p")};
    });
    ReplaceFile("ky.ini", "[Companion]\nName=TestCompanion\nInstaller=" + server.GetAddress() + "us.run\n");
    program.Restart();
    LogIn();
    const Agreement agreement(Frame());
    KYSSetTSStatus("TS", true);
    EXPECT_TRUE(Await([] { return FileExists(kRan); }));
    EXPECT_EQ(agreement.question, CString(text::ConfirmCompanion));
    input::Settle();
    input::SavePicture(*GetActiveWindow(), "companion-download");
}
} // namespace
