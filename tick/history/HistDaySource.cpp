/*
 * Presents one past day of a symbol through the interface of a tick source, and keeps the list of
 * days that can be asked for. A CHistDaySource takes its three series from the key when it is
 * built and reckons the quote from them once; the getters then only read. Data that arrive later
 * therefore need a new source. CHistDays reads its list from the key's table and picks the default
 * day from it.
 */
#include "tick/history/HistDaySource.h"

#include "RvProxy/DataSets.h"
#include "core/Time.h"
#include "kyUtil/Frequency.h"

#include <algorithm>

using namespace field;

CHistDaySource::CHistDaySource(std::shared_ptr<CStockKey> key, int date)
    : CTickSource(std::move(key)), date_(date), trades_(GetKey().GetHistDailyTicks(tick::Trades, date)),
      minutes_(GetKey().GetHistDailyTicks(tick::Minutes, date)),
      statistics_(GetKey().GetHistDailyTicks(tick::MinuteStatistics, date))
{
    // Has to follow the initializers, since it reads date_ and trades_.
    ReckonQuote();
}

// The series are shared and the quote is copied, so nothing is requested or reckoned again.
CHistDaySource::CHistDaySource(const CHistDaySource& source, std::shared_ptr<CStockKey> key)
    : CTickSource(std::move(key)), date_(source.date_), trades_(source.trades_), minutes_(source.minutes_),
      statistics_(source.statistics_), quote_(source.quote_)
{
}

const Ticks& CHistDaySource::FindSeries(int kind) const
{
    static const Ticks none;
    return kind == tick::Trades             ? *trades_
           : kind == tick::Minutes          ? *minutes_
           : kind == tick::MinuteStatistics ? *statistics_
                                            : none;
}

double CHistDaySource::GetDoubleTickField(int kind, int entry, int field) const
{
    return FindSeries(kind).GetReal(entry, field);
}

int CHistDaySource::GetField(int field) const
{
    // find leaves the map as it is, where operator[] would add a 0 that looks like a real value.
    const auto value = quote_.find(field);
    return value == quote_.end() ? kNoInt : value->second;
}

std::shared_ptr<const CTickSource> CHistDaySource::Copy() const
{
    // The copy gets a key of its own and doesn't depend on the life of this one.
    auto key = std::make_shared<CStockKey>();
    key->fnDupCopy(GetKey());
    return std::make_shared<const CHistDaySource>(*this, std::move(key));
}

void CHistDaySource::ReckonQuote()
{
    const std::vector<KYHistData> before = GetKey().GetNewHistData(kDay, {.date = AddDays(date_, -1)}, 1);
    // Without an earlier bar the reference stays unset and GetField answers kNoInt, by which the
    // chart window knows that it still has to wait for it.
    if (!before.empty()) quote_[ReferencePrice] = before.back().close;

    double amount = 0, volume = 0;
    for (int trade = 0; trade < trades_->GetCount(); ++trade) {
        const int price = trades_->GetInt(trade, Price);
        if (!IsPrice(price)) continue;
        // try_emplace keeps what is already there, so the first trade with a price remains the
        // open. For High and Low it supplies the first value to compare with.
        quote_.try_emplace(Open, price);
        quote_[High] = std::max(quote_.try_emplace(High, price).first->second, price);
        quote_[Low] = std::min(quote_.try_emplace(Low, price).first->second, price);
        quote_[Price] = price;
        quote_[Time] = trades_->GetInt(trade, Time);
        quote_[TotalVolume] = trades_->GetInt(trade, TotalVolume);
        // TotalVolume is a running total, so a trade's own volume is the difference. Totals of 10
        // at 100 and 25 at 102 give 1000 + 15 * 102 = 2530, and 2530 / 25 is cut to 101. The
        // volume of a trade skipped above goes to the next one with a price, and a falling total
        // adds nothing.
        const double traded = std::max(quote_[TotalVolume] - volume, 0.0);
        amount += traded * price;
        volume += traded;
    }
    if (volume > 0) quote_[AveragePrice] = static_cast<int>(amount / volume);
    const int change = CStockAttr::CalcPriceDiff(GetField(Price), GetField(ReferencePrice));
    if (change == kNoInt) return;
    quote_[Change] = change;
    quote_[ChangeRatio] = CStockAttr::CalcPriceRatio(change, GetField(ReferencePrice));
}

// --- The days

CString BuildMonthRangeKey(int date)
{
    // The month may be 0 or less and CTime has to carry it into the year before: 20230315 gives
    // month -8, hence "202204,202303".
    const CTime oldest(date / 10000, date / 100 % 100 - 11, 1);
    return Format("%d,%d", oldest.GetDate() / 100, date / 100);
}

void CHistDays::Load(const CStockKey& key)
{
    const int tradingDate = key.GetTradingDate();
    today_ = IsValidDate(tradingDate) ? tradingDate : CTime::GetCurrentTime().GetDate();
    const CString months = BuildMonthRangeKey(today_);
    // Relies on ToInt stopping at the comma: "202204,202303" becomes 20220401.
    oldest_ = ToInt(months) * 100 + 1;
    days_.clear();
    const CStockKey::Table table = key.GetDBData(dataset::HistoryDays, months);
    for (const DataRow& row : table->rows) {
        for (const CString& day : Split(row.texts.empty() ? CString() : row.texts.front(), ","))
            if (IsValidDate(ToInt(day))) days_.push_back(ToInt(day));
    }
}

int CHistDays::GetDefault() const
{
    // With the newest day first, the first one below today_ is the latest finished one. Without a
    // list it is simply the calendar day before, which may be one without trading.
    const auto day = std::ranges::find_if(days_, [this](int each) { return each < today_; });
    return day == days_.end() ? AddDays(today_, -1) : *day;
}

bool CHistDays::Has(int date) const { return days_.empty() || std::ranges::count(days_, date) > 0; }
