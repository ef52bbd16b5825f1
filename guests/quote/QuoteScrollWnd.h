// The narrow column at the right of a quote table: buttons that shift its columns, its scroll bar, and the switches for
// the scope of sorting and for turning the pages. The parent gets WM_VSCROLL as a notice, and the buttons' commands.
#pragma once

#include "ui/Bitmap.h"
#include "ui/ScrollBar.h"

class CColorSet;

class CQuoteScrollWnd : public CWnd
{
public:
    static constexpr ControlId<CQuoteScrollWnd> kId{8049};
    static constexpr int kWidth = 16;
    static constexpr ControlId<CScrollBar> kBar{8058};

    // The colours must outlive the window.
    explicit CQuoteScrollWnd(const CColorSet& colors);
    ~CQuoteScrollWnd() override;
    bool Create(CWnd& parent);

    struct State {
        int shiftHeight = 0; // of both buttons together; 0: all columns fit
        bool canShiftLeft = false;
        bool canShiftRight = false;
        std::optional<SCROLLINFO> rows; // none: they all fit
        bool isCycling = false;
        std::optional<bool> sortsSections; // none: the list has no sections in view
        friend bool operator==(const State&, const State&) = default;
    };
    void Show(const State& state);
    void ApplyColours();
    CRect GetButtonRect(CommandId command) const; // empty when it is not shown

private:
    struct Button {
        CommandId command;
        CRect rect;
        CBitmap picture;
        CString tip;
        bool isEnabled = true;
        bool isDown = false;
    };

    bool OnCreate() override { return bar_.Create(*this, kBar.value); }
    void OnSize(CSize) override { Arrange(); }
    void OnPaint() override;
    void OnEraseBkgnd(CDC&) override {}
    void OnLButtonDown(Keys, CPoint at) override;
    std::optional<ToolTip> OnToolHitTest(CPoint at) override;
    void OnVScroll(ScrollCode code, int position) { NotifyParent(WM_VSCROLL(code, position)); }

    void Arrange();
    void AddShiftButtons();
    const Button* FindButton(CPoint at) const;

    const CColorSet& colors_;
    State state_;
    CScrollBar bar_;
    std::vector<Button> buttons_;
};
