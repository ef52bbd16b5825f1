/*
 * Runs a tabbed dialog over a working copy of the trade settings. A page's window is made when its
 * tab is first shown; from then on ToControls and FromControls move values between its controls
 * and setting_, with the Exchange helpers here doing the single fields. The shown page must pass
 * FromControls before he may leave it or press OK. Edit then saves the copy together with before_,
 * the state at opening.
 */
#include "trade/settings/TradeSettingSheet.h"

#include "kyTrade/OrderFields.h"
#include "program/FrameMgr.h"
#include "resources/dialogs/OrderEntry.h"
#include "resources/texts/Deal.h"
#include "resources/texts/Panes.h"
#include "resources/texts/Services.h"
#include "ui/MessageBox.h"

namespace
{
using Item = dialog::TradeSettings;
}

void CTradeSettingTabBase::ExchangeFlag(CDataExchange& dx, ControlId<CButton> box, unsigned& flags, unsigned flag)
{
    bool isSet = flags & flag;
    dx(box, isSet);
    // Flags are written only when he changed the box. With flag 6 and flags 2 the box is ticked,
    // and saving it untouched leaves 2 instead of making it 6.
    if (dx.IsSaving() && isSet != ((flags & flag) != 0)) flags = isSet ? flags | flag : flags & ~flag;
}

void CTradeSettingTabBase::ExchangeCount(CDataExchange& dx, ControlId<CEdit> edit, int& count, const Count& rule)
{
    CString typed = count > 0 ? std::to_string(count) : CString();
    dx(edit, typed);
    if (!dx.IsSaving()) return;
    int read = 0;
    const OrderCheck check = ReadVolume(typed, 1, read);
    // TooLarge is tested first: it is also not Valid, so the next line would otherwise refuse it
    // as too small.
    if (check == OrderCheck::TooLarge || read > rule.most) dx.Refuse(edit.value, rule.tooLarge);
    if (check != OrderCheck::Valid || read < 1) dx.Refuse(edit.value, rule.tooSmall);
    count = read;
}

void CTradeSettingTabBase::EnableWith(ControlId<CButton> box, std::initializer_list<int> controls)
{
    for (const int id : controls)
        CWnd::GetDlgItem(id)->EnableWindow(GetDlgItem(box)->GetCheck());
}

void CTradeSettingTabBase::OnCommand(CommandId id)
{
    EnableRows();
    CDialog::OnCommand(id);
}

// --- The sheet

CTradeSettingSheet::CTradeSettingSheet(CWnd& owner, TextId title)
    : CTraderDialog(Item::Id, &owner), setting_(DealMgr()->RefreshTradeSetting()), before_(setting_), frame_(owner),
      title_(title), tabs_(this, Item::Tabs)
{
    On(Item::Tabs, TCN_SELCHANGE, &CTradeSettingSheet::OnTabChosen);
    On(Item::Restore, &CTradeSettingSheet::OnRestoreDefaults);
}

CTradeSettingSheet::~CTradeSettingSheet() = default;

void CTradeSettingSheet::Edit()
{
    const WndPtr<CWnd> owner(&frame_);
    // Any result but Ok leaves the stored settings as they were.
    if (GetFrameMgr()->ShowWaitingDialog() || GetFrameMgr()->DoModalDialog(*this) != DialogResult::Ok) return;
    if (!DealMgr()->SaveTradeSetting(setting_, before_))
        ShowMessage(owner.get(), Format(text::SavedLater, CString(text::TradeSettingsFile)), MB_ICONEXCLAMATION);
}

bool CTradeSettingSheet::OnInitDialog()
{
    SetWindowText(title_);
    for (const auto& page : pages_)
        tabs_.InsertItem(page->GetTitle());
    // Tabs stand in the order of pages_, so a tab's index is its page's. At least one page must
    // have been added by now.
    ShowPage(0);
    return true;
}

void CTradeSettingSheet::ShowPage(int index)
{
    CWnd& area = *GetDlgItem(Item::Area);
    pages_[std::exchange(shown_, index)]->ShowWindow(false);
    CTradeSettingTabBase& page = *pages_[index];
    if (!page.GetSafeHwnd()) {
        page.SetOwner(&area);
        page.CreateModeless();
        page.MoveWindow(area.GetClientRect());
    }
    // Filled on every showing, since restoring defaults refreshes only the page that is shown at
    // that moment.
    page.ToControls();
    page.ShowWindow(true);
}

void CTradeSettingSheet::OnTabChosen(int tab)
{
    if (tab < 0 || tab == shown_) return;
    // The tab control has already moved on. If the page refuses its values, the selection goes
    // back to the page still shown.
    if (pages_[shown_]->FromControls()) ShowPage(tab);
    else tabs_.SetCurSel(shown_);
}

void CTradeSettingSheet::OnOK()
{
    if (pages_[shown_]->FromControls()) EndDialog(DialogResult::Ok);
}

void CTradeSettingSheet::OnRestoreDefaults()
{
    const CString question = Format(text::ConfirmAction, GetDlgItem(Item::Restore)->GetWindowText());
    if (ShowMessage(this, question, MB_YESNO | MB_ICONQUESTION) != DialogResult::Yes) return;
    RestoreDefaults();
    pages_[shown_]->ToControls();
}
