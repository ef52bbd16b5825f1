// What a quick-trade window learns of orders, positions and prices.
#include "LmProxy2/ReportLines.h"
#include "RvProxy/Notify.h"
#include "kySymbol/StockService.h"
#include "kySymbol/SymbolList.h"
#include "kySymbol/WatchListBox.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/ServerName.h"
#include "kyTrade/StockMgr2.h"
#include "kyTrade/TradeCenter.h"
#include "services/MsgSymbol.h"
#include "trade/quick/QuickTradeWnd.h"

namespace
{
// Numbers begin anew with each day.
bool HasNewFill(const SharedOrders& before, const SharedOrders& now)
{
    const auto getKey = [](const auto& order) { return std::pair(order->TDate.GetDate(), GetServerName(*order)); };
    std::map<std::pair<int, CString>, int> filled;
    for (const auto& order : before)
        filled.emplace(getKey(order), order->MatchVol);
    return std::ranges::any_of(now, [&](const auto& order) { return order->MatchVol > filled[getKey(order)]; });
}
} // namespace

// The keys have the news already.
int CQuickTradeWnd::OnRvNotify(const RvNotify& notify)
{
    const CStockKey* const key = symbol_.empty() ? nullptr : StockMgr()->GetPoolStockKey(symbol_);
    const bool concernsLine = notify.code == RvCode::SystemStatus;
    if (concernsLine) ladder_->RefreshLadder();
    if (concernsLine || notify.code == RvCode::InfoDataChange) GetPanel().OnPrice(); // or what a point is worth
    futuresPanel_->OnNews(notify.GetSymbol());
    if (!key || !key->IsMyID(notify.GetSymbol())) return 0;
    ladder_->RefreshLadder();
    GetPanel().OnPrice();
    return 1;
}

void CQuickTradeWnd::OnKysNews(const KYSNotify& notify)
{
    for (CQTSidePanel* const panel : {stockPanel_.get(), futuresPanel_.get()}) {
        if (IsOfWatchLists(notify)) panel->FollowLists();
        if (std::holds_alternative<HoldingsChange>(notify)) panel->FollowHoldings();
    }
}

// With another day, or once the server answers again. Holdings and orders come from queries that hear it themselves.
void CQuickTradeWnd::OnRefreshQuery(HWND sender, AccountKind)
{
    if (sender == HWND() && deal_ != Lm_DEAL::Stock) RequeryPositions();
}

// After an expiry other months are the near ones.
void CQuickTradeWnd::OnSeriesReloaded() { futuresPanel_->ReloadProducts(); }

void CQuickTradeWnd::OnDealChanged()
{
    TakeAccount();
    OnAccount();
}

void CQuickTradeWnd::UpdateOrders()
{
    SharedOrders all;
    COrder blank;
    if (account_ && !symbol_.empty()) {
        all = DealMgr()->GetTradeCenter().GetOrders(symbol_, account_->tradeID);
        blank.SetAccount(DealMgr()->GetActServiceTSID(), *account_);
        blank.ProdID = symbol_;
    }
    const bool showsFilled = settings_->showFullMatch || settings_->matchRpt;
    orders_.Set(blank, all, showsFilled ? CLadderOrders::Shown::FilledToo : CLadderOrders::Shown::Working);
    if (settings_->matchRpt) orders_.AddFills();
    OnOrdersChanged(all);
    const bool isKnown = account_ && DealMgr()->GetTradeCenter().HasQueryData(*account_);
    FollowFills(all, isKnown);
    ladder_->RefreshLadder();
    GetPanel().SetOrders(orders_, isKnown);
    quickBar_->FollowHolding(GetClosable());
    ShowOrderStates();
}

// Once they come again, the lists are asked anew: until these are there, what he sees is still old.
void CQuickTradeWnd::OnMsgNews(MsgKind kind, const CMsgSymbol&)
{
    const bool concernsReports = kind == MsgKind::Connections && DealMgr();
    if (concernsReports && LmMissesReports(DealMgr()->GetActServiceTSID())) ShowOrderStates();
}

// While no reports come, an order may have been filled since.
bool CQuickTradeWnd::IsStale() const
{
    const CDealMgr& manager = *DealMgr();
    return account_ && (manager.GetTradeCenter().IsOutdated(*account_) || LmMissesReports(manager.GetActServiceTSID()));
}

bool CQuickTradeWnd::AreOrdersKnown() const
{
    return account_ && DealMgr()->GetTradeCenter().HasQueryData(*account_) && !IsStale();
}

void CQuickTradeWnd::ShowOrderStates()
{
    GetPanel().ShowOrdersStale(IsStale());
    for (const Lm_BS side : {Lm_BS::Buy, Lm_BS::Sell})
        ladder_->ShowOrderState(side, GetOrderState(side));
}

// Each one of a contract changes his positions.
void CQuickTradeWnd::FollowFills(const SharedOrders& all, bool isKnown)
{
    const auto before = std::exchange(followed_, isKnown ? std::optional(all) : std::nullopt);
    if (deal_ == Lm_DEAL::Stock) return;
    if (held_ == Held::Failed && !positions_) RequeryPositions(); // the server has answered since, or may now
    if (!HasNewFill(before.value_or(SharedOrders()), all)) return;
    if (before) {
        if (positions_) RequeryPositions(); // those that are on their way may lack it
        OutdatePositions();
        OnFill();
    } else if (!positions_) {
        OutdatePositions(); // they came before the day's list, and may lack some of it
        RequeryPositions();
    }
}

void CQuickTradeWnd::RequeryOrders() { DealMgr()->GetTradeCenter().SetQueryData(); }

// An answer that is on its way is awaited, or fills that come faster would leave him without any; but not for ever.
void CQuickTradeWnd::RequeryPositions()
{
    constexpr int kPatience = 10'000;
    if (!account_ || symbol_.empty()) return;
    if (deal_ == Lm_DEAL::Stock) return DealMgr()->GetServiceCenter().QueryStockHolding(account_->tradeID);
    isAskedAgain_ = positions_ && GetTickCount() < positionsAskedAt_ + kPatience;
    if (isAskedAgain_) return;
    if (positions_) positions_->Cancel();
    positions_ = LmpRequest_TFXQueryOI(*DealMgr()->GetTSObject());
    positions_->SetAccountInfo(*account_);
    positions_->Call(GetSafeHwnd(), ++positionsAsked_);
    positionsAskedAt_ = GetTickCount();
}

void CQuickTradeWnd::OnRequestDone(int cookie)
{
    if (cookie != positionsAsked_ || !positions_ || positions_->IsRunning()) return;
    const LmList<ITSResultTFXQueryOI> records = LmpResult_TFXQueryOI(positions_->GetResult());
    positions_.reset();
    const bool isDated = std::exchange(isAskedAgain_, false);
    if (isDated) RequeryPositions();
    if (!records) return OutdatePositions(Held::Failed);
    std::vector<COrder> positions;
    for (const LMP_TFX_QUERYOI_REC& record : records)
        if (record.StockID == symbol_ || record.StockID2 == symbol_)
            positions.emplace_back().ImportFutOptQueryOIData(record);
    GetPanel().SetPositions(positions);
    held_ = Held::Known;
    quickBar_->FollowHolding(GetClosable());
    if (isDated) OutdatePositions();
}

// What the panel shows may be wrong by now.
void CQuickTradeWnd::OutdatePositions(Held why)
{
    held_ = why;
    GetPanel().ShowOIStale(true);
}

void CQuickTradeWnd::ForgetPositions()
{
    if (const RequestPtr former = std::exchange(positions_, {})) former->Cancel();
    isAskedAgain_ = false;
    held_ = Held::Old;
    followed_.reset();
    futuresPanel_->SetPositions({});
}

// Where the server has not answered, what he has seen before stays, and says that it is old. So does a first answer
// that is still missing: he may hold more than nothing.
void CQuickTradeWnd::OnHoldings(AccountKind market, const CString& account, bool isKnown)
{
    if (!account_ || account_->kind != market || account_->tradeID != account) return;
    SetHoldings();
    stockPanel_->ShowOIStale(!isKnown);
}

void CQuickTradeWnd::SetHoldings()
{
    const bool isStock = account_ && !symbol_.empty() && deal_ == Lm_DEAL::Stock;
    stockPanel_->SetHolding(isStock ? DealMgr()->GetServiceCenter().GetQueryData(*account_, symbol_) : std::nullopt);
    quickBar_->FollowHolding(GetClosable());
}

int CQuickTradeWnd::GetClosable() const { return GetPanel().GetClosable(quickBar_->GetForm()->GetOrder().OT, orders_); }

// Where a question has failed it is asked again now. Positions in a contract are asked for with each fill that the
// day's list tells: without one they are as new as that list.
bool CQuickTradeWnd::IsClosableKnown()
{
    if (!account_ || symbol_.empty()) return false;
    CTradeCenter& center = DealMgr()->GetTradeCenter();
    CServiceCenter& holdings = DealMgr()->GetServiceCenter();
    const bool isStock = deal_ == Lm_DEAL::Stock;
    center.AskIfFailed(*account_);
    if (isStock) holdings.AskIfFailed(*account_);
    else if (held_ != Held::Known && !positions_) RequeryPositions();
    const std::int64_t askedAt = isStock                ? holdings.GetAskedAt(*account_)
                                 : held_ == Held::Known ? center.GetAskedAt(*account_)
                                                        : 0;
    return AreOrdersKnown() && !center.MayBeClosed(account_->tradeID, symbol_, askedAt);
}

std::vector<CString> CQuickTradeWnd::GetProductLists() const
{
    CString symbols;
    const CKYSymbolListMgr& lists = *StockMgr()->GetStockService().GetSymbolListMgr();
    if (!account_) return {};
    lists.GetTSSymbolLists(
        DealMgr()->GetActServiceTSID(), static_cast<int>(account_->kind), account_->tradeID, symbols);
    return Split(symbols, ",");
}
