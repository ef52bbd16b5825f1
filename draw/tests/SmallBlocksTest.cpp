/*
 * Tests a text grid's widths and shortening, and a list whose cells take a colour from a popup.
 * The second test drives real windows with clicks and keys, and reads the results back from the
 * list.
 */
#include "draw/ColorSet.h"
#include "draw/FlagListCtrl.h"
#include "draw/StateTexts.h"
#include "draw/TextBlocks.h"
#include "edition/Language.h"
#include "testing/Steps.h"
#include "ui/DC.h"

namespace
{
struct Language : testing::Environment {
    void SetUp() override { ASSERT_NE(LoadLanguageLibrary(0), ""); }
};
// Initialized before main, so the library is loaded before the first test runs. GoogleTest owns
// and deletes the environment.
[[maybe_unused]] const auto* const language = testing::AddGlobalTestEnvironment(new Language);

TEST(TextCellGrid, AnEmptyColumnTakesNoRoomAndANarrowOneShowsDots)
{
    CTextCellGrid grid(2, 3);
    grid.SetTexts({"买权", "1", "", "", "卖权", "2"});
    // The middle column has no text in either row, so the outer two share the 300 pixels.
    EXPECT_EQ(grid.LayoutNaturalWidths({0, 0, 300, 50}), (std::vector{150, 0, 150}));
    grid.SetFonts(CFont({.height = -16}), CFont({.height = -16}));
    for (const auto& [width, text] : {std::pair{3, ""}, {15, "."}, {22, ".."}, {40, "买权"}})
        EXPECT_EQ(grid.FitText("买权", CFont(), width), text);
}

TEST(FlagList, AColorIsChosenFromThePaletteOfItsCell)
{
    CWnd parent;
    CFlagListCtrl list;
    parent.Create({.rect = {0, 0, 240, 200}, .style = WS_POPUP | WS_VISIBLE});
    list.Create(parent, 1, parent.GetClientRect());
    list.InsertColumn("栏位", 100);
    list.InsertColumn("颜色", 100);
    // Only columns 0 and 1 exist.
    EXPECT_FALSE(list.SetColumnFlag(2));
    list.SetColumnFlag(1);
    list.SetPopupColors(LoadSelectSymbolColors(), RGB(1, 2, 3));
    list.InsertItem("买进");
    list.SetItemText(list.InsertItem("卖出"), 1, "00FF00");
    EXPECT_FALSE(list.GetItemNumber(0, 1));
    input::Settle();

    const auto open = [&](int row) {
        input::Click(list, list.GetCell(row, 1).rect.CenterPoint());
        input::Settle();
        // Gives null if the focus went to anything but the popup.
        return dynamic_cast<CMyXTColorPopup*>(GetFocus());
    };
    CMyXTColorPopup* const popup = open(1);
    ASSERT_TRUE(popup);
    input::SavePicture(*popup, "color-popup");
    input::Click(*popup, popup->GetCellRect(-1).CenterPoint());
    // The popup's cell -1 stands for the RGB(1, 2, 3) passed in above, written as hex pairs.
    EXPECT_EQ(list.GetItemText(1, 1), "010203");

    ASSERT_TRUE(open(0));
    input::PressKey(VK_ESCAPE);
    EXPECT_EQ(list.GetItemText(0, 1), "");
    EXPECT_FALSE(list.GetEditCell());
    input::SavePicture(list, "color-list");
    parent.DestroyWindow();
}
} // namespace
