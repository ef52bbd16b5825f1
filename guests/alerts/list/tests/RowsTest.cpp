/*
 * Checks which rows BuildAlertRows gives and in what order, and how single cells read. Each test
 * starts with a fresh fixture, whose Add collects alerts and whose Show turns the resulting rows
 * into one line of text. Expected results can thus be written as codes and times. The last test
 * goes to the cells directly, without any rows.
 */
#include "alerts/list/AlertRows.h"

#include "RvProxy/testing/MarketHost.h"
#include "alerts/pane/NowColumns.h"

#include "edition/Language.h"

#include <gtest/gtest.h>

namespace
{
using Item = ZelkSymbolAlertCenterDataItem;

struct Rows : testing::Test {
    Rows() { LoadLanguageLibrary(0); }
    void Add(const char* symbol, int time, const char* name, AlertSide side, double price = 100)
    {
        auto item = std::make_shared<Item>();
        item->Symbol = symbol;
        // One date for all, so the order rests on the time, and after that on DisplayOrder.
        item->TriggerDate = 20261224;
        item->TriggerTime = time;
        item->SensorName = name;
        item->Side = side;
        item->Price = price;
        // With 100 as the previous close, the change in percent is the price less 100: 109 gives
        // +9 and 99 gives -1.
        item->PreClose = 100;
        // Counts up with each alert, so of two at the same time the one added later is the newer.
        item->DisplayOrder = static_cast<int>(alerts.size());
        alerts.push_back(std::move(item));
    }
    // "2330 93000, 2317 90000"
    CString Show(const AlertView& view)
    {
        CString shown;
        for (const SymbolAlert& item : BuildAlertRows(alerts, view, cells))
            shown += (shown.empty() ? "" : ", ") + item->Symbol.substr(0, 4) + " " + std::to_string(item->TriggerTime);
        return shown;
    }

    // Add sets no stock name, so a filter by a part of the name depends on the names given here.
    MarketHost market{{MakeStock("2330.TW", "台积电"), MakeStock("2317.TW", "鸿海"), MakeStock("1101.TW", "台泥")}};
    std::vector<SymbolAlert> alerts;
    CAlertCells cells;
};
} // namespace

TEST_F(Rows, StandByTimeOrByTheNewestOfEachSymbol)
{
    Add("2330.TW", 90000, "爆量", AlertSide::Long);
    Add("2317.TW", 91000, "异动", AlertSide::Short);
    Add("2330.TW", 93000, "异动", AlertSide::None);
    // By symbol, 2317 comes before 2330 although its alert is older. "0.TW" finds nothing, as a
    // dot asks for a whole id. The last case shows 93000, the newest alert of 2330, although it
    // was the one at 90000 that had the name.
    const std::pair<AlertView, const char*> cases[] = {
        {{}, "2330 93000, 2317 91000, 2330 90000"},
        {{.isBySymbol = true}, "2317 91000, 2330 93000"},
        {{.side = AlertSide::Long}, "2330 90000"},
        {{.isBySymbol = true, .side = AlertSide::Short}, "2317 91000"},
        {{.filterText = "23"}, "2330 93000, 2317 91000, 2330 90000"},
        {{.filterText = "2330.tw"}, "2330 93000, 2330 90000"},
        {{.filterText = "0.TW"}, ""},
        {{.filterText = "鸿"}, "2317 91000"},
        {{.filter = AlertView::Filter::AlertName, .filterText = "爆"}, "2330 90000"},
        {{.isBySymbol = true, .filter = AlertView::Filter::AlertName, .filterText = "爆"}, "2330 93000"},
    };
    // The filter and the flag are printed on failure to tell the cases apart.
    for (const auto& [view, expected] : cases)
        EXPECT_EQ(Show(view), expected) << view.filterText << view.isBySymbol;
}

TEST_F(Rows, WithoutAValueComeLastWhicheverWayTheyAreSorted)
{
    Add("2330.TW", 90000, "", AlertSide::None, 99);
    Add("2317.TW", 91000, "", AlertSide::None, Item::kNone);
    Add("1101.TW", 92000, "", AlertSide::None, 109);
    // Descending, as isAscending is false by default. The changes are -1, none and +9, so 1101
    // leads, 2330 follows and 2317 is last; ascending swaps the first two alone.
    const AlertView view{.isBySymbol = true, .sortField = field::ChangeRatio};
    EXPECT_EQ(Show(view), "1101 92000, 2330 90000, 2317 91000");
    EXPECT_EQ(Show({.isBySymbol = true, .sortField = field::ChangeRatio, .isAscending = true}),
              "2330 90000, 1101 92000, 2317 91000");
}

TEST_F(Rows, CellsReadAsTheMarketWritesThem)
{
    // 9999 is still written out, while 12'345 is shortened to one decimal. 999'950 would round to
    // 1000.0K and has to move on to 1M. Zero is a value, but -1 reads as missing.
    for (const auto& [volume, text] : {std::pair{12'000.0, "12K"},
                                       std::pair{12'345.0, "12.3K"},
                                       std::pair{9'999.0, "9999"},
                                       std::pair{999'950.0, "1M"},
                                       std::pair{2'000'000.0, "2M"},
                                       std::pair{0.0, "0"},
                                       std::pair{-1.0, "--"}})
        EXPECT_EQ(FormatAlertVolume(volume), text);
    // Ask, volume and ratio are left unset on purpose of the "--" cases below. The change is 12.5
    // / 800 = 1.5625 percent, shown as +1.56, and the time 90102 is read as hours, minutes and
    // seconds with the leading zero restored.
    Item item;
    item.Symbol = "2330.TW";
    item.Price = 812.5;
    item.PreClose = 800;
    item.Bid = Item::kAtMarket;
    item.TriggerTime = 90102;
    const std::pair<int, const char*> cases[] = {{field::ID, "2330"},
                                                 {field::Name, "台积电"},
                                                 {field::Time, "09:01:02"},
                                                 {field::Price, "812.50"},
                                                 {field::ChangeRatio, "+1.56"},
                                                 {field::BestBid, "市价"},
                                                 {field::BestAsk, "--"},
                                                 {field::Volume, "--"},
                                                 {alertfield::Ratio, "--"}};
    for (const auto& [field, text] : cases)
        EXPECT_EQ(cells.GetCell(item, field).text, text) << field;
}
