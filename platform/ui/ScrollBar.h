// A scroll bar beside what a window draws by itself. It tells what the user wants, and moves when its parent sets it:
//
//     On(ControlId<CScrollBar>{kRows}, WM_VSCROLL, &CQuoteTable::OnVScroll);
#pragma once

#include "ui/Controls.h"

// On a level bar, up is left and down is right.
enum ScrollCode {
    SB_LINEUP,
    SB_LINEDOWN,
    SB_PAGEUP,
    SB_PAGEDOWN,
    SB_THUMBPOSITION, // the user has let it go there
    SB_THUMBTRACK,    // he still drags it
    SB_TOP,
    SB_BOTTOM,
};

// With the position that the user wants.
inline constexpr Message<void(ScrollCode code, int position)> WM_HSCROLL{0x114};
inline constexpr Message<void(ScrollCode code, int position)> WM_VSCROLL{0x115};

struct SCROLLINFO {
    int least = 0;
    int most = 0; // the last row, not the last position: that one shows the last page
    int page = 0;
    int position = 0;
    friend bool operator==(const SCROLLINFO&, const SCROLLINFO&) = default;
};

class CScrollBar : public CControl
{
public:
    enum class Direction { Vertical, Horizontal };
    explicit CScrollBar(Direction direction = Direction::Vertical) : direction_(direction) {}

    bool Create(CWnd& parent, int id, const CRect& rect = {});

    // None of these tells the parent anything.
    void SetScrollInfo(const SCROLLINFO& info);
    const SCROLLINFO& GetScrollInfo() const { return info_; }
    void SetScrollPos(int position);
    int GetScrollPos() const { return info_.position; }

protected:
    void OnCreateControl(const ControlTemplate& item) override;

private:
    void Tell(ScrollCode code, int position);

    Direction direction_;
    SCROLLINFO info_;
};
