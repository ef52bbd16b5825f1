/*
 * Checks new orders against the limits that the customer has set himself, and keeps his trade
 * settings as XML attributes. FindBreach tests quantities, credit and product lists first, then
 * the kind of order, then its price, and returns the words for the first breach it meets.
 * FindPriceBreach can also be asked alone when only the price changes. Load and Save walk the same
 * list of names and members, so both sides agree on what is stored.
 */
#include "kyTrade/TradeSetting.h"

#include "kyStock/StockKey.h"
#include "kyTrade/OrderFields.h"
#include "kyTrade/OrderPrices.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/SafetyRules.h"
#include "kyUtil/AttrSet.h"
#include "resources/texts/Deal.h"

namespace
{
// Setting is deduced as const for Save and as mutable for Load. A member without a line here is
// neither saved nor loaded, and one whose name changes falls back to its initial value when older
// settings are read.
template <class Setting, class Visit>
void ForEachStored(Setting& setting, Visit visit)
{
    visit("StockOrderFlags", setting.m_dwStockOrderFlags);
    visit("FutOptOrderFlags", setting.m_dwFutOptOrderFlags);
    visit("ForeignOrderFlags", setting.m_dwForeignOrderFlags);
    visit("ClickTarget", setting.m_nClickTarget);
    visit("ClickToOrder", setting.m_bUserClickToOrder);
    visit("ClickOrderOption", setting.m_bClickOrderOption);
    visit("PriceToOrder", setting.m_dwPriceToOrder);
    visit("TradeBarPaneType", setting.m_nTradeBarPaneType);
    visit("Split", setting.m_bSplit);
    visit("SplitVol", setting.m_nSplitVol);
    visit("QueryFontSize", setting.m_nQueryFontSize);
    visit("QuickBarVariant", setting.m_bQuickBarVariant);
    visit("BarExtraOption", setting.m_bBarExtraOption);
    visit("ShareOption2", setting.m_bShareOption2);
    visit("CompanionLinked", setting.m_bCompanionLinked);
    visit("DayTradeUse", setting.m_bDayTradeUse);
    visit("DayTradeSTKUse", setting.m_bDayTradeSTKUse);
    visit("Unconfirmed", setting.unconfirmed);

    auto& safe = setting.m_SafeSetting;
    visit("SafeStockFlags", safe.stockLimits);
    visit("SafeStockSubFlags", safe.stockDetails);
    visit("SafeStockLots", safe.mostLots);
    visit("SafeStockAmount", safe.mostAmount);
    visit("SafeStockLimit1", safe.mostPercentAbove);
    visit("SafeStockLimit2", safe.mostPercentBelow);
    visit("SafeNoProd", safe.barredProducts);
    visit("SafeUseProd", safe.allowedProducts);
    visit("SafeTFXFlags", safe.futuresLimits);
    visit("SafeTFXSubFlags", safe.futuresDetails);
    visit("SafeTFXLots", safe.mostContracts);
    visit("SafeHKFlags", safe.hongKongLimits);
    visit("SafeHKChoice", safe.hongKongChoice);

    for (int deal = 0; auto& type : setting.m_Types) {
        // The number is the place in m_Types, which GetTPSettingType takes from the deal type:
        // "Deal0Side" to "Deal17Side".
        const CString prefix = Format("Deal%d", deal++);
        visit(prefix + "RTBSType", type.RTBSType);
        visit(prefix + "BarPrice", type.BarPriceType);
        visit(prefix + "ShowPrice", type.ShowBarRTPrice);
        visit(prefix + "Pieces", type.DefPieces);
        visit(prefix + "Shares", type.DefShares);
        visit(prefix + "Side", type.DefBuySell);
        visit(prefix + "Cond", type.DefCond);
    }
}

// These are stored as plain integers; the rest goes through ToAttr and FromAttr.
template <class T>
constexpr bool kIsCode = std::is_enum_v<T> || std::is_same_v<T, unsigned>;

// Letter case does not tell customers apart.
CString NamePlace(const CString& customer, const CString& ladders) { return MakeLower(Trim(customer + " " + ladders)); }

// With or without the exchange.
bool Names(const std::vector<CString>& products, const CString& symbol)
{
    // Only the symbol is shortened: "1234.TW" is found by "1234" or "1234.TW". Without a dot,
    // rfind gives npos and substr the whole symbol.
    return std::ranges::any_of(products, [&](const CString& product) {
        return CompareNoCase(product, symbol) == 0 || CompareNoCase(product, symbol.substr(0, symbol.rfind('.'))) == 0;
    });
}

// The most at which it may trade; 0: nobody knows.
double GetHighestPrice(const COrder& order, const CStockKey& key, const ExpectedPrices& day)
{
    // The order of these tests matters: a fixed-price order is valued at that price, whatever its
    // PT. What has neither a price of its own nor a fixed place in the day's range is reckoned at
    // the day's highest.
    if (order.TT == Lm_TT::FixedPrice) return COrderUtil::GetFitPrice(key, Lm_BS::None);
    if (HasOwnPrice(order.PT)) return order.Price;
    if (order.PT == Lm_PT::Flat) return day.flat;
    return order.PT == Lm_PT::LimitDown ? day.lowest : day.highest;
}
} // namespace

CString CTradeSafeSetting::FindBreach(const COrder& order) const
{
    const AccountKind market = GetAccountKind(order.TT);
    if (market == AccountKind::Futures && futuresLimits & MostContracts && order.Vol > mostContracts)
        return Format(text::SafeTooManyContracts, mostContracts);
    if (market == AccountKind::Securities) {
        // Securities are counted in shares, the limit in lots: 100 lots of 1000 allow 100,000
        // shares, and exactly that many still pass. The product is formed in 64 bits so that it
        // cannot overflow an int.
        const std::int64_t mostShares = std::int64_t{mostLots} * COrderUtil::GetLotSize(order.ProdID);
        // The details count only while their main bit is set.
        const unsigned barred = stockLimits & NotOnCredit ? stockDetails : 0;
        if (stockLimits & MostLots && order.Vol > mostShares) return Format(text::SafeTooManyLots, mostLots);
        // Only what opens a position on credit is barred; selling out of margin or buying back a
        // short passes.
        if (barred & Margin && IsMargin(order.OT) && order.BS == Lm_BS::Buy) return text::SafeOnMargin;
        if (barred & Short && IsShort(order.OT) && order.BS == Lm_BS::Sell) return text::SafeShort;
        if (stockLimits & BarredProducts && Names(barredProducts, order.ProdID)) return text::SafeBarredProduct;
        // An empty list with this bit set turns every security away.
        if (stockLimits & AllowedProducts && !Names(allowedProducts, order.ProdID)) return text::SafeUnlistedProduct;
    }
    const CString kind = safety::FindKindBreach(*this, order);
    return kind.empty() ? FindPriceBreach(order) : kind;
}

CString CTradeSafeSetting::FindPriceBreach(const COrder& order) const
{
    constexpr double kHair = 1e-6;
    const AccountKind market = GetAccountKind(order.TT);
    if (market == AccountKind::Futures && futuresLimits & NotAtMarket && IsAtMarket(order.PT))
        return text::SafeAtMarket;
    // Without one of these bits no quote is needed, and the order passes before any is looked up.
    constexpr unsigned kOfPrices = MostAmount | NotAtLimit | NotFarAbove | NotFarBelow;
    if (market != AccountKind::Securities || !(stockLimits & kOfPrices)) return {};

    CStockKey key;
    key.SetupCopy(order.ProdID);
    const unsigned barred = stockLimits & NotAtLimit ? stockDetails & (LimitUp | LimitDown) : 0;
    const bool hasPrice = HasLimit(order);
    // Without a quote the day's limits are unknown, so the order is refused rather than let
    // through.
    if (barred && hasPrice && !key.IsQuoteValid()) return text::SafeNoQuote;
    const ExpectedPrices day = ExpectPrices(key);
    // A highest of 0 means that there is none; without that test every price would count as limit
    // up. The lowest needs no such test, as 0 there catches only prices of about 0.
    const bool isHighest = hasPrice && day.highest > 0 && order.Price > day.highest - kHair;
    if (barred & LimitUp && (order.PT == Lm_PT::LimitUp || isHighest)) return text::SafeAtLimitUp;
    if (barred & LimitDown && (order.PT == Lm_PT::LimitDown || (hasPrice && order.Price < day.lowest + kHair)))
        return text::SafeAtLimitDown;

    const double price = GetHighestPrice(order, key, day);
    const double last = GetFitPrice(order, CTPSettingType::BarPrice::Last).value_or(0);
    const CString distance =
        safety::NeedsMarketPrice(*this, order) ? safety::FindDistanceBreach(*this, order.BS, price, last) : CString();
    if (!distance.empty() || !(stockLimits & MostAmount)) return distance;
    // A price of 0 would make the amount 0 and let an order of any size pass.
    if (price <= 0) return text::SafeNoQuote;
    // The limit counts units of 10,000: 1000 allows 10,000,000, so 20,000 shares at 500 pass and
    // 20,001 do not. Multiplying as double keeps large limits from overflowing.
    const bool isTooMuch = price * order.GetOpenVol() > double{kAmountUnit} * mostAmount + kHair;
    return isTooMuch ? Format(text::SafeTooMuchMoney, mostAmount) : CString();
}

std::optional<Lm_OFFSET> CTradeSafeSetting::GetDefaultOffset() const
{
    // If both details are set, Automatic wins; if neither is, there is no default.
    if (!(futuresLimits & DefaultOffset) || !(futuresDetails & (Automatic | DayTrade))) return std::nullopt;
    return futuresDetails & Automatic ? Lm_OFFSET::Automatic : Lm_OFFSET::DayTrade;
}

unsigned CTradePriceSetting::GetOrderFlags(Lm_DEAL deal) const
{
    switch (DealKindToMarketGroup(deal)) {
    case AccountKind::Futures: return m_dwFutOptOrderFlags;
    case AccountKind::HongKong: return m_dwForeignOrderFlags;
    default: return m_dwStockOrderFlags;
    }
}

bool CTradePriceSetting::Confirms(const CString& customer, const CString& ladders) const
{
    // The list holds the exceptions, so whoever is not in it confirms. A customer alone and the
    // same one with a ladder file are separate entries.
    return std::ranges::count(unconfirmed, NamePlace(customer, ladders)) == 0;
}

void CTradePriceSetting::SetConfirmation(bool confirms, const CString& customer, const CString& ladders)
{
    const CString place = NamePlace(customer, ladders);
    // Erasing first keeps a place from being listed twice when it is switched off again.
    std::erase(unconfirmed, place);
    if (!confirms) unconfirmed.push_back(place);
}

CTPSettingType& CTradePriceSetting::GetTPSettingType(Lm_DEAL deal)
{
    const int place = static_cast<int>(deal);
    // A deal type outside the array gets the first entry. The result is a reference, so changes to
    // it land in these settings.
    return m_Types[place >= 0 && place < kDealTypes ? place : 0];
}

void CTradePriceSetting::Load(const CXmlNode& root)
{
    *this = {};
    // All members have just been reset, so the value at hand is the initial one and serves as
    // default for a missing attribute.
    ForEachStored(*this, [&root]<class T>(const CString& name, T& value) {
        if constexpr (kIsCode<T>) value = static_cast<T>(root.GetInt(name, static_cast<int>(value)));
        else if (const auto stored = root.FindAttribute(name)) FromAttr(*stored, value);
    });
}

void CTradePriceSetting::Save(CXmlNode root) const
{
    // Must choose by kIsCode exactly as Load does: flags of 0x302 are written as 770 and read back
    // as an integer.
    ForEachStored(*this, [&root]<class T>(const CString& name, const T& value) {
        if constexpr (kIsCode<T>) root.SetAttribute(name, static_cast<int>(value));
        else root.SetAttribute(name, ToAttr(value));
    });
}
