// All indicators of the K chart. Each is one row: its parameters, its formula and how its lines are drawn. Menus,
// dialogs, calculation and drawing read these rows and know no single indicator.
#pragma once

#include "RvProxy/IndicatorData.h"
#include "core/Ids.h"
#include "formulas/Formula.h"
#include "resources/colors/Schemes.h"
#include "ta/indicators/IndicatorSetting.h"

#include <optional>

struct IndicatorParam {
    TextId label{0}; // none: it has no number to be edited
    int usual = 2;
    int least = 2;
    int most = 2;
    int decimals = 0; // 200 with two of them reads 2.00
};

// What is to be set beside the numbers.
enum class IndicatorChoice {
    None,
    RSVLine,      // line switch 3
    JFormAndRSV,  // and parameter 3: 1 for J = 3K - 2D, 2 for J = 3D - 2K
    EachLine,     // a line switch for each parameter
    PercentB,     // line switch 2, and once more as the text "0" or "1"
    Warrants,     // line switch 0, and the text as above
    Market,       // parameter 0: the whole market, or 1 without warrants
    LargeHolders, // parameter 0 picks one of GetHolderLimits; the text is their range
    SmallHolders,
    Symbol, // the text
    Figure, // the text is a key of the row's table
};

enum class LineStyle {
    Line,
    Columns, // from 0, in the colors of rise and fall
    Volumes, // from 0, in the color of the bar
    Dots,
    Levels, // a dash across each bar
    Boxes,  // between slots 0 and 1; slot 2 is 1 for a rise, 2 for a fall
    Legs,   // of CalcZigZag
};

struct IndicatorLine {
    // In any language; {0} stands for the first parameter. Without this and the text, the indicator's own.
    const char* name = nullptr;
    TextId text{0};
    int days = -1; // the parameter that follows the name
    LineStyle style = LineStyle::Line;
    color::Slot color = {}; // none: by its place
    int shownBy = -1;       // a line switch
};

// What a formula's values are counted in. Prices reach it as whole numbers.
enum class IndicatorUnit { Plain, Price, Volume, PriceTimesVolume, VolumePerPrice, SquarePrice };

// Behind its four parameters a formula finds these.
inline constexpr int kAccumulationStart = 4;
inline constexpr int kDataCount = 5;

struct IndicatorEntry {
    int id = 0;
    TextId name{0};
    std::vector<IndicatorParam> params;
    std::vector<IndicatorLine> lines; // in the order of their slots
    RangeFormula* range = nullptr;
    WholeFormula* whole = nullptr; // where the range form cannot start at the first bar
    IndicatorUnit unit = IndicatorUnit::Plain;
    int decimals = 2;
    IndicatorChoice choice = IndicatorChoice::None;
    TADataType data = TADataType::None; // which its bars carry as extra values
    int table = 0;                      // of IndicatorChoice::Figure
    bool passesDays = false;            // the data service reckons it, with parameter 0
    bool accumulates = false;           // from the beginning of the year that is shown
    int ahead = 0;                      // places behind the last bar on which it goes on
};

struct IndicatorGroup {
    int base = 0; // as pages store it
    TextId name{0};
    std::vector<IndicatorEntry> entries;
};

class CIndicatorCatalog
{
public:
    // Those of the sub-charts, as menus and lists show them.
    static const std::vector<IndicatorGroup>& GetGroups();
    static const IndicatorGroup* FindGroup(int id);
    static const IndicatorEntry* Find(int id); // overlays too
    // For an id out of a file: one that is unknown stands for the first of all.
    static const IndicatorEntry& GetForSubChart(int id);

    static CommandId GetCommand(int id);
    static const IndicatorEntry* FindByCommand(CommandId command);
};

// As it is set before the customer changes anything, in that period.
IndicatorSetting GetIndicatorDefault(int id, int frequency);
// Parameters outside their range become the usual ones, and the text says what the other choices say.
IndicatorSetting MendIndicatorSetting(IndicatorSetting setting, int frequency);
IndicatorSetting MendSubChartSetting(const IndicatorSetting& setting, int frequency); // its id too

std::span<const int> GetHolderLimits(IndicatorChoice choice); // in lots
// The row of the entry's table that the setting means: its key and name. The first row, when it names none.
std::pair<CString, CString> FindIndicatorFigure(const IndicatorEntry& entry, const CString& key);
