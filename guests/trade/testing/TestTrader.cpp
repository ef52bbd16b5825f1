#include "trade/testing/TestTrader.h"

#include "KYSProxy/KYSProxy.h"
#include "LmProxy2/Session.h"
#include "NelmProxy/NelmProxy.h"
#include "RvProxy/Market.h"
#include "core/File.h"
#include "core/Thread.h"
#include "exchange/HouseFeed.h"
#include "frame/MainFrame.h"
#include "kyTrade/OrderFields.h"
#include "kyTrade/OrderUtil.h"
#include "kyUtil/ServerTime.h"
#include "services/KywMgr.h"
#include "testing/Steps.h"
#include "trade/login/MgrLm2.h"
#include "trade/login/TraderFolder.h"
#include "trade/notices/UnreadReports.h"

namespace
{
constexpr const char* kPassword = "demo";
constexpr int kPatience = 60'000;

// By the paths of their files.
std::map<CString, CString> ReadUnread()
{
    const CString folder = GetUnreadFolder() + "\\";
    std::map<CString, CString> files;
    for (const FileInfo& file : ListFiles(folder + "*"))
        EXPECT_TRUE(ReadFile(folder + file.name, files[folder + file.name]));
    return files;
}

void SetBrokerage(const std::shared_ptr<house::LocalBrokerage>& brokerage)
{
    LmSetLocalServer(brokerage);
    LmSetMessageSource(brokerage);
    NelmSetService(brokerage);
}
} // namespace

CTestTrader::CTestTrader(const CString& customer)
{
    house::SetClock(kNow, 0);
    brokerage_ = house::MakeLocalBrokerage(market_);
    SetBrokerage(brokerage_);
    program_.emplace(house::MakeFeed(market_));
    program_->LogIn("2330.TW");
    EXPECT_TRUE(Await(house::HasToldAll)); // or the tables of some exchange and the first page come during the test
    if (!customer.empty()) LogIn(customer);
}

// The brokerage writes into the program's folder, and so ends before that is deleted. It would cut answers off.
CTestTrader::~CTestTrader()
{
    AwaitAnswers();
    LogOut();
    SetBrokerage({});
    brokerage_.reset();
    program_.reset();
    house::ResetClock();
}

void CTestTrader::LogIn(const CString& customer)
{
    // The program hears it from the market a moment later, and until then takes the machine's.
    const house::Time now = house::Now();
    GetServices()->GetMgrKys().SetServerTime(ReadServerTime(Format("%d%06d", now.date, now.Clock())));
    CMgrLm& trading = GetServices()->GetMgrLm();
    const int index = trading.FindServiceIndex(kService);
    ASSERT_TRUE(trading.InitTSObject(index));
    ITSObject& object = *trading.GetTSObject(index);
    const ResultPtr result =
        LmpRequest_Login(object, {.account = customer, .password = kPassword})->CallAndWait(kPatience);
    const std::optional<ITSResultLogin> login = LmpResult_Login(result);
    ASSERT_TRUE(login) << (result ? result->GetErrorText() : "");
    ASSERT_EQ(login->code, 0) << login->description;
    for (AccInfo account : login->accounts) {
        account.password = kPassword;
        object.AddAccount(account);
    }
    for (const CAInfo& certificate : login->certificates)
        object.AddCAInfo(certificate);
    for (const LmTradingDate& day : login->dates)
        KYSSetTDate(kService, day.market, {CTime::FromDate(day.date), day.state, CTime::FromDate(day.lastDate)});
    trading.SetTradeConnState(index, TradeState::Ready);
    input::Settle();
}

void CTestTrader::LogOut()
{
    if (CMgrLm2* const logins = GetMgrLm2()) logins->GetRequests().CancelAll(); // else a failed one asks him something
    CMgrLm& trading = GetServices()->GetMgrLm();
    trading.SetTradeConnState(trading.FindServiceIndex(kService), TradeState::Disconnected);
    input::Settle();
}

void CTestTrader::RenewLogin(const std::function<void()>& meanwhile)
{
    CMgrLm& trading = GetServices()->GetMgrLm();
    const int index = trading.FindServiceIndex(kService);
    ITSObject& object = *trading.GetTSObject(index);
    const std::vector<AccInfo> accounts = object.GetAccounts();
    std::vector<CAInfo> certificates;
    for (const AccInfo& account : accounts)
        if (const auto known = object.GetCAInfo(account.kind, account.tradeID)) certificates.push_back(*known);
    trading.SetTradeConnState(index, TradeState::Disconnected);
    DealMgr()->UpdateAccount(kService);
    if (meanwhile) meanwhile();
    for (const AccInfo& account : accounts)
        object.AddAccount(account);
    for (const CAInfo& certificate : certificates)
        object.AddCAInfo(certificate);
    trading.SetTradeConnState(index, TradeState::Ready);
    DealMgr()->UpdateAccount(kService);
}

void CTestTrader::Crash()
{
    const std::map<CString, CString> files = ReadUnread();
    program_->Restart();
    for (const auto& [path, contents] : ReadUnread())
        DeleteFile(path);
    for (const auto& [path, contents] : files)
        EXPECT_TRUE(ReplaceFile(path, contents));
    program_->LogIn("2330.TW");
}

std::size_t CTestTrader::CountUnread()
{
    const CString mark = Format("ReportFlags=\"%d\"", kMissedRows);
    std::size_t count = 0;
    for (const auto& [path, contents] : ReadUnread())
        for (const CString& line : Split(contents, "\n"))
            count += !Trim(line).empty() && Find(line, mark) < 0;
    return count;
}

CWnd& CTestTrader::GetFrame() const { return program_->GetFrame(); }
AccInfo CTestTrader::GetAccount(AccountKind market) const
{
    return DealMgr()->GetLastAccount(market).value_or(AccInfo());
}

const CStockKey& CTestTrader::GetKey(const CString& symbol)
{
    EXPECT_TRUE(Await([&] { return StockMgr()->AddPoolStockKey(symbol); })) << symbol;
    const CStockKey& key = *StockMgr()->GetPoolStockKey(symbol);
    const SymbolPtr live = CMarket::Get().Find(symbol); // what an earlier look has left is no quote of now
    EXPECT_TRUE(Await([&] { return key.IsQuoteValid() && CMarket::Get().CountLoaded({live}) > 0; })) << symbol;
    return key;
}

double CTestTrader::GetRestingPrice(const CString& symbol, Lm_BS side)
{
    constexpr int kSteps = 3;
    COrder order;
    order.Price = COrderUtil::GetFitPrice(GetKey(symbol), GetOpposite(side));
    order.SetSymbol(symbol);
    return StepPrice(order, side == Lm_BS::Buy ? -kSteps : kSteps);
}

COrder CTestTrader::MakeOrder(const CString& symbol, Lm_BS side, int volume, double price)
{
    COrder order{.BS = side, .Price = price != 0 ? price : GetRestingPrice(symbol, side), .Vol = volume};
    GetKey(symbol);
    EXPECT_TRUE(order.SetSymbol(symbol)) << symbol;
    order.SetAccount(kService, GetAccount(GetAccountKind(order.TT)));
    return order;
}

// From another thread: while this one waited for the answer, the next step of a test would begin.
SendResult CTestTrader::Send(COrder& order, AUTH_OPTION option)
{
    const auto held = std::make_shared<COrder>(order);
    SendResult result;
    CWorkerThread([&](const CEvent&) {
        result = DealMgr()->SendOrder({held}, option, {.confirm = SendWay::Confirm::Never});
    }).Stop(kForever);
    order = *held;
    return result;
}

ResultPtr CTestTrader::Ask(const RequestPtr& request, AccountKind market) const
{
    request->SetAccountInfo(GetAccount(market));
    return request->CallAndWait(kPatience);
}

void CTestTrader::OrderUnasked()
{
    CTradePriceSetting& setting = DealMgr()->GetTradeSetting();
    setting.SetConfirmation(false, DealMgr()->GetTrader());
    setting.m_dwStockOrderFlags = setting.m_dwFutOptOrderFlags = setting.m_dwForeignOrderFlags = 0;
}

void CTestTrader::AwaitAnswers()
{
    EXPECT_TRUE(Await([] { return DealMgr()->GetUnanswered() == 0; }));
}

std::vector<COrder> CTestTrader::QueryOrders(AccountKind market) const
{
    AwaitAnswers();
    const auto records = LmpResult_QueryAll(Ask(LmpRequest_QueryAll(*DealMgr()->GetTSObject(), market), market));
    EXPECT_TRUE(records);
    std::vector<COrder> orders;
    for (const LMP_QUERYORDER_RECORD& record : records) {
        orders.emplace_back().SetAccount(kService, GetAccount(market));
        orders.back().ImportQueryResData(record);
    }
    return orders;
}

COrder CTestTrader::QueryOrder(const COrder& sent) const
{
    for (const COrder& order : QueryOrders(GetAccountKind(sent.TT)))
        if (order.OID == sent.OID) return order;
    ADD_FAILURE() << "the server has no order " << sent.OID;
    return {};
}
