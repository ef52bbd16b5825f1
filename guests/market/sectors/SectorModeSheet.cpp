// The settings of the pane for the flow of money by sector.
#include "market/sectors/SectorList.h"
#include "market/sectors/SectorModeData.h"
#include "model/Rotation.h"
#include "panes/SettingsPage.h"
#include "resources/texts/Alerts.h"
#include "resources/texts/Market.h"

namespace
{
using Data = CSectorModeData;
using setting::Option;
using setting::Value;

// The cast is unchecked: the settings handed in must be a CSectorModeData. The two overloads keep
// const settings const.
const Data& Of(const CModeData& all) { return static_cast<const Data&>(all); }
Data& Of(CModeData& all) { return static_cast<Data&>(all); }

// A category by its place in the market's table.
const Value<int> kCategory([](const CModeData& all) { return FindSectorCategory(ListSectorCategories(), Of(all)); },
                           [](CModeData& all, const int& place) {
                               // A copy, since the list it comes from is gone at the end of this
                               // statement. The table is read anew here, and at() throws if the
                               // place is no longer in it.
                               const SectorCategory category =
                                   ListSectorCategories().at(static_cast<std::size_t>(place));
                               // Group and key are stored, not the place, so the choice holds when
                               // the table changes its order. The group also lets
                               // FindSectorCategory fall back to the same market when the key is
                               // gone.
                               Of(all).groupIdx = category.group;
                               Of(all).groupSubIdx = category.key;
                           });

// Each option's value is its place in ListSectorCategories, the number that kCategory reads and
// writes. Leaving out or reordering categories here alone would make a choice select the wrong
// one.
std::vector<Option> ListCategories()
{
    std::vector<Option> options;
    for (const SectorCategory& category : ListSectorCategories())
        options.push_back({category.groupName + " " + category.name, static_cast<int>(options.size())});
    return options;
}

// Translates between the flags in showField and the list of chosen columns: flags 1,0,1 followed
// by zeros give columns 0 and 2, and those two give the same flags back.
const Value<std::vector<int>> kColumns(
    [](const CModeData& all) {
        std::vector<int> columns;
        for (int column = 0; column < Data::kFields; ++column) {
            if (Of(all).GetShowField(column)) columns.push_back(column);
        }
        return columns;
    },
    [](CModeData& all, const std::vector<int>& columns) {
        // Goes through all the columns, so those not chosen are set to 0. It writes without a
        // range check and relies on showField having kFields entries, as the constructor and Load
        // of the settings provide.
        for (int column = 0; column < Data::kFields; ++column)
            Of(all).showField[static_cast<std::size_t>(column)] = std::ranges::count(columns, column) > 0;
    });

// Two pages, one for the content and chart, one for the table. Their controls are bound to members
// of the settings, or to the two values above where what is stored differs in form from what is
// chosen.
class CSectorModeSheet : public CModePropertySheet
{
public:
    CSectorModeSheet() : CModePropertySheet(pane::Sector)
    {
        // The pages are members, so they are complete by the time the body of the constructor
        // runs.
        AddPage(content_);
        AddPage(table_);
    }

private:
    // The values in the radios and choices are the enum numbers that go into the settings; the
    // chart kind is the same number by which CSectorList picks the figure to compare.
    CSettingsPage content_{text::SectorContentPage,
                           {
                               setting::Frame(text::SectorContentPage),
                               setting::Choice(text::SectorGroupChoice, kCategory, ListCategories),
                               setting::Check(text::SectorMembersShown, &Data::showIdxInfo),
                               setting::Check(text::SectorBubblesShown, &Data::showScatter),
                               setting::Frame(text::NowLayout),
                               setting::Check(text::NowShowTitle, &Data::showTitle),
                               setting::Fonts(),
                               setting::NextColumn(),
                               setting::Frame(text::SectorChartKind),
                               setting::Check(text::SectorChartShown, &Data::showChart),
                               setting::Radios(&Data::layout, {{text::SectorChartRight, Data::kChartInTable},
                                                               {text::SectorChartBelow, Data::kChartBelow}}),
                               setting::Choice(text::SectorChartKind, &Data::type,
                                               {{text::SectorRatioChart, Data::kChangeRatio},
                                                {text::SectorShareChart, Data::kTurnoverShare},
                                                {text::SectorShareGapChart, Data::kShareGap}}),
                               setting::Check(text::SectorTabShown, &Data::showTab),
                               setting::Check(text::SectorChartRotates, &Data::chartRotate),
                               setting::IfChecked(setting::Number(text::MarketCycleTime, &Data::chartCycleTime,
                                                                  {rotation::kShortest, rotation::kLongest})),
                           }};
    // The column numbers are places in showField, from 0 to kFields - 1. They are one less than in
    // CSectorList::Column, where the name comes first: turnover is 4 here and 5 there. A new
    // column needs its place in both and a larger kFields.
    CSettingsPage table_{text::SectorTablePage,
                         {
                             setting::Frame(text::SectorTablePage),
                             setting::Check(text::SectorTableShown, &Data::showTable),
                             setting::Check(text::NowShowHeader, &Data::showHeader),
                             setting::Check(text::NowShowMarks, &Data::showUpDownSymbol),
                             setting::Check(text::SectorTableRotates, &Data::cycleMode),
                             setting::IfChecked(setting::Number(text::MarketCycleTime, &Data::cycleSec,
                                                                {rotation::kShortest, rotation::kLongest})),
                             setting::NextColumn(),
                             setting::Frame(text::SectorColumns),
                             setting::CheckList(kColumns,
                                                {{text::SectorTime, 0},
                                                 {text::SectorIndex, 1},
                                                 {text::SectorChange, 2},
                                                 {text::SectorRatio, 3},
                                                 {text::SectorTurnover, 4},
                                                 {text::SectorShare, 5},
                                                 {text::SectorAverageShare, 6},
                                                 {text::SectorShareGap, 7}},
                                                8),
                         }};
};
const RuntimeClass<CSectorModeSheet> record;
} // namespace
