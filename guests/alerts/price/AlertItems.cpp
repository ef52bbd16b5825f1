/*
 * Turns a hit of the alert watch into the record that the day's lists show, and opens the page of
 * an alert's symbol. MakeAlertItem takes the moment from GetMoment, then fills prices and volumes
 * through two tables that pair a quote field with a member of the record. They are apart because
 * prices are scaled by the symbol's decimals and volumes by its units.
 */
#include "alerts/price/AlertItems.h"

#include "alerts/trades/TradeInbox.h"
#include "core/ClockTime.h"
#include "frame/MainFrame.h"
#include "kyStock/StockKey.h"
#include "kyStock/ValidValues.h"
#include "kyStock/VolumeUnits.h"
#include "program/FrameMgr.h"
#include "resources/texts/Panes.h"
#include "ui/Topmost.h"

namespace
{
constexpr std::pair<IntField, double ZelkSymbolAlertCenterDataItem::*> kPrices[] = {
    {field::Price, &ZelkSymbolAlertCenterDataItem::Price},
    {field::ReferencePrice, &ZelkSymbolAlertCenterDataItem::PreClose},
    {field::BestBid, &ZelkSymbolAlertCenterDataItem::Bid},
    {field::BestAsk, &ZelkSymbolAlertCenterDataItem::Ask},
    {field::LimitUp, &ZelkSymbolAlertCenterDataItem::Uplimit},
    {field::LimitDown, &ZelkSymbolAlertCenterDataItem::Downlimit},
};
constexpr std::pair<IntField, double ZelkSymbolAlertCenterDataItem::*> kVolumes[] = {
    {field::Volume, &ZelkSymbolAlertCenterDataItem::Vol},
    {field::TotalVolume, &ZelkSymbolAlertCenterDataItem::TotalVol},
};
} // namespace

CTime GetMoment(const CAlertWatch::Hit& hit, CTime now)
{
    // Without a valid second in the hit, the caller's present time stands for the moment.
    return IsValidSeconds(hit.second) ? GetMoment({.symbol = hit.key->GetID(), .time = hit.second}) : now;
}

std::shared_ptr<ZelkSymbolAlertCenterDataItem> MakeAlertItem(const CAlertWatch::Hit& hit, CTime now)
{
    const CStockKey& key = *hit.key;
    auto item = std::make_shared<ZelkSymbolAlertCenterDataItem>();
    item->RecordKind = ZelkSymbolAlertCenterDataItem::Kind::Ordinary;
    item->SourceName = text::OrdinaryAlerts;
    item->Symbol = key.GetID();
    item->SensorName = GetAlertText(*hit.condition);
    const CTime met = GetMoment(hit, now), told = std::max(now, met); // the market's clock may be ahead
    item->TriggerDate = met.GetDate();
    item->TriggerTime = ToClock(met.GetSecondOfDay());
    item->MessageDate = told.GetDate();
    item->MessageTime = ToClock(told.GetSecondOfDay());
    const auto getField = [&](int field) {
        // The value that met the condition goes in as it was, since the quote may have moved on.
        // Other fields come from the trade that met it, if there is one and it has them, else from
        // the quote.
        if (field == hit.condition->field) return hit.value;
        const int traded = hit.trade ? key.GetTickField(tick::Trades, *hit.trade, field) : kNoInt;
        return traded != kNoInt ? traded : key.GetField(field);
    };
    for (const auto& [field, value] : kPrices) {
        const int price = getField(field);
        // Leaves the member at its initial value. Below, kAtMarket is a marker and must not be
        // scaled, while 56550 with two decimals becomes 565.5.
        if (price == kNoInt) continue;
        (*item).*value =
            price == kAtMarket ? ZelkSymbolAlertCenterDataItem::kAtMarket : price / std::pow(10.0, key.GetDecimalPt());
    }
    const bool isOfLots = key.GetSymbolType() != kTypeEmergingStock; // lists divide by the lot then
    // With a shown volume of 1 and lots of 1000, 3 is stored as 3000; for an emerging stock it
    // stays 3.
    const double unit = GetShownVolume(key) * (isOfLots ? key.GetLotSize() : 1);
    for (const auto& [field, value] : kVolumes) {
        const int volume = getField(field);
        if (volume != kNoInt) (*item).*value = volume * unit;
    }
    return item;
}

void ShowAlertSymbol(const CString& symbol)
{
    CMainFrame* const frame = GetFrameMgr()->GetActiveFrame();
    if (!frame) return;
    BringForward(*frame);
    frame->GetSymbolInput().OpenSymbolPage(symbol, SymbolPage::Trend);
}
