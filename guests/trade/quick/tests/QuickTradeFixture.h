// A quick-trade window that is opened from the menu of a running program, whose market stands still.
#pragma once

#include "frame/MainFrame.h"
#include "kyUI/HtmlMessage.h"
#include "resources/commands/QuickTrade.h"
#include "resources/commands/Trading.h"
#include "resources/dialogs/QuickTrade.h"
#include "resources/texts/OrderForms.h"
#include "services/KywMgr.h"
#include "testing/Hurry.h"
#include "testing/Steps.h"
#include "trade/book/TradeWindows.h"
#include "trade/login/MgrLm2.h"
#include "trade/quick/QuickTradeDlg.h"
#include "trade/testing/TestTrader.h"
#include "ui/Pointer.h"
#include "ui/Popup.h"
#include "ui/Seen.h"

// Searches depth first: a child is tested, then its own descendants, before its next sibling. Both
// the control's type and its id must match, so a window with the right id but another class is
// passed over and searched further. The window passed in is not tested itself, and null comes back
// when nothing below it fits.
template <class Control>
Control* Find(CWnd& window, int id)
{
    for (CWnd* const child : window.GetChildren()) {
        if (auto* const control = dynamic_cast<Control*>(child); control && child->GetDlgCtrlID() == id) return control;
        if (Control* const found = Find<Control>(*child, id)) return found;
    }
    return nullptr;
}

// Opens the window by the menu's command, brings it to a known state, and gives tests rows counted
// from the last price in place of fixed points and prices. The kind given at construction chooses
// the layout, the command and the windows that are looked up, so these agree. Open or OpenReady
// has to come before Window, Ladder and whatever is built on them.
class CQuickTradeFixture : public testing::Test, public CTestTrader
{
protected:
    using enum Lm_BS;
    static constexpr AccountKind kStocks = AccountKind::Securities;

    explicit CQuickTradeFixture(TradeWindow kind = TradeWindow::QuickTrade5) : kind_(kind) {}
    const LadderLayout& GetLayout() const { return kind_ == TradeWindow::QuickTrade5 ? kLadder5 : kLadder4; }
    CommandId GetCommand() const
    {
        return kind_ == TradeWindow::QuickTrade5 ? cmd::OpenTouchTrade : cmd::OpenQuickTrade;
    }

    CMainFrame& Frame() { return GetProgram().GetFrame(); }
    // Asks the list of trade windows anew at each call, so it follows windows that are closed and
    // opened again. Null while nothing stands in that slot, as after a declined risk warning.
    CQuickTradeDlg* GetDialog(int slot = 0) const
    {
        return dynamic_cast<CQuickTradeDlg*>(CTradeWindows::Get().Find(kind_, slot));
    }
    // Follows GetDialog without a check, so the slot must hold an open window.
    CQuickTradeWnd& Window(int slot = 0) { return GetDialog(slot)->GetWindow(); }
    CQTPriceWnd& Ladder() { return Window().GetLadder(); }

    // With a key in the warning that comes with the first one.
    void Open(int answer = VK_RETURN)
    {
        // The warning comes up while the command is still running, so its answer has to be given
        // from within During. After VK_ESCAPE no window exists, and Window() must not be called.
        input::During({[answer] { input::PressKey(answer); }}, [this] { Frame().ExecuteCommand(GetCommand()); });
        input::Settle();
    }
    // One click orders one lot, and nothing is asked.
    void OpenReady(const CString& symbol)
    {
        SetCursorPos({}); // rests on no price
        Open();
        GetDialog()->MoveWindow({0, 0, 760, 690});
        CQTModeData& settings = Window().GetSettings();
        settings.dblClk = false;
        settings.mitEnable = settings.showFullMatch = true;
        Window().ResetSettings(settings);
        SetConfirmation(false);
        GetKey(symbol);
        // A failed ASSERT leaves this helper alone; the test that called it goes on with the
        // failure recorded.
        ASSERT_TRUE(Window().SetSymbol(symbol));
        Window().GetQuickBar().SetVolume(1);
        // The rows are made from prices that arrive later. Until then there is no centre from
        // which At and PriceAt could count.
        ASSERT_TRUE(Await([this] { return Ladder().GetRows().GetCount() > 3; }));
        input::Settle();
    }
    void SetConfirmation(bool confirms)
    {
        // The choice is kept by trader and by the name of the settings file, so it holds for
        // whoever trades at the time of this call, not for a customer who takes over later.
        const CString ladders = Window().GetSettings().GetFileName();
        DealMgr()->GetTradeSetting().SetConfirmation(confirms, DealMgr()->GetTrader(), ladders);
    }
    // A page of the open settings, by the place of its tab.
    static void LookAtSettings(int tab, const CString& picture)
    {
        // Takes the active window for the sheet, so this has to run while the sheet is open, as a
        // step of During.
        CWnd& sheet = *GetActiveWindow();
        input::Click(*sheet.GetDlgItem(dialog::QuickTradeSheet::Pages.value), {tab, 12});
        input::Settle();
        // Compared with an empty list rather than counted, so that a failure prints the texts that
        // are cut.
        EXPECT_EQ(input::FindCutTexts(sheet), std::vector<CString>());
        input::SavePicture(sheet, picture);
    }
    void TradeByKeys()
    {
        // The flag is changed in place, so ApplySettings has to follow before the focus moves.
        // Keys trade while the ladder has the focus, not while a box beside it has.
        Window().GetSettings().hotKeys = true;
        Ladder().ApplySettings();
        Window().FocusLadder();
        TellOfTurn(Ladder()); // he has clicked there
    }
    // Reads one pixel near the left edge of the ladder. It depends on the exact shade of the
    // frame: another red there answers false.
    bool IsMarkedForKeys() { return input::PixelOf(Ladder(), {2, 100}) == RGB(241, 102, 112); }
    // After his press in another window the program brings the ladder forward, and he presses these at once.
    void TapAsItComesForward(std::initializer_list<int> keys)
    {
        Frame().SetForegroundWindow();
        input::Settle();
        input::Click(Frame().GetStatusBar(), {2, 2});
        // Made after the click in the main window and kept to the end, so that bringing the ladder
        // forward and pressing the keys both fall within his hurry.
        const input::Hurry customer;
        GetDialog()->SetForegroundWindow();
        input::Settle();
        Tap(keys);
        input::Settle();
    }
    static void Tap(std::initializer_list<int> keys)
    {
        // Each key goes down and up before the next one. Nothing settles in between, so the caller
        // decides when the program catches up.
        for (const int key : keys)
            for (const bool isDown : {true, false})
                input::HoldKey(key, isDown);
    }
    void OpenWithTwoAccounts(const CString& symbol)
    {
        LogIn("second");
        DealMgr()->UpdateAccount(kService);
        OpenReady(symbol);
    }
    // Demo and the second customer, who take turns by the menu.
    void LogInBoth()
    {
        // Nobody may be logged in when demo comes as the first user. The order also gives the
        // places in the menu on which TurnTo relies: demo first, the second customer after him.
        LogOut();
        for (const auto& [customer, purpose] :
             {std::pair("demo", LoginPurpose::First), {"second", LoginPurpose::FurtherUser}}) {
            bool isDone = false;
            // An empty text means success. A failure is recorded with its words, and isDone is set
            // all the same, so the wait below ends either way.
            const auto end = [&isDone](const CString& failure) {
                EXPECT_EQ(failure, CString());
                isDone = true;
            };
            const int service = GetServices()->GetMgrLm().FindServiceIndex(kService);
            GetMgrLm2()->HandleConn(service, {customer, "demo"}, purpose, end);
            ASSERT_TRUE(Await([&isDone] { return isDone; }));
        }
    }
    // True: he was asked about the risk of the open ladders, and has answered with this key.
    bool TurnTo(const CString& customer, int answer = VK_RETURN)
    {
        bool isAsked = false;
        const auto read = [&] {
            isAsked = dynamic_cast<CHtmlMsgDlg*>(GetActiveWindow()) != nullptr;
            // The ladder is hidden just as long as the question stands, so exactly one of the two
            // holds.
            EXPECT_NE(GetDialog()->IsWindowVisible(), isAsked);
            // Without a question the key would go to whatever window is active.
            if (isAsked) input::PressKey(answer);
        };
        input::During({read}, [&] {
            // Offset 0 is demo; any other name counts as 1.
            Frame().ExecuteCommand({cmd::SwitchTradingUser.first + (customer == "demo" ? 0 : 1)});
            EXPECT_EQ(DealMgr()->GetTrader(), customer);
            input::Settle();
        });
        return isAsked;
    }
    void ChooseAccount(int place)
    {
        auto& box = *Find<CComboBox>(*Window().GetQuickBar().GetForm(), CMiniTradeBase::Account);
        // A place of -1 passes this and leaves the box without a choice, which some tests want.
        ASSERT_LT(place, box.GetCount());
        box.SetCurSel(place);
        // As with the combo box of Windows, a choice made by the program tells the parent nothing,
        // so the notice is sent by hand.
        box.NotifyParent(CBN_SELCHANGE());
    }
    CPoint At(LadderCell cell, Lm_BS side, int rowsBelow)
    {
        // Rows are numbered from the top, so a positive count lies below the last price and is
        // cheaper: with the centre in row 40, 6 means row 46 and -1 means row 39. The point is one
        // of the grid and names that price only until the rows move.
        CLadderGrid& grid = Ladder().GetGrid();
        return grid.GetCell(Ladder().GetRows().GetCentre() + rowsBelow, GetLayout().Find(cell, side))
            .rect.CenterPoint();
    }
    // It comes with the next refresh.
    CPoint AwaitButton(LadderCell cell, Lm_BS side, int rowsBelow)
    {
        // Row and column are worked out in each try, since the centre may move while it waits.
        EXPECT_TRUE(Await([&] {
            const int row = Ladder().GetRows().GetCentre() + rowsBelow, column = GetLayout().Find(cell, side);
            return Ladder().GetGrid().GetRowRecord(row)->GetItem<CQTReportItemButton>(column)->IsShown();
        }));
        return At(cell, side, rowsBelow);
    }
    double PriceAt(int rowsBelow)
    {
        // The rows keep prices as whole numbers; ToOrderPrice gives the form that an order
        // carries, so the result can be compared with COrder::Price.
        const CLadderRows& rows = Ladder().GetRows();
        return ToOrderPrice(Ladder().GetSymbol(), rows.GetPrice(rows.GetCentre() + rowsBelow));
    }
    // What he has just been told beside the ladder, and closes.
    static CString TakeNotice()
    {
        // Takes the first popup that has words in its control 1 and closes it, so a second call
        // finds the next one or returns an empty text. The words are copied before the window
        // goes, since the control goes with it.
        for (CPopup* const shown : CPopup::GetShown()) {
            const CWnd* const told = shown->GetDlgItem(1);
            const CString text = told ? told->GetWindowText() : CString();
            if (text.empty()) continue;
            shown->DestroyWindow();
            return text;
        }
        return {};
    }
    static bool IsToldToPressAgain()
    {
        // Leaves the popup open, unlike TakeNotice, so it can be asked repeatedly and also shows
        // that the words have gone by themselves.
        return std::ranges::any_of(CPopup::GetShown(), [](CPopup* shown) {
            const CWnd* const told = shown->GetDlgItem(1);
            return told && told->GetWindowText() == CString(text::FormPriceIsNew);
        });
    }
    static COLORREF GetInk(CSideTable& table, int row, int column)
    {
        ReportMetrics metrics;
        table.GetRecords().GetAt(row)->GetItem<CCustomRecordItem5>(column)->GetItemMetrics({}, metrics);
        return metrics.color;
    }
    std::vector<COrder> AwaitOrders(std::size_t count, AccountKind market = kStocks)
    {
        // Waits for at least so many and then insists on exactly so many, which catches an order
        // sent twice if it is there by then. The resize lets callers use the first elements even
        // after a failure: missing ones are filled with empty orders.
        std::vector<COrder> orders;
        EXPECT_TRUE(Await([&] { return (orders = QueryOrders(market)).size() >= count; }));
        EXPECT_EQ(orders.size(), count);
        orders.resize(count);
        return orders;
    }

private:
    const TradeWindow kind_;
};
