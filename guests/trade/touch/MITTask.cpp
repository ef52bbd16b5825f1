/*
 * Decides trade by trade whether a waiting order is touched, and settles the price it goes out
 * with. CheckTask sifts a tick by symbol, news and price, then by trade time, AcceptTick, volume
 * and step price. A tick that fails leaves the task waiting for the next one. The task changes its
 * own fields on the way and has no lock, so the caller must hold one.
 */
#include "trade/touch/MITTask.h"

#include "KYLog/KYLog.h"
#include "RvProxy/Market.h"
#include "alerts/touch/QuoteUtil.h"
#include "kyStock/StockAttr.h"
#include "kyTrade/OrderUtil.h"
#include "trade/touch/TickRecord.h"

namespace
{
CString Describe(const COrder& order)
{
    return Format("Acc:%s BS:%s Vol:%d Offset:%s Cond:%s SymbolID:%s",
                  order.DealAcc,
                  order.BS == Lm_BS::Buy ? "B" : "S",
                  order.Vol,
                  CTradeFormatUtil::GetOffserString(order.Offset),
                  CTradeFormatUtil::GetCondString(order.Cond),
                  order.ProdID);
}
} // namespace

void ApplyTouchPrice(COrder& order, int touchPrice)
{
    using enum Lm_PT;
    if (order.DealType == Lm_DEAL::Stock) {
        order.Cond = Lm_COND::ROD;
        if (touchPrice == touchprice::Market) order.PT = Market;
        if (touchPrice == touchprice::Limit) order.PT = order.BS == Lm_BS::Buy ? LimitUp : LimitDown;
        if (touchPrice == touchprice::Flat) order.PT = Flat;
    } else if (touchPrice < 0) {
        // Limit and Flat both end as MarketRange here, and a count of steps leaves the order as it
        // is.
        order.PT = touchPrice == touchprice::Market ? Market : MarketRange;
        order.Cond = Lm_COND::IOC;
    }
}

bool SetTouchedPrice(COrder& order, const CString& symbol, int touchPrice)
{
    // Negative values name a kind of price, not steps, so Price stays as it was.
    if (touchPrice < 0) return true;
    if (touchPrice > touchprice::MostSteps) return false;
    // The steps start at the price waited for, not at the trade that touched it. Each one is asked
    // for the price reached so far.
    double price = order.UserPrice;
    for (int step = 0; step < touchPrice; ++step)
        price = CAlertQuoteUtil::StepPrice(symbol, {}, order.BS == Lm_BS::Buy, price);
    order.Price = price;
    return price > 0;
}

CMITTask::CMITTask(CString id, COrder order, Terms terms)
    : id_(std::move(id)), order_(std::move(order)), terms_(std::move(terms)), date_(GetTradingDate())
{
}

int CMITTask::GetTradingDate() const { return CMarket::Get().GetTradingDate(CStaticKey(terms_.symbol).GetExchID()); }

bool CMITTask::IsTradeTime(int time)
{
    constexpr int kSessions = 4;
    if (tradeTimes_.empty()) {
        const CStaticKey key(terms_.symbol);
        for (int session = 0; session < kSessions; ++session)
            tradeTimes_.push_back(key.GetTradeTime(session));
    }
    // A session packs its start and end as hours and minutes, while time has seconds too: 8451345
    // gives 84500 to 134500, both ends included. A negative session is skipped.
    return std::ranges::any_of(tradeTimes_, [time](int session) {
        return session >= 0 && session / 10'000 * 100 <= time && time <= session % 10'000 * 100;
    });
}

// The total begins anew with each day, also with one that is replayed.
bool CMITTask::IsNews(int totalVolume)
{
    // Armed at 5000 with 5200 seen last, a total of 30 is smaller, so the threshold drops to 0 and
    // 30 is news. Otherwise nothing would count until 5000 was passed again.
    if (totalVolume < std::exchange(lastVolume_, totalVolume)) terms_.totalVolume = 0;
    return totalVolume > terms_.totalVolume || GetTradingDate() != date_;
}

// Most trades touch nothing, so the price is asked first.
bool CMITTask::CheckTask(const TickRecord& tick)
{
    if (isTouched_ || !tick.IsTickUpdate() || tick.SymbolIdOfRecord() != terms_.symbol) return false;
    CString priceText, volumeText, totalText, note;
    const int total = tick.GetFieldText(field::TotalVolume, totalText);
    // IsNews stands first because it also remembers the total, which it must do even when the tick
    // has no price.
    if (!IsNews(total) || !IsValidPositive(tick.GetFieldText(field::Price, priceText))) return false;
    // The text has the price in the symbol's own format, so it is this that is compared with
    // UserPrice.
    const double price = ToDouble(priceText), touch = order_.UserPrice;
    // A price that jumps past the mark counts too: waiting at 100, FromBelow is touched by 103 and
    // FromAbove by 97.
    const bool isTouched =
        terms_.condition == TouchCondition::FromBelow ? IsLessOrEqual(touch, price) : IsGreaterOrEqual(touch, price);
    if (!isTouched) return false;
    if (!IsTradeTime(tick.GetTime())) {
        TouchedOrderLog.Info("CMITTask::CheckTime Fail - Symbol:%s Time:%d", terms_.symbol, tick.GetTime());
        return false;
    }
    if (!CAlertQuoteUtil::AcceptTick(tick.GetFieldText(field::Time, note), note)) {
        TouchedOrderLog.Info("%s CMITTask::CheckTask %s", id_, note);
        return false;
    }
    const int volume = tick.GetFieldText(field::Volume, volumeText);
    if (terms_.volumeMonitor > 0 && volume < terms_.volumeMonitor) {
        TouchedOrderLog.Info("CMITTask::VolMonitor Fail - Symbol:%s VolMonitor:%d NowVol=[%s] TotalVol=[%d]",
                             terms_.symbol,
                             terms_.volumeMonitor,
                             volumeText,
                             total);
        return false;
    }
    if (!SetTouchedPrice(order_, terms_.symbol, terms_.touchPrice)) {
        TouchedOrderLog.Error("%s CMITTask::CheckTask Get Trade Price Fail !!", id_);
        return false;
    }
    TouchedOrderLog.Info("%s CMITTask::CheckTask - TickUpdate SendOrder %s Price:%f Touch Price:%f Trade Price:%f",
                         id_,
                         Describe(order_),
                         price,
                         touch,
                         order_.Price);
    // Set last, so that a tick refused above does not use up the one time that the task may answer
    // true.
    return isTouched_ = true;
}
