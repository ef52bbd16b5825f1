#include "draw/SplitWnd.h"

#include "ui/DC.h"

// Shows where a bar will go. It is a window because each cell keeps its own picture, which nobody else draws on.
class CKYSplitWnd::CTracker : public CWnd
{
public:
    ~CTracker() override { DestroyWindow(); }
    COLORREF color;

protected:
    void OnEraseBkgnd(CDC& dc) override { dc.FillSolidRect(GetClientRect(), color); }
};

CKYSplitWnd::CKYSplitWnd() : tracker_(std::make_unique<CTracker>()) {}

CKYSplitWnd::~CKYSplitWnd() = default;

void CKYSplitWnd::SetCells(CArea area, std::vector<CWnd*> cells)
{
    CancelDrag();
    area_ = std::move(area);
    cells_ = std::move(cells);
    PlaceCells();
}

void CKYSplitWnd::PlaceCells()
{
    if (cells_.empty()) return;
    const CArea shown = GetShownArea();
    for (int cell = 0; cell < std::ssize(cells_); ++cell)
        cells_[cell]->MoveWindow(shown.GetRect(cell));
}

void CKYSplitWnd::OnSize(CSize)
{
    CancelDrag();
    PlaceCells();
}

bool CKYSplitWnd::OnSetCursor(CPoint at)
{
    if (cells_.empty() || !CanMoveBars()) return false;
    const auto bar = drag_ ? drag_->bar : GetShownArea().FindBar(at);
    if (bar) SetCursor(bar->division == Division::Columns ? Cursor::SizeWidth : Cursor::SizeHeight);
    return bar.has_value();
}

// A bar is thin, so the rim of the cells beside it grips it too.
bool CKYSplitWnd::PreTranslateMessage(const Msg& msg)
{
    if (const auto* const key = msg.Get(WM_KEYDOWN); key && drag_) {
        if (std::get<Key>(*key).code == VK_ESCAPE) CancelDrag();
        return true;
    }
    const auto* const press = msg.Get(WM_LBUTTONDOWN);
    const CWnd* const target = press ? FromHandle(msg.window) : nullptr;
    if (!target) return false;
    const auto [keys, at] = *press;
    return BeginDrag(keys, ScreenToClient(target->ClientToScreen(at)));
}

bool CKYSplitWnd::BeginDrag(Keys keys, CPoint at)
{
    if (drag_ || cells_.empty() || !CanMoveBars()) return false;
    using Reach = CArea::Reach;
    const auto bar = GetShownArea().FindBar(at, keys.control ? Reach::ShortestPiece : Reach::Whole);
    if (!bar) return false;

    drag_ = {.bar = *bar, .former = area_, .start = at};
    SetCapture();
    if (!cellsFollow_) {
        tracker_->color = GetTrackerColor();
        tracker_->Create({.parent = this, .rect = bar->GetRect(bar->position), .style = WS_CHILD | WS_VISIBLE});
    }
    OnTracking(true);
    return true;
}

int CKYSplitWnd::GetDraggedPosition(CPoint at) const
{
    const SplitBar& bar = drag_->bar;
    const CPoint way = at - drag_->start;
    return std::clamp(bar.position + (bar.division == Division::Columns ? way.x : way.y), bar.least, bar.most);
}

void CKYSplitWnd::MoveDraggedBar(int position)
{
    area_ = drag_->former.Scale(GetClientRect().Size());
    area_.MoveBar(drag_->bar, position);
    PlaceCells();
}

void CKYSplitWnd::OnMouseMove(Keys, CPoint at)
{
    if (!drag_) return;
    if (cellsFollow_) MoveDraggedBar(GetDraggedPosition(at));
    else tracker_->MoveWindow(drag_->bar.GetRect(GetDraggedPosition(at)));
}

void CKYSplitWnd::OnLButtonUp(Keys, CPoint at)
{
    if (!drag_) return;
    const int position = GetDraggedPosition(at);
    if (position == drag_->bar.position) return CancelDrag();
    MoveDraggedBar(position);
    OnBarMoved(EndDrag().former);
}

void CKYSplitWnd::CancelDrag()
{
    if (!drag_) return;
    area_ = EndDrag().former;
    PlaceCells();
}

CKYSplitWnd::Drag CKYSplitWnd::EndDrag()
{
    Drag drag = *std::exchange(drag_, {});
    tracker_->DestroyWindow();
    ReleaseCapture();
    OnTracking(false);
    return drag;
}
