/*
 * Drives favorites and common pages through the real menus and dialogs of a main window, and
 * checks what ends up in menus, files and the page number table. Dialogs are handled by steps
 * given to input::During, which run while the command in its last argument is still busy. After
 * that come tests of the folder watcher alone, on a folder of their own. Since its reports arrive
 * from another thread, those tests wait for them instead of expecting them at once.
 */
#include "base/Placeholders.h"
#include "core/FolderWatcher.h"
#include "links/bookmarks/Bookmarks.h"
#include "links/favorites/CommonPages.h"
#include "menus/RecentPageList.h"
#include "model/PageNumbers.h"
#include "resources/commands/Pages.h"
#include "resources/dialogs/Pages.h"
#include "resources/texts/Dialogs.h"
#include "resources/texts/Pages.h"
#include "testing/FrameFixture.h"

namespace
{
class Favorites : public FrameFixture
{
protected:
    Favorites() { LogIn(); }

    // As the customer opens it.
    CMenu OpenMenu(MenuId id, CommandId opener)
    {
        CMenu menu(id);
        // SendMessage returns after the handlers have run, so the menu is already filled when it
        // is handed back.
        SendMessage(Frame().GetSafeHwnd(), WM_INITCOMMANDSPOPUP(menu, opener));
        return menu;
    }
    static CString ToText(const CMenu& menu)
    {
        std::vector<CString> texts;
        for (const CMenu::Item& item : menu.GetItems())
            texts.push_back(item.popup ? item.caption + "(" + ToText(*item.popup) + ")" : item.caption);
        return Join(texts, " ");
    }
};

TEST_F(Favorites, APageIsFoundAgainInTheMenuAndByItsNumber)
{
    Open("C");
    // This folder stays empty, to show below that the menu leaves it out.
    ASSERT_TRUE(CreateDirectory(GetUserFavoriteFolder() + "\\空"));
    const auto add = [this](const char* name, const std::function<void()>& more) {
        input::During({[=] {
                          InDialog(dialog::AddFavorite::Name).SetWindowText(name);
                          // The extra step runs between naming and OK, while the dialog is still
                          // open.
                          more();
                          InDialog(dialog::AddFavorite::Ok).Click();
                      }},
                      [this] { Run(cmd::AddFavorite); });
    };
    add("看盘 R&D'", [] {
        InDialog(dialog::AddFavorite::HasNumber).Click();
        input::SavePicture(*GetActiveWindow(), "add a favorite");
        EXPECT_TRUE(input::FindCutTexts(*GetActiveWindow()).empty());
    });
    // The watcher marks the listing as outdated a little after the file is written, so the menu is
    // opened again until the favorite shows. Its ampersand is doubled there, or the menu would
    // take it for a shortcut mark.
    ASSERT_TRUE(Await([this] { return Find(ToText(OpenMenu({12}, cmd::Favorites)), "看盘 R&&D'") >= 0; }));
    const CMenu menu = OpenMenu({12}, cmd::Favorites);
    EXPECT_EQ(Find(ToText(menu), "空"), -1); // a folder without pages
    Open("D");
    // Favorites are appended at the end of the menu, and this is the only one, so it is the last
    // item. Opening D first makes sure that the command really leads back to C.
    Run(menu.GetItems().back().command);
    EXPECT_EQ(GetSymbol(), "C");

    CString link, title;
    // No user number was taken before, so the dialog proposed the first one and the favorite got
    // it.
    ASSERT_TRUE(GetPageNumbers().GetEntry(kFirstUserPageNumber, link, title));
    Open("D");
    EXPECT_TRUE(Frame().OpenLink(link));
    EXPECT_EQ(GetSymbol(), "C");

    // One that can't be written takes no number.
    const CString blocked = Format("%s\\Blocked.%s", GetUserFavoriteFolder(), CString(text::LinkExtension));
    // A folder with the very name of the link file, and not empty itself, stands where the file
    // would go, so writing it fails.
    ASSERT_TRUE(CreateDirectory(blocked + "\\in the way"));
    input::During({[] {
                       InDialog(dialog::AddFavorite::Name).SetWindowText("Blocked");
                       InDialog(dialog::AddFavorite::HasNumber).Click();
                       InDialog(dialog::AddFavorite::Ok).Click();
                   },
                   [] { input::AnswerBox(DialogResult::Ok); }},
                  [this] { Run(cmd::AddFavorite); });
    // The first number is taken by now, so the dialog proposed the next one. It has to stay free
    // because the file wasn't written.
    EXPECT_FALSE(GetPageNumbers().HasUserEntry(kFirstUserPageNumber + 1));

    // And on a page of links.
    Run(cmd::OpenFavoritesPage);
    EXPECT_EQ(Doc().GetModuleNumber(), 5);
    input::SavePicture(Frame(), "favorites page");
}

TEST_F(Favorites, ANumberThatAnotherProgramHasTakenMeanwhileIsReplacedOnlyWhenHeSaysSo)
{
    Open("C");
    const auto takeElsewhere = [] {
        // A second table on the same folder plays the other program. It runs as a step, after the
        // dialog has already proposed the number as free, so only the reload in ChooseNumber can
        // notice the entry.
        CPageNoTable numbers;
        numbers.LoadFromFolder(GetUserDataFolder());
        numbers.SetUserEntry(kFirstUserPageNumber, GetPath("D"));
        ASSERT_TRUE(numbers.Save());
    };
    input::During({[&] {
                       takeElsewhere();
                       InDialog(dialog::AddFavorite::HasNumber).Click();
                       InDialog(dialog::AddFavorite::Ok).Click();
                   },
                   [] { EXPECT_EQ(input::AnswerBox(DialogResult::No), CString(text::ConfirmNumber)); },
                   [] { input::PressKey(VK_ESCAPE); }},
                  [this] { Run(cmd::AddFavorite); });
    EXPECT_EQ(GetPageNumbers().GetLink(kFirstUserPageNumber), GetPath("D"));
}

TEST_F(Favorites, ANumberThatNoPageCanHaveIsRefusedWithAWord)
{
    Open("C");
    input::During({[] {
                       InDialog(dialog::AddFavorite::HasNumber).Click();
                       InDialog(dialog::AddFavorite::Number).SetFocus();
                       // The proposed number is selected so that the 7 replaces it and isn't added
                       // to its digits.
                       InDialog(dialog::AddFavorite::Number).SelectAll();
                       input::Type("7");
                       input::PressKey(VK_RETURN);
                   },
                   [] { EXPECT_EQ(input::AnswerBox(DialogResult::Ok), Format(text::NumberOutOfRange, 500, 999)); },
                   [] { input::PressKey(VK_ESCAPE); }},
                  [this] { Run(cmd::AddFavorite); });
}

TEST_F(Favorites, CommonPagesStandInAShortMenu)
{
    using Item = dialog::CommonPages;
    input::During({[] {
                      CTreeCtrl& pages = InDialog(Item::Available);
                      // Places count from 0, so this adds B, C and B again, whose second entry is
                      // named B(1). A new entry is selected at once, so Up moves B(1) above C and
                      // gives B, B(1), C.
                      for (const int page : {1, 2, 1}) {
                          pages.SelectItem(pages.GetChildItems()[page]);
                          InDialog(Item::Add).Click();
                      }
                      InDialog(Item::Up).Click();
                      input::SavePicture(*GetActiveWindow(), "common pages");
                      EXPECT_TRUE(input::FindCutTexts(*GetActiveWindow()).empty());
                      InDialog(Item::Ok).Click();
                  }},
                  [this] { Run(cmd::EditCommonPages); });
    EXPECT_TRUE(ToText(OpenMenu({22}, cmd::OpenPagesMenu)).starts_with("(&1) B (&2) B(1) (&3) C "));
    // Offset 2 is the third page, C.
    Run({cmd::OpenCommonPage.first + 2});
    EXPECT_EQ(GetSymbol(), "C");
    // A page that is gone leaves no gap.
    ASSERT_TRUE(DeleteFile(GetPath("B")));
    // Both entries of B disappear with its file, and C moves from the third place to the first.
    EXPECT_TRUE(ToText(OpenMenu({22}, cmd::OpenPagesMenu)).starts_with("(&1) C "));

    std::vector<CommonPage> pages;
    // Exactly the maximum, so nothing may be cut off. The names hold an ampersand and an
    // apostrophe, which have to come back unchanged from the XML file.
    for (int number = 0; number < kMaxCommonPages; ++number)
        pages.push_back({.name = "R&D'" + std::to_string(number), .link = GetLink("C")});
    ASSERT_TRUE(SaveCommonPages(pages));
    EXPECT_EQ(LoadCommonPages(), pages);
    CString told;
    input::During({[] {
                       CTreeCtrl& available = InDialog(Item::Available);
                       // With 20 pages chosen, one more brings up the message and isn't added.
                       available.SelectItem(available.GetChildItems()[0]);
                       InDialog(Item::Add).Click();
                   },
                   [&told] { told = input::AnswerBox(DialogResult::Ok); },
                   [] { InDialog(Item::Cancel).Click(); }},
                  [this] { Run(cmd::EditCommonPages); });
    EXPECT_EQ(told, CString(text::TooManyCommonPages));
}

TEST_F(Favorites, WhateverLedToAPageFindsItUnderItsNewName)
{
    // The same page C is referred to by a bookmark in a nested folder, a common page, a favorite's
    // link file, a page number and the list of recent pages. One rename in the dialog for opening
    // pages has to reach them all.
    const CString link = CollapsePlaceholders(GetLink("C")), favorite = GetUserFavoriteFolder() + "\\看盘.kyl";
    const CBookmarkItem folder{.text = "夹", .link = {}, .items = {{.text = "甲", .link = link + "?C", .items = {}}}};
    ASSERT_TRUE(SaveBookmarkGroups({{.text = "常用", .link = {}, .items = {folder}}}, nullptr));
    ASSERT_TRUE(SaveCommonPages({{.name = "乙", .link = link}, {.name = "丙", .link = GetLink("D")}}));
    ASSERT_TRUE(SaveLinkFile(favorite, GetLink("C")));
    GetPageNumbers().SetUserEntry(kFirstUserPageNumber, GetPath("C"));
    Open("C");
    ASSERT_EQ(GetFileTitle(Frame().GetRecentPages().GetPaths().front()), "C");

    const auto rename = [] {
        input::PressKey(VK_HOME);
        input::PressKey(VK_RIGHT);
        input::PressKey(VK_RIGHT);
        InDialog(dialog::OpenPage::Rename).Click();
        input::Type("E");
        input::PressKey(VK_RETURN);
    };
    input::During({rename, [] { input::PressKey(VK_ESCAPE); }}, [this] { Run(cmd::OpenPage); });
    ASSERT_TRUE(FileExists(GetPath("E")));
    // Only the page part of the link changes; what follows the question mark stays.
    EXPECT_EQ(ExpandPlaceholders(LoadBookmarkGroups()[0].items[0].items[0].link), GetLink("E") + "?C");
    // C's file no longer exists, so an entry still pointing to it would have been filtered out and
    // only one would be left.
    ASSERT_EQ(LoadCommonPages().size(), 2u);
    EXPECT_EQ(ExpandPlaceholders(LoadCommonPages()[0].link), GetLink("E"));
    // The favorite keeps its own file name; only the link inside changes.
    EXPECT_EQ(GetDocOriUrlFromFile(favorite), GetLink("E"));
    const CString recent = Frame().GetRecentPages().GetPaths().front();
    EXPECT_EQ(GetFileTitle(recent) + " " + GetDocOriUrlFromFile(recent).value_or(""), "E " + GetLink("E"));
    // After a restart the number can't come from the table in memory, so this shows that the
    // change was stored.
    Restart();
    EXPECT_EQ(GetPageNumbers().GetLink(kFirstUserPageNumber), GetPath("E"));
}

struct Listener final : IFolderListener {
    void OnFolderChanged() override { ++changes; }
    // Atomic because the watcher counts up on its own thread while the test reads.
    std::atomic<int> changes = 0;
};

TEST(FolderWatcher, HearsOfNamesAndNotOfContents)
{
    const CTestFolder folder;
    ASSERT_TRUE(CreateDirectory("a\\b") && ReplaceFile("a\\b\\old", "1"));
    Listener listener;
    CFolderWatcher watcher;
    watcher.SetListener(listener);
    // Without a path Start fails. Once it runs, a second Start succeeds as well.
    EXPECT_FALSE(watcher.Start()); // nowhere yet
    watcher.SetPath("a");
    ASSERT_TRUE(watcher.Start() && watcher.Start());
    // Asks for more than before, not for an exact count, since one change may be reported several
    // times.
    const auto hears = [&listener](int before) { return Await([&] { return listener.changes > before; }); };
    ASSERT_TRUE(MoveFile("a\\b\\old", "a\\b\\new"));
    EXPECT_TRUE(hears(0));
    // In a folder that came later too.
    int before = listener.changes;
    ASSERT_TRUE(CreateDirectory("a\\c"));
    // The new folder has to be noticed before the count is taken again, so that its own report
    // isn't mistaken for that of the file made in it.
    ASSERT_TRUE(hears(before));
    before = listener.changes;
    ASSERT_TRUE(ReplaceFile("a\\c\\x", "1"));
    EXPECT_TRUE(hears(before));
    watcher.Stop();
    before = listener.changes;
    ASSERT_TRUE(DeleteFile("a\\c\\x"));
    // Gives a late report time to arrive before the count is compared; after Stop there must be
    // none.
    input::Settle();
    EXPECT_EQ(listener.changes, before);
}

TEST(FolderWatcher, BearsThatFoldersGoWhileItLooksAtThem)
{
    const CTestFolder folder;
    ASSERT_TRUE(CreateDirectory("a"));
    Listener listener;
    CFolderWatcher watcher;
    watcher.SetListener(listener);
    watcher.SetPath("a");
    ASSERT_TRUE(watcher.Start());
    // Two nested trees are made and deleted over and over, so that folders vanish while the
    // watcher may still be reading them. How many reports that gives isn't fixed, so only a change
    // after the loop is waited for.
    for (int round = 0; round < 500; ++round) {
        for (const char* const below : {"a\\b\\c\\d", "a\\e\\f\\g"})
            ASSERT_TRUE(CreateDirectory(below));
        ASSERT_TRUE(DeleteFolder("a\\b") && DeleteFolder("a\\e"));
    }
    const int before = listener.changes;
    ASSERT_TRUE(CreateDirectory("a\\last"));
    EXPECT_TRUE(Await([&] { return listener.changes > before; }));
}
} // namespace
