/*
 * Fills the controls from the dialog's copy of the settings and, on OK, writes them back into that
 * copy. The caller reads it afterwards.
 */
#include "news/bar/NewsBarSettingDlg.h"

CNewsBarSettingDlg::CNewsBarSettingDlg(CWnd* owner, const CNewsBarModeData& settings) : CDialog(Item::Id, owner)
{
    settings_.CopyFrom(settings);
}

CNewsBarSettingDlg::~CNewsBarSettingDlg() = default;

bool CNewsBarSettingDlg::OnInitDialog()
{
    using Settings = CNewsBarModeData;
    for (int rows = Settings::kLeastRows; rows <= Settings::kMostRows; ++rows)
        rows_.AddString(std::to_string(rows));
    // The index counts from the least number: 5 rows stand at index 2, and OnOK adds the 3 again.
    rows_.SetCurSel(settings_.rows - Settings::kLeastRows);
    fontSize_.Fill();
    fontSize_.SelectSize(settings_.fontSize);
    fontFace_.Fill();
    fontFace_.SelectFace(settings_.textFont);
    return sources_.Show(*GetDlgItem(Item::Sources), settings_);
}

void CNewsBarSettingDlg::OnOK()
{
    // If the sources refuse, the dialog stays open and the other choices are not taken over yet.
    if (!sources_.ApplyChanges()) return;
    settings_.rows = rows_.GetCurSel() + CNewsBarModeData::kLeastRows;
    settings_.fontSize = fontSize_.GetSelectedSize();
    settings_.textFont = fontFace_.GetFace();
    CDialog::OnOK();
}
