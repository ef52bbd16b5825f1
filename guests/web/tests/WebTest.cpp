/*
 * Drives the whole program from outside and checks what its web views show, what scripts get from
 * window.external and where links lead. The fixture starts a new program for each test, which
 * opens a link, waits for the page and then acts through commands, keys, clicks or scripts. Pages
 * answer in their own time, so most checks wait with Await instead of looking once. Boxes that
 * hold up the caller are answered by a CReader or within input::During. The market's clock stands
 * still until a test moves it.
 */
#include "resources/texts/Web.h"
#include "KYSProxy/KYSProxy.h"
#include "base/LoginInfo.h"
#include "base/SysParam.h"
#include "core/File.h"
#include "core/HttpServer.h"
#include "draw/Fonts.h"
#include "frame/StartPages.h"
#include "kyUI/HtmlMessage.h"
#include "model/Page.h"
#include "pages/PageFiles.h"
#include "pages/PageSplitWnd.h"
#include "pages/PageViewWnd.h"
#include "panes/ToolMgr.h"
#include "printing/PreviewView.h"
#include "printing/PrintInfo.h"
#include "program/Browser.h"
#include "program/Customer.h"
#include "program/FrameMgr.h"
#include "resources/commands/Frame.h"
#include "resources/commands/Pages.h"
#include "resources/commands/Symbols.h"
#include "resources/texts/Browser.h"
#include "resources/texts/Pages.h"
#include "resources/texts/Program.h"
#include "services/KywMgr.h"
#include "symbols/SymbolResolution.h"
#include "testing/Steps.h"
#include "ui/Printing.h"
#include "ui/Wait.h"
#include "web/company/BaseAttrViewWnd.h"
#include "web/company/F10ProfileView.h"
#include "web/fixed/TeleViewWnd.h"
#include "web/html/DownloadInstallDlg.h"
#include "web/html/KycWebDlg.h"
#include "web/testing/WebProgram.h"
#include "web/user/UserPaneModeData.h"
#include "web/user/UserPaneWnd.h"

#include <gtest/gtest.h>

namespace
{
constexpr const char* kLeaders = "https://[Kyro.HTMLSERVER]/quotes/leaders";
// It stands behind the bar of a link. Several tests depend on its order: 2330.TW is the first
// symbol and 1101.TW the last.
constexpr const char* kList = "5,2330.TW,2317.TW,1101.TW";

// Looks again and again, also while a dialog waits.
class CReader : public CWnd
{
public:
    // The clock starts once the window exists. What the function refers to must outlive the
    // reader, so tests declare those variables before it.
    explicit CReader(std::function<void()> look) : look_(std::move(look))
    {
        Create({});
        clock_.Start(10);
    }
    // The window goes first, while the function and the clock that it uses are still there.
    ~CReader() override { DestroyWindow(); }

private:
    void Look() { look_(); }

    const std::function<void()> look_;
    CTimer clock_{this, &CReader::Look};
};

// True if the active window is a dialog of another kind than the one named, such as a message box
// above it. With no active window it is false.
template <class Dialog>
bool IsBoxOver()
{
    return dynamic_cast<CDialog*>(GetActiveWindow()) && !dynamic_cast<Dialog*>(GetActiveWindow());
}

class Web : public testing::Test, public CWebProgram
{
protected:
    void Run(CommandId command) { EXPECT_TRUE(GetFrame().ExecuteCommand(command)) << command.value; }
    // GetView casts to a reference, so a document with another kind of view throws here and does
    // not give a null page.
    CKYHtmlCtrl& Page() { return GetView<CBrowserViewWnd>().GetHtmlCtrl(); }
    // Runs the script through the page's own eval and waits for its result as text. Scripts that
    // leave the page or open a box are fired with FireEvent instead, which hands back no result.
    CString InPage(const CString& script) { return Page().CallAndWait("eval", {script}); }
    CString GetLink() { return GetDocument().GetLink().GetUrl(); }
    // Goes from 10:30 to 10:50. The time is absolute, so a second call moves nothing; a test that
    // needs a third moment sets the clock itself.
    static void LetTimePass() { house::SetClock({kMorning.date, kMorning.millisecond + 20 * 60'000}, 0); }
    void SavePicture(const CString& name)
    {
        constexpr int kDrawing = 300; // the engine draws in a process of its own
        // Nobody can set this event, so the wait lasts its full time and handles messages
        // meanwhile.
        WaitWithMessages({CEvent()}, kDrawing);
        input::SavePicture(GetFrame(), name);
    }
};

TEST_F(Web, APageShowsLivingQuotesAndOpensALink)
{
    Open<CHtmlViewWnd>(kLeaders);
    const auto getVolume = [this] {
        return ToInt(Page().Evaluate("document.querySelector('[data-field=\"52\"]').innerText"));
    };
    // The figure comes after the page does. Without this wait the volume before could be 0, and
    // the first quote would pass for a change.
    ASSERT_TRUE(Await([&] { return getVolume() > 0; }));
    const int before = getVolume();
    LetTimePass();
    EXPECT_TRUE(Await([&] { return getVolume() > before; }));
    EXPECT_EQ(GetDocument().GetTitle(), "权值股");
    SavePicture("web-quotes");

    Page().FireEvent("eval", {"external.OpenTypedLink62('module://7?2317.TW')"});
    EXPECT_TRUE(Await([this] { return GetLink() == "module://7?2317.TW"; }));
}

TEST_F(Web, WordsOfATableStandLeftAndItsFiguresRight)
{
    Open<CHtmlViewWnd>("https://[Kyro.HTMLSERVER]/company/view?page=18&b=2330.TW");
    ASSERT_TRUE(AwaitText(Page(), "目标价"));
    const CString sides =
        "[...document.querySelector('tr').cells].map(cell => getComputedStyle(cell).textAlign).join()";
    // The computed style is read, so the sheet must really have reached the page: the first two
    // cells of the row hold words, the third a figure.
    EXPECT_TRUE(Await([&] { return InPage(sides) == "left,left,right"; }));
}

TEST_F(Web, AForeignHostLearnsNothing)
{
    // The same server under another name: it delivers the same page, but its host is no longer the
    // one that the login names. The bracketed name must travel unfilled.
    const CString link = Replace("https://" + GetHost(), "127.0.0.1", "localhost") + "/quotes/leaders?[Kyro.RvKEY]";
    const auto expectStranger = [this] {
        ASSERT_TRUE(AwaitText(Page(), "权值股"));
        // Three findings in one text: "undefined" because the page has no GetValue, nothing for
        // the cookies, and the query just as it was written.
        EXPECT_EQ(InPage("typeof window.external?.GetValue + document.cookie + location.search"),
                  "undefined?[Kyro.RvKEY]");
    };
    Open<CHtmlViewWnd>(link);
    expectStranger();
    CSysParam& settings = GetSysParam(); // a friend has sent them
    // The same link now comes from the settings and not from a call. Entry 1 belongs to the tab
    // that the command below selects, which is also the first plus 1.
    settings.startPages[1] = StartPage::Own;
    settings.startLinks[1] = WriteOwnStartPage({"自选", link});
    Run({cmd::SelectWorkspaceTab.first + 1});
    expectStranger();
    // The settings belong to the whole program, so they are put back by hand.
    settings = {};
}

TEST_F(Web, AnotherCustomerSeesNothingOfWhatAPageHasShownToTheOneBefore)
{
    Open<CHtmlViewWnd>("https://[Kyro.HTMLSERVER]/notice");
    ASSERT_TRUE(AwaitText(Page(), "示范"));
    // The server never sends this text, so its disappearance shows that the old document is no
    // longer on display.
    InPage("document.body.innerText = 'his accounts'");
    CMgrKys& login = GetServices()->GetMgrKys();
    login.Logout();
    // With a name before it, "second" is a change of customer and not a first login.
    GetLoginInfo().userName = "first";
    TakeCustomer("second", {});
    EXPECT_TRUE(Await([this] { return Page().Evaluate("document.body.innerText") != "his accounts"; }));
    // The view itself has survived the change: after the new login its page comes again without
    // being opened.
    login.DoReLogin();
    EXPECT_TRUE(AwaitText(Page(), "示范"));
}

TEST_F(Web, CallsOfTheWrongShapeAreRefused)
{
    Open<CHtmlViewWnd>("https://[Kyro.HTMLSERVER]/notice");
    ASSERT_TRUE(AwaitText(Page(), "示范"));
    // So many open brackets are nested too deeply and are never closed. The answer must be the
    // same as for any other text that cannot be read.
    const CString deep(5000, '[');
    // Each call stands with the exact text that the script gets back. Bad input must end in an
    // answer such as "0", an empty text or "failed", and good parts count beside bad ones: of
    // "2330.TW,NONE," only 2330.TW is in the answer, with "--" for the field 99999. A start and a
    // count of 2147483647 each would overflow an int when added, and must give an empty list.
    const std::pair<CString, CString> calls[] = {
        {"ReadQuote('2330.TW', '2')", "failed"},
        {R"(ReadSymbolQuoteJSON('{"ReadQuote": {"IDS": "2330.TW"}}'))", ""},
        {"SubscribeQuotesJSON('[]')", "0"},
        {"SubscribeQuotesJSON('" + deep + "')", "0"},
        {R"(SubscribeQuotesJSON('{"IDS": {}}'))", "0"},
        {R"(SubscribeQuotesJSON('{"IDS": "2330.TW"}'))", "1"},
        {R"(ReadSymbolQuoteJSON('{"ReadQuote": {"IDS": "2330.TW,NONE,", "Field": "F1,99999"}}'))",
         R"({"2330.TW":["2330.TW","--"]})"},
        {R"(ReadSymbolQuoteJSON('{"ReadQuote": 5}'))", ""},
        {"AddTickJSON('{}')", "0"},
        {"AddTickJSON('7')", "0"},
        {R"(AddTickJSON('{"a": {"IDS": "2330.TW", "TID": [1, "x", -4, 999999]}}'))", "1"},
        {"AddTick('2330.TW', '1')", "0"},
        {R"(ReadTickJSONCall('{"a": {"IDS": "2330.TW", "TID": [], "Start": 2147483647, "Cnt": 2147483647}}'))", "[]"},
        {"ReadTick('2330.TW', '48', '1,5')", ""},
        {"ReadTick()", "failed"},
        {"RegValueExists('nothing')", "0"},
        {"GetValue('SYMBOLAUTH', '2330.TW')", "1"},
    };
    for (const auto& [call, answer] : calls)
        EXPECT_EQ(InPage("external." + call), answer) << Left(call, 80);
    EXPECT_TRUE(Await([this] { return InPage("external.ReadTick('2330.TW', '4000', '1,5,2')") == "5:--;6:--;"; }));

    // The handler keeps symbol and body in one text, so "2330.TW5:1," below is the symbol followed
    // by a body that begins with "5:1,".
    InPage("window.OnSymbolTickChange = (symbol, body) => window.told = symbol + body");
    LetTimePass();
    EXPECT_TRUE(Await([this] { return InPage("window.told").starts_with("2330.TW5:1,"); }));
}

TEST_F(Web, BackAndForwardFollowClicksAndSymbols)
{
    // A link of the old kind. The page map turns it into the address under /company/data that is
    // expected further down, after the way back.
    CHtmlViewWnd& view = Open<CHtmlViewWnd>("https://[Kyro.HTMLSERVER]/old.aspx?a=company&b=2330.TW");
    ASSERT_TRUE(AwaitText(Page(), "基本资料"));
    // The value is set before the click, on the page that is then left. It must be there again
    // when the way back leads to that page.
    InPage("external.SetFrameNamedValue('left', 'behind'); document.querySelector('a[href]').click()");
    ASSERT_TRUE(AwaitText(Page(), "每月营收"));
    // A new symbol keeps the chapter and changes the company, and it counts as a step of its own
    // in the history.
    EXPECT_TRUE(GetFrame().GetSymbolInput().SetSymbolOnPage("2317.TW"));
    ASSERT_TRUE(Await([this] { return Find(Page().Evaluate("document.title"), "(2317) 财务") >= 0; }));
    EXPECT_EQ(GetFrame().GetSymbolInput().GetSymbolText(), "2317.TW");

    const auto step = [this](int key) {
        // The keys must work while the page has the focus, for that is where he presses them.
        Page().SetFocus();
        input::PressKey(key, {.alt = true});
    };
    // The command undoes the change of symbol; the key after it undoes the click. Both walk the
    // same history.
    Run(cmd::GoBack);
    ASSERT_TRUE(AwaitText(Page(), "每月营收"));
    step(VK_LEFT);
    ASSERT_TRUE(AwaitText(Page(), "基本资料"));
    EXPECT_EQ(GetLink(), "https://[Kyro.HTMLSERVER]/company/data?b=2330.TW");
    EXPECT_EQ(InPage("external.GetFrameNamedValue('left')"), "behind");
    step(VK_RIGHT);
    ASSERT_TRUE(AwaitText(Page(), "每月营收"));
    // One view has served all these pages. A new one for each would have lost the history.
    EXPECT_EQ(&view, &GetView<CHtmlViewWnd>());
    view.GoTo("https://[Kyro.HTMLSERVER]/company/data?b=2330.TW&c=2"); // as the tree beside the page does
    ASSERT_TRUE(Await([this] { return Find(Page().Evaluate("document.title"), "(2330) 股利股本") >= 0; }));
    Run(cmd::GoBack);
    ASSERT_TRUE(AwaitText(Page(), "每月营收"));

    Run(cmd::PrintPreview);
    ASSERT_TRUE(GetFrame().GetPrintPreview());
    SavePicture("web-preview");
    const CString previewed = GetLink();
    step(VK_LEFT);
    // A step that should not happen gets time to happen before the link is compared.
    input::Settle();
    EXPECT_EQ(GetLink(), previewed);
}

TEST_F(Web, PageDataIsKeptUntilItIsCleared)
{
    const auto isTold = [this](const char* text) { return Await([&] { return InPage("window.told") == text; }); };
    Open<CHtmlViewWnd>("https://[Kyro.HTMLSERVER]/notice");
    ASSERT_TRUE(AwaitText(Page(), "示范"));
    // This item is only read and never registered, which makes a difference at the end of the
    // test.
    InPage("external.GetHtmlData('Market', 'Time', 'unregistered')");
    InPage("window.OnHtmlDataChange = (...item) => window.told = external.GetHtmlData(...item);"
           "external.AddHtmlData('Market', 'Time', 'mine')");
    ASSERT_TRUE(isTold("10:30"));

    LetTimePass();
    // The market is at 10:50, but the value that was fetched at 10:30 stays until the page clears
    // it. Clearing makes the program fetch anew and call the handler.
    EXPECT_EQ(InPage("external.GetHtmlData('Market', 'Time', 'mine')"), "10:30");
    InPage("external.ClearHtmlData('Market', 'Time', 'mine')");
    EXPECT_TRUE(isTold("10:50"));

    house::SetClock({kMorning.date, kMorning.millisecond + 30 * 60'000}, 0);
    Run(cmd::Refresh);
    // The variable was set in the old document, so its absence shows that the refreshed one has
    // taken over.
    ASSERT_TRUE(Await([this] { return InPage("typeof told") == "undefined"; }));
    EXPECT_TRUE(Await([this] { return InPage("external.GetHtmlData('Market', 'Time', 'mine')") == "11:00"; }));
    // At 11:00 the registered item is new after the refresh, while the one that was merely read
    // still has its value of 10:30.
    EXPECT_EQ(InPage("external.GetHtmlData('Market', 'Time', 'unregistered')"), "10:30");
}

TEST_F(Web, APageHearsWhatTheMarketSaysHasChanged)
{
    Open<CHtmlViewWnd>("https://[Kyro.HTMLSERVER]/notice");
    ASSERT_TRUE(AwaitText(Page(), "示范"));
    // Unlike the item "Time" in the test before, "Clock" reaches the handler again without being
    // cleared first.
    InPage("window.OnHtmlDataChange = (...item) => window.told = external.GetHtmlData(...item);"
           "external.AddHtmlData('Market', 'Clock', '')");
    ASSERT_TRUE(Await([this] { return InPage("window.told") == "10:30"; }));
    LetTimePass();
    EXPECT_TRUE(Await([this] { return InPage("window.told") == "10:50"; }));
}

TEST_F(Web, AnotherStartOpensThePagesOfItsSymbol)
{
    for (const auto& [page, text] : {std::pair("baseinfo", "基本资料"), std::pair("industry", "同业比较")}) {
        // The running program gets the words of another start in this message: the kind, the page
        // and the symbol.
        SendMessage(GetFrameMgr()->GetSafeHwnd(), WM_STARTEDAGAIN({"web", page, "2330.TW"}));
        ASSERT_TRUE(Await([this] { return Find(GetLink(), "2330.TW") >= 0; })) << page;
        EXPECT_TRUE(AwaitText(Page(), text)) << page;
        // The link of this page has no 2330.TW in it, so the next round cannot take the old link
        // for the new one.
        GetFrame().OpenLink(kLeaders);
    }
}

TEST_F(Web, FormerServicesFollowTheirSettings)
{
    const CHttpServer content([](const WebRequest&) { return WebReply{.body = "<html><title>Any</title><p>report"}; });
    // The first setting names the test's own server as a content host. The second exempts
    // /own.aspx from the former services, so the page map is not asked and the address opens as it
    // stands.
    ReplaceFile("ky.ini", "[Web]\nContentHosts=content.invalid, 127.0.0.1\nExcludedService=/own.aspx\n");
    Open<CHtmlViewWnd>(content.GetAddress() + "own.aspx?a=company&b=2330.TW");
    EXPECT_TRUE(AwaitText(Page(), "report"));
    // The title comes from the address. The page calls itself "Any".
    EXPECT_TRUE(Await([this] { return GetDocument().GetTitle() == "own_aspx"; }));
    // The file would hold for later tests as well.
    DeleteFile("ky.ini");
}

TEST_F(Web, WhatIsTypedBelongsToAFieldOfThePageOrBeginsASymbol)
{
    Open<CHtmlViewWnd>(kLeaders);
    ASSERT_TRUE(AwaitText(Page(), "权值股"));
    // The field has a fixed place from x = 500 at the upper edge, so the click at 510, 8 hits it
    // whatever the page shows.
    InPage("look.insertAdjacentHTML('beforebegin', '<input id=field style=\"position:fixed;left:500px;top:0\">')");
    const auto getTyped = [this] { return GetFrame().GetSymbolInput().GetSymbolText(); };
    const CString before = getTyped();
    input::Click(Page(), {510, 8});
    // The keys may be typed only once the program knows that a field has the focus, or they would
    // begin a symbol.
    ASSERT_TRUE(Await([this] { return Page().TakesText(); }));
    input::Type("31");
    EXPECT_TRUE(Await([this] { return InPage("field.value") == "31"; }));
    EXPECT_EQ(getTyped(), before);

    // A click beside the field takes the focus from it, and the same two keys now go to the symbol
    // input.
    input::Click(Page(), {800, 400});
    ASSERT_TRUE(Await([this] { return !Page().TakesText(); }));
    input::Type("31");
    ASSERT_TRUE(Await([&] { return getTyped() == "31"; }));
    input::PressKey(VK_RETURN);
    // Enter takes the symbol that was begun, which leads away from this page.
    EXPECT_TRUE(Await([this] { return Find(GetLink(), "leaders") < 0; }));
}

TEST_F(Web, ACodeThatBeginsWhileThePageIsOnItsWayStaysWhole)
{
    Open<CHtmlViewWnd>(kLeaders);
    // Typed without waiting for the page, on purpose. Its arrival must not clear the input, or
    // only "17" would be left.
    input::Type("23");
    ASSERT_TRUE(AwaitText(Page(), "权值股"));
    input::Type("17");
    EXPECT_TRUE(Await([this] { return GetFrame().GetSymbolInput().GetSymbolText() == "2317"; }));
}

TEST_F(Web, OnlyTheSecondKeyboardTakesFunctionKeysFromAPage)
{
    // The codes of the function keys follow one another, so the code of F1 plus 6 is F7.
    constexpr int kF7 = VK_F1 + 6;
    Open<CHtmlViewWnd>(kLeaders);
    ASSERT_TRUE(AwaitText(Page(), "权值股"));
    // The page names a symbol, so that the key has something to open, and counts the keys that
    // reach it.
    InPage("external.SetPageContext('TW', '2317.TW', ''); window.keys = 0; document.onkeydown = () => ++keys");
    input::Click(Page(), {600, 5});
    input::PressKey(kF7);
    // With the ordinary keyboard the key belongs to the page.
    ASSERT_TRUE(Await([this] { return InPage("window.keys") == "1"; }));
    const CString link = GetLink();
    GetSysParam().hasSlashKeys = true;
    input::PressKey(kF7);
    // Now the program takes the key, which shows in the link that it opens.
    EXPECT_TRUE(Await([&] { return GetLink() != link; }));
    GetSysParam().hasSlashKeys = false;
}

TEST_F(Web, AServerThatIsNotThereIsToldAndWhatHeTypesThenLeadsOn)
{
    // The server is a temporary and ends with this statement. What remains is a well-formed
    // address at which nobody answers.
    Open<CHtmlViewWnd>(CHttpServer([](const WebRequest&) { return WebReply(); }).GetAddress());
    EXPECT_TRUE(Await([this] { return Page().GetFaultText() == CString(text::WebPageNotReached); }));
    input::Type("31");
    // Read at once and without Await: while no page is there, keys go straight to the program.
    EXPECT_EQ(GetFrame().GetSymbolInput().GetSymbolText(), "31");
    Open<CHtmlViewWnd>(kLeaders);
    EXPECT_TRUE(AwaitText(Page(), "权值股"));
}

// Three boxes for each press of his in it, and for each time that the program loads it.
TEST_F(Web, NoPageKeepsHimFromTheProgramByAskingWithoutEnd)
{
    const CHttpServer server(
        [](const WebRequest&) { return WebReply{.body = "<script>for (;;) alert('x')</script>"}; });
    // Each box leaves its title here before it is answered, so the length of the list is the
    // number of boxes.
    std::vector<CString> titles;
    CReader reader([&titles] {
        CWnd* const box = GetActiveWindow();
        if (!dynamic_cast<CDialog*>(box)) return;
        titles.push_back(box->GetWindowText());
        input::AnswerBox(DialogResult::Ok);
    });
    const auto awaitEnd = [this] {
        return Await([this] { return Page().GetFaultText() == CString(text::WebPageHangs); });
    };
    const CString title = Format(CString(text::ForeignPage), "127.0.0.1");
    Open<CHtmlViewWnd>(server.GetAddress());
    ASSERT_TRUE(awaitEnd());
    // The title names the host, so he can tell that the question is not the program's own.
    EXPECT_EQ(titles, std::vector(3, title));
    input::Click(Page(), Page().GetClientRect().CenterPoint() + CPoint{0, 12}); // "Try again"
    // The press on "Try again" allows three more boxes: 3 and 3 make 6.
    ASSERT_TRUE(Await([&titles] { return titles.size() == 6; }) && awaitEnd());
    Open<CHtmlViewWnd>(kLeaders);
    EXPECT_TRUE(AwaitText(Page(), "权值股"));
    // The other page has come without a seventh box from the one that was left.
    EXPECT_EQ(titles.size(), 6u);
}

TEST_F(Web, AForeignPageBehindALinkHasAWhiteGroundAndIsLeftWhateverItDoes)
{
    std::atomic<int> visits = 0;
    const CHttpServer server([&visits](const WebRequest& request) {
        // Only the page itself counts. The engine may ask for other things, such as an icon.
        if (request.target == "/") ++visits;
        return WebReply{.body = "<p>foreign<script>onbeforeunload = () => 'stay'; "
                                "onclick = () => document.title = 'used'; "
                                "const roam = () => history.pushState({}, '', '/' + Math.random());</script>"};
    });
    // Were the page's question whether to leave ever shown, Cancel would keep him there, and the
    // steps below would fail.
    CReader reader([] {
        if (dynamic_cast<CDialog*>(GetActiveWindow())) input::AnswerBox(DialogResult::Cancel);
    });
    Open<CHtmlViewWnd>(kLeaders);
    ASSERT_TRUE(AwaitText(Page(), "权值股"));
    // The page itself changes its location, as a link in it would. The program has not chosen this
    // address.
    Page().FireEvent("eval", {Format("location = '%s'", server.GetAddress())});
    ASSERT_TRUE(AwaitText(Page(), "foreign"));
    // The page sets no colors of its own, so the pixel shows the ground that the view gives to a
    // foreign page.
    EXPECT_TRUE(Await([this] { return input::PixelOf(Page(), {300, 300}) == RGB(255, 255, 255); }));

    input::Click(Page(), {300, 300}); // the engine asks for no page that he has not used
    ASSERT_TRUE(Await([this] { return InPage("document.title") == "used"; }));
    input::Type("31");
    EXPECT_TRUE(Await([this] { return GetFrame().GetSymbolInput().GetSymbolText() == "31"; }));
    Page().Refresh();
    // The second visit proves that the refresh went through although the page objects to being
    // left.
    EXPECT_TRUE(Await([&visits] { return visits == 2; }) && AwaitText(Page(), "foreign"));
    // From here on the page changes its own address a hundred times a second, and opening another
    // link must still get through.
    Page().FireEvent("eval", {"setInterval(roam, 10)"});
    Open<CHtmlViewWnd>(kLeaders);
    EXPECT_TRUE(AwaitText(Page(), "权值股"));
}

// In the end it is left while a file is on its way.
TEST_F(Web, APageSavesOneFileForEachPressInIt)
{
    // Atomic because the server's handler counts while the test reads.
    std::atomic<int> files = 0;
    const CHttpServer server([&files](const WebRequest& request) {
        if (request.target == "/")
            return WebReply{.body = "<a href='/f' download></a><script>setInterval(() => "
                                    "document.links[0].click(), 50)</script>"};
        // Counts what the page has asked for, saved or not. The test compares this number with
        // that of the files that he gets.
        ++files;
        WebReply reply{.body = "contents"};
        reply.headers.Set("Content-Type", "application/octet-stream");
        return reply;
    });
    int saved = 0;
    CReader reader([&saved] {
        if (!dynamic_cast<CDialog*>(GetActiveWindow())) return;
        const CString notice = input::AnswerBox(DialogResult::Ok);
        // The notice names the path of the file. Deleting succeeds only if the file is there, so
        // the count is one of real files, and nothing stays behind.
        saved += DeleteFile(notice.substr(notice.find('/'))) ? 1 : 0;
    });
    // Waits for ten more requests from now on; the target is fixed when the lambda is made. A
    // second file would have had its chance by then.
    const auto goOn = [&files] { return Await([&files, end = files + 10] { return files >= end; }); };
    Open<CHtmlViewWnd>(server.GetAddress());
    // Opening the page allows the first file, and none of the later attempts may add one.
    ASSERT_TRUE(Await([&saved] { return saved == 1; }) && goOn());
    EXPECT_EQ(saved, 1);
    // One press in the page allows exactly one more.
    input::Click(Page(), {300, 300});
    ASSERT_TRUE(Await([&saved] { return saved == 2; }) && goOn());
    EXPECT_EQ(saved, 2);
}

TEST_F(Web, WithoutABrowserThePageOpensInAWindowOfTheProgram)
{
    std::atomic<bool> isAsked = false;
    const CHttpServer server([&isAsked](const WebRequest&) {
        isAsked = true;
        return WebReply{.body = "<p>help"};
    });
    Open<CHtmlViewWnd>(kLeaders); // the engine starts while it can still find its programs
    const CString path = std::getenv("PATH");
    // No browser can be found on this path, so OpenUrlInBrowser has to do without one.
    setenv("PATH", "/nowhere", 1);
    OpenUrlInBrowser(server.GetAddress());
    // The path may return only when the page has been requested, for by then the search for a
    // browser is over.
    EXPECT_TRUE(Await([&isAsked] { return isAsked.load(); }));
    setenv("PATH", path.c_str(), 1);

    auto* const window = dynamic_cast<CHtmlMsgDlg*>(GetActiveWindow());
    ASSERT_TRUE(window);
    // The window must not be modal: he can go on working beside it.
    EXPECT_TRUE(GetFrame().IsWindowEnabled());
    CKYHtmlCtrl* page = nullptr;
    // The page lies two levels below the window, and the first control of its kind is taken.
    for (const CWnd* const child : window->GetChildren())
        for (CWnd* const part : child->GetChildren())
            if (!page) page = dynamic_cast<CKYHtmlCtrl*>(part);
    EXPECT_TRUE(page && AwaitText(*page, "help") && page->IsWindowVisible());
    // It turns null when the window object goes, so the last check proves that closing does not
    // merely hide it.
    const WndPtr<CHtmlMsgDlg> shown(window);
    input::Close(*window);
    EXPECT_TRUE(Await([&shown] { return !shown; }));
}

TEST(Downloads, TakeOnlyAPlainName)
{
    // The query goes first, with the slashes in it; the name is what then follows the last slash.
    EXPECT_EQ(GetDownloadPath("https://h/a/tool.run?from=/x/y"), "Temp\\tool.run");
    // No name, the names of directories, and a backslash, which would separate folders on this
    // system: each could lead to a place other than a new file in Temp, so each gives an empty
    // path.
    for (const char* const address : {"", "https://h/a/", "https://h/..", "https://h/.", "https://h/a\\ky.ini"})
        EXPECT_EQ(GetDownloadPath(address), "") << address;
}

TEST_F(Web, APageHasItsFileDownloaded)
{
    const CHttpServer server([](const WebRequest& request) {
        // "/tool.run" sends the caller on to "/real", which exists; all else is missing. Location
        // goes along with each answer but means something only with 302.
        WebReply reply{.status = request.target == "/real" ? 200 : request.target == "/tool.run" ? 302 : 404};
        reply.headers.Set("Location", "/real");
        // The body repeats the path that was asked for, so the stored file tells which request
        // filled it.
        reply.body = request.target;
        return reply;
    });
    Open<CHtmlViewWnd>(kLeaders);
    ASSERT_TRUE(AwaitText(Page(), "权值股"));
    // Has the page call DownloadFile, answers the box that follows and returns its text. It also
    // checks what the script got: "1" for a stored file, "0" for none.
    const auto download = [&](const CString& name, const CString& answer) {
        InPage("window.answer = ''");
        CString told;
        const auto read = [&told] {
            // Only a box above the download's dialog counts, not that dialog itself, and only the
            // first one is kept.
            if (told.empty() && IsBoxOver<CDownloadInstallDlg>()) told = input::AnswerBox(DialogResult::Ok);
        };
        CReader reader(read);
        // Fired and not waited for: the script's answer lands in a variable, which is read once
        // the box is gone.
        Page().FireEvent("eval", {Format("answer = external.DownloadFile('', '%s')", server.GetAddress() + name)});
        EXPECT_TRUE(Await([&] { return !told.empty() && InPage("answer") == answer; })) << name;
        return told;
    };
    EXPECT_EQ(download("gone.run", "0"), CString(text::DownloadFailed));
    // A failed download must not leave the server's error text behind under the name of the file.
    EXPECT_FALSE(FileExists("Temp\\gone.run"));
    const CString told = download("tool.run", "1");
    EXPECT_TRUE(told.ends_with(FindPath("Temp\\tool.run"))) << told;
    CString contents;
    EXPECT_TRUE(ReadFile("Temp\\tool.run", contents));
    EXPECT_EQ(contents, "/real");
}

TEST(ProfileLinks, CarrySymbolAndList)
{
    // Each case has a link, the symbol with its list, and the address for the server. The list
    // behind the bar and the command behind the semicolon leave the address, and "&amp;" becomes
    // "&". In the third case "sub=1" contains "b=1", but only a whole parameter of that name is
    // the symbol; its "%2A" is read as "*".
    const std::array<const char*, 3> cases[] = {
        {"http-F10://h/p?b=2330.TW|1,L1;SetSymbolToDoc&amp;c=2", "2330.TW|1,L1", "https://h/p?b=2330.TW&c=2"},
        {"http-F10://h/p?x=1&@symbolid=2330.TW&@funcid=3", "2330.TW", "https://h/p?x=1&@symbolid=2330.TW&@funcid=3"},
        {"https://h/p?sub=1&b=FITX%2A1.TF|L1", "FITX*1.TF|L1", "https://h/p?sub=1&b=FITX*1.TF"},
        {"http-F10://h/p", "", "https://h/p"},
    };
    for (const auto& [link, symbol, address] : cases) {
        EXPECT_EQ(ProfileLink::Parse(link).symbol.ToText(), symbol);
        EXPECT_EQ(ProfileLink::Parse(link).ToHttpsUrl(), address);
    }
}

TEST_F(Web, TheProfileFollowsItsSymbolRoundTheList)
{
    auto& view = Open<CF10ProfileView>(Format("http-F10://[Kyro.HTMLSERVER]/company/profile?b=2330.TW|%s", kList));
    ASSERT_TRUE(AwaitText(Page(), "2330.TW"));
    // The strip above the page has its own quote, which does not come with the page.
    EXPECT_TRUE(Await([&view] { return view.GetStrip().GetStockKey()->IsQuoteValid(); }));
    SavePicture("web-profile");
    // From the first symbol the step back goes round to 1101.TW, the last one.
    Run(cmd::PreviousSymbol);
    ASSERT_TRUE(AwaitText(Page(), "1101.TW"));
    EXPECT_EQ(view.GetStrip().LayoutItems().front().text, GetSymbolName("1101.TW"));
    EXPECT_EQ(GetDocument().GetTitle(), "基本分析页面-速览(1101)");
    Run(cmd::GoBack);
    ASSERT_TRUE(AwaitText(Page(), "2330.TW"));
    EXPECT_EQ(view.GetSymbolText(), "2330.TW");

    // A mark in the document: once it is missing, the page has been loaded again, here because of
    // the message about the connection.
    InPage("window.former = 1");
    SendMessage(view.GetSafeHwnd(), WM_KYSNEWS(KYSCommand{ProgramEvent::ConnectionState, "3 "}));
    EXPECT_TRUE(Await([this] { return InPage("typeof former") == "undefined"; }));

    // The page says which company it now shows. The strip follows although the view was given no
    // new link.
    InPage("external.SetPageContext('TW', '2317.TW', '')");
    EXPECT_EQ(view.GetStrip().LayoutItems().front().text, GetSymbolName("2317.TW"));

    GetFrame().GetSymbolInput().SetSymbolOnPage("NONE.TW");
    EXPECT_TRUE(AwaitText(Page(), text::NoBasicAnalysis));
    // HandleCodeInput opens a box and returns only when it is closed, so the answer has to be
    // given during the call.
    input::During({[] { input::AnswerBox(DialogResult::Ok); }}, [&view] { EXPECT_TRUE(view.HandleCodeInput("*999")); });
}

TEST_F(Web, AProfileOnPaperSaysWhoseItIs)
{
    auto& view = Open<CF10ProfileView>("http-F10://[Kyro.HTMLSERVER]/company/profile?b=2330.TW");
    ASSERT_TRUE(AwaitText(Page(), "2330.TW"));
    // Prints the first sheet into a picture and returns its bytes, so that two prints can be
    // compared as a whole.
    const auto draw = [&] {
        CPrintInfo info{.sheet = PrinterSettings().GetSheetSize()};
        EXPECT_TRUE(view.BeginPrinting(info));
        CPrinterDC dc(info.sheet);
        view.PrintDraw(dc, info);
        return dc.GetPicture({1000, 1000}).ToFile("BMP");
    };
    const CString ofOne = draw();
    // Only the strip gets another symbol; the page below stays. Any difference between the
    // pictures therefore comes from the quote above it.
    view.GetStrip().SetSymbol({"2317.TW", {}});
    EXPECT_FALSE(draw() == ofOne) << "the quote of the company stands above its page";
}

TEST_F(Web, ATableThatIsLongerThanASheetBeginsOnTheFirstWhichIsWhite)
{
    // Lying on its side the sheet is low, so the table needs more than one.
    PrinterSettings landscape;
    landscape.orientation = Orientation::Landscape;
    auto& view = Open<CF10ProfileView>("http-F10://[Kyro.HTMLSERVER]/company/profile?b=2330.TW&c=3");
    ASSERT_TRUE(AwaitText(Page(), "法人买卖超"));
    CPrintInfo info{.sheet = landscape.GetSheetSize()};
    ASSERT_TRUE(view.BeginPrinting(info));
    CPrinterDC dc(info.sheet);
    view.PrintDraw(dc, info);
    const CBitmap sheet = dc.GetPicture(info.sheet);
    const int width = sheet.GetSize().cx, height = sheet.GetSize().cy;
    // A point near the lower right corner, beside the table, gives the ground that the other
    // pixels are compared with.
    const COLORREF ground = sheet.GetPixel({width * 9 / 10, height * 9 / 10});
    // The height of the quote's line, turned from units of the sheet into pixels of the picture.
    const int firstLine = (info.GetRoom().top + 50) * height / info.sheet.cy;
    EXPECT_EQ(ground, RGB(255, 255, 255));
    EXPECT_EQ(sheet.GetPixel({width * 9 / 10, firstLine}), ground) << "beside the quote";
    bool hasTable = false;
    // Goes down one column of pixels through the lower half. One that differs from the ground is
    // enough to show that the table has begun on this sheet and was not pushed to the next.
    for (int y = height / 2; y < height * 9 / 10; ++y)
        hasTable |= sheet.GetPixel({width / 10, y}) != ground;
    EXPECT_TRUE(hasTable) << "its lower half is empty";

    ASSERT_GT(info.pageCount, 1);
    info.page = 2;
    // Each sheet gets a device of its own, so nothing of the first can be seen on the second.
    CPrinterDC next(info.sheet);
    view.PrintDraw(next, info);
    const CBitmap nextSheet = next.GetPicture(info.sheet);
    // The color of the paper scheme, since a print does not use the colors of the screen.
    const COLORREF header = GetSchemeColor(color::HeaderGround, kPaperScheme);
    bool hasHeader = false;
    // The heading must be repeated at the top, so only the first quarter of the sheet is searched.
    for (int y = 0; y < height / 4; ++y)
        hasHeader |= nextSheet.GetPixel({width / 10, y}) == header;
    EXPECT_TRUE(hasHeader) << "nobody knows what its columns are";
}

TEST_F(Web, AnotherCompanyOpensAtTheChapterThatHeReads)
{
    Open<CF10ProfileView>("http-F10://[Kyro.HTMLSERVER]/company/profile?b=2308.TW");
    const auto shows = [this](const char* page) {
        return Await([&] { return Find(Page().Evaluate("document.title"), page) >= 0; });
    };
    ASSERT_TRUE(shows("(2308) 速览"));
    // Counting starts at 0, so this is the third chapter.
    InPage("document.querySelectorAll('nav a')[2].click()");
    ASSERT_TRUE(shows("(2308) 股利股本"));
    GetFrame().GetSymbolInput().SetSymbolOnPage("2317.TW");
    // The chapter stays with another company. TSE.TW after it opens at the first chapter again.
    EXPECT_TRUE(shows("(2317) 股利股本"));
    GetFrame().GetSymbolInput().SetSymbolOnPage("TSE.TW");
    EXPECT_TRUE(shows("(TSE) 速览"));
}

TEST_F(Web, AProfileWithoutAListTakesTheLastOneOfTheSameCustomer)
{
    constexpr const char* kProfile = "http-F10://[Kyro.HTMLSERVER]/company/profile?b=";
    const auto getList = [&](const CString& symbol) {
        return Open<CF10ProfileView>(kProfile + symbol).GetSymbolListText();
    };
    // This link brings the list; the next one has none and must take it over.
    EXPECT_EQ(getList(Format("2330.TW|%s", kList)), kList);
    EXPECT_EQ(getList("2317.TW"), kList);
    // As the name changes, the list is forgotten, for it belonged to the customer before.
    GetLoginInfo().userName = "first";
    TakeCustomer("second", {});
    EXPECT_EQ(getList("1101.TW"), "");
}

TEST_F(Web, TheProfileOfAnIndexCountsMoney)
{
    auto& view = Open<CF10ProfileView>("http-F10://[Kyro.HTMLSERVER]/company/profile?b=TSE.TW");
    ASSERT_TRUE(AwaitText(Page(), "TSE.TW"));
    EXPECT_TRUE(Await([&view] { return view.GetStrip().GetStockKey()->IsQuoteValid(); }));
    const CString total = view.GetStrip().LayoutItems().back().text;
    ASSERT_TRUE(total.ends_with("亿")) << total;
    // A wide range, because the amount varies with the market. A total in the wrong unit would
    // still fall outside it.
    EXPECT_GT(ToDouble(total), 1);
    EXPECT_LT(ToDouble(total), 10'000);

    // Each span has its highest and its lowest close.
    const char* const kRanges = "[...document.querySelectorAll('tr')].map(r => [...r.cells].map(c => "
                                "parseFloat(c.innerText))).filter(r => r.length == 4 && r[2] > 0)"
                                ".filter(r => r[3] > r[2] / 2 && r[3] <= r[2]).length";
    // Counts the rows of four cells whose last figure is at most the third and more than half of
    // it. Headings give no number, fail the comparison and drop out.
    EXPECT_EQ(InPage(kRanges), "4");
}

TEST_F(Web, TheAnalysisStepsToTheEndOfItsList)
{
    Open<CBaseAttrViewWnd>(Format("module://7?X;PG,2330.TW|%s", kList));
    ASSERT_TRUE(AwaitText(Page(), "2330.TW"));
    // Here the list has ends, unlike in the profile, where the same command goes round: at the
    // first symbol there is no way back.
    EXPECT_FALSE(GetFrame().GetCommandFace(cmd::PreviousSymbol).IsEnabled());
    Run(cmd::NextSymbol);
    // The second step follows without a wait for the page, and it must start from 2317.TW, not
    // from the symbol still on display.
    Run(cmd::NextSymbol);
    EXPECT_FALSE(GetFrame().GetCommandFace(cmd::NextSymbol).IsEnabled());
    ASSERT_TRUE(AwaitText(Page(), "1101.TW"));
    // The link is written anew with the present symbol, while the list stays whole.
    EXPECT_EQ(GetLink(), Format("module://7?1101.TW|%s", kList));

    // The style says "16px" or the like, of which ToInt takes the number.
    const auto getSize = [this] { return ToInt(Page().Evaluate("getComputedStyle(document.body).fontSize")); };
    const int size = getSize();
    Run(cmd::LargerFont);
    // The new size must reach the page that is already shown.
    EXPECT_TRUE(Await([&] { return getSize() > size; }));
    Run(cmd::DefaultFont);
    EXPECT_TRUE(Await([&] { return getSize() == size; }));
    GetSysParam().fontSize = kFontSizes.back();
    // Writing the setting alone changes no window; this message tells them all.
    SendMessageToDescendants(GetFrame().GetSafeHwnd(), WM_FONTCHANGED());
    EXPECT_TRUE(Await([&] { return getSize() > size; }));
    SavePicture("web-analysis");
}

TEST_F(Web, AFixedPageKeepsItsValuesUpToDate)
{
    Open<CFixViewWnd>("module://2?TSE.TW");
    const auto getIndex = [this] {
        // Until the element exists the script gives an empty text, which does not count as a
        // value.
        return ToDouble(Page().Evaluate("document.getElementById('sp001')?.innerText ?? ''"));
    };
    ASSERT_TRUE(Await([&] { return getIndex() > 0; }));
    const double before = getIndex();
    LetTimePass();
    // An empty moment during the update is no change: the new value must be above 0 as well as
    // different.
    EXPECT_TRUE(Await([&] { return getIndex() > 0 && getIndex() != before; }));
    SavePicture("web-fixed");
}

TEST_F(Web, AFixedPageWithScriptsOpensLinks)
{
    Open<CFixViewExWnd>("module://22?TSE.TW");
    // The wait for a figure makes sure that the page is up before a script is sent to it.
    ASSERT_TRUE(Await([this] { return ToDouble(InPage("document.getElementById('sp001')?.innerText ?? ''")) > 0; }));
    Page().FireEvent("eval", {"external.OpenTypedLink62('module://7?2330.TW')"});
    EXPECT_TRUE(Await([this] { return GetLink() == "module://7?2330.TW"; }));
}

TEST_F(Web, TextPagesAreChosenByTheirNumber)
{
    const CTeleViewWnd& view = Open<CTeleViewWnd>("module://3");
    const auto shows = [&view](const char* text) {
        return Await([&] { return Find(Join(view.GetRows(), ""), text) >= 0; });
    };
    ASSERT_TRUE(shows("目录"));
    SavePicture("web-text-index");
    // The short form is filled up: "5.hk" becomes 0005.HK, as the link at the end shows.
    input::Type("5.hk");
    input::PressKey(VK_RETURN);
    ASSERT_TRUE(shows("买盘"));
    const std::vector<CString> before = view.GetRows();
    LetTimePass();
    EXPECT_TRUE(Await([&] { return view.GetRows() != before; }));
    SavePicture("web-text");
    for (const char* const wrong : {"5.SZ", "12345", ".HK"}) {
        input::Type(wrong);
        // The box appears while the Enter key is being handled, so the key is pressed within
        // During and the box answered from there.
        input::During({[] { EXPECT_EQ(input::AnswerBox(DialogResult::Ok), CString(text::BadPageNumber)); }},
                      [] { input::PressKey(VK_RETURN); });
        // A refused number leaves the present page in its place.
        EXPECT_EQ(GetLink(), "module://3?0005.HK");
    }
}

TEST_F(Web, AnAddressThatHeTypesTakesThePlaceOfTheOneBefore)
{
    // The file has a single pane of the user's kind, without an address.
    PageModel pages;
    CPaneDescriptor& tab = *pages.pages.emplace_back()->panes.emplace_back()->tabs.emplace_back();
    tab.rect = {1, 1, 999, 999};
    tab.mode = pane::User;
    ASSERT_TRUE(SavePageFile("User\\Page\\own.kyp", pages, PagePlace::User));
    auto& page = Open<CPageViewWnd>("page://User\\Page\\own.kyp");

    // The wizard's commands run from the first kind of pane on, and kinds count from 1, hence the
    // 1 taken off.
    constexpr CommandId kWizard{cmd::StartWizard.first + pane::User - 1};
    for (const CommandId command : {cmd::PaneSettings, kWizard}) {
        // The number of the command makes the two addresses differ, so what the first round has
        // stored cannot pass for the second.
        const CString address = Format("page%d.example", command.value);
        input::During({[&] { input::Type(address); }, [] { input::PressKey(VK_RETURN); }}, [&] {
            EXPECT_TRUE(GetFrame().ExecuteCommand(command));
            input::Settle();
        });
        // Read from the pane's settings and not from its page, which has no server behind it.
        const CModeData* const settings = page.GetActivePaneWnd()->GetCurrentModeData();
        EXPECT_EQ(static_cast<const CUserPaneModeData&>(*settings).linkAddr, address);
    }
}

TEST_F(Web, APaneShowsThePageOfItsSettings)
{
    PageModel pages;
    PageData& page = *pages.pages.emplace_back();
    page.content = "Warrant";
    // Two items, each with a number and a name. The number of the active one goes to the server.
    page.linkAddr = "25220_认购,25221_认售";
    CPaneDescriptor& tab = *page.panes.emplace_back()->tabs.emplace_back();
    tab.rect = {1, 1, 999, 999};
    tab.mode = pane::User;
    auto& stored = static_cast<CUserPaneModeData&>(*tab.NeedModeData(pane::User));
    stored.init = true;
    stored.activeItem = 25221;
    ASSERT_TRUE(SavePageFile("User\\Page\\web.kyp", pages, PagePlace::User));

    auto& pane = dynamic_cast<CUserPaneWnd&>(*Open<CPageViewWnd>("page://User\\Page\\web.kyp").GetActivePaneWnd());
    CKYHtmlCtrl& shown = pane.GetSink().GetHtmlCtrl();
    // Neither the pane nor its settings have an address yet, so a notice takes the place of the
    // page.
    ASSERT_TRUE(AwaitText(shown, text::NoWebAddress));
    stored.linkAddr = kLeaders;
    pane.ApplyModeSetting(stored);
    ASSERT_TRUE(AwaitText(shown, "权值股"));
    // The address itself has no query; the pane has added the item that is chosen in its settings.
    EXPECT_EQ(shown.Evaluate("location.search"), "?item=25221");
    // A page inside a pane must not become the link of the whole document.
    EXPECT_EQ(GetDocument().GetLink().GetKind(), LinkKind::Page);

    CMgrKys& login = GetServices()->GetMgrKys();
    GetDocument().SetModifiedLevel(ModifiedLevel::None);
    login.Logout();
    // Applied while nobody is logged in, so the notice appears. After the login the page comes by
    // itself, without new settings.
    pane.ApplyModeSetting(stored);
    ASSERT_TRUE(AwaitText(shown, text::ServerNeeded));
    ASSERT_TRUE(login.HandleConn("customer", "password", login));
    ASSERT_TRUE(AwaitText(shown, "权值股"));

    CWnd& fold = *pane.GetSink().GetDlgItem(9653);
    EXPECT_FALSE(fold.IsWindowVisible()); // nobody could take the room
    // Goes up from the pane to the window that divides the page, since only a second part can take
    // the room that folding frees.
    CWnd* split = &pane;
    while (!dynamic_cast<CPageSplitWnd*>(split))
        split = split->GetParent();
    ASSERT_TRUE(static_cast<CPageSplitWnd*>(split)->Split(Division::Columns, 2));
    SavePicture("web-pane");
    const int width = pane.GetClientRect().Width();
    input::Click(fold, {5, 5});
    // A narrow strip with the button stays, so that the pane can be unfolded again.
    EXPECT_TRUE(Await([&pane] { return pane.GetClientRect().Width() < 30; }));
    SavePicture("web-pane-folded");
    ASSERT_TRUE(GetFrame().ExecuteCommand(cmd::LockPage)); // which must not keep it folded
    input::Click(fold, {5, 5});
    // Unfolding restores the very width from before, not some share of the room.
    EXPECT_TRUE(Await([&] { return pane.GetClientRect().Width() == width && shown.IsWindowVisible(); }));
    GetDocument().SetModifiedLevel(ModifiedLevel::None);
}

TEST_F(Web, AChartsPeriodIsReportedInTheBar)
{
    // Calls the registered function as a chart does. The frame stands in for the chart, because
    // only its main window is looked up.
    GetPeriodReport()(GetFrame(), {"2330.TW", "2026-12-01", "2026-12-10"});
    CWnd* bar = nullptr;
    ASSERT_TRUE(Await([&] {
        for (CWnd* const child : GetFrame().GetChildren())
            if (child->GetWindowText().ends_with("区间统计")) bar = child;
        return bar && bar->IsWindowVisible();
    }));
    // The page is the child of the bar's content, which is the first child of the found window.
    auto& page = dynamic_cast<CKYHtmlCtrl&>(*bar->GetChildren().front()->GetChildren().front());
    // The dates go in as "2026-12-01" and appear on the page without hyphens.
    ASSERT_TRUE(AwaitText(page, "20261201"));
    EXPECT_EQ(page.Evaluate("document.querySelector('td').innerText"), "20261210");
}

TEST_F(Web, TheSignedRequestGoesToNoForeignHost)
{
    // -1 means that nobody has called yet, which keeps a request that never came apart from one
    // with an empty body.
    std::atomic<int> received = -1;
    const CHttpServer foreign([&received](const WebRequest& request) {
        if (request.target == "/") received = static_cast<int>(request.body.size());
        return WebReply{.body = "<p>elsewhere"};
    });
    // The dialog starts at the server of the login with a request of its own. The foreign address
    // comes only later, from the page.
    KycWebDlg dialog(&GetFrame(), "https://" + GetHost() + "/notice", {.body = "UID=guest"});
    const auto follow = [&] {
        CKycWebWnd& page = dialog.GetWebWnd();
        EXPECT_TRUE(AwaitText(page, "示范"));
        // "{" is no JSON and gives 0; 7 is JSON without Params, which is logged and gives 1.
        // Neither goes anywhere.
        EXPECT_EQ(page.CallAndWait("eval", {"external.KYCNavigate('{') + external.KYCNavigate('7')"}), "01");
        page.FireEvent("eval", {Format(R"(external.KYCNavigate('{"Params": ["%s"]}'))", foreign.GetAddress())});
        EXPECT_TRUE(Await([&received] { return received >= 0; }));
        // Any value but "N" closes without the notice about unfinished work, so the dialog ends
        // with Ok.
        page.SetFrameNamedValue("closewin", "Y");
    };
    EXPECT_EQ(input::Run(dialog, {follow}), DialogResult::Ok);
    // The foreign server was called, but the signed text did not come along.
    EXPECT_EQ(received, 0);
}

TEST_F(Web, ASubmittedSignatureEndsTheLogin)
{
    KycWebDlg dialog(&GetFrame(), "https://" + GetHost() + "/notice", {});
    CString told;
    bool isSubmitted = false;
    CReader reader([&] {
        // The first look after the page is complete submits, once. Later looks take the other
        // branch and answer the first box above the dialog.
        if (dialog.GetWebWnd().IsComplete() && !std::exchange(isSubmitted, true))
            dialog.GetWebWnd().FireEvent("eval", {"external.KYCSubmit()"});
        else if (told.empty() && IsBoxOver<KycWebDlg>()) told = input::AnswerBox(DialogResult::Ok);
    });
    EXPECT_EQ(GetFrameMgr()->DoModalDialog(dialog), DialogResult::Cancel);
    EXPECT_EQ(told, CString(text::KycSubmitted));
    // The logout follows after the dialog has ended, so its result has to be waited for.
    EXPECT_TRUE(Await([] { return GetFrameMgr()->GetConnectionState() == ConnectState::LoggedOut; }));
}
} // namespace
