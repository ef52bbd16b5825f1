/*
 * Drives the help pane in a running main window by clicks, keys and commands, and reads the
 * results from the tree, the page and the pane, in places after a restart. The fixture logs in and
 * finds the controls by their ids, while the last test uses a web program whose page brings a
 * menu. The first test calls the XML reader alone. Much of the work is done by messages, so the
 * tests settle or wait where a result may come late.
 */
#include "links/help/HelpPane.h"

#include "KYSProxy/KYSProxy.h"
#include "testing/FrameFixture.h"
#include "testing/Looks.h"
#include "web/testing/WebProgram.h"

namespace
{
TEST(PageMenu, HoldsWhatHasATextAndAnAddress)
{
    // 無址 has no address and the last item has no text, so both drop out; 字母 stays, but 1a is no
    // number and its code is left empty.
    const HelpNodes menu = ReadPageMenu("<Menu><PopupMenu Text='財務'><MenuItem Text='營收' Url='/r' Code='12'/>"
                                        "<MenuItem Text='無址'/><MenuItem Text='字母' Url='/x' Code='1a'/></PopupMenu>"
                                        "<MenuItem Url='/y'/></Menu>");
    ASSERT_EQ(menu.size(), 1u);
    ASSERT_EQ(menu[0].below.size(), 2u);
    EXPECT_EQ(menu[0].below[0].value + menu[0].below[0].code, "/r12");
    EXPECT_EQ(menu[0].below[1].value + menu[0].below[1].code, "/x");
    EXPECT_TRUE(ReadPageMenu("<Other><MenuItem Text='a' Url='b'/></Other>").empty());
    EXPECT_TRUE(ReadPageMenu("no menu").empty());
}

class HelpPane : public FrameFixture
{
protected:
    // IsOffered refuses the pane without a login.
    HelpPane() { LogIn(); }
    CFrameHelp& Part() { return *Frame().FindPart<CFrameHelp>(); }
    // The ids 1363 and 1365 repeat kTree and kTabs of HelpDlg.cpp and must change with them.
    CTreeCtrl& Tree() { return dynamic_cast<CTreeCtrl&>(*Part().GetPanes().GetContent().GetDlgItem(1363)); }
    CTabCtrl& Tabs() { return dynamic_cast<CTabCtrl&>(*Part().GetPanes().GetContent().GetDlgItem(1365)); }
    HTREEITEM Expand(HTREEITEM item)
    {
        Tree().Expand(item);
        input::Settle();
        const std::vector<HTREEITEM> below = Tree().GetChildItems(item);
        return below.empty() ? HTREEITEM() : below[0];
    }
    void ShowTab(HelpTab tab)
    {
        // Tries points 10 apart along the tabs, from 5 to 195, so it needs no tab widths. If none
        // brings the tab the loop just ends, and the caller's checks have to notice.
        for (int x = 5; Part().GetPanes().GetContent().GetTab() != tab && x < 200; x += 10)
            input::Click(Tabs(), {x, 10});
    }
    void Choose(HTREEITEM item)
    {
        // The dialog is not filling now, so a selection made by the program counts as a choice,
        // like a click.
        Tree().SelectItem(item);
        input::Settle();
    }
};

TEST_F(HelpPane, ASymbolOfTheMarketsGroupsIsShownOnThePage)
{
    // The groups may arrive some time after the login; a tree filled earlier would be empty.
    ASSERT_TRUE(Await([] { return GetStockMgr()->GetSymbolListMgr()->GetGroupCount(1) > 0; }));
    EXPECT_FALSE(Part().GetPanes().IsOpen());
    Run(cmd::ShowHelpPane);
    ASSERT_TRUE(Part().GetPanes().IsOpen());
    ASSERT_EQ(Tree().GetChildItems().size(), 1u);
    const HTREEITEM industry = Expand(Tree().GetChildItems()[0]);
    const HTREEITEM symbol = Expand(industry);
    EXPECT_EQ(Tree().GetItemText(symbol), "2330.TW 晶圆");
    input::SavePicture(Frame(), "help pane");
    Choose(symbol);
    EXPECT_EQ(GetSymbol(), "2330.TW");
    Tree().SetFocus();
    input::Type("23");
    EXPECT_EQ(Frame().GetSymbolInput().GetSymbolText(), "23") << "he types a code above the tree";
    input::PressKey(VK_ESCAPE);

    // His favorites.
    ASSERT_TRUE(CreateDirectory(GetUserFavoriteFolder()));
    ASSERT_TRUE(SaveLinkFile(GetUserFavoriteFolder() + "\\看盘.kyl", GetLink("C")));
    ShowTab(HelpTab::Favorites);
    ASSERT_EQ(Tree().GetChildItems().size(), 1u);
    Choose(Tree().GetChildItems()[0]);
    EXPECT_EQ(GetSymbol(), "C");

    // It comes back with him.
    Restart();
    EXPECT_TRUE(Part().GetPanes().IsOpen());
    // The command now closes the pane and saves that, so the second restart must leave it closed.
    Run(cmd::ShowHelpPane);
    Restart();
    EXPECT_FALSE(Part().GetPanes().IsOpen());
}

TEST_F(HelpPane, ADoubleClickOpensTheSymbolThatThePageRefuses)
{
    ASSERT_TRUE(Await([] { return GetStockMgr()->GetSymbolListMgr()->GetGroupCount(1) > 0; }));
    GetSysParam().trendPage = GetPath("D");
    Run(cmd::ShowHelpPane);
    const HTREEITEM symbol = Expand(Expand(Tree().GetChildItems()[0]));
    // The page refuses the symbol, so a single click must leave A in place and the double click
    // has to bring it.
    GetTestSettings(*Doc().GetPageModel()->GetPage(0)->GetPagePaneInfo(0)).refused = "2330.TW";
    CPoint at{60, 0};
    // Steps down 10 at a time until the symbol's row is hit; the point then stays on it for the
    // right click and the double click.
    while (Tree().GetSelectedItem() != symbol && at.y < 200)
        input::Click(Tree(), {at.x, at.y += 10});
    input::Settle();
    EXPECT_EQ(GetSymbol(), "A");
    // A page from its menu can step to its neighbours.
    input::During({[] { EXPECT_FALSE(input::ReadMenu().empty()); }},
                  [&] { input::Click(Tree(), at, input::Button::Right); });
    EXPECT_TRUE(Frame().GetMenuSymbol().starts_with("2330.TW|")) << Frame().GetMenuSymbol();
    input::DoubleClick(Tree(), at);
    input::Settle();
    EXPECT_EQ(Doc().GetLinkPath() + GetSymbol(), GetPath("D") + "2330.TW");
}

// He reads a long list while another one changes.
TEST_F(HelpPane, AChangedListLeavesTheTreeAsItStands)
{
    std::vector<CKYSymbolList> lists{{{"SHORT", "短"}, {"2330.TW"}}, {{"LONG", "长"}, {}}};
    for (int number = 100; number < 200; ++number)
        lists[1].lines.push_back(Format("S%d.TW", number));
    const auto setLists = [&lists] {
        ASSERT_TRUE(GetStockMgr()->GetSymbolListMgr()->SetSymbolLists(lists));
        KYSCall(ProgramEvent::SymbolListsChanged, {});
        input::Settle();
    };
    setLists();
    Run(cmd::ShowHelpPane);
    ShowTab(HelpTab::Lists);
    Expand(Tree().GetChildItems()[0]);
    Expand(Tree().GetChildItems(Tree().GetChildItems()[0]).back());
    input::Wheel(Tree(), {60, 100}, -10);
    const auto clickAndRead = [this] {
        input::Click(Tree(), {60, 100});
        return Tree().GetItemText(Tree().GetSelectedItem());
    };
    const CString chosen = clickAndRead();
    ASSERT_EQ(Left(chosen, 1), "S");
    // With C on the page, a selection restored by the refill would show if it were reported as a
    // choice.
    Open("C");

    lists[0].lines.push_back("2317.TW");
    setLists();
    EXPECT_EQ(Tree().GetItemText(Tree().GetSelectedItem()), chosen);
    EXPECT_EQ(GetSymbol(), "C");
    // The same point gives the same symbol, so the tree has kept its scroll position too.
    EXPECT_EQ(clickAndRead(), chosen);
}

TEST_F(HelpPane, HasWhatHeChangedWhileItWasClosed)
{
    const auto rename = [](const CString& name) {
        ASSERT_TRUE(GetStockMgr()->GetSymbolListMgr()->SetSymbolLists({{{"L", name}, {"2330.TW"}}}));
        KYSCall(ProgramEvent::SymbolListsChanged, {});
        input::Settle();
    };
    const auto getLastList = [this] {
        Expand(Tree().GetChildItems()[0]);
        return Tree().GetItemText(Tree().GetChildItems(Tree().GetChildItems()[0]).back());
    };
    rename("旧");
    Run(cmd::ShowHelpPane);
    ShowTab(HelpTab::Lists);
    EXPECT_EQ(getLastList(), "旧");
    Run(cmd::ShowHelpPane);
    // The closed pane skips this notice, so the new name has to come from the refill in Open.
    rename("新");
    Run(cmd::ShowHelpPane);
    EXPECT_EQ(getLastList(), "新");
}

TEST_F(HelpPane, TheArrowFoldsIt)
{
    Run(cmd::ShowHelpPane);
    CWnd& pane = *Part().GetPanes().FindPane(CZelkHelpPaneManager::kPane);
    const int width = pane.GetClientRect().Width();
    CWnd& arrow = *Part().GetPanes().GetContent().GetDlgItem(741);
    input::Click(arrow, arrow.GetClientRect().CenterPoint());
    input::Settle();
    // The folded width is 14 and the first one 200, so 30 tells the two apart.
    EXPECT_LT(pane.GetClientRect().Width(), 30);
    input::SavePicture(Frame(), "help pane folded");
    input::Click(arrow, arrow.GetClientRect().CenterPoint());
    input::Settle();
    EXPECT_EQ(pane.GetClientRect().Width(), width);

    // A floating one has nobody beside it who would gain the room.
    auto& docked = dynamic_cast<CXTPDockingPane&>(pane);
    // The first click lets the pane float, the second docks it again and brings the arrow back.
    for (const bool floats : {true, false}) {
        input::Click(pane, docked.GetButtonRect(CXTPDockingPane::kFloatButton).CenterPoint());
        input::Settle();
        EXPECT_EQ(docked.IsFloating(), floats);
        EXPECT_EQ(arrow.IsWindowVisible(), !floats);
    }
}

TEST_F(HelpPane, WhatHeHasUnpinnedIsUnpinnedAfterTheNextLogin)
{
    Run(cmd::ShowHelpPane);
    CXTPDockingPane& pane = *Part().GetPanes().FindPane(CZelkHelpPaneManager::kPane);
    for (const bool isUnpinned : {true, false}) {
        if (!isUnpinned) Part().GetPanes().ShowPane(pane); // its pin is in sight only when it has slid out
        input::Click(pane, pane.GetButtonRect(CXTPDockingPane::kPinButton).CenterPoint());
        input::Settle();
        // The pane is put back docked and closed, so that its hidden state must come from the
        // settings that BeginSession reads.
        Part().EndSession();
        Part().GetPanes().DockPane(pane, DockSide::Left); // as a program begins
        Part().GetPanes().ClosePane(pane);
        Part().BeginSession();
        EXPECT_EQ(pane.IsHidden(), isUnpinned);
    }
}

// The house's pages about a company offer their chapters.
TEST(WebHelpPane, APageBringsItsMenu)
{
    CWebProgram web;
    CFrameHelp& part = *web.GetFrame().FindPart<CFrameHelp>();
    web.GetFrame().OpenLink("https://[Kyro.HTMLSERVER]/company/data?b=2330.TW");
    ASSERT_TRUE(Await([&part] { return part.GetPanes().IsOpen(); }));
    EXPECT_EQ(part.GetPanes().GetContent().GetTab(), HelpTab::Menu);
    auto& tree = dynamic_cast<CTreeCtrl&>(*part.GetPanes().GetContent().GetDlgItem(1363));
    input::SavePicture(web.GetFrame(), "menu of a page");
    ASSERT_GT(tree.GetChildItems().size(), 1u);
    tree.SelectItem(tree.GetChildItems()[1]);
    EXPECT_TRUE(Await([&web] { return Find(web.GetDocument().GetTitle(), "财务") >= 0; }));
    // This page brings no menu, and ShowForDocument closes the pane for it.
    web.GetFrame().OpenLink("https://[Kyro.HTMLSERVER]/quotes/leaders");
    EXPECT_TRUE(Await([&part] { return !part.GetPanes().IsOpen(); }));
}
} // namespace
