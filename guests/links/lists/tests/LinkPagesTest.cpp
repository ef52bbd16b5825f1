/*
 * Checks where keys lead in a bare grid, then opens link pages in a whole frame and follows their
 * items. The fixture configures one module and one URL of type 11 and logs in. The page tests read
 * title and texts from the panel, use the mouse or Enter on it, and compare the symbol or address
 * that opens.
 */
#include "links/lists/LinkPageWnd.h"
#include "testing/FrameFixture.h"

namespace
{
using Order = CLinkGrid::Order;

struct KeyCase {
    Order order;
    int from; // -1: none
    int key;
    int expected; // -1: the key does nothing
};

// Ten items in four columns: rows of 4, 4 and 2, or columns of 3, 3, 3 and 1.
TEST(LinkGrid, KeysLeadThroughAllItems)
{
    // Rows, 9, down: 13 is past the end, so it wraps to 9 % 4 = 1. Rows, 3, page down: row 2 has
    // no column 3, so it ends at 7. Columns, 9, page down: the last column holds a single item, so
    // it stays.
    constexpr KeyCase kCases[] = {
        {Order::Rows, 9, VK_DOWN, 1},     {Order::Rows, 1, VK_UP, 9},       {Order::Rows, 2, VK_UP, 6},
        {Order::Rows, 9, VK_RIGHT, 0},    {Order::Rows, 0, VK_LEFT, 9},     {Order::Rows, -1, VK_SPACE, 0},
        {Order::Rows, -1, VK_LEFT, -1},   {Order::Rows, 3, VK_NEXT, 7},     {Order::Rows, 1, VK_NEXT, 9},
        {Order::Rows, 9, VK_PRIOR, 1},    {Order::Rows, 4, VK_HOME, -1},    {Order::Columns, 9, VK_DOWN, 0},
        {Order::Columns, 0, VK_UP, 9},    {Order::Columns, 1, VK_RIGHT, 4}, {Order::Columns, 7, VK_RIGHT, 1},
        {Order::Columns, 0, VK_LEFT, 9},  {Order::Columns, 1, VK_LEFT, 7},  {Order::Columns, 3, VK_NEXT, 5},
        {Order::Columns, 5, VK_PRIOR, 3}, {Order::Columns, 9, VK_NEXT, 9},
    };
    for (const auto& [order, from, key, expected] : kCases) {
        CLinkGrid grid(order);
        grid.Set(10, 4);
        const std::optional<int> to = grid.Move(from < 0 ? std::nullopt : std::optional(from), key, 2);
        EXPECT_EQ(to.value_or(-1), expected) << static_cast<int>(order) << " " << from << " " << key;
    }
    // Set was never called, so there are no rows and even a forward key leads nowhere.
    CLinkGrid empty(Order::Rows);
    EXPECT_FALSE(empty.Move({}, VK_RIGHT, 2));
}

class LinkPages : public FrameFixture
{
protected:
    LinkPages()
    {
        // The links fill the URL first, then the nodes in order, so the second node leads to D.
        // The third names a page that does not exist and the fourth carries an account flag;
        // neither is expected in the panel.
        Configure({},
                  Format(R"(<Urls><Item Type="11" Url="%s?[Kyro.SYMBOL]"/></Urls>
            <Module><Map ID="7" Name="导览" Col="2"><Node Name="甲" Url="%s"/><Node Name="丁" Url="%s"/>
            <Node Name="没有这种页面" Url="module://999"/><Node Name="验证" Url="%s" AccFlag="1"/></Map></Module>)",
                         GetLink("B"),
                         GetLink("C"),
                         GetLink("D"),
                         GetLink("A")));
        LogIn();
    }
    // Looks the panel up on each call, because opening a link may change the page. The cast to a
    // reference throws if the page shows no links.
    CLinkPanelWnd& Panel() { return dynamic_cast<CLinkPageWnd&>(*Doc().GetContentWindow()).GetPanel(); }
    CString GetTexts()
    {
        std::vector<CString> texts;
        for (const LinkItem& item : Panel().GetItems())
            texts.push_back(item.text);
        return Panel().GetTitle() + ": " + Join(texts, " ");
    }
};

TEST_F(LinkPages, AModuleOffersWhatOpens)
{
    ASSERT_TRUE(Frame().OpenLink("module://5?7"));
    EXPECT_EQ(GetTexts(), "导览: 甲 丁");
    input::Settle();
    input::SavePicture(Frame(), "page of links");
    input::Move(Panel(), Panel().GetItemRect(1).CenterPoint());
    EXPECT_EQ(Panel().GetCurSel(), 1);
    input::Click(Panel(), Panel().GetItemRect(1).CenterPoint());
    input::Settle();
    EXPECT_EQ(GetSymbol(), "D");

    ASSERT_TRUE(Frame().OpenLink("module://15?7,3"));
    // Enter needs no selection first, since Show makes item 0 current.
    input::PressKey(VK_RETURN);
    input::Settle();
    EXPECT_EQ(GetSymbol(), "C");
    ASSERT_TRUE(Frame().OpenLink("module://5?8"));
    EXPECT_EQ(GetTexts(), "找不到相关资料: ");
}

TEST_F(LinkPages, AGroupLeadsToItsIndustries)
{
    // Until the groups have arrived, the page would find nothing.
    ASSERT_TRUE(Await([this] { return GetStockMgr()->GetSymbolListMgr()->GetGroupCount(1) > 0; }));
    ASSERT_TRUE(Frame().OpenLink("module://4?1,TOP?11,3;X"));
    EXPECT_EQ(GetTexts(), "类股: 半导体");
    input::Click(Panel(), Panel().GetItemRect(0).CenterPoint());
    input::Settle();
    // The type went from 1 to 2, the key of the item was added and the suffix came along.
    EXPECT_EQ(Doc().GetLink().GetQuery(), "2,TOP,CHIP;X");

    ASSERT_TRUE(Frame().OpenLink("module://4?1,NONE?11"));
    EXPECT_EQ(GetTexts(), "找不到相关资料: ");
}
} // namespace
