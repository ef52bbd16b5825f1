/*
 * Divides a frame's client area: bars cut strips off the edges, docking panes take their part, and
 * what is left is middle_, where the child frames lie. The order of bars_ is the order in which
 * strips are cut, so docking, dragging and restoring rearrange that list and then call
 * RecalcLayout. A floating bar stays in the list but is passed over, since its window stands in a
 * FloatingFrame. Commands climb from a bar to its owner, and a main frame hands them down through
 * its active child to view and document.
 */
#include "ui/Frame.h"

#include "ui/Around.h"
#include "ui/Docking.h"
#include "ui/Document.h"
#include "ui/Screen.h"
#include "ui/Topmost.h"

namespace
{
// The monitor on which a bar was left may be gone.
CPoint KeepOnScreen(CPoint corner, CSize size)
{
    const CRect rect{corner.x, corner.y, corner.x + size.cx, corner.y + size.cy};
    const CRect screen = MonitorFromRect(rect).workArea;
    // A bar that still overlaps the work area keeps its corner; otherwise its top left corner goes
    // to the centre of the monitor.
    return Intersect(rect, screen).IsEmpty() ? screen.CenterPoint() : corner;
}
} // namespace

// The small window around a bar that floats.
class CFrameWnd::FloatingFrame : public CWnd
{
public:
    FloatingFrame(CFrameWnd& frame, CControlBar& bar) : frame_(frame), bar_(bar) {}

protected:
    // Closing only hides the bar. The small window stays, so that ShowControlBar can show both
    // again.
    void OnClose() override { frame_.ShowControlBar(bar_, false); }
    void OnSize(CSize size) override { bar_.MoveWindow({0, 0, size.cx, size.cy}); }
    // Keys typed while the small window has the keyboard still reach the frame's accelerators and
    // menus.
    bool PreTranslateMessage(const Msg& msg) override { return frame_.PreTranslateMessage(msg); }

private:
    CFrameWnd& frame_;
    CControlBar& bar_;
};

CWnd* CControlBar::GetOwner() const { return owner_ ? owner_.get() : frame_ ? frame_ : GetParent(); }

bool CControlBar::WindowProc(const Msg& msg)
{
    if (CWnd::WindowProc(msg)) return true;
    // Only messages that name a control go on to the owner, and once delivered they count as
    // handled, whatever the owner made of them.
    if (!msg.control || !GetOwner()) return false;
    message::Deliver(GetOwner()->GetSafeHwnd(), msg);
    return true;
}

void CControlBar::OnCommand(CommandId id)
{
    if (!ExecuteCommand(id) && GetOwner()) SendMessage(GetOwner()->GetSafeHwnd(), WM_COMMAND(id));
}

void CControlBar::OnContextMenu(CPoint onScreen)
{
    if (GetOwner()) SendMessage(GetOwner()->GetSafeHwnd(), WM_CONTEXTMENU(onScreen));
}

void CFrameWnd::LoadAccelerators(AcceleratorsId id)
{
    const AcceleratorTable* const table = FindResource(id);
    // The span only points at the table's keys, so the table must outlive its use here. An unknown
    // id leaves no accelerators at all.
    accelerators_ = table ? table->keys : std::span<const Accelerator>();
}

bool CFrameWnd::PreTranslateMessage(const Msg& msg)
{
    // A key is offered to the accelerators first, then to the docking panes, and last to the menus
    // of the bars.
    const auto* const arguments = msg.Get(WM_KEYDOWN);
    if (!arguments) return false;
    const Key key = std::get<0>(*arguments);
    // The held keys must match exactly: Ctrl+Shift+S does not set off an entry for Ctrl+S.
    const auto found = std::ranges::find_if(accelerators_, [&key](const Accelerator& each) {
        return each.key == key.code && each.control == key.held.control && each.shift == key.held.shift &&
               each.alt == key.held.alt;
    });
    // What nobody carries out leaves its key to others.
    if (found != accelerators_.end() && GetCommandFace({found->command}).isHandled) {
        SendMessage(GetSafeHwnd(), WM_COMMAND({found->command}));
        return true;
    }
    for (CWnd* const child : GetChildren()) {
        if (dynamic_cast<CXTPDockingPaneManager*>(child) && child->PreTranslateMessage(msg)) return true;
    }
    // Alt together with Ctrl does not count as a menu key, but F10 does with anything held.
    const bool isMenuKey = key.code == VK_F10 || (key.held.alt && !key.held.control);
    const auto opensMenu = [&key](CControlBar* bar) { return bar->isShown_ && bar->OnMenuKey(key); };
    // Works on a copy of the list, because opening a menu may lead to bars being added or moved.
    // The first shown bar that opens a menu ends the search.
    return isMenuKey && std::ranges::any_of(std::vector(bars_), opensMenu);
}

CString CFrameWnd::GetKeyText(CommandId command) const
{
    const auto found = std::ranges::find(accelerators_, command.value, &Accelerator::command);
    // When a command has several keys, the first one in the table is named.
    if (found == accelerators_.end()) return {};
    return GetKeyName(found->key, {.control = found->control, .shift = found->shift, .alt = found->alt});
}

// The first line of a command's text explains it, the second is its short name.
CString CFrameWnd::GetMessageString(CommandId id) const
{
    const CString text = LoadString(id.value);
    // Without a line break find gives npos, and substr then returns the whole text.
    return text.substr(0, text.find('\n'));
}

void CFrameWnd::SetMessageText(const CString& text)
{
    if (CWnd* const statusBar = GetDlgItem(kStatusBarId)) statusBar->SetWindowText(text);
}

CFrameWnd* CFrameWnd::Of(CWnd& window) { return FindAround<CFrameWnd>(&window); }

void CFrameWnd::AddBar(CControlBar& bar, CControlBar::Side side)
{
    bar.side_ = side;
    bar.frame_ = this;
    bars_.push_back(&bar);
    // A bar added later lies further inside. Its window keeps the parent it has; only the list and
    // the bar's own fields change.
    RecalcLayout();
}

void CFrameWnd::OnDestroy()
{
    // The list is emptied before the bars are told, and without a frame GetOwner falls back to the
    // parent instead of a frame that is going away.
    for (CControlBar* const bar : std::exchange(bars_, {}))
        bar->frame_ = nullptr;
}

void CFrameWnd::ShowControlBar(CControlBar& bar, bool show)
{
    if (bar.isShown_ == show) return;
    bar.isShown_ = show;
    // A floating bar takes no room in the frame, so its small window is shown or hidden and no
    // layout is needed.
    if (bar.side_ == CControlBar::Side::Floating) bar.GetParent()->ShowWindow(show);
    else RecalcLayout();
}

void CFrameWnd::DockBar(CControlBar& bar, CControlBar::Side side)
{
    if (bar.side_ == CControlBar::Side::Floating) {
        // The order matters: the small window is looked up while it is still the parent, and the
        // bar moves out before that window is destroyed, or it would end with it.
        CWnd* const floating = bar.GetParent();
        bar.SetParent(*this);
        floating->DestroyWindow();
    }
    // Taken out and put at the end, the bar becomes the innermost one, even if it stays on the
    // same side.
    std::erase(bars_, &bar);
    bars_.push_back(&bar);
    bar.side_ = side;
    RecalcLayout();
}

void CFrameWnd::FloatBar(CControlBar& bar, CPoint onScreen)
{
    // A floating bar is always measured lying down, which agrees with IsHorizontal.
    const CSize size = bar.CalcFixedLayout(true);
    const CRect rect{onScreen.x, onScreen.y, onScreen.x + size.cx, onScreen.y + size.cy};
    if (bar.side_ == CControlBar::Side::Floating) return bar.GetParent()->MoveWindow(rect);

    auto floating = std::make_unique<FloatingFrame>(*this, bar);
    // If the small window cannot be created, nothing about the bar has changed yet and it stays
    // docked.
    if (!floating->Create({.parent = this, .title = bar.GetWindowText(), .rect = rect, .style = WS_POPUP | WS_CAPTION}))
        return;
    // The keyboard stays with the frame, and so does the mouse that drags the bar.
    ShowBesideWork(*floating);
    bar.SetParent(*floating);
    bar.side_ = CControlBar::Side::Floating;
    bar.MoveWindow({0, 0, size.cx, size.cy});
    // The bar itself may have been hidden by the last layout. While it floats, the small window
    // alone follows isShown_.
    bar.ShowWindow(true);
    GiveToWindow(std::move(floating)).ShowWindow(bar.isShown_);
    // Closes the gap that the bar left at its edge.
    RecalcLayout();
}

// Null over the middle and outside of the frame.
std::optional<CControlBar::Side> CFrameWnd::FindEdge(CPoint onScreen) const
{
    using enum CControlBar::Side;
    constexpr int kReach = 16; // an edge without bars is found too
    const CPoint at = ScreenToClient(onScreen);
    const bool isOutside = !GetClientRect().Inflate(kReach, kReach).Contains(at);
    // Whatever lies between the outer and the inner limit is an edge, including the bars already
    // there.
    if (isOutside || middle_.Inflate(-kReach, -kReach).Contains(at)) return {};
    // Top and bottom go before left and right, so they win the corners. With a middle from (0, 50)
    // to (800, 400), the point (5, 60) gives Top, because 60 is less than 50 + 16.
    if (at.y < middle_.top + kReach) return Top;
    if (at.y >= middle_.bottom - kReach) return Bottom;
    return at.x < middle_.left + kReach ? Left : Right;
}

void CFrameWnd::DragBar(CControlBar& bar, CPoint mouseOnScreen, CPoint corner)
{
    const auto edge = FindEdge(mouseOnScreen);
    // Where the bar may neither dock nor float, it stays as it was.
    if (!edge || !bar.MayStandAt(*edge)) {
        if (bar.MayStandAt(CControlBar::Side::Floating)) FloatBar(bar, corner);
        return;
    }
    // Docking again on the same side would throw the bar to the end of the list with each move of
    // the mouse.
    if (bar.side_ != *edge) DockBar(bar, *edge);
    // Onto another bar of this edge: it takes that one's place.
    const auto other = std::ranges::find_if(bars_, [&](const CControlBar* each) {
        return each != &bar && each->SharesRow() && each->side_ == *edge && each->isShown_ &&
               each->GetWindowRect().Contains(mouseOnScreen);
    });
    if (other == bars_.end()) return;
    // Looked up only now, since DockBar may have rearranged the list. The bar must be one of this
    // frame's.
    const auto self = std::ranges::find(bars_, &bar);
    // The bars between the two close up by one place. From A B C D, dragging A onto C gives B C A
    // D, and dragging D onto B gives A D B C.
    if (self < other) std::rotate(self, self + 1, other + 1);
    else std::rotate(other, self, self + 1);
    RecalcLayout();
}

CString CFrameWnd::GetBarState() const
{
    std::vector<CString> bars;
    for (const CControlBar* const bar : bars_) {
        const CPoint at = bar->GetWindowRect().TopLeft();
        const int side = static_cast<int>(bar->side_);
        // Five numbers for each bar, in list order: "59393 1 1 0 580" is the status bar at the
        // bottom, shown, at (0, 580). The side is stored as its number, so the order of the
        // enumerators must not change.
        bars.push_back(Format("%d %d %d %d %d", bar->GetDlgCtrlID(), side, bar->isShown_, at.x, at.y));
    }
    return Join(bars, ";");
}

void CFrameWnd::SetBarState(std::string_view state)
{
    // Declared first and so destroyed last: the one layout comes after the bars have their final
    // order.
    const LayoutPause pause(*this);
    std::vector<CControlBar*> unmentioned = bars_;
    for (const CString& stored : Split(state, ";")) {
        const std::vector<CString> values = Split(stored, " ");
        if (values.size() != 5) continue;
        const auto bar = std::ranges::find(bars_, ToInt(values[0]), &CWnd::GetDlgCtrlID);
        const auto side = static_cast<CControlBar::Side>(ToInt(values[1]));
        // Entries for unknown bars or sides are passed over, and such a bar keeps its place.
        if (bar == bars_.end() || side < CControlBar::Side::Top || side > CControlBar::Side::Floating) continue;
        // DockBar rearranges bars_, after which the iterator would no longer stand for this bar;
        // the reference still does.
        CControlBar& known = **bar;
        std::erase(unmentioned, &known);
        const CPoint corner{ToInt(values[3]), ToInt(values[4])};
        // Each docked bar goes to the end of the list, so reading the entries in turn rebuilds the
        // stored order.
        if (side == CControlBar::Side::Floating) FloatBar(known, KeepOnScreen(corner, known.CalcFixedLayout(true)));
        else DockBar(known, side);
        // Comes after the placing, because the side decides whether the small window or the layout
        // is affected.
        ShowControlBar(known, ToInt(values[2]) != 0);
    }
    // Bars that are newer than the text stand inside of the others.
    std::ranges::stable_partition(bars_, [&](CControlBar* bar) { return std::ranges::count(unmentioned, bar) == 0; });
}

CFrameWnd::LayoutPause::~LayoutPause()
{
    // Pauses may be nested; only the end of the last one lays out.
    if (--frame_.layoutPauses_ == 0) frame_.RecalcLayout();
}

// Each takes a strip of what is left, from the outside in; those that share a row stand in one strip.
void CFrameWnd::RecalcLayout()
{
    if (!GetSafeHwnd() || layoutPauses_ > 0) return;
    // The middle starts as the whole client area, and PlaceRow and the panes shrink it. The old
    // one is kept for comparison.
    const CRect before = std::exchange(middle_, GetClientRect());
    std::vector<CControlBar*> row;
    for (CControlBar* const bar : bars_) {
        if (bar->side_ == CControlBar::Side::Floating) continue;
        // A bar that wants no room is hidden while isShown_ stays true, so it returns with the
        // first layout in which it wants some.
        const bool takesRoom = bar->isShown_ && bar->CalcFixedLayout(bar->IsHorizontal()) != CSize{};
        bar->ShowWindow(takesRoom);
        if (!takesRoom) continue;
        // Only neighbours in the list can share a row: a left bar between two top bars splits them
        // into two strips. PlaceRow leaves the row empty for the next bar.
        if (!row.empty() && (!bar->SharesRow() || !row.front()->SharesRow() || row.front()->side_ != bar->side_)) {
            PlaceRow(row, row.front()->side_);
        }
        row.push_back(bar);
    }
    if (!row.empty()) PlaceRow(row, row.front()->side_);
    for (CWnd* const child : GetChildren()) {
        if (auto* const docking = dynamic_cast<CXTPDockingPaneManager*>(child))
            middle_ = docking->RecalcLayout(middle_);
    }
    if (middle_ != before) OnLayout(middle_);
}

void CFrameWnd::PlaceRow(std::vector<CControlBar*>& row, CControlBar::Side side)
{
    using enum CControlBar::Side;
    const bool horizontal = side == Top || side == Bottom;
    while (!row.empty()) {
        // As many as there is room for; the next row takes the others.
        const int room = horizontal ? middle_.Width() : middle_.Height();
        int used = 0;
        int thickness = 0;
        std::size_t count = 0;
        for (; count < row.size(); ++count) {
            const CSize size = row[count]->CalcFixedLayout(horizontal);
            const int length = horizontal ? size.cx : size.cy;
            // The first bar is taken even if it is too long, or the loop would never end. With
            // room for 300, bars of 120, 120 and 100 make a row of two, and the third starts the
            // next.
            if (count > 0 && used + length > room) break;
            used += length;
            thickness = std::max(thickness, horizontal ? size.cy : size.cx);
        }
        // The strip and the new middle meet at one line: a top strip from 0 with thickness 28 ends
        // at 28, where the middle then begins.
        CRect strip = middle_;
        switch (side) {
        case Top: middle_.top = strip.bottom = strip.top + thickness; break;
        case Bottom: middle_.bottom = strip.top = strip.bottom - thickness; break;
        case Left: middle_.left = strip.right = strip.left + thickness; break;
        default: middle_.right = strip.left = strip.right - thickness; break;
        }
        for (std::size_t i = 0; i < count; ++i) {
            const CSize size = row[i]->CalcFixedLayout(horizontal);
            // The last bar of a strip gets all the length that is left, a single one therefore the
            // whole edge. The others get just the length they asked for.
            CRect place = strip;
            if (i + 1 < count)
                (horizontal ? place.right : place.bottom) = horizontal ? strip.left + size.cx : strip.top + size.cy;
            row[i]->MoveWindow(place);
            (horizontal ? strip.left : strip.top) += horizontal ? size.cx : size.cy;
        }
        row.erase(row.begin(), row.begin() + static_cast<std::ptrdiff_t>(count));
    }
}

bool CMDIChildWnd::Create(CMDIFrameWnd& owner, std::unique_ptr<CView> view)
{
    // Must be set before anything can fail, because OnDestroy uses it without asking.
    frame_ = &owner;
    // Created without WS_VISIBLE: the child stays hidden until MDIActivate shows it.
    if (!CWnd::Create({.parent = &owner, .rect = owner.GetMiddle(), .style = WS_CHILD})) return false;
    if (!view->Create({.parent = this, .rect = GetClientRect(), .style = WS_CHILD | WS_VISIBLE})) {
        DestroyWindow();
        return false;
    }
    view_ = &GiveToWindow(std::move(view));
    // Entered last, so the frame never lists a child without a view. Remove does no harm to one
    // that was not entered.
    owner.children_.push_back(this);
    return true;
}

CDocument* CMDIChildWnd::GetActiveDocument() const { return view_ ? view_->GetDocument() : nullptr; }

std::vector<CCmdTarget*> CMDIChildWnd::GetSubTargets()
{
    if (!view_) return {};
    return view_->GetDocument() ? std::vector<CCmdTarget*>{view_, view_->GetDocument()}
                                : std::vector<CCmdTarget*>{view_};
}

void CMDIChildWnd::OnSize(CSize size)
{
    // A size may arrive while there is no view yet.
    if (view_) view_->MoveWindow({0, 0, size.cx, size.cy});
}

void CMDIChildWnd::OnDestroy()
{
    frame_->Remove(*this);
    // The view ends with this window, so GetActiveDocument and GetSubTargets must find none from
    // here on.
    view_ = nullptr;
}

void CMDIFrameWnd::MDIActivate(CMDIChildWnd& child)
{
    // Exchanged before anyone is told, so MDIGetActive already names the new child during the
    // calls below. Activating the one in front does nothing.
    CMDIChildWnd* const last = std::exchange(active_, &child);
    if (last == &child) return;
    // The new child is in place and visible before the last one is hidden, so the middle is not
    // bare in between.
    child.MoveWindow(GetMiddle());
    child.ShowWindow(true);
    if (last) {
        last->ShowWindow(false);
        if (last->view_) last->view_->OnActivateView(false);
        last->OnMDIActivate(false);
    }
    child.OnMDIActivate(true);
    if (child.view_) child.view_->OnActivateView(true);
}

std::vector<CCmdTarget*> CMDIFrameWnd::GetSubTargets()
{
    return active_ ? std::vector<CCmdTarget*>{active_} : std::vector<CCmdTarget*>{};
}

void CMDIFrameWnd::OnLayout(const CRect& middle)
{
    // The hidden ones too: they are laid out before they are shown.
    for (CMDIChildWnd* const child : std::vector(children_))
        child->MoveWindow(middle);
}

void CMDIFrameWnd::OnSetFocus()
{
    if (active_ && active_->view_) active_->view_->SetFocus();
}

bool CMDIFrameWnd::SaveAllModified()
{
    std::vector<CDocument*> asked;
    // While a document asks the user, others may close.
    for (const auto& child : std::vector<WndPtr<CMDIChildWnd>>(children_.begin(), children_.end())) {
        CDocument* const document = child ? child->GetActiveDocument() : nullptr;
        // Several children may show the same document, which is asked only the first time; a child
        // that has closed meanwhile gives none.
        if (!document || std::ranges::find(asked, document) != asked.end()) continue;
        asked.push_back(document);
        // The first refusal ends the round, and the documents after it are not asked.
        if (!document->SaveModified()) return false;
    }
    return true;
}

void CMDIFrameWnd::Remove(CMDIChildWnd& child)
{
    std::erase(children_, &child);
    // No other child comes to the front by itself; that takes another MDIActivate.
    if (active_ == &child) active_ = nullptr;
}
