#include "resources/dialogs/Settings.h"
#include "RvProxy/DataSets.h"
#include "draw/FlagListCtrl.h"
#include "draw/Fonts.h"
#include "kyTitle/Title.h"
#include "resources/commands/Frame.h"
#include "resources/commands/Pages.h"
#include "symbols/SymbolChoices.h"
#include "testing/FrameFixture.h"

namespace
{
using Colors = dialog::SymbolColors; // the dialog for fields has the same ids

class SettingsDialogs : public FrameFixture
{
protected:
    // As the customer does it, so that the dialog hears of it.
    static void StepDown(CComboBox& box, int steps)
    {
        box.SetFocus();
        while (steps-- > 0)
            input::PressKey(VK_DOWN);
    }

    static CFlagListCtrl& GetColorList()
    {
        return dynamic_cast<CFlagListCtrl&>(*GetActiveWindow()->GetDlgItem(Colors::Names.value));
    }
    void ChooseColor(
        CommandId command, CFlagListCtrl::CellIndex cell, int color, const char* picture,
        const std::function<void()>& doMeanwhile = [] {})
    {
        WndPtr<CButton> ok;
        input::During({[&] {
                           input::SavePicture(*GetActiveWindow(), picture);
                           ok = &InDialog(Colors::Ok);
                           CFlagListCtrl& list = GetColorList();
                           input::Click(list, list.GetCell(cell.row, cell.column).rect.CenterPoint());
                       },
                       [&] {
                           const auto& popup = dynamic_cast<CMyXTColorPopup&>(*GetActiveWindow());
                           input::SavePicture(popup, "color-palette");
                           input::Click(popup, popup.GetCellRect(color).CenterPoint());
                       },
                       [&] {
                           doMeanwhile();
                           ok->Click();
                       }},
                      [&] { Run(command); });
    }
};

TEST_F(SettingsDialogs, ChangeStartPagesFontsAndKeysAtOnceAndForTheNextStart)
{
    using Item = dialog::SystemParameters;
    LogIn();
    Open("C");
    input::During({[] {
                      InDialog(Item::StartPage3).SetCurSel(2); // the page that is shown
                      InDialog(Item::FontSize).SetCurSel(InDialog(Item::FontSize).FindStringExact("24"));
                      InDialog(Item::TrendPage).SetCurSel(1);
                      InDialog(Item::Keyboard).SetCurSel(1);
                      input::SavePicture(*GetActiveWindow(), "system-parameters");
                      InDialog(Item::Ok).Click();
                  }},
                  [this] { Run(cmd::SystemParameters); });
    EXPECT_EQ(GetTabs(), "[C] B C A");
    EXPECT_EQ(GetFontSizeInUse(Doc().GetCurrentPage()->GetPagePaneInfo(0)->GetCurrentModeData()->fontSize), 24);
    EXPECT_EQ(Frame().GetKeyText(cmd::FullScreen), "");

    Restart();
    EXPECT_EQ(Frame().GetKeyText(cmd::FullScreen), "");
    // A second look at the dialog changes nothing.
    input::During({[] { InDialog(Item::Ok).Click(); }}, [this] { Run(cmd::SystemParameters); });
    SwitchTo(2);
    EXPECT_EQ(GetSymbol(), "C");
    EXPECT_EQ(GetSysParam().fontSize, 24);
    EXPECT_TRUE(Frame().GetSymbolInput().OpenSymbolPage("2330.TW", SymbolPage::Trend));

    input::During({[] {
                      InDialog(Item::FontSize).SetCurSel(0);
                      InDialog(Item::Ok).Click();
                  }},
                  [this] { Run(cmd::SystemParameters); });
    EXPECT_EQ(GetSysParam().fontSize, 0);
    EXPECT_EQ(GetFontSizeInUse(Doc().GetCurrentPage()->GetPagePaneInfo(0)->GetCurrentModeData()->fontSize),
              GetDefaultFontSizeForScreen());
}

TEST_F(SettingsDialogs, AnotherSizeOfLettersReachesEveryPageThatHasNoneOfItsOwn)
{
    using Item = dialog::SystemParameters;
    const auto choose = [this](const CString& size) {
        input::During({[&] {
                          InDialog(Item::FontSize).SetCurSel(InDialog(Item::FontSize).FindStringExact(size));
                          InDialog(Item::Ok).Click();
                      }},
                      [this] { Run(cmd::SystemParameters); });
    };
    const auto getSizes = [this] {
        std::vector<int> sizes;
        for (const char* const page : {"C", "D", "A"}) {
            Open(page);
            const CModeData& settings = *Doc().GetCurrentPage()->GetPagePaneInfo(0)->GetCurrentModeData();
            sizes.push_back(GetFontSizeInUse(settings.fontSize));
            Doc().SetModifiedLevel(ModifiedLevel::Major); // so that it is stored as he leaves it
        }
        return sizes;
    };
    LogIn();
    choose("32");
    EXPECT_EQ(getSizes(), std::vector({32, 32, 32}));
    Open("D");
    Run(cmd::SmallerFont);
    EXPECT_EQ(getSizes(), std::vector({32, 30, 32}));
    for (const int size : {12, 24}) {
        Open("C");
        auto& shown = dynamic_cast<CTestPaneWnd&>(*Doc().GetContentWindow()->GetActivePaneWnd());
        shown.TakeTold();
        choose(std::to_string(size));
        EXPECT_EQ(shown.TakeTold(), std::vector<CString>{"font"});
        EXPECT_EQ(getSizes(), std::vector({size, 30, size}));
        Restart();
        EXPECT_EQ(getSizes(), std::vector({size, 30, size}));
    }
}

TEST_F(SettingsDialogs, CallAPageAsTheMenusDo)
{
    using Item = dialog::SystemParameters;
    Configure(Format(R"(<MenuItem Text="Trend" Url="%s" Desc="走势"/>)", GetLink("D")));
    LogIn();
    GetSysParam().trendPage = GetPath("D");
    CString shown;
    input::During({[&shown] {
                      shown = InDialog(Item::TrendPage).GetWindowText();
                      input::PressKey(VK_ESCAPE);
                  }},
                  [this] { Run(cmd::SystemParameters); });
    EXPECT_EQ(shown, "走势");
}

TEST_F(SettingsDialogs, SayWhenTheyCannotStoreAndChangeNothingThen)
{
    using Item = dialog::SystemParameters;
    LogIn();
    ASSERT_TRUE(CreateDirectory(GetUserDataFolder() + "\\SysParam.xml\\in the way"));
    input::During({[] {
                       InDialog(Item::SavePages).Click();
                       InDialog(Item::Ok).Click();
                   },
                   [] { EXPECT_TRUE(input::AnswerBox(DialogResult::Ok).starts_with("「程式设定」无法储存")); }},
                  [this] { Run(cmd::SystemParameters); });
    EXPECT_TRUE(GetSysParam().savesPages);
}

// Files, pages and windows are as he had them, and a new page of his own is still the one that he worked on last.
TEST_F(SettingsDialogs, GiveEverybodyWhatHeHadApartWhenHeWantsThat)
{
    using Item = dialog::SystemParameters;
    GetSysParam().savesByAccount = true;
    ASSERT_TRUE(GetSysParam().Save());
    program.GetLoginData().values[{LoginValue::FullUserID, ""}] = "first";
    LogIn();
    ASSERT_EQ(GetUserPageFolder(), "User\\first\\Page");
    ASSERT_TRUE(CopyFile(GetUserPageFolder() + "\\C.kyp", GetUserPageFolder() + "\\Mine.kyp"));
    ASSERT_TRUE(Frame().OpenLink("page://" + GetUserPageFolder() + "\\Mine.kyp"));
    fnStockDataSetInt("2330.TW", "choice", 5);
    input::During({[] {
                       InDialog(Item::ByAccount).Click();
                       InDialog(Item::Ok).Click();
                   },
                   [] { EXPECT_NE(input::AnswerBox(DialogResult::Yes).find("共用您目前的设定"), CString::npos); }},
                  [this] { Run(cmd::SystemParameters); });
    ReplaceFile("User\\Page\\Older.kyp", "everybody's");

    Restart();
    EXPECT_EQ(GetUserPageFolder(), "User\\Page");
    EXPECT_EQ(GetTabs(), "[Mine] B A A");
    EXPECT_TRUE(FileExists("User\\Page\\Mine.kyp"));
    EXPECT_EQ(fnStockDataGetInt("2330.TW", "choice"), 5);
    const std::vector<FileInfo> kept = ListFiles("User\\Page.kept*");
    ASSERT_EQ(kept.size(), 1U);
    EXPECT_TRUE(FileExists("User\\" + kept[0].name + "\\Older.kyp"));

    // Whoever wants them apart again begins with these.
    input::During({[] {
                      InDialog(Item::ByAccount).Click();
                      InDialog(Item::Ok).Click();
                  }},
                  [this] { Run(cmd::SystemParameters); });
    Restart();
    EXPECT_TRUE(FileExists("User\\first\\Page\\Mine.kyp"));
    EXPECT_EQ(fnStockDataGetInt("2330.TW", "choice"), 5);
}

TEST_F(SettingsDialogs, ColorOneGroupOfSymbolsInOneSchemeAndKeepWhatAnotherProgramHasStored)
{
    constexpr int kScheme = 4, kChosen = 10;
    feed->infoSets[infoset::SymbolGroups].rows = {{{"10", "上市"}}, {{"20", "上柜"}}};
    LogIn();
    ASSERT_TRUE(Await([this] { return Frame().GetCommandFace(cmd::SymbolColors).IsEnabled(); }));
    std::vector<unsigned> expected;
    for (int place = 0; place < 2 * kSchemeCount; ++place)
        expected.push_back(GetGroupNameColor(place % kSchemeCount).value);
    const auto storeElsewhere = [&expected](int place) {
        expected[place] = RGB(1, 2, 3).value;
        ReplaceFile(GetUserDataFolder() + "\\SysParam.xml", "<SysParam SymbolColor=\"" + ToAttr(expected) + "\"/>");
    };
    storeElsewhere(0);
    ChooseColor(
        cmd::SymbolColors, {.row = 1, .column = 1 + kScheme}, kChosen, "symbol-colors", [&] { storeElsewhere(1); });
    expected[kSchemeCount + kScheme] = LoadSelectSymbolColors(kScheme)[kChosen].value;
    Restart();
    EXPECT_EQ(GetSysParam().symbolColors, expected);
}

TEST_F(SettingsDialogs, ColorOneFieldInOneSchemeUntilTheDefaultsAreRestored)
{
    constexpr int kByPriceExchanged = 65; // after the 64 colors
    LogIn();
    Run(cmd::BlueScheme);
    const auto rule = [this](int field) { return Frame().GetColorSet().GetFieldColorRule(field); };
    const auto titles = []() -> const CKYTitleMgr& { return *GetStockMgr()->GetTitleMgr(); };
    std::vector<CString> names;
    std::vector<int> groups, fields;
    titles().GetFieldGroupNames(names, groups);
    titles().GetFieldGroupContent(groups[0], fields);
    ChooseColor(
        cmd::TitleColors, {.row = 3, .column = 1 + Frame().GetColorSet().GetKind()}, kByPriceExchanged, "field-colors");
    Restart();
    EXPECT_EQ(rule(fields[3]), kColorByPriceExchanged);
    EXPECT_EQ(rule(fields[4]), kColorByField);
    Run(cmd::BlackScheme);
    EXPECT_EQ(rule(fields[3]), kColorByField);

    input::During({[&] {
                      const CFlagListCtrl& list = GetColorList();
                      EXPECT_EQ(list.GetItemText(3, 2), "-3");
                      InDialog(Colors::Restore).Click();
                      EXPECT_EQ(list.GetRowCount(), std::ssize(fields));
                      EXPECT_EQ(list.GetItemText(3, 2), "-1");
                      StepDown(InDialog(dialog::FieldColors::Group), 1);
                      titles().GetFieldGroupContent(groups[1], fields);
                      EXPECT_EQ(list.GetItemText(0, 0), titles().GetFieldName(fields[0]));
                      InDialog(Colors::Ok).Click();
                  }},
                  [this] { Run(cmd::TitleColors); });
    Run(cmd::BlueScheme);
    titles().GetFieldGroupContent(groups[0], fields);
    EXPECT_EQ(rule(fields[3]), kColorByField);
}
} // namespace
