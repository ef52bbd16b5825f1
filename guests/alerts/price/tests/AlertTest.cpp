// From an alert that the customer sets to the notice that it was met.
#include "alerts/price/KyAlertMgr.h"

#include "RvProxy/testing/TestFeed.h"
#include "ZelkSymbolAlertData/SymbolAlertData.h"
#include "alerts/price/AlertPopup.h"
#include "base/UserFolders.h"
#include "chart/AlertPrices.h"
#include "core/File.h"
#include "frame/MainFrame.h"
#include "kyStock/CurrentQuote.h"
#include "program/FrameMgr.h"
#include "program/MiniMode.h"
#include "resources/commands/Connection.h"
#include "resources/commands/Symbols.h"
#include "resources/dialogs/Alerts.h"
#include "resources/texts/Alerts.h"
#include "resources/texts/Lists.h"
#include "services/KywMgr.h"
#include "services/Pushes.h"
#include "testing/Hurry.h"
#include "testing/Steps.h"
#include "testing/TestProgram.h"
#include "ui/Lists.h"
#include "ui/Popup.h"

#include <gtest/gtest.h>

namespace
{
// Code with its market suffix. OfferOrdersForWhatIsTradedAlone compares this very pointer, so its
// loop has to hold the constant itself and not a copy of the text.
constexpr const char* kStock = "2330.TW";
constexpr const char* kIndex = "TSE.TW";
using Item = dialog::AlertSetup;

// In place of the order forms.
class COrderTaker : public CFramePart
{
public:
    // Take runs when the frame gets WM_ALERTORDER, so a test can see which order a notice has
    // asked for without an order form being there.
    explicit COrderTaker(CMainFrame&) { On(WM_ALERTORDER, &COrderTaker::Take); }
    void Take(AlertOrder order) { taken = std::move(order); }

    // Static, as the tests have no hold on the part itself. It outlives a single order, so a test
    // that waits for the next one has to reset it first.
    static inline std::optional<AlertOrder> taken;
};
const FramePart<COrderTaker> orderTaker;

// Each test starts logged in, with 2330.TW at 100.00. The feed counts prices in hundredths,
// whereas the alerts hold theirs as text, so the alert "103" belongs to SetPrice(10300). Steps
// that need an open dialog are handed to input::During, together with the call that opens it.
class Alerts : public testing::Test
{
protected:
    Alerts()
    {
        // The American exchange is there so that a symbol can be known and still be refused:
        // IBM.US gives Refusal::NoRight.
        feed->exchanges.push_back({kExchUS, "美股", 20261224});
        feed->symbols = {MakeStock(kStock, "台积电"), MakeStock("2317.TW", "鸿海"), MakeStock("IBM.US", "IBM")};
        // Means IBM.US, the last one so far. It has to stand before the index is added below, or
        // back() would be another symbol.
        feed->symbols.back().exchange = kExchUS;
        feed->symbols.front().tradeID = "2330";
        feed->symbols.push_back(MakeStock(kIndex, "加权指数"));
        feed->symbols.back().type = kTypeMarketIndex;
        // Has to come before the login, so that a price of 100.00 is there when the program asks
        // for it. 2317.TW gets no quote here, which the test of a price that comes late relies on.
        SetPrice(10000);
        program.LogIn(kStock);
    }

    // The price is the day's high as well, so going from 101 back to 100 lowers the high too. Use
    // the other overload where the high has to stay above the price.
    void SetPrice(int price) { SetPrice(price, price); }
    // With (10300, 10250) the day has touched 103.00 but the last trade was at 102.50.
    void SetPrice(int high, int price)
    {
        // Reference and low stay fixed at 100.00 and 99.00. So a change equals the price less 100,
        // and an alert at 95 or 96 isn't reached by the day's low.
        Fields quote;
        for (const FieldValue& value : {FieldValue{field::ReferencePrice, 10000},
                                        FieldValue{field::Price, price},
                                        FieldValue{field::High, high},
                                        FieldValue{field::Low, 9900}})
            quote.Set(value);
        feed->SetQuote(kStock, quote);
    }
    // The last one shown is taken for the newest notice. Null while there is none, so wait for it
    // before using it.
    static CPopup* FindPopup() { return CPopup::GetShown().empty() ? nullptr : CPopup::GetShown().back(); }
    template <class Wanted>
    static Wanted& Control(ControlId<Wanted> id)
    {
        // Looks in the active window, which must be a dialog: the cast to a reference throws for
        // any other window. Call it from within a step, while the dialog is open.
        return *dynamic_cast<CDialog&>(*GetActiveWindow()).GetDlgItem(id);
    }
    // Asked for anew at each call, as program.Restart() may put another manager in place of the
    // one before.
    static CKyAlertMgr& Manager() { return *GetKyAlertMgr(); }

    // Has to stand before the program, which is built with it: members are made in the order of
    // their declaration and destroyed in the reverse one.
    std::shared_ptr<TestFeed> feed = std::make_shared<TestFeed>();
    CTestProgram program{feed};
};
} // namespace

TEST_F(Alerts, SetFromASymbolsMenuComesAsANoticeAndIsInTheHistory)
{
    CMainFrame& frame = program.GetFrame();
    EXPECT_FALSE(frame.GetCommandFace(cmd::SymbolAlert).IsEnabled()) << "he has not pointed at a symbol yet";
    // What follows the bar must not get into the alert: the row read below says plain 2330.TW.
    frame.SetMenuSymbol(CString(kStock) + "|1,abc");
    CString shown;
    // The steps run while the command keeps the dialog open. The first one adds the alert, the
    // second reads the row and leaves with Enter, as nothing more has been typed.
    input::During({[] {
                       input::Type("101.5"); // the price is chosen already
                       input::PressKey(VK_RETURN);
                   },
                   [&shown] {
                       const CListCtrl& list = Control(Item::Alerts);
                       // Symbol, name, condition and state, each followed by a blank, hence the
                       // blank at the end of the expected text.
                       for (int column = 0; column < 4; ++column)
                           shown += list.GetItemText(0, column) + " ";
                       input::SavePicture(*GetActiveWindow(), "alert-setup");
                       input::PressKey(VK_RETURN);
                   }},
                  [&frame] { EXPECT_TRUE(frame.ExecuteCommand(cmd::SymbolAlert)); });
    EXPECT_EQ(shown, "2330.TW 台积电 成交价 到达 101.5 监控中 ");
    EXPECT_EQ(listAlertPrices(kStock), std::vector{101.5});

    EXPECT_FALSE(FindPopup());
    // From 100.00 to 102.00 without a trade at 101.50: passing a price counts as reaching it.
    SetPrice(10200);
    ASSERT_TRUE(Await([] { return FindPopup() != nullptr; }));
    input::SavePicture(*FindPopup(), "alert-popup");
    EXPECT_TRUE(listAlertPrices(kStock).empty()) << "a chart draws no alert that is over";
    ASSERT_EQ(GetIZelkSymbolAlertData()->GetHistory().size(), 1u);
    // The history names the alert by its condition, in the same words as the third column of the
    // dialog.
    EXPECT_EQ(GetIZelkSymbolAlertData()->GetHistory()[0]->SensorName, "成交价 到达 101.5");
    EXPECT_TRUE(frame.ExecuteCommand(cmd::AlertHistory));
    input::Settle();
}

TEST_F(Alerts, ShowTheNewestAndTheOneThatHeReadsAndCountTheOthersThoughHeWasAway)
{
    // Sets one alert for each price from first to last, then lifts the price to the last, which
    // meets them together. The first call starts at 101, so the history then has last - 100
    // entries: 9 after 109, and 11 after 111.
    const auto meet = [this](int first, int last) {
        for (int price = first; price <= last; ++price)
            ASSERT_EQ(Manager().AddAlert(kStock, {.value = std::to_string(price)}), CKyAlertMgr::Refusal::None);
        SetPrice(last * 100);
        ASSERT_TRUE(Await([&] { return GetIZelkSymbolAlertData()->GetHistory().size() == last - 100U; }));
    };
    // One line for each notice: its condition or, where no item has one, its last item, which is
    // the count of the others. Sorted, so that the order on the screen doesn't matter.
    const auto getTold = [] {
        std::vector<CString> told;
        for (const CPopup* const popup : CPopup::GetShown()) {
            const auto& items = popup->GetItems();
            const auto isText = [](const PopupItem& item) { return Find(item.text, "到达") >= 0; };
            const auto condition = std::ranges::find_if(items, isText);
            told.push_back(condition == items.end() ? items.back().text : condition->text);
        }
        std::ranges::sort(told);
        return told;
    };
    // Has to be in the order that getTold sorts into: the count comes first by its first
    // character, then the prices, which sort as text like numbers as they have three digits each.
    const auto list = [](std::initializer_list<int> prices, int others) {
        std::vector<CString> told{Format("另有 %d 则警示", others)};
        for (const int price : prices)
            told.push_back(Format("成交价 到达 %d", price));
        return told;
    };
    // Nine are met and four are shown, 106 to 109, so the count says 5.
    meet(101, 109);
    EXPECT_EQ(getTold(), list({106, 107, 108, 109}, 5));

    CMiniMode& mode = *program.GetFrames().FindPart<CMiniMode>();
    // Two more are met while the program is hidden. Afterwards the four newest are 108 to 111, and
    // the count has grown to 11 - 4 = 7.
    mode.SetMiniModeState(MiniState::Hidden);
    meet(110, 111);
    mode.SetMiniModeState(MiniState::Normal);
    EXPECT_EQ(getTold(), list({108, 109, 110, 111}, 7));
    EXPECT_TRUE(std::ranges::all_of(CPopup::GetShown(), &CPopup::IsWindowVisible));

    CPopup& counting = **std::ranges::find_if(
        CPopup::GetShown(), [](const CPopup* popup) { return Find(popup->GetItems().back().text, "另有") >= 0; });
    input::SavePicture(counting, "alert-count");
    // A click on the count opens the history and takes the count away, which leaves the four
    // notices with a condition.
    input::Click(counting, counting.GetItems().back().rect.CenterPoint());
    EXPECT_TRUE(Await([] { return CPopup::GetShown().size() == 4; }));
    EXPECT_EQ(GetActiveWindow()->GetWindowText(), CString(text::AlertOpenHistory));
}

TEST_F(Alerts, OfferThePriceOfASymbolThatNobodyShowsOnceItHasCome)
{
    const auto look = [this] {
        const CEdit& value = Control(Item::Value);
        // 2317.TW has had no quote yet, so there is nothing to offer.
        EXPECT_EQ(value.GetWindowText(), "");
        feed->SetQuote("2317.TW", {{field::Price, 10050}});
        EXPECT_TRUE(Await([&value] { return value.GetWindowText() == "100.50"; })) << value.GetWindowText();
        // The second price shows in the quote line but must leave the value alone: it is offered
        // once, and he may be about to accept or change it.
        feed->SetQuote("2317.TW", {{field::Price, 10100}});
        EXPECT_TRUE(Await([] { return Find(Control(Item::Quote).GetWindowText(), "101.00") >= 0; }));
        EXPECT_EQ(value.GetWindowText(), "100.50");
        input::PressKey(VK_ESCAPE);
    };
    input::During({look}, [this] { Manager().SetupAlert("2317.TW", {}, &program.GetFrame()); });
}

TEST_F(Alerts, SayThatNothingCanMeetThemOnceTheirSymbolHasEnded)
{
    // Added in this order, yet 2317.TW is row 0 below: on opening, the list goes by symbol and not
    // by the time of adding.
    for (const char* symbol : {kStock, "2317.TW"})
        ASSERT_EQ(Manager().AddAlert(symbol, {.value = "103"}), CKyAlertMgr::Refusal::None);
    const auto look = [this] {
        const CListCtrl& list = Control(Item::Alerts);
        EXPECT_EQ(list.GetItemText(0, 3), CString(text::AlertArmed));
        // Ends the symbol of row 0 while the dialog is open. Its state has to change in place, and
        // the row of 2330.TW must stay armed.
        feed->GetReceiver().OnSymbolRemoved("2317.TW");
        EXPECT_TRUE(Await([&list] { return list.GetItemText(0, 3) == CString(text::AlertOfEnded); }));
        EXPECT_EQ(list.GetItemText(1, 3), CString(text::AlertArmed));
        input::PressKey(VK_ESCAPE);
    };
    input::During({look}, [this] { Manager().SetupAlert({}, {}, &program.GetFrame()); });
}

TEST_F(Alerts, AreSetForTheSymbolWhoseNameHeSees)
{
    CString name;
    const auto set = [&name] {
        // The symbol field still holds the mistyped text from the first step. What he types now
        // has to replace it, or no symbol would be found again.
        input::Type("2317");
        name = Control(Item::Name).GetWindowText();
        input::PressKey(VK_RETURN); // from the symbol to its value
        // After each Enter the value field is ready for the next price, so two alerts for one
        // symbol need no way back to the symbol.
        for (const char* price : {"95", "96"}) {
            input::Type(price);
            input::PressKey(VK_RETURN);
        }
        input::PressKey(VK_RETURN); // has done
    };
    const auto mistype = [] { input::Type("nothing"), input::PressKey(VK_RETURN); };
    const auto read = [] { EXPECT_EQ(input::AnswerBox(DialogResult::Ok), CString(text::NoSymbolFound)); };
    // Three steps, as Enter in the first brings up a message box. The second answers it, and only
    // then can the third type into the dialog again.
    input::During({mistype, read, set}, [this] { program.GetFrames().ExecuteCommand(cmd::ManageAlerts); });
    EXPECT_EQ(name, "鸿海");
    ASSERT_EQ(Manager().GetAlerts().size(), 1u);
    EXPECT_EQ(Manager().GetAlerts().begin()->first, "2317.TW");
    // The conditions of a symbol keep the order in which they were added, and their values the
    // text that he typed.
    const std::vector<AlertCondition>& prices = Manager().GetAlerts().begin()->second;
    ASSERT_EQ(prices.size(), 2u);
    EXPECT_EQ(std::pair(prices[0].value, prices[1].value), std::pair(CString("95"), CString("96")));
}

TEST_F(Alerts, OfARowAreDeletedByItsKeyAndEnterLeadsToTheValueOfTheNextOne)
{
    for (const char* symbol : {kStock, "2317.TW"})
        ASSERT_EQ(Manager().AddAlert(symbol, {.value = "103"}), CKyAlertMgr::Refusal::None);
    const auto look = [] {
        CListCtrl& list = Control(Item::Alerts);
        const CString symbol = list.GetItemText(1, 0);
        list.SetFocus();
        // To the last row, which is row 1, the one whose symbol was read above. Enter then has to
        // bring that symbol into the fields.
        input::PressKey(VK_END);
        input::PressKey(VK_RETURN);
        EXPECT_EQ(list.GetItemCount(), 2) << "nobody has typed the price of now";
        EXPECT_TRUE(Control(Item::Value).HasFocus());
        EXPECT_EQ(Control(Item::Symbol).GetWindowText(), symbol);

        list.SetFocus();
        // Down, down again and up is a key that is held until it repeats. It may delete one row
        // only: had the repeat counted, no row would be left.
        for (const bool isDown : {true, true, false})
            input::HoldKey(VK_DELETE, isDown);
        EXPECT_EQ(list.GetItemCount(), 1);
        EXPECT_NE(list.GetItemText(0, 0), symbol);
        input::PressKey(VK_ESCAPE);
    };
    input::During({look}, [this] { Manager().SetupAlert({}, {}, &program.GetFrame()); });
}

TEST_F(Alerts, AreSwitchedOffAndOnByTheirTicksHoweverOften)
{
    for (const CString price : {"103", "104"})
        ASSERT_EQ(Manager().AddAlert(kStock, {.value = price}), CKyAlertMgr::Refusal::None);
    const auto look = [this] {
        CListCtrl& list = Control(Item::Alerts);
        list.SetFocus();
        list.SetCurSel(1);
        // The alert starts switched on, so the first press gives off and each further one the
        // opposite. The manager and the row are compared after each press, so that neither can lag
        // behind the other.
        for (const bool isOn : {false, true, false, true, false}) {
            input::PressKey(VK_SPACE);
            input::Settle();
            // Row 1 of the list is the second condition of the only symbol, so both indices mean
            // the alert at 104.
            EXPECT_EQ(Manager().GetAlerts().begin()->second[1].on, isOn);
            EXPECT_EQ(list.GetItemText(1, 3), CString(isOn ? text::AlertArmed : text::AlertOff));
        }
        input::PressKey(VK_ESCAPE);
    };
    input::During({look}, [this] { Manager().SetupAlert(kStock, {}, &program.GetFrame()); });
}

TEST_F(Alerts, StayWhereTheyAreWhenHeChoosesOneAndDeletesItAndTheNext)
{
    for (const CString symbol : {"2317.TW", kStock})
        for (const CString price : {"103", "104"})
            ASSERT_EQ(Manager().AddAlert(symbol, {.value = price}), CKyAlertMgr::Refusal::None);
    const auto look = [] {
        CListCtrl& list = Control(Item::Alerts);
        const CString other = list.GetItemText(0, 0);
        list.SetFocus();
        // Rows 0 and 1 belong to 2317.TW, 2 and 3 to 2330.TW. After the first deletion the choice
        // has to stay at index 2, now the alert at 104, so that the second press deletes this one.
        // Both rows of 2317.TW are left.
        list.SetCurSel(2);
        for (int times = 0; times < 2; ++times)
            input::PressKey(VK_DELETE);
        EXPECT_EQ(list.GetItemCount(), 2);
        EXPECT_EQ(list.GetItemText(1, 0), other);
        input::PressKey(VK_ESCAPE);
    };
    input::During({look}, [this] { Manager().SetupAlert({}, {}, &program.GetFrame()); });
}

TEST_F(Alerts, AreNotDeletedByAKeyThatWasMeantForTheOneBefore)
{
    for (const CString price : {"103", "104", "105"})
        ASSERT_EQ(Manager().AddAlert(kStock, {.value = price}), CKyAlertMgr::Refusal::None);
    const auto look = [] {
        CListCtrl& list = Control(Item::Alerts);
        list.SetFocus();
        list.SetCurSel(0);
        // While this lives, the presses count as following each other too fast for him to have
        // seen the list change. Without it, as in the test before, two presses delete two rows.
        input::Hurry customer;
        for (int times = 0; times < 2; ++times)
            input::PressKey(VK_DELETE);
        // Three less one: the second press came before he could see which row had moved up, so it
        // is dropped.
        EXPECT_EQ(list.GetItemCount(), 2);
        customer.Wait(1);
        input::PressKey(VK_DELETE);
        EXPECT_EQ(list.GetItemCount(), 1) << "he has seen which one is next";
        dynamic_cast<CDialog&>(*GetActiveWindow()).EndDialog(DialogResult::Ok);
    };
    input::During({look}, [this] { Manager().SetupAlert({}, {}, &program.GetFrame()); });
}

TEST_F(Alerts, StayWhereTheyAreWhenHeAddsOthers)
{
    for (const CString symbol : {"2317.TW", kStock})
        for (const CString price : {"103", "104"})
            ASSERT_EQ(Manager().AddAlert(symbol, {.value = price}), CKyAlertMgr::Refusal::None);
    // Switched off so that the same condition can be added again below. While it is on, a second
    // one would be refused as Exists.
    Manager().SwitchAlert("2317.TW", Manager().GetAlerts().at("2317.TW").front(), false);
    const auto look = [] {
        CListCtrl& list = Control(Item::Alerts);
        // Symbol and condition of each row, from top to bottom. The state is left out, so the two
        // alerts of 2317.TW at 103 read alike.
        const auto read = [&list] {
            std::vector<CString> rows;
            for (int row = 0; row < list.GetItemCount(); ++row)
                rows.push_back(list.GetItemText(row, 0) + " " + list.GetItemText(row, 2));
            return rows;
        };
        std::vector<CString> expected = read();
        // New rows go to the end, even where their symbol already has rows further up. The last
        // pair repeats the alert that is switched off, which has to stay in its row 0 beside the
        // new one.
        for (const auto& [code, price] : {std::pair("2330", "105"), {"2317", "105"}, {"2317", "103"}}) {
            Control(Item::Symbol).SetFocus();
            Control(Item::Symbol).SelectAll();
            input::Type(code);
            input::PressKey(VK_RETURN);
            input::Type(price);
            input::PressKey(VK_RETURN);
            expected.push_back(Format("%s.TW 成交价 到达 %s", code, price));
            EXPECT_EQ(read(), expected);
            EXPECT_EQ(list.GetCurSel(), -1) << "he has chosen none that he could delete";
        }
        list.SetCurSel(0); // the one that is off, and is there once more
        list.SetFocus();
        CButton& remove = Control(Item::Delete);
        input::Click(remove, remove.GetClientRect().CenterPoint());
        // The row at the top has to go and not its double at the end. As both read the same, the
        // order tells them apart: the list must now start with 2317.TW at 104.
        expected.erase(expected.begin());
        EXPECT_EQ(read(), expected);
        EXPECT_EQ(list.GetCurSel(), -1) << "his next click on the button is for the row that he clicks before";
        input::PressKey(VK_ESCAPE);
    };
    input::During({look}, [this] { Manager().SetupAlert({}, {}, &program.GetFrame()); });
}

TEST_F(Alerts, AreNotChosenByAClickThatWasMeantForAnotherOneInTheirPlace)
{
    // None of these is met at 100.00. With more rows than fit, a deletion or an addition can bring
    // another row under the mouse.
    for (int price = 110; price < 140; ++price) // more than the list has room for
        ASSERT_EQ(Manager().AddAlert(kStock, {.value = std::to_string(price)}), CKyAlertMgr::Refusal::None);
    const auto remove = [] { input::PressKey(VK_DELETE); };
    const auto add = [] {
        input::PressKey(VK_RETURN); // from the row to its value
        input::Type("105");
        input::PressKey(VK_RETURN);
    };
    // Both ways in which rows can move are tried, one after the other on the same alerts: the
    // second dialog opens with the 29 that the first has left.
    for (const auto& move : std::vector<std::function<void()>>{remove, add}) {
        const auto look = [&move] {
            CListCtrl& list = Control(Item::Alerts);
            list.SetFocus();
            list.SetCurSel(0);
            input::Hurry customer;
            move();
            // Read after the move, which changes the choice itself: what counts is that the click
            // right after it changes nothing more.
            const int chosen = list.GetCurSel();
            input::Click(list, list.GetClientRect().CenterPoint());
            EXPECT_EQ(list.GetCurSel(), chosen);
            // After this pause the same click at the same place has to choose the row that is
            // there now.
            customer.Wait(1);
            input::Click(list, list.GetClientRect().CenterPoint());
            EXPECT_NE(list.GetCurSel(), chosen) << "he has seen where they are now";
            dynamic_cast<CDialog&>(*GetActiveWindow()).EndDialog(DialogResult::Ok);
        };
        input::During({look}, [this] { Manager().SetupAlert({}, {}, &program.GetFrame()); });
    }
}

TEST_F(Alerts, TakeWhatHeTypesAfterAClickInPlaceOfTheOfferedPrice)
{
    for (const CString symbol : {"", kStock}) { // with one the price has the keyboard from the start
        const auto look = [&symbol] {
            // Without a symbol from the start he types one first, and the offered price has to
            // come for it too.
            if (symbol.empty()) input::Type("2330");
            const CEdit& value = Control(Item::Value);
            EXPECT_EQ(value.GetWindowText(), "100.00");
            // The click would normally put the caret into the offered price, and typing would then
            // give a mix of both. The offer has to stay selected as a whole, so that "95" replaces
            // "100.00".
            input::Click(value, value.GetClientRect().CenterPoint());
            input::Settle();
            input::Type("95");
            EXPECT_EQ(value.GetWindowText(), "95");
            input::PressKey(VK_ESCAPE);
        };
        input::During({look}, [&] { Manager().SetupAlert(symbol, {}, &program.GetFrame()); });
    }
}

TEST_F(Alerts, OfferThePriceThatHeHasPointedAtForItsOwnSymbolAlone)
{
    feed->SetQuote("2317.TW", {{field::Price, 9550}});
    const auto look = [] {
        const auto type = [](const char* code) {
            Control(Item::Symbol).SetFocus();
            Control(Item::Symbol).SelectAll();
            input::Type(code);
        };
        const CEdit& value = Control(Item::Value);
        // The price he pointed at wins over the last trade at 100.00.
        EXPECT_EQ(value.GetWindowText(), "612.00");
        // With another symbol the 612.00 has to go, as it was meant for 2330.TW. The last price of
        // 2317.TW, 95.50, is offered instead.
        type("2317");
        EXPECT_TRUE(Await([&value] { return value.GetWindowText() == "95.50"; })) << value.GetWindowText();
        // Chooses the last field of the list, so the next symbol is typed while the value is no
        // longer a price.
        Control(Item::Field).SetFocus();
        input::PressKey(VK_END);
        type("2330");
        EXPECT_EQ(value.GetWindowText(), "") << "a price is no value for other fields";
        input::PressKey(VK_ESCAPE);
    };
    input::During({look}, [this] { Manager().SetupAlert(kStock, 612.0, &program.GetFrame()); });
}

TEST_F(Alerts, AreThereAfterARestartAndNotForTheNextCustomer)
{
    EXPECT_EQ(Manager().AddAlert(kStock, {.value = "103"}), CKyAlertMgr::Refusal::None);
    // Values are compared as numbers: "103.0" is the same alert as "103".
    EXPECT_EQ(Manager().AddAlert(kStock, {.value = "103.0"}), CKyAlertMgr::Refusal::Exists);
    EXPECT_EQ(Manager().AddAlert(kStock, {.value = "104.00104"}), CKyAlertMgr::Refusal::BadValue);
    // Without this wait the refusal could be that the symbol is unknown, and the missing right
    // would not be tested.
    ASSERT_TRUE(Await([] { return CStaticKey("IBM.US").IsKnown(); }));
    EXPECT_EQ(Manager().AddAlert("IBM.US", {.value = "103"}), CKyAlertMgr::Refusal::NoRight);
    GetServices()->GetMgrKys().Logout();
    input::Settle();
    EXPECT_TRUE(Manager().GetAlerts().empty());
    // The alert at 103 would be met now, but it went with the login and must not be told to
    // whoever sits there.
    SetPrice(10300);
    input::Settle();
    EXPECT_FALSE(FindPopup()) << "nobody is logged in";

    // The alert was set at 100.00 and the price is 104.00 at the next login, so it was passed
    // while nobody watched. It still has to be told, from what was saved.
    SetPrice(10400);
    program.Restart();
    program.LogIn(kStock);
    ASSERT_EQ(Manager().GetAlerts().size(), 1u);
    EXPECT_TRUE(Await([] { return FindPopup() != nullptr; })) << "the price went past it overnight";
}

TEST_F(Alerts, ComeBackIntoTheDialogThatWasOpenWhenTheLoginBroke)
{
    ASSERT_EQ(Manager().AddAlert(kStock, {.value = "103"}), CKyAlertMgr::Refusal::None);
    const auto logInAgain = [this] {
        const CListCtrl& list = Control(Item::Alerts);
        EXPECT_GE(Find(Control(Item::Quote).GetWindowText(), "100"), 0);
        GetServices()->GetMgrKys().EndLogin("broken");
        // The list empties while the dialog stays open: the alerts belong to the login and not to
        // the window.
        EXPECT_EQ(list.GetItemCount(), 0);
        EXPECT_EQ(Find(Control(Item::Quote).GetWindowText(), "100"), -1) << "an old price";
        program.LogIn(kStock);
        EXPECT_EQ(list.GetItemCount(), 1);
        // Reached through its list and not through the active window, so it doesn't matter which
        // window the login has left active.
        dynamic_cast<CDialog&>(*list.GetParent()).EndDialog(DialogResult::Ok);
    };
    input::During({logInAgain}, [&] { Manager().SetupAlert(kStock, {}, &program.GetFrame()); });
}

TEST_F(Alerts, StayWithTheirNoticesWhileTheProgramRenewsTheLogin)
{
    for (const char* value : {"102", "103"})
        ASSERT_EQ(Manager().AddAlert(kStock, {.value = value}), CKyAlertMgr::Refusal::None);
    SetPrice(10200);
    ASSERT_TRUE(Await([] { return FindPopup() != nullptr; }));
    CMgrKys& login = GetServices()->GetMgrKys();
    // Other than a logout, a renewal has to leave the notices on the screen and the alerts being
    // watched.
    login.DoReLogin();
    EXPECT_TRUE(FindPopup()) << "he reads it";
    // The high has touched 103.00 but the price is back at 102.50. The alert counts as met, and
    // the history has to bear 103, not the last price.
    SetPrice(10300, 10250);
    ASSERT_TRUE(Await([] { return GetIZelkSymbolAlertData()->GetHistory().size() == 2; })) << "touched meanwhile";
    EXPECT_EQ(GetIZelkSymbolAlertData()->GetHistory().back()->Price, 103);

    login.Logout();
    EXPECT_EQ(Manager().AddAlert(kStock, {.value = "105"}), CKyAlertMgr::Refusal::LoggedOut);
}

// He may have been away, or have hidden the program.
TEST_F(Alerts, AreToldAgainAfterTheNextLoginUntilHeHasClosedThem)
{
    // The texts of one notice as a single string, to compare a notice before and after a restart.
    const auto read = [](const CPopup& popup) {
        CString texts;
        for (const PopupItem& item : popup.GetItems())
            texts += item.text + "|";
        return texts;
    };
    // The end of the login takes the notices away and leaves the one that tells of it. The next
    // login brings back those he hasn't closed.
    const auto logInAgain = [this] {
        GetServices()->GetMgrKys().EndLogin("double");
        EXPECT_EQ(CPopup::GetShown().size(), 1U) << "only that he has been logged out";
        program.LogIn(kStock);
        input::Settle();
    };
    // Closes by the cross, which is what marks a notice as read. It is found by its id, as it need
    // not have a fixed place among the items.
    const auto closeNewest = [] {
        CPopup& popup = *FindPopup();
        const auto& items = popup.GetItems();
        const auto cross = std::ranges::find(items, kAlertNotice.close, &PopupItem::id);
        input::Click(popup, cross->rect.CenterPoint());
        input::Settle();
    };
    program.GetFrames().FindPart<CMiniMode>()->SetMiniModeState(MiniState::Hidden);
    ASSERT_EQ(Manager().AddAlert(kStock, {.value = "101"}), CKyAlertMgr::Refusal::None);
    SetPrice(10100);
    ASSERT_TRUE(Await([] { return FindPopup() != nullptr; }));
    const CString told = read(*FindPopup());
    // The price falls back before the restart, so a notice made from today's quote would differ
    // from the one told at 101.00.
    SetPrice(10000);
    program.Restart();
    program.LogIn(kStock);
    ASSERT_TRUE(Await([] { return FindPopup() != nullptr; }));
    EXPECT_EQ(read(*FindPopup()), told) << "with its own time and price";

    // Five more beside the one at 101 make six unread ones: four are shown, and a fifth notice
    // counts the other two.
    for (int price = 102; price <= 106; ++price)
        ASSERT_EQ(Manager().AddAlert(kStock, {.value = std::to_string(price)}), CKyAlertMgr::Refusal::None);
    SetPrice(10600);
    ASSERT_TRUE(Await([] { return GetIZelkSymbolAlertData()->GetHistory().size() == 6; }));
    logInAgain();
    CString all;
    // Goes from five notices to none. Closing one must not bring up another from behind the count,
    // or the number would not fall by one each time.
    for (int left = 5; left > 0; --left) {
        ASSERT_EQ(std::ssize(CPopup::GetShown()), left);
        all += read(*CPopup::GetShown().back());
        closeNewest();
        ASSERT_TRUE(Await([&] { return std::ssize(CPopup::GetShown()) == left - 1; }));
    }
    EXPECT_GE(Find(all, Format(text::MoreAlerts, 2)), 0) << all;
    // Nothing comes again, so closing the count has marked the two behind it as read as well.
    logInAgain();
    EXPECT_FALSE(FindPopup()) << "he has read them";
}

// Those of last year's end are older than today's, whatever their month says.
TEST_F(Alerts, OfTodayComeAgainAsTheNewestAndBringThePriceThatWasTraded)
{
    // Clicks on sell in the newest notice and gives back the price that reaches the order forms.
    // The earlier order is cleared first, or the wait would end at once with that one.
    const auto sellFromNewest = [] {
        CPopup& newest = *FindPopup();
        const auto sell = std::ranges::find(newest.GetItems(), CString(text::AlertSell), &PopupItem::text);
        COrderTaker::taken.reset();
        input::Click(newest, sell->rect.CenterPoint());
        EXPECT_TRUE(Await([] { return COrderTaker::taken.has_value(); }));
        return COrderTaker::taken->price;
    };
    CString stored;
    // The stored times bear no year. Today is 12/24, so 12/25 to 12/30 can't be of this year yet
    // and have to count as last year's. Six unread ones give four notices and a count of two.
    for (int day = 25; day < 31; ++day)
        stored +=
            Format("<Condition Field='48' On='0' Value='%d' Triggered='12/%d 09:30:00' Unread='99.50'/>", day, day);
    // He is logged out before the file is replaced, so that the next login reads it and the
    // manager doesn't still hold the alerts from before.
    GetServices()->GetMgrKys().Logout();
    ReplaceFile(GetUserDataFolder() + "\\AlertList.xml",
                "<AlertList><Symbol ID='2330.TW'>" + stored + "</Symbol></AlertList>");
    program.LogIn(kStock);
    ASSERT_TRUE(Await([] { return CPopup::GetShown().size() == 5; })) << "the last of them is a count";
    EXPECT_EQ(sellFromNewest(), 99.5) << "a file without prices";

    // Both are met at once: the price of 100 is at least 95, and the change of 0 is at least -5.
    // Each has to come up as the newest, although its 12/24 looks older than the stored 12/30.
    for (const auto& [field, limit] : {std::pair(field::Price, "95"), {field::Change, "-5"}}) {
        ASSERT_EQ(Manager().AddAlert(kStock, {.field = field, .kind = AlertRule::AtLeast, .value = limit}),
                  CKyAlertMgr::Refusal::None);
        GetServices()->GetMgrKys().Logout();
        program.LogIn(kStock);
        input::Settle();
        // The order gets the traded price of 100 and not the limit. For the change, -5 would be no
        // price at all.
        EXPECT_EQ(sellFromNewest(), 100) << limit;
    }
}

TEST_F(Alerts, AreToldOnceWhenTheLoginIsRenewedAtTheSameMoment)
{
    ASSERT_EQ(Manager().AddAlert(kStock, {.value = "103"}), CKyAlertMgr::Refusal::None);
    SetPrice(10300);
    ASSERT_TRUE(Await([] { return FindPopup() != nullptr; }));
    // Reads the same folder again, as at a renewal. The alert must come back switched off: if it
    // came back as it was before the trade, it would be met and told a second time.
    Manager().ResetFolder(GetUserDataFolder(), {});
    EXPECT_FALSE(Manager().GetAlerts().at(kStock).front().on);
    EXPECT_EQ(CPopup::GetShown().size(), 1u);
}

// Two programs that watch the same alert write it alike, so it stands once in their file.
TEST_F(Alerts, BearTheTimeAndThePriceOfTheTradeThatHasMetThem)
{
    // Keeps the total volume and the high from call to call, hence mutable. Each trade goes both
    // into the list of trades and into the quote. Seconds count from midnight: 36'001 is 10:00:01.
    auto trade = [this, total = 0, high = 10100](int price, int second) mutable {
        high = std::max(high, price);
        feed->AddTrade(kStock, second, price, 1);
        feed->SetQuote(kStock,
                       {{field::Price, price},
                        {field::High, high},
                        {field::Volume, 1},
                        {field::TotalVolume, ++total},
                        {field::Time, second}});
    };
    // Date, time and price of the newest entry once there are that many, or "none" if they don't
    // come in time.
    const auto read = [](std::size_t count) {
        const std::vector<SymbolAlert>& history = GetIZelkSymbolAlertData()->GetHistory();
        if (!Await([&] { return history.size() == count; })) return CString("none");
        const ZelkSymbolAlertCenterDataItem& last = *history.back();
        return Format("%d %06d %.2f", last.TriggerDate, last.TriggerTime, last.Price);
    };
    // The high starts at 101.00, a change of 1, so neither of the alerts at 2 and 3 is met before
    // the next trade.
    trade(10000, 36'000);
    for (const char* change : {"2", "3"})
        ASSERT_EQ(Manager().AddAlert(kStock, {.field = field::Change, .kind = AlertRule::AtLeast, .value = change}),
                  CKyAlertMgr::Refusal::None);
    input::Settle();
    trade(10200, 36'001);
    EXPECT_EQ(read(1), "20261224 100001 102.00");
    feed->Break();
    // The following trades have to fall into the gap, so wait until the program has noticed that
    // its quote is no longer current.
    ASSERT_TRUE(Await([] { return !HasCurrentQuote(kStock); }));
    // Traded from 10:01:01 on, a second apart: 102.50, 103.10, 104.00 and 102.00. A change of 3 is
    // first reached by the second one, at 10:01:02. The last quote alone would show neither this
    // time nor this price, so they have to come from the list of trades.
    for (int second = 36'060; const int price : {10250, 10310, 10400, 10200})
        trade(price, ++second);
    feed->Restore();
    EXPECT_EQ(read(2), "20261224 100102 103.10");
    EXPECT_EQ(Manager().GetAlerts().at(kStock).back().triggered, "12/24 10:01:02");
}

TEST_F(Alerts, OfferOrdersForWhatIsTradedAlone)
{
    // The index stands at 20000.00 and the stock at 100.00, so "at least 95" is met at once for
    // both.
    feed->SetQuote(kIndex, {{field::Price, 2'000'000}, {field::High, 2'000'000}, {field::Low, 2'000'000}});
    for (const char* symbol : {kStock, kIndex}) {
        const bool isTraded = symbol == kStock;
        ASSERT_EQ(Manager().AddAlert(symbol, {.kind = AlertRule::AtLeast, .value = "95"}), CKyAlertMgr::Refusal::None);
        ASSERT_TRUE(Await([&] { return GetIZelkSymbolAlertData()->GetCount(symbol) == 1; }));
        // The notice has one item with this text: a button that can't be used is missing there,
        // whereas the history keeps it but disables it.
        const auto offers = [](TextId order) {
            return std::ranges::count(FindPopup()->GetItems(), CString(order), &PopupItem::text) == 1;
        };
        EXPECT_EQ(offers(text::AlertBuy), isTraded) << symbol;
        EXPECT_EQ(offers(text::AlertSell), isTraded) << symbol;

        EXPECT_TRUE(program.GetFrame().ExecuteCommand(cmd::AlertHistory));
        input::Settle();
        CDialog& history = dynamic_cast<CDialog&>(*GetActiveWindow());
        // The buttons go by the chosen row. Row 0 is the newest alert, so on the second pass it is
        // the one of the index.
        history.GetDlgItem(dialog::AlertHistory::Alerts)->SetCurSel(0);
        input::Settle();
        const auto isOffered = [&](int button) { return history.GetCommandFace(CommandId{button}).IsEnabled(); };
        EXPECT_EQ(isOffered(dialog::AlertHistory::Buy.value), isTraded) << symbol;
        EXPECT_EQ(isOffered(dialog::AlertHistory::Sell.value), isTraded) << symbol;
        EXPECT_TRUE(isOffered(dialog::AlertHistory::Show.value)) << symbol;
        // Closed at the end of each pass, so that the next one opens the history anew and finds it
        // as the active window.
        history.DestroyWindow();
    }
}

// Who was away at night looks in the morning for what he has missed.
TEST_F(Alerts, OfANightAreInTheHistoryUntilTheDayAfterItEnds)
{
    // The server's time is set before the login, which makes it the program's idea of now.
    const auto logIn = [this](const char* time) {
        program.Restart();
        program.GetLoginData().values[{LoginValue::ServerTime, ""}] = time;
        program.LogIn(kStock);
    };
    const auto count = [] { return GetIZelkSymbolAlertData()->GetCount(kStock); };
    logIn("20261228-220000");
    // At 22:00 on the 28th the market already trades for the 29th, so the alert met below belongs
    // to the 29th.
    feed->BeginDay(kExchTW, 20261229);
    SetPrice(10000);
    ASSERT_EQ(Manager().AddAlert(kStock, {.value = "103"}), CKyAlertMgr::Refusal::None);
    // The alert has to see 100.00 before the jump to 104.00.
    ASSERT_TRUE(Await([] { return HasCurrentQuote(kStock); }));
    SetPrice(10400);
    ASSERT_TRUE(Await([&] { return count() == 1; }));
    // Still there on the morning of the 29th, the day it belongs to, and gone on the 30th at
    // 05:00.
    for (const auto& [time, left] : {std::pair("20261229-084600", 1), {"20261230-050000", 0}}) {
        logIn(time);
        EXPECT_EQ(count(), left) << time;
    }
}

TEST_F(Alerts, ThatCannotBeStoredOutlastTheRenewalOfHisLogin)
{
    ASSERT_TRUE(CreateDirectory(GetUserDataFolder() + "\\AlertList.xml")); // no file can take its place
    ASSERT_EQ(Manager().AddAlert(kStock, {.value = "103"}), CKyAlertMgr::Refusal::None);
    // Reads the folder again although the alert couldn't be written there. What is not yet saved
    // has to be kept from memory, or the reading would lose it.
    Manager().ResetFolder(GetUserDataFolder(), {});
    EXPECT_EQ(Manager().GetAlerts().size(), 1u);
}

TEST_F(Alerts, AreSwitchedOffAsTheyWereShownWhateverIsTradedMeanwhile)
{
    ASSERT_EQ(Manager().AddAlert(kStock, {.value = "103"}), CKyAlertMgr::Refusal::None);
    const auto look = [] { return Manager().GetAlerts().at(kStock).front(); };
    AlertCondition shown = look();
    // The dialog may still hold a copy from before the first quote. The side that the price came
    // from is no part of what identifies an alert, so the switch has to find it all the same.
    shown.from = AlertCondition::Side::Unknown; // as before the first quote
    Manager().SwitchAlert(kStock, shown, false);
    EXPECT_FALSE(look().on);
    // Switched on again at 100.00, it has to know this side of 103 once more, or the jump to
    // 104.00 would not count as reaching it.
    Manager().SwitchAlert(kStock, look(), true);
    SetPrice(10400);
    EXPECT_TRUE(Await([] { return FindPopup() != nullptr; })) << "the next trade jumped over it";
    // By now the alert has been met and differs in more than its side from the one that was added.
    // It still has to be found.
    Manager().RemoveAlert(kStock, look());
    EXPECT_TRUE(Manager().GetAlerts().empty());
}

TEST_F(Alerts, OfStrategiesThatComeBeforeHeIsLetInAreThereAfterwardsAndNotForTheNextOne)
{
    CMgrAlert& service = GetServices()->GetMgrAlert();
    // Pushes an alert between the loss of the connection and the next one, where it may not show
    // in the history yet. A second disconnect stands for a login that was given up, and what was
    // waiting has to go with it.
    const auto logIn = [&service](bool isGivenUp) {
        service.Disconnect();
        Manager().OnPush(SensorPush{.kind = 2, .sensor = "S", .text = R"({"Symbol":"2330.TW","Price":101})"});
        EXPECT_TRUE(GetIZelkSymbolAlertData()->GetHistory().empty());
        if (isGivenUp) service.Disconnect();
        service.Connect();
        return GetIZelkSymbolAlertData()->GetCount(kStock, AlertSide::None);
    };
    EXPECT_EQ(logIn(true), 0);
    // One and not two: the alert from the login that was given up has not come back with this one.
    EXPECT_EQ(logIn(false), 1);
}

// The market begins its day later than the alerts' own, so who comes early is still told those of yesterday.
TEST_F(Alerts, OfStrategiesEndWithTheDayOfTheirMarket)
{
    const auto tell = [](const char* time) {
        // The time is sent with milliseconds, so "20261224-132500" goes out with three zeros
        // added.
        Manager().OnPush(SensorPush{
            .kind = 2, .sensor = "S", .text = Format(R"({"Symbol":"2330.TW","TriggerTime_ms":"%s000"})", time)});
    };
    const auto count = [] { return GetIZelkSymbolAlertData()->GetCount(kStock); };
    tell("20261224-132500");
    EXPECT_EQ(count(), 1);
    // The American day begins first and must not decide over 2330.TW, which goes by the day of its
    // own market.
    feed->BeginDay(kExchUS, 20261228);
    feed->BeginDay(kExchTW, 20261228);
    tell("20261228-090100");
    // The alert of the 24th is still there right after the new day has begun: it is taken out a
    // little later, which the next line waits for.
    EXPECT_EQ(count(), 2);
    EXPECT_TRUE(Await([&] { return count() == 1; }));
    // The one that is left has to be the new one: clearing the old day must not take what has come
    // since.
    EXPECT_EQ(GetIZelkSymbolAlertData()->GetHistory().front()->TriggerDate, 20261228);
}
