/*
 * Lets one item be chosen from a numbered list, and a sub-chart's indicator and its parameters be
 * set. The parameter dialogs work on edited_, a mended copy of the slot's setting: the parameter
 * window shows it, DoDataExchange reads it back, and OnOK alone writes it to the slot and marks
 * the slot as shown. The dialog with the list also swaps edited_ when another indicator is
 * selected.
 */
#include "ta/dialogs/SubChartDialogs.h"

#include "core/Thread.h"
#include "resources/dialogs/Kchart.h"
#include "resources/texts/Kchart.h"

void CSubChartIndexListBox::SelectValue(int value)
{
    // Row 0 ends the search untested, so it is the fallback; an empty list gives -1, which selects
    // nothing.
    int row = GetCount() - 1;
    while (row > 0 && GetItemData(row) != value)
        --row;
    SetCurSel(row);
}

bool CSubChartIndexListBox::PreTranslateMessage(const Msg& msg)
{
    constexpr int kPause = 2000; // ms; after it a new number begins
    const auto* const typed = msg.Get(WM_CHAR);
    const CString digit = typed ? std::get<CString>(*typed) : CString();
    if (digit.size() != 1 || digit[0] < '0' || digit[0] > '9') return false;

    // The time runs from the first digit of a number, not from the last one.
    if (GetTickCount() - typingSince_ > kPause) {
        typed_.clear();
        typingSince_ = GetTickCount();
    }
    typed_ += digit;
    // Leading digits go until the number fits: in a list of 7, "1" and then "2" make 12, which is
    // cut to 2 and selects the second row. A lone 0 selects nothing.
    while (ToInt(typed_) > GetCount())
        typed_.erase(0, 1);
    if (ToInt(typed_) > 0) SetCurSel(ToInt(typed_) - 1);
    return true;
}

// --- One out of a list

CListChoiceDlg::CListChoiceDlg(CWnd* owner, CString title, std::vector<Item> items, int value)
    : CDialog(items.size() > kFewItems ? dialog::ListChoice::Id : dialog::ShortListChoice::Id, owner),
      title_(std::move(title)), items_(std::move(items)), value_(value), list_(this, dialog::ListChoice::List)
{
    On(dialog::ListChoice::List, LBN_DBLCLK, &CListChoiceDlg::OnDoubleClick);
}

bool CListChoiceDlg::OnInitDialog()
{
    SetWindowText(title_);
    for (const auto& [text, value] : items_)
        list_.AddNumbered(text, value);
    list_.SelectValue(value_);
    return true;
}

void CListChoiceDlg::OnOK()
{
    value_ = list_.GetValue();
    EndDialog(DialogResult::Ok);
}

// --- Parameters

CKChartSubParamDlg::CKChartSubParamDlg(CWnd* owner, CKChartModeData& settings, int slot)
    : CKChartSubParamDlg(dialog::SubChartParameters::Id, owner, settings, slot)
{
}

CKChartSubParamDlg::CKChartSubParamDlg(DialogId id, CWnd* owner, CKChartModeData& settings, int slot)
    : CDialog(id, owner), settings_(settings), sub_(settings.GetPeriod().subs[slot]),
      edited_(MendSubChartSetting(sub_.indicator, settings.GetFreq()))
{
}

void CKChartSubParamDlg::CreateParameters()
{
    parameters_.Create(*GetDlgItem(dialog::SubChartParameters::Parameters));
    parameters_.Show(edited_);
}

bool CKChartSubParamDlg::OnInitDialog()
{
    CreateParameters();
    SetWindowText(CIndicatorCatalog::FindGroup(edited_.id)->name);
    GetDlgItem(dialog::SubChartParameters::Name)
        ->SetWindowText(CString(CIndicatorCatalog::Find(edited_.id)->name) + " " + CString(text::SubChartParameters));
    return true;
}

void CKChartSubParamDlg::DoDataExchange(CDataExchange& dx)
{
    if (dx.IsSaving()) edited_ = parameters_.Read(dx);
}

void CKChartSubParamDlg::OnOK()
{
    // A refused value keeps the dialog open and the slot untouched.
    if (!FromControls()) return;
    sub_.indicator = edited_;
    sub_.isShown = true;
    EndDialog(DialogResult::Ok);
}

// --- Indicator and parameters

CKChartSubSetDlg::CKChartSubSetDlg(CWnd* owner, CKChartModeData& settings, int slot)
    : CKChartSubParamDlg(dialog::SubChartSetting::Id, owner, settings, slot), list_(this, dialog::SubChartSetting::List)
{
    On(dialog::SubChartSetting::List, LBN_SELCHANGE, &CKChartSubSetDlg::OnSelected);
}

bool CKChartSubSetDlg::OnInitDialog()
{
    SetWindowText(sub_.isShown ? text::ChangeSubChartTitle : text::AddSubChartTitle);
    for (const IndicatorGroup& group : CIndicatorCatalog::GetGroups()) {
        for (const IndicatorEntry& entry : group.entries)
            list_.AddNumbered(entry.name, entry.id);
    }
    // The parameter window is created after this selection; until it exists OnSelected returns
    // early, so it cannot read controls that are not there yet.
    list_.SelectValue(edited_.id);
    CreateParameters();
    return true;
}

void CKChartSubSetDlg::OnSelected(int)
{
    const int id = list_.GetValue();
    if (id == edited_.id || !parameters_.GetSafeHwnd()) return;
    // The values of the indicator being left must be read first; when one is refused, the
    // selection goes back to that indicator.
    if (!FromControls()) return list_.SelectValue(edited_.id);
    visited_[edited_.id] = edited_;
    edited_ = visited_.contains(id) ? visited_[id] : settings_.GetIndicatorSetting(settings_.GetFreq(), id);
    parameters_.Show(edited_);
}
