/*
 * Lays out and reads the controls for the parameters of one indicator. Create makes one set of
 * controls, which Show reuses for each indicator: it hides them all, then places those that the
 * catalog entry asks for and fills them from setting_. Read begins with a copy of setting_ and
 * overwrites what the controls hold, so values without a control pass through unchanged up to the
 * final mending. ShowChoices and ReadChoices are a pair and must agree on which index of the
 * setting a control stands for. Create has to come first, then Show, then Read.
 */
#include "ta/dialogs/SubChartParamPages.h"

#include "RvProxy/DataSets.h"
#include "kySymbol/IndicatorSearch.h"
#include "resources/commands/Symbols.h"
#include "resources/texts/Controls.h"
#include "resources/texts/Indicators.h"
#include "resources/texts/Kchart.h"
#include "resources/texts/Symbols.h"
#include "ui/Bitmap.h"
#include "ui/Font.h"

namespace
{
using enum IndicatorChoice;

constexpr int kFirstLabel = 1161;
constexpr int kText = 1125;
constexpr ControlId<CButton> kSearch{1104};

constexpr int kHeight = 22;
constexpr int kGap = 6;
constexpr int kLabelColumn = 90;
constexpr int kNumberWidth = 62;
constexpr int kChoiceWidth = 100;
constexpr CRect kUnplaced{0, 0, kLabelColumn, kHeight};

// The line switch that stands by itself; -1: none.
int GetOwnSwitch(IndicatorChoice choice)
{
    // The number is an index into checks_ and into the setting's lines alike.
    return choice == RSVLine || choice == JFormAndRSV ? 3 : choice == PercentB ? 2 : choice == Warrants ? 0 : -1;
}

std::optional<Indicator> SearchFigure(CWnd* owner, int table, const CString& key)
{
    switch (table) {
    case infoset::FinancialIndicators: return SearchFinIndicator(owner, key);
    case infoset::OptionIndicators: return SearchOptionIndicator(owner, key);
    case infoset::MaterialIndicators:
        return SearchCommIndicator(owner, {table, key, text::MaterialSearchTitle, text::MaterialSearchList});
    default: return SearchCommIndicator(owner, {table, key});
    }
}
} // namespace

CSubChartParamPages::CSubChartParamPages() { On(kSearch, &CSubChartParamPages::Search); }
CSubChartParamPages::~CSubChartParamPages() = default;

// In the order of the Tab key.
bool CSubChartParamPages::Create(CWnd& placeholder)
{
    const CRect room = placeholder.GetClientRect();
    isRow_ = room.Height() < 2 * kHeight;
    if (!CWnd::Create({.parent = &placeholder, .rect = room, .style = WS_CHILD | WS_VISIBLE})) return false;
    for (int i = 0; i < std::ssize(numbers_); ++i) {
        labels_[i].Create(
            *this, {.kind = ControlKind::Label, .id = kFirstLabel + i, .rect = kUnplaced, .style = {.middle = true}});
        checks_[i].Create(*this, {.kind = ControlKind::CheckBox, .id = kFirstCheck + i, .rect = kUnplaced});
        numbers_[i].Create(*this, {.kind = ControlKind::Number, .id = kFirstNumber + i});
    }
    choice_.Create(*this, {.kind = ControlKind::DropDownList, .id = kChoice.value});
    text_.Create(*this, {.kind = ControlKind::Symbol, .id = kText});
    const CString tip = text::SearchSymbol;
    search_.Create(*this, {.kind = ControlKind::Button, .id = kSearch.value, .text = tip, .style = {.icon = true}});
    search_.SetBitmap(CBitmap(cmd::SearchSymbol));
    return true;
}

void CSubChartParamPages::Place(CWnd& control, int width, bool beginsLine)
{
    // next_ is the upper left corner of the next control. After a label of 90 and a number of 62
    // it is at x = 158: in a column a new line then begins at 0, 28, in a row at 164, 0. At the
    // left edge a new line changes nothing, so the first control stays at the top.
    if (beginsLine && next_.x > 0) next_ = isRow_ ? CPoint{next_.x + kGap, 0} : CPoint{0, next_.y + kHeight + kGap};
    control.MoveWindow({next_.x, next_.y, next_.x + width, next_.y + kHeight});
    control.ShowWindow(true);
    next_.x += width + kGap / 2;
}

void CSubChartParamPages::PlaceLabel(int index, const CString& text, bool beginsLine)
{
    // With several parameters in a column the labels get at least 90 pixels, so that the numbers
    // behind them line up.
    const bool isColumn = !isRow_ && CIndicatorCatalog::Find(setting_.id)->params.size() > 1;
    labels_[index].SetWindowText(text);
    Place(labels_[index], std::max(GetTextExtent(GetFont(), text).cx + 2, isColumn ? kLabelColumn : 0), beginsLine);
}

void CSubChartParamPages::PlaceCheck(int line, const CString& text)
{
    checks_[line].SetWindowText(text);
    checks_[line].SetCheck(setting_.lines[line]);
    Place(checks_[line], std::max(checks_[line].GetBestSize().cx, isRow_ ? 0 : kLabelColumn), true);
}

void CSubChartParamPages::PlaceChoice(const std::vector<CString>& items, int selected)
{
    choice_.ResetContent();
    for (const CString& item : items)
        choice_.AddString(item);
    choice_.SetCurSel(selected);
    Place(choice_, kChoiceWidth, GetHolderLimits(CIndicatorCatalog::Find(setting_.id)->choice).empty());
}

void CSubChartParamPages::Show(const IndicatorSetting& setting)
{
    // Has to come first: the placing methods look up the entry by setting_.id.
    setting_ = setting;
    next_ = {};
    for (CWnd* const control : GetChildren())
        control->ShowWindow(false);

    const IndicatorEntry& entry = *CIndicatorCatalog::Find(setting.id);
    for (int i = 0; i < std::ssize(entry.params); ++i) {
        const IndicatorParam& param = entry.params[i];
        // A parameter without a label gets no number here; ShowChoices may show it as a list
        // instead.
        if (param.label.value == 0) continue;
        if (entry.choice == EachLine) PlaceCheck(i, param.label);
        else PlaceLabel(i, param.label);
        // The control may still have the range of the indicator shown before, so the new range
        // goes in ahead of the value.
        numbers_[i].SetRange({param.least, param.most}, param.decimals);
        numbers_[i].SetValue(setting.params[i]);
        Place(numbers_[i], kNumberWidth, false);
    }
    ShowChoices(entry);
    // Each placed control moves next_ on, so at the origin nothing has been placed.
    if (next_ == CPoint{}) PlaceLabel(0, text::NoParameters);
}

void CSubChartParamPages::ShowChoices(const IndicatorEntry& entry)
{
    if (const int line = GetOwnSwitch(entry.choice); line >= 0)
        PlaceCheck(line,
                   entry.choice == PercentB   ? text::ParamShowPercentB
                   : entry.choice == Warrants ? text::ParamWithWarrants
                                              : text::ParamShowRSV);
    // The form is stored from 1 and the list counts from 0: a stored 2 selects "J=3D-2K", and
    // ReadChoices adds the 1 again.
    if (entry.choice == JFormAndRSV) PlaceChoice({"J=3K-2D", "J=3D-2K"}, setting_.params[3] - 1);
    if (entry.choice == Market) PlaceChoice({text::ParamWholeMarket, text::ParamNoWarrants}, setting_.params[0]);

    if (const std::span<const int> limits = GetHolderLimits(entry.choice); !limits.empty()) {
        std::vector<CString> lots;
        for (const int limit : limits)
            lots.push_back(Format("%d", limit));
        PlaceLabel(0, text::ParamHolding);
        // The setting holds the row of the list, not the number of lots.
        PlaceChoice(lots, setting_.params[0]);
        PlaceLabel(1, entry.choice == LargeHolders ? text::ParamLotsAndMore : text::ParamLotsAndFewer, false);
    }
    if (entry.choice == IndicatorChoice::Symbol || entry.choice == Figure) {
        text_.SetReadOnly(entry.choice == Figure);
        if (entry.choice == Figure) text_.SetWindowText(FindIndicatorFigure(entry, setting_.text).second);
        else symbol_.Show(setting_.text);
        PlaceLabel(0, text::ParamSymbol);
        // Leaves 34 pixels for the button of 28 and the gap of 3 before it: with the right edge at
        // 240 and next_.x at 45 the field gets 161.
        Place(text_, std::min(GetClientRect().right - next_.x - kHeight - 2 * kGap, 2 * kChoiceWidth), false);
        Place(search_, kHeight + kGap, false);
    }
}

void CSubChartParamPages::Search()
{
    const IndicatorEntry& entry = *CIndicatorCatalog::Find(setting_.id);
    if (entry.choice != Figure) return symbol_.Search();
    const std::optional<Indicator> figure = SearchFigure(GetTopLevel(), entry.table, setting_.text);
    if (!figure) return;
    // The field shows only the name, so the key is kept here at once and Read returns it with the
    // copy.
    setting_.text = figure->key;
    text_.SetWindowText(figure->name);
}

// Does not return, which is why the callers use their optional values right after it without
// another test.
void CSubChartParamPages::Refuse(CDataExchange& dx, CWnd& control, const CString& message)
{
    control.SetFocus();
    dx.Refuse(-1, message); // the dialog does not know the controls in here
}

IndicatorSetting CSubChartParamPages::Read(CDataExchange& dx)
{
    const IndicatorEntry& entry = *CIndicatorCatalog::Find(setting_.id);
    IndicatorSetting setting = setting_;
    for (int i = 0; i < std::ssize(entry.params); ++i) {
        const IndicatorParam& param = entry.params[i];
        if (param.label.value == 0) continue;
        const bool isLongAverage = i == 1 && (entry.id == indicator::MACD || entry.id == indicator::MAOsc);
        // The second average may not be shorter than the first one in the new setting: after 12, a
        // second value of 11 is refused and 12 passes.
        const int least = isLongAverage ? setting.params[0] : param.least;
        const std::optional<int> value = numbers_[i].GetValue();
        // Values are whole numbers scaled by the decimals: 250 with 2 decimals is written as 2.50.
        const auto write = [&](int number) {
            return Format(Format("%%.%df", param.decimals), number / std::pow(10.0, param.decimals));
        };
        if (!value || *value < least)
            Refuse(dx, numbers_[i], Format(text::DecimalOutOfRange, write(least), write(param.most)));
        setting.params[i] = *value;
        if (entry.choice == EachLine) setting.lines[i] = checks_[i].GetCheck();
    }
    ReadChoices(dx, entry, setting);
    return MendIndicatorSetting(setting, 0);
}

void CSubChartParamPages::ReadChoices(CDataExchange& dx, const IndicatorEntry& entry, IndicatorSetting& setting)
{
    if (const int line = GetOwnSwitch(entry.choice); line >= 0) setting.lines[line] = checks_[line].GetCheck();
    if (entry.choice == JFormAndRSV) setting.params[3] = choice_.GetCurSel() + 1;
    if (entry.choice == Market || !GetHolderLimits(entry.choice).empty()) setting.params[0] = choice_.GetCurSel();
    if (entry.choice != IndicatorChoice::Symbol) return;
    const std::optional<CString> symbol = symbol_.Read();
    if (!symbol) Refuse(dx, text_, text::ChartSymbolNeeded);
    setting.text = *symbol;
}
