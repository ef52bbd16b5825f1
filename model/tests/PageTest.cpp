/*
 * Checks that a set of pages survives being written as XML and read back, and that damaged text is
 * refused without touching the set already held. MakeSet builds the sample, Write and Read take it
 * through Save and Load, and GetNews reaches into one pane's settings to compare them. The place
 * given to both, User or Package, matters: a user file of the current form needs a matching check
 * sum, while a package file is read without one.
 */
#include "model/Page.h"
#include "base/UserFolders.h"
#include "core/File.h"
#include "core/testing/TestFolder.h"
#include "kyCommon/ErrorState.h"
#include "kyRcFile/RcFile.h"
#include "kySymbol/SymbolList.h"
#include "kyTitle/Title.h"
#include "resources/texts/Pages.h"

// A kind of pane as its own file adds it.
class CNewsModeData : public CModeData
{
public:
    // The cast is unchecked, so the source must be of this same class.
    void CopyFrom(const CModeData& source) override { *this = static_cast<const CNewsModeData&>(source); }
    bool Save(CAttrSet& element, int) const override
    {
        SaveChoices(element);
        element.SetAttr("Filter", filter);
        element.SetAttr("ListID", list);
        element.SetAttr("TitleListID", title);
        return true;
    }
    // A missing Filter makes IsComplete false and the whole page is refused. The two optional
    // attributes fall back to empty, so older files without them still load.
    bool Load(CAttrSet& element, int) override
    {
        LoadChoices(element);
        element.GetAttr("Filter", filter);
        element.GetOptionalAttr("ListID", list, {});
        element.GetOptionalAttr("TitleListID", title, {});
        return element.IsComplete();
    }
    // Through this and GetTitleID a page learns which symbol list and columns its pane uses,
    // without knowing the class. Save needs that to take them along.
    const CListID* GetListID() const override { return &list; }
    bool GetTitleID(CString& id) const override
    {
        id = title;
        return true;
    }

    CString filter;
    CListID list;
    CString title;
};

namespace
{
// Needed for its construction alone, which makes the class known for pane::News. Without it
// GetNews would find no settings of this type.
const RuntimeClass<CNewsModeData> record;

// Holds what XML must escape, a line break that an attribute would otherwise turn into a space,
// and common separators. Big5 lacks one of the characters and GB2312 others, so neither can store
// the text without character references.
const CString kHardText = "O'Neil & <自选> \"報價\"\n;,|";

// The settings can be changed even through a const set. A pane with settings of another class ends
// in std::bad_cast.
CNewsModeData& GetNews(const PageModel& set, int pane = 0)
{
    return dynamic_cast<CNewsModeData&>(*set.GetPage(0)->GetPagePaneInfo(pane)->GetModeData(pane::News));
}

// The damage table further down searches for text that this set produces, such as PageNo="2" or
// Size="1000,1000". Whoever changes the sample must change those rows too.
PageModel MakeSet()
{
    PageModel set;
    set.rotateTimer = 7;
    set.syncSymbol = true;
    set.current = 1;
    set.InsertPage(-1, std::make_unique<PageData>());
    set.InsertPage(-1, std::make_unique<PageData>());
    PageData& page = *set.GetPage(0);
    page.name = kHardText;
    page.content = "Warrant:list-1,list-2;";
    // This makes the two panes, one above the other, that the following lines fill in.
    page.SetFromArea({{1000, 1000}, {{1, 1, 999, 499}, {1, 501, 999, 999}}});
    page.activePane = 1;
    for (const auto& pane : page.panes) {
        CPaneDescriptor& tab = *pane->GetActiveTab();
        tab.mode = pane::News;
        // Creates the settings from the customer's defaults; GetNews relies on their being there.
        tab.NeedModeData(pane::News);
    }
    page.GetPagePaneInfo(0)->paneName = kHardText;
    page.GetPagePaneInfo(0)->toolData = CToolData("[2330.TW]3::0:0:0#0#0.000000#0");
    GetNews(set).filter = kHardText;

    CPageArea single;
    single.SetSingle(1000, 1000);
    set.GetPage(1)->SetFromArea(single);
    return set;
}

// A failed save gives an empty text, which Read refuses, so a round trip can't hide the failure.
CString Write(const PageModel& set, PagePlace to = PagePlace::User, const ListManagers& managers = {})
{
    CAttrSet root(MakeXml("Page"), CAttrSet::Use::Write);
    return set.Save(root, to, managers) ? WriteXml(root.GetNode()) : "";
}

bool Read(PageModel& set, const CString& xml, PagePlace from = PagePlace::User, const ListManagers& managers = {})
{
    return set.Load({ReadXml(xml), CAttrSet::Use::Read}, from, managers);
}

TEST(Page, AFileComesBackAsItWasInEveryEncoding)
{
    const PageModel original = MakeSet();
    CAttrSet root(MakeXml("Page"), CAttrSet::Use::Write);
    ASSERT_TRUE(original.Save(root, PagePlace::User));
    for (const char* encoding : {"utf-8", "big5", "gb2312"}) {
        const CString stored = WriteXml(root.GetNode(), encoding);
        PageModel set;
        ASSERT_TRUE(Read(set, stored)) << encoding;
        EXPECT_EQ(GetNews(set).filter, kHardText);
        EXPECT_EQ(set.GetPage(0)->name, kHardText);
        EXPECT_EQ(set.GetPage(0)->GetPagePaneInfo(0)->paneName, kHardText);
        EXPECT_EQ(set.GetCurrentPage(), set.GetPage(1));
        // Comparing the written forms also covers the fields that have no check of their own, such
        // as the timer and the drawings.
        EXPECT_EQ(Write(set), Write(original));
    }
}

TEST(Page, ATabInTheBackgroundHasThePlaceOfTheOthers)
{
    PageModel set = MakeSet();
    PagePane& changed = *set.GetPage(0)->GetActivePane();
    changed.tabs.insert(changed.tabs.begin(), std::make_unique<CPaneDescriptor>());
    // The insertion moved the former tab from 0 to 1, so it stays the active one.
    changed.active = 1;
    ASSERT_TRUE(Read(set, Write(set)));
    const PagePane& pane = *set.GetPage(0)->GetActivePane();
    // The new tab was never given a rectangle. It gets that of its pane, the lower one, because
    // MakeSet makes pane 1 active.
    EXPECT_EQ(pane.tabs[0]->rect, (CRect{1, 501, 999, 999}));
    EXPECT_TRUE(pane.showTab);
}

TEST(Page, IsStoredWhileOnePlaceFillsASmallerWindow)
{
    PageModel set = MakeSet();
    set.GetPage(0)->zoom = true;
    set.GetPage(0)->size = {640, 0};
    ASSERT_TRUE(Read(set, Write(set)));
    // Neither 640,0 nor the 1000,1000 of MakeSet comes back: the size is taken from the panes,
    // which reach as far as 999,999.
    EXPECT_EQ(set.GetPage(0)->size, (CSize{999, 999}));
    EXPECT_EQ(set.GetPage(0)->GetPagePaneInfo(1)->rect, (CRect{1, 501, 999, 999}));
}

TEST(Page, SettingsOfAKindThatThisProgramLacksAreKept)
{
    CString xml;
    ASSERT_TRUE(kyRCFileInit("TW"));
    ASSERT_TRUE(kyRcLoadFile("HOME", xml));
    PageModel set;
    ASSERT_TRUE(Read(set, xml, PagePlace::Package)) << kyGetErrString();
    EXPECT_TRUE(set.system);
    PageModel copy = set;
    // Gives the text of the first Mode element only, or nothing if there is none.
    const auto getSettings = [](const CString& text) {
        const CXmlNode mode = ReadXml(text).SelectSingleNode("//Mode");
        return mode ? mode.ToText() : "";
    };
    // Without this, two empty texts would pass as equal below.
    EXPECT_NE(getSettings(xml), "");
    // Written from the copy, so that settings of an unknown kind have to survive copying as well
    // as loading.
    EXPECT_EQ(getSettings(Write(copy)), getSettings(xml));
}

TEST(Page, NewSettingsBeginWithTheDefaultsOfTheCustomer)
{
    const CTestFolder folder;
    LoadDefaultModes();
    auto& defaults = dynamic_cast<CNewsModeData&>(*GetDefaultModes().GetModeData(pane::News));
    defaults.init = true;
    defaults.filter = kHardText;
    ASSERT_TRUE(SaveDefaultModes());
    // Changed in memory after the save, so the next load must bring back the stored value instead.
    defaults.filter = "lost at the end of the program";
    LoadDefaultModes();
    // Pane 1 is asked because MakeSet sets the filter of pane 0 itself.
    EXPECT_EQ(GetNews(MakeSet(), 1).filter, kHardText);

    // Breaks off the XML in each stored file. Loading must then fall back to empty defaults, not
    // keep those from before.
    for (const FileInfo& file : ListFiles(GetUserDataFolder() + "\\*"))
        ASSERT_TRUE(ReplaceFile(GetUserDataFolder() + "\\" + file.name, "<Page><Param"));
    LoadDefaultModes();
    EXPECT_EQ(GetNews(MakeSet(), 1).filter, "");
}

TEST(Page, ACopyIsIndependent)
{
    PageModel set = MakeSet();
    PageModel copy = set;
    // Settings, panes and pages are each changed in the copy, since any of them could still be
    // shared with the source.
    GetNews(copy).filter = "other";
    copy.GetPage(0)->RemovePane(1);
    copy.DeletePage(1);
    EXPECT_EQ(GetNews(set).filter, kHardText);
    EXPECT_EQ(set.pages.size(), 2U);
}

TEST(Page, WhatIsDamagedIsRefusedAndTheFormerSetStays)
{
    // Written and read as a package file, because there no sum is checked. In a user file the sum
    // would refuse each change, and the checks of the single values would never be reached.
    const CString good = Write(MakeSet(), PagePlace::Package);
    // Each row changes the first place where its text occurs. Counts and indexes are tried just
    // outside what the sample has, such as Active 2 where only 0 and 1 exist, and with extreme
    // numbers that could overflow or ask for huge amounts of memory.
    const struct {
        const char* from;
        const char* to;
    } damages[] = {
        {"Version=\"115\"", "Version=\"99\""},
        {"Version=\"115\"", "Version=\"116\""},
        {"Version=\"115\"", ""},
        {"PageNo=\"2\"", "PageNo=\"2000000000\""},
        {"PageNo=\"2\"", "PageNo=\"0\""},
        {"PageNo=\"2\"", "PageNo=\"-5\""},
        {"Active=\"1\"", "Active=\"2\""},
        {"PaneNo=\"2\"", "PaneNo=\"33\""},
        {"PaneNo=\"2\"", "PaneNo=\"3\""},
        {"PaneNo=\"2\"", "PaneNo=\"-2147483648\""},
        {"Size=\"1000,1000\"", "Size=\"0,1000\""},
        {"Size=\"1000,1000\"", "Size=\"2147483647,2147483647\""},
        {"Size=\"1000,1000\"", "Size=\"1000\""},
        {"ModeNo=\"1\"", "ModeNo=\"0\""},
        {"ModeNo=\"1\"", "ModeNo=\"2000000000\""},
        {"ModeNo=\"1\" Active=\"0\"", "ModeNo=\"1\" Active=\"1\""},
        {"ModeNo=\"1\" Active=\"0\"", "ModeNo=\"1\""},
        {"1,1,999,499", "999,1,1,499"},
        {"1,1,999,499", "-2147483648,1,2147483647,499"},
        {"Filter=", "Other="},
    };
    PageModel set = MakeSet();
    for (const auto& [from, to] : damages) {
        CString damaged = good;
        const std::size_t place = damaged.find(from);
        // Reports a row whose text is no longer written, which would otherwise test nothing.
        ASSERT_NE(place, CString::npos) << from;
        damaged.replace(place, CString(from).size(), to);
        // Clears the error of the row before, so that the message checked below is from this load.
        kyResetErrCode();
        EXPECT_FALSE(Read(set, damaged, PagePlace::Package)) << from << " -> " << to;
        EXPECT_EQ(kyGetErrString(), CString(text::BadPageFile));
    }
    // Cuts the text at every 97th byte, starting with nothing at all. The last bytes are spared,
    // since a cut behind the closing tag would leave a whole document.
    for (std::size_t size = 0; size + 8 < good.size(); size += 97)
        EXPECT_FALSE(Read(set, good.substr(0, size), PagePlace::Package));
    EXPECT_EQ(GetNews(set).filter, kHardText);
    EXPECT_EQ(set.pages.size(), 2U);
}

TEST(Page, ASumGuardsFilesOfTheCustomer)
{
    // Counting begins behind <Page>, with the first byte lowest: 61, 62 and 63 give 636261. Blanks
    // and tabs are passed over, and a short result is filled up to four digits.
    EXPECT_EQ(GetPageCheckSum("<Page>abc", "big5"), "636261");
    EXPECT_EQ(GetPageCheckSum("<Page>a b\tc", "big5"), "636261");
    EXPECT_EQ(GetPageCheckSum("<Page>a", "big5"), "0061");
    // Bytes count as signed: a4 widens to ffffffa4, and combining it by exclusive or with 40 moved
    // up eight bits, 4000, gives ffffbfa4. Unsigned bytes would give another sum for Chinese text.
    EXPECT_EQ(GetPageCheckSum("<Page>一", "big5"), "ffffbfa4"); // the bytes a4 40

    const CString good = Write(MakeSet());
    PageModel set;
    // Indenting a file by hand does no harm, because white space isn't counted.
    EXPECT_TRUE(Read(set, Replace(good, "><", ">\r\n  <")));
    EXPECT_FALSE(Read(set, Replace(good, "Warrant", "Warrent")));
    // The same change passes in a package file.
    EXPECT_TRUE(Read(set, Replace(good, "Warrant", "Warrent"), PagePlace::Package));
    EXPECT_FALSE(Read(set, Replace(good, "CheckSum", "Other")));
}

TEST(Page, FormsOfEarlierVersionsAreRead)
{
    // The short form: one tab directly in its pane, with no ModeNo, and no PageNo on the page.
    const CString tab = "<Param Rect='1,1,999,999' Mode='11' SyncID='2'/><Mode Index='11' Filter='a'/>";
    const CString head = "<Page Version='%d'><Param Size='1000,1000' Active='0' PaneNo='1'/>";
    PageModel set;
    for (int version = 100; version <= kPageVersion; ++version) {
        const CString xml = Format(head, version) + "<Pane Index='0' ShowTab='1'>" + tab + "</Pane></Page>";
        // The text has no check sum. User files may lack one up to version 102, so later versions
        // are read as package files here.
        ASSERT_TRUE(Read(set, xml, version > 102 ? PagePlace::Package : PagePlace::User)) << version;
        EXPECT_EQ(GetNews(set).filter, "a");
        // Version 104 is taken for 105; the others keep their number.
        EXPECT_EQ(set.GetPage(0)->fileVersion, version == 104 ? 105 : version);
        // The only tab uses 2, so 0 is still free.
        EXPECT_EQ(set.GetCurrentPage()->FindFreeSyncID(), 0);
    }
}

TEST(Page, TakesItsListsAndColumnsToAnotherCustomer)
{
    const CTestFolder folder;
    ASSERT_TRUE(kyRCFileInit("TW"));
    const CListID first(kListUser, "MINE1");
    const CListID second(kListUser, "MINE2");
    PageModel set = MakeSet();
    GetNews(set, 0).list = first;
    GetNews(set, 1).list = second;
    GetNews(set, 1).title = "COLUMNS";

    CString stored;
    {
        CKYSymbolListMgr lists;
        CKYTitleMgr titles;
        lists.Init("First");
        titles.Init("First");
        // Taken by value, because the name and symbols are added to the copy while the originals
        // stay bare references.
        for (CListID list : {first, second}) {
            list.SetNameAndList("自选 & " + list.GetID(), "2330.TW,2317.TW");
            ASSERT_TRUE(lists.AddSymbolList(list, CKYSymbolListMgr::Add::Register));
        }
        ASSERT_TRUE(titles.AddNewTitle("COLUMNS", "O'Neil", 5, "2,48"));
        stored = Write(set, PagePlace::User, {&lists, &titles});
    }
    // The first customer's managers are gone by now and these start under another name, so what
    // they find must have come out of the stored text.
    CKYSymbolListMgr lists;
    CKYTitleMgr titles;
    lists.Init("Second");
    titles.Init("Second");
    ASSERT_TRUE(Read(set, stored, PagePlace::User, {&lists, &titles}));
    for (const CListID& list : {first, second}) {
        CKYSymbolList found;
        ASSERT_TRUE(lists.GetSymbolList(list.GetID(), found, kListUser)) << list.GetID();
        EXPECT_EQ(found.name, "自选 & " + list.GetID());
        EXPECT_EQ(found.lines.size(), 2U);
    }
    ASSERT_TRUE(titles.GetTitle("COLUMNS"));
    EXPECT_EQ(titles.GetTitle("COLUMNS")->GetFieldList(), "2,48");
    // A package file leaves the customer's list out, even with the managers at hand.
    EXPECT_EQ(Find(Write(set, PagePlace::Package, {&lists, &titles}), "MINE1;"), -1);
}
} // namespace
