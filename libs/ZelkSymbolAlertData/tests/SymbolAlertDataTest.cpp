/*
 * Tests the alert store through its public methods: what sinks hear, which alerts count as
 * duplicates, what can come again after Forget, and what a second store reads from the file of the
 * first. MakeItem builds the alerts, and Sink writes down the calls it gets as one string, so
 * their order is checked too.
 */
#include "ZelkSymbolAlertData/SymbolAlertData.h"
#include "core/File.h"
#include "core/testing/TestFolder.h"

#include <gtest/gtest.h>

namespace
{
using Item = ZelkSymbolAlertCenterDataItem;

// Without a sensor ID the name goes into the key. Name, date and message are the same for all, so
// two items differ for the store by symbol and time alone.
std::shared_ptr<Item> MakeItem(const char* symbol, int time, Item::Kind kind = Item::Kind::Strategy)
{
    auto item = std::make_shared<Item>();
    item->Symbol = symbol;
    item->SensorName = "价格";
    item->TriggerTime = time;
    item->RecordKind = kind;
    item->Price = 130.5;
    return item;
}

struct Sink final : IZelkSymbolAlertDataSink {
    void OnAlertArrived(const SymbolAlert& item) override { heard += item->Symbol + " "; }
    void OnReset() override { heard += "reset "; }
    void OnReload() override { heard += "reload "; }
    CString heard;
};

// Members are destroyed in reverse order, so the folder outlives the store.
struct SymbolAlertData : testing::Test {
    CTestFolder folder;
    IZelkSymbolAlertData data;
};
} // namespace

TEST_F(SymbolAlertData, TellsEachAlertOnce)
{
    Sink sink;
    data.AddSink(sink);
    // Registered twice, yet each alert must be heard once.
    data.AddSink(sink);
    EXPECT_TRUE(data.Add(MakeItem("2317.TW", 90000)));
    EXPECT_FALSE(data.Add(MakeItem("2317.TW", 90000))) << "the server tells it again after a connection";
    EXPECT_FALSE(data.Add(MakeItem("", 90000)));
    EXPECT_TRUE(data.Add(MakeItem("2317.TW", 90001)));
    data.RemoveSink(sink);
    data.Add(MakeItem("2330.TW", 90002));
    EXPECT_EQ(sink.heard, "2317.TW 2317.TW ");
    EXPECT_EQ(data.GetCount("2317.TW"), 2);
    EXPECT_EQ(data.GetCount("2317.TW", AlertSide::Long), 0);
}

TEST_F(SymbolAlertData, TellsAgainWhatAReplayedMarketRepeats)
{
    data.Add(MakeItem("2317.TW", 90000));
    data.Add(MakeItem("2330.TW", 100000));
    // 100000 lies after 93000 and is forgotten, 90000 stays. So the first can be added again and
    // the second is still a duplicate.
    data.Forget([](const Item& item) { return item.TriggerTime > 93000; });
    EXPECT_EQ(data.GetHistory().size(), 1U);
    EXPECT_EQ(data.GetCount("2330.TW"), 0);
    EXPECT_TRUE(data.Add(MakeItem("2330.TW", 100000)));
    EXPECT_FALSE(data.Add(MakeItem("2317.TW", 90000)));
}

TEST_F(SymbolAlertData, KeepsHisOwnAlerts)
{
    data.Begin("User\\Data");
    data.Add(MakeItem("2317.TW", 90000, Item::Kind::Ordinary));
    data.Add(MakeItem("2330.TW", 90001));
    data.Save();

    IZelkSymbolAlertData restarted;
    restarted.Begin("User\\Data");
    // Of the two alerts only the ordinary one was written. Its Vol was never set, so it has no
    // attribute and is read as kNone.
    ASSERT_EQ(restarted.GetHistory().size(), 1u);
    EXPECT_EQ(restarted.GetHistory()[0]->Price, 130.5);
    EXPECT_EQ(restarted.GetHistory()[0]->Vol, Item::kNone);
    restarted.Begin("User\\Other");
    EXPECT_TRUE(restarted.GetHistory().empty());
}

TEST_F(SymbolAlertData, DamagedFileIsKeptAside)
{
    ReplaceFile("User\\Data\\AlertHist.xml", "<AlertHist><Alert");
    data.Begin("User\\Data");
    // It has to be an ordinary alert, as a strategy's would leave Save with nothing to write.
    data.Add(MakeItem("2317.TW", 90000, Item::Kind::Ordinary));
    data.Save();
    EXPECT_EQ(ListFiles("User\\Data\\*").size(), 2u);
}
