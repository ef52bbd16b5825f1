/*
 * Builds the common frame of a notice and, on it, the notice that counts those without room.
 * MakeNotice only assembles the popup; the caller adds the content and shows it. ShowCount does
 * both, and keeps the shown popup in the caller's pointer for the next call.
 */
#include "program/NoticeFrame.h"

#include "resources/pictures/Strips.h"
#include "resources/texts/Notices.h"

std::unique_ptr<CPopup> MakeNotice(const NoticeKind& kind, const CString& heading, int height, COLORREF panel)
{
    constexpr COLORREF kBorder = RGB(172, 168, 153);
    constexpr unsigned kLine = DT_SINGLELINE | DT_VCENTER;
    auto popup = std::make_unique<CPopup>(CSize{kNoticeWidth, height});
    popup->Add({.rect = {0, 0, kNoticeWidth, height}, .background = kNoticeRim, .border = kBorder});
    popup->Add({.rect = {5, 25, kNoticeWidth - 5, height - 5}, .background = panel, .border = kBorder});
    popup->Add({.rect = {8, 0, 185, 25}, .text = heading, .bold = true, .align = kLine});
    popup->Add(
        {.rect = {190, 0, 255, 25}, .text = text::CloseAll, .id = kind.closeAll, .isLink = true, .align = kLine});
    popup->Add({.rect = {261, 4, 277, 20}, .picture = CBitmap(icon::CloseNotice), .id = kind.close});
    return popup;
}

void ShowCount(WndPtr<CPopup>& notice, CWnd& owner, const NoticeKind& kind, const NoticeCount& count, PopupShow show)
{
    constexpr int kHeight = 76;
    // The line to change is found as the last item, so nothing may be added after it below. The
    // heading keeps its first text.
    if (notice) return notice->Change(notice->GetItems().size() - 1, count.line, show.duration);
    std::unique_ptr<CPopup> made = MakeNotice(kind, count.heading, kHeight, kNoticeRim);
    const CRect room{12, 32, kNoticeWidth - 10, kHeight - 5};
    made->Add({.rect = room, .text = count.line, .id = kind.openList, .isLink = true});
    notice = &CPopup::Show(std::move(made), owner, show);
}
