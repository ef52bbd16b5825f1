#include "panes/PaneSplitWnd.h"
#include "panes/tests/Places.h"

namespace
{
using PaneSplitWnd = PlaceTest;

class CArticleWnd : public CWnd
{
};
const RuntimeClass<CArticleWnd> record;

TEST_F(PaneSplitWnd, MakesAllOfItsCellsOrKeepsTheFormerOnes)
{
    CTestPage page;
    CPaneSplitWnd split;
    ASSERT_TRUE(split.Create({.parent = &page, .rect = {0, 0, 200, 400}, .style = WS_CHILD | WS_VISIBLE}));
    const CArea area({100, 100}, {{1, 1, 99, 24}, {1, 26, 99, 99}});
    ASSERT_TRUE(split.CreatePanes(area, {"CArticleWnd", "CArticleWnd"}));
    const std::vector<CWnd*> cells = split.GetCells();
    EXPECT_EQ(cells[1]->GetClientRect().Size(), (CSize{198, 298}));

    EXPECT_FALSE(split.CreatePanes(area, {"CArticleWnd", "CNoSuchWnd"}));
    EXPECT_EQ(split.GetChildren(), cells);
}
} // namespace
