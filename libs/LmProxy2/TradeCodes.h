// What an order is made of. The numbers stand in stored orders and layouts.
#pragma once

enum class AccountKind { None = -1, Any = 0, Securities = 1, Futures = 2, HongKong = 3 };

// The trade type: in which market and session.
enum class Lm_TT {
    Regular = 0,
    OddLotAfterHours = 1,
    FixedPrice = 2, // after hours, at the close
    Futures = 5,
    Options = 6,
    OptionCombination = 8,
    Emerging = 9,
    FuturesSpread = 10,
    OddLot = 13,
    Overseas = 199,
    None = 999,
};

enum class Lm_BS : char { None = 'N', Buy = 'B', Sell = 'S' };

// With whose money or shares.
enum class Lm_OT {
    Cash = 0,
    AgencyMargin = 1,
    AgencyShort = 2,
    SelfMargin = 3,
    SelfShort = 4,
    Margin = 5,
    Short = 6,
    SellFirst = 16, // a day trade of shares that are bought later
    DayTrade = 20,
};

enum class Lm_PT {
    Limit = 0,
    LimitUp = 1,
    LimitDown = 2,
    Flat = 3, // the reference price
    Market = 4,
    LongLasting = 5, // a limit that stands for several days
    MarketRange = 24,
};

enum class Lm_COND : char { None = ' ', ROD = 'R', FOK = 'F', IOC = 'I' };

enum class Lm_OFFSET { New = 0, Close = 1, Automatic = 2, DayTrade = 3, None = 4 };

// What may still be done to an order.
namespace orderaction
{
inline constexpr unsigned Cancel = 0x1;
inline constexpr unsigned ChangeVolume = 0x2;
inline constexpr unsigned ChangePrice = 0x4;
inline constexpr unsigned KeepAfterAll = 0x8; // its deletion is pending, and can be called off
} // namespace orderaction

constexpr bool HasTwoLegs(Lm_TT type) { return type == Lm_TT::OptionCombination || type == Lm_TT::FuturesSpread; }
constexpr bool IsOddLot(Lm_TT type) { return type == Lm_TT::OddLot || type == Lm_TT::OddLotAfterHours; }
constexpr bool IsInLots(Lm_TT type) { return type == Lm_TT::Regular || type == Lm_TT::FixedPrice; }
constexpr bool HasOwnPrice(Lm_PT type) { return type == Lm_PT::Limit || type == Lm_PT::LongLasting; }
constexpr bool IsAtMarket(Lm_PT type) { return type == Lm_PT::Market || type == Lm_PT::MarketRange; }

constexpr bool IsMargin(Lm_OT type)
{
    return type == Lm_OT::Margin || type == Lm_OT::AgencyMargin || type == Lm_OT::SelfMargin;
}
constexpr bool IsShort(Lm_OT type)
{
    return type == Lm_OT::Short || type == Lm_OT::AgencyShort || type == Lm_OT::SelfShort;
}

constexpr Lm_BS GetOpposite(Lm_BS side)
{
    return side == Lm_BS::Buy ? Lm_BS::Sell : side == Lm_BS::Sell ? Lm_BS::Buy : Lm_BS::None;
}

constexpr AccountKind GetAccountKind(Lm_TT type)
{
    if (type == Lm_TT::None) return AccountKind::None;
    if (type == Lm_TT::Overseas) return AccountKind::HongKong;
    const bool isContract = type == Lm_TT::Futures || type == Lm_TT::Options || HasTwoLegs(type);
    return isContract ? AccountKind::Futures : AccountKind::Securities;
}
