// The settings of the pane that compares returns.
#include "market/performance/EffectModeData.h"
#include "model/Rotation.h"
#include "panes/SettingsPage.h"
#include "resources/commands/Panes.h"
#include "resources/commands/Performance.h"
#include "resources/texts/Performance.h"

namespace
{
using Data = CEffectModeData;
using setting::Value;

// The cast is unchecked, so these pages may only ever be given a CEffectModeData.
const Data& Of(const CModeData& all) { return static_cast<const Data&>(all); }
Data& Of(CModeData& all) { return static_cast<Data&>(all); }

// Ties a row to one element of the vector, which a pointer to a member could not do. The place is
// captured by value, as the row outlives the loop that made it. The index is not checked and
// relies on the vector having all its places, as the constructor and Load ensure.
Value<CString> Other(std::size_t place)
{
    return {[place](const CModeData& all) { return Of(all).others[place]; },
            [place](CModeData& all, const CString& id) { Of(all).others[place] = id; }};
}

// Each option's number is the size of the list before it is added, so the first gets 0, the second
// 1, and so on. The fold runs from left to right, which makes the order of the arguments the order
// of the numbers.
template <class... Commands>
std::vector<setting::Option> ListCommands(Commands... commands)
{
    std::vector<setting::Option> options;
    (options.push_back({TextId{commands.value}, static_cast<int>(options.size())}), ...);
    return options;
}

class CEffectModeSheet : public CModePropertySheet
{
public:
    CEffectModeSheet() : CModePropertySheet(pane::Effect)
    {
        // The pages are members, already built when this body runs.
        AddPage(content_);
        AddPage(others_);
    }

private:
    static std::vector<setting::RowPtr> ListOthers()
    {
        std::vector<setting::RowPtr> rows;
        // Places count from 0, but the labels shown to the user count from 1.
        for (int place = 0; place < Data::kOthers; ++place)
            rows.push_back(setting::Symbol(Format(text::ReturnsOther, place + 1), Other(place)));
        return rows;
    }

    // The rows are given in the order of display, and NextColumn parts the look from the range.
    // The commands for the period and the range must keep their order, since their positions are
    // the stored numbers: in the list of periods weekly is 1 and weekly adjusted is 4. A new
    // command in the middle would change the meaning of pages already saved.
    CSettingsPage content_{
        text::ReturnsContentPage,
        {
            setting::Frame(text::ReturnsList),
            setting::SymbolList(),
            setting::Check(text::ReturnsLock, &Data::lockSymbol),
            setting::Check(text::ReturnsRotate, &Data::rotate),
            setting::IfChecked(setting::Number(text::ReturnsCycle, &Data::cycleTime,
                                               {rotation::kShortest, rotation::kLongest}, text::ReturnsSeconds)),
            setting::Frame(text::ReturnsLook),
            setting::Check(text::ReturnsShowTitle, &Data::drawTitle),
            setting::Check(text::ReturnsHidePrice, &Data::hidePrice),
            setting::Check(text::ReturnsSymbolCode, &Data::showSymbolID),
            setting::Check(text::ReturnsGrid, &Data::drawGrid),
            setting::Number(text::ReturnsLineWidth, &Data::lineWidth, {1, Data::kWidestLine}),
            setting::Fonts(),
            setting::NextColumn(),
            setting::Frame(text::RangeLabel),
            setting::Choice(text::ReturnsPeriod, &Data::freqType,
                            ListCommands(cmd::Daily, cmd::Weekly, cmd::Monthly, cmd::DailyAdjusted, cmd::WeeklyAdjusted,
                                         cmd::MonthlyAdjusted)),
            setting::Radios(&Data::rangeMode, {{text::ReturnsUpToToday, Data::UpToToday},
                                               {text::ReturnsSince, Data::SinceDate},
                                               {text::ReturnsBetween, Data::BetweenDates}}),
            setting::Choice(text::RangeLabel, &Data::rangeType,
                            ListCommands(cmd::RangeOneMonth, cmd::RangeTwoMonths, cmd::RangeThreeMonths,
                                         cmd::RangeSixMonths, cmd::RangeThisYear, cmd::RangeOneYear, cmd::RangeTwoYears,
                                         cmd::RangeThreeYears, cmd::RangeFourYears, cmd::RangeFiveYears)),
            setting::Day(text::ReturnsSinceDay, &Data::histDate),
            setting::Day(text::ReturnsStart, &Data::startDate),
            setting::Day(text::ReturnsEnd, &Data::endDate),
        }};
    // Built from a function because its rows come from a loop, one for each of the other places.
    CSettingsPage others_{text::ReturnsOthers, ListOthers()};
};
const RuntimeClass<CEffectModeSheet> record;
} // namespace
