/*
 * Arranges panes around a host's own content, and lets the user dock, float, hide, close and drag
 * them. The places form a tree: a split has a docked part and a rest with a splitter between them,
 * and a leaf holds panes as tabs or, without any, stands for the client area. User actions first
 * ask the host, which can refuse, then change the tree or a pane's state, and tell the host
 * afterwards. A change of state ends in Relayout, which turns to the host; RecalcLayout then
 * divides the area it is given and returns what is left for the client.
 */
#include "ui/inside/DockingParts.h"

#include "ui/ClickAside.h"
#include "ui/Frame.h"
#include "ui/Seen.h"
#include "ui/Topmost.h"
#include "ui/inside/Visits.h"
#include "ui/inside/WindowWidget.h"

namespace
{
// The client area counts with this least extent when a splitter's place is worked out.
constexpr int kLeastClient = 40;
// How near to an edge a dragged pane must be to dock there.
constexpr int kEdgeReach = 24;
// The order counts: strips at the top and bottom are cut off first and take the full width, and
// where two edges meet, FindTarget tries the top or bottom first.
constexpr DockSide kSides[] = {DockSide::Top, DockSide::Bottom, DockSide::Left, DockSide::Right};
} // namespace

// Takes a strip off one side of the rectangle, which shrinks by it, and returns the strip. Cutting
// 30 from the left of 0 to 100 returns 0 to 30 and leaves 30 to 100.
CRect CutOff(CRect& rect, DockSide side, int thickness)
{
    // Never more than there is; the inner max keeps the bounds of clamp in order even for a
    // rectangle turned inside out.
    thickness = std::clamp(thickness, 0, std::max(0, Across(rect.Size(), side)));
    CRect strip = rect;
    switch (side) {
    case DockSide::Left: strip.right = rect.left += thickness; break;
    case DockSide::Right: strip.left = rect.right -= thickness; break;
    case DockSide::Top: strip.bottom = rect.top += thickness; break;
    case DockSide::Bottom: strip.top = rect.bottom -= thickness; break;
    }
    return strip;
}

bool CXTPDockingPaneManager::Node::IsShown(bool hidesClient) const
{
    if (IsSplit()) return docked->IsShown(hidesClient) || rest->IsShown(hidesClient);
    // A leaf without tabs is the client's. One with panes takes room only if at least one is
    // docked; floating, hidden and closed panes keep their place in the tree without showing
    // there.
    return tabs.empty() ? !hidesClient : std::ranges::count(tabs, State::Docked, &CXTPDockingPane::GetState) > 0;
}

std::pair<int, int> CXTPDockingPaneManager::Node::GetLimits(DockSide across, bool hidesClient) const
{
    constexpr int kAny = 32000;
    if (!IsShown(hidesClient)) return {0, 0};
    // Of several tabs only the front one sets the limits, so they can change with the chosen tab.
    if (!IsSplit())
        return front ? std::pair(Across(front->least_, across), Across(front->most_, across))
                     : std::pair(kLeastClient, kAny);
    const auto [least, most] = docked->GetLimits(across, hidesClient);
    const auto [otherLeast, otherMost] = rest->GetLimits(across, hidesClient);
    // Parts side by side along the measured direction add up, others share it and the larger limit
    // holds. A pane of 50 to 200 beside the client gives 90 to 32200 along the split and 50 to
    // 32000 across it.
    if (IsBeside(side) == IsBeside(across)) return {least + otherLeast, most + otherMost};
    return {std::max(least, otherLeast), std::max(most, otherMost)};
}

// Returns the pointer that owns the found node, so that the caller can put another node in its
// place. Null as the pane looks for the client's leaf. The first argument has to be the owner of
// this very node.
std::unique_ptr<CXTPDockingPaneManager::Node>* CXTPDockingPaneManager::Node::Find(std::unique_ptr<Node>& self,
                                                                                  const CXTPDockingPane* pane)
{
    if (!IsSplit()) return (pane ? std::ranges::count(tabs, pane) > 0 : tabs.empty()) ? &self : nullptr;
    std::unique_ptr<Node>* const found = docked->Find(docked, pane);
    return found ? found : rest->Find(rest, pane);
}

// The tree begins as one empty leaf, the client's, and later changes keep that leaf in it.
CXTPDockingPaneManager::CXTPDockingPaneManager()
    : root_(std::make_unique<Node>()), preview_(std::make_unique<Preview>())
{
    for (const DockSide side : kSides)
        strips_[static_cast<int>(side)] = std::make_unique<HiddenStrip>(*this, side);
    On(WM_DOCKINGLAYOUT, &CXTPDockingPaneManager::Relayout);
}

CXTPDockingPaneManager::~CXTPDockingPaneManager() = default;

bool CXTPDockingPaneManager::InstallDockingPanes(CWnd& host)
{
    // The manager is a window itself, though it shows nothing: it receives the posted layout
    // message and the mouse during a drag.
    const CreateStruct unseen{.parent = &host, .style = WS_CHILD};
    const auto create = [&unseen](const auto& strip) { return strip->Create(unseen); };
    return Create(unseen) && preview_->Create(unseen) && std::ranges::all_of(strips_, create);
}

// Its host may live on, with another manager.
void CXTPDockingPaneManager::OnDestroy()
{
    ReleaseCapture();
    slid_ = nullptr;
    root_ = std::make_unique<Node>();
    // A floating pane goes with the window around it; any other is destroyed itself.
    for (const auto& pane : panes_)
        (pane->IsFloating() && pane->GetParent() ? *pane->GetParent() : *pane).DestroyWindow();
    for (const auto& strip : strips_)
        strip->DestroyWindow();
    preview_->DestroyWindow();
}

std::unique_ptr<CXTPDockingPane> CXTPDockingPaneManager::CreatePaneObject(int)
{
    return std::make_unique<CXTPDockingPane>();
}

CXTPDockingPane& CXTPDockingPaneManager::CreatePane(int id, CSize size, DockSide side, CXTPDockingPane* neighbour)
{
    // The pane belongs to this list from here on, also while it is closed or floating; the tree
    // only points to it.
    CXTPDockingPane& pane = *panes_.emplace_back(CreatePaneObject(id));
    pane.manager_ = this;
    pane.size_ = size;
    pane.Create({.parent = GetParent(), .id = id, .style = WS_CHILD, .doubleClicks = true});
    // Without a neighbour the whole tree is split, so the pane goes along the full edge.
    Insert(neighbour ? FindPlace(neighbour) : root_, pane, side);
    // Not at once: its owner has yet to give it its options, or to close it.
    PostMessage(GetSafeHwnd(), WM_DOCKINGLAYOUT());
    return pane;
}

CXTPDockingPane* CXTPDockingPaneManager::FindPane(int id) const
{
    const auto found = std::ranges::find(panes_, id, &CWnd::GetDlgCtrlID);
    return found == panes_.end() ? nullptr : found->get();
}

// Gives the owning pointer itself, for Insert to replace. A pane that is not in the tree leads to
// the root.
std::unique_ptr<CXTPDockingPaneManager::Node>& CXTPDockingPaneManager::FindPlace(const CXTPDockingPane* pane)
{
    std::unique_ptr<Node>* const place = root_->Find(root_, pane);
    return place ? *place : root_;
}

// Puts a new split where the given node was and makes that node its rest. With A docked left of
// the client and B then inserted at the top of the root, B spans everything and A keeps only the
// height below it.
void CXTPDockingPaneManager::Insert(std::unique_ptr<Node>& beside, CXTPDockingPane& pane, DockSide side)
{
    auto split = std::make_unique<Node>();
    split->docked = std::make_unique<Node>(Node{.tabs = {&pane}, .front = &pane});
    split->side = side;
    split->size = Across(pane.size_, side);
    split->splitter = std::make_unique<Splitter>(*this, *split);
    split->splitter->Create({.parent = GetParent(), .style = WS_CHILD});
    // Beside another pane it takes that one's side, from which it will slide out when hidden. This
    // has to be read before the node is moved away below.
    pane.side_ = beside->front ? beside->front->side_ : side;
    split->rest = std::move(beside);
    beside = std::move(split);
}

// A place that loses its last tab goes, and the other part of its split takes all the room.
void CXTPDockingPaneManager::Extract(CXTPDockingPane& pane)
{
    Node& place = *FindPlace(&pane);
    std::erase(place.tabs, &pane);
    place.front = place.tabs.empty() ? nullptr : place.tabs.front();
    const auto prune = [&place](const auto& self, std::unique_ptr<Node>& node) -> void {
        if (!node->IsSplit()) return;
        // The remaining part moves up into the pointer that owned the split, and the split is
        // deleted with the empty place. From here on the reference to that place must not be used.
        if (node->docked.get() == &place) node = std::move(node->rest);
        else if (node->rest.get() == &place) node = std::move(node->docked);
        else self(self, node->docked), self(self, node->rest);
    };
    if (place.tabs.empty()) prune(prune, root_);
}

void CXTPDockingPaneManager::DockPane(CXTPDockingPane& pane, DockSide side, CXTPDockingPane* neighbour)
{
    if (neighbour == &pane) return;
    Extract(pane);
    // Looked up only after Extract, which may have moved the neighbour's node to another owner.
    Insert(neighbour ? FindPlace(neighbour) : root_, pane, side);
    SetState(pane, State::Docked);
}

void CXTPDockingPaneManager::DockPaneAtClient(CXTPDockingPane& pane, DockSide side)
{
    Extract(pane);
    // Splits the client's own leaf, so the pane lies innermost, next to the client, inside all the
    // others.
    Insert(FindPlace(nullptr), pane, side);
    SetState(pane, State::Docked);
}

void CXTPDockingPaneManager::AttachPane(CXTPDockingPane& pane, CXTPDockingPane& to)
{
    if (&to == &pane) return;
    Extract(pane);
    FindPlace(&to)->tabs.push_back(&pane);
    // The tabs of one place share a side, and SetState then brings the new one to the front.
    pane.side_ = to.side_;
    SetState(pane, State::Docked);
}

void CXTPDockingPaneManager::FloatPane(CXTPDockingPane& pane, const CRect& onScreen)
{
    // One that floats already is only moved, without a change of state or a new window.
    if (pane.IsFloating()) return pane.GetParent()->MoveWindow(MoveOntoScreen(onScreen));
    pane.floatRect_ = onScreen;
    SetState(pane, State::Floating);
}

void CXTPDockingPaneManager::HidePane(CXTPDockingPane& pane) { SetState(pane, State::Hidden); }

void CXTPDockingPaneManager::ClosePane(CXTPDockingPane& pane) { SetState(pane, State::Closed); }

void CXTPDockingPaneManager::ShowPane(CXTPDockingPane& pane)
{
    // A closed pane returns to the state it had before. For a docked one that is open, setting the
    // same state again brings its tab to the front.
    SetState(pane, pane.IsClosed() ? pane.stateBeforeClosing_ : pane.state_);
    if (pane.IsHidden()) Slide(&pane);
}

void CXTPDockingPaneManager::SetPaneSize(CXTPDockingPane& pane, CSize size)
{
    pane.size_ = size;
    const auto set = [&](const auto& self, Node& node) -> void {
        if (!node.IsSplit()) return;
        // Each split that has the pane somewhere in its docked part takes the size in its own
        // direction; where it lies in the rest, the splitter stays.
        if (node.docked->Find(node.docked, &pane)) node.size = Across(size, node.side);
        self(self, *node.docked), self(self, *node.rest);
    };
    set(set, *root_);
    Relayout();
}

void CXTPDockingPaneManager::HideClient(bool hide)
{
    hidesClient_ = hide;
    Relayout();
}

void CXTPDockingPaneManager::SetState(CXTPDockingPane& pane, State state)
{
    // After the windows have gone a pane keeps its state.
    if (!GetSafeHwnd()) return;
    const State before = std::exchange(pane.state_, state);
    // Closing a closed pane again must not overwrite the state to which ShowPane returns.
    if (before != State::Closed) pane.stateBeforeClosing_ = before;
    if (slid_ == &pane) slid_ = nullptr;
    // Noted before anything is hidden or gets another parent, as that can take the focus away. The
    // pointer becomes null if the field ends on the way.
    const WndPtr<CWnd> focus = HoldsFocus(pane) ? GetFocus() : nullptr;
    if (state != State::Docked && state != State::Floating) pane.ShowWindow(false);
    if (state == State::Docked) FindPlace(&pane)->front = &pane;
    // PlaceTabs fills it again if the pane is docked, so one that has left a group does not keep
    // its old tabs.
    pane.tabs_.clear();
    // Only on a real change, and before Relayout, which needs a docked pane to be back inside the
    // host.
    if (state != before && before == State::Floating) EndFloating(pane);
    if (state != before && state == State::Floating) BeginFloating(pane);
    Relayout();
    if (focus && pane.IsWindowVisible()) GiveKeyboard(*focus);
}

void CXTPDockingPaneManager::BeginFloating(CXTPDockingPane& pane)
{
    auto made = std::make_unique<FloatingWnd>(pane);
    if (!made->Create({.parent = GetParent(), .rect = MoveOntoScreen(pane.floatRect_), .style = WS_POPUP})) return;
    CWnd& floating = GiveToWindow(std::move(made));
    floating.SetWindowText(pane.GetWindowText());
    ShowBesideWork(floating);
    pane.ShowWindow(false); // or the host would keep a field of another window for his return
    pane.SetParent(floating);
    // Leaves the border of the floating window free around the pane.
    pane.MoveWindow(floating.GetClientRect().Inflate(-CFrameDrag::kBorder, -CFrameDrag::kBorder));
    Reveal(pane);
    if (pane.options_ & CXTPDockingPane::StaysInSight) pane.SetPinned(pane.isPinned_);
    floating.ShowWindow(true);
}

// Who has come to it only by the click that ends it goes on in the field where he was.
void CXTPDockingPaneManager::EndFloating(CXTPDockingPane& pane)
{
    CWnd& floating = *pane.GetParent();
    // Kept for the next time it floats.
    pane.floatRect_ = floating.GetWindowRect();
    pane.ShowWindow(false);
    // Out of the floating window before that is destroyed, or the pane would go with it.
    pane.SetParent(*GetParent());
    CWnd* const before = FromHandle(Visits::Get().FindBefore(floating.GetSafeHwnd()));
    // The keyboard moves only if he was in the floating window; otherwise he is not disturbed
    // where he works.
    if (GetActiveWindow() == &floating) GiveKeyboard(before ? *GetFocusIn(*before) : *GetParent());
    floating.DestroyWindow();
}

void CXTPDockingPaneManager::Relayout()
{
    if (auto* const frame = dynamic_cast<CFrameWnd*>(GetParent())) frame->RecalcLayout();
    else if (GetParent()) SendMessage(GetParent()->GetSafeHwnd(), WM_DOCKINGLAYOUT());
}

CRect CXTPDockingPaneManager::RecalcLayout(const CRect& area)
{
    // Moving the windows can ask for a layout again. The inner call changes nothing and returns
    // the last client area; before the window exists the whole area is the client's.
    if (!GetSafeHwnd() || isPlacing_) return GetSafeHwnd() ? client_ : area;
    isPlacing_ = true;
    area_ = PlaceStrips(area);
    // Stays empty if the client is hidden, as PlaceTabs then does not set it.
    client_ = {};
    Place(*root_, area_);
    if (slid_) {
        // Cut from a copy: a pane that has slid out lies over the others and takes no room from
        // them.
        CRect rest = area_;
        slid_->MoveWindow(CutOff(rest, slid_->side_, Across(slid_->size_, slid_->side_)));
    }
    isPlacing_ = false;
    return client_;
}

CRect CXTPDockingPaneManager::PlaceStrips(CRect area)
{
    for (const DockSide side : kSides) {
        HiddenStrip& strip = *strips_[static_cast<int>(side)];
        // A strip takes up space only while it has tabs to show.
        const bool isNeeded = !strip.GetTabs().empty();
        strip.ShowWindow(isNeeded);
        if (isNeeded) strip.MoveWindow(CutOff(area, side, HiddenStrip::kThickness));
        strip.Invalidate();
    }
    return area;
}

void CXTPDockingPaneManager::Place(Node& node, const CRect& rect)
{
    if (!node.IsSplit()) return PlaceTabs(node, rect);
    const bool hasDocked = node.docked->IsShown(hidesClient_), hasRest = node.rest->IsShown(hidesClient_);
    node.splitter->ShowWindow(hasDocked && hasRest);
    // With only one part shown there is no cutting, and it gets the whole rectangle.
    CRect rest = rect, docked = rect;
    if (hasDocked && hasRest) {
        const auto [least, most] = node.docked->GetLimits(node.side, hidesClient_);
        // What the docked part may take at most if the rest is to keep its least extent. Of 300
        // across, with 4 for the splitter and 40 for the rest, that is 256.
        const int room =
            Across(rect.Size(), node.side) - Splitter::kThickness - node.rest->GetLimits(node.side, hidesClient_).first;
        // The docked part's own least extent wins even over that room. A wish of 280 becomes 256
        // in the example, but node.size keeps the 280 for when there is more space again.
        node.placed = std::max(least, std::min({node.size, most, room}));
        docked = CutOff(rest, node.side, node.placed);
        node.splitter->MoveWindow(CutOff(rest, node.side, Splitter::kThickness));
    }
    Place(*node.docked, docked);
    Place(*node.rest, rest);
}

void CXTPDockingPaneManager::PlaceTabs(Node& node, const CRect& rect)
{
    if (node.tabs.empty() && !hidesClient_) client_ = rect;
    std::vector<CXTPDockingPane*> shown = node.tabs;
    std::erase_if(shown, [](const CXTPDockingPane* pane) { return pane->state_ != State::Docked; });
    if (shown.empty()) return;
    // The front tab may have been closed, hidden or floated; the first one still docked takes
    // over.
    if (std::ranges::count(shown, node.front) == 0) node.front = shown.front();
    for (CXTPDockingPane* const pane : shown) {
        pane->tabs_ = shown;
        // All tabs get the full rectangle, also those behind, but only the front one is visible.
        pane->MoveWindow(rect);
        if (pane != node.front) pane->ShowWindow(false);
    }
    Reveal(*node.front);
}

void CXTPDockingPaneManager::Reveal(CXTPDockingPane& pane)
{
    // Placed before it is shown, so that it does not come up with its old arrangement.
    pane.PlaceContent();
    pane.ShowWindow(true);
}

// Puts away the pane that had slid out before and brings out the given one; null only puts away.
void CXTPDockingPaneManager::Slide(CXTPDockingPane* pane)
{
    if (CXTPDockingPane* const last = std::exchange(slid_, pane)) last->ShowWindow(false);
    if (!pane) return slidWatch_.Stop();
    // Slid_ is set already, so this layout gives the pane its place over the others.
    Relayout();
    Reveal(*pane);
    pane->BringWindowToTop();
    pane->TakeKeyboard();
    slidWatch_.Start(300);
}

// It goes back once the user has turned to something else of this program.
void CXTPDockingPaneManager::WatchSlid()
{
    // With no focus in this program the pane stays out, and so it does while it has the mouse.
    // Without a pane, the call only stops the watch.
    if (!slid_ || (GetFocus() && !HoldsFocus(*slid_) && !slid_->HasCapture())) Slide(nullptr);
}

bool CXTPDockingPaneManager::Tell(CXTPDockingPane& pane, PaneAction action)
{
    const WndPtr<CWnd> self(this);
    // True means stop: the host has refused or dealt with the action itself, or it has ended this
    // manager while handling it, after which no member may be touched.
    return SendMessage(GetParent()->GetSafeHwnd(), WM_DOCKINGPANE_ACTION(pane, action)) || !self || !GetSafeHwnd();
}

bool CXTPDockingPaneManager::Change(CXTPDockingPane& pane, State state)
{
    using enum PaneAction;
    // The state is the index, so the pairs must keep the order of State. The first of each asks
    // beforehand, the second tells afterwards.
    constexpr std::pair<PaneAction, PaneAction> kActions[] = {
        {Docking, Docked}, {Floating, Floated}, {Hiding, Hidden}, {Closing, Closed}};
    const auto [before, after] = kActions[static_cast<int>(state)];
    // A refusal comes before anything has changed.
    if (Tell(pane, before)) return false;
    // Its other extent is only what its edge has given it.
    if (pane.state_ == State::Docked) Across(pane.size_, pane.side_) = Across(pane.GetClientRect().Size(), pane.side_);
    if (state == State::Floating && pane.floatRect_.IsEmpty()) pane.floatRect_ = GetFirstFloatingRect(pane);
    SetState(pane, state);
    if (state == State::Closed) TellOfClosing(pane);
    Tell(pane, after);
    return true;
}

// Near its place, but over the host's own content: the other panes move up to where it was.
CRect CXTPDockingPaneManager::GetFirstFloatingRect(const CXTPDockingPane& pane) const
{
    const CSize size = GetFirstFloatingSize(pane);
    // Over the client if it is shown, else over the whole area, turned into screen coordinates.
    const CRect room = (client_.IsEmpty() ? area_ : client_).Offset(GetParent()->ClientToScreen({}));
    const CPoint place = pane.ClientToScreen({});
    // In a room from 100 to 500 a width of 300 fits no further right than 200, so a pane at 350 is
    // moved there. If it is wider than the room, the left edge wins.
    const int left = std::max(std::min(place.x, room.right - size.cx), room.left);
    const int top = std::max(std::min(place.y, room.bottom - size.cy), room.top);
    return {left, top, left + size.cx, top + size.cy};
}

// One that goes along a whole edge would hide the host.
CSize CXTPDockingPaneManager::GetFirstFloatingSize(const CXTPDockingPane& pane) const
{
    const CSize now = pane.GetClientRect().Size(), host = GetParent()->GetClientRect().Size();
    // At most two thirds of the host each way: a pane of 900 by 150 in a host of 900 by 600
    // becomes 600 by 150, plus the border on both sides.
    return {std::min(now.cx, host.cx * 2 / 3) + 2 * CFrameDrag::kBorder,
            std::min(now.cy, host.cy * 2 / 3) + 2 * CFrameDrag::kBorder};
}

// One that may not float stays where it is until it is dropped.
void CXTPDockingPaneManager::BeginDrag(CXTPDockingPane& pane, CPoint onScreen)
{
    if (Tell(pane, PaneAction::Dragging)) return;
    if (!pane.IsFloating() && !(pane.options_ & CXTPDockingPane::NoFloat)) {
        const CSize size = pane.floatRect_.IsEmpty() ? GetFirstFloatingSize(pane) : pane.floatRect_.Size();
        // Where the pointer holds the new window: in the middle of the caption's height, and no
        // further right than half its width. Gripped at 700, a window only 400 wide is held at
        // 200, so it does not appear away from the mouse.
        const CPoint held{std::min(pane.ScreenToClient(onScreen).x, size.cx / 2),
                          CXTPDockingPane::kCaptionHeight / 2 + CFrameDrag::kBorder};
        pane.floatRect_ = CRect{0, 0, size.cx, size.cy}.Offset(onScreen - held);
        // The host may still refuse the floating, and then no drag begins.
        if (!Change(pane, State::Floating)) return;
    }
    SetCapture();
    // The toolkit forgets a pressed button once its window has got another parent.
    WindowWidget::Of(*GetParent())->grabMouse();
    dragged_ = &pane;
    if (pane.IsFloating()) drag_.Begin(*pane.GetParent(), pane.GetParent()->ScreenToClient(onScreen), {});
}

std::optional<CXTPDockingPaneManager::Target> CXTPDockingPaneManager::FindTarget(CPoint onScreen) const
{
    const CPoint at = GetParent()->ScreenToClient(onScreen);
    const auto findEdge = [&](const CRect& rect, CXTPDockingPane* neighbour) -> std::optional<Target> {
        for (const DockSide side : kSides) {
            // CutOff shrinks what it is given, so the narrow band to be tested and the strip to be
            // previewed each need a fresh copy.
            CRect inner = rect, rest = rect;
            if (!CutOff(inner, side, kEdgeReach).Contains(at) || !CanDock(*dragged_, side, neighbour)) continue;
            // At most half of the place is taken: a pane of 300 over a width of 400 gets 200.
            return Target{side,
                          neighbour,
                          CutOff(rest, side, std::min(Across(dragged_->size_, side), Across(rect.Size(), side) / 2))};
        }
        return {};
    };
    // The outer edges go first, then those of the pane beneath the pointer, and its middle means
    // to join it as a tab. Such a target has no side.
    if (const auto edge = findEdge(area_, nullptr)) return edge;
    for (const auto& pane : panes_) {
        const CRect rect = pane->GetClientRect().Offset(GetParent()->ScreenToClient(pane->ClientToScreen({})));
        if (pane.get() == dragged_ || pane->state_ != State::Docked || !pane->IsWindowVisible() || !rect.Contains(at))
            continue;
        if (const auto edge = findEdge(rect, pane.get())) return edge;
        if (CanDock(*dragged_, {}, pane.get())) return Target{{}, pane.get(), rect};
    }
    return {};
}

// With Control it docks nowhere.
void CXTPDockingPaneManager::OnMouseMove(Keys keys, CPoint at)
{
    if (!dragged_) return;
    // The button was let go without this window being told; the drag ends and nothing docks.
    if (!keys.leftButton) return ReleaseCapture();
    drag_.Follow(ClientToScreen(at));
    const std::optional<Target> target = keys.control ? std::nullopt : FindTarget(ClientToScreen(at));
    preview_->ShowWindow(target.has_value());
    if (!target) return;
    preview_->MoveWindow(target->rect);
    preview_->BringWindowToTop();
}

void CXTPDockingPaneManager::OnLButtonUp(Keys keys, CPoint at)
{
    if (!dragged_) return;
    CXTPDockingPane& pane = *dragged_;
    // Pane and target are taken before the capture is released, since OnCaptureLost clears
    // dragged_, which FindTarget needs.
    const std::optional<Target> target = keys.control ? std::nullopt : FindTarget(ClientToScreen(at));
    ReleaseCapture();
    // Through FloatPane once more, which brings a window dropped beyond the screen back onto it.
    if (pane.IsFloating()) FloatPane(pane, pane.GetParent()->GetWindowRect());
    if (!target || Tell(pane, PaneAction::Docking)) return;
    if (target->side) {
        // It docks with the extent the preview has shown, which may be less than its own.
        Across(pane.size_, *target->side) = Across(target->rect.Size(), *target->side);
        DockPane(pane, *target->side, target->neighbour);
    } else {
        AttachPane(pane, *target->neighbour);
    }
    Tell(pane, PaneAction::Docked);
}

void CXTPDockingPaneManager::OnCaptureLost()
{
    // Undoes the grab from BeginDrag along with the rest of the drag, whether it ended by a drop
    // or was broken off.
    WindowWidget::Of(*GetParent())->releaseMouse();
    dragged_ = nullptr;
    drag_.End();
    preview_->ShowWindow(false);
}
