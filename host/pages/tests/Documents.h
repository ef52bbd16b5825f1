// A logged-in program whose first workspace opens links, and page files to open in it.
#pragma once

#include "RvProxy/testing/TestFeed.h"
#include "base/SysParam.h"
#include "base/UserFolders.h"
#include "core/File.h"
#include "core/testing/FullDisk.h"
#include "frame/MainFrame.h"
#include "kyCommon/ErrorState.h"
#include "model/Page.h"
#include "pages/ChildFrame.h"
#include "pages/Doc.h"
#include "pages/PageDocTemplate.h"
#include "pages/PageFiles.h"
#include "testing/Steps.h"
#include "testing/TestPane.h"
#include "testing/TestProgram.h"

#include <gtest/gtest.h>

// Names the page that LoadSystemPage("HOME") reads, so a test can change it through this link and
// check the stored result there.
inline constexpr const char* kHomeLink = "page://[Kyro.RCFILE]\\HOME";

class Documents : public testing::Test
{
protected:
    void SetUp() override
    {
        program.LogIn();
        // Workspace 0 must hold a page before GetDoc() is called, as that dereferences its child
        // frame. Clearing the history afterwards drops the start page from it, so the first link
        // of a test has nothing behind it.
        ASSERT_TRUE(Open(kModuleStartLink));
        GetDoc().GetHistory().Clear();
    }
    // Nothing is left that the end of the program would ask about.
    void TearDown() override
    {
        Open(kModuleStartLink);
        // A test may have switched savesPages off; putting the defaults back keeps that from the
        // next one.
        GetSysParam() = {};
    }

    CMainFrame& GetFrame() const { return program.GetFrame(); }
    CkyDoc* Open(const CString& link) const { return CPageDocTemplate(GetFrame()).OpenInChild(link, 0); }
    CkyDoc& GetDoc() const { return CPageDocTemplate(GetFrame()).FindChildFrame(0)->GetDocument(); }
    bool Run(CommandId command) const { return GetFrame().ExecuteCommand(command); }

    // The name may hold a folder, as in "台股\\电子股".
    static CString GetPath(const CString& name) { return GetUserPageFolder() + "\\" + name + ".kyp"; }
    static CString GetLink(const CString& name) { return kNewPageLink + GetPath(name); }
    static CString GetBytes(const CString& path)
    {
        CString bytes;
        ReadFile(path, bytes);
        return bytes;
    }

    // One place with a tab for each symbol.
    static PageModel MakePages(const std::vector<CString>& symbols)
    {
        // An empty symbol still makes a tab, so {"0050.TW", ""} gives two.
        PageModel pages;
        PageData& page = *pages.pages.emplace_back();
        page.name = "报价";
        PagePane& place = *page.panes.emplace_back();
        for (const CString& symbol : symbols)
            place.tabs.emplace_back(MakeTestTab(symbol))->rect = {1, 1, 999, 999};
        return pages;
    }
    // Answers with its link.
    static CString MakeFile(const CString& name, const CString& symbol = "2330.TW")
    {
        // A second call with the same name replaces the file, which is how tests play another
        // workspace. EXPECT is used because ASSERT cannot stand in a function that returns a
        // value.
        EXPECT_TRUE(SavePageFile(GetPath(name), MakePages({symbol}), PagePlace::User));
        return GetLink(name);
    }

    static CString& SymbolOf(const PageModel& pages)
    {
        // The reference leads into the settings of the pane, so Change() can write through it.
        return GetTestSettings(*pages.GetCurrentPage()->GetPagePaneInfo(0)).symbol;
    }
    CString GetSymbol() const { return SymbolOf(*GetDoc().GetPageModel()); }
    static CString GetSavedSymbol(const CString& name)
    {
        const auto pages = LoadPageFile(GetPath(name));
        return pages ? SymbolOf(*pages) : "no file";
    }
    void Change(const CString& symbol, ModifiedLevel level = ModifiedLevel::Major) const
    {
        // Writing into the model does not mark the document, so the level is set by hand.
        SymbolOf(*GetDoc().GetPageModel()) = symbol;
        GetDoc().SetModifiedLevel(level);
    }

    // What the boxes said that came up meanwhile, each answered in turn.
    static CString Answering(const std::vector<DialogResult>& answers, const std::function<void()>& body)
    {
        // The texts of all boxes are run together here, so callers look for a part with Says().
        CString said;
        std::vector<std::function<void()>> steps;
        for (const DialogResult answer : answers)
            steps.push_back([&said, answer] { said += input::AnswerBox(answer); });
        input::During(std::move(steps), body);
        return said;
    }

    CTestProgram program{std::make_shared<TestFeed>()};
};

inline bool Says(const CString& said, const CString& wanted) { return Find(said, wanted) >= 0; }
