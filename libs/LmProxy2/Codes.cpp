/*
 * Translates the plug-in's codes for sides, products, moments and symbols into this library's
 * types, and trade types back into numbers. The readers refuse nothing: a code they don't know
 * ends as a default such as None or Regular.
 */
#include "LmProxy2/Inside.h"
#include "RvProxy/RvProxy.h"
#include "kyUtil/ServerTime.h"

namespace
{
constexpr int kEmergingCode = 5;
constexpr Lm_TT kProductTypes[] = {Lm_TT::Futures, Lm_TT::Options, Lm_TT::OptionCombination, Lm_TT::FuturesSpread};
} // namespace

Lm_BS ReadSide(const CString& code)
{
    // An odd number buys and a positive even one sells: "1" is Buy, "2" is Sell and "0" is None.
    const int digit = ToInt(code);
    if (code.ends_with('B') || digit % 2 == 1) return Lm_BS::Buy;
    return code.ends_with('S') || digit > 0 ? Lm_BS::Sell : Lm_BS::None;
}

Lm_TT ReadStockType(int code)
{
    if (code == kEmergingCode) return Lm_TT::Emerging;
    const auto type = static_cast<Lm_TT>(code);
    return IsInLots(type) || IsOddLot(type) ? type : Lm_TT::Regular;
}

// 4 and 5 are positions of futures and of options that never merge.
Lm_TT ReadProductType(int code) { return kProductTypes[std::max(code, 0) % std::size(kProductTypes)]; }

int WriteTradeType(Lm_TT type)
{
    // The index in the table is the code, as ReadProductType reads it: Futures gives 0,
    // FuturesSpread 3.
    if (const auto product = std::ranges::find(kProductTypes, type); product != std::end(kProductTypes))
        return static_cast<int>(product - kProductTypes);
    return type == Lm_TT::Emerging ? kEmergingCode : type == Lm_TT::Overseas ? 0 : static_cast<int>(type);
}

// The padding keeps morning times at six digits: 90005 becomes 090005.
CTime ReadMoment(int date, int time) { return date > 0 ? ReadServerTime(Format("%08d%06d", date, time)) : CTime(); }

CString ToSymbol(AccountKind market, const CString& code)
{
    if (code.empty() || code.find('.') != CString::npos) return code;
    const int exchange = market == AccountKind::Futures ? kExchTF : market == AccountKind::HongKong ? kExchHK : kExchTW;
    CString id = RvGetZelkID(exchange, code);
    // A Taiwan code gets a second look on the other exchange before it falls back to the first
    // one's suffix.
    if (id.empty() && exchange == kExchTW) id = RvGetZelkID(kExchTE, code);
    return id.empty() ? code + "." + CString(GetExchangeSuffix(exchange)) : id;
}
