/*
 * Lays out and paints the title strip and passes what the user does in it on to the parent. The
 * constructor ties the commands of the buttons to messages, and OnCreate makes the controls and
 * then applies font and colors. A change of size, font or filter ends in OnSize, which decides
 * what is visible. Fonts, colors and the context menu come from the pane.
 */
#include "alerts/list/AlertTitleWnd.h"

#include "alerts/pane/DUDPaneWnd.h"
#include "draw/ColorSet.h"
#include "resources/commands/Alerts.h"
#include "resources/texts/Alerts.h"
#include "ui/DC.h"

namespace
{
constexpr int kGap = 3;
} // namespace

CAlertTitleWnd::CAlertTitleWnd(DUDPaneWnd& pane) : pane_(pane)
{
    On(cmd::SortAlertsByTime, [this] { NotifyParent(ATN_ORDER(false)); });
    On(cmd::SortAlertsBySymbol, [this] { NotifyParent(ATN_ORDER(true)); });
    On(cmd::ChooseAlertSources, [this] { NotifyParent(ATN_SOURCES()); });
    On(CAlertFilterBar::kId, AFN_CHANGED, &CAlertTitleWnd::OnFilter);
}

CAlertTitleWnd::~CAlertTitleWnd() = default;

bool CAlertTitleWnd::Create(CWnd& parent)
{
    return CWnd::Create({.parent = &parent, .id = kId.value, .style = WS_CHILD | WS_VISIBLE});
}

bool CAlertTitleWnd::OnCreate()
{
    // The controls get the command values as their ids, the same ones the constructor has handlers
    // for. The first failure skips the rest and makes the creation fail.
    if (!byTime_.Create(*this, cmd::SortAlertsByTime.value) ||
        !bySymbol_.Create(*this, cmd::SortAlertsBySymbol.value) ||
        !sources_.Create(*this, cmd::ChooseAlertSources.value) || !filter_.Create(*this))
        return false;
    byTime_.SetWindowText(text::AlertsByTime);
    bySymbol_.SetWindowText(text::AlertsBySymbol);
    sources_.SetWindowText(text::AlertSources);
    // Has to follow the creation of the controls, because it ends in OnSize, which moves and shows
    // them.
    OnFontChanged();
    OnColorChanged();
    return true;
}

void CAlertTitleWnd::ShowOrder(bool bySymbol)
{
    byTime_.SetCheck(!bySymbol);
    bySymbol_.SetCheck(bySymbol);
}

void CAlertTitleWnd::OnFontChanged()
{
    SetFont(pane_.GetFontRef(FontKind::Text).GetFont());
    OnSize({GetClientRect().Width(), GetClientRect().Height()});
}

void CAlertTitleWnd::OnColorChanged()
{
    const CColorSet& colors = pane_.GetColorSet();
    for (CKYIconButton* const button : std::initializer_list<CKYIconButton*>{&byTime_, &bySymbol_, &sources_})
        button->ColorSetChange(colors.GetKind());
    filter_.ColorSetChange(colors);
    Invalidate();
}

void CAlertTitleWnd::OnFilter(AlertView::Filter kind, const CString& text)
{
    // The preferred width and the use of the filter may have changed with it, so the strip is laid
    // out anew before the parent hears of it.
    OnSize(GetClientRect().Size());
    NotifyParent(AFN_CHANGED(kind, text));
}

// What has no room is left out from the right: the filter first, unless he types in it, or it leaves out alerts and he
// must be able to end that.
void CAlertTitleWnd::OnSize(CSize size)
{
    const CFontRef& font = pane_.GetFontRef(FontKind::Text);
    const int button = font.GetTextExtent("國國國  ").cx;
    const int link = font.GetTextExtent(CString(text::AlertSources)).cx + 4 * kGap;
    // Measured with the same font that OnPaint draws the caption in. The order buttons start after
    // it, with 6 * 3 = 18 pixels to spare.
    int x = pane_.GetFontRef(FontKind::Text, 1).GetTextExtent(CString(text::AlertsNow)).cx + 6 * kGap;
    for (CWnd* const each : std::initializer_list<CWnd*>{&byTime_, &bySymbol_}) {
        each->MoveWindow({x, 1, x + button, size.cy - 1});
        x += button + kGap;
    }
    // Placed from the right edge. With a width of 400, a link of 60 and a filter of 100, linkLeft
    // is 340 and filterLeft 237. If the order buttons end at x = 200, everything fits; at a width
    // of 300 filterLeft is 137 and the filter has no room.
    const int linkLeft = size.cx - link, filterLeft = linkLeft - filter_.GetPreferredWidth() - kGap;
    sources_.MoveWindow({linkLeft, 1, size.cx, size.cy - 1});
    sources_.ShowWindow(linkLeft >= x);
    filter_.MoveWindow({filterLeft, 0, linkLeft - kGap, size.cy});
    const bool hasRoom = filterLeft >= x, isInUse = filter_.IsInUse();
    // Without room either the filter or the two order buttons are shown, never both and never
    // neither: a filter in use takes the place of the buttons.
    filter_.ShowWindow(hasRoom || isInUse);
    byTime_.ShowWindow(hasRoom || !isInUse);
    bySymbol_.ShowWindow(hasRoom || !isInUse);
    Invalidate();
}

void CAlertTitleWnd::OnPaint()
{
    CPaintDC dc(*this);
    const CRect client = GetClientRect();
    // Fills the whole client area, since OnEraseBkgnd does nothing.
    dc.FillSolidRect(client, pane_.GetColorSet().GetColor(color::Ground));
    const CDCFontSelector font(dc, pane_.GetFontRef(FontKind::Text, 1).GetFont());
    const CBkMode transparent(dc, TRANSPARENT);
    const CColorText ink(dc, pane_.GetColorSet().GetColor(color::Text));
    dc.DrawText(CString(text::AlertsNow), client.Inflate(-kGap, 0), DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX);
}

void CAlertTitleWnd::OnContextMenu(CPoint onScreen) { pane_.ShowPaneMenu(onScreen); }
