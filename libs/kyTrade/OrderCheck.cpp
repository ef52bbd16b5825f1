// Whether an order makes sense, whoever sends it.
#include "RvProxy/RvProxy.h"
#include "kyStock/StockAttr.h"
#include "kyTrade/Order.h"
#include "kyTrade/OrderFields.h"
#include "kyTrade/OrderUtil.h"

#include <cmath>

namespace
{
bool IsChosen(Lm_BS side) { return side == Lm_BS::Buy || side == Lm_BS::Sell; }

bool IsKnown(Lm_OT credit)
{
    using enum Lm_OT;
    return credit == Cash || credit == SellFirst || credit == DayTrade || IsMargin(credit) || IsShort(credit);
}

OrderCheck CheckLeg(const CString& symbol, Lm_DEAL deal)
{
    const CStaticKey key(symbol);
    if (RvGetTradeID(symbol).empty()) return OrderCheck::UnknownSymbol;
    if (SymbolTypeToTradeType(key.GetSymbolType(), key.GetSubType()) != deal) return OrderCheck::WrongMarket;
    return COrderUtil::HasEnded(symbol) ? OrderCheck::Ended : OrderCheck::Valid;
}
} // namespace

bool TakesPriceType(Lm_TT type, Lm_PT price)
{
    switch (price) {
    case Lm_PT::Limit: return true;
    case Lm_PT::LimitUp:
    case Lm_PT::LimitDown:
    case Lm_PT::Flat: return type != Lm_TT::Emerging && type != Lm_TT::Overseas && !HasTwoLegs(type);
    case Lm_PT::Market: return type == Lm_TT::Regular || GetAccountKind(type) != AccountKind::Securities;
    case Lm_PT::LongLasting: return type == Lm_TT::Overseas;
    case Lm_PT::MarketRange: return GetAccountKind(type) == AccountKind::Futures;
    }
    return false;
}

std::vector<Lm_COND> GetConditions(Lm_TT type, Lm_PT price)
{
    using enum Lm_COND;
    const bool isContract = GetAccountKind(type) == AccountKind::Futures;
    if (isContract && (IsAtMarket(price) || type == Lm_TT::OptionCombination)) return {IOC, FOK};
    return isContract || type == Lm_TT::Regular ? std::vector{ROD, IOC, FOK} : std::vector{ROD};
}

OrderCheck COrder::IsValid() const
{
    for (const auto check :
         {&COrder::CheckProducts, &COrder::CheckTypes, &COrder::CheckVolValid, &COrder::CheckPriceValid})
        if (const OrderCheck found = (this->*check)(); found != OrderCheck::Valid) return found;
    return OrderCheck::Valid;
}

OrderCheck COrder::CheckProducts() const
{
    if (ProdID.empty()) return OrderCheck::UnknownSymbol;
    if (TT == Lm_TT::None || GetUsualTradeType(GetDealType(TT)) != GetUsualTradeType(DealType))
        return OrderCheck::WrongMarket;
    if (!HasTwoLegs(TT)) {
        const OrderCheck found = CheckLeg(ProdID, GetDealType(TT));
        return found == OrderCheck::Valid && !IsChosen(BS) ? OrderCheck::NoSide : found;
    }
    const auto [first, second] = COrderUtil::GetLegs(*this);
    for (const CString& symbol : {first.symbol, second.symbol}) {
        if (symbol.empty()) return OrderCheck::WrongLegs;
        const OrderCheck found = CheckLeg(symbol, TT == Lm_TT::FuturesSpread ? Lm_DEAL::Futures : Lm_DEAL::Option);
        if (found != OrderCheck::Valid) return found;
    }
    if (!IsChosen(first.side) || !IsChosen(second.side)) return OrderCheck::NoSide;
    const bool isOneSided = TT == Lm_TT::FuturesSpread && first.side == second.side;
    const bool isOneProduct = RvGetTradeID(first.symbol) == RvGetTradeID(second.symbol);
    return isOneSided || isOneProduct ? OrderCheck::WrongLegs : OrderCheck::Valid;
}

OrderCheck COrder::CheckTypes() const
{
    const bool isContract = GetAccountKind(TT) == AccountKind::Futures;
    const bool takesCondition = Cond == Lm_COND::None || std::ranges::count(GetConditions(TT, PT), Cond) > 0;
    if (!TakesPriceType(TT, PT) || !takesCondition) return OrderCheck::WrongPriceType;
    // The confirmation must be able to name each term, and the wire to carry it.
    if (TriggerPrice != 0 && (TT != Lm_TT::Overseas || !(TriggerPrice > 0))) return OrderCheck::WrongPriceType;
    if (isContract && (Offset < Lm_OFFSET::New || Offset > Lm_OFFSET::None)) return OrderCheck::WrongPriceType;
    if (!IsKnown(OT)) return OrderCheck::WrongCredit;
    const bool sellsFirst = TT == Lm_TT::Regular && BS == Lm_BS::Sell; // at the day's end it is too late to buy
    if (OT != Lm_OT::Cash && (!IsInLots(TT) || (OT == Lm_OT::SellFirst && !sellsFirst))) return OrderCheck::WrongCredit;
    const bool lastsLong = UseGTD || PT == Lm_PT::LongLasting;
    if (lastsLong && (TT != Lm_TT::Overseas || !HasOwnPrice(PT))) return OrderCheck::WrongPriceType;
    const bool hasEnded = TDate != CTime() && GTDEndDate < TDate.GetDate();
    return lastsLong && (!IsValidDate(GTDEndDate) || hasEnded) ? OrderCheck::NoEndDate : OrderCheck::Valid;
}

int COrder::GetMaxVol() const
{
    constexpr int kMostOverseasLots = 3000;
    const int lot = COrderUtil::GetLotSize(ProdID);
    switch (TT) {
    case Lm_TT::OddLot:
    case Lm_TT::OddLotAfterHours: return std::max(lot - 1, 1);
    case Lm_TT::Futures:
    case Lm_TT::FuturesSpread: return kMostFutures;
    case Lm_TT::Options:
    case Lm_TT::OptionCombination: return kMostOptions;
    case Lm_TT::Overseas: return kMostOverseasLots * lot;
    default: return kMostLots * lot;
    }
}

// Overseas, what is left beside whole lots can be sold but not bought. Of an emerging stock it is an order of its own.
OrderCheck COrder::CheckVolValid() const
{
    if (Vol <= 0) return OrderCheck::NoVolume;
    if (Vol > GetMaxVol()) return OrderCheck::TooLarge;
    const int rest = Vol % COrderUtil::GetLotSize(ProdID);
    if (rest == 0) return OrderCheck::Valid;
    if (TT == Lm_TT::Emerging && ETT) return rest == Vol ? OrderCheck::Valid : OrderCheck::LotsApart;
    const bool needsLots = IsInLots(TT) || TT == Lm_TT::Emerging || (TT == Lm_TT::Overseas && BS == Lm_BS::Buy);
    return needsLots ? OrderCheck::Fraction : OrderCheck::Valid;
}

// The price of two legs is a difference, which may be anything.
OrderCheck COrder::CheckPriceValid() const
{
    constexpr double kHair = 1e-4; // of the last decimal
    if (!HasLimit(*this)) return OrderCheck::Valid;
    const CStaticKey key(HasTwoLegs(TT) ? COrderUtil::GetLegs(*this).first.symbol : ProdID);
    const double units = Price * std::pow(10, key.GetDecimalPt());
    if (!(std::abs(units) < kAtMarket)) return OrderCheck::NotANumber;
    const int price = static_cast<int>(std::lround(units));
    if (std::abs(units - price) > kHair) return OrderCheck::OffStep;
    if (HasTwoLegs(TT)) return OrderCheck::Valid;
    if (price <= 0) return OrderCheck::NoPrice;
    return key.CheckUpperPrice(price) == price ? OrderCheck::Valid : OrderCheck::OffStep;
}
