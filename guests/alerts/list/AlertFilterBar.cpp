/*
 * Lets the customer choose what to filter by and type the text for it. Whatever he does ends in
 * Apply, which sends the kind and the trimmed text to the parent together. Typing waits for
 * delay_, while choosing a kind, leaving the box, clearing and SetFilter apply at once. isSetting_
 * separates text set by the program from text typed by him.
 */
#include "alerts/list/AlertFilterBar.h"

#include "draw/ColorSet.h"
#include "resources/texts/Alerts.h"
#include "ui/DC.h"

namespace
{
constexpr int kDelay = 700;
constexpr int kLongest = 50;
constexpr int kEditWidth = 108;
constexpr ControlId<CKYTwoStateTextBtn> kBySymbol{1101}, kByAlert{1102};
constexpr ControlId<CEdit> kText{8470};
constexpr ControlId<CVariantButton> kClear{25911};
} // namespace

CAlertFilterBar::CAlertFilterBar()
{
    using Me = CAlertFilterBar;
    On(kBySymbol, [this] { ChooseKind(AlertView::Filter::Symbol); });
    On(kByAlert, [this] { ChooseKind(AlertView::Filter::AlertName); });
    On(kText, EN_CHANGE, &Me::OnTyped);
    // Leaving the box applies what was typed without waiting for the timer.
    On(kText, EN_KILLFOCUS, &Me::Apply);
    On(kClear, &Me::Clear);
}

CAlertFilterBar::~CAlertFilterBar() = default;

bool CAlertFilterBar::Create(CWnd& parent)
{
    return CWnd::Create({.parent = &parent, .id = kId.value, .style = WS_CHILD | WS_VISIBLE});
}

bool CAlertFilterBar::OnCreate()
{
    const ControlTemplate edit{.kind = ControlKind::Edit, .id = kText.value};
    if (!bySymbol_.Create(*this, kBySymbol.value) || !byAlert_.Create(*this, kByAlert.value) ||
        !text_.Create(*this, edit) || !clear_.Create(*this, kClear.value))
        return false;
    bySymbol_.SetWindowText(text::FilterBySymbol);
    byAlert_.SetWindowText(text::FilterByAlert);
    bySymbol_.SetToolTip(text::FilterBySymbolTip);
    byAlert_.SetToolTip(text::FilterByAlertTip);
    text_.SetLimitText(kLongest);
    text_.RemoveFrame();
    text_.ShowWindow(true);
    // Brings the buttons in line with kind_ and tells the parent nothing.
    SetKind(kind_);
    return true;
}

void CAlertFilterBar::ColorSetChange(const CColorSet& colors)
{
    ground_ = colors.GetColor(color::Ground);
    for (CKYTwoStateTextBtn* const button : {&bySymbol_, &byAlert_})
        button->ColorSetChange(colors.GetKind());
    clear_.ColorSetChange(colors.GetKind());
    text_.SetColors(colors.GetColor(color::ComboText), colors.GetColor(color::ComboGround));
    Invalidate();
}

int CAlertFilterBar::GetPreferredWidth() const
{
    const int button = GetTextExtent(GetFont(), "國國 ").cx + 3;
    // The 26 covers three gaps of 3 and a clear button of up to 16, with 1 to spare. The button
    // width must be computed as in OnSize, or the children will not fit.
    return 2 * button + kEditWidth + 26;
}

void CAlertFilterBar::OnSize(CSize size)
{
    const int button = GetTextExtent(GetFont(), "國國 ").cx + 3;
    // One pixel stays free above and below the children.
    const int height = size.cy - 2;
    int x = 0;
    const auto place = [&](CWnd& window, int width) {
        window.MoveWindow({x, 1, x + width, 1 + height});
        x += width + 3;
    };
    place(bySymbol_, button);
    place(byAlert_, button);
    place(text_, kEditWidth);
    place(clear_, std::min(height, 16));
}

void CAlertFilterBar::OnPaint()
{
    CPaintDC dc(*this);
    // OnEraseBkgnd does nothing, so the whole ground has to be filled here.
    dc.FillSolidRect(GetClientRect(), ground_);
}

void CAlertFilterBar::SetKind(AlertView::Filter kind)
{
    kind_ = kind;
    bySymbol_.SetCheck(kind == AlertView::Filter::Symbol);
    byAlert_.SetCheck(kind == AlertView::Filter::AlertName);
}

void CAlertFilterBar::ChooseKind(AlertView::Filter kind)
{
    SetKind(kind);
    Apply();
}

void CAlertFilterBar::SetFilter(AlertView::Filter kind, const CString& text)
{
    // SetWindowText raises EN_CHANGE before it returns. The flag makes OnTyped ignore it, so the
    // parent hears once, from Apply below, with kind and text both new.
    isSetting_ = true;
    SetKind(kind);
    text_.SetWindowText(text);
    isSetting_ = false;
    Apply();
}

void CAlertFilterBar::OnTyped()
{
    if (isSetting_) return;
    // An emptied box brings all rows back at once; other text waits until the delay has run out.
    if (text_.GetWindowText().empty()) Apply();
    else delay_.StartOnce(kDelay);
}

void CAlertFilterBar::Clear() { SetFilter(kind_, {}); }

void CAlertFilterBar::Apply()
{
    // Stopped first, so that a timer still running does not send the same text again.
    delay_.Stop();
    NotifyParent(AFN_CHANGED(kind_, Trim(text_.GetWindowText())));
}
