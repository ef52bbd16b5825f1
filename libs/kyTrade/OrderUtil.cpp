/*
 * Turns symbols, prices, fills and orders into forms that can be compared, added up and shown. The
 * functions keep no data of their own and look up what they need through CStaticKey, the RvProxy
 * calls, StockMgr and DealMgr. A price is a whole number in a market field and a double in an
 * order, and the power of ten from GetDecimalPt joins the two: 58050 with two decimals is 580.5.
 * Orders with two legs are taken apart by GetLegs before they are compared or described. Words
 * come from small tables through Name, and the builders of longer lines drop the empty ones.
 */
#include "kyTrade/OrderUtil.h"

#include "RvProxy/RvProxy.h"
#include "kyStock/ShownField.h"
#include "kyStock/StockAttr.h"
#include "kyStock/StockKey.h"
#include "kyStock/Texts.h"
#include "kyStock/ValidValues.h"
#include "kySymbol/StockService.h"
#include "kySymbol/TypedSymbol.h"
#include "kyTrade/DealMgr.h"
#include "kyTrade/OrderFields.h"
#include "kyTrade/StockMgr2.h"
#include "resources/texts/Deal.h"
#include "resources/texts/Reports.h"
#include "resources/texts/Symbols.h"

#include <cmath>

namespace
{
// 1.005 is a little less in a double, and is meant to round up all the same.
constexpr double kHair = 1e-7;

// Cuts at the last dot, so "TXF01/TXF02.TF" gives "TXF01/TXF02". Without a dot rfind returns npos,
// and the whole text stays.
CString GetCode(const CString& symbol) { return symbol.substr(0, symbol.rfind('.')); }

// What is traded abroad may come without its currency.
bool HasCents(Lm_TT type, const CString& currency)
{
    // The account kind has to count by itself, because IsStockTWD takes an empty currency for
    // Taiwan dollars.
    return GetAccountKind(type) == AccountKind::HongKong || !COrderUtil::IsStockTWD(currency);
}

// Looks a code up in a short list of pairs, first match first. A code that is not listed gives an
// empty text, which callers such as FormatConditionString and FormatOrderString leave out.
template <class Code, std::size_t count>
CString Name(Code code, const std::pair<Code, TextId> (&names)[count])
{
    const auto found = std::ranges::find(names, code, &std::pair<Code, TextId>::first);
    return found != std::end(names) ? CString(found->second) : CString();
}

// "580.5元", "380.2 HKD"
CString AddPriceUnit(const COrder& order, double price)
{
    // The blank parts a number from letters such as "HKD". Trim takes it away again where the
    // currency is empty.
    const CString blank = GetAccountKind(order.TT) == AccountKind::HongKong ? " " : "";
    return Trim(CTradeFormatUtil::FormatPrice(price) + blank + CTradeFormatUtil::GetPriceUnit(order));
}

// At the price of the order. One of two legs may have any decimals that their product has.
CString DescribePriceStep(const COrder& order)
{
    const CStaticKey key(COrderUtil::GetLegs(order).first.symbol);
    const double scale = std::pow(10, key.GetDecimalPt());
    const int price = static_cast<int>(order.Price * scale);
    // The step is a whole number in the symbol's decimals, like the price it is looked up for.
    // With two decimals the 1 of a two-legged order becomes 0.01.
    return AddPriceUnit(order, (HasTwoLegs(order.TT) ? 1 : key.FindSpread(price)) / scale);
}
} // namespace

// --- Symbols

bool COrderUtil::IsValidSymbol(const CString& symbol)
{
    // Both have to hold: an order accepts the symbol, and the proxy knows an ID to trade it under.
    return COrder().SetSymbol(symbol) && !RvGetTradeID(symbol).empty();
}

// The day is the number that GetFieldString returns. The text is there because the call fills one,
// and is dropped.
int COrderUtil::GetLastDay(const CString& symbol)
{
    CString text;
    return CStaticKey(symbol).GetFieldString(field::LastTradingDate, text);
}

bool COrderUtil::HasEnded(const CString& symbol)
{
    // A missing date, or no DealMgr yet, counts as not ended. The comparison is strict, so on the
    // last day itself the contract can still be ordered.
    const int last = GetLastDay(symbol);
    return IsValidDate(last) && DealMgr() && last < DealMgr()->GetOrderDay(CStaticKey(symbol));
}

// Only the codes of Hong Kong are numbers, whose leading zeros may be missing: "6203" and "006203" are two companies.
CString COrderUtil::FindSymbol(const CString& typed, Lm_DEAL deal)
{
    const CString code = MakeUpper(Trim(typed));
    if (code.empty()) return {};
    // The candidates are tried in this order, and the first that fits the kind of deal wins. The
    // text as typed comes first, so a full symbol with its exchange is taken before any guess at
    // one.
    std::vector<CString> candidates{code};
    for (const int exchange : {kExchTW, kExchTE, kExchTF, kExchHK})
        candidates.push_back(RvGetZelkID(exchange, code));
    // "700" is also tried as "0700" and "00700". A code of four digits is filled up to five alone,
    // and a longer one not at all.
    for (const int digits : {4, 5})
        if (deal == Lm_DEAL::Overseas && std::ssize(code) < digits)
            candidates.push_back(RvGetZelkID(kExchHK, CString(digits - code.size(), '0') + code));
    // A first byte above 127 is no ASCII, so this may be a name and not a code. The name is looked
    // up as typed, without the upper case.
    if (code[0] & 0x80)
        std::ranges::copy(LookUpNamed(*StockMgr()->GetStockService().GetSymbolTableMgr(), Trim(typed)),
                          std::back_inserter(candidates));
    // A fresh order serves as the test: SetSymbol fills in its ProdID and DealType, and the ProdID
    // is what goes back to the caller, not the candidate.
    for (const CString& symbol : candidates)
        if (COrder order; order.SetSymbol(symbol) && order.DealType == deal && IsValidSymbol(order.ProdID))
            return order.ProdID;
    return {};
}

// Goes to the trading ID and back again, so that several names of a contract end in one. Where
// that gives nothing, a known symbol falls back to its read ID and an unknown one is returned
// unchanged.
CString COrderUtil::GetOrderedSymbol(const CString& symbol)
{
    const CStaticKey key(symbol);
    const CString ordered = RvGetZelkID(key.GetExchID(), RvGetTradeID(symbol));
    return !ordered.empty() ? ordered : key.IsKnown() ? key.GetReadID() : symbol;
}

bool COrderUtil::IsGoldSymbol(const CString& symbol)
{
    return symbol.starts_with("AU") && (symbol.ends_with(".TW") || symbol.ends_with(".TE"));
}

int COrderUtil::GetLotSize(const CString& symbol)
{
    constexpr int kUsualLot = 1000;
    const CStaticKey key(symbol);
    const bool isOfTaiwan = symbol.ends_with(".TW") || symbol.ends_with(".TE");
    if (IsGoldSymbol(symbol)) return 1;
    // An emerging stock with a lot of 1 is treated as if it had told none, and so gets 1000 like
    // an unknown Taiwan symbol. Gold has left above, or an unknown gold symbol would get 1000 too.
    const bool lacksOne = !key.IsKnown() || (key.GetSymbolType() == kTypeEmergingStock && key.GetLotSize() == 1);
    return isOfTaiwan && lacksOne ? kUsualLot : key.GetLotSize();
}

// How many single units make one that is ordered. Odd lots, and whatever is not in the securities
// group, count one by one.
int COrderUtil::GetVolUnit(Lm_DEAL deal, Lm_TT type, const CString& symbol)
{
    return DealKindToMarketGroup(deal) == AccountKind::Securities && !IsOddLot(type) ? GetLotSize(symbol) : 1;
}

CString COrderUtil::FormatSymbolString(const CString& symbol, const CString& name)
{
    return name.empty() ? GetCode(symbol) : Format("%s(%s)", name, GetCode(symbol));
}

// Takes a currency or a whole symbol, so callers may pass what they have. Empty counts as Taiwan
// dollars.
bool COrderUtil::IsStockTWD(const CString& text)
{
    return text.empty() || text == "TWD" || text == "NTD" || text.ends_with(".TW") || text.ends_with(".TE");
}

bool COrderUtil::BuysDerivative(const COrder& order)
{
    return order.DealType == Lm_DEAL::Overseas && order.BS == Lm_BS::Buy &&
           CStaticKey(order.ProdID).GetSubType() == kSubHongKongWarrant;
}

CString COrderUtil::MakeFutureMProdID(const CString& first, const CString& second)
{
    // Two equal months make no spread. The first loses its ".TF" and the second keeps it, which
    // leaves one exchange at the end.
    return first != second && first.ends_with(".TF") && second.ends_with(".TF") ? GetCode(first) + "/" + second : "";
}

// The reverse of MakeFutureMProdID. Exactly two codes that are not empty are needed: "TXF01.TF" or
// "TXF01/.TF" gives nullopt. The ending of the spread is cut off unread, and both legs get ".TF".
std::optional<std::pair<CString, CString>> COrderUtil::FutureMID2TwoID(const CString& spread)
{
    const std::vector<CString> codes = Split(GetCode(spread), "/");
    if (codes.size() != 2 || codes[0].empty() || codes[1].empty()) return std::nullopt;
    return std::pair(codes[0] + ".TF", codes[1] + ".TF");
}

// One place decides which symbol and side each leg has, so that comparing, describing and checking
// an order agree. With one leg the second has an empty symbol and no side.
std::pair<OrderLeg, OrderLeg> COrderUtil::GetLegs(const COrder& order)
{
    if (!HasTwoLegs(order.TT)) return {{order.ProdID, order.BS}, {}};
    std::pair<OrderLeg, OrderLeg> legs{{order.ProdID, order.BS1}, {order.ProdID2, order.BS2}};
    if (order.TT != Lm_TT::FuturesSpread) return legs;
    // A spread may carry both months in its one ProdID. If that cannot be split, the symbols from
    // ProdID and ProdID2 stay.
    if (const auto both = FutureMID2TwoID(order.ProdID)) std::tie(legs.first.symbol, legs.second.symbol) = *both;
    // A spread may have one side for the whole, which is that of its second leg. Buying
    // "TXF01/TXF02.TF" sells TXF01 and buys TXF02. As soon as one leg has a side of its own,
    // nothing is derived.
    if (order.BS1 == Lm_BS::None && order.BS2 == Lm_BS::None) {
        legs.first.side = GetOpposite(order.BS);
        legs.second.side = order.BS;
    }
    return legs;
}

bool COrderUtil::HasLeg(const COrder& order, const CString& symbol)
{
    const auto [first, second] = GetLegs(order);
    return first.symbol == symbol || second.symbol == symbol;
}

// The legs are compared in order, so the same two contracts the other way round are another
// product. Sides play no part.
bool COrderUtil::IsSameProduct(const COrder& first, const COrder& second)
{
    const auto [one, two] = GetLegs(first);
    const auto [three, four] = GetLegs(second);
    return HasTwoLegs(first.TT) == HasTwoLegs(second.TT) && one.symbol == three.symbol && two.symbol == four.symbol;
}

// --- Prices

double COrderUtil::GetPrice(const CStockKey& key, int field)
{
    const int price = key.GetField(field);
    // kAtMarket is a mark and not an amount, so it gives 0 like a missing price.
    return IsValidPositive(price) && price != kAtMarket ? price / std::pow(10, key.GetDecimalPt()) : 0;
}

COrderUtil::PriceFields COrderUtil::GetPriceFields(const CStockKey& key, Lm_TT type)
{
    if (IsOddLot(type)) return {field::OddPrice, field::OddBid, field::OddAsk};
    return {GetShownField(key, field::Price, true), field::BestBid, field::BestAsk};
}

std::optional<int> COrderUtil::FindFitPrice(const CStockKey& key, Lm_BS side, Lm_TT type)
{
    const auto [last, bid, ask] = GetPriceFields(key, type);
    const int other = IsOddLot(type) ? field::OddTrialPrice : field::Price;
    // A buyer meets the best ask and a seller the best bid. Without a side the last price leads.
    const int best = side == Lm_BS::Buy ? ask : side == Lm_BS::Sell ? bid : last;
    const auto isPrice = [&key](int price) {
        return price != kAtMarket && IsValidPrice(price, key.GetSymbolType(), key.GetSubType());
    };
    // The first field with a valid price wins. Some may be in here twice, which does no harm.
    std::array fields{best, last, other, bid, ask};
    // Before the opening field::Price goes to the end, behind the best prices, and the rest keep
    // their order. That is why the partition has to be stable.
    if (IsBeforeOpening(key.GetField(field::State)))
        std::ranges::stable_partition(fields, [](int field) { return field != field::Price; });
    for (const int field : fields)
        if (isPrice(key.GetField(field))) return key.GetField(field);
    // Odd lots ask once more as a regular order, before the reference price is tried. That second
    // call reads the regular fields and so does not come back here.
    if (IsOddLot(type)) return FindFitPrice(key, side, Lm_TT::Regular);
    const int reference = key.GetField(field::ReferencePrice);
    return isPrice(reference) ? std::optional(reference) : std::nullopt;
}

double COrderUtil::GetFitPrice(const CStockKey& key, Lm_BS side)
{
    // No price becomes 0, which the division leaves as it is.
    return FindFitPrice(key, side, Lm_TT::Regular).value_or(0) / std::pow(10, key.GetDecimalPt());
}

// --- Fills

double COrderUtil::GetPaid(double amount, Lm_TT type, const CString& currency)
{
    // An amount of 1234.9 in Taiwan dollars counts as 1234; with cents it stays whole.
    return HasCents(type, currency) ? amount : CTradeUtility::Truncing(amount, 0);
}

void COrderUtil::AddFill(LMP_QUERYMATCH_RECORD& sum, const LMP_QUERYMATCH_RECORD& fill)
{
    // Weighs both prices by volume: 2 at 10 and 1 at 13 give 33 / 3 = 11. With no volume on either
    // side the fill's price is taken, which avoids dividing by 0.
    const auto average = [&](double before, double price) {
        const double volume = static_cast<double>(sum.Vol) + fill.Vol;
        return volume != 0 ? (before * sum.Vol + price * fill.Vol) / volume : price;
    };
    // Both averages need the volume from before this fill, so sum.Vol may grow only after them.
    sum.Price = average(sum.Price, fill.Price);
    sum.Price2 = average(sum.Price2, fill.Price2);
    sum.Vol += fill.Vol;
    // Each fill is cut to whole dollars before it is added, not the sum at the end: two of 10.6
    // make 20, not 21. A fill without a currency takes that of its stock.
    sum.Amount +=
        GetPaid(fill.Amount, fill.TT, fill.Currency.empty() ? CStaticKey(fill.StockID).GetCurrency() : fill.Currency);
    sum.Fee += fill.Fee;
    sum.Tax += fill.Tax;
}

// --- Numbers and words

CString COrderUtil::ConvertNumber(double value, int decimals)
{
    const double rounded = CTradeUtility::Rounding(value, decimals);
    // The inner Format makes the pattern, "%.2f" for two decimals. The digits are grouped without
    // their sign, which is put back below.
    const CString text = GroupDigits(Format(Format("%%.%df", decimals), std::abs(rounded)));
    // The sign is that of the rounded value, so -0.4 without decimals is "0" and not "-0".
    return rounded < 0 ? "-" + text : text;
}

// 2.5 gives 3 and -2.5 gives -3. The rounded value has to fit an int.
int COrderUtil::Double2Long(double value) { return static_cast<int>(CTradeUtility::Rounding(value, 0)); }

// Checks whose words depend on the order come first, since the table below knows the check alone.
// One that is in neither place gives an empty text.
CString COrderUtil::OrderCheckErrorString(OrderCheck check, const COrder& order)
{
    using enum OrderCheck;
    if (check == OffStep) return Format(text::CheckOffStep, DescribePriceStep(order));
    if (check == TooLarge)
        return Format(text::CheckTooLarge, CTradeFormatUtil::FormatVolString(order, order.GetMaxVol()));
    if (check == Fraction && order.TT == Lm_TT::Overseas)
        return Format(text::CheckOffLots, GetLotSize(order.ProdID)); // each stock has its own
    if (check == UnknownSymbol && order.ProdID.empty()) return text::CheckNoSymbol;
    // Has to stand before the table, which has a more general text for WrongCredit.
    if (check == WrongCredit && order.OT == Lm_OT::SellFirst && order.BS == Lm_BS::Buy) return text::CheckSellsOnly;
    return Name(check,
                {{UnknownSymbol, text::CheckUnknownSymbol},
                 {Ended, text::CheckEnded},
                 {NotANumber, text::CheckNotANumber},
                 {NoSide, text::CheckNoSide},
                 {NoVolume, text::CheckNoVolume},
                 {NoPrice, text::CheckNoPrice},
                 {WrongMarket, text::CheckWrongMarket},
                 {WrongPriceType, text::CheckWrongPriceType},
                 {WrongCredit, text::CheckWrongCredit},
                 {Fraction, text::CheckFraction},
                 {LotsApart, text::CheckLotsApart},
                 {WrongLegs, text::CheckWrongLegs},
                 {NoEndDate, text::CheckNoEndDate}});
}

CString CTradeFormatUtil::GetSideString(Lm_BS side)
{
    return Name(side, {{Lm_BS::Buy, text::Buy}, {Lm_BS::Sell, text::Sell}});
}

CString CTradeFormatUtil::GetCondString(Lm_COND condition)
{
    return Name(condition, {{Lm_COND::ROD, text::Rod}, {Lm_COND::FOK, text::Fok}, {Lm_COND::IOC, text::Ioc}});
}

CString CTradeFormatUtil::GetOffserString(Lm_OFFSET offset)
{
    using enum Lm_OFFSET;
    return Name(offset,
                {{New, text::OffsetNew},
                 {Close, text::OffsetClose},
                 {Automatic, text::OffsetAutomatic},
                 {DayTrade, text::OffsetDayTrade}});
}

// Whatever is none of the kinds tested here is called a cash order, so a new kind of credit needs
// a line of its own.
CString CTradeFormatUtil::GetCreditString(Lm_OT credit)
{
    if (IsMargin(credit)) return text::MarginOrder;
    if (IsShort(credit)) return text::ShortOrder;
    if (credit == Lm_OT::DayTrade) return text::OffsetDayTrade;
    return credit == Lm_OT::SellFirst ? text::SellFirstOrder : text::CashOrder;
}

CString CTradeFormatUtil::GetTradeTypeString(Lm_TT type)
{
    using enum Lm_TT;
    return Name(type,
                {{Regular, text::BoardLotOrder},
                 {OddLotAfterHours, text::AfterHoursOddLotOrder},
                 {FixedPrice, text::FixedPriceOrder},
                 {Futures, text::FuturesOrder},
                 {Options, text::OptionOrder},
                 {OptionCombination, text::OptionCombinationOrder},
                 {Emerging, text::EmergingOrder},
                 {FuturesSpread, text::FuturesSpreadOrder},
                 {OddLot, text::OddLotOrder},
                 {Overseas, text::OverseasOrder}});
}

CString CTradeFormatUtil::GetCurrencyString(const CString& code)
{
    return code == kAnyCurrency ? CString(text::AnyCurrency) : code;
}

CString CTradeFormatUtil::GetPriceTypeString(Lm_PT type)
{
    using enum Lm_PT;
    return Name(type,
                {{Limit, text::LimitOrder},
                 {LimitUp, text::LimitUp},
                 {LimitDown, text::LimitDown},
                 {Flat, text::Unchanged},
                 {Market, text::AtMarket},
                 {LongLasting, text::GoodTillCancelled},
                 {MarketRange, text::MarketRange}});
}

CString CTradeFormatUtil::FormatPrice(double price)
{
    CString text = Format("%.6f", price);
    // Zeros are cut back to the last other character: "580.500000" becomes "580.5", and
    // "100.000000" stops at its point, which goes next. The zeros of 100 itself are kept that way.
    text.erase(text.find_last_not_of('0') + 1);
    if (text.ends_with('.')) text.pop_back();
    // A tiny negative price such as -0.0000001 is printed as "-0.000000" and would be left as
    // "-0".
    return text == "-0" ? "0" : text;
}

CString CTradeFormatUtil::FormatAverage(double price)
{
    constexpr int kDecimals = 4;
    return FormatPrice(CTradeUtility::Rounding(price, kDecimals));
}

CString CTradeFormatUtil::FormatSideString(const COrder& order)
{
    const auto [first, second] = COrderUtil::GetLegs(order);
    return GetSideString(first.side) + (HasTwoLegs(order.TT) ? "/" + GetSideString(second.side) : "");
}

CString CTradeFormatUtil::FormatTypeString(const COrder& order)
{
    const CString type = GetTradeTypeString(order.TT);
    // Futures accounts are told with their offset and orders in lots with their credit. Trim
    // removes the blank where an offset has no name.
    if (GetAccountKind(order.TT) == AccountKind::Futures) return Trim(type + " " + GetOffserString(order.Offset));
    return IsInLots(order.TT) ? type + " " + GetCreditString(order.OT) : type;
}

CString CTradeFormatUtil::FormatTermString(const COrder& order)
{
    // A long-lasting order is named by its price type in place of ROD, FOK or IOC, with its end if
    // it has one.
    if (order.PT != Lm_PT::LongLasting) return GetCondString(order.Cond);
    const bool hasEnd = order.GTDEndDate > 0;
    return GetPriceTypeString(order.PT) +
           (hasEnd ? " " + Format(text::ConfirmUntil, FormatDate(order.GTDEndDate)) : CString());
}

CString CTradeFormatUtil::FormatConditionString(const COrder& order)
{
    const bool hasTrigger = order.TriggerPrice > 0;
    const CString trigger = hasTrigger ? Format(text::ConfirmTrigger, FormatPrice(order.TriggerPrice)) : CString();
    std::vector<CString> words{
        FormatTermString(order), trigger, GetCurrencyString(order.SettleCurrency), order.EmergeBroker};
    // Has to come before Join, or each missing word would leave a second blank.
    std::erase(words, CString());
    return Join(words, " ");
}

CString CTradeFormatUtil::FormatPriceString(const COrder& order)
{
    // The kind of order decides before the price type here, so a price set in the order is not
    // shown.
    if (order.TT == Lm_TT::FixedPrice) return text::FixedPrice;
    return HasOwnPrice(order.PT) ? FormatPrice(order.Price) : GetPriceTypeString(order.PT);
}

CString CTradeFormatUtil::GetPriceUnit(const COrder& order)
{
    switch (GetAccountKind(order.TT)) {
    case AccountKind::Futures: return text::Points;
    case AccountKind::HongKong: return GetCurrencyString(order.CurrencyID);
    default: return text::Dollars;
    }
}

// Also of an emerging stock's order, which can be changed by single shares. Nothing has the unit of its order.
ToldVolume CTradeFormatUtil::TellVol(const COrder& order, int volume)
{
    const int lot = order.GetVolUnit();
    // With a unit of 1 there are no lots to divide into, and the order names its own unit.
    if (lot == 1) return {volume, order.GetVolUnitTypeString(), order.IsShownInShares()};
    // With a lot of 1000, 2000 is 2 lots and 1500 stays 1500 shares. A volume of 0 divides evenly
    // by any lot, so the order's own volume decides: nothing filled of 500 is 0 shares.
    const bool isWhole = (volume != 0 ? volume : order.Vol) % lot == 0;
    return isWhole ? ToldVolume{volume / lot, text::Lots} : ToldVolume{volume, text::Shares, true};
}

CString CTradeFormatUtil::FormatVolString(const COrder& order, int volume)
{
    const ToldVolume told = TellVol(order, volume);
    return COrderUtil::ConvertNumber(told.count) + told.unit;
}

CString CTradeFormatUtil::FormatMoney(const COrder& order, double amount)
{
    return COrderUtil::ConvertNumber(amount, HasCents(order.TT, order.CurrencyID) ? 2 : 0);
}

CString CTradeFormatUtil::FormatOrderString(const COrder& order)
{
    const bool isOnCredit = IsInLots(order.TT) && order.OT != Lm_OT::Cash;
    // Side, credit, symbol, volume and price, in this order. A limit is told with its unit,
    // anything else by the words of its price type.
    std::vector<CString> words{FormatSideString(order),
                               isOnCredit ? GetCreditString(order.OT) : CString(),
                               order.FormatSymbolString(),
                               FormatVolString(order, order.Vol),
                               HasLimit(order) ? AddPriceUnit(order, order.Price) : FormatPriceString(order)};
    std::erase(words, CString());
    return Join(words, " ");
}

double CTradeUtility::Rounding(double value, int digits)
{
    const double scale = std::pow(10, digits);
    // 1.005 * 100 is 100.49999999999999 in a double. The hair lifts it past the half, so it gives
    // 1.01. copysign moves a negative value away from 0 in the same way.
    return std::round(value * scale + std::copysign(kHair, value)) / scale;
}

double CTradeUtility::Truncing(double value, int digits)
{
    const double scale = std::pow(10, digits);
    // 0.29 * 100 is 28.999999999999996, which would be cut to 28. The hair brings it to 29 first.
    return std::trunc(value * scale + std::copysign(kHair, value)) / scale;
}
