// The page with several symbols around an order form.
#include "KYSProxy/KYSProxy.h"
#include "frame/MainFrame.h"
#include "kyTrade/DealMgr.h"
#include "model/Page.h"
#include "pages/Doc.h"
#include "pages/PageViewWnd.h"
#include "panes/PaneFrame.h"
#include "panes/QuickOrder.h"
#include "resources/commands/Pages.h"
#include "resources/commands/Trading.h"
#include "resources/dialogs/Split.h"
#include "symbols/StockMgr.h"
#include "testing/FindWindow.h"
#include "testing/Steps.h"
#include "tick/pane/TickPaneWnd.h"
#include "tick/split/SplitPageView.h"
#include "trade/reports/quick/QuickReportPaneWnd.h"
#include "trade/testing/FindVisible.h"
#include "trade/testing/TestTrader.h"
#include "ui/Dialog.h"

namespace
{
// Checks a split page whose panes of symbols surround an order form: a symbol set on the page, or
// a price taken from one of its panes, has to reach the form and the pane with the information.
// The constructor fixes the window's size, fills the first symbol list and opens the page, so each
// test starts from the same symbols. The helpers look up the page, the form and the bar at every
// call, because opening a page or changing its settings replaces the windows behind them.
class OrderPage : public testing::Test, public CTestTrader
{
protected:
    OrderPage()
    {
        Frame().SetWindowPlacement({.normal = {0, 0, 1400, 860}});
        Frame().SetForegroundWindow();
        CKYSymbolListMgr& lists = *GetStockMgr()->GetSymbolListMgr();
        std::vector<CKYSymbolList> mine = lists.GetSymbolLists();
        mine.front().lines = {"2330.TW", "2317.TW", "2454.TW", "2303.TW", "2002.TW", "1301.TW", "2412.TW", "0050.TW"};
        // EXPECT and not ASSERT, because the latter returns from the function and cannot be used
        // in a constructor. The lists are set and announced before the page opens, so that it
        // finds these symbols.
        EXPECT_TRUE(lists.SetSymbolLists(mine));
        KYSCall(ProgramEvent::SymbolListsChanged);
        Open("SPLIT_TRADE");
    }
    void Open(const char* page)
    {
        Frame().OpenLink(CString("page://[Kyro.RCFILE]\\") + page);
        input::Settle();
    }
    CMainFrame& Frame() { return GetProgram().GetFrame(); }
    // Valid only while a split page is in front: on a page such as TRADE the cast throws.
    CSplitPageView& View()
    {
        return dynamic_cast<CSplitPageView&>(*Frame().GetActiveChildDocument()->GetContentWindow());
    }
    // A copy of the order as it stands now; to see a later change it has to be called again.
    COrder Form()
    {
        auto& pane =
            dynamic_cast<CQuickReportPaneWnd&>(*View().GetPaneFrame(SplitParameters::kOrderPlace)->GetCurrentPaneWnd());
        return pane.GetOrderTabs()->GetForm()->GetOrder();
    }
    CString Told() { return View().GetSymbolPane(SplitParameters::kInformationPlace)->GetSymbolId(); }
    bool HasOrderBar() { return Frame().GetCommandFace(cmd::ShowOrderBar).checked; }
};

TEST_F(OrderPage, ItsFormTakesWhatHeTypesAndClicksThereAndNeedsNoOrderBar)
{
    const CString first = View().GetSymbolPane(0)->GetSymbolId();
    EXPECT_EQ(Form().ProdID, first);
    EXPECT_EQ(Told(), first);
    EXPECT_FALSE(HasOrderBar());

    // A symbol set on the page goes to three places: the form, the information and the first pane.
    SendMessage(View().GetSafeHwnd(), WM_SETSYMBOL(CString("2603.TW")));
    EXPECT_EQ(Form().ProdID, "2603.TW");
    EXPECT_EQ(Told(), "2603.TW");
    EXPECT_EQ(View().GetSymbolPane(0)->GetSymbolId(), "2603.TW");

    DealMgr()->GetTradeSetting().m_nClickTarget = 0; // elsewhere the order bar
    CTickPaneWnd& other = *View().GetSymbolPane(1);
    const CString clicked = other.GetSymbolId();
    other.ActivateFrame();
    constexpr int kBid = 17;
    // Fill only puts the order into the form and sends nothing. A click on the bid makes it a buy,
    // with the price taken from the quote.
    ASSERT_TRUE(QuickOrderFromQuote(other, GetKey(clicked), kBid, QuickOrder::Fill));
    EXPECT_EQ(Form().ProdID, clicked);
    EXPECT_EQ(Form().BS, Lm_BS::Buy);
    EXPECT_GT(Form().Price, 0);
    EXPECT_FALSE(HasOrderBar());
    EXPECT_EQ(Told(), clicked);
    // Unlike a symbol set on the page, a click in another pane changes the form and the
    // information but leaves the first pane alone.
    EXPECT_EQ(View().GetSymbolPane(0)->GetSymbolId(), "2603.TW");
    input::Settle();
    input::SavePicture(Frame(), "order-page");

    // Other fonts make it anew.
    const auto confirm = [] {
        auto& sheet = dynamic_cast<CDialog&>(*GetActiveWindow());
        sheet.GetDlgItem(dialog::SplitPage::FontSize)->SetCurSel(0);
        input::SavePicture(sheet, "order-page-settings");
        sheet.GetDlgItem(dialog::SplitPage::Ok)->Click();
    };
    // The dialog keeps the command from returning, so it is filled in and confirmed from within
    // During.
    input::During({confirm}, [this] { Frame().ExecuteCommand(cmd::PaneSettings); });
    input::Settle();
    EXPECT_EQ(View().GetPaneCount(), 9);
    // The page made anew begins with the first symbol of the list again, not with the one clicked
    // before.
    EXPECT_EQ(Form().ProdID, first);

    // He may have both, and on other pages the bar is there as he left it.
    Frame().ExecuteCommand(cmd::ShowOrderBar);
    EXPECT_TRUE(HasOrderBar());
    // Turned off again here, the bar must still be there on HOME, so this page keeps a state of
    // its own.
    Frame().ExecuteCommand(cmd::ShowOrderBar);
    Open("HOME");
    EXPECT_TRUE(HasOrderBar());
    Open("SPLIT_TRADE");
    EXPECT_FALSE(HasOrderBar());
}

TEST_F(OrderPage, AFunctionKeyIsNoTextOfItsForm)
{
    Open("TRADE");
    FindVisible<CMiniTradeBase>(Frame())->GoTo(CMiniTradeBase::Volume);
    // Without the focus in a text field the key could not be mistaken for text, and the test would
    // prove nothing.
    ASSERT_TRUE(dynamic_cast<CEdit*>(GetFocus()));
    input::PressKey(VK_F1 + 1); // a page back
    input::Settle();
    // The page before TRADE is the split one that the constructor opened, so its view shows that
    // the key went back.
    EXPECT_TRUE(dynamic_cast<CSplitPageView*>(Frame().GetActiveChildDocument()->GetContentWindow()));
}

TEST_F(OrderPage, TabLeadsThroughAllButtonsOfAListAndOnFromTheLastOne)
{
    Open("TRADE");
    auto& page = dynamic_cast<CPageViewWnd&>(*Frame().GetActiveChildDocument()->GetContentWindow());
    for (const bool isBack : {false, true}) {
        std::set<int> reached;
        std::set<const CWnd*> stops;
        // Meant to be more presses than there are stops, so that the focus gets past the last
        // button and round all panes.
        for (int presses = 0; presses < 60; ++presses) {
            input::PressKey(VK_TAB, {.shift = isBack});
            reached.insert(page.GetCurrentPage()->activePane);
            stops.insert(GetFocus());
        }
        // In both directions each pane must have been the active one at some time; a list that
        // kept the focus to itself would leave some out.
        EXPECT_EQ(std::ssize(reached), page.GetPaneCount()) << isBack;
        if (isBack) continue;
        for (const CButton* const button : FindWindows<CButton>(*FindVisible<CTradeReportCore>(page)))
            EXPECT_TRUE(!button->IsWindowVisible() || !button->IsWindowEnabled() || stops.contains(button))
                << button->GetWindowText();
    }
}
} // namespace
