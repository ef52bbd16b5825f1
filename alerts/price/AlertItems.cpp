/*
 * Turns an alert that was met into an item for the lists of the day, and opens a symbol's trend
 * page in the active frame. Raw whole numbers of the stock key become prices with decimals and
 * volumes in the unit that the lists expect.
 */
#include "alerts/price/AlertItems.h"

#include "frame/MainFrame.h"
#include "kyStock/StockKey.h"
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

// The time becomes one number of the form HHMMSS: 9:05:07 gives 90507.
int GetSeconds(CTime time) { return time.GetHour() * 10'000 + time.GetMinute() * 100 + time.GetSecond(); }
} // namespace

std::shared_ptr<ZelkSymbolAlertCenterDataItem> MakeAlertItem(const CAlertWatch::Hit& hit, CTime now)
{
    const CStockKey& key = *hit.key;
    auto item = std::make_shared<ZelkSymbolAlertCenterDataItem>();
    item->RecordKind = ZelkSymbolAlertCenterDataItem::Kind::Ordinary;
    item->SourceName = text::OrdinaryAlerts;
    item->Symbol = key.GetID();
    item->SensorName = GetAlertText(*hit.condition);
    item->TriggerDate = item->MessageDate = now.GetDate();
    item->TriggerTime = item->MessageTime = GetSeconds(now);
    // The field that met the condition is taken from the hit, so the item shows the value that set
    // off the alert even if the key has moved on.
    const auto getField = [&](int field) { return field == hit.condition->field ? hit.value : key.GetField(field); };
    for (const auto& [field, value] : kPrices) {
        const int price = getField(field);
        // A missing price leaves the item's own default. At two decimals 58010 becomes 580.1, but
        // the mark for a market order isn't a number to be divided and is exchanged for the item's
        // own.
        if (price == kNoInt) continue;
        (*item).*value =
            price == kAtMarket ? ZelkSymbolAlertCenterDataItem::kAtMarket : price / std::pow(10.0, key.GetDecimalPt());
    }
    const bool isOfLots = key.GetSymbolType() != kTypeEmergingStock; // lists divide by the lot then
    // With a shown volume of 1 and a lot of 1000, a raw volume of 5 is stored as 5000.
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
