#include "Tour.h"

#include "base/UserFolders.h"
#include "core/File.h"
#include "core/testing/TestFolder.h"
#include "frame/MainFrame.h"
#include "kySymbol/SymbolList.h"
#include "market/performance/EffectModeData.h"
#include "model/Page.h"
#include "model/PageEdits.h"
#include "pages/Doc.h"
#include "pages/PageFiles.h"
#include "resources/commands/Pages.h"
#include "resources/commands/Symbols.h"
#include "resources/texts/Panes.h"
#include "symbols/MarketTables.h"
#include "symbols/StockMgr.h"
#include "testing/Steps.h"
#include "testing/TestProgram.h"

#include <gtest/gtest.h>

namespace
{
CString GetPath(int kind) { return GetUserPageFolder() + Format("\\%d.kyp", kind); }

CXmlNode ReadSettings(int kind)
{
    CString bytes;
    EXPECT_TRUE(ReadFile(GetPath(kind), bytes));
    return ReadXml(bytes).SelectSingleNode("//Mode");
}

// In a quote table it is the cursor, which stands on a row.
CString GetShownSymbol(int kind) { return kind == pane::Quote ? "2454.TW" : "9999.TW"; }

// It shows a list and a symbol that this program does not know, perhaps only today.
void WritePage(int kind)
{
    CListID list(kListUser, Format("GONE%d", kind));
    list.SetNameAndList("他的", "2317.TW,2454.TW");
    CKYSymbolListMgr& lists = *GetStockMgr()->GetSymbolListMgr();
    const std::vector<CKYSymbolList> own = lists.GetSymbolLists();
    ASSERT_TRUE(lists.AddSymbolList(list, CKYSymbolListMgr::Add::Register));

    CPageArea whole;
    whole.SetSingle(1000, 1000);
    PageModel pages;
    pages.InsertPage(0, std::make_unique<PageData>());
    pages.GetPage(0)->SetFromArea(whole);
    CPaneDescriptor& tab = *pages.GetPage(0)->GetPagePaneInfo(0);
    tab.mode = kind;
    CModeData& settings = *tab.NeedModeData(kind);
    settings.SetListID(list);
    const CString symbol = GetShownSymbol(kind);
    settings.SetSymbol(symbol, CModeData::Symbol::TakeAsIs);
    if (auto* const returns = dynamic_cast<CEffectModeData*>(&settings)) returns->others.front() = symbol;
    ASSERT_TRUE(SavePageFile(GetPath(kind), pages, PagePlace::User));
    ASSERT_TRUE(lists.SetSymbolLists(own));
}

// A step to other symbols changes none but the symbol.
TEST(Settings, ALookAtAPageLeavesThemAsTheyAreStored)
{
    CTour::Take([](CTour& tour) {
        ASSERT_TRUE(Await([] { return FindOptionProductByName("TXO00.TF").has_value(); })); // tables come late
        for (int kind = pane::None + 1; kind < pane::kKindCount; ++kind) {
            WritePage(kind);
            const CXmlNode stored = ReadSettings(kind);
            tour.OpenPage(kNewPageLink + GetPath(kind));
            CkyDoc& page = *tour.GetFrame().GetActiveChildDocument();
            ASSERT_TRUE(page.GetPageModel()) << kind;
            for (const bool hasStepped : {false, true}) {
                for (const CommandId step : {cmd::NextSymbol, cmd::NextSymbol, cmd::PreviousSymbol})
                    if (hasStepped) tour.GetFrame().ExecuteCommand(step);
                input::Settle();
                page.SetModifiedLevel(ModifiedLevel::Major);
                EXPECT_TRUE(tour.GetFrame().ExecuteCommand(cmd::SavePage)) << kind;
                const CXmlNode now = ReadSettings(kind);
                const CString place = CString(TextId{text::EmptyPane.value + kind}) + (hasStepped ? " stepped " : " ");
                for (const auto& [name, value] : stored.GetAttributes()) {
                    const bool isShown = hasStepped && value.find(GetShownSymbol(kind)) != CString::npos;
                    if (value.empty() || isShown) continue; // he has left it to the program
                    EXPECT_EQ(now.GetAttribute(name), value) << place << name;
                }
                EXPECT_EQ(now.GetChildren().size(), stored.GetChildren().size()) << place;
            }
        }
    });
}

TEST(Settings, HeMissesThoseOfATabClosedElsewhereButNotWhatHeHasOnlyLookedAt)
{
    const struct {
        int kind;
        const char* name;
        const char* value;
        bool isMissed;
    } cases[] = {
        {pane::Tick, "SymbolID", "2454.TW", false},
        {pane::Tick, "Subchart", "3", false},
        {pane::Tick, "PreMarketSim", "2", false},
        {pane::Tick, "Layout", "1", true},
        {pane::Quote, "ListID", "1,L", false},
        {pane::Quote, "ColumnWidth", "80,60", false}, // stored by the first scroll
        {pane::Quote, "SortIdx", "1,0", false},       // by new quotes
        {pane::Quote, "SortColumn", "48", true},
        {pane::Deals, "FirstCol", "4", false},
        {pane::Deals, "Type", "2", true},
        {pane::Option, "CallProdID", "TXO10000A7.TF", false},
        {pane::Option, "ShowQuote", "1", true},
        {pane::BidAsk, "ID", "OTC.TW", false},
        {pane::Signal, "StartColumn", "3", false},
        {pane::Sector, "Type", "2", false},
        {pane::Sector, "ShowChart", "0", true},
        {pane::KChart, "StatusIdx", "5", false},
        {pane::KChart, "Freq", "9", true},
        {pane::News, "Type", "3", true},
        {pane::MultiChart, "ScreenStart", "9", false},
        {pane::User, "ActiveItem", "25221", false},
        {pane::QuickReport, "MiniTradeDealType", "1", false},
    };
    const CTestFolder folder;
    for (const auto& [kind, name, value, isMissed] : cases) {
        CPageArea whole;
        whole.SetSingle(1000, 1000);
        PageModel before;
        before.pages.emplace_back()->SetFromArea(whole);
        std::vector<Owned<CPaneDescriptor>>& tabs = before.GetCurrentPage()->GetPane(0)->tabs;
        tabs.emplace_back()->rect = tabs.front()->rect;
        const PageModel closed = [&] {
            PageModel other = before;
            other.GetCurrentPage()->GetPane(0)->tabs.pop_back();
            return other;
        }();
        tabs.back()->mode = kind;
        tabs.back()->NeedModeData(kind);

        CAttrSet root(MakeXml("Page"), CAttrSet::Use::Write);
        ASSERT_TRUE(before.Save(root, PagePlace::User));
        root.GetNode().SelectSingleNode("//Mode").SetAttribute(name, CString(value));
        SetCheckSum(root.GetNode());
        PageModel here;
        ASSERT_TRUE(here.Load({root.GetNode(), CAttrSet::Use::Read}, PagePlace::User));
        EXPECT_EQ(!TakeEdits(here, before, closed), isMissed) << CString(TextId{text::EmptyPane.value + kind}) << name;
    }
}
} // namespace
