// The settings of the pane of leading indicators.
#include "market/leading/AdvChoices.h"
#include "model/MarketModeData.h"
#include "panes/SettingsPage.h"
#include "resources/texts/Alerts.h"
#include "resources/texts/Market.h"

namespace
{
// Stored in the type by the second radio button. The pane compares only with kUsualType, so any
// other number hides the index too.
constexpr int kIndicatorAlone = 1;

// The ids must be consecutive, both ends included, and GetAdvChoice has to know each of them. The
// id itself is what the setting stores.
std::vector<setting::Option> ListChoices()
{
    std::vector<setting::Option> choices;
    for (int id = CAdvModeData::kFirstAdvID; id <= CAdvModeData::kLastAdvID; ++id)
        choices.push_back({GetAdvChoice(id).name, id});
    return choices;
}

class CAdvModeSheet : public CModePropertySheet
{
public:
    // The page is a member, so it is complete before the constructor's body hands it over.
    CAdvModeSheet() : CModePropertySheet(pane::Adv) { AddPage(content_); }

private:
    using Data = CAdvModeData;

    // Each control is tied to a field of CAdvModeData by a member pointer, so a new setting needs
    // its field there first.
    CSettingsPage content_{text::MarketContentPage,
                           {
                               setting::Frame(text::MarketContentPage),
                               setting::Choice(text::AdvIndicator, &Data::advID, ListChoices()),
                               setting::Frame(text::AdvCharts),
                               setting::Radios(&Data::type, {{text::AdvBothCharts, Data::kUsualType},
                                                             {text::AdvLeadingChart, kIndicatorAlone}}),
                               setting::Check(text::AdvOverlap, &Data::overlap),
                               setting::Number(text::MarketLineWidth, &Data::lineWidth, {1, 5}),
                               setting::NextColumn(),
                               setting::Frame(text::NowLayout),
                               setting::Check(text::NowShowTitle, &Data::showTitle),
                               setting::Fonts(),
                           }};
};
const RuntimeClass<CAdvModeSheet> record;
} // namespace
