// A window that is divided among its children, with bars between them that the customer drags.
#pragma once

#include "core/Color.h"
#include "draw/Area.h"
#include "ui/Wnd.h"

class CKYSplitWnd : public CWnd
{
public:
    CKYSplitWnd();
    ~CKYSplitWnd() override;

    // The cells follow a bar while it is dragged, not only once it is let go.
    void SetAccMoveWindow(bool follow) { cellsFollow_ = follow; }
    bool IsTracking() const { return drag_.has_value(); }

    bool PreTranslateMessage(const Msg& msg) override;

protected:
    // One child for each cell. The area is kept as it is given and scaled for each size, so shrinking loses nothing.
    void SetCells(CArea area, std::vector<CWnd*> cells);
    const CArea& GetArea() const { return area_; }
    CArea GetShownArea() const { return area_.Scale(GetClientRect().Size()); }
    const std::vector<CWnd*>& GetCells() const { return cells_; }
    virtual void PlaceCells();

    virtual bool CanMoveBars() const { return true; }
    virtual COLORREF GetTrackerColor() const = 0;
    virtual void OnTracking(bool) {}
    virtual void OnBarMoved(const CArea& /*former*/) {}

    void OnSize(CSize) override;
    bool OnSetCursor(CPoint at) override;
    void OnMouseMove(Keys, CPoint at) override;
    void OnLButtonUp(Keys, CPoint at) override;
    void OnCaptureLost() override { CancelDrag(); }
    void OnCancelMode() override { CancelDrag(); }

    void CancelDrag();

private:
    class CTracker;
    struct Drag {
        SplitBar bar;
        CArea former;
        CPoint start;
    };

    bool BeginDrag(Keys keys, CPoint at);
    int GetDraggedPosition(CPoint at) const;
    void MoveDraggedBar(int position);
    Drag EndDrag();

    CArea area_;
    std::vector<CWnd*> cells_;
    std::optional<Drag> drag_;
    bool cellsFollow_ = false;
    const std::unique_ptr<CTracker> tracker_;
};
