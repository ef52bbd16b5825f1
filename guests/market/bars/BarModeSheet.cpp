// The settings of the pane of ratio bars.
#include "market/bars/RatioBars.h"
#include "model/MarketModeData.h"
#include "panes/SettingsPage.h"
#include "resources/texts/Alerts.h"
#include "resources/texts/Market.h"

namespace
{
using setting::Value;

// The menu offers what is chosen here, and shows or hides it.
const Value<std::vector<int>> kBars(
    [](const CModeData& all) {
        // The settings hold kinds as unsigned, the check list works with int, so both directions
        // copy the numbers one by one.
        const auto& chosen = static_cast<const CBarModeData&>(all).selectIDs;
        return std::vector<int>(chosen.begin(), chosen.end());
    },
    [](CModeData& all, const std::vector<int>& kinds) {
        auto& settings = static_cast<CBarModeData&>(all);
        settings.selectIDs.assign(kinds.begin(), kinds.end());
        // A chosen kind that the menu lacks is appended to it, because CBarPaneWnd::Subscribe
        // walks barIDs and would pass over a kind found in selectIDs alone. Unticked kinds stay on
        // offer: with barIDs {1, 2} and a choice of {2, 5}, barIDs becomes {1, 2, 5} and bar 1 can
        // still be switched on from the menu.
        for (const unsigned kind : settings.selectIDs) {
            if (!std::ranges::count(settings.barIDs, kind)) settings.barIDs.push_back(kind);
        }
    });

std::vector<setting::Option> ListBars()
{
    // An option carries the kind itself, not its row, so rows may be reordered without changing
    // what is stored.
    std::vector<setting::Option> bars;
    for (const auto& [kind, measure] : GetRatioBarKinds())
        bars.push_back({GetRatioBarTitle(kind), kind});
    return bars;
}

class CBarModeSheet : public CModePropertySheet
{
public:
    CBarModeSheet() : CModePropertySheet(pane::Bar) { AddPage(content_); }

private:
    // One column: the names are long.
    CSettingsPage content_{text::MarketContentPage,
                           {
                               setting::Frame(text::RatioBarsShown),
                               setting::CheckList(kBars, ListBars(), 8),
                               setting::Frame(text::NowLayout),
                               setting::Check(text::NowShowTitle, &CBarModeData::showTitle),
                               setting::TextFont(),
                           }};
};
const RuntimeClass<CBarModeSheet> record;
} // namespace
