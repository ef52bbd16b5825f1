// Saving, and the question before a page is closed.
#include "base/AppSettings.h"
#include "base/SysParam.h"
#include "core/File.h"
#include "kyCommon/ErrorState.h"
#include "model/Page.h"
#include "model/PageEdits.h"
#include "pages/ChildFrame.h"
#include "pages/ChildViewWnd.h"
#include "pages/Doc.h"
#include "pages/DocumentMessages.h"
#include "pages/LinkQuery.h"
#include "pages/PageDialogs.h"
#include "pages/PageFiles.h"
#include "pages/View.h"
#include "panes/ToolWnd.h"
#include "resources/commands/Pages.h"
#include "resources/texts/Pages.h"
#include "ui/MessageBox.h"
#include "ui/Topmost.h"

namespace
{
// Without its author's fonts, symbols and lists, unless he has said that they belong to it.
bool SaveAsSystemPage(const CString& path, PageModel pages)
{
    for (const Owned<PageData>& page : pages.pages) {
        for (const Owned<PagePane>& place : page->panes)
            for (const Owned<CPaneDescriptor>& tab : place->tabs)
                if (GetAppSettings().editsSystemPages) tab->ApplyUserFlagsAll();
    }
    return SavePageFile(path, pages, PagePlace::Package);
}
} // namespace

void CkyDoc::HandleSaving()
{
    using Me = CkyDoc;
    if (GetAppSettings().editsPages) On(cmd::SavePage, &Me::SaveAsSeen).When(&Me::CanSave);
    On(cmd::SavePageAs, [this] { DoSaveAs(); }).When(&Me::CanSave);
    On(cmd::SaveLayout, &Me::SaveLayout).When([this] { return GetCurrentPage() != nullptr; });
}

bool CkyDoc::CanSave() const { return !IsSystemPage() && IsPageEditable(); }

// A tab that has only the title of the page follows it.
bool CkyDoc::OnSaveDocument(const CString& path)
{
    if (!pages_) return false;
    const CString name = GetFileTitle(path), former = path == GetLinkPath() ? name : GetTitle();
    pages_->RenamePages(former, name);
    if (path != GetLinkPath()) { // another page, whatever stood there
        for (CPaneDescriptor* const tab : pages_->GetTabs())
            tab->number = MakeTabNumber();
    }
    const bool isMerged = path == GetLinkPath() && IsStoredElsewhere();
    const PageModel saved = isMerged ? TakeOthersEdits().value_or(*pages_) : *pages_;
    if (!(IsSystemPage() ? SaveAsSystemPage(path, saved) : SavePageFile(path, saved, PagePlace::User))) {
        pages_->RenamePages(name, former);
        return false;
    }
    if (path != GetLinkPath()) {
        link_.SetFromParts(LinkKind::Page, path);
        systemFile_.clear();
        SetTitleAndHistory(FindTitle());
        ShowPageNames();
    }
    OnSaved(isMerged);
    return true;
}

void CkyDoc::ShowPageNames() const
{
    if (const CChildViewWnd* const content = GetContentWindow())
        SendMessage(content->GetSafeHwnd(), WM_PAGERENAMED({}, GetLinkPath()));
}

void CkyDoc::OnSaved(bool isMerged)
{
    const std::size_t known = source_;
    NoteStored();
    if (isMerged) source_ = known; // what was set elsewhere is not seen here
    SetModifiedLevel(ModifiedLevel::None);
    SendMessage(GetMainHwnd(), WM_PAGESETTLED());
}

void CkyDoc::NoteStored()
{
    source_ = pages_ ? GetStoredPageMark(systemFile_, GetLinkPath()) : 0;
    drawn_ = pages_ ? GetDrawings(*pages_) : PageDrawings();
    before_ = pages_ ? std::make_shared<PageModel>(*pages_) : nullptr;
}

// What he has closed elsewhere stands here still, and by his own command he stores what he sees.
void CkyDoc::SaveAsSeen()
{
    const std::optional<PageModel> saved = IsStoredElsewhere() ? TakeOthersEdits() : std::nullopt;
    const auto isSaved = [&saved](const CPaneDescriptor* tab) {
        return std::ranges::count(saved->GetTabs(), tab->number, &CPaneDescriptor::number) > 0;
    };
    if (saved && !std::ranges::all_of(pages_->GetTabs(), isSaved))
        AskToSave(GetStoredPageMark(systemFile_, GetLinkPath()));
    else DoFileSave();
}

bool CkyDoc::DoFileSave()
{
    if (systemFile_.empty() && IsNewPage()) return DoSaveAs();
    if (const std::optional<std::size_t> other = FindOtherDivision()) return AskToSave(other);
    if (SaveInPlace()) return true;
    ShowFailure(text::SavePageFailed, systemFile_.empty() ? GetLinkPath() : GetTitle());
    return false;
}

bool CkyDoc::DoSaveAs()
{
    // While the dialog is open, others may close this workspace or open another link in it.
    const WndPtr<CkyView> view(GetView());
    const PageModel* const pages = pages_.get();
    CSavePageAsDlg dialog(GetMainFrame(), GetLinkPath());
    if (!pages || !dialog.RunAlone() || !view || pages_.get() != pages) return false;

    const bool wasSystem = std::exchange(pages_->system, dialog.IsSystemPage());
    const bool wasLocked = std::exchange(pages_->lock, pages_->lock && dialog.IsSystemPage());
    if (OnSaveDocument(dialog.GetPath())) {
        SendMessage(GetMainHwnd(), WM_ADDRECENTPAGE(*this));
        return true;
    }
    pages_->system = wasSystem;
    pages_->lock = wasLocked;
    ShowFailure(text::SavePageFailed, dialog.GetPath());
    return false;
}

void CkyDoc::SaveLayout()
{
    const WndPtr<CkyView> view(GetView());
    const CPageArea layout = GetCurrentPage()->GetArea();
    CSaveStyleAsDlg dialog(GetMainFrame());
    if (dialog.RunAlone() && !SaveLayoutFile(dialog.GetPath(), layout) && view)
        ShowFailure(text::SaveLayoutFailed, dialog.GetPath());
}

bool CkyDoc::SaveDrawings()
{
    if (IsNewPage() || !GetSysParam().savesPages) return false;
    if (modified_ == ModifiedLevel::Major && SaveSilently()) return true;
    TakeOthersDrawings();
    const CXmlNode stored = ReadStoredPage(systemFile_, GetLinkPath());
    if (!WriteDrawings(stored, GetDrawings(*pages_)) || !WriteStoredPage(systemFile_, GetLinkPath(), stored))
        return false;
    drawn_ = ReadDrawings(stored).value_or(PageDrawings());
    return true;
}

void CkyDoc::TakeOthersDrawings()
{
    const std::optional<PageDrawings> stored = ReadDrawings(ReadStoredPage(systemFile_, GetLinkPath()));
    if (!stored || !pages_) return;
    const PageDrawings before = std::exchange(drawn_, *stored);
    TakeDrawings(before, *stored);
}

void CkyDoc::TakeDrawings(const PageDrawings& before, const PageDrawings& after)
{
    if (!pages_) return;
    for (const CPaneDescriptor* const tab : SetDrawings(*pages_, TakeEdits(GetDrawings(*pages_), before, after))) {
        const CString& symbol = tab->toolData.GetSymbol();
        if (GetView()) SendMessageToDescendants(GetView()->GetSafeHwnd(), WM_TOOLDATACHANGED(symbol, {}));
    }
}

bool CkyDoc::SaveInPlace()
{
    TakeOthersDrawings();
    if (systemFile_.empty()) return OnSaveDocument(GetLinkPath());
    const bool isMerged = IsStoredElsewhere();
    if (!SaveSystemPageCopy(systemFile_, isMerged ? TakeOthersEdits().value_or(*pages_) : *pages_)) return false;
    OnSaved(isMerged);
    return true;
}

bool CkyDoc::IsStoredElsewhere() const { return GetStoredPageMark(systemFile_, GetLinkPath()) != source_; }

// What he has set on the page in another workspace stays, though it is not seen here. Lists that the stored page brings
// along are left alone: he may have deleted them.
std::optional<PageModel> CkyDoc::TakeOthersEdits() const
{
    const bool isOwn = systemFile_.empty();
    const CXmlNode stored = ReadStoredPage(systemFile_, GetLinkPath());
    PageModel now;
    const bool isRead = stored && now.Load({stored, CAttrSet::Use::Read}, isOwn ? PagePlace::User : PagePlace::Package);
    if (!isRead || now.CountLostTabs() > 0) return {};
    if (isOwn) now.RenamePages({}, GetFileTitle(GetLinkPath()));
    return TakeEdits(*pages_, *before_, now);
}

// What stands there by now, when only one of both can stay.
std::optional<std::size_t> CkyDoc::FindOtherDivision() const
{
    const std::size_t stored = GetStoredPageMark(systemFile_, GetLinkPath());
    return stored == 0 || stored == source_ || TakeOthersEdits() ? std::nullopt : std::optional(stored);
}

// Otherwise he decides, also on a page that he has deleted.
bool CkyDoc::MayReplaceUnasked() const
{
    return (!systemFile_.empty() || FileExists(GetLinkPath())) && !FindOtherDivision();
}

// Minor ones are not worth his decision.
void CkyDoc::DropOutdatedChanges()
{
    const bool isMinor = modified_ == ModifiedLevel::Minor;
    if (isMinor && IsStoredElsewhere() && !TakeOthersEdits()) SetModifiedLevel(ModifiedLevel::None);
}

bool CkyDoc::AutoSave()
{
    DropOutdatedChanges();
    if (modified_ == ModifiedLevel::None) return true;
    return GetSysParam().savesPages && !IsNewPage() && MayReplaceUnasked() && DoFileSave();
}

bool CkyDoc::HasUnsavedWork() const
{
    if (IsNewPage()) return !pages_->AreAllPagesEmpty() && !IsSystemPage();
    return modified_ == ModifiedLevel::Major && (!IsSystemPage() || GetSysParam().savesPages);
}

bool CkyDoc::SaveModified()
{
    isAnswered_ = SaveShownPage() && SaveLeftPages();
    SendMessage(GetMainHwnd(), WM_PAGESETTLED());
    return isAnswered_;
}

// Each is shown while he is asked: a title such as "Untitled 2" would tell him nothing.
bool CkyDoc::SaveLeftPages()
{
    const CNavRecord* const shown = history_.GetCurrent();
    const auto goOn = [this](int steps) {
        if (!Go(steps)) return false;
        history_.GetRecord(-steps)->isUnsaved = false; // he has answered for it
        return true;
    };
    while (const std::optional<int> steps = history_.FindUnsaved()) {
        if (goOn(*steps) && !SaveShownPage()) return false;
    }
    if (const int steps = history_.GetStepsTo(shown).value_or(0)) goOn(steps);
    return true;
}

bool CkyDoc::SaveUnasked(bool (CkyDoc::*save)())
{
    if (!GetCurrentPage()) return true;
    if (IsNewPage()) return !HasUnsavedWork();
    DropOutdatedChanges();
    if (modified_ == ModifiedLevel::None || (IsSystemPage() && !GetSysParam().savesPages)) return true;
    const bool isWanted = modified_ == ModifiedLevel::Minor || GetSysParam().savesPages;
    return isWanted && MayReplaceUnasked() && (this->*save)();
}

bool CkyDoc::SaveSilently() { return SaveUnasked(&CkyDoc::SaveInPlace); }

// After a failure he decides: a full disk must neither cost his changes nor keep him from leaving.
bool CkyDoc::SaveShownPage() { return SaveUnasked(&CkyDoc::DoFileSave) || AskToSave(FindOtherDivision()); }

bool CkyDoc::AskToSave(std::optional<std::size_t> other)
{
    if (CMDIFrameWnd* const frame = GetMainFrame()) {
        frame->MDIActivate(*GetChildFrame());
        BringForward(*frame); // the question means this page
    }
    const bool isGone = systemFile_.empty() && !IsNewPage() && !FileExists(GetLinkPath());
    const TextId question = other ? text::ConfirmReplacePage : isGone ? text::ConfirmSaveAnew : text::ConfirmSave;
    switch (ShowMessage(GetMainFrame(), Format(question, GetTitle()), MB_YESNOCANCEL | MB_ICONQUESTION)) {
    case DialogResult::Yes:
        if (other) source_ = *other; // what may be replaced
        return DoFileSave();
    case DialogResult::No: return true;
    default: return false;
    }
}

bool CkyDoc::WriteLinkFile(const CString& path) const
{
    if (link_.GetKind() != LinkKind::None && !IsNewPage()) return SaveLinkFile(path, GetPresentLink(*this));
    kySetErrCode(text::SavePageFirst);
    return false;
}
