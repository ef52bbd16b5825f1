#include "KYSProxy/KYSProxy.h"
#include "base/LoginInfo.h"
#include "core/File.h"
#include "core/testing/TestFolder.h"
#include "frame/FrameMgr.h"
#include "frame/MainFrame.h"
#include "program/Edition.h"
#include "program/Language.h"
#include "resources/Commands.h"
#include "services/KywMgr.h"
#include "testing/Steps.h"

namespace
{
constexpr const char* kMenus = R"(<Configuration>
<TopMenu>
 <Menu ID="0" name="Sites">
  <MenuItem Text="Plain" Url="ohttps://plain" Desc="About plain"/>
  <MenuItem Text="Paid" Url="ohttps://paid;FUNC:GOLD"/>
  <MenuItem Text="Of a symbol" Url="ohttps://x;HtmlKey=TW"/>
  <MenuItem Text="No link" Url="nowhere"/>
  <MenuItem Text=""/>
  <PopupMenu Text="More;FUNC:GOLD"><MenuItem Text="Deep" Url="old://deep"/></PopupMenu>
 </Menu>
 <Menu ID="2" name="After a gap"><MenuItem Text="Lost" Url="ohttp://lost"/></Menu>
</TopMenu>
<Own><TopMenu><Menu ID="0" name="Own"><MenuItem Text="Mine" Url="ohttp://mine"/></Menu></TopMenu></Own>
<ReplaceMenu><Item Text="old://" Url="ohttp://"/></ReplaceMenu>
</Configuration>)";

// "Sites: Plain, -, More: Deep", as a customer reads it.
CString ToText(const std::vector<CMenuConfigItem>& items)
{
    std::vector<CString> texts;
    for (const CMenuConfigItem& item : items) {
        const CString below = item.items.empty() ? "" : "(" + ToText(item.items) + ")";
        texts.push_back(item.text.empty() ? "-" : item.text + below);
    }
    return Join(texts, " ");
}

struct Rights {
    const char* name;
    const char* extra;
    const char* menusOfLogin;
    const char* expected;
};

TEST(MenuConfiguration, GivesEachCustomerWhatHeHasARightTo)
{
    const CTestFolder folder;
    ASSERT_TRUE(ReplaceFile(CString(kEdition.configuration), kMenus));
    constexpr Rights kCases[] = {
        {"plain", "<X/>", "", "Sites(Plain -)"},
        {"feature", "<X><Features>A;GOLD</Features></X>", "", "Sites(Plain Paid - More(Deep))"},
        {"variant", "<X><FullMenuKey>Own</FullMenuKey></X>", "", "Own(Mine)"},
        {"no such variant", "<X><FullMenuKey>a']|//*[' b</FullMenuKey></X>", "", "Sites(Plain -)"},
        {"more menus",
         "<X/>",
         "<Configuration><TopMenu><Menu ID='3' name='New'><MenuItem Text='One' Url='old://1'/></Menu></TopMenu>"
         "</Configuration>",
         "Sites(Plain -) New(One)"},
    };
    for (const Rights& each : kCases) {
        KYSSetUserExtra(each.extra);
        KYSSetUserInfo(LoginValue::TopMenus, each.menusOfLogin);
        CMenuConfig menus;
        EXPECT_TRUE(menus.Load());
        EXPECT_EQ(ToText(menus.GetTopMenus()), each.expected) << each.name;
    }
    KYSSetUserExtra("<X/>");
    KYSSetUserInfo(LoginValue::TopMenus, "");
}

TEST(MenuConfiguration, KeepsADamagedFileAsideAndTakesTheBuiltInOne)
{
    const CTestFolder folder;
    LoadLanguageLibrary(0);
    const CString name(kEdition.configuration);
    ASSERT_TRUE(ReplaceFile(name, "<Configuration><TopMenu>"));
    CMenuConfig menus;
    EXPECT_TRUE(menus.Load());
    EXPECT_FALSE(menus.GetTopMenus().empty());
    EXPECT_FALSE(FileExists(name));
    EXPECT_EQ(ListFiles(name + "*").size(), 1u);
}

class MainFrame : public testing::Test
{
protected:
    MainFrame()
    {
        LoadLanguageLibrary(0);
        EXPECT_TRUE(services.InitPre() && frames.Init() && frames.CreateMainFrame());
    }
    ~MainFrame() override { services.Term(); }

    CMainFrame& Frame() { return *frames.GetMainFrame(0); }
    void SetState(ConnectState state)
    {
        frames.SetConnectionState(state);
        input::Settle();
    }

    const CTestFolder folder;
    CKywMgr services{nullptr, {}};
    CFrameMgr frames{services};
};

TEST_F(MainFrame, OffersOnlyTheLoginTheNetworkAndTheEndBeforeTheLogin)
{
    const auto count = [this] {
        int commands = 0;
        for (int id = 1; id < 0xFFFF; ++id)
            if (Frame().GetCommandFace({id}).isHandled) ++commands;
        return commands;
    };
    for (const CommandId each : {cmd::Login, cmd::NetworkSettings, cmd::CloseWindow})
        EXPECT_TRUE(Frame().GetCommandFace(each).IsEnabled()) << each.value;
    EXPECT_EQ(count(), 3);
    SetState(ConnectState::LoggedIn);
    EXPECT_GT(count(), 10);
    SetState(ConnectState::LoggedOut);
    EXPECT_EQ(count(), 3);
}

TEST_F(MainFrame, LooksCalmAndShowsWhatTheCustomerCanDo)
{
    for (const CSize size : {CSize{1280, 720}, CSize{1920, 1080}}) {
        Frame().MoveWindow({0, 0, size.cx, size.cy});
        SetState(ConnectState::LoggedOut);
        input::SavePicture(Frame(), Format("main-logged-out %d", size.cx));
        SetState(ConnectState::LoggedIn);
        SetState(ConnectState::DataConnected);
        input::SavePicture(Frame(), Format("main-logged-in %d", size.cx));
    }
}
} // namespace
