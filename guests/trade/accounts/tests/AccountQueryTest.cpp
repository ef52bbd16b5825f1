// What one account holds, in a page's place and in windows of its own.
#include "KYSProxy/KYSProxy.h"
#include "LmProxy2/Orders.h"
#include "LmProxy2/ReportLines.h"
#include "RvProxy/Market.h"
#include "exchange/HouseFeed.h"
#include "frame/MainFrame.h"
#include "kyStock/CurrentQuote.h"
#include "kySymbol/SymbolList.h"
#include "kyTrade/DealMgr.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/TradeCenter.h"
#include "resources/commands/Trading.h"
#include "resources/texts/Accounts.h"
#include "resources/texts/Deal.h"
#include "symbols/StockMgr.h"
#include "testing/Hurry.h"
#include "testing/Steps.h"
#include "trade/accounts/AccountQueryView.h"
#include "trade/accounts/AccountWindows.h"
#include "trade/accounts/PageView.h"
#include "trade/accounts/Position.h"
#include "trade/book/TradeWindows.h"
#include "trade/frame/FrameTrading.h"
#include "trade/mini/MiniTradeDlg.h"
#include "trade/testing/FindVisible.h"
#include "trade/testing/QuickReportPage.h"
#include "trade/testing/SlowAnswers.h"
#include "trade/testing/TestTrader.h"
#include "trade/views/ViewTrade.h"
#include "ui/OpenDialogs.h"
#include "ui/Pointer.h"

namespace
{
// Opens the pages of the quick report by their layout, finds rows in them and clicks their numbers
// as a user would. The tests build up a holding with Trade, wait for the list to have it, click,
// and then compare the order that stands in a form with the row that was clicked.
class AccountQuery : public testing::Test, public CTestTrader
{
protected:
    CMainFrame& Frame() { return GetProgram().GetFrame(); }
    CFrameTrading& Trading() { return *CFrameTrading::Of(Frame()); }
    // Comes back once the page's first query has ended, so a caller starts from an answered list,
    // though fills of the last moment may still be on their way. If the layout holds another kind
    // of view, the cast to a reference throws and the test fails there.
    template <class View>
    View& Show(int layout)
    {
        page_.Show(layout);
        auto& view = dynamic_cast<View&>(*page_.GetPane().GetAccountView());
        EXPECT_TRUE(Await([&] { return !view.IsQuerying(); }));
        return view;
    }
    // The key decides whether a row's ProdID is its own, so a product that goes by several ids is
    // found under whichever the row carries. The result is -1 if there is none, and it holds only
    // until the list changes; that is why the tests look a row up anew after each wait.
    int FindRow(CQueryView& view, const CString& symbol)
    {
        const CStockKey& key = GetKey(symbol);
        for (int row = 0; row < view.GetReport().GetRowCount(); ++row)
            if (key.IsMyID(view.GetRowOrder(row)->ProdID)) return row;
        return -1;
    }
    // Reads the text of the first column from the last row upwards. If no row has the code, the
    // loop runs out at -1, the same answer that FindRow gives.
    static int FindCode(CRevUvezudAzev& list, const CString& code)
    {
        int row = list.GetRowCount() - 1;
        while (row >= 0 && list.GetCellText(row, 0) != code)
            --row;
        return row;
    }
    // The order that comes into the form by a click on a number, which is looked for by the title of its column.
    COrder ClickNumber(CQueryView& view, const CString& symbol, TextId title, const CString& shown)
    {
        CRevUvezudAzev& report = view.GetReport();
        const int row = FindRow(view, symbol);
        // Scrolling comes first, because the rectangle of the cell is read afterwards and the
        // click goes to that very place.
        report.EnsureVisible(row);
        const auto column = std::ranges::find(report.GetColumns().GetAll(), CString(title), &CXTPReportColumn::caption);
        const ReportCell cell = report.GetCell(row, (*column)->itemIndex);
        EXPECT_EQ(report.GetCellText(row, cell.GetItemIndex()), shown);
        input::Click(report, {cell.rect.right - 8, cell.rect.CenterPoint().y});
        // This is the form in the trade bar of the main frame. A number that opens a window of its
        // own has to be read from that window, as the test of odd lots does.
        return Trading().GetVisibleTradeBar()->GetActiveTradeDlg()->GetOrder();
    }
    // Returns only when the whole volume is matched, so that what follows can count on the
    // holding. The volume is in shares for stocks and in contracts for futures: 3000 of 2454.TW
    // are three lots, 2 of FITXN*1.TF two contracts. The price is the one that GetFitPrice has for
    // the side.
    void Trade(const CString& symbol, Lm_BS side, int volume, Lm_OT credit = Lm_OT::Cash)
    {
        COrder order = MakeOrder(symbol, side, volume, COrderUtil::GetFitPrice(GetKey(symbol), side));
        order.OT = credit;
        order.Offset = Lm_OFFSET::Automatic; // or else it closes nothing
        order.ETT = order.TT == Lm_TT::Emerging;
        EXPECT_EQ(Send(order).trouble, "");
        EXPECT_TRUE(Await([&] { return QueryOrder(order).MatchVol == volume; })) << symbol;
    }

private:
    CQuickReportPage page_{Frame()};
};

// A number in a list stands for an amount that can be closed: a click on it must order the
// opposite side, that amount, and the account that holds it. The trades at the start give each of
// the lists something to show.
TEST_F(AccountQuery, EachListHasItsFiguresAndItsNumbersCloseWhatTheyCount)
{
    Trade("2454.TW", Lm_BS::Buy, 3000);
    // This sale is sent but not waited for. It ties up 1000 of the 3000 shares just bought, which
    // leaves 2000, and the case for layout 13 expects "2" lots and an order for 2000.
    COrder resting = MakeOrder("2454.TW", Lm_BS::Sell, 1000);
    ASSERT_EQ(Send(resting).trouble, "");
    Trade("7502.TW", Lm_BS::Buy, 2000);
    Trade("7502.TW", Lm_BS::Buy, 300);
    Trade("FITXN*1.TF", Lm_BS::Sell, 2);
    const int lot = GetKey("00002.HK").GetLotSize();
    Trade("00002.HK", Lm_BS::Buy, lot);
    // By the titles of their columns: what stands there, and what a click on it orders.
    const struct {
        int layout;
        CString symbol;
        TextId title;
        CString shown;
        Lm_BS side;
        int volume;
    } kCases[] = {{13, "2454.TW", text::HoldingClosable, "2", Lm_BS::Sell, 2000},
                  {5, "00002.HK", text::HoldingToday, COrderUtil::ConvertNumber(lot), Lm_BS::Sell, lot},
                  {4, "FITXN*1.TF", text::PositionOpen, "2", Lm_BS::Buy, 2}};
    for (const auto& [layout, symbol, title, shown, side, volume] : kCases) {
        SCOPED_TRACE(layout);
        auto& view = Show<CAccountQueryView>(layout);
        // The query may have been answered before the last fill was known to it, so the row is
        // waited for and not taken for granted.
        ASSERT_TRUE(Await([&] { return FindRow(view, symbol) >= 0; }));
        input::SavePicture(Frame(), Format("accounts-quick-%d", layout));
        const COrder closing = ClickNumber(view, symbol, title, shown);
        // Looked up again after the click, since rows may have moved. The order is compared with
        // the row's own ProdID and not with the symbol of the case, because the row may carry
        // another id of the same product.
        const COrder& held = *view.GetRowOrder(FindRow(view, symbol));
        EXPECT_EQ(std::tuple(closing.ProdID, closing.BS, closing.Vol, closing.DealAcc),
                  std::tuple(held.ProdID, side, volume, held.DealAcc));
    }

    // By shares they are sold as odd lots, which stay below a lot and have a window of their own.
    auto& holdings = Show<CAccountQueryView>(13);
    // Kind 1 counts in shares instead of lots, so the numbers below read "5,300" and "2,300" where
    // the lots would be single digits.
    holdings.SelectKind(1);
    ASSERT_TRUE(Await([&] { return FindRow(holdings, "2317.TW") >= 0; }));
    ClickNumber(holdings, "2317.TW", text::HoldingYesterday, "5,300");
    // What ClickNumber returned is dropped: it looked at the trade bar, while the odd lot went
    // into this window.
    auto& window = dynamic_cast<CMiniTradeDlg&>(*CTradeWindows::Get().Find(TradeWindow::OddLotOrder));
    const COrder odd = window.GetForms().GetForm()->GetOrder();
    window.ShowWindow(false);
    // The holding is 5,300 shares, but one order of odd lots must stay below a lot of 1000, so the
    // form has 999.
    EXPECT_EQ(std::tuple(odd.ProdID, odd.TT, odd.BS, odd.Vol), std::tuple("2317.TW", Lm_TT::OddLot, Lm_BS::Sell, 999));
    // The 2,300 are the 2000 and the 300 bought at the start. The form takes the whole lots, 2000,
    // and the emerging board, although the click before this one was for an odd lot.
    const COrder emerging = ClickNumber(holdings, "7502.TW", text::HoldingClosable, "2,300");
    EXPECT_EQ(std::tuple(emerging.TT, emerging.BS, emerging.Vol), std::tuple(Lm_TT::Emerging, Lm_BS::Sell, 2000));

    auto& fills = Show<CModeViewQueryMatch>(20);
    ASSERT_TRUE(Await([&] { return FindRow(fills, "2454.TW") >= 0; }));
    // Counted in lots: the 3000 shares bought at the start are 3.
    EXPECT_EQ(fills.GetRowOrder(FindRow(fills, "2454.TW"))->Holding.Cash.bought, 3);
    input::SavePicture(Frame(), "accounts-quick-20");
    auto& rights = Show<CFutOptPrivilegeQueryView>(19);
    EXPECT_EQ(rights.GetDlgItem(CFutOptPrivilegeQueryView::kProducts.value)->GetWindowText(), "台股期货");
    EXPECT_TRUE(Await([&] { return rights.GetPageText().find("可新仓口数") != CString::npos; }));
    input::SavePicture(Frame(), "accounts-quick-19");
}

// A ladder would have taken the stock, and sold one lot.
TEST_F(AccountQuery, ANumberClosesWhatItCountsAlsoWhereClicksOnQuotesGoIntoALadder)
{
    // The setting sends clicks on quotes elsewhere. A click on a holding is no such click: it must
    // still reach the order form, with the whole 5 lots and not one.
    DealMgr()->GetTradeSetting().m_nClickTarget = static_cast<int>(OrderTarget::QuickTrade);
    auto& view = Show<CAccountQueryView>(13);
    ASSERT_TRUE(Await([&] { return FindRow(view, "2317.TW") >= 0 && HasCurrentQuote("2317.TW"); }));
    // In units of two decimals, so 114'00 is 114.00 and the first try quotes 113.50. Each try goes
    // down by another 0.50 and so has a bid that was not there before: the form can only show it
    // if it takes the price from the quote at the moment of the click, not from the row.
    int bid = 114'00;
    EXPECT_TRUE(Await([&] { // the house may still answer the list with its own price
        bid -= 50;
        CMarket::Get().OnQuote("2317.TW", {{field::BestBid, bid}}); // which the list has not been told yet
        const COrder closing = ClickNumber(view, "2317.TW", text::HoldingClosable, "5");
        EXPECT_EQ(std::tuple(closing.ProdID, closing.BS, closing.Vol), std::tuple("2317.TW", Lm_BS::Sell, 5000));
        return closing.Price == bid / 100.0;
    }));
}

// The answer for one account never stands under the name of another, however late it comes.
TEST_F(AccountQuery, AnAnswerThatComesAfterTheAccountWasChangedIsNotShown)
{
    auto& view = Show<CAccountQueryView>(13);
    const CString stocks = GetAccount(AccountKind::Securities).tradeID,
                  overseas = GetAccount(AccountKind::HongKong).tradeID;
    // Both directions are tried, so that each of the two accounts is once the one whose answer
    // comes too late.
    for (const auto& [first, second] : {std::pair(overseas, stocks), std::pair(stocks, overseas)}) {
        ASSERT_TRUE(view.SelectAccount(first));
        // The second choice must fall while the first question is still open. Were it answered
        // already, nothing could come late and the test would prove nothing.
        ASSERT_TRUE(view.IsQuerying());
        ASSERT_TRUE(view.SelectAccount(second));
        // The rows of the account before go at the moment of the change, before there is an answer
        // for the new one.
        EXPECT_EQ(view.GetReport().GetRowCount(), 0);
        ASSERT_TRUE(Await([&] { return !view.IsQuerying() && view.GetReport().GetRowCount() > 0; }));
        // A single row of the other account is enough to fail, hence the look at each of them and
        // not just at the first.
        for (int row = 0; row < view.GetReport().GetRowCount(); ++row)
            EXPECT_EQ(view.GetRowOrder(row)->DealAcc, second);
    }
}

// The sums stand in the footers of the columns and not in rows, so clearing the rows does not by
// itself clear them.
TEST_F(AccountQuery, TheSumsOfAnAccountGoWithItsRows)
{
    LogIn("several");
    Frame().ExecuteCommand(cmd::StockPositions);
    CNamedStocksView& view =
        dynamic_cast<CBruxSPStockDlg&>(*CTradeWindows::Get().Find(TradeWindow::StockPositions)).GetList();
    // All footers are joined into one text, so comparing it with an empty one finds a sum left
    // over in whichever column.
    const auto getSums = [&view] {
        CString sums;
        for (const auto& column : view.GetReport().GetColumns().GetAll())
            sums += column->footer;
        return sums;
    };
    ASSERT_TRUE(Await([&] { return view.GetReport().GetRowCount() > 0; }));
    // There must be sums before the change, or the last check would pass on a list that never had
    // any.
    ASSERT_NE(getSums(), "");
    ASSERT_TRUE(view.SelectAccount(DealMgr()->GetAccounts(AccountKind::Securities).back().tradeID));
    ASSERT_TRUE(view.IsQuerying());
    // Read without waiting while the question is still open: a sum that stood there now would
    // belong to the account chosen before.
    EXPECT_EQ(std::pair(view.GetReport().GetRowCount(), getSums()), std::pair(0, CString()));
}

TEST_F(AccountQuery, AWindowThatHeOpensAnewHasAllThatHeHolds)
{
    Frame().ExecuteCommand(cmd::StockPositions);
    auto& positions = dynamic_cast<CBruxSPStockDlg&>(*CTradeWindows::Get().Find(TradeWindow::StockPositions));
    // Waits for the end of the query first, since a list that is being asked for may be empty or
    // half the truth, and its count would say nothing.
    const auto countAtRest = [&positions] {
        EXPECT_TRUE(Await([&] { return !positions.GetList().IsQuerying(); }));
        return positions.GetList().GetReport().GetRowCount();
    };
    const int all = countAtRest();
    CWnd& stocks = *positions.GetList().GetDlgItem(CNamedStocksView::kStocks.value);
    stocks.SetFocus();
    input::Type("2330");
    input::PressKey(VK_RETURN);
    // The field narrows the list down to one stock. This is the state that must not outlive the
    // closing of the window.
    ASSERT_EQ(countAtRest(), 1);
    // Closing only hides this window, and the same object comes back with the next command. Its
    // field and its list would keep what was typed unless they are reset on the way.
    SendMessage(positions.GetSafeHwnd(), WM_CLOSE());
    ASSERT_FALSE(positions.IsWindowVisible());
    Frame().ExecuteCommand(cmd::StockPositions);
    // The field is checked together with the rows: all rows under a stock that is still named
    // would mislead as much as one row under an empty field.
    EXPECT_EQ(std::pair(countAtRest(), stocks.GetWindowText()), std::pair(all, CString()));
}

// The hidden mode puts whole windows away.
TEST_F(AccountQuery, PricesAreTheNewestOnceTheirWindowIsSeenAgain)
{
    auto& view = Show<CAccountQueryView>(13);
    // Compares the live price in each row with the market's own. A list without rows counts as not
    // up to date, so that an empty one cannot pass.
    const auto hasNewest = [&] {
        for (int row = 0; row < view.GetReport().GetRowCount(); ++row) {
            const COrder& held = *view.GetRowOrder(row);
            if (held.LivePrice != COrderUtil::GetPrice(GetKey(held.ProdID), field::Price)) return false;
        }
        return view.GetReport().GetRowCount() > 0;
    };
    ASSERT_TRUE(Await(hasNewest));
    Frame().ShowWindow(false);
    house::SetClock({kNow.date, 13 * 60 * 60'000}, 0);
    // With the window hidden the clock goes to 13:00, and the wait lasts until some row lags
    // behind the market. This makes sure that there is something to catch up on when the window is
    // shown.
    ASSERT_TRUE(Await([&] { return house::HasToldAll() && !hasNewest(); }));
    Frame().ShowWindow(true);
    // Only what is pending is worked off here, and the check comes right after it, without an
    // Await: the prices have to be right when the window is seen, not some time later.
    input::Settle();
    EXPECT_TRUE(hasNewest());
}

TEST_F(AccountQuery, ABrokenDataLineLeavesThePricesThatHeSawLast)
{
    ASSERT_TRUE(Await([] { return LmHearsReports(kService); })); // else the list is asked anew once they come
    auto& view = Show<CAccountQueryView>(13);
    // Gives 0 while the stock is not listed, which no real price equals, so the waits below simply
    // go on.
    const auto getLast = [&] {
        const int row = FindRow(view, "2317.TW");
        return row < 0 ? 0 : GetLastPrice(*view.GetRowOrder(row));
    };
    const auto getNewest = [this] { return COrderUtil::GetPrice(GetKey("2317.TW"), field::Price); };
    const double answered = getNewest();
    ASSERT_TRUE(Await([&] { return getLast() == answered; }));
    // Moves the clock on a minute at a time until the market has another price than the one the
    // list was answered with. Only then can the last check tell a price that came over the line
    // from the one in the answer.
    for (int minute = 1; getNewest() == answered; ++minute) {
        house::SetClock({kNow.date, kNow.millisecond + minute * 60'000}, 0);
        ASSERT_TRUE(Await(house::HasToldAll));
    }
    const double seen = getNewest();
    ASSERT_TRUE(Await([&] { return getLast() == seen; }));
    GetMarket().BreakLine(600'000);
    ASSERT_TRUE(Await([] { return !CMarket::Get().IsAlive(); }));
    input::Settle();
    // While the line is down the market has no price to give. The row must keep the last one it
    // was told, and neither lose it nor fall back to that of the first answer.
    EXPECT_EQ(getLast(), seen);
}

// Who sells what has been sold already is short.
TEST_F(AccountQuery, WhatIsFilledWhileNoReportsComeIsListedAllTheSame)
{
    // One order on each side, so that a move of the market either way can fill one of them.
    for (const Lm_BS side : {Lm_BS::Buy, Lm_BS::Sell}) { // wherever the market goes
        COrder order = MakeOrder("2317.TW", side, 1000);
        ASSERT_EQ(Send(order).trouble, "");
    }
    // The reports break only after both orders are accepted. A fill from here on is not announced,
    // and the list can learn of it only by asking again.
    GetBrokerage().BreakReports(600'000);
    ASSERT_TRUE(Await([] { return LmMissesReports(kService); }));
    auto& fills = Show<CModeViewQueryMatch>(20);
    // Neither order may be filled yet. A row that was there from the start would make the wait at
    // the end succeed without a new question.
    ASSERT_LT(FindRow(fills, "2317.TW"), 0);
    // The jump to 13:00 lets prices move on, so that one of the two resting orders is met.
    house::SetClock({kNow.date, 13 * 60 * 60'000}, 0);
    EXPECT_TRUE(Await([&] { return FindRow(fills, "2317.TW") >= 0; }));
}

// His order form may stand at another one.
TEST_F(AccountQuery, ANewPasswordLeavesTheAccountThatHeHasChosen)
{
    LogIn("second");
    DealMgr()->UpdateAccount(kService);
    const std::vector<AccInfo> accounts = DealMgr()->GetAccounts(AccountKind::Securities);
    // With a single account the choice could not go wrong, so the login must bring at least two.
    ASSERT_GE(accounts.size(), 2U);
    auto& view = Show<CAccountQueryView>(13);
    // Each account is chosen once. Whichever of them a renewed login would fall back to, another
    // turn of the loop has chosen a different one and would show it.
    for (const AccInfo& chosen : accounts) {
        ASSERT_TRUE(view.SelectAccount(chosen.tradeID));
        RenewLogin();
        // Exactly one account may be selected: going back to several at once would lose his choice
        // just as well as another single one.
        ASSERT_EQ(view.GetSelectedAccounts().size(), 1U);
        EXPECT_EQ(view.GetSelectedAccounts()[0].tradeID, chosen.tradeID);
    }
}

// It was left out of them: no account was said to be there.
TEST_F(AccountQuery, AnAccountForAllMarketsHasItsListOfEach)
{
    AccInfo account = GetAccount(AccountKind::Securities);
    account.kind = AccountKind::Any;
    ITSObject& object = *DealMgr()->GetTSObject();
    // The account with the kind Any takes the place of all others, so no account of the plain kind
    // is left that could bring the row.
    object.ResetAccounts();
    object.AddAccount(account);
    auto& view = Show<CAccountQueryView>(13);
    EXPECT_TRUE(Await([&] { return FindRow(view, "2317.TW") >= 0; }));
}

TEST_F(AccountQuery, AnOrderForAContractThatHasEndedKeepsItsName)
{
    COrder order = MakeOrder(GetKey("FITXN*1.TF").GetReadID(), Lm_BS::Buy, 1);
    ASSERT_EQ(Send(order).trouble, "");
    // Taken while the contract is still listed, as the measure for the name after its removal.
    const CString name = QueryOrder(order).ProdName;
    EXPECT_NE(name, "");
    const CString code = RvGetTradeID(order.ProdID);
    // Each entry with the same trade code is removed. If one stayed, the name could still be
    // looked up there, and the test would not show that the order keeps its own.
    for (const auto& listed : CMarket::Get().GetAllFacts(kExchTF)) // under several names
        if (listed->tradeID == code) CMarket::Get().OnSymbolRemoved(listed->id);
    EXPECT_EQ(QueryOrder(order).ProdName, name);
}

TEST_F(AccountQuery, WindowsOfQuotasAndPositionsPutTheirOrdersIntoForms)
{
    Trade("2454.TW", Lm_BS::Buy, 2000);
    Trade("2412.TW", Lm_BS::Sell, 1000, Lm_OT::SellFirst);
    // A purchase at the upper limit accepts whatever price is asked, so these 50 shares are as
    // good as sure to be filled. They go out by Send and not by Trade, since the order has to be
    // marked as an odd lot before.
    COrder odd = MakeOrder("2002.TW", Lm_BS::Buy, 50, COrderUtil::GetPrice(GetKey("2002.TW"), field::LimitUp));
    odd.TT = Lm_TT::OddLot;
    ASSERT_EQ(Send(odd).trouble, "");
    Frame().ExecuteCommand(cmd::StockPositions);
    auto& positions = dynamic_cast<CBruxSPStockDlg&>(*CTradeWindows::Get().Find(TradeWindow::StockPositions));
    CRevUvezudAzev& list = positions.GetList().GetReport();
    ASSERT_TRUE(Await([&] { return FindCode(list, "2454") >= 0; }));
    // A click on the name in column 1. The order is read from the trade bar of this window and not
    // from that of the main frame, which has a form of its own.
    const auto click = [&](const CString& code) {
        list.EnsureVisible(FindCode(list, code));
        input::Click(list, list.GetCell(FindCode(list, code), 1).rect.CenterPoint());
        return positions.GetTradeBar().GetActiveTradeDlg()->GetOrder();
    };
    const COrder closing = click("2454");
    EXPECT_EQ(std::tuple(closing.ProdID, closing.BS, closing.Vol), std::tuple("2454.TW", Lm_BS::Sell, 2000));
    // After the click the keyboard is at the volume, so the digit replaces the 2 lots in it: 1 lot
    // is 1000 shares. Typed anywhere else, it would leave the volume at 2000.
    input::Type("1"); // of them
    EXPECT_EQ(positions.GetTradeBar().GetActiveTradeDlg()->GetOrder().Vol, 1000);
    COrder rest;
    // Clicked again until the volume is right, because the fill of the odd lot was not waited for
    // above. The row is then closed as what it is, 50 shares as an odd lot and not as a regular
    // order.
    EXPECT_TRUE(Await([&] { return (rest = click("2002")).Vol == 50; })); // once the list has what was filled last
    EXPECT_EQ(std::tuple(rest.BS, rest.TT), std::tuple(Lm_BS::Sell, Lm_TT::OddLot));
    input::SavePicture(positions, "accounts-positions");
    EXPECT_EQ(click("7501").ProdID, "7501.TW"); // an emerging stock
    // Column 2 names the kind of holding. What was sold first is closed by buying, so the click on
    // this row gives the opposite side of the other rows.
    EXPECT_EQ(list.GetCellText(FindCode(list, "2412"), 2), CString(text::SellFirstOrder));
    EXPECT_EQ(click("2412").BS, Lm_BS::Buy);
    click("2603");          // sold short some days ago
    input::PressKey(VK_F1); // elsewhere it buys in cash
    const COrder covering = positions.GetTradeBar().GetActiveTradeDlg()->GetOrder();
    // The key must repay the short sale with the credit of the row. A purchase in cash would leave
    // the debt standing and add shares beside it.
    EXPECT_EQ(std::tuple(covering.ProdID, covering.BS, covering.OT), std::tuple("2603.TW", Lm_BS::Buy, Lm_OT::Short));
    for (const CString code : {"1101", "1102"}) { // beside the fields, and over rows of which none is marked
        // Puts the focus on a button for the first code and on the list for the second. In both
        // places digits have no use of their own, so they must go to the form as the code of a
        // stock.
        code == "1101" ? FindVisible<CButton>(positions)->SetFocus() : input::Click(list, {5, 5});
        input::Type(code);
        EXPECT_EQ(positions.GetTradeBar().GetActiveTradeDlg()->GetOrder().ProdID, code + ".TW");
    }
    positions.ShowWindow(false);

    Frame().ExecuteCommand(cmd::QuotaQuery);
    auto& quotas = dynamic_cast<CBruxQuotaTradeDlg&>(*CTradeWindows::Get().Find(TradeWindow::Quotas));
    CRevUvezudAzev& terms = quotas.GetList().GetReport();
    ASSERT_TRUE(Await([&] { return FindCode(terms, "2330") >= 0; }));
    input::SavePicture(quotas, "accounts-quotas");
    constexpr int kBuyOnMargin = 7;
    // In this list the column decides about side and credit: a click in the one for buying on
    // margin brings exactly such an order into the window for small orders.
    input::Click(terms, terms.GetCell(FindCode(terms, "2330"), kBuyOnMargin).rect.CenterPoint());
    // A cast of the pointer, so that a window that was not opened gives null and the next line
    // ends the test instead of a crash.
    auto* const orders = dynamic_cast<CMiniTradeDlg*>(CTradeWindows::Get().Find(TradeWindow::MiniOrder));
    ASSERT_TRUE(orders);
    EXPECT_TRUE(orders->IsPinned()); // or the pinned list would hide it
    const COrder order = orders->GetForms().GetForm()->GetOrder();
    EXPECT_EQ(std::tuple(order.ProdID, order.BS, order.OT), std::tuple("2330.TW", Lm_BS::Buy, Lm_OT::Margin));
}

// The keyboard is at the number that he closes, as from any other list.
TEST_F(AccountQuery, EnterClosesAPositionThatStandsInTheFormByItsButtonOrItsKey)
{
    OrderUnasked();
    Frame().ExecuteCommand(cmd::StockPositions);
    auto& positions = dynamic_cast<CBruxSPStockDlg&>(*CTradeWindows::Get().Find(TradeWindow::StockPositions));
    CRevUvezudAzev& list = positions.GetList().GetReport();
    // The close column fills in the closing order at once. The name only marks the row, and the
    // fifth function key, F5, then sells it.
    constexpr int kName = 1, kClose = 9, kSell = VK_F1 + 4;
    for (const auto& [code, column] : {std::pair("2303", kClose), {"2317", kName}}) {
        ASSERT_TRUE(Await([&] { return FindCode(list, code) >= 0; }));
        // Leaves a volume half typed in the trade bar of the main frame before going over to the
        // window of positions. If the keyboard stayed with that bar, the Enter below would go to
        // the wrong form.
        LeadToTradeBar(*CFrameTrading::Of(Frame())->GetVisibleTradeBar(), CMiniTradeBase::Volume);
        input::Type("15"); // and changes his mind
        positions.SetForegroundWindow();
        input::Settle();
        list.EnsureVisible(FindCode(list, code));
        input::Click(list, list.GetCell(FindCode(list, code), column).rect.CenterPoint());
        if (column == kName) input::PressKey(kSell);
        CMiniTradeBase& form = *positions.GetTradeBar().GetActiveTradeDlg();
        // The price may come after the click. Enter waits for it, so that an order that is not
        // sent cannot be put down to a form that was still incomplete.
        ASSERT_TRUE(Await([&form] { return form.GetOrder().Price != 0; }));
        const std::size_t before = QueryOrders(AccountKind::Securities).size();
        input::PressKey(VK_RETURN);
        AwaitAnswers();
        // Exactly one more: none would mean that the keyboard was not in the form, two that one
        // key was taken twice. The form's own trouble is printed with the failure.
        EXPECT_EQ(QueryOrders(AccountKind::Securities).size(), before + 1) << code << form.GetTrouble();
    }
}

TEST_F(AccountQuery, APositionThatMayBeClosedAlreadyComesIntoNoForm)
{
    OrderUnasked();
    Trade("2412.TW", Lm_BS::Sell, 1000, Lm_OT::SellFirst);
    Frame().ExecuteCommand(cmd::StockPositions);
    auto& positions = dynamic_cast<CBruxSPStockDlg&>(*CTradeWindows::Get().Find(TradeWindow::StockPositions));
    CRevUvezudAzev& list = positions.GetList().GetReport();
    const CMiniTradeBase& form = *positions.GetTradeBar().GetActiveTradeDlg();
    ASSERT_TRUE(Await([&] { return FindCode(list, "2412") >= 0; }));
    constexpr int kName = 1, kClose = 9;
    const auto click = [&](int column) {
        list.EnsureVisible(FindCode(list, "2412"));
        input::Click(list, list.GetCell(FindCode(list, "2412"), column).rect.CenterPoint());
        return form.GetOrder().ProdID;
    };
    ASSERT_TRUE(Await([&] { return click(kClose) == "2412.TW" && form.GetOrder().Price != 0; }));
    // From here answers to questions are held back. The closing order can go out, but the list
    // does not hear what has become of the position and still shows its row.
    CSlowAnswers lists(CSlowAnswers::To::Questions);
    input::PressKey(VK_RETURN);
    AwaitAnswers();
    // Neither the name nor the close button may fill the form while the order may have closed the
    // position already. A second purchase would otherwise go out for something that is no longer
    // owed.
    for (const int column : {kName, kClose})
        EXPECT_EQ(click(column), "") << column;
    // With the answers let through the list learns that the position is closed, and its row goes.
    lists.Release();
    EXPECT_TRUE(Await([&] { return FindCode(list, "2412") < 0; }));
}

// He would buy what he has never wanted.
TEST_F(AccountQuery, AFormBuysNothingBackThatHasBeenBoughtBackElsewhere)
{
    OrderUnasked();
    Trade("2412.TW", Lm_BS::Sell, 1000, Lm_OT::SellFirst);
    Frame().ExecuteCommand(cmd::StockPositions);
    auto& positions = dynamic_cast<CBruxSPStockDlg&>(*CTradeWindows::Get().Find(TradeWindow::StockPositions));
    CRevUvezudAzev& list = positions.GetList().GetReport();
    CMiniTradeBase& form = *positions.GetTradeBar().GetActiveTradeDlg();
    ASSERT_TRUE(Await([&] { return FindCode(list, "2412") >= 0; }));
    constexpr int kClose = 9;
    // True only when both the stock and its price are in the form, so Await repeats the click
    // until the order is ready to be sent.
    const auto click = [&] {
        list.EnsureVisible(FindCode(list, "2412"));
        input::Click(list, list.GetCell(FindCode(list, "2412"), kClose).rect.CenterPoint());
        return form.GetOrder().ProdID == "2412.TW" && form.GetOrder().Price != 0;
    };
    // Tells how many orders one Enter has added: 0 when the form held it back, 1 when it went out.
    // The answers are awaited before the second count.
    const auto press = [&] {
        const std::size_t before = QueryOrders(AccountKind::Securities).size();
        input::PressKey(VK_RETURN);
        AwaitAnswers();
        return QueryOrders(AccountKind::Securities).size() - before;
    };
    ASSERT_TRUE(Await(click));
    // Closes the position by another way while the form still has the order to buy it back. The
    // form looks complete, and only a fresh look at the holding shows that nothing is owed.
    Trade("2412.TW", Lm_BS::Buy, 1000);
    CString told;
    // The message opens while the key is being handled, and the press does not return before it is
    // answered. So the answer has to come from a step that runs meanwhile.
    input::During({[&told] { told = input::AnswerBox(DialogResult::Ok); }}, [&press] { EXPECT_EQ(press(), 0U); });
    EXPECT_TRUE(told.ends_with(CString(text::CheckHeldHasChanged))) << told;
    // Sells the same amount first again. The check must go by what is held now: having refused
    // once, the form may not go on refusing.
    Trade("2412.TW", Lm_BS::Sell, 1000, Lm_OT::SellFirst);
    form.Empty();
    ASSERT_TRUE(Await([&] { return FindCode(list, "2412") >= 0 && click(); }));
    EXPECT_EQ(press(), 1U) << form.GetTrouble();
    for (int field = 0; field < 2; ++field) // from the code to the volume
        input::PressKey(VK_RETURN);
    // After the first order two presses lead through the fields and the third sends. An order from
    // this very form is no change from elsewhere, so the second one is not stopped.
    EXPECT_EQ(press(), 1U) << "his own order behind that one: " << form.GetTrouble();
}

// Nobody tells of an order then: the lists are asked for again and again.
TEST_F(AccountQuery, WhileNoReportsComeAFormBuysBackWhatIsStillSold)
{
    OrderUnasked();
    for (const CString symbol : {"2412.TW", "2454.TW"})
        Trade(symbol, Lm_BS::Sell, 1000, Lm_OT::SellFirst);
    GetBrokerage().BreakReports(600'000);
    ASSERT_TRUE(Await([] { return LmMissesReports(kService); }));
    // Sends a purchase straight to the house, past the forms and lists of the program, as if he
    // traded from another place. At the upper limit it should find a seller. With no reports
    // coming, the program is not told of it.
    const auto sendElsewhere = [this](const CString& code) {
        const AccInfo account = GetAccount(AccountKind::Securities);
        ITSObject& object = *DealMgr()->GetTSObject();
        const RequestPtr request = LmpRequest_Order(object,
                                                    LMP_ACCOUNT_INFO(account),
                                                    LmOrderAction::New,
                                                    {{.TT = Lm_TT::Regular,
                                                      .code = code,
                                                      .BS = Lm_BS::Buy,
                                                      .PT = Lm_PT::LimitUp,
                                                      .lot = 1000,
                                                      .volume = 1000}});
        if (const auto certificate = object.GetCAInfo(account.kind, account.tradeID)) request->Sign(*certificate);
        EXPECT_EQ(LmpResult_Order(request->CallAndWait(60'000), 1)[0].outcome, LmOrderAnswer::Outcome::Accepted);
    };
    // In the first case another stock is bought, so the one in the form is still owed and its
    // order goes out. In the second the same stock is bought back, and nothing may be sent.
    const struct {
        CString symbol, boughtElsewhere;
        std::size_t sent;
    } kCases[] = {{"2412.TW", "2317", 1}, {"2454.TW", "2454", 0}};
    for (const auto& [symbol, boughtElsewhere, sent] : kCases) {
        SCOPED_TRACE(symbol);
        auto& holdings = Show<CAccountQueryView>(13);
        const CMiniTradeBase& form = *Trading().GetVisibleTradeBar()->GetActiveTradeDlg();
        ASSERT_TRUE(Await([&] {
            // A position sold first is shown as a negative count, "-1" for 1000 shares.
            return FindRow(holdings, symbol) >= 0 &&
                   ClickNumber(holdings, symbol, text::HoldingClosable, "-1").ProdID == symbol;
        }));
        ASSERT_TRUE(Await([&form] { return form.GetOrder().Price != 0; }));
        // The list of holdings gives way to a page without orders, so it is not this list that
        // keeps asking. The form stays as it was filled.
        Show<CFutOptPrivilegeQueryView>(19); // which asks for no orders
        sendElsewhere(boughtElsewhere);
        // Taken after the purchase was accepted. The wait below ends only with a question asked
        // later than this, since an earlier one could not know of the purchase.
        const std::int64_t then = GetTickCount();
        const CTradeCenter& center = DealMgr()->GetTradeCenter();
        ASSERT_TRUE(Await([&] { return center.GetAskedAt(GetAccount(AccountKind::Securities)) > then; }));
        const std::size_t before = QueryOrders(AccountKind::Securities).size();
        CString told;
        // Answers a message only if one is open, because the first case must come through without
        // any. What it said stays in told, which is empty otherwise.
        const auto read = [&told] {
            if (!GetOpenDialogs().empty()) told = input::AnswerBox(DialogResult::Ok);
        };
        input::During({read}, [] { input::PressKey(VK_RETURN); });
        EXPECT_EQ(QueryOrders(AccountKind::Securities).size() - before, sent) << form.GetTrouble();
        // Holds both ways: the message comes when nothing was sent, and there is none when the
        // order went out.
        EXPECT_EQ(told.ends_with(CString(text::CheckHeldHasChanged)), sent == 0) << told;
    }
}

// A resting order may be filled at any moment, and he goes down the list by what he has seen.
TEST_F(AccountQuery, BehindAFillHisClickClosesThePositionThatHeAimedAt)
{
    const struct {
        int layout; // 0: the window of positions
        TextId title;
        CString going, aimedAt, coming;
        int volume;
    } kLists[] = {{13, text::HoldingClosable, "1101.TW", "2317.TW", "1102.TW", 1000},
                  {4, text::PositionOpen, "FIMTXN*1.TF", "FITXN*1.TF", "FIMTXN*2.TF", 1},
                  {0, text::AccountStockName, "1101.TW", "2317.TW", "2002.TW", 1000}};
    Trade("FITXN*1.TF", Lm_BS::Buy, 1);
    Frame().ExecuteCommand(cmd::StockPositions);
    auto& window = dynamic_cast<CBruxSPStockDlg&>(*CTradeWindows::Get().Find(TradeWindow::StockPositions));
    for (const auto& [layout, title, going, aimedAt, coming, volume] : kLists) {
        SCOPED_TRACE(layout);
        // The window of positions is shown only for its own case, so that it does not lie over the
        // pages of the other two.
        window.ShowWindow(layout == 0);
        auto& view =
            layout == 0 ? static_cast<CViewStrategyTitleReport&>(window.GetList()) : Show<CAccountQueryView>(layout);
        const CTradeBar& bar = layout == 0 ? window.GetTradeBar() : *Trading().GetVisibleTradeBar();
        CRevUvezudAzev& list = view.GetReport();
        // In the window a row is known by the code in its first column, so "2317.TW" is looked for
        // as "2317". The pages go by the key of the row's order.
        const auto find = [&](const CString& symbol) {
            return layout == 0 ? FindCode(list, Split(symbol, ".")[0])
                               : FindRow(dynamic_cast<CQueryView&>(view), symbol);
        };
        // A row that has gone may still have its record, marked as removed, to keep the place. So
        // finding it is not enough to call the position held.
        const auto isHeld = [&](const CString& symbol) {
            const CXTPReportRecord* const record = list.GetRowRecord(find(symbol));
            return record && !record->IsRemoved();
        };
        Trade(going, Lm_BS::Buy, volume);
        ASSERT_TRUE(Await([&] { return isHeld(going); }));
        const auto column = std::ranges::find(list.GetColumns().GetAll(), CString(title), &CXTPReportColumn::caption);
        const auto getPlace = [&](const CString& symbol) {
            const CRect cell = list.GetCell(find(symbol), (*column)->itemIndex).rect;
            return CPoint{cell.right - 8, cell.CenterPoint().y};
        };
        // Both points are taken once, before anything comes or goes, and are not worked out again.
        // The later clicks show whether the rows have stayed under them.
        const CPoint at = getPlace(aimedAt), above = getPlace(going);
        SetCursorPos(list.ClientToScreen(at));
        const auto click = [&](CPoint place) {
            // The form is emptied before each click, so what stands in it afterwards comes from
            // this click and is not left over from the one before.
            bar.GetActiveTradeDlg()->Empty();
            input::Click(list, place);
            return bar.GetActiveTradeDlg()->GetOrder().ProdID;
        };
        const CString wanted = click(at);
        ASSERT_TRUE(GetKey(aimedAt).IsMyID(wanted));
        Trade(going, Lm_BS::Sell, volume);
        ASSERT_TRUE(Await([&] { return !isHeld(going); }));
        // The place of the closed position takes the click and gives nothing. Had the rows closed
        // up, the position below it would now be in the form.
        EXPECT_EQ(click(above), "") << "it has gone";
        EXPECT_EQ(click(at), wanted) << "one has gone";
        Trade(coming, Lm_BS::Buy, volume);
        ASSERT_TRUE(Await([&] { return isHeld(coming); }));
        EXPECT_EQ(click(at), wanted) << "one has come";
        input::SavePicture(*list.GetTopLevel(), Format("accounts-aimed-%d", layout));

        // Away from the list, at the corner of the screen. Only now may the gap close and the new
        // row go to its sorted place above the one he aimed at.
        SetCursorPos({});
        EXPECT_TRUE(Await([&] { return find(going) < 0 && find(coming) < find(aimedAt); }));
    }
}

// Of one all rests already. What he has begun himself stays until he turns to another row.
TEST_F(AccountQuery, TheFormHasThePositionThatHeMarksOrNone)
{
    Frame().ExecuteCommand(cmd::StockPositions);
    auto& positions = dynamic_cast<CBruxSPStockDlg&>(*CTradeWindows::Get().Find(TradeWindow::StockPositions));
    CRevUvezudAzev& list = positions.GetList().GetReport();
    const auto click = [&list](const CString& code) {
        list.EnsureVisible(FindCode(list, code));
        input::Click(list, list.GetCell(FindCode(list, code), 1).rect.CenterPoint());
    };
    const auto getOrder = [&positions] { return positions.GetTradeBar().GetActiveTradeDlg()->GetOrder(); };
    ASSERT_TRUE(Await([&] { return FindCode(list, "2330") >= 0; }));
    click("2330");
    COrder all = getOrder();
    // A sale of all the shares, at a price meant to rest. Nothing is left to close then, and the
    // wait that follows lasts until the marked row has no order to offer.
    all.Price = GetRestingPrice(all.ProdID, Lm_BS::Sell);
    ASSERT_EQ(Send(all).trouble, "");
    ASSERT_TRUE(Await([&] { return !positions.GetList().GetRowOrder(); }));

    click("2303");
    EXPECT_EQ(getOrder().ProdID, "2303.TW");
    positions.GetTradeBar().GetActiveTradeDlg()->SetCredit(Lm_OT::Margin); // for his next order too
    click("2330");
    // The click on a row without an order takes the stock out of the form but leaves the credit
    // that he had set, which is meant for the next order as well.
    EXPECT_EQ(std::pair(getOrder().ProdID, getOrder().OT), std::pair(CString(), Lm_OT::Margin));
    input::PressKey(VK_HOME);
    for (int row = 0; row < list.GetRowCount(); ++row) {
        // The keyboard marks rows as a click does. For a row that has nothing to close, value_or
        // gives an empty order, and the form must be empty too; the order of the row before may
        // not stay behind.
        EXPECT_EQ(getOrder().ProdID, positions.GetList().GetRowOrder().value_or(COrder()).ProdID) << row;
        input::PressKey(VK_DOWN);
    }
    click("2303"); // back from emerging stocks
    positions.GetTradeBar().GetActiveTradeDlg()->SetSide(Lm_BS::Buy);
    positions.ShowWindow(false);
    positions.ShowWindow(true);
    // The side that he switched to is gone once the window has been closed and opened: the form
    // goes by the marked row again, or is empty without one.
    EXPECT_EQ(getOrder().BS, positions.GetList().GetRowOrder().value_or(COrder()).BS);
    ASSERT_TRUE(Await([&] { return FindCode(list, "2303") >= 0; }));
    click("2303");
    {
        const input::Hurry hurry;
        Trade("1101.TW", Lm_BS::Buy, 1000);
        ASSERT_TRUE(Await([&] { return FindCode(list, "1101") >= 0; }));
        // The new row of 1101 has just come in above and moved the others. This click hits a place
        // where another position stood a moment ago, so it is not clear which was meant and the
        // form takes neither.
        click("2317");
        EXPECT_EQ(getOrder().ProdID, "") << "another one had stood there";
    }
    click("2303");
    CWnd& stocks = *positions.GetList().GetDlgItem(CNamedStocksView::kStocks.value);
    stocks.SetFocus();
    stocks.SetWindowText("2330");
    input::PressKey(VK_RETURN);
    // The filter takes the row of 2303 out of the list. Its order must leave the form as well, as
    // nothing on the screen would show any more what is being closed.
    EXPECT_EQ(getOrder().ProdID, "") << "no row is marked";
    stocks.SetWindowText({});
    input::PressKey(VK_RETURN);
    ASSERT_TRUE(Await([&] { return FindCode(list, "2303") >= 0; }));
    click("2330");
    input::Type("1101");
    positions.GetList().Reload();
    ASSERT_TRUE(Await([&] { return !positions.GetList().IsQuerying(); }));
    // This code was typed and does not come from a row. A reload that brings the same rows again
    // is no turn to another one, so it must leave the code alone.
    EXPECT_EQ(getOrder().ProdID, "1101.TW");
}

// Its function keys close the row that has the focus.
TEST_F(AccountQuery, TheFocusStaysWithItsPositionWhateverComesAndGoes)
{
    Trade("2454.TW", Lm_BS::Buy, 1000);
    Frame().ExecuteCommand(cmd::StockPositions);
    CNamedStocksView& view =
        dynamic_cast<CBruxSPStockDlg&>(*CTradeWindows::Get().Find(TradeWindow::StockPositions)).GetList();
    CRevUvezudAzev& list = view.GetReport();
    const auto find = [&list](const CString& code) { return FindCode(list, code); };
    ASSERT_TRUE(Await([&] { return find("2454") >= 0; }));
    // Sorted by the code, so that 2002 will come in above 2454 and move its row. The later
    // assertion on their order makes sure that this has happened.
    list.SetSortOrder(0, 1);
    list.SetFocusedRow(find("2454"));
    ASSERT_LT(find("2002"), 0);
    Trade("2002.TW", Lm_BS::Buy, 1000);
    ASSERT_TRUE(Await([&] { return find("2002") >= 0; }));
    ASSERT_LT(find("2002"), find("2454"));
    // The row has moved down by one. A focus kept as a row number would now be on its neighbour,
    // and a function key would close the wrong position.
    EXPECT_EQ(view.GetRowOrder().value_or(COrder()).ProdID, "2454.TW");
    Trade("2454.TW", Lm_BS::Sell, 1000);
    ASSERT_TRUE(Await([&] { return find("2454") < 0; }));
    // With its position gone the focus goes to no other row. Were it to move on, the next key
    // would close something that he never marked.
    EXPECT_FALSE(view.GetRowOrder());
}

TEST_F(AccountQuery, AWindowAsksAboutTheListThatItNamesWhateverBecomesOfTheOthers)
{
    CKYSymbolListMgr& lists = *GetStockMgr()->GetSymbolListMgr();
    // Stores the lists and then tells the program of it, as windows take over the new ones on that
    // event. Settle lets them do so before the test goes on.
    const auto announce = [&](const std::vector<CKYSymbolList>& now) {
        EXPECT_TRUE(lists.SetSymbolLists(now));
        KYSCall(ProgramEvent::SymbolListCountChanged);
        input::Settle();
    };
    const std::vector<CKYSymbolList> before = lists.GetSymbolLists();
    // Each list has one stock of its own, so the code in the only row tells which list was asked
    // about.
    const CKYSymbolList steel{{"S", "钢铁"}, {"2002.TW"}}, chips{{"C", "晶片"}, {"2330.TW"}};
    announce({steel, chips});
    Frame().ExecuteCommand(cmd::QuotaQuery);
    CNamedStocksView& view =
        dynamic_cast<CBruxQuotaTradeDlg&>(*CTradeWindows::Get().Find(TradeWindow::Quotas)).GetList();
    auto& box = dynamic_cast<CComboBox&>(*view.GetDlgItem(CNamedStocksView::kLists.value));
    // Joins the name in the box with the code in the row, since the two could part: the box might
    // name one list while the rows are those of another.
    const auto getShown = [&] {
        EXPECT_TRUE(Await([&] { return !view.IsQuerying() && view.GetReport().GetRowCount() == 1; }));
        return box.GetLBText(box.GetCurSel()) + " " + view.GetReport().GetCellText(0, 0);
    };
    ASSERT_TRUE(Await([&] { return view.GetReport().GetRowCount() > 1; }));
    box.SetFocus();
    input::PressKey(VK_END); // behind those that everybody has
    EXPECT_EQ(getShown(), "晶片 2330");
    // The same two lists in the other order. A window that remembered the place in the box would
    // now ask for steel, while one that remembers the list stays with the chips.
    announce({chips, steel});
    input::Click(*view.GetDlgItem(CNamedStocksView::kQuery.value), {5, 5});
    EXPECT_EQ(getShown(), "晶片 2330");
    // The new list beside the chips has only a stock of Hong Kong, for which this window has
    // nothing to ask. It must empty the rows, say so in its status and leave no query open.
    announce({chips, {{"H", "香港"}, {"00005.HK"}}});
    box.SetFocus();
    input::PressKey(VK_DOWN);
    EXPECT_EQ(view.GetReport().GetRowCount(), 0);
    EXPECT_EQ(view.GetDlgItem(CNamedStocksView::kStatus.value)->GetWindowText(), CString(text::ListHasNoStocks));
    EXPECT_FALSE(view.IsQuerying());
    input::PressKey(VK_UP);
    EXPECT_EQ(getShown(), "晶片 2330");
    // Now the chosen list itself is gone. The box falls back to its first entry, and the rows have
    // to follow: more than one, where the chips had a single one.
    announce({steel});
    EXPECT_EQ(box.GetCurSel(), 0);
    EXPECT_TRUE(Await([&] { return view.GetReport().GetRowCount() > 1; })) << "the rows are those of the list";
    announce(before);
}
} // namespace
