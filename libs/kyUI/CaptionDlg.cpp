#include "kyUI/CaptionDlg.h"

#include "resources/pictures/Strips.h"
#include "resources/texts/Controls.h"
#include "ui/DC.h"
#include "ui/SystemColors.h"
#include "ui/Topmost.h"

namespace
{
constexpr int kBorder = CFrameDrag::kBorder;
constexpr int kIconSide = 16;
constexpr IconId kProgramIcon{2};
constexpr CommandId kClose{9901};

COLORREF GetCaptionColor(bool active) { return GetSysColor(active ? COLOR_ACTIVECAPTION : COLOR_INACTIVECAPTION); }
} // namespace

COwnerDrawCaptionDlg::COwnerDrawCaptionDlg(DialogId id, CWnd* owner) : CXTResizeDialog(id, owner), icon_(kProgramIcon)
{
    On(kClose, [this] { PostMessage(GetSafeHwnd(), WM_CLOSE()); });
}

COwnerDrawCaptionDlg::~COwnerDrawCaptionDlg() = default;

const DialogTemplate* COwnerDrawCaptionDlg::FindTemplate() const
{
    const DialogTemplate* const plain = CXTResizeDialog::FindTemplate();
    if (!plain) return nullptr;
    controls_.assign(plain->controls.begin(), plain->controls.end());
    for (ControlTemplate& control : controls_)
        control.rect = control.rect.Offset({kBorder, kBorder + kCaptionHeight});
    framed_ = *plain;
    framed_.size = {plain->size.cx + 2 * kBorder, plain->size.cy + 2 * kBorder + kCaptionHeight};
    framed_.style.noCaption = true;
    framed_.controls = controls_;
    return &framed_;
}

bool COwnerDrawCaptionDlg::OnInitDialog()
{
    buttons_.clear();
    AddButton(std::make_unique<CVariantButton>(), kClose, text::CloseWindowTip);
    return true;
}

CKYIconButton& COwnerDrawCaptionDlg::AddCaptionButton(CommandId command, const CBitmap& picture, const CString& tip)
{
    CKYIconButton& button = AddButton(std::make_unique<CKYIconButton>(), command, tip);
    button.SetBitmap(picture);
    return button;
}

CKYIconButton& COwnerDrawCaptionDlg::AddCaptionStop(CommandId command, const CBitmap& picture, const CString& tip)
{
    CKYIconButton& button = AddButton(std::make_unique<CKYModeIcon>(), command, tip);
    button.SetBitmap(picture);
    return button;
}

bool COwnerDrawCaptionDlg::LeavesKeyboard(const CWnd& clicked) const
{
    return std::ranges::count(buttons_, &clicked, [](const auto& button) -> const CWnd* { return button.get(); }) > 0;
}

void COwnerDrawCaptionDlg::SetPinned(CKYIconButton& pin, bool isPinned)
{
    constexpr int kOut = 0, kIn = 2;
    pin.SetBitmap(bitmap::Pin, isPinned ? kIn : kOut);
    pin.SetToolTip(isPinned ? text::UnpinWindow : text::PinWindow);
    SetTopmost(*this, isPinned);
}

CKYIconButton& COwnerDrawCaptionDlg::AddButton(std::unique_ptr<CKYIconButton> button, CommandId command,
                                               const CString& tip)
{
    button->Create(*this, command.value);
    button->SetToolTip(tip);
    button->SetXButtonStyle(CKYIconButton::Style::Framed);
    buttons_.push_back(std::move(button));
    RepaintCaption();
    return *buttons_.back();
}

CRect COwnerDrawCaptionDlg::GetCaptionRect() const
{
    if (!GetSafeHwnd()) return {};
    const int buttons = static_cast<int>(buttons_.size()) * kCaptionHeight;
    return {kBorder, kBorder, GetClientRect().right - kBorder - buttons, kBorder + kCaptionHeight};
}

CRect COwnerDrawCaptionDlg::GetContentRect() const
{
    CRect content = GetClientRect().Inflate(-kBorder, -kBorder);
    content.top += kCaptionHeight;
    return content;
}

void COwnerDrawCaptionDlg::RepaintCaption()
{
    CRect place = CRect{-kCaptionHeight, 0, 0, kCaptionHeight}.Offset({GetClientRect().right - kBorder, kBorder - 2});
    const auto put = [&place](CKYIconButton& button) {
        button.MoveWindow(std::exchange(place, place.Offset({-kCaptionHeight, 0})).Inflate(-2, -2));
    };
    if (!buttons_.empty()) put(*buttons_.front()); // that closes it
    for (std::size_t other = buttons_.size(); other-- > 1;)
        put(*buttons_[other]);
    Invalidate();
}

void COwnerDrawCaptionDlg::SetWindowText(const CString& text)
{
    CXTResizeDialog::SetWindowText(text);
    RepaintCaption();
}

void COwnerDrawCaptionDlg::OnSize(CSize size)
{
    CXTResizeDialog::OnSize(size);
    RepaintCaption();
}

void COwnerDrawCaptionDlg::OnActivate(bool active)
{
    isActive_ = active;
    RepaintCaption();
}

void COwnerDrawCaptionDlg::OnEraseBkgnd(CDC& dc)
{
    DrawCaption(IsCaptionActive(), dc);
    dc.FillSolidRect(GetContentRect(), GetSysColor(COLOR_BTNFACE));
}

void COwnerDrawCaptionDlg::DrawCaption(bool active, CDC& dc)
{
    DrawCaptionBackground(active, dc);
    DrawCaptionIcon(active, dc);
    DrawCaptionText(active, dc);
}

void COwnerDrawCaptionDlg::DrawCaptionBackground(bool active, CDC& dc)
{
    dc.FillSolidRect(GetClientRect(), GetCaptionColor(active));
    dc.FrameRect(GetClientRect(), CBrush{GetSysColor(COLOR_3DDKSHADOW)});
}

void COwnerDrawCaptionDlg::DrawCaptionIcon(bool, CDC& dc)
{
    const CPoint corner{kBorder + 3, (kBorder + kCaptionHeight - kIconSide) / 2};
    dc.StretchBitmap(CRect{0, 0, kIconSide, kIconSide}.Offset(corner), icon_);
}

void COwnerDrawCaptionDlg::DrawCaptionText(bool active, CDC& dc)
{
    const CBkMode transparent(dc, TRANSPARENT);
    const CColorText ink(dc, GetSysColor(active ? COLOR_CAPTIONTEXT : COLOR_INACTIVECAPTIONTEXT));
    const CRect caption = GetCaptionRect();
    const CRect room{caption.left + kIconSide + 8, 0, caption.right, caption.bottom};
    dc.DrawText(GetWindowText(), room, DT_SINGLELINE | DT_VCENTER | DT_END_ELLIPSIS | DT_NOPREFIX);
}

bool COwnerDrawCaptionDlg::OnSetCursor(CPoint at)
{
    if (framed_.style.resizable) CFrameDrag::SetBorderCursor(*this, at);
    return framed_.style.resizable;
}

void COwnerDrawCaptionDlg::OnLButtonDown(Keys, CPoint at)
{
    if (CFrameDrag::IsOnBorder(*this, at) ? !framed_.style.resizable : !GetCaptionRect().Contains(at)) return;
    SetCapture();
    drag_.Begin(*this, at, GetMinimumSize(*this));
}

// Nothing else could bring a caption back that was dragged off the screen.
void COwnerDrawCaptionDlg::OnLButtonUp(Keys, CPoint)
{
    if (!HasCapture()) return;
    ReleaseCapture();
    MoveOntoScreen(*this);
}
