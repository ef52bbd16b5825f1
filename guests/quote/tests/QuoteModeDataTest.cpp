/*
 * Checks how the settings of a quote table pass between stored XML and memory. Most tests build a
 * Mode element, load it into the settings, save a copy of them and compare the attributes that
 * come out. Others merge the sort order of two workspaces, take a list from a link, or derive the
 * checked alerts from the alert conditions.
 */
#include "quote/QuoteModeData.h"
#include "model/Page.h"
#include "model/PageEdits.h"

namespace
{
constexpr const char* kLeast =
    "ShowTitle='1' LockSymbol='0' Column='1' CycleMode='0' SortColumn='-1' Ascending='0' CycleTime='10'";

// The least that a page must hold, with these attributes on top.
CXmlNode MakeElement(const CString& attributes)
{
    // The given attributes are laid over the least ones, so "Column='0'" replaces Column='1' and
    // leaves the rest loadable.
    CXmlNode node = ParseXml(Format("<Mode %s/>", kLeast));
    for (const auto& [name, value] : ParseXml("<Mode " + attributes + "/>").GetAttributes())
        node.SetAttribute(name, value);
    return node;
}

// Saves a clone instead of the loaded object, so a setting that Clone() forgets is noticed just
// like one that Load() or Save() forgets.
CXmlNode LoadAndSave(const CXmlNode& stored)
{
    const auto settings = MakeModeData(pane::Quote);
    CAttrSet source(stored, CAttrSet::Use::Read);
    EXPECT_TRUE(settings->Load(source, kPageVersion));
    settings->init = true;
    CAttrSet target(MakeXml("Mode"), CAttrSet::Use::Write);
    EXPECT_TRUE(settings->Clone()->Save(target, kPageVersion));
    return target.GetNode();
}

// Most values differ from the least ones, so that a setting which is not read shows up as a
// difference.
TEST(QuoteModeData, StoresEverythingThatAPageHeld)
{
    const CXmlNode stored = MakeElement(
        "FontSize='14' TextFontFace='標楷體' DigitFontFace='Arial' ListID='2,類股,水泥' TitleListID='_3' "
        "ActiveSymbolID='2330.TW' ShowTitle='0' ShowSubTitle='0' SubTitleCnt='2' LockSymbol='1' LockGroup='0' Row='2' "
        "Column='3' CycleMode='1' PartialSort='0' ColumnWidth='80,60' SortColumn='48' Ascending='2' CycleTime='7' "
        "SortIdxInList='1,0' SortIdx='0,1' FirstCol='3' ScreenStart='9' GridAlign='2' ShowHeader='0' "
        "ShowUpDownSymbol='0' ShowSuttle='0' ShowCursor='1' BkCue='1' GroupType='1,2' GroupID='a,b,' "
        "SelectedGroup='1,0' UseUserFont='1' UseUserList='1' UseUserSymbol='1' CheckedAlertID='x,' SelectAlertID='y,' "
        "AlertCondition='1,0,1,5,6;7,1,0,8' ShowMessageField='1' ShowType='3' BaseSymbol='2317.TW' BasePrice='100' "
        "Volatility='30' HoldDays='4' WrtChartType='1' WrtActiveID='w' SWWarrantSymbolID='s' SWWarrantSymbolListID='l' "
        "SWWarrantTab='2' SSWarrantUpdateType='3' TFXCustShowType='1' TFXCust_Filter_ContractDate='4' "
        "TFXCust_Filter_BuySell='2' TFXCust_Filter_Broker='5'");
    const CXmlNode saved = LoadAndSave(stored);
    // Goes by the stored attributes: a lost or altered one fails under its name, while one that
    // saving adds does not matter.
    for (const auto& [name, value] : stored.GetAttributes())
        EXPECT_EQ(saved.GetAttribute(name), value) << name;
}

// Sort field, direction and row order belong together. A merge must take all three from one side,
// because rows sorted by one field under the title of another would be wrong.
TEST(QuoteModeData, TheOrderThatHeHasChosenInOneOfTwoWorkspacesStaysWhole)
{
    PageModel empty;
    CPageArea single;
    single.SetSingle(1000, 1000);
    empty.pages.emplace_back()->SetFromArea(single);
    // Each model is a copy of the same empty one, so the sides of the merge differ in their sort
    // order alone.
    const auto makePage = [&empty](int field, SortState state, std::vector<int> rows) {
        PageModel pages = empty;
        CPaneDescriptor& tab = *pages.GetCurrentPage()->GetPagePaneInfo(0);
        tab.mode = pane::Quote;
        auto& settings = dynamic_cast<CQuoteModeData&>(*tab.NeedModeData(pane::Quote));
        settings.sortColumn = field;
        settings.sortState = state;
        settings.sortIdxInList = std::move(rows);
        return pages;
    };
    using enum SortState;
    const PageModel before = makePage(1, Descending, {0, 1, 2}), there = makePage(2, Ascending, {2, 1, 0});
    // Both sides start from field 1, descending. In the first case this side chose field 3 and
    // wins over the other's field 2. In the second only its rows moved, which is no choice, so the
    // other side's field 2 comes with its own rows 2, 1, 0.
    const std::tuple<PageModel, int, SortState, std::vector<int>> cases[] = {
        {makePage(3, Descending, {1, 0, 2}), 3, Descending, {1, 0, 2}},
        {makePage(1, Descending, {1, 2, 0}), 2, Ascending, {2, 1, 0}}, // by new quotes alone
    };
    for (const auto& [here, field, state, rows] : cases) {
        const PageModel merged = *TakeEdits(here, before, there);
        const auto& settings =
            dynamic_cast<CQuoteModeData&>(*merged.GetCurrentPage()->GetPagePaneInfo(0)->GetCurrentModeData());
        EXPECT_EQ(settings.sortColumn, field);
        EXPECT_EQ(settings.sortState, state);
        EXPECT_EQ(settings.sortIdxInList, rows);
    }
}

// A bad value must not make the whole page fail to load: it is replaced or dropped, and loading
// still succeeds.
TEST(QuoteModeData, MakesTheImpossiblePossible)
{
    // Numbers out of range become a permitted value, such as 5 for two billion columns. One bad
    // width discards the whole width list. Two group ids with a single type leave one complete
    // group, so of the selected 1, 0, -1 and 9 only index 0 remains. Malformed alert conditions
    // are skipped and the good one after them is kept.
    const struct {
        const char* stored;
        const char* name;
        const char* loaded;
    } kCases[] = {
        {"Column='0'", "Column", "1"},
        {"Column='2000000000'", "Column", "5"},
        {"Row='-3'", "Row", "1"},
        {"CycleTime='0'", "CycleTime", "3"},
        {"Ascending='7'", "Ascending", "0"},
        {"ScreenStart='-40'", "ScreenStart", "0"},
        {"GridAlign='9'", "GridAlign", "1"},
        {"ColumnWidth='80,-5'", "ColumnWidth", ""},
        {"ColumnWidth='80,2000000000'", "ColumnWidth", ""},
        {"GroupID='a,b,' GroupType='1' SelectedGroup='1,0,-1,9'", "SelectedGroup", "0"},
        {"AlertCondition='1,0;;x;7,1,1,8'", "AlertCondition", "7,1,1,8"},
    };
    for (const auto& each : kCases)
        EXPECT_EQ(LoadAndSave(MakeElement(each.stored)).GetAttribute(each.name), each.loaded) << each.stored;
}

TEST(QuoteModeData, RefusesAnElementWithoutWhatItMustHold)
{
    // ShowTitle is there, but the other attributes of kLeast are missing.
    CAttrSet element(ParseXml("<Mode ShowTitle='1'/>"), CAttrSet::Use::Read);
    EXPECT_FALSE(CQuoteModeData().Load(element, kPageVersion));
}

TEST(QuoteModeData, TakesListAndColumnsFromALink)
{
    CQuoteModeData settings;
    // The list stands between the bar and the semicolon, the title list after it. The name before
    // the bar does not become part of the list id.
    settings.SetFromParamString("水泥|2,類股,水泥;_3");
    // A text without these separators must leave the earlier settings as they are.
    settings.SetFromParamString("no list");
    EXPECT_EQ(settings.GetListID()->ToString(), "2,類股,水泥");
    EXPECT_EQ(settings.titleListID, "_3");
}

TEST(QuoteModeData, ChecksTheAlertsOfEnabledConditions)
{
    CQuoteModeData settings;
    // The first id is dropped by the sync, since the conditions below do not call for it. "X" is
    // not built in, so it has to survive.
    settings.signals.checkedAlertID = {"AL000134.TW", "X"};
    // Three of the four are enabled, yet two ids are added: an enabled condition need not bring an
    // alert with it.
    settings.signals.alertCondition = {{8, 0, true}, {1, 0, false}, {1, 1, true}, {7, 2, true}};
    settings.SyncBuiltInAlertIDs();
    EXPECT_EQ(Join(settings.signals.checkedAlertID, " "), "X AL000135.TW AL000064.SH");
}
} // namespace
