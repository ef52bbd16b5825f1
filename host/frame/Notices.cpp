#include "frame/Notices.h"

#include "resources/Pictures.h"
#include "resources/Texts.h"
#include "ui/Controls.h"
#include "ui/Popup.h"

namespace
{
constexpr CSize kSize{300, 170};
constexpr CRect kText{12, 64, 288, 138};
constexpr COLORREF kTitle = RGB(0, 61, 178);
constexpr COLORREF kKind = RGB(178, 61, 0);
} // namespace

void ShowNotice(CWnd& owner, const Notice& notice)
{
    auto popup = std::make_unique<CPopup>(kSize);
    popup->Add({.rect = {50, 12, 270, 32}, .text = text::ApplicationTitle, .bold = true, .color = kTitle});
    popup->Add({.rect = {50, 36, 270, 56}, .text = notice.kind, .color = kKind});
    popup->Add({.rect = {22, 18, 38, 34}, .picture = CBitmap(icon::Offline)});
    popup->Add({.rect = {280, 8, 296, 24}, .picture = CBitmap(icon::CloseNotice), .id = kNoticeClosed});
    if (notice.link.value != 0) {
        popup->Add({.rect = {12, 145, 288, 163},
                    .text = notice.link,
                    .id = notice.command.value,
                    .isLink = true,
                    .color = kTitle,
                    .align = DT_RIGHT});
    }
    CPopup& shown = CPopup::Show(std::move(popup), owner, {});

    // Long texts can be scrolled.
    auto text = std::make_unique<CEdit>();
    const ControlTemplate form{.kind = ControlKind::Edit,
                               .id = 1,
                               .rect = kText,
                               .style = {.noTabStop = true, .lines = true, .readOnly = true}};
    if (!text->Create(shown, form)) return;
    text->SetWindowText(notice.text);
    GiveToWindow(std::move(text)).ShowWindow(true);
}
