#include "kyUI/Buttons.h"

#include "kyUI/Look.h"
#include "ui/DC.h"
#include "ui/ToolTip.h"

CKYIconButton::CKYIconButton() : look_(&GetKindLook(kWhiteKind)) {}
CKYIconButton::~CKYIconButton() = default;

bool CKYIconButton::Create(CWnd& parent, int id, const CRect& rect)
{
    return CWnd::Create({.parent = &parent, .id = id, .rect = rect, .style = WS_CHILD | WS_VISIBLE});
}

void CKYIconButton::SetBitmap(const CBitmap& picture)
{
    picture_ = picture;
    Invalidate();
}

void CKYIconButton::SetBitmap(BitmapId strip, int image) { SetBitmap(CImageList(strip).GetImage(image)); }

void CKYIconButton::SetWindowText(const CString& text)
{
    CWnd::SetWindowText(text);
    Invalidate();
}

void CKYIconButton::ColorSetChange(int colorKind)
{
    look_ = &GetKindLook(colorKind);
    Invalidate();
}

void CKYIconButton::SetBkColor(COLORREF ground)
{
    ground_ = ground;
    Invalidate();
}

void CKYIconButton::SetXButtonStyle(Style style)
{
    style_ = style;
    Invalidate();
}

void CKYIconButton::SetState(bool pressed)
{
    if (std::exchange(isLamp_, pressed) != pressed) Invalidate();
}

void CKYIconButton::OnEnable(bool) { Invalidate(); }

void CKYIconButton::SetHot(bool hot)
{
    if (std::exchange(isHot_, hot) != hot) Invalidate();
}

CKYIconButton::Colors CKYIconButton::GetColors() const
{
    const COLORREF ground = ground_.value_or(look_->ground);
    const COLORREF text = IsDisabled() ? look_->border : look_->text;
    if (LooksPressed()) return {look_->hot, text, look_->accent};
    if (isHot_ && !IsDisabled()) return {look_->hot, text, look_->border};
    return style_ == Style::Flat ? Colors{ground, text, ground} : Colors{look_->face, text, look_->border};
}

void CKYIconButton::OnPaint()
{
    CPaintDC dc(*this);
    const CRect rect = GetClientRect();
    const Colors colors = GetColors();
    dc.FillSolidRect(rect, colors.face);
    DrawFace(dc, rect, colors);
    if (colors.border != colors.face) dc.FrameRect(rect, CBrush{colors.border});
}

void CKYIconButton::DrawFace(CDC& dc, const CRect& rect, const Colors& colors)
{
    const CDCFontSelector font(dc, GetFont());
    const CBkMode transparent(dc, TRANSPARENT);
    const CColorText ink(dc, colors.text);
    const CString caption = GetWindowText();
    const CBitmap picture = IsDisabled() ? GetPicture().Greyed() : GetPicture();
    const CSize size = picture.GetSize();
    const int gap = caption.empty() || picture.IsEmpty() ? 0 : 3;
    const int width = size.cx + gap + (caption.empty() ? 0 : dc.GetTextExtent(caption).cx);
    const int left = rect.left + std::max(0, (rect.Width() - width) / 2);
    dc.DrawBitmap({left, rect.top + (rect.Height() - size.cy) / 2}, picture);
    dc.DrawText(
        caption, {left + size.cx + gap, rect.top, rect.right, rect.bottom}, DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX);
}

void CKYIconButton::OnLButtonDown(Keys, CPoint)
{
    isHot_ = true;
    SetCapture();
    Invalidate();
}

void CKYIconButton::OnLButtonUp(Keys, CPoint at)
{
    if (!HasCapture()) return;
    ReleaseCapture();
    if (GetClientRect().Contains(at)) OnClicked();
}

void CKYIconButton::OnClicked() { SendMessage(GetParent()->GetSafeHwnd(), WM_COMMAND({GetDlgCtrlID()})); }

bool CKYIconButton::OnSetCursor(CPoint)
{
    SetCursor(Cursor::Arrow);
    return true;
}

std::optional<ToolTip> CKYIconButton::OnToolHitTest(CPoint)
{
    return tip_.empty() ? std::nullopt : std::optional(ToolTip{GetClientRect(), tip_});
}

void CKYTwoStateBtn::InitBitmap(BitmapId strip, CSize cell, int image)
{
    const CBitmap all(strip);
    const CRect first = CRect{0, 0, cell.cx, cell.cy}.Offset({image * cell.cx, 0});
    checkedPicture_ = all.GetSize().cy >= 2 * cell.cy ? all.Cut(first.Offset({0, cell.cy})) : CBitmap();
    SetBitmap(all.Cut(first));
}

void CKYTwoStateBtn::SetCheck(bool checked)
{
    if (std::exchange(isChecked_, checked) != checked) Invalidate();
}

const CBitmap& CKYTwoStateBtn::GetPicture() const
{
    return isChecked_ && !checkedPicture_.IsEmpty() ? checkedPicture_ : CKYIconButton::GetPicture();
}

bool CKYTwoStateBtn::LooksPressed() const
{
    return CKYIconButton::LooksPressed() || (isChecked_ && checkedPicture_.IsEmpty());
}

void CKYTwoStateTextBtn::SetColors(const Colors& on, const Colors& off)
{
    colors_ = {on, off};
    Invalidate();
}

CKYIconButton::Colors CKYTwoStateTextBtn::GetColors() const
{
    if (!colors_) return CKYTwoStateBtn::GetColors();
    return LooksPressed() ? colors_->first : colors_->second;
}

CKYIconButton::Colors CKYModeIcon::GetColors() const
{
    Colors colors = CKYTwoStateBtn::GetColors();
    if (HasFocus()) colors.border = colors.text;
    return colors;
}

bool CKYModeIcon::PreTranslateMessage(const Msg& msg)
{
    const auto* const pressed = msg.Get(WM_KEYDOWN);
    if (!pressed) return false;
    const Key key = std::get<Key>(*pressed);
    if (key.code != VK_RETURN && key.code != VK_SPACE) return false;
    if (!key.isRepeated) OnClicked();
    return true;
}

void CVariantButton::DrawFace(CDC& dc, const CRect& rect, const Colors& colors)
{
    constexpr int kReach = 3;
    const CPoint middle = rect.CenterPoint();
    const auto fill = [&](const CRect& part) { dc.FillSolidRect(part.Offset(middle), colors.text); };
    if (sign_ == Sign::Close) {
        for (int step = -kReach; step <= kReach; ++step) {
            fill({step - 1, step, step + 1, step + 1});
            fill({step - 1, -step, step + 1, 1 - step});
        }
        return;
    }
    if (sign_ == Sign::Rotate) {
        const CDCPenSelector pen(dc, CPen{PS_SOLID, 1, colors.text});
        const CDCBrushSelector hollow(dc, kNullBrush);
        dc.Ellipse(CRect{-4, -4, 5, 5}.Offset(middle));
        dc.FillSolidRect(CRect{2, 0, 6, 3}.Offset(middle), colors.face);
        for (int row = 0; row < kReach; ++row)
            fill({2 + row, row - 2, 7 - row, row - 1});
        return;
    }
    for (int step = 0; step <= kReach; ++step) {
        const int along = sign_ == Sign::Left || sign_ == Sign::Up ? step - 2 : 1 - step;
        if (sign_ == Sign::Left || sign_ == Sign::Right) fill({along, -step, along + 1, step + 1});
        else fill({-step, along, step + 1, along + 1});
    }
}
