#include "trade/login/TradeSvcKyw2.h"

#include "KYLog/KYLog.h"
#include "KYSProxy/KYSProxy.h"
#include "LmProxy2/ContractTime.h"
#include "LmProxy2/Queries.h"
#include "kyTrade/DealMgr.h"
#include "kyTrade/StockMgr2.h"

#include <cstdlib>

namespace
{
constexpr int kPatience = 120;
constexpr std::int64_t kSecond = 1'000;
constexpr std::int64_t kDatesPeriod = 1'800 * kSecond;
constexpr std::int64_t kHoldingsPeriod = 2'700 * kSecond;

// So that not all customers ask at the same moment. Who waits for a line to come back asks more often.
std::int64_t Within(int seconds) { return GetTickCount() + (1 + std::rand() % seconds) * kSecond; }
std::int64_t WithinAMinute() { return Within(59); }

// What he has sold today, or has only ordered, is listed too.
bool IsHeld(const LMP_HOLDING_RECORD& stock)
{
    return stock.Cash.today != 0 || stock.OddLot.today != 0 || stock.Margin.today != 0 || stock.Short.today != 0;
}
bool IsHeld(const LmProduct&) { return true; }

template <class Records>
std::optional<CString> ListSymbols(const LmList<Records>& records)
{
    if (!records) return std::nullopt;
    std::vector<CString> symbols;
    for (const auto& record : records)
        if (IsHeld(record) && !record.StockID.empty() && std::ranges::count(symbols, record.StockID) == 0)
            symbols.push_back(record.StockID);
    return Join(symbols, ",");
}
} // namespace

CTradeSvcKyw2::CTradeSvcKyw2() = default;

CTradeSvcKyw2::~CTradeSvcKyw2() = default;

void CTradeSvcKyw2::StartProcTradeData(std::shared_ptr<ITSObject> service)
{
    StopProcTradeData();
    service_ = std::move(service);
    clock_.Start(kSecond);
    OnSecond();
}

void CTradeSvcKyw2::StopProcTradeData()
{
    clock_.Stop();
    requests_.CancelAll();
    service_.reset();
    days_.clear();
    pendingHoldings_.clear();
    nextDates_ = nextHoldings_ = 0;
    areListsOld_ = false;
    silent_.clear();
}

void CTradeSvcKyw2::MarkHoldingPending(AccountKind kind, const CString& account)
{
    using enum AccountKind;
    if (!service_ || !DealMgr()) return;
    for (const AccountKind market : {Securities, Futures, HongKong}) {
        if (kind != Any && kind != market) continue;
        for (const AccInfo& each : DealMgr()->GetAccounts(market, service_->GetConfig().GetID()))
            if (account.empty() || each.tradeID == account) pendingHoldings_.emplace(market, each.tradeID);
    }
}

// What is wished while requests run waits for them, so a burst of fills asks once.
void CTradeSvcKyw2::OnSecond()
{
    CheckNextTDate();
    if (requests_.IsPending()) return;
    if (GetTickCount() >= nextDates_) UpdateTDates();
    if (GetTickCount() >= nextHoldings_) {
        nextHoldings_ = GetTickCount() + kHoldingsPeriod;
        MarkHoldingPending(AccountKind::Any, {});
    }
    for (const auto& [kind, id] : std::exchange(pendingHoldings_, {})) {
        std::optional<AccInfo> account = service_->FindAccount(kind, id);
        if (!account) continue;
        account->kind = kind;
        UpdateHolding(*account);
    }
}

void CTradeSvcKyw2::AskForListsAgain()
{
    areListsOld_ = true;
    nextDates_ = std::min(nextDates_, Within(10));
}

bool CTradeSvcKyw2::SetTDate(const CString& service, const LmTradingDate& day)
{
    const CTime date = CTime::FromDate(day.date);
    if (date == CTime()) {
        TradeLog.Error("The trading date %d of market %d is none", day.date, day.market);
        return false;
    }
    KYS_TDATE before;
    KYSGetTDate(service, day.market, before);
    KYSSetTDate(service, day.market, {date, day.state, CTime::FromDate(day.lastDate)});
    if (day.market == LmTradingDate::Futures) SetContractDays(day.date, day.lastDate);
    if (DealMgr() && day.state != LmTradingDate::BeforeSession) DealMgr()->EndOrderingAhead(day.market);
    if (DealMgr() && date != before.date) DealMgr()->TellOrderDay();
    return date != before.date || day.state != before.flag;
}

// The next day holds from its moment on, whether the server can be asked or not.
void CTradeSvcKyw2::CheckNextTDate()
{
    std::erase_if(days_, [this](const auto& entry) {
        const auto& [day, change] = entry.second;
        if (GetTickCount() < change) return false;
        const int last = day.nextDate == day.date ? day.lastDate : day.date;
        areListsOld_ |= SetTDate(service_->GetConfig().GetID(), {day.market, day.nextDate, day.nextState, last});
        nextDates_ = std::min(nextDates_, WithinAMinute());
        return true;
    });
}

void CTradeSvcKyw2::UpdateTDates()
{
    nextDates_ = GetTickCount() + kDatesPeriod;
    std::set<AccountKind> kinds;
    for (const AccInfo& account : service_->GetAccounts()) {
        if (!kinds.insert(account.kind).second) continue;
        const RequestPtr request = LmpRequest_TDate(*service_, account.kind);
        request->SetAccountInfo(account);
        requests_.Ask(request, kPatience, [this, market = account.kind](const ResultPtr& result) {
            NoteAnswer(market, result);
            const std::optional<ITSResultTDate> answer = LmpResult_TDate(result);
            if (!answer) {
                nextDates_ = std::min(nextDates_, IsAnswered(result) ? WithinAMinute() : Within(10));
                return;
            }
            const CTime now = answer->serverTime != CTime() ? answer->serverTime : CTime::GetCurrentTime();
            for (const LmTradingDate& day : answer->dates) {
                areListsOld_ |= SetTDate(service_->GetConfig().GetID(), day);
                const std::int64_t wait = (day.nextChange.GetTime() - now.GetTime()) * kSecond;
                if (day.nextChange == CTime()) nextDates_ = std::min(nextDates_, WithinAMinute());
                else days_[day.market] = {day, GetTickCount() + wait};
            }
            if (std::exchange(areListsOld_, false))
                PostMessage(StockMgr()->GetSafeHwnd(), WM_REFRESHQUERY(HWND(), AccountKind::Any));
        });
    }
}

void CTradeSvcKyw2::UpdateHolding(const AccInfo& account)
{
    const bool holdsContracts = account.kind == AccountKind::Futures;
    const RequestPtr request =
        holdsContracts ? LmpRequest_TFXQueryOI(*service_) : LmpRequest_QueryHolding(*service_, account.kind);
    request->SetAccountInfo(account);
    requests_.Ask(request, kPatience, [=, this](const ResultPtr& result) {
        NoteAnswer(account.kind, result);
        const std::optional<CString> symbols =
            holdsContracts ? ListSymbols(LmpResult_TFXQueryOI(result)) : ListSymbols(LmpResult_QueryHolding(result));
        if (!symbols) nextHoldings_ = std::min(nextHoldings_, WithinAMinute());
        else
            KYSSetAccountHolding(
                service_->GetConfig().GetID(), account.tradeID, static_cast<int>(account.kind), *symbols);
    });
}

void CTradeSvcKyw2::NoteAnswer(AccountKind market, const ResultPtr& result)
{
    const bool wasAnswering = IsAnswering();
    if (!IsAnswered(result)) silent_.insert(market);
    else std::erase_if(silent_, [market](AccountKind each) { return each == market || each == AccountKind::Any; });
    if (wasAnswering != IsAnswering()) SendMessage(GetParent()->GetSafeHwnd(), WM_TRADELINE());
}
