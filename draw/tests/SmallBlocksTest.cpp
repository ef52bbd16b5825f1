#include "draw/ColorSet.h"
#include "draw/ColorTexts.h"
#include "draw/FlagListCtrl.h"
#include "draw/PriceTexts.h"
#include "draw/StateTexts.h"
#include "draw/TextBlocks.h"
#include "program/Language.h"
#include "testing/Steps.h"
#include "ui/DC.h"

namespace
{
struct Language : testing::Environment {
    void SetUp() override { ASSERT_NE(LoadLanguageLibrary(0), ""); }
};
[[maybe_unused]] const auto* const language = testing::AddGlobalTestEnvironment(new Language);

TEST(PriceTexts, ShortNumbersRoundIntoTheirWidth)
{
    const std::tuple<int, int, const char*> kCases[] = {{12345, 4, "12K"},
                                                        {1234567, 5, "1.23M"},
                                                        {1234567, 6, "1.235M"},
                                                        {999999, 4, "1.0M"},
                                                        {55555, 3, "56K"},
                                                        {1234, 4, "1234"},
                                                        {999999, 3, "999999"},
                                                        {0, 4, ""},
                                                        {-12345, 4, "-12K"},
                                                        {std::numeric_limits<int>::min(), 4, "-2.1B"}};
    for (const auto& [value, width, text] : kCases)
        EXPECT_EQ(FormatShortSigned(value, width), text);
}

TEST(PriceTexts, PricesGoBothWays)
{
    EXPECT_EQ(FormatScaledPrice(12316, 32, 2, 2), "123*16");
    EXPECT_EQ(PriceToDouble(1235, 8, 0), 123.625);
    const std::pair<const char*, int> kTyped[] = {
        {"1.13", 113}, {" 0.0 ", 0}, {"1.239", 123}, {"abc", -1}, {"1.5x", -1}, {"-0", -1}, {"+-5", -1}, {"1e30", -1}};
    for (const auto& [text, price] : kTyped)
        EXPECT_EQ(ParsePriceText(text, kDecimalPrice, 2), price) << text;
    const std::pair<CString, CString> kTrimmed[] = {
        {"1.2300", "1.23"}, {"1.200", "1.2"}, {"1.20", "1.20"}, {"1200", "1200"}};
    for (auto [text, trimmed] : kTrimmed) {
        TrimPriceText(text);
        EXPECT_EQ(text, trimmed);
    }
}

TEST(StateTexts, AHaltGoesBeforeADelayAndIsNoSession)
{
    const CColorSet colors;
    EXPECT_EQ(GetHaltMarkText('2', '1', colors)->text, "停");
    EXPECT_EQ(GetHaltTipText('0', '1'), "暂缓撮合且瞬间趋跌");
    EXPECT_FALSE(GetHaltStatusText(10, '0', colors));
    EXPECT_EQ(GetHKSessionLabel(11), "市调冷静期");
    EXPECT_FALSE(GetHKSessionBand('2', colors));
}

TEST(TextCellGrid, AnEmptyColumnTakesNoRoomAndANarrowOneShowsDots)
{
    CTextCellGrid grid(2, 3);
    grid.SetTexts({"买权", "1", "", "", "卖权", "2"});
    EXPECT_EQ(grid.LayoutNaturalWidths({0, 0, 300, 50}), (std::vector{150, 0, 150}));
    grid.SetFonts(CFont({.height = -16}), CFont({.height = -16}));
    for (const auto& [width, text] : {std::pair{3, ""}, {15, "."}, {22, ".."}, {40, "买权"}})
        EXPECT_EQ(grid.FitText("买权", CFont(), width), text);
}

TEST(SummaryBlock, DrawsNothingBeyondItsRoom)
{
    CMemDC dc({500, 140});
    dc.FillSolidRect({0, 0, 500, 140}, RGB(255, 255, 255));
    CSummaryBlock block;
    block.SetValues({"1", "22", "333", "4", "55", "6,000", "7", "8"});
    block.Draw(dc, {0, 0, 500, 70}, {.firstLabel = {64120}, .marksSixth = true});
    block.Draw(dc, {0, 70, 90, 140}, {.firstLabel = {64120}});
    input::SavePicture(CBitmap(dc, {0, 0, 500, 140}), "summary-block");
    for (int at = 0; at < 70 * 100; ++at)
        ASSERT_EQ(dc.GetPixel({90 + at % 100, 70 + at / 100}), RGB(255, 255, 255));
}

TEST(FlagList, AColorIsChosenFromThePaletteOfItsCell)
{
    CWnd parent;
    CFlagListCtrl list;
    parent.Create({.rect = {0, 0, 240, 200}, .style = WS_POPUP | WS_VISIBLE});
    list.Create(parent, 1, parent.GetClientRect());
    list.InsertColumn("栏位", 100);
    list.InsertColumn("颜色", 100);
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
        return dynamic_cast<CMyXTColorPopup*>(GetFocus());
    };
    CMyXTColorPopup* const popup = open(1);
    ASSERT_TRUE(popup);
    input::SavePicture(*popup, "color-popup");
    input::Click(*popup, popup->GetCellRect(-1).CenterPoint());
    EXPECT_EQ(list.GetItemText(1, 1), "010203");

    ASSERT_TRUE(open(0));
    input::PressKey(VK_ESCAPE);
    EXPECT_EQ(list.GetItemText(0, 1), "");
    EXPECT_FALSE(list.GetEditCell());
    input::SavePicture(list, "color-list");
    parent.DestroyWindow();
}
} // namespace
