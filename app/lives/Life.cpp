#include "lives/Life.h"

#include "RvProxy/RvProxy.h"
#include "app/App.h"
#include "base/LoginInfo.h"
#include "brokerage/Hours.h"
#include "core/File.h"
#include "core/Time.h"
#include "core/Xml.h"
#include "customer/Customer.h"
#include "exchange/HouseFeed.h"
#include "exchange/Random.h"
#include "frame/ActivePane.h"
#include "frame/MainFrame.h"
#include "kyStock/CurrentQuote.h"
#include "kyTrade/OrderConfirmDlg.h"
#include "kyTrade/OrderModify.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/StockMgr2.h"
#include "kyTrade/TradeCenter.h"
#include "pages/ChildViewWnd.h"
#include "program/FrameMgr.h"
#include "quote/QuotePaneWnd.h"
#include "resources/commands/Connection.h"
#include "resources/dialogs/Deal.h"
#include "resources/dialogs/Login.h"
#include "resources/dialogs/OrderEntry.h"
#include "resources/dialogs/TradeLogin.h"
#include "resources/texts/Deal.h"
#include "resources/texts/Frame.h"
#include "resources/texts/OrderForms.h"
#include "resources/texts/QuickTrade.h"
#include "services/KywMgr.h"
#include "symbols/SymbolComboBox.h"
#include "testing/FindWindow.h"
#include "testing/Hurry.h"
#include "testing/Steps.h"
#include "testing/TestProgram.h"
#include "trade/accounts/PageView.h"
#include "trade/accounts/RecordView.h"
#include "trade/book/TradeWindows.h"
#include "trade/frame/FrameTrading.h"
#include "trade/login/MgrLm2.h"
#include "trade/notices/ActReportWnd.h"
#include "trade/notices/ReportDialogs.h"
#include "trade/notices/TradeStatus.h"
#include "trade/quick/QuickTradeDlg.h"
#include "trade/reports/TradeReportPane.h"
#include "trade/settings/TradeSettingSheet.h"
#include "trade/testing/FindVisible.h"
#include "trade/touch/TaskMgr.h"
#include "trade/views/QueryView.h"
#include "ui/OpenDialogs.h"
#include "ui/Popup.h"
#include "ui/inside/MessageQueue.h"

#include <cmath>
#include <csignal>
#include <cstdio>
#include <ctime>
#include <gtest/gtest.h>

namespace
{
using life::CChance;
using life::Promise;

constexpr int kMinute = 60'000;
constexpr int kLook = 2;
constexpr int kMostAnswers = 1'000; // in one act

// In milliseconds, from one look to the next. Nobody waits longer than 200 for an answer; lives on all cores at once
// take each other half of their speed.
#ifdef NDEBUG
constexpr int kLongestWork = 2 * 200;
#else
constexpr int kLongestWork = std::numeric_limits<int>::max();
#endif

// The time that this thread has had a processor, however busy the machine is.
int GetWorked()
{
    timespec worked;
    ::clock_gettime(CLOCK_THREAD_CPUTIME_ID, &worked);
    return static_cast<int>(worked.tv_sec * 1'000 + worked.tv_nsec / 1'000'000);
}

std::vector<Promise> ReadQuestion(const COrderConfirmDlg& question, house::Time shown)
{
    using Form = dialog::ConfirmOrders;
    const bool isForLater =
        Find(question.GetDlgItem(Form::Hint)->GetWindowText(), CString(text::ConfirmPreOrders)) >= 0;
    const CListCtrl& list = *question.GetDlgItem(Form::Orders);
    std::vector<Promise> rows;
    for (int row = 0; row < list.GetItemCount(); ++row) {
        const auto read = [&](int column) { return list.GetItemText(row, column); };
        rows.push_back({.side = read(0),
                        .product = read(1),
                        .volume = read(2),
                        .price = read(3),
                        .kind = read(4),
                        .condition = read(5),
                        .account = read(6),
                        .orderNo = read(7),
                        .shown = shown,
                        .isForLater = isForLater});
    }
    return rows;
}

// For which session an order would go out. What the program would ask in the course of the time that has passed, it
// asks now. It may also think that a day has ended whose last seconds the clock stands still in.
bool KnowsTheSession()
{
    using brokerage::Venue;
    const auto agrees = [now = house::Now()](Lm_TT type, Venue venue) {
        return DealMgr()->GetOrderDay(type) == brokerage::GetTradingDate(venue, now) &&
               (DealMgr()->IsNowTrade({.TT = type}) == "1") == brokerage::IsBetweenSessions(venue, now);
    };
    if (agrees(Lm_TT::Regular, Venue::Taiwan) && agrees(Lm_TT::Futures, Venue::Futures) &&
        agrees(Lm_TT::Overseas, Venue::HongKong))
        return true;
    GetMgrLm2()->GetTradeData(0).WakeTradeData();
    return false;
}

CString ReadBox(const CWnd& box)
{
    CString text = box.GetWindowText() + ": ";
    for (CWnd* const child : box.GetChildren())
        if (const auto* const label = dynamic_cast<const CStatic*>(child)) text += label->GetWindowText() + " ";
    return text;
}

// What his next orders begin with, and whether they stay in the form.
void ChooseDefault(const CDialog& settings, CChance& chance)
{
    using Page = dialog::OrderDefaultsPage;
    constexpr ControlId<CButton> kChoices[] = {
        Page::Keeps, Page::Keeps, Page::Keeps, Page::Clears, Page::Buy, Page::NoSide};
    input::PressKey('D', {.alt = true});
    input::Settle();
    CWnd& pages = *settings.GetDlgItem(dialog::TradeSettings::Area);
    FindVisible<CDialog>(pages)->GetDlgItem(kChoices[chance.Below(std::size(kChoices))])->Click();
}

life::Wish GetWish(const COrderConfirmDlg& question)
{
    const CString title = question.GetWindowText();
    return title == CString(text::ConfirmNewOrders)      ? life::Wish::Order
           : title == CString(text::ConfirmReplacements) ? life::Wish::Replacement
                                                         : life::Wish::Change;
}

std::vector<life::Armed> ListArmed()
{
    std::vector<life::Armed> armed;
    for (const auto& [id, order] : CTaskMgr::Get().ListTasks({}, {}))
        armed.push_back({CTradeFormatUtil::GetSideString(order.BS),
                         RvGetTradeID(order.ProdID),
                         order.Vol,
                         order.UserPrice,
                         order.DealAcc});
    return armed;
}

// Volumes by side and price of the market data.
using OpenOrders = std::map<std::pair<Lm_BS, int>, int>;

OpenOrders ListOffered(CQuickTradeWnd& ladder)
{
    OpenOrders offered;
    const CLadderRows& rows = ladder.GetLadder().GetRows();
    for (int row = 0; row < rows.GetCount(); ++row) {
        for (const Lm_BS side : {Lm_BS::Buy, Lm_BS::Sell}) {
            const CLadderOrders::Sum sum = ladder.GetOrderSum(side, rows.GetPrice(row));
            if (rows.IsPrice(row) && sum.isOpen) offered[{side, rows.GetPrice(row)}] = sum.volume - sum.matched;
        }
    }
    return offered;
}

// Of those that a ladder can show.
OpenOrders ListOpen(CQuickTradeWnd& ladder)
{
    OpenOrders open;
    const CString symbol = ladder.GetSymbol();
    brokerage::CBook book = life::CLedger::ReadBook();
    const brokerage::Account* const account = book.FindAccount(ladder.GetQuickBar().GetAccount()->tradeID);
    if (!account) return open;
    for (const brokerage::Order* const order : account->orders) {
        const bool isListed = order->GetInstrument().code == RvGetTradeID(symbol) &&
                              order->session == brokerage::Session::Regular && !order->IsCombination();
        if (!isListed || order->price.shown <= 0 || order->GetOpen() <= 0) continue;
        const Lm_BS side = order->GetSide() == brokerage::Side::Buy ? Lm_BS::Buy : Lm_BS::Sell;
        const double price = static_cast<double>(order->price.shown) / brokerage::kDollar;
        open[{side, COrderUtil::Double2Long(price * CStockMgr2::GetDecimalBase(symbol))}] += order->GetOpen();
    }
    return open;
}

// Shares of a stock, in whatever way they are held, or contracts that nothing closes yet. None: it says that it is old.
std::optional<int> CountShown(const CQuickTradeWnd& ladder, const AccInfo& account)
{
    const CQTSidePanel& panel = ladder.GetPanel();
    const CString state = panel.GetDlgItem(CQTSidePanel::UpdatePositions)->GetWindowText();
    if (state == CString(text::SideStale) || state == CString(text::SideOldHoldings)) return std::nullopt;
    if (account.kind == AccountKind::Futures) return panel.GetClosable({}, {});
    const auto held = DealMgr()->GetServiceCenter().GetQueryData(account, ladder.GetSymbol());
    return held ? held->Cash.today + held->OddLot.today + held->Margin.today - held->Short.today : 0;
}

int CountHeld(const CString& symbol, const AccInfo& account)
{
    int held = 0;
    brokerage::CBook book = life::CLedger::ReadBook();
    if (const brokerage::Account* const own = book.FindAccount(account.tradeID))
        for (const auto& [key, position] : own->positions)
            if (position.instrument.code == RvGetTradeID(symbol))
                held += position.GetQuantity() * SignOf(position.side);
    return held;
}

// Of a position, once all that would close it has been filled. Below zero: of a sold one, or more than it was.
int CountLeft(const CString& symbol, const AccInfo& account, bool isSold)
{
    const brokerage::Side closing = isSold ? brokerage::Side::Buy : brokerage::Side::Sell;
    int left = CountHeld(symbol, account);
    brokerage::CBook book = life::CLedger::ReadBook();
    if (const brokerage::Account* const own = book.FindAccount(account.tradeID))
        for (const brokerage::Order* const order : own->orders)
            if (!order->IsCombination() && order->GetInstrument().code == RvGetTradeID(symbol) &&
                order->GetSide() == closing)
                left += order->GetOpen() * SignOf(closing);
    return left;
}

// Whose id stands in that text; empty: none of his.
CString ReadAccount(const CString& text)
{
    for (const AccInfo& account : DealMgr()->GetAccounts())
        if (Find(text, account.tradeID) >= 0) return account.tradeID;
    return {};
}

std::vector<CQuickTradeWnd*> ListLadders()
{
    std::vector<CQuickTradeWnd*> ladders;
    for (const TradeWindow kind : {TradeWindow::QuickTrade5, TradeWindow::QuickTrade4})
        if (auto* const dialog = dynamic_cast<CQuickTradeDlg*>(CTradeWindows::Get().Find(kind));
            dialog && dialog->IsWindowVisible())
            ladders.push_back(&dialog->GetWindow());
    return ladders;
}

// What windows tell as the last price of each symbol, and one that tells it. A ladder without one stands elsewhere.
using LastPrices = std::map<CString, std::map<CString, const char*>>;

LastPrices ReadLastPrices(CMainFrame& frame)
{
    LastPrices prices;
    const auto add = [&prices](const CString& symbol, const CString& price, const char* window) {
        prices[symbol].emplace(price, window);
    };
    if (auto* const list = FindVisible<CQuotePaneWnd>(frame)) {
        const CQuoteFieldEngine& engine = list->GetFieldEngine(); // has those that he sees
        for (int index = 0; index < list->GetRows().GetCount(); ++index)
            if (const CQuoteFieldItem* const item = engine.FindItem(index))
                add(item->GetSymbol(), engine.GetFieldString(index, field::Price), "the list");
    }
    if (const auto* const form = FindVisible<CMiniTradeBase>(frame); form && !IsOddLot(form->GetOrder().TT)) {
        const std::vector<CString> quote = Split(form->GetQuoteText(), Split(CString(text::FormQuote), "%s")[0]);
        if (quote.size() > 1) add(form->GetOrder().ProdID, Split(quote[1], " ")[0], "the order form");
    }
    for (CQuickTradeWnd* const ladder : ListLadders()) {
        const CLadderRows& rows = ladder->GetLadder().GetRows();
        const CStockKey* const key = StockMgr()->GetPoolStockKey(ladder->GetSymbol());
        const bool hasLast = key && HasCurrentQuote(ladder->GetSymbol()) &&
                             IsValidPositive(key->GetField(field::Price)) &&
                             COrderUtil::GetPriceFields(*key, Lm_TT::Regular).last == field::Price;
        if (hasLast) add(ladder->GetSymbol(), key->GetPriceString(rows.GetPrice(rows.GetCentre())), "the ladder");
    }
    return prices;
}

CString Describe(const OpenOrders& orders)
{
    CString text;
    for (const auto& [place, volume] : orders)
        text += Format("\n  %s %d at %d", CTradeFormatUtil::GetSideString(place.first), volume, place.second);
    return text;
}

// An order of a list as one can compare it.
CString Describe(const CString& number, int volume, int filled, int takenOff, double price)
{
    return Format("%s: %d at %.2f, filled %d, taken off %d", number, volume, price, filled, takenOff);
}
} // namespace

int CChance::Below(int limit)
{
    key_ = house::Mix(key_);
    return static_cast<int>(key_ % static_cast<unsigned>(limit));
}

life::CLife::CLife(int seed) : seed_(house::Mix(seed)), picture_(Format("life-%d", seed)) {}

CMainFrame& life::CLife::GetFrame() { return customer::GetFrame(); }

// But for the window of positions: its account is that of the row.
std::vector<CComboBox*> life::CLife::ListAccountBoxes()
{
    std::vector<CWnd*> windows{&GetFrame()};
    for (const TradeWindow kind : {TradeWindow::MiniOrder,
                                   TradeWindow::OddLotOrder,
                                   TradeWindow::Basket,
                                   TradeWindow::QuickTrade4,
                                   TradeWindow::QuickTrade5})
        if (CDialog* const window = CTradeWindows::Get().Find(kind)) windows.push_back(window);
    std::vector<CComboBox*> boxes;
    for (CWnd* const window : windows)
        std::ranges::copy_if(FindWindows<CComboBox>(*window), std::back_inserter(boxes), [](const CComboBox* box) {
            return box->IsWindowVisible() && !ReadAccount(box->GetWindowText()).empty();
        });
    return boxes;
}

CTradeReportPane& life::CLife::GetReports()
{
    CTradePaneManager& panes = CFrameTrading::Of(GetFrame())->GetTradePaneManager();
    return dynamic_cast<CTradeReportPane&>(*panes.GetPane(CTradePaneManager::Bar::Report)->GetChild());
}

void life::CLife::Live(int acts, const std::vector<int>& chosen)
{
    waiting_ = chosen;
    for (int number = 0; chosen.empty() && number < acts; ++number)
        waiting_.push_back(number);
    CChance chance(seed_);
    house::Time begin{20261221 + chance.Below(4), (9 * 60 + chance.Below(4 * 60)) * kMinute};
    do {
        ReplaceFile("ky.ini", Format("[Demo]\nTime=%d-%06d\nSpeed=0\n", begin.date, begin.Clock()));
        CkyApp app;
        EXPECT_EQ(input::Run(app,
                             {[this] { LogIn(); },
                              [&] {
                                  LiveOnce();
                                  begin = house::Now();
                                  GetFrameMgr()->CloseAllMainFrames();
                              }}),
                  0);
    } while (!waiting_.empty() && faults_.empty());
}

// Somebody who ends the program now would take his windows away in the middle of an act: it ends at once.
void life::CLife::LogIn()
{
    for (const int signal : {SIGTERM, SIGINT, SIGHUP})
        std::signal(signal, SIG_DFL);
    accounts_.clear();
    auto& login = dynamic_cast<CDialog&>(*GetActiveWindow());
    login.GetDlgItem(dialog::Login::Account)->SetWindowText(customer_);
    login.GetDlgItem(dialog::Login::Password)->SetWindowText("demo");
    customer::LogIn();
}

void life::CLife::LiveOnce()
{
    customer::AwaitMarket();
    GetFrame().SetWindowPlacement({.normal = {0, 0, 1600, 900}});
    GetFrame().SetForegroundWindow();
    LookSoon();
    AwaitRest();
    ledger_.Open();
    ledger_.ForgetArmed(); // they have ended with the program, as he was told
    const Settings found = ReadSettings();
    for (const auto& [name, value] : stored_.value_or(found))
        if (std::ranges::count(found, std::pair(name, value)) == 0)
            faults_.push_back("After a new start his setting " + name + " is not " + value + " any more");
    Check("the start");
    while (!waiting_.empty() && faults_.empty() && !std::exchange(isLeaving_, false)) {
        const int number = waiting_.front();
        waiting_.erase(waiting_.begin());
        Do(number);
    }
    look_.Stop();
    stored_ = ReadSettings();
}

life::CLife::Settings life::CLife::ReadSettings()
{
    const LoginSettings& reports = GetLoginInfo();
    CXmlNode all = MakeXml("Settings");
    DealMgr()->GetTradeSetting().Save(all);
    all.SetAttribute("ReportOptions", reports.reportOptions);
    all.SetAttribute("ReportWarnings", reports.reportWarnings);
    all.SetAttribute("ReportWindow", reports.reportWindow);
    all.SetAttribute("ReportSeconds", reports.reportSeconds);
    all.SetAttribute("ReportSound", reports.hasReportSound);
    return all.GetAttributes();
}

void life::CLife::Do(int number)
{
    std::printf("%3d %06d ", number, house::Now().Clock());
    GetFrame().SetForegroundWindow();
    answers_ = number * kMostAnswers; // which another act that is left out does not change
    Perform(CChance(house::Mix(seed_, number)));
    AwaitRest();
    Check(Format("act %d", number));
}

void life::CLife::Perform(CChance chance)
{
    const std::span<const Act> acts = GetActs();
    int place = chance.Below(
        std::accumulate(acts.begin(), acts.end(), 0, [](int sum, const Act& act) { return sum + act.weight; }));
    const Act* act = acts.data();
    while (place >= act->weight)
        place -= act++->weight;
    act_ = act->name;
    const CString outer = std::exchange(account_, {});
    cancelled_ = {};
    std::printf("%s\n", act_);
    std::fflush(stdout);
    act->perform(*this, chance);
    account_ = outer;
}

void life::CLife::PassTime(int milliseconds)
{
    constexpr int kDay = 24 * 60 * kMinute;
    house::Time now = house::Now();
    now.millisecond += milliseconds;
    now.date = AddDays(now.date, now.millisecond / kDay);
    now.millisecond %= kDay;
    house::SetClock(now, 0);
    EXPECT_TRUE(Await([] { return KnowsTheSession() || !GetMgrLm2()->GetTradeData(0).IsAnswering(); }));
    if (HearsReports()) return;
    isStale_ = true;
    asked_.clear();
}

void life::CLife::BecomeSomebodyElse() { customer_ = customer_ == "several" ? "second" : "several"; }

// He reads first what becomes of his orders, and looks at nothing else until he is back.
void life::CLife::LogOut()
{
    EXPECT_TRUE(Await([] { return DealMgr()->GetUnanswered() == 0; }));
    look_.Stop();
    GetServices()->GetMgrKys().Logout();
    EXPECT_TRUE(Await([] { return GetFrameMgr()->GetConnectionState() == ConnectState::LoggedOut; }));
    ReadNotices(); // which another customer would not see any more
    input::During({[this] { LogIn(); }}, [] { GetFrameMgr()->ExecuteCommand(cmd::Login); });
    LookSoon();
    customer::AwaitMarket();
    ledger_.Open();
}

// The second file is taken once the first one has been obeyed.
void life::CLife::Obey(const CString& command)
{
    constexpr const char* kFile = "Demo\\Commands.txt";
    for (const CString& each : {command, CString("\n")}) {
        ReplaceFile(kFile, each);
        EXPECT_TRUE(Await([] { return !FileExists(kFile); }));
    }
}

bool life::CLife::HearsReports()
{
    const StatusPane* const light = GetFrame().GetStatusBar().FindPane(statuspane::Reports);
    return light && !light->isDisabled && Find(light->toolTip, CString(text::Connecting)) < 0;
}

// --- What stands before him

void life::CLife::LookSoon()
{
    worked_ = GetWorked();
    look_.StartOnce(kLook);
}

// Whatever opens waits for his answer, whoever has opened it. A question that he lets stand does not keep others
// waiting.
void life::CLife::Look()
{
    if (const int work = GetWorked() - worked_; work > kLongestWork)
        faults_.push_back(Format("In \"%s\" the windows answered nobody for %d ms", act_, work));
    LookSoon();
    if (AreMessagesWaiting() || ComesBackToQuestion()) return;
    auto* const dialog = dynamic_cast<CDialog*>(GetActiveWindow());
    CWnd* const owner = dialog ? dialog->GetParent() : nullptr;
    const bool isWaiting = owner && !owner->GetTopLevel()->IsWindowEnabled();
    const HWND front = isWaiting ? dialog->GetSafeHwnd() : HWND();
    if (std::exchange(front_, front) != front || !isWaiting || front == standing_) return;
    if (std::ranges::count(answering_, front) > 0) return; // his key is on its way, and this very look came before it
    answering_.push_back(front);
    Answer(*dialog);
    answering_.pop_back();
}

// A message of another window has led him there, or the list of reports has come up, which he sees beside his work. The
// desktop takes a moment to bring it forward. Until then he presses nothing: his key would end it unread.
bool life::CLife::ComesBackToQuestion() const
{
    const std::vector<CDialog*> open = GetOpenDialogs();
    if (open.empty() || open.back() == GetActiveWindow() || open.back()->GetSafeHwnd() == standing_) return false;
    open.back()->SetForegroundWindow();
    return true;
}

// He reads each and closes it.
void life::CLife::ReadNotices()
{
    for (CPopup* const notice : std::vector(CPopup::GetShown())) {
        if (notice->IsClosing()) continue;
        CString text;
        for (const PopupItem& item : notice->GetItems())
            text += item.text + " ";
        std::printf("      is told: %s\n", text.c_str());
        ledger_.Tell(text);
        notice->Close();
    }
    ReadReportList();
}

// The newest report is the first row. Others may have gone since, as with his login. A list that is put away tells him
// nothing.
void life::CLife::ReadReportList()
{
    auto* const list = FindWindow<CXTPReportControl>(GetMgrLm2()->GetReports());
    if (list && !list->IsWindowVisible()) return;
    std::vector<CString> known = std::exchange(listed_, {});
    for (int row = (list ? list->GetRowCount() : 0) - 1; row >= 0; --row) {
        CString text;
        for (int column = 0; column < list->GetColumns().GetCount(); ++column)
            text += list->GetCellText(row, column) + " ";
        listed_.push_back(text);
        if (const auto read = std::ranges::find(known, text); read != known.end()) {
            known.erase(read);
            continue;
        }
        std::printf("      his list says: %s\n", text.c_str());
        ledger_.Tell(text, CLedger::Where::InList);
    }
}

void life::CLife::Answer(CDialog& dialog)
{
    auto* const question = dynamic_cast<COrderConfirmDlg*>(&dialog);
    if (question && question->IsAnswered()) return; // it ends once the work above it has
    if (dialog.GetSafeHwnd() != answered_) {
        answered_ = dialog.GetSafeHwnd();
        CChance chance(house::Mix(seed_, 1'000'000 + answers_++));
        declines_ = chance.OneIn(6);
        if (question) return AnswerQuestion(*question, chance);
        const CString text = ReadBox(dialog);
        std::printf("      reads: %s\n", text.c_str());
        std::fflush(stdout);
        ledger_.Tell(text);
        if (dynamic_cast<CActReportSettingDlg*>(&dialog)) {
            dialog.GetDlgItem(dialog::ActiveReportSettings::InList)->SetFocus();
            input::PressKey(VK_SPACE);
        }
        if (dynamic_cast<CTradeSettingSheet*>(&dialog)) ChooseDefault(dialog, chance);
        const int step = chance.OneIn(2) ? VK_UP : VK_DOWN; // to another price or volume
        for (int steps = dynamic_cast<COrderModify*>(&dialog) ? 1 + chance.Below(4) : 0; steps > 0; --steps)
            input::PressKey(step);
    } else if (dynamic_cast<COrderModify*>(&dialog)) {
        declines_ = true; // filled meanwhile, it leaves nothing to change
    }
    input::PressKey(declines_ ? VK_ESCAPE : VK_RETURN);
}

// It may stand there while he does something else. Then he comes back to it as to a new one.
void life::CLife::AnswerQuestion(COrderConfirmDlg& question, CChance& chance)
{
    const WndPtr<COrderConfirmDlg> open(&question);
    const Shown shown = shown_.try_emplace(question.GetSafeHwnd().value, Shown{house::Now(), account_}).first->second;
    if (chance.OneIn(4)) PassTime(chance.Below(chance.OneIn(3) ? 30 * kMinute : 90'000));
    if (GetActiveWindow() != &question) { // he reads first what has come before it
        answered_ = {};
        return;
    }
    if (chance.OneIn(6) && !standing_ && GetFrame().IsWindowEnabled()) {
        standing_ = question.GetSafeHwnd();
        std::printf("      meanwhile ");
        const input::Standstill over(0); // the program answers again, whatever his last press has met
        GetFrame().SetForegroundWindow();
        Perform(chance);
        standing_ = answered_ = {};
        aim_ = {}; // he may have given the order another price
        if (open) open->SetForegroundWindow();
        return;
    }
    std::vector<Promise> rows = ReadQuestion(question, shown.time);
    for (const Promise& row : rows) {
        std::printf("      %s: %s\n", declines_ ? "declines" : "agrees", row.ToText().c_str());
        ledger_.Tell(row.ToText());
    }
    std::fflush(stdout);
    for (const Promise& row : rows)
        if (!shown.account.empty() && ReadAccount(row.account) != ReadAccount(shown.account))
            faults_.push_back("He has acted for " + shown.account + ", but is asked about " + row.ToText());
    const auto& [ladder, aim] = aim_;
    const bool isAboutRow =
        GetWish(question) != Wish::Order && question.GetParent()->GetTopLevel()->GetSafeHwnd() == ladder;
    for (const Promise& row : rows)
        if (isAboutRow && (row.side != aim.side || ToDouble(row.price) != aim.price))
            faults_.push_back(Format("Pressed at %s %.2f, but asked about ", aim.side, aim.price) + row.ToText());
    if (declines_) {
        if (GetWish(question) == Wish::Change) cancelled_ = {}; // that may have been the question
    } else {
        cancelled_.second = GetWish(question) == Wish::Change;
        if (cancelled_.second && !cancelled_.first.empty()) ledger_.TakeBack(cancelled_.first);
        asked_.push_back(rows.front().account);
        ledger_.Agree(GetWish(question), std::move(rows));
    }
    input::PressKey(declines_ ? VK_ESCAPE : VK_RETURN);
}

// --- His books

void life::CLife::AwaitRest()
{
    EXPECT_TRUE(Await([] {
        return GetFrame().IsWindowEnabled() && house::HasToldAll() && DealMgr()->GetUnanswered() == 0 &&
               !GetReports().IsQuerying() && KnowsTheSession();
    }));
    ReadNotices();
}

// An order that the market has just touched is on its way, or he is told what has become of it.
void life::CLife::AwaitTouched()
{
    const auto isKnown = [this] {
        ReadNotices();
        return ledger_.CountArmed() <= CTaskMgr::Get().GetTaskCount() || ledger_.HasNewOrders() ||
               ledger_.IsToldOfArmed();
    };
    if (Await(isKnown)) AwaitRest(); // else his books say what is missing
}

void life::CLife::Check(const CString& after)
{
    AwaitTouched();
    CheckCancelled();
    for (const CString& fault : ledger_.FindFaults(ListArmed()))
        faults_.push_back("After " + after + ": " + fault);
    CheckAccounts();
    CheckClosed();
    isStale_ &= !HearsReports();
    CheckLists();
    CheckLadders();
    CheckSymbol();
    CheckPrices();
    CheckMoney();
    if (!faults_.empty()) input::SavePicture(GetFrame(), picture_);
}

// Without reports the program asks anew for the lists of an account in which he has just ordered.
bool life::CLife::IsUpToDate(const CString& account) const
{
    return !isStale_ || std::ranges::any_of(asked_, [&](const CString& asked) { return Find(asked, account) >= 0; });
}

// What he sees never turns to another account by itself, but for the trade screen's list: that shows what he has sent.
void life::CLife::CheckAccounts()
{
    std::map<std::uintptr_t, CString> now;
    for (const CComboBox* const box : ListAccountBoxes()) {
        if (dynamic_cast<const CQueryView*>(box->GetParent())) continue;
        const CString& account = now[box->GetSafeHwnd().value] = box->GetWindowText();
        const auto before = accounts_.find(box->GetSafeHwnd().value);
        if (before != accounts_.end() && before->second != account)
            faults_.push_back(Format("In %s the account %s has become %s by itself",
                                     typeid(*box->GetParent()).name(),
                                     before->second,
                                     account));
    }
    accounts_ = std::move(now);
}

int life::CLife::Close(const CString& symbol, const AccInfo& account)
{
    const bool isSold = CountHeld(symbol, account) < 0;
    const int left = CountLeft(symbol, account, isSold);
    if (left == 0 || (left < 0) != isSold) return 0;
    closed_.push_back({symbol, account, left});
    return left;
}

void life::CLife::CheckClosed()
{
    for (const auto& [symbol, account, before] : std::exchange(closed_, {}))
        if (const int left = CountLeft(symbol, account, before < 0); left != 0 && (left < 0) != (before < 0))
            faults_.push_back(Format("He wanted to close %d of %s in %s, and has ordered so much that %d are left",
                                     before,
                                     symbol,
                                     account.tradeID,
                                     left));
}

void life::CLife::CheckCancelled()
{
    const auto [id, isAgreed] = std::exchange(cancelled_, {});
    if (id.empty() || !isAgreed || ledger_.IsToldOfTrouble()) return;
    brokerage::CBook book = CLedger::ReadBook();
    if (const brokerage::Account* const account = book.FindAccount(id))
        for (const brokerage::Order* const order : account->orders)
            if (order->GetOpen() > 0)
                faults_.push_back("He has cancelled all of " + id + ", but open is " + order->GetOrderNo());
}

void life::CLife::CheckLists()
{
    const std::optional<AccInfo> account = GetReports().GetSelectedAccount();
    if (!account || !IsUpToDate(account->tradeID)) return;
    std::vector<CString> listed, known;
    const bool agree = Await([&] {
        listed.clear(), known.clear();
        const CQuickQueryList& rows = GetReports().GetOrders();
        for (int row = 0; row < rows.GetRowCount(); ++row)
            if (const auto order = rows.GetOrder(row))
                listed.push_back(Describe(order->OrderNo, order->Vol, order->MatchVol, order->CancelVol, order->Price));
        brokerage::CBook book = CLedger::ReadBook();
        if (const brokerage::Account* const own = book.FindAccount(account->tradeID))
            for (const brokerage::Order* const order : own->orders)
                known.push_back(Describe(order->GetOrderNo(),
                                         order->quantity,
                                         order->filled,
                                         order->takenOff,
                                         static_cast<double>(order->price.shown) / brokerage::kDollar));
        std::ranges::sort(listed);
        std::ranges::sort(known);
        return listed == known;
    });
    if (!agree)
        faults_.push_back("The report of orders has\n  " + Join(listed, "\n  ") + "\nand the brokerage\n  " +
                          Join(known, "\n  "));
}

void life::CLife::CheckLadders()
{
    for (CQuickTradeWnd* const each : ListLadders()) {
        CQuickTradeWnd& ladder = *each;
        const std::optional<AccInfo> account = ladder.GetQuickBar().GetAccount();
        if (!account || !IsUpToDate(account->tradeID)) continue;
        OpenOrders offered, known;
        if (!Await([&] { return (offered = ListOffered(ladder)) == (known = ListOpen(ladder)); }))
            faults_.push_back("The ladder of " + ladder.GetSymbol() + " offers to cancel" + Describe(offered) +
                              "\nand the brokerage has open" + Describe(known));
        std::optional<int> shown;
        int held = 0;
        const bool agree = Await([&] {
            shown = CountShown(ladder, *account);
            held = CountHeld(ladder.GetSymbol(), *account);
            return shown.value_or(held) == held;
        });
        if (!agree)
            faults_.push_back(Format(
                "Beside the ladder of %s he holds %d, and at the brokerage %d", ladder.GetSymbol(), *shown, held));
    }
}

// The page in front, the symbol box, and what the buttons beside that are about. What he has begun to type there stays,
// also when he logs in anew.
void life::CLife::CheckSymbol()
{
    const CChildViewWnd* const page = GetActiveContent(GetFrame());
    CSymbolInput& input = GetFrame().GetSymbolInput();
    const CSymbolComboBox* const box = input.FindSymbolEdit();
    if (!page || !box || page->GetSymbolText().empty()) return;
    if (const CString text = box->GetWindowText(); !text.empty() && !CStaticKey(text).IsKnown()) return;
    std::array<CString, 3> named;
    if (!Await([&] {
            named = {page->GetSymbolText(), box->GetWindowText(), input.GetSymbolText()};
            return std::ranges::count(named, named[0]) == std::ssize(named);
        }))
        faults_.push_back(
            Format("The page shows %s, the box %s, and its buttons open %s", named[0], named[1], named[2]));
}

void life::CLife::CheckPrices()
{
    LastPrices prices;
    const auto differ = [](const auto& symbol) { return symbol.second.size() > 1; };
    if (Await([&] { return std::ranges::none_of(prices = ReadLastPrices(GetFrame()), differ); })) return;
    const auto& [symbol, told] = *std::ranges::find_if(prices, differ);
    CString text = symbol + " stands at";
    for (const auto& [price, window] : told)
        text += Format("\n  %s in %s", price, window);
    faults_.push_back(text);
}

// Of the views that are no list of orders he opens only those that tell what he has.
void life::CLife::CheckMoney()
{
    auto* const view = FindVisible<CViewStrategyTitleBase>(GetFrame());
    const auto* const page = dynamic_cast<CPageView*>(view);
    auto* const record = dynamic_cast<CRecordView*>(view);
    if ((!page && !record) || view->GetSelectedAccounts().empty() || !HearsReports()) return;
    CString shown, known;
    const bool agree = Await([&] {
        brokerage::CBook book = CLedger::ReadBook();
        const brokerage::Account* const own = book.FindAccount(view->GetSelectedAccounts()[0].tradeID);
        known = own ? GroupDigits(std::to_string(own->money / brokerage::kDollar)) : CString();
        shown = page ? page->GetPageText() : record->GetReport().GetCellText(0, 0);
        return Find(shown, known) >= 0;
    });
    if (!agree) faults_.push_back("He has " + known + ", and is shown\n" + shown);
}
