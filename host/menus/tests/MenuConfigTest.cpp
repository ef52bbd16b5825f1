#include "menus/MenuConfig.h"
#include "KYSProxy/KYSProxy.h"
#include "core/File.h"
#include "core/testing/TestFolder.h"
#include "edition/Edition.h"
#include "edition/Language.h"
#include "frame/LinkTexts.h"
#include "menus/MenuCommands.h"
#include "menus/ModuleTypes.h"
#include "model/PageNumbers.h"

namespace
{
constexpr const char* kMenus = R"(<Configuration>
<TopMenu>
 <Menu ID="0" name="Sites">
  <MenuItem Text="Plain" Url="ohttps://plain" Desc="About plain"/>
  <MenuItem Text="Paid" Url="ohttps://paid;FUNC:GOLD"/>
  <MenuItem Text="Of a symbol" Url="ohttps://x;HtmlKey=TW"/>
  <MenuItem Text="No link" Url="nowhere"/>
  <MenuItem Text=""/>
  <PopupMenu Text="More;FUNC:GOLD"><MenuItem Text="Deep" Url="old://deep"/></PopupMenu>
 </Menu>
 <Menu ID="2" name="After a gap"><MenuItem Text="Lost" Url="ohttp://lost"/></Menu>
</TopMenu>
<Own><TopMenu><Menu ID="0" name="Own"><MenuItem Text="Mine" Url="ohttp://mine"/></Menu></TopMenu></Own>
<ReplaceMenu><Item Text="old://" Url="ohttp://"/></ReplaceMenu>
</Configuration>)";

// "Sites: Plain, -, More: Deep", as a customer reads it.
CString ToText(const std::vector<CMenuConfigItem>& items)
{
    std::vector<CString> texts;
    for (const CMenuConfigItem& item : items) {
        const CString below = item.items.empty() ? "" : "(" + ToText(item.items) + ")";
        texts.push_back(item.text.empty() ? "-" : item.text + below);
    }
    return Join(texts, " ");
}

struct Rights {
    const char* name;
    const char* extra;
    const char* menusOfLogin;
    const char* expected;
};

TEST(MenuConfiguration, GivesEachCustomerWhatHeHasARightTo)
{
    const CTestFolder folder;
    ASSERT_TRUE(ReplaceFile(CString(kEdition.configuration), kMenus));
    constexpr Rights kCases[] = {
        {"plain", "<X/>", "", "Sites(Plain -)"},
        {"feature", "<X><Features>A;GOLD</Features></X>", "", "Sites(Plain Paid - More(Deep))"},
        {"variant", "<X><FullMenuKey>Own</FullMenuKey></X>", "", "Own(Mine)"},
        {"no such variant", "<X><FullMenuKey>a']|//*[' b</FullMenuKey></X>", "", "Sites(Plain -)"},
        {"more menus",
         "<X/>",
         "<Configuration><TopMenu><Menu ID='3' name='New'><MenuItem Text='One' Url='old://1'/></Menu></TopMenu>"
         "</Configuration>",
         "Sites(Plain -) New(One)"},
    };
    for (const Rights& each : kCases) {
        KYSSetUserExtra(each.extra);
        KYSSetUserInfo(LoginValue::TopMenus, each.menusOfLogin);
        CMenuConfig menus;
        EXPECT_TRUE(menus.Load());
        EXPECT_EQ(ToText(menus.GetTopMenus()), each.expected) << each.name;
    }
    KYSSetUserExtra("<X/>");
    KYSSetUserInfo(LoginValue::TopMenus, "");
}

TEST(MenuConfiguration, KeepsADamagedFileAsideAndTakesTheBuiltInOne)
{
    const CTestFolder folder;
    LoadLanguageLibrary(0);
    const CString name(kEdition.configuration);
    ASSERT_TRUE(ReplaceFile(name, "<Configuration><TopMenu>"));
    CMenuConfig menus;
    EXPECT_TRUE(menus.Load());
    EXPECT_FALSE(menus.GetTopMenus().empty());
    EXPECT_FALSE(FileExists(name));
    EXPECT_EQ(ListFiles(name + "*").size(), 1u);
}

constexpr const char* kTables = R"(<Configuration>
<Gold><Module><Map ID="1700" Name="Gold" Col="1"><Node Name="G" Url="page://g"/></Map></Module></Gold>
<Module>
 <Map ID="1700" Name="Start" Col="2">
  <Node Name="A" Url="page://a" Desc="Page A" Code="007"/><Node Name="No link"/><Node Name="B" Url="page://b" Code="1x"/>
 </Map>
 <Map ID="1000" Name="No columns"/>
</Module>
<SalesMenu>
 <DefaultVersion>
  <Map ID="1500" Name="Sales" Col="1"><Node Name="Below" Url="module://5?1501"/></Map>
  <Map ID="1501" Name="Below" Col="1"><Node Name="R" Url="module://8"/><Node Name="S" Url="module://12?x"/></Map>
 </DefaultVersion>
</SalesMenu>
<Urls><Item Type="76" Url="page://trend?[Kyro.SYMBOL]" Desc="Trend"/><Item Type="5" Url="page://untitled"/></Urls>
<SymbolTickMode>
 <TickMode SymbolType="1" SubType="2">5</TickMode><TickMode SymbolType="1" SubType="3">6,7</TickMode><TickMode>9</TickMode>
</SymbolTickMode>
</Configuration>)";

class ConfigurationTables : public testing::Test
{
protected:
    ConfigurationTables()
    {
        LoadLanguageLibrary(0);
        EXPECT_TRUE(ReplaceFile(CString(kEdition.configuration), kTables) && config.Load());
    }
    ~ConfigurationTables() override { KYSSetUserExtra("<X/>"); }

    CString GetNames(int id) const
    {
        const std::optional<CModuleMap> module = config.GetModule(id);
        if (!module) return "none";
        CString names = module->name + ":";
        for (const CModuleNode& item : module->items)
            names += " " + item.name;
        return names;
    }

    const CTestFolder folder;
    CMenuConfig config;
};

TEST_F(ConfigurationTables, TakeTheModulesOfTheCustomersBranchAndLeaveOutWhatIsIncomplete)
{
    GetPageNumbers().ClearSystemEntries(); // those of the menus of a program that ran before
    EXPECT_EQ(GetNames(moduleid::StartPages), "Start: A B");
    EXPECT_EQ(GetNames(moduleid::MoreNews), "none");
    EXPECT_EQ(config.GetStartPageCodes(moduleid::FirstSales), (std::vector{8, 12}));
    CString link, title;
    EXPECT_TRUE(GetPageNumbers().GetEntry(7, link, title));
    EXPECT_EQ(link, "page://a");
    EXPECT_FALSE(GetPageNumbers().GetEntry(1, link, title));

    KYSSetUserExtra("<X><FullMenuKey>Gold</FullMenuKey><SalesMenu>no ']</SalesMenu></X>");
    ASSERT_TRUE(config.Load());
    EXPECT_EQ(GetNames(moduleid::StartPages), "Gold: G");
    EXPECT_EQ(GetNames(moduleid::FirstSales), "Sales: Below");
    EXPECT_FALSE(GetPageNumbers().GetEntry(7, link, title));
}

TEST_F(ConfigurationTables, NumberTheFoldersOfFavoritesDepthFirst)
{
    for (const char* file : {"x.kyl", "other.txt", "B\\Deep\\d.kyl", "C\\c.kyl"})
        ASSERT_TRUE(ReplaceFile(CString("User\\Favorite\\") + file, "-"));
    ASSERT_TRUE(config.Load());
    EXPECT_EQ(GetNames(2000), "我的最爱: B C x");
    EXPECT_EQ(GetNames(2002), "Deep: d");
    EXPECT_EQ(ParseModuleLink(config.GetModule(2000)->items[1].link), 2003);
    EXPECT_EQ(config.GetLinkTitle(MakeModuleLink(2003)), "C");
}

TEST_F(ConfigurationTables, KnowTitlesAndTickModes)
{
    const std::pair<const char*, const char*> kTitles[] = {
        {"page://a", "Page A"},
        {"page://a?;PG,2330.TW|1,A", "Page A"},
        {"page://a;ZelkHELP", "Page A"},
        {"trend", "Trend"},
        {"untitled", ""},
        {"page://b", ""},
    };
    EXPECT_EQ(config.GetMenuUrlByType(5), "page://untitled");
    for (const auto& [key, title] : kTitles)
        EXPECT_EQ(config.GetLinkTitle(key).value_or(""), title) << key;
    EXPECT_EQ(config.GetTickModes(1, 3), "1,2,3,6,7");
    EXPECT_EQ(config.GetTickModes(1, 9), "1,2,3,5");
    EXPECT_EQ(config.GetTickModes(0, 0), "");
}

TEST(Links, TakeTheirValuesWhateverElseTheAddressHolds)
{
    const std::pair<const char*, const char*> kCases[] = {
        {"http://a/b%20d?q=%s", "http://a/b%20d?q=%d"},
        {"%s&%s", "%d&%s"},
        {"100%%s %s%", "100%s %d%"},
    };
    for (const auto& [pattern, link] : kCases)
        EXPECT_EQ(FillLink(pattern, {"%d"}), link);
}

TEST(Links, AboutTheTypedSymbolNeverShowTheirPlaceholder)
{
    for (const char* const page : {"page://p?", "http://p?", "module://16?"}) {
        const CString link = page + CString(kMenuSymbol);
        EXPECT_EQ(FillMenuSymbol(link, "2330.TW"), page + CString("2330.TW"));
        EXPECT_EQ(Find(FillMenuSymbol(link, {}), "["), -1) << page;
    }
}

TEST(MenuCommands, AreGivenOnceAndNeverOutsideTheirRange)
{
    CMenuCommandTable table({10, 13});
    std::vector<int> given;
    for (const char* link : {"a", "b", "c", "d"})
        given.push_back(table.Add({link}).value);
    EXPECT_EQ(given, (std::vector{11, 12, 10, 0}));
    EXPECT_EQ(table.Lookup({10})->link, "c");
    EXPECT_EQ(table.Lookup({13}), nullptr);
    table.Clear();
    EXPECT_EQ(table.Lookup({11}), nullptr);
}

TEST(ModuleTypes, AreOfferedOnlyWithAOne)
{
    const ModuleTypes types = LoadModuleTypes(
        "<X><Module><TYPE Name='A' Valid='01'/><Type Name='a' Valid='2'/><Type Name='B'/><Other Name='C' Valid='1'/>"
        "<Type Name='D' Valid='1'/><Type Name='D' Valid='no'/></Module></X>");
    EXPECT_EQ(types, (ModuleTypes{{"A", true}, {"a", false}, {"D", false}}));
}
} // namespace
