// The settings of the pane for what happens now: what it shows, and with which columns.
#include "alerts/list/AlertKinds.h"
#include "alerts/pane/DUDModeData.h"
#include "alerts/pane/NowColumns.h"
#include "panes/SettingsPage.h"
#include "resources/texts/Alerts.h"

namespace
{
using setting::Option;
using setting::Value;

// Neither cast is checked, so the getters and setters below must be given settings of this pane
// only.
const DUDModeData& Of(const CModeData& all) { return static_cast<const DUDModeData&>(all); }
DUDModeData& Of(CModeData& all) { return static_cast<DUDModeData&>(all); }

// Three things to show, which the settings keep in two values.
enum Content : int { Alerts, Table, Ticker };
// ShowsAlerts is asked first, because type says nothing while alerts are shown: uiType 1 with type
// 2 reads as Alerts, uiType 0 with type 2 as Ticker.
const Value<int> kContent(
    [](const CModeData& all) { return Of(all).ShowsAlerts()  ? Alerts
                                      : Of(all).ShowsTable() ? Table
                                                             : Ticker; },
    [](CModeData& all, const int& content) {
        // Choosing Alerts leaves type as it was; the two kinds of trade view set both values.
        Of(all).uiType = content == Alerts ? DUDModeData::kAlerts : DUDModeData::kTrades;
        if (content != Alerts) Of(all).type = content == Table ? DUDModeData::kTable : DUDModeData::kTicker;
    });

// Codes of columns are numbers here. Widths belong to the columns as they were.
template <auto Fields>
Value<std::vector<int>> Columns()
{
    // Fields is a pointer to the member list, so one template serves checkField and
    // alertCheckField. The stored texts become numbers in the same order, "-3" as -3, and the
    // setter turns them back.
    return {[](const CModeData& all) {
                std::vector<int> codes;
                for (const CString& code : Of(all).*Fields)
                    codes.push_back(ToInt(code));
                return codes;
            },
            [](CModeData& all, const std::vector<int>& codes) {
                (Of(all).*Fields).clear();
                for (const int code : codes)
                    (Of(all).*Fields).push_back(std::to_string(code));
                // Zero means as wide as the content. Old widths go by position, so after a change
                // of columns they would land on the wrong ones.
                Of(all).columnWidth.assign(DUDModeData::kMostColumns, 0);
            }};
}

// The code is also the option's value, so what is ticked goes straight into the setter of Columns.
std::vector<Option> ListColumns(std::initializer_list<int> codes)
{
    std::vector<Option> options;
    for (const int code : codes)
        options.push_back({GetCodeTitle(code), code});
    return options;
}

std::vector<Option> ListSources()
{
    // Asked once, when the sheet's pages are built; kinds that become available later do not show
    // up in an open sheet.
    std::vector<Option> options;
    for (const int kind : FillAlertKinds())
        options.push_back({GetAlertKindName(kind), kind});
    return options;
}

class DUDModeSheet : public CModePropertySheet
{
public:
    // The pages are members with initializers, so they are complete before this body runs and
    // AddPage can take them. The order of the calls is the order in which they are added.
    DUDModeSheet() : CModePropertySheet(pane::Deals)
    {
        AddPage(content_);
        AddPage(columns_);
    }

private:
    using Data = DUDModeData;

    // The table counts end at 5 like kMostTables; a larger number here would be stored but cut to
    // 5 by GetTableCount. The speed goes through GetSpeed and SetSpeed because it lies inside the
    // marquee data and is no plain field.
    CSettingsPage content_{
        text::NowContentPage,
        {
            setting::Frame(text::NowContent),
            setting::Radios(kContent,
                            {{text::AlertsNow, Alerts}, {text::NowTradeTable, Table}, {text::NowTradeTicker, Ticker}}),
            setting::Frame(text::NowList),
            setting::SymbolList(),
            setting::Check(text::NowListLocked, &Data::lockSymbol),
            setting::Check(text::NowListFilters, &Data::filterProd),
            setting::NextColumn(),
            setting::Frame(text::NowLayout),
            setting::Choice(text::NowTables, &Data::column, {{"1", 1}, {"2", 2}, {"3", 3}, {"4", 4}, {"5", 5}}),
            setting::Choice(text::NowTickerSpeed, {&Data::GetSpeed, &Data::SetSpeed},
                            {{text::NowFast, CMarqueeData::kFast},
                             {text::NowMedium, CMarqueeData::kMedium},
                             {text::NowSlow, CMarqueeData::kSlow}}),
            setting::Check(text::NowShowTitle, &Data::showTitle),
            setting::Check(text::NowShowHeader, &Data::showHeader),
            setting::Check(text::NowShowMarks, &Data::showUpDownSymbol),
            setting::Fonts(),
        }};
    // The trade list offers no negative codes, since Load would erase them from checkField. The
    // alert list offers both sorts, 18 codes in all, the same set that ListAllFields gives to a
    // page without a choice.
    CSettingsPage columns_{
        text::NowColumnsPage,
        {
            setting::Frame(text::NowSymbolColumns),
            setting::Check(text::NowSymbol, &Data::showSymbolIDField),
            setting::Check(text::NowName, &Data::showSymbolNameField),
            setting::Frame(text::NowTradeColumns),
            setting::CheckList(Columns<&Data::checkField>(), ListColumns({2, 3, 4, 5, 6, 7, 8, 9, 11})),
            setting::NextColumn(),
            setting::Frame(text::NowAlertColumns),
            setting::CheckList(Columns<&Data::alertCheckField>(),
                               ListColumns({2, 3, 4, 5, 6, 7, 8, 9, 11, -1, -2, -3, -4, -5, -6, -7, -8, -9}), 9),
            setting::Frame(text::NowSource),
            setting::CheckList(&Data::triggerSource, ListSources(), 2),
        }};
};
const RuntimeClass<DUDModeSheet> record;
} // namespace
