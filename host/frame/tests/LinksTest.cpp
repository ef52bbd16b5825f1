#include "KYSProxy/KYSProxy.h"
#include "core/testing/TestBrowser.h"
#include "frame/LinkOpener.h"
#include "frame/StartPages.h"
#include "kyStock/StockAttr.h"
#include "menus/SymbolMenu.h"
#include "model/PageNumbers.h"
#include "resources/texts/Panes.h"
#include "testing/FrameFixture.h"

namespace
{
// "A Sub(B - C)", as a customer reads it.
CString ToText(const CMenu& menu)
{
    std::vector<CString> texts;
    for (const CMenu::Item& item : menu.GetItems())
        texts.push_back(item.IsSeparator() ? "-" : item.caption + (item.popup ? "(" + ToText(*item.popup) + ")" : ""));
    return Join(texts, " ");
}

class MenuLinks : public FrameFixture
{
protected:
    const CMenu& GetOwnMenu() const { return *Frame().GetMenus().GetMenu().GetItems().front().popup; }
    void Choose(int place) { Run(GetOwnMenu().GetItems().at(place).command); }
};

TEST_F(MenuLinks, AreOfferedAsFarAsTheyOpenAndTheCustomerHasARight)
{
    Configure(R"x(<MenuItem Text="Page" Url="page://p" Code="07"/>
        <MenuItem Text="Colors" Url="command://sz_Map_SysColor2" Code="600"/>
        <MenuItem Text="Unknown command" Url="command://sz_Nothing"/>
        <MenuItem Text="No window" Url="module://999"/>
        <MenuItem Text="Other edition(TFXCust)" Url="page://p"/>
        <MenuItem Text="资券配额" Url="page://p"/>
        <PopupMenu Text="Groups"><MenuItem Text="x" Url="page://p?|%s" ExtType="1" ExtParam="TOP"/></PopupMenu>
        <PopupMenu Text="No groups"><MenuItem Text="x" Url="page://p?|%s" ExtType="1" ExtParam="NONE"/></PopupMenu>
        <MenuItem Text=""/>
        <MenuItem Text="Paid" Url="page://p;FUNC:GOLD"/>)x");
    LogIn();
    // The groups come later than the login.
    EXPECT_TRUE(Await([this] { return GetOwnMenu().GetItems().size() == 3; }));
    EXPECT_EQ(ToText(GetOwnMenu()), "Page [07] Colors Groups(半导体)");
    EXPECT_EQ(Frame().GetMenus().GetPages().back().link, "page://p?|2,TOP,CHIP");
    EXPECT_EQ(Frame().GetMenus().GetPages().back().title, "类股 - 半导体");
    CString link, title;
    EXPECT_TRUE(GetPageNumbers().GetEntry(7, link, title));
    Choose(1);
    EXPECT_EQ(Frame().GetColorSet().GetKind(), 1);

    KYSSetUserExtra("<X><Features>GOLD</Features></X>");
    Frame().GetMenus().Reload();
    EXPECT_TRUE(ToText(GetOwnMenu()).ends_with(" - Paid"));
    KYSSetUserExtra("<X/>");
    Frame().GetMenus().Reload();
    EXPECT_FALSE(ToText(GetOwnMenu()).ends_with("Paid"));
}

TEST_F(MenuLinks, OfNewsNameEveryProviderOnceTheyAreKnown)
{
    feed->newsProviders = {{"AA", "Morning"}, {"BB", "Evening"}};
    Configure(R"(<MenuItem Text="x" Url="page://news?%s" ExtType="2"/>)");
    LogIn();
    const CString expected = Format("%s(%s Morning Evening)", CString(text::NewsPane), CString(text::AllNews));
    EXPECT_TRUE(Await([&] { return ToText(GetOwnMenu()) == expected; })) << ToText(GetOwnMenu());
    EXPECT_EQ(Frame().GetMenus().GetPages().back().link, "page://news?BB");
}

TEST_F(MenuLinks, OfAnOpenMenuStayWhenTheConfigurationIsAnotherOne)
{
    const CString page = Format(R"(<MenuItem Text="Page" Url="%s"/>)", GetLink("C"));
    Configure(page);
    LogIn();
    const auto changeAndChoose = [&] {
        Configure(Format(R"(<MenuItem Text="New" Url="%s"/>)", GetLink("D")) + page);
        Frame().GetMenus().Reload();
        input::Settle();
        input::PressKey(VK_DOWN);
        input::PressKey(VK_RETURN);
    };
    CMenuBar& bar = Frame().GetMenus().GetBar();
    input::During({changeAndChoose},
                  [&bar] { input::Click(bar, bar.GetItemRect({cmd::TopMenus.first}).CenterPoint()); });
    EXPECT_TRUE(Find(Doc().GetLink().GetUrl(), GetPath("C")) >= 0) << Doc().GetLink().GetUrl();
    SendMessage(Frame().GetSafeHwnd(), WM_IDLEUPDATECMDUI());
    EXPECT_EQ(ToText(GetOwnMenu()), "New Page");
}

TEST_F(MenuLinks, HandTheSymbolOnAndGiveThePageItsTitle)
{
    Configure(Format(R"(<MenuItem Text="Next" Url="%s" Desc="The next page"/>)", GetLink("C")));
    LogIn();
    Choose(0);
    EXPECT_EQ(Doc().GetTitle(), "The next page");
    EXPECT_EQ(GetSymbol(), "A");
}

TEST_F(MenuLinks, ForTheBrowserLeaveThePageAloneAndMayBeAboutTheTypedSymbol)
{
    CTestBrowser browser;
    Configure(R"(<MenuItem Text="Plain" Url="ohttps/help://plain?a=1" Desc="About plain"/>
                 <MenuItem Text="Typed" Url="ohttp://typed?[Kyro.MENUSYMBOL]"/>)");
    LogIn();
    input::During({[] { input::PressKey(VK_DOWN); },
                   [&] { EXPECT_EQ(Frame().GetStatusBar().GetWindowText(), "About plain"); },
                   [] { input::PressKey(VK_RETURN); }},
                  [this] {
                      input::Click(*Frame().GetBars().front(), {20, 12});
                  });
    EXPECT_EQ(browser.AwaitAddress(), "https://plain?a=1");
    EXPECT_EQ(Doc().GetTitle(), "A");

    KYSSetUserExtra("<X><HtmlKey>TW;HK</HtmlKey></X>");
    Frame().GetSymbolInput().ShowSymbol("2330");
    Choose(1);
    EXPECT_EQ(browser.AwaitAddress(), "http://typed?2330.TW");
    Frame().GetSymbolInput().ShowSymbol("nothing");
    Choose(1);
    EXPECT_EQ(browser.AwaitAddress(), "http://typed");
    KYSSetUserExtra("<X/>");
}

TEST_F(MenuLinks, ThatFailSaySoWithoutTheirQueryAndLeaveThePage)
{
    LogIn();
    EXPECT_TRUE(Frame().OpenLink("\"" + GetPath("C") + "\" more"));
    for (const char* key : {"command://sz_Nothing", "://x", "page://gone.kyp?key=secret"}) {
        EXPECT_FALSE(Frame().OpenLink(key, kOpenQuietly)) << key;
        CString told;
        input::During({[&] { told = input::AnswerBox(DialogResult::Ok); }}, [&] { Frame().OpenLink(key); });
        EXPECT_TRUE(told.starts_with("开启档案失败") && !told.ends_with(":")) << told;
        EXPECT_EQ(Find(told, "secret"), -1);
        EXPECT_EQ(GetSymbol(), "C");
    }
}

TEST_F(MenuLinks, AreRememberedWithoutTheKeyOfTheLogin)
{
    const CString link = GetLink("C") + "?[Kyro.RvKEY]";
    Configure(Format(R"(<MenuItem Text="Keyed" Url="%s"/>)", link));
    program.GetLoginData().values[{LoginValue::RealTimeKey, ""}] = "5EC2E7";
    LogIn();
    Choose(0);
    ASSERT_NE(Find(Doc().GetLink().GetUrl(), "5EC2E7"), -1);

    KYSSetUserInfo(LoginValue::RealTimeKey, "renewed");
    Frame().GetStartPages().SaveLastPages();
    EXPECT_TRUE(Frame().GetRegConfig().GetText("LastUrl0").ends_with("?[Kyro.RvKEY]"));
    CString recent;
    ASSERT_TRUE(ReadFile(GetUserRecentPath() + "\\" + Doc().GetTitle() + ".kyl", recent));
    EXPECT_NE(Find(recent, "[Kyro.RvKEY]"), -1);
    EXPECT_EQ(Find(recent, "5EC2E7"), -1);
}

TEST_F(MenuLinks, OfASymbolOpenItsPagesAfterTheMenuIsGone)
{
    const FeedSymbol& stock = feed->symbols.front();
    Configure({},
              Format(R"(<Urls><Item Type="76" Url="%s?[Kyro.SYMBOL]"/></Urls>
                        <SymbolMenu><Menu SymbolType="%d">
                         <MenuItem Text="Taiwan" Url="page://t;HtmlKey=TW"/><MenuItem Text="Japan" Url="page://j;HtmlKey=JP"/>
                        </Menu></SymbolMenu>)",
                     GetLink("C"),
                     stock.type));
    LogIn();
    KYSSetUserExtra("<X><HtmlKey>TW</HtmlKey></X>");
    GetSysParam().analysisPage = GetPath("D");
    EXPECT_TRUE(Frame().GetSymbolMenu().CreateSymbolMenuForStock(CStaticKey("none.TW")).IsEmpty());
    const CMenu menu = Frame().GetSymbolMenu().CreateSymbolMenuForStock(CStaticKey("2330.TW"));
    KYSSetUserExtra("<X/>");
    ASSERT_EQ(ToText(menu), "商品走势 Taiwan 我的技术分析图");

    Frame().SetMenuSymbol("2330.TW");
    Frame().ExecuteCommand(menu.GetItems().front().command);
    EXPECT_EQ(Doc().GetTitle(), "A");
    input::Settle();
    EXPECT_EQ(Doc().GetTitle() + " " + GetSymbol(), "C 2330.TW");
    Run(menu.GetItems().back().command);
    EXPECT_EQ(Doc().GetTitle() + " " + GetSymbol(), "D 2330.TW");
    Frame().GetLinks().OpenTypedLink(76, "X");
    input::Settle();
    EXPECT_EQ(Doc().GetTitle() + " " + GetSymbol(), "C X");
}

TEST_F(MenuLinks, OfALaunchWaitForTheLoginAndOpenOnce)
{
    GetSysParam().analysisPage = GetPath("D");
    ASSERT_TRUE(GetSysParam().Save());
    const auto launch = [this](const char* page) {
        SendMessage(program.GetFrames().GetSafeHwnd(), WM_STARTEDAGAIN({"web", page, "2330.TW"}));
    };
    launch("k");
    LogIn();
    EXPECT_TRUE(Await([this] { return Doc().GetTitle() == "D"; }));
    EXPECT_EQ(GetSymbol(), "2330.TW");
    Open("C");
    LogOut();
    LogIn();
    EXPECT_EQ(GetSymbol(), "C");

    launch("tick"); // he has no such page
    input::Settle();
    EXPECT_EQ(Doc().GetTitle() + " " + GetSymbol(), "C 2330.TW");

    SendMessage(program.GetFrames().GetSafeHwnd(), WM_STARTEDAGAIN({"web", "k", "9999.TW"}));
    EXPECT_TRUE(Await([this] { return Find(Frame().GetStatusBar().GetWindowText(), "9999.TW") >= 0; }));
    EXPECT_EQ(GetSymbol(), "2330.TW");
}
} // namespace
