// A running program that shows pages of test panes, and what a customer does to them.
#pragma once

#include "RvProxy/testing/TestFeed.h"
#include "base/AppSettings.h"
#include "base/SysParam.h"
#include "frame/MainFrame.h"
#include "model/Page.h"
#include "pages/Doc.h"
#include "pages/PageDocTemplate.h"
#include "pages/PageSplitWnd.h"
#include "pages/PageTabBar.h"
#include "pages/PageViewWnd.h"
#include "panes/PaneFrame.h"
#include "testing/Steps.h"
#include "testing/TestPane.h"
#include "testing/TestProgram.h"

#include <gtest/gtest.h>

// Keeps no pointers to windows: GetDoc, GetView, GetFrame and GetPane start from the main window
// on each call. They therefore follow a change of page or workspace, while a reference taken
// earlier stays with what was shown then.
class PageView : public testing::Test
{
protected:
    using Steps = std::vector<std::function<void()>>;

    void SetUp() override
    {
        program.LogIn(feed->symbols.empty() ? "" : feed->symbols.back().id);
        // The getters below need an active child window with a document, so one is opened before
        // the test begins.
        ASSERT_TRUE(CPageDocTemplate(GetMain()).OpenInChild(kModuleStartLink, 0));
    }
    void TearDown() override
    {
        GetDoc().SetModifiedLevel(ModifiedLevel::None); // or the end of the program would ask
        // These settings outlive the fixture, and a test that changed them would otherwise alter
        // the next one.
        GetSysParam() = {};
        GetAppSettings() = {};
    }

    // Places side by side, as in "A1 B1,C1 D": the symbol of each tab, and its group if it has one.
    static Owned<PageData> MakePage(const CString& places, const CString& name = "报价")
    {
        Owned<PageData> page;
        const std::vector<CString> texts = Split(places, " ");
        constexpr int kWidth = 100;
        // Each place is 100 wide, so "A B C" gives a page of 300 by 1000.
        page->size = {kWidth * static_cast<int>(texts.size()), 1000};
        page->name = name;
        for (int left = 0; const CString& text : texts) {
            PagePane& place = *page->panes.emplace_back();
            for (const CString& tab : Split(text, ",")) {
                // What follows the first letter is the group: "A12" is symbol A in group 12, a
                // bare "A" has kNoSync.
                const int group = tab.size() > 1 ? ToInt(Mid(tab, 1)) : kNoSync;
                // All tabs of a place share one rectangle, drawn in by 1 on each side. The second
                // place spans 101 to 199, which leaves a gap of 2 to the first, ending at 99.
                place.tabs.emplace_back(MakeTestTab(Left(tab, 1), group))->rect = {left + 1, 1, left + kWidth - 1, 999};
            }
            left += kWidth;
        }
        return page;
    }
    static PageModel MakePages(const std::vector<CString>& pages)
    {
        PageModel model;
        // The count is read before the page goes in, so the names begin with 页0.
        for (const CString& places : pages)
            model.pages.push_back(MakePage(places, Format("页%d", model.pages.size())));
        model.showTab = pages.size() > 1;
        return model;
    }
    void Show(const PageModel& pages)
    {
        ASSERT_TRUE(CPageDocTemplate(GetMain()).NewFromPageModel(pages));
        GetMain().SetForegroundWindow();
        input::Settle();
    }
    void Show(const CString& places) { Show(MakePages({places})); }

    // In the words of MakePage; "-" is an empty tab.
    static CString Describe(const PageData& page)
    {
        std::vector<CString> places;
        for (const Owned<PagePane>& place : page.panes) {
            std::vector<CString> tabs;
            for (const Owned<CPaneDescriptor>& tab : place->tabs) {
                tabs.push_back(tab->mode == pane::None ? "-" : GetTestSettings(*tab).symbol);
                // Written as MakePage reads it, so a page made from "A1 B1,C1" is described by the
                // same text.
                if (tab->syncID != kNoSync) tabs.back() += Format("%d", tab->syncID);
            }
            places.push_back(Join(tabs, ","));
        }
        return Join(places, " ");
    }
    CString Describe() const { return Describe(*GetView().GetCurrentPage()); }

    CMainFrame& GetMain() const { return program.GetFrame(); }
    CkyDoc& GetDoc() const { return *static_cast<CkyDoc*>(GetMain().MDIGetActive()->GetActiveView()->GetDocument()); }
    PageModel& GetModel() const { return *GetDoc().GetPageModel(); }
    // A cast to a reference throws std::bad_cast on another type of window, so a test ends there
    // and does not go on with the wrong one.
    CPageViewWnd& GetView() const { return dynamic_cast<CPageViewWnd&>(*GetDoc().GetContentWindow()); }
    CPaneFrame& GetFrame(int place) const { return *GetView().GetPaneFrame(place); }
    CTestPaneWnd& GetPane(int place) const { return dynamic_cast<CTestPaneWnd&>(*GetFrame(place).GetCurrentPaneWnd()); }
    int GetActivePlace() const { return GetView().GetCurrentPage()->activePane; }

    void Click(int place) const { input::Click(GetFrame(place), GetFrame(place).GetClientRect().CenterPoint()); }
    bool IsEnabled(CommandId command) const { return GetMain().GetCommandFace(command).IsEnabled(); }
    bool Run(CommandId command) const
    {
        const bool isDone = GetMain().ExecuteCommand(command);
        input::Settle();
        return isDone;
    }
    // The steps answer the dialogs that open while the command runs. The command must return true
    // even if the answer was No or Cancel.
    void Run(CommandId command, Steps inDialog) const
    {
        input::During(std::move(inDialog), [&] { EXPECT_TRUE(Run(command)); });
    }
    static std::function<void()> Expect(const CString& message, DialogResult answer)
    {
        // Copies message and answer, since the step runs after the arguments of Expect are gone.
        return [=] { EXPECT_EQ(input::AnswerBox(answer), message); };
    }
    static CDialog& GetDialog() { return dynamic_cast<CDialog&>(*GetActiveWindow()); }

    // Must stay above program, because members are made in this order and program is given the
    // feed.
    const std::shared_ptr<TestFeed> feed = std::make_shared<TestFeed>();
    CTestProgram program{feed};
};
