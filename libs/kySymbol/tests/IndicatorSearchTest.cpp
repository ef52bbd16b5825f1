/*
 * Opens the indicator search over a small made-up table and checks the key it returns for
 * different typed texts, for Enter and for Escape.
 */
#include "kySymbol/IndicatorSearch.h"
#include "RvProxy/DataSets.h"
#include "RvProxy/testing/MarketHost.h"
#include "core/Resource.h"
#include "resources/dialogs/Lists.h"
#include "testing/Steps.h"
#include "ui/Lists.h"

namespace
{
TEST(IndicatorSearch, WaitsForItsTableAndAnswersWithTheKeyOfTheChosenRow)
{
    SetResourceHandle(LoadLibrary(GetProgramFolder() + "/kyVersionTWCN.so"));
    MarketHost host({MakeStock("2330.TW", "晶圆一")});
    // The middle row has a single column and has to be left out, which is why two rows are awaited
    // below.
    host.feed.infoSets[infoset::FinancialIndicators] = {
        .rows = {{{"EPS", "", "F1", "每股盈余"}}, {{"too short"}}, {{"ROE", "", "F2", "股东权益报酬率"}}}};
    const auto awaitRows = [&host] {
        const auto& found = *dynamic_cast<CDialog&>(*GetActiveWindow()).GetDlgItem(dialog::SearchIndicator::Found);
        EXPECT_TRUE(host.WaitFor([&found] { return found.GetItemCount() == 2; }));
        input::SavePicture(*GetActiveWindow(), "indicator search");
    };
    // Each text with the key it should give. F2 is handed in as the current choice, so Enter
    // without typing returns it; "eps" shows that case does not matter. An empty key means leaving
    // with Escape.
    const std::pair<CString, CString> kCases[] = {{"", "F2"}, {"eps", "F1"}, {"盈余", "F1"}, {"nothing", ""}};
    for (const auto& each : kCases) {
        const auto choose = [&] {
            awaitRows();
            input::Type(each.first);
            input::PressKey(each.second.empty() ? VK_ESCAPE : VK_RETURN);
        };
        std::optional<Indicator> chosen;
        input::During({choose}, [&chosen] { chosen = SearchFinIndicator(nullptr, "F2"); });
        EXPECT_EQ(chosen ? chosen->key : "", each.second) << each.first;
    }
}
} // namespace
