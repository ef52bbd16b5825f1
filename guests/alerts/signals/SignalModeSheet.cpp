// The settings of the signal pane: its conditions, the symbols whose signals it shows, and how.
#include "RvProxy/RvTypes.h"
#include "alerts/signals/SignalModeData.h"
#include "alerts/signals/SignalRows.h"
#include "resources/texts/Signals.h"

#include <cmath>

namespace
{
using setting::RowPtr;
using setting::Value;
using Data = CSignalModeData;

// The cast is unchecked, so the rows of this sheet may only be given settings that really are a
// CSignalModeData.
const Data& Of(const CModeData& all) { return static_cast<const Data&>(all); }
Data& Of(CModeData& all) { return static_cast<Data&>(all); }

// A value somewhere within the settings.
template <class T, class Find>
Value<T> Within(Find find)
{
    // One finder serves reading and writing. It takes writable settings, so reading has to cast
    // const away; a finder should therefore return a place and change nothing itself.
    return {[find](const CModeData& all) { return static_cast<T>(find(const_cast<Data&>(Of(all)))); },
            [find](CModeData& all, const T& value) {
                // The place keeps its own type, and the value is converted to that before it is
                // stored. The reference matters: with a plain auto the assignment would change a
                // copy and the settings would stay as they were.
                auto& place = find(Of(all));
                place = static_cast<std::remove_reference_t<decltype(place)>>(value);
            }};
}

// --- Conditions

std::vector<RowPtr> ListConditionRows()
{
    // Conditions are read straight from the choice but written through SetConditions, so a change
    // always passes the settings' own method.
    const SignalWishes wishes{
        {&Data::GetAlertIDs, &Data::SetAlertIDs},
        {[](const CModeData& all) { return Of(all).choice.conditions; },
         [](CModeData& all, const FieldListSpecs& conditions) { Of(all).SetConditions(conditions); }}};
    // These rows stand after the alert lists but are made before them, because the list row asks
    // them whether a condition is checked. The pointers are copied, so it asks the very rows that
    // are shown.
    const std::vector<RowPtr> conditions = MakeConditionRows(wishes);
    std::vector<RowPtr> rows = {
        setting::Frame(text::SignalLists), MakeAlertListRow(wishes, 10, conditions), setting::NextColumn()};
    std::ranges::copy(conditions, std::back_inserter(rows));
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
    // A board's place in this table is the number the options in ListSymbolRows carry, 0 for
    // listed up to 5 for Shenzhen. Reordering one without the other would make a check mark switch
    // the wrong board.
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
                    // Without byExchange the exchanges don't restrict anything and a board's own
                    // switch decides. With it, both must agree: if every switch is on but
                    // exchanges holds just kExchTW, places 0 and 1 are chosen.
                    const bool hasMarket =
                        !choice.byExchange || std::ranges::count(choice.exchanges, kBoards[place].market);
                    if (hasMarket && choice.*kBoards[place].isOn) chosen.push_back(place);
                }
                return chosen;
            },
            [](CModeData& all, const std::vector<int>& chosen) {
                SignalChoice& choice = Of(all).choice;
                // The exchanges are built anew from the chosen boards, so a market whose last
                // board was switched off disappears.
                choice.exchanges.clear();
                for (int place = 0; place < std::ssize(kBoards); ++place) {
                    const bool isOn = std::ranges::count(chosen, place) > 0;
                    choice.*kBoards[place].isOn = isOn;
                    const int market = kBoards[place].market;
                    // Taiwan and Hong Kong have two boards each, yet a market may be entered once.
                    // Choosing places 0, 1 and 3 gives the exchanges kExchTW and kExchHK.
                    if (isOn && std::ranges::count(choice.exchanges, market) == 0) choice.exchanges.push_back(market);
                }
                // Six chosen boards mean no restriction by market. The count is compared with the
                // whole table, not with the options on offer, so four chosen boards still
                // restrict. With none chosen the restriction is on and the exchanges are empty.
                choice.byExchange = std::ssize(chosen) < std::ssize(kBoards);
            }};
}

std::vector<RowPtr> ListSymbolRows()
{
    std::vector<setting::Option> boards = {{text::SignalListed, 0},
                                           {text::SignalOverTheCounter, 1},
                                           {text::SignalHongKongStocks, 2},
                                           {text::SignalHongKongWarrants, 3}};
    // Shanghai's alert lists decide for both mainland boards, here as well as for the pages of the
    // sheet.
    if (HasAlertLists(kExchSH)) boards.insert(boards.end(), {{text::SignalShanghai, 4}, {text::SignalShenzhen, 5}});
    return {
        setting::Frame(text::SignalMarkets),
        setting::CheckList(Boards(), std::move(boards)),
        setting::NextColumn(),
        setting::Frame(text::SignalSymbolList),
        setting::Check(text::SignalOnlyOfList,
                       Within<bool>([](Data& all) -> bool& { return all.choice.bySymbolList; })),
        setting::IfChecked(setting::SymbolList()),
    };
}

// --- Limits of price and volume

using Limits = SignalLimits;
constexpr int kHundredths = 2; // decimals of prices and percentages

// A part of a market's limits.
template <class T, class Part>
Value<T> LimitOf(SignalMarket market, Part part)
{
    // The return type has to be a reference, so that Within writes into the stored limits. Market
    // and part are captured by copy because the value outlives this call.
    return Within<T>([=](Data & all) -> auto& { return part(all.choice.limits[market]); });
}

// Percentages are stored as doubles but edited as whole hundredths: 2.5 is shown from 250, and 250
// is stored as 2.5. Rounding is needed because 0.29 * 100 comes out slightly below 29 in binary,
// and a plain cast would make it 28.
template <class Part>
Value<int> PercentOf(SignalMarket market, Part part)
{
    const Value<double> percent = LimitOf<double>(market, part);
    return {[percent](const CModeData& all) { return static_cast<int>(std::lround(percent.get(all) * 100)); },
            [percent](CModeData& all, const int& value) { percent.set(all, value / 100.0); }};
}

// Changes between two percentages, in one direction.
void AddRange(std::vector<RowPtr>& rows, SignalMarket market, TextId name, SignalLimits::Range Limits::*range, int most)
{
    // The parameter most is in whole percent while the rows count hundredths, so 100 percent gives
    // a range of 0 to 10000.
    const CDataExchange::Range all{0, most * 100};
    const auto from = PercentOf(market, [range](Limits& of) -> double& { return (of.*range).from; });
    const auto to = PercentOf(market, [range](Limits& of) -> double& { return (of.*range).to; });
    rows.push_back(
        setting::Check(name, LimitOf<bool>(market, [range](Limits& of) -> bool& { return (of.*range).isOn; })));
    rows.push_back(setting::IfChecked(setting::Decimal(from, all, kHundredths, text::SignalPercentUpTo)));
    rows.push_back(setting::IfChecked(setting::Decimal(to, all, kHundredths, text::SignalPercent)));
}

// Appends one market's frame with its least price, its least average volume and its ranges for
// rise and fall. The switch of each limit comes directly before the numbers that belong to it.
void AddLimits(std::vector<RowPtr>& rows, SignalMarket market, TextId name)
{
    // Turns a member of the limits into a value for a row. The type comes from the member itself,
    // so switches and numbers can share this one helper.
    const auto member = [market](auto Limits::*place) {
        using T = std::remove_reference_t<decltype(std::declval<Limits&>().*place)>;
        return LimitOf<T>(market, [place](Limits& of) -> T& { return of.*place; });
    };
    rows.push_back(setting::Frame(name));
    rows.push_back(setting::Check(text::SignalLeastPrice, member(&Limits::byPrice)));
    // The price is handed on as it is stored, in hundredths, without the conversion that
    // percentages need. The upper end of 100'000'000 therefore means 1,000,000.00.
    rows.push_back(
        setting::IfChecked(setting::Decimal(member(&Limits::price), {0, 100'000'000}, kHundredths, text::SignalMoney)));
    rows.push_back(setting::Check(text::SignalLeastVolume, member(&Limits::byAverageVolume)));
    const TextId unit = market == kTaiwan ? text::SignalLots : text::SignalHands;
    rows.push_back(setting::IfChecked(setting::Number({}, member(&Limits::averageVolume), {0, 100'000'000}, unit)));
    // A price can rise many times over but cannot lose more than all of itself, hence 1000 percent
    // for the rise and 100 for the fall.
    AddRange(rows, market, text::SignalRise, &Limits::rise, 1000);
    AddRange(rows, market, text::SignalFall, &Limits::fall, 100);
}

std::vector<RowPtr> ListLimitRows(std::initializer_list<std::pair<SignalMarket, TextId>> markets)
{
    std::vector<RowPtr> rows;
    for (const auto& [market, name] : markets) {
        // The break goes between markets, so the first one doesn't leave an empty column before
        // it.
        if (!rows.empty()) rows.push_back(setting::NextColumn());
        AddLimits(rows, market, name);
    }
    return rows;
}

// --- How it looks

std::vector<RowPtr> ListDisplayRows()
{
    using namespace signalcolumn;
    // Options carry the stored values themselves, such as Data::kTicker or a column's field, so no
    // table of places is needed as it is for the boards. The last number of the column list is how
    // many rows it shows at once, enough for its five options.
    return {
        setting::Frame(text::SignalDisplay),
        setting::Radios(&Data::type, {{text::SignalAsList, Data::kList}, {text::SignalAsTicker, Data::kTicker}}),
        setting::Choice(
            text::SignalSpeed,
            &Data::speed,
            {{text::SignalFast, Data::kFast}, {text::SignalMedium, Data::kMedium}, {text::SignalSlow, Data::kSlow}}),
        setting::Check(text::SignalShowTabs, &Data::showTab),
        setting::Check(text::SignalRotate, &Data::rotate),
        setting::IfChecked(setting::Number(
            text::SignalCycleTime, &Data::cycleTime, {Data::kShortestCycle, Data::kLongestCycle}, text::SignalSeconds)),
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

// The pages are members and build their rows while the sheet is constructed; the constructor body
// then decides which of them are added and in what order.
class CSignalModeSheet : public CModePropertySheet
{
public:
    CSignalModeSheet() : CModePropertySheet(pane::Signal)
    {
        // Pages appear in the order of these calls, not in that of their declaration: display
        // comes first although it is declared last. The Shanghai and Shenzhen pages exist in any
        // case and are just left out when there are no mainland lists.
        const bool hasMainland = HasAlertLists(kExchSH);
        AddPage(display_);
        AddPage(conditions_);
        AddPage(symbols_);
        AddPage(limits_);
        if (hasMainland) AddPage(shanghai_);
        if (hasMainland) AddPage(shenzhen_);
    }

private:
    CSettingsPage conditions_{text::SignalConditionPage, ListConditionRows()};
    CSettingsPage symbols_{text::SignalSymbolPage, ListSymbolRows()};
    CSettingsPage limits_{text::SignalLimitPage, ListLimitRows({{kTaiwan, text::Taiwan}, {kHongKong, text::HongKong}})};
    CSettingsPage shanghai_{text::SignalShanghaiPage,
                            ListLimitRows({{kShanghaiA, text::SignalShanghaiA}, {kShanghaiB, text::SignalShanghaiB}})};
    CSettingsPage shenzhen_{text::SignalShenzhenPage,
                            ListLimitRows({{kShenzhenA, text::SignalShenzhenA}, {kShenzhenB, text::SignalShenzhenB}})};
    CSettingsPage display_{text::SignalDisplayPage, ListDisplayRows()};
};
// The sheet lives in an unnamed namespace, so no other file can name it; this object is its one
// tie to the rest of the program.
const RuntimeClass<CSignalModeSheet> record;
} // namespace
