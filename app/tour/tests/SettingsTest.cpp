#include "Tour.h"

#include "base/UserFolders.h"
#include "core/File.h"
#include "frame/MainFrame.h"
#include "kySymbol/SymbolList.h"
#include "market/performance/EffectModeData.h"
#include "model/Page.h"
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
} // namespace
