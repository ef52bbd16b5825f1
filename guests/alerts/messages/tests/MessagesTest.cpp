/*
 * Pins down how pushed texts become data: CreatePushedMessage turns XML and a kind number into a
 * message whose GetData is a variant, ParseSensorAlertJson reads an alert from JSON, and
 * MakeSymbolListSyncJob decides whether a changed user file leads to a sync. Two tests load
 * language 0 before they compare names. The sync test points the global cloudFiles at a local
 * counter and sets it back to null before that counter goes out of scope.
 */
#include "alerts/messages/PushedMessage.h"
#include "alerts/messages/SensorAlert.h"
#include "alerts/messages/SymbolListSync.h"
#include "edition/Edition.h"
#include "edition/Language.h"

#include <gtest/gtest.h>

namespace
{
using Item = ZelkSymbolAlertCenterDataItem;
} // namespace

TEST(PushedMessage, KindDecidesWhatItHolds)
{
    EXPECT_EQ(std::get<int>(CreatePushedMessage("<ZSMsg Type='1'/>", 0)->GetData()), 0);
    EXPECT_EQ(std::get<int>(CreatePushedMessage("", 4)->GetData()), 0);
    const auto user = CreatePushedMessage("<UserMsg><UserID val='demo'/><FileType val='SymbolList.xml'/></UserMsg>", 1);
    const auto item = std::get<std::shared_ptr<const CloudUserDataItem>>(user->GetData());
    // Joined, the three fields are checked at once: AppID is not in the XML and must be empty, or
    // the sum would be longer.
    EXPECT_EQ(item->UserID + item->FileType + item->AppID, "demoSymbolList.xml");
    EXPECT_EQ(std::get<CZSMarketData::ZSMarketType>(CreatePushedMessage("<ZSMarketMsg Type='1'/>", 3)->GetData()),
              CZSMarketData::ZSMarketType::Refresh);
}

TEST(PushedMessage, AlertHasItsValuesAndNoneWhereTheyAreMissing)
{
    LoadLanguageLibrary(0);
    const auto message = CreatePushedMessage("<ZSMsg Type='1'><Symbol val='2330.TW'/><Time val=' 20261227 - 090102 '/>"
                                             "<Price val='812.5'/><BSType val='2'/><WS val='2'/></ZSMsg>",
                                             2);
    const auto [type, alert] = std::get<CPushMessage::StrategyMessage>(message->GetData());
    ASSERT_TRUE(alert);
    EXPECT_EQ(alert->Symbol, "2330.TW");
    EXPECT_EQ(alert->MessageDate, 20261227);
    // Blanks around the date and time do no harm, and 090102 becomes the int 90102.
    EXPECT_EQ(alert->MessageTime, 90102);
    EXPECT_EQ(alert->Price, 812.5);
    EXPECT_EQ(alert->Vol, Item::kNone);
    EXPECT_EQ(alert->Side, AlertSide::Short);
    EXPECT_EQ(alert->SourceName, "权证策略");

    // Type 3 yields a pair without an alert, even though a symbol is there.
    const auto other = CreatePushedMessage("<ZSMsg Type='3'><Symbol val='2330.TW'/></ZSMsg>", 2)->GetData();
    EXPECT_EQ(std::get<CPushMessage::StrategyMessage>(other).second, nullptr);
}

TEST(SensorAlert, ReadsNumbersOnlyFromNumbers)
{
    LoadLanguageLibrary(0);
    const auto item = ParseSensorAlertJson(R"({"Symbol":"2317.TW","Price":"130","Vol":12,"BSType":1,"WS":0,)"
                                           R"("Time":"20261227-100000","TriggerTime_ms":"20261227 - 95959999"})");
    EXPECT_EQ(item->Symbol, "2317.TW");
    // "130" in quotes is a text and counts as missing, while the bare 12 is read.
    EXPECT_EQ(item->Price, Item::kNone);
    EXPECT_EQ(item->Vol, 12);
    // Taken from TriggerTime_ms, not from Time, and without the last three digits: 95959999 gives
    // 95959.
    EXPECT_EQ(item->TriggerTime, 95959);
    EXPECT_EQ(item->BSType, "多方");
    EXPECT_EQ(item->Side, AlertSide::Long);
}

TEST(SensorAlert, TextThatIsCutShortNamesNoSymbol)
{
    // The last text lacks only its closing brace, yet its complete symbol is not used either. The
    // result is an empty item, not null.
    for (const char* text : {"", "[]", "5", R"({"Symbol":"2317.TW","Price":1)"})
        EXPECT_EQ(ParseSensorAlertJson(text)->Symbol, "") << text;
}

TEST(SymbolListSync, TakesOverOnlyWhatIsNewAndHis)
{
    struct Cloud final : ICloudFiles {
        CString GetSymbolListLastUpdate() const override { return "old"; }
        void SyncSymbolList() override { ++count; }
        int count = 0;
    } cloud;
    cloudFiles = &cloud;
    const auto run = [](std::string_view app, const char* user, const char* file, const char* update) {
        const auto job = MakeSymbolListSyncJob(
            std::make_shared<const CloudUserDataItem>(CloudUserDataItem{CString(app), user, file, update}));
        if (job) job->Run();
    };
    // Each of these four differs from the accepted call in one thing: the update (equal to "old"
    // but for case), the file, the user, the app.
    run(kEdition.id, "", "symbollist.XML", "OLD");
    run(kEdition.id, "", "Other.xml", "new");
    run(kEdition.id, "someone", "SymbolList.xml", "new");
    run("other", "", "SymbolList.xml", "new");
    EXPECT_EQ(cloud.count, 0);
    run(kEdition.id, "", "symbollist.XML", "new");
    EXPECT_EQ(cloud.count, 1);
    cloudFiles = nullptr;
}
