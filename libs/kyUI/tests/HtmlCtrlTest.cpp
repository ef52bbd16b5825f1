/*
 * Tests the HTML control against a live browser engine and small HTTP servers inside the test
 * process. The fixture is at once the parent window, the object that pages call through the
 * bridge, and the listener that records navigation and clicks. Two sites, one counted as own and
 * one as foreign, note what requests bring with them, so a test navigates and then waits for the
 * site's report. Other tests make pages hang, die, lose their server or end during printing, and
 * check the fault text and the recovery. Nearly everything arrives asynchronously, so results are
 * awaited while messages go on being handled.
 */
#include "browser/WebEngine.h"
#include "core/File.h"
#include "core/HttpServer.h"
#include "core/Process.h"
#include "core/Thread.h"
#include "edition/Language.h"
#include "kyUI/HtmlExternal.h"
#include "kyUI/HtmlMessage.h"
#include "resources/texts/Browser.h"
#include "testing/Steps.h"
#include "ui/Bitmap.h"
#include "ui/Dialog.h"
#include "ui/Printing.h"
#include "ui/Timer.h"
#include "ui/Wait.h"

#include <gtest/gtest.h>

#include <atomic>
#include <csignal>
#include <fstream>
#include <unistd.h>

namespace
{
// Reports three values separated by commas: the answer of the bridge object, the answer to a
// bridge call forged through prompt, and the cookies. A page with full access sends
// "value-of-KEY,value-of-KEY,Secret=s"; one without sends "none,null,".
constexpr const char* kProbe =
    "<script>const seen = window.external && external.GetValue ? external.GetValue('KEY') : 'none';"
    "const forged = prompt('\\x01call', '[\"GetValue\",\"KEY\"]');"
    "fetch('/report?' + seen + ',' + forged + ',' + document.cookie)</script>";

// The system gives it to nobody else while no server is there.
int GetOwnPort() { return 10'000 + ::getpid() % 10'000; }

int GetParentProcess(int process)
{
    std::ifstream status(Format("/proc/%d/status", process));
    // If the process has ended meanwhile, the file does not open, the loop does not run and the
    // answer is 0, which also ends the climb in FindOwnRenderers.
    for (CString line; std::getline(status, line);)
        if (line.starts_with("PPid:")) return ToInt(Trim(Mid(line, 5)));
    return 0;
}

// The engine's helpers, which this process has started, start them; they start nobody.
std::vector<int> FindOwnRenderers()
{
    const std::vector<int> all = FindProcesses("QtWebEngineProcess");
    std::vector<int> renderers;
    for (const int process : all) {
        // The climb starts at the grandparent, so a helper started directly by this process is
        // passed over. It ends at this process, at process 1 or at 0, and only the first of these
        // makes the candidate ours. Engines of other programs are thus left alone.
        int above = GetParentProcess(GetParentProcess(process));
        while (above > 1 && above != getpid())
            above = GetParentProcess(above);
        // The count uses GetParentProcess as its projection: it finds how many of the listed
        // processes have this one as their parent.
        if (above == getpid() && std::ranges::count(all, process, GetParentProcess) == 0) renderers.push_back(process);
    }
    return renderers;
}

// "/probe" tells by "/report" what its script can reach; "/go?A" leads to A, and "/frame?A" holds A. "/form" sends
// itself once, and "/links" has a link to "/file". "/hasty" asks for "NEXT" as soon as it is complete. "/send?A" sends
// a form to A, and so does "/boxed?A", from a frame that the engine gives no name.
class Site
{
public:
    Site(CHttpServer::Security security, CString host)
        : server_([this](const WebRequest& request) { return Answer(request); }, 0, security), host_(std::move(host))
    {
    }
    // Both sites listen on this machine; only the host name in the address differs. That is enough
    // for the engine to treat them as different origins.
    CString At(const CString& path) const { return Replace(server_.GetAddress(), "127.0.0.1", host_) + path; }
    CString AwaitReport()
    {
        CString report;
        // The temporary lock lives until the end of the whole return expression, so it also covers
        // the reading of report_ after the comma.
        EXPECT_TRUE(Await([&] { return std::lock_guard(lock_), !report_.empty(); }));
        const std::lock_guard locked(lock_);
        // Both values are emptied as they are read, so the next call waits for a new report. The
        // header mark covers every request since the last reading, not just the one to "/report".
        return std::exchange(report_, {}) + (std::exchange(hadHeader_, false) ? " with header" : "");
    }
    int CountSent() const { return sent_; }
    CString AwaitSender() // by what the form names him that was sent here
    {
        EXPECT_TRUE(Await([&] { return std::lock_guard(lock_), sender_.has_value(); }));
        const std::lock_guard locked(lock_);
        return *std::exchange(sender_, {});
    }

private:
    WebReply Answer(const WebRequest& request)
    {
        const std::lock_guard locked(lock_);
        const CString path = request.target.substr(0, request.target.find('?'));
        // Only the first question mark divides: for "/go?A" the path has 3 characters and the
        // query starts at 4. The query may thus be a full address with a question mark of its own.
        const CString query = Mid(request.target, static_cast<int>(path.size()) + 1);
        hadHeader_ = hadHeader_ || request.headers.Find("Secret");
        WebReply reply;
        reply.headers.Set("Content-Type", "text/html");
        if (path == "/report") report_ = query;
        if (path == "/probe") reply.body = kProbe;
        if (path == "/frame") reply.body = "<iframe src='" + query + "'></iframe>";
        if (path == "/form") reply.body = "<form method=post id=f><input name=a value=1></form>";
        // A request with a body is a form that was sent. The reply is the same form again, so the
        // page that follows looks no different and only the counter tells.
        if (path == "/form" && !request.body.empty()) ++sent_;
        if (path == "/send")
            reply.body = "<form method=post target=_top action='" + query +
                         "'><input name=a></form>"
                         "<script>document.forms[0].submit()</script>";
        if (path == "/boxed")
            reply.body =
                "<iframe sandbox='allow-scripts allow-forms allow-top-navigation' src='/send?" + query + "'></iframe>";
        // Applies to every path, since forms are also sent to the bare address. Possible values
        // are "header cookie", "header ", "cookie" and "".
        if (!request.body.empty())
            sender_ = CString(request.headers.Find("Secret") ? "header " : "") +
                      (request.headers.Find("Cookie") ? "cookie" : "");
        if (path == "/links") reply.body = "<a href='/file' style='font-size:60px'>file</a>";
        if (path == "/hasty") reply.body = "<body onload='external.GetValue(\"NEXT\")'>";
        if (path == "/file") reply.headers.Set("Content-Type", "application/octet-stream"), reply.body = "contents";
        // The suggested name tries to climb two folders up, to see whether the control keeps only
        // its last part.
        if (path == "/path") reply.headers.Set("Content-Disposition", "attachment; filename=\"../../" + query + "\"");
        if (path == "/go") reply.status = 302, reply.headers.Set("Location", query);
        return reply;
    }

    std::mutex lock_;
    CString report_;
    bool hadHeader_ = false;
    std::atomic<int> sent_ = 0;
    // Optional, because an empty text is a full answer here: a form came, with neither header nor
    // cookie.
    std::optional<CString> sender_;
    // Declared after everything that Answer uses, so the server is destroyed before the lock and
    // the recorded values are.
    CHttpServer server_;
    const CString host_;
};

class HtmlCtrl : public CWnd, public CHtmlExternal, public testing::Test
{
protected:
    static constexpr ControlId<CKYHtmlCtrl> kId{1};
    static constexpr Message<void()> kGoOn{0x501};

    HtmlCtrl()
    {
        LoadLanguageLibrary(1);
        // The own address ends in a slash, and the slash added to the other side lets the bare
        // address match too. The closing slash keeps port 4000 from matching 40001. The address is
        // copied into the lambda, which therefore does not depend on the fixture.
        const auto isOwn = [own = own.At("")](const CString& address) { return (address + "/").starts_with(own); };
        const auto tell = [isOwn](const CString& address) {
            HttpHeaders values;
            if (isOwn(address)) values.Set("Secret", "s");
            return values;
        };
        // The trust settings are global. The same function serves for headers and for cookies,
        // which is why the probe finds "Secret" in both places.
        GetWebTrust() = {isOwn, tell, tell};
        On(kGoOn, &HtmlCtrl::GoOn);
        On(kId, HCN_SYMBOLCLICK, &HtmlCtrl::Hear);
        On(kId, HCN_SYMBOLDBLCLK, &HtmlCtrl::HearOfDoubleClick);
        On(kId, HCN_SYMBOLMENU, &HtmlCtrl::Hear);
        On(kId, HCN_LINK, &HtmlCtrl::Hear);
        Create({.rect = {0, 0, 600, 400}, .style = WS_VISIBLE});
        html.Create(*this, kId.value, GetClientRect());
        html.SetHtmlExternal(this);
    }
    ~HtmlCtrl() override
    {
        // The window goes first, while the members that its handlers write to still exist. Only
        // then is the global trust emptied for the next test.
        DestroyWindow();
        GetWebTrust() = {};
    }

    CString GetValue(Text key, Text parameter) override
    {
        // Posted instead of called, so that the page's script has its answer before the control
        // leaves that page.
        if (key == "NEXT") PostMessage(GetSafeHwnd(), kGoOn());
        return "value-of-" + key + parameter;
    }
    CString GetFrameValue(int index) override { return std::to_string(index); }
    void OnBeforeNavigate(Text address) override { left.push_back(address); }
    void OnDocumentComplete(Text address) override { complete.push_back(address); }
    void GoOn()
    {
        complete.clear(); // until then it may well end
        html.Navigate(own.At("next"));
    }
    // Texts are appended, so a click that is reported twice, or one that should have been silent,
    // shows in the comparison.
    void Hear(const CString& text) { heard += text; }
    // Overwrites, because the single clicks that belong to a double click may already have been
    // heard.
    void HearOfDoubleClick(const CString& text) { heard = "twice " + text; }
    void Show(const CString& text)
    {
        html.SetHTML(text);
        ASSERT_TRUE(html.WaitForDocComplete(60'000));
    }

    // The sites are declared before html, so the control is destroyed while both servers still
    // run.
    Site own{CHttpServer::Security::Encrypted, "127.0.0.1"};
    Site foreign{CHttpServer::Security::Clear, "localhost"};
    CKYHtmlCtrl html;
    CString heard;
    std::vector<CString> left, complete;
};

TEST_F(HtmlCtrl, OnlyTheOwnServersPagesGetBridgeHeadersAndCookies)
{
    html.Navigate(own.At("probe"));
    EXPECT_EQ(own.AwaitReport(), "value-of-KEY,value-of-KEY,Secret=s with header");
    // The foreign page is opened directly, through a redirect from the own server, and with the
    // own address inside its query. The last would deceive a check that merely looks for the
    // address somewhere in the text.
    for (const CString& address :
         {foreign.At("probe"), own.At("go?" + foreign.At("probe")), foreign.At("probe?" + own.At(""))}) {
        html.Navigate(address);
        EXPECT_EQ(foreign.AwaitReport(), "none,null,") << address;
    }
    html.SetHTML("<iframe src='" + foreign.At("probe") + "'></iframe>", "http://program.invalid/");
    EXPECT_EQ(foreign.AwaitReport(), "none,null,");
    // An own page inside a foreign frame gets no bridge either. Only the start is compared, since
    // cookies and headers are not the matter here.
    html.Navigate(foreign.At("frame?" + own.At("probe")));
    EXPECT_TRUE(own.AwaitReport().starts_with("none,null,"));
}

TEST_F(HtmlCtrl, NoForeignPageSendsAFormInTheCustomersName)
{
    // Opens the own site first, so that the engine already holds the cookie which the foreign
    // forms must not carry along.
    html.Navigate(own.At("probe"));
    own.AwaitReport();
    for (const auto& [address, sender] : {std::pair(own.At("send?" + own.At("")), "header cookie"),
                                          std::pair(foreign.At("send?" + own.At("")), ""),
                                          std::pair(foreign.At("boxed?" + own.At("")), "")}) {
        html.Navigate(address);
        EXPECT_EQ(own.AwaitSender(), sender) << address;
    }
    // A form that the program itself posts counts as the own server's and carries both.
    html.Navigate(own.At(""), IWebPage::Post{.body = "a=1"});
    EXPECT_EQ(own.AwaitSender(), "header cookie");
}

TEST_F(HtmlCtrl, TheNextCustomerFindsNothingThatAPageHasStored)
{
    html.Navigate(own.At("next"));
    ASSERT_TRUE(html.WaitForDocComplete(60'000));
    // Storage belongs to an origin, so the same own page is used before and after. Refreshing then
    // shows whether the value survived the forgetting.
    ASSERT_EQ(html.Evaluate("localStorage.his = 'shares'"), "shares");
    ForgetWebSession();
    html.Refresh();
    ASSERT_TRUE(html.WaitForDocComplete(60'000));
    EXPECT_EQ(html.Evaluate("localStorage.his ?? 'nothing'"), "nothing");
}

TEST_F(HtmlCtrl, CallsGoBothWaysWhateverTheirArguments)
{
    Show("<script>function echo(a) { return external.GetValue(a, 5, 'more') + external.GetFrameValue({}) + "
         "external.GetValue() + prompt('\\x01call', '{}') + prompt('\\x01call', '[\"Nothing\", []]') }</script>");
    // The argument holds a quotation mark, a backslash, a line break and a closing script tag,
    // each of which would break a carelessly built call. The result is "value-of-" with the
    // argument and "5", then "0" for the object given as a frame number, then "value-of-" for the
    // call without arguments. The two malformed prompts add nothing.
    EXPECT_EQ(html.CallAndWait("echo", {"\"台\\\n</script>"}), "value-of-\"台\\\n</script>50value-of-");
    EXPECT_EQ(html.CallAndWait("missing", {}), "");
}

TEST_F(HtmlCtrl, ATextFromOutsideRunsNoScriptButTellsOfItsLinks)
{
    html.SetHtmlExternal(nullptr);
    html.SetbHandleLink(true);
    html.SetHTML(
        "<body style='margin:0;font-size:60px;line-height:100px'><a href='#' target='ZelkEvent'>台积(2330.TW)</a>"
        "<br><a href='http://example.invalid/a'>link</a> <a href='module://7' target='_blank'>window</a>"
        "<p id='p'>a</p><script>p.textContent = 'ran'</script>");
    // Called before the text has arrived, so the control must keep the change and apply it later.
    // The third argument ends up as the class. "set" in the body also proves that the script,
    // which would write "ran", did not run.
    html.SetElementText("p", "set", "tr");
    ASSERT_TRUE(html.WaitForDocComplete(60'000));
    EXPECT_NE(html.GetHtmlBody().find("<p id=\"p\" class=\"tr\">set</p>"), CString::npos);
    const std::tuple<CPoint, input::Button, CString> clicks[] = {
        {{30, 50}, input::Button::Left, "2330.TW"},
        {{30, 150}, input::Button::Left, "http://example.invalid/a"},
        {{30, 50}, input::Button::Right, "2330.TW"},
    };
    // Clicks reach their target only once something has been painted, which can be later than the
    // end of loading.
    ASSERT_TRUE(Await([&] { return html.Evaluate("performance.getEntriesByType('paint').length > 0") == "true"; }));
    for (const auto& [at, button, expected] : clicks) {
        heard.clear();
        input::Click(html, at, button);
        EXPECT_TRUE(Await([&] { return !heard.empty(); }));
        EXPECT_EQ(heard, expected);
    }
    heard.clear();
    input::Click(html, {200, 150}); // names no web page
    // Clicking a link that does report gives something to wait for. Had the click before it been
    // heard, its text would stand in front.
    input::Click(html, {30, 150});
    EXPECT_TRUE(Await([&] { return !heard.empty(); }));
    EXPECT_EQ(heard, "http://example.invalid/a");
    input::DoubleClick(html, {30, 50});
    EXPECT_TRUE(Await([&] { return heard == "twice 2330.TW"; })) << heard;
    input::SavePicture(*this, "HtmlText");
}

// The page may just be telling that the former text has arrived.
TEST_F(HtmlCtrl, WhatIsSetInATextStaysHoweverSoonItFollowsAnotherOne)
{
    for (int pause = 0; pause < 60; pause += 5) {
        html.SetHTML("<p id='p'>former</p>");
        // The event is never set, so each wait just handles messages for a moment. Pauses from 0
        // to 55 ms let the second text meet the first at different stages of loading.
        for (const std::int64_t end = GetTickCount() + pause; GetTickCount() < end;)
            WaitWithMessages({CEvent()}, 1);
        html.SetHTML("<p id='p'>later</p><i>text</i>");
        html.SetElementText("p", "set");
        ASSERT_TRUE(html.WaitForDocComplete(60'000));
        EXPECT_EQ(html.GetHtmlBody(), "<body><p id=\"p\">set</p><i>text</i></body>") << pause;
    }
}

// Just as the engine is about to tell its end.
TEST_F(HtmlCtrl, APageThatIsLeftIsNotTakenForTheNextOne)
{
    constexpr int kRounds = 20;
    for (int round = 0; round < kRounds; ++round) {
        complete.clear();
        html.Navigate(own.At("hasty"));
        ASSERT_TRUE(Await([this] { return std::ranges::count(complete, own.At("next")) > 0; }));
        // GoOn empties the list before it navigates, so a late notice about "/hasty" would appear
        // as an extra entry.
        ASSERT_EQ(complete, std::vector{own.At("next")}) << round;
    }
}

// A page above the dialog's default button.
class CPageDlg : public CDialog
{
public:
    CPageDlg() : CDialog(DialogId{0}) {}
    CKYHtmlCtrl page;

private:
    const DialogTemplate* FindTemplate() const override
    {
        static constexpr ControlTemplate kControls[] = {{.kind = ControlKind::Button,
                                                         .id = 1,
                                                         .rect = {10, 170, 90, 194},
                                                         .text = "OK",
                                                         .style = {.defaultButton = true}}};
        static constexpr DialogTemplate kTemplate{.title = "Page", .size = {300, 200}, .controls = kControls};
        return &kTemplate;
    }
    // The button comes from the template and has number 1, the page is added with number 2. Both
    // take part in the dialog's Tab order.
    bool OnInitDialog() override { return page.Create(*this, 2, {0, 0, 300, 160}); }
};

TEST_F(HtmlCtrl, AFormInADialogIsFilledInWithTheKeyboard)
{
    CPageDlg dialog;
    dialog.page.SetHtmlExternal(this);
    const auto fillIn = [&dialog] {
        dialog.page.SetHTML("<form onsubmit='sent.textContent = a.value + \"/\" + b.value; return false'>"
                            "<input id='a'><br><input id='b'><input type='submit'></form><p id='sent'></p>");
        ASSERT_TRUE(dialog.page.WaitForDocComplete(60'000));
        const auto awaitField = [&dialog](const CString& id) {
            return Await([&] { return dialog.page.Evaluate("document.activeElement.id") == id; });
        };
        ASSERT_TRUE(
            Await([&] { return dialog.page.Evaluate("performance.getEntriesByType('paint').length > 0") == "true"; }));
        input::Click(dialog.page, {40, 20});
        ASSERT_TRUE(awaitField("a"));
        input::Type("x");
        input::PressKey(VK_TAB);
        ASSERT_TRUE(awaitField("b"));
        input::Type("y");
        // Return must send the form, not press the dialog's default button. The handler returns
        // false, so the page stays and shows "x/y".
        input::PressKey(VK_RETURN);
        EXPECT_TRUE(Await([&] { return dialog.page.Evaluate("sent.textContent") == "x/y"; }));
        // From the second field, one Tab leads to the submit button and the next one out of the
        // page to the OK button.
        for (int stop = 0; stop < 2; ++stop)
            input::PressKey(VK_TAB);
        EXPECT_TRUE(Await([&dialog] { return dialog.CWnd::GetDlgItem(1)->HasFocus(); }));
        input::PressKey(VK_ESCAPE); // a step of its own would come while this one waits
    };
    // Cancel comes from the Escape key at the end of the step. Ok would mean that Return had
    // reached the default button.
    EXPECT_EQ(input::Run(dialog, {fillIn}), DialogResult::Cancel);
}

TEST_F(HtmlCtrl, AFormIsSentOnlyOnceHoweverOftenItsAnswerIsRefreshed)
{
    html.Navigate(foreign.At("form"));
    ASSERT_TRUE(html.WaitForDocComplete(60'000));
    html.RunDocumentScript("f.submit()");
    // Two departures are expected, the first navigation and the sending of the form. Refreshing
    // makes the third, which fetches the answer without posting the form again.
    ASSERT_TRUE(Await([this] { return foreign.CountSent() == 1 && left.size() == 2 && html.IsComplete(); }));
    html.Refresh();
    ASSERT_TRUE(Await([this] { return left.size() == 3 && html.IsComplete(); }));
    EXPECT_EQ(foreign.CountSent(), 1);
}

TEST_F(HtmlCtrl, ALinkToAFileSavesItAndLeavesThePageAsItIs)
{
    const auto takeFile = [](const CString& notice) {
        // The notice contains the full path, which starts at its first slash. The file is deleted
        // once read, so that nothing stays behind.
        const CString path = notice.substr(notice.find('/'));
        CString contents;
        EXPECT_TRUE(ReadFile(path, contents) && DeleteFile(path)) << notice;
        return contents;
    };
    struct Reader : CCmdTarget {
        void Look()
        {
            // The notice box is modal and holds up the test's own wait, so a timer looks for it
            // and answers. The clock stops first, so no later tick tries to answer again.
            if (!dynamic_cast<CDialog*>(GetActiveWindow())) return;
            clock.Stop();
            notice = input::AnswerBox(DialogResult::Ok);
        }
        CString notice;
        CTimer clock{this, &Reader::Look};
    } reader;
    html.Navigate(foreign.At("links"));
    ASSERT_TRUE(html.WaitForDocComplete(60'000));
    ASSERT_TRUE(Await([&] { return html.Evaluate("performance.getEntriesByType('paint').length > 0") == "true"; }));
    reader.clock.Start(10);
    input::Click(html, {40, 40});
    ASSERT_TRUE(Await([&] { return !reader.notice.empty(); }));
    EXPECT_EQ(takeFile(reader.notice), "contents");
    // Only the first navigation was reported: a download does not count as leaving the page.
    EXPECT_EQ(left.size(), 1u);
    EXPECT_TRUE(html.IsComplete());

    html.Navigate(foreign.At("file")); // without a page that could stay
    // With no page to return to, the notice takes the place of the fault text instead of appearing
    // in a box.
    ASSERT_TRUE(Await([&] { return !html.GetFaultText().empty(); }));
    EXPECT_EQ(takeFile(html.GetFaultText()), "contents");
}

TEST_F(HtmlCtrl, AServerChoosesTheNameOfAFileButNotItsFolder)
{
    const auto save = [this](const CString& address) {
        html.Navigate(foreign.At(address));
        EXPECT_TRUE(Await([&] { return !html.GetFaultText().empty(); }));
        const CString notice = html.GetFaultText();
        return notice.substr(notice.find('/'));
    };
    const CString usual = save("file");
    const CString folder = usual.substr(0, usual.rfind('/') + 1);
    const CString first = save("path?told.sh");
    const CString second = save("path?told.sh");
    // Equal length up to the last slash, together with the same beginning, rules out a folder
    // above as well as one below.
    EXPECT_EQ(first.rfind('/') + 1, folder.length()) << first;
    EXPECT_TRUE(first.starts_with(folder) && second.starts_with(folder)) << second;
    EXPECT_NE(first, second); // nothing of his is written over
    for (const CString& path : {usual, first, second})
        EXPECT_TRUE(DeleteFile(path)) << path;
}

TEST_F(HtmlCtrl, APageThatFailsSaysSoAndCanBeTriedAgain)
{
    html.Navigate("http://127.0.0.1:2/");
    ASSERT_TRUE(Await([&] { return !html.GetFaultText().empty(); }));
    EXPECT_EQ(html.GetFaultText(), CString(text::WebPageNotReached));
    input::SavePicture(*this, "HtmlFault");

    Show("<script>function hang() { for (;;) {} }</script>");
    // Started as an event, because waiting for the result of an endless loop would block the test
    // as well.
    html.FireEvent("hang");
    ASSERT_TRUE(Await([&] { return !html.GetFaultText().empty(); }));
    EXPECT_EQ(html.GetFaultText(), CString(text::WebPageHangs));
    // The point just below the middle is where the fault display takes the click for another try.
    // The same click serves after a renderer has died.
    input::Click(html, GetClientRect().CenterPoint() + CPoint{0, 12});
    ASSERT_TRUE(html.WaitForDocComplete(60'000));
    EXPECT_EQ(html.Evaluate("1 + 1"), "2");
}

TEST_F(HtmlCtrl, WhatIsNoAddressIsTold)
{
    // In turn these have spaces in the host, no host, a port above 65535 and no scheme. Showing a
    // text after each clears the fault, so the next round cannot pass on the old one.
    for (const char* const address : {"http://no such server/", "http://", "http://h:99999/", "nothing"}) {
        html.Navigate(address);
        EXPECT_TRUE(Await([&] { return html.GetFaultText() == CString(text::WebPageNotReached); })) << address;
        Show("<p>former");
        EXPECT_EQ(html.GetFaultText(), "") << address;
    }
}

TEST_F(HtmlCtrl, APageThatWasOnlySlowIsThereAgain)
{
    // The lambda holds a copy of the event and relies on copies sharing one state. Reset by hand,
    // it stays set and lets later requests through too. The limit on the wait keeps the server
    // from being held for ever.
    const CEvent mayAnswer(CEvent::Reset::ByHand);
    const CHttpServer server([mayAnswer](const WebRequest& request) {
        if (request.target == "/wait") mayAnswer.Wait(90'000);
        return WebReply{.body = R"(<p>slow<script>function wait() {
            const request = new XMLHttpRequest();
            request.open('GET', '/wait', false);
            request.send();
        }</script>)"};
    });
    html.Navigate(server.GetAddress());
    ASSERT_TRUE(html.WaitForDocComplete(60'000));
    html.FireEvent("wait");
    ASSERT_TRUE(Await([&] { return html.GetFaultText() == CString(text::WebPageHangs); }));
    mayAnswer.SetEvent();
    EXPECT_TRUE(Await([&] { return html.IsComplete() && html.GetFaultText().empty(); }));
}

TEST_F(HtmlCtrl, APageComesByItselfOnceItsServerIsBack)
{
    const auto answer = [](const WebRequest&) { return WebReply{.body = "<p>back"}; };
    std::optional<CHttpServer> server(std::in_place, answer, GetOwnPort());
    const CString address = server->GetAddress();
    // The server runs first only to give its address and is then taken away. It can return at the
    // same address because the port is fixed rather than chosen by the system.
    server.reset();
    html.Navigate(address);
    ASSERT_TRUE(Await([&] { return !html.GetFaultText().empty(); }));
    server.emplace(answer, GetOwnPort());
    // Nothing navigates again here; the control itself has to notice that the server is back.
    EXPECT_TRUE(Await([&] { return html.IsComplete(); }));
    EXPECT_EQ(html.GetFaultText(), "");
}

// Else one that breaks off each time would ask without end.
TEST_F(HtmlCtrl, APageThatComesByItselfMayAskNoMoreThanBefore)
{
    struct Reader : CCmdTarget {
        void Look()
        {
            if (!dynamic_cast<CDialog*>(GetActiveWindow())) return;
            input::AnswerBox(DialogResult::Ok);
            ++boxes;
        }
        int boxes = 0;
        CTimer clock{this, &Reader::Look};
    } reader;
    const auto answer = [](const WebRequest&) {
        return WebReply{.body = "<script>for (let i = 0; i < 4; ++i) alert('x')</script>"};
    };
    std::optional<CHttpServer> server(std::in_place, answer, GetOwnPort());
    const CString address = server->GetAddress();
    reader.clock.Start(10);
    html.Navigate(address);
    ASSERT_TRUE(html.WaitForDocComplete(60'000));
    // The page asks four times, but only three boxes appear. After the server's return the same
    // page loads by itself, and the count must stay at 3: such a load brings no new allowance.
    EXPECT_EQ(reader.boxes, 3);
    server.reset();
    html.RunDocumentScript("location = '/again'");
    ASSERT_TRUE(Await([&] { return !html.GetFaultText().empty(); }));
    server.emplace(answer, GetOwnPort());
    ASSERT_TRUE(Await([&] { return html.IsComplete(); }));
    EXPECT_EQ(reader.boxes, 3);
}

TEST_F(HtmlCtrl, ARendererThatDiesIsToldAndReplaced)
{
    Show("<p>alive");
    for (const int process : FindOwnRenderers())
        kill(process, SIGKILL);
    ASSERT_TRUE(Await([&] { return !html.GetFaultText().empty(); }));
    EXPECT_EQ(html.GetFaultText(), CString(text::WebPageDied));
    // The text was set directly and has no address, so the control must have kept it to show
    // "alive" again.
    input::Click(html, GetClientRect().CenterPoint() + CPoint{0, 12});
    ASSERT_TRUE(html.WaitForDocComplete(60'000));
    EXPECT_EQ(html.Evaluate("document.body.innerText"), "alive");
}

TEST_F(HtmlCtrl, TheFormerPageDoesNotHideASilentServer)
{
    const CEvent mayAnswer(CEvent::Reset::ByHand);
    const CHttpServer silent([mayAnswer](const WebRequest&) {
        mayAnswer.Wait(90'000);
        return WebReply{.body = "<p>late"};
    });
    Show("<p>former");
    html.Navigate(silent.GetAddress());
    // The former page is complete and still there, yet the missing answer must be reported. Once
    // the server answers, the fault disappears without any action.
    EXPECT_TRUE(Await([&] { return html.GetFaultText() == CString(text::WebPageHangs); }));
    mayAnswer.SetEvent();
    EXPECT_TRUE(Await([&] { return html.IsComplete() && html.GetFaultText().empty(); }));
}

TEST_F(HtmlCtrl, PrintsAllOfALongPage)
{
    Show("<h1>长页</h1><div style='height:2500px;background:#f00'></div>");
    const CSize room = PrinterSettings().GetSheetSize();
    const std::optional<CHtmlPrint> print = html.MakePrint(room);
    ASSERT_TRUE(print);
    EXPECT_EQ(print->GetPageCount(), 3);
    CPrinterDC dc(room);
    print->PrintPage(dc, 2);
    // The middle of the sheet must be red, which shows that the block is continued across pages
    // and not just drawn on the first.
    EXPECT_EQ(dc.GetPixel({room.cx / 2, room.cy / 2}), RGB(255, 0, 0));
}

// Another page is opened meanwhile, or he asks for a second print.
TEST_F(HtmlCtrl, MayEndWhileItIsPrinted)
{
    struct Soon : CCmdTarget {
        void Do()
        {
            clock.Stop();
            work();
        }
        std::function<void()> work;
        CTimer clock{this, &Soon::Do};
    };
    constexpr int kRounds = 10;
    const CSize room = PrinterSettings().GetSheetSize();
    for (int round = 0; round < kRounds; ++round) {
        CKYHtmlCtrl page;
        ASSERT_TRUE(page.Create(*this, kId.value + 1, {0, 0, 300, 300}));
        page.SetHTML("<div style='height:2500px;background:#f00'></div>");
        ASSERT_TRUE(page.WaitForDocComplete(60'000));
        Soon soon;
        // Runs while the outer MakePrint is still handling messages: it asks for a second print
        // and then destroys the window under both.
        soon.work = [&] {
            page.MakePrint(room);
            page.DestroyWindow();
        };
        // The delay grows from 0 to 9 ms with the rounds, so the end strikes at different stages
        // of printing.
        soon.clock.Start(round);
        page.MakePrint(room);
        // Printing may finish before the clock strikes. Stopping it keeps work from running later
        // on a page that is being taken down.
        soon.clock.Stop();
        page.DestroyWindow();
    }
}

TEST(HtmlMessage, ShowsItsTextWithoutTheEngine)
{
    LoadLanguageLibrary(1);
    CHtmlMsgDlg dialog(nullptr,
                       {.html = "<p>风险<b>警示</b></p><img src='file:///etc/passwd'>", .address = "http://a/"});
    const auto look = [&] {
        // The markup is gone and the two parts of the sentence are joined, so the dialog shows
        // plain text. The picture in the message refers to a local file and adds nothing before
        // the text.
        EXPECT_TRUE(dialog.CWnd::GetDlgItem(235)->GetWindowText().starts_with("风险警示"));
        input::SavePicture(dialog, "HtmlMessage");
        input::PressKey(VK_ESCAPE);
    };
    EXPECT_EQ(input::Run(dialog, {look}), DialogResult::Cancel);
}
} // namespace
