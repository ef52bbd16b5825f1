/*
 * Two dialogs work on one cloud handler: the first switches the synchronising of symbol lists and
 * alerts on or off, the second lists the replaced copies and puts one of them back. Both hold the
 * handler by reference, so it has to outlive them, and leave the reading, writing and sending to
 * it. An answer from the cloud comes in later than the click that asked for it, so the first
 * dialog shows the handler's state again and again by a timer.
 */
#include "settings/cloud/CloudDialogs.h"

#include "resources/texts/Services.h"
#include "resources/texts/Settings.h"
#include "ui/MessageBox.h"

CCloudSettingsDlg::CCloudSettingsDlg(CWnd* owner, CCloudSyncHandler& cloud) : CDialog(Item::Id, owner), cloud_(cloud)
{
    On(Item::SyncNow, &CCloudSettingsDlg::Apply);
}

bool CCloudSettingsDlg::OnInitDialog()
{
    constexpr int kPeriod = 500;
    GetDlgItem(Item::Lists)->SetCheck(cloud_.IsSynchronised(kyCloudFileType::SymbolList));
    GetDlgItem(Item::Alerts)->SetCheck(cloud_.IsSynchronised(kyCloudFileType::AlertList));
    ShowState();
    look_.Start(kPeriod);
    return true;
}

void CCloudSettingsDlg::Apply()
{
    cloud_.SetSynchronised(kyCloudFileType::SymbolList, GetDlgItem(Item::Lists)->GetCheck());
    cloud_.SetSynchronised(kyCloudFileType::AlertList, GetDlgItem(Item::Alerts)->GetCheck());
    // SetSynchronised starts a sync only where a box has changed. This loop lets the button and OK
    // sync the unchanged ones too; a type that is switched off returns at once in SyncFile.
    for (const kyCloudFileType type : {kyCloudFileType::SymbolList, kyCloudFileType::AlertList})
        cloud_.SyncFile(type);
}

void CCloudSettingsDlg::OnOK()
{
    Apply();
    CDialog::OnOK();
}

CCloudHistoryDlg::CCloudHistoryDlg(CWnd* owner, CCloudSyncHandler& cloud)
    : CXTResizeDialog(Item::Id, owner), cloud_(cloud)
{
    // Restore takes the chosen row as an index without a check of its own, so this condition is
    // what keeps a negative one out.
    On(Item::Restore, &CCloudHistoryDlg::Restore).When([this] { return list_.GetCurSel() >= 0; });
}

bool CCloudHistoryDlg::OnInitDialog()
{
    SetResize(kWhole, {Item::Copies.value});
    SetResize(kBottomLeft, {Item::Restore.value});
    SetResize(kBottomRight, {Item::Ok.value});
    list_.InsertColumn(0, text::CloudTime, 150);
    list_.InsertColumn(1, text::CloudFile, 180);
    Fill();
    list_.SetCurSel(0);
    return true;
}

void CCloudHistoryDlg::Fill()
{
    copies_ = CCloudSyncHandler::ListHistory();
    list_.DeleteAllItems();
    for (int row = 0; const CCloudSyncHandler::Copy& copy : copies_) {
        list_.InsertItem(row, copy.time.Format("%Y/%m/%d %H:%M:%S"));
        list_.SetItemText(row++, 1, GetCloudFileText(copy.type));
    }
}

// None is chosen afterwards: a second click would take it back.
void CCloudHistoryDlg::Restore()
{
    // Fill gives each row the number of its element, so the row is the index.
    const CCloudSyncHandler::Copy copy = copies_[list_.GetCurSel()];
    if (!cloud_.Restore(copy))
        ShowMessage(this, Format(text::NotSaved, GetCloudFileText(copy.type)), MB_ICONEXCLAMATION);
    Fill();
}
