/*
 * Runs the list windows with simulated keys and clicks on top of a real list manager. Each test
 * hands input::During the steps to take while a window is open and the call that opens it, then
 * checks the returned value, the stored lines and often what the source was told. The fixture
 * gives every test its own folder, source and lists, so no test sees another's changes. The steps
 * depend on their order, since each acts on the window that is active by then.
 */
#include "core/Resource.h"
#include "core/testing/TestFolder.h"
#include "kyRcFile/RcFile.h"
#include "kySymbol/SymbolList.h"
#include "kySymbol/tests/TestSource.h"
#include "resources/dialogs/Lists.h"
#include "resources/texts/Lists.h"
#include "resources/texts/Services.h"
#include "testing/Steps.h"
#include "ui/Dialog.h"

#include <filesystem>

namespace
{
// The list that the fixture fills with 2330.TW and 2317.TW.
const CString kFirst = "ZELKSYSLIST1";

class ListDialog : public testing::Test
{
protected:
    ListDialog()
    {
        SetResourceHandle(LoadLibrary(GetProgramFolder() + "/kyVersionTWCN.so"));
        kyRCFileInit("CN");
        // One text for one list: the comma separates its two symbols.
        lists_.Init("User\\Data", {"2330.TW,2317.TW"});
    }

    CString GetLines(const CString& id) const
    {
        CString joined;
        lists_.GetSymbolListIDs(kListUser, id, joined);
        return joined;
    }

    static void Save(const char* name) { input::SavePicture(*GetActiveWindow(), name); }
    static void Press(int key) { input::PressKey(key); }
    // Finds the button by its caption, so the captions in the tests have to match the loaded
    // resources.
    static void Click(const char* button)
    {
        for (const CWnd* child : GetActiveWindow()->GetChildren()) {
            if (child->GetWindowText() == button) return input::Click(*child, {5, 5});
        }
        ADD_FAILURE() << "no button " << button;
    }

    // The order of these members matters: lists_ is built with a reference to source_, so it has
    // to come after it and is destroyed before it.
    CTestFolder folder_;
    TestSource source_;
    CKYSymbolListMgr lists_{source_};
    bool isChanged_ = false;
};

TEST_F(ListDialog, ATypedCodeChoosesItsSymbol)
{
    SymbolInfo symbol;
    // The window opens with "鸿" in its field. What is typed has to replace that text, or the
    // search would not be for 2330.
    input::During({[] { input::Type("2330"); },
                   [] {
                       Save("search symbol");
                       Press(VK_RETURN);
                   }},
                  [&] { isChanged_ = lists_.DoSearchUI(nullptr, "鸿", symbol); });
    EXPECT_TRUE(isChanged_);
    EXPECT_EQ(symbol.id, "2330.TW") << "the customer's first exchange";

    // Escape must leave the symbol of the first round as it was, although the search starts with
    // another code.
    input::During({[] { Press(VK_ESCAPE); }}, [&] { isChanged_ = lists_.DoSearchUI(nullptr, "2317", symbol); });
    EXPECT_FALSE(isChanged_);
    EXPECT_EQ(symbol.id, "2330.TW");

    const auto getNote = [] {
        return dynamic_cast<CDialog&>(*GetActiveWindow()).GetDlgItem(dialog::SearchSymbol::Nothing)->GetWindowText();
    };
    const auto mayConfirm = [] {
        return dynamic_cast<CDialog&>(*GetActiveWindow()).GetDlgItem(dialog::SearchSymbol::Ok)->IsWindowEnabled();
    };
    // The note and the button are read before and after typing: both have to follow the text, not
    // just the state at opening.
    input::During({[&] {
                       EXPECT_EQ(getNote(), CString(text::NoSymbolFound));
                       EXPECT_FALSE(mayConfirm());
                       input::Type("2330");
                   },
                   [&] {
                       EXPECT_EQ(getNote(), "");
                       EXPECT_TRUE(mayConfirm());
                       Press(VK_ESCAPE);
                   }},
                  [&] { lists_.DoSearchUI(nullptr, "no such name", symbol); });
}

TEST_F(ListDialog, TheArrowsMoveTheMarkWhileHeTypes)
{
    // Opens a new window for each run of keys, so every run starts with the mark on the first hit
    // for "23".
    const auto choose = [this](std::vector<int> keys) {
        SymbolInfo symbol;
        input::During({[&] {
                          input::Type("23");
                          for (const int key : keys)
                              Press(key);
                          Press(VK_RETURN);
                      }},
                      [&] { lists_.DoSearchUI(nullptr, "", symbol); });
        return symbol.id;
    };
    const CString first = choose({}), second = choose({VK_DOWN});
    EXPECT_NE(second, first);
    // At the first row, Up has nowhere to go and must not wrap round to the last.
    EXPECT_EQ(choose({VK_UP}), first);
    EXPECT_EQ(choose({VK_DOWN, VK_UP}), first);
}

// Quick hands are ahead of the dialog.
TEST_F(ListDialog, WhatIsTypedAfterTheChoiceNoLongerChangesIt)
{
    SymbolInfo symbol;
    input::During({[] { input::Type("2330"); },
                   [] {
                       // Enter has already decided; the text that follows reaches the program
                       // before the window is gone and must not start another search that counts.
                       Press(VK_RETURN);
                       input::Type("nothing");
                   }},
                  [&] { isChanged_ = lists_.DoSearchUI(nullptr, "", symbol); });
    EXPECT_EQ(symbol.id, "2330.TW");
}

TEST_F(ListDialog, ASymbolIsAddedOnceAndToldOnce)
{
    const auto add = [&](const char* symbols) { isChanged_ = lists_.DoSymbolAddUI(nullptr, symbols, kFirst); };
    input::During({[] {
                      Save("add to list");
                      Press(VK_RETURN);
                  }},
                  [&] { add("TXFA7.TF"); });
    EXPECT_TRUE(isChanged_);
    EXPECT_EQ(GetLines(kFirst), "2330.TW,2317.TW,TXFA7.TF");

    // The symbol is in the list by now, so Enter brings up a message instead of closing the
    // window. After the message the window is still open and is left with Escape.
    input::During({[] { Press(VK_RETURN); }, [] { input::AnswerBox(DialogResult::Ok); }, [] { Press(VK_ESCAPE); }},
                  [&] { add("TXFA7.TF"); });
    EXPECT_FALSE(isChanged_);
    // The text collects the announcements of both rounds, so a single "content " proves that the
    // refused one was silent.
    EXPECT_EQ(source_.told, "content ");
}

TEST_F(ListDialog, AnEditedListKeepsItsOrder)
{
    const auto edit = [&] { isChanged_ = lists_.DoGroupListUI(nullptr, kFirst); };
    // The first line is marked when the window opens, so one click moves 2330.TW below 2317.TW.
    input::During({[] { Click("下移"); },
                   [] {
                       Save("edit list");
                       Click("确定");
                   }},
                  edit);
    EXPECT_TRUE(isChanged_);
    EXPECT_EQ(GetLines(kFirst), "2317.TW,2330.TW");

    input::During({[] { Click("确定"); }}, edit);
    EXPECT_FALSE(isChanged_) << "nothing is new";
    EXPECT_EQ(source_.told, "") << "the caller announces it";
}

TEST_F(ListDialog, TheEditorOfAListLosesNothingThatHeTypes)
{
    // Needed for the "5" typed last, which is to be understood as this symbol.
    source_.Add("00005.HK", "海港银行", kExchHK, kTypeOtherStock);
    const auto enter = [](const char* text) {
        return [text] {
            input::Type(text);
            Press(VK_RETURN);
        };
    };
    // Each new line goes below the marked one and takes the mark, so everything lands between
    // 2330.TW and 2317.TW in the order of typing. "none such" adds nothing, as its search is left
    // with Escape. The "5" is never confirmed with Enter: closing the window with the button has
    // to take it in as well.
    input::During({enter("txfa7"),
                   [] {
                       input::Click(*GetActiveWindow()->GetDlgItem(dialog::EditList::Line.value), {5, 5});
                   },
                   enter("台曜电"),
                   enter("neil"),
                   [] { Press(VK_RETURN); }, // what the search has found
                   enter("none such"),
                   [] { Press(VK_ESCAPE); },
                   [] {
                       input::Type("5");
                       Click("确定");
                   }},
                  [&] { isChanged_ = lists_.DoGroupListUI(nullptr, kFirst); });
    EXPECT_TRUE(isChanged_);
    EXPECT_EQ(GetLines(kFirst), "2330.TW,TXFA7.TF,2330.HK,00005.HK,2317.TW");
}

TEST_F(ListDialog, AButtonThatWouldChangeNothingIsNotOffered)
{
    using Item = dialog::EditList;
    const auto expectOffered = [](bool deletes, bool adds) {
        const auto isOffered = [](ControlId<CButton> button) {
            return GetActiveWindow()->GetCommandFace({button.value}).IsEnabled();
        };
        EXPECT_EQ(std::pair(isOffered(Item::Delete), isOffered(Item::Add)), std::pair(deletes, adds));
    };
    // The list has two lines. Deleting is offered until both are gone, and adding only once there
    // is text in the field. Escape then drops the changes.
    input::During({[&] { expectOffered(true, false), Click("删除"); },
                   [&] { expectOffered(true, false), Click("删除"); },
                   [&] {
                       expectOffered(false, false);
                       GetActiveWindow()->GetDlgItem(Item::Line.value)->SetWindowText("2303");
                       expectOffered(false, true);
                       Press(VK_ESCAPE);
                   }},
                  [&] { lists_.DoGroupListUI(nullptr, kFirst); });
}

// In another main window, which goes on while the dialog is open.
TEST_F(ListDialog, WhatIsChangedElsewhereMeanwhileStaysSo)
{
    // Gives 2330, 2317, 3008, which is what the window starts from. While it is open, 3008 is
    // deleted and 2303 put after 2330. The window itself moves 2330 below 2317. The result has to
    // hold all three changes: 2317, 2330, 2303, without 3008 coming back from the window's older
    // copy.
    lists_.InsertSymbolList(kFirst, 1, "3008.TW", false);
    input::During(
        {[&] {
             lists_.DeleteSymbolList(kFirst, 2);
             lists_.InsertSymbolList(kFirst, 0, "2303.TW", false);
             // The first pair names a list that exists, which gets 2412.TW added; the second names
             // none and makes a new list at the end. Confirming the edit of kFirst must undo
             // neither.
             lists_.ImportSymbolLists({{lists_.GetSymbolLists()[1].name, {"2412.TW"}}, {"别处", {"2454.TW"}}});
             Click("下移");
         },
         [] { Click("确定"); }},
        [&] { isChanged_ = lists_.DoGroupListUI(nullptr, kFirst); });
    EXPECT_TRUE(isChanged_);
    EXPECT_EQ(GetLines(kFirst), "2317.TW,2330.TW,2303.TW");
    EXPECT_EQ(lists_.GetSymbolLists()[1].lines.back(), "2412.TW");
    EXPECT_EQ(lists_.GetSymbolLists().back().name, "别处");
}

TEST_F(ListDialog, SaysWhenAChangeCannotBeStored)
{
    // A folder stands where the file should be written, so saving fails. The folder inside keeps
    // it from being removed as an empty one.
    std::filesystem::create_directories(folder_.GetPath() + "/User/Data/SymbolList.xml/full");
    CString said;
    // The third step answers the message about the failed saving, which appears after the window
    // was confirmed.
    input::During({[] { Click("下移"); }, [] { Click("确定"); }, [&] { said = input::AnswerBox(DialogResult::Ok); }},
                  [&] { isChanged_ = lists_.DoGroupListUI(nullptr, kFirst); });
    EXPECT_EQ(said, Format(text::SavedLater, CString(text::SymbolListsFile)));
    EXPECT_TRUE(isChanged_) << "it is there, and is stored later";
    EXPECT_EQ(GetLines(kFirst), "2317.TW,2330.TW");
}

TEST_F(ListDialog, ANewListIsToldOnceWithAllOtherChanges)
{
    // Adding opens a window of its own: the first "确定" closes that one, the second the window with
    // the lists.
    input::During({[] { Click("删除"); }, // a list that every customer has
                   [] { Click("新增"); },
                   [] { Click("确定"); },
                   [] {
                       Save("symbol lists");
                       Click("确定");
                   }},
                  [&] { isChanged_ = lists_.DoSymbolListUI(nullptr); });
    EXPECT_TRUE(isChanged_);
    EXPECT_EQ(lists_.GetKYSymbolListCount(kListUser), 7);
    // One announcement for the whole visit, and of the kind that says the number of lists has
    // changed.
    EXPECT_EQ(source_.told, "count ");
}

TEST_F(ListDialog, TheListInUseIsChosenAtFirst)
{
    CListID list(kListGroup, "G00010,G10010050");
    // Up goes from the marked G10010050 to the title, where Enter must do nothing, or the later
    // steps would find no window. The first Down returns to G10010050 and the second reaches
    // G10010060, which Enter then chooses.
    input::During({[] {
                       Save("select list");
                       Press(VK_UP);
                   },
                   [] { // the title above the groups is no list
                       auto& dialog = dynamic_cast<CDialog&>(*GetActiveWindow());
                       EXPECT_FALSE(dialog.GetDlgItem(dialog::SelectList::Ok)->IsWindowEnabled());
                       Press(VK_RETURN);
                   },
                   [] { Press(VK_DOWN); },
                   [] { Press(VK_DOWN); },
                   [] { Press(VK_RETURN); }},
                  [&] { isChanged_ = lists_.DoSelectUI(nullptr, list); });
    EXPECT_TRUE(isChanged_);
    EXPECT_EQ(list, CListID(kListGroup, "G00010,G10010060"));
}
} // namespace
