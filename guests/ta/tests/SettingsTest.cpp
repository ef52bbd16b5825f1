/*
 * Checks how chart settings survive being stored, joined, read from earlier versions and mended.
 * Load and MakeChanged supply the settings, one from XML text and the other by setting fields, and
 * ExpectSamePeriods compares two of them frequency by frequency. The workspace test gives copies
 * of one page different edits and asks TakeEdits to join them. The style tests go through a file
 * in the user data folder, so a CTestFolder is made before the store is used.
 */
#include "base/UserFolders.h"
#include "core/File.h"
#include "core/testing/TestFolder.h"
#include "model/Page.h"
#include "model/PageEdits.h"
#include "ta/indicators/IndicatorCatalog.h"
#include "ta/settings/KChartStyleStore.h"

#include <gtest/gtest.h>

namespace
{
// EXPECT is used because an ASSERT macro returns without a value and fits only functions that
// return void.
CKChartModeData Load(const CString& attributes, const CString& children, int version = kPageVersion)
{
    // The attributes join two that are already there, so repeating ShowTitle or LockSymbol would
    // make the XML malformed.
    CAttrSet element(ParseXml("<Mode ShowTitle='1' LockSymbol='0' " + attributes + ">" + children + "</Mode>"),
                     CAttrSet::Use::Read);
    CKChartModeData settings;
    EXPECT_TRUE(settings.Load(element, version));
    return settings;
}

// Each call builds the same settings afresh, so a test can save one copy and compare with another.
// SetFreq comes first because GetPeriod() without an argument gives the period of the current
// frequency.
CKChartModeData MakeChanged()
{
    CKChartModeData settings;
    settings.SetFreq(kQuarter);
    settings.GetPeriod().main.IsOn(indicator::Bands) = true;
    settings.GetPeriod().main.averageKinds[1] = 2;
    settings.GetPeriod(kMinute20).main.zigzag = {150, 1, 2};
    settings.GetPeriod(kWeek).subs[4] = {true, {.id = 14, .params = {0, 2, 2, 2}}};
    settings.GetPeriod(kWeek).subs[2].indicator.lines[3] = true;
    settings.GetPeriod(kDay).subs[0] = {true, GetIndicatorDefault(1033, kDay)};
    return settings;
}

void ExpectSamePeriods(const CKChartModeData& loaded, const CKChartModeData& saved)
{
    // Compares the frequency and the periods only; bar width, chart type and the like are not
    // looked at.
    EXPECT_EQ(loaded.GetFreq(), saved.GetFreq());
    for (const int frequency : CFrequencyUtility::GetAll())
        EXPECT_TRUE(loaded.GetPeriod(frequency) == saved.GetPeriod(frequency)) << frequency;
}
} // namespace

TEST(KChartSettings, StoreOnlyWhatDiffersAndComeBackTheSame)
{
    const auto save = [](const CKChartModeData& settings) {
        CAttrSet element(MakeXml("Mode"), CAttrSet::Use::Write);
        settings.Save(element, kPageVersion);
        return element.GetNode();
    };
    // Untouched settings write no child elements at all.
    EXPECT_TRUE(save({}).GetChildren().empty());

    CAttrSet stored(save(MakeChanged()), CAttrSet::Use::Read);
    CKChartModeData loaded;
    ASSERT_TRUE(loaded.Load(stored, kPageVersion));
    ExpectSamePeriods(loaded, MakeChanged());
}

// TakeEdits works from three states: before is the common start, and what changed from it in the
// first page is put onto the third. The result is empty when the two sets of edits cannot be
// joined.
TEST(KChartSettings, APageHasTheIndicatorsThatHeHasSetInEachOfTwoWorkspaces)
{
    const CTestFolder folder;
    PageModel before;
    CPageArea single;
    single.SetSingle(1000, 1000);
    before.pages.emplace_back()->SetFromArea(single);
    before.GetCurrentPage()->GetPagePaneInfo(0)->mode = pane::KChart;
    // The mode data has to exist before getDays is called: its dynamic_cast to a reference throws
    // if the pane holds data of another type.
    before.GetCurrentPage()->GetPagePaneInfo(0)->NeedModeData(pane::KChart);
    // Both start equal to before, which stays unedited as the base for finding out who changed
    // what.
    PageModel here = before, there = before;
    const auto getDays = [](const PageModel& pages) -> KChartPeriod& {
        return dynamic_cast<CKChartModeData&>(*pages.GetCurrentPage()->GetPagePaneInfo(0)->GetCurrentModeData())
            .GetPeriod(kDay);
    };
    getDays(there).main.averageDays[2] = 50;
    getDays(there).subs[2].indicator.params[0] = 14;
    getDays(there).subs[1].indicator = GetIndicatorDefault(indicator::RSI, kDay);
    getDays(here).main.averageDays[3] = 66;
    getDays(here).subs[0].indicator.params[1] = 7;

    // Expected are all edits from there plus the two made here. They lie in neighbouring fields of
    // one period, so joining must go down to single averages and parameters.
    KChartPeriod both = getDays(there);
    both.main.averageDays[3] = 66;
    both.subs[0].indicator.params[1] = 7;
    EXPECT_TRUE(getDays(*TakeEdits(here, before, there)) == both);

    // A new one moves the others down.
    std::ranges::rotate(getDays(there).subs, getDays(there).subs.end() - 1);
    EXPECT_FALSE(TakeEdits(here, before, there)) << "he decides which stay";
    // Index 3 gets RSI in one page and CCI in the other, a clash over the same place.
    PageModel one = before, other = before;
    getDays(one).subs[3] = {true, GetIndicatorDefault(indicator::RSI, kDay)};
    getDays(other).subs[3] = {true, GetIndicatorDefault(indicator::CCI, kDay)};
    EXPECT_FALSE(TakeEdits(one, before, other)) << "both have added one";
    PageModel elsewhere = before;
    elsewhere.GetCurrentPage()->GetPagePaneInfo(0)->mode = pane::Quote;
    EXPECT_FALSE(TakeEdits(here, before, elsewhere)) << "the chart has gone there";
    EXPECT_FALSE(TakeEdits(elsewhere, before, here)) << "or here";
    // Without edits of its own the first page has nothing to join, so even a changed mode in the
    // other is no obstacle.
    EXPECT_TRUE(TakeEdits(before, before, elsewhere));
}

// In version 110, Freq 14 means 20 minutes and the elements numbered 13 belong to that period
// alone, so the quarter has no SAR. The parameters 9,2,0,0 come out as 9,3,3,2.
TEST(KChartSettings, ReadOldPages)
{
    const CKChartModeData old =
        Load("Freq='14'", "<Main13 bSAR='1'/><Sub13 Index='3' ID='1000,1030' nParam='9,2,0,0'/>", 110);
    EXPECT_EQ(old.GetFreq(), kMinute20);
    EXPECT_TRUE(old.GetPeriod().main.IsOn(indicator::SAR));
    EXPECT_FALSE(old.GetPeriod(kQuarter).main.IsOn(indicator::SAR));
    EXPECT_EQ(old.GetPeriod().subs[3].indicator.params, (std::array{9, 3, 3, 2}));

    // In version 100 the elements carry no number, and their values reach the weekly period
    // although the page stands on one minute. The two band widths grow a hundredfold, from 2 to
    // 200, while 20 and 3 stay.
    const CKChartModeData older = Load("Freq='1'", "<Main BBand='20,2,2,3'/><Sub Index='0' ID='2000,2018'/>", 100);
    EXPECT_EQ(older.GetFreq(), kMinute1);
    EXPECT_EQ(older.GetPeriod(kWeek).main.bands, (std::array{20, 200, 200, 3}));
    EXPECT_EQ(older.GetPeriod(kWeek).subs[0].indicator.id, indicator::VA);
}

// The third number of each drawing is its period. Version 105 counted differently, so 9, 2 and 3
// become 8, 12 and 2; from version 106 they are taken as they stand. The expected lists hold both
// drawings of the first symbol, then the one of the second.
TEST(KChartSettings, DrawingsOfOneOldVersionGetTodaysPeriods)
{
    const CXmlNode tab = ParseXml("<Pane><Param Rect='1,1,9,9' Mode='10' SyncID='0' "
                                  "ToolDataCommand='[1.TW]1:2:9|1:2:2[2.TW]1:2:3'/></Pane>");
    for (const auto& [version, expected] : {std::pair(105, std::vector{8, 12, 2}), {106, {9, 2, 3}}}) {
        const CTestFolder folder;
        CPaneDescriptor loaded;
        ASSERT_TRUE(loaded.LoadModes({tab, CAttrSet::Use::Read}, version));
        std::vector<int> periods;
        for (const char* const symbol : {"1.TW", "2.TW"}) {
            loaded.toolData.SetSymbol(symbol);
            for (const ToolDataItem& item : loaded.toolData.GetItems())
                periods.push_back(item.frequency);
        }
        EXPECT_EQ(periods, expected);
    }
}

// Frequency, bar width and chart type are already usual after Load. Indicator values are judged
// after the Mend functions, which need the frequency because defaults depend on it.
TEST(KChartSettings, ImpossibleValuesBecomeTheUsualOnes)
{
    const CKChartModeData settings = Load("Freq='99' StatusIdx='22' LineWidth='-4' NullSize='9999'",
                                          "<Main7 Type='9' MA='0,-5' BBand='20,200,200,700'/>"
                                          "<Sub7 Index='1' nParam='-1,99999,x'/><Sub7 Index='2' ID='0,3001'/>");
    EXPECT_EQ(settings.GetFreq(), kDay);
    EXPECT_EQ(settings.GetBarWidth(), 8);
    EXPECT_EQ(settings.GetChartType(), ChartType::Candles);
    const KChartPeriod& days = settings.GetPeriod();
    EXPECT_EQ(MendIndicatorSetting(days.main.GetOverlay(indicator::FirstAverage + 1), kDay).params[0], 10);
    EXPECT_LE(MendIndicatorSetting(days.main.GetOverlay(indicator::Bands), kDay).params[3], 5);
    EXPECT_EQ(MendSubChartSetting(days.subs[1].indicator, kDay), GetIndicatorDefault(indicator::MACD, kDay));
    EXPECT_EQ(MendSubChartSetting(days.subs[2].indicator, kDay).id, indicator::RSI);
}

// M sets the type and scale of the main chart, S3 fills sub-chart 3 with the four numbers after
// its indicator, and N adds the news row. S9 leaves no chart in the list.
TEST(KChartSettings, ALinkArrangesTheDays)
{
    CKChartModeData settings;
    settings.SetParamTail("M_2_2,S3_1004_5_35_4_0,S9_1001,N");
    EXPECT_EQ(settings.GetChartType(), ChartType::Sticks);
    EXPECT_EQ(settings.GetCoord(), ChartCoord::Logarithmic);
    EXPECT_EQ(settings.GetCharts(), (std::vector{kMainChart, 3, kNewsRow}));
    EXPECT_EQ(settings.GetPeriod().subs[3].indicator.params, (std::array{5, 35, 4, 0}));
}

TEST(KChartStyles, ComeBackAsTheyWereSavedAndDoNotMix)
{
    const CTestFolder folder;
    CKChartStyleStore store;
    store.Add("短线", MakeChanged());
    // With the style added before, this makes one more than the menu takes, so the last one stays
    // unchecked.
    for (int i = 1; i <= CKChartStyleStore::kMostInMenu; ++i)
        store.Add(Format("Set%d", i), {});
    ASSERT_TRUE(store.Save());

    ASSERT_EQ(store.Load(), FileTrouble::None);
    ExpectSamePeriods(store.Find("短线")->settings, MakeChanged());
    // The style was added as Set1; names are found regardless of case.
    ExpectSamePeriods(store.Find("SET1")->settings, {});
    EXPECT_FALSE(store.styles.back().isInMenu);
    EXPECT_EQ(store.CountChecked(), CKChartStyleStore::kMostInMenu);
}

TEST(KChartStyles, ADamagedFileIsKeptAside)
{
    // One text breaks off, one announces three styles but has two, of which one is readable, and
    // one lacks ModeNo and yields none. The number is the count of styles that Load still keeps.
    const std::pair<CString, int> files[] = {
        {"<Mode ModeNo='1'><Modes Index='0' StrKey='A", 0},
        {"<Mode ModeNo='3'><Modes Index='0' StrKey='A' BCheck='1' Freq='8'/><Modes Index='7' StrKey='B'/></Mode>", 1},
        {"<Mode><Modes Index='0' StrKey='A' BCheck='1' Freq='8'/></Mode>", 0},
    };
    for (const auto& [contents, readable] : files) {
        const CTestFolder folder;
        ASSERT_TRUE(ReplaceFile(GetUserDataFolder() + "\\ChartStyle.xml", contents));
        CKChartStyleStore store;
        EXPECT_EQ(store.Load(), FileTrouble::Damaged);
        EXPECT_EQ(store.GetCount(), readable);
        store.Add("New", {});
        ASSERT_TRUE(store.Save());
        // Saving must not cost the customer the damaged text. The name of the kept file is left
        // open, so the whole folder is searched for the exact contents.
        EXPECT_TRUE(std::ranges::any_of(ListFiles(GetUserDataFolder() + "\\*.*"), [&](const FileInfo& file) {
            CString kept;
            return ReadFile(GetUserDataFolder() + "\\" + file.name, kept) && kept == contents;
        }));
    }
}
