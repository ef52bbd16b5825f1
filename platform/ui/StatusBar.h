// The bar at the lower edge of a frame: panes by id, and in the one with id 0 what there is to explain at the moment.
#pragma once

#include "ui/Bitmap.h"
#include "ui/ClickAside.h"
#include "ui/Frame.h"
#include "ui/Timer.h"
#include "ui/ToolTip.h"

struct StatusPane {
    int id = 0;
    CString text;
    CBitmap picture; // after the text
    CString toolTip;
    std::optional<int> width; // none: as what stands in it needs
    bool isStretched = false; // shares what the others leave
    bool isDisabled = false;
    bool hasBorder = true;
    CWnd* window = nullptr; // fills the pane; it was made as the bar's child
    CRect rect;             // where the bar put it
};

class CStatusBar : public CControlBar, public ILeavesKeyboard
{
public:
    CStatusBar();
    ~CStatusBar() override;

    bool Create(CWnd& frame, int id = kStatusBarId);

    // Before the pane with that id, or at the end.
    void InsertPane(StatusPane pane, std::optional<int> before = {});
    void RemovePane(int id);
    // To read and to change, and Refresh shows what was changed. Null when there is none.
    StatusPane* FindPane(int id);
    StatusPane* FindPane(CPoint at);
    // Places the panes anew if one needs another width, and draws only those that have changed.
    void Refresh();
    void SetPaneText(int id, const CString& text);

    // The explanation; an empty one says that the program is ready, and a timed text goes on.
    void SetWindowText(const CString& text) override;
    CString GetWindowText() const override;
    void ShowTimedText(const CString& text, int milliseconds);
    bool LeavesKeyboard(const CWnd&) const override { return true; }
    bool IsTimedTextShown() const { return timedText_.IsRunning(); }

    void SetMinHeight(int height) { minHeight_ = height; }
    CSize CalcFixedLayout(bool horizontal) const override;

protected:
    // Inside the borders, on the bar's background.
    virtual void DrawPane(CDC& dc, const StatusPane& pane, const CRect& rect);

    void OnSize(CSize) override;
    void OnPaint() override;
    void OnEraseBkgnd(CDC&) override {}
    void OnDestroy() override { panes_.clear(); }
    std::optional<ToolTip> OnToolHitTest(CPoint at) override;

private:
    int GetWidth(const StatusPane& pane) const;
    void PlacePanes();
    void EndTimedText();

    std::vector<StatusPane> panes_;
    std::vector<StatusPane> drawn_; // as they were at the last Refresh
    CTimer timedText_{this, &CStatusBar::EndTimedText};
    int minHeight_ = 22;
};
