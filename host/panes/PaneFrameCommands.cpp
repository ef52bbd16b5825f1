#include "panes/PaneFrameCommands.h"

#include "kyCommon/ErrorState.h"
#include "kySymbol/ListID.h"
#include "kyUtil/DialogGuard.h"
#include "model/Page.h"
#include "pages/ReorderDlg.h"
#include "pages/RotationSettingDlg.h"
#include "pages/TabRenameDlg.h"
#include "panes/PaneKinds.h"
#include "panes/WizardPropertySheet.h"
#include "resources/commands/Frame.h"
#include "resources/commands/Pages.h"
#include "resources/commands/Panes.h"
#include "resources/commands/Symbols.h"
#include "resources/texts/Pages.h"
#include "ui/MessageBox.h"

namespace
{
using Me = CPaneFrameCommands;

// The commands for the kinds begin with the first that shows something.
constexpr int KindAt(int place) { return place + 1; }
} // namespace

CPaneFrameCommands::CPaneFrameCommands(CPaneFrame& frame) : frame_(frame)
{
    HandleKinds();
    HandleSettings();
    HandleTabs();
    On(cmd::AlwaysShowCross, &CPaneFrameCommands::ToggleCrossLine).Checked([this] {
        return frame_.GetPageData() && frame_.GetPageData()->showCrossLine;
    });
}

CommandFace CPaneFrameCommands::GetCommandFace(CommandId id)
{
    for (const CommandRange range : {cmd::SetPaneKind, cmd::StartWizard}) {
        const bool isOfKind = id.value >= range.first && id.value <= range.last;
        if (isOfKind && !IsPaneKindOffered(KindAt(id.value - range.first))) return {};
    }
    return CToolCommands::GetCommandFace(id);
}

bool CPaneFrameCommands::IsOwnPage() const
{
    const PageModel* const model = frame_.GetPageModel();
    return model && !model->system && !model->lock;
}

bool CPaneFrameCommands::MayArrange() const { return IsOwnPage() && !frame_.GetPageModel()->rotate; }

bool CPaneFrameCommands::MayEdit() const { return MayArrange() && !frame_.IsRotating(); }

// Also on a page that comes with the program.
bool CPaneFrameCommands::MayEditSettings() const
{
    const PageModel* const model = frame_.GetPageModel();
    if (!model || model->lock || model->rotate || frame_.IsRotating()) return false;
    return frame_.GetCurrentPaneWnd()->CanEditSettings();
}

const CModeData* CPaneFrameCommands::GetSettings() const { return frame_.GetCurrentPaneWnd()->GetCurrentModeData(); }

bool CPaneFrameCommands::Ask(CDialog& dialog) const
{
    const HWND place = frame_.GetSafeHwnd();
    CSingleDBChecker guard;
    return guard.Check(&frame_) && dialog.DoModal() == DialogResult::Ok && FromHandle(place);
}

bool CPaneFrameCommands::Confirm(const CString& question, const CString& title) const
{
    const HWND place = frame_.GetSafeHwnd();
    CSingleDBChecker guard;
    return guard.Check(&frame_) &&
           ShowMessage(&frame_, question, title, MB_OKCANCEL | MB_ICONQUESTION) == DialogResult::Ok &&
           FromHandle(place);
}

void CPaneFrameCommands::HandleKinds()
{
    On(cmd::SetPaneKind, &Me::SelectKind).When(&Me::IsOwnPage).Checked(&Me::ShowsKind).Text(&Me::GetKindName);
    On(cmd::StartWizard, &Me::RunWizardOfKind).When(&Me::MayEdit);
    On(cmd::SetupWizard, &Me::RunWizard).When(&Me::MayEdit);
    OnUpdate(cmd::PaneContentCaption).When(&Me::IsOwnPage);
    OnUpdate(cmd::PaneContent).When(&Me::IsOwnPage);
}

void CPaneFrameCommands::SelectKind(int place) { frame_.SelectMode(KindAt(place)); }

bool CPaneFrameCommands::ShowsKind(int place) const { return frame_.GetCurrentPaneDescriptor()->mode == KindAt(place); }

CString CPaneFrameCommands::GetKindName(int place) const { return GetPaneKindName(KindAt(place)); }

void CPaneFrameCommands::RunWizard()
{
    CWizardPropertySheet wizard(&frame_, *frame_.GetCurrentPaneDescriptor());
    if (!Ask(wizard)) return;
    if (wizard.GetSettings().GetMode() == frame_.GetCurrentPaneDescriptor()->mode) {
        const HWND place = frame_.GetSafeHwnd();
        const DialogResult answer = ShowMessage(&frame_, text::ConfirmChangePane, MB_YESNO | MB_ICONQUESTION);
        if (answer != DialogResult::Yes || !FromHandle(place)) return;
    }
    SetUp(wizard.GetSettings());
}

void CPaneFrameCommands::SetUp(const CModeData& settings)
{
    if (!frame_.SetUpMode(settings, CPaneFrame::Settings::Keep)) return;
    if (frame_.GetPageModel()->syncSymbol || frame_.IsMultiSync()) HandToPage();
}

// What the customer has just chosen goes before the list of a former kind.
void CPaneFrameCommands::RunWizardOfKind(int place)
{
    CWizardPropertySheet wizard(&frame_, *frame_.GetCurrentPaneDescriptor(), KindAt(place));
    if (!Ask(wizard)) return;
    const bool wasEmpty = frame_.GetCurrentPaneDescriptor()->mode == pane::None;
    frame_.SetUpMode(wizard.GetSettings(), wasEmpty ? CPaneFrame::Settings::Follow : CPaneFrame::Settings::Keep);
}

// List and symbol of the current tab, as if the customer had just chosen them.
void CPaneFrameCommands::HandToPage() const
{
    const CModeData* const settings = GetSettings();
    if (!settings || !settings->GetListID()) return;
    const CListID list = *settings->GetListID();
    CString symbol;
    settings->GetSymbol(symbol);
    const HWND page = frame_.GetPageView()->GetSafeHwnd();
    SendMessage(page, WM_SETSYMBOLLIST(list));
    if (!symbol.empty()) SendMessage(page, WM_SETSYMBOL(symbol));
}

void CPaneFrameCommands::HandleSettings()
{
    OnUpdate(cmd::PaneSettings).When(&Me::MayEditSettings);
    for (const CommandId part : {cmd::SymbolListCaption, cmd::SymbolList, cmd::ApplySymbolList})
        OnUpdate(part).When(&Me::TakesList);
    OnUpdate(cmd::SymbolCategory).When([this] { return TakesList() && !GetSettings()->IsCategoryLocked(); });
    OnUpdate(cmd::DataFrequency).When([this] {
        constexpr int kWithPeriods[] = {pane::BidAsk, pane::KChart, pane::Effect};
        return std::ranges::count(kWithPeriods, frame_.GetCurrentPaneDescriptor()->mode) > 0;
    });
    OnUpdate(cmd::Arrangement).When(&Me::HasColumns);
    On(cmd::SetArrangement, &Me::SetColumnCount).When(&Me::HasColumns).Checked(&Me::HasColumnCount);
    On(cmd::RestorePaneSettings, [this] { frame_.ExecuteCommand(cmd::RestorePage); }).When([this] {
        return frame_.GetCurrentPaneWnd()->IsSystemPage() && frame_.GetCommandFace(cmd::RestorePage).IsEnabled();
    });
}

bool CPaneFrameCommands::TakesList() const
{
    const CModeData* const settings = GetSettings();
    return settings && settings->UsesSymbolList() && !settings->IsSymbolLocked();
}

bool CPaneFrameCommands::HasColumns() const { return GetSettings() && GetSettings()->GetColumn() > 0; }

bool CPaneFrameCommands::HasColumnCount(int place) const
{
    return GetSettings() && GetSettings()->GetColumn() == place + 1;
}

void CPaneFrameCommands::SetColumnCount(int place)
{
    const auto changed = GetSettings()->Clone();
    changed->SetColumn(place + 1);
    frame_.GetCurrentPaneWnd()->ApplyModeSetting(*changed);
}

void CPaneFrameCommands::HandleTabs()
{
    On(cmd::AddTab, &Me::AddTab).When([this] { return MayEdit() && frame_.GetTabCount() < kMaxPlaceTabs; });
    On(cmd::DeleteTab, &Me::DeleteTab).When([this] { return MayEdit() && HasSeveralTabs(); });
    On(cmd::RenameTab, &Me::RenameTab).When(&Me::MayEdit);
    On(cmd::OrderTabs, &Me::OrderTabs).When([this] { return MayEdit() && HasSeveralTabs(); });
    On(cmd::LinkTabs, &Me::ToggleMultiSync).When(&Me::MayArrange).Checked([this] { return frame_.IsMultiSync(); });
    On(cmd::ShowTabStrip, &Me::ToggleTabStrip)
        .When([this] { return MayArrange() && !HasSeveralTabs(); })
        .Checked([this] { return frame_.IsTabBarShown(); });
    // A place that was left with one tab must still be able to stop.
    On(cmd::RotateTabs, &Me::SetUpRotation).When([this] {
        return MayArrange() && (HasSeveralTabs() || frame_.IsRotating());
    });
    On(cmd::NextTab, [this] { frame_.RotateMode(); }).When(&Me::HasSeveralTabs);
    On(cmd::ZoomPane, &Me::Zoom);
}

// Nothing is added before he has said what it shows.
void CPaneFrameCommands::AddTab()
{
    if (!CSingleDBChecker().Check(&frame_)) return;
    if (!frame_.GetPageModel()->CheckTabLimit(1)) return kyShowErrMessage(&frame_);
    CPaneFrame::Tabs added(1);
    added.front()->rect = frame_.GetCurrentPaneDescriptor()->rect;
    added.front()->syncID = frame_.GetCurrentPaneDescriptor()->syncID;
    CWizardPropertySheet wizard(&frame_, *added.front());
    if (!Ask(wizard) || !frame_.InsertModes(frame_.GetCurrentMode(), std::move(added))) return;
    SetUp(wizard.GetSettings());
}

void CPaneFrameCommands::DeleteTab()
{
    if (!Confirm(text::ConfirmDeleteTab, text::DeleteTabTitle)) return;
    frame_.RemoveCurrentMode();
    frame_.SetPageModified(PageChange::Content);
}

void CPaneFrameCommands::RenameTab()
{
    const int current = frame_.GetCurrentMode();
    const CString title = frame_.GetTabTitle(current);
    std::vector<CString> taken;
    for (int index = 0; index < frame_.GetTabCount(); ++index) {
        if (index != current) taken.push_back(frame_.GetDescriptorAt(index)->paneName);
    }
    CTabRenameDlg dialog(&frame_, title, std::move(taken));
    // A title that the customer leaves as it is goes on following the pane.
    if (!Ask(dialog) || dialog.GetName() == title) return;
    frame_.GetDescriptorAt(current)->paneName = dialog.GetName();
    frame_.RefreshTitles();
    frame_.SetPageModified(PageChange::Content);
}

void CPaneFrameCommands::OrderTabs()
{
    std::vector<CString> titles;
    for (int index = 0; index < frame_.GetTabCount(); ++index)
        titles.push_back(frame_.GetTabTitle(index));
    CReorderDlg dialog(&frame_, titles);
    if (!Ask(dialog)) return;

    std::vector<int> order;
    for (const auto& [name, former] : dialog.GetEntries()) {
        if (name != titles[former]) frame_.GetDescriptorAt(former)->paneName = name;
        order.push_back(former);
    }
    frame_.ReorderTabs(order);
    frame_.SetPageModified(PageChange::Content);
}

void CPaneFrameCommands::ToggleMultiSync()
{
    const bool links = !frame_.IsMultiSync();
    if (!(links ? Confirm(text::LinkTabs, text::LinkTabsTitle) : Confirm(text::UnlinkTabs, text::UnlinkTabsTitle)))
        return;
    frame_.GetPlace().multiSync = links;
    frame_.GetPlace().multiSyncSymbol.clear();
    frame_.SetPageModified(PageChange::Content);
    frame_.RefreshTitles();
    if (links) HandToPage();
}

void CPaneFrameCommands::ToggleTabStrip()
{
    frame_.GetPlace().showTab = !frame_.GetPlace().showTab;
    frame_.RecalcLayout();
    frame_.SetPageModified(PageChange::Content);
}

void CPaneFrameCommands::SetUpRotation()
{
    PagePane& place = frame_.GetPlace();
    CRotationSettingDlg dialog(&frame_, place.rotate, place.rotateTime);
    if (!Ask(dialog)) return;
    place.rotate = dialog.Rotates();
    place.rotateTime = dialog.GetSeconds();
    frame_.UpdateRotateTimer(true);
    frame_.SetPageModified(PageChange::Content);
}

void CPaneFrameCommands::Zoom()
{
    frame_.ActivateFrame();
    frame_.SetFocus();
    frame_.GetPageView()->ExecuteCommand(cmd::EnlargePane);
}

void CPaneFrameCommands::ToggleCrossLine()
{
    PageData* const page = frame_.GetPageData();
    if (!page) return;
    page->showCrossLine = !page->showCrossLine;
    frame_.SetPageModified(PageChange::Content);
}
