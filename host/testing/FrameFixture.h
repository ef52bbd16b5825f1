// A running program whose configuration offers the pages "A" to "D", each with one test pane. "A" and "B" are the start
// pages.
#pragma once

#include "RvProxy/testing/TestFeed.h"
#include "base/SysParam.h"
#include "base/UserFolders.h"
#include "core/File.h"
#include "edition/Edition.h"
#include "frame/MainFrame.h"
#include "frame/Workspaces.h"
#include "menus/MainMenus.h"
#include "model/Page.h"
#include "pages/Doc.h"
#include "pages/PageFiles.h"
#include "pages/PageViewWnd.h"
#include "program/FrameMgr.h"
#include "resources/commands/Frame.h"
#include "services/KywMgr.h"
#include "testing/Steps.h"
#include "testing/TestPane.h"
#include "testing/TestProgram.h"

#include <gtest/gtest.h>

// The providers come from a plain field, empty at first, which a test can fill or change through
// the fixture's feed.
struct FeedWithNews : TestFeed {
    std::vector<NewsProvider> GetNewsProviders() override { return newsProviders; }
    std::vector<NewsProvider> newsProviders;
};

class FrameFixture : public testing::Test
{
protected:
    // The members, and with them the program, exist before this body runs. Pages and configuration
    // are then in place before a test calls LogIn.
    FrameFixture()
    {
        for (const char* name : {"A", "B", "C", "D"})
            WritePage(name);
        Configure({});
        GetSysParam().Reload();
    }
    ~FrameFixture() override
    {
        // Parameters and user name are global and outlive the fixture, so they are reset for the
        // next test.
        GetSysParam() = {};
        SetUserName({});
    }

    static CString GetPath(const CString& name) { return "User\\Page\\" + name + ".kyp"; }
    static CString GetLink(const CString& name) { return "page://" + GetPath(name); }
    // Its pane shows a symbol with the page's name.
    static void WritePage(const CString& name)
    {
        PageModel pages;
        PageData& page = *pages.pages.emplace_back();
        // The page measures 100 by 100, and its pane leaves a margin of 1 on each side.
        page.size = {100, 100};
        page.inherit = true;
        page.panes.emplace_back()->tabs.emplace_back(MakeTestTab(name, 0))->rect = {1, 1, 99, 99};
        EXPECT_TRUE(SavePageFile(GetPath(name), pages, PagePlace::User));
    }
    // The items of its only menu, and more elements under the root.
    static void Configure(const CString& items, const CString& more = {})
    {
        // The four places take, in this order, the menu items, the further elements, and the links
        // of "A" and "B".
        constexpr const char* kForm = R"(<Configuration><TopMenu><Menu ID="0" name="Own">%s</Menu></TopMenu>%s
            <Module><Map ID="1700" Name="Start" Col="1"><Node Name="A" Url="%s"/><Node Name="B" Url="%s"/></Map></Module>
            </Configuration>)";
        ReplaceFile(CString(kEdition.configuration), Format(kForm, items, more, GetLink("A"), GetLink("B")));
    }

    void LogIn()
    {
        program.LogIn("2330.TW");
        Frame().SetForegroundWindow();
        input::Settle();
    }
    void LogOut()
    {
        GetServices()->GetMgrKys().Logout();
        input::Settle();
    }
    void Restart()
    {
        program.Restart();
        // The name is cleared before the parameters are read, so that they come from the folder
        // that holds while no customer is named. LogIn then goes its usual way from there.
        SetUserName({});
        GetSysParam().LoadFromFolder(GetUserDataFolder());
        LogIn();
    }
    void Run(CommandId command)
    {
        // A refused command is reported with its number, and the test goes on.
        EXPECT_TRUE(Frame().ExecuteCommand(command)) << command.value;
        input::Settle();
    }
    // Slots count from 0: slot 2 runs the first tab command plus 2.
    void SwitchTo(int slot) { Run({cmd::SelectWorkspaceTab.first + slot}); }
    void Open(const CString& name) { EXPECT_TRUE(Frame().OpenLink(GetLink(name))) << name; }

    CMainFrame& Frame() const { return program.GetFrame(); }
    // There must be an active document, which GetSymbol needs as well.
    CkyDoc& Doc() const { return *Frame().GetActiveChildDocument(); }
    CString GetSymbol() const { return Doc().GetContentWindow()->GetSymbolText(); }
    // "A [B] A A": the captions of the tabs, that of the active workspace in brackets.
    CString GetTabs() const
    {
        std::vector<CString> tabs;
        for (int slot = 0; slot < kWorkspaceCount; ++slot) {
            const CString& caption = Frame().GetStatusBar().GetPageTabCaption(slot);
            // The captions come from the status bar but the active slot from the frame, so one
            // comparison checks both. With slot 1 active and the captions A, B, A, A the text is
            // "A [B] A A".
            tabs.push_back(slot == Frame().GetActiveChildIndex() ? "[" + caption + "]" : caption);
        }
        return Join(tabs, " ");
    }

    template <class Control>
    static Control& InDialog(ControlId<Control> id)
    {
        // The dialog has to be the active window when this is called. A window of another kind
        // makes the cast throw and the test fail.
        return *dynamic_cast<CDialog&>(*GetActiveWindow()).GetDlgItem(id);
    }

    static std::shared_ptr<FeedWithNews> MakeFeed()
    {
        auto made = std::make_shared<FeedWithNews>();
        made->symbols = {MakeStock("2330.TW", "晶圆")};
        // The stock sits in a group below another one, which is the depth that the search for a
        // first system group expects. It finds "TOP,CHIP" here.
        made->groups = {{.info = {1, "TOP", "类股", true}},
                        {.info = {1, "CHIP", "半导体"}, .parent = "TOP", .symbols = {"2330.TW"}}};
        return made;
    }

    // Declared before the program, because members are made in this order and the program takes
    // the feed. Tests keep this pointer to change the data while the program runs.
    const std::shared_ptr<FeedWithNews> feed = MakeFeed();
    CTestProgram program{feed};
};
