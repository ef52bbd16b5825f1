/*
 * Turns one alert and a field number into a cell: the text to show and the number to sort by.
 * GetCell picks the value; prices go through GetPrice and volumes through GetVolumeCell, which
 * both need the symbol's decimals or lot size from GetSymbol. Those attributes are kept per symbol
 * until Forget. What an alert lacks mostly ends as a default cell, "--" without a value.
 */
#include "alerts/list/AlertCells.h"

#include "RvProxy/RvProxy.h"
#include "ZelkSymbolAlertData/SymbolAlertData.h"
#include "alerts/pane/NowColumns.h"
#include "kyStock/StockKey.h"
#include "resources/texts/Tick.h"
#include "symbols/StockMgr.h"

using Item = ZelkSymbolAlertCenterDataItem;

namespace
{

AlertCell MakeText(CString text) { return {.text = std::move(text), .value = 0}; }

// The day counts, but is not shown.
AlertCell MakeTime(int date, int time)
{
    if (time <= 0) return {};
    // A time of 93005 gives "09:30:05". The factor 1e6 leaves room for six digits of time, so a
    // later day outranks any time of an earlier one; as a double it does not overflow an int.
    return {.text = Format("%02d:%02d:%02d", time / 10'000, time / 100 % 100, time % 100), .value = date * 1e6 + time};
}

CString GetMarketName(int exchange)
{
    for (const ExchangeInfo& each : RvGetExch())
        if (each.id == exchange) return each.name;
    return "--";
}
} // namespace

CString FormatAlertVolume(double volume)
{
    constexpr double kThousand = 1'000, kMillion = 1'000'000, kWhole = 10'000, kLastDigit = 100;
    if (volume < 0) return "--";
    // Rounds to hundreds first, as the "K" form would: 999'960 becomes 1'000'000 and shows as "1M"
    // instead of "1000.0K".
    if (std::round(volume / kLastDigit) * kLastDigit >= kMillion) return Format("%.0fM", volume / kMillion);
    if (volume < kWhole) return Format("%.0f", volume);
    // 12'000 gives "12K", 12'345 gives "12.3K".
    return Format(std::fmod(volume, kThousand) == 0 ? "%.0fK" : "%.1fK", volume / kThousand);
}

const CStockAttr& CAlertCells::GetSymbol(const CString& id)
{
    // A new id gets an empty entry here, filled at once below. The reference returned ends with
    // Forget, so do not keep it beyond that.
    std::unique_ptr<CStaticKey>& symbol = symbols_[id];
    if (!symbol) symbol = std::make_unique<CStaticKey>(id);
    return *symbol;
}

int CAlertCells::GetPrice(const Item& item, double price)
{
    // Rounded because a product can fall just short: 1.15 with two decimals comes to 114.999...,
    // which a bare cast would cut to 114.
    const double value = std::round(price * std::pow(10.0, GetSymbol(item.Symbol).GetDecimalPt()));
    // Checked before the cast, so that neither kNone nor a number as large as kAtMarket is
    // squeezed into an int.
    return price != Item::kNone && std::abs(value) < kAtMarket ? static_cast<int>(value) : kNoInt;
}

AlertCell CAlertCells::GetPriceCell(const Item& item, double price)
{
    // Has to come before GetPrice, which has no integer for this price and would leave the cell
    // missing.
    if (price == Item::kAtMarket) return {.text = text::AtMarketPrice, .value = price};
    const int value = GetPrice(item, price);
    if (value == kNoInt || value <= 0) return {};
    // The value stays the unscaled price, so symbols with different decimals sort together.
    return {.text = GetSymbol(item.Symbol).GetPriceString(value), .value = price};
}

AlertCell CAlertCells::GetVolumeCell(const Item& item, double volume, bool isRaw)
{
    if (volume < 0) return {};
    const CStockAttr& symbol = GetSymbol(item.Symbol);
    // Shares become lots unless the volume is raw already: 25'000 with a lot size of 1'000 shows
    // as 25.
    const double shown = isRaw || symbol.GetSymbolType() == kTypeEmergingStock ? volume : volume / symbol.GetLotSize();
    const bool isAmount = !isRaw && CStockKey::IsShowStockValueFieldAsVol(symbol.GetSymbolType());
    return {.text = isAmount ? Format("%.2f", shown) : FormatAlertVolume(shown), .value = shown};
}

AlertCell CAlertCells::GetCell(const Item& item, int field)
{
    const bool isSensor = !item.SensorID.empty();
    const CStockAttr& symbol = GetSymbol(item.Symbol);
    if (IsNowNameField(field)) {
        CString name;
        if (CStockMgr* const stocks = GetStockMgr()) stocks->LookUpSymbolGetString(field, item.Symbol, {}, name);
        // The symbol's own name stands in when there is no manager or its lookup leaves the name
        // empty.
        return MakeText(name.empty() ? symbol.GetName() : name);
    }
    const int reference = GetPrice(item, item.PreClose), price = GetPrice(item, item.Price);
    // A reference above 0 here also means a PreClose above 0, which the division for ChangeRatio
    // relies on.
    const bool hasChange = price != kNoInt && reference != kNoInt && reference > 0;
    switch (field) {
    // "ABC.X" shows as "ABC"; an id without a dot is shown whole, since rfind then gives npos.
    case field::ID: return MakeText(item.Symbol.substr(0, item.Symbol.rfind('.')));
    case field::Time: return MakeTime(item.TriggerDate, item.TriggerTime);
    case alertfield::MessageTime: return MakeTime(item.MessageDate, item.MessageTime);
    case field::Price: return GetPriceCell(item, item.Price);
    case field::BestBid: return GetPriceCell(item, item.Bid);
    case field::BestAsk: return GetPriceCell(item, item.Ask);
    case field::Change:
        if (!hasChange) return {};
        return {.text = symbol.GetPriceChangeString(price, reference), .value = item.Price - item.PreClose};
    case field::ChangeRatio: {
        if (!hasChange) return {};
        const double percent = (item.Price - item.PreClose) / item.PreClose * 100;
        return {.text = Format(percent > 0 ? "+%.2f" : "%.2f", percent), .value = percent};
    }
    case field::Volume: return GetVolumeCell(item, item.Vol, isSensor || item.VolumeKind == Item::Volume::RawDeal);
    case field::TotalVolume:
        return GetVolumeCell(item, item.TotalVol, isSensor || item.VolumeKind == Item::Volume::RawTotal);
    case alertfield::BarVolume: return isSensor ? GetVolumeCell(item, item.CurrentK_Volume, false) : AlertCell();
    case alertfield::Ratio:
        if (!isSensor || item.Ratio == Item::kNone) return {};
        return {.text = Format("%.2f", item.Ratio), .value = item.Ratio};
    case alertfield::RatioChange:
        if (!isSensor || item.RatioChange == Item::kNone) return {};
        // Shown as a percentage but sorted unscaled: 0.25 reads "25.00".
        return {.text = Format("%.2f", item.RatioChange * 100), .value = item.RatioChange};
    case alertfield::Name: return MakeText(item.SensorName);
    case alertfield::Side: return MakeText(item.BSType);
    case alertfield::Message: return MakeText(item.Msg);
    case alertfield::Source: return MakeText(item.SourceName);
    case alertfield::Count: {
        const IZelkSymbolAlertData* const data = GetIZelkSymbolAlertData();
        // Asked anew for each cell, for the side last given to CountSide; without data it is 0,
        // not missing.
        const int count = data ? data->GetCount(item.Symbol, counted_) : 0;
        return {.text = std::to_string(count), .value = static_cast<double>(count)};
    }
    case field::Exchange: return MakeText(GetMarketName(symbol.GetExchID()));
    default: return {};
    }
}
