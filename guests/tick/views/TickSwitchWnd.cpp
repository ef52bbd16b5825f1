/*
 * Shows one of two faces under a strip with a button for each. Both faces are created together and
 * kept, and ShowFaces decides which is seen, from the chosen face, the wanted state and HasFaces.
 * Most notices reach only the visible face through GetShownViews, but settings and colours go to
 * both, and keys and scrolling to GetScrolledFace.
 */
#include "tick/views/TickSwitchWnd.h"

#include "draw/ColorSet.h"

namespace
{
constexpr int kMargin = 2, kStrip = 20;
constexpr CSize kButton{32, 16};
} // namespace

CTickSwitchWnd::CTickSwitchWnd()
{
    using Me = CTickSwitchWnd;
    On(WM_KEYDOWN, &Me::OnKeyOfPane);
    On(WM_VSCROLL, &Me::OnScroll);
    On(kFirstButton, [this] { Choose(0); });
    On(kSecondButton, [this] { Choose(1); });
}

bool CTickSwitchWnd::CreateFaces(BitmapId firstButton, BitmapId secondButton)
{
    if (!buttons_[0].Create(*this, kFirstButton.value) || !buttons_[1].Create(*this, kSecondButton.value)) return false;
    buttons_[0].InitBitmap(firstButton, kButton, 0);
    buttons_[1].InitBitmap(secondButton, kButton, 0);
    for (CTickChildWnd* const face : GetFaces())
        if (!face->EnsureChildViewCreated(*this)) return false;
    return true;
}

void CTickSwitchWnd::OnShowView(bool shown)
{
    // Kept for Choose, so that a choice made while the view is hidden does not bring a face up.
    isShown_ = shown;
    if (shown) {
        OnColorSetChanged();
        Layout();
    }
    ShowFaces(shown);
}

void CTickSwitchWnd::Choose(int face)
{
    if (!GetPaneModeData() || face == GetChosenFace()) return;
    SetChosenFace(face);
    ShowFaces(isShown_);
}

void CTickSwitchWnd::ShowFaces(bool shown)
{
    const std::array<CTickChildWnd*, 2> faces = GetFaces();
    for (int face = 0; face < std::ssize(faces); ++face) {
        const bool isChosen = face == GetChosenFace();
        buttons_[face].SetCheck(isChosen);
        const bool isSeen = shown && isChosen && HasFaces();
        faces[face]->ShowWindow(isSeen);
        // A face may have missed notices while it was hidden, so it takes the settings again
        // before it hears that it is shown.
        if (isSeen) faces[face]->OnSettingsChanged();
        faces[face]->OnShowView(isSeen);
    }
}

std::vector<CTickChildWnd*> CTickSwitchWnd::GetShownViews()
{
    std::vector<CTickChildWnd*> shown;
    // IsWindowVisible is also false while a parent is hidden, so a hidden switch hands nothing on.
    for (CTickChildWnd* const face : GetFaces())
        if (face->IsWindowVisible()) shown.push_back(face);
    return shown;
}

void CTickSwitchWnd::OnSettingsChanged()
{
    for (CTickChildWnd* const face : GetFaces())
        face->OnSettingsChanged();
}

void CTickSwitchWnd::OnColorSetChanged()
{
    for (CKYTwoStateBtn& button : buttons_)
        button.ColorSetChange(GetColorSet().GetKind());
    for (CTickChildWnd* const face : GetFaces())
        face->OnColorSetChanged();
    Invalidate();
}

void CTickSwitchWnd::Layout()
{
    const CRect all = GetClientRect();
    int left = all.left;
    for (CKYTwoStateBtn& button : buttons_) {
        // Centred in the strip at 2 + (20 - 16) / 2 = 4 from the top, the buttons starting 0 and
        // 36 from the left.
        button.MoveWindow(CRect{0, 0, kButton.cx, kButton.cy}.Offset({left, kMargin + (kStrip - kButton.cy) / 2}));
        button.ShowWindow(HasFaces());
        left += kButton.cx + 4;
    }
    for (CTickChildWnd* const face : GetFaces())
        face->MoveWindow({all.left, std::min(kMargin + kStrip, all.bottom), all.right, all.bottom});
}

// Those that the pane has passed on.
void CTickSwitchWnd::OnKeyOfPane(Key key) { SendMessage(GetScrolledFace().GetSafeHwnd(), WM_KEYDOWN(key)); }

void CTickSwitchWnd::OnScroll(ScrollCode code, int position)
{
    SendMessage(GetScrolledFace().GetSafeHwnd(), WM_VSCROLL(code, position));
}
