/*
 * Edits a color for each name under each scheme in a grid, with the names in column 0 and the
 * schemes after it. The caller gives palettes and entries before the dialog opens; OnInitDialog
 * then builds the grid and asks the derived class, through ShowEntries, which entries to show.
 * rows_ maps a grid row to its entry, and TakeColor uses it to write a chosen color back to
 * entries_. GetEntries hands over the result, including entries that have no row at the moment.
 */
#include "preferences/NameColorsDlg.h"

#include "kyTitle/Title.h"
#include "resources/commands/Frame.h"
#include "resources/dialogs/Settings.h"
#include "resources/texts/Settings.h"
#include "ui/DC.h"

#include <algorithm>

namespace
{
using Item = dialog::SymbolColors; // the other dialog gives these the same ids
constexpr ControlId<CFlagListCtrl> kList{Item::Names.value};
constexpr COLORREF kRules[] = {kWhiteOrBlack, kRedOrGreen, kGreenOrRed}; // written as -1, -2 and -3
} // namespace

CNameColorsDlg::CNameColorsDlg(DialogId id, CWnd* owner, TextId nameTitle) : CDialog(id, owner), nameTitle_(nameTitle)
{
    On(Item::Restore, &CNameColorsDlg::RestoreDefaults);
    On(kList, FLN_COLORCHOSEN, &CNameColorsDlg::TakeColor);
}

bool CNameColorsDlg::SetEntries(std::vector<NameColors> entries)
{
    if (entries.empty()) return false;
    entries_ = std::move(entries);
    return true;
}

bool CNameColorsDlg::SetPalette(int scheme, std::vector<COLORREF> palette, COLORREF standard)
{
    if (scheme < 0 || scheme >= kSchemeCount || palette.empty()) return false;
    offers_[scheme] = {.palette = std::move(palette), .standard = standard};
    return true;
}

bool CNameColorsDlg::OnInitDialog()
{
    CWnd& place = *GetDlgItem(Item::Names);
    // Has to be read before the control is destroyed, and is in screen coordinates. With the
    // client area at (300, 200), ScreenToClient({}) is (-300, -200), which moves a left edge of
    // 310 to 10. The list then takes over the id as well.
    const CRect there = place.GetWindowRect().Offset(ScreenToClient({}));
    place.DestroyWindow();
    if (!list_.Create(*this, kList.value, there)) return true;
    list_.InsertColumn(nameTitle_, 0);
    for (int scheme = 0; scheme < kSchemeCount; ++scheme) {
        list_.InsertColumn(LoadString(cmd::ColorSchemes.first + scheme), 0, DT_CENTER);
        list_.SetColumnFlag(1 + scheme);
    }
    for (const CXTPReportColumns::Ptr& column : list_.GetColumns().GetAll())
        column->isSizable = false;
    ShowEntries();
    list_.SetFocus(); // an Enter on the first button would put all colours back
    return false;
}

void CNameColorsDlg::ShowRows(std::vector<int> entries)
{
    // Row n of the list and rows_[n] must mean the same entry, so both are replaced together.
    rows_ = std::move(entries);
    list_.DeleteAllItems();
    for (const int entry : rows_) {
        const int row = list_.InsertItem(entries_[entry].name);
        for (int scheme = 0; scheme < kSchemeCount; ++scheme)
            list_.SetItemNumber(row, 1 + scheme, entries_[entry].colors[scheme]);
    }
}

// The schemes share what the names leave; the names take what the schemes don't need.
void CNameColorsDlg::FitColumns(int nameWidth)
{
    constexpr int kWidest = 150;
    const int room = list_.GetReportRect().Width();
    // With a room of 1000 and names of 200, a scheme gets (1000 - 200) / 6 = 133 and the names
    // 1000 - 6 * 133 = 202. They also take what the division drops, so the columns fill the room.
    const int width = std::min(kWidest, (room - nameWidth) / kSchemeCount);
    for (const CXTPReportColumns::Ptr& column : list_.GetColumns().GetAll())
        column->width = column->itemIndex == 0 ? room - kSchemeCount * width : width;
    list_.Populate();
}

void CNameColorsDlg::TakeColor()
{
    const std::optional<CFlagListCtrl::CellIndex> cell = list_.GetEditCell();
    if (!cell) return;
    // Column 0 holds the name, so column 2 is scheme 1. A cell without a number becomes
    // kWhiteOrBlack.
    entries_[rows_[cell->row]].colors[cell->column - 1] =
        list_.GetItemNumber(cell->row, cell->column).value_or(kWhiteOrBlack);
}

void CNameColorsDlg::RestoreDefaults()
{
    // Covers all entries, also those that have no row now.
    for (NameColors& entry : entries_) {
        for (int scheme = 0; scheme < kSchemeCount; ++scheme)
            entry.colors[scheme] = offers_[scheme].standard.value_or(kWhiteOrBlack);
    }
    // rows_ is moved out and passed back in, because ShowRows assigns to it.
    ShowRows(std::exchange(rows_, {}));
}

std::optional<ColorOffer> CNameColorsDlg::CColorList::GetPopupColors(int row, int column) const
{
    if (column < 1 || column > kSchemeCount || row < 0 || row >= std::ssize(dialog_.rows_)) return {};
    return dialog_.offers_[column - 1];
}

CString CNameColorsDlg::CColorList::FormatValue(COLORREF color) const
{
    const auto rule = std::ranges::find(kRules, color);
    return rule == std::end(kRules) ? CFlagListCtrl::FormatValue(color) : Format("-%d", 1 + (rule - kRules));
}

COLORREF CNameColorsDlg::CColorList::ParseValue(const CString& text) const
{
    // Formats each rule and compares the texts, so it undoes FormatValue: "-2" gives kRedOrGreen.
    const auto rule = std::ranges::find(kRules, text, [this](COLORREF color) { return FormatValue(color); });
    return rule == std::end(kRules) ? CFlagListCtrl::ParseValue(text) : *rule;
}

CSymbolColorsDlg::CSymbolColorsDlg(CWnd* owner) : CNameColorsDlg(Item::Id, owner, text::GroupOfSymbols) {}

void CSymbolColorsDlg::ShowEntries()
{
    std::vector<int> all(GetEntries().size());
    std::iota(all.begin(), all.end(), 0);
    ShowRows(std::move(all));
    int width = 0;
    for (const NameColors& entry : GetEntries())
        width = std::max(width, GetList().GetPaintManager().MeasureCaption({.text = entry.name}));
    FitColumns(width);
}

CFieldColorsDlg::CFieldColorsDlg(CWnd* owner, const CKYTitleMgr& titles)
    : CNameColorsDlg(dialog::FieldColors::Id, owner, text::NameOfField), titles_(titles)
{
    On(dialog::FieldColors::Group, CBN_SELCHANGE, &CFieldColorsDlg::OnGroupChosen);
}

bool CFieldColorsDlg::OnInitDialog()
{
    std::vector<CString> names;
    std::vector<int> groups;
    titles_.GetFieldGroupNames(names, groups);
    CComboBox& box = *GetDlgItem(dialog::FieldColors::Group);
    for (std::size_t place = 0; place < names.size(); ++place)
        box.AddString(names[place], groups[place]);
    // The base class calls ShowEntries, which reads the chosen group, so the box must be filled
    // and set before that.
    box.SetCurSel(0);
    return CNameColorsDlg::OnInitDialog();
}

void CFieldColorsDlg::ShowEntries()
{
    const CComboBox& box = *GetDlgItem(dialog::FieldColors::Group);
    std::vector<int> fields, rows;
    if (box.GetCurSel() >= 0) titles_.GetFieldGroupContent(static_cast<int>(box.GetItemData(box.GetCurSel())), fields);
    for (const int field : fields) {
        const auto entry = std::ranges::find(GetEntries(), field, &NameColors::key);
        // A field without an entry gets no row; the others keep the order of the group.
        if (entry != GetEntries().end()) rows.push_back(static_cast<int>(entry - GetEntries().begin()));
    }
    ShowRows(std::move(rows));
    // Measures a fixed sample instead of the names at hand, so the columns keep their widths from
    // group to group.
    FitColumns(GetList().GetPaintManager().MeasureCaption({.text = "國國國國國國%"}));
}
