// What each key does to an order while keys trade: from the rows of a ladder, and from each box around them.
#include "kyTrade/TradeCenter.h"
#include "trade/quick/tests/QuickTradeFixture.h"
#include "trade/testing/SlowAnswers.h"
#include "trade/touch/TaskMgr.h"
#include "trade/touch/TouchRights.h"
#include "ui/OpenMenu.h"

namespace
{
const CString kStock = "2330.TW";

// Presses key after key at one place and writes down what each has done. Prepare sets the scene,
// Note puts the window back before each press, and TakeEffect reads the result and restores the
// resting orders that a key has used up.
class LadderKeys : public CQuickTradeFixture, public testing::WithParamInterface<TradeWindow>
{
protected:
    using Done = std::map<CString, CString>; // by each key that has done something

    LadderKeys() : CQuickTradeFixture(GetParam()) {}

    // One rests on each side, and in the ladder that has them one waits for a touch.
    void Prepare()
    {
        OpenReady(kStock);
        if (GetParam() == TradeWindow::QuickTrade5) {
            CTouchRights::Ask();
            ASSERT_TRUE(Await([this] { return CTouchRights::Has(GetAccount(kStocks)); }));
            for (const auto& [side, row] : {std::pair(Buy, 2), std::pair(Sell, -2)})
                input::Click(Ladder().GetGrid(), At(LadderCell::Touched, side, row));
            input::Settle();
            // The assignment within the check sets the count that TakeEffect compares with later.
            ASSERT_EQ(CTaskMgr::Get().GetTaskCount(), armed_ = 2);
        }
        TradeByKeys();
        LetRest();
    }
    // Sees to one working order on each side, then holds back the answers of the server. What the
    // next key sends thus stays unanswered long enough for TakeEffect to find it.
    void LetRest()
    {
        const std::vector<COrder> orders = QueryOrders(kStocks);
        for (const Lm_BS side : {Buy, Sell}) {
            COrder order = MakeOrder(kStock, side, 1000);
            const auto rests = [&](const COrder& each) { return each.BS == side && each.IsWorking; };
            // An order is sent only where none rests on that side: a key that cancelled the buys
            // costs one new buy, and the sale stays as it is.
            ASSERT_TRUE(std::ranges::any_of(orders, rests) || Send(order).accepted == 1) << order.ErrMsg;
            const int price = GetLadderPrice(kStock, order.PT, order.Price);
            ASSERT_TRUE(Await([&] { return Window().GetOrderSum(side, price).isOpen; }));
        }
        // Only now, as the orders above need their answers before the ladder shows them.
        answers_.emplace();
    }
    // Names what is still awaited on each side, buys before sales, then any change in the number
    // of touch orders. A key that cancels both sides gives "cancel buy cancel sell".
    CString TakeEffect()
    {
        CString done;
        for (const Lm_BS side : {Buy, Sell}) {
            bool isAtMarket = false;
            // The callback keeps the price type on the way, because FindAwaited returns only the
            // kind of request.
            const auto act = DealMgr()->FindAwaited(CDealMgr::Awaited::All, [&](const COrder& order) {
                isAtMarket = IsAtMarket(order.PT);
                return order.BS == side;
            });
            if (!act) continue;
            const char* const what = *act == AUTH_OPTION::Cancel ? "cancel" : isAtMarket ? "at market" : "order";
            done += Format("%s %s ", what, side == Buy ? "buy" : "sell");
        }
        // The new count becomes the one to compare with, so a change is told once, by the key that
        // has made it.
        if (std::exchange(armed_, CTaskMgr::Get().GetTaskCount()) != armed_) done += "touch";
        // After a key without effect the answers stay held and the orders are as they were, so
        // there is nothing to restore.
        if (done.empty()) return {};
        // The order matters: the answers must arrive, and the holding back must end, before
        // LetRest can wait for answers to orders of its own.
        answers_->Release();
        AwaitAnswers();
        answers_.reset();
        LetRest();
        return Trim(done);
    }
    // Also those that lie on the figures of the number pad without Num Lock.
    Done PressAllKeys(CWnd& place)
    {
        Done done;
        Note(done, "one without a number, as Caps Lock", place, [] {
            input::HoldKey(0, true), input::HoldKey(0, false);
        });
        // Each way of holding Shift, Control and Alt that is tried here goes with all codes, as a
        // combination may act where the plain key does not.
        for (const Keys& held : {Keys(),
                                 Keys{.shift = true},
                                 Keys{.control = true},
                                 Keys{.alt = true},
                                 Keys{.control = true, .shift = true}}) {
            for (int code = 1; code < 256; ++code) {
                const bool hides = held.control && (code == VK_F1 || code == VK_F1 + 1); // the program
                // Escape is left out because Note itself uses it to get out of menus and codes
                // that were begun.
                if (GetKeyName(code).empty() || code == VK_ESCAPE || hides) continue;
                const CString name = GetKeyName(code, held);
                Note(done, name, place, [&] { input::PressKey(code, held); });
                if (GetPadFigure({.code = code, .isOnPad = true}))
                    Note(done, "pad " + name, place, [&] { input::PressPadKey(code, held); });
            }
        }
        return done;
    }
    // Each press must start from the same state, or the effect of one key would be put down to the
    // next. So symbol, volume, code and focus are set back first, and only then is the key
    // pressed.
    void Note(Done& done, const CString& name, CWnd& place, const std::function<void()>& press)
    {
        if (Window().GetSymbol() != kStock) Window().SetSymbol(kStock);
        if (Window().GetQuickBar().GetVolume() != 1) Window().GetQuickBar().SetVolume(1);
        const CWnd& code = *Window().GetQuickBar().GetForm()->GetDlgItem(CMiniTradeBase::Symbol);
        if (code.HasFocus() && &place != &code) input::PressKey(VK_ESCAPE); // he has begun one over the rows
        // Letters from earlier presses would otherwise pile up in the box and make another code of
        // it.
        if (&place == &code) place.SetWindowText(kStock);
        if (!place.HasFocus()) place.SetFocus();
        press();
        // An open menu would swallow the next key.
        if (IsMenuOpen()) input::PressKey(VK_ESCAPE);
        CString effect = TakeEffect();
        // Return and Tab are expected to leave a box, so that alone is not noted for them; an
        // order they caused still would be.
        const bool goesOn = Find(name, "Return") >= 0 || Find(name, "Tab") >= 0;
        if (dynamic_cast<CEdit*>(&place) && !goesOn && Ladder().GetGrid().HasFocus()) effect += "to the rows";
        if (!effect.empty()) done[name] = effect;
    }
    static void ListBoxes(CWnd& window, std::vector<CWnd*>& boxes)
    {
        for (CWnd* const child : window.GetChildren()) {
            // A hidden or disabled window is skipped with all that it contains.
            if (!child->IsWindowVisible() || !child->IsWindowEnabled()) continue;
            if (dynamic_cast<CEdit*>(child) || dynamic_cast<CComboBox*>(child)) boxes.push_back(child);
            ListBoxes(*child, boxes);
        }
    }

private:
    std::optional<CSlowAnswers> answers_;
    int armed_ = 0;
};

// Shift with the space key belongs to the desktop.
TEST_P(LadderKeys, DoToAnOrderWhatThisTableSaysAndFromABoxOnlyLeadToTheRows)
{
    // The maps are compared as a whole: a key that is missing here must do nothing, and one that
    // does more than its entry says fails as well.
    const Done byTheRows{{"Left", "order buy"},
                         {"Right", "order sell"},
                         {"Shift+Left", "at market buy"},
                         {"Shift+Right", "at market sell"},
                         {"Space", "cancel buy cancel sell"},
                         {"/", "cancel buy"},
                         {"Shift+/", "cancel buy"},
                         {"*", "cancel sell"},
                         {"Shift+*", "cancel sell"}};
    Prepare();
    EXPECT_EQ(PressAllKeys(Ladder().GetGrid()), byTheRows);
    std::vector<CWnd*> boxes;
    ListBoxes(*GetDialog(), boxes);
    // Without boxes the loop below would pass without having checked anything.
    EXPECT_GE(boxes.size(), 6U);
    Done fromAnEdit;
    // The same effect is expected with and without Shift. In a combo box no key may do anything
    // that Note would write down.
    for (const char* const key : {"Left", "Right", "Up", "Down", "Space", "/", "*"})
        fromAnEdit[key] = fromAnEdit[Format("Shift+%s", key)] = "to the rows";
    for (CWnd* const box : boxes)
        EXPECT_EQ(PressAllKeys(*box), dynamic_cast<CEdit*>(box) ? fromAnEdit : Done()) << box->GetDlgCtrlID();
}

INSTANTIATE_TEST_SUITE_P(Kinds, LadderKeys, testing::Values(TradeWindow::QuickTrade4, TradeWindow::QuickTrade5));
} // namespace
