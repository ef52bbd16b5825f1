/*
 * Runs the settings dialog on a copy of the settings that the sheet owns and its pages refer to.
 * Choosing a tab reads the page that is left into the copy and fills the next one from it. OnOK
 * reads each page again and closes the dialog only if none refuses. After that the caller finds
 * the result in GetSettings.
 */
#include "trade/quick/SettingsSheet.h"

#include "program/FrameMgr.h"
#include "resources/dialogs/QuickTrade.h"
#include "trade/quick/SettingsPages4.h"
#include "ui/MessageBox.h"

using Item = dialog::QuickTradeSheet;

bool CQTSettingPage::OnInitDialog()
{
    // The controls come first, because EnableRows looks at their checks.
    ToControls();
    EnableRows();
    return false;
}

void CQTSettingPage::OnCommand(CommandId id)
{
    // A handler may open a message box, and the page may be gone when that closes. The pointer
    // tells whether the object is still there, GetSafeHwnd whether its window is.
    const WndPtr<CQTSettingPage> self(this);
    CDialog::OnCommand(id);
    if (self && GetSafeHwnd()) EnableRows();
}

void CQTSettingPage::RestoreDefaults()
{
    SetDefaultSetting();
    ToControls();
}

bool CQTSettingPage::AskFor(ControlId<CButton> box, TextId question)
{
    CButton& button = *GetDlgItem(box);
    // Emptying a box needs no consent, so there is no question and the answer is false.
    if (!button.GetCheck()) return false;
    const WndPtr<CQTSettingPage> self(this);
    const bool agrees = ShowMessage(this, question, MB_YESNO | MB_ICONEXCLAMATION) == DialogResult::Yes;
    if (self && GetSafeHwnd()) button.SetCheck(agrees);
    return agrees;
}

// --- The sheet

CQTSettingSheet::CQTSettingSheet(std::unique_ptr<CQTModeData> settings)
    : CDialog(Item::Id), settings_(std::move(settings)), tabs_(this, Item::Pages)
{
    settings_->spreadOrder = settings_->GetSpreadOrder();
    On(Item::Pages, TCN_SELCHANGE, &CQTSettingSheet::OnTabChosen);
}

bool CQTSettingSheet::Edit(CWnd& owner)
{
    SetOwner(&owner);
    return DoModal() == DialogResult::Ok;
}

bool CQTSettingSheet::OnInitDialog()
{
    // Tabs are inserted in the order of pages_, so a tab's number is also the index of its page.
    for (const auto& page : pages_) {
        page->SetOwner(this);
        page->CreateModeless();
        tabs_.InsertItem(page->GetTitle(), page.get());
    }
    return true;
}

// What is wrong must be mended before he goes on; what one page decides shows on the others.
void CQTSettingSheet::OnTabChosen(int tab)
{
    if (tab < 0 || tab == shown_) return;
    // The tab control has moved already. If the page refuses, the old tab is selected again and
    // shown_ stays.
    if (!pages_[shown_]->FromControls()) return tabs_.SetCurSel(shown_);
    shown_ = tab;
    pages_[tab]->ToControls();
    pages_[tab]->EnableRows();
}

void CQTSettingSheet::OnOK()
{
    // Pages that he has not opened are read as well; they were filled when they were created, and
    // a stored volume of 0 is refused there too. The first page that refuses comes to the front.
    for (int page = 0; page < std::ssize(pages_); ++page) {
        if (pages_[page]->FromControls()) continue;
        tabs_.SetCurSel(shown_ = page);
        return;
    }
    // Who gives the keys up one day finds one order for each click, and not several that he has long forgotten.
    settings_->spreadOrder = settings_->GetSpreadOrder();
    EndDialog(DialogResult::Ok);
}

// The settings must really be a CQTModeData5, for static_cast does not check it. The order of the
// AddPage calls is the order of the tabs.
CQTSettingDlg5::CQTSettingDlg5(const CQTModeData& settings)
    : CQTSettingSheet(std::make_unique<CQTModeData5>(static_cast<const CQTModeData5&>(settings)))
{
    AddPage<CQTModePP5_1>();
    AddPage<CQTOrderPP5>();
    AddPage<CQTColorPP5>();
    AddPage<CQTKeyPP5>();
    AddPage<CQTMitPP5>();
}

// Here the settings must be a CQTModeData4.
CQTSettingDlg4::CQTSettingDlg4(const CQTModeData& settings)
    : CQTSettingSheet(std::make_unique<CQTModeData4>(static_cast<const CQTModeData4&>(settings)))
{
    AddPage<CQTModePP4_1>();
    AddPage<CQTModePP4_2>();
    AddPage<CQTModePP4_3>();
}
