// Back and forward.
#include "model/Page.h"
#include "pages/ChildFrame.h"
#include "pages/ChildViewWnd.h"
#include "pages/Doc.h"
#include "pages/DocumentMessages.h"
#include "pages/PageFiles.h"
#include "resources/commands/Pages.h"
#include "resources/texts/Pages.h"

// Moves a document back and forward through its history and keeps the records in step with what is
// shown. Go saves the state of the page being left, builds the target from kept pages or from its
// link, moves the history and then takes the new contents. The save must come before the move,
// because it writes into whichever record is current. FollowLink and FollowRename change links and
// titles without opening a page.
void CkyDoc::HandleHistory()
{
    using Me = CkyDoc;
    On(cmd::GoBack, [this] { Go(-1); }).When(&Me::CanGoBack);
    On(cmd::GoForward, [this] { Go(1); }).When(&Me::CanGoForward);
    On(cmd::GoBackTo, &Me::GoBackTo);
    On(cmd::GoForwardTo, &Me::GoForwardTo);
    On(cmd::GoHome, &Me::GoHome);
}

// Whoever writes to the history asks here first, so a page without a place leaves the current
// record, which may belong to another page, as it is.
bool CkyDoc::HasPlaceInHistory() const { return !IsStartModule() && Find(link_.GetUrl(), "OrnaWeb") < 0; }

CString CkyDoc::GetRecordedLink() const { return link_.GetUrl() + (isHelp_ ? kHelpMark : ""); }

void CkyDoc::AddToHistory()
{
    if (HasPlaceInHistory()) history_.AddRecord(GetRecordedLink(), GetTitle());
}

void CkyDoc::UpdateHistory()
{
    CNavRecord* const record = history_.GetCurrent();
    if (!record || !HasPlaceInHistory()) return;
    record->link = GetRecordedLink();
    record->title = GetTitle();
}

void CkyDoc::FollowLink(const CString& link, History history)
{
    // Only a document that holds no pages yet follows a link this way.
    if (pages_ || !link_.Parse(link)) return;
    if (history == History::Append) AddToHistory();
    else UpdateHistory();
}

void CkyDoc::FollowRename(const CString& from, const CString& to)
{
    // The current record may stand anywhere, so the steps cover the full capacity both ways; steps
    // without a record are skipped.
    for (int steps = -CNavHistory::kCapacity; steps <= CNavHistory::kCapacity; ++steps) {
        CNavRecord* const record = history_.GetRecord(steps);
        if (record && ::FollowRename(record->link, from, to)) record->title = FollowTitle(record->title, from, to);
    }
    // Read before Parse replaces link_, since RenamePages needs the old name as well as the new.
    const CString former = GetFileTitle(GetLinkPath());
    CString link = link_.GetUrl();
    if (!::FollowRename(link, from, to) || !link_.Parse(link)) return;
    if (pages_) pages_->RenamePages(former, GetFileTitle(GetLinkPath()));
    SetTitleAndHistory(FindTitle());
    ShowPageNames();
}

void CkyDoc::SaveCurrentState()
{
    AutoSave();
    CNavRecord* const record = history_.GetCurrent();
    if (!record || !HasPlaceInHistory()) return;
    if (const CChildViewWnd* const content = GetContentWindow()) record->viewState = content->GetViewState();
    if (!GetCurrentPage()) return;
    // The fields below describe the kept pages, so they are written only when the pages were kept.
    if (!record->KeepPages(*pages_, modified_)) return;
    record->isUnsaved = HasUnsavedWork();
    record->source = source_;
    record->drawn = drawn_;
    record->before = before_;
}

// None once the page was stored anew, from here or from another workspace: the old copy would be saved over it. Only
// work that is kept nowhere else counts more.
std::unique_ptr<PageModel> CkyDoc::LoadAsLeft(const CNavRecord& record) const
{
    const std::optional<Contents> page = Describe(record.link);
    if (!page) return nullptr;
    const std::size_t stored = GetStoredPageMark(page->systemFile, page->link.GetUrlPath());
    // With a source of 5, a stored mark of 5 or 0 brings back the kept pages; a mark of 8 does so
    // only if isUnsaved is set.
    return record.isUnsaved || stored == record.source || stored == 0 ? record.LoadKeptPages() : nullptr;
}

bool CkyDoc::Go(int steps)
{
    if (!history_.CanGo(steps)) return false;
    SaveCurrentState();
    const CNavRecord* const record = history_.GetRecord(steps);
    if (!record) return false; // others went on while a failed save was told

    std::unique_ptr<PageModel> kept = LoadAsLeft(*record);
    const bool isAsLeft = kept != nullptr;
    std::optional<Contents> contents = isAsLeft ? Describe(record->link) : Load(record->link);
    if (!contents) {
        // Copied, because Remove takes away the record that the pointer refers to, and the message
        // still needs the link.
        const CString link = record->link;
        history_.Remove(steps);
        ShowFailure(text::OpenLinkFailed, link);
        return false;
    }
    if (isAsLeft) contents->pages = std::move(kept);
    contents->link.SetViewState(record->viewState);
    history_.Move(steps);
    Take(std::move(*contents));
    // These marks belong to the kept pages. TakeOthersDrawings comes last, as it takes drawn_ for
    // the state before and merges what was stored since.
    if (isAsLeft) {
        source_ = record->source;
        drawn_ = record->drawn;
        before_ = record->before;
        TakeOthersDrawings();
    }
    SetTitle(record->title);
    if (isAsLeft) ShowAsLeft(record->GetModifiedLevel());
    else UpdateView();
    return true;
}

// The page must not see its link's query again: the customer may have chosen another symbol since.
void CkyDoc::ShowAsLeft(ModifiedLevel level)
{
    const CPageLink whole = link_;
    link_.SetFromParts(LinkKind::Page, whole.GetUrlPath());
    UpdateView();
    // The full link returns once the view is built, so that later records still carry the query.
    link_ = whole;
    SetModifiedLevel(level);
}

void CkyDoc::GoHome()
{
    const CChildFrame* const child = GetChildFrame();
    if (child) SendMessage(GetMainHwnd(), WM_OPENSTARTPAGE(child->GetChildIndex()));
}
