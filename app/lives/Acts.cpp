// What a customer does with his orders. Each act begins and ends while the program is at rest; what cannot be done just
// then comes to nothing.
#include "exchange/Hours.h"
#include "exchange/HouseFeed.h"
#include "frame/MainFrame.h"
#include "frame/Workspaces.h"
#include "kyReport/Items.h"
#include "kyStock/CurrentQuote.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/StockMgr2.h"
#include "lives/Life.h"
#include "pages/ChildViewWnd.h"
#include "pages/Doc.h"
#include "panes/QuickOrder.h"
#include "quote/QuotePaneWnd.h"
#include "resources/commands/Connection.h"
#include "resources/commands/Pages.h"
#include "resources/commands/QuickTrade.h"
#include "resources/commands/TradeReports.h"
#include "resources/commands/Trading.h"
#include "resources/texts/TradeReports.h"
#include "testing/FindWindow.h"
#include "testing/Hurry.h"
#include "testing/Steps.h"
#include "testing/TestProgram.h"
#include "trade/accounts/AccountWindows.h"
#include "trade/book/TradeWindows.h"
#include "trade/buckets/BucketFloatDlg.h"
#include "trade/frame/FrameTrading.h"
#include "trade/notices/ReportDialogs.h"
#include "trade/quick/QuickTradeDlg.h"
#include "trade/reports/TradeReportPane.h"
#include "trade/reports/quick/QuickReportLayouts.h"
#include "trade/testing/FindVisible.h"
#include "trade/testing/QuickReportPage.h"
#include "trade/touch/TaskMgr.h"
#include "trade/touch/TouchRights.h"
#include "trade/views/QueryView.h"

#include <functional>
#include <gtest/gtest.h>

namespace
{
using life::CChance;
using life::CLife;

constexpr int kSecond = 1'000, kMinute = 60 * kSecond, kHour = 60 * kMinute;

CMiniTradeBase* FindForm()
{
    const CTradeBar* const bar = CFrameTrading::Of(CLife::GetFrame())->GetVisibleTradeBar();
    return bar ? bar->GetActiveTradeDlg() : nullptr;
}

void ClickMiddle(const CWnd& window)
{
    const CSize size = window.GetClientRect().Size();
    input::Click(window, {size.cx / 2, size.cy / 2});
}

bool CanPress(const CMiniTradeBase& form, CMiniTradeBase::Control control)
{
    const CWnd* const button = form.GetDlgItem(control);
    return button && button->IsWindowVisible() && button->IsWindowEnabled();
}

void Press(CMiniTradeBase& form, CMiniTradeBase::Control control)
{
    if (CanPress(form, control)) ClickMiddle(*form.GetDlgItem(control));
}

void ActFor(CLife& life, const CMiniTradeBase& form) { life.ActFor(*form.GetDlgItem(CMiniTradeBase::Account)); }

// In the form that has the keyboard.
void PressEnter(CLife& life)
{
    for (const CWnd* window = GetFocus(); window; window = window->GetParent())
        if (const auto* const form = dynamic_cast<const CMiniTradeBase*>(window)) ActFor(life, *form);
    input::PressKey(VK_RETURN);
}

// --- Without a question

// What he sees of an order as he presses, in the words of the question that he is spared.
life::Promise Read(const COrder& order)
{
    using Words = CTradeFormatUtil;
    COrder dated = order;
    DealMgr()->GetOrderTDate(dated);
    return {.side = Words::FormatSideString(order),
            .product = order.FormatSymbolString(),
            .volume = Words::FormatVolString(order, order.GetOpenVol()),
            .price = Words::FormatPriceString(order),
            .kind = Words::FormatTypeString(order),
            .condition = Words::FormatConditionString(order),
            .account = order.DealAcc,
            .orderNo = order.OrderNo,
            .shown = house::Now(),
            .isForLater = dated.IsPreOrder};
}

// Then what he sees as he presses is his word, unless he is asked after all: his order would wait for its session.
void PressUnasked(CLife& life, life::Wish wish, const COrder& order, const std::function<void()>& press,
                  const CString& ladders = {})
{
    life::Promise promise = Read(order);
    if (!life.GetAccount().empty()) promise.account = life.GetAccount();
    if (promise.isForLater && !DealMgr()->OrdersAhead(order)) return press();
    std::printf("      without a question: %s\n", promise.ToText().c_str());
    life.GetLedger().Agree(wish, {promise});
    CTradePriceSetting& setting = DealMgr()->GetTradeSetting();
    const CString customer = DealMgr()->GetTrader();
    setting.SetConfirmation(false, customer, ladders);
    press();
    setting.SetConfirmation(true, customer, ladders);
}

// A double click is one order, also when the program hears of its second half only once that is answered. On a busy
// machine it hears of that later still.
void PressTwice(CLife& life, CMiniTradeBase& form)
{
    constexpr int kBusy = 1'000;
    const int told = life.GetLedger().CountTold();
    const std::int64_t pressed = GetTickCount();
    Press(form, CMiniTradeBase::Send);
    EXPECT_TRUE(Await([] { return DealMgr()->GetUnanswered() == 0; }));
    if (life.GetLedger().CountTold() > told) return; // he has answered something before he presses again
    const input::Standstill program(static_cast<int>(GetTickCount() - pressed) + kBusy);
    Press(form, CMiniTradeBase::Send);
}

void Send(CLife& life, CChance& chance, CMiniTradeBase& form)
{
    ActFor(life, form);
    const auto press = [&] { PressTwice(life, form); };
    const bool isUnasked = chance.OneIn(4) && CanPress(form, CMiniTradeBase::Send);
    const std::optional<COrder> order = isUnasked ? form.ReadOrder() : std::nullopt;
    if (order) PressUnasked(life, life::Wish::Order, *order, press);
    else press();
}

// --- New orders

CQuotePaneWnd* ShowHisList(CLife& life)
{
    life.GetFrame().GetWorkspaces().UsePageWorkspace();
    life.GetFrame().ExecuteCommand(cmd::GoHome);
    input::Settle();
    auto* const list = FindWindow<CQuotePaneWnd>(*life.GetFrame().GetActiveChildDocument()->GetContentWindow());
    return list && list->IsReady() ? list : nullptr;
}

// A double click on a price of his list, after which he types a volume.
void FillTheForm(CLife& life, CChance& chance)
{
    CQuotePaneWnd* const list = ShowHisList(life);
    if (!list) return;
    CQuoteGridWnd& grid = list->GetGrid(0);
    const int wanted = chance.OneIn(4) ? field::BestAsk : field::BestBid;
    for (int column = 0; column < grid.GetColumnCount(); ++column) {
        if (grid.GetColumnField(column) != wanted) continue;
        const int row = chance.Below(std::max(std::min(list->GetRows().GetCount(), 15), 1));
        input::DoubleClick(grid, grid.GetCellRect(row, column).CenterPoint());
    }
    input::Type(std::to_string(1 + chance.Below(4)));
}

void OrderFromTheList(CLife& life, CChance& chance)
{
    FillTheForm(life, chance);
    PressEnter(life);
}

// He meets it on a page of its market, where its prices are those of now.
void OrderAtAPrice(CLife& life, CChance& chance, const char* symbol)
{
    constexpr int kFields[] = {field::BestBid, field::BestAsk, field::OddBid, field::OddAsk};
    const CStockKey* const key = StockMgr()->AddPoolStockKey(symbol) ? StockMgr()->GetPoolStockKey(symbol) : nullptr;
    if (!key || !Await([key] { return HasCurrentQuote(key->GetID()); })) return;
    if (!QuickOrderFromQuote(life.GetFrame(), *key, kFields[chance.Below(std::size(kFields))], QuickOrder::Fill))
        return;
    input::Settle();
    input::Type(std::to_string(1 + chance.Below(3)));
    PressEnter(life);
}

void OrderOfAnyMarket(CLife& life, CChance& chance)
{
    constexpr const char* kSymbols[] = {
        "0050.TW", "2330.TW", "7502.TW", "FITXN*1.TF", "FIMTXN*1.TF", "00005.HK", "00700.HK"};
    OrderAtAPrice(life, chance, kSymbols[chance.Below(std::size(kSymbols))]);
}

// He may still think about it when the next day begins.
void OrderAsTheDayEnds(CLife& life, CChance& chance)
{
    constexpr int kLastMoment = house::daytime::FuturesClose - 10 * kSecond;
    if (const int left = kLastMoment - house::Now().millisecond; left > 0) life.PassTime(left);
    OrderAtAPrice(life, chance, "FIMTXN*1.TF");
}

// So many that the market takes a part at a time.
void OrderMany(CMiniTradeBase& form, CChance& chance)
{
    form.GoTo(CMiniTradeBase::Volume);
    input::Type(std::to_string(10 + chance.Below(40)));
}

// What stands in the form from the last time, with another side, price or volume.
void OrderFromTheForm(CLife& life, CChance& chance)
{
    using Form = CMiniTradeBase;
    if (Form* const empty = FindForm(); empty && empty->GetOrder().ProdID.empty()) FillTheForm(life, chance);
    Form* const form = FindForm();
    if (!form) return;
    Press(*form, chance.OneIn(4) ? Form::Sell : Form::Buy);
    const Form::Control step = chance.OneIn(2) ? Form::PriceUp : Form::PriceDown;
    for (int steps = chance.Below(5); steps > 0; --steps)
        Press(*form, step);
    if (form->GetOrder().Vol == 0) Press(*form, Form::VolumeUp); // his last order has taken it along
    else if (chance.OneIn(3)) Press(*form, chance.OneIn(2) ? Form::VolumeUp : Form::VolumeDown);
    if (chance.OneIn(4)) OrderMany(*form, chance);
    Send(life, chance, *form);
}

// Far enough below the market to stand for a while: there is something to change, to cancel, and to confuse.
void OrderBelowTheMarket(CLife& life, CChance& chance)
{
    using Form = CMiniTradeBase;
    FillTheForm(life, chance);
    Form* const form = FindForm();
    if (!form) return;
    Press(*form, Form::Buy);
    for (int steps = 1 + chance.Below(15); steps > 0; --steps)
        Press(*form, Form::PriceDown);
    if (chance.OneIn(3)) OrderMany(*form, chance);
    Send(life, chance, *form);
}

// When he looks again the market has taken a part of them.
void OrderManyAndWait(CLife& life, CChance& chance)
{
    FillTheForm(life, chance);
    CMiniTradeBase* const form = FindForm();
    if (!form) return;
    Press(*form, CMiniTradeBase::Buy);
    OrderMany(*form, chance);
    Send(life, chance, *form);
    life.PassTime((5 + chance.Below(120)) * kSecond);
}

// --- Ladders

struct Ladder {
    TradeWindow kind;
    CommandId command;
    const LadderLayout& layout;

    CQuickTradeWnd* Find() const
    {
        auto* const window = dynamic_cast<CQuickTradeDlg*>(CTradeWindows::Get().Find(kind));
        return window && window->IsWindowVisible() ? &window->GetWindow() : nullptr;
    }
};
const Ladder kTouching{TradeWindow::QuickTrade5, cmd::OpenTouchTrade, kLadder5};
const Ladder kReducing{TradeWindow::QuickTrade4, cmd::OpenQuickTrade, kLadder4};

// His rights to orders that wait for a price are known before he arms one, so he sees it at once.
CQuickTradeWnd* OpenLadder(const Ladder& ladder, CChance& chance)
{
    constexpr const char* kSymbols[] = {"2330.TW", "2317.TW", "2454.TW", "2603.TW", "FITXN*1.TF"};
    if (!ladder.Find()) CLife::GetFrame().ExecuteCommand(ladder.command);
    CQuickTradeWnd* const window = ladder.Find();
    if (!window) return nullptr;
    if (&ladder == &kTouching && !window->GetSettings().mitEnable) {
        CQTModeData& settings = window->GetSettings();
        settings.mitEnable = true;
        settings.hotKeys = chance.OneIn(2);
        window->ResetSettings(settings);
    }
    if (!CTouchRights::IsKnown()) {
        CTouchRights::Ask();
        EXPECT_TRUE(Await(CTouchRights::IsKnown));
    }
    const char* const symbol = kSymbols[chance.Below(std::size(kSymbols))];
    StockMgr()->AddPoolStockKey(symbol);
    window->SetSymbol(symbol);
    EXPECT_TRUE(Await([window] { return HasCurrentQuote(window->GetSymbol()); }));
    return window;
}

void OpenALadder(CLife&, CChance& chance) { OpenLadder(chance.OneIn(3) ? kReducing : kTouching, chance); }

struct LadderPlace {
    CQuickTradeWnd* window = nullptr;
    CPoint at;
    int price = 0;
    Lm_BS side = Lm_BS::None;
    explicit operator bool() const { return window != nullptr; }
};

// Cells some rows from the last price, or the buttons that he sees. What he orders there waits for others to come to
// him.
std::vector<LadderPlace> ListPlaces(const Ladder& ladder, LadderCell cell)
{
    constexpr int kFarthest = 6;
    CQuickTradeWnd* const window = ladder.Find();
    if (!window || window->GetLadder().GetRows().GetCount() < 4) return {};
    const CLadderRows& rows = window->GetLadder().GetRows();
    CLadderGrid& grid = window->GetLadder().GetGrid();
    grid.UpdateWindow(); // a press there means the price that is drawn
    const int last = rows.GetPrice(rows.GetCentre());
    std::vector<LadderPlace> places;
    for (int row = std::max(rows.GetCentre() - kFarthest, 0); row <= rows.GetCentre() + kFarthest; ++row) {
        for (const Lm_BS side : {Lm_BS::Buy, Lm_BS::Sell}) {
            const int column = ladder.layout.Find(cell, side);
            const int away = side == Lm_BS::Buy ? last - rows.GetPrice(row) : rows.GetPrice(row) - last;
            if (!rows.IsPrice(row) || column < 0 || (cell == LadderCell::Depth && away <= 0)) continue;
            const auto* const button = grid.GetRowRecord(row)->GetItem<CQTReportItemButton>(column);
            const CRect area = grid.GetCell(row, column).rect; // empty: out of his sight
            if (!area.IsEmpty() && (!button || button->IsShown()))
                places.push_back({window, area.CenterPoint(), rows.GetPrice(row), side});
        }
    }
    return places;
}

// He waits until a press there counts: then it has to do what it says.
LadderPlace PointInto(const Ladder& ladder, LadderCell cell, CChance& chance, Lm_BS side = Lm_BS::None)
{
    CQuickTradeWnd* const window = ladder.Find();
    const bool isAsking = window && !window->GetTopLevel()->IsWindowEnabled();
    if (!window || isAsking) return {};
    const WndPtr<CWnd> front(window->GetTopLevel());
    front->SetForegroundWindow();
    std::vector<LadderPlace> places;
    EXPECT_TRUE(Await([&] {
        // No desktop is there to leave him the keyboard as this list comes up beside his work.
        if (front && dynamic_cast<const CWinActReportDlg*>(GetActiveWindow())) front->SetForegroundWindow();
        places = ListPlaces(ladder, cell);
        return std::ranges::all_of(
            places, [](const LadderPlace& place) { return place.window->GetLadder().GetGrid().WouldCount(place.at); });
    }));
    if (side != Lm_BS::None) std::erase_if(places, [side](const LadderPlace& place) { return place.side != side; });
    return places.empty() ? LadderPlace{} : places[chance.Below(static_cast<int>(places.size()))];
}

// Now and then for more than he can pay.
void OrderFromTheLadder(CLife& life, const Ladder& ladder, CChance& chance)
{
    constexpr int kTooMany = 400;
    if (!ladder.Find()) OpenLadder(ladder, chance);
    const LadderPlace place = PointInto(ladder, LadderCell::Depth, chance);
    if (!place) return;
    place.window->GetQuickBar().SetVolume(chance.OneIn(6) ? kTooMany : 1 + chance.Below(3));
    const auto press = [&place] { input::DoubleClick(place.window->GetLadder().GetGrid(), place.at); };
    CMiniTradeBase& form = *place.window->GetQuickBar().GetForm();
    ActFor(life, form);
    std::optional<COrder> order = chance.OneIn(4) ? form.ReadOrder() : std::nullopt;
    if (!order) return press();
    std::tie(order->BS, order->PT) = std::pair(place.side, Lm_PT::Limit);
    order->Price = ToOrderPrice(order->ProdID, place.price);
    PressUnasked(life, life::Wish::Order, *order, press, place.window->GetSettings().GetFileName());
}
void OrderFromALadder(CLife& life, CChance& chance)
{
    OrderFromTheLadder(life, kReducing.Find() && chance.OneIn(2) ? kReducing : kTouching, chance);
}

life::Armed Describe(const LadderPlace& place)
{
    const CString& symbol = place.window->GetSymbol();
    return {CTradeFormatUtil::GetSideString(place.side),
            RvGetTradeID(symbol),
            place.window->GetQuickBar().GetForm()->GetOrder().Vol,
            ToOrderPrice(symbol, place.price),
            place.window->GetQuickBar().GetAccount().value_or(AccInfo()).tradeID};
}

// Where nothing stands, he orders something for the next time.
void PressInTheLadder(CLife& life, const Ladder& ladder, LadderCell button, CChance& chance)
{
    const LadderPlace place = PointInto(ladder, button, chance);
    if (!place) return OrderFromTheLadder(life, ladder, chance);
    ActFor(life, *place.window->GetQuickBar().GetForm());
    life.Aim(place.window->GetTopLevel()->GetSafeHwnd(), Describe(place));
    input::Click(place.window->GetLadder().GetGrid(), place.at);
}
void CancelInTheLadder(CLife& life, CChance& chance)
{
    PressInTheLadder(life, chance.OneIn(2) ? kReducing : kTouching, LadderCell::Cancel, chance);
}
void ReduceInTheLadder(CLife& life, CChance& chance)
{
    PressInTheLadder(life, kReducing, LadderCell::ChangeVolume, chance);
}

// While the market stands still, an order that waits for it goes out neither at once nor as he takes it back.
LadderPlace PointAtTouched(LadderCell cell, CChance& chance)
{
    EXPECT_TRUE(Await(house::HasToldAll));
    return PointInto(kTouching, cell, chance);
}

void ArmInTheLadder(CLife& life, CChance& chance)
{
    if (!kTouching.Find() || !CTouchRights::IsKnown()) OpenLadder(kTouching, chance);
    const LadderPlace place = PointAtTouched(LadderCell::Touched, chance);
    if (!place) return;
    const life::Armed meant = Describe(place);
    const bool isWhole = place.window->GetQuickBar().GetForm()->ReadOrder().has_value(); // else he reads what it lacks
    const int before = CTaskMgr::Get().GetTaskCount(), told = life.GetLedger().CountTold();
    input::DoubleClick(place.window->GetLadder().GetGrid(), place.at);
    if (!isWhole) return;
    const bool isArmed = CTaskMgr::Get().GetTaskCount() > before;
    EXPECT_TRUE(isArmed || life.GetLedger().CountTold() > told) << "it neither waits, nor was he told why not";
    if (!isArmed) return;
    std::printf("      arms %s %s %d at %.2f\n", meant.side.c_str(), meant.code.c_str(), meant.quantity, meant.price);
    life.GetLedger().Arm(meant);
}

void DisarmInTheLadder(CLife& life, CChance& chance)
{
    const LadderPlace place = PointAtTouched(LadderCell::CancelTouched, chance);
    if (!place) return ArmInTheLadder(life, chance);
    const life::Armed meant = Describe(place);
    input::Click(place.window->GetLadder().GetGrid(), place.at);
    std::printf("      disarms %s %s at %.2f\n", meant.side.c_str(), meant.code.c_str(), meant.price);
    life.GetLedger().Disarm(meant);
}

// --- What he holds

void ClosePosition(CLife& life, CChance& chance)
{
    auto* const window =
        dynamic_cast<CBruxSPStockDlg*>(CTradeWindows::Get().Open(TradeWindow::StockPositions, life.GetFrame()));
    if (!window) return;
    CRevUvezudAzev& list = window->GetList().GetReport();
    if (!Await([&] { return !window->GetList().IsQuerying(); }) || list.GetRowCount() == 0) return;
    const int row = chance.Below(list.GetRowCount());
    list.EnsureVisible(row);
    input::Settle();
    input::Click(list, list.GetCell(row, 1).rect.CenterPoint());
    if (CMiniTradeBase* const form = window->GetTradeBar().GetActiveTradeDlg()) {
        EXPECT_TRUE(Await([form] { return form->GetOrder().IsValid() != OrderCheck::NoPrice; })); // it comes soon
        Send(life, chance, *form);
    }
    window->ShowWindow(false);
}

// --- While the brokerage takes its time

class CLateAnswers
{
public:
    explicit CLateAnswers(CChance& chance) { CLife::Obey(Format("late %d", 100 + chance.Below(1900))); }
    ~CLateAnswers() { CLife::Obey("late 0"); }
};

// In a ladder, by the number that the key M brings. He does it once more before he knows what has become of it.
void CloseTwice(CLife& life, CChance& chance)
{
    constexpr const char* kSymbols[] = {"FIMTXN*1.TF", "FIMTXN*2.TF", "FITXN*1.TF"};
    CQuickTradeWnd* const window = CLife::HearsReports() ? OpenLadder(kReducing, chance) : nullptr;
    if (!window) return;
    int held = 0;
    for (const char* const symbol : kSymbols) {
        StockMgr()->AddPoolStockKey(symbol);
        window->SetSymbol(symbol);
        const auto account = window->GetQuickBar().GetAccount();
        if (account && (held = life.Close(window->GetSymbol(), *account)) != 0) break;
    }
    if (held == 0) return;
    EXPECT_TRUE(
        Await([&] { return HasCurrentQuote(window->GetSymbol()) && window->GetPanel().GetClosable({}, {}) != 0; }));
    CQTModeData& settings = window->GetSettings();
    settings.hotKeys = true;
    window->ResetSettings(settings);
    ActFor(life, *window->GetQuickBar().GetForm());
    const CLateAnswers late(chance);
    const CString symbol = window->GetSymbol();
    for (int press = 0; press < 2 && window->GetSymbol() == symbol; ++press) { // he may have gone to another meanwhile
        const LadderPlace place = PointInto(kReducing, LadderCell::Depth, chance, held > 0 ? Lm_BS::Sell : Lm_BS::Buy);
        if (!place) return;
        window->GetLadder().GetGrid().SetFocus();
        input::PressKey('M');
        const int volume = window->GetQuickBar().GetVolume();
        std::printf("      closes %d of %d %s\n", volume, held, window->GetSymbol().c_str());
        if (volume == 0) return; // he reads why
        input::DoubleClick(window->GetLadder().GetGrid(), place.at);
    }
}

// --- Prepared orders

void PutAside(CLife& life, CChance& chance)
{
    FillTheForm(life, chance);
    if (CMiniTradeBase* const form = FindForm()) Press(*form, CMiniTradeBase::ToBucket);
}

void SendPrepared(CLife& life, CChance& chance)
{
    PutAside(life, chance);
    auto* const window =
        dynamic_cast<CBucketFloatDlg*>(CTradeWindows::Get().Open(TradeWindow::Basket, life.GetFrame()));
    if (!window || !window->GetBuckets().GetActiveList()) return;
    input::Settle();
    CViewTradeM& list = *window->GetBuckets().GetActiveList();
    for (const int button :
         {chance.OneIn(2) ? CViewTradeM::TickAll : CViewTradeM::AllAtMarket, CViewTradeM::SendTicked})
        if (const CWnd* const control = list.GetDlgItem(button); control && control->IsWindowVisible())
            ClickMiddle(*control);
}

// --- Orders that stand

// The trade screen hides the bars.
CTradeReportPane& ShowReports(CLife& life)
{
    life.GetFrame().GetWorkspaces().UsePageWorkspace();
    input::Settle();
    CTradeReportPane& reports = life.GetReports();
    EXPECT_TRUE(Await([&reports] { return !reports.IsQuerying(); }));
    return reports;
}

// Rather one of which a part is filled: what he had ordered is not what he can change.
int ChooseOrder(int count, CChance& chance, const auto& getOrder)
{
    for (int row = 0; row < count; ++row)
        if (const auto order = getOrder(row); order && order->MatchVol > 0 && order->GetOpenVol() > 0) return row;
    return chance.Below(std::max(count, 1));
}

// One of the buttons in a row of his orders that has any for him: cancel, change the volume, change the price.
void PressInARow(CLife& life, CChance& chance, CRevUvezudAzev& list, int column, const auto& getOrder)
{
    const int count = list.GetRowCount(), first = ChooseOrder(count, chance, getOrder);
    for (int row = first; row < first + count; ++row) {
        const int place = row % count;
        list.EnsureVisible(place);
        input::Settle();
        list.GetCellText(place, column); // until then it may have the buttons of another row
        const ReportCell cell = list.GetCell(place, column);
        const auto* const buttons = dynamic_cast<CVazRecItemButton*>(cell.item);
        if (!buttons || buttons->actions.empty()) continue;
        const int button = chance.Below(static_cast<int>(buttons->actions.size()));
        if (!buttons->actions[button].isEnabled) continue;
        const COrder order = *getOrder(place);
        const auto press = [&] { input::Click(list, buttons->GetButtonRect(cell, button).CenterPoint()); };
        if (buttons->actions[button].command == rowcommand::CancelOrder && chance.OneIn(4))
            return PressUnasked(life, life::Wish::Change, order, press);
        life.GetLedger().Press(order);
        return press();
    }
}

void ChangeInTheReport(CLife& life, CChance& chance)
{
    CTradeReportPane& reports = ShowReports(life);
    const CQuickQueryList& orders = reports.GetOrders();
    const int buttons = orders.GetQuery().Find(QuickColumn::Role::Buttons);
    PressInARow(life, chance, reports.GetOrdersReport(), buttons, [&](int row) { return orders.GetOrder(row); });
}

// It asks the server as he comes there.
void ChangeOnTheTradeScreen(CLife& life, CChance& chance)
{
    constexpr Lm_DEAL kMarkets[] = {Lm_DEAL::Stock, Lm_DEAL::Stock, Lm_DEAL::Futures, Lm_DEAL::Overseas};
    CMainFrame& frame = life.GetFrame();
    const Lm_DEAL market = kMarkets[chance.Below(std::size(kMarkets))];
    if (!CFrameTrading::Of(frame)->ShowViewOf(market, ViewKind::Query)) return;
    auto* const list = FindVisible<CQueryView>(frame);
    if (!list || !Await([list] { return !list->IsQuerying(); })) return;
    PressInARow(life, chance, list->GetReport(), CQueryView::kButtons, [&](int row) { return list->GetRowOrder(row); });
}

// All that are open, or those that he ticks before.
void CancelSeveral(CLife& life, CChance& chance)
{
    CTradeReportPane& reports = ShowReports(life);
    CRevUvezudAzev& report = reports.GetOrdersReport();
    life.ActFor(*reports.GetDlgItem(CTradeReportPane::kAccounts.value));
    const bool isAll = chance.OneIn(2);
    const int ticks = reports.GetOrders().GetQuery().Find(QuickColumn::Role::Tick);
    for (int row = isAll ? report.GetRowCount() : 0; row < std::min(report.GetRowCount(), 4); ++row)
        if (chance.OneIn(2)) input::Click(report, report.GetCell(row, ticks).rect.CenterPoint());
    for (CWnd* const child : reports.GetChildren())
        if (child->GetWindowText() == CString(isAll ? text::ReportDeleteAll : text::ReportDeleteTicked))
            return ClickMiddle(*child);
}

// What is open of one goes, and comes back at the limit or at a price that he enters.
void OrderAnew(CLife& life, CChance& chance)
{
    constexpr CommandId kPrices[] = {cmd::OrderAgainAtPrice, cmd::OrderAgainAtTop, cmd::OrderAgainAtEnd};
    CMainFrame& frame = life.GetFrame();
    frame.GetWorkspaces().UsePageWorkspace();
    const CRect place = frame.GetWindowRect();
    CQuickReportPage page(frame);
    frame.MoveWindow(place); // which tests have smaller
    page.Show(GetQuickReportLayout(AccountKind::Securities, QuickReportLayout::Open, false).value);
    CQuickReportPane& reports = *page.GetPane().GetReport();
    EXPECT_TRUE(Await([&reports] { return !reports.IsQuerying(); }));
    CRevUvezudAzev& report = reports.GetOrdersReport();
    if (report.GetRowCount() == 0) return;
    const CQuickQueryList& orders = reports.GetOrders();
    const int row = ChooseOrder(report.GetRowCount(), chance, [&](int each) { return orders.GetOrder(each); });
    report.EnsureVisible(row);
    input::Settle();
    input::Click(report, report.GetCell(row, orders.GetQuery().Find(QuickColumn::Role::Tick)).rect.CenterPoint());
    reports.ExecuteCommand(kPrices[chance.Below(std::size(kPrices))]);
}

// Behind an order, or one in the place of another, that he has just sent.
void CancelWhatIsOnItsWay(CLife& life, CChance& chance)
{
    if (life.GetLedger().CountArmed() > 0) return; // one of them may go out meanwhile
    life.GetFrame().GetWorkspaces().UsePageWorkspace();
    const CLateAnswers late(chance);
    if (chance.OneIn(2)) OrderAnew(life, chance);
    else OrderFromTheList(life, chance);
    CTradeReportPane& reports = life.GetReports();
    const std::optional<AccInfo> account = reports.GetSelectedAccount();
    if (!account) return;
    life.ActFor(*reports.GetDlgItem(CTradeReportPane::kAccounts.value));
    life.CancelAll(account->tradeID);
    for (CWnd* const child : reports.GetChildren())
        if (child->GetWindowText() == CString(text::ReportDeleteAll)) return ClickMiddle(*child);
}

// --- What he looks at

// He types its code, or goes there with the arrows.
void GoToAnotherSymbol(CLife& life, CChance& chance)
{
    CQuotePaneWnd* const list = ShowHisList(life);
    if (!list) return;
    list->SetFocus();
    const int row = chance.Below(std::max(list->GetRows().GetCount(), 1));
    if (chance.OneIn(2)) return input::PressKey(chance.OneIn(2) ? VK_DOWN : VK_UP);
    input::Type(RvGetTradeID(list->GetRows().GetSymbol(row)));
    input::PressKey(VK_RETURN);
}

// It stays in front while he orders in other windows, or in the form below it.
void LookAtHisMoney(CLife& life, CChance& chance)
{
    constexpr std::pair kStocks{0, 15}, kFutures{1, 5};
    const auto [group, view] = chance.OneIn(2) ? kStocks : kFutures;
    CFrameTrading::Of(life.GetFrame())->SelectTradeView(group, view);
}

// --- Accounts

// With the keys, in one of the windows before him.
void TurnToAnotherAccount(CLife& life, CChance& chance)
{
    std::vector<CComboBox*> boxes = life.ListAccountBoxes();
    std::erase_if(boxes, [](CComboBox* box) { return box->GetCount() < 2 || !box->GetTopLevel()->IsWindowEnabled(); });
    if (boxes.empty()) return;
    CComboBox& box = *boxes[chance.Below(static_cast<int>(boxes.size()))];
    life.Turn(box);
    box.GetTopLevel()->SetForegroundWindow();
    input::Settle();
    box.SetFocus();
    const int step = chance.OneIn(3) ? VK_UP : VK_DOWN;
    const bool isAtEnd = box.GetCurSel() == (step == VK_UP ? 0 : box.GetCount() - 1);
    input::PressKey(!isAtEnd ? step : step == VK_UP ? VK_DOWN : VK_UP);
    std::printf("      turns to %s in %s\n", box.GetWindowText().c_str(), typeid(*box.GetParent()).name());
}

// He finds the account that he has left there.
void LookAtAnotherMarket(CLife& life, CChance& chance)
{
    constexpr int kMarkets = 3;
    CTradeReportPane& reports = ShowReports(life);
    const int own = static_cast<int>(reports.GetMarket()) - static_cast<int>(AccountKind::Securities);
    for (const int market : {(own + 1 + chance.Below(kMarkets - 1)) % kMarkets, own}) {
        CWnd* const button = reports.GetDlgItem(CTradeReportPane::kFirstMarket.value + market);
        if (button && button->IsWindowVisible()) ClickMiddle(*button);
        EXPECT_TRUE(Await([&reports] { return !reports.IsQuerying(); }));
    }
}

// --- Settings

// The questions are answered as any other (CLife::Answer).
void HaveReportsToldOtherwise(CLife& life, CChance&) { life.GetFrame().ExecuteCommand(cmd::ReportSettings); }
void TradeOtherwise(CLife& life, CChance&) { life.GetFrame().ExecuteCommand(cmd::TradeSettings); }

// --- Time

void WaitSeconds(CLife& life, CChance& chance) { life.PassTime((1 + chance.Below(90)) * kSecond); }
void WaitMinutes(CLife& life, CChance& chance) { life.PassTime((2 + chance.Below(50)) * kMinute); }

// He switches the machine off in the evening.
void ComeBackTomorrow(CLife& life, CChance& chance)
{
    life.Restart();
    life.PassTime(24 * kHour - house::Now().millisecond + 9 * kHour + chance.Below(4 * 60) * kMinute);
}

void StartAgain(CLife& life, CChance&) { life.Restart(); }

void ComeBackAsSomebodyElse(CLife& life, CChance&)
{
    life.BecomeSomebodyElse();
    life.Restart();
}

void LogInAnew(CLife& life, CChance& chance)
{
    if (chance.OneIn(3)) life.BecomeSomebodyElse();
    life.LogOut();
}

// --- What goes wrong around him

void LoseTheNextOrder(CLife& life, CChance& chance) { life.Obey(chance.OneIn(2) ? "lose request" : "lose reply"); }

void OrderWithoutAServer(CLife& life, CChance& chance)
{
    life.Obey("lose everything");
    OrderFromTheForm(life, chance);
    life.Obey("lose nothing");
    life.PassTime(kSecond);
}

void BreakTheReports(CLife& life, CChance&)
{
    life.Obey("reports 3600");
    EXPECT_TRUE(Await([] { return !CLife::HearsReports(); }));
}
void MendTheReports(CLife& life, CChance&)
{
    life.Obey("reports 0");
    EXPECT_TRUE(Await(CLife::HearsReports));
}

constexpr life::Act kActs[] = {
    {"orders from the list", 20, OrderFromTheList},
    {"orders at a price of any market", 12, OrderOfAnyMarket},
    {"orders a future as its day ends", 3, OrderAsTheDayEnds},
    {"orders from the form", 20, OrderFromTheForm},
    {"orders below the market", 16, OrderBelowTheMarket},
    {"orders many and waits", 10, OrderManyAndWait},
    {"opens a ladder", 6, OpenALadder},
    {"orders from the ladder", 16, OrderFromALadder},
    {"cancels in the ladder", 8, CancelInTheLadder},
    {"reduces in the ladder", 8, ReduceInTheLadder},
    {"arms an order in the ladder", 8, ArmInTheLadder},
    {"disarms in the ladder", 4, DisarmInTheLadder},
    {"closes a position", 6, ClosePosition},
    {"closes a position twice", 8, CloseTwice},
    {"puts an order aside", 6, PutAside},
    {"sends prepared orders", 6, SendPrepared},
    {"changes an order in the report", 16, ChangeInTheReport},
    {"changes an order on the trade screen", 10, ChangeOnTheTradeScreen},
    {"cancels several orders", 4, CancelSeveral},
    {"orders anew at another price", 8, OrderAnew},
    {"cancels what is on its way", 8, CancelWhatIsOnItsWay},
    {"goes to another symbol", 6, GoToAnotherSymbol},
    {"looks at his money", 8, LookAtHisMoney},
    {"turns to another account", 16, TurnToAnotherAccount},
    {"looks at another market's orders", 4, LookAtAnotherMarket},
    {"has his reports told otherwise", 3, HaveReportsToldOtherwise},
    {"trades with other settings", 10, TradeOtherwise},
    {"waits for seconds", 10, WaitSeconds},
    {"waits for minutes", 8, WaitMinutes},
    {"comes back tomorrow", 2, ComeBackTomorrow},
    {"starts the program again", 2, StartAgain},
    {"comes back as somebody else", 1, ComeBackAsSomebodyElse},
    {"logs in anew", 2, LogInAnew},
    {"the next order is lost", 3, LoseTheNextOrder},
    {"orders while no server answers", 2, OrderWithoutAServer},
    {"the lines of reports break", 3, BreakTheReports},
    {"the lines of reports are back", 3, MendTheReports},
};
} // namespace

std::span<const life::Act> life::GetActs() { return kActs; }
