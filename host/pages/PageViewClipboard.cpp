// Copying a place, and pasting its tabs into another one.
#include "pages/PageViewWnd.h"

#include "base/AppSettings.h"
#include "kyCommon/ErrorState.h"
#include "model/Page.h"
#include "pages/PageSplitWnd.h"
#include "pages/PaneClipboard.h"
#include "pages/PasteSpecialDlg.h"
#include "panes/PaneFrame.h"
#include "resources/commands/Pages.h"
#include "resources/texts/Frame.h"
#include "resources/texts/Pages.h"
#include "ui/MessageBox.h"

namespace
{
void KeepOnlyActiveTab(PagePane& place)
{
    // The active tab has to end up in front, where PasteTabs takes it for ReplaceOne; resize then
    // drops the rest.
    std::swap(place.tabs.front(), place.tabs[place.active]);
    place.tabs.resize(1);
    place.active = 0;
}

bool PasteTabs(CPaneFrame& frame, PagePane pasted, PasteChoice choice)
{
    switch (choice) {
    case PasteChoice::ReplaceAll: return frame.ReplaceModes(pasted.active, std::move(pasted.tabs));
    case PasteChoice::ReplaceOne: return frame.ReplaceMode(frame.GetCurrentMode(), std::move(pasted.tabs.front()));
    default: return frame.InsertModes(frame.GetCurrentMode(), std::move(pasted.tabs));
    }
}
} // namespace

void CPageViewWnd::HandleClipboard()
{
    if (!GetAppSettings().editsPages) return;
    using Me = CPageViewWnd;
    On(cmd::CopyPlace, &Me::Copy).When(&Me::CanCopy);
    On(cmd::PastePlace, [this] { Paste(PasteChoice::InsertOne); }).When(&Me::CanPaste);
    On(cmd::PasteSpecial, &Me::PasteSpecial).When(&Me::CanPaste);
}

bool CPageViewWnd::CanCopy() const
{
    const CPaneWnd* const pane = GetActivePaneWnd();
    return pane && pane->GetPaneModeKind() != pane::None && !GetCurrentPage()->IsOnePicture();
}

void CPageViewWnd::Copy()
{
    // A selection within the pane goes before the place: if the pane has copied one, the place is
    // not copied. CanCopy has made sure that there is a pane.
    if (GetActivePaneWnd()->CopySelection()) return;
    if (!CopyPaneToClipboard(GetActivePaneFrame()->GetPlace())) kyShowErrMessage(this);
}

bool CPageViewWnd::CanPaste() const
{
    const CPaneFrame* const frame = GetActivePaneFrame();
    const bool mayArrange = !model_->system && !model_->lock && !model_->rotate;
    return frame && mayArrange && !frame->IsRotating() && !IsPaneMaximized() && IsPaneOnClipboard();
}

void CPageViewWnd::PasteSpecial()
{
    CPasteSpecialDlg dialog(this);
    // The page and the clipboard may change while the dialog is open, so CanPaste is asked again.
    if (Run(dialog) && CanPaste()) Paste(dialog.GetChoice());
}

void CPageViewWnd::Paste(PasteChoice choice)
{
    const std::unique_ptr<PagePane> pasted = PastePaneFromClipboard();
    if (!pasted) return kyShowErrMessage(this);
    const CModeData* const settings = pasted->GetActiveTab()->GetCurrentModeData();
    // Cloned before the tabs are cut and moved into the frame, because the settings are needed
    // after both.
    const std::unique_ptr<CModeData> leader = settings ? settings->Clone() : nullptr;
    if (!FitPaste(*pasted, choice)) return;

    CPaneFrame& frame = *GetActivePaneFrame();
    // The pasted tabs take the syncID of the place's first tab instead of the one they brought
    // along.
    for (const Owned<CPaneDescriptor>& tab : pasted->tabs)
        tab->syncID = frame.GetDescriptorAt(0)->syncID;
    if (!PasteTabs(frame, std::move(*pasted), choice)) {
        ShowMessage(this, text::PasteFailed, MB_ICONEXCLAMATION);
        return;
    }
    // Reached only once the tabs are in the frame; a paste that fails does not mark the page as
    // modified.
    shown_->StoreLayout();
    SetPageModified(PageChange::Content);
    if (leader && frame.IsMultiSync()) ShowSameAs(frame, *leader);
}

// Leaves the tabs that are to be pasted. False: none are, and the customer knows why.
bool CPageViewWnd::FitPaste(PagePane& pasted, PasteChoice choice)
{
    if (choice == PasteChoice::InsertOne || choice == PasteChoice::ReplaceOne) KeepOnlyActiveTab(pasted);
    const int present = GetActivePaneFrame()->GetTabCount();
    const int replaced = choice == PasteChoice::ReplaceAll ? present : choice == PasteChoice::ReplaceOne ? 1 : 0;
    // With a limit of 10 and 8 tabs present, ReplaceAll has room for 10, ReplaceOne for 3 and an
    // insertion for 2.
    const int room = kMaxPlaceTabs - present + replaced;
    const int wanted = static_cast<int>(pasted.tabs.size());
    if (room <= 0) {
        ShowMessage(this, Format(text::TooManyTabs, kMaxPlaceTabs), MB_ICONEXCLAMATION);
        return false;
    }
    // This is the net gain, which may be negative: replacing all of 8 tabs by 5 passes 5 - 8 = -3.
    if (!CheckTabLimit(std::min(wanted, room) - replaced)) return false;
    if (wanted <= room) return true;
    // The last tabs go. They belong to the copy that Paste holds, so the page is still unchanged
    // if the customer then answers no.
    pasted.tabs.resize(room);
    return Confirm(Format(text::TooManyTabsAdded, kMaxPlaceTabs), text::ApplicationTitle, MB_YESNO);
}
