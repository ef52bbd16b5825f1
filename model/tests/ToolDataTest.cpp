/*
 * Checks the text form of chart drawings, one item at a time and as the whole text with a section
 * in brackets for each symbol. CToolData works on the section chosen by SetSymbol, so each test
 * chooses one before it reads or sets items.
 */
#include "model/ToolData.h"

namespace
{
constexpr const char* kOthers = "[12330.TW]3::0:0[2317.TW]5:a:1:1:7#3#10.5";

TEST(ToolData, StoredDrawingsAreReadAndWrittenInTheirForm)
{
    EXPECT_EQ(EncodeToolDataItem({.kind = 3}), "3::0:0:0#0#0.000000#0;0#0#0.000000#0;0#0#0.000000#0:-1:0#1#-1#-1");

    // A short form with a single anchor: what it leaves out gets the defaults.
    const ToolDataItem item = DecodeToolDataItem("5:a:1:1:7#3#10.5");
    EXPECT_EQ(item.anchors[0], (ChartToolRef{.date = 7, .time = 3, .price = 10.5, .bar = -1}));
    EXPECT_EQ(item.anchors[1], ChartToolRef());
    EXPECT_EQ(item.penWidth, 1);

    const ToolDataItem adjusted =
        DecodeToolDataItem("3::0:0:7#0#10.500000#-8550;0#0#0.000000#0;0#0#0.000000#0:-1:0#1#-1#-1");
    // The negative fourth number is no bar: -8550 is read as bar -1 with an opening of 8550.
    EXPECT_EQ(adjusted.anchors[0], (ChartToolRef{.date = 7, .price = 10.5, .bar = -1, .opening = 8550}));
    EXPECT_EQ(DecodeToolDataItem(EncodeToolDataItem(adjusted)), adjusted);

    // The text contains the separators of the format itself, which must not split the item when it
    // is read back.
    const ToolDataItem comment{.kind = kCommentTool, .subChart = "成交量", .textStyle = 1, .text = "a:b|[自选]?#;"};
    EXPECT_EQ(DecodeToolDataItem(EncodeToolDataItem(comment)), comment);
}

TEST(ToolData, ASymbolChangesItsOwnSectionAlone)
{
    CToolData drawings(kOthers);
    // The sample has 12330.TW, which ends in the symbol asked for. A plain search for the text
    // would wrongly find its drawings.
    drawings.SetSymbol("2330.TW");
    EXPECT_TRUE(drawings.GetItems().empty());

    const ToolDataItem line{.kind = 1, .anchors = {ChartToolRef{20261226, 0, 85.5, 3}}};
    drawings.SetItems({line});
    CToolData reloaded(drawings.GetText());
    reloaded.SetSymbol("2330.TW");
    EXPECT_EQ(reloaded.GetItems(), std::vector{line});
    reloaded.SetSymbol("2317.TW");
    EXPECT_EQ(reloaded.GetItems().size(), 1U);
    reloaded.SetItems({});
    reloaded.SetSymbol("2330.TW");
    EXPECT_EQ(reloaded.GetItems(), std::vector{line});

    // Without items the section disappears altogether, so the text is again exactly what it was.
    drawings.SetItems({});
    EXPECT_EQ(drawings.GetText(), kOthers);
}

TEST(ToolData, AChangeReachesTheDrawingsOfAllSymbols)
{
    CToolData drawings(kOthers);
    drawings.SetSymbol("2317.TW");
    drawings.ChangeAll([](ToolDataItem& item) { item.subChart = item.subChart == "a" ? "b" : item.subChart; });
    EXPECT_EQ(drawings.GetItems().at(0).subChart, "b");
    // Only the changed item is written in the full form; the first keeps its short one.
    EXPECT_EQ(drawings.GetText().rfind("[12330.TW]3::0:0[2317.TW]5:b:1:1:", 0), 0U) << "what stays is not rewritten";
}
} // namespace
