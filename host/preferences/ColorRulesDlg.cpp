/*
 * Lets the user choose a color for each name under each scheme, and keeps the choices in values_,
 * a flat table with one run of schemes for each name. The chosen scheme and the selected name pick
 * one cell through GetValue; the color box and the palette both write it by way of TakeColor.
 * ShowColor goes the other way and sets the box from the cell. The name list draws itself from the
 * same table, so it is invalidated after a change.
 */
#include "preferences/ColorRulesDlg.h"

#include "draw/ColorSet.h"
#include "kyUI/ColorPopup.h"
#include "resources/commands/Frame.h"
#include "resources/dialogs/Settings.h"
#include "resources/texts/Settings.h"
#include "ui/DC.h"

#include <algorithm>

namespace
{
using Item = dialog::ColorRules;

struct NamedColor {
    TextId name;
    COLORREF color;
};
constexpr NamedColor kColors[] = {
    {text::White, RGB(255, 255, 255)},
    {text::Grey, RGB(160, 160, 160)},
    {text::Black, RGB(0, 0, 0)},
    {text::Red, RGB(255, 48, 48)},
    {text::Orange, RGB(255, 160, 0)},
    {text::Yellow, RGB(255, 244, 95)},
    {text::Green, RGB(0, 224, 0)},
    {text::DarkGreen, RGB(0, 128, 0)},
    {text::Cyan, RGB(0, 224, 255)},
    {text::Blue, RGB(80, 150, 255)},
    {text::DarkBlue, RGB(0, 0, 192)},
    {text::Purple, RGB(192, 96, 255)},
    {text::Pink, RGB(255, 150, 200)},
    {text::Brown, RGB(150, 90, 30)},
};
} // namespace

CColorRulesDlg::CColorRulesDlg(CWnd* owner, Subject subject, std::vector<unsigned> values, int scheme)
    : CDialog(Item::Id, owner), subject_(std::move(subject)), values_(std::move(values)), scheme_(scheme),
      schemes_(this, Item::Scheme), names_(*this), colors_(this, Item::Color)
{
    using Me = CColorRulesDlg;
    On(Item::Scheme, CBN_SELCHANGE, &Me::OnSchemeChosen);
    On(Item::Names, LBN_SELCHANGE, &Me::OnNameChosen);
    On(Item::Color, CBN_SELCHANGE, &Me::OnColorChosen);
    On(Item::Reset, &Me::Reset);
    On(Item::Palette, &Me::ShowPalette);
    On(CPN_SELENDOK, &Me::TakeColor);
    // A table of another size can't be matched to the names, so the defaults replace all of it. No
    // window exists yet, and SetDefaults touches only values_.
    if (values_.size() != subject_.names.size() * kSchemeCount) SetDefaults();
}

CColorRulesDlg::~CColorRulesDlg() = default;

bool CColorRulesDlg::OnInitDialog()
{
    SetWindowText(subject_.title);
    for (int scheme = 0; scheme < kSchemeCount; ++scheme)
        schemes_.AddString(LoadString(cmd::ColorSchemes.first + scheme));
    schemes_.SetCurSel(scheme_);
    // A row carries its place as item data, since empty names get no row: with "A", "", "B" row 1
    // has the place 2.
    for (int place = 0; place < std::ssize(subject_.names); ++place)
        if (!subject_.names[place].empty()) names_.AddString(subject_.names[place], place);
    names_.SetCurSel(0);
    ShowColor();
    return true;
}

// The row must exist. Place 2 under scheme 3 of the six is the value 2 * 6 + 3 = 15.
unsigned& CColorRulesDlg::GetValue(int row) { return values_[names_.GetItemData(row) * kSchemeCount + scheme_]; }

std::vector<CColorRulesDlg::Rule> CColorRulesDlg::GetChoices() const
{
    // The default depends on the scheme, so ShowColor fills the box anew when the scheme changes.
    // It stands first, so GetValueName finds it before a fixed color of the same value.
    std::vector<Rule> choices{{text::DefaultChoice, subject_.defaults[scheme_]}};
    choices.insert(choices.end(), subject_.rules.begin(), subject_.rules.end());
    for (const NamedColor& each : kColors)
        choices.push_back({each.name, each.color.value});
    return choices;
}

CString CColorRulesDlg::GetValueName(unsigned value) const
{
    const std::vector<Rule> choices = GetChoices();
    const auto found = std::ranges::find(choices, value, &Rule::value);
    return found != choices.end() ? found->name : text::OtherColor;
}

COLORREF CColorRulesDlg::GetShownColor(unsigned value) const
{
    // Values that stand for a rule have no color of their own, so a color of the scheme serves as
    // the sample: Rise for one price rule, Fall for the other.
    switch (value) {
    case kColorByField: return GetSchemeColor(color::Text, scheme_);
    case kColorByPrice: return GetSchemeColor(color::Rise, scheme_);
    case kColorByPriceExchanged: return GetSchemeColor(color::Fall, scheme_);
    default: return {value};
    }
}

void CColorRulesDlg::SetDefaults()
{
    values_.clear();
    // Needs one default for each scheme; a shorter or longer list would shift the values of all
    // names after the first.
    for (std::size_t place = 0; place < subject_.names.size(); ++place)
        values_.insert(values_.end(), subject_.defaults.begin(), subject_.defaults.end());
}

void CColorRulesDlg::Reset()
{
    SetDefaults();
    ShowColor();
}

void CColorRulesDlg::OnSchemeChosen()
{
    scheme_ = schemes_.GetCurSel();
    ShowColor();
}

void CColorRulesDlg::OnColorChosen()
{
    if (colors_.GetCurSel() >= 0) TakeColor({static_cast<unsigned>(colors_.GetItemData(colors_.GetCurSel()))});
}

void CColorRulesDlg::ShowPalette()
{
    if (names_.GetCurSel() < 0) return;
    ColorOffer offer{.palette = LoadSelectSymbolColors(scheme_), .current = {GetValue(names_.GetCurSel())}};
    CMyXTColorPopup::Show(GetDlgItem(Item::Palette)->GetWindowRect(), *this, std::move(offer));
}

void CColorRulesDlg::TakeColor(COLORREF color)
{
    if (names_.GetCurSel() < 0) return;
    GetValue(names_.GetCurSel()) = color.value;
    // A color from the palette may be missing in the box. It is stored all the same, and the list
    // names it OtherColor.
    colors_.SetCurSel(colors_.FindItemData(color.value));
    names_.Invalidate();
}

void CColorRulesDlg::ShowColor()
{
    colors_.ResetContent();
    for (const Rule& each : GetChoices())
        colors_.AddString(each.name, each.value);
    const int row = names_.GetCurSel();
    colors_.SetCurSel(row >= 0 ? colors_.FindItemData(GetValue(row)) : -1);
    names_.Invalidate();
}

CColorRulesDlg::CNameList::CNameList(CColorRulesDlg& dialog) : CListBox(&dialog, Item::Names), dialog_(dialog) {}

void CColorRulesDlg::CNameList::DrawItem(CDC& dc, const DrawnItem& item)
{
    constexpr int kIndent = 6;
    constexpr unsigned kLine = DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX;
    // GetValue can't take a negative row.
    if (item.index < 0) return;
    const unsigned value = dialog_.GetValue(item.index);
    dc.FillSolidRect(item.rect, GetSchemeColor(color::Ground, dialog_.scheme_));
    // The ground stays that of the scheme, so the colors can be judged on it; a selected row gets
    // a frame instead of another ground.
    if (item.isSelected) dc.FrameRect(item.rect, CBrush{GetSchemeColor(color::Text, dialog_.scheme_)});
    dc.SetBkMode(TRANSPARENT);
    const CRect room = item.rect.Inflate(-kIndent, 0);
    dc.SetTextColor(dialog_.GetShownColor(value));
    dc.DrawText(GetText(item.index), room, kLine);
    dc.SetTextColor(GetSchemeColor(color::Text, dialog_.scheme_)); // also where the name has the color of the ground
    dc.DrawText(dialog_.GetValueName(value), room, kLine | DT_RIGHT);
}
