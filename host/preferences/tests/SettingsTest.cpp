#include "resources/dialogs/Settings.h"
#include "RvProxy/DataSets.h"
#include "kyUI/ColorPopup.h"
#include "resources/commands/Frame.h"
#include "testing/FrameFixture.h"

namespace
{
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
    EXPECT_EQ(Doc().GetCurrentPage()->GetPagePaneInfo(0)->GetCurrentModeData()->fontSize, 24);
    EXPECT_EQ(Frame().GetKeyText(cmd::FullScreen), "");

    Restart();
    EXPECT_EQ(Frame().GetKeyText(cmd::FullScreen), "");
    // A second look at the dialog changes nothing.
    input::During({[] { InDialog(Item::Ok).Click(); }}, [this] { Run(cmd::SystemParameters); });
    SwitchTo(2);
    EXPECT_EQ(GetSymbol(), "C");
    EXPECT_EQ(GetSysParam().fontSize, 24);
    EXPECT_TRUE(Frame().GetSymbolInput().OpenSymbolPage("2330.TW", SymbolPage::Trend));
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
                   [] { EXPECT_TRUE(input::AnswerBox(DialogResult::Ok).starts_with("设定无法储存")); }},
                  [this] { Run(cmd::SystemParameters); });
    EXPECT_TRUE(GetSysParam().savesPages);
}

TEST_F(SettingsDialogs, ColorOneGroupOfSymbolsInOneScheme)
{
    using Item = dialog::ColorRules;
    feed->infoSets[infoset::SymbolGroups].rows = {{{"10", "上市"}}, {{"20", "上柜"}}};
    LogIn();
    ASSERT_TRUE(Await([this] { return Frame().GetCommandFace(cmd::SymbolColors).IsEnabled(); }));
    Run(cmd::BlueScheme);
    const int changed = kSchemeCount + Frame().GetColorSet().GetKind();
    input::During({[] {
                      InDialog(Item::Names).SetCurSel(1);
                      StepDown(InDialog(Item::Color), 2);
                      input::SavePicture(*GetActiveWindow(), "symbol-colors");
                      InDialog(Item::Ok).Click();
                  }},
                  [this] { Run(cmd::SymbolColors); });
    Restart();
    const std::vector<unsigned>& colors = GetSysParam().symbolColors;
    ASSERT_EQ(std::ssize(colors), 2 * kSchemeCount);
    for (int place = 0; place < std::ssize(colors); ++place)
        EXPECT_EQ(colors[place] != GetGroupNameColor(place % kSchemeCount).value, place == changed) << place;
}

TEST_F(SettingsDialogs, OfferThePaletteOfTheSchemesGround)
{
    using Item = dialog::ColorRules;
    constexpr int kChosen = 10;
    LogIn();
    Run(cmd::BlueScheme);
    int field = 0;
    WndPtr<CButton> ok;
    input::During({[&] {
                       field = static_cast<int>(InDialog(Item::Names).GetItemData(0)) + 1;
                       ok = &InDialog(Item::Ok);
                       InDialog(Item::Palette).Click();
                   },
                   [] {
                       const auto& popup = dynamic_cast<CMyXTColorPopup&>(*GetActiveWindow());
                       input::SavePicture(popup, "color-palette");
                       input::Click(popup, popup.GetCellRect(kChosen).CenterPoint());
                   },
                   [&] { ok->Click(); }},
                  [this] { Run(cmd::TitleColors); });
    const CColorSet& colors = Frame().GetColorSet();
    EXPECT_EQ(colors.GetFieldColorRule(field), LoadSelectSymbolColors(colors.GetKind())[kChosen].value);
}

TEST_F(SettingsDialogs, ColorOneFieldInOneScheme)
{
    using Item = dialog::ColorRules;
    LogIn();
    Run(cmd::BlueScheme);
    int field = 0;
    input::During({[&] {
                      InDialog(Item::Names).SetCurSel(3);
                      field = static_cast<int>(InDialog(Item::Names).GetItemData(3)) + 1;
                      StepDown(InDialog(Item::Color), 2);
                      input::SavePicture(*GetActiveWindow(), "field-colors");
                      InDialog(Item::Ok).Click();
                  }},
                  [this] { Run(cmd::TitleColors); });
    Restart();
    EXPECT_EQ(Frame().GetColorSet().GetFieldColorRule(field), kColorByPriceExchanged);
    EXPECT_EQ(Frame().GetColorSet().GetFieldColorRule(field + 1), kColorByField);
    Run(cmd::BlackScheme);
    EXPECT_EQ(Frame().GetColorSet().GetFieldColorRule(field), kColorByField);
}
} // namespace
