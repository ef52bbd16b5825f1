// The trade screen's views about accounts.
#include "trade/views/TradeScreen.h"
#include "KYSProxy/KYSProxy.h"
#include "LmProxy2/Session.h"
#include "RvProxy/Market.h"
#include "base/UserFolders.h"
#include "core/File.h"
#include "core/WaitingFiles.h"
#include "core/testing/FullDisk.h"
#include "exchange/HouseFeed.h"
#include "frame/MainFrame.h"
#include "frame/Workspaces.h"
#include "kyReport/Items.h"
#include "kyTrade/OrderFields.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/TradeCenter.h"
#include "kyTrade/TradeKeys.h"
#include "pages/Doc.h"
#include "program/FrameMgr.h"
#include "program/StoreNotice.h"
#include "resources/dialogs/Deal.h"
#include "resources/texts/Accounts.h"
#include "resources/texts/Controls.h"
#include "resources/texts/Deal.h"
#include "resources/texts/OrderEntry.h"
#include "resources/texts/OrderForms.h"
#include "resources/texts/QuickTrade.h"
#include "testing/Steps.h"
#include "trade/accounts/PageView.h"
#include "trade/accounts/Position.h"
#include "trade/accounts/RecordView.h"
#include "trade/book/TradeWindows.h"
#include "trade/buckets/BucketFloatDlg.h"
#include "trade/frame/FrameTrading.h"
#include "trade/testing/FindVisible.h"
#include "trade/testing/SlowAnswers.h"
#include "trade/testing/TestTrader.h"
#include "trade/views/QueryView.h"
#include "ui/Edits.h"
#include "ui/Pointer.h"
#include "ui/Popup.h"
#include "ui/Topmost.h"

namespace
{
// Drives the trade screen of a frame from outside, with keys, clicks and links, against a test
// house whose clock and answers the tests control. A test makes trades, opens a list by group,
// place and inner tab, and then compares what the list, the order form or the stored layout shows.
// Answers and fills arrive later than the calls that cause them, so results are polled with Await,
// and CSlowAnswers holds answers back where the state in between matters. Rows are replaced by
// each answer, so positions are looked up again by product and credit type instead of being
// remembered by number.
class TradeScreen : public testing::Test, public CTestTrader
{
protected:
    TradeScreen()
    {
        // Clicks and keys go to what is on the screen, so the window needs a set size and the
        // foreground before a test begins. A test that needs other widths sets them itself.
        GetFrame().SetWindowPlacement({.normal = {0, 0, 1280, 560}});
        GetFrame().SetForegroundWindow();
        input::Settle();
    }

    CFrameTrading& Trading() { return *CFrameTrading::Of(GetFrame()); }
    // Takes the first visible tab strip of the active workspace and gives its active view, or null
    // if no strip is visible. The cast to a reference throws if the active workspace holds
    // something other than a trade screen.
    CViewBase* GetView()
    {
        auto& screen = dynamic_cast<CTradeContentWnd&>(*GetOwnerFrame(GetFrame())->GetWorkspaces().GetActiveContent());
        for (CWnd* const window : screen.GetViews().GetChildren()) {
            auto* const tabs = dynamic_cast<CViewTabs*>(window);
            if (!tabs || !tabs->IsWindowVisible()) continue;
            auto* const container = dynamic_cast<CViewTabContainer*>(tabs->GetActiveView());
            // A container is only a frame around tabs of its own, so the view that the user sees
            // is one level further down.
            return container ? container->GetTabs().GetActiveView() : tabs->GetActiveView();
        }
        return nullptr;
    }
    // An inner tab of -1 stands for a place without inner tabs. The view is returned only after
    // its question has ended, so that callers read the rows of an answer. If the place shows a
    // view of another class, the cast throws and the test ends there.
    template <class View>
    View& Open(int group, int view, int inner = -1)
    {
        EXPECT_TRUE(Trading().SelectTradeView(group, view, inner));
        auto& opened = dynamic_cast<View&>(*GetView());
        EXPECT_TRUE(Await([&] { return !opened.IsQuerying(); }));
        return opened;
    }

    // Adds up the texts of the cells and not the values behind them, so two lists are compared by
    // what the user reads. Inner rows count as far as they are among the list's rows.
    double SumColumn(int view, int inner, TextId title)
    {
        CRevUvezudAzev& list = Open<CViewStrategyTitleReport>(0, view, inner).GetReport();
        const auto& columns = list.GetColumns().GetAll();
        // The title has to be one of the list's captions. The cells are then read by the column's
        // item index, which need not be its place on the screen.
        const int item = (*std::ranges::find(columns, CString(title), &CXTPReportColumn::caption))->itemIndex;
        double sum = 0;
        // Thousands separators would end the number too early: "1,234" has to become 1234 before
        // it is converted.
        for (int row = 0; row < list.GetRowCount(); ++row)
            sum += ToDouble(Replace(list.GetCellText(row, item), ",", ""));
        return sum;
    }

    // What it costs and brings in is the house's to say; the rest follows.
    COrder Trade(const CString& symbol, Lm_BS side, int volume, Lm_OT credit = Lm_OT::Cash)
    {
        // The price is one that fits the side, so that the order is filled at once instead of
        // resting. The copy that was sent knows nothing of its fill, which is why the order is
        // queried again for the return value: callers need its average price and its account.
        COrder order = MakeOrder(symbol, side, volume, COrderUtil::GetFitPrice(GetKey(symbol), side));
        order.OT = credit;
        // Less than one unit is traded as an odd lot. With a unit of 1000 shares, an order for 200
        // gets the other type and one for 1000 keeps its own.
        if (volume < order.GetVolUnit()) order.TT = Lm_TT::OddLot;
        EXPECT_EQ(Send(order).trouble, "");
        EXPECT_TRUE(Await([&] { return QueryOrder(order).MatchVol == volume; })) << symbol;
        return QueryOrder(order);
    }
    // Its number ends with the next answer, as the row does.
    int FindRow(CQueryView& view, const COrder& fill)
    {
        // Product and credit type identify a position, not the number of an order, so any order
        // with these two fields set will do as a key. The first match wins, and -1 means that the
        // list has no such row yet or no longer.
        for (int row = 0; row < view.GetReport().GetRowCount(); ++row)
            if (const COrder& each = *view.GetRowOrder(row); each.ProdID == fill.ProdID && each.OT == fill.OT)
                return row;
        return -1;
    }
    void ClickLink(CQueryView& view, const COrder& fill)
    {
        CRevUvezudAzev& report = view.GetReport();
        // The row has to be in the list: callers look for it first, or click while they know that
        // it is still there.
        const int row = FindRow(view, fill);
        // Scrolling comes before the cells are asked for, since the click needs the rectangle at
        // which the row is really drawn.
        report.EnsureVisible(row);
        for (const auto& column : report.GetColumns().GetVisible()) {
            const ReportCell cell = report.GetCell(row, column->itemIndex);
            // The link is recognised by its flag and not by a column number, so the same helper
            // serves lists with different columns.
            if (!cell.item || !cell.item->isLink) continue;
            const int middle = cell.rect.CenterPoint().y;
            input::Click(report, {cell.rect.right - 8, middle});
            return;
        }
        ADD_FAILURE() << "no link";
    }
};

TEST_F(TradeScreen, HoldingsAndPositionsOfEachMarketGainWhatTheMarketDoesAndAreClosedByAClick)
{
    // Group and view say where the position appears: 0 and 5 for the securities, 1 and 3 for the
    // futures, 9 and 4 for Hong Kong. The lot there differs from share to share, so the key is
    // asked for it.
    const struct {
        const char* symbol;
        Lm_BS side;
        int volume;
        Lm_OT credit;
        int group, view;
    } kCases[] = {{"2454.TW", Lm_BS::Buy, 2000, Lm_OT::Cash, 0, 5},
                  {"2303.TW", Lm_BS::Buy, 3000, Lm_OT::Margin, 0, 5},
                  {"2881.TW", Lm_BS::Sell, 1000, Lm_OT::Short, 0, 5},
                  {"FITXN*1.TF", Lm_BS::Sell, 2, Lm_OT::Cash, 1, 3},
                  {"00002.HK", Lm_BS::Buy, GetKey("00002.HK").GetLotSize(), Lm_OT::Cash, 9, 4}};
    for (const auto& [symbol, side, volume, credit, group, place] : kCases) {
        SCOPED_TRACE(symbol);
        const COrder fill = Trade(symbol, side, volume, credit);
        auto& view = Open<CQueryView>(group, place);
        // A list that has just been opened may have been answered before the fill was known to it,
        // so the end of the question alone is not enough: the row must be there too.
        ASSERT_TRUE(Await([&] { return !view.IsQuerying() && FindRow(view, fill) >= 0; }));
        // A copy, because the order behind the row goes with the next answer while the checks
        // below still need it.
        const COrder row = *view.GetRowOrder(FindRow(view, fill));
        EXPECT_EQ(std::tuple(row.BS, row.Vol, row.DealAcc), std::tuple(side, volume, fill.DealAcc));

        // The fee is 0.1425% and at least 20, in Hong Kong 0.25% and at least 50; the tax 0.3% of a sale, there 0.1%.
        const double last = COrderUtil::GetPrice(GetKey(row.ProdID), field::Price),
                     amount = fill.MatchAvgPrice * volume;
        const bool isBuy = side == Lm_BS::Buy;
        // Bought shares for 200,000 cost a fee of 285 and no tax; for 10,000 the fee would be
        // 14.25 and becomes 20. A sale for 100,000 costs 142.50 and a tax of 300. In Hong Kong
        // 25,000 cost 62.50 and 25, the tax being due on a purchase as well. Group 1 is reckoned
        // without charges.
        const double charges = group == 1   ? 0
                               : group == 9 ? std::max(amount * 0.0025, 50.0) + amount * 0.001
                                            : std::max(amount * 0.001425, 20.0) + (isBuy ? 0 : amount * 0.003);
        // A position that was sold gains when the price falls, hence the sign. Two contracts sold
        // at 20000 with the last price at 19950 give -50 * 2 * -1 * 200 = 20000.
        const double gain = (last - fill.MatchAvgPrice) * volume * (isBuy ? 1 : -1) * (group == 1 ? 200 : 1) - charges;
        constexpr double kRounded = 0.01; // of a price for each share
        // The allowance grows with the volume because the average price is rounded: 22 for 2000
        // shares, and little more than 2 for two contracts.
        EXPECT_NEAR(GetGain(row), gain, volume * kRounded + 2);

        ClickLink(view, fill);
        // The click has to fill the form with the order that closes the whole row: the same
        // product and account, the full volume and the other side.
        const COrder closing = Trading().GetVisibleTradeBar()->GetActiveTradeDlg()->GetOrder();
        EXPECT_EQ(std::tuple(closing.ProdID, closing.BS, closing.Vol, closing.DealAcc),
                  std::tuple(row.ProdID, GetOpposite(side), volume, fill.DealAcc));
        EXPECT_EQ(closing.OT, credit);
        // Only the contracts are closed by an offset. A security keeps the ordinary one and is
        // closed by the opposite side with an unchanged credit type.
        EXPECT_EQ(closing.Offset, group == 1 ? Lm_OFFSET::Close : Lm_OFFSET::New);
    }
    input::SavePicture(GetFrame(), "accounts-holdings");

    // The list follows the market by itself.
    auto& view = Open<CQueryView>(0, 5);
    ASSERT_GT(view.GetReport().GetRowCount(), 0);
    const auto sum = [&view] {
        double all = 0;
        for (int row = 0; row < view.GetReport().GetRowCount(); ++row)
            all += GetGain(*view.GetRowOrder(row));
        return all;
    };
    // The same rows at the same prices give exactly the same sum, so any difference means that new
    // prices have reached the list. The test asks for no reload after this point.
    const double before = sum();
    house::SetClock({kNow.date, kNow.millisecond + 30 * 60'000}, 0);
    EXPECT_TRUE(Await([&] { return sum() != before; }));
}

// The number that he closes is the one of before his order until the lists have that.
TEST_F(TradeScreen, WhatHeHasSoldFirstIsBoughtBackOnce)
{
    OrderUnasked();
    COrder sold = Trade("2412.TW", Lm_BS::Sell, 1000, Lm_OT::SellFirst);
    // FindRow compares the credit type, so with the one of the order it would miss the row.
    sold.OT = Lm_OT::Cash; // as it is held
    auto& view = Open<CQueryView>(0, 8);
    ASSERT_TRUE(Await([&] { return FindRow(view, sold) >= 0; }));
    CMiniTradeBase& form = *Trading().GetVisibleTradeBar()->GetActiveTradeDlg();
    // The form is emptied before each click. Otherwise the product of an earlier click would still
    // be there and a refused click would look like a successful one.
    const auto fillsForm = [&] {
        form.Empty();
        ClickLink(view, sold);
        return form.GetOrder().ProdID == sold.ProdID;
    };
    ASSERT_TRUE(Await(fillsForm));
    // The product may be in the form before its price is, and an order without a price is not what
    // this test wants to send.
    ASSERT_TRUE(Await([&form] { return form.GetOrder().Price != 0; }));

    // Has to exist before the key is pressed, or the answer to the order could arrive before
    // anything is held back.
    CSlowAnswers answer;
    input::PressKey(VK_RETURN);
    ASSERT_TRUE(Await([&answer] { return answer.IsAnyWaiting(); })) << form.GetTrouble();
    EXPECT_FALSE(fillsForm()) << "it is on its way";
    EXPECT_TRUE(Await([&] { // his order's report has the list asked anew, which is told in the same place
        return !fillsForm() &&
               view.GetDlgItem(CQueryView::kStatus.value)->GetWindowText() == CString(text::QuickHeldOutdated);
    }));
    // Set up before the order's answer is released: that answer makes the list ask again, and the
    // question has to be caught so that the time before its answer can be examined.
    CSlowAnswers lists(CSlowAnswers::To::Questions);
    answer.Release();
    AwaitAnswers();
    EXPECT_FALSE(fillsForm()) << "no list has it";
    ASSERT_TRUE(Await([&] { return view.IsQuerying(); }));
    EXPECT_FALSE(fillsForm()) << "the list is being asked";
    lists.Release();
    // The sale and the purchase cancel each other, so the new list has no row for them.
    EXPECT_TRUE(Await([&] { return FindRow(view, sold) < 0; }));
}

// He would buy what he has never wanted, and nobody else refuses that.
TEST_F(TradeScreen, APreparedOrderBuysNothingBackThatHasBeenBoughtBackElsewhere)
{
    OrderUnasked();
    // Brings the closing order of a held row into the form and from there into the bucket, without
    // sending it. The list returned is the bucket's active one.
    const auto prepare = [this](const COrder& fill) -> CViewTradeM& {
        auto& view = Open<CQueryView>(0, 5);
        CMiniTradeBase& form = *Trading().GetVisibleTradeBar()->GetActiveTradeDlg();
        EXPECT_TRUE(Await([&] {
            // ClickLink needs the row, which comes only with a later answer. A click may also be
            // refused while the list is out of date, so every attempt starts again with an empty
            // form.
            if (FindRow(view, fill) < 0) return false;
            form.Empty();
            ClickLink(view, fill);
            return form.GetOrder().ProdID == fill.ProdID;
        }));
        EXPECT_TRUE(Await([&form] { return form.GetOrder().Price != 0; }));
        const CWnd* const button = form.GetDlgItem(CMiniTradeBase::ToBucket);
        input::Click(*button, button->GetClientRect().CenterPoint());
        return *FindVisible<CViewTradeFolder>(GetFrame())->GetBuckets().GetActiveList();
    };
    // The result is the number of orders that the house has gained, so 0 means that nothing was
    // sent. The answers are awaited before the second count, or an order still on its way would be
    // missed.
    const auto send = [this](CViewTradeM& list) {
        const std::size_t before = QueryOrders(AccountKind::Securities).size();
        const CWnd* const button = list.GetDlgItem(CViewTradeM::SendTicked);
        input::Click(*button, button->GetClientRect().CenterPoint());
        AwaitAnswers();
        return QueryOrders(AccountKind::Securities).size() - before;
    };
    // Both are required: that no order went out, and that a box gave this reason. The box stays
    // open until it is answered, so the answer runs while the button's click is still in progress.
    // Only the end of the text is compared, since other words may stand before it.
    const auto isRefused = [&send](CViewTradeM& list) {
        CString told;
        std::size_t sent = 0;
        input::During({[&told] { told = input::AnswerBox(DialogResult::Ok); }}, [&] { sent = send(list); });
        return sent == 0 && told.ends_with(CString(text::CheckHeldHasChanged));
    };
    COrder sold = Trade("2412.TW", Lm_BS::Sell, 1000, Lm_OT::SellFirst);
    sold.OT = Lm_OT::Cash; // as it is held
    EXPECT_EQ(send(prepare(sold)), 1U) << "nothing has changed";

    // This prepared order would sell the 1000 shares held. The click on its side turns it into a
    // purchase, which closes nothing and therefore must not be refused when the holding grows to
    // 2000.
    CViewTradeM& list = prepare(Trade("2454.TW", Lm_BS::Buy, 1000));
    const ReportCell side = list.GetReport().GetCell(0, FindColumn(kBrokerageStockColumns, OrderCell::Side));
    input::Click(list.GetReport(), {side.rect.left + 8, side.rect.CenterPoint().y});
    ASSERT_EQ(list.GetOrders()[0]->BS, Lm_BS::Buy);
    Trade("2454.TW", Lm_BS::Buy, 1000);
    EXPECT_EQ(send(list), 1U) << "he buys more of what he has";

    Trade("2412.TW", Lm_BS::Sell, 1000, Lm_OT::SellFirst);
    // The earlier order still serves as the key, since only its product and credit type are
    // compared. The next line then buys the 1000 back past the bucket, so that the prepared
    // purchase would open a new holding.
    CViewTradeM& again = prepare(sold);
    Trade("2412.TW", Lm_BS::Buy, 1000);
    EXPECT_TRUE(isRefused(again));
    // The refusal has to outlast the session: after the new login the order comes back from the
    // stored bucket and is still checked against what was held when it was prepared.
    LogOut();
    LogIn("demo");
    ASSERT_TRUE(Trading().ShowViewOf(Lm_DEAL::Stock, ViewKind::OrderBucket));
    EXPECT_TRUE(isRefused(*FindVisible<CViewTradeFolder>(GetFrame())->GetBuckets().GetActiveList()));
}

// He watches what it gains until it is closed.
TEST_F(TradeScreen, ADayTradeStaysInItsListWhileTheOrderRestsThatClosesIt)
{
    auto& view = Open<CQueryView>(0, 8);
    for (const auto& [symbol, side, credit] :
         {std::tuple("2412.TW", Lm_BS::Sell, Lm_OT::SellFirst), {"2454.TW", Lm_BS::Buy, Lm_OT::Cash}}) {
        SCOPED_TRACE(symbol);
        COrder opened = Trade(symbol, side, 1000, credit);
        opened.OT = Lm_OT::Cash; // as it is held
        ASSERT_TRUE(Await([&] { return FindRow(view, opened) >= 0; }));
        COrder closing = MakeOrder(symbol, GetOpposite(side), 1000);
        ASSERT_EQ(Send(closing).trouble, "");
        // Tells when the list knows of the closing order: nothing is left to close, or the row is
        // gone. The missing row ends the wait too, so that the check after it reports the failure
        // and not a timeout.
        const auto isOrdered = [&] {
            const int row = FindRow(view, opened);
            return row < 0 || GetHeld(*view.GetRowOrder(row)).closable == 0;
        };
        ASSERT_TRUE(Await(isOrdered));
        EXPECT_GE(FindRow(view, opened), 0);
    }
}

// One that has rested for long, and nobody has asked for the list since.
TEST_F(TradeScreen, APositionThatARestingOrderHasJustClosedComesIntoNoForm)
{
    const COrder held = Trade("FITXN*1.TF", Lm_BS::Buy, 1);
    // A sale at the best ask finds no buyer at once, so it rests until the market rises to it.
    COrder resting =
        MakeOrder("FITXN*1.TF", Lm_BS::Sell, 1, COrderUtil::GetPrice(GetKey("FITXN*1.TF"), field::BestAsk));
    resting.Offset = Lm_OFFSET::Close;
    ASSERT_EQ(Send(resting).trouble, "");
    auto& view = Open<CQueryView>(1, 3);
    const CMiniTradeBase& form = *Trading().GetVisibleTradeBar()->GetActiveTradeDlg();
    const auto fillsForm = [&] {
        Trading().GetVisibleTradeBar()->GetActiveTradeDlg()->Empty();
        ClickLink(view, held);
        return form.GetOrder().ProdID == held.ProdID;
    };
    // The order must be known and the list up to date before the clock moves. A question seen
    // later is then due to the fill and not to the sending of the order.
    ASSERT_TRUE(Await([&] { return DealMgr()->GetTradeCenter().FindOrder(resting) && view.IsCurrent(); }));
    // As long as the order only rests, the position is still open and can still be taken into the
    // form.
    ASSERT_TRUE(Await(fillsForm));
    // The list's next question is kept unanswered, so the old row stays on the screen while the
    // position is already closed.
    CSlowAnswers lists(CSlowAnswers::To::Questions);
    constexpr int kStep = 10 * 60'000;
    // At most 17 steps of ten minutes, 170 in all. Each time is reckoned from kNow and not from
    // the step before, so step 3 is half an hour after it. The house must have told everything
    // before the next step, or the loop would run past the fill.
    for (int step = 1; step < 18 && !view.IsQuerying(); ++step) { // until it hears of the fill
        house::SetClock({kNow.date, kNow.millisecond + step * kStep}, 0);
        ASSERT_TRUE(Await(house::HasToldAll));
        input::Settle();
    }
    ASSERT_TRUE(view.IsQuerying());
    // The row can still be clicked, but what it shows has been closed, so the form must stay
    // empty.
    EXPECT_FALSE(fillsForm());
    lists.Release();
    EXPECT_TRUE(Await([&] { return FindRow(view, held) < 0; }));
}

// The server has one price for both.
TEST_F(TradeScreen, OddLotsHaveNoCostAndNoGainBesideALotThatWasSoldFirst)
{
    Trade("2308.TW", Lm_BS::Sell, 1000, Lm_OT::SellFirst);
    Trade("2308.TW", Lm_BS::Buy, 200);
    auto& view = Open<CQueryView>(0, 5);
    // No value means that there is no such row. That compares unequal to both true and false, so a
    // missing row cannot pass as one without a gain.
    const auto hasGain = [&view](int volume) -> std::optional<bool> {
        for (int row = 0; row < view.GetReport().GetRowCount(); ++row)
            if (const COrder& each = *view.GetRowOrder(row); each.ProdID == "2308.TW" && each.Vol == volume)
                return HasGain(each);
        return std::nullopt;
    };
    // Both rows are looked at in the same poll, so they belong to the same state of the list.
    EXPECT_TRUE(Await([&] { return hasGain(1000) == true && hasGain(200) == false; }));
}

// Few shares come to dollars and cents, which nobody pays in Taiwan.
TEST_F(TradeScreen, AllListsHaveTheSameAmountsForTheDaysTrades)
{
    // Three shares at 40.15 come to 120.45. A list that rounds each fill and one that rounds only
    // the sum would drift apart over four such trades.
    for (const int shares : {3, 7, 11, 13})
        Trade("2303.TW", Lm_BS::Buy, shares);
    // Purchases bear no tax, so without this sale the tax column would add up to 0 and agree
    // everywhere without proving anything.
    Trade("2881.TW", Lm_BS::Sell, 1000, Lm_OT::Short);
    constexpr std::pair<int, int> kFills{1, -1}, kOthers[] = {{2, -1}, {16, 9}, {16, 10}}; // sums, and the statement
    for (const TextId title : {text::QueryAmount, text::DetailFee, text::DetailTax}) {
        const double paid = SumColumn(kFills.first, kFills.second, title);
        EXPECT_GT(paid, 0);
        // Compared without a tolerance: whole amounts add up exactly in a double, and a fraction
        // left in one list is just what should be noticed.
        for (const auto& [view, inner] : kOthers)
            EXPECT_EQ(SumColumn(view, inner, title), paid) << CString(title) << " " << view << " " << inner;
    }
}

TEST_F(TradeScreen, ANewAnswerLeavesTheChosenRowAndWhatHeHasFolded)
{
    Trade("2330.TW", Lm_BS::Buy, 1000);
    auto& view = Open<CViewStrategyTitleReport>(0, 3);
    CRevUvezudAzev& list = view.GetReport();
    const auto& records = list.GetRecords().GetAll();
    // Only an order with its fills below it can be folded.
    const auto filled =
        std::ranges::find_if(records, [](const auto& each) { return each->GetChilds().GetCount() > 0; });
    ASSERT_NE(filled, records.end());
    // Holding the pointer keeps the record alive after the list has dropped it, so that it can
    // still be asked whether it was removed and be compared with its successor.
    const CXTPReportRecords::Ptr before = *filled;
    const int row = list.FindRow(*before);
    // Folding hides only rows below this one, so the number found before stays right. The rows are
    // rebuilt before one of them gets the focus.
    before->isExpanded = false;
    list.Populate();
    list.SetFocusedRow(row);
    view.Reload();
    // The checks below would hold for the old record as well, so they wait until it is out of the
    // list and another one stands in its row.
    ASSERT_TRUE(Await([&] { return before->IsRemoved() && list.GetRowRecord(row) != before.get(); }));
    EXPECT_FALSE(list.GetRowRecord(row)->isExpanded);
    EXPECT_EQ(list.GetSelectedRows(), std::vector{row});
}

// The house's table takes the place of one without names.
TEST_F(TradeScreen, ProductsGetTheirNamesAsSoonAsTheMarketTellsThem)
{
    Trade("2330.TW", Lm_BS::Buy, 1000);
    // Taken while the market still has it, since it is cleared further down.
    const CString name = CStaticKey("2330.TW").GetName();
    CMarket& market = CMarket::Get();
    for (const int place : {0, 3}) {
        SCOPED_TRACE(place);
        auto& view = Open<CViewStrategyTitleReport>(0, place);
        // The whole first row is searched, because the two lists need not have the name in the
        // same column.
        const auto isNamed = [&] {
            CRevUvezudAzev& list = view.GetReport();
            for (const auto& column : list.GetColumns().GetAll())
                if (list.GetCellText(0, column->itemIndex).find(name) != CString::npos) return true;
            return false;
        };
        // Holds for the second list too, because the round before ends with the names back in
        // place.
        ASSERT_TRUE(isNamed());
        // Every product of the exchange is told again with its name cleared, which overwrites what
        // the market knew.
        for (const auto& facts : market.GetAllFacts(kExchTW)) {
            FeedSymbol nameless = *facts;
            nameless.name.clear();
            market.OnSymbol(nameless);
        }
        ASSERT_TRUE(Await([] { return CStaticKey("2330.TW").GetName().empty(); }));
        // The list is built anew while there are no names. What appears after the next notice can
        // then only come from the list's own reaction, as no further reload is asked for.
        view.Reload();
        ASSERT_TRUE(Await([&] { return !view.IsQuerying() && !isNamed(); }));
        market.OnSymbolsChanged(kExchTW);
        EXPECT_TRUE(Await(isNamed));
    }
}

// He goes on to the row that he has seen below it.
TEST_F(TradeScreen, AnOrderThatHeChangesStaysWhereItWasSorted)
{
    const double price = COrderUtil::GetFitPrice(GetKey("2330.TW"), Lm_BS::Buy);
    OrderArray orders;
    // All three lie below a price at which a purchase would be filled, so they rest. They are sent
    // from the lowest to the highest.
    for (const int steps : {-9, -8, -7}) {
        COrder order = MakeOrder("2330.TW", Lm_BS::Buy, 1000, price);
        order.Price = StepPrice(order, steps);
        EXPECT_EQ(Send(order).trouble, "");
        orders.push_back(std::make_shared<COrder>(order));
    }
    auto& view = Open<CQueryView>(0, 0);
    CRevUvezudAzev& list = view.GetReport();
    const auto getOrders = [&] {
        std::vector<CString> names;
        for (int row = 0; row < list.GetRowCount(); ++row)
            names.push_back(view.GetRowOrder(row)->OID);
        return names;
    };
    const auto& columns = list.GetColumns().GetAll();
    // The header is clicked at the column's place on the screen, found through the caption, which
    // has to exist.
    const int column = (*std::ranges::find(columns, CString(text::QueryPrice), &CXTPReportColumn::caption))->itemIndex;
    const auto sort = [&] { input::Click(list, list.GetColumnRect(column).CenterPoint()); };
    sort();
    const CString low = orders[0]->OID, middle = orders[1]->OID, high = orders[2]->OID;
    ASSERT_EQ(getOrders(), (std::vector{low, middle, high}));

    COrder changed = *view.GetRowOrder(0);
    // Four steps up from -9 is -5, above the other two at -8 and -7. A list that sorted itself
    // again would put this order last.
    changed.Price = StepPrice(changed, 4);
    EXPECT_EQ(Send(changed, AUTH_OPTION::ChangePrice).trouble, "");
    // The new price may be in any row: where it stands is checked afterwards, so that a wrong
    // place shows as such and not as a timeout.
    ASSERT_TRUE(Await([&] {
        return !view.IsQuerying() && std::ranges::any_of(std::views::iota(0, list.GetRowCount()), [&](int row) {
            return view.GetRowOrder(row)->Price == changed.Price;
        });
    }));
    EXPECT_EQ(getOrders(), (std::vector{low, middle, high}));
    sort();
    // The second click sorts downwards by the prices of now: -5, -7, -8, which are the first,
    // third and second order.
    EXPECT_EQ(getOrders(), (std::vector{low, high, middle}));
}

// His next click is for another one of the rows that he sees.
TEST_F(TradeScreen, AListStaysUnderTheMouseWhicheverFormItsRowsGoInto)
{
    // The kinds of order whose forms take turns beside the lists of each group.
    const std::pair<int, std::vector<Lm_DEAL>> kPages[] = {
        {0, {Lm_DEAL::Emerging, Lm_DEAL::Stock}},
        {1, {Lm_DEAL::FuturesM, Lm_DEAL::Option, Lm_DEAL::OptionM, Lm_DEAL::Futures}}};
    for (const int width : {1280, 1600, 1920}) {
        GetFrame().SetWindowPlacement({.normal = {0, 0, width, 560}});
        for (const auto& [group, deals] : kPages) {
            const auto& view = Open<CQueryView>(group, 0);
            // Measured once for each page and width, so every form is compared with the same place
            // and not just with the form before it.
            const CRect seen = view.GetWindowRect();
            for (const Lm_DEAL deal : deals) {
                ASSERT_TRUE(Trading().GetVisibleTradeBar()->SetOrder({.DealType = deal}));
                EXPECT_EQ(view.GetWindowRect(), seen) << width << " " << CTradeBar::GetDealName(deal);
            }
        }
    }
}

TEST_F(TradeScreen, AKeyAsksAgain)
{
    auto& view = Open<CQueryView>(0, 5);
    CWnd& status = *view.GetDlgItem(CQueryView::kStatus.value);
    // Emptied so that any text found later must come from the new question. Otherwise the one from
    // opening the list would already satisfy the wait.
    status.SetWindowText({});
    view.GetReport().SetFocus();
    // Four after F1 is F5. The key goes to the list, which has the focus.
    input::PressKey(VK_F1 + 4);
    EXPECT_TRUE(Await([&] { return !status.GetWindowText().empty() && !view.IsQuerying(); }));
}

// Without it the arrows change the price or the volume.
TEST_F(TradeScreen, ArrowsWithControlLeadFromTheOrderFormToTheListAndBack)
{
    auto& view = Open<CQueryView>(0, 5);
    CTradeBar& bar = *Trading().GetVisibleTradeBar();
    // The fields need a price and a volume: with empty ones, an arrow that wrongly changed them
    // might go unnoticed.
    ASSERT_TRUE(
        bar.SetOrder(MakeOrder("2330.TW", Lm_BS::Buy, 2000, COrderUtil::GetPrice(GetKey("2330.TW"), field::Price))));
    CMiniTradeBase& form = *bar.GetActiveTradeDlg();
    for (const auto field : {CMiniTradeBase::Price, CMiniTradeBase::Volume}) {
        form.GoTo(field);
        const CString before = form.GetDlgItem(field)->GetWindowText();
        input::PressKey(VK_DOWN, {.control = true});
        EXPECT_TRUE(view.GetReport().HasFocus());
        EXPECT_EQ(form.GetDlgItem(field)->GetWindowText(), before);
        input::PressKey(VK_UP, {.control = true});
        // The way back leads to the symbol, whichever field he had left.
        EXPECT_TRUE(form.GetDlgItem(CMiniTradeBase::Symbol)->HasFocus());
    }
}

TEST_F(TradeScreen, OnlyAnAnswerSaysThatThereIsNothing)
{
    auto& view = Open<CQueryView>(0, 0);
    const auto getEmptyText = [&view] { return view.GetReport().GetPaintManager().noItemsText; };
    ASSERT_EQ(view.GetReport().GetRowCount(), 0);
    ASSERT_NE(getEmptyText(), "");
    // The house swallows everything from here on, so the reload is certain to end without an
    // answer.
    GetBrokerage().Lose(house::Loss::Everything);
    view.Reload();
    // Checked straight after the reload, before any answer: the words must go when the question is
    // asked, not when it fails.
    EXPECT_EQ(getEmptyText(), "") << "an order may just have come";
    EXPECT_TRUE(Await([&] { return !view.IsQuerying(); }));
    EXPECT_EQ(getEmptyText(), "") << "nobody knows";
    // Taken back so that whatever runs after this test gets answers again.
    GetBrokerage().Lose(house::Loss::None);
}

TEST_F(TradeScreen, AListIsSortedAsHeHasLeftIt)
{
    constexpr int kProduct = 1;
    constexpr int kLists[] = {3, 5}; // orders with their fills, holdings
    for (const int view : kLists) {
        CRevUvezudAzev& list = Open<CViewStrategyTitleReport>(0, view).GetReport();
        input::Click(list, list.GetColumnRect(kProduct).CenterPoint());
        ASSERT_EQ(list.GetSortItemIndex(), kProduct);
    }
    // Opened without sorting, to show that the choice belongs to one list and does not spread to
    // the others.
    Open<CQueryView>(0, 0); // and the others as they are
    LogOut();
    // Another customer works in between, so the order cannot simply have stayed in the windows: it
    // has to come back from what was stored for the first one.
    LogIn("second");
    LogIn("demo");
    for (const int view : kLists)
        EXPECT_EQ(Open<CViewStrategyTitleReport>(0, view).GetReport().GetSortItemIndex(), kProduct);
    EXPECT_EQ(Open<CQueryView>(0, 0).GetReport().GetSortItemIndex(), -1);
}

TEST_F(TradeScreen, HowHeHasSortedAListOutlivesACrashAlsoWhereAnotherWindowShowsItUnsorted)
{
    constexpr int kHoldings = 5, kNotOffered = 13, kProduct = 1;
    CRevUvezudAzev& list = Open<CViewStrategyTitleReport>(0, kHoldings).GetReport();
    // The second window shows the same list but is never sorted. Storing its state must not erase
    // what was chosen in the first.
    ASSERT_TRUE(GetProgram().GetFrames().CreateMainFrame());
    ASSERT_TRUE(CFrameTrading::Of(*GetProgram().GetFrames().GetMainFrame(1))->SelectTradeView(0, kHoldings));
    input::Click(list, list.GetColumnRect(kProduct).CenterPoint());
    ASSERT_TRUE(Trading().SelectTradeView(0, kNotOffered));
    // Nobody logs out and no window is closed, so whatever can be read afterwards was written by
    // this step.
    StoreWaiting(); // as each minute
    const std::vector<CXmlNode> views = CTradeLayout::Read().groups[0].views;
    // Restore keeps the places of the views it is given, so the same index serves before and
    // after. Without a stored column the result would be -1.
    EXPECT_EQ(CViewStore(kService, kFirstGroupID).Restore(views)[kHoldings].GetInt("SortItem", -1), kProduct);
    const CString name = views[kNotOffered].GetAttribute(tradekey::Description);
    EXPECT_EQ(GetView()->GetChildren()[0]->GetWindowText(), Format(text::NotOffered, name)) << "it goes on saying so";
}

TEST_F(TradeScreen, AnEmptyListSaysThatItIsEmpty)
{
    // No trade is made here, and Open waits for the answer, so the lists are known to be empty and
    // not merely unanswered.
    for (const int view : {0, 3})
        EXPECT_NE(Open<CViewStrategyTitleReport>(0, view).GetReport().GetPaintManager().noItemsText, "") << view;
}

TEST_F(TradeScreen, WhatHeHasSetWithinATabStaysThroughSessionsWithoutIt)
{
    const CViewStore store("T", 1);
    const auto save = [&store](const CString& inner) {
        EXPECT_TRUE(store.Save(ParseXml("<Group><View-0 Class='Tabs'>" + inner + "</View-0></Group>")));
    };
    save("<View-0 Class='A' SortItem='3'/><View-1 Class='B' SortItem='4'/><View-2 Class='C' SortItem='5'/>");
    // A session in which only the first inner view is left. What was stored for the other two must
    // survive it.
    save("<View-0 Class='A' SortItem='6'/>");
    const CXmlNode layout =
        ParseXml("<View-0 Class='Tabs'><View-0 Class='A'/><View-1 Class='B'/><View-2 Class='New'/></View-0>");
    CString sorted;
    // A has the newer 6. B keeps its 4, though the last session did not have it. The third place
    // held C, so another class there gets nothing, and the result is "A6 B4 New ".
    for (const CXmlNode& view : store.Restore({layout})[0].GetChildren())
        sorted += view.GetAttribute(tradekey::Class) + view.GetAttribute("SortItem") + " ";
    EXPECT_EQ(sorted, "A6 B4 New ");
}

// Pages have other views than the trade screen at the same places, and may end only after the next customer's login.
TEST_F(TradeScreen, AViewLeavesWhatOtherViewsAndCustomersHaveStoredAlone)
{
    const auto save = [](const CViewStore& store, const CString& view) {
        EXPECT_TRUE(store.Save(ParseXml("<Group><View-0 " + view + "/></Group>")));
    };
    const auto read = [](const char* name) {
        const CXmlNode view = ParseXml(Format("<View-0 Class='%s'/>", name));
        return CViewStore("T", 2).Restore({view})[0].GetAttribute("SortItem");
    };
    // Made while the first customer is logged in, and used again below after the name has changed.
    const CViewStore store("T", 2);
    save(store, "Class='A' SortItem='3'");
    const CString customer = GetUserFolderName();
    SetUserName("next");
    // The store belongs to the customer for whom it was made, so the 4 goes to the first one
    // although the next is already there. The next one therefore reads nothing.
    save(store, "Class='B' SortItem='4'");
    EXPECT_EQ(read("B"), "");
    SetUserName(customer);
    // Both views stood at place 0 but differ in class, so neither has replaced the other: "3" and
    // "4" give "34".
    EXPECT_EQ(read("A") + read("B"), "34");
}

TEST_F(TradeScreen, WhatHasWaitedForTheDiskLeavesWhatAnotherProgramHasStoredMeanwhile)
{
    // The group's number is also the value that is stored, so each result shows which group it
    // came from.
    const auto save = [](int group) {
        return CViewStore("W", group).Save(ParseXml(Format("<Group><View-0 Class='A' SortItem='%d'/></Group>", group)));
    };
    const CString path = GetUserDataFolder() + "\\TradeViews.xml";
    ASSERT_TRUE(save(1));
    CString ofOther;
    ASSERT_TRUE(ReadFile(path, ofOther));
    {
        // The save fails only within this block. When the disk has room again, what could not be
        // written is still waiting.
        const CFullDisk full;
        EXPECT_FALSE(save(2));
    }
    // Stands for another program that changes group 1 from 1 to 7 while group 2 is waiting. The
    // file has double quotes, unlike the texts given to the store.
    ASSERT_TRUE(ReplaceFile(path, Replace(ofOther, "SortItem=\"1\"", "SortItem=\"7\"")));
    ASSERT_TRUE(WriteWaitingFiles());
    const auto read = [](int group) {
        return CViewStore("W", group).Restore({ParseXml("<View-0 Class='A'/>")})[0].GetAttribute("SortItem");
    };
    // Only group 2 may be added to the file as it is now, which gives "7" and "2". Writing the
    // whole content as it was when the save failed would bring back the 1.
    EXPECT_EQ(read(1) + read(2), "72");
}

TEST_F(TradeScreen, SaysThatTheFileOfItsColumnsWasDamaged)
{
    // Cut off in the middle of a tag, so it cannot be parsed.
    ASSERT_TRUE(ReplaceFile(GetUserDataFolder() + "\\TradeViews.xml", "<TradeViews><Gr"));
    // Counted beforehand, since other notices may be showing already; exactly one more is
    // expected.
    const std::size_t told = CPopup::GetShown().size();
    CViewStore("W", 1).Restore({});
    EXPECT_EQ(CPopup::GetShown().size(), told + 1);
}

TEST_F(TradeScreen, TheAccountAndTheOrderFormThatHeChoseWaitForHim)
{
    LogIn("second");
    DealMgr()->UpdateAccount(kService);
    auto& box = dynamic_cast<CComboBox&>(*Open<CQueryView>(0, 0).GetDlgItem(CQueryView::kAccounts.value));
    // The last account is one that was not necessarily chosen by default. Setting the selection
    // from code sends the parent no notice, so that follows by hand.
    box.SetCurSel(box.GetCount() - 1);
    box.NotifyParent(CBN_SELCHANGE());
    const CString chosen = dynamic_cast<CQueryView&>(*GetView()).GetSelectedAccounts()[0].tradeID;
    EXPECT_EQ(Open<CQueryView>(0, 5).GetSelectedAccounts()[0].tradeID, chosen);

    ASSERT_TRUE(Trading().SelectTradeView(1, 0));
    CTradeBar& bar = *Trading().GetVisibleTradeBar();
    ASSERT_TRUE(bar.ChangeTrade(Lm_DEAL::Option));
    ASSERT_TRUE(Trading().SelectTradeView(0, 0));
    // Each page keeps its own form: the option chosen on the contracts page must neither follow
    // him to the stocks nor be forgotten when he returns.
    EXPECT_EQ(bar.GetTrade(), Lm_DEAL::Stock);
    ASSERT_TRUE(Trading().SelectTradeView(1, 0));
    EXPECT_EQ(bar.GetTrade(), Lm_DEAL::Option);
}

// The next click on a holding would cancel the order that has taken its place.
TEST_F(TradeScreen, TurnsToWhatHeHasJustSentThereButNotFromAListThatHeOrdersFrom)
{
    enum { Stocks, Contracts, Strategies };
    // Group, view, inner tab, and whether the screen turns to the new order. It does from lists
    // that only report, and stays where a click on a row prepares an order.
    const std::tuple<int, int, int, bool> lists[] = {{Stocks, 1, -1, true}, // fills
                                                     {Stocks, 5, -1, false},
                                                     {Stocks, 6, -1, false},
                                                     {Stocks, 12, -1, false}, // issues to subscribe to
                                                     {Stocks, 16, 1, true},   // earlier orders
                                                     {Contracts, 3, -1, false},
                                                     {Strategies, 0, -1, false},
                                                     {Strategies, 5, -1, false}};
    const OrderArray sent{std::make_shared<COrder>(COrder{.DealType = Lm_DEAL::Stock})};
    // The window must really hold the focus, since the outcome depends on where the order was sent
    // from. A turn is recognised by another view being active afterwards.
    const auto turnsBy = [&](CWnd& sender) {
        const CViewBase* const before = GetView();
        sender.SetForegroundWindow();
        input::Settle();
        EXPECT_TRUE(HoldsFocus(sender));
        Trading().NotifyTradeExe(sent, sender.GetSafeHwnd());
        input::Settle();
        return GetView() != before;
    };
    CWnd& mini = *CTradeWindows::Get().Open(TradeWindow::MiniOrder, *GetOwnerFrame(GetFrame()));
    for (const auto& [group, view, inner, turns] : lists) {
        SCOPED_TRACE(Format("%d, %d", group, view));
        ASSERT_TRUE(Trading().SelectTradeView(group, view, inner));
        // Comes before the frame's own turn: that one may switch to another view, and this check
        // has to be made on the list of the case.
        EXPECT_FALSE(turnsBy(mini));
        EXPECT_EQ(turnsBy(GetFrame()), turns);
    }
}

TEST_F(TradeScreen, ReportsOfHisAccountsOpenByTheirNumbers)
{
    constexpr std::pair<const char*, const char*> kReports[] = {{"98", "证券回报"},
                                                                {"983", "证券库存"},
                                                                {"985", "资券余额"},
                                                                {"89", "期权回报"},
                                                                {"893", "期权部位"},
                                                                {"895", "期权帐务"}};
    // One trade for each kind of report, since every one of them must have at least one row below.
    Trade("2330.TW", Lm_BS::Buy, 1000);
    Trade("2303.TW", Lm_BS::Buy, 1000, Lm_OT::Margin);
    Trade("FIMTXN*1.TF", Lm_BS::Buy, 1);
    CMainFrame& frame = *GetOwnerFrame(GetFrame());
    input::PictureSheet sheet;
    ASSERT_TRUE(frame.OpenLink("page://[Kyro.RCFILE]\\HOME"));
    input::Settle();
    for (const auto& [number, title] : kReports) {
        SCOPED_TRACE(number);
        // The number is typed without opening a field for it first; the page or list that has the
        // focus passes it on.
        input::Type(number);
        input::PressKey(VK_RETURN);
        input::Settle();
        EXPECT_EQ(frame.GetActiveChildDocument()->GetTitle(), title);
        auto* const view = dynamic_cast<CViewStrategyTitleBase*>(GetView());
        ASSERT_TRUE(view);
        // The view is known here only by its base class, so its list is fetched by the control's
        // number.
        const auto& list = dynamic_cast<CRevUvezudAzev&>(*view->GetDlgItem(CViewStrategyTitleReport::kReport.value));
        EXPECT_TRUE(Await([&] { return !view->IsQuerying() && list.GetRowCount() > 0; }));
        input::Settle();
        sheet.Add(frame);
        input::Click(list, {8, list.GetClientRect().bottom - 30}); // and on to the next one from there
    }
    sheet.Save("accounts-reports");
}

// Realised gains: of a range that reaches today, and of one that has ended.
TEST_F(TradeScreen, AListThatReachesTodayHasWhatHeHasJustDoneAlsoOnTheNextDay)
{
    constexpr int kAccounts = 16, kGains = 11;
    auto& view = Open<CRecordView>(0, kAccounts, kGains);
    const auto count = [&view] { return view.GetReport().GetRowCount(); };
    const auto getDay = [&view](const ControlId<CDateTimeCtrl>& date) -> CDateTimeCtrl& {
        return dynamic_cast<CDateTimeCtrl&>(*view.GetDlgItem(date.value));
    };
    // The list may have earlier gains already, so only the increase by one is checked.
    const int atFirst = count();
    Trade("2330.TW", Lm_BS::Sell, 1000);
    EXPECT_TRUE(Await([&] { return count() == atFirst + 1; }));

    // Dates are numbers such as 20261130, so adding one gives the next day only within a month.
    // Here it leads from 28 to 29 December.
    constexpr int kTomorrow = kNow.date + 1;
    house::SetClock({kTomorrow, kNow.millisecond}, 0);
    // The house and the program each have their own notion of the day, and both must have moved
    // before the lists are told to refresh.
    KYSSetTDate(kService, LmTradingDate::Stocks, {.date = CTime::FromDate(kTomorrow)});
    SendMessage(StockMgr()->GetSafeHwnd(), WM_REFRESHQUERY(HWND(), AccountKind::Any));
    // The range ended today, so its end moves along with the day, and the list asks anew.
    EXPECT_EQ(getDay(CRecordView::kTo).GetDate(), kTomorrow);
    EXPECT_TRUE(view.IsQuerying());
    EXPECT_TRUE(Await([&] { return !view.IsQuerying(); }));

    // What he asks of the past stays as it is.
    getDay(CRecordView::kTo).SetDate(kNow.date - 1);
    SendMessage(StockMgr()->GetSafeHwnd(), WM_REFRESHQUERY(HWND(), AccountKind::Any));
    // The message is handled before SendMessage returns, so a question caused by it would show at
    // once. This range ends before today and nothing new can fall into it.
    EXPECT_FALSE(view.IsQuerying());
    EXPECT_EQ(getDay(CRecordView::kTo).GetDate(), kNow.date - 1);
}

TEST_F(TradeScreen, AnOrderOfTheEveningBeforeHasItsDate)
{
    // In milliseconds since midnight: ten past four is 970 minutes or 58,200,000, half past nine
    // is 34,200,000.
    constexpr int kMinute = 60'000, kEvening = (16 * 60 + 10) * kMinute, kMorning = (9 * 60 + 30) * kMinute;
    // The session has to begin in the evening, so the clock is set between logout and login.
    LogOut();
    house::SetClock({kNow.date, kEvening}, 0);
    LogIn("demo");
    COrder orders[] = {MakeOrder("2603.TW", Lm_BS::Buy, 1000),
                       MakeOrder(GetKey("FIMTXN*1.TF").GetReadID(), Lm_BS::Buy, 1)};
    // Each group gets exactly one order in this test, so the first row is the one to read.
    const auto getTime = [this](int group) {
        CRevUvezudAzev& list = Open<CQueryView>(group, 0).GetReport();
        const auto& columns = list.GetColumns().GetAll();
        const int item =
            (*std::ranges::find(columns, CString(text::QueryMoment), &CXTPReportColumn::caption))->itemIndex;
        return list.GetCellText(0, item);
    };
    for (COrder& order : orders)
        ASSERT_EQ(Send(order).trouble, "");
    for (const int group : {0, 1})
        EXPECT_EQ(getTime(group), "16:10:00") << group;
    LogOut();
    // The same orders are read again from a session of the next morning. Their day is no longer
    // today, so it now stands before the time.
    house::SetClock({kNow.date + 1, kMorning}, 0);
    LogIn("demo");
    for (const int group : {0, 1})
        EXPECT_EQ(getTime(group), "12/28 16:10:00") << group;
}

// The server reckons these.
TEST_F(TradeScreen, OpenGainsAreThoseOfNowWheneverHeComesBackToThem)
{
    constexpr int kAccounts = 16, kOpenGains = 4, kHour = 3'600'000;
    // A sum of prices means nothing in itself; it serves only as a single value that changes with
    // them.
    const auto read = [this] { return SumColumn(kAccounts, kOpenGains, text::AccountLastPrice); };
    const double earlier = read();
    // With the clock standing still the answer repeats itself, so a difference later is due to the
    // hour that has passed and not to chance.
    EXPECT_EQ(read(), earlier);
    // He has to leave the list for the clock to move behind his back.
    Open<CViewStrategyTitleBase>(0, 0);
    house::SetClock({kNow.date, kNow.millisecond + kHour}, 0);
    EXPECT_TRUE(Await([&] { return read() != earlier; }));
}

TEST_F(TradeScreen, NewSharesAreSubscribedAndCalledOffInTheirList)
{
    constexpr int kIssues = 12, kState = 2;
    auto& view = Open<CRecordView>(0, kIssues);
    CRevUvezudAzev& list = view.GetReport();
    // With 14 columns this would be index 12, the account being at 13.
    const int buttons = list.GetColumns().GetCount() - 2; // before the account
    const CString before = list.GetCellText(0, kState);
    SetCursorPos(list.ClientToScreen(list.GetClientRect().CenterPoint()));
    for (const bool isWanted : {true, false}) {
        // Fetched again in each round, because the answer to the first order replaces the row and
        // its buttons.
        const ReportCell cell = list.GetCell(0, buttons);
        const auto& item = dynamic_cast<const CVazRecItemButton&>(*cell.item);
        // Exactly one of the two can be pressed: the first before he has subscribed, the second
        // afterwards.
        EXPECT_EQ(std::pair(item.actions[0].isEnabled, item.actions[1].isEnabled), std::pair(isWanted, !isWanted));
        // Runs while the click is still being handled, since the confirmation waits for its
        // answer. It checks one lot at 38 before agreeing.
        const auto agree = [] {
            const auto& window = dynamic_cast<const CDialog&>(*GetActiveWindow());
            const CListCtrl& orders = *window.GetDlgItem(dialog::ConfirmOrders::Orders);
            EXPECT_EQ(orders.GetItemText(0, 2) + " " + orders.GetItemText(0, 3), "1张 38");
            input::SavePicture(*GetActiveWindow(), "accounts-subscription");
            input::PressKey(VK_RETURN);
        };
        input::During({agree}, [&] { input::Click(list, item.GetButtonRect(cell, isWanted ? 0 : 1).CenterPoint()); });
        // After subscribing the state must differ from the first one, after calling off it must be
        // the same again: false != true and true != false both hold.
        ASSERT_TRUE(Await([&] { return !view.IsQuerying() && (list.GetCellText(0, kState) == before) != isWanted; }));
    }
    input::SavePicture(GetFrame(), "accounts-issues");
}

TEST_F(TradeScreen, ADateIsTypedWhereItStandsAndNothingIsAskedWithoutOne)
{
    ASSERT_TRUE(GetOwnerFrame(GetFrame())->OpenLink("module://23?5"));
    input::Settle();
    auto& view = dynamic_cast<CViewStrategyTitleBase&>(*GetView());
    auto& from = dynamic_cast<CDateTimeCtrl&>(*view.GetDlgItem(CViewStrategyTitleBase::kFrom.value));
    EXPECT_TRUE(Await([&] { return !view.IsQuerying(); }));
    // Return in the date field and the button are two ways to ask, and both must refuse a missing
    // date.
    const std::function<void()> ask[] = {
        [] { input::PressKey(VK_RETURN); },
        [&view] { dynamic_cast<CButton&>(*view.GetDlgItem(CViewStrategyTitleBase::kQuery.value)).Click(); }};
    // November has 30 days, so the 31st gives no date, which reads as 0, as does a typed zero.
    // Each way of asking gets one such entry and one good date.
    for (const auto& [typed, date, way] :
         {std::tuple("2026/11/31", 0, 0), {"20261130", 20261130, 0}, {"0", 0, 1}, {"20261130", 20261130, 1}}) {
        // Without holding the answers, a quick one could end the question before it is looked at.
        CSlowAnswers answers(CSlowAnswers::To::Questions);
        input::DoubleClick(from, {20, 10});
        input::Type(typed);
        EXPECT_EQ(from.GetDate(), date);
        ask[way]();
        EXPECT_EQ(view.IsQuerying(), date != 0);
        const CString status = view.GetDlgItem(CViewStrategyTitleBase::kStatus.value)->GetWindowText();
        EXPECT_EQ(status == CString(text::NoSuchDay), date == 0) << status;
        answers.Release();
        EXPECT_TRUE(Await([&] { return !view.IsQuerying(); }));
    }
}

// None asks for anything that changes the account, none is empty, and none hides that its question has failed.
TEST_F(TradeScreen, EveryTabHasSomethingToShowOrSaysWhyNot)
{
    Trade("2330.TW", Lm_BS::Buy, 1000);
    Trade("2303.TW", Lm_BS::Buy, 1000, Lm_OT::Margin);
    Trade("FIMTXN*1.TF", Lm_BS::Buy, 1);
    Trade("00005.HK", Lm_BS::Buy, GetKey("00005.HK").GetLotSize());
    input::PictureSheet sheet;
    // Counted after the trades and again at the end: opening the tabs must not have sent an order.
    const int orders = static_cast<int>(QueryOrders(AccountKind::Securities).size());
    std::vector<CString> empty;
    for (const CTradeGroupDoc& group : CTradeLayout::Read().groups) {
        for (int place = 0; place < std::ssize(group.views); ++place) {
            if (!CanCreateTradeView(group.views[place])) continue;
            // Only a container tells in its data how many tabs it has. For other views the
            // attribute may mean something else, so they count as having none.
            const int inner = group.views[place].GetAttribute(tradekey::Class) == "CViewTabContainer"
                                  ? group.views[place].GetInt(tradekey::ViewData)
                                  : 0;
            // Without inner tabs this runs once, with -1; with two of them it runs for 0 and 1.
            for (int tab = inner > 0 ? 0 : -1; tab < inner; ++tab) {
                SCOPED_TRACE(Format("%d, %d, %d", group.id, place, tab));
                ASSERT_TRUE(Trading().SelectTradeView(group.id - kFirstGroupID, place, tab));
                input::Settle();
                // Views of other kinds have no status to read; they only have to open and be
                // pictured.
                if (auto* const view = dynamic_cast<CViewStrategyTitleBase*>(GetView())) {
                    EXPECT_TRUE(Await([&] { return !view->IsQuerying(); }));
                    const CString status = view->GetDlgItem(CViewStrategyTitleBase::kStatus.value)->GetWindowText();
                    EXPECT_EQ(status.find("失败"), CString::npos) << status;
                    auto* const list = dynamic_cast<CViewStrategyTitleReport*>(view);
                    // Empty lists are collected and not reported one by one, so that the
                    // comparison at the end names all of them at once and also notices when an
                    // expected one has filled.
                    if (list && list->GetReport().GetRowCount() == 0)
                        empty.push_back(Format("%d/%d/%d", group.id, place, tab));
                }
                input::Settle();
                sheet.Add(*GetView());
            }
        }
    }
    sheet.Save("accounts-tabs");
    // He has chosen and follows no strategy, and has no long-lasting orders.
    EXPECT_EQ(Join(empty, " "), "502/4/-1 502/5/-1 509/2/0 509/2/1");
    EXPECT_EQ(std::ssize(QueryOrders(AccountKind::Securities)), orders);
}
} // namespace
