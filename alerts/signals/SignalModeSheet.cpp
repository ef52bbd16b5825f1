// The settings of the signal pane: its conditions, the symbols whose signals it shows, and how.
#include "RvProxy/RvTypes.h"
#include "alerts/signals/SignalModeData.h"
#include "alerts/signals/SignalRows.h"
#include "resources/texts/Signals.h"

namespace
{
using setting::RowPtr;
using setting::Value;
using Data = CSignalModeData;

// The cast isn't checked at run time, so these rows may only be given the settings of the signal
// pane.
const Data& Of(const CModeData& all) { return static_cast<const Data&>(all); }
Data& Of(CModeData& all) { return static_cast<Data&>(all); }

// A value somewhere within the settings.
template <class T, class Find>
Value<T> Within(Find find)
{
    // One find serves both ways: it returns a reference to the place, which is copied out here and
    // written to below. It takes changeable settings, hence the const_cast, so a find must do no
    // more than point to its place.
    return {[find](const CModeData& all) { return static_cast<T>(find(const_cast<Data&>(Of(all)))); },
            [find](CModeData& all, const T& value) {
                auto& place = find(Of(all));
                // The place may have another type than the row. A double of 3.7 is read as 3, and
                // an entry of 3 is written as 3.0.
                place = static_cast<std::remove_reference_t<decltype(place)>>(value);
            }};
}

// --- Conditions

std::vector<RowPtr> ListConditionRows()
{
    // Both the list of alerts and the rows of conditions work on these two values. Conditions are
    // read straight from the choice but written through SetConditions, so a change must not go
    // round that method.
    const SignalWishes wishes{
        {&Data::GetAlertIDs, &Data::SetAlertIDs},
        {[](const CModeData& all) { return Of(all).choice.conditions; },
         [](CModeData& all, const FieldListSpecs& conditions) { Of(all).SetConditions(conditions); }}};
    std::vector<RowPtr> rows = {
        setting::Frame(text::SignalLists), MakeAlertListRow(wishes, 10), setting::NextColumn()};
    std::ranges::copy(MakeConditionRows(wishes), std::back_inserter(rows));
    return rows;
}

// --- Symbols

Value<std::vector<int>> Boards()
{
    // Each is a switch of its own; a market counts as chosen with any of them.
    struct Board {
        int market;
        bool SignalChoice::*isOn;
    };
    // The position here is the number that ListSymbolRows gives to each option, so both must keep
    // the same order. Taiwan and Hong Kong stand twice because each has two switches.
    static constexpr Board kBoards[] = {{kExchTW, &SignalChoice::listed},
                                        {kExchTW, &SignalChoice::overTheCounter},
                                        {kExchHK, &SignalChoice::hongKongStocks},
                                        {kExchHK, &SignalChoice::hongKongWarrants},
                                        {kExchSH, &SignalChoice::shanghai},
                                        {kExchSZ, &SignalChoice::shenzhen}};
    return {[](const CModeData& all) {
                const SignalChoice& choice = Of(all).choice;
                std::vector<int> chosen;
                for (int place = 0; place < std::ssize(kBoards); ++place) {
                    // Without byExchange the markets don't matter and the switches alone decide.
                    // With it, a switch counts only if its market is named too: if only Hong Kong
                    // is named while listed and hongKongStocks are on, just place 2 is chosen.
                    const bool hasMarket = !choice.byExchange || std::ranges::count(choice.exchanges, kBoards[place].market);
                    if (hasMarket && choice.*kBoards[place].isOn) chosen.push_back(place);
                }
                return chosen;
            },
            [](CModeData& all, const std::vector<int>& chosen) {
                SignalChoice& choice = Of(all).choice;
                // The markets are built anew from the ticks, so one whose last board was cleared
                // drops out.
                choice.exchanges.clear();
                for (int place = 0; place < std::ssize(kBoards); ++place) {
                    const bool isOn = std::ranges::count(chosen, place) > 0;
                    choice.*kBoards[place].isOn = isOn;
                    const int market = kBoards[place].market;
                    // A market is entered once, however many of its boards are ticked: places 0, 1
                    // and 2 give Taiwan and Hong Kong.
                    if (isOn && std::ranges::count(choice.exchanges, market) == 0) choice.exchanges.push_back(market);
                }
                // Limiting by market is off only when all six boards are chosen. Four ticks still
                // turn it on.
                choice.byExchange = std::ssize(chosen) < std::ssize(kBoards);
            }};
}

std::vector<RowPtr> ListSymbolRows()
{
    std::vector<setting::Option> boards = {{text::SignalListed, 0},
                                           {text::SignalOverTheCounter, 1},
                                           {text::SignalHongKongStocks, 2},
                                           {text::SignalHongKongWarrants, 3}};
    // The numbers 4 and 5 continue the places of kBoards. Both boards hang on the one test for
    // Shanghai.
    if (HasAlertLists(kExchSH)) boards.insert(boards.end(), {{text::SignalShanghai, 4}, {text::SignalShenzhen, 5}});
    return {
        setting::Frame(text::SignalMarkets),
        setting::CheckList(Boards(), std::move(boards)),
        setting::NextColumn(),
        setting::Frame(text::SignalSymbolList),
        setting::Check(text::SignalOnlyOfList, Within<bool>([](Data& all) -> bool& { return all.choice.bySymbolList; })),
        setting::IfChecked(setting::SymbolList()),
    };
}

// --- Limits of price and volume

void AddLimits(std::vector<RowPtr>& rows, SignalMarket market, TextId name)
{
    // Adds a switch and, under it, a number from 0 to the given most. The inner lambda copies what
    // it needs, since the rows go on using it after AddLimits has returned.
    const auto add = [&](TextId label, auto isOn, auto value, int most, TextId unit) {
        rows.push_back(setting::Check(label, Within<bool>([=](Data& all) -> bool& {
            return isOn(all.choice.limits[market]);
        })));
        rows.push_back(setting::IfChecked(setting::Number({}, value, {0, most}, unit)));
    };
    // Percentages are stored as double but edited as whole numbers, which Within converts both
    // ways.
    const auto percent = [market](auto place) {
        return Within<int>([=](Data& all) -> double& { return place(all.choice.limits[market]); });
    };
    constexpr int kHundredths = 100;
    // The price is stored in hundredths and shown in whole units: 2550 is shown as 25, and
    // entering 25 stores 2500. The greatest entry, 1,000,000, becomes 100,000,000, which still
    // fits an int of 32 bits.
    const Value<int> price(
        [market](const CModeData& all) { return Of(all).choice.limits[market].price / kHundredths; },
        [market](CModeData& all, const int& value) { Of(all).choice.limits[market].price = value * kHundredths; });
    // Unlike the price, the volume is stored just as it is entered.
    const auto volume = Within<int>([market](Data& all) -> int& { return all.choice.limits[market].averageVolume; });

    using Limits = SignalLimits;
    rows.push_back(setting::Frame(name));
    add(text::SignalLeastPrice, [](Limits& of) -> bool& { return of.byPrice; }, price, 1'000'000, text::SignalMoney);
    add(text::SignalLeastVolume, [](Limits& of) -> bool& { return of.byAverageVolume; }, volume, 100'000'000, text::SignalLots);
    // This adds the switch and the lower end of the range. The upper end comes as a row of its own
    // right behind, under the same switch, so nothing may be put between them.
    add(text::SignalRise, [](Limits& of) -> bool& { return of.rise.isOn; },
        percent([](Limits& of) -> double& { return of.rise.from; }), 1000, text::SignalPercentUpTo);
    rows.push_back(setting::IfChecked(
        setting::Number({}, percent([](Limits& of) -> double& { return of.rise.to; }), {0, 1000}, text::SignalPercent)));
    // A fall is entered without a minus sign. It ends at 100, since a price can't lose more than
    // all of itself, while a rise may go to 1000.
    add(text::SignalFall, [](Limits& of) -> bool& { return of.fall.isOn; },
        percent([](Limits& of) -> double& { return of.fall.from; }), 100, text::SignalPercentUpTo);
    rows.push_back(setting::IfChecked(
        setting::Number({}, percent([](Limits& of) -> double& { return of.fall.to; }), {0, 100}, text::SignalPercent)));
}

std::vector<RowPtr> ListLimitRows(std::initializer_list<std::pair<SignalMarket, TextId>> markets)
{
    std::vector<RowPtr> rows;
    for (const auto& [market, name] : markets) {
        // The break stands between markets and not before the first, so two markets make two
        // columns.
        if (!rows.empty()) rows.push_back(setting::NextColumn());
        AddLimits(rows, market, name);
    }
    return rows;
}

// --- How it looks

std::vector<RowPtr> ListDisplayRows()
{
    using namespace signalcolumn;
    // The speed and the cycle time have their rows whatever the type is. The chosen columns go
    // through a getter and a setter, while the simpler rows name their member directly.
    return {
        setting::Frame(text::SignalDisplay),
        setting::Radios(&Data::type, {{text::SignalAsList, Data::kList}, {text::SignalAsTicker, Data::kTicker}}),
        setting::Choice(text::SignalSpeed,
                        &Data::speed,
                        {{text::SignalFast, Data::kFast},
                         {text::SignalMedium, Data::kMedium},
                         {text::SignalSlow, Data::kSlow}}),
        setting::Check(text::SignalShowTabs, &Data::showTab),
        setting::Check(text::SignalRotate, &Data::rotate),
        setting::IfChecked(setting::Number(text::SignalCycleTime,
                                           &Data::cycleTime,
                                           {Data::kShortestCycle, Data::kLongestCycle},
                                           text::SignalSeconds)),
        setting::NextColumn(),
        setting::Frame(text::SignalColumns),
        setting::CheckList({&Data::GetSelectField, &Data::SetSelectField},
                           {{text::SignalPrice, Price},
                            {text::SignalChange, Change},
                            {text::SignalRatio, Ratio},
                            {text::SignalVolume, Volume},
                            {text::SignalTotalVolume, TotalVolume}},
                           5),
        setting::Fonts(),
    };
}

// The pages are members and are built before the constructor's body runs, so they are complete
// when they are added. Their order in the sheet is that of the AddPage calls: the display page
// comes first though it is declared last.
class CSignalModeSheet : public CModePropertySheet
{
public:
    CSignalModeSheet() : CModePropertySheet(pane::Signal)
    {
        // Both mainland pages are always built but added only where Shanghai has alert lists, by
        // the same test that offers the boards on the symbol page.
        const bool hasMainland = HasAlertLists(kExchSH);
        AddPage(display_);
        AddPage(conditions_);
        AddPage(symbols_);
        AddPage(limits_);
        if (hasMainland) AddPage(shanghai_);
        if (hasMainland) AddPage(shenzhen_);
    }

private:
    // The rows are listed once, when the sheet is made, so a market that becomes available later
    // needs a new sheet.
    CSettingsPage conditions_{text::SignalConditionPage, ListConditionRows()};
    CSettingsPage symbols_{text::SignalSymbolPage, ListSymbolRows()};
    CSettingsPage limits_{text::SignalLimitPage,
                          ListLimitRows({{kTaiwan, text::Taiwan}, {kHongKong, text::HongKong}})};
    CSettingsPage shanghai_{text::SignalShanghaiPage,
                            ListLimitRows({{kShanghaiA, text::SignalShanghaiA}, {kShanghaiB, text::SignalShanghaiB}})};
    CSettingsPage shenzhen_{text::SignalShenzhenPage,
                            ListLimitRows({{kShenzhenA, text::SignalShenzhenA}, {kShenzhenB, text::SignalShenzhenB}})};
    CSettingsPage display_{text::SignalDisplayPage, ListDisplayRows()};
};
const RuntimeClass<CSignalModeSheet> record;
} // namespace
