/*
 * Drives the news pane, the news bar and their dialogs with mouse and keys inside the program's
 * frame and checks what they then show. The tests of the pane begin with OpenNews, which waits
 * until its rows agree with the headlines in the store, so that row numbers and counts hold from
 * there on. News come later only through LetNewsCome, which moves the feed's clock. What happens
 * in its own time is awaited before it is checked, and an ASSERT stands where later lines would
 * mean nothing after a failure.
 */
#include "base/SysParam.h"
#include "core/File.h"
#include "core/testing/TestCommand.h"
#include "exchange/HouseFeed.h"
#include "news/bar/FrameNews.h"
#include "news/bar/NewsBarSettingDlg.h"
#include "news/pane/NewsModeData.h"
#include "news/pane/NewsPaneWnd.h"
#include "news/store/NewsCage.h"
#include "panes/ModePropertySheet.h"
#include "panes/PaneMessages.h"
#include "program/FrameMgr.h"
#include "resources/commands/Frame.h"
#include "resources/commands/News.h"
#include "resources/commands/Pages.h"
#include "resources/dialogs/Printing.h"
#include "resources/texts/News.h"
#include "services/KywMgr.h"
#include "symbols/SymbolTexts.h"
#include "testing/FindWindow.h"
#include "testing/Steps.h"
#include "ui/Printing.h"
#include "ui/Wait.h"
#include "web/testing/WebProgram.h"

#include <gtest/gtest.h>

namespace
{
class NewsWindows : public testing::Test, public CWebProgram
{
protected:
    // The provider becomes the query of the link; without one the pane shows the headlines of all
    // providers. The waits go from the pane to its rows, then to the feed, then to the store, each
    // resting on the one before.
    CNewsPaneWnd& OpenNews(const CString& provider = {})
    {
        EXPECT_TRUE(GetFrame().OpenLink("page://[Kyro.RCFILE]\\NEWS?" + provider));
        EXPECT_TRUE(Await([this] { return !FindShownPanes<CNewsPaneWnd>(GetFrame()).empty(); }));
        CNewsPaneWnd& pane = *FindShownPanes<CNewsPaneWnd>(GetFrame()).front();
        // This makes 1224 rows for all providers and 648 for a single one. The wait asks for more
        // than that, so at least one headline of this morning is in.
        const int all = provider.empty() ? 9 * 136 : 9 * 72; // of nine whole days, and this morning's
        EXPECT_TRUE(Await([&] { return pane.GetTitleWnd().GetRows().GetCount() > all; }));
        EXPECT_TRUE(Await(house::HasToldAll));
        // Counts in the store what the pane should show: with a provider, its own headlines alone,
        // or the two numbers could not meet.
        const auto isWanted = [&](const HeadlinePtr& each) { return provider.empty() || each->provider == provider; };
        EXPECT_TRUE(Await([&] { // the store pauses before it tells of more
            return pane.GetTitleWnd().GetRows().GetCount() ==
                   std::ranges::count_if(CNewsCage::Get()->GetHeadlines(), isWanted);
        }));
        Draw();
        return pane;
    }
    // Input is settled first, so that its effects are part of what UpdateWindow then paints at
    // once.
    void Draw()
    {
        input::Settle();
        GetFrame().UpdateWindow();
    }
    // Gives a point relative to the pane, as clicks on the pane need it: the distance from its top
    // to the list, then whole rows, then 5 to land inside the row. With the list 40 below the top
    // and rows of 20, row 2 lies at 40 + 40 + 5 = 85. Scrolling is not reckoned with.
    static CPoint GetRow(CNewsPaneWnd& pane, int row)
    {
        const CWnd& list = *pane.GetTitleWnd().GetDlgItem(CHeadlineView::kList.value);
        return {150, list.GetWindowRect().top - pane.GetWindowRect().top + row * pane.GetTitleWnd().GetRowHeight() + 5};
    }
    void SavePicture(const CString& name)
    {
        // Nothing sets this event, so the wait just lets 300 milliseconds pass while messages are
        // still handled.
        WaitWithMessages({CEvent()}, 300); // the engine draws in a process of its own
        input::SavePicture(GetFrame(), name);
    }
    void Change(CNewsPaneWnd& pane, int layout)
    {
        // A copy of the present settings, so that all but the layout stays as it was. The cast
        // throws if the pane holds settings of another kind.
        CNewsModeData settings = dynamic_cast<CNewsModeData&>(*pane.GetCurrentModeData());
        settings.SetLayout(layout);
        pane.ApplyModeSetting(settings);
        Draw();
    }
    // The minutes count from the morning and not from the last call: 40 and then 80 let the clock
    // go on by 40 minutes each time.
    static void LetNewsCome(CNewsPaneWnd& pane, int minute)
    {
        // Taken before the clock moves; otherwise the new rows could already be in this number and
        // the wait below would look for still more.
        const int before = pane.GetTitleWnd().GetRows().GetCount();
        house::SetClock({kMorning.date, kMorning.millisecond + minute * 60'000}, 0);
        ASSERT_TRUE(Await(house::HasToldAll));
        ASSERT_TRUE(Await([&] { return pane.GetTitleWnd().GetRows().GetCount() > before; }));
    }
};

TEST_F(NewsWindows, AHeadlineOpensBelowAndNewOnesNeitherMoveItNorThePlace)
{
    CNewsPaneWnd& pane = OpenNews();
    CNewsHtml& article = pane.GetDetailWnd().GetPage();
    input::Click(pane, GetRow(pane, 2));
    // Read while row 2 is still the one that was clicked. News that come later can shift the rows,
    // so from then on the headline is known by its title and by IsSame.
    const HeadlinePtr chosen = pane.GetTitleWnd().GetRows().GetRow(2);
    EXPECT_EQ(article.GetHeadline(), chosen);
    ASSERT_TRUE(AwaitText(article, "公司基本资料"));
    EXPECT_GE(Find(article.Evaluate("document.body.innerText"), "相关个股"), 0);
    SavePicture("news-pane");
    input::Click(article, {110, 18}); // on the symbol
    EXPECT_TRUE(Await([&] { return GetFrame().GetMenuSymbol() == chosen->ids.front(); }));
    // The keys below are meant for the pane, and the last click went into the article.
    pane.SetFocus();

    LetNewsCome(pane, 40);
    EXPECT_EQ(pane.GetTitleWnd().GetSelected()->title, chosen->title);
    EXPECT_TRUE(IsSame(pane.GetShownArticle(), chosen));

    // Each key builds on the state that the last one left: Down opens the next headline at once,
    // Space goes into the article, the first Escape returns to the list, the second closes the
    // article and Return opens it again.
    input::PressKey(VK_DOWN);
    EXPECT_NE(pane.GetShownArticle(), chosen);
    input::PressKey(VK_SPACE);
    EXPECT_TRUE(pane.GetDetailWnd().HasFocus());
    input::PressKey(VK_ESCAPE);
    EXPECT_TRUE(pane.GetTitleWnd().HasFocus());
    input::PressKey(VK_ESCAPE);
    EXPECT_FALSE(pane.GetShownArticle());
    input::PressKey(VK_RETURN);
    EXPECT_TRUE(pane.GetShownArticle());
    LetNewsCome(pane, 80);
    input::PressKey(VK_RETURN); // closes what is open
    EXPECT_FALSE(pane.GetShownArticle());
    input::DoubleClick(pane, GetRow(pane, 0));
    // The next line reads the ids of this headline, so the test must end here if there is none.
    ASSERT_TRUE(pane.GetShownArticle());

    // The double click below must hit the symbol in the page, so the new article has to be there
    // first, not the one before it.
    ASSERT_TRUE(AwaitText(article, StripExchangeSuffix(pane.GetShownArticle()->ids.front())));
    Draw();
    input::DoubleClick(article, {110, 18});
    // The page of the symbol takes the place of the news, so neither the pane nor its article may
    // be used after this.
    const auto hasLeft = [this] { return FindShownPanes<CNewsPaneWnd>(GetFrame()).empty(); };
    EXPECT_TRUE(Await(hasLeft)) << "for the page of the symbol";
}

TEST_F(NewsWindows, HeGoesOnReadingWhileTheProgramRenewsItsLogin)
{
    CNewsPaneWnd& pane = OpenNews();
    input::Click(pane, GetRow(pane, 4));
    const HeadlinePtr chosen = pane.GetShownArticle();
    const std::size_t count = CNewsCage::Get()->GetHeadlines().size();
    CMgrKys& login = GetServices()->GetMgrKys();
    login.DoReLogin();
    // Checked at once, before the renewal ends: its beginning alone must not empty the store.
    EXPECT_EQ(CNewsCage::Get()->GetHeadlines().size(), count);
    ASSERT_TRUE(Await([&] { return !login.IsRenewing(); }));
    ASSERT_TRUE(Await(house::HasToldAll));
    // The same number again after the feed has told all: no headline was lost and none was added
    // twice.
    EXPECT_EQ(CNewsCage::Get()->GetHeadlines().size(), count);
    EXPECT_TRUE(IsSame(pane.GetShownArticle(), chosen));
}

TEST_F(NewsWindows, NoNewsStayWhenTheLoginCannotBeRenewed)
{
    OpenNews();
    CMgrKys& login = GetServices()->GetMgrKys();
    login.DoReLogin();
    login.EndLogin({});
    // No wait is needed here: the store is empty as soon as EndLogin returns.
    EXPECT_TRUE(CNewsCage::Get()->GetHeadlines().empty());
}

TEST_F(NewsWindows, AKeptArticleStaysUntilHeClicksAnother)
{
    CNewsPaneWnd& pane = OpenNews("FLSH");
    EXPECT_EQ(pane.GetTitleWnd().GetRows().GetRow(0)->provider, "FLSH");
    input::Click(pane, GetRow(pane, 1));
    const HeadlinePtr kept = pane.GetShownArticle();
    EXPECT_TRUE(pane.GetDetailWnd().ExecuteCommand(cmd::KeepArticle));
    // Down would open the next headline, as in the first test; a kept article withstands that, but
    // not a click.
    input::PressKey(VK_DOWN);
    EXPECT_EQ(pane.GetShownArticle(), kept);
    input::Click(pane, GetRow(pane, 4));
    EXPECT_NE(pane.GetShownArticle(), kept);
}

TEST_F(NewsWindows, TheTickerRunsWhileItIsSeen)
{
    CNewsPaneWnd& pane = OpenNews();
    Change(pane, CNewsModeData::Ticker);
    CNewsMarqueeWnd& ticker = pane.GetMarquee();
    ASSERT_TRUE(Await([&] { return ticker.GetItems().size() > 3; }));
    SavePicture("news-ticker");
    // Another copy, so that the ticker layout stays while the source of the headlines changes.
    CNewsModeData settings = dynamic_cast<CNewsModeData&>(*pane.GetCurrentModeData());
    settings.SetParamHead("HKNS");
    pane.ApplyModeSetting(settings);
    ASSERT_TRUE(Await([&] { return !ticker.GetItems().empty(); })); // none waits there from before
    EXPECT_EQ(dynamic_cast<CNewsMarqueeItem&>(*ticker.GetItems().front()).GetHeadline().provider, "HKNS");
    // Tells the pane that it is hidden without hiding it. The offset must then stand still for 100
    // milliseconds and move again once the pane is shown.
    pane.OnViewShown(false);
    const int offset = ticker.GetScrollOffset();
    WaitWithMessages({CEvent()}, 100);
    EXPECT_EQ(ticker.GetScrollOffset(), offset);
    pane.OnViewShown(true);
    EXPECT_TRUE(Await([&] { return ticker.GetScrollOffset() != offset; }));
    GetServices()->GetMgrKys().EndLogin({});
    EXPECT_TRUE(Await([&] { return ticker.GetItems().empty(); }));
}

TEST_F(NewsWindows, AnArticleRunsNoScriptAndNeverGetsTheKeyOfTheLogin)
{
    CNewsPaneWnd& pane = OpenNews();
    CNewsHtml& page = pane.GetDetailWnd().GetPage();
    // The first article must have arrived, or it could still replace the page that is set below.
    ASSERT_TRUE(AwaitText(page, "公司基本资料"));
    // The text in brackets must stay as it is written, and the script would turn the id from a
    // into b if it ran.
    page.SetHTML(
        MakeArticlePage({}, {}, "<P id=a>[Kyro.RvKEY]</P><script>document.getElementById('a').id='b'</script>"));
    ASSERT_TRUE(AwaitText(page, "Kyro.RvKEY"));
    // The first part is false while no element has the id b, the second is undefined while the
    // page cannot reach GetValue. Joined as text they give the one word below.
    EXPECT_EQ(page.Evaluate("document.body.innerHTML.includes('id=\"b\"') + '' + typeof external.GetValue"),
              "falseundefined");
}

TEST_F(NewsWindows, ALinkInAnArticleOpensAWebPageWhateverItContains)
{
    CNewsPaneWnd& pane = OpenNews();
    CNewsHtml& page = pane.GetDetailWnd().GetPage();
    ASSERT_TRUE(AwaitText(page, "公司基本资料"));
    // The query holds the text of a command, which must remain a plain part of the address.
    const CString address = "https://" + GetHost() + "/quotes/leaders?command://sz_Map_SysColor3";
    // Without a margin and with letters of 60 pixels, the point {30, 40} surely lies on the link.
    page.SetHTML(Format("<body style='margin:0;font-size:60px'><a href='%s'>link</a>", address));
    ASSERT_TRUE(AwaitText(page, "link"));
    // The text can be in the document before it is drawn, and the click needs the link on the
    // screen.
    ASSERT_TRUE(Await([&] { return page.Evaluate("performance.getEntriesByType('paint').length > 0") == "true"; }));
    // If the command within the address were carried out, the kind of the colors could change; it
    // is compared after the click.
    const int colors = GetFrame().GetColorSet().GetKind();
    input::Click(page, {30, 40});
    EXPECT_TRUE(Await([&] { return GetDocument().GetLink().GetUrl() == address; })) << GetDocument().GetLink().GetUrl();
    EXPECT_EQ(GetFrame().GetColorSet().GetKind(), colors);
}

TEST_F(NewsWindows, TheBarShowsTheNewestAndOpensThemInAWindow)
{
    EXPECT_TRUE(GetFrame().ExecuteCommand(cmd::ShowNewsBar));
    CFrameNews& news = *GetFrame().FindPart<CFrameNews>();
    CHeadlineView& view = news.GetNewsBar()->GetView();
    // Waits for the full number of rows that the bar holds, and then for the feed, so that no row
    // moves between reading its title and the click.
    ASSERT_TRUE(Await([&] { return view.GetRows().GetCount() == CNewsBarWnd::kMost; }));
    ASSERT_TRUE(Await(house::HasToldAll));
    Draw();
    EXPECT_EQ(news.GetNewsBar()->GetClientRect().Height() / view.GetRowHeight(), 3);

    const CString title = view.GetRows().GetRow(1)->title;
    // One and a half row heights down is the middle of row 1: with rows of 20 that is 30, between
    // 20 and 40.
    input::Click(view, {150, view.GetRowHeight() * 3 / 2});
    CNewsContentDlg& window = news.GetHtmlContentBar();
    EXPECT_TRUE(window.IsBarShown());
    EXPECT_EQ(window.GetPage().GetHeadline()->title, title);
    ASSERT_TRUE(AwaitText(window.GetPage(), "公司基本资料"));
    SavePicture("news-bar");
    WaitWithMessages({CEvent()}, 300);
    // Takes the parent, so that the picture shows the whole window around the article.
    input::SavePicture(*window.GetParent(), "news-article");
    EXPECT_EQ(input::FindCutTexts(window), std::vector<CString>());

    // The end of a session closes the article; the bar itself must be there again when the next
    // one begins.
    news.EndSession();
    EXPECT_FALSE(window.IsBarShown());
    news.BeginSession();
    EXPECT_TRUE(news.GetNewsBar()->IsWindowVisible());
}

TEST_F(NewsWindows, ACodeTypedBehindAnArticleOfTheBarBeginsASymbol)
{
    EXPECT_TRUE(GetFrame().ExecuteCommand(cmd::ShowNewsBar));
    CFrameNews& news = *GetFrame().FindPart<CFrameNews>();
    CHeadlineView& view = news.GetNewsBar()->GetView();
    ASSERT_TRUE(Await([&] { return view.GetRows().GetCount() == CNewsBarWnd::kMost; }));
    input::Click(view, {150, view.GetRowHeight() / 2});
    // Without this, the check after Escape would also pass for a window that never opened.
    ASSERT_TRUE(news.GetHtmlContentBar().IsBarShown());
    input::PressKey(VK_ESCAPE);
    ASSERT_FALSE(news.GetHtmlContentBar().IsBarShown());
    GetFrame().SetForegroundWindow(); // as the desktop does
    input::Settle();
    // No field is clicked before: the digits have to find their way from the frame to the symbol
    // input.
    input::Type("2330");
    EXPECT_EQ(GetFrame().GetSymbolInput().GetSymbolText(), "2330");
}

TEST_F(NewsWindows, TheBarsFaceThatHeGivesUpDoesNotComeBackAtTheNextStart)
{
    const CSettingsKey key = GetFrame().GetRegConfig().GetKey("NewsBar");
    // The order matters: the empty face comes second, when a name is already stored, so it has to
    // overwrite that name. Both objects are new in each round and meet only through the registry
    // key.
    for (const CString face : {"DejaVu Sans", ""}) {
        CNewsBarModeData chosen, stored;
        chosen.textFont = face;
        chosen.SaveToRegistry(key);
        stored.LoadFromRegistry(key);
        EXPECT_EQ(stored.textFont, face);
    }
}

TEST_F(NewsWindows, TheBarFollowsTheUsualLettersAtOnce)
{
    EXPECT_TRUE(GetFrame().ExecuteCommand(cmd::ShowNewsBar));
    CNewsBarWnd& bar = *GetFrame().FindPart<CFrameNews>()->GetNewsBar();
    const int usual = bar.GetView().GetRowHeight();
    // First larger letters, then 0 for the usual ones. The rows must be higher than usual in the
    // first round and not in the second, and the bar is exactly three rows high in both.
    for (const int size : {32, 0}) {
        GetSysParam().fontSize = size;
        // The message is sent after the new size is set, since the windows read the size when they
        // receive it.
        SendMessageToDescendants(GetFrame().GetSafeHwnd(), WM_FONTCHANGED());
        input::Settle();
        EXPECT_EQ(bar.GetView().GetRowHeight() > usual, size == 32);
        EXPECT_EQ(bar.GetClientRect().Height(), 3 * bar.GetView().GetRowHeight());
    }
}

TEST_F(NewsWindows, AnArticleIsSavedPrintedAndMailed)
{
    CNewsPaneWnd& pane = OpenNews();
    const HeadlinePtr headline = pane.GetTitleWnd().GetRows().GetRow(1);
    ShowArticle(pane, *headline);
    CNewsContentDlg& window = GetFrame().FindPart<CFrameNews>()->GetHtmlContentBar();
    ASSERT_TRUE(AwaitText(window.GetPage(), "公司基本资料"));
    const CString article = window.GetPage().GetArticle();
    // The command does not return while its dialog is open, so the answer is handed over
    // beforehand and given during the command.
    const auto run = [&](CommandId command, std::function<void()> answer) {
        input::During({std::move(answer)}, [&] { EXPECT_TRUE(window.ExecuteCommand(command)); });
    };
    // True only if the file can be read and holds the whole article as the page gave it.
    const auto has = [&article](const CString& path) {
        CString contents;
        return ReadFile(path, contents) && Find(contents, article) >= 0;
    };

    const CString path = GetWritableFolder() + "/saved";
    run(cmd::SaveArticle, [&path] {
        input::Type(path);
        input::PressKey(VK_RETURN);
    });
    EXPECT_TRUE(has(path + ".htm"));

    const CString folder = std::getenv("TEST_PICTURES");
    GetPrinterSettings().printer = kFilePrinter;
    // The step runs after this call has returned, so it keeps a copy of the whole path.
    const auto name = [&folder](const CString& file) {
        return [path = folder + file] {
            input::Type(path);
            input::PressKey(VK_RETURN);
        };
    };
    // Files left from an earlier run would satisfy the check for both files below.
    for (const char* const file : {"/news-article.pdf", "/news-pane.pdf"})
        DeleteFile(folder + file);
    // Two dialogs follow each other: Return accepts the print dialog, then the file name is typed.
    input::During({[] { input::PressKey(VK_RETURN); }, name("/news-article.pdf")},
                  [&] { EXPECT_TRUE(window.ExecuteCommand(cmd::PrintArticle)); });
    const auto choosePane = [] {
        dynamic_cast<CDialog&>(*GetActiveWindow()).GetDlgItem(dialog::Print::Selection)->Click();
        input::PressKey(VK_RETURN);
    };
    // The frame prints the selection here, which is the pane that has the focus.
    pane.SetFocus();
    input::During({choosePane, name("/news-pane.pdf")}, [&] { GetFrame().ExecuteCommand(cmd::PrintPage); });
    // Back to the defaults, so that later tests do not print to files.
    GetPrinterSettings() = {};
    EXPECT_TRUE(FileExists(folder + "/news-article.pdf") && FileExists(folder + "/news-pane.pdf"));

    CTestCommand mailProgram("xdg-email");
    window.ExecuteCommand(cmd::MailArticle);
    const std::vector<CString> given = Split(mailProgram.AwaitArguments(), "\n");
    // Entries 2 and 4 are read below, so a shorter list must end the test.
    ASSERT_EQ(given.size(), 6U);
    EXPECT_EQ(given[2], headline->title);
    EXPECT_TRUE(has(given[4]));
}

TEST_F(NewsWindows, SettingsAskForASourceWhenOnlyTickedOnesShallShow)
{
    OpenNews();
    using Page = dialog::NewsSourcesPage;
    CNewsBarSettingDlg dialog(&GetFrame(), {});
    // Clicks near the upper left corner, where the box of a check button is.
    const auto press = [&](ControlId<CButton> button) { input::Click(*dialog.GetDlgItem(button), {6, 6}); };
    const auto getPage = [&] {
        CWnd* const place = dialog.GetDlgItem(dialog::NewsBarSettings::Sources);
        return dynamic_cast<CNewsSourcesPage*>(place->GetChildren().front());
    };
    // The steps follow the dialog: Ok without any chosen provider brings up a message, the second
    // step answers it, and the third goes on in the dialog, which has stayed open.
    input::Run(
        dialog,
        {[&] {
             input::SavePicture(dialog, "news-bar-settings");
             EXPECT_EQ(input::FindCutTexts(dialog), std::vector<CString>());
             input::Click(*getPage()->GetDlgItem(Page::ByProvider), {6, 6});
             press(dialog::NewsBarSettings::Ok);
         },
         [&] { EXPECT_EQ(input::AnswerBox(DialogResult::Ok), CString(text::ChooseProvider)); },
         [&] {
             input::Click(*getPage()->GetDlgItem(Page::Categories), {30, 8}); // with all that stands below it
             for (const int key : {VK_DOWN, VK_DOWN, VK_DOWN, VK_DOWN, VK_DOWN, VK_SPACE}) // to a part of the next one
                 input::PressKey(key);
             // The second click takes the tick away again, so that no provider is asked for and Ok
             // closes the dialog.
             input::Click(*getPage()->GetDlgItem(Page::ByProvider), {6, 6});
             press(dialog::NewsBarSettings::Ok);
         }});
    const NewsChoice& choice = dialog.GetSettings().choice;
    EXPECT_FALSE(choice.filtersProviders);
    EXPECT_TRUE(choice.filtersCategories);
    // The click on the first category brought its parts along; CMP1 was ticked by itself, so the
    // category above it is not in the list.
    EXPECT_EQ(choice.categories, (std::vector<CString>{"MKT", "MKT1", "MKT2", "CMP1"}));
}
} // namespace
