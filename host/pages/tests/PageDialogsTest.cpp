/*
 * Plays a user's keys and clicks through the dialogs that open, save, lay out and number pages,
 * then checks the files, the document and the numbers they leave behind. The steps handed to
 * input::During() and input::Run() are carried out one by one while the dialog is up, each on
 * whatever window is then in front. A step that brings up another window therefore ends there, and
 * the next one goes on in it. For the same reason the helpers look for controls in the active
 * window instead of holding on to a dialog.
 */
#include "pages/PageDialogs.h"
#include "Documents.h"
#include "model/PageNumbers.h"
#include "resources/commands/Pages.h"
#include "resources/dialogs/Pages.h"
#include "resources/texts/Pages.h"
#include "ui/Lists.h"

namespace
{
using Item = dialog::SavePageAs;
using Names = std::vector<CString>;

class PageDialogs : public Documents
{
protected:
    // Of the dialog in front.
    template <class Control = CButton, class Id>
    static Control& Get(Id id)
    {
        // The cast is to a reference, so a control of another class throws std::bad_cast instead
        // of giving null.
        return dynamic_cast<Control&>(*GetActiveWindow()->GetDlgItem(id.value));
    }
    static CPictureListCtrl& GetList() { return Get<CPictureListCtrl>(Item::Files); }
    static CPoint PlaceOf(const CString& name)
    {
        const Names& names = GetList().GetCaptions();
        // The index of the name among the captions is also its item in the list. The name has to
        // be there, as a missing one would give the index behind the last item.
        return GetList().GetItemRect(static_cast<int>(std::ranges::find(names, name) - names.begin())).CenterPoint();
    }
    static void Enter(const CString& text)
    {
        input::Type(text);
        input::PressKey(VK_RETURN);
    }
    static void Look(const CString& picture)
    {
        // A picture is worth keeping only if no text in the window is cut off, so that is checked
        // first.
        EXPECT_EQ(input::FindCutTexts(*GetActiveWindow()), Names{});
        input::SavePicture(*GetActiveWindow(), picture);
    }
};

TEST_F(PageDialogs, ANewPageGetsItsNameInANewFolder)
{
    CPageDocTemplate(GetFrame()).NewFromPageModel(MakePages({"2317.TW"}));
    // Escape gives up the saving, and the page must still count as new for the second attempt.
    input::During({[] { input::PressKey(VK_ESCAPE); }}, [this] { Run(cmd::SavePage); });
    EXPECT_TRUE(GetDoc().IsNewPage());

    MakeFile("自选看盘");
    input::During({[] {
                       // A new page has no name to offer, so there is nothing to confirm until one
                       // is typed.
                       EXPECT_FALSE(Get(Item::Ok).IsWindowEnabled());
                       input::Type("电子股");
                       Get(Item::NewFolder).Click();
                   },
                   [] { Look("page-save-as"); },
                   [] { Enter("台股"); },
                   [] {
                       // The folder just made is selected and stands before the page. With a
                       // folder selected the button opens instead of saving, so the first Return
                       // only goes into it.
                       EXPECT_EQ(GetList().GetCaptions(), (Names{"台股", "自选看盘"}));
                       EXPECT_EQ(Get(Item::Ok).GetWindowText(), CString(text::OpenButton));
                       input::PressKey(VK_RETURN);
                   },
                   [] {
                       // The title shows the folder he is in. The name typed before the folder was
                       // made is still in its field, so this Return saves 电子股 there.
                       EXPECT_EQ(GetActiveWindow()->GetWindowText(), "另存新页 - 台股");
                       input::PressKey(VK_RETURN);
                   }},
                  [this] { Run(cmd::SavePage); });
    EXPECT_EQ(GetSavedSymbol("台股\\电子股"), "2317.TW");
    EXPECT_EQ(GetDoc().GetTitle(), "电子股");
    // The record of the untitled page has been given the link of its file, so going back later
    // finds the saved page.
    EXPECT_EQ(GetDoc().GetHistory().GetCurrent()->link, GetLink("台股\\电子股"));
}

TEST_F(PageDialogs, ABadNameIsRefusedAndAFileIsReplacedOnlyWhenHeSaysSo)
{
    MakeFile("甲");
    Open(MakeFile("乙", "2317.TW"));
    input::During({[] {
                       // A page that has a file offers its own name. The name typed over it would
                       // lead out of the folder and is refused because of its letters.
                       EXPECT_EQ(Get<CEdit>(Item::Name).GetWindowText(), "乙");
                       Enter("..\\甲");
                   },
                   [] { EXPECT_EQ(input::AnswerBox(DialogResult::Ok), CString(text::FileNameLetters)); },
                   [] { input::Click(GetList(), PlaceOf("甲")); },
                   [] { input::PressKey(VK_RETURN); },
                   [] { EXPECT_EQ(input::AnswerBox(DialogResult::No), Format(CString(text::ConfirmReplace), "甲")); },
                   [] {
                       // After No the file is untouched and the dialog is still open, so the same
                       // question can be asked again and answered with Yes.
                       EXPECT_EQ(GetSavedSymbol("甲"), "2330.TW");
                       input::PressKey(VK_RETURN);
                   },
                   [] { input::AnswerBox(DialogResult::Yes); }},
                  [this] { Run(cmd::SavePageAs); });
    EXPECT_EQ(GetSavedSymbol("甲"), "2317.TW");
    // The document goes on with the file it was saved to, no longer with 乙.
    EXPECT_EQ(GetDoc().GetLink().GetUrl(), GetLink("甲"));
}

TEST_F(PageDialogs, OpenWalksThroughFoldersAndComesBackToTheLastOne)
{
    // Forty pages are more than the list shows at once, and two digits keep them in order. With
    // the folder 港股 the root has 41 entries.
    for (int number = 1; number <= 40; ++number)
        MakeFile(Format("看盘 %02d", number));
    MakeFile("港股\\恒生指数成份股与相关的认购认沽权证一览");
    // A file of another kind must not be listed. The step that double-clicks item 0 and the count
    // of 1 further down both rely on that.
    ReplaceFile(GetUserPageFolder() + "\\港股\\notes.txt", "no page");

    input::During({[] {
                       EXPECT_FALSE(Get(Item::Ok).IsWindowEnabled());
                       // Backspace leads to the folder above; in the root it has to do nothing.
                       input::PressKey(VK_BACK);
                       EXPECT_EQ(GetList().GetCount(), 41) << "never above the root";
                       input::PressKey(VK_END);
                       // The End key must scroll as well as select, or the last page would lie
                       // outside the visible part.
                       EXPECT_TRUE(GetList().GetClientRect().Contains(PlaceOf("看盘 40")));
                       input::PressKey(VK_HOME);
                   },
                   [] { Look("page-open"); },
                   [] { input::DoubleClick(GetList(), PlaceOf("港股")); },
                   [] { input::DoubleClick(GetList(), GetList().GetItemRect(0).CenterPoint()); }},
                  [this] { Run(cmd::OpenPage); });
    EXPECT_EQ(GetDoc().GetLinkPath(), GetPath("港股\\恒生指数成份股与相关的认购认沽权证一览"));

    // A new dialog starts in the folder of the page opened last, so it lists that one page and not
    // the 41 entries of the root.
    COpenPageDlg again(&GetFrame());
    input::Run(again, {[] {
                   EXPECT_EQ(GetList().GetCount(), 1);
                   Get(Item::Cancel).Click();
               }});
}

TEST_F(PageDialogs, RenamingNeverWritesOverAnotherPageAndDeletingAsksFirst)
{
    MakeFile("甲");
    MakeFile("乙", "2317.TW");
    MakeFile("旧的\\丙");
    COpenPageDlg dialog(&GetFrame());
    const auto rename = [](const CString& from, const CString& to) {
        // The click selects the entry, the button opens its name for editing, and Return confirms
        // what was typed over it.
        input::Click(GetList(), PlaceOf(from));
        Get(Item::Rename).Click();
        Enter(to);
    };
    input::Run(dialog,
               {[&] { rename("甲", "乙"); },
                [] { EXPECT_EQ(input::AnswerBox(DialogResult::Ok), Format(CString(text::FileNameTaken), "乙")); },
                [&] { rename("甲", "丁"); },
                [] { input::PressKey(VK_DELETE); },
                [] { input::AnswerBox(DialogResult::No); },
                [] {
                    // The folder still holds a page. After the one Yes both are gone.
                    input::Click(GetList(), PlaceOf("旧的"));
                    Get(Item::Delete).Click();
                },
                [] { input::AnswerBox(DialogResult::Yes); },
                [] {
                    EXPECT_EQ(GetList().GetCaptions(), (Names{"丁", "乙"}));
                    Get(Item::Cancel).Click();
                }});
    // 丁 has the content of 甲, and 乙 still has its own although its name was tried for another
    // page.
    EXPECT_EQ(GetSavedSymbol("丁"), "2330.TW");
    EXPECT_EQ(GetSavedSymbol("乙"), "2317.TW");
}

TEST_F(PageDialogs, ALayoutBecomesAPageAndIsSavedAsOneOfHisOwn)
{
    input::During({[] { Look("page-new"); }, [] { input::DoubleClick(GetList(), PlaceOf("3_1")); }},
                  [this] { Run(cmd::NewPage); });
    ASSERT_TRUE(GetDoc().IsNewPage());
    EXPECT_EQ(GetDoc().GetCurrentPage()->panes.size(), 3u);
    input::Settle();
    input::SavePicture(GetFrame(), "page-from-layout");

    // Puts a layout of his own in the folder beforehand, so the dialog for saving has something to
    // list.
    SaveLayoutFile(GetUserLayoutFolder() + "\\旧式样.kys", GetDoc().GetCurrentPage()->GetArea());
    input::During({[] { Look("page-save-layout"); }, [] { Enter("三格"); }}, [this] { Run(cmd::SaveLayout); });
    CPageArea saved;
    ASSERT_TRUE(LoadLayoutFile(GetUserLayoutFolder() + "\\三格.kys", saved));
    EXPECT_EQ(saved.GetCount(), 3);

    CNewPageDlg again(&GetFrame());
    // Return is pressed without choosing anything, so the result shows what was selected at the
    // start.
    input::Run(again, {[] { input::PressKey(VK_RETURN); }});
    EXPECT_EQ(again.GetLayout().GetCount(), 3) << "his last choice is selected";

    // Two areas of unequal width cannot be mistaken for the layouts with three areas used so far.
    const CPageArea uneven({100, 100}, {{1, 1, 20, 99}, {22, 1, 99, 99}});
    SaveLayoutFile(GetUserLayoutFolder() + "\\旧式样.kys", uneven);
    CNewPageDlg withOwn(&GetFrame());
    input::Run(withOwn, {[] {
                   // His own layouts come last in the list, so End reaches 旧式样, which has just
                   // been written anew.
                   input::PressKey(VK_END);
                   Look("page-new-own");
                   input::PressKey(VK_RETURN);
               }});
    EXPECT_EQ(withOwn.GetLayout(), uneven) << "one of his own";
}

TEST_F(PageDialogs, PageNumbersAreThereAfterTheNextStart)
{
    using Numbers = dialog::PageNumbers;
    // An ampersand in a control's text normally marks a shortcut letter and is not shown; here it
    // has to come through to the lists and the saved entry.
    MakeFile("电子股 & 金融股");
    GetPageNumbers().SetUserEntry(500, GetPath("旧的"));
    input::During({[] {
                       // Frees 500, which is selected at the start. The next number has no page,
                       // so there is nothing to remove, and it is given one instead.
                       Get(Numbers::RemovePage).Click();
                       input::PressKey(VK_DOWN);
                       EXPECT_FALSE(Get(Numbers::RemovePage).IsWindowEnabled());
                       Get(Numbers::AssignPage).Click();
                   },
                   [] { input::DoubleClick(GetList(), PlaceOf("电子股 & 金融股")); },
                   [] { Look("page-numbers"); },
                   [] { Get(Numbers::Overview).Click(); },
                   [] {
                       EXPECT_EQ(Get<CListCtrl>(dialog::PageNumberList::List).GetItemText(250, 3), "电子股 & 金融股");
                       Look("page-number-list");
                       input::PressKey(VK_ESCAPE);
                   },
                   [] { Get(Numbers::Ok).Click(); }},
                  [this] { Run(cmd::PageNumbers); });

    // Starting again makes sure that the numbers come from what was stored and not from memory.
    // 500 must stay free and 501 must have its page.
    program.Restart();
    program.LogIn();
    CString link;
    CString title;
    EXPECT_FALSE(GetPageNumbers().GetEntry(500, link, title));
    EXPECT_TRUE(GetPageNumbers().GetEntry(501, link, title));
    EXPECT_EQ(link, GetPath("电子股 & 金融股"));
}

// What one has changed is announced, and read anew, while he goes on to the next.
TEST_F(PageDialogs, EachNumberThatHeGivesAwayIsKeptAndAllThatAreMarkedAreFreed)
{
    using Numbers = dialog::PageNumbers;
    const Names pages{"甲", "乙", "丙"};
    for (const CString& page : pages)
        MakeFile(page);
    const auto getLinks = [] {
        return Names{GetPageNumbers().GetLink(500), GetPageNumbers().GetLink(501), GetPageNumbers().GetLink(502)};
    };
    const auto assign = [] {
        // The change made before must have been announced and read before the next number is given
        // away, or this step would not test what follows from it.
        input::Settle();
        Get(Numbers::AssignPage).Click();
    };
    const auto choose = [&](int page) {
        // The number is captured by value because the step runs after choose() has returned.
        return [&pages, page] { input::DoubleClick(GetList(), PlaceOf(pages[page])); };
    };
    const auto next = [&] {
        input::PressKey(VK_DOWN);
        assign();
    };
    // Walks down from 500: 甲 goes to 500, 乙 to 501 and 丙 to 502.
    input::During({assign, choose(0), next, choose(1), next, choose(2), [] { Get(Numbers::Ok).Click(); }},
                  [this] { Run(cmd::PageNumbers); });
    input::Settle();
    EXPECT_EQ(getLinks(), (Names{GetPath("甲"), GetPath("乙"), GetPath("丙")}));

    input::During({[] {
                      // Marks 500 to 503. The last has no page, but the button must stay enabled
                      // because others in the selection have one, and go grey once all are freed.
                      for (int row = 0; row < 3; ++row)
                          input::PressKey(VK_DOWN, {.shift = true}); // to one without a page
                      EXPECT_TRUE(Get(Numbers::RemovePage).IsWindowEnabled());
                      Get(Numbers::RemovePage).Click();
                      EXPECT_FALSE(Get(Numbers::RemovePage).IsWindowEnabled());
                      Get(Numbers::Ok).Click();
                  }},
                  [this] { Run(cmd::PageNumbers); });
    input::Settle();
    // A freed number has an empty link, so three empty strings are expected.
    EXPECT_EQ(getLinks(), Names(3));
}

TEST_F(PageDialogs, ANumberOfAnotherProgramIsReplacedOnlyWhenHeSaysSo)
{
    using Numbers = dialog::PageNumbers;
    MakeFile("甲");
    const auto giveAway = [](const char* page) { // as the other program does
        // A table of its own is loaded, changed and saved, so the file changes while the one
        // behind GetPageNumbers() is not touched directly.
        CPageNoTable numbers;
        numbers.LoadFromFolder(GetUserDataFolder());
        numbers.SetUserEntry(500, GetPath(page));
        ASSERT_TRUE(numbers.Save());
    };
    for (const auto& [theirs, answer, page] :
         {std::tuple("乙", DialogResult::No, "乙"), {"丙", DialogResult::Yes, "甲"}}) {
        input::During({[] { Get(Numbers::AssignPage).Click(); },
                       [&] {
                           // The other program acts after the dialog for choosing a page has come
                           // up, so 500 changes between his decision and his choice. That must be
                           // noticed when he chooses.
                           giveAway(theirs);
                           input::DoubleClick(GetList(), PlaceOf("甲"));
                       },
                       [&] { EXPECT_EQ(input::AnswerBox(answer), CString(text::ConfirmNumber)); },
                       [] { Get(Numbers::Ok).Click(); }},
                      [this] { Run(cmd::PageNumbers); });
        // No leaves 乙, which the other program gave to 500, and Yes puts 甲 in the place of 丙. In
        // both cases the program must know the entry that now holds.
        EXPECT_EQ(GetPageNumbers().GetLink(500), GetPath(page));
    }
}
} // namespace
