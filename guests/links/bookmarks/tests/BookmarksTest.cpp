/*
 * Drives the bookmark bar, its menus and its dialogs in a real main window and compares the result
 * with the bookmark file. The fixture configures one group with nested folders, logs in and shows
 * the bar. Modal dialogs are answered through input::During, which takes the steps to perform
 * while the command in its last argument is running. Most expectations are written in the short
 * form of ToText, where brackets enclose the contents of a folder.
 */
#include "resources/dialogs/Bookmarks.h"
#include "core/testing/FullDisk.h"
#include "links/bookmarks/BookmarkDialogs.h"
#include "links/bookmarks/FrameBookmarks.h"
#include "resources/commands/Pages.h"
#include "resources/texts/Bookmarks.h"
#include "testing/FrameFixture.h"
#include "ui/MessageBox.h"
#include "ui/Popup.h"

namespace
{
// "常用: A, 夹(B C)" for each group.
CString ToText(const std::vector<CBookmarkItem>& items)
{
    // Links don't appear in the text, so tests that care about them compare the items themselves.
    std::vector<CString> texts;
    for (const CBookmarkItem& item : items)
        texts.push_back(item.IsFolder() ? item.text + "(" + ToText(item.items) + ")" : item.text);
    return Join(texts, " ");
}

CBookmarkItem Folder(const CString& name, std::vector<CBookmarkItem> items)
{
    return {.text = name, .link = {}, .items = std::move(items)};
}

// Each test starts with the group "常用" on the bar: the bookmark "甲" to page B, and the folder "夹"
// with "乙" to C and an inner folder "内" with "丙" to D.
class Bookmarks : public FrameFixture
{
protected:
    Bookmarks()
    {
        // The last bookmark has no link on purpose: reading must leave it out, so no expected text
        // mentions it.
        constexpr const char* kBookmarks = R"(<BOOKMARK><CATEGORY Name="常用"><ITEM Text="甲" Url="%s"/>
            <FOLDER Name="夹"><ITEM Text="乙" Url="%s"/><FOLDER Name="内"><ITEM Text="丙" Url="%s"/></FOLDER></FOLDER>
            <ITEM Text="没有连结"/></CATEGORY></BOOKMARK>)";
        // Page D also stands in the menu, with the description "丁页". That is the title expected
        // when a bookmark opens it.
        Configure(Format(R"(<MenuItem Text="丁" Url="%s" Desc="丁页"/>)", GetLink("D")),
                  Format(kBookmarks, GetLink("B"), GetLink("C"), GetLink("D")));
        LogIn();
        // The bar is hidden at first, so this toggle shows it; most bookmark commands are off
        // without it.
        Run(cmd::ShowBookmarks);
    }

    static CFrameBookmarks& Part(CMainFrame& frame) { return *frame.FindPart<CFrameBookmarks>(); }
    CBookmarkBar& Bar() { return Part(Frame()).GetBar(); }
    void Click(CommandId button)
    {
        const CRect rect = Bar().GetItemRect(button);
        // Stops just this helper and not the test that called it, since it is a function of its
        // own.
        ASSERT_FALSE(rect.IsEmpty()) << button.value;
        input::Click(Bar(), rect.CenterPoint());
        input::Settle();
    }
    static CString GetGroupNames()
    {
        std::vector<CString> names;
        for (const CBookmarkItem& group : LoadBookmarkGroups())
            names.push_back(group.text);
        return Join(names, " ");
    }
    // The group that a main window shows, and what stands on its bar.
    static CString Shown(CMainFrame& frame)
    {
        const int group = Part(frame).GetBar().GetChosenGroup();
        // The number comes from the bar and the name from the file, so the answer is right only
        // when the window has reloaded since the last change.
        return group < 0 ? CString("none") : LoadBookmarkGroups()[group].text;
    }
};

TEST_F(Bookmarks, TheFirstOnesComeFromTheConfigurationAndOpenTheirPages)
{
    // The configured group comes first and the five empty ones follow.
    EXPECT_EQ(ToText(LoadBookmarkGroups()),
              "常用(甲 夹(乙 内(丙))) 书签列(1)() 书签列(2)() 书签列(3)() 书签列(4)() 书签列(5)()");
    input::SavePicture(Frame(), "bookmark bar");
    Click({cmd::OpenBookmark.first});
    EXPECT_EQ(Doc().GetTitle(), "B");

    // The folder's menu is made when it opens, and so is that of the folder inside.
    CMenu menu, inner;
    // The second entry of the bar is the folder "夹"; its menu must get "乙" and "内".
    SendMessage(Frame().GetSafeHwnd(), WM_INITCOMMANDSPOPUP(menu, {cmd::OpenBookmark.first + 1}));
    ASSERT_EQ(menu.GetItems().size(), 2u);
    // The command of the inner folder was given out when the outer menu was filled, so the order
    // of these two messages matters.
    SendMessage(Frame().GetSafeHwnd(), WM_INITCOMMANDSPOPUP(inner, menu.GetItems()[1].command));
    ASSERT_EQ(inner.GetItems().size(), 1u);
    Run(inner.GetItems()[0].command);
    EXPECT_EQ(Doc().GetTitle(), "丁页"); // as the menu calls it
    // The outer menu must still work after the inner one was filled: its entries keep places 0 and
    // 1, and the inner one goes on at 2.
    Run(menu.GetItems()[0].command);
    EXPECT_EQ(Doc().GetTitle(), "C");
}

TEST_F(Bookmarks, NothingIsLostOnTheWayThroughTheFile)
{
    // Has letters that XML must escape, and a link with "&amp;" in it that must come back
    // literally. The wide ampersand in the bookmark's text is there already, so saving changes
    // nothing. A group may even lack a name.
    const BookmarkGroups groups = {
        Folder("台股'&\"<>",
               {{.text = "晶圆 R＆D", .link = "https://a/?x=1&y='2'<3>&amp;", .items = {}},
                Folder("夹&'", {Folder("空", {}), {.text = "深", .link = "module://5?2000", .items = {}}})}),
        Folder("", {})};
    ASSERT_TRUE(SaveBookmarkGroups(groups, nullptr));
    EXPECT_EQ(LoadBookmarkGroups(), groups);
    // Menus take "&" for the mark of a letter.
    ASSERT_TRUE(SaveBookmarkGroups({Folder("A", {{.text = "R&D", .link = "module://3", .items = {}}})}, nullptr));
    EXPECT_EQ(ToText(LoadBookmarkGroups()), "A(R＆D)");
}

TEST_F(Bookmarks, AFileThatIsFarTooDeepIsReadInPart)
{
    // Far more than the 30 levels that are read. The group must still appear, and reading must
    // come to an end without exhausting the stack.
    constexpr int kDeep = 100'000;
    CString file = "<BOOKMARK><CATEGORY Name='A'>";
    for (int level = 0; level < kDeep; ++level)
        file += "<FOLDER Name='F'>";
    for (int level = 0; level < kDeep; ++level)
        file += "</FOLDER>";
    ASSERT_TRUE(ReplaceFile(GetBookmarkFilePath(), file + "</CATEGORY></BOOKMARK>"));
    EXPECT_EQ(GetGroupNames(), "A");
}

TEST_F(Bookmarks, AFullDiskKeepsTheOldFile)
{
    const BookmarkGroups before = LoadBookmarkGroups();
    CString told;
    {
        // The disk is full only within this block; the comparison after it reads the file under
        // normal conditions.
        const CFullDisk full;
        input::During({[&] { told = input::AnswerBox(DialogResult::Ok); }},
                      [&] { EXPECT_FALSE(SaveBookmarkGroups({Folder("新", {})}, &Frame())); });
    }
    EXPECT_EQ(told, CString(text::BookmarksNotSaved));
    EXPECT_EQ(LoadBookmarkGroups(), before);
}

TEST_F(Bookmarks, ADamagedFileIsKeptAndHeIsTold)
{
    const CString damaged = "<BOOKMARK><CATEGORY Name='我的'><ITEM Te";
    ASSERT_TRUE(ReplaceFile(GetBookmarkFilePath(), damaged));
    // This load finds the damage: the first groups come instead, and the old contents must turn up
    // in a file of their own beside it.
    EXPECT_EQ(LoadBookmarkGroups()[0].text, "常用");
    const std::vector<FileInfo> kept = ListFiles(GetBookmarkFilePath() + ".kept*");
    ASSERT_EQ(kept.size(), 1u);
    CString contents;
    EXPECT_TRUE(ReadFile(GetUserDataFolder() + "\\" + kept[0].name, contents));
    EXPECT_EQ(contents, damaged);
    // One message for the one damaged file.
    EXPECT_EQ(CPopup::GetShown().size(), 1u);
}

TEST_F(Bookmarks, AnotherMainWindowKeepsItsGroupWhateverIsChangedHere)
{
    ASSERT_TRUE(program.GetFrames().CreateMainFrame());
    CMainFrame& other = *program.GetFrames().GetMainFrame(1);
    input::Settle();
    // Written straight into the configuration of the other window, then read by the reload. Number
    // 2 is the third group, "书签列(2)".
    other.GetRegConfig().GetKey("BMBar").Set("LastGroup", 2);
    CFrameBookmarks::ReloadEverywhere(program.GetFrames(), CFrameBookmarks::Change::Contents);
    EXPECT_EQ(Shown(other), "书签列(2)");

    // This window shows "常用" and deletes it. The other one's group moves from 2 to 1 and must be
    // found by its name, while this window, whose group is gone, falls back to the first.
    input::During({[] { input::AnswerBox(DialogResult::Yes); }}, [this] { Run(cmd::DeleteBookmarkGroup); });
    EXPECT_EQ(GetGroupNames(), "书签列(1) 书签列(2) 书签列(3) 书签列(4) 书签列(5)");
    EXPECT_EQ(Shown(Frame()) + " " + Shown(other), "书签列(1) 书签列(2)");

    const auto enter = [](const char* name) {
        return [name] {
            input::Type(name);
            input::PressKey(VK_RETURN);
        };
    };
    other.SetForegroundWindow();
    // The command runs in the other window, so that one changes to the new group at number 5, and
    // this one stays where it was.
    input::During({enter("自选 '&")}, [&other] { other.ExecuteCommand(cmd::NewBookmarkGroup); });
    input::Settle();
    EXPECT_EQ(GetGroupNames(), "书签列(1) 书签列(2) 书签列(3) 书签列(4) 书签列(5) 自选 '&");
    EXPECT_EQ(Shown(Frame()) + " " + Shown(other), "书签列(1) 自选 '&");

    // A name that is there already is refused, in any letter case.
    CString told;
    // Two steps: the first closes the name dialog with OK, the second answers the message that
    // follows it.
    input::During({enter("自选 '&"), [&told] { told = input::AnswerBox(DialogResult::Ok); }},
                  [this] { Frame().ExecuteCommand(cmd::NewBookmarkGroup); });
    EXPECT_EQ(told, CString(text::BookmarkBarSameName));
}

TEST_F(Bookmarks, ThePageInFrontIsAddedToAFolder)
{
    Open("C");
    input::During({[this] {
                      input::SavePicture(*GetActiveWindow(), "add a bookmark");
                      CTreeCtrl& folders = InDialog(dialog::AddBookmark::Folders);
                      // The root of the tree is the group itself, and its first child is the
                      // folder "夹".
                      folders.SelectItem(folders.GetChildItems(folders.GetChildItems()[0])[0]);
                      input::PressKey(VK_RETURN);
                  }},
                  [this] { Run(cmd::AddBookmark); });
    // The new bookmark goes behind what the folder already has, at index 2 after "乙" and "内".
    EXPECT_EQ(ToText({LoadBookmarkGroups()[0]}), "常用(甲 夹(乙 内(丙) C))");
    // The link is stored with a placeholder and not with the full path of the page.
    EXPECT_EQ(LoadBookmarkGroups()[0].items[1].items[2].link, "page://[Kyro.USER]\\Page\\C.kyp");
}

TEST_F(Bookmarks, APageShowsTheSymbolThatHeLooksAtNow)
{
    // The first entry of the first menu is page D, which takes over the symbol of the page before
    // it.
    Run(Frame().GetMenus().GetMenu().GetItems().front().popup->GetItems().front().command);
    ASSERT_EQ(GetSymbol(), "A"); // handed on by the page before
    // Enter accepts the proposed name and the group itself as the place, so the bookmark becomes
    // the third entry of the bar.
    input::During({[] { input::PressKey(VK_RETURN); }}, [this] { Run(cmd::AddBookmark); });
    Open("C");
    Click({cmd::OpenBookmark.first + 2});
    // The symbol was "A" when the bookmark was made. It must now be "C", that of the page opened
    // last.
    EXPECT_EQ(Doc().GetTitle() + " " + GetSymbol(), "丁页 C");
}

TEST_F(Bookmarks, WhatAnotherMainWindowChangesMeanwhileStays)
{
    Open("C");
    // While the dialog is open the file changes in three ways: the last group goes, the one before
    // it gets a bookmark, and a new group is added. All of this must survive along with his own
    // bookmark.
    input::During({[] {
                      BookmarkGroups groups = LoadBookmarkGroups();
                      groups.pop_back();
                      groups.back().items.push_back({.text = "别处", .link = "module://3", .items = {}});
                      groups.push_back(Folder("新", {}));
                      EXPECT_TRUE(SaveBookmarkGroups(groups, nullptr));
                      input::PressKey(VK_RETURN);
                  }},
                  [this] { Run(cmd::AddBookmark); });
    EXPECT_EQ(ToText(LoadBookmarkGroups()),
              "常用(甲 夹(乙 内(丙)) C) 书签列(1)() 书签列(2)() 书签列(3)() 书签列(4)(别处) 新()");
}

TEST_F(Bookmarks, AFullFolderTakesNoMore)
{
    BookmarkGroups groups = {Folder("满", {})};
    // Fills the group to exactly the limit, so one more is too many.
    for (int number = 0; number < kMaxBookmarks; ++number)
        groups[0].items.push_back({.text = std::to_string(number), .link = GetLink("B"), .items = {}});
    ASSERT_TRUE(SaveBookmarkGroups(groups, nullptr));
    // The file was written without the window knowing, so it must be told to load it.
    CFrameBookmarks::ReloadEverywhere(program.GetFrames(), CFrameBookmarks::Change::Contents);
    CString told;
    // The dialog itself accepts the entry; the refusal comes after it has closed, as a message of
    // its own.
    input::During({[] { input::PressKey(VK_RETURN); }, [&told] { told = input::AnswerBox(DialogResult::Ok); }},
                  [this] { Run(cmd::AddBookmark); });
    EXPECT_EQ(told, CString(text::TooManyBookmarks));
    EXPECT_EQ(LoadBookmarkGroups(), groups);
}

TEST_F(Bookmarks, HeArrangesAGroupFromHisPagesAndTheMenus)
{
    using Item = dialog::BookmarkSetup;
    // Gives two steps, because the click opens the name dialog and the typing has to happen while
    // that one is open.
    const auto addFolder = [](const char* name) {
        return std::vector<std::function<void()>>{[] { InDialog(Item::NewFolder).Click(); },
                                                  [name] {
                                                      input::Type(name);
                                                      input::PressKey(VK_RETURN);
                                                  }};
    };
    CString refused;
    std::vector<std::function<void()>> steps = {[this] {
        input::SavePicture(*GetActiveWindow(), "arrange bookmarks");
        EXPECT_TRUE(input::FindCutTexts(*GetActiveWindow()).empty());
        CTreeCtrl& pages = InDialog(Item::Available);
        CTreeCtrl& chosen = InDialog(Item::Bookmarks);
        pages.SelectItem(pages.GetChildItems()[0]);
        InDialog(Item::Add).Click(); // "A"
        // The name is taken by now, so this one becomes "A(1)".
        InDialog(Item::Add).Click(); // once more
        // Moves "A(1)" before "A". It stays selected, so the page from the menu lands between the
        // two.
        InDialog(Item::Up).Click();
        InDialog(Item::Source).SetFocus();
        input::PressKey(VK_DOWN); // the menu
        pages.SelectItem(pages.GetChildItems()[0]);
        InDialog(Item::Add).Click();
        chosen.SelectItem(chosen.GetChildItems()[0]);
        // With "甲" gone, the selection is on the folder "夹", which the next click renames.
        InDialog(Item::Delete).Click(); // "甲"
        InDialog(Item::Rename).Click(); // "夹"
    }};
    // Enter ends the edit and not the dialog. A name without letters is edited once more.
    CString noName;
    const auto type = [](const char* name) {
        return [name] {
            // Selects the old text, so that typing replaces it.
            input::PressKey('A', {.control = true});
            input::Type(name);
            input::PressKey(VK_RETURN);
        };
    };
    // The blank name brings a message, and after it the edit goes on with a valid name. Clearing
    // the selection at the end makes the next folder go into the group itself.
    steps.insert(steps.end(),
                 {type("  "),
                  [&noName] { noName = input::AnswerBox(DialogResult::Ok); },
                  type("改名 '&"),
                  [] { InDialog(Item::Bookmarks).SelectItem({}); }});
    // Each new folder goes into the one before it, which is selected. "一", "二" and "三" fill the
    // three levels allowed, so "四" must be refused.
    for (const char* const name : {"一", "二", "三", "四"}) {
        const auto more = addFolder(name);
        steps.insert(steps.end(), more.begin(), more.end());
    }
    steps.push_back([&refused] { refused = input::AnswerBox(DialogResult::Ok); });
    // The refusal leaves the dialog open, and OK saves what was arranged up to then.
    steps.push_back([] { InDialog(Item::Ok).Click(); });
    input::During(steps, [this] { Run(cmd::SetUpBookmarks); });
    EXPECT_EQ(refused, CString(text::TooManyFolderLevels));
    EXPECT_EQ(ToText({LoadBookmarkGroups()[0]}), "常用(改名 '&(乙 内(丙)) A(1) 丁页 A 一(二(三())))");
    EXPECT_EQ(noName, CString(text::BookmarkNoName));
}
} // namespace
