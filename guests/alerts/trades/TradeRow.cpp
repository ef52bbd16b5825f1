/*
 * Turns a trade from the feed into a row that can write and colour each of its fields.
 * CTradeRowMaker joins the trade to its symbol's key, its moment and the trading date;
 * GetFieldText and GetLook then work from the row. The key decides how prices and volumes are
 * written, so a row needs one before its texts are asked for.
 */
#include "alerts/trades/TradeRow.h"

#include "RvProxy/Market.h"
#include "RvProxy/RvProxy.h"
#include "alerts/pane/NowColumns.h"
#include "alerts/trades/TradeInbox.h"
#include "base/LoginValues.h"
#include "draw/ColorSet.h"
#include "draw/Formats.h"
#include "kyStock/ValidValues.h"
#include "resources/texts/Tick.h"
#include "symbols/StockMgr.h"

namespace
{

int GetValue(const AlertTrade& trade, int field)
{
    // Only fields held as plain numbers are found here; the others give kNoInt.
    switch (field) {
    case field::Price: return trade.price;
    case field::BestBid: return trade.bid;
    case field::BestAsk: return trade.ask;
    case field::Volume: return trade.volume;
    case field::TotalVolume: return trade.totalVolume;
    default: return kNoInt;
    }
}

// What a single trade in Hong Kong was may be shown only with a right to it.
bool IsVolumeHidden(const CStockKey& key, int field)
{
    // The day's total stays visible; only the volume of a single trade is held back.
    if (field != field::Volume || key.GetSymbolType() != kTypeOtherStock || key.GetExchID() != kExchHK) return false;
    const std::vector<CString> rights = Split(GetUserInfoValue("REALTIMEEXCHAUTH"), ",");
    // The rights are a list of exchange numbers between commas, and one match is enough.
    return std::ranges::none_of(rights, [](const CString& right) { return ToInt(right) == kExchHK; });
}

// Above 0: bought at the asked price. Nobody buys an index, so its last move stands for that.
int GetSide(const CTradeRow& row)
{
    const AlertTrade& trade = row.trade;
    if (!CStockKey::IsShowStockValueFieldAsVol(row.key->GetSymbolType()))
        return trade.side == '2' ? 1 : trade.side == '1' ? -1 : 0;
    // A missing price on either side gives 0, no side at all. Otherwise the sign tells: 17050
    // after 17040 gives 10, a rise.
    if (!IsValidPositive(trade.price) || !IsValidPositive(trade.priceBefore)) return 0;
    return trade.price - trade.priceBefore;
}

CString GetMarketName(int exchange)
{
    for (const ExchangeInfo& each : RvGetExch())
        if (each.id == exchange) return each.name;
    return kNoText;
}
} // namespace

CTradeRow CTradeRowMaker::Make(const AlertTrade& trade)
{
    // A new symbol gets an empty entry here, and the reference lets the code below fill it in
    // place. Later rows of the symbol share that key.
    std::shared_ptr<const CStockKey>& key = keys_[trade.symbol];
    if (!key) {
        auto copy = std::make_shared<CStockKey>();
        copy->SetupCopy(trade.symbol);
        key = std::move(copy);
    }
    // The trading date is asked for with each trade and not kept with the key, so it can move on
    // while the key stays. RemoveOutdated relies on it to tell the days apart.
    return {.trade = trade,
            .key = key,
            .moment = GetMoment(trade),
            .tradingDate = CMarket::Get().GetTradingDate(key->GetExchID())};
}

int CTradeRow::GetChange() const { return CStockAttr::CalcPriceDiff(trade.price, trade.referencePrice); }

Direction CTradeRow::GetDirection() const
{
    const int change = GetChange();
    // An unknown change counts as none, so that the sign of kNoInt is not taken for a move.
    return ::GetDirection(change == kNoInt ? 0 : change);
}

CString CTradeRow::GetFieldText(int field) const
{
    if (IsNowNameField(field)) {
        CString name;
        if (CStockMgr* const stocks = GetStockMgr()) stocks->LookUpSymbolGetString(field, trade.symbol, {}, name);
        // The key's own name stands in when the lookup yields nothing.
        return name.empty() ? key->GetName() : name;
    }
    const int value = GetValue(trade, field);
    switch (field) {
    // Cuts off the last dot and what follows: "2330.X" becomes "2330". A symbol without a dot
    // stays whole.
    case field::ID: return trade.symbol.substr(0, trade.symbol.rfind('.'));
    case field::Time:
        if (!IsValidSeconds(trade.time)) return kNoText;
        // 34215 seconds are written as 09:30:15.
        return Format("%02d:%02d:%02d", trade.time / 3600, trade.time / 60 % 60, trade.time % 60);
    case field::Price:
    case field::BestBid:
    case field::BestAsk:
        // Tested before the price is checked, so that it is written in words whatever the check
        // would say of it.
        if (value == kAtMarket) return text::AtMarketPrice;
        if (!IsValidPrice(value, key->GetSymbolType(), key->GetSubType())) return kNoText;
        return key->GetPriceString(value);
    case field::Change: return key->GetPriceChangeString(trade.price, trade.referencePrice);
    case field::ChangeRatio: return key->GetPriceChangeRatioString(trade.price, trade.referencePrice, SignForm::Both);
    case field::Volume:
    case field::TotalVolume:
        return value == kNoInt || IsVolumeHidden(*key, field) ? CString(kNoText) : FormatFieldValue(*key, field, value);
    case field::Exchange: return GetMarketName(key->GetExchID());
    default: return kNoText;
    }
}

NowLook CTradeRow::GetLook(const CColorSet& colors, int field) const
{
    if (field == field::ID || IsNowNameField(field))
        return {.ink = colors.GetSymbolTextColor(trade.symbol, *GetStockMgr()->GetSymbolTableMgr())};
    switch (field) {
    case field::Price:
    case field::BestBid:
    case field::BestAsk:
        // The limits may have been filled in by the ticker's SetLimits.
        return GetPriceLook(colors, GetValue(trade, field), trade.referencePrice, trade.limitUp, trade.limitDown);
    case field::Change:
    case field::ChangeRatio: return {.ink = GetMoveColor(colors, static_cast<int>(GetDirection()))};
    case field::Volume: return {.ink = GetMoveColor(colors, GetSide(*this))};
    default: return {.ink = colors.GetColor(color::Text)};
    }
}
