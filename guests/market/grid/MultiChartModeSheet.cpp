// The settings of the pane with many small charts.
#include "market/grid/MultiChartModeData.h"
#include "model/Rotation.h"
#include "panes/SettingsPage.h"
#include "resources/texts/Alerts.h"
#include "resources/texts/Market.h"

namespace
{
using Data = CMultiChartModeData;

// Binds the controls of one page straight to the fields of the grid's settings by member pointers.
// The limits of the number boxes match the ranges that ApplyDefaultFonts enforces on stored
// values, so both places have to change together.
class CMultiChartModeSheet : public CModePropertySheet
{
public:
    // Members are built before the constructor's body runs, so the page is complete when it is
    // added; the base class's initialiser would be too early to hand it over.
    CMultiChartModeSheet() : CModePropertySheet(pane::MultiChart) { AddPage(content_); }

private:
    // The order of the entries matters beyond looks: the test types the benchmark into the third
    // edit box, counting columns and rows before it. The benchmark and the cycle time are wrapped
    // in IfChecked and follow the check box that they belong to.
    CSettingsPage content_{text::GridContentPage,
                           {
                               setting::Frame(text::GridSymbols),
                               setting::SymbolList(),
                               setting::Check(text::GridLocksList, &Data::lockSymbol),
                               setting::Check(text::GridSymbolCode, &Data::showSymbolID),
                               setting::Frame(text::GridSize),
                               setting::Number(text::GridColumns, &Data::col, {1, Data::kMostInRow}),
                               setting::Number(text::GridRows, &Data::row, {1, Data::kMostInRow}),
                               setting::NextColumn(),
                               setting::Frame(text::AdvCharts),
                               setting::Check(text::GridMark, &Data::mark),
                               setting::IfChecked(setting::Symbol(text::GridMarkSymbol, &Data::markID)),
                               setting::Check(text::GridVolume, &Data::volChart),
                               setting::Number(text::MarketLineWidth, &Data::lineWidth, {1, 5}),
                               setting::Frame(text::GridRotation),
                               setting::Check(text::GridRotates, &Data::cycleMode),
                               setting::IfChecked(setting::Number(text::MarketCycleTime, &Data::cycleTime,
                                                                  {rotation::kShortest, rotation::kLongest})),
                               setting::Frame(text::NowLayout),
                               setting::Fonts(),
                           }};
};
const RuntimeClass<CMultiChartModeSheet> record;
} // namespace
