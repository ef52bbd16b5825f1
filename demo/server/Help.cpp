// The keys that a customer needs who works without a mouse.
#include "exchange/Companies.h"
#include "server/Routes.h"

namespace house
{
namespace
{
// Each row has as many cells as there are headings: here the key, then what it does.
const Sheet kEverywhere{"按键",
                        {"按键", "作用"},
                        {{"代码、名称或页码，再按 Enter", "换商品，或开启页面"},
                         {"Tab、Shift+Tab", "到下一个或上一个栏框、栏位"},
                         {"Ctrl+Tab", "切换到旁边的页签"},
                         {"Ctrl+F6", "从页面到下单列、回报列，再回到页面"},
                         {"Ctrl+→、Ctrl+←", "报价表：看更多栏位"},
                         {"Alt+P，再按 ←、→", "开启选单"},
                         {"Esc", "关闭目前的视窗，或回到前一步"}},
                        2};
// F5 and F6 are sales here but reload and the order row in the table of keyboards. The rows name
// the keyboard order row for that reason, and the words should stay when the text is changed.
const Sheet kOrders{"下单",
                    {"按键", "作用"},
                    {{"Alt+O，再按 E", "到下单列的商品"},
                     {"↑、↓", "价格或数量加减一档"},
                     {"Enter", "在价格或数量：送出委托；在按钮：执行该按钮"},
                     {"Ctrl+↓、Ctrl+↑", "交易画面：从下单列到清单，再回到下单列"},
                     {"→、←，再按空白键", "清单中的委托：执行该按钮，如删单、改量、送出"},
                     {"Delete", "将所选的委托删单"},
                     {"F1、F2、F3", "键盘下单列：现股、融资、融券买进"},
                     {"F5、F6、F7", "键盘下单列：现股、融资、融券卖出"}},
                    2};
// Compares the two keyboards by action, so the action comes first and a key for each follows. An
// empty cell means that this keyboard has no key for it: full screen has F11 on the first and none
// on the second.
const Sheet kKeyboards{"两种键盘",
                       {"作用", "功能码以 * 开头", "功能码以 / 开头"},
                       {{"回到前一页", "F2", "F2"},
                        {"重新整理", "F5", "F5"},
                        {"到下单列", "Alt+O，再按 E", "F6"},
                        {"我的走势图、我的技术分析图", "", "F7、F8"},
                        {"放大目前的栏框", "F10", "F10"},
                        {"全萤幕", "F11", ""},
                        {"首页", "F12", "F12"},
                        {"上一个、下一个商品", "-、+", "-、+"}},
                       3};

// Needs nothing from the visit, as the tables are fixed. The last line tells where the keyboard is
// chosen, without which the third table would be of little use.
WebReply ShowKeys(const Visit&)
{
    return MakePage("使用说明",
                    kEverywhere.ToHtml() + kOrders.ToHtml() + kKeyboards.ToHtml() +
                        "<p>键盘在「系统 - 系统参数」选择。");
}

constexpr Route kRoutes[] = {{"/help/keys", ShowKeys}};
} // namespace

Routes GetHelpRoutes() { return kRoutes; }
} // namespace house
