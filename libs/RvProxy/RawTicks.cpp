#include "RvProxy/RawTicks.h"

#include "RvProxy/Market.h"
#include "RvProxy/inside/RawTickSource.h"
#include "core/ClockTime.h"

#include <cstring>

namespace
{
constexpr int kDay = 24 * 60 * 60;

// Part B of a trade, in the order of its bytes.
constexpr int kTrade = 1;
constexpr int kTradeLength = 29;
constexpr int kTradeFields[] = {
    field::Time, field::Price, field::Volume, field::TotalVolume, field::BestBid, field::BestAsk};

CString MakePacket(const FeedSymbol& symbol, const Ticks& entries, int entry)
{
    CString packet(rawtick::kParts + kTradeLength, '\0');
    const auto put = [&packet](int place, auto value) { std::memcpy(packet.data() + place, &value, sizeof value); };
    put(rawtick::kType, rawtick::kTickUpdate);
    put(rawtick::kExchange, static_cast<std::int16_t>(symbol.exchange));
    const CString code = Left(symbol.id.substr(0, symbol.id.rfind('.')), rawtick::kCodeLength - 1);
    std::ranges::copy(code, packet.begin() + rawtick::kCode);
    put(rawtick::kUnit, static_cast<int>(symbol.exchange == kExchTF));
    put(rawtick::kTime, ToClock(entries.GetInt(entry, field::Time)));
    put(rawtick::kKindB, kTrade);
    put(rawtick::kLengthB, kTradeLength);
    int place = rawtick::kParts;
    for (const int each : kTradeFields)
        put(std::exchange(place, place + 4), entries.GetInt(entry, each));
    const int side = entries.GetInt(entry, field::Side);
    packet[place] = static_cast<char>(side == kNoInt ? 0 : side);
    return packet;
}
} // namespace

CRawTickSource& CRawTickSource::Get()
{
    static CRawTickSource source;
    return source;
}

void CRawTickSource::OnConnection()
{
    const std::scoped_lock guard(lock_);
    liveSince_.reset();
}

void CRawTickSource::OnClock(int date, int time)
{
    const std::scoped_lock guard(lock_);
    now_ = CTime::FromDate(date, ToSecondOfDay(time));
    if (!liveSince_ || now_ < *liveSince_) liveSince_ = now_;
}

// A trade tells no date: it was made when the clock last showed that time. The clock is told once a second, so that
// the newest trades are a little ahead of it.
bool CRawTickSource::IsHistory(int second) const
{
    constexpr int kAhead = 60;
    const int age = (now_.GetSecondOfDay() - second + kDay) % kDay;
    return age < kDay - kAhead && now_.GetTime() - age < liveSince_->GetTime();
}

void CRawTickSource::OnTrades(const FeedSymbol& symbol, const Ticks& entries, int from)
{
    if (!wanted.Contains(symbol.id)) return;
    const std::scoped_lock guard(lock_);
    for (int entry = from; liveSince_ && entry < entries.GetCount(); ++entry)
        if (!IsHistory(entries.GetInt(entry, field::Time))) events.Tell(MakePacket(symbol, entries, entry));
}

void RvAddAlertEvent(RvPacketEvent event) { CRawTickSource::Get().events.Add(event); }
void RvRemoveAlertEvent(RvPacketEvent event) { CRawTickSource::Get().events.Remove(event); }

bool RvSymbolAddTick(const CString& id)
{
    CMarket& market = CMarket::Get();
    const SymbolPtr symbol = market.Find(id);
    if (!symbol) return false;
    CRawTickSource::Get().wanted.Add(symbol->GetID());
    market.Want({symbol});
    market.WantTicks(symbol, tick::Trades);
    return true;
}

void RvSymbolRemoveTick(const CString& id)
{
    CMarket& market = CMarket::Get();
    const SymbolPtr symbol = market.Find(id);
    if (!symbol) return;
    market.ReleaseTicks(symbol, tick::Trades);
    market.Release({symbol});
    CRawTickSource::Get().wanted.Remove(symbol->GetID());
}
