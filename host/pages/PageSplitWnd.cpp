/*
 * Shows the places of a page as frames in a split window and keeps three things in step: the panes
 * in page_, the windows in frames_, and the area with its cells in the base class. A cell's index
 * is not its place number, because StoreLayout sorts the panes; frames and places are matched by
 * the address of the PagePane. Splitting and deleting prepare a new area and cell list and hand
 * them to Divide. Changes of layout end in TellChange, which stores them in the page and informs
 * the parent.
 */
#include "pages/PageSplitWnd.h"

#include "base/AppSettings.h"
#include "draw/ColorSet.h"
#include "frame/MainFrame.h"
#include "model/Page.h"
#include "panes/OwnerColors.h"
#include "panes/PaneFrame.h"
#include "ui/DC.h"

namespace
{
constexpr int kUndoDepth = 10;

CPaneFrame& AsFrame(CWnd* cell) { return static_cast<CPaneFrame&>(*cell); }

CArea GetStoredArea(const PageData& page)
{
    const CPageArea stored = page.GetArea();
    std::vector<CRect> places;
    for (int place = 0; place < stored.GetCount(); ++place)
        places.push_back(stored.GetRect(place));
    return {stored.GetSize(), places};
}

int FindIndex(const PageData& page, const PagePane& place)
{
    // Compares addresses, not contents, so two equal places are still told apart. Gives -1 for a
    // place that is not in this page.
    const auto found = std::ranges::find(page.panes, &place, &Owned<PagePane>::get);
    return found == page.panes.end() ? -1 : static_cast<int>(found - page.panes.begin());
}
} // namespace

CPageSplitWnd::CPageSplitWnd(PageData& page) : page_(page) { SetAccMoveWindow(GetAppSettings().placesFollowBars); }

// Destroyed here, while the members and this class's OnDestroy still exist; in the base destructor
// the override would no longer be called.
CPageSplitWnd::~CPageSplitWnd() { DestroyWindow(); }

bool CPageSplitWnd::OnCreate() { return CreateCells(); }

bool CPageSplitWnd::CreateCells()
{
    CArea area = GetStoredArea(page_);
    // The frames are created at the size of the window, while SetCells gets the area in its stored
    // size.
    const CArea shown = area.Scale(GetClientRect().Size());
    std::vector<CWnd*> cells;
    for (int place = 0; place < area.GetCount(); ++place) {
        cells.push_back(AddFrame(*page_.GetPane(place), shown.GetRect(place)));
        if (!cells.back()) return false;
    }
    SetCells(std::move(area), std::move(cells));
    return true;
}

void CPageSplitWnd::DestroyCells()
{
    undo_.clear();
    // A copy, since SetCells empties the list before the loop has used it. The undo steps go too,
    // because they belong to these cells.
    const std::vector<CWnd*> cells = GetCells();
    SetCells({}, {});
    for (CWnd* const cell : cells)
        RemoveFrame(AsFrame(cell));
}

bool CPageSplitWnd::ReplacePlaces(CSize size, std::vector<Owned<PagePane>> places)
{
    // First, because the frames refer to places in page_.panes, which are replaced below.
    DestroyCells();
    page_.size = size;
    page_.panes = std::move(places);
    page_.activePane = 0;
    page_.zoom = false;
    return CreateCells();
}

void CPageSplitWnd::OnDestroy()
{
    std::ranges::for_each(frames_, &CPaneFrame::SuspendAll);
    SetCells({}, {});
}

CPaneFrame* CPageSplitWnd::AddFrame(PagePane& place, const CRect& rect)
{
    auto frame = std::make_unique<CPaneFrame>();
    // A frame joins frames_ only once it has a window; one that fails is deleted on return.
    if (!frame->Create(*this, place, rect)) return nullptr;
    return frames_.emplace_back(std::move(frame)).get();
}

void CPageSplitWnd::RemoveFrame(CPaneFrame& frame)
{
    const int place = FindPlace(frame);
    frame.SuspendAll();
    frame.DestroyWindow();
    // The place is moved aside, not deleted: the frame object remains in frames_ and still refers
    // to it. RemovePane then takes out the empty entry left behind.
    deletedPlaces_.push_back(std::exchange(page_.panes[place], {}));
    page_.RemovePane(place);
}

CPaneFrame* CPageSplitWnd::GetPaneFrame(int place) const
{
    const PagePane* const wanted = page_.GetPane(place);
    for (CWnd* const cell : GetCells()) {
        if (&AsFrame(cell).GetPlace() == wanted) return &AsFrame(cell);
    }
    return nullptr;
}

CPaneFrame* CPageSplitWnd::GetActiveFrame() const { return GetPaneFrame(page_.activePane); }

int CPageSplitWnd::FindPlace(const CPaneFrame& frame) const { return FindIndex(page_, frame.GetPlace()); }

std::vector<CPaneFrame*> CPageSplitWnd::GetFrames() const
{
    // In the order of the page's panes, not of the cells. Places without a frame are left out.
    std::vector<CPaneFrame*> frames;
    for (int place = 0; place < std::ssize(page_.panes); ++place) {
        if (CPaneFrame* const frame = GetPaneFrame(place)) frames.push_back(frame);
    }
    return frames;
}

int CPageSplitWnd::GetActiveCell() const
{
    // Without an active frame this is the number of cells, not a valid index, so callers test
    // GetActiveFrame first.
    return static_cast<int>(std::ranges::find(GetCells(), GetActiveFrame()) - GetCells().begin());
}

bool CPageSplitWnd::CanSplit(Division division, int parts) const
{
    // The split place itself becomes one of the parts: three places, one of them split in three,
    // make five.
    const bool hasRoom = std::ssize(page_.panes) + parts - 1 <= kMaxPanes;
    return hasRoom && GetActiveFrame() && GetShownArea().CanSplit(GetActiveCell(), division, parts);
}

bool CPageSplitWnd::Split(Division division, int parts)
{
    if (!CanSplit(division, parts)) return false;
    CArea area = GetShownArea();
    area.Split(GetActiveCell(), division, parts);
    std::vector<CWnd*> cells = GetCells();
    // New cells follow the old ones, so the cells from this index on are those to undo or to
    // initialize.
    const int firstNew = static_cast<int>(cells.size());
    for (int cell = firstNew; cell < area.GetCount(); ++cell) {
        page_.InsertPane({});
        cells.push_back(AddFrame(*page_.panes.back(), area.GetRect(cell)));
        if (cells.back()) continue;

        // The pane just added has no frame and is removed directly; the new ones before it go with
        // their frames, last first. SetCells has not been called yet, so the window keeps its
        // former division.
        page_.RemovePane(cell);
        while (--cell >= firstNew)
            RemoveFrame(AsFrame(cells[cell]));
        return false;
    }
    Divide(std::move(area), cells, *cells[firstNew]);
    // After Divide, when the new frames belong to the window and their places are stored.
    for (CWnd* const cell : std::span(cells).subspan(firstNew))
        AsFrame(cell).OnInitialUpdate();
    return true;
}

bool CPageSplitWnd::CanDeletePlace() const { return GetActiveFrame() && GetArea().CanMerge(GetActiveCell()); }

void CPageSplitWnd::DeletePlace()
{
    if (!CanDeletePlace()) return;
    const int cell = GetActiveCell();
    CArea area = GetArea();
    std::vector<CWnd*> cells = GetCells();
    RemoveFrame(AsFrame(cells[cell]));
    // Before Merge's result is used, which counts cells without the deleted one.
    cells.erase(cells.begin() + cell);
    const CWnd& heir = *cells[area.Merge(cell)];
    Divide(std::move(area), std::move(cells), heir);
}

void CPageSplitWnd::Divide(CArea area, std::vector<CWnd*> cells, const CWnd& active)
{
    undo_.clear();
    // Looked up now, since adding or removing panes may have shifted the numbers. Former areas
    // have another number of cells, so the undo steps are void.
    page_.activePane = FindPlace(static_cast<const CPaneFrame&>(active));
    SetCells(std::move(area), std::move(cells));
    // Only among several places does a frame have the button that enlarges it.
    std::ranges::for_each(GetFrames(), &CPaneFrame::RecalcLayout);
    TellChange();
}

void CPageSplitWnd::TellChange()
{
    // Stored before the message, so that the parent finds the new layout in the page.
    StoreLayout();
    SendMessage(GetParent()->GetSafeHwnd(), WM_PLACESCHANGED());
}

void CPageSplitWnd::StoreLayout()
{
    page_.size = GetArea().GetSize();
    for (int cell = 0; cell < GetArea().GetCount(); ++cell) {
        for (const Owned<CPaneDescriptor>& tab : AsFrame(GetCells()[cell]).GetPlace().tabs)
            tab->rect = GetArea().GetRect(cell);
    }
    if (!page_.content.empty()) return; // its rules name places by their numbers

    // Sorting moves the owning pointers but not the panes, so this reference holds and its new
    // index can be found afterwards.
    const PagePane& active = *page_.GetActivePane();
    // From top to bottom, then from left to right: places at top 0, left 0, at top 0, left 500 and
    // at top 300, left 0 become 0, 1 and 2.
    std::ranges::sort(page_.panes, {}, [](const Owned<PagePane>& place) {
        const CRect& rect = place->GetActiveTab()->rect;
        return std::pair(rect.top, rect.left);
    });
    page_.activePane = FindIndex(page_, active);
}

bool CPageSplitWnd::IsMaximized() const { return page_.zoom; }

void CPageSplitWnd::SetMaximized(bool maximized)
{
    CancelDrag();
    page_.zoom = maximized;
    PlaceCells();
    std::ranges::for_each(GetFrames(), &CPaneFrame::RecalcLayout);
}

void CPageSplitWnd::PlaceCells()
{
    CPaneFrame* const active = GetActiveFrame();
    // The negative amount shrinks the rectangle, leaving a border around the enlarged place.
    if (IsMaximized() && active) active->MoveWindow(GetClientRect().Inflate(-CArea::kBorder, -CArea::kBorder));
    else CKYSplitWnd::PlaceCells();
    for (CPaneFrame* const frame : GetFrames())
        frame->ShowWindow(!IsMaximized() || frame == active);
}

bool CPageSplitWnd::CanMoveBars() const
{
    const CPaneFrame* const active = GetActiveFrame();
    const PageModel* const pages = active ? active->GetPageModel() : nullptr;
    // Without an active frame there is no page model to ask for the lock, and the bars stay put.
    return pages && !pages->lock && !IsMaximized();
}

void CPageSplitWnd::OnTracking(bool tracking)
{
    for (const CPaneFrame* const frame : GetFrames()) {
        if (CPaneWnd* const pane = frame->GetCurrentPaneWnd()) pane->OnSplitterTracking(tracking);
    }
}

void CPageSplitWnd::OnBarMoved(const CArea& former)
{
    // Drops the oldest step when ten are held. What is pushed is the area from before the move.
    if (undo_.size() == kUndoDepth) undo_.erase(undo_.begin());
    undo_.push_back(former);
    TellChange();
}

void CPageSplitWnd::RestorePositions()
{
    if (undo_.empty()) return;
    // Only areas are restored. They fit the present cells because Divide and DestroyCells clear
    // the steps whenever the cells change.
    SetCells(undo_.back(), GetCells());
    undo_.pop_back();
    TellChange();
}

// Also on a locked page: the lock is for bars that the mouse may drag by mistake.
std::optional<SplitBar> CPageSplitWnd::FindRightBar(const CPaneFrame& frame) const
{
    const auto cell = std::ranges::find(GetCells(), &frame);
    if (cell == GetCells().end() || IsMaximized()) return {};
    const CArea area = GetShownArea();
    const CRect rect = area.GetRect(static_cast<int>(cell - GetCells().begin()));
    // Looks at the middle of the frame's right edge: a frame from y 0 to 200 that ends at x 300 is
    // tested at (300, 100). A bar between rows does not count.
    const std::optional<SplitBar> bar = area.FindBar({rect.right, rect.CenterPoint().y}, CArea::Reach::ShortestPiece);
    return bar && bar->division == Division::Columns ? bar : std::nullopt;
}

void CPageSplitWnd::MovePaneEdge(const CPaneFrame& frame, int by)
{
    const std::optional<SplitBar> bar = FindRightBar(frame);
    if (!bar) return;
    CArea area = GetShownArea();
    // Keeps the bar within its range: from 300, a move by 50 with most at 320 ends at 320. Unlike
    // a drag, this leaves no undo step.
    area.MoveBar(*bar, std::max(bar->least, std::min(bar->position + by, bar->most)));
    SetCells(std::move(area), GetCells());
    TellChange();
}

COLORREF CPageSplitWnd::GetTrackerColor() const { return GetOwnerColorSet(*this).GetColor(color::ActiveBorder); }

void CPageSplitWnd::OnEraseBkgnd(CDC& dc)
{
    // Alone on the screen, places have no borders: only the bars part them.
    const CMainFrame* const main = GetOwnerFrame(*this);
    const bool standsAlone = main && main->IsFullScreenNoToolbar();
    const CColorSet& colors = GetOwnerColorSet(*this);
    dc.FillSolidRect(GetClientRect(), colors.GetColor(standsAlone ? color::InactiveBorder : color::PageGround));
}
