// The pages of a set: their tabs, how they come and go, and their rotation.
#include "pages/PageViewWnd.h"

#include "base/Placeholders.h"
#include "kyCommon/ErrorState.h"
#include "kyUtil/DialogGuard.h"
#include "model/Page.h"
#include "pages/Doc.h"
#include "pages/DocumentMessages.h"
#include "pages/PageDialogs.h"
#include "pages/PageFiles.h"
#include "pages/PageSplitWnd.h"
#include "pages/PageTabBar.h"
#include "pages/ReorderDlg.h"
#include "pages/RotationSettingDlg.h"
#include "pages/TabRenameDlg.h"
#include "pages/View.h"
#include "panes/SymbolCause.h"
#include "panes/Turning.h"
#include "printing/ViewPrinting.h"
#include "resources/commands/Pages.h"
#include "resources/texts/Frame.h"
#include "resources/texts/Pages.h"
#include "ui/MessageBox.h"

namespace
{
constexpr int kNewPageSide = 1000;
constexpr int kSecond = 1000;
constexpr int kLongestRotation = 3600; // seconds; a file may say anything

// Empty on a failure, and why is told.
std::unique_ptr<PageModel> LoadPageXml(const CString& path)
{
    // The file is first read for a link, and the link's path decides the rest: if it has a system
    // file name, that system page is loaded, otherwise the path is loaded as a page file. A link
    // that does not parse, or is not of kind Page, sets BadPageFile for the caller's message.
    const std::optional<CString> linkText = GetDocOriUrlFromFile(path);
    if (!linkText) return nullptr;
    CPageLink link;
    if (!link.Parse(*linkText) || link.GetKind() != LinkKind::Page) {
        kySetErrCode(text::BadPageFile);
        return nullptr;
    }
    const CString systemFile = GetRcFileName(link.GetUrlPath());
    return systemFile.empty() ? LoadPageFile(link.GetUrlPath()) : LoadSystemPage(systemFile);
}

CString MakeUniqueName(const PageModel& pages, const CString& wanted)
{
    // The bare name is tried first. With "A" and "A(1)" taken, wanting "A" gives "A(2)": the
    // number goes behind the wanted name, not behind the last try.
    CString name = wanted;
    for (int number = 1; pages.HasPageNamed(name); ++number)
        name = Format("%s(%d)", wanted, number);
    return name;
}
} // namespace

void CPageViewWnd::HandlePages()
{
    using Me = CPageViewWnd;
    On(WM_PAGETABSELECTED, &Me::OnTabSelected);
    On(WM_TABMENUOPENING, &Me::OnTabMenuOpening);
    On(WM_PAGERENAMED, &Me::OnPageRenamed);
    On(cmd::NextPage, &Me::ShowNextPage).When([this] { return GetPageCount() > 1; });
    On(cmd::InsertEmptyPage, &Me::InsertEmptyPage).When(&Me::CanAddPage);
    On(cmd::InsertPage, &Me::ChoosePagesToImport).When(&Me::CanAddPage);
    On(cmd::DeletePage, &Me::DeletePage).When(&Me::CanEditSeveralPages);
    On(cmd::RenamePage, &Me::RenamePage).When(&Me::CanEditPages);
    On(cmd::OrderPages, &Me::OrderPages).When(&Me::CanEditSeveralPages);
    On(cmd::ShowPageTabs, &Me::ToggleTabs)
        .When([this] { return CanEditPages() && GetPageCount() == 1; })
        .Checked([this] { return model_->showTab; });
    // CanEditPages would not do here, as it is false while the set rotates and rotation could then
    // not be switched off. For the same reason a set that already rotates passes even with a
    // single page.
    On(cmd::RotatePages, &Me::SetUpRotation).When([this] {
        return !model_->system && !model_->lock && (GetPageCount() > 1 || model_->rotate);
    });
}

int CPageViewWnd::GetPageCount() const { return static_cast<int>(model_->pages.size()); }

std::vector<CString> CPageViewWnd::GetPageNames() const
{
    std::vector<CString> names;
    for (const Owned<PageData>& page : model_->pages)
        names.push_back(page->name);
    return names;
}

// A rotating set is closed to editing just like a locked one or a system page.
bool CPageViewWnd::CanEditPages() const { return !model_->system && !model_->lock && !model_->rotate; }
bool CPageViewWnd::CanAddPage() const { return CanEditPages() && GetPageCount() < kMaxPages; }
bool CPageViewWnd::CanEditSeveralPages() const { return CanEditPages() && GetPageCount() > 1; }

void CPageViewWnd::OnTabMenuOpening(TabMenu& menu)
{
    CMenu& commands = menu.commands;
    commands.Append(text::InsertEmpty, cmd::InsertEmptyPage);
    commands.Append(text::InsertPage, cmd::InsertPage);
    commands.Append(text::ChangeOrder, cmd::OrderPages);
    commands.Append(text::DeletePageItem, cmd::DeletePage);
    commands.Append(text::Rename, cmd::RenamePage);
    commands.AppendSeparator();
    commands.Append(text::ShowTabs, cmd::ShowPageTabs);
    commands.AppendSeparator();
    commands.Append(text::SameSymbol, cmd::LinkPages);
    commands.AppendSeparator();
    commands.Append(text::Rotation, cmd::RotatePages);
}

void CPageViewWnd::OnTabSelected(int index)
{
    ShowPage(index);
    SetFocus();
    UpdateRotation(); // he gets the whole time to look at it
}

void CPageViewWnd::ShowPage(int index)
{
    // Choosing the current page again does not mark the set as changed, and an index without a
    // page is ignored.
    if (index == model_->current || !model_->GetPage(index)) return;
    model_->current = index;
    SetPageModified(PageChange::Content);
    ShowCurrentPage();
}

void CPageViewWnd::OnPagesChanged()
{
    // Callers must have finished with the model, including current, since the tab names and the
    // page to show are taken from it now.
    SetPageModified(PageChange::Content);
    tabBar_->SetTabs(GetPageNames());
    GetParentView()->LayOutContent();
    LayOut();
    ShowCurrentPage();
}

void CPageViewWnd::OnPageRenamed(const CString&, const CString&) { tabBar_->SetTabs(GetPageNames()); }

void CPageViewWnd::InsertEmptyPage()
{
    if (!CheckTabLimit(1)) return;
    CPageArea single;
    single.SetSingle(kNewPageSide, kNewPageSide);
    std::vector<Owned<PageData>> pages(1);
    PageData& page = *pages.front();
    page.SetFromArea(single);
    // Repeats until the set has no page of that title, so InsertPages will not have to put a
    // number behind it.
    do
        page.name = MakeUntitledTitle();
    while (model_->HasPageNamed(page.name));
    InsertPages(std::move(pages));
}

void CPageViewWnd::ChoosePagesToImport()
{
    CSingleDBChecker guard;
    COpenPageDlg dialog(this);
    if (guard.Check(this) && Run(dialog)) ImportPages(dialog.GetPath());
}

void CPageViewWnd::ImportPages(const CString& path)
{
    if (!CanAddPage()) return;
    // Clears what an earlier failure left, so that the message below gives the reason for this
    // one.
    kyResetErrCode();
    const std::unique_ptr<PageModel> imported = LoadPageXml(path);
    if (!imported) {
        ShowMessage(this, Format(text::OpenFailed, path, kyGetErrString()), MB_ICONEXCLAMATION);
        return;
    }
    if (const int lost = imported->CountLostTabs(); lost > 0) {
        // The page may be closed while the message stands, so both the object and its window are
        // tested before going on.
        const WndPtr<CPageViewWnd> self(this);
        ShowMessage(this, Format(CString(text::PageRepaired), GetFileTitle(path), lost), MB_ICONEXCLAMATION);
        if (!self || !GetSafeHwnd()) return;
    }
    // With room for 3 and 5 pages in the file, the last two are dropped before the tabs are
    // counted, so they do not weigh on the limit. Only the loaded copy is cut; if the customer
    // then declines, the set is as it was.
    const int room = kMaxPages - GetPageCount();
    const bool areTooMany = std::ssize(imported->pages) > room;
    if (areTooMany) imported->pages.resize(room);
    if (!CheckTabLimit(imported->CountTabs())) return;
    if (areTooMany && !Confirm(Format(text::TooManyPagesAdded, kMaxPages), text::ApplicationTitle, MB_YESNO)) return;

    for (const Owned<PageData>& page : imported->pages) {
        if (page->name.empty()) page->name = GetFileTitle(path);
    }
    InsertPages(std::move(imported->pages));
}

// Behind the current page. The first of them becomes the current one.
void CPageViewWnd::InsertPages(std::vector<Owned<PageData>> pages)
{
    // current stays put while behind moves on: with page 1 current, three new pages go in behind
    // 1, 2 and 3, keeping their order, and current then becomes 2, the first of them. Each name is
    // checked against the model as it grows, so two new pages of the same name also come apart.
    for (int behind = model_->current; Owned<PageData> & page : pages) {
        page->name = MakeUniqueName(*model_, page->name);
        model_->InsertPage(behind++, std::move(page));
    }
    ++model_->current;
    model_->showTab = true;
    OnPagesChanged();
    SetFocus();
}

void CPageViewWnd::DeletePage()
{
    if (!Confirm(text::ConfirmDeletePage, text::DeletePageTitle, MB_OKCANCEL)) return;
    // shown_ is emptied before the window goes, so code that runs during the destruction finds no
    // split window to work on.
    if (CPageSplitWnd* const split = std::exchange(shown_, nullptr)) split->DestroyWindow();
    const int index = model_->current;
    // The page data move to deletedPages_ and stay alive there, and DeletePage removes the emptied
    // slot. Deleting page 2 makes page 1 current, deleting page 0 leaves 0.
    deletedPages_.push_back(std::exchange(model_->pages[index], {}));
    model_->DeletePage(index);
    model_->current = std::max(0, index - 1);
    if (GetPageCount() == 1) model_->showTab = false;
    OnPagesChanged();
    SetFocus();
}

void CPageViewWnd::RenamePage()
{
    CSingleDBChecker guard;
    PageData& page = *GetCurrentPage();
    CTabRenameDlg dialog(this, page.name, GetPageNames());
    if (!guard.Check(this) || !Run(dialog) || dialog.GetName() == page.name) return;
    page.name = dialog.GetName();
    OnPagesChanged();
}

void CPageViewWnd::OrderPages()
{
    CSingleDBChecker guard;
    CReorderDlg dialog(this, GetPageNames());
    if (!guard.Check(this) || !Run(dialog)) return;
    // The old index is kept aside because the loop overwrites model_->current. With page 2 current
    // and the new order 2, 0, 1, the first pass sets it to 0; compared with that, former page 0
    // would match next and wrongly become the current one.
    const int current = model_->current;
    std::vector<Owned<PageData>> ordered;
    for (const auto& [name, formerIndex] : dialog.GetEntries()) {
        if (formerIndex == current) model_->current = static_cast<int>(ordered.size());
        ordered.emplace_back(std::move(model_->pages[formerIndex]))->name = name;
    }
    model_->pages = std::move(ordered);
    OnPagesChanged();
}

void CPageViewWnd::ToggleTabs()
{
    model_->showTab = !model_->showTab;
    OnPagesChanged();
}

void CPageViewWnd::SetUpRotation()
{
    CSingleDBChecker guard;
    CRotationSettingDlg dialog(this, model_->rotate, model_->rotateTimer);
    if (!guard.Check(this) || !Run(dialog)) return;
    model_->rotate = dialog.Rotates();
    model_->rotateTimer = dialog.GetSeconds();
    SetPageModified(PageChange::Content);
    UpdateRotation();
}

void CPageViewWnd::UpdateRotation()
{
    // The clamp keeps the interval usable and the product within an int: a stored 0 becomes 1 and
    // gives 1000, a stored 9999 becomes 3600 and gives 3600000.
    if (model_->rotate) rotation_.Start(std::clamp(model_->rotateTimer, 1, kLongestRotation) * kSecond);
    else rotation_.Stop();
}

void CPageViewWnd::Rotate()
{
    const CSymbolChange change(SymbolCause::Automatic);
    if (MayChangeByItself(*this)) ShowNextPage();
}

// Wraps around: of three pages, index 2 leads to 3 % 3 = 0. With a single page the result is the
// current index, and ShowPage does nothing.
void CPageViewWnd::ShowNextPage() { ShowPage((model_->current + 1) % GetPageCount()); }
