// What the customer does to the places of a page: splitting, deleting, enlarging, locking.
#include "pages/PageViewWnd.h"

#include "frame/MainFrame.h"
#include "frame/Workspaces.h"
#include "kyRcFile/RcFile.h"
#include "model/Page.h"
#include "pages/ChildFrame.h"
#include "pages/Doc.h"
#include "pages/PageSplitWnd.h"
#include "panes/PaneFrame.h"
#include "resources/commands/Frame.h"
#include "resources/commands/Pages.h"
#include "resources/commands/Panes.h"
#include "resources/texts/Frame.h"
#include "resources/texts/Pages.h"
#include "resources/texts/Panes.h"
#include "ui/CommandBars.h"
#include "ui/MessageBox.h"

namespace
{
// What one split command asks for. CanSplit and Split take an index into kSplitWays, so 1 means
// three columns and 2 means two rows; it must lie in 0 to 3.
struct SplitWay {
    Division division;
    int parts;
};
// In the order of their commands.
constexpr SplitWay kSplitWays[] = {
    {Division::Columns, 2}, {Division::Columns, 3}, {Division::Rows, 2}, {Division::Rows, 3}};

bool HasOwnFonts(const CModeData& settings)
{
    // Zero and empty stand for no font of its own; one of the three being set is enough.
    return settings.fontSize != 0 || !settings.textFont.empty() || !settings.digitFont.empty();
}
} // namespace

void CPageViewWnd::HandlePlaces()
{
    using Me = CPageViewWnd;
    On(WM_PLACESCHANGED, &Me::OnPlacesChanged);
    On(cmd::SplitPlace, &Me::Split).When(&Me::CanSplit);
    On(cmd::DeletePlace, &Me::DeletePlace).When(&Me::CanDeletePlace);
    On(cmd::UndoMove, [this] { shown_->RestorePositions(); }).When(&Me::CanRestorePositions);
    // CanMaximizePane is false for a pane that is already enlarged, so without the first test
    // there would be no way back.
    On(cmd::EnlargePane, &Me::ToggleMaximize)
        .When([this] { return IsPaneMaximized() || CanMaximizePane(); })
        .Checked(&Me::IsPaneMaximized);
    // The condition leaves the lock itself out, or a locked page could not be unlocked.
    On(cmd::LockPage, &Me::ToggleLock).When([this] { return !model_->system; }).Checked([this] {
        return model_->lock;
    });
    On(cmd::ResetSystemPages, &Me::RestoreSystemPage).When([this] {
        return !GetDocument()->GetSystemFileName().empty();
    });
    On(cmd::ApplyDefaultFonts, &Me::ApplySystemFonts);
}

// shown_ is tested first because CanSplit and CanDeletePlace use it as soon as this says yes.
bool CPageViewWnd::CanDivide() const { return shown_ && !IsPaneMaximized() && !model_->lock && !model_->system; }

bool CPageViewWnd::CanSplit(int way) const
{
    return CanDivide() && shown_->CanSplit(kSplitWays[way].division, kSplitWays[way].parts);
}

void CPageViewWnd::Split(int way)
{
    const auto [division, parts] = kSplitWays[way];
    if (CheckTabLimit(parts) && shown_->Split(division, parts)) OnActiveFrameChanged();
}

bool CPageViewWnd::CanDeletePlace() const { return CanDivide() && shown_->CanDeletePlace(); }

void CPageViewWnd::DeletePlace()
{
    // The frame is remembered so it can be compared after the question: if another one has become
    // active meanwhile, the answer was meant for a different place and nothing is deleted. A place
    // whose tabs are all pane::None goes without a question.
    const CPaneFrame* const frame = GetActivePaneFrame();
    const bool isEmpty =
        std::ranges::all_of(frame->GetPlace().tabs, [](const auto& tab) { return tab->mode == pane::None; });
    if (!isEmpty &&
        (!Confirm(text::ConfirmDeletePlace, text::ApplicationTitle, MB_YESNO) || GetActivePaneFrame() != frame))
        return;
    shown_->DeletePlace();
    // The deleted place may have held the only partner of another pane, whose ID would then be
    // shared with nobody.
    PruneLoneSyncIDs();
    OnActiveFrameChanged();
    if (GetPaneCount() == 1) SendMessage(GetActivePaneWnd()->GetSafeHwnd(), WM_RELAYOUT());
}

bool CPageViewWnd::CanRestorePositions() const
{
    return shown_ && !model_->lock && !IsPaneMaximized() && shown_->CanRestorePositions();
}

void CPageViewWnd::OnPlacesChanged() { SetPageModified(PageChange::Content); }

bool CPageViewWnd::IsPaneMaximized() const { return shown_ && shown_->IsMaximized(); }

bool CPageViewWnd::CanMaximizePane() const
{
    return GetPaneCount() > 1 && !IsPaneMaximized() && !GetCurrentPage()->IsOnePicture();
}

void CPageViewWnd::ToggleMaximize()
{
    shown_->SetMaximized(!IsPaneMaximized());
    SetPageModified(PageChange::View);
    using Title = CChildFrame::Title;
    // The state is asked again after the change, so the title follows what the split window really
    // did.
    CChildFrame::Of(*this)->UpdateTitle(IsPaneMaximized() ? Title::WithPaneKind : Title::Plain);
}

void CPageViewWnd::ToggleLock()
{
    model_->lock = !model_->lock;
    SetPageModified(PageChange::Content);
}

bool CPageViewWnd::ReplacePlaces(CSize size, std::vector<Owned<PagePane>> places)
{
    // The calls below may end with the page closed, so self is tested before members are used
    // again. False thus means either that nothing was replaced or that the page is gone.
    const WndPtr<CPageViewWnd> self(this);
    if (!shown_ || !shown_->ReplacePlaces(size, std::move(places))) return false;
    SetPanesVisible(*shown_, IsWindowVisible());
    if (self) OnActiveFrameChanged();
    return static_cast<bool>(self);
}

// What he has changed on it is gone then, and a slip of the mouse is enough to ask for it.
void CPageViewWnd::RestoreSystemPage()
{
    if (!Confirm(text::ConfirmRestorePage, GetCommandName(cmd::RestorePage), MB_YESNO | MB_DEFBUTTON2)) return;
    CkyDoc& document = *GetDocument();
    // Taken before the page is loaded anew. The copy keeps the same tabs but empties their
    // drawings, so the other documents with this page get both the former state and the cleared
    // one.
    const PageDrawings before = GetDrawings(*model_);
    PageDrawings none = before;
    for (auto& [tab, drawings] : none)
        drawings.clear();
    for (CkyDoc* const other : FindOthersWithPage(document))
        other->TakeDrawings(before, none);
    kyRcDoResetSysFileByName(document.GetSystemFileName());
    document.SetModifiedLevel(ModifiedLevel::None); // or leaving it would save the changes again
    const CString link = document.GetLink().GetUrl();
    // A link without a query gets its "?" first: "a" becomes "a?" plus the mark, while "a?b" takes
    // the mark straight behind the b.
    GetMainFrame()->OpenLink(link + (Find(link, "?") < 0 ? "?" : "") + kReplaceMark);
}

void CPageViewWnd::ApplySystemFonts()
{
    for (const Owned<PageData>& page : model_->pages) {
        // Null for a page without windows; its settings are reset all the same, there is just no
        // pane to tell. The model's place and tab numbers also pick the frame and the pane, so
        // both sides must be in the same order.
        const CPageSplitWnd* const split = FindSplitWnd(page.get());
        for (int place = 0; place < std::ssize(page->panes); ++place) {
            const CPaneFrame* const frame = split ? split->GetPaneFrame(place) : nullptr;
            const auto& tabs = page->GetPane(place)->tabs;
            for (int tab = 0; tab < std::ssize(tabs); ++tab) {
                CModeData* const settings = tabs[tab]->GetCurrentModeData();
                // Tabs without fonts of their own are passed over, so a set in which nothing is
                // reset is not marked as changed.
                if (!settings || !HasOwnFonts(*settings)) continue;
                settings->CModeData::ResetFonts(); // those of a kind also reset its list
                SetPageModified(PageChange::View);
                if (frame && frame->GetPane(tab)->IsReady()) frame->GetPane(tab)->OnFontChanged();
            }
        }
    }
}
