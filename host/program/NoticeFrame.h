// The look that notices of his orders and alerts share: a heading with the ways to close one or all of them, and a
// panel below. Those for which there is no room are counted in one more.
#pragma once

#include "ui/Popup.h"

inline constexpr int kNoticeWidth = 282;
inline constexpr COLORREF kNoticeRim = RGB(236, 233, 217);

struct NoticeKind { // what its owner is told
    int close;
    int closeAll;
    int openList;
};

inline bool IsOpen(const WndPtr<CPopup>& notice) { return notice && !notice->IsClosing(); }

std::unique_ptr<CPopup> MakeNotice(const NoticeKind& kind, const CString& heading, int height, COLORREF panel);

// The first time it makes the notice, and then changes its text: made anew each time, it would never take a click.
struct NoticeCount {
    CString heading;
    CString line; // which leads to their list
};
void ShowCount(WndPtr<CPopup>& notice, CWnd& owner, const NoticeKind& kind, const NoticeCount& count, PopupShow show);
